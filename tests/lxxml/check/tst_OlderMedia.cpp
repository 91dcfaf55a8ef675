// Media of the older standards, and what the check tells of each after one of many ways to break it: the
// fault at its place, and nothing else.
#include "DataCheck.h"
#include "DeliveryDocuments.h"
#include "SampleDelivery.h"
#include "StandardVersion.h"
#include "Text.h"
#include "basRegCtrlEx.h"

#include <QFile>
#include <QTest>

#include <map>

namespace {

// Codes of the media to be broken. They select the documents that are written as well as the rules
// of the check.
constexpr StandardSettings works{.IndexC = 1, .Photo = 2};
constexpr StandardSettings motorway{.IndexC = 15, .Photo = 10};
constexpr StandardSettings engagement{.IndexD = 1, .Photo = 2};
// In this medium and the next the data of the works stand in the photo file, so the rows about the
// works change that file.
constexpr StandardSettings photosOf2002{.IndexC = 9, .Photo = 2};
constexpr StandardSettings photosOf1999{.IndexC = 8, .Photo = 1};

// A file that can't be read gives no bytes; tellsEachFault then stops because it doesn't find the
// text to replace.
QByteArray readAll(const QString& path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// Ends the whole program on failure, since a medium written only in part would mislead each test
// that uses it later.
void writeAll(const QString& path, const QByteArray& bytes) {
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(bytes) != bytes.size())
        qFatal("can't write %s", qPrintable(path));
}

} // namespace

// Writes each medium once, then breaks one file at a time, checks the medium and compares the
// findings. Because the tests share the media, a test that changes a file keeps the good bytes and
// puts them back, and does so before it compares anything: a failing comparison leaves the
// function at once.
class OlderMediaTest : public QObject {
    Q_OBJECT

private slots:
    void tellsEachFault_data();
    void tellsEachFault();
    void obeysTheUsersSettings_data();
    void obeysTheUsersSettings();
    void readsThePeriodOfAPhotoFile();
    void knowsThePhotosOwnStandard();
    void tellsWhatTheMediumLacks();

private:
    QString medium(const StandardSettings& codes) {
        // One number stands for the three codes: works gives 2 * 100 + 1 = 201, engagement 2 * 100
        // + 32 = 232. New codes must not lead to a number already taken, or they would get the
        // medium of another standard.
        QString& folder = m_media[codes.Photo * 100 + codes.IndexC + 32 * codes.IndexD];
        // Written on first use only; the reference into the map keeps the folder for the next
        // call.
        return folder.isEmpty() ? folder = m_sample.deliver(codes) : folder;
    }
    QString fileOf(const StandardSettings& codes, bool isPhotoFile) {
        const DeliveryDocuments documents = DeliveryDocuments::of(codes);
        return medium(codes) + (isPhotoFile ? "/PHOTO/" + documents.photo.name : '/' + documents.index.name);
    }
    std::unique_ptr<CheckUnit> check(const StandardSettings& codes);

    SampleDelivery m_sample;
    std::map<int, QString> m_media;
};

// Each call takes a new unit, so no finding of an earlier run is counted again.
std::unique_ptr<CheckUnit> OlderMediaTest::check(const StandardSettings& codes) {
    auto unit = std::make_unique<CheckUnit>();
    unit->CheckWizard = true;
    unit->StandardTypeIndexC = codes.IndexC;
    unit->StandardTypeIndexD = codes.IndexD;
    unit->StandardTypePhoto = codes.Photo;
    unit->PathPhoto = fileOf(codes, true);
    // Where the standard has no index file, the photo file takes its place and is given twice.
    unit->PathIndex = DeliveryDocuments::of(codes).index ? fileOf(codes, false) : unit->PathPhoto;
    NoProgress nobody;
    unit->CheckStart(nobody);
    return unit;
}

