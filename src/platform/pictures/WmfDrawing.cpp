// The older metafiles, drawn record by record. Their texts are in the character set of the font.
#include "Text.h"
#include "VectorDrawing.h"

#include <QPainter>
#include <QPainterPath>
#include <QtEndian>

#include <algorithm>
#include <cmath>
#include <iconv.h>
#include <optional>
#include <variant>
#include <vector>

namespace {

// The words of a record's data; zeros behind its end.
class Words {
public:
    // Copies nothing: the bytes must outlive this object.
    explicit Words(QByteArrayView bytes) : m_bytes(bytes) {}

    qsizetype count() const { return m_bytes.size() / 2; }
    // Signed, as coordinates are. Because a place outside gives 0, the callers can read a record
    // that is too short without asking for its length.
    int at(qsizetype word) const {
        return word >= 0 && word < count() ? qFromLittleEndian<qint16>(m_bytes.data() + 2 * word) : 0;
    }
    int unsignedAt(qsizetype word) const { return quint16(at(word)); }
    // Red and green share the first word, blue is the low byte of the second: 0x2010, 0x0030 gives
    // red 0x10, green 0x20, blue 0x30.
    QColor color(qsizetype word) const {
        return QColor(at(word) & 0xff, at(word) >> 8 & 0xff, at(word + 1) & 0xff);
    }
    // Here x comes first; records with single coordinates mostly hold y first and are read by
    // hand.
    QPointF point(qsizetype word) const { return QPointF(at(word), at(word + 1)); }
    // Start and length are cut to what is there; a negative length means up to the end.
    QByteArrayView bytesFrom(qsizetype word, qsizetype length = -1) const {
        const qsizetype start = std::clamp<qsizetype>(2 * word, 0, m_bytes.size());
        const qsizetype rest = m_bytes.size() - start;
        return m_bytes.sliced(start, length < 0 ? rest : std::min(length, rest));
    }

private:
    QByteArrayView m_bytes;
};

// Kept as the record has it, height in units of the drawing. The QFont is made when a text is
// drawn, since the mapping may change after the font was selected.
struct Letters {
    QString family;
    int height = 0, escapement = 0, weight = 400, charset = 0;
    bool italic = false, underline = false, strikeOut = false;
};

using Object = std::variant<std::monostate, QPen, QBrush, Letters>;

// What SaveDC keeps and RestoreDC brings back. Origin, extent and position are in units of the
// drawing, but the clip is already mapped to pixels.
struct State {
    QPointF origin;
    QSizeF extent{1, 1};
    QPen pen{Qt::black, 0};
    QBrush brush{Qt::white};
    Letters letters;
    QColor textColor = Qt::black, backColor = Qt::white;
    bool isOpaque = true, isWinding = false;
    int textAlign = 0;
    QPointF position;
    QRectF clip; // none when it is null
};

enum : int { // functions of records
    SaveDC = 0x001E,
    SetBkMode = 0x0102,
    SetPolyFillMode = 0x0106,
    RestoreDC = 0x0127,
    SelectClipRegion = 0x012C,
    SelectObject = 0x012D,
    SetTextAlign = 0x012E,
    DeleteObject = 0x01F0,
    SetBkColor = 0x0201,
    SetTextColor = 0x0209,
    SetWindowOrg = 0x020B,
    SetWindowExt = 0x020C,
    OffsetWindowOrg = 0x020F,
    LineTo = 0x0213,
    MoveTo = 0x0214,
    CreatePen = 0x02FA,
    CreateFont = 0x02FB,
    CreateBrush = 0x02FC,
    Polygon = 0x0324,
    Polyline = 0x0325,
    ScaleWindowExt = 0x0410,
    IntersectClipRect = 0x0416,
    Ellipse = 0x0418,
    Rectangle = 0x041B,
    SetPixel = 0x041F,
    TextOut = 0x0521,
    PolyPolygon = 0x0538,
    PatBlt = 0x061D,
    RoundRect = 0x061C,
    Arc = 0x0817,
    Pie = 0x081A,
    Chord = 0x0830,
    DibBitBlt = 0x0940,
    ExtTextOut = 0x0A32,
    DibStretchBlt = 0x0B41,
    StretchDib = 0x0F43,
};

// Plays the records: with a painter it draws them, without one it only learns the size.
class Player {
public:
    Player(QByteArrayView records, QRectF frame, QPainter* painter, QSizeF pixels)
        : m_records(records), m_frame(frame), m_painter(painter), m_pixels(pixels) {}

