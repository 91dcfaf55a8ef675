// Photos for others: mailed, or copied out of the job.
#include "CSHBF.h"
#include "CommandHandlers.h"
#include "JobFile.h"
#include "Messages.h"
#include "Paths.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basGetSpecialFolder.h"
#include "basShell.h"
#include "mdlSendMail.h"

#include <QFileInfo>

#include <functional>
#include <optional>

using namespace basGetSpecialFolder;

// Nothing when the user gives up.
static std::optional<QString> chooseFolder(QWidget* owner) {
    CSHBF dialog;
    dialog.Title = "写真ファイルをコピーするフォルダを選択してください。";
    dialog.Flags = CSHBF::FileSystemOnly | CSHBF::NewDialogStyle;
    dialog.RootID = -1;
    dialog.Path = GetSpecialFolder(CSIDL_PERSONAL);
    const QString folder = dialog.Show(owner);
    // An empty path from the dialog is taken as giving up, which ends the copying without a
    // message.
    return folder.isEmpty() ? std::nullopt : std::optional(folder);
}

// The target is asked for only once there are files to copy, so nobody chooses a folder in vain.
static void copyPhotosOut(const CommandContext& context,
                          const std::function<std::optional<QString>()>& target) {
    const auto warn = [&](const QString& text) { Messages::warn(context.window, text, "写真のコピー"); };
    const QList<int> photos = context.photos->selection();
    if (photos.isEmpty()) return warn("コピーする写真が選択されていません");
    QStringList files;
    for (const int id : photos) {
        const PicFile* photo = context.photos->file(id);
        // Photos without an entry or a file are left out without a word: of five with two files
        // missing, three are copied.
        const QString file =
            photo ? JobFile::find(context.session.database().GetPicFolder(), photo->FileName) : QString();
        if (!file.isEmpty()) files << file;
    }
    if (files.isEmpty()) return warn("コピーする写真ファイルが取得できませんでした。");
    const std::optional<QString> folder = target();
    if (!folder) return;
    // The resolved path serves this check only; the copying gets the folder as it was given.
    if (!QFileInfo(Paths::resolve(*folder)).isDir())
        return warn("コピー先のフォルダのパスが取得できませんでした。");
    constexpr int silent = 10; // so many are copied in a moment
    // Ten files still count as few, eleven do not.
    basShell::ShellCopyFiles(files, *folder, files.size() <= silent, context.window,
                             "写真ファイルをコピーしています");
}

void addSendCommands(CommandContext& context) {
    context.handle("IDM_MAILTO PICFILE_SEND_MAIL", [&] {
        // Failures in mailing end here and do not leave the handler.
        basErrTrap::reported([&] {
            mdlSendMail::SendPhotoMail(context.session.database(), context.photos->selection(),
                                       context.window);
        });
    });
    context.handle("PICFILE_SEND_FOLDER",
                   [&] { copyPhotosOut(context, [&] { return chooseFolder(context.window); }); });
    const auto copyTo = [&context](Folder folder) {
        // A fixed folder always counts as chosen, so a bad path reaches the folder check and its
        // warning instead of passing for giving up.
        copyPhotosOut(context, [folder] { return GetSpecialFolder(folder); });
    };
    // Copies copyTo, a local that is gone when the command runs; the context it refers to must
    // outlive the handlers.
    context.handle("PICFILE_SEND_DESKTOP", [=] { copyTo(CSIDL_DESKTOPDIRECTORY); });
    context.handle("PICFILE_SEND_MYDOCUMENT", [=] { copyTo(CSIDL_PERSONAL); });
}
