// Panoramas out of the photos of the list.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "JobFile.h"
#include "LXPANO8.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "mdlCreateObject.h"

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

void addPanoramaCommands(CommandContext& context) {
    if (!mdlCreateObject::IsInstalled("LXPANO8")) return;
    using Maker = LXPANO8::CreatePanorama;
    const auto maker = std::make_shared<std::unique_ptr<Maker>>(); // its window stays open beside the list
    context.handle("IDM_PANORAMA", [=, &context] {
        *maker = mdlCreateObject::CreatePanoramaMaker();
        if (!*maker) return;
        QObject::connect(maker->get(), &Maker::AbsorbPasteFileName, &context,
                         [&](QList<LXPANO8::Photo>& photos) { photos = selectedPhotos(context); });
        QObject::connect(maker->get(), &Maker::AddPicture, &context, [&](const QString& file, bool& taken) {
            taken = ImportPhotos(context, {file}, context.folders->currentFolder());
        });
        (*maker)->Start(context.window, selectedPhotos(context));
    });
    QObject::connect(&context.session, &JobSession::closed, &context, [=] { maker->reset(); });
}
