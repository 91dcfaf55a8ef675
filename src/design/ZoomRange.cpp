/*
 * Turns typed text into a whole per cent. The range is checked before rounding: with limits of 10
 * and 400, 400.4 is refused and 99.6% gives 100.
 */
#include "ZoomRange.h"

#include "Text.h"

int ZoomRange::read(QString text, QString& problem) const {
    text = Text::toKeys(text).trimmed();
    if (text.endsWith(u'%')) text.chop(1);
    bool isNumber = false;
    const double zoom = text.toDouble(&isNumber);
    if (!isNumber) {
        problem = QStringLiteral("数値を入力してください。");
    } else if (zoom < least || zoom > most) {
        problem = QStringLiteral("%1 ～ %2%の間で入力してください").arg(least).arg(most);
    } else {
        problem.clear();
    }
    return problem.isEmpty() ? qRound(zoom) : 0;
}
