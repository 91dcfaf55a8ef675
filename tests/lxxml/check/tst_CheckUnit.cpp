// A medium without a fault, and what the check tells of it after each of many ways to break it: the fault at
// its place, and nothing else.
#include "CheckINDEX.h"
#include "CheckUnit.h"
#include "DocumentType.h"
#include "SampleJob.h"
#include "SettingsStore.h"
#include "Text.h"
#include "basFileExist.h"
#include "basRegCtrlEx.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

#include <functional>
#include <iconv.h>

namespace {

// Both names are relative to the medium's folder and also serve as keys: goodText() and the tests
// compare a file with them to know which text belongs to it.
const char* const indexFile = "INDEX_C.XML";
const char* const photoFile = "PHOTO/PHOTO.XML";

const QString indexText = R"(<?xml version="1.0" encoding="shift_jis" ?>
<!DOCTYPE constdata SYSTEM "INDE_C04.DTD">
<constdata DTD_version="04">
 <基礎情報>
  <メディア番号>1</メディア番号>
  <メディア総枚数>1</メディア総枚数>
  <適用要領基準>土木200805-01</適用要領基準>
  <写真フォルダ名>PHOTO</写真フォルダ名>
 </基礎情報>
 <工事件名等>
  <発注年度>2008</発注年度>
  <工事番号>0812345678</工事番号>
  <工事名称>○○川護岸工事</工事名称>
  <工事実績システムバージョン番号>7.0</工事実績システムバージョン番号>
  <工事実績システム登録番号>12345678901</工事実績システム登録番号>
  <工事分野>河川、砂防、海岸</工事分野>
  <工事業種>土木一式工事</工事業種>
  <工種-工法型式>
   <工種>護岸工</工種>
   <工法型式>張ブロック</工法型式>
  </工種-工法型式>
  <住所情報>
   <住所コード>13101</住所コード>
   <住所>東京都千代田区</住所>
  </住所情報>
  <工期開始日>2008-04-01</工期開始日>
  <工期終了日>2009-03-31</工期終了日>
  <工事内容>護岸の施工</工事内容>
 </工事件名等>
 <場所情報>
  <測地系>01</測地系>
  <水系-路線情報>
   <対象水系路線名>○○川</対象水系路線名>
   <測点情報>
    <起点側測点-n>0001</起点側測点-n>
    <起点側測点-m>020</起点側測点-m>
    <終点側測点-n>0005</終点側測点-n>
    <終点側測点-m>000</終点側測点-m>
   </測点情報>
  </水系-路線情報>
  <境界座標情報>
   <西側境界座標経度>1394500</西側境界座標経度>
   <東側境界座標経度>1394600</東側境界座標経度>
   <北側境界座標緯度>0354200</北側境界座標緯度>
   <南側境界座標緯度>0354100</南側境界座標緯度>
  </境界座標情報>
 </場所情報>
 <施設情報>
  <施設名称>○○川右岸</施設名称>
 </施設情報>
 <発注者情報>
  <発注者-大分類>国土交通省</発注者-大分類>
  <発注者-中分類>関東地方整備局</発注者-中分類>
  <発注者-小分類>○○事務所</発注者-小分類>
  <発注者コード>10301000</発注者コード>
 </発注者情報>
 <請負者情報>
  <請負者名>○○建設</請負者名>
 </請負者情報>
 <予備>なし</予備>
</constdata>
)";

const QString photoText = R"(<?xml version="1.0" encoding="shift_jis" ?>
<!DOCTYPE photodata SYSTEM "PHOTO05.DTD" >
<photodata DTD_version="05">
 <基礎情報>
  <写真フォルダ名>PHOTO/PIC</写真フォルダ名>
  <参考図フォルダ名>PHOTO/DRA</参考図フォルダ名>
  <適用要領基準>土木200805-01</適用要領基準>
 </基礎情報>
 <写真情報>
  <写真ファイル情報>
   <シリアル番号>1</シリアル番号>
   <写真ファイル名>P0000001.JPG</写真ファイル名>
   <メディア番号>1</メディア番号>
  </写真ファイル情報>
  <撮影工種区分>
   <写真-大分類>工事</写真-大分類>
   <写真区分>出来形管理写真</写真区分>
   <工種>護岸工</工種>
   <種別>法覆護岸工</種別>
   <細別>張ブロック</細別>
   <写真タイトル>出来形測定</写真タイトル>
   <工種区分予備>右岸</工種区分予備>
  </撮影工種区分>
  <付加情報>
   <参考図ファイル名>D0000001.JPG</参考図ファイル名>
   <参考図タイトル>位置図</参考図タイトル>
  </付加情報>
  <撮影情報>
   <撮影箇所>No.1+20</撮影箇所>
   <撮影年月日>2008-06-01</撮影年月日>
  </撮影情報>
  <代表写真>1</代表写真>
  <提出頻度写真>1</提出頻度写真>
  <施工管理値>設計 100　実測 101</施工管理値>
 </写真情報>
 <写真情報>
  <写真ファイル情報>
   <シリアル番号>2</シリアル番号>
   <写真ファイル名>P0000002.JPG</写真ファイル名>
   <メディア番号>1</メディア番号>
  </写真ファイル情報>
  <撮影工種区分>
   <写真-大分類>工事</写真-大分類>
   <写真区分>着手前及び完成写真</写真区分>
   <写真タイトル>着手前</写真タイトル>
  </撮影工種区分>
  <撮影情報>
   <撮影年月日>2008-04-02</撮影年月日>
  </撮影情報>
  <代表写真>0</代表写真>
  <提出頻度写真>0</提出頻度写真>
 </写真情報>
 <写真情報>
  <写真ファイル情報>
   <シリアル番号>3</シリアル番号>
   <写真ファイル名>P0000003.JPG</写真ファイル名>
   <メディア番号>1</メディア番号>
  </写真ファイル情報>
  <撮影工種区分>
   <写真-大分類>測量</写真-大分類>
   <写真タイトル>測量杭</写真タイトル>
  </撮影工種区分>
  <撮影情報>
   <撮影年月日>2008-04-03</撮影年月日>
  </撮影情報>
  <代表写真>0</代表写真>
  <提出頻度写真>0</提出頻度写真>
 </写真情報>
</photodata>
)";

