// The pieces from which the forms of a job's record are made.
#include "AddressInput.h"
#include "BoundaryInput.h"
#include "DigitsBox.h"
#include "FieldWalk.h"
#include "FlexGrid.h"
#include "Keyboard.h"
#include "KeywordInput.h"
#include "Messages.h"
#include "ProgramTest.h"
#include "RouteInput.h"
#include "SampleHost.h"
#include "WorkTypeInput.h"
#include "basStandardCtrl.h"
#include "frmSelectAddress.h"
#include "frmSelectAnkenNo.h"
#include "frmSelectChecks.h"

#include <QClipboard>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>
#include <QtTest>

// Types, pastes and clicks into the input pieces as a user would, then compares what they would
// hand to the job. Coordinates are checked first as plain values and then through their boxes; the
// lists for addresses, work types, keywords and routes follow, and two pickers end the row. Most
// inputs get a SampleHost, whose cut list shows which texts exceeded their limit. Keys go to
// whatever has the focus, so a test that types must first show its window through show(), and a
// focus that moves wrongly shows up as digits in the wrong field.
class tst_RecordInputs : public QObject {
    Q_OBJECT

private slots:
    // Each row is used in both directions, so a stored text must survive reading and writing
    // unchanged.
    void coordinatesAsStored_data() {
        QTest::addColumn<QString>("stored");
        QTest::addColumn<Coordinate>("shown");
        QTest::newRow("longitude") << "1394539" << Coordinate{"139", "45", "39"};
        QTest::newRow("latitude") << "0354045" << Coordinate{"035", "40", "45"};
        // The sign stands before three digits of degrees and belongs to them alone: -0050307 is
        // -005, 03, 07.
        QTest::newRow("negative") << "-0050307" << Coordinate{"-005", "03", "07"};
        // Eight digits, so the degrees take four of them: minutes and seconds are the last two
        // pairs, and the rest is degrees.
        QTest::newRow("no area") << "99999999" << Coordinate{"9999", "99", "99"};
        QTest::newRow("empty") << "" << Coordinate{};
    }
    void coordinatesAsStored() {
        QFETCH(QString, stored);
        QFETCH(Coordinate, shown);
        QCOMPARE(Coordinate::fromStored(stored), shown);
        QCOMPARE(shown.toStored(), stored);
    }

    void coordinatesAreCompletedWhenStored() {
        // Parts are filled up with zeros, degrees to three digits behind the sign, minutes and
        // seconds to two.
        QCOMPARE(Coordinate({"-5", "3", "7"}).toStored(), "-0050307");
        QCOMPARE(Coordinate({"135", "5", "7"}).toStored(), "1350507");
        // Seven nines also mean that there is no area. Split like a longitude, they would give 999
        // degrees.
        QCOMPARE(Coordinate::fromStored("9999999"), Coordinate::noArea());
    }

    void impossibleCoordinatesAreTold() {
        // The parts of a Boundary are east, west, north, south. Here the west edge, at 39 seconds,
        // lies east of the east edge, at 36.
        const Coordinate east{"139", "45", "36"}, west{"139", "45", "39"}, north{"035", "40", "45"};
        QCOMPARE(Boundary({east, west, north, north}).caution(),
                 "※西側経度が東側経度より大きくなっています。");
        // The north has no minutes yet. Its 34 degrees lie below the south's 35, but an unfinished
        // coordinate isn't compared.
        QCOMPARE(Boundary({west, east, {"034", "", "10"}, north}).caution(), "");
        // West 179 and east -179 is an area across the 180th meridian, so the larger west is right
        // here.
        QCOMPARE(Boundary({{"-179", "0", "0"}, {"179", "0", "0"}, north, north}).caution(), "");

        // The warnings look at each number's range and not at the order of the edges, so the same
        // swapped pair gives none.
        QCOMPARE(Boundary({east, west, north, north}).warnings(), "");
        const Coordinate none = Coordinate::noArea();
        // The sign doesn't count, so -181 is over 180, and 61 minutes are over 60, but 60 seconds
        // just pass. The edges without an area aren't judged, although their 9999 and 99 exceed
        // every limit.
        QCOMPARE(Boundary({none, {"-181", "61", "60"}, {"91", "0", "0"}, none}).warnings(),
                 "・西経(度)が 180 度を超えています。\r\n・西経(分)が 60 分を超えています。\r\n"
                 "・北緯(度)が 90 度を超えています。\r\n\r\nこのまま保存してよろしいですか?\r\n");
    }

