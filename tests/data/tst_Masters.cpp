// The master files that ship with the programs hold what their readers ask for.
#include "Database.h"
#include "DefaultFolders.h"
#include "PhotoItems.h"
#include "RegisteredFolders.h"
#include "Text.h"
#include "mdlStringConv.h"

#include <QFile>
#include <QRegularExpression>
#include <QtTest>

#include <algorithm>

// Opens the shipped masters read-only and checks the properties that their readers depend on. It
// begins with tables and columns, goes on to codes that lead from level to level and names that
// fit the photo standards, and ends with single facts about places, orderers and the Taikei text
// file. The first three checks are driven by tables of data, so a new master needs a row there and
// no new code. No slot changes a file or relies on another, so their order doesn't matter.
class tst_Masters : public QObject {
    Q_OBJECT

private slots:
    void tablesAreThere_data();
    void tablesAreThere();
    void codesLeadToTheLastLevel_data();
    void codesLeadToTheLastLevel();
    void folderNamesFitTheirStandards_data();
    void folderNamesFitTheirStandards();
    void structuresAreRegistered();
    void placesHaveTheirSpecialCodes();
    void orderersShareCodes();
    void taikeiIsReadable();

private:
    // INSTALL_DATA is set when the test is built, so the masters are read where the build has them
    // and not from a user's folder.
    static QString path(const QString& file) { return QString(INSTALL_DATA) + '/' + file; }
};

void tst_Masters::tablesAreThere_data() {
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("table");
    QTest::addColumn<QString>("columns");
    QTest::addColumn<int>("rows"); // at least

    // File and table together make the tag, since many files have a table of the same name.
    const auto add = [](const char* file, const QString& table, const char* columns, int rows) {
        QTest::newRow(qPrintable(QString(file) + ' ' + table)) << file << table << columns << rows;
    };
    // The three columns that the plain word lists have in common.
    const char* list = "ID, Name, ViewNo";
    // The columns of tSysInfo, which is asked for in the three masters below.
    const char* info = "id, useappname, Major, Minor, Date, Comment, importable, other";

    for (const char* file : {"Data/Folder.dat", "Data/PicInfo.dat", "Data/KojiInfo.dat"})
        add(file, "tSysInfo", info, 1);
    add("Data/Folder.dat", "tFolderBunrui", "code, Folder, FolderKana", 7);
    add("Data/Folder.dat", "tFolderKubun", "code, Folder, FolderKana", 8);
    add("Data/Folder.dat", "tFolder1", "code1, Folder1, Folder1Kana", 120);
    add("Data/Folder.dat", "tFolder2", "code1, code2, Folder2, Folder2Kana", 500);
    add("Data/Folder.dat", "tFolder3", "code1, code2, code3, Folder3, Folder3Kana", 1400);
    add("Data/PicInfo.dat", "tPicFileTitle", list, 100);
    for (const char* table :
         {"tDraFileTitle", "tFolderNote", "tPicFileNote", "tDraFileNote", "tPlace", "tShootNote",
          "tManagedNote", "tStateNote", "tContractorNote", "tPicInfoNote", "tWordManaged", "tWordSokuten"})
        add("Data/PicInfo.dat", table, list, 5);
    // 0 rows means that the table may be empty, but it and its columns must exist. The lists of
    // sewage, names and codes below are treated alike.
    for (const char* table : {"tRosen", "tKojiPlace", "tCompCode", "tCompName", "tShisetsu"})
        add("Data/KojiInfo.dat", table, list, 0);
    for (const char* table : {"tShisetsu", "tCompName", "tCompCode"})
        add("Data/DsgnInfo.dat", table, list, 0);
    add("Data/Registf.dat", "tFolder", "RegistID, FolderID, Level, ParentID, Namae, ViewNo", 0);

    add("Address.dat", "tAddress1", "code1, Address1", 49);
    add("Address.dat", "tAddress2", "Code1, code2, Address2, c1, c2, c3, c4, c5, c6, c7, c8, c9", 1900);
    // Both files must offer the same four levels with the same columns, so one loop describes
    // them.
    for (const char* file : {"Order.dat", "Order3.dat"}) {
        add(file, "tOrder1", "Code1, Order1", 4);
        add(file, "tOrder2", "Code1, Code2, Order2", 100);
        add(file, "tOrder3", "Code1, Code2, Code3, order3", 200);
        add(file, "tOrder4",
            "Code1, Code2, Code3, Code4, order4, OrderCodeCorins, OrderCodeTecris, NNOrderCode, OrderName",
            2000);
    }
    add("NNOrder3.dat", "tOrder1", "Code1, Order1", 8);
    add("NNOrder3.dat", "tOrder2",
        "Code1, Code2, Order2, OrderCodeCorins, OrderCodeTecris, NNOrderCode, OrderName, OrderName1, "
        "OrderName2, "
        "OrderName3",
        100);
    add("Corins.dat", "tBunya", list, 10);
    add("Corins.dat", "tGyoshu", list, 29);
    add("Corins.dat", "tKoshu", "code1, Koshu1", 20);
    add("Corins.dat", "tKoho", "code1, code2, Koshu2", 100);
    add("Tecris.dat", "tGyomuNaiyo", list, 4);
    add("Tecris.dat", "tKeyword1", "code1, keyword1", 10);
    add("Tecris.dat", "tKeyword2", "code1, code2, keyword2", 100);
    add("Tecris.dat", "tBunya4", "code1, code2, code3, code4, bunya4", 100);
    add("NNCode.dat", "tKeyword4", "code1, code2, code3, code4, keyword4", 1);
    // These two files share the shape of their fields and routes. Their keywords differ and are
    // listed one by one above.
    for (const char* file : {"Tecris.dat", "NNCode.dat"}) {
        add(file, "tBunya1", "code1, bunya1", 5);
        add(file, "tBunya2", "code1, code2, bunya2", 10);
        add(file, "tBunya3", "code1, code2, code3, bunya3", 50);
        add(file, "tRosen1", "code1, rosen1", 3);
        add(file, "tRosen2", "code1, code2, rosen2", 6);
        add(file, "tRosen3", "code1, code2, code3, rosen3", 100);
    }
}

