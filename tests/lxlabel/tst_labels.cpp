// The labels that ship with the programs, as they come out of a printer: with long texts, on a disc, on paper
// with two discs, on a card. KEEP_LABELS=FOLDER leaves the PDFs there: look at them.
#include "CPrintPositions.h"
#include "InstallFolder.h"
#include "LabelDesigner.h"
#include "LabelPages.h"
#include "PagePainter.h"
#include "PrintJob.h"
#include "PrintServer.h"
#include "Progress.h"
#include "Twips.h"
#include "basDesignFileIO.h"
#include "basGetData.h"
#include "basPrintSheet.h"
#include "mdlLX6App.h"

#include <QBitmap>
#include <QComboBox>
#include <QDir>
#include <QPainter>
#include <QProcess>
#include <QRegularExpression>
#include <QTest>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// Repeats the text once more than the whole division gives and cuts off the surplus: 5 letters for
// a length of 16 are repeated 4 times, and 16 of the 20 stay. The text mustn't be empty, since its
// size is the divisor.
QString repeated(const QString& text, int length) {
    return text.repeated(length / int(text.size()) + 1).left(length);
}

// As long as the standards allow, and longer than most.
LabelData longTexts() {
    LabelData data;
    // The tests that compare positions look for this number in the PDF, so it has to stay free of
    // blanks and differ from the other texts.
    data.KojiNo.Value = "2026-123456789";
    data.KojiName.Value = repeated("令和八年度一般国道河川改修道路拡幅工事その", 127);
    data.KojiPlace.Value = "12345678901234";
    data.OrderL.Value = repeated("国土交通省", 16);
    data.OrderM.Value = repeated("関東地方整備局", 32);
    data.OrderS.Value = repeated("東京国道事務所", 30);
    data.OrderLbl.Value = repeated("国土交通省関東地方整備局", 40);
    data.CompName.Value = repeated("株式会社見本建設", 40);
    data.CreateDate.Value = data.CheckDate.Value = "20261231";
    // Three labels. The tests that print count on it: everyTextIsWhole expects pages 1 to 3, and
    // printsOnDiscs sends just these.
    data.Page = "3";
    data.VirusSoft = "ウイルスバスター コーポレートエディション";
    data.VirusDef = "パターンファイル 18.123.00 (2026/12/31)";
    data.Format = "ISO9660(レベル1)";
    return data;
}

// A text and the rectangle it takes up, measured from the top left corner. It serves both for
// words read from a PDF and for texts that are expected there, so that the two can be compared
// directly.
struct Word {
    QRectF place; // mm
    QString text;
};

// What a PDF shows on each page.
QList<QList<Word>> wordsOf(const QString& pdf) {
    // Needs pdftotext on the path. If it can't be started, there is no output and the list stays
    // empty; that is why callers either compare the number of pages first or take value(0).
    QProcess reader;
    reader.start("pdftotext", {"-bbox", pdf, "-"});
    reader.waitForFinished();
    static const QRegularExpression word(
        R"re(word xMin="([-0-9.]+)" yMin="([-0-9.]+)" xMax="([-0-9.]+)" yMax="([-0-9.]+)">(.*)</word>)re");
    QList<QList<Word>> pages;
    for (const QString& line : QString::fromUtf8(reader.readAllStandardOutput()).split('\n')) {
        // Each page gets its list at its opening line, even if no word follows. So the index is
        // the page's number less one, and last() below has a list to append to.
        if (line.contains("<page ")) pages.append(QList<Word>());
        const QRegularExpressionMatch match = word.match(line);
        if (!match.hasMatch()) continue;
        // A PDF measures in points, 72 to an inch of 25.4 mm: 144 points become 50.8 mm.
        const auto mm = [&](int group) { return match.captured(group).toDouble() * 25.4 / 72; };
        pages.last().append({QRectF(QPointF(mm(1), mm(2)), QPointF(mm(3), mm(4))), match.captured(5)});
    }
    return pages;
}

QRectF toMm(const QRectF& twips) {
    return {twips.topLeft() / Twips::PerMm, twips.size() / Twips::PerMm};
}