// Each finding by its beginning, in the line of the replaced text unless another place is told.
void OlderMediaTest::tellsEachFault_data() {
    QTest::addColumn<StandardSettings>("codes");
    QTest::addColumn<bool>("isPhotoFile");
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::addColumn<QStringList>("findings");
    QTest::addColumn<QString>("place");
    StandardSettings codes = works;
    bool isPhotoFile = false;
    // Takes codes and isPhotoFile by reference, so an assignment between the rows holds for all
    // rows after it, until the next one.
    const auto row = [&](const char* name, const QString& from, const QString& to,
                         const QStringList& findings, const QString& place = {}) {
        QTest::newRow(name) << codes << isPhotoFile << from << to << findings
                            << (place.isEmpty() ? from : place);
    };
    const QString version = "DTD バージョンが不明です。";
    const QString forbidden = "に使用禁止文字が使用されています。";
    const QString notForm = "' は%1の命名規則に従っていません。";

    row("another version", "DTD_version=\"02\"", "DTD_version=\"01\"", {version});
    // The replaced text is repeated at the end of the new one, so the element is added in front of
    // it, in the same line.
    row("the newer standard's element", "<発注図面フォルダ名>",
        "<適用要領基準>土木200805-01</適用要領基準><発注図面フォルダ名>",
        {"'適用要領基準' は不明なタグ名です。"});
    row("wrong folder", ">DRAWINGS<", ">DRAWING<",
        {"発注図面フォルダ名には 'DRAWINGS'(固定) を記入します。"});
    // An element that is gone has no line of its own; the finding is expected at the group that
    // should contain it.
    row("missing folder", "<打合せ簿フォルダ名>MEET</打合せ簿フォルダ名>", "",
        {"打合せ簿フォルダ名を記入して下さい。"}, "<基礎情報>");
    row("date of the first photo file", "2008-04-01", "20080401", {"'20080401" + notForm.arg("工期開始日")});
    // The end is changed, but the finding is expected at the begin.
    row("end before begin", "2025-03-31", "2007-03-31", {"工期開始日が工期終了日より後になっています。"},
        "2008-04-01");
    row("west of the east", "1394500", "1394700",
        {"西側境界座標経度が東側境界座標経度よりも大きく記入されています。"});
    row("flat list without an entry", "<工種>護岸工</工種>", "", {"工種を記入して下さい。"}, "<工事件名等>");
    // The added element comes too early and is there a second time further down, hence two
    // findings for one change.
    row("wrong order", "<工事分野>", "<工事業種>土木一式工事</工事業種><工事分野>",
        {"工事分野は工事業種より前に記入して下さい。", "工事業種が複数記入されています。"});
    row("cut index", "</場所情報>", "</constdata>", {"開始タグと終了タグが対応していません。"});

    codes = engagement;
    row("registration number of nine", "1234567890", "123456789",
        {"TECRIS登録番号は「0」記入以外は10文字で記入してください。"});
    // One change, two findings: the text isn't full-width throughout, and it contains half-width
    // letters.
    row("half-width letters", "○○川護岸設計", "ABC川護岸設計",
        {"業務名称が全角(2 バイト)文字に", "業務名称に半角英字"});
    row("no report", ">REPORT<", "><", {"報告書フォルダ名を記入して下さい。"});

    codes = works;
    isPhotoFile = true;
    row("folder as in other standards", ">PHOTO/PIC<", ">./PIC<",
        {"写真フォルダ名には 'PHOTO/PIC'(固定) を記入します。"});
    row("works beside an index file", "<写真情報>", "<工事情報><工事件名等/></工事情報><写真情報>",
        {"工事情報が記入されています。"});
    row("no type", "<写真MIME>image/jpeg</写真MIME>", "", {"写真MIMEを記入して下さい。"},
        "<写真ファイル情報>");
    row("no level", "<工種>護岸工</工種>", "", {"工種を記入して下さい。"}, "<撮影工種区分>");
    // This class is allowed in the motorways' list below, while the one it replaces is not; the
    // row "class of the ministry" tries the reverse.
    row("class of the motorways", "出来形管理写真", "検査写真",
        {"写真-大分類が「工事」の場合、写真区分には「着手前及び完成写真・施工状況写真・安全管理写真・"
         "使用材料写真・品質管理写真・出来形管理写真・災害写真・その他」のいずれかを記入して下さい。"});
    // The second photo gets the number of the first, and the finding is expected at the second.
    row("repeated serial number", "<シリアル番号>2<", "<シリアル番号>1<",
        {"シリアル番号 '1' が重複しています。"});
    row("too long", "<写真タイトル>着手前", "<写真タイトル>" + QString(41, u'川'),
        {"写真タイトルの入力文字数が最大数を超えています。"});

    codes = motorway;
    row("folder of the ministry", ">./PIC<", ">PHOTO/PIC<",
        {"写真フォルダ名には './PIC'(固定) を記入します。"});
    row("class of the ministry", "施工状況写真", "出来形管理写真",
        {"写真-大分類が「工事」の場合、写真区分には「着手前写真・施工状況写真・検査写真・安全管理写真・"
         "完成写真・災害写真・その他写真」のいずれかを記入して下さい。"});

    codes = photosOf2002;
    // The text has no opening bracket, so that it fits the start tag and the end tag alike.
    row("without the works", "工事情報>", "", {}, {}); // replaced whole, see the test
    row("name of the works", "○○川護岸工事", "", {"工事名称を記入して下さい。"});
    row("the works' end before their begin", "2025-03-31", "2007-03-31",
        {"工期開始日が工期終了日より後になっています。"}, "2008-04-01");

    codes = photosOf1999;
    row("a version", "<photodata>", "<photodata DTD_version=\"02\">", {version});
    // Three rules object to one date: ten characters are too many, a hyphen is forbidden, and the
    // form is wrong.
    row("hyphens in a date", "20080401", "2008-04-01",
        {"工期開始日の入力文字数", "工期開始日" + forbidden, "'2008-04-01" + notForm.arg("工期開始日")});
    // Eight digits as required, but February has no 31st, so the calendar has to be consulted too.
    row("no such day", "20250331", "20090231", {"'20090231" + notForm.arg("工期終了日")});
    row("drawing without a type", "<参考図1-MIME>image/jpeg</参考図1-MIME>", "",
        {"参考図1-MIMEを記入して下さい。"}, "<写真情報>");
    row("small letters", "P0000001.JPG", "P0000001.jpg",
        {"写真ファイル名", "'P0000001.jpg' は写真ファイル名の"});
    row("group of the next standard", "<写真-大分類>", "<撮影工種区分/><写真-大分類>",
        {"'撮影工種区分' は不明なタグ名です。"});
    // The missing end tag shows only when the next one, that of the whole document, doesn't match.
    row("cut photo file", "</写真情報>", "", {"開始タグと終了タグが対応していません。"}, "</photodata>");
}

