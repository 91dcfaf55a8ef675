/*
 * Leads the user from the XML file of a medium through the settings to the check and its reports.
 * The constructor lays out the pages with what happens on entering and leaving them. m_source
 * reads the medium, whose codes then go to the settings dialogs and to RunCheck(). The results
 * stay in m_check, from which outcomeOfCheck() makes the summary and showReports() the last page.
 */
#include "frmCheckXMLWis.h"

#include "Icons.h"
#include "MediumBox.h"
#include "Messages.h"
#include "basRegCtrl2.h"
#include "frmCheckSettings.h"

#include <QGridLayout>
#include <QLabel>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QRadioButton>

namespace {

const QString caption = QStringLiteral("提出データ チェック ウィザード");

// The checker keeps what is its own apart from the main program's settings.
const QString appName = QStringLiteral("LumidexXMLChecker");
const QString recentMedium = QStringLiteral("RecentImport");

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

} // namespace

frmCheckXMLWis::frmCheckXMLWis(QWidget* owner) : WizardFrame(caption, owner) {
    setObjectName("frmCheckXMLWis");
    setWindowFlag(Qt::WindowMinimizeButtonHint);
    // Starts with the folder that leaveSource() saved last, or with an empty path if there is
    // none.
    m_source =
        new MediumBox("提出されたメディアを挿入してください。メディアが複数ある場合は、写真データが入っている"
                      "メディアから挿入してください。　［選択(S)...]をクリックして、"
                      "提出メディアの中の写真管理ファイル、または工事管理ファイル"
                      "(XMLファイル）を選択して［開く］をクリックしてください。",
                      "検出された写真管理ファイル(&F):",
                      basRegCtrl2::GetRegSetting(appName, "Common", recentMedium, QString()).toString());
    connect(m_source, &MediumBox::pathChanged, this, [this] { setNextEnabled(!m_source->path().isEmpty()); });
    setQuestions(caption + "は完了していません。\nチェックを中止しますか？",
                 caption + "は完了していません。中断した場合は最初から読み込み直す必要があります。\n\n"
                           "提出データのチェックを中断しますか?",
                 QMessageBox::No);

    addPage(
        {"start",
         "提出データ チェック ウィザードの開始",
         {},
         paragraphs({"このウィザードを使うと、納品用に作成した CD-R, MO メディアが国土交通省デジタル写真"
                     "管理情報基準（案）または日本道路公団 工事記録写真等撮影要領に準拠したデータに適合する"
                     "か調べることができます。",
                     "続行するには、[次へ] をクリックしてください。"}),
         Outer});
    addPage({"source", "提出データの保存場所の選択",
             "提出メディアを挿入して、工事、または写真情報が記録された管理ファイル（XMLファイル）を選択して"
             "ください。",
             m_source, Inner,
             [this] {
                 // The path may be filled already when the page opens, so the button is set here
                 // as well as on pathChanged.
                 setNextEnabled(!m_source->path().isEmpty());
                 if (m_source->path().isEmpty()) m_source->takeFocus();
             },
             [this] { return leaveSource(); }});
    addPage({"settings",
             "データチェック内容の設定",
             "どのようなデータチェックを行なうのか、そのチェック方法を選んでください。",
             settingsContent(),
             Inner,
             {},
             [this] { return leaveSettings(); }});
    txtSummary = new QPlainTextEdit;
    txtSummary->setReadOnly(true);
    // Tab moves on to the next control instead of being kept by the text field.
    txtSummary->setTabChangesFocus(true);
    txtSummary->setLineWrapMode(QPlainTextEdit::NoWrap);
    // The summary is fetched on entering, so it follows a medium chosen anew. The medium is read
    // once more on leaving, directly before the check that uses its codes.
    addPage({"confirm", "提出データ チェック開始",
             "次の設定でチェックを行ないます。続行するには、[次へ] をクリックしてください。", txtSummary,
             Inner, [this] { txtSummary->setPlainText(m_source->summary()); },
             [this] { return m_source->read(); }});
    addRunPage({"check", "提出データのチェック", "提出データからデータを読み込んでチェックを行ないます。"},
               "データチェックを行なっています。中断する場合は、[キャンセル] をクリックしてください。",
               [this] { return RunCheck(); });
    addFinishPage({"finish", "提出データ チェック ウィザードを完了しました",
                   "ウィザードを閉じるには、[完了] をクリックしてください。", reportsContent(), Outer,
                   [this] { showReports(); }});
    setPicture(Icons::get("disc-check"));
}

