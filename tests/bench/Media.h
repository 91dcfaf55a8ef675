// What the measurements of media share: a large job, and times beside those of a plain copy.
#pragma once

#include "JobSettings.h"
#include "SampleJob.h"

#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QRandomGenerator>

#include <algorithm>
#include <cstdio>

// Builds a job of many photos and times work on it against a plain copy. fill() writes the records
// and the picture files, then closes the job. measure() gives each run a new temporary folder,
// after it has flushed the disk and read the source once, so that no run pays for the one before.
// copy() is the run that others are compared with, and median() picks one result out of several
// rounds.
inline void fill(SampleJob& job, int photos, bool isBuildings, int bytes = 300'000) {
    const int folder = job.addFolder("土工");
    const Database& database = job.database();
    // Whole 32-bit words: 300,000 bytes are 75,000 of them, and a rest of up to three bytes is
    // dropped.
    QList<quint32> noise(bytes / 4);
    QRandomGenerator(1).fillRange(noise.data(), noise.size());
    Transaction transaction(database);
    for (int id = 1; id <= photos; ++id) {
        const QString name = QString("P%1.JPG").arg(id, 7, 10, QChar('0'));
        database.insert("tPicInfo", {{"PicInfoID", id},
                                     {"FolderID", folder},
                                     {"ViewNo", id},
                                     {"SerialNo", QString::number(id)},
                                     {"PicFileName", name},
                                     {"Folder1", "工事"},
                                     {"PicFileTitle", "床掘 全景"},
                                     {"ShootDate", "20240401"}});
        QFile file(job.folder() + "/PHOTO/PIC/" + name);
        // The first word differs from photo to photo, so no two files are alike though they share
        // all other bytes. This needs a size of at least 4 bytes.
        noise[0] = id;
        if (!file.open(QIODevice::WriteOnly) ||
            file.write(reinterpret_cast<const char*>(noise.data()), noise.size() * 4) < 0)
            qFatal("can't write %s", qPrintable(file.fileName()));
    }
    transaction.commit();
    WriteStandardSettings(database, isBuildings ? StandardSettings{.IndexC = 12, .Photo = 7}
                                                : StandardSettings{.IndexC = 20, .Photo = 14});
    job.close();
}

// Both times count from the same start, so flushed includes written.
struct Times {
    qint64 written, flushed; // ms

    void print(const char* what) const {
        std::printf("%-12s %6lld ms, with everything on the disk %6lld ms\n", what, written, flushed);
    }
};

// Sorts by flushed and keeps the pairs together: of five rounds it returns the third. The list
// must not be empty.
inline Times median(QList<Times> times) {
    std::ranges::sort(times, {}, &Times::flushed);
    return times[times.size() / 2];
}

inline Times copy(const QString& from, const QString& to) {
    QElapsedTimer timer;
    timer.start();
    QProcess::execute("cp", {"-r", from, to});
    const qint64 written = timer.elapsed();
    // cp returns while data may still wait in memory; sync -f waits for the file system that holds
    // the copy.
    QProcess::execute("sync", {"-f", to});
    return {written, timer.elapsed()};
}

// From the same start: the source in memory, nothing waiting for the disk.
template <typename Run>
Times measure(const QString& source, Run run) {
    // Lives until run() has returned, so deleting the results falls outside the measured time.
    const QTemporaryDir place;
    QProcess::execute("sync", {});
    QProcess::execute("sh", {"-c", "find \"$0\" -type f -exec cat {} + > /dev/null", source});
    return run(place.filePath("media"));
}
