// Discs, pictures and what is asked about them.
#include "Exif.h"
#include "MediaPrompts.h"
#include "PhotoFileCheck.h"
#include "SampleJob.h"
#include "basRegCtrlEx.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

namespace {

// The common end of the two Exif findings, put after the sentence that names the fault.
const QString suspicion = "　発注者から写真の改ざんとみなされる可能性があるため、納品には適していません。";

// Answers in their order; what was asked is kept.
struct User : MediaPrompts {
    // With none left the answer is "cancel", so a disc question that a test did not foresee ends
    // the check instead of passing unseen.
    QStringList folders; // "ignore" and "cancel" are no folders
    QList<Missing> answers;
    QStringList asked;

    // The folder is written for an inserted disc alone; after the two other answers the caller's
    // value stands.
    Disc insertDisc(int number, QString& folder) override {
        asked << QString("disc %1").arg(number);
        const QString answer = folders.isEmpty() ? "cancel" : folders.takeFirst();
        if (answer == "ignore") return Disc::Ignored;
        if (answer == "cancel") return Disc::Cancelled;
        folder = answer;
        return Disc::Inserted;
    }
    Missing missingFile(const QString& message) override {
        asked << message;
        // Once the answers run out, the first further question silences the rest.
        return answers.isEmpty() ? Missing::IgnoreAll : answers.takeFirst();
    }
};

} // namespace

// The tests lay small JPEGs on numbered discs below a temporary folder, run PhotoFileCheck over a
// list of files and compare the questions asked with the findings logged. init() builds discs and
// run state anew before a test or data row. check() then joins m_run, the scripted user and the
// settings for m_code, so stored settings and answers must be in place before it is called. The
// questions end up in m_user.asked, the findings in m_run.ErrorLogs, both in the order they arose.
class PhotoFileCheckTest : public QObject {
    Q_OBJECT

private slots:
    void init();
    void asksForDiscs_data();
    void asksForDiscs();
    void asksAboutMissingFiles();
    void asksWhenADiscIsTakenOut();
    void testsPictures_data();
    void testsPictures();
    void countsThePixelsOfPicturesAlone();
    void tellsHowFarAJobIs();

private:
    // Gives a path and creates nothing: init() fills discs 1 to 3, so disc(4) serves as a place
    // that does not exist.
    QString disc(int number) const { return m_place->filePath(QString("disc %1").arg(number)); }
    QString picture(int number, const QString& name) const { return disc(number) + "/PHOTO/" + name; }
    // The listed files carry a disc number and no path, so the check must find them itself,
    // starting from disc 1. No PHOTO.XML is written there; its path tells where the first disc
    // lies.
    bool check(const QList<ListedFile>& files) {
        m_run.CheckWizard = true;
        m_run.Prompts = &m_user;
        const CheckSettings settings(DocumentKind::Photo, m_code);
        return PhotoFileCheck(m_run, settings, disc(1) + "/PHOTO/PHOTO.XML").Check(files);
    }
    QStringList findings() const {
        QStringList texts;
        for (const auto& log : *m_run.ErrorLogs)
            texts << log->ErrMessage;
        return texts;
    }

    // A new folder for each run of init(); letting go of the old one deletes its discs from the
    // file system.
    std::unique_ptr<QTemporaryDir> m_place;
    CheckRun m_run;
    User m_user;
    int m_code = 14;
};

void PhotoFileCheckTest::init() {
    m_place = std::make_unique<QTemporaryDir>();
    m_run = {};
    m_user = {};
    m_code = 14;
    // D0000001.JPG lies on both disc 2 and disc 3, so its name alone does not tell which one is
    // meant.
    for (const QString& path :
         {picture(1, "PIC/P0000001.JPG"), picture(2, "PIC/P0000002.JPG"), picture(2, "DRA/D0000001.JPG"),
          picture(3, "PIC/P0000003.JPG"), picture(3, "DRA/D0000001.JPG")}) {
        QDir().mkpath(QFileInfo(path).path());
        SampleJob::writeJpeg(path);
    }
}

