// What spares the user typing the same again: words from lists, survey points, and changes of many photos at
// once, all by their windows.
#include "DateField.h"
#include "DistanceBox.h"
#include "JobSession.h"
#include "ListView.h"
#include "Masters.h"
#include "Messages.h"
#include "Notices.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "SurveyPoints.h"
#include "TextBox.h"
#include "Told.h"
#include "basRegCtrlEx.h"
#include "frmCaptionList.h"
#include "frmPicInfo.h"
#include "frmPicInfoInit.h"
#include "frmSokutenAdd.h"
#include "frmSokutenAuto.h"
#include "frmSokutenList.h"
#include "mdlLX5RegView.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

#include <memory>

// Works the windows that fill in photo data as a user would: word lists, survey points, and
// changes of many photos at once. One file of words is made for the whole run, while init() gives
// each test a new job with three photos and the points No.1 and No.2. Dialogs are modal, so meet()
// sets a timer before the step that opens one and acts from inside it, with press() and pick() as
// the user's hands. Messages are answered by m_answers and collected in m_told. Results are mostly
// read back from the database through item() and pointNames(), so a test sees what was stored and
// not just what is shown.
class tst_PhotoWords : public QObject {
    Q_OBJECT

    QStringList m_told;
    // Its initializer uses m_told, which must therefore be declared before it.
    Messages::Answers m_answers{agreeing(m_told)};
    // Holds the file of words for as long as the test object lives, and is removed with it.
    QTemporaryDir m_place;
    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    std::unique_ptr<JobSession> m_session;

    // Reads the stored value, so a text that is still only in a window doesn't count.
    QString item(PhotoItem item, int photo = 1) { return mdlLXDBPicInfoData::GetItem(*m_job, photo, item); }

