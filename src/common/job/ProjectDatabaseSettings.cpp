// The open job's settings records: read when it opens, kept here, stored as soon as they are set.
#include "Failure.h"
#include "Options.h"
#include "ProjectDatabaseState.h"
#include "Standards.h"

// Without an open job this throws DatabaseNotOpen; otherwise the record comes from memory and the
// database isn't read again.
CurrentDataFlags ProjectDatabase::GetCurrentDataFlags() const {
    RequireConnection();
    return m_state->currentDataFlags;
}

// The record is written first: when that throws, the one in memory stays as it was and still
// matches the job.
void ProjectDatabase::SetCurrentDataFlags(const CurrentDataFlags& record) {
    WriteCurrentDataFlags(RequireConnection(), record);
    m_state->currentDataFlags = record;
}

DataOptions ProjectDatabase::GetDataOptions() const {
    RequireConnection();
    return m_state->dataOptions;
}

void ProjectDatabase::SetDataOptions(const DataOptions& record) {
    WriteDataOptions(RequireConnection(), record);
    m_state->dataOptions = record;
}

WorkSettings ProjectDatabase::GetWorkSettings() const {
    RequireConnection();
    return m_state->workSettings;
}

void ProjectDatabase::SetWorkSettings(const WorkSettings& record) {
    WriteWorkSettings(RequireConnection(), record);
    m_state->workSettings = record;
}

PageSettings ProjectDatabase::GetPageSettings(int printKind) const {
    RequireConnection();
    // A print kind whose data type is 0 has no stored record and gets default settings, without a
    // look into the array.
    return GetPageSettingsDataType(printKind) == 0 ? PageSettings() : m_state->pageSettings[printKind];
}

void ProjectDatabase::SetPageSettings(int printKind, const PageSettings& record) {
    RequireConnection();
    // Such a kind is passed over silently, but a missing job has thrown by then.
    if (GetPageSettingsDataType(printKind) == 0) return;
    WritePageSettings(m_state->connection, printKind, record);
    m_state->pageSettings[printKind] = record;
}

StandardSettings ProjectDatabase::GetStandardSettings() const {
    RequireConnection();
    return m_state->standardSettings;
}

void ProjectDatabase::SetStandardSettings(const StandardSettings& record) {
    WriteStandardSettings(RequireConnection(), record);
    m_state->standardSettings = record;
}

QString ProjectDatabase::GetStandardName() const {
    return Standards::titleOf(GetStandardSettings());
}

QString ProjectDatabase::GetManageInfoCaption() const {
    return IsDatabaseOpen() && m_state->standardSettings.IndexD != 0 ? "業務情報" : "工事情報";
}

// The job can only switch conversion off, not on: the option must be set, and an open job must not
// have ConvertCurrentOff. With no job the option alone decides.
bool ProjectDatabase::IsAutoConvertEnabled() const {
    return attemptOr(false, [&] {
        return Options::isOn(Option::AutoConvert) &&
               !(IsDatabaseOpen() && m_state->currentDataFlags.ConvertCurrentOff != 0);
    });
}

// The level alone decides, 6 and 10 included, yet a job must be open or this throws.
bool ProjectDatabase::IsFolderNoteLevel(int level) const {
    RequireConnection();
    return level >= 6 && level <= 10;
}

// The lowest rowid supplies the title. An empty one gives the fallback, as does a query that
// fails, since attemptOr puts an empty string in its place.
QString ProjectDatabase::GetProjectTitle(const QString& fallback) const {
    const bool isEngagement = IsDatabaseOpen() && m_state->standardSettings.IndexD != 0;
    const QString title = attemptOr(QString(), [&] {
        return GetConnection().text(isEngagement ? "SELECT GyomuName FROM tManageInfo ORDER BY rowid"
                                                 : "SELECT KojiName FROM tManageInfo ORDER BY rowid");
    });
    return title.isEmpty() ? fallback : title;
}
