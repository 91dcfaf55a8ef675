/*
 * Shows the open album's pages in a graphics scene measured in twips, and turns mouse, keys, wheel
 * and drags into page turns, selections and signals. Two PageItems, one for each place of a
 * spread, keep a drawn picture of their page and paint the marks over it. showPage fills them,
 * layOut places them, and fit or setZoom scales the view. Photos come from m_pictures, whose
 * threads report each arrival through m_refresh, upon which pages with gaps are drawn again. Each
 * drawing asks for m_prepare, which reports the page's problems and, once the pages in view are
 * complete, reads the pictures of the sheets beside them.
 */
#include "AlbumCanvas.h"

#include "Dragging.h"
#include "Icons.h"
#include "JobSession.h"
#include "OpenAlbum.h"
#include "PagePainter.h"
#include "Paths.h"
#include "PhotoDrag.h"
#include "Twips.h"
#include "mdlAlbumMain.h"
#include "mdlMain.h"

#include <QContextMenuEvent>
#include <QGraphicsItem>
#include <QGraphicsScene>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QToolButton>
#include <QWheelEvent>

#include <algorithm>
#include <cmath>

static constexpr double zoomStep = 1.2;
// Nine steps down from 1, about 0.19; the upper end is six steps up, about 2.99.
static const double leastZoom = std::pow(zoomStep, -9);
static const double mostZoom = std::pow(zoomStep, 6);
static constexpr double gap = 360; // between facing pages
static constexpr int markSize = 16;
// A drag of slots carries only a tag in this format; which slots are meant is read from the
// album's selection at the drop.
static const QString slotFormat = QStringLiteral("application/x-lumidex-slots");

// --- a page ----------------------------------------------------------------------------------------------

// Its units are twips. The page is drawn once, as a picture of the view's dots, until it changes.
class PageItem : public QGraphicsItem {
public:
    explicit PageItem(AlbumCanvas& canvas) : m_canvas(canvas) {}

    // 0: none. Nothing is drawn again when the page looks as it did.
    void show(int page) {
        // A hidden item keeps its old number, so whoever looks for a page by number has to ask for
        // visibility too, as itemOf does.
        setVisible(page > 0);
        if (page == 0) {
            m_picture = {}; // files may be others when the page comes back
            return;
        }
        const CLayout2& content = m_canvas.m_album.pages().at(page - 1);
        const CDesignSheet sheet =
            AlbumPage::sheetOf(content, page, m_canvas.m_album.layouts(), m_canvas.m_album.style());
        const PageStyle& style = m_canvas.m_album.style();
        // The new state is compared with the old before it is taken over below. A page that looks
        // the same keeps its picture, so showPage may be called freely.
        if (page != number || content != m_content || sheet != m_sheet || style != m_style) m_picture = {};
        // The scene must hear of this before m_sheet changes, since boundingRect is computed from
        // it.
        prepareGeometryChange();
        number = page;
        m_content = content;
        m_sheet = sheet;
        m_style = style;
        boxes = AlbumPage::boxesOf(content, sheet);
        // The album numbers its slots throughout, so the slot at index i of this page has the
        // number firstSlot + i.
        firstSlot = m_canvas.m_album.pages().numberOf({page - 1, 0}).value_or(0);
        update();
    }
    void drop() {
        m_picture = {};
        update();
    }
    // Pages that were drawn without a gap are left alone, however many pictures arrive.
    void pictureCame() {
        if (!m_isComplete) drop();
    }
    // drop leaves m_isComplete as it was, so the picture has to be asked for as well.
    bool isComplete() const { return !m_picture.isNull() && m_isComplete; }
    bool showsPhoto(int photo) const {
        return std::ranges::any_of(m_content.LayoutPics,
                                   [=](const CLayoutPic& slot) { return slot.PicInfoID == photo; });
    }

    QRectF boundingRect() const override { return QRectF(0, 0, m_sheet.Size.cx, m_sheet.Size.cy); }

