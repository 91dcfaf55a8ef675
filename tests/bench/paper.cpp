// Prints 3 MB photos into a PDF, three to a page, and times it against decoding them to the printed size on
// one thread. Usage: bench_paper [number of photos]
#include "CameraPhoto.h"
#include "Images.h"
#include "PagePainter.h"
#include "PagedDocument.h"
#include "PrintJob.h"
#include "Progress.h"
#include "RichText.h"
#include "Twips.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>

#include <cstdio>

namespace {

// Prints a document of photos with captions into a PDF, first a third of its pages and then all,
// and afterwards decodes the same files to the same size on the main thread. The size here serves
// both the boxes on the page and the decoding, so that the two stay comparable. Files have to be
// in the document before its pages are counted and the sheets listed.
const QSizeF photoSize(Twips::fromMm(112), Twips::fromMm(84));

class Photos : public PagedDocument {
public:
    QStringList files;

    // Rounds up: 300 files need 302 / 3 = 100 pages, 301 files need 303 / 3 = 101.
    int pageCount() const override { return int(files.size() + 2) / 3; }
    // A4 in twips: 210 mm by 297 mm at 1440 to the inch.
    QSizeF pageSize(int) const override { return {11907, 16840}; }
    void drawPage(PagePainter& painter, int page) override {
        static const QString caption = RichText::fromPlain(
            QStringLiteral(
                "工種：土工\n種別：掘削工\n撮影年月日：2026年10月1日\n測点：No.12+5.0\n施工状況を示す。"),
            {});
        for (int i = 0; i < 3; ++i) {
            // The boxes begin at 1000, 6100 and 11200. With a height of 84 mm, about 4762 twips,
            // the last one ends near 15962, still above the page's end at 16840.
            const QRectF box({600, 1000 + i * 5100.0}, photoSize);
            // Pages count from 1, so page 2 begins with file 3. Past the last file value() gives
            // an empty name instead of failing, as happens on a last page that isn't full.
            painter.drawPicture(box, files.value((page - 1) * 3 + i));
            painter.drawText(PageText::rich(caption, {4000, box.height(), Twips::fromMm(9)}),
                             box.topRight() + QPointF(200, 0));
        }
    }
};

// A high-water mark in megabytes: it never falls while the process runs.
long peakMegabytes() {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
}

} // namespace

int main(int argc, char** argv) {
    const QApplication application(argc, argv);
    const int count = argc > 1 ? qMax(1, atoi(argv[1])) : 300;
    const QTemporaryDir folder;
    Photos document;
    for (int i = 0; i < count; ++i) {
        document.files += folder.filePath(QStringLiteral("P%1.JPG").arg(i + 1, 7, 10, QLatin1Char('0')));
        if (i < 10)
            cameraPhoto(quint32(i)).save(document.files.last(), "jpeg", 88);
        else
            QFile::copy(document.files[i % 10], document.files.last());
    }

    PrintSetup setup;
    setup.choosePrinter(Printers::all().back().name);
    setup.fitTo(document.pageSize(1));
    QList<int> sheets;
    for (int page = 1; page <= document.pageCount(); ++page)
        sheets += page;
    NoProgress progress;
    // The order matters, as after the full run the peak would hide what the smaller one needs. For
    // 300 photos the runs have 33 and 100 sheets; with fewer than three pages the first has none.
    for (const int part : {3, 1}) { // a third of the pages first: memory must not grow with them
        setup.file = folder.filePath(QStringLiteral("pages.pdf"));
        QElapsedTimer timer;
        timer.start();
        // Counts the calling thread alone. Work done on other threads shows in the elapsed time
        // but not here.
        const double before = processorSeconds(RUSAGE_THREAD);
        PrintJob(document, setup).run(sheets.first(sheets.size() / part), progress);
        std::printf(
            "%5lld pages printed   %7.1f s (%.1f s of its own thread), %ld MB of memory, a file of %lld MB\n",
            (long long)(sheets.size() / part), double(timer.elapsed()) / 1000,
            processorSeconds(RUSAGE_THREAD) - before, peakMegabytes(),
            (long long)(QFileInfo(setup.file).size() >> 20));
    }
    // 112 by 84 mm at 400 dots to the inch is 1764 by 1323 dots.
    const QSize dots = (photoSize / Twips::PerInch * 400).toSize();
    const double before = processorSeconds(RUSAGE_THREAD);
    for (const QString& file : document.files)
        Images::load(file, dots);
    std::printf("%5d photos decoded         (%.1f s of its own thread)\n", count,
                processorSeconds(RUSAGE_THREAD) - before);
}