void PhotoFileCheckTest::asksForDiscs_data() {
    QTest::addColumn<QStringList>("answers"); // %1: where the discs lie
    QTest::addColumn<QStringList>("asked");
    QTest::addColumn<QStringList>("findings");
    // The disc's own folder and the PHOTO folder in it are both good answers.
    QTest::newRow("each disc") << QStringList{"%1/disc 2", "%1/disc 3/PHOTO"}
                               << QStringList{"disc 2", "disc 3"} << QStringList{};
    // Disc 3 in answer to the question for disc 2 brings the same question again, and disc 3 is
    // still asked for when its turn comes.
    QTest::newRow("wrong disc first") << QStringList{"%1/disc 3", "%1/disc 2", "%1/disc 3"}
                                      << QStringList{"disc 2", "disc 2", "disc 3"} << QStringList{};
    // Ignoring disc 2 makes its files missing. The first brings a question, which m_user answers
    // with IgnoreAll, so the drawing is logged unasked. Disc 3 is asked for all the same.
    QTest::newRow("one ignored") << QStringList{"ignore", "%1/disc 3"}
                                 << QStringList{"disc 2",
                                                "写真ファイル 'PIC\\P0000002.JPG' が見つかりません。",
                                                "disc 3"}
                                 << QStringList{"写真ファイル 'PIC\\P0000002.JPG' が見つかりません。",
                                                "参考図ファイル 'DRA\\D0000001.JPG' が見つかりません。"};
    QTest::newRow("cancelled") << QStringList{"cancel"} << QStringList{"disc 2"} << QStringList{};
}

void PhotoFileCheckTest::asksForDiscs() {
    QFETCH(QStringList, answers);
    // The rows are made before init() creates the folder, so its path can be filled in no earlier
    // than here.
    for (const QString& answer : answers)
        m_user.folders << QString(answer).replace("%1", m_place->path());
    // Disc 3 is listed before disc 2, yet disc 2 must be asked for first. The file with medium 0
    // exists nowhere and must bring neither a question nor a finding.
    const bool isDone = check({{.name = "P0000001.JPG", .medium = 1, .photo = 1},
                               {.name = "P0000003.JPG", .medium = 3, .photo = 3},
                               {.name = "P0000002.JPG", .medium = 2, .photo = 2},
                               {.name = "D0000001.JPG", .medium = 2, .photo = 2, .drawing = 1},
                               {.name = "D0000001.JPG", .medium = 3, .photo = 3, .drawing = 1},
                               {.name = "P0000004.JPG", .medium = 0, .photo = 4}});
    QCOMPARE(isDone, answers.last() != "cancel");
    QCOMPARE(m_run.AbortFlag(), !isDone);
    QTEST(m_user.asked, "asked");
    QTEST(findings(), "findings");
}

void PhotoFileCheckTest::asksAboutMissingFiles() {
    using Missing = MediaPrompts::Missing;
    QList<ListedFile> files{{.name = "P0000001.JPG", .medium = 1, .photo = 1}};
    for (int photo = 5; photo <= 8; ++photo)
        files << ListedFile{.name = QString("P000000%1.JPG").arg(photo), .medium = 1, .photo = photo};
    // Photo 5 is asked about, retried, asked about again and ignored; photo 6 gets IgnoreAll; 7
    // and 8 follow in silence. That makes three questions and four findings.
    m_user.answers = {Missing::Retry, Missing::Ignore, Missing::IgnoreAll};
    QVERIFY(check(files));
    QCOMPARE(m_user.asked.size(), 3); // 5 twice, 6 once
    QCOMPARE(findings().size(), 4);
    // Items count from 1, so this is the last finding, and SrcID2 holds its photo number.
    QCOMPARE(m_run.ErrorLogs->Item(4)->SrcID2, 8);
}

