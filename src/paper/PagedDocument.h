// What can be previewed and printed. A feature says how many pages it has, how large they are and how each is
// drawn; sheets, copies, preview and printers are no concern of its own.
#pragma once

#include "SheetPlan.h"

#include <QList>
#include <QSizeF>
#include <QString>

class PagePainter;

class PagedDocument {
public:
    virtual ~PagedDocument() = default;

    virtual int pageCount() const = 0;
    // Twips, as it lies when it is read. Pages count from 1.
    virtual QSizeF pageSize(int page) const = 0;
    virtual void drawPage(PagePainter& painter, int page) = 0;

    // Printers list the job under this name.
    virtual QString title() const { return {}; }
    // What the user reads while it is printed; empty: the number of the page.
    virtual QString progressText() const { return {}; }
    // How pages lie on their sheets; asked anew each time, so that a changed setting shows.
    virtual SheetStyle sheetStyle() const { return {}; }
    // Takes over what others have changed since it was read, and tells which pages are no longer the same.
    virtual QList<int> follow() { return {}; }
    // It was printed, and the user has accepted what was told of it before.
    virtual void printed() {}
};
