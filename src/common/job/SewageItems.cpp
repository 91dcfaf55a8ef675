#include "SewageItems.h"

#include "JobRecord.h"

#include <QRegularExpression>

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

// Other texts have commas, too: those stay. A code has nine letters, as no date has with its points.
static bool areItems(const SewageItems::Items& items) {
    static const QRegularExpression code("^[A-Za-z0-9-]{9}$"), price("^[0-9]*$");
    return code.match(items.code.trimmed()).hasMatch() && price.match(items.price.trimmed()).hasMatch();
}

void SewageItems::takeFromReserve(JobRecord& record) {
    for (const char* column : {"RsvGroupJS", "RsvProCodeJS", "ContractPrice"})
        if (!record.columns.value(column).isEmpty()) return;
    QStringList lines;
    for (const QStringList& row : std::as_const(record.lists["tManageReserve"]))
        lines << row;
    const QString text = lines.join('\n');
    if (!text.contains(',')) return;

    const Items items = split(text);
    if (!areItems(items)) return;

    record.columns["RsvGroupJS"] = items.city;
    record.columns["RsvProCodeJS"] = items.code;
    record.columns["ContractPrice"] = items.price;
    QList<QStringList>& reserve = record.lists["tManageReserve"];
    reserve.clear();
    for (const QString& line : items.rest.split('\n', Qt::SkipEmptyParts))
        reserve << QStringList(line);
}
