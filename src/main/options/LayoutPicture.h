// A page layout in small: its paper with the boxes of photos, captions and small figures.
#pragma once

#include "CDesignSheets.h"

#include <QWidget>

class LayoutPicture : public QWidget {
    Q_OBJECT

public:
    using QWidget::QWidget;

    void setSheet(const CDesignSheet& sheet);
    void clear();
    QSize sizeHint() const override { return {170, 170}; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    CDesignSheet m_sheet{.DPages = {}};
};
