// Jobs of the editions for Windows become jobs of ours, with all that they held.
#include "Database.h"
#include "DiscImage.h"
#include "Failure.h"
#include "JobConversion.h"
#include "JobSchema.h"
#include "JobSettings.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "ReadableCopy.h"
#include "StopAt.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

// Converts copies of sample jobs to the current format and compares the outcome with the samples
// and with a list of counts. Most tests put a copy into the temporary folder m_place, run
// JobConversion::convert on it and then look at three things: the new database, the old file kept
// beside it, and what else lies in the folder. Others interrupt the conversion by an exception, a
// killed child process or a damaged page, and check that the old job is still there. The last one
// opens old jobs through ProjectDatabase, which must leave the file as it was.
static const QString works4 = "f4-debris-dam";
static const QString engagement4 = "f4-bridge-design";
static const QString works5 = "f5-bypass";
static const QString works6 = "f6-sewer";
static const QString works7 = "①髙砂橋　耐震補強～下部工";
static const QString works8 = "f8-riverbank";

class tst_JobConversion : public QObject {
    Q_OBJECT

    std::unique_ptr<QTemporaryDir> m_place;
    NoProgress m_nobody;
    const JobConversion::Question m_wholeOnly = [](const QString&) { return false; };

    static QString sample(const QString& job) { return QFINDTESTDATA("../support/jet/jobs/" + job); }

    // A copy of the job's database in a folder of its own.
    QString takeJob(const QString& job, const QString& name = "Photo.lxg") {
        // Replacing the pointer deletes the former folder with its contents, so a test that takes
        // several jobs in turn holds one at a time, and paths from an earlier call are no longer
        // valid.
        m_place = std::make_unique<QTemporaryDir>();
        const QString file = m_place->filePath(name);
        Paths::copyFile(sample(job) + "/Photo.lxg", file);
        return file;
    }

    QStringList files() const {
        // Hidden files count too, so that temporary files left behind by a conversion are noticed.
        // Sorting by name lets the tests compare with a fixed list.
        return QDir(m_place->path()).entryList(QDir::Files | QDir::Hidden, QDir::Name);
    }

    // What a row of the list of samples counts.
    static QString countsOf(const Database& job, const QString& table) {
        // Both sums begin with "0" so that the SQL stays valid for a table without text or blob
        // columns. With one text column a, the query becomes SELECT count(*), 0 +
        // ifnull(sum(length("a")), 0), 0. SQLite's length counts characters in text and bytes in
        // blobs, and its sum over no rows is NULL, hence the ifnull.
        QStringList characters{"0"}, bytes{"0"};
        for (Query column(job, "SELECT name, type FROM pragma_table_info(?)", {table}); column.next();) {
            const QString length = "ifnull(sum(length(" + Database::quoted(column.text(0)) + ")), 0)";
            if (column.text(1).startsWith("TEXT")) characters << length;
            if (column.text(1) == u"BLOB") bytes << length;
        }
        Query counts(job, QString("SELECT count(*), %1, %2 FROM %3")
                              .arg(characters.join(" + "), bytes.join(" + "), Database::quoted(table)));
        // An aggregate without GROUP BY yields exactly one row, even for an empty table, so the
        // result needs no check.
        counts.next();
        return QString("%1 %2 %3").arg(counts.text(0), counts.text(1), counts.text(2));
    }

private slots:
    void nothingIsLost_data() {
        QTest::addColumn<QString>("job");
        for (const QString& job : {works4, engagement4, works5, works6, works7, works8})
            QTest::newRow(job.toUtf8()) << job;
    }

    void nothingIsLost() {
        QFETCH(QString, job);
        const QString file = takeJob(job);
        const auto converted = JobConversion::convert(file, m_nobody, m_wholeOnly);
        QCOMPARE(converted.file, file);
        QCOMPARE(files(), QStringList({"Photo.bak", "Photo.lxg"}));
        // The kept file must equal the sample byte for byte, so the conversion may not even touch
        // the old database's header.
        QCOMPARE(Paths::readFile(converted.kept), Paths::readFile(sample(job) + "/Photo.lxg"));

        const Database database = Database::open(file);
        QVERIFY(!JobConversion::isNeeded(database) && JobSchema::isCurrent(database));
        int tables = 0;
        const QString list = QString::fromUtf8(Paths::readFile(QFINDTESTDATA("../support/jet/rows.tsv")));
        for (const QString& line : list.split(u'\n')) {
            const QStringList fields = line.split(u'\t');
            // A line of the list holds the path, the table, and its rows, characters and bytes,
            // split by tabs. Lines of other jobs are passed over here, and so is an empty line at
            // the end, whose first field is empty.
            if (fields[0] != "jobs/" + job + "/Photo.lxg") continue;
            ++tables;
            // In this job two tables come out with other counts than the list has, so they are
            // counted as present but not compared. The values in tManageRosen are checked in
            // valuesMeanTheSame.
            const bool isCompleted =
                job == works4 && (fields[1] == u"tManageRosen" || fields[1] == u"tSYSOPTION");
            if (!isCompleted)
                QCOMPARE(fields[1] + ' ' + countsOf(database, fields[1]), fields.mid(1).join(u' '));
        }
        // Without this the test would pass with no comparison at all if the job's path were
        // missing from the list.
        QVERIFY(tables > 20);
    }

