#include "AlbumDocument.h"

#include "AlbumLayouts.h"
#include "PagePainter.h"
#include "mdlAlbumMain.h"

AlbumDocument::AlbumDocument(ProjectDatabase& job, int album) : JobDocument(job), m_album(album) {
    reload();
}

void AlbumDocument::reload() {
    m_layouts = AlbumLayouts::load(m_job.RequireConnection());
    m_style = PageStyle::load();
    m_lines = PageLines::load();
    m_info = CPrintManageInfo::read(m_job);
    const auto album = mdlAlbumMain::GetAlbumInfo(m_job, m_album);
    m_title = album ? mdlAlbumMain::NameOf(m_job, *album) : QString();
    if (m_title.isEmpty()) m_title = "写真帳";
    m_pages = mdlAlbumMain::LoadAlbumData(m_job, m_album, m_layouts);
    m_layoutProblems = AlbumLayouts::problems(m_job.RequireConnection(), m_pages, m_layouts);
}

QList<int> AlbumDocument::follow() {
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
    m_lines.draw(painter, page, pageCount(), QSizeF(sheet.Size.cx, sheet.Size.cy), m_info);
    AlbumPage::draw(painter, m_pages[page - 1], page, sheet, m_style);
}
