// A job on its way into a backup set and back, also by names that the set's log can't spell.
#include "BackupSet.h"
#include "Database.h"
#include "DiscPrompts.h"
#include "FileExchange.h"
#include "JobId.h"
#include "JobMirror.h"
#include "JobRestore.h"
#include "Progress.h"
#include "SampleJob.h"
#include "StopAt.h"
#include "basFileIO.h"

#include <QDir>
#include <QDirIterator>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

#include <sys/stat.h>

using BackupSet::File;
using BackupSet::Files;

// Changes discs as he is told.
class User : public DiscPrompts {
public:
    QStringList folders;
    QStringList faults;

    // Hands out the folders in the order given and then gives up. With an empty list the first
    // request ends in a refusal, so a restore that succeeds with such a user has found its media
    // alone. The refusals of wrong discs are gathered in faults.
    bool insertDisc(const QString&, Use, QString& folder) override {
        if (folders.isEmpty()) return false;
        folder = folders.takeFirst();
        return true;
    }
    void refuseDisc(const QString& fault) override { faults << fault; }
};

// The tests share one temporary place with a folder for jobs and one for the backup set, both
// emptied by init(). Most run the same circle: makeJob() builds a job, backUp() writes it to the
// set, something is damaged, moved or renamed, and JobRestore brings the job back from the log of
// the first medium. The comparison is made on file contents, through contentOf().
class tst_BackupSet : public QObject {
    Q_OBJECT

private:
    QTemporaryDir m_place; // in the home folder, whose recycle bin can be used
    QString m_jobs = m_place.filePath("jobs");
    // The name holds "%2", which QString::arg() would take for a placeholder if a path were put
    // into a text before its other arguments.
    QString m_set = m_place.filePath("出来高50%2回目");

