// The list of jobs with what can be done to them, and the dialog that makes a new one.
#include "Dates.h"
#include "InstallFolder.h"
#include "JobFiles.h"
#include "JobList.h"
#include "JobSession.h"
#include "JobSummary.h"
#include "Messages.h"
#include "Notices.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "basRegCtrlEx.h"
#include "frmCreateFile.h"
#include "frmSelectKoji.h"
#include "mdlDataPath.h"
#include "mdlLX6App.h"
#include "mdlRecent.h"

#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QToolButton>

// Drives the start menu and the new-job dialog over job folders made for the test, and checks both
// what they show and what is on disk afterwards. init() gives each test a new temporary folder and
// stores it as DataPath; makeJob() puts jobs there and openMenu() shows a menu that lists them.
// The list fills while events run, so the tests wait for a row before they use it. Messages go to
// m_told and get the reply in m_answer, which a test changes between presses. A test that opens
// m_openJob closes it again, as the object is shared.
class tst_StartMenu : public QObject {
    Q_OBJECT

private slots:
    void initTestCase();
    void init();

    void summariesTellWhatAJobIs_data();
    void summariesTellWhatAJobIs();
    void jobsAreFoundByTheirFiles();
    void listsShowJobsAndOpenThem();
    void theDataFolderIsTheUsersChoice();
    void linksOutOfAJobAreTold();
    void jobsInUseOrAwayStayInTheList();
    void aDamagedJobIsRepaired();
    void olderDataIsBroughtUpToDate();
    void jobsFromWindowsAreConverted();
    void deletingSparesTheUsersFiles();
    void renamingFollowsInTheLists();
    void namesThatCantBeUsed_data();
    void namesThatCantBeUsed();

    void aNewJobHasItsRecord();
    void aLongNameIsntCutUnsaid();
    void theFolderNameFollows();
    void aNameInUseIsRefused();

private:
    QString makeJob(const QString& name);
    std::unique_ptr<frmSelectKoji> openMenu();
    QPushButton* button(const char* name) const { return m_menu->findChild<QPushButton*>(name); }
    JobList* jobs() const { return m_menu->findChild<JobList*>("lvwKoji"); }

    std::unique_ptr<QTemporaryDir> m_place;
    ProjectDatabase m_openJob{ProjectDatabase::Owner::Library};
    // Declared after m_place and m_openJob, so it is destroyed first, while the folder and the job
    // that the menu was given still exist.
    std::unique_ptr<frmSelectKoji> m_menu;
    QStringList m_told;
    Notices::Reader m_notices;
    QMessageBox::StandardButton m_answer = QMessageBox::Yes;
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return m_answer;
    }};
};

void tst_StartMenu::initTestCase() {
    InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
    mdlLX6App::Reload();
}

void tst_StartMenu::init() {
    // The old menu goes before its folder does: the next statement deletes the temporary folder of
    // the test before.
    m_menu.reset();
    m_place = std::make_unique<QTemporaryDir>();
    m_told.clear();
    m_answer = QMessageBox::Yes;
    basRegCtrlEx::SaveAppSetting("Common", "DataPath", m_place->path());
}

// The name serves both as the folder and as KojiName, so a name with a slash, such as stick/二号,
// makes a job one level deeper and shows up whole in the lists.
QString tst_StartMenu::makeJob(const QString& name) {
    const QString file = ProjectDatabase::CreateProjectData(m_place->filePath(name));
    Database::open(file).insert("tManageInfo", {{"KojiName", name}, {"KojiBegin", "20240401"}});
    return file;
}

std::unique_ptr<frmSelectKoji> tst_StartMenu::openMenu() {
    // The function given agrees to each action, so a press that leaves the menu open was stopped
    // by the menu itself.
    auto menu = std::make_unique<frmSelectKoji>(m_openJob, [](frmSelectKoji::Action) { return true; });
    menu->SetViewIndex(frmSelectKoji::JobsView);
    menu->show();
    return menu;
}

