#include "basComboBox.h"

#include "basScrollBar.h"

#include <QAbstractItemView>
#include <QLineEdit>

constexpr int NoLimit = 32767;
constexpr int TextMargin = 8; // pixels

void basComboBox::MakeEditable(QComboBox* combo) {
    combo->setEditable(true);
    combo->setInsertPolicy(QComboBox::NoInsert);
    combo->setCompleter(nullptr);
}

void basComboBox::KeepTypedNames(QComboBox* combo) {
    // Qt looks for the item then, and "activates" it.
    QObject::disconnect(combo->lineEdit(), &QLineEdit::editingFinished, combo, nullptr);
}

void basComboBox::SetComboMaxLength(QComboBox* combo, int length) {
    if (combo && combo->lineEdit()) combo->lineEdit()->setMaxLength(length > 0 ? length : NoLimit);
}

bool basComboBox::SelectComboItemData(QComboBox* combo, const QVariant& value, int fallbackIndex) {
    if (!combo) return false;
    const int found = combo->findData(value);
    combo->setCurrentIndex(found >= 0 ? found : fallbackIndex);
    return true;
}

void basComboBox::SetComboText(QComboBox* combo, const QString& text) {
    combo->setCurrentIndex(combo->findText(text));
    combo->setEditText(text);
}

int basComboBox::GetComboVisibleRows(const QComboBox* combo) {
    return combo ? combo->maxVisibleItems() : -1;
}

void basComboBox::SetComboDropRows(QComboBox* combo, int rows) {
    if (combo && rows > 0) combo->setMaxVisibleItems(rows);
}

void basComboBox::FitComboDropWidth(QComboBox* combo, const QWidget* form) {
    if (!combo || !form || combo->count() == 0) return;
    int width = combo->width();
    for (int i = 0; i < combo->count(); ++i) {
        width = std::max(width, combo->fontMetrics().horizontalAdvance(combo->itemText(i)) + TextMargin);
    }
    if (combo->count() > combo->maxVisibleItems()) width += basScrollBar::GetVScrollWidth();
    combo->view()->setMinimumWidth(std::min(width, form->width()));
}
