#include "frmSokutenAuto.h"

#include "DistanceBox.h"
#include "Failure.h"
#include "Masters.h"
#include "Messages.h"
#include "WordLists.h"
#include "basComboBox.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>

using namespace basRegCtrlEx;

static const QString section = QStringLiteral("Sokuten");

frmSokutenAuto::frmSokutenAuto(QWidget* owner)
    : QDialog(owner),
      txtBP(new DistanceBox),
      txtEP(new DistanceBox),
      txtPitch(new DistanceBox),
      chkHeader(new QCheckBox("測点名にヘッダーを付ける(&N)")),
      cboHeader(new QComboBox),
      txtDistance(new DistanceBox) {
    setWindowTitle("測点自動作成");
    basComboBox::MakeEditable(cboHeader);
    attempt(
        [&] { cboHeader->addItems(WordLists::read(Masters::get(Master::PicInfo), WordList::WordSokuten)); });
    txtPitch->setText(GetAppSettingText(section, "AutoPitch"));
    chkHeader->setChecked(GetAppSettingLong(section, "AddHeader", 1));
    cboHeader->setEditText(GetAppSettingText(section, "HeaderName", "No."));
    txtDistance->setText(GetAppSettingText(section, "HeaderPitch"));
    txtDistance->setEnabled(chkHeader->isChecked());
    connect(chkHeader, &QCheckBox::toggled, txtDistance, &QWidget::setEnabled);

    const auto addRow = [](QGridLayout* grid, const char* caption, QWidget* field, const char* unit) {
        const int row = grid->rowCount();
        auto* label = new QLabel(caption);
        label->setBuddy(field);
        grid->addWidget(label, row, 0);
        grid->addWidget(field, row, 1);
        grid->addWidget(new QLabel(unit), row, 2);
        grid->setColumnStretch(2, 1);
    };
    auto* distances = new QGridLayout;
    addRow(distances, "起点追加距離(&S):", txtBP, "m");
    addRow(distances, "終点追加距離(&E):", txtEP, "m");
    addRow(distances, "測点作成ピッチ(&P):", txtPitch, "m");
    auto* names = new QGroupBox("測点名");
    auto* header = new QGridLayout(names);
    header->addWidget(chkHeader, 0, 0, 1, 3);
    addRow(header, "ヘッダー(&H):", cboHeader, "");
    addRow(header, "間隔(&I):", txtDistance, "m");

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("作成(&C)", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSokutenAuto::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addLayout(distances);
    layout->addWidget(names);
    layout->addWidget(buttons);
    basMoveForm::CenterForm(this);
}

frmSokutenAuto::~frmSokutenAuto() {
    SaveAppSetting(section, "AutoPitch", txtPitch->text());
    SaveAppSetting(section, "AddHeader", int(chkHeader->isChecked()));
    SaveAppSetting(section, "HeaderName", cboHeader->currentText());
    SaveAppSetting(section, "HeaderPitch", txtDistance->text());
}

void frmSokutenAuto::accept() {
    const bool hasHeader = chkHeader->isChecked();
    const SurveyPoints::Series series{txtBP->value(), txtEP->value(), txtPitch->value(),
                                      cboHeader->currentText(), hasHeader ? txtDistance->value() : 0};
    const struct {
        bool isWrong;
        DistanceBox* box;
        const char* why;
    } checks[] = {
        {txtBP->text().isEmpty(), txtBP, "起点追加距離を入力してください。"},
        {txtEP->text().isEmpty(), txtEP, "終点追加距離を入力してください。"},
        {txtPitch->text().isEmpty(), txtPitch, "測点作成ピッチを入力してください。"},
        {hasHeader && txtDistance->text().isEmpty(), txtDistance, "間隔を入力してください。"},
        {series.start >= series.end, txtEP, "終点の追加距離は起点の追加距離より大きい値を入力してください。"},
        {series.pitch <= 0, txtPitch, "測点作成ピッチは 0 より大きい値を入力してください。"},
        {hasHeader && series.interval <= 0, txtDistance, "間隔は 0 より大きい値を入力してください。"},
    };
    for (const auto& check : checks)
        if (check.isWrong) return Messages::refuse(check.box, check.why);

    const auto points = SurveyPoints::make(series);
    if (!points)
        return Messages::refuse(txtPitch,
                                "作成する測点が多すぎます。測点作成ピッチに大きい値を入力してください。");
    m_points = *points;
    QDialog::accept();
}
