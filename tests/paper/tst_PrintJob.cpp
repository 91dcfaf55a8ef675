// Jobs arrive at the printer as they were ordered, and a failure is told as what it is.
#include "Failure.h"
#include "JobSettings.h"
#include "Messages.h"
#include "PagePainter.h"
#include "PagedDocument.h"
#include "PrintCommand.h"
#include "PrintJob.h"
#include "PrintServer.h"
#include "Progress.h"
#include "Twips.h"
#include "frmPreview.h"

#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QPushButton>
#include <QRegularExpression>
#include <QSpinBox>
#include <QTest>
#include <QTimer>

#include <csignal>
#include <sys/resource.h>

namespace {

// Each page tells its number.
class Pages : public PagedDocument {
public:
    // Open to change, so that a test can switch to booklets while a preview shows the document.
    Spread spread;

    explicit Pages(int count, Spread spread = Spread::None) : spread(spread), m_count(count) {}
    int pageCount() const override { return m_count; }
    // A4 upright for each page, in twips.
    QSizeF pageSize(int) const override { return {Twips::fromMm(210), Twips::fromMm(297)}; }
    QString title() const override { return QStringLiteral("写真帳"); }
    SheetStyle sheetStyle() const override { return {.spread = spread}; }
    void drawPage(PagePainter& painter, int page) override {
        // One inch from the left and the top, where keepsPlaces looks for it. sidesOf reads the
        // number back from the PDF.
        painter.drawText({1440, 1440, 4000, 1000}, QStringLiteral("P%1").arg(page), {.Size = 40});
    }

private:
    int m_count;
};

QString output(const QString& program, const QStringList& arguments) {
    QProcess process;
    process.start(program, arguments);
    // After 30 seconds, or if the program is missing, the text is empty or cut short, and the
    // comparison fails.
    process.waitForFinished();
    return QString::fromUtf8(process.readAllStandardOutput());
}

// The pages on each side of a PDF: "1+2 3+4 5".
QString sidesOf(const QString& pdf) {
    // With -layout two pages on one side stay on one line of text, in the order in which they lie.
    QStringList sides =
        output(QStringLiteral("pdftotext"), {QStringLiteral("-layout"), pdf, QStringLiteral("-")})
            .split(u'\f');
    // pdftotext ends each side with a form feed, so the last piece is empty and isn't a side.
    sides.removeLast();
    for (QString& side : sides)
        side = side.remove(u'P').simplified().replace(u' ', u'+');
    return sides.join(u' ');
}

class GivesUp : public Progress {
public:
    // Lets the job begin and stops it from the middle on; false means that the user gives up.
    bool step(double share, const QString&, const QString&) override { return share < 0.5; }
};

} // namespace

// Sends small documents to a print server made for the tests and reads the PDFs that arrive there.
// A usual test chooses PrintServer::printer() in a PrintSetup, fits the paper, runs a PrintJob or
// a PrintCommand and compares what takeJobs returns. Jobs have to be taken in the test that made
// them, or the next one counts them too. Tests with a dialog set a timer first, as the dialog
// blocks until it is closed.
class tst_PrintJob : public QObject {
    Q_OBJECT

private:
    // One server for all tests, which run in the order of their declaration. tellsFailures stops
    // it, so a test that prints has to stand before that one.
    PrintServer m_server;

private slots:
    // If this fails, Qt Test runs none of the tests, and the server's own message is the one that
    // is seen.
    void initTestCase() { QVERIFY2(m_server.fault().isEmpty(), qPrintable(m_server.fault())); }

