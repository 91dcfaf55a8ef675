/*
 * Checks how the columns of the list views and the items of printed captions are loaded, changed
 * and stored. LoadViewSettings takes the columns from binary settings, GetColumn and SetColumn
 * work on what was loaded, and SaveViewSettings writes back what has changed; SaveComment stores a
 * caption's items by itself. A column is a record of seven 32-bit numbers, a caption item one of
 * three. The loaded state and the settings outlast a test, so cleanup empties the settings, and
 * tests that depend on them load first.
 */
#include "Failure.h"
#include "PhotoItems.h"
#include "basRegCtrlEx.h"
#include "mdlLX5RegView.h"

#include <QTest>

#include <algorithm>

using namespace mdlLX5RegView;

class tst_mdlLX5RegView : public QObject {
    Q_OBJECT

    static QStringList shown(View view) {
        QStringList captions;
        // An index is a place in the user's order and says nothing about the item, so the caption
        // is looked up by the column's ID.
        for (int i = 0; i < GetColumnCount(view); ++i)
            if (const ViewColumn column = GetColumn(view, i); column.Visible)
                captions << GetCaption(view, column.ID);
        return captions;
    }

    // Of the items that the first settings know, in the order of PhotoItem.
    static QString numbers(int PhotoItemInfo::*number) {
        QStringList texts;
        for (const PhotoItemInfo& info : PhotoItems::all().first(32))
            texts << QString::number(info.*number);
        return texts.join(u' ');
    }
    // Puts the numbers one after another in the byte order of the machine, which is how the
    // settings hold them.
    static QByteArray records(const QList<QList<qint32>>& records) {
        QByteArray bytes;
        for (const QList<qint32>& record : records)
            bytes.append(reinterpret_cast<const char*>(record.constData()), record.size() * 4);
        return bytes;
    }
    // Printed may be -1 or 1, so anything but 0 counts.
    static int countPrinted(Comment comment) {
        const QList<CommentItem> items = GetComment(comment);
        return int(std::ranges::count_if(items, [](const CommentItem& item) { return item.Printed != 0; }));
    }

private slots:
    // With nothing stored the next LoadViewSettings falls back on the defaults, which
    // beginsWithDefaults relies on.
    void cleanup() {
        for (const char* view : {"ListView", "PicInfoView"})
            basRegCtrlEx::SaveAppSetting("Options", view, QByteArray());
        basRegCtrlEx::SaveAppSetting("Print", "AlbumComment", QByteArray());
    }

    void keepsTheNumbersOfItems() {
        // Stored records name their items by such ids, so a changed number would turn a user's
        // stored column into another one. An id isn't unique among all items: 0 to 4 come twice.
        QCOMPARE(numbers(&PhotoItemInfo::viewId), "0 1 2 3 4 5 6 7 8 9 10 11 12 0 1 2 3 4 13 14 15 16 17 18 "
                                                  "19 20 21 22 23 24 -1 25");
        QCOMPARE(numbers(&PhotoItemInfo::fontNumber),
                 "1 2 3 4 5 6 7 8 9 10 11 12 13 51 52 53 54 55 14 15 16 17 18 19 20 21 22 23 24 25 26 27");
        QCOMPARE(numbers(&PhotoItemInfo::captionTag),
                 "1 2 3 0 0 4 5 6 7 8 9 10 0 0 0 0 0 0 11 12 0 13 0 14 15 0 16 17 0 0 0 0");
    }

