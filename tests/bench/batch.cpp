// How long a new title for 10,000 photos takes, beside the same UPDATEs alone. Every photo has a title of its
// own before.
#include "BatchChange.h"
#include "JobFolders.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"

#include <QElapsedTimer>
#include <QGuiApplication>

#include <algorithm>
#include <cstdio>

// Gives 10,000 photos one new title in two ways, through BatchChange and with bare UPDATE
// statements, and prints the ratio of the medians. fillTitles() runs before each of the two, so
// that both start from rows with different titles. It stays outside the measured time, as
// seconds() times only the step it is given.
static constexpr int photoCount = 10000;
static constexpr int runs = 9;

// One transaction around all the rows. Photo 12 gets the title \"施工状況 12\" and its rich twin, so
// every row differs from the title that is set later.
static void fillTitles(const Database& database, const QList<int>& photos) {
    Transaction transaction(database);
    for (const int photo : photos) {
        const QString title = QString("施工状況 %1").arg(photo);
        database.execute("UPDATE tPicInfo SET PicFileTitle = ?, PicFileTitleRTF = ? WHERE PicInfoID = ?",
                         {title, RichText::fromPlain(title, CFont()), photo});
    }
    transaction.commit();
}

static double seconds(const std::function<void()>& step) {
    QElapsedTimer timer;
    timer.start();
    step();
    return double(timer.nsecsElapsed()) / 1e9;
}

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    SampleJob sample;
    sample.addPhotos(sample.addFolder("工事"), photoCount);
    sample.close();
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    if (!job.OpenProjectDatabase(sample.folder())) return 1;
    const Database& database = job.RequireConnection();
    const QList<int> photos = JobFolders::GetFolderTreePhotoIDs(database, -2);

    QList<double> batch, plain;
    // The rich text is made once, before any timing: the plain UPDATEs carry no cost for
    // formatting.
    const QString title = "転圧状況", rtf = RichText::fromPlain(title, CFont());
    for (int run = 0; run < runs; ++run) {
        fillTitles(database, photos);
        batch << seconds([&] {
            NoProgress progress;
            BatchChange::run(job, photos, {.title = title}, progress);
        });
        // Without this second reset the UPDATEs would write a title that the batch change has
        // already set.
        fillTitles(database, photos);
        plain << seconds([&] {
            JobTransaction transaction(job);
            for (const int photo : photos)
                database.execute(
                    "UPDATE tPicInfo SET PicFileTitle = ?, PicFileTitleRTF = ? WHERE PicInfoID = ?",
                    {title, rtf, photo});
            // Committing belongs to the measured time.
            transaction.commit();
        });
    }
    std::ranges::sort(batch);
    std::ranges::sort(plain);
    // Of nine sorted runs, index 4 is the middle one; seconds become milliseconds for print.
    std::printf("%lld photos: batch change %.0f ms, plain UPDATEs %.0f ms, ratio %.2f\n",
                qlonglong(photos.size()), batch[runs / 2] * 1000, plain[runs / 2] * 1000,
                batch[runs / 2] / plain[runs / 2]);
    // The exit code tells whether the job's folder tree yielded all the photos, not whether the
    // batch change was fast.
    return photos.size() == photoCount ? 0 : 1;
}