void OlderMediaTest::tellsEachFault() {
    QFETCH(StandardSettings, codes);
    QFETCH(bool, isPhotoFile);
    QFETCH(QString, from);
    QFETCH(QString, to);
    QFETCH(QStringList, findings);
    QFETCH(QString, place);
    const QString path = fileOf(codes, isPhotoFile);
    const QByteArray good = readAll(path);
    QString text = Text::fromCp932(good);
    // Counts the line breaks before the first occurrence of the place, so a place in the first
    // line gives 0 + 1 = 1. This has to happen before the text is changed, as the change may
    // remove the place.
    int line = int(text.section(place, 0, 0).count('\n')) + 1;
    if (to.isEmpty() && from == u"工事情報>") {
        // The end lies behind the end tag: its position, plus the length of the name with its
        // bracket, plus 2 for "</".
        const qsizetype begin = text.indexOf('<' + from), end = text.indexOf("</" + from) + from.size() + 2;
        text.remove(begin, end - begin);
        findings = {"工事情報を記入して下さい。"};
        line = 3; // of the whole
    } else {
        // Without the text there would be nothing to break, and the row would test a good medium.
        QVERIFY2(text.contains(from), qPrintable(text));
        // Only the first occurrence is replaced, the one from which the line was counted.
        text.replace(text.indexOf(from), from.size(), to);
    }
    writeAll(path, Text::toCp932(text));
    const auto unit = check(codes);
    writeAll(path, good);

    QStringList found;
    for (const auto& log : *unit->ErrorLogs)
        found << QString("%1 %2").arg(log->SrcID4).arg(log->ErrMessage);
    // The numbers must agree first, since the lines below use the positions of one list in the
    // other. Each row expects at least one finding, so found[0] exists.
    QVERIFY2(found.size() == findings.size(), qPrintable(found.join('\n')));
    for (qsizetype i = 0; i < found.size(); ++i)
        QVERIFY2(found[i].section(' ', 1).startsWith(findings[i]), qPrintable(found.join('\n')));
    QVERIFY2(found[0].startsWith(QString::number(line) + ' '), qPrintable(found[0]));
}

