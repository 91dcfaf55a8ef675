// Photo ledgers, measured on paper: where photos, captions and small figures stand, that nothing is covered
// or cut off without being told, and that all sheets are bound at the same edge. Millimetres throughout.
// KEEP_PAGES=FOLDER leaves the PDFs there.
#include "AlbumDocument.h"
#include "DeletePhotos.h"
#include "PagePainter.h"
#include "PrintJob.h"
#include "PrintServer.h"
#include "PrintedPages.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "ThumbnailDocument.h"
#include "WorkTime.h"
#include "basRegCtrlEx.h"
#include "mdlLXDBPicInfoData.h"

#include <QDir>
#include <QPainter>
#include <QTest>

namespace {

// Photos are of one colour each, by their place on the page; figures have their own.
constexpr QRgb colors[] = {0xff0000, 0x00c000, 0x0000ff, 0xff00ff};
// Unlike the photos' colours, so that a figure isn't measured as part of a photo.
constexpr QRgb figureColor = 0xffc000;

// QRectF itself takes a width and a height when given four numbers; the tables here hold edges.
QRectF fromTo(double left, double top, double right, double bottom) {
    return {QPointF(left, top), QPointF(right, bottom)};
}

// Of the ledgers of one to four photos with captions at the left.
struct Boxes {
    // Measured from the top left corner of the page, before any mirroring or binding margin. The
    // figure stands beside the caption on pages for one photo and inside the caption's box on the
    // others.
    QRectF photo, caption, figure;
};
// The first index is the number of photos on the page less one, the second the slot. On pages for
// four the slots run down the left column and then down the right one, 136 mm further on.
const QList<QList<Boxes>> captionsLeft{
    {{fromTo(24.5, 25, 264.5, 110), fromTo(24.5, 115, 129.5, 185), fromTo(134.5, 140, 194.5, 185)}},
    {{fromTo(63, 16.5, 187, 140.5), fromTo(19, 16.5, 59, 140.5), fromTo(19, 110.5, 59, 140.5)},
     {fromTo(63, 156.5, 187, 280.5), fromTo(19, 156.5, 59, 280.5), fromTo(19, 250.5, 59, 280.5)}},
    {{fromTo(63, 16.5, 187, 100.5), fromTo(19, 16.5, 59, 100.5), fromTo(19, 70.5, 59, 100.5)},
     {fromTo(63, 106.5, 187, 190.5), fromTo(19, 106.5, 59, 190.5), fromTo(19, 160.5, 59, 190.5)},
     {fromTo(63, 196.5, 187, 280.5), fromTo(19, 196.5, 59, 280.5), fromTo(19, 250.5, 59, 280.5)}},
    {{fromTo(44, 24, 144, 95), fromTo(13, 24, 41, 95), fromTo(13, 74, 41, 95)},
     {fromTo(44, 115, 144, 186), fromTo(13, 115, 41, 186), fromTo(13, 165, 41, 186)},
     {fromTo(180, 24, 280, 95), fromTo(149, 24, 177, 95), fromTo(149, 74, 177, 95)},
     {fromTo(180, 115, 280, 186), fromTo(149, 115, 177, 186), fromTo(149, 165, 177, 186)}}};

// The tolerance holds for each edge by itself, so a width may be off by twice as much, 1.6 mm.
bool isNear(const QRectF& one, const QRectF& other, double tolerance = 0.8) {
    const auto close = [=](double a, double b) { return std::abs(a - b) <= tolerance; };
    return close(one.left(), other.left()) && close(one.top(), other.top()) &&
           close(one.right(), other.right()) && close(one.bottom(), other.bottom());
}

QString told(const QRectF& rect) {
    return QString("%1, %2 to %3, %4")
        .arg(rect.left(), 0, 'f', 1)
        .arg(rect.top(), 0, 'f', 1)
        .arg(rect.right(), 0, 'f', 1)
        .arg(rect.bottom(), 0, 'f', 1);
}

// Settings belong to the application and not to a test, so a value set here lasts until it is
// overwritten; init() does that for most of them.
void set(const char* name, const QVariant& value, const char* section = "Print") {
    basRegCtrlEx::SaveAppSetting(section, name, value);
}

} // namespace

