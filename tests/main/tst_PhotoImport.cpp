// Taking photos into a job: what arrives, and what stays when something goes wrong on the way.
#include "Exif.h"
#include "Failure.h"
#include "JobFolders.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "PhotoDrag.h"
#include "PhotoFiles.h"
#include "PhotoImport.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "SampleScan.h"
#include "basFileTime.h"
#include "basRegCtrlEx.h"
#include "mdlLXDBPicInfoData.h"

#include <QDir>
#include <QFileInfo>
#include <QImage>
#include <QMimeData>
#include <QProcess>
#include <QTest>

#include <exiv2/exiv2.hpp>

using PhotoImport::Kind;
using PhotoImport::Outcome;

// Gives up when the function says so.
class StepProgress : public Progress {
public:
    // Takes the function by value and keeps it, so a lambda given in place is fine. What it
    // captures by reference has to outlive the import.
    explicit StepProgress(std::function<bool(double)> goesOn) : m_goesOn(std::move(goesOn)) {}
    // Only the share reaches the function; both texts are dropped. Returning false asks the import
    // to stop, which is how the tests cancel or meddle halfway.
    bool step(double share, const QString&, const QString&) override { return m_goesOn(share); }

private:
    std::function<bool(double)> m_goesOn;
};

// Each test works on a job and a folder of sources of its own. Most draw files, send them through
// import() and then compare the Outcome, the columns of tPicInfo and the files in the picture
// folder.
class tst_PhotoImport : public QObject {
    Q_OBJECT

private slots:
    // Qt Test calls this before every test function and again before every data row, so no photos
    // or numbers carry over. Settings saved through basRegCtrlEx aren't reset here; a test that
    // changes them has to put them back.
    void init();

    void photosArriveWhole();
    void everyFormat_data();
    void everyFormat();
    void datesAndTitles_data();
    void datesAndTitles();
    void thePhotoTakesThePlaceholdersPlace();
    void anExchangedPhotoKeepsItsDay();
    void aPhotoThatComesBackKeepsTitleAndDay();
    void numbersAreNeverUsedTwice();
    void equalNamesStayApart();
    void deepFoldersBecomeANote();
    void aFolderRenamedMeanwhileGivesItsNewName();
    void cancellingKeepsFinishedPhotos();
    void badFilesDontStopTheOthers();
    void whatPhonesKeepBesidePhotosIsToldAndGetsNoNumber();
    void ofScansTheFirstPageComes();
    void aSourceThatVanishesIsNamed();
    void aJobWhoseDriveIsGoneIsntMadeAnew();
    void aFullDiskKeepsWhatIsComplete();
    void aJobThatCantGrowEndsTheImport();

private:
    QString source(const QString& name) const { return m_sources->filePath(name); }
    QStringList draw(int count, const QString& folder = {});
    // Without goesOn the import runs to its end, as the default always answers true.
    Outcome import(
        const QStringList& files, int folder, Kind kind = Kind::Photo,
        const std::function<bool(double)>& goesOn = [](double) { return true; });
    QString listed(const QString& column) const;
    void checkFilesAndRows() const;

    // Members are destroyed in reverse order, so the open database goes before the sources and the
    // sample job whose folder it uses. Keep m_job last of the three.
    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<QTemporaryDir> m_sources;
    std::unique_ptr<ProjectDatabase> m_job;
    // Id of the folder 土工 that init() adds; most tests import into it.
    int m_folder = 0;
};

void tst_PhotoImport::init() {
    // The old database has to go before its sample job is replaced in the next line.
    m_job.reset();
    m_sample = std::make_unique<SampleJob>();
    m_sources = std::make_unique<QTemporaryDir>();
    m_folder = m_sample->addFolder("土工");
    // The folder is written through the sample job, which is closed before ProjectDatabase opens
    // the same job.
    m_sample->close();
    m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
    QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
}

