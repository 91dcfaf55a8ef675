// What the checks of one run share: their findings, what one tells the next, and the user's wish to stop.
#pragma once

#include "CheckSettings.h"
#include "ErrLogs.h"
#include "LXXMLC8.h"
#include "PicInfo3.h"
#include "Progress.h"

class MediaPrompts;

using LXXMLC8::CheckList;

// The place in the file that holds the fault; without a line it is the whole file.
struct CheckPlace {
    QString file;
    int line = 0;
    int column = 0;
};

class CheckRun {
public:
    bool CheckWizard = false; // a medium is checked, disc by disc; else the job, by files made for the check
    CheckSettings::Rules Rules = CheckSettings::Rules::Chosen;
    MediaPrompts* Prompts = nullptr;
    Progress* Watcher = nullptr; // null: nobody

    std::shared_ptr<ErrLogs> ErrorLogs = std::make_shared<ErrLogs>();
    // The photos by their serial numbers.
    std::shared_ptr<PicInfo3s> PicInfos = std::make_shared<PicInfo3s>();

    // What the index file tells the check of the photos: the work period (yyyymmdd) and the media.
    int DateMin = -99'999'999;
    int DateMax = 99'999'999;
    int MediaMax = 99'999'999;
    bool HasPhotos = true;
    bool HasIndex = true; // no: the photo file tells of the works itself
    int MediaNumber = 0;  // of the medium at hand; 0: the index doesn't tell
    QString WorkKind;     // 工事種別, of the sewage works agency's supplement
    // What the photo file may name as its standard, the likeliest first; when that is empty, anything.
    QStringList PhotoStandards;

    // The item is that of the index file, or the photo's serial number; the drawing counts from 1. An error's
    // number tells of a file that is none, whatever the severity.
    void add(ElementRule::Severity severity, const QString& message, CheckList list, int item,
             const CheckPlace& place, int drawing = 0, int number = 0);
    // A file that can't be read, or not to its end.
    void addFileError(int number, const QString& message, CheckList list, const CheckPlace& place);

    // Tells how far the check is. False once the user has given up.
    bool goOn(double share, const QString& phase, const QString& detail = {});
    void Abort() { m_abort = true; }
    bool AbortFlag() const { return m_abort; }

private:
    bool m_abort = false;
};