    // A record begins with its size in words, head included, and its function. A size of 5 means
    // 10 bytes: 6 of head and 4 of data, which are two words.
    void run() {
        constexpr qsizetype head = 6;
        for (qsizetype at = 0; at + head <= m_records.size();) {
            const qint64 size = 2 * qint64(qFromLittleEndian<quint32>(m_records.data() + at));
            const int function = qFromLittleEndian<quint16>(m_records.data() + at + 4);
            // A size below that of the head would never get past this record, or leave a negative
            // length for its data. Function 0 marks the end.
            if (size < head || function == 0) break;
            // The last record may claim more than the file has; it is played with the rest. The
            // loop's condition makes sure that its head is there.
            play(function,
                 Words(m_records.sliced(at + head, std::min<qint64>(size, m_records.size() - at) - head)));
            at += qsizetype(std::min<qint64>(size, m_records.size()));
        }
    }

    QSizeF extent() const { return m_largest; }

private:
    void play(int function, const Words& words) {
        // These three change only the state and are needed without a painter too, as the size
        // comes from the mapping. Each function returns whether the record was its own, which ends
        // the search.
        if (setMapping(function, words) || setObject(function, words) || setState(function, words)) return;
        if (!m_painter) return;
        // Set anew for each drawing record, because pen, brush or scale may have changed since the
        // last one.
        m_painter->setPen(pen());
        m_painter->setBrush(s.brush);
        drawLines(function, words) || drawShape(function, words) || drawPicture(function, words) ||
            drawText(function, words);
    }

    // --- where things are ------------------------------------------------------------------------------

    QPointF scale() const {
        const QSizeF whole = m_frame.isNull() ? s.extent : m_frame.size();
        return {m_pixels.width() / whole.width(), m_pixels.height() / whole.height()};
    }
    // With a height of -500, an origin at y = 500 and 100 pixels, the scale is -0.2: y = 500 lands
    // at 0 and y = 0 at 100, so y grows upwards.
    QPointF map(const QPointF& point) const {
        const QPointF origin = m_frame.isNull() ? s.origin : m_frame.topLeft();
        return {(point.x() - origin.x()) * scale().x(), (point.y() - origin.y()) * scale().y()};
    }
    // The sides of a record, last one first.
    QRectF rect(const Words& words, qsizetype first = 0) const {
        return QRectF(map({double(words.at(first + 3)), double(words.at(first + 2))}),
                      map({double(words.at(first + 1)), double(words.at(first))}))
            .normalized();
    }
    QRectF area(const Words& words, qsizetype first) const { // height, width, y, x
        const QPointF corner(words.at(first + 3), words.at(first + 2));
        return QRectF(map(corner), map(corner + QPointF(words.at(first + 1), words.at(first)))).normalized();
    }

    bool setMapping(int function, const Words& words) {
        const QPointF point(words.at(1), words.at(0));
        if (function == SetWindowOrg) {
            s.origin = point;
        } else if (function == OffsetWindowOrg) {
            s.origin += point;
        } else if (function == SetWindowExt) {
            // A side of 0 is ignored, since scale() divides by it.
            if (point.x() != 0 && point.y() != 0) setExtent({point.x(), point.y()});
        } else if (function == ScaleWindowExt) {
            // Divisor and factor for y, then the same for x. The words 2, 1, 4, 3 make 600 x 300
            // out of 800 x 600.
            if (words.at(0) != 0 && words.at(2) != 0)
                setExtent({s.extent.width() * words.at(3) / words.at(2),
                           s.extent.height() * words.at(1) / words.at(0)});
        } else {
            return false;
        }
        return true;
    }

