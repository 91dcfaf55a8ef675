/*
 * Lays a thin frame over a view as its child and shows it by the focus events it filters from that
 * view.
 */
#include "FocusRing.h"

#include <QEvent>
#include <QPainter>

static constexpr int LineWidth = 2;

FocusRing::FocusRing(QWidget* view) : QWidget(view) {
    setAttribute(Qt::WA_TransparentForMouseEvents);
    view->installEventFilter(this);
    fit();
    setVisible(view->hasFocus());
}

// Only the line itself: what is inside is painted without this.
void FocusRing::fit() {
    setGeometry(parentWidget()->rect());
    setMask(QRegion(rect()) - rect().adjusted(LineWidth, LineWidth, -LineWidth, -LineWidth));
}

bool FocusRing::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::Resize) fit();
    if (event->type() == QEvent::FocusOut) hide();
    if (event->type() == QEvent::FocusIn) {
        // Children of the view created later would otherwise cover the line.
        raise();
        show();
    }
    // False lets the view handle the event as well.
    return false;
}

void FocusRing::paintEvent(QPaintEvent*) {
    QPainter(this).fillRect(rect(), palette().color(QPalette::Highlight));
}
