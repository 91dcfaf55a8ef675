// Albums in a job: what loading makes of what is stored, how photos fill the pages, and captions.
#include "AlbumFonts.h"
#include "AlbumPage.h"
#include "Captions.h"
#include "Failure.h"
#include "JobFolders.h"
#include "PageLayouts.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "SampleJob.h"
#include "basRegCtrlEx.h"
#include "mdlAlbumMain.h"
#include "mdlLX5RegView.h"
#include "mdlLXDBPicInfoData.h"

#include <QFile>
#include <QTest>

#include <sys/wait.h>
#include <unistd.h>

using namespace mdlAlbumMain;

// Each test gets a new sample job from init(), so photo and album numbers start at 1 and can be
// written as literals. A test first fills the job through m_sample, then calls open() and from
// there works through m_job and rows(). Settings outlive a test, which is why init() writes those
// that the results depend on.
class tst_Album : public QObject {
    Q_OBJECT

    std::unique_ptr<SampleJob> m_sample;
    std::unique_ptr<ProjectDatabase> m_job;
    PageLayouts m_layouts = PageLayouts::load();
    int m_folder = 0;

    ProjectDatabase& job() { return *m_job; }
    const Database& rows() { return m_job->GetConnection(); }
    // The sample gives up its own connection before the library opens the folder. What m_sample
    // adds must therefore come before this call; later changes go through rows().
    void open() {
        m_sample->close();
        QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
    }
    CLayouts2 load(int album) { return LoadAlbumData(job(), album, m_layouts); }

    // "1 2 | 3-1 _ | " : two pages; the second has drawing 1 of photo 3 and a blank slot.
    static QString told(const CLayouts2& pages) {
        QStringList texts;
        for (const CLayout2& page : pages) {
            QStringList slots_;
            for (const CLayoutPic& slot : page.LayoutPics)
                slots_ << (slot.isBlank()   ? QString("_")
                           : slot.SubID > 0 ? QString("%1-%2").arg(slot.PicInfoID).arg(slot.SubID)
                                            : QString::number(slot.PicInfoID));
            texts << slots_.join(' ');
        }
        return texts.join(" | ");
    }

