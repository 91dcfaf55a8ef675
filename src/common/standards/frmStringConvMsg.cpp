/*
 * Lays out the notice with a read-only field for the details, a box to switch it off and an OK
 * button. The caller fills in the details before showing it and asks for the box afterwards. The
 * dialog reads the stored option only to hide the box; it doesn't store the user's answer, which
 * is left to the caller.
 */
#include "frmStringConvMsg.h"

#include "Options.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QStyle>

// The widgets are made without a parent; adding them to the layout of the dialog gives them one,
// and with it an owner that deletes them.
frmStringConvMsg::frmStringConvMsg(QWidget* owner)
    : QDialog(owner), txtDetail(new QPlainTextEdit), chkInvisible(new QCheckBox) {
    setObjectName(QStringLiteral("frmStringConvMsg"));
    setWindowTitle(QStringLiteral("文字の自動変換"));

    auto* icon = new QLabel;
    icon->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxInformation).pixmap(32, 32));
    auto* explanation =
        new QLabel(QStringLiteral("要領・基準(案)に沿わない文字が入力されたため自動変換されました。"));
    auto* detailLabel = new QLabel(QStringLiteral("詳細:"));
    txtDetail->setObjectName(QStringLiteral("txtDetail"));
    txtDetail->setReadOnly(true);
    txtDetail->setMinimumHeight(fontMetrics().lineSpacing() * 5);
    chkInvisible->setObjectName(QStringLiteral("chkInvisible"));
    chkInvisible->setText(QStringLiteral("今後、このメッセージを表示しない(&I)"));
    // Ticked before: what got lost is told all the same.
    if (Options::isOn(Option::AutoConvertNoMessage)) chkInvisible->hide();
    auto* cmdOK = new QPushButton(QStringLiteral("OK"));
    cmdOK->setObjectName(QStringLiteral("cmdOK"));
    cmdOK->setDefault(true);
    connect(cmdOK, &QPushButton::clicked, this, &QDialog::accept);

    auto* layout = new QGridLayout(this);
    layout->addWidget(icon, 0, 0, 3, 1, Qt::AlignTop);
    layout->addWidget(explanation, 0, 1, 1, 2);
    layout->addWidget(detailLabel, 1, 1, 1, 2);
    layout->addWidget(txtDetail, 2, 1, 1, 2);
    layout->addWidget(chkInvisible, 3, 1);
    layout->addWidget(cmdOK, 3, 2, Qt::AlignRight);
    cmdOK->setFocus();
}

QString frmStringConvMsg::DetailMessage() const {
    return txtDetail->toPlainText();
}

// Set as plain text, so that marks such as < and & in a user's text show as they are and aren't
// read as markup.
void frmStringConvMsg::SetDetailMessage(const QString& text) {
    txtDetail->setPlainText(text);
}

// The box starts without a tick, even when it is hidden because the option is already on. False
// then says nothing about the option.
bool frmStringConvMsg::InvisibleMessage() const {
    return chkInvisible->isChecked();
}
