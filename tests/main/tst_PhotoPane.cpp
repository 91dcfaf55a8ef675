// The photo list by mouse and keys, in its views.
#include "JobSession.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "PictureLoader.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "ThumbnailGrid.h"

#include <QApplication>
#include <QDropEvent>
#include <QLabel>
#include <QMimeData>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

using Ids = QList<int>;

// Drives a PhotoPane with mouse clicks, key presses and drag events, and with the signals of the
// JobSession it is built on. Tests that need a window call open() with a view mode first: it
// writes a sample job, opens it through the session and shows its folder. Some tests then change
// rows straight in the database and emit the session's signal themselves, because that signal is
// how the pane learns of a change. Answers are read back from the pane, its table or its
// thumbnails, with a retrying check where pictures or lists are refreshed later.
class tst_PhotoPane : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    // Built on the database above it, as the pane is built on this session. Members are destroyed
    // in reverse order, so the declarations must stay in this order.
    std::unique_ptr<JobSession> m_session;
    std::unique_ptr<PhotoPane> m_pane;
    int m_folder = 0;

    // Photos 1 to 8, and the pane that shows them.
    void open(int mode) {
        m_sample = std::make_unique<SampleJob>();
        m_folder = m_sample->addFolder("土工");
        for (int i = 0; i < 8; ++i)
            m_sample->addPhoto(m_folder);
        // The sample is closed before the session opens its file, so that all eight photos are
        // written by then.
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        m_session = std::make_unique<JobSession>(*m_job);
        m_pane = std::make_unique<PhotoPane>(*m_session);
        QVERIFY(m_session->open(m_sample->databaseFile()));
        m_pane->resize(1000, 600);
        m_pane->show();
        // The mode comes before the folder, so that the photos are first shown in the view under
        // test.
        m_pane->setViewMode(mode);
        m_pane->showFolder(m_folder);
        // Clicks and scroll positions need a window that is laid out and on screen.
        QVERIFY(QTest::qWaitForWindowExposed(m_pane.get()));
    }

    // Looks up the photo's row at the moment of the click, so it still hits the right photo after
    // the list has been reordered. The column is the grid's own: 0 holds the picture, 1 the tick,
    // and the texts begin at 2.
    void click(int photo, int column, Qt::KeyboardModifiers modifiers = {}) {
        const PhotoTable* table = m_pane->table();
        QTest::mouseClick(table->viewport(), Qt::LeftButton, modifiers,
                          table->cellRect(table->rowOf(photo), column).center());
    }