    static void set(const char* section, const char* name, const QVariant& value) {
        basRegCtrlEx::SaveAppSetting(section, name, value);
    }

private slots:
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_job = std::make_unique<ProjectDatabase>(ProjectDatabase::Owner::Library);
        m_folder = m_sample->addFolder("土工");
        set("Print", "PrtTitle", 0);
        set("Print", "TitleParagraph", 1);
        set("Print", "CloseBlank", 1);
        set("Print", "ShootDateFormat", "yyyy-MM-dd");
        set("Options", "LayoutID", 3);
        set("Options", "AlbumDispMode", 0);
    }

    void loadingFollowsThePhotos() {
        for (int i = 0; i < 5; ++i)
            m_sample->addPhoto(m_folder, QString("写真%1").arg(i + 1));
        m_sample->addDrawing(2, "図");
        const int other = m_sample->addFolder("別");
        m_sample->addPhoto(other, "別の写真");
        // Of 5, 2, 2, 3, 6 the repeated 2 shows once, with its printed drawing behind it as 2-1,
        // and 3 drops out because its FlagsPrint1 is 0. That leaves "5 2 2-1 6", from two folders.
        const int picked = m_sample->addAlbum("検査用", {5, 2, 2, 3, 6});
        m_sample->database().execute("UPDATE tPicInfoDra SET DraFilePrint1 = 1");
        m_sample->database().execute("UPDATE tPicInfo SET FlagsPrint1 = 0 WHERE PicInfoID = 3");
        m_sample->database().execute("UPDATE tAlbumPics SET PageTop = 1 WHERE vno = 1");
        // FolderID and Mode 1 tie this album to the first folder. Only 4 is kept of what was
        // stored, and the printed photos 1, 2 and 5 are added from the folder.
        const int gathered = m_sample->addAlbum({}, {4, 6});
        m_sample->database().execute("UPDATE tAlbumInfo SET FolderID = ?, Mode = 1 WHERE AlbumID = ?",
                                     {m_folder, gathered});
        open();

        QCOMPARE(told(load(picked)), "5 2 2-1 6");
        // PageTop was stored at vno 1, yet the album stays on one page and its first slot comes
        // back without the mark.
        QVERIFY(!load(picked)[0].LayoutPics[0].PageTop);
        QCOMPARE(load(picked)[0].LayoutPics[2].PhotoFile, job().GetDraFolder() + "/D0000001.JPG");
        // What was stored comes first, the rest of the folder behind it; photo 6 lies elsewhere.
        QCOMPARE(told(load(gathered)), "4 1 2 2-1 | 5");
        // The album now stores 4, 1, 2, 5 while the folder still counts 1 to 5, so the orders
        // differ until SortPhotosByAlbum() rearranges the folder and 4 becomes its first photo.
        SaveAlbumData(job(), gathered, load(gathered));
        QVERIFY(AlbumOrderDiffers(job(), gathered));
        QVERIFY(SortPhotosByAlbum(job(), gathered));
        QVERIFY(!AlbumOrderDiffers(job(), gathered));
        QCOMPARE(JobFolders::GetFolderPhotoIDs(job().RequireConnection(), m_folder).first(), 4);
        // Photos that aren't printed have no place in the album that could differ.
        PhotoFolders::OrderPhotos(rows(), m_folder, {3, 4, 1, 2, 5});
        QVERIFY(!AlbumOrderDiffers(job(), gathered));
        // This album was not tied to a folder, so there is no folder order to change and the call
        // says so by returning false.
        QVERIFY(!SortPhotosByAlbum(job(), picked));

        rows().execute("UPDATE tPicInfo SET KeyFlags = '1' WHERE PicInfoID = 5");
        // With ExtractFlag set, the folder's photos are narrowed to those with matching KeyFlags.
        // That also removes 4, which was stored in the album, and leaves 5 alone.
        rows().execute("UPDATE tAlbumInfo SET ExtractFlag = 1");
        QCOMPARE(told(load(gathered)), "5");
    }

    void savesWhatItLoads() {
        m_sample->addPhoto(m_folder, "一");
        m_sample->addPhoto(m_folder, "二");
        m_sample->addPhoto(m_folder, "三", {{"FlagsPrint1", 0}});
        m_sample->addDrawing(1, "図");
        m_sample->database().execute("UPDATE tPicInfoDra SET DraFilePrint1 = 1");
        open();
        AlbumInfo info;
        info.AlbumName = "台帳";
        const int album = AddAlbum(job(), info);
        set("Options", "AlbumDispMode", 2);
        // The same photo twice in one request takes one slot. The display mode is copied from the
        // option into the slot at this moment.
        QCOMPARE(AddPhotosToAlbum(job(), album, {1, 1}).added, 1);
        QCOMPARE(load(album)[0].LayoutPics[0].DispMode, 2);
        // Each photo lands in one count: 1 has a slot already, 2 is new, and 3 has FlagsPrint1 at
        // 0.
        const AddedPhotos more = AddPhotosToAlbum(job(), album, {1, 2, 3});
        QCOMPARE(more.added, 1);
        QCOMPARE(more.known, 1);
        QCOMPARE(more.notPrinted, 1);
        // One that has a slot, but doesn't show.
        rows().execute("UPDATE tPicInfo SET FlagsPrint1 = 0 WHERE PicInfoID = 2");
        // Being unprinted outweighs being known: photo 2 has its slot, but is counted under
        // notPrinted.
        QCOMPARE(AddPhotosToAlbum(job(), album, {2}).notPrinted, 1);
        rows().execute("UPDATE tPicInfo SET FlagsPrint1 = 1 WHERE PicInfoID = 2");

        CLayouts2 pages = load(album);
        pages[0].LayoutID = 2;
        pages.insert(1, CLayout2{{4, {}}, true, {}});
        CLayoutPic blank;
        blank.CommentMode = 0;
        // The page held 1, 1-1 and 2; a blank at index 1 moves the drawing to index 2 and photo 2
        // to index 3, which the next lines rely on. With two places a page, Repaginate() then
        // gives "1 _ |  | 1-1 2", the empty page staying between them.
        pages[0].add(blank, 1);
        pages[0].LayoutPics[2].BorderStyle = 1; // the drawing's
        pages[0].LayoutPics[2].CommentRTF = RichText::fromPlain("図の説明", {});
        pages[0].LayoutPics[3].CommentMode = 0;
        pages[0].LayoutPics[3].CommentRTF = RichText::fromPlain("自由", {});
        Repaginate(pages, m_layouts);
        QCOMPARE(told(pages), "1 _ |  | 1-1 2");
        SaveAlbumData(job(), album, pages);

        // The blank slot stood between photo 1 and its drawing. On loading, the drawing moves up
        // behind the photo and the blank moves on to the third page, so photo 2 is now at
        // again[2].LayoutPics[1].
        const CLayouts2 again = load(album);
        // A drawing follows its photo.
        QCOMPARE(told(again), "1 1-1 |  | _ 2");
        QCOMPARE(again[0].LayoutPics[1].BorderStyle, 1);
        QCOMPARE(RichText::toPlain(again[0].LayoutPics[1].CommentRTF), "図の説明");
        QCOMPARE(RichText::toPlain(again[2].LayoutPics[1].CommentRTF), "自由");
        QVERIFY(again[1].BlankPage);
        // The count takes in the drawing and the blank slot: 1, 1-1, _ and 2.
        QCOMPARE(GetAlbumInfo(job(), album)->PicCount, 4);
        // Saving to a number that no album has throws; it doesn't create the album.
        QVERIFY_THROWS_EXCEPTION(Failure, SaveAlbumData(job(), album + 1, pages));

        DeleteAlbum(job(), album);
        QCOMPARE(rows().number("SELECT count(*) FROM tAlbumPics"), 0);
        QVERIFY(!GetAlbumInfo(job(), album));
    }

    // Killed at any moment: the old album or the new one.
    void savingIsAllOrNothing() {
        m_sample->addPhotos(m_folder, 300);
        QList<int> photos;
        for (int id = 1; id <= 300; ++id)
            photos << id;
        const int album = m_sample->addAlbum("台帳", photos);
        open();
        const CLayouts2 whole = load(album);
        CLayouts2 half = whole;
        half.resize(half.size() / 2);
        SaveAlbumData(job(), album, half);
        const QString old = told(load(album));
        // Closed before the fork, so that the child opens a connection of its own and doesn't
        // inherit this one.
        m_job->CloseProjectDatabase(false);

        for (int moment = 0; moment < 12; ++moment) {
            const pid_t child = fork();
            if (child == 0) {
                ProjectDatabase writer(ProjectDatabase::Owner::Library);
                writer.OpenProjectDatabase(m_sample->folder());
                // The child must not return into the test runner, so it swaps the two contents
                // without end until it is killed.
                for (;;) {
                    SaveAlbumData(writer, album, whole);
                    SaveAlbumData(writer, album, half);
                }
            }
            // The twelve kills come 15 to 55.7 ms after the fork, 3.7 ms apart, so they can hit
            // different points of opening and saving.
            usleep(useconds_t(15'000 + moment * 3'700));
            kill(child, SIGKILL);
            // Waits until the child is really gone, and with it its hold on the files, before the
            // job is opened again.
            waitpid(child, nullptr, 0);
            QVERIFY(m_job->OpenProjectDatabase(m_sample->folder()));
            const QString now = told(load(album));
            // A mixture of both contents, or an album cut short, would match neither text.
            QVERIFY2(now == old || now == told(whole), qPrintable(now));
            m_job->CloseProjectDatabase(false);
        }
    }

    void fillsPages_data() {
        QTest::addColumn<QList<int>>("layouts"); // 0: a blank page
        QTest::addColumn<int>("photos");
        QTest::addColumn<int>("pageTop"); // the photo that begins a page
        QTest::addColumn<QString>("pages");
        // One page is given for seven photos; further pages take over the last layout until all
        // have a place.
        QTest::newRow("grows") << QList<int>{3} << 7 << 0 << "1 2 3 | 4 5 6 | 7";
        // Layout 4 holds all four photos on the first page, and the two pages left over are
        // dropped.
        QTest::newRow("shrinks") << QList<int>{4, 4, 4} << 4 << 0 << "1 2 3 4";
        // There is room for four, but photo 3 carries PageTop and leaves the rest of the first
        // page empty.
        QTest::newRow("page top") << QList<int>{4} << 4 << 3 << "1 2 | 3 4";
        // A blank page between filled ones keeps its place and takes no photo; the one at the end
        // is dropped.
        QTest::newRow("blank between") << QList<int>{2, 0, 2, 0} << 4 << 0 << "1 2 |  | 3 4";
        // Three a page is what layout 3 holds, the one that init() stores as LayoutID.
        QTest::newRow("layout gone") << QList<int>{9} << 4 << 0 << "1 2 3 | 4";
    }
    void fillsPages() {
        QFETCH(QList<int>, layouts);
        QFETCH(int, photos);
        QFETCH(int, pageTop);
        CLayouts2 pages;
        for (const int layout : layouts)
            pages << CLayout2{{layout, {}}, layout == 0, {}};
        for (int id = 1; id <= photos; ++id) {
            CLayoutPic slot;
            slot.PicInfoID = id;
            slot.PageTop = id == pageTop;
            // All slots go onto the last page whatever its room, as sharing them out is left to
            // Repaginate(). The second call must be refused, since a page doesn't take the same
            // photo twice.
            QVERIFY(pages.last().add(slot));
            QVERIFY(!pages.last().add(slot));
        }
        Repaginate(pages, m_layouts);
        QTEST(told(pages), "pages");

        QCOMPARE(pages.slotCount(), photos);
        // Slots are numbered from 1 through the whole album, so 0 and one past the end have no
        // place. Blank pages use up no number.
        QVERIFY(!pages.locate(0));
        QVERIFY(!pages.locate(photos + 1));
        for (int number = 1; number <= photos; ++number) {
            QCOMPARE(pages.numberOf(*pages.locate(number)), number);
            QCOMPARE(pages.findPhoto(number), pages.locate(number));
        }
    }

    void endsWithoutRoomForPhotos() {
        // With no places for photos in the built-in sheets, adding page after page would never use
        // up the slot. The call has to throw, and must leave the pages as they were.
        PageLayouts none = m_layouts;
        for (CDesignSheet& sheet : none.builtIn)
            sheet.DPages[0].Photos.clear();
        CLayouts2 pages{CLayout2()};
        pages[0].add({});
        const QString before = told(pages);
        QVERIFY_THROWS_EXCEPTION(Failure, Repaginate(pages, none));
        QCOMPARE(told(pages), before);
    }

    // A caption has the largest part of its box that a small figure leaves, on any side of it.
    void captionsLieBesideFigures() {
        // Takes centimetres and gives twips, 567 to the centimetre, cut to whole numbers: 8.2
        // becomes 4649. Figure and expected caption go through the same rounding, so their edges
        // can be compared exactly. PhotoIndex 1 ties each box to the first photo of the page.
        const auto box = [](double left, double top, double right, double bottom) {
            CCOMPrintStyle box;
            box.PhotoIndex = 1;
            box.Left = int(left * 567);
            box.Top = int(top * 567);
            box.Right = int(right * 567);
            box.Bottom = int(bottom * 567);
            return box;
        };
        CLayoutPic slot;
        slot.FigureFile = "plan.jpg";
        CLayout2 page;
        page.add(slot);
        CDesignSheet sheet;
        sheet.DPages = {CDesignPage()};
        CDesignPage& boxes = sheet.DPages[0];
        boxes.Photos = {box(0, 0, 12.8, 8)};
        boxes.Coms = {box(0, 10, 12.8, 16.5)};
        const std::pair<CCOMPrintStyle, CCOMPrintStyle> cases[] = {
            {box(8.2, 10, 12.8, 14), box(0, 10, 8.2, 16.5)}, // cm: the figure, what it leaves
            {box(0, 10, 4, 16.5), box(4, 10, 12.8, 16.5)},
            {box(0, 14, 12.8, 16.5), box(0, 10, 12.8, 14)},
            {box(0, 8, 12.8, 11), box(0, 11, 12.8, 16.5)}};
        // In the first case the strip to the left measures 8.2 by 6.5 cm, about 53 square cm, and
        // the one below the figure 12.8 by 2.5, which is 32, so the left one wins. In the last
        // case the figure starts above the caption box and only the part that reaches into it
        // counts.
        for (const auto& [figure, left] : cases) {
            boxes.Beens = {figure};
            QCOMPARE(AlbumPage::boxesOf(page, sheet)[0].caption,
                     QRectF(QPointF(left.Left, left.Top), QPointF(left.Right, left.Bottom)));
        }
    }

    void captions_data() {
        QTest::addColumn<QVariantMap>("settings");
        QTest::addColumn<QString>("text");
        const QVariantMap titles{{"PrtTitle", 1}};
        // The place of shooting is empty, and CloseBlank from init() closes the gap it would
        // leave. The next row sets CloseBlank to 0 and shows the empty line; its date gives 2005
        // as year 17 of Heisei.
        QTest::newRow("plain") << QVariantMap() << "床掘\r\n着工前\r\n2005-04-01\r\n幅 = 1.005(1.000)";
        QTest::newRow("blank lines") << QVariantMap{{"CloseBlank", 0}, {"ShootDateFormat", "ggge年M月d日"}}
                                     << "床掘\r\n着工前\r\n\r\n平成17年4月1日\r\n幅 = 1.005(1.000)";
        QTest::newRow("titles") << QVariantMap{{"PrtTitle", 1}, {"TitleParagraph", 0}}
                                << "細別: 床掘\r\n写真タイトル: 着工前\r\n撮影箇所: \r\n撮影年月日: "
                                   "2005-04-01\r\n施工管理値: \r\n幅 = 1.005(1.000)";
        // TitleParagraph is still 1 from init(), so each title has a line of its own. Even with
        // CloseBlank on, the title of an empty item stays.
        QTest::newRow("title lines")
            << titles
            << "細別: \r\n床掘\r\n写真タイトル: \r\n着工前\r\n撮影箇所: \r\n撮影年月日: \r\n2005-04-01\r\n"
               "施工管理値: \r\n幅 = 1.005(1.000)";
    }
    void captions() {
        QFETCH(QVariantMap, settings);
        for (auto setting = settings.cbegin(); setting != settings.cend(); ++setting)
            set("Print", qPrintable(setting.key()), setting.value());
        CFont red;
        red.Color = 0xff;
        // Folder5 and Folder5RTF differ on purpose: the album caption has to show 床掘 from the
        // formatted text, the thumbnail caption 掘削 from the plain one.
        const int photo = m_sample->addPhoto(m_folder, "着工前",
                                             {{"Folder3", ""},
                                              {"Folder4", ""},
                                              {"Folder5", "掘削"},
                                              {"Folder5RTF", RichText::fromPlain("床掘", red)}});
        m_sample->database().execute("UPDATE tPicInfo SET ShootDate = '20050401'");
        m_sample->addManagementValues(photo, {{"幅", "1.000", "1.005"}});
        open();
        const PicInfo3 info = mdlLXDBPicInfoData::GetPicInfo(job(), photo);
        auto items = mdlLX5RegView::GetDefaultComment();
        for (auto& item : items)
            if (item.ID == 8 || item.ID == 9) item.Printed = 0;
        mdlLX5RegView::SaveComment(mdlLX5RegView::AlbumComment, items);

        const QString caption = Captions(Captions::Album).of(info);
        QTEST(RichText::toPlain(caption), "text");
        // Checked only without settings, where the caption starts with the formatted folder name,
        // so that its red must have survived.
        if (settings.isEmpty()) QCOMPARE(RichText::firstFont(caption).Color, 0xffu);
        // Thumbnail sheets take no formatted text.
        QVERIFY(RichText::toPlain(Captions(Captions::Thumbnail).of(info)).startsWith("掘削\r\n着工前"));
    }

    // Texts that photos hold take new fonts; letters that are struck through stay so. Drawings have no part.
    void givesPhotosNewFonts() {
        CFont struck;
        struck.Strikethrough = true;
        const int photo = m_sample->addPhoto(m_folder, "着工前",
                                             {{"PicFileTitleRTF", RichText::fromPlain("着工前", struck)}});
        m_sample->addManagementValues(photo, {{"幅", "1.000", "1.005"}});
        m_sample->addDrawing(photo, "図");
        open();
        AlbumFonts fonts;
        // Only the size is changed, so the test can tell what came from the new fonts and what was
        // kept from the photo.
        for (CFont& font : fonts.contents)
            font.Size = 14;
        QList<int> all;
        for (int item = 0; item < AlbumFonts::count(); ++item)
            all << item;
        fonts.applyToPhotos(job(), all);
        const PicInfo3 info = mdlLXDBPicInfoData::GetPicInfo(job(), photo);
        // The new size must arrive together with the old strikethrough; a font replaced as a whole
        // would lose it.
        CFont expected = struck;
        expected.Size = 14;
        QCOMPARE(RichText::toPlain(info.PicFileTitleRTF), "着工前");
        QVERIFY(RichText::firstFont(info.PicFileTitleRTF) == expected);
        QCOMPARE(info.FontJissoku.Size, 14);
    }
};

QTEST_MAIN(tst_Album)
#include "tst_Album.moc"
