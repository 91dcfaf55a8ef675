/*
 * Lets the user choose where folders are taken from: a registered structure or the file of another
 * job. Each kind has a line of controls in m_choices, indexed by the type, and each action changes
 * m_source and then calls showChoice, which sets all controls from it. The caller fetches the
 * result with source after OK. Both choices are kept side by side, so switching the type doesn't
 * lose the other one.
 */
#include "frmMakeFoldersSelSrc.h"

#include "Failure.h"
#include "FileWindows.h"
#include "JobSummary.h"
#include "Messages.h"
#include "RegisteredFolders.h"
#include "basGetSpecialFolder.h"
#include "basMoveForm.h"
#include "frmMakeMFolder.h"

#include <QDialogButtonBox>
#include <QFileInfo>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QVBoxLayout>

static const QString nothing = QStringLiteral("(選択されていません)");

frmMakeFoldersSelSrc::frmMakeFoldersSelSrc(const Database& registered, const ProjectDatabase& job,
                                           const FolderSource& source, QWidget* owner)
    : QDialog(owner), m_registered(registered), m_job(job), m_source(source) {
    setWindowTitle("追加元のフォルダを選択");
    auto* layout = new QVBoxLayout(this);
    // The type is also the index into m_choices, and the fixed indexes 0 and 1 further down rely
    // on Registered being 0 and OtherJob 1.
    for (const int type : {FolderSource::Registered, FolderSource::OtherJob}) {
        const bool isJob = type == FolderSource::OtherJob;
        Choice& choice = m_choices[type];
        choice.optSrcType = new QRadioButton(isJob ? "他の工事データの工種区分ツリーを使用する(&J)"
                                                   : "登録フォルダを使用する(&R)");
        choice.txtSrcFolderName = new QLineEdit;
        choice.txtSrcFolderName->setReadOnly(true);
        choice.txtSrcFolderName->setMinimumWidth(360);
        choice.cmdSelFolder = new QPushButton(isJob ? "選択..." : "選択・編集...");
        choice.cmdSelFolder->setObjectName(QString("cmdSelFolder%1").arg(type));
        choice.cmdSelFolder->setAutoDefault(false);
        auto* line = new QHBoxLayout;
        line->addWidget(choice.txtSrcFolderName, 1);
        line->addWidget(choice.cmdSelFolder);
        layout->addWidget(choice.optSrcType);
        layout->addLayout(line);
        // Uses clicked rather than toggled, because showChoice sets the buttons itself; setChecked
        // sends toggled but not clicked, so it doesn't call back in here.
        connect(choice.optSrcType, &QRadioButton::clicked, this, [this, type] {
            m_source.SrcType = type;
            showChoice();
        });
    }
    connect(m_choices[0].cmdSelFolder, &QPushButton::clicked, this, &frmMakeFoldersSelSrc::chooseStructure);
    connect(m_choices[1].cmdSelFolder, &QPushButton::clicked, this, &frmMakeFoldersSelSrc::chooseJob);

    auto* buttons = new QDialogButtonBox;
    // OK can be pressed with nothing chosen; frmMakeFolders then shows a message in place of the
    // folders.
    cmdOK = buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    cmdOK->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    layout->addWidget(buttons);
    showChoice();
    basMoveForm::CenterForm(this);
}

void frmMakeFoldersSelSrc::showChoice() {
    // Read anew each time, since the editor may have renamed or removed the structure. A failed
    // read looks the same as no choice.
    const auto structure = attemptOr(std::optional<FolderOutline>(), [this] {
        return RegisteredFolders::read(m_registered, m_source.RegFolderID);
    });
    m_choices[0].txtSrcFolderName->setText(structure ? structure->name : nothing);
    m_choices[1].txtSrcFolderName->setText(m_source.SrcPhotoDB.isEmpty() ? nothing : m_source.SrcPhotoDB);
    for (int type : {0, 1}) {
        const bool isChosen = type == m_source.SrcType;
        m_choices[type].optSrcType->setChecked(isChosen);
        m_choices[type].txtSrcFolderName->setEnabled(isChosen);
        m_choices[type].cmdSelFolder->setEnabled(isChosen);
    }
}

void frmMakeFoldersSelSrc::chooseStructure() {
    frmMakeMFolder editor(m_registered, m_job, m_source.RegFolderID, this);
    editor.exec();
    // Taken over however the editor was closed, so its result isn't looked at.
    m_source.RegFolderID = editor.LastSaveID();
    showChoice();
    if (m_source.RegFolderID > 0) cmdOK->setFocus(); // the next Enter
}

// Returns the text to show, or an empty string when the file will do. The checks go from the
// file's existence to its name and then to its contents, so the database is opened only if the
// first two pass.
QString frmMakeFoldersSelSrc::CheckJobDatabase(const QString& path) {
    const QFileInfo file(path);
    if (!file.isFile()) return "ファイルが見つかりません。";
    // Letter case doesn't matter: PHOTO.DT passes like Photo.dt.
    if (!jobFileNames.contains(file.fileName(), Qt::CaseInsensitive))
        return "ファイルは ルミデックス のデータではありません。\r\nPhoto.lxg または Photo.dt "
               "を選択してください。";
    const bool isJob = attempt([&] {
        const Database job = Database::open(path, Database::Mode::ReadOnly);
        // The counts aren't used. The queries are there to fail when a table is missing, which
        // attempt turns into false.
        job.value("SELECT count(*) FROM tManageInfo");
        job.value("SELECT count(*) FROM tPicInfoFolder");
    });
    return isJob ? QString() : "選択したファイルは ルミデックス のデータと認識できませんでした。";
}

void frmMakeFoldersSelSrc::chooseJob() {
    // Starts in the folder of the job chosen before, or in the user's documents if there is none.
    const QString folder = m_source.SrcPhotoDB.isEmpty()
                               ? basGetSpecialFolder::GetSpecialFolder(basGetSpecialFolder::CSIDL_PERSONAL)
                               : QFileInfo(m_source.SrcPhotoDB).path();
    const QString path =
        FileWindows::toOpen(this, "工事データ(ルミデックスデータ)の選択", folder, jobFileFilter);
    // Cancelling the file window, like a file that is turned down below, leaves the earlier choice
    // in place.
    if (path.isEmpty()) return;
    const QString fault = CheckJobDatabase(path);
    if (!fault.isEmpty()) return Messages::warn(this, fault, windowTitle());
    m_source.SrcPhotoDB = path;
    showChoice();
    cmdOK->setFocus();
}
