/*
 * Turns the chosen photos into a flat list of items and lays them out in cells, row by row. The
 * list, the style, the header and footer and the job's data are read together in reload(), which
 * the constructor also calls; paging and drawing then work from these members. An item's index
 * alone decides its page and cell, so the page count, follow() and drawPage() must divide by the
 * same number of cells.
 */
#include "ThumbnailDocument.h"

#include "AlbumPage.h"
#include "Captions.h"
#include "JobFolders.h"
#include "PagePainter.h"
#include "SheetPlan.h"
#include "Twips.h"
#include "mdlAlbumMain.h"
#include "mdlLXDBPicInfoData.h"

#include <QFileInfo>

#include <algorithm>
#include <cmath>

ThumbnailDocument::ThumbnailDocument(ProjectDatabase& job, const ThumbnailSource& source)
    : JobDocument(job), m_source(source) {
    reload();
}

// The photos in their order; which of them are printed is told by their records.
QList<int> ThumbnailDocument::photoIds() const {
    if (m_source.kind == ThumbnailSource::Folder)
        return JobFolders::GetFolderPhotoIDs(m_job.RequireConnection(), m_source.id);
    if (m_source.kind == ThumbnailSource::FolderTree)
        return JobFolders::GetFolderTreePhotoIDs(m_job.RequireConnection(), m_source.id);
    return mdlAlbumMain::ShownPhotos(m_job, m_source.id);
}

void ThumbnailDocument::reload() {
    m_style = ThumbnailStyle::load();
    m_lines = PageLines::load();
    m_info = CPrintManageInfo::read(m_job);
    // For a folder, the header and footer are given the way to it in place of the job's own
    // comments.
    if (m_source.kind != ThumbnailSource::Album) m_info.Comments = GetFolderTreeText(m_job, m_source);

    Captions captions(Captions::Thumbnail);
    m_items.clear();
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(m_job, photoIds())) {
        // A photo left out here takes its drawings with it, as they are added further down in the
        // same pass.
        if (photo.FlagsPrint2 == 0) continue;
        m_items << Item{photo.PicFullFileName, photo.PicFileRotate, captions.of(photo),
                        captions.losesDigits(photo)};
        // The lowest bit decides whether a drawing is printed. It then gets a cell of its own,
        // straight after its photo.
        for (const PicInfo3Dra& drawing : photo.DraFiles)
            if (drawing.DraFilePrint1 & 1) m_items << Item{drawing.DraFullFileName};
    }
}

// Turns changed items into page numbers that count from 1, each named once. With 15 cells, item 14
// is on page 1 and item 15 on page 2.
QList<int> ThumbnailDocument::follow() {
    const int cells = cellsOfPage();
    QList<int> pages;
    for (const int item : changesIn([this] { return m_items; }))
        if (const int page = item / cells + 1; !pages.contains(page)) pages << page;
    return pages;
}

int ThumbnailDocument::pageCount() const {
    const int cells = cellsOfPage();
    // Rounds up: with 15 cells, 16 items give 30 / 15 = 2 pages. No items give 14 / 15 = 0, which
    // is raised to one page.
    return std::max(1, int(m_items.size() + cells - 1) / cells);
}

QSizeF ThumbnailDocument::pageSize(int) const {
    return m_style.paper.size() * Twips::PerMm;
}

SheetStyle ThumbnailDocument::sheetStyle() const {
    SheetStyle style = SheetStyle::load();
    style.spread = Spread::None; // booklets are for albums
    style.leavesMargin = true;
    return style;
}

