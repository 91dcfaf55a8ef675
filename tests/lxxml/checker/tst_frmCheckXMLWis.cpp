// The checker as its user has it: through all pages by the keyboard, on media that are good, broken, missing
// or given up, and what its last page and its lists tell then. KEEP_PICTURES=FOLDER leaves pictures there.
#include "Messages.h"
#include "SampleDelivery.h"
#include "Text.h"
#include "WindowLook.h"
#include "frmCheckXMLWis.h"
#include "frmDataCheckReport.h"
#include "frmFileNoMsg.h"
#include "frmReplaceDisk.h"

#include <QApplication>
#include <QDir>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTest>
#include <QTimer>

using Change = std::function<void(const QString& folder)>;
// Lets a test's data table hold a function, which QFETCH then takes out by its type.
Q_DECLARE_METATYPE(Change)

static const QString notChecked = "チェックは行われていません。";

// Each test delivers a sample medium, may damage it, and takes the wizard over its pages to
// "finish", where the outcome, the lines beside the report buttons and the list of findings must
// agree. Prompts that open during a check are modal, so timers answer them from within the event
// loop.
class tst_frmCheckXMLWis : public QObject {
    Q_OBJECT

    SampleDelivery m_sample;

    // The key goes where the user's would, to the widget with the focus, so a page that puts the
    // focus wrongly fails here. Without a focus the window itself gets it.
    static void press(QWidget& window, Qt::Key key, Qt::KeyboardModifiers modifiers = Qt::NoModifier) {
        QWidget* focus = window.focusWidget();
        QTest::keyClick(focus ? focus : &window, key, modifiers);
    }
    // Faults of the look.
    static QString look(QWidget& window, const QString& name) {
        // Gives layout and painting time to settle before the look is judged. An empty result
        // means no faults.
        QTest::qWait(50);
        return WindowLook::faults(window, name);
    }
    // What stands beside a report's button, which can be pressed when there is something to show.
    static QString reportLine(const QWidget& wizard, const char* button, bool isEnabled) {
        // A wrong state of the button comes back as a text of its own, so that the caller's
        // comparison shows it.
        const auto* report = wizard.findChild<QPushButton*>(button);
        if (report->isEnabled() != isEnabled) return "the button is wrong";
        for (const QLabel* label : report->parentWidget()->findChildren<QLabel*>())
            if (label->y() <= report->geometry().center().y() && label->geometry().bottom() >= report->y())
                return label->text();
        return {};
    }

private slots:
    void goesThroughByKeyboard() {
        const QString folder = m_sample.deliver({.IndexC = 20, .Photo = 14});
        frmCheckXMLWis wizard;
        wizard.show();
        QVERIFY(QTest::qWaitForWindowActive(&wizard));
        QCOMPARE(look(wizard, "start"), QString());
        press(wizard, Qt::Key_Return);
        QCOMPARE(wizard.currentPage(), "source");
        // Nothing is typed yet, so there is nowhere to go on to.
        QVERIFY(!wizard.findChild<QPushButton*>("cmdNext")->isEnabled());
        // The path of a file on the medium must do as well as that of its folder.
        QTest::keyClicks(wizard.focusWidget(), folder + "/INDEX_C.XML");
        press(wizard, Qt::Key_Return); // tells what it is
        QCOMPARE(wizard.currentPage(), "source");
        QCOMPARE(look(wizard, "source"), QString());
        press(wizard, Qt::Key_N, Qt::AltModifier);
        // Nothing is pressed on the page of the check: after "confirm" the wizard comes to
        // "finish" by itself, hence the waiting.
        for (const char* page : {"settings", "confirm"}) {
            QTRY_COMPARE(wizard.currentPage(), page);
            QCOMPARE(look(wizard, page), QString());
            press(wizard, Qt::Key_Return);
        }
        QTRY_COMPARE(wizard.currentPage(), "finish");
        QCOMPARE(look(wizard, "finish"), QString());
        QVERIFY(wizard.outcome().succeeded);
        QCOMPARE(wizard.outcome().text, "エラーは見つかりませんでした。");
        press(wizard, Qt::Key_Return);
        QVERIFY(!wizard.isVisible());
    }

