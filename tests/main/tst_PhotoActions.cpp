// What the user does with the photos of a folder, and what he is asked before.
#include "JobFolders.h"
#include "JobSession.h"
#include "Messages.h"
#include "Notices.h"
#include "PhotoActions.h"
#include "PhotoCells.h"
#include "PhotoFindings.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "PhotoTip.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basRegCtrlEx.h"
#include "mdlAlbumMain.h"

#include <QDir>
#include <QTest>

using Ids = QList<int>;

// Each test works on a fresh job with one folder of five photos. Questions are not shown: they are
// collected in m_told and answered with m_answer, so a test sets the answer, calls an action, and
// compares what was asked with what became of the photos.
class tst_PhotoActions : public QObject {
    Q_OBJECT

    QStringList m_told;
    QMessageBox::StandardButton m_answer = QMessageBox::Yes;
    QMessageBox::StandardButton m_preselected = QMessageBox::NoButton; // in the last question
    // Brings a message onto one line so that it can be compared as a whole: "a\r\n\r\nb" becomes
    // "a|b".
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_preselected = message.preselected;
        m_told << QString(message.text).remove('\r').replace("\n\n", "\n").replace('\n', '|');
        return m_answer;
    }};
    // Declared in the order in which they depend on each other, as members are destroyed from the
    // last to the first.
    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    std::unique_ptr<JobSession> m_session;
    std::unique_ptr<PhotoPane> m_pane;
    std::unique_ptr<PhotoActions> m_actions;
    int m_folder = 0;

    // Hands over the messages, joined by '#', and empties the list. A bare call therefore just
    // forgets what was told so far.
    QString told() { return std::exchange(m_told, {}).join('#'); }

