// The page setup: cells that follow paper and counts, values that are refused, and named sets.
#include "Failure.h"
#include "FontPage.h"
#include "InstallFolder.h"
#include "Messages.h"
#include "NumberBox.h"
#include "PageText.h"
#include "PrintSetup.h"
#include "ProjectDatabase.h"
#include "ThumbnailStyle.h"
#include "Twips.h"
#include "basRegCtrlEx.h"
#include "frmPageSet.h"
#include "mdlLX6App.h"

#include <QComboBox>
#include <QDir>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QTabWidget>
#include <QTest>
#include <QTimer>

using LXPRTSY8::JobKind;

// Drives the real page setup dialogs and the classes behind them, and compares what the fields
// show with what ends up in the settings. The fields are found by object name, fed through key
// events or signals, and read back at once. Messages don't open a box: m_answers puts their text
// into m_told, where each test looks for exactly those it expects. Settings and the master folder
// are shared by all tests, so init puts both back before each of them. Tests that meet a second
// modal window queue its answer with a timer before they cause it to open.
class tst_PageSetup : public QObject {
    Q_OBJECT

    QStringList m_told;
    // What the handler below returns for each message. Ok also agrees to questions, such as the
    // one about overwriting a set.
    QMessageBox::StandardButton m_answer = QMessageBox::Ok;
    // The handler uses m_told and m_answer, so it is declared after them: members are built in
    // this order and destroyed in reverse.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return m_answer;
    }};
    // Handed to the dialogs but not opened here, so these tests work without the data of a job.
    ProjectDatabase m_job{ProjectDatabase::Owner::Library};
    PrintSetup m_setup;

    // Selects the old text first, so that the keys replace it instead of adding to it. Return ends
    // the entry, and the tests read values and messages right after it.
    static void type(NumberBox* box, const QString& text) {
        box->selectAll();
        QTest::keyClicks(box, text);
        QTest::keyClick(box, Qt::Key_Return);
    }
    // The -1 can't be mistaken for a count of columns when the setting is missing.
    static double stored(const char* name) { return basRegCtrlEx::GetAppSettingDouble("Print", name, -1); }

