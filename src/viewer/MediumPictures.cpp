/*
 * Gives the picture loader work that yields a photo's picture in a wanted size. source() settles
 * at once which files to use and packs their paths into a Request, so that the returned work no
 * longer touches the medium. read() prefers a kept thumbnail, turns to the photo otherwise and
 * saves the thumbnails made from it. load() paints a reason when no picture comes of it.
 */
#include "MediumPictures.h"

#include "Failure.h"
#include "FileHandle.h"
#include "Images.h"
#include "OpenMedium.h"

#include <QFile>
#include <QGuiApplication>
#include <QMutex>
#include <QPainter>

#include <algorithm>
#include <sys/mman.h>
#include <sys/stat.h>

namespace {

struct Request {
    QString photo; // on the medium; empty when it isn't at hand
    int disc;      // that has to be put in for it; 0 when it lacks the file
    QString small, medium;
    QSize size;
};

// Discs are slow, and slower when they must seek: one file at a time comes into memory, as a whole, and is
// decoded from there.
void bringIn(const QString& path) {
    // This is 67108864 bytes, or 64 MiB. Larger, empty or unreadable files are passed over without
    // an error, since this step only prepares the decoding, which opens the path itself.
    constexpr off_t largest = 64 << 20;
    static QMutex drive;
    const QMutexLocker lock(&drive);
    const FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDONLY);
    struct stat status;
    if (!file || fstat(file.get(), &status) != 0 || status.st_size == 0 || status.st_size > largest) return;
    const size_t size = size_t(status.st_size);
    // MAP_POPULATE reads the file ahead into the system's page cache. The pages can stay there
    // after munmap(), which is why the mapping is dropped at once.
    void* content = mmap(nullptr, size, PROT_READ, MAP_PRIVATE | MAP_POPULATE, file.get(), 0);
    if (content != MAP_FAILED) munmap(content, size);
}

// True only when size fits in both directions: for a picture of 160 x 120, a size of 100 x 100 is
// enough, while 200 x 100 is cut to 160 x 100 and so differs.
bool isEnough(QSize picture, QSize size) {
    return size.boundedTo(picture) == size;
}

// In the place of a picture that can't be shown: why.
QImage explained(const QString& reason, QSize size) {
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(Qt::white);
    QPainter painter(&picture);
    QFont font = QGuiApplication::font();
    // A tenth of the width within limits: 160 gives 16, 50 gives 9 and 400 gives 24.
    font.setPixelSize(std::clamp(size.width() / 10, 9, 24));
    painter.setFont(font);
    painter.setPen(QColor(96, 96, 96));
    painter.drawRect(picture.rect().adjusted(0, 0, -1, -1));
    painter.drawText(picture.rect(), Qt::AlignCenter, reason);
    return picture;
}

QImage read(const Request& request) {
    const bool isLarge = !isEnough(Images::MediumThumbnail, request.size);
    const QString& kept = isEnough(Images::SmallThumbnail, request.size) ? request.small : request.medium;
    if (!isLarge || request.photo.isEmpty()) {
        const QImage picture = Images::load(kept, request.size);
        // Without a photo to turn to, even a null picture is returned here, and load() then
        // explains it.
        if (!picture.isNull() || request.photo.isEmpty()) return Images::enlarged(picture, request.size);
    }
    bringIn(request.photo);
    const int turns = Images::quarterTurnsOf(request.photo);
    if (isLarge) return Images::enlarged(Images::load(request.photo, request.size, turns), request.size);

    Images::Thumbnails made = Images::thumbnails(request.photo);
    if (made.medium.isNull()) return {};
    // Turning comes before fitting, because a quarter turn swaps width and height.
    made.medium = Images::fitted(Images::turned(made.medium, turns), Images::MediumThumbnail);
    made.small = Images::fitted(Images::turned(made.small, turns), Images::SmallThumbnail);
    attempt([&] { Images::saveThumbnail(made.medium, request.medium); });
    attempt([&] { Images::saveThumbnail(made.small, request.small); });
    return Images::fitted(kept == request.small ? made.small : made.medium, request.size);
}

QImage load(const Request& request) {
    const QImage picture = read(request);
    if (!picture.isNull()) return picture;
    return explained(!request.photo.isEmpty() ? "表示できない\nファイルです"
                     : request.disc > 0       ? QString("ディスク %1 の\n写真です").arg(request.disc)
                                              : "ファイルが\nありません",
                     request.size);
}

} // namespace

// The returned function holds a reference, so the medium must outlive it. The work inside holds
// only a file name and a size.
PictureLoader::Source MediumPictures::previews(const OpenMedium& medium) {
    return [&medium](qint64 id, QSize size) -> PictureLoader::Work {
        if (!medium.isOpen()) return {};
        return [file = medium.workFile(QString::number(id) + ".TNM"), size] {
            return Images::enlarged(Images::load(file, size), size);
        };
    };
}

PictureLoader::Source MediumPictures::source(OpenMedium& medium) {
    return [&medium](qint64 id, QSize size) -> PictureLoader::Work {
        if (!medium.isOpen()) return {};
        const QString name = QString::number(id);
        Request request{{}, 0, medium.workFile(name + ".TNS"), medium.workFile(name + ".TNM"), size};
        const bool isKept = isEnough(Images::MediumThumbnail, size) && QFile::exists(request.medium);
        // The photo is looked for only when no medium thumbnail will do, and a disc is asked for
        // only when that search finds nothing.
        if (!isKept) request.photo = medium.findPhoto(int(id));
        if (!isKept && request.photo.isEmpty()) request.disc = medium.wantDiscOf(int(id));
        return [request] { return load(request); };
    };
}
