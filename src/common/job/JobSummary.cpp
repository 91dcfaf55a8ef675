/*
 * Finds jobs in folders by their file names and reads the few texts that describe one, without
 * writing to it. ReadJobSummary first lets the file name decide which kind of job to expect, then
 * checks the program and version recorded in the database, and only then reads the record through
 * the column names of that kind. A file that doesn't pass gives no summary, while a job with an
 * empty record gives one with empty texts. FindJob settles which file stands for a folder, and
 * FindJobs and BringBackJob build on it.
 */
#include "JobSummary.h"

#include "Database.h"
#include "Dates.h"
#include "FileAccess.h"
#include "JobRecord.h"
#include "JobSettings.h"
#include "Text.h"
#include "basFileIO.h"
#include "mdlLXConvKojiDB.h"

#include <QDir>

#include <algorithm>

namespace {

// The columns of a job's record, for works and for engagements.
struct RecordColumns {
    const char* name;
    const char* year;
    const char* number;
    const char* place;
    const char* route;
    const char* begin;
    const char* end;
};
// These sets are filled by position, so their order has to follow the fields of RecordColumns.
constexpr RecordColumns works = {"KojiName",  "KojiNendo", "KojiNo", "KojiPlace",
                                 "KojiRosen", "KojiBegin", "KojiEnd"};
constexpr RecordColumns engagement = {"GyomuName", "KojiNendo",  "GyomuCode", "KojiPlace",
                                      "KojiRosen", "GyomuBegin", "GyomuEnd"};
// Differs from the set above only in where the year comes from.
constexpr RecordColumns hestrelEngagement = {"GyomuName", "GyomuNo",    "GyomuCode", "KojiPlace",
                                             "KojiRosen", "GyomuBegin", "GyomuEnd"};
constexpr RecordColumns version3 = {"KojiName",  "Nendo", "KojiNo", "kojibasyo",
                                    "kasenname", "bkoki", "ekoki"};

// Far above any real one: lists measure each text.
constexpr int longest = 1000;

bool isNamed(const QString& file, const char* name) {
    return basFileIO::GetFileName(file).compare(QLatin1String(name), Qt::CaseInsensitive) == 0;
}

QString formatDate(const QString& date) {
    return Dates::hyphenated(date).replace(u'-', u'/');
}

// An empty record leaves the texts empty: the job is there all the same.
void readRecord(const Database& database, const char* table, const RecordColumns& columns,
                JobSummary& summary) {
    // Selecting all columns lets one query serve every set of names. The table name is put into
    // the text because SQL can't bind it as a value.
    Query row(database, QString("SELECT * FROM %1 LIMIT 1").arg(table));
    if (!row.next()) return;
    const auto text = [&](const char* column) { return row.text(column).left(longest); };
    summary.Name = text(columns.name);
    summary.Year = text(columns.year);
    summary.Number = text(columns.number);
    summary.Place = text(columns.place);
    summary.Route = text(columns.route);
    summary.BeginDate = formatDate(text(columns.begin));
    summary.EndDate = formatDate(text(columns.end));
}

struct Origin {
    int major = 0;
    int minor = 0;
    QString program;
};

Origin originOf(const Database& database) {
    // Without the table or its row the version stays 0.0, which no caller accepts.
    if (!database.hasTable("tSYSINFO")) return {};
    Query row(database, "SELECT Major, Minor, UseAppName FROM tSYSINFO LIMIT 1");
    if (!row.next()) return {};
    return {row.number(0), row.number(1), row.text(2)};
}

std::optional<JobSummary> readVersion3(const Database& database) {
    const Origin origin = originOf(database);
    // The comparison is exact: version 3 jobs carry the name in small letters, version 4 ones with
    // a capital.
    if (origin.major != 3 || origin.minor != 0 || origin.program != u"lumidex") return {};
    JobSummary summary;
    summary.DataVersion = 3;
    summary.Software = "Lumidex 3.0";
    readRecord(database, "tDatKojiInfo", version3, summary);
    return summary;
}

bool isHestrelEngagement(const QString& file) {
    const QDir folder = QFileInfo(file).dir();
    const auto has = [&](const char* name) { return !folder.entryList({name}, QDir::Files).isEmpty(); };
    // Both files in one folder mean works, and so does neither. QDir's name filters ignore letter
    // case unless told otherwise.
    return has("design.dt") && !has("index.dt");
}

} // namespace