private slots:
    // Photos 1 to 5 in a folder.
    void init() {
        m_told.clear();
        m_answer = QMessageBox::Yes;
        // Set anew for each test, so that a value stored earlier has no say in the questions.
        basRegCtrlEx::SaveAppSetting("Options", "PicDustBin", 1);
        m_sample = std::make_unique<SampleJob>();
        m_folder = m_sample->addFolder("土工");
        for (int i = 0; i < 5; ++i)
            m_sample->addPhoto(m_folder);
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        m_session = std::make_unique<JobSession>(*m_job);
        m_pane = std::make_unique<PhotoPane>(*m_session);
        auto* cells = new PhotoCells(*m_session, *m_pane);
        m_actions = std::make_unique<PhotoActions>(*m_session, *m_pane, *cells, nullptr);
        // Opened after the pane, the cells and the actions exist, so that they are there when the
        // session gets its job.
        QVERIFY(m_session->open(m_sample->databaseFile()));
        m_pane->showFolder(m_folder);
    }
    // The pane goes first because it was built on a reference to the session.
    void cleanup() {
        m_pane.reset();
        m_session.reset();
    }

    void photosGoByTheDustbin() {
        m_pane->select({4, 2});
        m_answer = QMessageBox::No;
        m_actions->deleteSelected();
        QCOMPARE(told(), "これら 2 個の写真をごみ箱へ移してもよろしいですか?");
        QCOMPARE(m_pane->photos().size(), 5);
        m_answer = QMessageBox::Yes;
        m_actions->deleteSelected();
        // A single photo is named by its file, where several are counted.
        m_pane->select({1});
        m_actions->deleteSelected();
        QVERIFY(told().endsWith("#'P0000001.JPG' をごみ箱へ移してもよろしいですか?"));
        QCOMPARE(m_pane->photos(), (Ids{3, 5}));

        // Folder -1 is the dustbin. Photos lie there in the order in which they were deleted:
        // first 4 and 2, as they were selected, then 1.
        m_pane->showFolder(-1);
        QCOMPARE(m_pane->photos(), (Ids{4, 2, 1}));
        m_pane->select({2});
        m_actions->deleteSelected();
        QCOMPARE(told(),
                 "ごみ箱からさらに削除されたファイルは元に戻すことはできません。|"
                 "'P0000002.JPG' を削除してもよろしいですか?|※この作業は時間がかかる場合があります。");
        // The file goes only now; moving a photo to the dustbin left it where it was.
        QVERIFY(!QFile::exists(m_job->GetPicFolder() + "/P0000002.JPG"));
        m_pane->select({1});
        m_actions->restore(false);
        // A restored photo goes to the end of its old folder, not back to its former place before
        // 3.
        QCOMPARE(JobFolders::GetFolderPhotoIDs(m_job->RequireConnection(), m_folder), (Ids{3, 5, 1}));
        told();
        m_actions->emptyDustbin();
        QVERIFY(told().startsWith("ごみ箱内の写真 1 個を削除してもよろしいですか?|"));
        QCOMPARE(m_pane->photos(), Ids());
        // The count includes "." and "..", hence the 2. Photo 2 was deleted by itself and photo 4
        // with the dustbin, which leaves the files of 1, 3 and 5.
        QCOMPARE(QDir(m_job->GetPicFolder()).count() - 2, 3u);
    }

    void asksBeforeTypedClassesAreLost() {
        const Database& rows = m_job->GetConnection();
        const int paving = JobFolders::Add(rows, 0, "舗装工");
        // Photos 1 to 3 get two typed classes each and photo 4 none, which makes the 6 places that
        // the question counts.
        rows.execute("UPDATE tPicInfo SET Folder2 = '掘削工', Folder3 = '床掘' WHERE PicInfoID < 4");
        m_answer = QMessageBox::No;
        for (const int folder : {paving, 0}) {
            m_actions->moveTo({1, 2, 3, 4}, folder);
            QVERIFY(told().contains("（6 か所）が"));
        }
        QCOMPARE(m_pane->photos().size(), 5);
        m_answer = QMessageBox::Yes;
        m_actions->moveTo({1, 2, 3, 4}, paving);
        QVERIFY(told().contains("（6 か所）が"));
        // The last argument puts the photos before photo 5. Without it, as in the next move, photo
        // 1 goes to the end. Neither move asks anything, since the typed classes went with the
        // move that was agreed to.
        m_actions->moveTo({1, 2, 3, 4}, m_folder, 5);
        m_actions->moveTo({1}, m_folder);
        QCOMPARE(told(), "");
        QCOMPARE(m_pane->photos(), (Ids{2, 3, 4, 5, 1}));
    }

    void saysWhichAlbumsKeepThem() {
        // Photo 2 is in an album of its own and in the one that belongs to the folder, photo 3 in
        // another. Deleting 1 and 2 may name just the first album; deleting the folder names the
        // first two. The folder's own album is not mentioned in either case.
        for (const auto& [name, folder, photo] :
             {std::tuple("着工前", 0, 2), std::tuple("完成", 0, 3), std::tuple("土工", m_folder, 2)}) {
            AlbumInfo album{.AlbumName = name, .FolderID = folder};
            if (folder) album.Mode = AlbumMode::Folder;
            mdlAlbumMain::AddPhotosToAlbum(*m_job, mdlAlbumMain::AddAlbum(*m_job, album), {photo});
        }
        m_answer = QMessageBox::No;
        m_pane->select({1, 2});
        m_actions->deleteSelected();
        QCOMPARE(told(), "これら 2 個の写真をごみ箱へ移してもよろしいですか?|"
                         "※ごみ箱へ移しても、次のアルバムには印刷されます: 着工前");
        m_actions->deleteFolder(m_folder);
        QVERIFY(told().endsWith(": 着工前、完成"));
    }

    // Those that the user wrote himself, where they are still printed.
    void saysWhichCaptionsKeepTheOldFolder_data() {
        QTest::addColumn<int>("folder");
        QTest::addColumn<QStringList>("albums");
        // Folder 1 is the one from init, and 2 is the number that the folder added in the test
        // gets.
        QTest::newRow("another one") << 2 << QStringList{"検査用"};
        QTest::newRow("the same") << 1 << QStringList();
        QTest::newRow("the dustbin") << -1 << QStringList();
    }

    void saysWhichCaptionsKeepTheOldFolder() {
        QFETCH(int, folder);
        const Database& rows = m_job->GetConnection();
        JobFolders::Add(rows, 0, "舗装工");
        rows.execute("UPDATE tPicInfoFolder SET Level = 3"); // 工種
        rows.execute("UPDATE tPicInfo SET Folder3 = '土工'");
        AlbumInfo own{.AlbumName = "検査用"},
            ofFolder{.AlbumName = "土工", .FolderID = m_folder, .Mode = AlbumMode::Folder};
        for (AlbumInfo* album : {&own, &ofFolder})
            mdlAlbumMain::AddPhotosToAlbum(*m_job, mdlAlbumMain::AddAlbum(*m_job, *album), {1, 2});
        // Gives photo 1 a caption of its own in both albums, while photo 2 keeps what it got when
        // it was added. The move may then be told for the user's album, but not for the folder's.
        rows.execute("UPDATE tAlbumPics SET CommentMode = 0, CommentRTF = '土工 右岸' WHERE PicInfoID = 1");
        const Notices::Reader notices;
        m_actions->moveTo({1, 2}, folder);
        QStringList albums;
        for (const Notices::Notice& notice : notices.told)
            albums << notice.details;
        QTEST(albums, "albums");
    }

    // Whether a fault is mended the next check tells; an order mends none.
    void photosElsewhereLoseTheirMarks() {
        const auto findings = std::make_shared<ErrLogs>();
        for (const int photo : {1, 2})
            findings->Add()->SrcID2 = photo;
        m_pane->setFindings(findings);
        // A move within the folder is a mere change of order and keeps both marks. The move to
        // folder 0 takes away the mark of the photo that went, and of no other.
        m_actions->moveTo({1, 2}, m_folder);
        QVERIFY(m_pane->hasFindings(1));
        m_actions->moveTo({1}, 0);
        QVERIFY(!m_pane->hasFindings(1) && m_pane->hasFindings(2));
    }

    void aDeletedFolderTakesNoPhotosBack() {
        m_actions->deleteFolder(m_folder);
        QCOMPARE(told(), "フォルダ '土工' を削除し、フォルダ内の写真をごみ箱へ移してもよろしいですか?|"
                         "※写真 5 枚は、ごみ箱から元のフォルダへ戻せなくなります。");
        QCOMPARE(m_preselected, QMessageBox::No);
        m_pane->showFolder(-1);
        // The folder is gone, so all five photos stay in the dustbin, and this is told once, not
        // for each photo.
        m_actions->restore(true);
        QCOMPARE(m_pane->photos().size(), 5);
        QCOMPARE(told().count("戻せない写真がありました"), 1);
    }

    // Only whole rows of the detail view stand for their photos.
    void deleteClearsCells() {
        m_pane->setViewMode(PhotoPane::Details);
        PhotoTable* table = m_pane->table();
        const int title = table->columnOf(11);
        // Two title cells, not whole rows: they are emptied without a question and the photos
        // stay.
        table->select({1, title, 2, title});
        m_actions->deleteSelected();
        QCOMPARE(told(), "");
        QCOMPARE(m_job->GetConnection().number("SELECT count(*) FROM tPicInfo WHERE PicFileTitle = ''"), 2);
        // Whoever comes from the thumbnails has whole photos selected, and may not see it.
        m_answer = QMessageBox::No;
        m_pane->select({3, 4});
        m_actions->deleteSelected(true);
        QVERIFY(told().startsWith("写真 2 枚の写真情報"));
        QCOMPARE(m_preselected, QMessageBox::No);
        QCOMPARE(m_job->GetConnection().number("SELECT count(*) FROM tPicInfo WHERE PicFileTitle = ''"), 2);
        m_answer = QMessageBox::Yes;
        // With true the photo information is emptied even though whole photos are selected, which
        // brings the count from 2 to 4. Without it, the same selection goes to the dustbin.
        m_actions->deleteSelected(true);
        QCOMPARE(m_job->GetConnection().number("SELECT count(*) FROM tPicInfo WHERE PicFileTitle = ''"), 4);
        told();
        m_actions->deleteSelected();
        QVERIFY(told().contains("ごみ箱へ移して"));
    }

    void movesByOne_data() {
        QTest::addColumn<Ids>("selected");
        QTest::addColumn<int>("step");
        QTest::addColumn<Ids>("order");
        QTest::newRow("up") << Ids{3} << -1 << Ids{1, 3, 2, 4, 5};
        QTest::newRow("down") << Ids{3} << 1 << Ids{1, 2, 4, 3, 5};
        // The block moves as one and in the order of the list, though 4 was selected before 3:
        // photo 2 changes places with both.
        QTest::newRow("a block") << Ids{4, 3} << -1 << Ids{1, 3, 4, 2, 5};
        QTest::newRow("a block at the top") << Ids{1, 2} << -1 << Ids{1, 2, 3, 4, 5};
        // Photos 1 and 2 are at the top already and stay, but they don't hold back 5, which goes
        // before 4.
        QTest::newRow("two blocks") << Ids{1, 2, 5} << -1 << Ids{1, 2, 3, 5, 4};
        // Photos 4 and 5 are at the end and can't move; 2 still goes down past 3.
        QTest::newRow("apart, at the end") << Ids{2, 5, 4} << 1 << Ids{1, 3, 2, 4, 5};
    }

    void movesByOne() {
        QFETCH(Ids, selected);
        QFETCH(int, step);
        m_pane->setViewMode(PhotoPane::Details);
        m_pane->select(selected);
        m_actions->moveByOne(step);
        QTEST(m_pane->photos(), "order");
        // The selection keeps its photos and also the order in which they were chosen.
        QCOMPARE(m_pane->selection(), selected);
    }

    void turnsPhotos() {
        m_pane->select({2, 3});
        m_actions->turn(1);
        m_pane->select({3});
        m_actions->turn(-1);
        // Turns are counted in quarters from 0 to 3. Photo 3 goes from 0 to 1, back to 0, and then
        // to 3 instead of -1.
        m_actions->turn(-1);
        QCOMPARE(m_pane->file(2)->Rotate, 1);
        QCOMPARE(m_pane->file(3)->Rotate, 3);
        QCOMPARE(m_job->GetConnection().text("SELECT group_concat(PicFileRotate, '') FROM tPicInfo"),
                 "01300");
    }

    void tellsOfAPhoto() {
        PicInfo3 photo;
        photo.PicFileTitle = "着工前";
        // February 2024 has 29 days, so the 31st becomes 2 March.
        photo.ShootDate = "20240231"; // runs over into the next month
        QCOMPARE(PhotoTip::lineOf(10, photo), "写真タイトル： 着工前");
        QCOMPARE(PhotoTip::lineOf(12, photo), "撮影年月日： 2024-03-02");
        QCOMPARE(PhotoTip::lineOf(11, photo), "");
        QCOMPARE(PhotoTip::lineOf(0, photo), "");

        ErrLogs logs;
        for (const auto& [id, length] : {std::pair(1, 60), std::pair(2, 5), std::pair(1, 120)}) {
            const ErrLogs::Record log = logs.Add();
            log->SrcID2 = id;
            log->ErrMessage = QString(length, 'x');
        }
        QVERIFY(PhotoFindings::has(&logs, 2) && !PhotoFindings::has(&logs, 3) &&
                !PhotoFindings::has(nullptr, 2));
        QCOMPARE(PhotoFindings::text(&logs, 2, 100), "xxxxx");
        const QString line(50, 'x');
        // A message is broken after 50 letters. The limit of 100 counts the line breaks too: 50 +
        // 2 + 10 + 2 leaves 36 letters of the second message, and the dots come on top.
        QCOMPARE(PhotoFindings::text(&logs, 1, 100),
                 line + "\r\n" + QString(10, 'x') + "\r\n" + QString(36, 'x') + "･･･");
        // Without a limit, 60 letters make two lines and 120 make three: five lines with four
        // breaks.
        QCOMPARE(PhotoFindings::text(&logs, 1).count("\r\n"), 4);
    }
};

QTEST_MAIN(tst_PhotoActions)
#include "tst_PhotoActions.moc"
