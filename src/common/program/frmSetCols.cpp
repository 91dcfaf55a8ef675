/*
 * A dialog whose list has a row for each column of a view: the check mark says whether it is
 * visible, the order of the rows is the order of the columns, and the second cell holds the width.
 * The widgets carry the user's changes while m_columns stays as it was passed in; columns() joins
 * the two on request. The buttons and the width field act on the current row, and updateButtons()
 * fits them to it.
 */
#include "frmSetCols.h"

#include "ListView.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"

#include <QDialogButtonBox>
#include <QGridLayout>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

enum Column { Name, Width };

// Which of the columns a row stands for.
constexpr int IndexRole = Qt::UserRole + 100;

frmSetCols::frmSetCols(mdlLX5RegView::View view, const QList<mdlLX5RegView::ViewColumn>& columns,
                       QWidget* owner)
    : QDialog(owner),
      m_columns(columns),
      lvwList(new ListView({"項目名", "列幅"})),
      txtWidth(new QLineEdit("0")) {
    setWindowTitle("表示列の設定");
    lvwList->setObjectName("lvwList");
    lvwList->setRootIsDecorated(false);
    lvwList->setMinimumSize(300, 320);
    lvwList->header()->setStretchLastSection(false);
    lvwList->header()->setSectionResizeMode(Name, QHeaderView::Stretch);
    lvwList->header()->resizeSection(Width, 60);
    for (int i = 0; i < columns.size(); ++i) {
        const mdlLX5RegView::ViewColumn& column = columns[i];
        QTreeWidgetItem* row = lvwList->add(QString::number(column.ID),
                                            {GetCaption(view, column.ID), QString::number(column.Size)});
        // The place in m_columns goes with the row when it is moved, so columns() still finds the
        // record it came from.
        row->setData(Name, IndexRole, i);
        row->setCheckState(Name, column.Visible ? Qt::Checked : Qt::Unchecked);
        row->setTextAlignment(Width, Qt::AlignRight | Qt::AlignVCenter);
    }
    txtWidth->setObjectName("txtWidth");
    txtWidth->setMaximumWidth(60);
    basStandardCtrl::SetMaxLength(txtWidth, 3);
    basStandardCtrl::FilterDigitKey(txtWidth);
    basStandardCtrl::SelectAllOnFocus(txtWidth);

    auto* layout = new QGridLayout(this);
    auto* listLabel = new QLabel("列の設定(&L)");
    listLabel->setBuddy(lvwList);
    auto* widthLabel = new QLabel("列の幅(&W)");
    widthLabel->setBuddy(txtWidth);
    layout->addWidget(listLabel, 0, 0);
    // The list spans rows 1 to 5. The buttons take 1 to 4, and the stretch in row 5 keeps them at
    // the top.
    layout->addWidget(lvwList, 1, 0, 5, 1);
    layout->setColumnStretch(0, 1);
    const auto add = [&](int row, const char* name, const QString& caption, auto run) {
        auto* button = new QPushButton(caption);
        button->setObjectName(name);
        // Keeps OK the default button: an auto-default button would take that role while it has
        // the focus.
        button->setAutoDefault(false);
        connect(button, &QPushButton::clicked, this, run);
        layout->addWidget(button, row, 1);
        return button;
    };
    cmdUp = add(1, "cmdUp", "上へ(&U)", [this] { moveRow(-1); });
    cmdDown = add(2, "cmdDown", "下へ(&D)", [this] { moveRow(1); });
    cmdShow = add(3, "cmdShow", "表示(&S)", [this] { setShown(true); });
    cmdHide = add(4, "cmdHide", "非表示(&H)", [this] { setShown(false); });
    layout->setRowStretch(5, 1);
    auto* width = new QHBoxLayout;
    width->addWidget(widthLabel);
    width->addWidget(txtWidth);
    width->addStretch();
    layout->addLayout(width, 6, 0);

    if (BeginsWithFileName(view))
        layout->addWidget(new QLabel("※写真ファイル名は常に先頭に表示されます"), 7, 0, 1, 2);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    layout->addWidget(buttons, 8, 0, 1, 2);

    // Connected only after the rows are filled and the buttons exist, since updateButtons() uses
    // all four.
    connect(lvwList, &QTreeWidget::currentItemChanged, this, &frmSetCols::updateButtons);
    connect(lvwList, &QTreeWidget::itemChanged, this, [this](QTreeWidgetItem* item, int column) {
        // Typing a width changes the item too. It is left out here, as updateButtons() would set
        // the field's text again and move the cursor to its end.
        if (column == Name && item == lvwList->currentItem()) updateButtons();
    });
    // textEdited comes from the user's typing, not from setText(), so filling the field in
    // updateButtons() doesn't write back to the row.
    connect(txtWidth, &QLineEdit::textEdited, this, [this](const QString& text) {
        if (QTreeWidgetItem* item = lvwList->currentItem()) item->setText(Width, text);
    });
    // Making the first row current also brings the first updateButtons(), through the connection
    // above.
    lvwList->setCurrentItem(lvwList->row(0));
    basMoveForm::CenterForm(this);
}

QList<mdlLX5RegView::ViewColumn> frmSetCols::columns() const {
    QList<mdlLX5RegView::ViewColumn> columns;
    for (int i = 0; i < lvwList->count(); ++i) {
        const QTreeWidgetItem* row = lvwList->row(i);
        // Starts from the record as passed in, so that what the dialog doesn't offer is kept. If
        // the third row was moved to the top, the first result is m_columns[2] with its new width
        // and visibility.
        mdlLX5RegView::ViewColumn column = m_columns[row->data(Name, IndexRole).toInt()];
        // An emptied width field gives 0.
        column.Size = row->text(Width).toInt();
        column.Visible = row->checkState(Name) == Qt::Checked ? -1 : 0;
        columns << column;
    }
    return columns;
}

void frmSetCols::updateButtons() {
    const QTreeWidgetItem* row = lvwList->currentItem();
    // Without a current row the index is -1, and all buttons and the width field are disabled. In
    // a list of five, index 4 leaves only the way up.
    const int index = lvwList->indexOfTopLevelItem(const_cast<QTreeWidgetItem*>(row));
    const bool isShown = row && row->checkState(Name) == Qt::Checked;
    cmdUp->setEnabled(index > 0);
    cmdDown->setEnabled(row && index < lvwList->count() - 1);
    cmdShow->setEnabled(row && !isShown);
    cmdHide->setEnabled(isShown);
    txtWidth->setEnabled(row);
    txtWidth->setText(row ? row->text(Width) : QString());
}

// The buttons follow by way of itemChanged, which the new check state sends for the current row.
void frmSetCols::setShown(bool isShown) {
    if (QTreeWidgetItem* row = lvwList->currentItem())
        row->setCheckState(Name, isShown ? Qt::Checked : Qt::Unchecked);
    // The button that was pressed is grey now, and its counterpart would undo it at the next Enter.
    lvwList->setFocus();
}

void frmSetCols::moveRow(int step) {
    const int index = lvwList->indexOfTopLevelItem(lvwList->currentItem());
    if (index < 0 || index + step < 0 || index + step >= lvwList->count()) return;
    // The same item is taken out and put back, so its check mark, width and index in m_columns go
    // along.
    QTreeWidgetItem* row = lvwList->takeTopLevelItem(index);
    lvwList->insertTopLevelItem(index + step, row);
    // Taking the row out made another one current. Choosing it again lets a second click move the
    // same row, and updates the buttons for its new place.
    lvwList->setCurrentItem(row);
    lvwList->scrollToItem(row);
}
