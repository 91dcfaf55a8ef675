// The table of a photo's management values as lines of text: items, then both values in columns, by the
// user's options.
#pragma once

#include <QList>
#include <QString>

class Database;

struct ManagementValue {
    QString item;     // 項目名
    QString design;   // 設計値
    QString measured; // 実測値
};

namespace ManagementValues {

struct Options {
    static constexpr int AutomaticPlaces = 2147483647;
    int style =
        2; // 0 item = design (measured), 1 (design) measured, 2 measured (design), 3 (measured) design
    int places = -3; // decimals; negative: as many, or none when no value has any
    bool titles = false;
    bool noParentheses = false;

    bool isMeasuredFirst() const { return style == 2 || style == 3; }
    static Options stored();
};

// One line in pieces, so that each can have its font: the column (1 item, 2 first value, 3 second value; 0
// blanks that only keep the columns apart) and the text.
struct Piece {
    int column;
    QString text;
};
using Line = QList<Piece>;

QList<Line> lines(const QList<ManagementValue>& table, const Options& options = Options::stored());
QString text(const QList<ManagementValue>& table, const Options& options = Options::stored());

QList<ManagementValue> read(const Database& job, int tableId);

// Nothing but line breaks and tabs.
bool isBlank(const QString& text);
// Of a number, up to nine; -1 for what is none.
int countDecimals(const QString& value);

} // namespace ManagementValues
