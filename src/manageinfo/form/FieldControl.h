// A control for each kind of field: it shows its part of a record and gives it back.
#pragma once

#include "JobRecord.h"

#include <functional>

class InputHost;
class QWidget;
struct Field;
struct RecordForm;

struct FieldControl {
    QWidget* widget = nullptr;
    std::function<void(const JobRecord&)> show;
    std::function<void(JobRecord&)> take;
    std::function<void()> lock; // nothing can be changed any more
    // Takes a value from elsewhere in the form of the standard: a text is replaced, a list gets a row more.
    // Throws when the field can't hold it.
    std::function<void(const QString& code, const QString& text)> add;

    static FieldControl make(const Field& field, const RecordForm& form, int standard, InputHost& host);
};

// The text of a text box, list or several lines.
QString textOf(const QWidget* control);
void setTextOf(QWidget* control, const QString& text);

// What happens when the focus comes to a field and leaves it: texts that were changed take the form that the
// standard asks for, prices are typed as plain numbers.
void enterField(const Field& field, QWidget* control);
void leaveField(const Field& field, QWidget* control, InputHost& host, bool isChanged = true);
