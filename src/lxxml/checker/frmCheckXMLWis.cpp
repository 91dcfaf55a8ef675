#include "frmCheckXMLWis.h"

#include "Icons.h"
#include "Messages.h"
#include "Standards.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "basRegCtrl2.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"
#include "frmCheckSettings.h"
#include "frmMediaCheckMsg.h"

#include <QDir>
#include <QFileInfo>
#include <QGridLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRadioButton>

namespace {

const QString caption = QStringLiteral("提出データ チェック ウィザード");

// The checker keeps what is its own apart from the main program's settings.
const QString appName = QStringLiteral("LumidexXMLChecker");
const QString recentMedium = QStringLiteral("RecentImport");

enum RowNumber { StandardRow, NumberRow, NameRow, BeginRow, EndRow };

QLabel* paragraph(const QString& text) {
    auto* label = new QLabel(text);
    label->setWordWrap(true);
    return label;
}

QWidget* paragraphs(const QStringList& texts) {
    auto* widget = new QWidget;
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    for (const QString& text : texts)
        layout->addWidget(paragraph(text));
    layout->addStretch();
    return widget;
}

QString standardOf(const StandardVersion& medium) {
    if (!medium.StandardName.isEmpty()) return medium.StandardName;
    const StandardSettings& codes = medium.Codes;
    if (codes.IndexC == 1) return "土木200108-01"; // their files don't tell
    if (codes.IndexC == 2) return "電通200307-01";
    if (const auto* works = Standards::works(codes.IndexC)) return QString::fromUtf16(works->title);
    if (const auto* services = Standards::services(codes.IndexD)) return QString::fromUtf16(services->title);
    if (!medium.PhotoStandardName.isEmpty()) return medium.PhotoStandardName;
    const auto* photo = Standards::photo(codes.Photo);
    return photo ? QString::fromUtf16(photo->title) : QString();
}

} // namespace

frmCheckXMLWis::frmCheckXMLWis(QWidget* owner) : WizardFrame(caption, owner) {
    setObjectName("frmCheckXMLWis");
    setWindowFlag(Qt::WindowMinimizeButtonHint);
    setQuestions(caption + tr("は完了していません。\nチェックを中止しますか？"),
                 caption + tr("は完了していません。中断した場合は最初から読み込み直す必要があります。\n\n"
                              "提出データのチェックを中断しますか?"));

    addPage({"start",
             tr("提出データ チェック ウィザードの開始"),
             {},
             paragraphs(
                 {tr("このウィザードを使うと、納品用に作成した CD-R, MO メディアが国土交通省デジタル写真"
                     "管理情報基準（案）または日本道路公団 工事記録写真等撮影要領に準拠したデータに適合する"
                     "か調べることができます。"),
                  tr("続行するには、[次へ] をクリックしてください。")}),
             Outer});
    addPage(
        {"source", tr("提出データの保存場所の選択"),
         tr("提出メディアを挿入して、工事、または写真情報が記録された管理ファイル（XMLファイル）を選択して"
            "ください。"),
         sourceContent(), Inner,
         [this] {
             setNextEnabled(!txtKoji->text().isEmpty());
             if (txtKoji->text().isEmpty()) txtKoji->setFocus();
         },
         [this] { return leaveSource(); }});
    addPage({"settings",
             tr("データチェック内容の設定"),
             tr("どのようなデータチェックを行なうのか、そのチェック方法を選んでください。"),
             settingsContent(),
             Inner,
             {},
             [this] { return leaveSettings(); }});
    txtSummary = new QPlainTextEdit;
    txtSummary->setReadOnly(true);
    txtSummary->setTabChangesFocus(true);
    txtSummary->setLineWrapMode(QPlainTextEdit::NoWrap);
    addPage({"confirm", tr("提出データ チェック開始"),
             tr("次の設定でチェックを行ないます。続行するには、[次へ] をクリックしてください。"), txtSummary,
             Inner, [this] { txtSummary->setPlainText(summary()); }, [this] { return readMedium(); }});
    addRunPage(
        {"check", tr("提出データのチェック"), tr("提出データからデータを読み込んでチェックを行ないます。")},
        tr("データチェックを行なっています。中断する場合は、[キャンセル] をクリックしてください。"),
        [this] { return RunCheck(); });
    addFinishPage({"finish", tr("提出データ チェック ウィザードを完了しました"),
                   tr("ウィザードを閉じるには、[完了] をクリックしてください。"), reportsContent(), Outer,
                   [this] { showReports(); }});
    setPicture(Icons::get("disc-check"));
}

// --- the medium -------------------------------------------------------------------------------------------

