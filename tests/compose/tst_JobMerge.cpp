// Two jobs that become one: whole, or not at all.
#include "Failure.h"
#include "FolderOutline.h"
#include "InstallFolder.h"
#include "JobId.h"
#include "JobMerge.h"
#include "OwnMounts.h"
#include "Paths.h"
#include "PhotoFolders.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QDirIterator>
#include <QTest>

// Whether this process can mount a disk for itself. Set once in main; without it the test with the
// full disk is skipped.
static bool hasOwnMounts = false;

// Stands for a user who cancels: step returns false as soon as the share reached is m_share or
// more. With 0 that is the first step, with 0.6 the first one at 60 % or later.
class GivesUp final : public Progress {
public:
    explicit GivesUp(double share) : m_share(share) {}
    bool step(double share, const QString&, const QString&) override { return share < m_share; }

private:
    double m_share;
};

// Two such maps are equal if no file was added, lost or changed. The keys are paths, hidden files
// count, and empty folders don't show.
static QMap<QString, QByteArray> contentsOf(const QString& folder) {
    QMap<QString, QByteArray> contents;
    for (QDirIterator item(folder, QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
         item.hasNext();) {
        QFile file(item.next());
        if (file.open(QIODevice::ReadOnly)) contents[file.fileName()] = file.readAll();
    }
    return contents;
}

// Everything that must find its way, in words: photos by folder, what hangs on them, and albums.
static QStringList photosOf(const Database& job) {
    QStringList photos;
    // Folder 0 and the dustbin, -1, have no row in tPicInfoFolder. The LEFT JOIN keeps their
    // photos, with the number in place of a name. SQLite sorts NULL first, so they lead, 0 before
    // -1.
    for (Query row(job, "SELECT ifnull(Namae, FolderID2) || ' ' || tPicInfo.ViewNo || ' ' || PicFileTitle "
                        "FROM tPicInfo LEFT JOIN tPicInfoFolder AS folder ON folder.FolderID = FolderID2 "
                        "ORDER BY Namae, FolderID2 DESC, tPicInfo.ViewNo");
         row.next();)
        photos << row.text(0);
    return photos;
}

// Joins everything into one text. In SQL, || with NULL gives NULL, so a single lost part makes the
// whole text disappear and not just its own piece.
static QString hangingOn(const Database& job, const QString& title) {
    return job.text("SELECT PresentFlags || FigFileFlags || Folder1 || Folder2 || TmkLinkData || "
                    "(SELECT DraFileTitle FROM tPicInfoDra AS d WHERE d.PicInfoID = p.PicInfoID) || "
                    "(SELECT Note FROM tPicInfoNote AS n WHERE n.PicInfoID = p.PicInfoID) || "
                    "(SELECT Komoku || Sekkei FROM tPicInfoTableRow WHERE KanriID = ManagedTableID) || "
                    "(SELECT kmFontSize FROM tPicInfoTable WHERE ID = ManagedTableID) "
                    "FROM tPicInfo AS p WHERE PicFileTitle = ?",
                    {title});
}

// Photos of several albums would follow one another by AlbumID, so another album that came along
// would show.
static QStringList albumOf(const Database& job) {
    QStringList photos;
    for (Query row(job, "SELECT vno || ' ' || PicFileTitle FROM tAlbumPics JOIN tPicInfo USING (PicInfoID) "
                        "ORDER BY AlbumID, vno");
         row.next();)
        photos << row.text(0);
    return photos;
}

// Each photo has the picture that it had: they are all different.
static QByteArray pictureOf(const Database& job, const QString& title) {
    // The file is found by way of the row in the database, so this checks that name and picture
    // still belong together after the renumbering.
    QFile file(QFileInfo(job.path()).path() + "/PHOTO/PIC/" +
               job.text("SELECT PicFileName FROM tPicInfo WHERE PicFileTitle = ?", {title}));
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

class tst_JobMerge : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_first, m_second;
    // New for each test, so that jobs made in it can't meet those of another test.
    std::unique_ptr<QTemporaryDir> m_place;
    NoProgress m_nobody;

    // The merge takes jobs by the paths of their files, so the tests let go of both databases
    // first. Asking for database() later opens one again.
    void close() {
        m_first->close();
        m_second->close();
    }

private slots:
    void initTestCase() {
        // The user's folder is filled once for all tests, and Reload comes after it so that the
        // program sees the new files.
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    // 工事/A/B and 工事/A/C; the same folders have other ids, and A another letter case.
    void init() {
        m_place = std::make_unique<QTemporaryDir>();
        m_first = std::make_unique<SampleJob>();
        // The inner call runs first: 工事 gets its id before A, and A before B.
        const int a1 = m_first->addFolder("A", m_first->addFolder("工事"));
        const int b = m_first->addFolder("B", a1);
        m_first->addPhoto(b, "b1");
        m_first->addPhoto(b, "b2");
        m_first->addAlbum("一", {1, 2});
        m_first->database().insert("tManageInfo", {{"KojiName", "一"}});

        m_second = std::make_unique<SampleJob>();
        const int a2 = m_second->addFolder("a", m_second->addFolder("工事"));
        // C is made before B here. So the third folder is C in this job and B in the first one,
        // and a folder id that isn't translated leads to the wrong folder.
        const int c = m_second->addFolder("C", a2), b2 = m_second->addFolder("B", a2);
        // Carries a value in each field that hangingOn reads. Folder2 names the folder in this
        // job's letter case, "a".
        const int c1 = m_second->addPhoto(c, "c1",
                                          {{"PresentFlags", "1"},
                                           {"FigFileFlags", 2},
                                           {"Folder1", "工事"},
                                           {"Folder2", "a"},
                                           {"TmkLinkData", "link"}});
        m_second->addDrawing(c1, "図");
        m_second->addNote("tPicInfoNote", c1, "予備");
        m_second->addManagementValues(c1, {{"幅", "1000", "1002"}});
        m_second->addPhoto(b2, "b3");
        // A reference to nothing must not stop the merge.
        m_second->addPhoto(c, "c2", {{"ManagedTableID", 99}}); // whose table is lost
        // Folder 0 holds photos that haven't been sorted in, and -1 is the dustbin, whose photos
        // remember in BeforeFolderID1 and 2 where they came from.
        m_second->addPhoto(0, "取り込み");
        m_second->addPhoto(-1, "ごみ", {{"BeforeFolderID1", c}, {"BeforeFolderID2", c}});
        m_second->addAlbum("二", {3, 2, 1});
        const Database& job = m_second->database();
        job.insert("tManageInfo", {{"KojiName", "二"}});
        // The code refers to its row by the number 7, so the link between the two has to survive
        // the copying.
        job.insert("tManageRosen", {{"ID", 7}, {"Rosen", "川"}});
        job.insert("tManageKasenCode", {{"RosenID", 7}, {"KasenCode", "86"}});
        // Gives this job an id of its own, which a job made from it must not inherit.
        JobId::ensure(job);
        close();
    }

    void aJobTakesThePhotosOfAnother() {
        // C lies at depth 3 but claims level 5. The merge keeps the number as it is, and the
        // outline shows the difference, 5 - 3 = 2.
        m_second->database().execute("UPDATE tPicInfoFolder SET Level = 5 WHERE Namae = 'C'");
        close();
        // Taken after the job is closed, so that no open database changes the files between the
        // two looks.
        const auto before = contentsOf(m_second->folder());
        QCOMPARE(JobMerge::addTo(m_first->databaseFile(), {m_second->databaseFile()}, m_nobody),
                 QStringList());
        const Database& job = m_first->database();
        // "a" joined the folder A and took its spelling; B is there once. C alone is new.
        QCOMPARE(job.text("SELECT group_concat(Namae || Level) FROM tPicInfoFolder"), "工事1,A2,B3,C5");
        QCOMPARE(FolderOutlines::ofJob(job).folders,
                 (QList<FolderOutline>{{"工事", {{"A", {{"B"}, {"C", {}, 2}}}}}}));
        // b3 follows the photos that B had and gets number 3.
        QCOMPARE(photosOf(job), QStringList({"0 1 取り込み", "-1 1 ごみ", "B 1 b1", "B 2 b2", "B 3 b3",
                                             "C 1 c1", "C 2 c2"}));
        // Flags 1 and 2, then the folders. "a" has become "A", as the folder is called in this
        // job. The link, the drawing, the note, the row of values and the font size 10.5 follow.
        QCOMPARE(hangingOn(job, "c1"), "12工事Alink図予備幅100010.5");
        QCOMPARE(albumOf(job), QStringList({"1 b1", "2 b2"})); // its own
        for (const char* title : {"b3", "c1", "c2", "取り込み", "ごみ"})
            QVERIFY(pictureOf(job, title) == pictureOf(m_second->database(), title));
        QCOMPARE(job.text("SELECT DraFileName FROM tPicInfoDra"), "D0000001.JPG");
        // Photos that come in get the number of their new row as serial number too.
        QCOMPARE(job.number("SELECT count(*) FROM tPicInfo WHERE SerialNo <> PicInfoID"), 0);
        close();
        QVERIFY(contentsOf(m_second->folder()) == before);

        // Restoring goes by the remembered folder. In the source that was id 3, which is B in this
        // job, so the id must have been translated for the photo to land in C.
        ProjectDatabase opened(ProjectDatabase::Owner::Library);
        QVERIFY(opened.OpenProjectFile(m_first->databaseFile()));
        const int dustbin = opened.RequireConnection().number("SELECT PicInfoID FROM tPicInfo WHERE "
                                                              "FolderID2 = -1");
        PhotoFolders::RestorePhotos(opened, {dustbin});
        QVERIFY(photosOf(opened.RequireConnection()).contains("C 3 ごみ"));
    }

    // Ledgers and media print the rows of a table as they stand, also where it was corrected late.
    void valuesKeepTheirOrder() {
        // Prepares a target whose row ids have a gap: rows 3 to 20 become 23 to 40, and 3 to 22
        // are free. The tables that come have three rows apiece; if their rows filled the gap in
        // another order, 幅, 高さ and 厚さ would be printed differently.
        const int folder = m_first->addFolder("C");
        for (int photo = 1; photo <= 20; ++photo)
            m_first->addManagementValues(m_first->addPhoto(folder, "x"), {{"長さ", "1", "1"}});
        m_first->database().execute("UPDATE tPicInfoTableRow SET ID = ID + 20 WHERE ID > 2");
        QStringList titles;
        const int other = m_second->addFolder("D");
        for (int photo = 1; photo <= 20; ++photo) {
            titles << QString("表%1").arg(photo);
            m_second->addManagementValues(m_second->addPhoto(other, titles.last()),
                                          {{"幅", "1", "1"}, {"高さ", "2", "2"}, {"厚さ", "3", "3"}});
        }
        close();
        JobMerge::addTo(m_first->databaseFile(), {m_second->databaseFile()}, m_nobody);
        // Rows are read by their ID, the order that counts in print.
        for (const QString& title : titles)
            QCOMPARE(m_first->database().text(
                         "SELECT group_concat(Komoku, ' ') FROM (SELECT Komoku FROM tPicInfoTableRow JOIN "
                         "tPicInfo ON KanriID = ManagedTableID WHERE PicFileTitle = ? ORDER BY "
                         "tPicInfoTableRow.ID)",
                         {title}),
                     "幅 高さ 厚さ");
    }

    void aNewJobTakesTheRecordOfOne() {
        QString made;
        // The number beside the folder is the index of the main job. With 1 it's the second one,
        // whose record, 二, and album come along.
        const std::array<JobMerge::Source, 2> jobs{{{m_first->databaseFile()}, {m_second->databaseFile()}}};
        QCOMPARE(JobMerge::makeJob({m_place->filePath("両方"), 1}, jobs, m_nobody, made), QStringList());
        QCOMPARE(made, m_place->filePath("両方/Photo.lxg"));
        const Database job = Database::open(made);
        // Two photos of the first job and five of the second, with the dustbin's.
        QCOMPARE(job.number("SELECT count(*) FROM tPicInfo"), 7);
        QCOMPARE(albumOf(job), QStringList({"1 c2", "2 b3", "3 c1"}));
        QCOMPARE(job.text("SELECT KojiName FROM tManageInfo"), "二");
        // Joined through RosenID, so the result shows the link and not just the two rows.
        QCOMPARE(job.text("SELECT k.KasenCode || Rosen FROM tManageKasenCode AS k JOIN tManageRosen AS r "
                          "ON r.ID = RosenID"),
                 "86川");
        // Two jobs with the same id would be taken for one.
        QVERIFY(JobId::of(job).isEmpty());
        for (const char* title : {"b1", "c1"})
            QVERIFY(pictureOf(job, title) ==
                    pictureOf(title == QByteArray("b1") ? m_first->database() : m_second->database(), title));
    }

    void olderAndEmptyJobsAreRefused() {
        // An empty text means that the job can be merged.
        QCOMPARE(JobMerge::faultOf(m_second->databaseFile()), "");
        // Photos in folder 0 aren't for submission, so a job with no others counts as empty.
        m_second->database().execute("UPDATE tPicInfo SET FolderID2 = 0");
        QVERIFY(JobMerge::faultOf(m_second->databaseFile()).contains("提出写真が 1 枚も"));
        m_first->stripToFormat(7);
        const QString old = "選択したファイルは 最新のLumidexのデータではありません。";
        QVERIFY(JobMerge::faultOf(m_first->databaseFile()).startsWith(old));
        m_first->close();
        // Merging needs a file that can be written, so this is told although the job is of an old
        // format as well.
        QVERIFY(QFile::setPermissions(m_first->databaseFile(), QFile::ReadOwner)); // as it comes from a CD
        QVERIFY(JobMerge::faultOf(m_first->databaseFile()).contains("読み取り専用を解除"));
        // Jobs in the Jet format get the same answer as those of an older version.
        for (QDirIterator jet(QFINDTESTDATA("../support/jet/jobs"), {"Photo.lxg"}, QDir::Files,
                              QDirIterator::Subdirectories);
             jet.hasNext();)
            QVERIFY(JobMerge::faultOf(jet.next()).startsWith(old));
    }

    // Folders that stay behind keep their photos; the albums close up.
    void onlyChosenFoldersCome() {
        const int b = m_second->database().number("SELECT FolderID FROM tPicInfoFolder WHERE Namae = 'B'");
        // The set names the folders that come: 工事, a and B. C is left out. A Source without a set
        // means the whole job.
        const JobMerge::Source chosen{m_second->databaseFile(), QSet<int>{1, 2, b}};
        close();
        QString made;
        JobMerge::makeJob({m_place->filePath("B"), 0}, {chosen, {m_first->databaseFile()}}, m_nobody, made);
        const Database job = Database::open(made);
        // The main job's b3 comes first in B, before b1 and b2. Folder 0 and the dustbin come
        // along although the set doesn't name them.
        QCOMPARE(photosOf(job), QStringList({"0 1 取り込み", "-1 1 ごみ", "B 1 b3", "B 2 b1", "B 3 b2"}));
        // The album was c2, b3, c1. What remains of it is numbered from 1 again.
        QCOMPARE(albumOf(job), QStringList({"1 b3"}));
        QCOMPARE(job.text("SELECT group_concat(Namae) FROM tPicInfoFolder"), "工事,a,B");
    }

    // Every Friday the colleague's part comes into a new job. What was printed and handed in names photos by
    // their numbers, so the main job's keep theirs, whatever the order of the folders.
    void fridayAfterFriday() {
        const int a = m_first->database().number("SELECT FolderID FROM tPicInfoFolder WHERE Namae = 'A'");
        m_first->addPhoto(m_first->addFolder("後", a), "b4");
        // ViewNo 0 puts the folder first while its photo b4 has the highest number. Photos
        // numbered in the order of the folders would get other numbers than before.
        m_first->database().execute("UPDATE tPicInfoFolder SET ViewNo = 0 WHERE Namae = '後'");
        // Files that lie beside the database have to come with the main job. The content is the
        // file's own name, which is easy to compare afterwards.
        for (const char* paper : {"/電子成果品検査結果表.xls", "/style/Klblstl.ztd"}) {
            QVERIFY(QDir(m_first->folder()).mkpath("style"));
            Paths::writeFile(m_first->folder() + paper, paper);
        }
        close();
        // Number, serial number, file name, title and place of the first count photos, in one
        // text. Merged photos come after these, so the limit keeps them out.
        const auto numbersOf = [](const Database& job, int count) {
            return job.text(
                "SELECT group_concat(PicInfoID || SerialNo || PicFileName || PicFileTitle || ViewNo) "
                "FROM (SELECT * FROM tPicInfo ORDER BY PicInfoID LIMIT ?)",
                {count});
        };
        const QString numbers = numbersOf(m_first->database(), 3);
        const QStringList album = albumOf(m_first->database());
        close();
        QString main = m_first->databaseFile();
        // The result of one round is the main job of the next, and the same part comes in three
        // times. In the second round the main job stands second in the array, with the index 1,
        // and must still keep its numbers.
        for (int friday = 1; friday <= 3; ++friday) {
            QString made;
            const QString folder = m_place->filePath(QString("金曜日%1").arg(friday));
            const bool isFirst = friday % 2; // whichever page it was chosen on
            const JobMerge::Source whole{main}, part{m_second->databaseFile()};
            QCOMPARE(JobMerge::makeJob({folder, isFirst ? 0 : 1},
                                       isFirst ? std::array{whole, part} : std::array{part, whole}, m_nobody,
                                       made),
                     QStringList());
            main = made;
            const Database job = Database::open(main);
            QCOMPARE(numbersOf(job, 3), numbers);
            QCOMPARE(albumOf(job), album);
            QCOMPARE(job.text("SELECT KojiName FROM tManageInfo"), "一");
            for (const char* title : {"b1", "b2", "b4"})
                QVERIFY(pictureOf(job, title) == pictureOf(m_first->database(), title));
            // pictureOf has opened the first job again, which the next round should find closed.
            m_first->close();
            for (const char* paper : {"/電子成果品検査結果表.xls", "/style/Klblstl.ztd"})
                QCOMPARE(Paths::readFile(folder + paper), QByteArray(paper));
            // Deleted in the part, it comes into the dustbin once.
            QCOMPARE(job.number("SELECT count(*) FROM tPicInfo WHERE FolderID2 = -1"), 1);
        }
        // Four of the part's five photos count as being in the main job already.
        QCOMPARE(JobMerge::sharedPhotos({main}, {m_second->databaseFile()}), 4);
        // Names what a job loses when it isn't the main one: its albums, the papers beside the
        // database and its labels.
        QCOMPARE(JobMerge::leftBehind(m_first->databaseFile()),
                 QStringList({"アルバム「一」", "電子成果品検査結果表.xls", "ラベル"}));
    }

    // The main job comes whole, but for a folder: it has an album, and photos in another one.
    void theUserReadsWhatGoesWithAFolder() {
        const int b = m_first->database().number("SELECT FolderID FROM tPicInfoFolder WHERE Namae = 'B'");
        const int c = m_first->addFolder("C");
        m_first->addPhoto(c, "c3");
        m_first->addAlbum("抜粋", {1, 2, 3});
        // An album without a name that belongs to folder B; the texts below call it by the name of
        // the folder.
        m_first->addAlbum("", {1, 2});
        m_first->database().execute("UPDATE tAlbumInfo SET FolderID = ? WHERE AlbumName = ''", {b});
        close();
        // The part leaves out B with b1 and b2, and keeps c3.
        const JobMerge::Source whole{m_first->databaseFile()},
            part{m_first->databaseFile(), QSet<int>{1, 2, c}};
        QCOMPARE(JobMerge::lostInAlbums(whole), QStringList());
        // 一 loses both its photos and 抜粋 two of its three. The album of folder B goes with its
        // folder, so no number is given.
        QCOMPARE(JobMerge::lostInAlbums(part),
                 (QStringList{"アルバム「一」の写真 2 枚", "アルバム「抜粋」の写真 2 枚", "アルバム「B」"}));

        QCOMPARE(JobMerge::leftBehind(m_first->databaseFile()),
                 (QStringList{"アルバム「一」", "アルバム「抜粋」", "アルバム「B」"}));

        // Nor are photos there twice whose folder stays behind, on either side; placeholders are all alike.
        QCOMPARE(JobMerge::sharedPhotos(whole, whole), 3);
        // b1 and b2 stay behind on one side and can't come twice, which leaves c3.
        QCOMPARE(JobMerge::sharedPhotos(whole, part), 1);
        QCOMPARE(JobMerge::sharedPhotos(part, whole), 1);
        m_first->database().execute("UPDATE tPicInfo SET PicFileOrg = 'Blank.jpg'");
        close();
        QCOMPARE(JobMerge::sharedPhotos(whole, whole), 0);
    }

    void aLostPictureIsNamed() {
        // The second photo of that job, b3, loses its picture while its row stays.
        QVERIFY(QFile::remove(m_second->folder() + "/PHOTO/PIC/P0000002.JPG"));
        // A missing picture is no Failure: the merge goes through and returns a line that names
        // file, folder and title.
        QCOMPARE(JobMerge::addTo(m_first->databaseFile(), {m_second->databaseFile()}, m_nobody),
                 QStringList("ファイル 'P0000002.JPG' をコピーできませんでした。"
                             "(元の工事データの「B」の写真「b3」)"));
        // The photo itself came, without a picture, and those after it were copied as usual.
        QVERIFY(photosOf(m_first->database()).contains("B 3 b3"));
        QVERIFY(pictureOf(m_first->database(), "b3").isEmpty());
        QVERIFY(!pictureOf(m_first->database(), "c2").isEmpty());
    }

    void aJobCantTakeItself() {
        const auto before = contentsOf(m_first->folder());
        // One file can't be source and target at the same time. It is refused before anything is
        // written, as the comparison at the end shows.
        QVERIFY_THROWS_EXCEPTION(
            Failure, JobMerge::addTo(m_first->databaseFile(), {m_first->databaseFile()}, m_nobody));
        const std::array<JobMerge::Source, 2> twice{{{m_first->databaseFile()}, {m_first->databaseFile()}}};
        QString made;
        QVERIFY_THROWS_EXCEPTION(Failure,
                                 JobMerge::makeJob({m_place->filePath("new"), 0}, twice, m_nobody, made));
        QVERIFY(contentsOf(m_first->folder()) == before);
    }

    void nothingStaysOfHalfAMerge_data() {
        QTest::addColumn<double>("givesUpAt"); // 2: the disk is full before
        QTest::newRow("cancelled at once") << 0.0;
        QTest::newRow("cancelled in the middle") << 0.6;
        QTest::newRow("disk full") << 2.0;
    }

    void nothingStaysOfHalfAMerge() {
        QFETCH(double, givesUpAt);
        GivesUp user(givesUpAt);
        const QByteArray place = QFile::encodeName(m_place->path());
        if (givesUpAt > 1) {
            if (!hasOwnMounts) QSKIP("this system gives the test no disk of its own");
            // A disk of 14 × 1048576 = 14,680,064 bytes takes the place of the folder. It must be
            // there before the target is made, or the target would be hidden beneath it.
            QCOMPARE(mount("none", place, "tmpfs", 0, "size=14m"), 0);
            // Each picture grows by 3,000,000 bytes, so five come to more than the disk holds. The
            // source lies elsewhere and isn't limited by it.
            for (const QString& name : QDir(m_second->folder() + "/PHOTO/PIC").entryList(QDir::Files)) {
                QFile photo(m_second->folder() + "/PHOTO/PIC/" + name);
                QVERIFY(photo.open(QIODevice::Append) && photo.write(QByteArray(3'000'000, 'x')) > 0);
            }
        }
        const QString target = ProjectDatabase::CreateProjectData(m_place->filePath("job"));
        // The target exists already and must be left exactly as it is now. The job that makeJob
        // begins must vanish altogether.
        const auto before = contentsOf(m_place->path()), source = contentsOf(m_second->folder());
        QString made;
        // A cancelled merge ends with the same exception as one that failed.
        QVERIFY_THROWS_EXCEPTION(Failure, JobMerge::addTo(target, {m_second->databaseFile()}, user));
        QVERIFY_THROWS_EXCEPTION(Failure,
                                 JobMerge::makeJob({m_place->filePath("new"), 0},
                                                   {{{m_first->databaseFile()}, {m_second->databaseFile()}}},
                                                   user, made));
        const auto after = contentsOf(m_place->path());
        // Both looks at the folder come before the disk is taken off, since its files can't be
        // seen afterwards.
        const bool isClean = !QFile::exists(m_place->filePath("new"));
        // Before the checks, because a failing one returns and would leave the disk mounted.
        // MNT_DETACH takes it off even if a file on it is still open.
        if (givesUpAt > 1) umount2(place, MNT_DETACH);
        QVERIFY(isClean);
        // Compares the names first: if a file was left over, the message can show it, while the
        // next check just says false.
        QCOMPARE(after.keys(), before.keys());
        QVERIFY(after == before);
        QVERIFY(contentsOf(m_second->folder()) == source);
        // The path is handed out after success alone, so a caller can't open a job that was given
        // up.
        QVERIFY(made.isEmpty());
    }
};

// Written out instead of QTEST_MAIN, because the mounts are taken before the application object is
// made.
int main(int count, char** arguments) {
    hasOwnMounts = takeOwnMounts();
    QGuiApplication application(count, arguments);
    tst_JobMerge test;
    return QTest::qExec(&test, count, arguments);
}
#include "tst_JobMerge.moc"
