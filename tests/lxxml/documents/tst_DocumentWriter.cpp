// The files of a delivery medium, byte by byte, and what of a job goes into them.
#include "CreatePHOTO03.h"
#include "DocumentValues.h"
#include "FileComment.h"
#include "SampleJob.h"
#include "Text.h"

#include <QRegularExpression>
#include <QTest>

// Fills a job's database and folder through SampleJob, lets a document writer build its XML, and
// checks the saved text, the list of files to deliver or the writer's log. Control runs through
// write(), which builds, saves and reads back. Planning the media comes after that, and the file
// has to be saved again to show the new numbers. The functions ending in _data supply rows to the
// test of the same name, and m_job is made anew for each run.
class DocumentWriterTest : public QObject {
    Q_OBJECT

private slots:
    void writesTheIndexExactly();
    void writesThePhotoFileExactly();
    void pairsLists_data();
    void pairsLists();
    void keepsAddressesTogether_data();
    void keepsAddressesTogether();
    void writesDates_data();
    void writesDates();
    void tellsTheOrderYear();
    void escapesWhatXmlCannotHold();
    void followsStandards_data();
    void followsStandards();
    void listsPhotosInTheOrderOfTheTree();
    void plansMedia_data();
    void plansMedia();
    void numbersMedia();
    void leavesOutDrawingsWithoutAPlace();
    void namesMissingFiles();
    void tellsACheckWhereFilesLie();
    void leavesNoHalfFile();

private:
    // Building comes before saving, since SaveXMLDoc() writes what CreateXMLDoc() made. If either
    // fails, or the file can't be opened, the result is empty, so a comparison with expected text
    // fails. Settings other than the database and the code must be made on the writer before the
    // call.
    QString write(DocumentWriter& writer, int code, Progress&& progress = NoProgress()) {
        writer.DatabaseFile = m_job->databaseFile();
        writer.StandardType = code;
        m_file = m_job->folder() + "/test.xml";
        if (!writer.CreateXMLDoc() || !writer.SaveXMLDoc(m_file, progress)) return {};
        // Opened without QIODevice::Text, so the \r\n stay in the text. lines() and the tests that
        // look for line ends rely on it.
        QFile file(m_file);
        return file.open(QIODevice::ReadOnly) ? Text::fromCp932(file.readAll()) : QString();
    }
    // For tests that need the text alone. The writer is gone on return, so those that ask for its
    // log, files or media count keep one of their own and call write().
    template <typename Writer>
    QString written(int code) {
        Writer writer;
        return write(writer, code);
    }

    std::unique_ptr<SampleJob> m_job;
    // Set by write() before it builds or saves anything, so it also names the file of an attempt
    // that failed.
    QString m_file;

private slots:
    // QTest calls this before each test function and again before each data row, so records
    // inserted for one row are not there for the next.
    void init() { m_job = std::make_unique<SampleJob>(); }
};

// For tests that call the writer directly; write() makes a temporary of its own unless it is given
// another.
static NoProgress nobody;

// The last line gets its \r\n as well, so a comparison also fixes how the file ends.
static QString lines(std::initializer_list<const char*> list) {
    QString text;
    for (const char* line : list)
        text += QString(line) + "\r\n";
    return text;
}