    void knowsThePrinter() {
        const QList<Printers::Entry> all = Printers::all();
        // The server's printer, and behind it the one that writes files, which the tests below get
        // with back().
        QCOMPARE(all.size(), 2);
        QCOMPARE(all[0].description, QStringLiteral("事務所のプリンタ"));
        QVERIFY(Printers::get(all[1].name).isFile);

        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        QCOMPARE(setup.chosenPaper().name, QStringLiteral("A4"));
        QCOMPARE(setup.chosenPaper().number, 9);
        QCOMPARE(setup.printer.sources.size(), 4);
        QVERIFY(setup.printer.printsBothSides);
        // Across, and of the two papers of that size the plain one.
        setup.fitTo({Twips::fromMm(297), Twips::fromMm(210)});
        // The page is wider than high. A4 lies upright in the list, so the paper stays A4 and is
        // turned.
        QVERIFY(setup.isLandscape);
        QCOMPARE(setup.chosenPaper().key, QByteArray("A4"));
        const QSizeF card(Twips::fromMm(100), Twips::fromMm(50));
        // choosePaper doesn't find this size, says so and leaves the paper as it was. fitTo below
        // goes on to a paper made to measure, which has no number.
        QVERIFY(!setup.choosePaper(card));
        QCOMPARE(setup.chosenPaper().key, QByteArray("A4"));
        setup.fitTo(card);
        QCOMPARE(setup.chosenPaper().number, Paper::NoNumber);
    }

    // A job keeps the choice, also papers that only this printer has.
    void remembersTheChoice_data() {
        QTest::addColumn<QByteArray>("paper");
        QTest::newRow("A3") << QByteArray("A3");
        QTest::newRow("the second of a size") << QByteArray("A4.Borderless");
        QTest::newRow("the printer's own") << QByteArray("Disc");
        QTest::newRow("made to measure") << QByteArray("Custom.100.0x50.0mm");
    }
    void remembersTheChoice() {
        QFETCH(QByteArray, paper);
        // A4 in twips.
        const QSizeF page(11907, 16840);
        PrintSetup start;
        start.choosePrinter(Printers::all().back().name);
        start.fitTo(page);
        // noteChanges compares with start, the state before the user touched anything, so the
        // changes go into a copy.
        PrintSetup setup = start;
        setup.changePrinter(PrintServer::printer());
        // A paper made to measure comes from fitTo. The others are picked by key below, because
        // two of them have the same size.
        if (paper.startsWith("Custom")) setup.fitTo({Twips::fromMm(100), Twips::fromMm(50)});
        for (int i = 0; i < setup.printer.papers.size(); ++i)
            if (setup.printer.papers[i].key == paper) setup.paper = i;
        setup.source = 2;
        setup.isLandscape = true;
        // A setting that isn't about the printer, to show that noteChanges leaves it alone.
        PageSettings record{.StyleSpread = 2};
        setup.noteChanges(record, start);
        QCOMPARE(record.StyleSpread, short(2));

        // Knows nothing but the record, as when the job is opened another day.
        PrintSetup again;
        again.take(record, page);
        QCOMPARE(again.printer.name, PrintServer::printer());
        // Compared in whole twips, since sizes can differ in fractions after a way through the
        // record.
        QCOMPARE(again.chosenPaper().size.toSize(), setup.chosenPaper().size.toSize());
        QCOMPARE(again.chosenPaper().number, setup.chosenPaper().number);
        QCOMPARE(again.chosenPaper().key, setup.chosenPaper().key);
        QCOMPARE(again.source, 2);
        QVERIFY(again.isLandscape);
    }

    // All else follows the pages, those of the next document, too.
    void remembersNoMoreThanTheChoice() {
        const QSizeF upright(11907, 16840), across = upright.transposed();
        PrintSetup start;
        start.choosePrinter(Printers::all().back().name);
        // With an empty record the page decides, and this one lies across.
        start.take({}, across);
        QVERIFY(start.isLandscape);
        PageSettings record;
        // Compared with itself nothing has changed, so the record stays empty, without a word
        // about the turned paper.
        start.noteChanges(record, start);
        QCOMPARE(record, PageSettings());

        PrintSetup setup = start;
        setup.changePrinter(PrintServer::printer());
        setup.noteChanges(record, start);
        // Only the printer's name is noted. That the paper was turned came from the page, and so
        // the upright page below isn't turned.
        QCOMPARE(record, PageSettings{.PrinterName = PrintServer::printer()});
        PrintSetup again;
        again.take(record, upright);
        QVERIFY(!again.isLandscape);
        QCOMPARE(again.printer.name, PrintServer::printer());

        start = setup = again;
        setup.source = 1;
        // Noted twice against the same start: first the tray, then a printer without it. The
        // second note has to take the tray out of the record again.
        setup.noteChanges(record, start);
        setup.changePrinter(Printers::all().back().name); // which has no such tray
        setup.noteChanges(record, start);
        QCOMPARE(record, PageSettings{.PrinterName = Printers::all().back().name});

        const PageSettings away{.PrinterName = "Away", .PaperBin = 300}; // its server is down today
        // The record is set to away within the call. The name and the tray must outlast a printer
        // that can't be found, as long as the user changes nothing.
        start.take(record = away, upright);
        start.noteChanges(record, start);
        QCOMPARE(record, away);
    }

