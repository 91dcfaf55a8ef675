// A date with a calendar to pick it from. With a check box in front it can also hold no date.
#pragma once

#include <QDate>
#include <QWidget>

class QCheckBox;
class QDateEdit;

class DateField : public QWidget {
    Q_OBJECT

public:
    // The format as in QDate: "yyyy/MM/dd".
    explicit DateField(const QString& format = QStringLiteral("yyyy/MM/dd"), bool canBeEmpty = false,
                       QWidget* parent = nullptr);

    // An invalid date is "no date"; a field that can't be empty keeps its own then.
    QDate date() const;
    void setDate(const QDate& date);
    // From now on it can be, and it is.
    void clear();
    // The date that is offered when the user ticks the empty field.
    void setProposal(const QDate& date);

signals:
    void dateChanged(const QDate& date);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;

private:
    QCheckBox* m_filled;
    QDateEdit* m_edit;
};
