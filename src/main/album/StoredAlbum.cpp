/*
 * Loads an album from the job and writes it back as long as nobody has come in between. load notes
 * the album's version and the state of others' writes; write compares both with the database and
 * refuses when one has moved on. Photos that leave the pages are remembered with the row of slots
 * they stood in, and are put back among the others for writing. Before the job is lent, a snapshot
 * of its file's change counter and the caption settings is taken, to be compared when it returns.
 */
#include "StoredAlbum.h"

#include "AlbumLayouts.h"
#include "DatabaseFile.h"
#include "Failure.h"
#include "JobChanges.h"
#include "PageLayouts.h"
#include "ProjectDatabase.h"

#include <algorithm>
#include <utility>

// value throws when the album has been deleted.
void StoredAlbum::readInfo() {
    m_info = mdlAlbumMain::GetAlbumInfo(m_job, m_info.AlbumID).value();
}

void StoredAlbum::close() {
    m_info = {};
    m_waiting.clear();
    m_withWaiting.clear();
}

CLayouts2 StoredAlbum::load(int album, const PageLayouts& layouts, bool& isStored) {
    // Both numbers are read before the pages. What others write during the loading then counts as
    // unknown and is noticed by write, instead of being taken for loaded.
    m_knownWrites = writesOfOthers();
    const int version = JobChanges::albumVersion(m_job.RequireConnection(), album);
    CLayouts2 pages = mdlAlbumMain::LoadAlbumData(m_job, album, layouts);
    m_info = mdlAlbumMain::GetAlbumInfo(m_job, album).value();
    m_version = version;
    const Slots stored = mdlAlbumMain::StoredSlots(m_job, album);
    setWaiting(stored, pages.allSlots());
    // Needs setWaiting first: a photo that merely waits is put back for the comparison and doesn't
    // count as a difference.
    isStored = AlbumLayouts::changed(m_job.RequireConnection(), album, layouts).isEmpty() &&
               areSame(stored, withWaiting(pages.allSlots()));
    return pages;
}

// Numbers of albums are used again: the date tells whether it is still the same one.
bool StoredAlbum::isThere() const {
    const std::optional<AlbumInfo> now = mdlAlbumMain::GetAlbumInfo(m_job, m_info.AlbumID);
    return now && now->CreateDate == m_info.CreateDate;
}

bool StoredAlbum::isNewest() const {
    return JobChanges::albumVersion(m_job.RequireConnection(), m_info.AlbumID) == m_version;
}

// Where others have deleted a drawing, its number is that of the next one: captions would go astray.
StoredAlbum::Outcome StoredAlbum::write(const CLayouts2& pages, const PageLayouts& layouts) {
    JobTransaction transaction(m_job);
    const Database& rows = m_job.RequireConnection();
    if (!isThere()) return Outcome::Gone;
    // Kept for replaceTheirs. Loaded at 4 and found at 5, the album is Replaced; after
    // replaceTheirs the next write passes this check if 5 is still stored.
    m_found = JobChanges::albumVersion(rows, m_info.AlbumID);
    if (m_found != m_version) return Outcome::Replaced;
    // Asked after the version, because an album stored by another program counts as a write of
    // others too and would be reported as Behind.
    if (writesOfOthers() != m_knownWrites) return Outcome::Behind;
    mdlAlbumMain::SaveAlbumData(m_job, m_info.AlbumID, pages, withWaiting(pages.allSlots()));
    AlbumLayouts::note(rows, pages, layouts);
    const int version = JobChanges::albumVersion(rows, m_info.AlbumID);
    transaction.commit();
    // Set after the commit, so a commit that throws leaves the old version. m_knownWrites needs no
    // change, as a connection's own writes don't count in it.
    m_version = version;
    return Outcome::Written;
}

// --- slots that wait -------------------------------------------------------------------------------------

StoredAlbum::Slots StoredAlbum::withWaiting(const Slots& all) const {
    return AlbumEdits::withThoseBefore(all, m_withWaiting, m_waiting);
}

void StoredAlbum::setWaiting(const Slots& before, const Slots& now) {
    QSet<int> left;
    for (const CLayoutPic& slot : before)
        if (slot.isPhoto()) left << slot.PicInfoID;
    for (const CLayoutPic& slot : now)
        left.remove(slot.PicInfoID);
    // Of slots 1, 2, 3 before and 1, 3 now, photo 2 is left over; the job then tells which of
    // those left really wait.
    m_waiting = mdlAlbumMain::WaitingPhotos(m_job, left.values());
    // The whole row is kept, not just the waiting slots, so that their places among the others are
    // known.
    m_withWaiting = m_waiting.isEmpty() ? Slots() : before;
}

void StoredAlbum::changeWaiting(const std::function<void(SlotStyles&)>& change) {
    std::ranges::for_each(m_withWaiting, change);
}

StoredAlbum::Slots StoredAlbum::upToDate(const Slots& all, const std::optional<QSet<int>>& photos) {
    // Moves on only when all photos are brought up to date; after a choice of them, other changes
    // may still not show.
    if (!photos) m_knownWrites = writesOfOthers();
    std::optional<QSet<int>> asked = photos;
    // Waiting photos are asked about too, as they may be due back on the pages.
    if (asked) asked->unite(m_waiting);
    return mdlAlbumMain::UpToDate(m_job, m_info, all, asked);
}

void StoredAlbum::followNumbers(const QHash<int, int>& numbers) {
    AlbumEdits::followNumbers(m_withWaiting, numbers);
    QSet<int> waiting;
    // Photos without a new number keep theirs, and those that became 0 drop out: with 5 to 8 and 6
    // to 0, the set 5, 6, 7 becomes 8, 7.
    for (const int photo : std::as_const(m_waiting))
        waiting << numbers.value(photo, photo);
    waiting.remove(0);
    m_waiting = waiting;
}

bool StoredAlbum::areSame(const Slots& a, const Slots& b) {
    return std::ranges::equal(a, b, [](const CLayoutPic& one, const CLayoutPic& other) {
        return one.shows(other.PicInfoID, other.SubID);
    });
}

// --- what others do --------------------------------------------------------------------------------------

// In the eyes of this connection.
int StoredAlbum::writesOfOthers() const {
    // SQLite changes this number when another connection commits. It can be compared only with
    // earlier values of the same connection.
    return m_job.RequireConnection().number("PRAGMA data_version");
}

// Nothing when others have written what doesn't show here yet.
std::optional<StoredAlbum::Sources> StoredAlbum::sources() const {
    return attemptOr(std::optional<Sources>(), [this]() -> std::optional<Sources> {
        // The counter is read before the check, so a write between the two is caught by the check.
        const quint32 changes = DatabaseFile(m_job.GetDatabaseFile(), false, false).changeCounter();
        if (writesOfOthers() != m_knownWrites) return {};
        return Sources{changes, Captions(Captions::Album)};
    });
}

void StoredAlbum::lend() {
    m_lent = sources();
}

bool StoredAlbum::isBackUnchanged() {
    const std::optional<Sources> lent = std::exchange(m_lent, {});
    // The job may have a new connection by now, whose number can't be compared with the old one.
    // Without this, sources could take the difference for a write of others.
    if (lent) m_knownWrites = attemptOr(0, [this] { return writesOfOthers(); });
    return lent && sources() == lent;
}