    void paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*) override {
        const QTransform toView = painter->worldTransform();
        const QPoint corner = toView.map(QPointF()).toPoint();
        // Device dots to the twip. At zoom 1, 96 dpi and a pixel ratio of 2 this is 96 / 1440 * 2
        // = 0.133, and a page 12000 twips wide gets a picture of 1600 dots.
        const double dots = toView.m11() * m_canvas.devicePixelRatioF();
        if (m_picture.isNull() || m_dots != dots) draw(dots);
        painter->save();
        // The picture is already in the view's dots. Drawn without the transform and at a rounded
        // corner, it isn't scaled a second time and stays sharp.
        painter->setWorldTransform({});
        painter->drawPixmap(corner, m_picture);
        // The marks are painted each time and are not part of the picture; a new selection or drop
        // mark therefore costs a repaint, not a new drawing of the page.
        for (int i = 0; i < boxes.size(); ++i)
            drawMarks(*painter, i,
                      [&](const QRectF& box) { return toView.mapRect(box).toRect().adjusted(0, 0, 1, 1); });
        painter->restore();
    }

    int number = 0;
    int firstSlot = 0; // 0: the page has none
    QList<AlbumPage::SlotBoxes> boxes;
    QStringList problems;

private:
    void draw(double dots) {
        m_dots = dots;
        const double ratio = m_canvas.devicePixelRatioF();
        // At least one dot each way: a null pixmap can't be painted on, and isComplete would take
        // it for a page not yet drawn.
        m_picture = QPixmap((boundingRect().size() * dots).toSize().expandedTo({1, 1}));
        m_picture.setDevicePixelRatio(ratio);
        m_picture.fill(Qt::white);
        QPainter painter(&m_picture);
        // Takes the pixel ratio and the dpi out of dots again, which gives back the canvas's zoom:
        // 0.133 / 2 * 1440 / 96 = 1.
        const double zoom = dots / ratio * Twips::PerInch / m_picture.logicalDpiX();
        PagePainter page(painter, zoom, m_canvas.m_pictures.get());
        // The store counts what it couldn't deliver. If the count is the same after the drawing,
        // this page has all its pictures.
        const int missing = m_canvas.m_pictures->missing();
        AlbumPage::draw(page, m_content, number, m_sheet, m_canvas.m_album.style());
        m_isComplete = missing == m_canvas.m_pictures->missing();
        // The problems of a page with gaps are held back until it has been drawn whole.
        problems = m_isComplete ? page.problems() : QStringList();
        // Asked for after each drawing, so that the problems are reported and the neighbours read
        // once the last gap is closed.
        m_canvas.m_prepare.request();
    }

    template <typename ToView>
    void drawMarks(QPainter& painter, int place, const ToView& toView) const {
        // place is the index on this page, slot the number in the album, which the selection and
        // the drop mark use.
        const int slot = firstSlot + place;
        const CLayoutPic& content = m_content.LayoutPics[place];
        const auto frame = [&](const QRectF& box, QRgb color, int width) {
            if (box.isEmpty()) return;
            // QColor takes a QRgb without its alpha, so these six-digit values are opaque.
            painter.setPen(QPen(QColor(color), width));
            painter.drawRect(toView(box));
        };
        if (!content.isDrawing() && m_canvas.m_album.selection().contains(slot)) {
            frame(boxes[place].photo, 0x3333ff, 2);
            frame(boxes[place].caption, 0x33cc33, 2);
            frame(boxes[place].figure, 0xcc33cc, 2);
        }
        if (slot == m_canvas.m_dropMark) frame(boxes[place].photo, 0xff66cc, 3);
        if (content.CommentMode == 0 && !boxes[place].caption.isEmpty()) {
            static const QIcon mark = Icons::get("edit");
            mark.paint(&painter, markRect(toView(boxes[place].caption)));
        }
    }

public:
    // The square stands on the caption's upper left corner and is reckoned in the view's dots, so
    // it is equally large at each zoom. A caption at (100, 200) has its mark from (100, 184) to
    // (115, 199). hitAt uses the same function, which keeps the click where the mark is seen.
    static QRect markRect(const QRect& caption) {
        return {caption.left(), caption.top() - markSize, markSize, markSize};
    }

private:
    AlbumCanvas& m_canvas;
    CLayout2 m_content;
    CDesignSheet m_sheet;
    PageStyle m_style;
    QPixmap m_picture;
    double m_dots = 0; // of the picture, to the twip
    bool m_isComplete = true;
};

// --- the canvas ------------------------------------------------------------------------------------------

