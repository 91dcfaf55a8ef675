// The one place that has texts converted to the character rules of a job's standard.
#pragma once

#include <QString>

class ProjectDatabase;

namespace mdlStringConv {

void CreateStringConverter();
void ReleaseStringConverter();

// Mode, limit and options are those of LXCMLIB8::StringCtrl. Unless forced, the mode counts only while
// automatic conversion applies to the job; the limit always does.
QString ConvertString(const ProjectDatabase& job, const QString& text, int mode, int limit, int options = 0,
                      bool force = false);
// For the files of a delivery medium.
QString ConvertStringForXml(const QString& text);

int GetLastConvertResult();
// Empty exactly when the last conversion changed nothing.
QString GetLastConvertDescription();

QString TrimLeadingZeros(QString text);
QString TrimTrailingZeros(QString text);

} // namespace mdlStringConv
