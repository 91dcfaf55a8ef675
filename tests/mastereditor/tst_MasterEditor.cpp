// The editors of the masters that all jobs share, on copies of the shipped ones.
#include "Failure.h"
#include "FolderEdits.h"
#include "LXMSTED8.h"
#include "Messages.h"
#include "TaikeiFile.h"
#include "TaikeiSource.h"
#include "Text.h"
#include "frmCandidate.h"
#include "frmDKMaster.h"
#include "frmKSSMaster.h"
#include "mdlCreateObject.h"

#include <QApplication>
#include <QComboBox>
#include <QFile>
#include <QFileInfo>
#include <QInputMethodEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QTabBar>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

// Drives the editors of words and folder names through their widgets and compares what they store
// in the SQLite masters; the reader of classification tables and FolderEdits are tested without a
// window. QtTest calls init() before each test and data row, which puts new copies of three
// masters into a new temporary directory. Messages do not wait for a user: m_answers records their
// text in m_told and replies with the current m_answer. A modal window blocks the call that opens
// it, so its input is queued on a zero timer before the click.
class tst_MasterEditor : public QObject {
    Q_OBJECT

    std::unique_ptr<QTemporaryDir> m_place;
    // Texts in the order they were shown. Tests that use takeLast() remove what they have checked,
    // so a later check for an empty list or an exact count sees only newer messages.
    QStringList m_told;
    QMessageBox::StandardButton m_answer = QMessageBox::Yes;
    // Reads m_answer when the message comes, so a test can change its reply halfway. It stands
    // below m_told and m_answer because members are built in order and destroyed in reverse, and
    // the handler uses both.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return m_answer;
    }};

    QString path(const QString& file) const { return m_place->filePath(file); }
    // Exclusive, so a test that opens the same file again must first let the earlier connection
    // end. Many calls use a temporary that closes with its statement.
    Database open(const QString& file) const { return Database::open(path(file), Database::Mode::Exclusive); }

    // QVERIFY2 returns from this function only: a missing or disabled button marks the test as
    // failed, but the caller runs on.
    static void click(QWidget& window, const char* button) {
        auto* found = window.findChild<QPushButton*>(button);
        QVERIFY2(found && found->isEnabled(), button);
        found->click();
    }

    // Clicks a button that opens the window for names, and enters them there, "name/reading", until one is
    // refused. Returns the text that stays in the box.
    static QString enter(QWidget& editor, const char* button, const QStringList& entries) {
        QString left;
        // Queued before the click below, because that click returns only after the modal window
        // has closed. The timer fires inside the window's own event loop, when it is the active
        // modal widget.
        QTimer::singleShot(0, &editor, [&] {
            QWidget* dialog = QApplication::activeModalWidget();
            auto* name = dialog->findChild<QLineEdit*>("txtName");
            for (const QString& entry : entries) {
                name->setText(entry.section('/', 0, 0));
                // Everything behind the first slash is the reading; an entry without a slash, such
                // as "W", gives an empty one.
                dialog->findChild<QLineEdit*>("txtKana")->setText(entry.section('/', 1));
                click(*dialog, "cmdOK");
                // An accepted new name empties the box for the next one, so text that remains
                // means a refusal. This does not hold for an empty entry, nor for cmdEdit, where
                // an accepted name stays in the box; such callers check the message or the master
                // instead.
                left = name->text();
                if (!left.isEmpty()) break;
            }
            dialog->close();
        });
        click(editor, button);
        return left;
    }

    static ListView* listOf(const QWidget& editor) { return editor.findChild<ListView*>("lvMst"); }
    static QStringList names(const QWidget& editor) {
        QStringList names;
        for (int i = 0; i < listOf(editor)->count(); ++i)
            names << listOf(editor)->row(i)->text(0);
        return names;
    }
    static void select(const QWidget& editor, const QString& name) {
        const auto found = listOf(editor)->findItems(name, Qt::MatchExactly);
        QVERIFY2(!found.isEmpty(), qPrintable(name));
        listOf(editor)->setCurrentItem(found.first());
    }