QStringList tst_PhotoImport::draw(int count, const QString& folder) {
    QStringList files;
    // mkpath() works from the directory of the sources; "." stands for that directory itself,
    // which is there already.
    QDir(m_sources->path()).mkpath(folder.isEmpty() ? "." : folder);
    for (int i = 1; i <= count; ++i) {
        // The number is padded to four digits, so 1 gives IMG_0001.JPG. The order of the list is
        // the order in which tests expect the photos to be numbered.
        files << source((folder.isEmpty() ? folder : folder + u'/') +
                        QString("IMG_%1.JPG").arg(i, 4, 10, QChar(u'0')));
        SampleJob::writeJpeg(files.last(), {64, 48}, i);
    }
    return files;
}

// Runs the import on the open job, with goesOn asked at each step. It checks nothing itself; the
// caller judges the Outcome.
Outcome tst_PhotoImport::import(const QStringList& files, int folder, Kind kind,
                                const std::function<bool(double)>& goesOn) {
    StepProgress progress(goesOn);
    return PhotoImport::run(*m_job, files, folder, kind, progress);
}

QString tst_PhotoImport::listed(const QString& column) const {
    // The column goes into the SQL as it stands, so an expression such as "Folder1 || Folder5"
    // works too. group_concat leaves out NULL, hence ifnull: an empty value still keeps its place
    // between the spaces, and "着工前 " means two rows, the second without a title. The inner SELECT
    // puts the rows in folder and view order.
    return m_job->GetConnection().text("SELECT group_concat(ifnull(" + column +
                                       ", ''), ' ') FROM "
                                       "(SELECT * FROM tPicInfo ORDER BY FolderID2, ViewNo)");
}

// Every row has its file, every file its row, and the folder is numbered 1 to n.
void tst_PhotoImport::checkFilesAndRows() const {
    // A failing QCOMPARE leaves only this helper. The test is marked as failed, but the caller
    // goes on with its next line.
    QStringList rows;
    int place = 0;
    Query photo(m_job->GetConnection(),
                "SELECT PicFileName, ViewNo FROM tPicInfo ORDER BY FolderID2, ViewNo");
    while (photo.next()) {
        rows << photo.text(0);
        // The place isn't set back between folders, so this holds only for jobs whose photos all
        // lie in one folder.
        QCOMPARE(photo.number(1), ++place);
    }
    rows.sort();
    // Hidden files are listed as well, so anything left over from a broken copy shows up as a file
    // without a row. Both lists are sorted by name, as the rows were read by place.
    QCOMPARE(QDir(m_job->GetPicFolder()).entryList(QDir::Files | QDir::Hidden, QDir::Name), rows);
}

void tst_PhotoImport::photosArriveWhole() {
    const QStringList files = draw(3);
    // Only the first of the three files gets an orientation and a shooting day; the others show
    // what a photo without them gets.
    auto image = Exiv2::ImageFactory::open(files[0].toStdString());
    image->exifData()["Exif.Image.Orientation"] = uint16_t(6);
    image->exifData()["Exif.Photo.DateTimeOriginal"] = "2024:04:01 10:20:30";
    image->writeMetadata();

    const Outcome outcome = import(files, m_folder);
    QCOMPARE(outcome.photos, QList<int>({1, 2, 3}));
    QVERIFY(outcome.missing.isEmpty() && !outcome.stopped);
    checkFilesAndRows();
    QCOMPARE(listed("PicFileName"), "P0000001.JPG P0000002.JPG P0000003.JPG");
    QCOMPARE(listed("PicFileOrg"), "IMG_0001.JPG IMG_0002.JPG IMG_0003.JPG");
    QCOMPARE(listed("PicFileTitle"), "IMG_0001 IMG_0002 IMG_0003");
    QCOMPARE(listed("Folder1"), "土工 土工 土工");
    QCOMPARE(listed("FolderID"), QString("%1 %1 %1").arg(m_folder));
    QCOMPARE(listed("PicFileWidth"), "64 64 64");
    // Orientation 6 in the file becomes 1 in the row, and the photos without an orientation get 0.
    // The picture itself isn't turned, as the comparison of the bytes below shows.
    QCOMPARE(listed("PicFileRotate"), "1 0 0"); // upright, as the camera was held
    // Only the first eight characters, the day of the first photo, are compared; the test sets no
    // day for the other two.
    QCOMPARE(listed("ShootDate").left(8), "20240401");

    QFile original(files[0]), copy(m_job->GetPicFolder() + "/P0000001.JPG");
    QVERIFY(original.open(QFile::ReadOnly) && copy.open(QFile::ReadOnly));
    QCOMPARE(copy.readAll(), original.readAll()); // shooting data and all
}

