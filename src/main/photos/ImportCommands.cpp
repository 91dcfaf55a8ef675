// Bringing photos in: chosen in a dialog, dropped, or placeholders for photos that are still to be taken.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "LXCMDLG8.h"
#include "Messages.h"
#include "MissingFiles.h"
#include "PhotoImport.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "ProgressWindow.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "frmBlankPic.h"
#include "frmMain.h"
#include "mdlCreateObject.h"
#include "mdlLX6App.h"
#include "mdlLXConst.h"

#include <QTimer>

using PhotoImport::Kind;
using namespace basRegCtrlEx;

static bool canTakePhotos(frmMain& window, int folder, const QString& title = {}) {
    if (!window.session.isOpen() || window.session.isBusy()) return false;
    const bool isReadOnly = window.session.database().IsReadOnly();
    if (folder >= mdlLXConst::TopFolder && !isReadOnly) return true;
    Messages::warn(&window,
                   isReadOnly ? "この工事は読み取り専用のため、写真を取り込むことができません。"
                              : "撮影工種区分フォルダまたは取り込みフォルダを選択してください。",
                   title);
    return false;
}

static PhotoImport::Outcome importWithProgress(frmMain& window, const QStringList& files, int folder,
                                               Kind kind) {
    const JobSession::Busy busy(window.session);
    ProgressWindow progress(&window, "写真を取り込んでいます...", "取り込みを中止しますか？", "取り込み");
    return PhotoImport::run(
        window.session.database(), files, folder, kind, [&](const QString& file, double done) {
            return progress.step(done,
                                 QString("'%1' を取り込んでいます...").arg(basFileIO::GetFileName(file)));
        });
}

static void importPhotos(frmMain& window, const QStringList& files, int folder, Kind kind = Kind::Photo) {
    if (files.isEmpty() || !canTakePhotos(window, folder)) return;
    PhotoImport::Outcome outcome;
    try {
        outcome = importWithProgress(window, files, folder, kind);
    } catch (...) {
        return basErrTrap::ShowErrorMessage();
    }
    if (!outcome.photos.isEmpty()) {
        emit window.session.photosChanged(folder);
        window.folders->select(folder);
        window.photos->select(outcome.photos);
        window.photos->view()->setFocus(); // what comes next is done with them
    }
    if (!outcome.missing.isEmpty()) MissingFiles(outcome.missing, &window).exec();
}

static void choosePhotos(frmMain& window) {
    const int folder = window.folders->currentFolder();
    const auto dialog = mdlCreateObject::CreateOpenFile();
    if (!dialog || !canTakePhotos(window, folder)) return;
    const bool oldStyle = GetAppSettingLong("Options", "SelectFileType", 0) != 0;
    dialog->DialogType = oldStyle ? LXCMDLG8::OpenFile::OldStyle : LXCMDLG8::OpenFile::WithPictures;
    dialog->InitDir = GetAppSettingText("Options", "SelectFilePath");
    if (!dialog->Show(&window)) return;
    SaveAppSetting("Options", "SelectFilePath", dialog->InitDir);
    importPhotos(window, dialog->Files, folder);
}

static void addPlaceholders(frmMain& window) {
    const int folder = window.folders->currentFolder();
    if (!canTakePhotos(window, folder, "仮写真の追加")) return;
    frmBlankPic dialog(&window);
    if (dialog.exec() != QDialog::Accepted) return;
    const QString picture = mdlLX6App::GetAppPath() + "/Blank.jpg";
    importPhotos(window, QStringList(dialog.Value(), picture), folder, Kind::Placeholder);
}

void addImportCommands(frmMain& window) {
    window.handle("IDM_PICIMPORT", [&] { choosePhotos(window); });
    window.handle("IDM_BLANKPIC", [&] { addPlaceholders(window); });

    // The program from which the files come waits until the drop has ended.
    const auto importSoon = [&window](const QStringList& files, int folder) {
        QTimer::singleShot(0, &window, [=, &window] { importPhotos(window, files, folder); });
    };
    QObject::connect(window.folders, &FolderPane::filesDropped, &window, importSoon);
    QObject::connect(window.photos, &PhotoPane::filesDropped, &window,
                     [=, &window](const QStringList& files) { importSoon(files, window.photos->folder()); });
}
