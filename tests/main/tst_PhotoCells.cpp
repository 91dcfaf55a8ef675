// Photo information that is changed in the cells of the list, and the way back.
#include "DeletePhotos.h"
#include "FileAccess.h"
#include "JobSession.h"
#include "Messages.h"
#include "Notices.h"
#include "PhotoCells.h"
#include "PhotoClipboard.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "Told.h"

#include <QClipboard>
#include <QDialog>
#include <QGuiApplication>
#include <QLineEdit>
#include <QMimeData>
#include <QSignalSpy>
#include <QTest>
#include <QThread>
#include <QUrl>

#include <atomic>
#include <thread>

using Ids = QList<int>;

// What a test copies, or what it pastes onto. Photos count before cells if both are given, and a
// text takes the place of copying altogether.
struct Choice {
    // Rows count from 1 as in the table, but columns from the title: 0 is the title, 1 the place,
    // 2 the date.
    GridRange cells = {}; // from the title of the photos on
    Ids photos = {};      // as a whole
    QString text = {};    // copied elsewhere
};

// What LibreOffice Calc gives: only its own format tells lines of a cell from rows.
static QMimeData* copiedInCalc(const QString& cells) {
    // Not deleted here, because the clipboard takes it over. The plain text loses its quotation
    // marks, so that a line break within a cell looks like the start of a new row.
    auto* data = new QMimeData;
    data->setText(QString(cells).remove(u'"'));
    // The same cells with their quotation marks, as the raw bytes of the UTF-16 text: two for each
    // unit, with no terminating zero.
    data->setData("application/x-libreoffice-tsvc",
                  QByteArray(reinterpret_cast<const char*>(cells.utf16()), cells.size() * 2));
    return data;
}

// Each test gets a job with four photos, shown in the detail view of a real pane. Changes are made
// through the table's editor, the clipboard or PhotoCells, and are then compared with what stands
// in the database, mostly by texts(). Changes by others come through a second connection to the
// same file, or through a signal of the session.
class tst_PhotoCells : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    std::unique_ptr<JobSession> m_session;
    std::unique_ptr<PhotoPane> m_pane;
    // Belongs to the pane, and is fetched again in init, since each test has a new pane.
    PhotoTable* m_table = nullptr;
    PhotoCells* m_cells = nullptr;
    // The table's columns for items 11, 13, 14 and 21, looked up in init so that the tests don't
    // rely on fixed positions.
    int m_title = 0, m_place = 0, m_date = 0, m_key = 0;

    // The title and the place of the photos, one after the other.
    QStringList texts() {
        // Reads the database and not the table, so that a text which is merely shown doesn't pass
        // for a saved one. All photos are listed, also those that have left the folder on view.
        QStringList texts;
        Query row(m_job->GetConnection(),
                  "SELECT PicFileTitle || '/' || Place FROM tPicInfo ORDER BY ViewNo");
        while (row.next())
            texts << row.text(0);
        return texts;
    }
    // By another program.
    void elsewhere(const QString& change) {
        // The connection lasts for this statement only, so it holds no lock when the session
        // looks. followOthers makes the session notice the change at once. Tests that want it to
        // go unnoticed for a while write to the file directly instead.
        Database::open(m_sample->databaseFile()).execute(change);
        m_session->followOthers();
    }
    void select(int top, int left, int bottom, int right) { m_table->select({top, left, bottom, right}); }
    // Goes the way of the user, through the editor and the Return key, so that checking and saving
    // take part. After an input that is refused the editor is still open.
    void type(int row, int column, const QString& text) {
        m_table->setCurrentCell(row, column);
        QVERIFY(m_table->startEdit());
        qobject_cast<QLineEdit*>(m_table->editor())->insert(text); // over the old one, which is selected
        QTest::keyClick(m_table->editor(), Qt::Key_Return);
    }

