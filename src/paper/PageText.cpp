#include "PageText.h"

#include "RichText.h"
#include "RtfText.h"
#include "Twips.h"

#include <QFontDatabase>
#include <QFontInfo>
#include <QGlyphRun>
#include <QHash>
#include <QPaintEngine>
#include <QPainter>

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

constexpr double tabStop = Twips::PerInch / 2;
constexpr double tolerance = 1; // of heights that add up

QTextCharFormat formatOf(const CFont& font) {
    QTextCharFormat format;
    QFont letters = Fonts::toQFont(font);
    letters.setPixelSize(std::max(1, qRound(font.Size * Twips::PerPoint)));
    letters.setHintingPreference(QFont::PreferNoHinting);
    letters.setStyleStrategy(QFont::ForceOutline);
    format.setFont(letters);
    format.setForeground(Fonts::color(font.Color));
    return format;
}

bool hasBoldFace(const QFont& font) {
    static QHash<QString, bool> known;
    const QString face = QFontInfo(font).family();
    const auto found = known.constFind(face);
    if (found != known.constEnd()) return *found;
    const QStringList styles = QFontDatabase::styles(face);
    const auto isBold = [&](const QString& style) { return QFontDatabase::bold(face, style); };
    return known[face] = std::any_of(styles.begin(), styles.end(), isBold);
}

struct Paragraph {
    QString text;
    QList<QTextLayout::FormatRange> formats;
    Qt::Alignment alignment = Qt::AlignLeft;
};

// The last run's font is that of an empty paragraph, which is as high as its letters would be.
std::vector<Paragraph> paragraphsOf(const RtfText& content, bool hasTabs) {
    std::vector<Paragraph> result(1);
    const auto align = [&] {
        const size_t at = result.size() - 1;
        if (at < content.paragraphs.size() && content.paragraphs[at])
            result.back().alignment = content.paragraphs[at];
    };
    align();
    qsizetype start = 0;
    for (const RtfText::Run& run : content.runs) {
        const QTextCharFormat format = formatOf(run.font);
        bool first = true;
        for (const QStringView line : QStringView(content.text).mid(start, run.length).split(u'\n')) {
            if (!first) {
                result.emplace_back();
                align();
            }
            first = false;
            QString text = line.toString();
            if (!hasTabs) text.replace(u'\t', u' ');
            Paragraph& paragraph = result.back();
            paragraph.formats.append({int(paragraph.text.size()), int(text.size()), format});
            paragraph.text += text;
        }
        start += run.length;
    }
    return result;
}

RtfText plainContent(const QString& text, const CFont& font, Qt::Alignment alignment) {
    RtfText content;
    QString lines = text;
    lines.replace(QLatin1String("\r\n"), QLatin1String("\n"));
    lines.replace(u'\r', u'\n');
    content.append(lines, font);
    content.paragraphs.assign(size_t(lines.count(u'\n')) + 1, alignment & Qt::AlignHorizontal_Mask);
    return content;
}

std::unique_ptr<QTextLayout> layoutOf(const Paragraph& paragraph) {
    auto layout = std::make_unique<QTextLayout>(paragraph.text);
    if (!paragraph.formats.isEmpty()) layout->setFont(paragraph.formats.front().format.font());
    layout->setFormats(paragraph.formats);
    QTextOption option = PageText::breaking();
    option.setWrapMode(QTextOption::WrapAnywhere); // endLine() looks for a better place
    option.setAlignment(paragraph.alignment);
    layout->setTextOption(option);
    layout->setCacheEnabled(true);
    return layout;
}

} // namespace

QTextOption PageText::breaking() {
    QTextOption option;
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    option.setTabStopDistance(tabStop);
    option.setUseDesignMetrics(true);
    return option;
}

PageText PageText::rich(const QString& rtf, const TextRoom& room, const CFont& plainFont) {
    return laidOut(RichText::isRtf(rtf) ? RtfText::fromRtf(rtf) : plainContent(rtf, plainFont, {}), room);
}

PageText PageText::plain(const QString& text, const CFont& font, Qt::Alignment alignment,
                         const TextRoom& room) {
    return laidOut(plainContent(text, font, alignment), room);
}

// The pitch at which lines fill a height: one for all, but none is lower than its letters.
static double fillingPitch(QList<double> letters, double height) {
    std::sort(letters.begin(), letters.end(), std::greater());
    for (qsizetype i = 0; i < letters.size(); ++i) {
        const double even = height / double(letters.size() - i);
        if (letters[i] <= even) return even;
        height -= letters[i];
    }
    return 0;
}

