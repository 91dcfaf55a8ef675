// What is typed while a window with fields opens is meant for it. The window gets the keyboard later, on a
// busy computer much later: keys and texts of input methods wait until then.
#pragma once

#include "Deferred.h"
#include "EventRules.h"

#include <QEvent>
#include <QObject>
#include <QPointer>
#include <QWidget>
#include <QWindow>

#include <deque>
#include <memory>

class TypedAhead : public QObject, public EventRule {
public:
    TypedAhead();
    bool takes(QObject* receiver, QEvent& event) override;

private:
    void await(QWindow* window);
    void follow(QEvent::Type type);
    void hearBehindDialog() const;
    bool keeps(QObject* receiver, QEvent& event);
    void give();
    void giveTyped();
    void end();

    bool m_isWaiting = false;
    QPointer<QWindow> m_opening;
    QPointer<QWindow> m_before; // has the keyboard until then; some keys still come to it a moment later
    QPointer<QWidget> m_field;  // in which the user was
    std::deque<std::unique_ptr<QEvent>> m_typed;
    Deferred m_closed{[this] { give(); }};            // without ever having had the keyboard
    Deferred m_neverShown{[this] { give(); }, 10000}; // on another desktop, say
    Deferred m_end{[this] { end(); }, 2000};
};
