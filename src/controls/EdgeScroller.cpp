/*
 * Turns a resting pointer into steady scrolling: follow stores the place and starts or stops the
 * timer, and at each timeout scroll moves both bars by half the distance beyond the inner part.
 */
#include "EdgeScroller.h"

#include <QScrollBar>

// How far a place lies beyond the inner part of a side; negative before it.
static int beyond(int place, int size, int margin) {
    // With size 200 and margin 24, place 10 gives -14 and place 190 gives 14.
    if (place < margin) return place - margin;
    return std::max(0, place - (size - margin));
}

EdgeScroller::EdgeScroller(QAbstractScrollArea* view) : QObject(view), m_view(view) {
    m_timer.setInterval(30);
    connect(&m_timer, &QTimer::timeout, this, &EdgeScroller::scroll);
}

void EdgeScroller::follow(const QPoint& position, int margin) {
    m_position = position;
    m_margin = margin;
    const QSize size = m_view->viewport()->size();
    if (beyond(position.x(), size.width(), margin) || beyond(position.y(), size.height(), margin)) {
        // Starting a running timer would begin its interval anew, and quick moves could hold off
        // the scrolling.
        if (!m_timer.isActive()) m_timer.start();
    } else {
        m_timer.stop();
    }
}

void EdgeScroller::scroll() {
    const QSize size = m_view->viewport()->size();
    QScrollBar* across = m_view->horizontalScrollBar();
    QScrollBar* down = m_view->verticalScrollBar();
    const QPoint before(across->value(), down->value());
    across->setValue(before.x() + beyond(m_position.x(), size.width(), m_margin) / 2);
    down->setValue(before.y() + beyond(m_position.y(), size.height(), m_margin) / 2);
    // The bars keep to their ranges, so at the end of the view nothing is told.
    if (before != QPoint(across->value(), down->value())) emit scrolled(m_position);
}
