/*
 * Turns the bytes of a table into paths of names. The content is kept, so read can parse it again
 * with another separator; rows works on the parsed lines and can be asked again for another first
 * line without a new parse.
 */
#include "TaikeiSource.h"

#include "Failure.h"
#include "TaikeiFile.h"

#include <QRegularExpression>

#include <algorithm>

using QuotedRecords::Rows;

// Workbooks and pictures have such characters near their beginnings.
static bool isText(const Rows& rows) {
    return std::ranges::all_of(rows, [](const QStringList& row) {
        return std::ranges::all_of(row, [](const QString& field) {
            return std::ranges::all_of(field, [](QChar letter) {
                return letter >= u' ' || letter == u'\t' || letter == u'\n' || letter == u'\r' ||
                       letter == u'\x1a';
            });
        });
    });
}

// A classification file numbers its rows.
static bool isNumbered(const Rows& rows) {
    // The rows must count 1, 2, 3 without a gap, each with one field more than there are levels.
    // After 1, 2, 4 the check fails and the first column is taken for names.
    int number = 0;
    return !rows.isEmpty() && std::ranges::all_of(rows, [&](const QStringList& row) {
        return row.size() == TaikeiFile::levels + 1 && row.first().toInt() == ++number;
    });
}

static Rows withoutEmptyLines(const Rows& lines) {
    Rows kept;
    // Only a row of a single empty field goes. A row of several blank cells stays and counts as a
    // line, until rows passes over it.
    std::ranges::copy_if(lines, std::back_inserter(kept),
                         [](const QStringList& row) { return row != QStringList{QString()}; });
    return kept;
}

// Only a classification file has all names in quotes.
static bool isClassificationFile(const QByteArray& content) {
    // Latin-1 makes one character of each byte, so the pattern works before the text is decoded. A
    // start like 1,"a"," fits, 1,a, doesn't.
    static const QRegularExpression beginning("^(;TITLE:[^\r\n]*\r\n)?1,\"[^\"\r\n]*\",\"");
    return beginning.match(QString::fromLatin1(content.left(2000))).hasMatch();
}

void TaikeiSource::read(QuotedRecords::Dialect separator) {
    const bool isOwn = separator == QuotedRecords::Commas && isClassificationFile(m_content);
    Rows lines = QuotedRecords::fromFile(m_content, isOwn ? QuotedRecords::Own : separator);
    if (!isText(lines))
        throw Failure(
            Failure::BadFileMode,
            "このファイルはテキストファイルではありません。\n表計算ソフトで表を開き、[名前を付けて保存] "
            "でファイルの種類に CSV を選んで保存したファイルを指定してください。");

    m_title.clear();
    if (!lines.isEmpty() && lines.first().first().startsWith(u';')) {
        // Commas in the title had split it into fields, so they are put back: ;A,B,,, ends as
        // ;A,B.
        QString line = lines.takeFirst().join(u',');
        while (line.endsWith(u',')) // the empty cells beside it
            line.chop(1);
        m_title = TaikeiFile::titleOf(line).value_or(line.sliced(1));
    }
    // The title and the empty lines have to be gone before isNumbered counts.
    m_lines = withoutEmptyLines(lines);
    if (!isNumbered(m_lines)) return;
    for (QStringList& row : m_lines)
        row.removeFirst();
}

QList<QStringList> TaikeiSource::rows(int firstLine) const {
    QList<QStringList> rows;
    // Lines count from 1, so 3 skips two; a number beyond the end gives no rows.
    for (const QStringList& line : m_lines.mid(std::max(firstLine, 1) - 1)) {
        QStringList names = line.mid(0, TaikeiFile::levels);
        if (std::ranges::all_of(names, [](const QString& name) { return name.trimmed().isEmpty(); }))
            continue;
        // Short rows get blank names at the end. The loop below fills leading blanks: after A, B,
        // C a row with blank, blank, D becomes A, B, D. It stops in time because rows without any
        // text were passed over above.
        names.resize(TaikeiFile::levels);
        // Merged cells have their text in the first row only.
        if (!rows.isEmpty())
            for (int level = 0; names[level].trimmed().isEmpty(); ++level)
                names[level] = rows.last()[level];
        rows << names;
    }
    return rows;
}
