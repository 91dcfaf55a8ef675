// A field for a distance in metres. On leaving it, what was typed becomes a number with three decimals.
#pragma once

#include <QLineEdit>

class DistanceBox : public QLineEdit {
    Q_OBJECT

public:
    explicit DistanceBox(QWidget* parent = nullptr);

    double value() const; // to the millimetre; 0 without a number
    void setValue(double metres);

protected:
    void focusOutEvent(QFocusEvent* event) override;
};
