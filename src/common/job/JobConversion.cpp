/*
 * Copies a job of an old format, or one that is read through JetFile, into a new database and puts
 * that in its place. convert() holds the old file exclusively, has copyInto() fill a file beside
 * it, keeps the old database under a second name, and only then swaps. copyInto() takes over the
 * tables that exist, upgrades them, and for format 4 moves data to where it belongs now.
 * Cancelling is thrown as a Failure, so the scope guards remove unfinished files as they do after
 * an error.
 */
#include "JobConversion.h"

#include "DatabaseNames.h"
#include "Failure.h"
#include "JetFile.h"
#include "JobSchema.h"
#include "JobSettings.h"
#include "Paths.h"
#include "RowCopy.h"
#include "TableDefinition.h"
#include "basFileIO.h"
#include "mdlLXConvKojiDB.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>

#include <cstdio>
#include <filesystem>
#include <unistd.h>

static constexpr int oldestFormat = 4;

bool JobConversion::isNeeded(const Database& job) {
    // A Jet file is converted whatever its data version; any other job only up to version 4.
    return JetFile::isOpenIn(job) || mdlLXConvKojiDB::GetDataVersion(job) <= oldestFormat;
}

void JobConversion::requireDone(const Database& job) {
    if (!isNeeded(job)) return;
    throw Failure(Failure::DatabaseError, "以前のバージョンの工事データです。\n" + adviceForReadOnly());
}

QString JobConversion::adviceForReadOnly() {
    return "書き込みのできるフォルダにコピーし、ファイルの読み取り専用を解除してから、"
           "[工事一覧] で開いて変換してください。";
}

QString JobConversion::damageQuestion(const QString& damage) {
    return "変換元のデータベースが壊れているため、次のデータを読み取れませんでした。\n\n" + damage +
           "\n\n読み取ることのできたデータだけで変換しますか?\n(変換元のファイルは、そのまま残ります。)";
}

// --- what the user reads meanwhile -----------------------------------------------------------------------

static QString messageFor(const QString& table) {
    static const QHash<QString, QString> names{
        {"tManageInfo", "管理情報"},
        {"tManageAddr", "管理情報-住所、住所コード"},
        {"tManageKosyu", "管理情報-工種、工法型式"},
        {"tManageReserve", "管理情報-予備"},
        {"tManageBunyaCode", "管理情報-業務分野コード"},
        {"tManageKeyword", "管理情報-業務キーワード"},
        {"tManageRosen", "管理情報-対象水系路線名"},
        {"tManageSoft", "管理情報-ソフトウェア情報"},
        {"tManageLRCode", "管理情報-左右岸上下線コードテーブル"},
        {"tManageSokuten", "管理情報-測点情報テーブル"},
        {"tManageKyorihyo", "管理情報-距離標情報テーブル"},
        {"tPicInfoFolder", "写真情報-写真分類"},
        {"tPicInfoFolderNote", "写真情報-工種区分予備"},
        {"tPicInfoDra", "写真情報-付加情報"},
        {"tPicInfoDraNote", "写真情報-付加情報予備"},
        {"tPicInfoShootNote", "写真情報-撮影情報予備"},
        {"tPicInfoManageNote", "写真情報-施工管理値予備"},
        {"tPicInfoNote", "写真情報-写真情報予備"},
        {"tPicInfoTable", "写真情報-施工管理値"},
        {"tPicInfoTableRow", "写真情報-施工管理値(行)"},
        {"tPicInfoSoft", "写真情報-ソフトウェア情報"},
        {"tSysAlbumInfo", "アルバム情報"},
        {"tSysLayout", "アルバム編集レイアウト"},
        {"tSysSokuten", "測点テーブル"},
        {"tPicInfo", "写真情報"},
        {"tSYSOPTION", "システム情報-オプション"},
    };
    const QString name = names.value(table);
    return name.isEmpty() ? "変換する情報を検索しています・・・" : name + "を変換しています・・・";
}

// The steps of the copy: each table, and each photo.
class Steps {
public:
    Steps(Progress& progress, int total) : m_progress(progress), m_total(total) {}

    void next(const QString& what = {}) {
        // The count goes up after the report: with 20 tables and 80 photos the first step reports
        // 0 and the last 0.99. A false answer means that the user cancels, and the exception ends
        // the copy from any depth.
        if (!m_progress.step(double(m_done++) / m_total, what)) throw Failure(Failure::DialogCancelled);
    }

private:
    Progress& m_progress;
    int m_total;
    int m_done = 0;
};

// --- the copy --------------------------------------------------------------------------------------------

// Only what the old job has: the upgrade makes the rest, and fills it from what the job has instead.
static Table presentPart(Table table, const Database& job) {
    const QStringList columns = job.columns(table.name);
    // The key stays even if the old table has no such column. Other names are compared without
    // regard to case. The table came by value, so the schema's own definition isn't changed.
    table.columns.removeIf([&](const Column& column) {
        return column.name != table.key && !columns.contains(column.name, Qt::CaseInsensitive);
    });
    table.indexes.clear();
    return table;
}

