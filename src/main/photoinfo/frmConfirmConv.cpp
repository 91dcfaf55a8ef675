/*
 * A yes or no question with a third button for changing the setting behind it. Yes and No end the
 * dialog as accepted or rejected and leave the setting alone. choose() stores a new setting but
 * keeps the question open, so the user still has to answer for this time.
 */
#include "frmConfirmConv.h"

#include "ChoiceDialog.h"
#include "basMoveForm.h"

#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QStyle>

frmConfirmConv::frmConfirmConv(const QString& message, Option setting, QWidget* owner)
    : QDialog(owner), m_setting(setting) {
    setObjectName("frmConfirmConv");
    setWindowTitle("確認");

    auto* imgMessage = new QLabel;
    imgMessage->setPixmap(style()->standardIcon(QStyle::SP_MessageBoxQuestion).pixmap(32, 32));
    auto* lblMessage = new QLabel(message);
    lblMessage->setObjectName("lblMessage");
    auto* yes = new QPushButton("はい(&Y)");
    auto* no = new QPushButton("いいえ(&N)");
    auto* more = new QPushButton("変換確認(&S)...");
    yes->setObjectName("cmdYes");
    no->setObjectName("cmdNo");
    more->setObjectName("cmdConfirm");
    yes->setDefault(true);
    connect(yes, &QPushButton::clicked, this, &QDialog::accept);
    connect(no, &QPushButton::clicked, this, &QDialog::reject);
    connect(more, &QPushButton::clicked, this, &frmConfirmConv::choose);

    auto* buttons = new QHBoxLayout;
    buttons->addWidget(yes);
    buttons->addWidget(no);
    buttons->addStretch();
    buttons->addWidget(more);
    auto* layout = new QGridLayout(this);
    layout->setHorizontalSpacing(12);
    layout->setVerticalSpacing(16);
    layout->addWidget(imgMessage, 0, 0, Qt::AlignTop);
    layout->addWidget(lblMessage, 0, 1);
    layout->addLayout(buttons, 1, 0, 1, 2);
    basMoveForm::CenterForm(this);
}

void frmConfirmConv::choose() {
    const int now = Options::value(m_setting);
    // The choices count from 1 and the setting from 0: a setting of 2 preselects the third choice,
    // and picking the first one stores 0. A result of 0 or less stores nothing.
    const int chosen =
        ChoiceDialog::choose(this, "データ変換方法の選択", "次回以降のデータ変換方法を選択してください。",
                             {"自動変換しない(&N)", "自動変換する(&A)", "変換の確認をする(&F)"}, now + 1);
    if (chosen > 0) Options::store(m_setting, chosen - 1);
}