// A test lays out an album with makeAlbum(), changes settings, prints to a PDF and reads that back
// through PrintedPages. Photos are found by their colour and captions by their text, and both are
// compared with the boxes above. Photos are counted through the whole album, and that count
// decides the caption's number and whether there is a figure, so the tests must count in the same
// order as makeAlbum().
class tst_Ledger : public QObject {
    Q_OBJECT

    QTemporaryDir m_folder;
    // Declared before m_job and so destroyed after it: the sample job outlasts the database that
    // is open on its folder.
    std::unique_ptr<SampleJob> m_sample;
    ProjectDatabase m_job{ProjectDatabase::Owner::Library};
    int m_album = 0;
    // Problems of the last job that print() ran to its end; read them after the call.
    QStringList m_problems;

    // The caption as textIn() gives it, without blanks and line breaks: "No.12+5.0 左岸" appears as
    // "No.12+5.0左岸". The number has four digits, so photo 7 is 写真0007. Texts changed in
    // makeAlbum() have to be changed here too.
    static QString caption(int photo) {
        return QString("コンクリート工コンクリート護岸工現場打基礎コンクリート写真%1基礎型枠の設置状況確認No."
                       "12+5.0左岸2024-04-01幅1000/1002高さ500/498")
            .arg(photo, 4, 10, QChar(u'0'));
    }

    // An album with a page for each of the layouts, from 1 to 4 photos. Every third photo has a small figure.
    void makeAlbum(const QList<int>& layouts) {
        // The database must let go of the old folder before the next statement replaces the sample
        // job.
        m_job.CloseProjectDatabase(false);
        m_sample = std::make_unique<SampleJob>();
        const Database& rows = m_sample->database();
        Transaction transaction(rows);
        const int folder = m_sample->addFolder("護岸工事");
        // A picture of one colour, saved at the highest quality so that the colour can still be
        // recognised on the page.
        const auto paint = [this](const QString& file, QRgb color) {
            QImage image(64, 48, QImage::Format_RGB32);
            image.fill(color);
            image.save(m_sample->folder() + "/PHOTO/" + file, "JPG", 100);
        };
        QList<int> photos;
        for (const int layout : layouts)
            for (int slot = 0; slot < layout; ++slot) {
                // Counts from 1 as the photos are added. The file is named by this number, so it
                // has to match the one that addPhoto() gives in a new job.
                const int id = int(photos.size()) + 1;
                photos << m_sample->addPhoto(
                    folder, QString("写真%1基礎型枠の設置状況確認").arg(id, 4, 10, QChar(u'0')),
                    {{"Folder3", "コンクリート工"},
                     {"Folder4", "コンクリート護岸工"},
                     {"Folder5", "現場打基礎コンクリート"},
                     {"Place", "No.12+5.0 左岸"},
                     {"ManagedVal", "幅 1000 / 1002\r\n高さ 500 / 498"},
                     {"FigFileFlags", id % 3 == 0 ? 2 : 0}});
                paint(QString("PIC/P%1.JPG").arg(id, 7, 10, QChar(u'0')), colors[slot]);
                // The same rule as for FigFileFlags above: photos 3, 6, 9 and so on have a figure,
                // and the tests expect it of just these.
                if (id % 3 != 0) continue;
                // Drawings have numbers of their own, so the file is named by what addDrawing()
                // returns and not by the photo.
                const int drawing = m_sample->addDrawing(id);
                paint(QString("DRA/D%1.JPG").arg(drawing, 7, 10, QChar(u'0')), figureColor);
            }
        m_album = m_sample->addAlbum("検査用", photos);
        // The pictures are 4:3 and many boxes are not, such as the 124 mm squares on pages for
        // two. Kept in shape, a picture would leave a strip bare and its colour wouldn't show the
        // box's edges.
        rows.execute("UPDATE tAlbumPics SET DispMode = 2"); // photos fill their boxes
        // The pages are written anew below, so that each gets the layout asked for under its own
        // number.
        rows.execute("DELETE FROM tAlbumPage");
        for (int page = 1; page <= layouts.size(); ++page)
            rows.insert("tAlbumPage",
                        {{"AlbumID", m_album}, {"PageNo", page}, {"LayoutID", layouts[page - 1]}});
        // Has to come before the sample job is closed and m_job opens the same folder, or the rows
        // would be missing there.
        transaction.commit();
        m_sample->close();
        QVERIFY(m_job.OpenProjectDatabase(m_sample->folder()));
    }