// --- the medium -------------------------------------------------------------------------------------------

void frmCheckXMLWis::StartWithPath(const QString& path) {
    m_source->setPath(path);
    // A medium that can be read takes the user straight to the settings, which then become the
    // first page. Otherwise the source page opens with the path filled in. leaveSource() is passed
    // over in the first case, so the recent folder isn't saved.
    const bool isMedium = m_source->read();
    goTo(isMedium ? "settings" : "source");
    if (isMedium) return setFirstPage("settings");
    m_source->takeFocus();
}

// The folder is remembered after a successful read, so a path that failed isn't offered next time.
bool frmCheckXMLWis::leaveSource() {
    if (!m_source->read()) return false;
    basRegCtrl2::SaveRegSetting(appName, "Common", recentMedium, m_source->folder());
    return true;
}

// --- the settings -----------------------------------------------------------------------------------------

QWidget* frmCheckXMLWis::settingsContent() {
    // Both buttons end up in the same parent widget, which makes them exclude each other. Index 0
    // means the standard's rules and index 1 the user's; leaveSettings() and RunCheck() ask for
    // index 0.
    optCheck[0] = new QRadioButton("適用されている要領・基準（案）に準拠したデータチェックをおこなう(&C)");
    optCheck[1] = new QRadioButton("データチェックをおこなう項目を設定する(&U)");
    optCheck[0]->setChecked(true);

    auto* widget = new QWidget;
    auto* layout = new QGridLayout(widget);
    layout->setContentsMargins({});
    layout->setVerticalSpacing(12);
    layout->setColumnMinimumWidth(0, 24);
    layout->setColumnStretch(2, 1);
    layout->addWidget(new QLabel("データチェックを行なう項目を選びます。"), 0, 0, 1, 3);
    layout->addWidget(optCheck[0], 1, 0, 1, 3);
    layout->addWidget(optCheck[1], 2, 0, 1, 3);
    // The buttons start disabled, matching the choice made above, and then follow the second radio
    // button. Without setAutoDefault(false) they could take the Enter key in a dialog.
    const auto addButton = [&](const char* name, const QString& text, int row, auto show) {
        auto* button = new QPushButton(text);
        button->setObjectName(name);
        button->setAutoDefault(false);
        button->setEnabled(false);
        connect(optCheck[1], &QRadioButton::toggled, button, &QPushButton::setEnabled);
        connect(button, &QPushButton::clicked, this, show);
        layout->addWidget(button, row, 1);
    };
    addButton("cmdIndexSetting", "工事情報のデータチェック設定(&K)", 3, [this] {
        // The codes are fetched at the click, because the medium isn't known yet when the page is
        // built.
        frmCheckSettings::showForIndex(m_source->medium().Codes.IndexC, m_source->medium().Codes.IndexD,
                                       this);
    });
    addButton("cmdPhotoSetting", "写真情報のデータチェック設定(&P)", 4,
              [this] { frmCheckSettings::showForPhotos(m_source->medium().Codes.Photo, this); });
    return widget;
}

// The standard's rules pass without a question. With the user's own, Cancel is the default answer,
// and anything but OK refuses to leave.
bool frmCheckXMLWis::leaveSettings() {
    if (optCheck[0]->isChecked()) return true;
    return Messages::show(
               this, {"適用している要領・基準(案)に準拠したデータチェックをおこなうように設定されていません。"
                      "\n\n発注者の求めるデータ形式と一致しない場合がありますがよろしいですか?\n",
                      "設定内容の確認", QMessageBox::Warning, QMessageBox::Ok | QMessageBox::Cancel,
                      QMessageBox::Cancel}) == QMessageBox::Ok;
}

// --- the check --------------------------------------------------------------------------------------------

WizardFrame::Outcome frmCheckXMLWis::RunCheck() {
    // When step() refuses, the check isn't started, and outcomeOfCheck() words the result for that
    // case too.
    if (!step(0, "チェック設定を行っています...")) return outcomeOfCheck();
    m_check.StandardTypeIndexC = m_source->medium().Codes.IndexC;
    m_check.StandardTypeIndexD = m_source->medium().Codes.IndexD;
    m_check.StandardTypePhoto = m_source->medium().Codes.Photo;
    // Codes and rules have to stand before the check starts on the next line.
    m_check.Rules = optCheck[0]->isChecked() ? CheckSettings::Rules::Standard : CheckSettings::Rules::Chosen;
    m_check.StartonChkWizard(this, m_source->folder(), *this);
    return outcomeOfCheck();
}

