// A mirror never loses the last copy of a photo, whatever has become of the job.
#include "BackupLog.h"
#include "Failure.h"
#include "FileExchange.h"
#include "JobCompaction.h"
#include "JobId.h"
#include "JobMirror.h"
#include "Paths.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basFileTime.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTest>

using JobMirror::Leftovers;

// Runs JobMirror::update on sample jobs again and again, with a loss, a move or damage between the
// runs, and compares the mirror with what it held before. The messages that a run returns matter
// as much as the files: an empty list means there was nothing to tell the user. The mirror bears
// the name of the job's folder, and where that place isn't the job's to use, a new one with "-1"
// or "-2" begins beside it. Many tests therefore count the folders, and run twice to see that a
// job finds its own mirror again.
class tst_JobMirror : public QObject {
    Q_OBJECT

private:
    // Replaced by init() before each test, which also deletes the folder of the test before, so no
    // test finds another's mirrors.
    std::unique_ptr<QTemporaryDir> m_backups;

    QStringList mirror(const QString& job, Leftovers leftovers = Leftovers::Remove) {
        NoProgress progress;
        return JobMirror::update(job, m_backups->path(), leftovers, progress);
    }

    // The first place that a mirror can have. Those with a number at the end have to be named by
    // the test.
    QString place(const SampleJob& job) const {
        return m_backups->filePath(QFileInfo(job.folder()).fileName());
    }

    // Sorted by name, so an index such as photos[1] means the same file in the job and in the
    // mirror.
    static QStringList photosIn(const QString& job) {
        return QDir(job + "/PHOTO/PIC").entryList(QDir::Files, QDir::Name);
    }

    // WriteOnly empties an existing file first, so this replaces content as well as making files.
    // A failed check leaves only this helper: the test is marked as failed but runs on.
    static void write(const QString& path, const QByteArray& content) {
        QFile file(path);
        QVERIFY(file.open(QIODevice::WriteOnly));
        QCOMPARE(file.write(content), content.size());
    }

    // What a drive that counts in two seconds makes of it.
    static void shiftTime(const QString& path, int seconds) {
        // ReadWrite, because WriteOnly would empty the file, and setFileTime needs it open.
        QFile file(path);
        QVERIFY(file.open(QIODevice::ReadWrite));
        const QDateTime time = basFileTime::LastWrite(path).addSecs(seconds);
        QVERIFY(file.setFileTime(time, QFileDevice::FileModificationTime));
    }

    // A page of photos.
    static void damage(const QString& database) {
        QFile file(database);
        QVERIFY(file.open(QIODevice::ReadWrite));
        const QByteArray content = file.readAll();
        // Rounds down to the start of a block of 4096 bytes: a name found at 10000 gives 2 * 4096
        // = 8192. If the name is missing, -1 / 4096 gives 0, and the check below fails, as it does
        // for the first block, which holds the header of the database.
        const qint64 at = content.lastIndexOf("P0000040.JPG") / 4096 * 4096;
        QVERIFY(at > 0 && file.seek(at));
        // Overwrites in place, so the size of the file stays the same.
        file.write(QByteArray(4096, 'x'));
    }

private slots:
    void init() { m_backups = std::make_unique<QTemporaryDir>(); }

    void copiesWhatHasChanged() {
        SampleJob job;
        job.fill();
        JobId::ensure(job.database());
        // A thumbnail among the photos: the mirror is expected to have all files of this folder
        // but this one.
        write(job.folder() + "/PHOTO/PIC/P0000001.TNM", "thumbnail");
        QDir(job.folder()).mkdir("style");
        write(job.folder() + "/style/Klblstl.ztd", "labels");
        QCOMPARE(mirror(job.folder()), QStringList()); // while the job is open here
        QStringList photos = photosIn(job.folder());
        photos.removeAll("P0000001.TNM");
        QCOMPARE(photosIn(place(job)), photos);
        QVERIFY(QFile::exists(place(job) + "/style/Klblstl.ztd"));
        QCOMPARE(Database::open(place(job) + "/Photo.lxg").number("SELECT COUNT(*) FROM tPicInfo"), 7);

        const QString kept = place(job) + "/PHOTO/PIC/" + photos[0],
                      stale = place(job) + "/PHOTO/PIC/" + photos[1];
        // One second is within what a coarse drive makes of a time, so this file must count as
        // unchanged. The 100 seconds below are not, so that file must be copied again.
        shiftTime(kept, 1);
        const QDateTime time = basFileTime::LastWrite(kept);
        shiftTime(stale, -100);
        // A change of the database that neither its size nor, within two seconds, its time tells.
        job.database().execute("UPDATE tPicInfo SET PicFileTitle = '完了' WHERE PicInfoID = 1");
        QCOMPARE(mirror(job.folder()), QStringList());
        QCOMPARE(basFileTime::LastWrite(kept), time); // not copied again
        // Compared in whole seconds, as a copy needn't keep the fractions.
        QCOMPARE(QFileInfo(stale).lastModified().toSecsSinceEpoch(),
                 QFileInfo(job.folder() + "/PHOTO/PIC/" + photos[1]).lastModified().toSecsSinceEpoch());
        QCOMPARE(Database::open(place(job) + "/Photo.lxg")
                     .text("SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = 1"),
                 "完了");
    }

