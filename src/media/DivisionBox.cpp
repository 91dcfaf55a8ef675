/*
 * Offers two radio buttons, and for the divided case a list of kinds with a button for sizes of
 * the user's own. The list has one entry after those of m_kinds, and only that one enables the
 * button. A picked kind copies its sizes into m_diskSize and m_sectorSize; the dialog overwrites
 * the same two. Toggling or picking ends in update(), which enables the controls and emits
 * changed().
 */
#include "DivisionBox.h"

#include "WizardFrame.h"
#include "frmExportDivide.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QRadioButton>

DivisionBox::DivisionBox(MediaKinds kinds)
    : m_kinds(kinds),
      optWhole(new QRadioButton("データを分割しない(&N)")),
      optDivide(new QRadioButton("データを分割して保存する(&Y)")),
      cboDivide(frmExportDivide::kindList(kinds)),
      cmdSizes(new QPushButton("高度な設定(&S)...")) {
    optWhole->setObjectName("optWhole");
    optDivide->setObjectName("optDivide");
    cmdSizes->setObjectName("cmdSizes");
    // Otherwise the Enter key in a dialog could press this button.
    cmdSizes->setAutoDefault(false);
    // Nothing is connected yet, so the first kind's sizes are taken by hand. With both radio
    // buttons still unchecked, this also disables the list and the button.
    takeKind(0);
    optWhole->setChecked(true);

    auto* sizes = new QHBoxLayout;
    auto* caption = new QLabel("分割方法(&D):");
    caption->setBuddy(cboDivide);
    sizes->addSpacing(24);
    sizes->addWidget(caption);
    sizes->addWidget(cboDivide);
    sizes->addWidget(cmdSizes);
    sizes->addStretch();
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(optWhole);
    layout->addWidget(optDivide);
    layout->addLayout(sizes);

    // One of the two is enough: they exclude each other, so choosing optWhole toggles optDivide as
    // well.
    connect(optDivide, &QRadioButton::toggled, this, &DivisionBox::update);
    connect(cboDivide, &QComboBox::currentIndexChanged, this, &DivisionBox::takeKind);
    connect(cmdSizes, &QPushButton::clicked, this, &DivisionBox::setSizes);
}

void DivisionBox::offer(bool canDivide) {
    optDivide->setEnabled(canDivide);
    // A disabled radio button would stay checked. Checking the other one toggles it and so runs
    // update().
    if (!canDivide) optWhole->setChecked(true);
}

void DivisionBox::update() {
    cboDivide->setEnabled(isDivided());
    // With three kinds, indexes 0 to 2 are theirs and index 3 is the entry for the user's own
    // sizes.
    cmdSizes->setEnabled(isDivided() && cboDivide->currentIndex() == int(m_kinds.size()));
    emit changed();
}

// The last entry, or -1 for no entry, leaves the sizes alone, so the dialog opens with those of
// the kind picked before.
void DivisionBox::takeKind(int kind) {
    if (kind >= 0 && kind < int(m_kinds.size())) {
        m_diskSize = m_kinds[size_t(kind)].size;
        m_sectorSize = m_kinds[size_t(kind)].sector;
    }
    update();
}

void DivisionBox::setSizes() {
    frmExportDivide sizes(this, m_kinds, m_diskSize, m_sectorSize);
    if (sizes.exec() != QDialog::Accepted) return;
    m_diskSize = sizes.DiskSize();
    m_sectorSize = sizes.SectorSize();
    WizardFrame::offerNext(this);
}

bool DivisionBox::isDivided() const {
    return optDivide->isChecked();
}

QString DivisionBox::kindName() const {
    return cboDivide->currentText();
}
