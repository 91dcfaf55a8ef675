/*
 * Builds SQL conditions piece by piece and runs the finished one against tPicInfo. Each piece
 * carries the values for its placeholders in the same order, and joining keeps both in step, so
 * conditions can be nested before find() binds them.
 */
#include "PhotoSearch.h"

#include "Database.h"
#include "Dates.h"

using PhotoSearch::Condition;

Condition PhotoSearch::holds(const QString& column, const QString& text) {
    if (text.isEmpty()) return {"COALESCE(" + column + ", '') = ''", {}};
    return {"HOLDS(" + column + ", ?)", {text}};
}

// NULL, '' and '0' count as not flagged and only '1' as flagged; another value meets neither
// condition.
Condition PhotoSearch::isFlagged(const QString& column, bool flagged) {
    return {"COALESCE(" + column + (flagged ? ", '') = '1'" : ", '') IN ('', '0')"), {}};
}

Condition PhotoSearch::isShot(const QDate& from, const QDate& to) {
    // Leaves out NULL as well, since NULL <> '' isn't true in SQL.
    QList<Condition> conditions{{"ShootDate <> ''", {}}};
    if (from.isValid()) conditions << Condition{"ShootDate >= ?", {Dates::stored(from)}};
    if (to.isValid()) conditions << Condition{"ShootDate <= ?", {Dates::stored(to)}};
    return all(conditions);
}

static Condition join(const QList<Condition>& conditions, const QString& word, const QString& none) {
    if (conditions.isEmpty()) return {none, {}};
    QStringList parts;
    QVariantList values;
    for (const Condition& condition : conditions) {
        // The brackets keep an OR together when it is joined into an AND.
        parts << u'(' + condition.sql + u')';
        values << condition.values;
    }
    return {parts.join(word), values};
}

Condition PhotoSearch::all(const QList<Condition>& conditions) {
    return join(conditions, " AND ", "1");
}

Condition PhotoSearch::any(const QList<Condition>& conditions) {
    return join(conditions, " OR ", "0");
}

QList<int> PhotoSearch::find(const Database& job, const Condition& condition, int most) {
    QList<int> photos;
    // The limit is bound last because its placeholder ends the statement.
    Query photo(job,
                "SELECT PicInfoID FROM tPicInfo WHERE " + condition.sql +
                    " ORDER BY FolderID2, ViewNo, PicInfoID LIMIT ?",
                condition.values + QVariantList{most});
    while (photo.next())
        photos << photo.number(0);
    return photos;
}
