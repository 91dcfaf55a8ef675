// What our own writers make passes the check, whatever standard the user chose: as a medium, and as the files
// by which an open job is checked. A run that didn't check everything never passes for a good one.
#include "DataCheck.h"
#include "DeliveryDocuments.h"
#include "DeliveryStandards.h"
#include "Messages.h"
#include "SampleDelivery.h"
#include "Text.h"
#include "basRegCtrlEx.h"

#include <QApplication>
#include <QCheckBox>
#include <QDialog>
#include <QDir>
#include <QTest>
#include <QTimer>

// Writes sample deliveries with the project's own writers, runs DataCheck over them and compares
// what it finds, text by text, so that a finding too many fails a test just as one too few does.
// Qt Test runs the slots in the order declared here and calls a slot ending in _data once, before
// the rows of its test. The samples and the application settings are shared by the tests, so the
// order matters, and a test that switches a setting off has to think of those after it.
class DataCheckTest : public QObject {
    Q_OBJECT

private slots:
    void passes_data();
    void passes();
    void leavesTheUsersSettingsAlone();
    void tellsWhatWasNotChecked_data();
    void tellsWhatWasNotChecked();
    void tellsThatTheIndexIsBroken();
    void tellsWhatOthersForget();
    void stopsWhenCancelled();
    void obeysEveryWindow_data(); // the last one: it leaves settings behind
    void obeysEveryWindow();

private:
    static QStringList findings(const DataCheck& check);

    SampleDelivery m_sample;
    // A second sample, because obeysEveryWindow_data empties names in its database, which would
    // give the other tests findings they don't expect.
    SampleDelivery m_nameless;
    NoProgress m_nobody;
};

// Gives each finding as "file:line message", for example "INDEX_C.XML:4 ...". The line is 0 where
// a finding concerns a file as a whole, and the file's name is empty where no file was found at
// all.
QStringList DataCheckTest::findings(const DataCheck& check) {
    QStringList texts;
    for (const auto& log : *check.ErrorLogs())
        texts << QString("%1:%2 %3").arg(log->SrcName).arg(log->SrcID4).arg(log->ErrMessage);
    return texts;
}

void DataCheckTest::passes_data() {
    addDeliveryStandards();
}

// Runs once for each row, first over a medium, which is found by its folder, then with the same
// object over the files of an open job, which are named one by one.
void DataCheckTest::passes() {
    QFETCH(int, setting);
    const Standards::Setting& choice = *Standards::setting(setting);
    const StandardSettings codes = codesOf(choice);

    DataCheck check;
    check.StandardTypeIndexC = codes.IndexC;
    check.StandardTypeIndexD = codes.IndexD;
    check.StandardTypePhoto = codes.Photo;
    check.StartonChkWizard(nullptr, m_sample.deliver(codes, true), m_nobody);
    QCOMPARE(findings(check), QStringList());
    QVERIFY(check.isComplete());

    const QString folder = m_sample.deliver(codes, false);
    // The index file's name depends on the standard, so it is asked for rather than written out
    // here.
    check.PathIndex = folder + '/' + DeliveryDocuments::of(codes).index.name;
    check.PathPhoto = folder + "/PHOTO/PHOTO.XML";
    check.Start(m_nobody);
    QCOMPARE(findings(check), QStringList());
    QVERIFY(check.isComplete());
    // Two pictures show that the photo file was really read. An empty list of findings alone
    // wouldn't tell that.
    QCOMPARE(check.PicInfos()->Count(), 2);
}

// One file of the medium is missing, and the user's settings excuse it. The first run obeys them
// and finds nothing; the second goes by the standard and finds the one fault, but must not write
// its rules into the settings.
void DataCheckTest::leavesTheUsersSettingsAlone() {
    const StandardSettings codes{.IndexC = 20, .Photo = 14};
    const QString folder = m_sample.deliver(codes, true);
    QVERIFY(QFile::remove(folder + "/INDE_C04.DTD"));
    // The entry "Contents" counts only while the flag of its group, INDEX_C, is 0, so both are
    // needed.
    basRegCtrlEx::SaveAppSetting("dtchk", "INDEX_C", 0);
    basRegCtrlEx::SaveAppSetting("dtchk\\INDEX_C03", "Contents", 0);

    DataCheck check;
    check.StandardTypeIndexC = 20;
    check.StandardTypePhoto = 14;
    check.StartonChkWizard(nullptr, folder, m_nobody);
    QCOMPARE(check.ErrorLogsCount(), 0);
    check.Rules = CheckSettings::Rules::Standard;
    check.StartonChkWizard(nullptr, folder, m_nobody);
    QCOMPARE(check.ErrCountKoji(), 1);
    // The default here is 1, so a value that was removed would be noticed as well as one that was
    // changed.
    QCOMPARE(basRegCtrlEx::GetAppSettingLong("dtchk", "INDEX_C", 1), 0);
    QCOMPARE(basRegCtrlEx::GetAppSettingLong("dtchk\\INDEX_C03", "Contents", 1), 0);
    // With the flag at 1 the standard counts again for the tests that follow.
    basRegCtrlEx::SaveAppSetting("dtchk", "INDEX_C", 1);
}

