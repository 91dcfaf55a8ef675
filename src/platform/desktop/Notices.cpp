#include "Notices.h"

#include "Deferred.h"

#include <QApplication>
#include <QCheckBox>
#include <QFrame>
#include <QGridLayout>
#include <QHash>
#include <QInputMethod>
#include <QKeyEvent>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScreen>
#include <QStyle>
#include <QWindow>

#include <algorithm>
#include <utility>

using Notices::Notice;

// Where the user types. A list or a page is too large to keep out of its way, not the field that opens in it.
static QRect fieldInUse() {
    const QWidget* field = QApplication::focusWidget();
    if (!field) return {};
    const QRect part = field->inputMethodQuery(Qt::ImInputItemClipRectangle).toRect(); // a table's open cell
    const bool isField = part.height() < field->window()->height() / 2;
    return isField ? QRect(field->mapToGlobal(part.topLeft()), part.size()) : QRect();
}

// Where the screen has room beside the window, else in a corner of it, but not over the field in use; at the
// left first, since fields and buttons mostly lie at the right. On Wayland nobody knows where on the screen
// the window is.
static QPoint placeBeside(const QWindow& work, const QSize& size) {
    const bool isKnown = !QGuiApplication::platformName().startsWith("wayland");
    const QRect screen = work.screen()->availableGeometry();
    const QRect window = isKnown ? work.frameGeometry() & screen : work.frameGeometry();
    const QRect used = fieldInUse();
    const int inside = window.right() + 1 - size.width();
    const QPoint below(window.left(), window.bottom() + 1);
    const QPoint places[] = {
        {window.right() + 1, window.top()},
        {window.left() - size.width(), window.top()},
        below,
        {window.left(), window.top() - size.height()},
        {window.left(), below.y() - size.height()},
        {inside, window.top()},
        {inside, below.y() - size.height()},
    };
    const auto* place = std::ranges::find_if(places, [&](const QPoint& each) {
        const QRect taken(each, size);
        return (isKnown ? screen : window).contains(taken) && !taken.intersects(used);
    });
    if (place != std::end(places)) return *place;
    return size.width() < window.width() ? QPoint(inside, window.top()) : below;
}

namespace {

// Of the kind that tips are: no desktop gives it the keyboard, and no dialog keeps clicks from it.
class NoticeWindow final : public QFrame {
public:
    NoticeWindow() : QFrame(nullptr, Qt::ToolTip) {
        setObjectName("Notice");
        setFrameStyle(QFrame::StyledPanel);
        auto* icon = new QLabel;
        icon->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxInformation).pixmap(32, 32));
        auto* ok = new QPushButton("OK");
        ok->setFocusPolicy(Qt::NoFocus);
        connect(ok, &QPushButton::clicked, this, &NoticeWindow::end);
        auto* layout = new QGridLayout(this);
        layout->addWidget(icon, 0, 0, Qt::AlignTop);
        layout->addLayout(m_texts = new QVBoxLayout, 0, 1);
        layout->addWidget(ok, 1, 1, Qt::AlignRight);
        const auto follow = [this] { m_follow.request(); };
        connect(qGuiApp, &QGuiApplication::focusObjectChanged, this, follow);
        connect(QGuiApplication::inputMethod(), &QInputMethod::inputItemClipRectangleChanged, this, follow);
        qApp->installEventFilter(this);
    }

    static void add(const Notice& notice) {
        if (!shown) shown = new NoticeWindow;
        shown->join(notice);
    }

protected:
    // Hears keys and clicks before anybody else, and keeps none.
    bool eventFilter(QObject*, QEvent* event) override {
        const bool isKey = event->type() == QEvent::ShortcutOverride;
        const bool goesOn =
            isKey || event->type() == QEvent::InputMethod || event->type() == QEvent::MouseButtonPress;
        if (!isVisible() || !goesOn) return false;
        if (isKey && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape)
            end();
        else if (!m_end.isPending())
            m_end.request();
        return false;
    }

    // Whoever clicks on it wants what lies below.
    void mouseReleaseEvent(QMouseEvent*) override { end(); }

    // On Wayland the desktop closes it together with the dialog beside which it stands.
    void closeEvent(QCloseEvent*) override { m_follow.request(); }

private:
    void end() {
        shown = nullptr; // what is told from now on comes in another one
        hide();
        deleteLater(); // but not before a question that the same key opens is answered
    }

    void join(const Notice& notice) {
        QPlainTextEdit*& details = m_details[notice.text];
        if (!details) details = addText(notice);
        QStringList lines = details->toPlainText().split('\n', Qt::SkipEmptyParts) + notice.details;
        lines.removeDuplicates();
        details->setPlainText(lines.join('\n'));
        const int shownLines = int(std::clamp<qsizetype>(lines.size(), 2, 6));
        details->setFixedHeight(details->fontMetrics().lineSpacing() * shownLines + 12);
        m_end.cancel(); // from the next key on
        hide();
        m_follow.request();
    }

    QPlainTextEdit* addText(const Notice& notice) {
        auto* title = new QLabel(notice.title);
        QFont bold = title->font();
        bold.setBold(true);
        title->setFont(bold);
        auto* details = new QPlainTextEdit;
        details->setReadOnly(true);
        details->setContextMenuPolicy(Qt::NoContextMenu);
        auto* choice = new QCheckBox(notice.choice);
        if (notice.chosen) connect(choice, &QCheckBox::toggled, this, notice.chosen);
        for (QWidget* each : {static_cast<QWidget*>(title), static_cast<QWidget*>(new QLabel(notice.text)),
                              static_cast<QWidget*>(details), static_cast<QWidget*>(choice)}) {
            each->setFocusPolicy(Qt::NoFocus);
            m_texts->addWidget(each);
        }
        title->setHidden(notice.title.isEmpty());
        details->setHidden(notice.details.isEmpty());
        choice->setHidden(notice.choice.isEmpty());
        return details;
    }

    // Stands beside the window that has the keyboard, out of the way of the next field, too, and goes while
    // another program has it.
    void follow() {
        if (shown != this) return; // it has ended
        QWindow* work = QGuiApplication::focusWindow();
        if (work && work->type() == Qt::Popup) return; // a menu, for a moment
        winId();
        const bool isBeside = isVisible() && windowHandle()->transientParent() == work;
        if (isBeside && !geometry().intersects(fieldInUse())) return;
        hide();
        if (!work) return;
        windowHandle()->setTransientParent(work);
        adjustSize();
        move(placeBeside(*work, size()));
        show();
    }

    static inline NoticeWindow* shown = nullptr;

    QVBoxLayout* m_texts;
    QHash<QString, QPlainTextEdit*> m_details; // by the text above them
    Deferred m_follow{[this] { follow(); }};
    Deferred m_end{[this] { isVisible() && !underMouse() ? end() : m_end.request(); }, 8000};
};

Notices::Reader* reader = nullptr;

} // namespace

void Notices::tell(const Notice& notice) {
    if (reader) return void(reader->told << notice);
    NoticeWindow::add(notice);
}

void Notices::tell(const QString& text, const QString& title) {
    tell({text, title});
}

Notices::Reader::Reader() : m_previous(std::exchange(reader, this)) {}

Notices::Reader::~Reader() {
    reader = m_previous;
}
