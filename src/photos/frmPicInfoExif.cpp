#include "frmPicInfoExif.h"

#include "CommandBars.h"
#include "Exif.h"
#include "FlexGrid.h"
#include "Icons.h"
#include "PointerHourglass.h"
#include "mdlIkFileExifInfo.h"

#include <QToolBar>
#include <QVBoxLayout>

static constexpr int mainItems = 9;

frmPicInfoExif::frmPicInfoExif(QWidget* owner)
    : GroupedItems("PicInfoExifInfo", {u'2', u'1', "22"}, {1500, 600, 7500, 9000}, owner) {
    const PointerHourglass hourglass;
    setObjectName("frmPicInfoExif");
    setWindowTitle("Exif情報詳細");
    setWindowIcon(Icons::get("exif"));
    auto* atbRichEdit = new CommandBars(this, {{"CLOSE", "閉じる(&C)", {}, "close", "Esc"},
                                               {"EXPAND", "すべて展開(&E)", {}, "expand"},
                                               {"COLLAPSE", "すべて省略(&L)", {}, "collapse"}});
    connect(atbRichEdit, &CommandBars::run, this, [this](const QString& command) {
        if (command == u"CLOSE") reject();
    });

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(atbRichEdit->addToolBar("Exif", "CLOSE - EXPAND COLLAPSE"));
    layout->addWidget(vfaPicInfo);
    int count = 0;
    for (const mdlIkFileExifInfo::Item& item : mdlIkFileExifInfo::Items())
        addItem(count++ < mainItems ? "主な情報" : "詳細な情報", QString::fromUtf16(item.caption) + u' ');
    itemsAdded(atbRichEdit);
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
