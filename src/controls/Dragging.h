// Dragging in a scroll area that owns this: things that leave it, things that are dropped into it, and what
// the user stretches or moves inside. Near the edges the view scrolls.
#pragma once

#include "EdgeScroller.h"

#include <QMimeData>

#include <memory>

class Dragging : public QObject {
    Q_OBJECT

public:
    explicit Dragging(QAbstractScrollArea* view);

    // Whether the pressed mouse has moved so far that the user drags.
    void press(const QPoint& position) { m_pressedAt = position; }
    bool hasBegun(const QPoint& position) const;

    // Out of a view; returns when the user has dropped it. Only then does it come to a view of this program,
    // which may ask him about it.
    static Qt::DropAction start(QWidget* source, std::unique_ptr<QMimeData> data, Qt::DropActions actions);

    // Inside: call it at every move of the pressed mouse, and "stop" at its release.
    void follow(const QPoint& position) { m_scroller.follow(position, 0); }
    void stop() { m_scroller.stop(); }

    struct Drop {
        const QMimeData* data;
        QPoint position;                          // in the viewport
        bool own;                                 // dragged out of this view
        Qt::DropAction action = Qt::IgnoreAction; // set it to accept
    };

signals:
    void scrolled(const QPoint& position); // below the resting pointer
    void over(Dragging::Drop& drop);       // something may be dropped here: say so, and mark the place
    void left();                           // without a drop
    void dropped(const Dragging::Drop& drop);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void takeDrop(QDropEvent* event);

    QAbstractScrollArea* m_view;
    EdgeScroller m_scroller;
    QPoint m_pressedAt;
};
