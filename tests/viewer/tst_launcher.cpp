// The viewer from a disc, on a system that has nothing but the C library and busybox, neither Qt nor Japanese
// fonts. With KEEP_SYSTEM=FOLDER the system stays there, to be entered by chroot.
#include "SampleDelivery.h"

#include <QDir>
#include <QDirIterator>
#include <QProcess>
#include <QScopeGuard>
#include <QTest>

#include <csignal>
#include <unistd.h>

// In a view of its own on the file systems, which goes with the last program.
static const QString enter = "/bin/mount -t proc proc $0/proc && exec /usr/sbin/chroot $0 ";

// The system is built once, in initTestCase, and both data rows run in it one after the other. So
// a row has to clear away the medium of the row before, and its viewer must leave /tmp empty.
class LauncherTest : public QObject {
    Q_OBJECT

private slots:
    void initTestCase();
    void runsFromADisc_data();
    void runsFromADisc();

private:
    QString path(const QString& inside) const { return m_system + inside; }
    void endViewer() const;
    void copy(const QString& file, const QString& inside) const;
    QStringList namesIn(const QString& inside) const {
        return QDir(path(inside)).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    }

    std::unique_ptr<QTemporaryDir> m_place;
    QString m_system;
};

// A missing file has an empty canonical path, so the copy fails and the message names the file.
// The copy also fails if the target exists. A failure leaves this function only; the caller goes
// on.
void LauncherTest::copy(const QString& file, const QString& inside) const {
    QDir().mkpath(QFileInfo(path(inside)).path());
    QVERIFY2(QFile::copy(QFileInfo(file).canonicalFilePath(), path(inside)), qPrintable(file));
}

// Finds the viewer by its program file, as it may not be a direct child of the process that was
// started. Seen from outside, that file lies below the system's folder. A process that has just
// ended gives an empty target and is passed over.
void LauncherTest::endViewer() const {
    for (const QString& process : QDir("/proc").entryList({"[0-9]*"}, QDir::Dirs))
        if (QFile::symLinkTarget("/proc/" + process + "/exe").startsWith(path("/tmp/lxviewer-")))
            kill(pid_t(process.toInt()), SIGTERM);
}

void LauncherTest::initTestCase() {
    if (geteuid() != 0) QSKIP("only an administrator may enter another system");
    m_place = std::make_unique<QTemporaryDir>();
    m_system = qEnvironmentVariable("KEEP_SYSTEM", m_place->filePath("system"));
    for (const char* folder : {"/tmp", "/root", "/dev", "/proc"})
        QDir().mkpath(path(folder));
    // The path of the loader is written into 64-bit programs, so it has to be the same inside;
    // without it no dynamically linked program starts.
    copy("/lib64/ld-linux-x86-64.so.2", "/lib64/ld-linux-x86-64.so.2");
    for (const char* library :
         {"c.so.6", "m.so.6", "dl.so.2", "pthread.so.0", "rt.so.1", "resolv.so.2", "util.so.1"})
        copy(QString("/lib/x86_64-linux-gnu/lib") + library, QString("/lib/x86_64-linux-gnu/lib") + library);
    copy("/bin/busybox", "/bin/busybox");
    // Busybox acts by the name it is called under, so a link for each tool is enough. The links
    // are relative and hold both inside and outside.
    for (const char* tool :
         {"sh", "tar", "gzip", "tail", "mktemp", "rm", "cat", "chmod", "dirname", "basename", "sleep"})
        QFile::link("busybox", path(QString("/bin/") + tool));
    // A trial with the empty command, by the same way that the test takes. Containers often forbid
    // mounting even to root, which says nothing about the viewer.
    if (QProcess::execute("/usr/bin/unshare",
                          {"--mount", "/bin/sh", "-c", enter + "/bin/sh -c :", m_system}) != 0)
        QSKIP("no other system can be entered here");
    QFile nothing(path("/dev/null"));
    QVERIFY(nothing.open(QFile::WriteOnly));
}

