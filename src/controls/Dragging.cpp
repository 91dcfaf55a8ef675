#include "Dragging.h"

#include <QApplication>
#include <QDrag>
#include <QDropEvent>
#include <QPointer>

static constexpr int ScrollingEdge = 24;   // for what is dragged in: its pointer needn't leave the view
static const QWidget* ownSource = nullptr; // of what is dragged out of this program

namespace {

// A drag lasts until its drop has been answered, and on Wayland all keys belong to it, also those for a
// question about the drop; Escape then ends the program (Qt 6.8). So our own drops are held until the drag is
// over.
class HeldDrop : public QObject {
public:
    HeldDrop() { qApp->installEventFilter(this); }

    void letThrough() {
        qApp->removeEventFilter(this);
        if (!m_target) return;
        QDragEnterEvent enter(m_place, m_actions, &m_data, Qt::NoButton, Qt::NoModifier);
        QApplication::sendEvent(m_target, &enter);
        QDropEvent drop(m_place, m_actions, &m_data, Qt::NoButton, Qt::NoModifier);
        QApplication::sendEvent(m_target, &drop);
    }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (event->type() != QEvent::Drop || !watched->isWidgetType()) return false;
        const auto* drop = static_cast<QDropEvent*>(event);
        m_target = watched;
        m_place = drop->position().toPoint();
        m_actions = drop->possibleActions();
        for (const QString& format : drop->mimeData()->formats()) // the drag's own data ends with it
            m_data.setData(format, drop->mimeData()->data(format));
        event->accept();
        return true;
    }

private:
    QPointer<QObject> m_target;
    QPoint m_place;
    Qt::DropActions m_actions;
    QMimeData m_data;
};

} // namespace

Dragging::Dragging(QAbstractScrollArea* view) : QObject(view), m_view(view), m_scroller(view) {
    view->viewport()->installEventFilter(this);
    connect(&m_scroller, &EdgeScroller::scrolled, this, &Dragging::scrolled);
}

bool Dragging::hasBegun(const QPoint& position) const {
    return (position - m_pressedAt).manhattanLength() >= QApplication::startDragDistance();
}

Qt::DropAction Dragging::start(QWidget* source, std::unique_ptr<QMimeData> data, Qt::DropActions actions) {
    ownSource = source;
    HeldDrop drop;
    auto* drag = new QDrag(source);
    drag->setMimeData(data.release());
    const Qt::DropAction action = drag->exec(actions);
    drop.letThrough();
    ownSource = nullptr;
    return action;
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
    Drop drop{event->mimeData(), event->position().toPoint(), ownSource == m_view};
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
