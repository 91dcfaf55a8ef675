/*
 * Builds the window around the list and keeps buttons, shortcut and selection in step with it,
 * while the derived window changes the data through virtual methods. A deletion or move first goes
 * to the derived window, and the rows change only after it has agreed. OK stores through
 * keepChanges; leaving otherwise asks first when changed names something. The constructor calls
 * none of these virtual methods, so the derived constructor has to call refill itself, which also
 * sets the buttons.
 */
#include "ListEditor.h"

#include "Messages.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QShortcut>
#include <QVBoxLayout>

ListEditor::ListEditor(QWidget* owner, const QStringList& columns, bool hasOrder)
    : QDialog(owner),
      m_above(new QVBoxLayout),
      lblList(new QLabel),
      lvMst(new ListView(columns)),
      m_buttons(new QVBoxLayout) {
    lvMst->setObjectName("lvMst");
    lvMst->header()->setSectionResizeMode(QHeaderView::Stretch);
    lblList->setBuddy(lvMst);
    // Afterwards Enter is for OK, not for the same dialog again.
    cmdAdd = addButton("cmdAdd", "追加(&A)...", [this] {
        addEntry();
        lvMst->setFocus();
    });
    cmdEdit = addButton("cmdEdit", "編集(&E)...", [this] {
        editEntry(lvMst->currentItem());
        lvMst->setFocus();
    });
    cmdDelete = addButton("cmdDelete", "削除(&R)", [this] { deleteSelected(); });
    cmdUp = addButton("cmdUp", "上へ(&U)", [this] { moveSelected(-1); });
    cmdDown = addButton("cmdDown", "下へ(&D)", [this] { moveSelected(1); });
    cmdUp->setVisible(hasOrder);
    cmdDown->setVisible(hasOrder);

    connect(lvMst, &QTreeWidget::currentItemChanged, this, &ListEditor::updateButtons);
    // A disabled button ignores click, so a double click or the Delete key does nothing while its
    // button is off.
    connect(lvMst, &QTreeWidget::itemDoubleClicked, cmdEdit, &QPushButton::click);
    connect(new QShortcut(Qt::Key_Delete, lvMst, nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated,
            cmdDelete, &QPushButton::click);

    auto* closing = new QDialogButtonBox;
    QPushButton* cmdOK = closing->addButton("OK", QDialogButtonBox::AcceptRole);
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    closing->addButton("キャンセル", QDialogButtonBox::RejectRole)->setObjectName("cmdCancel");
    connect(closing, &QDialogButtonBox::accepted, this, &ListEditor::accept);
    connect(closing, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* middle = new QHBoxLayout;
    middle->addWidget(lvMst, 1);
    middle->addLayout(m_buttons);
    // Stays below the buttons; a derived window puts its own button before it with insertWidget at
    // count() - 1.
    m_buttons->addStretch();
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(m_above);
    layout->addWidget(lblList);
    layout->addLayout(middle, 1);
    layout->addWidget(closing);
    resize(520, 440);
    basMoveForm::CenterForm(this);
}

QPushButton* ListEditor::addButton(const char* name, const QString& caption,
                                   const std::function<void()>& action) {
    auto* button = new QPushButton(caption);
    button->setObjectName(name);
    // Otherwise a button with the focus would take Enter from OK.
    button->setAutoDefault(false);
    connect(button, &QPushButton::clicked, this, action);
    m_buttons->addWidget(button);
    return button;
}

void ListEditor::refill(const std::function<void()>& fill) {
    const PointerHourglass hourglass;
    {
        // Keeps clear and the new selection from calling updateButtons on a half-filled list; one
        // call after the block is enough.
        const QSignalBlocker quiet(lvMst);
        lvMst->clear();
        basErrTrap::reported(fill);
        lvMst->setCurrentItem(lvMst->row(0));
    }
    updateButtons();
}

void ListEditor::append(const QString& key, const QStringList& texts) {
    lvMst->setCurrentItem(lvMst->add(key, texts));
    updateButtons();
}

void ListEditor::updateButtons() {
    // It is -1 without a current row, which leaves only Add usable. Of three rows, Up works at 1
    // and 2, Down at 0 and 1.
    const int place = lvMst->indexOfTopLevelItem(lvMst->currentItem());
    cmdAdd->setEnabled(canAdd());
    cmdEdit->setEnabled(place >= 0);
    cmdDelete->setEnabled(place >= 0);
    cmdUp->setEnabled(place > 0);
    cmdDown->setEnabled(place >= 0 && place < lvMst->count() - 1);
}

void ListEditor::deleteSelected() {
    QTreeWidgetItem* row = lvMst->currentItem();
    const int place = lvMst->indexOfTopLevelItem(row);
    // The row must still be in the list here, as derived windows look up its index or key.
    if (!deleteEntry(row)) return;
    delete row;
    // After row 2 of three is deleted, min(2, 1) chooses the new last row; after row 0, the one
    // that moved up to 0.
    lvMst->setCurrentItem(lvMst->row(std::min(place, lvMst->count() - 1)));
    updateButtons();
}

bool ListEditor::moveEntry(int, int) {
    return false;
}

void ListEditor::moveSelected(int by) {
    // The range of to isn't checked here: updateButtons turns Up off at the first row and Down at
    // the last.
    const int from = lvMst->indexOfTopLevelItem(lvMst->currentItem()), to = from + by;
    if (!moveEntry(from, to)) return;
    // The row is taken out before to is used. Moving 1 to 2 in a, b, c leaves a, c and then gives
    // a, c, b.
    lvMst->insertTopLevelItem(to, lvMst->takeTopLevelItem(from));
    lvMst->setCurrentItem(lvMst->row(to));
    updateButtons();
}

void ListEditor::accept() {
    const PointerHourglass hourglass;
    if (basErrTrap::reported([this] { keepChanges(); })) QDialog::accept();
}

void ListEditor::reject() {
    // Esc comes here too, since QDialog answers it with reject.
    if (const QString what = changed(); what.isEmpty() || Messages::askToDrop(this, what)) QDialog::reject();
}
