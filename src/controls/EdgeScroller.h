// Scrolls a view while the pointer, dragging something, is near or beyond its edges.
#pragma once

#include <QAbstractScrollArea>
#include <QTimer>

class EdgeScroller : public QObject {
    Q_OBJECT

public:
    explicit EdgeScroller(QAbstractScrollArea* view);

    // The pointer's place in the viewport; call it at every move. "margin" is how near the edge begins.
    void follow(const QPoint& position, int margin);
    void stop() { m_timer.stop(); }

signals:
    void scrolled(const QPoint& position); // the view moved below the resting pointer

private:
    void scroll();

    QAbstractScrollArea* m_view;
    QTimer m_timer;
    QPoint m_position;
    int m_margin = 0;
};
