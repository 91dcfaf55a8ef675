/*
 * Reads a delivered medium into a database; the two public imports differ in the database they
 * make and in what becomes of the photo files. Both hand their work to run, which turns a thrown
 * failure into a log entry and false. Within it, read takes one of two ways: XML documents in one
 * pass, or building works disc by disc. Photos go through a PhotoIntake into rows, while what
 * tells of the works gathers in m_record and is written last. Losses gather in m_losses and are
 * logged once the work is done.
 */
#include "ImportUnit.h"

#include "Dates.h"
#include "DeliveredPhoto.h"
#include "DeliveryDocuments.h"
#include "Failure.h"
#include "FolderNames.h"
#include "ImportPHOTOB1.h"
#include "ImportRecord.h"
#include "JobSchema.h"
#include "MediaFinder.h"
#include "Paths.h"
#include "PhotoIntake.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "Text.h"
#include "UnfinishedJob.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QDir>
#include <QFileInfo>

#include <algorithm>

static const QString preparing = "提出データ読み込みの準備をしています...";

// The photo file may be all there is.
static QString indexOf(const StandardVersion& medium) {
    return medium.RootFile == medium.PhotoFile ? QString() : medium.RootFile;
}

// IndexD counts only when IndexC has no table. readDocuments chooses the kind in the same order,
// and the two must agree.
static const DocumentElement* indexTable(const StandardSettings& codes) {
    const DocumentElement* works = DocumentTable::root(DocumentKind::Works, codes.IndexC);
    return works ? works : DocumentTable::root(DocumentKind::Engagement, codes.IndexD);
}

// An index without a table is no fault as long as there is a photo file with one: the photos can
// then be read, and readDocuments logs what is lost. Without a photo file the index has to carry
// the import alone.
QString ImportUnit::faultOf(const StandardVersion& medium) {
    if (medium.isBuildingWorks()) return {};
    if (!medium.PhotoFile.isEmpty() && !QFileInfo(medium.PhotoFile).isFile())
        return "写真管理ファイル「PHOTO.XML」が見つからないため、読み込むことができません。";
    const bool hasPhotoTable = DocumentTable::root(DocumentKind::Photo, medium.Codes.Photo);
    const bool hasIndexTable = !indexOf(medium).isEmpty() && indexTable(medium.Codes);
    if (medium.PhotoFile.isEmpty() ? hasIndexTable : hasPhotoTable) return {};
    return "この提出データの要領・基準(案)には対応していないため、読み込むことができません。";
}

QString ImportUnit::FilesFolder(const StandardVersion& medium) {
    if (medium.isBuildingWorks()) return medium.RootFile;
    return medium.PhotoFile.isEmpty() ? basFileIO::GetParentPath(medium.RootFile) + "/PHOTO"
                                      : basFileIO::GetParentPath(medium.PhotoFile);
}

bool ImportUnit::Import(const QString& folder, Progress& progress, MediaPrompts& prompts) {
    m_target = Target::Job;
    m_prompts = &prompts;
    UnfinishedJob making(folder);
    return run(progress, [&] {
        step(0, preparing);
        making.create();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        job.OpenAlone(making.file());
        MediaFinder finder(FilesFolder(m_medium), prompts,
                           StandardVersion::OtherJobsThan(FilesFolder(m_medium)));
        read(job.RequireConnection(), finder, [&](const CFiles& files) { copyFiles(job, finder, files); });
        // The job is closed before it gets its name, and DatabaseFile is set only when everything
        // before it went through.
        job.CloseProjectDatabase(false);
        m_databaseFile = making.finish();
    });
}

bool ImportUnit::ImportForViewer(const QString& databaseFile, Progress& progress, MediaPrompts& prompts) {
    m_target = Target::Viewer;
    m_prompts = &prompts;
    const bool isRead = run(progress, [&] {
        step(0, preparing);
        const Database database = Database::create(databaseFile);
        JobSchema::createViewer(database);
        MediaFinder finder(FilesFolder(m_medium), prompts,
                           StandardVersion::OtherJobsThan(FilesFolder(m_medium)));
        read(database, finder, [](const CFiles&) {});
        m_databaseFile = databaseFile;
    });
    // The lambda's Database is out of scope by now, so nothing here holds the file while it is
    // removed.
    if (!isRead) QFile::remove(databaseFile);
    return isRead;
}

