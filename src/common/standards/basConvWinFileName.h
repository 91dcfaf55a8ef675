// Names that serve as files and folders on every system that a job may travel to.
#pragma once

#include <QString>

namespace basConvWinFileName {

// Without control characters and \ / : * ? " < > |, at most so many characters (0: no limit), trimmed.
QString ConvertWinFileName(const QString& text, int maxLength = 0);

} // namespace basConvWinFileName
