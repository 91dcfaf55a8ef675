// Photos get new numbers, and everything that names them follows, also when the program dies on the way.
#include "Failure.h"
#include "JobFolders.h"
#include "Paths.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "StopAt.h"
#include "mdlLXCommon.h"
#include "mdlRenameFiles.h"

#include <QApplication>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTest>
#include <QtEndian>

#include <algorithm>
#include <cstdio>

using namespace mdlRenameFiles;

namespace {

// Returns 1 when the result carries a failure and 0 otherwise, so main can hand the value on as
// exit status of a child process. A caller that needs the counts or the map of numbers passes a
// result to be filled, on failure too.
int renumber(const QString& file, Progress& progress, Renumbered* result = nullptr) {
    ProjectDatabase job(ProjectDatabase::Owner::Library);
    job.OpenAlone(file);
    const Renumbered renumbered = RenumberAllPhotos(job, progress);
    if (result) *result = renumbered;
    return renumbered.failure ? 1 : 0;
}

// A file that can't be opened gives empty contents. A lost photo thus shows up as a difference
// between two lists from photosIn, instead of ending the test here.
QByteArray contentOf(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

} // namespace

// The long tests compare two views of a job: photosIn must be the same before and after, while
// numbersInOrder must have become 1, 2, 3 and so on. Runs that get killed happen in a child
// process, which is this very program started with --renumber or --whole.
class tst_Renumbering : public QObject {
    Q_OBJECT

    // What a photo is, whatever its number: its title, with what belongs to it.
    static QStringList photosIn(SampleJob& sample) {
        QStringList photos;
        const Database& job = sample.database();
        // Sorted by title, because PicInfoID is just what changes between two snapshots. Titles
        // must therefore differ from photo to photo, or equal ones could change places in the
        // list.
        Query row(
            job, "SELECT PicFileTitle, PicInfoID, PicFileName, SerialNo FROM tPicInfo ORDER BY PicFileTitle");
        while (row.next()) {
            const int id = row.number(1);
            const auto texts = [&](const QString& query) {
                QStringList found;
                for (Query text(job, query, {id}); text.next();)
                    found << text.text(0);
                return found.join(u',');
            };
            const QByteArray file = contentOf(sample.folder() + "/PHOTO/PIC/" + row.text(2));
            // The number itself stays out of the text. Of the file name only the part after the
            // first dot goes in, "tif" for P0000005.tif, and the serial number leaves a trace only
            // where it differs from PicInfoID.
            photos << QString("%1: %2 %3 %4 %5 %6")
                          .arg(row.text(0), QString::fromUtf8(file),
                               texts("SELECT DraFileName FROM tPicInfoDra WHERE PicInfoID = ?"),
                               texts("SELECT Note FROM tPicInfoNote WHERE PicInfoID = ?"),
                               texts("SELECT AlbumID || '/' || vno FROM tAlbumPics WHERE PicInfoID = ?"),
                               row.text(2).section(u'.', 1) +
                                   (row.text(3) == QString::number(id) ? "" : " wrong serial number"));
        }
        return photos;
    }

    // Lists the photo numbers folder by folder, in the order in which a finished renumbering
    // counts upwards.
    static QList<int> numbersInOrder(SampleJob& sample) {
        QList<int> folders = JobFolders::GetFolderTreeIDs(sample.database(), -2);
        // The first two ids of the tree go behind all others: a, b, c, d, e becomes c, d, e, a, b.
        // The list must hold at least two entries, or begin() + 2 lies past its end.
        std::rotate(folders.begin(), folders.begin() + 2, folders.end());
        QList<int> numbers;
        for (const int folder : folders)
            numbers << JobFolders::GetFolderPhotoIDs(sample.database(), folder);
        return numbers;
    }

