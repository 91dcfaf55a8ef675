/*
 * Moves photos between folders, the dustbin included, and keeps their rows in step: where they
 * lie, the names of their folders, the texts typed below those names, the folder note and the
 * number in the folder. MovePhotos, RestorePhotos and DeleteFolder all end in moveTogether, which
 * has changeFolder work out each row through Moving and PutInto and then numbers the photos. Rows
 * in the dustbin remember the folder that they left, and folderBefore reads it back. On a full
 * disk the outermost call goes on in steps or makes room; a call inside a transaction passes that
 * failure up.
 */
#include "PhotoFolders.h"

#include "Failure.h"
#include "FullDisk.h"
#include "JobFolders.h"
#include "NumberRows.h"
#include "PhotoColumns.h"
#include "PhotoNotes.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "mdlLXCommon.h"
#include "mdlLXConst.h"

#include <QHash>
#include <QSet>

#include <algorithm>
#include <optional>
#include <ranges>

void PhotoFolders::RenumberPhotos(const Database& job, int folder) {
    NumberRows(job, {"tPicInfo", "PicInfoID", "ViewNo", "FolderID2"}, folder);
}

// FolderID and FolderID2 are the folder itself, FolderID1 is the folder of the classification that
// it belongs to. For a folder of level 7 that is the one of level 5 above it or, when that level
// is skipped, the nearest one higher up; for a folder of level 3 all three are the same.
PhotoPlace PhotoFolders::PlaceIn(const ProjectDatabase& job, int folder) {
    PicInfo3 photo;
    photo.FolderID = photo.FolderID2 = folder;
    photo.FolderID1 = JobFolders::GetClassFolderID(job.RequireConnection(), folder);
    photo.FolderLevel = JobFolders::GetFolderLevel(job.RequireConnection(), folder);
    for (int level = 1; level <= JobFolders::classLevels; ++level) {
        const PhotoColumns::Caption& caption = PhotoColumns::captions[level - 1];
        photo.*caption.text = JobFolders::GetFolderName(job.RequireConnection(), folder, level);
        photo.*caption.richText = mdlLXCommon::MakeRtfText(caption.item, photo.*caption.text);
    }
    photo.FolderNote = JobFolders::GetFolderNoteNames(job.RequireConnection(), folder);
    return photo;
}

// Compares level by level what the photo showed before with what the new folder gives it. Example:
// a photo from the level 2 folder Roads/Paving has "Base" typed at level 3. In Roads/Drains level
// 2 differs, so "Base" goes and 1 is returned. In the dustbin it stays and 0 is returned.
int PhotoFolders::PutInto(PicInfo3& photo, const PhotoPlace& folder, const PicInfo3& from) {
    const PicInfo3 before = photo;
    photo.PhotoPlace::operator=(folder);
    // Down to the deeper of the two levels the texts belong to folders, so nothing typed is put
    // back there. A typed text that the new folder covers with the same name still doesn't count
    // as lost.
    const int named = std::max(folder.FolderLevel, from.FolderLevel);
    // From the dustbin itself, when the folder before is gone: nobody knows under which names it lay.
    bool isUnderTheSame = from.FolderID2 != mdlLXConst::Dustbin || folder.FolderID2 == mdlLXConst::Dustbin;
    int lost = 0;
    for (int level = 1; level <= JobFolders::classLevels; ++level) {
        const auto& [item, text, richText] = PhotoColumns::captions[level - 1];
        if (level > named && isUnderTheSame) {
            photo.*text = before.*text;
            photo.*richText = before.*richText;
        }
        // Below the level of the old folder a text can't come from a folder name, so it counts as
        // typed. Above that the names of the old folder are compared, not the texts in the record.
        const bool isTyped = level > from.FolderLevel;
        const QString& name = isTyped ? before.*text : from.*text;
        // A level without a name decides nothing: the result of the nearest named level above it
        // goes on to the next one.
        if (name.isEmpty()) continue;
        const bool isSame = photo.*text == name;
        // In the dustbin the names differ from those before, yet the typed texts have to survive
        // for the way back, so there the flag stays as it began.
        if (folder.FolderID2 != mdlLXConst::Dustbin) isUnderTheSame = isSame;
        lost += isTyped && !isSame;
    }
    // With a folder below level 5 on either side the note is made of folder names, so the one from
    // the new folder stands. Otherwise the note is a typed text like the others and hangs on the
    // last name compared.
    if (named <= JobFolders::classLevels && isUnderTheSame) photo.FolderNote = before.FolderNote;
    const bool hasTypedNote = from.FolderLevel <= JobFolders::classLevels && !before.FolderNote.isEmpty();
    return lost + (hasTypedNote && photo.FolderNote != before.FolderNote);
}

