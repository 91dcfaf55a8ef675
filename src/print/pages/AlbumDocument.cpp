/*
 * Loads one album with its layouts, style, header and footer lines and job data, and draws it page
 * by page. reload() fills these members together, and page sizes and contents are then worked out
 * from them. Page numbers from callers start at 1, while m_pages and m_layoutProblems start at 0.
 */
#include "AlbumDocument.h"

#include "AlbumLayouts.h"
#include "Captions.h"
#include "PagePainter.h"
#include "mdlAlbumMain.h"
#include "mdlKanriGridMain.h"
#include "mdlLXDBPicInfoData.h"

#include <QFileInfo>

AlbumDocument::AlbumDocument(ProjectDatabase& job, int album) : JobDocument(job), m_album(album) {
    reload();
}

void AlbumDocument::reload() {
    // The order counts: the pages are loaded with the layouts, the problems need both, and
    // findCutValues() goes through the finished pages.
    m_layouts = AlbumLayouts::load(m_job.RequireConnection());
    m_style = PageStyle::load();
    m_lines = PageLines::load();
    m_info = CPrintManageInfo::read(m_job);
    const auto album = mdlAlbumMain::GetAlbumInfo(m_job, m_album);
    m_title = album ? mdlAlbumMain::NameOf(m_job, *album) : QString();
    if (m_title.isEmpty()) m_title = "写真帳";
    m_pages = mdlAlbumMain::LoadAlbumData(m_job, m_album, m_layouts);
    m_layoutProblems = AlbumLayouts::problems(m_job.RequireConnection(), m_pages, m_layouts);
    findCutValues();
}

void AlbumDocument::findCutValues() {
    m_cutValues.clear();
    QSet<int> withTable;
    for (Query row(m_job.RequireConnection(), "SELECT PicInfoID FROM tPicInfo WHERE ManagedTableID <> 0");
         row.next();)
        withTable << row.number(0);
    // Only photos with a caption and a managed table are asked for their full record.
    QList<int> shown;
    for (const CLayoutPic& slot : m_pages.allSlots())
        if (slot.isPhoto() && slot.CommentMode != 0 && withTable.contains(slot.PicInfoID))
            shown << slot.PicInfoID;
    const Captions captions(Captions::Album);
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(m_job, shown))
        if (captions.losesDigits(photo)) m_cutValues << photo.picid;
}

QList<int> AlbumDocument::follow() {
    // changesIn() gives places from 0. It compares only places that existed before, so a page
    // added at the end is not among them.
    QList<int> pages = changesIn([this] { return m_pages; });
    for (int& page : pages)
        ++page;
    return pages;
}

CDesignSheet AlbumDocument::sheetOf(int page) const {
    return AlbumPage::sheetOf(m_pages[page - 1], page, m_layouts, m_style);
}

QSizeF AlbumDocument::pageSize(int page) const {
    const CSize size = sheetOf(page).Size;
    return QSizeF(size.cx, size.cy);
}

SheetStyle AlbumDocument::sheetStyle() const {
    return SheetStyle::load();
}

void AlbumDocument::drawPage(PagePainter& painter, int page) {
    const CDesignSheet sheet = sheetOf(page);
    if (const QString problem = m_layoutProblems.value(page - 1); !problem.isEmpty())
        painter.report(QString("%1 ページ目：%2").arg(page).arg(problem));
    // A photo that stands in two slots of the page is reported for each of them.
    for (const CLayoutPic& slot : m_pages[page - 1].LayoutPics)
        if (slot.isPhoto() && m_cutValues.contains(slot.PicInfoID))
            painter.report(QFileInfo(slot.PhotoFile).fileName() + u'：' + mdlKanriGridMain::DigitsNotice());
    m_lines.draw(painter, page, pageCount(), QSizeF(sheet.Size.cx, sheet.Size.cy), m_info);
    AlbumPage::draw(painter, m_pages[page - 1], page, sheet, m_style);
}
