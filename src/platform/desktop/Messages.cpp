#include "Messages.h"

#include "PointerHourglass.h"
#include "mdlLX6App.h"

#include <QAbstractButton>
#include <QApplication>
#include <QElapsedTimer>
#include <QEventLoop>
#include <QLabel>
#include <QLayout>
#include <QLineEdit>
#include <QTimer>
#include <QWindow>

#include <algorithm>
#include <optional>
#include <ranges>
#include <utility>

namespace {

Messages::Answer& answering() {
    static Messages::Answer answer;
    return answer;
}

// Whoever is still typing doesn't mean the message: a blank would press its button, unread.
class DeafToTyping : public QObject {
public:
    explicit DeafToTyping(QWidget& box) {
        box.installEventFilter(this);
        m_sinceKey.start();
    }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override {
        if (watched->isWidgetType()) { // its window hears of keys before the shortcuts do
            if (event->type() == QEvent::Show)
                static_cast<QWidget*>(watched)->windowHandle()->installEventFilter(this);
            return false;
        }
        if (event->type() == QEvent::ShortcutOverride) m_isTyping = m_sinceKey.restart() < 500;
        return m_isTyping && (event->type() == QEvent::ShortcutOverride || event->type() == QEvent::KeyPress);
    }

private:
    QElapsedTimer m_sinceKey;
    bool m_isTyping = false;
};

// Qt fills each line, which often left "す。" alone on the last one: the text gets the least width at which
// it has as many lines.
class EvenBox : public QMessageBox {
public:
    using QMessageBox::QMessageBox;

protected:
    void showEvent(QShowEvent* event) override {
        QMessageBox::showEvent(event); // breaks the lines
        auto* label = findChild<QLabel*>("qt_msgbox_label");
        if (!label || !label->wordWrap()) return;
        const int full = label->width();
        const int longestWord = std::min(label->minimumSizeHint().width(), full);
        const auto hasMoreLines = [&, height = label->heightForWidth(full)](int width) {
            return label->heightForWidth(width) > height;
        };
        const int least =
            *std::ranges::partition_point(std::views::iota(longestWord, full + 1), hasMoreLines);
        label->setContentsMargins(0, 0, full - least, 0);
    }

    // Qt takes the width from the screen, and Wayland has none while the only monitor sleeps: what opens then
    // would be answered unread (Qt 6.4), or stay unseen and block the program (6.8).
    void resizeEvent(QResizeEvent* event) override {
        QMessageBox::resizeEvent(event);
        if (width() == 0) setFixedSize(layout()->totalSizeHint());
    }
};

} // namespace

