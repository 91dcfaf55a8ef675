// The road from a job to its printed labels, and labels that a user draws.
#include "CPrintPositions.h"
#include "Failure.h"
#include "FlexGrid.h"
#include "LabelDesigner.h"
#include "basRegCtrlEx.h"

#include <QComboBox>
#include <QDropEvent>
#include <QFileDialog>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QMimeData>
#include <QProcess>
#include <QSignalSpy>
#include <QTabWidget>
#include <QToolBar>

// Uses the label designer as a person would, with commands, typed text, mouse strokes and drops,
// and judges the outcome chiefly by the style file in the job's folder and the texts of the
// messages. Each test builds its own LabelDesigner with its own job, while registered print
// positions hold for all jobs. Answers to a dialog are armed with whenOpen before the command that
// opens it, since the command returns only when the dialog is done. Edits reach the file when they
// are saved, so a test saves before it reads them back. Places on the canvas are pixels; in the
// file they are 15 times as large.
class tst_LabelDesigner : public QObject {
    Q_OBJECT

private slots:
    // Three discs and a virus definition typed in, then printed.
    void printsTheLabelsOfAJob() {
        // The texts typed here are followed through three places: the printed pages, the style
        // file and, for the virus software, the application's settings.
        LabelDesigner user;
        user.open();
        LabelDesigner::whenOpen("frmKojiInfo", [](QWidget& dialog) {
            QCOMPARE(dialog.findChild<QLineEdit*>("txtKojiName")->text(), "○○川護岸工事");
            dialog.findChild<QLineEdit*>("txtPage")->setText("3");
            dialog.findChild<QLineEdit*>("txtVirusDef")->setText("2026.12.31");
            dialog.findChild<QLineEdit*>("txtVirusSoft")->setText("Scanner 7");
            QMetaObject::invokeMethod(&dialog, "accept");
        });
        LabelDesigner::run("IDM_MNUTOOLKOJI");
        // A layout that is closed without saving takes nothing else with it. The next one isn't asked about.
        user.answer = QMessageBox::No;
        // The first round closes a layout with unsaved changes and is asked once; the second
        // closes the one just opened, which has none. So told holds 1 message after two closings.
        // Each closing brings up the list of layouts, where cmdEdit takes the entry that is
        // already current.
        for (int i = 0; i < 2; ++i) {
            LabelDesigner::whenOpen("frmSelectLayout",
                                    [](QWidget& dialog) { LabelDesigner::click(dialog, "cmdEdit"); });
            LabelDesigner::run("IDM_MNUFILECLOSE");
        }
        QCOMPARE(user.told.size(), 1);

        const QString pdf = user.job.folder() + "/label.pdf";
        // Printing leads through several dialogs in a row, so a repeating timer accepts whichever
        // is in front, where whenOpen would serve a single one.
        QTimer prints;
        connect(&prints, &QTimer::timeout, this, [&] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            // The path has to be in the field before the dialog is accepted just below, or the
            // file dialog would have no name to return.
            if (qobject_cast<QFileDialog*>(dialog))
                dialog->findChild<QLineEdit*>("fileNameEdit")->setText(pdf);
            if (dialog) QMetaObject::invokeMethod(dialog, "accept");
        });
        prints.start(50);
        LabelDesigner::run("IDM_MNUFILEPRINT");
        QTRY_VERIFY(QFile::exists(pdf));
        // Stopped before the test goes on, as it would accept every later dialog too.
        prints.stop();
        QProcess reader;
        reader.start("pdftotext", {"-layout", pdf, "-"});
        QVERIFY(reader.waitForFinished());
        const QStringList pages = QString::fromUtf8(reader.readAllStandardOutput()).split('\f');
        QCOMPARE(pages.size(), 4); // a form feed ends each
        for (int page = 1; page <= 3; ++page) {
            QString text = pages[page - 1];
            // With -layout, pdftotext sets blanks to imitate the columns of the page, so all are
            // taken out before comparing. That is why "Scanner 7" is looked for as "Scanner7".
            text.remove(' ');
            for (const QString& part : {QString("%1／3").arg(page), QString("○○川護岸工事"),
                                        QString("0012345"), QString("2026.12.31"), QString("Scanner7")})
                QVERIFY2(text.contains(part), qPrintable(part + '\n' + text));
        }

