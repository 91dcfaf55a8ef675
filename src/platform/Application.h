// The application object of every program: speaks Japanese, has light colours on every desktop, keeps the
// wheel from fields that it passes and late clicks from windows behind a dialog, has Enter press the button
// that the user is on, enters what he has typed before a click does anything, gives the keyboard back after
// dialogs, and is the last net for exceptions that an event handler let through.
#pragma once

#include "Composition.h"
#include "Deferred.h"
#include "UnpackedProgram.h"

#include <QApplication>
#include <QPointer>
#include <QTranslator>
#include <QWindow>

class Application : public QApplication {
public:
    Application(int& argc, char** argv);
    bool notify(QObject* receiver, QEvent* event) override;
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    Application(int& argc, char** argv, const UnpackedProgram::Fonts& fonts);

    void giveKeyboardBack();

    QTranslator m_texts; // of Qt's own dialogs
    Composition m_composition;
    QList<QPointer<QWindow>> m_windows; // below all dialogs, as the user has worked in them
    Deferred m_dialogLeft{[this] { giveKeyboardBack(); }, 150};
    bool m_telling = false;
};
