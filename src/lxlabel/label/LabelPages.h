// The labels of a sheet as a document to preview and print. A page is what lies on one paper: a label, or
// two.
#pragma once

#include "LabelStyle.h"
#include "PagedDocument.h"

class LabelPages : public PagedDocument {
public:
    // The margin is where the sheet begins on the paper. Texts that differ from the job's record are named.
    LabelPages(const LabelSheet& sheet, const LabelData& data, const QPoint& margin,
               const LabelData& record = {})
        : m_sheet(sheet), m_data(data), m_margin(margin), m_record(record) {}

    void setMargin(const QPoint& margin) { m_margin = margin; }

    int pageCount() const override;
    QSizeF pageSize(int page) const override;
    void drawPage(PagePainter& painter, int page) override;
    QString title() const override { return m_sheet.Name; }
    SheetStyle sheetStyle() const override;

private:
    bool isTwoUp() const { return m_sheet.PrtMode == LabelSheet::TwoUp; }
    void tellOfOwnTexts(PagePainter& painter) const;

    LabelSheet m_sheet;
    LabelData m_data;
    QPoint m_margin;
    LabelData m_record;
};