    void coordinatesAreTypedInOneGo() {
        BoundaryInput input;
        show(input);
        box(input, "txtPlaceDEDo")->setFocus();
        // No key leads on between the boxes; a full box passes the focus to the next. 35 is full
        // with two digits, since the 4 behind it already goes to the minutes, and a lone 7 becomes
        // 07, so that 05 lands in the seconds.
        Keyboard::type("1394539"
                       "1394536"
                       "354045"
                       "35"
                       "7"
                       "05");
        QCOMPARE(
            input.boundary(),
            Boundary({{"139", "45", "39"}, {"139", "45", "36"}, {"035", "40", "45"}, {"035", "07", "05"}}));

        // With Tab behind each number, also over older ones.
        box(input, "txtPlaceDEDo")->setFocus();
        // 133 fills its box and moves on by itself, so the Tab behind it must not move on once
        // more, or the 4 would land in the seconds. The 4 doesn't fill its box and does need its
        // Tab. South isn't typed and keeps 035, 07, 05.
        Keyboard::type("133\t4\t30\t"
                       "133\t2\t10\t"
                       "35\t28\t20\t");
        QCOMPARE(
            input.boundary(),
            Boundary({{"133", "04", "30"}, {"133", "02", "10"}, {"035", "28", "20"}, {"035", "07", "05"}}));

        // Nine minutes, nine seconds: a 9 waits for another, with which it means that there is no area.
        input.setBoundary({});
        box(input, "txtPlaceDEDo")->setFocus();
        // In 139930 the 9 waits in the minutes until the 3 comes. 93 means nothing, so 9 becomes
        // 09 and the 3 begins the seconds, 30. In the second number each lone 9 is completed to 09
        // by the Tab.
        Keyboard::type("139930"
                       "1399"
                       "\t9\t");
        QCOMPARE(input.boundary().east, Coordinate({"139", "09", "30"}));
        QCOMPARE(input.boundary().west, Coordinate({"139", "09", "09"}));

        // With points between the parts, and fractions that aren't kept.
        input.setBoundary({});
        box(input, "txtPlaceDEDo")->setFocus();
        Keyboard::type("139.46.05.5\t"
                       "139.4.7.25\t"
                       "35.41.5.5\t"
                       "035\t41\t10\t");
        QCOMPARE(
            input.boundary(),
            Boundary({{"139", "46", "05"}, {"139", "04", "07"}, {"035", "41", "05"}, {"035", "41", "10"}}));

        input.setBoundary({});
        box(input, "txtPlaceDEDo")->setFocus();
        // Sends one event with the text still being composed and the text finally entered, either
        // of which may be empty.
        const auto enter = [](const QString& composed, const QString& entered = {}) {
            QInputMethodEvent event(composed, {}); // from an input method, which heeds no hints
            event.setCommitString(entered);
            QApplication::sendEvent(QApplication::focusWidget(), &event);
        };
        // Composed text is only a draft. The full-width digits count once they are committed in
        // the next event, and are then spread over the boxes like typed ones.
        enter("１３９９３０");
        enter({}, "１３９９３０");
        // The repeated text goes to the box that has the focus by now, and must leave east as it
        // was.
        enter({}, "１３９９３０"); // some tell it again
        QCOMPARE(input.boundary().east, Coordinate({"139", "09", "30"}));

        input.setBoundary({});
        box(input, "txtPlaceDEDo")->setFocus();
        // Degrees beginning with 999 take a fourth digit, the mark for no area; only then does the
        // focus go to the minutes.
        Keyboard::type("9999");
        QCOMPARE(QApplication::focusWidget(), box(input, "txtPlaceDEFun"));
        QCOMPARE(box(input, "txtPlaceDEDo")->text(), "9999");
        // The button sets the edges to no area at once, including south, where nothing was typed.
        input.findChild<QPushButton*>("cmdResetKyokai")->click();
        QCOMPARE(input.boundary().south.toStored(), "99999999");
    }

    // Tab leads from the field before it to the first number, past the buttons.
    void coordinatesFollowTheFieldBefore() {
        // The page owns the field and the input through its layout, so neither is deleted by hand.
        QWidget page;
        auto* layout = new QVBoxLayout(&page);
        auto* before = new QLineEdit;
        auto* input = new BoundaryInput;
        layout->addWidget(before);
        layout->addWidget(input);
        show(page);
        before->setFocus();
        // Had the first Tab stopped at a button, 139 would be lost and the parts behind it would
        // be shifted.
        Keyboard::type("01\t139\t45\t39");
        QCOMPARE(input->boundary().east, Coordinate({"139", "45", "39"}));
    }

    // What is typed behind the last number of a form belongs to it, until the user goes on.
    void theFieldBehindNumbersKeepsItsText() {
        // Each pair holds the keys and what the name field must show in the end. In "10.25\t7" the
        // 10 has already passed the focus on, yet .25 and the Tab still belong to the number, so
        // only the 7 arrives. In "10Dam\t" a letter shows that the user has gone on.
        for (const auto& [keys, text] : {std::pair("10\tDam No.7", "Dam No.7"),
                                         {"10Dam\t", "Dam"},
                                         {"10.25\t7", "7"},
                                         {"7.25\t7", "7"},
                                         {"5.25\t7", "7"},
                                         {"5\t7", "7"}}) {
            // A new form for each pair, so that nothing a box still waits for reaches the next
            // one.
            QWidget form;
            auto* layout = new QVBoxLayout(&form);
            auto* seconds = new DigitsBox("seconds", DigitsBox::Last, 2, 6);
            auto* name = new QLineEdit;
            auto* other = new QLineEdit;
            basStandardCtrl::FilterDigitKey(seconds);
            for (QWidget* each : std::initializer_list<QWidget*>{seconds, name, other})
                layout->addWidget(each);
            show(form);
            seconds->setFocus();
            for (const QChar key : QString(keys)) {
                // The keys go one by one so that an empty event can follow each. Such an event
                // must not count as the user going on, or the fraction or Tab behind a full number
                // would end up in the name.
                Keyboard::type(key);
                QInputMethodEvent nothing; // as input methods tell fields that get the keyboard
                QApplication::sendEvent(QApplication::focusWidget(), &nothing);
            }
            QCOMPARE(name->text(), text);
            // Only "10Dam\t" ends this way. Its Tab comes after text in the name field and so
            // really leads on; in the other cases the focus must still be in the name.
            QCOMPARE(other->hasFocus(), QString(keys).endsWith("m\t"));
        }
    }

