/*
 * Changes the files of one photo and keeps the rest of the program informed. store and remove pass
 * through change, which announces the step, runs it and reports how it ended. edit lets the user
 * work on a separate file in the picture editor and hands the result to store, so an edited
 * picture takes the same path as any other.
 */
#include "PhotoFileActions.h"

#include "Images.h"
#include "JobSession.h"
#include "LXIMGED8.h"
#include "Messages.h"
#include "OwnCaptions.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basTempPath.h"
#include "mdlCreateObject.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStringConvMsg.h"

#include <QFileInfo>
#include <QTemporaryDir>

using namespace PhotoFiles;

// Whoever reads the files lets go first, and looks again afterwards.
template <typename Step>
static bool change(JobSession& session, const Place& place, Step&& step) {
    const OwnCaptions captions(session.database(), {place.photo});
    emit session.photoFilesChanging(place.photo);
    const bool isDone = [&] {
        const PointerHourglass hourglass;
        return basErrTrap::reported([&] { step(session.database()); });
    }();
    // Sent after a failure as well, because the readers let go of the files before the step and
    // have to take them up again.
    emit session.photoChanged(place.photo);
    return isDone;
}

bool PhotoFileActions::store(JobSession& session, const Place& place, const Incoming& incoming,
                             QWidget* owner) {
    TextChanges changes;
    // The step fills changes by reference; after a failure nothing may have been converted, and
    // the list is then empty.
    const bool isStored = change(
        session, place, [&](ProjectDatabase& job) { changes = PhotoFiles::store(job, place, incoming); });
    if (isStored && incoming.form == Form::Jpeg && Images::info(incoming.file).pages > 1)
        Messages::inform(owner, "このファイルには複数のページがあります。最初のページだけを取り込みました。",
                         "ファイル読み込み");
    mdlStringConvMsg::ShowStringConvMessage(changes);
    return isStored;
}

bool PhotoFileActions::remove(JobSession& session, const Place& place, bool toRecycleBin) {
    return change(session, place,
                  [&](ProjectDatabase& job) { PhotoFiles::remove(job, place, toRecycleBin); });
}

bool PhotoFileActions::canEdit(const QString& file) {
    const Images::Kind kind = Images::kindOf(file);
    return kind != Images::Kind::Unknown && !Images::isDrawing(kind) &&
           mdlCreateObject::IsInstalled("LXIMGED8");
}

// A figure that a drawing system made of several files, which belong together.
static bool isOfDrawingSystem(const QString& path) {
    QStringList extensions;
    for (const QString& member : mdlLXCommon::FileFamily(path))
        extensions << QFileInfo(member).suffix().toUpper();
    // Plan.JPG counts when Plan.DIG and also Plan.EMF or Plan.WMF belong to its family; a DIG
    // alone is not enough.
    return path.endsWith(".JPG", Qt::CaseInsensitive) && extensions.contains("DIG") &&
           (extensions.contains("EMF") || extensions.contains("WMF"));
}

void PhotoFileActions::edit(JobSession& session, const Place& place, QWidget* owner) {
    const QString path = pathOf(session.database(), place);
    // A file that is gone or lies outside the job is left alone without a message.
    if (!QFileInfo(path).isFile() || !mdlLXCommon::IsInJob(path)) return;
    if (isOfDrawingSystem(path))
        return Messages::warn(
            owner, "作図システムがインストールされていないため豆図の作成 / 編集はできません。", "略図作成");
    const auto editor = mdlCreateObject::CreateImageViewer();
    if (!editor) return;
    const qint64 size = QFileInfo(path).size();

    // The job's own file changes only together with its row.
    const QTemporaryDir folder(basTempPath::GetTempFolder() + "~tmXXXXXX");
    // The editor saves into the temporary folder, which vanishes when this function returns.
    // Whatever is to be kept must be stored before that.
    editor->SaveAs = folder.filePath("edited.JPG");
    editor->FilePath = QFileInfo(path).path();
    editor->FileTitle = QFileInfo(path).fileName();
    editor->FormCaption = "写真編集";
    // Only the photo itself has a rotation in its row; for other parts the editor's own setting
    // stays.
    if (place.part == Part::Photo)
        editor->RotateAngle =
            mdlLXDBPicInfoData::GetColumn(session.database(), place.photo, "PicFileRotate").toInt();
    Place target = place; // another program may delete the photo, and give its number to a new one
    QObject::connect(&session, &JobSession::photoNumbersChanged, editor.get(),
                     [&target](const QHash<int, int>& numbers) {
                         // A number that isn't in the table stays as it is. A deleted photo is
                         // given as 0, which is tested once the editor has closed.
                         target.photo = numbers.value(target.photo, target.photo);
                     });
    editor->ShowViewer(owner);
    if (!editor->Registed()) return;
    if (target.photo == 0) return Messages::warn(owner, "この写真は、ほかのパソコンで削除されています。");
    // The content decides the form, not the name of the file: one bit per pixel fits the black and
    // white G4, anything deeper becomes a JPEG.
    const bool isScannedDrawing = Images::info(editor->SaveAs).depth == 1;
    store(session, target,
          {.file = editor->SaveAs,
           .form = isScannedDrawing ? Form::TiffG4 : Form::Jpeg,
           .isEdited = true,
           .editedSize = size},
          owner);
}
