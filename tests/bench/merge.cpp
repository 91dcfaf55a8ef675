// Merges a large job into another one, beside a plain copy (cp -r).
// bench_merge [photos]
#include "JobMerge.h"
#include "Media.h"
#include "Progress.h"
#include "ProjectDatabase.h"

#include <QApplication>

// Fills one sample job, then five times copies its folder and merges it into a newly created job.
// The new job is made before the timer starts, so the merge and its flush alone are timed. If
// addTo returns anything but an empty list the program ends, since a merge that lacks photos can't
// be compared. The ratio at the end uses the medians with the flush included.
static Times merge(const SampleJob& source, const QString& target) {
    const QString job = ProjectDatabase::CreateProjectData(target);
    NoProgress nobody;
    QElapsedTimer timer;
    timer.start();
    if (!JobMerge::addTo(job, {source.databaseFile()}, nobody).isEmpty()) qFatal("photos are missing");
    const qint64 written = timer.elapsed();
    QProcess::execute("sync", {"-f", target});
    return {written, timer.elapsed()};
}

int main(int count, char** arguments) {
    QApplication application(count, arguments);
    SampleJob source;
    fill(source, count > 1 ? QByteArray(arguments[1]).toInt() : 10'000, false);
    // Closed before the rounds, because from here on the job is read through its files: cp takes
    // the folder, and the merge the path of the database.
    source.close();

    QList<Times> plain, merged;
    for (int round = 0; round < 5; ++round) {
        plain << measure(source.folder(), [&](const QString& to) { return copy(source.folder(), to); });
        merged << measure(source.folder(), [&](const QString& to) { return merge(source, to); });
    }
    median(plain).print("cp -r");
    median(merged).print("merge");
    std::printf("  %.2f times as long\n", double(median(merged).flushed) / double(median(plain).flushed));
    return 0;
}
