#include "ChoiceDialog.h"

#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

ChoiceDialog::ChoiceDialog(QWidget* owner, const QString& caption, const QString& prompt,
                           const QStringList& options, int preselected)
    : QDialog(owner), m_choice(preselected) {
    setWindowTitle(caption);
    auto* buttons = new QDialogButtonBox;
    auto* cmdOK = buttons->addButton(tr("OK"), QDialogButtonBox::AcceptRole);
    cmdOK->setEnabled(preselected > 0);
    cmdOK->setDefault(true);
    buttons->addButton(tr("キャンセル"), QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(new QLabel(prompt));
    for (int number = 1; number <= options.size(); ++number) {
        auto* option = new QRadioButton(options.at(number - 1));
        connect(option, &QRadioButton::toggled, this, [this, cmdOK, number](bool on) {
            if (on) m_choice = number;
            cmdOK->setEnabled(true);
        });
        option->setChecked(number == preselected);
        layout->addWidget(option);
    }
    layout->addWidget(buttons);
    basMoveForm::CenterForm(this);
}

int ChoiceDialog::choose(QWidget* owner, const QString& caption, const QString& prompt,
                         const QStringList& options, int preselected) {
    ChoiceDialog dialog(owner, caption, prompt, options, preselected);
    return dialog.exec() == Accepted ? dialog.m_choice : 0;
}
