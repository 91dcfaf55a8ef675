/*
 * Plays a user at the font tools and checks the round trip between a text and its toolbar. A tool
 * tells by chosen which traits to change, the test applies them to its own text, and update() asks
 * for the text's traits again through the function given to the constructor. The lists are there
 * only after addLists(), and the tests reach the sizes as the second combo box of the bar. A size
 * is chosen by Return, by leaving the field, from the popup or with the arrow keys.
 */
#include "FontBar.h"
#include "Messages.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QLineEdit>
#include <QMainWindow>
#include <QSignalSpy>
#include <QTest>
#include <QTextEdit>
#include <QToolBar>
#include <QToolButton>

class tst_FontBar : public QObject {
    Q_OBJECT

private slots:
    // Each tool looks at the selected letters alone, and changes nothing else about them.
    void theToolsFollowTheSelectionAndChangeIt() {
        QMainWindow window;
        CommandBars bars(&window, FontBar::commands(), {{"FONT_COLOR", FontBar::colorCommands()}});
        QTextEdit box(&window);
        box.setPlainText("側溝据付");
        FontTraits::of(box); // an empty selection has the font in which letters would be typed
        FontBar tools(
            &bars, [&] { return std::optional(FontTraits::of(box)); }, &window);
        connect(&bars, &CommandBars::run, &tools, &FontBar::run);
        connect(&tools, &FontBar::chosen, &box, [&](const FontTraits& change) { change.applyTo(box); });
        QToolBar* bar = bars.addToolBar("フォント", "FONT_BOLD FONT_COLOR");
        tools.addLists(bar);
        const auto select = [&](int from, int to) {
            QTextCursor cursor = box.textCursor();
            cursor.setPosition(from);
            cursor.setPosition(to, QTextCursor::KeepAnchor);
            box.setTextCursor(cursor);
            // Nothing here connects the box's selection to the tools, so without this call they
            // would go on showing the former letters.
            tools.update();
        };
        auto* sizes = bar->findChildren<QComboBox*>()[1];
        const auto type = [&](const QString& size) {
            sizes->setEditText(size);
            QTest::keyClick(sizes->lineEdit(), Qt::Key_Return);
        };

        select(0, 2);
        QVERIFY(tools.run("FONT_BOLD"));
        QVERIFY(tools.run("FONT_COLOR_RED"));
        type("24");
        QVERIFY(bars.isPressed("FONT_BOLD"));
        // Red is in the low byte, unlike in a QRgb, where it would be 0xff0000.
        QCOMPARE(FontTraits::of(box).color, 0x0000ffu);

        select(0, 4); // both halves: nothing in common but the face
        QVERIFY(!bars.isPressed("FONT_BOLD"));
        // Letters 0 and 1 have 24, the others still their first size: without a common value the
        // field is empty.
        QCOMPARE(sizes->currentText(), "");
        QVERIFY(FontTraits::of(box).name);
        QVERIFY(!FontTraits::of(box).color);
        QVERIFY(tools.run("FONT_BOLD")); // mixed becomes bold
        select(2, 4);
        QVERIFY(bars.isPressed("FONT_BOLD"));
        // Making the mixed selection bold must not carry the size of the first half over to the
        // second.
        QVERIFY(sizes->currentText() != "24");

        QString told;
        // Takes the place of a message box: the text is noted and Ok answered at once, so no
        // dialog holds up the test.
        const Messages::Answers answers([&](const Messages::Message& message) {
            told = message.text;
            return QMessageBox::Ok;
        });
        type("2");
        QCOMPARE(told, "フォントサイズは 3 ～ 72 の範囲にしてください");
        // The upper limit itself is allowed.
        type("72");
        QCOMPARE(FontTraits::of(box).size, 72.0);
        // Commands that aren't about fonts are left to others: run() returns false for them.
        QVERIFY(!tools.run("EDIT_COPY"));

        select(3, 4); // the button gives the last colour again
        // Letter 3 was never coloured, so the red can come only from what the button remembers of
        // FONT_COLOR_RED.
        qobject_cast<QToolButton*>(bar->widgetForAction(bars.action("FONT_COLOR")))->click();
        QCOMPARE(FontTraits::of(box).color, 0x0000ffu);
    }

    // A choice leads back to the text, but nobody who has gone elsewhere.
    void aChoiceLeadsBack() {
        QMainWindow window;
        CommandBars bars(&window, FontBar::commands(), {});
        FontBar tools(
            &bars, [] { return std::optional(FontTraits{.size = 24.0}); }, &window);
        QToolBar* bar = bars.addToolBar("フォント", "FONT_BOLD");
        tools.addLists(bar);
        QLineEdit other(&window);
        window.show();
        window.activateWindow();
        // Focus moves only in an active window, and the choices below hang on focus.
        QVERIFY(QTest::qWaitForWindowActive(&window));
        QSignalSpy left(&tools, &FontBar::listLeft), chosen(&tools, &FontBar::chosen);
        auto* sizes = bar->findChildren<QComboBox*>()[1];
        tools.update();
        QCOMPARE(sizes->currentText(), "24");
        for (const double size : {12., 13.}) { // the list has only one of them
            sizes->setFocus();
            sizes->lineEdit()->selectAll();
            QTest::keyClicks(sizes, QString::number(size));
            other.setFocus();
            // takeLast() removes the signal it returns, so the next line proves that leaving the
            // field chose the size once, not twice.
            QCOMPARE(chosen.takeLast()[0].value<FontTraits>().size, size);
            QVERIFY(chosen.isEmpty());
        }
        QCOMPARE(left.size(), 0);
        sizes->setFocus();
        sizes->showPopup();
        QTest::keyClick(sizes->view(), Qt::Key_Down);
        QTest::keyClick(sizes->view(), Qt::Key_Return);
        // Picking from the popup ends the visit to the list, so here the way back to the text is
        // asked for, once.
        QCOMPARE(left.size(), 1);
    }

    // And not from what another text had.
    void theArrowKeysGoOnFromTheShownSize() {
        QMainWindow window;
        CommandBars bars(&window, FontBar::commands(), {});
        FontTraits text;
        FontBar tools(
            &bars, [&] { return std::optional(text); }, &window);
        connect(&tools, &FontBar::chosen, this, [&](const FontTraits& change) { text = change; });
        QToolBar* bar = bars.addToolBar("フォント", "FONT_BOLD");
        tools.addLists(bar);
        auto* sizes = bar->findChildren<QComboBox*>()[1];
        // After Down from 20 the list stands on the entry below 20. When the text then has 10,
        // update() must move the list's current entry as well as the shown text, or Down would go
        // on from the old place.
        for (const double size : {20., 10., 12.}) {
            text.size = size;
            tools.update();
            QTest::keyClick(sizes, Qt::Key_Down);
            QCOMPARE(text.size, sizes->itemText(sizes->findText(QString::number(size)) + 1).toDouble());
        }
    }
};

QTEST_MAIN(tst_FontBar)
#include "tst_FontBar.moc"
