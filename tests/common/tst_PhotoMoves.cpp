// Photos move between folders, into the dustbin and back, and go for good; whatever is done, every folder
// stays numbered from 1 to n, every row keeps its file and every file its row.
#include "DeletePhotos.h"
#include "JobFolders.h"
#include "OwnMounts.h"
#include "Paths.h"
#include "PhotoCopies.h"
#include "PhotoFolders.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QDir>
#include <QRandomGenerator>
#include <QScopeGuard>
#include <QSet>
#include <QTest>

using Ids = QList<int>;

// Set in main() before the tests run; without mounts of its own the test of the full disk is
// skipped.
static bool hasOwnMounts = false;

// Tests fill m_sample first and then call open(), after which they work through the library.
// Photos are numbered from 1 in the order of adding, which is why plain numbers stand for them.
// Folder 0 holds photos that lie in no folder, -1 is the dustbin.
class tst_PhotoMoves : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    NoProgress m_progress;

    ProjectDatabase& job() { return *m_job; }
    const Database& rows() { return m_job->GetConnection(); }
    // Has to come after the last call that adds to m_sample, since it closes the sample.
    void open() {
        m_sample->close();
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
    }
    // In the order of the folder, so comparing the lists checks the places too.
    Ids photos(int folder) { return JobFolders::GetFolderPhotoIDs(m_job->RequireConnection(), folder); }

    // Gives one line of text for each broken rule and an empty list when all is in order. Tests
    // call it after their changes, the random one after every step.
    QStringList faults() {
        QStringList found;
        QHash<int, int> last;
        // Sorted by folder and place, so one counter for each folder is enough. Folder 0 and the
        // dustbin are checked like the others.
        Query place(rows(), "SELECT FolderID2, ViewNo, PicInfoID FROM tPicInfo ORDER BY FolderID2, ViewNo");
        while (place.next())
            if (place.number(1) != ++last[place.number(0)])
                found << QString("photo %1 is number %2 of folder %3")
                             .arg(place.number(2))
                             .arg(place.number(1))
                             .arg(place.number(0));

        // Compares both ways: names in rows without a file, and files that no row names. A folder
        // that doesn't exist counts as empty, so a job without drawings passes.
        const auto compare = [&](const char* folder, const char* names) {
            QSet<QString> rowNames;
            for (Query row(rows(), names); row.next();)
                rowNames << row.text(0);
            const QStringList list = QDir(m_job->GetPhotoFolder() + '/' + folder).entryList(QDir::Files);
            const QSet<QString> files(list.begin(), list.end());
            for (const QString& name : rowNames - files)
                found << "no file " + name;
            for (const QString& name : files - rowNames)
                found << "no row for " + name;
        };
        compare("PIC", "SELECT PicFileName FROM tPicInfo");
        compare("DRA", "SELECT DraFileName FROM tPicInfoDra");
        return found;
    }

