/*
 * Builds a new job from a version 3 job: rows through SQL selections on the old database, then the
 * pictures. mappings() and texts() say which old columns fill which new tables, and the functions
 * below turn them into sub-selects for CopyTableRows(). complete() has to go over the old database
 * before copyRows(), because the selections name old columns that a job may lack. convertInto()
 * holds the order together, from the question about damage to the finished file, and leaves by an
 * exception when the user cancels.
 */
#include "Version3Job.h"

#include "Failure.h"
#include "JobSettings.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "ReadableCopy.h"
#include "RowCopy.h"
#include "TakePictures.h"
#include "UnfinishedJob.h"
#include "basFileIO.h"
#include "mdlLXConvKojiDB.h"

#include <QDir>
#include <QFileInfo>

// --- rows ------------------------------------------------------------------------------------------------

namespace {

// A column of the job, and the old one from which it comes, or how it follows from several.
struct Field {
    const char* column;
    // Either the name of an old column or an SQL expression over the old row; isColumn() tells
    // them apart by their characters.
    const char* source;
};

struct Mapping {
    const char* table;
    const char* oldTable;
    const char* content; // as the user knows it
    QList<Field> fields; // none: the columns have the same names
    // Put behind the old table's name inside the sub-select. It has no effect when fields is
    // empty, since selection() then returns the bare table name.
    const char* rows = "";
};

// The small figure's value is 1 plus the chosen drawing's new number, which counts only the named
// drawings before it. With Figure 3, no first drawing, and a second and third, it is 2 + 0 + 1 =
// 3, for what is now drawing 2. A choice whose drawing has no name gives 1.
const QList<Mapping>& mappings() {
    // Only the drawings that a photo has are numbered now, and the choice of its small figure follows.
    static const char smallFigure[] =
        "CASE WHEN Figure = 1 AND DraFName1 <> '' THEN 2 "
        "WHEN Figure = 2 AND DraFName2 <> '' THEN 2 + (ifnull(DraFName1, '') <> '') "
        "WHEN Figure = 3 AND DraFName3 <> '' THEN 2 + (ifnull(DraFName1, '') <> '') "
        "+ (ifnull(DraFName2, '') <> '') ELSE 1 END";
    // Mind the names that changed meaning: the old LayoutID goes to SysLayoutID, while the new
    // LayoutID takes the old styleid. One old column may feed several new ones, as FolderID does,
    // or Flag, which is kept as it was in OldFlag and reduced to 0 or 1 in FlagsPrint1. The first
    // row of tDatKojiInfo is read twice, once for the job and once for its route.
    static const QList<Mapping> list{
        {"tManageInfo",
         "tDatKojiInfo",
         "工事情報",
         {{"KojiNendo", "nendo"},
          {"KojiNo", "kojino"},
          {"KojiRosen", "kasenname"},
          {"KojiName", "KojiName"},
          {"KojiPlace", "kojibasyo"},
          {"KojiBegin", "bkoki"},
          {"KojiEnd", "ekoki"},
          {"OrderName1", "orderclass1"},
          {"OrderName2", "orderclass2"},
          {"OrderName3", "orderclass3"},
          {"OrderCode", "ordercode"},
          {"CompName", "compname"},
          {"CompCode", "compcode"},
          {"OrderNote", "ordernote"},
          {"CompNote", "compnote"},
          {"tmkkojifile", "tmkkojifile"}},
         " ORDER BY rowid LIMIT 1"},
        {"tManageRosen",
         "tDatKojiInfo",
         nullptr,
         {{"Rosen", "kasenname"}, {"vno", "1"}},
         " ORDER BY rowid LIMIT 1"},
        {"tSysSokuten",
         "tDatSokuten",
         "測点情報",
         {{"Namae", "Namae"}, {"AddLength", "addlength"}, {"ViewNo", "ViewNo"}},
         " ORDER BY ViewNo"},
        {"tPicInfo",
         "tDatPicInfo",
         "写真情報",
         {{"PicInfoID", "PicInfoID"},   {"SerialNo", "SerialNo"},
          {"PicFileName", "picfname"},  {"PicFileOrg", "orgpicfname"},
          {"PicFileSize", "FileSize"},  {"PicFileWidth", "picw"},
          {"PicFileHeight", "pich"},    {"MediaNo", "MediaNo"},
          {"PicFileMIME", "PicMIME"},   {"PicFileNote", "PicFileNote"},
          {"Folder1", "Bunrui"},        {"Folder2", "Kubun"},
          {"Folder3", "Kosyu"},         {"Folder4", "Syubetu"},
          {"Folder5", "Saibetu"},       {"Folder1RTF", "BunruiRTF"},
          {"Folder2RTF", "KubunRTF"},   {"Folder3RTF", "KosyuRTF"},
          {"Folder4RTF", "SyubetuRTF"}, {"Folder5RTF", "SaibetuRTF"},
          {"FolderID", "FolderID"},     {"FolderID1", "FolderID"},
          {"FolderID2", "FolderID"},    {"ViewNo", "ViewNo"},
          {"PicFileTitle", "Title"},    {"PicFileTitleRTF", "TitleRTF"},
          {"FigFileName", "FigFName"},  {"FigFileFlags", smallFigure},
          {"Place", "Place"},           {"PlaceRTF", "PlaceRTF"},
          {"ShootDate", "Nengappi"},    {"ManagedVal", "Val"},
          {"ManagedValRTF", "ValRTF"},  {"ManagedTableID", "KanriID"},
          {"StateNote", "StateSub"},    {"ContractorNote", "CompExp"},
          {"OldFlag", "Flag"},          {"OldFilmNo", "FilmNo"},
          {"OldKomaNo", "KomaNo"},      {"OldOrderNote", "OrderExp"},
          {"FlagsInputChk", "Check"},   {"FlagsPrint1", "(ifnull(Flag, 0) <> 0)"},
          {"FlagsBlank", "Blank"},      {"TmkLinkData", "tmklinkdata"}}},
        {"tPicInfoTable", "tDatKanri", "施工管理値", {}},
        {"tPicInfoTableRow", "tDatKanriDetails", "施工管理値(行)", {}},
        {"tPicInfoFolder", "tDatFolder", "撮影工種区分フォルダ", {}},
        {"tSysLayout",
         "tDatLayout",
         "レイアウトデータ",
         {{"SysLayoutID", "LayoutID"},
          {"FolderID", "FolderID"},
          {"Mode", "mode"},
          {"PicInfoID", "PicInfoID"},
          {"SubID", "subid"},
          {"Visible", "Visible"},
          {"PageTop", "pagehead"},
          {"LayoutID", "styleid"},
          {"LayoutName", "sheetname"},
          {"ViewNo", "ViewNo"}}},
    };
    return list;
}

// Texts that stood in the photo's row.
struct Texts {
    const char* table;
    // Their order here becomes the order of the rows in the new table.
    QStringList columns;
};
const QList<Texts>& texts() {
    static const QList<Texts> list{
        {"tPicInfoFolderNote", {"KosyuSub1", "KosyuSub2", "KosyuSub3"}},
        {"tPicInfoShootNote", {"ShootInfSub"}},
        {"tPicInfoManageNote", {"ValSub"}},
        {"tPicInfoNote", {"PicInfSub1", "PicInfSub2", "PicInfSub3"}},
    };
    return list;
}

} // namespace