void frmCheckXMLWis::addRow(QGridLayout* layout, const QString& rowCaption) {
    const Row row{new QLabel(rowCaption), new QLabel};
    row.value->setTextFormat(Qt::PlainText);
    row.value->setWordWrap(true);
    row.caption->setAlignment(Qt::AlignTop);
    row.value->setAlignment(Qt::AlignTop);
    const int number = int(m_rows.size());
    layout->addWidget(row.caption, number, 0);
    layout->addWidget(row.value, number, 1);
    m_rows << row;
}

QWidget* frmCheckXMLWis::sourceContent() {
    txtKoji = new QLineEdit;
    txtKoji->setObjectName("txtKoji");
    txtKoji->installEventFilter(this);
    basStandardCtrl::SelectAllOnFocus(txtKoji);
    connect(txtKoji, &QLineEdit::textChanged, this, [this] { setNextEnabled(!txtKoji->text().isEmpty()); });
    auto* label = new QLabel(tr("検出された写真管理ファイル(&F):"));
    label->setBuddy(txtKoji);
    auto* cmdSelect = new QPushButton(tr("選択(&S)..."));
    cmdSelect->setObjectName("cmdSelect");
    cmdSelect->setAutoDefault(false);
    connect(cmdSelect, &QPushButton::clicked, this, &frmCheckXMLWis::chooseMedium);

    fraInfo = new QGroupBox(tr("XML情報"));
    auto* rows = new QGridLayout(fraInfo);
    for (const QString& text :
         {tr("適用基準:"), tr("工事番号:"), tr("工事名称:"), tr("工期開始日:"), tr("工期終了日:")})
        addRow(rows, text);
    rows->setColumnStretch(1, 1);

    auto* widget = new QWidget;
    auto* layout = new QGridLayout(widget);
    layout->setContentsMargins({});
    layout->addWidget(
        paragraph(
            tr("提出されたメディアを挿入してください。メディアが複数ある場合は、写真データが入っている"
               "メディアから挿入してください。　［選択(S)...]をクリックして、提出メディアの中の写真管理"
               "ファイル、または工事管理ファイル(XMLファイル）を選択して［開く］をクリックしてください。")),
        0, 0, 1, 2);
    layout->addWidget(label, 1, 0);
    layout->addWidget(txtKoji, 2, 0);
    layout->addWidget(cmdSelect, 2, 1);
    layout->addWidget(fraInfo, 3, 0, 1, 2);
    return widget;
}

// Enter shows what the medium is, and leaves the user time to read it.
bool frmCheckXMLWis::eventFilter(QObject* watched, QEvent* event) {
    if (watched != txtKoji || event->type() != QEvent::KeyPress)
        return WizardFrame::eventFilter(watched, event);
    const int key = static_cast<QKeyEvent*>(event)->key();
    if (key != Qt::Key_Return && key != Qt::Key_Enter) return false;
    ReadStandard();
    return true;
}

// A file on the medium stands for its folder.
QString frmCheckXMLWis::mediaFolder() const {
    const QString path = QDir().absoluteFilePath(txtKoji->text().trimmed());
    return basFileExist::FileExists(path) ? basFileIO::GetParentPath(path) : path;
}

bool frmCheckXMLWis::ReadStandard() {
    const bool isMedium = !txtKoji->text().trimmed().isEmpty() && m_medium.GetVersion(mediaFolder());
    if (!isMedium) m_medium = {};
    const bool isService = isEngagement();
    if (isService || m_medium.Codes.IndexC != 0) {
        fraInfo->setTitle(isService ? tr("業務情報:") : tr("工事情報:"));
        m_rows[NumberRow].caption->setText(isService ? tr("設計書コード:") : tr("工事番号:"));
        m_rows[NameRow].caption->setText(isService ? tr("業務名称:") : tr("工事名称:"));
        m_rows[BeginRow].caption->setText(isService ? tr("履行期間-着手:") : tr("工期開始日:"));
        m_rows[EndRow].caption->setText(isService ? tr("履行期間-完了:") : tr("工期終了日:"));
    }
    const QString texts[] = {standardOf(m_medium), m_medium.KojiNumber, m_medium.KojiName, m_medium.KokiBegin,
                             m_medium.KokiEnd};
    for (int i = 0; i < m_rows.size(); ++i)
        m_rows[i].value->setText(texts[i]);
    return isMedium;
}

bool frmCheckXMLWis::readMedium() {
    if (ReadStandard()) return true;
    Messages::warn(this,
                   tr("提出データが見つかりませんでした。\n%1\n\n"
                      "INDEX_C.XML や PHOTO.XML などの管理ファイルがあるフォルダを選択してください。")
                       .arg(txtKoji->text()),
                   caption);
    return false;
}

