/*
 * Carries out what the user asks for the photos of the list, on the job's database, and tells the
 * rest of the program through signals of the session. A command usually takes the photos from the
 * pane, asks where something would be lost, runs the database step inside change(), and announces
 * the folders whose photos have changed. Deleting has two stages: photos first move to the dustbin
 * folder like to another folder, and only from there does deleteForGood() remove them and their
 * numbers.
 */
#include "PhotoActions.h"

#include "DeletePhotos.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "JsonList.h"
#include "Messages.h"
#include "Options.h"
#include "OwnCaptions.h"
#include "PhotoCells.h"
#include "PhotoFolders.h"
#include "PhotoPane.h"
#include "PhotoSort.h"
#include "PhotoTable.h"
#include "PointerHourglass.h"
#include "ProgressWindow.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basShell.h"
#include "frmConfirmDelete.h"
#include "frmPicInfoInit.h"
#include "frmSelFolder.h"
#include "frmSortOrder.h"
#include "mdlAlbumMain.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"

#include <QSet>

#include <algorithm>
#include <optional>

using mdlLXConst::Dustbin;

PhotoActions::PhotoActions(JobSession& session, PhotoPane& pane, PhotoCells& cells, QWidget* owner)
    : m_session(session), m_pane(pane), m_cells(cells), m_owner(owner) {}

// A step has no result of its own: callers let it fill a variable captured by reference, and use
// that only when true comes back.
bool PhotoActions::change(const std::function<void()>& step) {
    const PointerHourglass hourglass;
    return basErrTrap::reported(step);
}

void PhotoActions::announce(const QList<int>& folders) {
    for (const int folder : folders)
        emit m_session.photosChanged(folder);
}

// --- places ----------------------------------------------------------------------------------------------

// 種別 and 細別 that were typed belong to the folder under which they were.
bool PhotoActions::mayLoseTexts(const QList<int>& photos, int folder) {
    // If the count itself fails it is taken as 0, and the move goes on without the question.
    const int lost =
        attemptOr(0, [&] { return PhotoFolders::TypedTextsLost(m_session.database(), photos, folder); });
    return lost == 0 ||
           Messages::ask(m_owner,
                         QString("写真に入力した種別や細別など（%1 か所）が、移動すると消えます。\n"
                                 "元のフォルダへ戻しても、消えたままです。\n\n"
                                 "移動してもよろしいですか?")
                             .arg(lost),
                         "写真の移動", QMessageBox::No, QMessageBox::Warning);
}

bool PhotoActions::moveTo(const QList<int>& photos, int folder, int before) {
    if (folder != Dustbin && !mayLoseTexts(photos, folder)) return false;
    // Made before the move and alive until the method returns, so it spans the move and the
    // signals after it. For the dustbin it is given no photos, just as the question above is left
    // out.
    const OwnCaptions captions(m_session.database(), folder == Dustbin ? QList<int>() : photos);
    QList<int> changed;
    const bool done =
        change([&] { changed = PhotoFolders::MovePhotos(m_session.database(), photos, folder, before); });
    // A failed step never assigned its result, so without this line the list would be empty and
    // nothing would be announced.
    if (!done) changed = {mdlLXConst::WholeJob}; // on a full disk some may have moved
    // When the target is the folder on show, as when photos are only put in another order there,
    // announcing the folders is enough.
    if (done && folder != m_pane.folder()) emit m_session.photosRevised(photos);
    announce(changed);
    return done;
}

void PhotoActions::moveToChosenFolder() {
    const QList<int> photos = m_pane.selection();
    if (photos.isEmpty()) return Messages::warn(m_owner, "写真が選択されていません");
    // The condition tests whether a folder was chosen at all, not its number; a cancelled dialog
    // gives an empty optional.
    if (const std::optional<int> folder = frmSelFolder::choose(m_session.database(), photos.size(), m_owner))
        moveTo(photos, *folder);
}