    // Another printer gets the same paper, unless it takes none of that size.
    void changesThePrinter_data() {
        QTest::addColumn<QSizeF>("before"); // mm
        QTest::addColumn<QByteArray>("paper");
        QTest::newRow("listed") << QSizeF(297, 420) << QByteArray("A3");
        // The file printer lists this size, but the server's printer doesn't and has it made to
        // measure.
        QTest::newRow("made to measure") << QSizeF(148, 210) << QByteArray("Custom.148.0x210.0mm");
        // Larger than the printer takes, so its A4 stands in.
        QTest::newRow("too large") << QSizeF(420, 594) << QByteArray("A4");
    }
    void changesThePrinter() {
        QFETCH(QSizeF, before);
        PrintSetup setup;
        setup.choosePrinter(Printers::all().back().name);
        QVERIFY(setup.choosePaper(before * Twips::PerMm));
        setup.changePrinter(PrintServer::printer());
        QTEST(setup.chosenPaper().key, "paper");
        // fitTo has to answer yes just where the paper has room for the page: for the first two
        // sizes, not for the last.
        QCOMPARE(setup.fitTo(before * Twips::PerMm), setup.hasRoomFor(before * Twips::PerMm));

        // What stood in for it stays behind. What the user chose goes along.
        const QString file = Printers::all().back().name;
        // Copied before the way back, so that both cases begin with the same paper.
        PrintSetup users = setup;
        // Back at the first printer the first size returns, also where A4 stood in for it.
        setup.changePrinter(file);
        QCOMPARE(setup.chosenPaper().size.toSize(), (before * Twips::PerMm).toSize());
        // Taking the paper makes it the user's own choice, even if it is the one that stood in. So
        // A4 goes along to the file printer.
        users.takePaper(users.printer.usualPaper);
        users.changePrinter(file);
        QCOMPARE(users.chosenPaper().name, QStringLiteral("A4"));
    }

    // A label on a roll isn't turned, unless the printer has it that way only.
    void fitsWidePaper_data() {
        QTest::addColumn<QSizeF>("label"); // mm
        QTest::addColumn<QString>("paper");
        QTest::addColumn<bool>("isTurned");
        QTest::newRow("listed") << QSizeF(90, 29) << "Label" << false;
        // The printer lists B5 as 182 × 257 mm only, so the label has to be turned.
        QTest::newRow("listed upright") << QSizeF(257, 182) << "B5" << true;
        QTest::newRow("made to measure") << QSizeF(100, 50) << "Custom.100.0x50.0mm" << false;
        // 350 mm are too wide for the printer but not too long: the paper is made 100 mm wide and
        // the label turned.
        QTest::newRow("too wide") << QSizeF(350, 100) << "Custom.100.0x350.0mm" << true;
        // An empty name stands for no paper at all. fitToWidePaper then has to return false.
        QTest::newRow("too small") << QSizeF(20, 10) << "" << true;
    }
    void fitsWidePaper() {
        QFETCH(QSizeF, label);
        QFETCH(QString, paper);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        QCOMPARE(setup.fitToWidePaper(label * Twips::PerMm), !paper.isEmpty());
        QTEST(setup.isLandscape, "isTurned");
        // The same label by another way, fitted for the file printer first. The change of printer
        // must end at the same paper, turned or not.
        PrintSetup changed;
        changed.choosePrinter(Printers::all().back().name);
        changed.fitToWidePaper(label * Twips::PerMm);
        changed.changePrinter(PrintServer::printer());
        QCOMPARE(changed.chosenPaper().key, setup.chosenPaper().key);
        QCOMPARE(changed.isLandscape, setup.isLandscape);
        if (paper.isEmpty()) return;
        Pages document(1);
        NoProgress progress;
        QVERIFY(PrintJob(document, setup).run({1}, progress));
        // value(0) gives an empty text if no job came, so the checks fail without reading past the
        // list.
        const QString job = m_server.takeJobs().value(0), options = PrintServer::optionsOf(job);
        // The blank behind the name keeps a longer name that begins alike from passing.
        QVERIFY2(options.contains("PageSize=" + paper + ' '), qPrintable(options));
        // The width of the side in points, 72 to an inch. For the turned B5 that is its height:
        // 182 mm, or about 516 points.
        const double width = (setup.isLandscape ? label.height() : label.width()) * 72 / 25.4;
        const QString size = output("pdfinfo", {job}).section("Page size:", 1).simplified();
        QVERIFY2(std::abs(size.section(' ', 0, 0).toDouble() - width) < 1, qPrintable(size));
    }

