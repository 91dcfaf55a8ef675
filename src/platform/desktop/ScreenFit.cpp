#include "ScreenFit.h"

#include <QApplication>
#include <QBoxLayout>
#include <QDialogButtonBox>
#include <QMainWindow>
#include <QPointer>
#include <QPushButton>
#include <QResizeEvent>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QTimer>
#include <QWindow>

#include <algorithm>
#include <utility>

static const QString scrollerName = QStringLiteral("ScreenFit");

namespace {

// Asks for all the room that its content would like, as far as there is some.
class Scroller final : public QScrollArea {
public:
    // In the window from the start: Tab goes on through it in the same order.
    Scroller(QWidget& window, QWidget* content, const QSize& room) : QScrollArea(&window), m_room(room) {
        setObjectName(scrollerName);
        setFrameShape(NoFrame);
        setWidgetResizable(true);
        setWidget(content);
    }

    QSize sizeHint() const override {
        const QSize wanted = widget()->sizeHint(), room = wanted.boundedTo(m_room);
        const int bar = room.height() < wanted.height() ? verticalScrollBar()->sizeHint().width() : 0;
        return {std::min(room.width() + bar, m_room.width()), room.height()};
    }

    QSize minimumSizeHint() const override { return sizeHint(); } // by which some windows set their size

protected:
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (watched == widget() && event->type() == QEvent::LayoutRequest) updateGeometry();
        return QScrollArea::eventFilter(watched, event);
    }

private:
    const QSize m_room;
};

} // namespace

static bool holds(const QLayoutItem* item, const QWidget* widget) {
    if (auto* own = const_cast<QLayoutItem*>(item)->widget())
        return own == widget || own->isAncestorOf(widget);
    const QLayout* layout = const_cast<QLayoutItem*>(item)->layout();
    for (int i = 0; layout && i < layout->count(); ++i)
        if (holds(layout->itemAt(i), widget)) return true;
    return false;
}

// The row with the default button, which questions don't have yet, for which the caller finds another place.
static QLayoutItem* takeButtons(const QWidget& window) {
    QLayout* layout = window.layout();
    for (const QPushButton* button : window.findChildren<QPushButton*>()) {
        if (!button->isDefault() && !qobject_cast<QDialogButtonBox*>(button->parentWidget())) continue;
        for (int i = 0; i < layout->count(); ++i) {
            const QLayoutItem* row = layout->itemAt(i);
            const bool isLow = row->sizeHint().height() < 3 * button->sizeHint().height();
            if (isLow && holds(row, button)) return layout->takeAt(i);
        }
    }
    return nullptr;
}

