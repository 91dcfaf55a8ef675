/*
 * Makes the cover of a photo ledger in two ways: drawPage() paints it, and toRtf() writes it as a
 * document of paragraphs and shapes. Both take labels and values from rows(), but each has its own
 * positions, millimetres in rows() and points in toRtf(). A row that is added or moved therefore
 * has to be changed in both places.
 */
#include "CoverDocument.h"

#include "Dates.h"
#include "PagePainter.h"
#include "Text.h"
#include "Twips.h"

#include <algorithm>

namespace {

// Millimetres on the sheet.
constexpr double ruleLeft = 35, ruleRight = 175, labelLeft = 36, valueLeft = 66;

const QString faceName = QStringLiteral("ＭＳ Ｐ明朝");

CFont letters(double size) {
    CFont font;
    font.Name = faceName;
    font.Size = size;
    return font;
}

QRectF box(double left, double top, double right, double bottom) {
    return {QPointF(left, top) * Twips::PerMm, QPointF(right, bottom) * Twips::PerMm};
}

QString eraDate(const QDate& date) {
    // A date that is missing leaves its row with a label and an empty value.
    return date.isValid() ? Dates::format(date, "ggge年 M月d日") : QString();
}

// As many letters as one line of the width takes.
qsizetype fitting(const QString& text, const CFont& font, double width) {
    // A binary search: "fits" letters are known to fit, more than "most" are known not to. The
    // middle is rounded up so that the search ends: with 3 and 4 left it tries 4, while 3 would be
    // tried forever. The result is 0 when not even one letter fits.
    qsizetype fits = 0;
    for (qsizetype most = text.size(); fits < most;) {
        const qsizetype middle = (fits + most + 1) / 2;
        if (PageText::plain(text.first(middle), font).size().width() <= width)
            fits = middle;
        else
            most = middle - 1;
    }
    return fits;
}

// On the rule; a longer text on two lines, and in smaller letters when these don't take it.
void drawValue(PagePainter& painter, const QString& text, double rule) {
    const double width = Twips::fromMm(ruleRight - valueLeft);
    CFont font = letters(13.5);
    qsizetype first = fitting(text, font, width);
    // Each step takes half a point off and breaks the text anew, until two lines hold all of it.
    // At 4 points it stops, and the second line then takes the rest, however long it is.
    while (first + fitting(text.mid(first), font, width) < text.size() && font.Size > 4) {
        font.Size -= 0.5;
        first = fitting(text, font, width);
    }
    const QString lines = first == text.size() ? text : text.first(first) + u'\n' + text.mid(first);
    // The text stands on the bottom of the box, so a second line pushes the first one up and not
    // through the rule. The box is a millimetre wider than the width that was measured for.
    painter.drawText(box(valueLeft, rule - 20, ruleRight + 1, rule - 1), lines, font,
                     Qt::AlignLeft | Qt::AlignBottom);
}

} // namespace

QList<CoverDocument::Row> CoverDocument::rows() const {
    const bool works = !m_info.isDesignWork;
    return {{130, works ? "工事名称" : "業務名称", m_info.KojiName},
            {150, works ? "工事箇所" : " 住　所 ", m_info.KojiPlace},
            {175, works ? "工期開始日" : "履行着手", eraDate(m_info.KojiBegin)},
            {190, works ? "工期終了日" : "履行完了", eraDate(m_info.KojiEnd)},
            {220, works ? "請負者名" : "受注者名", m_info.CompName}};
}

QSizeF CoverDocument::pageSize(int) const {
    return QSizeF(210, 297) * Twips::PerMm;
}

SheetStyle CoverDocument::sheetStyle() const {
    SheetStyle style = SheetStyle::load();
    // The cover is a single page, so the stored spread is overridden; the rest of the style stays
    // as stored.
    style.spread = Spread::None;
    return style;
}

void CoverDocument::drawPage(PagePainter& painter, int) {
    const LineStyle line{Qt::black, 0.35};
    const auto rule = [&](double left, double right, double y) {
        painter.drawLine({QPointF(left, y) * Twips::PerMm, QPointF(right, y) * Twips::PerMm}, line);
    };
    painter.drawFrame(box(25, 30, 185, 267), line);
    rule(50, 160, 80);
    painter.drawText(box(50, 50, 160, 78), "工　　事　　写　　真", letters(30),
                     Qt::AlignHCenter | Qt::AlignBottom);
    for (const Row& row : rows()) {
        rule(ruleLeft, ruleRight, row.rule);
        painter.drawText(box(labelLeft, row.rule - 15, valueLeft, row.rule - 1), row.label, letters(13.5),
                         Qt::AlignLeft | Qt::AlignBottom);
        drawValue(painter, row.value, row.rule);
    }
}

// --- for a word processor --------------------------------------------------------------------------------

