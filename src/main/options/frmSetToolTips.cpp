/*
 * Shows the pop-up page of the options as a small dialog of its own: the fields are loaded at the
 * end of the constructor, and accept() stores them.
 */
#include "frmSetToolTips.h"

#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

frmSetToolTips::frmSetToolTips(QWidget* owner) : QDialog(owner) {
    setObjectName("frmSetToolTips");
    setWindowTitle("ポップアップの設定");
    auto* buttons = new QDialogButtonBox;
    auto* cmdReset = buttons->addButton("リセット(&R)", QDialogButtonBox::ResetRole);
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    cmdReset->setObjectName("cmdReset");
    cmdReset->setAutoDefault(false);
    connect(cmdReset, &QPushButton::clicked, this, [this] { m_fields.reset(OptionPage::Popup); });
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSetToolTips::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    // Ties the dialog to its size hint, so it follows the fields that addPage() brings and the
    // user can't resize it.
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(new QLabel("ポップアップに表示したい項目を選択してください。"));
    layout->addWidget(m_fields.addPage(OptionPage::Popup));
    layout->addWidget(buttons);
    m_fields.load();
    basMoveForm::CenterForm(this);
}

// If storing fails the dialog stays open, so the user can try again or cancel.
void frmSetToolTips::accept() {
    if (basErrTrap::reported([this] { m_fields.store(); })) QDialog::accept();
}
