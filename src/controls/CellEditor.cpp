/*
 * Edits the text of one table cell in a widget that suits it: a list, a rich text box, a text of
 * several lines or a single line. setText() hands in the cell's text, and text() returns exactly
 * that until the user has edited it. Keys pass through eventFilter(), which emits finished() with
 * true to accept and false for Escape. dismiss() is the last step: it silences the filter and has
 * both the widget and this object deleted later.
 */
#include "CellEditor.h"

#include "TextBox.h"
#include "WheelGuard.h"
#include "basComboBox.h"
#include "basStandardCtrl.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QCoreApplication>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QRegularExpression>

static QComboBox* makeList(QWidget* viewport, const GridChoices& choices) {
    auto* list = new QComboBox(viewport);
    list->addItems(choices.texts);
    list->setMaxVisibleItems(15);
    if (choices.free) basComboBox::MakeCellEditable(list);
    WheelGuard::guard(list); // the pointer lies on it while the user scrolls the table
    return list;
}

static QLineEdit* makeLine(QWidget* viewport) {
    auto* line = new QLineEdit(viewport);
    line->setFrame(false);
    return line;
}

static QPlainTextEdit* makeText(QWidget* viewport) {
    auto* text = new QPlainTextEdit(viewport);
    text->setFrameShape(QFrame::NoFrame);
    text->setTabChangesFocus(true);
    return text;
}

// Choices take precedence over the kind of text.
CellEditor::CellEditor(QWidget* viewport, const GridChoices* choices, CellText kind) {
    if (choices) {
        m_widget = makeList(viewport, *choices);
        connect(static_cast<QComboBox*>(m_widget), &QComboBox::activated, this, [this] {
            m_isChanged = true;
            // Picking from a fixed list completes the edit, without a key to pass on. In a free
            // list the picked text can still be changed, so editing goes on.
            if (fixedList()) emit finished(true, nullptr);
        });
    } else if (kind == CellText::Rich) {
        auto* box = new TextBox(TextBox::Rich, viewport);
        box->setFrameShape(QFrame::NoFrame);
        m_widget = box;
    } else if (kind == CellText::Lines) {
        m_widget = makeText(viewport);
    } else {
        m_widget = makeLine(viewport);
    }
    m_widget->setObjectName(QStringLiteral("cellEditor"));
    m_widget->installEventFilter(this);
    // In a free list the keys go to the inner line, not to the box around it.
    if (line() && line() != m_widget) line()->installEventFilter(this);
    // An open list gets the keys itself; with the filter there, typed letters search it too.
    if (QComboBox* list = fixedList()) list->view()->installEventFilter(this);
}

QComboBox* CellEditor::fixedList() const {
    auto* list = qobject_cast<QComboBox*>(m_widget);
    return list && !list->isEditable() ? list : nullptr;
}

QLineEdit* CellEditor::line() const {
    const auto* list = qobject_cast<QComboBox*>(m_widget);
    return list ? list->lineEdit() : qobject_cast<QLineEdit*>(m_widget);
}

// The text that begins with the letters typed so far, else one with such a word, as "1 - A4" for "A4".
// Letters that lead nowhere begin anew.
void CellEditor::search(const QString& letters) {
    QComboBox* list = fixedList();
    if (letters.isEmpty()) return;
    // With "A3", "B4" and "1 - A4", typing A finds "A3". A following 4 makes "A4", which begins no
    // text but does begin a word in "1 - A4". A following B makes "A4B", which leads nowhere, so B
    // alone is tried and finds "B4".
    for (const QString& wanted : {m_letters + letters, letters}) {
        for (const char* start : {"^", "\\s"}) {
            const int place =
                list->findText(start + QRegularExpression::escape(wanted), Qt::MatchRegularExpression);
            if (place < 0) continue;
            m_letters = wanted;
            if (list->view()->isVisible()) { // Enter picks it
                list->view()->setCurrentIndex(list->model()->index(place, list->modelColumn()));
            } else {
                list->setCurrentIndex(place);
                m_isChanged = true;
            }
            return;
        }
    }
}

bool CellEditor::search(const QKeyEvent& key) {
    // A key that types text counts as handled even when nothing matches, so the list's own
    // keyboard search never sees it.
    if (!basStandardCtrl::TypesText(key)) return false;
    search(key.text());
    return true;
}

void CellEditor::dismiss() {
    // Set first, so that the events caused below, and those until deletion, can't emit finished()
    // again.
    m_dismissed = true;
    QFocusEvent left(QEvent::FocusOut); // it tells what it has refused
    QCoreApplication::sendEvent(m_widget, &left);
    m_widget->setFocusProxy(nullptr); // which would lose the keyboard with it
    m_widget->hide();
    // finished() is emitted while the widget is still handling an event, so a slot that calls this
    // must not destroy either object at once.
    m_widget->deleteLater();
    deleteLater();
}

