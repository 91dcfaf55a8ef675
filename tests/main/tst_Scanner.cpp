// The desktop's test scanner: a glass, a feeder with ten sheets, and failures on demand.
#include "FolderPane.h"
#include "Images.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "basTempPath.h"
#include "frmMain.h"

#include <QComboBox>
#include <QDialog>
#include <QDir>
#include <QLabel>
#include <QTest>
#include <QTimer>

#include <dlfcn.h>
#include <pthread.h>

class tst_Scanner : public QObject {
    Q_OBJECT

    // Scans into a folder of a job, with the source that is given, until the user reads a text and gives up.
    // The number of new photos.
    int scan(const QString& source, const QByteArray& settings = {}, const QString& until = "-") {
        const auto write = [&](const char* name, const QByteArray& content) {
            QFile file(m_devices.filePath(name));
            return file.open(QIODevice::WriteOnly) && file.write(content) == content.size();
        };
        if (!write("dll.conf", "test\n") || !write("test.conf", "number_of_devices 2\n" + settings))
            return -1;

        m_told.clear();
        const Messages::Answers answers([this](const Messages::Message& message) {
            m_told << message.text;
            return message.buttons & QMessageBox::Yes ? QMessageBox::Yes : QMessageBox::Ok;
        });
        SampleJob sample;
        const int folder = sample.addFolder("着工前");
        sample.close();
        frmMain main;
        main.show();
        if (!main.session.open(sample.databaseFile())) return -1;
        main.folders->select(folder);

        QTimer watch;
        connect(&watch, &QTimer::timeout, this, [&] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            if (!dialog) return;
            const auto* progress = dialog->findChild<QLabel*>("lblMessage");
            if (progress && progress->text().startsWith(until)) dialog->reject();
            if (dialog->objectName() != u"frmSelectScanner") return;
            for (auto* box : dialog->findChildren<QComboBox*>())
                if (const int index = box->findData(source); index >= 0) box->setCurrentIndex(index);
            dialog->accept();
        });
        watch.start(20);
        main.commands.run("IDM_PICSCANNING");
        const int photos = int(main.photos->photos().size());
        const QString first = main.session.database().GetPicFolder() + "/P0000001.JPG";
        m_size = Images::info(first).size;
        main.close();
        return photos;
    }

    const QTemporaryDir m_devices; // the scanner library asks for it once
    const QTemporaryDir m_temporary;
    QStringList m_told;
    QSize m_size;

private slots:
    void initTestCase() {
        qputenv("SANE_CONFIG_DIR", m_devices.path().toUtf8());
        qputenv("TMPDIR", m_temporary.path().toUtf8()); // where no other program leaves anything
    }
    void cleanup() { QVERIFY(QDir(basTempPath::GetTempFolder()).isEmpty()); }

    void oneSheetOnTheGlass() {
        QCOMPARE(scan("Flatbed"), 1);
        // The whole glass of 20 by 20 cm at 300 dots an inch, though the driver begins with 8 by 10 cm.
        QVERIFY2(m_size.width() > 2350 && m_size.height() > 2350,
                 qPrintable(QString::number(m_size.height())));
        QCOMPARE(m_told.size(), 1); // that photos are better copied
    }

    void tenSheetsInTheFeeder() { QCOMPARE(scan("Automatic Document Feeder"), 10); }

    void whatWasReadBeforeTheUserGaveUpIsKept() {
        const int sheets =
            scan("Automatic Document Feeder", "read-delay true\nread-delay-duration 2000\n", "3 枚目");
        QVERIFY2(sheets >= 2 && sheets < 10, qPrintable(QString::number(sheets)));
    }

    void jam() {
        QCOMPARE(scan("Automatic Document Feeder", "read-status-code SANE_STATUS_JAMMED\n"), 0);
        QCOMPARE(m_told.last(), "スキャナに紙が詰まっています。");
    }

    // A driver that ends its thread in the midst of something would leave the whole program waiting.
    void threadsOfDriversEndWhereTheyWait() {
        using Choose = int (*)(int, int*);
        const auto choose =
            reinterpret_cast<Choose>(dlsym(RTLD_DEFAULT, "pthread_setcanceltype")); // as they do
        int chosen = -1;
        choose(PTHREAD_CANCEL_ASYNCHRONOUS, nullptr);
        choose(PTHREAD_CANCEL_DEFERRED, &chosen);
        QCOMPARE(chosen, PTHREAD_CANCEL_DEFERRED);
    }
};

QTEST_MAIN(tst_Scanner)
#include "tst_Scanner.moc"