// Comparing the whole file fixes the order of the elements, the indent of one space per level and
// the form of what is empty: fields without a value keep both tags, while 施設情報 becomes a single
// closed tag. Two values change on the way: & becomes &amp; and 20080401 becomes 2008-04-01.
void DocumentWriterTest::writesTheIndexExactly() {
    m_job->database().insert(
        "tManageInfo", {{"ID", 1}, {"KojiName", "川&道"}, {"KojiBegin", "20080401"}, {"GyomuNo", "12345"}});
    m_job->database().insert("tManageRosen", {{"ID", 1}, {"Rosen", "国道1号"}, {"vno", 1}});
    // Refers to place 1 and route 1. Its 5 is expected as 終点側測点-m inside the group of 国道1号, beside
    // three empty fields.
    m_job->database().insert("tManageSokuten",
                             {{"PlacePID", 1}, {"RosenID", 1}, {"PlacePEm", "5"}, {"vno", 1}});
    m_job->database().insert("tManageRosen", {{"ID", 2}, {"vno", 2}}); // nothing in it, so it leaves no trace

    CreateINDEX_C03 writer;
    // Adds the xml-stylesheet line below the document type. The photo file is written without this
    // setting and has no such line.
    writer.ExportStyleSheet = true;
    // Both numbers stand in the document itself, so they have to be set before write() builds it.
    writer.MediaNo = 2;
    writer.NeedMediaCount = 3;
    QCOMPARE(write(writer, 20), lines({
                                    "<?xml version=\"1.0\" encoding=\"shift_jis\" ?>",
                                    "<!DOCTYPE constdata SYSTEM \"INDE_C04.DTD\">",
                                    "<?xml-stylesheet type=\"text/xsl\" href=\"INDE_C04.XSL\"?>",
                                    "<constdata DTD_version=\"04\">",
                                    " <基礎情報>",
                                    "  <メディア番号>2</メディア番号>",
                                    "  <メディア総枚数>3</メディア総枚数>",
                                    "  <適用要領基準>土木200805-01</適用要領基準>",
                                    "  <写真フォルダ名>PHOTO</写真フォルダ名>",
                                    " </基礎情報>",
                                    " <工事件名等>",
                                    "  <発注年度></発注年度>",
                                    "  <工事番号></工事番号>",
                                    "  <工事名称>川&amp;道</工事名称>",
                                    "  <工事実績システムバージョン番号></工事実績システムバージョン番号>",
                                    "  <工事実績システム登録番号>12345</工事実績システム登録番号>",
                                    "  <工事分野></工事分野>",
                                    "  <工事業種></工事業種>",
                                    "  <工種-工法型式>",
                                    "   <工種></工種>",
                                    "   <工法型式></工法型式>",
                                    "  </工種-工法型式>",
                                    "  <住所情報>",
                                    "   <住所コード></住所コード>",
                                    "   <住所></住所>",
                                    "  </住所情報>",
                                    "  <工期開始日>2008-04-01</工期開始日>",
                                    "  <工期終了日></工期終了日>",
                                    "  <工事内容></工事内容>",
                                    " </工事件名等>",
                                    " <場所情報>",
                                    "  <測地系></測地系>",
                                    "  <水系-路線情報>",
                                    "   <対象水系路線名>国道1号</対象水系路線名>",
                                    "   <測点情報>",
                                    "    <起点側測点-n></起点側測点-n>",
                                    "    <起点側測点-m></起点側測点-m>",
                                    "    <終点側測点-n></終点側測点-n>",
                                    "    <終点側測点-m>5</終点側測点-m>",
                                    "   </測点情報>",
                                    "  </水系-路線情報>",
                                    "  <境界座標情報>",
                                    "   <西側境界座標経度></西側境界座標経度>",
                                    "   <東側境界座標経度></東側境界座標経度>",
                                    "   <北側境界座標緯度></北側境界座標緯度>",
                                    "   <南側境界座標緯度></南側境界座標緯度>",
                                    "  </境界座標情報>",
                                    " </場所情報>",
                                    " <施設情報/>",
                                    " <発注者情報>",
                                    "  <発注者-大分類></発注者-大分類>",
                                    "  <発注者-中分類></発注者-中分類>",
                                    "  <発注者-小分類></発注者-小分類>",
                                    "  <発注者コード></発注者コード>",
                                    " </発注者情報>",
                                    " <請負者情報>",
                                    "  <請負者名></請負者名>",
                                    " </請負者情報>",
                                    " <予備></予備>",
                                    "</constdata>",
                                }));
}