// From which the photo came into the dustbin; the dustbin itself when that folder is gone.
static int folderBefore(const Database& job, int photo) {
    const QVariant folder =
        job.value("SELECT CAST(BeforeFolderID2 AS INTEGER) AS origin FROM tPicInfo WHERE PicInfoID = ? AND "
                  "FolderID2 = -1 AND BeforeFolderID1 <> '' AND BeforeFolderID2 <> '' AND "
                  "(origin = 0 OR origin IN (SELECT FolderID FROM tPicInfoFolder))",
                  {photo});
    return folder.isValid() ? folder.toInt() : int(mdlLXConst::Dustbin);
}

// Changes the record and writes nothing. The old folder serves as both origin and target, so its
// names come back and the texts below its level stay. When that folder is gone, both are the
// dustbin and the photo remains there.
void PhotoFolders::TakeFromDustbin(const ProjectDatabase& job, PicInfo3& photo) {
    if (photo.FolderID2 != mdlLXConst::Dustbin) return;
    PicInfo3 before;
    before.PhotoPlace::operator=(PlaceIn(job, folderBefore(job.RequireConnection(), photo.picid)));
    PutInto(photo, before, before);
}

void PhotoFolders::WriteFolderNote(const ProjectDatabase& job, int photo, int folder) {
    PhotoNotes::write(job.RequireConnection(), PhotoColumns::folderNote.table, photo,
                      JobFolders::GetFolderNoteNames(job.RequireConnection(), folder));
}

// --- moving ----------------------------------------------------------------------------------------------

static void number(const Database& job, const QList<int>& photos) {
    // Numbers start at 1. The condition spares rows that have their number already, and IS NOT,
    // unlike <>, also finds a row whose number is NULL.
    for (int i = 0; i < photos.size(); ++i)
        job.execute("UPDATE tPicInfo SET ViewNo = ?1 WHERE PicInfoID = ?2 AND ViewNo IS NOT ?1",
                    {i + 1, photos[i]});
}

// Ids from other folders and repeated ones are passed over. With 1, 2, 3, 4 in the folder and 3,
// 9, 3, 1 asked for, the order becomes 3, 1, 2, 4.
void PhotoFolders::OrderPhotos(const Database& job, int folder, const QList<int>& photos) {
    Transaction transaction(job);
    QList<int> rest = JobFolders::GetFolderPhotoIDs(job, folder);
    const QSet<int> known(rest.cbegin(), rest.cend());
    QList<int> order;
    QSet<int> named;
    for (const int photo : photos) {
        if (!known.contains(photo) || named.contains(photo)) continue;
        named.insert(photo);
        order << photo;
    }
    rest.removeIf([&](int photo) { return named.contains(photo); });
    number(job, order + rest);
    transaction.commit();
}

// Of a photo's columns those that tell where it lies.
static constexpr auto ofFolder =
    std::views::filter([](const auto& field) { return field.of == PhotoColumns::Of::Folder; });

// Numbers first, then texts. The loops that read a row or bind values to it go by position and
// must keep this order.
static const QStringList& placeColumns() {
    static const QStringList columns = [] {
        QStringList names;
        for (const auto& field : PhotoColumns::numbers | ofFolder)
            names << field.column;
        for (const auto& field : PhotoColumns::texts | ofFolder)
            names << field.column;
        return names;
    }();
    return columns;
}

