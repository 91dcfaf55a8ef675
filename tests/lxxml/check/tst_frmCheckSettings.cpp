// The window for what a check demands: what the standard locks, what hangs on what, and that both programs'
// checks obey.
#include "CheckSettings.h"
#include "FieldWalk.h"
#include "Messages.h"
#include "ProgramTest.h"
#include "Standards.h"
#include "WindowLook.h"
#include "basRegCtrlEx.h"
#include "frmCheckSettings.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QSpinBox>
#include <QTabWidget>
#include <QTest>

// The tests open frmCheckSettings for a group and a standard's code, work its widgets by name as a
// user would, and look at the widgets or at what CheckSettings reads back afterwards. Window and
// checks meet in the stored settings: accept() writes them, and a CheckSettings made later reads
// them. init() switches the standards on again, because a test that stores its changes may leave
// them off. Tests that change a locked field must therefore click chkDataCheck first.
class CheckSettingsTest : public QObject {
    Q_OBJECT

private slots:
    void init() {
        // At 1 the standard holds and the user's stored choices for what it fixes don't count.
        for (const char* flag : {"INDEX_C", "INDEX_D", "PHOTO"})
            basRegCtrlEx::SaveAppSetting("dtchk", flag, 1);
    }

    void everyStandardHasItsPages_data() {
        QTest::addColumn<CheckGroup>("group");
        QTest::addColumn<int>("code");
        // The titles of the tabs from left to right, joined by '|', so a missing, added or moved
        // page shows in one comparison.
        QTest::addColumn<QString>("pages");
        const auto row = [](const char* name, CheckGroup group, int code, const char* pages) {
            QTest::newRow(name) << group << code << QString(pages);
        };
        row("works", CheckGroup::Works, 20, "工事件名等|場所/施設情報|発注者/請負者情報 /予備");
        // The same pages as for code 20, with one more at the end for the JS file.
        row("sewage works", CheckGroup::Works, 21,
            "工事件名等|場所/施設情報|発注者/請負者情報 /予備|JSファイル");
        row("sewage works of 2006", CheckGroup::Works, 17,
            "工事件名等|場所/施設情報|発注者/請負者情報 /予備|JSファイル");
        row("older works", CheckGroup::OlderWorks, 4, "工事件名等|場所/施設情報|発注者/請負者情報");
        row("engagement", CheckGroup::Engagement, 17,
            "業務件名等|場所/施設情報|発注者/受注者情報|業務情報|JSファイル");
        row("older engagement", CheckGroup::OlderEngagement, 2,
            "業務件名等|場所/施設情報|発注者/受注者情報|業務情報");
        row("works of photos", CheckGroup::WorksOfPhotos, 8, "工事件名等|発注者/請負者情報");
        row("photos", CheckGroup::Photo, 14, "記入内容|必須項目|写真ファイル");
    }
    void everyStandardHasItsPages() {
        QFETCH(CheckGroup, group);
        QFETCH(int, code);
        const frmCheckSettings window(group, code, nullptr);
        const auto* tabs = window.findChild<QTabWidget*>("tabMain");
        QStringList pages;
        for (int page = 0; page < tabs->count(); ++page)
            pages << tabs->tabText(page);
        QTEST(pages.join('|'), "pages");
        for (const QCheckBox* box : window.findChildren<QCheckBox*>())
            QVERIFY2(box->parentWidget(), qPrintable(box->objectName())); // on a page
    }

    // KEEP_PICTURES=FOLDER leaves a picture of each page there.
    void showsEveryPageWhole_data() {
        QTest::addColumn<CheckGroup>("group");
        QTest::addColumn<int>("code");
        // Makes a row for each code, named for instance "works 16". everyFieldKeepsWhatIsTyped
        // uses the same rows, so a code added here is tested there too.
        const auto rows = [](const char* name, CheckGroup group, std::initializer_list<int> codes) {
            for (const int code : codes)
                QTest::addRow("%s %d", name, code) << group << code;
        };
        rows("works", CheckGroup::Works, {16, 17, 20, 21});
        rows("older works", CheckGroup::OlderWorks, {1, 4});
        rows("engagement", CheckGroup::Engagement, {12, 15, 17});
        rows("older engagement", CheckGroup::OlderEngagement, {1, 2});
        rows("works of photos", CheckGroup::WorksOfPhotos, {8});
        rows("photos", CheckGroup::Photo, {1, 3, 10, 11, 14, 16});
    }
    void showsEveryPageWhole() {
        QFETCH(CheckGroup, group);
        QFETCH(int, code);
        frmCheckSettings window(group, code, nullptr);
        // Widgets get their final places when shown, so a hidden window would tell nothing about
        // cut or overlapping texts.
        window.show();
        auto* tabs = window.findChild<QTabWidget*>("tabMain");
        QString faults;
        for (int page = 0; page < tabs->count(); ++page) {
            tabs->setCurrentIndex(page);
            // Lets the page that has just come to the front be laid out before it is judged.
            QCoreApplication::processEvents();
            // Faults are gathered over the pages and compared once at the end, so one bad page
            // doesn't hide the next. The label counts pages from 1.
            faults +=
                WindowLook::faults(window, QString("%1, %2").arg(QTest::currentDataTag()).arg(page + 1));
        }
        QCOMPARE(faults, QString());
    }