// Code 14 gives the document type PHOTO05.DTD, here with a blank before the closing bracket that
// the index doesn't have. No media are planned in this test, and the photo is still expected on
// medium 1.
void DocumentWriterTest::writesThePhotoFileExactly() {
    const int folder = m_job->addFolder("土工");
    const int photo =
        m_job->addPhoto(folder, "着工前", {{"Folder1", "工事"}, {"KeyFlags", "0"}, {"Place", "No.10"}});
    m_job->addDrawing(photo, "平面図");
    CreatePHOTO03 writer;
    // The photo writer is handed the name of the standard and writes it as 適用要領基準. The index
    // writer above gets the same text without being told.
    writer.UpperStandardName = "土木200805-01";
    QCOMPARE(write(writer, 14), lines({
                                    "<?xml version=\"1.0\" encoding=\"shift_jis\" ?>",
                                    "<!DOCTYPE photodata SYSTEM \"PHOTO05.DTD\" >",
                                    "<photodata DTD_version=\"05\">",
                                    " <基礎情報>",
                                    "  <写真フォルダ名>PHOTO/PIC</写真フォルダ名>",
                                    "  <参考図フォルダ名>PHOTO/DRA</参考図フォルダ名>",
                                    "  <適用要領基準>土木200805-01</適用要領基準>",
                                    " </基礎情報>",
                                    " <写真情報>",
                                    "  <写真ファイル情報>",
                                    "   <シリアル番号>1</シリアル番号>",
                                    "   <写真ファイル名>P0000001.JPG</写真ファイル名>",
                                    "   <メディア番号>1</メディア番号>",
                                    "  </写真ファイル情報>",
                                    "  <撮影工種区分>",
                                    "   <写真-大分類>工事</写真-大分類>",
                                    "   <写真タイトル>着工前</写真タイトル>",
                                    "  </撮影工種区分>",
                                    "  <付加情報>",
                                    "   <参考図ファイル名>D0000001.JPG</参考図ファイル名>",
                                    "   <参考図タイトル>平面図</参考図タイトル>",
                                    "  </付加情報>",
                                    "  <撮影情報>",
                                    "   <撮影箇所>No.10</撮影箇所>",
                                    "   <撮影年月日>2024-04-01</撮影年月日>",
                                    "  </撮影情報>",
                                    "  <代表写真>0</代表写真>",
                                    "  <提出頻度写真>0</提出頻度写真>",
                                    " </写真情報>",
                                    "</photodata>",
                                }));
}

// A record holds a Kosyu and a Koho. The expected text shows each group in brackets, with the
// Kosyu texts before the Koho texts.
void DocumentWriterTest::pairsLists_data() {
    QTest::addColumn<QList<QStringList>>("records");
    QTest::addColumn<QString>("written");
    QTest::newRow("pairs") << QList<QStringList>{{"a", "x"}, {"b", "y"}} << "[a x] [b y]";
    // Blank texts don't count. That leaves a, b, c against x, z, three to two, so no pairing can
    // be told and one group takes all five.
    QTest::newRow("one group for lists of unequal length")
        << QList<QStringList>{{"a", "x"}, {"b", ""}, {"c", "z"}} << "[a b c x z]";
    // The lists know nothing of the records that the texts come from.
    QTest::newRow("pairs across records") << QList<QStringList>{{"a", ""}, {"", "x"}} << "[a x]";
    // Without records one group is still written, with both elements empty.
    QTest::newRow("nothing") << QList<QStringList>{} << "[ ]";
}

void DocumentWriterTest::pairsLists() {
    QFETCH(QList<QStringList>, records);
    m_job->database().insert("tManageInfo", {{"ID", 1}});
    // vno rises with the row, so the order of the records is fixed.
    for (int i = 0; i < records.size(); ++i)
        m_job->database().insert(
            "tManageKosyu", {{"ID", i + 1}, {"Kosyu", records[i][0]}, {"Koho", records[i][1]}, {"vno", i}});
    QString text = written<CreateINDEX_C03>(20);
    // Cuts out what lies between the two neighbours of the groups, so that other elements can't
    // add texts to the result.
    text = text.section("<工事業種></工事業種>", 1).section("<住所情報>", 0, 0);
    text.replace("<工種-工法型式>", "[").replace("</工種-工法型式>", "]");
    QStringList parts;
    // Finds a bracket, or the text between an opening tag and the next tag. Without \r in the
    // excluded characters, the line break and indent between two tags would count as a text, too.
    static const QRegularExpression part(R"(\[|\]|>([^<\r]*)<)");
    for (auto match = part.globalMatch(text); match.hasNext();) {
        const auto found = match.next();
        // The capture is null for a bracket, but empty and not null for an element without text.
        // Asking isEmpty() instead would put "><" into the result.
        parts << (found.captured(1).isNull() ? found.captured() : found.captured(1));
    }
    // Takes out the blanks that join() puts inside the brackets: "[ a x ] [ b y ]" becomes "[a x]
    // [b y]". Two empty texts give a bracket with three blanks, of which one stays.
    QTEST(parts.join(' ').replace("[ ", "[").replace(" ]", "]").replace("[]", "[ ]"), "written");
}

