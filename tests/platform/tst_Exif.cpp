/*
 * Checks reading, writing and handing on the Exif data of JPEG files, and the picture functions
 * that depend on it. The photos are made on the spot: Qt writes the picture and Exiv2 adds the
 * items, so the code under test is measured against another library. All of them live in one
 * temporary folder, which goes away with the test object. Dates are compared as Exif's own text,
 * with colons in the date too.
 */
#include "CameraPreview.h"
#include "Exif.h"
#include "Images.h"

#include <QColorSpace>
#include <QtTest>

#include <exiv2/exiv2.hpp>
#include <fcntl.h>
#include <sys/stat.h>

class ExifTest : public QObject {
    Q_OBJECT

private slots:
    void readsItems();
    void turnsPhotosUpright();
    void findsTheCamerasSmallPicture();
    void writesDatesInPlace();
    void addsDatesToPhotosWithoutThem();
    void handsOnColors();
    void refusesWhatIsNoPhoto();
    void survivesDamage();

private:
    QString photo(const QList<std::pair<const char*, std::string>>& items = {});
    QTemporaryDir m_folder;
};

namespace {

QByteArray contentOf(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// What follows the markers: the compressed picture.
QByteArray pictureOf(const QString& path) {
    const QByteArray content = contentOf(path);
    // FF DB marks the first quantization table, which follows the segments for Exif and colour
    // profile in the files made here. Changes to those segments therefore leave this part equal.
    return content.mid(content.indexOf("\xff\xdb"));
}

QDateTime at(const char* text) {
    return QDateTime::fromString(text, "yyyy-MM-dd HH:mm:ss");
}

} // namespace

QString ExifTest::photo(const QList<std::pair<const char*, std::string>>& items) {
    // Every call writes to this same path, so a new photo replaces the one before it. The name
    // isn't ASCII, which puts the handling of file names to the test as well.
    const QString path = m_folder.filePath("写真.jpg");
    QImage image(160, 120, QImage::Format_RGB32);
    image.fill(Qt::darkGreen);
    image.save(path);
    // Without items the file stays as Qt wrote it, with no Exif data at all.
    if (items.isEmpty()) return path;
    auto file = Exiv2::ImageFactory::open(path.toStdString());
    Exiv2::ExifData data;
    // Exiv2 reads the text by the type that belongs to the key. For ExifVersion that is a row of
    // bytes, so "48 50 50 49" is stored as the four characters 0221.
    for (const auto& [key, value] : items)
        data[key] = value;
    file->setExifData(data);
    file->writeMetadata();
    return path;
}

void ExifTest::findsTheCamerasSmallPicture() {
    const QString path = photo();
    QVERIFY(Images::preview(path).isNull());
    QImage wide(900, 600, QImage::Format_RGB32);
    wide.fill(Qt::red);
    wide.save(path);
    addCameraPreview(path);
    // One quarter turn makes the 900 x 600 picture 600 x 900, and the box of 80 then leaves 80 *
    // 600 / 900 = 53 for the width.
    const QImage preview = Images::preview(path, {80, 80}, 1);
    QCOMPARE(preview.size(), QSize(53, 80));
    QVERIFY(preview.pixelColor(1, 40).red() > 200); // no black bar
}

void ExifTest::readsItems() {
    // The description is in Shift_JIS but the artist in UTF-8, so one photo needs both encodings
    // told apart. DateTimeDigitized and FNumber are left out on purpose: absent items must leave
    // an empty text and a default Rational.
    const QString path = photo({{"Exif.Image.DateTime", "2008:05:17 10:20:30"},
                                {"Exif.Photo.DateTimeOriginal", "2008:05:16 09:00:00"},
                                {"Exif.Image.Make", "Camera Co."},
                                {"Exif.Image.ImageDescription", "\x8d\x48\x8e\x96"}, // Shift_JIS
                                {"Exif.Image.Artist", "監督"},
                                {"Exif.Photo.ExifVersion", "48 50 50 49"},
                                {"Exif.Photo.PixelXDimension", "160"},
                                {"Exif.Photo.ExposureTime", "10/1250"},
                                {"Exif.Photo.BrightnessValue", "-3/2"},
                                {"Exif.Photo.ExposureBiasValue", "0/10"},
                                {"Exif.Image.XResolution", "720000/10000"},
                                {"Exif.Photo.ISOSpeedRatings", "400"},
                                {"Exif.Photo.Flash", "25"},
                                {"Exif.Photo.LightSource", "255"}});
    const auto data = Exif::read(path);
    QVERIFY(data);
    QCOMPARE(data->DateTime, "2008:05:17 10:20:30");
    QCOMPARE(data->DateTimeOriginal, "2008:05:16 09:00:00");
    QCOMPARE(data->DateTimeDigitized, "");
    QCOMPARE(data->Make, "Camera Co.");
    QCOMPARE(data->ImageDescription, "工事");
    QCOMPARE(data->Artist, "監督");
    QCOMPARE(data->ExifVersion, "0221");
    QCOMPARE(data->PixelXDimension, 160);
    QCOMPARE(data->ExposureTime, (Exif::Rational{10, 1250}));
    QCOMPARE(data->BrightnessValue, (Exif::Rational{-3, 2}));
    QCOMPARE(data->ExposureBiasValue, (Exif::Rational{0, 10}));
    QCOMPARE(data->XResolution, (Exif::Rational{720000, 10000}));
    QCOMPARE(data->FNumber, Exif::Rational());
    QCOMPARE(data->ISOSpeedRatings, 400);
    QCOMPARE(data->Flash, 25);
    QCOMPARE(data->LightSource, 255);

    // A photo without Exif data and a missing file both give no value, rather than a value with
    // empty fields.
    QVERIFY(!Exif::read(photo()));
    QVERIFY(!Exif::read(m_folder.filePath("missing.jpg")));
}

void ExifTest::turnsPhotosUpright() {
    // The turns are quarters clockwise that set the photo upright. 99 is no orientation of the
    // standard, and three turns are expected for it as for 8.
    const std::pair<std::string, int> orientations[] = {{"1", 0}, {"6", 1}, {"3", 2}, {"8", 3}, {"99", 3}};
    for (const auto& [orientation, turns] : orientations)
        QCOMPARE(Images::quarterTurnsOf(photo({{"Exif.Image.Orientation", orientation}})), turns);
    QCOMPARE(Images::quarterTurnsOf(photo()), 0);
}

void ExifTest::writesDatesInPlace() {
    // Maker notes often hold offsets that only the camera's maker knows, so the one here must
    // neither move nor change.
    const QString path = photo({{"Exif.Image.DateTime", "2008:05:17 10:20:30"},
                                {"Exif.Photo.DateTimeOriginal", "2008:05:16 09:00:00"},
                                {"Exif.Photo.DateTimeDigitized", "2008:05:15 08:00:00"},
                                {"Exif.Photo.MakerNote", "1 2 3 4 5 6 7 8 9 10 11 12"},
                                {"Exif.Photo.FNumber", "28/10"}});
    const QByteArray before = contentOf(path);
    // The first entry is the time of access, the second that of modification. The odd nanoseconds
    // reveal a time that was put back to the second only.
    const timespec old[] = {{1000000000, 123456789}, {1100000000, 987654321}};
    QCOMPARE(utimensat(AT_FDCWD, path.toUtf8().constData(), old, 0), 0);

    // A date alone keeps the time of day; an invalid one the whole item.
    QVERIFY(Exif::writeDates(path, {at("2024-12-31 00:00:00"), {}, at("2024-01-02 03:04:05")}));
    const auto data = Exif::read(path);
    QVERIFY(data);
    QCOMPARE(data->DateTime, "2024:12:31 10:20:30");
    QCOMPARE(data->DateTimeDigitized, "2008:05:15 08:00:00");
    QCOMPARE(data->DateTimeOriginal, "2024:01:02 03:04:05");

    // Not a byte has changed but those of the dates.
    QByteArray expected = before;
    // Old and new dates are both 19 characters long, so nothing behind them shifts.
    expected.replace("2008:05:17 10:20:30", "2024:12:31 10:20:30");
    expected.replace("2008:05:16 09:00:00", "2024:01:02 03:04:05");
    QVERIFY(contentOf(path) == expected);
    struct stat status;
    QCOMPARE(::stat(path.toUtf8().constData(), &status), 0);
    QCOMPARE(status.st_mtim.tv_sec, old[1].tv_sec);
    QCOMPARE(status.st_mtim.tv_nsec, old[1].tv_nsec);
}

void ExifTest::addsDatesToPhotosWithoutThem() {
    // Noon, because midnight would count as a date without a time.
    const QDateTime date = at("2024-12-31 12:00:00");
    for (const QString& path : {photo(), photo({{"Exif.Image.Make", "Camera Co."}})}) {
        const QByteArray picture = pictureOf(path);
        const bool hadMake = Exif::read(path).has_value();
        QVERIFY(Exif::writeDates(path, {date, date, date}));
        // Making room for new items may move the compressed picture but must not encode it again.
        QVERIFY(pictureOf(path) == picture);
        const auto data = Exif::read(path);
        QVERIFY(data);
        QCOMPARE(data->DateTimeOriginal, "2024:12:31 12:00:00");
        QCOMPARE(data->DateTimeDigitized, data->DateTime);
        QCOMPARE(data->Make, hadMake ? "Camera Co." : "");
        QCOMPARE(Images::load(path).size(), QSize(160, 120));
        // Other programs find them too.
        auto file = Exiv2::ImageFactory::open(path.toStdString());
        file->readMetadata();
        QCOMPARE(file->exifData()["Exif.Photo.DateTimeOriginal"].toString(), "2024:12:31 12:00:00");
    }
}

// Phones see more colours than the usual profile has.
void ExifTest::handsOnColors() {
    const QColorSpace ofPhones(QColorSpace::DisplayP3);
    const QString path = photo(), made = m_folder.filePath("made.jpg");
    QImage image(path);
    image.setColorSpace(ofPhones);
    for (const bool hasData : {false, true}) {
        // Saving anew drops the Exif data, so the first round has only a colour profile and the
        // second has both.
        QVERIFY(image.save(path));
        if (hasData) QVERIFY(Exif::writeDates(path, {{}, {}, at("2024-01-02 03:04:05")}));
        Images::saveJpeg(Images::load(path), made);
        Exif::inherit(path, made);
        QVERIFY(QImage(made).colorSpace() == ofPhones);
        QCOMPARE(Exif::read(made).has_value(), hasData);
    }
    // Nor does the profile of a printer's inks suit what is made of them.
    QByteArray inks = contentOf(path);
    // These are the device class and colour space in the header of the ICC profile. The
    // replacement has the same eight bytes, so the lengths stored in the file still hold.
    inks.replace("mntrRGB ", "prtrCMYK");
    QFile file(path);
    QVERIFY(file.open(QFile::WriteOnly) && file.write(inks) == inks.size());
    file.close();
    Images::saveJpeg(Images::load(path), made);
    Exif::inherit(path, made);
    QVERIFY(QImage(made).colorSpace().iccProfile().isEmpty());
}

void ExifTest::refusesWhatIsNoPhoto() {
    const QString path = m_folder.filePath("picture.png");
    QImage(8, 8, QImage::Format_RGB32).save(path);
    const QByteArray before = contentOf(path);
    const QDateTime now = QDateTime::currentDateTime();
    QVERIFY(!Exif::writeDates(path, {now, now, now}));
    QVERIFY(contentOf(path) == before);
    QVERIFY(!Exif::writeDates(m_folder.filePath("missing.jpg"), {now, now, now}));
    // Opening a missing file for writing would create it, so a refusal must come before that.
    QVERIFY(!QFile::exists(m_folder.filePath("missing.jpg")));
}

void ExifTest::survivesDamage() {
    const QString path = photo({{"Exif.Image.DateTime", "2008:05:17 10:20:30"},
                                {"Exif.Photo.ExposureTime", "10/1250"},
                                {"Exif.Photo.UserComment", "comment"}});
    const QByteArray whole = contentOf(path);
    // A fixed seed gives the same damage on every run, so a crash can be repeated.
    QRandomGenerator random(1);
    for (int i = 0; i < 2000; ++i) {
        QByteArray broken = whole.left(random.bounded(20, 1000));
        // Places start at 2 to keep the JPEG's opening mark, without which the file could be
        // turned away before its items are looked at. The shortest piece has 20 bytes, so the
        // range is never empty.
        for (int change = 0; change < 4; ++change)
            broken[random.bounded(2, int(broken.size()))] = char(random.generate());
        QFile::remove(path); // writing over a file would wait for the disk
        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(broken);
        file.close();
        // The result doesn't matter: the test passes if every read returns.
        Exif::read(path);
    }
}

QTEST_GUILESS_MAIN(ExifTest)
#include "tst_Exif.moc"