    // A PDF, as it was saved or as the printer got it.
    QString print(const QString& name, Sides sides = Sides::One, PrintServer* server = nullptr) {
        AlbumDocument document(m_job, m_album);
        PrintSetup setup;
        // With a server the job goes to its printer; otherwise the last printer of the list writes
        // setup.file.
        setup.choosePrinter(server ? PrintServer::printer() : Printers::all().last().name);
        setup.fitTo(document.pageSize(1));
        setup.sides = sides;
        const QString keep = qEnvironmentVariable("KEEP_PAGES");
        setup.file = (keep.isEmpty() ? m_folder.path() : keep) + u'/' + name + ".pdf";
        NoProgress progress;
        PrintJob job(document, setup);
        if (!job.run(SheetPlan(document.pageCount(), Spread::None).sheets(), progress)) return {};
        m_problems = job.problems();
        // Gives an empty name if no job reached the server.
        return server ? server->takeJobs().value(0) : setup.file;
    }

private slots:
    // Runs before each row of a data table too, so mirroring or a margin from one row can't shift
    // the boxes of the next. OffsetHorz isn't among these; the test that changes it sets it back.
    void init() {
        set("LayoutID", 3, "Options");
        for (const char* name : {"StyleCommentPos", "StyleMirror", "StyleBindPos", "StyleBindWidth",
                                 "StyleSpread", "HeaderPrint", "FooterPrint"})
            set(name, 0);
    }