void tst_PhotoImport::everyFormat_data() {
    QTest::addColumn<QString>("name");
    QTest::addColumn<QByteArray>("format");
    // Taken is 1 or 0, so that 1 - taken is the number of missing files to expect.
    QTest::addColumn<int>("taken");
    QTest::newRow("JPEG") << "a.jpeg" << QByteArray("jpeg") << 1;
    // A JPEG that calls itself a bitmap: the wrong ending must not keep it out.
    QTest::newRow("JPEG, wrong name") << "a.BMP" << QByteArray("jpeg") << 1;
    QTest::newRow("TIFF") << "a.Tif" << QByteArray("tiff") << 1;
    QTest::newRow("bitmap") << "a.bmp" << QByteArray("bmp") << 1;
    QTest::newRow("PNG") << "a.PNG" << QByteArray("png") << 1;
    // An empty format makes the test write plain text under a photo's name.
    QTest::newRow("no picture") << "a.JPG" << QByteArray() << 0;
}

void tst_PhotoImport::everyFormat() {
    QFETCH(QString, name);
    QFETCH(QByteArray, format);
    QFETCH(int, taken);
    QImage picture(80, 60, QImage::Format_RGB32);
    picture.fill(QColor(200, 40, 40));
    QFile file(source(name));
    QVERIFY(file.open(QFile::ReadWrite));
    if (format.isEmpty())
        file.write("a letter, not a photo");
    else
        QVERIFY(picture.save(&file, format));
    const QDateTime time(QDate(2023, 11, 5), QTime(8, 0));
    // The file is closed before its time is set; writing out what is still buffered would change
    // the time again.
    file.close();
    // The third of the times is the last write, which is read back from the stored copy below.
    QVERIFY(basFileTime::SetFileTimes(source(name), {{}, {}, time}));

    const Outcome outcome = import({source(name)}, 0);
    QCOMPARE(outcome.photos.size(), taken);
    QCOMPARE(outcome.missing.size(), 1 - taken);
    checkFilesAndRows();
    // Nothing was stored, so there is no picture to look at.
    if (!taken) return;
    const QString stored = m_job->GetPicFolder() + "/P0000001.JPG";
    // Whatever came in, the stored file must read as JPEG, since the format is given here and not
    // guessed from the contents.
    const QImage loaded(stored, "jpeg");
    QCOMPARE(loaded.size(), QSize(80, 60));
    // JPEG changes colours a little, so the red of 200 and the blue of 40 get a margin of 20 each.
    QVERIFY(qRed(loaded.pixel(40, 30)) > 180 && qBlue(loaded.pixel(40, 30)) < 60);
    QCOMPARE(basFileTime::LastWrite(stored), time);
    // These pictures carry no shooting day, so the day of the file is used.
    QCOMPARE(listed("ShootDate"), "20231105");
}

void tst_PhotoImport::datesAndTitles_data() {
    QTest::addColumn<int>("kind");
    QTest::addColumn<int>("dateType"); // -1: no dates
    QTest::addColumn<int>("titles");
    QTest::addColumn<QString>("date");
    QTest::addColumn<QString>("title");
    const QString today = QDate::currentDate().toString("yyyyMMdd");
    // The kind and the expected values go through this lambda so that the columns get exactly the
    // types that QFETCH asks for: Kind is stored as int and cast back in the test.
    const auto row = [](const char* name, Kind kind, int dateType, int titles, const QString& date,
                        const QString& title) {
        QTest::newRow(name) << int(kind) << dateType << titles << date << title;
    };
    // Only the last ending is cut off, so "photo.1①.JPG" keeps its ".1", and ① is written as (1).
    row("as shot", Kind::Photo, 1, 1, "20240401", "photo.1(1)");
    row("of the file", Kind::Photo, 0, 1, "20220102", "photo.1(1)");
    row("today", Kind::Photo, 2, 1, today, "photo.1(1)");
    row("neither", Kind::Photo, -1, 0, "", "");
    // A placeholder gets today and a fixed title, although the settings ask for the shooting day.
    row("placeholder", Kind::Placeholder, 1, 1, today, "(仮写真)");
    // A scan gets the day of the file and no title, although shooting day and titles are both
    // switched on.
    row("scan", Kind::Scan, 1, 1, "20220102", "");
}

