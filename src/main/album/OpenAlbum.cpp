/*
 * Keeps one album of the job open: its pages, the selection, the slots that were cut and whose
 * changes are still unsaved. The user's changes go through edit(), which works on a copy, spreads
 * the slots over the pages again and asks for a save a little later. Signals of the job are only
 * noted at first, and follow() then brings the pages up to date in one go. Where others have
 * stored the album meanwhile, write() says so, and the pages are merged, loaded again or, if the
 * user agrees, stored over theirs. Slots and pages are numbered from 1, and 0 stands for none.
 */
#include "OpenAlbum.h"

#include "AlbumLayouts.h"
#include "Failure.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "Messages.h"
#include "Notices.h"
#include "PhotoFolders.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "ReplacedWords.h"
#include "RichText.h"
#include "basErrTrap.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"

#include <algorithm>
#include <numeric>
#include <utility>

using AlbumEdits::Side;

OpenAlbum::OpenAlbum(JobSession& session, QObject* parent)
    : QObject(parent), m_session(session), m_stored(session.database()) {
    listen();
}

void OpenAlbum::listen() {
    connect(&m_session, &JobSession::photoChanged, this, [this](int photo) {
        // Set while announce() runs, so the album doesn't follow what it has just told others
        // itself.
        if (m_isTelling) return;
        m_changedPhotos << photo;
        m_follow.request();
    });
    const auto all = [this] {
        if (m_isTelling) return;
        m_hasChanged = true;
        m_follow.request();
    };
    connect(&m_session, &JobSession::photosChanged, this, all);
    connect(&m_session, &JobSession::foldersChanged, this, all);
    connect(&m_session, &JobSession::standardChanged, this, all);
    connect(&m_session, &JobSession::returned, this, &OpenAlbum::takeBack);
    connect(&m_session, &JobSession::optionsChanged, this, all);
    // follow() turns back while the session is busy and keeps its notes; this takes them up again.
    connect(&m_session, &JobSession::idle, this, [this] { m_follow.request(); });
    connect(&m_session, &JobSession::photoNumbersChanged, this, &OpenAlbum::followNumbers);
    connect(&m_session, &JobSession::closing, this, [this] {
        // save() may find the album gone and leave it, so isOpen() is asked again: only an album
        // that is still open has failed to be saved.
        m_hasFailed = isOpen() && !save() && isOpen();
        if (m_hasFailed) m_session.cannotSave();
        if (isOpen() && !m_hasFailed) m_stored.lend();
    });
    connect(&m_session, &JobSession::closed, this, [this] {
        if (!isOpen()) return;
        leave();
        emit gone();
    });
}

void OpenAlbum::takeBack() {
    // Without a change in what is stored, the slots can stay and only the layouts are read anew.
    // Otherwise it counts as a change of the whole job.
    if (m_stored.isBackUnchanged()) return readLayouts();
    m_hasChanged = true;
    m_follow.request();
}

// --- opening and saving ----------------------------------------------------------------------------------

bool OpenAlbum::canEdit() const {
    return isOpen() && m_session.isOpen() && !m_session.database().IsReadOnly();
}

bool OpenAlbum::open(int album) {
    // When the album before can't be saved, it stays open and the new one isn't opened.
    if (isOpen() && !close()) return false;
    const PointerHourglass hourglass;
    return basErrTrap::reported([&] {
        // The order matters: load() needs m_layouts, and the answers about changed layouts must be
        // in it by then.
        readStyle();
        askAboutLayouts(album);
        CLayouts2 pages = load(album);
        // What was noted until now is already in the pages just loaded.
        m_hasChanged = false;
        m_changedPhotos.clear();
        show(std::move(pages));
    });
}

void OpenAlbum::readStyle() {
    m_layouts = AlbumLayouts::load(m_session.database().RequireConnection());
    m_style = PageStyle::load();
}

