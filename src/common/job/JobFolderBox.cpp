/*
 * Builds the widget in which a new job's folder is typed and its parent folder is chosen, and
 * judges whether that folder can be used. The full path is not stored: folder() joins m_place and
 * the trimmed text at each call. A change of the text, by hand or by code, shows the new path and
 * emits changed(), while cleaning follows only what the user edits. check() comes last, before the
 * job is made, since it also looks at the disk.
 */
#include "JobFolderBox.h"

#include "FileNames.h"
#include "Messages.h"
#include "Paths.h"
#include "UnfinishedJob.h"
#include "WizardFrame.h"
#include "basConvWinFileName.h"
#include "basFileIO.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"
#include "mdlDataPath.h"

#include <QDir>
#include <QFileInfo>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

JobFolderBox::JobFolderBox()
    : m_place(mdlDataPath::GetDataPath()), txtFolder(new QLineEdit), txtSaveTo(new QLineEdit) {
    txtFolder->setObjectName("txtFolder");
    basStandardCtrl::SelectAllOnFocus(txtFolder);
    txtSaveTo->setObjectName("txtSaveTo");
    basStandardCtrl::ShowOnly(txtSaveTo);
    txtSaveTo->setFocusPolicy(Qt::ClickFocus);
    auto* lblFolder = new QLabel("フォルダ名(&F):");
    lblFolder->setBuddy(txtFolder);
    auto* cmdSaveTo = new QPushButton("選択(&S)...");
    cmdSaveTo->setObjectName("cmdSaveTo");
    cmdSaveTo->setAutoDefault(false);

    auto* layout = new QGridLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(lblFolder, 0, 0);
    layout->addWidget(txtFolder, 0, 1, 1, 2);
    layout->addWidget(new QLabel("作成場所 :"), 1, 0);
    layout->addWidget(txtSaveTo, 1, 1);
    layout->addWidget(cmdSaveTo, 1, 2);

    connect(txtFolder, &QLineEdit::textEdited, this, &JobFolderBox::clean);
    connect(txtFolder, &QLineEdit::textChanged, this, &JobFolderBox::showFolder);
    connect(cmdSaveTo, &QPushButton::clicked, this, &JobFolderBox::browse);
    showFolder();
}

QString JobFolderBox::name() const {
    return txtFolder->text().trimmed();
}

void JobFolderBox::setName(const QString& text) {
    txtFolder->setText(FileNames::fitting(FileNames::made(text)));
    txtFolder->selectAll();
}

QString JobFolderBox::folder() const {
    return QDir(m_place).filePath(name());
}

// Marks that no folder can have go as they are typed or pasted. Blanks at the end may get a letter behind
// them.
void JobFolderBox::clean() {
    const QString text = txtFolder->text();
    QString cleaned = FileNames::fitting(basConvWinFileName::ConvertWinFileName(text + u'.').chopped(1));
    // Setting the same text again would lose the undo history of the field.
    if (cleaned == text) return;
    // Counted from the end, the cursor stays before the same letters when marks in front of it go:
    // in 5 letters with the cursor at 3, it is 2 from the end, so in the 4 that are left it goes
    // to 2.
    const int fromEnd = int(text.size()) - txtFolder->cursorPosition();
    // This emits textChanged but not textEdited, so the path is shown anew and clean() isn't
    // called again.
    txtFolder->setText(cleaned);
    txtFolder->setCursorPosition(int(cleaned.size()) - fromEnd);
}

void JobFolderBox::showFolder() {
    txtSaveTo->setText(folder());
    txtSaveTo->setToolTip(folder());
    emit changed();
}

void JobFolderBox::browse() {
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title = "データを作成するフォルダを選択してください";
    browser->Flags = CSHBF::FileSystemOnly | CSHBF::NewDialogStyle;
    browser->RootID = -1;
    browser->Path = m_place;
    const QString chosen = basFileIO::RemoveBackslash(browser->Show(this));
    if (chosen.isEmpty()) return;
    // A drive that isn't ready leaves the former place as it was.
    if (!basFileIO::IsDriveReady(chosen))
        return Messages::warn(this, "指定したドライブの準備ができていません", window()->windowTitle());
    m_place = chosen;
    showFolder();
    WizardFrame::offerNext(this);
}

// Its own write bits count, or those of the nearest folder above that exists.
static bool canBeMade(const QString& folder) {
    QString above = folder;
    // The root ends the climb even when it can't be found.
    while (!QFileInfo::exists(above) && !basFileIO::IsRootPath(above))
        above = QFileInfo(above).path();
    return basFileIO::IsFolderWritable(above);
}

static QString faultOf(const QString& name, const QString& folder, qint64 size) {
    // This has to come first: with an empty name the folder would be the place itself.
    if (name.isEmpty()) return "フォルダ名が指定されていません。\nフォルダ名は必ず指定してください。";
    if (const QStringList faults = FileNames::faults(name, FileNames::Wording::OfFolder); !faults.isEmpty())
        return faults.first();
    const QFileInfo existing(Paths::resolve(folder));
    if (existing.exists() && !existing.isDir())
        return "指定されたフォルダ名と同じファイル名が既に存在しています。別のフォルダ名を入力してください。";
    // Hidden entries count too, so a folder that merely looks empty is refused. One that is really
    // empty is accepted.
    const auto everything = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;
    if (existing.exists() && !QDir(existing.filePath()).isEmpty(everything))
        return "指定されたフォルダ内にファイルまたはフォルダが存在しています。\n"
               "フォルダ、ファイルの存在しないフォルダ名、または新しいフォルダ名を入力してください。";
    if (!canBeMade(folder))
        return "指定されたフォルダにファイルを書き込めません。書き込み可能なフォルダを選択してください。";
    // Unknown free space counts as exactly enough, since size < size is false.
    if (basFileIO::GetAvailableDiskSpace(folder).value_or(size) < size)
        return "データコンバートに必要なドライブの空き容量が十分ありません。\n"
               "作成場所を別のドライブに変更するかドライブの空き容量を増やしてください。";
    return {};
}

bool JobFolderBox::check(qint64 size) {
    // Comes before the tests, so that what it clears no longer makes the folder count as occupied.
    // Without a name it would be given the place of all the jobs.
    if (!name().isEmpty()) UnfinishedJob::clear(folder());
    const QString fault = faultOf(name(), folder(), size);
    if (fault.isEmpty()) return true;
    Messages::refuse(txtFolder, fault);
    return false;
}