void tst_PhotoImport::datesAndTitles() {
    QFETCH(int, kind);
    QFETCH(int, dateType);
    QFETCH(int, titles);
    using basRegCtrlEx::SaveAppSetting;
    // A dateType of -1 switches the dates off altogether; 0 takes the day of the file, 1 the
    // shooting day and 2 today.
    SaveAppSetting("Options", "AutoDateInput", dateType >= 0);
    SaveAppSetting("Options", "AutoDateInputType", dateType);
    SaveAppSetting("Options", "AutoTitleInput", titles);

    const QString file = source("photo.1①.JPG");
    SampleJob::writeJpeg(file);
    auto image = Exiv2::ImageFactory::open(file.toStdString());
    image->exifData()["Exif.Photo.DateTimeOriginal"] = "0000:00:00 00:00:00"; // the clock wasn't set
    // With DateTimeOriginal all zeros the import has to go on to this date, which gives the
    // 20240401 of "as shot".
    image->exifData()["Exif.Image.DateTime"] = "2024:04:01 10:20:30";
    image->writeMetadata();
    QFile opened(file);
    QVERIFY(opened.open(QFile::ReadWrite));
    // This comes after writeMetadata(), which writes the file and so would renew its time.
    // setFileTime() needs an open file.
    opened.setFileTime(QDateTime(QDate(2022, 1, 2), QTime(12, 0)), QFile::FileModificationTime);
    opened.close();

    import({file}, 0, Kind(kind));
    // The settings are put back before the comparisons, because a failing QTEST returns at once
    // and would leave them changed for the tests that follow.
    for (const char* setting : {"AutoDateInput", "AutoDateInputType", "AutoTitleInput"})
        SaveAppSetting("Options", setting, 1);
    QTEST(listed("ShootDate"), "date");
    QTEST(listed("PicFileTitle"), "title");
}

// With its own title and day, but for what the user has written meanwhile.
void tst_PhotoImport::thePhotoTakesThePlaceholdersPlace() {
    const QString blank = source("Blank.jpg"), photo = source("着工前.JPG");
    SampleJob::writeJpeg(blank);
    SampleJob::writeJpeg(photo);
    QVERIFY(basFileTime::SetFileTimes(photo, {{}, {}, QDateTime(QDate(2022, 1, 2), QTime(12, 0))}));
    // One file given twice makes two placeholders, 1 and 2. Only the second is then given a title
    // and a day by hand.
    QCOMPARE(import({blank, blank}, m_folder, Kind::Placeholder).photos, QList<int>({1, 2}));
    mdlLXDBPicInfoData::SetItem(*m_job, 2, PhotoItem::PicFileTitle, "完成");
    mdlLXDBPicInfoData::SetItem(*m_job, 2, PhotoItem::ShootDate, "20240503");
    // Each placeholder is replaced by a call of its own. The first takes title and day from the
    // photo, 着工前 and 20220102; the second keeps what was written, 完成 and 20240503.
    for (const int id : {1, 2})
        PhotoFiles::store(*m_job, {id}, {.file = photo});
    QCOMPARE(listed("PicFileTitle"), "着工前 完成");
    QCOMPARE(listed("ShootDate"), "20220102 20240503");
}

// Messengers leave only the picture of a photo.
void tst_PhotoImport::anExchangedPhotoKeepsItsDay() {
    const auto photoOf = [&](const QString& name, const QDate& shot) {
        const QString file = source(name);
        SampleJob::writeJpeg(file);
        const QDateTime time(shot, QTime(9, 30));
        // Called with {} the date is invalid, and the file stays without a shooting day, like a
        // photo from a messenger.
        if (shot.isValid()) Exif::writeDates(file, {time, time, time});
        return file;
    };
    const QString shot = photoOf("着工前.JPG", QDate(2024, 4, 1));
    QCOMPARE(import({shot, shot}, m_folder).photos, QList<int>({1, 2}));
    // The new file has no day to offer, so the row keeps 20240401 and doesn't fall back to the
    // time of the file. The second photo's file does have one, so its row changes to 20240403.
    PhotoFiles::store(*m_job, {1}, {.file = photoOf("1711930000.JPG", {})});
    PhotoFiles::store(*m_job, {2}, {.file = photoOf("DSC0002.JPG", QDate(2024, 4, 3))});
    QCOMPARE(listed("ShootDate"), "20240401 20240403");
}

