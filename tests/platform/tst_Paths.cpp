/*
 * Checks how a path typed in any letter case finds its real file, which names and links may not
 * lead out of a folder, and how files are read, replaced, copied and given their rights. The tests
 * work on the real file system, and those that need files make a temporary folder of their own.
 * Failures are seen either as a false from attempt or as the number in a Failure. Several steps
 * need Linux: pipes, symbolic links, the set-group-ID bit and what /proc tells about the process.
 */
#include "Database.h"
#include "Exif.h"
#include "Failure.h"
#include "Images.h"
#include "Paths.h"
#include "UnfinishedFile.h"
#include "WorkTime.h"
#include "Xml.h"
#include "basFileExist.h"
#include "basFileIO.h"

#include <QDateTime>
#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include <atomic>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

class TestPaths : public QObject {
    Q_OBJECT

    static QByteArray contentOf(const QString& path) {
        QFile file(path);
        // A file that can't be read gives "(none)", so that it isn't taken for an empty one. QFile
        // is used directly to keep the check apart from the functions it checks.
        return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray("(none)");
    }

private slots:
    void resolvesLetterCase() {
        const QTemporaryDir folder;
        const QString root = folder.path();
        QDir(root).mkpath("PHOTO/Pic");
        Paths::writeFile(root + "/PHOTO/Pic/Ｐ1工.JPG", "x");

        // Both kinds of slashes part the names, and wide letters are matched without regard to
        // case as well: ｐ finds Ｐ.
        QCOMPARE(Paths::resolve(root + "/photo\\PIC\\ｐ1工.jpg"), root + "/PHOTO/Pic/Ｐ1工.JPG");
        QCOMPARE(Paths::resolve(root + "/photo/pic/"), root + "/PHOTO/Pic/");
        // Parts that exist get their real spelling; from the first one that doesn't, the caller's
        // spelling stays. So photo becomes PHOTO, while new/A.b is left as it is.
        QCOMPARE(Paths::resolve(root + "/photo/new/A.b"), root + "/PHOTO/new/A.b");

        // Folders are remembered; what happens in them must be seen all the same.
        const auto spelled = [&] { return Paths::resolve(root + "/photo/pic/A").mid(root.size()); };
        QCOMPARE(spelled(), "/PHOTO/Pic/A");
        Paths::writeFile(root + "/PHOTO/Pic/a", "x");
        QCOMPARE(spelled(), "/PHOTO/Pic/a");
        QVERIFY(QFile::remove(root + "/PHOTO/Pic/a"));
        QCOMPARE(spelled(), "/PHOTO/Pic/A");
        QVERIFY(QDir(root).rename("PHOTO", "photo"));
        // Pic came along when PHOTO was renamed, so the folder photo now holds both Pic and pic.
        QVERIFY(QDir(root).mkpath("photo/pic/b"));
        QCOMPARE(Paths::resolve(root + "/PHOTO/PIC/B"), root + "/photo/pic/b");
        QVERIFY(QDir(root + "/photo/pic").removeRecursively());
        // With pic gone, PIC can only mean Pic, and B stays as it was typed, since nothing there
        // matches it.
        QCOMPARE(Paths::resolve(root + "/PHOTO/PIC/B"), root + "/photo/Pic/B");
    }

    void lookupsInALargeFolderAreQuick() {
        const QTemporaryDir folder;
        const auto name = [](int i) { return QStringLiteral("P%1.JPG").arg(i, 7, 10, QChar(u'0')); };
        const WorkTime time;
        // Each round looks up a name and then makes a file, so the folder has changed before every
        // further look-up. Listing it anew each time would mean going through about 50 million
        // entries: 0 + 1 + ... + 9999.
        for (int i = 0; i < 10000; ++i) {
            QVERIFY(!QFile::exists(Paths::resolve(folder.filePath(name(i).toLower()))));
            QFile file(folder.filePath(name(i)));
            QVERIFY(file.open(QFile::WriteOnly));
        }
        QVERIFY2(time.elapsed() < 5000, qPrintable(QString::number(time.elapsed())));
        qInfo("10,000 look-ups between new files: %lld ms", time.elapsed());
    }