AlbumCanvas::AlbumCanvas(OpenAlbum& album, JobSession& session, QWidget* parent)
    : QGraphicsView(parent),
      m_album(album),
      m_session(session),
      m_dragging(new Dragging(this)),
      m_refresh(
          [this] {
              for (PageItem* item : m_items)
                  item->pictureCame();
          },
          30) {
    setObjectName("vpAlbum");
    setFrameShape(QFrame::NoFrame);
    setScene(new QGraphicsScene(this));
    scene()->setItemIndexMethod(QGraphicsScene::NoIndex);
    setBackgroundBrush(palette().mid());
    setAcceptDrops(true);
    setFocusPolicy(Qt::StrongFocus);
    viewport()->setAcceptDrops(true);
    for (PageItem*& item : m_items) {
        item = new PageItem(*this);
        item->hide();
        scene()->addItem(item);
    }
    for (int i : {0, 1}) {
        auto* arrow = new QToolButton(this);
        arrow->setObjectName(i == 0 ? "imgPageChange0" : "imgPageChange1");
        arrow->setIcon(Icons::get(i == 0 ? "left" : "right"));
        arrow->setToolTip(i == 0 ? "前のページへ" : "次のページへ");
        // Otherwise a click on an arrow would take the keys away from the canvas.
        arrow->setFocusPolicy(Qt::NoFocus);
        // A held button sends clicked again and again, which turns on page after page; eventFilter
        // relies on this for drags.
        arrow->setAutoRepeat(true);
        arrow->setAutoRepeatDelay(600);
        arrow->setAutoRepeatInterval(600);
        arrow->setAcceptDrops(true);
        arrow->installEventFilter(this);
        arrow->hide();
        connect(arrow, &QToolButton::clicked, this, [=, this] { turn(i == 0 ? -1 : 1); });
        m_arrows[i] = arrow;
    }
    // Creates m_pictures, which is null until now; the items need it as soon as they are painted.
    dropPictures();
    listenToDragging();

    connect(&album, &OpenAlbum::pagesChanged, this, [this] {
        if (!m_album.isOpen()) dropPictures(); // files may be others when it is opened again
        showPage(m_page);
    });
    // Only the marks depend on the selection, so a repaint is enough and the page pictures stay.
    connect(&album, &OpenAlbum::selectionChanged, viewport(), qOverload<>(&QWidget::update));
    // The photo is forgotten before its files are written, and once more when photoChanged
    // follows. A photoChanged that wasn't announced this way leaves the pictures as they are.
    connect(&session, &JobSession::photoFilesChanging, this, [this](int photo) {
        m_filesChanging << photo;
        forgetPhoto(photo);
    });
    connect(&session, &JobSession::photoChanged, this, [this](int photo) {
        if (m_filesChanging.remove(photo)) forgetPhoto(photo); // it may have been read in between
    });
    // Other programs may have changed files while this one was in the background. The pages are
    // drawn again only if the store did forget something.
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state != Qt::ApplicationActive || !m_pictures->forgetChanged()) return;
        for (PageItem* item : m_items)
            item->drop();
    });
    connect(&session, &JobSession::closing, this, &AlbumCanvas::dropPictures);
    connect(&session, &JobSession::returned, this, &AlbumCanvas::readAgain); // what came in between
    connect(&session, &JobSession::photoNumbersChanged, this, &AlbumCanvas::readAgain);
}

AlbumCanvas::~AlbumCanvas() {
    m_pictures.reset(); // before what its threads call
}

// Made anew at each call from the present number of pages, so it can't lag behind the album.
SheetPlan AlbumCanvas::plan() const {
    return SheetPlan(int(m_album.pages().size()), m_spread);
}

PageItem* AlbumCanvas::itemOf(int page) const {
    for (PageItem* item : m_items)
        if (item->isVisible() && item->number == page) return item;
    return nullptr;
}

// --- which pages -----------------------------------------------------------------------------------------

void AlbumCanvas::showPage(int page) {
    // An album without pages gives page 1: the inner max keeps the upper bound from falling below
    // the lower, for which std::clamp is undefined.
    m_page = std::clamp(page, 1, std::max(1, int(m_album.pages().size())));
    // With the album closed both places get 0, which hides them.
    const SheetPlan::Pair pages = m_album.isOpen() ? shownPages() : SheetPlan::Pair{0, 0};
    m_items[0]->show(pages.first);
    m_items[1]->show(pages.second);
    layOut();
    emit pageChanged();
}