    // Captions and figures change sides on even pages, photos keep their order.
    void standsWhereItBelongs_data() {
        QTest::addColumn<int>("layout");
        QTest::addColumn<bool>("mirrors");
        for (const int layout : {1, 2, 3, 4})
            for (const bool mirrors : {false, true})
                QTest::addRow("%d photos%s", layout, mirrors ? ", mirrored" : "") << layout << mirrors;
    }
    void standsWhereItBelongs() {
        QFETCH(int, layout);
        QFETCH(bool, mirrors);
        // Three pages, so that an even one lies between two odd ones. As photos are counted on,
        // figures fall on different slots: with four to a page, photos 3, 6, 9 and 12 are slot 3,
        // slot 2, and slots 1 and 4.
        makeAlbum({layout, layout, layout});
        set("StyleMirror", int(mirrors));
        const QList<PrintedPages::Page> pages =
            PrintedPages(print(QString("places%1%2").arg(layout).arg(mirrors))).pages();
        QCOMPARE(m_problems, QStringList());
        QCOMPARE(pages.size(), 3);
        const double width = pages[0].paper.width();
        int photo = 0;
        for (int number = 1; number <= 3; ++number)
            for (int slot = 0; slot < layout; ++slot) {
                ++photo;
                const PrintedPages::Page& page = pages[number - 1];
                const bool isTurned = mirrors && number == 2;
                // The boxes of the mirrored page lie at the other side; the row has the same photos in them.
                const int box = isTurned && layout == 4 ? (slot + 2) % 4 : slot;
                // Mirrors a box at the middle of the paper, where left and right change roles: on
                // a width of 210, 63 to 187 becomes 23 to 147.
                const auto placed = [&](const QRectF& place) {
                    return isTurned ? fromTo(width - place.right(), place.top(), width - place.left(),
                                             place.bottom())
                                    : place;
                };
                // On a mirrored page for four, slot 0 takes box 2. Its 180 to 280 becomes 17 to
                // 117 on paper 297 wide, so the first photo still stands at the left.
                const Boxes& expected = captionsLeft[layout - 1][box];
                const QString what = QString("page %1, slot %2: ").arg(number).arg(slot + 1);
                const QRectF found = page.placeOf(colors[slot]);
                QVERIFY2(isNear(found, placed(expected.photo)), qPrintable(what + told(found)));
                QRectF room = placed(expected.caption);
                const bool hasFigure = photo % 3 == 0;
                // The caption has to end above a figure that lies in its box. On pages for one
                // photo the two don't overlap, and the caption keeps its full height.
                if (hasFigure && expected.figure.intersects(expected.caption))
                    room.setBottom(expected.figure.top());
                QCOMPARE(page.textIn(room.adjusted(0, 0, 0, 0.5)), caption(photo));
                // A word belongs to the caption if its centre lies in the room, and then all of it
                // has to, within 0.3 mm. Testing the whole word first would pass over those that
                // stick out.
                for (const PrintedPages::Word& word : page.words)
                    if (room.contains(word.place.center()))
                        QVERIFY2(room.adjusted(-0.3, -0.3, 0.3, 0.3).contains(word.place),
                                 qPrintable(what + word.text + ' ' + told(word.place)));
            }
    }

    // 300 photos on pages for one to four, with a margin so wide that some captions leave the paper: each is
    // whole, or its page was named before. And each sheet is bound at the same edge, whatever lies on it.
    void bindsAllSheetsAlike_data() {
        QTest::addColumn<bool>("toPrinter");
        QTest::addColumn<bool>("bindsAtTop");
        QTest::newRow("file") << false << false;
        QTest::newRow("printer") << true << false;
        QTest::newRow("printer, short edge") << true << true;
    }
    void bindsAllSheetsAlike() {
        QFETCH(bool, toPrinter);
        QFETCH(bool, bindsAtTop);
        constexpr double margin = 20;
        QList<int> layouts;
        // Eight pages with 20 photos, 15 times: 120 pages and 300 photos. The order puts each
        // layout on an odd and on an even page, so each is met on fronts and on backs.
        for (int i = 0; i < 15; ++i)
            layouts += {3, 4, 2, 1, 4, 3, 1, 2};
        makeAlbum(layouts);
        set("StyleBindWidth", margin);
        set("StyleBindPos", int(bindsAtTop));
        std::unique_ptr<PrintServer> server;
        if (toPrinter) server = std::make_unique<PrintServer>();
        const QString pdf = print("bound", bindsAtTop ? Sides::ShortEdge : Sides::LongEdge, server.get());
        const QList<PrintedPages::Page> pages = PrintedPages(pdf).pages();
        QCOMPARE(pages.size(), 120);
        int photo = 0, named = 0;
        for (int number = 1; number <= pages.size(); ++number) {
            const int layout = layouts[number - 1];
            // Pages for one and for four photos are wider than high, the others upright.
            const bool isAcross = layout == 1 || layout == 4;
            // A copy, because a page from the printer may have to be turned before it is measured.
            PrintedPages::Page page = pages[number - 1];
            if (toPrinter) {
                // The printer gets all sheets upright, wide pages too; those are turned back so
                // that the boxes above fit them.
                QVERIFY(page.paper.width() < page.paper.height());
                // The side that is bound lies at the left of fronts, or at the top: there the page has its
                // top, or its left side.
                if (isAcross) page = page.turned(bindsAtTop ? 3 : 1);
            }
            // The bound edge of a back is the opposite side of the page, so the contents move the
            // other way there.
            const double shift = number % 2 == 1 ? margin : -margin;
            // Wide pages bound at the top and upright ones bound at the side move sideways, the
            // others up or down. Page 2, for four photos and bound at the side, moves up by 20:
            // its first photo stands at 4 to 75 instead of 24 to 95.
            const QPointF moved = isAcross == bindsAtTop ? QPointF(shift, 0) : QPointF(0, shift);
            const bool isNamed = m_problems.filter(QString("%1 ページ目：").arg(number)).size() > 0;
            named += isNamed;
            for (int slot = 0; slot < layout; ++slot) {
                ++photo;
                const Boxes& expected = captionsLeft[layout - 1][slot];
                const QString what = QString("page %1, slot %2: ").arg(number).arg(slot + 1);
                const QRectF sheet({}, page.paper), found = page.placeOf(colors[slot]);
                // What leaves the paper can't be found, so the expected box is cut at the sheet
                // too: a bottom edge of 280.5 moved down by 20 counts as 297.
                QVERIFY2(isNear(found, expected.photo.translated(moved) & sheet),
                         qPrintable(what + told(found)));
                // Only the caption is let off. The photo was measured and counted before, so the
                // captions of later pages keep their right numbers.
                if (isNamed) continue;
                QRectF room = expected.caption.translated(moved);
                QVERIFY2(page.textIn(room) == caption(photo), qPrintable(what + page.textIn(room)));
            }
            for (const PrintedPages::Word& word : std::as_const(page.words))
                QVERIFY2(isNamed || QRectF({}, page.paper).contains(word.place), qPrintable(word.text));
        }
        // With no page named, the margin would have cut nothing off and the test would prove
        // little; with 100 or more of the 120, hardly any caption would have been compared.
        QVERIFY2(named > 0 && named < 100, qPrintable(QString::number(named)));
    }