private slots:
    // Replacing m_place deletes the directory of the previous test, so no test sees the edits of
    // another.
    void init() {
        m_place = std::make_unique<QTemporaryDir>();
        m_told.clear();
        m_answer = QMessageBox::Yes;
        for (const char* file : {"Folder.dat", "PicInfo.dat", "KojiInfo.dat"})
            Database::copyFile(QString(INSTALL_DATA) + "/Data/" + file, path(file));
    }

    // --- words ------------------------------------------------------------------------------------------

    void wordsWaitForOK() {
        const QString before = open("PicInfo.dat").text("SELECT group_concat(Name) FROM tWordManaged");
        // The first pass cancels and the second accepts the same edits. The single company name
        // found after the loop shows that the cancelled pass stored nothing.
        for (const bool isKept : {false, true}) {
            frmCandidate editor(open("KojiInfo.dat"), open("PicInfo.dat"));
            editor.choose(WordList::WordManaged);
            QCOMPARE(editor.findChild<QComboBox*>("cboClass")->currentText(), "施工管理値接頭語");
            click(editor, "cmdReset");
            QCOMPARE(names(editor).join(' '), "a B b BL c EL H h L SL T t W");
            // The shipped "a" does not stand in the way of "A": words are compared with regard to
            // case. The refused W ends the entries.
            enter(editor, "cmdAdd", {"Ａ", "W"}); // wide letters become narrow; W exists
            QVERIFY(m_told.last().contains("'W’は既に存在しています。"));
            // The added A is the current row at the end of the list, so this moves it above W: "t
            // W A" becomes "t A W".
            click(editor, "cmdUp");
            select(editor, "B");
            click(editor, "cmdDelete");
            // Changing the list keeps the edits of the other one pending; a single accept() then
            // stores both, each in its own master.
            editor.choose(WordList::CompName);
            enter(editor, "cmdAdd", {"山田建設"});
            isKept ? editor.accept() : editor.reject();
        }
        const Database photos = open("PicInfo.dat");
        QCOMPARE(
            photos.text("SELECT group_concat(Name, ' ') FROM (SELECT * FROM tWordManaged ORDER BY ViewNo)"),
            "a b BL c EL H h L SL T t A W");
        // 13 shipped words, plus A, minus B leaves 13, and the highest number equals that count:
        // the deleted word leaves no number behind.
        QCOMPARE(photos.number("SELECT max(ViewNo) FROM tWordManaged"), 13);
        QCOMPARE(open("KojiInfo.dat").text("SELECT Name FROM tCompName"), "山田建設");
        QVERIFY(!before.isEmpty());
    }

    // One Escape too many, behind that for the window of names.
    void whatWasEnteredIsNotDroppedUnasked() {
        frmCandidate words(open("KojiInfo.dat"), open("PicInfo.dat"));
        frmKSSMaster folders(open("Folder.dat"));
        for (QDialog* editor : std::initializer_list<QDialog*>{&words, &folders}) {
            editor->show();
            // Nothing is entered yet, so Escape closes the window without a question. The list of
            // messages is empty on the second round too, as takeLast() below removes each one.
            QTest::keyClick(editor, Qt::Key_Escape);
            QVERIFY(!editor->isVisible());
            QVERIFY(m_told.isEmpty());
            editor->show();
            enter(*editor, "cmdAdd", {"護岸補修/ゴガンホシュウ"});
            // Cancel has to come first: it keeps the window open with its entries, so that the
            // second Escape can ask again and Ok can close it.
            for (const auto answer : {QMessageBox::Cancel, QMessageBox::Ok}) {
                m_answer = answer;
                QTest::keyClick(editor, Qt::Key_Escape);
                QVERIFY(m_told.takeLast().contains("が変更されています。"));
                QCOMPARE(editor->isVisible(), answer == QMessageBox::Cancel);
            }
        }
    }

    void tooLongWordsAreRefusedWhole() {
        frmCandidate editor(open("KojiInfo.dat"), open("PicInfo.dat"));
        editor.choose(WordList::PicFileTitle);
        const QString longest = QString("長").repeated(40);
        // 40 characters are accepted and the 41st is refused. The text is not cut to fit: it stays
        // whole in the box, and the list still ends with the 40 characters.
        QCOMPARE(enter(editor, "cmdAdd", {longest, longest + "a"}), longest + "a");
        QCOMPARE(m_told, QStringList{"使用されている文字数が多すぎます。"});
        QCOMPARE(names(editor).last(), longest);
    }

    // Either master refuses: neither keeps anything, and the window stays with what was entered.
    void aFailureKeepsTheWindow() {
        // Both connections stay in the test's hands, so that it can break a table under the open
        // editor and read the masters while the window is still there.
        const Database jobs = open("KojiInfo.dat"), photos = open("PicInfo.dat");
        frmCandidate editor(jobs, photos);
        editor.setVisible(true);
        editor.choose(WordList::CompName);
        enter(editor, "cmdAdd", {"山田建設"});
        editor.choose(WordList::WordSokuten);
        enter(editor, "cmdAdd", {"IP"});
        // The table disappears after the list was read, so the editor notices only when it stores
        // on OK.
        photos.execute("ALTER TABLE tWordSokuten RENAME TO away");
        click(editor, "cmdOK");
        QVERIFY(editor.isVisible());
        QCOMPARE(m_told.size(), 1);
        // The company name belongs to the other master, whose own table is intact, and still must
        // not be stored alone.
        QCOMPARE(jobs.number("SELECT count(*) FROM tCompName"), 0);
        photos.execute("ALTER TABLE away RENAME TO tWordSokuten");
        // The second OK works with what the window kept, without entering anything again; a count
        // of one shows that the first attempt left no copy.
        click(editor, "cmdOK");
        QVERIFY(!editor.isVisible());
        QCOMPARE(jobs.number("SELECT count(*) FROM tCompName"), 1);
    }

    // The table is missing before the editor reads it. One message is shown and adding is
    // disabled, so an empty list cannot be taken for the real one and stored over it.
    void unreadableListsAreLeftAlone() {
        const Database photos = open("PicInfo.dat");
        photos.execute("ALTER TABLE tPlace RENAME TO away");
        frmCandidate editor(open("KojiInfo.dat"), photos);
        editor.choose(WordList::Place);
        QCOMPARE(m_told.size(), 1);
        QVERIFY(!editor.findChild<QPushButton*>("cmdAdd")->isEnabled());
    }

    // --- names of folders -------------------------------------------------------------------------------

    void workTypesGoWithAllBelow() {
        const QString file = path("Folder.dat");
        const QDateTime before = QFileInfo(file).lastModified();
        // Joins the row counts of the three levels into one text, so that one comparison covers
        // them all. It opens the file exclusively, so no editor may be alive when it is called.
        const auto counts = [&] {
            return open("Folder.dat")
                .text("SELECT (SELECT count(*) FROM tFolder1) || ' ' || (SELECT count(*) FROM "
                      "tFolder2) || ' ' || (SELECT count(*) FROM tFolder3)");
        };
        const QString full = counts();
        for (const bool isKept : {false, true}) {
            {
                // The inner block destroys the editor and its connection before counts() opens the
                // file again.
                frmKSSMaster editor(open("Folder.dat"));
                // No row is selected first: a new editor already has a current work type to
                // delete. The question is answered with Yes, the default of m_answer.
                click(editor, "cmdDelete");
                QCOMPARE(m_told.takeLast(),
                         "この工種に含まれる種別、細別も一緒に削除されます。よろしいですか?");
                isKept ? editor.accept() : editor.reject();
            }
            if (isKept) continue;
            QCOMPARE(counts(), full);
            QCOMPARE(QFileInfo(file).lastModified(),
                     before); // an untouched master is renewed by later versions
        }
        QVERIFY(counts() != full);
    }

    void newNamesAreChecked() {
        const Database master = open("Folder.dat");
        frmKSSMaster editor(master);
        const int count = listOf(editor)->count();
        // Folder names are compared without regard to case, unlike words: the second entry differs
        // from the first only in its last letter, a capital, and is refused.
        QCOMPARE(enter(editor, "cmdAdd", {"新工法ａ/しんこうほう", "新工法Ａ/"}), "新工法Ａ");
        QCOMPARE(m_told.takeLast(), "同じ名前が既に存在しています。");
        // The new name is the current row, and its hiragana reading has been turned into katakana.
        QCOMPARE(listOf(editor)->currentItem()->text(1), "シンコウホウ");
        QCOMPARE(enter(editor, "cmdAdd", {"Photo/"}), "Photo");
        QCOMPARE(enter(editor, "cmdAdd", {" /"}), " ");
        // An empty name leaves an empty box whether it is refused or not, so only the message in
        // the next check proves the refusal.
        QCOMPARE(enter(editor, "cmdEdit", {"/シン"}), "");
        QCOMPARE(m_told.takeLast(), "名前を入力してください。名前は必ず入力する必要があります。");
        // The returned text is no refusal here, as the query below finds the new name in the
        // master.
        QCOMPARE(enter(editor, "cmdEdit", {"新工法B/シン"}), "新工法B");
        editor.accept();
        // One row more than at the start: the refused entries added none, and the edit changed the
        // added row instead of making another.
        QCOMPARE(listOf(editor)->count(), count + 1);
        QCOMPARE(master.text("SELECT Folder1Kana FROM tFolder1 WHERE Folder1 = '新工法B'"), "シン");
        QCOMPARE(master.number("SELECT code1 FROM tFolder1 WHERE Folder1 = '新工法B'"),
                 master.number("SELECT max(code1) FROM tFolder1"));
    }

    void kindsStandBelowTheirWorkType() {
        const Database master = open("Folder.dat");
        // Takes the second work type by reading, so that a parent left at the first row would be
        // noticed.
        const QString second =
            master.text("SELECT Folder1 FROM tFolder1 ORDER BY Folder1Kana LIMIT 1 OFFSET 1");
        const int code = master.number("SELECT code1 FROM tFolder1 WHERE Folder1 = ?", {second});
        frmKSSMaster editor(master);
        editor.SetLevel(1, second);
        QCOMPARE(editor.findChild<QComboBox*>("cboKosyu")->currentText(), second);
        enter(editor, "cmdAdd", {"新種別/シン"});
        // Read before any accept(): the edit is already in the database, and the same connection
        // sees it although it is not committed.
        QCOMPARE(master.number("SELECT code1 FROM tFolder2 WHERE Folder2 = '新種別'"), code);
        QVERIFY(names(editor).contains("新種別"));
        // The tab filters by the row of the kana table in which the reading begins; シン belongs to
        // さ, so the new kind stays in view.
        editor.findChild<QTabBar*>("tabQueryChar")->setCurrentIndex(2); // さ
        QVERIFY(names(editor).contains("新種別"));

        // With an unknown parent there is nothing to put a name below, so the list is empty and
        // adding is disabled.
        editor.SetLevel(1, "ここに無い工種");
        QVERIFY(names(editor).isEmpty());
        QVERIFY(!editor.findChild<QPushButton*>("cmdAdd")->isEnabled());
        editor.SetLevel(2, second, "新種別");
        QVERIFY(editor.findChild<QPushButton*>("cmdAdd")->isEnabled());
        enter(editor, "cmdAdd", {"新細別/シン"});
        // The new row takes code1 from its work type, and code3 starts at 1 because it is the
        // first below the new kind.
        QCOMPARE(master.text("SELECT code1 || ' ' || code3 FROM tFolder3 WHERE Folder3 = '新細別'"),
                 QString("%1 1").arg(code));
    }

    void classesKeepTheirOrder() {
        const Database master = open("Folder.dat");
        frmDKMaster editor(master);
        editor.SetLevel(1);
        QStringList expected = names(editor);
        // The same steps are applied to the expected list. Row 2 moves up to 1 and is deleted
        // there; the row that followed it becomes current at 1, so Down moves that one to 2. The
        // new class goes to the end, wherever the current row is.
        select(editor, expected[2]);
        click(editor, "cmdUp");
        expected.move(2, 1);
        QCOMPARE(names(editor), expected);
        click(editor, "cmdDelete");
        expected.removeAt(1);
        QCOMPARE(names(editor), expected);
        click(editor, "cmdDown");
        expected.move(1, 2);
        QVERIFY(enter(editor, "cmdAdd", {"新区分/シン"}).isEmpty());
        editor.accept();
        expected << "新区分";
        // Reading the names back by code shows that the order on the screen is what the codes
        // store.
        QCOMPARE(
            master.text("SELECT group_concat(Folder, ' ') FROM (SELECT * FROM tFolderKubun ORDER BY code)"),
            expected.join(' '));
    }

    // What the window shows is stored once the master can be written.
    void aFailedCommitLosesNothing() {
        const Database master = open("Folder.dat");
        // SQLite checks foreign keys only when this is on, and ignores the setting inside a
        // transaction, so it comes before the editor makes its first edit.
        master.execute("PRAGMA foreign_keys = ON");
        master.execute("CREATE TABLE a (id INTEGER PRIMARY KEY)");
        master.execute("CREATE TABLE b (a INTEGER REFERENCES a DEFERRABLE INITIALLY DEFERRED)");
        frmKSSMaster editor(master);
        editor.setVisible(true);
        enter(editor, "cmdAdd", {"新工法/シン"});
        // Table a is empty, so this reference is broken, but a deferred key is checked only at
        // commit. The row has to follow the Add, whose transaction is then open; outside one, the
        // statement itself would fail.
        master.execute("INSERT INTO b VALUES (1)"); // refused when it is to be kept
        click(editor, "cmdOK");
        QVERIFY(editor.isVisible());
        QCOMPARE(m_told.size(), 1);
        // This can only succeed if the failed commit was rolled back together with the broken row
        // and the new name was then written again. The count of one below shows that it is neither
        // lost nor doubled.
        click(editor, "cmdOK");
        QVERIFY(!editor.isVisible());
        QCOMPARE(master.transactionDepth(), 0);
        QCOMPARE(master.number("SELECT count(*) FROM tFolder1 WHERE Folder1 = '新工法'"), 1);
    }

    // --- readings ---------------------------------------------------------------------------------------

    void readingsComeFromTheInputMethod_data() {
        QTest::addColumn<QStringList>("events"); // "composition" or "composition|committed"; "*" selects all
        QTest::addColumn<QString>("reading");
        // Only kana in the composition count: どこう is the last reading before 土工 replaces it, and
        // the half typed どｋ leaves no trace.
        QTest::newRow("converted") << QStringList{"ど", "どｋ", "どこ", "どこう", "土工", "|土工"}
                                   << "ドコウ";
        // The word is converted while its last n is still a single letter; it has to be read as ン.
        QTest::newRow("final n") << QStringList{"ほそうばｎ", "舗装版", "|舗装版"} << "ホソウバン";
        // One event commits 土工 and begins the next composition with こ, so the second reading is
        // added to the first: ドコウ and コウ.
        QTest::newRow("the next word")
            << QStringList{"どこう", "土工", "こ|土工", "こう", "工", "|工"} << "ドコウコウ";
        // Here the commit leaves 事 in the composition. Its reading was already taken with どこうじ and
        // must not be lost or added twice.
        QTest::newRow("word by word") << QStringList{"どこうじ", "土工事", "事|土工", "|事"} << "ドコウジ";
        QTest::newRow("kana") << QStringList{"ブロック", "|ブロック"} << "ブロック";
        // The selected name is replaced by the next composition, so its old reading goes with it.
        QTest::newRow("another name") << QStringList{"どこう", "|土工", "*", "こう", "工", "|工"} << "コウ";
        // An empty composition without a commit is a cancelled one, and its ドコ is dropped.
        QTest::newRow("given up") << QStringList{"どこ", "", "こう", "|こう"} << "コウ";
    }
    void readingsComeFromTheInputMethod() {
        QFETCH(QStringList, events);
        frmKSSMaster editor(open("Folder.dat"));
        QString reading;
        QTimer::singleShot(0, &editor, [&] {
            QWidget* dialog = QApplication::activeModalWidget();
            auto* name = dialog->findChild<QLineEdit*>("txtName");
            for (const QString& text : events) {
                if (text == "*") {
                    name->selectAll();
                    continue;
                }
                // Text without a bar gives an empty commit string and so only changes the
                // composition; "|土工" ends the composition and commits.
                QInputMethodEvent event(text.section('|', 0, 0), {});
                event.setCommitString(text.section('|', 1));
                QApplication::sendEvent(name, &event);
            }
            reading = dialog->findChild<QLineEdit*>("txtKana")->text();
            dialog->close();
        });
        click(editor, "cmdAdd");
        QTEST(reading, "reading");
    }

    // --- the classification file ------------------------------------------------------------------------

    void tablesOfSpreadsheets_data() {
        QTest::addColumn<QByteArray>("content");
        QTest::addColumn<QString>("title");
        // The semicolon marks the title line, which is padded with commas like the other rows. The
        // quoted cell holds a comma of its own, and the blank line must not become a row.
        const QString table = ";橋梁,,,,\r\n道路,\"橋梁, 上部\",鋼橋,架設,桁\r\n\r\n道路,舗装,,,\r\n";
        QTest::newRow("UTF-8") << table.toUtf8() << "橋梁";
        QTest::newRow("Shift_JIS") << Text::toCp932(table) << "橋梁";
        QTest::newRow("untitled") << table.mid(table.indexOf('\n') + 1).toUtf8() << "";
        QTest::newRow("classification file")
            << TaikeiFile::make("橋梁",
                                {{"道路", "橋梁, 上部", "鋼橋", "架設", "桁"}, {"道路", "舗装", "", "", ""}})
            << "橋梁";
        // A merged cell is exported only in its first row, so the empty first cell of the second
        // row takes over 道路 from above.
        QTest::newRow("merged cells") << QByteArray("道路,\"橋梁, 上部\",鋼橋,架設,桁\r\n,舗装,,,\r\n") << "";
    }
    void tablesOfSpreadsheets() {
        QFETCH(QByteArray, content);
        const TaikeiSource source(content);
        QTEST(source.title(), "title");
        QCOMPARE(source.rows(1), (QList<QStringList>{{"道路", "橋梁, 上部", "鋼橋", "架設", "桁"},
                                                     {"道路", "舗装", "", "", ""}}));
        QCOMPARE(source.rows(2).size(), 1);

        // The rows are also written and read back. The empty cells behind 舗装 must not become
        // folders, so the expected outline names only two levels for it.
        QFile file(path("Taikei.dat"));
        QVERIFY(file.open(QFile::WriteOnly));
        file.write(TaikeiFile::make(source.title(), source.rows(1)));
        file.close();
        FolderOutline tree;
        tree.at({"道路", "橋梁, 上部", "鋼橋", "架設", "桁"});
        tree.at({"道路", "舗装"});
        QVERIFY(TaikeiFile::read(file.fileName()).folders == tree.folders);
    }

    void otherFilesAreRefused() {
        // The length is given because the bytes contain zeros, at which a plain literal would end.
        QVERIFY_THROWS_EXCEPTION(Failure, TaikeiSource(QByteArray("PK\3\4\x14\0\6\0", 8)));
    }

    // --- as the main program gets them ------------------------------------------------------------------

    void opensWhatIsAskedFor() {
        QWidget owner;
        const auto editor = mdlCreateObject::CreateMasterEditor();
        QVERIFY(editor);
        QString seen;
        // ShowMaster returns only when its window closes, so the timer notes what the window shows
        // and presses OK. A window without cboClass is known by its title.
        const auto show = [&](int masterNo, int parameter) {
            seen.clear();
            QTimer::singleShot(0, &owner, [&] {
                QWidget* window = QApplication::activeModalWidget();
                auto* list = window->findChild<QComboBox*>("cboClass");
                seen = list ? list->currentText() : window->windowTitle();
                click(*window, "cmdOK");
            });
            return editor->ShowMaster(&owner, masterNo, parameter);
        };
        // Called directly and not through show(): no window is expected, so a queued click would
        // find none.
        QCOMPARE(editor->ShowMaster(&owner, LXMSTED8::PhotoWords, 1), 0); // nothing is open
        QVERIFY(editor->OpenPicInfo(path("PicInfo.dat")) && editor->OpenKojiInfo(path("KojiInfo.dat")) &&
                editor->OpenFolder(path("Folder.dat")));
        QVERIFY_THROWS_EXCEPTION(Failure, Database::open(path("PicInfo.dat")));
        for (const WordListInfo& info : WordLists::all()) {
            // The number of a list holds both arguments: 203 would be master 2 and parameter 3.
            // The result is -1 after OK and 0 where no window was shown.
            QCOMPARE(show(int(info.list) / 100, int(info.list) % 100), -1);
            QCOMPARE(seen, info.captionText());
        }
        QCOMPARE(show(LXMSTED8::WorkTypes, 3), -1);
        QCOMPARE(seen, "細別の編集");
        QCOMPARE(show(LXMSTED8::PhotoClasses, 1), -1);
        QCOMPARE(seen, "写真-大分類の編集");
        // With Portal set the words can still be edited, but the work types are refused with 0.
        editor->Portal = true;
        QCOMPARE(show(LXMSTED8::JobWords, 3), -1);
        QCOMPARE(seen, "工種区分予備");
        QCOMPARE(editor->ShowMaster(&owner, LXMSTED8::WorkTypes, 1), 0);

        // A master that may only be read is refused on opening, and the message has to name the
        // file.
        QFile::setPermissions(path("KojiInfo.dat"), QFile::ReadOwner);
        QVERIFY(!editor->OpenKojiInfo(path("KojiInfo.dat")));
        QVERIFY2(m_told.last().contains("KojiInfo.dat"), qPrintable(m_told.last()));
    }

    void aFullDiskLosesNoName() {
        const Database master = open("Folder.dat");
        const FolderEdits::Level works = FolderEdits::workTypes(0);
        FolderEdits edits(master);
        edits.add(works, {}, "先の工", "サキノコウ");
        // Counted after the first name was added, so the limit set next leaves the database no
        // page to grow by.
        const int pages = master.number("PRAGMA page_count");
        master.value("PRAGMA max_page_count = " + QString::number(pages));
        // About four million characters of three bytes each in UTF-8, far more than the free space
        // within existing pages could take.
        const QString tooMuch(4 * 1024 * 1024, u'長');
        QVERIFY_THROWS_EXCEPTION(Failure, edits.add(works, {}, tooMuch, {}));
        // SQLite may roll back the whole transaction when the database is full, so the earlier,
        // uncommitted name has to be looked for after the failure.
        QVERIFY(edits.has(works, {}, "先の工"));
        // Gives the database room again, so that the next name and keep() show that the edits can
        // go on after the failure.
        master.value("PRAGMA max_page_count = 1000000");
        edits.add(works, {}, "後の工", "アトノコウ");
        edits.keep();
        QCOMPARE(master.transactionDepth(), 0);
        QCOMPARE(master.number("SELECT count(*) FROM tFolder1 WHERE Folder1 IN ('先の工', '後の工')"), 2);
    }
};

QTEST_MAIN(tst_MasterEditor)
#include "tst_MasterEditor.moc"
