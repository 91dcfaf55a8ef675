/*
 * Reads amounts through numberOf for both directions, so that formatPrice and plainPrice agree on
 * what counts as a number.
 */
#include "Price.h"

#include "Text.h"
#include "mdlStringConv.h"

#include <QLocale>
#include <QRegularExpression>

#include <cmath>
#include <optional>

constexpr int PlainNumber = 7; // of the conversions

QString withoutPriceMarks(const QString& text) {
    static const QRegularExpression marks("[\\\\¥￥円, ]");
    return Text::toKeys(text).remove(marks);
}

static std::optional<double> numberOf(const QString& text) {
    bool isNumber = false;
    const double number = withoutPriceMarks(text).toDouble(&isNumber);
    return isNumber && std::abs(number) < 1e16 ? std::optional(number) : std::nullopt;
}

QString formatPrice(const QString& text) {
    const std::optional<double> number = numberOf(text);
    const bool isWhole = number && *number == std::round(*number); // there are no parts of a yen
    // "1234円" becomes "¥1,234"; "12.5" and empty text come back unchanged.
    return isWhole ? "¥" + QLocale(QLocale::English).toString(*number, 'f', 0) : text;
}

QString plainPrice(const QString& text) {
    if (const std::optional<double> number = numberOf(text)) return QString::number(*number, 'g', 16);
    return text.isEmpty() ? text : mdlStringConv::ConvertString(text, PlainNumber, 0).text;
}
