/*
 * Builds the wizard page that takes the target folder and the extras of a delivery, and hands the
 * choices out through plain getters. The constructor makes the widgets and reads the two
 * remembered options; offer() then fits the page to a job by its photo standard and has to run
 * before finishInput(), which needs the limit set there. propose() fills in a folder when the
 * present one has a fault. saveOptions() writes back the two settings that the constructor read,
 * while the other choices aren't stored here.
 */
#include "SaveToPage.h"

#include "Dates.h"
#include "DeliveryDocuments.h"
#include "Drive.h"
#include "ExportJob.h"
#include "MediaViewer.h"
#include "Messages.h"
#include "SaveFolder.h"
#include "SaveFolderBox.h"
#include "basRegCtrlEx.h"
#include "mdlCheckXMLString.h"
#include "mdlStringConv.h"
#include "mdlStringConvMsg.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QToolButton>

// The constructor reads under these keys what saveOptions() writes, so both must use the same
// ones.
static const char* const titleSetting = "ExportAppendPicTitle";
static const char* const folderSetting = "ExportAllFolder";
static const QString styleSheetHelp =
    "提出データの工事管理ファイルや写真管理ファイルの ［XMLファイル］ を見やすくするための"
    "スタイルシート ［XSLファイル］ を出力します。\n"
    "\n"
    "【 ご確認ください 】\n"
    "・現在のブラウザは、フォルダやディスクにあるスタイルシートを読み込みません。\n"
    "　含めておくと、XMLファイルを開いたときに白紙のページが表示されます。\n"
    "\n"
    "・含めなければ、XMLファイルの内容を項目ごとに閲覧できます。\n"
    "　発注機関の担当者から、指示があった場合のみ、チェックをつけてください。";
static const QString photo04Help =
    "［PHOTO04.DTD］ファイルにつきましては、平成19年4月以降契約の直轄工事･業務から適用します。\n"
    "\n"
    "【 重 要 】\n"
    "平成19年4月以降契約の直轄工事・業務の場合や、発注機関より［PHOTO04.DTD］ファイルの提出が"
    "求められた場合は、チェックをつけてください。\n"
    "\n"
    "※チェックをつけなければ、［PHOTO03.DTD］で作成されます。";
// explainViewer() puts MediaViewer().system() in place of %1 here and in the next text. The two
// texts above go to explain() as they stand.
static const QString viewerHelp =
    "ヴェルキン製 ビューアソフト 「Lumidex XMLビューア官公庁用 8.0」を、提出データのCD 1枚目に"
    "含めることができます。\n"
    "\n"
    "【 ご確認ください 】\n"
    "・発注機関の担当者から、指示があった場合のみ、チェックをつけてください。\n"
    "　※通常、ビューアソフトを同時に納品することは要領・基準(案)で、定められていません。\n"
    "\n"
    "・インストール不要で、納品ディスク（CD）から直接起動できます。\n"
    "\n"
    "・Linux のデスクトップ（%1 と同じか、より新しいもの）で動きます。\n"
    "　検査・確認を実施するパソコンが Windows の場合は、利用できません。";
static const QString requiredViewerHelp =
    "日本下水道事業団 『工事記録写真電子納品要領(案) (H18.6)』 につきましては、提出データのCD 1枚目に"
    "ビューアソフトを含めるように定められています。\n"
    "\n"
    "【 重 要 】\n"
    "ヴェルキン製 ビューアソフト 「Lumidex XMLビューア官公庁用 8.0」を提出データに含める場合は、"
    "チェックをつけてください。\n"
    "このビューアソフトは、Linux のデスクトップ（%1 と同じか、より新しいもの）で動きます。\n"
    "\n"
    "※手動で他社製のビューアソフトなどを付加したい場合はチェックを外してください。";

// The box has no parent yet; the layout that it is added to gives it to its widget, which then
// owns it.
static QCheckBox* checkBox(const char* name, const QString& text) {
    auto* box = new QCheckBox(text);
    box->setObjectName(name);
    return box;
}

// Members are initialised in the order of their declaration, so the check boxes must stay declared
// before m_photo04 and m_styleSheet: option() puts them in a layout at once.
SaveToPage::SaveToPage()
    : m_folder(new SaveFolderBox),
      chkExpPhoto04DTD(checkBox("chkExpPhoto04DTD", "PHOTO04.DTDファイルで出力する(&D)")),
      chkExportStyleSheet(
          checkBox("chkExportStyleSheet", "提出データを見やすくするためのスタイルシートを含める(&X)")),
      chkExportViewer(checkBox("chkExportViewer", "ビューアソフト（閲覧ソフト）を含める(&V)")),
      chkAppendPicTitle(checkBox("chkAppendPicTitle", "写真ファイル名に写真タイトルを付加する(&A)")),
      chkCreateAllFolder(checkBox("chkCreateAllFolder", "写真を含まない工種区分フォルダも作成する(&F)")),
      txtMediaInfo(new QLineEdit),
      m_photo04(option(chkExpPhoto04DTD, [this] { explain(photo04Help); })),
      m_styleSheet(option(chkExportStyleSheet, [this] { explain(styleSheetHelp); })),
      m_mediaInfo(new QWidget) {
    // With nothing stored yet, the default of 1 ticks this box and the next.
    chkAppendPicTitle->setChecked(basRegCtrlEx::GetAppSettingLong("Common", titleSetting, 1) != 0);
    chkCreateAllFolder->setChecked(basRegCtrlEx::GetAppSettingLong("Common", folderSetting, 1) != 0);
    txtMediaInfo->setObjectName("txtMediaInfo");
    auto* label = new QLabel("媒体情報予備(&R):");
    label->setBuddy(txtMediaInfo);
    auto* line = new QHBoxLayout(m_mediaInfo);
    line->setContentsMargins({});
    line->addWidget(label);
    line->addWidget(txtMediaInfo, 1);
    // At size 0 the user can't tick the box, and offer() asks isEnabled() before it ticks it.
    chkExportViewer->setEnabled(MediaViewer().size() > 0);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_folder);
    layout->addSpacing(12);
    // The casts give the list one element type; with mixed pointer types the loop couldn't deduce
    // any.
    for (QWidget* widget : {m_mediaInfo, static_cast<QWidget*>(chkAppendPicTitle),
                            static_cast<QWidget*>(chkCreateAllFolder), m_photo04, m_styleSheet})
        layout->addWidget(widget);
    layout->addWidget(option(chkExportViewer, [this] { explainViewer(); }));

    connect(txtMediaInfo, &QLineEdit::editingFinished, this, &SaveToPage::finishInput);
    connect(m_folder, &SaveFolderBox::changed, this, &SaveToPage::folderChanged);
    // toggled also comes when offer() changes the box, so listeners hear of that too. setChecked()
    // doesn't send clicked, so a new job opens no explanation.
    connect(chkExportViewer, &QCheckBox::toggled, this, &SaveToPage::viewerChosen);
    connect(chkExportViewer, &QCheckBox::clicked, this, [this](bool isChosen) {
        if (isChosen) explainViewer();
    });
}

