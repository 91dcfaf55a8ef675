#include "TypedAhead.h"

#include "Composition.h"

#include <QApplication>
#include <QInputMethod>
#include <QInputMethodQueryEvent>
#include <QKeyEvent>

#include <algorithm>
#include <utility>

static bool isForTyping(const QWidget* window) {
    const Qt::WindowType type = window->windowType();
    const bool getsKeyboard =
        (type == Qt::Window || type == Qt::Dialog) && !window->testAttribute(Qt::WA_ShowWithoutActivating);
    const auto isField = [](const QWidget* part) { return part->testAttribute(Qt::WA_InputMethodEnabled); };
    return getsKeyboard && std::ranges::any_of(window->findChildren<QWidget*>(), isField);
}

// Qt looks again whether a dialog blocks the window.
static void lookAgain(QWindow* window) {
    window->setTransientParent(window->transientParent());
}

// Below a menu that has just closed it gets the keyboard back a moment later.
static QWindow* windowInUse() {
    if (QWindow* window = QGuiApplication::focusWindow()) return window;
    const QWidget* window = QApplication::activeWindow();
    return window ? window->windowHandle() : nullptr;
}

TypedAhead::TypedAhead() {
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, [this](const QWindow* window) {
        if (window && window != m_before) give();
    });
}

bool TypedAhead::takes(QObject* receiver, QEvent& event) {
    if (event.type() == QEvent::Show && !event.spontaneous() && receiver->isWidgetType()) {
        const auto* window = static_cast<QWidget*>(receiver);
        if (window->isWindow() && isForTyping(window)) await(window->windowHandle());
    }
    // The new window may be closing: what it blocks hears of that. Nor may it be blocked in the midst of a
    // click: Qt would forget which button is pressed.
    const bool isOver = event.type() == QEvent::WindowDeactivate || event.type() == QEvent::MouseButtonPress;
    if (isOver && !m_isWaiting) end();
    if (!m_before) return false;
    if (m_opening && receiver == m_opening) follow(event.type());
    if (m_opening && receiver == m_before && event.type() == QEvent::WindowBlocked) hearBehindDialog();
    return keeps(receiver, event);
}

void TypedAhead::follow(QEvent::Type type) {
    if (type == QEvent::Hide) m_closed.request();
    // Some desktops leave a new window without the keyboard.
    const bool isThere = type == QEvent::Expose && m_opening->isExposed();
    if (isThere && m_isWaiting && !m_opening->isModal()) m_end.request();
}

void TypedAhead::await(QWindow* window) {
    QWindow* inUse = windowInUse();
    if (!inUse || inUse == window) return;
    m_closed.cancel(); // it may be the same one
    if (m_isWaiting && inUse == m_before) return void(m_opening = window);
    end();
    m_opening = window;
    Composition::endCurrent();
    m_isWaiting = true;
    m_before = inUse;
    QGuiApplication::inputMethod()->update(Qt::ImEnabled);
    if (!window->isModal()) m_neverShown.request();
}

// Qt drops the keys of a window that a dialog blocks, before anybody hears of them. So the one with the
// keyboard stays open to them: for a moment the dialog seems to block only windows that it belongs to, and to
// belong to none.
void TypedAhead::hearBehindDialog() const {
    QWindow* parent = m_opening->transientParent();
    const Qt::WindowModality modality = m_opening->modality();
    m_opening->setModality(Qt::WindowModal);
    m_opening->setTransientParent(nullptr);
    lookAgain(m_before);
    m_opening->setTransientParent(parent);
    m_opening->setModality(modality);
}

bool TypedAhead::keeps(QObject* receiver, QEvent& event) {
    const bool isOpen = m_opening && m_opening->isVisible();
    const bool isLate = isOpen && QGuiApplication::focusWindow() == m_opening;
    const bool isBefore = receiver == m_before && (m_isWaiting || isLate);
    const bool isComposing = m_isWaiting && QGuiApplication::focusWindow() == m_before &&
                             QGuiApplication::focusObject() == receiver;
    switch (event.type()) {
    case QEvent::ShortcutOverride: // no command of the window before is meant
        if (isBefore) event.accept();
        return isBefore;
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
        if (!isBefore) return false;
        if (!static_cast<QKeyEvent&>(event).isAutoRepeat()) m_typed.emplace_back(event.clone());
        if (!m_isWaiting) giveTyped();
        return true;
    case QEvent::InputMethod: // some methods (Fcitx 5) end a text in the old field when the new one is there
        if (m_isWaiting) m_typed.emplace_back(event.clone());
        return m_isWaiting;
    case QEvent::InputMethodQuery:
        if (isComposing) static_cast<QInputMethodQueryEvent&>(event).setValue(Qt::ImEnabled, true);
        return isComposing;
    case QEvent::FocusAboutToChange: // would end what is composed
        return isBefore;
    case QEvent::FocusIn: // and so would the field that loses the keyboard
        if (!m_isWaiting || receiver != m_opening) return false;
        m_field = QApplication::focusWidget();
        if (m_field && !m_field->testAttribute(Qt::WA_InputMethodEnabled)) m_field = nullptr;
        if (m_field) m_field->setAttribute(Qt::WA_InputMethodEnabled, false);
        return false;
    case QEvent::Close: // which Qt, too, keeps from a blocked window
    case QEvent::DragEnter:
    case QEvent::DragMove: // comes at once after it, whatever the answer was
        if (!isBefore || !isOpen || !m_opening->isModal()) return false;
        event.ignore();
        return true;
    default:
        return false;
    }
}

void TypedAhead::give() {
    m_closed.cancel();
    m_neverShown.cancel();
    if (!std::exchange(m_isWaiting, false)) return;
    const QWindow* window = QGuiApplication::focusWindow();
    const bool isBlocked = m_opening && m_opening->isVisible() && m_opening->isModal();
    if (window != m_opening && (window != m_before || isBlocked)) m_typed.clear(); // a message, say
    if (m_field) m_field->setAttribute(Qt::WA_InputMethodEnabled);
    m_field = nullptr;
    QGuiApplication::inputMethod()->update(Qt::ImEnabled);
    m_end.request();
    giveTyped();
}

// One of the keys may open the next window, for which the others wait.
void TypedAhead::giveTyped() {
    while (!m_typed.empty() && !m_isWaiting) {
        const auto event = std::move(m_typed.front());
        m_typed.pop_front();
        const bool isComposed = event->type() == QEvent::InputMethod;
        QObject* receiver = isComposed ? QGuiApplication::focusObject() : QGuiApplication::focusWindow();
        if (receiver) QCoreApplication::sendEvent(receiver, event.get());
    }
}

void TypedAhead::end() {
    give();
    m_end.cancel();
    if (m_before) lookAgain(std::exchange(m_before, nullptr));
}
