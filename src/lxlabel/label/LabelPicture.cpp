#include "LabelPicture.h"

#include "Failure.h"
#include "Paths.h"

#include <algorithm>

// By which the picture files of all systems begin.
static const QByteArray signatures[] = {
    QByteArrayLiteral("\xff\xd8\xff"),
    QByteArrayLiteral("\x89PNG"),
    QByteArrayLiteral("GIF8"),
    QByteArrayLiteral("BM"),
    QByteArrayLiteral("\x00\x00\x01\x00"),
    QByteArrayLiteral("II*\x00"),
    QByteArrayLiteral("\xd7\xcd\xc6\x9a"),
    QByteArrayLiteral("\x01\x00\x00\x00"),
};

// The first file inside that is a picture.
static QImage pictureIn(const QByteArray& content) {
    constexpr qsizetype longestHead = 512; // of what wraps it
    for (qsizetype at = 0; at < std::min(content.size(), longestHead); ++at) {
        const QByteArray rest = QByteArray::fromRawData(content.constData() + at, content.size() - at);
        const auto begins = [&](const QByteArray& signature) { return rest.startsWith(signature); };
        if (std::ranges::none_of(signatures, begins)) continue;
        if (const QImage image = QImage::fromData(rest); !image.isNull()) return image;
    }
    return {};
}

LabelPicture::LabelPicture(const QByteArray& content) : m_content(content), m_image(pictureIn(content)) {}

LabelPicture LabelPicture::load(const QString& path) {
    LabelPicture picture(Paths::readFile(path));
    if (picture.m_image.isNull())
        throw Failure(Failure::InternalError, QStringLiteral("画像を読み込めません。\n") + path);
    return picture;
}

QSizeF LabelPicture::size() const {
    constexpr double twipsPerDot = 15;
    return QSizeF(m_image.size()) * twipsPerDot;
}
