// The spreadsheet forms of the sewage-works agency.
#include "CheckSheets.h"
#include "Failure.h"
#include "InstallFolder.h"
#include "Messages.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "XlsForm.h"
#include "mdlLX6App.h"

#include <QHash>
#include <QProcess>
#include <QTest>

using CheckSheets::Sheet;

class tst_CheckSheets : public QObject {
    Q_OBJECT

    // What another program reads in the cells of a sheet, by their names.
    static QHash<QString, QString> cells(const QString& file, int sheet) {
        QProcess reader;
        reader.start("/usr/bin/python3",
                     {"-X", "utf8", "-c",
                      "import sys, xlrd\n"
                      "book = xlrd.open_workbook(sys.argv[1], formatting_info=True)\n"
                      "sheet = book.sheet_by_index(int(sys.argv[2]))\n"
                      "for row in range(sheet.nrows):\n"
                      "    for column in range(sheet.ncols):\n"
                      "        print(xlrd.cellname(row, column), sheet.cell_value(row, column), sep='=')\n"
                      "        look = book.xf_list[sheet.cell_xf_index(row, column)].alignment\n"
                      "        if look.shrink_to_fit: print(xlrd.cellname(row, column) + ' shrinks=')\n",
                      file, QString::number(sheet - 1)});
        QHash<QString, QString> texts;
        if (!reader.waitForFinished() || reader.exitCode() != 0) qWarning() << reader.readAllStandardError();
        for (const QString& line : QString::fromUtf8(reader.readAllStandardOutput()).split(u'\n'))
            texts[line.section(u'=', 0, 0)] = line.section(u'=', 1);
        return texts;
    }

private slots:
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void everyStandard_data() {
        QTest::addColumn<StandardSettings>("standard");
        QTest::addColumn<Sheet>("sheet");
        QTest::addColumn<int>("page");
        QTest::addColumn<QString>("expected"); // cells and texts, apart by blanks
        const QList<std::tuple<StandardSettings, Sheet, int, QString>> rows{
            {{.IndexC = 19},
             Sheet::PreConsultation,
             1,
             "C6=処理場工事 C7=K-1 P7=123456789 F8=総合事務所第一課 S8=山田 F9=水道建設 A12=■ "
             "T12=平成19年8月 T15=平成19年8月"},
            {{.IndexC = 21}, Sheet::PreConsultation, 1, "T12=平成20年4月 A13=□ M27=Zentrova"},
            {{.IndexC = 22},
             Sheet::InspectionResult,
             2,
             "B5=処理場工事 B6=■ F6=□ V6=■ Q7=総合事務所 Q8=第一課 R9=山田 B7=K-1"},
            {{.IndexC = 22},
             Sheet::InspectionResult,
             1,
             "C3=処理場工事 C4=■ E4=□ U4=■ O5=総合事務所 P7=水道建設 C5=K-1"},
            {{.IndexC = 17}, Sheet::InspectionResult, 1, "B4=処理場工事 B5=K-1"},
            {{.IndexC = 17}, Sheet::InspectionResult, 2, "B4=処理場工事 B5=K-1"},
            {{.IndexD = 16},
             Sheet::PreConsultation,
             1,
             "D6=設計業務 D7=G-1 G8=発注局 U12=平成20年4月 U17=平成16年6月"},
            {{.IndexD = 14}, Sheet::InspectionResult, 2, "B5=設計業務 B6=G-1 Q6=発注局 R8=山田"},
            {{.IndexD = 17}, Sheet::Registration, 1, "C4=北海道 C8=設計業務 Q1=発注局 Q10=G-1 C25=業務概要"},
            {{.IndexC = 22},
             Sheet::Registration,
             1,
             "C4=北海道 C6=浄化センター C8=処理場工事 P6=建設工事（土木、電気） C25=工事内容"},
        };
        for (const auto& [standard, sheet, page, expected] : rows)
            QTest::addRow("C%d D%d sheet %d page %d", standard.IndexC, standard.IndexD, sheet, page)
                << standard << sheet << page << expected;
    }

