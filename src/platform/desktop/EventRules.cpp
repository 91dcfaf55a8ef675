#include "EventRules.h"

#include "Composition.h"
#include "CopiedText.h"
#include "KeyboardReturn.h"
#include "ScreenFit.h"
#include "TypedAhead.h"

#include <QAbstractButton>
#include <QAbstractScrollArea>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QDialog>
#include <QDoubleSpinBox>
#include <QElapsedTimer>
#include <QFocusEvent>
#include <QGroupBox>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QPlainTextEdit>
#include <QPointer>
#include <QPushButton>
#include <QRadioButton>
#include <QRegularExpression>
#include <QTabWidget>
#include <QTextEdit>
#include <QToolButton>
#include <QWindow>

#include <algorithm>

static bool isEnter(const QEvent& event) {
    if (event.type() != QEvent::KeyPress) return false;
    const auto& key = static_cast<const QKeyEvent&>(event);
    return (key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter) &&
           !(key.modifiers() & ~Qt::KeypadModifier);
}

namespace {

// What is composed with an input method and not confirmed is entered before a click does anything, or a key
// that the method leaves to the program, or before the window closes or loses the keyboard: on GNOME's
// Wayland Qt 6.8 lets the next letter take its place. A notice that goes beside it changes nothing.
class ComposedTexts : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        switch (event.type()) {
        case QEvent::InputMethod:
            return m_composition.hears(receiver, static_cast<QInputMethodEvent&>(event));
        case QEvent::InputMethodQuery: // Qt 6.4 lets them write into locked fields
            if (!receiver->property("readOnly").toBool()) return false;
            static_cast<QInputMethodQueryEvent&>(event).setValue(Qt::ImEnabled, false);
            return true;
        case QEvent::ShortcutOverride: // comes before fields and commands hear of the key
            if (!isModifier(static_cast<QKeyEvent&>(event))) m_composition.end();
            return false;
        case QEvent::Close:
        case QEvent::FocusAboutToChange:
            if (receiver == QGuiApplication::focusWindow()) m_composition.end();
            return false;
        case QEvent::MouseButtonPress:
        case QEvent::ContextMenu: // comes before its key
            m_composition.end();
            return false;
        default:
            return false;
        }
    }

    static bool isModifier(const QKeyEvent& event) {
        return event.key() >= Qt::Key_Shift && event.key() <= Qt::Key_ScrollLock;
    }

    Composition m_composition;
};

// Alt with a letter leads to the field or menu with that letter. Where none has it, Qt 6.4 and 6.8 would
// write the letter, or look for it in a list.
class AltWritesNothing : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        const bool isMenu = qobject_cast<QMenu*>(receiver) || qobject_cast<QMenuBar*>(receiver);
        if (event.type() != QEvent::KeyPress || isMenu) return false;
        const auto& key = static_cast<const QKeyEvent&>(event);
        const auto modifiers = key.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier);
        return modifiers == Qt::AltModifier && !key.text().isEmpty() && key.text()[0].isPrint();
    }
};

// Before a menu shows, the field in use hears what it hears when the user looks at another window: it ends
// its input, and keeps selection and caret. While the menu opens it would be too late: a message that refuses
// the text would end the program (Qt 6.4), or leave it waiting for the menu (6.8, too).
class MenusEndInput : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        if (event.type() == QEvent::Polish) // comes once
            if (auto* menu = qobject_cast<QMenu*>(receiver))
                QObject::connect(menu, &QMenu::aboutToShow, menu, &endInput);
        if (event.type() != QEvent::FocusOut) return false;
        const Qt::FocusReason reason = static_cast<QFocusEvent&>(event).reason();
        if (qobject_cast<QMenu*>(QApplication::activePopupWidget()))
            return reason == Qt::PopupFocusReason || reason == Qt::MenuBarFocusReason; // it knows
        if (reason != Qt::MenuBarFocusReason) return false;
        leave(receiver); // by Alt alone
        return true;
    }

    static void endInput() {
        QWidget* field = QApplication::focusWidget();
        if (field && !QApplication::activePopupWidget()) leave(field);
    }
    static void leave(QObject* field) {
        auto* line = qobject_cast<QLineEdit*>(field);
        const QPointer box(line ? line : field->findChild<QLineEdit*>()); // of a list or a number
        const bool isSelected = box && box->hasSelectedText() && box->selectedText() == box->text();
        QFocusEvent leaving(QEvent::FocusOut, Qt::ActiveWindowFocusReason);
        QCoreApplication::sendEvent(field, &leaving);
        if (isSelected && box) box->selectAll(); // it may have been made to conform
    }
};