// --- where lines end -------------------------------------------------------------------------------------

namespace {

// What ends with a line, the best kind first. A number is one word with all its signs. The other kinds part
// only words that are longer than a line.
enum class LineEnd { Word, Stroke, Sign, Number, NumberSign, Comma, Letter, Never };

// Opening marks end no line, closing ones and points begin none, not even beside blanks. Leading marks stay
// with the letter behind them, following ones with that before.
constexpr QStringView opening = u"([{「『【〔〈《〝｢“‘";
constexpr QStringView closing = u")]}」』】〕〉》〟｣”’";
constexpr QStringView points = u"!,.:;=?、。､｡→~～〜";
constexpr QStringView leading = u"+±−$¥￥\\№'\"";
constexpr QStringView following = u"%|°′″‰℃℉…‥'\"・･ー々〻ゝゞヽヾ゛゜ｰﾞﾟぁぃぅぇぉっゃゅょゎゕゖ"
                                  "ァィゥェォッャュョヮヵヶｧｨｩｪｫｬｭｮｯ";

// Full-width signs and numbers are as those of half the width.
QString withNarrowSigns(QString text) {
    for (QChar& letter : text)
        if (letter >= u'！' && letter <= u'｝') letter = QChar(letter.unicode() - u'！' + u'!');
    return text;
}

bool isClosing(QChar letter) {
    return closing.contains(letter) || points.contains(letter);
}

// Of these each is a word. Units in one letter, as ㎡, are signs.
bool isJapanese(QChar letter) {
    const bool isUnit = letter >= u'㌀' && letter <= u'㏿';
    return (letter >= u'⺀' && !isUnit) || letter == u'→' || letter == u'~';
}

// The letters to which the marks beside a place belong, as in "(左)".
QChar letterBefore(QStringView text, qsizetype place) {
    --place;
    while (place > 0 && isClosing(text[place]) && !isJapanese(text[place]))
        --place;
    return text[place];
}
QChar letterBehind(QStringView text, qsizetype place) {
    while (place + 1 < text.size() && opening.contains(text[place]))
        ++place;
    return text[place];
}

// As in "1,200", but not in "0.152,0.149".
bool partsThousands(QStringView text, qsizetype comma) {
    const auto isDigit = [&](qsizetype at) { return at >= 0 && at < text.size() && text[at].isDigit(); };
    return isDigit(comma - 1) && isDigit(comma + 1) && isDigit(comma + 2) && isDigit(comma + 3) &&
           !isDigit(comma + 4);
}

bool mayEndLine(QStringView text, qsizetype place) {
    const QChar before = text[place - 1], behind = text[place];
    if (behind.isSpace() || isClosing(behind) || before == QChar::Nbsp) return false;
    const QStringView letters = text.first(place).trimmed(); // "498( 500)" is one word
    if (!letters.isEmpty() && opening.contains(letters.back())) return false;
    return before.isSpace() || (!leading.contains(before) && !following.contains(behind));
}

LineEnd lineEndAt(QStringView text, qsizetype place) {
    if (!mayEndLine(text, place)) return LineEnd::Never;
    const QChar before = text[place - 1], behind = text[place], last = letterBefore(text, place);
    // A stroke begins no line, a hyphen only that of a number, except where a long word is parted.
    const bool isJoined = behind == u'/' || (behind == u'-' && before.isLetter());
    if (!isJoined && (before.isSpace() || isJapanese(last) || isJapanese(letterBehind(text, place))))
        return LineEnd::Word;
    if (before == u',') return partsThousands(text, place - 1) ? LineEnd::Comma : LineEnd::Word;
    if (before == u'/') return LineEnd::Stroke;
    if (QStringView(u"+-−×/([{").contains(behind) || closing.contains(before)) return LineEnd::Sign;
    const bool isBehindNumber = last.isDigit() && before != u'=';
    if (isBehindNumber != behind.isDigit()) return isBehindNumber ? LineEnd::Number : LineEnd::NumberSign;
    return LineEnd::Letter;
}

// Qt says how many letters have room; from there it goes back to the best place.
void endLine(QTextLine& line, const QTextLayout& layout, QStringView text, double width) {
    const qsizetype start = line.textStart(), full = start + line.textLength();
    if (full >= text.size()) return;
    qsizetype end = full;
    LineEnd best = LineEnd::Never;
    for (qsizetype place = full; place > start && best != LineEnd::Word; --place) {
        const LineEnd kind = lineEndAt(text, place);
        if (kind >= best || !layout.isValidCursorPosition(int(place))) continue;
        best = kind;
        end = place;
    }
    // Qt counts columns, of which one may be several letters, as "𠮷".
    for (int columns = int(end - start); columns > 0 && start + line.textLength() > end; --columns)
        line.setNumColumns(columns, width);
}

} // namespace