void tst_StartMenu::summariesTellWhatAJobIs_data() {
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("change"); // of an empty job
    QTest::addColumn<QString>("summary");
    QTest::newRow("works") << "Photo.lxg"
                           << ""
                           << "護岸 川 2024/04/01 Lumidex 8.0";
    QTest::newRow("no place, but an address")
        << "Photo.lxg"
        << "UPDATE tManageInfo SET KojiPlace = ''; INSERT INTO tManageAddr (Addr, vno) VALUES ('町', 1)"
        << "護岸 町 2024/04/01 Lumidex 8.0";
    // The absence of tSysOpenUsers is what marks the older format; olderDataIsBroughtUpToDate()
    // makes its old job the same way.
    QTest::newRow("format 6") << "Photo.lxg"
                              << "DROP TABLE tSysOpenUsers"
                              << "護岸 川 2024/04/01 Lumidex 6.0";
    QTest::newRow("without a record") << "Photo.lxg"
                                      << "DELETE FROM tManageInfo"
                                      << "   Lumidex 8.0";
    // Empty means that no summary is given at all, since even one without a record has its joining
    // blanks.
    QTest::newRow("another program's") << "Photo.lxg"
                                       << "UPDATE tSYSINFO SET UseAppName = 'LUMIDEX'"
                                       << "";
    QTest::newRow("delivery-data program") << "Photo.dt"
                                           << "UPDATE tSYSINFO SET Minor = '1', UseAppName = ''"
                                           << "護岸 川 2024/04/01 Hestrel 工事完成図書編";
}

void tst_StartMenu::summariesTellWhatAJobIs() {
    QFETCH(QString, file);
    QFETCH(QString, change);
    const QString job = makeJob("護岸");
    {
        // In a block of its own, so that the database is closed before its file is renamed and
        // read.
        const Database database = Database::open(job);
        database.execute("UPDATE tManageInfo SET KojiPlace = '川'");
        // The change is cut at each semicolon, so the statements in the table can't have one
        // inside a text.
        for (const QString& statement : change.split(u';', Qt::SkipEmptyParts))
            database.execute(statement);
    }
    const QString path = m_place->filePath("護岸/" + file);
    if (path != job) QVERIFY(QFile::rename(job, path));
    const auto summary = ReadJobSummary(path);
    QString told;
    if (summary)
        told = QStringList{summary->Name, summary->Place, summary->BeginDate, summary->Software}.join(u' ');
    QTEST(told, "summary");
}

void tst_StartMenu::jobsAreFoundByTheirFiles() {
    // The files are empty, so the names alone decide. They are made out of order and with mixed
    // case; c has two candidates and gives one.
    for (const char* file : {"b/PicInfo.lxg", "a/photo.LXG", "c/Photo.dt", "c/PicInfo.lxg", "d/letter.txt"}) {
        QDir(m_place->path()).mkpath(QFileInfo(file).path());
        QFile made(m_place->filePath(file));
        QVERIFY(made.open(QFile::WriteOnly));
    }
    // The 300 empty folders, 00 to 0299, sort before a, so a search that gave up after a number of
    // folders would miss the jobs.
    for (int i = 0; i < 300; ++i)
        QDir(m_place->path()).mkpath(QString("0%1").arg(i)); // jobs behind many folders are found too
    QStringList found;
    for (const QString& job : FindJobs(m_place->path()))
        found << QDir(m_place->path()).relativeFilePath(job);
    QCOMPARE(found, QStringList({"a/photo.LXG", "b/PicInfo.lxg", "c/PicInfo.lxg"}));
}

void tst_StartMenu::listsShowJobsAndOpenThem() {
    const QString first = makeJob("一号");
    const QString second = makeJob("二号");
    QVERIFY(QDir(m_place->path()).mkpath("壊れた"));
    QFile broken(m_place->filePath("壊れた/Photo.lxg"));
    QVERIFY(broken.open(QFile::WriteOnly) && broken.write("no database at all") > 0);
    broken.close();
    mdlRecent::AddRecentFile(second);

    // Whoever points at a job means the folder that it lies in.
    basRegCtrlEx::SaveAppSetting("Common", "DataPath", m_place->filePath("一号"));
    m_menu = openMenu();
    QTRY_COMPARE(jobs()->currentFile(), second); // the one used last
    QCOMPARE(jobs()->count(), 4);                // with the row for a new one, and the broken one
    QVERIFY(m_told.isEmpty());
    makeJob("三号"); // copied there meanwhile
    for (auto* view : m_menu->findChildren<QToolButton*>())
        if (view->text() == u"データを開く") view->click();
    QTRY_COMPARE(jobs()->count(), 5);
    QTRY_COMPARE(jobs()->currentFile(), second);
    QVERIFY(QTest::qWaitForWindowActive(m_menu.get()));
    QTest::keyClick(jobs(), Qt::Key_Home);
    QVERIFY(jobs()->isNewSelected());
    QTest::keyClick(jobs(), Qt::Key_Down);
    QCOMPARE(jobs()->currentFile(), first);
    button("scmdOpen")->click();
    QCOMPARE(m_menu->action(), frmSelectKoji::OpenJob);
    QCOMPARE(m_menu->FileName(), first);
    // The stored path is now the parent: a job's folder as DataPath has been replaced by the
    // folder around it.
    QCOMPARE(basRegCtrlEx::GetAppSettingText("Common", "DataPath"), m_place->path());
}