// Catches whatever the work throws, so callers only have to look at the answer. Losses of a failed
// run are not logged, since what they tell of isn't kept.
bool ImportUnit::run(Progress& progress, const std::function<void()>& work) {
    m_progress = &progress;
    try {
        work();
        if (!m_losses.cutTexts.isEmpty())
            log("次の文字列は長すぎるため、途中まで読み込みました。\n" + m_losses.cutTexts.join("、"));
        if (!m_losses.noDates.isEmpty())
            log("次の日付は正しくありません。読み込んだデータで入力し直してください。\n" +
                m_losses.noDates.join("、"));
        if (!m_losses.textFiles.isEmpty())
            log("次のファイルには、読み込むことのできる項目がありませんでした。\n" +
                m_losses.textFiles.join("、"));
        if (!m_losses.unknown.isEmpty())
            log("次の項目は要領・基準(案)にないため、読み込みませんでした。\n" + m_losses.unknown.join("、"));
        return true;
    } catch (...) {
        const Failure failure = basErrTrap::CurrentFailure();
        m_errors.Clear(); // of what isn't there
        if (failure.number() != Failure::DialogCancelled) log(failure.description());
        return false;
    }
}

// Half of the reading shows as 0.05 for a job, and as 0.5 for the viewer. Cancelling is an
// exception, so it leaves any depth of reading at once, past the commit of a transaction that is
// open.
void ImportUnit::step(double share, const QString& what, const QString& detail) {
    constexpr double readingShare = 0.1; // copying takes the rest
    if (!m_progress->step(m_target == Target::Job ? share * readingShare : share, what, detail))
        throw Failure(Failure::DialogCancelled);
}

void ImportUnit::log(const QString& message) {
    m_errors.Add()->ErrMessage = message;
}

// Texts and dates get the photo's name in front, as the same item may fail in many photos. Unknown
// items are named once, however many photos have them.
void ImportUnit::add(const ReadingLosses& losses, const QString& photo) {
    const QString of = photo.isEmpty() ? QString() : photo + " の";
    for (const QString& text : losses.cutTexts)
        m_losses.cutTexts << of + text;
    for (const QString& text : losses.noDates)
        m_losses.noDates << of + text;
    m_losses.textFiles << losses.textFiles;
    for (const QString& name : losses.unknown)
        if (!m_losses.unknown.contains(name)) m_losses.unknown << name;
}

void ImportUnit::logLink(const QString& name) {
    log(QString("'%1' はリンクか、通常のファイルではないため、読み込みませんでした。").arg(name));
}

// --- reading ---------------------------------------------------------------------------------------------

// The viewer's tree shows how many photos each folder holds, and how many are marked.
static void countPhotos(const Database& database) {
    // ifnull makes each flag 0 or 1 even where it is NULL, so that sum counts them. Two photos,
    // one with the key flag and one with both flags, give whole 2, key 2, present 1, either 2 and
    // both 1. A folder without photos has no row in the subquery and keeps its values. The rows of
    // all photos must be there before this runs.
    database.execute(
        "UPDATE tPicInfoFolder SET picnum = photos.whole, picnumdaihyo = photos.key, "
        "picnumpresent = photos.present, picnum1 = photos.either, picnum2 = photos.both FROM "
        "(SELECT FolderID, count(*) AS whole, sum(isKey) AS key, sum(isPresent) AS present, "
        "sum(isKey OR isPresent) AS either, sum(isKey AND isPresent) AS both FROM "
        "(SELECT FolderID, ifnull(KeyFlags, '') = '1' AS isKey, ifnull(PresentFlags, '') = '1' AS isPresent "
        "FROM tPicInfo) GROUP BY FolderID) AS photos WHERE photos.FolderID = tPicInfoFolder.FolderID");
}

