/*
 * Keeps paper, tray, orientation and sides consistent while printer or page changes. Fitting looks
 * for a size in the printer's list first and appends a paper made to measure when that fails. The
 * page of the last fit stays in m_page: while it is set, a change of printer fits that page anew;
 * once it is empty, the user's own paper is carried over instead. A job's record is laid over such
 * a fit by take, and noteChanges writes back only what differs from an earlier setup.
 */
#include "PrintSetup.h"

#include "JobSettings.h"
#include "PointerHourglass.h"
#include "Twips.h"

#include <QHash>
#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace {

// Three points are 60 twips, about a millimetre: A4 given as 595 x 842 points matches 595.28 x
// 841.89.
constexpr double tolerance = Twips::PerPoint * 3; // printers round their papers differently

bool isSize(const QSizeF& one, const QSizeF& other) {
    return std::abs(one.width() - other.width()) <= tolerance &&
           std::abs(one.height() - other.height()) <= tolerance;
}

// The place of the first item that fits; -1 when none does.
template <typename List, typename Test>
int placeOf(const List& list, Test&& test) {
    const auto found = std::find_if(list.begin(), list.end(), test);
    return found == list.end() ? -1 : int(found - list.begin());
}

int firstOfNumber(const Printer& printer, int number) {
    return placeOf(printer.papers, [&](const Paper& each) { return each.number == number; });
}

// What the user last chose, by the names of printers, and for any printer.
QHash<QString, Sides> lastSides;
bool wasCollated = true;

} // namespace

PrintSetup::PrintSetup(Start start) : isCollated(wasCollated), m_start(start) {
    choosePrinter({});
}

void PrintSetup::choosePrinter(const QString& name) {
    const PointerHourglass wait;
    // Read before the printer is replaced, since chosenPaper looks into its list. At the first
    // call the list is empty, and the size of -1 by -1 fits no real paper.
    const QSizeF before = printer.papers.isEmpty() ? QSizeF() : chosenPaper().size;
    printer = Printers::get(name.isEmpty() ? Printers::usual() : name);
    paper = printer.usualPaper;
    source = printer.usualSource;
    sides = m_start == OneSided ? Sides::One : lastSides.value(printer.name, printer.usualSides);
    const int same = placeOf(printer.papers, [&](const Paper& each) { return isSize(each.size, before); });
    if (same >= 0) paper = same;
}

void PrintSetup::changePrinter(const QString& name) {
    const QSizeF before = chosenPaper().size;
    choosePrinter(name);
    // An empty page means that the paper is the user's own. Where the new printer refuses it,
    // addPaper leaves the usual one.
    if (m_page.isEmpty()) {
        if (!isSize(chosenPaper().size, before)) addPaper(before);
    } else if (m_isWidePaper) {
        fitToWidePaper(m_page);
    } else {
        const bool wasLandscape = isLandscape; // as the user wants it
        // Derives the orientation from the page again, hence the saved value around it.
        fitTo(m_page);
        isLandscape = wasLandscape;
    }
}

void PrintSetup::takePaper(int place) {
    paper = place;
    m_page = {};
}

void PrintSetup::remember() const {
    wasCollated = isCollated;
    // One side forced by OneSided mustn't become the habit for other jobs.
    if (m_start == AsPrinter && printer.printsBothSides) lastSides[printer.name] = sides;
}

QSizeF PrintSetup::sheetSize() const {
    return isLandscape ? chosenPaper().size.transposed() : chosenPaper().size;
}

bool PrintSetup::hasRoomFor(const QSizeF& page) const {
    const QSizeF sheet = sheetSize();
    return page.width() <= sheet.width() + tolerance && page.height() <= sheet.height() + tolerance;
}

PrintSetup PrintSetup::turnedFor(const QSizeF& page) const {
    PrintSetup turned = *this;
    turned.isLandscape = !isLandscape;
    // On upright A4 a page of 297 x 210 mm turns the paper; one of 400 x 300 mm fits neither way
    // and changes nothing.
    return !hasRoomFor(page) && turned.hasRoomFor(page) ? turned : *this;
}

bool PrintSetup::choosePaper(const QSizeF& page) {
    m_page = page;
    m_isWidePaper = false;
    isLandscape = page.width() > page.height();
    return chooseListed(isLandscape ? page.transposed() : page);
}

bool PrintSetup::fitTo(const QSizeF& page) {
    return choosePaper(page) || addPaper(isLandscape ? page.transposed() : page);
}

