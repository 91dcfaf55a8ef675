// What the user types for a photo, as it is saved.
#include "PhotoInput.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "mdlLXDBPicInfoData.h"

#include <QTest>

class tst_PhotoInput : public QObject {
    Q_OBJECT

private slots:
    void savesWhatTheStandardAllows_data() {
        QTest::addColumn<PhotoItem>("item");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QString>("saved");
        QTest::newRow("file name") << PhotoItem::PicFileNameJP << "chakkou"
                                   << "CHAKKOU.JPG";
        QTest::newRow("no file name") << PhotoItem::PicFileNameJP << ""
                                      << "";
        QTest::newRow("date") << PhotoItem::ShootDate << "令和6年5月3日"
                              << "20240503";
        QTest::newRow("flag") << PhotoItem::KeyFlags << "0"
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
        const int photo = sample.addPhoto(0, "着工前", {{"PicFileNameJP", "X.JPG"}, {"KeyFlags", "1"}});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));

        const PhotoInput::Saved saved = PhotoInput::save(job, photo, item, typed);
        QCOMPARE(saved.outcome, PhotoInput::Changed);
        QTEST(saved.text, "saved");
        QTEST(mdlLXDBPicInfoData::GetItem(job, photo, item), "saved");
        QCOMPARE(PhotoInput::save(job, photo, item, saved.text).outcome, PhotoInput::Unchanged);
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
        QCOMPARE(mdlLXDBPicInfoData::GetItemRTF(job, photo, PhotoItem::PicFileTitle),
                 RichText::fromPlain("完成", red));
    }
};

QTEST_MAIN(tst_PhotoInput)
#include "tst_PhotoInput.moc"