// The texts that have to be there. Those that touch on a line are one for the reader of the PDF.
QList<Word> textsOf(const LabelSheet& sheet, const LabelData& data, int page) {
    // Collects the texts of the sheet's labels and data, sorts them by line and joins neighbours.
    // The data depend on the page, so the list has to be made anew for each one.
    QList<Word> texts;
    const auto add = [&](const LabelTextBox& box, const QString& text) {
        // Texts that run down are left out, as the reader gives their letters in another way;
        // theSpineTellsTheName looks at those. Empty texts leave no word to find.
        if (box.Direct == 1 || text.isEmpty()) return;
        const QRectF place = toMm({QPointF(box.Left, box.Top), QPointF(box.Right, box.Bottom)});
        texts.append({place, text});
    };
    for (const CLabelPrintStyle& label : sheet.DPages[0].Labels)
        add(label, label.Text);
    for (const CDataPrintStyle& box : sheet.DPages[0].Datas)
        add(box, basGetData::GetDataText(data, box.shNo, box.dtNo, box.StartRow, page));
    // From top to bottom, then from left to right: the joining below only compares a text with the
    // one before it.
    std::ranges::sort(texts, {},
                      [](const Word& word) { return std::pair(word.place.top(), word.place.left()); });
    QList<Word> joined;
    for (const Word& text : texts) {
        // Joins boxes of the same height on the same line if less than 0.1 mm lies between them. A
        // box that starts at 40.05 goes on from one that ends at 40.00; one at 40.20 begins a new
        // text. Overlapping boxes join too, as their distance is negative.
        const bool goesOn = !joined.isEmpty() &&
                            std::abs(joined.last().place.top() - text.place.top()) < 0.1 &&
                            std::abs(joined.last().place.bottom() - text.place.bottom()) < 0.1 &&
                            text.place.left() - joined.last().place.right() < 0.1;
        if (!goesOn) {
            joined.append(text);
            continue;
        }
        // The place grows along with the text, so a third box is measured from the right edge of
        // the second and can join as well.
        joined.last().text += text.text;
        joined.last().place |= text.place;
    }
    return joined;
}

// Prints all pages into a PDF and returns its path, or an empty string if the job failed. The
// problems are handed over in both cases. A second call with the same name uses the same path.
QString print(LabelPages& pages, const QString& name, QStringList* problems = nullptr) {
    // Static, so that the folder outlives the call: the path that is returned points into it, and
    // it is only removed when the program ends.
    static const QTemporaryDir scratch;
    const QString kept = qEnvironmentVariable("KEEP_LABELS");
    const QDir folder(kept.isEmpty() ? scratch.path() : kept);
    folder.mkpath(".");
    PrintSetup setup;
    // Takes the last printer of the list, which therefore mustn't be empty. The paper is fitted
    // afterwards, and to the first page only; the others go out on the same paper.
    setup.choosePrinter(Printers::all().back().name);
    setup.fitTo(pages.pageSize(1));
    setup.file = folder.filePath(name + ".pdf");
    // Pages count from 1 here, not from 0.
    QList<int> sheets;
    for (int sheet = 1; sheet <= pages.pageCount(); ++sheet)
        sheets << sheet;
    NoProgress progress;
    PrintJob job(pages, setup);
    const bool isPrinted = job.run(sheets, progress);
    if (problems) *problems = job.problems();
    return isPrinted ? setup.file : QString();
}

// Rounds to whole twips, of which 1440 make an inch: 10 mm are 566.9 and become 567.
int twips(double mm) {
    return qRound(mm * Twips::PerMm);
}

// Reads the file anew at each call, so a test may change the sheet it gets without disturbing the
// others.
LabelStyle shipped(const char* name) {
    return basDesignFileIO::ReadStyleFile(mdlLX6App::GetAppPath() + "/style/" + name);
}

} // namespace

