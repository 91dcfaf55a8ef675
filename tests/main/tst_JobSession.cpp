// The open job in the main program: who has it, and what is heard of it.
#include "DeletePhotos.h"
#include "Failure.h"
#include "FileAccess.h"
#include "JobSession.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlRecent.h"

#include <QDir>
#include <QFileInfo>
#include <QTest>

// Opens, closes and hands over jobs through one JobSession and compares the signals it sends, in
// their order, with what is expected. The constructor connects the signals to a list of words, and
// heard() returns and empties that list, so each check covers only what happened since the last
// one. The session and its two sample jobs are shared by the tests, so a test must close its job
// and put back what it moved. Messages go into a second list and get the answer currently set.
// Other tests change the file through a second connection, replace it on disk, or count closes
// until it is compacted.
class tst_JobSession : public QObject {
    Q_OBJECT

private slots:
    // Only the lists start afresh. The session, both jobs and m_answer keep their state from one
    // test to the next.
    void init() {
        m_heard.clear();
        m_told.clear();
    }

    void openingAnotherJobTakesTheOldOnesPlace() {
        m_session.open(m_first.databaseFile());
        m_session.open(m_second.databaseFile());
        QCOMPARE(heard(), "opened closing closed opened");
        QCOMPARE(m_session.file(), m_second.databaseFile());
        QCOMPARE(mdlRecent::GetRecentFiles().mid(0, 2),
                 QStringList({m_second.databaseFile(), m_first.databaseFile()}));
        // The folder of all jobs, not that of this one.
        QCOMPARE(mdlRecent::GetRecentFolders().value(0), QFileInfo(m_second.folder()).path());
        m_session.close(false);
        QCOMPARE(heard(), "closing closed");
    }

    void aJobThatFailsToOpenLeavesTheOldOneOpen() {
        m_session.open(m_first.databaseFile());
        QFile broken(m_first.folder() + "/broken.dt");
        QVERIFY(broken.open(QFile::WriteOnly) && broken.write("no database") > 0);
        broken.close();
        // Called only to throw away the signals of the opening.
        heard();

        // A missing file is noticed before the open job is touched, so no signal is sent.
        QVERIFY(!m_session.open(m_first.folder() + "/missing.lxg"));
        QCOMPARE(heard(), "");
        QCOMPARE(m_told.takeLast(), "ファイルが見つかりません。");

        // Here the file exists, and the failure shows only after the old job has begun to close.
        // So "closing" is heard, and then "returned" instead of "closed".
        QVERIFY(!m_session.open(broken.fileName()));
        QCOMPARE(heard(), "closing returned");
        QCOMPARE(m_told.takeLast(), "ファイルの読み込みに失敗しました。");
        QCOMPARE(m_session.file(), m_first.databaseFile());
        QVERIFY(m_session.isOpen() && !m_session.isBusy());
        m_session.close(false);
    }

    void aJobWithUnsavedTextsIsClosedOnlyWhenTheUserSaysSo() {
        m_session.open(m_first.databaseFile());
        // Stands in for a window that can't store its texts: it reports this while the session is
        // closing, which makes the session ask the user.
        const auto fullDisk =
            connect(&m_session, &JobSession::closing, this, [this] { m_session.cannotSave(); });
        heard();

        // No keeps the job open, both when closing it and when opening another in its place.
        m_answer = QMessageBox::No;
        QVERIFY(!m_session.close(false));
        QCOMPARE(heard(), "closing returned");
        QVERIFY(!m_session.open(m_second.databaseFile()));
        QCOMPARE(heard(), "closing returned");
        QCOMPARE(m_session.file(), m_first.databaseFile());

        m_answer = QMessageBox::Yes;
        QVERIFY(m_session.close(false));
        QCOMPARE(heard(), "closing closed");
        QVERIFY(m_told.takeLast().startsWith("保存できなかった変更があります。"));
        // The session outlives this test, so with the connection left in place later closes would
        // ask as well.
        disconnect(fullDisk);
    }

