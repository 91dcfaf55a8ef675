/*
 * The constructor notes the window state and the focused fields before it disables the window. The
 * destructor enables first, because a disabled widget can't take the focus.
 */
#include "WindowAside.h"

#include <QGuiApplication>

WindowAside::WindowAside(QWidget* window) : m_window(window), m_state(window->windowState()) {
    for (const QWidget* each : QWidgetList{window} + window->findChildren<QWidget*>())
        if (each->isWindow() && each->focusWidget()) m_fields << each->focusWidget();
    window->setEnabled(false);
    // On Wayland no program can bring a minimised window back.
    const bool canComeBack = !QGuiApplication::platformName().startsWith("wayland");
    if (canComeBack) window->setWindowState(m_state | Qt::WindowMinimized);
}

WindowAside::~WindowAside() {
    m_window->setEnabled(true);
    m_window->setWindowState(m_state);
    // A field deleted in the meantime reads as null and is skipped.
    for (QWidget* field : std::as_const(m_fields))
        if (field) field->setFocus();
}
