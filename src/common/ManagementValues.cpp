/*
 * Turns a table of management values into aligned text lines. The style decides which value comes
 * first, then all values are brought to a common number of decimals, the columns are measured, and
 * each row is composed into pieces. The order matters, since widths must be taken from the final
 * texts, headings included. The plain text is the same pieces joined together.
 */
#include "ManagementValues.h"

#include "Database.h"
#include "Text.h"
#include "basRegCtrlEx.h"

#include <algorithm>
#include <cmath>

namespace ManagementValues {

namespace {

struct Row {
    QString item, first, second;
};

// A fixed option of 0 or more is capped at 9. For the values 12 and 3.5, AutomaticPlaces gives 1,
// the most found, while -3 gives 3 because at least one value has decimals; for 12 and 3 both give
// 0. Texts that are no number count as -1 and so change nothing.
int placesOf(const QList<Row>& rows, int option) {
    if (option >= 0 && option != Options::AutomaticPlaces) return qMin(option, 9);
    int most = 0;
    for (const Row& row : rows)
        most = std::max({most, countDecimals(row.first), countDecimals(row.second)});
    if (option == Options::AutomaticPlaces) return most;
    return most > 0 ? qMin(-option, 9) : 0;
}

// Text that is no finite number comes back unchanged, untrimmed. 0.125 to two places is scaled to
// 12.5, rounded to 13 and gives 0.13.
QString formatted(const QString& value, int places) {
    bool isNumber = false;
    const double number = value.trimmed().toDouble(&isNumber);
    if (!isNumber || !std::isfinite(number)) return value;
    const double scale = std::pow(10, places); // halves away from zero, as they were typed
    return QString::number(std::round(number * scale) / scale, 'f', places);
}

// Widths are in the units of Text::byteLength, not in characters. Text wider than its column gets
// no padding.
QString padding(qsizetype width, const QString& text = {}) {
    return QString(qMax<qsizetype>(width - Text::byteLength(text), 0), u' ');
}

QString rightAligned(const QString& text, qsizetype width) {
    return padding(width, text) + text;
}

struct Widths {
    qsizetype item = 0, first = 0, second = 0;
};

// For item A with the values 10 and 9, styles 0 and 2 give "A = 10(9)", styles 1 and 3 "A =
// (10)9". Without parentheses, blanks of the same width replace them and the equals sign, so the
// columns stay where they were.
Line composed(const Row& row, const Widths& widths, const Options& options) {
    const QString separator = options.titles ? "=" : " = ";
    const QString equals = options.noParentheses ? QString(separator.size(), u' ') : separator;
    const QString open = options.noParentheses ? " " : "(", close = options.noParentheses ? " " : ")";
    const QString item = row.item + padding(widths.item, row.item) + equals;
    const Piece first = row.first.isEmpty() ? Piece{0, padding(widths.first)}
                                            : Piece{2, rightAligned(row.first, widths.first)};
    const Piece second{3, rightAligned(row.second, widths.second)};

    const bool firstInParentheses = options.style == 1 || options.style == 3;
    if (!firstInParentheses) {
        if (row.second.isEmpty()) return {{1, item}, first};
        return {{1, item}, first, {1, open}, second, {1, close}};
    }
    // When the first value is missing but other rows have one, blanks stand for the value and for
    // both parentheses: a width of 5 makes 7 blanks. That keeps the second column in line.
    Line line;
    if (!row.first.isEmpty())
        line = {{1, item + open}, first, {1, close}};
    else if (widths.first > 0)
        line = {{1, item}, {0, ' ' + first.text + ' '}};
    else
        line = {{1, item}};
    if (!row.second.isEmpty()) line << second;
    return line;
}

} // namespace

Options Options::stored() {
    const auto option = [](const char* name, int fallback) {
        return basRegCtrlEx::GetAppSettingLong("Options", name, fallback);
    };
    return {option("KanriValueStyle", 2), option("KanriValuePlace", -3), option("KanriColTitle", 0) != 0,
            option("KanriNoParentheses", 0) != 0};
}

QList<Line> lines(const QList<ManagementValue>& table, const Options& options) {
    // The headings go through this too, so they change sides together with the values.
    const auto row = [&options](const ManagementValue& value) {
        return options.isMeasuredFirst() ? Row{value.item, value.measured, value.design}
                                         : Row{value.item, value.design, value.measured};
    };
    QList<Row> rows;
    for (const ManagementValue& value : table)
        rows << row(value);
    // Counted on the values as stored, before rounding, and over both columns together.
    const int places = placesOf(rows, options.places);
    for (Row& each : rows) {
        each.first = formatted(each.first, places);
        each.second = formatted(each.second, places);
    }
    if (options.titles) rows.prepend(row({"項目名", "設計値", "実測値"}));

    Widths widths;
    for (const Row& each : rows) {
        widths.item = qMax(widths.item, Text::byteLength(each.item));
        widths.first = qMax(widths.first, Text::byteLength(each.first));
        widths.second = qMax(widths.second, Text::byteLength(each.second));
    }
    QList<Line> result;
    // Rows with nothing to show are dropped. The item is not trimmed, so one of blanks alone keeps
    // its row.
    for (const Row& each : rows)
        if (!each.item.isEmpty() || !each.first.trimmed().isEmpty() || !each.second.trimmed().isEmpty())
            result << composed(each, widths, options);
    return result;
}

QString text(const QList<ManagementValue>& table, const Options& options) {
    QStringList texts;
    for (const Line& line : lines(table, options)) {
        QString text;
        for (const Piece& piece : line)
            text += piece.text;
        texts << text;
    }
    return texts.join("\r\n");
}

QList<ManagementValue> read(const Database& job, int tableId) {
    QList<ManagementValue> table;
    Query row(job, "SELECT Komoku, Sekkei, Jissoku FROM tPicInfoTableRow WHERE KanriID = ? ORDER BY ID",
              {tableId});
    while (row.next())
        table.append({row.text(0), row.text(1), row.text(2)});
    return table;
}

// An empty text is blank as well, but one with a space is not.
bool isBlank(const QString& text) {
    return std::ranges::all_of(text, [](QChar c) { return c == u'\r' || c == u'\n' || c == u'\t'; });
}

// The last place with a digit other than zero counts, so "1.50" has 1 and "1.05" has 2. Rounding
// at each step absorbs the inexactness of binary fractions; a digit that was rounded up too early
// is corrected at the next place, as in 0.96: 10, then 96.
int countDecimals(const QString& value) {
    bool isNumber = false;
    const double number = value.trimmed().toDouble(&isNumber);
    if (!isNumber) return -1;
    int decimals = 0;
    double scaled = std::abs(number);
    for (int place = 1; place <= 9; ++place) {
        scaled *= 10;
        // Stops where the scaled number leaves the int range: 300.5 is examined up to six places.
        // Written as a negation, the test also ends the loop for NaN.
        if (!(scaled <= 2147483647.0)) break;
        if (std::llround(scaled) % 10 != 0) decimals = place;
    }
    return decimals;
}

} // namespace ManagementValues
