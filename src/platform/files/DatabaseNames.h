// What the files of databases are called, and those that lie beside one while it is used.
#pragma once

#include <QFileInfo>
#include <QStringList>

namespace DatabaseNames {

// Jobs, those of the delivery-data program, masters, and dated copies of jobs.
inline bool isDatabase(const QString& path) {
    static const QStringList endings{"lxg", "dt", "dat", "lxb"};
    return endings.contains(QFileInfo(path).suffix(), Qt::CaseInsensitive);
}

constexpr char journal[] = "-journal";   // SQLite's: changes that can still be undone
constexpr char user[] = "-user";         // who has it open on a server
constexpr char writer[] = "-writer";     // who is changing it there
constexpr char replaced[] = "-replaced"; // the old one, until another has taken its place
constexpr char copy[] = "-new";          // the one that is to take its place

// Whether a file is left out of copies. The changes of a journal are undone in the copy of its database.
inline bool staysBehind(const QString& name) {
    const auto isOf = [&](const QLatin1String& mark) {
        return name.endsWith(mark) && isDatabase(name.chopped(mark.size()));
    };
    return name.endsWith(QLatin1String(journal)) || isOf(QLatin1String(user)) || isOf(QLatin1String(writer));
}

} // namespace DatabaseNames
