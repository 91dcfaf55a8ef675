/*
 * Stores a text of several lines as numbered rows and joins them again. condition and keys belong
 * together: for drawing 0 both leave the drawing out, otherwise the values follow the order of the
 * placeholders.
 */
#include "PhotoNotes.h"

#include "Database.h"

static const QString lineBreak = QStringLiteral("\r\n");

static QString condition(int drawing) {
    return drawing ? QStringLiteral("PicInfoID = ? AND DraViewNo = ?") : QStringLiteral("PicInfoID = ?");
}

static QVariantList keys(int photo, int drawing) {
    return drawing ? QVariantList{photo, drawing} : QVariantList{photo};
}

// An empty text is replaced, not extended: the lines "", "a", "", "b" become "a", an empty line
// and "b".
void PhotoNotes::addLine(QString& text, const QString& line) {
    if (text.isEmpty())
        text = line;
    else
        text += lineBreak + line;
}

QString PhotoNotes::read(const Database& database, const QString& table, int photo, int drawing) {
    QString text;
    Query row(database,
              QString("SELECT Note FROM %1 WHERE %2 ORDER BY ViewNo, ID").arg(table, condition(drawing)),
              keys(photo, drawing));
    while (row.next())
        addLine(text, row.text(0));
    return text;
}

void PhotoNotes::write(const Database& database, const QString& table, int photo, const QString& text,
                       int drawing) {
    const QString clear = "DELETE FROM " + table + " WHERE " + condition(drawing);
    if (text.isEmpty()) { // mostly, of many photos
        database.execute(clear, keys(photo, drawing));
        return;
    }
    // Deleting and inserting belong together, so that a failed insert doesn't cost the old lines.
    Transaction transaction(database);
    database.execute(clear, keys(photo, drawing));
    int number = 0;
    // Empty lines get rows, too, and a lone LF doesn't split.
    for (const QString& line : text.split(lineBreak)) {
        QList<std::pair<QString, QVariant>> row{{"PicInfoID", photo}, {"ViewNo", ++number}, {"Note", line}};
        if (drawing) row << std::pair("DraViewNo", drawing);
        database.insert(table, row);
    }
    transaction.commit();
}
