/*
 * Runs a step once input has rested for a second: request() sets the timer and listens to the
 * whole application's events, and typing, releasing a mouse button or activating a window asks for
 * the wait again. When the timer ends, isNow() decides whether the step runs or waits another
 * round.
 */
#include "TypingPause.h"

#include <QApplication>
#include <QInputMethodEvent>

#include <utility>

TypingPause::TypingPause(std::function<void()> step)
    : m_soon(
          [this, step = std::move(step)] {
              if (!isNow()) return m_soon.request();
              // Comes before the step, so that a request() made within the step stays in force.
              cancel();
              step();
          },
          1000) {}

void TypingPause::request() {
    m_dialog = QApplication::activeModalWidget();
    qApp->installEventFilter(this);
    m_soon.request();
}

void TypingPause::cancel() {
    qApp->removeEventFilter(this);
    m_soon.cancel();
}

// Not over a question or the progress of some work either.
bool TypingPause::isNow() const {
    const QWidget* dialog = QApplication::activeModalWidget();
    return !m_isComposing && QGuiApplication::mouseButtons() == Qt::NoButton &&
           QGuiApplication::applicationState() == Qt::ApplicationActive &&
           !QApplication::activePopupWidget() && (!dialog || dialog == m_dialog);
}

bool TypingPause::eventFilter(QObject*, QEvent* event) {
    const QEvent::Type type = event->type();
    if (type == QEvent::InputMethod)
        m_isComposing = !static_cast<QInputMethodEvent*>(event)->preeditString().isEmpty();
    if (type == QEvent::InputMethod || type == QEvent::KeyPress || type == QEvent::MouseButtonRelease ||
        type == QEvent::WindowActivate)
        m_soon.request();
    return false;
}
