// A layout as preview and test print show it.
#pragma once

#include "LayoutBox.h"
#include "PagedDocument.h"

class SamplePages : public PagedDocument {
public:
    SamplePages(const CDesignSheet& sheet, const LayoutPage::Samples& samples)
        : m_sheet(sheet), m_samples(samples) {}

    int pageCount() const override { return 1; }
    QSizeF pageSize(int) const override { return QSizeF(m_sheet.Size.cx, m_sheet.Size.cy); }
    void drawPage(PagePainter& painter, int page) override {
        LayoutPage::drawSample(painter, m_sheet, page, m_samples);
    }
    QString title() const override { return m_sheet.ShtName; }

private:
    CDesignSheet m_sheet;
    LayoutPage::Samples m_samples;
};
