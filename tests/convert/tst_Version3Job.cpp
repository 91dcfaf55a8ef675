// Jobs of version 3, whose tables and pictures are brought into a new job.
#include "Database.h"
#include "Failure.h"
#include "InstallFolder.h"
#include "JobSettings.h"
#include "Paths.h"
#include "ReadableCopy.h"
#include "UnfinishedJob.h"
#include "Version3Job.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

// Converts a sample job of version 3 and checks what arrives. initTestCase converts it once into
// m_converted, and the slots on places and pictures only read that result, so it has to succeed
// first. filesVary converts changed copies of the sample, and the last slots check what is left on
// disk after a killed or a stopped conversion. Stopping goes through Progress: GivesUp returns
// false from step, and convertInto then ends with a Failure.
class GivesUp final : public Progress {
public:
    // Goes on at a share of 0.49 and stops at 0.5, so the conversion is interrupted after it has
    // begun its work and has something to remove.
    bool step(double share, const QString&, const QString&) override { return share < 0.5; }
};

class tst_Version3Job : public QObject {
    Q_OBJECT

    QTemporaryDir m_place;
    // Set by initTestCase and only read afterwards. It holds the path of the new job and the
    // messages about what couldn't be brought over.
    Version3Job::Converted m_converted;
    // Answers no to whatever the conversion asks. Each conversion in this class uses it, so none
    // waits for a user.
    const JobConversion::Question m_wholeOnly = [](const QString&) { return false; };

