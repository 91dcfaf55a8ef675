// The code pickers over the masters that ship.
#include "Messages.h"
#include "SampleHost.h"
#include "frmSelectAddress.h"
#include "frmSelectKosyu.h"
#include "frmSelectNNBunya.h"
#include "frmSelectNNKeyword.h"
#include "frmSelectNNOrder.h"
#include "frmSelectRosen.h"

#include <QListWidget>
#include <QPushButton>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QtTest>

// Opens the pickers on their masters, chooses entries by code, name or key, and compares the
// results they report after a confirmation or a cancel. The tests reach the widgets by object
// name, lstData1 upwards and cmdAdd, through list(), button() and chosen(), so a renamed widget
// fails at run time and not in the build. confirm() shows a picker without a modal loop, so its
// results can be read right after the click. Each test builds its own pickers, and where one is
// opened again with an empty path, the test is about what the choice before left behind.
class tst_CodePicker : public QObject {
    Q_OBJECT

private slots:
    // The expected name is that of the levels run together with nothing between them, as in 東京都
    // and 千代田区 for 13101.
    void codesChooseTheirEntries_data() {
        QTest::addColumn<QString>("picker");
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("name");
        // The row's tag needs the picker as well as the code, since 11010 is looked up by both
        // Rosen and NNRosen.
        const auto add = [](const char* picker, const char* code, const char* name) {
            QTest::newRow(qPrintable(QString("%1 %2").arg(picker, code))) << picker << code << name;
        };
        add("Address", "13101", "東京都千代田区");
        add("Address", "04000", "宮城県");
        add("Address", "99999", "特定の住所なし");
        add("Bunya", "0121012", "河川、砂防及び海岸・海洋河川構造物現地踏査改築・改良");
        add("NNBunya", "0101002", "測量業務基準点測量水準測量");
        add("Rosen", "11010", "網走川");
        add("Rosen", "22016", "一般国道16号");
        add("Rosen", "12001", "二級水系"); // its rivers have no names in the master
        add("NNRosen", "11010", "網走川");
    }
    void codesChooseTheirEntries() {
        QFETCH(QString, picker);
        QFETCH(QString, code);
        QFETCH(QString, name);
        if (picker == "Address") {
            frmSelectAddress address;
            QVERIFY(address.open(SampleHost::path(Master::Address)));
            address.setSelectCode(code);
            confirm(address);
            QCOMPARE(address.SelectCode(), code);
            QCOMPARE(address.SelectName(), name);
        } else if (picker.endsWith("Rosen")) {
            frmSelectRosen route;
            // Both route pickers end in "Rosen", so the full name chooses the master: "Rosen"
            // reads Tecris, "NNRosen" reads NNCode.
            QVERIFY(route.open(SampleHost::path(picker == "Rosen" ? Master::Tecris : Master::NNCode)));
            route.setSelectRosenCode(code);
            confirm(route);
            QCOMPARE(route.SelectRosenCode(), code);
            QCOMPARE(route.SelectRosen(), name);
        } else {
            const bool agriculture = picker == "NNBunya";
            // The class is chosen at run time, and every call below goes through the base, so the
            // agriculture picker is tested by the same interface as the plain one.
            const std::unique_ptr<frmSelectBunya> field(agriculture ? new frmSelectNNBunya
                                                                    : new frmSelectBunya);
            QVERIFY(field->open(SampleHost::path(agriculture ? Master::NNCode : Master::Tecris)));
            field->setSelectCode(code);
            confirm(*field);
            QCOMPARE(field->SelectCode(), code);
            QCOMPARE(field->SelectBunya(), name);
        }
    }

    // Two orderers share this code: one without a smallest class, and its branch.
    void theSmallestClassDecidesBetweenOrderersOfOneCode() {
        frmSelectOrder orderer;
        const QString shared = "10111001";
        // The smallest class is set before the code, because the code alone fits two orderers and
        // has to be decided when it arrives. A failed QVERIFY in here leaves only the lambda, and
        // the test goes on.
        const auto preselect = [&](const QString& smallest) {
            QVERIFY(orderer.open(SampleHost::path(Master::Order3)));
            orderer.setSelectOrder3(smallest);
            orderer.setSelectCodeKKC(shared);
        };
        preselect("横須賀庁舎");
        // Looked at before confirm(), so that a wrong preselection can be told from a wrong
        // result.
        QCOMPARE(chosen(orderer, 4), "横須賀庁舎");
        confirm(orderer);
        QCOMPARE(orderer.SelectCodeKKC(), shared);
        QCOMPARE(orderer.SelectOrder1(), "国土交通省");
        QCOMPARE(orderer.SelectOrder3(), "横須賀庁舎");
        // Kept for the end of the test, where this code has to find the same orderer by itself.
        const QString tecrisCode = orderer.SelectCodeKKD();

        preselect("(空白)");
        confirm(orderer);
        QCOMPARE(orderer.SelectOrder3(), "(空白)");
        // The entry for a missing smallest class is given back by SelectOrder3() as it is shown,
        // but it adds nothing to the full name.
        QCOMPARE(orderer.SelectOrderName(), "国土交通省国土技術政策総合研究所");
        // Neither orderer of this code has such a class. Nothing is chosen then, not even on the
        // first level, rather than one of the two at random.
        preselect("ほか");
        QCOMPARE(chosen(orderer, 1), "");

        QVERIFY(orderer.open({})); // the master stays the same
        orderer.setSelectCodeKKD(tecrisCode);
        QCOMPARE(chosen(orderer, 4), "横須賀庁舎");
    }