// Whatever isn't the index gets the photo text, so these two are the only files that replace() and
// lineOf() can be used with.
const QString& goodText(const QString& file) {
    return file == indexFile ? indexText : photoText;
}

int lineOf(const QString& file, const QString& text) {
    return int(goodText(file).section(text, 0, 0).count('\n')) + 1;
}

QByteArray documentType(const QString& name) {
    static const QList<DocumentType::File> types = DocumentType::all();
    // The name has to be one of the known document types, as the search result is used without a
    // look at whether there was one. The bytes are returned as a copy, so callers may change them.
    return std::ranges::find(types, name, &DocumentType::File::name)->content;
}

// A medium in a folder of its own.
class Medium {
public:
    Medium() {
        // The texts are stored in CP932, in keeping with the shift_jis of their declarations.
        write(indexFile, Text::toCp932(indexText));
        write(photoFile, Text::toCp932(photoText));
        write("INDE_C04.DTD", documentType("INDE_C04.DTD"));
        write("PHOTO/PHOTO05.DTD", documentType("PHOTO05.DTD"));
        for (const char* picture :
             {"PIC/P0000001.JPG", "PIC/P0000002.JPG", "PIC/P0000003.JPG", "DRA/D0000001.JPG"}) {
            QDir().mkpath(QFileInfo(path(QString("PHOTO/") + picture)).path());
            SampleJob::writeJpeg(path(QString("PHOTO/") + picture));
        }
    }

    QString path(const QString& file) const { return m_place.filePath(file); }

    void write(const QString& file, const QByteArray& bytes) const {
        QDir().mkpath(QFileInfo(path(file)).path());
        QFile target(path(file));
        // Ends the whole program: on a half-written medium no later result would mean anything.
        // Unlike QVERIFY it also works outside a test function.
        if (!target.open(QIODevice::WriteOnly) || target.write(bytes) != bytes.size())
            qFatal("can't write %s", qPrintable(file));
    }

    // Starts from the good text and not from the file on the medium, so a second call for the same
    // file undoes the first. Only the first occurrence is exchanged. The new part comes as bytes
    // and isn't encoded again, which lets a row put in bytes that are no valid character.
    void replace(const QString& file, const QString& from, const QByteArray& to) const {
        const QString& text = goodText(file);
        const qsizetype at = text.indexOf(from);
        if (at < 0) qFatal("%s isn't there", qPrintable(from));
        write(file, Text::toCp932(text.first(at)) + to + Text::toCp932(text.sliced(at + from.size())));
    }

    QStringList check(CheckUnit& unit) const {
        unit.CheckWizard = true;
        unit.StandardTypeIndexC = 20;
        unit.StandardTypePhoto = 14;
        unit.PathIndex = path(indexFile);
        // Left unset when the file isn't there, as after the photo folder was removed or the photo
        // file deleted. The check then has to find out from the index whether photos are due.
        if (basFileExist::FileExists(path(photoFile))) unit.PathPhoto = path(photoFile);
        NoProgress nobody;
        unit.CheckStart(nobody);
        QStringList findings;
        for (const auto& log : *unit.ErrorLogs)
            findings << QString("%1:%2 %3").arg(log->SrcName).arg(log->SrcID4).arg(log->ErrMessage);
        return findings;
    }

private:
    // Removes the folder together with the Medium, which must therefore live until the check is
    // over.
    QTemporaryDir m_place;
};

} // namespace

class CheckUnitTest : public QObject {
    Q_OBJECT

private slots:
    void findsNothingWrong();
    void tellsEachFault_data();
    void tellsEachFault();
    void tellsOnceOfFoldersBeforeNames();
    void missesNoBreak_data();
    void missesNoBreak();
    void allows_data();
    void allows();
    void tellsMissingFiles_data();
    void tellsMissingFiles();
    void obeysTheUsersSettings_data();
    void obeysTheUsersSettings();
    void judgesByTheStandard_data();
    void judgesByTheStandard();
};

void CheckUnitTest::findsNothingWrong() {
    CheckUnit unit;
    // The temporary medium lasts until the end of this statement. What follows reads only what the
    // unit has kept.
    QCOMPARE(Medium().check(unit), QStringList());
    QCOMPARE(unit.PicInfos->Count(), 3);
    const auto first = unit.PicInfos->Item("1");
    QCOMPARE(first->PicFileTitle + first->FolderNote + first->Place, "出来形測定右岸No.1+20");
}

void CheckUnitTest::tellsOnceOfFoldersBeforeNames() {
    const Medium medium;
    QString list = goodText(photoFile);
    // Puts the folder before all three photo names and the one drawing name, with a slash in the
    // first case and a backslash in the second. Four names are wrong for the same reason, yet one
    // finding is expected, and it names the first photo.
    list.replace(">P0000", ">PIC/P0000").replace(">D0000", ">DRA\\D0000");
    medium.write(photoFile, Text::toCp932(list));
    CheckUnit unit;
    const QStringList findings = medium.check(unit);
    QCOMPARE(findings.size(), 1);
    QVERIFY2(findings[0].endsWith("'PIC/P0000001.JPG' は写真ファイル名の命名規則に従っていません。"),
             qPrintable(findings[0]));
}

