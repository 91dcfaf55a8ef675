/*
 * Puts photo numbers into drag data behind a tag and takes them out again only if the tag matches;
 * paths of files come from the URLs.
 */
#include "PhotoDrag.h"

#include "mdlMain.h"

#include <QFileInfo>
#include <QMimeData>
#include <QUrl>

#include <algorithm>

static const QString format = QStringLiteral("application/x-lumidex-photos");

void PhotoDrag::setPhotos(QMimeData& data, const QList<int>& photos) {
    // Photos 7 and 12 become the tag, then " 7 12". The tag must hold no space, since photosOf
    // splits there.
    QByteArray content = mdlMain::GetPictureListTag().toLatin1();
    for (const int photo : photos)
        content += ' ' + QByteArray::number(photo);
    data.setData(format, content);
}

QList<int> PhotoDrag::photosOf(const QMimeData& data) {
    const QList<QByteArray> parts = data.data(format).split(' ');
    QList<int> photos;
    // Data without this format still splits into one empty part, so first() is valid.
    if (parts.first() != mdlMain::GetPictureListTag().toLatin1()) return photos;
    for (const QByteArray& id : parts.sliced(1))
        photos << id.toInt();
    return photos;
}

QStringList PhotoDrag::filesOf(const QMimeData& data) {
    QStringList files;
    for (const QUrl& url : data.urls())
        if (url.isLocalFile()) files << url.toLocalFile();
    return files;
}

bool PhotoDrag::hasFiles(const QMimeData& data) {
    return std::ranges::any_of(filesOf(data), [](const QString& file) { return !QFileInfo(file).isDir(); });
}
