// Enhanced metafiles, by way of SVG.
#include "VectorDrawing.h"

#include <QHash>
#include <QPainter>
#include <QRawFont>
#include <QSvgRenderer>
#include <QtEndian>

#include <algorithm>
#include <cstdlib>
#include <emf2svg.h>
#include <mutex>

namespace {

class EmfDrawing : public VectorDrawing {
public:
    explicit EmfDrawing(const QByteArray& svg) { m_picture.load(svg); }

private:
    QSizeF size() const override { return m_picture.isValid() ? m_picture.viewBoxF().size() : QSizeF(); }
    void paint(QPainter& painter, const QSizeF& pixels) const override {
        m_picture.render(&painter, QRectF({}, pixels));
    }

    mutable QSvgRenderer m_picture;
};

// The letters of a font in the order of their numbers in it.
QString lettersOf(const QString& family) {
    QString all;
    for (char32_t letter = u' '; letter < 0xfffe; ++letter)
        if (!QChar::isSurrogate(letter)) all += QChar(char16_t(letter));
    const QList<quint32> numbers = QRawFont::fromFont(QFont(family)).glyphIndexesForString(all);
    QString letters(0x10000, u' ');
    for (qsizetype i = numbers.size() - 1; i >= 0; --i) // of several letters with one shape the first counts
        if (numbers[i] > 0 && numbers[i] < letters.size()) letters[numbers[i]] = all[i];
    return letters;
}

// Windows may store a text by the numbers that its letters have in the font. The library (libemf2svg 1.1)
// would write anywhere in the memory for Japanese fonts, and shut fontconfig down while Qt uses it: so it
// gets letters.
void numbersToLetters(QByteArray& file) {
    enum : quint32 { SelectObject = 37, DeleteObject = 40, CreateFont = 82, TextA = 83, TextW = 84 };
    constexpr quint32 isNumbers = 0x10;
    constexpr qsizetype head = 8, faceAt = 40, faceLength = 32, countAt = 44, textAt = 48, optionsAt = 52;
    char* const bytes = file.data();
    const auto number = [&](qsizetype at) {
        return at + 4 <= file.size() ? qFromLittleEndian<quint32>(bytes + at) : 0;
    };
    QHash<quint32, QString> fonts;
    QHash<QString, QString> letters;
    QString font;
    for (qsizetype at = 0; number(at + 4) >= head; at += number(at + 4)) {
        const quint32 type = number(at), object = number(at + head), options = number(at + optionsAt);
        if (type == SelectObject) {
            font = fonts.value(object, font);
        } else if (type == DeleteObject) {
            fonts.remove(object);
        } else if (type == CreateFont && at + faceAt + 2 * faceLength <= file.size()) {
            QString face(faceLength, Qt::Uninitialized);
            qFromLittleEndian<char16_t>(bytes + at + faceAt, faceLength, face.data());
            fonts[object] = face.section(QChar(), 0, 0);
        } else if ((type == TextA || type == TextW) && options & isNumbers) {
            const qint64 text = at + qint64(number(at + textAt));
            const qint64 count = std::min<qint64>(number(at + countAt), (file.size() - text) / 2);
            if (!letters.contains(font)) letters[font] = lettersOf(font);
            const QString& known = letters[font];
            for (qint64 i = 0; i < count; ++i) {
                char* const place = bytes + text + 2 * i;
                qToLittleEndian<char16_t>(known[qFromLittleEndian<quint16>(place)].unicode(), place);
            }
            qToLittleEndian<quint32>(TextW, bytes + at);
            qToLittleEndian<quint32>(options & ~isNumbers, bytes + at + optionsAt);
        }
    }
}

// The library (libemf2svg 1.1) closes every path at its end, and with it the outline that is to stay open. A
// path that closes itself has two marks.
QByteArray withOpenLines(QByteArray svg) {
    const QByteArray mark = "Z ";
    const QByteArray strokeOnly = "fill=\"none\"";
    for (qsizetype at = svg.indexOf("Z \" stroke="); at >= 0; at = svg.indexOf("Z \" stroke=", at + 1)) {
        const qsizetype end = svg.indexOf('>', at);
        if (QByteArrayView(svg).sliced(at, end < 0 ? 0 : end - at).contains(strokeOnly))
            svg.replace(at, mark.size(), QByteArray(mark.size(), ' '));
    }
    return svg;
}

// An arc that is clipped says so twice, and then nobody reads the document.
QByteArray clippedOnce(QByteArray svg) {
    const QByteArray clip = "clip-path=\"";
    for (qsizetype at = svg.indexOf(clip), next; at >= 0; at = next) {
        next = svg.indexOf(clip, at + 1);
        if (next < 0 || svg.indexOf('>', at) < next) continue;
        const qsizetype length = svg.indexOf('"', next + clip.size()) + 1 - next;
        svg.replace(next, length, QByteArray(length, ' '));
    }
    return svg;
}

} // namespace

std::unique_ptr<VectorDrawing> readEmf(const QByteArray& data) {
    static std::mutex oneAtATime; // the library has variables of its own
    const std::lock_guard lock(oneAtATime);
    generatorOptions options{};
    options.svgDelimiter = true;
    options.emfplus = false; // it draws nothing of these comments, and damaged ones make it write anywhere
    options.imgWidth = 0;    // as the file says
    // It reads the fields of the last record without asking whether the file has them.
    QByteArray content = data + QByteArray(1024, '\0');
    numbersToLetters(content);
    char* text = nullptr;
    size_t length = 0;
    const bool isRead = emf2svg(content.data(), size_t(data.size()), &text, &length, &options) == 1;
    const std::unique_ptr<char, void (*)(void*)> owned(text, std::free);
    if (!isRead || !text) return nullptr;
    return std::make_unique<EmfDrawing>(clippedOnce(withOpenLines(QByteArray(text, qsizetype(length)))));
}
