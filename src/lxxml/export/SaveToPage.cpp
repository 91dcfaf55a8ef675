#include "SaveToPage.h"

#include "Dates.h"
#include "Drive.h"
#include "ExportJob.h"
#include "Messages.h"
#include "SaveFolder.h"
#include "SaveFolderBox.h"
#include "basRegCtrlEx.h"

#include <QCheckBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>

static const QString styleSheetHelp =
    "提出データの工事管理ファイルや写真管理ファイルの ［XMLファイル］ を見やすくするための\n"
    "スタイルシート ［XSLファイル］ を出力します。\n"
    "\n"
    "スタイルシートを含めておくと、XMLファイルの内容を表形式で閲覧できるようになります。";
static const QString photo04Help =
    "［PHOTO04.DTD］ファイルにつきましては、平成19年4月以降契約の直轄工事･業務から適用します。\n"
    "\n"
    "【 重 要 】\n"
    "平成19年4月以降契約の直轄工事・業務の場合や、発注機関より［PHOTO04.DTD］ファイルの提出が\n"
    "求められた場合は、チェックをつけてください。\n"
    "\n"
    "※チェックをつけなければ、［PHOTO03.DTD］で作成されます。";

static QCheckBox* checkBox(const char* name, const QString& text) {
    auto* box = new QCheckBox(text);
    box->setObjectName(name);
    return box;
}

SaveToPage::SaveToPage()
    : m_folder(new SaveFolderBox),
      chkExpPhoto04DTD(checkBox("chkExpPhoto04DTD", "PHOTO04.DTDファイルで出力する(&D)")),
      chkExportStyleSheet(
          checkBox("chkExportStyleSheet", "提出データを見やすくするためのスタイルシートを含める(&X)")),
      chkExportViewer(checkBox("chkExportViewer", "ビューアソフト（閲覧ソフト）を含める(&V)")),
      m_photo04(option(chkExpPhoto04DTD, photo04Help)) {
    chkExportStyleSheet->setChecked(true);
    chkExportViewer->setEnabled(false);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_folder);
    layout->addSpacing(12);
    layout->addWidget(m_photo04);
    layout->addWidget(option(chkExportStyleSheet, styleSheetHelp));
    layout->addWidget(chkExportViewer);
    auto* viewerNote = new QLabel("※ビューアソフトは、このバージョンには付属していません。");
    viewerNote->setIndent(24);
    layout->addWidget(viewerNote);

    connect(m_folder, &SaveFolderBox::changed, this, &SaveToPage::folderChanged);
}

// A check box, and a button that explains it.
QWidget* SaveToPage::option(QCheckBox* box, const QString& help) {
    auto* button = new QToolButton;
    button->setText("?");
    button->setToolTip("説明を表示します");
    button->setFocusPolicy(Qt::TabFocus);
    connect(button, &QToolButton::clicked, this,
            [this, help] { Messages::inform(this, help, window()->windowTitle()); });
    auto* widget = new QWidget;
    auto* layout = new QHBoxLayout(widget);
    layout->setContentsMargins({});
    layout->addWidget(box);
    layout->addWidget(button);
    layout->addStretch();
    return widget;
}

void SaveToPage::offer(const ExportJob& job) {
    m_photo04->setVisible(job.codes.Photo == 9);
    chkExpPhoto04DTD->setChecked(Dates::parse(job.record.BeginDate) >= QDate(2007, 4, 1));
}

void SaveToPage::showNeeded(const QString& size) {
    m_folder->showNeeded(size);
}

void SaveToPage::propose() {
    if (!SaveFolder::faultOf(folder()).isEmpty()) {
        const QString place =
            SaveFolder::usualPlace(basRegCtrlEx::GetAppSettingText("Common", "RecentExport"));
        const bool isDisc = Drive().isRemovable(place);
        m_folder->setFolder(isDisc ? place : SaveFolder::freeName(place, "提出データ"));
    }
    m_folder->takeFocus();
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