    // Back the way that the typing came, east before west.
    void backspaceGoesBackThroughTheBoxes() {
        BoundaryInput input;
        show(input);
        input.setBoundary({{"139", "45", "39"}, {}, {}, {}});
        box(input, "txtPlaceDWDo")->setFocus();
        // The west degrees are empty, so Backspace goes to the last box of east and removes a
        // digit there: 39 becomes 3.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Backspace);
        QCOMPARE(QApplication::focusWidget(), box(input, "txtPlaceDEByou"));
        QCOMPARE(box(input, "txtPlaceDEByou")->text(), "3");
        box(input, "txtPlaceDEDo")->clear();
        box(input, "txtPlaceDEDo")->setFocus();
        // The first box has none before it, so the focus stays.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Backspace);
        QCOMPARE(QApplication::focusWidget(), box(input, "txtPlaceDEDo"));
    }

    void copiedCoordinatesKeepTheirWholeSeconds() {
        // Any message during the test is answered with OK, since an open message box would wait
        // for a user.
        const Messages::Answers answers([](const Messages::Message&) { return QMessageBox::Ok; });
        BoundaryInput input;
        // The copied text below has no line for the south, so this value must outlast the paste.
        input.setBoundary({{}, {}, {}, {"035", "40", "42"}});
        QSignalSpy changed(&input, &BoundaryInput::changed);
        // The lines begin with a wide space and carry fractions: 39.45 seconds become 39, and
        // 4′5.0″ becomes 04 and 05.
        QGuiApplication::clipboard()->setText(
            "　東端: 139°45′39.45″\r\n　西端: 139°45′36″\n　北端: 35°4′5.0″\r\n");
        input.findChild<QPushButton*>("cmdRectPaste")->click();
        QCOMPARE(
            input.boundary(),
            Boundary({{"139", "45", "39"}, {"139", "45", "36"}, {"035", "04", "05"}, {"035", "40", "42"}}));
        // One paste is one change, however many boxes it fills.
        QCOMPARE(changed.size(), 1);
        // A text without coordinates must leave the boxes alone and tell of no change, so the
        // count stays at 1.
        QGuiApplication::clipboard()->setText("東京");
        input.findChild<QPushButton*>("cmdRectPaste")->click();
        QCOMPARE(changed.size(), 1);
    }

    void anAddressGoesOnWithTheCodeAbove() {
        SampleHost host;
        // The second number of each pair is the column's longest text: 5 characters for the code,
        // 254 for the name.
        AddressInput input("vfaKojiAddress", "ASL", {{{1, 5}, {6, 254}}}, host);
        input.AddAddressRow("13101", "千代田区");
        // The code of the row above holds for rows without one, so a repeated code is left blank
        // in the new row.
        input.AddAddressRow("13101", "丸の内");
        input.AddAddressRow("13101", "大手町");
        input.AddAddressRow("13101", "丸の内"); // once is enough
        // Codes joined by commas, as the picker gives them for a region, become a row each, and
        // the name goes to the first only.
        input.AddAddressRow("04000,05000", "二県");
        QCOMPARE(
            input.rows(),
            (QList<QStringList>{
                {"13101", "千代田区"}, {"", "丸の内"}, {"", "大手町"}, {"04000", "二県"}, {"05000", ""}}));
        auto* grid = input.findChild<FlexGrid*>();
        grid->setCurrentCell(0, 0);
        // The row taken away was the one that carried the code for those below, so 13101 moves
        // into the next row instead of vanishing.
        input.findChild<QPushButton*>("cmdDelAddress")->click();
        QCOMPARE(input.rows().value(0), QStringList({"13101", "丸の内"}));
        // Both cells are emptied, but the row stays in the grid as a gap that rows() skips. 大手町
        // had relied on the emptied code and now gets it in writing.
        grid->select({0, 0, 0, 1});
        QTest::keyClick(grid, Qt::Key_Delete);
        QCOMPARE(input.rows().value(0), QStringList({"13101", "大手町"}));
        input.AddAddressRow("04000", "仙台市"); // into the gap, where no other code stands above
        QCOMPARE(input.rows().value(0), QStringList({"04000", "仙台市"}));
        QCOMPARE(input.rows().value(1), QStringList({"13101", "大手町"}));
    }

