// Opens every old job of a data folder as the program does: from the list of jobs, through the question and
// the wizards. With OLD_JOBS=FOLDER it takes the jobs there, and leaves them there, converted.
#include "Database.h"
#include "InstallFolder.h"
#include "JobFiles.h"
#include "JobList.h"
#include "JobSession.h"
#include "JobSummary.h"
#include "Messages.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "WizardFrame.h"
#include "basRegCtrlEx.h"
#include "frmSelectKoji.h"
#include "mdlLX6App.h"

#include <QApplication>
#include <QDir>
#include <QDirIterator>
#include <QPushButton>
#include <QTest>
#include <QTimer>

// Takes each job that FindJobs reports through the same steps as a user: choose it in the list,
// press the button, let the wizards run, open the result. Nobody sits at the screen, so m_answers
// says yes to messages while a timer calls clickOn, which pages through wizards. Both leave their
// texts in m_told and m_outcome, which explain a failure. The summary read before opening is
// compared with the one read afterwards.
class tst_oldjobs : public QObject {
    Q_OBJECT

    QTemporaryDir m_place;
    QStringList m_told;
    // Lives as long as the test object, so that no message box can wait for a click at any point
    // of the run.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return QMessageBox::Yes;
    }};

    static QString samples() { return QFINDTESTDATA("../support/jet/jobs"); }

    // Keeps the paths below the folder: from/a/b.lxg becomes to/a/b.lxg. Folders are made for the
    // files they hold, so empty ones don't come along.
    static void copyFolder(const QString& from, const QString& to) {
        QDirIterator file(from, QDir::Files, QDirIterator::Subdirectories);
        while (file.hasNext()) {
            const QString target = to + u'/' + QDir(from).relativeFilePath(file.next());
            QDir().mkpath(QFileInfo(target).path());
            Paths::copyFile(file.filePath(), target, Paths::Durability::Cached);
        }
    }

    QString folder() const {
        const QString wanted = qEnvironmentVariable("OLD_JOBS");
        return wanted.isEmpty() ? m_place.path() : wanted;
    }

    // Clicks through a wizard, whenever one shows. Returns what its last page told.
    QString m_outcome;
    // Runs from the timer, because the click on the button doesn't return while a modal wizard is
    // open. Each call turns one page. On the last page the outcome is read before reject() closes
    // the wizard.
    void clickOn() {
        auto* wizard = qobject_cast<WizardFrame*>(QApplication::activeModalWidget());
        if (!wizard) return;
        if (wizard->currentPage() != u"finish") return wizard->goNext();
        m_outcome = wizard->outcome().text;
        wizard->reject();
    }

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
        // Samples are copied only into the temporary folder. A folder named by OLD_JOBS is worked
        // on directly.
        if (folder() == m_place.path()) copyFolder(samples(), folder());
        basRegCtrlEx::SaveAppSetting("Common", "DataPath", folder());
    }

    void everyJobOpens() {
        ProjectDatabase job(ProjectDatabase::Owner::MainProgram);
        JobSession session(job);
        QTimer clicks;
        connect(&clicks, &QTimer::timeout, this, &tst_oldjobs::clickOn);
        clicks.start(20);

        const QStringList files = FindJobs(folder());
        QVERIFY(!files.isEmpty());
        for (const QString& file : files) {
            const auto before = ReadJobSummary(file);
            // A file whose summary can't be read is passed over, as there would be nothing to
            // compare with later.
            if (!before) continue;
            // Both texts are emptied for each job, so that a failure shows only what was said
            // about this one.
            m_told.clear();
            m_outcome.clear();
            frmSelectKoji menu(job, [](frmSelectKoji::Action) { return true; });
            menu.SetViewIndex(frmSelectKoji::JobsView);
            menu.show();
            auto* jobs = menu.findChild<JobList*>("lvwKoji");
            // The list may fill after the window shows, so this waits, with events running, until
            // the job has its item.
            QTRY_VERIFY(jobs->item(file));
            jobs->setCurrentItem(jobs->item(file));
            menu.findChild<QPushButton*>("scmdOpen")->click();
            QVERIFY2(menu.action() == frmSelectKoji::OpenJob,
                     qPrintable(file + '\n' + m_told.join('\n') + m_outcome));
            // Opens the file that the menu names, and the checks below read session.file(), so the
            // job is followed even if conversion gave it another path.
            QVERIFY2(JobFiles::Open(session, menu.FileName(), nullptr), qPrintable(file));
            QVERIFY(!job.IsReadOnly());
            const auto after = ReadJobSummary(session.file());
            QVERIFY(after);
            QCOMPARE(after->Name, before->Name);
            // A converted job names this program, whereas a Hestrel job keeps the name of its own
            // software.
            QCOMPARE(after->Software, IsHestrelJob(file) ? before->Software : QString("Lumidex 8.0"));
            qInfo("%s: %d photos%s", qPrintable(session.file()),
                  job.GetConnection().number("SELECT count(*) FROM tPicInfo"),
                  m_outcome.isEmpty() ? "" : qPrintable("\n" + m_outcome));
            // The session and the connection serve all the jobs in turn, so each has to be closed
            // before the next.
            session.close(false);
        }
    }
};

QTEST_MAIN(tst_oldjobs)
#include "tst_oldjobs.moc"