void AlbumCanvas::turn(int step) {
    // It steps by sheets, not pages: with facing pages one step passes both. Beyond the first or
    // last sheet nothing happens.
    const int sheet = plan().sheetOf(m_page) + step;
    if (sheet < 1 || sheet > plan().sheetCount()) return;
    const SheetPlan::Pair pages = plan().pagesOn(sheet);
    // A sheet's first place may be blank, as its page number 0 tells; then the second page becomes
    // the current one.
    showPage(pages.first ? pages.first : pages.second);
    // Forward starts at the top of the new sheet, backward at its bottom, so that scrolling goes
    // on where it left off.
    verticalScrollBar()->setValue(step > 0 ? verticalScrollBar()->minimum() : verticalScrollBar()->maximum());
}

QRectF AlbumCanvas::placeOf(int slot) const {
    const PageItem* item = itemOf(m_album.pageOf(slot));
    // value gives empty boxes for an index outside the page, so an unknown slot yields an empty
    // place and no failed access.
    return item ? item->mapRectToScene(item->boxes.value(slot - item->firstSlot).photo) : QRectF();
}

void AlbumCanvas::showSlot(int slot) {
    const int page = m_album.pageOf(slot);
    // In a pair the page may be in view without being the current one. Then only m_page moves, and
    // nothing is laid out again.
    if (!itemOf(page) || m_spread == Spread::None)
        showPage(page);
    else if (page != m_page) {
        m_page = page;
        emit pageChanged();
    }
    ensureVisible(placeOf(slot), 10, 10);
}

void AlbumCanvas::moveTo(int slot) {
    if (!m_album.slot(slot)) return;
    showSlot(slot);
    m_album.select({slot});
}

void AlbumCanvas::ensureSelectionVisible() {
    const auto isSeen = [this](int slot) {
        const QRectF place = placeOf(slot);
        const QRect photo = mapFromScene(place).boundingRect();
        // A photo counts as seen when at least half its height is in view: of 200 dots 120 are
        // enough (240 >= 200), 90 are not (180). One that is wholly off to the side leaves an
        // empty intersection of height 0 and isn't seen.
        return !place.isEmpty() && 2 * (photo & viewport()->rect()).height() >= photo.height();
    };
    const QList<int>& selection = m_album.selection();
    if (!selection.isEmpty() && std::ranges::none_of(selection, isSeen)) showSlot(selection.first());
}

void AlbumCanvas::moveBy(int step) {
    const int count = m_album.pages().slotCount();
    if (count == 0) return;
    // slotCount with an index is taken as the slots from that page to the end. With 10 slots, 4 of
    // them from here on, the first is 10 - 4 + 1 = 7.
    const int first = count - m_album.pages().slotCount(m_page - 1) + 1; // of a blank page: the next one
    // The step counts only from a single selected slot. With none or several selected, either
    // direction goes to the first slot of the current page.
    const int slot = m_album.selection().size() == 1 ? m_album.selection().first() + step : first;
    // Blank pages at the end would give count + 1 as the first slot; the clamp leads back to the
    // last one.
    moveTo(std::clamp(slot, 1, count));
}

void AlbumCanvas::setSpread(Spread spread) {
    m_spread = spread;
    if (m_isFitted) fit();
    showPage(m_page);
}

// --- how large -------------------------------------------------------------------------------------------

void AlbumCanvas::layOut() {
    // An empty place is as large as its neighbour.
    const auto sizeOf = [this](int place) {
        return m_items[m_items[place]->isVisible() ? place : 1 - place]->boundingRect().size();
    };
    const bool isPair = m_spread != Spread::None;
    const QSizeF first = sizeOf(0), second = isPair ? sizeOf(1) : QSizeF();
    m_items[1]->setPos(first.width() + gap, 0);
    const double width = first.width() + (isPair ? gap + second.width() : 0);
    // The sides are at least 1, since a null rectangle would make QGraphicsView fall back on the
    // scene's own bounds.
    setSceneRect(0, 0, std::max(1.0, width), std::max({1.0, first.height(), second.height()}));
    if (m_isFitted) fit();
    // Needed even when the zoom stays: it sets the transform and puts the arrows at the corners of
    // the new scene rectangle.
    setZoom(m_zoom);
}