PageText PageText::laidOut(const RtfText& content, const TextRoom& room) {
    PageText result;
    result.m_linePitch = room.linePitch;
    if (content.text.isEmpty()) return result;
    const bool onPitch = room.linePitch > 0;

    auto paragraphs = std::make_shared<Paragraphs>();
    QList<QTextLine> lines;
    QList<double> letters; // their heights; on a pitch that is lower they may meet
    double needed = 0;
    for (const Paragraph& paragraph : paragraphsOf(content, !onPitch)) {
        const auto& layout = paragraphs->emplace_back(layoutOf(paragraph));
        const QString text = withNarrowSigns(layout->text());
        layout->beginLayout();
        while (true) {
            QTextLine line = layout->createLine();
            if (!line.isValid()) break;
            line.setLineWidth(room.width);
            endLine(line, *layout, text, room.width);
            const double height = onPitch ? std::min(line.height(), room.linePitch) : line.height();
            if (needed + height > room.height + tolerance) {
                result.m_isWhole = false;
                break;
            }
            needed += height;
            letters << height;
            lines << line;
        }
        layout->endLayout();
        if (!result.m_isWhole) break;
    }

    const auto mostOnPitch = int(std::round(room.height) / std::max(1.0, std::round(room.linePitch)));
    if (onPitch && (!result.m_isWhole || lines.size() > mostOnPitch))
        result.m_linePitch = fillingPitch(letters, room.height);
    double top = 0;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const double height = std::max(letters[i], result.m_linePitch);
        lines[i].setPosition({0, top + height - lines[i].height()});
        top += height;
        result.m_size = {std::max(result.m_size.width(), lines[i].naturalTextWidth()), top};
    }
    result.m_lineCount = int(lines.size());
    result.m_paragraphs = paragraphs;
    return result;
}

template <typename Visit>
void PageText::visitLines(Visit&& visit) const {
    int left = m_lineCount; // one that had no room may follow
    for (size_t i = 0; left > 0 && i < m_paragraphs->size(); ++i) {
        const QTextLayout& layout = *(*m_paragraphs)[i];
        for (int number = 0; left > 0 && number < layout.lineCount(); ++number, --left)
            visit(layout, layout.lineAt(number));
    }
}

QStringList PageText::lines() const {
    QStringList result;
    visitLines([&](const QTextLayout& layout, const QTextLine& line) {
        result << layout.text().mid(line.textStart(), line.textLength());
    });
    return result;
}

QList<double> PageText::lineBottoms() const {
    QList<double> result;
    visitLines([&](const QTextLayout&, const QTextLine& line) { result << line.y() + line.height(); });
    return result;
}

QRectF PageText::bounds() const {
    QRectF result;
    visitLines([&](const QTextLayout&, const QTextLine& line) { result |= line.naturalTextRect(); });
    return result;
}

// Qt 6.4 and 6.8 thicken letters of a face without a bold one, but not as large as they are laid out here. A
// PDF has them right; on a screen they are drawn again, a little beside.
static void drawBold(QPainter& painter, const QTextLayout& layout, const QTextLine& line,
                     const QPointF& topLeft) {
    constexpr double thickness = 1 / 24.0; // of the letters' height
    const int lineEnd = line.textStart() + line.textLength();
    for (const QTextLayout::FormatRange& range : layout.formats()) {
        const QFont font = range.format.font();
        const int start = std::max(range.start, line.textStart());
        const int end = std::min(range.start + range.length, lineEnd);
        if (start >= end || !font.bold() || hasBoldFace(font)) continue;
        painter.setPen(range.format.foreground().color());
        for (const QGlyphRun& run : line.glyphRuns(start, end - start))
            painter.drawGlyphRun(topLeft + QPointF(font.pixelSize() * thickness, 0), run);
    }
}

void PageText::draw(QPainter& painter, const QPointF& topLeft) const {
    const bool isScreen = painter.paintEngine()->type() == QPaintEngine::Raster;
    visitLines([&](const QTextLayout& layout, const QTextLine& line) {
        line.draw(&painter, topLeft);
        if (isScreen) drawBold(painter, layout, line, topLeft);
    });
}
