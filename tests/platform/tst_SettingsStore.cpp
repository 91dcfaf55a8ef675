// Settings as the programs read and write them, alone and side by side.
#include "SettingsStore.h"
#include "WorkTime.h"
#include "basRegCtrl.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFile>
#include <QProcess>
#include <QRandomGenerator>
#include <QScopeGuard>
#include <QStandardPaths>
#include <QTest>

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace SettingsStore;
using namespace basRegCtrlEx;

namespace {

const QString counters = QStringLiteral("Test\\Counters");

QString settingsFile() {
    return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/Lumidex/settings";
}

// The other program: writes 1, 2, 3 … under its own name, and tells each number once it is written.
int countUp(const QString& name, int last) {
    // The order is write, print, flush: a number the parent has heard is a lower bound for what it
    // must find in the store. Without the flush the numbers would wait in the buffer, since output
    // to a pipe isn't sent line by line.
    for (int i = 1; i <= last; ++i) {
        if (write(Root::CurrentUser, counters, name, QString::number(i)) == Written::Failed) return 1;
        printf("%d\n", i);
        fflush(stdout);
    }
    return 0;
}

// Runs this same executable again; main sees "count" and goes to countUp instead of the tests. The
// caller owns the process, and QProcess's destructor kills one that is still running when the
// pointer goes.
std::unique_ptr<QProcess> startCounting(const QString& name, int last) {
    auto process = std::make_unique<QProcess>();
    process->start(QCoreApplication::applicationFilePath(), {"count", name, QString::number(last)});
    return process;
}

} // namespace

// Qt Test runs the slots in the order they are declared, and some need what earlier ones left.
// killedWriterLosesNothing stores the Kept value that lineCutShortIsPassedOver and
// writingBlindlyLosesNothing look for, and typedReading leaves the value that readingIsQuick
// reads.
class TestSettingsStore : public QObject {
    Q_OBJECT

private slots:
    void typedReading_data() {
        QTest::addColumn<QVariant>("stored");
        QTest::addColumn<bool>("truth");
        QTest::addColumn<int>("number");
        QTest::addColumn<double>("real");
        const auto row = [](const char* name, const QVariant& stored, bool truth, int number, double real) {
            QTest::newRow(name) << stored << truth << number << real;
        };
        row("true", "true", true, -1, -1);
        row("False", "False", false, 0, 0);
        row("a written truth value", true, true, -1, -1);
        row("half to even", "2.5", true, 2, 2.5);
        row("leading number", "12abc", true, 12, 12);
        row("no number", "abc", false, 0, 0);
        row("empty text is a value", "", false, 0, 0);
        row("a written real", 1234567.25, true, 1234567, 1234567.25);
        // 99999999999 doesn't fit in 32 bits, so the whole-number reader falls back to its default
        // 77 while the real reader returns the value. Text without a number gives 0 instead and
        // doesn't bring in the default.
        row("too large for a whole number", "99999999999", true, 77, 99999999999.);
    }
    void typedReading() {
        QFETCH(QVariant, stored);
        QVERIFY(SaveAppSetting("Options", "Typed", stored) != 0);
        QTEST(GetAppSettingBool("Options", "Typed", stored.toString().isEmpty()), "truth");
        QTEST(GetAppSettingLong("Options", "Typed", 77), "number");
        QTEST(GetAppSettingDouble("Options", "Typed", 77), "real");
    }

    void keysAndNames() {
        QCOMPARE(GetAppSetting("dtchk\\PHOTO", "Cols", 5).toInt(), 5);
        QVERIFY(names(Root::CurrentUser, SectionKey("dtchk\\PHOTO")).isEmpty());
        // Saving returns 1 when it created the key and 2 when the key was there, so the next line
        // also shows that keys match in any case. A tab or a line feed in a value must not be
        // taken for the file's own separators.
        QCOMPARE(SaveAppSetting("dtchk\\PHOTO", "Cols", QByteArray("\0\t\n%", 4)), 1);
        // The %41 must come back as these three characters and not as the letter A.
        QCOMPARE(SaveAppSetting("DTCHK\\photo", "列 % \t", "値\r\n\t%41"), 2);
        QCOMPARE(GetAppSettingBytes("Dtchk\\Photo", "COLS"), QByteArray("\0\t\n%", 4));
        QCOMPARE(GetAppSettingText("dtchk\\PHOTO", "列 % \t"), "値\r\n\t%41");
        QVERIFY(basRegCtrl::RegKeyExists(Root::CurrentUser, SectionKey("dtchk")));
        remove(Root::CurrentUser, SectionKey("dtchk\\PHOTO"), "cols");
        QCOMPARE(names(Root::CurrentUser, SectionKey("dtchk\\PHOTO")), QStringList("列 % \t"));
    }

