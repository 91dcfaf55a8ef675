/*
 * Splits stored coordinates into degrees, minutes and seconds, joins them again, and judges a
 * boundary in two ways. caution() compares opposite ends and passes over incomplete ones;
 * warnings() holds each part against its limit and passes over what is no whole number.
 */
#include "Boundary.h"

#include "RouteRecord.h"
#include "Text.h"

#include <tuple>

Coordinate Coordinate::noArea() {
    return {"9999", "99", "99"};
}

Coordinate Coordinate::fromStored(const QString& value) {
    // Cut like the others, "99999999" would give 999, 99 and 99, which no longer equals noArea().
    if (value == "99999999" || value == "9999999") return noArea();
    // The sign belongs to the degrees: "-1393045" gives -139, 30 and 45.
    const int digits = value.startsWith('-') ? 4 : 3;
    return {value.left(digits), value.mid(digits, 2), value.mid(digits + 2, 2)};
}

QString Coordinate::toStored() const {
    if (degrees.isEmpty() && minutes.isEmpty() && seconds.isEmpty()) return {};
    // Its degrees have four digits and go out without padding.
    if (*this == noArea()) return degrees + minutes + seconds;
    return paddedNumber(degrees, degrees.startsWith('-') ? 4 : 3) + paddedNumber(minutes, 2) +
           paddedNumber(seconds, 2);
}

bool Coordinate::isComplete() const {
    return !degrees.trimmed().isEmpty() && !minutes.trimmed().isEmpty() && !seconds.trimmed().isEmpty();
}

static std::tuple<int, int, int> numbers(const Coordinate& at) {
    const auto number = [](const QString& text) { return int(Text::leadingNumber(text)); };
    return {number(at.degrees), number(at.minutes), number(at.seconds)};
}

static bool isBeyond(const Coordinate& low, const Coordinate& high) {
    // Tuples compare degrees first, then minutes, then seconds: 139 30 0 lies beyond 139 29 59.
    return low.isComplete() && high.isComplete() && numbers(low) > numbers(high);
}

QString Boundary::caution() const {
    // An area may lie across the 180th meridian: the west end in the east, the east end in the west.
    const bool across = std::get<0>(numbers(east)) < 0 && std::get<0>(numbers(west)) > 0;
    const bool longitudes = isBeyond(west, east) && !across;
    const bool latitudes = isBeyond(south, north);
    if (longitudes && latitudes) return "※西側経度が東側経度より、南側緯度が北側緯度より大きくなっています。";
    if (longitudes) return "※西側経度が東側経度より大きくなっています。";
    if (latitudes) return "※南側緯度が北側緯度より大きくなっています。";
    return {};
}

QString Boundary::warnings(bool onlyNortheast) const {
    struct Side {
        const char* name;
        const Coordinate& at;
        int most;
    };
    QString lines;
    const auto check = [&lines, onlyNortheast](const QString& text, int most, int none, const QString& name,
                                               const QString& unit) {
        bool isNumber;
        const int value = text.toInt(&isNumber);
        if (!isNumber) return;
        if (onlyNortheast && value < 0)
            lines += QString("・%1(%2)が 0 %2を下回っています。\r\n").arg(name, unit);
        else if (std::abs(value) > most && (onlyNortheast || std::abs(value) != none))
            lines += QString("・%1(%2)が %3 %2を超えています。\r\n").arg(name, unit).arg(most);
    };
    for (const Side& side : {Side{"西経", west, 180}, Side{"東経", east, 180}, Side{"北緯", north, 90},
                             Side{"南緯", south, 90}}) {
        check(side.at.degrees, side.most, 9999, side.name, "度");
        check(side.at.minutes, 60, 99, side.name, "分");
        check(side.at.seconds, 60, 99, side.name, "秒");
    }
    return lines.isEmpty() ? lines : lines + "\r\nこのまま保存してよろしいですか?\r\n";
}
