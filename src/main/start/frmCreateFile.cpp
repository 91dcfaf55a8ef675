/*
 * Asks for a job's name and folder, then makes the folder, the job's database in it and the first
 * record of that database. While the user types, the folder name follows the job's name, and the
 * place shown follows the folder name. Accepting converts both names, reserves the folder by
 * creating it, and fills it; if that fails the folder is removed again and the dialog stays open.
 * The path of the database is stored as the very last step, so that it alone tells whether a job
 * was made.
 */
#include "frmCreateFile.h"

#include "Database.h"
#include "Dates.h"
#include "FileAccess.h"
#include "FileNames.h"
#include "JobFiles.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "Text.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"
#include "mdlDataPath.h"
#include "mdlStrConvMain.h"
#include "mdlStringConvMsg.h"

#include <QApplication>
#include <QDate>
#include <QDialogButtonBox>
#include <QDir>
#include <QGridLayout>
#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

// What a name may take with the path before it, so that the job can go to other systems too; and what the
// file system takes.
static constexpr qsizetype longestPath = 200;
static constexpr qsizetype shortestLimit = 8;
// Characters in the input box are limited by this number, and reserve() compares it with the bytes
// in UTF-8.
static constexpr qsizetype longestFileName = 255;

static const QString notMade = "新しい工事ファイルの作成に失敗しました。\n\n"
                               "ファイルが足りないか、作成先にファイルの書き込みができません。";

// Marks that no folder's name can have aren't taken from the keyboard. Pasted ones are converted later.
class FileNameKeys : public QObject {
public:
    using QObject::QObject;

protected:
    // Returning true swallows the key or the input method's text before the box gets it. Only a
    // single character is tested here; longer texts from an input method pass, and convertFolder()
    // deals with them when the editing ends.
    bool eventFilter(QObject*, QEvent* event) override {
        QString typed;
        if (event->type() == QEvent::KeyPress) typed = static_cast<QKeyEvent*>(event)->text();
        if (event->type() == QEvent::InputMethod)
            typed = static_cast<QInputMethodEvent*>(event)->commitString();
        if (typed.size() != 1 || basFileIO::FilterFileNameChar(typed[0].unicode(), false) != 0) return false;
        QApplication::beep();
        return true;
    }
};

// The open job is kept by reference and must outlive the dialog. build() has to come first, since
// SetDialogType() and showPlace() write into the widgets that it makes.
frmCreateFile::frmCreateFile(const ProjectDatabase& openJob, QWidget* owner)
    : QDialog(owner), m_openJob(openJob), m_saveTo(mdlDataPath::GetDataPath()) {
    setWindowTitle("新規作成");
    build();
    SetDialogType(Either);
    showPlace();
    basMoveForm::CenterForm(this, 2, 2.8);
}

void frmCreateFile::build() {
    auto* heading = new QLabel("新しいデータの作成");
    QFont bold = heading->font();
    bold.setBold(true);
    heading->setFont(bold);
    lblCreate = new QLabel;
    auto* band = new QFrame;
    band->setBackgroundRole(QPalette::Base);
    band->setAutoFillBackground(true);
    auto* bandLayout = new QVBoxLayout(band);
    bandLayout->setContentsMargins(16, 12, 16, 12);
    bandLayout->addWidget(heading);
    bandLayout->addWidget(lblCreate);

    lblName = new QLabel;
    txtName = new QLineEdit;
    txtName->setObjectName("txtName");
    txtName->setMinimumWidth(420);
    lblName->setBuddy(txtName);
    auto* lblFolder = new QLabel("フォルダ名(&F):");
    txtFolder = new QLineEdit;
    txtFolder->setObjectName("txtFolder");
    basStandardCtrl::SetMaxLength(txtFolder, longestFileName);
    // The box owns its filter, so both end together.
    txtFolder->installEventFilter(new FileNameKeys(txtFolder));
    lblFolder->setBuddy(txtFolder);
    txtSaveTo = new QLineEdit;
    txtSaveTo->setObjectName("txtSaveTo");
    basStandardCtrl::ShowOnly(txtSaveTo);
    // Tab passes over the path, which is only for reading, yet a click still lets the user select
    // and copy it.
    txtSaveTo->setFocusPolicy(Qt::ClickFocus);
    auto* cmdSaveTo = new QPushButton("選択(&S)...");
    cmdSaveTo->setAutoDefault(false);
    for (QLineEdit* box : {txtName, txtFolder})
        basStandardCtrl::SelectAllOnFocus(box);

    auto* grid = new QGridLayout;
    grid->setContentsMargins(16, 12, 16, 12);
    grid->addWidget(lblName, 0, 0);
    grid->addWidget(txtName, 0, 1, 1, 2);
    grid->addWidget(lblFolder, 1, 0);
    grid->addWidget(txtFolder, 1, 1, 1, 2);
    grid->addWidget(new QLabel("作成場所 :"), 2, 0);
    grid->addWidget(txtSaveTo, 2, 1);
    grid->addWidget(cmdSaveTo, 2, 2);
    // The extra row exists only when the usual place can't be reached, and names that place.
    if (const QString lost = mdlDataPath::GetLostPath(); !lost.isEmpty())
        grid->addWidget(new QLabel("いつもの作成場所に接続できないため、別の場所に作成します。\n" + lost), 3,
                        1, 1, 2);

    auto* buttons = new QDialogButtonBox;
    buttons->setContentsMargins(16, 0, 16, 12);
    buttons->addButton("新規作成(&C)", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)->setAutoDefault(false);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(band);
    layout->addLayout(grid);
    layout->addWidget(buttons);

    // One keystroke in the name runs through a chain: followName() sets the folder's text, whose
    // own textChanged then calls showPlace().
    connect(txtName, &QLineEdit::textChanged, this, &frmCreateFile::followName);
    connect(txtName, &QLineEdit::editingFinished, this, &frmCreateFile::convertName);
    connect(txtFolder, &QLineEdit::editingFinished, this, &frmCreateFile::convertFolder);
    connect(txtFolder, &QLineEdit::textChanged, this, &frmCreateFile::showPlace);
    connect(cmdSaveTo, &QPushButton::clicked, this, &frmCreateFile::browse);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmCreateFile::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &frmCreateFile::reject);
}

