// Path texts, folders, drives, file times and temporary files.
#include "Paths.h"
#include "SilentServer.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "basFileTime.h"
#include "basTempPath.h"

#include <QDir>
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <QTest>

// The text functions are checked from a table and the rest in temporary folders. Many expected
// results are Windows paths although / is a root too, so both separators have to be understood.
class TestFileIO : public QObject {
    Q_OBJECT

private slots:
    void pathTexts_data() {
        QTest::addColumn<QString>("result");
        QTest::addColumn<QString>("expected");
        // Takes a result that is already worked out: the functions run while the table is built,
        // before pathTexts() compares its first row.
        const auto row = [](const char* name, const QString& result, const char* expected) {
            QTest::newRow(name) << result << QString(expected);
        };
        using namespace basFileIO;
        row("parent", GetParentPath("C:\\file.txt"), "C:");
        row("parent of a mixed path", GetParentPath("/job/PHOTO\\PIC/a"), "/job/PHOTO\\PIC");
        row("parent in the root", GetParentPath("/a"), "/");
        row("parent of a bare name", GetParentPath("a"), "a");
        row("name", GetFileName("a\\b.c"), "b.c");
        row("name of a folder path", GetFileName("a/"), "");
        // The last dot ends the base name, so a.b.c gives a.b. In .a that dot comes first, and
        // nothing is left.
        row("base name", GetFileBaseName("x/a.b.c"), "a.b");
        row("base name of a hidden file", GetFileBaseName(".a"), "");
        row("extension", GetExtension("x.y/a.b.JPG"), "JPG");
        row("no extension", GetExtension("x.y/a"), "a");
        // Here the name is cut at its first dot, unlike in GetFileBaseName(): b.tar.gz becomes b.
        // The dot in the folder d.x doesn't count.
        row("without extension", RemoveExtension("C:\\d.x\\b.tar.gz"), "C:\\d.x\\b");
        row("separator added", AddBackslash("/a"), "/a/");
        row("separator of stored paths", AddBackslash("PHOTO\\PIC"), "PHOTO\\PIC\\");
        row("nothing added to nothing", AddBackslash(""), "");
        row("separators removed", RemoveBackslash("C:\\\\"), "C:");
        row("the root stays", RemoveBackslash("/"), "/");
        // Blanks and pairs of quotes come off in turns, from the outside in; the blank between a
        // and b stays.
        row("quotes", RemoveQuotes(" \" ' a b ' \" "), "a b");
        row("lone quote", RemoveQuotes("\""), "\"");
        row("Windows root", GetPathRoot("C:\\x"), "C:\\");
        row("Windows root of two letters", GetPathRoot("c:"), "c:");
        row("share", GetPathRoot("\\\\server\\share\\dir\\f"), "\\\\server\\share");
        row("relative to a drive", GetPathRoot("C:x"), "");
        row("relative", GetPathRoot("a\\b"), "");
        row("relative path", GetRelativePath("/a/b", "/a/c/d"), "../c/d");
        row("size", FormatFileSize(0), "0 バイト");
        row("size in bytes", FormatFileSize(1023), "1,023 バイト");
        row("size in KB", FormatFileSize(1500), "1.46 KB");
        row("size near a MB", FormatFileSize(1000000), "977 KB");
        // 1023900 / 1024 is 999.9 and would round to a four-digit 1000 KB, so the next unit is
        // due: 0.976 MB, shown as 0.98.
        row("size just below a MB", FormatFileSize(1023900), "0.98 MB");
        row("size in the viewer", FormatFileSize(50, SizeForm::Viewer), "50.00 バイト");
        row("kilobytes", FormatFileSizeKB(1), "1 KB");
        row("many kilobytes", FormatFileSizeKB(1500000), "1,465 KB");
        row("missing file's type", GetFileTypeName("/none/a.abc"), "abc ファイル");
    }
    void pathTexts() {
        QFETCH(QString, result);
        QTEST(result, "expected");
    }

    void numbers() {
        // Size, unit and expected result. 513 needs a second unit of 512, an empty file still
        // takes one, and a unit of 0 leaves the size as it is instead of dividing by it.
        const qint64 sizes[][3] = {
            {1, 512, 512}, {512, 512, 512}, {513, 512, 1024}, {0, 512, 512}, {7, 0, 7}};
        for (const auto& [size, unit, rounded] : sizes)
            QCOMPARE(basFileIO::RoundUpToUnit(size, unit), rounded);
        // A refused character gives 0, an allowed one its own code. The flag adds + to those
        // refused.
        QCOMPARE(basFileIO::FilterFileNameChar('?', false), 0);
        QCOMPARE(basFileIO::FilterFileNameChar('+', false), int('+'));
        QCOMPARE(basFileIO::FilterFileNameChar('+', true), 0);
        QCOMPARE(basFileIO::FilterFileNameChar(8, true), 8);
    }