QString CellEditor::text() const {
    if (const auto* list = qobject_cast<QComboBox*>(m_widget)) {
        // A text outside a fixed list is only its placeholder. Given "A5" with the choices "A3"
        // and "A4", the index is -1 and "A5" is returned until something is picked.
        return list->isEditable() || list->currentIndex() >= 0 ? list->currentText() : m_given;
    }
    if (const auto* line = qobject_cast<QLineEdit*>(m_widget))
        return line->isModified() ? line->text() : m_given;
    if (const auto* box = qobject_cast<TextBox*>(m_widget)) return box->isEdited() ? box->rtf() : m_given;
    const auto* lines = static_cast<QPlainTextEdit*>(m_widget);
    // An untouched text keeps its own line breaks: "a\nb" comes back as it is, and gets "\r\n"
    // only once it has been edited.
    if (!lines->document()->isModified()) return m_given;
    return lines->toPlainText().replace('\n', QLatin1String("\r\n"));
}

void CellEditor::setText(const QString& text) {
    m_given = text;
    if (auto* list = qobject_cast<QComboBox*>(m_widget)) {
        list->setCurrentIndex(list->findText(text));
        list->setPlaceholderText(text); // shown while the text isn't one of the list
        if (list->isEditable()) list->setEditText(text);
    } else if (auto* line = qobject_cast<QLineEdit*>(m_widget)) {
        line->setText(text);
    } else if (auto* box = qobject_cast<TextBox*>(m_widget)) {
        box->setContent(text);
    } else {
        auto* lines = static_cast<QPlainTextEdit*>(m_widget);
        lines->setPlainText(text);
        lines->moveCursor(QTextCursor::End);
    }
}

bool CellEditor::isChanged() const {
    // A line counts as changed once it has been edited, even if the old text was typed back in.
    return m_isChanged || text() != m_given || (line() && line()->isModified());
}

void CellEditor::type(const QString& text) {
    if (fixedList()) return search(text);
    auto* box = qobject_cast<TextBox*>(m_widget);
    if (!box) {
        // setText() makes the new text the given one and clears the widget's modified state, so
        // without this flag isChanged() would find no difference.
        m_isChanged = true;
        return setText(text);
    }
    // The rich box is typed into instead of being filled by setText(), so m_given stays the cell's
    // former content.
    if (!box->isReadOnly() && text != box->text()) {
        box->selectText();
        box->insertPlainText(text);
    }
    box->moveCursor(QTextCursor::End);
}

// Does nothing for a fixed list, which has no text cursor.
void CellEditor::moveToEnd() {
    if (line())
        line()->end(false);
    else if (auto* box = qobject_cast<TextBox*>(m_widget))
        box->moveCursor(QTextCursor::End);
    else if (auto* lines = qobject_cast<QPlainTextEdit*>(m_widget))
        lines->moveCursor(QTextCursor::End);
}

void CellEditor::selectAll() {
    if (line())
        line()->selectAll();
    else if (auto* box = qobject_cast<TextBox*>(m_widget))
        box->selectText();
    else if (auto* lines = qobject_cast<QPlainTextEdit*>(m_widget))
        lines->selectAll();
}

void CellEditor::showList() {
    if (auto* list = qobject_cast<QComboBox*>(m_widget)) list->showPopup();
}

bool CellEditor::endsEdit(const QKeyEvent& key) const {
    // The keypad modifier isn't looked at, so Enter on the keypad counts as plain.
    const bool plain = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier));
    switch (key.key()) {
    case Qt::Key_Escape:
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // With a modifier it breaks the line.
        return plain || !(qobject_cast<QPlainTextEdit*>(m_widget) || qobject_cast<TextBox*>(m_widget));
    case Qt::Key_Up:
    case Qt::Key_Down: {
        const auto* words = qobject_cast<QComboBox*>(m_widget); // Alt+Down opens them
        const bool isText = words && words->isEditable() && !words->view()->isVisible();
        // Up and Down leave a single line, or a free list that is closed. In a fixed or open list
        // they move the choice, and in longer texts the cursor.
        return plain && (isText || qobject_cast<QLineEdit*>(m_widget));
    }
    default:
        return false;
    }
}

bool CellEditor::eventFilter(QObject* watched, QEvent* event) {
    if (m_dismissed) return false;
    if (fixedList()) {
        if (event->type() == QEvent::KeyPress && search(*static_cast<QKeyEvent*>(event))) return true;
        // Enter, Escape and the arrows stay with the open list; a pick comes back through
        // activated.
        if (watched != m_widget) return false; // the list that drops down
    }
    if (event->type() == QEvent::KeyPress) {
        auto* key = static_cast<QKeyEvent*>(event);
        if (endsEdit(*key)) {
            // The key belongs to the event being handled, so a slot may use it only during the
            // call.
            emit finished(key->key() != Qt::Key_Escape, key);
            return true;
        }
        // endsEdit() has already taken the plain Return, so only one with a modifier gets here,
        // and Shift, Ctrl and Alt all insert the same line break.
        if (auto* lines = qobject_cast<QPlainTextEdit*>(m_widget);
            lines && (key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter)) {
            lines->insertPlainText(QStringLiteral("\n"));
            return true;
        }
    }
    return QObject::eventFilter(watched, event);
}
