// How long the import of 1,000 photos of 3 MB takes, beside a plain copy of the same files; both until the
// disk has everything. The files are in memory from the start, so that both begin alike.
// bench_import [photos]
#include "CameraPhoto.h"
#include "PhotoImport.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"

#include <QDir>
#include <QElapsedTimer>
#include <QGuiApplication>

#include <algorithm>
#include <cstdio>

// Makes a set of camera JPEGs, then in every round copies them with cp and imports them into a new
// sample job. The measure function wraps both kinds of work alike and gives wall and processor
// seconds, which are printed round by round. The last line sets the fastest import against the
// fastest copy, so that a round disturbed by other work doesn't count.
static constexpr int rounds = 3;

struct Cost {
    double wall;
    double processor;
};

template <typename Step>
static Cost measure(Step&& step) {
    // Writes out what earlier steps left in memory, or else this step would pay for their disk
    // traffic.
    sync();
    // RUSAGE_CHILDREN covers child processes that have ended and been waited for. As system()
    // waits for its shell, the work of cp is counted too.
    const double before = processorSeconds(RUSAGE_SELF) + processorSeconds(RUSAGE_CHILDREN);
    QElapsedTimer timer;
    timer.start();
    step();
    const double after = processorSeconds(RUSAGE_SELF) + processorSeconds(RUSAGE_CHILDREN);
    return {double(timer.nsecsElapsed()) / 1e9, after - before};
}

// The list must not be empty, since min_element would then return the end, which is dereferenced
// here.
static double best(const QList<Cost>& costs, double Cost::*what) {
    const auto least = std::min_element(costs.begin(), costs.end(),
                                        [what](const Cost& a, const Cost& b) { return a.*what < b.*what; });
    return (*least).*what;
}

int main(int argc, char** argv) {
    const QGuiApplication application(argc, argv);
    // Text that isn't a number becomes 0 in atoi, and is raised to one photo.
    const int count = argc > 1 ? std::max(1, atoi(argv[1])) : 1000;
    const QTemporaryDir sources;
    QStringList photos;
    for (int i = 0; i < count; ++i) {
        photos << sources.filePath(QString("IMG_%1.JPG").arg(i, 4, 10, QChar('0')));
        // Ten pictures are drawn and the rest are copies of them: photo 23 repeats photo 3.
        if (i < 10)
            cameraPhoto(quint32(i)).save(photos.last(), "jpeg", 88);
        else
            QFile::copy(photos[i % 10], photos.last());
    }

    QList<Cost> copies, imports;
    for (int round = 0; round < rounds; ++round) {
        {
            const QTemporaryDir target;
            // Both places of %2 get the target, so the sync flushes the file system that was just
            // copied to.
            const QString command = QString("cp %1/* %2 && sync -f %2").arg(sources.path(), target.path());
            copies << measure([&] {
                if (system(qPrintable(command)) != 0) abort();
            });
        }
        SampleJob sample;
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        if (!job.OpenProjectDatabase(sample.folder())) return 1;
        NoProgress progress;
        imports << measure([&] {
            if (PhotoImport::run(job, photos, 0, PhotoImport::Kind::Photo, progress).photos.size() != count)
                abort();
        });
        std::printf("copy %.2f s (processor %.2f s), import %.2f s (processor %.2f s)\n", copies.last().wall,
                    copies.last().processor, imports.last().wall, imports.last().processor);
    }
    // The two best times may come from different rounds: copies of 2.0, 1.5 and 1.8 s and imports
    // of 3.0, 3.3 and 3.6 s give 3.0 / 1.5 = 2.00.
    std::printf("%d photos of %.1f MB: import takes %.2f of a copy (best of %d)\n", count,
                double(QFileInfo(photos[0]).size()) / 1e6,
                best(imports, &Cost::wall) / best(copies, &Cost::wall), rounds);
}
