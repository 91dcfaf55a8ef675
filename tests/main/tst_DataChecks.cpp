// The check of the open job in the main window: marks, the list, and the way from a finding to its photo.
#include "ErrLogs.h"
#include "FlexGrid.h"
#include "FolderPane.h"
#include "InstallFolder.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "frmMain.h"
#include "mdlLX6App.h"
#include "mdlRenameFiles.h"

#include <QApplication>
#include <QCheckBox>
#include <QDialog>
#include <QLabel>
#include <QPointer>
#include <QSignalSpy>
#include <QTabBar>
#include <QTest>
#include <QTimer>

// Opens sample jobs in a real main window, runs the check through toolbar commands, and follows
// findings to the photos they are about. Each test prepares a job, closes it, and then has the
// window open the job's database file. Questions are answered by a message handler and modal
// dialogs by a polling timer, as nobody sits at the screen. Results that may arrive through the
// event loop are awaited with the QTRY macros instead of being read at once.
class tst_DataChecks : public QObject {
    Q_OBJECT

    // The photos' part of the list; null while it doesn't show.
    static FlexGrid* findings(const frmMain& main) {
        // Being found by name isn't enough, as the grid may exist while hidden. Callers wait on
        // this result both for the list to come and for it to go.
        auto* grid = main.findChild<FlexGrid*>("vfaPhoto");
        return grid && grid->isVisible() ? grid : nullptr;
    }

private slots:
    void initTestCase() {
        // The shipped files must be in the user's folder before Reload, or it would read what lay
        // there earlier.
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void leadsToPhotos() {
        SampleJob job;
        job.fill();
        WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
        // A number of its own, as users give it, and nothing that the check accepts as a title.
        job.database().execute("UPDATE tPicInfo SET SerialNo = '50', PicFileTitle = '' WHERE PicInfoID = 6");
        job.close();

        frmMain main;
        main.show();
        QVERIFY(main.session.open(job.databaseFile()));
        main.folders->select(2);
        QStringList questions;
        // Keeps the texts as well as answering, so that the test can tell that exactly one
        // question came before the check ran.
        const Messages::Answers yes([&](const Messages::Message& message) {
            questions << message.text;
            return QMessageBox::Yes;
        });
        QVERIFY(main.atbMain->isEnabled("TOOL_DATACHK"));

        main.atbMain->click("TOOL_CHKLIST"); // nothing was checked yet: it asks, and does it
        QTRY_VERIFY(findings(main));
        QCOMPARE(questions.size(), 1);
        QVERIFY(main.atbMain->isPressed("TOOL_CHKLIST"));
        const ErrLogs* marks = main.photos->findings();
        QVERIFY(marks);
        // Photo 6 must be marked, as its title was emptied above; the rest of the test follows
        // this finding.
        QVERIFY(
            std::any_of(marks->begin(), marks->end(), [](const auto& mark) { return mark->SrcID2 == 6; }));

        QTest::keyClick(findings(main), Qt::Key_Home, Qt::ControlModifier); // what lies in 取り込み
        QTest::keyClick(findings(main), Qt::Key_Return);
        QTRY_COMPARE(main.photos->selection(), QList<int>{7});

        QTest::keyClick(findings(main), Qt::Key_End, Qt::ControlModifier); // the highest number
        QTest::keyClick(findings(main), Qt::Key_Return);
        QTRY_COMPARE(main.photos->selection(), QList<int>{6});
        QCOMPARE(main.folders->currentFolder(), 3);
        // Following a finding must leave the photo in sight: the list's window may not cover the
        // place of photo 6.
        const QWidget* list = findings(main)->window();
        QVERIFY(!list->frameGeometry().intersects(main.photos->placeOf(6)));
        auto* whole = main.findChild<QLabel*>("lblFinding");
        QVERIFY(whole);
        QVERIFY2(whole->text().endsWith("提出データに含まれません。"), qPrintable(whole->text()));

        // A change to a photo drops its marks at once, without another check, while the line in
        // the list stays and can still be followed below.
        QVERIFY(main.photos->hasFindings(6));
        emit main.session.photoChanged(6);
        QVERIFY(!main.photos->hasFindings(6));

        // The photo gets another number, and its old one goes to another photo.
        mdlRenameFiles::RenumberPhoto(main.session.database(), {6, 99});
        // Number 50, under which the finding was listed, now belongs to photo 1. A list that
        // looked the photo up by this number would select 1; one that kept the old ID 6 would find
        // nothing. The signal carries the pair 6 to 99, so 99 is expected.
        main.session.database().RequireConnection().execute(
            "UPDATE tPicInfo SET SerialNo = '50' WHERE PicInfoID = 1");
        emit main.session.photoNumbersChanged({{6, 99}});
        QTest::keyClick(findings(main), Qt::Key_Return);
        QTRY_COMPARE(main.photos->selection(), QList<int>{99});

        main.atbMain->click("TOOL_CHKLIST");
        QTRY_VERIFY(!findings(main));
        QVERIFY(!main.atbMain->isPressed("TOOL_CHKLIST"));
        emit main.session.standardChanged(); // what was found by other rules counts no more
        QVERIFY(!main.photos->findings());
        main.close();
    }

    // They lie in several folders, also below others: each time those of the next one are selected.
    void leadsToAllThatStayBehind() {
        SampleJob job;
        const int earth = job.addFolder("土工"), pit = job.addFolder("掘削", earth),
                  road = job.addFolder("舗装");
        // Photos are numbered in this order: 1 and 2 lie in no folder, 3 in road, 4 in earth, and
        // 5 to 7 in pit, which is below earth.
        for (const int folder : {0, 0, road, earth, pit, pit, pit})
            job.addPhoto(folder);
        WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
        // Closes the job after each change, as the main window has the same file open when this is
        // called again further down.
        const auto submit = [&](bool on, const char* photos) {
            job.database().execute(QString("UPDATE tPicInfo SET FlagsXMLExport = %1 WHERE PicInfoID IN (%2)")
                                       .arg(on)
                                       .arg(photos));
            job.close();
        };
        submit(false, "3, 5, 7");

        frmMain main;
        main.show();
        QVERIFY(main.session.open(job.databaseFile()));
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        main.atbMain->click("TOOL_CHKLIST");
        QTRY_VERIFY(findings(main));
        const auto follow = [&] {
            // The spy stands before the key is pressed, so a selection that changes at once counts
            // too. Without waiting for the signal, the repeated calls would read the selection of
            // the previous step. An empty list means that nothing was chosen in time.
            const QSignalSpy chosen(main.photos, &PhotoPane::selectionChanged);
            QTest::keyClick(findings(main), Qt::Key_Return);
            return QTest::qWaitFor([&] { return !chosen.isEmpty(); }) ? main.photos->selection()
                                                                      : QList<int>();
        };
        QTest::keyClick(findings(main), Qt::Key_Home, Qt::ControlModifier);
        QCOMPARE(follow(), (QList{1, 2})); // in 取り込み
        QTest::keyClick(findings(main), Qt::Key_Down);
        main.commands.run("IDM_MODE_SEARCH");
        // Of the photos in pit, 6 is left out since it is still submitted. Earth is passed over,
        // as its photo 4 is submitted too. The next step goes to road with photo 3, and the one
        // after that starts again at pit.
        QCOMPARE(follow(), (QList{5, 7}));
        QCOMPARE(follow(), QList{3});
        QCOMPARE(follow(), (QList{5, 7}));
        // Now 7 alone stays behind. Road has nothing left to show, so the step goes round to pit
        // and selects 7 without 5: the flags are read when the finding is followed, not when the
        // check ran.
        submit(true, "3, 5");
        QCOMPARE(follow(), QList{7});
        main.close();
    }

    // While the user mends what a finding told, the disk with the job goes.
    void survivesTheLossOfTheJob() {
        SampleJob job;
        job.fill();
        WriteStandardSettings(job.database(), {.IndexC = 20, .Photo = 14});
        job.close();
        frmMain main;
        main.show();
        QVERIFY(main.session.open(job.databaseFile()));
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        main.atbMain->click("TOOL_DATACHK");
        QTRY_VERIFY(main.findChild<QTabBar*>("tabFeature"));
        main.findChild<QTabBar*>("tabFeature")->setCurrentIndex(0);
        // Turns null when the grid is deleted, which is how the test sees the list disappear
        // without touching a dead object.
        const QPointer<FlexGrid> list = main.findChild<FlexGrid*>("vfaIndex");
        QTRY_VERIFY(list->isVisible());

        QTimer user;
        // The editor is modal and keeps the test inside the double-click, so a timer acts as the
        // user. It does nothing until a dialog is up, then removes the job's file and closes the
        // dialog without saving.
        connect(&user, &QTimer::timeout, this, [&] {
            auto* editor = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (!editor) return;
            QFile::remove(job.databaseFile());
            editor->reject();
        });
        user.start(10);
        const QPoint finding = list->cellRect(1, 1).center();
        QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, finding);
        QTest::mouseDClick(list->viewport(), Qt::LeftButton, {}, finding);
        QVERIFY(list); // which still worked at the click
        // The list may go only after its own click handler has returned, hence the wait. The
        // session must have closed itself by then.
        QTRY_VERIFY(!list);
        QVERIFY(!main.session.isOpen());
        main.close();
    }

