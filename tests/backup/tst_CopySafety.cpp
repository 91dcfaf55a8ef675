// Copies outlive the sudden death of the program that renews them, and a sound job outlives its damaged
// copies. More of it: KILLS=40 PHOTOS=1000 DAMAGES=500, with the copies on a disc of its own if DISC=exfat.
#include "BackupSet.h"
#include "DiscImage.h"
#include "DiscPrompts.h"
#include "Failure.h"
#include "FileExchange.h"
#include "JobFolders.h"
#include "JobId.h"
#include "JobMirror.h"
#include "JobRestore.h"
#include "Paths.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlRenameFiles.h"

#include <QCryptographicHash>
#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QRandomGenerator>
#include <QTest>
#include <QThread>

#include <algorithm>
#include <functional>
#include <utility>

// A setting that is there but isn't a number counts as 0, so KILLS=abc runs no rounds at all.
static int wanted(const char* setting, int usual) {
    return qEnvironmentVariableIsSet(setting) ? qEnvironmentVariableIntValue(setting) : usual;
}

// --- what is killed: this program once more ------------------------------------------------------------

static int renewMirror(const QString& job, const QString& backups) {
    // The number of entries that update returns, 0 when it has nothing to report. The tests
    // compare it, and the program started anew gives it back as its exit code.
    NoProgress progress;
    return int(JobMirror::update(job, backups, JobMirror::Leftovers::Remove, progress).size());
}

// On so many bytes a medium; 0: undivided.
static int renewSet(const QString& job, const QString& set, qint64 capacity) {
    // The job folder has to hold its database as Photo.lxg. As with the mirror, the number of
    // faults is both the result for the tests and the exit code.
    NoProgress progress;
    BackupLog log;
    log.size = "1 MB";
    const BackupSet::Order order{job + "/Photo.lxg", BackupSet::Content::Data, set, capacity};
    return int(BackupSet::write(order, log, progress).faults.size());
}

// Says no to each request for a disc, so that a restore has to get by with what it finds from the
// log it was given.
class Nobody final : public DiscPrompts {
    bool insertDisc(const QString&, Use, QString&) override { return false; }
    void refuseDisc(const QString&) override {}
};

class tst_CopySafety : public QObject {
    Q_OBJECT

private:
    // Each photo's file holds its title, so that it can be told whose it is.
    SampleJob m_job;
    // Goes on counting through all tests, so that no title comes twice and an outdated picture
    // can't pass for a new one.
    int m_lastPhoto = 0;

    // The length grows with the number too: "7" gives 507 bytes, "12" gives 1024. So two titles
    // differ in size as well as in content.
    static QByteArray pictureOf(const QString& title) { return title.toUtf8().repeated(500 + title.toInt()); }

    // Gives the photo a new title and a picture to match, under the file name it has already. The
    // two are written one after the other, so a copy that takes one from before and the other from
    // after is found out by wrongIn.
    void paint(int photo) {
        const QString title = QString::number(++m_lastPhoto);
        const Database& job = m_job.database();
        const QString file = job.text("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = ?", {photo});
        Paths::writeFile(m_job.folder() + "/PHOTO/PIC/" + file, pictureOf(title), Paths::Durability::Cached);
        job.execute("UPDATE tPicInfo SET PicFileTitle = ? WHERE PicInfoID = ?", {title, photo});
    }

    // Every other time all photos get other numbers.
    void change(int time) {
        // Photo 1 must still be there for this. The tests that call it therefore stand before
        // setsFollowColleagues, which deletes the photo with the lowest id.
        const int folder = m_job.database().number("SELECT max(FolderID) FROM tPicInfoFolder");
        if (time % 2 == 0) {
            using enum JobFolders::Direction;
            // The folder at one end of the order can't go further that way, so the other direction
            // is tried. Without a move the photos would be in order already and the renumbering
            // below would have nothing to do.
            QVERIFY(JobFolders::Move(m_job.database(), folder, Up) ||
                    JobFolders::Move(m_job.database(), folder, Down));
            // OpenAlone wants the job for itself, so the connection used so far has to go first.
            m_job.close();
            ProjectDatabase alone(ProjectDatabase::Owner::Library);
            alone.OpenAlone(m_job.databaseFile());
            NoProgress progress;
            const auto renumbered = mdlRenameFiles::RenumberAllPhotos(alone, progress);
            QVERIFY(!renumbered.failure && !renumbered.numbers.isEmpty());
        }
        // The new photo, an old one and one from the middle get new pictures: when the new id is
        // 61, these are 1, 30 and 61. The renewal thus meets new files and changed ones beside
        // those that stayed the same.
        const int added = m_job.addPhoto(folder);
        for (const int photo : {1, added / 2, added})
            paint(photo);
        // The program that is started next opens the job itself and should find the changes in its
        // file.
        m_job.close();
    }

