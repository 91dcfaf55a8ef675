// The pages of the open album as they will print, one by one or in pairs. The mouse selects slots and drags
// them to other places; photos can be dropped in from the photo list. Captions are edited over it
// (CaptionEditor).
#pragma once

#include "AlbumPage.h"
#include "Deferred.h"
#include "PagePictures.h"
#include "SheetPlan.h"

#include <QGraphicsView>
#include <QSet>

#include <memory>
#include <optional>

class Dragging;
class JobSession;
class OpenAlbum;
class PageItem;
class QMimeData;
class QToolButton;

class AlbumCanvas : public QGraphicsView {
    Q_OBJECT

public:
    AlbumCanvas(OpenAlbum& album, JobSession& session, QWidget* parent = nullptr);
    ~AlbumCanvas() override;

    // The page that the user works on, from 1. All that it is seen with comes into view.
    int page() const { return m_page; }
    void showPage(int page);
    SheetPlan::Pair shownPages() const { return plan().pagesOn(plan().sheetOf(m_page)); }
    void turn(int step); // -1 or 1
    // Selects a slot, and turns to its page when it isn't in view.
    void moveTo(int slot);
    void moveBy(int step);
    void ensureSelectionVisible(); // when no selected slot is in view, the first one comes there

    Spread spread() const { return m_spread; }
    void setSpread(Spread spread);

    double zoom() const { return m_zoom; }
    void zoomBy(int steps);
    void fit(); // now, and whenever the room changes, until the user zooms

    // Where the letters of a slot's caption stand, in the scene; nothing while the slot isn't shown.
    struct CaptionPlace {
        QRectF box;
        QRectF letters;
    };
    std::optional<CaptionPlace> captionPlace(int slot) const;
    // Whether the pages have all their pictures.
    bool isComplete() const;
    // Keys belong to what is edited over the pages.
    void setEditing(QGraphicsItem* item) { m_edited = item; }

    // Whether a drag carries slots of this program, or photos of its photo list.
    static bool isForAlbum(const QMimeData& data);

signals:
    void pageChanged();
    void zoomChanged();
    void pressed();     // anywhere but in the caption that is edited
    void slotPressed(); // the selection is as the user wants it
    void captionWanted(int slot);
    void photoInfoWanted();
    void layoutWanted();
    void menuWanted(const QPoint& screenPosition);
    void photosDropped(const QList<int>& photos, int beforeSlot);
    // What can't be printed as it should on the pages that are shown.
    void drawn(const QStringList& problems);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    friend class PageItem;
    enum class Part { Nothing, Photo, Caption, Figure, OwnCaptionMark };
    struct Hit {
        int page = 0; // 0: beside the pages
        int slot = 0; // its number; 0: beside the slots
        Part part = Part::Nothing;
    };

    SheetPlan plan() const;
    PageItem* itemOf(int page) const;
    Hit hitAt(const QPoint& position) const;
    QRectF placeOf(int slot) const; // of its photo, in the scene; empty while its page isn't shown
    void showSlot(int slot);
    void setZoom(double zoom);
    void layOut();
    void placeArrows();
    void drawPictures(PagePainter& painter, int page);
    void preparePages();
    void reportProblems();
    void forgetPhoto(int photo);
    void dropPictures();
    void readAgain();
    void listenToDragging();
    int dropTarget(const QPoint& position, const QMimeData& data, bool own) const;
    void markDrop(int slot);

    OpenAlbum& m_album;
    JobSession& m_session;
    std::unique_ptr<PagePictures> m_pictures;
    PageItem* m_items[2]; // of the first and the second place
    int m_page = 1;
    Spread m_spread = Spread::SecondPlace;
    double m_zoom = 1;
    bool m_isFitted = true;
    QGraphicsItem* m_edited = nullptr;

    Dragging* m_dragging;
    bool m_canDrag = false;
    int m_wheel = 0;    // turned so far, towards the next page
    int m_dropMark = 0; // the slot on which a drag would end
    QToolButton* m_arrows[2] = {};

    QSet<int> m_filesChanging; // photos whose files are being written
    Deferred m_prepare{[this] { preparePages(); }, 50};
    Deferred m_refresh; // pictures have come
};
