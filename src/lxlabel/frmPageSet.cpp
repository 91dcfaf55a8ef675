/*
 * Takes the paper settings from a setup into a box and writes them back only when OK runs
 * accept(); cancelling stores nothing.
 */
#include "frmPageSet.h"

#include "PaperBox.h"
#include "PrintSetup.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QPushButton>
#include <QVBoxLayout>

frmPageSet::frmPageSet(PrintSetup& setup, QWidget* owner)
    : QDialog(owner), m_setup(setup), m_paper(new PaperBox) {
    setObjectName(QStringLiteral("frmPageSet"));
    setWindowTitle("ページ設定");
    m_paper->load(setup);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_paper);
    layout->addWidget(buttons);
    resize(480, sizeHint().height());
    basMoveForm::CenterForm(this);
}

// The setup is the caller's object, held by reference, so it must outlive the dialog. It is filled
// before the base accept() reports success.
void frmPageSet::accept() {
    m_paper->store(m_setup);
    QDialog::accept();
}
