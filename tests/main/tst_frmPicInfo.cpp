// The photo information window under a user's hands: what he types is in the job, whatever he does next.
#include "CommandBars.h"
#include "FlexGrid.h"
#include "ItemBox.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "KanriPane.h"
#include "Messages.h"
#include "Notices.h"
#include "PictureView.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "Told.h"
#include "basFileIO.h"
#include "basRegCtrlEx.h"
#include "frmPicInfo.h"
#include "mdlKanriGridMain.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"

#include <QAbstractButton>
#include <QAbstractItemView>
#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QSignalSpy>
#include <QTabBar>
#include <QTest>
#include <QTimer>
#include <QWindow>

#include <numeric>

// Plays a user at a real photo information window, with input-method text, key presses and mouse
// events, and then checks what has reached the job's database. Before each test init() builds a
// sample job of 40 photos, opens it through ProjectDatabase and JobSession and puts the window on
// photo 1; cleanup() takes window, session and job down again. show() acts as the photo list,
// which tells the window by follow() what is selected, and signals emitted on the session stand
// for changes made elsewhere. Messages gather in m_told, notices in m_notices, and item() reads
// stored values without asking the window.
class tst_frmPicInfo : public QObject {
    Q_OBJECT

    QStringList m_told;
    // Has to come after m_told: members are initialised in the order of their declaration, and the
    // answers are built from that list.
    Messages::Answers m_answers{agreeing(m_told)};
    // From here to the window each object is built on the one before it, so the implicit
    // destruction in reverse order suits them too.
    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    std::unique_ptr<JobSession> m_session;
    std::unique_ptr<frmPicInfo> m_window;
    // Set anew by init(), because the number comes from the sample job. It serves to rename the
    // folder and to announce changes in it.
    int m_folder = 0;
    Notices::Reader m_notices;

    // Reads from the job's database, not from the widgets, so a match proves that the text was
    // saved and not merely shown.
    QString item(PhotoItem item, int photo = 1) { return mdlLXDBPicInfoData::GetItem(*m_job, photo, item); }
    template <typename Widget = QWidget>
    Widget* field(const char* name) {
        // Looks children up by object name, at any depth. A wrong name or a wrong Widget type
        // gives a null pointer, which the callers don't check.
        return m_window->findChild<Widget*>(name);
    }
    // The text arrives in one event at whatever has the focus, with no key events. Something in
    // the window must therefore have the focus, and shortcuts go through press() instead.
    static void type(const QString& text) {
        QInputMethodEvent event;
        event.setCommitString(text); // as Japanese is typed
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }
    // Looks up the focus afresh for each key, so a Tab or Return that moves the focus decides
    // where the next key goes.
    static void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(QApplication::focusWidget(), key, modifiers);
    }
    // Makes a new window object; on a second call the new one is built before the old one is
    // destroyed. A failing check in a helper like this leaves the helper alone, not the test that
    // called it.
    void openWindow() {
        m_window = std::make_unique<frmPicInfo>(*m_session);
        m_window->show();
        m_window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
        show(1);
    }
    // One line for each notice, in the order told, so that a single comparison covers number,
    // order and wording.
    QString toldTexts() const {
        QStringList texts;
        for (const Notices::Notice& notice : m_notices.told)
            texts << notice.details;
        return texts.join('\n');
    }
    // The list holds photos 1 to 3 here, whatever the job has. A visible window may take the
    // selection over a little later, hence the waiting; for a hidden one the call returns at once,
    // and the photo may not be loaded yet.
    void show(int photo) {
        m_window->follow({1, 2, 3}, {photo}, true);
        if (m_window->isVisible()) QTRY_COMPARE(m_window->photo(), photo);
    }
    // Brings the same window object back with all it remembers, unlike openWindow(), which starts
    // with a fresh one.
    void openAgain() {
        m_window->show();
        m_window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
    }

    // By mouse, as the desktop tells of it: the window decides who gets the keyboard.
    void drag(const QWidget* control, QPoint way, QPoint place = {}) {
        // A null point stands for the middle of the control. QPoint(0, 0) is null as well, so the
        // very corner can't be asked for.
        if (place.isNull()) place = control->rect().center();
        QWindow* window = m_window->windowHandle();
        // The events go to the native window and not to the control, so the place must be in the
        // window's coordinates.
        const QPoint from = control->mapTo(m_window.get(), place);
        QTest::mousePress(window, Qt::LeftButton, {}, from);
        // Without a way there is no move at all: press and release fall on the same point, which
        // makes it a click.
        if (!way.isNull()) QTest::mouseMove(window, from + way);
        QTest::mouseRelease(window, Qt::LeftButton, {}, from + way);
        // Two clicks in quick succession would count as a double click, so each one waits until
        // that time has passed.
        QTest::qWait(QApplication::doubleClickInterval() + 10);
    }
    void click(const QWidget* control, QPoint place = {}) { drag(control, {}, place); }
    // The other window lives until the end of this function. Ours is active again before it goes,
    // so the window sees one loss of activation and one return.
    void lookElsewhere() {
        QWidget other;
        other.show();
        QVERIFY(QTest::qWaitForWindowActive(&other));
        openAgain();
    }
    // Labels that exist but are hidden don't count, so the same call can also prove that a hint is
    // gone.
    bool hasLabel(const QString& words) const {
        return std::ranges::any_of(m_window->findChildren<QLabel*>(), [&](const QLabel* label) {
            return label->isVisible() && label->text().contains(words);
        });
    }
    // Clicks the caption of a field, which opens a modal window of words, and leaves that without
    // choosing anything. The caption is found by its beginning, up to the bracket with the
    // shortcut letter.
    void lookIntoWords(const QString& caption) {
        QTimer user; // leaves them as soon as they are open
        connect(&user, &QTimer::timeout, this, [] {
            if (QWidget* words = QApplication::activeModalWidget()) QTest::keyClick(words, Qt::Key_Escape);
        });
        // Runs before the click, because a modal window may keep click() from returning until it
        // is closed. As long as none is open, the timer does nothing.
        user.start(50);
        for (const auto* label : m_window->findChildren<QLabel*>())
            if (label->text().startsWith(caption + "(&")) click(label);
        openAgain();
    }

    // The whole row of a photo as "column=value", for comparing before and after: a change in a
    // column that the test didn't think of shows up too. Columns whose names end in RTF are left
    // out.
    QStringList record(int photo) const {
        QStringList columns;
        Query row(m_job->RequireConnection(), "SELECT * FROM tPicInfo WHERE PicInfoID = ?", {photo});
        row.next();
        // The row is walked by column number, so columns added to the table later are compared
        // without a change here.
        for (int i = 0; i < row.columnCount(); ++i)
            if (!row.columnName(i).endsWith("RTF")) columns << row.columnName(i) + u'=' + row.text(i);
        return columns;
    }