void frmCheckXMLWis::StartWithPath(const QString& path) {
    txtKoji->setText(path);
    const bool isMedium = readMedium();
    goTo(isMedium ? "settings" : "source");
    if (isMedium) return setFirstPage("settings");
    txtKoji->setFocus();
}

void frmCheckXMLWis::chooseMedium() {
    QString start = basFileIO::RemoveBackslash(txtKoji->text().trimmed());
    if (!QFileInfo::exists(start))
        start = basRegCtrl2::GetRegSetting(appName, "Common", recentMedium, start).toString();
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title =
        tr("INDEX_C や INDEX_D など XML ファイル、または『工事写真の撮り方』に沿った営繕工事写真の"
           "場合は、工事名称の付いているルートフォルダを選択してください。");
    browser->Flags =
        CSHBF::FileSystemOnly | CSHBF::NewDialogStyle | CSHBF::NoNewFolderButton | CSHBF::BrowseIncludeFiles;
    browser->RootID = -1;
    browser->Path = start;
    const QString chosen = browser->Show(this);
    if (chosen.isEmpty()) return;
    txtKoji->setText(chosen);
    if (!readMedium()) return;

    const int works = m_medium.Codes.IndexC;
    if (works == 12 || works == 13) return; // photos of building works have no management file
    frmMediaCheckMsg::showWhenNeeded(m_medium.RootFile, this);
    if (!basFileExist::FileExists(m_medium.PhotoFile))
        Messages::warn(this,
                       tr("写真管理ファイル「PHOTO.XML」が見つかりませんでした。　\n"
                          "写真のデータが含まれているメディアを挿入 または 選択してください。 "),
                       caption);
}

bool frmCheckXMLWis::leaveSource() {
    if (!readMedium()) return false;
    basRegCtrl2::SaveRegSetting(appName, "Common", recentMedium, mediaFolder());
    return true;
}

bool frmCheckXMLWis::isEngagement() const {
    return m_medium.Codes.IndexC == 0 && m_medium.Codes.IndexD != 0;
}

// --- the settings -----------------------------------------------------------------------------------------

QWidget* frmCheckXMLWis::settingsContent() {
    optCheck[0] =
        new QRadioButton(tr("適用されている要領・基準（案）に準拠したデータチェックをおこなう(&C)"));
    optCheck[1] = new QRadioButton(tr("データチェックをおこなう項目を設定する(&U)"));
    optCheck[0]->setChecked(true);

    auto* widget = new QWidget;
    auto* layout = new QGridLayout(widget);
    layout->setContentsMargins({});
    layout->setVerticalSpacing(12);
    layout->setColumnMinimumWidth(0, 24);
    layout->setColumnStretch(2, 1);
    layout->addWidget(new QLabel(tr("データチェックを行なう項目を選びます。")), 0, 0, 1, 3);
    layout->addWidget(optCheck[0], 1, 0, 1, 3);
    layout->addWidget(optCheck[1], 2, 0, 1, 3);
    const auto addButton = [&](const char* name, const QString& text, int row, auto show) {
        auto* button = new QPushButton(text);
        button->setObjectName(name);
        button->setAutoDefault(false);
        button->setEnabled(false);
        connect(optCheck[1], &QRadioButton::toggled, button, &QPushButton::setEnabled);
        connect(button, &QPushButton::clicked, this, show);
        layout->addWidget(button, row, 1);
    };
    addButton("cmdIndexSetting", tr("工事情報のデータチェック設定(&K)"), 3,
              [this] { frmCheckSettings::showForIndex(m_medium.Codes.IndexC, m_medium.Codes.IndexD, this); });
    addButton("cmdPhotoSetting", tr("写真情報のデータチェック設定(&P)"), 4,
              [this] { frmCheckSettings::showForPhotos(m_medium.Codes.Photo, this); });
    return widget;
}

bool frmCheckXMLWis::leaveSettings() {
    if (optCheck[0]->isChecked()) return true;
    return Messages::show(
               this,
               {tr("適用している要領・基準(案)に準拠したデータチェックをおこなうように設定されていません。"
                   "\n\n発注者の求めるデータ形式と一致しない場合がありますがよろしいですか?\n"),
                tr("設定内容の確認"), QMessageBox::Warning, QMessageBox::Ok | QMessageBox::Cancel,
                QMessageBox::Cancel}) == QMessageBox::Ok;
}

