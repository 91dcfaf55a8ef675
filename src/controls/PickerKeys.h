// What is typed while a calendar or a list is open below a field is meant for the field: the pop-up closes,
// and the text takes the place of the old one.
#pragma once

#include <QObject>

class QInputMethodQueryEvent;
class QWidget;

class PickerKeys : public QObject {
public:
    // The picker is what has the keyboard in the pop-up; the field may also be a table, for its current cell.
    PickerKeys(QWidget* picker, QWidget* field);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void answer(QInputMethodQueryEvent& query) const;

    QWidget* m_picker;
    QWidget* m_field;
};