private slots:
    // Qt Test calls this before each test function. Tests may therefore spoil the job, the
    // settings made here and the window, as the next one starts from new ones.
    void init() {
        // The test object is one and the same for all tests, so what the last one was told must go
        // first.
        m_told.clear();
        m_notices.told.clear();
        m_sample = std::make_unique<SampleJob>();
        m_folder = m_sample->addFolder("土工");
        // They get the numbers 1 to 40, on which describesManyPhotos() relies.
        for (int i = 0; i < 40; ++i)
            m_sample->addPhoto(m_folder);
        // Photo 3 is the one with a drawing. Photos 1 and 2 have none, which the tests of drawings
        // and of pasted pictures need.
        m_sample->addDrawing(3, "平面図");
        // The sample lets go of the file before the job opens it. Tests that write through the
        // sample later close it again in the same way.
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
        m_session = std::make_unique<JobSession>(*m_job);
        // Set each time, because convertsAndTellsSo() switches it to 0. It must be there before
        // the window opens and the first text is converted.
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 1);
        basRegCtrlEx::SaveAppSetting("Options", "GridToRtf", 1);
        openWindow();
    }

    // The order matters: the window was built on the session and the session on the job, so each
    // goes before what it uses. The sample stays until init() replaces it.
    void cleanup() {
        m_window.reset();
        m_session.reset();
        m_job.reset();
    }

    // Title, place, date, table, flags, by the keyboard alone; then to the next photo and back.
    void typesThroughAllFields() {
        // The title has the focus as soon as the window opens; the test touches no mouse and sets
        // no focus.
        QCOMPARE(QApplication::focusWidget(), field("rtfPicFileTitle"));
        press(Qt::Key_A, Qt::ControlModifier);
        type("床掘完了");
        press(Qt::Key_Tab);
        type("No.10+5.0");
        press(Qt::Key_Tab);
        // The date isn't typed but stepped by one key, and still has to be stored as 20250401.
        press(Qt::Key_Up);
        press(Qt::Key_Tab);
        QCOMPARE(QApplication::focusWidget(), field("vfaGrid"));
        // Return goes from cell to cell and from the third column into the next row: 幅, 1002 and
        // 1000 fill the first row, 高さ begins the second.
        for (const char* text : {"幅", "1002", "1000", "高さ"}) {
            type(text);
            press(Qt::Key_Return);
        }
        type("500");
        // The cell with 500 is still open here. Moving on has to close and store it, or the second
        // row would come back without its value.
        press(Qt::Key_F11, Qt::ControlModifier); // next photo
        QTRY_COMPARE(m_window->photo(), 2);
        QCOMPARE(field<ItemBox>("rtfPicFileTitle")->text(), "写真2");
        press(Qt::Key_F10, Qt::ControlModifier);
        QTRY_COMPARE(m_window->photo(), 1);

        QCOMPARE(field<ItemBox>("rtfPicFileTitle")->text(), "床掘完了");
        QCOMPARE(item(PhotoItem::PicFileTitle), "床掘完了");
        QCOMPARE(item(PhotoItem::Place), "No.10+5.0");
        QCOMPARE(item(PhotoItem::ShootDate), "20250401");
        // The members of a row aren't in the order of the columns: 1002 was typed into the second
        // column and is stored as the third member, 1000 the other way round.
        const QList<PicInfo3KanriRow> rows{{"幅", "1000", "1002"}, {"高さ", "", "500"}};
        QVERIFY(mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).KanriRows == rows);
        QVERIFY(m_window->windowTitle().contains("床掘完了"));
    }

    // Every photo came with a title that the program made up. Nobody touches the mouse.
    void closesWithEscape() {
        field("vfaGrid")->setFocus();
        type("幅");
        // Escape has two steps. In an open cell it ends the editing and leaves the window open;
        // elsewhere, as further down, it saves and closes the window.
        press(Qt::Key_Escape); // ends the cell's editing
        QVERIFY(m_window->isVisible());
        field("rtfPicFileTitle")->setFocus();
        press(Qt::Key_A, Qt::ControlModifier);
        type("床掘完了");
        press(Qt::Key_Escape);
        QVERIFY(!m_window->isVisible());
        QCOMPARE(item(PhotoItem::PicFileTitle), "床掘完了");
        m_window->show();
        m_window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
        type("床掘状況"); // in its place
        // Going away and back makes the window load the title again, so the next check sees the
        // stored text and not what is left in the field.
        show(2);
        show(1);
        QCOMPARE(field<ItemBox>("rtfPicFileTitle")->text(), "床掘状況");
    }

    // Walks through all 40 photos with typing and one shortcut for each, without a click or a call
    // to set the focus.
    void describesManyPhotos() {
        QList<int> photos(40);
        std::iota(photos.begin(), photos.end(), 1);
        const auto titleOf = [](int photo) { return QString("側溝据付状況 %1").arg(photo); };
        m_window->follow(photos, {1}, true);
        for (const int photo : photos) {
            QTRY_COMPARE(m_window->photo(), photo);
            // Nothing is selected by the test here. Each title must come up ready to be replaced,
            // otherwise the made-up one would remain beside the new text.
            type(titleOf(photo));
            press(Qt::Key_PageDown, Qt::ControlModifier);
        }
        // After photo 40 there is no next one to go to, so its title may have to wait for the
        // closing. The stored titles are compared after that.
        m_window->close();
        for (const int photo : photos)
            QCOMPARE(item(PhotoItem::PicFileTitle, photo), titleOf(photo));
    }

    // Saving and reloading must not move the cursor, and a click into a field acts differently the
    // first time and the second.
    void keepsThePlaceOfWhoeverWrites() {
        type("床掘");
        press(Qt::Key_Return); // saved
        // The session reports a change of the very photo in which the user is writing. If the
        // reload selected the text or moved the cursor to its start, the result would be 完了 or
        // 完了床掘 instead of 床掘完了.
        emit m_session->photoChanged(1);
        QTest::qWait(20);
        type("完了");
        QCOMPARE(field<ItemBox>("rtfPicFileTitle")->text(), "床掘完了");
        // A click selects the whole text, the next one sets the cursor.
        auto* place = field<ItemBox>("rtfPlace");
        place->setPlainText("No.1");
        // The first click has to leave "No.1" selected, the second nothing.
        for (const char* selected : {"No.1", ""}) {
            QTest::mouseClick(place->viewport(), Qt::LeftButton, {}, {3, 8});
            QCOMPARE(place->textCursor().selectedText(), selected);
            // Without the pause the second click would be taken for a double click, which selects
            // a word.
            QTest::qWait(QApplication::doubleClickInterval() + 10);
        }
    }

    // Whatever he did last by mouse: what he types for the next photo is its title, and nothing else there
    // changes.
    void typesTheNextTitleAfterAnything() {
        // One way of leaving a photo. The words in last don't steer anything; they name the case
        // when its check fails.
        struct Case {
            const char* last;
            std::function<void()> act;
        };
        const Case cases[] = {
            {"a click on 提出する",
             [this] {
                 click(field("chkFlagsXMLExport"), {8, 8});
             }},
            {"a click on 代表写真",
             [this] {
                 click(field("chkKeyFlags"), {8, 8});
             }},
            {"a choice in the list of printing",
             [this] {
                 auto* list = field<QComboBox>("cboPrint");
                 click(list);
                 QTest::keyClick(list->view(), Qt::Key_Down);
                 QTest::keyClick(list->view(), Qt::Key_Return);
                 // Makes sure that the choice was really made, as the case would otherwise pass
                 // without having tested anything.
                 QCOMPARE(list->currentIndex(), 1);
             }},
            {"a picture dragged",
             [this] {
                 drag(m_window->findChild<PictureView*>()->viewport(), {40, 30});
             }},
            {"the tab of another file",
             [this] {
                 auto* tabs = field<QTabBar>("tabPhoto");
                 click(tabs, tabs->tabRect(1).center());
                 click(tabs, tabs->tabRect(0).center());
             }},
            {"words left without a choice", [this] { lookIntoWords("写真タイトル"); }},
            {"half a title, and a look into another window",
             [this] {
                 // End drops the selection, so the letter is added to the title and doesn't
                 // replace it.
                 press(Qt::Key_End);
                 type("左");
                 lookElsewhere();
             }},
            {"the picture clicked, and the window closed",
             [this] {
                 click(m_window->findChild<PictureView*>()->viewport());
                 m_window->close();
             }},
        };
        // The cases go round photos 1 to 3: after 1 and 2 comes 3, and 3 % 3 + 1 gives 1 again.
        // Each case acts on one photo and types into the next.
        for (int photo = 1; const Case& each : cases) {
            show(photo);
            each.act();
            photo = photo % 3 + 1;
            // A photo comes round again after three cases and then already has the title "No 5".
            // Another title is put in first, so that the typing has something to change.
            mdlLXDBPicInfoData::SetItem(*m_job, photo, PhotoItem::PicFileTitle, "IMG_0112");
            // Taken after the action and before the photo is shown. With the title exchanged it is
            // the row that must come out, so a tick or a choice that strays to this photo makes
            // the comparison fail.
            QStringList expected = record(photo);
            expected.replaceInStrings("IMG_0112", "No 5");
            show(photo);
            // One case has closed the window. For the others it is open already and this only
            // makes it active again.
            openAgain();
            type("No 5");
            press(Qt::Key_Return);
            QVERIFY2(record(photo) == expected, each.last);
        }
    }

    // A text that is new to him is replaced by what he types, also after a click; one that he has begun
    // isn't.
    void newTextsAreReplacedAndBegunOnesAreNot() {
        // before tells what happened before the typing and names the case on failure; title is
        // what photo 2 must be called afterwards.
        struct Case {
            const char* before;
            std::function<void()> act;
            const char* title;
        };
        // Clicking selects the whole title and End drops that selection, so 写真2 becomes 写真2左岸 with
        // the cursor behind it.
        const auto begin = [this] {
            click(field("rtfPicFileTitle"), {6, 8});
            press(Qt::Key_End);
            type("左岸");
        };
        // Writes a title past the window and then reports it through the session, as happens when
        // somebody else has changed the photo. The short wait lets the window react.
        const auto replace = [this] {
            mdlLXDBPicInfoData::SetItem(*m_job, m_window->photo(), PhotoItem::PicFileTitle, "他の人の題");
            emit m_session->photoChanged(m_window->photo());
            QTest::qWait(20);
        };
        const Case cases[] = {
            {"the next photo", [] {}, "右"},
            {"the next photo, and a click",
             [this] {
                 click(field("rtfPicFileTitle"), {6, 8});
             },
             "右"},
            {"another's title", replace, "右"},
            {"another's title during a look elsewhere",
             [=, this] {
                 // lookElsewhere() won't do here, since the title has to change while the other
                 // window is still the active one.
                 QWidget other;
                 other.show();
                 QVERIFY(QTest::qWaitForWindowActive(&other));
                 replace();
                 openAgain();
             },
             "右"},
            {"begun, and a look elsewhere", [=, this] { begin(), lookElsewhere(); }, "写真2左岸右"},
            {"begun, and a look into its words", [=, this] { begin(), lookIntoWords("写真タイトル"); },
             "写真2左岸右"},
            {"begun, saved, and a tick",
             [=, this] {
                 begin();
                 // Saving doesn't turn a begun text into a new one: after the tick the next
                 // letters still go to its end.
                 press(Qt::Key_Return);
                 click(field("chkKeyFlags"), {8, 8});
             },
             "写真2左岸右"},
        };
        for (const Case& each : cases) {
            // Photo 2 is left first and its title reset while another photo is shown, so that
            // show(2) loads it anew and no case inherits the text or cursor of the one before.
            show(1);
            mdlLXDBPicInfoData::SetItem(*m_job, 2, PhotoItem::PicFileTitle, "写真2");
            show(2);
            each.act();
            type("右");
            press(Qt::Key_Return);
            QVERIFY2(item(PhotoItem::PicFileTitle, 2) == each.title, each.before);
        }
    }

    // When a save replaces a value that somebody else has stored in the meantime, the user is told
    // the value that was lost.
    void namesTheWordsOfOthersThatWereReplaced() {
        // Writes through a connection of its own and emits no signal, so the window goes on
        // showing the old values and learns of the new ones when it saves.
        Database::open(m_sample->databaseFile())
            .execute("UPDATE tPicInfo SET PicFileTitle = '床掘', ShootDate = '20260503', Place = '左岸'");
        press(Qt::Key_A, Qt::ControlModifier);
        type("着工前");
        field("dtpShootDate")->findChild<QLineEdit*>()->setFocus();
        type("2026/7/1");
        // The title was saved as 着工前 when the focus left it. Replacing that again is no loss to
        // anybody, so it adds no second notice.
        field("rtfPicFileTitle")->setFocus();
        type("完了"); // over his own
        press(Qt::Key_Return);
        QCOMPARE(item(PhotoItem::PicFileTitle) + item(PhotoItem::ShootDate), "完了20260701");
        // One notice for the title and one for the date, which is stored as 20260503 but told as
        // 2026-05-03. The place was changed as well, but nobody typed there, so nothing is said of
        // it.
        QCOMPARE(toldTexts(), "床掘\n2026-05-03");
    }

    // In the midst of a date he looks at a plan in another window. What is there by then is stored.
    void aDateGoesOnAfterALookElsewhere() {
        field("dtpShootDate")->findChild<QLineEdit*>()->setFocus();
        type("2026/7/1");
        QWidget plan;
        plan.show();
        QVERIFY(QTest::qWaitForWindowActive(&plan));
        QCOMPARE(item(PhotoItem::ShootDate), "20260701");
        m_window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
        // The 0 must land right behind the 1, so that 2026/7/1 becomes 2026/7/10. Had saving
        // rewritten the text or moved the cursor, another date would come out.
        type("0");
        press(Qt::Key_Tab);
        QCOMPARE(item(PhotoItem::ShootDate), "20260710");
    }

    // The cell stays open while he looks at another program, and is stored when he goes on in ours.
    void aValueGoesOnAfterAnotherProgram() {
        auto* grid = field<FlexGrid>("vfaGrid");
        grid->setFocus();
        type("ab");
        QWindow other; // no widget of the program is active then, as with another one's
        other.show();
        other.requestActivate();
        // No active window at all is how the program sees a change to another program. The cell
        // must not be closed by that.
        QTRY_VERIFY(!QApplication::activeWindow());
        m_window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
        type("cd");
        QVERIFY(grid->isEditing());
        other.requestActivate();
        QTRY_VERIFY(!QApplication::activeWindow());
        // This one is a widget of our own program and takes the focus, which is the moment for
        // storing. 3 steps are needed: ab, away and back, cd, away again, then here.
        QWidget list;
        list.setFocusPolicy(Qt::StrongFocus);
        list.show();
        QVERIFY(QTest::qWaitForWindowActive(&list));
        const QList<PicInfo3KanriRow> rows{{"abcd"}};
        QVERIFY(mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).KanriRows == rows);
    }

    // A selection that arrives while the session is busy is put off, not dropped.
    void showsWhatWasChosenWhileBusy() {
        {
            // The busy state lasts as long as this object, which is why the block has braces of
            // its own. Nothing calls follow() again after it, so the window must have kept the
            // selection.
            const JobSession::Busy busy(*m_session);
            m_window->follow({1, 2, 3}, {2}, true);
            // Gives the window time to do the wrong thing; without it the next check would hold
            // merely because no event had been handled.
            QTest::qWait(20);
            QCOMPARE(m_window->photo(), 1);
        }
        QTRY_COMPARE(m_window->photo(), 2);
    }

    void fillsTheTable() {
        auto* grid = field<FlexGrid>("vfaGrid");
        grid->setFocus();
        // Offers two words in the first column of every row. Return in the open list takes 幅,
        // which the grid then holds in row 1.
        grid->setChoices(FlexGrid::All, 1, {{"幅", "高さ"}, true});
        press(Qt::Key_Down, Qt::AltModifier);
        QTRY_VERIFY(QApplication::activePopupWidget()); // and stays
        QTest::qWait(20);
        QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), Qt::Key_Return);
        QTRY_VERIFY(!QApplication::activePopupWidget());
        press(Qt::Key_Tab);
        QCOMPARE(grid->text(1, 1), "幅");
        type("1.00056");
        press(Qt::Key_Tab);
        type("１"); // a number is one in any width
        press(Qt::Key_Tab);
        // Tab in the last column goes on to the first one of the next row.
        QCOMPARE(grid->currentRow(), 2);
        // Shown and held values differ: 1.00056 appears as 1.001 and 1 as 1.000. The copy below
        // has to bring the held ones, with the wide １ turned into a plain 1.
        QCOMPARE(grid->shownText(1, 2) + ' ' + grid->shownText(1, 3), "1.001 1.000");
        grid->select({1, 1, 1, 3}); // what was typed is copied and edited
        press(Qt::Key_C, Qt::ControlModifier);
        QCOMPARE(QApplication::clipboard()->text(), "幅\t1.00056\t1");
        grid->setCurrentCell(1, 2);
        press(Qt::Key_F2);
        // F2 opens the cell with its full value and the cursor at the end, so the 7 makes
        // 1.000567. Starting from the shown value would have given 1.0017.
        type("7");
        press(Qt::Key_Tab);
        press(Qt::Key_Tab);
        // The three Tabs go to the third column, to row 2 and out of the table. The empty row lets
        // go of the focus and isn't stored either.
        press(Qt::Key_Tab); // from an empty row to the next field
        QVERIFY(!grid->hasFocus());
        const QList<PicInfo3KanriRow> rows{{"幅", "1", "1.000567"}};
        QVERIFY(mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).KanriRows == rows);
    }

    // Choosing a letter size takes the focus away for a moment. Return must give it back to the
    // field it came from, be that a text or the table.
    void writesOnAfterAnotherLetterSize() {
        const auto lists = m_window->findChildren<QComboBox*>();
        // The list of sizes is found by its tool tip through the projection of find(). When there
        // is none the result is end(), which must not be dereferenced.
        const auto sizes = std::ranges::find(lists, "フォントサイズ", &QWidget::toolTip);
        QVERIFY(sizes != lists.end());
        for (const char* name : {"rtfPicFileTitle", "vfaGrid"}) {
            field(name)->setFocus();
            // The list becomes available for the field that has the focus, perhaps not at once,
            // and a disabled widget can't take the focus.
            QTRY_VERIFY((*sizes)->isEnabled());
            (*sizes)->setFocus();
            QTest::keyClicks(*sizes, "12");
            press(Qt::Key_Return);
            QCOMPARE(QApplication::focusWidget(), field(name));
        }
    }

    // A colleague writes in the same job, and typing overtakes a slow drive.
    void typesOnWhileOthersWrite() {
        auto* grid = field<FlexGrid>("vfaGrid");
        grid->setFocus();
        for (const QString text : {"幅員", "1002", "1000", "高さ"}) {
            type(text.first(1)); // the cell before isn't saved yet
            // Reports a change of the whole job in the middle of a word: 幅 is typed, the reload
            // comes, then 員 follows. A reload that closed the cell or emptied the ones before
            // would break the table compared below.
            emit m_session->photosChanged(mdlLXConst::WholeJob);
            QTest::qWait(20);
            type(text.sliced(1));
            press(Qt::Key_Return);
        }
        QTRY_COMPARE(mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).KanriRows.size(), 2);
        const QList<PicInfo3KanriRow> rows{{"幅員", "1000", "1002"}, {"高さ", "", ""}};
        QVERIFY(mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).KanriRows == rows);

        // Now the stored data really change: another first cell and another folder name. With no
        // cell open the window has to take both over.
        KanriTable table = mdlLXDBPicInfoData::GetPicInfo(*m_job, 1);
        table.KanriRows[0].Komoku = "厚さ";
        mdlLXDBPicInfoData::SetKanriTable(*m_job, 1, table);
        JobFolders::Rename(*m_job, m_folder, "舗装工");
        emit m_session->photosChanged(m_folder);
        QTRY_COMPARE(grid->text(1, 1), "厚さ");
        // The cursor is still where the last Return left it, behind 高さ. Filling the table again
        // must not send it back to the first cell.
        QCOMPARE(grid->currentRow(), 2);
        QCOMPARE(grid->currentColumn(), 2);
        QCOMPARE(field<ItemBox>("rtfFolder(0)")->text(), "舗装工");
    }

    void convertsAndTellsSo() {
        // Overrides what init() has set, as this test needs the notices.
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 0);
        auto* title = field<ItemBox>("rtfPicFileTitle");
        title->setFocus();
        title->selectAll();
        type("測点１２");
        QTextCursor cursor = title->textCursor();
        cursor.setPosition(1, QTextCursor::KeepAnchor);
        // Without KeepAnchor both ends of the selection go to 0. The next step then selects just
        // the first character, 測, and only that turns bold.
        cursor.setPosition(0);
        cursor.setPosition(1, QTextCursor::KeepAnchor);
        QTextCharFormat bold;
        bold.setFontWeight(QFont::Bold);
        cursor.mergeCharFormat(bold);
        // Return saves, and saving converts the wide digits. The text is changed while it carries
        // formatting, which the checks on the RTF are about.
        press(Qt::Key_Return);
        QVERIFY(toldTexts().contains("「１」 を 「1」"));
        QCOMPARE(item(PhotoItem::PicFileTitle), "測点12");
        // What was bold still is, and no more.
        const QString rtf = mdlLXDBPicInfoData::GetItemRTF(*m_job, 1, PhotoItem::PicFileTitle);
        QCOMPARE(RichText::toPlain(rtf), "測点12");
        QVERIFY(RichText::firstFont(rtf).Bold);
        // One end of bold means that it stops once, after 測, and that the converted digits haven't
        // taken it on.
        QCOMPARE(rtf.count("\\b0"), 1);

        // Of a block that is pasted every cell is told, not only the last.
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
        QApplication::clipboard()->setText("ｶﾞｰﾄﾞ\t約２\n幅\t3");
        field("vfaGrid")->setFocus();
        press(Qt::Key_V, Qt::ControlModifier);
        // Both texts sit in the first of the two rows, while the last cell pasted, 3, needs no
        // conversion. A notice that kept the last cell alone would name neither.
        QVERIFY(toldTexts().contains("「２」") && toldTexts().contains("「ｶﾞ」"));
    }

    // Switched off, the notice still tells what got lost, and another spelling the first time.
    void tellsLessWhenSwitchedOff() {
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 1);
        // Types one text into the place, saves it and gives back what was told for it alone,
        // because the older notices are cleared first.
        const auto toldOf = [this](const QString& text) {
            m_notices.told.clear();
            field("rtfPlace")->setFocus();
            field<ItemBox>("rtfPlace")->selectAll();
            type(text);
            press(Qt::Key_Return);
            return toldTexts();
        };
        // These three calls build on each other. A digit of another width goes unmentioned; ㎡ to
        // m2 is told at its first occurrence and no longer in the last call; 囧, which is lost and
        // becomes 〓, is told both times.
        QCOMPARE(toldOf("３"), "");
        QCOMPARE(toldOf("３㎡囧"), "「㎡」 を 「m2」 に変換\n「囧」 を 「〓」 に変換");
        QCOMPARE(toldOf("㎡囧"), "「囧」 を 「〓」 に変換");
    }

    // A caption that was written for an album stays as it is: whoever corrects the photo hears which one.
    void tellsOfOldWordsInAlbums() {
        // Replaces a whole field the way a user would and saves it. Both the title and the place
        // go through it.
        const auto write = [this](const char* name, const QString& text) {
            QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
            field(name)->setFocus();
            field<ItemBox>(name)->selectAll();
            type(text);
            press(Qt::Key_Return);
        };
        write("rtfPlace", "No.6");
        m_sample->addAlbum("中間検査", {1, 2});
        // There is no WHERE, so this must run while 中間検査 is the only album. Its pictures get a
        // caption of their own, in which the place No.6 occurs.
        m_sample->database().execute("UPDATE tAlbumPics SET CommentMode = 0, CommentRTF = ?",
                                     {RichText::fromPlain("全景\r\nNo.6 付近", CFont())});
        m_sample->addAlbum("提出用", {1}); // this one follows
        // Mode 1 marks a caption that follows the photo. Such an album has no old words to
        // correct, so it mustn't be named.
        m_sample->database().execute("UPDATE tAlbumPics SET CommentMode = 1 WHERE AlbumID = 2");
        m_sample->close();
        write("rtfPicFileTitle", "着手前");
        write("rtfPlace", "No.7");
        // The title has changed as well, but the caption doesn't contain the old one. What remains
        // is the single notice for No.6, which became No.7.
        QCOMPARE(toldTexts(), "中間検査");

        // The old words may be a part of the new ones.
        m_notices.told.clear();
        m_sample->addAlbum("最終検査", {1});
        // Album 1 still says No.7, album 3 already No.7+5. The new place contains the old one, so
        // looking for No.7 alone would find both; album 3 is up to date and must not be told.
        for (const auto& [album, place] : {std::pair(1, "No.7"), std::pair(3, "No.7+5")})
            m_sample->database().execute(
                "UPDATE tAlbumPics SET CommentMode = 0, CommentRTF = ? WHERE AlbumID = ?",
                {RichText::fromPlain(place, CFont()), album});
        m_sample->close();
        write("rtfPlace", "No.7+5");
        QCOMPARE(toldTexts(), "中間検査");
    }

    void breaksLinesAndSaves() {
        // enterBreaks says which of Return and Ctrl+Return breaks the line in this field; the
        // other one saves. The two lines come back from the database joined by \r\n.
        const auto lines = [this](const char* name, PhotoItem saved, bool enterBreaks) {
            auto* box = field<ItemBox>(name);
            box->setFocus();
            box->selectAll();
            type("a");
            press(Qt::Key_Return, enterBreaks ? Qt::NoModifier : Qt::ControlModifier);
            type("b");
            // Nothing has been saved since the b was typed. Without this check a field that saves
            // by itself would pass too.
            QVERIFY(item(saved) != "a\r\nb");
            press(Qt::Key_Return, enterBreaks ? Qt::ControlModifier : Qt::NoModifier);
            QCOMPARE(item(saved), "a\r\nb");
        };
        lines("rtfPlace", PhotoItem::Place, false);
        // The text of the values must be in front before it can take the focus. In it the two keys
        // have changed places.
        field<QTabBar>("tabKanriTabs")->setCurrentIndex(KanriPane::Text);
        lines("rtfKanri", PhotoItem::KanriText, true);

        // The classification waits for the whole photo.
        auto* folder = field<ItemBox>("rtfFolder(2)");
        folder->setFocus();
        type("掘削工");
        press(Qt::Key_Tab);
        // Leaving the field with Tab, which is enough to save a title, doesn't store a folder
        // name. That happens when the photo is left or the window closes.
        QCOMPARE(item(PhotoItem::Folder3), "");
        m_window->close();
        QCOMPARE(item(PhotoItem::Folder3), "掘削工");
    }

    // A failed save must cost nothing: the window stays at the photo, keeps the text, refuses to
    // close and saves as soon as it can.
    void keepsWhatCannotBeSavedYet() {
        // Must listen before the selection changes, or the signal that sends the list back to
        // photo 1 would be missed.
        QSignalSpy chosen(m_window.get(), &frmPicInfo::photoChosen);
        auto* title = field<ItemBox>("rtfPicFileTitle");
        title->setFocus();
        title->selectAll();
        type("大事な題名");
        // Makes every update of tPicInfo fail as on a full disk. A temporary trigger belongs to
        // the connection that creates it, so it has to be created on the job's own one.
        m_job->RequireConnection().execute("CREATE TEMP TRIGGER full BEFORE UPDATE ON tPicInfo BEGIN "
                                           "SELECT RAISE(ABORT, 'disk is full'); END");
        m_window->follow({1, 2, 3}, {2}, true);
        QTRY_COMPARE(chosen.size(), 1); // the list goes back to it
        QCOMPARE(m_window->photo(), 1);
        QCOMPARE(title->text(), "大事な題名");
        QVERIFY(!m_told.isEmpty());
        QVERIFY(!m_window->close());

        m_job->RequireConnection().execute("DROP TRIGGER full");
        // With the trigger gone the session announces its closing. The window has to use that last
        // chance, as the text is still in the field.
        emit m_session->closing();
        QCOMPARE(item(PhotoItem::PicFileTitle), "大事な題名");
    }

    void leavesTheNextJobAlone() {
        // Its photo gets the number 1, the same as the one being edited. A late save would
        // therefore hit a real row of the wrong job.
        SampleJob next;
        next.addPhoto(next.addFolder("土工"), "着工前");
        next.close();
        auto* title = field<ItemBox>("rtfPicFileTitle");
        title->setFocus();
        type("床掘");
        m_job->RequireConnection().execute("CREATE TEMP TRIGGER full BEFORE UPDATE ON tPicInfo BEGIN "
                                           "SELECT RAISE(ABORT, 'disk is full'); END");
        // Succeeds although the title can't be saved, since the answers agree to losing it.
        QVERIFY(m_session->open(next.databaseFile()));
        QCOMPARE(m_told.size(), 2); // why it can't be saved, and whether it may be lost
        QTRY_VERIFY(!m_window->isVisible());
        // m_job now reads from the next job. Its photo 1 still has its own title, so 床掘 wasn't
        // carried over.
        QCOMPARE(item(PhotoItem::PicFileTitle), "着工前");

        // Its drive is pulled out. Nothing was typed.
        m_told.clear();
        m_window->show();
        show(1);
        // Cutting the file to nothing makes the open job unreadable. Changing jobs must still
        // work, and with nothing typed there is nothing to ask or report.
        QVERIFY(QFile::resize(next.databaseFile(), 0));
        QVERIFY(m_session->open(m_sample->databaseFile()));
        QCOMPARE(m_told, QStringList());
    }

    void locksWhatCannotBeChanged() {
        m_sample->addManagementValues(1, {{"幅", "1000", "1002"}});
        m_sample->close();
        // The file is released first, then made read-only and opened again, so that the session
        // meets it as one that can't be written.
        QVERIFY(m_session->close(false));
        QVERIFY(QFile::setPermissions(m_sample->databaseFile(), QFile::ReadOwner));
        QVERIFY(m_session->open(m_sample->databaseFile()));
        openWindow();
        auto* grid = field<FlexGrid>("vfaGrid");
        grid->setFocus();
        // Tries three ways of changing the cell: typing, pasting and deleting. None may open an
        // editor or, as the last check of this test shows, raise a message.
        type("高さ");
        QApplication::clipboard()->setText("高さ");
        press(Qt::Key_V, Qt::ControlModifier);
        press(Qt::Key_Delete);
        QVERIFY(!grid->isEditing());
        press(Qt::Key_C, Qt::ControlModifier);
        // The clipboard held 高さ until now. Getting 幅 proves that copying still works and also that
        // the cell kept its value.
        QCOMPARE(QApplication::clipboard()->text(), "幅");
        field<QTabBar>("tabKanriTabs")->setCurrentIndex(KanriPane::Text); // doesn't copy the table
        for (const char* name : {"rtfKanri", "rtfPicFileTitle"}) {
            auto* box = field<ItemBox>(name);
            // Read-only but not disabled, so the text can still be selected and copied.
            QVERIFY(box->isEnabled() && box->isReadOnly());
        }
        QCOMPARE(field<ItemBox>("rtfKanri")->text(), "");
        QCOMPARE(m_told, QStringList());
    }

    // Older programs have left gaps in the numbers of drawings.
    void keepsWhatIsWrittenForDrawings() {
        // The window saves through this same connection, which lets the temporary trigger below
        // reach it.
        const Database& job = m_job->RequireConnection();
        // The only drawing gets the number 3. It must still appear on the first tab for drawings,
        // index 2, and be saved from there.
        job.execute("UPDATE tPicInfoDra SET ViewNo = 3");
        show(3);
        auto* tabs = field<QTabBar>("tabPhoto");
        auto* title = field<ItemBox>("rtfDraFileTitle");
        // Leaves the text unsaved with the focus in the field, so that whatever comes next has to
        // deal with it.
        const auto write = [&](const char* text) {
            tabs->setCurrentIndex(2);
            title->setFocus();
            title->selectAll();
            type(text);
        };
        write("断面図");
        job.execute("CREATE TEMP TRIGGER full BEFORE UPDATE ON tPicInfoDra BEGIN "
                    "SELECT RAISE(ABORT, 'disk is full'); END");
        tabs->setCurrentIndex(0);
        // The change of tab is taken back when the save fails, since the title would otherwise
        // vanish from sight while it isn't stored.
        QCOMPARE(tabs->currentIndex(), 2);
        QCOMPARE(title->text(), "断面図");
        job.execute("DROP TRIGGER full");
        tabs->setCurrentIndex(0);
        QCOMPARE(tabs->currentIndex(), 0);
        QCOMPARE(item(PhotoItem::DraFileTitle, 3), "断面図");

        write("縦断図");
        job.execute("DELETE FROM tPicInfoDra"); // another program did
        show(2);
        // The first message came from the failed save, the second from this one, for which there
        // is no row any more. It has to quote the words, as they exist nowhere else now.
        QCOMPARE(m_told.size(), 2);
        QVERIFY(m_told.last().contains("縦断図"));
    }

    // A photo without a drawing is passed: what is typed there presses no button.
    void namesDrawingsOneAfterAnother() {
        show(3);
        field<QTabBar>("tabPhoto")->setCurrentIndex(2);
        field("rtfDraFileTitle")->setFocus();
        press(Qt::Key_PageUp, Qt::ControlModifier);
        QTRY_COMPARE(m_window->photo(), 2);
        // Photo 2 has no drawing and so no field for its title. If the focus fell on a button
        // instead, a space typed there would press it.
        QVERIFY(!qobject_cast<QAbstractButton*>(QApplication::focusWidget()));
        press(Qt::Key_PageDown, Qt::ControlModifier);
        QTRY_COMPARE(m_window->photo(), 3);
        // Back at photo 3 the tab and the field of the drawing are in use again, without a click.
        type("断面図");
        // Changing the tab saves the title of the drawing and hands the focus to that of the
        // photo, so the next text lands there.
        field<QTabBar>("tabPhoto")->setCurrentIndex(0);
        type("床掘完了");
        m_window->close();
        QCOMPARE(item(PhotoItem::DraFileTitle, 3), "断面図");
        QCOMPARE(item(PhotoItem::PicFileTitle, 3), "床掘完了");
    }

    // Text for a photo that no longer exists can't be stored, so the message has to contain it and
    // the user can use it elsewhere.
    void tellsWhatWasTypedForAPhotoThatIsGone() {
        field<ItemBox>("rtfPicFileTitle")->setFocus();
        type("側溝据付");
        // Pairs an old number with its new one; the 0 means that photo 1 is gone.
        emit m_session->photoNumbersChanged({{1, 0}});
        QTRY_COMPARE(m_told.size(), 1);
        QVERIFY(m_told.first().contains("側溝据付"));

        show(2); // and when he goes on before the window has heard of it
        type("側溝完了");
        // No signal follows, so the window finds out when it tries to save. It still goes on to
        // photo 3 and isn't held back as by a failed write.
        m_job->GetConnection().execute("DELETE FROM tPicInfo WHERE PicInfoID = 2");
        press(Qt::Key_F11, Qt::ControlModifier);
        QTRY_COMPARE(m_window->photo(), 3);
        QTRY_COMPARE(m_told.size(), 2);
        QVERIFY(m_told.last().contains("側溝完了"));
    }

    void writesNothingUnchanged() {
        QSignalSpy changed(m_session.get(), &JobSession::photoChanged);
        // Enough Tabs to pass through many fields, each of which is entered and left without
        // typing. Leaving one must not count as a change.
        for (int i = 0; i < 30; ++i)
            press(Qt::Key_Tab);
        show(2);
        show(1);
        QCOMPARE(changed.size(), 0);
        field<QCheckBox>("chkKeyFlags")->click();
        QCOMPARE(item(PhotoItem::KeyFlags), "1");
        // Entry 3 of the list is stored in two flags, 0 and 1, but reported as one change.
        // Together with the tick that makes two signals.
        field<QComboBox>("cboPrint")->setCurrentIndex(3);
        const PicInfo3 photo = mdlLXDBPicInfoData::GetPicInfo(*m_job, 1);
        QCOMPARE(photo.FlagsPrint1, 0);
        QCOMPARE(photo.FlagsPrint2, 1);
        QCOMPARE(changed.size(), 2);
    }

    // Cells that are copied in the list bring a text only. What is typed into the table beside one isn't
    // printed.
    void showsValuesThatAreOnlyAText() {
        const auto* tabs = field<QTabBar>("tabKanriTabs");
        auto* grid = field<FlexGrid>("vfaGrid");
        const QString words = "継手は右の写真のとおり";
        // Stores a text without touching the rows of the table, then reports the photo as changed.
        const auto paste = [this](int photo, const QString& text) {
            mdlLXDBPicInfoData::SetItem(*m_job, photo, PhotoItem::KanriText, text);
            emit m_session->photoChanged(photo);
        };
        m_sample->addManagementValues(3, {{"幅", "1000", "1002"}});
        m_sample->close();
        paste(2, words);
        show(2);
        // Photo 2 has words and no rows, so the text comes to the front. Photo 1 has neither at
        // this point and shows the table.
        QCOMPARE(tabs->currentIndex(), KanriPane::Text);
        show(1);
        QCOMPARE(tabs->currentIndex(), KanriPane::Table);
        paste(1, words);
        QTRY_COMPARE(tabs->currentIndex(), KanriPane::Text);
        show(3);
        QCOMPARE(tabs->currentIndex(), KanriPane::Table);
        paste(3, "幅 = 1.005(1.000)");
        // Photo 3 has rows as well as a text that differs from them. The table stays in front, and
        // a hint says that the text is what gets printed.
        QTRY_COMPARE(field<ItemBox>("rtfKanri")->text(), "幅 = 1.005(1.000)");
        QCOMPARE(tabs->currentIndex(), KanriPane::Table);
        QVERIFY(hasLabel("印刷と提出には、施工管理値(文字)の内容が使われます。"));

        // Who types values from photo to photo goes on in the table.
        grid->setFocus();
        show(2);
        // Earlier the same photo brought the text to the front. With the focus in the table the
        // window leaves it there, so the typing isn't interrupted.
        QVERIFY(grid->hasFocus());
        KanriTable copied{{{"幅", "1", "1.005"}, {"高さ", "2", "2"}}}; // of another photo
        // The text is made from a table, so it can be read back into rows: photo 1 shows both of
        // them although only a text was stored for it.
        paste(1, mdlKanriGridMain::ConvertGridToText(copied));
        show(1);
        QVERIFY(grid->hasFocus());
        QCOMPARE(grid->text(2, 1), "高さ");
        type("厚さ");
        press(Qt::Key_Return);
        copied.KanriRows[0].Komoku = "厚さ";
        // The rows had come from the text, so an edit in the table is written to both, and the row
        // that wasn't touched is stored as well.
        QTRY_COMPARE(item(PhotoItem::KanriText), mdlKanriGridMain::ConvertGridToText(copied));
        QCOMPARE(mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).KanriRows.size(), 2);

        // Its rows stay when he has written another text before he goes on in them.
        paste(2, mdlKanriGridMain::ConvertGridToText(copied));
        show(2);
        // The focus stays in the table while the text below it is exchanged for words that can't
        // be read as rows. The rows already on show must survive this.
        field<ItemBox>("rtfKanri")->replace(words);
        QVERIFY(field<ItemBox>("rtfKanri")->save());
        type("幅");
        press(Qt::Key_Return);
        QTRY_COMPARE(mdlLXDBPicInfoData::GetPicInfo(*m_job, 2).KanriRows.size(), 2);
        QCOMPARE(m_told, QStringList());
    }

    void aRowOfTheTableIsOneLine() {
        // In quotes a line break belongs to the cell and becomes a space. Neither it nor the break
        // at the very end may begin a second row.
        QApplication::clipboard()->setText("\"幅\n左岸\"\t1.5\n");
        field("vfaGrid")->setFocus();
        press(Qt::Key_V, Qt::ControlModifier);
        QCOMPARE(field<FlexGrid>("vfaGrid")->text(1, 1), "幅 左岸");
        QCOMPARE(field<FlexGrid>("vfaGrid")->text(2, 1), "");
    }

    // 30 rows from a spreadsheet, into the text, and back into the table.
    void takesTablesOver() {
        QString text;
        for (int i = 1; i <= 30; ++i)
            text += QString("No.%1\t%2.0005\t2\n").arg(i).arg(i);
        QApplication::clipboard()->setText(text);
        field("vfaGrid")->setFocus();
        press(Qt::Key_V, Qt::ControlModifier);
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvert", 0); // texts aren't cut then
        // Showing the text copies the table into it. The setting above must be off by then,
        // because 30 lines would otherwise be cut.
        field<QTabBar>("tabKanriTabs")->setCurrentIndex(KanriPane::Text);
        const QStringList lines = item(PhotoItem::KanriText).split("\r\n");
        QCOMPARE(lines.value(1), "No.2  =  2.001(2.000)");
        QCOMPARE(lines.size(), 30);

        auto* box = field<ItemBox>("rtfKanri");
        box->setFocus();
        box->selectAll();
        type("幅 = 5(6)");
        m_window->atbMain->setVisible("RTF2GRID", true);
        m_window->findChild<KanriPane*>()->copyTextToTable();
        QCOMPARE(m_told.size(), 1);
        // Back again, 5 goes to the third member and the 6 from the brackets to the second. The
        // one line replaces all 30 rows, after one question.
        const QList<PicInfo3KanriRow> rows{{"幅", "6", "5"}};
        QVERIFY(mdlLXDBPicInfoData::GetPicInfo(*m_job, 1).KanriRows == rows);
        // init() doesn't set this option, so it has to be put back here for the tests that follow.
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvert", 1);
    }

    // Half a value would be a wrong one: the text stays as it was until it has room for the table again.
    void keepsTheTextThatATableOutgrows() {
        auto* grid = field<FlexGrid>("vfaGrid");
        auto* pane = m_window->findChild<KanriPane*>();
        const auto paste = [&](int row, const QString& text) {
            QApplication::clipboard()->setText(text);
            grid->setFocus();
            grid->setCurrentCell(row, 1);
            press(Qt::Key_V, Qt::ControlModifier);
            // Waits until the pasted rows are saved, because the text is brought up to date along
            // with them.
            QTRY_VERIFY(!pane->isEdited());
        };
        const QString seventh = "コンクリート工7\t1000.001\t1000.002\n";
        for (int row = 1; row <= 6; ++row)
            paste(row, QString(seventh).replace('7', QString::number(row)));
        pane->copyTableToText();
        const QString text = item(PhotoItem::KanriText);
        // Six lines have five breaks between them; the text has room for these six rows.
        QCOMPARE(text.count("\r\n"), 5);
        m_told.clear();

        paste(7, seventh);
        // The seventh row is in the table but would make the text too long. It keeps its six
        // complete lines, and a label says why.
        QCOMPARE(item(PhotoItem::KanriText), text);
        QVERIFY(hasLabel("長すぎる"));
        // Seven short rows pasted from row 1 on cover the long ones. Now they fit, so the text
        // follows the table again and the label goes.
        paste(1, QString("幅\t1\t2\n").repeated(7));
        QVERIFY2(item(PhotoItem::KanriText).count("幅 = 1(2)") == 7, qPrintable(item(PhotoItem::KanriText)));
        QVERIFY(!hasLabel("長すぎる"));
        QCOMPARE(m_told, QStringList());
    }

    // A picture comes from the clipboard into the empty tab behind the drawings, and goes again.
    void picturesComeAndGo() {
        QImage picture(30, 20, QImage::Format_RGB32);
        picture.fill(Qt::red);
        QApplication::clipboard()->setImage(picture);
        const auto photo = [this] { return mdlLXDBPicInfoData::GetPicInfo(*m_job, 1); };
        // The tab decides what a pasted picture becomes: on 0 it is the photo itself, on 2 the
        // first drawing.
        const auto paste = [&](int tab) {
            field<QTabBar>("tabPhoto")->setCurrentIndex(tab);
            m_window->findChild<PictureView*>()->setFocus();
            press(Qt::Key_V, Qt::ControlModifier);
        };
        paste(2);
        QTRY_COMPARE(photo().DraFiles.size(), 1);
        QCOMPARE(photo().DraFiles.first().DraFileTitle, "");
        QVERIFY(m_told.isEmpty());
        // The drawing takes up the empty tab, and a new empty one is added behind it.
        QTRY_COMPARE(field<QTabBar>("tabPhoto")->count(), 4);
        // The picture may still be loading after its row has been stored. A click on a disabled
        // button would do nothing.
        QTRY_VERIFY(field("scmdDelete")->isEnabled());
        field<QAbstractButton>("scmdDelete")->click();
        QTRY_COMPARE(photo().DraFiles.size(), 0);
        QCOMPARE(m_told.size(), 1);

        // Where the desktop has no bin, the file goes for good.
        paste(2);
        QTRY_COMPARE(photo().DraFiles.size(), 1);
        QTRY_VERIFY(field("scmdDelete")->isEnabled());
        const QString file = photo().DraFiles.first().DraFullFileName;
        const QByteArray data = qgetenv("XDG_DATA_HOME");
        // The bin of a Linux desktop lies below this directory. Nothing can be created under
        // /dev/null, so moving the file there fails. The old value is put back right after the
        // click.
        qputenv("XDG_DATA_HOME", "/dev/null");
        field<QAbstractButton>("scmdDelete")->click();
        qputenv("XDG_DATA_HOME", data);
        const bool mayHaveBin = basFileIO::GetDriveKind(file) == basFileIO::Fixed; // servers never have one
        // On a fixed drive the second question appears after the bin has failed. On other drives
        // it mustn't be the last message, so the check expects just that.
        QCOMPARE(m_told.last().endsWith("参考図のファイルを完全に削除してもよろしいですか?"), mayHaveBin);
        // How many questions came depends on the drive. Cut back to the first one, the list allows
        // a fixed count at the end.
        m_told.resize(1);
        QVERIFY(photo().DraFiles.isEmpty() && !QFile::exists(file));

        paste(0);
        QTRY_COMPARE(photo().PicFileWidth, 30);
        QCOMPARE(m_told.size(), 2); // it took the place of another
    }

    void emptiesWithSeveralPhotos() {
        // With two photos selected the window shows none, which photo() reports as 0. The fields
        // are emptied and locked, so nothing can be typed for a photo by mistake.
        m_window->follow({1, 2, 3}, {2, 1}, false);
        QTRY_COMPARE(m_window->photo(), 0);
        QCOMPARE(m_window->windowTitle(), "写真情報 - 写真を 1 枚だけ選ぶと記入できます");
        QVERIFY(field<ItemBox>("rtfPicFileTitle")->text().isEmpty());
        QVERIFY(!field("rtfPicFileTitle")->isEnabled());
        QVERIFY(m_window->atbMain->isEnabled("MOVE_PREVIOUS"));
        QVERIFY(!m_window->atbMain->isEnabled("FMOVE_NEXT"));
        m_window->atbMain->click("MOVE_PREVIOUS"); // from the one selected first
        QTRY_COMPARE(m_window->photo(), 1);
    }

    // It was deleted here or by a colleague, who types for the next one.
    void goesOnWhereAPhotoHasGone() {
        // Each entry holds the photo that goes, the list afterwards, the command and the photo it
        // must lead to. With 4 gone, forward leads to 5 and back to 3; with none of the old
        // numbers left, it starts at the first, 11.
        for (const auto& [gone, left, command, next] : {std::tuple(4, QList{1, 2, 3, 5}, "MOVE_NEXT", 5),
                                                        {4, {1, 2, 3, 5}, "MOVE_PREVIOUS", 3},
                                                        {5, {1, 2, 3, 4}, "MOVE_PREVIOUS", 4},
                                                        {4, {11, 12, 13}, "MOVE_NEXT", 11}}) {
            m_window->follow({1, 2, 3, 4, 5}, {gone}, true);
            QTRY_COMPARE(m_window->photo(), gone);
            // The photo leaves the list and nothing is selected in its place. The window has to
            // remember where it was for the command that follows.
            m_window->follow(left, {}, true);
            QTRY_COMPARE(m_window->photo(), 0);
            // Just the plain title: the request to choose a single photo belongs to the case of
            // several selected ones.
            QCOMPARE(m_window->windowTitle(), "写真情報");
            m_window->atbMain->click(command);
            QTRY_COMPARE(m_window->photo(), next);
        }
    }
};

// Supplies main() with a QApplication, which the widgets need, and runs the private slots. The
// include after it is required because a class with Q_OBJECT is defined in a source file.
QTEST_MAIN(tst_frmPicInfo)
#include "tst_frmPicInfo.moc"
