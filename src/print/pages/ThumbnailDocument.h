// A thumbnail sheet: the photos of a folder or an album, many to a page, each with a caption.
#pragma once

#include "CPrintManageInfo.h"
#include "JobDocument.h"
#include "PageLines.h"
#include "ThumbnailStyle.h"

#include <QList>

struct ThumbnailSource {
    enum Kind { Album, Folder, FolderTree };
    Kind kind;
    int id;
};

class ThumbnailDocument : public JobDocument {
public:
    ThumbnailDocument(ProjectDatabase& job, const ThumbnailSource& source);

    void reload() override;
    QList<int> follow() override;

    int pageCount() const override; // one at least
    QSizeF pageSize(int page) const override;
    void drawPage(PagePainter& painter, int page) override;
    SheetStyle sheetStyle() const override;
    void printed() override { m_lines.keepFor(m_info); }
    QString title() const override { return QStringLiteral("サムネイル"); }

    // The way from the top to the folder, a line each.
    static QString GetFolderTreeText(const ProjectDatabase& job, const ThumbnailSource& source);

private:
    struct Item {
        QString file;
        int quarterTurns = 0;
        QString caption = {}; // drawings have none
        bool losesDigits = false;
        bool operator==(const Item&) const = default;
    };
    QList<int> photoIds() const;
    int cellsOfPage() const { return m_style.columns * m_style.rows; }
    void drawCell(PagePainter& painter, const Item& item, const ThumbnailCell& cell,
                  const QRectF& bounds) const;

    const ThumbnailSource m_source;
    ThumbnailStyle m_style;
    PageLines m_lines;
    CPrintManageInfo m_info;
    QList<Item> m_items;
};
