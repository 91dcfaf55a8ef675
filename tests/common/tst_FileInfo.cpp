/*
 * Checks that dates written into a JPEG file through the created file info object can be read back
 * as Exif text, starting from a picture that has no Exif data.
 */
#include "LXFLINF8.h"
#include "mdlCreateObject.h"

#include <QImage>
#include <QtTest>

class FileInfoTest : public QObject {
    Q_OBJECT

private slots:
    void writesAndReadsDates();
};

void FileInfoTest::writesAndReadsDates() {
    QTemporaryDir folder;
    const QString photo = folder.filePath("P0000001.JPG");
    QVERIFY(QImage(16, 16, QImage::Format_RGB32).save(photo));

    const auto info = mdlCreateObject::CreateFileInfo();
    QVERIFY(info);
    QVERIFY(!info->GetExifInfo(photo));
    const QDateTime date(QDate(2024, 12, 31), QTime(9, 30));
    // The third date is empty, so DateTimeOriginal reads as an empty text.
    QVERIFY(info->SetExifDateTime(photo, date, date, {}));
    QVERIFY(info->GetExifInfo(photo));
    QCOMPARE(info->ExifDateTime(), "2024:12:31 09:30:00");
    QCOMPARE(info->ExifDateTimeDigitized(), "2024:12:31 09:30:00");
    QCOMPARE(info->ExifDateTimeOriginal(), "");
}

QTEST_MAIN(FileInfoTest)
#include "tst_FileInfo.moc"
