// The viewer's wizard, by the keyboard and from the command line. KEEP_PICTURES=FOLDER leaves pictures there.
#include "CXMLImport.h"
#include "Messages.h"
#include "SampleDelivery.h"
#include "Text.h"
#include "WindowLook.h"
#include "WizardUser.h"

#include <QLineEdit>
#include <QTest>

#include <sys/stat.h>

// Runs the import wizard on a real CXMLImport, first by typing a path into its pages, then by
// handing it the medium at the start, and compares what the user is told with the state of the
// importer and its database file. SampleDelivery writes the media, WizardUser acts on the pages
// and records which were shown and how it ended, and Messages::Answers answers the questions. The
// importer lives as long as the test object, so init() has to point it at a new folder before each
// test.
class CXMLImportTest : public QObject {
    Q_OBJECT

private slots:
    // Qt Test calls this before each test and each data row. Replacing m_place deletes the former
    // folder together with the database that was written there.
    void init() {
        m_place = std::make_unique<QTemporaryDir>();
        m_import.FileName = m_place->filePath("picinfo.pvw");
    }

    void goesThroughAllPages() {
        SampleDelivery sample;
        const QString medium = sample.deliver({.IndexD = 15, .Photo = 14});
        const Messages::Answers no([](const Messages::Message&) { return QMessageBox::No; });
        QStringList faults;
        WizardUser user;
        // Runs on every page. Only the page that asks for the path gets input; the short wait lets
        // the wizard react to Return before its look is examined.
        const auto look = [&](WizardFrame& wizard) {
            if (wizard.currentPage() == u"selectdata") {
                auto* path = wizard.findChild<QLineEdit*>("txtKoji");
                path->setText(medium + "/INDEX_D.XML");
                QTest::keyClick(path, Qt::Key_Return);
                QTest::qWait(50);
            }
            faults << WindowLook::faults(wizard, "viewer's import, " + wizard.currentPage());
        };
        for (const char* page : {"introduction", "selectdata", "confirm", "progress", "finish"})
            user.onPage[page] = look;
        QVERIFY(m_import.StartWizard(nullptr));
        // Empty entries stand for no fault, so they go before the list is judged.
        faults.removeAll(QString());
        QVERIFY2(faults.isEmpty(), qPrintable(faults.join(u'\n')));
        QCOMPARE(user.pages.size(), 5);
        QCOMPARE(user.outcome.text, "提出データの読込みは正常に終了しました。");
        QCOMPARE(m_import.MediaDir(), medium);
        QCOMPARE(m_import.Medium().Codes.IndexD, 15);
        QVERIFY(QFile::exists(m_import.FileName));
    }

    // No page that tells nothing new; failures show all the same.
    void readsAMediumThatIsNamed() {
        SampleDelivery sample;
        const QString medium = sample.deliver({.IndexC = 20, .Photo = 14});
        {
            // The block ends this user's life before the next one is created, so that only one of
            // them acts on a wizard.
            WizardUser user;
            QVERIFY(m_import.StartWizard(nullptr, medium));
            QVERIFY2(user.pages.size() <= 2, qPrintable(user.pages.join(u' ')));
        }

        // Called by hand for a new file name, because the first import has already written its
        // database under the old one.
        init();
        QVERIFY(QFile::resize(medium + "/PHOTO/PHOTO.XML", 1500));
        WizardUser other;
        // The path of the index file serves as well as its folder. The wizard returns true
        // although the outcome is a failure.
        QVERIFY(m_import.StartWizard(nullptr, medium + "/INDEX_C.XML"));
        QVERIFY(!other.outcome.succeeded);
        for (const char* text : {"読み込んだ写真は 1 枚です。", "PHOTO.XML の 51 行目"})
            QVERIFY2(other.outcome.text.contains(text), qPrintable(other.outcome.text));
    }

    void offersAnotherMedium_data() {
        QTest::addColumn<QByteArray>("name"); // of a folder where the user looks
        QTest::addColumn<bool>("isGarbled");
        QTest::newRow("nothing there") << QByteArray("橋梁工事") << false;
        QTest::newRow("as unpacked from a ZIP file of Windows") << Text::toCp932(u"橋梁工事") << true;
    }
    void offersAnotherMedium() {
        QFETCH(QByteArray, name);
        const QTemporaryDir place;
        // The name goes to the system as raw bytes: CP932 isn't valid UTF-8 and wouldn't survive
        // the way through a QString.
        QCOMPARE(mkdir((QFile::encodeName(place.path()) + '/' + name).constData(), 0700), 0);
        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Yes;
        });
        WizardUser user;
        // Yes to the first message leads to this page, where the user closes the wizard; Yes to
        // the second one then ends it without a database.
        user.onPage["selectdata"] = [](WizardFrame& wizard) { wizard.reject(); };
        QVERIFY(!m_import.StartWizard(nullptr, place.path()));
        QCOMPARE(told.size(), 2); // that it isn't there, and whether to stop
        QTEST(told.first().contains("文字化け"), "isGarbled");
        QVERIFY(!QFile::exists(m_import.FileName));
    }

private:
    std::unique_ptr<QTemporaryDir> m_place;
    CXMLImport m_import;
};

// Q_OBJECT stands in a source file here, so the output of moc has to be included behind the class.
QTEST_MAIN(CXMLImportTest)
#include "tst_CXMLImport.moc"
