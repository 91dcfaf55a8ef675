/*
 * Finds, reads and changes the shooting data in JPEG files without decoding the picture. A walk
 * over the segments before the picture yields the block's place and bytes, and Exiv2 turns these
 * into items that are converted to texts, numbers and fractions. Changes go the other way: Exiv2
 * encodes the items again, and the result is either patched over the old bytes or put into a newly
 * written file. The place found by the walk is used for writing later, so nothing may move the
 * segments in between.
 */
#include "Exif.h"

#include "Dates.h"
#include "Failure.h"
#include "FileAccess.h"
#include "Images.h"
#include "Paths.h"
#include "Text.h"

#include <QFile>
#include <QFileInfo>
#include <QStringDecoder>

#include <algorithm>
#include <exiv2/error.hpp>
#include <exiv2/exif.hpp>
#include <exiv2/xmp_exiv2.hpp>
#include <fcntl.h>
#include <mutex>
#include <sys/stat.h>

namespace Exif {
namespace {

const QByteArray exifMark("Exif\0\0", 6), profileMark("ICC_PROFILE\0", 12);
// The length field of a segment has 16 bits and counts itself (2 bytes) and the mark (6), which
// leaves 65527 bytes for the data.
constexpr qsizetype largestSegment = 0xffff - 2 - 6;

// Where a JPEG file keeps its shooting data.
struct Block {
    bool isJpeg = false;
    qint64 segment = 0; // the marker's place; where one belongs when there is none
    QByteArray bytes;   // the data, which begins 10 bytes behind the marker
    bool exists() const { return !bytes.isEmpty(); }
};

// What stands before the picture in a JPEG file.
struct Segment {
    uchar marker;
    int length;      // without the marker
    QByteArray head; // marker, length, what it is for
};

// Reads the 10 bytes that begin a segment and leaves the file right behind them, where the data of
// an Exif segment starts. Returns nothing where a walk has to end: at the picture (0xda), at the
// end of the file or at bytes that are no marker. A length below 2 couldn't even count its own
// field and ends the walk too, so every step leads forward.
std::optional<Segment> segmentAt(QFile& file, qint64 place) {
    if (file.pos() != place && !file.seek(place)) return {};
    const QByteArray head = file.read(10);
    if (head.size() < 4 || uchar(head[0]) != 0xff) return {};
    const Segment segment{uchar(head[1]), uchar(head[2]) << 8 | uchar(head[3]), head};
    const bool isPicture = segment.marker < 0xc0 || segment.marker == 0xda || segment.marker == 0xd9;
    return isPicture || segment.length < 2 ? std::optional<Segment>() : segment;
}

// Expects the file at its first byte. Without an Exif segment the bytes stay empty and the place
// is where one can be inserted: 2, right behind the start marker, or behind a JFIF segment. If
// that one stands at 2 with a length of 16, the place becomes 2 + 2 + 16 = 20.
Block findBlock(QFile& file) {
    Block block;
    if (file.read(2) != "\xff\xd8") return block;
    block.isJpeg = true;
    block.segment = 2;
    qint64 place = 2;
    while (const auto segment = segmentAt(file, place)) {
        if (segment->marker == 0xe1 && segment->head.endsWith(exifMark)) {
            block.segment = place;
            // The length includes its own 2 bytes and the 6 of the mark, which have been read with
            // the head: of a length of 1008, 1000 bytes are left.
            block.bytes = file.read(segment->length - 8);
            return block;
        }
        place += 2 + segment->length;
        if (segment->marker == 0xe0) block.segment = place; // readers want the JFIF segment first
    }
    return block;
}

// The segments that tell what the photo's colours mean. Empty when they aren't those of a screen: a photo for
// printers has lost its inks when it is saved again.
QByteArray colorProfile(QFile& photo) {
    // 2 bytes of marker, 2 of length, 12 of mark and 2 of numbers make 18; the 16 bytes of the
    // profile before its colour space make 34.
    constexpr int colorsAt = 34; // behind marker, length, mark and numbers: the profile's seventeenth byte
    QByteArray profile;
    qint64 place = 2;
    while (const auto segment = segmentAt(photo, place)) {
        // Head and rest together are the complete segment, length + 2 bytes, so it can be put into
        // another file unchanged. Other segments are skipped without reading their data.
        const QByteArray whole =
            segment->marker == 0xe2 ? segment->head + photo.read(segment->length - 8) : QByteArray();
        if (whole.mid(4, profileMark.size()) == profileMark) profile += whole;
        place += 2 + segment->length;
    }
    // A large profile is spread over several segments. Only the first holds the profile's header,
    // and it stands first in the joined bytes.
    return profile.mid(colorsAt, 4) == "RGB " ? profile : QByteArray();
}

Exiv2::ExifData decode(const QByteArray& bytes) {
    // A static local is initialized once even when several threads arrive together, so Exiv2 is
    // set up before the first decoding. The mutex has to be static as well: Exiv2 keeps the lock
    // function and calls it long after this lambda has returned.
    static const bool ready = [] {
        Exiv2::LogMsg::setLevel(Exiv2::LogMsg::mute);
        // The reader of XMP packets in Exiv2 0.27 and 0.28, which shooting data may hold too, serves one
        // thread at a time.
        static std::recursive_mutex mutex;
        return Exiv2::XmpParser::initialize([](void*, bool lock) { lock ? mutex.lock() : mutex.unlock(); },
                                            nullptr);
    }();
    Q_UNUSED(ready)
    Exiv2::ExifData data;
    if (!bytes.isEmpty())
        Exiv2::ExifParser::decode(data, reinterpret_cast<const Exiv2::byte*>(bytes.constData()),
                                  uint32_t(bytes.size()));
    return data;
}

// Reads single items and converts them to Qt's types, with an empty or zero result for missing
// ones. It keeps a reference only: the data must outlive it.
class Items {
public:
    explicit Items(const Exiv2::ExifData& data) : m_data(data) {}

