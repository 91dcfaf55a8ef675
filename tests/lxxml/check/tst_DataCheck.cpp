// What our own writers make passes the check, whatever standard the user chose: as a medium, and as the files
// by which an open job is checked. A run that didn't check everything never passes for a good one.
#include "DataCheck.h"
#include "DeliveryDocuments.h"
#include "DeliveryStandards.h"
#include "SampleDelivery.h"
#include "basRegCtrlEx.h"

#include <QDir>
#include <QTest>

class DataCheckTest : public QObject {
    Q_OBJECT

private slots:
    void passes_data();
    void passes();
    void leavesTheUsersSettingsAlone();
    void tellsWhatWasNotChecked_data();
    void tellsWhatWasNotChecked();
    void tellsThatTheIndexIsBroken();
    void stopsWhenCancelled();

private:
    static QStringList findings(const DataCheck& check);

    SampleDelivery m_sample;
    NoProgress m_nobody;
};

QStringList DataCheckTest::findings(const DataCheck& check) {
    QStringList texts;
    for (const auto& log : *check.ErrorLogs())
        texts << QString("%1:%2 %3").arg(log->SrcName).arg(log->SrcID4).arg(log->ErrMessage);
    return texts;
}

void DataCheckTest::passes_data() {
    addDeliveryStandards();
}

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
    check.PathIndex = folder + '/' + DeliveryDocuments::of(codes).index.name;
    check.PathPhoto = folder + "/PHOTO/PHOTO.XML";
    check.Start(m_nobody);
    QCOMPARE(findings(check), QStringList());
    QVERIFY(check.isComplete());
    QCOMPARE(check.PicInfos()->Count(), 2);
}

void DataCheckTest::leavesTheUsersSettingsAlone() {
    const StandardSettings codes{.IndexC = 20, .Photo = 14};
    const QString folder = m_sample.deliver(codes, true);
    QVERIFY(QFile::remove(folder + "/INDE_C04.DTD"));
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
    QCOMPARE(basRegCtrlEx::GetAppSettingLong("dtchk", "INDEX_C", 1), 0);
    QCOMPARE(basRegCtrlEx::GetAppSettingLong("dtchk\\INDEX_C03", "Contents", 1), 0);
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
    const QTemporaryDir empty;
    check.StartonChkWizard(
        nullptr, isEmpty ? empty.path() : m_sample.deliver({.IndexC = 20, .Photo = 14}, true), m_nobody);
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

void DataCheckTest::stopsWhenCancelled() {
    DataCheck check;
    check.StandardTypeIndexC = 20;
    check.StandardTypePhoto = 14;
    struct : Progress {
        bool step(double, const QString&, const QString&) override { return false; }
    } impatient;
    check.StartonChkWizard(nullptr, m_sample.deliver({.IndexC = 20, .Photo = 14}, true), impatient);
    QVERIFY(check.Canceled());
    QVERIFY(!check.isComplete());
    QCOMPARE(check.ErrorLogsCount(), 0);
}

QTEST_MAIN(DataCheckTest)
#include "tst_DataCheck.moc"
