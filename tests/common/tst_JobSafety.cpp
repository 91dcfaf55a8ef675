// A job outlives the sudden death of the program that changes or compacts it.
#include "DeletePhotos.h"
#include "Failure.h"
#include "JobCompaction.h"
#include "JobFolders.h"
#include "JobSummary.h"
#include "Messages.h"
#include "Paths.h"
#include "PhotoCopies.h"
#include "PhotoFolders.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QRandomGenerator>
#include <QTest>
#include <QThread>

#include <algorithm>
#include <cstdio>

// --- a hundred mixed changes, the same in every run -----------------------------------------------------

static constexpr int changes = 100;

// Pads the number to seven digits: photo 12 is P0000012.JPG.
static QString fileName(int photo) {
    return QString("P%1.JPG").arg(photo, 7, 10, QChar('0'));
}

// The number written 20000 times, so photo 12 has 40000 bytes. A file cut short or belonging to
// another photo differs from this.
static QByteArray contentOf(int photo) {
    return QByteArray::number(photo).repeated(20000);
}

// Which photos there are after a number of changes: most add one, every third deletes the oldest.
static QList<int> photosAfter(int change) {
    // After six changes, 1 and 2 came, 1 went, 4 and 5 came, 2 went: 4 and 5 are left. Two
    // additions come before each removal, so the list is not empty when its first is taken.
    QList<int> photos;
    for (int i = 1; i <= change; ++i) {
        if (i % 3 == 0)
            photos.removeFirst();
        else
            photos << i;
    }
    return photos;
}

static void addPhoto(ProjectDatabase& job, int photo) {
    JobTransaction transaction(job);
    const QString path = job.GetPicFolder() + '/' + fileName(photo);
    // The job is told of the file before it is written. In the other order, a death between the
    // two would leave a file that the job knows nothing about.
    job.FileAdded(path);
    Paths::writeFile(path, contentOf(photo));
    job.GetConnection().insert("tPicInfo", {{"PicInfoID", photo}, {"PicFileName", fileName(photo)}});
    transaction.commit();
}

// Removes the record and the files in one transaction. Since changeJob also lets this be undone,
// the files must still be recoverable until the outermost transaction commits.
static void deletePhoto(ProjectDatabase& job, int photo) {
    JobTransaction transaction(job);
    job.GetConnection().execute("DELETE FROM tPicInfo WHERE PicInfoID = ?", {photo});
    mdlLXCommon::DeleteFileFamily(job, job.GetPicFolder() + '/' + fileName(photo), true);
    transaction.commit();
}

static int changeJob(const QString& file) {
    ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
    if (!job.OpenProjectFile(file)) return 1;
    for (int i = 1; i <= changes; ++i) {
        {
            // The transactions in addPhoto and deletePhoto lie within this one, so their commits
            // don't yet make the change final. Photo, titles and folder name take effect together
            // or not at all.
            JobTransaction transaction(job);
            if (i % 3 == 0)
                deletePhoto(job, photosAfter(i - 1).first());
            else
                addPhoto(job, i);
            job.GetConnection().execute("UPDATE tPicInfo SET PicFileTitle = ?",
                                        {QString("change %1").arg(i)});
            // The folder's name records the number of the change. Being part of the same
            // transaction, it tells the test afterwards exactly how many changes the file holds.
            job.GetConnection().execute("UPDATE tPicInfoFolder SET Namae = ?", {i});
            transaction.commit();
        }
        // Told only after the commit, and flushed because output to a pipe is buffered. A number
        // that the test has read is therefore a change that must survive.
        std::printf("%d\n", i);
        std::fflush(stdout);
        // Left without a commit, so it is rolled back at the end of each turn. Photo 1000 + i must
        // then be gone and the deleted one be back with its file, which the test sees if the
        // program dies around here.
        JobTransaction undone(job);
        addPhoto(job, 1000 + i);
        deletePhoto(job, photosAfter(i).last());
    }
    return 0;
}

// --- two programs on one job -----------------------------------------------------------------------------

