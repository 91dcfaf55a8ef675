// What the preview shows is what is printed: ledgers, thumbnail sheets and the cover go through the real
// print job, and the PDF is held against the preview's picture, its texts against their boxes.
// KEEP_PAGES=FOLDER leaves the PDFs there.
#include "AlbumDocument.h"
#include "CoverDocument.h"
#include "JobFolders.h"
#include "Options.h"
#include "PagePainter.h"
#include "PictureDifference.h"
#include "PrintJob.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "ThumbnailDocument.h"
#include "Twips.h"
#include "basRegCtrlEx.h"
#include "mdlAlbumMain.h"
#include "mdlDesignFileIO.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QPainter>
#include <QProcess>
#include <QRegularExpression>
#include <QTest>

// Prints albums, thumbnail sheets and the cover of one sample job to PDF and checks the result
// from outside, with the Poppler tools pdftoppm, pdftotext and pdfimages. pdfOf does the printing
// and passes each sheet to compare, which draws it once more as the preview does and measures the
// difference. Problems and progress texts are left in m_problems and m_told for the test that
// called. Job, photos and settings are shared: initTestCase builds the job, init resets the
// styles, and tests that change more put it back themselves.
static constexpr int screenDots = 72; // to the inch
// Each sample photo has this many pixels on its longer side, so a smaller image in a PDF has been
// scaled down.
static constexpr int longSide = 1800; // of the photos

// Returns an empty text when the program can't be started, so a missing tool shows up as a failed
// check in the tests.
static QString output(const QString& program, const QStringList& arguments) {
    QProcess process;
    process.start(program, arguments);
    process.waitForFinished();
    return QString::fromUtf8(process.readAllStandardOutput());
}

// Remembers what the user reads.
class Told : public Progress {
public:
    QStringList texts;
    // Empty texts are left out, so the list has only what a user could read. True is returned each
    // time, as nobody cancels here.
    bool step(double, const QString& what, const QString&) override {
        if (!what.isEmpty()) texts << what;
        return true;
    }
};

static void set(const char* name, const QVariant& value, const char* section = "Print") {
    basRegCtrlEx::SaveAppSetting(section, name, value);
}

class tst_pages : public QObject {
    Q_OBJECT

    SampleJob m_sample;
    // Opened in initTestCase and kept open between the tests; a test that closes it has to open it
    // again.
    ProjectDatabase m_job{ProjectDatabase::Owner::Library};
    QTemporaryDir m_folder;
    int m_album = 0;
    int m_photos = 0;

    // Returns the path of the PDF, or an empty text when the job doesn't run to its end. A sheet
    // that differs marks the test as failed, but a QVERIFY inside compare leaves only compare, so
    // the remaining sheets are still looked at.
    QString pdfOf(PagedDocument& document, const QString& name) {
        PrintSetup setup;
        setup.choosePrinter(Printers::all().last().name);
        setup.fitTo(document.pageSize(1));
        const QString keep = qEnvironmentVariable("KEEP_PAGES");
        setup.file = (keep.isEmpty() ? m_folder.path() : keep) + u'/' + name + ".pdf";
        // In a folder that is kept, the PDF of an earlier run could be taken for the new one.
        QFile::remove(setup.file);

        PrintJob print(document, setup);
        Told progress;
        // Sheets are counted, not pages: the spread of the document decides how pages are put on
        // them.
        const SheetPlan plan(document.pageCount(), document.sheetStyle().spread);
        if (!print.run(plan.sheets(), progress)) return {};
        m_problems = print.problems();
        m_told = progress.texts;
        for (int sheet = 1; sheet <= plan.sheetCount(); ++sheet)
            compare(document, setup, sheet);
        return setup.file;
    }