void LauncherTest::runsFromADisc_data() {
    QTest::addColumn<QString>("folder");
    QTest::addColumn<bool>("isLowerCase");
    QTest::newRow("as written") << "VIEW" << false;
    QTest::newRow("a plain disc, whose names show in small letters") << "VIEWER" << true;
}

void LauncherTest::runsFromADisc() {
    QFETCH(QString, folder);
    QFETCH(bool, isLowerCase);
    SampleDelivery sample;
    const QDir medium = sample.deliver({.IndexC = 20, .Photo = 14});
    const QString viewer = QCoreApplication::applicationDirPath() + "/../viewer/";
    medium.mkdir(folder);
    QVERIFY(QFile::copy(viewer + "autorun.sh", medium.filePath("autorun.sh")));
    QVERIFY(QFile::copy(viewer + "LXVWMENU", medium.filePath(folder + "/LXVWMENU")));
    // The medium of the row before would make the copies below fail.
    QDir(path("/medium")).removeRecursively();
    for (QDirIterator file(medium.path(), QDir::Files, QDirIterator::Subdirectories); file.hasNext();) {
        const QString relative = medium.relativeFilePath(file.next());
        const QString inside = "/medium/" + (isLowerCase ? relative.toLower() : relative);
        copy(file.filePath(), inside);
        // Without the right to execute, even root can't start a file directly. That is why the
        // script is handed to /bin/sh as an argument.
        QFile::setPermissions(path(inside), QFile::ReadOwner);
    }

    QProcess desktop;
    QProcessEnvironment environment;
    environment.insert("PATH", "/bin");
    environment.insert("HOME", "/root");
    environment.insert("QT_QPA_PLATFORM", "offscreen");
    desktop.setProcessEnvironment(environment);
    desktop.setProcessChannelMode(QProcess::MergedChannels);
    desktop.start("/usr/bin/unshare",
                  {"--mount", "/bin/sh", "-c", enter + "/bin/sh /medium/autorun.sh", m_system});

    // Runs on a failed check, too, so that no viewer lives on in a folder that is about to be
    // removed.
    const auto end = qScopeGuard([&] {
        endViewer();
        desktop.waitForFinished();
    });

    // It has read the medium, and made the first thumbnails.
    QDir work;
    // The name of the work folder isn't known beforehand, so it is looked for at each call, and
    // stays in work for the two files to be checked.
    const auto hasThumbnails = [&] {
        for (QDirIterator each(path("/tmp"), {"lxvwdt-*"}, QDir::Dirs, QDirIterator::Subdirectories);
             each.hasNext();)
            work = each.next();
        return work.exists("1.TNS") && work.exists("2.TNS");
    };
    // A viewer that ends early ends the wait as well; the next check then fails at once with its
    // output.
    QTRY_VERIFY2_WITH_TIMEOUT(hasThumbnails() || desktop.state() == QProcess::NotRunning,
                              qPrintable(desktop.readAll()), 60000);
    QVERIFY2(hasThumbnails(), qPrintable(desktop.readAll()));

    // The disc isn't in use: neither as a current folder nor by an open file.
    QStringList users;
    for (const QString& process : QDir("/proc").entryList({"[0-9]*"}, QDir::Dirs)) {
        QStringList places{QFile::symLinkTarget("/proc/" + process + "/cwd")};
        for (const QFileInfo& open :
             QDir("/proc/" + process + "/fd").entryInfoList(QDir::AllEntries | QDir::System))
            places << open.symLinkTarget();
        for (const QString& place : std::as_const(places))
            if (place.startsWith(path("/medium"))) users << place;
    }
    QCOMPARE(users, QStringList());

    if (qEnvironmentVariableIsSet("KEEP_SYSTEM")) QTest::qWait(2000);
    endViewer();
    QVERIFY(desktop.waitForFinished(20000));
    QTRY_COMPARE(namesIn("/tmp"), QStringList());
    QStringList home = namesIn("/root");
    home.removeAll(".config"); // where its settings lie
    QCOMPARE(home, QStringList());
}

QTEST_GUILESS_MAIN(LauncherTest)
#include "tst_launcher.moc"