// The first layouts that users drew bear the same keys, and a layout may have been changed.
void OpenAlbum::askAboutLayouts(int album) {
    ProjectDatabase& job = m_session.database();
    // The answer is stored in the job, so there is no use in asking where nothing can be written.
    if (job.IsReadOnly()) return;
    for (const auto& layout : AlbumLayouts::changed(job.RequireConnection(), album, m_layouts)) {
        // While the question stands the session is busy, which keeps follow() from changing the
        // pages behind it.
        const JobSession::Busy waits(m_session);
        const bool isTaken = Messages::ask(
            nullptr,
            QString("このアルバムのレイアウトは、保存したときと違います。\n\n"
                    "保存したとき: 「%1」 %2 枚\nこのパソコン: 「%3」 %4 枚\n\n"
                    "このパソコンのレイアウトを使いますか?\n\n"
                    "※[いいえ] を選ぶと、3 枚帳票で代用し、レイアウトの指定はそのまま残します。")
                .arg(layout.name, QString::number(layout.photos), layout.nameHere,
                     QString::number(layout.photosHere)),
            "アルバム編集", QMessageBox::No, QMessageBox::Warning);
        // Each answer is stored by itself, so those already given last when a later one fails.
        JobTransaction transaction(job);
        AlbumLayouts::take(job.RequireConnection(), layout.key, isTaken);
        transaction.commit();
    }
    readStyle();
}

static QSet<int> photosOf(const QList<CLayoutPic>& all) {
    QSet<int> photos;
    for (const CLayoutPic& slot : all)
        if (!slot.isBlank()) photos << slot.PicInfoID;
    return photos;
}

CLayouts2 OpenAlbum::load(int album) {
    bool isStored = false;
    CLayouts2 pages = m_stored.load(album, m_layouts, isStored);
    // Pages that differ from what is stored must be saved, but count as the job's change, so
    // save() won't ask the user about them.
    m_unsaved = isStored ? Unsaved::Nothing : Unsaved::OfJob;
    if (isStored) return pages;
    m_saveSoon.request(); // new photos of a folder keep the looks that they have now
    // m_pages still holds the pages from before, since callers show the new ones only afterwards.
    // Photos found there or in the store aren't new to the user.
    const QList<int> stored = mdlAlbumMain::ShownPhotos(m_session.database(), album);
    tellOfLate(photosOf(m_pages.allSlots()) + QSet(stored.begin(), stored.end()), pages.allSlots());
    return pages;
}

// New photos of a folder stand at the album's end, also behind those that follow them in the photo list.
void OpenAlbum::tellOfLate(const QSet<int>& known, const Slots& now) const {
    QSet<int> late = photosOf(now);
    // Must be taken before the next line removes the known photos from the set.
    const QSet<int> others = late & known;
    late -= known;
    if (late.isEmpty() || isHandPicked() || !canEdit()) return;
    const Database& job = m_session.database().RequireConnection();
    const QList<int> listed = info().Mode == AlbumMode::Folder
                                  ? JobFolders::GetFolderPhotoIDs(job, info().FolderID)
                                  : JobFolders::GetFolderTreePhotoIDs(job, info().FolderID);
    // Told only if a known photo follows the first new one in the list. With 5 and 7 known and 9
    // new, the list 5, 9, 7 is told of, but 5, 7, 9 isn't, as there the end is the right place.
    const auto first = std::ranges::find_if(listed, [&](int photo) { return late.contains(photo); });
    if (std::none_of(first, listed.end(), [&](int photo) { return others.contains(photo); })) return;
    Notices::tell(QString("新しい写真 %1 枚を、アルバムの最後に追加しました。\n"
                          "写真一覧の順にするには、[並べ替えと初期化] で"
                          "「レイアウトは現在のままで写真並びを写真一覧に合わせる」を選んでください。")
                      .arg(late.size()));
}

// Puts the stored album in place of the pages, so changes not yet saved are lost. Callers make
// sure that there are none of the user's, or that he has agreed.
void OpenAlbum::loadAgain() {
    CLayouts2 pages = load(info().AlbumID);
    const auto isBack = [&](const CLayoutPic& slot) { return pages.findPhoto(slot.PicInfoID).has_value(); };
    // A cut photo that is in the loaded pages again would stand there twice after pasting.
    if (m_cut.removeIf(isBack) > 0) emit cutChanged();
    showKeepingSelection(std::move(pages));
}

bool OpenAlbum::save() {
    emit changing();
    const std::optional<Outcome> outcome = write();
    // An empty outcome, from a failure or with no album open, equals neither value and so gives
    // false.
    if (outcome != Outcome::Replaced) return outcome == Outcome::Written;
    // Changes of the job alone are dropped without a question. Loading the stored album instead
    // counts as success, so close() can go on.
    if (m_unsaved != Unsaved::OfUser || !wantsToReplace())
        return basErrTrap::reported([this] { loadAgain(); });
    m_stored.replaceTheirs();
    return save();
}

