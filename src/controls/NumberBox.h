// A field for a number within bounds, with buttons that step it. A number outside is refused: the user is
// told, gets the nearest one that is allowed, and stays in the field.
#pragma once

#include <QDoubleSpinBox>

class NumberBox : public QDoubleSpinBox {
    Q_OBJECT

public:
    // In the refusal %1 and %2 are the bounds.
    NumberBox(double least, double most, int decimals, const QString& refusal, QWidget* parent = nullptr);

    void setBounds(double least, double most);
    double most() const { return m_most; }
    // Says nothing of it.
    void show(double value);
    using QWidget::show;

    void stepBy(int steps) override;
    QValidator::State validate(QString& text, int& position) const override;

signals:
    void changed(double value); // by the user, to one that is allowed

protected:
    void keyPressEvent(QKeyEvent* event) override;

private:
    void check(double value);

    double m_least;
    double m_most;
    QString m_refusal;
};
