// Objects of libraries are created by ProgID, whatever happened to the libraries' records.
#include "Messages.h"
#include "SettingsStore.h"
#include "basErrTrap.h"
#include "mdlCreateObject.h"

#include <QTest>

#include <csignal>
#include <sys/resource.h>

using SettingsStore::Root;

// The value File under this key holds the bare name of the library's file, LXTEST8.so, without a
// folder.
static const QString record = "SOFTWARE\\Classes\\LXTEST8.Sample";

class tst_mdlCreateObject : public QObject {
    Q_OBJECT

private slots:
    // One object runs all the test functions, so messages of an earlier one would spoil the counts
    // here.
    void init() { m_messages.clear(); }

    void aLostRecordIsMadeAgain() {
        QVERIFY(mdlCreateObject::CreateComponent("LXTEST8.Sample"));
        // The library has served once by now, so what is missing for the second call is its record
        // alone.
        SettingsStore::remove(Root::CurrentUser, record, "File");
        const std::unique_ptr<QObject> object = mdlCreateObject::CreateComponent("LXTEST8.Sample");
        QVERIFY(object);
        QCOMPARE(object->objectName(), "Sample");
        QCOMPARE(SettingsStore::read(Root::CurrentUser, record, "File").toString(), "LXTEST8.so");
        QVERIFY(m_messages.isEmpty());
    }

    // Writing past the limit raises SIGXFSZ, which ends a process by default. Ignored, it leaves
    // the write to fail with an error, as a full disk does.
    void aLibraryServesWhereNoRecordCanBeKept() {
        SettingsStore::remove(Root::CurrentUser, record, "File");
        ::signal(SIGXFSZ, SIG_IGN);
        rlimit usual;
        QVERIFY(::getrlimit(RLIMIT_FSIZE, &usual) == 0);
        // The hard limit stays as it was: a process without privileges may lower it but can't
        // raise it again.
        const rlimit nothing{0, usual.rlim_max}; // as on a full disk
        ::setrlimit(RLIMIT_FSIZE, &nothing);
        // The usual limit comes back before the first check, because a failing QVERIFY leaves the
        // function at once.
        const std::unique_ptr<QObject> object = mdlCreateObject::CreateComponent("LXTEST8.Sample");
        ::setrlimit(RLIMIT_FSIZE, &usual);
        QVERIFY(object);
        QVERIFY(m_messages.isEmpty());
        // Shows that the limit took effect: the object came although nothing was stored.
        QVERIFY(SettingsStore::read(Root::CurrentUser, record, "File").toString().isEmpty());
    }

    void aLibraryThatIsNotInstalledGivesNothingQuietly() {
        QVERIFY(!mdlCreateObject::CreateComponent("LXNONE8.Sample"));
        QVERIFY(m_messages.isEmpty());
    }

    void aFileThatCannotServeIsReportedByItsName() {
        // Opening for writing creates an empty file, which is there but can't be loaded as a
        // library.
        QFile file(ComponentRegistry::filePath("LXBROKEN8.so"));
        QVERIFY(file.open(QFile::WriteOnly));
        basErrTrap::reported([] { mdlCreateObject::CreateComponent("LXBROKEN8.Sample"); });
        file.remove();
        QCOMPARE(m_messages.size(), 1);
        QVERIFY(m_messages.first().contains("'LXBROKEN8.so' が見つからないか登録されていません。"));
    }

    void whatIsLoadedStaysDuringAnUpdate() {
        QVERIFY(ComponentRegistry::load("LXTEST8.so"));
        // Renaming leaves the loaded code in memory untouched, while the path soon leads to an
        // empty file.
        const QString file = ComponentRegistry::filePath("LXTEST8.so"), kept = file + ".kept";
        QVERIFY(QFile::rename(file, kept));
        QVERIFY(QFile(file).open(QFile::WriteOnly)); // doesn't fit
        const std::unique_ptr<QObject> object = mdlCreateObject::CreateComponent("LXTEST8.Sample");
        // The empty file goes first, as QFile::rename doesn't overwrite. This stands before the
        // check of the object, so that other tests find the library even if that fails.
        QVERIFY(QFile::remove(file) && QFile::rename(kept, file));
        QVERIFY(object);
    }

    // Code is loaded only from the folder of the running program.
    void aRecordThatNamesAnotherPlaceIsNotFollowed() {
        const QString elsewhere = m_folder.filePath("LXTEST8.so");
        QVERIFY(QFile::copy(ComponentRegistry::filePath("LXTEST8.so"), elsewhere));
        SettingsStore::write(Root::CurrentUser, record, "File", elsewhere);
        // By the record alone nothing is created. CreateComponent gets further, with the library
        // that lies beside the program.
        QVERIFY(!ComponentRegistry::create("LXTEST8.Sample"));
        QVERIFY(mdlCreateObject::CreateComponent("LXTEST8.Sample"));
    }

private:
    QTemporaryDir m_folder;
    QStringList m_messages;
    // Declared after m_messages and so destroyed before it: the handler can't write to a list that
    // is gone.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_messages += message.text;
        return QMessageBox::Ok;
    }};
};

QTEST_MAIN(tst_mdlCreateObject)
#include "tst_mdlCreateObject.moc"