// The user has edited it in another program.
void tst_PhotoImport::aPhotoThatComesBackKeepsTitleAndDay() {
    const QDateTime shot(QDate(2024, 4, 1), QTime(9, 30));
    const auto photoOf = [&](const QString& name) {
        const QString file = source(name);
        SampleJob::writeJpeg(file);
        Exif::writeDates(file, {shot, shot, shot});
        return file;
    };
    const QString camera = photoOf("DSC0001.JPG"), blank = source("Blank.jpg");
    SampleJob::writeJpeg(blank);
    // The import below takes the day of the file, so the camera's file must bear the day of the
    // shot. The files stored later are freshly written: if their time were used, the day would
    // change.
    QVERIFY(basFileTime::SetFileTimes(camera, {{}, {}, shot}));
    basRegCtrlEx::SaveAppSetting("Options", "AutoDateInputType", 0); // of the file, which is new now
    QCOMPARE(import({camera}, m_folder).photos, QList{1});
    // The first name is the one the job itself gave the photo, the second a variation of it in
    // lower case with an addition. Both are recognised as photo 1 coming back, so its title stays
    // DSC0001.
    for (const char* name : {"P0000001.JPG", "p0000001 (edited).jpg", ""}) { // the last one by the clipboard
        PhotoFiles::store(*m_job, {1},
                          {.file = photoOf(*name ? name : "clipboard.jpg"), .hasTitle = *name != 0});
        QCOMPARE(listed("PicFileTitle") + listed("ShootDate"), "DSC000120240401");
    }
    // Back to the value that the other tests count on.
    basRegCtrlEx::SaveAppSetting("Options", "AutoDateInputType", 1);
    PhotoFiles::store(*m_job, {1}, {.file = photoOf("着工前.JPG")}); // another one
    QCOMPARE(listed("PicFileTitle"), "着工前");

    import({blank}, m_folder, Kind::Placeholder);
    // Without a title of its own the new photo leaves the title empty; the placeholder's (仮写真)
    // must not stay.
    PhotoFiles::store(*m_job, {2}, {.file = photoOf("clipboard.jpg"), .hasTitle = false});
    QCOMPARE(listed("PicFileTitle"), "着工前 ");
}

void tst_PhotoImport::numbersAreNeverUsedTwice() {
    const QDir pic(m_job->GetPicFolder());
    // Numbers 1 and 3 are taken by files alone, one of them in lower case and with another ending.
    // The row inserted below takes 4, without a file.
    for (const char* name : {"P0000001.JPG", "p0000003.tif"}) // files without rows
        SampleJob::writeJpeg(pic.filePath(name), {10, 10});
    m_job->GetConnection().insert("tPicInfo", {{"PicInfoID", 4}, {"FolderID2", m_folder}, {"ViewNo", 1}});
    // Remembered to show that the import doesn't write over the file that has no row.
    const qint64 size = QFileInfo(pic.filePath("P0000001.JPG")).size();

    // Of the numbers up to 4 only 2 is free, so four photos get 2, 5, 6 and 7. In the folder they
    // follow the row that has place 1 already.
    QCOMPARE(import(draw(4), m_folder).photos, QList<int>({2, 5, 6, 7}));
    QCOMPARE(listed("ViewNo"), "1 2 3 4 5");
    QCOMPARE(QFileInfo(pic.filePath("P0000001.JPG")).size(), size);
}