    static void write(const SampleJob& sample, const QString& name, const QString& title) {
        Paths::writeFile(sample.folder() + "/PHOTO/PIC/" + name, title.toUtf8());
    }

private slots:
    void plans_data() {
        QTest::addColumn<QList<int>>("photos");
        QTest::addColumn<QSet<int>>("strayFiles");
        // Moves are written as from>to. Those before the semicolon bring photos to a number where
        // they wait, those behind it to their final number.
        QTest::addColumn<QString>("moves");
        QTest::newRow("in order") << QList<int>{1, 2, 3} << QSet<int>{} << "; ";
        // Wanted are 1, 2, 3. Photo 9 needs number 3, which is still taken, so 3 first steps aside
        // to the free 4; then 4 goes to 2 and 9 to 3.
        QTest::newRow("a gap") << QList<int>{1, 3, 9} << QSet<int>{} << "3>4; 4>2 9>3";
        // Each of the two wants the number of the other, so both wait, at 4 and 5, above the
        // numbers in use.
        QTest::newRow("exchanged") << QList<int>{2, 1, 3} << QSet<int>{} << "2>4 1>5; 4>1 5>2";
        // Number 2 is passed over because a stray file holds it. The wanted numbers are then 1, 3,
        // 4, which the photos have already.
        QTest::newRow("a file without a photo") << QList<int>{1, 3, 4} << QSet<int>{2} << "; ";
        // With 1 and 3 taken by stray files, the free numbers are 2 and 4. No photo sits on them,
        // so nobody has to step aside.
        QTest::newRow("above all") << QList<int>{5, 8} << QSet<int>{1, 3} << "; 5>2 8>4";
    }
    void plans() {
        QFETCH(QList<int>, photos);
        QFETCH(QSet<int>, strayFiles);
        const Plan plan = PlanNumbers(photos, strayFiles);
        const auto told = [](const QList<Move>& moves) {
            QStringList texts;
            for (const Move& move : moves)
                texts << QString("%1>%2").arg(move.from).arg(move.to);
            return texts.join(u' ');
        };
        QTEST(told(plan.aside) + "; " + told(plan.home), "moves");
    }