void ThumbnailDocument::drawPage(PagePainter& painter, int page) {
    const SheetStyle sheet = sheetStyle();
    m_lines.draw(painter, page, pageCount(), m_style.sizeBesideBinding(sheet) * Twips::PerMm, m_info);

    // Cells are printed in whole millimetres.
    const QSizeF exact = m_style.cellSize(sheet);
    // The parts are fitted to the exact cell, before its sides are rounded for the grid.
    const ThumbnailCell parts = m_style.cell.fittedInto(exact);
    // Five columns on upright A4 with margins of 12.7 mm are 36.92 mm wide and are drawn 37 mm
    // wide, so the grid measures 185 mm instead of 184.6.
    const QSizeF cell = QSizeF(std::round(exact.width()), std::round(exact.height())) * Twips::PerMm;
    const QPointF corner(Twips::fromMm(m_style.marginLeft), Twips::fromMm(m_style.marginTop));

    if (const ThumbnailLine& line = m_style.pageLine; line.isPrinted) {
        const LineStyle style{Fonts::color(line.color), line.width};
        const QRectF grid(corner, QSizeF(cell.width() * m_style.columns, cell.height() * m_style.rows));
        // Runs up to and including the count, because a grid has one more line than it has
        // columns. The rows below do the same.
        for (int column = 0; column <= m_style.columns; ++column) {
            const double x = grid.left() + column * cell.width();
            painter.drawLine({x, grid.top(), x, grid.bottom()}, style);
        }
        for (int row = 0; row <= m_style.rows; ++row) {
            const double y = grid.top() + row * cell.height();
            painter.drawLine({grid.left(), y, grid.right(), y}, style);
        }
    }

    const int cells = cellsOfPage();
    // The last page may get fewer items than cells, and a sheet without photos gets none; the
    // empty cells still have their grid lines.
    const QList<Item> items = m_items.mid((page - 1) * cells, cells);
    // Fills a row from left to right before the next: with 5 columns, item 7 goes to column 2 of
    // row 1, both counted from 0.
    for (int i = 0; i < items.size(); ++i)
        drawCell(painter, items[i], parts,
                 {corner + QPointF(i % m_style.columns * cell.width(), i / m_style.columns * cell.height()),
                  cell});
}

void ThumbnailDocument::drawCell(PagePainter& painter, const Item& item, const ThumbnailCell& cell,
                                 const QRectF& bounds) const {
    const QPointF blank(Twips::fromMm(cell.blankWidth), Twips::fromMm(cell.blankHeight));
    const QRectF photo(bounds.topLeft() + blank, QSizeF(cell.photoWidth, cell.photoHeight) * Twips::PerMm);
    // The frame below follows the place that drawPicture returns, not the whole room kept for the
    // photo.
    const QRectF place = AlbumPage::drawPicture(
        painter, photo, {item.file, item.quarterTurns, m_style.dispMode, m_style.align});
    const ThumbnailLine& line = m_style.photoLine;
    if (line.isPrinted) painter.drawFrame(place, {Fonts::color(line.color), line.width});

    // A comment has what is left of its cell, but none where the user gave it no room.
    QRectF comment(photo.left(), photo.bottom() + blank.y(), bounds.width() - 2 * blank.x(),
                   Twips::fromMm(cell.commentHeight - cell.blankHeight));
    // Stretches the comment down to the lower blank of the cell. An empty rectangle is left alone,
    // or a comment height no greater than the blank would still get room.
    if (!comment.isEmpty()) comment.setBottom(std::max(comment.bottom(), bounds.bottom() - blank.y()));
    if (!item.caption.isEmpty() && !painter.drawCaption(comment, item.caption))
        painter.report(
            QStringLiteral("%1：コメントが枠に収まりません。").arg(QFileInfo(item.file).fileName()));
    if (item.losesDigits)
        painter.report(QFileInfo(item.file).fileName() + u'：' + mdlKanriGridMain::DigitsNotice());
}

QString ThumbnailDocument::GetFolderTreeText(const ProjectDatabase& job, const ThumbnailSource& source) {
    QString text;
    int lines = 0; // a level may have no folder
    for (int level = 1; level <= JobFolders::deepestLevel; ++level) {
        const QString name = JobFolders::GetFolderName(job.RequireConnection(), source.id, level);
        if (name.isEmpty()) continue;
        // Each name after the first stands two wide spaces deeper than the one before: one space
        // before the mark on the second line, three on the third. Empty levels are skipped and do
        // not deepen it.
        if (lines > 0) text += QString(2 * lines - 1, QChar(0x3000)) + "└";
        text += name + "\r\n";
        ++lines;
    }
    return text + (source.kind == ThumbnailSource::Folder ? "フォルダの内容です" : "フォルダ以下の内容です");
}
