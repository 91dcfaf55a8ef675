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

// A click below two dialogs gives the keyboard to the lower one in KWin 6.3 on Wayland, where no key is
// heard.
static bool isBlocked(const QWindow* window, const QWindow* dialog) {
    return window != dialog && dialog->isVisible() && !dialog->isAncestorOf(window);
}

KeyboardReturn::KeyboardReturn() {
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, &KeyboardReturn::follow);
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, &KeyboardReturn::keepInputMethod);
}

void KeyboardReturn::follow(QWindow* window) {
    const bool isBack = std::exchange(m_isAway, !window);
    if (!window) return;
    if (m_return.isPending()) return giveBack(); // the desktop's choice
    if (const QWindow* dialog = QGuiApplication::modalWindow()) {
        if (isBlocked(window, dialog)) m_return.request();
        return;
    }
    const QWindow* inUse = windowInUse();
    if (isBack && inUse && window->isAncestorOf(inUse)) return m_return.request();
    remember(window);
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

// Not a dialog that ends by itself while the user works in another window or program. Without a window that
// has the keyboard this program still is the active one while dialogs come and go, but not below the
// desktop's own file window.
static bool isInUse(const QWidget& dialog) {
    const QWindow* present = QGuiApplication::focusWindow();
    if (present && present->isVisible() && !isAside(present)) return false;
    return dialog.testAttribute(Qt::WA_DontShowOnScreen) ||
           QGuiApplication::applicationState() == Qt::ApplicationActive;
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

bool KeyboardReturn::takes(QObject* receiver, QEvent& event) {
    if (passesOn(receiver, event)) return true;
    if (event.type() == QEvent::MouseButtonPress && m_return.isPending()) stay();
    const bool isLeft = event.type() == QEvent::Hide;
    const bool isOpened = event.type() == QEvent::Show || event.type() == QEvent::ZOrderChange;
    if (!(isLeft || isOpened) || !receiver->isWidgetType()) return false;
    const auto* window = static_cast<const QWidget*>(receiver);
    const bool getsKeyboard = window->windowType() == Qt::Window || window->windowType() == Qt::Dialog;
    if (!window->isWindow() || !getsKeyboard) return false;
    if (isOpened && !event.spontaneous()) { // what the program brings next keeps it
        m_return.cancel();
        // also when a dialog comes before the window has ever had it
        if (!window->testAttribute(Qt::WA_ShowWithoutActivating)) remember(window->windowHandle());
    }
    if (isLeft && window->isModal() && isInUse(*window)) awaitDesktop();
    return false;
}

// It may choose only once the program has done what was asked for in the dialog.
void KeyboardReturn::awaitDesktop() {
    m_return.request();
    const auto beginAgain = [this] {
        if (m_return.isPending()) m_return.request();
    };
    QMetaObject::invokeMethod(this, beginAgain, Qt::QueuedConnection);
}

void KeyboardReturn::giveBack() const {
    const QWindow* present = QGuiApplication::focusWindow();
    QWindow* window = windowInUse();
    const bool isMenu = present && present->type() == Qt::Popup;
    if (window && window != present && !isMenu) window->requestActivate();
}

QWindow* KeyboardReturn::windowInUse() const {
    if (QWindow* dialog = QGuiApplication::modalWindow()) return dialog;
    const auto isThere = [](const QWindow* window) {
        return window && window->isVisible() && !window->windowStates().testFlag(Qt::WindowMinimized) &&
               isForWork(window);
    };
    const auto last = std::find_if(m_windows.rbegin(), m_windows.rend(), isThere);
    return last != m_windows.rend() ? last->data() : nullptr;
}