    void setExtent(QSizeF extent) {
        constexpr double largest = 1e9;
        const double width = std::abs(extent.width()), height = std::abs(extent.height());
        // Written as a negation so that a value that is not a number is refused as well. The
        // former extent then stays.
        if (!(std::min(width, height) >= 1 && std::max(width, height) < largest)) return; // it is damaged
        s.extent = extent;
        // Only the first valid extent counts as the size of the picture; later ones change just
        // the mapping.
        if (m_largest.isEmpty()) m_largest = {width, height};
    }

    // --- pens, brushes, fonts --------------------------------------------------------------------------

    bool setObject(int function, const Words& words) {
        if (function == CreatePen) {
            static constexpr Qt::PenStyle styles[] = {Qt::SolidLine,   Qt::DashLine,       Qt::DotLine,
                                                      Qt::DashDotLine, Qt::DashDotDotLine, Qt::NoPen};
            // The low four bits hold the style; other flags are dropped, and unknown styles become
            // solid lines.
            const int style = words.at(0) & 0xf;
            // The width stays in units of the drawing until pen() scales it.
            add(QPen(words.color(3), words.at(1), style < 6 ? styles[style] : Qt::SolidLine));
        } else if (function == CreateBrush) {
            add(brushOf(words));
        } else if (function == CreateFont) {
            add(lettersOf(words));
        } else if (function == SelectObject) {
            // Records name an object by its place in the table. A number outside of it is ignored.
            if (const auto index = size_t(words.unsignedAt(0)); index < m_objects.size())
                select(m_objects[index]);
        } else if (function == DeleteObject) {
            if (const auto index = size_t(words.unsignedAt(0)); index < m_objects.size())
                m_objects[index].reset();
        } else if (function == 0x00F7 || function == 0x0142 || function == 0x01F9 || function == 0x06FF) {
            add(std::monostate()); // palettes, patterns, regions: each takes a number
        } else {
            return false;
        }
        return true;
    }

    // Takes the lowest free place, as the numbers in later records count on it: after three
    // objects at 0, 1 and 2 and the deletion of 1, the next one becomes number 1.
    void add(const Object& object) {
        for (auto& free : m_objects) {
            if (free) continue;
            free = object;
            return;
        }
        m_objects.emplace_back(object);
    }

    // A freed place changes nothing, nor does an object that was only added to keep the count.
    void select(const std::optional<Object>& object) {
        if (!object) return;
        if (const auto* pen = std::get_if<QPen>(&*object)) s.pen = *pen;
        if (const auto* brush = std::get_if<QBrush>(&*object)) s.brush = *brush;
        if (const auto* letters = std::get_if<Letters>(&*object)) s.letters = *letters;
    }

    static QBrush brushOf(const Words& words) {
        static constexpr Qt::BrushStyle hatches[] = {Qt::HorPattern,   Qt::VerPattern,
                                                     Qt::FDiagPattern, Qt::BDiagPattern,
                                                     Qt::CrossPattern, Qt::DiagCrossPattern};
        // Style 1 fills nothing, style 2 takes one of the six hatches; the rest, and hatches out
        // of range, are filled solidly.
        const int style = words.at(0), hatch = words.at(3);
        return QBrush(words.color(1), style == 1                              ? Qt::NoBrush
                                      : style == 2 && hatch >= 0 && hatch < 6 ? hatches[hatch]
                                                                              : Qt::SolidPattern);
    }

    static Letters lettersOf(const Words& words) {
        constexpr qsizetype name = 9;
        const QByteArrayView face = words.bytesFrom(name);
        // The name ends at the first zero, or with the record if it has none.
        const qsizetype end = face.indexOf('\0');
        Letters letters;
        letters.height = words.at(0);
        letters.escapement = words.at(2);
        letters.weight = words.at(4);
        // Two values share a word: italic lies in the low byte and underline in the high one, then
        // likewise strikeOut and charset.
        letters.italic = words.at(5) & 0xff;
        letters.underline = words.unsignedAt(5) >> 8;
        letters.strikeOut = words.at(6) & 0xff;
        letters.charset = words.unsignedAt(6) >> 8;
        letters.family = Text::fromCp932(end < 0 ? face : face.first(end));
        return letters;
    }

