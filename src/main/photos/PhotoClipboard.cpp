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
    connect(&session, &JobSession::photoChanged, this, [this](int photo) {
        followNumbers({{photo, photo}});
    });
}

QList<PhotoClipboard::Copied> PhotoClipboard::read(const ProjectDatabase& job, const QList<int>& photos) {
    QList<Copied> copied;
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(job, photos))
        copied << Copied{photo, FileStamp::of(photo.PicFullFileName)};
    return copied;
}

void PhotoClipboard::clear() {
    m_photos.clear();
    emit changed();
}

// What was copied has other names by now, or is gone.
void PhotoClipboard::followNumbers(const QHash<int, int>& numbers) {
    const ProjectDatabase& job = m_session.database();
    const QString folder = job.GetDataFolder() + '/';
    QList<Copied> photos;
    bool isOther = false;
    for (const Copied& copied : std::as_const(m_photos)) {
        if (!numbers.contains(copied.photo.picid) || !copied.photo.PicFullFileName.startsWith(folder)) {
            photos << copied;
            continue;
        }
        isOther = true;
        if (const int number = numbers.value(copied.photo.picid)) {
            photos += attemptOr(QList<Copied>(), [&] { return read(job, {number}); });
            continue;
        }
        photos << copied;
        photos.last().photo.PicFullFileName.clear(); // left out when it is pasted, and named
    }
    if (!isOther) return;
    m_photos = photos;
    emit changed();
}

void PhotoClipboard::copy() {
    const QList<int> selection = m_pane.selection();
    if (selection.isEmpty()) return Messages::warn(m_pane.window(), "写真が選択されていません。");
    const PointerHourglass hourglass;
    QList<Copied> photos;
    if (!basErrTrap::reported([&] { photos = read(m_session.database(), selection); })) return;

    auto* data = new PictureData(photos.value(0).photo);
    QList<QUrl> files;
    QByteArray forFolderWindows = "copy";
    for (const auto& [photo, file] : std::as_const(photos)) {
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
        for (auto [photo, file] : photos) {
            if (FileStamp::of(photo.PicFullFileName) != file)
                photo.PicFullFileName.clear(); // left out, and named
            if (!copies.add(photo, folder)) return;
        }
    });
    emit m_session.photosChanged(folder);
    m_pane.select(paste.added());
    paste.tellMissing();
}