void PhotoActions::turn(int quarterTurns) {
    const QList<int> photos = m_pane.selection();
    if (!change([&] { mdlLXDBPicInfoData::TurnPhotos(m_session.database(), photos, quarterTurns); })) return;
    m_cells.forgetSteps();
    m_session.tellOfPhotos(photos);
}

// Expects all photos of the folder on show in their new order, not just those that moved. Both
// callers start from the pane's complete list.
void PhotoActions::setOrder(const QList<int>& photos) {
    const int folder = m_pane.folder();
    if (change([&] { PhotoFolders::OrderPhotos(m_session.database().RequireConnection(), folder, photos); }))
        announce({folder});
}

void PhotoActions::moveByOne(int step) {
    // The order is saved for the pane's folder, so the list has to show one.
    if (m_pane.viewMode() != PhotoPane::Details || !m_pane.showsFolder()) return;
    QList<int> photos = m_pane.photos();
    const QList<int> selected = m_pane.selection();
    const QSet<int> selection(selected.begin(), selected.end());
    QList<bool> moves(photos.size());
    // The marks are kept by position and swapped together with the photos, so each test below sees
    // the places as they are after the swaps before it.
    for (int i = 0; i < photos.size(); ++i)
        moves[i] = selection.contains(photos[i]);

    // A block at the edge stays, the others change places with the photo before (or after) them.
    const int first = step < 0 ? 1 : int(photos.size()) - 2;
    bool changed = false;
    // Runs from the edge towards which the photos move, so that a block moves as a whole. With A B
    // C D, B and C selected and step -1, B passes A (B A C D), then C passes A (B C A D). With A
    // and B selected, B finds a marked photo before it and stays. The start at 1, or at size - 2,
    // keeps i + step inside the list; for an empty list or a single photo the loop doesn't run.
    for (int i = first; i >= 0 && i < photos.size(); i -= step) {
        if (!moves[i] || moves[i + step]) continue;
        std::swap(photos[i], photos[i + step]);
        std::swap(moves[i], moves[i + step]);
        changed = true;
    }
    if (changed) setOrder(photos);
}

void PhotoActions::sort() {
    if (m_pane.viewMode() != PhotoPane::Details || m_pane.photos().size() < 2) return;
    frmSortOrder dialog(m_owner);
    const PhotoTable* table = m_pane.table();
    // The dialog starts with the item of the column in which the user is; a column without one
    // leaves the dialog's own default.
    if (const PhotoItemInfo* info = table->itemOf(table->currentColumn())) dialog.SetDefaultID(info->viewId);
    if (dialog.exec() != QDialog::Accepted) return;
    QList<int> order;
    // Sorting only computes the order, and setOrder() saves it as a step of its own. A failure
    // here leaves the saved order untouched.
    if (!change([&] { order = PhotoSort::sorted(m_session.database(), m_pane.photos(), dialog.Keys()); }))
        return;
    setOrder(order);
    m_pane.select({}); // it only told the column, and lies anywhere now
}

// --- photo information -----------------------------------------------------------------------------------

void PhotoActions::changeInformation(bool ofFolder) {
    const ProjectDatabase& job = m_session.database();
    if (job.IsReadOnly())
        return Messages::warn(m_owner, "この工事は読み取り専用のため、写真情報を変更できません。");
    const int folder = m_pane.folder();
    // Only for the whole job and for folders numbered above TopFolder are the photos of the
    // folders below gathered; elsewhere the list itself serves as the third set.
    const bool hasBelow = folder == mdlLXConst::WholeJob || folder > mdlLXConst::TopFolder;
    const frmPicInfoInit::Photos photos{
        m_pane.selection(), m_pane.photos(),
        hasBelow ? JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), folder) : m_pane.photos()};
    // All three sets must be empty for the warning. With nothing selected in an empty folder,
    // photos in the folders below are enough to open the dialog.
    if (std::ranges::all_of(photos, &QList<int>::isEmpty))
        return Messages::warn(m_owner,
                              "変更できる写真情報が見つかりません。\n"
                              "写真または写真のあるフォルダを選択してからおこなってください。",
                              "写真情報の一括変更");
    frmPicInfoInit dialog(m_session, photos, ofFolder ? frmPicInfoInit::InFolder : frmPicInfoInit::Selected,
                          m_owner);
    if (dialog.exec() != QDialog::Accepted) return;
    // The dialog may have changed photos in folders below the one on show, so the whole job is
    // announced.
    announce({mdlLXConst::WholeJob});
}