        // Has to listen before the closing starts, to count how often the end is announced.
        QSignalSpy ended(user.designer.get(), &LXLABEL8::CDesign::AppTerminate);
        // Emptying the layout makes an unsaved change, so that Close has something to ask about.
        // Cancel must keep the designer open and make Close return false; Yes saves and lets it
        // end, with AppTerminate sent once.
        LabelDesigner::run("IDM_MNUEDITALL");
        LabelDesigner::run("IDM_MNUEDITDEL");
        user.answer = QMessageBox::Cancel;
        QVERIFY(!user.designer->Close());
        user.answer = QMessageBox::Yes;
        QVERIFY(user.designer->Close());
        QTRY_COMPARE(ended.size(), 1);
        // The date typed at the start was declined with the first layout, yet it belongs to the
        // texts of the job and is saved with the later one.
        QCOMPARE(user.file().data.VirusDef, "2026.12.31");
        QCOMPARE(basRegCtrlEx::GetAppSettingText("Label\\VirusSoft", "SoftName"), "Scanner 7");
    }

    // What the user changed on the label stays; all else follows the record.
    void followsTheJob() {
        LabelDesigner user;
        user.open();
        // Arms the answer first and then opens the dialog. It returns when the dialog has been
        // accepted, so change may hold the caller's variables by reference.
        const auto edit = [](const std::function<void(QWidget&)>& change) {
            LabelDesigner::whenOpen("frmKojiInfo", [=](QWidget& dialog) {
                change(dialog);
                QMetaObject::invokeMethod(&dialog, "accept");
            });
            LabelDesigner::run("IDM_MNUTOOLKOJI");
        };
        LabelDesigner::whenOpen("frmKojiInfo",
                                [](QWidget& dialog) { // as it opens, with its first field selected
                                    auto* year = dialog.findChild<QComboBox*>("cboKojiNendo");
                                    year->lineEdit()->selectAll();
                                    QTest::keyClick(year->lineEdit(), Qt::Key_Return);
                                    // Return may already have accepted the dialog, so it is
                                    // accepted here only if it is still up.
                                    if (dialog.isVisible()) QMetaObject::invokeMethod(&dialog, "accept");
                                });
        LabelDesigner::run("IDM_MNUTOOLKOJI");
        // Accepting unchanged fields must not count as a change: closing asks nothing, and no
        // style file appears in the job.
        QVERIFY(user.designer->Close()); // nothing was changed
        QCOMPARE(user.told, QStringList());
        QVERIFY(!QFile::exists(user.path())); // who looks in April and prints in March has March on his discs
        user.open();
        // From here on the number is the user's own, while the name and the company stay untouched
        // and go on following the record.
        edit([](QWidget& dialog) { dialog.findChild<QLineEdit*>("txtKojiNo")->setText("A-1"); });
        // Changes the record behind the designer's back. The new number 99 now disagrees with the
        // typed A-1; the other two fields have nothing typed against them.
        user.job.database().execute(
            "UPDATE tManageInfo SET KojiName = '𠮷野川改修工事', KojiNo = '99', CompName = '見本建設'");
        user.job.database().insert("tManageAddr", {{"AddrCode", "13101"}, {"Addr", "千代田区"}, {"vno", 1}});
        // Has no AddrCode on purpose: it is expected to come out with the 13101 of the entry
        // before it.
        user.job.database().insert("tManageAddr", {{"Addr", "千代田区丸の内"}, {"vno", 2}});
        QString told; // by the preview, which has the record as it is now
        LabelDesigner::whenOpen("", [&](QWidget& preview) {
            // The note may come a little after the window, so it is looked for repeatedly. If it
            // never comes, told stays empty and the check after the preview fails.
            const auto isTold = [&] {
                for (const QLabel* label : preview.findChildren<QLabel*>())
                    if (label->text().contains("工事情報と異なります")) told = label->text();
                return !told.isEmpty();
            };
            (void)QTest::qWaitFor(isTold);
            preview.close();
        });
        LabelDesigner::run("IDM_MNUFILEPREV");
        // The line names the typed value first and the record's value in brackets.
        QVERIFY2(told.endsWith("\n　「A-1」（工事情報では「99」）"), qPrintable(told));
        user.reopen(); // and saved, as the question is answered
        // After reopening, the typed number is still there, and the two untouched fields show what
        // the record was changed to.
        edit([](QWidget& dialog) {
            QCOMPARE(dialog.findChild<QLineEdit*>("txtKojiNo")->text(), "A-1");
            QCOMPARE(dialog.findChild<QLineEdit*>("txtKojiName")->text(),
                     "𠮷野川改修工事"); // though no style file can spell it
            QCOMPARE(dialog.findChild<QLineEdit*>("txtCompName")->text(), "見本建設");
        });
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        // The first entry is checked by its name, the second by the code that it took over.
        QCOMPARE(user.file().data.KojiAddress.List.at(0).Name, "千代田区");
        QCOMPARE(user.file().data.KojiAddress.List.at(1).Code, "13101"); // the one above goes on
        QCOMPARE(user.told.filter("保存できません"), QStringList());
    }

    // A disc that is made anew has the day on which that is done, unless somebody typed another.
    void followsTheCalendar() {
        LabelDesigner user;
        // Starts from the shipped labels and stores them in the job before the designer opens, so
        // that it reads these two dates from the file.
        LabelStyle style = user.file();
        // The two dates differ in their flag: with true the date gives way to today's when the
        // layout is saved, with false it counts as typed and stays 20261102.
        style.data.CreateDate = {"20261101", true};
        style.data.CheckDate = {"20261102", false};
        user.store(style);
        user.open();
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        const LabelData saved = user.file().data;
        QCOMPARE(saved.CreateDate, (LinkedText{QDate::currentDate().toString("yyyyMMdd"), true}));
        QCOMPARE(saved.CheckDate, style.data.CheckDate);
    }

    // Labels show single addresses, so each has its code.
    void takesAddresses() {
        LabelDesigner user;
        user.open();
        LabelDesigner::whenOpen("frmKojiInfo", [](QWidget& dialog) {
            auto* addresses = dialog.findChild<FlexGrid*>("vfaKojiAddress");
            addresses->setCurrentCell(0, 0);
            // The first key opens the cell's editor and is its first character; the rest goes to
            // the editor itself. Together they make 13101, which Return enters.
            QTest::keyClicks(addresses, "1");
            QVERIFY(addresses->isEditing());
            QTest::keyClicks(addresses->editor(), "3101");
            QTest::keyClick(addresses->editor(), Qt::Key_Return);
            for (int i = 0; i < 2; ++i) { // the second time it is there
                // The empty name would fit frmKojiInfo as well, but the click below opens the
                // picker before the timer gets a chance to fire, so the picker is the window in
                // front.
                LabelDesigner::whenOpen("", [](QWidget& picker) {
                    // These two rows lead to 東京都 and 千代田区, as the name checked at the end shows.
                    picker.findChild<QListWidget*>("lstData1")->setCurrentRow(12);
                    picker.findChild<QListWidget*>("lstData2")->setCurrentRow(1);
                    LabelDesigner::click(picker, "cmdAdd");
                    LabelDesigner::click(picker, "cmdClose");
                });
                LabelDesigner::click(dialog, "cmdAddAddress");
            }
            addresses->setCurrentCell(0, 0);
            // Takes out the row at the top. After the typed row, the two picks and this deletion a
            // single address is left, so the second pick cannot have added another.
            QTest::keyClick(addresses, Qt::Key_Delete);
            QMetaObject::invokeMethod(&dialog, "accept");
        });
        LabelDesigner::run("IDM_MNUTOOLKOJI");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        const auto addresses = user.file().data.KojiAddress.List;
        QCOMPARE(addresses.size(), 1);
        QCOMPARE(addresses[0].Code, "13101");
        QCOMPARE(addresses[0].Name, "東京都千代田区");
    }

    // A size counts when its list is left, or a tool is used. New texts are written like the one that was
    // selected last.
    void keepsTheFontOfTheLastText() {
        LabelDesigner user;
        user.open();
        LabelDesigner::window()->activateWindow();
        // Sizes are taken over when the focus moves, and widgets get the focus only in an active
        // window.
        QVERIFY(QTest::qWaitForWindowActive(LabelDesigner::window()));
        LabelDesigner::run("IDM_MNUEDITALL");
        LabelDesigner::run("IDM_MNUEDITDEL");
        // Draws a label 30 pixels wide and high at height 60. The calls use 40, 100, 160 and 220,
        // so the labels don't touch and one can be clicked without hitting another.
        const auto draw = [](int x) {
            LabelDesigner::run("IDM_MNUINSCTRL1");
            LabelDesigner::drag({x, 60}, {x + 30, 90});
        };
        const auto type = [](const QString& size, bool leaves = true) {
            for (auto* list : LabelDesigner::window()->findChildren<QComboBox*>()) {
                // The size list is told from the other lists in the window by its tooltip.
                if (list->toolTip() != "フォントサイズ") continue;
                list->lineEdit()->setFocus();
                list->lineEdit()->selectAll();
                QTest::keyClicks(list->lineEdit(), size);
            }
            // Moving the focus to the canvas is what leaves the list. Without it the typed size is
            // still waiting.
            if (leaves) LabelDesigner::canvas()->setFocus();
        };
        draw(40);
        type("20");
        draw(100);
        type("9");
        // No number, so it brings the one message that is expected and leaves the second label at
        // 9.
        type("x");
        // The point (55, 75) is the middle of the first label, which spans 40 to 70 and 60 to 90.
        // It becomes the selected one, so the next label takes its size of 20 and not the 9 typed
        // last.
        QTest::mouseClick(LabelDesigner::canvas(), Qt::LeftButton, {}, {55, 75});
        draw(160);
        draw(220);
        type("30", false);
        // The size 30 is still in the list when this tool is used, and using it has to apply the
        // size first. Triggering the action leaves the focus where it is, so nothing else could
        // have done it.
        LabelDesigner::window()->findChild<CommandBars*>()->action("FONT_COLOR")->trigger();
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QList<double> sizes;
        const LabelStyle drawn = user.file();
        for (const CLabelPrintStyle& label : drawn.sheets.at(0).DPages.at(0).Labels)
            sizes << label.Font.Size;
        // In the order drawn: 20 typed, 9 typed, 20 taken from the first label, and 30 typed over
        // the 20 that the fourth began with.
        QCOMPARE(sizes, QList<double>({20, 9, 20, 30}));
        QCOMPARE(user.told, QStringList("数値を入力してください。"));

        // The way the buttons are shown isn't part of the labels; it has to outlast closing and
        // opening the designer.
        LabelDesigner::window()->findChild<CommandBars*>()->action("IDM_MNUVIEWTLBC")->trigger();
        user.reopen();
        QCOMPARE(LabelDesigner::window()->findChild<QToolBar*>()->toolButtonStyle(),
                 Qt::ToolButtonTextBesideIcon);
    }

    // Draws one object with each of six tools on an emptied layout and checks what the file holds
    // of it, then does the same for a pasted copy and for its undoing.
    void keepsWhatIsDrawn() {
        LabelDesigner user;
        user.open();
        LabelDesigner::run("IDM_MNUEDITALL");
        LabelDesigner::run("IDM_MNUEDITDEL");
        int x = 40;
        for (const char* tool : {"1", "2", "3", "4", "7", "8"}) {
            LabelDesigner::run(QString("IDM_MNUINSCTRL") + tool);
            const QPoint from(x, 60);
            LabelDesigner::drag(from, from + QPoint(30, 24));
            // The objects are 30 wide and begin 60 apart, which leaves 30 pixels between
            // neighbours.
            x += 60;
        }
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        const LabelPage drawn = user.file().sheets.at(0).DPages.at(0);
        QCOMPARE(drawn.Labels.size(), 1);
        QCOMPARE(drawn.Labels[0].Text, "ラベル0");
        QCOMPARE(drawn.Datas.at(0).StartRow, 1);
        // The drag went 24 pixels down, which is 360 in the file. Y1 is where it began, so the
        // difference is negative: the direction of the line is kept.
        QCOMPARE(drawn.Lines.at(0).Y1 - drawn.Lines[0].Y2, -24 * 15);
        QCOMPARE(drawn.Squares.at(0).Pattern, 1);
        QCOMPARE(drawn.Pics.size(), 1);
        // An arc's width isn't free but follows from its radius.
        QCOMPARE(drawn.Cirs.at(0).Width(), 2 * drawn.Cirs[0].rd);

        // A copy keeps everything; undo takes it away again.
        LabelDesigner::run("IDM_MNUEDITALL");
        LabelDesigner::run("IDM_MNUEDITCOPY");
        LabelDesigner::run("IDM_MNUEDITPASTE");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        const LabelPage copied = user.file().sheets.at(0).DPages.at(0);
        QCOMPARE(copied.Labels.size(), 2);
        QCOMPARE(copied.Labels[1].Text, "ラベル0");
        QCOMPARE(copied.Cirs.size(), 2);
        // One undo has to take back the whole paste, all kinds together. The page is compared as a
        // whole, so an object left behind or changed on the way would show.
        LabelDesigner::run("IDM_MNUEDITUNDO");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(user.file().sheets.at(0).DPages.at(0), drawn);
        QCOMPARE(user.told, QStringList());
    }

    // A typed place or size goes to what has it: lines have ends, and only arcs a radius.
    void takesTypedPlaces() {
        LabelDesigner user;
        user.open();
        LabelDesigner::run("IDM_MNUEDITALL");
        LabelDesigner::run("IDM_MNUEDITDEL");
        // Makes one label, one line and one arc. They start at 40, 120 and 320 pixels both ways,
        // so they lie apart on a diagonal.
        for (const int tool : {1, 3, 8}) {
            LabelDesigner::run(QString("IDM_MNUINSCTRL%1").arg(tool));
            const QPoint from(40 * tool, 40 * tool);
            LabelDesigner::drag(from, from + QPoint(30, 20));
        }
        // Each check goes through the file: it saves and reads the page anew, so what is compared
        // is what a later session would find.
        const auto saved = [&] {
            LabelDesigner::run("IDM_MNUFILEOVWRITE");
            return user.file().sheets.at(0).DPages.at(0);
        };
        const LabelPage drawn = saved();
        LabelDesigner::run("IDM_MNUEDITALL"); // the label is the current one
        auto* left = LabelDesigner::window()->findChild<QLineEdit*>("IDM_MNUCTRLX");
        // Types without Return. The text has to be taken over by the save that follows.
        const auto type = [&](const QString& text) {
            left->selectAll();
            QTest::keyClicks(left, text);
        };
        type("3");
        const LabelPage moved = saved();
        // Places are typed in centimetres, at 567 units each: 3 × 567 = 1701. Label and arc both
        // move there, while the line has two ends instead of a left edge and stays as drawn.
        QCOMPARE(moved.Labels[0].Left, 1701);
        QCOMPARE(moved.Cirs[0].Left, 1701);
        QCOMPARE(moved.Lines, drawn.Lines);
        // Out of range, so it is refused with a message and the page stays as it was. takeLast
        // removes that message, so the count at the end starts from none.
        type("99");
        QCOMPARE(saved(), moved);
        QVERIFY(user.told.takeLast().contains("適切な値"));

        LabelDesigner::run("IDM_MNUVIEWPRO");
        auto* grid = LabelDesigner::window()->findChild<FlexGrid*>("faProperty");
        const auto edit = [&](const QString& caption, const QString& text) {
            // Rows are found by their caption, as they differ with the kind of object shown.
            for (int row = 0; row < grid->rowCount(); ++row)
                if (grid->text(row, 0) == caption) grid->setCurrentCell(row, 1);
            // Sends the text whole in one key event with no key of its own, so that full-width
            // characters can be given too. Some rows open no editor for it, hence the question
            // before Return.
            QTest::sendKeyEvent(QTest::Click, grid, Qt::Key_unknown, text, Qt::NoModifier);
            if (grid->isEditing()) QTest::keyClick(grid->editor(), Qt::Key_Return);
        };
        // The leftmost point of the arc: its left edge, one radius below its top. Divided by 15 it
        // is a place on the canvas.
        const QPoint onArc = QPoint(moved.Cirs[0].Left, moved.Cirs[0].Top + moved.Cirs[0].rd) / 15;
        for (int i = 0; i < 2; ++i) // out of the selection, and in again as the current one
            QTest::mouseClick(LabelDesigner::canvas(), Qt::LeftButton, Qt::ShiftModifier, onArc);
        QTRY_COMPARE(grid->window()->windowTitle(), "円弧のプロパティ");
        edit("半径(cm)", "１"); // as an input method gives it
        const LabelPage sized = saved();
        // The full-width １ is read as 1 cm, which is 567. Label and line are selected too but have
        // no radius, so they must come out unchanged.
        QCOMPARE(sized.Cirs[0].rd, 567);
        QCOMPARE(sized.Labels, moved.Labels);
        QCOMPARE(sized.Lines, drawn.Lines);
        edit("開始角(度)", "−９０");
        // The angle is typed in degrees and kept in radians with two decimals: −90° is −1.5708,
        // stored as −1.57.
        QCOMPARE(saved().Cirs[0].StAn, -1.57f);
        edit("線の色", "1"); // a colour goes to all kinds
        const LabelPage red = saved();
        QCOMPARE(red.Cirs[0].BorderColor, 255);
        QCOMPARE(red.Lines[0].BorderColor, 255);
        QCOMPARE(red.Labels[0].BorderColor, 255);

        // Nothing is drawn at this corner, so the click clears the selection and the grid turns to
        // the sheet.
        QTest::mouseClick(LabelDesigner::canvas(), Qt::LeftButton, {}, {5, 5});
        QTRY_COMPARE(grid->window()->windowTitle(), "シートのプロパティ");
        // The number of pages is shown but can't be changed here; trying to brings the only
        // message left in the list.
        edit("ページ数", "2");
        QCOMPARE(user.told.size(), 1);
        QVERIFY(user.told.first().contains("参照専用"));
    }

    // A table from a spreadsheet: its lines, and a label in each cell.
    void takesDroppedTables() {
        LabelDesigner user;
        // Uses the second layout, so the file is read at sheet 1 before and after.
        user.open(1);
        const LabelPage before = user.file().sheets.at(1).DPages.at(0);
        QMimeData table, file;
        table.setText("枚数\t内容\r\n1\t写真\r\n2");        // without a last line end
        file.setUrls({QUrl::fromLocalFile("/写真/1.jpg")}); // which is no table
        // Each is offered as a drag first, as a real drop would be. The picture's address must add
        // nothing, so the sums below count the table alone.
        for (const QMimeData* data : {&table, &file}) {
            QDragEnterEvent enter({20, 20}, Qt::CopyAction, data, Qt::LeftButton, {});
            QApplication::sendEvent(LabelDesigner::canvas(), &enter);
            QDropEvent drop(QPointF(20, 20), Qt::CopyAction, data, Qt::LeftButton, {});
            QApplication::sendEvent(LabelDesigner::canvas(), &drop);
        }
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        const LabelPage after = user.file().sheets.at(1).DPages.at(0);
        // Three rows of two columns need 3 upright and 4 level lines. There are 6 labels, as the
        // last row gets one for its missing second cell too.
        QCOMPARE(after.Lines.size(), before.Lines.size() + 3 + 4);
        QCOMPARE(after.Labels.size(), before.Labels.size() + 6);
        // Labels are added row by row: 枚数, 内容, 1, 写真, so the fourth new one, at offset 3, is 写真.
        QCOMPARE(after.Labels.at(before.Labels.size() + 3).Text, "写真");
    }

    // The order holds within a kind, in the file, too.
    void bringsToTheFront() {
        LabelDesigner user;
        user.open();
        // A copy from before the change, which first refers to for the rest of the test, however
        // the file is rearranged.
        const QList<CLabelPrintStyle> before = user.file().sheets.at(0).DPages.at(0).Labels;
        const CLabelPrintStyle& first = before[1];
        // Four pixels inside the corner, 60 in the file's units, so that the click hits the label
        // and not its edge.
        const QPoint place(first.Left + 60, first.Top + 60);
        QTest::mouseClick(LabelDesigner::canvas(), Qt::LeftButton, {}, place / 15);
        LabelDesigner::run("IDM_MNUORDERFRONT");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        // In the file the last label of the list is the one in front. It is compared whole, so the
        // move must change its place and nothing else in it.
        QCOMPARE(user.file().sheets.at(0).DPages.at(0).Labels.last(), first);
        // The label is still selected, so it goes from the last place to the first without another
        // click.
        LabelDesigner::run("IDM_MNUORDERBACK");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(user.file().sheets.at(0).DPages.at(0).Labels.first(), first);
    }

    // What the user didn't want to save isn't saved with the next layout. Typed texts stay for printing.
    void forgetsDeclinedChanges() {
        LabelDesigner user;
        const LabelStyle before = user.file();
        user.open();
        LabelDesigner::whenOpen("frmKojiInfo", [](QWidget& dialog) {
            dialog.findChild<QLineEdit*>("txtVirusDef")->setText("2026.12.31");
            QMetaObject::invokeMethod(&dialog, "accept");
        });
        LabelDesigner::run("IDM_MNUTOOLKOJI");
        // Empties the open layout, closes it with the given answer to the question about saving,
        // and goes on with the third layout of the list. The choice is armed before the closing,
        // which brings the list up.
        const auto emptyAndClose = [&](QMessageBox::StandardButton answer) {
            LabelDesigner::run("IDM_MNUEDITALL");
            LabelDesigner::run("IDM_MNUEDITDEL");
            user.answer = answer;
            LabelDesigner::whenOpen("frmSelectLayout", [](QWidget& dialog) {
                auto* list = dialog.findChild<QTreeWidget*>();
                list->setCurrentItem(list->topLevelItem(2));
                LabelDesigner::click(dialog, "cmdEdit");
            });
            LabelDesigner::run("IDM_MNUFILECLOSE");
        };
        // Empties the first layout and declines. The second call then empties the third and
        // accepts, so the file may show the one change but not the other.
        emptyAndClose(QMessageBox::No);
        QVERIFY(!QFile::exists(user.path()));
        emptyAndClose(QMessageBox::Yes);
        const LabelStyle saved = user.file();
        QCOMPARE(saved.sheets[0].DPages, before.sheets[0].DPages);
        QCOMPARE(saved.sheets[2].DPages[0].Labels.size(), 0);
        // The text typed while the first layout was open wasn't lost with its declined changes; it
        // is saved with the third.
        QCOMPARE(saved.data.VirusDef, "2026.12.31");
        QCOMPARE(user.told.size(), 2);
        // Each question starts with the name of the layout that was being closed.
        QVERIFY(user.told[0].startsWith(before.sheets[0].Name));
        QVERIFY(user.told[1].startsWith(before.sheets[2].Name + "は"));
    }

    // Somebody else renames a layout and saves, while this user empties another.
    void asksWhoseChangesHold() {
        for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
            // Built anew for each answer, so that the second round starts from an unsaved job
            // again.
            LabelDesigner user;
            user.open();
            LabelStyle theirs = user.file();
            theirs.sheets[2].Name = "事務所用";
            // Written past the open designer, which still holds the labels as it read them before.
            user.store(theirs);
            const auto emptyAndSave = [] {
                LabelDesigner::run("IDM_MNUEDITALL");
                LabelDesigner::run("IDM_MNUEDITDEL");
                LabelDesigner::run("IDM_MNUFILEOVWRITE");
            };
            user.answer = answer;
            emptyAndSave();
            QCOMPARE(user.told.size(), 1);
            const bool areTheirs = answer == QMessageBox::No;
            // With No the renamed layout stays and the first one keeps its labels; with Yes this
            // user's state replaces the file, so the new name is gone and the labels are empty. It
            // is one or the other, not a mixture.
            QCOMPARE(user.file().sheets[2].Name == "事務所用", areTheirs);
            QCOMPARE(user.file().sheets[0].DPages[0].Labels.isEmpty(), !areTheirs);
            // Saving again must not ask again. After No the designer works on the other user's
            // state, so emptying now keeps the new name; after Yes the name stays lost.
            emptyAndSave(); // the work goes on from there
            QCOMPARE(user.told.size(), 1);
            QCOMPARE(user.file().sheets[2].Name == "事務所用", areTheirs);
            QVERIFY(user.file().sheets[0].DPages[0].Labels.isEmpty());
        }
    }

    // The job's style folder is a link to a folder elsewhere. Saving has to report that and leave
    // the folder behind the link empty.
    void writesThroughNoLink() {
        LabelDesigner user;
        const QTemporaryDir outside;
        QVERIFY(QFile::link(outside.path(), user.job.folder() + "/style"));
        user.open();
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(user.told.size(), 2);
        QVERIFY(QDir(outside.path()).isEmpty());
    }

    // An offset that is typed and typed back leaves the label with its position.
    void staysWithItsPosition() {
        LabelDesigner user;
        user.open();
        // Notes whether the offset can be registered: once when the preview opens and once after
        // each entry. An empty string types back the value found at the start. The labels are then
        // saved, so that the caller can look at the position's name.
        const auto type = [](const QStringList& offsets) {
            QList<bool> canRegister;
            LabelDesigner::whenOpen("", [&](QWidget& preview) {
                (void)QTest::qWaitFor([&] { return preview.isActiveWindow(); });
                auto* down = preview.findChild<QLineEdit*>("txtMargin0");
                const auto look = [&] {
                    canRegister << preview.findChild<QWidget*>("cmdSetPosi")->isEnabled();
                };
                look();
                const QString before = down->text();
                for (const QString& offset : offsets) {
                    down->setFocus();
                    down->selectAll();
                    QTest::keyClicks(down, offset.isEmpty() ? before : offset);
                    // Moving to the other field ends the entry; until then the typed offset need
                    // not count.
                    preview.findChild<QLineEdit*>("txtMargin1")->setFocus();
                    look();
                }
                preview.close();
            });
            LabelDesigner::run("IDM_MNUFILEPREV");
            LabelDesigner::run("IDM_MNUFILEOVWRITE");
            return canRegister;
        };
        // At first there is nothing to register, then 5 differs from the position, then the old
        // value is back. The name must be kept through all that.
        QCOMPARE(type({"5", ""}), QList<bool>({false, true, false}));
        QCOMPARE(user.file().sheets[0].PosName, CPrintPosition::Standard);
        LabelDesigner::whenOpen("", [](QWidget& options) {
            (void)QTest::qWaitFor([&] { return options.isActiveWindow(); });
            options.findChild<QTabWidget*>("tabOpt")->setCurrentIndex(1);
            auto* down = options.findChild<QLineEdit*>("txtMargin0");
            // The same there and back in the options: 9 first, then the text that the field showed
            // before. The list is built before the first is typed, so it holds the old text.
            for (const QString& offset : {QString("9"), down->text()}) {
                down->setFocus();
                down->selectAll();
                QTest::keyClicks(down, offset);
                options.findChild<QLineEdit*>("txtMargin1")->setFocus();
            }
            QMetaObject::invokeMethod(&options, "accept");
        });
        LabelDesigner::run("IDM_MNUTOOLOPT");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(user.file().sheets[0].PosName, CPrintPosition::Standard);
        // This time the 5 stays, so the labels no longer match their position and are saved
        // without its name.
        QCOMPARE(type({"5"}), QList<bool>({false, true}));
        QCOMPARE(user.file().sheets[0].PosName, "");
        QCOMPARE(type({}), QList<bool>({true})); // the numbers aren't the position's
        user.reopen();
        // The offset is still there after reopening, but with no name in the file there is no
        // position to register it for.
        QCOMPARE(type({}), QList<bool>({false})); // whose they are isn't known any more
        LabelDesigner::whenOpen("", [](QWidget& preview) {
            auto* list = preview.findChild<QComboBox*>("cboPrtposi");
            QCOMPARE(list->currentIndex(), -1);
            list->setCurrentIndex(0);
            // Setting the index from code doesn't make Qt send activated, which a user's choice
            // would, so it is sent by hand.
            emit list->activated(0);
            // Choosing a position leaves the 5 that the labels have, and as there is now a
            // position to receive it, registering is possible again.
            QCOMPARE(preview.findChild<QLineEdit*>("txtMargin0")->text(), "5.000");
            QVERIFY(preview.findChild<QWidget*>("cmdSetPosi")->isEnabled());
            preview.close();
        });
        LabelDesigner::run("IDM_MNUFILEPREV");
    }

    // Return in the dialog's first text field has to accept the dialog.
    void pressesOkOnEnter() {
        LabelDesigner user;
        user.open();
        // Starts as true, so the test also fails if the dialog never comes.
        bool isOpen = true;
        LabelDesigner::whenOpen("frmPictureProperty", [&](QWidget& dialog) {
            QTest::keyClick(dialog.findChild<QLineEdit*>(), Qt::Key_Return);
            isOpen = dialog.isVisible();
            // Ends the dialog even if Return didn't, as the command below would otherwise wait for
            // ever.
            dialog.close();
        });
        LabelDesigner::run("IDM_MNUFMTPIC");
        QVERIFY(!isOpen);
    }

    // Typed in the preview and registered, an offset holds for all jobs.
    void registersAPosition() {
        LabelDesigner user;
        user.open();
        user.answer = QMessageBox::Ok;
        QString typed;
        LabelDesigner::whenOpen("", [&typed](QWidget& preview) {
            (void)QTest::qWaitFor([&] { return preview.isActiveWindow(); });
            const auto type = [&](const char* name, const QString& text) {
                auto* box = preview.findChild<QLineEdit*>(name);
                box->setFocus();
                box->selectAll();
                QTest::keyClicks(box, text);
                return box;
            };
            const QLineEdit* left = type("txtMargin1", "0.3");
            preview.findChild<CommandBars*>()->click("ZoomIn"); // shows it at the new place
            QTest::qWait(1);
            // Read after the zoom: the 0.3 has been taken over by then and is shown with three
            // decimals, as 0.300.
            typed = left->text();
            type("txtMargin0", "0.1");
            QTest::mouseClick(preview.findChild<QWidget*>("cmdSetPosi"), Qt::LeftButton);
            preview.close();
        });
        LabelDesigner::run("IDM_MNUFILEPREV");
        QCOMPARE(typed, "0.300");
        // The preview takes centimetres: 0.3 × 567 = 170.1 gives 170 across, from txtMargin1, and
        // 0.1 × 567 = 56.7 gives 57 down, from txtMargin0.
        QCOMPARE(CPrintPositions::read().marginOf(user.file().sheets.at(0)), QPoint(170, 57));
        user.answer = QMessageBox::Yes;
        QVERIFY(user.designer->Close());
        QCOMPARE(user.told.size(), 1); // the labels themselves are as they were
    }

    // Labels are printed where they were, whatever happens to the name of their position.
    void followsItsPosition() {
        CPrintPositions{{CPrintPosition::Standard, {}}, {"トレイ2", {850, 142}}, {"トレイ3", {57, 113}}}
            .write();
        // Positions are shared by all jobs, so the list is put back on every way out, also when a
        // failed check leaves the function early.
        const auto restore = qScopeGuard([] { CPrintPositions{{CPrintPosition::Standard, {}}}.write(); });
        LabelDesigner user;
        LabelStyle style = user.file();
        const QStringList names{"トレイ2", "トレイ3", "他のパソコンの位置"};
        for (int i = 0; i < names.size(); ++i) {
            style.sheets[i].PosName = names[i];
            // These margins differ from those of the positions, so the result shows which of the
            // two was used.
            style.sheets[i].Margin = {i, i};
        }
        user.store(style);

        user.open();
        LabelDesigner::whenOpen("frmPrtPos", [](QWidget& dialog) {
            auto* grid = dialog.findChild<FlexGrid*>();
            // Renames トレイ2, the position of the first sheet, and changes its offset down to −0.2.
            // The long-vowel mark, full-width digits and full-width stop are typed as an input
            // method gives them.
            grid->setText(2, 0, "手差し");
            grid->setCurrentCell(2, 1);
            QTest::sendKeyEvent(QTest::Click, grid, Qt::Key_unknown, "ー０．２", Qt::NoModifier);
            QTest::keyClick(grid->editor(), Qt::Key_Return);
            grid->setCurrentCell(3, 0);
            // Deletes トレイ3, which the second sheet uses, and adds a new position in its place.
            LabelDesigner::click(dialog, "cmdDel");
            LabelDesigner::click(dialog, "cmdAdd");
            // Bears the name that the first sheet had in the file. That sheet must follow its
            // renamed position and not be caught by this one.
            grid->setText(3, 0, "トレイ2"); // another one
            QMetaObject::invokeMethod(&dialog, "accept");
        });
        LabelDesigner::run("IDM_MNUFILEPRTPOS");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        const QList<LabelSheet> sheets = user.file().sheets;
        QCOMPARE(sheets[0].PosName, "手差し");
        // Across stays 850, while down becomes −0.2 × 567 = −113.4, so −113.
        QCOMPARE(sheets[0].Margin, QPoint(850, -113));
        QCOMPARE(sheets[1].PosName, "");
        // The position is gone and its name with it, but the offset it had is kept, so the labels
        // don't shift on the paper.
        QCOMPARE(sheets[1].Margin, QPoint(57, 113));
        // Its position isn't known on this computer, so the sheet keeps the margin from its own
        // file.
        QCOMPARE(sheets[2].Margin, QPoint(2, 2));
    }

    // The preview takes larger offsets than the options, which change only what is typed there.
    void keepsALargeOffset() {
        LabelDesigner user;
        LabelStyle style = user.file();
        style.sheets[0].PosName.clear();
        // 6804 is 12 cm, which the options show in millimetres as 120.00.
        style.sheets[0].Margin = {6804, 0};
        user.store(style);
        user.open();
        QString left;
        LabelDesigner::whenOpen("", [&left](QWidget& dialog) {
            (void)QTest::qWaitFor([&] { return dialog.isActiveWindow(); });
            dialog.findChild<QTabWidget*>("tabOpt")->setCurrentIndex(1);
            auto* down = dialog.findChild<QLineEdit*>("txtMargin0");
            auto* across = dialog.findChild<QLineEdit*>("txtMargin1");
            // Enters and leaves the field without typing. That must not cut the large offset down
            // to what the options would accept.
            across->setFocus();
            down->setFocus();
            left = across->text();
            down->selectAll();
            QTest::keyClicks(down, "1");
            across->setFocus();
            QMetaObject::invokeMethod(&dialog, "accept");
        });
        LabelDesigner::run("IDM_MNUTOOLOPT");
        QCOMPARE(left, "120.00");
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        // Only the offset down was typed: 1 mm is 56.7, so 57. The one across comes through
        // untouched.
        QCOMPARE(user.file().sheets[0].Margin, QPoint(6804, 57));
    }

    // Labels come from a job that can only be read, also one of an older version; saving tells why it can't.
    void worksWithoutWriting() {
        LabelDesigner user;
        user.job.stripToFormat(6);
        // The database is let go before its file is made read-only, so that the designer has to
        // open it as such.
        user.job.close();
        QFile::setPermissions(user.job.databaseFile(), QFile::ReadOwner);
        // A plain file takes the name of the folder that the labels go into, so the folder can't
        // be made and saving must fail.
        QFile blocked(user.job.folder() + "/style");
        QVERIFY(blocked.open(QFile::WriteOnly));
        user.open();
        LabelDesigner::whenOpen("frmKojiInfo", [](QWidget& dialog) {
            QCOMPARE(dialog.findChild<QLineEdit*>("txtKojiName")->text(), "○○川護岸工事");
            dialog.close();
        });
        LabelDesigner::run("IDM_MNUTOOLKOJI");
        // Opening the labels and looking at the job's data needs no writing and so gives no
        // message. The first one comes with the attempt to save.
        QCOMPARE(user.told, QStringList());
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(user.told.size(), 1);
    }

    // A job whose drive is gone gets no new folder in its place.
    void savesNothingBesideAJob() {
        LabelDesigner user;
        user.open();
        // Closed first, so that no open database holds on to the folder that is removed next.
        user.job.close();
        QVERIFY(QDir(user.job.folder()).removeRecursively());
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(user.told.size(), 1);
        // Saving could create missing folders on its way to the file; it must not bring back the
        // job's folder.
        QVERIFY(!QFile::exists(user.job.folder()));
    }

    // Whoever has opened it deletes it when it is closed.
    void staysWhileItsMessageIsOpen() {
        LabelDesigner user;
        user.open();
        auto* owner = new QObject;
        // From here owner holds the designer, and AppTerminate deletes owner and the designer with
        // it. So user has to give it up, or it would be deleted twice.
        LXLABEL8::CDesign* designer = user.designer.release();
        designer->setParent(owner);
        connect(designer, &LXLABEL8::CDesign::AppTerminate, owner, &QObject::deleteLater);
        const Messages::Answers none(nullptr); // they come as boxes
        // Becomes null when the window is deleted, which is how the end of the test sees it.
        const QPointer<QWidget> window(LabelDesigner::window());
        window->resize(1366, 740);
        window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(window));
        auto* zoom = window->findChild<QComboBox*>("IDM_MNUFMTZOOM");
        zoom->setFocus();
        zoom->lineEdit()->selectAll();
        // A zoom that isn't accepted. The message comes when the click on the canvas takes the
        // focus from the list.
        QTest::keyClicks(zoom, "9999");
        LabelDesigner::whenOpen("", [&](QWidget& message) {
            // Tries to close the window while its own message is open. It has to stay, as the code
            // that showed the message still needs it when the message is gone.
            window->close();
            QTest::qWait(10);
            message.close();
        });
        QTest::mouseClick(LabelDesigner::canvas(), Qt::LeftButton, {}, {5, 5});
        QVERIFY(window && window->isVisible());
        // With no message open the same call works, and the window is deleted once the event loop
        // has run.
        window->close();
        QTRY_VERIFY(!window);
    }

    // A style file that can't be read is reported on opening and must not be replaced by a save,
    // since that would destroy what might still be rescued from it.
    void leavesADamagedFileAlone() {
        LabelDesigner user;
        user.store(user.file());
        QFile file(user.path());
        // Cut short by 10 bytes, so the file still begins like a proper one but ends too early.
        QVERIFY(file.resize(file.size() - 10));
        user.open();
        QVERIFY(user.told.value(0).contains("Klblstl.ztd"));
        LabelDesigner::run("IDM_MNUFILEOVWRITE");
        QCOMPARE(user.told.size(), 2);
        QVERIFY(file.open(QFile::ReadOnly));
        // Decoding still fails, so the file wasn't replaced by a whole one.
        QVERIFY_THROWS_EXCEPTION(Failure, basDesignFileIO::decode(file.readAll()));
    }
};

// Supplies main with a QApplication, which the widgets need. The class stands in a .cpp, so its
// moc output is included after it.
QTEST_MAIN(tst_LabelDesigner)
#include "tst_LabelDesigner.moc"