    // What the user has set for his printer in the system, except for what the dialog and the pages decide.
    void keepsTheUsersOptions() {
        const QString place = QDir::homePath() + "/.cups";
        QDir().mkpath(place);
        QFile file(place + "/lpoptions");
        QVERIFY(file.open(QIODevice::WriteOnly));
        // CUPS reads a user's own options from this file. number-up and the two paper options
        // collide with what the pages need.
        file.write("Default Office ColorModel=Gray print-quality=5 number-up=4 PageSize=B5 media=B5\n");
        file.close();
        // Removes the file also when a check returns early, so that later tests don't print with
        // these options.
        const auto remove = qScopeGuard([&] { file.remove(); });
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        // The user's paper is the start; the page decides in the next step.
        QCOMPARE(setup.chosenPaper().key, "B5");
        QVERIFY(setup.fitTo(QSizeF(210, 297) * Twips::PerMm));
        Pages document(1);
        NoProgress progress;
        QVERIFY(PrintJob(document, setup).run({1}, progress));
        const QString options = PrintServer::optionsOf(m_server.takeJobs().value(0));
        for (const char* option : {"ColorModel=Gray", "print-quality=5", "PageSize=A4"})
            QVERIFY2(options.contains(option), qPrintable(options));
        // number-up would put four pages on a side. B5 must be gone from PageSize and from media
        // alike.
        for (const char* option : {"number-up=4", "B5"})
            QVERIFY2(!options.contains(option), qPrintable(options));
    }

    void printsEachSheetAsOrdered_data() {
        QTest::addColumn<Spread>("spread");
        QTest::addColumn<int>("copies");
        QTest::addColumn<bool>("collated");
        QTest::addColumn<Sides>("sides");
        QTest::addColumn<QList<int>>("range"); // first, last, parity
        // One text for each job that arrives, with its sides divided by blanks.
        QTest::addColumn<QStringList>("jobs");
        // A last page of 0 means up to the end, a parity of 0 both odd and even pages.
        const QList<int> all{1, 0, 0};
        using S = Spread;
        QTest::newRow("plain") << S::None << 1 << true << Sides::One << all << QStringList{"1 2 3 4 5"};
        // Collated copies come as jobs of their own, one for each copy.
        QTest::newRow("collated") << S::None << 2 << true << Sides::One << all
                                  << QStringList{"1 2 3 4 5", "1 2 3 4 5"};
        // Copies that aren't collated stay in one job, with each sheet repeated in it.
        QTest::newRow("not collated")
            << S::None << 2 << false << Sides::One << all << QStringList{"1 1 2 2 3 3 4 4 5 5"};
        QTest::newRow("both sides, collated")
            << S::None << 2 << true << Sides::LongEdge << all << QStringList{"1 2 3 4 5", "1 2 3 4 5"};
        // A sheet is repeated with both its sides: 1 2 1 2. Page 5 gets a blank back, or its
        // second copy would land on the back of the first.
        QTest::newRow("both sides, not collated")
            << S::None << 2 << false << Sides::LongEdge << all << QStringList{"1 2 1 2 3 4 3 4 5  5 "};
        // Pages 2 to 5 are 2, 3, 4 and 5; the odd ones are 3 and 5.
        QTest::newRow("odd pages of a range")
            << S::None << 1 << true << Sides::One << QList{2, 5, 1} << QStringList{"3 5"};
        QTest::newRow("booklet") << S::FirstPlace << 2 << false << Sides::One << all
                                 << QStringList{"1+2 1+2 3+4 3+4 5 5"};
        QTest::newRow("booklet, page 1 alone")
            << S::SecondPlace << 2 << true << Sides::One << all << QStringList{"1 2+3 4+5", "1 2+3 4+5"};
        // The range counts pages, not sides: 1 to 3 gives page 1 alone and 2+3, without 4+5.
        QTest::newRow("booklet, both sides") << S::SecondPlace << 2 << false << Sides::ShortEdge
                                             << QList{1, 3, 0} << QStringList{"1 2+3 1 2+3"};
    }
    void printsEachSheetAsOrdered() {
        QFETCH(Spread, spread);
        QFETCH(int, copies);
        QFETCH(bool, collated);
        QFETCH(Sides, sides);
        QFETCH(QList<int>, range);
        Pages document(5, spread);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        // Two A4 pages side by side need A3 across.
        setup.fitTo(spread == Spread::None ? QSizeF(11907, 16840) : QSizeF(23814, 16840));
        setup.copies = copies;
        setup.isCollated = collated;
        setup.sides = sides;
        NoProgress progress;
        QVERIFY(PrintJob(document, setup)
                    .run(SheetPlan(5, spread).sheets(range[0], range[1], Parity(range[2])), progress));
        QStringList jobs;
        for (const QString& pdf : m_server.takeJobs())
            jobs.append(sidesOf(pdf));
        // Compares the number of jobs as well as their sides.
        QTEST(jobs, "jobs");
    }

