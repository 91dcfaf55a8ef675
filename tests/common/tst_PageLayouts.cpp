// Page layouts: their file, those that are made by themselves, and which of them an album's page has.
#include "Failure.h"
#include "PageLayouts.h"
#include "basGetPaperSize.h"
#include "basInitializeDesign.h"
#include "basRegCtrlEx.h"
#include "mdlDesignFileIO.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QTest>

using basInitializeDesign::Captions;
using Box = CPhotoPrintStyle;

// One layout with one page, byte by byte as the format has it.
static const QByteArray file = QByteArray::fromHex("0200 4c58 0100 0000"
                                                   "01000000"
                                                   "0100 01000000 00000000 0400 31736874"
                                                   "0100 01000000 00000000 0400 8ea98dec"
                                                   "0400 8ea98dec 0400 31736874"
                                                   "09000000 832e0000 c8410000 00000000"
                                                   "d0020000 d0020000 d0020000 d0020000 00000000"
                                                   "0100"
                                                   "05000000 06000000 07000000 0000"
                                                   "000000000000000000000000"
                                                   "0100 64000000 c8000000 2c010000 90010000"
                                                   "0100 01000000 02000000 03000000 04000000 01000000"
                                                   "0000");

class tst_PageLayouts : public QObject {
    Q_OBJECT

private slots:
    void readsAndWritesTheFormat() {
        const CDesignSheets sheets = mdlDesignFileIO::decode(file);
        QCOMPARE(sheets.size(), 1);
        const CDesignSheet& sheet = sheets.first();
        QCOMPARE(sheet.Name, QString("1sht"));
        QCOMPARE(sheet.ShtName, QString("自作"));
        QCOMPARE(sheet.Size, (CSize{11907, 16840}));
        QCOMPARE(sheet.DPages.size(), 1);
        const CDesignPage& page = sheet.DPages.first();
        // The number is kept although Beens is empty, so it isn't the size of that list.
        QCOMPARE(page.BeenNum, 7);
        QCOMPARE(page.Photos, (QList<Box>{{100, 200, 300, 400}}));
        QCOMPARE(page.Coms, (QList<CCOMPrintStyle>{{{1, 2, 3, 4}, 1}}));
        QVERIFY(page.Beens.isEmpty());
        // Encoding must give back the very same bytes, including those of fields that aren't
        // compared above.
        QCOMPARE(mdlDesignFileIO::encode(sheets), file);
    }

    void refusesAFileThatIsCutOff() {
        // Each beginning of the file, from one byte to all but the last, must end in a Failure and
        // not in a layout that is half read.
        for (qsizetype length = 1; length < file.size(); ++length)
            QVERIFY_THROWS_EXCEPTION(Failure, mdlDesignFileIO::decode(file.left(length)));
        QByteArray many = file; // more layouts than the file has room for
        // The count becomes 2147483647. Room for so many can't be reserved before the count is
        // checked against the bytes that follow: running out of memory wouldn't be a Failure.
        many.replace(8, 4, "\xff\xff\xff\x7f");
        QVERIFY_THROWS_EXCEPTION(Failure, mdlDesignFileIO::decode(many));
    }

    void noLayoutsNoFile() {
        QTemporaryDir folder;
        const QString path = folder.filePath("USER.LXD");
        QVERIFY(mdlDesignFileIO::LoadLayoutFile(path).isEmpty());
        QVERIFY(!QFile::exists(path));
        mdlDesignFileIO::SaveLayoutFile(path, mdlDesignFileIO::decode(file));
        // Saved as USER.LXD and found as user.lxd: the case of the name doesn't matter, even where
        // the file system tells them apart.
        QCOMPARE(mdlDesignFileIO::LoadLayoutFile(folder.filePath("user.lxd")).size(), 1);
        // Saving no layouts removes the file, so a deleted last layout doesn't come back.
        mdlDesignFileIO::SaveLayoutFile(path, {});
        QVERIFY(!QFile::exists(path));
    }

    void namesAndKeys() {
        CDesignSheets sheets;
        // Albums may still name a layout that was deleted, the last one, too.
        const QString deleted = sheets.CreateName();
        // The list is empty at both calls, so a name can't be derived from the layouts that are
        // there; it starts at 1000 and differs each time.
        QVERIFY(LayoutKey::number(deleted) >= 1000 && deleted.endsWith("sht"));
        QVERIFY(sheets.CreateName() != deleted);
        for (const char* key : {"1sht", "3SHT", "sht12"})
            sheets.emplaceBack().Name = key;
        // A key is matched by its number, before or after sht and in either case: SHT3 finds 3SHT.
        // Item gives the entry in the list itself, not a copy.
        QCOMPARE(sheets.Item("SHT3"), &sheets[1]);
        QCOMPARE(sheets.Item("12sht"), &sheets[2]);
        QCOMPARE(sheets.Item("2sht"), nullptr);
        QCOMPARE(sheets.Item(""), nullptr);
    }