void tst_Masters::tablesAreThere() {
    QFETCH(QString, file);
    QFETCH(QString, table);
    QFETCH(QString, columns);
    QFETCH(int, rows);
    const Database master = Database::open(path(file), Database::Mode::ReadOnly);
    int found = 0;
    // Names the columns instead of counting with COUNT(*), because the query can't run if one of
    // them doesn't exist. The rows are counted while stepping through.
    for (Query query(master, "SELECT " + columns + " FROM " + table); query.next();)
        ++found;
    // The number is a lower limit, so a master may grow without a change here. A failure prints
    // how many rows there were.
    QVERIFY2(found >= rows, qPrintable(QString::number(found)));
}

// Tables and widths go together by position, from the upper level down. A width is that of the
// last code of its level alone: for the orderers 1, 2, 2 and 3 make a full code of eight
// characters.
void tst_Masters::codesLeadToTheLastLevel_data() {
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("tables");
    QTest::addColumn<QString>("widths"); // of the codes, 0 for numbers
    QTest::newRow("folders") << "Data/Folder.dat"
                             << "tFolder1 tFolder2 tFolder3"
                             << "0 0 0";
    QTest::newRow("orderers") << "Order3.dat"
                              << "tOrder1 tOrder2 tOrder3 tOrder4"
                              << "1 2 2 3";
    QTest::newRow("agriculture orderers") << "NNOrder3.dat"
                                          << "tOrder1 tOrder2"
                                          << "2 6";
    QTest::newRow("addresses") << "Address.dat"
                               << "tAddress1 tAddress2"
                               << "2 3";
    QTest::newRow("methods") << "Corins.dat"
                             << "tKoshu tKoho"
                             << "2 3";
    QTest::newRow("fields") << "Tecris.dat"
                            << "tBunya1 tBunya2 tBunya3 tBunya4"
                            << "2 1 3 1";
    QTest::newRow("agriculture fields") << "NNCode.dat"
                                        << "tBunya1 tBunya2 tBunya3"
                                        << "2 2 3";
    QTest::newRow("keywords") << "Tecris.dat"
                              << "tKeyword1 tKeyword2"
                              << "2 3";
    QTest::newRow("routes") << "Tecris.dat"
                            << "tRosen1 tRosen2 tRosen3"
                            << "1 1 3";
    QTest::newRow("agriculture routes") << "NNCode.dat"
                                        << "tRosen1 tRosen2 tRosen3"
                                        << "1 1 3";
}

