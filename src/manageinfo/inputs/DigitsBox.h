// A box for a number of a few digits, one part of a value: 13+005, 139° 46′ 05″. The parts are typed in one
// go: a number to which nothing can be added hands the typing on, and so does a sign behind it. Backspace in
// an empty box brings it back.
#pragma once

#include <QLineEdit>

class DigitsBox : public QLineEdit {
    Q_OBJECT

public:
    // Of a fraction that is typed behind the last part nothing is kept.
    enum Part { Inner, Last };
    // From the limit on no further digit can follow (6 minutes, 18 degrees); 0: every digit can.
    DigitsBox(const QString& name, Part part, int digits, int limit = 0);

    int digits() const { return m_digits; }
    void setDigits(int digits); // 0: no limit
    // Longer ones are shown whole.
    void setNumber(const QString& number);
    // Takes the keyboard back, and the last digit away.
    void eraseLast();

signals:
    // The user has changed the number and goes on. editingFinished() also comes in the midst of it, when he
    // looks at another program.
    void entered();

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;

private:
    void handOn();
    QWidget* goToNext();
    void beginNext(const QString& digit);
    DigitsBox* boxBefore() const;

    Part m_part;
    int m_digits;
    int m_limit;
};