    void machineWide() {
        const QString key = "SOFTWARE\\Other";
        const mode_t usual = umask(077);
        // A failed check returns from the slot at once. The guard still restores the umask then,
        // so later slots don't create their files under 077.
        const auto setBack = qScopeGuard([=] { umask(usual); });
        QCOMPARE(write(Root::LocalMachine, key, "A", 256), Written::KeyCreated);
        QCOMPARE(read(Root::LocalMachine, key, "A").toInt(), 256);
        QVERIFY(!read(Root::CurrentUser, key, "A").isValid());
        QCOMPARE(basRegCtrl::ReadRegString(Root::LocalMachine, key, "a"), "256");
        // What an administrator's program writes counts for everybody.
        const QFileInfo file(QStandardPaths::standardLocations(QStandardPaths::GenericConfigLocation).last() +
                             "/Lumidex/settings");
        // Under 077 a new file would be closed to other users unless the store widens the rights
        // itself. They need to read the file and also to pass through its folder. Where no such
        // file exists, both checks pass.
        QVERIFY(!file.exists() || file.permission(QFile::ReadOther));
        QVERIFY(!file.exists() || QFileInfo(file.path()).permission(QFile::ExeOther));
    }

    void textOnlyAccess() {
        basRegCtrl::SaveRegSetting("Other", "Common", "Long", QString(1024, 'x'));
        QCOMPARE(basRegCtrl::GetRegSetting("Other", "Common", "Long", "none"), "none");
        QCOMPARE(basRegCtrl2::GetRegSetting("Other", "Common", "Long").toString().size(), 1024);
        basRegCtrl::SaveRegSetting("Other", "Common", "Long", "");
        QCOMPARE(basRegCtrl::GetRegSetting("Other", "Common", "Long", "none"), "none");
    }

    void installFolder() {
        QVERIFY(mdlLX6App::GetAppPath().endsWith("/Lumidex"));
        SaveAppSetting("Common", "Path", "/srv/lumidex\\");
        mdlLX6App::Reload();
        QCOMPARE(mdlLX6App::GetMasterFolder(), "/srv/lumidex/Data");
        QCOMPARE(mdlLX6App::GetAppTitle(), "Lumidex 8.0");
    }

    // Two programs write at once while this one reads: each write is seen at once, and none is lost.
    void sideBySide() {
        constexpr int last = 3000; // enough for the file to be replaced by a short one
        const auto a = startCounting("A", last), b = startCounting("B", last);
        for (QProcess* process : {a.get(), b.get()}) {
            int told = 0;
            while (told < last) {
                // Buffered lines are taken first, because waitForReadyRead waits for new output
                // and would fail on a child that has already told everything. It also returns
                // false when a child ends early, so a failed write in countUp ends the test here.
                QVERIFY(process->canReadLine() || process->waitForReadyRead());
                while (process->canReadLine())
                    told = process->readLine().toInt();
                const QString name = process == a.get() ? "A" : "B";
                QVERIFY(read(Root::CurrentUser, counters, name).toInt() >= 0);
                // The child writes on while this reads, so the store may be ahead of told, say 812
                // against 810, but must not be behind it.
                QVERIFY(read(Root::CurrentUser, counters, name).toString().toInt() >= told);
            }
            process->waitForFinished();
        }
        QCOMPARE(read(Root::CurrentUser, counters, "A").toString().toInt(), last);
        QCOMPARE(read(Root::CurrentUser, counters, "B").toString().toInt(), last);
        QVERIFY(QFileInfo(settingsFile()).size() < 200000);
    }

