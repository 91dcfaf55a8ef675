/*
 * Converts layout sheets to and from a little-endian binary file. decode and encode mirror each
 * other field by field: a header, two lists of texts for all sheets, then each sheet with its
 * pages and their boxes, so a change on one side needs its counterpart on the other. Reader checks
 * lengths and counts against the bytes left before it uses them, and throws when they don't fit.
 */
#include "mdlDesignFileIO.h"

#include "Failure.h"
#include "Paths.h"
#include "Text.h"

#include <QDataStream>
#include <QFile>

#include <cerrno>
#include <limits>

namespace {

// Little-endian numbers, and texts behind their length.
class Reader {
public:
    // m_left runs beside the stream and holds the bytes not yet read; whatever reads must lower it
    // by the same amount, or the later checks go wrong.
    explicit Reader(const QByteArray& content) : m_stream(content), m_left(content.size()) {
        m_stream.setByteOrder(QDataStream::LittleEndian);
    }

    qint16 word() { return number<qint16>(); }
    qint32 integer() { return number<qint32>(); }
    QString text() {
        const int length = count(word(), 1);
        QByteArray bytes(length, Qt::Uninitialized);
        m_stream.readRawData(bytes.data(), length);
        m_left -= length;
        return Text::fromCp932(bytes);
    }
    void skip(int bytes) {
        m_stream.skipRawData(count(bytes, 1));
        m_left -= bytes;
    }
    // So many things, each of so many bytes at least, can still follow.
    int count(int number, int smallest) {
        // Multiplied in 64 bits so that a huge number can't wrap round. With 100 bytes left, 2
        // sheets of at least 42 bytes pass (84), 3 don't (126). Negative numbers are refused as
        // well.
        require(number >= 0 && qint64(number) * smallest <= m_left);
        return number;
    }

private:
    template <typename Number>
    Number number() {
        // QDataStream itself doesn't throw at the end of the data, so the check has to come first.
        require(m_left >= qint64(sizeof(Number)));
        Number value;
        m_stream >> value;
        m_left -= sizeof value;
        return value;
    }
    static void require(bool met) {
        if (!met)
            throw Failure(Failure::InternalError, QStringLiteral("レイアウトのファイルが壊れています。"));
    }

    QDataStream m_stream;
    qint64 m_left;
};

class Writer {
public:
    explicit Writer(QByteArray& content) : m_stream(&content, QIODevice::WriteOnly) {
        m_stream.setByteOrder(QDataStream::LittleEndian);
    }

    void word(qsizetype value) {
        // Counts and lengths are signed 16-bit numbers in the file: 32768 would be read back as
        // negative and refused.
        if (value > std::numeric_limits<qint16>::max()) throw Failure(Failure::Overflow);
        m_stream << qint16(value);
    }
    void integers(std::initializer_list<int> values) {
        for (const int value : values)
            m_stream << qint32(value);
    }
    void text(const QString& text) {
        const QByteArray bytes = Text::toCp932(text);
        // The length counts the bytes in CP932, not the characters: two kana of full width give 4.
        word(bytes.size());
        m_stream.writeRawData(bytes.data(), int(bytes.size()));
    }

private:
    QDataStream m_stream;
};

// An empty text is nothing but its 2-byte length.
constexpr int smallestText = 2;
// Two empty texts (4), number and size (12), the skipped part (20), orientation (4) and the page
// count (2).
constexpr int smallestSheet = 42;
// Three numbers (12), an empty text (2), the skipped part (12) and three box counts (6).
constexpr int smallestPage = 32;
constexpr int margin = 720; // nothing reads the margins

QStringList readTexts(Reader& in, int expected) {
    in.word(); // dimensions
    const int count = in.count(in.integer(), smallestText);
    in.integer(); // lower bound
    QStringList texts;
    while (texts.size() < count)
        texts.append(in.text());
    // Filled up with empty texts, so that the caller can index as many as it expects. Surplus ones
    // are read all the same, which keeps the stream in step.
    while (texts.size() < expected)
        texts.append(QString());
    return texts;
}

void writeTexts(Writer& out, const CDesignSheets& sheets, QString CDesignSheet::*text) {
    out.word(1);
    out.integers({int(sheets.size()), 0});
    for (const CDesignSheet& sheet : sheets)
        out.text(sheet.*text);
}

void read(Reader& in, CPhotoPrintStyle& box) {
    for (int* edge : {&box.Left, &box.Top, &box.Right, &box.Bottom})
        *edge = in.integer();
}
void read(Reader& in, CCOMPrintStyle& box) {
    // The cast picks the overload for the four edges; without it the function would call itself.
    read(in, static_cast<CPhotoPrintStyle&>(box));
    box.PhotoIndex = in.integer();
}
void write(Writer& out, const CPhotoPrintStyle& box) {
    out.integers({box.Left, box.Top, box.Right, box.Bottom});
}
void write(Writer& out, const CCOMPrintStyle& box) {
    write(out, static_cast<const CPhotoPrintStyle&>(box));
    out.integers({box.PhotoIndex});
}

template <typename Box>
void readBoxes(Reader& in, QList<Box>& boxes) {
    // The size in memory stands for the size in the file, 16 bytes for four edges. A member that
    // isn't stored would make count refuse valid files.
    boxes.resize(in.count(in.word(), sizeof(Box)));
    for (Box& box : boxes)
        read(in, box);
}
template <typename Box>
void writeBoxes(Writer& out, const QList<Box>& boxes) {
    out.word(boxes.size());
    for (const Box& box : boxes)
        write(out, box);
}

CDesignPage readPage(Reader& in) {
    CDesignPage page;
    for (int* number : {&page.PhtNum, &page.ComNum, &page.BeenNum})
        *number = in.integer();
    // This text and the 12 bytes after it aren't kept; writePage puts an empty text and three
    // zeros in their place.
    in.text();
    in.skip(12);
    readBoxes(in, page.Photos);
    readBoxes(in, page.Coms);
    readBoxes(in, page.Beens);
    return page;
}

void writePage(Writer& out, const CDesignPage& page) {
    out.integers({page.PhtNum, page.ComNum, page.BeenNum});
    out.text(QString());
    out.integers({0, 0, 0});
    writeBoxes(out, page.Photos);
    writeBoxes(out, page.Coms);
    writeBoxes(out, page.Beens);
}

CDesignSheet readSheet(Reader& in) {
    CDesignSheet sheet;
    sheet.ShtName = in.text();
    sheet.Name = in.text();
    sheet.SizeNo = in.integer();
    sheet.Size.cx = in.integer();
    sheet.Size.cy = in.integer();
    in.skip(4 + 4 * 4); // a reserved word and the margins
    sheet.Orientation = in.integer();
    const int pages = in.count(in.word(), smallestPage);
    // The loop below goes by the size of the list, so pages already in a new sheet would displace
    // stored ones.
    sheet.DPages.clear();
    while (sheet.DPages.size() < pages)
        sheet.DPages.append(readPage(in));
    return sheet;
}

void writeSheet(Writer& out, const CDesignSheet& sheet) {
    out.text(sheet.ShtName);
    out.text(sheet.Name);
    out.integers(
        {sheet.SizeNo, sheet.Size.cx, sheet.Size.cy, 0, margin, margin, margin, margin, sheet.Orientation});
    out.word(sheet.DPages.size());
    for (const CDesignPage& page : sheet.DPages)
        writePage(out, page);
}

} // namespace