bool PrintSetup::fitToWidePaper(const QSizeF& page) {
    const bool isListedUpright = choosePaper(page);
    // Set only now, because choosePaper clears it.
    m_isWidePaper = true;
    // For a label of 100 x 50 mm, a listed 100 x 50 wins and lies as it is; else a listed 50 x 100
    // is used turned; else 100 x 50 is made to measure.
    if (chooseListed(page) || (!isListedUpright && addPaper(page))) {
        isLandscape = false;
        return true;
    }
    return isListedUpright || addPaper(page.transposed()); // a narrow roll has it turned
}

bool PrintSetup::chooseListed(const QSizeF& size) {
    const int place = placeOf(printer.papers, [&](const Paper& each) { return isSize(each.size, size); });
    if (place >= 0) paper = place;
    return place >= 0;
}

bool PrintSetup::takes(const QSizeF& size) const {
    const QSizeF slack(tolerance, tolerance);
    const QSizeF least = printer.leastSize - slack, most = printer.mostSize + slack;
    // Passes when neither limit changes the size. With both limits 0 the upper one is just the
    // tolerance, so no real paper passes.
    return size.boundedTo(most) == size && size.expandedTo(least) == size;
}

bool PrintSetup::addPaper(const QSizeF& size) {
    // Set first, so that a refused size leaves the usual paper chosen.
    paper = printer.usualPaper;
    if (!takes(size)) return false;
    const QString key = QStringLiteral("Custom.%1x%2mm")
                            .arg(Twips::toMm(size.width()), 0, 'f', 1)
                            .arg(Twips::toMm(size.height()), 0, 'f', 1);
    printer.papers.append({key.toUtf8(), QStringLiteral("ユーザー設定"), Paper::NoNumber, size});
    paper = int(printer.papers.size()) - 1;
    return true;
}

// The size in the key of a paper that was made to measure.
static QSizeF customSize(const QString& key) {
    static const QRegularExpression form(QStringLiteral("^Custom\\.([0-9.]+)x([0-9.]+)mm$"));
    const QRegularExpressionMatch match = form.match(key);
    // "Custom.100.0x50.0mm" gives 100 x 50 mm in twips. A key of another form captures nothing and
    // gives 0 x 0, which take passes over.
    return QSizeF(match.captured(1).toDouble(), match.captured(2).toDouble()) * Twips::PerMm;
}

void PrintSetup::take(const PageSettings& record, const QSizeF& page) {
    if (!record.PrinterName.isEmpty() && record.PrinterName != printer.name) {
        const QList<Printers::Entry> all = Printers::all();
        const auto is = [&](const Printers::Entry& entry) { return entry.name == record.PrinterName; };
        if (std::any_of(all.begin(), all.end(), is)) choosePrinter(record.PrinterName);
    }
    fitTo(page);
    // Settled before the recorded paper is looked up, as fitTo with a custom size sets the
    // orientation by that size. A 0 in the record leaves it to the page.
    const bool liesAcross = record.Orientation == 0 ? isLandscape : record.Orientation == 2;
    const QByteArray key = record.PaperKey.toUtf8();
    int place = placeOf(printer.papers, [&](const Paper& each) { return each.key == key; });
    if (place < 0 && record.PaperSize != Paper::NoNumber) place = firstOfNumber(printer, record.PaperSize);
    if (place >= 0)
        takePaper(place);
    else if (const QSizeF size = customSize(record.PaperKey); !size.isEmpty())
        fitTo(size);
    place = placeOf(printer.sources, [&](const PaperSource& each) { return each.number == record.PaperBin; });
    if (place >= 0) source = place;
    isLandscape = liesAcross;
}

// The earlier setup comes as a copy, since it is itself moved to the new printer; paper and
// orientation are then compared with what that move alone would give.
void PrintSetup::noteChanges(PageSettings& record, PrintSetup before) const {
    if (printer.name != before.printer.name) {
        record.PrinterName = printer.name;
        record.PaperBin = 0;                // a tray of the other printer
        before.changePrinter(printer.name); // what this brings along isn't the user's choice
    }
    if (chosenPaper().key != before.chosenPaper().key) {
        record.PaperSize = short(chosenPaper().number);
        // The number alone tells no paper of the printer's own, nor which of two in the same size.
        const bool isToldByNumber =
            record.PaperSize != Paper::NoNumber && firstOfNumber(printer, record.PaperSize) == paper;
        // With two papers of the same number at places 0 and 3, the number finds 0; if 3 was
        // chosen, its key is needed.
        record.PaperKey = isToldByNumber ? QString() : QString::fromUtf8(chosenPaper().key);
    }
    if (source != before.source && !printer.sources.isEmpty())
        record.PaperBin = short(printer.sources[source].number);
    if (isLandscape != before.isLandscape) record.Orientation = isLandscape ? 2 : 1;
}