// --- deleting --------------------------------------------------------------------------------------------

static bool usesRecycleBin() {
    // Two bins are in play: this is the one of the desktop, for files, while Dustbin is a folder
    // of the job. With the option on, files don't go to the desktop's bin.
    return !Options::isOn(Option::PicDustBin);
}

QString PhotoActions::binNotice() const {
    // The bin is promised for a fixed drive only. Whether the drive of the photos really has one
    // is tested later, in deleteForGood().
    const bool isFixed =
        basFileIO::GetDriveKind(m_session.database().GetDataFolder()) == basFileIO::DriveKind::Fixed;
    return usesRecycleBin() && isFixed ? "\r\n(削除したファイルはデスクトップのごみ箱へ移動します。)" : "";
}

// Albums that were picked by hand keep their photos, wherever these go.
QString PhotoActions::albumNotice(const QList<int>& photos) const {
    // A failed query only leaves out the notice; the question to which it belongs is still asked.
    const QStringList albums = attemptOr(
        QStringList(), [&] { return mdlAlbumMain::HandPickedAlbumsWith(m_session.database(), photos); });
    return albums.isEmpty() ? QString()
                            : "\r\n※ごみ箱へ移しても、次のアルバムには印刷されます: " + albums.join("、");
}

// Those went on printing what lies in the dustbin.
QString PhotoActions::lossNotice(const QList<int>& photos) const {
    const QStringList albums = attemptOr(
        QStringList(), [&] { return mdlAlbumMain::HandPickedAlbumsWith(m_session.database(), photos); });
    return albums.isEmpty()
               ? QString()
               : "\r\n※次のアルバムからも、写真と入力したコメントがなくなります: " + albums.join("、");
}

// Called once the user has confirmed. It doesn't go through change(): DeletePhotos() returns the
// failure together with the photos that were deleted before it, and both are needed below.
void PhotoActions::deleteForGood(const QList<int>& chosen) {
    ProjectDatabase& job = m_session.database();
    // Others may have brought some back while the user was asked.
    const QList<int> dustbin = JobFolders::GetFolderPhotoIDs(job.RequireConnection(), Dustbin);
    QList<int> photos = chosen;
    photos.removeIf(
        [there = QSet<int>(dustbin.begin(), dustbin.end())](int photo) { return !there.contains(photo); });
    if (photos.size() < chosen.size())
        Messages::warn(m_owner, "ほかのパソコンでごみ箱から戻された写真は、削除しません。");
    bool toRecycleBin = usesRecycleBin();
    if (toRecycleBin && basShell::LacksRecycleBin(job.GetPicFolder())) {
        // The first question may have been answered in the belief that the files could be fetched
        // back from the desktop, so it is asked again, with No as the default. A refusal leaves
        // all photos in the dustbin.
        if (!Messages::ask(m_owner,
                           "このドライブではデスクトップのごみ箱を使用できません。\n"
                           "写真のファイルを完全に削除してもよろしいですか?",
                           {}, QMessageBox::No, QMessageBox::Warning))
            return;
        toRecycleBin = false;
    }
    const PointerHourglass hourglass;
    // Sent for each photo while its files are still there; after DeletePhotos() it would be too
    // late to let go of them.
    for (const int photo : photos)
        emit m_session.photoFilesChanging(photo);
    const DeletedPhotos deleted = DeletePhotos(job, photos, toRecycleBin);
    QHash<int, int> numbers;
    // The new number 0 means that the photo is gone. The panorama commands, for one, keep it and
    // then find no such photo. Only photos really deleted are listed, so after a failure halfway
    // the others keep their numbers.
    for (const int photo : deleted.photos)
        numbers[photo] = 0;
    if (!numbers.isEmpty()) emit m_session.photoNumbersChanged(numbers);
    announce({m_pane.folder()});
    // Shown last, when the list has already been told of what was deleted.
    if (deleted.failure) basErrTrap::ShowErrorMessage(*deleted.failure);
}

