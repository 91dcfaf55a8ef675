/*
 * Writes rows of cells as tab-separated text or CSV, and reads the former back. Both writers quote
 * just the cells that their format would misread; toCells() goes through the text once and leaves
 * quoted cells to takeQuoted(), which moves the place on.
 */
#include "TabText.h"

static QString quoted(const QString& cell) {
    return '"' + QString(cell).replace('"', QLatin1String("\"\"")) + '"';
}

QString TabText::fromCells(const QList<QStringList>& rows, const QString& rowEnd) {
    QStringList lines;
    for (const QStringList& row : rows) {
        QStringList cells;
        for (const QString& cell : row) {
            // A quote further inside, as in 5", needs no quoting: toCells() heeds one just at the
            // start of a cell.
            const bool isPlain =
                !cell.contains('\t') && !cell.contains('\r') && !cell.contains('\n') && !cell.startsWith('"');
            cells << (isPlain ? cell : quoted(cell));
        }
        lines << cells.join('\t');
    }
    return lines.join(rowEnd);
}

QString TabText::toCsv(const QList<QStringList>& rows) {
    QString text;
    for (const QStringList& row : rows) {
        QStringList cells;
        for (const QString& cell : row) {
            const bool isPlain =
                !cell.contains(',') && !cell.contains('"') && !cell.contains('\r') && !cell.contains('\n');
            cells << (isPlain ? cell : quoted(cell));
        }
        text += cells.join(',') + QLatin1String("\r\n");
    }
    return text;
}

// Reads a quoted cell from its opening quote on; false when it isn't one (a text that merely begins with a
// quote).
static bool takeQuoted(const QString& text, qsizetype& place, QString& cell) {
    QString inside;
    for (qsizetype i = place + 1; i < text.size(); ++i) {
        if (text[i] != '"') {
            inside += text[i];
        } else if (i + 1 < text.size() && text[i + 1] == '"') {
            // Of a doubled quote the first is added; this step and the loop's own skip both.
            inside += text[i++];
        } else {
            // "a"b is no quoted cell, as a letter follows the closing quote. Place and cell are
            // then still untouched, and toCells() takes the quote as a plain letter.
            const bool ends = i + 1 == text.size() || QStringView(u"\t\r\n").contains(text[i + 1]);
            if (!ends) return false;
            cell = inside;
            place = i + 1;
            return true;
        }
    }
    return false;
}

QList<QStringList> TabText::toCells(const QString& text) {
    QList<QStringList> rows;
    if (text.isEmpty()) return rows;
    // There is a last row with a last cell from here on, which the loop relies on.
    rows << QStringList{QString()};
    for (qsizetype place = 0; place < text.size();) {
        const QChar letter = text[place];
        QString& cell = rows.last().last();
        if (letter == '"' && cell.isEmpty() && takeQuoted(text, place, cell)) continue;
        ++place;
        if (letter == '\t') {
            rows.last() << QString();
        } else if (letter == '\r' || letter == '\n') {
            // CR and LF together are one line end; "a\n\n" gives two rows, "a" and an empty one.
            if (letter == '\r' && place < text.size() && text[place] == '\n') ++place;
            if (place < text.size()) rows << QStringList{QString()}; // a last line end begins no row
        } else {
            cell += letter;
        }
    }
    return rows;
}
