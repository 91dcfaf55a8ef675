#include "LabelPages.h"

#include "PagePainter.h"
#include "Twips.h"
#include "basGetPaperSize.h"
#include "basPrintSheet.h"

int LabelPages::pageCount() const {
    const int labels = basPrintSheet::GetPageCount(m_data);
    return isTwoUp() ? (labels + 1) / 2 : labels;
}

// Two sheets of a paper that has a double lie side by side on that; others share the sheet's own.
QSizeF LabelPages::pageSize(int) const {
    constexpr int a3 = 8, a4 = 9, a4Small = 10, b4 = 12, b5 = 13;
    const int number = m_sheet.SizeNo;
    const int twice = number == a4 || number == a4Small ? a3 : number == b5 ? b4 : 0;
    if (!isTwoUp() || twice == 0) return QSizeF(m_sheet.SIZE.cx, m_sheet.SIZE.cy);
    const CSize size = basGetPaperSize::GetPaperSize(twice, m_sheet.Orientation == 0 ? 1 : 0);
    return QSizeF(size.cx, size.cy);
}

SheetStyle LabelPages::sheetStyle() const {
    return {.offset = QPointF(m_margin) / Twips::PerMm};
}

void LabelPages::drawPage(PagePainter& painter, int page) {
    const int first = isTwoUp() ? 2 * page - 1 : page;
    basPrintSheet::DrawLabelPage(painter, m_sheet, {.data = m_data, .page = first});
    if (!isTwoUp() || first == basPrintSheet::GetPageCount(m_data)) return;
    painter.translate(QPointF(m_sheet.PrtPosiX, m_sheet.PrtPosiY));
    basPrintSheet::DrawLabelPage(painter, m_sheet, {.data = m_data, .page = first + 1});
}