// The tests share the print server and the folder that initTestCase fills; otherwise each reads
// its own styles. Most print into a PDF, read the words back with their places and compare those
// with the sheet. The ones with a LabelDesigner work through the dialogs as a user would.
class tst_labels : public QObject {
    Q_OBJECT

private:
    // Being a member, it is there before the first slot runs and stays until the last one has
    // finished.
    PrintServer m_server;

private slots:
    // Qt Test runs this once before all other slots. Reload has to follow the update, so that the
    // programs' settings are read from the folder as it has just been filled.
    void initTestCase() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
    }

    void everyTextIsWhole_data() {
        QTest::addColumn<QString>("file");
        QTest::addColumn<int>("place");
        for (const char* file : {"KDefault.ztd", "GDefault.ztd"}) {
            const LabelStyle style = shipped(file);
            // The name takes the first eight letters of the file and counts from 1, such as
            // "KDefault 1", while the column counts from 0. The name also becomes that of the PDF.
            for (int place = 0; place < style.sheets.size(); ++place)
                QTest::addRow("%.8s %d", file, place + 1) << file << place;
        }
    }
    // Prints three labels with the long texts and checks each in two steps: every text has to be
    // complete inside its box, and on discs no word may touch the rim, the ring or another word.
    void everyTextIsWhole() {
        QFETCH(QString, file);
        QFETCH(int, place);
        const LabelSheet sheet = shipped(qPrintable(file)).sheets.at(place);
        const LabelData data = longTexts();
        LabelPages pages(sheet, data, {});
        QStringList problems;
        const QString pdf = print(pages, QTest::currentDataTag(), &problems);
        QVERIFY(!pdf.isEmpty());
        QVERIFY2(problems.isEmpty(), qPrintable(problems.join(u'\n')));
        const QList<QList<Word>> papers = wordsOf(pdf);
        const bool isTwoUp = sheet.PrtMode == LabelSheet::TwoUp;
        // Two labels to a sheet of paper make two papers for three labels, the second half empty.
        // This has to be right before the loop takes papers by their index.
        QCOMPARE(papers.size(), isTwoUp ? 2 : 3);

        for (int page = 1; page <= 3; ++page) {
            // Pages 1 and 2 lie on paper 0, page 3 on paper 1: (3 - 1) / 2.
            const QList<Word>& words = papers[isTwoUp ? (page - 1) / 2 : page - 1];
            // The second label of a paper is the first one moved by PrtPosi, so the boxes of even
            // pages have to be moved as well. All others start at the corner.
            const QPointF corner =
                isTwoUp && page % 2 == 0 ? QPointF(sheet.PrtPosiX, sheet.PrtPosiY) / Twips::PerMm : QPointF();
            for (const Word& text : textsOf(sheet, data, page)) {
                // Leaves 0.3 mm on each side for rounding and for letters that reach a little over
                // their box.
                const QRectF box = text.place.translated(corner).adjusted(-0.3, -0.3, 0.3, 0.3);
                QString found;
                for (const Word& word : words)
                    if (box.contains(word.place.center())) {
                        // A word belongs to the box that its centre lies in. One that sticks out
                        // at the side is thus still found, and then fails the next check under its
                        // own name.
                        found += word.text;
                        QVERIFY2(word.place.left() > box.left() && word.place.right() < box.right(),
                                 qPrintable(word.text));
                    }
                // The reader parts words at blanks and doesn't return these, so they are taken out
                // of the expected text too.
                QCOMPARE(found, QString(text.text).remove(' '));
            }
            if (sheet.shType == LabelSheet::CaseSeal) continue;

            // Inside the rim, clear of the ring around the hole, and no text over another.
            constexpr double rim = 58, ring = 23; // mm
            for (const CCirPrintStyle& circle : sheet.DPages[0].Cirs)
                QVERIFY(circle.prt != 0); // they are for the eye only
            // The middle of the disc in mm. Alone, the label begins at the paper's corner and its
            // middle is one radius from both edges; on shared paper it lies at half the width of
            // 210, above or below.
            const QPointF middle = !isTwoUp ? QPointF(58, 58) : QPointF(105, page % 2 == 0 ? 217 : 80);
            for (const Word& word : words) {
                for (const Word& other : words) {
                    // Boxes may overlap by less than 0.5 mm in one direction, as neighbouring
                    // lines do. A word is told from itself by its address, since the same text may
                    // stand there twice.
                    const QRectF both = word.place & other.place;
                    QVERIFY2(&word == &other || both.width() < 0.5 || both.height() < 0.5,
                             qPrintable(word.text + ' ' + other.text));
                }
                // The two middles are 137 mm apart, and a word within the rim of 58 is at least 79
                // mm from the other disc's middle. So 60 parts them clearly.
                if (std::abs(word.place.center().y() - middle.y()) > 60) continue; // the other disc's
                const QRectF from = word.place.translated(-middle);
                // The far values belong to the corner farthest from the middle, which has to stay
                // inside the rim.
                const double farX = std::max(std::abs(from.left()), std::abs(from.right()));
                const double farY = std::max(std::abs(from.top()), std::abs(from.bottom()));
                // The nearest point of the word decides about the ring. A word from -10 to 5
                // crosses the axis, so its distance there is 0; one from 24 to 30 has 24.
                const double nearX = from.left() * from.right() < 0
                                         ? 0
                                         : std::min(std::abs(from.left()), std::abs(from.right()));
                const double nearY = from.top() * from.bottom() < 0
                                         ? 0
                                         : std::min(std::abs(from.top()), std::abs(from.bottom()));
                // Measured to the corner: 40 mm across and 42 down are exactly 58 and already too
                // far.
                QVERIFY2(std::hypot(farX, farY) < rim, qPrintable(word.text));
                QVERIFY2(std::hypot(nearX, nearY) > ring, qPrintable(word.text));
            }
        }
        // Small type would make any text fit, so the sizes in the file have a lower limit of 6
        // points.
        for (const CDataPrintStyle& box : sheet.DPages[0].Datas)
            QVERIFY(box.Font.Size >= 6);
    }

    // Two labels share an A4 sheet as long as it has room for both.
    void sharesItsPaper() {
        LabelSheet sheet = shipped("KDefault.ztd").sheets.at(1);
        QCOMPARE(sheet.PrtMode, int(LabelSheet::TwoUp));
        sheet.SizeNo = 9;
        // Holds the sheet by reference and builds the pages at each call, so the second call sees
        // the exchanged offsets.
        const auto size = [&] { return LabelPages(sheet, longTexts(), {}).pageSize(1) / Twips::PerMm; };
        QCOMPARE(size().toSize(), QSize(210, 297));
        // Now the second label lies beside the first instead of below it. 210 mm are too narrow
        // for both, so the page grows to twice the width.
        std::swap(sheet.PrtPosiX, sheet.PrtPosiY);
        QCOMPARE(size().toSize(), QSize(420, 297));
    }

    // Angles may lie more than a circle apart.
    void drawsArcs() {
        // Draws one arc on white and returns the rectangle around it. Comparing rectangles is
        // enough here, since a half circle and a whole one differ in height.
        const auto drawn = [](float from, float to) {
            QImage image(200, 200, QImage::Format_RGB32);
            image.fill(Qt::white);
            QPainter painter(&image);
            PagePainter page(painter);
            CCirPrintStyle arc;
            arc.Left = arc.Top = 300;
            arc.rd = 900;
            arc.StAn = from;
            arc.EdAn = to;
            basPrintSheet::draw(page, arc, {.data = {}});
            // White drops out of the mask and the drawn pixels remain. If the ground counted,
            // every rectangle would be the whole 200 x 200 and the first check would fail.
            return QRegion(QBitmap::fromImage(image.createMaskFromColor(0xffffffff))).boundingRect();
        };
        constexpr float full = 2 * float(std::numbers::pi);
        const QRect above = drawn(0, full / 2);
        // A half circle is about twice as wide as it is high, a whole one as wide as high; one and
        // a half lies between them.
        QVERIFY(above.width() > above.height() * 3 / 2);
        // From 0 to three half turns ends where one half turn does, and mustn't become a full
        // circle.
        QCOMPARE(drawn(0, full * 1.5f), above);
        // The start lies beyond the end here: two whole turns are the same direction as 0, so the
        // upper half has to come out again.
        QCOMPARE(drawn(full * 2, full / 2), above);
    }

    // Labels that jobs have had for long are too small for some texts: the user reads which.
    void namesCutTexts_data() {
        QTest::addColumn<QSizeF>("box"); // mm
        QTest::addColumn<double>("points");
        QTest::addColumn<QString>("look");
        QTest::addColumn<int>("letters");
        QTest::addColumn<bool>("isCut");
        // A full-width letter is as wide as its type is high: 6.5 points are 2.29 mm, so 18
        // letters take 41.3 of the 43 mm, while the 22 of the next row would need 50.4.
        QTest::newRow("a line") << QSizeF(43, 3) << 6.5 << "" << 18 << false;
        QTest::newRow("a longer line") << QSizeF(43, 3) << 6.5 << "" << 22 << true;
        // At 7 points a letter takes 2.47 mm and 11 fit into a line, so 22 letters just fill two
        // lines and 32 need a third.
        QTest::newRow("two lines") << QSizeF(27.6, 5.4) << 7.0 << "wrap" << 22 << false;
        QTest::newRow("three lines") << QSizeF(27.6, 5.4) << 7.0 << "wrap" << 32 << true;
        // Five letters are short enough, but 2.29 mm of height don't go into 1.5: the height
        // counts as well as the width.
        QTest::newRow("a low box") << QSizeF(43, 1.5) << 6.5 << "" << 5 << true;
        QTest::newRow("spread") << QSizeF(43, 3) << 6.5 << "even" << 18 << false;
        QTest::newRow("spread too far") << QSizeF(43, 3) << 6.5 << "even" << 25 << true;
        // At 9 points, or 3.18 mm, 25 letters take 79.4 of the 80 mm; 30 would need 95.
        QTest::newRow("down") << QSizeF(5, 80) << 9.0 << "down" << 25 << false;
        QTest::newRow("too far down") << QSizeF(5, 80) << 9.0 << "down" << 30 << true;
        // As long as the row before, yet nothing is reported: a job's name that runs down may be
        // cut.
        QTest::newRow("a name on a spine") << QSizeF(5, 80) << 9.0 << "down name" << 30 << false;
        // Fifty letters need two columns of 3.18 mm each. A box of 7 mm has room for them, one of
        // 5 mm only for one.
        QTest::newRow("columns") << QSizeF(7, 80) << 9.0 << "down wrap" << 50 << false;
        QTest::newRow("too many columns") << QSizeF(5, 80) << 9.0 << "down wrap" << 50 << true;
        QTest::newRow("a text of one's own") << QSizeF(43, 3) << 6.5 << "own" << 18 << false;
        QTest::newRow("a longer one") << QSizeF(43, 3) << 6.5 << "own" << 22 << true;
    }
    // Builds a sheet with a single box from the row and prints it. The words in look switch the
    // box's properties on, and can be combined.
    void namesCutTexts() {
        QFETCH(QSizeF, box);
        QFETCH(double, points);
        QFETCH(QString, look);
        QFETCH(int, letters);
        QFETCH(bool, isCut);
        const QString text = repeated("関東地方整備局", letters);
        const bool isName = look.contains("name");
        LabelData data;
        (isName ? data.KojiName.Value : data.VirusSoft) = text;
        CDataPrintStyle shown;
        shown.shNo = isName ? basGetData::Job : basGetData::DiskLabel;
        // Finds the item by its caption, so the test doesn't depend on its place in the list. The
        // caption has to match exactly, or indexOf gives -1.
        shown.dtNo = int(basGetData::GetItemNames(basGetData::Works, shown.shNo)
                             .indexOf(isName ? "工事名称" : "ウイルス対策ソフト"));
        shown.Left = shown.Top = twips(10);
        shown.Right = shown.Left + twips(box.width());
        shown.Bottom = shown.Top + twips(box.height());
        shown.Font = {.Name = "ＭＳ ゴシック", .Size = points};
        shown.WordWrap = look.contains("wrap");
        shown.Equal = look.contains("even");
        shown.Direct = look.contains("down");
        LabelSheet sheet;
        if (look == u"own") {
            CLabelPrintStyle own;
            // Copies only the part that both kinds of box have in common: place, font and look.
            // The numbers that point to an item of the data stay behind, and the text is set
            // directly.
            static_cast<LabelTextBox&>(own) = shown;
            own.Text = text;
            sheet.DPages[0].Labels.append(own);
        } else {
            sheet.DPages[0].Datas.append(shown);
        }
        LabelPages pages(sheet, data, {});
        QStringList problems;
        QVERIFY(!print(pages, "cut", &problems).isEmpty());
        // A bool counts as 0 or 1 here: a cut text is reported exactly once, and a whole one not
        // at all.
        QCOMPARE(problems.size(), isCut);
        // The report has to hold the full text, not just what was left of it. The first half of
        // the condition keeps problems[0] from being read in an empty list.
        QVERIFY(!isCut || problems[0].contains(text));
    }

    // The name along the spine begins at its top; the rest is left out.
    void theSpineTellsTheName() {
        const LabelSheet card = shipped("KDefault.ztd").sheets.at(2);
        const LabelData data = longTexts();
        LabelPages pages(card, data, {});
        QList<Word> words = wordsOf(print(pages, "spine")).value(0);
        // The order of the reader isn't that of the spine, so the words are put in order from the
        // top before they are joined.
        std::ranges::sort(words, {}, [](const Word& word) { return word.place.top(); });
        QString down;
        // Only words whose centre lies between 30 and 36.5 mm from the left belong to the spine;
        // the card's other texts are passed over.
        for (const Word& word : words)
            if (word.place.center().x() > 30 && word.place.center().x() < 36.5) down += word.text;
        QVERIFY2(down.startsWith(data.KojiName.Value.left(25)), qPrintable(down));
        // The date below the name has to survive although 127 letters are far too many for the
        // spine: 20261231 gives the 12th month of Reiwa 8, as Reiwa 1 was 2019.
        QVERIFY2(down.endsWith("令和8年12月"), qPrintable(down));
    }

    // Disc printers have a paper and a tray of their own; the label comes in its true size.
    void printsOnDiscs() {
        // Comes first, so that a server that didn't start shows its own message and not a puzzling
        // one from further down.
        QVERIFY2(m_server.fault().isEmpty(), qPrintable(m_server.fault()));
        const LabelSheet disc = shipped("KDefault.ztd").sheets.at(0);
        const LabelData data = longTexts();
        LabelPages pages(disc, data, {});
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        setup.fitTo(pages.pageSize(1));
        QCOMPARE(setup.chosenPaper().key, "Disc");
        const auto tray = std::ranges::find(setup.printer.sources, QByteArray("DiscTray"), &PaperSource::key);
        QVERIFY(tray != setup.printer.sources.end());
        // The setup keeps the tray as an index into the printer's list, hence the difference of
        // the iterators.
        setup.source = int(tray - setup.printer.sources.begin());
        NoProgress progress;
        QVERIFY(PrintJob(pages, setup).run({1, 2, 3}, progress));
        const QStringList jobs = m_server.takeJobs();
        // All three labels go out in one job, not in one for each page.
        QCOMPARE(jobs.size(), 1);
        const QString options = PrintServer::optionsOf(jobs[0]);
        // The sign before and the blank behind make sure that the whole name of the paper is
        // meant, not one that merely contains it.
        QVERIFY2(options.contains("=Disc ") && options.contains("DiscTray"), qPrintable(options));
        const auto numberPlace = [&](const QString& pdf) {
            for (const Word& word : wordsOf(pdf).value(0))
                if (word.text.contains(data.KojiNo.Value)) return word.place.topLeft();
            return QPointF();
        };
        const QPointF sent = numberPlace(jobs[0]), drawn = numberPlace(print(pages, "disc"));
        // A number that isn't found gives a null point. If it were missing from both PDFs, the
        // distance would be 0 and the next check would pass.
        QVERIFY(!drawn.isNull());
        // The same place to 0.1 mm in both: a job that was scaled to the paper or moved by its
        // margins would show here.
        QVERIFY2(QLineF(sent, drawn).length() < 0.1,
                 qPrintable(QString("%1 %2").arg(sent.x()).arg(sent.y())));
    }

    // A disc has a paper and a tray of its own, and only one side to print on. Looking at another printer
    // changes none of it.
    void keepsThePaperOfALabel() {
        // Makes printing on both sides the printer's default. Only then does 片面 in the dialog show
        // that the label's own rule wins over it.
        m_server.printBothSides();
        QCOMPARE(PrintSetup().sides, Sides::LongEdge);
        LabelDesigner user;
        user.open();
        QStringList chosen;
        // Has to come before run: it lays down what happens once the dialog opens, and run is what
        // opens it.
        LabelDesigner::whenOpen("", [&](QWidget& dialog) {
            const auto list = [&](const char* name) { return dialog.findChild<QComboBox*>(name); };
            list("cboBin")->setCurrentText("Print to CD");
            // To the other printer and back. Each of the three stops adds paper, tray and sides,
            // and the third has to equal the first.
            for (const int printer : {0, 1, 0}) {
                list("cboPrinter")->setCurrentIndex(printer);
                for (const char* name : {"cboPaper", "cboBin", "cboSides"})
                    chosen << list(name)->currentText();
            }
            // Searching by size alone would return to the first paper of that size, so this shows
            // that the choice itself is remembered.
            list("cboPaper")->setCurrentText("A4 (Borderless)"); // the second one of its size
            for (const int printer : {1, 0})
                list("cboPrinter")->setCurrentIndex(printer);
            chosen << list("cboPaper")->currentText();
            LabelDesigner::click(dialog, "cmdCancel");
        });
        LabelDesigner::run("IDM_MNUFILEPRINT");
        const QStringList disc{"CD - 5 inch", "Print to CD", "片面"}, file{"ユーザー設定", "", "片面"};
        QCOMPARE(chosen, disc + file + disc + QStringList("A4 (Borderless)"));
    }

    // A card that follows a disc goes its usual way, and the next disc finds its tray again.
    void givesEachSizeItsTray() {
        LabelDesigner user;
        user.open();
        // Prints by way of the dialog and returns paper and tray as the server got them, such as
        // "Disc DiscTray". An empty tray leaves the dialog as it came up, which is how the test
        // sees what was remembered.
        const auto print = [&](const QString& tray) {
            LabelDesigner::whenOpen("", [&](QWidget& dialog) {
                if (!tray.isEmpty()) dialog.findChild<QComboBox*>("cboBin")->setCurrentText(tray);
                LabelDesigner::click(dialog, "cmdPrint");
            });
            LabelDesigner::run("IDM_MNUFILEPRINT");
            const QString options = PrintServer::optionsOf(m_server.takeJobs().value(0));
            return options.section("PageSize=", 1).section(' ', 0, 0) + ' ' +
                   options.section("InputSlot=", 1).section(' ', 0, 0);
        };
        // Opens another layout of the file by its place in the list, counted from 0.
        const auto show = [](int layout) {
            LabelDesigner::whenOpen("frmSelectLayout", [=](QWidget& dialog) {
                auto* list = dialog.findChild<QTreeWidget*>();
                list->setCurrentItem(list->topLevelItem(layout));
                LabelDesigner::click(dialog, "cmdEdit");
            });
            LabelDesigner::run("IDM_MNUFILEOPEN");
        };
        // The order matters: the tray is chosen only this once. The card must not take it over,
        // and the disc has to get it back without being asked.
        QCOMPARE(print("Print to CD"), "Disc DiscTray");
        show(2);
        QCOMPARE(print({}), "A4 Auto");
        show(0);
        QCOMPARE(print({}), "Disc DiscTray");
        QCOMPARE(user.told, QStringList());
    }

    void tellsOfPaperThatThePrinterLacks_data() {
        QTest::addColumn<int>("number");
        QTest::addColumn<CSize>("size");
        QTest::addColumn<QStringList>("told");
        constexpr int c3 = 28, user = 42;
        const QString advice = "\n印刷の画面で、この大きさの用紙があるプリンタを選んでください。";
        // The sizes are in twips: this one is 324 x 458 mm, the next 20 x 10 and the last 70 x 54.
        // The last two share the number and differ in size alone, yet only the smaller one leads
        // to a message.
        QTest::newRow("common") << c3 << CSize{18371, 25969}
                                << QStringList{"用紙を設定できませんでした。" + advice};
        QTest::newRow("the user's") << user << CSize{1134, 567}
                                    << QStringList{"ユーザー設定にすることができませんでした。" + advice};
        QTest::newRow("made to measure") << user << CSize{3969, 3062} << QStringList();
    }
    void tellsOfPaperThatThePrinterLacks() {
        QFETCH(int, number);
        QFETCH(CSize, size);
        LabelDesigner user;
        LabelStyle style = user.file();
        style.sheets[0].SizeNo = number;
        style.sheets[0].SIZE = size;
        // The changed style has to be stored before open, so that the designer finds it there.
        user.store(style);
        user.open();
        LabelDesigner::whenOpen("", [](QWidget& dialog) { LabelDesigner::click(dialog, "cmdCancel"); });
        LabelDesigner::run("IDM_MNUFILEPRINT");
        QTEST(user.told, "told");
    }

    // A registered offset holds for every sheet that names the position; one of the sheet's own doesn't.
    void takesRegisteredPositions() {
        LabelSheet sheet = shipped("KDefault.ztd").sheets.at(0);
        // Follows an offset from the file of positions to the printed page, then the rules for
        // which offset a sheet gets, and last what becomes of a damaged line.
        CPrintPositions positions = CPrintPositions::read();
        QCOMPARE(positions.marginOf(sheet), QPoint());
        positions[0].Margin = {57, -113}; // 1 mm to the right, 2 mm up
        positions.append({"トレイ2", {850, 142}});
        positions.write();
        positions = CPrintPositions::read();
        QCOMPARE(positions.size(), 2);
        QCOMPARE(positions.marginOf(sheet), QPoint(57, -113));
        QCOMPARE(positions.CreateName(), "印刷位置");

        const LabelData data = longTexts();
        // Prints with the given offset and returns where the number stands on the first page, or a
        // null point if it isn't there.
        const auto place = [&](const QPoint& margin) {
            LabelPages pages(sheet, data, margin);
            for (const Word& word : wordsOf(print(pages, "moved")).value(0))
                if (word.text.contains(data.KojiNo.Value)) return word.place.topLeft();
            return QPointF();
        };
        // The difference of two prints leaves just the offset, whatever the place of the number on
        // the label: 57 and -113 twips are 1 and -2 mm.
        const QPointF way = place(positions.marginOf(sheet)) - place({});
        QVERIFY2(std::abs(way.x() - 1) < 0.1 && std::abs(way.y() + 2) < 0.1,
                 qPrintable(QString("%1 %2").arg(way.x()).arg(way.y())));
        // What leaves the paper is named.
        const auto problemsAt = [&](const QPoint& margin) {
            QStringList problems;
            LabelPages pages(sheet, data, margin);
            print(pages, "moved", &problems);
            return problems.join(u'\n');
        };
        QVERIFY2(!problemsAt({57, -113}).contains("はみ出します"), qPrintable(problemsAt({57, -113})));
        // 850 twips are 15 mm, enough to push the lower part of the label off the paper. The
        // message has to name the page.
        QVERIFY(problemsAt({0, 850}).contains("1 ページ目：写真や文字が用紙からはみ出します"));

        sheet.PosName = "トレイ2";
        QCOMPARE(positions.marginOf(sheet), QPoint(850, 142));
        // Without a name, the sheet's own margin counts; as long as there was one, the registered
        // offset came first.
        sheet.PosName.clear();
        sheet.Margin = {5, 6};
        QCOMPARE(positions.marginOf(sheet), QPoint(5, 6));

        // A line that can't be read is passed over; the others stay.
        QFile file(mdlLX6App::GetMasterFolder() + "/PrtPos.dat");
        QVERIFY(file.open(QFile::ReadOnly));
        QByteArray text = file.readAll();
        file.close();
        QVERIFY(file.open(QFile::WriteOnly));
        // The quotes belong to the search, so that only the whole value 57 is hit and not the same
        // digits inside another number. This spoils the first position and leaves the second as it
        // was.
        file.write(text.replace("\"57\"", "\"x\""));
        file.close();
        QCOMPARE(CPrintPositions::read().size(), 1);
        QCOMPARE(CPrintPositions::read()[0].Name, "トレイ2");
    }
};

// Makes a full QApplication, which the dialogs and their lists need.
QTEST_MAIN(tst_labels)
#include "tst_labels.moc"