    static QString old() { return QFINDTESTDATA("../support/jet/jobs/v3-floodplain/PicInfo.lxg"); }

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
        NoProgress nobody;
        // The folder doesn't exist yet: the conversion makes it and puts Photo.lxg in it. If this
        // slot fails, Qt Test doesn't run the others, which would have no job to read.
        m_converted = Version3Job::convertInto(m_place.filePath("新しい工事"), old(), nobody, m_wholeOnly);
        QCOMPARE(m_converted.file, m_place.filePath("新しい工事/Photo.lxg"));
    }

    // The tag of each row is the query itself, so a failure shows at once what was asked. Values
    // are joined with ||, which gives NULL as soon as one part is NULL, so a single lost column
    // spoils the whole text.
    void everythingFindsItsPlace_data() {
        QTest::addColumn<QString>("value");
        const auto row = [](const char* sql, const char* value) { QTest::newRow(sql) << QString(value); };
        // The two dates stand at the end without a separator: 20010601 and 20020329.
        row("SELECT KojiName || KojiBegin || KojiEnd FROM tManageInfo",
            "利根川　髙水敷整備工事①2001060120020329");
        row("SELECT Rosen || vno FROM tManageRosen", "利根川1");
        // Three rows with a greatest length of 20.0 give "320.0".
        row("SELECT count(*) || max(AddLength) FROM tSysSokuten", "320.0");
        row("SELECT count(*) FROM tPicInfo", "12");
        row("SELECT PicFileTitle || PicFileName || FolderID2 FROM tPicInfo WHERE PicInfoID = 5",
            "着工前～髙さP0000005.JPG3");
        row("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = 9", "");
        // A note this long shows that long texts come over uncut; length() counts characters here,
        // not bytes.
        row("SELECT length(StateNote) FROM tPicInfo WHERE PicInfoID = 13", "15218");
        // Drawings 1 and 3 of three; both are printed.
        row("SELECT group_concat(ViewNo || DraFilePrint1 || substr(DraFileName, -4), ' ') FROM tPicInfoDra "
            "WHERE PicInfoID = 5",
            "11.JPG 21.TIF");
        // The photo leads to its table through ManagedTableID. The result reads as 幅, 2000 and
        // 2005.
        row("SELECT Komoku || Sekkei || Jissoku FROM tPicInfoTableRow WHERE KanriID = "
            "(SELECT ManagedTableID FROM tPicInfo WHERE PicInfoID = 5)",
            "幅20002005");
        // Reads as the font name, the size 9.75, 1 for bold, 1 for underline and the colour 255.
        row("SELECT kmFontName || kmFontSize || kmBold || jsUnderline || jsForeColor FROM tPicInfoTable "
            "WHERE ID = 3",
            "ＭＳ ゴシック9.7511255");
        // The inner query sorts by vno, so the result shows the order in the album, which differs
        // from the order of the IDs.
        row("SELECT group_concat(PicInfoID) FROM (SELECT * FROM tAlbumPics ORDER BY vno)", "5,2,3");
        row("SELECT count(*) FROM tAlbumPage", "2");
    }

    void everythingFindsItsPlace() {
        const Database job = Database::open(m_converted.file);
        // Runs the row's tag as SQL and compares the answer with the row's value.
        QTEST(job.text(QTest::currentDataTag()), "value");
    }

    void picturesComeAlong() {
        QCOMPARE(m_converted.missing,
                 QStringList("ファイル 'IMG_0002.JPG' "
                             "をコピーできませんでした。(元の工事データの「土工　①」の写真「掘削状況」)"));
        const Database job = Database::open(m_converted.file);
        const QDir photos(m_place.filePath("新しい工事/PHOTO"));
        int missing = 0;
        // Looks up each file name in the tables in the folder that belongs to its kind. Rows
        // without a name count for nothing. One name without a file is expected, in keeping with
        // the one message above: the row stays even though its picture couldn't be copied.
        for (const auto& [folder, sql] : {std::pair("PIC/", "SELECT PicFileName FROM tPicInfo"),
                                          std::pair("FIG/", "SELECT FigFileName FROM tPicInfo"),
                                          std::pair("DRA/", "SELECT DraFileName FROM tPicInfoDra")})
            for (Query row(job, sql); row.next();)
                missing += !row.text(0).isEmpty() && !photos.exists(folder + row.text(0));
        QCOMPARE(missing, 1);
        QVERIFY(ReadStandardSettings(job) == (StandardSettings{.IndexC = 8, .Photo = 1}));
    }

    // Each column and each table was missing in some file: the rest comes over.
    void filesVary() {
        // The sample is read once into a copy and stays unchanged. Each try below starts from a
        // fresh file made from it, so changes don't add up.
        const ReadableCopy sample(old());
        const QString file = m_place.filePath("varied/PicInfo.lxg"), target = m_place.filePath("varied/new");
        QVERIFY(QDir().mkpath(m_place.filePath("varied")));
        // Applies one change, converts, and returns the numbers of photos, folders, sokuten rows
        // and job records, for example "12 5 3 1". The word "told" is added when the first message
        // speaks of something absent from the source; value(0) gives an empty text when there are
        // no messages.
        const auto converted = [&](const QString& change) {
            Database::copyFile(sample.database().path(), file);
            Database::open(file).execute(change);
            NoProgress nobody;
            const Version3Job::Converted result = Version3Job::convertInto(target, file, nobody, m_wholeOnly);
            Database job = Database::open(result.file);
            const QString counts = job.text(
                "SELECT (SELECT count(*) FROM tPicInfo) || ' ' || (SELECT count(*) FROM tPicInfoFolder) || ' "
                "' "
                "|| (SELECT count(*) FROM tSysSokuten) || ' ' || (SELECT count(*) FROM tManageInfo)");
            const bool tells = result.missing.value(0).startsWith("変換元に");
            job.close(); // else Samba keeps the name
            // The next try converts into the same folder, so it has to be gone by then.
            QDir(target).removeRecursively();
            return counts + (tells ? " told" : "");
        };
        int tried = 0;
        for (const QString& table : sample.database().tables()) {
            if (!table.startsWith("tDat")) continue;
            // The counter runs on across the tables, so every third column of them all is tried,
            // and besides those every id column. Without any one of these the four counts must
            // stay whole and nothing is told.
            for (const QString& column : sample.database().columns(table))
                if (++tried % 3 == 0 || column.compare(u"id", Qt::CaseInsensitive) == 0) // each takes a while
                    QCOMPARE(converted("ALTER TABLE " + table + " DROP COLUMN " + Database::quoted(column)),
                             "12 5 3 1");
            // Without the photos themselves there is nothing to convert, so this is the one table
            // whose absence ends in a Failure. For the others only the count that belongs to the
            // table drops to 0, and the user is told.
            if (table == u"tDatPicInfo")
                QVERIFY_EXCEPTION_THROWN(converted("DROP TABLE " + table), Failure);
            else
                QCOMPARE(converted("DROP TABLE " + table), table == u"tDatFolder"     ? "12 0 3 1 told"
                                                           : table == u"tDatSokuten"  ? "12 5 0 1 told"
                                                           : table == u"tDatKojiInfo" ? "12 5 3 0 told"
                                                                                      : "12 5 3 1 told");
        }
    }

    // Both folders look like a conversion that was cut off, but the second also holds a note of
    // the user. clear() empties the first and has to leave the second alone, down to its empty
    // PHOTO/PIC.
    void aKilledProgramLeavesItsPlace() {
        const QString left = m_place.filePath("中断"), own = m_place.filePath("自分の");
        for (const QString& folder : {left, own}) {
            QVERIFY(QDir().mkpath(folder + "/PHOTO/PIC"));
            Paths::writeFile(folder + "/Photo.new", "half");
        }
        Paths::writeFile(left + "/Photo.new-user", "ana\nana-pc\n1:1000\nshared\n");
        Paths::writeFile(left + "/Photo.lxg.a1B2c3", "half");
        Paths::writeFile(own + "/覚書.txt", "x");
        UnfinishedJob::clear(left);
        QVERIFY(QDir(left).isEmpty());
        UnfinishedJob::clear(own);
        QVERIFY(QDir(own + "/PHOTO/PIC").exists());

        const QString linked = m_place.filePath("リンク"); // a stranger's
        // PHOTO is a link into the folder with the note. Clearing must not follow it, or it would
        // delete files outside the folder it was given.
        QVERIFY(QDir().mkpath(linked) && QFile::link(own, linked + "/PHOTO"));
        Paths::writeFile(linked + "/Photo.new", "half");
        UnfinishedJob::clear(linked);
        QVERIFY(QFile::exists(own + "/覚書.txt"));

        UnfinishedJob making(left);
        making.create();
        {
            // While a program has the new file open exclusively, the job is still being made, and
            // clear() must not take it away. The block closes the database again before the check.
            const Database job = Database::open(making.file(), Database::Mode::Exclusive);
            UnfinishedJob::clear(left);
        }
        QVERIFY(QFile::exists(making.file()));
    }

    void nothingStaysWhenTheUserGivesUp() {
        GivesUp user;
        QVERIFY_EXCEPTION_THROWN(
            Version3Job::convertInto(m_place.filePath("other"), old(), user, m_wholeOnly), Failure);
        // The target folder itself must be gone too, not just the files in it.
        QVERIFY(!QFile::exists(m_place.filePath("other")));
    }
};

QTEST_GUILESS_MAIN(tst_Version3Job)
#include "tst_Version3Job.moc"
