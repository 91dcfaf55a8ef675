// Masters of codes: places, orderers, and the fields, work types, keywords and routes of registered jobs.
#include "MasterFile.h"
#include "Masters.h"

#include <QRegularExpression>

#include <stdexcept>

namespace {

QString digits(int number, int width) {
    return QString("%1").arg(number, width, 10, QChar('0'));
}

struct Municipality {
    QString code; // five digits, the prefecture's two first
    QString prefecture;
    QString name;
    bool isWard; // of a city that has a code of its own
};

// The source lists the wards of the great cities; each city is added before its first one, under the round
// number before the ward's.
QList<Municipality> readMunicipalities(const QString& sources) {
    // The city part must end in 市 with a ward after it, so a ward without a city in its name, such
    // as 千代田区, doesn't match and counts as an ordinary place.
    static const QRegularExpression wardOfCity("^(.+市)(.+区)$");
    QList<Municipality> result;
    QString city;
    for (const SourceLine& line : readSource(sources + "/../municipalities.tsv").mid(1)) {
        const QString name = line.cell(2);
        const auto match = wardOfCity.match(name);
        // Only the last city is remembered, so the wards of one city must stand together, or
        // another city's wards between them would make it appear twice. A first ward 01101 gives
        // its city the code 01100.
        if (match.hasMatch() && match.captured(1) != city) {
            city = match.captured(1);
            result << Municipality{line.cell(0).left(4) + '0', line.cell(1), city, false};
        }
        result << Municipality{line.cell(0), line.cell(1), name, match.hasMatch()};
    }
    return result;
}

void makeAddress(const QString& sources, const QString& path) {
    MasterFile file(path, "Lumidex Address Data");
    file.create({"tAddress1", {Column::Text("code1", 2), Column::Text("Address1")}, {}, {}});
    QList<Column> columns{Column::Text("Code1", 2), Column::Text("code2", 3), Column::Text("Address2")};
    for (int i = 1; i <= 9; ++i)
        columns << Column::Text("c" + QString::number(i), 5);
    file.create({"tAddress2", columns, {}, {"Code1"}});
    // c1 to c9 are Null except for a group's members.
    const auto addPlace = [&file](const QString& code1, const QString& code2, const QString& name,
                                  const QStringList& members = {}) {
        QVariantList values{code1, code2, name};
        for (int i = 0; i < 9; ++i)
            values << (i < members.size() ? QVariant(members[i]) : QVariant());
        file.add("tAddress2", values);
    };

    QHash<QString, QString> prefectureCodes;
    for (const Municipality& place : readMunicipalities(sources)) {
        const QString code1 = place.code.left(2);
        // The first place of a prefecture brings in the prefecture itself and an entry 000 for its
        // whole area. The codes gathered here are what the regions below are looked up in, so this
        // loop has to run before theirs.
        if (!prefectureCodes.contains(place.prefecture)) {
            prefectureCodes[place.prefecture] = code1;
            file.add("tAddress1", {code1, place.prefecture});
            addPlace(code1, "000", "全域");
        }
        addPlace(code1, place.code.mid(2), place.name);
    }

    file.add("tAddress1", {"51", "複数の都道府県"});
    int group = 0;
    for (const SourceLine& line : readSource(sources + "/regions.tsv")) {
        QStringList members;
        for (const QString& prefecture : line.words(1)) {
            // A tenth member is refused like an unknown prefecture, since the row has only the
            // columns c1 to c9.
            if (!prefectureCodes.contains(prefecture) || members.size() == 9)
                throw std::runtime_error("wrong prefectures in regions.tsv: " + line.cell(0).toStdString());
            // Points at the entry for the whole prefecture, code1 and code2 joined: 13 gives
            // 13000.
            members << prefectureCodes[prefecture] + "000";
        }
        // Groups are numbered from 001 in the order of regions.tsv, so a line put in between
        // shifts the codes of those after it.
        addPlace("51", digits(++group, 3), line.cell(0), members);
    }

    file.add("tAddress1", {"99", "その他"});
    addPlace("99", "999", "特定の住所なし");
    file.finish();
}

// Order3.dat: kind, body, bureau and office. The codes of the four levels make the orderer's CORINS code.
class OrdererMaster {
public:
    explicit OrdererMaster(const QString& path)
        : m_file(path, "Lumidex Order Data"),
          m_tree(m_file, {{"tOrder1", "Order1", 1},
                          {"tOrder2", "Order2", 2},
                          {"tOrder3", "order3", 2},
                          {"tOrder4",
                           "order4",
                           3,
                           {"OrderCodeCorins", "OrderCodeTecris", "NNOrderCode", "OrderName"}}}) {}

    void addClass(int level, const QString& name, int code = 0) { m_tree.add(level, name, {}, code); }

