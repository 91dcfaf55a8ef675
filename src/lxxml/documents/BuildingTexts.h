// The texts of a delivery of building works: lines of a label and what the job holds under it.
#pragma once

#include "Database.h"

#include <QString>

namespace BuildingTexts {

// The lists that lie at the top of the delivery, by the names that we and others give them.
enum class List { Works, Photos };
QString nameOf(List list);
QString find(const QString& folder, List list); // its path; empty when there is none

// The lines of any text of such a delivery, in whatever encoding it was saved; asked for, whether that is the
// right one. Throws when the file can't be read.
QStringList lines(const QString& path, bool* isShiftJis = nullptr);

// Each line ends with CR LF; what is empty has none. Both rows are read with all their columns.
QString ofWorks(const Query& management);
QString ofPhoto(const Database& job, const Query& photo);
bool hasOfPhoto(const QString& column); // whether it is among them

// The columns of the job with their texts, in the order of the file. Of a label that has no column, and is
// known all the same, the column is empty.
struct Entry {
    QString column;
    QString text;
};
enum class Of { Works, Photo };
QList<Entry> read(const QString& path, Of subject);

} // namespace BuildingTexts
