// What is done with the folders of a job, down to its database.
#include "AddDefaultFolders.h"
#include "DefaultFolders.h"
#include "Failure.h"
#include "FolderActions.h"
#include "FolderClipboard.h"
#include "FolderNamePicker.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "ListView.h"
#include "Masters.h"
#include "Messages.h"
#include "PhotoFolders.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "frmAddFolder.h"

#include <QClipboard>
#include <QComboBox>
#include <QDir>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>

// Works on the folders of a job by way of the functions, the clipboard, the tree pane and the
// adding window, and checks what arrives in the database and among the photo files. Each test gets
// a fresh sample, fills it, and hands it to a session with openJob; after that, the rows are read
// through the job's own connection. Several tests change the same file through a second
// connection, to see that a folder number that was given anew isn't taken for the old folder.
class tst_Folders : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    // The session refers to this job, so it is declared later and destroyed earlier.
    std::unique_ptr<ProjectDatabase> m_job;
    std::unique_ptr<JobSession> m_session;
    QStringList m_told;
    // Agrees to everything and keeps the texts, so tests can tell which messages came, and how
    // many.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return QMessageBox::Yes;
    }};

    const Database& rows() const { return m_job->GetConnection(); }

    // Folders and photos are put into the sample before this call; the sample is closed so that
    // the session can take over its file.
    void openJob() {
        m_sample->close();
        QVERIFY(m_session->open(m_sample->databaseFile()));
    }

    // The folders below a parent as a text: "工事(土工 舗装工)".
    QString tree(int parent = 0) const {
        // Goes down recursively, starting from 0, the parent of the top folders. Siblings come in
        // the order of ViewNo, the order the user sees, so moves show up in the text.
        QStringList folders;
        for (Query row(rows(),
                       "SELECT FolderID, Namae FROM tPicInfoFolder WHERE ParentID = ? ORDER BY ViewNo",
                       {parent});
             row.next();) {
            const QString below = tree(row.number(0));
            folders << row.text(1) + (below.isEmpty() ? below : u'(' + below + u')');
        }
        return folders.join(u' ');
    }

