#include "EventRules.h"

#include "Composition.h"
#include "KeyboardReturn.h"

#include <QAbstractButton>
#include <QAbstractScrollArea>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QFocusEvent>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMenu>
#include <QMenuBar>
#include <QPushButton>
#include <QRadioButton>
#include <QToolButton>

static bool isEnter(const QEvent& event) {
    if (event.type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    return (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) &&
           !(key.modifiers() & ~Qt::KeypadModifier);
}

namespace {

// What was typed with an input method and not confirmed is entered before a click does anything.
class CompositionEnds : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        if (event.type() == QEvent::InputMethod && receiver == QGuiApplication::focusObject())
            return m_composition.hears(receiver, static_cast<QInputMethodEvent&>(event));
        if (event.type() == QEvent::MouseButtonPress || event.type() == QEvent::Close) m_composition.end();
        return false;
    }

    Composition m_composition;
};

// Alt with a letter leads to the field or menu with that letter. Where none has it, Qt would write the
// letter, or look for it in a list.
class AltWritesNothing : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        const bool isMenu = qobject_cast<QMenu*>(receiver) || qobject_cast<QMenuBar*>(receiver);
        if (event.type() != QEvent::KeyPress || isMenu) return false;
        const auto& key = static_cast<const QKeyEvent&>(event);
        const auto modifiers = key.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier);
        return modifiers == Qt::AltModifier && !key.text().isEmpty() && key.text()[0].isPrint();
    }
};

// A field learns that a menu opens, by its key or over the field, before Qt begins to open it: the field may
// refuse its text, and with a message in the midst Qt would crash, or wait for the menu for ever.
class FieldsEndBeforeMenus : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        QWidget* field = QApplication::focusWidget();
        const bool isByKey = event.type() == QEvent::Shortcut && qobject_cast<QMenuBar*>(receiver);
        if (!field || !(isByKey || (event.type() == QEvent::ContextMenu && receiver == field))) return false;
        QFocusEvent end(QEvent::FocusOut, Qt::PopupFocusReason);
        QCoreApplication::sendEvent(field, &end);
        return false;
    }
};

// Enter presses the button that the user is on. On some desktops Qt would press the default one of the dialog
// instead: OK, while the user is on キャンセル.
class EnterPressesButton : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        if (!isEnter(event)) return false;
        auto* button = qobject_cast<QAbstractButton*>(receiver);
        const bool isForCommands = qobject_cast<QPushButton*>(button) || qobject_cast<QToolButton*>(button);
        if (!isForCommands || !button->hasFocus() || !button->isEnabled()) return false;
        button->click();
        return true;
    }
};

// On GNOME, Enter would only choose once more what is chosen, turn a check mark over or open a list.
// Everywhere it goes to the dialog around them, which presses its default button.
class EnterLeavesChoice : public EventRule {
    QObject* receiverOf(QObject* receiver, const QEvent& event) override {
        if (!isEnter(event)) return receiver;
        auto* widget = qobject_cast<QWidget*>(receiver);
        const bool isChoice = qobject_cast<QRadioButton*>(widget) || qobject_cast<QCheckBox*>(widget);
        QWidget* around = isChoice || isDropDownList(widget) ? widget->parentWidget() : nullptr;
        return around ? around : receiver;
    }

    // A list to choose from, but not one in a cell of a table: there Enter ends the input.
    static bool isDropDownList(const QWidget* widget) {
        const auto* list = qobject_cast<const QComboBox*>(widget);
        if (!list || list->isEditable() || !list->parentWidget()) return false;
        const auto* table = qobject_cast<const QAbstractScrollArea*>(list->parentWidget()->parentWidget());
        return !table || table->viewport() != list->parentWidget();
    }
};

// The wheel scrolls past a list or number box that the user isn't in: its value must not change.
class WheelPassesFields : public EventRule {
    QObject* receiverOf(QObject* receiver, const QEvent& event) override {
        if (event.type() != QEvent::Wheel) return receiver;
        auto* widget = qobject_cast<QWidget*>(receiver);
        for (; widget && !widget->isWindow(); widget = widget->parentWidget())
            if (qobject_cast<QComboBox*>(widget) || qobject_cast<QAbstractSpinBox*>(widget))
                return widget->hasFocus() ? receiver : widget->parentWidget();
        return receiver;
    }
};

// A button that was pressed by its access key clicks a moment later, by a timer. When a dialog has opened in
// the meantime, the click would reach a window that the user can't use now.
class LateClicksStayUnheard : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        const auto* button = qobject_cast<QAbstractButton*>(receiver);
        const QWidget* dialog = QApplication::activeModalWidget();
        if (event.type() != QEvent::Timer || !button || !dialog || button->isCheckable()) return false;
        for (const QWidget* widget = button; widget; widget = widget->parentWidget())
            if (widget == dialog) return false;
        const QSignalBlocker unheard(receiver);
        receiver->event(&event);
        return true;
    }
};

} // namespace

std::vector<std::unique_ptr<EventRule>> makeEventRules() {
    std::vector<std::unique_ptr<EventRule>> rules;
    rules.push_back(std::make_unique<CompositionEnds>());
    rules.push_back(std::make_unique<AltWritesNothing>());
    rules.push_back(std::make_unique<FieldsEndBeforeMenus>());
    rules.push_back(std::make_unique<EnterPressesButton>());
    rules.push_back(std::make_unique<EnterLeavesChoice>());
    rules.push_back(std::make_unique<WheelPassesFields>());
    rules.push_back(std::make_unique<LateClicksStayUnheard>());
    rules.push_back(std::make_unique<KeyboardReturn>());
    return rules;
}
