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
#include <QTextBoundaryFinder>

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
            if (!hasTabs) text.remove(u'\t');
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

// Qt 6.4 and 6.8 also end lines at a blank that follows a bracket, as in "498( 500)". One that keeps lines
// together is as wide.
QString withWholeBrackets(QString text) {
    for (qsizetype i = 1; i < text.size(); ++i)
        if (text[i] == u' ' && (text[i - 1] == u'(' || text[i - 1] == QChar::Nbsp)) text[i] = QChar::Nbsp;
    return text;
}

std::unique_ptr<QTextLayout> layoutOf(const Paragraph& paragraph) {
    auto layout = std::make_unique<QTextLayout>(withWholeBrackets(paragraph.text));
    if (!paragraph.formats.isEmpty()) layout->setFont(paragraph.formats.front().format.font());
    layout->setFormats(paragraph.formats);
    QTextOption option = PageText::breaking();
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

static bool isWithinNumber(QStringView text, qsizetype place) {
    if (place < 1 || place >= text.size()) return false;
    const auto isMark = [](QChar letter) { return QStringView(u".,:/").contains(letter); };
    const QChar before = text[place - 1], behind = text[place];
    if (before.isDigit()) return behind.isDigit() || isMark(behind);
    return behind.isDigit() && (before == u'.' || (place > 1 && isMark(before) && text[place - 2].isDigit()));
}

// Qt 6.4 and 6.8 also end lines within "No.10" and "0.152". They end before it then. A list without blanks,
// as "0.152,0.149" or "-0.12、+0.25", is one word for Qt: where it is longer than the line, that ends between
// two values.
static void keepNumbersWhole(QTextLine& line, const QString& text, QTextBoundaryFinder& breaks,
                             double width) {
    const qsizetype start = line.textStart();
    qsizetype end = start + line.textLength();
    if (end >= text.size()) return;
    breaks.setPosition(end);
    if (breaks.isAtBoundary() && !isWithinNumber(text, end)) return;
    do
        end = breaks.toPreviousBoundary();
    while (isWithinNumber(text, end));
    if (end <= start) {
        line.setNumColumns(int(text.size() - start)); // to see how much fits
        end = std::max<qsizetype>(line.xToCursor(width, QTextLine::CursorOnCharacter), start + 1);
        const auto behindLast = [&](QChar mark) { return text.lastIndexOf(mark, end - 1) + 1; };
        if (const qsizetype value = std::max({behindLast(u','), behindLast(u'/'), behindLast(u'、')});
            value > start)
            end = value;
    }
    line.setNumColumns(int(end - start), width);
}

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
        const QString text = layout->text();
        QTextBoundaryFinder breaks(QTextBoundaryFinder::Line, text);
        layout->beginLayout();
        while (true) {
            QTextLine line = layout->createLine();
            if (!line.isValid()) break;
            line.setLineWidth(room.width);
            keepNumbersWhole(line, text, breaks, room.width);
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