    void aCodeCanBeTypedInParts() {
        SampleHost host;
        AddressInput input("vfaKojiAddress", "ASL", {{{1, 5}, {6, 254}}}, host);
        show(input);
        auto* grid = input.findChild<FlexGrid*>();
        grid->setFocus();
        grid->setCurrentCell(0, 0);
        // The hyphen is dropped before the limit of 5 applies. Otherwise the six characters would
        // be cut to 13-10 and show up in host.cut.
        Keyboard::type("13-101\n");
        QCOMPARE(input.rows().value(0).value(0), "13101");
        QCOMPARE(host.cut, QStringList());
    }

    void anEditedAddressKeepsItsCode() {
        SampleHost host;
        AddressInput input("vfaKojiAddress", "ASL", {{{1, 5}, {6, 254}}}, host);
        input.setRows({{"13101", "千代田区"}, {"13102", "中央区"}, {"", "日本橋"}});
        input.findChild<FlexGrid*>()->setCurrentCell(1, 0);
        // The click below doesn't return while the picker is open, so its answer is queued first
        // and runs inside the picker's event loop.
        QTimer::singleShot(0, &input, [&] {
            auto* picker = input.findChild<frmSelectAddress*>();
            picker->setSelectCode("13101");
            picker->findChild<QPushButton*>("cmdAdd")->click();
        });
        input.findChild<QPushButton*>("cmdEditAddress")->click();
        // The edited row shows 13101 in writing even though the row above has the same code. 日本橋
        // had taken 13102 from the edited row and now carries it itself.
        QCOMPARE(input.rows(), (QList<QStringList>{
                                   {"13101", "千代田区"}, {"13101", "東京都千代田区"}, {"13102", "日本橋"}}));
    }

    // A row that went on with the code above gets one of its own, or loses its own.
    void theAddressesBelowKeepTheirCode() {
        SampleHost host;
        AddressInput input("vfaKojiAddress", "ASL", {{{1, 5}, {6, 254}}}, host);
        show(input);
        auto* grid = input.findChild<FlexGrid*>();
        const QList<QStringList> rows{{"13101", "千代田区"}, {"", "丸の内"}, {"", "大手町"}};
        input.setRows(rows);
        grid->setCurrentCell(1, 0);
        grid->setFocus();
        // Row 1 gets its own code. Without a change below it, 大手町 would silently move from 13101
        // to 13102, so its old code is written out.
        Keyboard::type("13102");
        // No Enter was typed, so the open editor has to be closed for the text to reach the list.
        QVERIFY(grid->endEdit());
        const QList<QStringList> typed{{"13101", "千代田区"}, {"13102", "丸の内"}, {"13101", "大手町"}};
        QCOMPARE(input.rows(), typed);
        input.setRows(rows);
        grid->setCurrentCell(0, 0);
        // This row already had a code of its own, so the new one corrects it, and the blank rows
        // below are meant to follow.
        Keyboard::type("13102"); // a correction
        QVERIFY(grid->endEdit());
        QCOMPARE(input.rows(), (QList<QStringList>{{"13102", "千代田区"}, {"", "丸の内"}, {"", "大手町"}}));

        input.setRows(rows);
        grid->setCurrentCell(1, 0);
        // Queued before the click, as the picker holds up the code behind it until it closes.
        QTimer::singleShot(0, &input, [&] {
            auto* picker = input.findChild<frmSelectAddress*>();
            picker->setSelectCode("13102");
            picker->findChild<QPushButton*>("cmdAdd")->click();
        });
        input.findChild<QPushButton*>("cmdEditAddress")->click();
        // Only the row below is compared, because the picker also replaces the name in the edited
        // row.
        QCOMPARE(input.rows()[2], typed[2]);

        input.setRows({{"13101", "千代田区"}, {"13102", "中央区"}, {"", "日本橋"}});
        grid->setCurrentCell(1, 0);
        // Only the code cell is emptied. 中央区 now goes on with 13101 from above, and 日本橋, which had
        // relied on 13102, receives it.
        QTest::keyClick(grid, Qt::Key_Delete);
        QCOMPARE(input.rows(),
                 (QList<QStringList>{{"13101", "千代田区"}, {"", "中央区"}, {"13102", "日本橋"}}));
    }

    void listsTakeNothingTwiceAndKeepTheirRows() {
        SampleHost host;
        WorkTypeInput input({{{6, 254}, {6, 254}}}, host);
        auto* grid = input.findChild<FlexGrid*>();
        input.AddKosyuRow("舗装", "排水性舗装");
        input.AddKosyuRow("舗装", "排水性舗装");
        // The same type with another method is a new entry; only the pair as a whole must not come
        // twice.
        input.AddKosyuRow("舗装", "透水性舗装");
        QCOMPARE(input.rows().size(), 2);
        grid->setCurrentCell(0, 0);
        QTest::keyClick(grid, Qt::Key_Delete);
        QCOMPARE(input.rows(), (QList<QStringList>{{"舗装", "透水性舗装"}}));
        // Deleting empties a row without shrinking the grid, so there is still room to type.
        QCOMPARE(grid->rowCount(), 5);
    }