void tst_StartMenu::theDataFolderIsTheUsersChoice() {
    const auto stored = [] { return basRegCtrlEx::GetAppSettingText("Common", "DataPath"); };
    const QString stick = m_place->filePath("stick"), empty = m_place->filePath("新しい年度");
    makeJob("一号");
    QVERIFY(QDir().mkdir(empty));
    // There is no folder stick, so GetDataPath() names another in its place. Closing the menu
    // without a choice must not store that one.
    basRegCtrlEx::SaveAppSetting("Common", "DataPath", stick);
    QVERIFY(QDir().mkpath(mdlDataPath::GetDataPath())); // stands in while the stick is away
    mdlRecent::AddRecentFolder(empty);
    m_menu = openMenu();
    m_menu->reject();
    QCOMPARE(stored(), stick);

    m_menu = openMenu();
    auto* folders = m_menu->findChild<QComboBox*>("cboPath");
    folders->setCurrentText(empty);
    // Changing the text in code doesn't send activated, which stands for a choice by the user.
    emit folders->activated(folders->currentIndex());
    QCOMPARE(folders->currentText(), empty); // though jobs lie beside it
    m_menu->reject();
    QCOMPARE(stored(), empty);
}

void tst_StartMenu::linksOutOfAJobAreTold() {
    const QString job = makeJob("一号"), folder = QFileInfo(job).path();
    const QStringList links{folder + "/PhotoRen.log", folder + "/PHOTO/PIC/P0000001.JPG"};
    // The target doesn't exist, so the links lead nowhere; they must be found as links, not by
    // what they lead to.
    for (const QString& link : links)
        QVERIFY(QFile::link(m_place->filePath("letter"), link));
    JobSession session(m_openJob);
    m_answer = QMessageBox::No;
    QVERIFY(!JobFiles::Open(session, job, nullptr));
    m_answer = QMessageBox::Yes;
    QVERIFY(JobFiles::Open(session, job, nullptr));
    QCOMPARE(m_told.size(), 2);
    for (const QString& link : links) {
        QVERIFY(m_told.last().contains(link));
        QVERIFY(!QFileInfo(link).isSymLink());
    }
    session.close(false);
}

void tst_StartMenu::jobsInUseOrAwayStayInTheList() {
    const QString inUse = makeJob("一号"), away = makeJob("stick/二号");
    mdlRecent::SaveRecentFiles({away});
    QVERIFY(QDir().rename(m_place->filePath("stick"), m_place->filePath("pocket")));
    {
        // Holds the exclusive lock until the end of the block, so both menus and the press on Open
        // meet a job in use.
        const Database colleague = Database::open(inUse, Database::Mode::Exclusive);
        for (int time = 0; time < 2; ++time) {
            m_menu = openMenu();
            QTRY_COMPARE(jobs()->currentFile(), inUse);
            QCOMPARE(jobs()->summaryOf(inUse).Obstacle, JobObstacle::InUse);
        }
        button("scmdOpen")->click();
        QVERIFY(m_menu->isVisible() && m_told.takeFirst().contains("ほかで使用されている"));
    }
    m_menu->SetViewIndex(frmSelectKoji::RecentView);
    const auto* recent = m_menu->findChild<JobList*>("lvwRecent");
    QTRY_COMPARE(recent->currentFile(), away);
    QVERIFY(m_told.isEmpty() && !button("scmdDelete")->isEnabled());
    button("scmdOpen")->click();
    QVERIFY(m_menu->isVisible() && m_told.takeFirst().contains("接続されているか"));
    // The folder is back under its old name, and the same menu opens the job on the next press
    // without being built anew.
    QVERIFY(QDir().rename(m_place->filePath("pocket"), m_place->filePath("stick")));
    button("scmdOpen")->click();
    QCOMPARE(m_menu->FileName(), away);
    QCOMPARE(recent->currentItem()->text(0), "stick/二号");
}