private slots:
    void init() {
        m_told.clear();
        m_answer = QMessageBox::Ok;
        // Sets that an earlier test saved would still be in the lists otherwise. The folder is
        // made anew because storesSetsUnderNames writes a file into it.
        QDir(mdlLX6App::GetMasterFolder()).removeRecursively();
        QVERIFY(QDir().mkpath(mdlLX6App::GetMasterFolder()));
        // Stores the usual style again. Without it, the 12 columns that one test saves would
        // change the widths that cellsFollowCounts expects.
        ThumbnailStyle().save({});
    }

    void proposesCells_data() {
        QTest::addColumn<QSizeF>("cell");
        QTest::addColumn<double>("photo");
        QTest::addColumn<double>("comment");
        QTest::addColumn<double>("blankWidth");
        QTest::addColumn<double>("blankHeight");
        // The numbers add up to the cell: 32.92 + 2 x 2 = 36.92 across, and 32.92 + 51.6133 + 3 x
        // 2 = 90.5333 down, with a blank above the photo, one below it and one below the comment.
        QTest::newRow("A4, 3 x 5") << QSizeF(36.92, 90.5333) << 32.92 << 51.6133 << 2.0 << 2.0;
        QTest::newRow("A5 across, 3 x 10") << QSizeF(18.46, 40.8667) << 14.46 << 20.4067 << 2.0 << 2.0;
        // Here the height sets the limit: the photo takes all 15 mm, nothing is left for a
        // comment, and the width is shared as (40 - 15) / 2 = 12.5 on both sides.
        QTest::newRow("low") << QSizeF(40, 15) << 15.0 << 0.0 << 12.5 << 0.0;
    }
    void proposesCells() {
        QFETCH(QSizeF, cell);
        const ThumbnailCell made = ThumbnailCell::proposal(cell);
        // The expected numbers are rounded, so they can't be compared exactly.
        const auto isNear = [](double a, double b) { return std::abs(a - b) < 0.01; };
        QFETCH(double, photo);
        QFETCH(double, comment);
        QFETCH(double, blankWidth);
        QFETCH(double, blankHeight);
        QVERIFY(isNear(made.photoWidth, photo) && isNear(made.photoHeight, photo));
        QVERIFY(isNear(made.commentHeight, comment));
        QVERIFY(isNear(made.blankWidth, blankWidth) && isNear(made.blankHeight, blankHeight));
    }

    void setsKeepEverything() {
        // The comma and the Japanese letters in the name have to survive a format that has commas
        // between its values.
        ThumbnailSet set{"現場, 一", {}, 8, 9};
        set.style.paper = {ThumbnailPaper::User, true, 120, 300};
        set.style.fonts[34].Bold = true;
        set.style.fonts[34].Size = 10.5;
        set.style.comments[0].Printed = -1;
        set.style.photoLine = {true, 1.5, 0xff};
        const QByteArray file = set.toFile();
        // 11 lines come before the comment items, then one for each item and one for each font,
        // and 2 after them. The positions removed further down rest on this order.
        QCOMPARE(file.count("\r\n"), 13 + set.style.comments.size() + set.style.fonts.size());
        const ThumbnailSet read = ThumbnailSet::fromFile(file, {});
        QCOMPARE(read.name, set.name);
        QCOMPARE(read.headerPosition, 8.0);
        // The sides are held as 120 and 300; the flag set above makes size() give them swapped.
        QCOMPARE(read.style.paper.size(), QSizeF(300, 120));
        QCOMPARE(read.style.fonts, set.style.fonts);
        QCOMPARE(read.style.comments, set.style.comments);
        QCOMPARE(read.style.photoLine, set.style.photoLine);

        // Half a file must not pass for a set with some values missing.
        QVERIFY_THROWS_EXCEPTION(Failure, ThumbnailSet::fromFile(file.first(file.size() / 2), {}));
        QByteArray twice = file;
        twice.replace("\"5,0\"", "\"6,0\""); // an item is missing: the usual ones
        // The whole usual list is expected, not the file's list with one gap filled.
        QCOMPARE(ThumbnailSet::fromFile(twice, {}).style.comments, ThumbnailStyle::defaultComments());

        // One from before the last item and font came: the item isn't printed, the font stays.
        QStringList older = QString::fromLatin1(file).split("\r\n");
        const qsizetype items = set.style.comments.size(), fonts = set.style.fonts.size();
        // The font goes first: it stands behind the items, so removing it doesn't move the item
        // that goes next.
        older.removeAt(11 + items + fonts - 1);
        older.removeAt(11 + items - 1);
        ThumbnailStyle before;
        before.fonts.last().Size = 8;
        // What the file lacks comes from the style given here, so the last font has size 8. The
        // first item and the photo line still come from the file.
        const ThumbnailStyle completed = ThumbnailSet::fromFile(older.join("\r\n").toLatin1(), before).style;
        QCOMPARE(completed.comments.size(), items);
        QCOMPARE(completed.comments[0].Printed, -1);
        QCOMPARE(completed.fonts.last().Size, 8);
        QCOMPARE(completed.photoLine, set.style.photoLine);
    }

    void showsThePagesOfItsKind() {
        const std::pair<JobKind, int> counts[] = {
            {JobKind::Album, 3}, {JobKind::Thumbnails, 7}, {JobKind::Cover, 1}, {JobKind::EditedAlbum, 2}};
        for (const auto& [kind, count] : counts)
            QCOMPARE(frmPageSet(kind, m_setup, m_job, nullptr).findChild<QTabWidget*>()->count(), count);
    }

    void cellsFollowCounts() {
        frmPageSet dialog(JobKind::Thumbnails, m_setup, m_job, nullptr);
        dialog.show();
        auto* columns = dialog.findChild<NumberBox*>("txtThumbCols");
        auto* width = dialog.findChild<NumberBox*>("txtThumbWidth");
        auto* blank = dialog.findChild<NumberBox*>("txtBlankLevel");
        // With 5 columns of 36.92 mm there are 184.6 mm to share, and two blanks of 2 mm leave
        // 32.92. With 4 columns a cell has 46.15 mm: 42.15 for the photo, or 36.15 once the blanks
        // are 5 mm.
        QCOMPARE(width->value(), 32.9);
        type(columns, "4");
        QCOMPARE(width->value(), 42.2);
        type(blank, "5");
        QCOMPARE(width->value(), 36.2);
        type(blank, "50"); // no more than leaves a photo
        QCOMPARE(m_told.takeFirst(), "余白の幅は 18.1 mm 以下の範囲にしてください。");
        QCOMPARE(blank->value(), 18.1);
        // 99 is an allowed count, but the cells would be too small for the paper, so the field
        // goes back to 4.
        type(columns, "99");
        QVERIFY(m_told.takeFirst().startsWith("用紙サイズが小さいため"));
        QCOMPARE(columns->value(), 4.0);
        // One entry, two messages in this order: first the range is refused, then the paper turns
        // out too small as well.
        type(columns, "100");
        QCOMPARE(m_told.takeFirst(), "横の枚数は 1 ～ 99 枚の範囲にしてください。");
        QVERIFY(m_told.takeFirst().startsWith("用紙サイズが小さいため"));

        // Nothing typed so far is stored; that happens on accept.
        QCOMPARE(stored("ThumbCols"), 5.0);
        dialog.accept();
        QCOMPARE(stored("ThumbCols"), 4.0);
        QCOMPARE(ThumbnailStyle::load().cell.blankWidth, 18.1);
    }

    // The cells are the user's own; only their room follows, and only those who print them hear of it. The
    // same paper again changes nothing.
    void offsetAndSamePaperLeaveCellsAlone() {
        ThumbnailStyle own;
        own.columns = 12;
        own.cell = {11, 20, 40, 1.5, 3};
        own.save({});
        for (const JobKind kind : {JobKind::Album, JobKind::Thumbnails}) {
            frmPageSet dialog(kind, m_setup, m_job, nullptr);
            dialog.show();
            type(dialog.findChild<NumberBox*>("txtOffsetHorz"), "100");
            QCOMPARE(m_told.size(), kind == JobKind::Thumbnails ? 1 : 0);
            m_told.clear();
            dialog.findChild<QPushButton*>("cmdReset")->click(); // of the first page
            // Only the messages about the offset are counted; those of the reset don't matter
            // here.
            m_told.clear();
            // The list is looked up for albums too, so both kinds of dialog must have it, whatever
            // pages they show.
            auto* papers = dialog.findChild<QComboBox*>("cboThumbPaperSize");
            // Qt sends activated only when a user picks something, even the same entry again;
            // setting the index from code wouldn't send it.
            emit papers->activated(papers->currentIndex());
            // Searched from the parent of the list, to get the button that belongs to this paper
            // and not one of the same name on another page.
            papers->parent()->findChild<QRadioButton*>("optPortrait")->click();
            dialog.accept();
            QCOMPARE(ThumbnailStyle::load().cell, own.cell);
        }
    }

    // Return in a dialog normally presses its default button. These lists have to keep the key for
    // themselves, whether they accept the text or refuse it.
    void enterLeavesTheDialogOpen() {
        const std::pair<JobKind, const char*> lists[] = {{JobKind::Thumbnails, "cboPageLineWidth"},
                                                         {JobKind::Album, "cboFontSetting"}};
        for (const auto& [kind, name] : lists) {
            frmPageSet dialog(kind, m_setup, m_job, nullptr);
            dialog.show();
            auto* list = dialog.findChild<QComboBox*>(name);
            list->setEditText("9");
            QTest::keyClick(list, Qt::Key_Return);
            QVERIFY2(dialog.isVisible(), name);
        }
        // Only the line width refuses the 9; the list of the album page takes it without a word.
        QCOMPARE(m_told, QStringList("印刷枠の線の幅は 5 mm 以下の範囲にしてください。"));
    }

    void refusesPaperWithoutRoom() {
        ThumbnailStyle own;
        own.paper = {ThumbnailPaper::User, false, 200, 280};
        own.save({});
        frmPageSet dialog(JobKind::Thumbnails, m_setup, m_job, nullptr);
        // Picking the user's paper opens a modal window inside the emit below, which doesn't
        // return before it is closed. The timer is therefore set first and runs in that window's
        // event loop.
        QTimer::singleShot(0, [] {
            auto* ask = static_cast<QDialog*>(QApplication::activeModalWidget());
            ask->findChild<NumberBox*>("txtS")->setValue(30);
            ask->accept();
        });
        auto* papers = dialog.findChild<QComboBox*>("cboThumbPaperSize");
        emit papers->activated(papers->currentIndex());
        QCOMPARE(m_told.size(), 1);
        // After the refusal the list shows the old size again, and accepting stores that.
        QCOMPARE(papers->currentText(), "ユーザー定義、200 x 280 mm");
        dialog.accept();
        QCOMPARE(ThumbnailStyle::load().paper.size(), QSizeF(200, 280));
    }

    // Also when the item at the cursor has it already; leaving the fields changes nothing.
    void pickedFontsGoToAllSelected() {
        FontPage page({"工種", "種別"}, false);
        // They differ in name and in size, so each of the two lists has something to give to the
        // second item.
        const CFont first{.Name = "IPAGothic", .Size = 12}, second{.Name = "IPAMincho", .Size = 9};
        page.setFonts({first, second});
        page.selectAll();
        for (const char* name : {"cboFontName", "cboFontSize"}) {
            auto* list = page.findChild<QComboBox*>(name);
            // Return without a change must leave the second font alone, though the list shows the
            // value of the first.
            QTest::keyClick(list->lineEdit(), Qt::Key_Return);
            QCOMPARE(page.contents()[1], second);
            emit list->activated(list->currentIndex());
            QVERIFY(page.contents()[1] != second);
            page.setFonts({first, second});
            const QString shown = list->currentText();
            list->lineEdit()->selectAll();
            // Typing the text that is already shown counts as a choice, unlike Return alone.
            QTest::keyClicks(list->lineEdit(), shown);
            QTest::keyClick(list->lineEdit(), Qt::Key_Return);
            QVERIFY(page.contents()[1] != second);
            page.setFonts({first, second});
        }
    }

    // Enter in a field of the font isn't OK.
    void enterTakesTheFont() {
        QDialog dialog;
        auto* page = new FontPage({"一"}, false, &dialog);
        page->setFonts({CFont()});
        page->selectAll();
        QPushButton ok("OK", &dialog);
        ok.setDefault(true);
        connect(&ok, &QPushButton::clicked, &dialog, &QDialog::accept);
        dialog.show();
        // Focus, and with it the keys sent below, needs an active window.
        QVERIFY(QTest::qWaitForWindowActive(&dialog));
        auto* size = page->findChild<QComboBox*>("cboFontSize");
        // 14 is taken; 100 is refused, so the size stays 14 and the field shows 14 again. The
        // single message counted at the end is for the 100.
        for (const auto& [typed, taken] : {std::pair("14", 14.0), std::pair("100", 14.0)}) {
            size->setFocus();
            size->lineEdit()->selectAll();
            QTest::keyClicks(QApplication::focusWidget(), typed);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
            QCOMPARE(page->contents()[0].Size, taken);
            QCOMPARE(size->lineEdit()->selectedText(), "14");
            QVERIFY(dialog.isVisible() && size->hasFocus());
        }
        QCOMPARE(m_told.size(), 1);
    }

    // Place, titles, date and a value: what an inspector reads.
    void largePhotosHaveLongCaptions() {
        QFile file(InstallFolder::shippedFolder() + "/Data/ThDef002.thm");
        QVERIFY(file.open(QIODevice::ReadOnly));
        const ThumbnailCell cell = ThumbnailSet::fromFile(file.readAll(), {}).style.cell;
        // Seven lines must fit into the comment's height. The text is measured in twips, so the
        // millimetres of the cell are converted.
        const QString lines = QStringList(7, "幅 1,200 / 1,205").join(u'\n');
        QVERIFY(PageText::plain(lines, {}).size().height() < Twips::fromMm(cell.commentHeight));
    }

    void storesSetsUnderNames() {
        // Written before the dialog is made, so that its list of sets already has this one.
        QFile shipped(mdlLX6App::GetMasterFolder() + "/ThDef001.thm");
        QVERIFY(shipped.open(QIODevice::WriteOnly));
        ThumbnailSet set{"標準", {}};
        set.style.rows = 7;
        shipped.write(set.toFile());
        shipped.close();

        frmPageSet dialog(JobKind::Thumbnails, m_setup, m_job, nullptr);
        dialog.findChild<QTabWidget*>()->setCurrentIndex(2); // sets are for these pages
        auto* sets = dialog.findChild<QComboBox*>("cboThumbSetting");
        auto* rows = dialog.findChild<NumberBox*>("txtThumbRows");
        const auto saveAs = [&](const QString& name) {
            // The click below stays in the window that asks for the name, so the answer is queued
            // before it. The name is captured by reference and is still there because the timer
            // runs during the click.
            QTimer::singleShot(0, [&] {
                QWidget* ask = QApplication::activeModalWidget();
                ask->findChild<QLineEdit*>()->setText(name);
                static_cast<QDialog*>(ask)->accept();
            });
            dialog.findChild<QPushButton*>("cmdThumbSave")->click();
        };
        emit sets->activated(0);
        QCOMPARE(rows->value(), 7.0);
        saveAs("標準"); // ships with the programs
        saveAs("引用\"符");
        // The first letter lies outside the Basic Multilingual Plane and takes two UTF-16 units.
        // Like the two names before it, this one is refused with one message.
        saveAs("𠮷野川");
        QCOMPARE(m_told.size(), 3);
        saveAs("現場");
        QCOMPARE(sets->count(), 2);
        type(rows, "2");
        saveAs("現場");
        QCOMPARE(m_told.last(), "同じ名前の設定が既に存在します。上書き登録しますか?");
        QCOMPARE(sets->count(), 2);
        // Going to the shipped set and back makes the dialog read the saved one; otherwise the 2
        // could simply be what was typed.
        emit sets->activated(0);
        emit sets->activated(1);
        QCOMPARE(rows->value(), 2.0);
    }
};

QTEST_MAIN(tst_PageSetup)
#include "tst_PageSetup.moc"