    void compare(PagedDocument& document, const PrintSetup& setup, int sheet) {
        const QString picture = m_folder.filePath("page");
        // With -singlefile only the sheet given by -f is drawn, and the name gets no page number,
        // just .png.
        output("pdftoppm", {"-r", QString::number(screenDots), "-f", QString::number(sheet), "-singlefile",
                            "-png", setup.file, picture});
        const QImage printed(picture + ".png");
        QVERIFY(!printed.isNull());

        QImage preview(printed.size(), QImage::Format_RGB32);
        // Qt takes the resolution from the dots per metre: 72 / 0.0254 gives 2835. With another
        // value, sizes in points would come out different from those in the printed picture.
        preview.setDotsPerMeterX(qRound(screenDots / 0.0254));
        preview.setDotsPerMeterY(qRound(screenDots / 0.0254));
        preview.fill(Qt::white);
        {
            // The painter is in a block of its own, so that it has finished with the image before
            // the image is compared.
            QPainter painter(&preview);
            PagePainter page(painter, 1);
            drawSheet(page, document, setup, sheet);
        }
        const int most = pictureDifference(printed, preview);
        // Kept beside the PDF, so that the two can be looked at together after a failure.
        if (most > 40) preview.save(setup.file + QString(".preview%1.png").arg(sheet));
        QVERIFY2(most <= 40, qPrintable(QString("%1, sheet %2: %3").arg(setup.file).arg(sheet).arg(most)));
    }

    // Where a word stands on a page, in points; empty when it isn't there.
    static QRectF placeOf(const QString& word, const QString& pdf, int page) {
        const QString words = output(
            "pdftotext", {"-bbox", "-f", QString::number(page), "-l", QString::number(page), pdf, "-"});
        static const QRegularExpression form(
            R"re(xMin="([\d.]+)" yMin="([\d.]+)" xMax="([\d.]+)" yMax="([\d.]+)">([^<]*)<)re");
        for (const auto& match : form.globalMatch(words)) {
            // The first word on the page that contains the text counts. pdftotext splits at
            // spaces, so a text with a space in it can't be found this way.
            if (!match.captured(5).contains(word)) continue;
            const auto number = [&](int part) { return match.captured(part).toDouble(); };
            return {QPointF(number(1), number(2)), QPointF(number(3), number(4))};
        }
        return {};
    }

    // To the inch, of the photos that have lost some.
    static int fewestDots(const QString& pdf) {
        int fewest = 9999;
        for (const QString& line : output("pdfimages", {"-list", pdf}).split(u'\n').mid(2)) {
            const QStringList fields = line.simplified().split(u' ');
            if (fields.size() > 13 && fields[2] == "image" &&
                std::max(fields[3].toInt(), fields[4].toInt()) < longSide)
                fewest = std::min({fewest, fields[12].toInt(), fields[13].toInt()});
        }
        return fewest;
    }

    QStringList m_problems;
    QStringList m_told;

private slots:
    void initTestCase() {
        const int works = m_sample.addFolder("護岸工事");
        const int folder = m_sample.addFolder("土工", works);
        QList<int> photos;
        for (int i = 1; i <= 16; ++i) {
            // The title carries the running number, and albums() builds the same title from
            // PicInfoID. This holds as long as the new job numbers its photos from 1 in this
            // order.
            const int photo = m_sample.addPhoto(folder, QString("T%1Z").arg(i, 3, 10, QChar(u'0')));
            photos << photo;
            // The file name has the photo's number in seven digits, such as P0000002.JPG. Every
            // third photo is upright, so both shapes get into the album and the sheets.
            SampleJob::writeJpeg(m_sample.folder() +
                                     QString("/PHOTO/PIC/P%1.JPG").arg(photo, 7, 10, QChar(u'0')),
                                 i % 3 ? QSize(longSide, 1350) : QSize(1350, longSide), i);
        }
        m_album = m_sample.addAlbum("台帳", photos.first(5));
        m_photos = folder;
        // The place is long on purpose: the cover test looks for its last words.
        m_sample.database().insert(
            "tManageInfo",
            {{"ID", 1},
             {"KojiName", "○○川護岸工事"},
             {"KojiPlace", "東京都千代田区霞が関二丁目一番三号から同番四号までの河川敷および堤防の全区間"},
             {"KojiBegin", "20240401"},
             {"CompName", "株式会社△△建設"}});
        // The sample gives up its own connection before m_job opens the same job.
        m_sample.close();
        QVERIFY(m_job.OpenProjectDatabase(m_sample.folder()));
    }

