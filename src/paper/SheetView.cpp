/*
 * Keeps a plain widget of the sheet's exact size in the middle of a scrollable desk, and paints
 * and drags it through an event filter. showSheet only sets size and scroll place and asks for an
 * update; the drawing happens when the paint event arrives. Pictures are prepared for the current
 * resolution before a sheet is drawn, and are kept until reload drops them.
 */
#include "SheetView.h"

#include "PagePainter.h"
#include "PagedDocument.h"
#include "PrintJob.h"
#include "Twips.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>
#include <QVBoxLayout>

SheetView::SheetView(PagedDocument& document, const PrintSetup& setup, QWidget* parent)
    : QScrollArea(parent),
      m_document(document),
      m_setup(setup),
      m_pictures(std::make_unique<PagePictures>()),
      picPreview(new QWidget) {
    constexpr int margin = 30;
    picPreview->setObjectName(QStringLiteral("picPreview"));
    picPreview->setCursor(Qt::SizeAllCursor);
    // Qt no longer clears the background, so paintSheet has to fill the whole widget itself.
    picPreview->setAttribute(Qt::WA_OpaquePaintEvent);
    picPreview->installEventFilter(this);
    auto* desk = new QWidget;
    desk->setBackgroundRole(QPalette::Dark);
    auto* layout = new QVBoxLayout(desk);
    layout->setContentsMargins(margin, margin, margin, margin);
    layout->addWidget(picPreview, 0, Qt::AlignCenter);
    setWidget(desk);
    // The desk grows with the window, which keeps a small sheet centred.
    setWidgetResizable(true);
    setBackgroundRole(QPalette::Dark);
}

SheetView::~SheetView() = default;

void SheetView::showSheet(int sheet, double zoom) {
    m_sheet = sheet;
    m_zoom = zoom;
    // Twips become inches, then dots: a sheet 11520 twips wide is 8 inches, and at zoom 0.5 on 96
    // dpi it gets 384 dots.
    const QSizeF size = setupOf(m_document, m_setup, sheet).sheetSize() / Twips::PerInch * zoom;
    const QSize dots(qRound(size.width() * logicalDpiX()), qRound(size.height() * logicalDpiY()));
    if (dots != picPreview->size()) {
        QScrollBar* down = verticalScrollBar();
        // The place is kept as a share of the way down, and must be read before the size changes:
        // 150 of 600 becomes 250 of 1000.
        const double place = down->maximum() > 0 ? double(down->value()) / down->maximum() : 0;
        picPreview->setFixedSize(dots);
        widget()->layout()->activate();
        QCoreApplication::sendPostedEvents(this, QEvent::LayoutRequest); // the scroll bars know the new size
        horizontalScrollBar()->setValue(horizontalScrollBar()->maximum() / 2);
        down->setValue(qRound(place * down->maximum())); // a sheet is read from its top
    }
    picPreview->update();
}

void SheetView::reload() {
    m_pictures = std::make_unique<PagePictures>();
    showSheet(m_sheet, m_zoom);
}

void SheetView::paintSheet() {
    QPainter painter(picPreview);
    painter.fillRect(picPreview->rect(), Qt::white);
    // Device pixels for each twip, so that pictures are sharp on screens with a scale factor as
    // well.
    const double dots = logicalDpiX() / Twips::PerInch * m_zoom * devicePixelRatioF();
    const auto prepare = [&](int sheet) {
        m_pictures->prepare(dots, [&](PagePainter& page) { drawSheet(page, m_document, m_setup, sheet); });
    };
    prepare(m_sheet);
    PagePainter page(painter, m_zoom, m_pictures.get());
    drawSheet(page, m_document, m_setup, m_sheet);
    prepare(m_sheet + 1); // the user turns the page next
    emit drawn(page.problems());
}

bool SheetView::eventFilter(QObject* watched, QEvent* event) {
    if (watched != picPreview) return QScrollArea::eventFilter(watched, event);
    if (event->type() == QEvent::Paint) {
        paintSheet();
        return true;
    }
    // The cast comes before the type is known; the pointer may only be read after the type checks
    // below.
    const auto* mouse = static_cast<QMouseEvent*>(event);
    if (event->type() == QEvent::MouseButtonPress && mouse->button() == Qt::LeftButton)
        m_dragStart = mouse->position().toPoint();
    if (event->type() == QEvent::MouseMove && mouse->buttons() & Qt::LeftButton) {
        // The position counts from the sheet's own corner, and the sheet moves along with the
        // scrolling. The pointer so returns to the point where it was pressed, and m_dragStart
        // must not be moved on.
        const QPoint distance = m_dragStart - mouse->position().toPoint();
        horizontalScrollBar()->setValue(horizontalScrollBar()->value() + distance.x());
        verticalScrollBar()->setValue(verticalScrollBar()->value() + distance.y());
    }
    return QScrollArea::eventFilter(watched, event);
}
