// The album that is open in the editor: its pages, the slots that are selected and those that were cut out.
// It changes them as the user says, and follows the job, so that what stands here is what prints. Everything
// stays in memory until it is saved. What another program has stored is replaced only when the user wants it.
// It has no window; what fails it tells the user.
#pragma once

#include "AlbumEdits.h"
#include "AlbumPage.h"
#include "Deferred.h"
#include "PageLayouts.h"
#include "StoredAlbum.h"
#include "mdlAlbumMain.h"

#include <QObject>
#include <QSet>

#include <functional>

class JobSession;

class OpenAlbum : public QObject {
    Q_OBJECT

public:
    explicit OpenAlbum(JobSession& session, QObject* parent = nullptr);

    // Loads it in place of the one that is open, which is saved before. False when either fails.
    bool open(int album);
    // False when it can't be written: the album stays as it is. One that can't be edited, because the job can
    // only be read, is left alone, and so is what another program has stored while nothing was changed here.
    bool save();
    bool close();

    bool isOpen() const { return info().AlbumID != 0; }
    bool canEdit() const;
    const AlbumInfo& info() const { return m_stored.info(); }
    bool isHandPicked() const { return info().FolderID == 0; }
    const CLayouts2& pages() const { return m_pages; }
    const CLayoutPic* slot(int number) const; // nothing for a number that no slot has
    int pageOf(int number) const;             // from 1; 0 for such a number

    // What the pages are drawn with.
    const PageLayouts& layouts() const { return m_layouts; }
    const PageStyle& style() const { return m_style; }

    // Slots by their numbers, in ascending order.
    const QList<int>& selection() const { return m_selection; }
    void select(const QList<int>& numbers);
    QList<int> selectedPhotos() const; // not those of which only a drawing is selected
    const QList<CLayoutPic>& cutSlots() const { return m_cut; }

    // --- what the user does. Each is done wholly or not at all; most clear the selection. ---------------

    bool cut();
    bool paste(AlbumEdits::Side side); // beside the first selected slot
    // What was cut from a folder's album goes to the album's end: it lies in the folder all the same.
    void giveUpCut();
    bool moveTo(int target);
    // Photos of the job, before a slot and looking like it. Only for albums that are picked by hand.
    AddedPhotos addPhotos(const QList<int>& photos, int before);

    enum class Removal { FromAlbum, FromPrinting, ToDustbin };
    bool remove(Removal removal);

    void insertBlanks();
    void removeBlanks();
    void insertBlankPage(int page); // pages count from 1
    void removeBlankPage(int page);
    void setPageHead(bool on); // of the first selected slot
    void setLayout(int page, const LayoutChoice& layout, bool alsoBehind);
    void turn(int quarterTurns); // the selected photos, in every album and list

    // Looks of the selected slots, or of all.
    void changeStyles(const std::function<void(SlotStyles&)>& change, bool all);
    // A caption of the user's own, or one that follows the photo. It is stored at once, with its photo,
    // wherever others have put that in the meantime.
    void setCaption(int number, bool isOwn, const QString& rtf = {});
    void setCaptions(const QString& plainText); // of the selected slots, in the usual font

    enum class Reset { Order = 1, OrderOnly, LayoutsOnly }; // as the user is offered them
    void reset(Reset reset, bool dropsBlanks);

    // Brings the album in line with the job now; else it happens on the next turn of the event loop.
    void follow();
    // All captions, as after a change of their items or fonts.
    void readAgain();
    // Albums were deleted: this one may be gone.
    void checkIsThere();
    // The user's layouts, and how pages are drawn.
    void readLayouts();

signals:
    void pagesChanged();
    void selectionChanged();
    void cutChanged();
    // Before the job changes the album, or it is saved: an open caption ends now.
    void changing();
    // It was deleted, or its job was closed.
    void gone();

private:
    using Slots = AlbumEdits::Slots;
    using Edit = std::function<void(CLayouts2& pages, Slots& all)>;

    using Outcome = StoredAlbum::Outcome;
    enum class Unsaved { Nothing, OfJob, OfUser }; // what the pages show and the stored album doesn't

    void listen();
    void takeBack();
    bool edit(const Edit& change, const std::optional<LayoutChoice>& added = {});
    void fill(CLayouts2& pages, const Slots& all, const std::optional<LayoutChoice>& added = {}) const;
    CLayouts2 load(int album);
    void tellOfLate(const QSet<int>& known, const Slots& now) const;
    void loadAgain();
    void readStyle();
    void askAboutLayouts(int album);
    void show(CLayouts2 pages);
    void showKeepingSelection(CLayouts2 pages, const QHash<int, int>& numbers = {});
    void changedByJob();
    void bringUpToDate(const std::optional<QSet<int>>& photos);
    void followNumbers(const QHash<int, int>& numbers);
    void saveByItself();
    std::optional<Outcome> write();
    bool wantsToReplace() const;
    void leave();
    void announce(const std::function<void()>& tell);

    JobSession& m_session;
    StoredAlbum m_stored;
    CLayouts2 m_pages;
    QList<int> m_selection;
    Slots m_cut;
    PageLayouts m_layouts;
    PageStyle m_style;
    Unsaved m_unsaved = Unsaved::Nothing;
    bool m_hasFailed = false; // to be saved, just now: the user knows
    // A program that breaks down takes no more than the last seconds with it.
    Deferred m_saveSoon{[this] { saveByItself(); }, 10'000};

    QSet<int> m_changedPhotos; // which the job has announced
    bool m_hasChanged = false; // more than that
    bool m_isTelling = false;  // what comes now is known here
    Deferred m_follow{[this] { follow(); }};
};