    void valuesMeanTheSame_data() {
        QTest::addColumn<QString>("job");
        QTest::addColumn<QString>("sql");
        QTest::addColumn<QString>("value");
        const auto row = [](const QString& job, const char* sql, const char* value) {
            QTest::addRow("%s: %s", qPrintable(job), sql) << job << QString(sql) << QString(value);
        };
        // The queries join several columns into one text. In SQLite a single NULL makes the whole
        // || expression NULL, so such a row also proves that none of its columns is NULL.
        row(works4, "SELECT Rosen || ID || vno FROM tManageRosen", "烏川　髙瀬沢11");
        row(works4, "SELECT RosenID || PlacePSn || PlacePEm FROM tManageSokuten", "10003200");
        row(works4, "SELECT RosenID || PlaceMSn || PlaceMEm FROM tManageKyorihyo", "1021480");
        row(works4, "SELECT group_concat(PicInfoID || ' ' || DraViewNo || Note) FROM tPicInfoDraNote",
            "12 1図面の予備");
        row(works4, "SELECT group_concat(PicInfoID) FROM tAlbumPics", "4,5,9");
        row(engagement4, "SELECT group_concat(ID || ' ' || RosenCode, ', ') FROM tManageRosen",
            "2 1001, 6 1002");
        row(engagement4, "SELECT group_concat(RosenID || ' ' || KasenCode, ', ') FROM tManageKasenCode",
            "2 8303040001, 6 8303040002");
        // Each entry is a name followed by a FolderID. The last, "10", is an album with an empty
        // name in folder 10, the one the query on tAlbumPage below looks for.
        row(works5, "SELECT group_concat(AlbumName || FolderID, ', ') FROM tAlbumInfo",
            "検査用　髙0, 空のアルバム0, 10");
        row(works5,
            "SELECT group_concat(PicInfoID) FROM tAlbumPics JOIN tAlbumInfo USING (AlbumID) "
            "WHERE AlbumName LIKE '検査%'",
            "1,3,9,15,24,25");
        row(works5,
            "SELECT LayoutID || LayoutName FROM tAlbumPage JOIN tAlbumInfo USING (AlbumID) "
            "WHERE FolderID = 10",
            "-1sht1");
        row(works5, "SELECT count(*) FROM tPicInfo WHERE FolderID2 <> FolderID", "0");
        row(works7, "SELECT group_concat(AlbumName) FROM tAlbumInfo WHERE FolderID = 0", "中間検査");
        row(works7, "SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = 7", "鉄筋組立状況 D22@150");
        // Six values run together: 10.5, 9.0 and 12.25, then 1 and 1 for bold and italic, then the
        // colour 255. SQLite writes a real with its decimal point, hence 9.0 and not 9.
        row(works8,
            "SELECT kmFontSize || skFontSize || jsFontSize || kmBold || skItalic || jsForeColor "
            "FROM tPicInfoTable WHERE ID = (SELECT ManagedTableID FROM tPicInfo WHERE PicInfoID = 12)",
            "10.59.012.2511255");
    }

    void valuesMeanTheSame() {
        QFETCH(QString, job);
        QFETCH(QString, sql);
        // Converting takes longer than asking, so the rows of one job share a single converted
        // database. The static table keeps its folders until the program ends, whatever the order
        // of the rows.
        static QHash<QString, std::shared_ptr<QTemporaryDir>> converted;
        auto& place = converted[job];
        if (!place) {
            place = std::make_shared<QTemporaryDir>();
            const Database old = Database::open(sample(job) + "/Photo.lxg");
            JobConversion::copyInto(place->filePath("new"), old, m_nobody, m_wholeOnly);
        }
        QTEST(Database::open(place->filePath("new")).text(sql), "value");
    }

    void standardsOfFormat4Follow() {
        // The fields not named here keep their defaults and are compared as well, so a standard
        // set by mistake fails the test too.
        for (const auto& [job, standard] :
             {std::pair(works4, StandardSettings{.IndexC = 9, .Photo = 2}),
              std::pair(engagement4, StandardSettings{.IndexD = 1, .Photo = 2})}) {
            const QString file = takeJob(job);
            JobConversion::convert(file, m_nobody, m_wholeOnly);
            QVERIFY(ReadStandardSettings(Database::open(file)) == standard);
        }
    }

