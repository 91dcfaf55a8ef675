// A box for a whole number. Any can be typed, in digits of every width; when the user leaves the box, the
// nearest number that is allowed takes its place.
#pragma once

#include "Text.h"
#include "basStandardCtrl.h"

#include <QSpinBox>

#include <algorithm>

class CountBox : public QSpinBox {
public:
    CountBox() { basStandardCtrl::SelectAllOnFocus(lineEdit()); }

    QValidator::State validate(QString& text, int&) const override {
        constexpr int mostDigits = 9;
        text = Text::toNarrow(text);
        const bool isNumber = text.size() <= mostDigits &&
                              std::ranges::all_of(text, [](QChar c) { return c >= u'0' && c <= u'9'; });
        if (!isNumber) return QValidator::Invalid;
        return !text.isEmpty() && text == nearest(text) ? QValidator::Acceptable : QValidator::Intermediate;
    }
    void fixup(QString& text) const override {
        if (!text.isEmpty()) text = nearest(text);
    }

private:
    QString nearest(const QString& text) const {
        return QString::number(std::clamp(text.toInt(), minimum(), maximum()));
    }
};
