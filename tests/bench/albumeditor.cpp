// The album editor with the ledger of 10,000 photos: how long it takes to open, to edit and to leaf through,
// and what memory it holds after hundreds of pages.
#include "AlbumCanvas.h"
#include "CameraPhoto.h"
#include "Images.h"
#include "OpenAlbum.h"
#include "PageLayouts.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "frmAlbumEdit.h"
#include "frmMain.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QFile>

#include <algorithm>
#include <cstdio>

namespace {

// Builds a job with one folder of 10,000 photos and one of 100, makes an album of each and drives
// the real editor window through both. Opening is held against loading the album plus decoding six
// pictures, and editing the large album against editing the small one. Between the two rounds of
// edits it turns 40 pages and watches for missing pictures and growing memory. The exit code is 0
// only if both ratios stay within their limits.
constexpr int photoCount = 10000;

template <typename Step>
double time(Step&& step) {
    QElapsedTimer timer;
    timer.start();
    step();
    return double(timer.nsecsElapsed()) / 1e6;
}

// The step receives the number of its run, so that it can do different work in turn. With 21 runs
// the result is the eleventh of the sorted times; an odd number of runs has a true middle.
template <typename Step>
double median(Step&& step, int runs = 21) {
    QList<double> times;
    for (int run = 0; run < runs; ++run)
        times << time([&] { step(run); });
    std::sort(times.begin(), times.end());
    return times[runs / 2];
}

// The second field of statm counts resident pages. The product is taken before the shift: 25,600
// pages of 4096 bytes give 100 MB.
long residentMegabytes() {
    QFile file("/proc/self/statm");
    file.open(QFile::ReadOnly);
    return file.readAll().split(' ').value(1).toLong() * 4096 >> 20;
}

} // namespace

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    SampleJob sample;
    const int large = sample.addFolder("工事"), small = sample.addFolder("小工事");
    sample.addPhotos(large, photoCount);
    sample.addPhotos(small, 100);
    const QImage photo = cameraPhoto(1);
    const auto fileOf = [&](int id) {
        return sample.folder() + QString("/PHOTO/PIC/P%1.JPG").arg(id, 7, 10, QChar(u'0'));
    };
    photo.save(fileOf(1), "jpeg", 88);
    // QFile::copy refuses to overwrite, so the file that is there has to go first.
    const auto copy = [&](int first, int last) {
        for (int id = first; id <= last; ++id) {
            QFile::remove(fileOf(id));
            QFile::copy(fileOf(1), fileOf(id));
        }
    };
    copy(2, 600);
    // The photos of the small folder, whose numbers follow those of the large one: 10,001 to
    // 10,100.
    copy(photoCount + 1, photoCount + 100);
    sample.close();

    frmMain window;
    window.show();
    if (!window.session.open(sample.databaseFile())) return 1;
    ProjectDatabase& job = window.session.database();
    const auto albumOf = [&](int folder) {
        AlbumInfo info;
        info.FolderID = folder;
        info.Mode = AlbumMode::Folder;
        return mdlAlbumMain::AddAlbum(job, info);
    };
    const int album = albumOf(large), other = albumOf(small);
    frmAlbumEdit editor(window.session, &window);
    AlbumCanvas& canvas = *editor.canvas;
    // The repaint comes first, so that the canvas has drawn its current page before it is asked
    // whether it is complete. Waiting for events sleeps between arrivals instead of spinning; it
    // ends only when the canvas reports itself complete.
    const auto untilDrawn = [&] {
        canvas.viewport()->repaint();
        while (!canvas.isComplete())
            QApplication::processEvents(QEventLoop::WaitForMoreEvents);
    };
    editor.ShowAlbum(other); // windows and fonts are made once
    untilDrawn();
    canvas.setSpread(Spread::FirstPlace);
    editor.close();

    const PageLayouts layouts = PageLayouts::load();
    // Loaded once without timing, so that the timed load below doesn't carry the cost of a first
    // read.
    mdlAlbumMain::LoadAlbumData(job, album, layouts);
    const double load = time([&] { mdlAlbumMain::LoadAlbumData(job, album, layouts); });
    const double decode = time([&] {
        for (int id = 1; id <= 6; ++id)
            Images::load(fileOf(id), {400, 300});
    });
    const double open = time([&] {
        editor.ShowAlbum(album);
        untilDrawn();
    });
    std::printf("opened in %.0f ms; loading %.0f ms, pictures %.0f ms: ratio %.2f (at most 1.3)\n", open,
                load, decode, open / (load + decode));

    const auto edits = [&] {
        canvas.showPage(1);
        untilDrawn();
        // Runs take turns: 0 moves, 1 cuts, 2 pastes, 3 moves again. The 21 runs make seven of
        // each and end with a paste, so no cut is left without the paste that follows it. The
        // repaint belongs to the measured time.
        return median([&](int run) {
            editor.album->select({2});
            if (run % 3 == 0) editor.album->moveTo(5);
            if (run % 3 == 1) editor.album->cut();
            if (run % 3 == 2) editor.album->paste(AlbumEdits::Side::After);
            canvas.viewport()->repaint();
        });
    };
    const double many = edits();

    long before = 0;
    int incomplete = 0;
    QList<double> turns;
    for (int turn = 0; turn < 40; ++turn) {
        QElapsedTimer reading;
        reading.start();
        while (reading.elapsed() < 1000) // the user looks at the pages
            QApplication::processEvents(QEventLoop::AllEvents, 20);
        turns << time([&] {
            canvas.turn(1);
            canvas.viewport()->repaint();
        });
        // Asked right after the repaint, without waiting: a page counts here if its pictures
        // weren't ready when it was turned to.
        incomplete += !canvas.isComplete();
        // Taken after some pages rather than at the start, so that the first filling of memory
        // doesn't pass for growth.
        if (turn == 10) before = residentMegabytes();
    }
    std::sort(turns.begin(), turns.end());
    std::printf("pages turned in %.0f ms, the slowest in %.0f; %d of 40 without all pictures; memory %ld MB "
                "after 10, %ld MB after 40\n",
                turns[20], turns.last(), incomplete, before, residentMegabytes());

    editor.ShowAlbum(other);
    const double few = edits();
    std::printf("edited in %.1f ms; with 100 photos %.1f ms: ratio %.1f (at most 5)\n", many, few,
                many / few);
    editor.close();
    window.close();
    // For example, with 100 ms for loading and 60 ms for pictures, opening may take up to 208 ms.
    return open <= 1.3 * (load + decode) && many <= 5 * few ? 0 : 1;
}