// Each finding by its beginning, and by the text of the good file in whose line it stands.
void CheckUnitTest::tellsEachFault_data() {
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("from");
    QTest::addColumn<QByteArray>("to");
    QTest::addColumn<QStringList>("findings");
    QTest::addColumn<QString>("place");
    const char* file = indexFile;
    // Holds file by reference, so the assignment further down turns the later rows to the photo
    // file. Where no place is given, the finding is expected in the line of the text that was
    // exchanged.
    const auto row = [&file](const char* name, const QString& from, const QString& to,
                             const QStringList& findings, const QString& place = {}) {
        QTest::newRow(name) << QString(file) << from << Text::toCp932(to) << findings
                            << (place.isEmpty() ? from : place);
    };
    // Takes an element out and expects the demand to fill it in. The name is cut from the opening
    // tag: "<工事名称>○○…" gives 工事名称. As the element is gone, the finding stands in the line of the
    // group around it.
    const auto without = [&row](const QString& text, const QString& group) {
        const QString name = text.section('>', 0, 0).sliced(1);
        row(qPrintable("without " + name), text, "", {name + "を記入して下さい。"}, group);
    };
    const QString version = "DTD バージョンが不明です。";
    const QString forbidden = "に使用禁止文字が使用されています。";
    const QString unlisted = "ファイル '%1' は写真管理ファイルに記入されていません。"; // in no line

    row("document type of another standard", "INDE_C04.DTD", "INDE_C03.DTD", {version});
    row("another version", "DTD_version=\"04\"", "DTD_version=\"03\"", {version});
    row("cut", indexText.section("</場所情報>", 1), "", {"文書が途中で終わっています。 (INDEX_C.XML 47 行"});
    row("bare ampersand", "張ブロック", "張&ブロック", {"タグの書き方が正しくないか、使用できない文字"});
    // The stray text is told at the opening tag of its group and not where it stands, hence the
    // place of its own.
    row("text between elements", "<住所コード>", "東京<住所コード>",
        {"住所情報に誤って文字が入力されています。"}, "<住所情報>");
    row("wrong byte", "護岸の施工", "護岸\x01", {"タグの書き方が正しくないか、使用できない文字"});
    // Added without row(), which encodes its text: the byte 8C opens a two-byte character in
    // Shift_JIS, and a lone one can't come out of an encoder. What follows it is the "<" of the
    // closing tag.
    QTest::newRow("half a character")
        << QString(file) << "護岸の施工" << QByteArray("\x8c")
        << QStringList{"工事内容に文字コードの正しくない文字があります。"} << "護岸の施工";

    without("<工事名称>○○川護岸工事</工事名称>", "<工事件名等>");
    // Cuts the whole group, from its opening tag up to the next element. The place has no closing
    // bracket because the root's tag carries an attribute.
    without(indexText.sliced(indexText.indexOf("<請負者情報>"),
                             indexText.indexOf("<予備>") - indexText.indexOf("<請負者情報>")),
            "<constdata");
    // An empty element gets the same words as a missing one, but in its own line.
    row("an empty text", "○○川護岸工事", "", {"工事名称を記入して下さい。"});
    row("repeated", "<発注年度>2008", "<発注年度>2008</発注年度><発注年度>2008",
        {"発注年度が複数記入されています。"});
    // Here the empty repetition is told as an item to be filled in, not as a repeated one as in
    // the row above.
    row("repeated, the last one empty", "2008</発注年度>", "2008</発注年度><発注年度/>",
        {"発注年度を記入して下さい。"});
    row("unknown", "<施設名称>", "<備考>a</備考><施設名称>", {"'備考' は不明なタグ名です。"});
    row("in the wrong group", "<請負者名>", "<住所>a</住所><請負者名>", {"'住所' は不明なタグ名です。"});
    row("within a text", "護岸の施工", "護岸<b>の</b>施工", {"'b' は不明なタグ名です。"});
    // One wrong value can break two rules, the allowed characters and the fixed name, and both are
    // told in this order.
    row("folder in lower case", ">PHOTO<", ">photo<",
        {"写真フォルダ名" + forbidden, "写真フォルダ名には 'PHOTO'(固定) を記入します。"});
    row("letter in a number", "13101", "1310A", {"住所コード" + forbidden});
    row("full-width digit", "護岸の施工", "護岸１式", {"工事内容に全角数字が使用されています。"});
    row("half-width katakana", "張ブロック", "張ﾌﾞﾛｯｸ", {"工法型式に半角カタカナが使用されています。"});
    row("vendor character", "張ブロック", "張①", {"工法型式に機種依存文字が使用されています。"});
    // Character references bring in what the file's encoding can't hold: 134071 is 𠮷 and 189 is ½.
    // The finding lists both at its end.
    row("characters outside Shift_JIS", "張ブロック", "&#134071;田建設 &#189;",
        {"工法型式に機種依存文字が使用されています。地名や人名などで特殊な文字が必要なときは、平仮名もしくは"
         "片仮名"
         "などを使用して下さい。（𠮷、½）"});
    row("too long", "○○川護岸工事", QString(128, u'川'), {"工事名称の入力文字数が最大数を超えています。"});
    row("date with slashes", "2008-04-01", "2008/04/01",
        {"工期開始日" + forbidden, "'2008/04/01' は工期開始日の命名規則に従っていません。"});
    // The form is right but February has no day 31, so matching the pattern of digits isn't
    // enough.
    row("no such day", "2009-03-31", "2009-02-31", {"'2009-02-31' は工期終了日の命名規則に"});
    // It is the end that was changed, but the finding stands at the beginning of the work period.
    row("end before begin", "2009-03-31", "2007-03-31", {"工期開始日が工期終了日より後になっています。"},
        "2008-04-01");
    row("no number of media", "<メディア総枚数>1", "<メディア総枚数>0",
        {"メディア総枚数に誤ったデータが設定されています。"});
    // West becomes 1394700 while east stays at 1394600, so the two are in the wrong order though
    // each is a possible value.
    row("east of the east", "1394500", "1394700",
        {"西側境界座標経度が東側境界座標経度よりも大きく記入されています。"});
    row("agriculture's orderer code", "10301000", "01Z99999", {"発注者コード" + forbidden});

    // From here on row() and without() write rows for the photo file.
    file = photoFile;
    row("foreign document type", "PHOTO05.DTD", "OTHER.DTD", {version});
    row("document type for another root", "<!DOCTYPE photodata", "<!DOCTYPE constdata", {version});
    row("no document type", "<!DOCTYPE photodata SYSTEM \"PHOTO05.DTD\" >", "",
        {"文書型宣言(DOCTYPE)がありません。"}, "<photodata");
    row("wrong root", "<photodata", "<data", {"ルート要素が 'photodata' ではなく 'data' です。"});
    row("cut photo file", photoText.section("<シリアル番号>2", 1), "",
        {"文書が途中で終わっています。 (PHOTO.XML 38 行"});
    // The reader notices the missing end tag only at the next one that doesn't fit, two lines
    // below the title.
    row("tag not closed", "</写真タイトル>", "", {"開始タグと終了タグが対応していません。"},
        "</撮影工種区分>");

    row("letters as serial number", "<シリアル番号>3", "<シリアル番号>abc",
        {"シリアル番号に誤ったデータが設定されています。"});
    row("serial number 0", "<シリアル番号>3", "<シリアル番号>0",
        {"シリアル番号に誤ったデータが設定されています。"});
    // Told at the later of the two photos, whose number was changed from 3 to 2.
    row("repeated serial number", "<シリアル番号>3", "<シリアル番号>2",
        {"シリアル番号 '2' が重複しています。"});
    row("leading zero", "<シリアル番号>3", "<シリアル番号>03",
        {"シリアル番号の先頭に '0' を付けてはいけません。"});
    without("<シリアル番号>1</シリアル番号>", "<写真ファイル情報>");
    // The index has one medium in all, so number 2 in the photo file lies beyond it. This needs
    // both files.
    row("medium that isn't delivered", "<メディア番号>1", "<メディア番号>2",
        {"メディア番号が総枚数に収まっていません。"});
    // No finding says that the photo is missing or that P0000003.JPG isn't listed: the file is
    // matched without regard to letter case, and only the spelling is told.
    row("file name in lower case", "P0000003.JPG", "p0000003.jpg",
        {"写真ファイル名" + forbidden, "'p0000003.jpg' は写真ファイル名の命名規則に従っていません。"});
    // A name that leads out of the folder is told as wrong but not as missing. The real third
    // photo is then listed nowhere.
    row("file outside the medium", "P0000003.JPG", "../a.JPG",
        {"写真ファイル名" + forbidden, "'../a.JPG' は写真ファイル名の命名規則に従っていません。",
         unlisted.arg("PIC\\P0000003.JPG")});
    // The file without an entry is told before the entry without a file. The first belongs to no
    // line, the second stands at the changed name.
    row("photo that isn't there", "P0000003.JPG", "P0000004.JPG",
        {unlisted.arg("PIC\\P0000003.JPG"), "写真ファイル 'PIC\\P0000004.JPG' が見つかりません。"});
    row("drawing that isn't there", "D0000001.JPG", "D0000004.JPG",
        {unlisted.arg("DRA\\D0000001.JPG"), "参考図ファイル 'DRA\\D0000004.JPG' が見つかりません。"});
    row("unknown major class", ">測量<", ">測定<",
        {"写真-大分類には「工事・測量・調査・地質・広報・設計・その他」の"});
    row("unknown class", "着手前及び完成写真", "着手前写真",
        {"写真-大分類が「工事」の場合、写真区分には「着手前及び完成写真・施工状況写真・安全管理写真・"});
    // The first photo is of the class 工事, where these items are demanded; the survey photo has
    // neither and is fine in the good file.
    without("<写真区分>出来形管理写真</写真区分>", "<撮影工種区分>");
    without("<工種>護岸工</工種>", "<撮影工種区分>");
    without("<写真タイトル>出来形測定</写真タイトル>", "<撮影工種区分>");
    without("<参考図タイトル>位置図</参考図タイトル>", "<付加情報>");
    without("<撮影年月日>2008-06-01</撮影年月日>", "<撮影情報>");
    row("mark that is none", "<代表写真>1", "<代表写真>2",
        {"代表写真には「1」「0」のいずれかを記入してください。"});
    without("<提出頻度写真>1</提出頻度写真>", "<写真情報>");
}