    void killedWriterLosesNothing() {
        write(Root::CurrentUser, "Test", "Kept", "here");
        for (int round = 0; round < 20; ++round) {
            const auto process = startCounting("Killed", 1000000);
            QVERIFY(process->waitForReadyRead());
            QTest::qSleep(QRandomGenerator::global()->bounded(30));
            process->kill();
            process->waitForFinished();
            const int told = process->readAll().trimmed().split('\n').last().toInt();
            QVERIFY(read(Root::CurrentUser, counters, "Killed").toString().toInt() >= told);
            QCOMPARE(read(Root::CurrentUser, "Test", "Kept").toString(), "here");
        }
    }

    void lineCutShortIsPassedOver() {
        QFile file(settingsFile());
        QVERIFY(file.open(QFile::Append));
        file.write("Test\tKept\ttext\tlos");
        file.close();
        QCOMPARE(read(Root::CurrentUser, "Test", "Kept").toString(), "here");
        // The torn line has no line end, so the store must begin a new one. Otherwise Next would
        // become part of the torn line and be lost.
        QCOMPARE(write(Root::CurrentUser, "Test", "Next", "1"), Written::KeyExisted);
        QCOMPARE(read(Root::CurrentUser, "Test", "Kept").toString(), "here");
        QCOMPARE(read(Root::CurrentUser, "Test", "Next").toString(), "1");
    }

    // Made with an editor, maybe on the other system.
    void filesOfTheUsersOwnAreRead() {
        QFile file(settingsFile());
        QVERIFY(file.open(QFile::ReadWrite));
        const QByteArray usual = file.readAll();
        QVERIFY(file.resize(0) && file.seek(0));
        // The first line ends as on Windows and the last has no line end. Neither may leave a
        // trace in the values, and the write below must not run into the last line: "1 2" and "3"
        // give "1 23".
        file.write("Test\tFirst\ttext\t1\r\nTest\tLast\ttext\t2");
        file.close();
        const auto readAll = [] {
            return read(Root::CurrentUser, "Test", "First").toString() + ' ' +
                   read(Root::CurrentUser, "Test", "Last").toString();
        };
        QCOMPARE(readAll(), "1 2");
        QCOMPARE(write(Root::CurrentUser, "Test", "Next", "3"), Written::KeyExisted);
        QCOMPARE(readAll() + read(Root::CurrentUser, "Test", "Next").toString(), "1 23");
        QVERIFY(file.open(QFile::WriteOnly));
        file.write(usual);
    }

    // A program that can't open another file sees no settings; it must not take the file for an empty one.
    void writingBlindlyLosesNothing() {
        // The shell takes the argument after the command as $0. Copying and moving puts a
        // different file under the same name, so a descriptor open on the old one no longer serves
        // and the store has to open the file anew.
        QVERIFY(QProcess::execute(
                    "sh", {"-c", "cp \"$0\" \"$0.new\" && mv \"$0.new\" \"$0\"", settingsFile()}) == 0);
        rlimit usual;
        getrlimit(RLIMIT_NOFILE, &usual);
        // The hard limit stays as it was, so that the soft one can be raised again afterwards. The
        // loop then takes descriptors until open fails, which leaves none for the store's write.
        const rlimit few{100, usual.rlim_max};
        setrlimit(RLIMIT_NOFILE, &few);
        QList<int> taken;
        for (int file = 0; (file = open("/dev/null", O_RDONLY)) >= 0;)
            taken << file;
        write(Root::CurrentUser, "Test", "Next", "2");
        for (const int file : taken)
            close(file);
        setrlimit(RLIMIT_NOFILE, &usual);
        QCOMPARE(read(Root::CurrentUser, "Test", "Kept").toString(), "here");
    }

    void readingIsQuick() {
        const WorkTime timer;
        for (int i = 0; i < 10000; ++i)
            GetAppSettingLong("Options", "Typed", 0);
        QVERIFY2(timer.elapsed() < 500, qPrintable(QString::number(timer.elapsed())));
        qInfo("10,000 reads: %lld ms", timer.elapsed());
    }
};

int main(int argc, char** argv) {
    QCoreApplication app(argc, argv);
    const QStringList arguments = app.arguments();
    // Without arguments value(1) is an empty string and the tests run. With "count" two more
    // arguments must follow; startCounting supplies both.
    if (arguments.value(1) == u"count") return countUp(arguments[2], arguments[3].toInt());
    TestSettingsStore test;
    return QTest::qExec(&test, arguments);
}

#include "tst_SettingsStore.moc"
