#include "KeyboardReturn.h"

#include <QApplication>
#include <QEvent>
#include <QWidget>

#include <algorithm>
#include <utility>

// The help, say: there the user reads, and works in another window.
static bool isAside(const QWindow* window) {
    return window->property("isAside").toBool();
}

static bool isForWork(const QWindow* window) {
    const Qt::WindowType type = window->type();
    return window->modality() == Qt::NonModal && !isAside(window) &&
           (type == Qt::Window || type == Qt::Dialog || type == Qt::Tool);
}

static bool isThere(const QWindow* window) {
    return window && window->isVisible() && !window->windowStates().testFlag(Qt::WindowMinimized) &&
           isForWork(window);
}

// Below a dialog, or grey as long as a designer is open.
static bool isDeaf(const QWindow* window) {
    const QWindow* dialog = QGuiApplication::modalWindow();
    const QWidget* active = QApplication::activeWindow();
    const bool isBelow = dialog && dialog->isVisible() && window != dialog && !dialog->isAncestorOf(window);
    return isBelow || (active && !active->isEnabled());
}

KeyboardReturn::KeyboardReturn() {
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, &KeyboardReturn::follow);
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, &KeyboardReturn::keepInputMethod);
}

void KeyboardReturn::follow(QWindow* window) {
    const bool isBack = std::exchange(m_isAway, !window || isAside(window));
    if (!window) return;
    if (m_return.isPending()) return giveBack(); // the desktop's choice
    // From there only Wayland's desktops lead to whichever window is meant.
    const bool isChosen = !isBack || QGuiApplication::platformName().startsWith("wayland");
    const QWindow* inUse = windowInUse();
    const bool isOwner = inUse && window->isAncestorOf(inUse);
    if ((isOwner && !isChosen) || isDeaf(window) || isHidden(window)) return m_return.request();
    remember(window);
}

// Wholly below a window of its own it would take keys that nobody sees it take.
bool KeyboardReturn::isHidden(const QWindow* window) const {
    return std::ranges::any_of(m_windows, [=](const QWindow* upper) {
        return isThere(upper) && upper->windowStates().testFlag(Qt::WindowMaximized) &&
               window->isAncestorOf(upper) && upper->geometry().contains(window->geometry());
    });
}

void KeyboardReturn::remember(QWindow* window) {
    if (!window) return;
    m_windows.removeIf([=](const QPointer<QWindow>& known) { return !known || known == window; });
    m_windows << window;
}

// In Qt 6.4 and 6.8 a dialog that is deleted can take the input method from the field below it, which has the
// keyboard by then: the next letter would come as it stands on the key.
void KeyboardReturn::keepInputMethod(const QObject* served) {
    QWindow* window = QGuiApplication::focusWindow();
    QObject* field = window ? window->focusObject() : nullptr;
    if (field && field != served) emit window->focusObjectChanged(field);
}

// What is typed meanwhile is meant for the window in use, whichever the desktop has chosen.
bool KeyboardReturn::passesOn(QObject* receiver, QEvent& event) const {
    const bool isKey = event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease;
    const bool isShortcut = event.type() == QEvent::ShortcutOverride;
    if (!(isKey || isShortcut) || !m_return.isPending() || !receiver->isWindowType()) return false;
    QWindow* window = windowInUse();
    // Enter chooses in a list before it comes there as a key.
    const bool isForList =
        QApplication::activePopupWidget() || static_cast<QWindow*>(receiver)->type() == Qt::Popup;
    if (!window || window == receiver || isForList) return false;
    if (isKey) QCoreApplication::sendEvent(window, &event);
    event.accept(); // no command of the other window
    return true;
}

// Who clicks into a window chooses it.
void KeyboardReturn::stay() {
    m_return.cancel();
    if (QWindow* window = QGuiApplication::focusWindow()) follow(window);
}

// On Wayland the click with which the user comes back is there before the window is active (Qt 6.8). The
// field in which he was would take it for its first one, and select what he has begun.
static void comeBack(const QWindow* window) {
    if (window == QGuiApplication::focusWindow() || window->type() == Qt::Popup) return;
    auto* field = qobject_cast<QWidget*>(window->focusObject());
    if (field && !field->isWindow()) field->setFocus(Qt::ActiveWindowFocusReason);
}

bool KeyboardReturn::takes(QObject* receiver, QEvent& event) {
    if (passesOn(receiver, event)) return true;
    const bool isPress = event.type() == QEvent::MouseButtonPress;
    if (isPress && m_return.isPending()) stay();
    if (isPress && receiver->isWindowType()) comeBack(static_cast<const QWindow*>(receiver));
    if (event.type() == QEvent::WindowUnblocked && receiver == windowInUse()) leaveDialog();
    const bool isOpened = event.type() == QEvent::Show || event.type() == QEvent::ZOrderChange;
    if (!isOpened || event.spontaneous() || !receiver->isWidgetType()) return false;
    const auto* window = static_cast<const QWidget*>(receiver);
    const bool getsKeyboard = window->windowType() == Qt::Window || window->windowType() == Qt::Dialog;
    // also when a dialog comes before the window has ever had it
    if (getsKeyboard && !window->testAttribute(Qt::WA_ShowWithoutActivating))
        remember(window->windowHandle());
    return false;
}

// While it still has the keyboard, so that the desktop needn't choose. One that closes as soon as it has
// opened can get the keyboard later than the window below it.
void KeyboardReturn::leaveDialog() {
    const QWindow* present = QGuiApplication::focusWindow();
    if (!present || present->isVisible()) return; // the user is elsewhere
    giveBack();
    m_return.request();
}

void KeyboardReturn::giveBack() const {
    const QWindow* present = QGuiApplication::focusWindow();
    QWindow* window = windowInUse();
    const bool isMenu = present && present->type() == Qt::Popup;
    if (window && window != present && !isMenu) window->requestActivate();
}

QWindow* KeyboardReturn::windowInUse() const {
    if (QWindow* dialog = QGuiApplication::modalWindow()) return dialog;
    const auto last = std::find_if(m_windows.rbegin(), m_windows.rend(), isThere);
    return last != m_windows.rend() ? last->data() : nullptr;
}
