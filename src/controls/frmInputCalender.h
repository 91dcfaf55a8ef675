// A calendar that opens at a field or a table's cell to pick a date, and closes when one is picked or typed,
// or the focus leaves it.
#pragma once

#include <QFrame>

class QCalendarWidget;

class frmInputCalender : public QFrame {
    Q_OBJECT

public:
    explicit frmInputCalender(QWidget* field); // or the table

    QDate Value() const;
    void SetValue(const QDate& date);
    // Below the place on the screen; above it where there is no room.
    void ShowAt(const QRect& place);

signals:
    void DateClick(const QDate& date);

private:
    QCalendarWidget* mvwCalender;
};
