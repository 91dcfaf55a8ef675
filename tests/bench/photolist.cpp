// Opens a folder of 10,000 photos of 3 MB: how long the first screen takes beside decoding just its pictures,
// until it is filled and until it is sharp, with and without thumbnail files, and what memory grows by while
// all are scrolled through, also while a mirror copies the job.
#include "CameraPhoto.h"
#include "CameraPreview.h"
#include "Images.h"
#include "JobMirror.h"
#include "JobSession.h"
#include "PhotoPane.h"
#include "PictureLoader.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "ThumbnailGrid.h"
#include "mdlLXCommon.h"

#include <QApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QScrollBar>
#include <QTemporaryDir>
#include <QThreadPool>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <future>
#include <unistd.h>

// Opens one large folder in a real photo pane and drives the event loop by hand until the visible
// pictures are there. Five rounds time plain decoding, opening without thumbnail files, the wait
// until these exist, and opening with them. Then the list is scrolled to its end twice, the second
// time while a thread copies the job. The pane needs its size and must be shown before the first
// screen is taken from it, because that decides which files are compared.
static constexpr int photoCount = 10000;
static constexpr int pictures = 20; // the files of the others are links to these

static void fill(SampleJob& job, int folder) {
    Transaction transaction(job.database());
    for (int i = 1; i <= photoCount; ++i)
        job.addPhoto(folder);
    // The files are listed and replaced after this, once all photos have been added.
    transaction.commit();
    const QDir files(job.folder() + "/PHOTO/PIC");
    const QStringList names = files.entryList(QDir::Files, QDir::Name);
    for (int i = 0; i < names.size(); ++i) {
        const QString path = files.filePath(names[i]);
        // The names are sorted, so the twenty originals are finished, with their previews, before
        // the first link to one is made.
        if (i < pictures) {
            cameraPhoto(quint32(i)).save(path, "jpeg", 88);
            addCameraPreview(path);
        } else {
            // link() refuses a name that exists. Entry 25 then shares the file of entry 5.
            QFile::remove(path);
            if (link(qPrintable(files.filePath(names[i % pictures])), qPrintable(path)) != 0)
                qFatal("no link");
        }
    }
}

// The same work on as many threads, without list and window.
static qint64 decode(const QStringList& files) {
    QElapsedTimer timer;
    timer.start();
    QThreadPool threads;
    // One thread fewer than the machine suggests, but at least one: 7 of 8.
    threads.setMaxThreadCount(std::max(1, QThread::idealThreadCount() - 1));
    // The file name is captured by value, as the task may run after the loop has gone on.
    for (const QString& file : files)
        threads.start([file] { Images::thumbnails(file); });
    threads.waitForDone();
    return timer.elapsed();
}

// Both ends of the range are included, and one picture not yet loaded is enough for a no. A range
// without items counts as complete.
static bool isComplete(const ThumbnailGrid& grid) {
    for (int i = grid.firstVisible(); i <= grid.lastVisible(); ++i)
        if (grid.pictures()->picture(grid.items()[i]).isNull()) return false;
    return true;
}

// Makes the next opening start from nothing in memory: pictures still held there would spoil the
// measurement. Thumbnail files on disk stay.
static void leave(PhotoPane& pane) {
    pane.showFolder(0);
    pane.thumbnails()->pictures()->forgetAll();
}

// The time until all visible pictures are there. The loop sleeps until an event comes instead of
// spinning, and takes at least one turn so that the pane can react to the new folder.
static qint64 open(PhotoPane& pane, int folder) {
    leave(pane);
    QElapsedTimer timer;
    timer.start();
    pane.showFolder(folder);
    do
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    while (!isComplete(*pane.thumbnails()));
    return timer.elapsed();
}

static long memory() { // megabytes
    QFile status("/proc/self/statm");
    // The second field of statm is the resident size in pages, taken as 4096 bytes: 25,600 pages
    // give 100 MB. If the file can't be opened the result is 0.
    return status.open(QIODevice::ReadOnly) ? status.readAll().split(' ').value(1).toLong() * 4096 >> 20 : 0;
}