static QStringList copyTables(const Database& job, const Database& copy, Progress& progress) {
    QList<Table> tables;
    for (const Table& table : JobSchema::tables())
        if (job.hasTable(table.name)) tables << presentPart(table, job);
    // The count only serves the progress, so a failure to read it gives 0 and doesn't stop the
    // conversion.
    const int photos = attemptOr(0, [&] { return job.number("SELECT count(*) FROM tPicInfo"); });
    Steps steps(progress, int(tables.size()) + photos);

    QStringList damage;
    for (const Table& table : tables) {
        steps.next(messageFor(table.name));
        table.create(copy);
        RowCopy how;
        // Photos report one by one, so the progress moves and the user can cancel within this
        // table, too.
        if (table.name == "tPicInfo") how.copied = [&] { steps.next(); };
        // For other files the list stays empty, and copyInto() then has no damage to ask about.
        if (JetFile::isOpenIn(job)) how.damage = &damage; // our own files have their repair
        CopyTableRows(job, copy, table.name, how);
    }
    return damage;
}

// Jobs of format 4 had the places of a route in the record of the works, and one note for a drawing.
static void completeFormat4(const Database& job) {
    // The one string serves twice: joined by || it tests whether any place is filled in, and with
    // commas it is the list of columns. A row is made only while the target table is empty, for
    // the route with the lowest ID.
    const auto placesOf = [&](const QString& table, const QString& places) {
        const QString columns = QString(places).replace(" || ", ", ");
        job.execute(QString("INSERT INTO %1 (RosenID, %2, vno) "
                            "SELECT (SELECT ID FROM tManageRosen ORDER BY ID LIMIT 1), %2, 1")
                        .arg(table, columns) +
                    " FROM (SELECT * FROM tManageInfo ORDER BY ID LIMIT 1) WHERE " + places +
                    " <> '' AND NOT EXISTS (SELECT 1 FROM " + table + ')');
    };
    placesOf("tManageSokuten", "PlacePSn || PlacePSm || PlacePEn || PlacePEm");
    placesOf("tManageKyorihyo", "PlaceMSn || PlaceMSm || PlaceMEn || PlaceMEm");

    // Each filled note becomes note 1 of its drawing, found by photo and ViewNo. A drawing that
    // already has notes keeps them and gets none.
    job.execute("INSERT INTO tPicInfoDraNote (PicInfoID, DraViewNo, ViewNo, Note) "
                "SELECT PicInfoID, ViewNo, 1, DraFileNote FROM tPicInfoDra AS drawing "
                "WHERE DraFileNote <> '' AND NOT EXISTS (SELECT 1 FROM tPicInfoDraNote AS note "
                "WHERE note.PicInfoID = drawing.PicInfoID AND note.DraViewNo = drawing.ViewNo) ORDER BY ID");

    StandardSettings standard = ReadStandardSettings(job);
    // Without a stored row of DataType 2 the pair 9 and 2 is written. Otherwise IndexC 6 becomes
    // 8, 9 or 4 for Photo 1, 2 or 3, and other settings are written back as they were read.
    if (job.number("SELECT count(*) FROM tSYSOPTION WHERE DataType = 2") == 0)
        standard = {.IndexC = 9, .Photo = 2};
    else if (standard.IndexC == 6 && standard.Photo >= 1 && standard.Photo <= 3)
        standard.IndexC = standard.Photo == 3 ? 4 : standard.Photo == 2 ? 9 : 8;
    WriteStandardSettings(job, standard);
}

void JobConversion::copyInto(const QString& newFile, const Database& job, Progress& progress,
                             const Question& goesOn) {
    // It is declared before the copy, so when an exception unwinds, the database is destroyed
    // first and its files are removed afterwards.
    auto remove = qScopeGuard([&] {
        QFile::remove(newFile);
        QFile::remove(newFile + DatabaseNames::journal);
    });
    if (!job.hasTable("tPicInfo")) // version 3 has other tables, and needs a new folder
        throw Failure(Failure::DatabaseError,
                      "この工事データは、[工事一覧] から開いて変換してください。\n" + job.path());
    // This must be asked of the old job: by the time the answer is used, the copy has been
    // upgraded.
    const bool isFormat4 = mdlLXConvKojiDB::GetDataVersion(job) <= oldestFormat;
    Database copy = Database::create(newFile);
    // It counts only when it is whole. Till then the disk needn't follow, nor must all of it fit in memory.
    for (const char* setting : {"synchronous = OFF", "journal_mode = MEMORY", "cache_spill = ON"})
        copy.value(QString("PRAGMA ") + setting);

    PartProgress copying(progress, 0, 0.95);
    const QStringList damage = copyTables(job, copy, copying);
    // The user decides before the upgrade; a refusal counts as cancelling, and the new file goes.
    if (!damage.isEmpty() && !goesOn(damage.join(u'\n'))) throw Failure(Failure::DialogCancelled);

    if (!progress.step(0.95, "変換したデータを整えています・・・")) throw Failure(Failure::DialogCancelled);
    // The upgrade has to come before completeFormat4(), which writes to tables that the old job
    // may lack and copyTables() then didn't make.
    JobSchema::upgrade(copy);
    JobSchema::identify(copy); // whichever program made the old one
    if (isFormat4) completeFormat4(copy);
    JobSchema::repairFolderIds(copy);
    // Closing comes before the dismissal, so a failure here still removes the file.
    copy.close();
    remove.dismiss();
}

