// What our own writers make passes the check, whatever standard the user chose: as a medium, and as the files
// by which an open job is checked. A run that didn't check everything never passes for a good one.
#include "CreatePHOTO03.h"
#include "DataCheck.h"
#include "DeliveryDocuments.h"
#include "SampleJob.h"
#include "StandardVersion.h"
#include "Standards.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QTest>

class DataCheckTest : public QObject {
    Q_OBJECT

private slots:
    void initTestCase();
    void passes_data();
    void passes();
    void leavesTheUsersSettingsAlone();
    void tellsWhatWasNotChecked_data();
    void tellsWhatWasNotChecked();
    void stopsWhenCancelled();

private:
    void write(DocumentWriter& writer, const DocumentFile& file, const QString& folder, bool isMedium);
    QString deliver(const StandardSettings& codes, bool isMedium);
    static QStringList findings(const DataCheck& check);

    SampleJob m_job;
    QTemporaryDir m_place;
    int m_count = 0;
};

void DataCheckTest::initTestCase() {
    const QString masters = QCoreApplication::applicationDirPath() + "/../install-data";
    basRegCtrlEx::SaveAppSetting("Common", "Path", masters);
    mdlLX6App::Reload();
    const QString agricultureCode =
        Database::open(masters + "/NNOrder3.dat", Database::Mode::ReadOnly)
            .text("SELECT NNOrderCode FROM tOrder2 WHERE NNOrderCode <> '' ORDER BY NNOrderCode DESC");
    QVERIFY(!agricultureCode.isEmpty());

    const Database& job = m_job.database();
    job.insert("tManageInfo", {{"ID", 1},
                               {"KojiNendo", "2008"},
                               {"KojiNo", "0812345678"},
                               {"KojiName", "○○川護岸工事"},
                               {"KojiBunya", "河川、砂防、海岸"},
                               {"KojiGyoshu", "土木一式工事"},
                               {"KojiBegin", "20080401"},
                               {"KojiEnd", "20090331"},
                               {"KojiNaiyo", "護岸の施工"},
                               {"CorinsVersion", "7.0"},
                               {"TecrisVersion", "5.0"},
                               {"GyomuNo", "12345678901"},
                               {"GyomuCode", "0812345678"},
                               {"GyomuName", "○○川護岸設計"},
                               {"GyomuBegin", "20080401"},
                               {"GyomuEnd", "20090331"},
                               {"GyomuNaiyo", "1"},
                               {"GyomuGaiyo", "護岸の設計"},
                               {"Land", "01"},
                               {"PlaceDW", "1394500"},
                               {"PlaceDE", "1394600"},
                               {"PlaceDN", "0354200"},
                               {"PlaceDS", "0354100"},
                               {"ShisetsuName", "○○処理場"},
                               {"OrderCode", "10301000"},
                               {"OrderName1", "国土交通省"},
                               {"OrderName2", "関東地方整備局"},
                               {"OrderName3", "○○事務所"},
                               {"GyomuOrderCode", "50301000"},
                               {"GyomuOrderName", "関東地方整備局　○○事務所"},
                               {"CompCode", "1234567890"},
                               {"CompName", "○○建設"},
                               {"NNOrderCode", agricultureCode},
                               {"ContractPrice", "100000000"},
                               {"KKMLDR", "1"},
                               {"KojiTypeJS", "土木"},
                               {"RsvGroupJS", "○○市"},
                               {"RsvProCodeJS", "123456789"},
                               {"DocFlagJS", "実施設計"},
                               {"CountDrawingJS", "10"},
                               {"CountReportJS", "5"}});
    job.insert("tManageAddr", {{"ID", 1}, {"AddrCode", "13101"}, {"Addr", "東京都千代田区"}, {"vno", 1}});
    job.insert("tManageKosyu", {{"ID", 1}, {"Kosyu", "護岸工"}, {"Koho", "張ブロック"}, {"vno", 1}});
    job.insert("tManageBunyaCode", {{"ID", 1}, {"BunyaCode", "1010101"}, {"vno", 1}});
    job.insert("tManageKeyword", {{"ID", 1}, {"Keyword", "護岸"}, {"vno", 1}});
    job.insert("tManageReserve", {{"ID", 1}, {"Reserve", "なし"}, {"vno", 1}});
    job.insert("tManageRosen", {{"ID", 1}, {"Rosen", "○○川"}, {"vno", 1}});

    const int folder = m_job.addFolder("工事");
    const QList<std::pair<QString, QVariant>> photoClass{{"Folder1", "工事"},   {"Folder2", "出来形管理写真"},
                                                         {"Folder3", "護岸工"}, {"Folder4", "法覆護岸工"},
                                                         {"Folder5", "張工"},   {"KeyFlags", "1"}};
    for (const int photo :
         {m_job.addPhoto(folder, "着手前", photoClass), m_job.addPhoto(folder, "完成", photoClass)})
        m_job.addDrawing(photo);
    for (const char* name : {"PIC/P0000001.JPG", "PIC/P0000002.JPG"}) { // as big as the agency wants them
        const QString path = m_job.folder() + "/PHOTO/" + name;
        SampleJob::writeJpeg(path, {1200, 900});
        QVERIFY(QFile::resize(path, 400'000));
    }
}

void DataCheckTest::write(DocumentWriter& writer, const DocumentFile& file, const QString& folder,
                          bool isMedium) {
    writer.DatabaseFile = m_job.databaseFile();
    writer.StandardType = file.code;
    writer.DataCheck = !isMedium;
    QDir().mkpath(folder);
    QVERIFY(writer.CreateXMLDoc());
    QVERIFY(writer.SaveXMLDoc(folder + '/' + file.name));
    const QString dtd = QCoreApplication::applicationDirPath() + "/../install-data/DEFINE/" + file.dtdFolder;
    if (isMedium) QVERIFY(QFile::copy(dtd + '/' + file.dtd, folder + '/' + file.dtd));
}

// Returns the folder.
QString DataCheckTest::deliver(const StandardSettings& codes, bool isMedium) {
    const QString folder = m_place.filePath(QString::number(++m_count));
    const DeliveryDocuments documents = DeliveryDocuments::of(codes);
    for (const DocumentFile& file : {documents.index, documents.supplement}) {
        if (!file) continue;
        DocumentWriter writer(file.kind);
        write(writer, file, folder, isMedium);
    }
    CreatePHOTO03 photo;
    if (!documents.upperStandardName.isEmpty()) photo.UpperStandardName = documents.upperStandardName;
    write(photo, documents.photo, folder + "/PHOTO", isMedium);
    if (isMedium)
        for (const char* kind : {"PIC", "DRA"}) {
            const QDir source(m_job.folder() + "/PHOTO/" + kind);
            QDir().mkpath(folder + "/PHOTO/" + kind);
            for (const QString& name : source.entryList(QDir::Files))
                QFile::copy(source.filePath(name), folder + "/PHOTO/" + kind + '/' + name);
        }
    return folder;
}

QStringList DataCheckTest::findings(const DataCheck& check) {
    QStringList texts;
    for (const auto& log : *check.ErrorLogs())
        texts << QString("%1:%2 %3").arg(log->SrcName).arg(log->SrcID4).arg(log->ErrMessage);
    return texts;
}

void DataCheckTest::passes_data() {
    QTest::addColumn<int>("setting");
    for (const Standards::Setting& setting : Standards::settings())
        if (DocumentTable::root(DocumentKind::Photo, setting.photo))
            QTest::addRow("%d (photo %d, works %d, engagement %d)", setting.number, setting.photo,
                          setting.indexC, setting.indexD)
                << setting.number;
}

void DataCheckTest::passes() {
    QFETCH(int, setting);
    const Standards::Setting& choice = *Standards::setting(setting);
    const StandardSettings codes{.IndexC = choice.indexC, .IndexD = choice.indexD, .Photo = choice.photo};

    DataCheck check;
    check.StandardTypeIndexC = codes.IndexC;
    check.StandardTypeIndexD = codes.IndexD;
    check.StandardTypePhoto = codes.Photo;
    check.StartonChkWizard(nullptr, deliver(codes, true));
    QCOMPARE(findings(check), QStringList());
    QVERIFY(check.isComplete());

    const QString folder = deliver(codes, false);
    check.PathIndex = folder + '/' + DeliveryDocuments::of(codes).index.name;
    check.PathPhoto = folder + "/PHOTO/PHOTO.XML";
    check.Start();
    QCOMPARE(findings(check), QStringList());
    QVERIFY(check.isComplete());
    QCOMPARE(check.PicInfos()->Count(), 2);
}

void DataCheckTest::leavesTheUsersSettingsAlone() {
    const StandardSettings codes{.IndexC = 20, .Photo = 14};
    const QString folder = deliver(codes, true);
    QVERIFY(QFile::remove(folder + "/INDE_C04.DTD"));
    basRegCtrlEx::SaveAppSetting("dtchk", "INDEX_C", 0);
    basRegCtrlEx::SaveAppSetting("dtchk\\INDEX_C03", "Contents", 0);

    DataCheck check;
    check.StandardTypeIndexC = 20;
    check.StandardTypePhoto = 14;
    check.StartonChkWizard(nullptr, folder);
    QCOMPARE(check.ErrorLogsCount(), 0);
    check.Rules = CheckSettings::Rules::Standard;
    check.StartonChkWizard(nullptr, folder);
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
    check.StartonChkWizard(nullptr, isEmpty ? empty.path() : deliver({.IndexC = 20, .Photo = 14}, true));
    QCOMPARE(this->findings(check), findings);
    QCOMPARE(check.isComplete(), false);
}

void DataCheckTest::stopsWhenCancelled() {
    DataCheck check;
    check.StandardTypeIndexC = 20;
    check.StandardTypePhoto = 14;
    connect(&check, &DataCheck::UpdateProgress, &check, &DataCheck::Cancel);
    check.StartonChkWizard(nullptr, deliver({.IndexC = 20, .Photo = 14}, true));
    QVERIFY(check.Canceled());
    QVERIFY(!check.isComplete());
    QCOMPARE(check.ErrorLogsCount(), 0);
}

QTEST_MAIN(DataCheckTest)
#include "tst_DataCheck.moc"
