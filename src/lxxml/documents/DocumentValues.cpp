#include "DocumentValues.h"

#include "Dates.h"
#include "Text.h"

namespace DocumentValues {

QString eraYear(const QString& year) {
    const QDate date = Dates::parse(year + "/01/01");
    return date.isValid() ? Dates::format(date, "gggee年度") : QString();
}

QString date(const QString& text, TextForm form, bool* isDate) {
    if (isDate) *isDate = true;
    if (text.size() != 8) return text;
    const QDate day = Dates::ofStored(text);
    if (!day.isValid()) {
        if (isDate) *isDate = false;
        return text;
    }
    return Dates::format(day, form == TextForm::KanjiDate ? "yyyy年mm月dd日" : "yyyy-mm-dd");
}

QString orderYear(const QString& year) {
    bool isNumber = false;
    year.toDouble(&isNumber);
    return isNumber ? eraYear(year) : year;
}

EngagementName splitEngagementName(const QString& name) {
    const QString era = "平成", end = "年度";
    const qsizetype from = name.indexOf(era);
    const qsizetype to = name.indexOf(end);
    if (from < 0 || to <= from + era.size()) return {{}, name};
    const int year =
        int(Text::leadingNumber(QStringView(name).sliced(from + era.size(), to - from - era.size())));
    return {QString("%1%2%3").arg(era).arg(year % 100, 2, 10, QChar('0')).arg(end),
            (name.first(from) + name.sliced(to + end.size())).trimmed()};
}

} // namespace DocumentValues
