/*
 * Turns dates into texts and back by way of QDate, with the Japanese eras in one table that runs
 * from the newest to an empty entry. Reading normalises the text and tries four patterns in turn;
 * the first that matches decides, even when its numbers make no valid date. The stored form of
 * eight digits has its own strict path, where a month or day out of range carries over instead.
 * Writing walks a pattern in runs of equal letters and looks up the era once.
 */
#include "Dates.h"

#include "Text.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

struct Era {
    QString name;
    QString letter;
    // The first day already belongs to the era. No end is kept: it follows from the entry above.
    QDate begin;
};

// Newest first.
const Era* eras() {
    // The order matters, as eraOf takes the first era that has begun. The empty entry has an
    // invalid date, which is what stops the loops over this table.
    static const Era all[] = {{QStringLiteral("令和"), QStringLiteral("R"), QDate(2019, 5, 1)},
                              {QStringLiteral("平成"), QStringLiteral("H"), QDate(1989, 1, 8)},
                              {QStringLiteral("昭和"), QStringLiteral("S"), QDate(1926, 12, 25)},
                              {QStringLiteral("大正"), QStringLiteral("T"), QDate(1912, 7, 30)},
                              {QStringLiteral("明治"), QStringLiteral("M"), QDate(1868, 1, 1)},
                              {}};
    return all;
}

// The era of a date; the empty one, whose years are those of the calendar, before 明治.
const Era& eraOf(const QDate& date) {
    const Era* era = eras();
    // 2019-04-30 lies before 令和 and moves on to 平成; 2019-05-01 stays at 令和.
    while (era->begin.isValid() && date < era->begin)
        ++era;
    return *era;
}

bool hasHyphens(const QString& date) {
    return date.size() == 10 && date[4] == u'-' && date[7] == u'-';
}

// ASCII digits only. An empty text passes too, so callers also check the length.
bool isNumber(const QString& text) {
    return std::ranges::all_of(text, [](QChar c) { return c >= u'0' && c <= u'9'; });
}

QString padded(int number, qsizetype digits) {
    return QStringLiteral("%1").arg(number, int(digits), 10, QChar(u'0'));
}

// Two digits that lie ahead may be a year of an era: 0 then, which no date has.
int wholeYear(const QString& digits) {
    if (digits.size() > 2) return digits.toInt();
    // "03" becomes 2003. "99" would be 2099, which lies ahead, so it gives 0 and QDate turns
    // invalid.
    const int year = 2000 + digits.toInt();
    return year > QDate::currentDate().year() ? 0 : year;
}

} // namespace

