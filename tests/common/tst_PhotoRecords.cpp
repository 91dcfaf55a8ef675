/*
 * Tests how photo records are read, changed, copied and numbered together with their files. A test
 * first fills a SampleJob with rows and files, then calls open, which closes the sample and opens
 * the same folder as a ProjectDatabase; from there it works through job() and rows(). Rows written
 * through the sample's own database therefore have to come before open. Failures are brought about
 * by temporary triggers, missing files or a second connection, and afterwards the tests check that
 * rows and files still agree.
 */
#include "Exif.h"
#include "Images.h"
#include "JobFolders.h"
#include "JobProgressWindow.h"
#include "Messages.h"
#include "NewPhotos.h"
#include "PhotoCopies.h"
#include "PhotoFiles.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basRegCtrlEx.h"
#include "mdlFontSetting.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlRenameFiles.h"

#include <QDir>
#include <QTest>

using namespace mdlLXDBPicInfoData;

class tst_PhotoRecords : public QObject {
    Q_OBJECT

    QStringList m_told; // messages that the user would have seen
    // Answers in the user's place: a message is noted and gets Ok at once, so no window holds up
    // the run. Tests that expect silence check that m_told is empty.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return QMessageBox::Ok;
    }};
    std::unique_ptr<SampleJob> m_sample;
    // Declared after the sample and therefore destroyed before it.
    std::unique_ptr<ProjectDatabase> m_job;
    int m_folder = 0;

    ProjectDatabase& job() { return *m_job; }
    const Database& rows() { return m_job->GetConnection(); }

    void open() {
        m_sample->close();
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
    }

    // Every file of the job's photo folders, and the number of rows in each photo table.
    QStringList state() {
        // An entry is a table's name with its count, such as tPicInfo2 for two photos. The prefix
        // also takes in the tables of notes, drawings and folders. Only numbers of rows are
        // compared, so a changed value wouldn't show.
        QStringList state;
        for (const char* folder : {"PIC", "FIG", "DRA"})
            state << QDir(m_job->GetPhotoFolder() + '/' + folder).entryList(QDir::Files);
        for (const QString& table : rows().tables())
            if (table.startsWith("tPicInfo"))
                state << table + QString::number(rows().number("SELECT count(*) FROM " + table));
        return state;
    }

