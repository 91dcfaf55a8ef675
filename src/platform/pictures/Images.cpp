/*
 * Recognizes picture files by their first bytes, reads them into images that fit a box, checks
 * whether they are complete, and writes them as JPEG, BMP or fax-compressed TIFF. Nearly all
 * reading starts with the format lookup, which opens the file but leaves its position at the start
 * for the reader that follows. JPEG goes to its own reader, drawings are rendered, PNG is first
 * stripped of its texts, and the rest goes to Qt, with libtiff for what Qt doesn't tell about
 * TIFF. Scaling comes before turning, so boxes are transposed for odd quarter turns. Pictures with
 * one bit a pixel take separate paths to save memory and time.
 */
#include "Images.h"

#include "Exif.h"
#include "Failure.h"
#include "FileAccess.h"
#include "FileHandle.h"
#include "JpegReader.h"
#include "Paths.h"
#include "PlainPng.h"
#include "VectorDrawing.h"

#include <QBuffer>
#include <QColorSpace>
#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QImageReader>
#include <QImageWriter>
#include <QPainter>
#include <QSaveFile>
#include <QtEndian>

#include <algorithm>
#include <cmath>
#include <memory>
#include <mutex>
#include <sys/stat.h>
#include <tiffio.h>
#include <unistd.h>
#include <utility>
#include <vector>