namespace Dates {

QDate parse(const QString& text, int year) {
    // A weekday and a time, as spreadsheets have them behind a date.
    static const QString rest = QStringLiteral(
        R"((?: ?\(?[日月火水木金土](?:曜日?)?\)?)?)"
        R"((?:(?:[ T]|(?<=[日)])) ?\d{1,2}[:時][\d:.時分秒]*(?: ?[AP]M|Z|[-+]\d\d:?\d\d)?)?$)");
    static const QRegularExpression digits(QStringLiteral(R"(^(\d\d|\d{4})(\d\d)(\d\d)$)"));
    // The \2 asks for the same separator twice: 2003/4/1 matches, 2003/4-1 doesn't.
    static const QRegularExpression common(
        QStringLiteral(
            R"(^(?:(\d\d|\d{4}) ?([-/.])(\d{1,2})\2(\d{1,2})|(\d{4}) ?年 ?(\d{1,2})月 ?(\d{1,2})日))") +
        rest);
    static const QRegularExpression japanese(
        QStringLiteral(
            R"(^(明治|大正|昭和|平成|令和|[MTSHR]) ?(\d{1,2}|元)(?:([-/.])(\d{1,2})\3(\d{1,2})|年 ?(\d{1,2})月 ?(\d{1,2})日))") +
        rest);
    // (?| numbers the groups of each alternative from 1 again, so month and day are groups 1 and 2
    // in all three.
    static const QRegularExpression dayOnly(
        QStringLiteral(R"(^(?|(\d{1,2})[-/.](\d{1,2})|(\d{1,2})月 ?(\d{1,2})日|(\d\d)(\d\d))$)"));

    const QString plain = Text::toKeys(text).trimmed().toUpper();
    QRegularExpressionMatch match;
    // Of the two groups at most one has matched and the other is empty, so joining them gives the
    // number of whichever form was written.
    const auto number = [&](int group, int other) {
        return (match.captured(group) + match.captured(other)).toInt();
    };
    match = digits.match(plain);
    if (match.hasMatch())
        return QDate(wholeYear(match.captured(1)), match.captured(2).toInt(), match.captured(3).toInt());
    match = common.match(plain);
    if (match.hasMatch())
        return QDate(wholeYear(match.captured(1) + match.captured(5)), number(3, 6), number(4, 7));
    match = dayOnly.match(plain);
    if (match.hasMatch())
        return year > 0 ? QDate(year, match.captured(1).toInt(), match.captured(2).toInt()) : QDate();

    match = japanese.match(plain);
    if (!match.hasMatch()) return {};
    const Era* era = eras();
    // This loop has no check for the end of the table. It relies on the pattern above admitting
    // just the names and letters of the table, so a new era has to be added in both places.
    while (era->name != match.captured(1) && era->letter != match.captured(1))
        ++era;
    const int ofEra = match.captured(2) == u"元" ? 1 : match.captured(2).toInt();
    // 平成15年 is 1989 + 15 - 1 = 2003. Year 0 of an era is refused.
    return ofEra < 1 ? QDate() : QDate(era->begin.year() + ofEra - 1, number(4, 6), number(5, 7));
}

QDate parseWritten(const QString& text) {
    const QString plain = Text::toNarrow(text).trimmed();
    // parse would read 200903 as 2020-09-03. An empty text counts as digits of the wrong length
    // and is invalid as well.
    return isNumber(plain) && plain.size() != 8 ? QDate() : parse(plain);
}

QString stored(const QDate& date) {
    return date.toString(u"yyyyMMdd");
}

QDate ofStored(const QString& text) {
    // The check comes first because compose accepts nearly any numbers: 20030231 becomes
    // 2003-03-03.
    const bool isStored = text.size() == 8 && isNumber(text);
    return isStored ? compose(text.first(4).toInt(), text.sliced(4, 2).toInt(), text.last(2).toInt())
                    : QDate();
}

QString hyphenated(const QString& stored) {
    if (stored.size() != 8 || !isNumber(stored)) return stored;
    return stored.first(4) + u'-' + stored.sliced(4, 2) + u'-' + stored.last(2);
}

QString withoutHyphens(const QString& shown) {
    return hasHyphens(shown) ? shown.first(4) + shown.sliced(5, 2) + shown.last(2) : shown;
}

QDate compose(int year, int month, int day) {
    // Starting from the first of January keeps addMonths from shortening a day to fit a month; the
    // days are added last and may cross into another month.
    return QDate(year, 1, 1).addMonths(month - 1).addDays(day - 1);
}

int fiscalYear(const QDate& date) {
    // 2004-03-31 goes back to December 2003 and counts as 2003; 2004-04-01 goes back to January
    // 2004.
    return date.addMonths(-3).year();
}

QStringList eraNames() {
    QStringList names;
    for (const Era* era = eras(); era->begin.isValid(); ++era)
        names << era->name;
    return names;
}

QString format(const QDate& date, const QString& pattern) {
    if (!date.isValid()) return {};
    const Era& era = eraOf(date);
    // Before 明治 the era is the empty one: its name and letter add nothing, and e gives the
    // calendar year.
    const int eraYear = era.begin.isValid() ? date.year() - era.begin.year() + 1 : date.year();
    QString text;
    for (qsizetype i = 0; i < pattern.size();) {
        const QChar letter = pattern[i].toLower();
        qsizetype length = 1;
        // A run of one letter, in either case, is one field. So "gee.mm" for 2003-04-01 is read as
        // g, ee, a dot and mm, which gives H15.04.
        while (i + length < pattern.size() && pattern[i + length].toLower() == letter)
            ++length;
        switch (letter.unicode()) {
        case u'y':
            text += length > 2 ? padded(date.year(), 4) : padded(date.year() % 100, 2);
            break;
        case u'm':
            text += padded(date.month(), length);
            break;
        case u'd':
            text += padded(date.day(), length);
            break;
        case u'e':
            text += padded(eraYear, length);
            break;
        case u'g':
            // One g is the letter; more give one character of the name fewer than there are
            // letters, so gg is 平 and ggg 平成.
            text += length == 1 ? era.letter : era.name.left(length - 1);
            break;
        default:
            text += pattern.mid(i, length);
        }
        i += length;
    }
    return text;
}

} // namespace Dates
