#include "DigitsBox.h"

#include "Text.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"

#include <QAbstractButton>
#include <QInputMethodEvent>
#include <QKeyEvent>

namespace {

// Hears the keys that follow a number while they still belong to it, in the box or, when that was full, in
// the field to which it has led: a fraction, and the sign or Tab that many type behind each number.
class NumberEnd : public QObject {
public:
    NumberEnd(QWidget* field, DigitsBox::Part part, bool isNextField)
        : QObject(field), m_part(part), m_isNextField(isNextField), m_inFraction(!isNextField) {
        field->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject* field, QEvent* event) override {
        switch (event->type()) {
        case QEvent::KeyPress:
            return takes(*static_cast<QKeyEvent*>(event));
        case QEvent::InputMethod: // boxes for digits make keys of it
            if (!qobject_cast<DigitsBox*>(field) && hasText(*static_cast<QInputMethodEvent*>(event))) end();
            return false;
        case QEvent::MouseButtonPress:
        case QEvent::FocusOut:
        case QEvent::Hide:
            end();
            return false;
        default:
            return false;
        }
    }

private:
    // Some input methods (IBus 1.5) tell each field first that nothing is composed in it.
    static bool hasText(const QInputMethodEvent& event) {
        return !event.preeditString().isEmpty() || !event.commitString().isEmpty();
    }

    bool takes(const QKeyEvent& key) {
        const QString typed = Text::toNarrow(key.text());
        if (typed.isEmpty()) return false; // Shift, say
        if (m_inFraction && typed[0].isDigit()) return true;
        if (m_part == DigitsBox::Last && typed == u".") return m_inFraction = true;
        const bool isSign = m_part == DigitsBox::Inner && QStringLiteral("+.-").contains(typed);
        end();
        return m_isNextField && (isSign || key.key() == Qt::Key_Tab);
    }

    void end() {
        parent()->removeEventFilter(this);
        deleteLater();
    }

    DigitsBox::Part m_part;
    bool m_isNextField;
    bool m_inFraction;
};

} // namespace

DigitsBox::DigitsBox(const QString& name, Part part, int digits, int limit) : m_part(part), m_limit(limit) {
    setObjectName(name);
    setDigits(digits);
    setFixedWidth(fontMetrics().horizontalAdvance("-0000") + 16);
    basIMEMode::SetIMEMode(this, basIMEMode::Closed);
    basStandardCtrl::SelectAllOnFocus(this);
}

void DigitsBox::setDigits(int digits) {
    m_digits = digits > 0 ? digits : 32767;
    setMaxLength(m_digits);
}

void DigitsBox::setNumber(const QString& number) {
    setMaxLength(std::max(m_digits, int(number.size())));
    setText(number);
}

void DigitsBox::eraseLast() {
    setFocus(Qt::BacktabFocusReason);
    end(false);
    backspace();
}

void DigitsBox::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Backspace && text().isEmpty()) {
        if (DigitsBox* before = boxBefore()) before->eraseLast();
        return;
    }
    const QString typed = Text::toNarrow(event->text());
    if (m_part == Last && typed == u".") {
        new NumberEnd(this, m_part, false);
        return;
    }
    const bool isBehindNumber = cursorPosition() > 0 && !hasSelectedText();
    if (m_part == Inner && (typed == u"+" || typed == u"." || (typed == u"-" && isBehindNumber))) {
        goToNext();
        return;
    }
    const QString old = text();
    QLineEdit::keyPressEvent(event);
    const int key = event->key();
    const bool isInput = key != Qt::Key_Backspace && key != Qt::Key_Delete && key != Qt::Key_Return &&
                         key != Qt::Key_Enter; // which completes the number
    if (isInput && text() != old) handOn();
}

void DigitsBox::focusOutEvent(QFocusEvent* event) {
    QLineEdit::focusOutEvent(event);
    if (isModified() && isActiveWindow()) emit entered();
}

void DigitsBox::inputMethodEvent(QInputMethodEvent* event) {
    const QString entered = event->commitString();
    event->setCommitString({}); // the box itself shows only what is being composed
    QLineEdit::inputMethodEvent(event);
    basIMEMode::TypeEntered(this, entered);
}

static bool areNines(QStringView text) {
    return text.count(u'9') == text.size();
}

void DigitsBox::handOn() {
    const QString typed = text();
    const bool full = typed.size() >= m_digits && cursorPosition() >= m_digits;
    if (m_limit) {
        // Nines alone may become "no area".
        const bool nines = areNines(typed);
        const int value = std::abs(int(Text::leadingNumber(typed)));
        if (!full && (nines || value < m_limit)) return;
        if (value >= 10 * m_limit && !nines) {
            // Behind nines that were a number of their own, the next one has begun.
            if (areNines(QStringView(typed).chopped(1)) && cursorPosition() == typed.size())
                return beginNext(typed.last(1));
            setText(QString(typed).remove(typed.startsWith('-') ? 1 : 0, 1));
        }
    } else if (!full) {
        return;
    }
    QWidget* next = goToNext();
    if (next != this && !qobject_cast<QAbstractButton*>(next)) new NumberEnd(next, m_part, true);
}

// The text is selected by hand: a window that isn't active yet doesn't do it.
QWidget* DigitsBox::goToNext() {
    focusNextChild();
    QWidget* next = window()->focusWidget();
    if (auto* box = qobject_cast<DigitsBox*>(next)) box->selectAll();
    return next;
}

void DigitsBox::beginNext(const QString& digit) {
    backspace();
    if (auto* next = qobject_cast<DigitsBox*>(goToNext())) {
        next->insert(digit);
        next->handOn();
    }
}

// Over the buttons between them; another field ends the way.
DigitsBox* DigitsBox::boxBefore() const {
    for (QWidget* each = previousInFocusChain(); each != window(); each = each->previousInFocusChain()) {
        if (auto* box = qobject_cast<DigitsBox*>(each); box && box->isVisible() && box->isEnabled())
            return box;
        const bool isField = each->isVisible() && each->focusPolicy() & Qt::TabFocus && !each->focusProxy();
        if (isField && !qobject_cast<QAbstractButton*>(each)) break;
    }
    return nullptr;
}
