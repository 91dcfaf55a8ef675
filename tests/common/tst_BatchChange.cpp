// Items of many photos changed in one go.
#include "BatchChange.h"
#include "Exif.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "ShootingDay.h"
#include "mdlLXDBPicInfoData.h"

#include <QFileInfo>
#include <QTest>

using namespace BatchChange;

// Each test gets a new job with three photos that differ in title font, flags, dates and
// management values, so one change can show different effects side by side. The tests address them
// as 1 to 3, in the order in which init adds them.
class tst_BatchChange : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    // Declared after m_sample and so destroyed before it, while the job it was opened from is
    // still there.
    std::unique_ptr<ProjectDatabase> m_job;

    // Exceptions from run pass through, which takesDatesFromFiles relies on for an unknown photo.
    bool change(const Changes& changes, const QList<int>& photos = {1, 2, 3}) {
        NoProgress progress;
        return run(*m_job, photos, changes, progress);
    }
    // A column of the photos 1 to 3.
    QStringList column(const QString& name) const {
        // Index 0 belongs to photo 1. toString turns NULL into an empty text, so the comparisons
        // don't tell the two apart.
        QStringList texts;
        for (int photo = 1; photo <= 3; ++photo)
            texts << mdlLXDBPicInfoData::GetColumn(*m_job, photo, name).toString();
        return texts;
    }