void DataCheckTest::tellsWhatWasNotChecked_data() {
    QTest::addColumn<StandardSettings>("codes"); // as told by the medium
    QTest::addColumn<bool>("isEmpty");
    QTest::addColumn<QStringList>("findings");
    const QString index = "INDEX_C.XML:2 適用している要領・基準に対応していないため、チェックしていません。"
                          "(INDEX_C.XML, DTD 'INDE_C04.DTD')";
    const QString photo = "PHOTO.XML:2 適用している要領・基準に対応していないため、チェックしていません。"
                          "(PHOTO.XML, DTD 'PHOTO05.DTD')";
    QTest::newRow("nothing there") << StandardSettings{} << true
                                   << QStringList{":0 チェックできる管理ファイルが見つかりません。"};
    // The medium itself is the same in these three rows, written for index 20 and photos 14. Only
    // what the check is told about it differs, and each file without a code gives one finding.
    QTest::newRow("unknown standards") << StandardSettings{} << false << QStringList{index, photo};
    QTest::newRow("unknown index") << StandardSettings{.Photo = 14} << false << QStringList{index};
    QTest::newRow("unknown photos") << StandardSettings{.IndexC = 20} << false << QStringList{photo};
}

void DataCheckTest::tellsWhatWasNotChecked() {
    QFETCH(StandardSettings, codes);
    QFETCH(bool, isEmpty);
    QFETCH(QStringList, findings);
    DataCheck check;
    check.StandardTypeIndexC = codes.IndexC;
    check.StandardTypeIndexD = codes.IndexD;
    check.StandardTypePhoto = codes.Photo;
    // The folder is deleted together with this object, so it has to live until the run is over.
    const QTemporaryDir empty;
    check.StartonChkWizard(
        nullptr, isEmpty ? empty.path() : m_sample.deliver({.IndexC = 20, .Photo = 14}, true), m_nobody);
    // The fetched column hides the method of the same name, hence "this".
    QCOMPARE(this->findings(check), findings);
    QCOMPARE(check.isComplete(), false);
}

// So early that it doesn't even tell its standard.
void DataCheckTest::tellsThatTheIndexIsBroken() {
    const QString folder = m_sample.deliver({.IndexC = 20, .Photo = 14}, true);
    QVERIFY(QFile::resize(folder + "/INDEX_C.XML", 60));
    DataCheck check;
    check.StandardTypeIndexC = 0;
    check.StandardTypeIndexD = 0;
    check.StandardTypePhoto = 14;
    check.StartonChkWizard(nullptr, folder, m_nobody);
    QCOMPARE(findings(check),
             QStringList("INDEX_C.XML:2 文書が途中で終わっています。 (INDEX_C.XML 2 行 16 文字目)"));
    QVERIFY(!check.isComplete());
}

// An index file under the name of works, which doesn't name the photos that are there.
void DataCheckTest::tellsWhatOthersForget() {
    const QString folder = m_sample.deliver({.IndexD = 15, .Photo = 14}, true);
    QVERIFY(QFile::rename(folder + "/INDEX_D.XML", folder + "/INDEX_C.XML"));
    QFile index(folder + "/INDEX_C.XML");
    QVERIFY(index.open(QIODevice::ReadWrite));
    // Works on the encoded bytes, so the rest of the file stays exactly as it was written. The
    // whole element goes, not just its value.
    const QByteArray text =
        index.readAll().replace(Text::toCp932(u"<写真フォルダ名>PHOTO</写真フォルダ名>"), "");
    // Reading left the position at the end of the file. Cutting the file to nothing also takes the
    // position back to the start; otherwise the new text would follow the old one.
    index.resize(0);
    index.write(text);
    index.close();
    DataCheck check;
    check.StandardTypeIndexC = 0;
    check.StandardTypeIndexD = 15;
    check.StandardTypePhoto = 14;
    check.StartonChkWizard(nullptr, folder, m_nobody);
    QCOMPARE(findings(check),
             QStringList({"INDEX_C.XML:0 ファイル名 'INDEX_C.XML' が正しくありません。正しい名前は "
                          "'INDEX_D.XML' です。",
                          "INDEX_C.XML:4 写真フォルダ名を記入して下さい。"}));
}

