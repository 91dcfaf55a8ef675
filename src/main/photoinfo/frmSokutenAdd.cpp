#include "frmSokutenAdd.h"

#include "DistanceBox.h"
#include "Failure.h"
#include "Masters.h"
#include "Messages.h"
#include "Text.h"
#include "WordLists.h"
#include "basComboBox.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLabel>
#include <QPushButton>

frmSokutenAdd::frmSokutenAdd(EditMode mode, const SurveyPoint& point, QWidget* owner)
    : QDialog(owner),
      m_mode(mode),
      cboSokuten(new QComboBox),
      txtTuika(new DistanceBox),
      chkContinuous(new QCheckBox("連続して測点を追加する(&T)")) {
    const bool isNew = mode == Add;
    setWindowTitle(isNew ? "測点の追加" : "測点の変更");
    cboSokuten->setObjectName("cboSokuten");
    basComboBox::MakeEditable(cboSokuten);
    cboSokuten->setMinimumWidth(200);
    attempt(
        [&] { cboSokuten->addItems(WordLists::read(Masters::get(Master::PicInfo), WordList::WordSokuten)); });
    cboSokuten->setEditText(point.name);
    txtTuika->setObjectName("txtTuika");
    txtTuika->setValue(point.distance);
    chkContinuous->setVisible(isNew);
    chkContinuous->setChecked(isNew && basRegCtrlEx::GetAppSettingLong("Sokuten", "Continuous", 1));

    auto* distance = new QHBoxLayout;
    distance->addWidget(txtTuika);
    distance->addWidget(new QLabel("m"));
    distance->addStretch();
    auto* fields = new QFormLayout;
    fields->addRow("測点名(&N):", cboSokuten);
    auto* lblTuika = new QLabel("追加距離(&D):");
    lblTuika->setBuddy(txtTuika);
    fields->addRow(lblTuika, distance);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton(isNew ? "追加(&A)" : "OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton(isNew ? "閉じる(&C)" : "キャンセル", QDialogButtonBox::RejectRole)
        ->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSokutenAdd::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addLayout(fields);
    layout->addWidget(chkContinuous);
    layout->addWidget(buttons);
    basMoveForm::CenterForm(this);
}

frmSokutenAdd::~frmSokutenAdd() {
    if (m_mode == Add) basRegCtrlEx::SaveAppSetting("Sokuten", "Continuous", int(chkContinuous->isChecked()));
}

void frmSokutenAdd::accept() {
    const QString name = cboSokuten->currentText().trimmed();
    if (name.isEmpty()) return Messages::refuse(cboSokuten, "測点名が入力されていません。");
    if (Text::byteLength(name) > 255)
        return Messages::refuse(cboSokuten, "文字数は半角 255 文字以下にしてください。");
    if (txtTuika->text().isEmpty()) return Messages::refuse(txtTuika, "追加距離を入力してください。");

    emit entered({name, txtTuika->value()});
    if (!chkContinuous->isChecked()) return QDialog::accept();
    cboSokuten->clearEditText();
    cboSokuten->setFocus();
}
