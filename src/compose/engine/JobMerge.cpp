/*
 * Brings the rows and picture files of one job into another, and works out beforehand what such a
 * merge would refuse, double or leave out. Merging does the copying: it opens the source, notes
 * for each copied table which old id became which new one, and lets later tables look up the ids
 * of earlier ones, so the order of its steps matters. addTo appends photos to an existing job;
 * makeJob first fills a new job with one source whole and then appends the other. Both do the work
 * in one transaction that is committed last. The remaining functions open the databases read-only.
 */
#include "JobMerge.h"

#include "DeletePhotos.h"
#include "Failure.h"
#include "JobConversion.h"
#include "JobFile.h"
#include "JobFolders.h"
#include "JobId.h"
#include "JobPapers.h"
#include "JobSchema.h"
#include "JsonList.h"
#include "KnownPictures.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "PhotoFolders.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "RowCopy.h"
#include "TakePictures.h"
#include "UnfinishedJob.h"
#include "mdlLXConst.h"
#include "mdlLXConvKojiDB.h"

#include <QFileInfo>

#include <algorithm>

using namespace mdlLXConst;

namespace {

// The user reads which file is copied on the line below the one that tells what is done.
class FileLine final : public Progress {
public:
    explicit FileLine(Progress& whole) : m_whole(whole) {}
    bool step(double share, const QString& file, const QString&) override {
        // The file name goes into the second text and the first is passed on empty. An empty name
        // stays empty, so that no message with empty quotes appears.
        return m_whole.step(share, {}, file.isEmpty() ? file : QString("'%1' をコピーしています").arg(file));
    }

private:
    Progress& m_whole;
};

// One job on its way into another one, within a transaction of that.
class Merging {
public:
    // Opens the source itself, but only refers to the target and the progress, which must outlive
    // the object. Whoever creates it opens the target, begins the transaction and commits it.
    Merging(const JobMerge::Source& source, ProjectDatabase& target, Progress& progress)
        : m_wanted(source), m_target(target), m_progress(progress) {
        open(m_source, source.file, "コピー元ファイルを開くことができませんでした。");
    }

    // Public and static since addTo and makeJob open their targets with it too. The new Failure
    // keeps the number of the old one, by which callers tell the kinds apart, and puts the role of
    // the job and its path before the description.
    static void open(ProjectDatabase& job, const QString& file, const QString& fault) {
        try {
            job.OpenAlone(file);
        } catch (const Failure& failure) {
            throw Failure(failure.number(), fault + "\n" + file + "\n\n" + failure.description());
        }
    }

    // Into a new job, as it stands: photos keep their numbers, files and order.
    QStringList copyAll() {
        // Tables that the target lacks are passed over. The others are emptied first, because the
        // copied rows keep their ids and could collide with rows that the target already holds.
        for (const QString& table : from().tables()) {
            if (!to().hasTable(table)) continue;
            to().execute("DELETE FROM " + table);
            copy(table);
        }
        JobId::forget(to()); // it is another job
        // Deletes from the copy in the target, so the source stays untouched. It comes before the
        // pictures, when the rows of unwanted photos are already gone.
        if (m_wanted.folders) leaveOut(*m_wanted.folders);
        FileLine files(m_progress);
        tell(0, "写真をコピーしています");
        return KeepPictures(m_target, m_source.GetDataFolder(), files);
    }

