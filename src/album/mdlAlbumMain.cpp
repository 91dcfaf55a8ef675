/*
 * Stores the albums of a job and deals their photos out to pages. An album is a row of tAlbumInfo
 * with its pages in tAlbumPage and one ordered run of slots in tAlbumPics; the page of a slot
 * isn't stored but follows from the capacities of the layouts. LoadAlbumData reads the slots, has
 * UpToDate match them to the photos as they are now, and lets fillPages lay them out.
 * SaveAlbumData replaces the stored pages and slots with the given ones. Functions that write do
 * so within a JobTransaction and commit it last.
 */
#include "mdlAlbumMain.h"

#include "Captions.h"
#include "Failure.h"
#include "JobChanges.h"
#include "JobFolders.h"
#include "JsonList.h"
#include "PageLayouts.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QSet>

#include <algorithm>
#include <utility>

namespace {

// This order is shared: valuesOf lists its values by it, and readSlots reads columns 0 to 5 by it.
// A column added here must be added in both.
const QString ownColumns = "PicInfoID, SubID, Visible, PageTop, CommentMode, CommentRTF";

QString allColumns() {
    QString columns = ownColumns;
    for (const SlotStyle& style : slotStyles)
        columns += QLatin1String(", ") + QLatin1String(style.column);
    return columns;
}

// The values must come in the order of allColumns, the six own ones first and then the styles,
// since SaveAlbumData binds them by position.
QVariantList valuesOf(const CLayoutPic& slot) {
    QVariantList values{slot.PicInfoID, slot.SubID,       slot.Visible,
                        slot.PageTop,   slot.CommentMode, slot.CommentRTF};
    for (const SlotStyle& style : slotStyles)
        values << slot.*style.member;
    return values;
}

QList<CLayoutPic> readSlots(const Database& job, int album) {
    QList<CLayoutPic> found;
    Query row(
        job,
        QString("SELECT %1 FROM tAlbumPics WHERE AlbumID = ? ORDER BY vno, AlbumPicID").arg(allColumns()),
        {album});
    while (row.next()) {
        CLayoutPic slot;
        slot.PicInfoID = row.number(0);
        slot.SubID = row.number(1);
        slot.Visible = row.flag(2);
        slot.PageTop = row.flag(3);
        // A slot without a photo has nothing to caption, so a stored mode is ignored.
        slot.CommentMode = slot.PicInfoID ? row.number(4) : 0;
        slot.CommentRTF = row.text(5);
        // The styles follow the six own columns, in the order of slotStyles as in allColumns.
        int column = 6;
        for (const SlotStyle& style : slotStyles)
            slot.*style.member = row.number(column++);
        found << std::move(slot);
    }
    return found;
}

CLayouts2 readPages(const Database& job, int album) {
    CLayouts2 pages;
    // Grouping gives one page for a PageNo even if several rows carry it. The pages come without
    // slots; fillPages deals those out.
    Query row(job,
              "SELECT LayoutID, LayoutName, BlankPage FROM tAlbumPage WHERE AlbumID = ? "
              "GROUP BY PageNo ORDER BY PageNo",
              {album});
    while (row.next())
        pages << CLayout2{{row.number(0), row.text(1)}, row.flag(2), {}};
    return pages;
}

int capacityOf(const CLayout2& page, const PageLayouts& layouts) {
    // Passes a copy, so the page keeps its own layout whatever the call does with it. A blank page
    // has room for nothing, which makes fillPages step over it.
    LayoutChoice layout = page;
    return page.BlankPage ? 0 : layouts.GetLayoutCapacity(layout.LayoutID, layout.LayoutName);
}

bool isTaken(const PicInfo3& photo, bool representativeOnly) {
    // isShown states the same rule in SQL. The two must change together, or the counts and lists
    // from the database will differ from the pages.
    return photo.FlagsPrint1 != 0 && (!representativeOnly || photo.KeyFlags == u'1');
}

// The captions of a photo's drawings stand on the same lines as its own.
void takeRuledLines(CLayoutPic& drawing, const CLayoutPic& photo) {
    drawing.RowInterval = photo.RowInterval;
    drawing.RuledStyle = photo.RuledStyle;
    drawing.RuledWidth = photo.RuledWidth;
    drawing.RuledColor = photo.RuledColor;
}

// Deals slots out to pages, which are empty. Each photo and drawing stands once.
void fillPages(CLayouts2& pages, const QList<CLayoutPic>& all, const PageLayouts& layouts,
               const LayoutChoice& added) {
    // Pages that an earlier run set aside come back behind the others and can be filled again.
    pages += std::exchange(pages.emptied, {});
    QSet<std::pair<int, int>> placed;
    placed.reserve(all.size());
    // Points into the list being dealt out, not into the pages, whose lists can move as they grow.
    const CLayoutPic* photo = nullptr; // the last one that was placed
    bool isFirst = true;
    int room = 0;
    qsizetype page = -1;
    for (const CLayoutPic& slot : all) {
        // Blank slots may repeat; a photo or drawing that comes a second time is dropped.
        if (!slot.isBlank() && placed.contains({slot.PicInfoID, slot.SubID})) continue;
        placed.insert({slot.PicInfoID, slot.SubID});
        // A slot that must stand at the top of a page closes the current one, however much room it
        // has left. The first slot starts a page anyway, and its mark is cleared below.
        if (!isFirst && slot.PageTop) room = 0;
        // Goes on to the next page with room and adds pages when the present ones run out. With
        // capacities 4, blank and 2, five slots put four on the first page, leave the blank one as
        // it is and put the fifth on the third.
        while (room == 0) {
            const bool isNew = ++page == pages.size();
            if (isNew) pages << CLayout2{added, false, {}};
            room = capacityOf(pages.at(page), layouts);
            // Further pages would have the same layout and no room either, so the loop would not
            // end.
            if (room == 0 && isNew)
                throw Failure(Failure::InvalidCall, "写真枠のあるレイアウトがないため、"
                                                    "アルバムのページに写真を配置できません。");
        }
        QList<CLayoutPic>& slots_ = pages[page].LayoutPics;
        if (slots_.isEmpty()) slots_.reserve(room);
        slots_ << slot;
        if (isFirst) slots_.last().PageTop = false;
        // Only a drawing that follows its own photo takes its lines; one separated from it by
        // another photo keeps its own.
        if (slot.isDrawing() && photo && photo->PicInfoID == slot.PicInfoID)
            takeRuledLines(slots_.last(), *photo);
        if (slot.isPhoto()) photo = &slot;
        isFirst = false;
        --room;
    }
    const auto hasStandIn = [&](const CLayout2& each) {
        return each.LayoutID == PageLayouts::UserLayout && !layouts.user.Item(each.LayoutName);
    };
    // When a page in use names a user layout that layouts.user doesn't have, its capacity isn't
    // that of the named layout. The pages left over are then kept in emptied, which SaveAlbumData
    // stores and the next fillPages takes up, instead of being lost in the resize below.
    if (std::any_of(pages.cbegin(), pages.cbegin() + page + 1, hasStandIn))
        pages.emptied = pages.sliced(page + 1);
    // Drops the pages behind the last one used. With no slots at all that would be every page, so
    // LoadAlbumData and Repaginate don't come here with an empty list.
    pages.resize(page + 1);
}

void touch(const Database& job, int album) {
    // One moment for both columns, so that they agree exactly.
    const QDateTime now = QDateTime::currentDateTime();
    job.execute("UPDATE tAlbumInfo SET AccessDate = ?, WriteDate = ? WHERE AlbumID = ?", {now, now, album});
}

// Tells the rows of photos that stand on an album's pages from those that wait, as UpToDate does.
const QString isShown = "FlagsPrint1 <> 0 AND (? = 0 OR KeyFlags = '1') "
                        "AND (? = 0 OR FolderID2 IN (SELECT value FROM json_each(?)))";

// Fills the three placeholders of isShown, in their order. An ExtractFlag of 0 switches off the
// test for representative photos, and a FolderID of 0 the test of the folder.
QVariantList valuesForShown(const ProjectDatabase& job, const AlbumInfo& album) {
    return {int(album.ExtractFlag), album.FolderID, jsonOf(mdlAlbumMain::FoldersOf(job, album))};
}

// The photos of a one-folder album that lie in its folder, in the album's order.
QList<int> photosOfFolderAlbum(const Database& job, const AlbumInfo& album) {
    QList<int> photos;
    // A photo's drawings carry its PicInfoID as well, so the rows are grouped and the photo takes
    // the place of its first slot.
    Query row(job,
              "SELECT PicInfoID FROM tAlbumPics JOIN tPicInfo USING (PicInfoID) "
              "WHERE AlbumID = ? AND FolderID2 = ? AND FlagsPrint1 <> 0 GROUP BY PicInfoID ORDER BY min(vno)",
              {album.AlbumID, album.FolderID});
    while (row.next())
        photos << row.number(0);
    return photos;
}

} // namespace

