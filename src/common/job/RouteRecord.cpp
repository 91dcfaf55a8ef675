/*
 * Pads the two parts of a route place with zeros; a place with both parts empty stays empty.
 */
#include "RouteRecord.h"

QString paddedNumber(const QString& number, int width) {
    // The sign takes one place: "-5" at width 4 becomes "-005".
    if (number.startsWith('-')) return '-' + paddedNumber(number.mid(1), width - 1);
    QString digits = number.rightJustified(width, '0');
    // Surplus zeros go: "00012" at width 4 becomes "0012".
    while (digits.size() > width && digits.startsWith('0'))
        digits.remove(0, 1);
    return digits;
}

void completePlace(QString& number, QString& distance, int numberDigits) {
    if (number.isEmpty() && distance.isEmpty()) return;
    number = paddedNumber(number, numberDigits);
    distance = paddedNumber(distance, DistanceDigits);
}
