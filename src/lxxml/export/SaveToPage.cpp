#include "SaveToPage.h"

#include "Dates.h"
#include "ExportJob.h"
#include "Messages.h"
#include "SaveFolder.h"
#include "basFileIO.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"

#include <QCheckBox>
#include <QFormLayout>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QLocale>
#include <QPushButton>
#include <QRegularExpressionValidator>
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
    : txtFolder(new QLineEdit),
      lblDrive(new QLabel),
      lblFree(new QLabel),
      lblNeeded(new QLabel),
      chkExpPhoto04DTD(checkBox("chkExpPhoto04DTD", "PHOTO04.DTDファイルで出力する(&D)")),
      chkExportStyleSheet(
          checkBox("chkExportStyleSheet", "提出データを見やすくするためのスタイルシートを含める(&X)")),
      chkExportViewer(checkBox("chkExportViewer", "ビューアソフト（閲覧ソフト）を含める(&V)")),
      m_photo04(option(chkExpPhoto04DTD, photo04Help)) {
    txtFolder->setObjectName("txtFolder");
    static const QRegularExpression possible(R"([^|<>"*?]*)");
    txtFolder->setValidator(new QRegularExpressionValidator(possible, this));
    basStandardCtrl::SelectAllOnFocus(txtFolder);
    auto* cmdSelect = new QPushButton("選択(&S)...");
    cmdSelect->setObjectName("cmdFolder");
    cmdSelect->setAutoDefault(false);
    chkExportStyleSheet->setChecked(true);
    chkExportViewer->setEnabled(false);

    auto* folder = new QHBoxLayout;
    auto* caption = new QLabel("保存先(&T):");
    caption->setBuddy(txtFolder);
    folder->addWidget(caption);
    folder->addWidget(txtFolder, 1);
    folder->addWidget(cmdSelect);
    auto* sizes = new QFormLayout;
    sizes->addRow("メディアの種類:", lblDrive);
    sizes->addRow("空き容量:", lblFree);
    sizes->addRow("必要な容量:", lblNeeded);

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addLayout(folder);
    layout->addLayout(sizes);
    layout->addSpacing(12);
    layout->addWidget(m_photo04);
    layout->addWidget(option(chkExportStyleSheet, styleSheetHelp));
    layout->addWidget(chkExportViewer);
    auto* viewerNote = new QLabel("※ビューアソフトは、このバージョンには付属していません。");
    viewerNote->setIndent(24);
    layout->addWidget(viewerNote);

    connect(txtFolder, &QLineEdit::textChanged, this, [this] {
        showDrive();
        emit folderChanged();
    });
    connect(cmdSelect, &QPushButton::clicked, this, &SaveToPage::chooseFolder);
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
    lblNeeded->setText(size);
}

void SaveToPage::propose() {
    if (!SaveFolder::faultOf(folder()).isEmpty()) txtFolder->setText(SaveFolder::propose());
    showDrive();
    txtFolder->setFocus(); // which selects its text: typing replaces it
}

QString SaveToPage::folder() const {
    return SaveFolder::cleaned(txtFolder->text());
}

bool SaveToPage::exportPhoto04DTD() const {
    return chkExpPhoto04DTD->isChecked();
}

bool SaveToPage::exportStyleSheet() const {
    return chkExportStyleSheet->isChecked();
}

void SaveToPage::chooseFolder() {
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title = "提出データの保存先を選択してください。";
    browser->RootID = -1;
    browser->Path = folder();
    const QString chosen = browser->Show(this);
    if (!chosen.isEmpty()) txtFolder->setText(chosen);
}

void SaveToPage::showDrive() {
    lblDrive->setText(basFileIO::GetDriveKindName(folder()));
    const auto free = basFileIO::GetAvailableDiskSpace(folder());
    const QString exact = free ? QLocale(QLocale::English).toString(*free) + " バイト" : QString();
    const QString rounded = free ? basFileIO::FormatFileSize(*free) : QString();
    lblFree->setText(rounded == exact ? exact : QString("%1 (%2)").arg(exact, rounded));
}