// Each text of the works in a photo file obeys the settings for the works, whoever else has the same names.
void OlderMediaTest::obeysTheUsersSettings_data() {
    QTest::addColumn<StandardSettings>("codes");
    QTest::addColumn<QString>("flag");
    QTest::addColumn<QString>("setting");
    QTest::addColumn<QString>("text");
    const auto row = [](const char* name, const StandardSettings& codes, const char* flag,
                        const char* setting, const char* text) {
        QTest::newRow(name) << codes << QString(flag) << QString(setting) << QString(text);
    };
    row("works", works, "INDEX_C", "INDEX_C02\\KojiName", "工事名称>○○川護岸工事<");
    row("engagement", engagement, "INDEX_D", "INDEX_D02\\GyomuName", "業務名称>○○川護岸設計<");
    // The entry belongs to the group INDEX_P, but the flag that makes it count is that of the
    // works, INDEX_C.
    row("place of the works", photosOf2002, "INDEX_C", "INDEX_P\\Place", "工事箇所>○○市○○町<");
    row("dates of the works", photosOf1999, "INDEX_C", "INDEX_P\\Nendo", "発注年度>2008<");
    row("photo", motorway, "PHOTO", "PHOTO\\PicTitle", "写真タイトル>着手前<");
}

// Empties one required text and checks three times: with the settings untouched, with the entry
// off while its group still follows the standard, and with the group's flag off too. Only the last
// run may let the missing text pass, so the counts are 1, 1 and 0.
void OlderMediaTest::obeysTheUsersSettings() {
    QFETCH(StandardSettings, codes);
    QFETCH(QString, flag);
    QFETCH(QString, setting);
    QFETCH(QString, text);
    const QString path = fileOf(codes, flag == u"PHOTO" || setting.startsWith("INDEX_P"));
    const QByteArray good = readAll(path);
    // From "工事名称>○○川護岸工事<" this keeps "工事名称", and the line below makes "工事名称><" of it: the element
    // stays, its value goes.
    const QString name = text.section('>', 0, 0);
    writeAll(path, Text::toCp932(Text::fromCp932(good).replace(text, name + "><")));

    const auto count = [&] { return check(codes)->ErrorLogs->Count(); };
    const int before = count();
    // The part before the backslash names the group, the part after it the entry.
    basRegCtrlEx::SaveAppSetting("dtchk\\" + setting.section('\\', 0, 0), setting.section('\\', 1), 0);
    const int asStandard = count();
    basRegCtrlEx::SaveAppSetting("dtchk", flag, 0);
    const int after = count();
    // Both settings and the file are put back before the comparisons, so that a failure here
    // doesn't spoil other tests.
    basRegCtrlEx::SaveAppSetting("dtchk\\" + setting.section('\\', 0, 0), setting.section('\\', 1), 1);
    basRegCtrlEx::SaveAppSetting("dtchk", flag, 1);
    writeAll(path, good);
    QCOMPARE(before, 1);
    QCOMPARE(asStandard, 1);
    QCOMPARE(after, 0);
}

