// The main window without a job.
#include "CommandBars.h"
#include "DeletePhotos.h"
#include "FocusRing.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "ThumbnailGrid.h"
#include "basRegCtrlEx.h"
#include "frmMain.h"
#include "frmPicInfo.h"

#include <QComboBox>
#include <QDialog>
#include <QFileInfo>
#include <QMimeData>
#include <QRegularExpression>
#include <QTabBar>
#include <QTest>
#include <QToolButton>

#include <algorithm>

// Each test builds its own job with SampleJob, closes it and opens the file in a window of its
// own, so none depends on what another left behind.
class tst_frmMain : public QObject {
    Q_OBJECT

private slots:
    void onlyFinishedCommandsCanBeChosen() {
        QTest::failOnWarning(QRegularExpression(".")); // an id in a menu without its command
        const frmMain window;
        // With no job open, quitting and the version are available, and redoing is not.
        QVERIFY(window.atbMain->isEnabled("IDM_QUIT"));
        QVERIFY(window.atbMain->isEnabled("IDM_VERSION"));
        QVERIFY(!window.atbMain->isEnabled("EDIT_REDO"));
    }

    // EDIT_SELALLB has no handler of its own and runs that of EDIT_SELALL. EDIT_DELETE has two,
    // one for the folders and one for the window, and only the one of the folders runs. EDIT_REDO
    // has none and does nothing. That makes "all all folder ".
    void aCommandRunsItsHandlerFromEveryMenu() {
        frmMain window;
        QString ran;
        window.commands.handle("EDIT_SELALL", [&] { ran += "all "; });
        window.commands.handle(
            "EDIT_DELETE", [&] { ran += "folder "; }, window.folders); // the pane used last
        window.commands.handle(
            "EDIT_DELETE", [&] { ran += "photo "; }, &window);
        for (const char* id : {"EDIT_SELALL", "EDIT_SELALLB", "EDIT_DELETE", "EDIT_REDO"})
            window.commands.run(id);
        QCOMPARE(ran, "all all folder ");

        // As long as this object lives, a command does nothing and the window refuses to close.
        const JobSession::Busy busy(window.session);
        window.commands.run("EDIT_SELALL");
        QVERIFY(!window.close());
        QCOMPARE(ran, "all all folder ");
    }

    // While a library has the job, the window behind it goes on living: nothing in it may ask the job.
    void theWindowKeepsOffALentJob() {
        SampleJob job;
        job.fill();
        job.close();
        frmMain window;
        window.showNormal();
        window.resize(700, 300);
        QVERIFY(window.session.open(job.databaseFile()));
        window.folders->select(2);
        window.photos->setViewMode(PhotoPane::Details);
        // Leaves an update pending at the moment the job is lent.
        emit window.session.photosChanged(2); // what others have asked for may still wait
        {
            // Closes the job in the window for the length of this block. The exclusive connection
            // is declared after it, so it is closed first, before the job comes back to the
            // window.
            const JobSession::HandOver handOver(window.session);
            const Database alone = Database::open(handOver.file(), Database::Mode::Exclusive);
            // Resizing, a click in the tree and the command to close would each lead the window to
            // the job. The wait gives timers and queued calls the time to run as well.
            window.resize(1000, 700); // more rows come into view
            emit window.folders->tvwFolder->nodeClick(window.folders->tvwFolder->root());
            window.atbMain->click("IDM_DBCLOSE");
            QTest::qWait(200);
            QVERIFY(!window.session.isOpen());
            alone.execute("UPDATE tPicInfo SET PicFileTitle = '変更' WHERE PicInfoID = 1");
        }
        // The window has the job again with the same folder and view, and it has read the rows
        // anew: the title changed by the exclusive connection is shown.
        QVERIFY(window.session.isOpen());
        QCOMPARE(window.folders->currentFolder(), 2);
        QCOMPARE(window.photos->photos().size(), 4);
        QCOMPARE(window.photos->table()->text(1, window.photos->table()->columnOf(11)), "変更");
        window.session.close(false);
    }

    void thePhotoInformationGoesOnToAnEmptyFolder() {
        SampleJob job;
        job.fill();
        const int last = 3, empty = job.addFolder("空");
        job.close();
        frmMain window;
        QVERIFY(window.session.open(job.databaseFile()));
        window.folders->select(last);
        // Asks for the folder after the last one that held photos. The new folder has none, and it
        // must be opened with nothing selected rather than passed over.
        emit window.findChild<frmPicInfo*>()->folderWanted(1);
        QCOMPARE(window.folders->currentFolder(), empty);
        QVERIFY(window.photos->selection().isEmpty());
        window.session.close(false);
    }

