// Finds photos by what is written about them: conditions in, ids of photos out.
//
//   PhotoSearch::find(job, PhotoSearch::all({PhotoSearch::holds("PicFileTitle", "50%"),
//                                            PhotoSearch::isFlagged("KeyFlags", true)}));
#pragma once

#include <QDate>
#include <QList>
#include <QString>
#include <QVariant>

class Database;

namespace PhotoSearch {

// About a row of tPicInfo. What users type is always a value, never a part of the SQL.
struct Condition {
    QString sql;
    QVariantList values;
};

// The column holds the text, whatever the case of its letters; with an empty text the column is empty.
Condition holds(const QString& column, const QString& text);
Condition isFlagged(const QString& column, bool flagged);
// Shot on one of the days, those at both ends included; an invalid date is no bound. In any case the photo
// has a shooting date.
Condition isShot(const QDate& from, const QDate& to);

Condition all(const QList<Condition>& conditions); // true without any
Condition any(const QList<Condition>& conditions); // false without any

// In the order of the folders and of the photos in them, at most so many. Throws.
QList<int> find(const Database& job, const Condition& condition, int most);

} // namespace PhotoSearch
