// How long the viewer takes from a medium's path to its folders on the screen, beside a plain reading of the
// photo file by xmllint; how much memory it needs; and how much of the photos it reads to show thumbnails.
// bench_viewer [photos]: with a number only the opening is measured
#include "CameraPhoto.h"
#include "CreateUnit.h"
#include "DiscPrompts.h"
#include "Media.h"
#include "Messages.h"
#include "PhotoViews.h"
#include "PictureLoader.h"
#include "Progress.h"
#include "ThumbnailGrid.h"
#include "basRegCtrlEx.h"
#include "frmMain.h"
#include "mdlLX6App.h"
#include "mdlMain.h"

#include <QApplication>
#include <QScrollBar>
#include <QTest>

// Exports the job as a medium into the folder. Without a medium there is nothing to measure, so a
// failure ends the program with the first logged message; the log counts from 1.
static void deliver(SampleJob& job, const QString& folder) {
    CreateUnit unit;
    unit.DatabaseFile = job.databaseFile();
    unit.SaveFolder = folder;
    DiscPrompts nothing;
    NoProgress nobody;
    if (!unit.Export(nobody, nothing)) qFatal("%s", qPrintable(unit.ErrorLogs().Item(1)->ErrMessage));
}

// Finds the line that starts with the name and returns the first number after it: "VmHWM:   2048
// kB" becomes "2048 kB" and then 2048. Gives 0 if the file can't be opened or has no such line.
static qint64 numberIn(const char* file, const QByteArray& name) {
    QFile status(file);
    if (!status.open(QFile::ReadOnly)) return 0;
    for (const QByteArray& line : status.readAll().split('\n'))
        if (line.startsWith(name)) return line.mid(name.size()).simplified().split(' ').first().toLongLong();
    return 0;
}

static void measureOpening(int photos) {
    SampleJob job;
    fill(job, photos, false, 400);
    const QTemporaryDir place;
    const QString medium = place.filePath("medium");
    deliver(job, medium);
    const auto median = [](auto run) {
        QList<qint64> times;
        for (int round = 0; round < 5; ++round) {
            QElapsedTimer timer;
            timer.start();
            run();
            times << timer.elapsed();
        }
        std::ranges::sort(times);
        // The middle of five sorted times.
        return times[2];
    };
    const qint64 usual = median([&] {
        // Validation against the DTD is part of the time, as is starting the process; --noout
        // leaves out printing the document.
        QProcess::execute("xmllint", {"--valid", "--noout", medium + "/PHOTO/PHOTO.XML"});
    });
    frmMain window;
    window.show();
    // Each round closes the medium of the round before, so the time includes that closing.
    // processEvents lets pending events, such as painting, run before the clock is read.
    const qint64 taken = median([&] {
        window.closeMedium();
        if (!window.openMedium(medium)) qFatal("the medium wasn't read");
        QCoreApplication::processEvents();
    });
    // VmHWM is the peak of the whole process in kB, so it also covers building and delivering the
    // job, and measureReading if that ran before.
    std::printf("%d photos: %lld ms, xmllint %lld ms: %.1f times; at most %lld MB\n", photos, taken, usual,
                double(taken) / double(usual), numberIn("/proc/self/status", "VmHWM:") / 1024);
    window.closeMedium();
}

static void measureReading() {
    constexpr int photos = 200;
    SampleJob job;
    fill(job, photos, false, 400);
    const QTemporaryDir place;
    for (int i = 1; i <= photos; ++i) {
        const QString file = job.folder() + QString("/PHOTO/PIC/P%1.JPG").arg(i, 7, 10, QChar('0'));
        // QFile::copy refuses to overwrite, so the sample's own file must go first.
        QFile::remove(file);
        // Ten generated pictures serve all 200 photos: photo 11 copies P0000002 and photo 20
        // copies P0000001, both of which exist by then.
        if (i <= 10)
            cameraPhoto(quint32(i)).save(file, "jpeg", 88);
        else
            QFile::copy(job.folder() + QString("/PHOTO/PIC/P%1.JPG").arg(i % 10 + 1, 7, 10, QChar('0')),
                        file);
    }
    const QString medium = place.filePath("medium");
    deliver(job, medium);

    frmMain window;
    // The window's size decides how many thumbnails are visible, and so how much has to be read.
    window.resize(1200, 800);
    window.show();
    if (!window.openMedium(medium)) qFatal("the medium wasn't read");
    auto* grid = qobject_cast<ThumbnailGrid*>(window.photos->view());
    const auto showAll = [&] {
        // rchar counts the bytes that read calls return, even those from the system's cache, so it
        // shows what the program asks for and not what the disk delivers.
        const qint64 before = numberIn("/proc/self/io", "rchar:");
        qint64 size = 0;
        window.repaint();
        for (int index = grid->firstVisible(); index <= grid->lastVisible(); ++index) {
            const qint64 id = grid->items()[index];
            // qWait keeps the event loop running while a picture is still missing; a plain sleep
            // would hold up whatever arrives through it.
            while (grid->pictures()->picture(id).isNull())
                QTest::qWait(5);
            size += QFileInfo(window.medium.findPhoto(int(id))).size();
        }
        // Reading that goes on after the visible pictures are there is counted, too.
        QTest::qWait(200);
        return std::pair(numberIn("/proc/self/io", "rchar:") - before, size);
    };
    const auto [first, size] = showAll();
    grid->verticalScrollBar()->setValue(grid->verticalScrollBar()->maximum());
    // Only loads the last screen, so that the next call measures the return to the first one.
    showAll();
    grid->verticalScrollBar()->setValue(0);
    const qint64 again = showAll().first;
    std::printf(
        "the first screen reads %.2f times the size of its photos (%.1f MB), coming back to it %.2f MB\n",
        double(first) / double(size), double(size) / 1e6, double(again) / 1e6);
    window.closeMedium();
}

int main(int argc, char** argv) {
    const QApplication application(argc, argv);
    basRegCtrlEx::SaveAppSetting("Common", "Path",
                                 QCoreApplication::applicationDirPath() + "/../install-data");
    mdlMain::UseViewerSettings();
    basRegCtrlEx::SaveAppSetting("Common", "Path",
                                 QCoreApplication::applicationDirPath() + "/../install-data");
    mdlLX6App::Reload();
    // Kept until main ends, so that messages during both measurements are answered with Yes.
    const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
    if (argc < 2) measureReading();
    measureOpening(argc > 1 ? atoi(argv[1]) : 50000);
}
