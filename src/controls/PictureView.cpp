/*
 * Reads a picture, scales it to the shown size and paints it, with scrolling and zooming by the
 * mouse. load() takes what expect() read ahead, or else reads the file, and sets the size;
 * layOut() derives the fitted zoom and the scroll ranges from it and must run after a change of
 * size, zoom or fitting. Painting gets its pixels from scaled(), which keeps two stages: m_decoded
 * from the file, and m_scaled made from it for the last size asked for.
 */
#include "PictureView.h"

#include "Failure.h"
#include "Icons.h"
#include "basFileTime.h"
#include "basStandardCtrl.h"

#include <QFileInfo>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>

#include <algorithm>
#include <cmath>

PictureView::PictureView(QWidget* parent) : QAbstractScrollArea(parent) {
    setFocusPolicy(Qt::NoFocus); // save by a click
    viewport()->setBackgroundRole(QPalette::Dark);
    viewport()->setAutoFillBackground(true);
    viewport()->setAttribute(Qt::WA_OpaquePaintEvent, false);
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (m_file.isEmpty() || state != Qt::ApplicationActive || basFileTime::LastWrite(m_file) == m_written)
            return;
        load(m_file, m_turns);
        emit renewed();
    });
}

static QDateTime changeOf(const QString& file) {
    return QFileInfo(file).metadataChangeTime();
}

PictureView::Picture PictureView::read(const QString& file, int turns, QSize room) {
    // The time of change is taken before the file is read: if it is written meanwhile, the times
    // differ in takeExpected() and the result is dropped.
    Picture picture{file, turns, changeOf(file), Images::info(file), {}};
    picture.decoded = Images::load(file, room, turns);
    return picture;
}

// At most one picture is read ahead. A call while that is under way is dropped, not queued, and
// one for the file already expected does nothing, even with other turns.
void PictureView::expect(const QString& file, int quarterTurns) {
    if (m_expected.isRunning() || m_expectedFile == file || file.isEmpty()) return;
    m_expectedFile = file;
    // A picture that isn't fitted is decoded in full.
    const QSize room = m_fitted ? maximumViewportSize() * devicePixelRatioF() : QSize();
    m_expected.start([file, turns = quarterTurns & 3, room](QPromise<Picture>& pictures) {
        attempt([&] { pictures.addResult(read(file, turns, room)); });
    });
}

// A picture read ahead serves once: its name is cleared here, and a second load of the file reads
// it anew. Asking for another file leaves it for later.
PictureView::Picture PictureView::takeExpected(const QString& file, int turns) {
    if (file.isEmpty() || m_expectedFile != file) return {};
    m_expectedFile.clear();
    const Picture picture = m_expected.take().value_or(Picture());
    const bool isSame = picture.file == file && picture.turns == turns && picture.changed == changeOf(file);
    return isSame ? picture : Picture();
}

bool PictureView::load(const QString& file, int quarterTurns) {
    const Picture expected = takeExpected(file, quarterTurns & 3);
    const Images::Info info = !expected.file.isEmpty() ? expected.info
                              : file.isEmpty()         ? Images::Info()
                                                       : Images::info(file);
    const QSize size = info.size;
    m_file = file;
    m_written = basFileTime::LastWrite(file);
    m_turns = quarterTurns & 3;
    // An odd number of quarter turns swaps the sides: 4000 x 3000 turned by -1 has m_turns 3 and
    // becomes 3000 x 4000.
    m_size = m_turns & 1 ? size.transposed() : size;
    m_finest = m_size * (Images::isDrawing(info.kind) ? 5 : 1);
    m_decoded = expected.decoded;
    m_scaled = {};
    // This comes before the decoding below, as shownSize() depends on the zoom that fitting sets
    // here.
    layOut();
    // A damaged file shows only when it is decoded.
    if (!isEmpty() && scaled(shownSize() * devicePixelRatioF()).isNull()) clear();
    return !isEmpty();
}

void PictureView::clear() {
    m_size = {};
    m_decoded = m_scaled = {};
    layOut();
}

// m_decoded was loaded with its turns, so another turn reads the file again; load() brings the sum
// back to 0 to 3.
void PictureView::turn(int quarterTurns) {
    if (!isEmpty()) load(m_file, m_turns + quarterTurns);
}

