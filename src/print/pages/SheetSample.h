// A small picture of a thumbnail sheet: its cells, with photos and captions hinted at.
#pragma once

#include "ThumbnailStyle.h"

#include <QWidget>

class SheetSample : public QWidget {
    Q_OBJECT

public:
    using QWidget::QWidget;
    void setStyle(const ThumbnailStyle& style) {
        m_style = style;
        update();
    }
    QSize sizeHint() const override { return {200, 230}; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    ThumbnailStyle m_style;
};