    void tellsWhatItFound_data() {
        QTest::addColumn<Change>("change");
        QTest::addColumn<QString>("outcome"); // holds this
        QTest::addColumn<QString>("index");   // beside the buttons
        QTest::addColumn<QString>("photos");
        const QString goodIndex = "工事情報にエラーはありません。",
                      badIndex = "工事情報にエラーが見つかりました。";
        const QString goodPhotos = "写真情報にエラーはありません。",
                      badPhotos = "写真情報にエラーが見つかりました。";

        // Even a mere notice makes the photos bad and the outcome no success.
        QTest::newRow("missing photo")
            << Change([](const QString& folder) { QFile::remove(folder + "/PHOTO/PIC/P0000002.JPG"); })
            << "エラーが見つかりました。\n[エラー] 0 件、[警告] 0 件、[注意] 1 件" << goodIndex << badPhotos;
        // The file ends within an element after 1500 bytes, and the outcome must name the line
        // where reading stopped. The index file is still checked and found good.
        QTest::newRow("cut photo file")
            << Change([](const QString& folder) { QFile::resize(folder + "/PHOTO/PHOTO.XML", 1500); })
            << "PHOTO.XML 51 行" << goodIndex << badPhotos;
        QTest::newRow("cut index file")
            << Change([](const QString& folder) { QFile::resize(folder + "/INDEX_C.XML", 1000); })
            << "INDEX_C.XML 31 行" << badIndex << goodPhotos;
        QTest::newRow("no photos") << Change([](const QString& folder) {
            QDir(folder + "/PHOTO").removeRecursively();
        }) << "PHOTO.XML" << goodIndex
                                   << badPhotos;
        // The document type INDE_C04.DTD stays behind and shows that an index file belongs here.
        // In the next row it is gone too, and the medium counts as one of photos alone.
        QTest::newRow("no index file")
            << Change([](const QString& folder) { QFile::remove(folder + "/INDEX_C.XML"); })
            << "ファイルが見つかりません。 (INDEX_C.XML)" << badIndex << goodPhotos;
        QTest::newRow("photos alone") << Change([](const QString& folder) {
            QFile::remove(folder + "/INDEX_C.XML");
            QFile::remove(folder + "/INDE_C04.DTD");
        }) << "エラーは見つかりませんでした。"
                                      << notChecked << goodPhotos;
    }

    void tellsWhatItFound() {
        QFETCH(Change, change);
        QFETCH(QString, outcome);
        QFETCH(QString, index);
        QFETCH(QString, photos);
        const QString folder = m_sample.deliver({.IndexC = 20, .Photo = 14});
        change(folder);
        QTimer user;
        connect(&user, &QTimer::timeout, this, [] { // whatever is missing, go on
            // The prompt comes up during the check and blocks it. Ticks without such a prompt do
            // nothing, so the timer can run through the whole test.
            if (auto* prompt = qobject_cast<frmFileNoMsg*>(QApplication::activeModalWidget()))
                QTest::keyClick(prompt, Qt::Key_A, Qt::AltModifier);
        });
        user.start(20);

        frmCheckXMLWis wizard;
        wizard.show();
        // A good path leads past "start" and "source", and then "settings" is the first page:
        // going back stays there.
        wizard.StartWithPath(folder);
        QCOMPARE(wizard.currentPage(), "settings");
        wizard.goBack();
        QCOMPARE(wizard.currentPage(), "settings");
        // Once to "confirm" and once more to begin the check.
        wizard.goNext();
        wizard.goNext();
        QTRY_COMPARE(wizard.currentPage(), "finish");
        QCOMPARE(look(wizard, QTest::currentDataTag()), QString());
        QVERIFY2(wizard.outcome().text.contains(outcome), qPrintable(wizard.outcome().text));
        // These words stand in the texts about errors alone. "Not checked" is no error, so photos
        // without an index file still succeed.
        const bool isIndexBad = index.contains("見つかりました"),
                   arePhotosBad = photos.contains("見つかりました");
        QCOMPARE(wizard.outcome().succeeded, !isIndexBad && !arePhotosBad);
        QCOMPARE(reportLine(wizard, "cmdKojiReport", isIndexBad), index);
        QCOMPARE(reportLine(wizard, "cmdPhotoReport", arePhotosBad), photos);

        // A good medium may have no list at all, or one that is not shown; a bad one must have it
        // in view.
        auto* report = wizard.findChild<frmDataCheckReport*>(); // opens by itself
        QCOMPARE(report && report->isVisible(), isIndexBad || arePhotosBad);
        if (!report) return;
        QCOMPARE(look(*report, QTest::currentDataTag() + QString(" list")), QString());
        QCOMPARE(report->KojiErrorsCount() > 0, isIndexBad);
        QCOMPARE(report->PicErrorsCount() > 0, arePhotosBad);
    }

