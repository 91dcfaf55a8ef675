// Photos that are dropped on the main window or chosen in its dialog.
#include "FolderPane.h"
#include "InstallFolder.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "SampleJob.h"
#include "frmMain.h"
#include "mdlLX6App.h"

#include <QSpinBox>
#include <QTest>
#include <QTimer>
#include <QTreeWidget>

// Sends photo files and blank photos into a newly opened job through the main window and checks
// which folder and selection they end up in. Before each test a job is built with two folders, of
// which only the second holds a photo, and opened with the empty first one selected. The tests
// then emit the panes' drop signals or run a command by name and read the result from the photo
// pane, waiting where it may arrive later.
class tst_ImportCommands : public QObject {
    Q_OBJECT

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_first = m_sample->addFolder("着工前");
        m_second = m_sample->addFolder("完成");
        m_sample->addPhoto(m_second);
        m_sample->close();
        m_main = std::make_unique<frmMain>();
        m_main->show();
        QVERIFY(m_main->session.open(m_sample->databaseFile()));
        m_main->folders->select(m_first);
    }

    void cleanup() { m_main->close(); }

    void filesGoWhereTheyWereDropped() {
        QStringList files;
        for (int i = 0; i < 3; ++i) {
            files << m_place.filePath(QString("%1.JPG").arg(i));
            SampleJob::writeJpeg(files.last());
        }
        // The drop names the second folder while the first is selected, so the pane has to change
        // folders. One photo was there already, and the three new ones make 4.
        emit m_main->folders->filesDropped(files, m_second);
        QTRY_COMPARE(m_main->photos->photos().size(), 4);
        QCOMPARE(m_main->photos->folder(), m_second);
        QCOMPARE(m_main->photos->selection(), QList<int>({2, 3, 4})); // the new ones
        QVERIFY(!m_main->session.isBusy());
    }

    void whatIsMissingIsNamedAtTheEnd() {
        QString told;
        QTimer watch;
        // Polling every 20 ms finds the dialog whether it opens during the signal or later. The
        // text is read before closing, as the dialog may be gone afterwards.
        connect(&watch, &QTimer::timeout, this, [&] {
            QWidget* dialog = QApplication::activeModalWidget();
            if (!dialog || dialog->objectName() != u"MissingFiles") return;
            told = dialog->findChild<QTreeWidget*>()->topLevelItem(0)->text(0);
            dialog->close();
        });
        watch.start(20);
        const QString gone = m_place.filePath("gone.JPG");
        emit m_main->photos->filesDropped({gone});
        QTRY_COMPARE(told, gone);
        QVERIFY(m_main->photos->photos().isEmpty());
    }

    void placeholdersAreCounted() {
        // Queued before the command, because the command returns only when its dialog has ended;
        // the dialog's own event loop runs this.
        QTimer::singleShot(0, [] {
            QWidget* dialog = QApplication::activeModalWidget();
            dialog->findChild<QSpinBox*>()->setValue(2);
            static_cast<QDialog*>(dialog)->accept();
        });
        m_main->commands.run("IDM_BLANKPIC");
        QCOMPARE(m_main->photos->photos().size(), 2);

        QStringList told;
        const Messages::Answers answers([&](const Messages::Message& message) {
            told << message.text;
            return QMessageBox::Ok;
        });
        m_main->folders->select(-2); // the job itself takes no photos
        m_main->commands.run("IDM_BLANKPIC");
        QCOMPARE(told.size(), 1);
    }

private:
    QTemporaryDir m_place;
    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<frmMain> m_main;
    int m_first = 0, m_second = 0;
};

QTEST_MAIN(tst_ImportCommands)
#include "tst_ImportCommands.moc"
