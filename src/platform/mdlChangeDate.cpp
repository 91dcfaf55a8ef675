/*
 * Splits by position without checking the date: 20240131 gives 2024-01-31, and 99999999 gives
 * 9999-99-99.
 */
#include "mdlChangeDate.h"

#include <algorithm>

QString mdlChangeDate::FormatHyphenDate(const QString& text) {
    const bool isDigits =
        std::all_of(text.begin(), text.end(), [](QChar c) { return c >= u'0' && c <= u'9'; });
    if (text.size() != 8 || !isDigits) return text;
    return text.left(4) + u'-' + text.mid(4, 2) + u'-' + text.mid(6);
}
