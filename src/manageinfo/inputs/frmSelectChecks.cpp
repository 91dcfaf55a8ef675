/*
 * Shows six fixed work types with check boxes and turns a comma-separated text into ticks and
 * back. The text is stored as given when it is set, and built anew from the ticks only when the
 * dialog is accepted. A cancelled dialog therefore keeps the text it was given.
 */
#include "frmSelectChecks.h"

#include "ListView.h"
#include "basMSComctlLib.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

frmSelectChecks::frmSelectChecks(QWidget* owner) : QDialog(owner), lvwListItm(new ListView) {
    setWindowTitle("工事種別の選択");
    lvwListItm->setObjectName("lvwListItm");
    lvwListItm->setHeaderHidden(true);
    lvwListItm->setMinimumWidth(326);
    // Qt draws a check box only for an item that has a check state, so even the unticked state has
    // to be set.
    for (const char* name : {"土木", "建築", "建築機械", "建築電気", "機械", "電気"})
        lvwListItm->add(name, {name})->setCheckState(0, Qt::Unchecked);
    lvwListItm->setCurrentItem(lvwListItm->row(0));

    auto* label = new QLabel("工事種別一覧(&L)");
    label->setBuddy(lvwListItm);
    auto* line = new QFrame;
    line->setFrameStyle(QFrame::HLine | QFrame::Sunken);
    auto* buttons = new QDialogButtonBox;
    auto* cmdOK = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setObjectName("cmdCancel");
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSelectChecks::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(label);
    layout->addWidget(lvwListItm);
    layout->addWidget(new QLabel("※当該電子成果品に格納する工事種別をチェックしてください。"));
    layout->addWidget(line);
    layout->addWidget(buttons);
    basMoveForm::CenterForm(this);
}

void frmSelectChecks::setSelectItems(const QString& items) {
    m_items = items;
    // A name that the list lacks is passed over. Ticks are only added here; those already set
    // remain.
    for (const QString& name : items.split(','))
        if (QTreeWidgetItem* item = basMSComctlLib::FindListItem(lvwListItm, name))
            item->setCheckState(0, Qt::Checked);
}

void frmSelectChecks::accept() {
    QStringList ticked;
    // Going through the rows gives the list's order, whatever order was set: "電気,土木" comes back as
    // "土木,電気".
    for (int i = 0; i < lvwListItm->count(); ++i)
        if (lvwListItm->row(i)->checkState(0) == Qt::Checked) ticked << lvwListItm->row(i)->text(0);
    m_items = ticked.join(',');
    QDialog::accept();
}