// Not while the user writes a caption or is asked something: where others have written meanwhile, the slots
// would change under his hands.
void OpenAlbum::saveByItself() {
    if (m_session.isInCommand()) return m_saveSoon.request();
    // Not save(), which might ask a question. If others have replaced the album, m_unsaved stays
    // as it is, and the next save() deals with it.
    write();
}

// Nothing when it failed.
std::optional<OpenAlbum::Outcome> OpenAlbum::write() {
    if (!isOpen()) return {};
    if (!canEdit() || m_unsaved == Unsaved::Nothing) return Outcome::Written;
    // Reported as written though it is only put off: m_unsaved keeps its value for the save asked
    // for here.
    if (m_session.database().GetTransactionDepth() > 0) {
        m_saveSoon.request(); // others are writing
        return Outcome::Written;
    }
    m_saveSoon.cancel();
    std::optional<Outcome> outcome;
    basErrTrap::reported([&] {
        const PointerHourglass hourglass;
        // A copy, because the cut slots may join what is stored but not what is shown.
        CLayouts2 pages = m_pages;
        // Until they are pasted they lie in the folder, and the next time come from there with their looks.
        if (!isHandPicked() && !m_cut.isEmpty()) fill(pages, pages.allSlots() + m_cut);
        outcome = m_stored.write(pages, m_layouts);
    });
    if (outcome == Outcome::Written) m_unsaved = Unsaved::Nothing;
    // The album is left here already, which is why callers that get false ask isOpen() before they
    // speak of a failure.
    if (outcome == Outcome::Gone) {
        leave();
        emit gone();
    }
    if (outcome != Outcome::Behind) return outcome;
    emit changing();
    // The empty braces stand for all photos. Once the pages have caught up with the job, writing
    // is tried again.
    return basErrTrap::reported([this] { bringUpToDate({}); }) ? write() : std::nullopt;
}

bool OpenAlbum::wantsToReplace() const {
    const JobSession::Busy waits(m_session);
    return Messages::ask(nullptr,
                         "このアルバムは、ほかのパソコンで変更されています。\n"
                         "こちらの内容で上書きしますか?\n\n"
                         "[はい] ほかのパソコンでの変更が失われます。\n"
                         "[いいえ] こちらのまだ保存していない変更が失われます。",
                         "アルバム編集", QMessageBox::No, QMessageBox::Warning);
}

bool OpenAlbum::close() {
    if (!isOpen()) return true;
    // An album that turned out to be gone has been left by now, and counts as closed.
    if (!save() && isOpen()) return false;
    leave();
    return true;
}

// Both delayed calls are cancelled first, so neither runs for an album that is no longer there.
// Pages, selection and cut are all empty before the first signal, so listeners that ask back find
// nothing of the old album.
void OpenAlbum::leave() {
    m_follow.cancel();
    m_saveSoon.cancel();
    m_stored.close();
    m_pages.clear();
    m_selection.clear();
    m_cut.clear();
    emit pagesChanged();
    emit selectionChanged();
    emit cutChanged();
}

// --- what is selected ------------------------------------------------------------------------------------

const CLayoutPic* OpenAlbum::slot(int number) const {
    // The pointer leads into m_pages and is good only until the pages change.
    const auto place = m_pages.locate(number);
    return place ? &m_pages.at(place->page).LayoutPics.at(place->slot) : nullptr;
}

int OpenAlbum::pageOf(int number) const {
    const auto place = m_pages.locate(number);
    return place ? int(place->page) + 1 : 0;
}

// Sorts and drops doubles, so 5, 2, 5 becomes 2, 5. Others rely on that order, as paste() does
// when it takes the first number as its place.
void OpenAlbum::select(const QList<int>& numbers) {
    QList<int> sorted = numbers;
    std::sort(sorted.begin(), sorted.end());
    sorted.erase(std::unique(sorted.begin(), sorted.end()), sorted.end());
    if (sorted == m_selection) return;
    m_selection = sorted;
    emit selectionChanged();
}

QList<int> OpenAlbum::selectedPhotos() const {
    QList<int> photos;
    for (const int number : m_selection)
        if (const CLayoutPic* chosen = slot(number); chosen && chosen->isPhoto()) photos << chosen->PicInfoID;
    return photos;
}

// --- changing the pages ----------------------------------------------------------------------------------

