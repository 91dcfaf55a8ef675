// The one place that has texts converted to the character rules of a job's standard.
#pragma once

#include "LXCMLIB8.h"

class ProjectDatabase;

using LXCMLIB8::ConvertedText;
using LXCMLIB8::TextChange;
using LXCMLIB8::TextChanges;

namespace mdlStringConv {

void CreateStringConverter();
void ReleaseStringConverter();

// Mode, limit and options are those of LXCMLIB8::StringCtrl.
ConvertedText ConvertString(const QString& text, int mode, int limit, int options = 0);
// The same for what the user enters: the mode counts only while automatic conversion applies to the job; the
// limit always does.
ConvertedText ConvertString(const ProjectDatabase& job, const QString& text, int mode, int limit,
                            int options = 0);
// For the files of a delivery medium.
QString ConvertStringForXml(const QString& text);

QString TrimLeadingZeros(QString text);
QString TrimTrailingZeros(QString text);

} // namespace mdlStringConv
