// Panoramas out of the photos of the list.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "JobFile.h"
#include "LXPANO8.h"
#include "MainFormView.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "mdlCreateObject.h"
#include "mdlLXDBPicInfoData.h"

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

// The panorama lies beside the first of its photos, and has its date, whoever told it. When that photo is
// gone, it comes where the user is.
static bool import(CommandContext& context, const QString& panorama, const QString& firstPhoto) {
    ProjectDatabase& job = context.session.database();
    int folder = context.folders->currentFolder();
    QString date;
    for (Query photo(job.RequireConnection(),
                     "SELECT FolderID2, ShootDate FROM tPicInfo WHERE PicFileName = ?",
                     {QFileInfo(firstPhoto).fileName()});
         photo.next();) {
        folder = photo.number(0);
        date = photo.text(1);
    }
    context.panes->setView(MainView::FolderList); // where it will be seen
    if (!ImportPhotos(context, {panorama}, folder)) return false;
    const int made = context.photos->selection().value(0);
    if (!date.isEmpty() && mdlLXDBPicInfoData::SetShootDate(job, made, date))
        emit context.session.photoChanged(made);
    return true;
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
                             taken = import(context, file, firstPhoto);
                         });
        (*maker)->Start(context.window, selectedPhotos(context));
    });
    QObject::connect(&context.session, &JobSession::closed, &context, [=] { maker->reset(); });
}
