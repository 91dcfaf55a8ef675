// A box for a length in millimetres, or in another unit of so many twips. What is typed is brought into its
// range when the user leaves it or presses Enter; what he leaves alone stays, in range or not.
#pragma once

#include <QLineEdit>

class LengthBox : public QLineEdit {
    Q_OBJECT

public:
    static constexpr double TwipsPerMillimetre = 56.7;
    static constexpr double TwipsPerCentimetre = 567;

    // A length as users type it: 0.5 cm are 284 twips, and these are 0.500 again, not 0.501.
    static QString textOf(double twips, double unit = TwipsPerCentimetre, int decimals = 3);

    LengthBox(double least, double most, int decimals, double unit = TwipsPerMillimetre);

    double twips() const;
    void setTwips(double twips);
    void settle();

signals:
    void settled();

protected:
    void focusOutEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    double m_least, m_most;
    int m_decimals;
    double m_unit;
};
