// A layout as preview and test print show it.
#pragma once

#include "LayoutBox.h"
#include "PagedDocument.h"
#include "PrintSetup.h"

#include <QPainter>

// Keeps its own copy of the sheet, so later edits don't show in it, but only a reference to the
// print setup, which must outlive it.
class SamplePages : public PagedDocument {
public:
    SamplePages(const CDesignSheet& sheet, const LayoutPage::Samples& samples, const PrintSetup& printing)
        : m_sheet(sheet), m_samples(samples), m_printing(printing) {}

    int pageCount() const override { return 1; }
    // Whole, on any paper.
    QSizeF pageSize(int) const override {
        return QSizeF(m_sheet.Size.cx, m_sheet.Size.cy).scaled(m_printing.sheetSize(), Qt::KeepAspectRatio);
    }
    void drawPage(PagePainter& painter, int page) override {
        // One factor serves both directions, as pageSize() keeps the proportions. A sheet of 10000
        // by 20000 on paper of 5000 by 5000 becomes 2500 by 5000, a factor of 0.25.
        const double scale = pageSize(page).width() / m_sheet.Size.cx;
        painter.painter().scale(scale, scale);
        LayoutPage::drawSample(painter, m_sheet, page, m_samples);
    }
    QString title() const override { return m_sheet.ShtName; }

private:
    CDesignSheet m_sheet;
    LayoutPage::Samples m_samples;
    const PrintSetup& m_printing;
};
