/*
 * Changes the Exif data of a JPEG file in place, with its old metadata read first so that the rest
 * of it is written back.
 */
#include "CameraPreview.h"

#include <QBuffer>
#include <QImage>
#include <QPainter>

#include <exiv2/exiv2.hpp>

void addCameraPreview(const QString& path) {
    const QImage photo(path);
    QImage preview(160, 120, QImage::Format_RGB32);
    preview.fill(Qt::black);
    const QImage small = photo.scaled(preview.size(), Qt::KeepAspectRatio, Qt::SmoothTransformation);
    // A photo of 400 by 200 becomes 160 by 80 and is drawn at 0, 20. The painter is a temporary:
    // it is done before the preview is saved.
    QPainter(&preview).drawImage((160 - small.width()) / 2, (120 - small.height()) / 2, small);
    QBuffer jpeg;
    preview.save(&jpeg, "jpeg", 90);

    const auto file = Exiv2::ImageFactory::open(path.toStdString());
    file->readMetadata();
    Exiv2::ExifData data = file->exifData();
    data["Exif.Photo.PixelXDimension"] = uint32_t(photo.width());
    data["Exif.Photo.PixelYDimension"] = uint32_t(photo.height());
    Exiv2::ExifThumb(data).setJpegThumbnail(reinterpret_cast<const Exiv2::byte*>(jpeg.data().constData()),
                                            long(jpeg.size()));
    // The data is a copy, so it has to be handed back before writing.
    file->setExifData(data);
    file->writeMetadata();
}

void setHeldUpright(const QString& path) {
    const auto file = Exiv2::ImageFactory::open(path.toStdString());
    file->readMetadata();
    file->exifData()["Exif.Image.Orientation"] = uint16_t(6);
    file->writeMetadata();
}