private slots:
    // The job is created but not opened, so that a test can go on filling the sample. Until open
    // is called there is no database behind job() and rows().
    void init() {
        m_told.clear();
        m_sample = std::make_unique<SampleJob>();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        m_folder = m_sample->addFolder("土工");
    }

    void readsWholeRecords() {
        m_sample->addPhotos(m_folder, 2);
        // Photo 3 has a date with hyphens, a print flag of NULL and a figure's name that leads out
        // of its folder. They must come back as 20240401, as 1 and without a path to a figure.
        m_sample->addPhoto(
            m_folder, "着工前",
            {{"ShootDate", "2024-04-01"}, {"FlagsPrint1", QVariant()}, {"FigFileName", "../x.JPG"}});
        // Each line of a note is a row. The blank one before the first text is dropped in reading,
        // the one between a and b is kept.
        for (const char* line : {"", "a", "", "b"})
            m_sample->addNote("tPicInfoShootNote", 3, line);
        m_sample->database().insert("tPicInfoDraNote",
                                    {{"PicInfoID", 2}, {"DraViewNo", 1}, {"ViewNo", 1}, {"Note", "図"}});
        // Photo 3 has to come back with this font as its FontKomoku.
        CFont albumFont;
        albumFont.Name = "ＭＳ 明朝";
        mdlFontSetting::SaveAlbumItemFont(albumFont, 28, false);
        open();

        // The records come in the order asked for. 99 doesn't exist and is left out, and the
        // second 3 gives no second record, so four numbers yield two photos: 3, then 2.
        const QList<PicInfo3> photos = GetPicInfos(job(), {3, 99, 2, 3});
        QCOMPARE(photos.size(), 2);
        const PicInfo3& plain = photos[0];
        QCOMPARE(plain.picid, 3);
        QCOMPARE(plain.PicFileTitle, "着工前");
        QCOMPARE(plain.ShootDate, "20240401");
        QCOMPARE(plain.FlagsPrint1, 1);
        QCOMPARE(plain.ShootNote, "a\r\n\r\nb");
        QCOMPARE(plain.PicFullFileName, job().GetPicFolder() + "/P0000003.JPG");
        QVERIFY(plain.FigFullFileName.isEmpty());
        QCOMPARE(plain.FontKomoku, albumFont);
        QVERIFY(plain.KanriRows.isEmpty());

        const PicInfo3& full = photos[1];
        QCOMPARE(full.picid, 2);
        QCOMPARE(full.KanriNote, "予備");
        QCOMPARE(full.DraFiles.size(), 1);
        QCOMPARE(full.DraFiles[0].DraFileNote, "図");
        QCOMPARE(full.KanriRows.size(), 2);
        QCOMPARE(full.KanriRows[1].Jissoku, "498");
        QCOMPARE(full.FontKomoku.Size, 10.5);

        QCOMPARE(GetPicInfo(job(), 2).KanriRows.size(), 2);
        // An unknown photo, or a job that is closed, gives a record with picid 0 and no failure,
        // so a caller has to look at picid.
        QCOMPARE(GetPicInfo(job(), 99).picid, 0);
        job().CloseProjectDatabase(false);
        QCOMPARE(GetPicInfo(job(), 2).picid, 0);
    }

    void changesItems() {
        m_sample->addPhotos(m_folder, 1);
        // The photo already has a drawing, so this one is number 2.
        m_sample->addDrawing(1, "断面図");
        open();

        QVERIFY(SetItem(job(), 1, PhotoItem::Place, "No.10"));
        QCOMPARE(GetItem(job(), 1, PhotoItem::Place), "No.10");
        QVERIFY(GetItemRTF(job(), 1, PhotoItem::Place).startsWith("{\\rtf"));

        // The last argument is the drawing's number. The notes of both drawings lie in one table,
        // and writing one must leave the other alone.
        QVERIFY(SetItem(job(), 1, PhotoItem::DraFileNote, "一", {}, 1));
        QVERIFY(SetItem(job(), 1, PhotoItem::DraFileNote, "二\r\n三", {}, 2));
        QCOMPARE(GetItem(job(), 1, PhotoItem::DraFileNote, 1), "一");
        QCOMPARE(GetItem(job(), 1, PhotoItem::DraFileNote, 2), "二\r\n三");
        QCOMPARE(GetItem(job(), 1, PhotoItem::DraFileTitle, 2), "断面図");

        // An empty text removes the note's rows instead of storing a blank line.
        QVERIFY(SetItem(job(), 1, PhotoItem::ShootNote, ""));
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoShootNote"), 0);

        // Of a photo that isn't there nothing is kept.
        QVERIFY(!SetItem(job(), 7, PhotoItem::PicFileTitle, "x"));
        QVERIFY(!SetItem(job(), 7, PhotoItem::ShootNote, "x"));
        QVERIFY(!SetColumns(job(), 7, {{"FlagsPrint1", 0}}));
        // Notes have a table of their own, where rows could be written without any photo; the
        // count shows that none were.
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoShootNote"), 0);
        QVERIFY(m_told.isEmpty());

        // A failure leaves the old lines.
        rows().execute("CREATE TEMP TRIGGER refuse BEFORE INSERT ON tPicInfoNote WHEN new.Note = 'x' "
                       "BEGIN SELECT raise(ABORT, 'full'); END");
        // The trigger refuses x but lets a pass, so the failure can come with half of the new note
        // written. The old text must still be there afterwards.
        QVERIFY_EXCEPTION_THROWN(SetItem(job(), 1, PhotoItem::PicInfoNote, "a\r\nx"), Failure);
        QCOMPARE(GetItem(job(), 1, PhotoItem::PicInfoNote), "予備");
    }

    // The file follows the date that is there for good.
    void bringsFileDatesAlong() {
        const int photo = m_sample->addPhoto(m_folder);
        const QString file = m_sample->folder() + "/PHOTO/PIC/P0000001.JPG";
        // The third date is the one read back below as DateTimeOriginal.
        QVERIFY(Exif::writeDates(file, {{}, {}, QDateTime(QDate(2023, 5, 6), QTime(7, 8, 9))}));
        const auto setTime = [&](const QDateTime& time) {
            QFile opened(file);
            QVERIFY(opened.open(QIODevice::ReadWrite) &&
                    opened.setFileTime(time, QFileDevice::FileModificationTime));
        };
        // Set after the Exif date, since writing that into the file changes its time too. The two
        // times of day differ, so that below each can be told from the other.
        setTime(QDateTime(QDate(2023, 5, 6), QTime(10, 20, 30)));
        open();
        StandardSettings standard = job().GetStandardSettings();
        standard.Photo = 5;
        job().SetStandardSettings(standard);
        basRegCtrlEx::SaveAppSetting("Options", "CorrespondExifDate", 1);

        // As long as the transaction is open, the file keeps its date, and a rollback leaves
        // nothing to be undone on it.
        job().BeginTransaction();
        QVERIFY(SetShootDate(job(), photo, "20240229"));
        QCOMPARE(QFileInfo(file).lastModified().date(), QDate(2023, 5, 6));
        job().RollbackTransaction();
        QCOMPARE(QFileInfo(file).lastModified().date(), QDate(2023, 5, 6));

        // Without a transaction around it the change is final at once. Only the day moves: the
        // file keeps its 10:20:30 and the Exif date its 07:08:09.
        QVERIFY(SetItem(job(), photo, PhotoItem::ShootDate, "20240229"));
        QCOMPARE(QFileInfo(file).lastModified(), QDateTime(QDate(2024, 2, 29), QTime(10, 20, 30)));
        QCOMPARE(Exif::read(file)->DateTimeOriginal, "2024:02:29 07:08:09");

        QVERIFY(SetShootDate(job(), photo, "20249999")); // no such day: the file stays
        QCOMPARE(QFileInfo(file).lastModified().date(), QDate(2024, 2, 29));
    }

    void addsPhotosWithEverything() {
        // Builds a chain of seven levels with the sample's folder as the first. Levels 1 to 5 have
        // fields of their own in the record; the names of 6 and 7 have to end up as lines of
        // FolderNote.
        int folder = m_folder;
        for (int level = 2; level <= 7; ++level)
            folder = m_sample->addFolder(QString("段%1").arg(level), folder);
        m_sample->addPhotos(m_folder, 1);
        m_sample->addDrawing(1);
        SampleJob::writeJpeg(m_sample->folder() + "/PHOTO/PIC/P0000002.TIFF"); // of nobody, but taken
        SampleJob::writeJpeg(m_sample->folder() + "/PHOTO/FIG/F0000001.JPG");
        // A file beside the figure with the same name has to be copied along, as F0000002.DIG.
        QFile::copy(m_sample->folder() + "/PHOTO/FIG/F0000001.JPG",
                    m_sample->folder() + "/PHOTO/FIG/F0000001.DIG");
        // The ending is in small letters in both file and row; the copy gets it in capitals.
        QFile::rename(m_sample->folder() + "/PHOTO/DRA/D0000002.JPG",
                      m_sample->folder() + "/PHOTO/DRA/D0000002.dwg");
        m_sample->database().execute("UPDATE tPicInfoDra SET DraFileName = 'D0000002.dwg' WHERE ID = 2");
        m_sample->database().execute(
            "UPDATE tPicInfo SET FigFileName = 'F0000001.JPG', FigFileFlags = 1, PresentFlags = '1'");
        open();

        PicInfo3 photo = GetPicInfo(job(), 1);
        // A name that doesn't fit the target. The names must be taken from the folder itself, so
        // 土工 comes back and not this one.
        photo.Folder1 = "別";
        // A number is free only if neither a row nor a file has it. Row 1 exists and P0000002.TIFF
        // lies in the folder, so the new photo is 3.
        QCOMPARE(AddPhotoRecord(job(), photo, folder), 3);
        const PicInfo3 added = GetPicInfo(job(), 3);
        QCOMPARE(added.PicFileName, "P0000003.JPG");
        QCOMPARE(added.SerialNo, "3");
        // Counted within the target folder, where this is the first photo; the next copy below
        // gets 2.
        QCOMPARE(added.ViewNo, 1);
        QCOMPARE(added.FolderID2, folder);
        QCOMPARE(added.Folder1, "土工");
        QCOMPARE(added.Folder5, "段5");
        QVERIFY(added.Folder5RTF.startsWith("{\\rtf"));
        QCOMPARE(added.FolderNote, "段6\r\n段7");
        QCOMPARE(added.PicFileTitle, photo.PicFileTitle);
        QCOMPARE(added.PicFileWidth, 64);
        QCOMPARE(added.PresentFlags, "");
        QCOMPARE(added.FigFileName, "F0000002.JPG");
        QCOMPARE(added.KanriRows.size(), 2);
        // The copy has its two rows in a grid of its own and doesn't share that of the source.
        QVERIFY(added.KanriGridID != photo.KanriGridID);
        QCOMPARE(added.DraFiles.size(), 2);
        // The source's drawings have 1 and 2, so the copies get 3 and 4.
        QCOMPARE(added.DraFiles[1].DraFileName, "D0000004.DWG");
        for (const QString& file :
             {added.PicFullFileName, added.FigFullFileName, added.DraFiles[0].DraFullFileName,
              added.DraFiles[1].DraFullFileName, job().GetFigFolder() + "/F0000002.DIG"})
            QVERIFY2(QFile::exists(file), qPrintable(file));

        QCOMPARE(GetPicInfo(job(), AddPhotoRecord(job(), photo, folder)).ViewNo, 2);
        QVERIFY(m_told.isEmpty());
    }

    // Many photos are copied: colleagues save meanwhile, also while the user is asked whether he gives up.
    void copiesLetOthersSave() {
        m_sample->addPhotos(m_folder, 30);
        open();
        // A second connection to the same database file plays another user. It can write only
        // while the copying job holds no lock.
        ProjectDatabase colleague(ProjectDatabase::Owner::Library);
        QVERIFY(colleague.OpenProjectFile(m_sample->databaseFile()));
        const QString drawing = m_sample->folder() + "/drawing.JPG";
        SampleJob::writeJpeg(drawing, {200, 150});
        // Runs while the question is being asked, so its writes get through only if the copying
        // has no transaction open at that moment. The answer No lets the copying go on, though
        // photos 20, 21 and 30 are no longer as they were read.
        const Messages::Answers answers([&](const Messages::Message& message) {
            m_told << message.text;
            mdlRenameFiles::RenumberPhoto(colleague, {20, 400});
            mdlRenameFiles::RenumberPhoto(colleague, {21, 20}); // its picture isn't that of the copied one
            PhotoFiles::remove(colleague, {30, PhotoFiles::Part::Drawing, 1}, false);
            PhotoFiles::store(colleague, {30, PhotoFiles::Part::Drawing, 1},
                              {drawing}); // under the same name
            return QMessageBox::No;
        });
        QList<CopiedPhoto> photos;
        // Read here and used only after the changes that follow, so PhotoCopies has to notice by
        // itself which records no longer fit.
        for (int photo = 1; photo <= 30; ++photo)
            photos << CopiedPhoto::of(GetPicInfo(job(), photo), m_folder);
        // Index 7 is photo 8.
        QVERIFY(QFile::remove(photos[7].photo.PicFullFileName));
        PhotoFiles::store(colleague, {1, PhotoFiles::Part::Drawing, 2}, {drawing}); // takes nothing from it

        JobProgressWindow progress(job(), nullptr, "コピー", "中止しますか？");
        // reject stands for the user's wish to stop. Within a transaction, step only returns
        // false; the question waits until a step after the commit.
        job().BeginTransaction();
        progress.reject();
        QVERIFY(!progress.step(0)); // that others need not wait long
        QVERIFY(m_told.isEmpty());
        job().CommitTransaction();
        const PhotoCopies::Outcome outcome = PhotoCopies::add(job(), photos, progress);
        QCOMPARE(m_told, QStringList("中止しますか？"));
        QVERIFY(!outcome.failure);
        // Photo 8 lost its file, 20 was given another number, 21 took over the name of 20, and 30
        // has a new drawing under the old name. The other 26 are copied, and with the 30 that were
        // there the folder holds 56.
        QCOMPARE(outcome.missing,
                 QStringList({"P0000008.JPG", "P0000020.JPG", "P0000021.JPG", "P0000030.JPG"}));
        QCOMPARE(outcome.added.size(), 26);
        QCOMPARE(JobFolders::GetFolderPhotoIDs(job().RequireConnection(), m_folder).size(), 56);
        m_told.clear();
    }

    void turnsOtherPicturesIntoJpeg() {
        const QString source = m_sample->folder() + "/scan.TIF";
        QVERIFY(QImage(30, 20, QImage::Format_RGB32).save(source, "TIFF"));
        open();
        PicInfo3 photo;
        // Nothing but the path is filled in, so the width and size in the row have to come from
        // the picture.
        photo.PicFullFileName = source;
        const PicInfo3 added = GetPicInfo(job(), AddPhotoRecord(job(), photo, 0));
        QCOMPARE(added.PicFileName, "P0000001.JPG");
        QCOMPARE(Images::info(added.PicFullFileName).kind, Images::Kind::Jpeg);
        QCOMPARE(added.PicFileWidth, 30);
        // The size of the new JPEG, not that of the TIFF it was made from.
        QCOMPARE(added.PicFileSize, int(QFileInfo(added.PicFullFileName).size()));
        QVERIFY(QFile::exists(job().GetPicFolder() + "/P0000001.TIF")); // the original goes along
    }

    // As for a delivery, whose photos are read before the disc is in that holds their files.
    void writesRowsWithoutFiles() {
        open();
        PicInfo3 photo;
        // Assigns only the PhotoPlace part of the record, which holds the folder; the other fields
        // stay as they are.
        static_cast<PhotoPlace&>(photo) = PhotoFolders::PlaceIn(job(), m_folder);
        // Here the caller sets the number, whereas AddPhotoRecord looks for a free one. No picture
        // exists, and none is asked for.
        photo.picid = 12;
        photo.PicFileName = "P0000012.JPG";
        photo.PresentFlags = "1";
        photo.PicFileTitle = "着工前";
        photo.Place = "No.10";
        // RTF that is handed over is stored as it is. The title comes without any and gets RTF
        // made for it.
        photo.PlaceRTF = "{\\rtf1 kept}";
        photo.PicInfoNote = "一\r\n二";
        photo.DraFiles << PicInfo3Dra{.DraFileName = "D0000001.JPG", .DraFileNote = "図"};
        NewPhotos::addRows(rows(), photo);

        const PicInfo3 added = GetPicInfo(job(), 12);
        QCOMPARE(added.SerialNo, "12");
        QCOMPARE(added.ViewNo, 1);
        QCOMPARE(added.Folder1, "土工");
        // Kept as given, while a copy made by AddPhotoRecord doesn't take this flag over.
        QCOMPARE(added.PresentFlags, "1");
        QVERIFY(added.PicFileTitleRTF.startsWith("{\\rtf"));
        QCOMPARE(added.PlaceRTF, photo.PlaceRTF);
        QCOMPARE(added.PicInfoNote, photo.PicInfoNote);
        QCOMPARE(added.DraFiles.value(0).DraFileNote, "図");

        photo.PicInfoNote = "x"; // the number is taken: the first one keeps all that it has
        QVERIFY(!attempt([&] { NewPhotos::addRows(rows(), photo); }));
        QCOMPARE(GetPicInfo(job(), 12).PicInfoNote, "一\r\n二");
    }

    // More than one batch; each copy that was made is whole.
    void copiesUntilTheUserGivesUp() {
        m_sample->addPhotos(m_folder, 1);
        open();
        const PicInfo3 photo = GetPicInfo(job(), 1);
        struct Watcher : Progress {
            // False means stop. After 134 of 150 the share is 0.893 and the copying goes on; after
            // 135 it is 0.9 and ends, hence the 135 below.
            bool step(double share, const QString&, const QString&) override { return share < 0.895; }
        } watcher;
        const PhotoCopies::Outcome outcome =
            PhotoCopies::add(job(), QList<CopiedPhoto>(150, CopiedPhoto::of(photo)), watcher);
        QCOMPARE(outcome.added.size(), 135);
        QVERIFY(!outcome.failure);
        // The original has a drawing too, which makes 136, and the same goes for the files. ViewNo
        // ends at 135, so the copies are counted apart from the original.
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoDra"), 136);
        QCOMPARE(rows().number("SELECT max(ViewNo) FROM tPicInfo"), 135);
        for (const char* folder : {"PIC", "DRA"})
            QCOMPARE(QDir(job().GetPhotoFolder() + '/' + folder).entryList(QDir::Files).size(), 136);
    }

    // In the first two cases AddPhotoRecord itself fails; in the third it succeeds and the
    // transaction around it is undone.
    void leavesNothingOfAFailure_data() {
        QTest::addColumn<QString>("fault");
        QTest::newRow("the photo's file is missing") << "file";
        QTest::newRow("the last rows can't be written") << "rows";
        QTest::newRow("the caller rolls back") << "caller";
    }
    void leavesNothingOfAFailure() {
        QFETCH(QString, fault);
        m_sample->addPhotos(m_folder, 1);
        open();
        PicInfo3 photo = GetPicInfo(job(), 1);
        if (fault == "file") photo.PicFullFileName += "x";
        // Refuses the row of a drawing, at a point where the photo's own row and files may already
        // have been written.
        if (fault == "rows")
            rows().execute("CREATE TEMP TRIGGER refuse BEFORE INSERT ON tPicInfoDra "
                           "BEGIN SELECT raise(ABORT, 'full'); END");

        const QStringList before = state();
        // The failing call runs inside the caller's transaction, which is committed all the same.
        // It therefore has to undo its own rows and files without ending that transaction.
        job().BeginTransaction();
        const int added = attemptOr(0, [&] { return AddPhotoRecord(job(), photo, m_folder); });
        if (fault == "caller") {
            QCOMPARE(added, 2);
            // Shows that state does notice a new photo; otherwise the comparison at the end would
            // prove nothing.
            QVERIFY(state() != before);
            // Has to take back the copied files as well as the rows, since state lists both.
            job().RollbackTransaction();
        } else {
            QCOMPARE(added, 0);
            job().CommitTransaction();
        }
        QCOMPARE(state(), before);
    }

    void findsAndNumbers() {
        for (int i = 0; i < 3; ++i)
            m_sample->addPhoto(m_folder, {}, {{"KeyFlags", "1"}});
        // Gives photos 1, 2 and 3 the places 7, 5 and 3, which is backwards and with gaps.
        // Renumbering keeps this order and closes the gaps, so photo 3 gets 1 and photo 1 gets 3.
        m_sample->database().execute("UPDATE tPicInfo SET ViewNo = 9 - PicInfoID * 2");
        open();
        PhotoFolders::RenumberPhotos(rows(), m_folder);
        QCOMPARE(JobFolders::GetFolderPhotoIDs(job().RequireConnection(), m_folder), QList<int>({3, 2, 1}));
        QCOMPARE(GetColumn(job(), 3, "ViewNo").toInt(), 1);
        QCOMPARE(GetColumn(job(), 1, "ViewNo").toInt(), 3);
    }

    void foldersAreFoundByTheirName() {
        open();
        // Not there yet, so it is added, one level below its parent.
        const int bridge = JobFolders::findOrAdd(rows(), m_folder, "RC橋脚工");
        QCOMPARE(JobFolders::GetFolderLevel(rows(), bridge), 2);
        // Capitals and small letters count as the same here, so the first folder is found and no
        // new one made.
        QCOMPARE(JobFolders::findOrAdd(rows(), m_folder, "rc橋脚工"), bridge);
        // A folder of exactly the name comes first, wherever it stands.
        const int exact = JobFolders::Add(rows(), m_folder, "rc橋脚工");
        // Add makes a folder without searching, so there are now two that differ in case alone.
        QCOMPARE(JobFolders::findOrAdd(rows(), m_folder, "rc橋脚工"), exact);
        QCOMPARE(rows().number("SELECT ViewNo FROM tPicInfoFolder WHERE FolderID = ?", {exact}), 2);
        // An empty name adds nothing and gives back the parent itself.
        QCOMPARE(JobFolders::findOrAdd(rows(), exact, ""), exact);
        // One of another level is another one.
        const int kind = JobFolders::findOrAdd(rows(), m_folder, "rc橋脚工", 4);
        QCOMPARE(JobFolders::GetFolderLevel(rows(), kind), 4);
        // With a level given, the search keeps to that level and again ignores case.
        QCOMPARE(JobFolders::findOrAdd(rows(), m_folder, "RC橋脚工", 4), kind);
        // The folder from init, the two of level 2 and the one of level 4: no search has added one
        // too many.
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoFolder"), 4);
    }
};

QTEST_MAIN(tst_PhotoRecords)
#include "tst_PhotoRecords.moc"
