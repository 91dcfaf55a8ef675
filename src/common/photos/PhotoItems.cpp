#include "PhotoItems.h"

#include "LXMSTED8.h"

#include <algorithm>

namespace {

using I = PhotoItem;
using W = LXMSTED8::WordList;
constexpr TextRule any{};
constexpr TextRule text(int limit) {
    return {6, limit};
}

constexpr PhotoItemInfo items[] = {
    {I::SerialNo, u"シリアル番号", "SerialNo", "", "", 1, any, any, any},
    {I::PicFileName, u"写真ファイル名", "PicFileName", "", "", 2, any, any, any},
    {I::PicFileNameJP, u"写真ファイル日本語名", "PicFileNameJP", "", "", 3, {5, 254}, {5, 254}, {5, 254}},
    {I::MediaNo, u"メディア番号", "MediaNo", "", "", 0, any, any, any},
    {I::PicFileMIME, u"写真MIME", "PicFileMIME", "", "", 0, any, any, any},
    {I::PicFileNote, u"写真ファイル情報予備", "PicFileNote", "", "", 4, text(255), text(254), text(254),
     W::PicFileNote},
    {I::Folder1, u"写真-大分類", "Folder1", "Folder1RTF", "", 5, {4, 16}, {4, 16}, {6, 16}},
    {I::Folder2, u"写真区分", "Folder2", "Folder2RTF", "", 6, {4, 32}, {4, 32}, {6, 254}},
    {I::Folder3, u"工種", "Folder3", "Folder3RTF", "", 7, {6, 40}, {6, 40}, {6, 254}},
    {I::Folder4, u"種別", "Folder4", "Folder4RTF", "", 8, {6, 40}, {6, 40}, {6, 254}},
    {I::Folder5, u"細別", "Folder5", "Folder5RTF", "", 9, {6, 40}, {6, 40}, {6, 254}},
    {I::PicFileTitle, u"写真タイトル", "PicFileTitle", "PicFileTitleRTF", "", 10, text(80), text(80),
     text(254), W::PicFileTitle},
    {I::FolderNote, u"工種区分予備", "Note", "", "tPicInfoFolderNote", 0, text(40), text(40), text(254),
     W::FolderNote, true},
    {I::DraFileName, u"参考図ファイル名", "DraFileName", "", "", 0, any, any, any},
    {I::DraFileNameJP, u"参考図ファイル日本語名", "DraFileNameJP", "", "", 0, {5, 254}, {5, 254}, {5, 254}},
    {I::DraFileTitle, u"参考図タイトル", "DraFileTitle", "DraFileTitleRTF", "", 0, text(254), text(80),
     text(254), W::DraFileTitle},
    {I::DraFileMIME, u"参考図MIME", "DraFileMIME", "", "", 0, any, any, any},
    {I::DraFileNote, u"付加情報予備", "Note", "", "tPicInfoDraNote", 0, text(255), text(254), text(254),
     W::DraFileNote},
    {I::Place, u"撮影箇所", "Place", "PlaceRTF", "", 11, text(127), text(128), text(128), W::Place},
    {I::ShootDate, u"撮影年月日", "ShootDate", "", "", 12, {7, 8}, {7, 10}, {7, 10}},
    {I::ShootNote, u"撮影情報予備", "Note", "", "tPicInfoShootNote", 0, text(255), text(254), text(254),
     W::ShootNote, true},
    {I::KanriText, u"施工管理値", "ManagedVal", "ManagedValRTF", "", 13, text(255), text(254), text(254)},
    {I::KanriNote, u"施工管理値予備", "Note", "", "tPicInfoManageNote", 0, text(255), text(254), text(254),
     W::ManagedNote, true},
    {I::StateNote, u"状況説明予備", "StateNote", "", "", 14, text(255), text(254), text(254), W::StateNote},
    {I::ContractorNote, u"請負者説明文", "ContractorNote", "", "", 15, text(255), text(254), text(254),
     W::ContractorNote},
    {I::PicInfoNote, u"写真情報予備", "Note", "", "tPicInfoNote", 0, text(255), text(254), text(254),
     W::PicInfoNote, true},
    {I::KeyFlags, u"代表写真", "KeyFlags", "", "", 16, {7, 1}, {7, 1}, {7, 1}},
    {I::PresentFlags, u"提出頻度写真", "PresentFlags", "", "", 17, {7, 1}, {7, 1}, {7, 1}},
    {I::OldFlag, u"写真整理フラグ", "OldFlag", "", "", 0, {1, 1}, {1, 1}, {1, 1}},
    {I::OldFilmNo, u"フィルム番号", "OldFilmNo", "", "", 0, {1, 8}, {1, 8}, {1, 8}},
    {I::OldKomaNo, u"コマ番号", "OldKomaNo", "", "", 0, {1, 8}, {1, 8}, {1, 8}},
    {I::OldOrderNote, u"発注者説明文", "OldOrderNote", "", "", 0, text(255), text(255), text(255)},
};

const PhotoItemInfo* find(auto matches) {
    const auto found = std::ranges::find_if(items, matches);
    return found == std::end(items) ? nullptr : found;
}

} // namespace

int PhotoItemInfo::viewId() const {
    // The views leave out the drawings, which have a pane of their own. Those of the old standard come last:
    // only the viewer has them.
    if (item <= PhotoItem::FolderNote) return number();
    if (isDrawingItem() || item == PhotoItem::OldKomaNo) return -1;
    return number() - (int(PhotoItem::Place) - int(PhotoItem::DraFileName)) -
           int(item > PhotoItem::OldKomaNo);
}

int PhotoItemInfo::fontNumber() const {
    if (item <= PhotoItem::FolderNote) return number() + 1;
    return isDrawingItem() ? number() + 38 : number() - 4;
}

TextRule PhotoItemInfo::rule(int photoCode) const {
    if (photoCode == 1) return first;
    return (photoCode >= 2 && photoCode <= 4) || photoCode == 10 ? older : newer;
}

std::span<const PhotoItemInfo> PhotoItems::all() {
    return items;
}

const PhotoItemInfo& PhotoItems::info(PhotoItem item) {
    return items[int(item)];
}

const PhotoItemInfo* PhotoItems::ofViewId(int viewId) {
    return viewId < 0 ? nullptr
                      : find([viewId](const PhotoItemInfo& info) { return info.viewId() == viewId; });
}

const PhotoItemInfo* PhotoItems::ofCaptionTag(int tag) {
    return tag < 1 ? nullptr : find([tag](const PhotoItemInfo& info) { return info.captionTag == tag; });
}