private slots:
    // Four photos "a/1" to "d/4".
    void init() {
        m_sample = std::make_unique<SampleJob>();
        const int folder = m_sample->addFolder("土工");
        // The first letter becomes the title and the second the place: "a1" gives "a/1".
        for (const char* text : {"a1", "b2", "c3", "d4"})
            m_sample->addPhoto(folder, QString(text[0]), {{"Place", QString(text[1])}});
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        m_session = std::make_unique<JobSession>(*m_job);
        m_pane = std::make_unique<PhotoPane>(*m_session);
        QVERIFY(m_session->open(m_sample->databaseFile()));
        m_pane->resize(5000, 600); // every column is in view, also those that are still to come
        m_pane->show();
        m_pane->setViewMode(PhotoPane::Details);
        m_pane->showFolder(folder);
        m_table = m_pane->table();
        m_cells = new PhotoCells(*m_session, *m_pane);
        m_title = m_table->columnOf(11);
        m_place = m_table->columnOf(13);
        m_date = m_table->columnOf(14);
        m_key = m_table->columnOf(21);
        // The tests that paste blocks count on the place being just right of the title.
        QCOMPARE(m_place, m_title + 1);
    }
    // The pane refers to the session and has to go before it.
    void cleanup() {
        m_pane.reset();
        m_session.reset();
    }

    void savesWhatIsTyped() {
        QSignalSpy told(m_session.get(), &JobSession::photoChanged);
        type(1, m_title, "着工前");
        QCOMPARE(texts()[0], "着工前/1");
        // Return goes on to the next row.
        QCOMPARE(m_table->currentRow(), 2);
        // What is typed freely is stored as eight digits and shown with dashes.
        type(2, m_date, "2024/5/3");
        QCOMPARE(m_table->text(2, m_date), "2024-05-03");
        QCOMPARE(m_job->GetConnection().text("SELECT ShootDate FROM tPicInfo WHERE PicInfoID = 2"),
                 "20240503");
        // The signals may come after the saving, so they are waited for. Typing twice makes two.
        QTRY_COMPARE(told.size(), 2);
        m_table->setCurrentCell(1, 2); // the serial number
        QVERIFY(!m_table->startEdit());

        // The mark needs no editor: a click changes it and saves it right away.
        QTest::mouseClick(m_table->viewport(), Qt::LeftButton, {}, m_table->cellRect(3, m_key).center());
        QCOMPARE(m_job->GetConnection().text("SELECT KeyFlags FROM tPicInfo WHERE PicInfoID = 3"), "1");
        QCOMPARE(m_cells->undoCount(), 3);
        // One step more than the three there are: undoing with nothing left must do no harm. The
        // click has to be taken back to the empty text that stood there, not to "0".
        for (int i = 0; i < 4; ++i)
            m_cells->undo();
        QCOMPARE(texts(), (QStringList{"a/1", "b/2", "c/3", "d/4"}));
        QCOMPARE(m_job->GetConnection().text("SELECT group_concat(KeyFlags, '') FROM tPicInfo"), "");
    }

    // They are the table's, which the list only shows.
    void tellsWhereTheValuesOfATableAreDeleted() {
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        m_sample->addManagementValues(2, {{"幅", "1.000", "1.005"}});
        m_sample->close();
        // The values were added behind the session's back, so it is told to show photo 2 anew.
        emit m_session->photoChanged(2);
        const int values = m_table->columnOf(16);
        QCOMPARE(m_table->text(2, values), "幅 = 1.005(1.000)");
        // Row 1 has no values from a table and row 2 has. Clearing both brings one message and
        // leaves row 2 as it was.
        select(1, values, 2, values);
        m_cells->clear();
        QCOMPARE(told.size(), 1);
        QVERIFY(told[0].contains("施工管理値(表)"));
        QCOMPARE(m_table->text(2, values), "幅 = 1.005(1.000)");
        select(1, values, 1, values);
        m_cells->clear();
        // Still the one message from before: clearing row 1 alone tells nothing.
        QCOMPARE(told.size(), 1);
    }

    void whatIsNoDateIsToldAndChangesNothing() {
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        const auto dates = [this] {
            // group_concat leaves out NULL, which would shift the dates behind it, so an empty
            // text stands in for it. The inner SELECT brings the photos into the order of the
            // list.
            return m_job->GetConnection().text(
                "SELECT group_concat(ifnull(ShootDate, '')) FROM (SELECT * FROM tPicInfo ORDER BY ViewNo)");
        };
        m_job->GetConnection().execute("UPDATE tPicInfo SET ShootDate = '20240503'");
        type(1, m_date, "8.3.5");
        QCOMPARE(told.size(), 1);
        QVERIFY(m_table->isEditing());
        // Nor does a click elsewhere lose it, and one key gives it up.
        QTest::mouseClick(
            m_table->window()->windowHandle(), Qt::LeftButton, {},
            m_table->viewport()->mapTo(m_table->window(), m_table->cellRect(3, m_place).center()));
        QCOMPARE(told.size(), 2);
        QVERIFY(m_table->isEditing());
        QTest::keyClick(m_table->window()->windowHandle(), Qt::Key_Escape);
        QVERIFY(!m_table->isEditing());
        // Forgets the second message, so that the one from pasting is told[1].
        told.resize(1);
        m_table->setCurrentCell(1, m_date);
        QVERIFY(m_table->startEdit());
        qobject_cast<QLineEdit*>(m_table->editor())->setText({});
        // A day without a year keeps the year 2024 of the date that stood in the cell.
        qobject_cast<QLineEdit*>(m_table->editor())->insert("3月5日");
        QTest::keyClick(m_table->editor(), Qt::Key_Return);
        QVERIFY(!m_table->isEditing());
        QCOMPARE(dates(), "20240305,20240503,20240503,20240503");

        // Four lines onto one cell fill four rows. A time is cut off and six digits are read as a
        // date with a short year. The two lines that are no date leave their photos alone, and the
        // message names the word they share just once.
        QGuiApplication::clipboard()->setText("2026/3/5 10:05\r\n不明\r\n260306\r\n不明\r\n");
        select(1, m_date, 1, m_date);
        m_cells->paste();
        QCOMPARE(dates(), "20260305,20240503,20260306,20240503");
        QCOMPARE(told.size(), 2);
        QVERIFY2(told[1].endsWith("\n\n不明"), qPrintable(told[1]));
        // The paste is one step, so a single undo brings back both dates.
        m_cells->undo();
        QCOMPARE(dates(), "20240305,20240503,20240503,20240503");
    }

    void whatCantBeSavedStaysInTheCell() {
        QStringList told;
        auto answer = QMessageBox::Ok;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return answer;
        });
        // Makes each change of a title fail, as a full disk might. Being temporary, the trigger
        // belongs to this connection and doesn't get into the file.
        m_job->GetConnection().execute("CREATE TEMP TRIGGER full BEFORE UPDATE OF PicFileTitle ON tPicInfo "
                                       "BEGIN SELECT raise(ABORT, 'full'); END");
        type(1, m_title, "着工前");
        QCOMPARE(told.size(), 1);
        QVERIFY(m_table->isEditing());
        // The answer is still Ok and not Yes, so the session may not close over the unsaved text.
        // The question is the third message, after the first refusal and one more.
        QVERIFY(!m_session->close(false)); // the user keeps the job open
        QVERIFY(told[2].startsWith("保存できなかった変更があります。"));
        QVERIFY(m_table->isEditing());

        // It never becomes another photo's, and goes only when the user gives it up.
        elsewhere("UPDATE tPicInfo SET ViewNo = 10 - ViewNo");
        QTest::qWait(50);
        QVERIFY(m_table->isEditing());
        QTest::keyClick(m_table->editor(), Qt::Key_Escape);
        // The list catches up with the new order once the editor is gone.
        QTRY_COMPARE(m_pane->photos(), (Ids{4, 3, 2, 1}));
        elsewhere("UPDATE tPicInfo SET ViewNo = 10 - ViewNo");
        QCOMPARE(m_pane->photos(), (Ids{1, 2, 3, 4}));
        told.clear();
        select(1, m_title, 4, m_title);
        m_cells->clear(); // tells once, not of each cell
        QCOMPARE(told.size(), 1);
        QCOMPARE(texts(), (QStringList{"a/1", "b/2", "c/3", "d/4"}));
        // As no title could be emptied, there is no step to take back either.
        QCOMPARE(m_cells->undoCount(), 0);

        // Another job has photos with the same numbers.
        type(1, m_title, "着工前");
        SampleJob next;
        // This photo gets number 1 as well. If the text typed for the old job were saved after the
        // change, it would land here in place of "完成".
        next.addPhoto(next.addFolder("土工"), "完成", {{"Place", "5"}});
        next.close();
        answer = QMessageBox::Yes;
        QVERIFY(m_session->open(next.databaseFile()));
        QVERIFY(told.last().startsWith("保存できなかった変更があります。"));
        QCOMPARE(texts(), QStringList("完成/5"));
        // The second job goes at the end of this test, so the session lets go of it first.
        m_session->close(false);
    }

    void waitsForAColleagueWhoSavesMuch() {
        QStringList told;
        const Messages::Answers answers(agreeing(told));
        std::atomic<bool> isSaving = false;
        std::thread colleague([&] {
            const Database job = Database::open(m_sample->databaseFile());
            Transaction transaction(job);
            // Set once the transaction has begun. The test waits for it, as otherwise the title
            // might be saved before the colleague is in the way.
            isSaving = true;
            QThread::msleep(3500); // one try to save is given up after three seconds
        });
        while (!isSaving)
            QThread::msleep(1);
        type(1, m_title, "着工前");
        // Joined before anything is checked: a failing check leaves the test, and a thread that is
        // still joinable would end the program when destroyed.
        colleague.join();
        QCOMPARE(texts()[0], "着工前/1");
        QCOMPARE(told, QStringList());
    }

    // Whoever has touched nothing since still sees the old texts. What is typed last holds.
    void namesTheWordsOfOthersThatWereReplaced_data() {
        QTest::addColumn<QString>("theirs");
        QTest::addColumn<int>("item");
        QTest::addColumn<QString>("typed");
        QTest::addColumn<QStringList>("told");
        // The last column holds what has to be told: the others' text, if it was there, differs
        // from the typed one and gets replaced.
        QTest::newRow("title") << "PicFileTitle = '床掘'" << 11 << "着工前" << QStringList{"床掘"};
        QTest::newRow("the same") << "PicFileTitle = '着工前'" << 11 << "着工前" << QStringList();
        QTest::newRow("emptied") << "PicFileTitle = ''" << 11 << "着工前" << QStringList();
        // Saving a title leaves the place as the others wrote it, so nothing of theirs is lost.
        QTest::newRow("another field") << "Place = '左岸'" << 11 << "着工前" << QStringList();
        QTest::newRow("date") << "ShootDate = '20240503'" << 14 << "2024/5/4" << QStringList{"2024-05-03"};
        // Both have set the same mark, and a mark is no text that could be named.
        QTest::newRow("tick") << "KeyFlags = '1'" << 21 << "" << QStringList();
        QTest::newRow("no tick, as media tell it") << "KeyFlags = '0'" << 21 << "" << QStringList();
        // A "0" that was measured is a value like others and has to be named, unlike the "0" of a
        // mark above.
        QTest::newRow("measured") << "ManagedVal = '0'" << 16 << "12" << QStringList{"0"};
    }

    void namesTheWordsOfOthersThatWereReplaced() {
        QFETCH(QString, theirs);
        QFETCH(int, item);
        QFETCH(QString, typed);
        const Notices::Reader notices;
        const int column = m_table->columnOf(item);
        const auto enter = [&] {
            // Item 21 is a mark and is set by a click; all others are typed.
            if (item != 21) return type(1, column, typed);
            QTest::mouseClick(m_table->viewport(), Qt::LeftButton, {}, m_table->cellRect(1, column).center());
        };
        // The table has to have read the row before the others change it. Otherwise it would show
        // their text already, and nobody would overwrite it unseen.
        QVERIFY(!m_table->text(1, m_title).isEmpty()); // as he sees it
        // Without followOthers, unlike elsewhere(): the session learns of the change while saving
        // at the earliest.
        Database::open(m_sample->databaseFile()).execute("UPDATE tPicInfo SET " + theirs);
        enter();
        // What he changes himself is nobody else's, however fast he goes on.
        m_cells->undo();
        // By now the user's own texts are what gets replaced, so this must not add a second
        // notice.
        enter();
        QStringList told;
        for (const Notices::Notice& notice : notices.told)
            told << notice.details;
        QTEST(told, "told");
    }

    void whatIsTypedGoesIntoTheFileThatCameInstead() {
        QStringList told;
        const Messages::Answers answers(agreeing(told));
        const QString theirs = m_sample->folder() + "/theirs";
        // Written beside the job and then renamed over it, so that another file stands under the
        // same name, while the session has opened the former one.
        Database::copyFile(m_sample->databaseFile(), theirs);
        Database::open(theirs).execute("UPDATE tPicInfo SET Place = 9");
        QVERIFY(FileAccess::rename(theirs, m_sample->databaseFile()));
        type(1, m_title, "着工前");
        // The typed title has to arrive in the new file beside the others' places. If it went into
        // the old one, or the old one were written back, either the title or the 9s would be
        // missing.
        QCOMPARE(texts(), (QStringList{"着工前/9", "b/9", "c/9", "d/9"}));
        QTRY_COMPARE(m_table->text(1, m_title) + m_table->text(2, m_place), "着工前9");
        QCOMPARE(told, QStringList());
    }

    // But not what was typed: the message names it.
    void theEditorGoesWithItsPhoto() {
        ProjectDatabase other(ProjectDatabase::Owner::MainProgram);
        QVERIFY(other.OpenProjectFile(m_sample->databaseFile()));
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            // Lets events run while the message is up, as they would with a real one. The list may
            // well be refreshed in the middle of saving.
            QTest::qWait(1);
            return QMessageBox::Ok;
        });
        m_table->setCurrentCell(4, m_title);
        QVERIFY(m_table->startEdit());
        // Deleted through another connection while the editor is open, so the session doesn't know
        // of it when Return is pressed.
        DeletePhotos(other, {4}, false);
        qobject_cast<QLineEdit*>(m_table->editor())->insert("着工前");
        QTest::keyClick(m_table->editor(), Qt::Key_Return);
        QTRY_VERIFY(!m_table->isEditing());
        QCOMPARE(told, QStringList("この写真は、ほかのパソコンで削除されています。\n"
                                   "入力した文字は保存できませんでした。\n\n着工前"));
        QCOMPARE(m_pane->photos(), (Ids{1, 2, 3}));
    }

    // The photo information shows the same title; a message that comes by itself ends nothing.
    void anInputEndsInAnotherWindow() {
        m_table->setCurrentCell(1, m_title);
        QVERIFY(m_table->startEdit("着工"));
        QDialog message(m_pane.get()), work(m_pane.get());
        message.setModal(true);
        // The modal message comes first, for the editor must survive it to have something left to
        // save when the second window takes the focus.
        for (QDialog* window : {&message, &work}) {
            auto* field = new QLineEdit(window);
            window->show();
            window->activateWindow();
            field->setFocus();
            QTRY_VERIFY(field->hasFocus());
            // The focus going to the message saves nothing; going to a window that is worked in
            // ends the input and saves it.
            QCOMPARE(texts()[0], window == &message ? "a/1" : "着工/1");
            window->hide();
        }
    }

    void whatIsBeingTypedStaysWithItsPhoto() {
        m_table->setCurrentCell(1, m_title);
        QVERIFY(m_table->startEdit());
        qobject_cast<QLineEdit*>(m_table->editor())->insert("着工前");
        // Photo 1 moves from the first row to the last during the input. What was typed has to go
        // by the photo and not by the row, which photo 4 takes over.
        elsewhere("UPDATE tPicInfo SET ViewNo = 10 - ViewNo");
        QTest::keyClick(m_table->editor(), Qt::Key_Return);
        QCOMPARE(texts(), (QStringList{"d/4", "c/3", "b/2", "着工前/1"}));
        QTRY_COMPARE(m_pane->photos(), (Ids{4, 3, 2, 1}));
    }

    void pastesBlocks_data() {
        QTest::addColumn<QString>("text");
        QTest::addColumn<GridRange>("range"); // from the title of the first photo
        QTest::addColumn<QStringList>("result");
        QTest::newRow("one cell") << "x" << GridRange{0, 0, 0, 0} << QStringList{"x/1", "b/2", "c/3", "d/4"};
        // A single text goes into each of the four selected cells.
        QTest::newRow("filling a selection")
            << "x" << GridRange{0, 0, 1, 1} << QStringList{"x/x", "x/x", "c/3", "d/4"};
        // Four selected rows are a multiple of the one copied, so the row is repeated.
        QTest::newRow("a row on four") << "x\ty\r\n"
                                       << GridRange{0, 0, 3, 1} << QStringList{"x/y", "x/y", "x/y", "x/y"};
        // Three rows are no multiple of two. The block is pasted once and the third row stays as
        // it is.
        QTest::newRow("not a multiple") << "x\r\ny\r\n"
                                        << GridRange{0, 0, 2, 0} << QStringList{"x/1", "y/2", "c/3", "d/4"};
        // Starting at row 3, the third text finds no row and is left out.
        QTest::newRow("over the end")
            << "x\r\ny\r\nz" << GridRange{2, 1, 2, 1} << QStringList{"a/1", "b/2", "c/x", "d/y"};
        // The block keeps its columns: "x" falls on the cell left of the title and is dropped, "y"
        // goes into the title.
        QTest::newRow("from a column that can't be edited")
            << "x\ty" << GridRange{0, -1, 0, -1} << QStringList{"y/1", "b/2", "c/3", "d/4"};
    }

    void pastesBlocks() {
        QFETCH(QString, text);
        QFETCH(GridRange, range);
        QGuiApplication::clipboard()->setText(text);
        // The ranges of the data count rows from 0, the table from 1.
        select(range.top + 1, range.left + m_title, range.bottom + 1, range.right + m_title);
        m_cells->paste();
        QTEST(texts(), "result");
        // However many cells a paste fills, it is taken back in one step.
        QCOMPARE(m_cells->undoCount(), 1);
        m_cells->undo();
        QCOMPARE(texts(), (QStringList{"a/1", "b/2", "c/3", "d/4"}));
    }

    // Copied cells are those that are chosen; whoever ticks photos, or clicks their pictures, means them as a
    // whole. Texts in place of a choice are cells of LibreOffice.
    void pastesAsItWasMeant_data() {
        QTest::addColumn<Choice>("copied");
        QTest::addColumn<Choice>("onto");
        QTest::addColumn<QStringList>("result"); // those that change: title/place/day
        const auto row = [](const char* name, const Choice& copied, const Choice& onto,
                            const QStringList& result) { QTest::newRow(name) << copied << onto << result; };
        constexpr int title = 0, place = 1, date = 2;
        // Before each paste, photos 1, 2 and 4 have the days 01, 02 and 04, and photo 3 has no
        // date. The cell is the "1" in the place of photo 1; the block holds place and date of
        // photos 1 and 2.
        const Choice cell{.cells = {1, place, 1, place}}, block{.cells = {1, place, 2, date}};
        row("a cell on a cell", cell, {.cells = {3, title, 3, title}}, {"3: 1/3/"});
        // On whole photos a copied cell goes into the column it came from, here the place, and
        // into each of them.
        row("a cell on photos", cell, {.photos = {2, 3}}, {"2: b/1/02", "3: c/1/"});
        row("a cell on photos apart", cell, {.photos = {4, 2}}, {"2: b/1/02", "4: d/1/04"});
        row("a block on a cell", block, {.cells = {3, place, 3, place}}, {"3: c/1/01", "4: d/2/02"});
        row("a block on a photo", block, {.photos = {3}}, {"3: c/1/01", "4: d/2/02"});
        // Photos that lie apart take the rows in the order of the list, not of the selection: 2
        // gets the first row and 4 the second.
        row("a block on photos apart", block, {.photos = {4, 2}}, {"2: b/1/01", "4: d/2/02"});

        // Copied photos replace title and place, but give their date just to a photo that has
        // none: photo 3 gets 01, while photo 2 keeps its 02. Photos apart are copied in the order
        // of the list too, so "apart" stands for 1 and then 3.
        const Choice photo{.photos = {1}}, two{.photos = {1, 2}}, apart{.photos = {3, 1}};
        row("a photo on a cell", photo, {.cells = {2, title, 2, title}}, {"2: a/1/02"});
        row("a photo on photos", photo, {.photos = {2, 3}}, {"2: a/1/02", "3: a/1/01"});
        row("a photo on photos apart", photo, {.photos = {4, 2}}, {"2: a/1/02", "4: a/1/04"});
        row("two photos on a cell", two, {.cells = {3, place, 3, place}}, {"3: a/1/01", "4: b/2/04"});
        row("two photos on two", two, {.photos = {3, 4}}, {"3: a/1/01", "4: b/2/04"});
        row("two photos on two apart", apart, {.photos = {4, 2}}, {"2: a/1/02", "4: c/3/04"});

        // The quotation marks hold a line break inside its cell, so the first text is one cell and
        // the second a table of two rows. The table's last cell is empty.
        const Choice lines{.text = "\"x\ny\""}, table{.text = "x\t\"y\nz\"\t2026/6/7\nu\tv\t\n"};
        row("two lines on a cell", lines, {.cells = {2, place, 2, place}}, {"2: b/x|y/02"});
        // Cells from elsewhere have no column of their own, so on whole photos they begin at the
        // title. They are pasted once and not repeated, which leaves photo 3 alone.
        row("two lines on photos", lines, {.photos = {2, 3}}, {"2: x|y/2/02"});
        row("two lines on photos apart", lines, {.photos = {4, 2}}, {"2: x|y/2/02"});
        row("a table on a cell", table, {.cells = {2, title, 2, title}}, {"2: x/y|z/07", "3: u/v/"});
        row("a table on a photo", table, {.photos = {2}}, {"2: x/y|z/07", "3: u/v/"});
        row("a table on photos", table, {.photos = {1, 2, 3, 4}}, {"1: x/y|z/07", "2: u/v/"});
        // An empty cell counts as well: photo 4 loses its date. Copied photos would have left it.
        row("a table on photos apart", table, {.photos = {4, 2}}, {"2: x/y|z/07", "4: u/v/"});

        // For lists that were copied out, changed in Calc and pasted onto their photos again.
        const Choice all{.photos = {1, 2, 3, 4}};
        // The number and the file name in front are recognised and not taken for title and place.
        // Rows 1 and 4 come back unchanged and so don't appear in the result; in row 3 the place
        // has got a second line.
        row("the list that came back",
            {.text = "1\tP0000001.JPG\ta\t1\t2026-05-01\t\t0\t0\n2\tP0000002.JPG\tB\t2\t2026-06-08\t\t0\t0\n"
                     "3\tP0000003.JPG\tc\t\"3\n4\"\t2026-05-03\t\t0\t0\n"
                     "4\tP0000004.JPG\td\t4\t2026-05-04\t\t0\t0\n"},
            all, {"2: B/2/08", "3: c/3|4/03"});
        row("its first columns", {.text = "2\tP0000002.JPG\tB\n3\tP0000003.JPG\tC\n"}, {.photos = {2, 3}},
            {"2: B/2/02", "3: C/3/"});
        // A number in front is left out even if no file name follows: "x" is the title and "y" the
        // place.
        row("a table with numbers", {.text = "2\tx\ty\t2026/6/7\n3\tu\tv\t\n"}, {.photos = {2, 3}},
            {"2: x/y/07", "3: u/v/"});
    }

    void pastesAsItWasMeant() {
        QFETCH(Choice, copied);
        QFETCH(Choice, onto);
        QStringList told;
        const Messages::Answers answers(agreeing(told));
        // Gives each photo its number as the day, and photo 3 an empty date, so that the result
        // shows where a date came from.
        m_job->GetConnection().execute(
            "UPDATE tPicInfo SET ShootDate = CASE PicInfoID WHEN 3 THEN '' ELSE '2026050' || PicInfoID END");
        emit m_session->photosChanged(m_pane->folder());
        const auto read = [this] {
            QStringList photos;
            Query row(m_job->GetConnection(),
                      "SELECT PicInfoID || ': ' || PicFileTitle || '/' || Place || '/' || "
                      "substr(ShootDate, 7) FROM tPicInfo ORDER BY ViewNo");
            // A line break inside a cell is stored as "\r\n"; the expected texts write "|" for it.
            while (row.next())
                photos << row.text(0).replace("\r\n", "|");
            return photos;
        };
        const auto choose = [this](const Choice& choice) {
            if (!choice.photos.isEmpty()) return m_pane->select(choice.photos);
            const GridRange& cells = choice.cells;
            select(cells.top, m_title + cells.left, cells.bottom, m_title + cells.right);
        };
        const QStringList before = read();
        const auto changedByPaste = [&] {
            m_cells->paste();
            QStringList changed = read();
            // Leaves the photos that differ from the state before, so that the data need not list
            // those that must stay the same.
            changed.removeIf([&](const QString& photo) { return before.contains(photo); });
            return changed;
        };

        PhotoClipboard clipboard(*m_session, *m_pane, *m_cells);
        if (copied.text.isEmpty()) {
            choose(copied);
            clipboard.copy();
        } else {
            // The clipboard takes over the data, so each test row makes its own.
            QGuiApplication::clipboard()->setMimeData(copiedInCalc(copied.text));
        }
        choose(onto);
        QTEST(changedByPaste(), "result");
        m_cells->undo();
        QCOMPARE(read(), before);
        // Pasting again gives the same result only if paste and undo have both left the selection
        // alone.
        QTEST(changedByPaste(), "result"); // the same photos are still selected
        QCOMPARE(told, QStringList());
    }

    void tickedPhotosOutlastOthers() {
        m_pane->select({4, 2});
        elsewhere("DELETE FROM tPicInfo WHERE PicInfoID = 4");
        // The deleted photo drops out of the selection, and the tick on photo 2 remains. The paste
        // then fills the title of photo 2 and not that of the row where 4 was.
        QTRY_COMPARE(m_pane->selection(), Ids{2});
        QGuiApplication::clipboard()->setText("x");
        m_cells->paste();
        QCOMPARE(texts(), (QStringList{"a/1", "x/2", "c/3"}));
    }

    void filesOfOtherProgramsAreNoText() {
        auto* files = new QMimeData;
        files->setUrls({QUrl::fromLocalFile("/写真/a b.jpg"), QUrl::fromLocalFile("/写真/2.jpg")});
        // File managers put the paths on the clipboard as text too. There is thus a text that
        // could be pasted into the selected title, and it is the file addresses beside it that
        // have to prevent this.
        files->setText("/写真/a b.jpg\n" + files->urls().last().toString());
        QGuiApplication::clipboard()->setMimeData(files);
        QVERIFY(!m_cells->canPaste());
        select(1, m_title, 1, m_title);
        m_cells->paste();
        QCOMPARE(texts(), (QStringList{"a/1", "b/2", "c/3", "d/4"}));
    }

    // A step belongs to its photos, wherever they are by now.
    void undoFollowsThePhotos() {
        select(1, m_title, 2, m_title);
        m_cells->clear();
        QCOMPARE(texts(), (QStringList{"/1", "/2", "c/3", "d/4"}));
        elsewhere("UPDATE tPicInfo SET ViewNo = 10 - ViewNo");
        QCOMPARE(m_pane->photos(), (Ids{4, 3, 2, 1}));
        m_cells->undo();
        // Photos 1 and 2 get their titles back in rows 4 and 3. By rows, the texts would have
        // landed on photos 4 and 3.
        QCOMPARE(texts(), (QStringList{"d/4", "c/3", "b/2", "a/1"}));
    }

    // Nor is anything undone that the user doesn't see.
    void undoLeavesPhotosAloneThatWentElsewhere() {
        type(1, m_title, "着工前");
        select(2, m_title, 3, m_title);
        m_cells->clear();
        elsewhere("UPDATE tPicInfo SET FolderID2 = 0 WHERE PicInfoID IN (1, 2)");
        QCOMPARE(m_pane->photos(), (Ids{3, 4}));
        // The first step was about photo 1 alone and is gone with it. The second still has photo 3
        // to take back.
        QCOMPARE(m_cells->undoCount(), 1);
        m_cells->undo();
        // Photo 2 was emptied in the same step but is no longer on view, so its title stays empty.
        QCOMPARE(texts(), (QStringList{"着工前/1", "/2", "c/3", "d/4"}));
    }

    // After photos came in, or a picture was edited, the user would mean that.
    void undoTakesBackNothingOlder() {
        for (const auto& work : {std::function([&] { emit m_session->photosChanged(m_pane->folder()); }),
                                 std::function([&] { emit m_session->photoFilesChanging(3); })}) {
            // Adds to the title that is there, so that the second round changes something as well
            // and makes a step.
            type(1, m_title, texts()[0] + "右");
            QCOMPARE(m_cells->undoCount(), 1);
            work();
            QCOMPARE(m_cells->undoCount(), 0);
        }
    }

    // Photos that a new order parts never take those between them along.
    void selectedCellsStayWithTheirPhotos_data() {
        QTest::addColumn<QString>("order"); // of the photos 1 to 4
        QTest::addColumn<QStringList>("result");
        // Each digit is a photo and its position the new place: in "3412" photo 1 comes third.
        QTest::newRow("together") << "3412" << QStringList{"c/3", "d/4", "/1", "/2"};
        QTest::newRow("turned round") << "4213" << QStringList{"d/4", "/2", "/1", "c/3"};
        // The range that was selected would now reach from photo 1 over 3 and 4 to 2. It is cut
        // down to photo 1, so photo 2 keeps its title although both still count as selected.
        QTest::newRow("apart") << "1342" << QStringList{"/1", "c/3", "d/4", "b/2"};
    }

    void selectedCellsStayWithTheirPhotos() {
        QFETCH(QString, order);
        select(1, m_title, 2, m_title);
        m_job->GetConnection().execute("UPDATE tPicInfo SET ViewNo = instr(?, PicInfoID)", {order});
        // The statement ran on the session's own connection, so the signal is what makes the pane
        // read the new order.
        emit m_session->photosChanged(m_pane->folder());
        QCOMPARE(m_pane->photos().size(), 4);
        QCOMPARE(m_pane->selection(), (Ids{1, 2}));
        m_cells->clear();
        QTEST(texts(), "result");
    }

    void keepsAHundredSteps() {
        // This pastes 102 times, from "0" to "101". With 100 steps kept, the two oldest are
        // dropped, so undoing them all ends at "1" and not at "a".
        for (int i = 0; i <= 101; ++i) {
            QGuiApplication::clipboard()->setText(QString::number(i));
            select(1, m_title, 1, m_title);
            m_cells->paste();
        }
        QCOMPARE(m_cells->undoCount(), 100);
        while (m_cells->undoCount() > 0)
            m_cells->undo();
        QCOMPARE(texts()[0], "1/1");
    }

    void keysOfGreyedCommandsChangeNothing() {
        select(1, m_title, 4, m_title);
        // Sent to the table itself, with four titles selected: it must not cut or empty them on
        // its own account, past the commands.
        QTest::keyClick(m_table, Qt::Key_X, Qt::ControlModifier);
        QTest::keyClick(m_table, Qt::Key_Delete);
        QCOMPARE(texts(), (QStringList{"a/1", "b/2", "c/3", "d/4"}));
    }

    void copiesPhotosIntoAnotherFolder() {
        PhotoClipboard clipboard(*m_session, *m_pane, *m_cells);
        m_pane->setViewMode(7);
        m_pane->select({3, 1});
        clipboard.copy();
        // Other programs get the files, and those that take pictures get an image. The cells must
        // not take any of it for text.
        QCOMPARE(QGuiApplication::clipboard()->mimeData()->urls().size(), 2);
        QCOMPARE(QGuiApplication::clipboard()->image().size(), QSize(64, 48));
        QVERIFY(!m_cells->canPaste());
        // A late report of this kind must not make the copied photos be forgotten.
        emit QGuiApplication::clipboard()->dataChanged(); // some desktops tell of our own copy later
        // A colleague corrects a photo's date, and its file's with it.
        QFile file(m_job->GetPicFolder() + '/' + m_pane->file(3)->FileName);
        QVERIFY(file.open(QFile::ReadWrite));
        QVERIFY(file.setFileTime(QDateTime(QDate(2020, 1, 2), QTime(3, 4)), QFile::FileModificationTime));
        m_job->GetConnection().execute("UPDATE tPicInfo SET PicFileTitle = 'C' WHERE PicInfoID = 3");
        // Title and file time have changed since copying. The photo must still be recognised as
        // the copied one, and its copy gets the title as it is now.
        emit m_session->photoChanged(3);
        m_pane->showFolder(0);
        clipboard.paste();
        QCOMPARE(m_pane->photos(), (Ids{5, 6}));
        QCOMPARE(m_pane->selection(), (Ids{5, 6}));
        // Photo 5 is the copy of 3, which was selected before 1: the copies keep the order of the
        // selection.
        QCOMPARE(m_pane->file(5)->Caption, (QStringList{"C", "3"}));
        QGuiApplication::clipboard()->setText("x");
        // Once something else is on the clipboard, the copied photos no longer count.
        QCOMPARE(clipboard.photoCount(), 0);
    }

    // A deleted photo's number is used again: its copy must never become another photo's.
    void tellsOnceOfAllMissingPhotos() {
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            // Drops the first two lines of the message and keeps the file names below them.
            told << message.text.section('\n', 2);
            return QMessageBox::Ok;
        });
        PhotoClipboard clipboard(*m_session, *m_pane, *m_cells);
        m_pane->setViewMode(7);
        m_pane->selectAll();
        clipboard.copy();
        // Number 1 now leads to 0, which means that the photo is gone. It is just the signal: the
        // row is still in the database, so a paste that went by the number alone would find it and
        // copy it.
        emit m_session->photoNumbersChanged({{1, 0}}); // a colleague has deleted it
        for (const int gone : {2, 4})
            QVERIFY(QFile::remove(m_job->GetPicFolder() + '/' + m_pane->file(gone)->FileName));
        clipboard.paste();
        // One photo is missing by its number and two by their files; a single message names all
        // three.
        QCOMPARE(told, QStringList{"P0000001.JPG\nP0000002.JPG\nP0000004.JPG"});
        // Photo 3 is copied in spite of the others, gets number 5, and is selected afterwards.
        QCOMPARE(m_pane->photos(), (Ids{1, 2, 3, 4, 5}));
        QCOMPARE(m_pane->selection(), Ids{5});
    }
};

QTEST_MAIN(tst_PhotoCells)
#include "tst_PhotoCells.moc"
