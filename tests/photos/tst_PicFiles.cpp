/*
 * Checks that a picture list numbers its places from 1 without gaps while pictures are put at a
 * place, refused when already there, or removed.
 */
#include "PicFiles.h"

#include <QTest>

class tst_PicFiles : public QObject {
    Q_OBJECT

    static QList<int> ids(const PicFiles& files) {
        // Once an Index breaks the count from 1, ids are missing here and the comparison fails.
        QList<int> ids;
        for (const PicFile& file : files)
            if (file.Index == ids.size() + 1) ids << file.picid;
        return ids;
    }

private slots:
    void keepsPlaces() {
        PicFiles files;
        QCOMPARE(files.Add(7)->Index, 1);
        QCOMPARE(files.Add(8, 1)->Index, 1);
        QCOMPARE(files.Add(9, 3)->Index, 3);
        QVERIFY(!files.Add(7, 1));
        QCOMPARE(ids(files), QList({8, 7, 9}));
        QCOMPARE(files.Find(9), files.Item(3));

        files.Remove(7);
        files.Remove(70);
        QCOMPARE(ids(files), QList({8, 9}));
        QCOMPARE(files.Find(9)->Index, 2);
        QVERIFY(!files.Find(7) && !files.Item(0) && !files.Item(3));
    }
};

QTEST_MAIN(tst_PicFiles)
#include "tst_PicFiles.moc"