    // While the standard holds, what it fixes is locked; the rest is the user's.
    void locksWhatTheStandardFixes() {
        // A stored "off" that the window must overrule while the standard holds.
        basRegCtrlEx::SaveAppSetting("dtchk\\INDEX_C02", "Nendo", 0);
        frmCheckSettings window(CheckGroup::OlderWorks, 1, nullptr);
        // The boxes bear the names of their settings. An unknown name gives a null pointer, so
        // renaming a setting means changing its name here as well.
        const auto box = [&](const char* name) { return window.findChild<QCheckBox*>(name); };
        auto* type = window.findChild<QComboBox*>("KojiNoType");
        QVERIFY(box("Nendo")->isChecked() && !box("Nendo")->isEnabled());
        // CompCode is not fixed by this standard: it can be changed even while the standard holds.
        QVERIFY(box("CompCode")->isEnabled() && !box("CompCode")->isChecked());
        QVERIFY(!type->isEnabled());
        QCOMPARE(type->currentText(), "1. 半角数字");

        // Lets go of the standard. Nendo can now be changed but stays ticked, so the user starts
        // from the standard's demands and not from the 0 stored above.
        window.findChild<QCheckBox*>("chkDataCheck")->click();
        QVERIFY(box("Nendo")->isChecked() && box("Nendo")->isEnabled());
        QVERIFY(type->isEnabled());
        // Unticks KojiNo, and the choice of its type is locked again, this time because nothing is
        // left for it to apply to.
        box("KojiNo")->click();
        QVERIFY(!type->isEnabled());
    }

    void greysWhatHangsOnAnother() {
        frmCheckSettings window(CheckGroup::Photo, 9, nullptr);
        const auto box = [&](const char* name) { return window.findChild<QCheckBox*>(name); };
        auto* pixels = window.findChild<QSpinBox*>("PicPixelsData");
        // Locked because PicPixels is off, not because of the standard: the click below frees it
        // while the standard still holds.
        QVERIFY(!pixels->isEnabled());
        box("PicPixels")->click();
        QVERIFY(pixels->isEnabled());
        QCOMPARE(pixels->value(), 80);

        // Bunrui is changed below, so the standard has to be let go first.
        window.findChild<QCheckBox*>("chkDataCheck")->click();
        // Unticking the box takes the tick from its dependent as well as greying it; ticking it
        // again brings both back, so the dependent's earlier state is not lost.
        box("Bunrui")->click();
        QVERIFY(!box("BunruiData")->isEnabled() && !box("BunruiData")->isChecked());
        box("Bunrui")->click();
        QVERIFY(box("BunruiData")->isEnabled() && box("BunruiData")->isChecked());
    }

    void resetsThePageInFront() {
        frmCheckSettings window(CheckGroup::Photo, 3, nullptr);
        auto* tabs = window.findChild<QTabWidget*>("tabMain");
        const auto box = [&](const char* name) { return window.findChild<QCheckBox*>(name); };
        window.findChild<QCheckBox*>("chkDataCheck")->click();
        // Two changes on different pages, Bunrui unticked and PicFileSize ticked, to show later
        // which of them the reset takes back.
        box("Bunrui")->click();
        box("PicFileSize")->click();
        auto* most = window.findChild<QSpinBox*>("PicFileSizeData");
        // Without the selection the digits would be added to the number already there.
        most->selectAll();
        QTest::keyClicks(most, "50");
        // Ends the typing, so that the number is put right before it is read; 50 lies below the
        // least allowed.
        QTest::keyClick(most, Qt::Key_Return);
        QCOMPARE(most->value(), 100); // the nearest that is allowed
        QString asked;
        // Answers the question in the user's place and keeps its text. It must exist before the
        // reset button is clicked.
        const Messages::Answers yes([&](const Messages::Message& message) {
            asked = message.text;
            return QMessageBox::Ok;
        });
        // Pages count from 0, so this is the third, and the question must bear its title.
        tabs->setCurrentIndex(2);
        window.findChild<QPushButton*>("cmdReset")->click();
        QCOMPARE(asked, "'写真ファイル' の設定をリセットします。");
        QVERIFY(!box("PicFileSize")->isChecked());
        QVERIFY(!box("Bunrui")->isChecked()); // of another page
    }

