// The discs of a delivery that take turns in one drive.
#include "MediaFinder.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

namespace {

// A desktop that shows the disc in the drive as a folder with the disc's label. Who changes discs goes on
// too early at times.
struct Drive : MediaPrompts {
    QTemporaryDir place;
    QStringList labels; // by disc
    // The disc in the drive, counted from 1, or 0 while the drive is empty.
    int inserted = 1;
    // Makes a prompt answer Inserted once with the drive still empty, so that the finder has to
    // ask again.
    bool isHasty = false;
    QStringList offered;

    // Discs count from 1 and labels from 0: disc 2 has labels[1]. Discs with equal labels share
    // this path, so only one of them can be in.
    QString folder(int disc) const { return place.filePath("media/" + labels[disc - 1]); }
    QString out(int disc) const { return place.filePath(QString("shelf/%1").arg(disc)); }
    // Gives each disc one photo with its own number and then moves disc 1 into the drive, to match
    // inserted.
    void fill() {
        QDir().mkpath(place.filePath("media"));
        for (int disc = 1; disc <= labels.size(); ++disc) {
            QDir().mkpath(out(disc) + "/PHOTO/PIC");
            QFile photo(out(disc) + QString("/PHOTO/PIC/P%1.JPG").arg(disc));
            QVERIFY(photo.open(QIODevice::WriteOnly));
        }
        QVERIFY(QDir().rename(out(1), folder(1)));
    }
    Disc insertDisc(int number, QString& offer) override {
        offered << QDir(place.filePath("media")).relativeFilePath(offer);
        // Ends a finder that would ask without end. The test needs 6 prompts at most.
        if (offered.size() > 20) return Disc::Cancelled;
        if (inserted != 0) {
            // The old disc leaves first, because one with the same label would block the rename
            // below.
            QDir().rename(folder(inserted), out(inserted));
            inserted = 0;
            if (isHasty) return Disc::Inserted;
        }
        QDir().rename(out(number), folder(number));
        inserted = number;
        return Disc::Inserted;
    }
};

} // namespace

class tst_MediaFinder : public QObject {
    Q_OBJECT

private slots:
    void followsDiscsInOneDrive_data() {
        QTest::addColumn<QStringList>("labels");
        QTest::newRow("the same") << QStringList{"cdrom", "cdrom", "cdrom"};
        QTest::newRow("numbers") << QStringList{"DISK1", "DISK2", "DISK3"};
        QTest::newRow("any") << QStringList{"護岸", "護岸 (2)", "最終"};
    }
    void followsDiscsInOneDrive() {
        QFETCH(QStringList, labels);
        for (const bool isHasty : {false, true}) {
            Drive drive;
            drive.labels = labels;
            drive.isHasty = isHasty;
            drive.fill();
            MediaFinder finder(drive.folder(1) + "/PHOTO", drive);
            // Disc 1 is in at the start and needs no prompt. The changes to 2, to 3 and back to 1
            // ask once each, or twice with a hasty user.
            for (const int disc : {1, 2, 3, 1}) {
                const QString photo = QString("PIC/P%1.JPG").arg(disc);
                QCOMPARE(finder.require(disc, {photo}), MediaPrompts::Disc::Inserted);
                QCOMPARE(finder.find(disc, photo), drive.folder(disc) + "/PHOTO/" + photo);
            }
            // Each time the folder of the disc that was in.
            QStringList offered;
            for (const QString& label : std::as_const(labels))
                offered << QStringList(isHasty ? 2 : 1, label);
            // For DISK1 to DISK3 and a hasty user that is DISK1, DISK1, DISK2, DISK2, DISK3,
            // DISK3.
            QCOMPARE(drive.offered, offered);
        }
    }
};

QTEST_GUILESS_MAIN(tst_MediaFinder)
#include "tst_MediaFinder.moc"