    // What a cell shows is what it keeps, however much was typed or pasted.
    void listsKeepWhatTheyShow() {
        SampleHost host;
        AddressInput addresses("vfaKojiAddress", "ASL", {{{1, 5}, {6, 254}}}, host);
        KeywordInput keywords({6, 10}, false, host);
        // One list is typed into and the other gets a paste into its open editor, since the two
        // ways could pass the limit differently.
        for (GridInput* input : std::initializer_list<GridInput*>{&addresses, &keywords}) {
            show(*input);
            auto* grid = input->findChild<FlexGrid*>();
            grid->setFocus();
            grid->setCurrentCell(0, 0);
            if (input == &addresses) {
                Keyboard::type("131012");
            } else {
                QVERIFY(grid->startEdit());
                QGuiApplication::clipboard()->setText("abcdefghijkl");
                QTest::keyClick(grid->editor(), Qt::Key_V, Qt::ControlModifier);
            }
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        }
        QCOMPARE(addresses.rows(), (QList<QStringList>{{"13101", ""}}));
        QCOMPARE(keywords.rows(), (QList<QStringList>{{"abcdefghij"}}));
        // The texts arrive here uncut, so the lists hand convert() everything that was entered and
        // keep what it returns: 131012 becomes 13101, and twelve letters become ten.
        QCOMPARE(host.cut, QStringList({"131012", "abcdefghijkl"}));
    }

    void listsGrowForWhatIsPasted() {
        SampleHost host;
        KeywordInput list({6, 20}, false, host);
        RouteInput routes(RouteInput::Works, host);
        // The lists of a route belong to one, so an empty route is needed to paste into.
        routes.setRoutes({{}});
        const QStringList texts{"1", "2", "3", "4", "5", "6", "7"};
        // The text ends with a line break, as copied cells often do, which must not add an eighth
        // row.
        QGuiApplication::clipboard()->setText(texts.join("\r\n") + "\r\n");
        for (FlexGrid* into : {list.findChild<FlexGrid*>(), grid(routes, "vfaKasenCode")}) {
            // Starts at the first column that isn't fixed, as a paste belongs in cells that can be
            // edited.
            into->setCurrentCell(0, into->fixedColumns());
            QTest::keyClick(into, Qt::Key_V, Qt::ControlModifier);
        }
        QCOMPARE(list.rows().size(), texts.size());
        QCOMPARE(routes.routes()[0].KasenCodes, texts);
    }

    // Tab leaves a list at its first empty row; a label's shortcut brings a cell to type into.
    void theKeyboardPassesThroughLists() {
        SampleHost host;
        QWidget form;
        auto* layout = new QVBoxLayout(&form);
        auto* list = new KeywordInput({6, 20}, false, host);
        layout->addWidget(list);
        show(form);
        QSignalSpy changed(list, &GridInput::changed);
        // The reason matters: a shortcut puts a cell under the keyboard at once, so abc needs no
        // click or Enter before it.
        list->setFocus(Qt::ShortcutFocusReason);
        Keyboard::type("abc");
        // The first Tab takes the text over and goes to the next row. That one is empty, so the
        // second Tab leaves for the button.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        QCOMPARE(list->rows(), QList<QStringList>{{"abc"}});
        QVERIFY(!changed.isEmpty());
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        QCOMPARE(QApplication::focusWidget()->objectName(), "cmdAddKeyword");

        // An address whose code nobody knows.
        auto* addresses = new AddressInput("vfaKojiAddress", "ASL", {{{1, 5}, {6, 254}}}, host);
        layout->addWidget(addresses);
        addresses->show();
        addresses->setFocus(Qt::TabFocusReason);
        // Here Tab on the empty code goes on to the name instead of leaving the list, or an
        // address without a known code couldn't be entered by keyboard.
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        Keyboard::type("abc");
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        QCOMPARE(addresses->rows(), (QList<QStringList>{{"", "abc"}}));
    }

    void routesComeBackAsTheyWere() {
        SampleHost host;
        for (RouteInput::Kind kind : {RouteInput::Works, RouteInput::Engagement}) {
            RouteInput input(kind, host);
            QSignalSpy changed(&input, &RouteInput::changed);
            // The stations come in forms that typing wouldn't produce, such as "No.10+5" and a
            // negative one, and the last route is wholly empty. Both kinds of input must hand all
            // of it back.
            const QList<RouteRecord> routes{
                {"11010",
                 "網走川",
                 "1",
                 {"123"},
                 {"03", "10"},
                 {{"0012", "005", "", ""}, {"-005", "003", "0001", "000"}, {"No.10+5", "000", "", ""}},
                 {}},
                {"21001", "一般国道1号", "", {}, {}, {}, {{"003", "040", "004", "000"}}},
                {}};
            input.setRoutes(routes);
            // Changing routes stores the one that was shown, so each is shown once to find out
            // whether that alters its record.
            for (int i = 0; i < routes.size(); ++i)
                input.showRoute(i);
            QCOMPARE(input.routes(), routes);
            // Filling and showing isn't editing; a signal here would mark an untouched job as
            // changed.
            QCOMPARE(changed.size(), 0);
            input.showRoute(0);
            // The stations begin in row 1 of their grid, so this is the first pair, with its
            // number and metres joined by a plus.
            QCOMPARE(grid(input, "vfaPlaceSokuten")->text(1, 1), "0012+005");
            QCOMPARE(grid(input, "vfaPlaceSokuten")->text(2, 1), "-005+003");
            QCOMPARE(grid(input, "vfaLRCode")->text(0, 2), "中州");
        }
    }