    // A question first; then the checks know it, and no other standard's settings change.
    void storesOnOK() {
        // A choice for another standard, read back at the end to see that storing for code 21 has
        // left it alone.
        basRegCtrlEx::SaveAppSetting("dtchk\\INDEX_C03", "Kasen", 1);
        frmCheckSettings window(CheckGroup::Works, 21, nullptr);
        window.findChild<QCheckBox*>("chkDataCheck")->click();
        window.findChild<QCheckBox*>("KojiName")->click();
        // The answering user lives just as long as one accept(), so each call can give a different
        // button.
        const auto answer = [&](QMessageBox::StandardButton button) {
            const Messages::Answers user([&](const Messages::Message&) { return button; });
            window.accept();
        };
        // After Cancel the store is as before and the window keeps its changes, which is why the
        // next accept() can store them without new clicks.
        answer(QMessageBox::Cancel);
        QVERIFY(CheckSettings(DocumentKind::Works, 21).isOn("KojiName"));
        answer(QMessageBox::Ok);
        QCOMPARE(window.result(), int(QDialog::Accepted));
        QVERIFY(!CheckSettings(DocumentKind::Works, 21).isOn("KojiName"));
        QVERIFY(CheckSettings(DocumentKind::Works, 20).isOn("Kasen"));
        // Rules::Standard asks for the standard's own demands, so the KojiName just switched off
        // is still on here.
        QVERIFY(CheckSettings(DocumentKind::Works, 21, CheckSettings::Rules::Standard).isOn("KojiName"));
    }

    // What one standard locks is no choice of the user's that holds for the others.
    void changesNothingByItself() {
        constexpr CheckGroup groups[] = {CheckGroup::Works,           CheckGroup::OlderWorks,
                                         CheckGroup::Engagement,      CheckGroup::OlderEngagement,
                                         CheckGroup::Photo,           CheckGroup::WorksOfPhotos,
                                         CheckGroup::WorksSupplement, CheckGroup::EngagementSupplement};
        // One past the last code. Bit n of a setting's codes stands for code n: a setting for
        // codes 1 and 3 has the bits 2 and 8, and shifting by 3 leaves 1.
        constexpr int codes = 32;
        // Lists what is demanded for all these groups and codes as lines of text. The settings are
        // made anew for each code, so a second call sees what a window has stored in between.
        const auto demands = [&] {
            QStringList values;
            for (const CheckGroup group : groups)
                for (int code = 1; code < codes; ++code) {
                    const CheckSettings settings(group, code);
                    for (const CheckSetting& setting : CheckSettings::all(group))
                        if (setting.isStored() && setting.codes >> code & 1)
                            values << QString("%1 %2 %3 = %4")
                                          .arg(CheckSettings::section(group))
                                          .arg(code)
                                          .arg(setting.name)
                                          .arg(settings.number(setting.name));
                }
            return values;
        };
        const QStringList before = demands();
        for (const Standards::Setting& choice : Standards::settings()) {
            const auto accept = [](DocumentKind kind, int code) {
                // groupOf is asked just where the kind has a document for this code; otherwise the
                // window is that for works of photos.
                const bool hasDocument = DocumentTable::root(kind, code);
                const CheckGroup group =
                    hasDocument ? CheckSettings::groupOf(kind, code) : CheckGroup::WorksOfPhotos;
                // Code 0 means that the choice has no such document, and no window is opened. The
                // others are accepted at once, with nothing touched.
                if (code != 0) frmCheckSettings(group, code, nullptr).accept();
            };
            accept(DocumentKind::Works, choice.indexC);
            accept(DocumentKind::Engagement, choice.indexD);
            accept(DocumentKind::Photo, choice.photo);
            // Compared after each standard, so a failure comes at the first one whose windows
            // changed a demand.
            QCOMPARE(demands(), before);
        }
    }

    void showsTheGuideOfTheKindOfWorks() {
        frmCheckSettings window(CheckGroup::Photo, 16, nullptr);
        auto* kinds = window.findChild<QComboBox*>("cboFolderTypeJS");
        // Set outright, so the test doesn't depend on the kind the window opens with.
        kinds->setCurrentIndex(0);
        // Looks the labels up at each call, so it sees the guide as it stands after a change of
        // kind, even if the labels were replaced.
        const auto guide = [&] {
            QString texts;
            for (const QLabel* label : window.findChild<QWidget*>("fraFolder")->findChildren<QLabel*>())
                texts += label->text();
            return texts;
        };
        QVERIFY(!guide().contains("機器製作写真"));
        kinds->setCurrentIndex(1);
        QVERIFY(guide().contains("機器製作写真"));
    }

    void everyFieldKeepsWhatIsTyped_data() { showsEveryPageWhole_data(); }
    void everyFieldKeepsWhatIsTyped() {
        QFETCH(CheckGroup, group);
        QFETCH(int, code);
        // The walk gets a way to open the window instead of a window: each call makes a fresh one,
        // shows it, hands it to the walk's user and closes it on return.
        const QString found = FieldWalk::faults([&](const FieldWalk::User& user) {
            frmCheckSettings window(group, code, nullptr);
            window.show();
            user(window);
        });
        QVERIFY2(found.isEmpty(), qPrintable(found));
    }
};

int main(int count, char** arguments) {
    // The class is passed as a type, so runProgramTest makes the test object itself; what it
    // returns is the exit code.
    return runProgramTest<CheckSettingsTest>(count, arguments);
}
#include "tst_frmCheckSettings.moc"