void PhotoActions::deleteSelected(bool onlyClearsCells) {
    if (!m_pane.showsFolder() || m_pane.folder() == mdlLXConst::WholeJob) return;
    // In the detail view photos are meant only when whole rows are selected and the caller didn't
    // ask for cells; otherwise the command clears texts and no photo is touched.
    const bool isCells =
        m_pane.viewMode() == PhotoPane::Details && (onlyClearsCells || !m_pane.table()->coversWholeRows());
    if (isCells) return m_cells.clear();

    const QList<int> photos = m_pane.selection();
    if (photos.isEmpty()) return;
    const bool isDustbin = m_pane.folder() == Dustbin;
    const QString what = photos.size() == 1 ? "'" + m_pane.file(photos.first())->FileName + "' を"
                                            : QString("これら %1 個の写真を").arg(photos.size());
    if (!isDustbin) {
        if (frmConfirmDelete::ask(m_owner, what + "ごみ箱へ移してもよろしいですか?" + albumNotice(photos),
                                  frmConfirmDelete::DustBin))
            moveTo(photos, Dustbin);
        return;
    }
    if (frmConfirmDelete::ask(m_owner,
                              "ごみ箱からさらに削除されたファイルは元に戻すことはできません。\r\n\r\n" +
                                  what +
                                  "削除してもよろしいですか?\r\n※この作業は時間がかかる場合があります。" +
                                  lossNotice(photos) + binNotice(),
                              frmConfirmDelete::Delete))
        deleteForGood(photos);
}

void PhotoActions::emptyDustbin() {
    // The question counts the same list that is deleted. Photos that others put into the dustbin
    // meanwhile aren't in it and stay.
    const QList<int> photos = m_pane.photos();
    if (m_pane.folder() != Dustbin || photos.isEmpty()) return;
    if (frmConfirmDelete::ask(m_owner,
                              QString("ごみ箱内の写真 %1 個を削除してもよろしいですか?\r\n\r\n"
                                      "ごみ箱からさらに削除されたファイルは元に戻すことはできません。\r\n"
                                      "※この作業は時間がかかる場合があります。")
                                      .arg(photos.size()) +
                                  lossNotice(photos) + binNotice(),
                              frmConfirmDelete::Delete))
        deleteForGood(photos);
}

void PhotoActions::restore(bool all) {
    const QList<int> photos = all ? m_pane.photos() : m_pane.selection();
    if (m_pane.folder() != Dustbin || photos.isEmpty()) return;
    const QString title = all ? "全ての写真を元に戻す" : "写真を元に戻す";
    const QString question =
        all ? "ごみ箱内の全ての写真について、削除する前のフォルダへ戻します。\r\n\r\n"
              "全ての写真を元のフォルダに戻してもよろしいですか?"
            : QString("ごみ箱内の選択した写真について、削除する前のフォルダへ戻します。\r\n\r\n"
                      "これら %1 個の写真を元のフォルダに戻してもよろしいですか?")
                  .arg(photos.size());
    if (!Messages::ask(m_owner, question, title)) return;

    QList<int> folders;
    if (!change([&] { folders = PhotoFolders::RestorePhotos(m_session.database(), photos); })) return;
    // Both ends have changed: the folders that got photos back, and the dustbin that lost them.
    announce(folders << Dustbin);
    // Read from the pane after the announcement, so this relies on the list having been renewed by
    // the signal. If two of five photos are still in it, those couldn't be restored, and the user
    // is told.
    const QList<int> left = m_pane.photos();
    if (std::ranges::any_of(photos, [&](int photo) { return left.contains(photo); }))
        Messages::inform(m_owner,
                         "ごみ箱内の写真について、元のフォルダの情報が認識できないため、"
                         "元のフォルダへ戻せない写真がありました。\r\n"
                         "戻せなかった写真については、お手数ですが手動で元の場所へ移動してください。",
                         "写真を元に戻す");
    m_pane.select({});
}

