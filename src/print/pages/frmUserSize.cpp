/*
 * Asks for two side lengths from 1 to 9999 mm and hands them back in order of length. The fields
 * are never swapped or compared while the user types; the two getters sort the values when they
 * are called, so the caller needs no check of its own.
 */
#include "frmUserSize.h"

#include "NumberBox.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QPushButton>

#include <algorithm>

static constexpr double longest = 9999;

frmUserSize::frmUserSize(double shortSide, double longSide, QWidget* owner)
    : QDialog(owner),
      txtL(new NumberBox(1, longest, 0, "正の数値を入力してください。")),
      txtS(new NumberBox(1, longest, 0, "正の数値を入力してください。")) {
    setWindowTitle("ユーザー定義用紙サイズ");
    txtL->setObjectName("txtL");
    txtS->setObjectName("txtS");
    txtL->show(longSide);
    txtS->show(shortSide);
    for (NumberBox* box : {txtL, txtS})
        box->setSuffix(" mm");
    auto* layout = new QFormLayout(this);
    layout->addRow("長辺(&L):", txtL);
    layout->addRow("短辺(&S):", txtS);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    layout->addRow(buttons);
    basMoveForm::CenterForm(this);
}

// Takes the smaller value: 210 written as the long side and 297 as the short one still give 210
// here and 297 from longSide().
double frmUserSize::shortSide() const {
    return std::min(txtL->value(), txtS->value());
}

double frmUserSize::longSide() const {
    return std::max(txtL->value(), txtS->value());
}