    void takesCopiesForOneJob() {
        Pages document(1);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        setup.fitTo(document.pageSize(1));
        setup.copies = 2;
        // The same setup is printed twice. The two copies, which arrive as two jobs, hold for the
        // first time only.
        for (const int copies : {2, 1}) {
            // Set before run, whose dialog blocks; it fires once the dialog handles events.
            QTimer::singleShot(0, qApp, [] {
                QApplication::activeModalWidget()
                    ->findChild<QPushButton*>(QStringLiteral("cmdPrint"))
                    ->click();
            });
            PrintCommand command{document, setup};
            QCOMPARE(command.run(nullptr), PrinterDialog::Print);
            QCOMPARE(m_server.takeJobs().size(), copies);
        }
    }

    // For ledgers, as long as the program runs. Labels begin on one side.
    void holdsTheChoiceForAPrinter() {
        m_server.printBothSides();
        Pages document(1);
        // The second round turns both choices round, so neither check can pass on a value that was
        // there before. The choice outlives the test: later ones begin with what the last round
        // leaves.
        for (const Sides sides : {Sides::ShortEdge, Sides::One}) {
            const bool isCollated = sides == Sides::One;
            QTimer::singleShot(0, qApp, [&] {
                QWidget* dialog = QApplication::activeModalWidget();
                dialog->findChild<QComboBox*>("cboSides")->setCurrentIndex(int(sides));
                dialog->findChild<QCheckBox*>("chkCollate")->setChecked(isCollated);
                dialog->findChild<QPushButton*>("cmdPrint")->click();
            });
            PrintSetup setup;
            setup.fitTo(document.pageSize(1));
            QCOMPARE((PrintCommand{document, setup}.run(nullptr)), PrinterDialog::Print);
            QCOMPARE(m_server.takeJobs().size(), 1);
            // A new setup, made without the old one, has to begin with the choice. Only one made
            // with OneSided leaves the sides out.
            QCOMPARE(PrintSetup().sides, sides);
            QCOMPARE(PrintSetup().isCollated, isCollated);
            QCOMPARE(PrintSetup(PrintSetup::OneSided).sides, Sides::One);
        }
    }

