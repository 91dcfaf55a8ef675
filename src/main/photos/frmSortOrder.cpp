/*
 * Asks for up to three columns, each with a direction, and turns them into the sort keys that
 * Keys() returns. All three lists hold the same visible columns in the same rows, with row 0 for
 * none, so accept can compare plain row numbers. SetDefaultID may move the first choice before the
 * dialog is shown. The keys are filled only once the choices are valid, so a cancelled dialog
 * leaves them empty.
 */
#include "frmSortOrder.h"

#include "Messages.h"
#include "basMoveForm.h"
#include "mdlLX5RegView.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>

using namespace mdlLX5RegView;

static constexpr int NoColumn = -1;

frmSortOrder::frmSortOrder(QWidget* owner) : QDialog(owner) {
    setWindowTitle("並べ替え");
    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    static constexpr const char* headings[] = {"最優先されるキー", "2番目に優先されるキー",
                                               "3番目に優先されるキー"};
    for (size_t i = 0; i < m_choices.size(); ++i) {
        auto* box = new QGroupBox(headings[i]);
        auto* line = new QHBoxLayout(box);
        Choice& choice = m_choices[i];
        // Radio buttons exclude each other within one parent. Each pair gets its own group box, so
        // the three directions stay independent.
        choice = {new QComboBox, new QRadioButton("昇順"), new QRadioButton("降順")};
        choice.column->setMaxVisibleItems(15);
        choice.column->setMinimumWidth(200);
        choice.ascending->setChecked(true);
        choice.column->addItem("(なし)", NoColumn);
        for (int position = 0; position < GetColumnCount(ListView); ++position) {
            const ViewColumn column = GetColumn(ListView, position);
            if (column.Visible) choice.column->addItem(GetCaption(ListView, column.ID), column.ID);
        }
        line->addWidget(choice.column);
        line->addWidget(choice.ascending);
        line->addWidget(choice.descending);
        layout->addWidget(box);
    }
    // The first key is required, so the first visible column is proposed instead of none.
    if (m_choices[0].column->count() > 1) m_choices[0].column->setCurrentIndex(1);

    layout->addWidget(new QLabel("並べ替えると、現在の並び順には戻せません。"));
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    layout->addWidget(buttons);
    basMoveForm::CenterForm(this);
}

void frmSortOrder::SetDefaultID(int viewId) {
    const int row = m_choices[0].column->findData(viewId);
    // Row -1 means that the list doesn't show the column, row 0 is the entry for none; both keep
    // the present proposal.
    if (row > 0) m_choices[0].column->setCurrentIndex(row);
}

void frmSortOrder::accept() {
    const int a = m_choices[0].column->currentIndex(), b = m_choices[1].column->currentIndex(),
              c = m_choices[2].column->currentIndex();
    // The first key must be set, the third needs the second, and no column may come twice. Rows 2,
    // 0, 0 pass, as two empty choices don't count as a duplicate; 2, 0, 3 fail for the gap and 2,
    // 3, 2 for the repeat.
    if (a == 0 || (c != 0 && b == 0) || a == b || a == c || (b != 0 && b == c)) {
        Messages::warn(this,
                       "並べ替えの設定が正しくありません。優先される列が設定されていること、"
                       "列に重複がないことを確認してください。",
                       windowTitle());
        return;
    }
    for (const Choice& choice : m_choices) {
        const int id = choice.column->currentData().toInt();
        // Gaps were refused above, so nothing can follow the first empty choice.
        if (id == NoColumn) break;
        m_keys << PhotoSort::Key{GetPhotoItem(ListView, id)->item, choice.descending->isChecked()};
    }
    QDialog::accept();
}
