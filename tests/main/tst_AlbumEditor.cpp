// The album editor under a user's hands, and beside a main window that goes on changing the job.
#include "AlbumCanvas.h"
#include "AlbumDocument.h"
#include "DeletePhotos.h"
#include "FileAccess.h"
#include "FolderPane.h"
#include "JobFolders.h"
#include "Messages.h"
#include "Notices.h"
#include "OpenAlbum.h"
#include "PagePainter.h"
#include "PageText.h"
#include "PhotoFileActions.h"
#include "PhotoFolders.h"
#include "PhotoImport.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "PictureDifference.h"
#include "PrintJob.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "SlotStyleTab.h"
#include "ThumbnailDocument.h"
#include "ThumbnailGrid.h"
#include "basRegCtrlEx.h"
#include "frmAlbumEdit.h"
#include "frmAlbumList.h"
#include "frmCommentEditTools.h"
#include "frmMain.h"
#include "frmPicInfo.h"
#include "frmSelectAlbumMode.h"
#include "frmSelectImagePrint6.h"
#include "mdlDesignFileIO.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlRenameFiles.h"

#include <QAbstractTextDocumentLayout>
#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QDir>
#include <QFileInfo>
#include <QGraphicsTextItem>
#include <QInputMethodEvent>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QMimeData>
#include <QPainter>
#include <QProcess>
#include <QPushButton>
#include <QRadioButton>
#include <QRandomGenerator>
#include <QSignalSpy>
#include <QSplitter>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QTest>
#include <QTextBlock>
#include <QTimer>
#include <QUrl>

using mdlAlbumMain::AddAlbum;

// Every test starts from a fresh job with one folder of 12 photos, of which photo 2 has a drawing,
// so that the folder's album fills 13 slots. Editor and main window share one session. A test
// changes the job through that session or behind its back by a connection of its own, emits the
// session's signal where one is due, and calls follow() or waits until the album has caught up.
// Messages are answered by m_answers and gathered in m_told.
class tst_AlbumEditor : public QObject {
    Q_OBJECT

    QStringList m_told;
    // A message that offers Yes gets m_answer, and the others get Ok. The lambda reads m_answer
    // when the message comes, so a test can change the answer halfway.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return message.buttons & QMessageBox::Yes ? m_answer : QMessageBox::Ok;
    }};
    QMessageBox::StandardButton m_answer = QMessageBox::Yes;
    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<frmMain> m_main;
    // Built on the session of m_main, so it has to go before the main window. Both the order of
    // these members and cleanup() keep to that.
    std::unique_ptr<frmAlbumEdit> m_editor;
    // The folder that init() makes. folderAlbum() reads it, so a test that opens a second job must
    // put that job's folder here first.
    int m_folder = 0;

    // Asks the session at each call and so follows it to another job; don't keep the reference
    // across an open().
    ProjectDatabase& job() { return m_main->session.database(); }
    OpenAlbum& album() { return *m_editor->album; }
    AlbumCanvas& canvas() { return *m_editor->canvas; }

    // Adds just the album's record. Its photos aren't listed here, because an album of this kind
    // takes them from the folder, unlike a hand-picked one, which needs AddPhotosToAlbum().
    int folderAlbum(AlbumMode mode = AlbumMode::Folder) {
        AlbumInfo info;
        info.FolderID = m_folder;
        info.Mode = mode;
        return AddAlbum(job(), info);
    }

    // "1 2 3 | 4-1 _"
    static QString told(const CLayouts2& pages) {
        // Pages are parted by bars. Photo 2 and its first drawing read "2 2-1", a blank slot reads
        // "_", and a page without slots leaves nothing between its bars, as in "_ _ 3 |  | 1 2
        // 2-1".
        QStringList texts;
        for (const CLayout2& page : pages) {
            // The underscore is needed because Qt defines slots as a macro.
            QStringList slots_;
            for (const CLayoutPic& slot : page.LayoutPics)
                slots_ << (slot.isBlank()     ? QString("_")
                           : slot.isDrawing() ? QString("%1-%2").arg(slot.PicInfoID).arg(slot.SubID)
                                              : QString::number(slot.PicInfoID));
            texts << slots_.join(' ');
        }
        return texts.join(" | ");
    }

    void type(const QString& text) {
        // The text arrives in one piece at the widget that has the focus, so there must be one.
        // Enter and shortcuts don't come this way and are sent as keys.
        QInputMethodEvent event;
        event.setCommitString(text); // as Japanese is typed
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }

    // QTest is content when another window of the program is active.
    static bool go(QWidget* window) {
        // activateWindow() is a request to the window system, which grants it later or not at all.
        // False means that the waiting time of qWaitFor() ran out.
        window->activateWindow();
        return QTest::qWaitFor([=] { return QApplication::activeWindow() == window; });
    }

    // As the user opens the album of a folder, from the main window.
    frmAlbumEdit* openFromMain() {
        // The command works on the folder that is selected in the main window, so this comes
        // first.
        m_main->folders->select(m_folder);
        // Has to be set before the command runs: the modal dialog holds up run() until this Enter
        // closes it.
        QTimer::singleShot(50, this,
                           [] { QTest::keyClick(QApplication::activeModalWidget(), Qt::Key_Return); });
        m_main->commands.run("IDM_MODE_ALBUM");
        // Takes an editor that is on the screen and can be activated; nullptr if there is none,
        // which the callers check.
        for (frmAlbumEdit* editor : m_main->findChildren<frmAlbumEdit*>())
            if (editor->isVisible() && go(editor)) return editor;
        return nullptr;
    }

