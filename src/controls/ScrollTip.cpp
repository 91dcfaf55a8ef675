/*
 * Shows a tip left of the vertical scroll bar, at about the height of the mouse, while the slider
 * is dragged; the connection ends when the view is destroyed.
 */
#include "ScrollTip.h"

#include <QScrollBar>
#include <QToolTip>

void ScrollTip::install(QAbstractScrollArea* view, std::function<QString()> text) {
    QScrollBar* bar = view->verticalScrollBar();
    QObject::connect(bar, &QScrollBar::sliderMoved, view, [view, bar, text = std::move(text)] {
        const QString tip = text();
        if (tip.isEmpty()) return QToolTip::hideText();
        const int width = QFontMetrics(QToolTip::font()).size(0, tip).width();
        const int x = bar->mapToGlobal(QPoint(0, 0)).x() - width - 40;
        QToolTip::showText({x, QCursor::pos().y() - 20}, ' ' + tip + ' ', view);
    });
}