    QPen pen() const {
        QPen scaled = s.pen;
        // At least 1/1500 of the picture's width, so that thin lines and those of width 0 stay
        // visible: 2 pixels at 3000.
        scaled.setWidthF(std::max(s.pen.widthF() * std::abs(scale().x()), m_pixels.width() / 1500));
        return scaled;
    }

    // --- state -----------------------------------------------------------------------------------------

    bool setState(int function, const Words& words) {
        constexpr size_t mostStates = 1000;
        switch (function) {
        case SaveDC:
            // The limit keeps a damaged file from filling the memory; states beyond it are not
            // saved.
            if (m_saved.size() < mostStates) m_saved.push_back(s);
            break;
        case RestoreDC: {
            const int which = words.at(0); // relative when it is negative
            // With three states saved, -1 gives index 2, the latest, and 1 gives index 0, the
            // first. A 0 becomes -1 and is ignored.
            const qint64 index = which < 0 ? qint64(m_saved.size()) + which : which - 1;
            if (index < 0 || index >= qint64(m_saved.size())) break;
            s = m_saved[size_t(index)];
            // Drops the restored state and those that were saved after it.
            m_saved.resize(size_t(index));
            // Pen and brush are set before each drawing, but the painter's clip is not, so it has
            // to follow the state here.
            applyClip();
            break;
        }
        case SetBkMode:
            s.isOpaque = words.at(0) == 2;
            break;
        case SetPolyFillMode:
            s.isWinding = words.at(0) == 2;
            break;
        case SetTextAlign:
            s.textAlign = words.at(0);
            break;
        case SetBkColor:
            s.backColor = words.color(0);
            break;
        case SetTextColor:
            s.textColor = words.color(0);
            break;
        case SelectClipRegion:
            s.clip = {};
            applyClip();
            break;
        case IntersectClipRect:
            // The first rectangle becomes the clip itself, further ones narrow it.
            s.clip = s.clip.isNull() ? rect(words) : s.clip & rect(words);
            applyClip();
            break;
        default:
            return false;
        }
        return true;
    }

    // Brings the painter in line with s.clip; to be called after each change of it. Clipping is
    // switched off first, and setClipRect switches it on again.
    void applyClip() {
        if (!m_painter) return;
        m_painter->setClipping(false);
        if (!s.clip.isNull()) m_painter->setClipRect(s.clip);
    }

    // --- drawing ---------------------------------------------------------------------------------------

    QPolygonF points(const Words& words, qsizetype first, qsizetype count) const {
        QPolygonF points;
        // The count comes from the file, so it is limited to the pairs that are there: 7 words
        // from word 1 on hold three points.
        for (qsizetype i = 0; i < std::min(count, (words.count() - first) / 2); ++i)
            points << map(words.point(first + 2 * i));
        return points;
    }

    bool drawLines(int function, const Words& words) {
        const Qt::FillRule rule = s.isWinding ? Qt::WindingFill : Qt::OddEvenFill;
        if (function == MoveTo || function == LineTo) {
            const QPointF to(words.at(1), words.at(0));
            // The position is kept unmapped and mapped only here, so a change of the mapping
            // between two records applies to it too.
            if (function == LineTo) m_painter->drawLine(map(s.position), map(to));
            s.position = to;
        } else if (function == Polyline) {
            m_painter->drawPolyline(points(words, 1, words.unsignedAt(0)));
        } else if (function == Polygon) {
            m_painter->drawPolygon(points(words, 1, words.unsignedAt(0)), rule);
        } else if (function == PolyPolygon) {
            // One path for all polygons: the fill rule then lets an inner one cut a hole, while
            // polygons drawn one by one would cover each other.
            QPainterPath path;
            path.setFillRule(rule);
            const int count = words.unsignedAt(0);
            // The counts of points stand before all points. Two polygons with 4 and 3 points begin
            // at words 3 and 11.
            qsizetype next = 1 + count;
            for (int i = 0; i < count && next < words.count(); ++i) {
                path.addPolygon(points(words, next, words.unsignedAt(1 + i)));
                path.closeSubpath();
                next += 2 * words.unsignedAt(1 + i);
            }
            m_painter->drawPath(path);
        } else {
            return false;
        }
        return true;
    }