namespace mdlAlbumMain {

// --- the job's albums --------------------------------------------------------------------------------------

int AddAlbum(ProjectDatabase& job, AlbumInfo& album) {
    // The new number is taken and used within one transaction. The caller's album receives it,
    // along with the dates and a PicCount of 0.
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    album.AlbumID = rows.nextId("tAlbumInfo", "AlbumID");
    album.CreateDate = album.AccessDate = album.WriteDate = QDateTime::currentDateTime();
    album.PicCount = 0;
    rows.insert("tAlbumInfo", {{"AlbumID", album.AlbumID},
                               {"AlbumName", album.AlbumName},
                               {"FolderID", album.FolderID},
                               {"Mode", int(album.Mode)},
                               {"ExtractFlag", int(album.ExtractFlag)},
                               {"CreateDate", album.CreateDate},
                               {"AccessDate", album.AccessDate},
                               {"WriteDate", album.WriteDate},
                               {"Enabled", -1},
                               {"vno", rows.number("SELECT count(*) FROM tAlbumInfo") + 1}});
    transaction.commit();
    return album.AlbumID;
}

void UpdateAlbumInfo(ProjectDatabase& job, AlbumInfo& album) {
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    const int found = rows.execute(
        "UPDATE tAlbumInfo SET AlbumName = ?, FolderID = ?, Mode = ?, ExtractFlag = ? WHERE AlbumID = ?",
        {album.AlbumName, album.FolderID, int(album.Mode), int(album.ExtractFlag), album.AlbumID});
    // Thrown before the commit, as there is no such row to update.
    if (found == 0) throw Failure(Failure::InvalidCall, "アルバムが見つかりません。");
    touch(rows, album.AlbumID);
    // Read again, because a new folder, mode or ExtractFlag changes PicCount, and touch() has
    // changed the dates. The row was found above, so there is a value to take.
    album = *GetAlbumInfo(job, album.AlbumID);
    transaction.commit();
}

void DeleteAlbum(ProjectDatabase& job, int album) {
    // All three tables in one transaction, so that no pages or slots outlive their album.
    JobTransaction transaction(job);
    for (const char* table : {"tAlbumInfo", "tAlbumPage", "tAlbumPics"})
        job.RequireConnection().execute(QString("DELETE FROM %1 WHERE AlbumID = ?").arg(table), {album});
    transaction.commit();
}

std::optional<AlbumInfo> GetAlbumInfo(const ProjectDatabase& job, int album) {
    const Database& rows = job.RequireConnection();
    Query row(rows,
              "SELECT AlbumName, CreateDate, AccessDate, WriteDate, FolderID, Mode, ExtractFlag "
              "FROM tAlbumInfo WHERE AlbumID = ?",
              {album});
    if (!row.next()) return {};
    AlbumInfo info{album,
                   row.text(0),
                   row.value(1).toDateTime(),
                   row.value(2).toDateTime(),
                   row.value(3).toDateTime(),
                   0,
                   row.number(4),
                   AlbumMode(row.number(5)),
                   row.flag(6)};
    // Counted after the rest is read, as isShown needs the album's folder and flag. This is a
    // number of slots, not photos: the LEFT JOIN keeps blank slots, which have no row in tPicInfo,
    // and drawings count with their photo. A shown photo with two drawings and a blank slot make
    // 4.
    info.PicCount = rows.number("SELECT count(*) FROM tAlbumPics LEFT JOIN tPicInfo USING (PicInfoID) "
                                "WHERE AlbumID = ? AND (ifnull(PicInfoID, 0) = 0 OR " +
                                    isShown + u')',
                                QVariantList{album} + valuesForShown(job, info));
    return info;
}

QString NameOf(const ProjectDatabase& job, const AlbumInfo& album) {
    // An album of a folder goes by the folder's present name, so renaming the folder needs no
    // change to the album.
    if (album.FolderID == 0) return album.AlbumName;
    const Database& rows = job.RequireConnection();
    return JobFolders::GetFolderName(rows, album.FolderID, JobFolders::GetFolderLevel(rows, album.FolderID));
}

QList<int> GetHandPickedAlbumIDs(const ProjectDatabase& job) {
    QList<int> albums;
    // Hand-picked means neither folder nor mode; NULL counts as 0 in both.
    Query row(job.RequireConnection(),
              "SELECT AlbumID FROM tAlbumInfo WHERE ifnull(FolderID, 0) = 0 AND ifnull(Mode, 0) = 0 "
              "ORDER BY vno, AlbumID");
    while (row.next())
        albums << row.number(0);
    return albums;
}

QStringList HandPickedAlbumsWith(const ProjectDatabase& job, const QList<int>& photos) {
    QStringList names;
    // The photos travel as one JSON array, so the statement needs a single placeholder for a list
    // of any length. The subquery names an album once even if several of the photos are in it.
    Query row(job.RequireConnection(),
              "SELECT AlbumName FROM tAlbumInfo WHERE ifnull(FolderID, 0) = 0 AND ifnull(Mode, 0) = 0 "
              "AND AlbumID IN (SELECT AlbumID FROM tAlbumPics JOIN tPicInfo USING (PicInfoID) "
              "WHERE FlagsPrint1 <> 0 AND PicInfoID IN (SELECT value FROM json_each(?))) "
              "ORDER BY vno, AlbumID",
              {jsonOf(photos)});
    while (row.next())
        names << row.text(0);
    return names;
}

int FindFolderAlbum(const ProjectDatabase& job, int folder, AlbumMode mode) {
    // Where several albums match, the one with the lowest ID is taken.
    return job.RequireConnection().number(
        "SELECT min(AlbumID) FROM tAlbumInfo WHERE FolderID = ? AND Mode = ?", {folder, int(mode)});
}

AddedPhotos AddPhotosToAlbum(ProjectDatabase& job, int album, const QList<int>& photos) {
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    if (!GetAlbumInfo(job, album)) throw Failure(Failure::InvalidCall, "アルバムが見つかりません。");
    // An album without pages gets its first one here, in the layout of the settings.
    if (rows.number("SELECT count(*) FROM tAlbumPage WHERE AlbumID = ?", {album}) == 0) {
        const LayoutChoice layout = LayoutChoice::ofSettings();
        rows.insert("tAlbumPage", {{"AlbumID", album},
                                   {"PageNo", 1},
                                   {"LayoutID", layout.LayoutID},
                                   {"LayoutName", layout.LayoutName},
                                   {"BlankPage", 0}});
    }
    // The photos already there and the highest vno are read once; new slots are numbered on from
    // it and so stand at the end.
    QSet<int> known;
    int last = 0;
    for (Query row(rows, "SELECT PicInfoID, vno FROM tAlbumPics WHERE AlbumID = ?", {album}); row.next();) {
        known << row.number(0);
        last = std::max(last, row.number(1));
    }

    AddedPhotos result;
    // The same for each new row, so the styles are read from the settings once, before the loop.
    QList<std::pair<QString, QVariant>> looks;
    const SlotStyles styles = SlotStyles::ofSettings();
    for (const SlotStyle& style : slotStyles)
        looks << std::pair(style.column, styles.*style.member);
    for (const int photo : photos) {
        // ifnull makes an existing row give a valid value, so an invalid one can only mean that
        // there is no row. Such a photo is counted nowhere.
        const QVariant isPrinted =
            rows.value("SELECT ifnull(FlagsPrint1, 0) <> 0 FROM tPicInfo WHERE PicInfoID = ?", {photo});
        if (!isPrinted.isValid()) continue; // it is gone
        if (!isPrinted.toBool()) {          // also when its slot waits for it to be printed again
            ++result.notPrinted;
            continue;
        }
        if (known.contains(photo)) {
            ++result.known;
            continue;
        }
        // Remembered at once, so a photo given twice is stored once: 5 and 5 give one added and
        // one known.
        known << photo;
        ++result.added;
        // The caption stays empty here. CommentMode isn't 0, so SlotsOf writes the text when the
        // album is loaded.
        rows.insert("tAlbumPics", QList<std::pair<QString, QVariant>>{{"AlbumID", album},
                                                                      {"PicInfoID", photo},
                                                                      {"SubID", 0},
                                                                      {"vno", ++last},
                                                                      {"CommentMode", 1},
                                                                      {"CommentRTF", ""}} +
                                      looks);
    }
    if (result.added > 0) JobChanges::albumStored(rows, album);
    transaction.commit();
    return result;
}

// --- the pages of an album --------------------------------------------------------------------------------

QList<CLayoutPic> UpToDate(const ProjectDatabase& job, const AlbumInfo& album, const QList<CLayoutPic>& all,
                           const std::optional<QSet<int>>& changed) {
    // The first pass sorts the slots: known gets the photos on the pages, asked those that must be
    // read again. Without a changed set that is each of them.
    QList<int> known, asked;
    QHash<int, QList<CLayoutPic>> drawings; // by their photo; they only tell how the drawings look
    for (const CLayoutPic& slot : all) {
        if (slot.isDrawing()) drawings[slot.PicInfoID] << slot;
        if (!slot.isPhoto()) continue;
        known << slot.PicInfoID;
        if (!changed || changed->contains(slot.PicInfoID)) asked << slot.PicInfoID;
    }
    const QList<int> folders = FoldersOf(job, album);
    // What is missing here after the loop is gone, not to be printed, no representative where one
    // is asked for, or outside the album's folders. Its slots then disappear from the result.
    QHash<int, PicInfo3> photos;
    for (PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(job, asked)) {
        const bool belongs = album.FolderID == 0 || folders.contains(photo.FolderID2);
        if (belongs && isTaken(photo, album.ExtractFlag)) photos.insert(photo.picid, std::move(photo));
    }

    Captions captions(Captions::Album);
    QList<CLayoutPic> result;
    result.reserve(all.size());
    // Blank slots stay where they are. Drawings are passed over, since they come back behind their
    // photo, made anew by SlotsOf or as they were.
    for (const CLayoutPic& slot : all) {
        if (slot.isBlank()) result << slot;
        if (!slot.isPhoto()) continue;
        const auto photo = photos.constFind(slot.PicInfoID);
        if (photo != photos.constEnd()) {
            result << SlotsOf(*photo, slot, drawings.value(slot.PicInfoID), captions);
            // A second slot of the same photo no longer finds it and adds nothing.
            photos.erase(photo); // once
        } else if (changed && !changed->contains(slot.PicInfoID)) {
            // Photos outside the changed set weren't read, so their slots and drawings are taken
            // over as they stand.
            result << slot << drawings.value(slot.PicInfoID);
        }
    }
    const QSet<int> there(known.begin(), known.end());
    // If the album already has all the changed photos, none can be new and the folders needn't be
    // searched. With 4 and 9 changed and only 4 in the album, 9 may have to be added.
    const bool mayHaveNew = !changed || !there.contains(*changed);
    // A hand-picked album has no folders here and so gains no photos by itself. In the others new
    // photos go to the end, and known keeps those dealt with above from coming twice.
    if (!folders.isEmpty() && mayHaveNew)
        result << SlotsOfFolders(job, folders, album.ExtractFlag, captions, known);
    return result;
}

CLayouts2 LoadAlbumData(const ProjectDatabase& job, int album, const PageLayouts& layouts) {
    const Database& rows = job.RequireConnection();
    // Album, slots and pages come from separate queries that must see the same state, or slots
    // could be laid out on pages they weren't stored with.
    const Snapshot state(rows);
    const std::optional<AlbumInfo> info = GetAlbumInfo(job, album);
    if (!info) throw Failure(Failure::InvalidCall, "アルバムが見つかりません。");
    const QList<CLayoutPic> all = UpToDate(job, *info, readSlots(rows, album));
    CLayouts2 pages = readPages(rows, album);
    // An album without slots keeps its stored pages, which fillPages would cut down to none.
    if (!all.isEmpty()) fillPages(pages, all, layouts, LayoutChoice::ofSettings());
    return pages;
}

void SaveAlbumData(ProjectDatabase& job, int album, const CLayouts2& pages) {
    SaveAlbumData(job, album, pages, pages.allSlots());
}

void SaveAlbumData(ProjectDatabase& job, int album, const CLayouts2& pages, const QList<CLayoutPic>& all) {
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    if (!GetAlbumInfo(job, album)) throw Failure(Failure::InvalidCall, "アルバムが見つかりません。");
    // Pages and slots are written anew as a whole, so nothing has to be matched to the old rows.
    // Until the commit the old ones aren't given up.
    rows.execute("DELETE FROM tAlbumPage WHERE AlbumID = ?", {album});
    rows.execute("DELETE FROM tAlbumPics WHERE AlbumID = ?", {album});
    touch(rows, album);

    int pageNo = 0;
    // The pages set aside are numbered on behind those in use. Three pages and two emptied ones
    // become 1 to 5, and the next load has them at hand if the slots need more room.
    for (const CLayout2& page : pages + pages.emptied)
        rows.insert("tAlbumPage", {{"AlbumID", album},
                                   {"PageNo", ++pageNo},
                                   {"LayoutID", page.LayoutID},
                                   {"LayoutName", page.LayoutName},
                                   {"BlankPage", int(page.BlankPage)}});

    // An empty slot tells how many placeholders the columns need, and its values serve to prepare
    // the statement. The query is then restarted with the real values for each slot.
    const QVariantList nothing = valuesOf({});
    Query insert(rows,
                 QString("INSERT INTO tAlbumPics (AlbumID, vno, %1) VALUES (?, ?%2)")
                     .arg(allColumns(), QString(", ?").repeated(nothing.size())),
                 QVariantList{album, 0} + nothing);
    int number = 0;
    for (const CLayoutPic& slot : all) {
        // vno counts from 1 in the order of the list; readSlots restores the order from it.
        insert.restart(QVariantList{album, ++number} + valuesOf(slot));
        insert.next();
    }
    JobChanges::albumStored(rows, album);
    transaction.commit();
}

QList<CLayoutPic> StoredSlots(const ProjectDatabase& job, int album) {
    return readSlots(job.RequireConnection(), album);
}

QSet<int> WaitingPhotos(const ProjectDatabase& job, const QList<int>& photos) {
    QSet<int> waiting;
    // Finds those of the given photos that still have a row, whether or not they are to be
    // printed. Deleted ones are missing from the result.
    Query row(job.RequireConnection(),
              "SELECT PicInfoID FROM tPicInfo WHERE PicInfoID IN (SELECT value FROM json_each(?))",
              {jsonOf(photos)});
    while (row.next())
        waiting << row.number(0);
    return waiting;
}

QList<int> ShownPhotos(const ProjectDatabase& job, int album) {
    QList<int> photos;
    const std::optional<AlbumInfo> info = GetAlbumInfo(job, album);
    if (!info) return photos;
    // SubID 0 leaves out the drawings. This sees stored slots only: a photo new in the album's
    // folder appears after the album has been saved with it.
    Query row(job.RequireConnection(),
              "SELECT PicInfoID FROM tAlbumPics JOIN tPicInfo USING (PicInfoID) "
              "WHERE AlbumID = ? AND ifnull(SubID, 0) = 0 AND " +
                  isShown + " ORDER BY tAlbumPics.vno, AlbumPicID",
              QVariantList{album} + valuesForShown(job, *info));
    while (row.next())
        photos << row.number(0);
    return photos;
}

void SetStyles(ProjectDatabase& job, Looks looks, const SlotStyles& styles) {
    QStringList columns;
    QVariantList values;
    for (const SlotStyle& style : slotStyles) {
        // Only the columns of the wanted group are set, so the other styles of the slots stay.
        if (style.looks != looks) continue;
        columns << style.column + QString(" = ?");
        values << styles.*style.member;
    }
    JobTransaction transaction(job);
    // There is no WHERE, so this reaches the slots of every album of the job.
    job.RequireConnection().execute("UPDATE tAlbumPics SET " + columns.join(", "), values);
    transaction.commit();
}

void Repaginate(CLayouts2& pages, const PageLayouts& layouts, const std::optional<LayoutChoice>& added) {
    // Collected before FillPages replaces the pages they come from.
    const QList<CLayoutPic> all = pages.allSlots();
    if (!all.isEmpty()) FillPages(pages, all, layouts, added);
}

void FillPages(CLayouts2& pages, const QList<CLayoutPic>& all, const PageLayouts& layouts,
               const std::optional<LayoutChoice>& added) {
    // The pages are rebuilt with their layouts and blank marks but without slots. The caller's
    // pages are replaced at the very end, so when fillPages throws they are still whole.
    CLayouts2 filled;
    filled.reserve(pages.size());
    for (const CLayout2& page : std::as_const(pages))
        filled << CLayout2{page, page.BlankPage, {}};
    filled.emptied = pages.emptied;
    fillPages(filled, all, layouts, added ? *added : LayoutChoice::ofSettings());
    pages = std::move(filled);
}

// The slot that showed the drawing before. Its number has changed when one before it was deleted, its file's
// name when photos were numbered anew, but never both.
static const CLayoutPic* formerSlot(const QList<CLayoutPic>& drawings, const PicInfo3& photo, int number) {
    // Gives null when nothing fits, on which SlotsOf falls back to the look of the photo.
    const auto find = [&](const auto& isIt) -> const CLayoutPic* {
        const auto slot = std::ranges::find_if(drawings, isIt);
        return slot == drawings.end() ? nullptr : &*slot;
    };
    const auto shows = [](const CLayoutPic& slot, const PicInfo3Dra& drawing) {
        return !slot.PhotoFile.isEmpty() && basFileIO::GetFileBaseName(slot.PhotoFile) ==
                                                basFileIO::GetFileBaseName(drawing.DraFullFileName);
    };
    const auto showsThis = [&](const CLayoutPic& slot) { return shows(slot, photo.DraFiles[number - 1]); };
    // The file's name goes first. If a, b and c lose a, then b is number 1 now but is still found
    // in its slot with SubID 2.
    if (const CLayoutPic* slot = find(showsThis)) return slot;
    // The number counts only if the slot's file is no longer among the photo's drawings. If a and
    // b become b and a new c, slot 2 still belongs to b, so c gets no former slot.
    return find([&](const CLayoutPic& slot) {
        return slot.SubID == number && std::ranges::none_of(photo.DraFiles, [&](const PicInfo3Dra& drawing) {
                   return shows(slot, drawing);
               });
    });
}

QList<CLayoutPic> SlotsOf(const PicInfo3& photo, const CLayoutPic& like, const QList<CLayoutPic>& drawings,
                          Captions& captions) {
    // The photo's slot starts as a copy of the given one and so keeps its styles, PageTop and
    // CommentMode; what depends on the photo is then set afresh.
    QList<CLayoutPic> made{like};
    CLayoutPic& own = made.first();
    own.PicInfoID = photo.picid;
    own.SubID = 0;
    own.PhotoFile = photo.PicFullFileName;
    // 1 stands for the photo's own figure, 2 for its first drawing, 3 for the second. A 0 asks for
    // place -2, for which value() gives an empty drawing and so no file.
    own.FigureFile = photo.FigFileFlags == 1 ? photo.FigFullFileName
                                             : photo.DraFiles.value(photo.FigFileFlags - 2).DraFullFileName;
    own.Rotate = photo.PicFileRotate;
    // Mode 0 leaves the caption's text as it was; the others have it written anew from the photo.
    if (own.CommentMode != 0) own.CommentRTF = captions.of(photo);

    for (int number = 1; number <= photo.DraFiles.size(); ++number) {
        const PicInfo3Dra& drawing = photo.DraFiles[number - 1];
        // Only the lowest bit decides: 1 and 3 are printed, 2 isn't.
        if ((drawing.DraFilePrint1 & 1) == 0) continue;
        const CLayoutPic* const before = formerSlot(drawings, photo, number);
        CLayoutPic slot;
        // A former slot is taken over whole, whereas the photo's slot lends its styles alone, so
        // that a new drawing doesn't inherit a PageTop.
        if (before)
            slot = *before;
        else
            static_cast<SlotStyles&>(slot) = like;
        slot.PicInfoID = photo.picid;
        // Counts the drawings that aren't printed too: with the second left out, the others have 1
        // and 3. formerSlot relies on this number.
        slot.SubID = number;
        slot.PhotoFile = drawing.DraFullFileName;
        // Cleared even when the slot is a former one, as drawings have neither figure, rotation
        // nor caption of their own.
        slot.FigureFile.clear();
        slot.Rotate = 0;
        slot.CommentMode = 0;
        made << std::move(slot);
    }
    return made;
}

QList<CLayoutPic> SlotsOfFolders(const ProjectDatabase& job, const QList<int>& folders,
                                 bool representativeOnly, Captions& captions, const QList<int>& without) {
    const QSet<int> known(without.begin(), without.end());
    QList<int> ids;
    // Prepared with a placeholder value and restarted for each folder. That keeps the folders in
    // the order given, with ViewNo deciding only within one.
    Query row(job.RequireConnection(), "SELECT PicInfoID FROM tPicInfo WHERE FolderID2 = ? ORDER BY ViewNo",
              {0});
    for (const int folder : folders) {
        row.restart({folder});
        while (row.next())
            if (!known.contains(row.number(0))) ids << row.number(0);
    }

    CLayoutPic like;
    static_cast<SlotStyles&>(like) = SlotStyles::ofSettings();
    QList<CLayoutPic> all;
    // No former drawings are passed, so these take the styles of the settings like their photos.
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(job, ids))
        if (isTaken(photo, representativeOnly)) all << SlotsOf(photo, like, {}, captions);
    return all;
}

