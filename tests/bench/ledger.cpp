// How long an album of 300 camera photos takes to become a PDF, beside decoding the photos to the printed
// size on one thread; and how much memory that takes.
#include "AlbumDocument.h"
#include "CameraPhoto.h"
#include "Images.h"
#include "PrintJob.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "Twips.h"

#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>

#include <cstdio>
#include <unistd.h>

// Builds a sample job with one album, decodes its files one after the other to the size of a
// printed box, then prints the album into a PDF. Decoding goes first and sets the time that
// printing has to keep to; the exit code tells whether it did. The album's pages and the decoding
// size must both come from layout 3, or the two times would not be about the same work.
static constexpr int photoCount = 300;
static constexpr int differentPhotos = 6; // drawing them takes longest; the others are links
static constexpr double dots = 400;       // to the inch

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    SampleJob sample;
    const int folder = sample.addFolder("工事");
    QStringList files;
    QList<int> ids;
    for (int i = 0; i < photoCount; ++i) {
        ids << sample.addPhoto(folder, QString("写真 %1").arg(i + 1));
        // Seven digits with zeros in front: the photo with ID 12 has the file P0000012.JPG.
        files << sample.folder() + QString("/PHOTO/PIC/P%1.JPG").arg(ids.last(), 7, 10, QChar(u'0'));
        // link() fails if the name is already taken, so a file that is there must go first.
        QFile::remove(files.last());
        // Photo 13 becomes a link to the file of photo 1, as 13 % 6 is 1.
        if (i < differentPhotos)
            cameraPhoto(quint32(i)).save(files.last(), "JPG", 90);
        else if (link(qPrintable(files[i % differentPhotos]), qPrintable(files.last())) != 0)
            return 1;
    }
    const int album = sample.addAlbum("台帳", ids);
    sample.database().execute("UPDATE tAlbumPage SET LayoutID = 3");
    sample.close();
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    if (!job.OpenProjectDatabase(sample.folder())) return 1;

    const CPhotoPrintStyle box = PageLayouts::load().GetLayoutSheet(3, {}).DPages[0].Photos[0];
    // From twips to dots: a box 5760 twips wide is 4 inches, which makes 1600 dots.
    const QSize printed = QSize(box.Width(), box.Height()) * (dots / Twips::PerInch);
    QElapsedTimer timer;
    timer.start();
    for (const QString& file : std::as_const(files))
        Images::load(file, printed);
    // The restart also begins the second measurement, so making the document and setting up the
    // printer count as printing.
    const double decoding = double(timer.restart()) / 1000;

    AlbumDocument document(job, album);
    PrintSetup setup;
    setup.choosePrinter(Printers::all().last().name);
    setup.fitTo(document.pageSize(1));
    setup.file = sample.folder() + "/album.pdf";
    NoProgress progress;
    if (!PrintJob(document, setup).run(SheetPlan(document.pageCount(), Spread::None).sheets(), progress))
        return 1;
    const double printing = double(timer.elapsed()) / 1000;

    // Linux gives ru_maxrss in kilobytes. It is the peak of the whole run, with the drawing of the
    // photos and the decoding in it.
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    std::printf(
        "%d photos on %d pages, %.1f MB each: decoding %.1f s, printing %.1f s, ratio %.2f (at most 1); "
        "PDF %.0f MB, memory %.0f MB\n",
        photoCount, document.pageCount(), double(QFile(files[0]).size()) / 1e6, decoding, printing,
        printing / decoding, double(QFile(setup.file).size()) / 1e6, double(usage.ru_maxrss) / 1024);
    // The code 1 also stands for the failures further up, which return before the line of results
    // is printed.
    return printing <= decoding ? 0 : 1;
}
