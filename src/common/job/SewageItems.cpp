#include "SewageItems.h"

#include "JobRecord.h"
#include "Text.h"

// The text up to the separator, which goes too; without one all of it. Line breaks don't count.
static QString takeItem(QString& text, qsizetype end) {
    const QString item = end < 0 ? text : text.left(end);
    text = end < 0 ? QString() : text.mid(end + 1);
    return QString(item).remove('\n');
}

SewageItems::Items SewageItems::split(QString text) {
    constexpr int longestPrice = 15;
    Items items;
    items.city = takeItem(text, text.indexOf(','));
    items.code = takeItem(text, text.indexOf(','));
    const qsizetype comma = text.indexOf(','), lineBreak = text.indexOf('\n');
    const bool atLineBreak = lineBreak >= 0 && lineBreak < longestPrice && (comma < 0 || lineBreak < comma);
    items.price = takeItem(text, atLineBreak ? lineBreak : comma);
    items.rest = text;
    return items;
}

// Other texts have commas, too: those stay.
void SewageItems::takeFromReserve(JobRecord& record) {
    constexpr int longestCode = 9;
    for (const char* column : {"RsvGroupJS", "RsvProCodeJS", "ContractPrice"})
        if (!record.columns.value(column).isEmpty()) return;
    QStringList lines;
    for (const QStringList& row : std::as_const(record.lists["tManageReserve"]))
        lines << row;
    const QString text = lines.join('\n');
    if (!text.contains(',')) return;

    const auto [city, code, price, rest] = split(text);
    if (code.size() > longestCode || Text::byteLength(code) > code.size()) return;

    record.columns["RsvGroupJS"] = city;
    record.columns["RsvProCodeJS"] = code;
    record.columns["ContractPrice"] = price;
    QList<QStringList>& reserve = record.lists["tManageReserve"];
    reserve.clear();
    for (const QString& line : rest.split('\n', Qt::SkipEmptyParts))
        reserve << QStringList(line);
}
