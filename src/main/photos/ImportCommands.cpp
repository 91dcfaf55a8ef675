// Bringing photos in: chosen in a dialog, dropped, or placeholders for photos that are still to be taken.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "JobProgressWindow.h"
#include "LXCMDLG8.h"
#include "Messages.h"
#include "MissingFiles.h"
#include "NewPhotos.h"
#include "Options.h"
#include "PhotoImport.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "ScanTwain.h"
#include "basErrTrap.h"
#include "basRegCtrlEx.h"
#include "frmBlankPic.h"
#include "mdlCreateObject.h"
#include "mdlLX6App.h"
#include "mdlLXConst.h"
#include "mdlStringConvMsg.h"

#include <QTimer>

using PhotoImport::Kind;
using namespace basRegCtrlEx;

// With no job open, or while the session is busy, the refusal is silent; the other two cases are
// explained to the user. A read-only job comes before a wrong folder: if both apply, only the
// read-only message is shown.
static bool canTakePhotos(CommandContext& context, int folder, const QString& title = {}) {
    if (!context.session.isOpen() || context.session.isBusy()) return false;
    const bool isReadOnly = context.session.database().IsReadOnly();
    if (folder >= mdlLXConst::TopFolder && !isReadOnly) return true;
    Messages::warn(context.window,
                   isReadOnly ? "この工事は読み取り専用のため、写真を取り込むことができません。"
                              : "撮影工種区分フォルダまたは取り込みフォルダを選択してください。",
                   title);
    return false;
}

// The busy mark is made before the window and so ends after it: the session is free again only
// when the progress window is gone.
static PhotoImport::Outcome importWithProgress(CommandContext& context, const QStringList& files, int folder,
                                               Kind kind) {
    const JobSession::Busy busy(context.session);
    JobProgressWindow progress(context.session.database(), context.window, "写真を取り込んでいます...",
                               "取り込みを中止しますか？", "取り込み");
    return PhotoImport::run(context.session.database(), files, folder, kind, progress);
}

// Whether any came in.
static bool importPhotos(CommandContext& context, const QStringList& files, int folder,
                         Kind kind = Kind::Photo) {
    // An empty list ends here before the check can warn about anything. The callers with a dialog
    // have already checked once, but the state may have changed while the dialog was open, so it
    // is checked again.
    if (files.isEmpty() || !canTakePhotos(context, folder)) return false;
    PhotoImport::Outcome outcome;
    if (!basErrTrap::reported([&] { outcome = importWithProgress(context, files, folder, kind); }))
        return false;
    // The photos are selected last, after the change has been announced and their folder opened,
    // since the selection is made in the list of that folder.
    if (!outcome.photos.isEmpty()) {
        emit context.session.photosChanged(folder);
        context.folders->select(folder);
        context.photos->select(outcome.photos);
        context.photos->view()->setFocus(); // what comes next is done with them
    }
    // Photos that came in and files that failed don't exclude each other: of five files three may
    // be selected in the list while two are named here, and the result is still true.
    if (!outcome.missing.isEmpty()) MissingFiles(outcome.missing, context.window).exec();
    if (!outcome.firstPages.isEmpty())
        Messages::inform(context.window,
                         "次のファイルには複数のページがあります。最初のページだけを取り込みました。\n\n" +
                             Messages::listOf(outcome.firstPages),
                         "取り込み");
    mdlStringConvMsg::ShowStringConvMessage(outcome.changes);
    return !outcome.photos.isEmpty();
}

// Leaves the new photos selected in the list. The panorama import relies on that and takes the
// first of the selection as the photo just made.
bool ImportPhotos(CommandContext& context, const QStringList& files, int folder) {
    return importPhotos(context, files, folder);
}

static void choosePhotos(CommandContext& context) {
    // Read before the dialog opens, so the photos go to the folder that was current when the
    // command was given.
    const int folder = context.folders->currentFolder();
    const auto dialog = mdlCreateObject::CreateOpenFile();
    if (!dialog || !canTakePhotos(context, folder)) return;
    const bool oldStyle = Options::isOn(Option::SelectFileType);
    dialog->DialogType = oldStyle ? LXCMDLG8::OpenFile::OldStyle : LXCMDLG8::OpenFile::WithPictures;
    dialog->InitDir = GetAppSettingText("Options", "SelectFilePath");
    if (!dialog->Show(context.window)) return;
    // The dialog hands back the folder in which the user ended. It is kept for the next time even
    // if the import below then fails.
    SaveAppSetting("Options", "SelectFilePath", dialog->InitDir);
    importPhotos(context, dialog->Files, folder);
}

static void scanPhotos(CommandContext& context) {
    const int folder = context.folders->currentFolder();
    if (!canTakePhotos(context, folder)) return;
    Messages::inform(
        context.window,
        "【 デジカメから直接写真を取り込みたい場合 】 \n"
        "官公庁へ提出する写真の場合には、この機能は使わず 「取り込み」 ボタンから行ってください。 \n"
        "Exif情報が正しく保持することができません。 ",
        "スキャナ等 TWAIN 機器からの取り込み");
    ScanTwain scanner;
    if (!scanner.Scan(context.window)) return;
    QStringList files;
    // The scanner counts its images from 1. Without images the list stays empty, and importPhotos
    // returns without a message.
    for (int i = 1; i <= scanner.ImageCount(); ++i)
        files << scanner.ImageFile(i);
    importPhotos(context, files, folder, Kind::Scan);
}

static void addPlaceholders(CommandContext& context) {
    const int folder = context.folders->currentFolder();
    if (!canTakePhotos(context, folder, "仮写真の追加")) return;
    frmBlankPic dialog(context.window);
    if (dialog.exec() != QDialog::Accepted) return;
    const QString picture = mdlLX6App::GetAppPath() + u'/' + NewPhotos::placeholderFile;
    // This constructor repeats one path: a value of 3 gives three equal entries, and so three
    // placeholders from the same picture file.
    importPhotos(context, QStringList(dialog.Value(), picture), folder, Kind::Placeholder);
}

// The handlers outlive this call. Capturing by reference works because context is itself a
// reference to an object of the caller, which must live as long as the handlers.
void addImportCommands(CommandContext& context) {
    context.handle("IDM_PICIMPORT", [&] { choosePhotos(context); });
    context.handle("IDM_PICSCANNING", [&] { scanPhotos(context); });
    context.handle("IDM_BLANKPIC", [&] { addPlaceholders(context); });

    // The program from which the files come waits until the drop has ended. Until then the folder stays the
    // one that the user has seen.
    const auto importSoon = [&context](const QStringList& files, int folder) {
        // The command object is made now, at the drop, and not used in the body: the closure only
        // keeps it alive until the import is over. It is shared so that the closure can be copied.
        // Files and folder are held by value, as the arguments of the signal are gone by then.
        QTimer::singleShot(0, &context,
                           [=, &context, command = std::make_shared<JobSession::Command>(context.session)] {
                               importPhotos(context, files, folder);
                           });
    };
    QObject::connect(context.folders, &FolderPane::filesDropped, &context, importSoon);
    // A drop on the list brings no folder with it, so the list's own is read at once and not when
    // the timer fires.
    QObject::connect(
        context.photos, &PhotoPane::filesDropped, &context,
        [=, &context](const QStringList& files) { importSoon(files, context.photos->folder()); });
}