void tst_StartMenu::aDamagedJobIsRepaired() {
    const QString job = makeJob("一号");
    {
        const Database database = Database::open(job);
        // The long text comes last and fills the end of the file. Cutting 30000 bytes from its
        // 50000 therefore hits this table and spares the job's record, which must survive the
        // repair.
        database.execute("CREATE TABLE tLast (text TEXT)");
        database.execute("INSERT INTO tLast VALUES (?)", {QString(50000, 'x')});
    }
    QVERIFY(QFile::resize(job, QFileInfo(job).size() - 30000));
    m_menu = openMenu();
    QTRY_COMPARE(jobs()->currentFile(), job);
    QVERIFY(jobs()->summaryOf(job).Obstacle == JobObstacle::Damaged);
    m_answer = QMessageBox::No;
    button("scmdOpen")->click();
    QVERIFY(m_menu->isVisible());
    m_answer = QMessageBox::Yes;
    button("scmdOpen")->click();
    QCOMPARE(m_menu->FileName(), job);
    QCOMPARE(jobs()->currentItem()->text(0), "一号");
    QCOMPARE(Database::open(job).text("SELECT KojiBegin FROM tManageInfo"), "20240401");
}

void tst_StartMenu::olderDataIsBroughtUpToDate() {
    const QString job = makeJob("旧");
    Database::open(job).execute("DROP TABLE tSysOpenUsers");
    m_menu = openMenu();
    QTRY_COMPARE(jobs()->currentFile(), job);
    // Refusing must leave the data as it is: its version still reads 6, and goes to 8 only after
    // Yes.
    m_answer = QMessageBox::No;
    button("scmdOpen")->click();
    QVERIFY(m_menu->isVisible());
    QCOMPARE(ReadJobSummary(job)->DataVersion, 6);
    m_answer = QMessageBox::Yes;
    button("scmdOpen")->click();
    QCOMPARE(m_menu->action(), frmSelectKoji::OpenJob);
    QCOMPARE(ReadJobSummary(job)->DataVersion, 8);
}

void tst_StartMenu::jobsFromWindowsAreConverted() {
    const QString job = m_place->filePath("旧/Photo.lxg");
    QVERIFY(QDir(m_place->path()).mkdir("旧"));
    QVERIFY(QFile::copy(QFINDTESTDATA("../support/jet/jobs/①髙砂橋　耐震補強～下部工/Photo.lxg"), job));
    m_menu = openMenu();
    QTRY_COMPARE(jobs()->currentFile(), job);
    QCOMPARE(jobs()->currentItem()->text(0), "国道17号　髙砂橋耐震補強工事");
    QCOMPARE(jobs()->summaryOf(job).Software, "Lumidex 7.0");
    const QString lock = m_place->filePath("旧/Photo.ldb");
    // Left beside the job, this empty file must be named in a message, but it doesn't stop the
    // conversion once the answer is Yes.
    Paths::writeFile(lock, {});
    m_answer = QMessageBox::No;
    button("scmdOpen")->click();
    QVERIFY(m_menu->isVisible() && m_told.last().contains("Windows 版の Lumidex では開けません"));
    m_answer = QMessageBox::Yes;
    button("scmdOpen")->click();
    QVERIFY(m_told.last().contains(lock)); // somebody may have it open
    QCOMPARE(m_menu->FileName(), job);
    QVERIFY(m_openJob.OpenProjectFile(job) && !m_openJob.IsReadOnly());
    m_openJob.CloseProjectDatabase(false);
}