namespace Messages {

// The dialog in front, as nothing else takes input.
static QWidget* usualOwner() {
    QWidget* dialog = QApplication::activeModalWidget();
    return dialog ? dialog : QApplication::activeWindow();
}

// KDE's own words are in part English (plasma-integration 6.3).
static void nameButtons(const QMessageBox& box) {
    static constexpr std::pair<QMessageBox::StandardButton, const char*> names[] = {
        {QMessageBox::Ok, "OK"},         {QMessageBox::Cancel, "キャンセル"},
        {QMessageBox::Yes, "はい(&Y)"},  {QMessageBox::YesToAll, "すべてはい(&A)"},
        {QMessageBox::No, "いいえ(&N)"}, {QMessageBox::Retry, "再試行"},
        {QMessageBox::Abort, "中止"},    {QMessageBox::Ignore, "無視"},
        {QMessageBox::Help, "ヘルプ"}};
    for (const auto& [button, name] : names)
        if (QAbstractButton* present = box.button(button)) present->setText(QString::fromUtf8(name));
}

// Letters of an input method still reach the field below, which would tell the same over again.
static bool isBeingTold(const Message& message) {
    const auto* box = qobject_cast<QMessageBox*>(QApplication::activeModalWidget());
    return box && message.buttons == QMessageBox::Ok && box->text() == message.text;
}

QMessageBox::StandardButton show(QWidget* owner, const Message& message) {
    Message shown = message;
    if (shown.title.isEmpty()) shown.title = mdlLX6App::GetAppTitle();
    if (const Answer& answer = answering()) return answer(shown);
    shown.text.replace(QStringLiteral("\r\n"), QStringLiteral("\n"));
    if (isBeingTold(shown)) return QMessageBox::Ok;

    // Whoever runs a test or a program in a terminal sees what waits for an answer.
    qInfo("%s: %s", qUtf8Printable(shown.title), qUtf8Printable(shown.text.simplified()));
    const PointerDefault pointer; // an hourglass over the buttons would mislead
    EvenBox box(shown.icon, shown.title, shown.text, shown.buttons, owner ? owner : usualOwner());
    nameButtons(box);
    box.setTextFormat(Qt::PlainText);
    if (!shown.details.isEmpty()) box.setDetailedText(shown.details);
    if (!shown.picture.isNull()) box.setIconPixmap(shown.picture.pixmap(40, 40));
    if (shown.preselected != QMessageBox::NoButton) box.setDefaultButton(shown.preselected);
    std::optional<DeafToTyping> deaf;
    if (shown.buttons == QMessageBox::Ok) deaf.emplace(box);
    return QMessageBox::StandardButton(box.exec());
}

void inform(QWidget* owner, const QString& text, const QString& title) {
    show(owner, {text, title, QMessageBox::Information});
}

void warn(QWidget* owner, const QString& text, const QString& title) {
    show(owner, {text, title, QMessageBox::Warning});
}

// After a message some desktops take their time.
static void awaitKeyboard(const QWindow* window) {
    if (answering() || QGuiApplication::focusWindow() == window) return;
    QEventLoop loop;
    QObject::connect(qGuiApp, &QGuiApplication::focusWindowChanged, &loop, [&](const QWindow* now) {
        if (now == window) loop.quit();
    });
    QTimer::singleShot(500, &loop, &QEventLoop::quit);
    loop.exec(QEventLoop::ExcludeUserInputEvents);
}

void refuse(QWidget* field, const QString& text, const QString& title) {
    const QWidget* window = field->window();
    const auto isClosed = [window] {
        return window->isHidden() && window->testAttribute(Qt::WA_WState_ExplicitShowHide);
    };
    if (isClosed()) return; // the window would perhaps go under the message
    warn(field->window(), text, title.isEmpty() ? field->window()->windowTitle() : title);
    if (isClosed()) return;
    awaitKeyboard(window->windowHandle()); // a menu that opens too early would leave the window without it
    field->setFocus();
    auto* line = qobject_cast<QLineEdit*>(field);
    if (!line) line = field->findChild<QLineEdit*>(); // of a list or a number box
    if (!line) return;
    line->selectAll();
    // When the user was leaving the field, that still takes the selection away.
    QMetaObject::invokeMethod(line, &QLineEdit::selectAll, Qt::QueuedConnection);
}

bool ask(QWidget* owner, const QString& text, const QString& title, QMessageBox::StandardButton preselected,
         QMessageBox::Icon icon) {
    return show(owner, {text, title, icon, QMessageBox::Yes | QMessageBox::No, preselected}) ==
           QMessageBox::Yes;
}

bool askToDrop(QWidget* window, const QString& changed) {
    return show(window, {.text = changed + "が変更されています。\r\nこのまま閉じてもよろしいですか？",
                         .title = window->windowTitle(),
                         .buttons = QMessageBox::Ok | QMessageBox::Cancel,
                         .preselected = QMessageBox::Cancel}) == QMessageBox::Ok;
}

QString listOf(const QStringList& items, qsizetype most) {
    const QString text = items.mid(0, most).join(u'\n');
    return items.size() > most ? text + QString("\nほか %1 件").arg(items.size() - most) : text;
}

Answers::Answers(Answer answer) : m_previous(std::exchange(answering(), std::move(answer))) {}

Answers::~Answers() {
    answering() = std::move(m_previous);
}

} // namespace Messages