    void theKeyboardIsInTheTreeOrThePhotosAndShown() {
        SampleJob job;
        job.fill();
        job.close();
        frmMain window;
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QVERIFY(window.session.open(job.databaseFile()));
        // The ring is a child of the view it belongs to; its visibility is what the user sees of
        // the focus.
        const auto hasRing = [](const QWidget* view) { return view->findChild<FocusRing*>()->isVisible(); };
        const QWidget* tree = window.folders->tvwFolder;
        // Opening a job puts the keyboard into the tree.
        QVERIFY(tree->hasFocus() && hasRing(tree) && !hasRing(window.photos->view()));

        window.photos->view()->setFocus();
        QDialog dialog(&window);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        // The photos lose the focus while the dialog is in front, so on its return the window has
        // no focused widget to go back to. It must choose the photos, which had the keyboard last,
        // and not the tree.
        window.photos->view()->clearFocus(); // as when what had it is greyed meanwhile
        dialog.close();
        window.activateWindow();
        // The window is activated through the event loop, hence the repeated check.
        QTRY_VERIFY(window.photos->view()->hasFocus());
        QVERIFY(hasRing(window.photos->view()) && !hasRing(tree));
        window.session.close(false);
    }

    // A click on a button leaves the cell open that is being edited; the command finds its text saved.
    void commandsMeanWhatIsSeen() {
        SampleJob job;
        const int folder = job.addFolder("土工"), other = job.addFolder("舗装工");
        job.addPhotos(folder, 2);
        job.close();
        QStringList told;
        // Always No, so the photo stays and the title can be looked up after the question.
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::No;
        });
        frmMain window;
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QVERIFY(window.session.open(job.databaseFile()));
        window.folders->select(folder);
        window.photos->setViewMode(PhotoPane::Details);
        PhotoTable* table = window.photos->table();
        table->setFocus();
        table->setCurrentCell(1, table->columnOf(11));
        QVERIFY(table->startEdit("着工前"));
        // click() does nothing on a disabled button, so the states have to be up to date before
        // it.
        window.commands.UpdateToolStates();
        const auto buttons = window.photos->findChildren<QToolButton*>();
        const auto remove = std::ranges::find(buttons, "ゴミ箱へ移動", &QToolButton::text);
        QVERIFY(remove != buttons.end());
        (*remove)->click();
        // The command may run only after the click has returned, so the question is waited for. It
        // names the file of the row being edited.
        QTRY_COMPARE(told, QStringList{"'P0000001.JPG' をごみ箱へ移してもよろしいですか?"});
        const auto title = [&] {
            return window.session.database().GetConnection().text("SELECT PicFileTitle FROM tPicInfo");
        };
        // The text was still in the open cell at the click. It is stored although the question was
        // answered with No.
        QCOMPARE(title(), "着工前");
        table->setCurrentCell(1, table->columnOf(11));
        QVERIFY(table->startEdit("完成"));
        // Undoing with the cell open closes it and leaves the earlier title, not the one just
        // typed.
        window.commands.run("EDIT_UNDO");
        QVERIFY(!table->isEditing());
        QCOMPARE(title(), "着工前");

        // The folder over which photos were held is open by now.
        window.photos->setViewMode(PhotoPane::Thumbnails);
        QMimeData data;
        Qt::DropActions actions;
        // Only the signals of a drag are sent, as a real one would wait for the mouse. The folder
        // selected in between stands for the one that opened under the pointer; at the end the
        // window returns to the folder the photos came from.
        emit window.photos->thumbnails()->dragStarting(&data, actions);
        window.folders->select(other);
        emit window.photos->thumbnails()->dragEnded(Qt::MoveAction);
        QCOMPARE(window.folders->currentFolder(), folder);
        window.session.close(false);
    }

    // No turn of the event loop between these keys, as when the disc is slow.
    void typesAheadOfABusyProgram() {
        SampleJob job;
        const int folder = job.addFolder("土工"), other = job.addFolder("舗装工");
        job.addPhoto(folder, "着工前");
        job.addPhoto(folder, "完成");
        job.close();
        frmMain window;
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QVERIFY(window.session.open(job.databaseFile()));
        window.folders->select(folder);
        QWidget* grid = window.photos->view();
        grid->setFocus();
        // Everything up to the selection has settled here; from now on the keys follow each other
        // without a pause.
        QCoreApplication::processEvents();
        QTest::keyClick(grid, Qt::Key_Home);
        // Ctrl+C must take the photo that Home has reached, although Right moves on before the
        // event loop turns, and Ctrl+V must paste into the folder that Down has reached.
        QTest::keyClick(grid, Qt::Key_C, Qt::ControlModifier);
        QTest::keyClick(grid, Qt::Key_Right);
        window.folders->tvwFolder->setFocus();
        QTest::keyClick(window.folders->tvwFolder, Qt::Key_Down);
        QTest::keyClick(window.folders->tvwFolder, Qt::Key_V, Qt::ControlModifier);
        const Database& rows = window.session.database().GetConnection();
        // The job has the photos 1 and 2, so the copy is number 3. With "着工前" it is a copy of the
        // first photo; "完成" would mean that Right came before the copying.
        QTRY_COMPARE(rows.text("SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = 3"), "着工前");
        QCOMPARE(rows.number("SELECT FolderID2 FROM tPicInfo WHERE PicInfoID = 3"), other);
        window.session.close(false);
    }

    // Of the quick search and of the window for new folders, also when the keyboard was elsewhere in them.
    void aWindowLeftOpenTakesTheNextWord() {
        SampleJob job;
        const int folder = job.addFolder("土工");
        job.close();
        frmMain window;
        window.show();
        QVERIFY(window.session.open(job.databaseFile()));
        window.folders->select(folder);
        for (const char* command : {"PICFILE_SEARCH", "IDM_ADD_FOLDERA"}) {
            // The second word meets the window left open by the first. The command must bring the
            // keyboard back to its text and replace what stands there: "P2" and not "P1P2".
            for (const QString word : {"P1", "P2"}) {
                window.activateWindow();
                QTRY_COMPARE(QApplication::activeWindow(), &window);
                window.commands.run(command);
                QTRY_VERIFY(QApplication::activeWindow() && QApplication::activeWindow() != &window);
                // Typed into whatever has the focus, without helping it there.
                QTest::keyClicks(QApplication::focusWidget(), word);
                auto* text = QApplication::activeWindow()->findChild<QComboBox*>();
                QCOMPARE(text->currentText(), word);
                // Moves the keyboard away from the text, so that the next run of the command
                // starts from elsewhere in the window.
                QTest::keyClick(text, Qt::Key_Tab);
                QVERIFY(!text->hasFocus());
            }
        }
        window.session.close(false);
    }

    void aDoubleClickOpensTheCellOrTellsOnceWhyNot() {
        SampleJob job;
        const int folder = job.addFolder("土工");
        job.addPhoto(folder);
        job.close();
        int told = 0;
        // Counts messages, for a click and a double click on a locked job could each give one.
        const Messages::Answers answers([&](const Messages::Message&) {
            ++told;
            return QMessageBox::Ok;
        });
        frmMain window;
        window.showNormal();
        window.resize(1200, 700);
        for (const bool isLocked : {false, true}) {
            // The second pass opens the same file without the right to write.
            if (isLocked) QVERIFY(QFile::setPermissions(job.databaseFile(), QFile::ReadOwner));
            QVERIFY(window.session.open(job.databaseFile()));
            window.folders->select(folder);
            window.photos->setViewMode(PhotoPane::Details);
            PhotoTable* table = window.photos->table();
            for (const int item : {11, 14}) { // title and date
                // Set to 0 for each column, so that messages from opening the job do not count.
                told = 0;
                // Five pixels inside the corner of the cell in the first row of photos.
                const QPoint cell = table->cellRect(1, table->columnOf(item)).topLeft() + QPoint(5, 5);
                // A double click reaches a program as a click followed by a double click, so both
                // are sent.
                QTest::mouseClick(table->viewport(), Qt::LeftButton, {}, cell);
                QTest::mouseDClick(table->viewport(), Qt::LeftButton, {}, cell);
                QCOMPARE(table->isEditing(), !isLocked);
                QCOMPARE(told, int(isLocked));
                // Closes the cell before the next column is tried.
                table->endEdit(false);
            }
            window.session.close(false);
        }
    }

    // While the user is asked, a colleague deletes the photo, and a new one gets its number.
    void aYesIsNeverMeantForANewPhoto() {
        SampleJob job;
        const int folder = job.addFolder("土工");
        const int photo = job.addPhoto(folder);
        job.addDrawing(photo);
        job.close();
        frmMain window;
        QVERIFY(window.session.open(job.databaseFile()));
        window.folders->select(folder);
        auto* info = window.findChild<frmPicInfo*>();
        info->show();
        // Brings the photo into the information window; the tab chosen below decides what
        // PHOTO_DELETE refers to.
        info->follow({photo}, {photo}, true);
        QTRY_COMPARE(info->photo(), photo);
        info->findChild<QTabBar*>("tabPhoto")->setCurrentIndex(2);

        ProjectDatabase other(ProjectDatabase::Owner::MainProgram);
        QVERIFY(other.OpenProjectFile(job.databaseFile()));
        const Database& rows = other.RequireConnection();
        int asked = 0;
        const Messages::Answers answers([&](const Messages::Message& message) {
            // A message without a Yes button is only a notice and is not counted as a question.
            if (!(message.buttons & QMessageBox::Yes)) return QMessageBox::Ok;
            ++asked;
            // While the question is open, the photo is deleted for good, and a photo and a drawing
            // are inserted under the same numbers. A command that only remembers the numbers would
            // delete these new rows after the Yes.
            DeletePhotos(other, {photo}, false);
            rows.insert("tPicInfo", {{"PicInfoID", photo}, {"FolderID2", folder}, {"ViewNo", 1}});
            rows.insert("tPicInfoDra", {{"ID", 1}, {"PicInfoID", photo}, {"ViewNo", 1}});
            { const JobSession::Busy busy(window.session); } // "idle": what others have done may show
            QTest::qWait(1);
            return QMessageBox::Yes;
        });
        emit info->atbMain->run("PHOTO_DELETE");
        QCOMPARE(asked, 1);
        // The drawing left is the one inserted during the question; the Yes for the old one must
        // not remove it.
        QCOMPARE(rows.number("SELECT count(*) FROM tPicInfoDra"), 1);
        QTest::qWait(1);
        window.photos->select({photo});
        // The same with the photo itself: the handler replaces it a second time during the
        // question, and the new one must stay in its folder.
        QTest::keyClick(window.photos->view(), Qt::Key_Backspace);
        QCOMPARE(asked, 2);
        QCOMPARE(rows.number("SELECT FolderID2 FROM tPicInfo"), folder);
        window.session.close(false);
    }

    void theOpenJobIsCompacted() {
        SampleJob job;
        job.fill();
        const Database& database = job.database();
        // Dropping a table leaves its pages in the file as free space. This makes the file about
        // 2,000,000 bytes larger than its content, which only compacting gives back.
        database.execute("CREATE TABLE tBulk AS SELECT randomblob(2000000) AS Content");
        database.execute("DROP TABLE tBulk");
        job.close();
        // Measured after the builder has closed the job.
        const qint64 before = QFileInfo(job.databaseFile()).size();
        frmMain window;
        window.show();
        QVERIFY(window.session.open(job.databaseFile()));
        QStringList messages;
        const Messages::Answers yes([&](const Messages::Message& message) {
            messages << message.text;
            return QMessageBox::Yes;
        });
        window.commands.run("IDM_COMPACT");
        // The first message is the question, the second one reports the end. value() gives an
        // empty text if the second never came, so the comparison fails without a crash.
        QCOMPARE(messages.value(1), "データの最適化/修復が完了しました。");
        // 100,000 bytes are left as a margin, so the test does not depend on the exact layout of
        // the pages.
        QVERIFY(QFileInfo(job.databaseFile()).size() < before - 1'900'000);
        // The job is open again under its old path after the compacting.
        QCOMPARE(window.session.file(), job.databaseFile());
        window.session.close(false);
    }

    void thePlaceIsKept() {
        {
            frmMain window;
            // Without stored settings the window starts maximized, so it has to be made normal
            // before place and size mean anything.
            QVERIFY(window.isMaximized());
            window.showNormal();
            window.move(60, 40);
            window.resize(700, 500);
            window.atbMain->click("IDM_QUIT");
            QTRY_VERIFY(!window.isVisible());
        }
        // The default here is 2, so a state that was never stored would not pass for the 0 of a
        // normal window.
        QCOMPARE(basRegCtrlEx::GetAppSettingLong("Common", "State", 2), 0);
        const frmMain again;
        // The first window is destroyed at the end of its block. The second one has its place from
        // the constructor, before it is shown.
        QCOMPARE(QRect(again.pos(), again.size()), QRect(60, 40, 700, 500));
    }
};

QTEST_MAIN(tst_frmMain)
#include "tst_frmMain.moc"
