/*
 * Lists the printers that CUPS knows and an entry for PDF files, describes one of them, and sends
 * finished PDFs. A description starts with common papers, which give way to the driver's own lists
 * where these can be had; for printers only found in the network they are fetched in the
 * background and kept in a static map. Printing joins the user's own options with those of the job
 * and sends the file once per copy. A refusal by CUPS becomes a Failure, while a cancel calls back
 * the jobs already made.
 */
#include "Printers.h"

#include "Background.h"
#include "Failure.h"
#include "Twips.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QFile>
#include <QPageSize>

#include <algorithm>
#include <cups/cups.h>
#include <cups/ppd.h>
#include <map>
#include <memory>

// What a driver calls its papers and trays stands only in its description (PPD; CUPS 2.4).
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"

namespace {

// Both name and description of the entry for files; get knows the file by comparing with it.
const QString fileName = QStringLiteral("PDF ファイル");

constexpr QPageSize::PageSizeId commonPapers[] = {
    QPageSize::A4, QPageSize::A3, QPageSize::JisB4,  QPageSize::JisB5,    QPageSize::A5,
    QPageSize::A2, QPageSize::A1, QPageSize::Letter, QPageSize::Postcard,
};

QString nameOf(QPageSize::PageSizeId id) {
    switch (id) {
    case QPageSize::JisB4:
        return QStringLiteral("B4");
    case QPageSize::JisB5:
        return QStringLiteral("B5");
    case QPageSize::Postcard:
        return QStringLiteral("はがき");
    default:
        return QPageSize::name(id);
    }
}

int numberOf(const QPageSize& size) {
    const int number = size.id() == QPageSize::Custom ? 0 : size.windowsId();
    return number > 0 ? number : Paper::NoNumber;
}

QList<Paper> usualPapers() {
    QList<Paper> papers;
    for (const QPageSize::PageSizeId id : commonPapers)
        papers.append({QPageSize::key(id).toUtf8(), nameOf(id), numberOf(QPageSize(id)),
                       QPageSize::size(id, QPageSize::Millimeter) * Twips::PerMm});
    return papers;
}

// --- what CUPS gives has to be given back ----------------------------------------------------------------

class Destinations {
public:
    Destinations() : m_count(cupsGetDests2(CUPS_HTTP_DEFAULT, &m_all)) {}
    ~Destinations() { cupsFreeDests(m_count, m_all); }
    // A copy would free the same array a second time.
    Destinations(const Destinations&) = delete;
    Destinations& operator=(const Destinations&) = delete;