CDesignSheets mdlDesignFileIO::decode(const QByteArray& content) {
    CDesignSheets sheets;
    // No content means no sheets; it isn't taken for a damaged file.
    if (content.isEmpty()) return sheets;
    Reader in(content);
    in.skip(8); // the tag "LX", a version and a reserved word
    const int count = in.count(in.integer(), smallestSheet);
    const QStringList keys = readTexts(in, count);
    readTexts(in, count); // the names, which stand with the layouts as well
    for (int i = 0; i < count; ++i) {
        CDesignSheet sheet = readSheet(in);
        if (!keys[i].isEmpty()) sheet.Name = keys[i]; // the list holds where the two differ
        sheets.append(sheet);
    }
    return sheets;
}

QByteArray mdlDesignFileIO::encode(const CDesignSheets& sheets) {
    QByteArray content;
    Writer out(content);
    out.text(QStringLiteral("LX"));
    out.word(1);
    out.word(0);
    out.integers({int(sheets.size())});
    // Name comes first because decode takes its keys from the first list.
    writeTexts(out, sheets, &CDesignSheet::Name);
    writeTexts(out, sheets, &CDesignSheet::ShtName);
    for (const CDesignSheet& sheet : sheets)
        writeSheet(out, sheet);
    return content;
}

CDesignSheets mdlDesignFileIO::LoadLayoutFile(const QString& path) {
    QFile file(Paths::resolve(path));
    if (!file.exists()) return {};
    if (!file.open(QFile::ReadOnly)) throw Failure::fromErrno(errno, file.fileName());
    const QByteArray content = file.readAll();
    // readAll returns what it got even when reading fails, so only the error state tells a short
    // read from a short file.
    if (file.error() != QFile::NoError) throw Failure(Failure::DeviceError, file.errorString());
    try {
        return decode(content);
    } catch (const Failure& failure) {
        // decode doesn't know where its bytes come from, so the file name is added here; the
        // failure number stays the same.
        throw Failure(failure.number(), failure.description() + u'\n' + file.fileName());
    }
}

void mdlDesignFileIO::SaveLayoutFile(const QString& path, const CDesignSheets& sheets) {
    const QString target = Paths::resolve(path);
    // Without sheets the file is removed, which LoadLayoutFile reads back as an empty list.
    if (!sheets.isEmpty()) {
        Paths::writeFile(target, encode(sheets));
    } else if (QFile::exists(target) && !QFile::remove(target)) {
        throw Failure::fromErrno(errno, target);
    }
}
