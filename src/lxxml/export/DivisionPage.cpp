#include "DivisionPage.h"

#include "MediaKinds.h"
#include "basRegCtrlEx.h"
#include "frmExportDivide.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>
#include <QSpinBox>

static const QString reserveSetting = "ExportBlankSpace";

DivisionPage::DivisionPage()
    : optWhole(new QRadioButton("データを分割しない(&N)")),
      optDivide(new QRadioButton("データを分割して保存する(&Y)")),
      cboDivide(new QComboBox),
      cmdSizes(new QPushButton("高度な設定(&S)...")),
      lblNeeded(new QLabel),
      fraReserve(new QGroupBox("※ヴェルキン製の ビューアソフト を付加しない場合※")),
      chkReserve(new QCheckBox("他社製のビューアソフトなどを付加するために、空き領域を確保する(&B)")),
      txtReserve(new QSpinBox) {
    optWhole->setObjectName("optWhole");
    optDivide->setObjectName("optDivide");
    cboDivide->setObjectName("cboDivide");
    cmdSizes->setObjectName("cmdSizes");
    cmdSizes->setAutoDefault(false);
    chkReserve->setObjectName("chkReserve");
    txtReserve->setObjectName("txtReserve");
    txtReserve->setRange(1, 9999);
    txtReserve->setValue(basRegCtrlEx::GetAppSettingLong("Common", reserveSetting, 50));
    listMediaKinds(cboDivide);
    takeKind(0);
    optWhole->setChecked(true);

    auto* kinds = new QHBoxLayout;
    auto* caption = new QLabel("分割方法(&D):");
    caption->setBuddy(cboDivide);
    kinds->addSpacing(24);
    kinds->addWidget(caption);
    kinds->addWidget(cboDivide);
    kinds->addWidget(cmdSizes);
    kinds->addStretch();
    auto* needed = new QHBoxLayout;
    needed->addWidget(new QLabel("必要な容量:"));
    needed->addWidget(lblNeeded, 1);
    auto* reserve = new QGridLayout(fraReserve);
    reserve->addWidget(chkReserve, 0, 0, 1, 4);
    reserve->addWidget(new QLabel("空き領域のサイズ："), 1, 1);
    reserve->addWidget(txtReserve, 1, 2);
    reserve->addWidget(new QLabel("MB　※メディアの1枚目のみ空けます"), 1, 3);
    reserve->setColumnMinimumWidth(0, 24);
    reserve->setColumnStretch(3, 1);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(optWhole);
    layout->addWidget(optDivide);
    layout->addLayout(kinds);
    layout->addSpacing(12);
    layout->addLayout(needed);
    layout->addSpacing(12);
    layout->addWidget(fraReserve);

    connect(optDivide, &QRadioButton::toggled, this, &DivisionPage::update);
    connect(cboDivide, &QComboBox::currentIndexChanged, this, &DivisionPage::takeKind);
    connect(cmdSizes, &QPushButton::clicked, this, &DivisionPage::setSizes);
    connect(chkReserve, &QCheckBox::toggled, this, &DivisionPage::update);
    connect(txtReserve, &QSpinBox::valueChanged, this, &DivisionPage::reserveChanged);
    update();
}

void DivisionPage::offer(bool canDivide, bool needsViewer) {
    m_needsViewer = needsViewer;
    optDivide->setEnabled(canDivide);
    if (!canDivide) optWhole->setChecked(true);
    update();
}

void DivisionPage::update() {
    cboDivide->setEnabled(isDivided());
    cmdSizes->setEnabled(isDivided() && cboDivide->currentIndex() == customMedia);
    fraReserve->setVisible(isDivided() && m_needsViewer);
    txtReserve->setEnabled(chkReserve->isChecked());
    emit reserveChanged();
}

void DivisionPage::takeKind(int kind) {
    if (kind >= 0 && kind < customMedia) {
        m_diskSize = mediaKinds[kind].size;
        m_sectorSize = mediaKinds[kind].sector;
    }
    update();
}

void DivisionPage::setSizes() {
    frmExportDivide sizes(this, m_diskSize, m_sectorSize);
    if (sizes.exec() != QDialog::Accepted) return;
    m_diskSize = sizes.DiskSize();
    m_sectorSize = sizes.SectorSize();
}

void DivisionPage::showNeeded(const QString& size) {
    lblNeeded->setText(size);
}

bool DivisionPage::isDivided() const {
    return optDivide->isChecked();
}

QString DivisionPage::kindName() const {
    return cboDivide->currentText();
}

qint64 DivisionPage::reserve() const {
    const bool counts = isDivided() && m_needsViewer && chkReserve->isChecked();
    return counts ? qint64(txtReserve->value()) * 1024 * 1024 : 0;
}

void DivisionPage::saveReserve() const {
    if (reserve() > 0) basRegCtrlEx::SaveAppSetting("Common", reserveSetting, txtReserve->value());
}