// The pickers take a choice only when every level has one.
void tst_Masters::codesLeadToTheLastLevel() {
    QFETCH(QString, file);
    QFETCH(QString, tables);
    QFETCH(QString, widths);
    const QStringList levels = tables.split(' ');
    const QStringList width = widths.split(' ');
    const Database master = Database::open(path(file), Database::Mode::ReadOnly);
    for (int level = 0; level < levels.size(); ++level) {
        // Collects the columns that identify a row at this level: code1 for the first, "code1,
        // code2" for the second. SQLite ignores case in column names, so a table that writes Code1
        // works too.
        QStringList codes;
        for (int i = 0; i <= level; ++i)
            codes << QString("code%1").arg(i + 1);
        const QString all = codes.join(", ");
        const int rows = master.number("SELECT COUNT(*) FROM " + levels[level]);
        // As many different codes as rows means that no code stands twice, so a choice leads to
        // exactly one entry.
        QCOMPARE(master.number(
                     QString("SELECT COUNT(*) FROM (SELECT DISTINCT %1 FROM %2)").arg(all, levels[level])),
                 rows);
        // Codes kept as text must all have the full width, so that "04" hasn't become "4". For
        // numbers, given as 0, the width says nothing.
        if (width[level] != "0")
            QCOMPARE(master.number(QString("SELECT COUNT(*) FROM %1 WHERE LENGTH(%2) = %3")
                                       .arg(levels[level], codes.last(), width[level])),
                     rows);
        // The last level has nothing below it to lead to.
        if (level + 1 == levels.size()) break;
        // Takes the codes of the next level, cut to the columns of this one, and keeps those that
        // exist here. If 8 rows had entries below only 7 of them, the count would be 7 and the
        // check would fail.
        QCOMPARE(master.number(
                     QString("SELECT COUNT(*) FROM (SELECT DISTINCT %1 FROM %2 INTERSECT SELECT %1 FROM %3)")
                         .arg(all, levels[level + 1], levels[level])),
                 rows);
    }
}

// The tag is the path of the master, which the test opens. The list holds each photo standard
// whose limits the names have to meet.
void tst_Masters::folderNamesFitTheirStandards_data() {
    QTest::addColumn<QList<int>>("photoCodes"); // the standards for which a master is made
    QTest::addColumn<int>("names");             // at least
    QTest::newRow("Data/Folder.dat") << QList{0, 1, 2, 3, 4, 10, 16} << 1300;
    QTest::newRow("Folder/architecture.dat") << QList{7} << 100;
    QTest::newRow("Folder/electrical.dat") << QList{8} << 100;
    QTest::newRow("Folder/mechanical.dat") << QList{8} << 100;
    QTest::newRow("Folder/sewage.dat") << QList{12, 13, 15, 16} << 100;
    QTest::newRow("Folder/engagements.dat") << QList{0, 1, 2} << 100;
}

