// Which pages go onto which sheets, where they lie, and in what order a printer gets them.
#include "PagedDocument.h"
#include "SheetPlan.h"
#include "Twips.h"

#include <QTest>

namespace {

using Pairs = QList<QPair<int, int>>;

// Checks the arithmetic of printing without a printer: which pages share a sheet, which sheets a
// page range selects, in what order the sides of several copies go out, and where pages lie on the
// paper. SheetPlan answers the first three alone. The last also needs a document, so a stub of
// four A4 pages hands over the style under test and draws nothing. Pages and sheets count from 1;
// a 0 is an empty place or a blank side.
class Pages : public PagedDocument {
public:
    explicit Pages(const SheetStyle& style) : m_style(style) {}
    SheetStyle sheetStyle() const override { return m_style; }
    int pageCount() const override { return 4; }
    QSizeF pageSize(int) const override { return {Twips::fromMm(210), Twips::fromMm(297)}; }
    void drawPage(PagePainter&, int) override {}

private:
    SheetStyle m_style;
};

// The plan's 4 pages must agree with pageCount() above. Rounding to tenths of a millimetre absorbs
// what the way through twips loses, so the tests can compare with plain numbers.
QList<QPointF> placesInMm(const SheetStyle& style, int sheet, bool landscape, bool twoSided = false) {
    const SheetPlan plan(4, style.spread);
    QList<QPointF> places;
    for (const PlacedPage& page : placePages(Pages(style), plan, sheet, landscape, twoSided))
        places.append({qRound(Twips::toMm(page.origin.x()) * 10) / 10.0,
                       qRound(Twips::toMm(page.origin.y()) * 10) / 10.0});
    return places;
}

} // namespace

class tst_SheetPlan : public QObject {
    Q_OBJECT

private slots:
    void pairsPages_data() {
        QTest::addColumn<int>("pages");
        QTest::addColumn<Spread>("spread");
        QTest::addColumn<Pairs>("sheets");
        QTest::newRow("one by one") << 3 << Spread::None << Pairs{{1, 0}, {2, 0}, {3, 0}};
        QTest::newRow("from the first place") << 5 << Spread::FirstPlace << Pairs{{1, 2}, {3, 4}, {5, 0}};
        QTest::newRow("from the second place") << 5 << Spread::SecondPlace << Pairs{{0, 1}, {2, 3}, {4, 5}};
        // Page 1 sits alone in the second place, so four pages need three sheets, not two.
        QTest::newRow("an even number, second place")
            << 4 << Spread::SecondPlace << Pairs{{0, 1}, {2, 3}, {4, 0}};
        // No pages must give no sheet, although this layout otherwise starts with a half empty
        // one.
        QTest::newRow("nothing") << 0 << Spread::SecondPlace << Pairs{};
    }
    void pairsPages() {
        QFETCH(int, pages);
        QFETCH(Spread, spread);
        QFETCH(Pairs, sheets);
        const SheetPlan plan(pages, spread);
        Pairs made;
        for (int sheet = 1; sheet <= plan.sheetCount(); ++sheet)
            made.append({plan.pagesOn(sheet).first, plan.pagesOn(sheet).second});
        QCOMPARE(made, sheets);
    }

    void choosesSheets() {
        const SheetPlan plain(5, Spread::None);
        QCOMPARE(plain.sheets(), QList({1, 2, 3, 4, 5}));
        QCOMPARE(plain.sheets(1, 5, Parity::Odd), QList({1, 3, 5}));
        QCOMPARE(plain.sheets(0, 3, Parity::Even), QList({2}));
        // A range wholly past the end gives the last sheet, not an empty list.
        QCOMPARE(plain.sheets(9, 12), QList({5}));
        // The bounds are pages, not sheets: page 2 is on sheet 1 and page 3 on sheet 2.
        QCOMPARE(SheetPlan(5, Spread::FirstPlace).sheets(2, 3), QList({1, 2}));
        // With two pages to a sheet the parity has no effect; sheet 2 stays in.
        QCOMPARE(SheetPlan(4, Spread::SecondPlace).sheets(1, 4, Parity::Odd), QList({1, 2, 3}));
    }

    void repeatsCopies() {
        const QList<int> sheets{1, 2, 3};
        // A single copy gets no blank side at its end, even with an odd number of sheets.
        QCOMPARE(SheetPlan::sides(sheets, 1, false, true), sheets);
        QCOMPARE(SheetPlan::sides(sheets, 2, false, false), QList({1, 1, 2, 2, 3, 3}));
        QCOMPARE(SheetPlan::sides(sheets, 2, true, false), QList({1, 2, 3, 1, 2, 3}));
        // Page 1 must not come onto its own back, nor the second copy onto the back of the first.
        QCOMPARE(SheetPlan::sides(sheets, 2, false, true), QList({1, 2, 1, 2, 3, 0, 3, 0}));
        QCOMPARE(SheetPlan::sides(sheets, 2, true, true), QList({1, 2, 3, 0, 1, 2, 3, 0}));
    }

    void placesPages() {
        using Places = QList<QPointF>;
        SheetStyle style{Spread::None, false, 5, {1, 2}};
        // The 5 mm for binding adds to the 1 mm offset, 1 + 5 = 6. On a back it counts the other
        // way, 1 - 5 = -4.
        QCOMPARE(placesInMm(style, 2, false), Places({{6, 2}}));
        QCOMPARE(placesInMm(style, 2, false, true), Places({{-4, 2}})); // on a sheet's back
        // On landscape paper the 5 mm goes downwards, 2 + 5 = 7, unless bindsAtTop is set.
        QCOMPARE(placesInMm(style, 1, true), Places({{1, 7}}));
        style.bindsAtTop = true;
        QCOMPARE(placesInMm(style, 1, true), Places({{6, 2}}));
        style.spread = Spread::FirstPlace;
        // The second page starts one page width further and moves back towards the first: 210 + 1
        // - 5 = 206. On upright paper it lies below instead: 297 + 2 - 5 = 294.
        QCOMPARE(placesInMm(style, 1, true), Places({{6, 2}, {206, 2}}));
        QCOMPARE(placesInMm(style, 1, false), Places({{1, 7}, {1, 294}}));
        style.spread = Spread::SecondPlace;
        QCOMPARE(placesInMm(style, 1, true), Places({{206, 2}}));
    }
};

QTEST_MAIN(tst_SheetPlan)
#include "tst_SheetPlan.moc"
