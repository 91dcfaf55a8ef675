#include "frmInputCalender.h"

#include "PickerKeys.h"

#include <QCalendarWidget>
#include <QScreen>
#include <QVBoxLayout>

#include <algorithm>

frmInputCalender::frmInputCalender(QWidget* field)
    : QFrame(field, Qt::Popup), mvwCalender(new QCalendarWidget) {
    setFrameStyle(QFrame::Box | QFrame::Plain);
    mvwCalender->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(1, 1, 1, 1);
    layout->addWidget(mvwCalender);
    setFocusProxy(mvwCalender);
    new PickerKeys(mvwCalender->focusProxy(), field);
    const auto choose = [this](const QDate& date) {
        if (!isVisible()) return; // a double click comes after its first click
        hide();
        emit DateClick(date);
    };
    connect(mvwCalender, &QCalendarWidget::clicked, this, choose);
    connect(mvwCalender, &QCalendarWidget::activated, this, choose); // Enter
}

QDate frmInputCalender::Value() const {
    return mvwCalender->selectedDate();
}

void frmInputCalender::SetValue(const QDate& date) {
    mvwCalender->setSelectedDate(date);
}

void frmInputCalender::ShowAt(const QRect& place) {
    adjustSize();
    const QRect area = parentWidget()->screen()->availableGeometry();
    const bool fitsBelow = place.bottom() + height() <= area.bottom();
    move(std::max(area.left(), std::min(place.left(), area.right() + 1 - width())),
         fitsBelow ? place.bottom() + 1 : place.top() - height());
    show();
    mvwCalender->setFocus();
}
