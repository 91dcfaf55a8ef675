// How long an album of 10,000 photos takes to load with its captions, beside reading the photos' records.
#include "PageLayouts.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "mdlAlbumMain.h"
#include "mdlLXDBPicInfoData.h"

#include <QElapsedTimer>
#include <QGuiApplication>

#include <algorithm>
#include <cstdio>

// Fills a job with 10,000 photos, puts them all into one album and times three things on it:
// reading the records alone, loading the album and saving it. The job is written through
// SampleJob, closed, and opened again as a ProjectDatabase for the measurements. Reading the
// records is the yardstick, so the limit on loading holds on slow and fast machines alike.
static constexpr int photoCount = 10000;
static constexpr int runs = 7;

// Rows as they are after a job has been edited: every text has its rich twin, and every photo its own title.
static void fillTexts(const Database& database) {
    const auto rtf = [](const QString& text) { return RichText::fromPlain(text, CFont()); };
    // Has no WHERE: the folder texts are the same in all rows, so one statement does for them.
    database.execute("UPDATE tPicInfo SET Folder3 = '河川土工', Folder4 = '掘削工', Folder5 = '土砂掘削', "
                     "Folder3RTF = ?, Folder4RTF = ?, Folder5RTF = ?",
                     {rtf("河川土工"), rtf("掘削工"), rtf("土砂掘削")});
    Transaction transaction(database);
    // One statement serves all rows; the values given here are placeholders that restart()
    // replaces before each use.
    Query update(database, "UPDATE tPicInfo SET PicFileTitleRTF = ?, PlaceRTF = ? WHERE PicInfoID = ?",
                 {"", "", 0});
    for (int id = 1; id <= photoCount; ++id) {
        update.restart({rtf(QString("着工前 %1").arg(id)), rtf(QString("No.%1+5.0 左岸").arg(id)), id});
        update.next();
    }
    transaction.commit();
}

// The fourth of seven sorted times, in milliseconds, so a single slow run doesn't count.
template <typename Step>
static double median(Step&& step) {
    QList<double> times;
    for (int run = 0; run < runs; ++run) {
        QElapsedTimer timer;
        timer.start();
        step();
        times << double(timer.nsecsElapsed()) / 1e6;
    }
    std::sort(times.begin(), times.end());
    return times[runs / 2];
}

int main(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    SampleJob sample;
    sample.addPhotos(sample.addFolder("工事"), photoCount);
    fillTexts(sample.database());
    // The same numbers that fillTexts() used, 1 to 10,000, in that order.
    QList<int> ids;
    for (int id = 1; id <= photoCount; ++id)
        ids << id;
    const int album = sample.addAlbum("台帳", ids);
    sample.close();

    ProjectDatabase job(ProjectDatabase::Owner::Library);
    if (!job.OpenProjectDatabase(sample.folder())) return 1;
    const PageLayouts layouts = PageLayouts::load();
    const double records = median([&] { mdlLXDBPicInfoData::GetPicInfos(job, ids); });
    CLayouts2 pages;
    // Keeps the pages of the last run, which the saving below then writes back.
    const double load = median([&] { pages = mdlAlbumMain::LoadAlbumData(job, album, layouts); });
    const double save = median([&] { mdlAlbumMain::SaveAlbumData(job, album, pages); });
    std::printf(
        "%d slots on %lld pages: records %.0f ms, album %.0f ms, ratio %.2f (at most 4); saving %.0f ms\n",
        pages.slotCount(), qlonglong(pages.size()), records, load, load / records, save);
    // Only loading decides the result; the time for saving is just printed. With 50 ms for the
    // records, the album may take 200 ms.
    return load <= 4 * records ? 0 : 1;
}