void OpenAlbum::fill(CLayouts2& pages, const Slots& all, const std::optional<LayoutChoice>& added) const {
    // Without slots there is still one empty page, in the layout of the first page or, if there
    // was none, of the settings.
    if (!all.isEmpty()) return mdlAlbumMain::FillPages(pages, all, m_layouts, added);
    const LayoutChoice layout = pages.isEmpty() ? LayoutChoice::ofSettings() : pages.first();
    pages = {CLayout2{layout, false, {}}}; // to begin anew
}

// The selection is dropped, since its numbers may now mean other slots. Those who want to keep it
// copy it beforehand and select it again.
void OpenAlbum::show(CLayouts2 pages) {
    m_pages = std::move(pages);
    emit pagesChanged();
    select({});
}

// What tells slots, wherever they stand now. Blank ones are told by their order.
using SlotKey = std::pair<int, int>;
// Photo 7, two blanks and photo 8 give (7, s), (0, 1), (0, 2) and (8, s), where s is the SubID.
// With newNumbers of 7 to 9 and 8 to 0, the photos become (9, s) and (-1, s); the -1 keeps a photo
// without a new number from looking like a blank slot.
static QList<SlotKey> keysOf(const QList<CLayoutPic>& all, const QHash<int, int>& newNumbers = {}) {
    constexpr int isGone = -1;
    QList<SlotKey> keys;
    int blanks = 0;
    for (const CLayoutPic& slot : all) {
        const int photo = newNumbers.value(slot.PicInfoID, slot.PicInfoID);
        keys << (slot.isBlank() ? SlotKey(0, ++blanks) : SlotKey(photo ? photo : isGone, slot.SubID));
    }
    return keys;
}

// Finds the selected slots again by their keys. If slots A, B, C become C, A, B, a selection of 2
// becomes 3; a slot that is gone drops out. The numbers are for pages that already have new photo
// numbers while m_pages still has the old ones.
void OpenAlbum::showKeepingSelection(CLayouts2 pages, const QHash<int, int>& numbers) {
    QList<int> selection;
    if (!m_selection.isEmpty()) {
        const QList<SlotKey> before = keysOf(m_pages.allSlots(), numbers);
        const QList<SlotKey> now = keysOf(pages.allSlots());
        // Spares the search in the usual case, where the same slots stand in the same order.
        if (before == now)
            selection = m_selection;
        else
            for (const int number : std::as_const(m_selection))
                if (const qsizetype place = now.indexOf(before.value(number - 1)); place >= 0)
                    selection << int(place) + 1;
    }
    m_pages = std::move(pages);
    emit pagesChanged();
    select(selection);
}

// The change gets copies of the pages and of all slots and may alter both; fill() then spreads the
// slots over the pages. Since m_pages is replaced only at the end, an error on the way leaves the
// album as it was.
bool OpenAlbum::edit(const Edit& change, const std::optional<LayoutChoice>& added) {
    if (!canEdit()) return false;
    const PointerHourglass hourglass;
    return basErrTrap::reported([&] {
        CLayouts2 pages = m_pages;
        Slots all = pages.allSlots();
        change(pages, all);
        fill(pages, all, added);
        m_unsaved = Unsaved::OfUser;
        // A save that is already due keeps its time, however many edits follow.
        if (!m_saveSoon.isPending()) m_saveSoon.request();
        show(std::move(pages));
    });
}

bool OpenAlbum::cut() {
    if (m_selection.isEmpty() || !AlbumEdits::leavesSome(m_pages.allSlots(), m_selection)) return false;
    Slots taken;
    const bool isDone = edit([&](CLayouts2&, Slots& all) {
        taken = AlbumEdits::take(all, m_selection);
        // An album made from folders gets the slots of the last cut back at its end before the new
        // ones take their place in m_cut. In a hand-picked one they are dropped.
        if (!isHandPicked()) AlbumEdits::insert(all, int(all.size()), Side::After, m_cut); // given up
    });
    if (!isDone) return false;
    m_cut = taken;
    emit cutChanged();
    return true;
}

bool OpenAlbum::paste(Side side) {
    if (m_cut.isEmpty()) return false;
    const Slots pasted = m_cut;
    // Without a selection the last slot is the place, and the side counts from there.
    const int number = m_selection.isEmpty() ? m_pages.slotCount() : m_selection.first();
    if (!edit([&](CLayouts2&, Slots& all) { AlbumEdits::insert(all, number, side, pasted); })) return false;
    // Emptied only after the edit has succeeded, so a failure loses nothing that was cut.
    m_cut.clear();
    emit cutChanged();
    return true;
}