    // Behind those that are there, in the folders of the same names.
    QStringList copyPhotos() {
        // Must come first: it fills the folder map and the order of folders on which the copying
        // of the photos depends.
        copyFolders();
        // Read before any photo is added, as the border between old and new: if it gives 41, the
        // photos from 41 on are those that came along. The serial numbers and the picture files
        // below go by it.
        const int first = to().nextId("tPicInfo", "PicInfoID");
        copyPhotoRows();
        // Their order is that of their ids, so none may keep its own.
        copy("tPicInfoTableRow", {.newIds = true, .references = {{"KanriID", m_ids["tPicInfoTable"]}}});
        // These rows are rewritten by the map from old to new photo ids, so they can't be copied
        // before copyPhotoRows has made it.
        for (const QString& table : JobSchema::photoTables())
            copy(table, {.newIds = true, .references = {{"PicInfoID", m_ids["tPicInfo"]}}});
        // The copied rows still bear the serial numbers of the source, which photos of the target
        // may have too. The new id is unique here and replaces them.
        to().execute("UPDATE tPicInfo SET SerialNo = PicInfoID WHERE PicInfoID >= ?", {first});
        takeFolderNames();

        FileLine files(m_progress);
        tell(0, "写真をコピーしています");
        return TakePictures(m_target, m_source.GetDataFolder(), files, first);
    }

private:
    const Database& from() const { return m_source.RequireConnection(); }
    const Database& to() const { return m_target.RequireConnection(); }

    // A false answer from step means that the user gave up. The exception then leaves every loop
    // and the transaction uncommitted, and its number lets the wizard tell a cancel from an error.
    void tell(double share, const QString& what) {
        if (!m_progress.step(share, what)) throw Failure(Failure::DialogCancelled);
    }

    // The folders that weren't chosen, with their photos and albums.
    void leaveOut(const QSet<int>& wanted) {
        // The albums of each photo are collected before its rows are deleted, while tAlbumPics
        // still tells where it stood. Their gaps are closed once at the end instead of after each
        // photo.
        QSet<int> albums;
        for (const int folder : JobFolders::GetFolderTreeIDs(to(), WholeJob)) {
            // Ids of 0 and below aren't folders that the user can choose, so they stay even when
            // the set lacks them.
            if (folder <= 0 || wanted.contains(folder)) continue;
            for (const int photo : JobFolders::GetFolderPhotoIDs(to(), folder)) {
                for (Query album(to(), "SELECT AlbumID FROM tAlbumPics WHERE PicInfoID = ?", {photo});
                     album.next();)
                    albums << album.number(0);
                DeletePhotoRows(to(), photo);
            }
            PhotoFolders::DeleteFolderRow(to(), folder);
        }
        CloseAlbumGaps(to(), albums);
    }

    // What was deleted in one part mustn't come back with each merge.
    QList<int> knownInDustbin() const {
        // Finds photos in the source's dustbin whose picture the target holds already;
        // copyPhotoRows leaves them out. A dustbin photo whose file is missing can't be compared
        // and so comes along.
        const KnownPictures known(m_target.GetPicFolder());
        QList<int> photos;
        for (Query row(from(), "SELECT PicInfoID, PicFileName FROM tPicInfo WHERE FolderID2 = -1");
             row.next();)
            if (const QString file = JobFile::find(m_source.GetPicFolder(), row.text(1));
                !file.isEmpty() && known.has(file))
                photos << row.number(0);
        return photos;
    }

    void copyFolders() {
        // The reference holds only while no other table is entered in m_ids, because a QHash may
        // move its values when it grows. The loop below enters none.
        IdMap& folders = m_ids["tPicInfoFolder"];
        for (const int id : JobFolders::GetFolderTreeIDs(from(), WholeJob)) {
            if (id <= 0 || (m_wanted.folders && !m_wanted.folders->contains(id))) continue;
            Query folder(from(), "SELECT Namae, ParentID, Level FROM tPicInfoFolder WHERE FolderID = ?",
                         {id});
            if (!folder.next()) continue;
            const int parent = folder.number(1);
            // A folder whose parent wasn't copied is passed over even when it was chosen itself,
            // since it would have no place. This counts on parents coming before their children in
            // the list.
            if (parent != TopFolder && !folders.contains(parent)) continue;
            tell(0, QString("'%1' のデータをコピーしています").arg(folder.text(0)));
            // The search is below the parent's counterpart in the target. If folder 3 became 12,
            // folder 7 with parent 3 is looked up by its name under 12 and added when it isn't
            // there; the id that comes back is noted for 7.
            folders[id] = JobFolders::findOrAdd(to(), folders.value(parent, TopFolder), folder.text(0),
                                                folder.number(2));
            m_order << id;
        }
        m_order << TopFolder << Dustbin;
        // These ids map to themselves, so photos that refer to them keep the number.
        for (const int special : {Dustbin, WholeJob})
            folders[special] = special;
    }

