/*
 * Lets the user pick a kind of medium or enter the sizes by hand, and keeps the two in agreement.
 * Picking a kind fills both number boxes, while changing a number moves the list to its last
 * entry, the custom one. The caller reads the sizes from the boxes after the dialog, whichever way
 * they came about.
 */
#include "frmExportDivide.h"

#include "CountBox.h"
#include "basMoveForm.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPushButton>
#include <QSignalBlocker>

static QSpinBox* sizeBox(const char* name, int least, int most, int step, int value) {
    auto* box = new CountBox;
    box->setObjectName(name);
    // The range must come before the value: a spin box starts with 0 to 99 and would cut 2048 down
    // to 99.
    box->setRange(least, most);
    box->setSingleStep(step);
    // A number typed outside the range goes to its nearest end, so 100 in the sector box becomes
    // 512.
    box->setCorrectionMode(QSpinBox::CorrectToNearestValue);
    box->setAlignment(Qt::AlignRight);
    box->setValue(value);
    return box;
}

static QLabel* labelOf(QWidget* control, const QString& text) {
    auto* label = new QLabel(text);
    label->setBuddy(control);
    return label;
}

QComboBox* frmExportDivide::kindList(MediaKinds kinds) {
    auto* list = new QComboBox;
    list->setObjectName("cboDivide");
    for (const MediaKind& kind : kinds)
        list->addItem(QString::fromUtf16(kind.name));
    // This entry's index equals the number of kinds: behind 5 kinds, at 0 to 4, it is 5.
    list->addItem("カスタマイズ");
    list->setMaxVisibleItems(15);
    return list;
}

frmExportDivide::frmExportDivide(QWidget* owner, MediaKinds kinds, int diskSize, int sectorSize)
    : QDialog(owner),
      m_kinds(kinds),
      cboDivide(kindList(kinds)),
      txtMedia(sizeBox("txtMedia", 1, 20480, 1, diskSize)),
      txtCluster(sizeBox("txtCluster", 512, 262144, 128, sectorSize)) {
    setWindowTitle("分割方法");
    // Nothing is connected yet, so the given sizes stay, even if they equal those of a kind.
    cboDivide->setCurrentIndex(int(kinds.size()));

    auto* details = new QGroupBox("詳細設定");
    auto* sizes = new QGridLayout(details);
    sizes->addWidget(labelOf(txtMedia, "分割サイズ(&M):"), 0, 0);
    sizes->addWidget(txtMedia, 0, 1);
    sizes->addWidget(new QLabel("MB"), 0, 2);
    sizes->addWidget(labelOf(txtCluster, "セクタ サイズ(&C):"), 1, 0);
    sizes->addWidget(txtCluster, 1, 1);
    sizes->addWidget(new QLabel("バイト / セクタ"), 1, 2);
    sizes->addWidget(new QLabel("(最小記録単位)"), 2, 1, 1, 2);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(labelOf(cboDivide, "分割方法(&D):"), 0, 0);
    layout->addWidget(cboDivide, 0, 1);
    layout->addWidget(details, 1, 0, 1, 2);
    layout->addWidget(buttons, 2, 0, 1, 2);
    basMoveForm::CenterForm(this);

    connect(cboDivide, &QComboBox::currentIndexChanged, this, &frmExportDivide::takeKind);
    for (QSpinBox* box : {txtMedia, txtCluster})
        connect(box, &QSpinBox::valueChanged, this,
                [this] { cboDivide->setCurrentIndex(int(m_kinds.size())); });
}

void frmExportDivide::takeKind(int kind) {
    // The custom entry has no sizes of its own and leaves the boxes alone.
    if (kind < 0 || kind >= int(m_kinds.size())) return;
    // Unblocked, the first setValue would switch the list back to the custom entry.
    const QSignalBlocker media(txtMedia), cluster(txtCluster); // the kind stays selected
    txtMedia->setValue(m_kinds[size_t(kind)].size);
    txtCluster->setValue(m_kinds[size_t(kind)].sector);
}

int frmExportDivide::DiskSize() const {
    return txtMedia->value();
}

int frmExportDivide::SectorSize() const {
    return txtCluster->value();
}
