/*
 * Offers, saves and copies pictures by one table of formats. Its order is the order of preference
 * in available(), and a row without a MIME type stands for any picture that Qt can read as an
 * image. saveTo() finds the row again by the number in the Format it is given.
 */
#include "ClipboardPictures.h"

#include "Failure.h"
#include "Images.h"
#include "Paths.h"
#include "mdlLXCommon.h"

#include <QClipboard>
#include <QFileInfo>
#include <QGuiApplication>
#include <QImage>
#include <QMimeData>

namespace {

constexpr int enhancedMetafile = 14, metafile = 3, deviceIndependent = 8, bitmap = 2;

// As office programs name them.
constexpr struct {
    int number;
    const char* name;
    const char* extension;
    const char* mime; // none: whatever picture there is
} formats[] = {
    {enhancedMetafile, "拡張メタファイル", "emf",
     "application/x-openoffice-emf;windows_formatname=\"Image EMF\""},
    {metafile, "ピクチャ", "wmf", "application/x-openoffice-wmf;windows_formatname=\"Image WMF\""},
    {deviceIndependent, "DIB ビットマップ", "bmp", "image/bmp"},
    {bitmap, "ビットマップ", "png", nullptr},
};

QByteArray dataOf(const QMimeData& clipboard, const char* mime) {
    return clipboard.data(QString::fromLatin1(mime));
}

} // namespace

QList<ClipboardPictures::Format> ClipboardPictures::available() {
    const QMimeData* clipboard = QGuiApplication::clipboard()->mimeData();
    QList<Format> found;
    for (const auto& [number, name, extension, mime] : formats)
        if (clipboard && (mime ? clipboard->hasFormat(mime) : clipboard->hasImage()))
            found << Format{number, name, extension};
    return found;
}

QString ClipboardPictures::saveTo(const QString& folder, const Format& format) {
    const QMimeData* clipboard = QGuiApplication::clipboard()->mimeData();
    // The name is fixed, such as clipboard.emf, so a second picture of the same format in the same
    // folder gets the same path.
    const QString path = folder + "/clipboard." + format.extension;
    for (const auto& [number, name, extension, mime] : formats) {
        if (number != format.number || !clipboard) continue;
        // QImage picks the file type from the extension, and saving a null image fails, which
        // gives the empty path.
        if (!mime) return qvariant_cast<QImage>(clipboard->imageData()).save(path) ? path : QString();
        const QByteArray data = dataOf(*clipboard, mime);
        const bool isSaved = attempt([&] { Paths::writeFile(path, data, Paths::Durability::Cached); });
        // A program may offer a format and deliver nothing usable, so the file counts only if its
        // kind is recognised.
        return isSaved && Images::kindOf(path) != Images::Kind::Unknown ? path : QString();
    }
    return {};
}

void ClipboardPictures::copy(const QString& file, int quarterTurns) {
    auto* data = new QMimeData;
    for (const auto& [number, name, extension, mime] : formats) {
        if (number != enhancedMetafile && number != metafile) continue;
        // For photo1.jpg these are photo1.emf and photo1.wmf in the same folder. They are copied
        // as they are; the quarter turns apply to the bitmap alone.
        const QString beside = Paths::resolve(QFileInfo(file).path() + '/' +
                                              QFileInfo(file).completeBaseName() + '.' + extension);
        if (!QFileInfo(beside).isFile() || !mdlLXCommon::IsInJob(beside)) continue;
        // A metafile that can't be read is left out, and the other forms are still copied.
        attempt([&, mime_ = mime] { data->setData(mime_, Paths::readFile(beside)); });
    }
    if (const QImage image = Images::load(mdlLXCommon::ShownFile(file), {}, quarterTurns); !image.isNull())
        data->setImageData(image);
    // The clipboard takes ownership of the data.
    QGuiApplication::clipboard()->setMimeData(data);
}