void PhotoFileCheckTest::asksWhenADiscIsTakenOut() {
    struct : Progress {
        QString disc;
        // The picture is there when the check starts and gone once progress is told. The result is
        // true after a removal, which lets the check go on to the missing file.
        bool step(double, const QString&, const QString&) override { return QDir(disc).removeRecursively(); }
    } hand;
    // Must come before the check: a QDir with an empty path means the working directory, and that
    // would be removed.
    hand.disc = disc(1);
    m_run.Watcher = &hand;
    QVERIFY(check({{.name = "P0000001.JPG", .medium = 1, .photo = 1}}));
    QCOMPARE(m_user.asked, QStringList("写真ファイル 'PIC\\P0000001.JPG' が見つかりません。"));
    QCOMPARE(findings(), m_user.asked);
    // hand ends with this function while m_run lives on, so the pointer must not stay.
    m_run.Watcher = nullptr;
}

void PhotoFileCheckTest::testsPictures_data() {
    QTest::addColumn<int>("code");
    QTest::addColumn<QStringList>("settings"); // of the user; none: the standard holds
    QTest::addColumn<QSize>("size");           // an empty one: the file is a text
    QTest::addColumn<int>("bytes");            // 0: as many as the picture takes
    QTest::addColumn<QString>("shot");
    QTest::addColumn<QStringList>("findings"); // their ends
    // Exactly 1,000,000 pixels, which is enough; the row with 1000 x 999 has 999,000 and fails.
    const QSize enough(1000, 1000);
    const QString small = "のファイルサイズが小さすぎます。", big = "のファイルサイズが大きすぎます。";
    const QStringList exif{"ExifFlags", "ExifShootDate"};

    QTest::newRow("the land ministry asks nothing")
        << 14 << QStringList{} << QSize(10, 10) << 0 << "" << QStringList{};
    QTest::newRow("no bytes") << 14 << QStringList{} << QSize() << 0 << "" << QStringList{"は空です。"};
    // Both bounds are themselves outside: 614,399 bytes pass and 614,400 are too many, while
    // 307,200 are still too few.
    QTest::newRow("the agency's bounds, just within")
        << 12 << QStringList{} << enough << 600 * 1024 - 1 << "" << QStringList{};
    QTest::newRow("just too big") << 12 << QStringList{} << enough << 600 * 1024 << "" << QStringList{big};
    QTest::newRow("just too small") << 12 << QStringList{} << enough << 300 * 1024 << ""
                                    << QStringList{small};
    // 400,000 bytes lie between the bounds, so the pixels alone can be at fault.
    QTest::newRow("a pixel line too few")
        << 12 << QStringList{} << QSize(1000, 999) << 400'000 << "" << QStringList{"の画素数が足りません。"};
    QTest::newRow("no picture") << 12 << QStringList{} << QSize() << 400'000 << ""
                                << QStringList{"を画像として開くことができません。"};

    QTest::newRow("shooting date") << 14 << exif << QSize(10, 10) << 0 << "2008-06-01" << QStringList{};
    QTest::newRow("another date") << 14 << exif << QSize(10, 10) << 0 << "2008-06-02"
                                  << QStringList{"撮影日が一致していません。" + suspicion};
    QTest::newRow("no date") << 14 << exif << QSize(10, 10) << 0 << ""
                             << QStringList{"Exif情報が埋め込まれていません。" + suspicion};
    // A file that can't be opened as a picture gets that one finding and none about its Exif data.
    QTest::newRow("no photo to ask") << 14 << exif << QSize() << 100 << ""
                                     << QStringList{"を画像として開くことができません。"};
}

