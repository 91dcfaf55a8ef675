// What the user types with an input method and hasn't confirmed yet, in whatever widget of the program.
#pragma once

#include "Deferred.h"

#include <QPointer>
#include <QString>

class QInputMethodEvent;
class QObject;

class Composition {
public:
    Composition();

    // Hears every event for the widget with the keyboard. True: the widget must not get it. Some input
    // methods (IBus 1.5) tell a text again that was ended for them, a moment later, to whoever has the
    // keyboard by then.
    bool hears(QObject* receiver, const QInputMethodEvent& event);

    // Enters the text where it stands, before anything else happens there.
    void end();

private:
    QPointer<QObject> m_receiver;
    QString m_text;  // not confirmed yet
    QString m_ended; // the latest text that was entered, until another one begins
    Deferred m_forget;
};