void CheckUnitTest::tellsEachFault() {
    QFETCH(QString, file);
    QFETCH(QString, from);
    QFETCH(QByteArray, to);
    QFETCH(QStringList, findings);
    QFETCH(QString, place);
    const Medium medium;
    medium.replace(file, from, to);
    CheckUnit unit;
    const QStringList told = medium.check(unit);
    // Compared first, so that the loop may use one index for both lists; on failure all that was
    // told is printed.
    QVERIFY2(told.size() == findings.size(), qPrintable(told.join('\n')));
    for (int i = 0; i < told.size(); ++i) {
        const int line = findings[i].startsWith("ファイル '") ? 0 : lineOf(file, place);
        const QString expected =
            QString("%1:%2 %3").arg(QFileInfo(file).fileName()).arg(line).arg(findings[i]);
        // The rows give just the beginning of a finding, so the rest of its wording is free.
        QVERIFY2(told[i].startsWith(expected), qPrintable(told[i] + "\n" + expected));
    }
}

using Change = std::function<void(const Medium&)>;
// Lets a function be a column of test data. A change then can be anything done to a medium and not
// just an exchange of text.
Q_DECLARE_METATYPE(Change)

static Change text(const char* file, const QString& from, const QString& to) {
    // Captures by value, since the change runs later, when the function that made the row has
    // returned.
    return [=](const Medium& medium) { medium.replace(file, from, Text::toCp932(to)); };
}

// Two texts that follow each other change places.
static Change swapped(const char* file, const QString& begin, const QString& middle, const QString& end) {
    // Each text is searched from the one before, so the three must follow in this order. With
    // year, number and name of the work, a runs from the year up to the number and b from the
    // number up to the name; the file then has b before a. The line breaks move along with the
    // parts, so the result stays well-formed.
    const QString good = goodText(file);
    const qsizetype first = good.indexOf(begin), second = good.indexOf(middle, first),
                    last = good.indexOf(end, second);
    if (first < 0 || second < 0 || last < 0) qFatal("%s can't be swapped", qPrintable(begin));
    const QString a = good.sliced(first, second - first), b = good.sliced(second, last - second);
    return text(file, a + b, b + a);
}

// Replaces the whole file or adds a new one, along with its folder.
static Change content(const char* file, const QByteArray& bytes) {
    return [=](const Medium& medium) { medium.write(file, bytes); };
}

static Change renamed(const char* from, const char* to) {
    return [=](const Medium& medium) {
        // Serves files and folders alike. A failed rename ends the program, as the row would
        // otherwise test a good medium.
        if (!QFile::rename(medium.path(from), medium.path(to))) qFatal("can't rename %s", from);
    };
}

static QByteArray encoded(const QString& text, const char* encoding) {
    // Four bytes of room for each byte of UTF-8 are more than enough: a Latin letter grows from
    // one byte to two in UTF-16, plus two for a byte order mark.
    QByteArray from = text.toUtf8(), to(from.size() * 4, '\0');
    char *source = from.data(), *target = to.data();
    size_t left = size_t(from.size()), room = size_t(to.size());
    const iconv_t converter = iconv_open(encoding, "UTF-8");
    // iconv moves both pointers and counts down what is left. It returns -1 for a character that
    // the encoding doesn't have, for instance, and the file would then be incomplete.
    if (iconv(converter, &source, &left, &target, &room) == size_t(-1)) qFatal("can't encode");
    iconv_close(converter);
    // What remains of the room is unused, so the result ends where iconv stopped writing.
    return to.first(to.size() - qsizetype(room));
}

