#include "DigitsBox.h"

#include "Text.h"
#include "basIMEMode.h"
#include "basStandardCtrl.h"

#include <QAbstractButton>
#include <QKeyEvent>

#include <utility>

DigitsBox::DigitsBox(const QString& name, int digits, int limit) : m_limit(limit) {
    setObjectName(name);
    setDigits(digits);
    setFixedWidth(fontMetrics().horizontalAdvance("-0000") + 16);
    basIMEMode::SetIMEMode(this, basIMEMode::Closed);
    basStandardCtrl::SelectAllOnFocus(this);
    connect(this, &QLineEdit::textChanged, this, [this] { m_isHandedOn = false; });
}

void DigitsBox::setDigits(int digits) {
    m_digits = digits;
    setMaxLength(digits);
}

void DigitsBox::setNumber(const QString& number) {
    setMaxLength(std::max(m_digits, int(number.size())));
    setText(number);
}

void DigitsBox::keyPressEvent(QKeyEvent* event) {
    const bool back = event->key() == Qt::Key_Backspace;
    if (back && text().isEmpty()) {
        if (DigitsBox* before = boxBefore()) {
            before->setFocus(Qt::BacktabFocusReason);
            before->end(false);
            before->backspace();
        }
        return;
    }
    const QString old = text();
    QLineEdit::keyPressEvent(event);
    if (text() != old && !back && event->key() != Qt::Key_Delete) handOn();
}

void DigitsBox::inputMethodEvent(QInputMethodEvent* event) {
    if (!basIMEMode::TypesEntered(this, *event)) QLineEdit::inputMethodEvent(event);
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
    goToNext();
}

void DigitsBox::goToNext() {
    focusNextChild();
    if (auto* next = qobject_cast<DigitsBox*>(window()->focusWidget())) next->m_isHandedOn = true;
}

void DigitsBox::focusOutEvent(QFocusEvent* event) {
    m_isHandedOn = false;
    QLineEdit::focusOutEvent(event);
}

// Who types Tab behind each number is here already, and would pass the box.
bool DigitsBox::focusNextPrevChild(bool next) {
    if (next && std::exchange(m_isHandedOn, false)) return true;
    return QLineEdit::focusNextPrevChild(next);
}

void DigitsBox::beginNext(const QString& digit) {
    backspace();
    goToNext();
    if (auto* next = qobject_cast<DigitsBox*>(window()->focusWidget())) {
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