// True for a name such as picfname, false for the constant 1 and for expressions, which contain
// spaces or brackets. An underscore would also make it false. The text must not be empty, as its
// first character is read.
static bool isColumn(const QString& source) {
    return source[0].isLetter() &&
           std::all_of(source.begin(), source.end(), [](QChar c) { return c.isLetterOrNumber(); });
}

// What the old job lacks becomes empty, and each missing table is told.
static QStringList complete(const Database& old) {
    QStringList missing;
    for (const Mapping& mapping : mappings()) {
        QStringList columns;
        // Expressions can't be looked up as columns; the old columns they need are added below.
        for (const Field& field : mapping.fields)
            if (isColumn(field.source)) columns << field.source;
        // The photos are the one part that a job can't do without, so a missing table ends the
        // conversion here instead of adding a line to the report.
        if (QLatin1String(mapping.table) == QLatin1String("tPicInfo")) {
            if (!old.hasTable(mapping.oldTable))
                throw Failure(Failure::DatabaseError, "変換元の写真情報データを開けませんでした。");
            // Read by the small figure's expression and by copyDrawings(), but not named as a
            // plain source in the mapping.
            columns << "Figure"
                    << "DraShow"
                    << "AddInfSub";
            // Gives DraFName1 to DraFName3 and DraMIME1 to DraMIME3.
            for (const char* column : {"DraFName%1", "DraMIME%1"})
                for (int number = 1; number <= 3; ++number)
                    columns << QString(column).arg(number);
            for (const Texts& text : texts())
                columns << text.columns;
        }
        // A mapping without fields has no columns to complete, so only the presence of its table
        // is checked; copyRows() skips it when it isn't there.
        if (columns.isEmpty() ? !old.hasTable(mapping.oldTable)
                              : !ReadableCopy::complete(old, mapping.oldTable, columns))
            missing << QString("変換元に%1がありませんでした。").arg(mapping.content);
    }
    return missing;
}