    // A header and a number at the outer edge, where the margin moves one or the other off the paper.
    void keepsLinesOnBoundPaper() {
        // Two wide sheets and two upright ones, so that both kinds have a front and a back.
        makeAlbum({4, 4, 3, 3});
        set("StyleBindWidth", 15);
        set("HeaderPrint", PageLine::FreeText);
        set("HeaderFreeText", "護岸");
        set("FooterPrint", PageLine::PageWord);
        set("FooterAlign", PageLine::Right);
        const QList<PrintedPages::Page> pages = PrintedPages(print("lines", Sides::LongEdge)).pages();
        QCOMPARE(m_problems, QStringList());
        QCOMPARE(pages.size(), 4);
        for (int number = 1; number <= pages.size(); ++number) {
            const PrintedPages::Page& page = pages[number - 1];
            // Both lines have to keep 4 mm from the edges of the paper, in spite of the margin.
            const QRectF paper = QRectF({}, page.paper).adjusted(4, 4, -4, -4);
            // The box around all photos of the page: the header is looked for above it, the number
            // below. Pages for three lack the fourth colour, which must add nothing.
            QRectF photos;
            for (const QRgb color : colors)
                photos |= page.placeOf(color);
            QCOMPARE(page.textIn(fromTo(4, 4, paper.right(), photos.top())), "護岸");
            QCOMPARE(page.textIn(fromTo(4, photos.bottom(), paper.right(), paper.bottom())),
                     QString("%1ページ").arg(number));
        }
    }