    void aHandOverGivesTheFileAwayAndTakesItBack() {
        m_session.open(m_first.databaseFile());
        heard();
        {
            // The session gives the file up as long as this object lives and takes it back when it
            // is destroyed; hence the blocks around each hand-over.
            const JobSession::HandOver handOver(m_session);
            QVERIFY(m_session.isBusy() && !m_session.isOpen());
            // Nobody else holds the file now.
            Database::open(handOver.file(), Database::Mode::Exclusive).execute("DELETE FROM tAlbumInfo");
        }
        QVERIFY(!m_session.isBusy() && m_session.isOpen());
        QCOMPARE(heard(), "closing returned");
        {
            // The end of the hand-over reports "closed" where the plain one before reported
            // "returned", and the job stays shut.
            JobSession::HandOver handOver(m_session);
            handOver.doesNotComeBack();
        }
        QCOMPARE(heard(), "closing closed");
        m_session.open(m_first.databaseFile());
        heard();
        {
            JobSession::HandOver handOver(m_session);
            // Coming back under another file counts as a change of job, so "closed" and "opened"
            // are heard instead of "returned".
            handOver.comesBackAs(m_second.databaseFile());
        }
        QCOMPARE(heard(), "closing closed opened");
        {
            const JobSession::HandOver handOver(m_session);
            // With the file renamed there is nothing to come back to: the session ends up closed
            // and tells the user.
            QVERIFY(QFile::rename(handOver.file(), handOver.file() + ".gone"));
        }
        QCOMPARE(heard(), "closing closed");
        QCOMPARE(m_told.takeLast(), "ファイルの読み込みに失敗しました。");
        // Later tests use the second job again, so its file gets its name back.
        QVERIFY(QFile::rename(m_second.databaseFile() + ".gone", m_second.databaseFile()));
    }

    void whatOtherProgramsRemoveIsForgotten() {
        const int photo = m_first.addPhoto(0);
        m_first.addPhoto(0);
        m_first.close();
        m_session.open(m_first.databaseFile());
        QHash<int, int> numbers;
        int folder = 0;
        // The connections refer to local variables. They end with this object, before those
        // variables go out of scope.
        const QObject listener;
        connect(&m_session, &JobSession::photoNumbersChanged, &listener, [&](auto& gone) { numbers = gone; });
        connect(&m_session, &JobSession::photosChanged, &listener, [&](int which) { folder = which; });
        ProjectDatabase other(ProjectDatabase::Owner::MainProgram);
        QVERIFY(other.OpenProjectFile(m_first.databaseFile()));
        QCOMPARE(DeletePhotos(other, {photo}, false).photos, QList{photo});

        {
            // While a command is running, changes made by others are held back, even when the work
            // inside it has finished. So folder is still 0 after the wait, and the news arrives
            // only once the command has ended.
            const JobSession::Command command(m_session);
            { const JobSession::Busy busy(m_session); } // its work has ended, its dialog is open
            QTest::qWait(1);
            QCOMPARE(folder, 0);
        }
        QTRY_COMPARE(folder, -2);
        // A new number of 0 means that the photo is gone.
        QCOMPARE(numbers, (QHash<int, int>{{photo, 0}}));
        m_session.close(false);
    }

    // A client for synced folders brings a colleague's work, or the job's stick was out for a while.
    void anotherFileInTheJobsPlaceIsFollowed() {
        SampleJob sample;
        // Both photos keep their numbers in the replaced file, but the second gets another
        // original file name there. So its number now means a different photo, while the first has
        // merely a new title.
        const int same = sample.addPhoto(0, "old", {{"PicFileOrg", "a.jpg"}});
        const int other = sample.addPhoto(0, {}, {{"PicFileOrg", "b.jpg"}});
        sample.close();
        const QString theirs = sample.folder() + "/theirs";
        Database::copyFile(sample.databaseFile(), theirs);
        Database::open(theirs).execute("UPDATE tPicInfo SET PicFileTitle = 'new'");
        Database::open(theirs).execute("UPDATE tPicInfo SET PicFileOrg = 'c.jpg' WHERE PicInfoID = ?",
                                       {other});
        QVERIFY(m_session.open(sample.databaseFile()));
        heard();
        QHash<int, int> numbers;
        const QObject listener;
        connect(&m_session, &JobSession::photoNumbersChanged, &listener, [&](auto& gone) { numbers = gone; });
        const auto setTitle = [&] {
            mdlLXDBPicInfoData::SetItem(m_job, same, PhotoItem::PicFileTitle, "here");
        };

        QVERIFY(FileAccess::rename(theirs, sample.databaseFile()));
        QFile::copy(m_second.databaseFile(), sample.folder() + "/Photo (conflicted copy).lxg");
        // The first write after the swap fails instead of going into the wrong file. The session
        // then reopens the job by itself, and the same write succeeds further down.
        QVERIFY_EXCEPTION_THROWN(setTitle(), Failure);
        // Reads the list directly, because QTRY_COMPARE evaluates its argument repeatedly and
        // heard() would empty the list each time.
        QTRY_COMPARE(m_heard.join(u' '), "closing returned");
        QCOMPARE(numbers, (QHash<int, int>{{other, 0}}));
        QCOMPARE(mdlLXDBPicInfoData::GetItem(m_job, same, PhotoItem::PicFileTitle), "new");
        setTitle();
        QVERIFY(m_told.takeLast().contains("Photo (conflicted copy).lxg"));
        m_session.close(false);
        // The conflicted copy is named not only when the file was swapped, but at an ordinary
        // opening too.
        QVERIFY(m_session.open(sample.databaseFile()));
        QVERIFY(m_told.takeLast().contains("Photo (conflicted copy).lxg"));
        m_session.close(false);
    }