    const cups_dest_t* begin() const { return m_all; }
    const cups_dest_t* end() const { return m_all + m_count; }

private:
    // Has to stand before m_count: members are initialised in this order, and the call that yields
    // the count also sets this pointer, which a later nullptr would wipe out.
    cups_dest_t* m_all = nullptr;
    int m_count;
};

struct FreeDestination {
    void operator()(cups_dest_t* destination) const { cupsFreeDests(1, destination); }
};
// Found without a search in the network, unless it is only there.
using Destination = std::unique_ptr<cups_dest_t, FreeDestination>;

Destination destinationOf(const QString& printer) {
    return Destination(cupsGetNamedDest(CUPS_HTTP_DEFAULT, printer.toUtf8().constData(), nullptr));
}

using Description = std::unique_ptr<ppd_file_t, decltype(&ppdClose)>;

Description descriptionOf(const QString& printer) {
    const char* copy = cupsGetPPD2(CUPS_HTTP_DEFAULT, printer.toUtf8().constData());
    if (!copy) return {nullptr, &ppdClose};
    // Copied, because the name lies in a buffer that CUPS uses again.
    const QString file = QFile::decodeName(copy);
    Description ppd(ppdOpenFile(copy), &ppdClose);
    QFile::remove(file);
    if (ppd) {
        // Puts the choices' texts into the user's language; the defaults marked next are what the
        // readers below take as usual.
        ppdLocalize(ppd.get());
        ppdMarkDefaults(ppd.get());
    }
    return ppd;
}

// A printer that was only found in the network is described once somebody asks for more than its name, and
// until a minute after its last job. For one that is off the server waits a minute, too, but the user some
// seconds, and not again; his windows are drawn meanwhile.
ppd_file_t* descriptionOfFound(const QString& printer) {
    using namespace std::chrono_literals;
    // Answers are kept while the program runs and own the descriptions. A map leaves its elements
    // in place, so the reference below holds even if a nested call during processEvents adds
    // another printer.
    static std::map<QString, std::shared_future<Description>> answers;
    std::shared_future<Description>& answer = answers[printer];
    // The 20 ms also pace the loop below, which would otherwise spin.
    const auto isThere = [&] { return answer.wait_for(20ms) == std::future_status::ready; };
    // Someone has waited for this answer already; until it comes, later calls go on without a
    // description.
    if (answer.valid() && !isThere()) return nullptr;
    // Asked for the first time, or again after an answer without a description.
    if (!answer.valid() || !answer.get())
        answer = inBackground([printer] {
            // The info is thrown away; asking for it is what makes the server describe the
            // printer, so it comes before descriptionOf.
            if (const Destination found = destinationOf(printer))
                cupsFreeDestInfo(cupsCopyDestInfo(CUPS_HTTP_DEFAULT, found.get()));
            return descriptionOf(printer);
        });
    for (const QDeadlineTimer patience(8s); !isThere();) { // CUPS takes up to 5 for any printer
        if (patience.hasExpired()) return nullptr;
        // Windows are drawn, but clicks and keys wait, so the user can't pick another printer in
        // the meantime.
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
    // Still owned by the map: the caller must not close it.
    return answer.get().get();
}

class Options {
public:
    ~Options() { cupsFreeOptions(m_count, m_all); }
    void add(const char* name, const QByteArray& value) {
        // cupsAddOption may move the array and gives the new count; a name that is there already
        // gets the new value. Empty values are left out, which leaves the choice to the printer.
        if (!value.isEmpty()) m_count = cupsAddOption(name, value.constData(), m_count, &m_all);
    }
    int count() const { return m_count; }
    cups_option_t* all() const { return m_all; }

private:
    int m_count = 0;
    cups_option_t* m_all = nullptr;
};

// --- a printer's own lists -------------------------------------------------------------------------------

void readPapers(Printer& printer, ppd_file_t* ppd) {
    const ppd_option_t* option = ppdFindOption(ppd, "PageSize");
    if (!option) return;
    QList<Paper> papers;
    for (int i = 0; i < option->num_choices; ++i) {
        const ppd_choice_t& choice = option->choices[i];
        const ppd_size_t* size = ppdPageSize(ppd, choice.choice);
        if (!size || size->width <= 0 || size->length <= 0) continue;
        // The place in the shortened list, not i: if the second of three choices has no size and
        // the third is marked, i is 2 but its place is 1.
        if (choice.marked) printer.usualPaper = int(papers.size());
        const QSizeF points(size->width, size->length);
        // Matched loosely, as drivers round: 595 x 842 points still count as A4.
        papers.append({choice.choice, QString::fromUtf8(choice.text),
                       numberOf(QPageSize(points, QPageSize::Point, {}, QPageSize::FuzzyMatch)),
                       points * Twips::PerPoint});
    }
    if (!papers.isEmpty()) printer.papers = papers;
    // Both are 0 when it takes no other papers.
    printer.leastSize = QSizeF(ppd->custom_min[0], ppd->custom_min[1]) * Twips::PerPoint;
    printer.mostSize = QSizeF(ppd->custom_max[0], ppd->custom_max[1]) * Twips::PerPoint;
}

void readSources(Printer& printer, ppd_file_t* ppd) {
    constexpr int firstOwnNumber = 256; // the lower ones have a fixed meaning, which drivers don't tell
    const ppd_option_t* option = ppdFindOption(ppd, "InputSlot");
    for (int i = 0; option && i < option->num_choices; ++i) {
        const ppd_choice_t& choice = option->choices[i];
        if (choice.marked) printer.usualSource = i;
        // The third tray gets 258. No choice is skipped, so place and i agree here.
        printer.sources.append({choice.choice, QString::fromUtf8(choice.text), firstOwnNumber + i});
    }
}

void readSides(Printer& printer, ppd_file_t* ppd) {
    for (const char* name : {"Duplex", "JCLDuplex", "EFDuplex", "KD03Duplex"}) {
        const ppd_option_t* option = ppdFindOption(ppd, name);
        if (!option) continue;
        // The first name that the driver knows decides. A single choice leaves nothing to choose.
        printer.printsBothSides = option->num_choices > 1;
        if (ppdIsMarked(ppd, name, "DuplexNoTumble")) printer.usualSides = Sides::LongEdge;
        if (ppdIsMarked(ppd, name, "DuplexTumble")) printer.usualSides = Sides::ShortEdge;
        return;
    }
}

const char* ippNameOf(Sides sides) {
    switch (sides) {
    case Sides::LongEdge:
        return "two-sided-long-edge";
    case Sides::ShortEdge:
        return "two-sided-short-edge";
    default:
        return "one-sided";
    }
}

// Beside what the print dialog and the pages themselves decide, a job has what the user has set for the
// printer: quality, colours and the like.
void addUsersOwn(Options& options, const QString& printer) {
    // Paper, tray and sides are set by print itself, which also sends one job per copy: a default
    // of 2 copies would turn 3 into 6. Others, such as number-up or fit-to-page, would rearrange
    // finished pages.
    static const QList<QByteArray> decided =
        QByteArray("PageSize PageRegion media media-col media-size InputSlot sides Duplex JCLDuplex EFDuplex "
                   "KD03Duplex copies Collate page-ranges page-set outputorder number-up landscape mirror "
                   "orientation-requested fit-to-page fitplot print-scaling scaling natural-scaling")
            .split(' ');
    const Destination destination = destinationOf(printer);
    for (int i = 0; destination && i < destination->num_options; ++i) {
        const cups_option_t& option = destination->options[i];
        if (!decided.contains(option.name)) options.add(option.name, option.value);
    }
}

// --- what is told when a job isn't taken -----------------------------------------------------------------

[[noreturn]] void throwRefusal(const QString& printer) {
    // Belongs to the last CUPS call, so nothing else may be asked of CUPS between the failure and
    // this.
    const ipp_status_t status = cupsLastError();
    const QString reason = QString::fromUtf8(cupsLastErrorString());
    switch (status) {
    case IPP_STATUS_ERROR_NOT_ACCEPTING_JOBS:
        throw Failure(Failure::DeviceUnavailable,
                      QStringLiteral("プリンタ「%1」は印刷を受け付けていません。").arg(printer));
    case IPP_STATUS_ERROR_NOT_FOUND:
    case IPP_STATUS_ERROR_SERVICE_UNAVAILABLE:
    case IPP_STATUS_ERROR_INTERNAL: // no server
        throw Failure(Failure::DeviceUnavailable,
                      "プリンタ エラーです。\n\nプリンタ名が正しくないか、プリンタがサーバに接続されて"
                      "いません。");
    case IPP_STATUS_ERROR_NOT_AUTHORIZED:
    case IPP_STATUS_ERROR_FORBIDDEN:
    case IPP_STATUS_ERROR_NOT_AUTHENTICATED:
        throw Failure(Failure::DeviceError,
                      QStringLiteral("プリンタ「%1」で印刷する権限がありません。").arg(printer));
    default:
        throw Failure(
            Failure::DeviceError,
            QStringLiteral("プリンタ「%1」に印刷データを渡せませんでした。\n(%2)").arg(printer, reason));
    }
}

// The number of the job.
int sendCopy(const Printer& printer, const QByteArray& title, const Options& options, QFile& pdf,
             const std::atomic<bool>& isCancelled) {
    http_t* const http = CUPS_HTTP_DEFAULT;
    const QByteArray name = printer.name.toUtf8();
    const int job = cupsCreateJob(http, name.constData(), title.constData(), options.count(), options.all());
    if (job == 0) throwRefusal(printer.description);
    http_status_t status =
        cupsStartDocument(http, name.constData(), job, title.constData(), CUPS_FORMAT_PDF, 1);
    // All copies read the same open file; without this the second would start at its end.
    pdf.seek(0);
    while (status == HTTP_STATUS_CONTINUE && !pdf.atEnd() && !isCancelled) {
        // 64 KiB at a time, so that a cancel is noticed between parts.
        const QByteArray part = pdf.read(1 << 16);
        // Nothing read before the end means a read error, and the loop would go on forever. isSent
        // is false then.
        if (part.isEmpty()) break;
        status = cupsWriteRequestData(http, part.constData(), size_t(part.size()));
    }
    const bool isSent = status == HTTP_STATUS_CONTINUE && pdf.atEnd();
    const ipp_status_t answer = cupsFinishDocument(http, name.constData());
    // A cancelled job returns its number like a sent one, so that print can cancel it with the
    // others. Success codes lie below the first redirection.
    if (isCancelled || (isSent && answer < IPP_STATUS_REDIRECTION_OTHER_SITE)) return job;
    // The refusal is put into words first, because cancelling the job would overwrite CUPS's last
    // error.
    try {
        throwRefusal(printer.description);
    } catch (...) {
        cupsCancelJob2(http, name.constData(), job, 0); // half a document must not be printed
        throw;
    }
}

} // namespace

namespace Printers {

QList<Entry> all() {
    QList<Entry> result;
    for (const cups_dest_t& destination : Destinations()) {
        if (destination.instance) continue; // the same printer with other settings
        const QString name = QString::fromUtf8(destination.name);
        const char* info = cupsGetOption("printer-info", destination.num_options, destination.options);
        result.append({name, info && *info ? QString::fromUtf8(info) : name});
    }
    // Added whatever CUPS returns, so usual finds a front entry even without a single printer.
    result.append({fileName, fileName});
    return result;
}

QString usual() {
    const Destinations destinations;
    const auto preferred =
        std::find_if(destinations.begin(), destinations.end(),
                     [](const cups_dest_t& destination) { return destination.is_default; });
    if (preferred != destinations.end()) return QString::fromUtf8(preferred->name);
    return all().front().name;
}

Printer get(const QString& name) {
    // Starts with the common papers, so the list isn't empty even for a name that CUPS doesn't
    // know.
    Printer printer{.name = name, .description = name, .papers = usualPapers()};
    printer.isFile = name == fileName;
    if (printer.isFile) return printer;
    const Destination destination = destinationOf(name);
    if (!destination) return printer;
    const char* info = cupsGetOption("printer-info", destination->num_options, destination->options);
    if (info && *info) printer.description = QString::fromUtf8(info);
    const Description known = descriptionOf(name);
    if (ppd_file_t* ppd = known ? known.get() : descriptionOfFound(name)) {
        // These marks go over the driver's, and have to be set before the lists are read.
        cupsMarkOptions(ppd, destination->num_options, destination->options); // the user's own defaults
        readPapers(printer, ppd);
        readSources(printer, ppd);
        readSides(printer, ppd);
    }
    return printer;
}

bool print(const Printer& printer, const QString& pdf, const Job& job, const std::atomic<bool>& isCancelled) {
    QFile file(pdf);
    if (!file.open(QIODevice::ReadOnly)) throw Failure(Failure::AccessDenied, file.errorString());
    Options options;
    addUsersOwn(options, printer.name);
    options.add("PageSize", job.paper);
    options.add("InputSlot", job.source);
    options.add("sides", ippNameOf(job.sides));
    QList<int> sent;
    // One job per copy. When the user gives up during the second of three, sent holds two numbers
    // and both are called back.
    for (int copy = 0; copy < job.copies && !isCancelled; ++copy)
        sent.append(sendCopy(printer, job.title.toUtf8(), options, file, isCancelled));
    // Asked once more after the loop: a cancel during the last copy calls back all of them.
    if (!isCancelled) return true;
    for (const int number : sent)
        cupsCancelJob2(CUPS_HTTP_DEFAULT, printer.name.toUtf8().constData(), number, 0);
    return false;
}

} // namespace Printers
