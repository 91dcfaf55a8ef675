/*
 * Drives the options dialog and the layout dialogs through their own controls and reads back what
 * reached the settings, the job or the layout file. Before each test init removes the stored
 * settings and opens a sample job in m_session, so a value the test has not set is the program's
 * default. Helpers find buttons by role and fields by object name, and change() picks another
 * value for a row of Options::all(). Modal windows are worked by timers, which go on firing in the
 * nested event loops.
 */
#include "CommandBars.h"
#include "JobSession.h"
#include "LayoutPicker.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basRegCtrlEx.h"
#include "frmCreateLayout.h"
#include "frmOption.h"
#include "frmPicInfo.h"
#include "frmSelectLayout6.h"
#include "frmSetToolTips.h"
#include "mdlDesignFileIO.h"
#include "mdlLX6App.h"
#include "mdlStyleFileIO.h"

#include <QCheckBox>
#include <QComboBox>
#include <QDialogButtonBox>
#include <QLineEdit>
#include <QListWidget>
#include <QMainWindow>
#include <QPushButton>
#include <QRadioButton>
#include <QSpinBox>
#include <QStandardPaths>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>

using basRegCtrlEx::SaveAppSetting;

// Clicks the buttons with the given role. It works on a dialog that was never shown, so many tests
// here do without a window on the screen.
static void press(const QDialog& dialog, QDialogButtonBox::ButtonRole role) {
    const auto* box = dialog.findChild<QDialogButtonBox*>();
    for (QAbstractButton* button : box->buttons())
        if (box->buttonRole(button) == role) button->click();
}

static void ok(const QDialog& dialog) {
    press(dialog, QDialogButtonBox::AcceptRole);
}

template <typename Control>
static Control* control(const QDialog& dialog, const QString& name) {
    // Both the type and the object name have to match. A missing control ends the whole run with
    // its name, so callers may use the pointer without a check.
    auto* found = dialog.findChild<Control*>(name);
    if (!found) qFatal("no %s", qPrintable(name));
    return found;
}

class tst_frmOption : public QObject {
    Q_OBJECT

private:
    // Declared before the session, which is built on it and must be destroyed first.
    ProjectDatabase m_job{ProjectDatabase::Owner::MainProgram};
    JobSession m_session{m_job};
    std::unique_ptr<SampleJob> m_sample;

    // Chooses something else for the option; what is stored then.
    QVariant change(const QDialog& dialog, const OptionInfo& info) {
        // The controls are named after the last part of the key, the part behind the last slash.
        const QString name = info.key.section(u'/', -1);
        switch (info.control.kind) {
        case OptionControl::Buttons:
            for (const OptionChoice& choice : info.control.choices) {
                // The name of a radio button ends with the value it stands for, as in
                // AutoDateInputType0. The first one not checked is taken: with the choices 0 and 1
                // and 0 checked, that is 1.
                auto* button = control<QRadioButton>(dialog, name + QString::number(choice.value));
                if (button->isChecked()) continue;
                button->setChecked(true);
                return choice.value;
            }
            return {};
        case OptionControl::List: {
            auto* list = control<QComboBox>(dialog, name);
            // Goes round at the end: of three entries the last one, 2, is followed by 0. With
            // nothing chosen, -1 leads to 0 as well.
            list->setCurrentIndex((list->currentIndex() + 1) % list->count());
            return list->currentData();
        }
        case OptionControl::Number:
            // At its upper limit the field would not move; everyOptionIsKept notices that, as it
            // compares with the value before.
            control<QSpinBox>(dialog, name)->stepUp();
            return control<QSpinBox>(dialog, name)->value();
        case OptionControl::Folder:
            dialog.findChild<QWidget*>(name)->findChild<QLineEdit*>()->setText("/豆図");
            return "/豆図";
        default:
            control<QCheckBox>(dialog, name)->toggle();
            return int(control<QCheckBox>(dialog, name)->isChecked());
        }
    }

private slots:
    void initTestCase() { QDir().mkpath(mdlLX6App::GetMasterFolder()); }

