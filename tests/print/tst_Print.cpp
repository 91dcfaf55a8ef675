// The library as the main program uses it: each task opens the job, shows its window and gives the job back.
#include "Database.h"
#include "LXPRTSY8.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basGetSpecialFolder.h"
#include "basRegCtrlEx.h"
#include "mdlCreateObject.h"

#include <QApplication>
#include <QComboBox>
#include <QDesktopServices>
#include <QDialog>
#include <QDir>
#include <QRadioButton>
#include <QTest>
#include <QTimer>
#include <QToolBar>
#include <QUrl>

using namespace LXPRTSY8;

// Calls the print system through the object that mdlCreateObject makes, with nothing but a data
// file set, and watches the modal windows that come up. Each call blocks while its window is open,
// so timers set beforehand find the active window, act on it and close it. The sample job is
// shared: the first test fills it, the last one empties its album, and it is closed before the
// library opens it. What reaches the job is checked by opening the same file again with a
// ProjectDatabase.
class tst_Print : public QObject {
    Q_OBJECT

    QStringList m_told;
    // Each message is answered with OK and remembered, so an empty m_told proves that nothing was
    // said.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return QMessageBox::Ok;
    }};
    SampleJob m_sample;
    QString m_opened;

    // The title of the window that a task shows; it is closed by OK or Cancel.
    template <typename Task>
    static QString windowOf(Task&& task, bool accepts = false) {
        QString title;
        // Looks again every 20 ms, since the task may need a while before its window is up.
        // Closing the window ends its event loop and lets the task return; without a window the
        // title stays empty.
        QTimer timer;
        connect(&timer, &QTimer::timeout, [&] {
            auto* window = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (!window) return;
            title = window->windowTitle();
            accepts ? window->accept() : window->reject();
        });
        timer.start(20);
        task();
        return title;
    }

public slots:
    // QDesktopServices calls this by name, so it has to be a slot. It is a public one because Qt
    // Test runs the private slots as tests.
    void open(const QUrl& url) { m_opened = url.toLocalFile(); }