    // Thumbnails make room for the margin, on either side of a sheet.
    void thumbnailsMakeRoom() {
        makeAlbum({4, 4, 4, 4});
        set("StyleBindWidth", 30);
        set("OffsetHorz", 10);
        ThumbnailDocument document(m_job, {ThumbnailSource::Album, m_album});
        PrintSetup setup;
        setup.choosePrinter(Printers::all().last().name);
        setup.fitTo(document.pageSize(1));
        setup.sides = Sides::LongEdge;
        setup.file = m_folder.filePath("thumbnails.pdf");
        NoProgress progress;
        PrintJob job(document, setup);
        // The pages are made in this call, so the offset can be set back right after it.
        QVERIFY(job.run({1, 2}, progress));
        set("OffsetHorz", 0);
        const QList<PrintedPages::Page> pages = PrintedPages(setup.file).pages();
        // 5 columns between margins of 12.7 mm: 210 - 25.4 - 30 - 10 leave 29 mm to each.
        const double left[] = {12.7 + 30 + 10, 12.7 + 10};
        // On the front, margin and offset both push from the left: 52.7 mm. On the back the margin
        // lies at the right, and only the offset is left: 22.7 mm.
        for (const int page : {0, 1}) {
            // Photo 1 has the first colour and is on the first sheet. Photo 16, the last, has the
            // fourth and so is on the second.
            const QRectF first = pages[page].placeOf(colors[page == 0 ? 0 : 3]);
            QVERIFY2(first.left() > left[page] && first.right() <= 210 - 12.7, qPrintable(told(first)));
            for (const PrintedPages::Word& word : pages[page].words)
                QVERIFY2(word.place.left() > left[page] && word.place.right() < 210 - 12.7,
                         qPrintable(word.text + told(word.place)));
        }
        QCOMPARE(job.problems().filter("ページ目"), QStringList());
    }

    // A colleague deletes a photo while a preview is open, and corrects another while its pages are made.
    void tellsWhatOthersChange_data() {
        QTest::addColumn<bool>("isAlbum");
        QTest::newRow("album") << true;
        QTest::newRow("thumbnails") << false;
    }
    void tellsWhatOthersChange() {
        QFETCH(bool, isAlbum);
        makeAlbum({4, 4});
        std::unique_ptr<JobDocument> document;
        if (isAlbum)
            document = std::make_unique<AlbumDocument>(m_job, m_album);
        else
            document =
                std::make_unique<ThumbnailDocument>(m_job, ThumbnailSource{ThumbnailSource::Album, m_album});
        // A second connection to the same folder plays the other computer; the document learns of
        // its changes only through the database.
        ProjectDatabase colleague(ProjectDatabase::Owner::Library);
        QVERIFY(colleague.OpenProjectDatabase(m_sample->folder()));

        PrintSetup setup;
        setup.choosePrinter(Printers::all().last().name);
        setup.file = m_folder.filePath("changed.pdf");
        class Meanwhile : public Progress {
        public:
            std::function<void()> happens;
            bool step(double, const QString&, const QString&) override {
                // The function is taken out before it is called, so the change happens at the
                // first step only and a later print runs undisturbed.
                if (const auto once = std::exchange(happens, {})) once();
                return true;
            }
        } progress;
        // Prints the document that is already open, where the member of the same name would make a
        // new one, and returns just the problems that speak of changes.
        const auto print = [&] {
            setup.fitTo(document->pageSize(1));
            PrintJob job(*document, setup);
            job.run(SheetPlan(document->pageCount(), Spread::None).sheets(), progress);
            return job.problems().filter("変更");
        };

        QCOMPARE(document->follow(), QList<int>());
        QCOMPARE(DeletePhotos(colleague, {5}, false).photos, QList<int>{5});
        // Photo 5 is the first on page 2 of the album, while the thumbnails have all eight photos
        // on page 1.
        QCOMPARE(document->follow(), isAlbum ? QList<int>{2} : QList<int>{1});
        // A change is told once; the second question finds the document up to date.
        QCOMPARE(document->follow(), QList<int>());
        // The deletion was followed before printing, so it is no longer a problem, and the words
        // below show the page without photo 5.
        QCOMPARE(print(), QStringList());
        const QString words = PrintedPages(setup.file).pages().constLast().textIn({0, 0, 300, 300});
        QVERIFY2(words.contains("写真0006") && !words.contains("写真0005"), qPrintable(words));

        progress.happens = [&] {
            // Photo 1 is on page 1 of both documents, so both have to name that page.
            mdlLXDBPicInfoData::SetItem(colleague, 1, PhotoItem::PicFileTitle, "着工前");
        };
        QCOMPARE(print(), QStringList("1 ページ目：印刷の準備をしているあいだに、"
                                      "ほかのパソコンで変更されました。"));
        // This job starts with the new title already stored, and nothing changes meanwhile.
        QCOMPARE(print(), QStringList());
    }