void OpenAlbum::giveUpCut() {
    // In a hand-picked album the cut slots needn't come back, and stay ready for pasting.
    if (isHandPicked() || m_cut.isEmpty()) return;
    const Slots back = m_cut;
    const auto append = [&](CLayouts2&, Slots& all) {
        AlbumEdits::insert(all, int(all.size()), Side::After, back);
    };
    if (!edit(append)) return;
    m_cut.clear();
    emit cutChanged();
}

bool OpenAlbum::moveTo(int target) {
    // Tried on a copy first, so a move that is refused leaves nothing unsaved and keeps the
    // selection.
    Slots all = m_pages.allSlots();
    if (!AlbumEdits::move(all, m_selection, target)) return false;
    return edit([&](CLayouts2&, Slots& now) { now = all; });
}

AddedPhotos OpenAlbum::addPhotos(const QList<int>& photos, int before) {
    AddedPhotos result;
    if (!isHandPicked()) return result;
    const bool isDone = edit([&](CLayouts2&, Slots& all) {
        const QSet<int> known = photosOf(all);
        CLayoutPic like;
        // New photos take the looks of the slot they are put before: for 4 that is index 3. In an
        // empty album they take those of the settings.
        static_cast<SlotStyles&>(like) = all.isEmpty() ? SlotStyles::ofSettings() : all.value(before - 1);
        Captions captions(Captions::Album);
        Slots added;
        for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(m_session.database(), photos)) {
            if (known.contains(photo.picid)) {
                ++result.known;
            } else if (photo.FlagsPrint1 == 0) {
                ++result.notPrinted;
            } else {
                ++result.added;
                added << mdlAlbumMain::SlotsOf(photo, like, {}, captions);
            }
        }
        AlbumEdits::insert(all, before, Side::Before, added);
    });
    // The counts may be partly filled by now, so a failed edit gives a fresh result.
    if (!isDone) return {};
    if (result.added == 0) return result;
    // A photo that was cut and is now added again must not be pasted a second time.
    const auto isAgain = [&](const CLayoutPic& slot) { return photos.contains(slot.PicInfoID); };
    if (m_cut.removeIf(isAgain) > 0) emit cutChanged();
    return result;
}

bool OpenAlbum::remove(Removal removal) {
    // Both are copied now, since edit() ends by emptying the selection.
    const QList<int> numbers = m_selection;
    const QList<int> photos = selectedPhotos();
    if (!canEdit() || !AlbumEdits::leavesSome(m_pages.allSlots(), numbers)) return false;
    ProjectDatabase& job = m_session.database();
    QList<int> folders;
    // The job is changed before the pages, so after a failure there the pages still show the
    // photos. Removing from the album alone leaves the job as it is.
    const bool isDone = removal == Removal::FromAlbum || basErrTrap::reported([&] {
                            if (removal == Removal::ToDustbin) {
                                folders = PhotoFolders::MovePhotos(job, photos, mdlLXConst::Dustbin);
                                return;
                            }
                            // One transaction, so either all of these photos lose the flag or none
                            // does.
                            JobTransaction transaction(job);
                            for (const int photo : photos)
                                mdlLXDBPicInfoData::SetColumns(job, photo, {{"FlagsPrint1", 0}});
                            transaction.commit();
                        });
    if (!isDone) {
        emit m_session.photosChanged(mdlLXConst::WholeJob); // on a full disk some may have moved
        return false;
    }
    if (removal == Removal::ToDustbin) emit m_session.photosRevised(photos);
    // The edit below takes the slots out itself, so the album needn't hear its own news.
    announce([&] {
        for (const int folder : std::as_const(folders))
            emit m_session.photosChanged(folder);
        if (removal == Removal::FromPrinting) m_session.tellOfPhotos(photos);
    });
    // Taken before the edit, because setWaiting() needs the slots from before as well as those
    // that are left.
    const Slots before = m_stored.withWaiting(m_pages.allSlots());
    edit([&](CLayouts2&, Slots& all) { AlbumEdits::take(all, numbers); });
    if (removal == Removal::ToDustbin && !isHandPicked())
        basErrTrap::reported([&] { m_stored.setWaiting(before, m_pages.allSlots()); }); // it may come back
    return true;
}

void OpenAlbum::insertBlanks() {
    edit([this](CLayouts2&, Slots& all) { AlbumEdits::insertBlanks(all, m_selection); });
}

