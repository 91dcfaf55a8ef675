#include "PhotoClipboard.h"

#include "Images.h"
#include "JobSession.h"
#include "Messages.h"
#include "Paths.h"
#include "PhotoCells.h"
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
        if (!m_photos.isEmpty() && !m_clipboard.isSame()) m_photos.clear();
        emit changed();
    });
    connect(&session, &JobSession::photoNumbersChanged, this, &PhotoClipboard::followNumbers);
}

void PhotoClipboard::clear() {
    m_photos.clear();
    emit changed();
}

// What was copied is no longer there to be copied, or has other names.
void PhotoClipboard::followNumbers(const QHash<int, int>& numbers) {
    const ProjectDatabase& job = m_session.database();
    const QString folder = job.GetDataFolder() + '/';
    QList<PicInfo3> photos;
    bool isOther = false;
    for (const PicInfo3& photo : std::as_const(m_photos)) {
        if (!numbers.contains(photo.picid) || !photo.PicFullFileName.startsWith(folder)) {
            photos << photo;
            continue;
        }
        isOther = true;
        if (const int number = numbers.value(photo.picid))
            photos +=
                attemptOr(QList<PicInfo3>(), [&] { return mdlLXDBPicInfoData::GetPicInfos(job, {number}); });
    }
    if (!isOther) return;
    m_photos = photos;
    emit changed();
}

void PhotoClipboard::copy() {
    const QList<int> selection = m_pane.selection();
    if (selection.isEmpty()) return Messages::warn(m_pane.window(), "写真が選択されていません。");
    const PointerHourglass hourglass;
    QList<PicInfo3> photos;
    if (!basErrTrap::reported(
            [&] { photos = mdlLXDBPicInfoData::GetPicInfos(m_session.database(), selection); }))
        return;

    auto* data = new PictureData(photos.value(0));
    QList<QUrl> files;
    QByteArray forFolderWindows = "copy";
    for (const PicInfo3& photo : std::as_const(photos)) {
        if (!mdlLXCommon::IsInJob(photo.PicFullFileName)) continue;
        files << QUrl::fromLocalFile(Paths::resolve(photo.PicFullFileName));
        forFolderWindows += '\n' + files.last().toEncoded();
    }
    data->setUrls(files);
    data->setData("x-special/gnome-copied-files", forFolderWindows); // some ask for nothing else
    if (m_pane.viewMode() >= PhotoPane::Details) m_cells.copy(*data);
    ClipboardState::mark(*data);
    QGuiApplication::clipboard()->setMimeData(data);
    m_clipboard.remember();
    m_photos = photos;
    emit changed();
}

void PhotoClipboard::paste() {
    const int folder = m_pane.folder();
    if (m_photos.isEmpty() || !m_pane.showsFolder() || folder == mdlLXConst::WholeJob) return;
    PhotoPaste paste(m_session, m_pane.window(), "写真の貼り付け");
    constexpr int most = 10; // without a word
    if (m_photos.size() > most)
        paste.showProgress("写真のコピーを作成しています...", "写真の貼り付けを中止しますか？",
                           int(m_photos.size()));
    // Whatever is copied meanwhile, here or in another program, ends the list.
    paste.run([photos = std::as_const(m_photos), folder](PhotoCopies& copies) {
        for (const PicInfo3& photo : photos)
            if (!copies.add(photo, folder)) return;
    });
    emit m_session.photosChanged(folder);
    m_pane.select(paste.added());
    paste.tellMissing();
}
