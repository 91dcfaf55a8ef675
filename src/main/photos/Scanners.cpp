/*
 * Wraps the SANE library: one class starts it and lists devices, the other opens a device, reads
 * its choices, applies settings and turns the raw data into images. Options are looked up by name
 * at each use, because setting one can change which others are active. A scan sets source, mode
 * and resolution, widens the area, then starts and reads sheet after sheet. SANE errors become
 * Failure exceptions, and a cancel is only a flag that the reading thread looks at between its
 * calls.
 */
#include "Scanners.h"

#include "Failure.h"

#include <QRegularExpression>

#include <algorithm>
#include <csignal>
#include <pthread.h>
#include <sane/sane.h>
#include <sane/saneopts.h>

// Returns only for SANE_STATUS_GOOD. Statuses that mean something else in their place, such as the
// end of data or an empty feeder after some sheets, must be handled before calling this.
static void require(SANE_Status status) {
    if (status == SANE_STATUS_GOOD) return;
    static constexpr struct {
        SANE_Status status;
        const char* text;
    } texts[] = {
        {SANE_STATUS_DEVICE_BUSY, "スキャナは、ほかのプログラムが使用しています。"},
        {SANE_STATUS_JAMMED, "スキャナに紙が詰まっています。"},
        {SANE_STATUS_NO_DOCS, "スキャナに原稿がありません。"},
        {SANE_STATUS_COVER_OPEN, "スキャナのカバーが開いています。"},
        {SANE_STATUS_ACCESS_DENIED, "スキャナを使用する権限がありません。"},
        {SANE_STATUS_NO_MEM, "メモリが足りないため、読み取ることができません。"},
    };
    for (const auto& [known, text] : texts)
        if (known == status) throw Failure(Failure::DeviceError, text);
    throw Failure(Failure::DeviceError,
                  QString("スキャナから読み取ることができません。\n%1").arg(sane_strstatus(status)));
}

// Drivers end their reading thread by force, also after each sheet (SANE 1.2 and 1.3), wherever it is: then
// it kept locks of the C library, for which the scan or the whole program waited for ever. This stands in
// place of the C library's function, and leaves such threads their usual way: they end where they read, write
// or wait.
extern "C" Q_DECL_EXPORT int pthread_setcanceltype(int, int* previous) {
    // Reports success but changes nothing, so the type told as the previous one is the deferred
    // one that threads start with.
    if (previous) *previous = PTHREAD_CANCEL_DEFERRED;
    return 0;
}

// --- which there are -------------------------------------------------------------------------------------

Scanners::Scanners() {
    // After a jam, drivers may still write what nobody reads any more. That must not end the program.
    std::signal(SIGPIPE, SIG_IGN);
    require(sane_init(nullptr, nullptr));
}

Scanners::~Scanners() {
    // Ends all use of the library and its handles, so each Scanner must be destroyed before.
    sane_exit();
}

QList<Scanners::Device> Scanners::find() const {
    const SANE_Device** devices = nullptr;
    // SANE_FALSE asks for remote devices too. The list belongs to SANE and ends with a null
    // pointer; its texts are copied because a later search or sane_exit makes it invalid.
    require(sane_get_devices(&devices, SANE_FALSE));
    QList<Device> found;
    for (; devices && *devices; ++devices)
        found << Device{(*devices)->name,
                        QString("%1 %2 (%3)").arg((*devices)->vendor, (*devices)->model, (*devices)->name)};
    return found;
}

// --- one of them -----------------------------------------------------------------------------------------

Scanner::Scanner(const QString& name) {
    // If this throws, the destructor does not run, so sane_close never gets a handle that was not
    // opened.
    require(sane_open(name.toUtf8().constData(), &m_handle));
}

Scanner::~Scanner() {
    sane_close(m_handle);
}