// The longest time that a screen took, in milliseconds.
static qint64 scrollThrough(ThumbnailGrid& grid) {
    qint64 worst = 0;
    QScrollBar* bar = grid.verticalScrollBar();
    bar->setValue(0);
    for (int screen = 0; bar->value() < bar->maximum(); ++screen) {
        QElapsedTimer step;
        step.start();
        // The scroll bar cuts the value off at its maximum, so the last step lands exactly on the
        // end and the loop stops.
        bar->setValue(bar->value() + bar->pageStep());
        QCoreApplication::processEvents();
        // Taken before the wait below, so it tells how long the window was blocked and not how
        // long pictures took to load.
        worst = std::max(worst, step.elapsed());
        // Screens 0, 10, 20 and so on wait until they are full; the others are left while pictures
        // may still be on their way.
        while (screen % 10 == 0 && !isComplete(grid)) // seen in full now and then
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    return worst;
}

// Copies the job until it is stopped.
class Mirror : public Progress {
public:
    explicit Mirror(const QString& job)
        : m_run(std::async(std::launch::async, [=, this] {
              JobMirror::update(job, m_place.path(), JobMirror::Leftovers::Remove, *this, 1);
          })) {}
    ~Mirror() override {
        // Raises the flag first and then waits, so the thread has ended before the folder and the
        // flag it uses are destroyed.
        m_stop = true;
        m_run.wait();
    }
    // Called from the copying thread while the main thread may set the flag, hence the atomic.
    // False asks the copy to stop.
    bool step(double, const QString&, const QString&) override { return !m_stop; }

private:
    QTemporaryDir m_place;
    std::atomic<bool> m_stop = false;
    // Must stay the last member: members are made in this order, and the thread started here uses
    // the folder and the flag at once.
    std::future<void> m_run;
};

int main(int argc, char** argv) {
    QApplication application(argc, argv);
    SampleJob sample;
    const int folder = sample.addFolder("工事");
    fill(sample, folder);
    sample.close();

    ProjectDatabase job(ProjectDatabase::Owner::Library);
    JobSession session(job);
    PhotoPane pane(session);
    pane.resize(1600, 900);
    pane.show();
    session.open(sample.databaseFile());
    pane.showFolder(folder);
    const ThumbnailGrid& grid = *pane.thumbnails();
    QStringList files;
    // From the top of the list to the last visible picture, so decoding gets the same files as the
    // first screen.
    for (int i = 0; i <= grid.lastVisible(); ++i)
        files << job.GetPicFolder() + u'/' + pane.file(pane.photos()[i])->FileName;
    open(pane, folder); // warms up

    for (int round = 0; round < 5; ++round) {
        leave(pane);
        // Without these folders the next opening can't fall back on thumbnail files from the round
        // before.
        for (const char* thumbnails : {"PICM", "PICS"})
            QDir(job.GetPhotoFolder() + '/' + thumbnails).removeRecursively();
        const qint64 decoding = decode(files);
        // Runs on through the opening and the wait after it, so the time until sharp includes the
        // time of the first screen.
        QElapsedTimer timer;
        timer.start();
        const qint64 without = open(pane, folder);
        const auto isSharp = [](const QString& file) {
            return QFile::exists(mdlLXCommon::GetSmallThumbnailPath(file));
        };
        // The screen can be full before its thumbnail files are written; a picture counts as sharp
        // once its small one exists.
        while (!std::all_of(files.begin(), files.end(), isSharp))
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        const qint64 sharp = timer.elapsed();
        // Memory is emptied again but the files just waited for remain, which is the difference
        // from the opening before.
        const qint64 with = open(pane, folder);
        std::printf("%d pictures: decoding %lld ms, first screen %lld ms (ratio %.2f), sharp "
                    "after %lld ms, with thumbnail files "
                    "%lld ms\n",
                    int(files.size()), decoding, without, double(without) / double(decoding), sharp, with);
    }

    const long before = memory();
    const qint64 worst = scrollThrough(*pane.thumbnails());
    std::printf("scrolled to the end: worst step %lld ms, %+ld MB\n", worst, memory() - before);
    // Copies until the end of main. As the last object made it is the first destroyed, so the
    // copying stops before the sample job goes away.
    const Mirror mirror(sample.folder());
    std::printf("while a mirror copies: worst step %lld ms\n", scrollThrough(*pane.thumbnails()));
}
