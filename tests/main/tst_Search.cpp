// Finding photos in the main window: the search pane with its pages, and the quick search from hit to hit.
#include "DateField.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "MainFormView.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "SampleJob.h"
#include "SearchPane.h"
#include "frmMain.h"
#include "frmSearch.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QRadioButton>
#include <QTest>

// Clicks and types in a real main window over small sample jobs, then compares the photo numbers
// and messages that come back. Photos are numbered from 1 in the order they are added, so the
// expected lists can be read off the setup. Messages are answered by m_answers, which keeps their
// texts in m_said until said() takes them; a text left there reaches the next check. The last test
// does without the window and calls QuickSearch::find() on the database.
class tst_Search : public QObject {
    Q_OBJECT

    QStringList m_said;
    // Declared after m_said because members are destroyed in reverse order: the callback is gone
    // before the list that it writes to.
    const Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_said << message.text;
        return QMessageBox::Ok;
    }};

    // Taking the texts also empties the list. hits() below depends on that, as it stops at the
    // first press that finds a message there.
    QStringList said() { return std::exchange(m_said, {}); }

    template <typename Widget>
    static Widget* child(const frmMain& main, const QString& name) {
        return main.findChild<Widget*>(name);
    }

private slots:
    void pages() {
        SampleJob job;
        const int first = job.addFolder("土工"), second = job.addFolder("舗装工");
        // Photos 1 to 9 lie in the second folder and 10 in the first, so a search by folder must
        // leave out 10, and pages of four come out as 4, 4 and 1.
        for (int i = 0; i < 9; ++i)
            job.addPhoto(second, "転圧", {{"Folder1", "舗装工"}});
        job.addPhoto(first, "掘削", {{"Folder1", "土工"}});
        job.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));
        main.folders->select(second);
        main.commands.run("IDM_MODE_SEARCH");
        QVERIFY(main.atbMain->isPressed("IDM_MODE_SEARCH"));
        QVERIFY(main.photos->photos().isEmpty());

        // It begins with the folder that the user comes from.
        QVERIFY(child<QCheckBox>(main, "chkSearch0")->isChecked());
        QCOMPARE(child<QComboBox>(main, "cboSearch0")->currentText(), "舗装工");
        QCOMPARE(child<QComboBox>(main, "cboSearch0")->count(), 2);
        // Other boxes are filled when the user wants them.
        auto* titles = child<QComboBox>(main, "cboSearch5");
        QCOMPARE(titles->count(), 0);
        child<QCheckBox>(main, "chkSearch5")->setChecked(true);
        QCOMPARE(titles->count(), 2);
        QCOMPARE(titles->currentText(), "");
        child<QCheckBox>(main, "chkSearch5")->setChecked(false);
        auto* size = child<QComboBox>(main, "cboViewNum");
        QCOMPARE(size->currentText(), "100 件");
        size->setCurrentText("4 件");
        child<QPushButton>(main, "cmdSearch")->click();
        QCOMPARE(main.photos->photos(), (QList<int>{1, 2, 3, 4}));
        auto* found = child<QLabel>(main, "lblSearchPages");
        QCOMPARE(found->text(), "9 件中 1 - 4 件目");
        auto* strip = child<QListWidget>(main, "vfaSearch");
        QCOMPARE(strip->count(), 3);
        // Selecting a row in code sends no itemClicked, so the signal is sent by hand. Row 2 is
        // the third page, which has only photo 9 and therefore nothing after it.
        emit strip->itemClicked(strip->item(2));
        QCOMPARE(main.photos->photos(), QList<int>{9});
        QVERIFY(!child<QPushButton>(main, "pnlSearchNext")->isEnabled());
        child<QPushButton>(main, "pnlSearchPrev")->click();
        QCOMPARE(found->text(), "9 件中 5 - 8 件目");

        auto* kind = child<QComboBox>(main, "cboSearch0");
        kind->setEditText("橋梁");
        // Focus, and with it the selected text, needs an active window. The box is checked at this
        // point, so the first click turns it off and the second on again.
        QVERIFY(QTest::qWaitForWindowActive(&main));
        for (int i = 0; i < 2; ++i)
            child<QCheckBox>(main, "chkSearch0")->click();
        QCOMPARE(kind->lineEdit()->selectedText(), "橋梁"); // another word replaces it
        child<QPushButton>(main, "cmdSearch")->click();
        QCOMPARE(said(), QStringList{"検索条件に一致する写真は見つかりませんでした。"});
        QVERIFY(main.photos->photos().isEmpty());
        child<QCheckBox>(main, "chkSearch0")->setChecked(false);
        child<QPushButton>(main, "cmdSearch")->click();
        QCOMPARE(said(), QStringList{"検索条件を指定して下さい。"});
        // The first date field goes to tomorrow while the other keeps its initial date, so the
        // period ends before it starts.
        child<QCheckBox>(main, "chkSearch9")->setChecked(true);
        main.findChild<SearchPane*>()->findChildren<DateField*>()[0]->setDate(
            QDate::currentDate().addDays(1));
        child<QPushButton>(main, "cmdSearch")->click();
        QCOMPARE(said(), QStringList{"検索する撮影年月日の終了日が開始日よりも前に指定されています。"});

        main.commands.run("IDM_MODE_LIST"); // back in the folder
        QCOMPARE(main.photos->photos().size(), 9);
        main.commands.run("IDM_MODE_SEARCH");
        SampleJob other;
        other.fill();
        other.close();
        QVERIFY(main.session.open(other.databaseFile()));
        QCOMPARE(main.panes->view(), MainView::FolderList);
        main.session.close(false);
    }

    void quickSearch() {
        SampleJob job;
        const int first = job.addFolder("土工"), below = job.addFolder("掘削工", first),
                  other = job.addFolder("舗装工");
        const int drawing = job.addPhoto(below, "全景"); // 1: found by its drawing
        job.addDrawing(drawing, "断面図 100%");
        job.addPhoto(below, "100%完了"); // 2: found by itself, and so before it
        // 3: its title and its drawing both match, yet it may come up once only.
        const int both = job.addPhoto(other, "100%完了");
        job.addDrawing(both, "100%");
        // 4: as an SQL pattern 100% would match this title too, so its absence from the hits shows
        // that the percent sign is taken literally.
        job.addPhoto(other, "1000");
        job.close();
        frmMain main;
        main.showNormal();
        QVERIFY(main.session.open(job.databaseFile()));
        main.folders->select(first);
        QVERIFY(QTest::qWaitForWindowActive(&main));
        main.commands.UpdateToolStates();
        QTest::keyClick(&main, Qt::Key_F, Qt::ControlModifier);
        auto* window = main.findChild<frmSearch*>();
        QTRY_VERIFY(window->isVisible());
        auto* text = window->findChild<QComboBox*>("cboSearchText");
        auto* next = window->findChild<QPushButton*>("cmdSearchNext");
        QVERIFY(!next->isEnabled());
        QTRY_COMPARE(QApplication::activeWindow(), window);
        QTest::mouseClick(window->findChild<QPushButton*>("cmdOption"), Qt::LeftButton);
        QVERIFY(text->hasFocus()); // the user goes on there
        text->setEditText("100%");
        const auto hits = [&] { // until a message comes
            QList<int> photos;
            // Ten presses are more than the three hits there can be, so a search that failed to
            // end couldn't hang the test. The message is looked for before the selection is read,
            // because the last press brings no new photo.
            for (int i = 0; i < 10; ++i) {
                next->click();
                if (!m_said.isEmpty()) break;
                photos << main.photos->selection();
            }
            return photos;
        };
        QCOMPARE(hits(), QList<int>()); // the folder itself has no photos
        QCOMPARE(said(), QStringList{"検索する文字列が見つかりませんでした。"});

        // The buttons are picked by the enum's values, so their order in the window must be that
        // of QuickSearch's targets.
        const auto targets = window->findChildren<QRadioButton*>();
        targets[QuickSearch::FolderAndBelow]->click();
        QCOMPARE(hits(), QList<int>{2});
        QCOMPARE(said(), QStringList{"検索が終了しました。"});
        QCOMPARE(main.folders->currentFolder(), below);

        window->findChild<QCheckBox*>("chkItem20")->setChecked(true); // titles of drawings
        targets[QuickSearch::AllFolders]->click();
        QCOMPARE(hits(), (QList<int>{2, 1, 3}));
        QCOMPARE(said(), QStringList{"検索が終了しました。"});
        QCOMPARE(hits(), (QList<int>{2, 1, 3})); // the next press begins anew
        said();

        targets[QuickSearch::OneFolder]->click();
        next->click();
        QCOMPARE(main.photos->selection(), QList<int>{3});
        main.folders->select(below);
        emit main.folders->tvwFolder->nodeClick(main.folders->tvwFolder->selectedNode());
        QCOMPARE(hits(), (QList<int>{2, 1}));
        said();
        targets[QuickSearch::AllFolders]->click();

        next->click();
        // The hits are 2, 1, 3 and the first press stands on 2. The sample's database still has
        // photo 1, so it is this signal, with 0 for its new number, that makes the next press go
        // on to 3.
        emit main.session.photoNumbersChanged({{1, 0}}); // deleted meanwhile
        next->click();
        QCOMPARE(main.photos->selection(), QList<int>{3});
        main.commands.run("IDM_MODE_SEARCH");
        QVERIFY(!window->isVisible());
        main.session.close(false);
    }

    void flagsAndDates() {
        SampleJob job;
        const int folder = job.addFolder("土工");
        job.addPhoto(folder, "1", {{"KeyFlags", "1"}});
        job.addPhoto(folder, "0", {{"KeyFlags", ""}});
        job.database().execute("UPDATE tPicInfo SET ShootDate = '' WHERE PicInfoID = 2");
        const auto find = [&](const char* text, int item) {
            return QuickSearch{text, QuickSearch::OneFolder, {item}}.find(job.database(), folder);
        };
        QCOMPARE(find("1", 16), QList<int>{1});
        // An empty flag is found as 0.
        QCOMPARE(find("0", 16), QList<int>{2});
        QCOMPARE(find("令和6年4月1日", 5), QList<int>{1});
        // Photo 1's date has a 4 in it, but a bare 4 isn't looked for as a part of the text.
        QCOMPARE(find("4", 5), QList<int>()); // no date
    }
};

QTEST_MAIN(tst_Search)
#include "tst_Search.moc"
