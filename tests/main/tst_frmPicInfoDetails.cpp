// The list of all that is known of a photo: what its cells show is what is stored.
#include "CommandBars.h"
#include "FlexGrid.h"
#include "JobSession.h"
#include "Messages.h"
#include "Notices.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "TextBox.h"
#include "Told.h"
#include "basRegCtrlEx.h"
#include "frmPicInfoDetails.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QClipboard>
#include <QTest>

#include <memory>

// The tests work on photo 1 of a fresh sample job, through the keyboard and the window's command
// bars. The window writes its changes when it closes, so a test of what is saved closes it first
// and then reads the database with item().
class tst_frmPicInfoDetails : public QObject {
    Q_OBJECT

    QStringList m_told;
    Messages::Answers m_answers{agreeing(m_told)};
    // The window works on the session and the session on the job, so they are declared in that
    // order and destroyed in reverse.
    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    std::unique_ptr<JobSession> m_session;
    std::unique_ptr<frmPicInfoDetails> m_window;
    FlexGrid* m_grid = nullptr;

    static constexpr int value = 2;

    QString item(PhotoItem item) { return mdlLXDBPicInfoData::GetItem(*m_job, 1, item); }
    // Found by the item's number in the row data, so it doesn't depend on the order of the rows.
    int row(PhotoItem item) const { return m_grid->findRowData(int(item)); }
    void go(PhotoItem item) { m_grid->setCurrentCell(row(item), value); }
    // Goes to whatever has the focus, the grid or its open editor, which is why open() waits until
    // the window is active.
    static void press(Qt::Key key, Qt::KeyboardModifiers modifiers = {}) {
        QTest::keyClick(QApplication::focusWidget(), key, modifiers);
    }
    // The first letter opens the cell's editor, the others go there.
    static void type(const char* text) {
        // The focus is asked for again at each letter because it moves to the editor. The text
        // goes byte by byte, so it has to be ASCII; Japanese is pasted or inserted instead.
        for (; *text; ++text)
            QTest::keyClick(QApplication::focusWidget(), *text);
    }
    void run(const char* command) {
        m_window->findChild<CommandBars*>()->click(command);
        QTest::qWait(5); // commands run on the next turn of the loop
    }
    void open() {
        m_window = std::make_unique<frmPicInfoDetails>(*m_session, 1, nullptr);
        m_window->show();
        m_window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(m_window.get()));
        m_grid = m_window->findChild<FlexGrid*>("vfaPicInfo");
        run("EXPAND");
    }

