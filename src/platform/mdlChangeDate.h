// The dates of delivered data as people read them.
#pragma once

#include <QString>

namespace mdlChangeDate {

// Eight digits (yyyymmdd) become yyyy-mm-dd; any other text stays.
QString FormatHyphenDate(const QString& text);

} // namespace mdlChangeDate