    void papers() {
        QCOMPARE(basGetPaperSize::papers().size(), 42u);
        // The second argument turns the paper: 11907 by 16840 upright becomes 16840 by 11907. An
        // unknown paper gives an empty size, not a failure.
        QCOMPARE(basGetPaperSize::GetPaperSize(9, 1), (CSize{16840, 11907}));
        QCOMPARE(basGetPaperSize::GetPaperSize(35, 0), (CSize{7088, 9979}));
        QCOMPARE(basGetPaperSize::GetPaperSize(99, 0), CSize());
    }

    void scalesTheTables() {
        CDesignSheet sheet;
        basInitializeDesign::ApplyStandardLayout(sheet, 1, Captions::Left);
        QCOMPARE(sheet.DPages[0].Photos, (QList<Box>{{1303, 1003, 10925, 4411}}));
        // The sheet is emptied first because the layout is applied to whatever sheet it is given.
        sheet = {};
        basInitializeDesign::ApplyStandardLayout(sheet, 2, Captions::Right);
        QCOMPARE(sheet.DPages[0].Photos[0], (Box{1304, 936, 8335, 7967}));
        // Captions name their photo counting from 1, lists count from 0: Coms[1] belongs to photo
        // 2.
        QCOMPARE(sheet.DPages[0].Coms[1], (CCOMPrintStyle{{8562, 8874, 10830, 15905}, 2}));
    }

    void computesFromMargins() {
        CDesignSheet sheet;
        basInitializeDesign::ApplyComputedLayout(sheet, 2, Captions::Right);
        // The photo runs from 1701 to 1701 + 7182 = 8883, and its caption begins 113 further, at
        // 8996.
        QCOMPARE(sheet.DPages[0].Photos[1].Left, 1701);
        QCOMPARE(sheet.DPages[0].Photos[1].Width(), 7182);
        QCOMPARE(sheet.DPages[0].Coms[0].Left, 8996);
        QCOMPARE(sheet.DPages[0].Coms[0].Width(), 1984);
        sheet = {};
        basInitializeDesign::ApplyComputedLayout(sheet, 4, Captions::Left);
        // With captions at the left the sum runs the other way: 1701 + 1021 = 2722 is the
        // caption's end, and the same 113 lead to the photo at 2835.
        QCOMPARE(sheet.DPages[0].Photos[1].Left, 2835);
        QCOMPARE(sheet.DPages[0].Coms[1].Left, 1701);
        QCOMPARE(sheet.DPages[0].Coms[1].Width(), 1021);
    }

    // On a mirrored page photos of one size keep their order; a large one and a small one change places.
    void mirrorsCaptionsNotPhotos_data() {
        QTest::addColumn<QList<int>>("widths"); // of photos side by side, each with its caption at the right
        QTest::addColumn<QList<int>>("lefts");  // on a page 100 wide
        // Photos lie at 0, 30 and 60, each with a caption of 10 behind it. A plain mirror would
        // put the first at 100 - 20 = 80; as all are alike they keep their order and take 20, 50
        // and 80.
        QTest::newRow("alike") << QList{20, 20, 20} << QList{20, 50, 80};
        // The photo of 40 ends at 40 and goes to 100 - 40 = 60; the one of 20 lies from 50 to 70
        // and goes to 100 - 70 = 30.
        QTest::newRow("large and small") << QList{40, 20} << QList{60, 30};
    }
    void mirrorsCaptionsNotPhotos() {
        QFETCH(QList<int>, widths);
        constexpr int scale = 100, caption = 10;
        CDesignSheet sheet{.Size = {100 * scale, 100 * scale}};
        CDesignPage& page = sheet.DPages.first();
        int left = 0;
        for (int i = 0; i < widths.size(); ++i) {
            const int right = left + widths[i];
            page.Photos << Box{left * scale, 0, right * scale, 1000};
            page.Coms << CCOMPrintStyle{{right * scale, 0, (right + caption) * scale, 1000}, i + 1};
            left = right + caption;
        }
        const CDesignPage mirrored = PageLayouts::mirrored(sheet).DPages.first();
        QList<int> lefts;
        for (int i = 0; i < widths.size(); ++i) {
            lefts << mirrored.Photos[i].Left / scale;
            // Captions are found by the photo they name, not by their place in the list. Each must
            // now end where its own photo begins.
            const auto own = std::ranges::find(mirrored.Coms, i + 1, &CCOMPrintStyle::PhotoIndex);
            QCOMPARE(own->Right, mirrored.Photos[i].Left);
        }
        QTEST(lefts, "lefts");
    }

