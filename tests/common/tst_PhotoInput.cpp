// What the user types for a photo, as it is saved.
#include "PhotoInput.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "mdlLXDBPicInfoData.h"

#include <QTest>

// Each test makes a job of its own, saves through PhotoInput::save() and reads the item back from
// the database, so the reported outcome and the stored value are both checked.
class tst_PhotoInput : public QObject {
    Q_OBJECT

private slots:
    // Every row has to differ from what the test stores beforehand, since the outcome must be
    // Changed.
    void savesWhatTheStandardAllows_data() {
        QTest::addColumn<PhotoItem>("item");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("saved");
        // Comes out in capitals and with the extension added.
        QTest::newRow("file name") << PhotoItem::PicFileNameJP << "chakkou"
                                   << "CHAKKOU.JPG";
        QTest::newRow("no file name") << PhotoItem::PicFileNameJP << ""
                                      << "";
        // Reiwa 1 is 2019, so year 6 is 2024; month and day are filled up to two digits.
        QTest::newRow("date") << PhotoItem::ShootDate << "令和6年5月3日"
                              << "20240503";
        QTest::newRow("flag") << PhotoItem::KeyFlags << "0"
                              << "";
        // Neither "0" nor "1000" is kept as text: both clear the "1" that was set before.
        QTest::newRow("no flag") << PhotoItem::KeyFlags << "1000"
                                 << "";
        QTest::newRow("lines") << PhotoItem::KanriText << "幅\r\n高さ"
                               << "幅\r\n高さ";
        QTest::newRow("note") << PhotoItem::ShootNote << "一\r\n二"
                              << "一\r\n二";
    }

    void savesWhatTheStandardAllows() {
        QFETCH(PhotoItem, item);
        QFETCH(QString, typed);
        SampleJob sample;
        // Starting values for the rows that save nothing: "X.JPG" and "1" make an empty result a
        // change.
        const int photo = sample.addPhoto(0, "着工前", {{"PicFileNameJP", "X.JPG"}, {"KeyFlags", "1"}});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));

        const PhotoInput::Saved saved = PhotoInput::save(job, photo, item, typed);
        QCOMPARE(saved.outcome, PhotoInput::Changed);
        QTEST(saved.text, "saved");
        QTEST(mdlLXDBPicInfoData::GetItem(job, photo, item), "saved");
        // What save() returns must be accepted again as it is: "20240503" typed over itself
        // changes nothing.
        QCOMPARE(PhotoInput::save(job, photo, item, saved.text).outcome, PhotoInput::Unchanged);
    }

    // In "after", nothing means that the old value stays, the word "empty" that the date is
    // cleared.
    void whatIsNoDateLeavesTheOldOne_data() {
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("after"); // nothing: refused
        // The missing year comes from the stored date: 20250701 lends its 2025 to 3/5. The next
        // row has no stored date and so no year to lend.
        QTest::newRow("day and month") << "20250701"
                                       << "3/5"
                                       << "20250305";
        QTest::newRow("without a year") << ""
                                        << "3月5日"
                                        << "";
        QTest::newRow("a time behind it") << "20250701"
                                          << "2025/3/5 10:05"
                                          << "20250305";
        QTest::newRow("an era without a name") << "20250701"
                                               << "8.3.5"
                                               << "";
        QTest::newRow("no date") << "20250701"
                                 << "春"
                                 << "";
        // "35" is no date, but typing what is stored already isn't refused.
        QTest::newRow("what another program stored") << "35"
                                                     << "35"
                                                     << "35";
        // A blank counts as emptied and clears the date, unlike text that can't be read as one.
        QTest::newRow("emptied") << "20250701"
                                 << " "
                                 << "empty";
    }

    void whatIsNoDateLeavesTheOldOne() {
        QFETCH(QString, before);
        QFETCH(QString, typed);
        QFETCH(QString, after);
        SampleJob sample;
        const int photo = sample.addPhoto(0, "着工前");
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        // Written past PhotoInput, so that a test can start from "35" too. Without a WHERE, as the
        // job has just this one photo.
        job.GetConnection().execute("UPDATE tPicInfo SET ShootDate = ?", {before});
        const auto saved = PhotoInput::save(job, photo, PhotoItem::ShootDate, typed);
        // NoDate has to come exactly where "after" is empty; Changed and Unchanged aren't told
        // apart here.
        QCOMPARE(saved.outcome == PhotoInput::NoDate, after.isEmpty());
        QCOMPARE(mdlLXDBPicInfoData::GetItem(job, photo, PhotoItem::ShootDate), after.isEmpty()    ? before
                                                                                : after == "empty" ? ""
                                                                                                   : after);
    }

    void keepsTheFontOfRichText() {
        CFont red;
        red.Color = 255;
        SampleJob sample;
        const int photo =
            sample.addPhoto(0, "着工前", {{"PicFileTitleRTF", RichText::fromPlain("着工前", red)}});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        QCOMPARE(PhotoInput::save(job, photo, PhotoItem::PicFileTitle, "完成").outcome, PhotoInput::Changed);
        // The user types plain text, and the new title must take over the font of the old one. The
        // expected text is built with the same red font, so a lost colour shows as a difference.
        QCOMPARE(mdlLXDBPicInfoData::GetItemRTF(job, photo, PhotoItem::PicFileTitle),
                 RichText::fromPlain("完成", red));
    }
};

QTEST_MAIN(tst_PhotoInput)
#include "tst_PhotoInput.moc"