void ImportUnit::read(const Database& database, MediaFinder& finder, const Copy& copy) {
    PhotoIntake photos(database, m_target);
    if (m_medium.isBuildingWorks()) {
        readBuildings(database, finder, photos, copy);
    } else {
        Transaction transaction(database);
        readDocuments(photos);
        photos.finish();
        transaction.commit();
        if (m_target == Target::Job) m_hint = hintAtOtherMedia(database);
        if (!photos.renumbered().isEmpty())
            log("シリアル番号が重複しているか正しくないため、次の写真の番号を変更しました。\n" +
                photos.renumbered().join("、"));
    }
    // Either alone is enough: photos without works, or works without photos. The first entry of
    // the log goes into the failure's text because run clears the log before it reports.
    if (photos.count() == 0 && m_record.isEmpty()) {
        const QString why = m_errors.Count() > 0 ? "\n" + m_errors.Item(1)->ErrMessage : QString();
        throw Failure(Failure::FileNotFound, "読み込むことのできるデータが見つかりませんでした。" + why);
    }
    if (m_target == Target::Viewer) m_photos = photos.count();
    Transaction transaction(database);
    ImportRecord::write(database, m_record, m_medium.Codes, m_target);
    WriteStandardSettings(database, m_medium.Codes);
    if (m_target == Target::Viewer) countPhotos(database);
    transaction.commit();
    copy(photos.takeFiles());
}

// Media of some makers have a list of photos each; others have documents alone. One list for several discs
// goes on to the last.
QString ImportUnit::hintAtOtherMedia(const Database& database) const {
    const int count = Text::toNarrow(m_medium.MediaCount).toInt();
    const auto disc = [&](const char* which) {
        return database.number(QString("SELECT %1(CAST(MediaNo AS INTEGER)) FROM tPicInfo").arg(which));
    };
    // With 3 media, photos of discs 1 to 2 give a hint, and those of disc 3 alone give one too,
    // since the discs before it may have their own. Discs 1 to 3 give none, nor does a count below
    // the last disc's number. PhotoIntake stores no MediaNo below 1, so a last of 0 means that
    // there are no photos.
    const int first = disc("min"), last = disc("max");
    const bool isLater = first > 1 && first == last;
    if (last == 0 || count < last || (count == last && !isLater)) return {};
    return QString("提出データのメディアは全部で %1 枚ですが、読み込んだ写真は %2 枚目%3のものです。\n"
                   "ほかのメディアにも写真がある場合は、別の工事として読み込み、"
                   "[工事一覧] の [インポート] で合成してください。")
        .arg(count)
        .arg(last)
        .arg(isLater ? "" : "まで");
}

void ImportUnit::readDocuments(PhotoIntake& photos) {
    const StandardSettings& codes = m_medium.Codes;
    if (const QString index = indexOf(m_medium); !index.isEmpty()) {
        const bool isWorks = DocumentTable::root(DocumentKind::Works, codes.IndexC);
        const int code = isWorks ? codes.IndexC : codes.IndexD;
        if (!indexTable(codes)) // of an edition that came later, or that we don't know
            log(QString("%1 の要領・基準(案)には対応していないため、番号、名称、期間のほかは読み込めませんで"
                        "した。")
                    .arg(basFileIO::GetFileName(index)));
        // An index without a table fails here just like a broken one. Either way the gaps are
        // filled from what the medium's description holds.
        if (!readIndex(index, isWorks ? DocumentKind::Works : DocumentKind::Engagement, code))
            takeWhatIsKnown();
        const DocumentKind supplement =
            isWorks ? DocumentKind::WorksSupplement : DocumentKind::EngagementSupplement;
        // The supplement may be absent: readIndex turns an empty path down without a message, and
        // its answer isn't needed here.
        readIndex(MediaFinder::plainFile(basFileIO::GetParentPath(index),
                                         DocumentTable::file(supplement, code).name),
                  supplement, code);
    } else if (const DocumentFile lost = DeliveryDocuments::of(codes).index) {
        log(QString("%1 が見つからないため、工事・業務の情報は読み込めませんでした。").arg(lost.name));
    }

    const DocumentElement* root = DocumentTable::root(DocumentKind::Photo, codes.Photo);
    // A medium without a photo list is still read, and the log says why there are no photos. The
    // signs are tried in order: a PHOTO.XML in its place that wasn't taken, one beside the index,
    // pictures without a list, and last no sign of photos at all.
    if (m_medium.PhotoFile.isEmpty()) {
        const QString name = "PHOTO/PHOTO.XML", folder = basFileIO::GetParentPath(m_medium.RootFile);
        const auto place = Paths::below(folder, name);
        if (place && QFileInfo::exists(*place))
            logLink(name);
        else if (!MediaFinder::plainFile(folder, "PHOTO.XML").isEmpty())
            log("写真管理ファイル「PHOTO."
                "XML」が「PHOTO」フォルダに入っていないため、写真は読み込めませんでした。");
        else if (!QDir(Paths::resolve(folder + "/PHOTO/PIC")).isEmpty(QDir::Files))
            log("写真管理ファイル「PHOTO.XML」が見つからないため、写真は読み込めませんでした。");
        else
            log("このメディアには写真が入っていません。"
                "ほかのメディアに写真があるときは、そのメディアを選んでください。");
        return;
    }
    if (!root) return log(faultOf(m_medium));
    DocumentReader reader(DocumentKind::Photo, m_target);
    // One reader goes through the whole document, and its losses gather until they are taken.
    // Those from before a photo are taken first, or they would be logged under its name. Each
    // photo gets a record of its own; everything else goes to m_record, next to what the index
    // gave.
    readDocument(m_medium.PhotoFile, root, [&](const DeliveredElement& element) {
        if (!element.element || std::string_view(element.element->source.table) != "tPicInfo")
            return reader.read(element, m_record);
        add(reader.takeLosses()); // of what came before
        DocumentRecord record;
        reader.readContent(element, record);
        const PicInfo3 photo = DeliveredPhoto::ofDocument(record);
        add(reader.takeLosses(), photo.PicFileName);
        photos.add(photo, DeliveredPhoto::foldersOf(photo));
    });
    add(reader.takeLosses());
}