    // What was stored before an item came is the user's order still: the new one stands last, and captions
    // don't print it.
    void takesItemsThatAreNewer() {
        // Stores 22 columns and 21 caption items in reverse order, each list one short of the
        // present items. Column 0 thus stands at index 21 with the width 30 + 0, and caption item
        // 3 at index 20 - 3 = 17.
        QList<QList<qint32>> columns, comments;
        for (int id = 21; id >= 0; --id)
            columns << QList<qint32>{id, 0, 30 + id, -1, 0, 0, 0};
        for (int id = 20; id >= 0; --id)
            comments << QList<qint32>{id, id == 3 ? -1 : 0, 0};
        basRegCtrlEx::SaveAppSetting("Options", "ListView", records(columns));
        basRegCtrlEx::SaveAppSetting("Print", "AlbumComment", records(comments));
        LoadViewSettings();
        QCOMPARE(GetColumn(ListView, 0).ID, 21);
        QCOMPARE(GetColumn(ListView, 21).Size, 30);
        // Column 22 wasn't in the store, so it's added behind the 22 stored ones.
        QCOMPARE(GetColumn(ListView, GetColumnCount(ListView) - 1).ID, 22);
        QCOMPARE(GetComment(AlbumComment)[17].Printed, -1);
        QCOMPARE(GetComment(AlbumComment)[21].ID, 21);
        QCOMPARE(GetComment(AlbumComment)[21].Printed, 0); // though usually printed
    }

    void beginsWithDefaults() {
        LoadViewSettings();
        QCOMPARE(shown(ListView), QStringList({"シリアル番号", "写真ファイル名", "写真タイトル", "撮影箇所",
                                               "撮影年月日", "施工管理値", "代表写真", "提出頻度写真"}));
        QCOMPARE(shown(PicInfoView).first(), "写真-大分類");
        QCOMPARE(shown(DraInfoView).last(), "付加情報予備");
        QCOMPARE(shown(MediumView),
                 QStringList({"写真ファイル名", "写真ファイル日本語名", "写真区分", "工種", "種別", "細別",
                              "写真タイトル", "撮影箇所", "施工管理値", "代表写真", "提出頻度写真"}));
        QCOMPARE(GetCaption(MediumView, 25), "発注者説明文");
        QCOMPARE(shown(ExifView).size(), 27);
        QCOMPARE(shown(ExifView).last(), "露光補正値");
        QCOMPARE(GetColumn(PicInfoView, 16).Size, 134);
        // A column lists ID, ResID, Size and Visible first, and Reserved last.
        QVERIFY(GetColumns(ListView).contains(ViewColumn{21, 2522, 62, -1, -1, 2, 0}));
        QCOMPARE(countPrinted(AlbumComment), 7);
        QCOMPARE(GetComment(ThumbnailComment)[21].Printed, -1);
        // The index equal to the count is the first one outside, and it throws instead of giving
        // an empty column.
        QVERIFY_EXCEPTION_THROWN(GetColumn(ListView, GetColumnCount(ListView)), Failure);
    }

    void theViewerAlwaysShowsNamesFirst() {
        for (const View view : {MediumView, FoundView}) {
            // Reversed, hidden and without widths, this is about the worst order to ask for. The
            // file name must come back to the front, visible and with a width. The column that was
            // put first, marked by the width 77, moves to index 1.
            QList<ViewColumn> columns = GetColumns(view);
            std::ranges::reverse(columns);
            for (ViewColumn& column : columns)
                column.Visible = column.Size = 0;
            columns[0].Size = 77;
            SetColumns(view, columns);
            QCOMPARE(shown(view), QStringList("写真ファイル名"));
            QVERIFY(GetColumn(view, 0).Size > 0);
            QCOMPARE(GetColumn(view, 1).Size, 77);
            // Widths and order set here would otherwise stay in the loaded state for later tests.
            SetColumns(view, {}); // the default
        }
    }