    // The preview stays at its page when booklets come or go, and that is the one that is printed.
    void printsThePageThatIsShown() {
        Pages document(10);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        setup.fitTo({23814, 16840});
        // Takes the place of the page setup: it switches the document to booklets and reports a
        // change.
        frmPreview preview(nullptr, document, setup, {.pageSetup = [&](QWidget*) {
                               document.spread = Spread::FirstPlace;
                               return true;
                           }});
        // One page to a sheet so far, so this is page 5.
        preview.showSheet(5);
        const auto click = [](const char* name) {
            QApplication::activeModalWidget()->findChild<QAbstractButton*>(QLatin1String(name))->click();
        };
        // The inner timer is set before the click on page setup. It fires when events are handled
        // next, with booklets on by then, and prints the current sheet.
        QTimer::singleShot(0, qApp, [&] {
            QTimer::singleShot(0, qApp, [&] {
                click("optCurrent");
                click("cmdPrint");
            });
            click("cmdPageSet");
        });
        preview.print();
        // The sheets are now 1+2, 3+4 and 5+6, so page 5 is on the third.
        QCOMPARE(preview.currentSheet(), 3);
        QCOMPARE(sidesOf(m_server.takeJobs().value(0)), QStringLiteral("5+6"));
    }

    void tellsOfPagesThatAreCutOff_data() {
        QTest::addColumn<QSizeF>("paper");
        QTest::addColumn<Spread>("spread");
        QTest::addColumn<QStringList>("pages");
        const QSizeF a4(11907, 16840), a3(16840, 23814);
        QTest::newRow("as the page lies") << a4 << Spread::None << QStringList();
        QTest::newRow("across") << a4.transposed() << Spread::None << QStringList(); // it is turned
        // Half as wide and half as high, so both pages are cut.
        QTest::newRow("smaller") << a4 / 2 << Spread::None << QStringList{"1", "2"};
        QTest::newRow("larger") << a3 << Spread::None << QStringList();
        QTest::newRow("booklet") << a3.transposed() << Spread::FirstPlace << QStringList();
        // Page 1 lies in the first place and fits; page 2 beside it falls off the paper.
        QTest::newRow("booklet on small paper") << a4 << Spread::FirstPlace << QStringList{"2"};
        // Here page 1 lies in the second place of its sheet and is cut, while page 2 begins the
        // next sheet and fits.
        QTest::newRow("booklet, page 1 alone") << a4 << Spread::SecondPlace << QStringList{"1"};
    }
    void tellsOfPagesThatAreCutOff() {
        QFETCH(QSizeF, paper);
        QFETCH(Spread, spread);
        Pages document(2, spread);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        setup.fitTo(paper);
        NoProgress progress;
        PrintJob job(document, setup);
        // Without an accepts function the job runs in spite of problems and only lists them.
        QVERIFY(job.run(SheetPlan(2, spread).sheets(), progress));
        // Taken and dropped, so that the next test doesn't find this job.
        m_server.takeJobs();
        QStringList pages;
        // A problem begins with its page number and a blank, as in "2 ページ目：", so the first part is
        // the number.
        for (const QString& problem : job.problems())
            pages << problem.section(u' ', 0, 0);
        QTEST(pages, "pages");
    }

