/*
 * Turns the bytes of a picture into an image and its natural size in twips. The first offsets are
 * tried in turn, so a picture is also found behind a wrapper; at each, the signatures decide
 * between ordinary picture files and drawings. Building from bytes leaves a null image when
 * nothing is found, while load throws.
 */
#include "LabelPicture.h"

#include "Failure.h"
#include "Paths.h"
#include "VectorDrawing.h"

#include <algorithm>

// 1440 twips to the inch divided by 96 dots.
static constexpr double TwipsPerDot = 15;

// By which the picture files of all systems begin. Drawings tell more than that.
static const QByteArray signatures[] = {
    QByteArrayLiteral("\xff\xd8\xff"), QByteArrayLiteral("\x89PNG"),          QByteArrayLiteral("GIF8"),
    QByteArrayLiteral("BM"),           QByteArrayLiteral("\x00\x00\x01\x00"), QByteArrayLiteral("II*\x00"),
};

namespace {

struct Found {
    QImage image;
    QSizeF size; // dots on a screen
};

Found read(const QByteArray& content) {
    const auto begins = [&](const QByteArray& signature) { return content.startsWith(signature); };
    if (std::ranges::any_of(signatures, begins)) {
        const QImage image = Images::loadContent(content);
        return {image, QSizeF(image.size())};
    }
    constexpr qsizetype head = 64;
    if (!Images::isDrawing(VectorDrawing::kindOf(content.first(std::min(head, content.size()))))) return {};
    const std::unique_ptr<VectorDrawing> drawing = VectorDrawing::read(content);
    if (!drawing) return {};
    // The image has dots enough for paper, but the natural size comes from the smaller fit, so
    // finer rendering does not enlarge the picture on the label.
    constexpr QSize onScreen(1024, 768), onPaper(2048, 2048);
    return {drawing->render(drawing->fitted(onPaper)), QSizeF(drawing->fitted(onScreen))};
}

// The first file inside that is a picture.
Found pictureIn(const QByteArray& content) {
    constexpr qsizetype longestHead = 512; // of what wraps it
    // fromRawData copies nothing, so content must outlive the search. Two letters such as BM can
    // turn up by chance; the image is then null and the next offset is tried.
    for (qsizetype at = 0; at < std::min(content.size(), longestHead); ++at) {
        const Found found = read(QByteArray::fromRawData(content.constData() + at, content.size() - at));
        if (!found.image.isNull()) return found;
    }
    return {};
}

} // namespace

LabelPicture::LabelPicture(const QByteArray& content) : m_content(content) {
    const Found found = pictureIn(content);
    m_image = found.image;
    m_size = found.size * TwipsPerDot;
}

LabelPicture LabelPicture::load(const QString& path) {
    LabelPicture picture(Paths::readFile(path));
    if (picture.m_image.isNull())
        throw Failure(Failure::InternalError, QStringLiteral("画像を読み込めません。\n") + path);
    return picture;
}