    void storesRecordsByteForByte() {
        LoadViewSettings();
        const int last = GetColumnCount(ListView) - 1;
        // First and last column change places, so that the order is stored as well as the values.
        const ViewColumn first = GetColumn(ListView, 0);
        ViewColumn moved = GetColumn(ListView, last);
        // 77 does go into the store, as the bytes below show, but on loading the values that
        // belong to id 22 replace it: 2523, -1 and 2. Size and Reserved come back as set.
        moved.ResID = moved.Editable = moved.Alignment = 77; // what the id tells isn't taken from the store
        moved.Reserved = 5;
        moved.Size = 200;
        SetColumn(ListView, 0, moved);
        SetColumn(ListView, last, first);
        SaveViewSettings();
        QList<CommentItem> items = GetDefaultComment();
        // Item 0 isn't printed by default, so the count below rises from 7 to 8. Its third number,
        // 9, must survive the way through the store.
        items[0] = {0, 1, 9};
        SaveComment(AlbumComment, items);

        const QByteArray stored = basRegCtrlEx::GetAppSettingBytes("Options", "ListView");
        QCOMPARE(stored.size(), GetColumnCount(ListView) * 28);
        // Three little-endian numbers: 0x16 is the id 22, 0x4d the ResID 77 and 0xc8 the width
        // 200.
        QCOMPARE(stored.first(12).toHex(), "160000004d000000c8000000");
        QCOMPARE(basRegCtrlEx::GetAppSettingBytes("Print", "AlbumComment").size(), items.size() * 12);

        LoadViewSettings();
        QCOMPARE(GetColumn(ListView, 0), (ViewColumn{22, 2523, 200, -1, -1, 2, 5}));
        QCOMPARE(GetColumn(ListView, last), first);
        QCOMPARE(GetComment(AlbumComment)[0].Reserved, 9);
        QCOMPARE(countPrinted(AlbumComment), 8);
    }

    // The user changes the list in one program, and later something else in another that was open before.
    void savesOnlyWhatHasChangedHere() {
        // This program now holds the old list. The store then gets another one behind its back,
        // and a column of PicInfoView is changed here.
        LoadViewSettings();
        QList<QList<qint32>> columns;
        for (int id = 22; id >= 0; --id)
            columns << QList<qint32>{id, 0, 50, -1, 0, 0, 0};
        basRegCtrlEx::SaveAppSetting("Options", "ListView", records(columns));
        ViewColumn row = GetColumn(PicInfoView, 0);
        row.Size = 99;
        SetColumn(PicInfoView, 0, row);
        // Writes PicInfoView. Writing ListView too would put the old list over the newer one.
        SaveViewSettings();
        LoadViewSettings();
        QCOMPARE(GetColumn(PicInfoView, 0).Size, 99);
        QCOMPARE(GetColumn(ListView, 0).ID, 22);
    }

    void replacesWhatCannotBeValid_data() {
        QTest::addColumn<QByteArray>("stored");
        // 644 bytes are 23 columns of 28 bytes, the size that fits, so the last three cases fail
        // by their values and not by their length.
        QByteArray hidden(644, '\0'), empty(644, '\0'), twice(644, '\0');
        for (int i = 0; i < 23; ++i) {
            // Offset 0 is the id, 8 the width and 12 the visibility; small numbers fit in the
            // lowest byte. The record twice gets no ids, so item 0 stands in it 23 times.
            hidden[i * 28] = empty[i * 28] = char(i);
            hidden[i * 28 + 8] = twice[i * 28 + 8] = 20;
            empty[i * 28 + 12] = twice[i * 28 + 12] = 1;
        }
        QTest::newRow("a byte short") << hidden.first(643);
        QTest::newRow("a byte more") << hidden + 'x';
        QTest::newRow("nothing shown") << hidden;
        QTest::newRow("no width") << empty;
        QTest::newRow("one item only") << twice;
    }
    void replacesWhatCannotBeValid() {
        QFETCH(QByteArray, stored);
        basRegCtrlEx::SaveAppSetting("Options", "ListView", stored);
        LoadViewSettings();
        QVERIFY(CountVisibleColumns(ListView) >= 8); // the usual ones
    }
};

QTEST_MAIN(tst_mdlLX5RegView)
#include "tst_mdlLX5RegView.moc"
