// The fixed-length settings records that a job carries in its own database.
#pragma once

#include <QString>

class Database;

struct CurrentDataFlags {
    int ConvertCurrentOff = 0; // no automatic character conversion in this job
    int BackupCurrentOff = 0;  // no automatic backup of this job
    bool operator==(const CurrentDataFlags&) const = default;
};

struct WorkSettings {
    int WorkValue1 = 0;
    int WorkValue2 = 0;
    bool operator==(const WorkSettings&) const = default;
};

struct DataOptions {
    int FolderNote = 1;  // folders may be made below the detail level
    int AutoCompact = 1; // compact when closing
    int AutoCompactValue = 10;
    int CompactCount = 0;
    double CompactDate = 0; // days since 30 December 1899
    int Spare1 = 0;
    int Spare2 = 0;
    int Spare3 = 0;
    bool operator==(const DataOptions&) const = default;
};

struct PageSettings {
    QString PrinterName;
    short PaperSize = 0;
    short PaperBin = 0;
    short Orientation = 0; // 1 portrait, 2 landscape
    short StyleSpread = 0;
    QString PaperKey = {}; // the printer's own name of a paper that PaperSize doesn't tell
    bool operator==(const PageSettings&) const = default;
};

// Which version of each public standard a job follows; 0 means none.
struct StandardSettings {
    int IndexC = 0; // construction index (or the whole medium)
    int IndexD = 0; // engagement index
    int Photo = 0;
    int Drawing = 0;
    int DrawingS = 0;
    int DrawingF = 0;
    int Survey = 0;
    int Boring = 0;
    bool operator==(const StandardSettings&) const = default;
};

// Each record has its row in a job's database. One that is absent or unreadable reads as its defaults; one
// that is as stored isn't written again. Writing throws when it can't be stored.
CurrentDataFlags ReadCurrentDataFlags(const Database& database);
bool WriteCurrentDataFlags(const Database& database, const CurrentDataFlags& record);
WorkSettings ReadWorkSettings(const Database& database);
bool WriteWorkSettings(const Database& database, const WorkSettings& record);
DataOptions ReadDataOptions(const Database& database);
bool WriteDataOptions(const Database& database, const DataOptions& record);

// Print kinds: 0 albums, 1 thumbnails, 2 the display. Others have no record.
constexpr int printKinds = 3;
int GetPageSettingsDataType(int printKind);
PageSettings ReadPageSettings(const Database& database, int printKind);
bool WritePageSettings(const Database& database, int printKind, const PageSettings& record);

// The newest form that is stored. Writing stores the older forms beside it, for programs that know only
// those; false when the record is stored already.
StandardSettings ReadStandardSettings(const Database& database);
bool WriteStandardSettings(const Database& database, const StandardSettings& record);
void MapStandardToVersion10(StandardSettings& record);
void MapStandardToVersion9(StandardSettings& record);
void MapStandardToVersion4(StandardSettings& record);
void MapStandardToVersion2(StandardSettings& record);