void SaveToPage::explain(const QString& help) {
    Messages::inform(this, help, window()->windowTitle());
}

void SaveToPage::explainViewer() {
    explain((m_needsViewer ? requiredViewerHelp : viewerHelp).arg(MediaViewer().system()));
}

// A check box, and a button that explains it.
QWidget* SaveToPage::option(QCheckBox* box, const std::function<void()>& explain) {
    auto* button = new QToolButton;
    button->setText("?");
    button->setToolTip("説明を表示します");
    button->setFocusPolicy(Qt::TabFocus);
    // connect() keeps its own copy of the function, as the reference is to a temporary that is
    // gone long before a click.
    connect(button, &QToolButton::clicked, this, explain);
    auto* widget = new QWidget;
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->addWidget(box);
    layout->addWidget(button);
    layout->addStretch();
    return widget;
}

void SaveToPage::offer(const ExportJob& job) {
    const DeliveryDocuments documents = DeliveryDocuments::of(job.codes);
    const int photo = job.codes.Photo;
    // This hides the box together with its button, since m_photo04 is the widget around both.
    m_photo04->setVisible(photo == 9);
    m_styleSheet->setVisible(!documents.photo.styleSheet.isEmpty());
    m_mediaInfo->setVisible(photo <= 4 || photo == 10);
    m_mediaInfoLimit = photo == 1 ? 127 : 128;
    chkAppendPicTitle->setVisible(documents.isBuildingWorks);
    chkCreateAllFolder->setVisible(documents.isBuildingWorks);
    // A beginning of 2007-04-01 ticks the box, 2007-03-31 doesn't. It is set even while the option
    // is hidden, and exportPhoto04DTD() doesn't look at visibility.
    chkExpPhoto04DTD->setChecked(Dates::parse(job.record.BeginDate) >= QDate(2007, 4, 1));
    m_needsViewer = photo == 12;
    // Also takes back a tick made for an earlier job, unless this standard needs the viewer.
    chkExportViewer->setChecked(m_needsViewer && chkExportViewer->isEnabled());
}

void SaveToPage::showNeeded(const QString& size) {
    m_folder->showNeeded(size);
}

void SaveToPage::propose() {
    // A folder without fault stays, so the user's choice survives another call.
    if (!SaveFolder::faultOf(folder()).isEmpty()) {
        const QString place =
            SaveFolder::usualPlace(basRegCtrlEx::GetAppSettingText("Common", "RecentExport"));
        const bool isDisc = Drive().isRemovable(place);
        // On a removable medium the place itself is proposed, elsewhere a name made from the place
        // and the given word.
        m_folder->setFolder(isDisc ? place : SaveFolder::freeName(place, "提出データ"));
    }
    m_folder->takeFocus();
}

void SaveToPage::finishInput() {
    const ConvertedText note =
        mdlStringConv::ConvertString(txtMediaInfo->text(), mdlCheckXMLString::MixedText, m_mediaInfoLimit);
    // setText() doesn't send editingFinished, so this can't start finishInput() again. The box has
    // its new text before the user is told.
    txtMediaInfo->setText(note.text);
    mdlStringConvMsg::ShowStringConvMessage(note.changes);
}

QString SaveToPage::folder() const {
    return m_folder->folder();
}

bool SaveToPage::exportPhoto04DTD() const {
    return chkExpPhoto04DTD->isChecked();
}

bool SaveToPage::exportStyleSheet() const {
    return chkExportStyleSheet->isChecked();
}

bool SaveToPage::exportViewer() const {
    return chkExportViewer->isChecked();
}

QString SaveToPage::mediaInfo() const {
    return txtMediaInfo->text();
}

bool SaveToPage::appendPicTitle() const {
    return chkAppendPicTitle->isChecked();
}

bool SaveToPage::createAllFolder() const {
    return chkCreateAllFolder->isChecked();
}

void SaveToPage::saveOptions() const {
    basRegCtrlEx::SaveAppSetting("Common", titleSetting, appendPicTitle() ? 1 : 0);
    basRegCtrlEx::SaveAppSetting("Common", folderSetting, createAllFolder() ? 1 : 0);
}