private slots:
    void init() {
        m_told.clear();
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 1);
        m_sample = std::make_unique<SampleJob>();
        // The title is bold so that savesWhatWasTyped() can tell whether new text takes over the
        // letters of the old.
        CFont bold;
        bold.Bold = true;
        m_sample->addPhoto(m_sample->addFolder("土工"), "着工前",
                           {{"PicFileTitleRTF", RichText::fromPlain("着工前", bold)},
                            {"Folder1", "工事"},
                            {"StateNote", "晴れ"}});
        for (const char* line : {"一階", "二階"})
            m_sample->addNote("tPicInfoFolderNote", 1, line);
        m_sample->addDrawing(1, "平面図");
        m_sample->addDrawing(1, "断面図");
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
        m_session = std::make_unique<JobSession>(*m_job);
        open();
    }

    void cleanup() {
        m_window.reset();
        m_session.reset();
        m_job.reset();
    }

    void showsEverything() {
        QCOMPARE(m_grid->rowCount(), 40);
        QCOMPARE(m_grid->text(15, 1), "付加情報");
        QCOMPARE(m_grid->text(18, value), "平面図\r\n断面図");
        QCOMPARE(m_grid->text(14, value), "一階\r\n二階");
        QCOMPARE(m_grid->text(13, 1), " 写真タイトル(*)");
        QCOMPARE(m_grid->text(36, value), "0 - 原本としてのみ提出");
        m_window->close();
        QVERIFY(!m_window->Edit());
    }

    void savesWhatWasTyped() {
        go(PhotoItem::PicFileTitle);
        type("No.1"); // in the letters that were there
        auto* editor = qobject_cast<TextBox*>(m_grid->editor());
        QVERIFY(editor);
        // Ctrl+Return breaks the line within the cell and Return alone ends the editing, so the
        // title is saved as "No.1\r\n完了".
        press(Qt::Key_Return, Qt::ControlModifier);
        editor->insertPlainText("完了");
        run("FONT_ITALIC");
        press(Qt::Key_Return);
        go(PhotoItem::ShootNote);
        type("a");
        press(Qt::Key_Return, Qt::ControlModifier);
        type("b");
        press(Qt::Key_Tab);
        go(PhotoItem::ShootDate);
        QVERIFY(m_grid->inputMethodHints() & Qt::ImhPreferLatin);
        // Year 20 of Heisei is 1988 + 20 = 2008; the cell shows 2008-05-17 and the database holds
        // 20080517.
        type("H20.5.17");
        press(Qt::Key_Return);
        QCOMPARE(m_grid->text(row(PhotoItem::ShootDate), value), "2008-05-17");
        go(PhotoItem::KeyFlags);
        QApplication::clipboard()->setText("１");
        run("EDIT_PASTE");
        go(PhotoItem::PicFileNameJP);
        type("chakkou");
        press(Qt::Key_Return);
        go(PhotoItem::StateNote);
        // Escape drops the x, so 晴れ is still there after closing.
        type("x");
        press(Qt::Key_Escape);
        QCOMPARE(item(PhotoItem::ShootNote), ""); // not before the window closes
        m_window->close();
        QVERIFY(m_window->Edit());
        QCOMPARE(item(PhotoItem::PicFileTitle), "No.1\r\n完了");
        QVERIFY(RichText::firstFont(mdlLXDBPicInfoData::GetItemRTF(*m_job, 1, PhotoItem::PicFileTitle)).Bold);
        QCOMPARE(item(PhotoItem::ShootNote), "a\r\nb");
        QCOMPARE(item(PhotoItem::ShootDate), "20080517");
        QCOMPARE(item(PhotoItem::StateNote), "晴れ");
        QCOMPARE(item(PhotoItem::KeyFlags), "1");
        QCOMPARE(item(PhotoItem::PicFileNameJP), "CHAKKOU");
    }

    // Whatever is done with all cells at once, those that can't be changed stay.
    void keepsWhatCannotBeChanged() {
        m_grid->setFocus();
        run("EDIT_SELALL");
        // Cutting copies the cells that can't be changed too, the drawings among them, but empties
        // just the others: title and date are cleared, while the folder note, the file name and
        // Folder1 stay.
        run("EDIT_CUT");
        QVERIFY(QApplication::clipboard()->text().contains("断面図"));
        m_window->close();
        QCOMPARE(item(PhotoItem::FolderNote), "一階\r\n二階");
        QCOMPARE(item(PhotoItem::PicFileName), "P0000001.JPG");
        QCOMPARE(item(PhotoItem::Folder1), "工事");
        QCOMPARE(item(PhotoItem::PicFileTitle), "");
        QCOMPARE(item(PhotoItem::ShootDate), "");

        open();
        go(PhotoItem::StateNote);
        // Full-width digits are narrowed on the way in and the kanji are not: 測点１２ is saved as
        // 測点12.
        QApplication::clipboard()->setText("測点１２");
        run("EDIT_PASTE");
        m_window->close();
        QCOMPARE(item(PhotoItem::StateNote), "測点12");
    }

    void keepsWhatOthersHaveWritten() {
        // Written past the open window, which was filled with the old texts before.
        for (const PhotoItem each : {PhotoItem::PicFileTitle, PhotoItem::ShootNote, PhotoItem::StateNote})
            mdlLXDBPicInfoData::SetItem(*m_job, 1, each, "完了");
        go(PhotoItem::StateNote);
        type("rain");
        press(Qt::Key_Return);
        const Notices::Reader notices;
        m_window->close();
        // Others have changed three items, but the window writes just the one edited here. So the
        // notice holds that one's replaced text, and the other two keep 完了.
        QCOMPARE(notices.told.size(), 1); // of what he has replaced
        QCOMPARE(notices.told[0].details, QStringList("完了"));
        QCOMPARE(item(PhotoItem::PicFileTitle), "完了");
        QCOMPARE(item(PhotoItem::ShootNote), "完了");
        QCOMPARE(item(PhotoItem::StateNote), "rain");
    }

    // Another program has deleted it, and its number is a new photo's.
    void leavesTheNextPhotoAlone() {
        go(PhotoItem::StateNote);
        type("rain");
        press(Qt::Key_Return);
        // Photo 1 is still in the database and takes the part of the new photo: if the window
        // saved by its old number, "rain" would replace 晴れ.
        emit m_session->photoNumbersChanged({{1, 0}});
        m_window->close();
        QCOMPARE(item(PhotoItem::StateNote), "晴れ");
        QCOMPARE(m_told.size(), 1);
        QVERIFY(!m_window->Edit());
    }

    void keepsAllWhenSavingFails() {
        go(PhotoItem::StateNote);
        type("rain");
        press(Qt::Key_Return);
        // The trigger aborts an UPDATE that sets OldKomaNo, so the saving fails on the way and
        // nothing of it may remain: StateNote has to be 晴れ still. Being TEMP, the trigger belongs
        // to this connection and goes with it.
        m_job->RequireConnection().execute(
            "CREATE TEMP TRIGGER full BEFORE UPDATE OF OldKomaNo ON tPicInfo BEGIN "
            "SELECT RAISE(ABORT, 'disk is full'); END");
        m_window->close();
        QCOMPARE(item(PhotoItem::StateNote), "晴れ");
        QCOMPARE(m_told.size(), 2); // why, and whether to close all the same
        QVERIFY(!m_window->Edit());
    }
};

QTEST_MAIN(tst_frmPicInfoDetails)
#include "tst_frmPicInfoDetails.moc"
