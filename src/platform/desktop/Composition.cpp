#include "Composition.h"

#include <QApplication>
#include <QGraphicsScene>
#include <QGraphicsTextItem>
#include <QGraphicsView>
#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTextEdit>

#include <utility>

static Composition* current = nullptr;

// The side of IBus in Qt 6.4 would keep a text that the user gave up, and enter it when he leaves the widget.
Composition::Composition()
    : m_forget([this] {
          if (m_text.isEmpty()) QGuiApplication::inputMethod()->reset();
      }) {
    current = this;
}

Composition::~Composition() {
    current = nullptr;
}

// What is typed gets the looks of the selected letters, as without an input method. Qt 6.4 forgets them with
// the letters.
template <class Edit>
static std::function<void()> takeOutSelection(QPointer<Edit> field) {
    QTextCursor selected = field->textCursor();
    const int from = selected.selectionStart(), to = selected.selectionEnd();
    if (from == to) return {};
    const QTextCharFormat looks = selected.charFormat();
    selected.removeSelectedText();
    selected.setCharFormat(looks);
    field->setTextCursor(selected);
    return [=, rest = field->document()->characterCount()] {
        if (!field || field->document()->characterCount() != rest) return;
        field->document()->undo();
        QTextCursor cursor = field->textCursor();
        cursor.setPosition(from);
        cursor.setPosition(to, QTextCursor::KeepAnchor);
        field->setTextCursor(cursor);
    };
}

// Before a text is entered in its place. Gives what brings it back.
static std::function<void()> takeOutSelection(QObject* field) {
    const auto* part = qobject_cast<QWidget*>(field);
    const bool isInPopup = part && part->window()->windowType() == Qt::Popup;
    if (QWidget* owner = isInPopup ? part->window()->parentWidget() : nullptr)
        field = owner; // to which an open list passes on what is composed
    if (auto* text = qobject_cast<QTextEdit*>(field)) return takeOutSelection(QPointer(text));
    if (auto* text = qobject_cast<QPlainTextEdit*>(field)) return takeOutSelection(QPointer(text));
    if (const auto* view = qobject_cast<QGraphicsView*>(field); view && view->scene())
        if (auto* text = dynamic_cast<QGraphicsTextItem*>(view->scene()->focusItem()))
            return takeOutSelection(QPointer(text));
    auto* line = qobject_cast<QLineEdit*>(field);
    if (!line) line = field->findChild<QLineEdit*>({}, Qt::FindDirectChildrenOnly); // of a list or a number
    if (!line || !line->hasSelectedText()) return {};
    const int from = line->selectionStart();
    const QString selected = line->selectedText();
    return [=, line = QPointer(line), rest = line->text().remove(from, selected.size())] {
        if (!line || line->text() != rest) return;
        line->isUndoAvailable() ? line->undo() : line->insert(selected);
        line->setSelection(from, int(selected.size()));
    };
}

// By a table to its cell, a view to its scene, or an open list to its field: it was heard there.
static bool isPassedOn(const QObject* receiver) {
    const auto* field = qobject_cast<const QWidget*>(receiver);
    const bool isBelowList = QApplication::activePopupWidget() && receiver != QGuiApplication::focusObject();
    return !field || field->focusProxy() || isBelowList;
}

bool Composition::hears(QObject* receiver, QInputMethodEvent& event) {
    if (&event == m_passed) return false;
    const QString committed = event.commitString();
    const bool isEmpty = event.preeditString().isEmpty() && committed.isEmpty();
    if (isPassedOn(receiver)) {
        if (!isEmpty && !m_giveBack) m_giveBack = takeOutSelection(receiver);
        return false;
    }
    const bool isToldAgain = !committed.isEmpty() && committed == m_ended;
    // Nothing at all comes with the keyboard, and a field would take it for the user's.
    if (m_text.isEmpty() && !event.replacementLength() && (isEmpty || isToldAgain)) return true;
    const bool isSame = receiver == m_receiver;
    if (!committed.isEmpty()) m_ended = committed == m_text ? committed : QString();
    const bool isOver = event.preeditString().isEmpty() && !m_text.isEmpty();
    if (isOver && committed.isEmpty()) m_forget.request();
    if (!isSame && !isEmpty) m_giveBack = takeOutSelection(receiver);
    m_text = event.preeditString();
    m_receiver = m_text.isEmpty() ? nullptr : receiver;
    if (!m_text.isEmpty()) m_ended.clear();
    if (!isOver || !isSame || !m_giveBack) return false;
    pass(receiver, event);
    return true;
}

void Composition::pass(QPointer<QObject> receiver, QInputMethodEvent& event) {
    const auto giveBack = std::exchange(m_giveBack, {});
    m_passed = &event;
    QCoreApplication::sendEvent(receiver, &event);
    m_passed = nullptr;
    if (receiver) giveBack();
}

void Composition::end() {
    if (m_text.isEmpty()) return;
    QInputMethodEvent event;
    event.setCommitString(m_text);
    if (m_receiver) QCoreApplication::sendEvent(m_receiver, &event);
    m_text.clear();
    // Fcitx 5 enters the text by itself then, where the keyboard is by now: it was heard already.
    QGuiApplication::inputMethod()->reset();
}

void Composition::endCurrent(const QObject* receiver) {
    if (current && (!receiver || receiver == current->m_receiver)) current->end();
}
