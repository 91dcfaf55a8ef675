// Takes a place on a route, a number and a distance, in a small window below the cell that it is for. Keys
// alone suffice: "12+5", Enter.
//
// It is a part of the window around it, as a cell's editor is: who goes on there has entered the place, and
// who looks at another program comes back to it.
#pragma once

#include <QDialog>

class DigitsBox;
class QPushButton;

class frmInputSokuten : public QDialog {
    Q_OBJECT

public:
    explicit frmInputSokuten(QWidget* area); // deleted when it closes

    QString Palam1() const;
    QString Palam2() const;
    void setPalam1(const QString& text);
    void setPalam2(const QString& text);
    // Digits; 0: no limit.
    void setPalam1Len(int length);
    void setPalam2Len(int length);

    // Opens below the cell, as far as there is room in the area, in whose coordinates the cell is given.
    void openAt(const QRect& cell);

signals:
    // Entered: both parts with leading zeros; empty ones stay so.
    void Click(const QString& palam1, const QString& palam2);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    QString completed(const DigitsBox* box) const;
    void enter();
    void confirm();

    DigitsBox* txtPalam1;
    DigitsBox* txtPalam2;
    QPushButton* cmdOK;
};
