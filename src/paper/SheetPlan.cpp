/*
 * Works out by whole-number arithmetic which pages share a sheet, in which order sheets go to a
 * printer, and where on the paper a page begins. sheetOf and pagesOn are two directions of one
 * rule, so they have to change together. Page numbers outside the document become 0, which
 * placePages reads as an empty place. It takes the pair of pages from the plan and turns the
 * millimetres of the style into twips.
 */
#include "SheetPlan.h"

#include "PagedDocument.h"
#include "Twips.h"
#include "basRegCtrlEx.h"

#include <algorithm>

SheetPlan::SheetPlan(int pageCount, Spread spread) : m_pageCount(std::max(0, pageCount)), m_spread(spread) {}

int SheetPlan::sheetCount() const {
    return m_pageCount == 0 ? 0 : sheetOf(m_pageCount);
}

// The divisions drop the remainder: with FirstPlace pages 3 and 4 both give sheet 2, with
// SecondPlace pages 2 and 3 do.
int SheetPlan::sheetOf(int page) const {
    switch (m_spread) {
    case Spread::FirstPlace:
        return (page + 1) / 2;
    case Spread::SecondPlace:
        return page / 2 + 1;
    default:
        return page;
    }
}

SheetPlan::Pair SheetPlan::pagesOn(int sheet) const {
    const auto there = [&](int page) { return page >= 1 && page <= m_pageCount ? page : 0; };
    if (m_spread == Spread::None) return {there(sheet), 0};
    // Sheet 2 begins with page 3 for FirstPlace and with page 2 for SecondPlace. There sheet 1
    // begins with page 0, so its first place stays empty.
    const int first = m_spread == Spread::FirstPlace ? sheet * 2 - 1 : sheet * 2 - 2;
    return {there(first), there(first + 1)};
}

QList<int> SheetPlan::sheets(int firstPage, int lastPage, Parity parity) const {
    // Without pages the clamp below would get an upper limit under its lower one, which std::clamp
    // doesn't allow.
    if (m_pageCount == 0) return {};
    const int last = lastPage < 1 ? m_pageCount : std::min(lastPage, m_pageCount);
    const int first = std::clamp(firstPage, 1, m_pageCount);
    QList<int> result;
    for (int sheet = sheetOf(first); sheet <= sheetOf(last); ++sheet)
        if (m_spread != Spread::None || parity == Parity::All || (parity == Parity::Odd) == (sheet % 2 == 1))
            result.append(sheet);
    return result;
}

QList<int> SheetPlan::sides(const QList<int>& sheets, int copies, bool collated, bool twoSided) {
    QList<int> all = sheets;
    // Sheets 1 to 3 printed twice on both sides give 1 2 3 0 1 2 3 0 when collated, else 1 2 1 2 3
    // 0 3 0. A single copy needs no empty back, as nothing follows it.
    if (twoSided && all.size() % 2 == 1 && copies > 1) all.append(0);
    const qsizetype step = collated ? all.size() : twoSided ? 2 : 1;
    QList<int> result;
    for (qsizetype start = 0; start < all.size(); start += step)
        for (int copy = 0; copy < std::max(1, copies); ++copy)
            result += all.mid(start, step);
    return result;
}

SheetStyle SheetStyle::load() {
    const auto number = [](const char* name) {
        return basRegCtrlEx::GetAppSettingDouble(QStringLiteral("Print"), QLatin1String(name), 0);
    };
    const int spread =
        basRegCtrlEx::GetAppSettingLong(QStringLiteral("Print"), QStringLiteral("StyleSpread"), 0);
    return {Spread(std::clamp(spread, 0, 2)),
            number("StyleBindPos") != 0,
            number("StyleBindWidth"),
            {number("OffsetHorz"), number("OffsetVert")},
            true};
}

QList<PlacedPage> placePages(const PagedDocument& document, const SheetPlan& plan, int sheet, bool landscape,
                             bool turnsAtBinding) {
    const SheetPlan::Pair pages = plan.pagesOn(sheet);
    const SheetStyle style = document.sheetStyle();
    const QPointF corner = style.offset * Twips::PerMm;
    const double margin = Twips::fromMm(style.bindWidth);
    const auto along = [](bool across, double distance) {
        return across ? QPointF(distance, 0) : QPointF(0, distance);
    };
    if (plan.spread() == Spread::None) {
        if (pages.first == 0) return {};
        double shift = turnsAtBinding && pages.first % 2 == 0 ? -margin : margin;
        // Even pages then begin at the corner and not before it: a margin of 10 mm gives 0 instead
        // of about -567 twips.
        if (style.leavesMargin) shift = std::max(shift, 0.0);
        return {{pages.first, corner + along(style.bindsAtTop == landscape, shift),
                 document.pageSize(pages.first)}};
    }
    // Two pages lie side by side, or one above the other on upright paper; the margins meet at the fold.
    QList<PlacedPage> result;
    if (pages.first != 0)
        result.append({pages.first, corner + along(landscape, margin), document.pageSize(pages.first)});
    if (pages.second != 0) {
        const QSizeF size = document.pageSize(pages.second);
        const QSizeF before = pages.first != 0 ? document.pageSize(pages.first) : size;
        // The second page starts where the first one ends, less the margin: after a page 10000
        // twips wide with a margin of 500 it starts at 9500. When the first place is empty, its
        // own size stands in for the missing page.
        const double distance = landscape ? before.width() : before.height();
        result.append({pages.second, corner + along(landscape, distance - margin),
                       size + (landscape ? QSizeF(distance, 0) : QSizeF(0, distance))});
    }
    return result;
}
