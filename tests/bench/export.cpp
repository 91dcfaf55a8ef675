// Exports a large job, beside a plain copy of its files (cp -r). Both end when the drive has everything.
// bench_export [photos] [buildings: as building works, beside a copy of the finished medium]
#include "CreateUnit.h"
#include "DiscPrompts.h"
#include "Media.h"
#include "Progress.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QDir>

// Exports a large job and compares the time with cp -r. exportJob() runs one export and returns
// both times, taking the first from a progress message. main() points the settings to the install
// data, fills the job, and then lets copy and export take turns for five rounds; the medians are
// compared by the time at which all is on the disk.
static Times exportJob(const SampleJob& job, const QString& to) {
    CreateUnit unit;
    unit.DatabaseFile = job.databaseFile();
    unit.SaveFolder = to;
    unit.ExportStyleSheet = true;
    struct Watch : Progress {
        qint64 written = 0;
        QElapsedTimer timer;

        bool step(double, const QString&, const QString& detail) override {
            // Notes only the first message that starts with this text; if none comes, written
            // stays 0.
            if (written == 0 && detail.startsWith("ディスクへの書き込み")) written = timer.elapsed();
            return true;
        }
    } watch;
    watch.timer.start();
    DiscPrompts nobody;
    if (!unit.Export(watch, nobody)) qFatal("the export failed");
    return {watch.written, watch.timer.elapsed()};
}

int main(int count, char** arguments) {
    QApplication application(count, arguments);
    const QString shipped = QCoreApplication::applicationDirPath() + "/../install-data";
    // Must come before Reload(), so that the path is stored when the settings are read again.
    basRegCtrlEx::SaveAppSetting("Common", "Path", shipped);
    mdlLX6App::Reload();
    SampleJob job;
    const bool isBuildings = count > 2;
    fill(job, count > 1 ? QByteArray(arguments[1]).toInt() : 10'000, isBuildings);
    const QTemporaryDir finished;
    // For building works the yardstick is a finished export, made once below without timing;
    // otherwise it is the job's own PHOTO folder.
    const QString source = isBuildings ? finished.filePath("media") : job.folder() + "/PHOTO";
    if (isBuildings) exportJob(job, source);

    QList<Times> copied, exported;
    for (int round = 0; round < 5; ++round) {
        copied << measure(source, [&](const QString& to) { return copy(source, to); });
        // The export reads the job, so measure() brings the job's photos into memory here,
        // whatever the copy's source is.
        exported << measure(job.folder() + "/PHOTO", [&](const QString& to) { return exportJob(job, to); });
    }
    const Times plain = median(copied), ours = median(exported);
    plain.print("cp -r");
    ours.print("export");
    std::printf("the export takes %.2f times as long\n", double(ours.flushed) / double(plain.flushed));
    return 0;
}
