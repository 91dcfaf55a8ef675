// However the selected photos and those in view have parted: no command changes or copies what nobody sees.
#include "FolderPane.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "TwoPeople.h"
#include "basRegCtrlEx.h"

#include <QApplication>
#include <QClipboard>
#include <QMimeData>
#include <QScrollBar>
#include <QUrl>
#include <QWheelEvent>

#include <algorithm>

using Ids = QList<int>;

// Parts the selected photos from those in view in several ways, runs commands and checks that what
// they hit can be seen. Each test opens a job of 60 photos in a main window too small to show them
// all, and a second connection to the same job reads what was really stored. Messages are answered
// automatically, and the photos in view at that moment are noted, since a command may scroll or
// delete before it returns. The later tests cover the single photo view, ticks and cells in the
// table, moved photos, and photos that someone else deletes meanwhile.
class tst_InView : public QObject, TwoPeople {
    Q_OBJECT

    std::optional<Ids> m_seen; // when the user was asked
    QStringList m_told;
    // Agrees to each question that offers Yes and confirms the others with Ok, so no test stops at
    // a dialog.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        m_seen = inView();
        return message.buttons & QMessageBox::Yes ? QMessageBox::Yes : QMessageBox::Ok;
    }};
    std::unique_ptr<SampleJob> m_sample;

    PhotoPane& pane() { return *m_main->photos; }
    QAbstractScrollArea* view() { return static_cast<QAbstractScrollArea*>(pane().view()); }

    // A photo counts as seen when at least 16 pixels of its height lie within the viewport. Both
    // rectangles are in screen coordinates, because placeOf gives those.
    Ids inView() {
        QRect room(view()->viewport()->mapToGlobal(QPoint()), view()->viewport()->size());
        // Row 0 of the table belongs to no photo, as photo 1 is in row 1. Its height is cut from
        // the top, so a photo that lies only in that strip doesn't count as seen.
        if (pane().view() == pane().table()) room.setTop(room.top() + pane().table()->rowHeight(0));
        Ids seen = pane().photos();
        // Rectangles that don't meet give an empty one of height 0, so this drops hidden photos as
        // well as those that barely show.
        seen.removeIf([&](int photo) { return (pane().placeOf(photo) & room).height() < 16; });
        return seen;
    }
    // Each turn is one notch downwards: 120 eighths of a degree, the usual 15 degree step.
    void wheel(int turns) {
        const QPointF place(60, 60);
        for (int i = 0; i < turns; ++i) {
            QWheelEvent event(place, view()->viewport()->mapToGlobal(place), {}, {0, -120}, {}, {},
                              Qt::NoScrollPhase, false);
            QApplication::sendEvent(view()->viewport(), &event);
        }
    }
    // Names that match none of these do nothing, so those in the data table must be spelled
    // exactly as here.
    void part(const QString& way) {
        if (way == u"wheel") wheel(9);
        if (way == u"scroll bar") view()->verticalScrollBar()->triggerAction(QScrollBar::SliderToMaximum);
        if (way == u"Ctrl and keys")
            for (int i = 0; i < 4; ++i)
                QTest::keyClick(view(), Qt::Key_PageDown, Qt::ControlModifier);
        if (way == u"another view") {
            const int mode = pane().viewMode();
            // Scrolls before leaving and again while away, but not after coming back: the return
            // itself has to bring selection and view together.
            wheel(9);
            pane().setViewMode(mode == PhotoPane::Thumbnails ? 2 : PhotoPane::Thumbnails);
            wheel(9);
            pane().setViewMode(mode);
        }
        if (way == u"deletion") run("EDIT_DELETE");
    }
    // Forgets the last question first, so m_seen is set only if this command asks. The short wait
    // lets queued work run before anything is compared.
    void run(const char* command) {
        m_seen.reset();
        m_main->commands.run(command);
        QTest::qWait(1);
    }

    // Of each photo what commands change.
    QHash<int, QString> stored() {
        // Read through the other connection, so only what the main window has written to the
        // database counts. In SQL, joining NULL to a text gives NULL, so without ifnull a missing
        // KeyFlags would blank the whole row.
        QHash<int, QString> stored;
        for (Query row(m_other->RequireConnection(),
                       "SELECT PicInfoID, PicFileRotate || ' ' || FolderID2 || ' ' || PicFileTitle || ' ' || "
                       "ifnull(KeyFlags, '') FROM tPicInfo");
             row.next();)
            stored[row.number(0)] = row.text(1);
        return stored;
    }
    // The photos that a command changes or copies.
    Ids hitBy(const char* command) {
        // Plain text replaces whatever files an earlier copy left on the clipboard; otherwise they
        // would be counted as hits of this command.
        QApplication::clipboard()->setText("pasted");
        const QHash<int, QString> before = stored();
        run(command);
        const QHash<int, QString> after = stored();
        Ids hit;
        // A photo whose row has vanished counts as hit too, since looking up a missing key gives
        // an empty string.
        for (auto [photo, row] : before.asKeyValueRange())
            if (after[photo] != row) hit << photo;
        // Copying changes no row, so it is recognised by the files on the clipboard. The seven
        // characters after the first are the photo's number: "P0000012.JPG" would give 12.
        for (const QUrl& file : QApplication::clipboard()->mimeData()->urls())
            hit << file.fileName().mid(1, 7).toInt();
        std::ranges::sort(hit);
        return hit;
    }