private slots:
    // The job is filled and closed first, then opened in the main window. The layout setting has
    // to be there before a test makes its album, since the pages are laid out by it.
    void init() {
        m_told.clear();
        m_answer = QMessageBox::Yes;
        m_sample = std::make_unique<SampleJob>();
        m_folder = m_sample->addFolder("土工");
        for (int i = 0; i < 12; ++i)
            m_sample->addPhoto(m_folder);
        // With DraFilePrint1 set below, this drawing gets a slot of its own right behind photo 2.
        // That is why slot 4 holds photo 3, and slot 5 holds photo 4.
        m_sample->addDrawing(2, "図");
        m_sample->database().execute("UPDATE tPicInfoDra SET DraFilePrint1 = 1");
        m_sample->close();
        // Three slots to a page: 13 slots make five pages, the last with photo 12 alone.
        basRegCtrlEx::SaveAppSetting("Options", "LayoutID", 3);
        m_main = std::make_unique<frmMain>();
        m_main->show();
        QVERIFY(m_main->session.open(m_sample->databaseFile()));
        m_editor = std::make_unique<frmAlbumEdit>(m_main->session, m_main.get());
    }

    // The editor is closed and destroyed while the session it works on still exists; the main
    // window follows.
    void cleanup() {
        m_editor->close();
        m_editor.reset();
        m_main->close();
        m_main.reset();
    }

    // What the user does by hand is there the next time.
    void editsAndFindsItAgain() {
        // Slots are counted from 1 through the whole album, drawings and blanks included. All the
        // numbers given to select() and moveTo() below are such slot numbers, not photo numbers.
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        QCOMPARE(told(album().pages()), "1 2 2-1 | 3 4 5 | 6 7 8 | 9 10 11 | 12");

        album().select({5}); // photo 4
        // Photo 4 now begins a page whatever comes before it. Page 2 is left with photo 3 alone,
        // and the photos behind close up to full pages of three.
        m_editor->run("IDM_ALBUM_PAGEHEAD");
        QCOMPARE(told(album().pages()), "1 2 2-1 | 3 | 4 5 6 | 7 8 9 | 10 11 12");
        // Photo 2 takes its drawing along. Photo 3 moves up to page 1, but photo 4 keeps its page
        // head, so that page stays one short.
        album().select({2});
        QVERIFY(album().cut());
        QCOMPARE(told(album().pages()), "1 3 | 4 5 6 | 7 8 9 | 10 11 12");
        // Behind photo 3 there is room for photo 2 but not for its drawing. Since photo 4 still
        // begins a page, the drawing gets a page to itself.
        album().select({2});
        QVERIFY(album().paste(AlbumEdits::Side::After));
        QCOMPARE(told(album().pages()), "1 3 2 | 2-1 | 4 5 6 | 7 8 9 | 10 11 12");
        // As many blanks come in as slots are selected, in front of the first of them: two
        // selected, so "_ _ 1".
        album().select({1, 2});
        m_editor->run("IDM_ALBUM_BLANKPIC_INS");
        QCOMPARE(told(album().pages()).left(20), "_ _ 1 | 3 2 2-1 | 4 ");
        // Slot 3 holds photo 1 and slot 4 photo 3; the two change places across the page break.
        album().select({3});
        QVERIFY(album().moveTo(4)); // from before: behind it
        QCOMPARE(told(album().pages()).left(20), "_ _ 3 | 1 2 2-1 | 4 ");
        // The blank page goes in as page 2, the page that is shown, and the photos from there on
        // move back by one page.
        canvas().showPage(2);
        m_editor->run("IDM_ALBUM_BLANKPAGE_INS");
        // The last argument carries the layout on to the pages behind. From page 4 each photo has
        // its own page, which makes nine pages for photos 4 to 12.
        album().setLayout(4, {1, {}}, true);
        const QString pages = "_ _ 3 |  | 1 2 2-1 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 11 | 12";
        QCOMPARE(told(album().pages()), pages);

        // Closing stores the album, and showing it reads it back, so blanks, the empty page and
        // both layouts have to survive the database.
        QVERIFY(m_editor->close());
        QVERIFY(m_editor->ShowAlbum(id));
        QCOMPARE(told(album().pages()), pages);
        // These are all the slots: two blanks, twelve photos and one drawing. The empty page has
        // none.
        album().select(QList{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15});
        QVERIFY(!album().cut()); // an album is never emptied
        QCOMPARE(told(album().pages()), pages);
    }

    void blanksTakeThePageHead() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        // Slot 5 is photo 4, which becomes the head of page 3.
        album().select({5});
        m_editor->run("IDM_ALBUM_PAGEHEAD");
        const QString pages = told(album().pages());
        QVERIFY(pages.startsWith("1 2 2-1 | 3 | 4 5 6 |"));
        // Photos 4 and 5 are selected, so two blanks go in before photo 4. The first blank takes
        // over the page head; if photo 4 kept it, the blanks would stay behind on page 2.
        album().select({5, 6});
        m_editor->run("IDM_ALBUM_BLANKPIC_INS");
        QVERIFY(told(album().pages()).startsWith("1 2 2-1 | 3 | _ _ 4 | 5 6 7 |"));
        // The same slot numbers now mean the two blanks. When they go, the page head has to return
        // to photo 4, or photos 4 and 5 would move up beside photo 3.
        album().select({5, 6});
        m_editor->run("IDM_ALBUM_BLANKPIC_DEL");
        QCOMPARE(told(album().pages()), pages);
        // The order is reset instead of the blank being deleted; this way, too, photo 4 gets its
        // page head back.
        album().select({5});
        album().insertBlanks();
        album().reset(OpenAlbum::Reset::OrderOnly, true);
        QCOMPARE(told(album().pages()), pages);

        // The third way out is to cut the blanks, with the same result.
        album().select({5, 6});
        album().insertBlanks();
        album().select({5, 6});
        QVERIFY(album().cut()); // as 削除 does with blank slots
        QCOMPARE(told(album().pages()), pages);
    }

    // Photos that were cut from a folder's album lie in the folder all the same.
    void givesCutPhotosBack() {
        // Slot 1 is given a caption of its own before it is cut, to find out whether the text
        // comes back with the photo.
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        album().select({1});
        album().setCaption(1, true, RichText::fromPlain("自分の説明", {}));
        album().cut();
        QVERIFY(album().slot(1)->PicInfoID == 2);
        // The session says that the folder has changed. Following that must not bring in photo 1
        // again, though the folder still holds it, while it waits to be pasted.
        emit m_main->session.photosChanged(m_folder);
        album().follow();
        QVERIFY(album().slot(1)->PicInfoID == 2); // still out
        // Nothing was pasted, so after closing the photo is in the album again. The 11 other
        // photos and the drawing fill slots 1 to 12, which leaves slot 13 for it.
        QVERIFY(m_editor->close());
        QVERIFY(m_editor->ShowAlbum(id));
        QCOMPARE(album().slot(13)->PicInfoID, 1);
        QCOMPARE(RichText::toPlain(album().slot(13)->CommentRTF), "自分の説明");
    }

    // Another photo in the place of one that went: as many as before.
    void storesWhatItShowsBeforePrinting() {
        // Shown and closed once, so that the album is stored with photos 1 to 12.
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        QVERIFY(m_editor->close());
        // Photo 1 goes to the dustbin and photo 13 comes in. There are 12 photos before and after,
        // so comparing numbers wouldn't reveal the change.
        PhotoFolders::MovePhotos(job(), {1}, -1);
        m_sample->addPhoto(m_folder);
        m_sample->close();
        QVERIFY(m_editor->ShowAlbum(id));
        // The command works from the stored album. ShownPhotos() reads that too, and finds photo
        // 13 there only if the editor has stored first what it shows.
        m_editor->run("IDM_THUMBNAIL");
        QCOMPARE(mdlAlbumMain::ShownPhotos(job(), id), (QList{2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13}));
    }

    void loadsAgainOnlyWhatHasChanged() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        // Counts how often the album announces a change from the save to the end of follow(). The
        // save accounts for one of these, so the result is 0 when work() did nothing that the
        // album shows.
        const auto loadsAfter = [&](const std::function<void()>& work) {
            album().save();
            int changes = 0;
            const auto heard = connect(&album(), &OpenAlbum::changing, this, [&] { ++changes; });
            {
                // The braces end the hand-over before follow() looks for what has changed.
                const JobSession::HandOver lent(m_main->session);
                work();
            }
            album().follow();
            disconnect(heard);
            return changes - 1; // it was saved before
        };
        // Writes by the sample's own connection and closes it again, so the session isn't told of
        // anything.
        const auto rename = [&](const QString& title) {
            m_sample->database().execute("UPDATE tPicInfo SET PicFileTitle = ?", {title});
            m_sample->close();
        };
        QCOMPARE(loadsAfter([] {}), 0);
        QCOMPARE(loadsAfter([&] { rename("転圧"); }), 1);
        // A setting that captions are made from counts like a change in the job: one load for
        // switching it on, one for switching it off.
        QCOMPARE(loadsAfter([] { basRegCtrlEx::SaveAppSetting("Print", "PrtTitle", 1); }), 1);
        QCOMPARE(loadsAfter([] { basRegCtrlEx::SaveAppSetting("Print", "PrtTitle", 0); }), 1);
        // Done before the counting starts. The save inside loadsAfter() must not hide it: the
        // album still has to load once, and the call after that must find nothing new.
        rename("掘削"); // by another program, just before
        QCOMPARE(loadsAfter([] {}), 1);
        QVERIFY(RichText::toPlain(album().slot(1)->CommentRTF).contains("掘削"));
        QCOMPARE(loadsAfter([] {}), 0);
        // The list of pages shows titles of its own and has to be brought up to date along with
        // the captions.
        const auto* list = m_editor->findChild<QListView*>("tvwAlbum");
        QVERIFY(list->model()->index(0, 0).data().toString().contains("掘削"));
    }

    // Cutting a slot leaves a change that isn't stored yet. Then the album is deleted and a new
    // one gets the same ID, so storing by ID alone would write the old photos into the new album.
    void anAlbumThatIsGoneStaysGone() {
        AlbumInfo info;
        info.AlbumName = "台帳";
        const int id = AddAlbum(job(), info);
        mdlAlbumMain::AddPhotosToAlbum(job(), id, {1, 2, 3});
        QVERIFY(m_editor->ShowAlbum(id));
        album().select({1});
        album().cut();
        mdlAlbumMain::DeleteAlbum(job(), id);
        QTest::qWait(1100); // albums are told apart by the second in which they were made
        AlbumInfo next;
        // The test stands on this: if the ID weren't used again, the check on tAlbumPics would
        // prove little.
        QCOMPARE(AddAlbum(job(), next), id);
        QVERIFY(m_editor->close());
        // The new album has no photos and the old one is deleted, so there must be no slot at all
        // in the job.
        QCOMPARE(job().GetConnection().number("SELECT count(*) FROM tAlbumPics"), 0);
    }

    // Another program has the album open, too, and stores it with a blank slot in front.
    void leavesTheWorkOfOthers_data() {
        QTest::addColumn<bool>("isEdited");
        QTest::addColumn<bool>("hears"); // before it saves
        QTest::addColumn<QMessageBox::StandardButton>("answer");
        QTest::addColumn<QString>("stored");
        // Both are beginnings of what told() gives. In the first the other program's blank has
        // pushed photo 1 to slot 2; in the second photo 1 has been moved far back, and photo 2
        // comes first.
        const QString others = "_ 1 2 | 2-1 ", ours = "2 2-1 3 | 4 ";
        QTest::newRow("only looked") << false << false << QMessageBox::Yes << others;
        QTest::newRow("looks on") << false << true << QMessageBox::Yes << others;
        QTest::newRow("ours") << true << false << QMessageBox::Yes << ours;
        QTest::newRow("heard, ours") << true << true << QMessageBox::Yes << ours;
        QTest::newRow("theirs") << true << false << QMessageBox::No << others;
    }
    // What is stored at the end depends on whether the album was edited here, and then on the
    // answer. Hearing of the other program's work before closing makes no difference to that.
    void leavesTheWorkOfOthers() {
        QFETCH(bool, isEdited);
        QFETCH(bool, hears);
        QFETCH(QMessageBox::StandardButton, answer);
        QFETCH(QString, stored);
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        QVERIFY(album().save());
        // The first save gives both sides the same starting point. Moving photo 1 to slot 12 is
        // then the one change that is made here and not stored.
        if (isEdited) {
            album().select({1});
            QVERIFY(album().moveTo(12));
        }
        // A second connection to the same file, as another program would have. The session learns
        // nothing from it by itself.
        ProjectDatabase other(ProjectDatabase::Owner::Library);
        QVERIFY(other.OpenProjectFile(m_sample->databaseFile()));
        CLayouts2 pages = mdlAlbumMain::LoadAlbumData(other, id, album().layouts());
        CLayoutPic blank;
        blank.CommentMode = 0;
        // The slots are laid out again from the first page, with one blank before them, so all the
        // photos move on by one place.
        mdlAlbumMain::FillPages(pages, QList{blank} + pages.allSlots(), album().layouts());
        mdlAlbumMain::SaveAlbumData(other, id, pages);
        if (hears) {
            emit m_main->session.photosChanged(m_folder);
            album().follow();
            // An album without changes here takes over the other one's blank. One with changes
            // keeps its own pages, and the question waits until it is closed.
            QCOMPARE(album().slot(1)->isBlank(), !isEdited);
        }
        m_answer = answer;
        QVERIFY(m_editor->close());
        // One question if there is something to lose, even when the change was heard of before;
        // none for somebody who was just looking.
        QCOMPARE(m_told.size(), int(isEdited));
        // Read by the other connection, which sees what has really reached the file.
        const QString now = told(mdlAlbumMain::LoadAlbumData(other, id, album().layouts()));
        QVERIFY2(now.startsWith(stored), qPrintable(now));
    }

    // A caption is stored with its photo, in the album as the other program has left it.
    void captionsFollowTheirPhotos() {
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        QVERIFY(album().save());
        ProjectDatabase other(ProjectDatabase::Owner::Library);
        QVERIFY(other.OpenProjectFile(m_sample->databaseFile()));
        // Both helpers go through the other connection, so they read and write what is in the
        // file, not what the editor holds.
        const auto stored = [&] { return mdlAlbumMain::LoadAlbumData(other, id, album().layouts()); };
        const auto store = [&](const QList<CLayoutPic>& all) {
            CLayouts2 pages = stored();
            mdlAlbumMain::FillPages(pages, all, album().layouts());
            mdlAlbumMain::SaveAlbumData(other, id, pages);
        };
        QList<CLayoutPic> theirs = stored().allSlots();
        // CommentMode 0 goes with a text of somebody's own, which must not be lost without a word.
        theirs[0].CommentMode = 0;
        theirs[0].CommentRTF = RichText::fromPlain("同僚の説明", CFont());
        // In the file photo 1 now lies in slot 2, while the editor still shows it in slot 1. A
        // caption stored by slot number would land on the blank.
        store(QList{CLayoutPic()} + theirs);
        const Notices::Reader notices;
        album().setCaption(1, true, RichText::fromPlain("手書き", CFont()));
        album().setCaption(2, true, RichText::fromPlain("書き直し", CFont()));
        album().setCaption(2, true, RichText::fromPlain("手書き", CFont()));
        QCOMPARE(m_told, QStringList());
        // Three captions are written, but only one notice comes: for the colleague's text that was
        // replaced. Its words are kept in the details, so the user can still get at them.
        QCOMPARE(notices.told.size(), 1);
        QCOMPARE(notices.told[0].details, QStringList("同僚の説明"));
        const QList<CLayoutPic> all = stored().allSlots();
        // The colleague's blank is still there, and the caption has gone to photo 1 behind it.
        QVERIFY(all[0].isBlank());
        QCOMPARE(all[1].CommentMode, 0);
        QCOMPARE(RichText::toPlain(all[1].CommentRTF), "手書き");
    }

    // In a synced folder the colleague's album comes as another file.
    void showsTheAlbumOfTheFileThatCameInstead() {
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        QVERIFY(album().save());
        const QString theirs = m_sample->folder() + "/theirs";
        // The copy is changed instead of the job's own file, as a sync program would bring it from
        // another machine.
        Database::copyFile(m_sample->databaseFile(), theirs);
        {
            ProjectDatabase other(ProjectDatabase::Owner::Library);
            QVERIFY(other.OpenProjectFile(theirs));
            CLayouts2 pages = mdlAlbumMain::LoadAlbumData(other, id, album().layouts());
            mdlAlbumMain::FillPages(pages, QList{CLayoutPic()} + pages.allSlots(), album().layouts());
            mdlAlbumMain::SaveAlbumData(other, id, pages);
        }
        // Comes after the braces have closed the connection to the copy. The job's file is
        // replaced under the session, which still has the former one open.
        QVERIFY(FileAccess::rename(theirs, m_sample->databaseFile()));
        m_main->session.followOthers();
        // The album has to follow by itself, without follow() being called. There were no changes
        // here, so nothing is asked.
        QTRY_VERIFY(album().slot(1)->isBlank());
        QCOMPARE(m_told, QStringList());
    }

    void whatCantBeSavedStaysOpen() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        album().select({1});
        album().insertBlanks();
        // Without this table under its name the album can't be stored. Renaming it back repairs
        // the job, with nothing lost.
        job().GetConnection().execute("ALTER TABLE tAlbumPage RENAME TO away");
        QVERIFY(!m_editor->close());
        // Printing stores the album first. As that fails, the signal that would start the printing
        // must not come.
        QSignalSpy printed(m_editor.get(), &frmAlbumEdit::AlbumPrint);
        m_editor->run("IDM_PRINT");
        QCOMPARE(printed.size(), 0);
        // One message for the attempt to close and one for the attempt to print.
        QCOMPARE(m_told.size(), 2);
        QVERIFY(album().slot(1)->isBlank());
        job().GetConnection().execute("ALTER TABLE away RENAME TO tAlbumPage");
        // There is no album 99, so showing it fails, yet the open album is stored and closed on
        // the way.
        QVERIFY(!m_editor->ShowAlbum(99)); // saves it, and leaves no empty window behind
        QVERIFY(!album().isOpen() && !m_editor->isVisible());
    }

    // A cell, a field and an album on a full disk: each is told of once, then the user keeps the job open.
    void whatFailedIsNotTriedAgainAtOnce() {
        // Three changes are left open in three places: a blank slot in the album, a title in the
        // photo information and a cell in the table. Closing the session has to try them all.
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        album().select({1});
        album().insertBlanks();
        m_main->folders->select(m_folder);
        m_main->photos->setViewMode(PhotoPane::Details);
        PhotoTable* table = m_main->photos->table();
        // The cell is Place of photo 1, as the last check reads it back; the title in the other
        // window belongs to the same photo.
        table->setCurrentCell(1, table->columnOf(13));
        auto* info = m_main->findChild<frmPicInfo*>();
        info->show();
        QVERIFY(QTest::qWaitForWindowActive(info));
        QTRY_COMPARE(info->photo(), 1);
        type("題名");
        QTest::qWait(50); // the table gets its final size, which would end the edit
        QVERIFY(table->startEdit());
        qobject_cast<QLineEdit*>(table->editor())->insert("No.1");
        job().GetConnection().execute("ALTER TABLE tAlbumPage RENAME TO away");
        // Makes each update of a photo fail, for the title and the cell. In SQLite a temporary
        // trigger belongs to its connection, so the file itself isn't changed by it.
        job().GetConnection().execute("CREATE TEMP TRIGGER full BEFORE UPDATE ON tPicInfo "
                                      "BEGIN SELECT raise(ABORT, 'full'); END");
        // The answer to the question that comes last, whether to close although something couldn't
        // be saved. No keeps the job open, and close() returns false.
        m_answer = QMessageBox::No;
        QVERIFY(!m_main->session.close(false));
        QTest::qWait(50);
        // One message for each of the three changes, and a fourth that asks. A fifth would mean
        // that something was tried again right after it had failed.
        QCOMPARE(m_told.size(), 4);
        QVERIFY(m_told[3].startsWith("保存できなかった変更があります。"));
        // What the user has entered is still there: the blank in the album, and the cell still
        // open for editing.
        QVERIFY(album().slot(1)->isBlank() && table->isEditing());

        job().GetConnection().execute("ALTER TABLE away RENAME TO tAlbumPage");
        job().GetConnection().execute("DROP TRIGGER full");
        // With the obstacles gone the same changes are stored by the second attempt, and no
        // further message comes.
        QVERIFY(m_main->session.close(false));
        QCOMPARE(m_told.size(), 4);
        // Read from the file by a new connection. Title and place together show that both edits
        // have arrived.
        const Database stored = Database::open(m_sample->databaseFile());
        QCOMPARE(stored.text("SELECT PicFileTitle || Place FROM tPicInfo WHERE PicInfoID = 1"), "題名No.1");
    }

    void aFolderTakesItsAlbumsAlong() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        // Stored first, so that there are rows in the three tables for the deletion to clear away.
        QVERIFY(album().save());
        NoProgress progress;
        PhotoFolders::DeleteFolder(job(), m_folder, progress);
        // No follow() here: the open editor has to hear of the folder's end by this signal and
        // close itself.
        emit m_main->session.foldersChanged();
        QTRY_VERIFY(!album().isOpen());
        QVERIFY(!m_editor->isVisible());
        for (const char* table : {"tAlbumInfo", "tAlbumPage", "tAlbumPics"})
            QCOMPARE(job().GetConnection().number(QString("SELECT count(*) FROM %1").arg(table)), 0);
    }

    void pageListHidesAtTheEdge() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        auto* list = m_editor->findChild<QListView*>("tvwAlbum");
        // Handle 1 is the one between the first two widgets; handle 0 of a QSplitter is always
        // hidden.
        QWidget* handle = m_editor->findChild<QSplitter*>("uvsSplitter")->handle(1);
        const int width = list->width();
        QTest::mousePress(handle, Qt::LeftButton);
        // The drag goes in two steps, first within the list's width and then past it, where the
        // list folds away.
        QTest::mouseMove(handle, {-width / 3, 50});
        QTest::mouseMove(handle, {-width, 50});
        QTest::mouseRelease(handle, Qt::LeftButton, {}, {-width, 50});
        // The handle must remain, or there would be nothing left to open the list with. A double
        // click on it brings back the width from before the drag.
        QVERIFY(!list->isVisible() && handle->isVisible());
        QTest::mouseDClick(handle, Qt::LeftButton);
        QVERIFY(list->isVisible());
        QTRY_COMPARE(list->width(), width);
    }

    void listsTheTitlesOfTheOpenJob() {
        // The text of the first row in the list of pages, which holds the titles of the photos on
        // that page.
        const auto firstPage = [this] {
            return m_editor->findChild<QListView*>("tvwAlbum")->model()->index(0, 0).data().toString();
        };
        job().GetConnection().execute("UPDATE tPicInfo SET PicFileTitle = 'この工事'");
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY2(firstPage().contains("この工事"), qPrintable(firstPage()));
        album().select({1});
        // After a photo has gone, the list is made anew and has to look up the titles of the
        // photos that are left.
        QVERIFY(album().remove(OpenAlbum::Removal::ToDustbin));
        QVERIFY2(firstPage().contains("この工事"), qPrintable(firstPage()));
        SampleJob other;
        // m_folder now means a folder of the second job, so the next folderAlbum() makes its album
        // there.
        m_folder = other.addFolder("土工");
        other.addPhoto(m_folder);
        other.database().execute("UPDATE tPicInfo SET PicFileTitle = 'ほかの工事'");
        other.close();
        QVERIFY(m_main->session.open(other.databaseFile()));
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY2(firstPage().contains("ほかの工事"), qPrintable(firstPage()));
        // The second job is a local of this test and ends with it, so the session has to let go of
        // its file before that.
        m_main->session.close(false);
    }

    // Only what was changed in the dialog reaches the slots.
    void takesLooksFromTheirDialog() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        album().select({2});
        // With false as the last argument just the selected slot is changed. Slot 2 now differs
        // from the others in something that the dialog isn't asked to change.
        album().changeStyles([](SlotStyles& styles) { styles.DispMode = 2; }, false);
        const auto open = [this](const char* command, const std::function<void(frmSelectImagePrint6&)>& use) {
            // run() returns when the modal dialog is closed, so what to do in it is queued
            // beforehand. For the same reason the reference to use stays valid until the timer has
            // fired.
            QTimer::singleShot(0, this, [&] {
                auto* dialog = qobject_cast<frmSelectImagePrint6*>(QApplication::activeModalWidget());
                QVERIFY(dialog);
                use(*dialog);
            });
            m_editor->run(command);
        };
        const auto choose = [](QDialog& dialog, const char* list, const char* text) {
            auto* box = dialog.findChild<QComboBox*>(list);
            box->setCurrentText(text);
            // QComboBox emits activated() when a user chooses, not when the text is set by code,
            // so it is sent by hand.
            emit box->activated(box->currentIndex());
        };
        open("ALBUMFILE_PROPERTY", [&](frmSelectImagePrint6& dialog) {
            choose(dialog, "cboPictureBorderStyle", "実線");
            choose(dialog, "cboPictureBorderWidth", "1.20 mm");
            // The border is meant for all slots, though just one is selected.
            dialog.findChild<QRadioButton*>("optAll")->setChecked(true);
            dialog.accept();
        });
        const auto all = [this] { return album().pages().allSlots(); };
        // Widths are kept in thousandths of a millimetre: style 1 times width 1200 gives 1200. A
        // slot without a line would give 0.
        for (const CLayoutPic& slot : all())
            QCOMPARE(slot.BorderStyle * slot.BorderWidth, 1200);
        QCOMPARE(all()[0].DispMode, 0);
        // Slot 2 still has the DispMode that was set before, and slot 1 hasn't taken it over: the
        // dialog passes on the border and nothing else.
        QCOMPARE(all()[1].DispMode, 2);

        // New defaults for all albums; what else was changed is given up.
        open("ALBUMFILE_PROPERTY", [&](frmSelectImagePrint6& dialog) {
            choose(dialog, "cboPictureBorderStyle", "(なし)");
            dialog.findChild<QCheckBox*>("chkRuledStyle")->click();
            // The button for the defaults opens a question on top of the dialog, so the answer is
            // queued before the button is clicked. The double click on the second choice selects
            // and confirms at once.
            QTimer::singleShot(0, this, [] {
                const QWidget* question = QApplication::activeModalWidget();
                QRadioButton* all = question->findChildren<QRadioButton*>()[1];
                all->click();
                QTest::mouseDClick(all, Qt::LeftButton);
            });
            dialog.SetSelectedTab(0);
            dialog.findChild<QPushButton*>("cmdDefault")->click();
            // Rejecting drops the border style chosen above, but not the new default, which was
            // confirmed in the question.
            dialog.reject();
        });
        QCOMPARE(SlotStyles::ofSettings().RuledStyle, 0);
        // RuledStyle is 0 by the new default and BorderStyle is still 1, so the sum is 1. Had the
        // rejected choice of no border come through, it would be 0.
        for (const CLayoutPic& slot : all())
            QCOMPARE(slot.RuledStyle + slot.BorderStyle, 1);
        QVERIFY(album().save());
        QCOMPARE(job().GetConnection().number("SELECT sum(RuledStyle) FROM tAlbumPics"), 0);
        // Settings outlive a test and init() puts back just the layout, so the usual ruled lines
        // are restored here.
        SlotStyles().saveAsSettings(Looks::Lines);

        // Items and fonts of captions, also of texts that photos hold.
        const QString before = all()[0].CommentRTF;
        open("PAGESET_COMMENT", [&](frmSelectImagePrint6& dialog) {
            dialog.findChild<QCheckBox*>("chkTitlePrint")->click();
            dialog.accept();
        });
        // The captions are made anew with the title in them, although the dialog changed a setting
        // and no photo.
        QVERIFY(all()[0].CommentRTF != before);
        QVERIFY(RichText::toPlain(all()[0].CommentRTF).contains("写真タイトル: "));
        basRegCtrlEx::SaveAppSetting("Print", "PrtTitle", 0);
    }

    // Who only has even pages mirrored keeps the layouts of the pages behind.
    void takesLayoutsFromTheirDialog_data() {
        QTest::addColumn<QStringList>("clicks");
        QTest::addColumn<QString>("pages");
        // In the first text the pages from 2 on keep their layout of four; in the second the
        // layout of page 1 has gone through the whole album.
        const QString kept = "1 2 2-1 | 3 4 5 6 | 7 8 9 10 | 11 12",
                      same = "1 2 2-1 | 3 4 5 | 6 7 8 | 9 10 11 | 12";
        const QString mirror = "StyleMirror", behind = "chkAfterPage";
        // Accepting the dialog untouched already gives page 1's layout to the pages behind.
        QTest::newRow("nothing") << QStringList{} << same;
        QTest::newRow("mirrored") << QStringList{mirror} << kept;
        // Clicking the box twice leaves it as it was, but the user has then touched it, and that
        // counts as wanting all pages changed.
        QTest::newRow("mirrored, and all pages") << QStringList{mirror, behind, behind} << same;
    }
    void takesLayoutsFromTheirDialog() {
        QFETCH(QStringList, clicks);
        QFETCH(QString, pages);
        basRegCtrlEx::SaveAppSetting("Print", "StyleMirror", 0);
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        // Pages 2 and after hold four slots, so it can be seen whether the dialog overwrites them.
        album().setLayout(2, {4, {}}, true);
        QTimer::singleShot(0, this, [&] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            for (const QString& name : std::as_const(clicks))
                dialog->findChild<QAbstractButton*>(name)->click();
            dialog->accept();
        });
        m_editor->run("IDM_ALBUM_LAYOUT");
        QCOMPARE(told(album().pages()), pages);
        // Both cases with clicks begin with the mirror button, so mirroring is on exactly when
        // there were any.
        QCOMPARE(album().style().mirrorsEven, !clicks.isEmpty());
        basRegCtrlEx::SaveAppSetting("Print", "StyleMirror", 0);
    }

    // Numbers that a list doesn't have leave it at the program's own.
    void ruledLinesComeBackAsUsual() {
        // Style and row interval are both 0 in the settings when the tab is made.
        SlotStyles none;
        none.RuledStyle = none.RowInterval = 0;
        none.saveAsSettings(Looks::Lines);
        SlotStyleTab tab(Looks::Lines);
        // The settings are put back while the tab exists. It still has to report what it read when
        // it was made.
        SlotStyles().saveAsSettings(Looks::Lines);
        QCOMPARE(tab.styles(), none);
        // Switching the lines on needs a style and an interval, and 0 is neither. The tab then
        // gives the program's own numbers instead of staying at 0.
        tab.findChild<QCheckBox*>("chkRuledStyle")->click();
        QCOMPARE(tab.styles(), SlotStyles());
    }

    // Lines end on paper where they did in the box, at any zoom.
    void captionsBreakAsOnPaper_data() {
        QTest::addColumn<int>("pitch");
        QTest::addColumn<int>("zoom");
        // The pitch is in thousandths of a millimetre, and 0 sets no fixed one. Each pitch is
        // tried at both zooms, which gives four cases.
        for (const int pitch : {0, 5000})
            for (const int zoom : {0, 20})
                QTest::addRow("pitch %d, zoom %d", pitch, zoom) << pitch << zoom;
    }
    void captionsBreakAsOnPaper() {
        QFETCH(int, pitch);
        QFETCH(int, zoom);
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(QTest::qWaitForWindowActive(m_editor.get()));
        album().changeStyles([=](SlotStyles& styles) { styles.RowInterval = pitch; }, true);
        // An empty caption of the user's own, so that the box opens with nothing in it but what is
        // typed here.
        album().setCaption(1, true, {});
        canvas().zoomBy(zoom);
        // The signal opens a text box for slot 1 in the scene and gives it the focus; the next
        // line finds it by that.
        emit canvas().captionWanted(1);
        auto* text = dynamic_cast<QGraphicsTextItem*>(canvas().scene()->focusItem());
        QVERIFY(text);
        // Long enough to wrap several times, with Japanese, Latin letters and figures mixed, since
        // these break by different rules.
        type("施工状況を示す。掘削はバックホウ 0.8m3 によりNo.10+5.0 から (left bank) へ進めた、");
        // From here on the letters are bold, and the tools below make them red and centre the
        // paragraph, so lines of different widths have to agree with the paper as well.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_B, Qt::ControlModifier);
        auto* tools = m_editor->findChild<frmCommentEditTools*>();
        tools->run("FONT_COLOR_RED");
        tools->run("ALIGN_C");
        type("太字の文字 WideLetters と");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        type("次の段落は短いもの");

        // The lines as the box on the screen has broken them, read from its layout before Escape
        // closes it.
        QStringList lines;
        for (QTextBlock block = text->document()->begin(); block.isValid(); block = block.next())
            for (int i = 0; i < block.layout()->lineCount(); ++i) {
                const QTextLine line = block.layout()->lineAt(i);
                lines << block.text().mid(line.textStart(), line.textLength());
            }
        const QRectF room = canvas().captionPlace(1)->letters;
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
        QVERIFY(!canvas().scene()->focusItem());
        const QString rtf = album().slot(1)->CommentRTF;
        QVERIFY(RichText::toPlain(rtf).endsWith("次の段落は短いもの"));
        // Centring, red and bold in RTF: the formatting has gone into the stored text and not just
        // into the box.
        QVERIFY(rtf.contains("\\qc") && rtf.contains("\\red255") && rtf.contains("\\b "));
        // Lays the stored text out as for paper, in the same width. The height is made too large
        // to matter, and the pitch is turned into twips: 5000 * 1440 / 25400 is about 283.
        QCOMPARE(PageText::rich(rtf, {room.width(), 1e6, pitch * 1440 / 25400.0}).lines(), lines);
        // Makes sure that the text really did wrap; with a line or two the comparison above would
        // say little.
        QVERIFY(lines.size() > 5);
        // It is saved at once.
        QCOMPARE(mdlAlbumMain::LoadAlbumData(job(), album().info().AlbumID, album().layouts()),
                 album().pages());
    }

    void captionsOpenAtTheirStart() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(QTest::qWaitForWindowActive(m_editor.get()));
        album().setCaption(1, true, RichText::fromPlain("施工状況", {}));
        emit canvas().captionWanted(1);
        // Lands in front of the text that was there, because the cursor stands at the start when
        // the box opens.
        type("着手前、");
        // A press on the canvas ends the caption and stores it.
        emit canvas().pressed();
        QCOMPARE(RichText::toPlain(album().slot(1)->CommentRTF), "着手前、施工状況");
    }

    void aPressInACaptionBeginsANewSelection() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(QTest::qWaitForWindowActive(m_editor.get()));
        album().setCaption(1, true, RichText::fromPlain("施工状況", {}));
        emit canvas().captionWanted(1);
        const auto* text = dynamic_cast<QGraphicsTextItem*>(canvas().scene()->focusItem());
        QVERIFY(text);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_A, Qt::ControlModifier);
        QVERIFY(text->textCursor().hasSelection());
        // A point on the letters, a little inside the box's corner, turned from the box's own
        // units into the viewport's for the mouse.
        const QPoint letter = canvas().mapFromScene(text->mapToScene(100, 100));
        QTest::mousePress(canvas().viewport(), Qt::LeftButton, {}, letter);
        QVERIFY(!text->textCursor().hasSelection()); // Qt would drag it
        QTest::mouseRelease(canvas().viewport(), Qt::LeftButton, {}, letter);
    }

    // They move closer together as they will on the page, and apart again when words are taken back.
    void linesOfACaptionMakeRoom() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(QTest::qWaitForWindowActive(m_editor.get()));
        // A pitch of 9 mm for all slots, which is 9 * 1440 / 25.4 or about 510 twips to a line.
        album().changeStyles([](SlotStyles& styles) { styles.RowInterval = 9000; }, true);
        album().setCaption(1, true, {});
        emit canvas().captionWanted(1);
        auto* text = dynamic_cast<QGraphicsTextItem*>(canvas().scene()->focusItem());
        QVERIFY(text);
        const QRectF room = canvas().captionPlace(1)->letters;
        const auto height = [=] { return text->document()->documentLayout()->documentSize().height(); };
        const double line = 9 * 1440 / 25.4;
        type("一行目");
        // One line takes exactly its pitch. The box may adjust itself a little after the typing,
        // so the height is waited for.
        QTRY_VERIFY2(std::abs(height() - line) < 10, qPrintable(QString::number(height())));
        // Fifteen lines at 510 twips would need about 7650. They are squeezed until they just fill
        // the room for letters.
        for (int i = 0; i < 14; ++i) {
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
            type("次の行");
        }
        QTRY_VERIFY2(std::abs(height() - room.height()) < 20, qPrintable(QString::number(height())));
        // Takes the typing back step by step until one paragraph is left, where the full pitch has
        // to return.
        while (text->document()->isUndoAvailable() && text->document()->blockCount() > 1)
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Z, Qt::ControlModifier);
        QTRY_VERIFY2(std::abs(height() - line) < 10, qPrintable(QString::number(height())));
        // In Qt a new edit after an undo clears what could be redone. That redo is still possible
        // shows that adjusting the pitch doesn't count as an edit of the text.
        QVERIFY(text->document()->isRedoAvailable());
    }

    // The page on the screen and the page of a PDF are the same picture.
    void showsWhatPrints_data() {
        QTest::addColumn<int>("layout");
        for (const int layout : {1, 2, 3, 4})
            QTest::addRow("layout %d", layout) << layout;
        QTest::newRow("a layout of the user's own") << PageLayouts::UserLayout;
    }
    // Paper that lies across, captions below their photos, and figures in them.
    static CDesignSheet ownLayout() {
        CDesignSheet sheet{.Name = "1sht", .ShtName = "横", .Orientation = 1, .Size = {16840, 11907}};
        for (int i = 0; i < 3; ++i) {
            // Three columns, 5200 apart, start at 800, 6000 and 11200; the last ends at 16000 on
            // paper 16840 wide. Within a column the photo, its caption and its figure stand below
            // each other without touching.
            const int left = 800 + 5200 * i;
            sheet.DPages[0].Photos << CPhotoPrintStyle{left, 900, left + 4800, 4500};
            // The number ties a caption to its photo on the page, counted from 1; the figures
            // below do the same.
            sheet.DPages[0].Coms << CCOMPrintStyle{{left, 4800, left + 4800, 8200}, i + 1};
            sheet.DPages[0].Beens << CBeenPrintStyle{{left + 600, 8500, left + 3800, 10900}, i + 1};
        }
        return sheet;
    }
    void showsWhatPrints() {
        QFETCH(int, layout);
        // Settings left over from elsewhere would add lines or shift the page, so they are set to
        // 0.
        for (const char* line : {"HeaderPrint", "FooterPrint", "StyleBindWidth", "StyleSpread"})
            basRegCtrlEx::SaveAppSetting("Print", line, 0);
        // The folder for the user's layouts may not exist yet, and the file is written into it.
        QDir().mkpath(QFileInfo(PageLayouts::userFile()).path());
        mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), {ownLayout()});
        constexpr int firstDrawing = 2;
        mdlLXDBPicInfoData::SetColumns(job(), 2, {{"FigFileFlags", firstDrawing}});
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        // The built-in layouts go by their number alone; the user's own also needs the key under
        // which it was stored.
        album().setLayout(1, {layout, layout == PageLayouts::UserLayout ? "1sht" : ""}, true);
        album().select({1});
        // Turning, a border and a caption of two lines give the comparison more to find than plain
        // photos would.
        album().turn(1);
        album().changeStyles([](SlotStyles& styles) { styles.BorderStyle = 1; }, false);
        album().setCaption(2, true, RichText::fromPlain("自由な説明\n二行目", {}));
        if (layout == PageLayouts::UserLayout) QCOMPARE(told(album().pages()).left(7), "1 2 2-1");
        // No slot is selected, so no mark of a selection gets into the picture of the screen.
        album().select({});
        // AlbumDocument reads the album from the job, so it has to be stored before it is printed.
        QVERIFY(album().save());

        AlbumDocument document(job(), id);
        PrintSetup setup;
        setup.choosePrinter(Printers::all().last().name);
        setup.fitTo(document.pageSize(1));
        const QTemporaryDir folder;
        setup.file = folder.filePath("album.pdf");
        NoProgress progress;
        QVERIFY(PrintJob(document, setup).run({1}, progress));
        // The PDF is turned into a picture at the resolution of the canvas, so that both pictures
        // have nearly the same size at zoom 1.
        const int dots = canvas().logicalDpiX();
        QProcess::execute("pdftoppm", {"-r", QString::number(dots), "-singlefile", "-png", setup.file,
                                       folder.filePath("page")});
        const QImage printed(folder.filePath("page.png"));
        // Also fails when pdftoppm isn't installed.
        QVERIFY(!printed.isNull());

        m_editor->setWindowState(Qt::WindowNoState);
        m_editor->resize(3000, 2500); // the whole page is in view
        canvas().setSpread(Spread::None);
        // The zoom settles after the window has its size, and the photos are loaded later still.
        // Grabbing sooner would compare a page that isn't finished.
        QTRY_COMPARE(canvas().zoom(), 1.0);
        QTRY_VERIFY(canvas().isComplete());
        const QRect page = canvas().mapFromScene(canvas().sceneRect()).boundingRect();
        QImage shown = canvas().viewport()->grab(page).toImage();
        // The mark of a caption of the user's own isn't printed, nor are the arrows.
        if (const auto caption = canvas().captionPlace(2)) { // where a page holds more than one photo
            // The mark sits just above the caption's top left corner; a white square of 16 by 16
            // dots covers it.
            const QPoint mark = canvas().mapFromScene(caption->box.topLeft()) - page.topLeft();
            QPainter(&shown).fillRect(QRect(mark - QPoint(0, 16), QSize(16, 16)), Qt::white);
        }
        // Rounding can make the two pictures differ by a dot in size, hence the scaling. When they
        // differ too much, both are saved to look at.
        const int most = pictureDifference(shown.scaled(printed.size()), printed);
        if (most > 40) shown.save("shown.png"), printed.save("printed.png");
        QVERIFY2(most <= 40, qPrintable(QString::number(most)));
    }

    // Somebody without the user's layout, or with another one under its key, edits the album.
    void pagesKeepALayoutThatIsMissingHere() {
        // Writes a file with a single layout, its key the same each time. Name, number of photos
        // and width of the boxes are what can tell one layout from another.
        const auto haveLayout = [](const char* name, int photos, int width = 5000) {
            CDesignSheet sheet{.Name = "1sht", .ShtName = name};
            sheet.DPages.first().Photos.resize(photos, {0, 0, width, 5000});
            QDir().mkpath(QFileInfo(PageLayouts::userFile()).path());
            mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), {sheet});
        };
        const int id = folderAlbum();
        // Opens the album anew and is true only if exactly so many messages came, so it checks the
        // silence as well.
        const auto open = [&](int messages) { // how many the user reads
            m_told.clear();
            return m_editor->close() && m_editor->ShowAlbum(id) && m_told.size() == messages;
        };
        haveLayout("橋梁", 1);
        QVERIFY(open(0));
        album().setLayout(1, {PageLayouts::UserLayout, "1sht"}, true);
        const QString pages = told(album().pages());
        // One photo to a page gives 13 pages for the 13 slots.
        QCOMPARE(album().pages().size(), 13);
        QVERIFY(m_editor->close());

        // Now the file has no layout at all. The album opens with its usual three to a page, and
        // the message names the missing layout and how many photos it held.
        mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), {});
        QVERIFY(open(1));
        QVERIFY2(m_told[0].contains("「橋梁」(写真 1 枚)") && m_told[0].contains("5 ページ目"),
                 qPrintable(m_told[0]));
        // Editing and storing the album in this state must not cost it the knowledge of its real
        // layout, which comes back further down.
        album().select({5});
        m_editor->run("IDM_ALBUM_PAGEHEAD");
        QCOMPARE(told(album().pages()), "1 2 2-1 | 3 | 4 5 6 | 7 8 9 | 10 11 12");

        // The key is there again but leads to a layout of another name and with four photos. No
        // means not to use it; the second opening brings a message without asking again.
        haveLayout("護岸", 4);
        m_answer = QMessageBox::No;
        QVERIFY(open(2)); // asked, and told what that means
        QVERIFY(open(1));
        // The album stays at the five pages it has without its layout.
        QCOMPARE(album().pages().size(), 5);
        // Drawing a page on a small picture is enough to learn what the painter would report when
        // printing.
        QImage paper(100, 100, QImage::Format_RGB32);
        QPainter device(&paper);
        PagePainter painter(device);
        AlbumDocument(job(), id).drawPage(painter, 2);
        QVERIFY(painter.problems().join(' ').contains("2 ページ目：ユーザー定義レイアウト「橋梁」"));

        // As soon as the right layout is back, the pages are as they were at first, and nothing is
        // said.
        haveLayout("橋梁", 1);
        QVERIFY(open(0));
        QCOMPARE(told(album().pages()), pages);

        // The number of photos agrees, but neither the name nor the boxes do, so it counts as a
        // foreign layout.
        haveLayout("護岸", 1, 4000); // as many photos, elsewhere
        QVERIFY(open(2));
        // The same name with other boxes is accepted, and below it the same boxes under another
        // name: one of the two is enough.
        haveLayout("橋梁", 1, 4000); // edited, or given another name
        QVERIFY(open(0));
        haveLayout("橋梁上部", 1);
        QVERIFY(open(0));
        // Takes the noted boxes out of the job's options. Then a layout with another name but as
        // many photos is accepted without a question.
        job().RequireConnection().execute( // as older versions have noted it
            "UPDATE tSYSOPTION SET DataSource = json_remove(CAST(DataSource AS TEXT), '$.1.boxes') "
            "WHERE DataType = 102");
        haveLayout("橋梁下部", 1);
        QVERIFY(open(0));
        QCOMPARE(told(album().pages()), pages);

        // This time the answer is Yes: the foreign layout is used, two to a page, and the second
        // opening shows that the answer was kept.
        haveLayout("護岸", 2);
        m_answer = QMessageBox::Yes;
        QVERIFY(open(1));
        QVERIFY(open(0));
        QCOMPARE(told(album().pages()).left(14), "1 2 | 2-1 3 | ");

        // The layout changes under an open album. The pages follow with four to a page, and
        // reopening asks nothing, since the change was made here.
        haveLayout("護岸", 4); // changed by the user himself while the album is open
        emit m_main->session.optionsChanged();
        album().follow();
        QCOMPARE(told(album().pages()).left(12), "1 2 2-1 3 | ");
        QVERIFY(open(0));
        // The file of layouts outlives the test, so it is left without any.
        mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), {});
    }

    // Numbers, and with them the names of files, are used again.
    void showsNoPictureOfTheFileBefore() {
        // Looks at every fourth dot in both directions and wants more than 20 that are almost pure
        // red. It waits for the pictures first, as the new file is loaded after the repaint.
        const auto showsRed = [this] {
            m_editor->repaint();
            if (!QTest::qWaitFor([this] { return canvas().isComplete(); })) return false;
            const QImage shown = canvas().viewport()->grab().toImage();
            int dots = 0;
            for (int y = 0; y < shown.height(); y += 4)
                for (int x = 0; x < shown.width(); x += 4)
                    dots += qRed(shown.pixel(x, y)) > 240 && qGreen(shown.pixel(x, y)) < 20;
            return dots > 20;
        };
        const auto replace = [this] {
            // Comes before the file is written, to let go of pictures of photo 1 that are still
            // held.
            emit m_main->session.photoFilesChanging(1);
            QImage red(64, 48, QImage::Format_RGB32);
            red.fill(Qt::red);
            red.save(job().GetPicFolder() + "/P0000001.JPG");
        };
        const int id = folderAlbum();
        QVERIFY(m_editor->ShowAlbum(id));
        QVERIFY(!showsRed());
        // The file changes while its photo is cut, when no slot shows it. The pasted slot must not
        // bring back the picture from before.
        album().select({1});
        QVERIFY(album().cut());
        replace();
        album().select({1});
        QVERIFY(album().paste(AlbumEdits::Side::Before));
        QVERIFY(showsRed());

        // The same with the album closed, and the other way round: the red file is replaced by an
        // ordinary one.
        QVERIFY(m_editor->close());
        emit m_main->session.photoFilesChanging(1);
        SampleJob::writeJpeg(job().GetPicFolder() + "/P0000001.JPG");
        QVERIFY(m_editor->ShowAlbum(id));
        QVERIFY(!showsRed());
    }

    void theMouseSelects() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        canvas().setSpread(Spread::FirstPlace);
        const auto click = [this](int slot, Qt::KeyboardModifiers modifiers = {}) {
            // Clicks in the middle of the slot's caption, found through the scene, so it holds at
            // any zoom.
            const QRectF letters = canvas().captionPlace(slot)->letters;
            QTest::mouseClick(canvas().viewport(), Qt::LeftButton, modifiers,
                              canvas().mapFromScene(letters.center()));
        };
        click(5);
        click(1, Qt::ControlModifier);
        click(6, Qt::ControlModifier);
        // Clicked in the order 5, 1, 6, but the selection is kept in the order of the slots. The
        // page is that of slot 6, clicked last.
        QCOMPARE(album().selection(), (QList{1, 5, 6}));
        QCOMPARE(canvas().page(), 2);
        click(4);
        // A click without Ctrl replaces the whole selection.
        QCOMPARE(album().selection(), QList{4});
        m_main->setEnabled(false); // as it is while a layout is drawn
        QVERIFY(!m_editor->isEnabled());
        m_main->setEnabled(true);
        // Two steps from slot 4 lead to slot 2, on page 1. PageDown leads from there to page 3.
        QTest::keyClick(&canvas(), Qt::Key_Left);
        QTest::keyClick(&canvas(), Qt::Key_Left);
        QCOMPARE(album().selection(), QList{2});
        QTest::keyClick(&canvas(), Qt::Key_PageDown);
        QCOMPARE(canvas().page(), 3);
        // The margin of the page belongs to no slot, so the click clears the selection.
        QTest::mouseClick(canvas().viewport(), Qt::LeftButton, {}, canvas().mapFromScene(QPointF(50, 50)));
        QCOMPARE(album().selection(), QList<int>());
        // The blank page has no slots: those of the old page 3 now begin on page 4, still with
        // slot 7.
        album().insertBlankPage(3);
        QTest::keyClick(&canvas(), Qt::Key_Right); // from there to the photo behind it
        QCOMPARE(album().selection(), QList{7});
    }

    // The page of the selected photo comes back before anything is done to it.
    void changesWhatIsSeen() {
        // Slot 1 is selected, but page 4 is in view. Each of these commands has to show page 1
        // again, on whichever side of the spread it comes to lie.
        for (const char* command : {"EDIT_CUT", "PICFILE_ROTATE_R", "IDM_ALBUM_BLANKPIC_INS",
                                    "EDIT_PASTECOMMENT", "EDIT_COPYCOMMENT", "IDM_PICINFO"}) {
            QVERIFY(m_editor->ShowAlbum(folderAlbum()));
            // Something for the command that pastes a caption; set in each round, since others put
            // things on the clipboard themselves.
            QGuiApplication::clipboard()->setText("着工前");
            album().select({1});
            canvas().showPage(4);
            m_editor->run(command);
            QVERIFY2(canvas().shownPages().first == 1 || canvas().shownPages().second == 1, command);
            QVERIFY(album().close());
        }
    }

    // Photos that were copied in the list are no text, though their addresses could be one.
    void pastesCellsButNoFiles() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        album().select({1});
        // On the left the text on the clipboard, on the right the caption it gives. Tabs between
        // cells become spaces and the line end behind the row is dropped; in a quoted cell the
        // quotes go, but its inner line break stays.
        const std::pair<QString, QString> cells[] = {
            {"", ""},
            {"右岸", "右岸"},
            {"基準高\t12.500\t12.503\r\n", "基準高 12.500 12.503"},
            {"\"幅 = 1.005\r\n高さ = 0.498\"", "幅 = 1.005\r\n高さ = 0.498"}};
        for (const auto& [text, caption] : cells) {
            // The clipboard takes ownership of the data, so each round needs a new object.
            auto* photos = new QMimeData;
            photos->setUrls({QUrl("file:///photos/P0000001.JPG")});
            if (!text.isEmpty()) photos->setText(text); // of the list
            QGuiApplication::clipboard()->setMimeData(photos);
            const QString before = RichText::toPlain(album().slot(1)->CommentRTF);
            m_editor->run("EDIT_PASTECOMMENT");
            // With addresses alone the caption stays as it was.
            QCOMPARE(RichText::toPlain(album().slot(1)->CommentRTF), text.isEmpty() ? before : caption);
        }
    }

    // However the user turns the pages, what he writes stays with its photo.
    void aCaptionEndsWithItsPage() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(QTest::qWaitForWindowActive(m_editor.get()));
        // One page at a time, so that turning takes the caption's page out of view.
        canvas().setSpread(Spread::None);
        album().setCaption(1, true, {});
        emit canvas().captionWanted(1);
        type("自分の説明");
        canvas().turn(1);
        QCOMPARE(canvas().page(), 2);
        // The tools for the text go with the box, and the text is in slot 1, although page 2 is
        // shown now.
        QVERIFY(m_editor->findChild<frmCommentEditTools*>()->isHidden());
        QCOMPARE(RichText::toPlain(album().slot(1)->CommentRTF), "自分の説明");
    }

    // What others do to the job shows when it has ended.
    void aCaptionOutlastsTheWorkOfOthers() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(QTest::qWaitForWindowActive(m_editor.get()));
        album().setCaption(1, true, {});
        album().select({2});
        // Leaves a change to be stored while the caption is being written, so the album has a
        // reason to save and load of its own accord.
        album().insertBlanks(); // the album soon saves itself, and follows what others have done
        emit canvas().captionWanted(1);
        type("自分の");
        // Photo 13 comes by the sample's own connection, as from a colleague.
        m_sample->addPhoto(m_folder);
        m_sample->close();
        emit m_main->session.idle(); // it looks for their changes
        // Long enough for the album to save itself meanwhile. The typing after it has to reach the
        // same box, with the first words still in it.
        QTest::qWait(10'600);
        type("説明");
        // The photo isn't let in yet, since loading the pages again would disturb the open
        // caption. It comes after Escape.
        QCOMPARE(album().pages().findPhoto(13), std::nullopt);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Escape);
        QCOMPARE(RichText::toPlain(album().slot(1)->CommentRTF), "自分の説明");
        QTRY_VERIFY(album().pages().findPhoto(13));
    }

    // Only another window of the program ends it.
    void aCaptionOutlastsALookIntoAnotherProgram() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(go(m_editor.get()));
        album().setCaption(1, true, {});
        emit canvas().captionWanted(1);
        type("自分の");
        QWindow other; // no widget of the program is active then, as with another one's
        other.show();
        other.requestActivate();
        QTRY_VERIFY(!QApplication::activeWindow());
        // Time for the editor to react wrongly to the loss of the focus.
        QTest::qWait(600);
        QVERIFY(go(m_editor.get()));
        type("説明");
        // Still empty, because the text is in the open box and hasn't been stored.
        QCOMPARE(RichText::toPlain(album().slot(1)->CommentRTF), "");
        // Going to the main window is leaving the editor, so now the caption ends and is stored.
        QVERIFY(go(m_main.get()));
        QTRY_COMPARE(RichText::toPlain(album().slot(1)->CommentRTF), "自分の説明");
    }

    // Its keys would take out the photo.
    void aCaptionThatFollowsKeepsItsKeys() {
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(QTest::qWaitForWindowActive(m_editor.get()));
        const QString before = told(album().pages());
        album().select({1});
        QTest::qWait(10); // the commands know of it
        // While a caption is open this action has to be off, or its shortcut would win over the
        // text box and cut photo 1.
        auto* cut = m_editor->findChild<QAction*>("EDIT_CUT");
        QVERIFY(cut->isEnabled());
        emit canvas().captionWanted(1);
        QTRY_VERIFY(!cut->isEnabled());
        // Sent to the canvas and not to the box: even there these keys must not delete the photo
        // or move the selection.
        for (const Qt::Key key : {Qt::Key_Delete, Qt::Key_A, Qt::Key_Left, Qt::Key_Tab})
            QTest::keyClick(&canvas(), key);
        QTest::keyClick(&canvas(), Qt::Key_X, Qt::ControlModifier);
        QTest::keyClick(&canvas(), Qt::Key_Escape);
        QTest::qWait(10);
        QCOMPARE(told(album().pages()), before);
        // The mode is still 1 and not 0, so none of the keys has turned the caption into a text of
        // the user's own.
        QCOMPARE(album().slot(1)->CommentMode, 1);
        // With the caption closed, the same shortcut works on the photo again, and photo 2 moves
        // up to slot 1.
        QTest::keyClick(&canvas(), Qt::Key_X, Qt::ControlModifier);
        QTRY_COMPARE(album().slot(1)->PicInfoID, 2);
    }

    // The choice offered depends on the folder and on the stored option. A number that isn't known
    // falls back to the folder with those below it, and places that aren't real folders leave just
    // the albums by hand.
    void offersAlbums_data() {
        QTest::addColumn<int>("folder");
        QTest::addColumn<int>("stored");
        QTest::addColumn<QString>("chosen");
        QTest::newRow("folder") << 1 << 0 << "optAlbumFolder";
        QTest::newRow("by hand") << 1 << 2 << "optAlbumOpen";
        QTest::newRow("unknown") << 1 << 7 << "optAlbumAllFolder";
        QTest::newRow("top") << -2 << 0 << "optAlbumOpen";
        QTest::newRow("dustbin") << -1 << 1 << "optAlbumOpen";
    }
    void offersAlbums() {
        QFETCH(int, folder);
        QFETCH(int, stored);
        QFETCH(QString, chosen);
        basRegCtrlEx::SaveAppSetting("Options", "AlbumMode", stored);
        frmSelectAlbumMode dialog(job(), folder, false, nullptr);
        QVERIFY(dialog.findChild<QRadioButton*>(chosen)->isChecked());
        // Real folders have numbers above 0; the top and the dustbin are below.
        QCOMPARE(dialog.findChild<QRadioButton*>("optAlbumFolder")->isEnabled(), folder > 0);
        auto* open = dialog.findChild<QPushButton*>("cmdOpen");
        if (chosen == u"optAlbumOpen") {
            QVERIFY(open->isEnabled()); // to make one
            return;
        }
        // There is no such album yet, so the button makes one, and the ID is 0 until that is done.
        open->click();
        QTRY_VERIFY(dialog.OpenAlbumID() != 0);
        const AlbumInfo made = mdlAlbumMain::GetAlbumInfo(job(), dialog.OpenAlbumID()).value();
        QCOMPARE(made.Mode, chosen == u"optAlbumFolder" ? AlbumMode::Folder : AlbumMode::FolderTree);
        // A second dialog for the same folder has to find the album just made instead of making
        // another.
        frmSelectAlbumMode again(job(), folder, false, nullptr);
        again.findChild<QPushButton*>("cmdOpen")->click();
        QTRY_COMPARE(again.OpenAlbumID(), made.AlbumID);
    }

    // The list shows what the next key is for.
    void aClickLeavesTheKeyboardToTheListOfAlbums() {
        frmSelectAlbumMode modes(job(), m_folder, false, nullptr);
        modes.show();
        QVERIFY(go(&modes));
        // A radio button takes clicks on its mark and text but not on the empty space beside them,
        // so the click goes near the corner and not to the middle.
        QTest::mouseClick(modes.findChild<QRadioButton*>("optAlbumOpen"), Qt::LeftButton, {}, {8, 8});
        QVERIFY(modes.findChild<QWidget*>("lvwList")->hasFocus());

        frmAlbumList albums(job(), nullptr);
        albums.show();
        QVERIFY(go(&albums));
        // The button for a new album opens a modal dialog, and this Enter, queued before the
        // click, accepts it.
        QTimer::singleShot(50, &albums,
                           [] { QTest::keyClick(QApplication::activeModalWidget(), Qt::Key_Return); });
        for (auto* button : albums.findChildren<QPushButton*>())
            if (button->text().startsWith("新規作成")) QTest::mouseClick(button, Qt::LeftButton);
        QTRY_COMPARE(mdlAlbumMain::GetHandPickedAlbumIDs(job()).size(), 1);
        QVERIFY(go(&albums));
        QVERIFY(albums.findChild<QWidget*>("lvwList")->hasFocus()); // Enter opens it
    }

    void photosComeAndGo() {
        AlbumInfo info;
        info.AlbumName = "台帳";
        const int id = AddAlbum(job(), info);
        mdlAlbumMain::AddPhotosToAlbum(job(), id, {1, 3, 4});
        // Photo 7 isn't to be printed and so can't be added further down.
        mdlLXDBPicInfoData::SetColumns(job(), 7, {{"FlagsPrint1", 0}});
        QVERIFY(m_editor->ShowAlbum(id));
        // Of the four, photos 2 and 5 go in from slot 2 on, photo 2 with its drawing. Photo 3 is
        // in the album already and photo 7 isn't printed; one message tells of both.
        m_editor->addPhotos({2, 3, 5, 7}, 2);
        QCOMPARE(told(album().pages()), "1 2 2-1 | 5 3 4");
        QCOMPARE(m_told.size(), 1);
        QVERIFY(m_told[0].contains("いくつかは既に") && m_told[0].contains("1 枚"));
        QVERIFY(m_told[0].contains("[写真情報]")); // where that can be changed
        album().select({2});
        // The drawing leaves with its photo, though just slot 2 was selected.
        QVERIFY(album().remove(OpenAlbum::Removal::FromAlbum));
        QCOMPARE(told(album().pages()), "1 5 3 | 4");
        QCOMPARE(album().addPhotos({2}, 1).added, 1); // it was just taken out
        QVERIFY(m_editor->close());

        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        album().select({1});
        QString question; // names the albums that lose the photo, too
        // Reads the question and then says no, so nothing is deleted by this command.
        QTimer::singleShot(0, [&] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            question = dialog->findChild<QLabel*>()->text();
            dialog->reject();
        });
        m_editor->run("EDIT_DELETE");
        QVERIFY2(question.contains(": 台帳\n"), qPrintable(question));
        // Photo 1 leaves the album but stays in the folder; its FlagsPrint1 is 0 afterwards, which
        // the last line checks.
        QVERIFY(album().remove(OpenAlbum::Removal::FromPrinting));
        album().select({1, 2}); // with its drawing
        QVERIFY(album().remove(OpenAlbum::Removal::ToDustbin));
        // Missing are photo 1, which isn't printed, photo 2, which is in the dustbin, and photo 7,
        // which was switched off at the start.
        QCOMPARE(told(album().pages()), "3 4 5 | 6 8 9 | 10 11 12");
        QCOMPARE(JobFolders::GetFolderPhotoIDs(job().RequireConnection(), -1), QList{2});
        QCOMPARE(mdlLXDBPicInfoData::GetPicInfo(job(), 1).FlagsPrint1, 0);
    }

    // They print behind all that follows them in the photo list.
    void tellsOfPhotosThatComeLate() {
        const int below = JobFolders::Add(job().RequireConnection(), m_folder, "掘削");
        const int elsewhere = JobFolders::Add(job().RequireConnection(), 0, "別");
        // MovePhotos() returns the folders that it has changed, and the session tells of each, as
        // the main window would.
        const auto move = [this](const QList<int>& photos, int folder) {
            for (const int changed : PhotoFolders::MovePhotos(job(), photos, folder))
                emit m_main->session.photosChanged(changed);
            album().follow();
        };
        // The tree's album begins with photos 1 to 3 of the folder and then has 10 to 12 of the
        // one below. The others wait elsewhere.
        move({10, 11, 12}, below);
        move({4, 5, 6, 7, 8, 9}, elsewhere);
        const int id = folderAlbum(AlbumMode::FolderTree);
        const Notices::Reader notices;
        QVERIFY(m_editor->ShowAlbum(id) && m_editor->close());
        // Photo 4 goes to the end of the lower folder, which is the end of the album as well: it
        // has its proper place, and there is nothing to tell.
        move({4}, below);
        QVERIFY(m_editor->ShowAlbum(id) && m_editor->close());
        QCOMPARE(notices.told.size(), 0); // all had their places
        // In the list of photos 5 and 6 stand before those of the lower folder, but the album adds
        // them at its end. That is what the notice is for.
        move({5, 6}, m_folder);
        QVERIFY(m_editor->ShowAlbum(id));
        QCOMPARE(notices.told.size(), 1);
        QVERIFY(notices.told[0].text.startsWith("新しい写真 2 枚を、"));

        move({7, 8}, m_folder); // while it is open
        album().select({1});
        album().insertBlanks();
        move({9}, m_folder);
        // The late ones stand at the end in the order in which they came, and the blank put in
        // between hasn't changed that.
        QCOMPARE(told(album().pages()), "_ 1 2 | 2-1 3 10 | 11 12 4 | 5 6 7 | 8 9");
        QVERIFY(m_editor->close() && m_editor->ShowAlbum(id));
        // One for photos 5 and 6, one for 7 and 8, one for 9. Closing and opening the album again
        // repeats none of them.
        QCOMPARE(notices.told.size(), 3); // each once
        QVERIFY(notices.told[2].text.startsWith("新しい写真 1 枚を、"));
    }

    // One wrong choice in the list of photos, which is put right.
    void aPhotoThatIsPrintedAgainHasItsPlace_data() {
        QTest::addColumn<bool>("byHand");
        QTest::addColumn<bool>("reopens"); // meanwhile
        for (const bool byHand : {false, true})
            for (const bool reopens : {false, true})
                QTest::addRow("by hand %d, reopened %d", byHand, reopens) << byHand << reopens;
    }
    void aPhotoThatIsPrintedAgainHasItsPlace() {
        QFETCH(bool, byHand);
        QFETCH(bool, reopens);
        AlbumInfo picked;
        // Hand-picked or by folder, the album starts with the same 12 photos.
        const int id = byHand ? AddAlbum(job(), picked) : folderAlbum();
        if (byHand) mdlAlbumMain::AddPhotosToAlbum(job(), id, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12});
        QVERIFY(m_editor->ShowAlbum(id));
        // Switches the printing of photo 2 in the job and tells the session, as the list of photos
        // does.
        const auto print = [this](bool on) {
            mdlLXDBPicInfoData::SetColumns(job(), 2, {{"FlagsPrint1", int(on)}});
            emit m_main->session.photoChanged(2);
            album().follow();
        };
        // Two slots are selected, so two blanks go before the first of them. Photo 2 is in slot 4
        // now and gets a caption that has to survive its absence.
        album().select({1, 4});
        album().insertBlanks();
        album().setCaption(4, true, RichText::fromPlain("自分の説明", {}));
        QCOMPARE(told(album().pages()).left(20), "_ _ 1 | 2 2-1 3 | 4 ");
        const CLayouts2 before = album().pages();
        print(false);
        // Both the photo and its drawing have left, and photo 3 has moved up into their place.
        QCOMPARE(told(album().pages()).left(15), "_ _ 1 | 3 4 5 |");
        if (reopens) {
            QVERIFY(m_editor->close());
            QCOMPARE(mdlAlbumMain::GetAlbumInfo(job(), id)->PicCount, 13);
            basRegCtrlEx::SaveAppSetting("Print", "ThumbCols", 1);
            basRegCtrlEx::SaveAppSetting("Print", "ThumbRows", 1);
            // With one picture to a page, the number of pages is the number of photos shown: 11,
            // without photo 2 and without the blanks.
            QCOMPARE(ThumbnailDocument(job(), {ThumbnailSource::Album, id}).pageCount(), 11);
            QVERIFY(m_editor->ShowAlbum(id));
        }
        // Slot 3 is photo 1. Editing and storing the album must not wipe out the place that is
        // kept for photo 2.
        album().setCaption(3, true, {}); // it is edited and stored in between
        QVERIFY(album().save());
        print(true);
        // Photo and drawing stand between photos 1 and 3 again, and not at the end like new ones.
        QCOMPARE(told(album().pages()), told(before));
        QCOMPARE(RichText::toPlain(album().slot(4)->CommentRTF), "自分の説明");
        QVERIFY(album().save());
        QCOMPARE(mdlAlbumMain::LoadAlbumData(job(), id, album().layouts()), album().pages());

        // Now the user takes the photo out in the album itself. That gives up its place, so
        // switching the printing off and on doesn't bring it back there.
        album().select({4});
        QVERIFY(album().remove(byHand ? OpenAlbum::Removal::FromAlbum : OpenAlbum::Removal::FromPrinting));
        print(false);
        print(true); // who has taken it out doesn't get it back there
        QCOMPARE(told(album().pages()).left(15), "_ _ 1 | 3 4 5 |");
    }

    // From the dustbin or another folder.
    void aPhotoThatComesBackHasItsPlace_data() {
        QTest::addColumn<QString>("way");
        QTest::addColumn<bool>("reopens"); // meanwhile
        for (const char* way : {"dustbin", "deleted in the album", "other folder"})
            for (const bool reopens : {false, true})
                QTest::addRow("%s, reopened %d", way, reopens) << way << reopens;
    }
    void aPhotoThatComesBackHasItsPlace() {
        QFETCH(QString, way);
        QFETCH(bool, reopens);
        const int id = folderAlbum();
        // A folder beside the first, which the album doesn't show.
        const int other = JobFolders::Add(job().RequireConnection(), 0, "別", 1);
        const auto tell = [this](const QList<int>& folders) {
            for (const int folder : folders)
                emit m_main->session.photosChanged(folder);
            album().follow();
        };
        QVERIFY(m_editor->ShowAlbum(id));
        // Slot 4 is photo 3. The blank put in front moves it to slot 5, where it is looked for at
        // the end.
        album().setCaption(4, true, RichText::fromPlain("自分の説明", {}));
        album().select({1});
        album().insertBlanks();
        const QString before = told(album().pages());
        QVERIFY(before.startsWith("_ 1 2 | 2-1 3 4 |"));
        if (way == "deleted in the album") {
            // Deleted in the editor, the album knows of it at once. On the other two ways it
            // learns of the move by the session's signals.
            album().select({5});
            QVERIFY(album().remove(OpenAlbum::Removal::ToDustbin));
        } else {
            tell(PhotoFolders::MovePhotos(job(), {3}, way == "dustbin" ? int(mdlLXConst::Dustbin) : other));
        }
        QVERIFY(told(album().pages()).startsWith("_ 1 2 | 2-1 4 5 |"));
        QVERIFY(album().save());
        if (reopens) QVERIFY(m_editor->close());
        QCOMPARE(mdlAlbumMain::GetAlbumInfo(job(), id)->PicCount, 13);
        // Photo 3 isn't shown and so is missing among the 12, though its place is remembered.
        QCOMPARE(mdlAlbumMain::ShownPhotos(job(), id).size(), 11);
        if (reopens) QVERIFY(m_editor->ShowAlbum(id));
        // A photo in the dustbin is restored, without a folder being given; one in another folder
        // is moved back. Both calls return the folders to tell of.
        tell(way == "other folder" ? PhotoFolders::MovePhotos(job(), {3}, m_folder)
                                   : PhotoFolders::RestorePhotos(job(), {3}));
        // The same place and caption, whichever way the photo had gone and whether or not the
        // album was closed meanwhile.
        QCOMPARE(told(album().pages()), before);
        QCOMPARE(RichText::toPlain(album().slot(5)->CommentRTF), "自分の説明");
    }

    // A text of the user's own stays with its drawing, though the drawing's number changes.
    void drawingsKeepTheirCaptionsWhenOneIsDeleted_data() {
        QTest::addColumn<bool>("byColleague");
        QTest::newRow("here") << false;
        QTest::newRow("by a colleague, while the album is changed here") << true;
    }
    void drawingsKeepTheirCaptionsWhenOneIsDeleted() {
        QFETCH(bool, byColleague);
        // Photo 2 now has three drawings, in slots 3, 4 and 5, and the last two get captions of
        // their own.
        m_sample->addDrawing(2, "図2");
        m_sample->addDrawing(2, "図3");
        m_sample->database().execute("UPDATE tPicInfoDra SET DraFilePrint1 = 1");
        m_sample->close();
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        QVERIFY(told(album().pages()).startsWith("1 2 2-1 | 2-2 2-3 3 |"));
        album().setCaption(4, true, RichText::fromPlain("二番目", {}));
        album().setCaption(5, true, RichText::fromPlain("三番目", {}));

        // The first drawing goes, so the others move up by one: 2-2 becomes 2-1 and 2-3 becomes
        // 2-2. Captions kept by number would then be one drawing off.
        const PhotoFiles::Place first{.photo = 2, .part = PhotoFiles::Part::Drawing, .drawing = 1};
        if (byColleague) {
            ProjectDatabase other(ProjectDatabase::Owner::Library);
            QVERIFY(other.OpenProjectFile(m_sample->databaseFile()));
            PhotoFiles::remove(other, first, false);
            // The editor hasn't heard of the deletion when it stores this caption, so it has to
            // bring the new numbers together with its own change.
            album().setCaption(1, true, RichText::fromPlain("一枚目", {}));
        } else {
            QVERIFY(PhotoFileActions::remove(m_main->session, first, true));
        }
        QTRY_VERIFY(told(album().pages()).startsWith("1 2 2-1 | 2-2 3 4 |"));
        // The former second drawing is in slot 3 now and the former third in slot 4, each with its
        // text.
        QCOMPARE(RichText::toPlain(album().slot(3)->CommentRTF), "二番目");
        QCOMPARE(RichText::toPlain(album().slot(4)->CommentRTF), "三番目");
    }

    // Titles typed by keyboard alone, from slot to slot: each stands on its page.
    void describesSlotAfterSlot() {
        constexpr int count = 50;
        for (int photo = 13; photo <= count; ++photo)
            m_sample->addPhoto(m_folder);
        m_sample->close();
        // This editor is opened by the main window itself, so the photo information can move
        // between the two; m_editor stays unused.
        frmAlbumEdit* editor = openFromMain();
        QVERIFY(editor);
        // Photo 5 is selected in the main window, while the editor stands on slot 1. The
        // information has to show the editor's photo.
        m_main->photos->select({5});
        editor->canvas->moveTo(1);
        editor->run("IDM_PICINFO");
        auto* info = m_main->findChild<frmPicInfo*>();
        QVERIFY(go(info));
        QTRY_COMPARE(info->photo(), 1);
        for (int photo = 1; photo <= count; ++photo) {
            QTRY_COMPARE(info->photo(), photo);
            // Selects the old title, so the first letter replaces it. The letters come one by one,
            // as from a keyboard, and go wherever the focus is at that moment.
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_A, Qt::ControlModifier);
            for (const QChar letter : QString("題名%1").arg(photo))
                type(letter);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_F11, Qt::ControlModifier);
            // Behind photo 2 comes its drawing in slot 3, so it takes one more step to get to
            // photo 3.
            if (photo != 2) continue;
            QTRY_COMPARE(editor->album->selection(), QList{3});
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_F11, Qt::ControlModifier);
        }
        QVERIFY(info->servesAlbum());
        const ThumbnailGrid* list = m_main->photos->thumbnails(); // leads back to the photo selected there
        // Photo 5 is still the selected one there. Clicking it must lead the information away from
        // the album all the same, and that stores the title of photo 50.
        QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->itemRect(list->indexOf(5)).center());
        QTRY_COMPARE(info->photo(), 5); // the last one is saved
        info->close();
        editor->album->follow();
        // Looks through all the captions: a title that went to the wrong slot, or letters that
        // were lost on the way, would show here.
        for (const CLayoutPic& slot : editor->album->pages().allSlots())
            if (slot.isPhoto())
                QVERIFY2(RichText::toPlain(slot.CommentRTF).contains(QString("題名%1").arg(slot.PicInfoID)),
                         qPrintable(QString::number(slot.PicInfoID)));
        editor->close();
    }

    // What is typed meanwhile waits for the window that comes up, and would be lost if it went once more.
    void thePhotoInformationComesUpOnce() {
        // Counts how often the window is shown. It returns false, so the events still reach the
        // window.
        struct Shows : QObject {
            bool eventFilter(QObject*, QEvent* event) override {
                number += event->type() == QEvent::Show;
                return false;
            }
            int number = 0;
        } shows;
        frmAlbumEdit* editor = openFromMain();
        QVERIFY(editor);
        auto* info = m_main->findChild<frmPicInfo*>();
        info->installEventFilter(&shows);
        editor->canvas->moveTo(2);
        editor->run("IDM_PICINFO");
        QCOMPARE(info->photo(), 2);
        // A window that was shown, hidden and shown again would count 2, and keys typed in between
        // would be lost.
        QCOMPARE(shows.number, 1);
        m_main->photos->select({5});
        // Changing to the other window's photo shows it once more, now over that window, and just
        // once again.
        m_main->commands.run("IDM_PICINFO"); // over the main window now
        QCOMPARE(info->photo(), 5);
        QCOMPARE(shows.number, 2);
        editor->run("IDM_PICINFO");
        QCOMPARE(info->photo(), 2);
        QCOMPARE(shows.number, 3);
        m_main->commands.run("IDM_PICINFO");
        info->close();
        editor->run("IDM_PICINFO"); // over the editor, though its window was made anew
        // Closing it while it belonged to the main window must not leave it tied there: it has to
        // lie over the editor that called it.
        QCOMPARE(info->windowHandle()->transientParent(), editor->windowHandle());
        editor->close();
    }

    // The photo information changes between the main window and the editor only when the user does.
    void describesThePhotoThatWasChosen() {
        frmAlbumEdit* editor = openFromMain();
        QVERIFY(editor);
        editor->showNormal(); // else it would cover the main window
        auto* info = m_main->findChild<frmPicInfo*>();
        // Slot 7 is photo 6, so the editor and the main window stand on different photos.
        editor->canvas->moveTo(7);
        QVERIFY(go(m_main.get()));
        m_main->photos->select({5});
        m_main->commands.run("IDM_PICINFO");
        QVERIFY(go(info));
        QTRY_COMPARE(info->photo(), 5);
        type("着工前");
        // Enter stores the title, and the album loads its captions again. That reload must not
        // lead the information over to the photo selected in the editor.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QTRY_VERIFY(RichText::toPlain(editor->album->slot(6)->CommentRTF).contains("着工前"));
        QTest::qWait(20);
        QCOMPARE(info->photo(), 5);

        // Now the user goes to the editor and chooses there, so the information follows the album.
        QVERIFY(go(editor));
        editor->canvas->moveTo(1);
        QTRY_COMPARE(info->photo(), 1);
        editor->canvas->moveTo(6); // photo 5, behind a drawing of photo 2
        QTRY_COMPARE(info->photo(), 5);
        QVERIFY(editor->album->remove(OpenAlbum::Removal::ToDustbin));
        // Photo 5 was also the one selected in the main window, where no other is chosen in its
        // place; the information stays with the album.
        QTRY_COMPARE(m_main->photos->selection(), QList<int>());
        QVERIFY(info->servesAlbum());

        QVERIFY(go(m_main.get()));
        m_main->photos->select({6});
        QTRY_COMPARE(info->photo(), 6);
        // Coming back to the editor without choosing anything isn't enough to take the information
        // over, and closing the editor leaves it open on photo 6.
        QVERIFY(go(editor));
        editor->close();
        QVERIFY(info->isVisible());
        QCOMPARE(info->photo(), 6);
    }

    // The main window's page setup leaves the fonts to an open editor.
    void keepsTheFontsToItself() {
        // Counts the tabs of the page setup. The count is written by the timer while the dialog is
        // open, so it is there when run() returns.
        const auto pages = [&] {
            int count = 0;
            QTimer::singleShot(0, this, [&] {
                auto* setup = qobject_cast<QDialog*>(QApplication::activeModalWidget());
                count = setup->findChild<QTabWidget*>()->count();
                setup->reject();
            });
            m_main->commands.run("PAGESET_ALBUM");
            return count;
        };
        QCOMPARE(pages(), 3);
        QVERIFY(m_editor->ShowAlbum(folderAlbum()));
        // One tab fewer, because an album is open in the editor.
        QCOMPARE(pages(), 2);
    }

    // Whatever happens in the main window: what stands on the screen is what is loaded.
    void followsEverything() {
        const int other = JobFolders::Add(job().RequireConnection(), 0, "別");
        AlbumInfo picked;
        picked.AlbumName = "台帳";
        const int byHand = AddAlbum(job(), picked);
        mdlAlbumMain::AddPhotosToAlbum(job(), byHand, {3, 1, 2, 7, 9});
        // Without SEED the variable counts as 0 and the seed is 1, so the usual run takes the same
        // course each time and a failure can be repeated.
        QRandomGenerator random(quint32(qEnvironmentVariableIntValue("SEED")) + 1); // SEED=n: another course
        // Gives a number from 0 to count - 1. A count of 0 is raised to 1 and gives 0, so an empty
        // list needs no care of its own here.
        const auto any = [&](int count) { return int(random.bounded(std::max(1, count))); };
        JobSession& session = m_main->session;
        const QTemporaryDir camera;
        const QString newPhoto = camera.filePath("DSC_0001.JPG");
        SampleJob::writeJpeg(newPhoto);

        // The same course of steps for an album that follows its folders and for one picked by
        // hand.
        for (const int id : {folderAlbum(AlbumMode::FolderTree), byHand}) {
            job().GetConnection().execute("UPDATE tPicInfo SET FlagsPrint1 = 1"); // else nothing may be left
            QVERIFY(m_editor->ShowAlbum(id));
            for (int step = 0; step < 150; ++step) {
                const int count = album().pages().slotCount();
                // Two slots at random, which may be the same one.
                album().select({any(count) + 1, any(count) + 1});
                const QList<int> photos = JobFolders::GetFolderPhotoIDs(job().RequireConnection(), m_folder);
                // 0 when the folder is empty, since value() then gives the default; some of the
                // actions below have to look for that.
                const int photo = photos.value(any(int(photos.size())));
                const int action = any(21);
                switch (action) {
                case 0:
                    album().cut();
                    break;
                case 1:
                    album().paste(AlbumEdits::Side(any(2)));
                    break;
                case 2:
                    album().moveTo(any(count) + 1);
                    break;
                case 3:
                    album().insertBlanks();
                    break;
                case 4:
                    album().removeBlanks();
                    break;
                case 5:
                    album().insertBlankPage(any(3) + 1);
                    break;
                case 6:
                    album().setPageHead(any(2) == 0);
                    break;
                case 7:
                    album().setLayout(any(3) + 1, {any(4) + 1, {}}, any(2) == 0);
                    break;
                case 8:
                    album().setCaption(any(count) + 1, any(2) == 0, RichText::fromPlain("説明", {}));
                    break;
                case 9:
                    album().turn(1);
                    break;
                case 10:
                    album().addPhotos({photo}, any(count) + 1);
                    break;
                case 11:
                    album().reset(OpenAlbum::Reset::OrderOnly, false);
                    break;
                case 12:
                    // Either to the folder that the album doesn't show or to the dustbin.
                    for (const int folder : PhotoFolders::MovePhotos(job(), {photo}, any(2) ? other : -1))
                        emit session.photosChanged(folder);
                    break;
                case 13:
                    // Brings back all that lies in the other folder, so the album doesn't run dry
                    // over the steps.
                    for (const int folder : PhotoFolders::MovePhotos(
                             job(), JobFolders::GetFolderPhotoIDs(job().RequireConnection(), other),
                             m_folder))
                        emit session.photosChanged(folder);
                    break;
                case 14:
                    mdlLXDBPicInfoData::SetItem(job(), photo, PhotoItem::PicFileTitle, QString::number(step));
                    emit session.photoChanged(photo);
                    break;
                case 15:
                    mdlLXDBPicInfoData::SetColumns(job(), photo, {{"FlagsPrint1", any(2)}});
                    emit session.photoChanged(photo);
                    break;
                case 16: {
                    // Deleting is final, unlike the dustbin, so it stops when fewer than six
                    // photos are left.
                    if (photos.size() < 6) break;
                    const DeletedPhotos gone = DeletePhotos(job(), {photo}, false);
                    // The new number 0 says that the photo is gone and has no successor.
                    emit session.photoNumbersChanged({{gone.photos.value(0), 0}});
                    emit session.photosChanged(m_folder);
                    break;
                }
                case 17:
                    JobFolders::Rename(job(), m_folder, QString("土工%1").arg(step));
                    emit session.foldersChanged();
                    emit session.photosChanged(m_folder);
                    break;
                case 18: {
                    if (photo == 0) break;
                    const mdlRenameFiles::Move move{
                        photo, job().GetConnection().nextId("tPicInfo", "PicInfoID") + any(5)};
                    mdlRenameFiles::RenumberPhoto(job(), move);
                    // The new number is told first; the change after it already speaks of the
                    // photo by that number.
                    emit session.photoNumbersChanged({{move.from, move.to}});
                    emit session.photoChanged(move.to);
                    break;
                }
                case 19: {
                    NoProgress progress;
                    PhotoImport::run(job(), {newPhoto}, any(2) ? other : m_folder, PhotoImport::Kind::Photo,
                                     progress);
                    emit session.photosChanged(m_folder);
                    break;
                }
                case 20: {
                    NoProgress progress;
                    // Renumbering all photos needs the file for itself, so the session lends it
                    // out for that time.
                    JobSession::HandOver lent(session);
                    {
                        ProjectDatabase alone(ProjectDatabase::Owner::Library);
                        alone.OpenAlone(lent.file());
                        // Passes the new numbers to the session, so that it can bring its own up
                        // to date. The inner braces then close this connection before end() takes
                        // the file back.
                        lent.renumbered(mdlRenameFiles::RenumberAllPhotos(alone, progress).numbers);
                    }
                    QVERIFY(lent.end());
                    break;
                }
                }
                album().follow();
                const CLayouts2 shown = album().pages();
                // A photo or drawing must not stand in the album twice, whatever has been moved or
                // pasted; blanks may repeat.
                QSet<std::pair<int, int>> seen;
                for (const CLayoutPic& slot : shown.allSlots()) {
                    if (slot.isBlank()) continue;
                    QVERIFY(!seen.contains({slot.PicInfoID, slot.SubID}));
                    seen.insert({slot.PicInfoID, slot.SubID});
                }
                // Slots that are cut and not yet pasted leave the album in between two states, so
                // it isn't stored and compared at this step.
                if (!album().cutSlots().isEmpty()) continue;
                QVERIFY(album().save());
                // Loaded afresh from the job and compared in full, with captions and styles. From
                // the next line on, the rest runs only when a difference was found.
                const CLayouts2 stored = mdlAlbumMain::LoadAlbumData(job(), id, album().layouts());
                if (stored == shown) continue;
                qWarning("action %d, step %d: %s\n but %s", action, step, qPrintable(told(shown)),
                         qPrintable(told(stored)));
                // Narrows the difference down: first the order of the slots, then the place and
                // content of each one, and at last whatever else belongs to the pages.
                QCOMPARE(told(stored), told(shown));
                for (int number = 1; number <= shown.slotCount(); ++number)
                    QVERIFY2(*shown.locate(number) == *stored.locate(number) &&
                                 shown.allSlots()[number - 1] == stored.allSlots()[number - 1],
                             qPrintable(QString::number(number)));
                QVERIFY(stored == shown);
            }
            QVERIFY(m_editor->close());
        }
        // Such changes of order in the photo list come with a question in the main window; the
        // editor must not have asked it.
        QCOMPARE(m_told.filter("写真一覧の写真並び順").size(), 0); // the main window asks that
    }
};

// Gives the program a main() with a QApplication, which the widgets need. As the class is declared
// in a source file, what moc makes of it has to be included below.
QTEST_MAIN(tst_AlbumEditor)
#include "tst_AlbumEditor.moc"
