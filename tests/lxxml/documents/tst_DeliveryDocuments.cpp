// For each choice of standards: the files of a medium, valid by their own document types, readable as pages,
// and told apart again by what they are.
#include "CreatePHOTO03.h"
#include "DeliveryDocuments.h"
#include "DeliveryStandards.h"
#include "SampleJob.h"
#include "StandardVersion.h"
#include "Text.h"

#include <QDir>
#include <QProcess>
#include <QTest>

// One filled job serves all tests. Documents are written from it by write(), which has outside
// programs judge them by the document types and style sheets that are delivered with them;
// StandardVersion must then recognise the medium from its folder alone. The last test needs no
// files and holds the tables against themselves.
class DeliveryDocumentsTest : public QObject {
    Q_OBJECT

private slots:
    void initTestCase();
    void writesWhatEachStandardAsksFor_data();
    void writesWhatEachStandardAsksFor();
    void allowsWhatTheStandardHas_data();
    void allowsWhatTheStandardHas();
    void leavesOutOnlyWhatMayMiss();

private:
    void write(DocumentWriter& writer, const DocumentFile& file, const QString& folder);

    SampleJob m_job;
    QTemporaryDir m_place;
    // Found from the program's own folder, so the test runs from any working folder but needs
    // install-data beside that of the program.
    QString m_define = QCoreApplication::applicationDirPath() + "/../install-data/DEFINE/";
};

// Empty means success. A program that cannot start or does not end in time gives the error of the
// process, and "failed" marks one that fails without a word.
static QString complaints(const QString& program, const QStringList& arguments) {
    QProcess process;
    process.start(program, arguments);
    if (!process.waitForFinished()) return process.errorString();
    return process.exitCode() ? QString::fromUtf8(process.readAllStandardError()) + "failed" : QString();
}

void DeliveryDocumentsTest::initTestCase() {
    m_job.fill();
    const Database& job = m_job.database();
    // The text "a<b & c" would break a document that does not escape it.
    job.execute("UPDATE tManageInfo SET GyomuName = '○○川設計', GyomuNo = '1', ShisetsuName = '①処理場', "
                "KKMLDR = '1', Land = '01', RsvGroupJS = '○○市', KojiNaiyo = 'a<b & c'");
    job.insert("tManageSokuten", {{"PlacePID", 1}, {"RosenID", 1}, {"PlacePSn", "10"}, {"vno", 1}});
    for (int i = 1; i <= 3; ++i)
        job.insert("tManageKosyu",
                   {{"ID", i}, {"Kosyu", "護岸工"}, {"Koho", i == 2 ? "" : "張ブロック"}, {"vno", i}});
    // none
    m_job.addNote("tPicInfoDraNote", 3, "予備");
    job.execute("UPDATE tPicInfoDraNote SET DraViewNo = 1");
    // Emptied so that the documents are also tried where values are missing; the second Koho above
    // serves the same end.
    job.execute("UPDATE tPicInfo SET ShootDate = '', Place = '' WHERE PicInfoID = 2");
}

// The type of standard must be set before the document is created. The document type and style
// sheet are laid beside the document, where it refers to them, as --nonet keeps the programs from
// fetching anything.
void DeliveryDocumentsTest::write(DocumentWriter& writer, const DocumentFile& file, const QString& folder) {
    writer.DatabaseFile = m_job.databaseFile();
    writer.StandardType = file.code;
    writer.ExportStyleSheet = true;
    QDir().mkpath(folder);
    QVERIFY(writer.CreateXMLDoc());
    NoProgress nobody;
    QVERIFY(writer.SaveXMLDoc(folder + '/' + file.name, nobody));
    QVERIFY(QFile::copy(m_define + file.dtdFolder + '/' + file.dtd, folder + '/' + file.dtd));
    if (!file.styleSheet.isEmpty())
        QVERIFY(QFile::copy(m_define + file.styleSheetFolder + '/' + file.styleSheet,
                            folder + '/' + file.styleSheet));
    QCOMPARE(complaints("xmllint", {"--valid", "--noout", "--nonet", folder + '/' + file.name}), "");
    if (file.styleSheet.isEmpty()) return;
    // No style sheet is named to the program, so it uses the one that the document itself refers
    // to.
    QCOMPARE(complaints("xsltproc",
                        {"--nonet", "-o", folder + '/' + file.name + ".html", folder + '/' + file.name}),
             "");
}

void DeliveryDocumentsTest::writesWhatEachStandardAsksFor_data() {
    addDeliveryStandards();
}