    // Also runs before each data row, so the styles that one layout sets don't reach the next.
    void init() {
        m_problems.clear();
        for (const char* name :
             {"StyleMirror", "StyleCommentPos", "HeaderPrint", "FooterPrint", "StyleSpread"})
            set(name, 0);
    }

    void albums_data() {
        QTest::addColumn<int>("layout");
        QTest::addColumn<bool>("captionsLeft");
        // Even pages are mirrored: each album has some of both.
        for (const int layout : {1, 2, 3, 4, PageLayouts::UserLayout})
            QTest::addRow("layout %d", layout) << layout << (layout % 2 != 0);
    }
    void albums() {
        QFETCH(int, layout);
        QFETCH(bool, captionsLeft);
        // The user's own layout is a copy of a supplied one with its first photo moved. It has to
        // be in the file before PageLayouts are loaded for the document.
        if (layout == PageLayouts::UserLayout) {
            CDesignSheet own = PageLayouts::load().GetLayoutSheet(2, {});
            own.Name = "1sht";
            own.DPages[0].Photos[0].Move(1000, 6000);
            QDir().mkpath(mdlLX6App::GetMasterFolder());
            mdlDesignFileIO::SaveLayoutFile(PageLayouts::userFile(), {own});
        }
        // Puts all pages of the album on the layout under test, whatever they were made with.
        m_job.GetConnection().execute("UPDATE tAlbumPage SET LayoutID = ?, LayoutName = '1sht'", {layout});
        set("LayoutID", layout, "Options");
        set("LayoutName", "1sht", "Options");
        set("StyleCommentPos", captionsLeft ? 0 : 1);
        set("StyleMirror", 1);
        set("HeaderPrint", int(PageLine::JobName));
        set("FooterPrint", int(PageLine::PageOfTotalWord));

        AlbumDocument document(m_job, m_album);
        QCOMPARE(document.title(), "台帳");
        const QString pdf = pdfOf(document, QString("album%1").arg(layout));
        QVERIFY(!pdf.isEmpty());
        QCOMPARE(m_problems, QStringList());
        // Reduced photos must keep at least 300 dots to the inch where they stand on the paper.
        QVERIFY2(fewestDots(pdf) >= 300, qPrintable(QString::number(fewestDots(pdf))));

        const PageLayouts layouts = PageLayouts::load();
        const PageStyle style = PageStyle::load();
        const CLayouts2 pages = mdlAlbumMain::LoadAlbumData(m_job, m_album, layouts);
        // One slot for each of the five photos of the album, however the layout spreads them over
        // pages.
        QCOMPARE(pages.slotCount(), 5);
        for (int page = 1; page <= pages.size(); ++page) {
            // Works out the sheet for this very page number, as mirroring moves the captions on
            // even pages.
            const CDesignSheet sheet = AlbumPage::sheetOf(pages[page - 1], page, layouts, style);
            QVERIFY(!placeOf("○○川護岸工事", pdf, page).isEmpty());
            for (int slot = 1; slot <= pages[page - 1].LayoutPics.size(); ++slot) {
                const auto& boxes = sheet.DPages[0].Coms;
                const auto box = std::ranges::find(boxes, slot, &CCOMPrintStyle::PhotoIndex);
                // The boxes are in twips and pdftotext gives points: 20 twips make one point.
                const QRectF place(box->Left / 20.0, box->Top / 20.0, box->Width() / 20.0,
                                   box->Height() / 20.0);
                const int photo = pages[page - 1].LayoutPics[slot - 1].PicInfoID;
                const QRectF text = placeOf(QString("T%1Z").arg(photo, 3, 10, QChar(u'0')), pdf, page);
                // The middle of the title must lie in the caption of its own slot, with one point
                // to spare, so a caption at the wrong photo is found too.
                QVERIFY2(!text.isEmpty() && place.adjusted(-1, -1, 1, 1).contains(text.center()),
                         qPrintable(QString("page %1, slot %2").arg(page).arg(slot)));
            }
        }
    }

