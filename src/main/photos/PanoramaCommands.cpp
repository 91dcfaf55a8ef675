// Panoramas out of the photos of the list.
#include "CommandHandlers.h"
#include "FolderPane.h"
#include "JobFile.h"
#include "LXPANO8.h"
#include "MainFormView.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "mdlCreateObject.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"

#include <QHash>

#include <memory>

// What the job knew of the photos when they were chosen, by their files: the first one may be gone when the
// panorama is finished, and its number be another's.
struct Origin {
    int photo = 0; // 0: gone
    QString date;
};
using Origins = QHash<QString, Origin>;

// The selected photos whose files are there, as the list shows them.
static QList<LXPANO8::Photo> selectedPhotos(const CommandContext& context, Origins& origins) {
    QList<LXPANO8::Photo> photos;
    for (const int id : context.photos->selection()) {
        const PicFile* photo = context.photos->file(id);
        const QString file =
            photo ? JobFile::find(context.session.database().GetPicFolder(), photo->FileName) : QString();
        if (file.isEmpty()) continue;
        photos << LXPANO8::Photo{file, photo->Rotate};
        origins[file] = {
            id, mdlLXDBPicInfoData::GetColumn(context.session.database(), id, "ShootDate").toString()};
    }
    return photos;
}

// The panorama lies beside the first of its photos, and has its date, whoever told it. When that photo is
// gone or in the dustbin, it comes where the user is.
static bool import(CommandContext& context, const QString& panorama, const Origin& first) {
    ProjectDatabase& job = context.session.database();
    int folder = context.folders->currentFolder();
    QString date = first.date;
    for (Query photo(job.RequireConnection(), "SELECT FolderID2, ShootDate FROM tPicInfo WHERE PicInfoID = ?",
                     {first.photo});
         photo.next();) {
        if (photo.number(0) != mdlLXConst::Dustbin) folder = photo.number(0);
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
    const auto origins = std::make_shared<Origins>();
    context.handle("IDM_PANORAMA", [=, &context] {
        *maker = mdlCreateObject::CreatePanoramaMaker();
        if (!*maker) return;
        QObject::connect(
            maker->get(), &Maker::AbsorbPasteFileName, &context,
            [=, &context](QList<LXPANO8::Photo>& photos) { photos = selectedPhotos(context, *origins); });
        QObject::connect(maker->get(), &Maker::AddPicture, &context,
                         [=, &context](const QString& file, const QString& firstPhoto, bool& taken) {
                             taken = import(context, file, origins->value(firstPhoto));
                         });
        origins->clear();
        (*maker)->Start(context.window, selectedPhotos(context, *origins));
    });
    QObject::connect(&context.session, &JobSession::photoNumbersChanged, &context,
                     [=](const QHash<int, int>& numbers) {
                         for (Origin& origin : *origins)
                             origin.photo = numbers.value(origin.photo, origin.photo);
                     });
    QObject::connect(&context.session, &JobSession::closed, &context, [=] { maker->reset(); });
}
