/*
 * Converts tables of an item, a design value and a measured value into aligned text or RTF, and
 * parses such text back into rows. Both outputs go through linesOf, which formats the numbers,
 * measures the columns and returns pieces marked with their column; plain text joins the pieces,
 * while rich text also gives each one its font. A Style, filled from the options, sets the order
 * of the values, parentheses, titles and decimals. The parser uses the current Style too, so a
 * text is split correctly only while the order it was written with is still in force.
 */
#include "mdlKanriGridMain.h"

#include "KanriTables.h"
#include "Options.h"
#include "Text.h"
#include "mdlFontSetting.h"

#include <QRegularExpression>

#include <algorithm>
#include <array>
#include <climits>
#include <cmath>

namespace mdlKanriGridMain {
namespace {

const QString lineBreak = QStringLiteral("\r\n");
// Upper limit for decimals, both when counting them and when applying an option.
constexpr int mostDecimals = 9;

// --- numbers, as decimals: what is exact in the text stays exact -----------------------------------------

struct Number {
    bool isNegative = false;
    QString whole;
    QString fraction;
};

// Accepts an optional sign, digits and an optional fraction, with at least one digit in all: ".5"
// and "5." are numbers, "-" and "." are not. Exponents and units don't match, so such cells are
// later left as they stand.
std::optional<Number> numberOf(const QString& text) {
    static const QRegularExpression form(R"(^\s*([+-]?)(\d*)(?:\.(\d*))?\s*$)");
    const auto match = form.match(text);
    if (!match.hasMatch() || match.capturedLength(2) + match.capturedLength(3) == 0) return {};
    return Number{match.captured(1) == u"-", match.captured(2), match.captured(3)};
}

// Halves are rounded away from zero: 2.0005 to three places is 2.001.
QString rounded(const Number& number, int places) {
    // Works on the digits as text, since a double would bring binary rounding errors. The leading
    // 0 takes the last carry: 9.996 to two places starts as 0999, becomes 1000 and is returned as
    // 10.00. It also stops the loop below, as it is never a 9.
    QString digits = u'0' + number.whole + number.fraction.leftJustified(places, u'0').left(places);
    if (number.fraction.size() > places && number.fraction[places] >= u'5') {
        qsizetype last = digits.size() - 1;
        for (; digits[last] == u'9'; --last)
            digits[last] = u'0';
        digits[last] = QChar(digits[last].unicode() + 1);
    }
    // A value that rounds to zero loses its minus: -0.04 to one place is 0.0.
    const bool isZero = std::ranges::all_of(digits, [](QChar digit) { return digit == u'0'; });
    QString whole = digits.chopped(places);
    while (whole.size() > 1 && whole.startsWith(u'0'))
        whole.remove(0, 1);
    return (number.isNegative && !isZero ? QStringLiteral("-") : QString()) + whole +
           (places > 0 ? u'.' + digits.right(places) : QString());
}

// --- from the table to lines -----------------------------------------------------------------------------

enum Column { Item, First, Second };
using Cells = std::array<QString, 3>;

// The font is named by column here and resolved to a real one in ConvertGridToPieces.
struct Piece {
    QString text;
    Column font;
};
using Line = QList<Piece>;

Cells cellsOf(const PicInfo3KanriRow& row, const Style& style) {
    return style.isMeasuredFirst() ? Cells{row.Komoku, row.Jissoku, row.Sekkei}
                                   : Cells{row.Komoku, row.Sekkei, row.Jissoku};
}

int decimalsOf(const QList<PicInfo3KanriRow>& rows, int option) {
    // An option from 0 up is a fixed number of places. INT_MAX has to be kept out of this case, as
    // it asks for as many places as the table's values need.
    if (option >= 0 && option != INT_MAX) return std::min(option, mostDecimals);
    int most = 0;
    for (const PicInfo3KanriRow& row : rows)
        for (const QString& value : {row.Sekkei, row.Jissoku})
            most = std::max(most, CountDecimals(value));
    if (option == INT_MAX) return most;
    // A negative option applies only when some value has a non-zero decimal. With -3, a table of
    // 1.5 and 2 gets three places, while one of 1 and 2.00 gets none. The result is never
    // negative, which rounded relies on.
    return most > 0 ? -std::max(option, -mostDecimals) : 0;
}

// Pads the cells to the column widths, which must have been measured with Text::byteLength as
// well, or the columns won't line up.
Line lineOf(const Cells& cells, const std::array<qsizetype, 3>& widths, const Style& style) {
    const auto blanks = [](qsizetype count) { return QString(count, u' '); };
    const auto atRight = [&](Column column) {
        return blanks(widths[column] - Text::byteLength(cells[column])) + cells[column];
    };
    const bool hasFirst = !cells[First].isEmpty(), hasSecond = !cells[Second].isEmpty();
    const QString open = style.hasParentheses ? "(" : " ", close = style.hasParentheses ? ")" : " ";
    QString separator = style.hasTitles ? "=" : " = ";
    // Blanks of the same length replace the sign, so the spacing is the same with and without
    // parentheses.
    if (!style.hasParentheses) separator.fill(u' ');

    Line line{{cells[Item] + blanks(widths[Item] - Text::byteLength(cells[Item])) + separator, Item}};
    if (style.isFirstInParentheses()) {
        // A missing first value leaves a gap of its width plus 2 for the parentheses, so that the
        // second value stays in its column. When the whole column is empty, no gap is made.
        if (hasFirst)
            line << Line{{open, Item}, {atRight(First), First}, {close, Item}};
        else if (widths[First] > 0)
            line << Piece{blanks(widths[First] + 2), Item};
        if (hasSecond) line << Piece{atRight(Second), Second};
    } else {
        // An empty first value still yields its padding, set in the item's font.
        line << Piece{atRight(First), hasFirst ? First : Item};
        if (hasSecond) line << Line{{open, Item}, {atRight(Second), Second}, {close, Item}};
    }
    return line;
}

QList<Line> linesOf(const QList<PicInfo3KanriRow>& rows, const Style& style) {
    const int decimals = decimalsOf(rows, style.decimals);
    QList<Cells> table;
    // The titles go through cellsOf like a row, so they follow the order of the values, and they
    // count for the widths below.
    if (style.hasTitles) table << cellsOf({"項目名", "設計値", "実測値"}, style);
    for (const PicInfo3KanriRow& row : rows) {
        Cells cells = cellsOf(row, style);
        // All numbers of the table get the same places, which lines up their decimal points; other
        // texts stay unchanged. This must come before the widths are measured.
        for (const Column column : {First, Second})
            if (const auto number = numberOf(cells[column])) cells[column] = rounded(*number, decimals);
        table << cells;
    }

    std::array<qsizetype, 3> widths{};
    for (const Cells& cells : table)
        for (const Column column : {Item, First, Second})
            widths[column] = std::max(widths[column], Text::byteLength(cells[column]));

    QList<Line> lines;
    for (const Cells& cells : table)
        if (!cells[Item].isEmpty() || !cells[First].trimmed().isEmpty() || !cells[Second].trimmed().isEmpty())
            lines << lineOf(cells, widths, style);
    return lines;
}

// --- from lines to the table -----------------------------------------------------------------------------

// The first blank from a place on that doesn't belong to the run of blanks there; -1 without one.
qsizetype FindSpaceAfterRun(QStringView text, qsizetype from) {
    while (from < text.size() && text[from] == u' ')
        ++from;
    return text.indexOf(u' ', from);
}

class Parser {
public:
    // Each replacement swaps one character for one, so a position found in m_signs is valid in
    // m_text too. Signs are searched in the former and values cut from the latter, which keeps
    // full-width characters in the values. The text is held by reference and must outlive the
    // parser.
    explicit Parser(const QString& text) : m_text(text), m_signs(text) {
        // Signs count in their full-width forms too.
        for (const auto& [wide, narrow] :
             {std::pair(u'＝', u'='), {u'（', u'('}, {u'）', u')'}, {u'　', u' '}})
            m_signs.replace(wide, narrow);
    }

