/*
 * Lets the user divide an export over media and, if a viewer is to be added, keep room for it on
 * the first one. Changes to the division, the check box or the size all end in the signal
 * reserveChanged, upon which the wizard can ask for reserve() again and hand the needed size back
 * through showNeeded(). offer() has to tell first what the current job allows.
 */
#include "DivisionPage.h"

#include "CountBox.h"
#include "DivisionBox.h"
#include "basRegCtrlEx.h"

#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>

static constexpr MediaKind kinds[] = {
    {u"CD-R (650MB) 形式", 640, 2048},   {u"CD-R (700MB) 形式", 685, 2048},
    {u"DVD-R (4.7GB) 形式", 4600, 2048}, {u"DVD-R (9.4GB) 形式", 9200, 2048},
    {u"MO (1.3GB) 形式", 1280, 2048},    {u"MO (640MB) 形式", 620, 2048},
    {u"MO (540MB) 形式", 520, 512},      {u"MO (230MB) 形式", 220, 512},
    {u"MO (128MB) 形式", 120, 512},
};

static const QString reserveSetting = "ExportBlankSpace";

DivisionPage::DivisionPage()
    : m_division(new DivisionBox(kinds)),
      lblNeeded(new QLabel),
      fraReserve(new QGroupBox("※ヴェルキン製の ビューアソフト を付加しない場合※")),
      chkReserve(new QCheckBox("他社製のビューアソフトなどを付加するために、空き領域を確保する(&B)")),
      txtReserve(new CountBox) {
    chkReserve->setObjectName("chkReserve");
    txtReserve->setObjectName("txtReserve");
    txtReserve->setRange(1, 9999);
    // The range has to be set first: a spin box cuts a value to its range, and with Qt's default
    // maximum of 99 a stored 500 would be lost.
    txtReserve->setValue(basRegCtrlEx::GetAppSettingLong("Common", reserveSetting, 50));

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
    layout->addWidget(m_division);
    layout->addSpacing(12);
    layout->addLayout(needed);
    layout->addSpacing(12);
    layout->addWidget(fraReserve);

    connect(m_division, &DivisionBox::changed, this, &DivisionPage::update);
    connect(chkReserve, &QCheckBox::toggled, this, &DivisionPage::update);
    connect(txtReserve, &QSpinBox::valueChanged, this, &DivisionPage::reserveChanged);
    update();
}

// The flag is set before the box is told, so that a change it signals already finds the new value
// in update().
void DivisionPage::offer(bool canDivide, bool needsViewer) {
    m_needsViewer = needsViewer;
    m_division->offer(canDivide);
    update();
}

// Hides QWidget::update(), which would only repaint.
void DivisionPage::update() {
    fraReserve->setVisible(m_division->isDivided() && m_needsViewer);
    txtReserve->setEnabled(chkReserve->isChecked());
    emit reserveChanged();
}

void DivisionPage::showNeeded(const QString& size) {
    lblNeeded->setText(size);
}

// The factor is widened to 64 bits before multiplying, as 9999 MB don't fit into an int. 50 MB
// give 52428800 bytes; a hidden or unchecked reserve gives 0.
qint64 DivisionPage::reserve() const {
    const bool counts = m_division->isDivided() && m_needsViewer && chkReserve->isChecked();
    return counts ? qint64(txtReserve->value()) * 1024 * 1024 : 0;
}

// A reserve that doesn't count leaves the stored size as it was.
void DivisionPage::saveReserve() const {
    if (reserve() > 0) basRegCtrlEx::SaveAppSetting("Common", reserveSetting, txtReserve->value());
}