// May be called again for another type: labels and limit are replaced, and make() stores the last
// type given.
void frmCreateFile::SetDialogType(DialogType type) {
    m_type = type;
    const QString subject = type == Works ? "工事" : type == Engagement ? "業務" : "工事または業務";
    lblName->setText(subject + "の名称(&N):");
    if (type != Either) lblName->setText(subject + "名称(&N):");
    lblCreate->setText(subject + "の名称及びデータの作成先を指定します");
    const int most = type == Works ? mdlStrConvMain::MaxLenDataName : 90;
    // Tells the user what the conversion changed and hands on the text.
    const auto told = [](const ConvertedText& converted) {
        mdlStringConvMsg::ShowStringConvMessage(converted.changes);
        return converted.text;
    };
    // The validator keeps these functions after this method has returned, so they capture the
    // limit by value. Text within the limit goes through untouched; only a longer one is
    // converted, with a message about the changes.
    auto* limit = new ByteLimit(most, txtName, [=, this](const QString& text) {
        return Text::byteLength(text) > most ? told(mdlStrConvMain::ConvertDataName(m_openJob, text)) : text;
    });
    // Here the converted text is dropped; the call is made for its message.
    connect(limit, &ByteLimit::cut, this,
            [=](const QString& text) { told(mdlStringConv::ConvertString(text, 0, most)); });
    // A line edit doesn't delete the validator that it gives up, so an earlier one would stay with
    // its connection until the box is destroyed. On the first call there is none, and deleting
    // null does nothing.
    delete txtName->validator();
    txtName->setValidator(limit);
}

// --- names -----------------------------------------------------------------------------------------------

// The folder name goes along with the job's name until the user gives it one of its own.
void frmCreateFile::followName() {
    // A text other than the last one put there by this method is the user's own and is left alone.
    // At the start both are empty, so following begins with the first letter.
    if (txtFolder->text() != m_followed) return;
    // With 150 bytes of path 50 are left for the name. With 195 bytes it would be 5, so the lower
    // bound of 8 applies.
    const qsizetype limit = std::max(longestPath - Text::byteLength(m_saveTo), shortestLimit);
    // The box must get exactly the text that is remembered, or the next change of the name would
    // take it for the user's own.
    m_followed = FileNames::made(Text::leftBytes(txtName->text(), limit));
    txtFolder->setText(m_followed);
}

void frmCreateFile::showPlace() {
    txtSaveTo->setText(m_saveTo + u'/' + txtFolder->text().trimmed());
    txtSaveTo->setToolTip(txtSaveTo->text());
}

// Setting an equal text would still move the cursor and drop the undo history, so the box is
// touched only when the conversion changed something.
static void correct(QLineEdit* box, const ConvertedText& converted) {
    if (converted.text != box->text()) box->setText(converted.text);
    mdlStringConvMsg::ShowStringConvMessage(converted.changes);
}

// A changed name passes through followName() as well, so a folder name that still follows is
// renewed too.
void frmCreateFile::convertName() {
    correct(txtName, mdlStrConvMain::ConvertDataName(m_openJob, txtName->text()));
}

void frmCreateFile::convertFolder() {
    correct(txtFolder, mdlStrConvMain::ConvertFileName(txtFolder->text().trimmed()));
}