namespace {

// Photos on their way from folder to folder. Many come from the same one.
class Moving {
public:
    // The target is looked up once for all photos, so its folders must not change while this
    // object is in use. Both references have to outlive it.
    Moving(const ProjectDatabase& job, int folder)
        : m_job(job), m_rows(job.RequireConnection()), m_target(PhotoFolders::PlaceIn(job, folder)) {}

    // Returns what the row is to hold and writes nothing, which lets TypedTextsLost use it for a
    // trial. A photo without a row gives an empty place and counts no loss.
    PicInfo3 placeOf(int photo) {
        PicInfo3 place;
        Query row(m_rows, "SELECT " + placeColumns().join(u',') + " FROM tPicInfo WHERE PicInfoID = ?",
                  {photo});
        if (!row.next()) return place;
        int column = 0;
        for (const auto& field : PhotoColumns::numbers | ofFolder)
            place.*field.member = row.number(column++);
        for (const auto& field : PhotoColumns::texts | ofFolder)
            place.*field.member = row.text(column++);
        place.FolderNote = PhotoNotes::read(m_rows, PhotoColumns::folderNote.table, photo);
        // From the dustbin it comes as from where it lay before.
        const bool isInDustbin = place.FolderID2 == mdlLXConst::Dustbin;
        const PicInfo3& from = origin(isInDustbin ? folderBefore(m_rows, photo) : place.FolderID2);
        m_lostTexts += PhotoFolders::PutInto(place, m_target, from);
        return place;
    }
    int lostTexts() const { return m_lostTexts; }

private:
    // The reference points into the hash and may go stale with the next folder that is added, so
    // placeOf uses it up before it asks again.
    const PicInfo3& origin(int folder) {
        if (!m_origins.contains(folder))
            m_origins[folder].PhotoPlace::operator=(PhotoFolders::PlaceIn(m_job, folder));
        return m_origins[folder];
    }

    const ProjectDatabase& m_job;
    const Database& m_rows;
    const PhotoPlace m_target;
    QHash<int, PicInfo3> m_origins;
    int m_lostTexts = 0;
};

} // namespace

// What the rows of photos hold when they come into the folder, all but their number in it.
static void changeFolder(ProjectDatabase& job, const QList<int>& photos, int folder) {
    // Only rows going into the dustbin keep their origin; in any other folder the memory is
    // emptied. Photos that are in the dustbin already must not get here, or they would remember
    // the dustbin itself; moveTogether leaves them out.
    const bool remembers = folder == mdlLXConst::Dustbin;
    // SQL reads the right-hand sides from the row as it was, so BeforeFolderID2 gets the old
    // folder although the same statement sets FolderID2.
    const QString update = "UPDATE tPicInfo SET " + placeColumns().join(" = ?, ") + " = ?, " +
                           (remembers ? "BeforeFolderID1 = FolderID1, BeforeFolderID2 = FolderID2"
                                      : "BeforeFolderID1 = '', BeforeFolderID2 = ''") +
                           " WHERE PicInfoID = ?";
    const Database& database = job.RequireConnection();
    Moving moving(job, folder);
    for (const int photo : photos) {
        const PicInfo3 place = moving.placeOf(photo);
        QVariantList values;
        for (const auto& field : PhotoColumns::numbers | ofFolder)
            values << place.*field.member;
        for (const auto& field : PhotoColumns::texts | ofFolder)
            values << place.*field.member;
        // The photo's id fills the last placeholder, behind the values of placeColumns.
        database.execute(update, values << photo);
        PhotoNotes::write(database, PhotoColumns::folderNote.table, photo, place.FolderNote);
    }
}