    // What the user clears in the settings is found no more.
    void obeysTheSettings() {
        SampleJob job;
        job.fill();
        WriteStandardSettings(job.database(), {.IndexC = 1, .Photo = 2});
        // Empties the title of every photo, so the first check is sure to report missing titles,
        // and their absence later is due to the settings.
        job.database().execute("UPDATE tPicInfo SET PicFileTitle = ''");
        job.close();
        frmMain main;
        main.show();
        QVERIFY(main.session.open(job.databaseFile()));
        const Messages::Answers yes([](const Messages::Message& message) {
            // Takes OK where a message offers it and Yes otherwise, so both notices and questions
            // are passed.
            return message.buttons & QMessageBox::Ok ? QMessageBox::Ok : QMessageBox::Yes;
        });
        const auto lacksTitles = [&main] {
            const ErrLogs* marks = main.photos->findings();
            return marks && std::any_of(marks->begin(), marks->end(), [](const auto& mark) {
                       return mark->ErrMessage == "写真タイトルを記入して下さい。";
                   });
        };
        main.atbMain->click("TOOL_DATACHK");
        QTRY_VERIFY(lacksTitles());

        QStringList opened;
        QTimer user;
        // Accepts each settings window that opens. The box PicTitle is the mark of the photos'
        // window: only there are boxes clicked, while the window for the job's own data is
        // accepted as it stands.
        connect(&user, &QTimer::timeout, this, [&] {
            auto* window = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (!window || window->objectName() != u"frmCheckSettings") return;
            opened << window->windowTitle();
            if (auto* titles = window->findChild<QCheckBox*>("PicTitle")) {
                window->findChild<QCheckBox*>("chkDataCheck")->click();
                titles->click();
            }
            window->accept();
        });
        user.start(10);
        for (const char* command : {"TOOL_DATACHK_INDEX", "TOOL_DATACHK_PHOTO"}) {
            QVERIFY(main.atbMain->isEnabled(command));
            // Counted from the state before the click, so each command must open one window of its
            // own; the titles compared below show that they came in the right order.
            const qsizetype before = opened.size();
            main.atbMain->click(command);
            QTRY_COMPARE(opened.size(), before + 1);
        }
        QCOMPARE(opened,
                 (QStringList{"工事情報の提出データチェック設定", "写真情報の提出データチェック設定"}));
        user.stop();
        main.atbMain->click("TOOL_DATACHK");
        QTRY_VERIFY(!lacksTitles());
        main.close();
    }
};

QTEST_MAIN(tst_DataChecks)
#include "tst_DataChecks.moc"
