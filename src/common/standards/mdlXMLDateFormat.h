// The forms of dates in delivery files.
#pragma once

#include <QString>

namespace mdlXMLDateFormat {

// By their digits; 2008-02-31 has the form.
bool IsHyphenDateFormat(const QString& text);  // yyyy-mm-dd
bool IsKanjiDateFormat(const QString& text);   // yyyy年mm月dd日
bool IsCompactDateFormat(const QString& text); // yyyymmdd

} // namespace mdlXMLDateFormat
