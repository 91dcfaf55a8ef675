/*
 * Lets the user write any number in a wide range and checks it against the real bounds once it is
 * complete. Typing and stepping both end in valueChanged, which runs check(): it passes the number
 * on as changed, or puts the nearest bound in its place, tells the user and reports that.
 */
#include "NumberBox.h"

#include "Messages.h"
#include "Text.h"
#include "basStandardCtrl.h"

#include <QKeyEvent>
#include <QSignalBlocker>

#include <algorithm>
#include <cmath>

NumberBox::NumberBox(double least, double most, int decimals, const QString& refusal, QWidget* parent)
    : QDoubleSpinBox(parent), m_least(least), m_most(most), m_refusal(refusal) {
    setDecimals(decimals);
    setRange(-9999, 9999); // what can be written; the bounds are looked at afterwards
    // Otherwise check() would refuse a number after its first digit.
    setKeyboardTracking(false);
    setAlignment(Qt::AlignRight);
    basStandardCtrl::SelectAllOnFocus(lineEdit());
    connect(this, &QDoubleSpinBox::valueChanged, this, &NumberBox::check);
}

void NumberBox::setBounds(double least, double most) {
    m_least = least;
    m_most = std::max(least, most);
}

void NumberBox::show(double value) {
    const QSignalBlocker quiet(this);
    setValue(value);
}

void NumberBox::stepBy(int steps) {
    // Takes in what is typed but not yet read, so that the step starts from it.
    interpretText();
    setValue(std::clamp(value() + steps * singleStep(), m_least, m_most));
}

QValidator::State NumberBox::validate(QString& text, int& position) const {
    text = Text::toKeys(text);
    return QDoubleSpinBox::validate(text, position);
}

void NumberBox::keyPressEvent(QKeyEvent* event) {
    if (event->key() != Qt::Key_Return && event->key() != Qt::Key_Enter) {
        QDoubleSpinBox::keyPressEvent(event);
        return;
    }
    interpretText(); // and leaves the dialog open
    selectAll();
}

void NumberBox::check(double value) {
    // With one decimal, half is 0.05. A lower bound of 0.14 reads as 0.1, and 0.1 is allowed
    // because it is above 0.09.
    const double half = std::pow(10, -decimals()) / 2; // bounds are compared as they read
    if (value > m_least - half && value < m_most + half) {
        emit changed(value);
        return;
    }
    // show() blocks signals, so this correction doesn't come back into check().
    show(std::clamp(value, m_least, m_most));
    const auto text = [this](double bound) { return QString::number(bound, 'f', decimals()); };
    QString refusal = m_refusal;
    refusal.replace("%1", text(m_least)).replace("%2", text(m_most));
    Messages::refuse(this, refusal);
    // The parameter still holds the refused number.
    emit changed(this->value());
}
