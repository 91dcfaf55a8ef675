// How long 10,000 photos take to load with everything that hangs on them, beside a plain SELECT of the same
// rows that reads every column into a QString.
#include "JobFolders.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "mdlLXDBPicInfoData.h"

#include <QElapsedTimer>
#include <QGuiApplication>

#include <algorithm>
#include <cstdio>

static constexpr int photoCount = 10000;
// An odd number, so the sorted times have a true middle: index 4 of 0 to 8, with four runs on
// either side.
static constexpr int runs = 9;

// Rows as they are after a job has been edited: every text has its rich twin.
static void fillTexts(const Database& database) {
    const auto rtf = [](const char* text) { return RichText::fromPlain(QString::fromUtf8(text), CFont()); };
    // Without a WHERE clause each photo gets the same texts. The eight bound values fill the
    // question marks in order: Folder1RTF to Folder5RTF, then PicFileTitleRTF, PlaceRTF and
    // ManagedValRTF, so a new column with a question mark needs its value at the same position.
    database.execute(
        "UPDATE tPicInfo SET Folder1 = '工事', Folder2 = '施工状況写真', Folder3 = '河川土工', "
        "Folder4 = '掘削工', Folder5 = '土砂掘削', Folder1RTF = ?, Folder2RTF = ?, Folder3RTF = ?, "
        "Folder4RTF = ?, Folder5RTF = ?, PicFileTitleRTF = ?, Place = 'No.10+5.0 左岸', PlaceRTF = ?, "
        "ManagedVal = '幅 設計 1000 実測 1002', ManagedValRTF = ?, ContractorNote = '監督員立会い'",
        {rtf("工事"), rtf("施工状況写真"), rtf("河川土工"), rtf("掘削工"), rtf("土砂掘削"), rtf("着工前"),
         rtf("No.10+5.0 左岸"), rtf("幅 設計 1000 実測 1002")});
}

static qint64 readPlainly(const Database& database) {
    qint64 characters = 0;
    for (const char* table :
         {"tPicInfo", "tPicInfoDra", "tPicInfoDraNote", "tPicInfoFolderNote", "tPicInfoShootNote",
          "tPicInfoManageNote", "tPicInfoNote", "tPicInfoTable", "tPicInfoTableRow"}) {
        Query row(database, QString("SELECT * FROM %1").arg(table));
        // Asked once before the first row, since the number of columns is the same for the whole
        // result.
        const int columns = row.columnCount();
        while (row.next())
            for (int column = 0; column < columns; ++column) {
                const QString text = row.text(column);
                characters += text.size();
            }
    }
    return characters;
}

// Runs the step nine times in the same process and takes the middle time, so one slow run, such as
// a first one with cold caches, hardly moves the result. Nanoseconds divided by 1e6 give
// milliseconds.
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
    sample.close();

    ProjectDatabase job(ProjectDatabase::Owner::Library);
    if (!job.OpenProjectDatabase(sample.folder())) return 1;
    // The IDs are collected outside the timing, so the figure for records covers GetPicInfos
    // alone.
    const QList<int> ids = JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), -2);
    qsizetype photos = 0;
    const double records = median([&] { photos = mdlLXDBPicInfoData::GetPicInfos(job, ids).size(); });
    const double plain = median([&] { readPlainly(job.GetConnection()); });
    std::printf("%lld photos: records %.0f ms, plain SELECT %.0f ms, ratio %.2f\n", qlonglong(photos),
                records, plain, records / plain);
    // A wrong number of photos makes the run fail, because its times would not be comparable.
    return photos == photoCount ? 0 : 1;
}
