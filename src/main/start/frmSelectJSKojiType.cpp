/*
 * Lets the user pick a kind of works from a list, explains below it whether that kind gets an
 * extra photo folder, and stores the index of the choice as an application setting when accepted.
 */
#include "frmSelectJSKojiType.h"

#include "Standards.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

frmSelectJSKojiType::frmSelectJSKojiType(QWidget* owner) : QDialog(owner), cboKojiType(new QComboBox) {
    setWindowTitle("工事種類の選択");
    cboKojiType->setObjectName("cboKojiType");
    cboKojiType->addItems(Standards::workKinds());
    auto* hint = new QLabel;
    auto* frame = new QGroupBox("ヒント");
    (new QVBoxLayout(frame))->addWidget(hint);
    const auto explain = [=, this] {
        // Both values go into one arg() call, so a percent mark within a kind's name can't be
        // taken for the second place.
        hint->setText(QString("［%1］ の場合、\n写真区分「機器製作写真」フォルダ%2。")
                          .arg(cboKojiType->currentText(),
                               cboKojiType->currentIndex() == 0 ? "は作成されません" : "が作成されます"));
    };
    connect(cboKojiType, &QComboBox::currentIndexChanged, this, explain);
    cboKojiType->setCurrentIndex(basRegCtrlEx::GetAppSettingLong("Common", "RulePhotoJSType", 0));
    // Called by hand because setting the index that is already current sends no signal: the filled
    // list stands at 0, and a stored 0 would leave the hint empty.
    explain();

    auto* choice = new QHBoxLayout;
    choice->addWidget(new QLabel("工事の種類:"));
    choice->addWidget(cboKojiType, 1);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSelectJSKojiType::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &frmSelectJSKojiType::reject);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("現在の工事についての工事種類を選択してください。"));
    layout->addLayout(choice);
    layout->addWidget(frame);
    layout->addWidget(buttons);
    basMoveForm::CenterForm(this);
}

void frmSelectJSKojiType::accept() {
    // The index is -1 when the list is empty or the stored number lies beyond its end; the setting
    // then stays as it was.
    if (cboKojiType->currentIndex() >= 0)
        basRegCtrlEx::SaveAppSetting("Common", "RulePhotoJSType", cboKojiType->currentIndex());
    QDialog::accept();
}