    // Folder by folder, behind the photos that are there.
    void copyPhotoRows() {
        // Each list is bound as one JSON value. json_each gives its elements back with their
        // position as key, and by that key the photos are sorted in the order of m_order.
        const QString wanted = jsonOf(m_order), left = jsonOf(knownInDustbin());
        const IdMap folders = m_ids.value("tPicInfoFolder");

        // Comes before the photos, whose ManagedTableID is rewritten by the map made here.
        m_ids["tPicInfoTable"] = CopyTableRows(
            from(), to(), "tPicInfoTable",
            {.where = "ID IN (SELECT ManagedTableID FROM tPicInfo JOIN json_each(?) ON FolderID2 = value)",
             .values = {wanted},
             .newIds = true});
        // The photos get consecutive view numbers behind the highest of the target. If that is
        // 120, a first folder with view numbers 3 and 8 and a second one with 1 give 121, 122 and
        // 123. The three values fill the question marks in the order of the text: the offset, the
        // folders, the dustbin photos to skip. The computed columns stand before tPicInfo.*, which
        // brings columns of the same names. The copied callback gives the user a chance to cancel.
        m_ids["tPicInfo"] = CopyTableRows(
            from(), to(), "tPicInfo",
            {.values = {to().number("SELECT max(ViewNo) FROM tPicInfo"), wanted, left},
             .order = "ViewNo",
             .from = "(SELECT row_number() OVER (ORDER BY place.key, ViewNo, PicInfoID) + ? AS ViewNo, "
                     "FolderID2 AS FolderID, FolderID2 AS FolderID1, tPicInfo.* "
                     "FROM json_each(?) AS place JOIN tPicInfo ON FolderID2 = place.value "
                     "WHERE PicInfoID NOT IN (SELECT value FROM json_each(?)))",
             .newIds = true,
             .references = {{"FolderID", folders}, {"FolderID1", folders}, {"FolderID2", folders}},
             .links = {{"ManagedTableID", m_ids["tPicInfoTable"]},
                       {"BeforeFolderID1", folders},
                       {"BeforeFolderID2", folders}},
             .copied = [this] { tell(0, {}); }});
        // A folder that was there before may now hold photos of both jobs, so the numbering within
        // it is made anew.
        for (const int folder : std::as_const(m_order))
            PhotoFolders::RenumberPhotos(to(), folders.value(folder));
    }

    // The photos of a folder that was there in other letters.
    void takeFolderNames() {
        // Compares the names on both sides. If the source says "abc" where the target says "ABC",
        // Rename is called with "ABC", the name that the target's folder has already: the folder
        // keeps it, and its copied photos follow.
        const IdMap folders = m_ids.value("tPicInfoFolder");
        const QString name = "SELECT Namae FROM tPicInfoFolder WHERE FolderID = ?";
        for (const int folder : std::as_const(m_order)) {
            if (folder <= 0) continue;
            const QString there = to().text(name, {folders.value(folder)});
            if (there != from().text(name, {folder}))
                JobFolders::Rename(m_target, folders.value(folder), there);
        }
    }

    // Notes the id map under the table's name; tables copied later take it from there for their
    // references.
    void copy(const QString& table, const RowCopy& how = {}) {
        m_ids[table] = CopyTableRows(from(), to(), table, how);
    }