void OlderMediaTest::readsThePeriodOfAPhotoFile() {
    for (const StandardSettings& codes : {photosOf2002, photosOf1999}) {
        // Switched on for this one run only, because the other tests don't expect a finding about
        // the photos' dates.
        basRegCtrlEx::SaveAppSetting("dtchk\\PHOTO", "DateData", 1);
        const auto unit = check(codes);
        basRegCtrlEx::SaveAppSetting("dtchk\\PHOTO", "DateData", 0);
        // One standard writes the date with hyphens, the other without; both must give the same
        // number.
        QCOMPARE(unit->DateMin, 20080401);
        QCOMPARE(unit->DateMax, 20250331);
        QCOMPARE(unit->ErrorLogs->Count(), 1); // the first photo is older
        // Item counts from 1, so this is the first finding and the only one.
        QCOMPARE(unit->ErrorLogs->Item(1)->ErrMessage, "撮影年月日が工期内に収まっていません。");
    }
}

// Photos of works of any kind may name the civil works' standard, of the right year.
void OlderMediaTest::knowsThePhotosOwnStandard() {
    constexpr StandardSettings telecom{.IndexC = 7, .Photo = 14};
    const QString path = fileOf(telecom, true);
    const QByteArray good = readAll(path);
    // Starts from the good text each time, so one replacement doesn't build on another.
    const auto findings = [&](const QString& name) {
        const QString text = Text::fromCp932(good).replace("電通200805-01", name);
        writeAll(path, Text::toCp932(text));
        return check(telecom)->ErrorLogs->Count();
    };
    QCOMPARE(findings("電通200805-01"), 0);
    QCOMPARE(findings("土木200805-01"), 0);
    QCOMPARE(findings("土木200601-01"), 1);
}

// Each alone, without what would follow from it.
void OlderMediaTest::tellsWhatTheMediumLacks() {
    const QString folder = medium(works);
    // Gives the message if there is exactly one finding, otherwise their number as text, so that a
    // failed comparison shows how many there were.
    const auto onlyFinding = [&](const QString& from, const QString& to, const StandardSettings& codes) {
        if (!QFile::rename(folder + from, folder + to)) return QString("can't rename");
        const auto unit = check(codes);
        QFile::rename(folder + to, folder + from);
        return unit->ErrorLogs->Count() == 1 ? unit->ErrorLogs->Item(1)->ErrMessage
                                             : QString::number(unit->ErrorLogs->Count());
    };
    QCOMPARE(onlyFinding("/MEET", "/MEAT", works), "フォルダ 'MEET' が見つかりません。");

    // The document type tells that there was an index file.
    QVERIFY(QFile::rename(folder + "/INDEX_C.XML", folder + "/INDEX_C"));
    // The codes come from what is left on the medium, not from the constants above, and are handed
    // on to the check as they were found.
    StandardVersion version;
    QVERIFY(version.GetVersion(folder));
    DataCheck front;
    front.StandardTypeIndexC = version.Codes.IndexC;
    front.StandardTypeIndexD = version.Codes.IndexD;
    front.StandardTypePhoto = version.Codes.Photo;
    NoProgress nobody;
    front.StartonChkWizard(nullptr, folder, nobody);
    // The name is put back before the findings are compared, for the folder is shared.
    QVERIFY(QFile::rename(folder + "/INDEX_C", folder + "/INDEX_C.XML"));
    QCOMPARE(front.ErrorLogsCount(), 1);
    QVERIFY(front.ErrorLogs()->Item(1)->ErrMessage.startsWith("ファイルが見つかりません。 (INDEX_"));
}

QTEST_MAIN(OlderMediaTest)
#include "tst_OlderMedia.moc"
