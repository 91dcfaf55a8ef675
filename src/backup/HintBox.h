// Explains what the mouse or the keyboard is at.
#pragma once

#include <QGroupBox>

class QLabel;

class HintBox : public QGroupBox {
    Q_OBJECT

public:
    HintBox();

    void setUsual(const QString& text); // while nothing else is explained
    void explain(QWidget* control, const QString& text);

protected:
    bool eventFilter(QObject* control, QEvent* event) override;

private:
    QLabel* lblHint;
    QString m_usual;
};