void DataCheckTest::stopsWhenCancelled() {
    DataCheck check;
    check.StandardTypeIndexC = 20;
    check.StandardTypePhoto = 14;
    // Answers the first question whether to go on with no.
    struct : Progress {
        bool step(double, const QString&, const QString&) override { return false; }
    } impatient;
    check.StartonChkWizard(nullptr, m_sample.deliver({.IndexC = 20, .Photo = 14}, true), impatient);
    QVERIFY(check.Canceled());
    QVERIFY(!check.isComplete());
    // Cancelling is not a finding, so an empty list means nothing until isComplete() is asked too.
    QCOMPARE(check.ErrorLogsCount(), 0);
}

void DataCheckTest::obeysEveryWindow_data() {
    // Both names are emptied because the standard of the row decides which of them the index file
    // contains.
    m_nameless.job.database().execute("UPDATE tManageInfo SET KojiName = '', GyomuName = ''");
    m_nameless.job.database().execute("UPDATE tPicInfo SET PicFileTitle = '' WHERE PicInfoID = 1");
    addDeliveryStandards();
}

// A required name that is missing: what the user clears in the windows counts for an open job and a medium,
// until a medium is checked by the standard alone.
void DataCheckTest::obeysEveryWindow() {
    QFETCH(int, setting);
    const StandardSettings codes = codesOf(*Standards::setting(setting));
    const QString medium = m_nameless.deliver(codes, true);
    const QString job = m_nameless.deliver(codes, false);
    // The name in the index file and the title of one photo are missing; a standard with a
    // supplement lacks a third.
    const int names = DeliveryDocuments::of(codes).supplement ? 3 : 2;

    DataCheck check;
    check.StandardTypeIndexC = codes.IndexC;
    check.StandardTypeIndexD = codes.IndexD;
    check.StandardTypePhoto = codes.Photo;
    check.PathIndex = job + '/' + DeliveryDocuments::of(codes).index.name;
    check.PathPhoto = job + "/PHOTO/PHOTO.XML";
    // Runs one of the two kinds of check and counts only the findings that ask for an entry to be
    // filled in.
    const auto lacking = [&](bool isMedium) {
        isMedium ? check.StartonChkWizard(nullptr, medium, m_nobody) : check.Start(m_nobody);
        return findings(check).filter("を記入して下さい").size();
    };
    QCOMPARE(lacking(false), names);
    QCOMPARE(lacking(true), names);

    const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Ok; });
    const auto clear = [&](DataCheck::EditType type, int standard) {
        // ShowCheckSetting doesn't return before its window is closed. The timer therefore has to
        // be started first; it fires in the window's own event loop and works the window from
        // there.
        QTimer::singleShot(0, &check, [] {
            auto* window = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            window->findChild<QCheckBox*>("chkDataCheck")->click();
            // A name that a window doesn't have gives an empty list, so one loop serves all the
            // windows.
            for (const char* name : {"KojiName", "JSKojiName", "GyomuName", "PicTitle"})
                for (QCheckBox* box : window->findChildren<QCheckBox*>(name))
                    box->click();
            window->accept();
        });
        check.ShowCheckSetting(type, standard, nullptr);
    };
    if (codes.IndexD)
        clear(DataCheck::EngagementIndex, codes.IndexD);
    else
        clear(DataCheck::WorksIndex, codes.IndexC);
    clear(DataCheck::Photos, codes.Photo);
    QCOMPARE(lacking(false), 0);
    QCOMPARE(lacking(true), 0);
    // From here on the medium is judged by the standard alone, and the cleared entries are missing
    // again.
    check.Rules = CheckSettings::Rules::Standard;
    QCOMPARE(lacking(true), names);
    for (const char* flag : {"INDEX_C", "INDEX_D", "PHOTO"}) // for the next standard
        basRegCtrlEx::SaveAppSetting("dtchk", flag, 1);
}

// The windows need a QApplication, which this macro creates. The moc file is included below
// because a class with Q_OBJECT is defined in a source file.
QTEST_MAIN(DataCheckTest)
#include "tst_DataCheck.moc"