    // Before anything is sent: then it can still be declined.
    void asksBeforePrinting_data() {
        QTest::addColumn<bool>("accepts");
        QTest::newRow("accepted") << true;
        QTest::newRow("declined") << false;
    }
    void asksBeforePrinting() {
        QFETCH(bool, accepts);
        Pages document(3);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        // Too small for the page, which gives one problem for each of the three pages.
        setup.fitTo(document.pageSize(1) / 2);
        NoProgress progress;
        PrintJob job(document, setup);
        QStringList told;
        job.accepts = [&](const QStringList& problems) {
            // Kept to show that the question came with all problems at once.
            told = problems;
            return accepts;
        };
        QCOMPARE(job.run({1, 2, 3}, progress), accepts);
        QCOMPARE(told.size(), 3);
        // The answer comes before sending: a declined job leaves nothing at the server.
        QCOMPARE(m_server.takeJobs().size(), accepts ? 1 : 0);
    }
    // Whoever declines finds the dialog again, as he left it, and so does who meets a printer that refuses.
    void goesBackToTheDialog_data() {
        QTest::addColumn<double>("paper");
        QTest::addColumn<QString>("told");
        // The size of the paper as a share of the page. At 0.5 the page is too large and the
        // question comes first; at 1.0 it fits, and the job gets as far as the printer that
        // refuses.
        QTest::newRow("declined") << 0.5 << "用紙に収まりません。";
        QTest::newRow("refused") << 1.0 << "プリンタ「事務所のプリンタ」は印刷を受け付けていません。";
    }
    void goesBackToTheDialog() {
        QFETCH(double, paper);
        QFETCH(QString, told);
        QStringList steps;
        const Messages::Answers answers([&](const Messages::Message& message) {
            // An unexpected message is noted with its full text, so the comparison at the end
            // shows it.
            steps << (message.text.contains(told) ? "told" : message.text);
            // Declines where No is offered, and only confirms a plain message.
            return message.buttons & QMessageBox::No ? QMessageBox::No : QMessageBox::Ok;
        });
        m_server.refuse(true);
        // The server is shared, so it has to accept jobs again even if a check here returns early.
        const auto accept = qScopeGuard([this] { m_server.refuse(false); });
        Pages document(1);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        setup.fitTo(document.pageSize(1) * paper);
        setup.copies = 2;
        QTimer timer;
        // Fires again and again, because the dialog is expected twice. While something else or
        // nothing is open, it does nothing.
        connect(&timer, &QTimer::timeout, [&] {
            auto* dialog = qobject_cast<PrinterDialog*>(QApplication::activeModalWidget());
            if (!dialog) return;
            steps << "copies " + dialog->findChild<QSpinBox*>("txtCopies")->text();
            // The first visit has just noted its one step and prints. Later ones cancel, which
            // ends run.
            dialog->findChild<QPushButton*>(steps.size() == 1 ? "cmdPrint" : "cmdCancel")->click();
        });
        timer.start(20);
        PrintCommand command{document, setup};
        QCOMPARE(command.run(nullptr), PrinterDialog::Cancelled);
        // The second "copies 2" shows that the dialog came back with what was set in it.
        QCOMPARE(steps, QStringList({"copies 2", "told", "copies 2"}));
    }

    // Nothing to print is told, and a good file stays.
    void printsNoEmptyFile() {
        QStringList steps;
        const Messages::Answers answers([&](const Messages::Message& message) {
            steps << message.text;
            return QMessageBox::Ok;
        });
        Pages document(3);
        PrintSetup setup;
        setup.choosePrinter(Printers::all().back().name);
        setup.file = "/dev/full"; // would be told, too
        QTimer timer;
        connect(&timer, &QTimer::timeout, [&] {
            auto* dialog = qobject_cast<PrinterDialog*>(QApplication::activeModalWidget());
            if (!dialog) return;
            // Up to page 1 and then only even pages: nothing is left of the three.
            dialog->findChild<QSpinBox*>("txtTo")->setValue(1);
            dialog->findChild<QComboBox*>("cboParity")->setCurrentIndex(2);
            // No message yet means the first visit. Once one was told, the dialog is cancelled.
            dialog->findChild<QPushButton*>(steps.isEmpty() ? "cmdPrint" : "cmdCancel")->click();
        });
        timer.start(20);
        PrintCommand command{document, setup};
        QCOMPARE(command.run(nullptr), PrinterDialog::Cancelled);
        // Just this one message: the file, on which each write would fail, wasn't tried.
        QCOMPARE(steps, QStringList{"印刷するページがありません。"});
    }

    // Each kind of problem is seen, however many there are of another.
    void sortsProblems() {
        QStringList problems{"2 ページ目：用紙に収まりません。", "4 ページ目：用紙に収まりません。",
                             "5 ページ目：用紙に収まりません。", "6 ページ目：用紙に収まりません。",
                             "9 ページ目：用紙に収まりません。"};
        // Comments of 59 photos.
        for (int i = 1; i < 60; ++i)
            problems << QString("P%1.JPG：コメントが枠に収まりません。").arg(i);
        problems << "ヘッダーの文字が用紙に収まりません。";
        // The limit of 2 holds for each kind. Pages 4 to 6 follow each other and count as one
        // entry, which leaves page 9 as the one more; of the 59 comments 57 are left. The last
        // problem names no place and stands alone.
        QCOMPARE(problemsByKind(problems, 2).split('\n'),
                 QStringList({"用紙に収まりません。", "　2 ページ目、4～6 ページ目 ほか 1 件",
                              "コメントが枠に収まりません。", "　P1.JPG、P2.JPG ほか 57 件",
                              "ヘッダーの文字が用紙に収まりません。"}));
    }