// An empty answer means that nothing was chosen. The old place stays in use until the new one has
// proved ready.
void frmCreateFile::browse() {
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title = "データを作成するフォルダを選択してください";
    browser->Flags = CSHBF::FileSystemOnly | CSHBF::NewDialogStyle;
    browser->RootID = -1;
    browser->Path = m_saveTo;
    const QString chosen = basFileIO::RemoveBackslash(browser->Show(this));
    if (chosen.isEmpty()) return;
    if (!basFileIO::IsDriveReady(chosen))
        return Messages::warn(this, "指定したドライブの準備ができていません", windowTitle());
    m_saveTo = chosen;
    showPlace();
}

// --- making the job --------------------------------------------------------------------------------------

bool frmCreateFile::refuse(const QString& reason, QLineEdit* box) {
    // Returns false in every case, so that a check can report and fail in one statement. With a
    // box the message is tied to that input, with null it belongs to the dialog.
    if (box)
        Messages::refuse(box, reason);
    else
        Messages::warn(this, reason, windowTitle());
    return false;
}

// Goes from the cheap checks to those on the disk and ends with creating the folder, which is the
// reservation itself. True means that the folder is new and empty, and that the caller must remove
// it if the job can't be made.
bool frmCreateFile::reserve(const QString& folder) {
    if (txtName->text().isEmpty()) return refuse("工事名を入力してください。", txtName);
    if (txtFolder->text().isEmpty()) return refuse("フォルダ名を入力してください。", txtFolder);
    if (const QString fault = JobFiles::RefuseName(txtFolder->text()); !fault.isEmpty())
        return refuse(fault, txtFolder);
    // The place may not exist yet, and must before it can be tested for writing.
    basFileIO::CreateFolderPath(m_saveTo);
    if (!basFileIO::IsFolderWritable(m_saveTo))
        return refuse("指定された作成場所にデータの書き込みを行なうことができませんでした。\n"
                      "データを作成可能な場所を選択してください。",
                      nullptr);
    // The limit counts bytes: a full-width character usually takes 3 in UTF-8, so the message
    // names 255 / 3 = 85 of them, or 255 half-width ones.
    if (txtFolder->text().toUtf8().size() > longestFileName)
        return refuse(QString("入力した文字数が多すぎます。\n全角 %1 文字 (半角 %2 文字) 以下にして下さい。")
                          .arg(longestFileName / 3)
                          .arg(longestFileName),
                      txtFolder);
    // Asked before mkdir and again after a refusal: if another program made the folder in between,
    // the user hears that the name is taken and not that the writing failed.
    const auto isUsed = [&] { return QFileInfo::exists(Paths::resolve(folder)); };
    if (!isUsed() && QDir().mkdir(folder)) { // from here on the folder is this dialog's own
        FileAccess::shareNew(folder);
        return true;
    }
    return refuse(isUsed() ? "フォルダ名は既に使用されています。別の名前に変更してください。" : notMade,
                  txtFolder);
}

// The name is converted before the folder, because a converted name can change the folder name
// that follows it. The path is put together only after both.
void frmCreateFile::accept() {
    convertName();
    convertFolder();
    const QString folder = m_saveTo + u'/' + txtFolder->text();
    if (!reserve(folder)) return;
    const PointerHourglass hourglass;
    try {
        make(folder);
    } catch (...) {
        // Only what this attempt made is deleted, since reserve() refuses a folder that existed
        // before. The database opened in make() has been closed by then, as its object is
        // destroyed on the way to this handler.
        QDir(folder).removeRecursively(); // or it would be in the way of the next try
        basErrTrap::ShowErrorMessage();
    }
    // After any failure no file name is set, and the user can correct the input and try again.
    if (Create()) QDialog::accept();
}

void frmCreateFile::make(const QString& folder) {
    QString file;
    // A failure to create the files is dealt with here and ends in a normal return; what the steps
    // below throw goes to the handler in accept().
    if (!basErrTrap::reported([&] { file = ProjectDatabase::CreateProjectData(folder); })) {
        QDir(folder).removeRecursively();
        refuse(notMade, nullptr);
        return;
    }
    const QString today = Dates::stored(QDate::currentDate());
    const Database database = Database::open(file, Database::Mode::Exclusive);
    // The one name typed is stored both as the name of works and as that of an engagement,
    // whatever the type. Both dates start as today.
    database.insert("tManageInfo", {{"ID", database.nextId("tManageInfo", "ID")},
                                    {"DataType", int(m_type)},
                                    {"KojiNendo", QString::number(Dates::fiscalYear())},
                                    {"KojiBegin", today},
                                    {"KojiEnd", today},
                                    {"KojiName", txtName->text()},
                                    {"GyomuName", txtName->text()}});
    // Last, because Create() takes a file name as proof that the record was written too.
    m_fileName = file;
}
