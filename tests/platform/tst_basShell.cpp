/*
 * Checks how things are opened, run, mailed, copied and deleted, with the test standing between
 * basShell and the desktop. URL handlers gather the addresses in a list that is emptied before
 * each test, and Messages::Answers replies where a user would be asked. Some tests change PATH or
 * XDG_DATA_HOME for the whole process, so they put the old value back for the tests that follow.
 */
#include "Messages.h"
#include "Paths.h"
#include "basShell.h"

#include <QDesktopServices>
#include <QDir>
#include <QPushButton>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QUrl>

class TestShell : public QObject {
    Q_OBJECT

    QList<QUrl> opened;

public slots:
    // Has to be a slot: setUrlHandler() is given its name as text and calls it through the
    // meta-object.
    void open(const QUrl& url) { opened += url; }

private slots:
    void initTestCase() {
        for (const char* scheme : {"file", "mailto", "https"})
            QDesktopServices::setUrlHandler(scheme, this, "open");
    }
    void cleanupTestCase() {
        for (const char* scheme : {"file", "mailto", "https"})
            QDesktopServices::unsetUrlHandler(scheme);
    }
    void init() { opened.clear(); }

    void opensFilesAndAddresses() {
        const QTemporaryDir folder;
        Paths::writeFile(folder.filePath("報告 1#.pdf"), "x");
        // The file on disk ends in .pdf, and that spelling has to reach the handler. Results above
        // 32 mean success, as with ShellExecute on Windows.
        QVERIFY(basShell::ShellOpen(folder.filePath("報告 1#.PDF")) > 32);
        QVERIFY(basShell::OpenURL("https://example.org/a?b=c&d") > 32);
        QCOMPARE(opened, QList({QUrl::fromLocalFile(folder.filePath("報告 1#.pdf")),
                                QUrl("https://example.org/a?b=c&d")}));
        const Messages::Answers answers([](const Messages::Message&) -> QMessageBox::StandardButton {
            // QFAIL would not compile here: it returns without a value, and this lambda has to
            // return a button.
            QTest::qFail("a message for a missing file", __FILE__, __LINE__);
            return QMessageBox::Ok;
        });
        QCOMPARE(basShell::ShellOpen(folder.filePath("none"), nullptr, true), 0);
    }

    void waitsForPrograms() {
        // -2 shows that the program never started, which keeps that case apart from -1 for one
        // killed by a signal.
        QCOMPARE(basShell::RunProgram("sh", {"-c", "sleep 0.1; exit 3"}).value_or(-2), 3);
        QCOMPARE(basShell::RunProgram("sh", {"-c", "kill -9 $$"}).value_or(-2), -1);
        QVERIFY(!basShell::RunProgram("/no/such/program"));

        // Meanwhile windows are painted, and clicks lead nowhere.
        QPushButton button;
        int clicks = 0, turns = 0;
        connect(&button, &QPushButton::clicked, this, [&] { ++clicks; });
        QTimer::singleShot(20, this, [&] {
            ++turns;
            QTest::mouseClick(&button, Qt::LeftButton);
        });
        QCOMPARE(basShell::RunProgram("sleep", {"0.3"}).value_or(-2), 0);
        // One turn proves that the timer fired while the program ran; no click proves that input
        // was held back. The click afterwards shows that the button works again.
        QCOMPARE(std::pair(turns, clicks), std::pair(1, 0));
        QTest::mouseClick(&button, Qt::LeftButton);
        QCOMPARE(clicks, 1);
    }

    // The desktop's command ends with an error a moment later; until then it counts as opened.
    void tellsWhenNoProgramOpensAThing() {
        const QTemporaryDir folder;
        QFile command(folder.filePath("xdg-open"));
        QVERIFY(command.open(QFile::WriteOnly) && command.write("#!/bin/sh\nexit 3\n") > 0);
        // Must be closed before it is run: Linux refuses to execute a file that is still open for
        // writing.
        command.close();
        command.setPermissions(QFile::ReadOwner | QFile::ExeOwner);
        const QByteArray path = qgetenv("PATH");
        qputenv("PATH", QFile::encodeName(folder.path()) + ':' + path);
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        basShell::WatchDesktop();
        QVERIFY(basShell::ShellOpen(command.fileName(), nullptr, true) > 32);
        QTRY_COMPARE(told.size(), 1);
        QVERIFY(told.takeFirst().contains("関連付けられたアプリケーションがありません"));
        basShell::OpenURL("https://example.org/", nullptr, true);
        QTRY_COMPARE(told.size(), 1);
        QVERIFY(told.first().contains("https://example.org/ を指定して"));
        qputenv("PATH", path);
        // Registers this class's handlers again, because mailIsWhole() reads what they gather.
        initTestCase();
    }

