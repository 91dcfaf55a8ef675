#include "KeyboardReturn.h"

#include <QEvent>
#include <QGuiApplication>
#include <QWidget>

#include <algorithm>

// The help, say: there the user reads, and works in another window.
static bool isAside(const QWindow* window) {
    return window->property("isAside").toBool();
}

static bool isForWork(const QWindow* window) {
    const Qt::WindowType type = window->type();
    return window->modality() == Qt::NonModal && !isAside(window) &&
           (type == Qt::Window || type == Qt::Dialog || type == Qt::Tool);
}

KeyboardReturn::KeyboardReturn() {
    connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, &KeyboardReturn::remember);
    connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, &KeyboardReturn::keepInputMethod);
}

void KeyboardReturn::remember(QWindow* window) {
    if (!window || !isForWork(window)) return;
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

// Not after a dialog that ends by itself while the user works in another program. Without a window that has
// the keyboard this one still is the active one while dialogs come and go.
bool KeyboardReturn::takes(QObject* receiver, QEvent& event) {
    const bool isInUse = QGuiApplication::applicationState() == Qt::ApplicationActive;
    if (event.type() != QEvent::Hide || !receiver->isWidgetType() || !isInUse) return false;
    const auto* widget = static_cast<const QWidget*>(receiver);
    if (widget->isWindow() && widget->isModal()) m_dialogLeft.request();
    return false;
}

// What was opened behind the dialogs, here or by another program, has the keyboard by now.
void KeyboardReturn::giveBack() {
    QWindow* present = QGuiApplication::focusWindow();
    if (present && !isAside(present)) return;
    if (QWindow* dialog = QGuiApplication::modalWindow()) return dialog->requestActivate();
    const auto isShown = [](const QWindow* window) { return window && window->isVisible(); };
    const auto last = std::find_if(m_windows.rbegin(), m_windows.rend(), isShown);
    if (last != m_windows.rend()) return (*last)->requestActivate();
    // At the program's start a dialog can come before the window below it has ever had the keyboard.
    for (QWindow* window : QGuiApplication::topLevelWindows())
        if (isShown(window) && isForWork(window)) return window->requestActivate();
}
