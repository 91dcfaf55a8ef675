/*
 * Turns what the job and the program hold into the wording of a delivery file. The functions keep
 * no changing state, so DocumentWalk may call them in any order. A text that can't be read as a
 * date or a year is no error here: it comes back as it is, or empty.
 */
#include "DocumentValues.h"

#include "Dates.h"
#include "Text.h"
#include "basFileVersion.h"
#include "basRegCtrlEx.h"
#include "mdlKanriGridMain.h"
#include "mdlLX6App.h"
#include "mdlXMLDateFormat.h"

#include <QCoreApplication>
#include <QRegularExpression>

namespace DocumentValues {

// The first of January settles the era: 2019 gives 平成31年度, since 令和 began in May of that year.
QString eraYear(const QString& year) {
    const QDate date = Dates::parse(year + "/01/01");
    return date.isValid() ? Dates::format(date, "gggee年度") : QString();
}

QString yearOfEra(const QString& text) {
    // 年度 gives way to 年1月1日, which makes a whole date for parse().
    const QDate date = Dates::parse(QString(text).replace("年度", "年1月1日"));
    return date.isValid() ? QString::number(date.year()) : text;
}

QString date(const QString& text, TextForm form, bool* isDate) {
    // Set first, so that the caller's flag is defined on the early returns too.
    if (isDate) *isDate = true;
    // Goes round once more without the hyphens, so that such a date also gets the form asked for.
    if (mdlXMLDateFormat::IsHyphenDateFormat(text)) return date(Dates::withoutHyphens(text), form, isDate);
    if (text.size() != 8) return text;
    const QDate day = Dates::ofStored(text);
    if (!day.isValid()) {
        if (isDate) *isDate = false;
        return text;
    }
    return Dates::format(day, form == TextForm::KanjiDate   ? "yyyy年mm月dd日"
                              : form == TextForm::DigitDate ? "yyyymmdd"
                                                            : "yyyy-mm-dd");
}

QString software(const char* column, bool nameAlone) {
    const QByteArrayView name = column;
    const auto setting = [](const char* key) { return basRegCtrlEx::GetAppSettingText("Common", key); };
    if (name == "SoftwareName")
        return nameAlone ? mdlLX6App::GetFormalTitleNoVer() : mdlLX6App::GetFormalTitle();
    if (name == "SoftMakerName") return setting("MakerName");
    if (name == "SoftMakerAddr") return setting("MakerContact");
    const auto version = basFileVersion::GetFileVersion(QCoreApplication::applicationFilePath())
                             .value_or(basFileVersion::FileVersion());
    return name == "SoftwareVersion" ? QString("Version %1.%2").arg(version.Major).arg(version.Minor)
                                     : QString::number(version.Revision);
}

QString managementValues(const Database& job, const Query& photo) {
    return mdlKanriGridMain::DeliveredValues(job, photo.text("ManagedVal"), photo.number("ManagedTableID"));
}

QString orderYear(const QString& year) {
    bool isNumber = false;
    year.toDouble(&isNumber);
    return isNumber ? eraYear(year) : year;
}

EngagementName splitEngagementName(const QString& name) {
    // "昭和2号幹線 令和7年度" has one year; "令和5・6年度" and "令和7（2025）年度" are one.
    static const QRegularExpression yearOfName(
        QStringLiteral(R"((%1)[\s　]*([0-9０-９]+|元)[0-9０-９\s　・、，,～〜~／/（）()-]*年度)")
            .arg(Dates::eraNames().join(u'|')));
    // Found in the converted text but cut out of the original name below, so toHyphens has to keep
    // every character's position.
    const QRegularExpressionMatch match = yearOfName.match(Text::toHyphens(name));
    if (!match.hasMatch()) return {{}, name};
    const QString number = match.captured(2);
    const int year = number == u"元" ? 1 : Text::toNarrow(number).toInt();
    // 令和7年度 becomes 令和07年度, 元 counts as 01, and 令和5・6年度 keeps its first year as 令和05年度.
    return {QString("%1%2年度").arg(match.captured(1)).arg(year % 100, 2, 10, QChar('0')),
            QString(name).remove(match.capturedStart(), match.capturedLength()).trimmed()};
}

} // namespace DocumentValues