    QList<PicInfo3KanriRow> rows() const {
        QList<PicInfo3KanriRow> rows;
        // The pair comes first so that \r\n ends one line, not two.
        static const QRegularExpression lineEnd("\r\n|\r|\n");
        qsizetype start = 0;
        while (start < m_text.size()) {
            const auto match = lineEnd.match(m_text, start);
            const qsizetype end = match.hasMatch() ? match.capturedStart() : m_text.size();
            const QStringView line = QStringView(m_text).sliced(start, end - start);
            // Only the very first line can be a title; it is dropped along with the line breaks
            // after it. Elsewhere an empty line gives an empty row.
            const bool isTitle =
                start == 0 && line.contains(u"項目") && line.contains(u"設計") && line.contains(u"実測");
            if (!isTitle) rows << row(start, end);
            start = match.hasMatch() ? match.capturedEnd() : end;
            while (isTitle && start < m_text.size() && (m_text[start] == u'\r' || m_text[start] == u'\n'))
                ++start;
        }
        return rows;
    }

private:
    QString part(qsizetype from, qsizetype to) const { return m_text.sliced(from, to - from).trimmed(); }

    // The separators are looked for in the rest of the text: a table that uses them uses them in some line.
    PicInfo3KanriRow row(qsizetype start, qsizetype end) const {
        qsizetype separator = m_signs.indexOf(u'=', start);
        const bool hasSign = separator >= 0;
        if (!hasSign) separator = FindSpaceAfterRun(m_signs, start);
        // A separator beyond the line's end belongs to a later line, so this whole line becomes
        // the item.
        if (separator < 0 || separator >= end) return {part(start, end), {}, {}};

        const auto [first, second] = values(separator + 1, end, hasSign);
        const QString item = part(start, separator);
        // Undoes the ordering of cellsOf: values returns them by position, the row stores them by
        // meaning.
        return m_style.isMeasuredFirst() ? PicInfo3KanriRow{item, second, first}
                                         : PicInfo3KanriRow{item, first, second};
    }