// Enter presses the button that the user is on, and goes from anything else that is chosen to the dialog
// around it, which presses its default button. By themselves Qt 6.4 and 6.8 do one on some desktops and the
// other on the rest: OK, while the user is on キャンセル, or only a check mark turned over.
class EnterIsTheSameEverywhere : public EventRule {
    QObject* receiverOf(QObject* receiver, const QEvent& event) override {
        if (!isEnter(event)) return receiver;
        auto* widget = qobject_cast<QWidget*>(receiver);
        const bool isChoice = qobject_cast<QRadioButton*>(widget) || qobject_cast<QCheckBox*>(widget);
        QWidget* around = isChoice || isDropDownList(widget) ? widget->parentWidget() : nullptr;
        return around ? around : receiver;
    }

    bool takes(QObject* receiver, QEvent& event) override {
        if (event.type() == QEvent::Polish) keepDefault(qobject_cast<QDialog*>(receiver));
        if (!isEnter(event)) return false;
        if (qobject_cast<QGroupBox*>(receiver)) { // on GNOME it keeps what its fields leave to the dialog
            event.ignore();
            return true;
        }
        auto* button = qobject_cast<QAbstractButton*>(receiver);
        const bool isForCommands = qobject_cast<QPushButton*>(button) || qobject_cast<QToolButton*>(button);
        if (!isForCommands || !button->hasFocus() || !button->isEnabled()) return false;
        button->click();
        return true;
    }

    // A dialog doesn't know of a default button that became it before it was there: once that had the
    // keyboard, Enter in a field would press none.
    static void keepDefault(const QDialog* dialog) {
        if (!dialog) return;
        for (auto* button : dialog->findChildren<QPushButton*>()) {
            if (!button->isDefault()) continue;
            button->setDefault(false);
            button->setDefault(true);
        }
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

// Ctrl with a page key turns the pages of tabs, wherever on them the keyboard is. Qt would take it in a list
// for the next choice, and in a number for ten steps.
class PageKeysTurnPages : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        if (event.type() != QEvent::KeyPress) return false;
        const auto& key = static_cast<const QKeyEvent&>(event);
        const bool isBack = key.key() == Qt::Key_PageUp;
        if (!(isBack || key.key() == Qt::Key_PageDown) || !(key.modifiers() & Qt::ControlModifier))
            return false;
        auto* widget = qobject_cast<QWidget*>(receiver);
        for (; widget && !widget->isWindow(); widget = widget->parentWidget()) {
            if (!qobject_cast<QTabWidget*>(widget)) continue;
            QKeyEvent turn(QEvent::KeyPress, isBack ? Qt::Key_Backtab : Qt::Key_Tab, Qt::ControlModifier);
            QCoreApplication::sendEvent(widget, &turn);
            return true;
        }
        return qobject_cast<QComboBox*>(receiver) || qobject_cast<QAbstractSpinBox*>(receiver);
    }
};

// An access key clicks its button at once. Qt 6.4 and 6.8 do so a moment later, by a timer: what is typed
// next would be lost, and a dialog may be open by then. A key that is held down clicks once.
class AccessKeysClickAtOnce : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        if (event.type() == QEvent::ShortcutOverride)
            m_isHeld = static_cast<QKeyEvent&>(event).isAutoRepeat();
        QAbstractButton* button = event.type() == QEvent::Shortcut   ? buttonOf(receiver, event)
                                  : event.type() == QEvent::KeyPress ? answerOf(receiver, event)
                                                                     : nullptr;
        if (!button) return false;
        if (m_isHeld) return true;
        if (button->isCheckable() && button->focusPolicy() != Qt::NoFocus)
            button->setFocus(Qt::ShortcutFocusReason);
        button->click();
        return true;
    }

    // With several of the same key it only goes from one to the next.
    static QAbstractButton* buttonOf(QObject* receiver, const QEvent& event) {
        if (static_cast<const QShortcutEvent&>(event).isAmbiguous()) return nullptr;
        const auto* label = qobject_cast<QLabel*>(receiver);
        return qobject_cast<QAbstractButton*>(label ? label->buddy() : receiver);
    }

    // A question needs no Alt.
    static QAbstractButton* answerOf(QObject* receiver, const QEvent& event) {
        const auto* question = qobject_cast<QMessageBox*>(receiver);
        const auto& key = static_cast<const QKeyEvent&>(event);
        if (!question || key.modifiers() & ~Qt::ShiftModifier) return nullptr;
        const auto buttons = question->buttons();
        const auto found = std::ranges::find_if(buttons, [&](const QAbstractButton* button) {
            return !button->shortcut().isEmpty() && button->shortcut()[0].key() == key.key();
        });
        return found == buttons.end() ? nullptr : *found;
    }

    bool m_isHeld = false;
};

