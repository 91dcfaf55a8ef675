// Text files made of lines of fields, where a field may stand in quotes.
#pragma once

#include <QByteArray>
#include <QList>
#include <QString>
#include <QStringList>

namespace QuotedRecords {

using Rows = QList<QStringList>;

enum Dialect {
    // Our own files, as they are on every system: each field in quotes, a comma between fields. A quote
    // inside
    // a field stands as it is.
    Own,
    // As spreadsheets write them: quotes only where a field needs them, and doubled inside it.
    Commas,
    Tabs,
    Clipboard, // the same, but a field that needs no quotes has them as part of its text
};

// One line, without its end.
QString line(const QStringList& fields, Dialect dialect);
// Lines end at CR LF, CR or LF; an empty one has one empty field.
Rows read(const QString& text, Dialect dialect);

enum Encoding { ShiftJis, Utf8, Utf16 };

// What a file holds, CR LF behind each line. What Shift_JIS lacks is left out and, when asked for, listed.
QByteArray toFile(const Rows& rows, Dialect dialect, Encoding encoding = ShiftJis,
                  QStringList* unencodable = nullptr);
// Our own files are Shift_JIS; those of spreadsheets are decoded.
Rows fromFile(const QByteArray& content, Dialect dialect);
// What any text file from elsewhere holds. Its encoding shows in its first bytes, or in being valid UTF-8;
// else it is Shift_JIS, which is told when asked for.
QString decoded(const QByteArray& content, bool* isShiftJis = nullptr);

} // namespace QuotedRecords