bool IsHestrelJob(const QString& file) {
    return isNamed(file, "Photo.dt");
}

std::optional<JobSummary> ReadJobSummary(const QString& file) {
    const Database database = Database::open(file, Database::Mode::ReadOnly);
    const Snapshot state(database);
    // Has to come before the version test below, which would turn away a major version of 3.
    if (isNamed(file, "PicInfo.lxg")) return readVersion3(database);

    const bool isHestrel = IsHestrelJob(file);
    const Origin origin = originOf(database);
    // Hestrel jobs may be 4.0 or 4.1, others 4.0 alone. The program's name is checked only for the
    // others, as a Hestrel job is told by its file name.
    if (origin.major != 4 || origin.minor < 0 || origin.minor > (isHestrel ? 1 : 0)) return {};
    if (!isHestrel && origin.program != u"Lumidex") return {};

    JobSummary summary;
    // The recorded major version is 4 for every job that gets here, so the data version has to be
    // found separately; a job marked 4.0 can show as "Lumidex 5.0".
    summary.DataVersion = mdlLXConvKojiDB::GetDataVersion(database);
    if (isHestrel) {
        summary.IsEngagement = isHestrelEngagement(file);
        summary.Software = summary.IsEngagement ? "Hestrel 土木設計業務編" : "Hestrel 工事完成図書編";
    } else {
        // Settings that are absent or unreadable give IndexD 0, so such a job counts as works.
        summary.IsEngagement = ReadStandardSettings(database).IndexD >= 1;
        summary.Software = QString("Lumidex %1.0").arg(summary.DataVersion);
    }
    const RecordColumns& columns = !summary.IsEngagement ? works : isHestrel ? hestrelEngagement : engagement;
    readRecord(database, "tManageInfo", columns, summary);
    // Replaces the place that readRecord took from the record, and needs its own cut to the
    // longest length.
    if (summary.DataVersion >= 5) summary.Place = JobRecord::placeOf(database).left(longest);
    return summary;
}

QString FindJob(const QString& folder) {
    const QDir job(folder);
    // The order of allJobFileNames decides when a folder holds several of them.
    for (const QString& database : allJobFileNames) {
        const QStringList files = job.entryList({database}, QDir::Files); // in any letter case
        if (!files.isEmpty()) return job.filePath(files.first());
    }
    const QString lost = job.filePath("Photo.lxg");
    // When placeOf names another place for Photo.lxg, the job counts as found, but the path
    // returned is the one inside this folder.
    return FileAccess::placeOf(lost) != lost ? lost : QString();
}

QString BringBackJob(const QString& folder) {
    const QString file = FindJob(folder);
    // The path stays as FindJob gave it, and is empty when the folder has no job.
    FileAccess::bringBack(file);
    return file;
}

QFileInfoList DatabasesBeside(const QString& jobFile) {
    // An empty path would make QFileInfo look in the current directory.
    if (jobFile.isEmpty()) return {};
    const QFileInfo job(jobFile);
    QFileInfoList files = job.dir().entryInfoList({"*.lxg"}, QDir::Files);
    files.removeIf([&](const QFileInfo& file) {
        // Leaves out the job itself, whatever its name, and any other file that FindJob would take
        // for a job.
        return file == job || allJobFileNames.contains(file.fileName(), Qt::CaseInsensitive);
    });
    return files;
}

QStringList FindJobs(const QString& folder) {
    QStringList found;
    const QDir place(folder);
    // QDir takes an empty path as the current directory, whose folders would then be listed.
    if (folder.isEmpty()) return found;
    QStringList names = place.entryList(QDir::Dirs | QDir::NoDotAndDotDot);
    // Names that compare as equal, such as those differing only in letter case, keep the order of
    // entryList.
    std::ranges::stable_sort(names, [](const QString& a, const QString& b) {
        return Text::withWideNumbers(a).compare(Text::withWideNumbers(b), Qt::CaseInsensitive) < 0;
    });
    // Looks one level deep and takes at most one job from each folder; folder itself isn't
    // searched.
    for (const QString& name : std::as_const(names))
        if (const QString file = FindJob(place.filePath(name)); !file.isEmpty()) found << file;
    return found;
}
