// What a check found that the orderer would return a medium for, in a few lines: for who is about to make it.
#pragma once

#include <QStringList>

class ErrLogs;

// A line for the job's record, one for each kind of fault in photos, with their number. Notices stay out,
// but for files that can't be read.
QStringList summaryOf(const ErrLogs& findings, bool isEngagement);