    void agricultureOrderersHaveTheirOwnCode() {
        frmSelectNNOrder orderer;
        QVERIFY(orderer.open(SampleHost::path(Master::NNOrder3)));
        orderer.setSelectCodeNN("01Z01501");
        confirm(orderer);
        QCOMPARE(orderer.SelectCodeNN(), "01Z01501");
        QCOMPARE(orderer.SelectOrder1(), "農林水産省");
        QCOMPARE(orderer.SelectOrder2(), "東北農政局");
        QCOMPARE(orderer.SelectOrder3(), "津軽農業水利事務所");
        // Only its presence is checked: an orderer found by the agriculture code must bring a code
        // of the other kind along.
        QVERIFY(!orderer.SelectCodeKKD().isEmpty());
    }

    void cancelEmptiesEveryResult() {
        frmSelectOrder orderer;
        QVERIFY(orderer.open(SampleHost::path(Master::Order3)));
        orderer.setSelectCodeKKC("10101001");
        orderer.show();
        QTest::keyClick(&orderer, Qt::Key_Escape);
        QVERIFY(!orderer.Selected());
        // Joined, so that one comparison finds whatever is left of any of the three.
        QCOMPARE(orderer.SelectCodeKKC() + orderer.SelectOrder3() + orderer.SelectOrderName(), "");

        frmSelectAddress address;
        QVERIFY(address.open(SampleHost::path(Master::Address)));
        address.setSelectCode("13101");
        // Code and name are both set beforehand, since a close that only left them alone would
        // otherwise pass as one that empties them.
        address.setSelectName("東京都千代田区");
        address.show();
        address.close();
        QCOMPARE(address.SelectCode() + address.SelectName(), "");
    }

    void theKeyboardBeginsInTheFirstList() {
        frmSelectRosen route;
        QVERIFY(route.open(SampleHost::path(Master::Tecris)));
        list(route, 3)->setFocus(); // where the choice before this one ended
        QVERIFY(route.open({}));
        // The picker is asked for its own focus widget, as it is never shown and the application's
        // focus needs an active window.
        QCOMPARE(route.focusWidget(), list(route, 1));
    }

    void aSingleChildIsChosenAtOnce() {
        frmSelectOrder orderer;
        QVERIFY(orderer.open(SampleHost::path(Master::Order3)));
        list(orderer, 1)->setCurrentRow(3);
        QCOMPARE(chosen(orderer, 1), "市区町村");
        list(orderer, 2)->setCurrentRow(0);
        // Choosing on level 2 also settled level 3, which has one entry here. Level 4 has over a
        // hundred, so the user must choose and the button stays off.
        QCOMPARE(chosen(orderer, 3), "市区町村");
        QVERIFY(list(orderer, 4)->count() > 100);
        QVERIFY(!button(orderer)->isEnabled());
    }

    // Else what was left of another branch could be confirmed with this one.
    void aLevelWithoutChildrenEmptiesTheListsBelow() {
        const QTemporaryDir folder;
        {
            // The block ends this object's life before the picker opens the same file.
            const Database master = Database::create(folder.filePath("Corins.dat"));
            master.execute("CREATE TABLE tKoshu (code1 TEXT, Koshu1 TEXT)");
            master.execute("CREATE TABLE tKoho (code1 TEXT, code2 TEXT, Koshu2 TEXT)");
            master.execute("INSERT INTO tKoshu VALUES ('01', '舗装'), ('02', '植栽')");
            // Work type 01 gets two methods, one of them without a name, and 02 gets none.
            master.execute("INSERT INTO tKoho VALUES ('01', '001', '排水性'), ('01', '002', NULL)");
        }
        frmSelectKosyu workType;
        QVERIFY(workType.open(folder.filePath("Corins.dat")));
        list(workType, 1)->setCurrentRow(0);
        // A NULL name shows as nothing behind the code; the entry itself stays in the list.
        QCOMPARE(list(workType, 2)->item(1)->text(), "002: ");
        list(workType, 2)->setCurrentRow(0);
        QVERIFY(button(workType)->isEnabled());
        // Type 02 has no methods, so the second list must lose 排水性 and the button must go off
        // again, although it was on a moment ago.
        list(workType, 1)->setCurrentRow(1);
        QCOMPARE(list(workType, 2)->count(), 0);
        QVERIFY(!button(workType)->isEnabled());
    }

