// Tells whether the clipboard still holds what it held when something was copied here. Some desktops report
// our own copy a moment later, and the same content again whenever a window becomes active.
#pragma once

#include <QStringList>

class QMimeData;

class ClipboardState {
public:
    static void mark(QMimeData& copy); // tells it from all others, whatever they hold
    void remember() { m_content = content(); }
    bool isSame() const { return content() == m_content; }

private:
    static QStringList content();
    QStringList m_content;
};
