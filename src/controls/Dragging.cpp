#include "Dragging.h"

#include <QApplication>
#include <QDrag>
#include <QDropEvent>

static constexpr int ScrollingEdge = 24; // for what is dragged in: its pointer needn't leave the view

Dragging::Dragging(QAbstractScrollArea* view) : QObject(view), m_view(view), m_scroller(view) {
    view->viewport()->installEventFilter(this);
    connect(&m_scroller, &EdgeScroller::scrolled, this, &Dragging::scrolled);
}

bool Dragging::hasBegun(const QPoint& position) const {
    return (position - m_pressedAt).manhattanLength() >= QApplication::startDragDistance();
}

Qt::DropAction Dragging::start(std::unique_ptr<QMimeData> data, Qt::DropActions actions) {
    auto* drag = new QDrag(m_view);
    drag->setMimeData(data.release());
    return drag->exec(actions);
}

bool Dragging::eventFilter(QObject*, QEvent* event) {
    switch (event->type()) {
    case QEvent::DragEnter:
        takeDrop(static_cast<QDropEvent*>(event));
        event->accept(); // every move decides for itself
        return true;
    case QEvent::DragMove:
    case QEvent::Drop:
        takeDrop(static_cast<QDropEvent*>(event));
        return true;
    case QEvent::DragLeave:
        m_scroller.stop();
        emit left();
        return true;
    default:
        return false;
    }
}

void Dragging::takeDrop(QDropEvent* event) {
    const bool ends = event->type() == QEvent::Drop;
    Drop drop{event->mimeData(), event->position().toPoint(), event->source() == m_view};
    if (ends)
        m_scroller.stop();
    else
        m_scroller.follow(drop.position, ScrollingEdge);
    emit over(drop);
    event->setDropAction(drop.action);
    event->setAccepted(drop.action != Qt::IgnoreAction);
    if (!ends) return;
    if (event->isAccepted())
        emit dropped(drop);
    else
        emit left();
}