private slots:
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
    }

    void putsPhotosWhereTheyAreDropped_data() {
        QTest::addColumn<Ids>("moved");
        // The photo in front of which the others are put; 0 means the end of the folder.
        QTest::addColumn<int>("before");
        QTest::addColumn<Ids>("first");
        QTest::addColumn<Ids>("second");
        // 1 to 5 are in the first folder, 6 to 8 in the second one.
        QTest::newRow("to the end, in the order of selecting")
            << Ids{3, 1} << 0 << Ids{2, 4, 5, 3, 1} << Ids{6, 7, 8};
        QTest::newRow("before one") << Ids{5, 4} << 2 << Ids{1, 5, 4, 2, 3} << Ids{6, 7, 8};
        // Photo 3 is the mark and moves itself, so the place is before the next one that stays: 2
        // stays ahead, then come 1 and 3, then 4 and 5.
        QTest::newRow("before one that moves too") << Ids{1, 3} << 3 << Ids{2, 1, 3, 4, 5} << Ids{6, 7, 8};
        QTest::newRow("from another folder") << Ids{8, 6} << 4 << Ids{1, 2, 3, 8, 6, 4, 5} << Ids{7};
        // Both folders close their gaps, and the order of selecting counts across them: 7 comes
        // before 2.
        QTest::newRow("from both") << Ids{7, 2} << 1 << Ids{7, 2, 1, 3, 4, 5} << Ids{6, 8};
        // The second 2 is dropped and 99 passed over, without an error.
        QTest::newRow("twice, and one that isn't there")
            << Ids{2, 2, 99} << 0 << Ids{1, 3, 4, 5, 2} << Ids{6, 7, 8};
    }

    void putsPhotosWhereTheyAreDropped() {
        QFETCH(Ids, moved);
        QFETCH(int, before);
        const int first = m_sample->addFolder("A"), second = m_sample->addFolder("B");
        // Photos 1 to 5 go into the first folder, 6 to 8 into the second.
        for (int i = 0; i < 8; ++i)
            m_sample->addPhoto(i < 5 ? first : second);
        open();
        PhotoFolders::MovePhotos(job(), moved, first, before);
        QTEST(photos(first), "first");
        QTEST(photos(second), "second");
        QCOMPARE(faults(), QStringList());
    }

    void takesTheNamesOfItsFolder() {
        int folder = 0;
        // Each folder becomes the parent of the next, which gives seven levels.
        for (int level = 1; level <= 7; ++level)
            folder = m_sample->addFolder(QString("層%1").arg(level), folder);
        const int photo = m_sample->addPhoto(0);
        m_sample->addNote("tPicInfoFolderNote", photo, "以前");
        open();
        // The first and fifth class without a gap, then a comma and the notes. group_concat()
        // gives NULL when there are no notes, and NULL would swallow the whole text, hence
        // coalesce().
        const auto names = [&] {
            return rows().text("SELECT Folder1 || Folder5 || ',' || coalesce((SELECT group_concat(Note, '') "
                               "FROM tPicInfoFolderNote WHERE PicInfoID = 1), '') FROM tPicInfo");
        };
        PhotoFolders::MovePhotos(job(), {photo}, folder);
        // There are five fields for classes, so levels 6 and 7 go into the note, where they
        // replace what stood there before.
        QCOMPARE(names(), "層1層5,層6層7");
        QVERIFY(rows().text("SELECT Folder5RTF FROM tPicInfo").startsWith("{\\rtf"));
        // In the dustbin the photo has no names of folders; restoring it has to fill them in
        // again.
        PhotoFolders::MovePhotos(job(), {photo}, -1);
        QCOMPARE(names(), ",");
        PhotoFolders::RestorePhotos(job(), {photo});
        QCOMPARE(names(), "層1層5,層6層7");
    }

    // 種別, 細別 and the note below the classes are typed where no folder has them.
    void typedClassesComeAlong() {
        // Two branches below 工事, each with a 土工. Only the one under 施工状況写真 has a folder 掘削工 below
        // it.
        const int works = m_sample->addFolder("工事"), photos = m_sample->addFolder("施工状況写真", works);
        const int earth = m_sample->addFolder("土工", photos), digging = m_sample->addFolder("掘削工", earth);
        const int others = m_sample->addFolder("出来形管理写真", works),
                  same = m_sample->addFolder("土工", others);
        const int bridge = m_sample->addFolder("橋梁工", others);
        // The photo lies at level 3, so its first three classes are those of its folders. 掘削工,
        // 土砂掘削 and the note 予備 were typed.
        const int photo = m_sample->addPhoto(earth, {},
                                             {{"Folder1", "工事"},
                                              {"Folder2", "施工状況写真"},
                                              {"Folder3", "土工"},
                                              {"Folder4", "掘削工"},
                                              {"Folder5", "土砂掘削"}});
        m_sample->addNote("tPicInfoFolderNote", photo, "予備");
        open();
        // Leaves out Folder1, which is the same throughout. Slashes at the end stand for empty
        // fields: "///" means no Folder4, no Folder5 and no note.
        const auto classes = [&](int id) {
            const PicInfo3 record = mdlLXDBPicInfoData::GetPicInfo(job(), id);
            return QStringList{record.Folder2, record.Folder3, record.Folder4, record.Folder5,
                               record.FolderNote}
                .join(u'/');
        };
        // The new folder has another parent but the same name, 土工. So Folder2 changes and the
        // typed texts under 土工 remain.
        const int copy = AddPhotoRecord(job(), mdlLXDBPicInfoData::GetPicInfo(job(), photo), same);
        QCOMPARE(classes(copy), "出来形管理写真/土工/掘削工/土砂掘削/予備");
        PhotoFolders::MovePhotos(job(), {photo}, -1);
        PhotoFolders::RestorePhotos(job(), {photo});
        QCOMPARE(classes(photo), "施工状況写真/土工/掘削工/土砂掘削/予備");
        // The folder has the very name that was typed, so nothing changes to the eye. From now on
        // 掘削工 belongs to the folder, which matters for the next move.
        PhotoFolders::MovePhotos(job(), {photo}, digging);
        QCOMPARE(classes(photo), "施工状況写真/土工/掘削工/土砂掘削/予備");
        // A name that was the folder's own isn't taken for a typed one, and takes along what stood under it.
        QCOMPARE(PhotoFolders::TypedTextsLost(job(), {photo}, earth), 2);
        PhotoFolders::MovePhotos(job(), {photo}, earth);
        QCOMPARE(classes(photo), "施工状況写真/土工///");
        // The photo has nothing typed any more, so all three come from the copy: 掘削工, 土砂掘削 and 予備.
        // They stood under 土工, and the new folder is called 橋梁工.
        QCOMPARE(PhotoFolders::TypedTextsLost(job(), {photo, copy}, bridge), 3);
        QCOMPARE(PhotoFolders::TypedTextsLost(job(), {photo, copy}, -1), 0);
        QCOMPARE(PhotoFolders::TypedTextsLost(job(), {photo, copy}, same), 0);
        PhotoFolders::MovePhotos(job(), {copy}, bridge);
        QCOMPARE(classes(copy), "出来形管理写真/橋梁工///");
        // What was typed before the photo lay in a folder comes into its first one.
        PhotoFolders::MovePhotos(job(), {copy}, 0);
        // Typed while the copy lies in no folder. The next folder fills in the first three classes
        // and must leave the fourth alone.
        mdlLXDBPicInfoData::SetItem(job(), copy, PhotoItem::Folder4, "掘削工");
        PhotoFolders::MovePhotos(job(), {copy}, earth);
        QCOMPARE(classes(copy), "施工状況写真/土工/掘削工//");
    }

    // Out of the dustbin photos come as from the folder before, and so do their copies. When that one is
    // gone, nobody knows any more under which 工種 the texts stood.
    void typedClassesStayUnderTheirNames() {
        const int earth = m_sample->addFolder("土工"), paving = m_sample->addFolder("舗装工");
        const QList<std::pair<QString, QVariant>> typed{
            {"Folder1", "土工"}, {"Folder4", "掘削工"}, {"Folder5", "土砂掘削"}};
        for (int i = 0; i < 2; ++i)
            m_sample->addPhoto(earth, {}, typed);
        open();
        // Works on a record that was read from photo 1 and adds a new photo from it. Photo 1
        // itself stays in the dustbin, so the same copy can be tried with several folders.
        const auto copyInto = [&](int folder) {
            PicInfo3 photo = mdlLXDBPicInfoData::GetPicInfo(job(), 1);
            PhotoFolders::TakeFromDustbin(job(), photo);
            photo = mdlLXDBPicInfoData::GetPicInfo(job(), AddPhotoRecord(job(), photo, folder));
            return photo.Folder1 + photo.Folder4 + photo.Folder5;
        };
        PhotoFolders::MovePhotos(job(), {1, 2}, -1);
        QCOMPARE(copyInto(earth), "土工掘削工土砂掘削");
        QCOMPARE(copyInto(paving), "舗装工");
        QCOMPARE(PhotoFolders::TypedTextsLost(job(), {1, 2}, earth), 0);
        // Two photos with two typed texts each make 4. Back in the folder they came from, they
        // would lose none.
        QCOMPARE(PhotoFolders::TypedTextsLost(job(), {1, 2}, paving), 4);

        // Takes away the folder that the way back led to. The count for the other folder stays at
        // 4.
        PhotoFolders::DeleteFolder(job(), earth, m_progress);
        QCOMPARE(copyInto(paving), "舗装工");
        QCOMPARE(PhotoFolders::TypedTextsLost(job(), {1, 2}, paving), 4);
    }

    // What is put in order within the dustbin keeps its way back; what came from a deleted folder has none,
    // even when another folder gets the number.
    void findsTheWayBack() {
        const int kept = m_sample->addFolder("A"), gone = m_sample->addFolder("B");
        // Photos 1 and 4 lie in A, 2 in B, and 3 in no folder.
        for (int folder : {kept, gone, 0, kept})
            m_sample->addPhoto(folder);
        open();
        PhotoFolders::MovePhotos(job(), {1, 2, 3}, -1);
        // From the dustbin into the dustbin, in front of photo 1: this changes the order alone and
        // mustn't store -1 as the folder to go back to.
        PhotoFolders::MovePhotos(job(), {2}, -1, 1);
        QCOMPARE(photos(-1), (Ids{2, 1, 3}));
        PhotoFolders::DeleteFolder(job(), gone, m_progress);
        // Gives the number of the deleted folder to a new one. If photo 2 still remembered the
        // number, it would come back into a folder where it never was.
        rows().insert("tPicInfoFolder", {{"FolderID", gone}, {"ParentID", 0}, {"Level", 1}, {"Namae", "C"}});
        // Returns the folders that got photos. Photo 2 has no way back and stays, 4 isn't in the
        // dustbin and keeps its place; 1 therefore comes behind it.
        QCOMPARE(PhotoFolders::RestorePhotos(job(), {2, 1, 3, 4}), (Ids{kept, 0}));
        QCOMPARE(photos(-1), Ids{2});
        QCOMPARE(photos(kept), (Ids{4, 1}));
        QCOMPARE(photos(0), Ids{3});
    }

    // Thumbnails make room: their own and, where those aren't enough, all others.
    void leavesAFolderOnAFullDisk_data() {
        QTest::addColumn<Ids>("moved"); // none: the folder is deleted
        QTest::newRow("one photo") << Ids{7};
        QTest::newRow("the folder") << Ids();
    }

    void leavesAFolderOnAFullDisk() {
        if (!hasOwnMounts) QSKIP("this system gives the test no disk of its own");
        QFETCH(Ids, moved);
        const QTemporaryDir disk;
        const QByteArray place = QFile::encodeName(disk.path()), usual = qgetenv("TMPDIR");
        QCOMPARE(mount("none", place, "tmpfs", 0, "size=20m"), 0);
        // Runs before disk is destroyed, as it was declared later. The job is closed first, and
        // MNT_DETACH takes the mount away even if something on it is still open.
        const auto unmount = qScopeGuard([&] {
            m_job->CloseProjectDatabase(false);
            umount2(place, MNT_DETACH);
        });
        // Set just while the new sample is made, so that its folder lies on the small disk.
        // Afterwards the old value returns, or the variable is removed if there was none.
        qputenv("TMPDIR", place);
        m_sample = std::make_unique<SampleJob>();
        usual.isNull() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", usual);
        const int folder = m_sample->addFolder("A");
        m_sample->addPhotos(folder, 300);
        open();
        QVERIFY(QDir(m_job->GetPhotoFolder()).mkdir("PICM"));
        // 300 thumbnails of 8000 bytes are about 2.4 MB that can be given up when room is needed.
        for (const QString& name : QDir(m_job->GetPicFolder()).entryList(QDir::Files))
            Paths::writeFile(mdlLXCommon::GetMediumThumbnailPath(m_job->GetPicFolder() + '/' + name),
                             QByteArray(8000, 'x'), Paths::Durability::Cached);
        QFile others(disk.filePath("others"));
        // Unbuffered, so that each write reaches the disk at once and the loop ends when nothing
        // more fits.
        QVERIFY(others.open(QIODevice::WriteOnly | QIODevice::Unbuffered));
        while (others.write(QByteArray(4096, 'x')) > 0) {
        }

        if (moved.isEmpty())
            QVERIFY(PhotoFolders::DeleteFolder(job(), folder, m_progress));
        else
            PhotoFolders::MovePhotos(job(), moved, -1);
        // The move has to succeed on the full disk: one photo in the dustbin, or all 300 when
        // their folder is deleted.
        QCOMPARE(photos(-1).size(), moved.isEmpty() ? 300 : moved.size());
        QCOMPARE(photos(folder).size(), 300 - photos(-1).size());
    }

    void deletesAllThatBelongsToAPhoto() {
        const int folder = m_sample->addFolder("A");
        m_sample->addPhotos(folder, 3);
        m_sample->addAlbum("検査用", {3, 2, 1});
        open();
        QCOMPARE(DeletePhotos(job(), {2, 1}, false).photos, (Ids{2, 1}));
        // Asks the database for its tables, so one that is added later with such a name and column
        // is checked without a change here.
        for (const QString& table : rows().tables())
            if (table.startsWith("tPicInfo") && rows().hasColumn(table, "PicInfoID"))
                QCOMPARE(rows().number("SELECT count(*) FROM " + table + " WHERE PicInfoID <> 3"), 0);
        // What belongs to photo 3 must still be there: one table with its two rows.
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoTable"), 1);
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoTableRow"), 2);
        // The album began with photo 3, which has to be left as the single entry, at place 1.
        QCOMPARE(rows().text("SELECT group_concat(PicInfoID || '/' || vno) FROM tAlbumPics"), "3/1");
        QCOMPARE(faults(), QStringList());
    }

    void aPhotoThatCantBeDeletedStaysWhole() {
        m_sample->addPhotos(0, 3);
        open();
        // Stands for any failure halfway through one photo. ABORT takes back the failing statement
        // alone, so what was deleted before it has to be restored by the library. As a temporary
        // trigger it belongs to this connection and isn't stored in the job.
        rows().execute("CREATE TEMP TRIGGER no BEFORE DELETE ON tPicInfoNote WHEN old.PicInfoID = 2 "
                       "BEGIN SELECT raise(ABORT, 'refused'); END");
        const DeletedPhotos deleted = DeletePhotos(job(), {1, 2, 3}, false);
        // The failure of photo 2 doesn't stop photo 3 from being deleted.
        QCOMPARE(deleted.photos, (Ids{1, 3}));
        QVERIFY(deleted.failure && deleted.failure->description().contains("refused"));
        QCOMPARE(photos(0), Ids{2});
        // The drawing of photo 2 is still in its table, and faults() checks that its files are
        // there and that it moved up to place 1.
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoDra"), 1);
        QCOMPARE(faults(), QStringList());
    }

    void staysInOrderWhateverIsDone() {
        // Starts with no folder and the dustbin, so that random moves lead there too.
        Ids folders{0, -1};
        // Every second folder lies inside the one before it.
        for (int i = 0; i < 4; ++i)
            folders << m_sample->addFolder(QString::number(i), i % 2 ? folders.last() : 0);
        for (int i = 0; i < 60; ++i)
            m_sample->addPhoto(folders[2 + i % 4]);
        for (int photo = 1; photo <= 20; ++photo)
            m_sample->addDrawing(photo);
        open();
        // A fixed seed gives the same steps on each run, so the step named in a failure can be
        // reached again.
        QRandomGenerator random(7);
        // 0 for an empty list, which as the place of a move means the end.
        const auto any = [&](const Ids& list) {
            return list.isEmpty() ? 0 : list[random.bounded(list.size())];
        };
        // Draws one to six times, and the same photo may come more than once; from an empty list
        // nothing is chosen.
        const auto some = [&](const Ids& list) {
            Ids chosen;
            for (int i = random.bounded(6); i >= 0 && !list.isEmpty(); --i)
                chosen << any(list);
            return chosen;
        };
        for (int step = 0; step < 300; ++step) {
            const int from = any(folders), to = any(folders);
            // Out of twenty, 8 numbers move photos, 3 order them, 4 put them into the dustbin, 3
            // restore them, 1 deletes and copies, and 1 deletes a folder.
            const int what = random.bounded(20);
            if (what < 8) {
                PhotoFolders::MovePhotos(job(), some(photos(from)), to,
                                         random.bounded(2) ? any(photos(to)) : 0);
            } else if (what < 11) {
                PhotoFolders::OrderPhotos(rows(), from, some(photos(from)));
            } else if (what < 15) {
                PhotoFolders::MovePhotos(job(), some(photos(from)), -1);
            } else if (what < 18) {
                PhotoFolders::RestorePhotos(job(), some(photos(-1)));
            } else if (what < 19) {
                // One time in four the whole dustbin is emptied, otherwise a few photos go.
                DeletePhotos(job(), random.bounded(4) ? some(photos(-1)) : photos(-1), false);
                for (int i = 0; i < 8 && !photos(from).isEmpty(); ++i) // copies get the free numbers
                    AddPhotoRecord(job(), mdlLXDBPicInfoData::GetPicInfo(job(), any(photos(from))), to);
            } else if (folders.size() > 3) {
                // Taken from the end of the list, so a folder inside another goes before its
                // parent. The condition keeps the first real folder beside 0 and -1.
                PhotoFolders::DeleteFolder(job(), folders.last(), m_progress);
                folders.removeLast();
            }
            // Checked after each step, so the message names the one that broke the order and not a
            // later one.
            QVERIFY2(faults().isEmpty(), qPrintable(QString("step %1: ").arg(step) + faults().join(u'\n')));
        }
    }
};

// Written out instead of QTEST_MAIN, so that takeOwnMounts() runs before the application exists
// and its answer is known to the tests.
int main(int count, char** arguments) {
    hasOwnMounts = takeOwnMounts();
    QApplication application(count, arguments);
    tst_PhotoMoves test;
    return QTest::qExec(&test, count, arguments);
}
#include "tst_PhotoMoves.moc"
