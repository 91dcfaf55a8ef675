// What the user types with an input method and hasn't confirmed yet, in whatever widget of the program.
#pragma once

#include "Deferred.h"

#include <QPointer>
#include <QString>

#include <functional>

class QInputMethodEvent;
class QObject;

class Composition {
public:
    Composition();
    ~Composition();
    Composition(const Composition&) = delete;

    // Hears every event of input methods. True: the widget must not get it. Some methods (IBus 1.5) tell a
    // text again that was ended for them, a moment later, to whoever has the keyboard by then; some (Fcitx 5)
    // end it where it was typed when another window has the keyboard.
    bool hears(QObject* receiver, QInputMethodEvent& event);

    // Enters the text where it stands, before anything else happens there.
    void end();
    // The same for whoever reads or closes a field on his own, not by a key or a click of the user. Qt's own
    // command would also drop the letters with which the input method is ahead of a busy program. Who may do
    // so when the user is at work elsewhere names his widget.
    static void endCurrent(const QObject* receiver = nullptr);

private:
    void pass(QPointer<QObject> receiver, QInputMethodEvent& event);

    QPointer<QObject> m_receiver;
    QString m_text; // not confirmed yet
    // Brings back the text that was selected when nothing was entered in its place: the user gave up, or the
    // field takes no such letters. Qt 6.4 and 6.8 remove it when the composing begins.
    std::function<void()> m_giveBack;
    const QInputMethodEvent* m_passed = nullptr; // on its way to the widget
    QString m_ended;                             // the latest text that was entered, until another one begins
    Deferred m_forget;
};