WizardFrame::Outcome frmCheckXMLWis::outcomeOfCheck() const {
    // Cancelling is tested first, since a check broken off may have findings or none and neither
    // would tell the result.
    if (isCancelled() || m_check.Canceled()) // here, or where a disc was asked for
        return {false, "ユーザーにより提出データのチェックが中断されました。"};
    // An empty log counts as success only together with a complete check.
    if (m_check.isComplete() && m_check.ErrorLogsCount() == 0)
        return {true, "エラーは見つかりませんでした。"};

    const auto count = [this](ElementRule::Severity severity) {
        return std::ranges::count(*m_check.ErrorLogs(), int(severity), &ErrLog::ErrType);
    };
    // Three errors and one notice read "[エラー] 3 件、[警告] 0 件、[注意] 1 件".
    QStringList lines{m_check.isComplete() ? "エラーが見つかりました。"
                                           : "チェックを最後までおこなえませんでした。",
                      QString("[エラー] %1 件、[警告] %2 件、[注意] %3 件")
                          .arg(count(ElementRule::Error))
                          .arg(count(ElementRule::Warning))
                          .arg(count(ElementRule::Notice))};
    // After an incomplete check the errors with SrcID2 0, which point to no numbered item, are
    // repeated in the summary. The others are left to the reports.
    if (!m_check.isComplete())
        for (const auto& finding : *m_check.ErrorLogs())
            if (finding->ErrType == ElementRule::Error && finding->SrcID2 == 0) lines << finding->ErrMessage;

    QStringList reports;
    // Findings of the supplement count with the works, because the report shows them in the same
    // list.
    if (m_check.ErrCountKoji() + m_check.ErrCountKoji_JS() > 0)
        reports << (m_source->isEngagement() ? "[業務情報レポートの表示]" : "[工事情報レポートの表示]");
    if (m_check.ErrCountPhoto() > 0) reports << "[写真情報レポートの表示]";
    if (!reports.isEmpty())
        lines << QString()
              << QString("詳しい内容は %1 をクリックすると見ることが出来ます。").arg(reports.join("、"));
    return {false, lines.join('\n')};
}

QWidget* frmCheckXMLWis::reportsContent() {
    auto* widget = new QWidget;
    auto* layout = new QGridLayout(widget);
    layout->setContentsMargins({});
    layout->setColumnStretch(1, 1);
    const char* names[] = {"cmdKojiReport", "cmdPhotoReport"};
    // The index is the list's number as well: 0 opens the works' report, 1 that of the photos. The
    // texts are missing here because they depend on the medium; showReports() sets them.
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
    const QString words[] = {m_source->isEngagement() ? "業務" : "工事", "写真"};
    const QString keys[] = {"(&K)", "(&P)"};
    const int counts[] = {m_check.ErrCountKoji() + m_check.ErrCountKoji_JS(), m_check.ErrCountPhoto()};
    // Unless data was checked and the wizard wasn't cancelled, both lines say that no check was
    // made and both buttons stay disabled.
    const bool isTold = m_check.DataChecked() && !isCancelled();
    const StandardVersion& medium = m_source->medium();
    const int works = medium.Codes.IndexC;
    // With these two codes the works count as checked even where the root file is the photo file
    // itself.
    const bool doPhotosTellWorks = works == 8 || works == 9;
    // Who refuses a disc ends the check of the photos; what was found stays.
    const bool isChecked[] = {medium.RootFile != medium.PhotoFile || doPhotosTellWorks,
                              (medium.isBuildingWorks() || !medium.PhotoFile.isEmpty()) &&
                                  !m_check.Canceled()};
    // Findings come first, then a check without findings, then no check. If the root file is the
    // photo file, the code is neither 8 nor 9 and nothing was found, the works read as not checked
    // and the photos as free of errors.
    for (int i = 0; i < 2; ++i) {
        QString result = isTold && counts[i] > 0  ? "%1情報にエラーが見つかりました。"
                         : isTold && isChecked[i] ? "%1情報にエラーはありません。"
                                                  : "チェックは行われていません。";
        cmdReport[i]->setText(QString("%1情報レポートの表示%2...").arg(words[i], keys[i]));
        cmdReport[i]->setEnabled(isTold && counts[i] > 0);
        // The text for no check has no "%1", so the replacement leaves it as it is.
        lblReport[i]->setText(result.replace("%1", words[i]));
    }
    // With findings in either list the report opens by itself, without a click on its button.
    if (isTold && counts[0] + counts[1] > 0) m_check.ShowCheckList(this);
}