    void namesFromOutsideStayInside() {
        const QTemporaryDir folder;
        const QString root = folder.path();
        Paths::writeFile(root + "/A.jpg", "x");
        // A name that only begins with two dots, as ..b does, is no step upwards and stays
        // allowed.
        const std::pair<const char*, const char*> inside[] = {
            {"a.JPG", "/A.jpg"}, {"sub\\b", "/sub/b"}, {"sub//b", "/sub/b"}, {"..b", "/..b"}};
        for (const auto& [name, path] : inside)
            QCOMPARE(Paths::below(root, name).value_or("-"), root + path);
        // Refused are steps above the folder, also in the middle of a name, absolute paths, drive
        // letters with or without a backslash, and names that mean the folder itself.
        for (const char* name : {"", "..", "../x", "a\\..\\..\\x", "/etc/passwd", "\\x", "C:x", "C:\\x", "."})
            QVERIFY2(!Paths::below(root, name), name);
        QVERIFY(Paths::childFile(root, "b.jpg"));
        // Here below() would accept the name, but childFile() takes a single name without folders.
        QVERIFY(!Paths::childFile(root, "sub\\b"));
        QVERIFY(!Paths::childFile(root, ".."));
    }

    void linksThatLeadOutAreFound() {
        const QTemporaryDir folder;
        const QString home = folder.path(), job = home + "/job";
        QVERIFY(QDir(home).mkpath("job/PHOTO/PIC") && QDir(home).mkpath("job2"));
        Paths::writeFile(home + "/secret", "x");
        Paths::writeFile(job + "/PHOTO/PIC/a", "x");
        // The targets count from PIC, so three steps up lead to the folder that holds job. The
        // link "on" gets out only by way of "out", "gone" points to nothing, and job2 begins with
        // the letters of job, which would deceive a plain comparison of beginnings.
        const std::pair<QString, const char*> links[] = {{"out", "../../../secret"},
                                                         {"in", "a"},
                                                         {"on", "out"},
                                                         {"folder", "../../../job2"},
                                                         {"gone", "../../../nothing"}};
        for (const auto& [name, target] : links)
            QVERIFY(::symlink(target, QFile::encodeName(job + "/PHOTO/PIC/" + name)) == 0);
        QVERIFY(QFile::link(job, home + "/link"));

        const std::pair<const char*, const char*> cases[] = {{"a", ""},
                                                             {"new", ""},
                                                             {"in", ""},
                                                             {"none/new", ""},
                                                             {"out", "out"},
                                                             {"on", "on"},
                                                             {"folder/x", "folder"},
                                                             {"gone", "gone"}};
        // The root may itself be reached through a link; that alone mustn't make what lies in it
        // count as outside.
        for (const QString& root : {job, home + "/link"})
            for (const auto& [name, link] : cases) {
                const QString pic = root + "/PHOTO/PIC/";
                // Expected is the link that leads out, spelled with the root that was passed: for
                // folder/x that is folder, without the x. An empty text means that nothing leads
                // out.
                QCOMPARE(Paths::linkOutOf(root, pic + name), *link ? pic + link : QString());
            }
        QVERIFY(!Paths::linkOutOf(job, home + "/job2/x").isEmpty()); // not below at all
        QVERIFY_THROWS_EXCEPTION(Failure, Paths::requireInside(job, job + "/PHOTO/PIC/out"));
    }

