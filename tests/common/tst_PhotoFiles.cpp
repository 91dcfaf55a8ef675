/*
 * Checks how the library finds, copies, deletes and renames the files that belong together as one
 * photo: the picture, its siblings of the same name with other extensions, and its thumbnails in
 * PICM and PICS. init() builds a sample job with one photo for each test and opens it through
 * m_job. A test then puts more files below PHOTO, calls the library and looks at what lies on the
 * disk. Changes to files are tied to the transactions of the database, so they are checked before
 * and after a commit or rollback.
 */
#include "CameraPreview.h"
#include "Failure.h"
#include "FreeFileNumbers.h"
#include "NewPhotos.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlLXCommon.h"

#include <QDir>
#include <QTest>

using namespace mdlLXCommon;

class tst_PhotoFiles : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    // Stands after m_sample because members are destroyed in reverse order: the job goes before
    // the sample whose folder it has open.
    std::unique_ptr<ProjectDatabase> m_job;

    QString file(const QString& name) const { return m_sample->folder() + "/PHOTO/" + name; }

    // Every file gets its own relative name as content, so a test can tell later whether it was
    // overwritten. A QVERIFY that fails in here leaves just this helper, not the test that called
    // it.
    void add(const QStringList& names) {
        for (const QString& name : names) {
            // QFile makes no folders, and DRA or camera may not be there yet.
            QDir().mkpath(QFileInfo(file(name)).path());
            QFile opened(file(name));
            QVERIFY(opened.open(QIODevice::WriteOnly) && opened.write(name.toUtf8()) > 0);
        }
    }

    void copy(const QString& source, const QString& target) {
        NoProgress progress;
        // Called with the failure of a copy, if there was one; false tells that it didn't succeed.
        const auto arrived = [](qsizetype, const std::optional<Failure>& failure) { return !failure; };
        QVERIFY(NewPhotos::copyFiles(*m_job, {{FamilyCopies(source, target), {}}}, progress, arrived));
    }

    // The folders come in a fixed order and QDir sorts the names without regard to letter case, so
    // lists can be compared as they are. A folder that doesn't exist adds nothing.
    QStringList files() const {
        QStringList names;
        for (const char* folder : {"PIC", "PICM", "PICS"})
            for (const QString& name : QDir(file(folder)).entryList(QDir::Files))
                names << QString(folder) + '/' + name;
        return names;
    }