    // The margins only place a header: it runs on to the paper's edge, and what doesn't fit there is told.
    void longHeaders_data() {
        QTest::addColumn<int>("align");
        QTest::addColumn<int>("letters"); // of 10 mm, on paper of 210 mm
        QTest::addColumn<QPoint>("ink");  // from left to right, mm
        QTest::addColumn<bool>("fits");
        // 17 letters of 10 mm take 170 mm. From the left margin at 30 they end at 200, beyond the
        // right margin at 190 but still on the paper.
        QTest::newRow("left") << int(PageLine::Left) << 17 << QPoint(30, 200) << true;
        // The middle between the margins is (30 + 190) / 2 = 110, and 85 mm to each side give 25
        // to 195.
        QTest::newRow("centre") << int(PageLine::Centre) << 17 << QPoint(25, 195) << true;
        QTest::newRow("right") << int(PageLine::Right) << 17 << QPoint(20, 190) << true;
        // 200 mm ending at 190 would have to begin at -10, so the text is cut at the paper's edge
        // and a problem is told.
        QTest::newRow("too long") << int(PageLine::Right) << 20 << QPoint(0, 190) << false;
    }
    void longHeaders() {
        QFETCH(int, align);
        QFETCH(int, letters);
        QFETCH(QPoint, ink);
        QFETCH(bool, fits);
        PageLines lines;
        lines.marginLeft = 30;
        lines.marginRight = 20;
        CFont font;
        // The size is in points: 10 mm are about 28.3.
        font.Size = 10 * 72 / 25.4;
        lines.header = {PageLine::FreeText, QString(letters, u'国'), 20, align, font};
        constexpr int dots = 4; // to the millimetre
        // Only the top 20 mm of the paper are painted, though draw gets the full height of A4; the
        // header lies within them.
        QImage page(210 * dots, 20 * dots, QImage::Format_RGB32);
        page.setDotsPerMeterX(1000 * dots);
        page.setDotsPerMeterY(1000 * dots);
        page.fill(Qt::white);
        QPainter painter(&page);
        PagePainter paper(painter);
        lines.draw(paper, 1, 1, QSizeF(210, 297) * Twips::PerMm, {});
        QCOMPARE(paper.problems().isEmpty(), fits);
        // Holds the millimetre of each dark dot. The outer loop runs from left to right, so the
        // first and last entries are the two ends of the text.
        QList<int> dark;
        for (int x = 0; x < page.width(); ++x)
            for (int y = 0; y < page.height(); ++y)
                if (qGray(page.pixel(x, y)) < 128) dark << x / dots;
        QVERIFY(!dark.isEmpty());
        // The last dot lies inside its millimetre; + 1 gives the right edge of it.
        const QPoint found(dark.first(), dark.last() + 1);
        // Letters don't fill their squares to the edge, so both ends together may be off by 3 mm.
        QVERIFY2((found - ink).manhattanLength() <= 3,
                 qPrintable(QString("%1 to %2").arg(found.x()).arg(found.y())));
    }