// Spreadsheets copy a cell with the end of its row: that is no part of a name or a number. Between rows it
// becomes a blank.
class PastesOneLine : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        if (event.type() == QEvent::KeyPress)
            return static_cast<QKeyEvent&>(event).matches(QKeySequence::Paste) && paste(lineOf(receiver));
        auto* menu = event.type() == QEvent::Show ? qobject_cast<QMenu*>(receiver) : nullptr;
        if (auto* box = menu ? qobject_cast<QLineEdit*>(menu->parent()) : nullptr) takeCommand(*menu, box);
        return false;
    }

    // The menu of the right mouse button pastes by itself.
    static void takeCommand(const QMenu& menu, QLineEdit* box) {
        for (QAction* command : menu.actions()) {
            if (!command->text().startsWith(QLineEdit::tr("&Paste"))) continue;
            command->disconnect(box);
            QObject::connect(command, &QAction::triggered, box, [box] {
                if (!paste(box)) box->paste();
            });
        }
    }

    static QLineEdit* lineOf(QObject* receiver) {
        if (const auto* list = qobject_cast<QComboBox*>(receiver)) return list->lineEdit();
        const bool isNumber = qobject_cast<QSpinBox*>(receiver) || qobject_cast<QDoubleSpinBox*>(receiver);
        return isNumber ? receiver->findChild<QLineEdit*>() : qobject_cast<QLineEdit*>(receiver);
    }

    // False when there is no end of a line: the box knows how.
    static bool paste(QLineEdit* box) {
        static const QRegularExpression lineEnd("[\\r\\n]+");
        if (!box || box->isReadOnly() || !QGuiApplication::clipboard()->text().contains(lineEnd))
            return false;
        const QString text = CopiedText::letters().replace(lineEnd, " ");
        if (!text.isEmpty()) box->insert(text);
        return true;
    }
};

// Text is dragged from no field, as Qt has it for those of one line: a press in selected text begins a new
// selection. When the field is closed meanwhile, as a notice or the open text of a label, Qt 6.4 would begin
// the drag again and again, or never end it: the command below waits for ever, and the program crashes at its
// end.
class TextsStay : public EventRule {
    bool takes(QObject* receiver, QEvent& event) override {
        if (event.type() != QEvent::MouseButtonPress) return false;
        const auto& press = static_cast<QMouseEvent&>(event);
        if (press.button() != Qt::LeftButton || press.modifiers() & Qt::ShiftModifier) return false;
        unselect(qobject_cast<QTextEdit*>(receiver->parent()), press);
        unselect(qobject_cast<QPlainTextEdit*>(receiver->parent()), press);
        return false;
    }

    template <typename Text>
    static void unselect(Text* text, const QMouseEvent& press) {
        if (text && text->textCursor().hasSelection())
            text->setTextCursor(text->cursorForPosition(press.position().toPoint()));
    }
};

} // namespace

std::vector<std::unique_ptr<EventRule>> makeEventRules() {
    std::vector<std::unique_ptr<EventRule>> rules;
    rules.push_back(std::make_unique<TypedAhead>());
    rules.push_back(std::make_unique<ComposedTexts>());
    rules.push_back(std::make_unique<AltWritesNothing>());
    rules.push_back(std::make_unique<MenusEndInput>());
    rules.push_back(std::make_unique<EnterIsTheSameEverywhere>());
    rules.push_back(std::make_unique<WheelPassesFields>());
    rules.push_back(std::make_unique<PageKeysTurnPages>());
    rules.push_back(std::make_unique<AccessKeysClickAtOnce>());
    rules.push_back(std::make_unique<PastesOneLine>());
    rules.push_back(std::make_unique<TextsStay>());
    rules.push_back(std::make_unique<KeyboardReturn>());
    rules.push_back(std::make_unique<ScreenFit>());
    return rules;
}
