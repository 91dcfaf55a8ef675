/*
 * Lays the labels of one sheet out on papers for preview and print. Pages count from 1, and in
 * two-up mode a page holds two labels in a row, the second shifted by PrtPosiX and PrtPosiY. How
 * many labels there are comes from the texts, their look from the sheet. Each drawn page first
 * reports the texts that differ from the job's record.
 */
#include "LabelPages.h"

#include "PagePainter.h"
#include "Twips.h"
#include "basGetData.h"
#include "basGetPaperSize.h"
#include "basPrintSheet.h"

int LabelPages::pageCount() const {
    // Rounded up, so that an odd last label still gets a paper: 5 labels need (5 + 1) / 2 = 3.
    const int labels = basPrintSheet::GetPageCount(m_data);
    return isTwoUp() ? (labels + 1) / 2 : labels;
}

// What is printed of a label.
static QRect boundsOf(const LabelPage& page) {
    QRect bounds;
    const auto add = [&](const LabelItem& item, int left, int top, int right, int bottom) {
        // Designer-only objects take no room. A line may run leftwards or upwards, so its corners
        // are put in order first.
        if (item.prt == 0) bounds |= QRect(QPoint(left, top), QPoint(right, bottom)).normalized();
    };
    const auto addBoxes = [&](const auto& boxes) {
        for (const LabelBox& box : boxes)
            add(box, box.Left, box.Top, box.Right, box.Bottom);
    };
    addBoxes(page.Labels);
    addBoxes(page.Datas);
    addBoxes(page.Squares);
    addBoxes(page.Pics);
    addBoxes(page.Cirs);
    for (const CLinePrintStyle& line : page.Lines)
        add(line, line.X1, line.Y1, line.X2, line.Y2);
    return bounds;
}

// Two labels share the sheet when it has room for both. Else two sheets lie side by side on a paper twice as
// large, where there is one.
QSizeF LabelPages::pageSize(int) const {
    constexpr int a3 = 8, a4 = 9, a4Small = 10, b4 = 12, b5 = 13;
    const int number = m_sheet.SizeNo;
    const int twice = number == a4 || number == a4Small ? a3 : number == b5 ? b4 : 0;
    // Judged by what is printed, not by the size of the sheet: a blank edge of the second label
    // may stick out.
    const QRect second = boundsOf(m_sheet.DPages.value(0)).translated(m_sheet.PrtPosiX, m_sheet.PrtPosiY);
    const bool hasRoom = QRect(0, 0, m_sheet.SIZE.cx, m_sheet.SIZE.cy).contains(second);
    if (!isTwoUp() || twice == 0 || hasRoom) return QSizeF(m_sheet.SIZE.cx, m_sheet.SIZE.cy);
    // The paper is turned: two upright A4 sheets side by side fill one A3 lying across.
    const CSize size = basGetPaperSize::GetPaperSize(twice, m_sheet.Orientation == 0 ? 1 : 0);
    return QSizeF(size.cx, size.cy);
}

SheetStyle LabelPages::sheetStyle() const {
    return {.offset = QPointF(m_margin) / Twips::PerMm};
}

// What was typed for a label stays there, whatever is corrected in the job later.
void LabelPages::tellOfOwnTexts(PagePainter& painter) const {
    for (const CDataPrintStyle& item : m_sheet.DPages.value(0).Datas) {
        const auto textOf = [&](const LabelData& data) {
            return basGetData::GetDataText(data, item.shNo, item.dtNo, item.StartRow, 1);
        };
        const QString own = textOf(m_data), recorded = textOf(m_record);
        // A text for which the record has nothing is not reported.
        if (item.prt == 0 && !recorded.isEmpty() && own != recorded)
            painter.report(QString("「%1」（工事情報では「%2」）：ラベルの文字が工事情報と異なります。")
                               .arg(own, recorded));
    }
}

void LabelPages::drawPage(PagePainter& painter, int page) {
    tellOfOwnTexts(painter);
    // Paper 1 begins with label 1, paper 2 with label 3.
    const int first = isTwoUp() ? 2 * page - 1 : page;
    basPrintSheet::DrawLabelPage(painter, m_sheet, {.data = m_data, .page = first});
    if (!isTwoUp() || first == basPrintSheet::GetPageCount(m_data)) return;
    painter.translate(QPointF(m_sheet.PrtPosiX, m_sheet.PrtPosiY));
    basPrintSheet::DrawLabelPage(painter, m_sheet, {.data = m_data, .page = first + 1});
}