int Scanner::option(const char* name) const {
    // Option 0 holds the number of options, so the search starts at 1 and 0 is free to mean that
    // there is none. A null descriptor ends the list. Inactive or read-only options count as
    // missing.
    for (int number = 1; const SANE_Option_Descriptor* each = sane_get_option_descriptor(m_handle, number);
         ++number)
        if (each->name && qstrcmp(each->name, name) == 0 && SANE_OPTION_IS_ACTIVE(each->cap) &&
            SANE_OPTION_IS_SETTABLE(each->cap))
            return number;
    return 0;
}

bool Scanner::isFeeder(const QString& source) {
    // Matches a part of the name in any case: "ADF Front" is a feeder, "Flatbed" is not.
    static const QRegularExpression names("feeder|adf|duplex", QRegularExpression::CaseInsensitiveOption);
    return source.contains(names);
}

static int toNumber(const SANE_Option_Descriptor* option, SANE_Word word) {
    // Fixed-point words carry 16 bits after the point: 300 is stored as 19660800. Fractions are
    // dropped.
    return option->type == SANE_TYPE_FIXED ? int(SANE_UNFIX(word)) : word;
}

Scanner::Choices Scanner::choices() const {
    const auto texts = [this](const char* name) {
        QStringList found;
        const int number = option(name);
        const SANE_Option_Descriptor* each = number ? sane_get_option_descriptor(m_handle, number) : nullptr;
        // Other kinds of constraint give an empty list, which stands for no choice.
        if (each && each->type == SANE_TYPE_STRING && each->constraint_type == SANE_CONSTRAINT_STRING_LIST)
            for (const SANE_String_Const* text = each->constraint.string_list; *text; ++text)
                found << QString::fromUtf8(*text);
        return found;
    };
    Choices choices{texts(SANE_NAME_SCAN_SOURCE), texts(SANE_NAME_SCAN_MODE), {}};
    const int number = option(SANE_NAME_SCAN_RESOLUTION);
    const SANE_Option_Descriptor* each = number ? sane_get_option_descriptor(m_handle, number) : nullptr;
    if (each && each->constraint_type == SANE_CONSTRAINT_RANGE) {
        const SANE_Range* range = each->constraint.range;
        // A range may allow hundreds of values, so just the usual ones within it are offered: 50
        // to 300 gives 75, 100, 150, 200 and 300.
        for (const int usual : {75, 100, 150, 200, 300, 400, 600, 1200})
            if (usual >= toNumber(each, range->min) && usual <= toNumber(each, range->max))
                choices.resolutions << usual;
    } else if (each && each->constraint_type == SANE_CONSTRAINT_WORD_LIST) {
        const SANE_Word* words = each->constraint.word_list;
        // The first word is the count of those that follow: {3, 600, 150, 300} gives 150, 300, 600
        // after sorting.
        for (int i = 1; i <= words[0]; ++i)
            choices.resolutions << toNumber(each, words[i]);
        std::ranges::sort(choices.resolutions);
    }
    return choices;
}

void Scanner::set(const char* name, const QString& value) {
    const int number = option(name);
    // An option that is missing, or an empty value, leaves the driver's own setting.
    if (!number || value.isEmpty()) return;
    QByteArray text = value.toUtf8();
    // The driver expects a buffer of the size it declares and may write back into it. With a size
    // of 32, "Gray" is filled up with zeros to 32 bytes; the added 1 keeps room for the final zero
    // if the declared size is smaller.
    text.resize(std::max<qsizetype>(text.size() + 1, sane_get_option_descriptor(m_handle, number)->size),
                '\0');
    require(sane_control_option(m_handle, number, SANE_ACTION_SET_VALUE, text.data(), nullptr));
}

void Scanner::set(const char* name, int value) {
    const int number = option(name);
    if (!number) return;
    SANE_Word word =
        sane_get_option_descriptor(m_handle, number)->type == SANE_TYPE_FIXED ? SANE_FIX(value) : value;
    require(sane_control_option(m_handle, number, SANE_ACTION_SET_VALUE, &word, nullptr));
}