// The picture in pixels of the device. A bigger one than before is decoded anew, in full: the user zooms.
const QImage& PictureView::scaled(QSize size) {
    size = size.boundedTo(m_finest);
    if (!m_scaled.isNull() && m_scaledFor == size) return m_scaled;
    m_scaledFor = size;
    // A picture that was fitted into a box may lack a rounded pixel.
    if (m_decoded.width() + 1 < size.width() || m_decoded.height() + 1 < size.height()) {
        // A photo of 4000 x 3000 is first decoded for, say, 800 x 600; zoomed to 1600 x 1200 it is
        // read in full, and further steps need no file. A drawing is asked for at the size needed
        // each time.
        const bool isFirst = m_decoded.isNull() || m_finest != m_size;
        m_decoded = Images::load(m_file, isFirst ? size : QSize(), m_turns);
    }
    // Grey in place of black and white, a large scan would fill the memory: only what is seen is scaled then.
    const bool isLargeScan = m_decoded.depth() == 1 && 2 * size.width() > m_decoded.width();
    m_scaled = isLargeScan ? m_decoded : Images::fitted(m_decoded, size);
    return m_scaled;
}

// --- zoom ------------------------------------------------------------------------------------------------

QSize PictureView::shownSize() const {
    // Logical pixels; callers multiply by devicePixelRatioF() for those of the device. The lower
    // bound keeps a thin picture visible: 1000 x 10 at zoom 0.01 gives 10 x 1, not 10 x 0.
    const QSizeF size = QSizeF(m_size) * m_zoom;
    return QSize(int(std::lround(size.width())), int(std::lround(size.height()))).expandedTo({1, 1});
}

double PictureView::wholeZoom() const {
    // The room is that without scroll bars, so the result doesn't change as they come and go. The
    // picture mustn't be empty, as its sides are divisors. 4000 x 2000 in 800 x 600 gives min(0.2,
    // 0.3) = 0.2.
    const QSize room = maximumViewportSize().expandedTo({1, 1});
    return std::min(double(room.width()) / m_size.width(), double(room.height()) / m_size.height());
}

double PictureView::allowed(double zoom) const {
    // With a smallest zoom of 0.5 and a whole zoom of 0.2, 0.2 can still be reached. std::clamp
    // needs its limits in order, so setZoomLimits() must get smallest <= largest.
    return std::clamp(zoom, isEmpty() ? m_smallest : std::min(m_smallest, wholeZoom()), m_largest);
}

void PictureView::layOut() {
    if (m_fitted && !isEmpty()) m_zoom = std::min(wholeZoom(), m_fitEnlarges ? m_largest : 1.0);
    const QSize size = isEmpty() ? QSize() : shownSize();
    const auto needsBar = m_fitted ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded;
    setHorizontalScrollBarPolicy(needsBar);
    setVerticalScrollBarPolicy(needsBar);
    const auto setRange = [](QScrollBar* bar, int whole, int view) {
        bar->setPageStep(view);
        bar->setSingleStep(20);
        bar->setRange(0, std::max(0, whole - view));
    };
    // A bar takes room from the other one's view.
    for (int pass = 0; pass < 2; ++pass) {
        setRange(horizontalScrollBar(), size.width(), viewport()->width());
        setRange(verticalScrollBar(), size.height(), viewport()->height());
    }
    viewport()->update();
}

// Where the picture begins in the view: one that has room stands in the middle.
QPoint PictureView::corner() const {
    const auto begin = [](int room, int size, const QScrollBar* bar) {
        return size < room ? (room - size) / 2 : -bar->value();
    };
    const QSize size = shownSize();
    return {begin(viewport()->width(), size.width(), horizontalScrollBar()),
            begin(viewport()->height(), size.height(), verticalScrollBar())};
}

// The point of the picture under a point of the view stays there, or comes into the middle.
void PictureView::zoomAround(double zoom, const QPointF& point, bool toMiddle) {
    zoom = allowed(zoom);
    // Taken before zoom and layout change, since corner() depends on both. With the corner at 100
    // and the point at 300, going from 1 to 2 gives 200 * 2 = 400, and a scroll value of 400 - 300
    // = 100 keeps the point in place.
    const QPointF target = (point - corner()) * (zoom / m_zoom);
    // Ended before layOut(), which would otherwise replace the new zoom by the fitting one.
    const bool wasFitted = std::exchange(m_fitted, false);
    m_zoom = zoom;
    layOut();
    const QPointF place = toMiddle ? QRectF(viewport()->rect()).center() : point; // bars may have come
    horizontalScrollBar()->setValue(int(std::lround(target.x() - place.x())));
    verticalScrollBar()->setValue(int(std::lround(target.y() - place.y())));
    if (wasFitted) emit fittedChanged(false);
}