void OpenAlbum::removeBlanks() {
    edit([this](CLayouts2&, Slots& all) { AlbumEdits::removeBlanks(all, m_selection); });
}

void OpenAlbum::insertBlankPage(int page) {
    if (page < 1 || page > m_pages.size()) return;
    // The new page goes in front of the given one and takes over its layout: for page 3 it is put
    // at index 2, and the old page 3 becomes page 4.
    edit([=](CLayouts2& pages, Slots&) { pages.insert(page - 1, CLayout2{pages.at(page - 1), true, {}}); });
}

void OpenAlbum::removeBlankPage(int page) {
    if (page < 1 || page > m_pages.size() || !m_pages.at(page - 1).BlankPage) return;
    edit([=](CLayouts2& pages, Slots&) { pages.removeAt(page - 1); });
}

void OpenAlbum::setPageHead(bool on) {
    // Gives 0 when nothing is selected, and then there is no slot to change.
    const int number = m_selection.value(0);
    const CLayoutPic* chosen = slot(number);
    if (!chosen || !chosen->isPhoto() || chosen->PageTop == on) return;
    edit([=](CLayouts2&, Slots& all) { all[number - 1].PageTop = on; });
}

void OpenAlbum::setLayout(int page, const LayoutChoice& layout, bool alsoBehind) {
    // The layout isn't among those read for this job, as after a "No" in askAboutLayouts().
    // Choosing it now takes it in, and the layouts are read again before the pages are filled with
    // it.
    const bool isRefused =
        layout.LayoutID == PageLayouts::UserLayout && !m_layouts.user.Item(layout.LayoutName);
    if (isRefused && canEdit())
        basErrTrap::reported([&] {
            JobTransaction transaction(m_session.database());
            AlbumLayouts::take(m_session.database().RequireConnection(), layout.LayoutName, true);
            transaction.commit();
            readStyle();
        });
    const auto change = [=](CLayouts2& pages, Slots&) {
        if (alsoBehind) pages.emptied.clear();
        // For page 2 of 5 only index 1 changes, or with alsoBehind the indexes 1 to 4.
        const qsizetype end = alsoBehind ? pages.size() : std::min<qsizetype>(page, pages.size());
        for (qsizetype i = page - 1; i < end; ++i)
            static_cast<LayoutChoice&>(pages[i]) = layout;
    };
    edit(change, alsoBehind ? std::optional(layout) : std::nullopt);
}

void OpenAlbum::turn(int quarterTurns) {
    const QList<int> photos = selectedPhotos();
    if (!canEdit() || photos.isEmpty()) return;
    const bool isDone = basErrTrap::reported(
        [&] { mdlLXDBPicInfoData::TurnPhotos(m_session.database(), photos, quarterTurns); });
    if (!isDone) return;
    // Told outside announce(), so the album hears it as well: follow() does nothing unless a
    // change has been noted. The turn belongs to the photos and isn't an edit of the album.
    m_session.tellOfPhotos(photos);
    follow();
}

// --- looks and captions ----------------------------------------------------------------------------------

void OpenAlbum::changeStyles(const std::function<void(SlotStyles&)>& change, bool all) {
    const QList<int> selection = m_selection;
    edit([&](CLayouts2&, Slots& slots_) {
        for (int number = 1; number <= slots_.size(); ++number)
            if (all || selection.contains(number)) change(slots_[number - 1]);
    });
    // Slots that are cut or waiting aren't in the pages, and would otherwise come back with their
    // old looks.
    if (all) {
        std::ranges::for_each(m_cut, change);
        m_stored.changeWaiting(change);
    }
    select(selection);
}

// What somebody has written there himself.
static QString ownCaption(const CLayoutPic* slot) {
    return slot && slot->CommentMode == 0 ? RichText::toPlain(slot->CommentRTF) : QString();
}