    void followsDeletionsOnly() {
        SampleJob job;
        job.fill();
        JobId::ensure(job.database());
        mirror(job.folder());
        const QStringList photos = photosIn(place(job));

        QFile::remove(job.folder() + "/PHOTO/PIC/" + photos[0]); // deleted by the user
        // The missing record is what makes the first photo a deletion. The second keeps its
        // record, so its missing file is a loss, and the mirror has to hold on to the copy.
        job.database().execute("DELETE FROM tPicInfo WHERE PicFileName = ?", {photos[0]});
        QFile::remove(job.folder() + "/PHOTO/PIC/" + photos[1]); // lost
        // With Keep even the deleted photo stays in the mirror, and one message is returned. The
        // run with Remove then takes away photos[0] alone, which leaves photos.mid(1).
        QCOMPARE(mirror(job.folder(), Leftovers::Keep).size(), 1);
        QCOMPARE(photosIn(place(job)), photos);
        QVERIFY(mirror(job.folder()).value(0).contains("1 件"));
        QCOMPARE(photosIn(place(job)), photos.mid(1));

        const QTemporaryDir elsewhere; // whose files aren't the job's
        const QString moved = elsewhere.filePath("PHOTO");
        // PHOTO is now a link to a folder elsewhere. The run must complain, take over nothing from
        // there, and not treat the job's photos as deleted either.
        QVERIFY(QDir().rename(job.folder() + "/PHOTO", moved) && QFile::link(moved, job.folder() + "/PHOTO"));
        write(moved + "/PIC/private.jpg", "x");
        QVERIFY(!mirror(job.folder()).isEmpty());
        QCOMPARE(photosIn(place(job)), photos.mid(1));
        // Takes away the link only, so the job has no PHOTO at all. That too must not empty the
        // mirror.
        QVERIFY(QFile::remove(job.folder() + "/PHOTO"));
        QVERIFY(!mirror(job.folder()).isEmpty());
        QCOMPARE(photosIn(place(job)), photos.mid(1));
        job.close();
        QVERIFY(QDir().rename(job.folder(), job.folder() + "x")); // as when its drive was pulled out
        // A job that isn't there is a failure, not a job without photos.
        QVERIFY_THROWS_EXCEPTION(Failure, mirror(job.folder()));
        QVERIFY(QDir().rename(job.folder() + "x", job.folder()));
        QCOMPARE(photosIn(place(job)), photos.mid(1));
    }

    void leavesBackupsAlone() {
        SampleJob job;
        job.fill();
        JobId::ensure(job.database());
        const QString set = place(job);
        QVERIFY(mirror(job.folder()).isEmpty()); // as good as a backup
        BackupLog log;
        // The log names the mirror's folder as its backup. From here on the folder must be left as
        // it is, although the job made it as a mirror.
        log.folder = QFileInfo(set).fileName();
        log.write(m_backups->path());
        // The job has no such file, so a run that still took the folder for its mirror would
        // remove it. Instead the next one has to begin "-1".
        write(set + "/PHOTO/PIC/P0009999.JPG", "deleted since");
        QVERIFY(mirror(job.folder()).isEmpty());
        QVERIFY(QFile::exists(set + "/PHOTO/PIC/P0009999.JPG") && QFile::exists(set + "-1/Photo.lxg"));
    }