    // An office "-" has no name; one that ends in "=" has the CORINS code of the one before it.
    void addOffice(QString name, const QString& officialName, const QVariant& businessCode = {},
                   int code = 0) {
        // The row contains its own code inside the CORINS and TECRIS codes, so the code must be
        // settled before the row is written. That rules out a plain add.
        m_tree.advance(4, code);
        const QString ownCode = m_tree.code(1) + m_tree.code(2) + m_tree.code(3) + m_tree.code(4);
        // With "=" the member m_corinsCode stays as it was, so several such offices in a row share
        // the code of the last one without the mark.
        if (name.endsWith('='))
            name.chop(1);
        else
            m_corinsCode = ownCode;
        // This starts from the office's own code even after "=", and raises the first digit by 4:
        // 10203004 becomes 50203004.
        m_tecrisCode = QString::number(ownCode.left(1).toInt() + 4) + ownCode.mid(1);
        m_tree.insert(4, name == "-" ? QVariant() : name,
                      {m_corinsCode, m_tecrisCode, businessCode, officialName});
    }

    // Of the latest office.
    QString corinsCode() const { return m_corinsCode; }
    QString tecrisCode() const { return m_tecrisCode; }

    void finish() { m_file.finish(); }

private:
    MasterFile m_file;
    CodeTree m_tree;
    QString m_corinsCode, m_tecrisCode;
};

// The name of an office as contracts have it: that of its head office is the bureau's.
QString officialName(const QString& bureau, const QString& office) {
    if (QStringList{"-", "本局", "本所", "本庁"}.contains(office)) return bureau;
    return bureau + (office.endsWith('=') ? office.chopped(1) : office);
}

// Gathered while the orderer master is filled, so that makeAgricultureOrder can write the same
// offices with the codes they got there.
struct AgricultureOffice {
    QString bureau; // two digits
    QString bureauName;
    QString name;
    QString officialName;
    QString businessKey;  // six digits: the office's number and its place among those that share it
    QString businessCode; // two digits, Z, five digits
    QString corinsCode, tecrisCode;
};

// The ministry must be the master's latest entry of level 2, because the bureaus go in below it at
// level 3. In the source a bureau's line at depth 0 comes before its offices.
QList<AgricultureOffice> addAgricultureOffices(OrdererMaster& master, const QString& sources,
                                               const QString& ministry) {
    QList<AgricultureOffice> result;
    SourceLine bureau;
    QHash<QString, int> uses;
    for (const SourceLine& line : readSource(sources + "/agriculture-offices.tsv")) {
        if (line.depth == 0) {
            bureau = line;
            // Counting starts over in each bureau, so a businessKey is unique only together with
            // the bureau's code.
            uses.clear();
            master.addClass(3, bureau.cell(1), bureau.cell(0).toInt());
            continue;
        }
        const QString number = line.cell(0);
        // The second office with number 123 in bureau 01 gets the key 123002 and the business code
        // 01Z12302.
        const int use = ++uses[number];
        // One of the bureaus belongs to another ministry and says so.
        const QString bureauName = bureau.cell(1);
        const QString official =
            (bureauName.startsWith("内閣府") ? "" : ministry) + bureauName + line.cell(1);
        AgricultureOffice office{bureau.cell(0),
                                 bureauName,
                                 line.cell(1),
                                 official,
                                 number + digits(use, 3),
                                 bureau.cell(0) + 'Z' + number + digits(use, 2),
                                 {},
                                 {}};
        master.addOffice(office.name, office.officialName, office.businessCode);
        // The master keeps these codes only until the next office is added, so they are fetched at
        // once.
        office.corinsCode = master.corinsCode();
        office.tecrisCode = master.tecrisCode();
        result << office;
    }
    return result;
}

void addPrefectures(OrdererMaster& master, const QString& sources) {
    for (const SourceLine& line : readSource(sources + "/prefecture-orderers.tsv")) {
        const QString prefecture = line.cell(0);
        master.addClass(2, prefecture);
        for (const QString& department : {line.cell(1), line.cell(2), QString("教育委員会")}) {
            master.addClass(3, department);
            master.addOffice("本庁", prefecture + department);
            // Only the first department has local offices. Cell 3 is the ending they share: 東部
            // with the ending 土木事務所 gives 東部土木事務所.
            if (department != line.cell(1)) continue;
            for (const QString& office : line.words(4))
                master.addOffice(office + line.cell(3), prefecture + office + line.cell(3));
        }
    }
}

// Codes of places are kept instead of counted: 13101 becomes 13 at level 2 and 101 at level 4,
// with one class between them that has the code 01 in each prefecture.
void addMunicipalities(OrdererMaster& master, const QString& sources) {
    QString prefecture;
    for (const Municipality& place : readMunicipalities(sources)) {
        if (place.isWard) continue;
        if (place.prefecture != prefecture) {
            prefecture = place.prefecture;
            master.addClass(2, prefecture, place.code.left(2).toInt());
            master.addClass(3, "市区町村");
        }
        master.addOffice(place.name, prefecture + place.name, {}, place.code.mid(2).toInt());
    }
}

// Returns the offices of the agriculture ministry, which have a master of their own too.
QList<AgricultureOffice> makeOrder(const QString& sources, const QString& path) {
    OrdererMaster master(path);
    QList<AgricultureOffice> agriculture;
    QString body;
    for (const SourceLine& line : readSource(sources + "/orderers.tsv")) {
        if (line.depth < 2) {
            body = line.cell(0);
            master.addClass(line.depth + 1, body);
            // A second cell names a source whose entries go below this one. Agriculture offices
            // start at level 3 and so need a body's line, at depth 1; prefectures and
            // municipalities start at level 2 and need a kind's line, at depth 0.
            if (line.cell(1) == "agriculture-offices.tsv")
                agriculture = addAgricultureOffices(master, sources, body);
            if (line.cell(1) == "prefecture-orderers.tsv") addPrefectures(master, sources);
            if (line.cell(1) == "municipalities.tsv") addMunicipalities(master, sources);
            continue;
        }
        // Each bureau of the line gets all of the line's offices: two bureaus and three offices
        // make six rows.
        for (const QString& bureau : line.words(0)) {
            master.addClass(3, bureau);
            for (const QString& office : line.words(1))
                master.addOffice(office, officialName(body + bureau, office));
        }
    }
    master.finish();
    return agriculture;
}

void makeAgricultureOrder(const QList<AgricultureOffice>& offices, const QString& path) {
    MasterFile file(path, "Lumidex Agriculture Order Data");
    CodeTree tree(file, {{"tOrder1", "Order1", 2},
                         {"tOrder2",
                          "Order2",
                          6,
                          {"OrderCodeCorins", "OrderCodeTecris", "NNOrderCode", "OrderName", "OrderName1",
                           "OrderName2", "OrderName3"}}});
    QString bureau;
    for (const AgricultureOffice& office : offices) {
        // A bureau is added when it changes, so the offices must come grouped by bureau, as
        // addAgricultureOffices returns them.
        if (office.bureau != bureau) tree.add(1, office.bureauName, {}, office.bureau.toInt());
        bureau = office.bureau;
        // The key serves as the code instead of a counted number. Zeros that toInt drops come back
        // through the level's width of 6: 012002 is passed as 12002 and stored as 012002.
        tree.add(2, office.name,
                 {office.corinsCode, office.tecrisCode, office.businessCode, office.officialName, "国の機関",
                  "農林水産省", office.bureauName},
                 office.businessKey.toInt());
    }
    file.finish();
}

void makeCorins(const QString& sources, const QString& path) {
    MasterFile file(path, "Lumidex Corins Data");
    // Each line makes a table: cell 0 is its name, the words of cell 1 are its rows.
    for (const SourceLine& line : readSource(sources + "/construction-fields.tsv"))
        file.addList(line.cell(0), line.words(1));
    // The codes of tKoho run on across all entries of tKoshu, so three digits must do for the
    // whole table; the thousandth entry makes the tree throw.
    CodeTree(file, {{"tKoshu", "Koshu1", 2}, {"tKoho", "Koshu2", 3, {}, true}})
        .addOutline(readSource(sources + "/construction-methods.tsv"));
    file.finish();
}

// "国道1-58号" stands for 国道1号 to 国道58号.
QStringList expanded(const QStringList& entries) {
    static const QRegularExpression range("^(\\D*)(\\d+)-(\\d+)(.*)$");
    QStringList result;
    for (const QString& entry : entries) {
        const auto match = range.match(entry);
        if (!match.hasMatch()) result << entry;
        // Both ends belong to the range: 国道1-3号 gives three routes. Without a match the loop
        // doesn't start, and a range that ends below its start adds nothing.
        for (int i = match.captured(2).toInt(); match.hasMatch() && i <= match.captured(3).toInt(); ++i)
            result << match.captured(1) + QString::number(i) + match.captured(4);
    }
    return result;
}

// The routes that the master holds, told by its letter in the source.
void addRoutes(MasterFile& file, const QString& sources, const QString& letter) {
    const auto named = [](const QString& name) { return name == "-" ? QVariant() : name; };
    CodeTree tree(file, {{"tRosen1", "rosen1", 1}, {"tRosen2", "rosen2", 1}, {"tRosen3", "rosen3", 3}});
    SourceLine kind;
    for (const SourceLine& line : readSource(sources + "/routes.tsv")) {
        if (line.depth == 0) {
            kind = line;
            continue;
        }
        if (!line.cell(0).contains(letter)) continue;
        // The kind waits here until one of its groups belongs to this master, so a kind without
        // any is left out. Clearing it below keeps the next group from adding it again.
        if (!kind.cells.isEmpty()) tree.add(1, named(kind.cell(1)), {}, kind.cell(0).toInt());
        kind = {};
        tree.add(2, named(line.cell(2)), {}, line.cell(1).toInt());
        // Code 0 lets the tree count the routes of a group from 1; in group 9 a route gets the
        // fixed code 999.
        for (const QString& route : expanded(line.words(3)))
            tree.add(3, named(route), {}, line.cell(1) == "9" ? 999 : 0);
    }
}

struct StagesOfKind {
    QStringList objects;
    QList<SourceLine> stages; // code and name
};

QHash<QString, StagesOfKind> readStages(const QString& sources) {
    QHash<QString, StagesOfKind> result;
    QString kind;
    for (const SourceLine& line : readSource(sources + "/engagement-stages.tsv")) {
        // The kind is set inside the subscript, so that the stage lines after it find their entry.
        // A line at depth 0 must therefore come first.
        if (line.depth == 0)
            result[kind = line.cell(0)].objects = line.words(1);
        else
            result[kind].stages << line;
    }
    return result;
}

void addEngagementFields(MasterFile& file, const QString& sources) {
    const QHash<QString, StagesOfKind> stages = readStages(sources);
    // The levels of one digit hold at most nine departments in a field and nine objects in a
    // stage; a tenth makes the tree throw.
    CodeTree tree(file, {{"tBunya1", "bunya1", 2},
                         {"tBunya2", "bunya2", 1},
                         {"tBunya3", "bunya3", 3},
                         {"tBunya4", "bunya4", 1}});
    for (const SourceLine& line : readSource(sources + "/engagement-fields.tsv")) {
        tree.add(1, line.cell(1));
        for (const QString& department : line.words(2)) {
            tree.add(2, department);
            // Stages and objects depend on the field's kind alone and are repeated below each
            // department: two departments, five stages and three objects make 30 rows in tBunya4.
            // A kind that readStages didn't find yields an empty entry, so its departments stay
            // without stages.
            for (const SourceLine& stage : stages[line.cell(0)].stages) {
                tree.add(3, stage.cell(1), {}, stage.cell(0).toInt());
                for (const QString& object : stages[line.cell(0)].objects)
                    tree.add(4, object);
            }
        }
    }
}

void makeTecris(const QString& sources, const QString& path) {
    MasterFile file(path, "Lumidex Tecris Data");
    file.addList("tGyomuNaiyo", {"調査設計", "地質調査", "測量", "その他"});
    addEngagementFields(file, sources);
    CodeTree(file, {{"tKeyword1", "keyword1", 2}, {"tKeyword2", "keyword2", 3, {}, true}})
        .addOutline(readSource(sources + "/engagement-keywords.tsv"));
    addRoutes(file, sources, "T");
    file.finish();
}

void makeAgricultureCodes(const QString& sources, const QString& path) {
    MasterFile file(path, "Lumidex Agriculture Code Data");
    CodeTree(file, {{"tBunya1", "bunya1", 2}, {"tBunya2", "bunya2", 2}, {"tBunya3", "bunya3", 3}})
        .addOutline(readSource(sources + "/agriculture-fields.tsv"));
    CodeTree(file, {{"tKeyword1", "keyword1", 2},
                    {"tKeyword2", "keyword2", 2},
                    {"tKeyword3", "keyword3", 3},
                    {"tKeyword4", "keyword4", 3}})
        .addOutline(readSource(sources + "/agriculture-keywords.tsv"));
    addRoutes(file, sources, "N");
    file.finish();
}

} // namespace

// Each master is finished by itself. When a source turns out wrong, the exception leaves the old
// file of the master being made, but those made before it are already replaced.
void makeCodeMasters(const QString& sources, const QString& folder) {
    makeAddress(sources, folder + "/Address.dat");
    // Older registration files name orderers by codes of the older master, which is the same here.
    makeOrder(sources, folder + "/Order.dat");
    // The inner call runs first and writes Order3.dat. Its result carries the codes given there,
    // so both files name an office by the same CORINS and TECRIS codes.
    makeAgricultureOrder(makeOrder(sources, folder + "/Order3.dat"), folder + "/NNOrder3.dat");
    makeCorins(sources, folder + "/Corins.dat");
    makeTecris(sources, folder + "/Tecris.dat");
    makeAgricultureCodes(sources, folder + "/NNCode.dat");
}