void OpenAlbum::setCaption(int number, bool isOwn, const QString& rtf) {
    // The caption as the user saw it while writing. Below, "replaced" is the one found after
    // loading again, so the two differ if somebody else has written there meanwhile.
    const QString seen = ownCaption(slot(number));
    basErrTrap::reported([&] {
        // Loads what others have stored before the caption goes in, but not over unsaved changes
        // of the user, which would be lost.
        if (m_unsaved == Unsaved::OfUser || m_stored.isNewest() || !m_stored.isThere()) return;
        // Must be taken before loading, as the number may mean another slot afterwards.
        const SlotKey key = keysOf(m_pages.allSlots()).value(number - 1);
        loadAgain();
        // A slot that isn't found gives -1, and so number 0.
        number = int(keysOf(m_pages.allSlots()).indexOf(key)) + 1;
    });
    if (number == 0)
        return Messages::warn(nullptr,
                              "この写真は、ほかのパソコンでアルバムから外されました。\n"
                              "入力したコメントは保存されません。",
                              "アルバム編集");
    const CLayoutPic* old = slot(number);
    if (!old) return;
    const int photo = old->PicInfoID;
    const QString replaced = ownCaption(old);
    // Read only now, since loading again may have moved the selected slots to other numbers.
    const QList<int> selection = m_selection;
    edit([&](CLayouts2&, Slots& all) {
        CLayoutPic& slot = all[number - 1];
        // Only a photo can have a caption that follows its information; any other slot keeps its
        // own text.
        slot.CommentMode = isOwn || !slot.isPhoto() ? 0 : 1;
        slot.CommentRTF = rtf;
    });
    // Makes the caption from the photo's information at once, for this photo alone.
    if (!isOwn) basErrTrap::reported([&] { bringUpToDate(QSet{photo}); });
    select(selection);
    if (save()) ReplacedWords::tell(m_session.database(), seen, replaced, RichText::toPlain(rtf));
}

void OpenAlbum::setCaptions(const QString& plainText) {
    const QList<int> selection = m_selection;
    const QString rtf = RichText::fromPlain(plainText, CFont());
    // An empty result leaves the captions as they are.
    if (rtf.isEmpty()) return;
    edit([&](CLayouts2&, Slots& all) {
        for (const int number : selection) {
            all[number - 1].CommentMode = 0;
            all[number - 1].CommentRTF = rtf;
        }
    });
    select(selection);
}

void OpenAlbum::reset(Reset reset, bool dropsBlanks) {
    // First of all, so the slots that were cut are in the pages and are put in order with the
    // rest.
    giveUpCut();
    edit([&](CLayouts2& pages, Slots& all) {
        if (dropsBlanks) {
            QList<int> numbers(all.size());
            std::iota(numbers.begin(), numbers.end(), 1);
            AlbumEdits::removeBlanks(all, numbers);
        }
        // The slots keep their order here; only the layouts of the pages go back to the settings.
        if (reset == Reset::LayoutsOnly) {
            pages.emptied.clear();
            for (CLayout2& page : pages)
                static_cast<LayoutChoice&>(page) = LayoutChoice::ofSettings();
            return;
        }
        Captions captions(Captions::Album);
        const ProjectDatabase& job = m_session.database();
        const Slots photos = mdlAlbumMain::SlotsOfFolders(job, mdlAlbumMain::FoldersOf(job, info()),
                                                          info().ExtractFlag, captions);
        all = AlbumEdits::reordered(all, photos, !dropsBlanks);
        // Without the old pages there are no layouts of theirs to keep, so fill() begins anew.
        if (reset == Reset::Order) pages = CLayouts2();
        for (CLayout2& page : pages)
            page.BlankPage = false;
    });
}

// --- following the job -----------------------------------------------------------------------------------

void OpenAlbum::announce(const std::function<void()>& tell) {
    // Works for signals that are handled before tell() returns. Calls must not be nested, as the
    // inner one would clear the flag too early.
    m_isTelling = true;
    attempt(tell);
    m_isTelling = false;
}

void OpenAlbum::readAgain() {
    // If the session is busy, follow() turns back, but this note stays for the next time.
    m_hasChanged = true;
    follow();
}

void OpenAlbum::checkIsThere() {
    // A failed query counts as "there", so an error in reading doesn't close the album.
    if (!isOpen() || !m_session.isOpen() || attemptOr(true, [this] { return m_stored.isThere(); })) return;
    emit changing();
    leave();
    emit gone();
}

void OpenAlbum::readLayouts() {
    readStyle();
    // The same slots are spread over the pages anew, since a layout may now hold another number of
    // photos. That alone leaves nothing unsaved.
    basErrTrap::reported([&] {
        CLayouts2 pages = m_pages;
        fill(pages, pages.allSlots());
        showKeepingSelection(std::move(pages));
    });
}