    // Photos that were moved about, with all that hangs on them, in the job of a delivery program.
    void everythingFollows() {
        SampleJob sample;
        const int earth = sample.addFolder("土工");
        const int below = sample.addFolder("掘削", earth);
        const int bridge = sample.addFolder("橋梁");
        // The photos are dealt out so that numbers and folder order disagree: 3, 6, 9 go to the
        // first folder, 2, 5, 8 to the one below it, 1, 4, 7 to the last. The statements further
        // down name photos by these numbers.
        for (int i = 1; i <= 9; ++i) {
            const QString title = QString("写真%1").arg(i);
            const int photo = sample.addPhoto(i % 3 == 0 ? earth : i % 3 == 1 ? bridge : below, title);
            write(sample, mdlLXCommon::GetNumberedFileName(u'P', photo, "JPG"), title);
            sample.addNote("tPicInfoNote", photo, "備考" + title);
        }
        sample.addDrawing(4, "図面");
        sample.addAlbum("完成", {9, 4, 1});
        const Database& job = sample.database();
        // one is a TIFF file in small letters, one lies in the dustbin, one has the name that another should
        // have
        QFile::rename(sample.folder() + "/PHOTO/PIC/P0000005.JPG",
                      sample.folder() + "/PHOTO/PIC/P0000005.tif");
        job.execute("UPDATE tPicInfo SET PicFileName = 'P0000005.tif' WHERE PicInfoID = 5");
        QFile::rename(sample.folder() + "/PHOTO/PIC/P0000009.JPG",
                      sample.folder() + "/PHOTO/PIC/P0000012.JPG");
        job.execute("UPDATE tPicInfo SET PicFileName = 'P0000012.JPG' WHERE PicInfoID = 9");
        job.execute("UPDATE tPicInfo SET FolderID2 = -1 WHERE PicInfoID = 3");
        write(sample, "P0000002.BMP", "a file without a photo"); // of photo 2, whose own file is a JPEG
        write(sample, "P0000020.JPG", "nobody's");
        write(sample, "P0000010.JPG", "nobody's");
        // The snapshot comes after all the changes above. A run writes extensions in capitals, so
        // the expected text has TIF where the file still says tif.
        const QStringList before = photosIn(sample).replaceInStrings("tif", "TIF");
        const QString file = sample.folder() + "/Photo.dt";
        // The job is closed before its database file gets another name, and the file gets its
        // first name back before the sample is read again.
        sample.close();
        QVERIFY(QFile::rename(sample.databaseFile(), file));
        Paths::writeFile(sample.folder() + "/Index.dt", "");

        NoProgress progress;
        Renumbered result;
        QCOMPARE(renumber(file, progress, &result), 0);
        // The second run finds every number right, yet a wrong serial number and an extension in
        // small letters. It must report no changed number and still mend both, or the comparison
        // with the first snapshot fails.
        Database::open(file).execute("UPDATE tPicInfo SET SerialNo = 77 WHERE PicInfoID = 1");
        // a name in small letters whose number is right
        Database::open(file).execute("UPDATE tPicInfo SET PicFileName = 'P0000001.jpg' WHERE PicInfoID = 1");
        QVERIFY(QFile::rename(sample.folder() + "/PHOTO/PIC/P0000001.JPG",
                              sample.folder() + "/PHOTO/PIC/P0000001.jpg"));
        Renumbered again;
        QCOMPARE(renumber(file, progress, &again), 0);
        QVERIFY(again.numbers.isEmpty());
        QVERIFY(QFile::rename(file, sample.databaseFile()));
        QCOMPARE(photosIn(sample), before);
        QCOMPARE(numbersInOrder(sample), QList<int>({1, 2, 3, 4, 5, 6, 7, 8, 9}));
        QCOMPARE(contentOf(sample.folder() + "/PHOTO/PIC/P0000010.JPG"), "nobody's");
        // Nine files of photos and the three without a photo: nothing was overwritten, and no file
        // was left under a name used on the way.
        QCOMPARE(QDir(sample.folder() + "/PHOTO/PIC").entryList({"P*"}, QDir::Files).size(), 9 + 3);

        // The log, played back on the old numbers.
        const QByteArray log = contentOf(sample.folder() + "/PhotoRen.log");
        QHash<int, int> played; // present to old
        for (int photo = 1; photo <= 9; ++photo)
            played[photo] = photo;
        // A record has eight bytes, two little-endian 32-bit numbers: the new one first, the old
        // one behind it. The photo is taken from its old number before it's entered at the new
        // one, so 3>4 followed by 4>2 ends with photo 3 at 2.
        for (qsizetype at = 0; at + 8 <= log.size(); at += 8) {
            const int old = played.take(qFromLittleEndian<qint32>(log.constData() + at + 4));
            played[qFromLittleEndian<qint32>(log.constData() + at)] = old;
        }
        // A move onto a number still in use would swallow an entry, and a move from a number
        // nobody has would add one. Either way the count is no longer nine.
        QCOMPARE(played.size(), 9);
        // The map of the result leads from old to new number and may leave out photos that stayed,
        // hence the old number as default.
        for (auto photo = played.cbegin(); photo != played.cend(); ++photo)
            QCOMPARE(result.numbers.value(*photo, *photo), photo.key());
    }

    // A stranger's job may name a file of the user as its log.
    void aLogElsewhereIsLeftAlone() {
        SampleJob sample;
        sample.close();
        const QTemporaryDir home;
        const QString file = sample.folder() + "/Photo.dt", log = sample.folder() + "/PhotoRen.log";
        QVERIFY(QFile::rename(sample.databaseFile(), file));
        Paths::writeFile(sample.folder() + "/Index.dt", "");
        Paths::writeFile(home.filePath("letter"), "mine");
        QVERIFY(QFile::link(home.filePath("letter"), log));
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(file));
        // The log's name is a link to the letter here. Writing must be refused and the letter keep
        // its text; once the link is gone, the same call succeeds, so nothing else stood in the
        // way.
        QVERIFY(!WriteRenameLog(job, 0, 1));
        QCOMPARE(contentOf(home.filePath("letter")), "mine");
        QVERIFY(QFile::remove(log));
        QVERIFY(WriteRenameLog(job, 0, 1));
    }