    // Whatever the old one said of itself: merging and delivering ask for it.
    void theJobBearsOurName() {
        m_place = std::make_unique<QTemporaryDir>();
        const QString file = m_place->filePath("Photo.lxg");
        {
            // The change is made by way of a readable copy, because the sample has to stay as it
            // is: other tests compare with its bytes. The block closes the copy before the
            // conversion begins.
            const ReadableCopy old(sample(works4) + "/Photo.lxg");
            old.database().execute("UPDATE tSYSINFO SET Minor = '1', UseAppName = 'Hestrel'");
            Database::copyFile(old.database().path(), file);
        }
        JobConversion::convert(file, m_nobody, m_wholeOnly);
        QCOMPARE(Database::open(file).text("SELECT Major || Minor || UseAppName FROM tSYSINFO"), "40Lumidex");
    }

    // Some were made before there were kinds of options.
    void optionsWithoutKindAreNoHindrance() {
        m_place = std::make_unique<QTemporaryDir>();
        const QString file = m_place->filePath("Photo.lxg");
        {
            const ReadableCopy old(sample(works4) + "/Photo.lxg");
            // The new table has neither the columns nor the rows of the old one, yet the standards
            // expected below are the same as those of the unchanged job.
            old.database().execute("DROP TABLE tSYSOPTION");
            old.database().execute("CREATE TABLE tSYSOPTION (ID INTEGER, DataSource BLOB)");
            old.database().execute("INSERT INTO tSYSOPTION VALUES (1, x'01')");
            Database::copyFile(old.database().path(), file);
        }
        JobConversion::convert(file, m_nobody, m_wholeOnly);
        const Database job = Database::open(file);
        QVERIFY(ReadStandardSettings(job) == (StandardSettings{.IndexC = 9, .Photo = 2}));
        QVERIFY(job.number("SELECT count(*) FROM tPicInfo") > 0);
    }

    void theOldFileKeepsAnyFreeName() {
        const QString file = takeJob(works6, "photo.LXG");
        // Names count as taken whatever their letter case: PHOTO.BAK rules out Photo.bak, and
        // Photo.bak1 is there already, so the old file must become Photo.bak2. With the new job
        // that makes four files.
        for (const char* taken : {"PHOTO.BAK", "Photo.bak1"})
            Paths::writeFile(m_place->filePath(taken), "older");
        const auto converted = JobConversion::convert(file, m_nobody, m_wholeOnly);
        QCOMPARE(converted.file.toLower(), m_place->filePath("Photo.lxg").toLower());
        QVERIFY(QFile::exists(m_place->filePath("Photo.lxg")));
        QCOMPARE(converted.kept, m_place->filePath("Photo.bak2"));
        QCOMPARE(files().size(), 4);
        QVERIFY(
            JobConversion::convert(converted.file, m_nobody, m_wholeOnly).kept.isEmpty()); // nothing to do
    }

    // Memory sticks have no second names, and make no difference between letter cases.
    void sticksKeepTheOldFileToo() {
        const DiscImage stick(DiscImage::ExFat, 64);
        // Where such an image can't be provided, the test is skipped with the reason, since the
        // machine is at fault and not the conversion.
        if (!stick.fault().isEmpty()) QSKIP(qPrintable(stick.fault()));
        const QString file = stick.folder() + "/photo.LXG";
        Paths::copyFile(sample(works6) + "/Photo.lxg", file);
        const auto converted = JobConversion::convert(file, m_nobody, m_wholeOnly);
        QCOMPARE(Paths::readFile(converted.kept), Paths::readFile(sample(works6) + "/Photo.lxg"));
        QVERIFY(!JobConversion::isNeeded(Database::open(converted.file)));
        QCOMPARE(QDir(stick.folder()).entryList(QDir::Files).size(), 2);
    }

    void whoeverGivesUpKeepsTheOldJob() {
        const QString file = takeJob(works7);
        // Stops early, later and later still. After each failure the folder must hold the job
        // alone, which also makes it ready for the next stop.
        for (const int step : {1, 12, 40}) {
            StopAt stop(step);
            QVERIFY_EXCEPTION_THROWN(JobConversion::convert(file, stop, m_wholeOnly), Failure);
            QCOMPARE(files(), QStringList("Photo.lxg"));
        }
        const Database elsewhere = Database::open(file); // another program has it open
        QVERIFY_EXCEPTION_THROWN(JobConversion::convert(file, m_nobody, m_wholeOnly), Failure);
        QCOMPARE(Paths::readFile(file), Paths::readFile(sample(works7) + "/Photo.lxg"));
    }

