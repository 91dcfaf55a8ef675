#include "frmPicInfoExif.h"

#include "CommandBars.h"
#include "Exif.h"
#include "FlexGrid.h"
#include "Icons.h"
#include "PointerHourglass.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "basScreen.h"
#include "mdlIkFileExifInfo.h"

#include <QToolBar>
#include <QVBoxLayout>

using namespace basRegCtrlEx;

static const QString section = QStringLiteral("PicInfoExifInfo");
static constexpr int mainItems = 9;
enum Column { Group, Caption, Value };

frmPicInfoExif::frmPicInfoExif(QWidget* owner) : QDialog(owner), vfaPicInfo(new FlexGrid) {
    const PointerHourglass hourglass;
    setObjectName("frmPicInfoExif");
    setWindowTitle("Exif情報詳細");
    setWindowIcon(Icons::get("exif"));
    atbRichEdit = new CommandBars(this, {{"CLOSE", "閉じる(&C)", {}, "close", "Esc"},
                                         {"EXPAND", "すべて展開(&E)", {}, "expand"},
                                         {"COLLAPSE", "すべて省略(&L)", {}, "collapse"}});
    connect(atbRichEdit, &CommandBars::run, this, &frmPicInfoExif::run);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(atbRichEdit->addToolBar("Exif", "CLOSE - EXPAND COLLAPSE"));
    layout->addWidget(vfaPicInfo);
    initGrid();
    restoreLook();
}

frmPicInfoExif::~frmPicInfoExif() {
    saveLook();
}

void frmPicInfoExif::initGrid() {
    vfaPicInfo->setObjectName("vfaPicInfo");
    vfaPicInfo->setColumnCount(3);
    vfaPicInfo->setFixedColumns(2);
    vfaPicInfo->setColumnWidth(Group, 20);
    vfaPicInfo->setResizing(FlexGrid::ResizeColumns | FlexGrid::ResizeRows);
    vfaPicInfo->setRowLimits(15, 200);
    vfaPicInfo->setLastColumnExtends(true);
    vfaPicInfo->setWordWrap(true);
    int row = 0;
    for (const mdlIkFileExifInfo::Item& item : mdlIkFileExifInfo::Items()) {
        vfaPicInfo->appendRow();
        vfaPicInfo->setText(row, Group, row < mainItems ? "主な情報" : "詳細な情報");
        vfaPicInfo->setText(row, Caption, QString::fromUtf16(item.caption) + u' ');
        ++row;
    }
    vfaPicInfo->fitColumn(Caption, 13);
    vfaPicInfo->groupByColumn(Group);
    vfaPicInfo->setCurrentCell(1, Value);
}

void frmPicInfoExif::setPicFileName(const QString& path) {
    const PointerHourglass hourglass;
    const auto data = path.isEmpty() ? std::nullopt : Exif::read(path);
    int row = 0;
    for (const mdlIkFileExifInfo::Item& item : mdlIkFileExifInfo::Items()) {
        while (vfaPicInfo->isGroupRow(row))
            ++row;
        vfaPicInfo->setText(row++, Value, data ? item.text(*data, false) : QString());
    }
    fitRows();
}

void frmPicInfoExif::fitRows() {
    vfaPicInfo->fitRows();
    for (int row = 0; row < m_heights.size(); ++row)
        vfaPicInfo->setRowHeight(row, std::max(vfaPicInfo->rowHeight(row), m_heights[row]));
}

void frmPicInfoExif::resizeEvent(QResizeEvent* event) {
    QDialog::resizeEvent(event);
    fitRows();
}

void frmPicInfoExif::run(const QString& command) {
    if (command == u"CLOSE") return reject();
    vfaPicInfo->setCollapsed(FlexGrid::All, command == u"COLLAPSE");
}

// --- what the user arranged ------------------------------------------------------------------------------

static constexpr QChar collapsed = u'1', expanded = u'2';

void frmPicInfoExif::restoreLook() {
    basMoveForm::RestoreForm(this, section, {1500, 600, 7500, 9000});
    const QString states = (GetAppSettingText(section, "Expand") + "22").left(2);
    for (int row = 0; row < vfaPicInfo->rowCount(); ++row)
        m_heights << basScreen::toPixels(0,
                                         GetAppSettingDouble(section, QString("%1RowHeight").arg(row), 300))
                         .height();
    int group = 0;
    for (const int row : vfaPicInfo->groupRows())
        vfaPicInfo->setCollapsed(row, states[group++] == collapsed);
    fitRows();
    connect(vfaPicInfo, &FlexGrid::rowResized, this,
            [this](int row, int height) { m_heights[row] = height; });
    connect(vfaPicInfo, &FlexGrid::columnResized, this, &frmPicInfoExif::fitRows);
    connect(vfaPicInfo, &FlexGrid::collapsedChanged, this, &frmPicInfoExif::fitRows);
}

void frmPicInfoExif::saveLook() const {
    basMoveForm::SaveForm(this, section);
    QString states;
    for (const int row : vfaPicInfo->groupRows())
        states += vfaPicInfo->isCollapsed(row) ? collapsed : expanded;
    SaveAppSetting(section, "Expand", states);
    for (int row = 0; row < m_heights.size(); ++row)
        SaveAppSetting(section, QString("%1RowHeight").arg(row),
                       m_heights[row] * basScreen::GetTwipsPerPixelY());
}