    // A header for one works would be printed in the ledgers of all others, unseen.
    void tellsOfHeadersOfOtherWorks() {
        const CPrintManageInfo ours{.KojiName = "護岸工事"}, theirs{.KojiName = "橋梁工事"};
        // Draws the stored lines for the given works and returns how many problems that made; the
        // picture itself isn't used.
        const auto told = [](const CPrintManageInfo& works) {
            QImage page(100, 100, QImage::Format_RGB32);
            QPainter painter(&page);
            PagePainter paper(painter);
            PageLines::load().draw(paper, 1, 1, {11907, 16840}, works);
            return paper.problems().size();
        };
        PageLines lines = PageLines::load();
        lines.header.kind = PageLine::FreeText;
        lines.header.freeText = "中間検査";
        lines.footer.kind = PageLine::PageOfTotal;
        lines.hasTotal = true;
        lines.total = 2;
        // The free text and the fixed total are now tied to these works, so other works get two
        // problems, one for the header and one for the footer.
        lines.save(ours);
        QCOMPARE(told(ours), 0);
        QCOMPARE(told(theirs), 2);
        // Saving unchanged lines for other works doesn't count as agreeing to them; keepFor below
        // does, and the first works stay accepted beside them.
        lines.save(theirs); // other pages of the setup were changed
        QCOMPARE(told(theirs), 2);
        PageLines::load().keepFor(theirs); // printed
        QCOMPARE(told(theirs), 0);
        QCOMPARE(told(ours), 0);
        QCOMPARE(told({.KojiName = "舗装工事"}), 2);
        // Stores the usual lines again, or the tests that follow would print this header.
        PageLines().save({});
    }

    void thumbnails() {
        set("HeaderPrint", int(PageLine::FolderTree));
        set("ThumbCols", 4);
        set("ThumbRows", 3);
        // A comment has the whole cell below its photo.
        m_job.GetConnection().execute("UPDATE tPicInfo SET ManagedVal = ? WHERE PicInfoID = 12",
                                      {QString("150\r\n").repeated(12) + "終わりの行"});
        // Made after the settings and the long comment are stored, so that it prints with them.
        ThumbnailDocument document(m_job, {ThumbnailSource::Folder, m_photos});
        // 4 x 3 cells hold 12 of the 16 photos, so T012Z is the last on page 1 and T013Z the first
        // on page 2.
        QCOMPARE(document.pageCount(), 2);
        const QString pdf = pdfOf(document, "thumbnails");
        QCOMPARE(m_problems, QStringList());
        QVERIFY(!placeOf("T012Z", pdf, 1).isEmpty());
        QVERIFY(!placeOf("終わりの行", pdf, 1).isEmpty());
        QVERIFY(!placeOf("T013Z", pdf, 2).isEmpty());
        // The whole tree stands on the paper.
        QVERIFY(placeOf("護岸工事", pdf, 1).top() > 5);
        QVERIFY(!placeOf("フォルダの内容です", pdf, 1).isEmpty());
        // A level without a folder takes no line.
        const int deep = JobFolders::Add(m_job.RequireConnection(), m_photos, "配筋", 5);
        // 配筋 is indented by three wide spaces and 土工 by one: the levels passed over take no line
        // but still show in the indent.
        QCOMPARE(ThumbnailDocument::GetFolderTreeText(m_job, {ThumbnailSource::Folder, deep}),
                 "護岸工事\r\n　└土工\r\n　　　└配筋\r\nフォルダの内容です");
    }

    void cover() {
        CoverDocument document(m_job);
        const QString pdf = pdfOf(document, "cover");
        QCOMPARE(m_told, QStringList("工事写真帳の表紙を印刷しています･･･"));
        const QString text = output("pdftotext", {pdf, "-"});
        // From 20240401: the year 2024 is the sixth of Reiwa.
        QVERIFY(text.contains("令和6年 4月1日"));
        QVERIFY2(text.contains("全区間"), "the end of a long place is missing");
        QVERIFY(placeOf("株式会社△△建設", pdf, 1).bottom() < 220 * 72 / 25.4);
        // For a word processor a long place has smaller letters, but not its label (工事箇所).
        m_job.GetConnection().execute("UPDATE tManageInfo SET KojiPlace = ?", {QString(60, u'国')});
        const QByteArray line = "\\fs17 " + QByteArray("\\u22269?").repeated(30) + "\\par";
        const QByteArray rtf = CoverDocument(m_job).toRtf();
        QVERIFY(rtf.contains("\\fs24 \\tab \\tab \\tab " + line));
        // The label keeps \fs24, and the smaller size begins only after the tab. The other 30
        // letters stand on a line with tabs in place of the label.
        QVERIFY(rtf.contains("\\fs24 \\tab \\u24037?\\u20107?\\u31623?\\u25152?\\tab " + line));
    }

