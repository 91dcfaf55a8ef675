/*
 * Two constant tables say how the photo information window shows each item: its control, access
 * key, kind and help text, one table for a photo and one for a drawing. The kind steers the rest,
 * since inputMode, offersWords and isRich in PhotoField all go by it. The spans given out point
 * into the tables themselves, so a pointer to an entry, such as PhotoFieldPane keeps in its rows,
 * holds for the whole run.
 */
#include "PhotoFields.h"

namespace {

using F = PhotoField;

// A key can occur twice: N belongs to both SerialNo and MediaNo. FolderNote is Shown although it
// holds folder names, because it changes when the folder is renamed. In a Flag the text up to the
// line break is the caption, so KeyFlags gets ［1］-代表写真とする beside its box and the rest as help.
constexpr PhotoField photoFields[] = {
    {PhotoItem::SerialNo, "txtSerialNo", 'N', F::Shown, u"写真の通し番号です。"},
    {PhotoItem::PicFileName, "txtPicFileName", 'F', F::Shown, u"提出する写真ファイルの名前です。"},
    {PhotoItem::PicFileNameJP, "txtPicFileNameJP", 'J', F::Name,
     u"写真ファイルに関する日本語名等を記入します。"},
    {PhotoItem::MediaNo, "txtMediaNo", 'N', F::Shown, u"写真が入る提出媒体の番号です。"},
    {PhotoItem::PicFileMIME, "txtPicFileMIME", 'D', F::Shown, u"写真ファイルの形式です。"},
    {PhotoItem::PicFileNote, "txtPicFileNote", 'I', F::Text,
     u"写真ファイルについて特記すべき事項があれば記入します。"},
    {PhotoItem::Folder1, "rtfFolder(0)", 'B', F::Folder,
     u"「工事」「測量」「調査」など、写真を撮影した業務の種別を記入します。"},
    {PhotoItem::Folder2, "rtfFolder(1)", 'K', F::Folder,
     u"「施工状況写真」「安全管理写真」「災害写真」などの区分を記入します。"},
    {PhotoItem::Folder3, "rtfFolder(2)", 'L', F::Folder,
     u"工種を記入します（例：新土木工事積算大系の工種）。"},
    {PhotoItem::Folder4, "rtfFolder(3)", 'M', F::Folder,
     u"種別を記入します（例：新土木工事積算大系の種別）。"},
    {PhotoItem::Folder5, "rtfFolder(4)", 'S', F::Folder,
     u"細別を記入します（例：新土木工事積算大系の細別）。"},
    {PhotoItem::PicFileTitle, "rtfPicFileTitle", 'T', F::Rich,
     u"写真の撮影内容がわかるように、撮影項目や撮影時期などを記入します。"},
    {PhotoItem::FolderNote, "txtFolderNote", 'H', F::Shown,
     u"細別より下の階層のフォルダ名です。フォルダ名を変更すると変わります。"},
    {PhotoItem::Place, "rtfPlace", 'A', F::Rich,
     u"測点位置や撮影対象までの距離など、撮影した箇所を記入します。"},
    {PhotoItem::ShootDate, "dtpShootDate", 'D', F::Date, u"写真を撮影した年月日を記入します。"},
    {PhotoItem::ShootNote, "txtShootNote", 'E', F::Text, u"撮影について特記すべき事項があれば記入します。"},
    {PhotoItem::KanriText, "tabKanri", 0, F::Values, u"設計値と実測値など、施工管理の値を記入します。"},
    {PhotoItem::KanriNote, "txtKanriNote", 'K', F::Text,
     u"施工管理値について特記すべき事項があれば記入します。"},
    {PhotoItem::StateNote, "txtStateNote", 'X', F::Text,
     u"撮影した状況について特記すべき事項があれば記入します。"},
    {PhotoItem::ContractorNote, "txtContractorNote", 'U', F::Text,
     u"請負者が検査や立会などについて説明する事項を記入します。"},
    {PhotoItem::PicInfoNote, "txtPicInfoNote", 'J', F::Text, u"そのほかに特記すべき事項があれば記入します。"},
    {PhotoItem::KeyFlags, "chkKeyFlags", 'M', F::Flag,
     u"［1］-代表写真とする\n工事の全体概要や、監督職員と協議した重要な写真につけます。"},
    {PhotoItem::PresentFlags, "chkPresentFlags", 'P', F::Flag,
     u"［1］-提出頻度写真とする\n撮影箇所一覧表の提出頻度に従って提出する写真につけます。"},
};

// DraFileTitle is the one field with fonts here, and nothing is of kind Folder, so no drawing
// field waits to be saved with the whole photo.
constexpr PhotoField drawingFields[] = {
    {PhotoItem::DraFileName, "txtDraFileName", 'F', F::Shown, u"提出する参考図ファイルの名前です。"},
    {PhotoItem::DraFileNameJP, "txtDraFileNameJP", 'J', F::Name,
     u"参考図ファイルに関する日本語名等を記入します。"},
    {PhotoItem::DraFileTitle, "rtfDraFileTitle", 'T', F::Rich,
     u"「撮影位置図」「平面図」など、参考図の内容がわかる題名を記入します。"},
    {PhotoItem::DraFileMIME, "txtDraFileMIME", 'D', F::Shown, u"参考図ファイルの形式です。"},
    {PhotoItem::DraFileNote, "txtDraFileNote", 'O', F::Text,
     u"参考図について特記すべき事項があれば記入します。"},
};

} // namespace

std::span<const PhotoField> PhotoFields::ofPhoto() {
    return photoFields;
}

std::span<const PhotoField> PhotoFields::ofDrawing() {
    return drawingFields;
}
