/*
 * Guides the user from a delivered medium to a new job database. Leaving the source page proposes
 * a folder made from the name of the works, leaving the next page prepares that folder, and the
 * run imports into it. m_file is set only by a successful import, and the last page, the outcome
 * and ThisFile all go by it. The recent source and the choice to open the job are kept in the
 * settings.
 */
#include "frmImportXML.h"

#include "FileNames.h"
#include "Icons.h"
#include "ImportUnit.h"
#include "MediumBox.h"
#include "SaveFolder.h"
#include "SaveFolderBox.h"
#include "Standards.h"
#include "UnfinishedJob.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "mdlDataPath.h"
#include "mdlLX6App.h"
#include "mdlRecent.h"

#include <QCheckBox>
#include <QDir>
#include <QFileInfo>

static const QString caption = "提出データ読み込みウィザード";

frmImportXML::frmImportXML(bool canOpen, QWidget* owner)
    : ReadWizard(caption, owner),
      m_canOpen(canOpen),
      m_saveTo(new SaveFolderBox(mdlLX6App::GetAppTitle() + " データの保存先を選択してください。")),
      chkOpenThisFile(new QCheckBox("読み込んだデータを開く(&O)")) {
    setObjectName("frmImportXML");
    chkOpenThisFile->setObjectName("chkOpenThisFile");
    chkOpenThisFile->setChecked(basRegCtrlEx::GetAppSettingLong("Common", "ImportOpenFile", 1) != 0);
    addPages();
    setPicture(Icons::get("import"));
    setQuestions(caption + "は完了していません。\n作成を中止しますか？",
                 caption + "は完了していません。中断した場合は作成をやり直す必要があります。\n\n"
                           "提出データの読み込みを中断しますか?");
    connect(m_saveTo, &SaveFolderBox::changed, this, [this] {
        // proposeFolder sets the folder while the source page is being left, so a change counts
        // for the button only on this box's own page.
        if (currentPage() == u"saveto") setNextEnabled(!m_saveTo->folder().isEmpty());
    });
}

void frmImportXML::addPages() {
    const QString title = mdlLX6App::GetAppTitle();
    addIntroduction(
        "提出データ読み込みウィザードの開始",
        QString("このウィザードを使うと、デジタル写真管理情報基準(案)、工事完成図書の電子納品要領(案)、"
                "土木設計業務等の電子納品要領(案)などに準拠したデータを読み込み %1 のデータを作成すること"
                "ができます。")
            .arg(title));
    addSource(
        {.key = "selectdata",
         .title = "読み込む提出データの選択",
         .subtitle = "提出データの入っているメディア、またはフォルダを選んでください。"},
        new MediumBox("提出データが複数のメディアに分かれている場合は、1 枚目のメディアを選んでください。",
                      "読込元(&F):", basRegCtrlEx::GetAppSettingText("Common", "RecentImport"),
                      "提出データの種類が判別できません。データの読み込み元を確認して下さい。"),
        [this] { return proposeFolder(); });
    // Must follow addSource, which sets m_source.
    m_source->setForImport();
    addPage(
        {.key = "saveto",
         .title = title + " データの保存先の選択",
         .subtitle =
             QString("読み込んできた工事データから作成される %1 データをどこへ保存するのか指定してください。"
                     "保存先にはすべてのデータを読み込むための十分な空き容量が必要です。")
                 .arg(title),
         .content = m_saveTo,
         .entered =
             [this] {
                 m_saveTo->takeFocus();
                 setNextEnabled(!m_saveTo->folder().isEmpty());
             },
         .leaving = [this] { return leaveSaveTo(); }});
    addReading(
        {.confirmTitle = "提出データの読み込み開始",
         .confirmSubtitle = "次の設定で提出データを読み込みます。",
         .runTitle = "提出データの読み込み",
         .runSubtitle = QString("提出データを読み込んで %1 データを作成します。").arg(title),
         .runHint = "提出データを読み込んでいます。中断する場合は、[キャンセル] をクリックしてください。",
         .done = "提出データの読み込みは正常に終了しました。",
         .faulty = "提出データの読み込み中にエラーが発生しました。",
         .cancelled = "ユーザーにより提出データの作成が中断されました。"},
        [this] { return summary(); },
        [this](ImportUnit& unit, MediaPrompts& prompts) {
            // Saved before the import, so the source is remembered even if the reading fails or is
            // cancelled.
            basRegCtrlEx::SaveAppSetting("Common", "RecentImport", m_source->path());
            // m_file stays empty unless Import succeeds, and that alone decides what the run is
            // told.
            if (unit.Import(m_saveTo->folder(), *this, prompts)) m_file = unit.DatabaseFile();
            return !m_file.isEmpty();
        });
    addFinish({.key = "finish",
               .title = "提出データ読み込みウィザードを終了しました",
               .content = chkOpenThisFile,
               .entered = [this] { showEnd(); }},
              [this] {
                  // A disabled box was no choice of the user: m_opens stays false and the saved
                  // setting is kept for the next time.
                  if (!chkOpenThisFile->isEnabled()) return;
                  m_opens = chkOpenThisFile->isChecked();
                  basRegCtrlEx::SaveAppSetting("Common", "ImportOpenFile", m_opens ? 1 : 0);
              });
}