// --- in its place ----------------------------------------------------------------------------------------

// A second name for the old database, or a copy where the drive has no such names: the job always has one.
static QString keep(const QString& jobFile) {
    // The names run from Photo.bak and Photo.bak1 to Photo.bak100; when all are taken, the
    // conversion fails before the swap.
    constexpr int mostKept = 101;
    const QDir folder = QFileInfo(jobFile).dir();
    for (int number = 0; number < mostKept; ++number) {
        const QString kept =
            folder.filePath(number == 0 ? QString("Photo.bak") : QString("Photo.bak%1").arg(number));
        if (QFileInfo::exists(Paths::resolve(kept))) {
            // A conversion that was cut off has left it.
            std::error_code error;
            // A taken name that leads to the very file of the job is used again, so repeated
            // attempts don't use up the names. An error in comparing counts as a different file,
            // and the next number is tried.
            if (std::filesystem::equivalent(QFile::encodeName(kept).toStdString(),
                                            QFile::encodeName(jobFile).toStdString(), error))
                return kept;
            continue;
        }
        if (::link(QFile::encodeName(jobFile), QFile::encodeName(kept)) != 0) Paths::copyFile(jobFile, kept);
        return kept;
    }
    throw Failure(Failure::FileExists, "変換前のデータベースを残すための名前 (Photo.bak) が、すべて使われて"
                                       "います。\n不要なファイルを削除してください。\n" +
                                           folder.path());
}

// The name that jobs have, unless another file has it.
static QString usuallySpelled(const QString& file) {
    const QFileInfo info(file);
    const bool isHestrel = info.suffix().compare("dt", Qt::CaseInsensitive) == 0;
    const QString usual = info.dir().filePath(isHestrel ? "Photo.dt" : "Photo.lxg");
    // JOB.DT becomes Photo.dt, and other endings give Photo.lxg. Where the drive ignores case,
    // photo.lxg already counts as an existing Photo.lxg and keeps its spelling. A failed renaming
    // isn't an error: the old name is returned.
    const bool isFree = file != usual && !QFileInfo::exists(usual);
    return isFree && std::rename(QFile::encodeName(file), QFile::encodeName(usual)) == 0 ? usual : file;
}

static void requireSpace(const QString& file) {
    // The old file stays while the new one is written, and keep() may need a full copy besides: a
    // job of 300 MB needs 600 MB free.
    if (basFileIO::GetFreeDiskSpace(QFileInfo(file).path()) >= 2 * QFileInfo(file).size()) return;
    throw Failure(Failure::DiskFull, "データコンバートに必要なドライブの空き容量が十分ありません。\n"
                                     "ドライブの空き容量を増やすか、データ全体を空き容量の多い別のドライブに"
                                     "移動してください。");
}

JobConversion::Converted JobConversion::convert(const QString& jobFile, Progress& progress,
                                                const Question& goesOn) {
    // With links resolved, the new file and the kept one lie in the folder of the real database,
    // where they can take its place by name.
    const QString file = QFileInfo(jobFile).canonicalFilePath();
    const Database job = Database::open(file, Database::Mode::Exclusive);
    // Asked only once the job is held alone. A job that is already converted comes back without a
    // kept name.
    if (!isNeeded(job)) return {file, {}};
    requireSpace(file);

    // Whoever holds the job alone may clear up after those who were cut off.
    const QString made = QFileInfo(file).dir().filePath("~tm" + QFileInfo(file).completeBaseName() + ".new");
    QFile::remove(made);
    QFile::remove(made + DatabaseNames::journal);
    copyInto(made, job, progress, goesOn);
    auto remove = qScopeGuard([&] { QFile::remove(made); });
    // The second name must exist before the swap, which takes the first one away from the old
    // database.
    const QString kept = keep(file);
    // If the swap fails, the job still has its own name, and the second one would only use up a
    // number.
    auto forget = qScopeGuard([&] { QFile::remove(kept); });
    job.replaceBy(made);
    remove.dismiss();
    // From here the kept name is the only one of the old database, so the guard must not run any
    // more.
    forget.dismiss();
    return {usuallySpelled(file), kept};
}