void DeliveryDocumentsTest::writesWhatEachStandardAsksFor() {
    QFETCH(int, setting);
    const Standards::Setting& choice = *Standards::setting(setting);
    const StandardSettings codes = codesOf(choice);
    const DeliveryDocuments documents = DeliveryDocuments::of(codes);
    // The agency's standards of 2007 and 2008 differ by the date of the job.
    const bool older = choice.indexC == 19 || choice.indexD == 14;
    // The two dates lie on either side of the change of the fiscal year. ?1 stands twice, so one
    // value sets the start of works and of engagement alike.
    m_job.database().execute("UPDATE tManageInfo SET KojiBegin = ?1, GyomuBegin = ?1",
                             {older ? "20080331" : "20080401"});

    const QString medium = m_place.filePath(QString::number(setting));
    CreateINDEX_C03 works;
    CreateINDEX_D03 engagement;
    if (documents.index)
        write(choice.isEngagement() ? static_cast<DocumentWriter&>(engagement) : works, documents.index,
              medium);
    CreateINDEX_CJ01 worksSupplement;
    CreateINDEX_DJ01 engagementSupplement;
    if (documents.supplement)
        write(choice.isEngagement() ? static_cast<DocumentWriter&>(engagementSupplement) : worksSupplement,
              documents.supplement, medium);
    CreatePHOTO03 photo;
    // Left alone where the standard gives no name, so that the writer keeps its own.
    if (!documents.upperStandardName.isEmpty()) photo.UpperStandardName = documents.upperStandardName;
    photo.Portal = !documents.photoTellsWorks;
    write(photo, documents.photo, medium + "/PHOTO");
    // Must exist before GetVersion looks at the medium.
    if (choice.photo == 12) QDir(medium).mkdir("VIEWER");

    StandardVersion version;
    QVERIFY(version.GetVersion(medium));
    QCOMPARE(version.Codes.IndexC, choice.indexC);
    // Some pairs of standards share all that a medium shows.
    QCOMPARE(version.Codes.IndexD, choice.indexD == 2 ? 1 : choice.indexD);
    // The photo standards 5 and 6 are told as 9 and 11, and likewise indexD 2 above as 1.
    const int told = choice.photo == 5 ? 9 : choice.photo == 6 ? 11 : choice.photo;
    QCOMPARE(version.Codes.Photo, told);
    QCOMPARE(version.KokiBegin, older ? "2008/03/31" : "2008/04/01");
    QCOMPARE(version.KojiName, choice.isEngagement() ? "○○川設計" : "○○川護岸工事");
}

// Each row changes one thing in a valid INDEX_C.XML by replacing from with to, and says whether
// the document type still accepts it. The refused ones show that the check of validity finds
// faults at all.
void DeliveryDocumentsTest::allowsWhatTheStandardHas_data() {
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::addColumn<bool>("allowed");
    QTest::newRow("a folder that our files never name")
        << "<写真フォルダ名>"
        << "<完成図フォルダ名>DRAWINGF</完成図フォルダ名><写真フォルダ名>" << true;
    QTest::newRow("a maker's own element") << "</constdata>"
                                           << "<ソフトメーカ用TAG>1</ソフトメーカ用TAG></constdata>" << true;
    QTest::newRow("an unknown element") << "</constdata>"
                                        << "<備考>1</備考></constdata>" << false;
    QTest::newRow("another version") << "DTD_version=\"04\""
                                     << "DTD_version=\"03\"" << false;
    QTest::newRow("a missing element") << "<適用要領基準>土木200805-01</適用要領基準>"
                                       << "" << false;
    // Puts a whole element before the one that is there, which makes two.
    QTest::newRow("a repeated element") << "<測地系>"
                                        << "<測地系>00</測地系><測地系>" << false;
    QTest::newRow("an element of another group") << "<測地系>"
                                                 << "<住所>東京都</住所><測地系>" << false;
}

void DeliveryDocumentsTest::allowsWhatTheStandardHas() {
    QFETCH(QString, from);
    QFETCH(QString, to);
    QFETCH(bool, allowed);
    QTemporaryDir place;
    const QString folder = place.path();
    CreateINDEX_C03 writer;
    write(writer, DocumentTable::file(DocumentKind::Works, 20), folder);
    QFile file(folder + "/INDEX_C.XML");
    QVERIFY(file.open(QIODevice::ReadWrite));
    QString text = Text::fromCp932(file.readAll());
    // Without this a row that is allowed would pass though nothing was replaced.
    QVERIFY(text.contains(from));
    file.resize(0);
    file.seek(0);
    file.write(Text::toCp932(text.replace(from, to)));
    // Writes out what is buffered before another program reads the file.
    file.close();
    QCOMPARE(complaints("xmllint", {"--valid", "--noout", "--nonet", file.fileName()}).isEmpty(), allowed);
}

// Compares what the document type demands with what the writer may skip, at every depth below the
// root. For example, an element that must occur once, but whose source has a presence other than
// Always, fails.
static void checkOccurrence(const DocumentElement& group) {
    for (const DocumentElement& element : group.children) {
        const bool mayMiss = element.occurs == Occurs::AtMostOnce || element.occurs == Occurs::AnyNumber;
        const bool isLeftOut =
            element.source.kind == ElementSource::None || element.source.presence != ElementSource::Always;
        // Where the group has no source it is not written, and so its children cannot be missed.
        // Whether the group itself may be absent was judged one level up.
        const bool isWholeGroupUnwritten = group.source.kind == ElementSource::None;
        QVERIFY2(mayMiss || !isLeftOut || isWholeGroupUnwritten, qPrintable(element.name));
        checkOccurrence(element);
    }
}

// Else a document type would refuse a file of ours that happens to lack something.
void DeliveryDocumentsTest::leavesOutOnlyWhatMayMiss() {
    // Runs over the tables alone, so a standard is covered even if no sample job happens to lack
    // the value.
    for (const DocumentKind kind : documentKinds)
        for (const int code : DocumentTable::codes(kind))
            checkOccurrence(*DocumentTable::root(kind, code));
}

QTEST_MAIN(DeliveryDocumentsTest)
#include "tst_DeliveryDocuments.moc"