    bool drawShape(int function, const Words& words) {
        // Before the sides, arcs have two points, which are four words, and RoundRect has the
        // height and width of its corners.
        const QRectF box = rect(words, function == Arc || function == Pie || function == Chord ? 4
                                       : function == RoundRect                                 ? 2
                                                                                               : 0);
        switch (function) {
        case Rectangle:
            m_painter->drawRect(box);
            return true;
        case Ellipse:
            m_painter->drawEllipse(box);
            return true;
        case RoundRect:
            // The record gives the full width and height of the corner's ellipse, Qt wants the
            // radii.
            m_painter->drawRoundedRect(box, words.at(1) * std::abs(scale().x()) / 2,
                                       words.at(0) * std::abs(scale().y()) / 2);
            return true;
        case PatBlt:
            // The two words before the area, the raster operation, are not looked at: the area is
            // filled with the brush in any case.
            m_painter->fillRect(area(words, 2), s.brush);
            return true;
        case SetPixel:
            // One pixel of the image at any scale, not one unit of the drawing.
            m_painter->fillRect(QRectF(map({double(words.at(3)), double(words.at(2))}), QSizeF(1, 1)),
                                words.color(0));
            return true;
        case Arc:
        case Pie:
        case Chord:
            drawArc(function, words, box);
            return true;
        default:
            return false;
        }
    }

    void drawArc(int function, const Words& words, const QRectF& box) {
        // The angles are divided by its sides.
        if (box.isEmpty()) return;
        // Qt measures angles as on a circle that was stretched to the box, hence the division by
        // its sides; y is negated because it grows downwards. In a box of 200 x 100, a point 100
        // to the right and 50 above the centre is at 45 degrees.
        const auto angle = [&](qsizetype word) {
            const QPointF way = map({double(words.at(word + 1)), double(words.at(word))}) - box.center();
            return std::atan2(-way.y() / box.height(), way.x() / box.width()) * 180 / M_PI;
        };
        // The end point stands first in the record, the start point behind it.
        const double start = angle(2);
        double sweep = angle(0) - start;
        // The arc runs counterclockwise, so the sweep must be positive: from 170 to -170 degrees
        // is -340, which becomes 20. Equal angles give the whole ellipse.
        if (sweep <= 0) sweep += 360;
        // Qt counts in sixteenths of a degree: 20 degrees are 320.
        const int first = int(std::lround(start * 16)), length = int(std::lround(sweep * 16));
        if (function == Arc)
            m_painter->drawArc(box, first, length);
        else if (function == Pie)
            m_painter->drawPie(box, first, length);
        else
            m_painter->drawChord(box, first, length);
    }

    // A bitmap without the head of a file.
    static QImage bitmap(QByteArrayView bits) {
        constexpr int fileHead = 14, infoHead = 40;
        // The numbers below are read from the first 40 bytes without further checks.
        if (bits.size() < infoHead) return {};
        const auto number = [&](int at) { return qFromLittleEndian<quint32>(bits.data() + at); };
        const int depth = qFromLittleEndian<quint16>(bits.data() + 14);
        // A count of 0 stands for the full palette of the depth, 16 colours at 4 bits; above 8
        // bits there is none.
        const quint32 colors = number(32) ? number(32) : depth <= 8 ? 1u << depth : 0;
        // Three colour masks of 4 bytes may follow a head of 40 bytes.
        const quint32 masks = number(16) == 3 && number(0) == infoHead ? 12 : 0;
        QByteArray file("BM");
        // Where the pixels begin, counted from the start of the file: with 8 bits and a full
        // palette 14 + 40 + 256 * 4 = 1078.
        const quint32 pixels = fileHead + number(0) + masks + std::min(colors, 256u) * 4;
        // With the two letters these three numbers make up the 14 bytes of a file's head, which
        // Qt's reader of BMP needs.
        for (const quint32 value : {quint32(fileHead + bits.size()), 0u, pixels}) {
            const quint32 stored = qToLittleEndian(value);
            file.append(reinterpret_cast<const char*>(&stored), 4);
        }
        return Images::withAllColors(QImage::fromData(file + bits.toByteArray(), "BMP"));
    }