void AlbumCanvas::fit() {
    m_isFitted = true;
    const QSizeF pages = sceneRect().size() - QSizeF(m_spread == Spread::None ? 0 : gap, 0);
    // The room in twips at zoom 1. The maximum viewport size leaves scroll bars out of account, so
    // their coming and going can't change the result.
    const QSizeF room = QSizeF(maximumViewportSize()) * Twips::PerInch / logicalDpiX();
    const auto limit = [](double room, double size) {
        return std::clamp(room / std::max(1.0, size), leastZoom, mostZoom);
    };
    const double most = std::min(limit(room.width(), pages.width()), limit(room.height(), pages.height()));
    // Goes down the same steps as zoomBy until the pages are smaller than the room. If 0.75 is the
    // most, it passes 1 and 0.833 and ends at 0.694. Large windows don't enlarge the pages beyond
    // 1.
    double zoom = 1;
    while (zoom >= most && zoom > leastZoom)
        zoom /= zoomStep;
    setZoom(zoom);
}

// Leaves m_isFitted alone, because fit comes through here as well; zoomBy is what ends the
// fitting. zoomChanged goes out last, when transform and arrows already match the new zoom.
void AlbumCanvas::setZoom(double zoom) {
    const bool isOther = zoom != m_zoom;
    m_zoom = zoom;
    const double scale = zoom * logicalDpiX() / Twips::PerInch;
    if (transform().m11() != scale) setTransform(QTransform::fromScale(scale, scale));
    placeArrows();
    if (isOther) emit zoomChanged();
}

void AlbumCanvas::zoomBy(int steps) {
    const double zoom = std::clamp(m_zoom * std::pow(zoomStep, steps), leastZoom, mostZoom);
    // At either limit the clamp returns the same zoom but for rounding; such a step doesn't end
    // the fitting.
    if (std::abs(zoom - m_zoom) <= 0.001) return;
    m_isFitted = false;
    setZoom(zoom);
}

void AlbumCanvas::resizeEvent(QResizeEvent* event) {
    QGraphicsView::resizeEvent(event);
    if (m_isFitted) fit();
    placeArrows();
}

void AlbumCanvas::scrollContentsBy(int dx, int dy) {
    QGraphicsView::scrollContentsBy(dx, dy);
    // The arrows are children of the view, not of the viewport, and don't move with its contents.
    placeArrows();
}

// In the upper corners of the pages, as far as these are in view.
void AlbumCanvas::placeArrows() {
    const SheetPlan sheets = plan();
    const int sheet = sheets.sheetOf(m_page);
    const bool isOpen = m_album.isOpen();
    // At the first or last sheet an arrow disappears, perhaps under a resting drag; eventFilter
    // then releases it.
    m_arrows[0]->setVisible(isOpen && sheet > 1);
    m_arrows[1]->setVisible(isOpen && sheet < sheets.sheetCount());
    // Cut to the viewport, so the arrows stay reachable when the corners of the pages are scrolled
    // out.
    const QRect pages = mapFromScene(sceneRect()).boundingRect() & viewport()->rect();
    const QPoint origin = viewport()->pos();
    m_arrows[0]->move(origin + pages.topLeft());
    m_arrows[1]->move(origin + pages.topRight() - QPoint(m_arrows[1]->sizeHint().width(), 0));
    for (QToolButton* arrow : m_arrows) {
        arrow->resize(arrow->sizeHint());
        arrow->raise();
    }
}

bool AlbumCanvas::isComplete() const {
    return std::ranges::all_of(m_items,
                               [](const PageItem* item) { return !item->isVisible() || item->isComplete(); });
}

std::optional<AlbumCanvas::CaptionPlace> AlbumCanvas::captionPlace(int slot) const {
    const PageItem* item = itemOf(m_album.pageOf(slot));
    if (!item) return {};
    const QRectF box = item->boxes.value(slot - item->firstSlot).caption;
    if (box.isEmpty()) return {};
    // A caption box that isn't empty belongs to a slot on this page, so the slot can be
    // dereferenced here.
    return CaptionPlace{item->mapRectToScene(box),
                        item->mapRectToScene(AlbumPage::roomForLetters(box, *m_album.slot(slot)))};
}

