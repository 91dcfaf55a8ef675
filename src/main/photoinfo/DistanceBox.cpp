/*
 * Limits what can be typed and turns it into a rounded number when the field is left.
 */
#include "DistanceBox.h"

#include "basStandardCtrl.h"

#include <QFocusEvent>

static constexpr double largest = 99999.999;

DistanceBox::DistanceBox(QWidget* parent) : QLineEdit(parent) {
    setAlignment(Qt::AlignRight);
    setMaximumWidth(90);
    basStandardCtrl::SetMaxLength(this, 9);
    basStandardCtrl::FilterSignedDecimalKey(this);
    basStandardCtrl::SelectAllOnFocus(this);
}

double DistanceBox::value() const {
    // Rounds in whole millimetres: 1.23456 becomes 1235 and then 1.235. Anything above the largest
    // value, such as 999999999, becomes 99999.999, which just fills the nine characters.
    return double(qRound64(std::min(text().toDouble(), largest) * 1000)) / 1000;
}

void DistanceBox::setValue(double metres) {
    setText(QString::number(metres, 'f', 3));
}

void DistanceBox::focusOutEvent(QFocusEvent* event) {
    QLineEdit::focusOutEvent(event);
    // Switching windows or opening a menu isn't leaving the field, so half-typed text stays as it
    // is.
    if (event->reason() != Qt::ActiveWindowFocusReason && event->reason() != Qt::PopupFocusReason)
        setValue(value());
}
