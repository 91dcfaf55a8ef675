/*
 * Matches whole texts against fixed patterns, each compiled once at its first use; only digit
 * ranges are tested, so 2008-19-39 passes too, while years outside 1000 to 2999 fail.
 */
#include "mdlXMLDateFormat.h"

#include <QRegularExpression>

namespace mdlXMLDateFormat {

bool IsHyphenDateFormat(const QString& text) {
    // Unlike $, \z also refuses a line break at the end.
    static const QRegularExpression form("\\A[12][0-9]{3}-[01][0-9]-[0-3][0-9]\\z");
    return form.match(text).hasMatch();
}

bool IsKanjiDateFormat(const QString& text) {
    static const QRegularExpression form("\\A[12][0-9]{3}年[01][0-9]月[0-3][0-9]日\\z");
    return form.match(text).hasMatch();
}

bool IsCompactDateFormat(const QString& text) {
    static const QRegularExpression form("\\A[12][0-9]{3}[01][0-9][0-3][0-9]\\z");
    return form.match(text).hasMatch();
}

} // namespace mdlXMLDateFormat
