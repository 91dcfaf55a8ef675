/*
 * Decides whether a job can be exported, what of it stays behind and how much room the rest takes.
 * read() opens the job, which may update it, then refuses it by throwing or returns it along with
 * the texts of leftOutOf(). size() opens the file again by itself, read-only, so it reflects what
 * is stored at that moment. All of them share one condition for the photos that are delivered.
 */
#include "ExportJob.h"

#include "DeliveredPhotos.h"
#include "DeliveryDocuments.h"
#include "Failure.h"
#include "Images.h"
#include "JobConversion.h"
#include "LXXMLC8.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "Standards.h"
#include "basFileIO.h"

#include <QFileInfo>

// FolderID 0 is the import folder. The columns are unqualified, so a query that joins tPicInfo
// must not bring in others of the same names.
static const char* const submitted = "FlagsXMLExport <> 0 AND FolderID > 0";

QList<std::pair<int, QString>> drawingsLeftOutOf(const Database& job) {
    QList<std::pair<int, QString>> drawings;
    const int standard = ReadStandardSettings(job).Photo;
    const int most = mostDrawings(standard);
    // A negative number means that the standard sets no limit.
    if (most < 0) return drawings;
    // Drawings are numbered within their photo by ViewNo, then ID. If the standard takes 1 and a
    // photo has 3, the second and third are returned. Entries without a file are dropped only
    // after the numbering, so they use up a place.
    for (Query row(job,
                   QString("SELECT %1, DraFileName FROM tPicInfo JOIN (SELECT PicInfoID, DraFileName, "
                           "row_number() OVER (PARTITION BY PicInfoID ORDER BY ViewNo, ID) AS nth "
                           "FROM tPicInfoDra) USING (PicInfoID) WHERE nth > ? AND DraFileName <> '' AND %2 "
                           "ORDER BY PicInfoID, nth")
                       .arg(Standards::photoNumber(standard), submitted),
                   {most});
         row.next();)
        drawings.append({row.number(0), row.text(1)});
    return drawings;
}

// The two counts of photos don't overlap. A photo that is unchecked and also lies in the import
// folder is in neither.
QList<LeftOut> leftOutOf(const Database& job) {
    QList<LeftOut> all;
    if (const int photos =
            job.number("SELECT COUNT(*) FROM tPicInfo WHERE FlagsXMLExport <> 0 AND FolderID = 0"))
        all << LeftOut{QString("[取り込み] フォルダの写真 %1 枚は、提出データに含まれません。"
                               "提出するには、工種区分のフォルダへ移動してください。")
                           .arg(photos),
                       LXXMLC8::DataCheck::ImportFolder};
    if (const int photos =
            job.number("SELECT COUNT(*) FROM tPicInfo WHERE FlagsXMLExport = 0 AND FolderID > 0"))
        all << LeftOut{
            QString("[提出する] にチェックのない写真 %1 枚は、提出データに含まれません。").arg(photos),
            LXXMLC8::DataCheck::NotSubmitted};
    if (const qsizetype drawings = drawingsLeftOutOf(job).size())
        all << LeftOut{QString("参考図 %1 枚は、提出データに含まれません。"
                               "適用している基準で提出できる参考図は、写真 1 枚につき %2 枚までです。")
                           .arg(drawings)
                           .arg(mostDrawings(ReadStandardSettings(job).Photo))};
    return all;
}

static QStringList textsOf(const QList<LeftOut>& all) {
    QStringList texts;
    for (const LeftOut& each : all)
        texts << each.text;
    return texts;
}

static void requireExportable(const Database& job, const StandardSettings& codes) {
    const auto refuse = [](const QString& fault) { throw Failure(Failure::InvalidCall, fault); };
    Query version(job, "SELECT UseAppName, Major, Minor FROM tSYSINFO ORDER BY rowid LIMIT 1");
    if (version.next()) {
        const bool isOurs = version.text(0) == u"Lumidex";
        // Version 4.0 passes, 3.0 and 4.1 don't. A job without a row in tSYSINFO isn't tested.
        if (!isOurs || version.number(1) <= 3 || version.number(2) != 0)
            refuse("ファイルのバージョンが違っています。");
    }
    // The reasons are appended, since photos left out may be why none remain.
    if (!job.number(QString("SELECT EXISTS (SELECT 1 FROM tPicInfo WHERE %1)").arg(submitted)))
        refuse((QStringList{"ファイルには提出写真が 1 枚も含まれていません。"} + textsOf(leftOutOf(job)))
                   .join(u'\n'));
    if (const QString fault = DeliveryDocuments::faultOf(codes); !fault.isEmpty()) refuse(fault);
}

std::optional<ExportJob> ExportJob::read(const QString& file) {
    if (!QFileInfo(file).isFile()) return {};
    // This connection is a temporary and gone before the project opens the file to update it.
    JobConversion::requireDone(Database::open(file, Database::Mode::ReadOnly));
    ProjectDatabase project(ProjectDatabase::Owner::Library); // brings older jobs up to date
    if (!project.OpenProjectFile(file)) return {};
    const StandardSettings codes = project.GetStandardSettings();
    requireExportable(project.GetConnection(), codes);
    return ExportJob{file, codes, ReadJobSummary(file).value_or(JobSummary()),
                     textsOf(leftOutOf(project.GetConnection()))};
}

// An estimate: files that are missing count nothing, and each photo adds 1024 bytes for its
// record.
qint64 ExportJob::size() const {
    constexpr qint64 recordSize = 1024;
    constexpr qint64 cluster = 4096;
    const Database job = Database::open(file, Database::Mode::ReadOnly);
    qint64 size = 0;
    const auto add = [&](const char* folder, const QString& sql, bool asBitmaps = false) {
        const QString place = QFileInfo(file).path() + folder;
        QStringList names; // read first: nobody could store anything while a slow server tells of the files
        for (Query name(job, sql.arg(submitted)); name.next();)
            names << name.text(0);
        for (const QString& name : std::as_const(names)) {
            const QFileInfo info(Paths::childFile(place, name).value_or(QString()));
            if (!info.isFile()) continue;
            const qint64 length = asBitmaps ? Images::bitmapSize(info.filePath()) : info.size();
            // A file of 5000 bytes takes up two clusters, 8192 bytes.
            size += basFileIO::RoundUpToUnit(length, cluster);
        }
    };
    add("/PHOTO/PIC", "SELECT PicFileName FROM tPicInfo WHERE %1");
    // Building works get just the first drawing by ViewNo and ID, counted at its size as a bitmap,
    // which can be far larger than the stored file.
    const bool isBuildingWorks = DeliveryDocuments::of(codes).isBuildingWorks; // one drawing of each photo
    add("/PHOTO/DRA",
        QString("SELECT DraFileName FROM tPicInfoDra AS drawing WHERE PicInfoID IN "
                "(SELECT PicInfoID FROM tPicInfo WHERE %1)") +
            (isBuildingWorks ? " AND ID = (SELECT ID FROM tPicInfoDra WHERE PicInfoID = drawing.PicInfoID "
                               "ORDER BY ViewNo, ID LIMIT 1)"
                             : ""),
        isBuildingWorks);
    return size + recordSize * job.number(QString("SELECT COUNT(*) FROM tPicInfo WHERE %1").arg(submitted));
}