// --- photos ----------------------------------------------------------------------------------------------

void AlbumCanvas::dropPictures() {
    // Only the store is replaced; the items keep the page pictures they have drawn.
    m_pictures = std::make_unique<PagePictures>(128 << 20);
    m_pictures->dontWait([this] {
        // The call comes from the store's threads, while widgets may be touched only in the GUI
        // thread; the queued call carries it over there.
        QMetaObject::invokeMethod(
            this, [this] { m_refresh.request(); }, Qt::QueuedConnection);
    });
}

// An incomplete page was waiting for the old store, which won't call any more; without the request
// it would keep its gaps. Pages already complete stay as they are drawn.
void AlbumCanvas::readAgain() {
    dropPictures();
    m_refresh.request(); // pages that still wait for theirs
}

// The pages beside those in view: the user turns to them next.
void AlbumCanvas::preparePages() {
    reportProblems();
    // Those in view come first: each that comes asks again.
    if (!m_album.isOpen() || !m_session.isOpen() || !isComplete()) return;
    const SheetPlan sheets = plan();
    // The same product as in PageItem::paint, so the pictures are prepared in the size in which
    // the page will want them.
    const double dots = transform().m11() * devicePixelRatioF();
    // The next sheet comes before the previous one.
    for (const int step : {1, -1}) {
        const int sheet = sheets.sheetOf(m_page) + step;
        if (sheet < 1 || sheet > sheets.sheetCount()) continue;
        const SheetPlan::Pair pages = sheets.pagesOn(sheet);
        for (const int page : {pages.first, pages.second})
            if (page > 0)
                m_pictures->prepare(dots, [&](PagePainter& painter) { drawPictures(painter, page); });
    }
}

// Draws the page just as PageItem::draw does, so that the painter asks for the same pictures. A
// change to one has to be made in the other.
void AlbumCanvas::drawPictures(PagePainter& painter, int page) {
    const CLayout2& content = m_album.pages().at(page - 1);
    AlbumPage::draw(painter, content, page,
                    AlbumPage::sheetOf(content, page, m_album.layouts(), m_album.style()), m_album.style());
}

void AlbumCanvas::reportProblems() {
    QStringList problems;
    for (const PageItem* item : m_items)
        if (item->isVisible()) problems << item->problems;
    // Sent with an empty list too, so that a listener can take back problems it showed before.
    emit drawn(problems);
}

void AlbumCanvas::forgetPhoto(int photo) {
    if (!m_album.isOpen()) return; // nothing is kept
    bool isInAlbum = false;
    // Goes through the whole album, not just the pages in view: the store may hold pictures of
    // neighbours or of pages seen earlier.
    for (const CLayout2& page : m_album.pages())
        for (const CLayoutPic& slot : page.LayoutPics) {
            if (slot.PicInfoID != photo) continue;
            isInAlbum = true;
            for (const QString& file : {slot.PhotoFile, slot.FigureFile})
                if (!file.isEmpty())
                    m_pictures->forget(Paths::resolve(mdlAlbumMain::GetFigurePrintFile(file)));
        }
    if (!isInAlbum) readAgain(); // it may have been, and its file's name is soon another's
    for (PageItem* item : m_items)
        if (item->showsPhoto(photo)) item->drop();
}

// --- mouse and keys --------------------------------------------------------------------------------------

AlbumCanvas::Hit AlbumCanvas::hitAt(const QPoint& position) const {
    // Tries the parts of a slot in a fixed order, and the first that fits wins. The mark stands
    // above its caption, where the photo may be, so it is tested before the boxes. It is compared
    // in the view's dots, the boxes in twips.
    for (const PageItem* item : m_items) {
        const QPointF place = item->mapFromScene(mapToScene(position));
        if (!item->isVisible() || !item->boundingRect().contains(place)) continue;
        for (int i = 0; i < item->boxes.size(); ++i) {
            const AlbumPage::SlotBoxes& boxes = item->boxes[i];
            const int slot = item->firstSlot + i;
            const QRect caption = mapFromScene(item->mapRectToScene(boxes.caption)).boundingRect();
            if (!boxes.caption.isEmpty() && m_album.slot(slot)->CommentMode == 0 &&
                PageItem::markRect(caption).contains(position))
                return {item->number, slot, Part::OwnCaptionMark};
            if (boxes.figure.contains(place)) return {item->number, slot, Part::Figure};
            if (boxes.caption.contains(place)) return {item->number, slot, Part::Caption};
            if (boxes.photo.contains(place)) return {item->number, slot, Part::Photo};
        }
        // On the page but beside its slots: slot stays 0, which callers tell apart from page 0,
        // beside the pages.
        return {item->number};
    }
    return {};
}

