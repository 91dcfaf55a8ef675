/*
 * Copies the selected photos to the clipboard and pastes them into the folder that is shown.
 * copy() offers other programs a picture and files, and keeps the records in m_photos. paste()
 * takes only that list, so it is dropped once the clipboard holds something else. When photos are
 * renumbered or revised, followNumbers() reads their records again and leaves the measuring of
 * their files for later.
 */
#include "PhotoClipboard.h"

#include "Images.h"
#include "JobSession.h"
#include "Messages.h"
#include "Paths.h"
#include "PhotoCells.h"
#include "PhotoFolders.h"
#include "PhotoPane.h"
#include "PhotoPaste.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlLXCommon.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QUrl>

namespace {

// Offers the photo as a picture too, and reads it only for a program that takes it.
class PictureData : public QMimeData {
public:
    // Path and turns are taken over now, as the data may be asked for long after the record is
    // gone.
    explicit PictureData(const PicInfo3& photo)
        : m_path(Paths::resolve(photo.PicFullFileName)), m_turns(photo.PicFileRotate) {}

    QStringList formats() const override { return QMimeData::formats() << picture; }

protected:
    QVariant retrieveData(const QString& format, QMetaType type) const override {
        return format == picture ? Images::load(m_path, {}, m_turns) : QMimeData::retrieveData(format, type);
    }

private:
    static constexpr const char* picture = "application/x-qt-image";
    QString m_path;
    int m_turns;
};

} // namespace

PhotoClipboard::PhotoClipboard(JobSession& session, PhotoPane& pane, PhotoCells& cells)
    : QObject(&pane), m_session(session), m_pane(pane), m_cells(cells) {
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, [this] {
        // Setting the clipboard in copy() may come through here too, while m_photos still holds
        // the previous list.
        if (!m_photos.isEmpty() && !m_clipboard.isSame()) m_photos.clear();
        emit changed();
    });
    connect(&session, &JobSession::photoNumbersChanged, this, &PhotoClipboard::followNumbers);
    connect(&session, &JobSession::photoChanged, this, [this](int photo) {
        // The number stays the same, but the record is read anew.
        followNumbers({{photo, photo}});
    });
    connect(&session, &JobSession::photosRevised, this, [this](const QList<int>& photos) {
        QHash<int, int> same;
        for (const int photo : photos)
            same[photo] = photo;
        followNumbers(same);
    });
}

QList<CopiedPhoto> PhotoClipboard::read(const ProjectDatabase& job, const QList<int>& photos) {
    // Holds one state of the job for all the reads below.
    const Snapshot state(job.RequireConnection());
    QList<CopiedPhoto> copied;
    for (PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(job, photos)) {
        PhotoFolders::TakeFromDustbin(job, photo);
        copied << CopiedPhoto{.photo = photo};
    }
    return copied;
}

// Not while the job is read: a slow server takes long to tell of many files, and others couldn't store.
void PhotoClipboard::measure() {
    for (CopiedPhoto& copied : m_photos)
        if (copied.size == 0) copied = CopiedPhoto::of(copied.photo);
}

void PhotoClipboard::clear() {
    // The clipboard keeps its data for other programs.
    m_photos.clear();
    emit changed();
}

// What was copied has other names by now, or is gone.
void PhotoClipboard::followNumbers(const QHash<int, int>& numbers) {
    const ProjectDatabase& job = m_session.database();
    const QString folder = job.GetDataFolder() + '/';
    const auto isConcerned = [&](const CopiedPhoto& copied) {
        // A photo of another job may have the same number, so its path must count too. The slash
        // keeps "/jobs/A" from matching "/jobs/AB".
        return numbers.contains(copied.photo.picid) && copied.photo.PicFullFileName.startsWith(folder);
    };
    QList<int> present;
    // With 5 now 7 and 8 deleted (0), this gathers 7 and 0. Photo 5 is then looked up under 7, and
    // photo 8 loses its file name when nothing is found under 0.
    for (const CopiedPhoto& copied : std::as_const(m_photos))
        if (isConcerned(copied)) present << numbers.value(copied.photo.picid);
    if (present.isEmpty()) return;
    QHash<int, CopiedPhoto> now;
    attempt([&] {
        for (const CopiedPhoto& copied : read(job, present))
            now[copied.photo.picid] = copied;
    });
    for (CopiedPhoto& copied : m_photos) {
        if (!isConcerned(copied)) continue;
        const auto found = now.constFind(numbers.value(copied.photo.picid));
        if (found != now.constEnd())
            copied = *found;
        else
            copied.photo.PicFullFileName.clear(); // left out when it is pasted, and named
    }
    // Records read anew have no size yet; paste() finishes this request before it uses them.
    m_measuring.request();
    emit changed();
}

void PhotoClipboard::copy() {
    const QList<int> selection = m_pane.selection();
    if (selection.isEmpty()) return Messages::warn(m_pane.window(), "写真が選択されていません。");
    const PointerHourglass hourglass;
    QList<CopiedPhoto> photos;
    // After a failure the clipboard and the earlier list stay as they were.
    if (!basErrTrap::reported([&] { photos = read(m_session.database(), selection); })) return;

    // Only the first photo is offered as a picture; the files below stand for the whole selection.
    auto* data = new PictureData(photos.value(0).photo);
    QList<QUrl> files;
    QByteArray forFolderWindows = "copy";
    for (CopiedPhoto& copied : photos) {
        copied = CopiedPhoto::of(copied.photo);
        const QString& file = copied.photo.PicFullFileName;
        // Such a photo gives other programs no file, but stays in the list for paste().
        if (!mdlLXCommon::IsInJob(file)) continue;
        files << QUrl::fromLocalFile(Paths::resolve(file));
        // Two photos give "copy", then one encoded address on each of the next two lines.
        forFolderWindows += '\n' + files.last().toEncoded();
    }
    data->setUrls(files);
    data->setData("x-special/gnome-copied-files", forFolderWindows); // some ask for nothing else
    ClipboardState::mark(*data);
    // Must come before the clipboard takes over the data.
    if (m_pane.viewMode() >= PhotoPane::Details) m_cells.copy(*data);
    QGuiApplication::clipboard()->setMimeData(data);
    // Only now may m_photos be filled: the handler for a changed clipboard would clear a list that
    // isn't remembered yet.
    m_clipboard.remember();
    m_photos = photos;
    emit changed();
}

void PhotoClipboard::paste() {
    const int folder = m_pane.folder();
    if (m_photos.isEmpty() || !m_pane.showsFolder() || folder == mdlLXConst::WholeJob) return;
    m_measuring.finish();
    PhotoPaste paste(m_session, m_pane.window(), "写真の貼り付け", "写真のコピーを作成しています...",
                     "写真の貼り付けを中止しますか？");
    QList<CopiedPhoto> photos = m_photos; // whatever is copied meanwhile, here or elsewhere, ends the list
    for (CopiedPhoto& copied : photos)
        copied.folder = folder;
    basErrTrap::reported([&] { paste.run(photos); });
    // Told after a failure as well, and before the new photos are selected. PhotoCells forgets its
    // undo steps on it, unless the session is following others.
    emit m_session.photosChanged(folder);
    m_pane.select(paste.added());
    paste.tellMissing();
}
