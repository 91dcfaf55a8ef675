/*
 * Holds one constant table with a row for each item and finds rows in it, by item or by caption
 * tag. info uses the item's number as the index, so the rows must stand in the order of the enum;
 * checks at compile time guard that order and keep view and font numbers apart.
 * PhotoItemInfo::rule then chooses among the three text rules of a row by the code of the photo
 * standard.
 */
#include "PhotoItems.h"

#include "LXMSTED8.h"

#include <algorithm>

namespace {

using I = PhotoItem;
using W = LXMSTED8::WordList;
constexpr TextRule any{};
constexpr TextRule nameJP{5, 254};
constexpr TextRule text(int limit) {
    return {6, limit};
}

// After the names come view, font and caption numbers, then the rules for first, older and newer
// standards. Folder2, for example, has view 7, font 8 and tag 6, and takes 32 bytes in mode 4
// under the first two rules but 254 bytes in mode 6 under the third. The drawing items count their
// views from 0 again.
constexpr PhotoItemInfo items[] = {
    {I::SerialNo, u"シリアル番号", "SerialNo", "", "", 0, 1, 1, any, any, any},
    {I::PicFileName, u"写真ファイル名", "PicFileName", "", "", 1, 2, 2, any, any, any},
    {I::PicFileNameJP, u"写真ファイル日本語名", "PicFileNameJP", "", "", 2, 3, 3, nameJP, nameJP, nameJP},
    {I::MediaNo, u"メディア番号", "MediaNo", "", "", 3, 4, 0, any, any, any},
    {I::PicFileMIME, u"写真MIME", "PicFileMIME", "", "", 4, 5, 0, any, any, any},
    {I::PicFileNote, u"写真ファイル情報予備", "PicFileNote", "", "", 5, 6, 4, text(255), text(254), text(254),
     W::PicFileNote},
    {I::Folder1, u"写真-大分類", "Folder1", "Folder1RTF", "", 6, 7, 5, {4, 16}, {4, 16}, {6, 16}},
    {I::Folder2, u"写真区分", "Folder2", "Folder2RTF", "", 7, 8, 6, {4, 32}, {4, 32}, {6, 254}},
    {I::Folder3, u"工種", "Folder3", "Folder3RTF", "", 8, 9, 7, {6, 40}, {6, 40}, {6, 254}},
    {I::Folder4, u"種別", "Folder4", "Folder4RTF", "", 9, 10, 8, {6, 40}, {6, 40}, {6, 254}},
    {I::Folder5, u"細別", "Folder5", "Folder5RTF", "", 10, 11, 9, {6, 40}, {6, 40}, {6, 254}},
    {I::PicFileTitle, u"写真タイトル", "PicFileTitle", "PicFileTitleRTF", "", 11, 12, 10, text(80), text(80),
     text(254), W::PicFileTitle},
    {I::FolderNote, u"工種区分予備", "Note", "", "tPicInfoFolderNote", 12, 13, 0, text(40), text(40),
     text(254), W::FolderNote, true},
    {I::DraFileName, u"参考図ファイル名", "DraFileName", "", "", 0, 51, 0, any, any, any},
    {I::DraFileNameJP, u"参考図ファイル日本語名", "DraFileNameJP", "", "", 1, 52, 0, nameJP, nameJP, nameJP},
    {I::DraFileTitle, u"参考図タイトル", "DraFileTitle", "DraFileTitleRTF", "", 2, 53, 0, text(254), text(80),
     text(254), W::DraFileTitle},
    {I::DraFileMIME, u"参考図MIME", "DraFileMIME", "", "", 3, 54, 0, any, any, any},
    {I::DraFileNote, u"付加情報予備", "Note", "", "tPicInfoDraNote", 4, 55, 0, text(255), text(254),
     text(254), W::DraFileNote},
    {I::Place, u"撮影箇所", "Place", "PlaceRTF", "", 13, 14, 11, text(127), text(128), text(128), W::Place},
    {I::ShootDate, u"撮影年月日", "ShootDate", "", "", 14, 15, 12, {7, 8}, {7, 10}, {7, 10}},
    {I::ShootNote, u"撮影情報予備", "Note", "", "tPicInfoShootNote", 15, 16, 0, text(255), text(254),
     text(254), W::ShootNote, true},
    {I::KanriText, u"施工管理値", "ManagedVal", "ManagedValRTF", "", 16, 17, 13, text(255), text(254),
     text(254)},
    {I::KanriNote, u"施工管理値予備", "Note", "", "tPicInfoManageNote", 17, 18, 0, text(255), text(254),
     text(254), W::ManagedNote, true},
    {I::StateNote, u"状況説明予備", "StateNote", "", "", 18, 19, 14, text(255), text(254), text(254),
     W::StateNote},
    {I::ContractorNote, u"請負者説明文", "ContractorNote", "", "", 19, 20, 15, text(255), text(254),
     text(254), W::ContractorNote},
    {I::PicInfoNote, u"写真情報予備", "Note", "", "tPicInfoNote", 20, 21, 0, text(255), text(254), text(254),
     W::PicInfoNote, true},
    {I::KeyFlags, u"代表写真", "KeyFlags", "", "", 21, 22, 16, {7, 1}, {7, 1}, {7, 1}},
    {I::PresentFlags, u"提出頻度写真", "PresentFlags", "", "", 22, 23, 17, {7, 1}, {7, 1}, {7, 1}},
    {I::OldFlag, u"写真整理フラグ", "OldFlag", "", "", 23, 24, 0, {1, 1}, {1, 1}, {1, 1}},
    {I::OldFilmNo, u"フィルム番号", "OldFilmNo", "", "", 24, 25, 0, {1, 8}, {1, 8}, {1, 8}},
    {I::OldKomaNo, u"コマ番号", "OldKomaNo", "", "", -1, 26, 0, {1, 8}, {1, 8}, {1, 8}},
    {I::OldOrderNote, u"発注者説明文", "OldOrderNote", "", "", 25, 27, 0, text(255), text(255), text(255)},
};

// Settings would mix up two items with the same number.
constexpr bool areDistinct(auto number) {
    // Negative numbers are passed over, so several rows may share -1. A row is told from itself by
    // its address, not by its contents.
    for (const PhotoItemInfo& a : items)
        for (const PhotoItemInfo& b : items)
            if (&a != &b && number(a) >= 0 && number(a) == number(b)) return false;
    return true;
}
// This checks the order alone. Each enum value also needs its own row, or info would return a
// neighbour for the items after the gap.
static_assert(std::ranges::is_sorted(items, {}, &PhotoItemInfo::item)); // found by their numbers
// Drawing items become -1 and drop out, because their pane has its own numbering: SerialNo and
// DraFileName both have view 0.
static_assert(areDistinct([](const PhotoItemInfo& info) { return info.isDrawingItem() ? -1 : info.viewId; }));
static_assert(areDistinct([](const PhotoItemInfo& info) { return info.fontNumber; }));

} // namespace

TextRule PhotoItemInfo::rule(int photoCode) const {
    if (photoCode == 1) return first;
    // Codes 3 and 10 give the older rule; 0, 5 and 11 give the newer one.
    return (photoCode >= 2 && photoCode <= 4) || photoCode == 10 ? older : newer;
}

std::span<const PhotoItemInfo> PhotoItems::all() {
    return items;
}

const PhotoItemInfo& PhotoItems::info(PhotoItem item) {
    // The index isn't checked, so a number that comes from settings must be known to be an item
    // before it is cast.
    return items[int(item)];
}

const PhotoItemInfo* PhotoItems::ofCaptionTag(int tag) {
    const auto found = std::ranges::find(items, tag, &PhotoItemInfo::captionTag);
    // Tag 0 stands in many rows and would find MediaNo first, so tags below 1 give null whatever
    // the search found.
    return tag < 1 || found == std::end(items) ? nullptr : found;
}