void AlbumCanvas::mousePressEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    // Presses in the caption being edited belong to its item; the selection and the current page
    // stay untouched.
    if (m_edited && itemAt(position) == m_edited) return QGraphicsView::mousePressEvent(event);
    emit pressed();
    m_canDrag = false;
    const Hit hit = hitAt(position);
    if (hit.page == 0) return;
    if (hit.page != m_page) {
        m_page = hit.page;
        emit pageChanged();
    }
    if (hit.slot == 0) {
        m_album.select({});
    } else {
        const bool wasSelected = m_album.selection().contains(hit.slot);
        const bool adds = event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier | Qt::AltModifier);
        // A press on a photo already selected leaves the selection whole, so that all of it can be
        // dragged. A press on another photo, or on another part of the slot, selects anew, or adds
        // to the selection with Shift, Ctrl or Alt.
        if (!wasSelected || hit.part != Part::Photo)
            m_album.select((adds ? m_album.selection() : QList<int>()) + QList{hit.slot});
        // Dragging takes a photo that was selected before this press; the press that selects it
        // doesn't begin a drag.
        m_canDrag = wasSelected && hit.part == Part::Photo && event->button() == Qt::LeftButton &&
                    !m_album.slot(hit.slot)->isDrawing() && m_album.canEdit();
        m_dragging->press(position);
    }
    emit slotPressed();
    if (hit.part == Part::OwnCaptionMark && event->button() == Qt::LeftButton) emit captionWanted(hit.slot);
}

void AlbumCanvas::mouseMoveEvent(QMouseEvent* event) {
    if (!m_canDrag) return QGraphicsView::mouseMoveEvent(event);
    if (!m_dragging->hasBegun(event->position().toPoint())) return;
    // Cleared before the drag starts, so that later moves of the same press can't start a second
    // one.
    m_canDrag = false;
    auto data = std::make_unique<QMimeData>();
    data->setData(slotFormat, mdlMain::GetPictureListTag().toLatin1());
    Dragging::start(this, std::move(data), Qt::MoveAction);
}

void AlbumCanvas::mouseReleaseEvent(QMouseEvent* event) {
    m_canDrag = false;
    QGraphicsView::mouseReleaseEvent(event);
}

void AlbumCanvas::mouseDoubleClickEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    if (m_edited && itemAt(position) == m_edited) return QGraphicsView::mouseDoubleClickEvent(event);
    const Hit hit = hitAt(position);
    if (event->button() != Qt::LeftButton || hit.page == 0) return;
    if (hit.slot == 0)
        emit layoutWanted();
    else if (hit.part == Part::Caption)
        emit captionWanted(hit.slot);
    else if (hit.part != Part::OwnCaptionMark)
        emit photoInfoWanted();
}

void AlbumCanvas::contextMenuEvent(QContextMenuEvent* event) {
    if (m_edited && itemAt(event->pos()) == m_edited) return QGraphicsView::contextMenuEvent(event);
    if (hitAt(event->pos()).page > 0) emit menuWanted(event->globalPos());
}

void AlbumCanvas::keyPressEvent(QKeyEvent* event) {
    if (m_edited) return QGraphicsView::keyPressEvent(event);
    const int key = event->key();
    // Arrow keys on the number pad carry KeypadModifier and count as plain keys. With other
    // modifiers the key goes on to the parent.
    if (event->modifiers() & ~Qt::KeypadModifier) return event->ignore();
    if (key == Qt::Key_PageUp || key == Qt::Key_PageDown) return turn(key == Qt::Key_PageUp ? -1 : 1);
    if (key == Qt::Key_Left || key == Qt::Key_Up) return moveBy(-1);
    if (key == Qt::Key_Right || key == Qt::Key_Down) return moveBy(1);
    event->ignore();
}