// Moves an edge of the area to a place in millimetres, or as far as the device goes, but never inwards.
void Scanner::widenTo(const char* edge, double place, int resolution) {
    const int number = option(edge);
    if (!number) return;
    const SANE_Option_Descriptor* each = sane_get_option_descriptor(m_handle, number);
    // For devices that measure in pixels: 210 mm at 300 dots an inch become 2480.
    if (each->unit == SANE_UNIT_PIXEL) place *= resolution / 25.4;
    SANE_Word wanted = each->type == SANE_TYPE_FIXED ? SANE_FIX(place) : SANE_Word(place);
    if (each->constraint_type == SANE_CONSTRAINT_RANGE)
        wanted = std::clamp(wanted, each->constraint.range->min, each->constraint.range->max);
    SANE_Word present = 0;
    require(sane_control_option(m_handle, number, SANE_ACTION_GET_VALUE, &present, nullptr));
    // Place 0 is a left or upper edge, where outwards means smaller; for the others it means
    // larger. An area that is already wide enough stays as it is.
    if (place > 0 ? wanted > present : wanted < present)
        require(sane_control_option(m_handle, number, SANE_ACTION_SET_VALUE, &wanted, nullptr));
}

// Drivers begin with areas of their own: of a drawing in A4 some would leave out the edge with its title.
void Scanner::makeRoomForA4(int resolution) {
    constexpr struct {
        const char* edge;
        double place;
    } edges[] = {
        {SANE_NAME_PAGE_WIDTH, 210}, {SANE_NAME_PAGE_HEIGHT, 297}, // of the feeder: the others depend on it
        {SANE_NAME_SCAN_TL_X, 0},    {SANE_NAME_SCAN_TL_Y, 0},
        {SANE_NAME_SCAN_BR_X, 210},  {SANE_NAME_SCAN_BR_Y, 297},
    };
    for (const auto& [edge, place] : edges)
        attempt([&] { widenTo(edge, place, resolution); });
}

// The reading thread tells the driver: both at once would wait for each other's end.
void Scanner::cancel() {
    // The flag is never reset: after a cancel this Scanner reads no further sheets.
    m_isCancelled = true;
}

void Scanner::scan(const Settings& settings, const std::function<void(const QImage&)>& arrived) {
    set(SANE_NAME_SCAN_SOURCE, settings.source); // what else there is depends on it
    set(SANE_NAME_SCAN_MODE, settings.mode);
    const bool isInk = settings.mode.contains("lineart", Qt::CaseInsensitive);
    // Line art has one bit for each sample; for other modes 8 are asked for, but sampleAt also
    // copes with 16.
    if (!isInk) attempt([this] { set(SANE_NAME_BIT_DEPTH, 8); });
    set(SANE_NAME_SCAN_RESOLUTION, settings.resolution);
    makeRoomForA4(settings.resolution);

    // Runs sane_cancel on each way out, exceptions included, and on the thread that reads, as the
    // driver needs it.
    struct End {
        SANE_Handle handle;
        ~End() { sane_cancel(handle); }
    } const atTheEnd{m_handle};
    for (int sheet = 0; !m_isCancelled; ++sheet) {
        const SANE_Status status = sane_start(m_handle);
        // An empty feeder is the normal end after the first sheet, but a failure before it. The
        // cancel is checked first, so that a status coming with it is not reported as an error.
        if (m_isCancelled || (status == SANE_STATUS_NO_DOCS && sheet > 0)) return;
        require(status);
        QImage image = readSheet();
        if (m_isCancelled) return;
        // 300 dots an inch become 11811 a metre.
        const int dotsPerMeter = int(settings.resolution / 0.0254);
        image.setDotsPerMeterX(dotsPerMeter);
        image.setDotsPerMeterY(dotsPerMeter);
        arrived(image);
        // The glass would give the same sheet again without end.
        if (!isFeeder(settings.source)) return;
    }
}

// --- pictures --------------------------------------------------------------------------------------------

