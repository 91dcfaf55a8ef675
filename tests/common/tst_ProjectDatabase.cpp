/*
 * Runs ProjectDatabase and the functions that work through it against real job files in temporary
 * folders, then checks rows, picture files and messages. A SampleJob lays out a job and is usually
 * closed before one or more ProjectDatabase objects open its file; where it stays open, it plays a
 * second user. Damage, crashes and other computers are staged by writing bytes, links or
 * `~files1.txt` notes by hand before opening, because opening is what clears up or refuses.
 * Failures are expected as thrown Failure objects, while messages to the user gather in one list
 * that is emptied before each test.
 */
#include "DeletePhotos.h"
#include "Failure.h"
#include "JobCompaction.h"
#include "JobFolders.h"
#include "JobSchema.h"
#include "Messages.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "PhotoCopies.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "ThisComputer.h"
#include "basRegCtrlEx.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QDir>
#include <QScopeGuard>
#include <QTest>
#include <QThread>

#include <atomic>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

// Qt Test runs the private slots in the order of their declaration. A slot whose name ends in
// `_data` is not a test: it fills the table for the slot of the same name, which then runs once
// per row.
class tst_ProjectDatabase : public QObject {
    Q_OBJECT

    QStringList m_told; // messages that the user would have seen
    // Answers every message with OK after noting its text, so a test can show that nothing was
    // said by checking that m_told is empty.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return QMessageBox::Ok;
    }};

    // A file that can't be opened gives the same empty array as an empty file. A comparison
    // therefore tells something about the file's existence only if the expected content isn't
    // empty.
    static QByteArray contentOf(const QString& path) {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    static QStringList backupsOf(const SampleJob& sample) {
        return QDir(sample.folder() + "/bak").entryList(QDir::Files);
    }

    // The strings in `tables` are complete SQL statements, run one by one. The folder is made
    // first because creating a database file doesn't make its parent folders.
    static void makeMaster(const QString& path, const QStringList& tables) {
        QDir().mkpath(QFileInfo(path).path());
        const Database master = Database::create(path);
        for (const QString& table : tables)
            master.execute(table);
    }

private slots:
    // Runs before each test function and each data row, so messages of one can't count against the
    // next.
    void init() { m_told.clear(); }

    // The template is an empty database that gets its schema in a second step. The new job's
    // folder is given once with a slash at its end and later without; the returned path must have
    // exactly one slash before the file name.
    void makesJobs() {
        makeMaster(ProjectDatabase::GetTemplatePath(), {});
        JobSchema::create(Database::open(ProjectDatabase::GetTemplatePath()));
        QTemporaryDir place;
        const QString folder = place.filePath("工事データ/A/0001");
        const QString file = ProjectDatabase::CreateProjectData(folder + '/');
        QCOMPARE(file, folder + "/Photo.lxg");

        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(file));
        // Opening the new job must find the three picture folders on disk, not just give their
        // paths.
        QVERIFY(QDir(job.GetPicFolder()).exists() && QDir(job.GetDraFolder()).exists() &&
                QDir(job.GetFigFolder()).exists());
        job.CloseProjectDatabase(false);
        QVERIFY(m_told.isEmpty());

        // A folder that already holds a job is refused. It is refused as well after the job file
        // has been removed, since the folder itself is still there, and the refusal must not leave
        // a new file behind.
        QVERIFY_THROWS_EXCEPTION(Failure, ProjectDatabase::CreateProjectData(folder));
        QFile::remove(file);
        QVERIFY_THROWS_EXCEPTION(Failure, ProjectDatabase::CreateProjectData(folder));
        QVERIFY(!QFile::exists(file));
    }

    // `present` lists the files in the folder, `wanted` the name asked for, and `opened` the one
    // expected, where an empty string means that opening fails. With both files there and a wanted
    // name that doesn't exist, `Photo.lxg` wins over `Photo.dt`; a wanted name that does exist
    // wins even if its letter case differs, as `photo.DT` does.
    void findsTheJobFile_data() {
        QTest::addColumn<QStringList>("present");
        QTest::addColumn<QString>("wanted");
        QTest::addColumn<QString>("opened");
        QTest::newRow("delivery data") << QStringList{"Photo.dt"} << QString() << "Photo.dt";
        QTest::newRow("both") << QStringList{"Photo.dt", "Photo.lxg"} << "missing.lxg"
                              << "Photo.lxg";
        QTest::newRow("wanted") << QStringList{"Photo.dt", "Photo.lxg"} << "photo.DT"
                                << "Photo.dt";
        QTest::newRow("none") << QStringList{} << "Photo.lxg" << QString();
    }

    void findsTheJobFile() {
        QFETCH(QStringList, present);
        QFETCH(QString, wanted);
        QFETCH(QString, opened);
        SampleJob sample;
        sample.close();
        QTemporaryDir place;
        // The files are copies of one valid job, so only their names can decide which is opened.
        for (const QString& name : present)
            QFile::copy(sample.databaseFile(), place.filePath(name));
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        // Finding no job is reported by the return value alone: no exception, no message, and the
        // database path stays empty.
        QCOMPARE(job.OpenProjectDatabase(place.path() + '/', wanted), !opened.isEmpty());
        // As it is spelled there, or as it was asked for where letter case counts for nothing.
        const QString expected = opened.isEmpty() ? opened : place.filePath(opened);
        QCOMPARE(job.GetDatabaseFile().toLower(), expected.toLower());
        QVERIFY(m_told.isEmpty());
    }

    void withoutAJob() {
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        int number = 0;
        // The macros for exceptions check just the type, so the failure is caught by hand to
        // compare its number and text. `number` starts at 0; if nothing is thrown, the comparison
        // below fails.
        try {
            job.GetDataOptions();
        } catch (const Failure& failure) {
            number = failure.number();
            QCOMPARE(failure.description(), "データベースが初期化されていません。");
        }
        QCOMPARE(number, int(Failure::DatabaseNotOpen));
        // Without a job, transactions are refused with false and captions and folders have
        // defaults, whereas asking for data throws. Callers that treat the two alike would take
        // "no job" for an empty one.
        QVERIFY(!job.BeginTransaction() && !job.CommitTransaction());
        QCOMPARE(job.GetManageInfoCaption(), "工事情報");
        QVERIFY_THROWS_EXCEPTION(Failure, JobFolders::CountPhotos(job.GetConnection(), -2)); // not "none"
        QVERIFY(job.GetDataFolder().isEmpty() && job.GetPicFolder().isEmpty());
    }

    // 9000 bytes of `x` have no SQLite header. Besides throwing, the failed opening must leave the
    // object closed, with no data folder set, so that later calls don't work on half a job.
    void damagedJobsAreReported() {
        QTemporaryDir place;
        QFile file(place.filePath("Photo.lxg"));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write(QByteArray(9000, 'x'));
        file.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY_THROWS_EXCEPTION(Failure, job.OpenProjectFile(file.fileName()));
        QVERIFY(!job.IsDatabaseOpen() && job.GetDataFolder().isEmpty());
    }

    // Format 8 needs no conversion. Format 5 lacks parts of the current schema, and the file can't
    // be written to add them, yet the same queries must give the same answers.
    void readOnlyJobs_data() {
        QTest::addColumn<int>("format");
        QTest::newRow("current") << 8;
        QTest::newRow("older") << 5;
    }

    void readOnlyJobs() {
        QFETCH(int, format);
        SampleJob sample;
        sample.fill();
        if (format < 8) sample.stripToFormat(format);
        sample.close();
        // Taken before the file loses its write permission, to show at the end that neither
        // opening, refused writes nor closing changed a byte.
        const QByteArray before = contentOf(sample.databaseFile());
        QFile::setPermissions(sample.databaseFile(), QFile::ReadOwner);

        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QVERIFY(job.IsReadOnly());
        QCOMPARE(job.GetDatabaseFile(), sample.databaseFile());
        QCOMPARE(job.GetConnection().number("SELECT count(*) FROM tAlbumInfo"), 2);
        QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), -2), 7);
        DataOptions options = job.GetDataOptions();
        options.FolderNote = 0;
        QVERIFY_EXCEPTION_THROWN(job.SetDataOptions(options), Failure);
        QVERIFY_EXCEPTION_THROWN(job.SetStandardSettings({20, 0, 14}), Failure);
        // The refused write had tried to set 20. Reading 0 afterwards shows that the object
        // doesn't go on with a setting that was never stored.
        QCOMPARE(job.GetStandardSettings().Photo, 0);
        job.CloseProjectDatabase(true);
        QCOMPARE(contentOf(sample.databaseFile()), before);
        QVERIFY(m_told.isEmpty());
    }

    // File changes must share the fate of the database transaction around them, at any depth of
    // nesting. A JobTransaction that leaves its scope without commit() is undone, files included;
    // an inner commit only hands its work to the outer one.
    void filesFollowTheirTransaction() {
        SampleJob sample;
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        const auto path = [&](const char* name) { return job.GetPicFolder() + '/' + name; };
        // The file is announced before it is written. In the other order, a failure between the
        // two steps would leave a file that no rollback knows of.
        const auto add = [&](const char* name) {
            job.FileAdded(path(name));
            SampleJob::writeJpeg(path(name));
        };
        const auto files = [&] { return QDir(job.GetPicFolder()).entryList(QDir::Files).join(' '); };
        int done = 0;

        // Added outside any transaction, so it is there to stay and can serve as an older file to
        // delete.
        add("old.jpg");
        {
            JobTransaction outer(job);
            add("new.jpg");
            {
                // Never committed: `undone.jpg` must vanish, and the deletion of `new.jpg`, which
                // the outer transaction added, must be called off.
                JobTransaction inner(job);
                add("undone.jpg");
                mdlLXCommon::DeleteFileFamily(job, path("new.jpg"), true);
            }
            {
                JobTransaction inner(job);
                mdlLXCommon::DeleteFileFamily(job, path("old.jpg"), true);
                // The first action throws and the second must still run, so one file that can't be
                // deleted doesn't hold up the rest. The failure's text comes back through
                // TakeNotices() instead of as an exception, as the data is committed by then.
                job.OnCommit([] { throw Failure(Failure::DeviceError, "not deleted"); });
                job.OnCommit([&] { ++done; });
                inner.commit();
            }
            // The inner transaction has committed, but `old.jpg` is still there and no action has
            // run: until the outer one commits, everything can still be undone.
            QCOMPARE(files(), "new.jpg old.jpg");
            QCOMPARE(done, 0);
            outer.commit();
        }
        QCOMPARE(files(), "new.jpg");
        QCOMPARE(done, 1);
        QCOMPARE(job.TakeNotices(), QStringList("not deleted"));
        {
            // The reverse case: the inner transaction commits and the outer one doesn't. The added
            // file goes, and `new.jpg` survives its deletion.
            JobTransaction outer(job);
            {
                JobTransaction inner(job);
                add("gone with the outer one.jpg");
                mdlLXCommon::DeleteFileFamily(job, path("new.jpg"), true);
                inner.commit();
            }
        }
        QCOMPARE(files(), "new.jpg");

        const QByteArray old = contentOf(path("new.jpg"));
        // The file is replaced twice in one transaction, so the second replacement finds a file
        // that is itself new. The first pass is undone and the second commits; inside the
        // transaction the latest content is already visible.
        for (const bool commits : {false, true}) {
            JobTransaction transaction(job);
            for (const char* content : {"first", "second"}) {
                job.ReplaceFile(path("new.jpg"));
                Paths::writeFile(path("new.jpg"), content);
            }
            if (commits)
                transaction.commit();
            else
                QCOMPARE(contentOf(path("new.jpg")), "second");
        }
        QCOMPARE(contentOf(path("new.jpg")), "second");
        QVERIFY(old != "second");
        // Neither set-aside copies in the picture folder nor notes in the folder above it may
        // outlast the transactions.
        QCOMPARE(files(), "new.jpg");
        QCOMPARE(QDir(job.GetPhotoFolder()).entryList(QDir::Files), QStringList());
    }

    // While a computer sleeps, the server lets its locks go. Colleagues clear up after it, and use its names.
    void leavesAloneWhatOthersMadeMeanwhile() {
        SampleJob sample;
        sample.close();
        // `others` is a second connection to the same file and plays the colleague.
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram), others(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()) && others.OpenProjectFile(sample.databaseFile()));
        const QString source = sample.folder() + "/source.jpg", pic = job.GetPicFolder() + '/';
        SampleJob::writeJpeg(source);
        // Copies the one source picture to each name and returns the names that failed. The
        // callback's index fits `names` because `photos` is built in the same order; returning
        // true lets the copying go on after a failure.
        const auto take = [&](const QStringList& names) {
            QList<NewPhotos::Files> photos;
            for (const QString& name : names)
                photos << NewPhotos::Files{{{source, pic + name}}, name};
            QStringList failed;
            NoProgress progress;
            NewPhotos::copyFiles(job, photos, progress,
                                 [&](qsizetype i, const std::optional<Failure>& failure) {
                                     if (failure) failed << names[i];
                                     return true;
                                 });
            return failed;
        };
        {
            JobTransaction transaction(job);
            QCOMPARE(take({"P0000001.JPG", "P0000002.JPG"}), QStringList());
            // Sent past the JobTransaction, which still believes that it is open. That is the
            // state after the server has dropped the lock: the rows are gone while the copied
            // files are still there.
            job.GetConnection().execute("ROLLBACK");
            for (const QString& notes : QDir(job.GetPhotoFolder()).entryList({"~files*"}, QDir::Files))
                QVERIFY(QFile::remove(job.GetPhotoFolder() + '/' + notes));
            // Photo 1 reuses a name that this job has already copied to, photo 3 one that it is
            // about to use. Both now have a row and a picture of the colleague's.
            for (const int photo : {1, 3}) {
                const QString name = mdlLXCommon::GetNumberedFileName(u'P', photo);
                others.GetConnection().insert("tPicInfo", {{"PicInfoID", photo}, {"PicFileName", name}});
                Paths::writeFile(pic + name, "theirs");
            }
            QVERIFY_THROWS_EXCEPTION(Failure, take({"P0000003.JPG", "P0000004.JPG"}));
        }
        { JobTransaction next(job); }
        // The block above shows that a new transaction can begin after the failure. Of the job's
        // own pictures, `P0000002.JPG` is gone since no row names it, and `P0000004.JPG` was not
        // left behind; the two that now belong to the colleague keep their content.
        QCOMPARE(QDir(pic).entryList(QDir::Files), QStringList({"P0000001.JPG", "P0000003.JPG"}));
        QCOMPARE(contentOf(pic + "P0000001.JPG") + contentOf(pic + "P0000003.JPG"), "theirstheirs");
    }

    // Notes may come with a stranger's job.
    void clearsUpOnlyWhatNoRowNames() {
        SampleJob sample;
        sample.addPhoto(0);
        const QString photos = sample.folder() + "/PHOTO/";
        const QTemporaryDir elsewhere;
        // The folder is rebuilt by hand so that DRA can be a link leading out of the job.
        QDir(photos).removeRecursively();
        QDir().mkpath(photos + "PIC");
        QVERIFY(QFile::link(elsewhere.path(), photos + "DRA"));
        QDir().mkpath(photos + "PIC/.new1");
        const QStringList files{
            "PIC/P0000001.JPG", "PIC/P0000002.JPG", "PIC/p0000003.jpg", "PIC/.new1/1.JPG", "DRA/a", "other"};
        for (const QString& file : files)
            Paths::writeFile(photos + file, "x");
        // The notes name far more than may be deleted: a picture with a row, a folder, a path with
        // `..`, a file reached through a link, and the database itself by its absolute path. They
        // have no `@` line naming a computer and are acted on all the same.
        Paths::writeFile(
            photos + "~files1.txt",
            (files + QStringList{"PIC/.new1", "PIC/../other", sample.databaseFile()}).join('\n').toUtf8());
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // Only the picture with a row is left. The one in lower case and the hidden `.new1` folder
        // with its content go, as no row names them.
        QCOMPARE(QDir(photos + "PIC").entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot),
                 QStringList{"P0000001.JPG"});
        QVERIFY(QFile::exists(elsewhere.filePath("a")));
        // `other` lies outside the picture folders and stays, although the notes name it twice.
        // The notes themselves are gone once they have been dealt with.
        QCOMPARE(QDir(photos).entryList(QDir::Files), QStringList{"other"});
    }

    // A client for synced folders brings photos and notes before the database. Whatever is deleted here, it
    // deletes at the colleague's, too.
    void leavesAloneWhatAnotherComputerIsTakingIn() {
        SampleJob sample;
        sample.close();
        const QString photos = sample.folder() + "/PHOTO/", notes = photos + "~files1.txt";
        // The first line of the notes, `@` and an id, says which computer is at work. The result
        // is true if the job opens and both the notes and the picture are left, though no row
        // names the picture yet.
        const auto openWith = [&](const QByteArray& computer) {
            Paths::writeFile(photos + "PIC/P0000001.JPG", "x");
            Paths::writeFile(notes, '@' + computer + "\nPIC/P0000001.JPG\n");
            ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
            return job.OpenProjectFile(sample.databaseFile()) && QFile::exists(notes) &&
                   QFile::exists(photos + "PIC/P0000001.JPG");
        };
        QVERIFY(openWith("another"));
        // Computers set up from one disk share the machine id, so the host name has to count too.
        // The second name is this computer's own without its last character, which a comparison of
        // beginnings would take for a match.
        for (const QByteArray& name :
             {QByteArray("another"), QSysInfo::machineHostName().toUtf8().chopped(1)})
            QVERIFY(openWith(QSysInfo::machineUniqueId() + ' ' + name)); // set up from the same disk
        // The counterpart: notes with this computer's own id are its own leftovers and are cleared
        // up.
        QVERIFY(!openWith(ThisComputer::id()));
    }

    // Nothing had come in its place when the program was killed. Photos from media are stored without a size.
    void bringsBackThePictureThatWasGoing() {
        SampleJob sample;
        const int photo = sample.addPhoto(sample.addFolder("土工"));
        sample.database().execute("UPDATE tPicInfo SET PicFileSize = 0 WHERE PicInfoID = ?", {photo});
        sample.close();
        const QString photos = sample.folder() + "/PHOTO/", picture = photos + "PIC/P0000001.JPG";
        // The state after a kill between setting the old picture aside and writing the new one. A
        // note line holds the picture, its set-aside copy and a number, separated by tabs; opening
        // must rename the copy back although the stored size of 0 can't confirm it.
        QVERIFY(QFile::rename(picture, picture + "~1"));
        Paths::writeFile(photos + "~files1.txt",
                         '@' + ThisComputer::id() + "\nPIC/P0000001.JPG\tPIC/P0000001.JPG~1\t123\n");
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QCOMPARE(QDir(photos + "PIC").entryList(QDir::Files), QStringList{"P0000001.JPG"});
    }

    // After a power cut the disk was at another computer first.
    void bringsNoOlderPictureBack() {
        // The size in the photo's row decides which file belongs to it. With 5 stored, the 5 bytes
        // of `newer` fit and stay; with 3, the row still means the 3 bytes of `old`, so the copy
        // is brought back. In both cases the `~1` copy is gone afterwards.
        for (const bool isReplacedSince : {false, true}) {
            SampleJob sample;
            const int photo = sample.addPhoto(sample.addFolder("土工"));
            sample.database().execute("UPDATE tPicInfo SET PicFileSize = ? WHERE PicInfoID = ?",
                                      {isReplacedSince ? 5 : 3, photo});
            sample.close();
            const QString photos = sample.folder() + "/PHOTO/";
            Paths::writeFile(photos + "PIC/P0000001.JPG", "newer");
            Paths::writeFile(photos + "PIC/P0000001.JPG~1", "old");
            Paths::writeFile(photos + "~files1.txt",
                             '@' + ThisComputer::id() + "\nPIC/P0000001.JPG\tPIC/P0000001.JPG~1\t123\n");
            ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
            QVERIFY(job.OpenProjectFile(sample.databaseFile()));
            QCOMPARE(contentOf(photos + "PIC/P0000001.JPG"), isReplacedSince ? "newer" : "old");
            QCOMPARE(QDir(photos + "PIC").entryList(QDir::Files), QStringList{"P0000001.JPG"});
        }
    }

    // What waits to take its place may come with a stranger's job, too.
    void exchangesNothingThroughLinks() {
        const QTemporaryDir elsewhere;
        const QString theirs = elsewhere.filePath("a/b");
        QVERIFY(QDir(elsewhere.path()).mkdir("a"));
        // Three places for the link, each tried with and without the mark that the waiting folder
        // is complete: the waiting folder itself, a folder in it, and the folder in the job that
        // would be exchanged.
        for (const bool isComplete : {false, true})
            for (const char* link : {"/.~new", "/.~new/a", "/a"}) {
                Paths::writeFile(theirs, "x");
                SampleJob sample;
                sample.close();
                const QString waiting = sample.folder() + "/.~new", made = sample.folder() + link;
                QVERIFY(QDir().mkpath(QFileInfo(made).path()));
                // The link leads to `elsewhere` if it replaces the waiting folder and to
                // `elsewhere/a` otherwise, so that `a/b` below the waiting folder or the job
                // always ends at the same outside file.
                QVERIFY(QFile::link(elsewhere.path() + (made == waiting ? "" : "/a"), made));
                // Here the waiting folder is real and holds other content. Moving it into the job
                // through the link at `a` would turn the outside `x` into `y`.
                if (made != waiting && link == QByteArray("/a")) {
                    QVERIFY(QDir().mkpath(waiting + "/a"));
                    Paths::writeFile(waiting + "/a/b", "y");
                }
                if (isComplete) Paths::writeFile(waiting + "/.complete", {});
                ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
                QVERIFY(job.OpenProjectFile(sample.databaseFile()));
                QVERIFY2(contentOf(theirs) == "x", link);
                // If the waiting folder is the link, the mark was written into `elsewhere`, which
                // all rounds share. It must not be there in the next one.
                QFile::remove(elsewhere.filePath(".complete"));
            }
    }

    // The program died in a transaction that had replaced each file twice.
    void bringsBackWhatWasThereFirst() {
        SampleJob sample;
        sample.addPhoto(0);
        sample.close();
        const QString photos = sample.folder() + "/PHOTO/";
        // The first picture existed before and was replaced twice, so `~1` holds the content from
        // before the transaction and `~2` only a stage of it. The second picture has an empty
        // middle column in its first line: nothing was there before, so `newer` and its copy `~3`
        // must both go. Taking the latest copy instead of the earliest would bring back `second`
        // and `new`.
        for (const auto& [name, content] : std::initializer_list<std::pair<const char*, const char*>>{
                 {"PIC/P0000001.JPG~1", "first"},
                 {"PIC/P0000001.JPG~2", "second"},
                 {"PIC/P0000001.JPG", "third"},
                 {"PIC/P0000007.JPG~3", "new"},
                 {"PIC/P0000007.JPG", "newer"},
                 {"~files1.txt", "PIC/P0000001.JPG\tPIC/P0000001.JPG~1\t5\n"
                                 "PIC/P0000001.JPG\tPIC/P0000001.JPG~2\t5\n"
                                 "PIC/P0000007.JPG\t\t5\n"
                                 "PIC/P0000007.JPG\tPIC/P0000007.JPG~3\t5\n"}})
            Paths::writeFile(photos + name, content);
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QCOMPARE(contentOf(photos + "PIC/P0000001.JPG"), "first");
        QCOMPARE(QDir(photos + "PIC").entryList(QDir::Files), QStringList{"P0000001.JPG"});
    }

    // Two programs have one job open and each remembers photos and folders by number. Because
    // numbers are given out again, a number that `a` remembers may by now mean something that `b`
    // has made, and writing to it would hit the wrong photo.
    void anotherProgramsPhotosAreSafe() {
        SampleJob sample;
        const int folder = sample.addFolder("A"), other = sample.addFolder("B");
        for (int i = 0; i < 3; ++i)
            sample.addPhoto(folder, QString::number(i + 1));
        sample.close();
        ProjectDatabase a(ProjectDatabase::Owner::MainProgram), b(ProjectDatabase::Owner::MainProgram);
        QVERIFY(a.OpenProjectFile(sample.databaseFile()) && b.OpenProjectFile(sample.databaseFile()));
        QVERIFY(!a.ChangesOfOthers());
        const PicInfo3 source = mdlLXDBPicInfoData::GetPicInfo(b, 1);

        // The number of a deleted photo and that of a deleted folder are given to new ones.
        QCOMPARE(DeletePhotos(b, {3}, false).photos, QList<int>{3});
        // Photo 3 was the last, so its number is free and the new photo gets it. The same happens
        // with the number of folder B below.
        QCOMPARE(AddPhotoRecord(b, source, folder), 3);
        NoProgress progress;
        PhotoFolders::DeleteFolder(b, other, progress);
        QCOMPARE(JobFolders::Add(b.RequireConnection(), 0, "C"), other);

        // Photo 2 is still the one that `a` knows and is deleted. Photo 3 is now another photo: it
        // is left out and reported in `failure`, without undoing the deletion of 2.
        const DeletedPhotos deleted = DeletePhotos(a, {2, 3}, false);
        QCOMPARE(deleted.photos, QList<int>{2});
        QVERIFY(deleted.failure && deleted.failure->description().contains("ほかのパソコン"));
        for (const PhotoItem item : {PhotoItem::PicFileTitle, PhotoItem::PicInfoNote})
            QVERIFY_EXCEPTION_THROWN(mdlLXDBPicInfoData::SetItem(a, 3, item, "typed for another"), Failure);
        // The folder number is guarded just as the photo number is: nothing may be added or moved
        // to a folder that has been replaced under the same number.
        QVERIFY_EXCEPTION_THROWN(AddPhotoRecord(a, source, other), Failure);
        QVERIFY_EXCEPTION_THROWN(PhotoFolders::MovePhotos(a, {1}, other), Failure);
        QVERIFY(mdlLXDBPicInfoData::SetItem(a, 1, PhotoItem::PicFileTitle, "of the same photo"));
        // Seen from `b`, photo 2 is gone and its own new photo 3 has survived all that `a` tried.
        QCOMPARE(JobFolders::GetFolderPhotoIDs(b.RequireConnection(), folder), (QList<int>{1, 3}));

        // The windows load again: the new photo is a photo like any other.
        const auto gone = a.ChangesOfOthers();
        QVERIFY(gone);
        QCOMPARE(gone->photos, QList<int>{3});
        QCOMPARE(gone->folders, QList<int>{other});
        // Asking for the changes doesn't settle them. Only this call makes the new photo and
        // folder acceptable for writing, so it belongs after the windows have loaded again.
        a.ChangesOfOthersSeen();
        QVERIFY(mdlLXDBPicInfoData::SetItem(a, 3, PhotoItem::PicFileTitle, "typed for it"));
        // The result names both folders whose content changed, the one left and the one entered.
        QCOMPARE(PhotoFolders::MovePhotos(a, {1}, other), (QList<int>{folder, other}));
        QVERIFY(!a.ChangesOfOthers());
        // The other direction: `b` hears of the photo that `a` deleted, but not of its own
        // changes.
        QCOMPARE(b.ChangesOfOthers()->photos, QList<int>{2});
    }

    // While a colleague takes in photos, one after the other, on a server that takes its time.
    void waitsForOneTurnOfOthers() {
        SampleJob sample;
        const int photo = sample.addPhoto(sample.addFolder("A"));
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // Called while another program holds the lock. Its pause of 30 ms is longer than the
        // colleague's turn of 20 ms, so a writer that simply slept and tried again could keep
        // missing the short gaps between turns.
        job.WhenOthersWrite([] { QThread::msleep(30); });
        // Both are declared before the thread that uses them, so they outlive it.
        std::atomic<int> turns = 0;
        std::atomic<bool> isDone = false;
        std::jthread colleague([&] {
            const Database database = Database::open(sample.databaseFile());
            for (; !isDone; ++turns) {
                Transaction transaction(database);
                database.execute("UPDATE tPicInfoFolder SET Namae = ?", {int(turns)});
                QThread::msleep(20);
                transaction.commit();
            }
        });
        // Declared after the thread, so it is destroyed first and ends the loop before the jthread
        // joins. Without it, a failed check, which returns early, would wait forever.
        const auto end = qScopeGuard([&] { isDone = true; });
        // The measurement is worth something only once the colleague's thread is really writing.
        QTRY_VERIFY(turns > 0);
        for (int i = 0; i < 10; ++i) {
            const int before = turns;
            QVERIFY(mdlLXDBPicInfoData::SetItem(job, photo, PhotoItem::PicFileTitle, QString::number(i)));
            // Counts the colleague's commits during a single write. A limit of 3 leaves some room
            // for timing and still fails if the write waits for many turns.
            QVERIFY2(turns - before <= 3, qPrintable(QString::number(turns - before)));
        }
    }

    void photosWithoutFolderComeBack() {
        SampleJob sample;
        const int folder = sample.addFolder("A");
        // One photo each in a real folder, in folder 99, which doesn't exist, in 0, in -1 and in
        // -7.
        const QList<int> photos{sample.addPhoto(folder), sample.addPhoto(99), sample.addPhoto(0),
                                sample.addPhoto(-1), sample.addPhoto(-7)};
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // The photo that was in folder 0 comes first, followed by the strays from -7 and 99. The
        // one in -1 isn't moved: that number has a meaning of its own, as asksTheFolderTree shows.
        QCOMPARE(JobFolders::GetFolderPhotoIDs(job.RequireConnection(), 0),
                 (QList<int>{photos[2], photos[4], photos[1]}));
        QCOMPARE(JobFolders::GetFolderPhotoIDs(job.RequireConnection(), folder), photos.first(1));
        // One notice covers both moved photos. The second opening has none, because the move was
        // stored.
        QCOMPARE(job.TakeNotices().size(), 1);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QVERIFY(job.TakeNotices().isEmpty());
    }

    void opensAJobAlone() {
        SampleJob sample;
        sample.fill();
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        job.OpenAlone(sample.databaseFile());
        // While the job is held alone, another connection can't even be opened, though the holder
        // itself may write.
        QVERIFY_EXCEPTION_THROWN(Database::open(sample.databaseFile()), Failure);
        {
            JobTransaction transaction(job);
            job.GetConnection().execute("UPDATE tPicInfo SET PicInfoID = PicInfoID + 100");
            transaction.commit();
        }
        job.CloseProjectDatabase(false);
        {
            const Database other = Database::open(sample.databaseFile());
            // The reverse: one other connection is enough to make opening alone fail, and the
            // object stays closed.
            QVERIFY_EXCEPTION_THROWN(job.OpenAlone(sample.databaseFile()), Failure);
            QVERIFY(!job.IsDatabaseOpen());
        }
        // A colleague's job: he has it open, and may write; here it is only read, in one state.
        const Database writer = Database::open(sample.databaseFile());
        // The writer opened the file beforehand and keeps its right to write; only `job`, which
        // opens it now, finds it read-only.
        QFile::setPermissions(sample.databaseFile(), QFile::ReadOwner);
        job.OpenAlone(sample.databaseFile());
        QVERIFY(job.IsReadOnly());
        // Opening alone on a read-only file still holds others off writing. Once it is closed, the
        // same statement deletes the 7 photos of the filled sample.
        QVERIFY_EXCEPTION_THROWN(writer.execute("DELETE FROM tPicInfo"), Failure);
        job.CloseProjectDatabase(false);
        QFile::setPermissions(sample.databaseFile(), QFile::ReadOwner | QFile::WriteOwner);
        QCOMPARE(writer.execute("DELETE FROM tPicInfo"), 7);
    }

    void closingCommits() {
        SampleJob sample;
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // Two levels are begun and only one is committed, so a transaction is still open when the
        // job closes. Closing must store the new folder instead of dropping it.
        QVERIFY(job.BeginTransaction() && job.BeginTransaction());
        job.GetConnection().insert("tPicInfoFolder", {{"Namae", "土工"}});
        QVERIFY(job.CommitTransaction());
        job.CloseProjectDatabase(false);
        QCOMPARE(sample.database().text("SELECT Namae FROM tPicInfoFolder"), "土工");
    }

    // A photo in a deep folder names its class folder in an older column, which each opening sets right. That
    // can wait while another person's import holds the job.
    void opensBesideAWriter() {
        SampleJob sample;
        sample.addPhoto(sample.addFolder("土工"));
        // A wrong value in the older column: the folder's number is 1. It gives the next opening
        // something to set right.
        sample.database().execute("UPDATE tPicInfo SET FolderID1 = 7");
        // Holds the write lock on the sample's own connection. Opening must neither fail, nor tell
        // the user, nor fall back to read-only; the correction is simply left to the opening after
        // the commit.
        Transaction import(sample.database());
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QVERIFY(m_told.isEmpty() && !job.IsReadOnly());
        import.commit();
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QCOMPARE(job.GetConnection().number("SELECT FolderID1 FROM tPicInfo"), 1);
    }

    // Two people have the job open; what one sets isn't undone when the other closes.
    void settingsOfOthersStay() {
        SampleJob sample;
        sample.close();
        ProjectDatabase first(ProjectDatabase::Owner::MainProgram),
            second(ProjectDatabase::Owner::MainProgram);
        QVERIFY(first.OpenProjectFile(sample.databaseFile()) &&
                second.OpenProjectFile(sample.databaseFile()));
        second.SetStandardSettings({0, 15, 14});
        second.SetCurrentDataFlags({1, 0});
        DataOptions options = second.GetDataOptions();
        options.FolderNote = 0;
        second.SetDataOptions(options);
        // `second` closes before `first`, which read its settings before they were changed. If
        // `first` wrote back what it remembers, the checks below would find the old values.
        second.CloseProjectDatabase(true);
        first.CloseProjectDatabase(true);

        QVERIFY(first.OpenProjectFile(sample.databaseFile()));
        QCOMPARE(first.GetStandardSettings().IndexD, 15);
        QCOMPARE(first.GetCurrentDataFlags().ConvertCurrentOff, 1);
        QCOMPARE(first.GetDataOptions().FolderNote, 0);
        // Both closings are counted, so neither overwrote the other's count.
        QCOMPARE(first.GetDataOptions().CompactCount, 2);
    }

    void compactionOnRequestRepairs() {
        SampleJob sample;
        sample.addPhotos(0, 200);
        sample.close();
        QFile file(sample.databaseFile());
        QVERIFY(file.open(QIODevice::ReadWrite));
        // Finds a title in the raw file and rounds down to the start of its page by integer
        // division: position 10000 gives 10000 / 4096 * 4096 = 8192. Filling that whole page with
        // 0xFF loses the rows on it but not the rest of the table.
        const qsizetype place = file.readAll().indexOf("写真100") / 4096 * 4096;
        file.seek(place);
        file.write(QByteArray(4096, '\xff'));
        file.close();
        const QByteArray damaged = contentOf(sample.databaseFile());

        // Compaction alone refuses a damaged file and leaves it as it was. Repair changes the
        // file, but returns the path of a copy with the damaged bytes.
        QVERIFY(!CompactDatabaseFile(sample.databaseFile(), true));
        QCOMPARE(contentOf(sample.databaseFile()), damaged);
        QCOMPARE(contentOf(RepairDatabaseFile(sample.databaseFile())), damaged);
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // Photos without their texts still have their pictures and folders: indexes hold them.
        QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), -2), 200);
        const int whole =
            job.RequireConnection().number("SELECT count(*) FROM tPicInfo WHERE PicFileTitle <> ''");
        // The titles on the overwritten page are lost, so fewer than 200 are left, but with only
        // one page hit more than 150 must survive.
        QVERIFY(whole > 150 && whole < 200);
    }

    // It would look like a job without folders, and nobody would offer the repair.
    void aJobWithUnreadableFoldersDoesNotOpen() {
        SampleJob sample;
        sample.addPhotos(sample.addFolder("土工"), 2);
        // SQLite counts pages from 1, hence `page - 1` for the position: page 3 begins at byte
        // 8192. Overwriting the root page makes the whole folder table unreadable.
        const int page =
            sample.database().number("SELECT rootpage FROM sqlite_master WHERE name = 'tPicInfoFolder'");
        sample.close();
        QFile file(sample.databaseFile());
        QVERIFY(file.open(QIODevice::ReadWrite) && file.seek(qint64(page - 1) * 4096));
        file.write(QByteArray(4096, '\xff'));
        file.close();

        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY_EXCEPTION_THROWN(job.OpenProjectFile(sample.databaseFile()), Failure);
        QVERIFY(!job.IsDatabaseOpen());
        RepairDatabaseFile(sample.databaseFile());
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // The folder is lost for good, so after the repair its two photos turn up in folder 0.
        QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), 0), 2);
    }

    // In a small job the descriptions of the tables themselves may lie where the file ends too early.
    void repairNeedsNoWholeListOfTables() {
        // The file is cut to this share of its size. At 30 percent no photo is left, but the
        // repaired file must still open as a job; at 50 and 95 percent all 16 are found.
        for (const int percent : {30, 50, 95}) {
            SampleJob sample;
            sample.addPhotos(0, 16);
            sample.close();
            const QString file = sample.databaseFile();
            QVERIFY(QFile::resize(file, QFileInfo(file).size() * percent / 100));
            QVERIFY(!RepairDatabaseFile(file).isEmpty()); // what was damaged is kept
            ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
            QVERIFY(job.OpenProjectFile(file));
            // The photos lie behind the first third.
            QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), -2), percent == 30 ? 0 : 16);
        }
    }

    void repairTellsOfABackupWhenNothingIsLeft() {
        SampleJob sample;
        sample.close();
        KeepDatedBackup(sample.databaseFile());
        // SQLite takes a file of 0 bytes for a valid database without tables, so the opening code
        // has to recognise this damage by itself.
        QVERIFY(QFile::resize(sample.databaseFile(), 0));
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QString told;
        try {
            job.OpenProjectFile(sample.databaseFile());
        } catch (const Failure& failure) {
            told = failure.description();
        }
        QVERIFY(told.contains("壊れて")); // not an old one
        // With nothing to rescue, repair throws as well, and its text names the dated backup made
        // above, so the user knows what to go back to. The empty file stays as it is.
        try {
            RepairDatabaseFile(sample.databaseFile());
        } catch (const Failure& failure) {
            told = failure.description();
        }
        QVERIFY2(told.contains(backupsOf(sample).value(0)), qPrintable(told));
        QCOMPARE(QFileInfo(sample.databaseFile()).size(), 0);
    }

    // In a shared folder the others would be locked out.
    void compactionKeepsTheGroup() {
        if (getuid() != 0) QSKIP("Only an administrator can try this with any group.");
        SampleJob sample;
        sample.close();
        const QByteArray file = QFile::encodeName(sample.databaseFile());
        // An owner of -1 leaves the owner unchanged, so only the group is set. Mode 0664 lets that
        // group write, which a newly written file would not get by itself.
        QVERIFY(::chown(file, uid_t(-1), 2345) == 0 && ::chmod(file, 0664) == 0);
        QVERIFY(CompactDatabaseFile(sample.databaseFile(), true));
        struct stat now {};
        QVERIFY(::stat(file, &now) == 0);
        // The mask drops the bits for the file type and keeps the permissions.
        QCOMPARE(std::pair(now.st_gid, now.st_mode & 0777), std::pair(2345u, 0664u));
    }

    void asksTheFolderTree() {
        SampleJob sample;
        // Rows go in directly, since the tree needs shapes such as skipped levels and a parent
        // that doesn't exist.
        const auto add = [&](int id, int parent, int level, const char* name, int viewNo = 1) {
            sample.database().insert("tPicInfoFolder", {{"FolderID", id},
                                                        {"ParentID", parent},
                                                        {"Level", level},
                                                        {"Namae", name},
                                                        {"ViewNo", viewNo}});
        };
        add(1, 0, 1, "工事", 2);
        add(2, 0, 1, "測量", 1);
        add(3, 1, 2, "土工");
        add(4, 3, 6, "skips levels");
        add(5, 4, 7, "");
        add(6, 5, 8, "3層");
        add(7, 99, 3, "lost");
        add(8, 3, 2, "not below its parent");
        const auto photo = [&](int folder, const char* key = "") {
            return sample.addPhoto(folder, {}, {{"KeyFlags", key}});
        };
        // A braced list is evaluated from left to right, so the photos get the numbers 1 to 5 in
        // the order written. The later checks rely on this.
        QCOMPARE((QList<int>{photo(3), photo(0, "1"), photo(-1, "1"), photo(2), photo(3, "1")}),
                 (QList<int>{1, 2, 3, 4, 5}));
        sample.close();

        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        using Ids = QList<int>;
        // -2 stands for the whole job: 0 and -1 come first, then the folders depth first, siblings
        // by ViewNo, so 2 comes before 1. Folder 7, whose parent doesn't exist, and folder 8,
        // whose level isn't deeper than its parent's, are left out.
        QCOMPARE(JobFolders::GetFolderTreeIDs(job.RequireConnection(), -2), (Ids{0, -1, 2, 1, 3, 4, 5, 6}));
        QCOMPARE(JobFolders::GetFolderTreeIDs(job.RequireConnection(), 1), (Ids{1, 3, 4, 5, 6}));
        QCOMPARE(JobFolders::GetFolderTreeIDs(job.RequireConnection(), 4), (Ids{4, 5, 6}));
        for (const int id : {0, -1, 50})
            QCOMPARE(JobFolders::GetFolderTreeIDs(job.RequireConnection(), id), Ids());
        // Photos follow the order of the folders: 2 from folder 0, 3 from -1, 4 from folder 2,
        // then 1 and 5 from folder 3.
        QCOMPARE(JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), -2), (Ids{2, 3, 4, 1, 5}));
        QCOMPARE(JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), 0), Ids{2});
        QCOMPARE(JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), -1), Ids());
        QCOMPARE(JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(), 1), (Ids{1, 5}));
        QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), -2), 5);
        QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), -1, true), 1);
        QCOMPARE(JobFolders::GetFolderLevel(job.RequireConnection(), 5), 7);
        // The second number is the level wanted on the way up from the folder. Folder 3 has folder
        // 1 at level 1 and nothing at level 5; folder 7 can't be followed upwards, so it gives an
        // empty name too.
        QCOMPARE(JobFolders::GetFolderName(job.RequireConnection(), 3, 1), "工事");
        QCOMPARE(JobFolders::GetFolderName(job.RequireConnection(), 3, 5), "");
        QCOMPARE(JobFolders::GetFolderName(job.RequireConnection(), 7, 1), "");
        // The way down to folder 6 is 1, 3, 4, 5, 6. The folders at levels 1 and 2 don't appear,
        // and 5, whose name is empty, adds no blank line.
        QCOMPARE(JobFolders::GetFolderNoteNames(job.RequireConnection(), 6), "skips levels\r\n3層");
        // From folder 6 the answer lies three steps up: 5 and 4 are at levels 7 and 6, and 3 at
        // level 2 is the first class folder. An unknown folder gives 0.
        QCOMPARE(JobFolders::GetClassFolderID(job.RequireConnection(), 6), 3);
        QCOMPARE(JobFolders::GetClassFolderID(job.RequireConnection(), 99), 0);
    }

    void titleFollowsTheStandard() {
        SampleJob sample;
        sample.database().insert("tManageInfo", {{"ID", 1}, {"KojiName", "護岸工事"}});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        // These settings choose which table and wording count. With the first set the title comes
        // from KojiName; with the second that name isn't used, so the title passed in by the
        // caller is returned and the caption changes.
        job.SetStandardSettings({20, 0, 14});
        QCOMPARE(job.GetProjectTitle("無題"), "護岸工事");
        QCOMPARE(job.GetStandardName(), "工事完成図書の電子納品要領(案) 平成20年5月 国土交通省");
        job.SetStandardSettings({0, 15, 14});
        QCOMPARE(job.GetProjectTitle("無題"), "無題");
        QCOMPARE(job.GetManageInfoCaption(), "業務情報");
    }

    // Two switches can turn conversion off: a flag stored in the job and a setting of the program.
    // The job's flag counts only while the job is open, so closing it turns conversion on again,
    // but the flag is still 1 at the next opening.
    void automaticConversion() {
        SampleJob sample;
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QVERIFY(job.IsAutoConvertEnabled());
        job.SetCurrentDataFlags({1, 0});
        QVERIFY(!job.IsAutoConvertEnabled());
        job.CloseProjectDatabase(false);
        QVERIFY(job.IsAutoConvertEnabled());
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvert", "0");
        QVERIFY(!job.IsAutoConvertEnabled());
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QCOMPARE(job.GetCurrentDataFlags().ConvertCurrentOff, 1);
    }
};

// Q_OBJECT stands in a source file here, not in a header, so the code that moc generates has to be
// included at the end, after the class is complete.
QTEST_MAIN(tst_ProjectDatabase)
#include "tst_ProjectDatabase.moc"
