// A small picture of a cell of thumbnail sheets, its parts as large as they will be. One of its lengths can
// be marked.
#pragma once

#include "ThumbnailStyle.h"

#include <QWidget>

class CellSample : public QWidget {
    Q_OBJECT

public:
    using QWidget::QWidget;
    void setCell(const QSizeF& size, const ThumbnailCell& cell) {
        m_size = size;
        m_cell = cell;
        update();
    }
    void mark(double ThumbnailCell::*length) {
        m_marked = length;
        update();
    }
    QSize sizeHint() const override { return {160, 230}; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QSizeF m_size;
    ThumbnailCell m_cell;
    double ThumbnailCell::*m_marked = nullptr;
};