// A place may go on with the code above it, and a code with the place: each still stands beside its own.
void DocumentWriterTest::keepsAddressesTogether_data() {
    // An address is a code and a place. The other two columns hold what stands in the elements of
    // each kind, in the order of the file and joined by blanks.
    QTest::addColumn<QList<QStringList>>("addresses");
    QTest::addColumn<QString>("codes");
    QTest::addColumn<QString>("places");
    // One code serves both places, so it is written once.
    QTest::newRow("one code") << QList<QStringList>{{"1", "a"}, {"", "b"}} << "1"
                              << "a b";
    // As soon as a second code follows, 1 is repeated for b. With "1 2" beside "a b c" nobody
    // could tell whether b belongs to 1 or to 2.
    QTest::newRow("another code behind") << QList<QStringList>{{"1", "a"}, {"", "b"}, {"2", "c"}} << "1 1 2"
                                         << "a b c";
    // The expected text begins with a blank because the first code is written as an empty element,
    // which keeps 2 beside b.
    QTest::newRow("a place without a code") << QList<QStringList>{{"", "a"}, {"2", "b"}} << " 2"
                                            << "a b";
    // b has no code and goes on with 1; code 2 has no place and goes on with b. The pairs are 1 a,
    // 1 b, 2 b and 3 c.
    QTest::newRow("a place with two codes")
        << QList<QStringList>{{"1", "a"}, {"", "b"}, {"2", ""}, {"3", "c"}} << "1 1 2 3"
        << "a b b c";
}

void DocumentWriterTest::keepsAddressesTogether() {
    QFETCH(QList<QStringList>, addresses);
    m_job->database().insert("tManageInfo", {{"ID", 1}});
    for (const QStringList& address : addresses)
        m_job->database().insert("tManageAddr", {{"AddrCode", address[0]}, {"Addr", address[1]}});
    // Groups and lists have to give the same sequences, so one pair of expected texts serves both.
    for (const int code : {20, 1}) { // today's groups, and the two lists of older files
        const QString text = written<CreateINDEX_C03>(code);
        const auto texts = [&text](const QString& name) {
            QStringList found;
            // The > right after the name keeps 住所 from matching 住所コード as well. The dot doesn't
            // cross a line feed, so a match stays within one element.
            const QRegularExpression element('<' + name + ">(.*)</");
            for (auto match = element.globalMatch(text); match.hasNext();)
                found << match.next().captured(1);
            return found.join(' ');
        };
        QTEST(texts("住所コード"), "codes");
        QTEST(texts("住所"), "places");
    }
}

void DocumentWriterTest::writesDates_data() {
    // isDate tells whether the log stays empty, not whether the text is a real date: seven digits
    // count as true.
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("date");
    QTest::addColumn<bool>("isDate");
    QTest::newRow("digits") << "20080401"
                            << "2008-04-01" << true;
    // Too high a month carries over: month 13 of 2008 is January 2009. It is neither refused nor
    // logged.
    QTest::newRow("month 13") << "20081301"
                              << "2009-01-01" << true;
    // April has 30 days, so the 31st carries over to 1 May.
    QTest::newRow("day 31 of a short month") << "20080431"
                                             << "2008-05-01" << true;
    QTest::newRow("in form already") << "2008-04-01"
                                     << "2008-04-01" << true;
    // Too short to be split into year, month and day, so it is written unchanged, and without an
    // entry in the log.
    QTest::newRow("seven digits") << "2008040"
                                  << "2008040" << true;
    QTest::newRow("slashes") << "2008/4/1"
                             << "2008/4/1" << false;
    // Eight digits alone don't make a date. Nothing is carried over here; the text stays and is
    // logged.
    QTest::newRow("zeros") << "00000000"
                           << "00000000" << false;
}

void DocumentWriterTest::writesDates() {
    QFETCH(QString, text);
    QFETCH(QString, date);
    QFETCH(bool, isDate);
    // One that is none is written as it stands, with all that stands around it, and logged.
    m_job->database().insert("tManageInfo", {{"ID", 1}, {"KojiBegin", text}});
    CreateINDEX_C03 writer;
    // The < behind the date makes sure that nothing has been added to it.
    QVERIFY(write(writer, 6).contains("<工期開始日>" + date + '<'));
    // The count is exact, so the fields that the job leaves empty must not add entries of their
    // own.
    QCOMPARE(writer.ErrorLogs().Count(), isDate ? 0 : 1);
}