void tst_Masters::folderNamesFitTheirStandards() {
    QFETCH(QList<int>, photoCodes);
    QFETCH(int, names);
    const Database master = Database::open(path(QTest::currentDataTag()), Database::Mode::ReadOnly);
    QVERIFY(!master.text("SELECT other FROM tSysInfo").isEmpty()); // by which users choose it
    // Pairs each of the five folder levels with its table and column. The item decides which
    // limits apply, and the column of readings has the same name with Kana added.
    const QList<std::tuple<PhotoItem, QString, QString>> levels = {
        {PhotoItem::Folder1, "tFolderBunrui", "Folder"},
        {PhotoItem::Folder2, "tFolderKubun", "Folder"},
        {PhotoItem::Folder3, "tFolder1", "Folder1"},
        {PhotoItem::Folder4, "tFolder2", "Folder2"},
        {PhotoItem::Folder5, "tFolder3", "Folder3"}};
    // A limit of 2 leaves one full-width character of two. If ConvertString gave its text back
    // unchanged, the comparisons below would pass for any name, so this has to be shown first.
    QCOMPARE(mdlStringConv::ConvertString("土工", 0, 2).text, "土"); // the library is there
    // Accepts the katakana from ァ up to the long mark ー, and at least one of them. An empty
    // reading, a space or a hiragana letter fails.
    static const QRegularExpression reading("^[ァ-ー]+$");
    int found = 0;
    for (const auto& [item, table, column] : levels)
        for (Query row(master, QString("SELECT DISTINCT %1, %1Kana FROM %2").arg(column, table)); row.next();
             ++found) {
            // The name must be expressible in code page 932.
            QVERIFY2(Text::isCp932(row.text(0)), qPrintable(row.text(0)));
            QVERIFY2(reading.match(row.text(1)).hasMatch(), qPrintable(row.text(0)));
            for (const int code : photoCodes) {
                // Mode and limit depend on both the level and the standard. A name fits if
                // converting it by the rule changes nothing; one that is too long or has
                // characters to be replaced would come back different.
                const TextRule rule = PhotoItems::info(item).rule(code);
                QCOMPARE(mdlStringConv::ConvertString(row.text(0), rule.mode, rule.limit).text, row.text(0));
            }
        }
    QVERIFY2(found >= names, qPrintable(QString::number(found)));
}

// Their upper levels are the folders that a new job has already.
void tst_Masters::structuresAreRegistered() {
    const Database master = Database::open(path("Data/Registf.dat"), Database::Mode::ReadOnly);
    const QList<RegisteredFolders::Entry> entries = RegisteredFolders::list(master);
    QVERIFY(entries.size() >= 17);
    const FolderOutline prescribed = DefaultFolders::For({.IndexC = 1});
    const auto roads = std::ranges::find(entries, "道路改良工事", &RegisteredFolders::Entry::name);
    // Must hold before the next line, which uses the id of the entry that was found.
    QVERIFY(roads != entries.end());
    FolderOutline structure = *RegisteredFolders::read(master, roads->id);
    // Counted before at() is called, because at() makes folders that aren't there. An unchanged
    // count then shows that both paths were in the structure already.
    const int count = structure.count();
    for (const char* section : {"施工状況写真", "出来形管理写真"})
        structure.at({"工事", section, "擁壁工", "補強土壁工"});
    QCOMPARE(structure.count(), count); // nothing had to be made
    // Cuts off what lies below the sections, so that only the upper levels remain to be compared
    // with those of a new job. This has to come after the check with at(), which needs the lower
    // folders.
    for (FolderOutline& section : structure.folders.first().folders)
        section.folders.clear();
    QCOMPARE(structure.folders, prescribed.folders);
}