    // The value in column 2 and the one in column 3.
    std::pair<QString, QString> values(qsizetype start, qsizetype end, bool hasSign) const {
        const bool isFirstInParentheses = m_style.isFirstInParentheses();
        // What stands outside the parentheses is the second value of such a line, also when it is the only
        // one.
        const auto only = [&](const QString& value) {
            return isFirstInParentheses && hasSign ? std::pair(QString(), value)
                                                   : std::pair(value, QString());
        };
        qsizetype open = m_signs.indexOf(u'(', start);
        if (isFirstInParentheses && open >= 0) {
            // Text before the parenthesis doesn't fit this form, so everything after the separator
            // is kept as one value.
            if (open >= end || !part(start, open).isEmpty()) return only(part(start, end));
            const qsizetype close = m_signs.indexOf(u')', open);
            // Without a closing parenthesis the rest of the line is the first value.
            if (close < 0 || close >= end) return {part(open + 1, end), {}};
            return {part(open + 1, close), part(close + 1, end)};
        }
        // Only when no parenthesis follows anywhere do blanks divide the values. Otherwise "L =
        // 5.0 (5.1)" splits at the parenthesis into 5.0 and 5.1.
        if (open < 0) open = FindSpaceAfterRun(m_signs, start);
        if (open < 0 || open >= end) return only(part(start, end));
        const bool isClosed = m_signs.sliced(open, end - open).trimmed().endsWith(u')');
        QString second = part(open + 1, end);
        // The closing sign is one character in either width, so dropping one is enough.
        if (isClosed) second = second.chopped(1).trimmed();
        return {part(start, open), second};
    }