    bool drawPicture(int function, const Words& words) {
        // Behind the operation: sizes and places, then the bitmap.
        const qsizetype first = function == DibBitBlt       ? 4
                                : function == DibStretchBlt ? 6
                                : function == StretchDib    ? 7
                                                            : 0;
        if (first == 0) return false;
        // Height, width, y and x take four words, then the bitmap follows: for DibBitBlt at word
        // 8. It is drawn whole into that area; the part of the source that the record names is not
        // regarded.
        const QImage image = bitmap(words.bytesFrom(first + 4));
        if (!image.isNull()) m_painter->drawImage(area(words, first), image);
        // Also when the bitmap can't be read, because the record was recognised.
        return true;
    }

    bool drawText(int function, const Words& words) {
        if (function == TextOut) {
            const int length = words.unsignedAt(0);
            // The text fills whole words, and the place stands behind it: 5 letters take 3 words,
            // so y is word 4 and x is word 5.
            const qsizetype place = 1 + (length + 1) / 2;
            drawText({double(words.at(place + 1)), double(words.at(place))}, words.bytesFrom(1, length));
        } else if (function == ExtTextOut) {
            const int length = words.unsignedAt(2), options = words.at(3);
            constexpr int opaque = 2, clipped = 4;
            // The rectangle is only stored with one of these options. It takes four words and
            // moves the text from word 4 to word 8.
            const bool hasBox = options & (opaque | clipped);
            if (options & opaque)
                m_painter->fillRect(QRectF(map(words.point(4)), map(words.point(6))).normalized(),
                                    s.backColor);
            drawText({double(words.at(1)), double(words.at(0))}, words.bytesFrom(hasBox ? 8 : 4, length));
        } else {
            return false;
        }
        return true;
    }

    // Old programs name no character set, or that of western letters, and write in that of their system: it
    // was Japanese. Others take any set that has all the letters of a text.
    static QString decoded(QByteArrayView bytes, int charset) {
        static constexpr std::pair<int, const char*> others[] = {
            {2, "ISO-8859-1"}, {129, "CP949"}, {134, "GBK"}, {136, "BIG5"}};
        for (const auto& [number, name] : others)
            if (number == charset) return converted(bytes, name);
        return Text::fromCp932(bytes);
    }

    static QString converted(QByteArrayView bytes, const char* from) {
        const iconv_t converter = iconv_open("UTF-8", from);
        // A system without this character set still shows something: each byte as a Latin letter.
        if (converter == iconv_t(-1)) return QString::fromLatin1(bytes);
        // Enough room, as a character takes at most four bytes in UTF-8 and at least one byte
        // here.
        QByteArray result(bytes.size() * 4, Qt::Uninitialized);
        char* in = const_cast<char*>(bytes.data()); // is only read
        char* out = result.data();
        size_t inLeft = size_t(bytes.size()), outLeft = size_t(result.size());
        // Stops at the first bytes that it can't convert and moves out along; what was converted
        // until then is kept.
        iconv(converter, &in, &inLeft, &out, &outLeft);
        iconv_close(converter);
        return QString::fromUtf8(result.first(out - result.data()));
    }

