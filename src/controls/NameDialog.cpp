/*
 * Runs a small dialog for one name, or for a series when it adds things. What is typed reaches
 * text() only through accept(), which tidies the name, shows it to acceptName and then either
 * closes the dialog or empties the boxes for the next one. The second box, for the reading, stays
 * hidden until askReading() shows it and lets the name box fill it.
 */
#include "NameDialog.h"

#include "ReadingEdit.h"
#include "Text.h"
#include "basHookContextMenu.h"
#include "basIMEMode.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "basStandardCtrl.h"

#include <QCheckBox>
#include <QDialogButtonBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QShowEvent>
#include <QVBoxLayout>

NameDialog::NameDialog(QWidget* owner, const QString& caption, const QString& label)
    : QDialog(owner),
      lblName(new QLabel(label)),
      txtName(new ReadingEdit),
      lblKana(new QLabel("フリガナ(&K):")),
      txtKana(new QLineEdit),
      chkContinue(new QCheckBox("連続して追加する(&S)")) {
    setWindowTitle(caption);
    txtName->setObjectName(QStringLiteral("txtName"));
    txtName->setMinimumWidth(320);
    lblName->setBuddy(txtName);
    txtKana->setObjectName(QStringLiteral("txtKana"));
    lblKana->setBuddy(txtKana);
    lblKana->hide();
    txtKana->hide();
    basIMEMode::SetIMEMode(txtKana, basIMEMode::Katakana);
    chkContinue->setObjectName(QStringLiteral("chkContinue"));
    chkContinue->setChecked(basRegCtrlEx::GetAppSettingBool("Common", "AddContinuous", true));
    // clicked comes only from the user, so a tick set by code isn't saved.
    connect(chkContinue, &QCheckBox::clicked, this,
            [](bool on) { basRegCtrlEx::SaveAppSetting("Common", "AddContinuous", on); });

    auto* buttons = new QDialogButtonBox;
    cmdOK = buttons->addButton(QString(), QDialogButtonBox::AcceptRole);
    cmdOK->setObjectName(QStringLiteral("cmdOK"));
    cmdOK->setDefault(true);
    cmdCancel = buttons->addButton(QString(), QDialogButtonBox::RejectRole);
    cmdCancel->setObjectName(QStringLiteral("cmdCancel"));
    connect(buttons, &QDialogButtonBox::accepted, this, &NameDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    // The dialog keeps to the size its contents need, and so shrinks or grows when the reading or
    // the check box is hidden or shown.
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(lblName);
    layout->addWidget(txtName);
    layout->addWidget(lblKana);
    layout->addWidget(txtKana);
    layout->addWidget(chkContinue);
    layout->addWidget(buttons);
    // Gives the two buttons their texts, which were left blank above.
    setAdding(false);
}

void NameDialog::setText(const QString& text) {
    // text() returns this until a name is accepted, whatever is typed in between.
    m_text = text;
    txtName->setText(text);
}

void NameDialog::setMaxLength(int length) {
    basStandardCtrl::SetMaxLength(txtName, length);
}

void NameDialog::setDigitsOnly(bool digitsOnly) {
    txtName->setValidator(digitsOnly ? new KeyFilter(KeyFilter::Digits, txtName) : nullptr);
    if (digitsOnly)
        basHookContextMenu::HookContextMenu(txtName);
    else
        basHookContextMenu::UnhookContextMenu(txtName);
}

void NameDialog::setAdding(bool adding) {
    cmdOK->setText(adding ? "追加(&A)" : "OK");
    cmdCancel->setText(adding ? "閉じる(&C)" : "キャンセル");
    chkContinue->setVisible(adding);
}

bool NameDialog::isAdding() const {
    // isVisible() would be false until the dialog itself is on the screen; isHidden() tells what
    // setAdding() chose.
    return !chkContinue->isHidden();
}

void NameDialog::askReading(const QString& reading) {
    // Connected only while the box is still hidden, so that a second call doesn't enter each
    // reading twice. The cast holds because the constructor makes txtName a ReadingEdit.
    if (txtKana->isHidden())
        connect(static_cast<ReadingEdit*>(txtName), &ReadingEdit::readingEntered, txtKana,
                [this](const QString& entered, bool isWhole) {
                    // A whole reading replaces what is there, a part goes to the end: "ヤマ"
                    // followed by the part "ダ" becomes "ヤマダ".
                    txtKana->setText(isWhole ? entered : txtKana->text() + entered);
                });
    lblKana->show();
    txtKana->show();
    txtKana->setText(reading);
}

QString NameDialog::reading() const {
    return Text::toKatakana(txtKana->text().trimmed());
}

void NameDialog::focusReading() {
    txtKana->setFocus();
    txtKana->selectAll();
}

void NameDialog::setInputMode(int mode) {
    basIMEMode::SetIMEMode(txtName, mode);
}

void NameDialog::accept() {
    // acceptName sees the name in the same form in which text() will return it.
    const QString name = Text::toCommonLetters(txtName->text());
    txtName->setFocus(); // if the name is refused, what is typed next replaces it
    txtName->selectAll();
    if (acceptName && !acceptName(name)) return;
    m_text = name;
    // With the box ticked the dialog isn't closed and accepted() isn't emitted, so in a series the
    // name has to be used within acceptName.
    if (!isAdding() || !chkContinue->isChecked()) return QDialog::accept();
    txtName->clear();
    txtKana->clear();
}

void NameDialog::showEvent(QShowEvent* event) {
    // Spontaneous events come from the window system, as when a minimized window is restored;
    // focus and selection then stay as the user left them.
    if (!event->spontaneous()) {
        if (!testAttribute(Qt::WA_Moved)) basMoveForm::CenterForm(this);
        txtName->setFocus();
        txtName->selectAll();
    }
    QDialog::showEvent(event);
}