namespace {

// The sample of a pixel, out of a line with one or three of them for each.
int sampleAt(const QByteArray& data, const SANE_Parameters& frame, int line, int x, int samples, int sample) {
    const qsizetype start = qsizetype(line) * frame.bytes_per_line;
    const qsizetype index = qsizetype(x) * samples + sample;
    // Reading past the data gives 255 instead of touching foreign memory.
    const auto byteAt = [&](qsizetype at) { return at < data.size() ? uchar(data[at]) : 255; };
    // The leftmost pixel is the highest bit: index 10 is in byte 1, shifted right by 5.
    if (frame.depth == 1) return byteAt(start + index / 8) >> (7 - index % 8) & 1 ? 0 : 255; // 1 is ink
    // Takes the high byte of a sample in the machine's byte order, the second one on
    // little-endian: 0x1234 becomes 0x12.
    if (frame.depth == 16) return byteAt(start + 2 * index + (Q_BYTE_ORDER == Q_LITTLE_ENDIAN));
    return byteAt(start + index);
}

} // namespace

// Some devices send a picture in three frames, one for each colour.
QImage Scanner::readSheet() {
    // One GiB for each frame, which keeps the sizes within an int.
    constexpr qsizetype mostBytes = 1 << 30;
    QImage image;
    for (bool isLast = false; !isLast;) {
        SANE_Parameters frame{};
        // Asked again for each frame, since the parameters are certain only after sane_start.
        require(sane_get_parameters(m_handle, &frame));
        isLast = frame.last_frame;
        QByteArray data, part(1 << 16, Qt::Uninitialized);
        for (;;) {
            SANE_Int length = 0;
            const SANE_Status status = sane_read(m_handle, reinterpret_cast<SANE_Byte*>(part.data()),
                                                 SANE_Int(part.size()), &length);
            if (m_isCancelled) return {};
            if (status == SANE_STATUS_EOF) break;
            require(status);
            // Checked before appending; the status is chosen here to get its message from require.
            if (data.size() + length > mostBytes) require(SANE_STATUS_NO_MEM);
            data.append(part.constData(), length);
        }
        // Hand-held ones don't know the height before.
        const int lines = frame.bytes_per_line > 0 ? int(data.size() / frame.bytes_per_line) : 0;
        // The first frame fixes the size; later ones are cut to it, and pixels they lack keep
        // their white.
        if (image.isNull()) {
            image = QImage(frame.pixels_per_line, lines, QImage::Format_RGB32);
            image.fill(Qt::white);
        }
        // A null image means no complete line arrived, or no memory for the picture.
        if (image.isNull()) require(lines ? SANE_STATUS_NO_MEM : SANE_STATUS_IO_ERROR);
        const int samples = frame.format == SANE_FRAME_RGB ? 3 : 1;
        const int shift = frame.format == SANE_FRAME_RED     ? 16
                          : frame.format == SANE_FRAME_GREEN ? 8
                          : frame.format == SANE_FRAME_BLUE  ? 0
                                                             : -1;
        for (int y = 0; y < std::min(lines, image.height()); ++y) {
            auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(y));
            for (int x = 0; x < std::min(frame.pixels_per_line, image.width()); ++x) {
                const int first = sampleAt(data, frame, y, x, samples, 0);
                // Replaces one colour and keeps the other two: a green sample of 0x40 turns white
                // ffffffff into ffff40ff.
                if (shift >= 0)
                    pixels[x] = (pixels[x] & ~(0xffu << shift)) | QRgb(first) << shift;
                else if (samples == 3)
                    pixels[x] =
                        qRgb(first, sampleAt(data, frame, y, x, 3, 1), sampleAt(data, frame, y, x, 3, 2));
                else
                    pixels[x] = qRgb(first, first, first);
            }
        }
        // Each further colour frame needs its own start; after the last one, scan starts the next
        // sheet.
        if (!isLast) require(sane_start(m_handle));
    }
    return image;
}