void OpenAlbum::follow() {
    m_follow.cancel();
    if (!isOpen() || !m_session.isOpen() || m_session.isBusy()) return; // "idle" asks again
    if (!m_hasChanged && m_changedPhotos.isEmpty()) return;
    // Goes out before the notes are taken, so changes that listeners cause are still followed in
    // this round.
    emit changing();
    // Emptied before the work starts: what is noted during it stays for the next round.
    const QSet<int> photos = std::exchange(m_changedPhotos, {});
    const bool all = std::exchange(m_hasChanged, false);
    // After a save that failed as the job closed, this one round doesn't save by itself.
    const bool hasFailed = std::exchange(m_hasFailed, false);
    bool isThere = true;
    basErrTrap::reported([&] {
        isThere = m_stored.isThere();
        if (!isThere) return;
        if (all) {
            readStyle();
            // Only without changes of the user and without cut slots may the stored album simply
            // take the place of the pages. Otherwise the job's changes are worked into what is
            // here.
            if (m_unsaved != Unsaved::OfUser && m_cut.isEmpty())
                return loadAgain(); // another program may have stored it
            m_stored.readInfo();
        }
        bringUpToDate(all ? std::nullopt : std::optional(photos));
    });
    // Done out here, as an album that is gone is no error to report.
    if (!isThere) {
        leave();
        emit gone();
    } else if (all && m_unsaved == Unsaved::OfUser && !hasFailed) {
        save();
    }
}

// The user's changes count for more.
void OpenAlbum::changedByJob() {
    // The difference counts in save(): only unsaved changes of the user lead to a question when
    // others have replaced the album.
    if (m_unsaved == Unsaved::Nothing) m_unsaved = Unsaved::OfJob;
}

// What was cut is kept up to date beside the pages, and stays out of them.
void OpenAlbum::bringUpToDate(const std::optional<QSet<int>>& photos) {
    const QSet<int> cutPhotos = photosOf(m_cut);
    // Slots of the pages, waiting ones and cut ones go through upToDate() together; afterwards the
    // photo's number tells which belong to the cut and which to the pages.
    const Slots before = m_stored.withWaiting(m_pages.allSlots());
    Slots all = before;
    for (const CLayoutPic& slot : std::as_const(m_cut))
        if (!slot.isBlank()) all << slot;
    Slots stay, stillCut;
    for (const CLayoutPic& slot : m_stored.upToDate(all, photos))
        (cutPhotos.contains(slot.PicInfoID) ? stillCut : stay) << slot;
    m_stored.setWaiting(before, stay);
    // Cut and waiting photos count as known, so their return isn't told as new.
    tellOfLate(photosOf(all), stay);

    // Blank slots keep their places among what was cut.
    Slots cut;
    // If A, blank, B were cut and B has left the job, A in its present state and the blank remain.
    for (const CLayoutPic& slot : std::as_const(m_cut)) {
        if (slot.isBlank()) cut << slot;
        // A slot that is neither blank nor a photo by itself comes in below, with the photo that
        // shares its number.
        if (!slot.isPhoto()) continue;
        for (const CLayoutPic& now : std::as_const(stillCut))
            if (now.PicInfoID == slot.PicInfoID) cut << now;
    }

    CLayouts2 pages = m_pages;
    fill(pages, stay);
    if (cut != m_cut) {
        m_cut = cut;
        emit cutChanged();
    }
    // Pages that come out equal leave nothing new to save and keep the selection.
    if (pages != m_pages) {
        // Captions that follow their photos are made anew by whoever loads the album.
        if (!StoredAlbum::areSame(pages.allSlots(), m_pages.allSlots())) changedByJob();
        showKeepingSelection(std::move(pages));
    } else {
        emit pagesChanged(); // the layouts may be others
    }
}

// Done at once and not through follow(): pages, cut and store must all have the new numbers before
// they are next compared by them.
void OpenAlbum::followNumbers(const QHash<int, int>& numbers) {
    if (!isOpen()) return;
    emit changing();
    basErrTrap::reported([&] {
        Slots all = m_pages.allSlots();
        AlbumEdits::followNumbers(all, numbers);
        CLayouts2 pages = m_pages;
        fill(pages, all);
        changedByJob();
        // m_pages still has the old numbers, so they are needed to find the selection: if 12
        // became 15, the key of the old slot is made with 15 and matches the new one.
        showKeepingSelection(std::move(pages), numbers);
    });
    AlbumEdits::followNumbers(m_cut, numbers);
    m_stored.followNumbers(numbers);
    emit cutChanged();
}