    void leavesAWayBackFromAnUnknownPath() {
        QStringList messages;
        const Messages::Answers user([&](const Messages::Message& message) {
            messages << message.text;
            return QMessageBox::Ok;
        });
        frmCheckXMLWis wizard;
        wizard.show();
        // Unlike a good path, this one ends on "source" with a message, and going on without a
        // change gives the message again.
        wizard.StartWithPath("/no/such/medium");
        QCOMPARE(wizard.currentPage(), "source");
        QCOMPARE(messages.size(), 1);
        QVERIFY(messages[0].contains("/no/such/medium"));
        wizard.goNext();
        QCOMPARE(wizard.currentPage(), "source");
        QCOMPARE(messages.size(), 2);

        wizard.findChild<QLineEdit*>("txtKoji")->setText(m_sample.deliver({.IndexD = 15, .Photo = 14}));
        wizard.goNext();
        QCOMPARE(wizard.currentPage(), "settings");
        // Here "source" was really visited, so there are two steps back: to "source" and to
        // "start".
        wizard.goBack();
        wizard.goBack();
        QCOMPARE(wizard.currentPage(), "start");
    }

    void aCancelledCheckIsNoGoodOne() {
        // Says Yes to whatever is asked, such as whether to cancel.
        const Messages::Answers answers([](const Messages::Message&) { return QMessageBox::Yes; });
        frmCheckXMLWis wizard;
        QTimer user;
        connect(&user, &QTimer::timeout, this, [&wizard] {
            if (wizard.currentPage() == "check") wizard.findChild<QPushButton*>("cmdCancel")->click();
        });
        // An interval of 0 fires whenever the event loop has nothing else to do, which catches the
        // page of the check however short it is.
        user.start(0);
        wizard.show();
        wizard.StartWithPath(m_sample.deliver({.IndexC = 20, .Photo = 14}));
        wizard.goNext();
        wizard.goNext();
        QTRY_COMPARE(wizard.currentPage(), "finish");
        QVERIFY(!wizard.outcome().succeeded);
        QCOMPARE(wizard.outcome().text, "ユーザーにより提出データのチェックが中断されました。");
        QCOMPARE(reportLine(wizard, "cmdPhotoReport", false), notChecked);
    }

    // What was found before stays.
    void aRefusedDiscEndsTheCheckOfPhotos() {
        const QString folder = m_sample.deliver({.IndexC = 9, .Photo = 2});
        QFile file(folder + "/PHOTO/PHOTO.XML");
        QVERIFY(file.open(QIODevice::ReadWrite));
        QString text = Text::fromCp932(file.readAll());
        // Returns whether the last page came, for the caller to verify: the test macros return
        // without a value and would not fit in a function that gives a bool.
        const auto finish = [&folder](frmCheckXMLWis& wizard) {
            wizard.show();
            wizard.StartWithPath(folder);
            wizard.goNext();
            wizard.goNext();
            return QTest::qWaitFor([&] { return wizard.currentPage() == "finish"; });
        };
        // The medium is checked untouched first, so that what is found later comes from the
        // changes below.
        frmCheckXMLWis whole;
        QVERIFY(finish(whole));
        QCOMPARE(whole.outcome().text, "エラーは見つかりませんでした。");
        QCOMPARE(reportLine(whole, "cmdKojiReport", false), "工事情報にエラーはありません。");

        QTimer user;
        connect(&user, &QTimer::timeout, this, [] {
            // Escape refuses the disc that the prompt asks for.
            if (auto* prompt = qobject_cast<frmReplaceDisk*>(QApplication::activeModalWidget()))
                QTest::keyClick(prompt, Qt::Key_Escape);
        });
        user.start(20);
        const QString medium = "<メディア番号>";
        // Taking out the name of the works gives a finding about the works, though it stands in
        // PHOTO.XML. Then the last photo is moved from medium 1 to medium 2. The position is
        // looked up after the name is gone, as the first replace() runs before the arguments of
        // the second; otherwise it would point too far.
        text.replace("○○川護岸工事", "")
            .replace(text.lastIndexOf(medium + '1'), medium.size() + 1, medium + '2');
        // Reading left the position at the end. Without seek(0) the new text would follow a gap of
        // zero bytes.
        file.resize(0);
        file.seek(0);
        file.write(Text::toCp932(text));
        file.close();
        // The files of the photo that is now said to be on medium 2 must be missing here, so that
        // the check has to ask for that disc.
        for (const char* name : {"PIC/P0000002.JPG", "DRA/D0000002.JPG"})
            QVERIFY(QFile::remove(folder + "/PHOTO/" + name));
        frmCheckXMLWis cancelled;
        QVERIFY(finish(cancelled));
        QCOMPARE(cancelled.outcome().text, "ユーザーにより提出データのチェックが中断されました。");
        // The finding about the works was made before the refusal and keeps its button and the
        // list, while the photos count as not checked.
        QCOMPARE(reportLine(cancelled, "cmdKojiReport", true), "工事情報にエラーが見つかりました。");
        QCOMPARE(reportLine(cancelled, "cmdPhotoReport", false), notChecked);
        QVERIFY(cancelled.findChild<frmDataCheckReport*>()->isVisible());
    }
};

QTEST_MAIN(tst_frmCheckXMLWis)
#include "tst_frmCheckXMLWis.moc"
