// The one way to a message box; a test can answer in the user's place.
#pragma once

#include <QIcon>
#include <QMessageBox>

#include <functional>

namespace Messages {

struct Message {
    QString text;
    QString title;
    QMessageBox::Icon icon = QMessageBox::Warning;
    QMessageBox::StandardButtons buttons = QMessageBox::Ok;
    QMessageBox::StandardButton preselected = QMessageBox::NoButton;
    QIcon picture = {};   // in place of the icon
    QString details = {}; // shown when the user wants to see them
};

using Answer = std::function<QMessageBox::StandardButton(const Message&)>;

// Shows the message modally, over the active window when no owner is given. An empty title is the product's
// (mdlLX6App::GetAppTitle).
QMessageBox::StandardButton show(QWidget* owner, const Message& message);

void inform(QWidget* owner, const QString& text, const QString& title = {});
void warn(QWidget* owner, const QString& text, const QString& title = {});
// Tells why a field doesn't take what was entered, and goes back there: what is typed next replaces it. The
// usual title is that of the field's window.
void refuse(QWidget* field, const QString& text, const QString& title = {});
// A question with Yes and No; true for Yes.
bool ask(QWidget* owner, const QString& text, const QString& title = {},
         QMessageBox::StandardButton preselected = QMessageBox::Yes,
         QMessageBox::Icon icon = QMessageBox::Question);
// Before a window closes without storing what the user has changed there, which the text names: true when he
// gives it up. キャンセル is chosen, or one key too many would do it.
bool askToDrop(QWidget* window, const QString& changed);

// For the text of a message, one a line: the first ones, and how many more there are.
QString listOf(const QStringList& items, qsizetype most = 20);

// While it lives, messages go to the function instead of the screen.
class Answers {
public:
    explicit Answers(Answer answer);
    ~Answers();
    Answers(const Answers&) = delete;
    Answers& operator=(const Answers&) = delete;

private:
    Answer m_previous;
};

} // namespace Messages