private slots:
    void init() {
        m_told.clear();
        basRegCtrlEx::SaveAppSetting("Options", "PicDustBin", 1);
        m_sample = std::make_unique<SampleJob>();
        const int folder = m_sample->addFolder("土工");
        m_sample->addPhotos(folder, 60);
        // Gives each photo a title of its own, so that clearing or replacing one shows up in
        // stored().
        m_sample->database().execute("UPDATE tPicInfo SET PicFileTitle = 'No.' || PicInfoID, KeyFlags = ''");
        open(*m_sample);
        m_main->showNormal();
        m_main->resize(1000, 640);
        m_main->folders->select(folder);
        view()->setFocus();
    }
    void cleanup() {
        QApplication::clipboard()->clear();
        leave();
    }

    void commandsHitWhatIsSeen_data() {
        QTest::addColumn<int>("mode");
        QTest::addColumn<QString>("way");
        for (const int mode : {1, 2, 7, 8, 9})
            for (const char* way : {"wheel", "scroll bar", "Ctrl and keys", "another view", "deletion"})
                QTest::addRow("%d, %s", mode, way) << mode << way;
    }

    void commandsHitWhatIsSeen() {
        QFETCH(int, mode);
        QFETCH(QString, way);
        // The commands run on the same job one after another, so the selection is made afresh each
        // time from the photos that are left: first 2 and 3, or 4 and 5 once those are deleted.
        for (const char* command : {"EDIT_COPY", "PICFILE_ROTATE_R", "EDIT_DELETE"}) {
            pane().setViewMode(PhotoPane::Thumbnails);
            pane().select(pane().photos().mid(1, 2));
            pane().setViewMode(mode);
            view()->setFocus();
            part(way);
            // Read before the command, because a deletion changes the selection.
            const Ids selected = pane().selection();
            if (mode == PhotoPane::OnePhoto) QCOMPARE(selected, inView());
            const Ids hit = hitBy(command);
            if (mode < PhotoPane::Details) QCOMPARE(hit, selected); // there a key may have chosen a cell
            // If the command asked, what counts is the view at the time of the question, else the
            // view afterwards, as the command may itself scroll to its photos. Hitting nothing is
            // allowed too; otherwise at least one photo hit must be in view.
            const Ids seen = m_seen.value_or(inView());
            QVERIFY2(hit.isEmpty() ||
                         std::ranges::any_of(hit, [&](int photo) { return seen.contains(photo); }),
                     command);
        }
    }

    // What else was selected comes back, unless the user went on to a photo that wasn't.
    void onePhotoAloneIsSelected() {
        pane().select({2, 4, 5});
        pane().setViewMode(PhotoPane::OnePhoto);
        QCOMPARE(pane().selection(), Ids{2});
        wheel(1);
        QCOMPARE(pane().selection(), Ids{3});
        // Two turns lead from 2 over 3 to 4, which was among the selected photos, so the next view
        // gets all three back.
        wheel(1);
        QTest::mouseClick(view()->viewport(), Qt::LeftButton, {}, {200, 200});
        QCOMPARE(pane().selection(), Ids{4});
        pane().setViewMode(PhotoPane::Details);
        QCOMPARE(pane().selection(), (Ids{2, 4, 5}));
        pane().setViewMode(PhotoPane::OnePhoto);
        // The single photo view begins at 2 again and four turns lead to 6. That wasn't selected
        // before, so it replaces the old selection.
        wheel(4);
        pane().setViewMode(PhotoPane::Thumbnails);
        QCOMPARE(pane().selection(), Ids{6});
        QVERIFY(inView().contains(6));
    }

    // A photo that was only looked at stays selected until others are chosen: nobody sees it among them.
    void whatWasLookedAtIsLeft_data() {
        QTest::addColumn<int>("mode");
        QTest::addColumn<int>("column");
        // Column 1 holds the ticks, and column 4 stands for an ordinary cell. Thumbnails have no
        // columns, so their 0 is not used.
        QTest::newRow("ticks") << int(PhotoPane::Details) << 1;
        QTest::newRow("details with Ctrl") << int(PhotoPane::Details) << 4;
        QTest::newRow("thumbnails with Ctrl") << int(PhotoPane::Thumbnails) << 0;
    }

    void whatWasLookedAtIsLeft() {
        QFETCH(int, mode);
        QFETCH(int, column);
        const auto click = [&](int photo, int at, Qt::KeyboardModifiers modifiers = {}) {
            const PhotoTable* table = pane().table();
            // Mouse clicks need viewport coordinates. cellRect gives them already, while placeOf
            // gives screen coordinates, from which the viewport's origin is taken off.
            const QRect place =
                view() == table
                    ? table->cellRect(table->rowOf(photo), at)
                    : pane().placeOf(photo).translated(-view()->viewport()->mapToGlobal(QPoint()));
            QTest::mouseClick(view()->viewport(), Qt::LeftButton, modifiers, place.center());
        };
        const auto add = [&](int photo) {
            // A plain click in the tick column adds a photo; elsewhere it would replace the
            // selection, so Ctrl is held.
            click(photo, column, column == 1 ? Qt::NoModifier : Qt::ControlModifier);
        };
        // Returns by way of a second view, so the selection has to survive more than one change of
        // view.
        const auto lookAtTheNextButOne = [&] {
            pane().setViewMode(PhotoPane::OnePhoto);
            wheel(2);
            pane().setViewMode(mode == PhotoPane::Details ? PhotoPane::Thumbnails : PhotoPane::Details);
            pane().setViewMode(mode);
        };
        pane().select({1});
        lookAtTheNextButOne();
        QCOMPARE(pane().selection(), Ids{3});
        // Adding photo 1 drops photo 3, which was only looked at, so 1 and 2 remain rather than 1,
        // 2 and 3.
        add(1);
        add(2);
        QCOMPARE(pane().selection(), (Ids{1, 2}));

        lookAtTheNextButOne();
        click(3, 0); // now it is chosen
        add(4);
        QCOMPARE(pane().selection(), (Ids{3, 4}));
    }

    // In the table the cells are meant.
    void cellsChangeInView_data() {
        QTest::addColumn<QString>("doing");
        for (const char* doing : {"EDIT_DELETE", "EDIT_PASTE", "Backspace", "Space", "x", "undo"})
            QTest::newRow(doing) << doing;
    }

    void cellsChangeInView() {
        QFETCH(QString, doing);
        pane().setViewMode(PhotoPane::Details);
        PhotoTable* table = pane().table();
        const int column = table->columnOf(doing == u"Space" ? 21 : 11);
        table->setCurrentCell(3, column);
        QApplication::clipboard()->setText("pasted");
        // The deletion has to come before the rows are read, so that the difference found at the
        // end is the work of undo alone.
        if (doing == u"undo") run("EDIT_DELETE");
        const QHash<int, QString> before = stored();
        // Scrolls away downwards and sideways, so that both the row and the column have to be
        // brought back.
        wheel(9);
        table->horizontalScrollBar()->setValue(table->horizontalScrollBar()->maximum());
        QVERIFY(!inView().contains(3));
        if (doing == u"undo")
            run("EDIT_UNDO");
        else if (doing.startsWith("EDIT_"))
            run(qPrintable(doing));
        else if (doing == u"x") {
            QTest::keyClicks(table, doing);
            // Closes the editor, so that the typed text is stored before the comparison.
            table->endEdit();
        } else
            QTest::keyClick(table, doing == u"Space" ? Qt::Key_Space : Qt::Key_Backspace);
        QVERIFY(stored()[3] != before[3]);
        QVERIFY(inView().contains(3));
        // inView only judges the height of a photo's row; this checks that the cell has come back
        // sideways as well.
        QVERIFY(table->viewport()->rect().intersects(table->cellRect(3, column)));
    }

    // A photo that goes up or down stays in view.
    void movedPhotosAreFollowed() {
        pane().setViewMode(PhotoPane::Details);
        pane().select({3});
        // Photo 3 starts at index 2, so 30 steps take it to index 32, far beyond the first screen.
        // The view is checked after each step, not just at the end.
        for (int i = 0; i < 30; ++i) {
            run("PICFILE_ORDER_BACK");
            QVERIFY(inView().contains(3));
        }
        QCOMPARE(pane().photos().indexOf(3), 32);
    }

    // Who has written a title and then ticks photos means those that he has ticked.
    void ticksBeginASelection() {
        pane().setViewMode(PhotoPane::Details);
        PhotoTable* table = pane().table();
        const auto tick = [&](int photo) {
            QTest::mouseClick(table->viewport(), Qt::LeftButton, {},
                              table->cellRect(table->rowOf(photo), 1).center());
        };
        // Row 1 is photo 1. Return ends the edit and moves on to row 2, so photo 2 is selected
        // without having been ticked, and the first tick must drop it.
        table->setCurrentCell(1, table->columnOf(11));
        QVERIFY(table->startEdit("着工前"));
        QTest::keyClick(table->editor(), Qt::Key_Return);
        QCOMPARE(pane().selection(), Ids{2});
        for (const int photo : {4, 5, 6})
            tick(photo);
        QCOMPARE(pane().selection(), (Ids{4, 5, 6}));
        tick(5);
        QCOMPARE(pane().selection(), (Ids{4, 6}));
        run("EDIT_DELETE"); // also after a tick was taken away
        QCOMPARE(m_told, QStringList("これら 2 個の写真をごみ箱へ移してもよろしいですか?"));
        QVERIFY(!pane().photos().contains(4) && !pane().photos().contains(6));
    }

    // Only commands that work with the photos or the folder care whether they are still there.
    void othersDeleteWhatIsSelected() {
        pane().select({3});
        m_other->RequireConnection().execute("UPDATE tPicInfo SET FolderID2 = -1 WHERE PicInfoID = 3");
        int runs = 0;
        // One counting handler stands in for both commands, so runs tells whether a command got
        // through. The first does although its photo has gone; the second is held back with one
        // message.
        m_main->commands.handle("IDM_KOJIINFO PICFILE_ROTATE_R", [&] { ++runs; });
        run("IDM_KOJIINFO");
        QCOMPARE(runs, 1);
        QCOMPARE(m_told, QStringList());
        pane().select({4});
        m_other->RequireConnection().execute("UPDATE tPicInfo SET FolderID2 = -1 WHERE PicInfoID = 4");
        run("PICFILE_ROTATE_R");
        QCOMPARE(runs, 1);
        QCOMPARE(m_told.size(), 1);
    }
};

QTEST_MAIN(tst_InView)
#include "tst_InView.moc"