void tst_PhotoImport::equalNamesStayApart() {
    QStringList files;
    for (int i = 0; i < 300; ++i) {
        // Each file lies in a folder of its own, and the names differ at most in case. The width,
        // 16 + i, tells later which source a stored photo came from.
        files << source(QString::number(i) + (i % 2 ? "/DSC0001.JPG" : "/dsc0001.jpg"));
        QDir().mkpath(QFileInfo(files.last()).path());
        SampleJob::writeJpeg(files.last(), {16 + i, 16});
    }
    QCOMPARE(import(files, m_folder).photos.size(), 300);
    checkFilesAndRows();
    Query photo(m_job->GetConnection(), "SELECT PicFileName FROM tPicInfo ORDER BY ViewNo");
    // In view order the widths must run from 16 to 315; a photo that was mixed up or overwritten
    // would break the row.
    for (int width = 16; photo.next(); ++width)
        QCOMPARE(QImage(m_job->GetPicFolder() + '/' + photo.text(0)).width(), width);
}

void tst_PhotoImport::deepFoldersBecomeANote() {
    // The job is closed while the sample job adds folders to it, and opened again afterwards.
    m_job->CloseProjectDatabase(false);
    int folder = 0;
    // Each folder is made inside the one before, as addFolder() gives back the id that serves as
    // the next parent. That makes seven levels, of which the row holds five by name; 六 and 七 go to
    // the note.
    for (const char* name : {"一", "二", "三", "四", "五", "六", "七"})
        folder = m_sample->addFolder(name, folder);
    m_sample->close();
    QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
    import(draw(1), folder);
    QCOMPARE(listed("Folder1 || Folder5"), "一五");
    QCOMPARE(m_job->GetConnection().text("SELECT group_concat(Note, ' ') FROM tPicInfoFolderNote"), "六 七");
}

void tst_PhotoImport::cancellingKeepsFinishedPhotos() {
    const QStringList files = draw(5);
    // The import is told to stop once the share reaches 0.4, which is two of five photos. Those
    // two stay, and the other three aren't reported as missing.
    const Outcome outcome = import(files, m_folder, Kind::Photo, [](double done) { return done < 0.4; });
    QVERIFY(outcome.stopped);
    QCOMPARE(outcome.photos.size(), 2);
    QVERIFY(outcome.missing.isEmpty()); // the user knows
    checkFilesAndRows();
}

void tst_PhotoImport::aFolderRenamedMeanwhileGivesItsNewName() {
    // One photo more than a batch holds, so that they can't all be stored in one. The folder is
    // renamed near the end, when the share passes 0.95.
    const Outcome outcome = import(draw(NewPhotos::batchSize + 1), m_folder, Kind::Photo, [&](double done) {
        if (done > 0.95) JobFolders::Rename(*m_job, m_folder, "盛土"); // before the last photo is stored
        return true;
    });
    QCOMPARE(outcome.photos.size(), NewPhotos::batchSize + 1);
    // DISTINCT gives a single name only if no row has kept 土工, whether it was stored before or
    // after the renaming.
    QCOMPARE(m_job->GetConnection().text("SELECT group_concat(DISTINCT Folder1) FROM tPicInfo"), "盛土");
}

void tst_PhotoImport::badFilesDontStopTheOthers() {
    const QStringList files = draw(5);
    // At this size most of the file is picture data, so half of it still begins like a proper JPEG
    // and breaks off within the picture.
    SampleJob::writeJpeg(files[1], {1600, 1200});
    QFile cut(files[1]);
    QVERIFY(cut.resize(cut.size() / 2)); // as a camera leaves it when its battery goes
    QVERIFY(QFile::remove(files[2]));
    QVERIFY(QFile(files[3]).resize(0));

    const Outcome outcome = import(files, m_folder);
    QCOMPARE(outcome.photos.size(), 2);
    QCOMPARE(listed("PicFileOrg"), "IMG_0001.JPG IMG_0005.JPG");
    QStringList told;
    for (const PhotoImport::Missing& missing : outcome.missing)
        told << QFileInfo(missing.file).fileName() + ' ' + missing.reason;
    // Name and reason are compared as one list, which also checks that the missing files come in
    // the order they were given.
    QCOMPARE(told,
             QStringList({"IMG_0002.JPG 画像を読み込めません。", "IMG_0003.JPG ファイルが見つかりません。",
                          "IMG_0004.JPG 画像を読み込めません。"}));
    checkFilesAndRows();
}

