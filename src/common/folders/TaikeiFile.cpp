/*
 * Reads and writes the classification as numbered rows of up to five names, under an optional
 * title line. read turns the rows into a tree by joining neighbours that begin alike; make does
 * the writing from rows that are ready.
 */
#include "TaikeiFile.h"

#include "Paths.h"
#include "QuotedRecords.h"
#include "Text.h"

#include <algorithm>

static const QString mark = QStringLiteral(";TITLE:");

// A mark with nothing behind it gives an empty title, not none: the line still isn't a row.
std::optional<QString> TaikeiFile::titleOf(const QString& firstLine) {
    if (!firstLine.startsWith(mark, Qt::CaseInsensitive)) return {};
    return firstLine.sliced(mark.size()).trimmed();
}

// A row goes on below the folders of the row before it, as far as it has their names.
static void add(FolderOutline& tree, const QStringList& names) {
    FolderOutline* place = &tree;
    for (int level = 1; level <= TaikeiFile::levels; ++level) {
        const QString name = names.value(level - 1);
        if (name.isEmpty()) return;
        // Just the last folder is compared, so a name that returns after another one starts a new
        // folder. The fifth level gets a folder for each row, even with equal names.
        if (place->folders.isEmpty() || place->folders.last().name != name || level == TaikeiFile::levels)
            place->folders << FolderOutline{name};
        place = &place->folders.last();
    }
}

FolderOutline TaikeiFile::read(const QString& path) {
    const QString text = Text::fromCp932(Paths::readFile(path));
    const qsizetype end = text.indexOf(u'\n');
    const std::optional<QString> title = titleOf(text.left(end));
    FolderOutline tree;

    // A title without a line break is the whole file, which then has no rows.
    const QString rows = title ? (end < 0 ? QString() : text.sliced(end + 1)) : text;
    for (const QStringList& row : QuotedRecords::read(rows, QuotedRecords::Own))
        if (!row.first().isEmpty()) add(tree, row.mid(1));
    return tree;
}

// True for "a", "", "c"; false for "a", "b", "".
bool TaikeiFile::isCutShort(const QStringList& row) {
    const auto isMissing = [](const QString& name) { return name.isEmpty(); };
    return !std::all_of(std::ranges::find_if(row, isMissing), row.end(), isMissing);
}

QByteArray TaikeiFile::make(const QString& title, const QList<QStringList>& rows, QStringList* unencodable) {
    QString text = title.isEmpty() ? QString() : mark + title + "\r\n";
    int number = 0;
    // The number fills the first cell, without which read would pass over the row.
    for (const QStringList& row : rows)
        text += QString::number(++number) + ',' + QuotedRecords::line(row, QuotedRecords::Own) + "\r\n";
    return Text::toCp932(text, unencodable);
}