// What the wizard has shown before, of an index file that can't be read to its end.
void ImportUnit::takeWhatIsKnown() {
    const bool isEngagement = DocumentTable::root(DocumentKind::Engagement, m_medium.Codes.IndexD);
    // Without a table for IndexD the columns of works are used, even if IndexC has none either. A
    // column that was read before the fault keeps its text.
    const auto set = [&](const char* ofWorks, const char* ofEngagement, const QString& text) {
        const char* column = isEngagement ? ofEngagement : ofWorks;
        if (m_record.text(column).isEmpty()) m_record.set(column, text);
    };
    set("KojiNo", "GyomuCode", m_medium.KojiNumber);
    set("KojiName", "GyomuName", m_medium.KojiName);
    set("KojiBegin", "GyomuBegin", Dates::stored(Dates::parse(m_medium.KokiBegin)));
    set("KojiEnd", "GyomuEnd", Dates::stored(Dates::parse(m_medium.KokiEnd)));
}

// Of a broken one, what stands before the fault.
bool ImportUnit::readIndex(const QString& path, DocumentKind kind, int code) {
    const DocumentElement* root = DocumentTable::root(kind, code);
    if (path.isEmpty() || !root) return false;
    DocumentReader reader(kind, m_target);
    const bool isWhole =
        readDocument(path, root, [&](const DeliveredElement& element) { reader.read(element, m_record); });
    add(reader.takeLosses());
    return isWhole;
}

bool ImportUnit::readDocument(const QString& path, const DocumentElement* root,
                              const std::function<void(const DeliveredElement&)>& take) {
    const QString name = basFileIO::GetFileName(path);
    step(0, preparing, name + " を調べています...");
    DeliveredDocument document(path, [this](double share) {
        step(share);
        return true;
    });
    document.keepsBlanks = true;
    // A different root skips the loop. Below, the parser's error is still looked at first, since a
    // file that breaks before its root has no matching name either, and the line of the fault
    // tells more.
    const bool isRight = document.rootName.compare(root->name, Qt::CaseInsensitive) == 0;
    for (bool isMore = isRight; isMore;) {
        DeliveredElement child;
        isMore = document.next(*root, child);
        if (isMore) take(child);
    }
    if (const QString error = document.error(); !error.isEmpty())
        log(QString("%1 の %2 行目に誤りがあるため、最後まで読み込めませんでした。%3")
                .arg(name, QString::number(document.line()), error));
    else if (!isRight)
        log(QString("%1 の内容が、要領・基準(案)と違っているため、読み込めませんでした。").arg(name));
    else
        return true;
    return false;
}