    // Whatever is chosen for photos.
    void keepsDrawingsWhole_data() {
        QTest::addColumn<int>("dispMode");
        for (const int mode : {0, 1, 2})
            QTest::addRow("mode %d", mode) << mode;
    }
    void keepsDrawingsWhole() {
        QFETCH(int, dispMode);
        QFile drawing(m_folder.filePath("plan.dxf"));
        QVERIFY(drawing.open(QIODevice::WriteOnly));
        // Two lines from corner to corner of 400 by 100, so the ink spans the whole drawing and
        // has its shape, 4:1.
        drawing.write("0\nSECTION\n2\nENTITIES\n"
                      "0\nLINE\n8\n0\n10\n0\n20\n0\n11\n400\n21\n100\n"
                      "0\nLINE\n8\n0\n10\n0\n20\n100\n11\n400\n21\n0\n0\nENDSEC\n0\nEOF\n");
        drawing.close();
        QImage page(400, 400, QImage::Format_RGB32);
        page.fill(Qt::white);
        QPainter painter(&page);
        // The box of 6000 units has to span the 400 pixels of the page, 15 units to each, whatever
        // resolution the image reports.
        PagePainter paper(painter, 96.0 / page.logicalDpiX());
        AlbumPage::drawPicture(paper, {0, 0, 6000, 6000}, {drawing.fileName(), 0, dispMode, 4});
        QRect ink;
        // Grows a rectangle around all dark pixels; faint ones from smoothed edges don't count.
        for (int y = 0; y < page.height(); ++y)
            for (int x = 0; x < page.width(); ++x)
                if (qGray(page.pixel(x, y)) < 200) ink |= QRect(x, y, 1, 1);
        // The drawing has to fill the width and keep its shape: about 400 by 100. Stretched to the
        // square box it would be 400 by 400, and 400 - 1600 is far outside the tolerance.
        QVERIFY2(ink.width() > 380 && std::abs(ink.width() - ink.height() * 4) < 20,
                 qPrintable(QString("%1 x %2").arg(ink.width()).arg(ink.height())));
    }

    // A box that a damaged layout has for a caption may be kilometres high and wide.
    void drawsNoLinesBesideThePage() {
        CDesignSheet sheet = PageLayouts::load().GetLayoutSheet(1, {});
        // The cast assigns only the part of the base class; the rest of the box stays as the
        // layout has it. From one edge to the other it is 4,000,000,000, more than a 32-bit int
        // holds.
        static_cast<CPhotoPrintStyle&>(sheet.DPages[0].Coms[0]) = {-2'000'000'000, -2'000'000'000,
                                                                   2'000'000'000, 2'000'000'000};
        QImage page(800, 600, QImage::Format_RGB32);
        page.fill(Qt::white);
        QPainter painter(&page);
        PagePainter paper(painter);
        CLayout2 content;
        content.add({});
        const WorkTime timer;
        AlbumPage::draw(paper, content, 1, sheet, {});
        // Time is what is tested: drawing lines over the whole box instead of the part on the page
        // would take far too long.
        QVERIFY2(timer.elapsed() < 5000, qPrintable(QString::number(timer.elapsed())));
    }
};

QTEST_MAIN(tst_Ledger)
#include "tst_Ledger.moc"
