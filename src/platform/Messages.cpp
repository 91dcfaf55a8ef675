/*
 * Shows message boxes with Japanese captions, or lets a function answer in their place. Everything
 * goes through show, which looks first whether an Answers object has put such a function into the
 * one shared slot. These objects nest: each keeps its predecessor and puts it back, so they have
 * to end in the reverse order of their making.
 */
#include "Messages.h"

#include "PointerHourglass.h"
#include "mdlLX6App.h"

#include <QAbstractButton>

#include <utility>

namespace {

Messages::Answer& answering() {
    static Messages::Answer answer;
    return answer;
}

constexpr std::pair<QMessageBox::StandardButton, const char*> captions[] = {
    {QMessageBox::Ok, "OK"},
    {QMessageBox::Cancel, "キャンセル"},
    {QMessageBox::Yes, "はい(&Y)"},
    {QMessageBox::No, "いいえ(&N)"},
    {QMessageBox::YesToAll, "すべてはい(&A)"},
    {QMessageBox::Abort, "中止(&A)"},
    {QMessageBox::Retry, "再試行(&R)"},
    {QMessageBox::Ignore, "無視(&I)"},
};

} // namespace

namespace Messages {

QMessageBox::StandardButton show(QWidget* owner, const Message& message) {
    Message shown = message;
    if (shown.title.isEmpty()) shown.title = mdlLX6App::GetAppTitle();
    // An empty function counts as false, and the box appears. The function gets the title filled
    // in, but line ends as they came.
    if (const Answer& answer = answering()) return answer(shown);

    const PointerDefault pointer; // an hourglass over the buttons would mislead
    QMessageBox box(shown.icon, shown.title, shown.text.replace(QStringLiteral("\r\n"), QStringLiteral("\n")),
                    shown.buttons, owner);
    // Otherwise Qt would guess, and a text that looks like HTML would lose its tags.
    box.setTextFormat(Qt::PlainText);
    // For buttons that this box lacks, button() gives null.
    for (const auto& [button, caption] : captions)
        if (QAbstractButton* standard = box.button(button)) standard->setText(QString::fromUtf8(caption));
    if (shown.preselected != QMessageBox::NoButton) box.setDefaultButton(shown.preselected);
    return QMessageBox::StandardButton(box.exec());
}

void inform(QWidget* owner, const QString& text, const QString& title) {
    show(owner, {text, title, QMessageBox::Information});
}

void warn(QWidget* owner, const QString& text, const QString& title) {
    show(owner, {text, title, QMessageBox::Warning});
}

// Whatever the answer is, only Yes gives true.
bool ask(QWidget* owner, const QString& text, const QString& title, QMessageBox::StandardButton preselected,
         QMessageBox::Icon icon) {
    return show(owner, {text, title, icon, QMessageBox::Yes | QMessageBox::No, preselected}) ==
           QMessageBox::Yes;
}

Answers::Answers(Answer answer) : m_previous(std::exchange(answering(), std::move(answer))) {}

Answers::~Answers() {
    answering() = std::move(m_previous);
}

} // namespace Messages
