// Takes a place on a route, a number and a distance, in a small window over the cell that it is for. Keys
// alone suffice: "12+5", Enter.
//
// It isn't modal: it closes as soon as the user turns elsewhere.
#pragma once

#include <QDialog>

class DigitsBox;
class QPushButton;

class frmInputSokuten : public QDialog {
    Q_OBJECT

public:
    explicit frmInputSokuten(QWidget* owner);

    QString Palam1() const;
    QString Palam2() const;
    void setPalam1(const QString& text);
    void setPalam2(const QString& text);
    // Digits; 0: no limit.
    void setPalam1Len(int length);
    void setPalam2Len(int length);

    // Opens below the cell (above it at the edge of the screen), given in coordinates of the screen.
    void openAt(const QRect& cell);

signals:
    // Both parts with leading zeros; empty ones stay so.
    void Click(const QString& palam1, const QString& palam2);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void changeEvent(QEvent* event) override;

private:
    QString completed(const DigitsBox* box) const;
    void confirm();

    DigitsBox* txtPalam1;
    DigitsBox* txtPalam2;
    QPushButton* cmdOK;
};