static QString selection(const Mapping& mapping) {
    // Same column names on both sides, so the table itself can be the source.
    if (mapping.fields.isEmpty()) return mapping.oldTable;
    QStringList columns;
    // Only real columns are quoted. Quotes around an expression would make SQL take the whole of
    // it for a name, whereas the constant 1 has to stay bare to become 1 AS vno.
    for (const Field& field : mapping.fields)
        columns << (isColumn(field.source) ? Database::quoted(field.source) : field.source) + " AS " +
                       field.column;
    return QString("(SELECT %1 FROM %2%3)").arg(columns.join(", "), mapping.oldTable, mapping.rows);
}

// Several columns of the photos as rows, numbered from 1 for each photo; empty ones don't count.
static QString rowsOf(const QList<QString>& selections, const QString& columns, const QString& filled) {
    // Each selection has to deliver PicInfoID, place and the listed columns. The filter works
    // before the numbering, so there are no gaps: with KosyuSub1 and KosyuSub3 filled and
    // KosyuSub2 empty, the rows get ViewNo 1 and 2. A null is dropped like an empty text, because
    // comparing it is not true in SQL.
    return QString(
               "(SELECT PicInfoID, row_number() OVER (PARTITION BY PicInfoID ORDER BY place) AS ViewNo, %1 "
               "FROM (%2) WHERE %3 <> '' ORDER BY PicInfoID, place)")
        .arg(columns, selections.join(" UNION ALL "), filled);
}

static void copyDrawings(const Database& old, const Database& job) {
    QStringList selections;
    // DraShow has one bit for each drawing, tested with 1, 2 and 4. A value of 5 therefore sets
    // DraFilePrint1 for the first and third drawing and clears it for the second.
    for (int number = 1; number <= 3; ++number)
        selections
            << QString("SELECT PicInfoID, %1 AS place, DraFName%1 AS DraFileName, DraMIME%1 AS DraFileMIME, "
                       "(ifnull(DraShow, 0) & %2) <> 0 AS DraFilePrint1, AddInfSub FROM tDatPicInfo")
                   .arg(number)
                   .arg(1 << (number - 1));
    const QString drawings =
        rowsOf(selections, "DraFileName, DraFileMIME, DraFilePrint1, AddInfSub", "DraFileName");
    // AddInfSub belongs to the photo and comes along with each of its drawings, so it is kept only
    // for the one numbered 1. That is the first drawing with a name, which may have been the
    // second or third before.
    CopyTableRows(
        old, job, "tPicInfoDra",
        {.from = "(SELECT *, iif(ViewNo = 1, AddInfSub, '') AS DraFileNote FROM " + drawings + ')'});
    // The same note also becomes a row of its own, tied to that drawing, unless it is empty.
    CopyTableRows(old, job, "tPicInfoDraNote",
                  {.from = "(SELECT PicInfoID, 1 AS DraViewNo, 1 AS ViewNo, AddInfSub AS Note FROM " +
                           drawings + " WHERE ViewNo = 1 AND AddInfSub <> '')"});
}

