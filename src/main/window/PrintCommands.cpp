// What the main window prints: thumbnail sheets and the cover, with their page setup and that of albums.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "LXPRTSY8.h"
#include "LendJob.h"
#include "frmAlbumEdit.h"
#include "mdlCreateObject.h"

#include <algorithm>
#include <memory>

using LXPRTSY8::JobKind;
using LXPRTSY8::Photos;

void addPrintCommands(CommandContext& context) {
    // Without the library none of the ids below gets a handler.
    if (!mdlCreateObject::IsInstalled("LXPRTSY8")) return;

    using Task = std::function<void(LXPRTSY8::Print&)>;
    // One object is made when it is first needed, and kept.
    const auto print = std::make_shared<std::unique_ptr<LXPRTSY8::Print>>();
    // The handlers outlive this function. They share print and copy the task, but only refer to
    // context, which must therefore live as long as they do.
    const auto add = [&context, print](const QString& id, const Task& task) {
        context.handle(id, [&context, print, task] {
            // If creation gives null, the pointer stays empty and the next command tries again.
            if (!*print) *print = mdlCreateObject::CreatePrintSystem();
            lendJob(context, print->get(), [&](LXPRTSY8::Print& library, const JobSession::HandOver& job) {
                // Set on each run, because the kept object may still hold the file of an earlier
                // job.
                library.DataFile = job.file();
                task(library);
            });
        });
    };
    const auto addThumbnails = [&](const QString& id, Photos photos) {
        // photos is copied, since the parameter is gone when the command runs. The folder is asked
        // for only then, so it is the one current at that moment.
        add(id, [&context, photos](LXPRTSY8::Print& library) {
            library.ShowPreview(context.window, JobKind::Thumbnails, context.folders->currentFolder(),
                                photos);
        });
    };

    add("IDM_JACKET", [&](LXPRTSY8::Print& library) { library.ShowPreview(context.window, JobKind::Cover); });
    addThumbnails("IDM_THUMBNAILA", Photos::OfFolderTree);
    addThumbnails("IDM_THUMBNAILB", Photos::OfFolder);
    add("PAGESET_ALBUM", [&](LXPRTSY8::Print& library) {
        // Nested children are searched too, but an album editor that exists and is hidden doesn't
        // count.
        const bool isEdited =
            std::ranges::any_of(context.window->findChildren<frmAlbumEdit*>(), &QWidget::isVisible);
        library.ShowPageSet(context.window, isEdited ? JobKind::EditedAlbum : JobKind::Album);
    });
    add("PAGESET_THUMBNAIL",
        [&](LXPRTSY8::Print& library) { library.ShowPageSet(context.window, JobKind::Thumbnails); });
}