    void init() {
        // Without this file the settings are at their defaults. It has to go before the session
        // opens the job, so that nothing left by an earlier test is read.
        QFile::remove(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) +
                      "/Lumidex/settings");
        m_sample = std::make_unique<SampleJob>();
        m_sample->fill();
        WriteStandardSettings(m_sample->database(), {.IndexC = 6, .Photo = 8});
        m_sample->close();
        QVERIFY(m_session.open(m_sample->databaseFile()));
    }

    void cleanup() {
        m_session.close(false);
        // The layout file lies outside the sample job, so layouts drawn in one test would show up
        // in the next.
        QFile::remove(PageLayouts::userFile());
    }

    // Row n of the table must describe the option with the number n. A key may occur twice only if
    // one of the two options is kept in the job, where it does not meet the other.
    void tableFollowsEnum() {
        QSet<QString> keys;
        for (qsizetype row = 0; row < Options::all().size(); ++row) {
            const OptionInfo& info = Options::all()[row];
            QCOMPARE(qsizetype(info.option), row);
            QVERIFY(info.inJob || !keys.contains(info.key));
            keys << info.key;
        }
    }

    // All that the pages offer is kept with OK, and only then.
    void everyOptionIsKept() {
        // Turning on the Exif date brings a question at OK, and No is the answer that leaves it
        // on, see exifDateIsConfirmed.
        const Messages::Answers no([](const Messages::Message&) { return QMessageBox::No; });
        // A folder is compared as text, the other kinds by their value.
        const auto stored = [](const OptionInfo& info) {
            return info.control.kind == OptionControl::Folder ? QVariant(Options::text(info.option))
                                                              : Options::value(info.option);
        };
        // Cancelling comes first: it must leave the settings untouched, so OK starts from the same
        // defaults.
        for (const auto role : {QDialogButtonBox::RejectRole, QDialogButtonBox::AcceptRole}) {
            frmOption dialog(m_session, nullptr);
            std::map<Option, QVariant> expected;
            for (const OptionInfo& info : Options::all()) {
                // Leaves out options of later pages, those kept in the job and those without a
                // control.
                const bool isOffered = info.page <= OptionPage::Maintenance && !info.inJob &&
                                       info.control.kind != OptionControl::None;
                if (!isOffered) continue;
                const QVariant before = stored(info);
                const QVariant chosen = change(dialog, info);
                // A control that did not change would make both passes meaningless.
                QVERIFY2(chosen != before, qPrintable(info.key));
                expected[info.option] = role == QDialogButtonBox::AcceptRole ? chosen : before;
            }
            // Guards against a condition above that leaves out nearly everything and lets the loop
            // below pass with nothing to compare.
            QVERIFY(expected.size() > 30);
            press(dialog, role);
            for (const auto& [option, value] : expected)
                QCOMPARE(stored(Options::info(option)), value);
        }
    }

    void openWindowsFollow() {
        // Both windows are open before the dialog, so they can learn of the new options only by
        // being told.
        PhotoPane photos(m_session);
        photos.showFolder(2);
        frmPicInfo window(m_session);
        window.show();
        const int photo = photos.photos().first();
        QVERIFY(!photos.file(photo)->Caption.contains("P0000001.JPG"));

        frmOption dialog(m_session, nullptr);
        auto* line = control<QComboBox>(dialog, "ThumbnailInfo1");
        line->setCurrentIndex(line->findText("写真ファイル名"));
        control<QRadioButton>(dialog, "PicInfoMoveKeyboard1")->setChecked(true);
        // The row of the title, which the other dialog hides.
        QTimer::singleShot(0, this, [] {
            const auto* columns = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            auto* list = columns->findChild<QTreeWidget*>("lvwList");
            list->findItems("写真タイトル", Qt::MatchExactly).value(0)->setCheckState(0, Qt::Unchecked);
            ok(*columns);
        });
        control<QPushButton>(dialog, "cmdPicInfo")->click();
        const auto isTitleShown = [&] { return !window.findChild<QWidget*>("rtfPicFileTitle")->isHidden(); };
        // OK in the inner dialog is not enough; the row disappears only with OK in the outer one.
        QVERIFY(isTitleShown());
        ok(dialog);
        QVERIFY(!isTitleShown());
        QVERIFY(photos.file(photo)->Caption.first().endsWith(".JPG"));
    }

    void jobKeepsItsOptions() {
        {
            frmOption dialog(m_session, nullptr);
            // The box is found by the beginning of its text. Its state is read from the open job
            // below, not from the settings.
            for (QCheckBox* box : dialog.findChildren<QCheckBox*>())
                if (box->text().startsWith("現在開いているデータでは自動変換")) box->click();
            ok(dialog);
        }
        QCOMPARE(m_job.GetCurrentDataFlags().ConvertCurrentOff, 1);
        QCOMPARE(m_job.GetDataOptions().AutoCompactValue, 10);
        QVERIFY(!m_job.IsAutoConvertEnabled());

        // Without a job the dialog still opens, but the box for the automatic backup is greyed. OK
        // must leave the stored value of a greyed box alone, so it is still on at the end.
        m_session.close(false);
        frmOption dialog(m_session, nullptr);
        QVERIFY(control<QCheckBox>(dialog, "CorrespondExifDate")->isEnabled());
        QVERIFY(!control<QCheckBox>(dialog, "MainteAutoBackupDB")->isEnabled());
        ok(dialog);
        QVERIFY(Options::isOn(Option::MainteAutoBackupDB));
    }

    // Numbers that no choice has: from another version, or written by hand.
    void unknownNumbers() {
        // Each kind of control treats a strange number in its own way. Radio buttons fall back to
        // the first choice, and 0 is stored for 5. The list shows nothing, and OK keeps the 9. The
        // number field raises 3 to its lower limit 5, and the unknown layout 7 becomes 3.
        SaveAppSetting("Options", "AutoDateInputType", 5);
        SaveAppSetting("Options", "NodeOpenLevel", 9);
        SaveAppSetting("Options", "MailToAttach", 3);
        SaveAppSetting("Options", "LayoutID", 7);
        frmOption dialog(m_session, nullptr);
        QVERIFY(control<QRadioButton>(dialog, "AutoDateInputType0")->isChecked());
        QCOMPARE(control<QComboBox>(dialog, "NodeOpenLevel")->currentIndex(), -1);
        ok(dialog);
        QCOMPARE(Options::value(Option::AutoDateInputType), 0);
        QCOMPARE(Options::value(Option::NodeOpenLevel), 9);
        QCOMPARE(Options::value(Option::MailToAttach), 5);
        QCOMPARE(Options::value(Option::LayoutID), 3);
    }

    void numbersAreKeptWithinTheirLimits() {
        frmOption dialog(m_session, nullptr);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        dialog.showPage(OptionPage::Mail);
        auto* size = control<QSpinBox>(dialog, "MailToAttach");
        size->setFocus();
        size->selectAll();
        // The letter is refused at once, while a number above the limit may be typed. It is cut to
        // 9999 only when the field loses the focus.
        QTest::keyClicks(size, "99999x");
        QCOMPARE(size->text(), "99999");
        QTest::keyClick(size, Qt::Key_Tab);
        QCOMPARE(size->text(), "9999");
        // An emptied field is no number; OK stores the last valid value, 9999.
        size->clear();
        ok(dialog);
        QCOMPARE(Options::value(Option::MailToAttach), 9999);
    }

    void exifDateIsConfirmed_data() {
        QTest::addColumn<int>("answer");
        QTest::addColumn<bool>("isClosed");
        QTest::addColumn<bool>("isOn");
        // The box is switched on in each row. Yes switches it off again and closes, No keeps it
        // and closes, Cancel stores nothing and leaves the dialog open.
        QTest::newRow("off") << int(QMessageBox::Yes) << true << false;
        QTest::newRow("stays on") << int(QMessageBox::No) << true << true;
        QTest::newRow("back to the dialog") << int(QMessageBox::Cancel) << false << false;
    }

    void exifDateIsConfirmed() {
        QFETCH(int, answer);
        frmOption dialog(m_session, nullptr);
        dialog.show();
        control<QCheckBox>(dialog, "CorrespondExifDate")->click();
        // Set up after the click, so it answers the question that comes with OK.
        const Messages::Answers answers(
            [=](const Messages::Message&) { return QMessageBox::StandardButton(answer); });
        ok(dialog);
        QTEST(!dialog.isVisible(), "isClosed");
        QTEST(Options::isOn(Option::CorrespondExifDate), "isOn");
    }

    void pagesAndReset() {
        frmOption dialog(m_session, nullptr);
        dialog.show();
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        auto* pages = control<QListWidget>(dialog, "lvwTab");
        // Ctrl+Shift+Tab on the first page goes round to the last one, and Ctrl+Tab goes from
        // there back to the first.
        QTest::keyClick(&dialog, Qt::Key_Tab, Qt::ControlModifier | Qt::ShiftModifier);
        QCOMPARE(pages->currentItem()->text(), "メンテナンス");
        QTest::keyClick(&dialog, Qt::Key_Tab, Qt::ControlModifier);
        QCOMPARE(pages->currentRow(), 0);

        auto* title = control<QCheckBox>(dialog, "AutoTitleInput");
        auto* level = control<QComboBox>(dialog, "NodeOpenLevel");
        title->setChecked(false);
        level->setCurrentIndex(0);
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Ok; });
        // Resets the page in view only. The title box is on it and returns to its default; the
        // level is on another page and keeps the choice made here, which is not stored yet.
        control<QPushButton>(dialog, "cmdReset")->click();
        QVERIFY(title->isChecked());
        QCOMPARE(level->currentIndex(), 0); // on another page
    }

    void popupDialogStoresAtOnce() {
        frmSetToolTips dialog(nullptr);
        control<QComboBox>(dialog, "TooltipInfo10")->setCurrentIndex(17);
        ok(dialog);
        // The list was set to its entry 17 and 17 is stored, while the line that was not touched
        // keeps its default 10.
        QCOMPARE(Options::value(Option::TooltipInfo10), 17);
        QCOMPARE(Options::value(Option::TooltipInfo1), 10);
    }

    // --- layouts -------------------------------------------------------------------------------------

    void userLayouts() {
        CDesignSheets sheets{{.Name = "1sht", .ShtName = "橋梁"}, {.Name = "12sht", .ShtName = "トンネル"}};
        mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), sheets);
        {
            frmOption dialog(m_session, nullptr);
            // Switches from the fixed layouts to those of the user; the first of them is chosen
            // without a click in the list.
            control<QRadioButton>(dialog, "optLayout1")->click();
            QCOMPARE(dialog.layouts->LayoutName(), "1sht");
            control<QListWidget>(dialog, "lstUserLayout")->setCurrentRow(1);
            dialog.layouts->InitLayoutList(); // as after one was changed
            // Reading the list again keeps the choice by its name.
            QCOMPARE(dialog.layouts->LayoutName(), "12sht");
            CDesignSheets more = sheets;
            more << CDesignSheet{.Name = "3sht"};
            mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), more);
            dialog.layouts->InitLayoutList(); // as after one was drawn
            // A layout that was not there at the last reading becomes the choice, in place of the
            // one chosen before.
            QCOMPARE(dialog.layouts->LayoutName(), "3sht");
            control<QListWidget>(dialog, "lstUserLayout")->setCurrentRow(1);
            ok(dialog);
        }
        QCOMPARE(Options::value(Option::LayoutID), PageLayouts::UserLayout);
        QCOMPARE(Options::text(Option::LayoutName), "12sht");

        // Takes "12sht" out of the file while the settings still name it. The dialog then has no
        // choice, and OK gives a message and stays open instead of storing a layout that does not
        // exist.
        sheets.removeLast();
        mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), sheets);
        QStringList told;
        const Messages::Answers listen([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        frmOption dialog(m_session, nullptr);
        dialog.show();
        QVERIFY(!dialog.layouts->hasChoice());
        ok(dialog);
        QCOMPARE(told, QStringList{"使用するレイアウト名を選択して下さい。"});
        QVERIFY(dialog.isVisible());

        QFile file(PageLayouts::userFile());
        // Cut by five bytes, the file can no longer be read as a whole.
        QVERIFY(file.resize(file.size() - 5));
        frmSelectLayout6 other(nullptr);
        other.layouts->choose(PageLayouts::UserLayout, "1sht");
        // Choosing in a dialog that is not shown yet gives no message; it comes once the window is
        // there, which makes two with the one above.
        QCOMPARE(told.size(), 1);
        other.show();
        QTRY_COMPARE(told.size(), 2); // why the list is empty
    }

    void nameOfANewLayout() {
        QStringList told;
        const Messages::Answers listen([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        const CDesignSheets others{{.Name = "1sht", .ShtName = "橋梁"}};
        frmCreateLayout dialog(others, nullptr);
        // Each name but the last is refused with its own message and leaves the dialog open:
        // blanks only, a name another layout shows, and a character that cannot be used. The
        // fourth is accepted in silence, hence three messages.
        for (const char* name : {" ", "橋梁", "護岸😀", "護岸"}) {
            dialog.findChild<QLineEdit*>()->setText(name);
            ok(dialog);
        }
        QCOMPARE(told, (QStringList{"レイアウト名を入力してください。",
                                    "橋梁は既に存在します。違うレイアウト名にしてください",
                                    "使用できない文字があります。: 😀"}));
        QCOMPARE(dialog.result(), QDialog::Accepted);
    }

    // The editor has a window of its own. Meanwhile the dialog is hidden and the main window waits; then it
    // goes on with what was drawn.
    void layoutIsDrawnFromADialog() {
        const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
        // The album stands between the main window and the dialog, as in the program. Its field
        // has the keyboard and must have it again at the end.
        QWidget main, album(&main, Qt::Dialog);
        QLineEdit field(&album);
        main.show();
        album.show();
        field.setFocus();
        frmSelectLayout6 dialog(&album);
        const auto click = [&](const char* name) {
            // The click is queued, so the slot of the timer returns before the button opens its
            // window. The timer is then free to work that window.
            QTimer::singleShot(0, control<QPushButton>(dialog, name), &QPushButton::click);
        };

        int drawn = 0;
        QTimer user;
        // Looks every 50 ms at what is open and takes the next step: choose the user's layouts and
        // press New, enter the name, save and close the editor, press Edit, save and close again,
        // then OK. The count in drawn tells which of these is due.
        connect(&user, &QTimer::timeout, this, [&] {
            QMainWindow* editor = nullptr;
            for (QWidget* window : QApplication::topLevelWidgets())
                if (window->objectName() == u"frmDesign" && window->isVisible())
                    editor = qobject_cast<QMainWindow*>(window);
            // Asked before the editor, because a modal question would block the window behind it.
            if (auto* question = qobject_cast<frmCreateLayout*>(QApplication::activeModalWidget())) {
                question->findChild<QLineEdit*>()->setText("護岸用");
                ok(*question);
            } else if (editor) {
                // Counts a drawing only if the dialog was hidden, the main window disabled and the
                // session busy during it, so the 2 checked below also proves these three for both
                // drawings.
                drawn += !dialog.isVisible() && !main.isEnabled() && m_session.isBusy();
                editor->findChild<CommandBars*>()->click("IDM_MNUFILEOVWRITE");
                editor->close();
            } else if (dialog.isVisible() && drawn == 0) {
                control<QRadioButton>(dialog, "optLayout1")->click();
                click("cmdNew");
            } else if (dialog.isVisible() && drawn == 1) {
                click("cmdEdit");
            } else if (dialog.isVisible()) {
                ok(dialog);
            }
        });
        user.start(50);
        QCOMPARE(mdlStyleFileIO::exec(dialog, dialog.layouts, m_session, &main), int(QDialog::Accepted));
        QCOMPARE(drawn, 2);
        // The waiting state has to be undone completely, or the main window could not be used
        // after the editor.
        QVERIFY(main.isEnabled() && !main.isMinimized() && !m_session.isBusy());
        QCOMPARE(album.focusWidget(), &field);
        QCOMPARE(dialog.layouts->LayoutID(), PageLayouts::UserLayout);
        QCOMPARE(PageLayouts::load().user.Item(dialog.layouts->LayoutName())->ShtName, "護岸用");

        // The settings name the layout that is deleted next. They must not keep pointing at it,
        // and with the last layout its file goes too.
        Options::store(Option::LayoutID, PageLayouts::UserLayout);
        Options::store(Option::LayoutName, dialog.layouts->LayoutName());
        QVERIFY(mdlStyleFileIO::DeleteUserLayout(nullptr, dialog.layouts->LayoutName()));
        QCOMPARE(Options::value(Option::LayoutID), 3); // for new albums
        QVERIFY(!QFile::exists(PageLayouts::userFile()));
    }

    void layoutOfAPage() {
        frmSelectLayout6 dialog(nullptr);
        dialog.layouts->choose(4, {});
        control<QCheckBox>(dialog, "StyleMirror")->click();
        // This box is checked at first, so the click takes the mark away.
        control<QCheckBox>(dialog, "chkAfterPage")->click();
        ok(dialog);
        QCOMPARE(dialog.layouts->LayoutID(), 4);
        QVERIFY(!dialog.ChangeAfterPage());
        // The mirrored style is stored as an option, while the layout chosen here stays with the
        // dialog: its result is 4 and the option keeps 3.
        QVERIFY(Options::isOn(Option::StyleMirror));
        QVERIFY(!Options::isOn(Option::LayoutModify));
        QCOMPARE(Options::value(Option::LayoutID), 3); // only the page's
    }
};

QTEST_MAIN(tst_frmOption)
#include "tst_frmOption.moc"