void tst_Masters::placesHaveTheirSpecialCodes() {
    const Database master = Database::open(path("Address.dat"), Database::Mode::ReadOnly);
    // The codes are passed as text, so their leading zeros count: "04" is found where 4 might not
    // be.
    const auto name = [&master](const char* code1, const char* code2) {
        return master.text("SELECT Address2 FROM tAddress2 WHERE Code1 = ? AND code2 = ?", {code1, code2});
    };
    // The city has a code of its own, 100, beside those of its wards, which begin with 101.
    QCOMPARE(name("04", "100"), "仙台市");
    QCOMPARE(name("04", "101"), "仙台市青葉区");
    QVERIFY(!name("99", "999").isEmpty());
    // 47 rows have the code 000, as many as Japan has prefectures.
    QCOMPARE(master.number("SELECT COUNT(*) FROM tAddress2 WHERE code2 = '000'"), 47);
    // Only rows under 51 may have a c1, so any other place with one is counted here and fails.
    QCOMPARE(master.number("SELECT COUNT(*) FROM tAddress2 WHERE c1 IS NOT NULL AND Code1 <> '51'"), 0);

    Query group(master,
                "SELECT c1, c6, c7 FROM tAddress2 WHERE Code1 = '51' AND Address2 = '東北地方整備局'");
    QVERIFY(group.next());
    QCOMPARE(group.text(0), "02000");
    QCOMPARE(group.text(1), "07000");
    // An absent code is NULL and not an empty text, so isNull is asked instead of text, which
    // might not tell the two apart.
    QVERIFY(group.isNull(2));
}

void tst_Masters::orderersShareCodes() {
    const Database master = Database::open(path("Order3.dat"), Database::Mode::ReadOnly);
    // Finds the code through a row that has no name at the fourth level. Its eight characters are
    // then looked up and must belong to exactly two rows.
    const QString shared = master.text("SELECT OrderCodeCorins FROM tOrder4 WHERE order4 IS NULL");
    QCOMPARE(shared.size(), 8);
    QCOMPARE(master.number("SELECT COUNT(*) FROM tOrder4 WHERE OrderCodeCorins = ?", {shared}), 2);
    // Two rows with one code make the difference 1, so no other code may be shared. DISTINCT
    // leaves out NULL, so an empty code would raise the difference as well.
    QCOMPARE(master.number("SELECT COUNT(*) - COUNT(DISTINCT OrderCodeCorins) FROM tOrder4"), 1);
    // With 0 the codes of this column are all present and all different, even for the two rows
    // that share the other one.
    QCOMPARE(master.number("SELECT COUNT(*) - COUNT(DISTINCT OrderCodeTecris) FROM tOrder4"), 0);

    // Both masters name an office of the agriculture ministry by the same codes.
    const Database agriculture = Database::open(path("NNOrder3.dat"), Database::Mode::ReadOnly);
    // Two digits, a Z and five digits, such as 12Z34567.
    static const QRegularExpression form("^\\d{2}Z\\d{5}$");
    for (Query row(agriculture, "SELECT NNOrderCode, OrderCodeCorins, OrderName FROM tOrder2"); row.next();) {
        QVERIFY(form.match(row.text(0)).hasMatch());
        // Looks the office up in the other master by its NNOrderCode and compares code and name
        // joined together. A code that isn't there gives no matching text and fails too.
        QCOMPARE(master.text("SELECT OrderCodeCorins || OrderName FROM tOrder4 WHERE NNOrderCode = ?",
                             {row.text(0)}),
                 row.text(1) + row.text(2));
    }
}

void tst_Masters::taikeiIsReadable() {
    QFile file(path("Data/Taikei.dat"));
    QVERIFY(file.open(QIODevice::ReadOnly));
    const QByteArray bytes = file.readAll();
    const QString text = Text::fromCp932(bytes);
    // Decoding and encoding again must give the same bytes, so no character is lost or replaced on
    // the way.
    QCOMPARE(Text::toCp932(text), bytes);
    QVERIFY(text.endsWith("\r\n"));

    // The closing line break is taken off first; split would otherwise add an empty last line,
    // which matches no record.
    const QStringList lines = text.chopped(2).split("\r\n");
    QCOMPARE(lines.first(), ";TITLE:新土木工事積算大系");
    QVERIFY(lines.size() > 500);
    // A number and five quoted fields. None may be empty or hold a comma or quote, so a line can
    // be split at its commas.
    static const QRegularExpression record("^(\\d+)(,\"[^\",]+\"){5}$");
    for (int i = 1; i < lines.size(); ++i)
        QCOMPARE(record.match(lines[i]).captured(1), QString::number(i));
}

QTEST_GUILESS_MAIN(tst_Masters)
#include "tst_Masters.moc"