QString frmCheckXMLWis::summary() const {
    QStringList lines;
    for (const Row& row : m_rows) {
        lines << row.caption->text() + (&row == &m_rows[StandardRow] ? " " : "") + row.value->text();
        if (&row == &m_rows[StandardRow] || &row == &m_rows[EndRow]) lines << QString();
    }
    lines << tr("読込元 : ") + txtKoji->text();
    return lines.join('\n');
}

// --- the check --------------------------------------------------------------------------------------------

WizardFrame::Outcome frmCheckXMLWis::RunCheck() {
    if (!step(0, tr("チェック設定を行っています..."))) return outcomeOfCheck();
    m_check.StandardTypeIndexC = m_medium.Codes.IndexC;
    m_check.StandardTypeIndexD = m_medium.Codes.IndexD;
    m_check.StandardTypePhoto = m_medium.Codes.Photo;
    m_check.Rules = optCheck[0]->isChecked() ? CheckSettings::Rules::Standard : CheckSettings::Rules::Chosen;
    m_check.StartonChkWizard(this, mediaFolder(), *this);
    return outcomeOfCheck();
}

bool frmCheckXMLWis::wasCancelled() const {
    return isCancelled() || m_check.Canceled(); // here, or where a disc was asked for
}

WizardFrame::Outcome frmCheckXMLWis::outcomeOfCheck() const {
    if (wasCancelled()) return {false, tr("ユーザーにより提出データのチェックが中断されました。")};
    if (m_check.isComplete() && m_check.ErrorLogsCount() == 0)
        return {true, tr("エラーは見つかりませんでした。")};

    QStringList lines{m_check.isComplete() ? tr("エラーが見つかりました。")
                                           : tr("チェックを最後まで行なうことができませんでした。")};
    if (!m_check.isComplete())
        for (const auto& finding : *m_check.ErrorLogs())
            if (finding->ErrType == ElementRule::Error && finding->SrcID2 == 0) lines << finding->ErrMessage;

    QStringList reports;
    if (m_check.ErrCountKoji() + m_check.ErrCountKoji_JS() > 0)
        reports << (isEngagement() ? tr("[業務情報レポートの表示]") : tr("[工事情報レポートの表示]"));
    if (m_check.ErrCountPhoto() > 0) reports << tr("[写真情報レポートの表示]");
    if (!reports.isEmpty())
        lines << QString()
              << tr("詳しい内容は %1 をクリックすると見ることが出来ます。").arg(reports.join("、"));
    return {false, lines.join('\n')};
}

QWidget* frmCheckXMLWis::reportsContent() {
    auto* widget = new QWidget;
    auto* layout = new QGridLayout(widget);
    layout->setContentsMargins({});
    layout->setColumnStretch(1, 1);
    const char* names[] = {"cmdKojiReport", "cmdPhotoReport"};
    for (int i = 0; i < 2; ++i) {
        cmdReport[i] = new QPushButton;
        cmdReport[i]->setObjectName(names[i]);
        cmdReport[i]->setAutoDefault(false);
        lblReport[i] = new QLabel;
        connect(cmdReport[i], &QPushButton::clicked, this,
                [this, i] { m_check.ShowCheckList(this, DataCheck::List(i)); });
        layout->addWidget(cmdReport[i], i, 0);
        layout->addWidget(lblReport[i], i, 1);
    }
    return widget;
}

void frmCheckXMLWis::showReports() {
    const QString words[] = {isEngagement() ? tr("業務") : tr("工事"), tr("写真")};
    const QString keys[] = {"(&K)", "(&P)"};
    const int counts[] = {m_check.ErrCountKoji() + m_check.ErrCountKoji_JS(), m_check.ErrCountPhoto()};
    const bool isTold = m_check.DataChecked() && !wasCancelled();
    const bool isBuildingWorks = m_medium.Codes.Photo == 7 || m_medium.Codes.Photo == 8;
    const bool isThere[] = {m_medium.RootFile != m_medium.PhotoFile,
                            isBuildingWorks || !m_medium.PhotoFile.isEmpty()};
    for (int i = 0; i < 2; ++i) {
        QString result = isTold && counts[i] > 0 ? tr("%1情報にエラーが見つかりました。")
                         : isTold && isThere[i]  ? tr("%1情報にエラーはありません。")
                                                 : tr("チェックは行われていません。");
        cmdReport[i]->setText(tr("%1情報レポートの表示%2...").arg(words[i], keys[i]));
        cmdReport[i]->setEnabled(isTold && counts[i] > 0);
        lblReport[i]->setText(result.replace("%1", words[i]));
    }
    if (isTold && counts[0] + counts[1] > 0) m_check.ShowCheckList(this);
}