    void stationsAreTypedOverTheirCell() {
        SampleHost host;
        RouteInput input(RouteInput::Works, host);
        input.setRoutes({{}});
        show(input);
        QSignalSpy changed(&input, &RouteInput::changed);
        FlexGrid* stations = grid(input, "vfaPlaceSokuten");
        stations->setFocus();
        // The first key opens a small window over the cell, which takes the rest. The minus parts
        // number and metres as a plus would, and they are filled up to four and three digits.
        Keyboard::type("12-5\n");
        QTRY_COMPARE(stations->text(1, 1), "0012+005");
        // After the start of a pair the keyboard stands on its end.
        QCOMPARE(stations->currentColumn(), 2);
        // Four digits fill the first box, so 0013050 falls into 0013 and 050 without a sign
        // between them.
        Keyboard::type("0013050\n"); // a full box hands on
        QTRY_COMPARE(input.routes()[0].Sokuten, (QList<StationPair>{{"0012", "005", "0013", "050"}}));
        QVERIFY(!changed.isEmpty());

        // What the cell shows is what the job gets.
        stations->setCurrentCell(1, 1);
        Keyboard::type("6+");
        // The metres box still holds the old 005. Emptied while the number remains, it counts as
        // 000, in the cell and in the job alike.
        Keyboard::press(Qt::Key_Delete);
        Keyboard::type("\n");
        QTRY_COMPARE(stations->text(1, 1), "0006+000");
        QTRY_COMPARE(input.routes()[0].Sokuten, (QList<StationPair>{{"0006", "000", "0013", "050"}}));

        // Emptied in its window, a station is gone.
        stations->setCurrentCell(1, 1);
        // Enter opens the window on the old text. Both boxes are then emptied, which removes the
        // station but leaves the other end of the pair.
        Keyboard::type("\n");
        Keyboard::press(Qt::Key_Delete);
        Keyboard::type("+");
        Keyboard::press(Qt::Key_Delete);
        Keyboard::type("\n");
        QTRY_COMPARE(input.routes()[0].Sokuten, (QList<StationPair>{{"", "", "0013", "050"}}));
    }

    void stationsThatAreOnlyLookedAtStay() {
        SampleHost host;
        RouteInput input(RouteInput::Works, host);
        // Typed anew, these texts would take another form, so any writing back without a change
        // would show.
        const QList<RouteRecord> routes{{"", "", "", {}, {}, {{"No.10+5", "000", "00BP", "5.5"}}, {}}};
        input.setRoutes(routes);
        show(input);
        FlexGrid* stations = grid(input, "vfaPlaceSokuten");
        for (const int column : {1, 2}) {
            // Each end of the pair is opened and left twice, once by giving the focus back to the
            // grid and once by Enter.
            for (const bool byKey : {false, true}) {
                stations->setFocus();
                stations->setCurrentCell(1, column);
                Keyboard::type("\n");
                // Proves that the window did open and take the keyboard; otherwise the test would
                // pass without looking at anything.
                QVERIFY(!stations->hasFocus());
                byKey ? Keyboard::type("\n") : stations->setFocus(); // or by a click
                QCOMPARE(input.routes(), routes);
            }
        }
    }

    // Behind a full box, Tab finds the keyboard in the next one already.
    void stationsAreKeptInWholeMetres() {
        // Fractions of a metre are dropped: 13+05.5 gives 0013+005. In 13+055.5 the metres are
        // full before the point comes, and .5 must not end up in the next station.
        for (const auto& [keys, station] : {std::pair("13+05.5\n", "0013+005"),
                                            {"13+055.5\n", "0013+055"},
                                            {"13\t5.25\t", "0013+005"},
                                            {"0013\t055\t", "0013+055"}}) {
            SampleHost host;
            RouteInput input(RouteInput::Works, host);
            input.setRoutes({{}});
            show(input);
            FlexGrid* stations = grid(input, "vfaPlaceSokuten");
            stations->setFocus();
            Keyboard::type(keys);
            QTRY_COMPARE(stations->text(1, 1), station);
            QCOMPARE(stations->currentColumn(), 2); // the next one is typed there
        }
    }

