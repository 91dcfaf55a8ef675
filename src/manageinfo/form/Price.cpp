#include "Price.h"

#include "ProjectDatabase.h"
#include "Text.h"
#include "mdlStringConv.h"

#include <QLocale>
#include <QRegularExpression>

#include <cmath>
#include <optional>

constexpr int PlainNumber = 7; // of the conversions

QString withoutPriceMarks(const QString& text) {
    static const QRegularExpression marks("[\\\\¥￥円, ]");
    return Text::toNarrow(text).remove(marks);
}

static std::optional<double> numberOf(const QString& text) {
    bool isNumber = false;
    const double number = withoutPriceMarks(text).toDouble(&isNumber);
    return isNumber && std::abs(number) < 1e16 ? std::optional(number) : std::nullopt;
}

QString formatPrice(const QString& text) {
    const std::optional<double> number = numberOf(text);
    return number ? "¥" + QLocale(QLocale::English).toString(std::round(*number), 'f', 0) : text;
}

QString plainPrice(const QString& text) {
    if (const std::optional<double> number = numberOf(text)) return QString::number(*number, 'g', 16);
    if (text.isEmpty()) return text;
    const ProjectDatabase noJob(ProjectDatabase::Owner::Library); // the rule holds for every job
    return mdlStringConv::ConvertString(noJob, text, PlainNumber, 0, 0, true);
}
