// After dialogs, the help and other programs the keyboard goes back to the window in which the user was.
// Xfce 4.18 gives it to the main window, and Openbox 3.6 to none when two dialogs close at once.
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
    void follow(QWindow* window);
    void remember(QWindow* window);
    bool passesOn(QObject* receiver, QEvent& event) const;
    static void keepInputMethod(const QObject* served);
    void leaveDialog();
    void giveBack() const;
    void stay();
    bool isHidden(const QWindow* window) const;
    QWindow* windowInUse() const;

    QList<QPointer<QWindow>> m_windows; // below all dialogs, as the user has worked in them
    bool m_isAway = false;              // in another program, or reads the help
    Deferred m_return{[this] { giveBack(); }, 150};
};