    // The content of every file of a job but its database, whose copy may lie in it in another way.
    static QMap<QString, QByteArray> contentOf(const QString& job) {
        // The keys are paths relative to the folder given, so a job can be compared with its
        // restored self or with two states of a copy in the set. Hidden files count; a file that
        // can't be opened has no entry.
        QMap<QString, QByteArray> content;
        for (QDirIterator files(job, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
             files.hasNext();) {
            QFile file(files.next());
            if (file.open(QIODevice::ReadOnly))
                content[QDir(job).relativeFilePath(file.fileName())] = file.readAll();
        }
        return content;
    }

    // The sample is closed before its folder is copied, so that its database lies complete on the
    // disk. The folder must not exist yet, as cp would put the job inside it; tests that make a
    // job twice remove the first one.
    QString makeJob(const QString& name) {
        SampleJob job;
        job.fill();
        job.close();
        const QString folder = m_jobs + u'/' + name;
        QDir().mkpath(m_jobs);
        QProcess::execute("cp", {"-a", job.folder(), folder});
        QDir(folder).mkdir("style");
        QFile::copy(folder + "/Photo.lxg", folder + "/style/Klblstl.ztd"); // any content will do
        return folder;
    }

    // On so many bytes a medium; nothing: undivided.
    BackupSet::Order orderFor(const QString& job, qint64 capacity = 0) const {
        return {job + "/Photo.lxg", BackupSet::Content::WholeFolder, m_set, capacity};
    }

    void backUp(const QString& job, qint64 capacity = 0) {
        NoProgress progress;
        BackupLog log;
        // Comma and quotation marks are in the name to see that the log can hold them and give
        // them back unchanged.
        log.name = "護岸工事, 第1工区 \"東\"";
        log.size = "約 1 MB";
        QCOMPARE(BackupSet::write(orderFor(job, capacity), log, progress).faults, QStringList());
    }

private slots:
    void init() {
        QDir(m_jobs).removeRecursively();
        QDir(m_set).removeRecursively();
        QDir().mkpath(m_set);
    }

    void fillsMedia() {
        // The first two files add up to exactly 640,000,000 bytes and share a medium. The single
        // byte opens the second one, and the last file, as large as a whole medium, no longer fits
        // beside it and goes to a third.
        const Files files{{"a", 300'000'000}, {"b", 340'000'000}, {"c", 1}, {"d", 640'000'000}};
        const auto media = BackupSet::divided(files, 640'000'000);
        QCOMPARE(media.size(), 3);
        QCOMPARE(media[0].size(), 2); // quite full
        QCOMPARE(media[2][0].name, "d");
    }

    void comesBack_data() {
        QTest::addColumn<QString>("name");
        QTest::addColumn<qint64>("capacity");
        QTest::newRow("in one piece") << "護岸工事" << qint64(0);
        QTest::newRow("on several media") << "護岸工事" << qint64(260'000);
        QTest::newRow("a name that logs can't spell") << "𠮷田川〜橋" << qint64(0);
    }

    void comesBack() {
        QFETCH(QString, name);
        QFETCH(qint64, capacity);
        const QString job = makeJob(name);
        const auto content = contentOf(job);
        const Files data = BackupSet::filesOf(job + "/Photo.lxg", BackupSet::Content::Data);
        QCOMPARE(data.last().name, "style/Klblstl.ztd");
        backUp(job, capacity);
        // A divided set has its first log in DISK1, an undivided one directly in the set's folder.
        const QString first = m_set + (capacity > 0 ? "/DISK1/" : "/") + BackupLog::fileName;
        const auto log = BackupLog::read(first);
        QVERIFY(log);
        QCOMPARE(log->name, "護岸工事, 第1工区 \"東\"");
        QVERIFY(log->when().startsWith("令和"));
        QCOMPARE(log->media > 1, capacity > 0);
        // A photo of an earlier backup in the same folder, which the job has no more.
        const QString photos = QFileInfo(first).path() + u'/' + name + "/PHOTO/PIC";
        // Restoring must go by what the log lists and not by what lies in the folder; otherwise
        // this file would turn up in the comparison with the old content.
        QVERIFY(QDir().mkpath(photos) && QFile::copy(first, photos + "/P0000099.JPG"));

        QVERIFY(QDir(job).removeRecursively());
        User user;
        NoProgress progress;
        // The user has no disc to offer, so the other media must be found beside the first.
        const auto result = JobRestore(first, m_jobs).run(user, progress);
        QVERIFY2(result.isRestored, qPrintable(result.notes.join(u'\n')));
        QCOMPARE(result.notes, QStringList());
        QCOMPARE(contentOf(job), content);
        // The job is the only thing in the folder, so no working folder of the restore was left
        // behind.
        QCOMPARE(QDir(m_jobs).entryList(QDir::AllEntries | QDir::NoDotAndDotDot), QStringList{name});
    }

    // Without its log a backup can't come back; only its own job may replace it.
    void sparesOtherBackups() {
        backUp(makeJob("護岸工事"), 260'000);
        // The list has the set's own folder among its places, and the first medium comes at index
        // 1.
        const QString medium = BackupSet::placesIn(m_set).value(1);
        QCOMPARE(medium, m_set + "/DISK1");
        // The answer is the reason why the log must stay, and an empty text means that it may go.
        // The job's own name frees it, another name gets the owner's name in the message, and with
        // no name given the log stays.
        QCOMPARE(whyLogMustStay(medium, "護岸工事"), QString());
        QVERIFY(whyLogMustStay(medium, "橋梁工事").contains("'護岸工事'"));
        QVERIFY(!whyLogMustStay(medium).isEmpty());
        QCOMPARE(whyLogMustStay(m_set), QString());
        // A master's log works the other way round: asked without a name it may go, but a job
        // backup must not replace it.
        MasterLog().write(m_set);
        QCOMPARE(whyLogMustStay(m_set), QString());
        QVERIFY(whyLogMustStay(m_set, "護岸工事").contains("マスタ"));

        // What has changed, and the database, needs room beside the old one.
        Files files;
        for (const QString& place : BackupSet::placesIn(m_set))
            files += BackupSet::filesBelow(place + "/護岸工事");
        QCOMPARE(files[0].name, "Photo.lxg");
        // Taken before the second file is made a byte larger. Of the old files, only those from
        // the third on can then be counted as reusable: the second has changed, and the database
        // in first place doesn't count even at equal size.
        const Files unchanged = files.mid(2);
        files[1].size += 1;
        qint64 space = 0;
        // Each place reports only its own share, so the shares are added up before the comparison.
        for (const QString& place : BackupSet::placesIn(m_set))
            space += BackupSet::spaceOfOld(files, "護岸工事", place);
        QCOMPARE(space, BackupSet::spaceOf(unchanged));
    }

    // Until the new set is whole the old one comes back, whenever the user gives up.
    void renewsWithoutLoss() {
        class GivesUp final : public Progress {
        public:
            explicit GivesUp(double at) : m_at(at) {}
            // Returning false stops the work. With 0.0 that happens at the first step, with 0.99
            // close to the end.
            bool step(double share, const QString&, const QString&) override { return share < m_at; }

        private:
            double m_at;
        };
        const QString job = makeJob("護岸工事"), old = job + "-old";
        const auto content = contentOf(job);
        backUp(job);
        const QString photos = job + "/PHOTO/PIC/";
        // The job is changed so that new and old can't be confused: the content of photo 1 moves
        // to 99, photo 1 gets that of photo 2, and the titles in the database change.
        QVERIFY(QFile::copy(photos + "P0000001.JPG", photos + "P0000099.JPG"));
        QVERIFY(QFile::remove(photos + "P0000001.JPG")); // as by a renumbering
        QVERIFY(QFile::copy(photos + "P0000002.JPG", photos + "P0000001.JPG"));
        Database::open(job + "/Photo.lxg").execute("UPDATE tPicInfo SET PicFileTitle = '新しい'");
        // The changed job steps aside so that each round can restore into the free place. What
        // then stands there must be the first backup, unmixed with files of the one broken off.
        QVERIFY(QDir().rename(job, old));
        User user;
        NoProgress progress;
        for (const double at : {0.0, 0.5, 0.99}) {
            GivesUp impatient(at);
            BackupSet::write(orderFor(old), {}, impatient);
            QVERIFY(JobRestore(m_set + "/BackupLog.log", m_jobs).run(user, progress).isRestored);
            QCOMPARE(contentOf(job), content);
            QVERIFY(QDir(job).removeRecursively());
        }
        QVERIFY(QDir().rename(old, job));

        // Divided in other ways, and no more: each place holds what its log lists, and nothing without one.
        for (const qint64 capacity : {400'000, 260'000, 400'000, 0}) {
            backUp(job, capacity);
            for (const QString& place : BackupSet::placesIn(m_set)) {
                const auto log = BackupLog::read(place + "/BackupLog.log");
                QCOMPARE(BackupSet::filesBelow(place + "/護岸工事").size(), log ? log->files.size() : 0);
            }
        }
        QVERIFY(JobRestore(m_set + "/BackupLog.log", m_jobs).run(user, progress).isRestored);
        QCOMPARE(contentOf(job)["PHOTO/PIC/P0000001.JPG"], content["PHOTO/PIC/P0000002.JPG"]);
    }

    void asksForDiscs() {
        const QString job = makeJob("護岸工事");
        backUp(job, 260'000);
        // Under another name the second medium can't be found beside the first, so the user has to
        // be asked.
        QVERIFY(QDir().rename(m_set + "/DISK2", m_set + "/E"));
        User user;
        // First the disc that was already read, which is refused and makes the one fault counted
        // below, then the right one.
        user.folders = {m_set + "/DISK1", m_set + "/E"};
        NoProgress progress;
        JobRestore restore(m_set + "/DISK1/BackupLog.log", m_jobs);
        QCOMPARE(restore.oldJob(), job);
        QVERIFY(restore.run(user, progress).isRestored);
        QCOMPARE(user.faults.size(), 1);
    }

    // The job that stands there is worth more than half a backup.
    void keepsTheOldJob() {
        const QString job = makeJob("護岸工事");
        backUp(job, 260'000);
        const QString lost = m_set + "/DISK2/護岸工事/PHOTO/PIC";
        const QString photo = QDir(lost).entryList(QDir::Files).value(0);
        QVERIFY(QFile::remove(lost + u'/' + photo));
        const auto content = contentOf(job);
        User user;
        NoProgress progress;
        const auto result = JobRestore(m_set + "/DISK1/BackupLog.log", m_jobs).run(user, progress);
        QVERIFY(!result.isRestored);
        // The line names the medium on which the file was expected, here the second, so the user
        // knows which disc to look at.
        const QStringList missing{"2枚目： 護岸工事/PHOTO/PIC/" + photo};
        QCOMPARE(result.missing, missing);
        QCOMPARE(contentOf(job), content);
        // Giving up also clears away what had been copied so far.
        QCOMPARE(QDir(m_jobs).entryList(QDir::AllEntries | QDir::NoDotAndDotDot), QStringList{"護岸工事"});

        // Once that is lost, every photo of the backup counts.
        QVERIFY(QDir(job).removeRecursively());
        // With no job to protect, an incomplete backup is accepted: the restore succeeds, lists
        // the same file as missing, and brings back all files but that one.
        const auto rest = JobRestore(m_set + "/DISK1/BackupLog.log", m_jobs).run(user, progress);
        QVERIFY(rest.isRestored);
        QCOMPARE(rest.missing, missing);
        QCOMPARE(contentOf(job).size(), content.size() - 1);
    }

    // What can't be read is no better than what is missing.
    void keepsWhatIsSound() {
        const QString job = makeJob("護岸工事"), photo = "/PHOTO/PIC/P0000001.JPG", database = "/Photo.lxg";
        backUp(job);
        const QString copy = m_set + "/護岸工事";
        const auto content = contentOf(job);
        // Cutting leaves the file in its place under its name, so a test for existence alone would
        // not notice the damage.
        const auto cutOff = [](const QString& path, qint64 size) { QVERIFY(QFile::resize(path, size)); };
        const auto restore = [this] {
            User user;
            NoProgress progress;
            return JobRestore(m_set + "/BackupLog.log", m_jobs).run(user, progress);
        };
        // An empty photo and a database cut to 10,000 bytes are both reported as missing, and the
        // job that stands there remains untouched.
        cutOff(copy + photo, 0);
        QVERIFY(restore().missing.value(0).contains("P0000001.JPG"));
        cutOff(copy + database, 10'000);
        QVERIFY(restore().missing.value(0).contains("Photo.lxg"));
        QCOMPARE(contentOf(job), content);

        // Nor does a new backup replace sound copies by what the job has.
        backUp(job);
        // Taken after the backup just made has replaced the two damaged copies, so this is the
        // sound state that the next writes must not harm.
        const auto saved = contentOf(copy);
        cutOff(job + photo, 0);
        cutOff(job + database, 10'000);
        NoProgress progress;
        // Tried undivided and divided, since the second way writes to other places. In both cases
        // the job's own damage is reported with the advice to repair it, and the copies from
        // before stay.
        for (const qint64 capacity : {0, 260'000}) {
            const QStringList faults = BackupSet::write(orderFor(job, capacity), {}, progress).faults;
            QVERIFY2(faults.value(0).contains("最適化/修復"), qPrintable(faults.join(u'\n')));
            QCOMPARE(contentOf(copy), saved);
        }

        // Where nothing sound stands, what there is comes back.
        QVERIFY(restore().isRestored);
        QCOMPARE(contentOf(job), content);
        // Now the copy is the damaged side and the job is sound, so the restore is refused. Only
        // after the job is removed does the same backup come back, with the database named as
        // missing.
        cutOff(copy + database, 10'000);
        QVERIFY(!restore().isRestored);
        QVERIFY(QDir(job).removeRecursively());
        const auto rest = restore();
        QVERIFY(rest.isRestored && rest.missing.value(0).contains("Photo.lxg"));
    }

    // Their logs may say the same but for the time.
    void refusesDiscsOfOtherBackups() {
        const QString job = makeJob("護岸工事"), photos = job + "/PHOTO/PIC/",
                      lost = m_place.filePath("lost");
        // The photo is away while the backup is made, although the database still names it. This
        // first part shows that such a gap, known since the backup, doesn't stop a restore.
        QVERIFY(QFile::rename(photos + "P0000007.JPG", lost));
        backUp(job, 260'000);
        QVERIFY(QFile::rename(lost, photos + "P0000007.JPG")); // found again, which is no sign of one
        User nobody;
        NoProgress quiet;
        QVERIFY(JobRestore(m_set + "/DISK1/BackupLog.log", m_jobs).run(nobody, quiet).isRestored);
        QVERIFY(QDir(job).removeRecursively());

        makeJob("護岸工事");
        backUp(job, 260'000);
        QVERIFY(QDir().rename(m_set + "/DISK2", m_set + "/older"));
        // Only the date is changed, so the log alone gives no reason to refuse this disc.
        BackupLog log = *BackupLog::read(m_set + "/older/BackupLog.log");
        log.date = "令和5年4月1日";
        log.write(m_set + "/older");
        // The photo gets a second file and the database now points to it, so the next backup holds
        // a file that the older second disc can't have.
        QVERIFY(QFile::copy(photos + "P0000007.JPG", photos + "P0000008.JPG"));
        Database::open(job + "/Photo.lxg")
            .execute("UPDATE tPicInfo SET PicFileName = 'P0000008.JPG' WHERE PicFileName = 'P0000007.JPG'");
        backUp(job, 260'000);
        QVERIFY(QDir().rename(m_set + "/DISK2", m_set + "/newer"));
        const auto content = contentOf(job);
        NoProgress progress;
        User user;
        user.folders = {m_set + "/older"};
        // The older disc isn't refused, but the photo that the database names isn't on it, and the
        // job that stands there is kept. The line has no medium number, unlike that of a file
        // which is listed for a disc.
        const JobRestore::Result mixed =
            JobRestore(m_set + "/DISK1/BackupLog.log", m_jobs).run(user, progress);
        QVERIFY(!mixed.isRestored);
        QCOMPARE(mixed.missing, QStringList{"護岸工事/PHOTO/PIC/P0000008.JPG"});
        QCOMPARE(contentOf(job), content);

        // A different size sets the logs apart in more than the time, so the older disc is now
        // refused at once, which makes the one fault, and the newer one is asked for next.
        log.size = "約 2 MB";
        log.write(m_set + "/older");
        user.folders = {m_set + "/older", m_set + "/newer"};
        QVERIFY(JobRestore(m_set + "/DISK1/BackupLog.log", m_jobs).run(user, progress).isRestored);
        QCOMPARE(user.faults.size(), 1);
    }

    // What a killed run has left goes, a folder of the user's own stays.
    void clearsUp() {
        // The two folders have similar names, but only the second holds a lock file, and only that
        // one may be cleared away.
        const QString job = makeJob("護岸工事"), own = m_jobs + "/LXBackUp", left = m_jobs + "/LXBackUp1";
        backUp(job);
        QVERIFY(QDir().mkpath(own + "/job") && QDir().mkpath(left + "/job/PHOTO"));
        QFile lock(left + "/restore.lock"); // of a process that is gone
        QVERIFY(lock.open(QIODevice::WriteOnly));
        // Written in the form of QLockFile: process number, program and host. The number lies
        // beyond what Linux gives out, so no such process runs; the host must be this one, since a
        // process on another machine can't be checked.
        lock.write("2147483646\nLX80\n" + QSysInfo::machineHostName().toUtf8() + "\n");
        lock.close();
        User user;
        NoProgress progress;
        QVERIFY(JobRestore(m_set + "/BackupLog.log", m_jobs).run(user, progress).isRestored);
        QVERIFY(QFileInfo::exists(own + "/job") && !QFileInfo::exists(left));
    }

    // It goes where the user can still get it, and what isn't part of it stays.
    void exchangesJobs() {
        const QString job = makeJob("護岸工事");
        backUp(job);
        // The note was added after the backup, so only the old job has it. It must end up in the
        // folder set aside and not in the restored job.
        QFile note(job + "/覚書.txt");
        QVERIFY(note.open(QIODevice::WriteOnly));
        note.write("x");
        note.close();
        const QString sheet = "/電子成果品検査結果表.xls"; // since the backup
        // This sheet is newer than the backup as well, but it belongs to the job's papers and is
        // carried over into the restored job.
        QVERIFY(QFile::copy(job + "/覚書.txt", job + sheet));
        QVERIFY(QDir(job + "/PHOTO").removeRecursively());
        User user;
        NoProgress progress;
        const auto result = JobRestore(m_set + "/BackupLog.log", m_jobs).run(user, progress);
        QVERIFY(result.isRestored);
        QVERIFY(QFileInfo::exists(job + "/PHOTO/PIC/P0000001.JPG") && !QFileInfo::exists(job + "/覚書.txt"));
        // The old job is kept under its own name with a suffix and the current date, and the
        // result's first note tells the user this path.
        const QString aside = job + "-バックアップ" + QDate::currentDate().toString("yyyyMMdd");
        QVERIFY(QFileInfo::exists(aside + "/覚書.txt") && !QFileInfo::exists(aside + sheet));
        QVERIFY(QFileInfo::exists(job + sheet));
        QVERIFY2(result.notes.value(0).contains(aside), qPrintable(result.notes.join(u'\n')));
    }

    // The other one's labels and sheets would name the wrong job.
    void takesNoPapersOfAnotherJob() {
        // Both jobs have the same folder name but each gets an identity of its own. It has to be
        // in the database before the backup, or the two could not be told apart afterwards.
        const auto make = [this] {
            const QString job = makeJob("橋梁");
            JobId::ensure(Database::open(job + "/Photo.lxg"));
            return job;
        };
        const QString job = make(), sheet = job + "/電子成果品検査結果表.xls";
        backUp(job);
        QVERIFY(QDir(job).removeRecursively());
        make();
        QVERIFY(QFile::copy(m_set + "/BackupLog.log", sheet)); // any content will do
        User user;
        NoProgress progress;
        QVERIFY(JobRestore(m_set + "/BackupLog.log", m_jobs).run(user, progress).isRestored);
        // In exchangesJobs() the same sheet is carried over, because there the job set aside and
        // the restored one are the same.
        QVERIFY(!QFileInfo::exists(sheet));
    }

    // Where a group shares the folder, any of its members may make the next one, also after one who gave up.
    void colleaguesMayRenewIt() {
        const QString job = makeJob("護岸工事"), mirrors = m_set + "/mirrors";
        // Group members may write, and the set-group-ID bit passes the folder's group on to what
        // is created in it.
        QVERIFY(::chmod(QFile::encodeName(m_set), 02775) == 0);
        backUp(job);
        // A second backup with another division goes over the first, so that files of both ways of
        // writing are there for the check below.
        backUp(job, 260'000);
        QVERIFY(basFileIO::CreateFolderPath(mirrors));
        NoProgress progress;
        JobMirror::update(job, mirrors, JobMirror::Leftovers::Keep, progress);
        Database::open(job + "/Photo.lxg").execute("UPDATE tPicInfo SET PicFileTitle = '完了'");
        // Breaks off the second update at an early step. The changed titles give it something to
        // copy, and the check below makes sure that its half-done exchange is really lying there.
        StopAt soon(5);
        JobMirror::update(job, mirrors, JobMirror::Leftovers::Keep, soon);
        QVERIFY(QFileInfo::exists(FileExchange::placeOf(mirrors + "/護岸工事")));
        // Hidden files and the remains of the broken update are checked too, since a colleague has
        // to be able to replace or remove them.
        for (QDirIterator all(m_set, QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot,
                              QDirIterator::Subdirectories);
             all.hasNext();)
            QVERIFY2(QFileInfo(all.next()).permission(QFile::WriteGroup), qPrintable(all.filePath()));
    }

    void leadsNowhereElse() {
        const QString job = makeJob("護岸工事");
        backUp(job);
        BackupLog log = *BackupLog::read(m_set + "/BackupLog.log");
        // Joined to the folder of jobs, this path leads back to that folder itself, so taking it
        // at its word would exchange all jobs for one. No old job may be reported for it, and the
        // restore has to refuse.
        log.folder = "../jobs";
        log.write(m_set);
        User user;
        NoProgress progress;
        JobRestore restore(m_set + "/BackupLog.log", m_jobs);
        QCOMPARE(restore.oldJob(), QString());
        QVERIFY(!restore.run(user, progress).isRestored);

        const QString photos = job + "/PHOTO/PIC", elsewhere = m_place.filePath("private");
        // The photo folder is replaced by a link to a folder outside the job. Neither kind of
        // content may list files behind it, or they would go into the backup as parts of the job.
        QVERIFY(QDir().rename(photos, elsewhere) && QFile::link(elsewhere, photos));
        for (const auto content : {BackupSet::Content::Data, BackupSet::Content::WholeFolder})
            for (const File& file : BackupSet::filesOf(job + "/Photo.lxg", content))
                QVERIFY2(!file.name.contains("PIC/"), qPrintable(file.name));
    }
};

QTEST_MAIN(tst_BackupSet)
#include "tst_BackupSet.moc"