    void foldersAndDrives() {
        const QTemporaryDir folder;
        const QString root = folder.path();
        using namespace basFileIO;
        QVERIFY(CreateFolderPath(root + "/A/b\\c"));
        // Differs from the path above in case, so D must land beside c in the same folder instead
        // of in a second tree.
        QVERIFY(CreateFolderPath(root + "/a/B/D"));
        QCOMPARE(QDir(root + "/A/b").entryList(QDir::Dirs | QDir::NoDotAndDotDot), QStringList({"c", "D"}));
        Paths::writeFile(root + "/file", "x");
        for (const QString& path : {QString(), QString("a/b"), root + "/file/x", root + "/file"})
            QVERIFY2(!CreateFolderPath(path), qPrintable(path));

        QVERIFY(basFileExist::FileExists(root + "/FILE") && !basFileExist::FolderExists(root + "/FILE"));
        QVERIFY(basFileExist::FolderExists(root + "/a") && !basFileExist::FileExists(root + "/a"));
        QVERIFY(!basFileExist::PathExists(" "));

        QVERIFY(IsFolderWritable(root) && !IsFolderWritable(root + "/file") && !IsFolderWritable(" "));
        // The check for writing may leave no file f.* behind. The test's own "file" has no dot and
        // doesn't match.
        QVERIFY(QDir(root).entryList({"f.*"}, QDir::Files).isEmpty());

        QVERIFY(IsRootPath("/") && IsRootPath("C:") && IsRootPath("C:\\") && IsRootPath("\\\\s\\d"));
        QVERIFY(!IsRootPath(root) && !IsRootPath("C:\\dir") && !IsRootPath("\\\\s\\d\\e") && !IsRootPath(""));
        QVERIFY(root.startsWith(GetPathRoot(root + "/not/yet")));
        QCOMPARE(GetDriveKind(root + "/not/yet"), int(Fixed));
        QVERIFY(GetFreeDiskSpace(root) > 0 && GetTotalDiskSpace(root) >= GetFreeDiskSpace(root));
        QVERIFY(!IsDriveReady("D:\\x") && !GetTotalDiskSpace("D:\\x") && GetFreeDiskSpace("D:\\x") == 0);
    }

    void aServerThatIsDownIsWaitedForOnce() {
        SilentServer server;
        if (!server.isThere) QSKIP("only for root");
        QVERIFY(Drives::mountPoints().contains(server.path()));
        QVERIFY(!basFileIO::AnswersInTime(server.path("jobs")));
        QElapsedTimer timer;
        timer.start();
        // Another folder of the same server: the failure just seen has to answer for it, without a
        // second wait.
        QVERIFY(!basFileIO::AnswersInTime(server.path("others")));
        QVERIFY(timer.elapsed() < 1000);
        QVERIFY(
            !basFileIO::AnswersInTime(server.path("others"), true)); // the user wants it: it's asked again
        // The timer has run since before the remembered answer, which came within 1000 ms. More
        // than 2000 ms now means that the forced question really waited for the server.
        QVERIFY(timer.elapsed() > 2000);
        QVERIFY(basFileIO::AnswersInTime(QDir::tempPath()));
        // A link to it says nothing of what lies beside the link.
        const QTemporaryDir home;
        QVERIFY(QFile::link(server.path(), home.filePath("nas")));
        QVERIFY(!basFileIO::AnswersInTime(home.filePath("nas/jobs/a")));
        timer.start();
        QVERIFY(!basFileIO::AnswersInTime(home.filePath("nas/jobs/b")));
        QVERIFY(basFileIO::AnswersInTime(home.filePath("jobs")) && timer.elapsed() < 1000);
        server.answer();
        QTRY_VERIFY(basFileIO::AnswersInTime(server.path("jobs"))); // it was only slow
    }

    void timesAndTemporaryFiles() {
        // The call also creates the file, which keeps the name taken; the test has to remove it.
        const QString file = basTempPath::MakeTempFileName("~tm");
        QVERIFY(file.startsWith(basTempPath::GetTempFolder() + "~tm"));
        QVERIFY(basFileExist::FileExists(file));
        const QFile::Permissions others =
            QFile::ReadGroup | QFile::ReadOther | QFile::ExeGroup | QFile::ExeOther;
        QVERIFY(!(QFileInfo(basTempPath::GetTempFolder()).permissions() & others));

        const QDateTime time(QDate(2003, 4, 5), QTime(6, 7, 8));
        // Empty entries leave their times alone: the last access stays at the present, later than
        // 2003, while the last write becomes the given time.
        QVERIFY(basFileTime::SetFileTimes(file, {{}, {}, time}));
        const auto times = basFileTime::GetFileTimes(file);
        QVERIFY(times && times->LastWrite == time && times->LastAccess > time);
        QVERIFY(!basFileTime::GetFileTimes(file + "x"));
        QFile::remove(file);
    }
};

QTEST_GUILESS_MAIN(TestFileIO)
#include "tst_basFileIO.moc"
