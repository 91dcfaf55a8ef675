// Exports a large job, beside a plain copy of its files (cp -r). Both end when the drive has everything.
// bench_export [photos] [buildings: as building works, beside a copy of the finished medium]
#include "CreateUnit.h"
#include "DiscPrompts.h"
#include "Progress.h"
#include "SampleJob.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QRandomGenerator>

#include <algorithm>
#include <cstdio>

static void fill(SampleJob& job, int photos, bool isBuildings) {
    const int folder = job.addFolder("土工");
    const Database& database = job.database();
    QList<quint32> noise(300'000 / 4);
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

struct Times {
    qint64 written, flushed; // ms

    void print(const char* what) const {
        std::printf("%-12s %6lld ms, with everything on the disk %6lld ms\n", what, written, flushed);
    }
};

static Times median(QList<Times> times) {
    std::ranges::sort(times, {}, &Times::flushed);
    return times[times.size() / 2];
}

static Times copy(const QString& from, const QString& to) {
    QElapsedTimer timer;
    timer.start();
    QProcess::execute("cp", {"-r", from, to});
    const qint64 written = timer.elapsed();
    QProcess::execute("sync", {"-f", to});
    return {written, timer.elapsed()};
}

static Times exportJob(const SampleJob& job, const QString& to) {
    CreateUnit unit;
    unit.DatabaseFile = job.databaseFile();
    unit.SaveFolder = to;
    unit.ExportStyleSheet = true;
    struct Watch : Progress {
        qint64 written = 0;
        QElapsedTimer timer;

        bool step(double, const QString&, const QString& detail) override {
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
    basRegCtrlEx::SaveAppSetting("Common", "Path", shipped);
    mdlLX6App::Reload();
    SampleJob job;
    const bool isBuildings = count > 2;
    fill(job, count > 1 ? QByteArray(arguments[1]).toInt() : 10'000, isBuildings);
    const QTemporaryDir finished;
    const QString source = isBuildings ? finished.filePath("media") : job.folder() + "/PHOTO";
    if (isBuildings) exportJob(job, source);

    // In turns, and from the same start: the source in memory, nothing waiting for the disk.
    const auto measure = [&](auto run) {
        const QTemporaryDir place;
        QProcess::execute("sync", {});
        for (const QString& folder : {job.folder() + "/PHOTO", source})
            QProcess::execute("sh", {"-c", "find \"$0\" -type f -exec cat {} + > /dev/null", folder});
        return run(place.filePath("media"));
    };
    QList<Times> copied, exported;
    for (int round = 0; round < 5; ++round) {
        copied << measure([&](const QString& to) { return copy(source, to); });
        exported << measure([&](const QString& to) { return exportJob(job, to); });
    }
    const Times plain = median(copied), ours = median(exported);
    plain.print("cp -r");
    ours.print("export");
    std::printf("the export takes %.2f times as long\n", double(ours.flushed) / double(plain.flushed));
    return 0;
}