    void printsJobsThatCannotBeWritten() {
        const QString file = m_job.GetDatabaseFile();
        // Closed before the permissions change, because it is the next opening that finds the file
        // read-only.
        m_job.CloseProjectDatabase(false);
        QVERIFY(QFile::setPermissions(file, QFile::ReadOwner));
        QVERIFY(m_job.OpenProjectFile(file));
        QVERIFY(m_job.IsReadOnly());
        AlbumDocument document(m_job, m_album);
        QVERIFY(!pdfOf(document, "readonly").isEmpty());
        m_job.CloseProjectDatabase(false);
        // Made writable and opened again, as the tests that follow use the same connection.
        QVERIFY(QFile::setPermissions(file, QFile::ReadOwner | QFile::WriteOwner));
        QVERIFY(m_job.OpenProjectFile(file));
    }

    // The user chose whole numbers for a job in millimetres.
    void tellsOfDigitsThatAreCut() {
        SampleJob sample;
        const int folder = sample.addFolder("土工"), photo = sample.addPhoto(folder, "基準高");
        sample.addManagementValues(photo, {{"基準高", "12.350", "12.362"}});
        const int album = sample.addAlbum("台帳", {photo});
        sample.close();
        ProjectDatabase job(ProjectDatabase::Owner::Library);
        QVERIFY(job.OpenProjectDatabase(sample.folder()));
        // Draws the first page only for the problems it tells of; the picture isn't looked at.
        const auto told = [&](PagedDocument&& document) {
            QImage page(1000, 1400, QImage::Format_RGB32);
            QPainter painter(&page);
            PagePainter paper(painter);
            document.drawPage(paper, 1);
            return paper.problems();
        };
        const int usual = Options::value(Option::KanriValuePlace);
        for (const bool isCut : {false, true}) {
            Options::store(Option::KanriValuePlace, isCut ? 0 : usual);
            // The bool is the length of the list: no entry while the digits fit, one when they are
            // cut.
            const QStringList problems(
                isCut, "P0000001.JPG：施工管理値の表では、数値の小数点以下が一部省かれます。"
                       "すべて載せるには、オプションの「設計値と実測値の桁数」を変更してください。");
            QCOMPARE(told(AlbumDocument(job, album)), problems);
            QCOMPARE(told(ThumbnailDocument(job, {ThumbnailSource::Folder, folder})), problems);
        }
        // The option is stored for the program, so the value found at the start is put back.
        Options::store(Option::KanriValuePlace, usual);
    }

    // A photo that is gone leaves its frame, and is named.
    void namesMissingPhotos() {
        // The second photo is one of the five in the album. It isn't restored, which is why this
        // test comes last: Qt Test runs them in the order of declaration.
        QVERIFY(QFile::remove(m_job.GetPicFolder() + "/P0000002.JPG"));
        AlbumDocument document(m_job, m_album);
        // pdfOf also holds the print against the preview, so both must show the same thing where
        // the photo was.
        QVERIFY(!pdfOf(document, "missing").isEmpty());
        QCOMPARE(m_problems.size(), 1);
        QVERIFY(m_problems[0].contains("P0000002.JPG"));
    }
};

QTEST_MAIN(tst_pages)
#include "tst_pages.moc"
