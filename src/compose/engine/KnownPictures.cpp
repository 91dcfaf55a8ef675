/*
 * Files are first sorted out by their exact size, and only those of equal size are opened to
 * compare a block of 32768 bytes.
 */
#include "KnownPictures.h"

#include "FileAccess.h"

#include <QDirIterator>
#include <QFile>
#include <QFileInfo>

#include <algorithm>

static QByteArray middleOf(const QString& path) {
    constexpr qint64 size = 1 << 15;
    QFile file(path);
    // Centres the block: 100000 bytes are read from 33616 to 66384, a shorter file from 0.
    if (!FileAccess::openPlain(file) || !file.seek(std::max<qint64>(0, (file.size() - size) / 2))) return {};
    return file.read(size);
}

KnownPictures::KnownPictures(const QString& photoFolder) {
    for (QDirIterator file(photoFolder, QDir::Files); file.hasNext();) {
        file.next();
        m_files.insert(file.fileInfo().size(), file.filePath());
    }
}

KnownPictures::KnownPictures(const QStringList& files) {
    for (const QString& file : files)
        m_files.insert(QFileInfo(file).size(), file);
}

bool KnownPictures::has(const QString& picture) const {
    const auto [first, last] = m_files.equal_range(QFileInfo(picture).size());
    if (first == last) return false;
    const QByteArray middle = middleOf(picture);
    // Without this test, an unreadable picture would equal any unreadable file of its size.
    return !middle.isEmpty() &&
           std::any_of(first, last, [&](const QString& file) { return middleOf(file) == middle; });
}