    // The user gives up, or the program is killed: every photo is whole, and the next run goes on.
    void endedOnTheWay() {
        SampleJob sample;
        const int first = sample.addFolder("A");
        const int second = sample.addFolder("B");
        // The second folder is filled first and so gets the lower numbers. Both halves have to
        // change places, which makes all 600 photos move and leaves no number free below 601.
        sample.addPhotos(second, 300);
        sample.addPhotos(first, 300);
        const Database& job = sample.database();
        // Title and file contents both carry the first number. If a file ended up with the wrong
        // photo, the two would no longer agree in photosIn.
        job.execute("UPDATE tPicInfo SET PicFileTitle = 'photo ' || PicInfoID");
        for (Query row(job, "SELECT PicFileName, PicFileTitle FROM tPicInfo"); row.next();)
            write(sample, row.text(0), row.text(1));
        const QStringList before = photosIn(sample);
        QCOMPARE(before.size(), 600);
        sample.close();

        // The rounds build on each other: the killed run starts from the job that the stopped one
        // left with 200 photos done.
        for (const bool kills : {false, true}) {
            if (kills) {
                QProcess program;
                program.start(QCoreApplication::applicationFilePath(), {"--renumber", sample.databaseFile()});
                QVERIFY(program.waitForFinished(60000));
                // The child has to die by the kill. Had it ended by itself, with whatever exit
                // code, this would be NormalExit and the round would prove nothing.
                QCOMPARE(program.exitStatus(), QProcess::CrashExit);
            } else {
                StopAt stop(3);
                Renumbered result;
                renumber(sample.databaseFile(), stop, &result);
                QCOMPARE(result.done, 200);
                QCOMPARE(result.wanted, 600);
                // Nobody keeps a number that was only a place to wait.
                QCOMPARE(sample.database().number("SELECT max(PicInfoID) FROM tPicInfo"), 600);
                // What is finished is the front of the order: the 200th photo already has number
                // 200.
                QCOMPARE(numbersInOrder(sample).first(200).last(), 200);
            }
            QVERIFY(photosIn(sample) == before);
            sample.close();
        }
        // In the midst of a transaction, too.
        for (int round = 0; round < 4; ++round) {
            QProcess program;
            program.start(QCoreApplication::applicationFilePath(), {"--whole", sample.databaseFile()});
            QVERIFY(program.waitForReadyRead(60000));
            // The wait grows from 0 to 45 milliseconds, so that the kill hits the run at different
            // moments. Where exactly doesn't matter, as the photos must be whole at each of them.
            QTest::qWait(15 * round);
            program.kill();
            program.waitForFinished();
            QVERIFY(photosIn(sample) == before);
            sample.close();
        }
        NoProgress progress;
        QCOMPARE(renumber(sample.databaseFile(), progress), 0);
        QVERIFY(photosIn(sample) == before);
        QList<int> all;
        for (int number = 1; number <= 600; ++number)
            all << number;
        QCOMPARE(numbersInOrder(sample), all);
        // Exactly one file for each photo: the broken runs left none behind under another number.
        QCOMPARE(QDir(sample.folder() + "/PHOTO/PIC").entryList({"P*"}, QDir::Files).size(), 600);
    }
};

// With --renumber or --whole and a database file as second argument, the program is the child that
// endedOnTheWay starts. These cases come before qExec, which would take the arguments for its own.
int main(int argc, char* argv[]) {
    QApplication app(argc, argv);
    const QStringList arguments = app.arguments();
    if (arguments.value(1) == u"--renumber") {
        StopAt stop(2, true);
        return renumber(arguments[2], stop);
    }
    if (arguments.value(1) == u"--whole") {
        std::puts("begins");
        // Standard output is a pipe here and would be buffered. Without the flush the parent would
        // get the word only at the end of the run, too late to kill it in the middle.
        std::fflush(stdout);
        NoProgress progress;
        return renumber(arguments[2], progress);
    }
    tst_Renumbering test;
    return QTest::qExec(&test, argc, argv);
}
#include "tst_Renumbering.moc"