void tst_StartMenu::deletingSparesTheUsersFiles() {
    const QString alone = makeJob("一号");
    const QString accompanied = makeJob("二号");
    // Folders and backups of the program's own don't count as the user's, so 一号 disappears with
    // its folder.
    for (const char* own : {"bak", "style"}) // copies of the program's, and labels
        QVERIFY(QDir(m_place->filePath("一号")).mkpath(own));
    Paths::writeFile(m_place->filePath("一号/Photo.bak"), "before its conversion");
    QFile letter(m_place->filePath("二号/報告.txt"));
    QVERIFY(letter.open(QFile::WriteOnly));
    QVERIFY(QDir().mkdir(m_place->filePath("二号/bak")));
    // One backup of the program's and one file of the user's in the same folder: the first goes,
    // and bak stays for the sake of the second.
    for (const char* file : {"lx202404010900.lxb", "見積.txt"})
        Paths::writeFile(m_place->filePath("二号/bak/") + file, "x");
    m_menu = openMenu();
    for (const QString& job : {accompanied, alone}) {
        QTRY_VERIFY(jobs()->item(job));
        jobs()->setCurrentItem(jobs()->item(job));
        QTest::keyClick(jobs(), Qt::Key_Delete);
        QVERIFY(!jobs()->item(job));
    }
    QCOMPARE(QDir(m_place->path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot), QStringList("二号"));
    QCOMPARE(QDir(m_place->filePath("二号")).entryList(QDir::AllEntries | QDir::NoDotAndDotDot),
             QStringList({"bak", "報告.txt"}));
    QCOMPARE(QDir(m_place->filePath("二号/bak")).entryList(QDir::Files), QStringList("見積.txt"));

    // Neither the open job nor one that another program has open.
    const QString open = makeJob("三号");
    QVERIFY(m_openJob.OpenProjectFile(open));
    QVERIFY(!JobFiles::Delete(open, nullptr));
    m_menu = openMenu();
    QTRY_COMPARE(jobs()->currentFile(), open);
    button("scmdDelete")->click();
    QCOMPARE(m_told.last(), "開いている工事を削除することはできません。");
    m_openJob.CloseProjectDatabase(false);
    QVERIFY(QFile::exists(open));
}

void tst_StartMenu::renamingFollowsInTheLists() {
    const QString job = makeJob("旧名");
    mdlRecent::AddRecentFile(job);
    m_menu = openMenu();
    QTRY_COMPARE(jobs()->currentFile(), job);
    // The press below waits in a modal dialog, so the timer is set beforehand and runs inside the
    // dialog's own event loop.
    QTimer::singleShot(0, [] {
        QWidget* dialog = QApplication::activeModalWidget();
        auto* name = dialog->findChild<QLineEdit*>("txtName");
        auto* ok = dialog->findChild<QPushButton*>("cmdOK");
        // The colon and the trailing blank are refused and leave the dialog open for the next try;
        // the third name is taken.
        for (const char* text : {"新:名", "旧名 ", "新名"}) {
            name->setText(text);
            ok->click();
        }
    });
    button("scmdChangeFolderName")->click();
    QCOMPARE(m_told.size(), 2); // the two that can't be used
    const QString renamed = m_place->filePath("新名/Photo.lxg");
    QVERIFY(QFile::exists(renamed) && !QFile::exists(job));
    QCOMPARE(jobs()->currentFile(), renamed);
    QCOMPARE(jobs()->currentItem()->text(1), "新名");
    QCOMPARE(mdlRecent::GetRecentFiles().value(0), renamed);
}

void tst_StartMenu::namesThatCantBeUsed_data() {
    QTest::addColumn<bool>("refused");
    // Refused are characters with a meaning in paths, a dot or blank at the start or end, the
    // device names of Windows and line breaks.
    for (const char* name : {"a:b", "a\\b", ".a", "...", "a.", " a", " ", "a ", "CON", "LPT9", "a\r\n"})
        QTest::newRow(name) << true;
    // A dot or blank inside is fine, and so is a wide blank at the start. con passes while CON
    // doesn't, so case counts; the reserved ports end at 9, which lets COM10 through.
    for (const char* name : {"a.b", "a b", "　工事", "con", "COM10"})
        QTest::newRow(name) << false;
}

void tst_StartMenu::namesThatCantBeUsed() {
    QFETCH(bool, refused);
    // The row's tag is itself the name under test. RefuseName() returns the reason, or an empty
    // text for a name that can be used.
    QCOMPARE(!JobFiles::RefuseName(QTest::currentDataTag()).isEmpty(), refused);
}

// --- a new job -------------------------------------------------------------------------------------------

