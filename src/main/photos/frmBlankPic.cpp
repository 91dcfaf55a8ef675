/*
 * Builds a small dialog with a number box and two buttons, and hands out the number, which means
 * something only after the dialog was accepted.
 */
#include "frmBlankPic.h"

#include "CountBox.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

frmBlankPic::frmBlankPic(QWidget* owner) : QDialog(owner), udCount(new CountBox) {
    setWindowTitle("仮写真の追加");
    udCount->setObjectName("txtCount");
    udCount->setRange(1, 999);

    auto* count = new QHBoxLayout;
    count->addStretch();
    count->addWidget(udCount);
    count->addWidget(new QLabel("枚"));
    count->addStretch();
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("追加(&A)", QDialogButtonBox::AcceptRole)->setDefault(true);
    // Without this the button would become the default while it has the focus; so Enter there
    // still means adding.
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    // Ties the window to the size of its contents, so the user cannot resize it.
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setSpacing(10);
    layout->addWidget(new QLabel("仮写真を追加します。 写真は後から設定し直す必要があります。"));
    layout->addWidget(new QLabel("追加する枚数を指定してください。"));
    layout->addLayout(count);
    layout->addWidget(buttons);
    udCount->setFocus();
    basMoveForm::CenterForm(this, 2, 2.8);
}

int frmBlankPic::Value() const {
    return udCount->value();
}