    // Whichever way places the boxes, captions stand where the user wants them, no box leaves the paper, and
    // no caption covers a photo.
    void takesTheSideThatWasChosen() {
        for (const char* style : {"1", "0"}) {
            basRegCtrlEx::SaveAppSetting("Design", "DefaultStyle", style);
            for (int photos = 1; photos <= 4; ++photos) {
                for (const Captions side : {Captions::Left, Captions::Right}) {
                    if (photos == 1 && *style == '0') continue; // always at the left
                    const int across = photos == 1 || photos == 4;
                    const CDesignSheet sheet =
                        basInitializeDesign::CreateNewSheet({}, "新", 9, across, photos, side);
                    const CDesignPage& page = sheet.DPages.first();
                    QCOMPARE(page.Photos.size(), photos);
                    for (int i = 0; i < photos; ++i) {
                        const Box& photo = page.Photos[i];
                        const CCOMPrintStyle& caption = page.Coms[i];
                        // A single photo's caption is measured against the middle of the paper,
                        // the others against the left edge of their own photo.
                        const int middle = photos == 1 ? sheet.Size.cx / 2 : photo.Left;
                        QCOMPARE(caption.Left < middle, side == Captions::Left);
                        QCOMPARE(caption.PhotoIndex, i + 1);
                        QVERIFY(caption.Left >= 0 && caption.Right <= sheet.Size.cx);
                        QVERIFY(photo.Left >= 0 && photo.Right <= sheet.Size.cx);
                    }
                }
            }
        }
        // The setting outlives the loop, which ends with 0, so it is set to 1 again for what
        // follows.
        basRegCtrlEx::SaveAppSetting("Design", "DefaultStyle", "1");
    }

    void findsThePagesLayout() {
        // With a user's file left over, load would bring in layouts that the keys below might
        // find.
        QFile::remove(PageLayouts::userFile());
        PageLayouts layouts = PageLayouts::load();
        QCOMPARE(layouts.builtIn.size(), 4);
        layouts.user = mdlDesignFileIO::decode(file);
        QCOMPARE(layouts.GetLayoutSheet(4, "").DPages[0].Photos.size(), 4);
        QCOMPARE(layouts.GetLayoutSheet(-1, "sht1").ShtName, QString("自作"));
        // No layout has this key, so the built-in one named 3 takes its place.
        QCOMPARE(layouts.GetLayoutSheet(-1, "9sht").Name, QString("3"));

        const auto leftOf = [&](int id, const QString& key, int page, bool captionsLeft, bool mirrorEven) {
            return layouts.GetPageSheet(id, key, page, captionsLeft, mirrorEven).DPages[0].Photos[0].Left;
        };
        // Layout 3 has its first photo from 1304 to 8335; mirrored, the right edge becomes the
        // left one: 11907 - 8335 = 3572.
        const int plain = 1304, mirrored = 11907 - 8335;
        QCOMPARE(leftOf(3, "", 1, false, false), plain);
        QCOMPARE(leftOf(3, "", 1, true, false), mirrored);
        // Captions at the left mirror the page once and the even page once more, so it is plain
        // again.
        QCOMPARE(leftOf(3, "", 2, true, true), plain);
        QCOMPARE(leftOf(-1, "9sht", 1, true, false), mirrored); // gone: as built-in ones
        // A user's own layout ignores the side of the captions and stays at 100. Only the even
        // page mirrors it: its right edge 300 gives 11907 - 300 = 11607.
        QCOMPARE(leftOf(-1, "1sht", 1, true, false), 100);
        QCOMPARE(leftOf(-1, "1sht", 2, true, true), 11907 - 300);
    }

    void tellsOfADamagedFile() {
        QDir().mkpath(QFileInfo(PageLayouts::userFile()).path());
        QFile damaged(PageLayouts::userFile());
        QVERIFY(damaged.open(QFile::WriteOnly));
        // The first 100 bytes break off in the middle of the page. load must not throw for that:
        // it goes on without the user's layouts and names the file in damage.
        damaged.write(file.left(100));
        damaged.close();
        const PageLayouts layouts = PageLayouts::load();
        QVERIFY(layouts.user.isEmpty());
        QVERIFY(layouts.damage.contains("DSGNUSR.LXD"));
        damaged.remove();
    }
};

QTEST_GUILESS_MAIN(tst_PageLayouts)
#include "tst_PageLayouts.moc"