private slots:
    void init() {
        m_sample = std::make_unique<SampleJob>();
        const int folder = m_sample->addFolder("土工");
        CFont bold;
        bold.Bold = true;
        m_sample->addPhoto(folder, "着工前",
                           {{"PicFileTitleRTF", RichText::fromPlain("着工前", bold)}, {"KeyFlags", "1"}});
        // This photo has no title, isn't printed and has no KeyFlags set here, which the flag
        // tests show as "-".
        m_sample->addPhoto(
            folder, "", {{"PresentFlags", "1"}, {"ShootDate", ""}, {"FlagsPrint1", 0}, {"FlagsPrint2", 0}});
        m_sample->addPhoto(folder, "完成",
                           {{"ManagedVal", "幅 = 5(6)"},
                            {"ShootDate", QVariant()},
                            {"KeyFlags", "0"}, // as media tell it
                            {"PresentFlags", "0"}});
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
    }

    void writesTextsInTheirFonts() {
        QVERIFY(change({.title = "測点１２", .place = "No.1"}));
        QCOMPARE(column("PicFileTitle"), QStringList(3, "測点12")); // conforms to the standard
        // The new title takes over the bold font of photo 1's old rich title; photo 2 had none to
        // take over.
        QVERIFY(RichText::firstFont(column("PicFileTitleRTF")[0]).Bold);
        QVERIFY(!RichText::firstFont(column("PicFileTitleRTF")[1]).Bold);
        QCOMPARE(RichText::toPlain(column("PlaceRTF")[2]), "No.1");
    }

    void givesUpWithoutATrace() {
        struct Impatient final : Progress {
            int steps = 0;
            // The seventh call says stop. The titles must then read as before, so whatever was
            // written up to that point has to be undone.
            bool step(double, const QString&, const QString&) override { return ++steps < 7; }
        } progress;
        QVERIFY(!run(*m_job, {1, 2, 3}, {.title = "完了", .place = "No.1"}, progress));
        QCOMPARE(column("PicFileTitle"), QStringList({"着工前", "", "完成"}));
    }

    void takesDatesFromFiles() {
        const QString pictures = m_job->GetPicFolder();
        const QDateTime shot(QDate(2008, 5, 17), QTime(10, 20));
        const QDateTime written(QDate(2020, 1, 2), QTime(3, 4));
        // Comes before the file times are set, since writing into the file would renew its
        // modification time.
        QVERIFY(Exif::writeDates(pictures + "/P0000001.JPG", {shot, shot, shot}));
        for (const int photo : {1, 2}) {
            QFile file(pictures + QString("/P000000%1.JPG").arg(photo));
            QVERIFY(file.open(QFile::ReadWrite) && file.setFileTime(written, QFile::FileModificationTime));
        }
        Exif::Data other;
        other.DateTimeOriginal = "2008/05/17 10:20:30"; // as some programs write it
        QCOMPARE(ShootingDay::of(other), shot.date());
        QVERIFY(QFile::remove(pictures + "/P0000003.JPG"));
        QVERIFY(change({.date = ShootDate{ShootDate::Camera}}));
        // Photo 1 has an Exif date, which wins over its file time of 2020. Photo 2 has only the
        // file time, and photo 3 has no file any more and so gets no date.
        QCOMPARE(column("ShootDate"), QStringList({"20080517", "20200102", ""}));
        // With true as third member a date goes only to photos without one: photos 1 and 2 keep
        // theirs, photo 3 gets 20260101.
        QVERIFY(change({.date = ShootDate{ShootDate::User, QDate(2026, 1, 1), true}}));
        QCOMPARE(column("ShootDate"), QStringList({"20080517", "20200102", "20260101"}));
        // Here the same third member doesn't spare existing dates: all three are cleared.
        QVERIFY(change({.date = ShootDate{ShootDate::Nothing, {}, true}}));
        QCOMPARE(column("ShootDate"), QStringList({"", "", ""}));
        // One unknown ID among the photos is enough to make the change throw.
        QVERIFY_THROWS_EXCEPTION(std::exception, change({.date = ShootDate{ShootDate::Nothing}}, {1, 99}));
    }

    // The job has the new dates already, so the files get them, too, while colleagues go on writing.
    void theFilesFollowWhateverHappens() {
        // After mustFinish, step asks to stop at each call, and run must still finish and return
        // true.
        struct Hindered final : Progress {
            QString job;
            bool isLast = false;
            bool step(double, const QString&, const QString&) override {
                // Writes through a connection of its own, which could not work while run holds a
                // write transaction open.
                if (isLast) Database::open(job).execute("UPDATE tPicInfo SET Place = Place || '+'");
                return !isLast;
            }
            void mustFinish() override { isLast = true; }
        } progress;
        progress.job = m_sample->databaseFile();
        QVERIFY(run(*m_job, {1, 2, 3}, {.date = ShootDate{ShootDate::User, QDate(2024, 5, 3)}}, progress));
        // Each step after mustFinish appends one plus to all photos, so "+++" tells of three such
        // steps, each with a successful write.
        QCOMPARE(column("Place"), QStringList(3, "+++"));
        for (const int photo : {1, 2, 3})
            QCOMPARE(
                QFileInfo(m_job->GetPicFolder() + QString("/P000000%1.JPG").arg(photo)).lastModified().date(),
                QDate(2024, 5, 3));
    }

    void convertsManagementValues() {
        const auto rows = [this](int photo) {
            return mdlLXDBPicInfoData::GetPicInfo(*m_job, photo).KanriRows;
        };
        // Only photo 3 has a text to convert. It becomes one row with the item 幅, while photo 1
        // stays without rows.
        QVERIFY(change({.values = Values{Values::TextToTable, {}, true}}));
        QCOMPARE(rows(3).size(), 1);
        QCOMPARE(rows(3).first().Komoku, "幅");
        QCOMPARE(rows(1).size(), 0);
        // With true as third member the new text fills only empty ones, so photo 3 keeps its own.
        QVERIFY(change({.values = Values{Values::NewText, "別紙", true}}));
        QCOMPARE(column("ManagedVal"), QStringList({"別紙", "別紙", "幅 = 5(6)"}));
        // Photos that have one form only keep it.
        QVERIFY(change({.values = Values{Values::TableToText}}));
        QCOMPARE(column("ManagedVal"), QStringList({"別紙", "別紙", "幅 = 5(6)"}));
        // Leaves photo 3 with its table alone. The conversion from text must not empty that table,
        // while 別紙 of photo 1 becomes a row.
        mdlLXDBPicInfoData::SetColumns(*m_job, 3, {{"ManagedVal", ""}, {"ManagedValRTF", ""}});
        QVERIFY(change({.values = Values{Values::TextToTable}}));
        QCOMPARE(rows(3).size(), 1);
        QCOMPARE(rows(1).size(), 1);
    }

    void setsFlags_data() {
        QTest::addColumn<Changes>("changes");
        QTest::addColumn<QString>(
            "flags"); // of each photo: representative, for submission, album, thumbnail, delivery
        const auto row = [](const char* name, const Changes& changes, const char* flags) {
            QTest::newRow(name) << changes << QString(flags);
        };
        // The starting state, as an empty change leaves it. In "1-111" the photo is
        // representative, has no submission flag, and is printed in albums and as a thumbnail and
        // delivered.
        row("none", {}, "1-111 -1001 00111");
        row("representative", {.isRepresentative = true}, "1-111 11001 10111");
        row("albums only", {.printing = Printing{true, false}}, "1-101 -1101 00101");
        // Only photo 1 is representative, so it alone keeps its place in the album; the other two
        // are printed nowhere.
        row("representative in albums", {.printing = Printing{true, false, Printing::Representative}},
            "1-101 -1001 00001");
        // Photo 2 is the only one for submission, but it wasn't printed before, and the last true
        // keeps it that way. Photos 1 and 3 aren't for submission and lose both prints.
        row("for submission, if printed", {.printing = Printing{true, true, Printing::ForSubmission, true}},
            "1-001 -1001 00001");
        row("deliver representative ones", {.delivery = Delivery::Representative}, "1-111 -1000 00110");
        row("deliver none", {.delivery = Delivery::No}, "1-110 -1000 00110");
    }

    void setsFlags() {
        QFETCH(Changes, changes);
        QVERIFY(change(changes));
        QStringList flags;
        for (int photo = 0; photo < 3; ++photo) {
            QString text;
            for (const char* name :
                 {"KeyFlags", "PresentFlags", "FlagsPrint1", "FlagsPrint2", "FlagsXMLExport"}) {
                const QString flag = column(name)[photo];
                // The dash keeps each photo at five characters, so a position always means the
                // same flag.
                text += flag.isEmpty() ? "-" : flag;
            }
            flags << text;
        }
        QTEST(flags.join(' '), "flags");
    }
};

QTEST_MAIN(tst_BatchChange)
#include "tst_BatchChange.moc"
