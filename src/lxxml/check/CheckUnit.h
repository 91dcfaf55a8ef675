// One run of the check: the index file, its supplement and the photo management file, each by its standard,
// into one list of findings.
#pragma once

#include "CheckRun.h"

class CheckUnit : public CheckRun {
public:
    // Codes of the standards, 0 for none.
    int StandardTypeIndexC = 0;
    int StandardTypeIndexD = 0;
    int StandardTypePhoto = 0;
    QString PathIndex; // of a medium with photos alone: the photo management file
    QString PathPhoto;

    // False when a check failed to run, when there was nothing to check, or when the user gave up. All but
    // the last is told by a finding.
    bool CheckStart(Progress& progress);

private:
    bool runChecks();
    // What they tell of a medium, they also report.
    bool isUnchecked(const QString& path, CheckList list);
    void judgeChoice();
};