    // They heed no hint to stay closed.
    void stationsComeFromInputMethods() {
        SampleHost host;
        RouteInput input(RouteInput::Works, host);
        input.setRoutes({{}});
        show(input);
        FlexGrid* stations = grid(input, "vfaPlaceSokuten");
        stations->setFocus();
        // A plain key opens the window first, and its digit must already stand in the box when the
        // composed text arrives.
        QTest::keyClick(stations, '1');
        QTRY_COMPARE(QApplication::focusWidget()->objectName(), "txtPalam1");
        QInputMethodEvent entered;
        // The committed text goes on behind the typed 1, so 1 and ２＋５ make 12 and 5, with
        // full-width digits and sign read like plain ones.
        entered.setCommitString("２＋５");
        QApplication::sendEvent(QApplication::focusWidget(), &entered);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QCOMPARE(stations->text(1, 1), "0012+005");
    }

    void banksAreChosenByTheirCode() {
        SampleHost host;
        RouteInput input(RouteInput::Works, host);
        input.setRoutes({{}});
        show(input);
        QSignalSpy changed(&input, &RouteInput::changed);
        FlexGrid* sides = grid(input, "vfaLRCode");
        sides->setFocus();
        // No bank has this code, so the key must not even open the editor.
        QTest::keyClick(sides, 'a');
        QVERIFY(!sides->isEditing());
        QTest::keyClick(sides, '1');
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QVERIFY(!sides->isEditing());
        // Column 1 shows the code and column 2 its name.
        QCOMPARE(sides->text(0, 1) + sides->text(0, 2), "1左岸");
        // The click puts the current cell on the name, from where an input method must also be
        // able to begin.
        QTest::mouseClick(sides->viewport(), Qt::LeftButton, {}, sides->cellRect(0, 2).center());
        QInputMethodEvent composed("１", {});
        QApplication::sendEvent(sides, &composed);
        QVERIFY(sides->isEditing() && sides->endEdit());
        // A double click on the name opens the editor in the code's column, since the name only
        // follows from the code.
        QTest::mouseDClick(sides->viewport(), Qt::LeftButton, {}, sides->cellRect(0, 2).center());
        QVERIFY(sides->isEditing() && sides->currentColumn() == 1);
        QVERIFY(sides->endEdit());
        // The cell shows 1, but the job stores it with two digits.
        QCOMPARE(input.routes()[0].LRCodes, QStringList("01"));
        QVERIFY(!changed.isEmpty());
        input.findChild<QPushButton*>("cmdAddLRCode")->click();
        // The button has opened an editor in a new row. Its entries count from 0, and the one at
        // index 2 has the code 03.
        static_cast<QComboBox*>(sides->editor())->setCurrentIndex(2);
        QVERIFY(sides->endEdit());
        QCOMPARE(input.routes()[0].LRCodes, QStringList({"01", "03"}));
        QTest::keyClick(sides, Qt::Key_Delete);
        QCOMPARE(input.routes()[0].LRCodes, QStringList("01"));
    }

    // A click on another route's tab doesn't take the focus from what is being typed.
    void typedTextsStayWithTheirRoute() {
        // Capitals show that a text went through convert() when it was stored, and not only that
        // it was kept.
        struct Host : SampleHost {
            QString convert(const QString& text, int, int) override { return text.toUpper(); }
        } host;
        RouteInput input(RouteInput::Works, host);
        input.setRoutes({{}, {}});
        show(input);
        input.findChild<QComboBox*>("cboKojiRosen")->setFocus();
        Keyboard::type("a");
        // The focus is still in the name, so no leaving of the field has stored the a. It must be
        // kept before the next route fills the same widgets, or it would be lost or land there.
        input.showRoute(1);
        QCOMPARE(input.routes(), (QList<RouteRecord>{{"", "A", "", {}, {}, {}, {}}, {}}));
        grid(input, "vfaKasenCode")->setFocus();
        Keyboard::type("1");
        // The same for a list whose cell is still being edited: the 1 belongs to the second route.
        input.showRoute(0);
        QCOMPARE(input.routes(),
                 (QList<RouteRecord>{{"", "A", "", {}, {}, {}, {}}, {"", "", "", {"1"}, {}, {}, {}}}));
    }

    // Other programs may have stored them in a form of their own.
    void onlyChangedTextsAreConverted() {
        struct Host : SampleHost {
            QString convert(const QString& text, int, int) override { return text.toUpper(); }
        } host;
        RouteInput input(RouteInput::Works, host);
        auto* name = input.findChild<QComboBox*>("cboKojiRosen");
        name->addItem("b");
        input.setRoutes({{"", "a", "", {}, {}, {}, {}}});
        show(input);
        // Enters the field and leaves it again without typing, then reads what the route has
        // stored.
        const auto passThrough = [&] {
            name->setFocus();
            grid(input, "vfaKasenCode")->setFocus();
            return input.routes()[0].Rosen;
        };
        // Had the mere visit converted the text, it would be A.
        QCOMPARE(passThrough(), "a");
        name->setFocus();
        // A word chosen from the list counts as a change like a typed one and is converted too.
        QTest::keyClick(name, Qt::Key_Down); // a word from the list
        QCOMPARE(name->currentText(), "b");
        QCOMPARE(passThrough(), "B");
    }