int PhotoFolders::TypedTextsLost(const ProjectDatabase& job, const QList<int>& photos, int folder) {
    // Folder names and photo rows are read in several queries, which should all see the same state
    // of the job.
    const Snapshot state(job.RequireConnection());
    const QList<int> known = JobFolders::GetFolderPhotoIDs(job.RequireConnection(), folder);
    // Photos that lie there already would just change their order and keep their texts.
    const QSet<int> there(known.begin(), known.end());
    Moving moving(job, folder);
    for (const int photo : photos)
        if (!there.contains(photo)) moving.placeOf(photo);
    return moving.lostTexts();
}

// The photo before which others come when they are to come before one that may move itself: then it is the
// next one that stays.
static int placeThatStays(const ProjectDatabase& job, const QList<int>& photos, int folder, int before) {
    const QList<int> order = JobFolders::GetFolderPhotoIDs(job.RequireConnection(), folder);
    const QSet<int> moved(photos.cbegin(), photos.cend());
    const auto found = std::find_if(std::ranges::find(order, before), order.end(),
                                    [&](int photo) { return !moved.contains(photo); });
    return found == order.end() ? 0 : *found;
}

// Closing the gaps that they leave writes all photos behind them.
enum class Gaps { Close, Leave };
// One move in one transaction. With 1, 2, 3, 4 in the folder, moving 9 and 2 before 4 gives 1, 3,
// 9, 2, 4. Returns the folders that newcomers left, then the target.
static QList<int> moveTogether(ProjectDatabase& job, const QList<int>& photos, int folder, int before,
                               Gaps gaps) {
    JobTransaction transaction(job);
    const Database& database = job.RequireConnection();
    QList<int> order = JobFolders::GetFolderPhotoIDs(database, folder);

    QList<int> moved, newcomers, sources;
    QSet<int> seen;
    for (const int photo : photos) {
        if (seen.contains(photo)) continue;
        seen.insert(photo);
        const QVariant place = database.value("SELECT FolderID2 FROM tPicInfo WHERE PicInfoID = ?", {photo});
        // An id without a row is dropped here, so that it takes up no number.
        if (!place.isValid()) continue;
        moved << photo;
        const int source = place.toInt();
        // A photo of the same folder just changes its number; its texts and its memory stay
        // untouched.
        if (source == folder) continue;
        newcomers << photo;
        if (!sources.contains(source)) sources << source;
    }

    order.removeIf([&](int photo) { return seen.contains(photo); });
    // Sought after the moved photos are taken out, so the position fits the shortened list.
    // Without such a photo they go to the end.
    const qsizetype found = order.indexOf(before);
    const qsizetype at = found < 0 ? order.size() : found;

    if (!newcomers.isEmpty()) changeFolder(job, newcomers, folder);
    number(database, order.first(at) + moved + order.sliced(at));
    if (gaps == Gaps::Close)
        for (const int source : std::as_const(sources))
            PhotoFolders::RenumberPhotos(database, source);
    transaction.commit();
    return sources << folder;
}

QList<int> PhotoFolders::MovePhotos(ProjectDatabase& job, const QList<int>& photos, int folder, int before) {
    // Fixed for the whole list before anything moves. Each later step puts its photos before the
    // same one and so behind those of the step before, which keeps the order given.
    const int next = placeThatStays(job, photos, folder, before);
    try {
        return moveTogether(job, photos, folder, next, Gaps::Close);
    } catch (const Failure& failure) {
        // By now the transaction of moveTogether is closed, so the depth is that of the caller.
        // Inside a caller's transaction the steps couldn't be committed one by one.
        if (failure.number() != Failure::DiskFull || job.GetTransactionDepth() > 0) throw;
    }
    QList<int> folders;
    std::optional<Failure> failure;
    try {
        // Gaps stay open here, as closing them for each step would write many more rows while room
        // is short.
        FullDisk::inSteps(job, photos, 100, [&](const QList<int>& some) {
            for (const int changed : moveTogether(job, some, folder, next, Gaps::Leave))
                if (!folders.contains(changed)) folders << changed;
        });
    } catch (const Failure& caught) {
        // Kept until the folders changed so far are numbered, then thrown again.
        failure = caught;
    }
    attempt([&] { // without it the photos that are left keep their order all the same
        JobTransaction transaction(job);
        for (const int changed : std::as_const(folders))
            RenumberPhotos(job.RequireConnection(), changed);
        transaction.commit();
    });
    if (failure) throw *failure;
    return folders;
}