    void theStandardThatOthersChooseHoldsHereToo() {
        m_session.open(m_first.databaseFile());
        ProjectDatabase other(ProjectDatabase::Owner::MainProgram);
        QVERIFY(other.OpenProjectFile(m_first.databaseFile()));
        int changes = 0;
        const QObject listener;
        connect(&m_session, &JobSession::standardChanged, &listener, [&] { ++changes; });
        const StandardSettings chosen{.IndexD = 15, .Photo = 14};
        other.SetStandardSettings(chosen);
        { const JobSession::Command command(m_session); }
        // The news of the other connection's choice comes with a delay, so this waits for it.
        QTRY_COMPARE(changes, 1);
        QVERIFY(m_job.GetStandardSettings() == chosen);
        m_session.close(false);
    }

    void everyTenthCloseCompacts() {
        SampleJob sample;
        // Deleting the long text leaves its room unused in the file. That gives compaction well
        // over 200000 bytes to win back.
        sample.database().insert("tPicInfo", {{"ManagedVal", QString(300000, 'x')}});
        sample.database().execute("DELETE FROM tPicInfo");
        sample.close();
        const qint64 size = QFileInfo(sample.databaseFile()).size();
        QDir(sample.folder()).mkdir("bak");
        for (const char* name :
             {"lx200901010900.lxb", "lx200901020900.lxb", "lx200901030900.lxb", "other.lxb"})
            QFile(sample.folder() + "/bak/" + name).open(QIODevice::WriteOnly);
        QFile(sample.folder() + "/~lx1.bak").open(QIODevice::WriteOnly);

        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        JobSession session(job);
        // Returns the counter as it stood at opening, before this close could raise it; -1 means
        // that the job didn't open.
        const auto count = [&](bool allowCompaction) {
            const bool opened = job.OpenProjectFile(sample.databaseFile());
            const int count = opened ? job.GetDataOptions().CompactCount : -1;
            session.close(allowCompaction);
            return count;
        };
        // A close that doesn't allow compaction isn't counted, so the loop below starts at 0 again
        // and reads 0 to 8.
        QCOMPARE(count(false), 0);
        for (int i = 0; i < 9; ++i)
            QCOMPARE(count(true), i);
        QCOMPARE(QFileInfo(sample.databaseFile()).size(), size);
        {
            // Compaction is due at this close, but another connection has the file open. The size
            // stays as it was and the counter goes on to 10, so the next close tries again.
            const Database other = Database::open(sample.databaseFile()); // so it can't be now
            QCOMPARE(count(true), 9);
        }
        QCOMPARE(QFileInfo(sample.databaseFile()).size(), size);
        QCOMPARE(count(true), 10);

        QVERIFY(QFileInfo(sample.databaseFile()).size() < size - 200000);
        const QStringList backups = QDir(sample.folder() + "/bak").entryList(QDir::Files);
        // Compacting adds a backup and removes the oldest dated one: 4 - 1 + 1 = 4. The file with
        // another kind of name is left alone.
        QCOMPARE(backups.size(), 4);
        QVERIFY(!backups.contains("lx200901010900.lxb") && backups.contains("other.lxb"));
        // The old temporary file is still there, and compaction has left none of its own behind.
        QCOMPARE(QDir(sample.folder()).entryList({"~lx*"}, QDir::Files), QStringList{"~lx1.bak"});
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QCOMPARE(job.GetDataOptions().CompactCount, 0);
        // The date is kept as a count of days from 30 December 1899, so 1 January 1900 would be 2.
        QCOMPARE(int(job.GetDataOptions().CompactDate),
                 int(QDate(1899, 12, 30).daysTo(QDate::currentDate())));
    }

private:
    QString heard() {
        const QString signalsSoFar = m_heard.join(u' ');
        m_heard.clear();
        return signalsSoFar;
    }

    ProjectDatabase m_job{ProjectDatabase::Owner::Library};
    // Declared after m_job, which it refers to, and so destroyed before it.
    JobSession m_session{m_job};
    SampleJob m_first, m_second;
    QStringList m_heard, m_told;
    QMessageBox::StandardButton m_answer = QMessageBox::Ok;
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return m_answer;
    }};

public:
    tst_JobSession() {
        m_first.close();
        m_second.close();
        connect(&m_session, &JobSession::opened, [this] { m_heard << "opened"; });
        connect(&m_session, &JobSession::closing, [this] { m_heard << "closing"; });
        connect(&m_session, &JobSession::closed, [this] { m_heard << "closed"; });
        connect(&m_session, &JobSession::returned, [this] { m_heard << "returned"; });
    }
};

QTEST_MAIN(tst_JobSession)
#include "tst_JobSession.moc"
