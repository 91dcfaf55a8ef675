// The application object of every program: speaks Japanese, keeps the wheel from fields that it passes and
// late clicks from windows behind a dialog, has Enter press the button that the user is on, enters what he
// has typed before a click does anything, and is the last net for exceptions that an event handler let
// through.
#pragma once

#include "Composition.h"
#include "UnpackedProgram.h"

#include <QApplication>
#include <QTranslator>

class Application : public QApplication {
public:
    Application(int& argc, char** argv);
    bool notify(QObject* receiver, QEvent* event) override;
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    Application(int& argc, char** argv, const UnpackedProgram::Fonts& fonts);

    QTranslator m_texts; // of Qt's own dialogs
    Composition m_composition;
    bool m_telling = false;
};
