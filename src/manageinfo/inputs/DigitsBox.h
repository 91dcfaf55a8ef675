// A box for a number of a few digits, typed in one go with those before and behind it: a number to which
// nothing can be added hands the typing on, Backspace in an empty box brings it back.
#pragma once

#include <QLineEdit>

class DigitsBox : public QLineEdit {
    Q_OBJECT

public:
    // From the limit on no further digit can follow (6 minutes, 18 degrees); 0: every digit can.
    DigitsBox(const QString& name, int digits, int limit = 0);

    int digits() const { return m_digits; }
    void setDigits(int digits);
    // Longer ones are shown whole.
    void setNumber(const QString& number);

protected:
    void keyPressEvent(QKeyEvent* event) override;
    void inputMethodEvent(QInputMethodEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    bool focusNextPrevChild(bool next) override;

private:
    void handOn();
    void goToNext();
    void beginNext(const QString& digit);
    DigitsBox* boxBefore() const;

    int m_digits;
    int m_limit;
    bool m_isHandedOn = false; // the typing came here by itself
};
