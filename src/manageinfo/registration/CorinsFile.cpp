/*
 * Reads a registration file of works into a Karte, either from XML or from a text with commas. The
 * XML brings most texts along, whereas the comma form has codes for field, trade and work types
 * that CodeTexts has to translate. In both, the version is set before the orderer's code is looked
 * up, because it decides how that code is read. A file that can't be read or doesn't have the
 * expected form gives no Karte.
 */
#include "CorinsFile.h"

#include "Text.h"
#include "Xml.h"

#include <QFile>

using Item = KarteText Karte::*;

// Filled by position: from the XML in the order of its elements, from the comma form out of fields
// 26 to 30.
static constexpr Item workTypes[] = {&Karte::Ji_kojino1, &Karte::Ji_kojino2, &Karte::Ji_kojino3,
                                     &Karte::Ji_kojino4, &Karte::Ji_kojino5};

static QString currentVersion(const QString& version) {
    return version.trimmed() == "6.0.0" ? "6.0" : version.trimmed();
}

// Up to version 4 a code consisted of the orderer's classes.
static void setOrderer(Karte& karte, const QString& code, const CodeTexts& codes) {
    // A code of any other length is dropped, and the orderer's code and classes stay empty.
    if (code.size() != 8) return;
    // "4.1" gives 4; an empty version gives 0, and the code is then read as a newer one.
    const int generation = karte.SystemVersion.text.section('.', 0, 0).toInt();
    codes.setCorinsOrderer(karte, code, generation == 4);
}

static void addAddress(Karte& karte, const QString& address) {
    if (address.isEmpty()) return;
    QString& all = karte.Ji_basho_name.text;
    all += all.isEmpty() ? address : ", " + address;
}

// --- XML -------------------------------------------------------------------------------------------------

// The text at a path of names; the last element of a name counts.
static QString textAt(QDomElement element, const QString& path) {
    // A missing name gives a null element, whose children are null as well, so the path ends in an
    // empty text and needs no check.
    for (const QString& name : path.split('/'))
        element = element.lastChildElement(name);
    return element.text().trimmed();
}

std::optional<Karte> CorinsFile::ReadFileXML(const QString& path, const CodeTexts& codes) {
    const Xml::Loaded file = Xml::load(path);
    const QDomElement root = file.document.documentElement();
    if (!file || root.tagName() != "コリンズ") return {};

    static const std::pair<const char*, Item> items[] = {
        {"様式バージョン", &Karte::SystemVersion},
        {"件名", &Karte::Ji_name},
        {"対象水系_路線名称", &Karte::Ji_rosen},
        {"発注機関情報/発注機関名", &Karte::Ji_haname},
        {"請負者情報/請負者/請負者名称", &Karte::Ji_gy_name},
        {"工事分野/公共事業の分野", &Karte::Ji_kojibunya},
        {"本件登録工事の受注に対応した建設業許可業種/本件登録工事の受注に対応した建設業許可業種",
         &Karte::Ji_kojiGyousyu},
    };
    Karte karte;
    for (const auto& [place, item] : items)
        (karte.*item).text = textAt(root, place);
    karte.SystemVersion.text = currentVersion(karte.SystemVersion.text);
    karte.Ji_koki_s.text = shownDate(textAt(root, "工期/開始年月日"));
    karte.Ji_koki_e.text = shownDate(textAt(root, "工期/完了年月日"));
    // Has to follow the loop above, which supplies the version and the orderer's name that this
    // lookup uses.
    setOrderer(karte, textAt(root, "発注機関情報/発注機関コード"), codes);

    QDomElement type = root.firstChildElement("工種_工法_型式");
    // With fewer than five elements the rest become empty, since the sibling of a null element is
    // null; a sixth is ignored.
    for (const Item item : workTypes) {
        karte.*item = {.text = textAt(type, "工法_型式"), .code = textAt(type, "工種")};
        type = type.nextSiblingElement("工種_工法_型式");
    }

    static const std::pair<const char*, Item> points[] = {{"起点_もしくは代表地点", &Karte::Ji_basho_s},
                                                          {"終点", &Karte::Ji_basho_e}};
    // Each place overwrites start and end, but the addresses add up. Two places, A to B and C to
    // D, leave C as start, D as end and "A, B, C, D" as the name.
    for (QDomElement place = root.firstChildElement("施工場所等").firstChildElement("施工場所");
         !place.isNull(); place = place.nextSiblingElement("施工場所"))
        for (const auto& [name, item] : points) {
            const QDomElement point = place.firstChildElement(name);
            if (point.isNull()) continue;
            karte.*item = {.text = textAt(point, "住所"), .code = textAt(point, "施工場所コード")};
            addAddress(karte, (karte.*item).text);
        }
    return karte;
}

// --- commas ----------------------------------------------------------------------------------------------

std::optional<Karte> CorinsFile::ReadFileCFD(const QString& path, const CodeTexts& codes) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return {};
    const auto nextLine = [&file] {
        QString line = Text::fromCp932(file.readLine());
        // Takes off "\r\n" as well as a single "\n". Past the end of the file the result is an
        // empty line.
        while (line.endsWith('\n') || line.endsWith('\r'))
            line.chop(1);
        return line;
    };
    Karte karte;
    const QString header = nextLine();
    karte.SystemName.text = header.section(',', 0, 0);
    karte.SystemVersion.text = currentVersion(header.section(',', 2));
    // A version without a point shows that this is some other file; an empty version is let
    // through.
    if (!karte.SystemVersion.isEmpty() && !karte.SystemVersion.text.contains('.')) return {};
    nextLine(); // names nothing that is needed
    QString record;
    // Blank lines before the record are skipped, and only the first record is read.
    while (record.isEmpty() && !file.atEnd())
        record = nextLine();
    if (record.isEmpty()) return {};

    // Every field ends with a comma; they count from 1.
    QStringList fields = record.split(',');
    // The comma at the end leaves an empty piece behind: "a,b," splits into three, of which two
    // are fields.
    fields.removeLast();
    // Beyond the end of a short record value() gives an empty text, so no number needs a check.
    const auto field = [&fields](int number) { return fields.value(number - 1); };
    karte.Ji_name.text = field(3);
    karte.Ji_rosen.text = field(4);
    // The orderer's name isn't read from this form, so the classes found for the code are marked
    // as doubtful.
    setOrderer(karte, field(6), codes);
    karte.Ji_gy_name.text = field(18);
    karte.Ji_kojibunya = codes.fieldOfWorks(field(22));
    karte.Ji_kojiGyousyu = codes.trade(field(24));
    for (int i = 0; i < 5; ++i)
        karte.*workTypes[i] = codes.workType(field(26 + i));
    karte.Ji_basho_s = {.text = field(32), .code = field(31)};
    karte.Ji_basho_e = {.text = field(34), .code = field(33)};
    addAddress(karte, field(32));
    addAddress(karte, field(34));
    for (const auto& [number, item] : {std::pair(58, &Karte::Ji_koki_s), std::pair(59, &Karte::Ji_koki_e)}) {
        // A date of another length counts as not given and stays empty. Eight characters that are
        // no date, such as "20240230", make the whole file be refused.
        if (field(number).size() != 8) continue;
        (karte.*item).text = shownDate(field(number));
        if ((karte.*item).isEmpty()) return {};
    }
    return karte;
}