void tst_PhotoImport::whatPhonesKeepBesidePhotosIsToldAndGetsNoNumber() {
    // These files hold no picture, just a few leading bytes, and each has the ending that belongs
    // to its kind.
    const QString heic = source("IMG_1.HEIC"), movie = source("IMG_2.MOV"), raw = source("IMG_3.NEF");
    Paths::writeFile(heic, QByteArray(4, '\0') + "ftypheic");
    Paths::writeFile(movie, QByteArray(4, '\0') + "ftypqt  ");
    Paths::writeFile(raw, scan({{.kind = 1}}));
    const QString zip = source("写真.ZIP");
    Paths::writeFile(zip, "PK\3\4");
    const QString folder = source("102APPLE");
    QVERIFY(QDir().mkdir(folder));
    const QStringList photos = draw(2);

    QMimeData drop;
    drop.setUrls({QUrl::fromLocalFile(folder)});
    // A folder alone doesn't count as files. Dropped together with files, it is reported among the
    // missing ones below.
    QVERIFY(!PhotoDrag::hasFiles(drop));
    QList<QUrl> dropped;
    for (const QString& file : {heic, photos[0], movie, raw, zip, folder, photos[1]})
        dropped << QUrl::fromLocalFile(file);
    const QUrl garbled("file:///%92%85%8E%E8%91O.JPG"); // 着手前, out of a ZIP file from Windows
    drop.setUrls({garbled});
    // A garbled name still counts as a file, so the drop is accepted and the user gets to read the
    // reason.
    QVERIFY(PhotoDrag::hasFiles(drop));
    // Here the folder's name is garbled and the file's is fine, which calls for the other message.
    const QUrl inGarbled("file:///%8E%CA%90%5E/IMG_4.JPG");
    drop.setUrls(dropped << garbled << inGarbled);
    const Outcome outcome = import(PhotoDrag::filesOf(drop), m_folder);
    // The two photos get 1 and 2 although refused files lay before and between them.
    QCOMPARE(outcome.photos, QList<int>({1, 2}));
    // Nine were dropped and two are photos, which leaves seven. The two garbled ones are reported
    // first, although they were dropped last.
    QCOMPARE(outcome.missing.size(), 7);
    QCOMPARE(outcome.missing[0].reason,
             "名前が文字化けしています。ファイルマネージャーで名前を変更してください。");
    QCOMPARE(outcome.missing[1].reason,
             "フォルダの名前が文字化けしています。ファイルマネージャーで名前を変更してください。");
    QCOMPARE(outcome.missing[2].file, heic);
    QCOMPARE(outcome.missing[2].reason, "HEIC 形式です。JPEG 形式に変換してから取り込んでください。");
    QCOMPARE(outcome.missing[3].reason, "動画は取り込めません。");
    QCOMPARE(outcome.missing[4].reason, "RAW 形式です。JPEG 形式に変換してから取り込んでください。");
    QCOMPARE(outcome.missing[5].reason,
             "ZIP ファイルは取り込めません。展開してから、中の写真を選んでください。");
    QCOMPARE(outcome.missing[6].file, folder);
    checkFilesAndRows();
}

void tst_PhotoImport::ofScansTheFirstPageComes() {
    const QString one = source("1.tif"), three = source("3.tif");
    Paths::writeFile(one, scan({{}}));
    Paths::writeFile(three, scan({{}, {}, {}}));
    const Outcome outcome = import({one, three}, m_folder);
    QCOMPARE(outcome.photos.size(), 2);
    // Both scans are taken, but only the one with more pages is named, so that the user can be
    // told that pages were left behind.
    QCOMPARE(outcome.firstPages, QStringList{three});
}

void tst_PhotoImport::aSourceThatVanishesIsNamed() {
    const QStringList files = draw(150, "card");
    const Outcome outcome = import(files, m_folder, Kind::Photo, [&](double done) {
        // The share first exceeds 0.7 at photo 106 of 150, as 105 makes exactly 0.7. Later steps
        // come here again, when the folder is already gone.
        if (done > 0.7) QDir(source("card")).removeRecursively();
        return true;
    });
    // At least the 106 photos reached by then are kept. A few more may have been copied ahead, but
    // fewer than 132 in all.
    QVERIFY(outcome.photos.size() >= 106 && outcome.photos.size() < 132);
    // Every source is either stored or named as missing; none is dropped silently.
    QCOMPARE(outcome.photos.size() + outcome.missing.size(), 150);
    QCOMPARE(outcome.missing.last().file, files.last());
    checkFilesAndRows();
}

