/*
 * Runs the wizard in which the user picks a delivered medium, and reads that medium into the
 * database file the caller has named. StartWizard builds the wizard, hands it a path if there is
 * one, waits in exec, and then takes over the medium and the result. The constructor sets up the
 * pages, but their callbacks run later, as the user moves on, and share m_source and the two
 * flags.
 */
#include "CXMLImport.h"

#include "Icons.h"
#include "ImportUnit.h"
#include "MediumBox.h"
#include "Messages.h"
#include "ReadWizard.h"
#include "basFileIO.h"
#include "basRegCtrl2.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QProcess>
#include <QTimer>

namespace {

const QString caption = "提出データを読込む";

// The viewer keeps what is its own apart from the main program's settings.
const QString appName = "LumidexXMLビューア8.0";
// Written when the source page is left, and read back in the constructor as the folder to suggest
// next time.
const QString recentMedium = "RecentImport";

class ViewerWizard : public ReadWizard {
public:
    ViewerWizard(const QString& databaseFile, QWidget* owner);

    // Reads it at once. Where there is no medium, the user can choose another one.
    void startWith(const QString& path);

    const StandardVersion& medium() const { return m_source->medium(); }
    bool isRead() const { return m_isRead; }

private:
    bool leaveSource();

    // Stays false when the user gives up before the reading starts, so StartWizard then returns
    // false.
    bool m_isRead = false;
    bool m_isDirect = false; // no page is shown that tells nothing new
};

ViewerWizard::ViewerWizard(const QString& databaseFile, QWidget* owner) : ReadWizard(caption, owner) {
    setObjectName("frmImportXML");
    addIntroduction(
        "提出データの読込みウィザードを始めます。",
        "このウィザードに従って、国土交通省デジタル写真管理情報基準（案）または日本道路公団 工事記録写真等"
        "撮影要領に準拠して作成、提出されたXMLデータを読込みましょう。");
    addSource(
        {.key = "selectdata",
         .title = "メディアを挿入して、管理ファイル(XML ファイル)を選択してください。",
         .subtitle =
             "提出メディアを挿入して、工事、又は写真の情報が記録された管理ファイル（XMLファイル）を選択して"
             "ください。"},
        new MediumBox(
            "提出されたメディアを挿入してください。メディアが複数ある場合は、写真データが入っている"
            "メディアから挿入してください。　［選択(S)...]をクリックして、提出メディアの中の写真管理"
            "ファイル、または工事管理ファイル(XMLファイル）を選択して［開く］をクリックしてください。",
            "検出された写真管理ファイル(&F):",
            basRegCtrl2::GetRegSetting(appName, "Common", recentMedium, QString()).toString()),
        [this] { return leaveSource(); });
    addReading(
        {.confirmTitle = "提出データの読込み開始",
         .confirmSubtitle = "以下の内容の提出データを読込みます。",
         .runTitle = "提出データを読込んでいます",
         .runSubtitle = "提出データを読込んでいます。作業が終わるまでしばらくお待ちください。",
         .runHint = "提出データを読込んでいます。中断する場合は、[キャンセル] をクリックしてください。",
         .done = "提出データの読込みは正常に終了しました。",
         .faulty = "提出データの読込みは終了しましたが以下のエラーがありました。",
         .cancelled = "ユーザーにより提出データの読み込みが中断されました。"},
        [this] { return m_source->summary(); },
        [=, this](ImportUnit& unit, MediaPrompts& prompts) {
            // Keeps the result for isRead and tells the wizard at the same time. The capture holds
            // a copy of databaseFile, as this runs after the constructor has returned.
            return m_isRead = unit.ImportForViewer(databaseFile, *this, prompts);
        });
    addFinish({.key = "finish", .title = "提出データ読込みウィザードを完了しました", .entered = [this] {
                   // Closing waits for the event loop, so that the page's entry is finished first.
                   // Using reject doesn't spoil the result, because StartWizard looks at m_isRead
                   // and not at what exec returns. After a failure the page stays open.
                   if (m_isDirect && outcome().succeeded) QTimer::singleShot(0, this, &ViewerWizard::reject);
               }});
    setPicture(Icons::get("import"));
    setQuestions("提出データの読込みは完了していません。\n作業を中止しますか？",
                 caption + "は完了していません。中断した場合は最初から読み込み直す必要があります。\n\n"
                           "提出データのコピーを中断しますか?");
}

// Neither answer holds the user back: the check is a process of its own, and the reading doesn't
// wait for it.
bool ViewerWizard::leaveSource() {
    basRegCtrl2::SaveRegSetting(appName, "Common", recentMedium, m_source->folder());
    if (Messages::ask(this, "提出データが基準（案）に準拠しているかチェックしますか？", caption,
                      QMessageBox::No, QMessageBox::Warning))
        QProcess::startDetached(QCoreApplication::applicationDirPath() + "/LXXMLCHK", {m_source->folder()});
    return true;
}

void ViewerWizard::startWith(const QString& path) {
    m_source->setPath(path);
    // The path has to be set by now. If it can be read, the source and confirmation pages are
    // skipped; if not, the flag stays false and the finish page waits for the user.
    m_isDirect = canRead();
    goTo(m_isDirect ? "progress" : "selectdata");
}

} // namespace

bool CXMLImport::StartWizard(QWidget* owner, const QString& path) {
    ViewerWizard wizard(FileName, owner);
    if (!path.isEmpty()) wizard.startWith(path);
    wizard.exec();
    // Copied while the wizard still lives, as medium() is a reference into it. This also happens
    // after a cancelled run.
    m_medium = wizard.medium();
    return wizard.isRead();
}

QString CXMLImport::MediaDir() const {
    const QString& root = m_medium.RootFile; // building works have none, but a folder
    return QFileInfo(root).isDir() ? root : basFileIO::GetParentPath(root);
}
