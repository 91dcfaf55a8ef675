// A box of a page layout on the canvas, and how its pages look: while they are edited, and with sample
// pictures in the preview and on paper.
#pragma once

#include "CDesignSheets.h"
#include "DesignObject.h"

class LayoutBox : public DesignObject {
public:
    enum Kind { Photo = 9, Comment = 10, Figure = 11 };

    explicit LayoutBox(Kind kind, const CCOMPrintStyle& box = {}) : m_kind(kind), m_box(box) {}

    std::shared_ptr<DesignObject> clone() const override { return std::make_shared<LayoutBox>(*this); }
    int kind() const override { return m_kind; }
    QRectF bounds() const override;
    void setBounds(const QRectF& bounds) override;
    void draw(PagePainter& painter, int number) const override;
    // A new caption belongs to the photo of its own number, until the user gives it another.
    void numbered(int number) override { m_box.PhotoIndex = number; }
    void renumbered(int kind, int from, int to) override;

    const CCOMPrintStyle& box() const { return m_box; }
    void setPhotoIndex(int index) { m_box.PhotoIndex = index; }

private:
    Kind m_kind;
    CCOMPrintStyle m_box;
};

namespace LayoutPage {

QList<std::shared_ptr<DesignObject>> objects(const CDesignPage& page);
// The page with these boxes in place of its own.
CDesignPage withObjects(CDesignPage page, const QList<std::shared_ptr<DesignObject>>& objects);

// Where header and footer are printed.
void drawMargins(PagePainter& painter, const QSizeF& sheet);

struct Samples {
    QString photo, figure; // picture files
};
void drawSample(PagePainter& painter, const CDesignSheet& sheet, int page, const Samples& samples);

} // namespace LayoutPage
