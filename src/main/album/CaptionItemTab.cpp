/*
 * Builds a settings tab from the stored print settings and writes them back only when save() is
 * called. One table of options drives building, resetting and saving, so the box at position i in
 * m_options belongs to row i of that table. Whether something was edited is found by comparing a
 * text of the whole state with the one taken when the tab was built.
 */
#include "CaptionItemTab.h"

#include "CaptionItemList.h"
#include "Captions.h"
#include "Dates.h"
#include "basRegCtrlEx.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDate>
#include <QGridLayout>
#include <QLabel>

#include <algorithm>

using mdlLX5RegView::AlbumComment;

// Rows are also addressed by position: the constructor lets box 0 enable box 1, so these two must
// stay first and in this order.
static constexpr struct {
    const char* setting;
    const char* name;
    const char* caption;
    bool usual;
} options[] = {
    {"PrtTitle", "chkTitlePrint", "各項目のタイトルを印刷する(&T)", false},
    {"TitleParagraph", "chkTitleParagraph", "項目のタイトルで改行する(&I)", true},
    {"CloseBlank", "chkCloseBlank", "項目の内容が空欄の場合は行を詰める(&C)", true},
    {"KanriTableUse", "chkTableUse", "施工管理値が設定されていない場合は表のデータを印刷する(&N)", true},
    {"PrintBlankPic", "chkPrintBlankPic", "余白写真を印刷する(&B)", true},
};

CaptionItemTab::CaptionItemTab(QWidget* parent)
    : QWidget(parent), m_items(new CaptionItemList), cboShootDateFormat(new QComboBox) {
    m_items->setItems(GetComment(AlbumComment));
    m_items->setToolTip("チェックを付けた項目が印刷されます");

    auto* layout = new QGridLayout(this);
    layout->addWidget(m_items, 0, 0, 1, 3);
    for (const auto& option : options) {
        auto* box = new QCheckBox(option.caption);
        box->setObjectName(option.name);
        box->setChecked(basRegCtrlEx::GetAppSettingLong("Print", option.setting, option.usual) != 0);
        m_options << box;
        layout->addWidget(box, layout->rowCount(), 0, 1, 3);
    }
    // Set by hand once, since the signal comes only with later changes.
    m_options[1]->setEnabled(m_options[0]->isChecked());
    connect(m_options[0], &QCheckBox::toggled, m_options[1], &QWidget::setEnabled);

    const QDate today = QDate::currentDate();
    for (const QString& format : Captions::dateFormats())
        cboShootDateFormat->addItem(Dates::format({today.year(), today.month(), 1}, format), format);
    const QString format = basRegCtrlEx::GetAppSettingText("Print", "ShootDateFormat", {});
    // A format that isn't in the list gives -1, which becomes 0, the first entry.
    cboShootDateFormat->setCurrentIndex(std::max(0, cboShootDateFormat->findData(format)));
    cboShootDateFormat->setObjectName("cboShootDateFormat");
    cboShootDateFormat->setMaxVisibleItems(cboShootDateFormat->count());
    auto* label = new QLabel("撮影年月日の書式(&F):");
    label->setBuddy(cboShootDateFormat);
    const int row = layout->rowCount();
    layout->addWidget(label, row, 0);
    layout->addWidget(cboShootDateFormat, row, 1);
    layout->setColumnStretch(2, 1);
    layout->setRowStretch(0, 1);
    // Must stay last: what is set after this would count as the user's edit.
    m_before = state();
}

// The format, a digit for each option, then the items in their order, such as "10111 3+ 7-".
// Moving an item therefore counts as an edit too.
QString CaptionItemTab::state() const {
    QString state = cboShootDateFormat->currentData().toString();
    for (const QCheckBox* option : m_options)
        state += option->isChecked() ? u'1' : u'0';
    for (const auto& item : m_items->items())
        state += QString(" %1%2").arg(item.ID).arg(item.Printed ? u'+' : u'-');
    return state;
}

bool CaptionItemTab::isEdited() const {
    return state() != m_before;
}

// Changes only what the tab shows; the settings stay as they are until save().
void CaptionItemTab::reset() {
    m_items->setItems(Captions::usualItems());
    for (qsizetype i = 0; i < m_options.size(); ++i)
        m_options[i]->setChecked(options[i].usual);
    cboShootDateFormat->setCurrentIndex(0);
}

void CaptionItemTab::save() const {
    SaveComment(AlbumComment, m_items->items());
    for (qsizetype i = 0; i < m_options.size(); ++i)
        basRegCtrlEx::SaveAppSetting("Print", options[i].setting, int(m_options[i]->isChecked()));
    basRegCtrlEx::SaveAppSetting("Print", "ShootDateFormat", cboShootDateFormat->currentData());
}
