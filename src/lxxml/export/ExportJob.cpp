#include "ExportJob.h"

#include "DeliveryDocuments.h"
#include "Failure.h"
#include "Messages.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QFileInfo>

static const char* const submitted = "FlagsXMLExport <> 0 AND FolderID > 0";

// Why the job can't be exported; empty when it can.
static QString faultOf(const Database& job, const StandardSettings& codes) {
    Query version(job, "SELECT UseAppName, Major, Minor FROM tSYSINFO ORDER BY rowid LIMIT 1");
    if (version.next()) {
        const bool isOurs = version.text(0) == u"Lumidex";
        if (!isOurs || version.number(1) <= 3 || version.number(2) != 0)
            return "ファイルのバージョンが違っています。";
    }
    if (!job.number(QString("SELECT EXISTS (SELECT 1 FROM tPicInfo WHERE %1)").arg(submitted)))
        return "ファイルには提出写真が 1 枚も含まれていません。";
    if (!DeliveryDocuments::of(codes).canBeWritten())
        return "適用している要領・基準(案)の提出データは、このバージョンでは作成できません。";
    return {};
}

std::optional<ExportJob> ExportJob::read(const QString& file, QWidget* owner) {
    if (!QFileInfo(file).isFile()) return {};
    try {
        ProjectDatabase project(ProjectDatabase::Owner::Library); // brings older jobs up to date
        if (!project.OpenProjectFile(file)) return {};
        const StandardSettings codes = project.GetStandardSettings();
        if (const QString fault = faultOf(project.GetConnection(), codes); !fault.isEmpty()) {
            Messages::warn(owner, fault, owner->windowTitle());
            return {};
        }
        return ExportJob{file, codes, ReadJobSummary(file).value_or(JobSummary())};
    } catch (...) {
        basErrTrap::ShowErrorMessage();
        return {};
    }
}

qint64 ExportJob::size() const {
    constexpr qint64 recordSize = 1024;
    constexpr qint64 cluster = 4096;
    const Database job = Database::open(file, Database::Mode::ReadOnly);
    const Snapshot snapshot(job);
    qint64 size = 0;
    const auto add = [&](const char* folder, const QString& sql) {
        const QString place = QFileInfo(file).path() + folder;
        for (Query name(job, sql.arg(submitted)); name.next();) {
            const QFileInfo info(Paths::childFile(place, name.text(0)).value_or(QString()));
            if (info.isFile()) size += basFileIO::RoundUpToUnit(info.size(), cluster);
        }
    };
    add("/PHOTO/PIC", "SELECT PicFileName FROM tPicInfo WHERE %1");
    add("/PHOTO/DRA", "SELECT DraFileName FROM tPicInfoDra WHERE PicInfoID IN "
                      "(SELECT PicInfoID FROM tPicInfo WHERE %1)");
    return size + recordSize * job.number(QString("SELECT COUNT(*) FROM tPicInfo WHERE %1").arg(submitted));
}