static void scroll(QWidget& window, QSize room) {
    const QPointer<QWidget> focus = window.focusWidget();
    QLayout* all = window.layout();
    const QLayout::SizeConstraint constraint = all->sizeConstraint();
    const QMargins margins = all->contentsMargins();
    room = room.shrunkBy(margins);
    QLayoutItem* buttons = takeButtons(window);
    if (buttons) room.rheight() -= buttons->sizeHint().height() + std::max(all->spacing(), 0);

    auto* content = new QWidget(&window);
    content->setLayout(all); // with all that is in it, which Qt would show only later
    for (QWidget* each : content->findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
        if (!each->isHidden() || !each->testAttribute(Qt::WA_WState_ExplicitShowHide)) each->show();
    all->setContentsMargins({});
    all->setSizeConstraint(QLayout::SetDefaultConstraint);
    auto* outer = new QVBoxLayout(&window);
    outer->setContentsMargins(margins);
    auto* scroller = new Scroller(window, content, room);
    outer->addWidget(scroller, 1);
    scroller->show();
    if (buttons && buttons->layout()) outer->addLayout(buttons->layout());
    if (buttons && buttons->widget()) {
        outer->addWidget(buttons->widget());
        delete buttons;
    }
    window.setMinimumSize(0, 0);
    window.setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
    outer->setSizeConstraint(constraint);
    window.resize(std::max(window.width(), outer->totalSizeHint().width()), window.height());
    if (focus) QMetaObject::invokeMethod(focus, qOverload<>(&QWidget::setFocus), Qt::QueuedConnection);
}

// One without a place gets it a moment later: beside its owner, or where the desktop puts new windows.
static void fit(QWidget& window, bool hasPlace = true) {
    QSize frame = window.frameGeometry().size() - window.size();
    if (frame.isNull()) frame = {8, 36}; // not known before the window shows
    const QScreen* screen = QGuiApplication::screenAt(window.geometry().center()); // it isn't told yet
    const QRect desk = (screen ? screen : window.screen())->availableGeometry();
    if (desk.isEmpty()) return; // Wayland has none while the only monitor sleeps
    const QSize room = desk.size() - frame;
    const auto isTooLarge = [&](const QSize& size) { return size.boundedTo(room) != size; };
    const QLayout* layout = qobject_cast<QMainWindow*>(&window) ? nullptr : window.layout();
    const bool isScrolling = window.findChild<QScrollArea*>(scrollerName, Qt::FindDirectChildrenOnly);
    if (layout && !isScrolling &&
        isTooLarge(layout->sizeConstraint() == QLayout::SetFixedSize ? layout->totalSizeHint()
                                                                     : layout->totalMinimumSize()))
        scroll(window, room);
    if (isTooLarge(window.size())) {
        window.setMinimumSize(window.minimumSize().boundedTo(room));
        window.resize(window.size().boundedTo(room));
    }
    if (!hasPlace) return;
    const QSize free = room - window.size();
    const QPoint place(std::clamp(window.x(), desk.x(), desk.x() + std::max(free.width(), 0)),
                       std::clamp(window.y(), desk.y(), desk.y() + std::max(free.height(), 0)));
    if (place != window.pos()) window.move(place);
}

// Not the user's doing: he would go on.
static bool isGrownByItself(const QWidget& window, const QResizeEvent& event) {
    const QSize &now = event.size(), &before = event.oldSize(), least = window.minimumSize();
    return (now.width() > before.width() && now.width() == least.width()) ||
           (now.height() > before.height() && now.height() == least.height());
}

static bool isFree(const QWidget& window) {
    const Qt::WindowType type = window.windowType();
    return window.isWindow() && (type == Qt::Window || type == Qt::Dialog || type == Qt::Tool);
}

// Xfce 4.18 and 4.20 leave a strip in view of what was on a screen that is gone, and bring a window that
// isn't maximised or minimised any more back to where it was there. Other desktops find a place, by then.
static void fitAfterDesktop(QWidget* window) {
    QTimer::singleShot(500, window, [window] {
        if (!window->isVisible() || !isFree(*window)) return;
        if (window->windowState() == Qt::WindowNoState) return fit(*window);
        QObject::connect(
            window->windowHandle(), &QWindow::windowStateChanged, window,
            [window] { fitAfterDesktop(window); }, Qt::SingleShotConnection);
    });
}

ScreenFit::ScreenFit() {
    QObject::connect(qApp, &QGuiApplication::screenRemoved, qApp, [] {
        for (QWidget* window : QApplication::topLevelWidgets())
            fitAfterDesktop(window);
    });
}

bool ScreenFit::takes(QObject* receiver, QEvent& event) {
    const bool isShown = event.type() == QEvent::Show && !event.spontaneous();
    if (!(isShown || event.type() == QEvent::Resize) || !receiver->isWidgetType()) return false;
    auto* window = static_cast<QWidget*>(receiver);
    if (!isFree(*window) || window->windowState() != Qt::WindowNoState) return false;
    if (isShown)
        fit(*window, window->testAttribute(Qt::WA_Moved));
    else if (window->isVisible() && isGrownByItself(*window, static_cast<QResizeEvent&>(event)))
        QMetaObject::invokeMethod( // perhaps before a busy desktop has shown it
            window, [window] { fit(*window, window->testAttribute(Qt::WA_Mapped)); }, Qt::QueuedConnection);
    return false;
}