private slots:
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_sample->addPhoto(0);
        // The sample is closed before the library opens the same folder. Tests that need more rows
        // insert them through the connection of m_job.
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
    }

    void knowsFamilies() {
        QVERIFY(!FileFamilyExists(file("PIC/P0000003.JPG")));
        // One member is enough for the family to exist, even when the .JPG that is asked for
        // doesn't. Each member is removed again, so the next one has to be found by its own
        // extension.
        for (const char* extension : {"tif", "SFC", "PNG", "PDF", "DXF"}) {
            const QString member = file("PIC/P0000003.") + extension;
            SampleJob::writeJpeg(member);
            QTRY_VERIFY2(FileFamilyExists(file("PIC/P0000003.JPG")), extension); // servers tell it late
            QVERIFY(IsSameFileFamily(member, file("PIC/p0000003.jpg")));
            QFile::remove(member);
        }
        QVERIFY(IsSameFileFamily(file("PICM/P0000003.TNM"), file("PIC/P0000003.JPG")));
        QVERIFY(!IsSameFileFamily(file("PIC/P0000004.JPG"), file("PIC/P0000003.JPG")));
        // The same number isn't enough: a .txt beside the photo is no member, which is why
        // copiesFamilies() expects it to stay behind.
        QVERIFY(!IsSameFileFamily(file("PIC/P0000003.txt"), file("PIC/P0000003.JPG")));

        QCOMPARE(GetMediumThumbnailPath(file("PIC/P0000012.JPG")), file("PICM/P0000012.TNM"));
        QCOMPARE(GetSmallThumbnailPath(file("pic/P0000012.JPG")), file("PICS/P0000012.TNS"));
        // Paths outside PIC come back unchanged, while "pic" in small letters still counts as PIC.
        QCOMPARE(GetSmallThumbnailPath(file("DRA/D0000012.JPG")), file("DRA/D0000012.JPG"));

        add({"DRA/D0000001.dwg", "DRA/d0000002.jpg", "DRA/D0000004.XYZ", "DRA/D0000003old.JPG"});
        // 1, 2 and 4 are taken, whatever the extension or letter case. "D0000003old" has more than
        // digits after the letter and leaves 3 free. With 5 taken by hand, next() gives 3, 6 and
        // 7, though no file is made in between.
        FreeFileNumbers drawings(file("DRA"), 'D');
        drawings.take(5);
        for (const int number : {3, 6, 7})
            QCOMPARE(drawings.next(), number);
        QCOMPARE(FreeFileNumbers(file("nowhere"), 'D').next(), 1);
    }

    // A job from a stranger: its links lead to files of the user.
    void leavesForeignFilesAlone() {
        const QTemporaryDir home;
        const QString letter = home.filePath("letter"), photo = file("PIC/P0000001.JPG");
        // Writes four bytes, the size that is compared after the photo was loaded.
        const auto write = [&] {
            QFile opened(letter);
            return opened.open(QIODevice::WriteOnly) && opened.write("mine") > 0;
        };
        QVERIFY(write() && QDir().mkpath(file("PICS")) && QDir(home.path()).mkpath("PICM"));
        // Three ways out of the job: a thumbnail that is a link, a thumbnail folder that is one,
        // and a picture that is one.
        QVERIFY(QFile::link(letter, file("PICS/P0000001.TNS")));
        QVERIFY(QFile::link(home.filePath("PICM"), file("PICM")));
        QVERIFY(QFile::link(letter, file("PIC/P0000002.JPG")));

        // Loading has to give a picture although neither thumbnail may be written through its
        // link.
        QVERIFY(!LoadPicture(photo, {20, 20}, 0).isNull());
        QCOMPARE(QFileInfo(letter).size(), 4);
        QVERIFY(QDir(home.filePath("PICM")).isEmpty());
        QVERIFY_THROWS_EXCEPTION(Failure, FamilyCopies(file("PIC/P0000002.JPG"), file("PIC/P0000003.JPG")));

        // Now PIC itself is the link, so the unchanged path in photo leads out of the job.
        // Deleting must throw and leave the file there.
        QVERIFY(QFile::rename(file("PIC"), home.filePath("PIC")) &&
                QFile::link(home.filePath("PIC"), file("PIC")));
        QVERIFY_THROWS_EXCEPTION(Failure, DeleteFileFamily(*m_job, photo, true));
        QVERIFY(QFile::exists(photo));
    }

    void copiesFamilies() {
        add({"PIC/P0000001.TIF", "PIC/P0000001.txt", "PIC/P0000005.TIF", "PICM/P0000005.TNM"});
        m_job->BeginTransaction();
        // Number 5 has no .JPG yet, but a .TIF and a thumbnail. The photo comes in, the .TIF that
        // is there isn't replaced by the one of number 1.
        copy(file("PIC/P0000001.JPG"), file("PIC/P0000005.JPG"));
        QVERIFY(QFile::exists(file("PIC/P0000005.JPG")));
        QVERIFY(!QFile::exists(file("PICM/P0000005.TNM"))); // it showed another photo
        QFile old(file("PIC/P0000005.TIF"));
        QVERIFY(old.open(QIODevice::ReadOnly));
        QCOMPARE(old.readAll(), "PIC/P0000005.TIF");
        // Takes back the copied .JPG. The thumbnail that was removed doesn't return, so it is
        // missing from the list below.
        m_job->RollbackTransaction();
        QCOMPARE(files(), QStringList({"PIC/P0000001.JPG", "PIC/P0000001.TIF", "PIC/P0000001.txt",
                                       "PIC/P0000005.TIF"}));
    }

    // Cameras write .jpg and .jpeg. Where letter case counts for nothing, a second copy would replace the
    // first.
    void copiesAPhotoOnce() {
        add({"camera/a.tif"});
        SampleJob::writeJpeg(file("camera/a.jpg"));
        SampleJob::writeJpeg(file("camera/b.jpeg"));
        // The photo takes the whole target name, its .tif just the number, with the extension as
        // it was written.
        copy(file("camera/a.jpg"), file("PIC/P0000002.JPG"));
        copy(file("camera/b.jpeg"), file("PIC/P0000003.JPG"));
        QCOMPARE(files(), QStringList({"PIC/P0000001.JPG", "PIC/P0000002.JPG", "PIC/P0000002.tif",
                                       "PIC/P0000003.JPG"}));
    }

    void keepsThumbnails() {
        // x.txt is there to make the folder; the filter for *.TNS below keeps it out of the list.
        add({"picm/p0000009.tnm", "pics/x.txt"}); // a job that was unpacked with small letters
        const auto thumbnails = [&] {
            return QDir(file("picm")).entryList(QDir::Files) + QDir(file("pics")).entryList({"*.TNS"});
        };
        const QString photo = file("PIC/P0000001.JPG");
        QVERIFY(LoadPreview(photo, {40, 40}, 1).isNull());
        addCameraPreview(photo);
        QCOMPARE(LoadPreview(photo, {40, 40}, 1).size(),
                 QSize(30, 40)); // of the camera's, which makes no file
        // Loading the picture, unlike the preview, stores both thumbnails, and in the folders with
        // small letters that exist already.
        QCOMPARE(LoadPicture(photo, {40, 40}, 1).size(), QSize(30, 40));
        QCOMPARE(thumbnails(), QStringList({"P0000001.TNM", "p0000009.tnm", "P0000001.TNS"}));

        // Another program puts an older photo in its place.
        QTest::qWait(20);
        SampleJob::writeJpeg(file("square.jpg"), {60, 60});
        QFile older(file("square.jpg"));
        // With a date of 2020 the new photo is older than its thumbnails, so asking whether the
        // photo is newer wouldn't notice the change. The size does tell: the square gives 40 x 40,
        // an outdated thumbnail would give 30 x 40.
        QVERIFY(older.open(QFile::ReadWrite) &&
                older.setFileTime(QDateTime(QDate(2020, 4, 1), {}), QFile::FileModificationTime));
        older.close();
        QVERIFY(QFile::remove(photo) && older.rename(photo));
        QCOMPARE(LoadPicture(photo, {40, 40}, 1).size(), QSize(40, 40));

        DeleteThumbnailFiles(file("PIC/P0000009.JPG"));
        DeleteThumbnailFiles(file("PIC/P0000001.JPG"));
        QCOMPARE(thumbnails(), QStringList());
    }

    // In whichever order files and rows change: what a row names at the end stays.
    void deletesFamilies() {
        add({"PIC/P0000001.PNG", "PIC/P0000001.TIF", "PIC/P0000001.TNM", "PICM/P0000001.TNM",
             "PICS/P0000001.TNS", "PIC/P0000002.JPG"});
        const Database& rows = m_job->GetConnection();
        // A second row names the .TIF, in small letters. That file has to outlive the family of
        // the first row.
        rows.insert("tPicInfo", {{"PicFileName", "p0000001.tif"}});
        const QStringList before = files();

        m_job->BeginTransaction();
        DeleteFileFamily(*m_job, file("PIC/P0000001.JPG"), true);
        // Files wait for the commit; until then a rollback has nothing to bring back.
        QCOMPARE(files(), before);
        m_job->RollbackTransaction();
        QCOMPARE(files(), before);

        m_job->BeginTransaction();
        DeleteFileFamily(*m_job, file("PIC/P0000001.JPG"), true);
        // The row goes after the call that deletes its files. So which names are still in use has
        // to be settled at the commit, not in DeleteFileFamily().
        rows.execute("DELETE FROM tPicInfo WHERE PicInfoID = 1");
        m_job->CommitTransaction();
        QCOMPARE(files(), QStringList({"PIC/P0000001.TIF", "PIC/P0000002.JPG"}));
    }

    void renamesFamilies() {
        add({"PIC/P0000001.PNG", "PIC/P0000001.TIF", "PICM/P0000001.TNM",
             "PICS/P0000008.TNS"}); // of an earlier photo
        const Database& rows = m_job->GetConnection();
        rows.insert("tPicInfo", {{"PicFileName", "P0000001.TIF"}});
        const QStringList before = files();
        // RenameFileFamily() takes the new path first, then the old one.
        const auto rename = [&](bool commit) {
            m_job->BeginTransaction();
            QVERIFY(RenameFileFamily(*m_job, file("PIC/P0000008.JPG"), file("PIC/P0000001.JPG")));
            QVERIFY(QFile::exists(file("PIC/P0000001.JPG"))); // until the rows have the new name for good
            rows.execute("UPDATE tPicInfo SET PicFileName = 'P0000008.JPG' WHERE PicInfoID = 1");
            commit ? m_job->CommitTransaction() : m_job->RollbackTransaction();
        };
        rename(false);
        QCOMPARE(files(), before);

        rename(true);
        // The .TIF keeps its number because the second row names it. The old thumbnail of number 8
        // is gone, as it would show the wrong photo.
        QCOMPARE(files(), QStringList({"PIC/P0000001.TIF", "PIC/P0000008.JPG", "PIC/P0000008.PNG",
                                       "PICM/P0000008.TNM"}));

        add({"PIC/P0000009.PNG"});
        m_job->BeginTransaction();
        // P0000009.JPG is free, but a .PNG has that number. The renamed photo would join a strange
        // family, so the call refuses and moves nothing.
        QVERIFY(!RenameFileFamily(*m_job, file("PIC/P0000009.JPG"), file("PIC/P0000008.JPG")));
        m_job->RollbackTransaction();
        QVERIFY(QFile::exists(file("PIC/P0000008.JPG")) && !QFile::exists(file("PIC/P0000009.JPG")));
    }

    void formatsDates() {}
};

QTEST_MAIN(tst_PhotoFiles)
#include "tst_PhotoFiles.moc"