    JobMerge::Source m_wanted;
    ProjectDatabase m_source{ProjectDatabase::Owner::Library};
    ProjectDatabase& m_target;
    Progress& m_progress;
    QHash<QString, IdMap> m_ids; // by table: ids in the source, and in the target
    QList<int> m_order;          // the source's folders that are copied
};

} // namespace

QString JobMerge::faultOf(const QString& file) {
    const Database job = Database::open(file, Database::Mode::ReadOnly);
    // The format is checked first, since the queries below count on the tables of a current job.
    // The job is opened read-only, so the check itself converts nothing.
    if (JobConversion::isNeeded(job) || mdlLXConvKojiDB::GetDataVersion(job) < 8)
        return "選択したファイルは 最新のLumidexのデータではありません。\n" +
               (Database::isWritable(file) ? "データの合成を行う前に[工事一覧]からファイルを選択して、\n"
                                             "データを開けるか確認してください。"
                                           : JobConversion::adviceForReadOnly());
    // Looks at the first row only: the count is 1 when its version differs, and 0 when it fits or
    // the table is empty.
    if (job.number(
            "SELECT count(*) FROM (SELECT * FROM tSYSINFO LIMIT 1) WHERE Major <> '4' OR Minor <> '0'"))
        return "ファイルのバージョンが違っています。";
    // Only photos in numbered folders count. A job whose photos all lie in the import folder or
    // the dustbin is refused, although those photos would come along with others.
    if (job.number("SELECT count(*) FROM tPicInfo WHERE FolderID2 > 0") == 0)
        return "ファイルには提出写真が 1 枚も含まれていません。";
    return {};
}

// Of the photos that come along. Placeholders all have the same.
static QStringList picturesOf(const JobMerge::Source& source) {
    const QString pictures = Paths::resolve(QFileInfo(source.file).path() + "/PHOTO/PIC");
    const Database job = Database::open(source.file, Database::Mode::ReadOnly);
    QStringList files;
    // The ifnull keeps photos without an original name: compared with null, the condition wouldn't
    // be true and they would drop out. Photos in the dustbin aren't counted.
    for (Query row(job,
                   "SELECT PicFileName, FolderID2 FROM tPicInfo "
                   "WHERE FolderID2 >= 0 AND ifnull(PicFileOrg, '') <> ?",
                   {NewPhotos::placeholderFile});
         row.next();) {
        const int folder = row.number(1);
        if (folder > 0 && source.folders && !source.folders->contains(folder)) continue;
        if (const QString file = JobFile::find(pictures, row.text(0)); !file.isEmpty()) files << file;
    }
    return files;
}

int JobMerge::sharedPhotos(const Source& job, const Source& other) {
    // Counts photos of the other job, not pairs: if it holds the same picture twice and this job
    // holds it once, the result is 2.
    const KnownPictures known(picturesOf(job));
    return int(
        std::ranges::count_if(picturesOf(other), [&known](const QString& file) { return known.has(file); }));
}

// Albums that gather the photos of a folder are called by it.
static const QString inOrder = "LEFT JOIN tPicInfoFolder USING (FolderID) ORDER BY tAlbumInfo.vno";

QStringList JobMerge::leftBehind(const QString& jobFile) {
    const Database job = Database::open(jobFile, Database::Mode::ReadOnly);
    QStringList left;
    // Namae is null for an album without a folder, and then its own name is shown.
    for (Query album(job, "SELECT ifnull(Namae, AlbumName) FROM tAlbumInfo " + inOrder); album.next();)
        left << QString("アルバム「%1」").arg(album.text(0));
    if (const int points = job.number("SELECT count(*) FROM tSysSokuten"))
        left << QString("測点 %1 か所").arg(points);
    // A paper in a subfolder, known by the slash in its name, is shown as a label. Several labels
    // thus give equal lines, of which removeDuplicates leaves one.
    for (const QString& paper : JobPapers::of(QFileInfo(jobFile).path()))
        left << (paper.contains(u'/') ? QString("ラベル") : paper);
    left.removeDuplicates();
    return left;
}

