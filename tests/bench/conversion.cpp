// How long the conversion of an old job with 50,000 photos takes: at most twice as long as mdb-export needs
// for all its tables.
#include "Database.h"
#include "JobConversion.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include <cstdio>
#include <sys/resource.h>

// Unpacks an old job and converts it three times, each time beside mdb-export, which run() starts
// once for each table. run() waits without a time limit and returns seconds by the clock; a
// failure is printed, but the measuring goes on.
static double run(const QString& program, const QStringList& arguments, const QString& output) {
    QElapsedTimer timer;
    timer.start();
    QProcess process;
    process.setStandardOutputFile(output);
    process.start(program, arguments);
    if (!process.waitForFinished(-1) || process.exitCode() != 0)
        std::printf("%s failed\n", qPrintable(program));
    return double(timer.elapsed()) / 1000;
}

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    const QTemporaryDir place;
    const QString file = place.filePath("Photo.lxg");
    // With -dc, xz writes the unpacked job to its output, which run() sends into the file; the
    // time isn't used here.
    run("xz", {"-dc", QFile::decodeName(BENCH_SOURCES "/Photo-50000.lxg.xz")}, file);
    const QStringList tables = Database::open(file).tables();

    for (int round = 1; round <= 3; ++round) {
        // Sums the time of all the tables, the start of a process for each included.
        double exported = 0;
        for (const QString& table : tables)
            exported += run("mdb-export", {file, table}, place.filePath("table.csv"));
        // Opened before the timer starts, so that opening doesn't count as conversion.
        const Database job = Database::open(file);
        // Each round converts into a new file; in the first there is nothing to remove.
        QFile::remove(place.filePath("new"));
        QElapsedTimer timer;
        timer.start();
        NoProgress nobody;
        JobConversion::copyInto(place.filePath("new"), job, nobody, [](const QString&) { return false; });
        const double converted = double(timer.elapsed()) / 1000;
        std::printf("mdb-export %.2f s, conversion %.2f s: %.2f times\n", exported, converted,
                    converted / exported);
    }
    rusage usage{};
    // The peak of this process alone, without mdb-export.
    getrusage(RUSAGE_SELF, &usage);
    std::printf("memory: %ld MB\n", usage.ru_maxrss / 1024);
    return 0;
}