void frmImportXML::showEnd() {
    chkOpenThisFile->setEnabled(m_canOpen && !m_file.isEmpty());
    const QString need = Standards::choiceNeeded(m_source->medium().Codes);
    // The hint is added only when there is a job to make the choice in; whether the run succeeded
    // stays as it was.
    if (!m_file.isEmpty() && !need.isEmpty())
        setOutcome({outcome().succeeded, outcome().text + "\n\n" + need});
}

// Beside the job that was used last, under the name of the works. The first job of all makes the place where
// the list of jobs looks.
bool frmImportXML::proposeFolder() {
    const QString recent = mdlRecent::GetRecentFolders().value(0);
    // The order matters: isDir could hang on a drive that doesn't answer. With no recent folder
    // the string is empty, isDir is false and the data path is taken.
    const bool isHere = basFileIO::AnswersInTime(recent) && QFileInfo(recent).isDir();
    const QString place = isHere ? recent : mdlDataPath::GetDataPath();
    constexpr int numberSize = 4; // that may follow the name
    // Empty on purpose, as the name is not compared with others here; freeName below looks for one
    // that is free in the place.
    QSet<QString> noOthers;
    // Shortened by numberSize, so that a number added later still fits within the longest name.
    // The replacements go one character for one and keep that length.
    const QString name =
        FileNames::madeAmong(noOthers, m_source->medium().KojiName, "工事名", FileNames::longest - numberSize)
            .replace(u',', u'_') // the user couldn't type these two
            .replace(u';', u'_');
    // Has to run before freeName, so that a folder emptied here can be proposed again instead of
    // the next number.
    for (const QString& folder : QDir(place).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        if (folder.startsWith(name))
            UnfinishedJob::clear(place + '/' + folder); // of an import that was killed
    m_saveTo->setFolder(SaveFolder::freeName(place, name, "-", SaveFolder::Free::UnusedOrEmpty));
    // The proposal never holds the user on the source page.
    return true;
}

bool frmImportXML::leaveSaveTo() {
    // The user may have picked another folder than the proposed one, so it is cleared here too,
    // before prepare looks at it. If prepare returns false, the page isn't left.
    UnfinishedJob::clear(m_saveTo->folder());
    return m_folder.prepare(m_saveTo->folder(), this);
}

QString frmImportXML::summary() const {
    const StandardVersion& medium = m_source->medium();
    return QStringList{"適用要領基準: " + m_source->standardName(),
                       "工事番号: " + medium.KojiNumber,
                       "工事名称: " + medium.KojiName,
                       "工期開始日: " + medium.KokiBegin,
                       "工期終了日: " + medium.KokiEnd,
                       "ソフトウエア名: " + medium.SoftwareName,
                       "",
                       "読込元 : " + m_source->path(),
                       "保存先 : " + m_saveTo->folder()}
        .join(u'\n');
}
