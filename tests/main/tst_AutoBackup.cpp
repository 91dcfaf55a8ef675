// The automatic backup as the user has it: it runs beside his work, and tells in the status bar when
// something is wrong.
#include "Database.h"
#include "JobId.h"
#include "Messages.h"
#include "Options.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "SilentServer.h"
#include "frmMain.h"

#include <QDir>
#include <QElapsedTimer>
#include <QLabel>
#include <QTest>
#include <QTimer>

class tst_AutoBackup : public QObject {
    Q_OBJECT

private slots:
    void aServerThatGoesAwayHoldsNobodyUp() {
        SilentServer server;
        if (!server.isThere) QSKIP("only for root");
        SampleJob job;
        job.close();
        Options::store(Option::BackupAuto, 1);
        Options::store(Option::BackupInterval, 1);
        Options::store(Option::BackupFolder, server.path("backups"));
        frmMain main;
        main.show();
        QVERIFY(main.session.open(job.databaseFile()));
        QMetaObject::invokeMethod(main.commands.findChild<QTimer*>("tmrBackup"), "timeout");
        QVERIFY(main.findChild<QLabel*>("lblBackup")->text().startsWith("自動バックアップ中"));
        QTest::qWait(500); // it waits for the server by now
        QElapsedTimer timer;
        timer.start();
        QVERIFY(main.close());
        QVERIFY2(timer.elapsed() < 10'000, qPrintable(QString::number(timer.elapsed())));
    }

    void runsBesideTheWork() {
        SampleJob job;
        job.fill();
        job.close();
        const QTemporaryDir backups;
        Options::store(Option::BackupAuto, 1);
        Options::store(Option::BackupInterval, 2);
        Options::store(Option::BackupFolder, backups.path());
        const QString mirror = backups.filePath(QFileInfo(job.folder()).fileName());

        frmMain main;
        main.show();
        QVERIFY(main.session.open(job.databaseFile()));
        const auto* status = main.findChild<QLabel*>("lblBackup");
        QVERIFY(!status->isVisible()); // else no command could be explained in the status bar
        auto* minute = main.commands.findChild<QTimer*>("tmrBackup");
        QCOMPARE(minute->interval(), 60'000);

        // Switched off while it runs.
        for (int minutes = 0; minutes < 2; ++minutes)
            QMetaObject::invokeMethod(minute, "timeout");
        QVERIFY(status->isVisible());
        QVERIFY(status->text().startsWith("自動バックアップ中"));
        Options::store(Option::BackupAuto, 0);
        emit main.session.optionsChanged();
        QCOMPARE(status->text(), QString());
        Options::store(Option::BackupAuto, 1);

        minute->start(1); // minutes fly
        QTRY_VERIFY_WITH_TIMEOUT(QFileInfo::exists(mirror + "/PHOTO/PIC/P0000007.JPG"), 60000);
        QTRY_COMPARE_WITH_TIMEOUT(status->text(), QString(), 60000);
        QVERIFY(main.session.isOpen());

        // The folder of the photos vanishes: its copies stay, and the user reads of it.
        QVERIFY(QDir().rename(job.folder() + "/PHOTO", job.folder() + "/gone"));
        QTRY_VERIFY_WITH_TIMEOUT(status->text().contains("見つかりません"), 60000);
        QVERIFY(QFileInfo::exists(mirror + "/PHOTO/PIC/P0000007.JPG"));

        // He goes on in the mirror: from now on these are two jobs.
        minute->stop();
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        QVERIFY(main.session.open(mirror + "/Photo.lxg"));
        const Database original = Database::open(job.databaseFile(), Database::Mode::ReadOnly);
        const QByteArray id = JobId::of(main.session.database().GetConnection());
        QVERIFY(!id.isEmpty() && id != JobId::of(original));
        QTRY_COMPARE(told.size(), 1);
        QVERIFY(told[0].startsWith("この工事は、自動バックアップで作られた複製です。"));
        main.session.close(false);
        QVERIFY(main.session.open(mirror + "/Photo.lxg")); // where its own mirror goes on, too
        QTest::qWait(1);
        QCOMPARE(JobId::of(main.session.database().GetConnection()), id);
        QCOMPARE(told.size(), 1);
        main.close();
    }
};

QTEST_MAIN(tst_AutoBackup)
#include "tst_AutoBackup.moc"
