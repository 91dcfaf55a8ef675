/*
 * Shows and stores how pages lie on the paper: spread, binding side, binding width and the shift
 * of the print origin. The constructor builds the boxes, fills them from the "Print" settings and
 * then connects them. From then on the widgets hold the state: sheet() reads them directly, so a
 * listener to sheetChanged gets values not yet saved. The settings change in save(), while reset()
 * alters just what is shown.
 */
#include "PageTab.h"

#include "NumberBox.h"
#include "PaperBox.h"
#include "PrintSetup.h"
#include "basRegCtrlEx.h"

#include <QComboBox>
#include <QFormLayout>
#include <QGroupBox>
#include <QLabel>
#include <QVBoxLayout>

#include <algorithm>

using namespace basRegCtrlEx;

static const QString section = QStringLiteral("Print");

PageTab::PageTab(PrintSetup& setup, const QString& note)
    : m_setup(setup),
      m_paper(new PaperBox),
      cboSpread(new QComboBox),
      cboBindPos(new QComboBox),
      txtToji(new NumberBox(-100, 100, 1, "とじ代の幅は %1 ～ %2 mm の範囲にしてください。")),
      txtOffsetHorz(new NumberBox(-100, 100, 1, "印刷開始位置は %1 ～ %2 mm の範囲にしてください。")),
      txtOffsetVert(new NumberBox(-100, 100, 1, "印刷開始位置は %1 ～ %2 mm の範囲にしてください。")) {
    cboSpread->addItems({"なし", "左または上から開始", "右または下から開始"});
    cboBindPos->addItems({"長辺とじ（左）", "短辺とじ（上）"});
    cboSpread->setObjectName("cboSpread");
    cboBindPos->setObjectName("cboBindPos");
    txtToji->setObjectName("txtToji");
    txtOffsetHorz->setObjectName("txtOffsetHorz");
    txtOffsetVert->setObjectName("txtOffsetVert");
    for (NumberBox* box : {txtToji, txtOffsetHorz, txtOffsetVert})
        box->setSuffix(" mm");

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_paper);
    if (!note.isEmpty()) layout->addWidget(new QLabel(note));
    const auto addGroup = [&](const QString& title) {
        auto* group = new QGroupBox(title);
        layout->addWidget(group);
        return new QFormLayout(group);
    };
    auto* style = addGroup("スタイル");
    style->addRow("袋とじ印刷(&F):", cboSpread);
    style->addRow(new QLabel("[用紙サイズ] を 2 倍のサイズにして [用紙の向き] を入れ替えることで、\n"
                             "1 枚の用紙に 2 ページ分印刷できます。\n(アルバム印刷のみ有効)"));
    style->addRow("とじ方(&T):", cboBindPos);
    style->addRow("とじ代の幅(&W):", txtToji);
    auto* offset = addGroup("印刷開始位置の補正");
    offset->addRow("水平方向(&H):", txtOffsetHorz);
    offset->addRow("垂直方向(&V):", txtOffsetVert);
    layout->addStretch();

    m_paper->load(setup);
    // A stored number outside the list is brought to its nearest end: a StyleBindPos of 7 selects
    // entry 1.
    const auto choice = [](const char* name, int last) {
        return std::clamp(GetAppSettingLong(section, name, 0), 0, last);
    };
    cboSpread->setCurrentIndex(choice("StyleSpread", 2));
    cboBindPos->setCurrentIndex(choice("StyleBindPos", 1));
    txtToji->show(GetAppSettingDouble(section, "StyleBindWidth", 0));
    txtOffsetHorz->show(GetAppSettingDouble(section, "OffsetHorz", 0));
    txtOffsetVert->show(GetAppSettingDouble(section, "OffsetVert", 0));
    // Connected after the stored values are in place, so filling the boxes above does not announce
    // a change.
    for (const NumberBox* box : {txtToji, txtOffsetHorz, txtOffsetVert})
        connect(box, &NumberBox::changed, this, &PageTab::sheetChanged);
    connect(cboBindPos, &QComboBox::currentIndexChanged, this, &PageTab::sheetChanged);
}

// Takes the paper from the setup again and puts the rest at its first entry or 0. The stored
// settings stay as they were until save().
void PageTab::reset() {
    m_paper->load(m_setup);
    cboSpread->setCurrentIndex(0);
    cboBindPos->setCurrentIndex(0);
    for (NumberBox* box : {txtToji, txtOffsetHorz, txtOffsetVert})
        box->show(0);
    // Emitted outright because a combo box that already stood at entry 0 reports no change.
    emit sheetChanged();
}

void PageTab::save() const {
    m_paper->store(m_setup);
    SaveAppSetting(section, "StyleSpread", cboSpread->currentIndex());
    SaveAppSetting(section, "StyleBindPos", cboBindPos->currentIndex());
    SaveAppSetting(section, "StyleBindWidth", txtToji->value());
    SaveAppSetting(section, "OffsetHorz", txtOffsetHorz->value());
    SaveAppSetting(section, "OffsetVert", txtOffsetVert->value());
}

// The spread list must keep the order of the Spread values, since its index is cast to one. Entry
// 1 of the binding list, the short side, becomes the flag for binding at the top.
SheetStyle PageTab::sheet() const {
    return {Spread(cboSpread->currentIndex()),
            cboBindPos->currentIndex() == 1,
            txtToji->value(),
            {txtOffsetHorz->value(), txtOffsetVert->value()}};
}