    // After a renumbering every file holds another photo. The user closes the program before all is copied.
    void showsEachTitleWithItsPicture() {
        class GivesUp final : public Progress {
            // Returns false as soon as the share reaches 1, which gives up at the very end of the
            // run, when new files are waiting but not yet in place.
            bool step(double share, const QString&, const QString&) override { return share < 1; }
        } user;
        SampleJob job;
        job.fill();
        JobId::ensure(job.database());
        mirror(job.folder());
        const QString a = job.folder() + "/PHOTO/PIC/P0000001.JPG",
                      b = job.folder() + "/PHOTO/PIC/P0000002.JPG";
        // The extra bytes make this a picture that the mirror has nowhere yet, so it can't be
        // mistaken for the old content of either file.
        const QByteArray pictureA = Paths::readFile(a), pictureB = Paths::readFile(b) + "longer";
        write(a, pictureB);
        write(b, pictureA);
        job.database().execute("UPDATE tPicInfo SET PicFileTitle = 'B' WHERE PicInfoID = 1");
        JobMirror::update(job.folder(), m_backups->path(), Leftovers::Remove, user);
        const auto copy = std::make_unique<QTemporaryDir>(); // opening a mirror changes it
        // Copies hidden files too, so what the broken run left waiting comes along. The mirror
        // itself stays unopened for the second half of the test.
        QCOMPARE(QProcess::execute("cp", {"-r", place(job), copy->path()}), 0);
        const QString opened = copy->filePath(QFileInfo(job.folder()).fileName());
        ProjectDatabase backup(ProjectDatabase::Owner::Library);
        QVERIFY(backup.OpenProjectDatabase(opened, {}));
        // Title and picture must be of the same state. As the exchange wasn't completed, opening
        // the copy shows the old title with the old picture and clears away what was waiting.
        QVERIFY(backup.GetConnection().text("SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = 1") != "B");
        QCOMPARE(Paths::readFile(opened + "/PHOTO/PIC/P0000001.JPG"), pictureA);
        QVERIFY(!QFileInfo::exists(FileExchange::placeOf(opened)));

        const QString waiting = FileExchange::placeOf(place(job), "PHOTO/PIC/P0000001.JPG");
        // Left from some earlier run, with content that fits neither job nor mirror. The next run
        // must not put it in place just because it is waiting there: P0000003.JPG has to end up as
        // the job has it.
        write(FileExchange::placeOf(place(job), "PHOTO/PIC/P0000003.JPG"), "of another day");
        QVERIFY(QFileInfo::exists(waiting));
        QCOMPARE(mirror(job.folder()), QStringList());
        QCOMPARE(Paths::readFile(place(job) + "/PHOTO/PIC/P0000001.JPG"), pictureB);
        QCOMPARE(Paths::readFile(place(job) + "/PHOTO/PIC/P0000003.JPG"),
                 Paths::readFile(job.folder() + "/PHOTO/PIC/P0000003.JPG"));
        QVERIFY(!QFileInfo::exists(FileExchange::placeOf(place(job))));
    }

