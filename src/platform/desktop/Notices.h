// Tells something beside the user's work, in a small window that never takes the keyboard: whoever types just
// goes on. It closes by a click, but for one on its list or its tick, by Escape, which also does its own
// work, or a while after the user has gone on.
#pragma once

#include <QString>
#include <QStringList>

#include <functional>

namespace Notices {

struct Notice {
    QString text;
    QString title = {};
    QStringList details = {};              // one a line
    QString choice = {};                   // a box to tick
    std::function<void(bool)> chosen = {}; // hears each click on it
};

// Joins what is shown already. The same text comes once, with the details of all.
void tell(const Notice& notice);
void tell(const QString& text, const QString& title = {});

// While it lives, notices come here instead of to the screen.
class Reader {
public:
    Reader();
    ~Reader();
    Reader(const Reader&) = delete;
    Reader& operator=(const Reader&) = delete;

    QList<Notice> told;

private:
    Reader* m_previous;
};

} // namespace Notices
