/*
 * Sets up combo boxes that the caller owns: how typing and Enter behave, which item is chosen, and
 * how long and wide the list drops. MakeEditable builds on MakeCellEditable, and KeepTypedNames
 * and KeepEnter work with the line edit, so the box must be editable before they are called. No
 * state is held here between calls.
 */
#include "basComboBox.h"

#include "PickerKeys.h"
#include "basScrollBar.h"
#include "basStandardCtrl.h"

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QLineEdit>

#include <algorithm>

constexpr int TextMargin = 8; // pixels
constexpr int MostMeasured = 1000;

void basComboBox::MakeCellEditable(QComboBox* combo) {
    combo->setEditable(true);
    combo->setInsertPolicy(QComboBox::NoInsert);
    // The completer belongs to the line edit, which exists only once setEditable has run, so it
    // can't be taken away earlier.
    combo->setCompleter(nullptr);
    new PickerKeys(combo->view(), combo);
}

void basComboBox::MakeEditable(QComboBox* combo) {
    MakeCellEditable(combo);
    basStandardCtrl::SelectAllOnFocus(combo->lineEdit());
}

void basComboBox::KeepTypedNames(QComboBox* combo) {
    // Qt 6.4 and 6.8 look for the item then, and "activate" it.
    QObject::disconnect(combo->lineEdit(), &QLineEdit::editingFinished, combo, nullptr);
}

void basComboBox::KeepEnter(QComboBox* combo) {
    class Filter final : public QObject {
    public:
        using QObject::QObject;
        bool eventFilter(QObject* watched, QEvent* event) override {
            if (event->type() != QEvent::KeyPress) return false;
            const int key = static_cast<QKeyEvent*>(event)->key();
            if (key != Qt::Key_Return && key != Qt::Key_Enter) return false;
            QLineEdit* box = static_cast<QComboBox*>(watched)->lineEdit();
            // Handed straight to the line edit, so that its returnPressed and editingFinished
            // still go out. The line edit leaves Enter ignored, hence accept() afterwards; true
            // then keeps the key from the combo box and from the dialog's default button.
            box->event(event); // tells whoever takes the text
            box->selectAll();
            event->accept();
            return true;
        }
    };
    combo->installEventFilter(new Filter(combo));
}

void basComboBox::SetComboMaxLength(QComboBox* combo, int length) {
    if (combo && combo->lineEdit()) basStandardCtrl::SetMaxLength(combo->lineEdit(), length);
}

bool basComboBox::SelectComboItemData(QComboBox* combo, const QVariant& value, int fallbackIndex) {
    if (!combo) return false;
    const int found = combo->findData(value);
    // True tells that there was a box, not that the value was found. With a fallback of -1, a
    // missing value leaves nothing selected.
    combo->setCurrentIndex(found >= 0 ? found : fallbackIndex);
    return true;
}

void basComboBox::SetComboText(QComboBox* combo, const QString& text) {
    // The index goes first, as setting it overwrites the edit text, and -1 for an unknown text
    // empties it. setEditText then puts the wanted text back.
    combo->setCurrentIndex(combo->findText(text));
    combo->setEditText(text);
}

int basComboBox::GetComboVisibleRows(const QComboBox* combo) {
    return combo ? combo->maxVisibleItems() : -1;
}

void basComboBox::SetComboDropRows(QComboBox* combo, int rows) {
    if (combo && rows > 0) combo->setMaxVisibleItems(rows);
}

// To measure each of 50,000 titles takes half a second: by their letters, of which Japanese ones are twice as
// wide as others.
static int roughWidth(const QComboBox* combo) {
    qsizetype most = 0;
    for (int i = 0; i < combo->count(); ++i) {
        const QString text = combo->itemText(i);
        const auto wide =
            std::ranges::count_if(text, [](QChar letter) { return letter.unicode() >= 0x1100; });
        // Counts in half widths: "ab国" is 3 letters plus 1 wide one, so 4. With 国 at 12 pixels
        // that makes 4 * 12 / 2 = 24.
        most = std::max(most, text.size() + qsizetype(wide));
    }
    return int(most * combo->fontMetrics().horizontalAdvance(QStringLiteral("国")) / 2);
}

void basComboBox::FitComboDropWidth(QComboBox* combo, const QWidget* form) {
    if (!combo || !form || combo->count() == 0) return;
    // 1000 items are still measured one by one; from 1001 on the estimate stands and the loop
    // below doesn't run.
    const bool areMany = combo->count() > MostMeasured;
    int width = areMany ? std::max(combo->width(), roughWidth(combo) + TextMargin) : combo->width();
    for (int i = 0; i < combo->count() && !areMany; ++i) {
        width = std::max(width, combo->fontMetrics().horizontalAdvance(combo->itemText(i)) + TextMargin);
    }
    // A list longer than its visible rows gets a scroll bar, which would otherwise cover the ends
    // of the texts.
    if (combo->count() > combo->maxVisibleItems()) width += basScrollBar::GetVScrollWidth();
    combo->view()->setMinimumWidth(std::min(width, form->width()));
}