void tst_PhotoImport::aJobWhoseDriveIsGoneIsntMadeAnew() {
    const QString folder = m_sample->folder(), away = folder + "-away";
    // Renaming the folder while the database is open stands in for a drive that is gone. Where the
    // system refuses that, the test can't be made.
    if (!QDir().rename(folder, away)) QSKIP("This drive keeps folders in which files are open.");
    const Outcome outcome = import(draw(2), m_folder);
    // Noted before the folder comes back. It is moved back ahead of the other checks, because a
    // failing one returns and would leave the job under the wrong name.
    const bool isMadeAnew = QFileInfo::exists(folder);
    QVERIFY(QDir().rename(away, folder));
    QVERIFY(!isMadeAnew && outcome.photos.isEmpty());
    QCOMPARE(outcome.missing.value(0).reason, "工事データのフォルダが見つかりません。");
    checkFilesAndRows();
}

// The photos of the job lie on a small disk of their own, where the test may make one.
void tst_PhotoImport::aFullDiskKeepsWhatIsComplete() {
    QImage noise(800, 600, QImage::Format_RGB32);
    // Neighbouring pixels get unrelated colours, which JPEG can hardly compress, so the files are
    // large enough to fill the disk soon.
    for (int i = 0; i < noise.width() * noise.height(); ++i)
        reinterpret_cast<QRgb*>(noise.bits())[i] = QRgb(i * 2654435761u);
    QStringList files;
    for (int i = 0; i < 40; ++i) {
        files << source(QString("%1.JPG").arg(i));
        QVERIFY(noise.save(files.last(), "jpeg", 100));
    }

    // Room for 28 beside what an import leaves free: those that are copied ahead don't take the first one's.
    const qint64 room = (8 << 20) + 28 * QFileInfo(files[0]).size();
    const QString pic = m_job->GetPicFolder();
    const auto mount = [](const QStringList& arguments) {
        // "$@" hands the arguments on one by one, without splitting them again, and the last "sh"
        // only fills $0. Error messages are thrown away; the exit code alone tells whether it
        // worked.
        return QProcess::execute("sh", QStringList{"-c", "exec \"$@\" 2>/dev/null", "sh"} + arguments) == 0;
    };
    if (!mount({"mount", "-t", "tmpfs", "-o", QString("size=%1").arg(room), "tmpfs", pic}))
        QSKIP("only for root");
    // Set up only once the disk is mounted. It is unmounted even when a comparison below fails and
    // returns early.
    const auto unmount = qScopeGuard([&] { mount({"umount", pic}); });

    const Outcome outcome = import(files, m_folder);
    // The exact number isn't fixed, only that some photos fit and some don't.
    QVERIFY(outcome.photos.size() > 0 && outcome.photos.size() < 40);
    QCOMPARE(outcome.photos.size() + outcome.missing.size(), 40);
    QCOMPARE(outcome.missing.first().reason, "ディスクの空き容量が足りません。");
    // A photo that was cut off by the full disk must leave neither a file nor a row.
    checkFilesAndRows();
}

void tst_PhotoImport::aJobThatCantGrowEndsTheImport() {
    // SQLite doesn't go below the present size, so the database keeps its pages but can't get new
    // ones. The limit belongs to this connection, and init() opens a new one for the next test.
    m_job->GetConnection().value("PRAGMA max_page_count = 1"); // no more than there are
    const Outcome outcome = import(draw(150), m_folder);
    // Some rows may still fit into the pages there are, so only the sum is checked.
    QCOMPARE(outcome.photos.size() + outcome.missing.size(), 150);
    QCOMPARE(outcome.missing.last().reason, "ディスクの空き容量が足りません。");
    // Photos whose rows couldn't be written must not leave their files behind.
    checkFilesAndRows();
}

// The class with Q_OBJECT is declared in a .cpp file, so the output of moc has to be included at
// the end.
QTEST_MAIN(tst_PhotoImport)
#include "tst_PhotoImport.moc"