    // The first photo with another one's picture, or none where all should be there; empty when all is well.
    static QString wrongIn(const QString& jobFile, bool isWhole = true) {
        // Compares pictures with the titles in the same job, not with the original. An older copy
        // passes as well, as long as its database and its pictures belong together.
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        if (!job.OpenProjectFile(jobFile)) return "no job";
        int photos = 0;
        for (Query photo(job.GetConnection(), "SELECT PicFileTitle, PicFileName FROM tPicInfo"); photo.next();
             ++photos) {
            const QString path = job.GetPicFolder() + u'/' + photo.text(1);
            // A copy that was never finished may lack pictures, but those it has must be the right
            // ones.
            if (!isWhole && !QFileInfo::exists(path)) continue;
            // A file that can't be read counts as empty. As pictureOf is never empty for a title,
            // it's reported like a wrong picture.
            const QByteArray picture = attemptOr(QByteArray(), [&] { return Paths::readFile(path); });
            if (picture != pictureOf(photo.text(0)))
                return QString("%1: %2 in place of %3").arg(photo.text(1), picture.left(5), photo.text(0));
        }
        // A job without photos would otherwise pass with nothing compared.
        return photos > 0 ? QString() : "no photos";
    }

    // Kills it at any moment of that time, or else when the new files begin to take their places. False when
    // it was ready.
    static bool runAndKill(const QStringList& arguments, int time,
                           const std::function<bool()>& isExchanging) {
        // A time above 0 picks a random moment within so many milliseconds; 0 waits for
        // isExchanging.
        QProcess program;
        program.setProcessChannelMode(QProcess::ForwardedChannels);
        // The first argument makes main do the one renewal instead of the tests.
        program.start(QCoreApplication::applicationFilePath(), arguments);
        program.waitForStarted();
        auto* random = QRandomGenerator::global();
        if (time > 0) {
            // Comes back early if the program is ready before the moment drawn.
            program.waitForFinished(random->bounded(time));
        } else {
            // No event loop runs here, so it's waitForFinished(0) that brings the state up to
            // date. Without it the loop would not notice that the program has ended, and would go
            // on for good if isExchanging stayed false.
            while (!isExchanging() && program.state() != QProcess::NotRunning)
                program.waitForFinished(0);
            // Up to 30 ms more, so that the kill falls at different points of the exchange and not
            // just at its start.
            QThread::usleep(random->bounded(30'000));
        }
        // Does nothing to a program that has ended by itself. That one has a normal exit, and so
        // the result is false.
        program.kill();
        program.waitForFinished();
        return program.exitStatus() == QProcess::CrashExit;
    }

    // Each test has one of these two, and m_copies is the path in it. Both are made in init and
    // given up in cleanup, so no test finds the copies of another; the job itself is shared and
    // keeps its changes.
    std::unique_ptr<QTemporaryDir> m_folder;
    std::unique_ptr<DiscImage> m_disc;
    QString m_copies;

private slots:
    void initTestCase() {
        const int photos = wanted("PHOTOS", 60);
        // One transaction for all photos, which spares a commit for each of them.
        m_job.database().begin();
        for (const char* name : {"土工", "橋台"}) {
            const int folder = m_job.addFolder(name);
            // Half of them for each folder; with an odd number one is dropped, so 61 gives 30 and
            // 30.
            for (int i = 0; i < photos / 2; ++i)
                paint(m_job.addPhoto(folder));
        }
        m_job.database().commit();
        JobId::ensure(m_job.database());
        m_job.close();
        // The job has to pass the check itself, or a later fault couldn't be blamed on the
        // copying.
        QCOMPARE(wrongIn(m_job.databaseFile()), QString());
    }

    void init() {
        if (qEnvironmentVariable("DISC") == u"exfat") {
            m_disc = std::make_unique<DiscImage>(DiscImage::ExFat, 1000);
            QVERIFY2(m_disc->fault().isEmpty(), qPrintable(m_disc->fault()));
            m_copies = m_disc->folder();
        } else {
            m_folder = std::make_unique<QTemporaryDir>();
            m_copies = m_folder->path();
        }
    }
    void cleanup() {
        m_folder.reset();
        m_disc.reset();
    }

    void mirrorsOutliveKills() {
        QElapsedTimer clock;
        clock.start();
        // The first run copies everything undisturbed. It gives the mirror to start from and the
        // span of time in which the random kills fall.
        QCOMPARE(renewMirror(m_job.folder(), m_copies), 0);
        const int usualTime = int(clock.elapsed());
        const QString name = QFileInfo(m_job.folder()).fileName(), mirror = m_copies + u'/' + name;
        int whileExchanging = 0;
        bool isWhole = true; // else it's still the first run's
        for (int time = 0; time < wanted("KILLS", 8); ++time) {
            // From here the mirror is built from nothing, and stays incomplete until a run gets
            // through.
            if (time % 8 == 3) isWhole = !QDir(mirror).removeRecursively();
            // An undisturbed run makes it whole again. It comes before the change, so that the run
            // to be killed still has something to renew.
            if (time % 8 == 6) isWhole = renewMirror(m_job.folder(), m_copies) == 0;
            change(time);
            // An incomplete mirror is hit at any moment, a whole one every third time, otherwise
            // during the exchange. If no run outpaces its kill, rounds 0 and 3 to 6 are at any
            // moment, and 1, 2 and 7 during the exchange.
            const bool isAnyMoment = !isWhole || time % 3 == 0;
            // A run that was ready before the kill has completed the mirror, whatever it was
            // before.
            isWhole |= !runAndKill({"mirror", m_job.folder(), m_copies}, isAnyMoment ? usualTime : 0,
                                   [&] { return FileExchange::isComplete(mirror); });
            // A mirror begun from nothing may have been stopped before its job file was there,
            // which leaves nothing to open.
            if (!QFileInfo::exists(mirror + "/Photo.lxg")) continue;
            whileExchanging += FileExchange::isComplete(mirror);
            const QTemporaryDir place; // opening a mirror changes it
            // The copy is opened in place of the mirror, so the next run meets the mirror just as
            // the kill left it.
            QCOMPARE(QProcess::execute("cp", {"-r", "--preserve=timestamps", mirror, place.path()}), 0);
            const QString opened = place.filePath(name);
            QCOMPARE(wrongIn(opened + "/Photo.lxg", isWhole), QString());
            // Has to come after wrongIn: opening the job is what ends a pending exchange and
            // clears its folder away.
            QVERIFY(!QFileInfo::exists(FileExchange::placeOf(opened)));
        }
        qInfo("%d of the kills came while files took their places", whileExchanging);
        // After all the kills one undisturbed run must put everything right. The equal number of
        // files shows that no leftovers remain among the pictures.
        QCOMPARE(renewMirror(m_job.folder(), m_copies), 0);
        QCOMPARE(wrongIn(mirror + "/Photo.lxg"), QString());
        QCOMPARE(QDir(mirror + "/PHOTO/PIC").count(), QDir(m_job.folder() + "/PHOTO/PIC").count());
    }

    void setsOutliveKills() {
        QElapsedTimer clock;
        clock.start();
        QCOMPARE(renewSet(m_job.folder(), m_copies, 0), 0);
        const int usualTime = int(clock.elapsed());
        // Measured once, before the changes; the capacities below are parts of it.
        const qint64 size = BackupSet::spaceOf(BackupSet::filesBelow(m_job.folder()));
        int whileExchanging = 0;
        for (int time = 0; time < wanted("KILLS", 8); ++time) {
            change(time);
            // Rounds 0 and 1 use thirds, round 2 halves and round 3 is undivided, then it starts
            // again. So a set is replaced by one of the same division as well as by one of
            // another.
            const qint64 capacity = QList<qint64>{size / 3, size / 3, size / 2, 0}[time % 4];
            // The log of an undivided set lies in the folder itself, that of a divided one in
            // DISK1. After a kill there may be a set in both.
            const QStringList places{m_copies, m_copies + "/DISK1"};
            const auto hasLog = [](const QString& place) {
                return QFileInfo::exists(BackupSet::logIn(place));
            };
            runAndKill({"set", m_job.folder(), m_copies, QString::number(capacity)},
                       time % 3 == 0 ? usualTime : 0, [&] {
                           // A moment with no log in either place ends the wait too: a kill then
                           // would leave nothing to restore from, and the check of sets below
                           // would fail.
                           return std::ranges::any_of(places, FileExchange::isComplete) ||
                                  std::ranges::none_of(places, hasLog);
                       });
            int sets = 0;
            for (const QString& first : places) {
                if (!hasLog(first)) continue;
                ++sets;
                const bool isExchanging = FileExchange::isComplete(first);
                whileExchanging += isExchanging;
                if (isExchanging) { // the job in it may be half of each backup
                    const QString job = first + u'/' + QFileInfo(m_job.folder()).fileName();
                    // That the job can't be opened is accepted here, as is a missing picture;
                    // another photo's picture is not. The restore below has to be complete all the
                    // same.
                    const QString fault =
                        attemptOr(QString("no job"), [&] { return wrongIn(job + "/Photo.lxg", false); });
                    QVERIFY2(fault.isEmpty() || fault == "no job", qPrintable(fault));
                }
                const QTemporaryDir place;
                Nobody nobody;
                NoProgress progress;
                // Each set that has a log must give back a whole job, the old one as well as the
                // new one.
                const auto result = JobRestore(first + "/BackupLog.log", place.path()).run(nobody, progress);
                QVERIFY2(result.isRestored && result.missing.isEmpty(),
                         qPrintable(result.missing.join(u'\n')));
                QCOMPARE(wrongIn(result.folder + "/Photo.lxg"), QString());
            }
            // At least one set must be there after each kill, or the user would have lost both.
            QVERIFY(sets > 0);
        }
        qInfo("%d of the kills came while files took their places", whileExchanging);
    }

    // He deletes photos for good and takes new ones in, which get the numbers that are free.
    void setsFollowColleagues() {
        class Working final : public Progress {
        public:
            std::function<void()> work;
            bool step(double share, const QString&, const QString&) override {
                // Work is emptied before it's called, so it runs once however many steps follow.
                // That it's empty afterwards proves that it did run.
                if (share >= 0.9 && work) std::exchange(work, {})();
                return true;
            }
        };
        const qint64 size = BackupSet::spaceOf(BackupSet::filesBelow(m_job.folder()));
        for (const qint64 capacity : {qint64(0), size / 3}) {
            Working progress;
            progress.work = [&] {
                ProjectDatabase alone(ProjectDatabase::Owner::Library);
                // While the set is being written, nobody else can get the job for himself alone;
                // the ordinary connection below can still change it.
                QVERIFY_THROWS_EXCEPTION(Failure, alone.OpenAlone(m_job.databaseFile()));
                const Database& job = m_job.database();
                const int first = job.number("SELECT min(PicInfoID) FROM tPicInfo"),
                          last = job.number("SELECT max(PicInfoID) FROM tPicInfo"),
                          folder = job.number("SELECT max(FolderID) FROM tPicInfoFolder");
                for (const int photo : {first, last - 1, last}) {
                    // The name has to be read before the row is gone.
                    const QString name =
                        job.text("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = ?", {photo});
                    job.execute("DELETE FROM tPicInfo WHERE PicInfoID = ?", {photo});
                    QVERIFY(QFile::remove(m_job.folder() + "/PHOTO/PIC/" + name));
                }
                for (int photo = 0; photo < 9; ++photo)
                    paint(m_job.addPhoto(folder));
                m_job.close();
            };
            const BackupSet::Order order{m_job.databaseFile(), BackupSet::Content::Data, m_copies, capacity};
            // The changes came when nine tenths were done, yet the set must follow them without a
            // fault or a missing picture.
            const auto [faults, missing] = BackupSet::write(order, {}, progress);
            QCOMPARE(faults, QStringList());
            QCOMPARE(missing, 0);
            QVERIFY(!progress.work);
            const QTemporaryDir place;
            Nobody nobody;
            const QString first = m_copies + (capacity > 0 ? "/DISK1" : "") + "/BackupLog.log";
            // The same progress serves again: its work is done, so it now just says to go on.
            const auto result = JobRestore(first, place.path()).run(nobody, progress);
            QCOMPARE(result.missing, QStringList());
            QCOMPARE(wrongIn(result.folder + "/Photo.lxg"), QString());
            // Equal numbers show that no pictures of the deleted photos came along.
            QCOMPARE(QDir(result.folder + "/PHOTO/PIC").count(), QDir(m_job.folder() + "/PHOTO/PIC").count());
        }
    }

    // The user gives up, after a colleague has put another photo under a name that had seemed unchanged.
    void oldSetsKeepTheirPictures() {
        class GivesUp final : public Progress {
        public:
            QString last;
            std::function<void()> work;
            bool step(double share, const QString&, const QString& file) override {
                // The work comes before the answer, so the colleague's change is made even if this
                // very step is the one that gives up. From half of the way on the answer is no.
                if (file == last && work) std::exchange(work, {})();
                return share < 0.5;
            }
        };
        const QString set = m_copies + "/set";
        QCOMPARE(renewSet(m_job.folder(), set, 0), 0);
        GivesUp user;
        // The list is sorted by name. When its last file is reported, the photo with the lowest id
        // is the one to change.
        user.last = QDir(m_job.folder() + "/PHOTO/PIC").entryList(QDir::Files).last();
        user.work = [&] {
            paint(m_job.database().number("SELECT min(PicInfoID) FROM tPicInfo"));
            m_job.close();
        };
        // The result is of no interest, as the user gave up; what counts is what can still be
        // restored from the set.
        BackupSet::write({m_job.databaseFile(), BackupSet::Content::Data, set}, {}, user);
        QVERIFY(!user.work);
        const QTemporaryDir place;
        Nobody nobody;
        NoProgress progress;
        const auto result = JobRestore(set + "/BackupLog.log", place.path()).run(nobody, progress);
        // One picture may be lost, the one that was replaced meanwhile. It has to be reported as
        // missing, and no other picture may stand in for it.
        QCOMPARE(result.missing.size(), 1);
        QCOMPARE(wrongIn(result.folder + "/Photo.lxg", false), QString());
    }

    // A photo got the number of another one, and can't be read: better no picture than the other one's.
    void keepNoOthersPictures() {
        const auto photoFrom = [&](const char* order) {
            return m_job.database().number(QString("SELECT PicInfoID FROM tPicInfo ORDER BY ") + order);
        };
        // The lowest id, the second lowest and the highest. LIMIT 1, 1 skips one row and takes the
        // next.
        const int kept = photoFrom("PicInfoID"), gone = photoFrom("PicInfoID LIMIT 1, 1"),
                  moved = photoFrom("PicInfoID DESC");
        const auto fileOf = [&](int photo) {
            return "/PHOTO/PIC/" +
                   m_job.database().text("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = ?", {photo});
        };
        // Both names are read now, as the rows they come from are about to change.
        const QString keptFile = fileOf(kept), otherFile = fileOf(gone);
        // Titles are all different, so each photo gets a PicFileOrg of its own, which it keeps
        // when it moves to another id.
        m_job.database().execute("UPDATE tPicInfo SET PicFileOrg = PicFileTitle");
        m_job.close();
        // The set has a folder of its own, apart from the mirror in m_copies, so that both kinds
        // of copy can be tried on the same change.
        const QTemporaryDir set;
        QCOMPARE(renewSet(m_job.folder(), set.path(), 0), 0);
        QCOMPARE(renewMirror(m_job.folder(), m_copies), 0);

        const QByteArray picture = Paths::readFile(m_job.folder() + keptFile);
        m_job.database().execute("DELETE FROM tPicInfo WHERE PicInfoID = ?", {gone});
        // The last photo takes over the id and the file name of the deleted one. Both copies still
        // have the deleted photo's picture under that name.
        m_job.database().execute("UPDATE tPicInfo SET PicInfoID = ?, PicFileName = ? WHERE PicInfoID = ?",
                                 {gone, QFileInfo(otherFile).fileName(), moved});
        m_job.close();
        // From here on the shared job has two empty pictures and wouldn't pass wrongIn. A test
        // that needs it sound has to stand before this one.
        for (const QString& file : {keptFile, otherFile})
            Paths::writeFile(m_job.folder() + file, {}); // as good as unreadable
        QCOMPARE(renewSet(m_job.folder(), set.path(), 0), 2);
        QCOMPARE(renewMirror(m_job.folder(), m_copies), 2);
        const QString name = QFileInfo(m_job.folder()).fileName();
        for (const QString& copy : {set.filePath(name), m_copies + u'/' + name}) {
            // Still the same photo, so its old picture is better than none and stays. The other
            // file shows a photo that is gone, so it must be removed though nothing can replace
            // it.
            QCOMPARE(Paths::readFile(copy + keptFile), picture);
            QVERIFY(!QFileInfo::exists(copy + otherFile));
        }
        const QTemporaryDir place;
        Nobody nobody;
        NoProgress progress;
        const auto result = JobRestore(set.filePath("BackupLog.log"), place.path()).run(nobody, progress);
        QVERIFY(result.isRestored);
        QCOMPARE(result.missing, QStringList{name + otherFile});
    }

    // A stick that was pulled out too early, or that fails.
    void soundJobsOutliveDamagedSets() {
        // Restoring into jobs meets the sound job under the same folder name. That is the danger
        // here: a damaged copy could take its place.
        const QTemporaryDir jobs, set;
        SampleJob sample;
        sample.fill();
        sample.close();
        const QString job = jobs.filePath("橋梁"), file = job + "/Photo.lxg";
        // The target doesn't exist yet, so cp gives the copy this name instead of putting the
        // folder inside it.
        QCOMPARE(QProcess::execute("cp", {"-r", sample.folder(), job}), 0);
        QCOMPARE(renewSet(job, set.path(), 0), 0);
        const QString copy = set.filePath("橋梁/Photo.lxg");
        const QByteArray whole = Paths::readFile(copy);
        const QByteArray content = contentOf(file);
        constexpr int page = 4096;
        // Whole pages only; a remainder at the end isn't drawn. The file must have at least one
        // page.
        const int pages = int(whole.size() / page);
        auto* random = QRandomGenerator::global();
        int passed = 0;
        for (int time = 0; time < wanted("DAMAGES", 30); ++time) {
            QByteArray damaged = whole;
            // The start of a page: page 3 begins at byte 12288.
            const int at = random->bounded(pages) * page;
            // In turn an empty file, one cut off at a random length, one that lacks a page so that
            // the rest moves up, and one with a page of zeros. Each starts from the whole copy, so
            // damages don't add up.
            switch (time % 4) {
            case 0:
                damaged.clear();
                break;
            case 1:
                damaged.truncate(random->bounded(int(whole.size())));
                break;
            case 2:
                damaged.remove(at, page);
                break;
            case 3:
                damaged.replace(at, page, QByteArray(page, 0));
                break;
            }
            QFile target(copy);
            QVERIFY(target.open(QIODevice::WriteOnly) && target.write(damaged) == damaged.size());
            // What is still buffered has to be in the file before the restore reads it.
            target.close();
            Nobody nobody;
            NoProgress progress;
            const auto result = JobRestore(set.filePath("BackupLog.log"), jobs.path()).run(nobody, progress);
            passed += result.isRestored; // pages that nothing is on
            // If it wasn't restored, the first entry must name the job file. With an empty list
            // value(0) is an empty string, and the check fails as it should.
            QVERIFY2(result.isRestored || result.missing.value(0).contains("Photo.lxg"),
                     qPrintable(result.missing.join(u'\n')));
            // Holds whether the restore was refused or went through: the job must have the same
            // content as before.
            QVERIFY2(contentOf(file) == content,
                     qPrintable(QString("damage %1, page %2 of %3").arg(time % 4).arg(at / page).arg(pages)));
        }
        qInfo("%d were as good as whole", passed);
    }

private:
    // Of every table.
    static QByteArray contentOf(const QString& file) try {
        // The line feed after each value keeps columns apart; otherwise "ab", "c" and "a", "bc"
        // would give the same hash.
        QCryptographicHash hash(QCryptographicHash::Sha1);
        const Database job = Database::open(file, Database::Mode::ReadOnly);
        for (const QString& table : job.tables())
            for (Query row(job, "SELECT * FROM " + Database::quoted(table)); row.next();)
                for (int column = 0; column < row.columnCount(); ++column)
                    hash.addData(row.bytes(column) + '\n');
        return hash.result();
    } catch (const Failure& failure) {
        // An unreadable job gives its failure in place of a hash, so it can't equal the content of
        // the sound one.
        return failure.description().toUtf8();
    }
};

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    const QStringList words = application.arguments();
    // Has to be decided before QTest sees the arguments, which would take the word for the name of
    // a test. Without an argument, value(1) is empty and the tests run.
    if (words.value(1) == u"mirror") return renewMirror(words[2], words[3]);
    if (words.value(1) == u"set") return renewSet(words[2], words[3], words[4].toLongLong());
    // QTest reads this when it runs, so it must be set before qExec. PHOTOS or DAMAGES alone leave
    // the usual limit in force.
    if (qEnvironmentVariableIsSet("KILLS")) qputenv("QTEST_FUNCTION_TIMEOUT", "7200000"); // two hours
    tst_CopySafety test;
    return QTest::qExec(&test, count, arguments);
}
#include "tst_CopySafety.moc"