    // Does something in the next dialog of that kind, which a step opens.
    template <typename Dialog>
    static void meet(const std::function<void(Dialog&)>& act, const std::function<void()>& step) {
        bool hasMet = false;
        // The step doesn't return while the dialog is open. The timer keeps firing inside the
        // dialog's own event loop and so gets the chance to act on it.
        QTimer user;
        connect(&user, &QTimer::timeout, &user, [&] {
            auto* dialog = qobject_cast<Dialog*>(QApplication::activeModalWidget());
            // Ticks come before the dialog is there, and also while act() is running, since that
            // may open a further dialog. Both kinds must do nothing.
            if (!dialog || hasMet) return;
            // Set before act(), as the timer can fire again during it.
            hasMet = true;
            act(*dialog);
        });
        user.start(5);
        step();
        // The step is over by now. If the dialog never came, act() and the checks in it were
        // skipped, and this is what reports it.
        QVERIFY(hasMet);
    }
    // Clicks the first button with exactly this caption, including the & of its shortcut and any
    // dots. If the button opens a modal dialog, the call returns only after that is closed, so it
    // has to be the step of a meet().
    static void press(const QWidget& window, const QString& caption) {
        for (auto* button : window.findChildren<QAbstractButton*>())
            if (button->text() == caption) return QTest::mouseClick(button, Qt::LeftButton);
        QFAIL(qPrintable("No button " + caption));
    }
    // Makes the row whose first column has this text the current one and takes it with Return.
    // Without such a row, the one that was current before is taken.
    template <typename Dialog>
    static void pick(Dialog& dialog, const QString& text) {
        auto* list = dialog.template findChild<ListView*>();
        for (int i = 0; i < list->count(); ++i)
            if (list->row(i)->text(0) == text) list->setCurrentItem(list->row(i));
        QTest::keyClick(list, Qt::Key_Return);
    }
    QStringList pointNames() const {
        QStringList names;
        for (const SurveyPoint& point : SurveyPoints::read(*m_job))
            names << point.name + u'@' + point.distanceText();
        return names;
    }

private slots:
    void initTestCase() {
        const QString file = m_place.filePath("PicInfo.dat");
        Database words = Database::create(file);
        // The tables share one shape and the same two words, so one word can be looked for in any
        // field's list.
        for (const char* table : {"tPicFileTitle", "tShootNote", "tStateNote", "tPlace", "tWordSokuten"}) {
            words.execute(QString("CREATE TABLE %1 (ID INTEGER, Name TEXT, ViewNo INTEGER)").arg(table));
            words.execute(QString("INSERT INTO %1 VALUES (1, '転圧状況', 2), (2, '積込状況', 1)").arg(table));
        }
        words.close();
        // From here on, the windows take their words from this file.
        Masters::setOverride(Master::PicInfo, file);
        // Keeps shortened texts from being announced; tellsOfLongTexts() turns the notices on for
        // itself.
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 1);
        using namespace mdlLX5RegView;
        for (int position = 0; position < GetColumnCount(PicInfoView); ++position) {
            ViewColumn column = GetColumn(PicInfoView, position);
            column.Visible = -1; // the notes, too
            SetColumn(PicInfoView, position, column);
        }
    }

    // Runs before every test and every data row, so each finds the same three photos and two
    // points.
    void init() {
        m_told.clear();
        m_sample = std::make_unique<SampleJob>();
        const int folder = m_sample->addFolder("土工");
        for (int i = 0; i < 3; ++i)
            m_sample->addPhoto(folder);
        m_sample->close();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
        m_session = std::make_unique<JobSession>(*m_job);
        // The last argument is the list of points as the writer knows it, here none.
        SurveyPoints::write(*m_job, {{"No.1", 20}, {"No.2", 40}}, {});
    }

    void cleanup() {
        m_session.reset();
        m_job.reset();
        // Settings are saved outside the job and would carry over into the next test.
        basRegCtrlEx::SaveAppSetting("Options", "SelectMaster", 0);
        basRegCtrlEx::SaveAppSetting("Options", "PlaceInputType", 0);
    }

    // --- words in the photo information window ---------------------------------------------------------

    void picksWords_data() {
        QTest::addColumn<PhotoItem>("field");
        QTest::addColumn<bool>("inserts");
        QTest::addColumn<QString>("before");
        QTest::addColumn<QString>("word");
        QTest::addColumn<QString>("after");
        const auto row = [](const char* name, PhotoItem item, bool inserts, const char* before,
                            const char* word, const char* after) {
            QTest::newRow(name) << item << inserts << QString(before) << QString(word) << QString(after);
        };
        row("title", PhotoItem::PicFileTitle, false, "着工前", "転圧状況", "転圧状況");
        // The cursor stands at the start of the field, so the word lands in front of the old text.
        row("title, at the cursor", PhotoItem::PicFileTitle, true, "着工前", "転圧状況", "転圧状況着工前");
        row("empty note", PhotoItem::ShootNote, false, "", "積込状況", "積込状況");
        // This note is added to, not replaced: the word goes on a line of its own. In an empty
        // note there is no line break before it, and the state in the next row is replaced.
        row("note", PhotoItem::ShootNote, false, "雨", "積込状況", "雨\r\n積込状況");
        row("state", PhotoItem::StateNote, false, "雨", "積込状況", "積込状況");
        row("place", PhotoItem::Place, false, "左岸", "No.2", "No.2");
    }

    void picksWords() {
        QFETCH(PhotoItem, field);
        QFETCH(bool, inserts);
        QFETCH(QString, before);
        QFETCH(QString, word);
        basRegCtrlEx::SaveAppSetting("Options", "SelectMaster", int(inserts));
        // The old text is stored in bold, to see at the end whether the picked word takes over the
        // font.
        CFont bold;
        bold.Bold = true;
        const bool isRich = *PhotoItems::info(field).rtfColumn;
        mdlLXDBPicInfoData::SetItem(*m_job, 1, field, before,
                                    isRich ? RichText::fromPlain(before, bold) : QString());
        frmPicInfo window(*m_session);
        window.resize(900, 1000);
        window.show();
        window.follow({1, 2, 3}, {1}, true);
        // The window shows the photo some time after follow(), so this waits for it.
        QTRY_COMPARE(window.photo(), 1);
        const QString caption = PhotoItems::info(field).captionText();
        const auto labels = window.findChildren<QLabel*>();
        const auto label = std::ranges::find_if(
            labels, [&](const QLabel* each) { return each->text().startsWith(caption + "(&"); });
        QVERIFY(label != labels.end());
        // The label itself works as a button and opens the list of words for its field.
        meet<frmCaptionList>([&](frmCaptionList& dialog) { pick(dialog, word); },
                             [&] { QTest::mouseClick(*label, Qt::LeftButton); });
        QTEST(item(field), "after");
        if (isRich) QVERIFY(RichText::firstFont(mdlLXDBPicInfoData::GetItemRTF(*m_job, 1, field)).Bold);
    }

    // A word for the place, while the title has the keyboard; then the next photo's title.
    void typesOnBehindWords_data() {
        QTest::addColumn<QString>("word");
        QTest::addColumn<QString>("place");
        // The word takes the place of the old text, and typing goes on behind it.
        QTest::newRow("from the list") << "No.2"
                                       << "No.2+5";
        // With no word to pick, the dialog is cancelled. What is typed then replaces the old
        // place.
        QTest::newRow("that the list lacks") << ""
                                             << "+5";
    }
    void typesOnBehindWords() {
        QFETCH(QString, word);
        mdlLXDBPicInfoData::SetItem(*m_job, 1, PhotoItem::Place, "左岸");
        frmPicInfo window(*m_session);
        window.show();
        window.activateWindow();
        // Keys go to the widget that has the focus, and there is one only while a window is
        // active.
        QVERIFY(QTest::qWaitForWindowActive(&window));
        window.follow({1, 2, 3}, {1}, true);
        QTRY_COMPARE(window.photo(), 1);
        // Types wherever the focus is, so the test also shows that the focus has moved to the
        // right field by itself.
        const auto type = [](const char* text) { QTest::keyClicks(QApplication::focusWidget(), text); };
        for (auto* label : window.findChildren<QLabel*>())
            if (label->text().startsWith("撮影箇所(&"))
                meet<frmCaptionList>(
                    [&](frmCaptionList& dialog) { word.isEmpty() ? dialog.reject() : pick(dialog, word); },
                    [&] { QTest::mouseClick(label, Qt::LeftButton); });
        // Closing the dialog has to make this window active again before anything can be typed.
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        type("+5");
        // Goes on to the next photo. The text that follows must land in its title, so the focus
        // has to return there from the place.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_PageDown, Qt::ControlModifier);
        QTRY_COMPARE(window.photo(), 2);
        type("P2");
        window.close();
        // The title had the keyboard before the dialog, but must not have received the +5.
        QCOMPARE(item(PhotoItem::PicFileTitle, 1), "写真1");
        QTEST(item(PhotoItem::Place, 1), "place");
        QCOMPARE(item(PhotoItem::PicFileTitle, 2), "P2");
    }

    void leadsToRenaming() {
        frmPicInfo window(*m_session);
        window.show();
        window.follow({1, 2, 3}, {1}, true);
        QTRY_COMPARE(window.photo(), 1);
        QLabel* label = nullptr;
        for (auto* each : window.findChildren<QLabel*>())
            if (each->text().startsWith("写真ファイル名(&")) label = each;
        QVERIFY(label);
        QSignalSpy wanted(&window, &frmPicInfo::renameWanted);
        for (const bool can : {false, true}) {
            window.setCanRename(can);
            QTest::mouseClick(label, Qt::LeftButton);
            // The first click is made while renaming is off and must not send the signal; the
            // second sends it once.
            QCOMPARE(wanted.size(), int(can));
        }
    }

    // --- survey points ----------------------------------------------------------------------------------

    void makesSeries_data() {
        QTest::addColumn<QList<double>>("numbers"); // start, end, pitch, interval
        QTest::addColumn<QString>("names");
        const auto row = [](const char* name, const QList<double>& numbers, const char* names) {
            QTest::newRow(name) << numbers << QString(names);
        };
        // Without an interval the names are plain distances. The end is included although 50 is no
        // multiple of 20.
        row("by distance", {0, 50, 20, 0}, "0.000 20.000 40.000 50.000");
        // After the start, the points lie on multiples of the pitch: 20 and not 15 + 20 = 35.
        row("start between", {15, 60, 20, 0}, "15.000 20.000 40.000 60.000");
        row("start on a multiple", {20, 60, 20, 0}, "20.000 40.000 60.000");
        row("numbered", {0, 45, 20, 20}, "No.0 No.1 No.2 No.2+5");
        // Distances 24, 25, 37.5 and 50, split by the interval of 20: 37.5 is No.1 and 17.5 more.
        row("halves", {24, 50, 12.5, 20}, "No.1+4 No.1+5 No.1+17.5 No.2+10");
        row("less than half a metre", {0, 1, 0.4, 0}, "0.000 0.400 0.800 1.000");
        // Below zero the rest is subtracted as well: No.-1-10 is -20 - 10 = -30.
        row("before the beginning", {-30, 20, 20, 20}, "No.-1-10 No.-1 No.0 No.1");
        // This would make about a hundred million points. make() returns none, which value_or()
        // below turns into an empty list.
        row("too many", {0, 99999, 0.001, 0}, "");
    }

    void makesSeries() {
        QFETCH(QList<double>, numbers);
        const auto points = SurveyPoints::make({numbers[0], numbers[1], numbers[2], "No.", numbers[3]})
                                .value_or(QList<SurveyPoint>());
        QStringList names;
        for (const SurveyPoint& point : points)
            names << point.name;
        QTEST(names.join(' '), "names");
    }

    void editsPoints() {
        frmSokutenList list(*m_job, frmSokutenList::Edits, nullptr);
        list.show();
        meet<frmSokutenAdd>(
            [](frmSokutenAdd& dialog) { // two in a row
                auto* name = dialog.findChild<QComboBox*>("cboSokuten");
                auto* distance = dialog.findChild<DistanceBox*>("txtTuika");
                for (const auto& [text, metres] : {std::pair("BC", "33.5"), std::pair("EP", "123456")}) {
                    name->setEditText(text);
                    distance->setFocus();
                    // The distance of the point before may still be there; typing must replace it
                    // and not add to it.
                    distance->selectAll();
                    QTest::keyClicks(distance, metres);
                    press(dialog, "追加(&A)");
                }
                // The name must have been cleared after the last point, or this would add it a
                // second time instead of giving the message checked below.
                press(dialog, "追加(&A)"); // without a name
                press(dialog, "閉じる(&C)");
            },
            [&] { press(list, "追加(&A)..."); });
        QCOMPARE(m_told, QStringList("測点名が入力されていません。"));
        meet<frmSokutenAuto>(
            [](frmSokutenAuto& dialog) {
                const auto boxes = dialog.findChildren<DistanceBox*>();
                for (int i = 0; i < 4; ++i)
                    boxes[i]->setText(QStringList{"100", "140", "20", "20"}[i]);
                press(dialog, "作成(&C)");
            },
            [&] { press(list, "自動作成(&M)..."); });
        QCOMPARE(pointNames().size(), 2); // nothing is stored yet
        press(list, "OK");
        // BC has found its place by distance, while the series stands behind EP although its
        // distances are smaller. The 123456 typed for EP is stored as 99999.999.
        QCOMPARE(pointNames(), QStringList({"No.1@20.000", "BC@33.500", "No.2@40.000", "EP@99999.999",
                                            "No.5@100.000", "No.6@120.000", "No.7@140.000"}));
        QCOMPARE(m_job->GetConnection().number("SELECT max(ID) FROM tSysSokuten"), 7);

        frmSokutenList dropped(*m_job, frmSokutenList::Edits, nullptr);
        // The first row is current from the start, so it can be deleted without being selected.
        // Cancelling after that must ask first; only the first line of the question is compared.
        press(dropped, "削除(&D)");
        press(dropped, "キャンセル");
        QCOMPARE(m_told.last().section('\r', 0, 0), "測点リストが変更されています。");

        frmSokutenList empty(*m_job, frmSokutenList::Edits, nullptr);
        // After each deletion another row has to become current, or the next press would find
        // nothing to delete.
        for (int i = 0; i < 7; ++i)
            press(empty, "削除(&D)");
        press(empty, "OK");
        QCOMPARE(pointNames(), QStringList());
    }

    // Several are added on the way to a photo's place: the one that the user selects is offered, not the
    // last.
    void offersTheSelectedPoint() {
        frmCaptionList words(*m_job, std::nullopt, "撮影箇所", "No.2", nullptr);
        // The inner dialog is met while the outer one is still being worked on, so the two meet()
        // calls nest and each has its own timer.
        meet<frmSokutenList>(
            [](frmSokutenList& list) {
                // The point already entered as the place is the one selected when the list opens.
                QCOMPARE(list.Sokuten(), "No.2");
                meet<frmSokutenAuto>(
                    [](frmSokutenAuto& dialog) {
                        const auto boxes = dialog.findChildren<DistanceBox*>();
                        for (int i = 0; i < 4; ++i)
                            boxes[i]->setText(QStringList{"60", "140", "20", "20"}[i]);
                        press(dialog, "作成(&C)");
                    },
                    [&] { press(list, "自動作成(&M)..."); });
                pick(list, "No.4");
            },
            [&] { press(words, "編集(&E)..."); });
        // Five points from 60 to 140 have joined the first two.
        QCOMPARE(pointNames().size(), 7);
        QCOMPARE(words.SelCaption(), "No.4");
    }

    // Another program has put one point in place of another since the list was opened.
    void keepsThePointsOfOthers() {
        frmSokutenList list(*m_job, frmSokutenList::Edits, nullptr);
        // Exchanges No.2 for BC while the window still holds the old list.
        SurveyPoints::write(*m_job, {{"No.1", 20}, {"BC", 33.5}}, SurveyPoints::read(*m_job));
        press(list, "削除(&D)"); // No.1
        press(list, "OK");
        // OK must apply just the user's own change, the deletion of No.1. Storing the whole list
        // would bring back No.2 and lose BC.
        QCOMPARE(pointNames(), QStringList("BC@33.500"));
    }

    // --- many photos at once ----------------------------------------------------------------------------

    void changesManyPhotos() {
        // The first list, the selected photos, is empty, so the changes go to the photos of the
        // second one, 1 and 2.
        frmPicInfoInit dialog(*m_session, {QList<int>(), {1, 2}, {1, 2, 3}}, frmPicInfoInit::Selected,
                              nullptr);
        dialog.show();
        const auto find = [&](const char* name) { return dialog.findChild<QWidget*>(name); };
        // There is nothing to do until at least one item is ticked.
        QVERIFY(!find("cmdOK")->isEnabled());
        for (const char* name : {"chkTitle", "chkPlace", "chkDate"})
            static_cast<QCheckBox*>(find(name))->click();
        const auto buttons = dialog.findChildren<QPushButton*>();
        QList<QPushButton*> picks;
        for (QPushButton* button : buttons)
            if (button->text() == "選択...") picks << button;
        // The buttons share one caption and are told apart by their order: the first is for the
        // title, the second for the place.
        meet<frmCaptionList>([](frmCaptionList& list) { pick(list, "転圧状況"); },
                             [&] { picks[0]->click(); });
        meet<frmSokutenList>([](frmSokutenList& list) { pick(list, "No.2"); }, [&] { picks[1]->click(); });
        press(dialog, "指定した日付にする");
        dialog.findChild<DateField*>()->setDate(QDate(2026, 5, 17));
        press(dialog, "撮影年月日が未記入の写真情報のみ変更する"); // all of them, then
        QSignalSpy revised(m_session.get(), &JobSession::photosRevised);
        press(dialog, "OK");
        // value() gives an empty list if the signal never came, so the comparison fails instead of
        // reading past the end.
        QCOMPARE(revised.value(0).value(0).value<QList<int>>(), (QList<int>{1, 2}));
        QCOMPARE(dialog.result(), int(QDialog::Accepted));
        for (const int photo : {1, 2}) {
            QCOMPARE(item(PhotoItem::PicFileTitle, photo), "転圧状況");
            QCOMPARE(item(PhotoItem::Place, photo), "No.2");
            QCOMPARE(item(PhotoItem::ShootDate, photo), "20260517");
        }
        QCOMPARE(item(PhotoItem::PicFileTitle, 3), "写真3"); // the folder alone was asked for
    }

    // At first only photos without a date get one: the question says so before.
    void tellsHowManyDatesChange_data() {
        QTest::addColumn<QStringList>("choices");
        QTest::addColumn<int>("count");
        const QString onlyEmpty = "撮影年月日が未記入の写真情報のみ変更する"; // ticked at first
        // Photo 1 alone has no date, so only one changes. With the box unticked, or with the dates
        // cleared, all three do.
        QTest::newRow("as it opens") << QStringList{"指定した日付にする"} << 1;
        QTest::newRow("all") << QStringList{"指定した日付にする", onlyEmpty} << 3;
        QTest::newRow("none") << QStringList{"記入しない"} << 3;
    }
    void tellsHowManyDatesChange() {
        QFETCH(QStringList, choices);
        const Database& rows = m_job->RequireConnection();
        // Photo 1 gets an empty date, the others a date that can be counted again at the end.
        rows.execute("UPDATE tPicInfo SET ShootDate = iif(PicInfoID = 1, '', '20240401')");
        frmPicInfoInit dialog(*m_session, {QList<int>{1, 2, 3}, {}, {}}, frmPicInfoInit::Selected, nullptr);
        dialog.show();
        dialog.findChild<QCheckBox*>("chkDate")->click();
        for (const QString& choice : choices)
            press(dialog, choice);
        press(dialog, "OK");
        QFETCH(int, count);
        const QString told = QString("対象の写真 : 3 枚\n撮影年月日を変更する写真 : %1 枚").arg(count);
        QVERIFY2(m_told.last().endsWith(told), qPrintable(m_told.last()));
        // Checks the announced number against the rows: those that still have the old date are the
        // ones not counted as changed.
        QCOMPARE(rows.number("SELECT count(*) FROM tPicInfo WHERE ShootDate = '20240401'"), 3 - count);
    }

    // Another program has deleted photo 2, and its number is a new photo's.
    void leavesNewPhotosAlone() {
        frmPicInfoInit dialog(*m_session, {QList<int>{1, 2}, {}, {}}, frmPicInfoInit::Selected, nullptr);
        dialog.show();
        dialog.findChild<QCheckBox*>("chkTitle")->click();
        dialog.findChild<TextBox*>("txtTitle")->setPlainText("着工前");
        // The row of photo 2 stays in the table and plays the new photo, while the signal says
        // that the old one is gone.
        emit m_session->photoNumbersChanged({{2, 0}});
        press(dialog, "OK");
        QCOMPARE(item(PhotoItem::PicFileTitle, 1), "着工前");
        // The dialog must have dropped the number, although a photo with that number exists.
        QCOMPARE(item(PhotoItem::PicFileTitle, 2), "写真2");
    }

    void tellsOfLongTexts() {
        // Notices of shortened texts are off for the other tests, so they are turned on here and
        // off again at the end.
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 0);
        frmPicInfoInit dialog(*m_session, {QList<int>{1}, {}, {}}, frmPicInfoInit::Selected, nullptr);
        auto* box = dialog.findChild<TextBox*>("txtTitle");
        box->setPlainText(QString(130, u'幅'));
        const Notices::Reader notices;
        // Sent by hand, as the box does when its input is finished. The 130 characters are then
        // cut to 127, with one notice.
        emit box->committed();
        QCOMPARE(box->text(), QString(127, u'幅'));
        QCOMPARE(notices.told.size(), 1);
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 1);
    }

    void keepsAllWhenOneFails() {
        // Lets photos 1 and 2 be changed and then makes photo 3 fail. A temporary trigger belongs
        // to this connection and isn't stored in the job's file.
        m_job->RequireConnection().execute("CREATE TEMP TRIGGER full BEFORE UPDATE OF KeyFlags ON tPicInfo "
                                           "WHEN new.PicInfoID = 3 BEGIN SELECT RAISE(ABORT, 'full'); END");
        frmPicInfoInit dialog(*m_session, {QList<int>{1, 2, 3}, {}, {}}, frmPicInfoInit::InFolder, nullptr);
        dialog.show();
        // The flags have to be ticked as well, since the trigger reacts only to an update of their
        // column.
        for (const char* name : {"chkTitle", "chkFlags"})
            dialog.findChild<QCheckBox*>(name)->click();
        press(dialog, "OK");
        QVERIFY(m_told.last().contains("写真情報は変更されませんでした"));
        // Photo 1 came before the failure and must have its old title back: either all photos are
        // changed or none.
        QCOMPARE(item(PhotoItem::PicFileTitle), "写真1");
    }
};

QTEST_MAIN(tst_PhotoWords)
#include "tst_PhotoWords.moc"
