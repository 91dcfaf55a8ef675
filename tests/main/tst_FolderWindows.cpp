// The windows that add many folders to a job: from registered structures, other jobs, the classification
// file.
#include "Database.h"
#include "FolderMaster.h"
#include "FolderOutline.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "ListView.h"
#include "Masters.h"
#include "Messages.h"
#include "OutlineTree.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "RegisteredFolders.h"
#include "SampleJob.h"
#include "TaikeiFile.h"
#include "Text.h"
#include "basRegCtrlEx.h"
#include "frmAddTaikei.h"
#include "frmMakeFolders.h"
#include "frmMakeMFolder.h"
#include "frmSelectFolderSwitch.h"
#include "mdlFolderCSV.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QComboBox>
#include <QDesktopServices>
#include <QFileDialog>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTimer>

// Drives the windows that create many folders at once and compares the resulting tree, read from
// the job's database, with a short text. Each test puts folders into a sample job, opens it
// through a session, and gives the window its source by a saved setting, a master override or a
// file. Messages are answered by a shared handler that also records them, and file dialogs by a
// timer set beforehand. Settings and overrides outlast a test, so tests that change what others
// rely on put it back.
class tst_FolderWindows : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    // Declared before the session, which holds a reference to it: members are destroyed in reverse
    // order, so the session goes first.
    std::unique_ptr<ProjectDatabase> m_job;
    std::unique_ptr<JobSession> m_session;
    std::unique_ptr<QTemporaryDir> m_place;
    Database m_registered;
    QStringList m_told;
    // Says Yes where that is offered and OK otherwise. The texts are kept, as several tests
    // compare or count them.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return message.buttons.testFlag(QMessageBox::Yes) ? QMessageBox::Yes : QMessageBox::Ok;
    }};

    // Called when the sample has the folders a test needs, since it closes the sample before the
    // session opens the file. The standard is set after opening, as it belongs to the open job.
    void openJob() {
        m_sample->close();
        QVERIFY(m_session->open(m_sample->databaseFile()));
        m_job->SetStandardSettings({22, 0, 17});
    }

    // Writes the folders below an outline, not the outline's own name: 工事 with 着手前 in it becomes
    // "工事(着手前)", and siblings are parted by a space. A folder without children gets no brackets.
    static QString text(const FolderOutline& outline) {
        QStringList folders;
        for (const FolderOutline& folder : outline.folders)
            folders << folder.name + (folder.folders.isEmpty() ? "" : '(' + text(folder) + ')');
        return folders.join(' ');
    }
    QString jobTree() const { return text(FolderOutlines::ofJob(m_job->GetConnection())); }

    // Looks through all levels for the exact name and takes the first hit, so names should be
    // unique in a test's tree. Null when there is none.
    static TreeNode* nodeOf(QWidget& window, const char* tree, const QString& name) {
        const auto found = window.findChild<OutlineTree*>(tree)->findItems(
            name, Qt::MatchExactly | Qt::MatchRecursive | Qt::MatchCaseSensitive);
        return found.isEmpty() ? nullptr : static_cast<TreeNode*>(found.first());
    }
    static void tick(QWidget& window, const QString& name, bool on = true) {
        TreeNode* node = nodeOf(window, "tvSource", name);
        QVERIFY2(node, qPrintable(name));
        node->setCheckState(0, on ? Qt::Checked : Qt::Unchecked);
        // Setting the state in code is no click by a user, so the signal that the window listens
        // to is sent by hand.
        emit window.findChild<OutlineTree*>("tvSource")->nodeCheck(node);
    }
    // Red marks the folders that would be added to the job. False also for a name that isn't in
    // the tree.
    static bool isRed(QWidget& window, const QString& name) {
        const TreeNode* node = nodeOf(window, "tvKoji", name);
        return node && node->foreground(0).color() == Qt::red;
    }

    // Enters a path in the next file dialog.
    static void answerFileDialog(const QString& path) {
        // Must be called before the dialog opens, because a modal dialog holds up the caller until
        // it is closed. The timer looks every 10 ms, answers one dialog and then removes itself.
        auto* user = new QTimer(qApp);
        connect(user, &QTimer::timeout, user, [=] {
            auto* dialog = qobject_cast<QFileDialog*>(QApplication::activeModalWidget());
            if (!dialog) return;
            user->deleteLater();
            dialog->findChild<QLineEdit*>("fileNameEdit")->setText(path);
            // Called through QDialog, where accept is public; in QFileDialog it is protected.
            // Being virtual, it still runs the file dialog's own version.
            static_cast<QDialog*>(dialog)->accept();
        });
        user->start(10);
    }

