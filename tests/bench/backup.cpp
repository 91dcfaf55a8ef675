// Backs up a large job and brings it back, beside plain copies (cp -r), and mirrors it twice: the second time
// nothing has changed, beside rsync -an.
// bench_backup [photos]
#include "BackupSet.h"
#include "DiscPrompts.h"
#include "JobId.h"
#include "JobMirror.h"
#include "JobRestore.h"
#include "Media.h"
#include "Progress.h"

#include <QApplication>
#include <QDir>

#include <functional>

// Times backup, restore and mirroring of one large job against cp and rsync. The job is filled and
// closed first, then backed up once into a set that stays for the whole run, because each restore
// reads from it. Five rounds of copy, backup and restore go through measure(), and the ratios
// compare the medians. The mirror is timed apart, on a folder that is already up to date.
static Times timed(const std::function<void()>& work) {
    QElapsedTimer timer;
    timer.start();
    work();
    return {timer.elapsed(), timer.elapsed()};
}

// Makes the target folder itself, as measure() hands over a path that doesn't exist yet. Any fault
// ends the program, so a partial backup never yields a time.
static void backUp(const QString& job, const QString& set) {
    QDir().mkpath(set);
    NoProgress progress;
    const BackupSet::Order order{job + "/Photo.lxg", BackupSet::Content::WholeFolder, set};
    if (!BackupSet::write(order, {}, progress).faults.isEmpty()) qFatal("the backup failed");
}

static void restore(const QString& set, const QString& jobs) {
    QDir().mkpath(jobs);
    NoProgress progress;
    DiscPrompts nobody;
    if (!JobRestore(set + "/BackupLog.log", jobs).run(nobody, progress).isRestored)
        qFatal("the restore failed");
}

static void mirror(const QString& job, const QString& backups) {
    QDir().mkpath(backups);
    NoProgress progress;
    JobMirror::update(job, backups, JobMirror::Leftovers::Remove, progress);
}

int main(int count, char** arguments) {
    QApplication application(count, arguments);
    SampleJob sample;
    // An argument that isn't a number becomes 0, which gives a job without photos.
    fill(sample, count > 1 ? QByteArray(arguments[1]).toInt() : 10'000, false);
    JobId::ensure(sample.database());
    sample.close();
    const QString job = sample.folder();
    const QTemporaryDir kept;
    const QString set = kept.filePath("set"), backups = kept.filePath("backups");
    backUp(job, set);

    QList<Times> plain, backedUp, restored;
    // The three take turns within a round, so that a slow spell of the machine touches them all
    // rather than one.
    for (int round = 0; round < 5; ++round) {
        plain << measure(job, [&](const QString& to) { return copy(job, to); });
        backedUp << measure(job, [&](const QString& to) { return timed([&] { backUp(job, to); }); });
        // Here the set is what measure() reads into memory, since a restore reads the set and not
        // the job.
        restored << measure(set, [&](const QString& to) { return timed([&] { restore(set, to); }); });
    }
    median(plain).print("cp -r");
    const auto compare = [&](const char* what, const QList<Times>& times) {
        median(times).print(what);
        std::printf("  %.2f times as long\n", double(median(times).flushed) / double(median(plain).flushed));
    };
    compare("backup", backedUp);
    compare("restore", restored);

    // This first mirror does the copying and isn't timed; those in the loop find it done.
    mirror(job, backups);
    QList<Times> looked, again;
    for (int round = 0; round < 9; ++round) {
        looked << timed([&] {
            // With -n rsync only compares and writes nothing, which makes it a fair match for a
            // mirror without changes.
            if (QProcess::execute("rsync", {"-an", job, backups}) != 0) qFatal("no rsync");
        });
        again << timed([&] { mirror(job, backups); });
    }
    std::printf("rsync -an %lld ms, a second mirror %lld ms\n", median(looked).flushed,
                median(again).flushed);
    return 0;
}
