// Which pages lie on which sheet of paper, and where: one by one, or two by two as in a booklet. Preview,
// print job and facing pages run from it. Pages and sheets count from 1.
#pragma once

#include <QList>
#include <QPointF>
#include <QSizeF>

class PagedDocument;

// As settings store it: two pages to a sheet begin with pages 1 and 2, or with page 1 alone on the second
// place.
enum class Spread { None, FirstPlace, SecondPlace };
enum class Parity { All, Odd, Even };

class SheetPlan {
public:
    SheetPlan(int pageCount, Spread spread);

    int pageCount() const { return m_pageCount; }
    int sheetCount() const;
    int sheetOf(int page) const;
    // The first and the second page of a sheet; 0 where there is none.
    struct Pair {
        int first, second;
        bool operator==(const Pair&) const = default;
    };
    Pair pagesOn(int sheet) const;
    Spread spread() const { return m_spread; }

    // The sheets that hold these pages; a last page of 0 means the end. Booklets take every sheet, odd or
    // even.
    QList<int> sheets(int firstPage = 1, int lastPage = 0, Parity parity = Parity::All) const;

    // The sides that a printer gets, in order; 0 is an empty one. Not collated, each sheet of paper comes as
    // often as there are copies; printed on both sides it holds two, and every copy begins on paper of its
    // own.
    static QList<int> sides(const QList<int>& sheets, int copies, bool collated, bool twoSided);

private:
    int m_pageCount;
    Spread m_spread;
};

// How pages lie on their sheets, in millimetres.
struct SheetStyle {
    Spread spread = Spread::None;
    bool bindsAtTop = false; // along the short edge
    double bindWidth = 0;
    QPointF offset;
    // All sheets are bound at the same edge: printers get pages that lie across turned towards it.
    bool isBound = false;
    // Pages are drawn smaller by the margin, which is free on either side of a sheet.
    bool leavesMargin = false;

    static SheetStyle load(); // as the user chose it in the page setup
};

struct PlacedPage {
    int page;
    QPointF origin; // twips from the paper's corner
    QSizeF needed;  // paper up to the page's end, apart from offset and margin
};
// On the backs of sheets that are turned over at the bound edge the margin is at the other side.
QList<PlacedPage> placePages(const PagedDocument& document, const SheetPlan& plan, int sheet, bool landscape,
                             bool turnsAtBinding);