    const QString& m_text;
    QString m_signs; // the text with half-width signs
    Style m_style;
};

} // namespace

// Takes a snapshot of the options, so each new Style sees their current values. The option for
// parentheses is a negative one, hence the inversion.
Style::Style()
    : order(Options::value(Option::KanriValueStyle)),
      decimals(Options::value(Option::KanriValuePlace)),
      hasTitles(Options::isOn(Option::KanriColTitle)),
      hasParentheses(!Options::isOn(Option::KanriNoParentheses)) {}

bool IsMeasuredFirst() {
    return Style().isMeasuredFirst();
}

bool HasGridText(const QList<PicInfo3KanriRow>& rows) {
    return std::ranges::any_of(rows, [](const PicInfo3KanriRow& row) {
        return HasRichText(row.Komoku) || HasRichText(row.Sekkei) || HasRichText(row.Jissoku);
    });
}

bool HasRichText(const QString& text) {
    return !text.trimmed().isEmpty();
}

bool IsBlankText(const QString& text) {
    // Spaces count as content here, unlike in HasRichText: for " " both functions return false. An
    // empty text is blank.
    return std::ranges::all_of(text, [](QChar c) { return c == u'\r' || c == u'\n' || c == u'\t'; });
}

// Gives the place of the last non-zero decimal, so "1.0500" has 2, and -1 for a text that isn't a
// number.
int CountDecimals(const QString& text) {
    const auto number = numberOf(text);
    if (!number) return -1;
    int count = 0;
    double scaled = std::abs(text.toDouble());
    for (int i = 0; i < std::min<int>(mostDecimals, number->fraction.size()); ++i) {
        scaled *= 10;
        // Stops once the scaled value exceeds INT_MAX: 12345678.125 counts 2 decimals, because the
        // third step would pass the limit.
        if (scaled > INT_MAX) break; // so many digits are noise
        if (number->fraction[i] != u'0') count = i + 1;
    }
    return count;
}

QString FormatValue(const QString& text) {
    const std::optional<Number> number = numberOf(text);
    if (!number) return text;
    const int option = Options::value(Option::KanriValuePlace);
    // "As many as there are" is a choice for lines, which are made of the whole table.
    const int decimals = option == INT_MAX ? 3 : std::min(std::abs(option), mostDecimals);
    return rounded(*number, decimals);
}

QString ConvertGridToText(const KanriTable& table) {
    QStringList lines;
    for (const Line& pieces : linesOf(table.KanriRows, Style())) {
        QString line;
        for (const Piece& piece : pieces)
            line += piece.text;
        lines << line;
    }
    return lines.join(lineBreak);
}

QList<RichText::Piece> ConvertGridToPieces(const KanriTable& table, const Style& style) {
    const bool measured = style.isMeasuredFirst();
    // Indexed by Column, so the order must match that of cellsOf.
    const CFont* fonts[] = {&table.FontKomoku, measured ? &table.FontJissoku : &table.FontSekkei,
                            measured ? &table.FontSekkei : &table.FontJissoku};
    QList<RichText::Piece> text;
    for (const Line& line : linesOf(table.KanriRows, style)) {
        if (!text.isEmpty()) text << RichText::Piece{lineBreak, table.FontKomoku};
        for (const Piece& piece : line)
            text << RichText::Piece{piece.text, *fonts[piece.font]};
    }
    return text;
}

QString ConvertGridToRTF(const KanriTable& table) {
    return RichText::fromPieces(ConvertGridToPieces(table));
}

QList<PicInfo3KanriRow> ConvertTextToGrid(const QString& text) {
    return Parser(text).rows();
}

bool LosesDigits(const QString& text, const QList<PicInfo3KanriRow>& rows) {
    // Uses the same decimals as the output, so 1.234 counts as cut when two places are shown.
    // Texts that aren't numbers count as -1 and never do.
    const int shown = decimalsOf(rows, Options::value(Option::KanriValuePlace));
    const auto isCut = [shown](const PicInfo3KanriRow& row) {
        return std::max(CountDecimals(row.Sekkei), CountDecimals(row.Jissoku)) > shown;
    };
    // A text that differs from the generated one doesn't count, since its digits weren't cut by
    // the table's formatting.
    return std::ranges::any_of(rows, isCut) &&
           (IsBlankText(text) || text == ConvertGridToText({rows, {}, {}, {}}));
}

QString DigitsNotice() {
    // Takes the caption only up to its first parenthesis.
    const QString option = Options::info(Option::KanriValuePlace).control.caption.section(u'(', 0, 0);
    return QString("施工管理値の表では、数値の小数点以下が一部省かれます。"
                   "すべて載せるには、オプションの「%1」を変更してください。")
        .arg(option);
}

QString MakeKanriGridText(const Database& job, int tableId) {
    return ConvertGridToText({KanriTables::readRows(job, tableId), {}, {}, {}});
}

QString DeliveredValues(const Database& job, const QString& text, int tableId) {
    // An existing text has priority; the table fills in only for a blank one, and only with a
    // table id and the option switched on.
    if (!IsBlankText(text) || tableId == 0 || !Options::isOn(Option::KanriTableUseXML)) return text;
    return MakeKanriGridText(job, tableId);
}

QString MakeKanriGridRTF(const Database& job, int tableId, bool thumbnail) {
    // An id without a table falls back to the empty one, so the result is still RTF.
    KanriTable table = KanriTables::read(job, {tableId}).value(tableId, KanriTables::empty());
    // Thumbnails replace the fonts in this local table only; a font that isn't available becomes a
    // default CFont.
    if (thumbnail) {
        table.FontKomoku = mdlFontSetting::GetThumbnailItemFont(28).value_or(CFont());
        table.FontSekkei = mdlFontSetting::GetThumbnailItemFont(29).value_or(CFont());
        table.FontJissoku = mdlFontSetting::GetThumbnailItemFont(30).value_or(CFont());
    }
    return ConvertGridToRTF(table);
}

} // namespace mdlKanriGridMain
