#include "PickerKeys.h"

#include "basStandardCtrl.h"

#include <QComboBox>
#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QLineEdit>

PickerKeys::PickerKeys(QWidget* picker, QWidget* field) : QObject(picker), m_picker(picker), m_field(field) {
    picker->installEventFilter(this);
    field->installEventFilter(this);
}

static void selectText(QWidget* field) {
    const auto* list = qobject_cast<QComboBox*>(field);
    if (QLineEdit* line = list ? list->lineEdit() : qobject_cast<QLineEdit*>(field)) line->selectAll();
}

// The list of words for what is composed stands at the field.
void PickerKeys::answer(QInputMethodQueryEvent& query) const {
    QCoreApplication::sendEvent(m_field, &query);
    QRect caret = query.value(Qt::ImCursorRectangle).toRect();
    caret.moveTopLeft(m_picker->mapFromGlobal(m_field->mapToGlobal(caret.topLeft())));
    if (query.queries() & Qt::ImCursorRectangle) query.setValue(Qt::ImCursorRectangle, caret);
}

// Keys of a fast typist still come to the picker when it has just gone, and a table has opened an editor for
// the first one.
bool PickerKeys::eventFilter(QObject* watched, QEvent* event) {
    const QString entered = event->type() == QEvent::InputMethod
                                ? static_cast<QInputMethodEvent*>(event)->commitString()
                                : QString();
    if (watched == m_field) {
        // Not before: what is composed would end with the pop-up. A click, which ends it, too, may choose
        // there.
        if (!entered.isEmpty() && !QGuiApplication::mouseButtons()) m_picker->window()->hide();
        return false;
    }
    switch (event->type()) {
    case QEvent::FocusIn:
        selectText(m_field);
        return false;
    case QEvent::KeyPress:
        if (!basStandardCtrl::TypesText(*static_cast<QKeyEvent*>(event))) return false;
        m_picker->window()->hide();
        break;
    case QEvent::InputMethodQuery:
        answer(*static_cast<QInputMethodQueryEvent*>(event));
        return true;
    case QEvent::InputMethod:
        if (!entered.isEmpty() && entered.trimmed().isEmpty()) return true; // Space alone
        break;
    default:
        return false;
    }
    QWidget* inUse = m_field->window()->focusWidget();
    QCoreApplication::sendEvent(inUse ? inUse : m_field, event);
    if (event->type() == QEvent::InputMethod) QGuiApplication::inputMethod()->update(Qt::ImCursorRectangle);
    return true;
}
