// A box for a length in millimetres, or in another unit of so many twips. What is typed is brought into its
// range when the user leaves it or presses Enter; what he leaves alone stays, in range or not.
#pragma once

#include <QLineEdit>

class LengthBox : public QLineEdit {
    Q_OBJECT

public:
    static constexpr double TwipsPerMillimetre = 56.7;
    static constexpr double TwipsPerCentimetre = 567;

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