    void routesAreAddedAndRemoved() {
        // Agrees to whatever is asked while routes are removed.
        const Messages::Answers answers([](const Messages::Message&) { return QMessageBox::Yes; });
        SampleHost host;
        RouteInput input(RouteInput::Engagement, host);
        show(input);
        auto* add = input.findChild<QPushButton*>("cmdAddRosen");
        auto* remove = input.findChild<QPushButton*>("cmdDelRosen");
        QVERIFY(!remove->isEnabled());
        for (const char* name : {"一", "二", "三"}) {
            add->click();
            input.findChild<QLineEdit*>("txtGyomuRosen")->setText(name);
        }
        // The middle one is removed, so that the neighbours on both sides can be checked: the
        // route before it is shown next, and the one behind it moves up to index 1.
        input.showRoute(1);
        remove->click();
        QCOMPARE(input.routes().size(), 2);
        QCOMPARE(input.findChild<QLineEdit*>("txtGyomuRosen")->text(), "一");
        input.showRoute(1);
        QCOMPARE(input.findChild<QLineEdit*>("txtGyomuRosen")->text(), "三");
        remove->click();
        remove->click();
        // With the last route gone, a hint appears and the fields are locked, as there is no
        // record to type into.
        QVERIFY(input.findChild<QLabel*>("lblSuikeiInfo")->isVisible());
        QVERIFY(!input.findChild<QLineEdit*>("txtGyomuRosen")->isEnabled());

        // Three registration files of one job name its route, the last two with its code.
        for (const char* code : {"", "11001", "11001"})
            input.addRoute(code, "県道１２号");
        input.addRoute("11002", "県道１２号"); // another one
        QStringList routes;
        for (const RouteRecord& route : input.routes())
            routes << route.RosenCode;
        // The first call left the code open, and the second filled it in instead of adding a
        // route; the third found both already there. A different code under the same name does
        // make a new one.
        QCOMPARE(routes, QStringList({"11001", "11002"}));
    }

    void projectNumbers() {
        frmSelectAnkenNo picker;
        QCOMPARE(picker.AnkenNo(), ""); // the preset year alone is no number
        // The number falls into bureau 01, year 2024, office 004 and serial 0012.
        picker.setAnkenNo("0120240040012");
        QCOMPARE(picker.findChild<QComboBox*>("cboJigyosho")->currentText(),
                 "004 北奥羽土地改良調査管理事務所");
        QCOMPARE(picker.AnkenNo(), "0120240040012");
        picker.setYear("25");
        picker.setSeiriNo("7");
        // Year and serial are filled up with zeros to four digits, 25 to 0025 and 7 to 0007, while
        // bureau and office stay.
        QCOMPARE(picker.AnkenNo(), "0100250040007");
        picker.setKyokuNo("09");
        // An office belongs to its bureau, so a new bureau sets it back to 000. Year and serial
        // remain.
        QCOMPARE(picker.AnkenNo(), "0900250000007");
        QCOMPARE(picker.findChild<QComboBox*>("cboJigyosho")->count(), 7);
        picker.setAnkenNo("01-2024-004-0012");
        // A number with hyphens is refused as a whole, and the one before it stays.
        QCOMPARE(picker.AnkenNo(), "0900250000007");
        for (const char* number :
             {"0120249990012", "0820240040012"}) { // an office, a bureau that isn't listed
            // An unlisted part is kept as given, so a stored number comes back whole even if the
            // lists don't know it.
            picker.setAnkenNo(number);
            QCOMPARE(picker.AnkenNo(), number);
        }
        // The walk gets a function that builds the picker, shows it and hands it to the user, and
        // returns the faults as text, so an empty text means none.
        const QString found = FieldWalk::faults(
            [](const FieldWalk::User& user) {
                frmSelectAnkenNo opened;
                opened.show();
                user(opened);
            },
            FieldWalk::Keeps::Nothing);
        QCOMPARE(found, QString());
    }

    void tickedWorkTypesKeepTheListsOrder() {
        frmSelectChecks picker;
        // The result follows the order of the picker's own list and not that of this text, so 土木
        // comes before 電気. The other two words don't come back.
        picker.setSelectItems("電気, 機械,土木,道路");
        // Called directly, without opening the picker, and must set Edit() as a click on its
        // button would.
        picker.accept();
        QVERIFY(picker.Edit());
        QCOMPARE(picker.SelectItems(), "土木,電気");
    }

private:
    // Keyboard input needs an active window, since the focus widget is null without one. A failed
    // wait ends only this helper, not the test.
    static void show(QWidget& window) {
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
    }
    // Null if no such child exists, so a renamed box ends in a crash here and not in a failed
    // comparison.
    static QLineEdit* box(const QWidget& form, const char* name) { return form.findChild<QLineEdit*>(name); }
    static FlexGrid* grid(const QWidget& form, const char* name) { return form.findChild<FlexGrid*>(name); }
};

int main(int count, char** arguments) {
    // Takes the place of QTEST_MAIN, and its result is the exit code of the program.
    return runProgramTest<tst_RecordInputs>(count, arguments);
}

#include "tst_RecordInputs.moc"
