// Seeks a text in four columns of 50,000 photos: at most twice as long as the same query with LIKE, which
// knows neither full-width letters nor a % that means itself.
#include "Database.h"
#include "PhotoSearch.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>
#include <limits>

static constexpr int photoCount = 50000;
static constexpr int rounds = 5;

// Returns the shortest of five rounds. Other work on the computer can only lengthen a round, so
// the minimum comes closest to the cost of the search itself. The count in found is that of the
// last round.
template <typename Search>
static double millisecondsOf(Search&& search, int& found) {
    qint64 best = std::numeric_limits<qint64>::max();
    for (int round = 0; round < rounds; ++round) {
        QElapsedTimer timer;
        timer.start();
        found = search();
        best = std::min(best, timer.nsecsElapsed());
    }
    return double(best) / 1e6;
}

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv);
    const QTemporaryDir place;
    const Database job = Database::create(place.filePath("search.db"));
    job.execute("CREATE TABLE tPicInfo (PicInfoID INTEGER PRIMARY KEY, FolderID2, ViewNo, PicFileTitle TEXT, "
                "Place TEXT, ManagedVal TEXT, ContractorNote TEXT)");
    // One transaction around all inserts; otherwise each of the 50,000 rows would be committed by
    // itself.
    job.begin();
    // The remainders repeat the texts: 40 different titles and 500 different places, so each place
    // number, 499 for example, belongs to 50,000 / 500 = 100 photos.
    for (int i = 0; i < photoCount; ++i)
        job.execute("INSERT INTO tPicInfo VALUES (?, 1, ?, ?, ?, ?, ?)",
                    {i + 1, i, QString("路体盛土工 締固め状況 第%1層").arg(i % 40),
                     QString("測点ＮＯ．%1＋10.0 左側").arg(i % 500), "設計値 300mm 実測値 305mm",
                     "敷均し厚さを確認し、振動ローラで転圧した。"});
    job.commit();

    // The rows write ＮＯ．499 in capitals and ローラ without the long final mark, so these spellings
    // differ from the stored ones.
    for (const char* text : {"完了", "ｎｏ．499", "Roller", "ローラー", "ガード"}) {
        QList<PhotoSearch::Condition> conditions;
        QStringList likes;
        for (const char* column : {"PicFileTitle", "Place", "ManagedVal", "ContractorNote"}) {
            conditions << PhotoSearch::holds(column, text);
            // The numbered parameter ?1 stands in all four conditions, so a single bound value
            // serves them all.
            likes << QString("%1 LIKE ?1").arg(column);
        }
        int found = 0, liked = 0;
        const double own = millisecondsOf(
            [&] { return PhotoSearch::find(job, PhotoSearch::any(conditions), photoCount).size(); }, found);
        const double like = millisecondsOf(
            [&] {
                // Steps through the whole result, so the time includes fetching each hit and not
                // just the first.
                int count = 0;
                for (Query row(job,
                               "SELECT PicInfoID FROM tPicInfo WHERE " + likes.join(" OR ") +
                                   " ORDER BY FolderID2, ViewNo, PicInfoID",
                               {u'%' + QString(text) + u'%'});
                     row.next();)
                    ++count;
                return count;
            },
            liked);
        std::printf("%s: %.0f ms for %d photos, LIKE %.0f ms for %d (ratio %.2f)\n", text, own, found, like,
                    liked, own / like);
    }
}
