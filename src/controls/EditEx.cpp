/*
 * Joins the selection signals of one text widget at a time, and its input method events seen
 * through an event filter, into SelChange.
 */
#include "EditEx.h"

#include <QEvent>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QTextEdit>
#include <QTimer>

void EditEx::InitCtrl(QWidget* field) {
    if (!field) return;
    // Without this the former field would go on reporting, and a field given twice would report
    // twice.
    if (m_field) {
        m_field->removeEventFilter(this);
        m_field->disconnect(this);
    }
    m_field = field;
    field->installEventFilter(this);
    if (auto* line = qobject_cast<QLineEdit*>(field)) {
        connect(line, &QLineEdit::selectionChanged, this, &EditEx::SelChange);
    } else if (auto* text = qobject_cast<QTextEdit*>(field)) {
        connect(text, &QTextEdit::selectionChanged, this, &EditEx::SelChange);
    } else if (auto* plain = qobject_cast<QPlainTextEdit*>(field)) {
        connect(plain, &QPlainTextEdit::selectionChanged, this, &EditEx::SelChange);
    }
}

bool EditEx::eventFilter(QObject* watched, QEvent* event) {
    // The field handles the event first.
    if (event->type() == QEvent::InputMethod) QTimer::singleShot(0, this, &EditEx::SelChange);
    // The filter only watches: the event must still reach the field.
    return QObject::eventFilter(watched, event);
}