    void aKilledConversionBeginsAnew() {
        const QString file = takeJob(works7);
        for (const int step : {2, 30}) {
            const pid_t child = fork();
            if (child == 0) {
                StopAt stop(step, true);
                JobConversion::convert(file, stop, m_wholeOnly);
                // Reached only if the signal did not come; WIFSIGNALED then fails in the parent.
                // _exit skips the destructors of static objects and the exit handlers, which
                // belong to the parent.
                _exit(0);
            }
            int status = 0;
            waitpid(child, &status, 0);
            QVERIFY(WIFSIGNALED(status));
            // A killed process can't tidy up, so its remains must lie there. Otherwise the last
            // conversion below would have nothing to clear away.
            QVERIFY(files().size() > 1);
            QVERIFY(JobConversion::isNeeded(Database::open(file)));
        }
        // Killed after the old file got its second name.
        QCOMPARE(link(QFile::encodeName(file), QFile::encodeName(m_place->filePath("Photo.bak"))), 0);
        // Here Photo.bak is a second name of the job itself and not somebody's older file. The
        // conversion must therefore use it rather than go on to Photo.bak1, and remove what both
        // killed children left.
        JobConversion::convert(file, m_nobody, m_wholeOnly);
        QCOMPARE(files(), QStringList({"Photo.bak", "Photo.lxg"}));
    }

    void damageIsAskedAbout() {
        constexpr int pageSize = 4096;
        const QString file = takeJob(works7);
        QByteArray bytes = Paths::readFile(file);
        // The name P0000009 in UTF-16, low byte first. It is split into pieces because "\0"
        // followed by the digit 0 would be read as one octal escape, and the length is given
        // because a plain C string would end at the first zero byte.
        const QByteArray name("P\0"
                              "0\0"
                              "0\0"
                              "0\0"
                              "0\0"
                              "0\0"
                              "0\0"
                              "9\0",
                              16);
        qsizetype found = bytes.indexOf(name);
        if (found < 0) found = bytes.indexOf("P0000009.JPG"); // packed
        QVERIFY(found > 0);
        // Whole division finds the start of the page: 10000 / 4096 * 4096 is 8192, so bytes 8204
        // and 8205 are cleared. Two bytes replace two, which keeps all later pages in their
        // places.
        bytes.replace(found / pageSize * pageSize + 12, 2, QByteArray(2, '\0')); // a page without rows
        Paths::writeFile(file, bytes);

        QString told;
        const auto no = [&](const QString& damage) {
            told = damage;
            return false;
        };
        QVERIFY_EXCEPTION_THROWN(JobConversion::convert(file, m_nobody, no), Failure);
        // The question must name the table and its count, and report this one damage in a single
        // line.
        QVERIFY2(told.contains("tPicInfo: 19 件") && !told.contains(u'\n'), qPrintable(told));
        QCOMPARE(files(), QStringList("Photo.lxg"));
        const auto converted = JobConversion::convert(file, m_nobody, [](const QString&) { return true; });
        // Even after consent the old file is kept with its damage, so the rows left out of the new
        // job are not thrown away.
        QCOMPARE(Paths::readFile(converted.kept), bytes);
        const int photos = Database::open(file).number("SELECT count(*) FROM tPicInfo");
        QVERIFY(photos > 0 && photos < 19);
    }

    // A job that nobody was asked about, or that can't be written, is read in a converted copy.
    void otherwiseItIsOnlyRead() {
        const QString file = takeJob(works8);
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(file));
        QVERIFY(job.IsReadOnly() && job.TakeNotices().isEmpty());
        QCOMPARE(job.GetConnection().number("SELECT count(*) FROM tPicInfo"), 25);
        job.CloseProjectDatabase(false);
        // A job of this older kind is refused with an exception. The same object must then still
        // be able to open another job, as it does below.
        QVERIFY_EXCEPTION_THROWN(job.OpenProjectFile(sample("v3-floodplain") + "/PicInfo.lxg"), Failure);
        QVERIFY(QFile::setPermissions(file, QFile::ReadOwner)); // as it comes from a CD
        QVERIFY(job.OpenProjectFile(file));
        QVERIFY(job.TakeNotices().value(0).contains("読み取り専用を解除"));
        job.CloseProjectDatabase(false);
        QCOMPARE(Paths::readFile(file), Paths::readFile(sample(works8) + "/Photo.lxg"));
    }
};

// The conversion shows no windows, so a QCoreApplication is enough and the test runs without a
// display.
QTEST_GUILESS_MAIN(tst_JobConversion)
#include "tst_JobConversion.moc"