    // Cameras write ASCII; programs write UTF-8 or the encoding of Japanese Windows.
    QString text(const char* key) const {
        const Exiv2::Value* value = find(key);
        if (!value || value->size() <= 0) return {};
        QByteArray bytes(value->size(), '\0');
        value->copy(reinterpret_cast<Exiv2::byte*>(bytes.data()), Exiv2::bigEndian);
        // The stored size includes the closing zero and whatever padding follows it. The raw bytes
        // are taken because Exiv2 would print an item of undefined type, such as ExifVersion, as a
        // row of numbers.
        bytes.truncate(qstrnlen(bytes.constData(), size_t(bytes.size())));
        QStringDecoder utf8(QStringDecoder::Utf8);
        const QString text = utf8(bytes);
        return (utf8.hasError() ? Text::fromCp932(bytes) : text).trimmed();
    }

    // Whole numbers arrive from rational() with the denominator 0 and are returned as they are,
    // 4000/0 as 4000; so nothing is divided by zero. Real fractions lose what follows the point:
    // 5/2 gives 2.
    int number(const char* key) const {
        const Rational value = rational(key);
        return value.denominator > 1 ? int(value.numerator / value.denominator) : int(value.numerator);
    }

    // Splits Exiv2's printed form, "10/600" into 10 and 600, without reducing it. A whole number
    // has no slash, which leaves its denominator at 0.
    Rational rational(const char* key) const {
        const Exiv2::Value* value = find(key);
        if (!value || value->count() < 1) return {};
        const QString text = QString::fromStdString(value->toString(0));
        return {text.section(u'/', 0, 0).toLongLong(), text.section(u'/', 1, 1).toLongLong()};
    }

private:
    const Exiv2::Value* find(const char* key) const {
        const auto item = m_data.findKey(Exiv2::ExifKey(key));
        // An entry without a value reports invalidTypeId; asking it for its value would throw.
        return item == m_data.end() || item->typeId() == Exiv2::invalidTypeId ? nullptr : &item->value();
    }
    const Exiv2::ExifData& m_data;
};

// Whether the item had to be changed.
void setDate(Exiv2::ExifData& data, const char* key, const QDateTime& date) {
    // An invalid date means that this item is to stay as it is.
    if (!date.isValid()) return;
    QString time = date.toString(QStringLiteral("HH:mm:ss"));
    const QString stored = Items(data).text(key);
    // Midnight stands for a date without a time. With "2008:05:17 10:20:30" stored, the 18th at
    // 00:00:00 becomes "2008:05:18 10:20:30". If the stored text hasn't the full 19 characters,
    // midnight itself is written.
    if (date.time() == QTime(0, 0) && stored.size() == 19) time = stored.right(8);
    // Adds the item when the photo has none. The text has 19 characters each time, so a stored
    // date of the usual form keeps its length and can be changed in place.
    data[key] = date.toString(QStringLiteral("yyyy:MM:dd ")).append(time).toStdString();
}

// Puts a changed block of the same length back into the file.
bool patch(QFile& file, const Block& block, const QByteArray& bytes) {
    // Only the stretch from the first to the last differing byte is written. If bytes 100 and 119
    // differ, from is 100 and to is 120, and 20 bytes go to the file. Without a difference both
    // are the full size, nothing is written and the result is true.
    const auto [oldFirst, newFirst] =
        std::mismatch(block.bytes.begin(), block.bytes.end(), bytes.begin(), bytes.end());
    const qsizetype from = newFirst - bytes.begin();
    qsizetype to = bytes.size();
    while (to > from && bytes[to - 1] == block.bytes[to - 1])
        --to;
    // The data begins 10 bytes behind the segment's place. The flush must come before writeDates()
    // restores the file's times: bytes written later, on closing, would renew them.
    return file.seek(block.segment + 10 + from) &&
           file.write(bytes.constData() + from, to - from) == to - from && file.flush();
}

QByteArray segmentOf(const Exiv2::Blob& data) {
    if (data.empty()) return {};
    if (qsizetype(data.size()) > largestSegment) throw Failure(Failure::Overflow);
    // The length field counts itself and the mark, but not the marker. 1000 bytes of data give
    // 1008, stored as 0x03 0xf0, the high byte first whatever byte order the data has.
    const int length = int(data.size()) + 8;
    return QByteArray("\xff\xe1").append(char(length >> 8)).append(char(length)) + exifMark +
           QByteArray(reinterpret_cast<const char*>(data.data()), qsizetype(data.size()));
}

// A new file with other segments in the old one's place.
void rebuild(QFile& file, const Block& block, const QByteArray& segments) {
    file.seek(0);
    QByteArray content = file.readAll();
    // An existing segment is replaced whole, its 10 bytes of head included. Where there was none,
    // a length of 0 makes this an insertion.
    content.replace(block.segment, block.exists() ? 10 + block.bytes.size() : 0, segments);
    Paths::writeFile(file.fileName(), content);
}

} // namespace

QDate dayOf(const QString& time) {
    // Takes the first ten characters, so "2008:05:17 10:20:30" becomes "2008/05/17". The leading
    // colons are needed because this namespace has a type Dates of its own.
    return ::Dates::parse(time.left(10).replace(u':', u'/'));
}

std::optional<Data> read(const QString& path) {
    return attemptOr(std::optional<Data>(), [&]() -> std::optional<Data> {
        QFile file(path);
        if (!FileAccess::openPlain(file)) return {};
        const Exiv2::ExifData stored = decode(findBlock(file).bytes);
        if (stored.empty()) return {};
        const Items items(stored);
        Data data;
        data.DateTime = items.text("Exif.Image.DateTime");
        data.DateTimeDigitized = items.text("Exif.Photo.DateTimeDigitized");
        data.DateTimeOriginal = items.text("Exif.Photo.DateTimeOriginal");
        data.PixelXDimension = items.number("Exif.Photo.PixelXDimension");
        data.PixelYDimension = items.number("Exif.Photo.PixelYDimension");
        data.Software = items.text("Exif.Image.Software");
        data.Make = items.text("Exif.Image.Make");
        data.Model = items.text("Exif.Image.Model");
        data.ImageDescription = items.text("Exif.Image.ImageDescription");
        data.ExifVersion = items.text("Exif.Photo.ExifVersion");
        data.ExposureTime = items.rational("Exif.Photo.ExposureTime");
        data.LightSource = items.number("Exif.Photo.LightSource");
        data.Flash = items.number("Exif.Photo.Flash");
        data.FocalLength = items.rational("Exif.Photo.FocalLength");
        data.ShutterSpeedValue = items.rational("Exif.Photo.ShutterSpeedValue");
        data.ISOSpeedRatings = items.number("Exif.Photo.ISOSpeedRatings");
        data.ResolutionUnit = items.number("Exif.Image.ResolutionUnit");
        data.XResolution = items.rational("Exif.Image.XResolution");
        data.YResolution = items.rational("Exif.Image.YResolution");
        data.Artist = items.text("Exif.Image.Artist");
        data.Copyright = items.text("Exif.Image.Copyright");
        data.CompressedBitsPerPixel = items.rational("Exif.Photo.CompressedBitsPerPixel");
        data.FNumber = items.rational("Exif.Photo.FNumber");
        data.ApertureValue = items.rational("Exif.Photo.ApertureValue");
        data.MaxApertureValue = items.rational("Exif.Photo.MaxApertureValue");
        data.BrightnessValue = items.rational("Exif.Photo.BrightnessValue");
        data.ExposureBiasValue = items.rational("Exif.Photo.ExposureBiasValue");
        // A missing item gives 0 and becomes 1, upright; larger values than 8 become 8.
        data.Orientation = qBound(1, items.number("Exif.Image.Orientation"), 8);
        return data;
    });
}

Preview preview(const QString& path) {
    return attemptOr(Preview(), [&]() -> Preview {
        QFile file(path);
        if (!FileAccess::openPlain(file)) return {};
        const Exiv2::ExifData stored = decode(findBlock(file).bytes);
        const auto jpeg = stored.findKey(Exiv2::ExifKey("Exif.Thumbnail.JPEGInterchangeFormat"));
        // The item itself holds only a number; Exiv2 attaches the small picture's bytes to it as
        // its data area.
        if (jpeg == stored.end() || jpeg->sizeDataArea() <= 0) return {};
        QByteArray bytes(jpeg->sizeDataArea(), '\0');
        const Exiv2::DataBuf area = jpeg->dataArea();
        std::copy_n(Exiv2::makeSlice(area, 0, size_t(bytes.size())).cbegin(), bytes.size(), bytes.begin());
        const Items items(stored);
        return {bytes,
                {items.number("Exif.Photo.PixelXDimension"), items.number("Exif.Photo.PixelYDimension")}};
    });
}

bool writeDates(const QString& path, const Dates& dates) {
    return attemptOr(false, [&] {
        QFile file(path);
        struct stat before;
        if (!QFileInfo(path).isFile() || !file.open(QIODevice::ReadWrite | QIODevice::ExistingOnly) ||
            fstat(file.handle(), &before) != 0)
            return false;
        // The times were taken before this, since reading may already change the time of last
        // access.
        const Block block = findBlock(file);
        if (!block.isJpeg) return false;
        Exiv2::ExifData data = decode(block.bytes);
        setDate(data, "Exif.Image.DateTime", dates.DateTime);
        setDate(data, "Exif.Photo.DateTimeDigitized", dates.DateTimeDigitized);
        setDate(data, "Exif.Photo.DateTimeOriginal", dates.DateTimeOriginal);

        // Dates have a fixed length: where the photo has them, a few bytes change in place.
        QByteArray bytes(block.bytes.constData(), block.bytes.size());
        Exiv2::Blob rebuilt;
        const bool little = bytes.isEmpty() || bytes.startsWith("II");
        // When all items fit into their old places, Exiv2 changes the bytes it was given, although
        // they are passed as const, and leaves rebuilt empty. That is why bytes is a real copy: if
        // it shared its memory with block.bytes, patch() would find no difference. A new block is
        // written little-endian, an old one keeps its byte order.
        const Exiv2::WriteMethod method = Exiv2::ExifParser::encode(
            rebuilt, reinterpret_cast<const Exiv2::byte*>(bytes.constData()), uint32_t(bytes.size()),
            little ? Exiv2::littleEndian : Exiv2::bigEndian, data);
        if (method == Exiv2::wmIntrusive)
            rebuild(file, block, segmentOf(rebuilt));
        else if (!patch(file, block, bytes))
            return false;

        const timespec times[] = {before.st_atim, before.st_mtim};
        // Set by path, which holds for both ways of writing: rebuild() writes by name and not
        // through the open file.
        return utimensat(AT_FDCWD, QFile::encodeName(path).constData(), times, 0) == 0;
    });
}

// The shooting data of a photo for an upright picture of this size.
static Exiv2::Blob dataFor(Block photo, QSize size) {
    Exiv2::ExifData data = attemptOr(Exiv2::ExifData(), [&] { return decode(photo.bytes); });
    if (data.empty()) return {};
    // The small picture, the turn and the old size describe the photo, not the new picture. An
    // orientation left at 6 would make viewers turn an upright picture once more.
    Exiv2::ExifThumb(data).erase();
    data["Exif.Image.Orientation"] = uint16_t(1);
    data["Exif.Photo.PixelXDimension"] = uint32_t(size.width());
    data["Exif.Photo.PixelYDimension"] = uint32_t(size.height());
    for (const char* key : {"Exif.Image.ImageWidth", "Exif.Image.ImageLength"})
        if (const auto item = data.findKey(Exiv2::ExifKey(key)); item != data.end()) data.erase(item);

    Exiv2::Blob bytes;
    auto* old = reinterpret_cast<Exiv2::byte*>(photo.bytes.data());
    const Exiv2::WriteMethod method = Exiv2::ExifParser::encode(
        bytes, old, uint32_t(photo.bytes.size()),
        photo.bytes.startsWith("II") ? Exiv2::littleEndian : Exiv2::bigEndian, data);
    if (method != Exiv2::wmIntrusive) bytes.assign(old, old + photo.bytes.size()); // changed in their place
    return bytes;
}

void inherit(const QString& photo, const QString& made) {
    QFile source(photo), target(made);
    if (!source.open(QIODevice::ReadOnly)) throw Failure(Failure::FileNotFound, photo);
    if (!target.open(QIODevice::ReadWrite | QIODevice::ExistingOnly)) throw Failure::fromErrno(EACCES, made);
    // The size is read from the new file itself, so that must be a finished JPEG file. Data too
    // large for one segment throws in segmentOf() before anything is written.
    QByteArray segments = segmentOf(dataFor(findBlock(source), Images::info(made).size));
    // Goes through the source a second time; colorProfile() seeks to its own start, wherever
    // findBlock() has stopped.
    segments += colorProfile(source);
    if (!segments.isEmpty()) rebuild(target, findBlock(target), segments);
}

} // namespace Exif
