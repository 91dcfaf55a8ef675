#include "SewageItems.h"

#include "JobRecord.h"
#include "Text.h"

// The text up to the separator, which goes too; without one all of it. Line breaks don't count.
static QString takeItem(QString& text, qsizetype end) {
    const QString item = end < 0 ? text : text.left(end);
    text = end < 0 ? QString() : text.mid(end + 1);
    return QString(item).remove('\n');
}

// City, project code and price, separated by commas, and after a comma or a line break what the reserve
// itself held. Other texts have commas, too: those stay.
void SewageItems::takeFromReserve(JobRecord& record) {
    constexpr int longestCode = 9, longestPrice = 15;
    for (const char* column : {"RsvGroupJS", "RsvProCodeJS", "ContractPrice"})
        if (!record.columns.value(column).isEmpty()) return;
    QStringList lines;
    for (const QStringList& row : std::as_const(record.lists["tManageReserve"]))
        lines << row;
    QString text = lines.join('\n');
    if (!text.contains(',')) return;

    const QString city = takeItem(text, text.indexOf(','));
    const bool hasPrice = text.contains(',');
    const QString code = takeItem(text, text.indexOf(','));
    if (code.size() > longestCode || Text::byteLength(code) > code.size()) return;

    record.columns["RsvGroupJS"] = city;
    record.columns["RsvProCodeJS"] = code;
    if (hasPrice) {
        const qsizetype comma = text.indexOf(','), lineBreak = text.indexOf('\n');
        const bool atLineBreak =
            lineBreak >= 0 && lineBreak < longestPrice && (comma < 0 || lineBreak < comma);
        record.columns["ContractPrice"] = takeItem(text, atLineBreak ? lineBreak : comma);
    }
    QList<QStringList>& reserve = record.lists["tManageReserve"];
    reserve.clear();
    for (const QString& line : text.split('\n', Qt::SkipEmptyParts))
        reserve << QStringList(line);
}