namespace Images {
namespace {

struct Format {
    Kind kind;
    const char* name; // Qt's
    QByteArrayView beginning;
};

// The lengths are given because both marks contain a zero byte, at which a plain string would end.
constexpr QByteArrayView littleTiff("II*\0", 4), bigTiff("MM\0*", 4);
// JPEG has to stay first: isWholeJpeg() takes its beginning from formats[0].
constexpr Format formats[] = {
    {Kind::Jpeg, "jpeg", "\xff\xd8\xff"}, {Kind::Tiff, "tiff", littleTiff},
    {Kind::Tiff, "tiff", bigTiff},        {Kind::Bmp, "bmp", "BM"},
    {Kind::Png, "png", "\x89PNG"},        {Kind::Gif, "gif", "GIF8"},
};

struct CloseTiff {
    void operator()(TIFF* file) const { TIFFClose(file); }
};
using Tiff = std::unique_ptr<TIFF, CloseTiff>;

Tiff openTiff(const QString& path) {
    return Tiff(TIFFOpen(QFile::encodeName(path), "r"));
}

// Files have small pictures and masks beside their pages.
bool isPage(TIFF* tiff) {
    // Stays 0 when the file doesn't say what the picture is, which then counts as a page.
    quint32 kind = 0;
    TIFFGetField(tiff, TIFFTAG_SUBFILETYPE, &kind);
    return !(kind & (FILETYPE_REDUCEDIMAGE | FILETYPE_MASK));
}

// Their places among all pictures of the file.
QList<int> pagesOf(TIFF* tiff) {
    QList<int> pages;
    // libtiff has already read the first directory on opening, so only later ones are asked for. A
    // page, its small picture and another page give 0 and 2, the numbers that jumpToImage() needs.
    // Afterwards the file stands at its last directory.
    for (int picture = 0; picture == 0 || TIFFReadDirectory(tiff); ++picture)
        if (isPage(tiff)) pages << picture;
    return pages;
}

// What a camera's sensor saw. Such files begin as scans do, mostly with a small picture.
bool isRaw(const QFile& file, const QByteArray& beginning) {
    if (!beginning.startsWith(littleTiff) && !beginning.startsWith(bigTiff)) return false;
    if (beginning.mid(4, 8) == QByteArrayView("\x10\0\0\0CR\2\0", 8)) return true; // Canon's
    // Other raw files are told by their first picture, which is a reduced one, or by the DNG
    // version tag. Only the tag's presence counts, not its value.
    const Tiff tiff = openTiff(file.fileName());
    const quint8* version = nullptr;
    return tiff && (!isPage(tiff.get()) || TIFFGetField(tiff.get(), TIFFTAG_DNGVERSION, &version));
}

// The result points into static tables and is null for raw or unknown files. The file is opened if
// need be, and peek() doesn't move its position: callers go on reading from the first byte.
const Format* formatOf(QFile& file) {
    static constexpr Format drawings[] = {{Kind::Emf, "", {}}, {Kind::Wmf, "", {}}, {Kind::Dxf, "", {}}};
    constexpr qint64 enough = 4096; // for the comments before a drawing
    const QByteArray beginning =
        file.isOpen() || FileAccess::openPlain(file) ? file.peek(enough) : QByteArray();
    // Must come before the table, where a raw file would pass for a TIFF scan.
    if (isRaw(file, beginning)) return nullptr;
    for (const Format& format : formats)
        if (beginning.startsWith(format.beginning)) return &format;
    const Kind kind = VectorDrawing::kindOf(beginning);
    // Works only while Emf, Wmf and Dxf follow one another in Kind, in the order of this table.
    return isDrawing(kind) ? &drawings[int(kind) - int(Kind::Emf)] : nullptr;
}

Failure invalidPicture() {
    return Failure(Failure::InvalidPicture, QStringLiteral("画像を読み込めません。"));
}

// Never enlarges, and an empty box sets no limit. 4000 by 3000 in a box of 800 by 800 has the
// scale 0.2 and gives 800 by 600. Very narrow pictures keep at least one pixel: 5000 by 2 in 100
// by 100 would otherwise get the height 0.
QSize fittedSize(QSize size, QSize box) {
    if (box.isEmpty() || (size.width() <= box.width() && size.height() <= box.height())) return size;
    const double scale = std::min(double(box.width()) / size.width(), double(box.height()) / size.height());
    return QSize(int(std::lround(size.width() * scale)), int(std::lround(size.height() * scale)))
        .expandedTo({1, 1});
}

// Scanned drawings have one bit a pixel and very many of them. Blocks of factor by factor pixels become grey
// ones, without the 32-fold memory that scaling would take in Qt 6.4 and 6.8.
QImage reduced(const QImage& drawing, int factor) {
    // Makes sure that the leftmost dot is the highest bit of its byte; the counting below relies
    // on it.
    const QImage bits = drawing.convertToFormat(QImage::Format_Mono);
    // Incomplete blocks at the right and lower edges are dropped: 10007 dots at a factor of 4 give
    // 2501 pixels and leave out 3 dots.
    const QSize size(bits.width() / factor, bits.height() / factor);
    const int gray[] = {qGray(bits.color(0)), qGray(bits.color(1))};
    QImage result(size, QImage::Format_Grayscale8);
    if (result.isNull()) return result;
    std::vector<int> ones(size_t(size.width()));
    for (int y = 0; y < size.height(); ++y) {
        std::fill(ones.begin(), ones.end(), 0);
        for (int row = y * factor; row < (y + 1) * factor; ++row) {
            const uchar* line = bits.constScanLine(row);
            int x = 0;
            // Goes along the line once, adding each run of factor dots to the count of its block.
            // The dot x = 10 is in byte 1, which is shifted right by 5.
            for (int& count : ones)
                for (const int end = x + factor; x < end; ++x)
                    count += line[x >> 3] >> (7 - (x & 7)) & 1;
        }
        uchar* pixel = result.scanLine(y);
        for (const int count : ones)
            *pixel++ = uchar(gray[0] + (gray[1] - gray[0]) * count / (factor * factor));
    }
    return result;
}

// Of a picture with few colours Qt 6.4 would make one with the same, whose scattered dots tear thin lines and
// digits; 6.8 doesn't. It gets the colours in the format in which Qt scales: it would make a second copy of
// others.
QImage resized(const QImage& image, QSize size) {
    // Rounded down, so that the reduced drawing is no smaller than the wanted size and the smooth
    // scaling finishes the work. 10000 by 7000 for 1024 by 717 has the factor 9 and passes through
    // 1111 by 777. When enlarging it is 0, hence the 1 below.
    const int factor = std::min(image.width() / size.width(), image.height() / size.height());
    const bool hasPalette = image.format() == QImage::Format_Indexed8;
    const auto colors = image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32;
    const QImage source = image.depth() == 1 ? reduced(image, std::max(factor, 1))
                          : hasPalette       ? image.convertToFormat(colors)
                                             : image;
    return source.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

// Reading a large drawing takes a second. Windows ask for its size, then for the picture, and again at each
// zoom: so the one that was used last is kept. It belongs to one user at a time.
template <typename Use>
auto withDrawing(QFile& file, const Use& use) {
    struct Last {
        QString path;
        QDateTime time;
        qint64 size = 0;
        std::unique_ptr<VectorDrawing> drawing;
    };
    static std::mutex access;
    static Last last;

    const QFileInfo info(file.fileName());
    Last own;
    {
        const std::lock_guard lock(access);
        // Path, time and size must all match, so a changed file is read again. The exchange takes
        // the drawing out of the shared place: reading and rendering then run without the lock,
        // and another thread that comes meanwhile finds nothing and reads for itself.
        if (last.path == info.absoluteFilePath() && last.time == info.lastModified() &&
            last.size == info.size())
            own = std::exchange(last, {});
    }
    if (!own.drawing)
        own = {info.absoluteFilePath(), info.lastModified(), info.size(),
               VectorDrawing::read(file.readAll())};
    using Result = decltype(use(*own.drawing));
    // An unreadable drawing gives an empty result.
    const Result result = own.drawing ? use(*own.drawing) : Result();
    const std::lock_guard lock(access);
    // Puts the drawing back for the next call. What stood there is destroyed with own, after the
    // lock has been released.
    std::swap(last, own);
    return result;
}

// What Qt reads: the file, or what a PNG is without its words.
QIODevice* sourceOf(QIODevice& file, const Format& format, QBuffer& png, PlainPng::Part part) {
    if (format.kind != Kind::Png) return &file;
    png.setData(PlainPng::read(file, part));
    return &png;
}

constexpr QSize screenBox(1024, 768); // what drawings fill on screens
// 297 mm are 11.69 inches, at 200 dots 2339. The box is square so that upright and lying sheets
// get the same long side.
constexpr QSize paperBox(2339, 2339); // the long side of A4 at 200 dots an inch

// As its file says that it is to be turned.
QImage upright(const QImage& image, QImageIOHandler::Transformations turn) {
    using enum QImageIOHandler::Transformation;
    // Qt combines three flags, and mirroring comes before the turn. A turn by 270 degrees has all
    // of them set: mirrored both ways, which is 180 degrees, then one quarter turn more.
    const bool isOnItsSide = turn & TransformationRotate90;
    return turned(image.mirrored(turn & TransformationMirror, turn & TransformationFlip), isOnItsSide);
}

// Scans may tell that, too.
QImage read(QImageReader& reader, QSize box) {
    static const bool limit = (QImageReader::setAllocationLimit(1024), true); // MB
    Q_UNUSED(limit)
    reader.setAutoTransform(false);
    // Qt 6.4 and 6.8 count 32 bits for each pixel that they make room for. Drawings have one, and many
    // pixels.
    constexpr qint64 mostPixels = 1'000'000'000;
    const QSize size = reader.size();
    const bool hasBits = reader.imageFormat() == QImage::Format_Mono;
    QImage image;
    // With an image of the right size and format at hand, Qt needn't allocate one, and its limit
    // doesn't apply. Counted at 4 bytes a pixel, 1024 MB would end at some 268 million pixels,
    // while a thousand million take 125 MB at one bit. Beyond that Qt's limit decides.
    if (hasBits && qint64(size.width()) * size.height() <= mostPixels)
        image = QImage(size, QImage::Format_Mono);
    if (!reader.read(&image)) return {};
    image = withAllColors(image);

    const QImageIOHandler::Transformations turn = reader.transformation();
    if (turn == QImageIOHandler::TransformationNone) return image;
    const bool isOnItsSide = turn & QImageIOHandler::TransformationRotate90;
    // The box is meant for the upright picture, so it is transposed for the stored one. Scaling
    // first leaves fewer pixels to turn. Without a turn the image is returned unscaled, and load()
    // or thumbnails() fits it.
    return upright(fitted(image, isOnItsSide ? box.transposed() : box), turn);
}

// Without the turn that stands in a photo; smaller where that saves work, but not smaller than what fits into
// the box.
QImage decode(const QString& path, QSize box, int page = 0) {
    QFile file(path);
    const Format* format = formatOf(file);
    if (!format) return {};
    if (isDrawing(format->kind)) {
        // Drawings have no pixels of their own, so an empty box can't mean full size here.
        const QSize size = box.isEmpty() ? screenBox : box;
        return withDrawing(file, [=](const VectorDrawing& drawing) { return drawing.render(size); });
    }
    if (format->kind == Kind::Jpeg) {
        const QByteArray data = file.readAll();
        return JpegReader::read(data, box);
    }
    QBuffer png;
    QImageReader reader(sourceOf(file, *format, png, PlainPng::Part::Whole), format->name);
    // The first page is read without a jump, which not all formats support.
    return page == 0 || reader.jumpToImage(page) ? read(reader, box) : QImage();
}

// In colours a plan of black and white dots would take many times its memory.
void requireRoomForColors(const QImage& image) {
    // 268,435,456 pixels are 1 GB at 4 bytes each. The check also catches the null image of a
    // failed reading, so it has to come before the colours are converted.
    constexpr qint64 mostPixels = 1 << 28;
    if (image.isNull() || qint64(image.width()) * image.height() > mostPixels) throw invalidPicture();
}

// JPEG knows no transparency: without the white ground, clear areas would show whatever colour
// lies beneath, often black.
QImage onWhite(const QImage& image) {
    if (!image.hasAlphaChannel()) return image.convertToFormat(QImage::Format_RGB32);
    QImage result(image.size(), QImage::Format_RGB32);
    result.fill(Qt::white);
    result.setColorSpace(image.colorSpace());
    // The painter is a temporary and finishes at the end of this statement, before the image is
    // returned.
    QPainter(&result).drawImage(0, 0, image);
    return result;
}

QByteArray jpegData(const QImage& image, int quality) {
    QBuffer buffer;
    QImageWriter writer(&buffer, "jpeg");
    writer.setQuality(quality);
    requireRoomForColors(image);
    if (!writer.write(onWhite(image))) throw invalidPicture();
    return buffer.data();
}

} // namespace

QImage withAllColors(QImage image) {
    // A byte can hold any index from 0 to 255, and Qt requires the table to have an entry for each
    // one that occurs. Files with shorter tables may still contain higher numbers.
    if (image.format() == QImage::Format_Indexed8) image.setColorCount(256);
    return image;
}

static int compressionOf(QFile& file, Kind kind) {
    // 14 bytes of file header, then 16 of the picture header, lie before the compression field.
    // The file must still stand at its beginning.
    constexpr int bmpField = 30;
    const QByteArray head = file.peek(bmpField + 4);
    if (kind == Kind::Gif) return head.startsWith("GIF87") ? 87 : 89;
    if (kind == Kind::Bmp && head.size() == bmpField + 4)
        return int(qFromLittleEndian<quint32>(head.constData() + bmpField));
    return 0;
}

// What Qt doesn't tell, and the size as it becomes upright.
static void complete(Info& scan, const QString& path, QImageIOHandler::Transformations turn) {
    // Comes before the file is opened a second time, so the size is right even if libtiff can't
    // read it.
    if (turn & QImageIOHandler::TransformationRotate90) scan.size.transpose();
    const Tiff tiff = openTiff(path);
    if (!tiff) return;
    quint16 compression = 0;
    TIFFGetField(tiff.get(), TIFFTAG_COMPRESSION, &compression);
    scan.compression = compression;
    scan.pages = int(pagesOf(tiff.get()).size());
}

Kind kindOf(const QString& path) {
    QFile file(path);
    return kindOf(file);
}

Kind kindOf(QFile& file) {
    const Format* format = formatOf(file);
    return format ? format->kind : Kind::Unknown;
}

QString whyUnknown(const QString& path) {
    if (QFileInfo(path).isDir())
        return QStringLiteral("フォルダは取り込めません。中の写真を選んでください。");
    if (path.endsWith(u".zip", Qt::CaseInsensitive))
        return QStringLiteral("ZIP ファイルは取り込めません。展開してから、中の写真を選んでください。");
    const QString why = whyForeign(path);
    return why.isEmpty() ? invalidPicture().description() : why;
}

QString whyForeign(const QString& path) {
    QFile file(path);
    const QByteArray beginning = FileAccess::openPlain(file) ? file.read(12) : QByteArray();
    const auto convert = [](const char* format) {
        return QStringLiteral("%1 形式です。JPEG 形式に変換してから取り込んでください。").arg(format);
    };
    // Such files begin with a 4-byte length, "ftyp" and a 4-byte brand, which together are the 12
    // bytes read above. An unlisted brand is reported as a film; a file without "ftyp" gives an
    // empty text, which whyUnknown() replaces with the general one.
    if (beginning.endsWith("ftypcrx ") || isRaw(file, beginning)) return convert("RAW");
    if (beginning.mid(4, 4) != "ftyp") return {};
    for (const char* brand : {"heic", "heix", "heim", "heis", "hevc", "hevx", "mif1", "msf1"})
        if (beginning.endsWith(brand)) return convert("HEIC");
    return QStringLiteral("動画は取り込めません。");
}

Info info(const QString& path) {
    QFile file(path);
    const Format* format = formatOf(file);
    if (!format) return {};
    if (isDrawing(format->kind)) {
        const Kind kind = format->kind;
        return withDrawing(file, [=](const VectorDrawing& drawing) {
            return Info{kind, drawing.fitted(screenBox), 24};
        });
    }
    const int compression = compressionOf(file, format->kind);
    QBuffer png;
    QImageReader reader(sourceOf(file, *format, png, PlainPng::Part::Head), format->name);
    const QSize size = reader.size();
    // An unreadable header ends here with a default Info.
    if (size.isEmpty()) return {};
    const QImage::Format pixels = reader.imageFormat();
    // RGB32 has a fourth byte that only fills up, so the picture has 24 bits and not 32.
    const int depth = pixels == QImage::Format_RGB32 ? 24 : QImage::toPixelFormat(pixels).bitsPerPixel();
    Info info{format->kind, size, depth, compression};
    if (format->kind == Kind::Tiff) complete(info, path, reader.transformation());
    return info;
}

QImage loadContent(const QByteArray& content) {
    static constexpr Format other{Kind::Unknown, "", {}}; // which Qt may know
    // Looks only at the first bytes; with the empty format name Qt determines the format from the
    // content.
    const auto found = std::ranges::find_if(
        formats, [&](const Format& format) { return content.startsWith(format.beginning); });
    const Format& format = found == std::end(formats) ? other : *found;
    QBuffer file, png;
    file.setData(content);
    file.open(QIODevice::ReadOnly);
    QImageReader reader(sourceOf(file, format, png, PlainPng::Part::Whole), format.name);
    // For JPEG the Qt reader serves only to tell the turn, and the pixels come from JpegReader.
    // Unlike load(), which leaves a photo's turn to its caller, this gives an upright picture.
    return format.kind == Kind::Jpeg ? upright(JpegReader::read(content), reader.transformation())
                                     : read(reader, {});
}

QImage load(const QString& path, QSize box, int quarterTurns) {
    // The box applies to the result: for a quarter turn into 800 by 600 the picture is first
    // fitted into 600 by 800. The test holds for negative turns too, as -1 & 1 is 1.
    if (quarterTurns & 1) box.transpose();
    return turned(fitted(decode(path, box), box), quarterTurns);
}

// By 8 by 8 dots at once: Qt 6.4 and 6.8 turn such images dot by dot, a large drawing in ten seconds.
static QImage turnedRight(const QImage& bits) {
    QImage result(bits.height(), bits.width(), QImage::Format_Mono);
    if (result.isNull()) return result;
    result.setColorTable(bits.colorTable());
    // Width and height change places, and so do their resolutions.
    result.setDotsPerMeterX(bits.dotsPerMeterY());
    result.setDotsPerMeterY(bits.dotsPerMeterX());
    uchar* const target = result.bits();
    for (int x = 0; x < result.width(); x += 8)
        for (int y = 0; y < result.height(); y += 8) {
            quint64 block = 0;
            // Collects one byte from each of 8 source rows, the lowest first, in the highest byte.
            // In the last column of blocks rows run out: with a height of 20 and x = 16 they go
            // from 3 to -4, and the negative ones count as empty dots.
            for (int row = bits.height() - 1 - x; row > bits.height() - 9 - x; --row)
                block = block << 8 | (row < 0 ? 0 : bits.constScanLine(row)[y / 8]);
            // Exchanges the chosen dots with those distance bits higher. Three rounds, for single
            // dots, squares of 2 and squares of 4, swap rows and columns of the block. In the
            // first, the dot in row 1, column 0 (bit 55) changes places with row 0, column 1 (bit
            // 62), 7 bits away.
            const auto swap = [&block](int distance, quint64 dots) {
                const quint64 others = (block ^ block >> distance) & dots;
                block ^= others ^ others << distance;
            };
            swap(7, 0x00aa00aa00aa00aa);
            swap(14, 0x0000cccc0000cccc);
            swap(28, 0x00000000f0f0f0f0);
            // The highest byte is the block's next row. The last block may reach below the
            // picture, where nothing must be written.
            for (int row = y; row < std::min(y + 8, result.height()); ++row, block <<= 8)
                target[row * result.bytesPerLine() + x / 8] = uchar(block >> 56);
        }
    return result;
}

QImage turned(const QImage& image, int quarterTurns) {
    // An odd turn makes one fast step and leaves an even rest: 3 becomes one step and a half turn,
    // 1 becomes one step and nothing.
    if (image.format() == QImage::Format_Mono && quarterTurns & 1)
        return turned(turnedRight(image), quarterTurns - 1);
    // Only the last two bits count, so 4 is no turn and -1 is the same as 3.
    return quarterTurns & 3 ? image.transformed(QTransform().rotate(90 * (quarterTurns & 3))) : image;
}

QImage fitted(const QImage& image, QSize box) {
    const QSize size = fittedSize(image.size(), box);
    return image.isNull() || size == image.size() ? image : resized(image, size);
}

QImage enlarged(const QImage& image, QSize box) {
    const QSize size = image.size().scaled(box, Qt::KeepAspectRatio);
    // Leaves the image alone unless both sides grow.
    if (image.isNull() || size.width() <= image.width() || size.height() <= image.height()) return image;
    return resized(image, size);
}

QImage preview(const QString& path, QSize box, int quarterTurns) {
    const Exif::Preview stored = Exif::preview(path);
    QImage image = JpegReader::read(stored.jpeg);
    // It has the shape of 4 by 3; black bars fill up what the photo leaves of it.
    if (!image.isNull() && !stored.photo.isEmpty()) {
        // A photo of 6000 by 4000 in a small picture of 160 by 120 covers 160 by 106, and the 14
        // remaining rows above and below are cut off. If the photo's size isn't stored, the small
        // picture stays whole.
        QRect part({}, stored.photo.scaled(image.size(), Qt::KeepAspectRatio));
        part.moveCenter(image.rect().center());
        image = image.copy(part);
    }
    if (quarterTurns & 1) box.transpose();
    return turned(fitted(image, box), quarterTurns);
}

Thumbnails thumbnails(const QString& path) {
    // Decoded somewhat larger, at little cost: words on a board stay readable.
    const QImage medium = fitted(decode(path, MediumThumbnail * 1.5), MediumThumbnail);
    // The small one is made of the medium one, which saves decoding the file twice.
    return {medium, fitted(medium, SmallThumbnail)};
}

int quarterTurnsOf(const QString& path) {
    const auto data = Exif::read(path);
    return data ? quarterTurnsOf(data->Orientation) : 0;
}

// Gives clockwise quarter turns from the Exif orientation. Mirroring is left out: 2, 4, 5 and 7
// are treated like 1, 3, 6 and 8.
int quarterTurnsOf(int orientation) {
    switch (orientation) {
    case 3:
    case 4:
        return 2;
    case 5:
    case 6:
        return 1;
    case 7:
    case 8:
        return 3;
    default:
        return 0;
    }
}

// Whether all parts of the page lie in the file: decoding a scanned drawing would take long.
static bool hasAllParts(TIFF* tiff, quint64 fileSize) {
    const uint32_t parts = TIFFIsTiled(tiff) ? TIFFNumberOfTiles(tiff) : TIFFNumberOfStrips(tiff);
    for (uint32_t part = 0; part < parts; ++part)
        if (TIFFGetStrileOffset(tiff, part) + TIFFGetStrileByteCount(tiff, part) > fileSize) return false;
    return parts > 0;
}

static bool hasAllPages(const QFile& file) {
    const Tiff tiff = openTiff(file.fileName());
    if (!tiff || !hasAllParts(tiff.get(), quint64(file.size()))) return false;
    // Small pictures and masks may be damaged, but a directory that can't be read makes the file
    // incomplete, since the pages behind it are lost.
    while (!TIFFLastDirectory(tiff.get()))
        if (!TIFFReadDirectory(tiff.get()) ||
            (isPage(tiff.get()) && !hasAllParts(tiff.get(), quint64(file.size()))))
            return false;
    return true;
}

constexpr qint64 jpegTail = 1024; // some cameras fill up the last block

static bool endsJpeg(QByteArrayView tail) {
    return tail.lastIndexOf("\xff\xd9") >= 0; // mostly the last two bytes
}

// Reads just the first 3 and the last 1024 bytes, so it is quick even for many photos. False
// doesn't prove damage: files of up to 1024 bytes are refused too, since the tail has to begin
// inside the file. isComplete() decides such cases by decoding.
bool isWholeJpeg(const QString& path) {
    constexpr QByteArrayView beginning = formats[0].beginning;
    static_assert(formats[0].kind == Kind::Jpeg);
    const FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDONLY);
    struct stat info {};
    if (!file || fstat(file.get(), &info) != 0 || !S_ISREG(info.st_mode) || info.st_size <= jpegTail)
        return false;
    char head[beginning.size()], tail[jpegTail];
    return pread(file.get(), head, sizeof head, 0) == sizeof head &&
           beginning == QByteArrayView(head, sizeof head) &&
           pread(file.get(), tail, sizeof tail, info.st_size - jpegTail) == jpegTail &&
           endsJpeg(QByteArrayView(tail, sizeof tail));
}

bool isComplete(const QString& path) {
    QFile file(path);
    return isComplete(file);
}

bool isComplete(QFile& file) {
    const Format* format = formatOf(file);
    // A found end mark settles it cheaply. Without one the photo isn't rejected yet but goes on to
    // the decoding at the end.
    if (format && format->kind == Kind::Jpeg)
        if (const qint64 size = file.size();
            size > jpegTail && file.seek(size - jpegTail) && endsJpeg(file.read(jpegTail)))
            return true;
    if (format && format->kind == Kind::Tiff) return hasAllPages(file);
    if (format && format->kind == Kind::Bmp) { // which begins with its length
        quint32 length = 0;
        // The length is stored little-endian at byte 2. The file may be longer than it says, but
        // not shorter.
        return file.seek(2) && file.read(reinterpret_cast<char*>(&length), 4) == 4 &&
               qFromLittleEndian(length) <= quint64(file.size());
    }
    // What remains has to prove itself by being decoded; the small box keeps that cheap where the
    // reader can make use of it.
    return !load(file.fileName(), SmallThumbnail).isNull();
}

void saveJpeg(const QImage& image, const QString& path, int quality) {
    Paths::writeFile(path, jpegData(image, quality));
}

void saveThumbnail(const QImage& image, const QString& path) {
    Paths::writeFile(path, jpegData(image, 95), Paths::Durability::Cached);
}

QByteArray asJpeg(const QString& from) {
    // Drawings are rendered as large as a printed sheet; other pictures keep their full size.
    return jpegData(load(from, isDrawing(kindOf(from)) ? paperBox : QSize()), 100);
}

void convertToJpeg(const QString& from, const QString& to) {
    Paths::writeFile(to, asJpeg(from));
}

void convertToBitmap(const QString& from, const QString& to) {
    if (kindOf(from) == Kind::Bmp) return Paths::copyFile(from, to, Paths::Durability::Cached);
    QImage image = load(from);
    requireRoomForColors(image);
    // Three bytes a pixel without transparency; bitmapSize() counts on this format.
    image.convertTo(QImage::Format_RGB888);
    QSaveFile file(to);
    if (!file.open(QIODevice::WriteOnly)) throw Failure(Failure::AccessDenied, file.errorString());
    const bool isWritten = image.save(&file, "BMP") && file.flush(); // whose failure commit() wouldn't notice
    if (!isWritten || !file.commit()) throw Failure(Failure::DiskFull, file.errorString());
    FileAccess::shareNew(to);
}

qint64 bitmapSize(const QString& from) {
    constexpr qint64 head = 54;
    const Info picture = info(from);
    if (picture.kind == Kind::Bmp) return QFileInfo(from).size();
    // Each line is filled up to a multiple of 4 bytes: 101 pixels take 303 bytes, stored as 304.
    // With the 54 bytes of the headers this foretells what convertToBitmap() writes; a BMP is
    // copied there, so its own size counts.
    const qint64 line = (picture.size.width() * 3LL + 3) / 4 * 4;
    return head + line * picture.size.height();
}

static bool writePage(TIFF* tiff, const QImage& page, const QByteArray& comment) {
    if (page.depth() != 1) throw invalidPicture();
    // Black ink on white paper, whatever colour table the source has.
    QImage bits = page.convertToFormat(QImage::Format_Mono);
    // MINISWHITE means that 0 is white. If colour 0 is the darker one, the dots are inverted, or
    // the page would come out as a negative.
    if (qGray(bits.color(0)) < qGray(bits.color(1))) bits.invertPixels();

    TIFFSetField(tiff, TIFFTAG_IMAGEWIDTH, bits.width());
    TIFFSetField(tiff, TIFFTAG_IMAGELENGTH, bits.height());
    TIFFSetField(tiff, TIFFTAG_BITSPERSAMPLE, 1);
    TIFFSetField(tiff, TIFFTAG_SAMPLESPERPIXEL, 1);
    // The whole page is one strip. These fields must be set before the first line is written.
    TIFFSetField(tiff, TIFFTAG_ROWSPERSTRIP, bits.height());
    TIFFSetField(tiff, TIFFTAG_PHOTOMETRIC, PHOTOMETRIC_MINISWHITE);
    TIFFSetField(tiff, TIFFTAG_COMPRESSION, COMPRESSION_CCITTFAX4);
    TIFFSetField(tiff, TIFFTAG_RESOLUTIONUNIT, RESUNIT_INCH);
    // Qt counts dots per metre and TIFF here per inch: 7874 becomes 200.
    TIFFSetField(tiff, TIFFTAG_XRESOLUTION, bits.dotsPerMeterX() * 0.0254);
    TIFFSetField(tiff, TIFFTAG_YRESOLUTION, bits.dotsPerMeterY() * 0.0254);
    if (!comment.isEmpty()) TIFFSetField(tiff, TIFFTAG_IMAGEDESCRIPTION, comment.constData());
    for (int y = 0; y < bits.height(); ++y)
        if (TIFFWriteScanline(tiff, bits.scanLine(y), uint32_t(y)) != 1) return false;
    // Finishes this page and starts a new one, so repeated calls add pages to the same file.
    return TIFFWriteDirectory(tiff) == 1;
}

void convertToTiffG4(const QString& from, const QString& to, const QByteArray& comment, int quarterTurns) {
    QSaveFile file(to);
    if (!file.open(QIODevice::WriteOnly)) throw Failure(Failure::AccessDenied, file.errorString());
    // TIFFClose() closes the descriptor it was given. The duplicate leaves the QSaveFile its own,
    // which it needs for commit().
    Tiff tiff(TIFFFdOpen(dup(file.handle()), "", "w"));
    if (!tiff) throw Failure(Failure::DeviceError, file.errorString());
    const Tiff source = kindOf(from) == Kind::Tiff ? openTiff(from) : Tiff();
    // Pages are read one at a time by their number in the file, so only one is in memory; other
    // formats count as a single page 0. If one fails, the exception leaves before commit() and an
    // existing target stays as it was.
    for (const int page : source ? pagesOf(source.get()) : QList<int>{0})
        if (!writePage(tiff.get(), turned(decode(from, {}, page), quarterTurns), comment))
            throw Failure(Failure::DeviceError, file.errorString());
    // Closing lets libtiff write out what it still holds, so it has to happen before commit().
    tiff.reset();
    if (!file.commit()) throw Failure(Failure::DeviceError, file.errorString());
    FileAccess::shareNew(to);
}

} // namespace Images