static void copyRows(const Database& old, const Database& job) {
    for (const Mapping& mapping : mappings())
        if (old.hasTable(mapping.oldTable))
            CopyTableRows(old, job, mapping.table, {.from = selection(mapping)});
    // Photos whose folder is missing would be seen nowhere.
    job.execute("UPDATE tPicInfo SET FolderID = 0, FolderID1 = 0, FolderID2 = 0 "
                "WHERE FolderID > 0 AND FolderID NOT IN (SELECT FolderID FROM tPicInfoFolder)");
    // Drawings and texts are not in mappings(), because columns of one photo turn into several
    // rows there.
    copyDrawings(old, job);
    for (const Texts& text : texts()) {
        QStringList selections;
        // The size is taken before the new selection is added, so place runs 0, 1, 2. It only
        // sorts; the final numbers come from rowsOf().
        for (const QString& column : text.columns)
            selections << QString("SELECT PicInfoID, %1 AS place, %2 AS Note FROM tDatPicInfo")
                              .arg(selections.size())
                              .arg(column);
        CopyTableRows(old, job, text.table, {.from = rowsOf(selections, "Note", "Note")});
    }
    mdlLXConvKojiDB::ConvertAlbumTables(job);
    // Settings that differ from the defaults are left alone; only an untouched set gets these two
    // values.
    if (ReadStandardSettings(job) == StandardSettings())
        WriteStandardSettings(job, {.IndexC = 8, .Photo = 1});
}

// --- the whole -------------------------------------------------------------------------------------------

qint64 Version3Job::neededSpace(const QString& jobFile) {
    const QString folder = QFileInfo(jobFile).path();
    // Never below 1, as the size is divided by it.
    const qint64 unit = qMax<qint64>(1, basFileIO::GetSectorSize(folder));
    qint64 size = 0;
    // Each file counts in whole units, as it does on the drive: with a unit of 512, a file of 1000
    // bytes gives (1000 + 511) / 512 * 512 = 1024. Only files directly in these folders are
    // counted, and a folder that doesn't exist adds nothing.
    for (const char* place : {"", "/PHOTO/PIC", "/PHOTO/FIG", "/PHOTO/DRA"})
        for (const QFileInfo& file : QDir(Paths::resolve(folder + place)).entryInfoList(QDir::Files))
            size += (file.size() + unit - 1) / unit * unit;
    return size;
}

Version3Job::Converted Version3Job::convertInto(const QString& folder, const QString& jobFile,
                                                Progress& progress, const JobConversion::Question& goesOn) {
    // Every report of progress is also a point where the user can cancel. The exception carries
    // that out through all the steps, and the wizard recognises it by its number.
    const auto tell = [&](double share, const QString& what) {
        if (!progress.step(share, what)) throw Failure(Failure::DialogCancelled);
    };
    tell(0, "変換元のデータファイルを開いています...");
    QStringList damage;
    const ReadableCopy old(jobFile, &damage);
    // The user is asked only if there is damage. A no ends like a cancel, before anything is made
    // in the folder.
    if (!damage.isEmpty() && !goesOn(damage.join(u'\n'))) throw Failure(Failure::DialogCancelled);

    tell(0.05, "写真情報を変換しています...");
    Converted converted;
    // Declared before the database and its transaction, so when something throws, the transaction
    // goes first, then the database, and the unfinished job last.
    UnfinishedJob made(folder);
    made.create();
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    job.OpenAlone(made.file());
    JobTransaction transaction(job);
    // Has to come before copyRows(): a selection that names a column the old table lacks would
    // fail as a whole.
    converted.missing = complete(old.database());
    copyRows(old.database(), job.RequireConnection());
    tell(0.1, "写真をコピーしています...");
    // The pictures get the share from 0.1 to 1, as they come after the quick part.
    PartProgress copying(progress, 0.1, 1);
    converted.missing << TakePictures(job, QFileInfo(jobFile).path(), copying);
    // The pictures are taken inside the transaction, so the rows are only committed once
    // TakePictures() has returned.
    transaction.commit();
    // Closed before finish(), so that the database isn't open any more when the job is completed.
    job.CloseProjectDatabase(false);
    converted.file = made.finish();
    return converted;
}
