// An album as it is previewed and printed.
#pragma once

#include "AlbumPage.h"
#include "CPrintManageInfo.h"
#include "JobDocument.h"
#include "PageLayouts.h"
#include "PageLines.h"

#include <QSet>

class AlbumDocument : public JobDocument {
public:
    AlbumDocument(ProjectDatabase& job, int album);

    void reload() override;
    QList<int> follow() override;

    int pageCount() const override { return int(m_pages.size()); }
    QSizeF pageSize(int page) const override;
    void drawPage(PagePainter& painter, int page) override;
    SheetStyle sheetStyle() const override;
    void printed() override { m_lines.keepFor(m_info); }
    QString title() const override { return m_title; }

private:
    CDesignSheet sheetOf(int page) const;
    void findCutValues();

    const int m_album;
    PageLayouts m_layouts;
    PageStyle m_style;
    PageLines m_lines;
    CPrintManageInfo m_info;
    QString m_title;
    CLayouts2 m_pages;
    QStringList m_layoutProblems; // of each page
    QSet<int> m_cutValues;        // photos whose captions show fewer digits than were typed
};
