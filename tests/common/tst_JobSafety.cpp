// A job outlives the sudden death of the program that changes or compacts it.
#include "JobCompaction.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"

#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QRandomGenerator>
#include <QTest>
#include <QThread>

#include <cstdio>

// --- a hundred mixed changes, the same in every run -----------------------------------------------------

static constexpr int changes = 100;

static QString fileName(int photo) {
    return QString("P%1.JPG").arg(photo, 7, 10, QChar('0'));
}

static QByteArray contentOf(int photo) {
    return QByteArray::number(photo).repeated(20000);
}

// Which photos there are after a number of changes: most add one, every third deletes the oldest.
static QList<int> photosAfter(int change) {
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
    job.FileAdded(path);
    Paths::writeFile(path, contentOf(photo));
    job.GetConnection().insert("tPicInfo", {{"PicInfoID", photo}, {"PicFileName", fileName(photo)}});
    transaction.commit();
}

static void deletePhoto(ProjectDatabase& job, int photo) {
    JobTransaction transaction(job);
    job.GetConnection().execute("DELETE FROM tPicInfo WHERE PicInfoID = ?", {photo});
    job.DeleteFileOnCommit(job.GetPicFolder() + '/' + fileName(photo));
    transaction.commit();
}

static int changeJob(const QString& file) {
    ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
    if (!job.OpenProjectFile(file)) return 1;
    for (int i = 1; i <= changes; ++i) {
        {
            JobTransaction transaction(job);
            if (i % 3 == 0)
                deletePhoto(job, photosAfter(i - 1).first());
            else
                addPhoto(job, i);
            job.GetConnection().execute("UPDATE tPicInfo SET PicFileTitle = ?",
                                        {QString("change %1").arg(i)});
            job.GetConnection().execute("UPDATE tPicInfoFolder SET Namae = ?", {i});
            transaction.commit();
        }
        std::printf("%d\n", i);
        std::fflush(stdout);
        JobTransaction undone(job);
        addPhoto(job, 1000 + i);
        deletePhoto(job, photosAfter(i).last());
    }
    return 0;
}

static int compactJob(const QString& file) {
    std::puts("begins");
    std::fflush(stdout);
    return CompactDatabaseFile(file, true) ? 0 : 1;
}

// --- the tests ------------------------------------------------------------------------------------------

class tst_JobSafety : public QObject {
    Q_OBJECT

    static void start(QProcess& program, const QString& task, const QString& file) {
        program.start(QCoreApplication::applicationFilePath(), {task, file});
    }

    static void kill(QProcess& program) {
        program.kill(); // SIGKILL
        program.waitForFinished();
    }

private slots:
    void killedWhileChanging() {
        for (int round = 0; round < 8; ++round) {
            SampleJob sample;
            sample.addFolder("0");
            sample.close();

            QProcess program;
            start(program, "--change", sample.databaseFile());
            const int last = QRandomGenerator::global()->bounded(1, changes);
            int told = 0;
            while (told < last && (program.canReadLine() || program.waitForReadyRead()))
                while (program.canReadLine())
                    told = program.readLine().toInt();
            QThread::usleep(QRandomGenerator::global()->bounded(15000));
            kill(program);
            while (program.canReadLine())
                told = program.readLine().toInt();

            ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
            QVERIFY(job.OpenProjectFile(sample.databaseFile()));
            const int committed = job.GetConnection().number("SELECT Namae FROM tPicInfoFolder");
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
            QCOMPARE(photos, photosAfter(committed));
        }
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
            QCOMPARE(job.CountPhotos(-2), 20000 + round);
            job.GetConnection().insert("tPicInfo", {{"PicFileTitle", "can be written"}});
        }
    }
};

int main(int argc, char* argv[]) {
    QApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.value(1) == "--change") return changeJob(arguments.value(2));
    if (arguments.value(1) == "--compact") return compactJob(arguments.value(2));
    tst_JobSafety test;
    return QTest::qExec(&test, argc, argv);
}

#include "tst_JobSafety.moc"
