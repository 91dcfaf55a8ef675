/*
 * Reads a PDF with two tools: pdftotext tells the words and their boxes, pdftoppm draws the pages.
 * The constructor joins both by page number into m_pages, and the methods of Page then search or
 * turn these copies without the file.
 */
#include "PrintedPages.h"

#include <QDir>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTransform>

#include <algorithm>

static constexpr double mmOfPoint = 25.4 / 72;
// One dot is 0.508 mm, which is as exact as placeOf can be.
static constexpr int dots = 50; // to the inch

static QString output(const QString& program, const QStringList& arguments) {
    QProcess process;
    process.start(program, arguments);
    process.waitForFinished(-1);
    return QString::fromUtf8(process.readAllStandardOutput());
}

PrintedPages::PrintedPages(const QString& pdf) {
    // Matches either the tag of a page, as parts 1 and 2, or that of a word, as parts 3 to 7.
    static const QRegularExpression form(
        R"re(<page width="([\d.]+)" height="([\d.]+)">|xMin="([\d.-]+)" yMin="([\d.-]+)" xMax="([\d.-]+)" yMax="([\d.-]+)">([^<]*)<)re");
    for (const auto& match : form.globalMatch(output("pdftotext", {"-bbox", pdf, "-"}))) {
        const auto mm = [&](int part) { return match.captured(part).toDouble() * mmOfPoint; };
        // A page's tag comes before its words, so a word belongs to the last page added.
        if (match.hasCaptured(1))
            m_pages.append({{mm(1), mm(2)}, {}, {}});
        else
            m_pages.last().words.append({match.captured(7), {QPointF(mm(3), mm(4)), QPointF(mm(5), mm(6))}});
    }
    const QTemporaryDir folder;
    // Without smoothing the dots of letters keep their full colour, which placeOf looks for.
    output("pdftoppm", {"-r", QString::number(dots), "-png", "-aa", "no", pdf, folder.filePath("page")});
    // pdftoppm pads the page numbers to equal length, so sorting by name gives the order of pages.
    const QStringList pictures = QDir(folder.path()).entryList(QDir::Files, QDir::Name);
    for (qsizetype i = 0; i < std::min(pictures.size(), m_pages.size()); ++i)
        m_pages[i].picture = QImage(folder.filePath(pictures[i]));
}

QString PrintedPages::Page::textIn(const QRectF& place) const {
    QList<Word> found;
    std::ranges::copy_if(words, std::back_inserter(found),
                         [&](const Word& word) { return place.contains(word.place.center()); });
    // Words whose middles differ by at most 1 mm in height count as one line and go from left to
    // right.
    std::ranges::sort(found, [](const Word& a, const Word& b) {
        const double distance = b.place.center().y() - a.place.center().y();
        return std::abs(distance) > 1 ? distance > 0 : a.place.left() < b.place.left();
    });
    QString text;
    for (const Word& word : std::as_const(found))
        text += word.text;
    return text;
}

QRectF PrintedPages::Page::placeOf(const QColor& color) const {
    constexpr int nearness = 40;
    // Stays empty until the first dot is found, which then replaces it instead of stretching it
    // from the corner.
    QRect found;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const QRgb dot = picture.pixel(x, y);
            if (std::abs(qRed(dot) - color.red()) < nearness &&
                std::abs(qGreen(dot) - color.green()) < nearness &&
                std::abs(qBlue(dot) - color.blue()) < nearness)
                found |= QRect(x, y, 1, 1);
        }
    const double mm = 25.4 / dots;
    return {found.left() * mm, found.top() * mm, found.width() * mm, found.height() * mm};
}

PrintedPages::Page PrintedPages::Page::turned(int quarters) const {
    Page result = *this;
    // The mask also takes turns to the left: -1 becomes 3.
    for (int i = 0; i < (quarters & 3); ++i) {
        // Takes (x, y) to (height - y, x): on paper 297 high, (10, 20) goes to (277, 10). It needs
        // the height from before transpose().
        const QTransform turn(0, 1, -1, 0, result.paper.height(), 0);
        for (Word& word : result.words)
            word.place = turn.mapRect(word.place);
        result.paper.transpose();
        result.picture = result.picture.transformed(QTransform().rotate(90));
    }
    return result;
}