void DocumentWriterTest::tellsTheOrderYear() {
    // The two years differ on purpose. The works index must take 2007 from KojiNendo, which is
    // 平成19 (2007 - 1988), and the engagement index must take 平成5 from the front of GyomuName,
    // leaving the rest as the name.
    m_job->database().insert("tManageInfo", {{"ID", 1},
                                             {"KojiNendo", "2007"},
                                             {"GyomuName", "平成5年度 A処理場実施設計"},
                                             {"KojiBegin", "20070401"}});
    const QString works = written<CreateINDEX_CJ01>(19);
    QVERIFY(works.contains("<発注年度>平成19年度</発注年度>"));
    QVERIFY(works.contains("<工事着手年月日>2007年04月01日</工事着手年月日>"));
    const QString engagement = written<CreateINDEX_DJ01>(14);
    QVERIFY(engagement.contains("<発注年度>平成05年度</発注年度>"));
    QVERIFY(engagement.contains("<業務委託名称>A処理場実施設計</業務委託名称>"));

    // The year 2019 gives 平成31 (2019 - 1988) although 令和 began in it, because a Japanese fiscal
    // year starts in April and the era changed in May.
    QCOMPARE(DocumentValues::orderYear("2019"), "平成31年度");
    // A text that is an order year already comes back unchanged, while eraYear() gives an empty
    // text for it.
    QCOMPARE(DocumentValues::orderYear("平成19年度"), "平成19年度");
    QCOMPARE(DocumentValues::eraYear("平成19年度"), "");
    // Stored name, expected year, expected rest. The number gets two digits, 元 counts as 1, wide
    // digits are read, and of several years the first is taken. Only a year with 年度 is cut out:
    // 平成橋 and 令和5年災 stay in the name. What stood around the year stays too, as the empty brackets
    // show. Without a year the name is unchanged.
    for (const auto& [stored, year, name] :
         {std::tuple("令和7年度 A処理場実施設計", "令和07年度", "A処理場実施設計"),
          std::tuple("A処理場実施設計（令和元年度）", "令和01年度", "A処理場実施設計（）"),
          std::tuple("平成橋 令和5年災 令和１０年度補修設計", "令和10年度", "平成橋 令和5年災 補修設計"),
          std::tuple("平成30・31年度 A処理場", "平成30年度", "A処理場"),
          std::tuple("令和6−7年度 ポンプ場", "令和06年度", "ポンプ場"),
          std::tuple("令和7（2025）年度 ポンプ場", "令和07年度", "ポンプ場"),
          std::tuple("平成橋設計", "", "平成橋設計")}) {
        const auto split = DocumentValues::splitEngagementName(stored);
        // Joined into one text, so that a failure shows both halves at once.
        QCOMPARE(split.year + '|' + split.name, QString(year) + '|' + name);
    }
}

void DocumentWriterTest::escapesWhatXmlCannotHold() {
    const int folder = m_job->addFolder("土工");
    // 𠮷 takes two UTF-16 units in a QString and must still become one number, 134071. The sign µ
    // and the narrow ¥ don't become numbers but the Greek μ and the wide ￥.
    m_job->addPhoto(folder, "<a> & \"b\" ①～ 𠮷田建設 ½ 5µm¥");
    const QString text = written<CreatePHOTO03>(9);
    // Only Windows has ① in Shift_JIS, nobody 𠮷 and ½: as a number everybody can read them.
    QVERIFY2(text.contains("<写真タイトル>&lt;a&gt; &amp; &quot;b&quot; &#9312;～ &#134071;田建設 &#189; "
                           "5μm￥</写真タイトル>"),
             qPrintable(text));
}

