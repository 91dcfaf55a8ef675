// While an editor with a window of its own is open, the main window waits: disabled with the windows that
// belong to it, and minimised where it can come back. Then all are as they were.
#pragma once

#include <QList>
#include <QPointer>
#include <QWidget>

class WindowAside {
public:
    explicit WindowAside(QWidget* window);
    ~WindowAside();
    Q_DISABLE_COPY_MOVE(WindowAside)

private:
    QWidget* m_window;
    const Qt::WindowStates m_state;
    QList<QPointer<QWidget>> m_fields; // that have the keyboard in these windows: disabled ones forget theirs
};
