/*
 * Zero-pads a number's text or keeps its last digits, the sign counting towards the width: "-5" at
 * 4 gives "-005".
 */
#include "RouteRecord.h"

QString paddedNumber(const QString& number, int width) {
    if (number.startsWith('-')) return '-' + paddedNumber(number.mid(1), width - 1);
    return number.rightJustified(width, '0').right(width);
}