// The list names the photos of all discs, and doesn't say which disc has which. A disc holds photos that
// follow each other: one that lacks between two others is on none.
void ImportUnit::readBuildings(const Database& database, MediaFinder& finder, PhotoIntake& photos,
                               const Copy& copy) {
    ImportPHOTOB1 reader(m_medium.RootFile, m_target);
    m_record = reader.works();
    add(reader.takeLosses());
    const ImportPHOTOB1::Content content = reader.content();
    {
        // Folders are made before any photo, so that those without photos exist too, in the order
        // of the content.
        Transaction transaction(database);
        for (const QString& path : content.folders)
            photos.addFolder(ImportPHOTOB1::namesOf(path));
        transaction.commit();
    }
    // missing holds photos that a further disc may still have, lacking those that are given up.
    // Each disc that has some of them makes missing shorter.
    QStringList missing = content.photos, lacking;
    for (int disc = 1; !missing.isEmpty(); ++disc) {
        // The photos' order and discs are those in which they come: who begins with a later disc is asked for
        // the first one, and goes on with what he has. The first disc may lack a photo, but not all with
        // which the list begins.
        const QStringList first = missing.first(std::min(missing.size(), 2 + missing.size() / 20));
        // With 100 photos missing, the beginning is the first 7. A disc that has some of the 100
        // but none of these 7 is taken for a later one.
        const bool isLater = disc == 1 && finder.isAtHand(disc, missing) && !finder.isAtHand(disc, first);
        const auto answer = disc == 1 && !isLater ? MediaPrompts::Disc::Inserted
                                                  : finder.require(disc, isLater ? first : missing);
        if (answer == MediaPrompts::Disc::Cancelled) throw Failure(Failure::DialogCancelled);
        // Ignored ends the search, except for a later disc in the place of the first: that one is
        // then read as it lies there.
        if (answer == MediaPrompts::Disc::Ignored && !isLater) break;

        const QString folder = finder.folder(disc);
        QStringList before, behind;
        bool anyFound = false;
        Transaction transaction(database);
        // Take a, b, c, d, e and a first disc with b and d: a goes to before; c goes to behind
        // and, once d is found, to lacking; e stays in behind. After the loop a is lacking as
        // well, and only e is sought on the next disc.
        for (qsizetype i = 0; i < missing.size(); ++i) {
            const QString& path = missing[i];
            step(double(i) / double(missing.size()), preparing,
                 basFileIO::GetFileName(path) + " を調べています...");
            const QStringList names = ImportPHOTOB1::namesOf(path);
            if (MediaFinder::plainFile(folder, path).isEmpty()) {
                const auto place = Paths::below(folder, path);
                if (place && QFileInfo(*place).isDir()) // empty, and named like a file
                    photos.addFolder(names);
                else
                    (anyFound ? behind : before) << path;
                continue;
            }
            lacking << std::exchange(behind, {});
            anyFound = true;
            PicInfo3 photo = reader.photo(folder, path);
            add(reader.takeLosses(), names.last());
            photo.MediaNo = QString::number(disc);
            photos.add(photo, names.first(names.size() - 1));
        }
        // Numbers, rows and copies are finished within the round, while this disc is still at hand
        // and before the next is asked for.
        photos.finish();
        transaction.commit();
        copy(photos.takeFiles());
        // Nothing comes before the first disc, so what it lacks at the start is given up.
        // Otherwise these photos stay missing, as another disc may have them.
        if (disc == 1 && answer == MediaPrompts::Disc::Inserted) lacking << std::exchange(before, {});
        missing = before + behind;
        // A further disc with none of the photos ends the search, or the loop could go on asking
        // without getting shorter.
        if (!anyFound && disc > 1) break;
    }
    if (const QString hidden = FolderNames::whyHidden(m_medium.RootFile); !hidden.isEmpty()) log(hidden);
    for (const QString& path : content.links)
        logLink(path);
    for (const QString& path : lacking + missing)
        log(QString("ファイル '%1' が見つかりません。").arg(path));
    if (!content.leftOut.isEmpty())
        log("次の写真は、写真の一覧(PHOTO.TXT)"
            "にないか、フォルダに入っていないため、読み込みませんでした。\n" +
            content.leftOut.join("、"));
}
