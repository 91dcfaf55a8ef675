/*
 * Builds a modal dialog of numbered radio buttons, runs it, and returns the number that was
 * picked, or 0 when the dialog is rejected. The constructor does the wiring: a button that is
 * switched on writes its number to m_choice, which the static choose() reads once exec() has
 * returned. The check box writes straight through the caller's pointer, so its state reaches the
 * caller even after a cancel.
 */
#include "ChoiceDialog.h"

#include "basMoveForm.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QEvent>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QShortcut>
#include <QVBoxLayout>

ChoiceDialog::ChoiceDialog(QWidget* owner, const Choices& choices, bool* isChecked)
    : QDialog(owner), m_choice(choices.preselected) {
    setWindowTitle(choices.caption);
    auto* buttons = new QDialogButtonBox;
    const QString confirm = choices.confirm.isEmpty() ? "OK" : choices.confirm;
    auto* cmdOK =
        buttons->addButton(choices.hasYesAndNo ? "はい(&Y)" : confirm, QDialogButtonBox::AcceptRole);
    auto* cmdCancel =
        buttons->addButton(choices.hasYesAndNo ? "いいえ(&N)" : "キャンセル", QDialogButtonBox::RejectRole);
    cmdOK->setEnabled(choices.preselected > 0);
    // A confirm text of its own marks a choice to think about: Enter then cancels, and the user
    // must go to the other button.
    QPushButton* usual = choices.confirm.isEmpty() ? cmdOK : cmdCancel;
    usual->setDefault(true);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    if (choices.hasYesAndNo) {
        // Y goes through the button, whose click does nothing while it is disabled; N may reject
        // at any time.
        connect(new QShortcut(Qt::Key_Y, this), &QShortcut::activated, cmdOK, &QPushButton::click);
        connect(new QShortcut(Qt::Key_N, this), &QShortcut::activated, this, &QDialog::reject);
    }

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(new QLabel(choices.prompt));
    for (int number = 1; number <= choices.options.size(); ++number) {
        auto* option = new QRadioButton(choices.options.at(number - 1));
        // Picking another option fires this twice, once for the button that is released; only the
        // one switched on may set the number.
        connect(option, &QRadioButton::toggled, this, [this, cmdOK, number](bool on) {
            if (on) m_choice = number;
            cmdOK->setEnabled(true);
        });
        option->setChecked(number == choices.preselected);
        option->setEnabled(!choices.disabled.contains(number));
        option->installEventFilter(this);
        layout->addWidget(option);
    }
    if (!choices.checkBox.isEmpty()) {
        auto* box = new QCheckBox(choices.checkBox);
        // A caller that gives a check box text must pass isChecked. It is written only on a
        // toggle, so it keeps the caller's value until then.
        connect(box, &QCheckBox::toggled, this, [=](bool on) { *isChecked = on; });
        layout->addSpacing(6);
        layout->addWidget(box);
    }
    layout->addWidget(buttons);
    if (usual == cmdCancel) usual->setFocus(); // a button that has the focus takes the Enter key
    basMoveForm::CenterForm(this);
}

// A double click on an option chooses it and confirms.
bool ChoiceDialog::eventFilter(QObject* watched, QEvent* event) {
    // The filter sees the event before the option does, so a disabled option has to be ruled out
    // here.
    const bool isConfirmed = event->type() == QEvent::MouseButtonDblClick && m_choice != 0 &&
                             static_cast<QWidget*>(watched)->isEnabled();
    if (!isConfirmed) return QDialog::eventFilter(watched, event);
    accept();
    return true;
}

int ChoiceDialog::choose(QWidget* owner, const Choices& choices, bool* isChecked) {
    ChoiceDialog dialog(owner, choices, isChecked);
    return dialog.exec() == Accepted ? dialog.m_choice : 0;
}

int ChoiceDialog::choose(QWidget* owner, const QString& caption, const QString& prompt,
                         const QStringList& options, int preselected) {
    return choose(owner, {caption, prompt, options, preselected});
}