QStringList JobMerge::lostInAlbums(const Source& source) {
    if (!source.folders) return {};
    const Database job = Database::open(source.file, Database::Mode::ReadOnly);
    const QString chosen = jsonOf(QList<int>(source.folders->begin(), source.folders->end()));
    QStringList lost;
    // For each album the query gives its name, whether the folder that it gathers is dropped, and
    // how many of its photos lie in dropped folders. A photo in two slots counts once, and photos
    // outside numbered folders don't count, as they stay.
    for (Query album(
             job,
             "WITH wanted AS (SELECT value FROM json_each(?)) "
             "SELECT ifnull(Namae, AlbumName), ifnull(FolderID, 0) > 0 AND FolderID NOT IN wanted, "
             "(SELECT count(DISTINCT PicInfoID) FROM tAlbumPics AS slot JOIN tPicInfo USING (PicInfoID) "
             "WHERE slot.AlbumID = tAlbumInfo.AlbumID AND FolderID2 > 0 AND FolderID2 NOT IN wanted) "
             "FROM tAlbumInfo " +
                 inOrder,
             {chosen});
         album.next();) {
        const QString name = QString("アルバム「%1」").arg(album.text(0));
        // An album that goes with its folder is named without a count. One that only loses photos
        // tells how many, and one that loses none gets no line.
        if (album.flag(1))
            lost << name;
        else if (const int photos = album.number(2))
            lost << name + QString("の写真 %1 枚").arg(photos);
    }
    return lost;
}

QStringList JobMerge::addTo(const QString& jobFile, const Source& source, Progress& progress) {
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    Merging::open(job, jobFile, "コピー先ファイルを開くことができませんでした。");
    if (job.IsReadOnly())
        throw Failure(Failure::DeviceError, "コピー先ファイルに書き込むことができません。\n" + jobFile);
    Merging merging(source, job, progress);
    // Declared after the job, so it ends before the database is closed. The commit stands behind
    // the copying of the pictures, so an exception on the way leaves the rows uncommitted.
    JobTransaction transaction(job);
    const QStringList missing = merging.copyPhotos();
    transaction.commit();
    return missing;
}

QStringList JobMerge::makeJob(const NewJob& job, const std::array<Source, 2>& sources, Progress& progress,
                              QString& made) {
    // QFileInfo compares the files rather than the text, so the same job under two spellings of
    // its path is found too.
    if (QFileInfo(sources[0].file) == QFileInfo(sources[1].file))
        throw Failure(Failure::InvalidCall, "2 つとも同じ工事データが選択されています。\n" + sources[0].file);
    // Declared before the target, so that on a failure the database is closed before this object
    // is destroyed.
    UnfinishedJob unfinished(job.folder);
    unfinished.create();
    QStringList missing;
    ProjectDatabase target(ProjectDatabase::Owner::Library);
    Merging::open(target, unfinished.file(), "コピー先ファイルを開くことができませんでした。");
    {
        JobTransaction transaction(target);
        PartProgress first(progress, 0, 0.5), second(progress, 0.5, 1);
        // The whole job must come first, because copyAll empties the tables that copyPhotos adds
        // to. With record 1, the second source comes whole and the first one gives its photos;
        // each takes half of the progress.
        missing << Merging(sources[job.record], target, first).copyAll();
        missing << Merging(sources[1 - job.record], target, second).copyPhotos();
        transaction.commit();
    }
    // The transaction has ended with its block, and the database is closed before the unfinished
    // job is turned into the final one.
    target.CloseProjectDatabase(false);
    made = unfinished.finish();
    // The job is finished by now, so a paper that can't be copied only adds a line to the result.
    for (const QString& paper : JobPapers::copy(QFileInfo(sources[job.record].file).path(), job.folder))
        missing << QString("ファイル '%1' をコピーできませんでした。").arg(paper);
    return missing;
}