// Changes the job at random by what its windows would know, which is at times no longer true. It writes what
// became of each photo, known by its original name: "+" once it is there, "-" before it is deleted.
static int shareJob(const QString& file, const QString& name) {
    // Answers each message with OK, since nobody sits before this process to close a window.
    const Messages::Answers answers([](const Messages::Message&) { return QMessageBox::Ok; });
    ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
    if (!job.OpenProjectFile(file)) return 1;
    // The name differs for each process started, so two programs don't overwrite each other's
    // source file.
    const QString source = QFileInfo(file).path() + '/' + name + ".JPG";
    const auto tell = [](char what, const QString& photo) {
        std::printf("%c%s\n", what, qPrintable(photo));
        std::fflush(stdout);
    };

    QRandomGenerator random = QRandomGenerator::securelySeeded();
    QList<std::pair<int, QString>> photos;
    QList<int> folders;
    const auto load = [&] {
        photos.clear();
        for (Query row(job.GetConnection(), "SELECT PicInfoID, PicFileOrg FROM tPicInfo"); row.next();)
            photos << std::pair(row.number(0), row.text(1));
        folders = JobFolders::GetFolderTreeIDs(job.RequireConnection(), -2);
    };
    load();
    for (int step = 0;; ++step) {
        // Looks for changes of others only in about one step of four, so that the lists often hold
        // photos and folders that the other program has already deleted.
        if (random.bounded(4) == 0 && job.ChangesOfOthers()) {
            load();
            job.ChangesOfOthersSeen();
        }
        // With no photos known, value() returns a pair of 0 and an empty name, and the number 0
        // leads to an addition below.
        const auto known = photos.value(photos.isEmpty() ? 0 : random.bounded(photos.size()));
        const int number = known.first;
        const QString photo = known.second;
        const int folder = folders[random.bounded(folders.size())];
        // Of ten numbers, 0 to 3 add a photo, 4 to 6 delete one, 7 sets a title, 8 adds a folder
        // and 9 deletes one. Only folders above 0 are deleted.
        const int what = random.bounded(10);
        QThread::usleep(random.bounded(5000)); // lets the other one in
        attempt([&] {
            if (what < 4 || number == 0) {
                PicInfo3 added;
                added.PicFullFileName = source;
                // Process name and step make the name unique over all runs, such as p3.17. It is
                // also the content of the file, so the test can tell whether record and file
                // belong together.
                added.PicFileOrg = QString("%1.%2").arg(name).arg(step);
                Paths::writeFile(source, added.PicFileOrg.toUtf8(), Paths::Durability::Cached);
                const int id = AddPhotoRecord(job, added, folder);
                tell('+', added.PicFileOrg);
                // As windows do, which load again: the number may have been a photo's that others deleted.
                photos.removeIf([id](const auto& other) { return other.first == id; });
                photos << std::pair(id, added.PicFileOrg);
            } else if (what < 7) {
                // Told beforehand, because a kill during the deletion leaves open whether the
                // photo is gone. One told but still there does no harm to the check, while one
                // gone but not told would look lost.
                tell('-', photo);
                if (!DeletePhotos(job, {number}, false).photos.isEmpty()) photos.removeOne(known);
            } else if (what < 8) {
                // The title is the photo's own original name. If the number meanwhile belonged to
                // another photo, the title would not match, and the test would see it.
                mdlLXDBPicInfoData::SetItem(job, number, PhotoItem::PicFileTitle, photo);
            } else if (what < 9) {
                folders << JobFolders::Add(job.RequireConnection(), 0, QString::number(step));
            } else if (folder > 0) {
                NoProgress progress;
                // No "-" is told for photos in this folder, so they must still be found in the job
                // afterwards.
                PhotoFolders::DeleteFolder(job, folder, progress);
                folders.removeOne(folder);
            }
        });
    }
}

static int compactJob(const QString& file) {
    // Tells the test that the process is up, so that its clock measures the compaction and not the
    // start of the program.
    std::puts("begins");
    std::fflush(stdout);
    return CompactDatabaseFile(file, true) ? 0 : 1;
}

// --- the tests ------------------------------------------------------------------------------------------

class tst_JobSafety : public QObject {
    Q_OBJECT

