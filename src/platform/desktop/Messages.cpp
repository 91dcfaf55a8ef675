#include "Messages.h"

#include "PointerHourglass.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QLineEdit>

#include <utility>

namespace {

Messages::Answer& answering() {
    static Messages::Answer answer;
    return answer;
}

} // namespace

namespace Messages {

// The dialog in front, as nothing else takes input.
static QWidget* usualOwner() {
    QWidget* dialog = QApplication::activeModalWidget();
    return dialog ? dialog : QApplication::activeWindow();
}

QMessageBox::StandardButton show(QWidget* owner, const Message& message) {
    Message shown = message;
    if (shown.title.isEmpty()) shown.title = mdlLX6App::GetAppTitle();
    if (const Answer& answer = answering()) return answer(shown);

    // Whoever runs a test or a program in a terminal sees what waits for an answer.
    qInfo("%s: %s", qUtf8Printable(shown.title), qUtf8Printable(shown.text.simplified()));
    const PointerDefault pointer; // an hourglass over the buttons would mislead
    QMessageBox box(shown.icon, shown.title, shown.text.replace(QStringLiteral("\r\n"), QStringLiteral("\n")),
                    shown.buttons, owner ? owner : usualOwner());
    box.setTextFormat(Qt::PlainText);
    if (!shown.details.isEmpty()) box.setDetailedText(shown.details);
    if (!shown.picture.isNull()) box.setIconPixmap(shown.picture.pixmap(40, 40));
    if (shown.preselected != QMessageBox::NoButton) box.setDefaultButton(shown.preselected);
    return QMessageBox::StandardButton(box.exec());
}

void inform(QWidget* owner, const QString& text, const QString& title) {
    show(owner, {text, title, QMessageBox::Information});
}

void warn(QWidget* owner, const QString& text, const QString& title) {
    show(owner, {text, title, QMessageBox::Warning});
}

void refuse(QWidget* field, const QString& text, const QString& title) {
    const QWidget* window = field->window();
    const bool isClosed = window->isHidden() && window->testAttribute(Qt::WA_WState_ExplicitShowHide);
    if (isClosed) return; // the window would perhaps go under the message
    warn(field->window(), text, title.isEmpty() ? field->window()->windowTitle() : title);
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

QString listOf(const QStringList& items, qsizetype most) {
    const QString text = items.mid(0, most).join(u'\n');
    return items.size() > most ? text + QString("\nほか %1 件").arg(items.size() - most) : text;
}

Answers::Answers(Answer answer) : m_previous(std::exchange(answering(), std::move(answer))) {}

Answers::~Answers() {
    answering() = std::move(m_previous);
}

} // namespace Messages