    void drawText(QPointF place, QByteArrayView bytes) {
        constexpr int updatesPosition = 1, right = 2, center = 6, bottom = 8, baseline = 24;
        const QString text = decoded(bytes, s.letters.charset);
        if (text.isEmpty()) return;
        // With this flag texts follow each other, and the place in the record is ignored.
        if (s.textAlign & updatesPosition) place = s.position;

        // In pixels; a height of 0 leaves the choice to the program, here 12.
        const double height = std::abs(s.letters.height == 0 ? 12 : s.letters.height * scale().y());
        QFont font(s.letters.family);
        font.setPixelSize(std::clamp(int(std::lround(height)), 1, 2000));
        font.setBold(s.letters.weight >= 600);
        font.setItalic(s.letters.italic);
        font.setUnderline(s.letters.underline);
        font.setStrikeOut(s.letters.strikeOut);
        // A positive height is that of the line, a negative one that of the letters.
        if (s.letters.height > 0) {
            // The font was first set to the line's height and is now reduced by the measured
            // ratio: for 40 wanted and a line of 50 it becomes 40 * 40 / 50 = 32.
            const double line = QFontMetricsF(font).height();
            font.setPixelSize(std::max(1, int(std::lround(height * height / line))));
        }
        const QFontMetricsF metrics(font);
        const double width = metrics.horizontalAdvance(text);
        // The values share bits, center holds that of right and baseline that of bottom, so the
        // masked value is compared as a whole.
        const int across = s.textAlign & center;
        const double left = across == center ? -width / 2 : across == right ? -width : 0;
        const int down = s.textAlign & baseline;
        // Qt places a text by its baseline: it moves up by the descent to stand on the place, or
        // down by the ascent to hang from it.
        const double base = down == baseline ? 0 : down == bottom ? -metrics.descent() : metrics.ascent();

        m_painter->save();
        // Moved first, then turned: so the text turns about its place, and the alignment turns
        // with it.
        m_painter->translate(map(place));
        // The angle is in tenths of a degree, counterclockwise, while Qt turns clockwise: 900
        // makes the text run upwards.
        m_painter->rotate(-s.letters.escapement / 10.0);
        m_painter->setFont(font);
        m_painter->setPen(s.textColor);
        m_painter->drawText(QPointF(left, base), text);
        m_painter->restore();
        // The width is in pixels, the position in units: 50 pixels at a scale of 0.2 move it by
        // 250.
        if (s.textAlign & updatesPosition) s.position += QPointF(width / scale().x(), 0);
    }

    // A view of bytes that WmfDrawing owns.
    const QByteArrayView m_records;
    const QRectF m_frame; // of the whole picture; null: the first extent tells
    QPainter* const m_painter;
    const QSizeF m_pixels;
    QSizeF m_largest;
    State s;
    std::vector<State> m_saved;
    // The place is the object's number; an empty one is free for the next object.
    std::vector<std::optional<Object>> m_objects;
};

// Plays the records once without a painter to learn the size, and again for each painting. Each
// time a new Player starts from the default state, so nothing is left over from the run before.
class WmfDrawing : public VectorDrawing {
public:
    explicit WmfDrawing(const QByteArray& data) : m_data(data) {
        constexpr qsizetype placeableHead = 22, head = 18;
        const bool isPlaceable = data.startsWith("\xd7\xcd\xc6\x9a");
        // The records start at byte 18, or at 40 behind a placeable head.
        const qsizetype start = head + (isPlaceable ? placeableHead : 0);
        // The size stays empty, by which VectorDrawing::read drops the drawing.
        if (data.size() <= start) return;
        // Taken from the member, not from the argument, so that the view stays valid as long as
        // this object.
        m_records = QByteArrayView(m_data).sliced(start);
        Player player(m_records, {}, nullptr, {1, 1});
        player.run();
        m_size = player.extent();
        if (!isPlaceable) return;
        // Left, top, right and bottom, from byte 6 on. The length was checked above.
        const Words box(QByteArrayView(m_data).sliced(6, 8));
        const QRectF frame = QRectF(box.point(0), box.point(2)).normalized();
        if (m_size.isEmpty()) m_frame = frame; // else the records have a mapping of their own
        // The frame decides on the proportions even if the records have an extent, which then is
        // stretched to it.
        if (!frame.isEmpty()) m_size = frame.size();
    }

private:
    QSizeF size() const override { return m_size; }
    void paint(QPainter& painter, const QSizeF& pixels) const override {
        Player(m_records, m_frame, &painter, pixels).run();
    }

    const QByteArray m_data;
    QByteArrayView m_records;
    QRectF m_frame;
    QSizeF m_size;
};

} // namespace

// Never null, even for damaged data: the caller has to look at the size.
std::unique_ptr<VectorDrawing> readWmf(const QByteArray& data) {
    return std::make_unique<WmfDrawing>(data);
}