void DocumentWriterTest::followsStandards_data() {
    // The first text must be in the index and the second must not, both for the same job.
    QTest::addColumn<int>("code");
    QTest::addColumn<QString>("has");
    QTest::addColumn<QString>("lacks");
    QTest::newRow("machinery with a ledger") << 16 << "<台帳フォルダ名>K_LDR<"
                                             << "施設名称";
    // The line break in the expected text fixes the place, too: the price comes directly after the
    // name of the works.
    QTest::newRow("its price") << 16 << "</工事名称>\r\n  <施工金額>"
                               << "登録番号";
    // The job has both codes, KK and NN. This standard must take NN and not write KK beside it.
    QTest::newRow("agriculture's own orderer code") << 10 << "<発注者コード>NN<"
                                                    << "<発注者コード>KK<";
    // The job does have the route 国道1号; under this code its whole group is left out.
    QTest::newRow("sewage works have no routes") << 19 << "<施設名称></施設名称>"
                                                 << "水系-路線情報";
    // Only the first of the three texts is filled, and the commas of the other two stay. The
    // element has to be the last in the document.
    QTest::newRow("reserve of three texts") << 17 << " <予備>都市,,</予備>\r\n</constdata>"
                                            << "<予備></予備>";
}

void DocumentWriterTest::followsStandards() {
    QFETCH(int, code);
    QFETCH(QString, has);
    QFETCH(QString, lacks);
    // Holds values for several standards at once, so an element that is absent was left out
    // because of the code and not for want of data.
    m_job->database().insert(
        "tManageInfo",
        {{"ID", 1}, {"KKMLDR", "1"}, {"OrderCode", "KK"}, {"NNOrderCode", "NN"}, {"RsvGroupJS", "都市"}});
    m_job->database().insert("tManageRosen", {{"ID", 1}, {"Rosen", "国道1号"}, {"vno", 1}});
    const QString text = written<CreateINDEX_C03>(code);
    QVERIFY2(text.contains(has), qPrintable(text));
    QVERIFY2(!text.contains(lacks), qPrintable(text));
}

// Gives the titles in the order of the file, which is what the test of the tree compares.
static QStringList titles(const QString& text) {
    QStringList found;
    static const QRegularExpression title("<写真タイトル>(.*)</写真タイトル>");
    for (auto match = title.globalMatch(text); match.hasNext();)
        found << match.next().captured(1);
    return found;
}

void DocumentWriterTest::listsPhotosInTheOrderOfTheTree() {
    const int second = m_job->addFolder("後");
    const int first = m_job->addFolder("先");
    const int below = m_job->addFolder("先の下", first);
    // 3 - ViewNo swaps 1 and 2. 先 was made last and now comes first, so sorting by ID would give
    // another result.
    m_job->database().execute("UPDATE tPicInfoFolder SET ViewNo = 3 - ViewNo WHERE ParentID = 0");
    m_job->addPhoto(second, "4");
    m_job->addPhoto(below, "3");
    m_job->addPhoto(first, "2");
    m_job->addPhoto(first, "1");
    // Swaps the two photos made so far, 2 and 1. It has to run before the next photo goes into
    // this folder, or that one would be renumbered as well.
    m_job->database().execute("UPDATE tPicInfo SET ViewNo = 3 - ViewNo WHERE FolderID = ?", {first});
    // Neither this photo, which is marked as not for export, nor the next one, which lies in no
    // folder, may be listed.
    m_job->addPhoto(first, "提出しない", {{"FlagsXMLExport", 0}});
    m_job->addPhoto(0, "未整理");
    int folder = below;
    // 先 is level 1 and 先の下 level 2, so the loop ends with a folder on level 11. Its photo is
    // expected to be left out.
    for (int level = 3; level <= 11; ++level)
        folder = m_job->addFolder("深い", folder);
    m_job->addPhoto(folder, "深すぎる");
    // A folder's own photos come first, then those of the folders below it, then the next folder
    // beside it.
    QCOMPARE(titles(written<CreatePHOTO03>(14)), (QStringList{"1", "2", "3", "4"}));
}