    // Whoever opens a pipe waits for ever.
    void readsPlainFilesOnly() {
        QTemporaryDir place;
        const QString pipe = place.filePath("P0000001.JPG");
        QCOMPARE(mkfifo(pipe.toUtf8().constData(), 0600), 0);
        QVERIFY(!basFileExist::FileExists(pipe));
        QVERIFY(!attempt([&] { Paths::readFile(pipe); }));
        // The system states a size of 0 for this file although it has text. The result is empty,
        // but no failure.
        QCOMPARE(Paths::readFile("/proc/self/maps"), QByteArray()); // others there have no end
        QVERIFY(!attempt([&] { Paths::copyFile(pipe, place.filePath("copy")); }));
        QCOMPARE(Images::kindOf(pipe), Images::Kind::Unknown);
        QVERIFY(!Exif::read(pipe));
        QVERIFY(!Xml::FileReader(pipe).error().isEmpty());
    }

    void replacesWholeFiles() {
        const QTemporaryDir folder;
        const QString file = folder.filePath("a"), copy = folder.filePath("b");
        Paths::writeFile(file, "old");
        QFile reader(file);
        QVERIFY(reader.open(QFile::ReadOnly));
        // The open reader still gets "old" afterwards, so the new content must arrive as another
        // file under the same name, not be written into the old one.
        Paths::writeFile(file, "new");
        QCOMPARE(reader.readAll(), "old"); // whoever reads it goes on with the old one
        QCOMPARE(contentOf(file), "new");

        const QDateTime time(QDate(2003, 4, 5), QTime(6, 7, 8));
        QFile source(file);
        QVERIFY(source.open(QFile::ReadWrite) && source.setFileTime(time, QFile::FileModificationTime));
        source.close();
        source.setPermissions(QFile::ReadOwner);
        // The copy takes over the content and the time of its source, but not that it is
        // read-only.
        Paths::copyFile(file, copy);
        QCOMPARE(contentOf(copy), "new");
        QCOMPARE(QFileInfo(copy).lastModified(), time);
        QVERIFY(!Paths::isReadOnly(copy));

        QVERIFY(Paths::isReadOnly(file));
        const auto numberOf = [](auto&& step) {
            try {
                step();
            } catch (const Failure& failure) {
                return failure.number();
            }
            return 0;
        };
        // Linux lets a read-only file be replaced by renaming, since only the rights of the folder
        // count for that. So the refusal can't be left to the rename.
        QCOMPARE(numberOf([&] { Paths::writeFile(file, "x"); }), int(Failure::AccessDenied));
        QCOMPARE(contentOf(file), "new");
        QCOMPARE(numberOf([&] { Paths::copyFile(folder.filePath("none"), copy); }),
                 int(Failure::FileNotFound));
        QCOMPARE(numberOf([&] { Paths::writeFile(folder.filePath("x/y"), "x"); }),
                 int(Failure::PathNotFound));
        QCOMPARE(numberOf([&] { Paths::writeFile(folder.path(), "x"); }), int(Failure::AccessDenied));
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files), QStringList({"a", "b"})); // nothing half-made
    }

    void aNewFileNeverTakesAnothersPlace() {
        const QTemporaryDir folder;
        const QString target = folder.filePath("P0000001.JPG");
        const QDateTime time(QDate(2003, 4, 5), QTime(6, 7, 8));
        // The file object goes at the end of each call, finished or not. What it leaves in the
        // folder after a refusal shows in the list at the end.
        const auto make = [&](const char* content) {
            UnfinishedFile file(target, UnfinishedFile::Kind::New);
            file.write(content);
            file.setTime(time);
            return attempt([&] { file.finish(Paths::Durability::Cached); });
        };
        QVERIFY(make("first"));
        QCOMPARE(QFileInfo(target).lastModified(), time);
        QVERIFY(!make("second"));
        QCOMPARE(contentOf(target), "first");
        // A link to nothing doesn't exist for QFile::exists, yet its name is taken. The list below
        // needs QDir::System to show such a link.
        QVERIFY(QFile::remove(target) && ::symlink("nowhere", QFile::encodeName(target)) == 0);
        QVERIFY(!make("third"));
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files | QDir::System), QStringList("P0000001.JPG"));
    }

    void longNamesLeaveNoRoomForATemporaryOne() {
        const QTemporaryDir folder;
        const QString source = folder.filePath("a");
        Paths::writeFile(source, "x");
        // The lengths are in bytes, and 長 takes three in UTF-8: 248 is 2 letters a and 82 of 長,
        // 255 is 85 of 長. 255 bytes is the most that common Linux file systems allow, so nothing
        // can be added to such a name.
        for (const int length : {248, 249, 255}) {
            const QString name = QString(length % 3, u'a') + QString(length / 3, QChar(u'長'));
            const QString file = folder.filePath(name);
            Paths::writeFile(file, "old");
            Paths::copyFile(source, file);
            QCOMPARE(contentOf(file), "x");
        }
        QCOMPARE(QDir(folder.path()).entryList(QDir::Files).size(), 4);
    }

    // The mask belongs to the whole program: while it's 0, other threads make files that anybody can change.
    void theFileMaskStays() {
        const QTemporaryDir folder;
        std::atomic<bool> isDone = false;
        std::atomic<int> changes = 0;
        // umask() tells the mask only by setting another, which would disturb what is measured.
        // The 12 characters are the 7 of "\nUmask:", a tab and four digits.
        const auto mask = [] {
            QFile status("/proc/self/status");
            if (!status.open(QFile::ReadOnly)) return QByteArray();
            const QByteArray text = status.readAll();
            return text.mid(text.indexOf("\nUmask:"), 12);
        };
        const QByteArray usual = mask();
        // Until join() no check may leave the test: a std::thread destroyed while it can still be
        // joined ends the program.
        std::thread watcher([&] {
            while (!isDone)
                changes += mask() != usual;
        });
        // The comma makes both calls the body of the loop. As the file is removed each time, every
        // round makes a new one.
        for (int i = 0; i < 5000; ++i)
            Paths::writeFile(folder.filePath(QString::number(i % 10)), "x", Paths::Durability::Cached),
                QFile::remove(folder.filePath(QString::number(i % 10)));
        isDone = true;
        watcher.join();
        QCOMPARE(changes, 0);
    }

    void aSharedFolderSharesWhatIsMadeInIt() {
        const QTemporaryDir place;
        const auto rights = [&](const QString& path) {
            struct stat status {};
            ::stat(QFile::encodeName(place.filePath(path)), &status);
            return QString::number(status.st_mode & 07777, 8);
        };
        const QByteArray folder = QFile::encodeName(place.path());
        // Folders made inside take over the set-group-ID bit and the group's rights, files the
        // rights without those to execute: 02775 leads to 664, 02755 to 644. A usual mask of 022
        // alone would give 644 both times.
        for (const auto& [ofFolder, expected] :
             {std::pair(02775, "2775 2775 664 664"), std::pair(02755, "2755 2755 644 644")}) {
            QVERIFY(::chmod(folder, ofFolder) == 0);
            QVERIFY(basFileIO::CreateFolderPath(place.filePath("job/PIC")));
            Paths::writeFile(place.filePath("job/PIC/a"), "x");
            Database::create(place.filePath("job/b")).close();
            QCOMPARE(
                (QStringList{rights("job"), rights("job/PIC"), rights("job/PIC/a"), rights("job/b")}.join(
                    u' ')),
                expected);
            // A folder left from the first round would keep its 2775 in the second.
            QVERIFY(QDir(place.filePath("job")).removeRecursively());
        }
    }

    void fullDiskIsReportedAsSuch() {
        QCOMPARE(Failure::fromErrno(ENOSPC, {}).number(), int(Failure::DiskFull));
        QCOMPARE(Failure::fromErrno(EIO, {}).number(), int(Failure::DeviceError));
    }
};

QTEST_GUILESS_MAIN(TestPaths)
#include "tst_Paths.moc"
