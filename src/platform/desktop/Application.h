// The application object of every program: speaks Japanese, has light colours on every desktop, applies the
// rules for keys, clicks and the wheel (EventRules.h), and is the last net for exceptions that an event
// handler let through.
#pragma once

#include "EventRules.h"
#include "UnpackedProgram.h"

#include <QApplication>
#include <QTranslator>

class Application : public QApplication {
public:
    Application(int& argc, char** argv);
    ~Application() override;
    bool notify(QObject* receiver, QEvent* event) override;
    bool eventFilter(QObject* receiver, QEvent* event) override;

    // As when the user closes each window, dialogs first. False when he doesn't want to.
    static bool closeWindows();

private:
    Application(int& argc, char** argv, const UnpackedProgram::Fonts& fonts);

    std::vector<std::unique_ptr<EventRule>> m_rules;
    QTranslator m_texts; // of Qt's own dialogs; its end sends events
    bool m_telling = false;
};
