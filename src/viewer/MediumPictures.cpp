#include "MediumPictures.h"

#include "Failure.h"
#include "FileHandle.h"
#include "Images.h"
#include "OpenMedium.h"

#include <QFile>
#include <QMutex>

#include <sys/mman.h>
#include <sys/stat.h>

namespace {

struct Request {
    QString photo; // on the medium; empty when it isn't at hand
    QString small, medium;
    QSize size;
};

// Discs are slow, and slower when they must seek: one file at a time comes into memory, as a whole, and is
// decoded from there.
void bringIn(const QString& path) {
    constexpr off_t largest = 64 << 20;
    static QMutex drive;
    const QMutexLocker lock(&drive);
    const FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDONLY);
    struct stat status;
    if (!file || fstat(file.get(), &status) != 0 || status.st_size == 0 || status.st_size > largest) return;
    const size_t size = size_t(status.st_size);
    void* content = mmap(nullptr, size, PROT_READ, MAP_PRIVATE | MAP_POPULATE, file.get(), 0);
    if (content != MAP_FAILED) munmap(content, size);
}

bool isEnough(QSize picture, QSize size) {
    return size.boundedTo(picture) == size;
}

QImage load(const Request& request) {
    const bool isLarge = !isEnough(Images::MediumThumbnail, request.size);
    const QString& kept = isEnough(Images::SmallThumbnail, request.size) ? request.small : request.medium;
    if (!isLarge || request.photo.isEmpty()) {
        const QImage picture = Images::load(kept, request.size);
        if (!picture.isNull() || request.photo.isEmpty()) return Images::enlarged(picture, request.size);
    }
    bringIn(request.photo);
    const int turns = Images::quarterTurnsOf(request.photo);
    if (isLarge) return Images::enlarged(Images::load(request.photo, request.size, turns), request.size);

    Images::Thumbnails made = Images::thumbnails(request.photo);
    if (made.medium.isNull()) return {};
    made.medium = Images::fitted(Images::turned(made.medium, turns), Images::MediumThumbnail);
    made.small = Images::fitted(Images::turned(made.small, turns), Images::SmallThumbnail);
    attempt([&] { Images::saveThumbnail(made.medium, request.medium); });
    attempt([&] { Images::saveThumbnail(made.small, request.small); });
    return Images::fitted(kept == request.small ? made.small : made.medium, request.size);
}

} // namespace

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
        Request request{{}, medium.workFile(name + ".TNS"), medium.workFile(name + ".TNM"), size};
        const bool isKept = isEnough(Images::MediumThumbnail, size) && QFile::exists(request.medium);
        if (!isKept) request.photo = medium.findPhoto(int(id));
        return [request] { return load(request); };
    };
}
