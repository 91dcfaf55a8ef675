// Gives the keyboard back after dialogs: some window managers (Openbox 3.6) leave no window the keyboard when
// two dialogs close at once.
#pragma once

#include "Deferred.h"
#include "EventRules.h"

#include <QList>
#include <QObject>
#include <QPointer>
#include <QWindow>

class KeyboardReturn : public QObject, public EventRule {
public:
    KeyboardReturn();
    bool takes(QObject* receiver, QEvent& event) override;

private:
    void remember(QWindow* window);
    static void keepInputMethod(const QObject* served);
    void giveBack();

    QList<QPointer<QWindow>> m_windows; // below all dialogs, as the user has worked in them
    Deferred m_dialogLeft{[this] { giveBack(); }, 150};
};
