#include "LengthBox.h"

#include "Text.h"
#include "basStandardCtrl.h"

#include <QKeyEvent>

#include <algorithm>
#include <cmath>

QString LengthBox::textOf(double twips, double unit, int decimals) {
    for (int fewer = 0; fewer < decimals; ++fewer) {
        const QString text = QString::number(twips / unit, 'f', fewer);
        if (std::abs(text.toDouble() * unit - twips) <= 0.5)
            return QString::number(text.toDouble(), 'f', decimals);
    }
    return QString::number(twips / unit, 'f', decimals);
}

LengthBox::LengthBox(double least, double most, int decimals, double unit)
    : m_least(least), m_most(most), m_decimals(decimals), m_unit(unit) {
    const int letters = std::max(6, int(QString::number(least, 'f', decimals).size()));
    setAlignment(Qt::AlignRight);
    setMaxLength(letters);
    setFixedWidth(fontMetrics().horizontalAdvance(QString(letters, u'0')) + 14);
    if (least < 0) {
        basStandardCtrl::FilterSignedDecimalKey(this);
    } else {
        basStandardCtrl::FilterDecimalKey(this);
    }
    basStandardCtrl::SelectAllOnFocus(this);
}

double LengthBox::twips() const {
    return std::clamp(Text::leadingNumber(text()), m_least, m_most) * m_unit;
}

void LengthBox::setTwips(double twips) {
    setText(textOf(twips, m_unit, m_decimals));
}

void LengthBox::settle() {
    if (!isModified()) return;
    setTwips(twips());
    emit settled();
}

void LengthBox::focusOutEvent(QFocusEvent* event) {
    settle();
    QLineEdit::focusOutEvent(event);
}

void LengthBox::keyPressEvent(QKeyEvent* event) {
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter)
        return QLineEdit::keyPressEvent(event);
    settle(); // and no button of the dialog is pressed, unless it asks for that
    selectAll();
    emit returnPressed();
}