private slots:
    void showsEachKind() {
        m_sample.fill();
        m_sample.close();
        const auto print = mdlCreateObject::CreatePrintSystem();
        QVERIFY(print);
        print->DataFile = m_sample.databaseFile();
        // A value left in the program's settings. The records read further down must still equal
        // the defaults, so it may not get into this job.
        basRegCtrlEx::SaveAppSetting("Print", "StyleSpread", 1); // of the job before
        const QString preview = "印刷プレビュー";
        QCOMPARE(windowOf([&] { print->ShowPreview(nullptr, JobKind::Album, 1); }), preview);
        QCOMPARE(windowOf([&] { print->ShowPreview(nullptr, JobKind::Thumbnails, 1, Photos::OfFolderTree); }),
                 preview);
        QCOMPARE(windowOf([&] { print->ShowPreview(nullptr, JobKind::Cover); }), preview);
        // The window is cancelled, and the call has to report that with false.
        QCOMPARE(windowOf([&] { QVERIFY(!print->ShowPrintDlg(nullptr, 1)); }), "印刷");

        QCOMPARE(windowOf([&] { QVERIFY(print->ShowPageSet(nullptr, JobKind::Album)); }, true),
                 "アルバム印刷のページ設定");
        print->DataFile.clear(); // without a job, too
        QCOMPARE(windowOf([&] { QVERIFY(!print->ShowPageSet(nullptr, JobKind::Album)); }),
                 "アルバム印刷のページ設定");
        QCOMPARE(m_told, QStringList());

        // Looking at something and going on leaves no choice behind. Booklets are the job's own.
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(m_sample.databaseFile())); // it was given back
        // The setup of the albums was closed with OK, yet without a change nothing is written for
        // any of the three kinds.
        for (const int kind : {0, 1, 2})
            QCOMPARE(job.GetPageSettings(kind), PageSettings());
        // Given back before the library opens the same file again.
        job.CloseProjectDatabase(false);

        // What the user changes stays: here the orientation.
        print->DataFile = m_sample.databaseFile();
        QTimer::singleShot(0, this, [] {
            auto* setup = static_cast<QDialog*>(QApplication::activeModalWidget());
            // Searched beside the paper list, since another page may have a button of the same
            // name.
            const QWidget* paper = setup->findChild<QComboBox*>("cboPaper")->parentWidget();
            auto* across = paper->findChild<QRadioButton*>("optLandscape");
            // Were it checked already, the click would change nothing and the test would prove
            // nothing.
            QVERIFY(!across->isChecked());
            across->click();
            setup->accept();
        });
        print->ShowPageSet(nullptr, JobKind::Album);
        QVERIFY(job.OpenProjectFile(m_sample.databaseFile()));
        const PageSettings record = job.GetPageSettings(0);
        // Only the orientation differs from the defaults; the other fields must not be written
        // along with it.
        QCOMPARE(record, PageSettings{.Orientation = 2});
    }

    // It can't keep its page setup, but that holds as long as the program runs. Its cover goes to the
    // documents.
    void printsAWriteProtectedJob() {
        m_sample.close();
        QFile::setPermissions(m_sample.databaseFile(), QFile::ReadOwner);
        basGetSpecialFolder::MakeDocumentsFolder();
        // Catches the request to open the exported document, so no word processor starts and the
        // path ends up in m_opened.
        QDesktopServices::setUrlHandler("file", this, "open");
        const auto print = mdlCreateObject::CreatePrintSystem();
        print->DataFile = m_sample.databaseFile();
        // Returns the choice found on opening, then sets the new one. The first call finds 0 and
        // sets 2; the second finds that 2, though the job couldn't store it. -1 would mean that no
        // window came.
        const auto chooseBooklets = [&](int choice) {
            int before = -1;
            QTimer::singleShot(0, this, [&] {
                auto* setup = static_cast<QDialog*>(QApplication::activeModalWidget());
                auto* booklets = setup->findChild<QComboBox*>("cboSpread");
                before = booklets->currentIndex();
                booklets->setCurrentIndex(choice);
                setup->accept();
            });
            print->ShowPageSet(nullptr, JobKind::Album);
            return before;
        };
        QCOMPARE(chooseBooklets(2), 0);
        QTimer::singleShot(0, this, [] {
            auto* preview = static_cast<QDialog*>(QApplication::activeModalWidget());
            for (QAction* action : preview->findChild<QToolBar*>()->actions())
                if (action->text().startsWith("ｴｸｽﾎﾟｰﾄ")) action->trigger();
            // Closes the preview only after the export has been triggered.
            QTimer::singleShot(50, preview, &QDialog::reject);
        });
        print->ShowPreview(nullptr, JobKind::Cover);
        QCOMPARE(chooseBooklets(0), 2);
        QDesktopServices::unsetUrlHandler("file");
        // The next test deletes from this job, so it must be writable again.
        QFile::setPermissions(m_sample.databaseFile(), QFile::ReadOwner | QFile::WriteOwner);
        QCOMPARE(m_told, QStringList());
        QCOMPARE(m_opened, QDir::homePath() + "/Documents/表紙.rtf");
        QVERIFY(QFile::exists(m_opened));
    }

    void tellsOfAnAlbumWithoutPages() {
        m_sample.database().execute("DELETE FROM tAlbumPics");
        m_sample.database().execute("DELETE FROM tAlbumPage");
        m_sample.close();
        const auto print = mdlCreateObject::CreatePrintSystem();
        print->DataFile = m_sample.databaseFile();
        // No timer waits for a window here: the message has to come instead of the preview, which
        // would otherwise stay open and block the test.
        print->ShowPreview(nullptr, JobKind::Album, 1);
        QCOMPARE(m_told, QStringList("印刷可能なデータがありません。"));
    }
};

QTEST_MAIN(tst_Print)
#include "tst_Print.moc"