    // Nothing is shrunk or moved on the way: letters lie where they were drawn.
    void keepsPlaces_data() {
        QTest::addColumn<QSizeF>("page");
        QTest::newRow("A4") << QSizeF(11907, 16840);
        QTest::newRow("A3") << QSizeF(16840, 23814);
    }
    void keepsPlaces() {
        QFETCH(QSizeF, page);
        Pages document(1);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        setup.fitTo(page);
        NoProgress progress;
        QVERIFY(PrintJob(document, setup).run({1}, progress));
        const QString text =
            output(QStringLiteral("pdftotext"),
                   {QStringLiteral("-bbox"), m_server.takeJobs().value(0), QStringLiteral("-")});
        // The first word on the page, with its left and upper edge in points.
        const QRegularExpression word(QStringLiteral("word xMin=\"([0-9.]+)\" yMin=\"([0-9.]+)\""));
        const QRegularExpressionMatch place = word.match(text);
        QVERIFY2(std::abs(place.captured(1).toDouble() - 72) < 1, qPrintable(text)); // an inch from the edges
        // 1440 twips are 72 points. The height gets more room, as the box of a word doesn't begin
        // exactly where its text was placed.
        QVERIFY2(std::abs(place.captured(2).toDouble() - 72) < 3, qPrintable(text));
    }

    void tellsFailures() {
        Pages document(3);
        PrintSetup setup;
        setup.choosePrinter(PrintServer::printer());
        NoProgress progress;
        // Runs the job and returns what its failure says, or an empty text if none was thrown.
        const auto failure = [&]() -> QString {
            try {
                PrintJob(document, setup).run({1, 2, 3}, progress);
            } catch (const Failure& failure) {
                return failure.description();
            }
            return {};
        };
        m_server.refuse(true);
        QVERIFY2(failure().contains(QStringLiteral("受け付けていません")), qPrintable(failure()));
        m_server.refuse(false);

        // The disk takes no more.
        rlimit before;
        getrlimit(RLIMIT_FSIZE, &before);
        // A write past the limit raises this signal, which would end the test program. Ignored, it
        // lets the write fail with an error, as on a full disk.
        signal(SIGXFSZ, SIG_IGN);
        // Only the soft limit falls, to 2000 bytes. The hard one stays, so that the old value can
        // be set again.
        const rlimit little{2000, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &little);
        // Kept until the limit is lifted: a check that failed before would return and leave the
        // limit on for the rest of the run.
        const QString cutOff = failure();
        setrlimit(RLIMIT_FSIZE, &before);
        QVERIFY2(cutOff.contains(QStringLiteral("失敗しました")), qPrintable(cutOff));

        GivesUp user;
        // A user who stops is no failure: run returns false and throws nothing.
        QVERIFY(!PrintJob(document, setup).run({1, 2, 3}, user));
        // None of the jobs above may have arrived, neither those that failed nor the one that was
        // stopped.
        QCOMPARE(m_server.takeJobs(), QStringList());

        // Comes last, as nothing can be printed afterwards. The test that follows only writes
        // files.
        m_server.stop();
        QVERIFY2(failure().contains(QStringLiteral("プリンタ エラーです。")), qPrintable(failure()));
    }

    void writesFiles() {
        QTemporaryDir folder;
        Pages document(2);
        PrintSetup setup;
        setup.choosePrinter(Printers::all().back().name);
        setup.fitTo(document.pageSize(1));
        setup.file = folder.filePath(QStringLiteral("album.pdf"));
        NoProgress progress;
        QVERIFY(PrintJob(document, setup).run({1, 2}, progress));
        QCOMPARE(sidesOf(setup.file), QStringLiteral("1 2"));
        // pdfinfo adds the name of the paper when the size of the page matches it.
        QVERIFY(output(QStringLiteral("pdfinfo"), {setup.file}).contains(QStringLiteral("(A4)")));
        // The folder "none" doesn't exist, so the file can't be made, and that has to come as a
        // Failure.
        setup.file = folder.filePath(QStringLiteral("none/album.pdf"));
        QVERIFY_EXCEPTION_THROWN(PrintJob(document, setup).run({1, 2}, progress), Failure);
    }
};

QTEST_MAIN(tst_PrintJob)
#include "tst_PrintJob.moc"