// With Ctrl it zooms. Pages that are wholly in view have nothing to scroll: it turns them.
void AlbumCanvas::wheelEvent(QWheelEvent* event) {
    constexpr int notch = 120;
    const bool zooms = event->modifiers() & Qt::ControlModifier;
    if (!zooms && verticalScrollBar()->maximum() > verticalScrollBar()->minimum())
        return QGraphicsView::wheelEvent(event);
    event->accept();
    m_wheel += event->angleDelta().y();
    // Fine wheels and touchpads send parts of a notch, which add up: three times 40 make one step.
    // Turning back takes away from the sum.
    if (std::abs(m_wheel) < notch) return;
    // The sum starts again at 0, and one event gives one step at most, even if it brought 300. A
    // positive sum zooms in or turns to the previous sheet.
    const int step = std::exchange(m_wheel, 0) > 0 ? 1 : -1;
    zooms ? zoomBy(step) : turn(-step);
}

// --- dragging --------------------------------------------------------------------------------------------

static bool isSlotDrag(const QMimeData& data) {
    return data.data(slotFormat) == mdlMain::GetPictureListTag().toLatin1();
}

bool AlbumCanvas::isForAlbum(const QMimeData& data) {
    return isSlotDrag(data) || !PhotoDrag::photosOf(data).isEmpty();
}

int AlbumCanvas::dropTarget(const QPoint& position, const QMimeData& data, bool own) const {
    const Hit hit = hitAt(position);
    const CLayoutPic* slot = hit.part == Part::Photo && m_album.canEdit() ? m_album.slot(hit.slot) : nullptr;
    if (!slot || slot->isDrawing()) return 0;
    // Slots dragged from this canvas may go to any photo outside the selection. Anything else must
    // carry photos of the photo list, and the album must be hand-picked. A result of 0 means no
    // drop here.
    const bool isPossible = own && isSlotDrag(data)
                                ? !m_album.selection().contains(hit.slot)
                                : m_album.isHandPicked() && !PhotoDrag::photosOf(data).isEmpty();
    return isPossible ? hit.slot : 0;
}

void AlbumCanvas::markDrop(int slot) {
    if (slot == m_dropMark) return;
    m_dropMark = slot;
    viewport()->update();
}

void AlbumCanvas::listenToDragging() {
    connect(m_dragging, &Dragging::over, this, [this](Dragging::Drop& drop) {
        markDrop(dropTarget(drop.position, *drop.data, drop.own));
        if (m_dropMark) drop.action = Qt::MoveAction;
    });
    connect(m_dragging, &Dragging::left, this, [this] { markDrop(0); });
    connect(m_dragging, &Dragging::dropped, this, [this](const Dragging::Drop& drop) {
        // Read before markDrop(0), which overwrites it.
        const int target = m_dropMark;
        markDrop(0);
        if (drop.own)
            m_album.moveTo(target);
        else
            emit photosDropped(PhotoDrag::photosOf(*drop.data), target);
    });
}

// A drag that rests on an arrow turns the pages, as a press does: the button repeats it.
bool AlbumCanvas::eventFilter(QObject* watched, QEvent* event) {
    auto* arrow = watched == m_arrows[0] ? m_arrows[0] : watched == m_arrows[1] ? m_arrows[1] : nullptr;
    if (!arrow) return QGraphicsView::eventFilter(watched, event);
    switch (event->type()) {
    case QEvent::DragEnter: {
        auto* drag = static_cast<QDragEnterEvent*>(event);
        if (!isForAlbum(*drag->mimeData())) return false;
        drag->accept();
        // setDown starts the button's own repeat timer: after 600 ms, and every 600 ms from then
        // on, clicked turns a page.
        arrow->setDown(true);
        return true;
    }
    case QEvent::DragMove:
        event->ignore(); // nothing can be dropped here
        return true;
    case QEvent::DragLeave:
    case QEvent::Drop:
    // Releasing the button stops the timer when placeArrows hides it at the last sheet. The event
    // itself is passed on, as the widget has to handle its hiding.
    case QEvent::Hide:
        arrow->setDown(false);
        return event->type() != QEvent::Hide;
    default:
        return false;
    }
}