QList<int> FoldersOf(const ProjectDatabase& job, const AlbumInfo& album) {
    // The empty list is how UpToDate knows that an album is hand-picked. Otherwise it is the
    // folder alone, or with the folders below it, depending on the mode.
    if (album.FolderID == 0) return {};
    return album.Mode == AlbumMode::Folder
               ? QList<int>{album.FolderID}
               : JobFolders::GetFolderTreeIDs(job.RequireConnection(), album.FolderID);
}

// --- the order of the photo list --------------------------------------------------------------------------

bool AlbumOrderDiffers(const ProjectDatabase& job, int album) {
    const std::optional<AlbumInfo> info = GetAlbumInfo(job, album);
    // Only an album of a single folder has an order that can be compared with that folder's list.
    if (!info || info->FolderID == 0 || info->Mode != AlbumMode::Folder) return false;
    const QList<int> wanted = photosOfFolderAlbum(job.RequireConnection(), *info);
    const QSet<int> known(wanted.begin(), wanted.end());
    QList<int> now = JobFolders::GetFolderPhotoIDs(job.RequireConnection(), info->FolderID);
    now.removeIf([&](int photo) { return !known.contains(photo); }); // it isn't printed, say
    // Both lists now hold the same kind of photos, so a difference is one of order. An album with
    // 3, 1, 2 differs from a folder with 1, 2, 3, 4 where 4 isn't printed.
    return now != wanted;
}

bool SortPhotosByAlbum(ProjectDatabase& job, int album) {
    const std::optional<AlbumInfo> info = GetAlbumInfo(job, album);
    // The same condition as in AlbumOrderDiffers; false says that nothing was sorted.
    if (!info || info->FolderID == 0 || info->Mode != AlbumMode::Folder) return false;
    JobTransaction transaction(job);
    // Hands over just the photos that the album holds from this folder and that are to be printed,
    // in the album's order.
    PhotoFolders::OrderPhotos(job.RequireConnection(), info->FolderID,
                              photosOfFolderAlbum(job.RequireConnection(), *info));
    transaction.commit();
    return true;
}

QString GetFigurePrintFile(const QString& path) {
    return mdlLXCommon::ShownFile(path);
}

} // namespace mdlAlbumMain