void PhotoFileCheckTest::testsPictures() {
    QFETCH(int, code);
    QFETCH(QStringList, settings);
    QFETCH(QSize, size);
    QFETCH(int, bytes);
    QFETCH(QString, shot);
    QFETCH(QStringList, findings);
    m_code = code;
    // 1 lets the standard hold, whatever earlier rows have stored; 0 makes the user's own settings
    // count.
    basRegCtrlEx::SaveAppSetting("dtchk", "PHOTO", settings.isEmpty() ? 1 : 0);
    for (const QString& setting : settings)
        basRegCtrlEx::SaveAppSetting("dtchk\\PHOTO", setting, 1);

    const QString path = picture(1, "PIC/P0000001.JPG");
    if (size.isEmpty())
        QVERIFY(QFile::resize(path, 0));
    else
        SampleJob::writeJpeg(path, size);
    Exif::Dates dates;
    // The hour is of no account: the photo's entry has a date alone, and the two must still agree.
    dates.DateTimeOriginal = QDateTime(QDate::fromString(shot, Qt::ISODate), QTime(9, 0));
    if (!shot.isEmpty()) QVERIFY(Exif::writeDates(path, dates));
    // Comes last, since writing the picture or its dates would change the length again.
    if (bytes) QVERIFY(QFile::resize(path, bytes));
    m_run.PicInfos->AddNew("1")->ShootDate = "2008-06-01";

    QVERIFY(check({{.name = "P0000001.JPG", .medium = 1, .photo = 1}}));
    // The fetched column hides the method of the same name, hence this->.
    const QStringList told = this->findings();
    // Equal counts first, so that the loop below can use one index for both lists.
    QCOMPARE(told.size(), findings.size());
    for (int i = 0; i < told.size(); ++i)
        QVERIFY2(told[i].endsWith(findings[i]), qPrintable(told[i]));
}

void PhotoFileCheckTest::countsThePixelsOfPicturesAlone() {
    basRegCtrlEx::SaveAppSetting("dtchk", "PHOTO", 0);
    for (const char* setting : {"PicPixels", "DraPixels"})
        basRegCtrlEx::SaveAppSetting("dtchk\\PHOTO", setting, 1);
    const QString photo = picture(2, "DRA/D0000001.JPG"), plan = picture(2, "DRA/D0000002.P21");
    // The unnamed QFile closes at the end of the statement and leaves an empty file for resize()
    // to lengthen.
    QVERIFY(QFile(plan).open(QFile::WriteOnly));
    QVERIFY(QFile::resize(plan, 100));
    // These files bring their own paths, so no disc is looked for. The plan is no picture, and
    // that must cause no finding, neither for its pixels nor for failing to open.
    QVERIFY(PhotoFileCheck(m_run, CheckSettings(DocumentKind::Photo, m_code), {})
                .Check({{.name = "D0000001.JPG", .path = photo, .drawing = 1},
                        {.name = "D0000002.P21", .path = plan, .drawing = 2}}));
    QCOMPARE(findings(), QStringList("参考図ファイル 'D0000001.JPG' の画素数が足りません。"));
}

void PhotoFileCheckTest::tellsHowFarAJobIs() {
    struct : Progress {
        QList<double> shares;
        bool step(double share, const QString&, const QString&) override {
            shares << share;
            return true;
        }
    } watcher;
    m_run.Watcher = &watcher;
    const QString path = picture(1, "PIC/P0000001.JPG");
    QVERIFY(PhotoFileCheck(m_run, CheckSettings(DocumentKind::Photo, m_code), {})
                .Check({{.name = "P0000001.JPG", .path = path}, {.name = "P0000002.JPG", .path = disc(4)}}));
    // The share is told before a file is looked at: 0 of 2, then 1 of 2. A final 1 is not told.
    QCOMPARE(watcher.shares, (QList<double>{0, 0.5}));
    QCOMPARE(findings().last(), "写真ファイル 'P0000002.JPG' が見つかりません。");
    m_run.Watcher = nullptr;
}

QTEST_MAIN(PhotoFileCheckTest)
#include "tst_PhotoFileCheck.moc"