private slots:
    void cleanup() {
        // The pane goes first because it was built on the session.
        m_pane.reset();
        m_session.reset();
    }

    // The job is a library's for a while, not gone: its photos stay in view.
    void showsPicturesDuringAHandOver() {
        open(PhotoPane::Thumbnails);
        const PictureLoader* pictures = m_pane->thumbnails()->pictures();
        // Pictures are made in the background, so the first one gets up to 30 seconds to appear.
        QTRY_VERIFY_WITH_TIMEOUT(!pictures->picture(1).isNull(), 30000);
        {
            // The hand-over lasts as long as this object, hence the block around it. The picture
            // must be there at once, without waiting.
            const JobSession::HandOver job(*m_session);
            QVERIFY(!pictures->picture(1).isNull());
        }
        QTRY_VERIFY_WITH_TIMEOUT(!pictures->picture(1).isNull(), 30000);
        // A real close, unlike the hand-over, must drop the pictures immediately.
        m_session->close(false);
        QVERIFY(pictures->picture(1).isNull());
    }

    // Whoever leaves a folder while its pictures are made finds them when he comes back.
    void showsPicturesOfAFolderLeftEarly() {
        open(PhotoPane::Thumbnails);
        const PictureLoader* pictures = m_pane->thumbnails()->pictures();
        // Whether a picture is half made when the folder is left depends on timing, so the
        // sequence runs twenty times. Each round forgets the pictures, lets the loading start,
        // leaves, and returns after 5 ms.
        for (int i = 0; i < 20; ++i) {
            m_pane->thumbnails()->pictures()->forgetAll();
            m_pane->showFolder(m_folder);
            m_pane->repaint();
            QCoreApplication::processEvents();
            m_pane->showFolder(0);
            QTest::qWait(5);
            m_pane->showFolder(m_folder);
            for (const int photo : m_pane->photos())
                QTRY_VERIFY(!pictures->picture(photo).isNull());
        }
    }

    void keepsPicturesInShape_data() {
        QTest::addColumn<int>("mode");
        QTest::addColumn<QSize>("room");
        QTest::addColumn<QSize>("cell");
        QTest::newRow("one") << 1 << QSize(900, 600) << QSize(900, 600);
        QTest::newRow("one, upright") << 1 << QSize(300, 600) << QSize(300, 600);
        // Two across in 1000 makes cells 500 wide. A second row would leave 374.5 of height for
        // each, just under three quarters of the width, so one row keeps all 749. The next case
        // has one pixel more and gets two rows of 375.
        QTest::newRow("2, just below") << 2 << QSize(1000, 749) << QSize(500, 749);
        QTest::newRow("2, just enough") << 2 << QSize(1000, 750) << QSize(500, 375);
        QTest::newRow("4, at a limit") << 4 << QSize(800, 300) << QSize(200, 150);
        // In a room this narrow the six stand below each other: 600 / 6 = 100 high, and as wide as
        // the room.
        QTest::newRow("6, upright") << 6 << QSize(100, 600) << QSize(100, 100);
        QTest::newRow("thumbnails") << 7 << QSize(1000, 600) << QSize(112, 120);
    }

    void keepsPicturesInShape() {
        QFETCH(int, mode);
        QFETCH(QSize, room);
        // The size follows from mode and room alone, so no job or window is opened here.
        QTEST(PhotoPane::cellSize(mode, room), "cell");
    }

    void keepsTheSelectionInEveryView() {
        open(7);
        // Photo 99 isn't in the folder and is dropped. The others keep the order in which they
        // were named, not that of the list.
        m_pane->select({5, 2, 99, 4});
        // Created after the selection is made, so that it counts just the signals of the steps
        // that follow.
        QSignalSpy changes(m_pane.get(), &PhotoPane::selectionChanged);
        // Mode 1 has room for one photo and reports the first, 5. The views after it must bring
        // back all three, so the full selection has to survive the narrow one.
        for (int mode : {8, 1, 9, 6}) {
            m_pane->setViewMode(mode);
            // What fills the view is meant; the others come back with the next view.
            QCOMPARE(m_pane->selection(), mode == 1 ? Ids{5} : Ids({5, 2, 4}));
        }
        QCOMPARE(changes.size(), 4);
        m_pane->setViewMode(8);
        // Applying the settings again must neither lose the selection nor announce it: together
        // with the change of view before it, one signal is added, from 4 to 5.
        m_pane->settingsChanged();
        QCOMPARE(m_pane->selection(), (Ids{5, 2, 4}));
        QCOMPARE(changes.size(), 5);
        m_pane->showFolder(0);
        QCOMPARE(m_pane->selection(), Ids());
    }

    // Photos lie in folders: the top of the job says so, and nothing that can't be taken in is let go there.
    void saysWhereFilesCanGo() {
        open(PhotoPane::Thumbnails);
        const auto* hint = m_pane->findChild<QLabel*>("lblHint");
        // Plays a drag over the thumbnails and returns whether the move was accepted. The enter
        // event goes first, as in a real drag, but its own answer isn't looked at.
        const auto takes = [&](const QString& path) {
            QMimeData data;
            data.setUrls({QUrl::fromLocalFile(path)});
            QWidget* view = m_pane->thumbnails()->viewport();
            QDragEnterEvent enter({300, 300}, Qt::CopyAction, &data, Qt::LeftButton, {});
            QApplication::sendEvent(view, &enter);
            QDragMoveEvent move({300, 300}, Qt::CopyAction, &data, Qt::LeftButton, {});
            QApplication::sendEvent(view, &move);
            return move.isAccepted();
        };
        QVERIFY(hint->isHidden());
        QVERIFY(takes(m_sample->databaseFile()));
        // A directory is refused where a file was just accepted.
        QVERIFY(!takes(m_sample->folder()));

        m_pane->showFolder(-2);
        QVERIFY(hint->isVisible());
        QVERIFY(!takes(m_sample->databaseFile()));

        // Empties the job behind the pane's back; showFolder() reads again and finds nothing. The
        // hint must then invite the user to drop files.
        m_session->database().RequireConnection().execute("DELETE FROM tPicInfo");
        m_pane->showFolder(0);
        QVERIFY(hint->isVisible() && hint->text().contains("ドロップ"));
        QVERIFY(takes(m_sample->databaseFile()));
        m_pane->setViewMode(PhotoPane::Details); // takes no files
        QVERIFY(hint->isVisible() && !hint->text().contains("ドロップ"));
        // With its table renamed, the next read fails. The hint must say that the photos can't be
        // read instead of calling the folder empty.
        m_session->database().RequireConnection().execute("ALTER TABLE tPicInfo RENAME TO lost");
        m_pane->showFolder(1); // what can't be read isn't empty
        QVERIFY(hint->isVisible() && hint->text().contains("読み取れません"));
        m_session->close(false);
        QVERIFY(hint->isHidden());
    }

    void selectsRowsByTheirCells() {
        open(PhotoPane::Details);
        PhotoTable* table = m_pane->table();
        // Finds the title's column by its item number, wherever that column stands in the table.
        const int title = table->columnOf(11);
        click(3, title);
        QCOMPARE(m_pane->selection(), Ids{3});
        // A click on a text selects the photo, but covers just that cell and not the row.
        QVERIFY(!table->coversWholeRows());
        click(5, title, Qt::ShiftModifier);
        QCOMPARE(m_pane->selection(), (Ids{3, 4, 5}));
        // Control adds a photo that isn't selected, at the end, and takes out one that is: 3, 4, 5
        // becomes 3, 4, 5, 1 and then 3, 5, 1.
        click(1, title, Qt::ControlModifier);
        click(4, title, Qt::ControlModifier);
        QCOMPARE(m_pane->selection(), (Ids{3, 5, 1}));
        // The tick works without Control: it adds or removes its own photo and leaves the rest
        // selected.
        click(7, 1); // its tick
        QCOMPARE(m_pane->selection(), (Ids{3, 5, 1, 7}));
        click(3, 1);
        QCOMPARE(m_pane->selection(), (Ids{5, 1, 7}));
        click(2, 0); // its picture
        QCOMPARE(m_pane->selection(), Ids{2});
        QVERIFY(table->coversWholeRows());
        QTest::keyClick(table, Qt::Key_Down, Qt::ShiftModifier);
        QCOMPARE(m_pane->selection(), (Ids{2, 3}));

        // A click with the right button means photos, too.
        click(5, title);
        click(6, title, Qt::ShiftModifier);
        // Photo 6 is part of the selection, so the right button keeps both photos and widens the
        // cells to whole rows.
        QTest::mouseClick(table->viewport(), Qt::RightButton, {},
                          table->cellRect(table->rowOf(6), 0).center());
        QCOMPARE(m_pane->selection(), (Ids{5, 6}));
        QVERIFY(table->coversWholeRows());

        // On the texts, too, of any of several photos.
        click(1, title);
        click(4, title, Qt::ControlModifier);
        // Photos 1 and 4 are selected, so a right click on either keeps both. Photo 3 isn't, and
        // becomes the only one with just its cell; it must come last, since it ends the selection
        // that the others need.
        for (const int photo : {1, 4, 3}) {
            QTest::mouseClick(table->viewport(), Qt::RightButton, {},
                              table->cellRect(table->rowOf(photo), title + 1).center());
            QCOMPARE(m_pane->selection(), photo == 3 ? Ids{3} : (Ids{1, 4}));
            QCOMPARE(table->coversWholeRows(), photo != 3);
        }
    }

    void anotherFolderBeginsAtItsTop_data() {
        QTest::addColumn<int>("mode");
        QTest::newRow("pictures") << 1;
        QTest::newRow("details") << 8;
    }

    void anotherFolderBeginsAtItsTop() {
        QFETCH(int, mode);
        open(mode);
        // So low that the photos don't fit and the view has to scroll.
        m_pane->resize(1000, 200);
        const auto* bar = static_cast<QAbstractScrollArea*>(m_pane->view())->verticalScrollBar();
        m_pane->select({8});
        const int end = bar->value();
        // Without a scrolled view the checks below would prove nothing.
        QVERIFY(end > 0);
        m_pane->showFolder(m_folder); // the same one again
        QCOMPARE(bar->value(), end);
        // The same eight photos, but given as a list and not as the folder: that counts as
        // something new and starts at the top.
        m_pane->showPhotos({1, 2, 3, 4, 5, 6, 7, 8});
        QCOMPARE(bar->value(), 0);
    }

    // One after the other can be deleted by keyboard.
    void theNextPhotoTakesThePlaceOfADeletedOne() {
        open(PhotoPane::Thumbnails);
        m_pane->select({5});
        m_job->GetConnection().execute("DELETE FROM tPicInfo WHERE PicInfoID = 5");
        // Pairs an old number with the new one; 0 means that the photo is gone.
        emit m_session->photoNumbersChanged({{5, 0}});
        QCOMPARE(m_pane->selection(), Ids());
        // Positions count from 0, so photo 5 stood at 4, where photo 6 stands now. It is current
        // without being selected, which lets the keyboard go on from there.
        QCOMPARE(m_pane->thumbnails()->currentIndex(), 4);
    }

    void movesOnFromTheLastCell() {
        open(PhotoPane::Details);
        PhotoTable* table = m_pane->table();
        const auto place = [&] { return std::pair(table->currentRow(), table->currentColumn()); };
        const int last = table->columnCount() - 1;
        // Rows count from 1, so this is the last photo. Return goes down, and from the bottom to
        // the top of the next column; with Shift it takes the same way back.
        table->setCurrentCell(8, 2);
        QTest::keyClick(table, Qt::Key_Return);
        QCOMPARE(place(), qMakePair(1, 3));
        QTest::keyClick(table, Qt::Key_Return, Qt::ShiftModifier);
        QCOMPARE(place(), qMakePair(8, 2));
        table->setCurrentCell(8, last);
        // Tab goes along the row. From the very last cell it returns to the first photo's column
        // 2, passing over picture and tick.
        QTest::keyClick(table, Qt::Key_Tab);
        QCOMPARE(place(), qMakePair(1, 2));
        QTest::keyClick(table, Qt::Key_Backtab, Qt::ShiftModifier);
        QCOMPARE(place(), qMakePair(8, last));
    }

    // As the photo information window does it: titles are typed one below the other.
    void staysInTheColumnWhenAnotherPhotoIsShown() {
        open(PhotoPane::Details);
        PhotoTable* table = m_pane->table();
        table->setCurrentCell(2, 5);
        m_pane->goTo(4);
        QCOMPARE(m_pane->selection(), Ids{4});
        // A range names its first row and column, then its last: the single cell of column 5 has
        // moved from row 2 to row 4.
        QCOMPARE(table->selection(), (GridRange{4, 5, 4, 5}));
        click(3, 0); // a whole row
        m_pane->goTo(5);
        // A whole row stays a whole row when moving on, from the first text column to the last.
        QCOMPARE(table->selection(), (GridRange{5, 2, 5, table->columnCount() - 1}));
    }

    void putsDroppedPhotosBesideTheTarget_data() {
        QTest::addColumn<Ids>("dragged");
        QTest::addColumn<int>("target");
        // The photo that the dragged ones are put in front of, or 0 for the end. Going forwards
        // they land behind the target (2 onto 5 gives 6), going backwards in front of it (5 onto 2
        // gives 2).
        QTest::addColumn<int>("before"); // -1: no drop
        QTest::newRow("forwards") << Ids{2} << 5 << 6;
        QTest::newRow("backwards") << Ids{5} << 2 << 2;
        QTest::newRow("onto the next one") << Ids{2, 3} << 4 << 5;
        QTest::newRow("onto the last one") << Ids{3} << 8 << 0;
        // The target is itself being dragged, so the drop must be refused and photosMoved never
        // comes.
        QTest::newRow("onto itself") << Ids{3, 4} << 4 << -1;
    }

    void putsDroppedPhotosBesideTheTarget() {
        QFETCH(Ids, dragged);
        QFETCH(int, target);
        open(7);
        m_pane->select(dragged);
        ThumbnailGrid* grid = m_pane->thumbnails();
        int before = -1;
        connect(m_pane.get(), &PhotoPane::photosMoved, this, [&](const Ids& photos, int place) {
            QCOMPARE(photos, dragged);
            before = place;
        });
        // As the grid tells of a drag that began in it.
        QMimeData data;
        emit grid->dragStarting(&data, *std::make_unique<Qt::DropActions>());
        // The grid counts from 0, so photo 5 is place 4.
        ThumbnailGrid::Drop drop{&data, target - 1, true};
        emit grid->dragOver(drop);
        // The pane answers through the action in drop. As in a real drag, the drop follows only if
        // that isn't IgnoreAction.
        if (drop.action != Qt::IgnoreAction) emit grid->dropped(drop);
        QTEST(before, "before");
    }

    // The list waits until the cell is finished.
    void anInputOutlastsWhateverHappensToTheList() {
        open(PhotoPane::Details);
        PhotoTable* table = m_pane->table();
        const int title = table->columnOf(11);
        const Database& rows = m_job->GetConnection();
        QString entered;
        connect(table, &FlexGrid::cellEdited, this, [&](int row, int column) {
            entered = QString::number(table->photoOf(row)) + ' ' + table->text(row, column);
        });
        table->setCurrentCell(3, title);
        // Editing starts with this text, and what is typed later goes behind it.
        QVERIFY(table->startEdit("No."));
        rows.execute("UPDATE tPicInfo SET PicFileTitle = '右岸' WHERE PicInfoID = 1");
        // These changes also shift rows: photo 3 goes to the end, and photo 2 leaves the folder.
        // If the list followed now, the open cell would belong to another photo.
        rows.execute("UPDATE tPicInfo SET ViewNo = 20 WHERE PicInfoID = 3");
        rows.execute("UPDATE tPicInfo SET FolderID2 = -1 WHERE PicInfoID = 2");
        emit m_session->photosChanged(m_folder);
        QTest::qWait(50);
        QVERIFY(table->isEditing());
        QTest::keyClicks(table->editor(), "12+5");
        QTest::keyClick(table->editor(), Qt::Key_Return);
        // The row must still mean photo 3 when the cell reports its text; a list renewed too early
        // would name another.
        QCOMPARE(entered, "3 No.12+5");
        // The held-back refresh comes after the edit has ended, so it is waited for.
        QTRY_COMPARE(table->text(1, title), "右岸");
        QCOMPARE(m_pane->photos(), (Ids{1, 4, 5, 6, 7, 8, 3}));
    }

    // The list follows what others do to the job, and stays where it was.
    void followsTheJob() {
        open(PhotoPane::Details);
        PhotoTable* table = m_pane->table();
        click(3, 0);
        const Database& rows = m_job->GetConnection();
        rows.execute("UPDATE tPicInfo SET ViewNo = 20 WHERE PicInfoID = 3");
        rows.execute("UPDATE tPicInfo SET PicFileTitle = '新' WHERE PicInfoID = 4");
        emit m_session->photosChanged(m_folder);
        emit m_session->photoChanged(4);
        QCOMPARE(m_pane->photos(), (Ids{1, 2, 4, 5, 6, 7, 8, 3}));
        QCOMPARE(m_pane->selection(), Ids{3});
        // Photo 3 is now in row 8, and its whole row is still selected.
        QCOMPARE(table->selection(), (GridRange{8, 2, 8, table->columnCount() - 1}));
        QCOMPARE(table->text(3, table->columnOf(11)), "新");
        QCOMPARE(m_pane->file(4)->Caption, QStringList{"新"});
        {
            // A long run may change as much as it likes: the list waits for its end.
            const JobSession::Busy busy(*m_session);
            rows.execute("DELETE FROM tPicInfo WHERE PicInfoID = 1");
            emit m_session->photosChanged(m_folder);
            QCoreApplication::processEvents();
            QVERIFY(m_pane->file(1));
        }
        QTRY_VERIFY(!m_pane->file(1));
        m_session->close(false);
        QCOMPARE(m_pane->photos(), Ids());
    }
};

QTEST_MAIN(tst_PhotoPane)
#include "tst_PhotoPane.moc"