    void keepsTheLastSoundCopies() {
        SampleJob job;
        job.fill();
        // Enough photos for the database to contain P0000040.JPG, by which damage() finds its
        // place.
        job.addPhotos(1, 50);
        JobId::ensure(job.database());
        mirror(job.folder());
        const QString copy = place(job) + "/Photo.lxg", photo = "/PHOTO/PIC/P0000001.JPG";
        const QByteArray database = Paths::readFile(copy), picture = Paths::readFile(place(job) + photo);
        // Record and file of photo 2 both go, which in a sound job is a deletion that the mirror
        // follows. Here the database is damaged afterwards, so the copy has to stay.
        job.database().execute("DELETE FROM tPicInfo WHERE PicInfoID = 2");
        job.close();
        QVERIFY(QFile::remove(job.folder() + "/PHOTO/PIC/P0000002.JPG"));
        // Empties the photo. An empty file must not replace the good copy, and the message has to
        // name it.
        write(job.folder() + photo, {});
        damage(job.databaseFile());
        const QString told = mirror(job.folder()).join(u'\n');
        QVERIFY2(told.contains("最適化/修復") && told.contains("P0000001.JPG"), qPrintable(told));
        QCOMPARE(Paths::readFile(copy), database);
        QCOMPARE(Paths::readFile(place(job) + photo), picture);
        QVERIFY(QFileInfo::exists(place(job) + "/PHOTO/PIC/P0000002.JPG"));
        QVERIFY(!QFileInfo::exists(FileExchange::placeOf(place(job))));

        // A repair saves only what can be read: the old mirror stays, and a new one begins beside it.
        shiftTime(copy, -10);
        // The repair reports losses. The repaired database is readable again, but has to go to a
        // new mirror so that the last sound copy isn't overwritten with less.
        QVERIFY(!RepairDatabaseFile(job.databaseFile()).isEmpty());
        write(job.folder() + photo, picture);
        QVERIFY(mirror(job.folder()).join(u'\n').contains(place(job) + "-1"));
        QCOMPARE(mirror(job.folder()), QStringList());
        // Nearly 28 hours back. The older time must lead neither back to the first mirror nor to a
        // third one, hence the count of 2 at the end.
        shiftTime(job.databaseFile(), -100'000); // an older state comes in its place
        QCOMPARE(mirror(job.folder()), QStringList());
        QCOMPARE(Paths::readFile(copy), database);
        QCOMPARE(QDir(m_backups->path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size(), 2);
    }

    void copiesWhatIsDamagedRatherThanNothing() {
        SampleJob job;
        job.fill();
        job.addPhotos(1, 50);
        JobId::ensure(job.database());
        job.close();
        damage(job.databaseFile());
        // Unlike in the test before, there is no sound copy to protect, so the damaged database is
        // copied along with the message.
        QVERIFY(mirror(job.folder()).value(0).contains("最適化/修復"));
        job.database().execute("UPDATE tManageInfo SET KojiName = '護岸'"); // the user goes on all the same
        QVERIFY(mirror(job.folder()).value(0).contains("最適化/修復"));
        // The database has changed since and is still damaged, yet the job goes on with the same
        // mirror.
        QCOMPARE(QDir(m_backups->path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size(), 1);
        QCOMPARE(photosIn(place(job)), photosIn(job.folder()));
    }

    // One that can't be looked at isn't another job's for that reason; of a damaged one it can't be told.
    void asksWhoseItIs() {
        SampleJob job;
        job.fill();
        JobId::ensure(job.database());
        mirror(job.folder());
        const auto mirrors = [&] {
            return QDir(m_backups->path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size();
        };
        {
            // Held exclusively, the mirror's database can't be read, so whose it is stays unknown
            // for the moment. The run has to fail rather than begin another mirror; the lock ends
            // with the block.
            const Database alone = Database::open(place(job) + "/Photo.lxg", Database::Mode::Exclusive);
            QVERIFY_THROWS_EXCEPTION(Failure, mirror(job.folder()));
            QCOMPARE(mirrors(), 1);
        }
        // No longer a database at all, so waiting wouldn't help: a new mirror begins beside it and
        // is named once. The run after that has nothing to tell.
        write(place(job) + "/Photo.lxg", "damaged");
        QVERIFY(mirror(job.folder()).value(0).contains(place(job) + "-1"));
        QCOMPARE(mirror(job.folder()), QStringList());
        QCOMPARE(mirrors(), 2);
    }

    // Folders of the same name: each job has a mirror of its own, and the user's own folder stays as it is.
    void keepsJobsApart() {
        SampleJob first, second;
        const int folder = first.addFolder("土工");
        first.addPhoto(folder);
        second.addPhoto(second.addFolder("土工"));
        // The second job has two photos and the first has one, so the number of photos tells below
        // whose mirror a folder is.
        second.addPhoto(1);
        const QTemporaryDir other, third;
        for (SampleJob* job : {&first, &second}) {
            JobId::ensure(job->database());
            job->close();
        }
        const QString a = other.filePath("護岸工事"), b = third.filePath("護岸工事");
        // Links give both jobs the same folder name, from which the name of the mirror comes.
        QVERIFY(QFile::link(first.folder(), a) && QFile::link(second.folder(), b));
        QVERIFY(QDir(m_backups->path()).mkpath("護岸工事/図面"));
        const QString killed = m_backups->filePath("護岸工事-1"); // all that a first run came to
        QVERIFY(QDir().mkdir(killed));
        write(killed + "/Photo.lxg.a1B2c3", "half");
        // The second round must find the mirrors of the first, or there would be more than three
        // folders.
        for (int run = 0; run < 2; ++run) {
            mirror(a);
            mirror(b);
        }
        QCOMPARE(QDir(m_backups->path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name),
                 (QStringList{"護岸工事", "護岸工事-1", "護岸工事-2"}));
        QVERIFY(!QFile::exists(killed + "/Photo.lxg.a1B2c3"));
        // The remains of the killed run were cleared and the place used for the first job. The
        // plain name belongs to the user's folder, so the second job got "-2".
        QCOMPARE(photosIn(killed).size(), 1);
        QCOMPARE(photosIn(m_backups->filePath("護岸工事-2")).size(), 2);
    }

    // Copies of a job bear one id, as when colleagues share the work: each has a mirror. One that was moved
    // goes on with its own.
    void keepsCopiesOfAJobApart() {
        SampleJob job;
        job.fill();
        JobId::ensure(job.database());
        job.close();
        const QTemporaryDir one, two;
        const QString a = one.filePath("護岸工事"), b = two.filePath("護岸工事");
        // Plain copies of the folder, so both databases bear the same id and only their places
        // differ.
        for (const QString& folder : {a, b})
            QCOMPARE(QProcess::execute("cp", {"-r", job.folder(), folder}), 0);
        const auto mirrors = [&] {
            return QDir(m_backups->path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name);
        };
        for (int run = 0; run < 2; ++run) {
            mirror(a);
            mirror(b);
        }
        QCOMPARE(mirrors(), (QStringList{"護岸工事", "護岸工事-1"}));
        // Now the path is new as well. As the old place is empty, the job must be taken for the
        // one that moved and keep its mirror.
        QVERIFY(QDir().mkdir(one.filePath("完了")) && QDir().rename(a, one.filePath("完了/護岸工事")));
        mirror(one.filePath("完了/護岸工事"));
        QCOMPARE(mirrors().size(), 2);

        // A synced folder lies in the same place on two computers that were set up from one disk.
        const QString note = m_backups->filePath("護岸工事-1/.source");
        // Differs from the id of this computer, whatever that is.
        const QByteArray another = QSysInfo::machineUniqueId() + " another";
        // The note keeps the path of b but names another computer. The same path alone must not
        // make the mirror b's, so b gets "-2" and is told of both folders.
        Paths::writeFile(note, b.toUtf8() + '\n' + another + "\n1 1\n");
        const QString told = mirror(b).value(0);
        QVERIFY2(told.contains("護岸工事-1\n") && told.endsWith("護岸工事-2"), qPrintable(told));
        QCOMPARE(mirror(b), QStringList());
        QCOMPARE(mirrors().size(), 3);
    }

    // A job that may only be read never gets an id. Its mirror does once the user works there.
    void followsJobsWithoutId() {
        SampleJob job;
        job.fill();
        const auto mirrors = [&] {
            return QDir(m_backups->path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size();
        };
        for (const char* title : {"着手前", "完了"}) { // as colleagues change it
            // Each round gives the photos another title, so job and mirror differ whenever the
            // next run looks. Without an id the mirror must still be recognised as the job's.
            job.database().execute("UPDATE tPicInfo SET PicFileTitle = ?", {title});
            QCOMPARE(mirror(job.folder()), QStringList());
            QCOMPARE(mirrors(), 1);
        }
        // Only the mirror gets an id, as when somebody works in it. It is then no longer a mere
        // copy, so the job begins a second one.
        JobId::ensure(Database::open(place(job) + "/Photo.lxg"));
        mirror(job.folder());
        QCOMPARE(mirrors(), 2);
    }

    void refusesItsOwnPlace() {
        SampleJob job;
        JobId::ensure(job.database());
        NoProgress progress;
        // The folder that contains the job: a mirror there would have the path of the job itself.
        const QString around = QFileInfo(job.folder()).path();
        QVERIFY_THROWS_EXCEPTION(Failure,
                                 JobMirror::update(job.folder(), around, Leftovers::Remove, progress));
        // A destination that doesn't exist is refused as well, not created.
        QVERIFY_THROWS_EXCEPTION(
            Failure, JobMirror::update(job.folder(), around + "/nowhere", Leftovers::Remove, progress));
    }
};

QTEST_MAIN(tst_JobMirror)
#include "tst_JobMirror.moc"