void PictureView::setZoom(double zoom) {
    zoomAround(zoom, QRectF(viewport()->rect()).center(), true);
}

void PictureView::setZoomLimits(double smallest, double largest) {
    m_smallest = smallest;
    m_largest = largest;
}

void PictureView::setFitEnlarges(bool enlarges) {
    m_fitEnlarges = enlarges;
    layOut();
}

void PictureView::setFitted(bool fitted) {
    if (fitted == m_fitted) return;
    m_fitted = fitted;
    layOut();
    emit fittedChanged(fitted);
}

// --- events ----------------------------------------------------------------------------------------------

void PictureView::paintEvent(QPaintEvent*) {
    if (isEmpty()) return;
    const QSize size = shownSize();
    QPainter painter(viewport());
    const QImage& image = scaled(size * devicePixelRatioF());
    // Enlarged pixels stay sharp, so that a doubtful digit on a board isn't washed out.
    painter.setRenderHint(QPainter::SmoothPixmapTransform, m_zoom <= 1);
    painter.drawImage(QRect(corner(), size), image);
}

void PictureView::resizeEvent(QResizeEvent*) {
    layOut();
}

void PictureView::setDrag(Drag drag) {
    m_drag = drag;
    showDrag();
}

void PictureView::showDrag() {
    viewport()->setCursor(m_drag == Drag::Clicks    ? QCursor(Icons::get("zoom-in").pixmap(24))
                          : m_drag == Drag::Zooms   ? Qt::SizeVerCursor
                          : m_drag == Drag::Nothing ? Qt::ArrowCursor
                          : m_dragging              ? Qt::ClosedHandCursor
                                                    : Qt::OpenHandCursor);
}

void PictureView::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::RightButton) setFocus(Qt::MouseFocusReason); // for its menu
    if (isEmpty() || (event->button() != Qt::LeftButton && m_drag != Drag::Clicks)) return;
    m_dragging = true;
    m_dragStart = event->position();
    m_scrollStart = {horizontalScrollBar()->value(), verticalScrollBar()->value()};
    m_zoomStart = m_zoom;
    showDrag();
}

void PictureView::mouseMoveEvent(QMouseEvent* event) {
    if (!m_dragging) return;
    const QPointF way = event->position() - m_dragStart;
    if (m_drag == Drag::Scrolls) {
        // Counted from the start of the drag, not from the last move, so that rounding doesn't add
        // up and the picture stays with the mouse after a bar has met its end.
        horizontalScrollBar()->setValue(m_scrollStart.x() - int(way.x()));
        verticalScrollBar()->setValue(m_scrollStart.y() - int(way.y()));
    } else if (m_drag == Drag::Zooms) {
        zoomAround(m_zoomStart * std::pow(1.01, -way.y()), m_dragStart, false); // upwards enlarges
    }
}

void PictureView::mouseReleaseEvent(QMouseEvent* event) {
    const bool wasPressed = std::exchange(m_dragging, false);
    showDrag();
    // Who drags the picture to see more of it goes on where he was writing.
    if (basStandardCtrl::IsClick(*event)) setFocus(Qt::MouseFocusReason);
    if (m_drag != Drag::Clicks || !wasPressed || !viewport()->rect().contains(event->position().toPoint()))
        return;
    const double step = event->button() == Qt::LeftButton ? 1.25 : 0.8;
    const double zoom = allowed(m_zoom * step);
    // At a limit the zoom stays, and so does the place: the point isn't brought into the middle.
    if (zoom != m_zoom) zoomAround(zoom, event->position(), true);
}

void PictureView::mouseDoubleClickEvent(QMouseEvent* event) {
    // Qt sends this event in place of the second press; unless it counts as one, the release that
    // follows finds no press and the click is lost.
    if (m_drag == Drag::Clicks) return mousePressEvent(event); // the second of two
    if (event->button() == Qt::LeftButton && !isEmpty()) emit doubleClicked();
}
