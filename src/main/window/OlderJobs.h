// The question before a job of an older version, or of an edition for Windows, is converted, and the
// conversion with its progress. Every way to a job leads through here.
#pragma once

#include <QString>

class QWidget;

namespace OlderJobs {

// The job to open: the file itself when it needs no conversion, or can't be written (a converted copy is read
// then), else what became of it. Empty when the user doesn't want it, or has been told why it can't be done.
QString BringUpToDate(const QString& jobFile, QWidget* owner);

// Such a job has no repair: its conversion takes along what can be read.
bool IsFromWindows(const QString& jobFile);

} // namespace OlderJobs
