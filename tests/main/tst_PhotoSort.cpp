// Photos put in order by their items, and the question for these.
#include "Messages.h"
#include "PhotoSort.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "frmSortOrder.h"

#include <QComboBox>
#include <QTest>

using Ids = QList<int>;
using Keys = QList<PhotoSort::Key>;

// Checks the order in which PhotoSort::sorted returns photos for given keys, and which choices the
// sort dialog refuses. Each sorting test writes its own sample job, closes it, opens its folder as
// a ProjectDatabase and compares the numbers that come back. Photos are numbered from 1 in the
// order they are added, so an expected list names them by their place in the test's data.
class tst_PhotoSort : public QObject {
    Q_OBJECT

private slots:
    void sorts_data() {
        QTest::addColumn<Keys>("keys");
        QTest::addColumn<Ids>("order");
        // Titles: b, a, none, B, a. Places: No.2, elsewhere, No.10, No.2, No.10
        QTest::newRow("title") << Keys{{PhotoItem::PicFileTitle}} << Ids{2, 5, 1, 4, 3};
        // Upper and lower case count as equal, so b and B tie, and ties keep the order they were
        // given in, even downwards. The photo without a title stays last in both directions.
        QTest::newRow("title, down") << Keys{{PhotoItem::PicFileTitle, true}} << Ids{1, 4, 2, 5, 3};
        QTest::newRow("place") << Keys{{PhotoItem::Place}} << Ids{1, 4, 3, 5, 2};
        // The place that is no survey point turns with the direction, unlike an empty title: it is
        // last upwards and first downwards.
        QTest::newRow("place, down") << Keys{{PhotoItem::Place, true}} << Ids{2, 3, 5, 1, 4};
        // The second key decides among equal titles: 5 before 2, and 4 before 1.
        QTest::newRow("two keys") << Keys{{PhotoItem::PicFileTitle}, {PhotoItem::SerialNo, true}}
                                  << Ids{5, 2, 4, 1, 3};
    }

    void sorts() {
        QFETCH(Keys, keys);
        SampleJob sample;
        for (const auto& [title, place] :
             {std::pair("b", "No.2"), std::pair("a", "他"), std::pair("", "No.10"), std::pair("B", "No.2"),
              std::pair("a", "No.10")})
            sample.addPhoto(0, title, {{"Place", place}});
        // Compared as plain text, No.10 would come before No.2; the survey points put them the
        // other way round.
        for (int point : {2, 10})
            sample.database().insert(
                "tSysSokuten",
                {{"Namae", QString("No.%1").arg(point)}, {"AddLength", point * 0.02}, {"ViewNo", point}});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        QTEST(PhotoSort::sorted(job, {1, 2, 3, 4, 5}, keys), "order");
    }

    void sortsPlacesByTheirNumbers_data() {
        QTest::addColumn<bool>("hasPoints");
        QTest::newRow("without survey points") << false;
        QTest::newRow("with some") << true;
    }

    void sortsPlacesByTheirNumbers() {
        QFETCH(bool, hasPoints);
        SampleJob sample;
        for (const char* place : {"No.10+0", "", "No.3+15.5", "No.4+0", "No.3+5", "No.3+15.25"})
            sample.addPhoto(0, "写真", {{"Place", place}});
        // Adds No.3 at 60 and No.4 at 80, or nothing at all. No.10 has no point in either case.
        for (int point = 3; hasPoints && point < 5; ++point)
            sample.database().insert(
                "tSysSokuten",
                {{"Namae", QString("No.%1").arg(point)}, {"AddLength", point * 20}, {"ViewNo", point}});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        const Ids order = PhotoSort::sorted(job, {1, 2, 3, 4, 5, 6}, {{PhotoItem::Place}});
        // Points or not, the order is the same: No.3+5, No.3+15.25, No.3+15.5, No.4, No.10, and
        // the empty place last.
        QCOMPARE(order, (Ids{5, 6, 3, 4, 1, 2}));
    }

    void sortsTitlesByTheirNumbers() {
        SampleJob sample;
        for (const char* title : {"掘削 10段目", "掘削 9段目", "掘削 2段目"})
            sample.addPhoto(0, title);
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        // The numbers inside the titles count by value: 2, 9, 10. Character by character, 10 would
        // come first.
        QCOMPARE(PhotoSort::sorted(job, {1, 2, 3}, {{PhotoItem::PicFileTitle}}), Ids({3, 2, 1}));
    }

    // The list shows the table of a photo that has no text.
    void sortsManagementValuesAsTheyAreShown() {
        SampleJob sample;
        sample.addPhoto(0, "写真", {{"ManagedVal", "幅 = 3.000"}});
        // Photos 2 and 3 have no text, only a table with a width of 4 and 2. Together with the
        // text 3.000 of photo 1 that makes 2, 3, 4, and photo 4 with neither comes last.
        for (const char* width : {"4", "2"})
            sample.addManagementValues(sample.addPhoto(0), {{"幅", "", width}});
        sample.addPhoto(0);
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        QCOMPARE(PhotoSort::sorted(job, {1, 2, 3, 4}, {{PhotoItem::KanriText}}), Ids({3, 1, 2, 4}));
    }

    void refusesSenselessKeys_data() {
        // The row chosen in each of the three boxes, where 0 is no item. A gap before a chosen
        // item or the same item twice is refused.
        QTest::addColumn<QList<int>>("rows");
        QTest::addColumn<int>("keys"); // 0: refused
        QTest::newRow("one") << QList{2, 0, 0} << 1;
        QTest::newRow("three") << QList{2, 1, 3} << 3;
        QTest::newRow("none") << QList{0, 0, 0} << 0;
        QTest::newRow("no first") << QList{0, 1, 0} << 0;
        QTest::newRow("no second") << QList{1, 0, 2} << 0;
        QTest::newRow("twice") << QList{1, 2, 1} << 0;
    }

    void refusesSenselessKeys() {
        QFETCH(QList<int>, rows);
        QFETCH(int, keys);
        int told = 0;
        // Answers in the user's place, so that no message box waits. The comma expression counts
        // the message and then returns Ok.
        const Messages::Answers answers([&](const Messages::Message&) { return ++told, QMessageBox::Ok; });
        frmSortOrder dialog;
        const auto boxes = dialog.findChildren<QComboBox*>();
        for (int i = 0; i < 3; ++i)
            boxes[i]->setCurrentIndex(rows[i]);
        dialog.accept();
        QCOMPARE(dialog.Keys().size(), keys);
        // A refusal is told exactly once, and a good choice without any message.
        QCOMPARE(told, keys == 0 ? 1 : 0);
    }
};

QTEST_MAIN(tst_PhotoSort)
#include "tst_PhotoSort.moc"
