// A date with a calendar to pick it from. It is a plain text in any form that Dates reads, and read when the
// user goes on. With a check box in front it can also hold no date.
#pragma once

#include <QDate>
#include <QWidget>

class QCheckBox;
class frmInputCalender;

class DateField : public QWidget {
    Q_OBJECT

public:
    // The format as in QDate: "yyyy/MM/dd".
    explicit DateField(const QString& format = QStringLiteral("yyyy/MM/dd"), bool canBeEmpty = false,
                       QWidget* parent = nullptr);

    // An invalid date is "no date"; a field that can't be empty keeps its own then. What is being typed
    // counts as soon as it is a date.
    QDate date() const;
    void setDate(const QDate& date);
    // From now on it can be, and it is.
    void clear();
    // The date that is offered when the user ticks the empty field.
    void setProposal(const QDate& date);

    // Reads what was typed so far, as leaving the field does. False: it was no date, the old one is back, and
    // a notice tells.
    bool finish();
    // The same for all dates of a window, before anything is done with them. False when a text was refused
    // since the last time: the user is back in that field, and goes on once he knows.
    static bool finishAll(const QWidget& window);
    // So that the next date is typed over this one when the user is in the field.
    void selectText();

signals:
    void dateChanged(const QDate& date);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;

private:
    class Edit;

    bool canBeEmpty() const;
    void display(const QDate& date);
    void showCalendar();
    void refuse(const QString& typed);

    QDate m_date;
    QCheckBox* m_filled;
    Edit* m_edit;
    frmInputCalender* m_calendar = nullptr;
    QString m_refused; // the last text, while it was no date
};
