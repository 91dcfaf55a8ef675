// A line around a view while the keyboard works in it. A view that is empty shows by nothing else where the
// keyboard is.
#pragma once

#include <QWidget>

class FocusRing : public QWidget {
    Q_OBJECT

public:
    explicit FocusRing(QWidget* view); // which owns it

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void fit();
};