private slots:
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        m_session = std::make_unique<JobSession>(*m_job);
        m_told.clear();
    }
    void cleanup() { m_session->close(false); }

    // The next new folder has the number of the deleted one.
    void aFolderThatSomebodyElseDeletesIsNeverAnother() {
        const int top = m_sample->addFolder("土工");
        const int newest = m_sample->addFolder("掘削", top);
        const int other = m_sample->addFolder("舗装");
        QVERIFY(other > newest);
        // Made before the job is opened, so it hears of the opening by itself.
        FolderPane pane(*m_session);
        openJob();
        ProjectDatabase colleague(ProjectDatabase::Owner::Library);
        QVERIFY(colleague.OpenProjectFile(m_job->GetDatabaseFile()));
        const Database& database = colleague.GetConnection();

        pane.select(other);
        database.execute("DELETE FROM tPicInfoFolder WHERE FolderID = ?", {other});
        // The folder is gone from the file though the pane still has it selected. Renaming has to
        // fail loudly instead of changing nothing in silence.
        QVERIFY_THROWS_EXCEPTION(Failure, JobFolders::Rename(*m_job, other, "舗装工"));
        m_job->ChangesOfOthersSeen();

        pane.select(newest);
        database.execute("DELETE FROM tPicInfoFolder WHERE FolderID = ?", {newest});
        // The folder with the highest number was deleted above, and now the next one down. The new
        // folder therefore gets the number of 掘削, which the pane still has selected.
        QCOMPARE(JobFolders::Add(database, 0, "橋梁"), newest);
        { const JobSession::Command command(*m_session); }
        // The selection must go up to the parent of the deleted folder. Staying on the number
        // would put the user in 橋梁, an unrelated folder.
        QTRY_COMPARE(pane.tvwFolder->selectedFolder(), top);
        QVERIFY(pane.tvwFolder->folderNode(newest));
    }

    void photosFollowTheNamesOfTheirFolders() {
        const int top = m_sample->addFolder("工事");
        const int earth = m_sample->addFolder("土工", top);
        CFont large;
        large.Size = 20;
        const QString rtf = RichText::fromPlain("工事", large);
        // This photo has its folder name as formatted text in size 20 as well, the next one has it
        // as plain text only. Both must follow the new name, and the size must stay.
        m_sample->addPhoto(earth, "着工前", {{"Folder1", "工事"}, {"Folder1RTF", rtf}});
        m_sample->addPhoto(earth, "完成", {{"Folder1", "工事"}});
        int deep = earth;
        // Starts from 土工 on level 2 and ends with a folder on level 7.
        for (int level = 3; level <= 7; ++level)
            deep = m_sample->addFolder(QString("階層%1").arg(level), deep);
        m_sample->addPhoto(deep);
        openJob();

        JobFolders::Rename(*m_job, top, "道路工事");
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfo WHERE Folder1 = '道路工事'"), 3);
        const QString kept = rows().text("SELECT Folder1RTF FROM tPicInfo WHERE PicInfoID = 1");
        QCOMPARE(RichText::toPlain(kept), "道路工事");
        QCOMPARE(RichText::firstFont(kept).Size, 20);
        QCOMPARE(RichText::toPlain(rows().text("SELECT Folder1RTF FROM tPicInfo WHERE PicInfoID = 2")),
                 "道路工事");

        JobFolders::Rename(*m_job, deep, "予備");
        // The names of levels 6 and 7 are kept as rows of a table of their own. Renaming the
        // folder on level 7 changes its row and leaves that of level 6 alone.
        QCOMPARE(rows().text("SELECT group_concat(Note, ' ') FROM tPicInfoFolderNote WHERE PicInfoID = 3"),
                 "階層6 予備");
    }

    void foldersMoveAmongTheirSiblings() {
        const int first = m_sample->addFolder("一");
        m_sample->addFolder("下", first);
        m_sample->addFolder("二");
        const int last = m_sample->addFolder("三");
        openJob();
        using JobFolders::Direction;
        // The child 下 goes along, as it hangs on its parent and not on a place in the order.
        QVERIFY(JobFolders::Move(rows(), first, Direction::Down));
        QCOMPARE(tree(), "二 一(下) 三");
        QVERIFY(JobFolders::Move(rows(), last, Direction::Up));
        QCOMPARE(tree(), "二 三 一(下)");
        // It is already the last one, so nothing is moved and the result is false. The places
        // remain 1 to 3, without gap or duplicate.
        QVERIFY(!JobFolders::Move(rows(), first, Direction::Down));
        QCOMPARE(rows().text("SELECT group_concat(ViewNo) FROM tPicInfoFolder WHERE ParentID = 0"), "1,2,3");
    }

    void copiesTakeTheirPhotosAlongAndGetFreeNames() {
        const int top = m_sample->addFolder("工事");
        const int earth = m_sample->addFolder("土工", top);
        m_sample->addPhotos(earth, 2);
        m_sample->addPhoto(earth, "無い");
        const int work = m_sample->addFolder("掘削", earth);
        openJob();
        // The third photo keeps its row but loses its file, so there is nothing to copy for it.
        QVERIFY(QFile::remove(m_job->GetPicFolder() + "/P0000003.JPG"));

        FolderClipboard clipboard;
        clipboard.copy(*m_session, earth);
        clipboard.paste(*m_session, top, true, nullptr);
        QCOMPARE(tree(), "工事(土工(掘削) コピー土工(掘削))");
        const int copied = JobFolders::FindChild(rows(), top, "コピー土工");
        // Only the two photos with files are copied. Together with the two files that were left,
        // that makes the 4 counted below, and a single message names the missing one.
        QCOMPARE(JobFolders::GetFolderPhotoIDs(m_job->RequireConnection(), copied).size(), 2);
        QCOMPARE(rows().text("SELECT DISTINCT Folder2 FROM tPicInfo WHERE FolderID2 = ?", {copied}),
                 "コピー土工");
        QCOMPARE(QDir(m_job->GetPicFolder()).entryList({"P*.JPG"}, QDir::Files).size(), 4);
        QCOMPARE(m_told.size(), 1);
        QVERIFY(m_told.first().contains("P0000003.JPG"));

        // Further down more characters fit.
        clipboard.copy(*m_session, work);
        clipboard.paste(*m_session, earth, false, nullptr);
        clipboard.paste(*m_session, earth, false, nullptr);
        // Here the longer form of the prefix is used. The second paste finds that name taken and
        // adds a number.
        QCOMPARE(tree(earth), "掘削 コピー ～ 掘削 コピー (2) ～ 掘削");
    }

    // Who cuts a folder keeps what was typed for its photos.
    void photosOfACutFolderKeepTheirTexts() {
        const int earth = m_sample->addFolder("土工", m_sample->addFolder("工事"));
        m_sample->addPhoto(earth, {}, {{"Folder1", "工事"}, {"Folder2", "土工"}, {"Folder4", "掘削工"}});
        const int other = m_sample->addFolder("その他");
        openJob();
        FolderClipboard clipboard;
        clipboard.copy(*m_session, earth);
        NoProgress progress;
        // The clipboard was filled before the deletion and must still be able to paste the photos
        // afterwards.
        QVERIFY(PhotoFolders::DeleteFolder(*m_job, earth, progress));
        const int pasted = clipboard.paste(*m_session, other, true, nullptr);
        // Folder1 takes the name of the new place, その他, and Folder2 that of the pasted folder.
        // Folder4 was typed by hand and has no folder behind it, so it must come through
        // unchanged.
        QCOMPARE(
            rows().text("SELECT Folder1 || Folder2 || Folder4 FROM tPicInfo WHERE FolderID2 = ?", {pasted}),
            "その他土工掘削工");
    }

    // Photos without a kind, but with a subkind: their folder stands two levels below that of the work type.
    void aLevelMayHaveNoFolder() {
        const int section = m_sample->addFolder("施工状況写真", m_sample->addFolder("工事"));
        const int earth = m_sample->addFolder("土工", section);
        // Set on level 5 below a folder of level 3, which leaves level 4 empty.
        const int steel = JobFolders::Add(m_sample->database(), earth, "配筋", 5);
        m_sample->addPhoto(steel, {}, {{"Folder3", "土工"}, {"Folder5", "配筋"}});
        openJob();
        // In SQL, joining with null gives null, so ifnull keeps the text whole. An empty level 4
        // shows as two commas in a row.
        const auto names = [&](int folder) {
            return rows().text("SELECT Folder3 || ',' || ifnull(Folder4, '') || ',' || Folder5 FROM tPicInfo "
                               "WHERE FolderID2 = ?",
                               {folder});
        };
        JobFolders::Rename(*m_job, steel, "鉄筋");
        QCOMPARE(names(steel), "土工,,鉄筋");
        // To the dustbin and back: the photo must return to its folder with 鉄筋 still in Folder5,
        // not moved up into the empty Folder4.
        PhotoFolders::MovePhotos(*m_job, {1}, -1);
        PhotoFolders::RestorePhotos(*m_job, {1});
        QCOMPARE(names(steel), "土工,,鉄筋");

        FolderPane pane(*m_session);
        emit m_session->opened();
        const TreeNode* node = pane.tvwFolder->folderNode(steel);
        QVERIFY(node);
        QCOMPARE(FolderTree::levelOf(node), 5);
        // The list keeps an empty entry for the missing level, so a name's position tells its
        // level. The path below is for reading and leaves the gap out.
        QCOMPARE(FolderTree::namesOf(node), QStringList({"工事", "施工状況写真", "土工", "", "鉄筋"}));
        QCOMPARE(FolderTree::pathOf(node), "/工事/施工状況写真/土工/鉄筋");

        FolderClipboard clipboard;
        clipboard.copy(*m_session, earth);
        clipboard.paste(*m_session, section, true, nullptr);
        const int copied = JobFolders::FindChild(rows(), section, "コピー ～ 土工");
        QCOMPARE(names(JobFolders::FindChild(rows(), copied, "鉄筋")), "コピー ～ 土工,,鉄筋");
        clipboard.copy(*m_session, steel);
        const int kind = JobFolders::Add(rows(), earth, "床掘"); // of level 4
        // The copied folder stood two levels below its old parent, which was on level 3. Below a
        // parent on level 4 it stays on level 5 and now follows directly.
        QCOMPARE(JobFolders::GetFolderLevel(rows(), clipboard.paste(*m_session, kind, false, nullptr)), 5);
    }

    // A copy goes no deeper than folders may, and into itself without end.
    void copiesStopAtTheDeepestLevel() {
        // Starts with 0 for the top, so chain[n] is the folder on level n.
        QList<int> chain{0};
        for (int level = 1; level <= 8; ++level)
            chain << m_sample->addFolder(QString::number(level), chain.last());
        openJob();
        FolderClipboard clipboard;
        clipboard.copy(*m_session, chain[1]);
        clipboard.paste(*m_session, chain[8], false, nullptr);
        // The target lies within the copied folder, so each copy made there would be part of the
        // source again. From level 8, the copies of 1 and 2 fill levels 9 and 10, and there it
        // ends.
        QCOMPARE(tree(), "1(2(3(4(5(6(7(8(1(2)))))))))");
    }

    void theLastCopyCounts() {
        const int top = m_sample->addFolder("工事");
        openJob();
        FolderPane pane(*m_session);
        emit m_session->opened();
        FolderActions actions(*m_session, pane, &pane);
        pane.select(top);
        QGuiApplication::clipboard()->setText("別のもの");
        actions.copy();
        QCOMPARE(QGuiApplication::clipboard()->text(), "別のもの"); // still at hand for other programs
        QVERIFY(actions.canPaste());
        pane.select(-1);
        QVERIFY(!actions.canPaste());
        pane.select(top);
        // The signal comes without new content, so the copied folder must remain on offer. Only a
        // text that really is put there, as below, replaces it.
        emit QGuiApplication::clipboard()->dataChanged(); // as some desktops do when a window becomes active
        QVERIFY(actions.canPaste());
        QGuiApplication::clipboard()->setText("もう一つ");
        QVERIFY(!actions.canPaste());
    }

    // Half a copy is no harm: each photo is there with its file, or not at all.
    void aFailureLeavesWholePhotos() {
        const int top = m_sample->addFolder("工事");
        m_sample->addPhotos(top, 3);
        openJob();
        // Lets the copying break off midway: the originals are 1 to 3, the first copy becomes 4,
        // and the insert of 5 is refused. A temporary trigger exists only on its own connection,
        // so it has to be made on the one that does the copying.
        rows().execute("CREATE TEMP TRIGGER full BEFORE INSERT ON tPicInfo WHEN NEW.PicInfoID = 5 "
                       "BEGIN SELECT RAISE(ABORT, 'full'); END");
        FolderClipboard clipboard;
        clipboard.copy(*m_session, top);
        clipboard.paste(*m_session, 0, true, nullptr);
        QCOMPARE(tree(), "工事 コピー工事");
        // The copy finished before the failure stays, three and one making 4. As many files as
        // rows shows that the refused photo left no file behind, and a depth of 0 that no
        // transaction was left open.
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfo"), 4);
        QCOMPARE(QDir(m_job->GetPicFolder()).entryList({"P*.JPG"}, QDir::Files).size(), 4);
        QCOMPARE(m_job->GetTransactionDepth(), 0);
        QCOMPARE(m_told.last(), "フォルダのコピー中にエラーが発生したため中断します。");
    }

    void eachStandardHasItsFolders_data() {
        QTest::addColumn<int>("works");
        QTest::addColumn<int>("engagement");
        QTest::addColumn<int>("photo");
        QTest::addColumn<int>("count");
        QTest::addColumn<QString>("last");
        QTest::newRow("works") << 22 << 0 << 17 << 9 << "工事/その他";
        QTest::newRow("works with accidents") << 20 << 0 << 17 << 10 << "工事/その他";
        QTest::newRow("engagement") << 0 << 17 << 17 << 6 << "その他";
        // The five rows with works 5 differ in the photo number alone, and so do their folders: it
        // is this number that chooses the set.
        QTest::newRow("highway") << 5 << 0 << 10 << 8 << "工事/その他写真";
        QTest::newRow("building") << 5 << 0 << 7 << 29 << "屋外/工作物";
        QTest::newRow("equipment") << 5 << 0 << 8 << 20 << "屋外/構内通信線路";
        QTest::newRow("sewage works") << 5 << 0 << 12 << 9 << "工事/その他";
        QTest::newRow("sewage works with accidents") << 5 << 0 << 16 << 10 << "工事/その他";
        // Without a standard for works or engagement there are no folders, although the photo
        // number is the same 17 as in the first rows.
        QTest::newRow("none") << 0 << 0 << 17 << 0 << "";
    }

    void eachStandardHasItsFolders() {
        QFETCH(int, works);
        QFETCH(int, engagement);
        QFETCH(int, photo);
        const FolderOutline folders = DefaultFolders::For({works, engagement, photo});
        QTEST(folders.count(), "count");
        QStringList last;
        // Follows the last folder of each level down to one without children, giving for example
        // "工事/その他". With an empty outline the loop doesn't run, and the path is empty.
        for (const FolderOutline* place = &folders; !place->folders.isEmpty();) {
            place = &place->folders.last();
            last << place->name;
        }
        QTEST(last.join(u'/'), "last");
    }

    void aNewJobGetsItsFoldersOnce() {
        openJob();
        FolderPane pane(*m_session);
        emit m_session->opened();
        // Photo number 10 with an engagement standard gives the same number of folders as the
        // highway row above: 工事 and seven below it, 8 in all.
        m_job->SetStandardSettings({0, 5, 10});
        QVERIFY(AddDefaultFolders(*m_session, nullptr));
        QCOMPARE(tree(), "工事(着手前写真 施工状況写真 検査写真 安全管理写真 完成写真 災害写真 その他写真)");
        QVERIFY(pane.tvwFolder->folderNode(1)->isExpanded());
        // The job has folders now, so the second call adds nothing, returns false and doesn't even
        // ask: the count of messages stays at 1.
        QVERIFY(!AddDefaultFolders(*m_session, nullptr));
        QCOMPARE(m_told.size(), 1);
    }

    // The number of a folder that another program has deleted is a new folder's.
    void whatAnotherProgramDoesIsSeenBeforeFoldersChange() {
        const int top = m_sample->addFolder("工事"), gone = m_sample->addFolder("土工");
        openJob();
        FolderPane pane(*m_session);
        emit m_session->opened();
        frmAddFolder window(*m_session, pane.tvwFolder, nullptr);
        window.show();
        pane.select(gone);
        // Called by hand, as the pane's signal isn't connected to the window in this test.
        window.showTarget();
        ProjectDatabase other(ProjectDatabase::Owner::MainProgram);
        QVERIFY(other.OpenProjectFile(m_sample->databaseFile()));
        NoProgress progress;
        PhotoFolders::DeleteFolder(other, gone, progress);
        // The last folder was deleted, so its number is free and goes to 橋梁. The window still aims
        // at this number, meaning 土工.
        QCOMPARE(JobFolders::Add(other.RequireConnection(), 0, "橋梁"), gone);
        auto* name = window.findChild<QComboBox*>();
        name->setEditText("掘削");
        QTest::keyClick(name->lineEdit(), Qt::Key_Return);
        // The new folder 掘削 must not be made below 橋梁. The user is told instead, and the tree then
        // shows what the other program did.
        QCOMPARE(m_told.size(), 1);
        QVERIFY(m_told.first().contains("ほかのパソコン"));
        QCOMPARE(tree(), "工事 橋梁");
        QTRY_COMPARE(pane.tvwFolder->folderNode(gone)->text(), "橋梁");

        pane.select(top);
        PhotoFolders::DeleteFolder(other, top, progress);
        // The same for a command of the tree: its folder is gone, so there is nothing to move, and
        // the node disappears.
        FolderActions(*m_session, pane, &pane).move(JobFolders::Direction::Down);
        QTRY_VERIFY(!pane.tvwFolder->folderNode(top));
    }

    void theAddWindowFollowsTheTree() {
        const int top = m_sample->addFolder("工事");
        openJob();
        FolderPane pane(*m_session);
        emit m_session->opened();
        frmAddFolder window(*m_session, pane.tvwFolder, nullptr);
        connect(&pane, &FolderPane::folderChosen, &window, &frmAddFolder::showTarget);
        window.show();
        auto* name = window.findChild<QComboBox*>();
        // insert() replaces the selected text, so this relies on the window selecting the old name
        // after each adding.
        const auto add = [&](const QString& text) {
            name->lineEdit()->insert(text); // in place of the name that stands there
            QTest::keyClick(name->lineEdit(), Qt::Key_Return);
        };

        pane.select(top);
        add("施工状況写真");
        // The first adding leaves the target at 工事. Otherwise the second would go below the new
        // folder and be accepted, rather than be refused as a duplicate.
        add("施工状況写真");
        QCOMPARE(m_told, QStringList{"フォルダ名 '施工状況写真' は既に存在します。"});
        window.setAddLevelType(frmAddFolder::Beside);
        add("測量");
        QCOMPARE(tree(), "工事(施工状況写真) 測量");
        QCOMPARE(pane.currentFolder(), top);

        // The first name offered is highlighted from the start; a click still takes it.
        auto* offered = window.findChild<ListView*>();
        // A different name is typed first, so that the click has something to change. The clicked
        // item is already the current one, so the window can't rely on a change of the current
        // item.
        name->setEditText("測量2");
        QTest::mouseClick(offered->viewport(), Qt::LeftButton, {},
                          offered->visualItemRect(offered->currentItem()).center());
        QCOMPARE(name->currentText(), offered->currentItem()->text(0));
        QVERIFY(QTest::qWaitForWindowActive(&window));
        // A click near the right end drops the selection and puts the cursor behind the name. The
        // typed letters are then added instead of replacing it.
        QTest::mouseClick(name->lineEdit(), Qt::LeftButton, {}, {name->lineEdit()->width() - 2, 5});
        QTest::keyClicks(name->lineEdit(), " P1"); // adds to it
        QCOMPARE(name->currentText(), offered->currentItem()->text(0) + " P1");
        QVERIFY(window.findChild<QPushButton*>("cmdEdit")->isEnabled());
        // While the list of names comes from an override, it can't be edited here. The list is
        // reloaded to take notice, and the override is removed at once, since it would reach into
        // later tests.
        Masters::setOverride(Master::PicInfo, m_sample->databaseFile()); // a linked product's own words
        window.names->reload();
        QVERIFY(!window.findChild<QPushButton*>("cmdEdit")->isEnabled());
        Masters::setOverride(Master::PicInfo, {});

        pane.select(-1); // nothing goes into the dustbin
        // Back from Beside, which was set above, so that the dustbin itself would be the parent.
        // The tree stays as it was.
        window.setAddLevelType(frmAddFolder::Below);
        add("調査");
        QCOMPARE(tree(), "工事(施工状況写真) 測量");
    }
};

QTEST_MAIN(tst_Folders)
#include "tst_Folders.moc"