    static void start(QProcess& program, const QString& task, const QString& file) {
        // Runs this same executable again; main sees the task in the first argument and does it
        // instead of the tests.
        program.start(QCoreApplication::applicationFilePath(), {task, file});
    }

    static void kill(QProcess& program) {
        program.kill(); // SIGKILL
        // Waits until the process is really gone, so that its locks are released and its output is
        // complete before the job is opened.
        program.waitForFinished();
    }

private slots:
    // On Samba's shares it has no file for a moment.
    void killedWhileGettingAnotherFile() {
        SampleJob sample;
        sample.close();
        const QString file = sample.databaseFile();
        // Puts the job into the state that a death between two renames leaves: the file is there
        // only under its second name.
        QVERIFY(QFile::rename(file, file + "-replaced"));
        // Who lists jobs finds it, and changes nothing; who opens it puts it back.
        QCOMPARE(FindJob(sample.folder()), file);
        QVERIFY(!QFile::exists(file));
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(file));
    }

    void killedWhileChanging() {
        for (int round = 0; round < 8; ++round) {
            SampleJob sample;
            // The folder gives the changes a row in which to leave their number. Its name 0 stands
            // for no change yet.
            sample.addFolder("0");
            sample.close();

            QProcess program;
            start(program, "--change", sample.databaseFile());
            const int last = QRandomGenerator::global()->bounded(1, changes);
            int told = 0;
            // Reads until the chosen change, from 1 to 99, is reported. The loop also ends if the
            // program stops or stays silent, which the check of told against last then reveals.
            while (told < last && (program.canReadLine() || program.waitForReadyRead()))
                while (program.canReadLine())
                    told = program.readLine().toInt();
            // Up to 15 ms more, so that the kill falls at any point of a later change and not just
            // after a report.
            QThread::usleep(QRandomGenerator::global()->bounded(15000));
            kill(program);
            while (program.canReadLine())
                told = program.readLine().toInt();

            ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
            QVERIFY(job.OpenProjectFile(sample.databaseFile()));
            const int committed = job.GetConnection().number("SELECT Namae FROM tPicInfoFolder");
            // The file may be ahead of the reports, when the kill came between commit and output,
            // but not behind them.
            QVERIFY2(committed >= told && told >= last,
                     qPrintable(QString("%1, %2").arg(committed).arg(told)));
            QList<int> photos;
            Query query(job.GetConnection(),
                        "SELECT PicInfoID, PicFileName FROM tPicInfo ORDER BY PicInfoID");
            while (query.next()) {
                photos << query.number(0);
                QFile file(job.GetPicFolder() + '/' + query.text(1));
                QVERIFY2(file.open(QIODevice::ReadOnly), qPrintable(query.text(1)));
                QCOMPARE(file.readAll(), contentOf(query.number(0)));
            }
            // Neither more nor fewer photos than the recorded number calls for: with 6 in the
            // folder's name, exactly 4 and 5.
            QCOMPARE(photos, photosAfter(committed));
        }
    }

    void twoProgramsKilledAtRandom() {
        SampleJob sample;
        sample.addFolder("A");
        sample.close();
        QRandomGenerator& random = *QRandomGenerator::global();
        QTemporaryDir logs;
        QProcess programs[2];
        QString running[2];
        int starts = 0;
        for (int round = 0; round < 8; ++round) {
            for (int i = 0; i < 2; ++i) {
                QProcess& program = programs[i];
                // The survivor of the last round goes on with its old log; only the killed one is
                // replaced, under a new name.
                if (program.state() != QProcess::NotRunning) continue;
                const QString name = running[i] = QString("p%1").arg(++starts);
                program.setStandardOutputFile(logs.filePath(name));
                program.start(QCoreApplication::applicationFilePath(),
                              {"--share", sample.databaseFile(), name});
                QVERIFY(program.waitForStarted());
            }
            const auto isAtWork = [&](const QString& log) {
                return QFileInfo(logs.filePath(log)).size() > 0;
            };
            // Both must have reported something before one is killed, or the kill might hit a
            // program that is still starting.
            QTRY_VERIFY_WITH_TIMEOUT(std::ranges::all_of(running, isAtWork), 20000);
            QThread::msleep(random.bounded(150));
            kill(programs[random.bounded(2)]);
        }
        for (QProcess& program : programs)
            kill(program);

        QSet<QString> added, deleted;
        for (const QString& log : QDir(logs.path()).entryList(QDir::Files)) {
            QFile file(logs.filePath(log));
            QVERIFY(file.open(QIODevice::ReadOnly));
            // Lines with "+" go to added and all others to deleted, including the empty piece
            // after the last line break, which is harmless there.
            for (const QByteArray& line : file.readAll().split('\n'))
                (line.startsWith('+') ? added : deleted) << line.mid(1);
        }
        QVERIFY(!added.isEmpty());

        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        QSet<QString> shown, files;
        for (const int folder : JobFolders::GetFolderTreeIDs(job.RequireConnection(), -2)) {
            for (const int photo : JobFolders::GetFolderPhotoIDs(job.RequireConnection(), folder)) {
                const PicInfo3 info = mdlLXDBPicInfoData::GetPicInfo(job, photo);
                shown << info.PicFileOrg;
                files << info.PicFileName;
                QFile file(info.PicFullFileName);
                QVERIFY2(file.open(QIODevice::ReadOnly), qPrintable(info.PicFullFileName));
                QCOMPARE(file.readAll(), info.PicFileOrg.toUtf8());
                QVERIFY(info.PicFileTitle.isEmpty() || info.PicFileTitle == info.PicFileOrg);
            }
        }
        // The set holds each original name once, so a photo listed in two folders, or one in no
        // folder, makes the numbers differ.
        QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), -2), shown.size());
        // Each photo told as added must be shown or told as deleted. The reverse isn't asked,
        // since a kill may come after the photo was added but before it was told.
        QCOMPARE((added - deleted - shown).values(), QStringList());
        const QStringList left =
            QDir(job.GetPicFolder()).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
        // Files without a photo are not allowed either, hidden ones and folders included.
        QCOMPARE((QSet<QString>(left.begin(), left.end()) - files).values(), QStringList());
        QCOMPARE(QDir(job.GetPhotoFolder()).entryList(QDir::Files), QStringList());
    }

    void killedWhileCompacting() {
        SampleJob sample;
        {
            Transaction transaction(sample.database());
            for (int i = 0; i < 20000; ++i)
                sample.database().insert("tPicInfo", {{"ManagedVal", QString("%1 ").arg(i).repeated(100)}});
            transaction.commit();
        }
        sample.close();

        constexpr int rounds = 15;
        qint64 duration = 0;
        // Round 0 runs to its end and gives the duration in microseconds. The others are killed at
        // fifteenths of it: with 300000, round 5 is killed after 100000 and the last one about
        // when it would finish.
        for (int round = 0; round <= rounds; ++round) {
            QProcess program;
            start(program, "--compact", sample.databaseFile());
            QVERIFY(program.waitForReadyRead());
            QElapsedTimer timer;
            timer.start();
            if (round == 0) {
                QVERIFY(program.waitForFinished());
                QCOMPARE(program.exitCode(), 0);
                duration = timer.nsecsElapsed() / 1000;
            } else {
                QThread::usleep(duration * round / rounds);
                kill(program);
            }
            ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
            QVERIFY(job.OpenProjectFile(sample.databaseFile()));
            QCOMPARE(job.GetConnection().text("PRAGMA integrity_check"), "ok");
            QCOMPARE(JobFolders::CountPhotos(job.RequireConnection(), -2), 20000 + round);
            // Shows that the job can still be written, and adds the one record by which the count
            // expected in the next round is higher.
            job.GetConnection().insert("tPicInfo", {{"PicFileTitle", "can be written"}});
        }
    }
};

// Tests and child processes share this program. The tasks are looked for before QTest sees the
// arguments, as it would reject options it doesn't know.
int main(int argc, char* argv[]) {
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.value(1) == "--change") return changeJob(arguments.value(2));
    if (arguments.value(1) == "--share") return shareJob(arguments.value(2), arguments.value(3));
    if (arguments.value(1) == "--compact") return compactJob(arguments.value(2));
    tst_JobSafety test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_JobSafety.moc"