    void mailIsWhole() {
        // & and # must not start a new field or a fragment, so they are encoded. The lone \n
        // becomes %0D%0A like the full \r\n.
        basShell::SendMailTo("a b@example.org", "A&B #1", "100%\r\n?x=y\n報");
        QCOMPARE(opened.value(0).toEncoded(),
                 "mailto:a%20b@example.org?subject=A%26B%20%231&body=100%25%0D%0A%3Fx%3Dy%0D%0A%E5%A0%B1");
        basShell::SendMailTo("a@b.c", {}, "x");
        QCOMPARE(opened.value(1).toEncoded(), "mailto:a@b.c?body=x");
    }

    void copiesAndAsksBeforeReplacing() {
        const QTemporaryDir folder;
        const QString from = folder.filePath("from/"), to = folder.filePath("to");
        QDir(folder.path()).mkdir("from");
        QDir(folder.path()).mkdir("to");
        for (const char* name : {"a", "b", "c"})
            Paths::writeFile(from + name, name);
        Paths::writeFile(to + "/A", "old");
        Paths::writeFile(to + "/b", "old");

        // No is for a, which meets A in the target, and Yes for b. c is new there, so no third
        // answer is laid out.
        QList answers = {QMessageBox::No, QMessageBox::Yes};
        const Messages::Answers answering([&](const Messages::Message&) { return answers.takeFirst(); });
        QCOMPARE(basShell::ShellCopyFiles({from + "a", from + "b", from + "c"}, to, false), 0);
        QString contents;
        for (const QFileInfo& info : QDir(to).entryInfoList(QDir::Files, QDir::Name | QDir::IgnoreCase)) {
            QFile file(info.filePath());
            QVERIFY(file.open(QFile::ReadOnly));
            contents += info.fileName() + "=" + file.readAll() + " ";
        }
        QCOMPARE(contents, "A=old b=b c=c ");
    }

    void deletes() {
        // Lies in the home folder because files on another file system, as /tmp often is, may go
        // to a different bin than the one read below.
        const QTemporaryDir folder(QDir::home().filePath("XXXXXX"));
        QDir(folder.path()).mkpath("job/PHOTO");
        Paths::writeFile(folder.filePath("job/PHOTO/a"), "x");
        QCOMPARE(basShell::ShellDeleteFiles({}), 1);
        QCOMPARE(basShell::ShellDeleteFiles({folder.filePath("JOB")}), 0);
        QVERIFY(!QFile::exists(folder.filePath("job")));
        const QString bin = qEnvironmentVariable("XDG_DATA_HOME") + "/Trash/files/job/PHOTO/a";
        QVERIFY(QFile::exists(bin));
        QCOMPARE(basShell::ShellDeleteFiles({bin}, false), 0);
        QVERIFY(!QFile::exists(bin));
        QVERIFY(basShell::ShellDeleteFiles({bin}) != 0);
    }

    // As after a file manager that an administrator used for the user.
    void aLockedBinIsNone() {
        const QTemporaryDir folder(QDir::home().filePath("XXXXXX"));
        const QByteArray usual = qgetenv("XDG_DATA_HOME");
        QVERIFY(QDir(folder.path()).mkpath("data/Trash/files"));
        // Taking away permissions wouldn't stop root, but /proc refuses new files from root as
        // well.
        QVERIFY(QFile::link("/proc", folder.filePath("data/Trash/info"))); // nobody makes files there
        qputenv("XDG_DATA_HOME", QFile::encodeName(folder.filePath("data")));
        // Results are only noted until the variable is put back, since a failing QVERIFY leaves
        // the test at once.
        const bool isLacking = basShell::LacksRecycleBin(folder.path());
        Paths::writeFile(folder.filePath("a"), "x");
        const int result = basShell::ShellDeleteFiles({folder.filePath("a")});
        qputenv("XDG_DATA_HOME", usual);
        QVERIFY(isLacking);
        QVERIFY(result != 0);
        // Without a bin the deletion has to fail, not turn into one for good.
        QVERIFY(QFile::exists(folder.filePath("a")));
    }
};

QTEST_MAIN(TestShell)
#include "tst_basShell.moc"