// Grouped by folder, in the order in which the folders first turn up. The outer transaction makes
// it all or nothing: MovePhotos then doesn't go over to steps on a full disk.
QList<int> PhotoFolders::RestorePhotos(ProjectDatabase& job, const QList<int>& photos) {
    JobTransaction transaction(job);
    QList<int> folders;
    QHash<int, QList<int>> returning;
    for (const int photo : photos) {
        const int folder = folderBefore(job.RequireConnection(), photo);
        // True also for a photo that isn't in the dustbin at all, so such ids do no harm here.
        if (folder == mdlLXConst::Dustbin) continue;
        if (!returning.contains(folder)) folders << folder;
        returning[folder] << photo;
    }
    for (const int folder : std::as_const(folders))
        MovePhotos(job, returning[folder], folder);
    transaction.commit();
    return folders;
}

// The order of the tables matters: each DELETE finds the albums through tAlbumInfo, so that one
// comes last. Once their memory is empty, folderBefore answers with the dustbin for these photos
// and RestorePhotos leaves them there.
void PhotoFolders::DeleteFolderRow(const Database& job, int folder) {
    job.execute("DELETE FROM tPicInfoFolder WHERE FolderID = ?", {folder});
    // Its albums go, too: the next folder with this number would get their pages.
    for (const char* table : {"tAlbumPage", "tAlbumPics", "tAlbumInfo"})
        job.execute(
            QString("DELETE FROM %1 WHERE AlbumID IN (SELECT AlbumID FROM tAlbumInfo WHERE FolderID = ?)")
                .arg(table),
            {folder});
    // The number may be given to another folder, to which these photos never belonged.
    job.execute("UPDATE tPicInfo SET BeforeFolderID1 = '', BeforeFolderID2 = '' "
                "WHERE BeforeFolderID2 = ?",
                {QString::number(folder)});
}

static bool deleteTree(ProjectDatabase& job, int folder, Progress& progress) {
    JobTransaction transaction(job);
    const Database& database = job.RequireConnection();
    const QList<int> tree = JobFolders::GetFolderTreeIDs(job.RequireConnection(), folder);
    // From the end of the tree, so that folders go before those above them. MovePhotos still needs
    // the folder and its parents to tell folder names from typed texts.
    for (auto id = tree.crbegin(); id != tree.crend(); ++id) {
        const double share = double(id - tree.crbegin()) / double(tree.size());
        // Leaving without the commit takes back the folders deleted so far. Of four folders the
        // shares are 0, 0.25, 0.5 and 0.75.
        if (!progress.step(share, "フォルダを削除しています...")) return false;
        PhotoFolders::MovePhotos(job, JobFolders::GetFolderPhotoIDs(database, *id), mdlLXConst::Dustbin);
        PhotoFolders::DeleteFolderRow(database, *id);
    }
    transaction.commit();
    return true;
}

// Up to three tries, each from the start. After the first full disk room is made with the photos
// of this tree, after the second with those of the whole job; a failure of the last try goes to
// the caller.
bool PhotoFolders::DeleteFolder(ProjectDatabase& job, int folder, Progress& progress) {
    for (const int part : {folder, int(mdlLXConst::WholeJob)}) {
        try {
            return deleteTree(job, folder, progress);
        } catch (const Failure& failure) {
            if (failure.number() != Failure::DiskFull || job.GetTransactionDepth() > 0) throw;
        }
        FullDisk::makeRoom(job, JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), part));
    }
    return deleteTree(job, folder, progress);
}