void tst_StartMenu::aNewJobHasItsRecord() {
    frmCreateFile dialog(m_openJob);
    dialog.SetDialogType(frmCreateFile::Works);
    dialog.accept();
    QCOMPARE(m_told.takeLast(), "工事名を入力してください。");
    dialog.findChild<QLineEdit*>("txtName")->setText("○○川護岸工事");
    dialog.accept();
    QVERIFY2(dialog.Create(), qPrintable(m_told.join(u' ')));
    QCOMPARE(dialog.FileName(), m_place->filePath("○○川護岸工事/Photo.lxg"));
    const Database job = Database::open(dialog.FileName());
    const QString today = QDate::currentDate().toString("yyyyMMdd");
    // One text of seven columns: the name twice, today twice, the fiscal year, then 1 for DataType
    // and 1 for ID. In SQL a NULL in any of them would make the whole text NULL.
    QCOMPARE(job.text("SELECT KojiName || GyomuName || KojiBegin || KojiEnd || KojiNendo || DataType || ID "
                      "FROM tManageInfo"),
             "○○川護岸工事○○川護岸工事" + today + today + QString::number(Dates::fiscalYear()) + "11");
}

void tst_StartMenu::aLongNameIsntCutUnsaid() {
    frmCreateFile dialog(m_openJob);
    dialog.SetDialogType(frmCreateFile::Works);
    m_notices.told.clear();
    auto* name = dialog.findChild<QLineEdit*>("txtName");
    // insert() adds text as a paste does, within the field's limit: of 130 characters 127 stay,
    // and the loss of three must be told.
    name->insert(QString(130, u'長'));
    QCOMPARE(name->text(), QString(127, u'長'));
    QVERIFY(!m_notices.told.isEmpty());
}

void tst_StartMenu::theFolderNameFollows() {
    frmCreateFile dialog(m_openJob);
    auto* name = dialog.findChild<QLineEdit*>("txtName");
    auto* folder = dialog.findChild<QLineEdit*>("txtFolder");
    name->setText("A工事");
    QCOMPARE(folder->text(), "A工事");
    name->setText("A工事/その2");
    QVERIFY(!folder->text().isEmpty() && !folder->text().contains(u'/'));
    name->setText(".試験工事.");
    QCOMPARE(folder->text(), "試験工事");
    name->setText("CON");
    QCOMPARE(folder->text(), "CON_");
    // 127 characters of three bytes each are 381 bytes in UTF-8, more than the 255 checked here,
    // so the suggestion has to be shortened to at most 85 characters.
    name->setText(QString(127, QChar(u'長')));
    QVERIFY(folder->text().toUtf8().size() <= 255 && folder->text().startsWith("長長長長"));
    folder->clear();
    QTest::keyClicks(folder, "a:*?/b");
    QCOMPARE(folder->text(), "ab");
    // setText() gets past the filter on typing, so the colon is in the field until editingFinished
    // replaces it with the wide one. Setting a text doesn't send that signal.
    folder->setText("1:工区");
    emit folder->editingFinished();
    QCOMPARE(folder->text(), "1：工区");
    // A folder name of the user's own stays when the job's name changes later.
    folder->setText("別の名前");
    name->setText("B工事");
    QCOMPARE(folder->text(), "別の名前");
}

void tst_StartMenu::aNameInUseIsRefused() {
    const QString job = makeJob("一号");
    frmCreateFile dialog(m_openJob);
    dialog.findChild<QLineEdit*>("txtName")->setText("一号");
    dialog.accept();
    QVERIFY(!dialog.Create());
    QCOMPARE(m_told.last(), "フォルダ名は既に使用されています。別の名前に変更してください。");
    QVERIFY(QFile::exists(job));
    // 86 times three bytes is 258, over the limit of 255; the message gives the 85 characters that
    // fit.
    dialog.findChild<QLineEdit*>("txtFolder")->setText(QString(86, QChar(u'長')));
    dialog.accept();
    QVERIFY(!dialog.Create() && m_told.last().contains("85"));
    // Set without editingFinished, the leading dot is still there when the name is checked.
    dialog.findChild<QLineEdit*>("txtFolder")->setText(".一号");
    dialog.accept();
    QVERIFY(!dialog.Create() && m_told.last().contains("先頭"));
}

QTEST_MAIN(tst_StartMenu)
#include "tst_StartMenu.moc"