    void aRegionGivesItsPrefectures() {
        frmSelectAddress address;
        QVERIFY(address.open(SampleHost::path(Master::Address)));
        // In succession the picker stays open after each click and tells its choice by a signal,
        // which is why the spy is read here and Selected() is still false at the end.
        address.setSuccession(true);
        // Selected is also the name of the getter without arguments, so the overload has to be
        // spelled out.
        QSignalSpy picked(&address, qOverload<const QString&, const QString&>(&CodePicker::Selected));
        address.show();
        address.setSelectCode("51009");
        QVERIFY(chosen(address, 1).startsWith("--: "));
        button(address)->click();
        // The region 51009 isn't passed on itself: its code becomes those of its seven
        // prefectures, 40000 to 46000, joined by commas, with the region's name.
        QCOMPARE(picked.value(0),
                 (QVariantList{"40000,41000,42000,43000,44000,45000,46000", "九州地方整備局管内"}));
        address.setSelectCode("13000");
        button(address)->click();
        QCOMPARE(picked.value(1), (QVariantList{"13000", "東京都"}));
        QVERIFY(address.isVisible() && !address.Selected());
    }

    void keywordsEndOnAnyLevel() {
        frmSelectNNKeyword keyword;
        QVERIFY(keyword.open(SampleHost::path(Master::NNCode)));
        // The last entry has no keywords below it. Its second list says so with one line, and the
        // picker can be confirmed with the first level's name.
        list(keyword, 1)->setCurrentRow(list(keyword, 1)->count() - 1);
        QCOMPARE(list(keyword, 2)->item(0)->text(), "(なし)");
        confirm(keyword);
        QCOMPARE(keyword.SelectKeyword(), "その他");

        QVERIFY(keyword.open({}));
        keyword.setSelectKeyword("水路");
        QCOMPARE(chosen(keyword, 2), "水路");
        // A word found on the second level is marked there, but can't be confirmed yet.
        QVERIFY(!button(keyword)->isEnabled());
        // An unknown word must also clear the mark on 水路 from the search before, or that could be
        // taken for it.
        keyword.setSelectKeyword("知らない語");
        QCOMPARE(chosen(keyword, 1), "施設");
        QCOMPARE(chosen(keyword, 2), "");
    }

    // Down, Tab, Down ... Enter, and typing a code to get to its entry.
    void theKeyboardSuffices() {
        frmSelectKosyu workType;
        QVERIFY(workType.open(SampleHost::path(Master::Corins)));
        workType.setSuccession(false);
        workType.show();
        // Without an active window QApplication::focusWidget() is null, and the keys below would
        // have no receiver.
        QVERIFY(QTest::qWaitForWindowActive(&workType));
        QVERIFY(list(workType, 1)->hasFocus());
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
        QCOMPARE(chosen(workType, 1), "01: 道路改良");
        // Both digits follow each other quickly and so form one search, which jumps to the entry
        // that begins with "04".
        QTest::keyClicks(QApplication::focusWidget(), "04");
        QCOMPARE(chosen(workType, 1), "04: 擁壁");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QVERIFY(workType.Selected() && workType.isHidden());
        QCOMPARE(workType.SelectKosyu1(), "擁壁");
        QCOMPARE(workType.SelectKosyu2(), "重力式擁壁");

        QVERIFY(workType.open({}));
        workType.setSelectKosyu1("擁壁");
        // The type comes first and then the method, in the order of the lists; the entry's text
        // begins with its code, so only its end is compared.
        workType.setSelectKosyu2("もたれ式擁壁");
        QVERIFY(chosen(workType, 2).endsWith("もたれ式擁壁"));
    }

    void aMissingMasterIsTold() {
        QString told;
        // Answers in the user's place, and must exist before open(), which tells of the missing
        // file while it runs.
        const Messages::Answers answers([&](const Messages::Message& message) {
            told = message.text;
            return QMessageBox::Ok;
        });
        frmSelectRosen route;
        QVERIFY(!route.open("/none/Tecris.dat"));
        QVERIFY(told.startsWith("ファイルが開けませんでした。"));
    }

private:
    // Gives null for a level that the picker doesn't have, so callers must ask for one that
    // exists.
    static QListWidget* list(const CodePicker& picker, int level) {
        return picker.findChild<QListWidget*>(QString("lstData%1").arg(level));
    }
    static QPushButton* button(const CodePicker& picker) { return picker.findChild<QPushButton*>("cmdAdd"); }
    static QString chosen(const CodePicker& picker, int level) {
        // Asks for the selection and not the current row, since a list can have a current row with
        // nothing selected.
        const auto items = list(picker, level)->selectedItems();
        return items.isEmpty() ? QString() : items.first()->text();
    }
    // It has to be shown first, since isHidden() would also hold for a picker that never appeared.
    // A failure here ends only this helper, and the caller's comparisons still run.
    static void confirm(CodePicker& picker) {
        picker.show();
        button(picker)->click();
        QVERIFY(picker.Selected() && picker.isHidden());
    }
};

QTEST_MAIN(tst_CodePicker)
#include "tst_CodePicker.moc"