void DocumentWriterTest::plansMedia_data() {
    QTest::addColumn<QList<QList<qint64>>>("photos");
    QTest::addColumn<MediaCapacity>("capacity");
    QTest::addColumn<QList<int>>("numbers");
    // Of the 10,000 on a medium 2,000 are taken by what each one carries, which leaves 8,000.
    // Sizes are rounded up to units of 1,000, and numbering starts at 1.
    const MediaCapacity media{10'000, 10'000, 2'000, {1'000}, 1};
    QTest::newRow("one fills a medium exactly")
        << QList<QList<qint64>>{{5'000}, {3'000}, {4'000}} << media << QList<int>{1, 1, 2};
    // 1,001 takes 2,000, so the pair needs 4,000 where 3,000 are left. Both files move on,
    // although the photo alone would fit.
    QTest::newRow("a photo and its drawing stay together")
        << QList<QList<qint64>>{{5'000}, {2'000, 1'001}} << media << QList<int>{1, 2};
    // Medium 1 still has 3,000 free when the last photo comes, but planning never goes back to it.
    QTest::newRow("a medium that was left is full")
        << QList<QList<qint64>>{{5'000}, {8'000}, {1}} << media << QList<int>{1, 2, 3};
    // 7,001 takes all 8,000, so even an empty file no longer fits.
    QTest::newRow("a file without bytes takes a sector")
        << QList<QList<qint64>>{{7'001}, {0}} << media << QList<int>{1, 2};
    // By their sizes alone the two would fill 8,000 exactly. The 1 added to the capacity is enough
    // to send the second to the next medium.
    QTest::newRow("the file system writes, too")
        << QList<QList<qint64>>{{4'000}, {4'000}} << MediaCapacity{10'000, 10'000, 2'000, {1'000, 1}, 1}
        << QList<int>{1, 2};
    QTest::newRow("numbers go on from the first")
        << QList<QList<qint64>>{{8'000}, {8'000}} << MediaCapacity{10'000, 10'000, 2'000, {1'000}, 3}
        << QList<int>{3, 4};
    // The first medium has 5,000 - 2,000 = 3,000 free and stays without a photo.
    QTest::newRow("less room on the first")
        << QList<QList<qint64>>{{8'000}} << MediaCapacity{5'000, 10'000, 2'000, {1'000}, 1} << QList<int>{2};
    // 8,001 takes 9,000, more than an empty medium holds. Planning stops there, so the last photo
    // gets no number although it would fit.
    QTest::newRow("too big for any") << QList<QList<qint64>>{{1}, {8'001}, {1}} << media << QList<int>{1};
}

void DocumentWriterTest::plansMedia() {
    QFETCH(QList<QList<qint64>>, photos);
    QFETCH(MediaCapacity, capacity);
    const MediaPlan plan = MediaPlan::make(photos, capacity);
    QTEST(plan.numbers, "numbers");
    // The plan may call itself complete only if each photo has got a number.
    QCOMPARE(plan.isComplete(), plan.numbers.size() == photos.size());
}

void DocumentWriterTest::numbersMedia() {
    const int folder = m_job->addFolder("土工");
    for (int i = 0; i < 11; ++i)
        m_job->addDrawing(m_job->addPhoto(folder));
    CreatePHOTO03 writer;
    // size() counts characters, and a character takes at most two bytes in the file.
    const qint64 document = write(writer, 14).size() * 2; // more than its bytes
    const qint64 sectors = document / 4096 + 1;

    // Room for the document, what else all media carry, and one photo with its drawing.
    writer.CommonSize = 4096;
    writer.FirstMediaSize = writer.MediaSize = (sectors + 3) * 4096;
    QVERIFY(writer.UpdateXMLMediaNo(nobody));
    // The document was estimated too large, so more than one photo may fit on a medium. That is
    // why the exact count isn't checked.
    QVERIFY(writer.NeedMediaCount > 1);
    QCOMPARE(writer.Files().size(), 22);
    QCOMPARE(writer.Files().last().MediaNo, writer.NeedMediaCount);
    // write() saved the file before the media were planned. Only this second saving brings the new
    // numbers into it.
    QVERIFY(writer.SaveXMLDoc(m_file, nobody));
    QFile file(m_file);
    QVERIFY(file.open(QIODevice::ReadOnly));
    const QString text = Text::fromCp932(file.readAll());
    QVERIFY(text.contains(QString("<メディア番号>%1</メディア番号>").arg(writer.NeedMediaCount)));

    // The document and the common files take at least these two units, so no photo fits and the
    // planning must fail.
    writer.FirstMediaSize = writer.MediaSize = 2 * 4096;
    QVERIFY(!writer.UpdateXMLMediaNo(nobody));
    // Items of the log are counted from 1, so the item at Count() is the latest.
    QCOMPARE(writer.ErrorLogs().Item(writer.ErrorLogs().Count())->ErrMessage,
             "ディスク容量が少ないため作成できません。");
}

// The oldest photo file names three.
void DocumentWriterTest::leavesOutDrawingsWithoutAPlace() {
    const int photo = m_job->addPhoto(m_job->addFolder("土工"));
    for (int i = 0; i < 4; ++i)
        m_job->addDrawing(photo);
    // One photo and four drawings: the first standard delivers 1 + 3 files, the other 1 + 4. A
    // drawing that the document can't name must not be delivered either.
    for (const auto& [standard, files] : {std::pair(1, 4), std::pair(14, 5)}) {
        CreatePHOTO03 writer;
        write(writer, standard);
        QVERIFY(writer.UpdateXMLMediaNo(nobody));
        QCOMPARE(writer.Files().size(), files);
    }
}

void DocumentWriterTest::namesMissingFiles() {
    const int folder = m_job->addFolder("土工");
    for (int i = 0; i < 3; ++i)
        m_job->addPhoto(folder);
    // Given a serial number and a title, because without a file name the message has nothing else
    // to tell the photo by.
    const int nameless = m_job->addPhoto(folder, "完成");
    m_job->database().execute("UPDATE tPicInfo SET PicFileName = '', SerialNo = '50' WHERE PicInfoID = ?",
                              {nameless});
    const QString photos = m_job->folder() + "/PHOTO/PIC/";
    QFile::remove(photos + "P0000002.JPG");
    QFile::remove(photos + "P0000003.JPG");
    // The target exists, so the file can't be left out for being missing, only for lying outside
    // the job's folder.
    QVERIFY(QFile::link("/etc/passwd", photos + "P0000003.JPG")); // nobody's photo
    CreatePHOTO03 writer;
    const QString text = write(writer, 14);
    // The document goes on naming the missing photo; only the list of files leaves it out.
    // Planning succeeds all the same, and what is wrong stands in the log.
    QVERIFY(text.contains("P0000002.JPG"));
    QVERIFY(writer.UpdateXMLMediaNo(nobody));
    QCOMPARE(writer.Files().size(), 1);
    QCOMPARE(writer.Files().first().FileName, "PHOTO/PIC/P0000001.JPG");
    QCOMPARE(writer.ErrorLogs().Item(1)->ErrMessage, "写真ファイル 'P0000002.JPG' が見つかりません。");
    QVERIFY(writer.ErrorLogs().Item(2)->ErrMessage.startsWith("写真ファイル '" + photos +
                                                              "P0000003.JPG' は、フォルダの外を指すリンク"));
    QCOMPARE(writer.ErrorLogs().Item(3)->ErrMessage,
             "シリアル番号 50 の写真 '完成' には、写真ファイルがありません。");
}

void DocumentWriterTest::tellsACheckWhereFilesLie() {
    m_job->addPhoto(m_job->addFolder("土工"));
    CreatePHOTO03 writer;
    writer.DataCheck = true;
    const QString text = write(writer, 14);
    const QString comment = text.section("<!--", 1).section("-->", 0, 0);
    // The comment inside the element must give back the full path, while the element itself holds
    // only the name.
    QCOMPARE(FileComment::path(comment), m_job->folder() + "/PHOTO/PIC/P0000001.JPG");
    QVERIFY(text.contains("<写真ファイル名>\r\n    P0000001.JPG\r\n    <!--"));
    QVERIFY(text.contains("-->\r\n   </写真ファイル名>\r\n"));
    // XML allows neither "--" inside a comment nor a hyphen at its end, so of() has to change such
    // a path and path() has to restore it.
    QCOMPARE(FileComment::path(FileComment::of("/工事--é/a-")), "/工事--é/a-");
}

void DocumentWriterTest::leavesNoHalfFile() {
    const int folder = m_job->addFolder("土工");
    m_job->addPhoto(folder);
    m_job->addPhoto(folder);
    CreatePHOTO03 writer;
    // Answers the first step with false, which must end the saving.
    struct GivesUp : Progress {
        bool step(double, const QString&, const QString&) override { return false; }
    };
    QCOMPARE(write(writer, 14, GivesUp()), "");
    // The empty result alone doesn't show that the file is gone, so its path is asked for
    // separately.
    QVERIFY(!QFileInfo::exists(m_file));
}

// The .moc file has to be included here because a class with Q_OBJECT stands in a source file and
// not in a header. It must come after the class.
QTEST_MAIN(DocumentWriterTest)
#include "tst_DocumentWriter.moc"
