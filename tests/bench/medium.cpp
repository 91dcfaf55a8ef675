// Reads a large medium: into a job, beside a plain copy of it (cp -r, both until the drive has everything),
// and into the viewer's database, beside xmllint on its photo file.
//
// bench_medium [photos] [bytes of each] [rounds]
#include "CreateUnit.h"
#include "DiscPrompts.h"
#include "ImportUnit.h"
#include "Media.h"
#include "Progress.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QDir>

#include <sys/resource.h>

// Exports a filled sample job as a medium, then goes through rounds of copying it, importing it,
// checking its photo file with xmllint and reading it for the viewer. The timing functions return
// two times, the first when the work is done and the second after a flush where there is one.
// Medians over the rounds are printed, and two ratios compare the import with the copy and the
// viewer with xmllint. A failed export, import or reading ends the program, as its time would mean
// nothing.
static void makeMedium(const SampleJob& job, const QString& folder) {
    CreateUnit unit;
    unit.DatabaseFile = job.databaseFile();
    unit.SaveFolder = folder;
    NoProgress nobody;
    DiscPrompts nothing;
    if (!unit.Export(nobody, nothing)) qFatal("the export failed");
}

static StandardVersion detect(const QString& medium) {
    StandardVersion version;
    if (!version.GetVersion(medium)) qFatal("there is no medium");
    return version;
}

static Times importJob(const QString& medium, const QString& to) {
    QElapsedTimer timer;
    timer.start();
    // Finding out the version of the medium is part of the measured time, as the timer already
    // runs.
    ImportUnit unit(detect(medium));
    NoProgress nobody;
    MediaPrompts nothing;
    // Logged errors count as failure even if Import succeeds: an import that leaves something out
    // would look too fast.
    if (!unit.Import(to, nobody, nothing) || unit.ErrorLogs().Count() > 0) qFatal("the import failed");
    const qint64 written = timer.elapsed();
    // Flushes just the file system that holds the target. The time before it is kept apart, so
    // both can be told.
    QProcess::execute("sync", {"-f", to});
    return {written, timer.elapsed()};
}

static Times readForViewer(const QString& medium, const QString& file) {
    QElapsedTimer timer;
    timer.start();
    ImportUnit unit(detect(medium));
    NoProgress nobody;
    MediaPrompts nothing;
    if (!unit.ImportForViewer(file, nobody, nothing)) qFatal("the reading failed");
    // Nothing is flushed here, so both fields mean the same moment.
    return {timer.elapsed(), timer.elapsed()};
}

static Times lint(const QString& medium) {
    QElapsedTimer timer;
    timer.start();
    // Validates against the DTD without printing the document, which leaves parsing and checking
    // as the measured work.
    QProcess::execute("xmllint", {"--valid", "--noout", medium + "/PHOTO/PHOTO.XML"});
    return {timer.elapsed(), timer.elapsed()};
}

int main(int count, char** arguments) {
    QApplication application(count, arguments);
    // Starts from the program's own folder, so the current directory doesn't matter.
    const QString shipped = QCoreApplication::applicationDirPath() + "/../install-data";
    basRegCtrlEx::SaveAppSetting("Common", "Path", shipped);
    mdlLX6App::Reload();
    const QTemporaryDir place;
    const QString medium = place.filePath("medium");
    {
        SampleJob job;
        // Without arguments this makes 10,000 photos of 300,000 bytes, 3 GB in all.
        fill(job, count > 1 ? QByteArray(arguments[1]).toInt() : 10'000, false,
             count > 2 ? QByteArray(arguments[2]).toInt() : 300'000);
        makeMedium(job, medium);
    }
    QList<Times> copied, imported, checked, read;
    const int rounds = count > 3 ? QByteArray(arguments[3]).toInt() : 5;
    // The four kinds take turns, so a slow spell of the machine is spread over them instead of
    // hitting one.
    for (int round = 0; round < rounds; ++round) {
        copied << measure(medium, [&](const QString& to) { return copy(medium, to); });
        imported << measure(medium, [&](const QString& to) { return importJob(medium, to); });
        checked << lint(medium);
        read << measure(medium, [&](const QString& to) { return readForViewer(medium, to); });
    }
    median(copied).print("cp -r");
    median(imported).print("import");
    median(checked).print("xmllint");
    median(read).print("viewer");
    // The import and the copy are compared with their flush, the viewer and xmllint without, since
    // neither of these two flushes.
    std::printf("the import takes %.2f times as long as the copy, the viewer %.2f times as long as xmllint\n",
                double(median(imported).flushed) / double(median(copied).flushed),
                double(median(read).written) / double(median(checked).written));
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    // Kilobytes become megabytes. The peak is that of this process; child processes such as
    // xmllint are not in it.
    std::printf("%ld MB of memory at most\n", usage.ru_maxrss >> 10);
    return 0;
}
