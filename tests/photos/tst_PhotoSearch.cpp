// Searching photos by what is written about them.
#include "PhotoSearch.h"
#include "SampleJob.h"

#include <QTest>

using namespace PhotoSearch;

// Runs searches against a sample job's database and compares the photos found, order included.
// Each test fills a new job, so its photos are numbered from 1 in the order they were added, and
// the expected results rely on that. Conditions are built by holds(), isShot() and isFlagged(),
// may be joined by all(), and are carried out by find(), whose last argument limits the number of
// results.
class tst_PhotoSearch : public QObject {
    Q_OBJECT

private slots:
    void textsAreTakenAsTheyAre() {
        SampleJob job;
        const int folder = job.addFolder("土工");
        const QStringList titles{"掘削 50%完了", "掘削 500m", "a_b",      "aXb",   "測点ＮＯ．12",
                                 "a'b",          "",          "Été",      "ｶﾞｰﾄﾞ", "ガード柵",
                                 "10～20段",     "10〜20段",  "基準高−5", "‖壁"};
        for (const QString& title : titles)
            job.addPhoto(folder, title);
        // As SQL wildcards, 50% would also find 500m and a_b also aXb. Case, character width and
        // the various dashes make no difference, but the voicing mark does: カード must not find ガード.
        const std::pair<const char*, QStringList> searches[] = {
            {"50%", {"掘削 50%完了"}},
            {"a_b", {"a_b"}},
            {"A_B", {"a_b"}},
            {"ｎｏ．", {"測点ＮＯ．12"}},
            {"no.１２", {"測点ＮＯ．12"}},
            {"５０％", {"掘削 50%完了"}},
            {"掘削", {"掘削 50%完了", "掘削 500m"}},
            {"a'b", {"a'b"}},
            {"ÉTÉ", {"Été"}},
            {"ｶﾞｰﾄﾞ", {"ｶﾞｰﾄﾞ", "ガード柵"}},
            {"ガード", {"ｶﾞｰﾄﾞ", "ガード柵"}},
            {"カ\u3099ート\u3099", {"ｶﾞｰﾄﾞ", "ガード柵"}}, // from a Mac
            {"カード", {}},
            {"10〜", {"10～20段", "10〜20段"}}, // as Linux and Windows write it
            {"～２０", {"10～20段", "10〜20段"}},
            {"－5", {"基準高−5"}},
            {"∥", {"‖壁"}},
            {"完了後", {}},
            {"", {""}}, // the photos without a title, not all
        };
        for (const auto& [text, expected] : searches) {
            QStringList found;
            for (const int photo : find(job.database(), holds("PicFileTitle", text), 100))
                found << titles[photo - 1];
            QCOMPARE(found, expected);
        }
        job.database().execute("UPDATE tPicInfo SET Place = NULL");
        // NULL counts as empty, like "". All 14 photos match, and the limit keeps the first three.
        QCOMPARE(find(job.database(), holds("Place", ""), 3), (QList<int>{1, 2, 3}));
        // Some titles contain an a but no Place does, so joining with "or" would show up here.
        QCOMPARE(find(job.database(), all({holds("Place", "a"), holds("PicFileTitle", "a")}), 100).size(), 0);
    }

    void datesAndFlags() {
        SampleJob job;
        const int folder = job.addFolder("土工");
        // The four photos get the numbers 1 to 4; photo 1 has no date.
        for (const char* date : {"", "20240401", "20240402", "20240403"})
            job.database().execute("UPDATE tPicInfo SET ShootDate = ? WHERE PicInfoID = ?",
                                   {date, job.addPhoto(folder)});
        job.database().execute("UPDATE tPicInfo SET KeyFlags = '1' WHERE PicInfoID > 2");
        const QDate day(2024, 4, 2);
        const std::pair<Condition, QList<int>> searches[] = {
            {isShot({}, {}), {2, 3, 4}},
            {isShot(day, day), {3}},
            {isShot(day, {}), {3, 4}},
            {isShot({}, day), {2, 3}},
            {isFlagged("KeyFlags", true), {3, 4}},
            {isFlagged("KeyFlags", false), {1, 2}},
        };
        for (const auto& [condition, expected] : searches)
            QCOMPARE(find(job.database(), condition, 100), expected);
    }
};

// Nothing here opens a window, so the test runs without a display.
QTEST_GUILESS_MAIN(tst_PhotoSearch)
#include "tst_PhotoSearch.moc"