namespace {

// These numbers are written to the file as shapeType, so they can't be renumbered.
enum ShapeType { Rectangle = 1, Line = 20 };

// Points from the page's corner.
QString shape(ShapeType type, double left, double top, double right, double bottom) {
    const auto twips = [](double points) { return QString::number(int(points * Twips::PerPoint)); };
    return QString(
               "{\\shp{\\*\\shpinst\\shpleft%1\\shptop%2\\shpright%3\\shpbottom%4\\shpfhdr0"
               "\\shpbxpage\\shpbxignore\\shpbypage\\shpbyignore\\shpwr3\\shpwrk0\\shpfblwtxt1"
               "{\\sp{\\sn shapeType}{\\sv %5}}{\\sp{\\sn fFilled}{\\sv 0}}{\\sp{\\sn lineWidth}{\\sv 9525}}"
               "{\\sp{\\sn posrelh}{\\sv 1}}{\\sp{\\sn posrelv}{\\sv 1}}}}\r\n")
        .arg(twips(left), twips(top), twips(right), twips(bottom), QString::number(type));
}

QString escaped(const QString& text) {
    QString out;
    for (const QChar c : text)
        if (c == u'\t')
            out += "\\tab ";
        else if (c == u'\\' || c == u'{' || c == u'}')
            out += QString(u'\\') + c;
        else if (c.unicode() >= 0x80)
            out += QString("\\u%1?").arg(short(c.unicode()));
        else if (c.unicode() >= 0x20)
            out += c;
    return out;
}

} // namespace

QByteArray CoverDocument::toRtf() const {
    constexpr int longest = 20;                      // letters of a value on a line
    constexpr double usualSize = 12, lineRoom = 264; // points
    // The paragraph of each row, and how many before it take what is longer than a line.
    constexpr struct {
        int paragraph;
        int before;
        // The entries follow the order of rows(), as both are used with the same index. Paragraphs
        // count from 1, and the rule is in points from the top of the page.
        double rule;
    } places[] = {{14, 2, 388}, {18, 1, 460}, {22, 0, 533}, {25, 0, 586}, {30, 1, 678}};

    struct Paragraph {
        QString text;
        QString value = {};
        double size = usualSize; // of the value's letters
    };
    QList<Paragraph> paragraphs(places[4].paragraph);
    const QList<Row> all = rows();
    QString shapes = shape(Rectangle, 85, 100, 510, 750) + shape(Line, 160, 218, 435, 218);
    for (int i = 0; i < all.size(); ++i) {
        QString rest = all[i].value;
        // A value of 50 letters in the first row fills two lines of 20 and leaves 10 for the row's
        // own line, which need 120 of the 264 points.
        const int lines = std::min(int(rest.size() / longest), places[i].before);
        // What is too long for these lines is spread over them evenly, in smaller letters.
        const bool fits = (rest.size() - lines * longest) * usualSize <= lineRoom;
        // Rounded up, so that the last line is never the longest. 70 letters in the first row
        // would leave 30 for its own line, which is 360 points, so they are spread as 24, 24 and
        // 22, in letters of 264 / 24 = 11 points.
        const int onLine = fits ? longest : int(rest.size() + lines) / (lines + 1);
        const double size = std::min(usualSize, lineRoom / onLine);
        // Counting down puts the first letters furthest up. For paragraph 14 with two lines before
        // it, the indexes are 11 and 12, and then 13 for the row itself.
        for (int line = lines; line > 0; --line) {
            paragraphs[places[i].paragraph - line - 1] = {"\t\t\t", rest.first(onLine), size};
            rest.remove(0, onLine);
        }
        paragraphs[places[i].paragraph - 1] = {"\t" + all[i].label + "\t", rest, size};
        shapes += shape(Line, 115, places[i].rule, 480, places[i].rule);
    }

    const auto mm = [](double length) { return QString::number(qRound(Twips::fromMm(length))); };
    QString rtf = QString("{\\rtf1\\ansi\\ansicpg932\\deff0{\\fonttbl{\\f0\\froman\\fcharset128 %1;}}\r\n"
                          "\\paperw%2\\paperh%3\\margl%4\\margr%4\\margt%5\\margb%4\\deftab840\\uc1\r\n")
                      .arg(
                          [] {
                              QString name;
                              // The name goes out as hexadecimal bytes of code page 932, which
                              // \ansicpg932 and \fcharset128 announce.
                              for (const char byte : Text::toCp932(faceName))
                                  name += QString("\\'%1").arg(uchar(byte), 2, 16, QLatin1Char('0'));
                              return name;
                          }(),
                          mm(210), mm(297), mm(30), mm(35));
    rtf += "\\pard\\plain\\f0\\fs24 " + shapes;
    // Lines of 18 points; the title takes three.
    for (int i = 0; i < paragraphs.size(); ++i)
        rtf += i == 4 ? "\\pard\\qc\\sl-800\\slmult0\\sa280\\fs64 " + escaped("工　事　写　真") + "\\par\r\n"
                      : "\\pard\\sl-360\\slmult0\\sa0\\fs24 " + escaped(paragraphs[i].text) + "\\fs" +
                            QString::number(int(paragraphs[i].size * 2)) + u' ' +
                            escaped(paragraphs[i].value) + "\\par\r\n";
    // Nothing is lost here: escaped() and the font name leave only ASCII.
    return (rtf + u'}').toLatin1();
}
