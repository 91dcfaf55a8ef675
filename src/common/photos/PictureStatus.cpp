/*
 * Builds two one-line Japanese status texts for a picture path. One joins the format, the pixel
 * count and the file size; the other gives the day of shooting from the Exif data. Both are empty
 * when the path isn't a file.
 */
#include "PictureStatus.h"

#include "Exif.h"
#include "Images.h"
#include "basFileIO.h"

#include <QFileInfo>

#include <cmath>

using Images::Kind;

static QString kindOf(const Images::Info& info) {
    static constexpr struct {
        Kind kind;
        int compression; // -1: any
        const char* name;
    } names[] = {
        {Kind::Bmp, 2, "ビットマップ 形式 (RLE4)"},
        {Kind::Bmp, 1, "ビットマップ 形式 (RLE8)"},
        {Kind::Bmp, -1, "ビットマップ 形式"},
        {Kind::Jpeg, -1, "JPEG 形式"},
        {Kind::Gif, 87, "GIF 形式 (87a)"},
        {Kind::Gif, -1, "GIF 形式 (89a)"},
        {Kind::Tiff, 1, "TIFF 形式 (圧縮なし)"},
        {Kind::Tiff, 2, "TIFF 形式 (CCITT 圧縮)"},
        {Kind::Tiff, 3, "TIFF (G3) 形式"},
        {Kind::Tiff, 4, "TIFF (G4) 形式"},
        {Kind::Tiff, 5, "TIFF 形式 (LZW 圧縮)"},
        {Kind::Tiff, 32773, "TIFF 形式 (PackBits 圧縮)"},
        {Kind::Tiff, -1, "TIFF 形式"},
        {Kind::Png, -1, "PNG 形式"},
        {Kind::Wmf, -1, "Windows メタファイル 形式"},
        {Kind::Emf, -1, "拡張メタファイル 形式"},
        {Kind::Dxf, -1, "DXF 形式"},
    };
    // The first match wins, so a kind's row with -1 must stay behind its specific rows: a BMP with
    // compression 1 is named RLE8, one with 0 reaches the plain name.
    for (const auto& [kind, compression, name] : names)
        if (info.kind == kind && (compression < 0 || compression == info.compression)) return name;
    return "(不明なファイル形式)";
}

static QString pixelsOf(QSize size) {
    // Multiplying as double avoids an int overflow. 4000 x 3000 gives 1200 万画素, 320 x 240 gives
    // 7.7 万画素, and 100 x 100 stays at 10000 画素.
    const double pixels = double(size.width()) * size.height();
    if (pixels > 100000) return QString::number(std::floor(pixels / 10000 + 0.5), 'f', 0) + " 万画素";
    if (pixels > 10000) return QString::number(pixels / 10000, 'f', 1) + " 万画素";
    return QString::number(pixels, 'f', 0) + " 画素";
}

QString PictureStatus::describe(const QString& path) {
    if (!QFileInfo(path).isFile()) return {};
    const Images::Info info = Images::info(path);
    QStringList parts{"種類:  " + kindOf(info)};
    if (info.kind != Kind::Unknown) parts << "画素数:  " + pixelsOf(info.size);
    parts << "ファイルサイズ:  " + basFileIO::FormatFileSize(QFileInfo(path).size());
    return parts.join("　　");
}

QString PictureStatus::shootingDate(const QString& path) {
    if (!QFileInfo(path).isFile()) return {};
    const auto data = Exif::read(path);
    // Only DateTimeOriginal is asked; without a valid day there the text says 不明.
    const QDate date = data ? Exif::dayOf(data->DateTimeOriginal) : QDate();
    return "撮影日(Exif):  " + (date.isValid() ? date.toString(Qt::ISODate) : QString("(不明)"));
}
