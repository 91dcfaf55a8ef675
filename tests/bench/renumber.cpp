// How long all photos of a job take to get new numbers when each must make way for another, and how much
// longer one photo takes in a job ten times as large.
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlRenameFiles.h"

#include <QElapsedTimer>
#include <QGuiApplication>

#include <cstdio>

// Milliseconds for each photo.
static double measure(int photos) {
    SampleJob sample;
    sample.addPhotos(sample.addFolder("工事"), photos);
    sample.database().execute("UPDATE tPicInfo SET ViewNo = -ViewNo");
    sample.close();
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    job.OpenAlone(sample.databaseFile());
    QElapsedTimer timer;
    timer.start();
    NoProgress progress;
    const mdlRenameFiles::Renumbered result = mdlRenameFiles::RenumberAllPhotos(job, progress);
    if (result.failure || result.numbers.size() < photos - 1) return -1;
    return double(timer.nsecsElapsed()) / 1e6 / photos;
}

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    const double small = measure(1000), large = measure(10000);
    std::printf("%.2f ms for each of 1,000 photos, %.2f of 10,000: %.1f times as long\n", small, large,
                large / small);
}
