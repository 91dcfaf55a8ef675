// Panoramas out of the photos of the list.
#include "CommandHandlers.h"
#include "Failure.h"
#include "FolderPane.h"
#include "JobFile.h"
#include "LXPANO8.h"
#include "MainFormView.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "mdlCreateObject.h"

#include <QFileInfo>

#include <memory>

// The selected photos whose files are there, as the list shows them.
static QList<LXPANO8::Photo> selectedPhotos(const CommandContext& context) {
    QList<LXPANO8::Photo> photos;
    for (const int id : context.photos->selection()) {
        const PicFile* photo = context.photos->file(id);
        const QString file =
            photo ? JobFile::find(context.session.database().GetPicFolder(), photo->FileName) : QString();
        if (!file.isEmpty()) photos << LXPANO8::Photo{file, photo->Rotate};
    }
    return photos;
}

// Where the photo lies that the file belongs to; without one where the user is.
static int folderOf(const CommandContext& context, const QString& file) {
    const QVariant folder = attemptOr(QVariant(), [&] {
        return context.session.database().RequireConnection().value(
            "SELECT FolderID2 FROM tPicInfo WHERE PicFileName = ?", {QFileInfo(file).fileName()});
    });
    return folder.isValid() ? folder.toInt() : context.folders->currentFolder();
}

void addPanoramaCommands(CommandContext& context) {
    if (!mdlCreateObject::IsInstalled("LXPANO8")) return;
    using Maker = LXPANO8::CreatePanorama;
    const auto maker = std::make_shared<std::unique_ptr<Maker>>(); // its window stays open beside the list
    context.handle("IDM_PANORAMA", [=, &context] {
        *maker = mdlCreateObject::CreatePanoramaMaker();
        if (!*maker) return;
        QObject::connect(maker->get(), &Maker::AbsorbPasteFileName, &context,
                         [&](QList<LXPANO8::Photo>& photos) { photos = selectedPhotos(context); });
        QObject::connect(maker->get(), &Maker::AddPicture, &context,
                         [&](const QString& file, const QString& firstPhoto, bool& taken) {
                             const int folder = folderOf(context, firstPhoto);
                             context.panes->setView(MainView::FolderList); // where it will be seen
                             taken = ImportPhotos(context, {file}, folder);
                         });
        (*maker)->Start(context.window, selectedPhotos(context));
    });
    QObject::connect(&context.session, &JobSession::closed, &context, [=] { maker->reset(); });
}