// What a validating reader refuses, or a look at the files shows. One of the findings tells it.
void CheckUnitTest::missesNoBreak_data() {
    QTest::addColumn<Change>("change");
    QTest::addColumn<QString>("finding");
    const auto row = [](const char* name, const Change& change, const char* finding) {
        QTest::newRow(name) << change << finding;
    };
    // Only the declaration differs. Declared and real encoding can thus be combined: the rows
    // below have UTF-8 that is declared as such, UTF-8 declared as Shift_JIS, and the reverse.
    const QString utf8Index = QString(indexText).replace("shift_jis", "UTF-8");
    const char* encoding = "文字コードが Shift_JIS ではありません。";
    row("byte order mark", content(indexFile, "\xef\xbb\xbf" + indexText.toUtf8()), encoding);
    row("UTF-8", content(indexFile, utf8Index.toUtf8()), encoding);
    row("UTF-8 that calls itself Shift_JIS", content(indexFile, indexText.toUtf8()), encoding);
    row("Shift_JIS that calls itself UTF-8", content(indexFile, Text::toCp932(utf8Index)), encoding);
    row("UTF-16", content(photoFile, encoded(QString(photoText).replace("shift_jis", "UTF-16"), "UTF-16")),
        encoding);
    row("EUC-JP", content(photoFile, encoded(QString(photoText).replace("shift_jis", "EUC-JP"), "EUC-JP")),
        encoding);
    // Without a declaration XML counts as UTF-8, so a file whose bytes are Shift_JIS must say so.
    row("no declaration", text(indexFile, indexText.section('\n', 0, 0), ""), encoding);

    const char* order = "より前に記入して下さい。";
    row("year behind the number", swapped(indexFile, "<発注年度>", "<工事番号>", "<工事名称>"), order);
    row("standard first", swapped(indexFile, "<メディア番号>", "<適用要領基準>", "<写真フォルダ名>"), order);
    row("contractor before orderer", swapped(indexFile, "<発注者情報>", "<請負者情報>", "<予備>"), order);
    row("address before its code", swapped(indexFile, "<住所コード>", "<住所>", "</住所情報>"), order);
    row("east before west", swapped(indexFile, "<西側", "<東側", "<北側"), order);
    // Everything from the basics up to the reserve changes places with the reserve, so a single
    // element that comes too early is enough for the finding.
    row("reserve first", swapped(indexFile, "<基礎情報>", "<予備>", "</constdata>"), order);
    row("file name first", swapped(photoFile, "<シリアル番号>", "<写真ファイル名>", "<メディア番号>"), order);
    row("shooting before class", swapped(photoFile, "<撮影工種区分>", "<付加情報>", "<撮影情報>"), order);
    row("marks exchanged", swapped(photoFile, "<代表写真>", "<提出頻度写真>", "<施工管理値>"), order);
    row("photos before the basics", swapped(photoFile, "<基礎情報>", "<写真情報>", "</photodata>"), order);

    const char* attribute = "は不明な属性です。";
    row("attribute of a text", text(indexFile, "<工事名称>", "<工事名称 lang=\"ja\">"), attribute);
    row("attribute of a group", text(indexFile, "<場所情報>", "<場所情報 id=\"1\">"), attribute);
    row("attribute of the root", text(indexFile, "<constdata", "<constdata a=\"\""), attribute);
    row("attribute of a photo", text(photoFile, "<写真情報>", "<写真情報 no=\"1\">"), attribute);

    // An empty second group will do: the repetition itself is told, whatever is in it.
    row("a group twice", text(indexFile, "</施設情報>", "</施設情報><施設情報/>"), "複数記入");
    row("the basics twice", text(indexFile, "</基礎情報>", "</基礎情報><基礎情報/>"), "複数記入");
    row("shooting twice", text(photoFile, "</撮影情報>", "</撮影情報><撮影情報/>"), "複数記入");
    row("no end of the work", text(indexFile, "<工期終了日>2009-03-31</工期終了日>", ""), "工期終了日を記入");
    row("no boundaries", text(indexFile, "<北側境界座標緯度>0354200</北側境界座標緯度>", ""),
        "北側境界座標緯度を記入");
    // Between the first two occurrences of the name with its bracket lies the content of the first
    // photo's group, up to the "</" of its end tag. With the tag put before it and the name behind
    // it, the text is the complete group.
    row("no class of a photo",
        text(photoFile, "<撮影工種区分>" + photoText.section("撮影工種区分>", 1, 1) + "撮影工種区分>", ""),
        "撮影工種区分を記入");
    row("group in a text", text(indexFile, "<予備>なし", "<予備><予備>なし</予備>"), "不明なタグ名");
    // Names in XML distinguish capitals from small letters, so the version counts as not given.
    row("name in another letter case", text(photoFile, "photodata DTD_version", "photodata DTD_Version"),
        "DTD バージョンが不明です。");
    // XML forbids two hyphens within a comment, though many readers let them pass.
    row("two hyphens in a comment", text(indexFile, "<基礎情報>", "<!-- a -- b --><基礎情報>"),
        "タグの書き方が正しくない");
    // XML knows just five entities by itself, and nbsp isn't one of them.
    row("an entity", text(indexFile, "張ブロック", "&nbsp;"), "工法型式に文字コードの正しくない文字");
    row("something behind the end", text(photoFile, "</photodata>", "</photodata><photodata/>"),
        "余分な内容");

    const char* value = "に誤ったデータが設定されています。";
    row("medium 2 of 1", text(indexFile, "<メディア番号>1", "<メディア番号>2"), "総枚数に収まっていません");
    // Medium 2 of 2 is a valid number, but the photos in the file say that they are on medium 1.
    // Both numbers have to be changed in one text, as a second replace() would start from the good
    // file again.
    row("photos of medium 1 on medium 2",
        text(indexFile, "<メディア番号>1</メディア番号>\n  <メディア総枚数>1",
             "<メディア番号>2</メディア番号>\n  <メディア総枚数>2"),
        "メディア番号が '1' の写真が、メディア番号 '2' の");
    row("year 8", text(indexFile, "<発注年度>2008", "<発注年度>0008"), value);
    row("year 9999", text(indexFile, "<発注年度>2008", "<発注年度>9999"), value);
    // The digits are degrees, minutes and seconds: 1394600 is 139° 46′ 00″. The rows go beyond
    // each limit in turn: 239 degrees of longitude, 61 minutes in 1396100, 61 seconds in 0354261,
    // and 95 degrees of latitude in 0954200.
    row("239 degrees", text(indexFile, "1394600", "2394600"), value);
    row("61 minutes", text(indexFile, "1394600", "1396100"), value);
    row("61 seconds", text(indexFile, "0354200", "0354261"), value);
    row("beyond the pole", text(indexFile, "0354200", "0954200"), value);
    row("photo of the year 208", text(photoFile, "2008-06-01", "0208-06-01"), "命名規則に従っていません");
    row("index of an older standard", text(indexFile, "土木200805-01", "土木200406-01"),
        "適用要領基準には '土木200805-01'(固定)");
    row("photos of an older standard", text(photoFile, "土木200805-01", "土木200406-01"),
        "適用要領基準には '土木200805-01'(固定)");

    // The folder and its files are still there, so leaving out the name isn't taken for a delivery
    // without photos.
    row("photos not named", text(indexFile, "<写真フォルダ名>PHOTO</写真フォルダ名>", ""),
        "写真フォルダ名を記入して下さい。");
    row("folder not there",
        text(indexFile, "<写真フォルダ名>", "<打合せ簿フォルダ名>MEET</打合せ簿フォルダ名><写真フォルダ名>"),
        "フォルダ 'MEET' が見つかりません。");
    // The reverse of the row above: the folder exists, but the index doesn't name it.
    row("folder not named", content("PLAN/PLAN.XML", "a"), "施工計画書フォルダ名を記入して下さい。");

    // The DTD keeps its right name in these rows, so its content has to be looked at.
    const char* foreign = "の内容が、適用している要領・基準のものではありません。";
    row("emptied DTD", content("INDE_C04.DTD", {}), foreign);
    row("DTD of photos", content("INDE_C04.DTD", documentType("PHOTO05.DTD")), foreign);
    row("DTD of 2004", content("INDE_C04.DTD", documentType("INDE_C03.DTD")), foreign);
    // Takes out the declaration of one element that the photo file uses. The finding is about that
    // element and not about the DTD as a whole.
    row("DTD without an element",
        content("PHOTO/PHOTO05.DTD",
                documentType("PHOTO05.DTD").replace(Text::toCp932(u"<!ELEMENT 代表写真 (#PCDATA)>"), "")),
        "代表写真は、このファイルの DTD で宣言されていません。");
    row("no style sheet",
        text(indexFile, "<constdata", "<?xml-stylesheet type=\"text/xsl\" href=\"A.XSL\"?><constdata"),
        "ファイル 'A.XSL' が見つかりません。");

    const char* photo = "PHOTO/PIC/P0000001.JPG";
    row("photo that is a text", content(photo, "P0000001"), "を画像として開くことができません。");
    row("photo that is a drawing",
        content(photo,
                "0\nSECTION\n2\nENTITIES\n0\nLINE\n8\n0\n10\n0\n20\n0\n11\n9\n21\n5\n0\nENDSEC\n0\nEOF\n"),
        "を画像として開くことができません。");
    // The first half still begins like a JPEG, so the start of the file doesn't give the damage
    // away; the picture must be read further.
    row(
        "photo that is cut off",
        [=](const Medium& medium) {
            const QString path = medium.path(photo);
            SampleJob::writeJpeg(path, {1200, 900});
            QFile::resize(path, QFileInfo(path).size() / 2);
        },
        "壊れているか、途中で切れています。");
    // A picture that can be opened, under a name that ends in JPG: neither the extension nor a
    // successful opening proves the format.
    row(
        "photo that is PNG",
        [=](const Medium& medium) { QImage(9, 9, QImage::Format_RGB32).save(medium.path(photo), "png"); },
        "はJPEG形式の画像ではありません。");
    row("empty drawing", content("PHOTO/DRA/D0000001.JPG", {}), "は空です。");
    // The second photo names the file of the first, and the finding points to serial number 1.
    row("two photos name one file", text(photoFile, "P0000002.JPG", "P0000001.JPG"),
        "シリアル番号 '1' の写真にも使用されています。");
    row("photo that isn't listed", content("PHOTO/PIC/P0000009.JPG", "a"), "'PIC\\P0000009.JPG' は写真管理");
    // Files that the system puts into a folder by itself count as not listed, like any other.
    row("thumbnails of a folder", content("PHOTO/DRA/Thumbs.db", "a"), "'DRA\\Thumbs.db' は写真管理");

    const char* letters = "の大文字・小文字が正しくありません。";
    // Here one name differs in case from the others on the medium, which is a fault. When the
    // whole medium is in lower case it is none, as allows_data() shows.
    row("index in lower case", renamed(indexFile, "index_c.xml"), letters);
    row("photo folder in lower case", renamed("PHOTO", "photo"), letters);
    row("photo file in lower case", renamed(photoFile, "PHOTO/photo.xml"), letters);
    row("DTD in lower case", renamed("INDE_C04.DTD", "inde_c04.dtd"), letters);
    // This time the file is right and the text that names it is wrong.
    row("DTD named in lower case", text(indexFile, "INDE_C04.DTD", "inde_c04.dtd"), letters);
    row("pictures in lower case", renamed("PHOTO/PIC", "PHOTO/pic"), letters);
    row("a picture in lower case", renamed(photo, "PHOTO/PIC/p0000001.jpg"), letters);

    QString attributes;
    // Each attribute gets a name of its own, a0, a1 and so on, because XML doesn't allow the same
    // one twice in a tag and the reader would stop for that reason.
    for (int i = 0; i < 100'000; ++i)
        attributes += QString(" a%1=\"\"").arg(i);
    row("100,000 attributes", text(indexFile, "<工事名称>", "<工事名称" + attributes + ">"), "長すぎます。");
    row("a text without end", text(indexFile, "護岸の施工", QString(5'000'000, u'護')), "長すぎます。");
}

void CheckUnitTest::missesNoBreak() {
    QFETCH(Change, change);
    QFETCH(QString, finding);
    const Medium medium;
    change(medium);
    CheckUnit unit;
    // Other findings may come along with the expected one, so it is looked for in all of them
    // together.
    const QString told = medium.check(unit).join('\n');
    // Some rows put in millions of characters; the message is cut to 2000 so that it stays
    // readable.
    QVERIFY2(told.contains(finding), qPrintable("told: " + told.first(qMin<qsizetype>(told.size(), 2000))));
}

// Others' media may differ from ours.
void CheckUnitTest::allows_data() {
    QTest::addColumn<Change>("change");
    const auto row = [](const char* name, const Change& change) { QTest::newRow(name) << change; };
    // A folder that the index names has to exist, but this one may be empty.
    row("ground data", [](const Medium& medium) {
        medium.replace(
            indexFile, "</写真フォルダ名>",
            Text::toCp932(u"</写真フォルダ名><地質データフォルダ名>BORING</地質データフォルダ名>"));
        QDir().mkpath(medium.path("BORING"));
    });
    row("no third level of the orderer", text(indexFile, "<発注者-小分類>○○事務所</発注者-小分類>", ""));
    // Name and folder both go, unlike in the row above where only the name was missing. An empty
    // name without a folder means a delivery without photos.
    row("no photos", [](const Medium& medium) {
        medium.replace(indexFile, "<写真フォルダ名>PHOTO", Text::toCp932(u"<写真フォルダ名>"));
        QDir(medium.path("PHOTO")).removeRecursively();
    });
    row("half a point", text(indexFile, "<終点側測点-m>000</終点側測点-m>", ""));
    // Eight nines are accepted in place of a latitude, though 0954200 isn't: the value is exempt
    // from the limits and from the comparison of north and south.
    row("places unknown", text(indexFile, "0354200", "99999999"));
    row("DTD worded otherwise", [](const Medium& medium) {
        QList<QByteArray> lines = documentType("INDE_C04.DTD").split('\n');
        // Turns round all lines but the first, puts comments that contain "<!ELEMENT" between them
        // and breaks the line within the declarations. The meaning stays the same, so the check
        // has to read declarations and can't compare bytes or search for the word.
        std::reverse(lines.begin() + 1, lines.end());
        medium.write("INDE_C04.DTD",
                     lines.join("<!-- <!ELEMENT -->\n").replace("<!ELEMENT ", "<!ELEMENT\n  "));
    });
    row("all in lower case", [](const Medium& medium) {
        // Pictures come before their folders, and those before PHOTO: a folder renamed earlier
        // would make the paths that follow wrong. The texts inside the files keep their capitals.
        for (const char* file : {"PHOTO/PIC/P0000001.JPG", "PHOTO/PIC/P0000002.JPG", "PHOTO/PIC/P0000003.JPG",
                                 "PHOTO/DRA/D0000001.JPG", "PHOTO/PIC", "PHOTO/DRA", "PHOTO/PHOTO.XML",
                                 "PHOTO/PHOTO05.DTD", "PHOTO", "INDEX_C.XML", "INDE_C04.DTD"}) {
            const QFileInfo path(medium.path(file));
            QVERIFY(QFile::rename(path.filePath(), path.path() + '/' + path.fileName().toLower()));
        }
    });
}

void CheckUnitTest::allows() {
    QFETCH(Change, change);
    const Medium medium;
    change(medium);
    CheckUnit unit;
    // Joined, so that a failure shows each unexpected finding in its message.
    QCOMPARE(medium.check(unit).join('\n'), QString());
}

void CheckUnitTest::tellsMissingFiles_data() {
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("finding");
    QTest::newRow("index") << indexFile << "INDEX_C.XML:0 ファイルが見つかりません。 (INDEX_C.XML)";
    QTest::newRow("photo file") << photoFile << "PHOTO.XML:0 ファイルが見つかりません。 (PHOTO.XML)";
    QTest::newRow("document type") << "PHOTO/PHOTO05.DTD"
                                   << "PHOTO.XML:2 ファイル 'PHOTO05.DTD' が見つかりません。";
    QTest::newRow("first photo") << "PHOTO/PIC/P0000001.JPG"
                                 << "PHOTO.XML:12 写真ファイル 'PIC\\P0000001.JPG' が見つかりません。";
    QTest::newRow("drawing") << "PHOTO/DRA/D0000001.JPG"
                             << "PHOTO.XML:25 参考図ファイル 'DRA\\D0000001.JPG' が見つかりません。";
}

void CheckUnitTest::tellsMissingFiles() {
    QFETCH(QString, file);
    QFETCH(QString, finding);
    const Medium medium, other;
    QVERIFY(QFile::remove(medium.path(file)));
    CheckUnit unit, again;
    // Exactly this one finding is expected; what depends on the missing file must not add others.
    QCOMPARE(medium.check(unit), QStringList{finding});
    if (file == indexFile || file == photoFile) return;        // they were chosen
    // The link has the right name and leads to a good file on another medium, so it opens without
    // trouble. A second unit must still give the same finding.
    QVERIFY(QFile::link(other.path(file), medium.path(file))); // what a link borrows isn't there either
    QCOMPARE(medium.check(again), QStringList{finding});
}

void CheckUnitTest::obeysTheUsersSettings_data() {
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("setting"); // name=value
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::addColumn<QStringList>("findings");
    QTest::newRow("item not demanded") << indexFile << "Nendo=0"
                                       << "<発注年度>2008</発注年度>"
                                       << "" << QStringList{};
    // With the contents left unjudged, a date in the Japanese calendar passes that would otherwise
    // break the rules for characters and form.
    QTest::newRow("texts not judged") << indexFile << "Contents=0"
                                      << "2008-04-01"
                                      << "平成20年4月1日" << QStringList{};
    QTest::newRow("digits alone") << indexFile << "KojiNoType=1"
                                  << "0812345678"
                                  << "08A" << QStringList{"工事番号に使用禁止文字が使用されています。"};
    // The text to be exchanged belongs to the second photo, whose class has no work type in the
    // good file.
    QTest::newRow("no classes where none belong")
        << photoFile << "FolderData2=0"
        << "着手前及び完成写真</写真区分>"
        << "着手前及び完成写真</写真区分><工種>土工</工種>"
        << QStringList{"工種を空欄にして下さい。写真を上位フォルダに移動することで空欄にできます。"};
    // The second photo is marked 0 for submission. Its class, there from the start, is now told,
    // and so is the added element, though that is empty.
    QTest::newRow("no classes without submission")
        << photoFile << "PresentKubunData=1"
        << "着手前及び完成写真</写真区分>"
        << "着手前及び完成写真</写真区分><種別/>"
        << QStringList{"提出頻度写真ではない写真で写真区分が記入されています。",
                       "提出頻度写真ではない写真で種別が記入されています。"};
    // The index lets the work begin on 2008-04-01, so this photo is one day too early.
    QTest::newRow("photos of the work period")
        << photoFile << "DateData=1"
        << "2008-04-03"
        << "2008-03-31" << QStringList{"撮影年月日が工期内に収まっていません。"};
    // The second and third photos have no place in the good file either; with the first one's
    // removed there are three findings.
    QTest::newRow("places") << photoFile << "Place=1"
                            << "<撮影箇所>No.1+20</撮影箇所>"
                            << "" << QStringList(3, "撮影箇所を記入して下さい。");
}

void CheckUnitTest::obeysTheUsersSettings() {
    QFETCH(QString, file);
    QFETCH(QString, setting);
    QFETCH(QString, from);
    QFETCH(QString, to);
    QFETCH(QStringList, findings);
    const bool isIndex = file == indexFile;
    const QString flag = isIndex ? "INDEX_C" : "PHOTO",
                  section = isIndex ? "dtchk\\INDEX_C03" : "dtchk\\PHOTO";
    const QString name = setting.section('=', 0, 0);
    const Medium medium;
    medium.replace(file, from, Text::toCp932(to));
    // The flag is 0 while the user's setting is to count and goes back to 1 after the check.
    basRegCtrlEx::SaveAppSetting("dtchk", flag, 0);
    basRegCtrlEx::SaveAppSetting(section, name, setting.section('=', 1));
    CheckUnit unit;
    QStringList told = medium.check(unit);
    // The settings outlive the test, so they are put back before the comparison: a failing
    // QCOMPARE returns at once and would leave them to the next row.
    SettingsStore::remove(SettingsStore::Root::CurrentUser, basRegCtrlEx::SectionKey(section), name);
    basRegCtrlEx::SaveAppSetting("dtchk", flag, 1);
    for (QString& finding : told)
        finding = finding.section(' ', 1);
    QCOMPARE(told, findings);
}

// The index of works of 2006 for the sewage works agency.
void CheckUnitTest::judgesByTheStandard_data() {
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::addColumn<QStringList>("findings");
    const QString reserve = "<予備>○○市,123456789,1000000</予備>";
    const auto row = [](const char* name, const QString& from, const QString& to,
                        const QStringList& findings) { QTest::newRow(name) << from << to << findings; };
    row("good", "", "", {});
    // Whatever stands behind the three demanded texts is still judged for its characters, be it in
    // a second element, behind a third comma or in the next line.
    row("further reserve", reserve, reserve + "<予備>１</予備>", {"予備に全角数字が使用されています。"});
    row("reserve behind the third text", "1000000<", "1000000,１<", {"予備に全角数字が使用されています。"});
    row("reserve in the next line", "1000000<", "1000000\n護岸工,１<",
        {"予備に全角数字が使用されています。"});
    // The comma stays, so the first of the three texts is empty and can be named in the finding.
    // Without commas, as further down, the parts can't be told apart.
    row("no orderer", "○○市,", ",", {"委託団体名を記入して下さい。"});
    row("wrong project", "123456789,", "1234567890,",
        {"プロジェクトコードの入力文字数が最大数を超えています。"});
    row("no commas", reserve, "<予備>○○市</予備>",
        {"予備の項に入力されている内容(委託団体名、プロジェクトコード、契約金額)"
         "が正しく入力されていません。　"
         "※各内容が正しくカンマ「,」で区切られていない可能性があります。"});
    row("no reserve", reserve, "", {"予備欄(委託団体名、プロジェクトコード、契約金額)を記入して下さい。"});
    // An empty name is enough: under this standard the element mustn't be there at all.
    row("a route", "<境界座標情報>", "<水系-路線情報><対象水系路線名/></水系-路線情報><境界座標情報>",
        {"対象水系路線名が記入されています。『日本下水道事業団　工事完成図書電子納品要領(案)』"
         "での提出の場合は記入不要です。"});
    row("another geodetic system", "<測地系>01", "<測地系>00", {"測地系には '01'(固定) を記入します。"});
}

void CheckUnitTest::judgesByTheStandard() {
    QFETCH(QString, from);
    QFETCH(QString, to);
    QFETCH(QStringList, findings);
    // Turns the good index into one of the older standard: the route goes, and document type,
    // version, name of the standard and reserve are exchanged. They have to change together, or
    // the good row would have findings.
    QString text = indexText;
    const qsizetype route = text.indexOf("  <水系-路線情報>"), bounds = text.indexOf("  <境界座標情報>");
    text.remove(route, bounds - route);
    text.replace("INDE_C04", "INDE_C03").replace("version=\"04\"", "version=\"03\"");
    text.replace("土木200805-01", "土木200406-01");
    text.replace("<予備>なし</予備>", "<予備>○○市,123456789,1000000</予備>");
    const Medium medium;
    // Written directly, because Medium::replace() would start from the index of the newer
    // standard. Here each occurrence is exchanged, not just the first.
    medium.write(indexFile, Text::toCp932(from.isEmpty() ? text : text.replace(from, to)));
    medium.write("INDE_C03.DTD", documentType("INDE_C03.DTD"));
    CheckRun run;
    run.CheckWizard = true;
    // Checks the index alone and without a CheckUnit, so the photo file, which still follows the
    // newer standard, adds no findings. Check() is expected to return true even when it has found
    // faults.
    QVERIFY(CheckINDEX(DocumentKind::Works, 17, medium.path(indexFile), run).Check());
    QStringList told;
    for (const auto& log : *run.ErrorLogs)
        told << log->ErrMessage;
    QCOMPARE(told, findings);
}

QTEST_MAIN(CheckUnitTest)
#include "tst_CheckUnit.moc"
