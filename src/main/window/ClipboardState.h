// Tells whether the clipboard still holds what it held when something was copied here. Some desktops report
// our own copy a moment later, and the same content again whenever a window becomes active.
#pragma once

#include <QStringList>

class QMimeData;

class ClipboardState {
public:
    static void mark(QMimeData& copy); // tells it from all others, whatever they hold
    void remember() { m_content = content(); }
    void remember(const QMimeData& next) { m_content = contentOf(next); } // which goes there, with its mark
    bool isSame() const { return content() == m_content; }

private:
    static QStringList content();
    static QStringList contentOf(const QMimeData& data);
    QStringList m_content;
};