private slots:
    void initTestCase() { basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 1); }
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        m_session = std::make_unique<JobSession>(*m_job);
        m_place = std::make_unique<QTemporaryDir>();
        m_told.clear();
        m_registered = Database::create(m_place->filePath("Registf.dat"));
        m_registered.execute("CREATE TABLE tFolder (FolderID INTEGER, RegistID INTEGER, Level INTEGER, "
                             "ParentID INTEGER, Namae TEXT COLLATE LETTERS, ViewNo INTEGER)");
    }
    void cleanup() {
        m_session->close(false);
        m_registered.close();
    }

    void addsWhatIsTicked() {
        m_sample->addFolder("施工状況写真", m_sample->addFolder("工事"));
        openJob();
        FolderOutline structure{"橋梁"};
        structure.at({"工事", "施工状況写真", "ＲＣ橋脚工", "鉄筋"});
        structure.at({"工事", "施工状況写真", "土工"});
        structure.at({"ごみ箱", "中"});
        // Written before the window is made, so that it starts with this structure.
        basRegCtrlEx::SaveAppSetting("Common", "AddFolderRegFolderID",
                                     RegisteredFolders::save(m_registered, structure));
        frmMakeFolders window(*m_session, m_registered);
        auto* add = window.findChild<QPushButton*>("cmdAddKoji");
        QVERIFY(!add->isEnabled());
        tick(window, "工事");
        // The first two folders are in the job already and stay black; what is new turns red. The
        // job writes the wide ＲＣ in narrow letters, so the node is found as RC橋脚工.
        QVERIFY(!isRed(window, "施工状況写真") && isRed(window, "RC橋脚工") && isRed(window, "鉄筋"));
        tick(window, "RC橋脚工", false);
        // Clearing a folder clears those below it, but not its sibling 土工. Ticking 鉄筋 afterwards
        // brings back RC橋脚工, as a folder can't be added without its parent.
        QVERIFY(!isRed(window, "RC橋脚工") && !isRed(window, "鉄筋") && isRed(window, "土工"));
        tick(window, "鉄筋");
        QVERIFY(isRed(window, "RC橋脚工"));
        tick(window, "ごみ箱"); // a folder like others, not the dustbin
        QVERIFY(isRed(window, "中"));

        // With its table away, the adding fails. The red marks and the button must survive that,
        // so that the user can try again once the table is back.
        m_job->GetConnection().execute("ALTER TABLE tPicInfoFolder RENAME TO away");
        add->click();
        QVERIFY(isRed(window, "土工") && add->isEnabled());
        m_job->GetConnection().execute("ALTER TABLE away RENAME TO tPicInfoFolder");
        add->click();
        // The folders that existed aren't doubled; the new ones go below them.
        QCOMPARE(jobTree(), "工事(施工状況写真(RC橋脚工(鉄筋) 土工)) ごみ箱(中)");
        QVERIFY(!isRed(window, "土工") && !add->isEnabled());

        // A second window finds all of the structure in the job. Ticking it leaves nothing to add,
        // so the button stays off.
        frmMakeFolders again(*m_session, m_registered);
        tick(again, "工事");
        tick(again, "ごみ箱");
        QVERIFY(!again.findChild<QPushButton*>("cmdAddKoji")->isEnabled());
    }

    void takesFoldersFromOtherJobs() {
        SampleJob other;
        other.addFolder("掘削", other.addFolder("土工"));
        other.close();
        openJob();
        // Type 1 takes the folders from another job, whose file the next setting names. It is set
        // back to 0 at the end, or a later test would start with this source instead of the
        // registered structures.
        basRegCtrlEx::SaveAppSetting("Common", "AddFolderSrcType", 1);
        basRegCtrlEx::SaveAppSetting("Common", "AddFolderPhotoDB", other.databaseFile());
        frmMakeFolders window(*m_session, m_registered);
        tick(window, "掘削");
        window.reject(); // the question whether to add them is answered with yes
        QCOMPARE(m_told.size(), 1);
        QCOMPARE(jobTree(), "土工(掘削)");
        basRegCtrlEx::SaveAppSetting("Common", "AddFolderSrcType", 0);
    }

    void shownFoldersKeepTheirLevel() {
        OutlineTree tree(true);
        const FolderOutline outline{"橋梁", {{"工事", {{"足場", {{"単管", {}}}, 3}}}}};
        tree.showOutline(outline, 0);
        QVERIFY(tree.outline() == outline);
        // The 3 stands for levels left out above 足場: 工事 is on level 1, 足場 on 1 + 3 + 1 = 5, and 単管
        // on 6. The tree must keep the gap both when shown and when read back.
        QCOMPARE(tree.levelOf(tree.root()->firstChild()->firstChild()->firstChild()), 6);
    }

    void structuresAreEditedAndExchanged() {
        m_sample->addFolder("着手前", m_sample->addFolder("工事"));
        openJob();
        frmMakeMFolder editor(m_registered, *m_job, 0);
        const auto trigger = [&](const QString& text) {
            for (QAction* action : editor.findChildren<QAction*>())
                if (action->text() == text) return action->trigger();
            QFAIL(qPrintable(text));
        };
        // Asks only whether the tree would accept the name. The node keeps its text, which is why
        // the test sets it separately further down.
        const auto rename = [&](const QString& name, const QString& text) {
            TreeNode* node = nodeOf(editor, "tvMst", name);
            return node && node->tree()->acceptLabel(node, text);
        };
        auto* tree = editor.findChild<OutlineTree*>("tvMst");
        QCOMPARE(tree->root()->text(), "新しい登録名");
        trigger("フォルダ構成の読み込み");
        QCOMPARE(text(tree->outline()), "工事(着手前)");
        // A folder's own name is no duplicate of itself.
        QVERIFY(rename("着手前", "着手前"));

        // A name that is refused is typed again, though the click that ended the editing chose another
        // folder.
        editor.show();
        QVERIFY(QTest::qWaitForWindowActive(&editor));
        const auto typed = [&] { return tree->viewport()->findChild<QLineEdit*>(); };
        tree->startLabelEdit(nodeOf(editor, "tvMst", "工事"));
        // Each 長 takes two bytes, so nine make 18.
        typed()->setText(QString("長").repeated(9)); // 16 bytes fit
        QTest::mouseClick(tree->viewport(), Qt::LeftButton, {}, tree->visualItemRect(tree->root()).center());
        QTRY_VERIFY(m_told.last().startsWith("文字数が多すぎます。"));
        // The editor opens again with the old name, and the selection returns from the clicked
        // root to the folder being named.
        QTRY_VERIFY(typed() && typed()->text() == "工事");
        QCOMPARE(tree->selectedNode()->text(), "工事");
        QTest::keyClick(typed(), Qt::Key_Escape);
        QTRY_VERIFY(!typed());

        // The typed name takes the old one's place, and is saved by the button's letter, too.
        tree->startLabelEdit(nodeOf(editor, "tvMst", "着手前"));
        QCOMPARE(typed()->selectedText(), "着手前");
        QTest::keyClicks(typed(), "before");
        // click() in code doesn't move the focus, so the editing is still open here and saving has
        // to finish it first. The keys replaced the whole name, since it was selected.
        editor.findChild<QPushButton*>("cmdSave")->click();
        QCOMPARE(text(*RegisteredFolders::read(m_registered, editor.LastSaveID())), "工事(before)");
        nodeOf(editor, "tvMst", "before")->setText("着手前");
        editor.hide();

        // The master serves jobs of all standards: the names stay as typed.
        const QString longName = QString("長").repeated(40);
        // Set on the node directly, past the limit that label editing applies, so this looks at
        // saving alone.
        nodeOf(editor, "tvMst", "着手前")->setText(longName);
        editor.findChild<QPushButton*>("cmdSave")->click();
        QCOMPARE(text(*RegisteredFolders::read(m_registered, editor.LastSaveID())), "工事(" + longName + ")");
        nodeOf(editor, "tvMst", longName)->setText("着手前");

        // The comma in the name puts the quoting in the exported file to the test.
        tree->root()->setText("橋梁,上部");
        editor.findChild<QPushButton*>("cmdSave")->click();
        const int id = editor.LastSaveID();
        QCOMPARE(text(*RegisteredFolders::read(m_registered, id)), "工事(着手前)");

        const QString file = m_place->filePath("structure.csv");
        // The answer is prepared first, as the action doesn't return while its dialog is open. The
        // same goes for the import.
        answerFileDialog(file);
        trigger("エクスポート");
        answerFileDialog(file);
        trigger("インポート");
        QCOMPARE(tree->root()->text(), "橋梁,上部");
        QCOMPARE(text(tree->outline()), "工事(着手前)");
        // A spreadsheet has saved it: in another encoding, with commas for a column that has a note.
        QString saved = Text::fromCp932(Paths::readFile(file));
        // Every line gets an extra comma at its end, and the column after 工事 a note. Written as
        // UTF-8 instead of CP932, the file must still give the same folders.
        saved.replace("\r\n", ",\r\n").replace("工事,", "工事,備考");
        Paths::writeFile(file, saved.toUtf8());
        QCOMPARE(text(RegisteredFolders::fromFile(Paths::readFile(file)).value_or(FolderOutline())),
                 "工事(着手前)");
        editor.findChild<QPushButton*>("cmdSave")->click();
        // The import brought the name of a structure that is already saved, so saving is refused
        // until the root is renamed.
        QVERIFY(m_told.last().startsWith("同名の登録フォルダが存在しています。"));
        tree->root()->setText("橋梁2");
        editor.findChild<QPushButton*>("cmdSave")->click();
        // Four saves went through and left three structures, as saving can replace what the editor
        // saved before. The refused save added none.
        QCOMPARE(RegisteredFolders::list(m_registered).size(), 3);

        // Another structure's name is only a name, until that structure is chosen from the list.
        auto* names = editor.findChild<QComboBox*>("cboFolderName");
        const int current = editor.LastSaveID();
        names->setEditText("橋梁,上部");
        emit names->lineEdit()->editingFinished();
        QCOMPARE(editor.LastSaveID(), current);
        QVERIFY(rename("着手前", "着手後"));
        nodeOf(editor, "tvMst", "着手前")->setText("着手後");
        // Answers No to the question about unsaved changes. The structure is then read again as
        // saved, and 着手後 is lost: the tree shows 着手前.
        const Messages::Answers unsaved([](const Messages::Message&) { return QMessageBox::No; });
        emit names->activated(names->findData(current));
        QCOMPARE(tree->root()->text(), "橋梁2");
        QCOMPARE(text(tree->outline()), "工事(着手前)");
    }

    void classificationBecomesFolders() {
        const int top = m_sample->addFolder("工事"), section = m_sample->addFolder("施工状況写真", top);
        // Put on level 3 directly below 工事, so level 2 is empty in its path.
        const int work = JobFolders::Add(m_sample->database(), top, "土工", 3); // without a section
        openJob();
        FolderPane pane(*m_session);
        // The pane was made after the job had been opened and has missed the signal, so it is sent
        // again to fill the tree.
        emit m_session->opened();
        const QString file = m_place->filePath("Taikei.dat");
        Paths::writeFile(
            file, TaikeiFile::make("農業土木", {{"農業", "水路", "管水路工", "管布設", "硬質塩ビ管"}}));
        Masters::setOverride(Master::Taikei, file);
        frmAddTaikei window(*m_session, pane.tvwFolder, nullptr);
        QCOMPARE(window.windowTitle(), "農業土木の追加");
        window.QWidget::show();
        auto* add = window.findChild<QPushButton*>("cmdAdd");
        auto* tree = window.findChild<OutlineTree*>("tvwList");
        tree->select(nodeOf(window, "tvwList", "硬質塩ビ管"));
        // Names can be added in a section, but not at -2 or in a folder that has no section above
        // it. The section comes last on purpose: it stays selected, and the double-click below
        // adds to it.
        for (const auto& [folder, takesNames] : {std::pair(-2, false), {work, false}, {section, true}}) {
            pane.select(folder);
            window.UpdateAddButton();
            QCOMPARE(add->isEnabled(), takesNames);
        }
        emit tree->nodeDoubleClick(tree->selectedNode());
        // The first two parts of the classification, 農業 and 水路, don't become folders; the three
        // names after them do.
        QCOMPARE(jobTree(), "工事(施工状況写真(管水路工(管布設(硬質塩ビ管))) 土工)");
        emit tree->nodeDoubleClick(tree->selectedNode());
        // Doing it again adds nothing: three folders from the start and three new ones make 6.
        QCOMPARE(m_job->GetConnection().number("SELECT count(*) FROM tPicInfoFolder"), 6);
        Masters::setOverride(Master::Taikei, {});
    }

    void folderListsGoToSpreadsheets() {
        const int top = m_sample->addFolder("A,\"B\"");
        m_sample->addPhotos(JobFolders::Add(m_sample->database(), top, "C", 3), 3); // without a second level
        openJob();
        FolderPane pane(*m_session);
        emit m_session->opened();
        const QString file = m_place->filePath("folders.csv");
        answerFileDialog(file);
        // Saving hands the file over to the desktop to be opened. This handler takes the address
        // instead, so no spreadsheet starts during the test.
        QDesktopServices::setUrlHandler("file", this, "ignore");
        mdlFolderCSV::SaveFolderCSV(nullptr, *pane.tvwFolder);
        QDesktopServices::unsetUrlHandler("file");
        const QStringList lines = Text::fromCp932(Paths::readFile(file)).split("\r\n");
        // The heading line is left out. A name stands in the column of its level, so C on level 3
        // follows two empty ones, and the last of the eleven columns holds its 3 photos. The name
        // with a comma is quoted and its own quotes doubled.
        QCOMPARE(lines.mid(1), QStringList({"\"A,\"\"B\"\"\",,,,,,,,,,", ",,C,,,,,,,,3", "", ""}));
    }

    // Masters have names in wide letters, too; a job writes them by its standard.
    void masterNamesAreKnownAsTheJobWritesThem() {
        const QString file = m_place->filePath("Folder.dat");
        const Database master = Database::create(file);
        for (const char* sql :
             {"CREATE TABLE tFolder1 (code1, Folder1, Folder1Kana)",
              "CREATE TABLE tFolder2 (code1, code2, Folder2, Folder2Kana)",
              "CREATE TABLE tFolder3 (code1, code2, code3, Folder3, Folder3Kana)",
              "INSERT INTO tFolder1 VALUES (7, 'ＲＣ橋脚工', 'アール')",
              "INSERT INTO tFolder2 VALUES (7, 1, '鉄筋', 'テッキン'), (8, 1, '型枠', 'カタワク')"})
            master.execute(sql);
        Masters::setOverride(Master::Folder, file);
        const auto narrow = [](int, const QString& name) { return Text::toNarrow(name); };
        // The path has the narrow name and the master the wide one. Written through the same
        // function they agree, so only the entry below code 7 is offered, not 型枠 from code 8.
        // OwnNames goes the other way, back to the master's spelling.
        const auto kinds = FolderMaster::Candidates(4, {"RC橋脚工"}, narrow);
        QCOMPARE(kinds.size(), 1);
        QCOMPARE(kinds.first().name, "鉄筋");
        QCOMPARE(FolderMaster::OwnNames({"RC橋脚工"}, narrow), QStringList{"ＲＣ橋脚工"});
        // Without a path above, the entries of all codes are offered. カタワク sorts before テッキン, so
        // 型枠 comes first though it was inserted last.
        const auto all = FolderMaster::Candidates(4, {}, narrow);
        QCOMPARE(all.first().name, "型枠"); // by its reading
        Masters::setOverride(Master::Folder, {});

        // One that was added is chosen by the keyboard, too.
        const QString added = mdlLX6App::GetAppPath() + "/Folder/added.dat";
        QVERIFY(QDir().mkpath(QFileInfo(added).path()));
        Paths::copyFile(file, added);
        frmSelectFolderSwitch window;
        auto* list = window.findChild<ListView*>();
        // Makes the row current without a click, as the arrow keys do; accepting must take it all
        // the same.
        list->setCurrentItem(list->row(0));
        window.accept();
        QCOMPARE(Masters::GetSelectedFolderMasterPath(), added);
        // The setting and the copied file lie outside the temporary folder, so they are cleared by
        // hand.
        basRegCtrlEx::SaveAppSetting("Common", "FolderDataPath", QString());
        QFile::remove(added);
    }

public slots:
    // Called by its name from QDesktopServices and so has to be a slot. It isn't among the private
    // ones, which Qt Test takes for tests.
    void ignore(const QUrl&) {}
};

QTEST_MAIN(tst_FolderWindows)
#include "tst_FolderWindows.moc"