    void everyStandard() {
        QFETCH(StandardSettings, standard);
        QFETCH(Sheet, sheet);
        QFETCH(int, page);
        QFETCH(QString, expected);
        SampleJob sample;
        const Database& database = sample.database();
        WriteStandardSettings(database, standard);
        database.execute("DELETE FROM tManageInfo");
        database.insert("tManageInfo", {{"ID", 1},
                                        {"KojiName", "処理場工事"},
                                        {"KojiNo", "K-1"},
                                        {"RsvProCodeJS", "123456789"},
                                        {"OrderName2", "総合事務所"},
                                        {"OrderName3", "第一課"},
                                        {"OrderChargeName", "山田"},
                                        {"CompName", "水道建設"},
                                        {"KojiTypeJS", "土木,電気"},
                                        {"GyomuName", "設計業務"},
                                        {"GyomuCode", "G-1"},
                                        {"GyomuOrderName", "発注局"},
                                        {"GyomuGaiyo", "業務概要"},
                                        {"KojiNaiyo", "工事内容"},
                                        {"ShisetsuName", "浄化センター"}});
        database.execute("DELETE FROM tManageAddr");
        database.insert("tManageAddr", {{"ID", 1}, {"Addr", "北海道札幌市"}, {"vno", 1}});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));
        const QString file = CheckSheets::make(job, sheet, nullptr);
        QVERIFY(QFile::exists(file));
        const QHash<QString, QString> texts = cells(file, page);
        for (const QString& pair : expected.split(u' ')) {
            const QString name = pair.section(u'=', 0, 0), text = pair.section(u'=', 1);
            QVERIFY2(texts[name].startsWith(text), qPrintable(name + ": " + texts[name]));
        }
    }

    // Their rows have room for one line.
    void longNamesShrink() {
        const std::tuple<const char*, int, const char*> forms[] = {
            {"advShtJS_C1908", 1, "C6 F8 S8 F9"},
            {"advShtJS_D1908", 1, "D6 G8 T8 G9"},
            {"chkShtJS", 1, "B4"},
            {"chkShtJS", 2, "B4"},
            {"chkShtJS_C1908", 1, "C3 O5 O6 P7"},
            {"chkShtJS_C1908", 2, "B5 Q7 Q8 R9"},
            {"chkShtJS_D1908", 1, "C5 O6 P8"},
            {"chkShtJS_D1908", 2, "B5 Q6 R8"},
            {"regShtJS_C2106", 1, "C6 Q4 C8 Q1 P6"},
            {"regShtJS_D2106", 1, "C6 Q4 C8 Q1"},
        };
        for (const auto& [form, sheet, names] : forms) {
            const auto found = cells(QString("%1/doc/%2.xls").arg(mdlLX6App::GetAppPath(), form), sheet);
            for (const QString& name : QString(names).split(u' '))
                QVERIFY2(found.contains(name + " shrinks"), qPrintable(form + (' ' + name)));
        }
    }

    void whatIsThereStays() {
        QStringList said;
        const Messages::Answers answers([&](const Messages::Message& message) {
            said << message.text.section(u'\n', 0, 0);
            return QMessageBox::Ok;
        });
        SampleJob sample;
        sample.fill();
        WriteStandardSettings(sample.database(), {.IndexC = 22});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectFile(sample.databaseFile()));

        QFile form(mdlLX6App::GetAppPath() + "/doc/regShtJS_C2106.xls");
        QVERIFY(form.rename(form.fileName() + ".away"));
        QVERIFY(CheckSheets::make(job, CheckSheets::Registration, nullptr).isEmpty());
        QCOMPARE(said,
                 QStringList{
                     "テンプレート ファイルが見つからなかったため、技術関係資料登録票の作成を中断します。"});
        QVERIFY(form.rename(form.fileName().chopped(5)));

        const QString file = CheckSheets::make(job, CheckSheets::Registration, nullptr);
        QCOMPARE(CheckSheets::make(job, CheckSheets::Registration, nullptr), file);
        QCOMPARE(said.size(), 1);
        job.RequireConnection().execute("UPDATE tManageInfo SET KojiNo = '2026-0022'");
        QCOMPARE(CheckSheets::make(job, CheckSheets::Registration, nullptr), file);
        QCOMPARE(said.value(1), "「技術関係資料登録票」を作成した後で、名称または番号が変更されています。");
        said.clear();
        QFile own(file); // completed by the user
        QVERIFY(own.open(QFile::WriteOnly) && own.write("own") == 3);
        own.close();
        QCOMPARE(CheckSheets::make(job, CheckSheets::Registration, nullptr), file);
        QCOMPARE(QFileInfo(file).size(), 3);
        QCOMPARE(said, QStringList());
    }

    void cellsOfEveryKind() {
        const QTemporaryDir place;
        const QString file = place.filePath("filled.xls");
        XlsForm form(mdlLX6App::GetAppPath() + "/doc/regShtJS_C2106.xls");
        const QStringList names{"A14", "E14", "L14", "A2", "AF2", "A13", "AZ90"}; // in runs, beside them, new
        for (const QString& name : names)
            form.setText(1, name, "内容 " + name);
        form.setText(1, "E14", "二度目");
        form.save(file);
        const QHash<QString, QString> texts = cells(file, 1);
        for (const QString& name : names)
            QCOMPARE(texts[name], name == "E14" ? "二度目" : "内容 " + name);
        QCOMPARE(texts["M13"], "部数"); // what stood beside them
    }

    void noOtherFiles() {
        const QTemporaryDir place;
        QFile file(place.filePath("form.xls"));
        QVERIFY(file.open(QFile::WriteOnly) && file.write("<html></html>") > 0);
        file.close();
        QVERIFY_THROWS_EXCEPTION(Failure, XlsForm(file.fileName()));
    }
};

QTEST_MAIN(tst_CheckSheets)
#include "tst_CheckSheets.moc"