// What goes along with a folder, and can't be brought back: photos in the dustbin have lost theirs.
static QString lossWithFolder(const Database& job, int folder, qsizetype photos) {
    // The folder itself is among these ids, hence the - 1 below: four ids mean three folders
    // underneath.
    const QList<int> folders = JobFolders::GetFolderTreeIDs(job, folder);
    QString notice;
    if (folders.size() > 1)
        notice += QString("\r\n※その下のフォルダ %1 個も削除します。").arg(folders.size() - 1);
    if (photos > 0)
        notice += QString("\r\n※写真 %1 枚は、ごみ箱から元のフォルダへ戻せなくなります。").arg(photos);
    // The ids travel as one JSON array in a single parameter, however many there are. A count of 0
    // adds no notice.
    if (const int albums =
            job.number("SELECT count(*) FROM tAlbumInfo WHERE FolderID IN (SELECT value FROM json_each(?))",
                       {jsonOf(folders)}))
        notice +=
            QString("\r\n※フォルダのアルバム %1 冊も、入力したコメントと一緒に削除します。").arg(albums);
    return notice;
}

void PhotoActions::deleteFolder(int folder) {
    if (folder <= 0) return;
    ProjectDatabase& job = m_session.database();
    const Database& database = job.RequireConnection();
    const QList<int> photos = JobFolders::GetFolderTreePhotoIDs(database, folder);
    const QString name =
        "フォルダ '" +
        JobFolders::GetFolderName(database, folder, JobFolders::GetFolderLevel(database, folder)) +
        "' を削除し";
    const QString besides = lossWithFolder(database, folder, photos.size());
    // An empty folder gets a plain question. With photos in the tree, the question also names the
    // albums that keep them, and No is the default.
    const bool confirmed =
        photos.isEmpty()
            ? frmConfirmDelete::ask(m_owner, name + "てもよろしいですか?" + besides, frmConfirmDelete::Delete,
                                    "フォルダ削除の確認")
            : frmConfirmDelete::ask(m_owner,
                                    name + "、フォルダ内の写真をごみ箱へ移してもよろしいですか?" + besides +
                                        albumNotice(photos),
                                    frmConfirmDelete::DustBin, "フォルダ削除の確認", QMessageBox::No);
    if (!confirmed) return;
    // The answer was given for the photos read before the question. The lists are compared with
    // their order, so a mere reordering by someone else stops the deletion too.
    if (JobFolders::GetFolderTreePhotoIDs(database, folder) != photos)
        return Messages::warn(m_owner, "フォルダの写真は、ほかのパソコンで変更されています。\n"
                                       "内容を確認してから、もう一度削除してください。");

    const JobSession::Busy busy(m_session); // the progress window turns the loop
    std::optional<ProgressWindow> progress;
    // Up to 50 photos go without a window; from 51 on it is shown.
    if (photos.size() > 50) progress.emplace(m_owner, "写真をごみ箱に移動しています...");
    bool isDeleted = false;
    change([&] {
        NoProgress none;
        // The two branches have different types; the cast to their common base lets the
        // conditional yield one reference.
        isDeleted =
            PhotoFolders::DeleteFolder(job, folder, progress ? static_cast<Progress&>(*progress) : none);
    });
    // The window closes before the signals make others load their data anew.
    progress.reset();
    if (isDeleted) emit m_session.photosRevised(photos);
    // Sent after a failure as well, so that the tree shows what the database holds now; isDeleted
    // stays false both when the step threw and when DeleteFolder() refused.
    emit m_session.foldersChanged();
    announce({Dustbin});
}
