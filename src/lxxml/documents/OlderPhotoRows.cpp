// The photo management file of 2002, in which the motorway companies stay, and the first one, of 1999.
#include "DocumentRows.h"

using namespace Cells;

// Code 2 has folder names of its own, PHOTO/PIC and PHOTO/DRA, where the motorway codes have ./PIC
// and ./DRA. The two sets must not overlap, or one code would meet two rows for the same folder.
static constexpr Codes ministry = codes(2);
// Taken out of the other codes with ~latest where its rules differ. For code 10 the drawing folder
// may be absent, while 撮影情報 and 撮影年月日 must be there; for the others it is the reverse. It has to
// be part of motorways, since the rows marked all reach it only through that set.
static constexpr Codes latest = codes(10);
using PhotoCodes::motorways;
// Code 1 stays out because its file has another structure and a table of its own further down. A
// code added to motorways comes in here at once, but it still needs its own row for 適用基準, where
// each code has a different text; without one it would have no such element.
static constexpr Codes all = ministry | motorways;

// Serves both tables, with items 1 and 2 in the upper one and 2 and 3 in the lower. The name must
// be the same as the constant in its row. The drawing folder of code 10 does without this rule and
// uses folder instead, as its row is AtMostOnce.
static constexpr ElementRule folderRule(int item, const char16_t* name) {
    return only(name, single(item, always, UpperHalfWidth, 127));
}

// Has a source kind of its own, while the other four elements about the software share one kind
// and differ by column. It is put together from the inside out: first the kind with its column,
// then the condition WhenFilled, then stored. The condition goes with the AtMostOnce of the rows
// that use it.
static constexpr ElementSource softwareName =
    stored(when(ElementSource::WhenFilled, special(ElementSource::SoftwareName, "SoftwareName")));
// Makes the source for the version and for the maker's name, address and tag. It is constexpr
// because its result stands in constexpr tables, so the column has to be a constant such as a
// string literal and cannot be put together at run time.
static constexpr ElementSource software(const char* column) {
    return stored(when(ElementSource::WhenFilled, special(ElementSource::Software, column)));
}

// Where codes differ, an element has several rows with separate sets, and one code should meet
// just one of them. Code 10 takes ./PIC, the AtMostOnce row for ./DRA and the Once row for 撮影年月日;
// code 3 takes ./PIC, the Once row for ./DRA and the AtMostOnce row for 撮影年月日. A set changed in
// one row must therefore be changed in its partners. A filledGroup holds only rows that may be
// missing, which is why 撮影情報 is a plain group for code 10, where its date is required.
static constexpr DocumentRow rows[] = {
    {0, all, u"photodata", Once, group, known},

    {1, all, u"基礎情報", Once, group, part("Contents")},
    {2, ministry, u"写真フォルダ名", Once, constant(u"PHOTO/PIC"), folderRule(1, u"PHOTO/PIC")},
    {2, motorways, u"写真フォルダ名", Once, constant(u"./PIC"), folderRule(1, u"./PIC")},
    {2, ministry, u"参考図フォルダ名", Once, constant(u"PHOTO/DRA"), folderRule(2, u"PHOTO/DRA")},
    {2, motorways & ~latest, u"参考図フォルダ名", Once, constant(u"./DRA"), folderRule(2, u"./DRA")},
    {2, latest, u"参考図フォルダ名", AtMostOnce, drawingFolder(u"./DRA"), folder(2, u"./DRA")},
    {2, codes(2), u"適用基準", AtMostOnce, constant(u"デジタル写真管理情報基準(案) 平成14年7月 国土交通省"),
     voluntary(3, MixedText, 128)},
    {2, codes(3), u"適用基準", AtMostOnce, constant(u"工事記録写真等撮影要領 平成14年12月 日本道路公団"),
     voluntary(3, MixedText, 128)},
    {2, codes(4), u"適用基準", AtMostOnce,
     constant(u"工事記録写真等撮影要領(施設編) 平成16年4月 日本道路公団"), voluntary(3, MixedText, 128)},
    {2, codes(10), u"適用基準", AtMostOnce, constant(u"工事記録写真等撮影要領 平成18年7月"),
     voluntary(3, MixedText, 128)},
    {2, all, u"媒体情報予備", AtMostOnce, special(ElementSource::MediaInfo, "", ElementSource::WhenFilled),
     voluntary(4, MixedText, 128)},

    {1, all, u"ソフトウェア情報", Once, group, part("Contents", Notice)},
    {2, all, u"ソフトウェア名", AtMostOnce, softwareName, voluntary(5, MixedText, 128)},
    {2, all, u"バージョン情報", AtMostOnce, software("SoftwareVersion"), voluntary(6, HalfWidth, 127)},
    {2, all, u"メーカ名", AtMostOnce, software("SoftMakerName"), voluntary(7, MixedText, 128)},
    {2, all, u"メーカ連絡先", AtMostOnce, software("SoftMakerAddr"), voluntary(8, MixedText, 254)},
    {2, all, u"ソフトメーカ用TAG", AtMostOnce, software("SoftMakerTag"), voluntary(9, MixedText, 128)},

    // Their items are those of the first file.
    {1, all, u"工事情報", AtMostOnce, when(ElementSource::WithoutIndex, group),
     ofWorks(part("Contents", Notice))},
    {2, all, u"工事件名等", Once, group, part("Nendo KojiNo Kasen KojiName Place")},
    {3, all, u"発注年度", Once, column("KojiNendo"), single(10, "Nendo", DecimalDigits, 4), Year},
    {3, all, u"工事番号", Once, column("KojiNo"), single(11, "KojiNo", HalfWidth, 64)},
    {3, all, u"河川-路線名等", AtMostOnce, filled("KojiRosen"), single(12, "Kasen", MixedText, 128, Notice)},
    {3, all, u"工事名称", Once, column("KojiName"), single(13, "KojiName", MixedText, 254)},
    {3, all, u"工事箇所", Once, column("KojiPlace"), single(14, "Place", MixedText, 128)},
    {3, all, u"工期開始日", Once, column("KojiBegin"), single(15, "Contents", DateCharacters, 10),
     HyphenDate},
    {3, all, u"工期終了日", Once, column("KojiEnd"), single(16, "Contents", DateCharacters, 10), HyphenDate},
    {2, all, u"発注者情報", Once, group, part("Order1 Order2 Order3 OrderCode")},
    {3, all, u"発注者-大分類", Once, column("OrderName1"), single(17, "Order1", MixedText, 32)},
    {3, all, u"発注者-中分類", AtMostOnce, filled("OrderName2"), single(18, "Order2", MixedText, 32, Notice)},
    {3, all, u"発注者-小分類", AtMostOnce, filled("OrderName3"), single(19, "Order3", MixedText, 32, Notice)},
    {3, all, u"発注者コード", Once, special(ElementSource::JobOrdererCode, "OrderCode"),
     single(20, "OrderCode", DecimalDigits, 8)},
    {2, all, u"請負者情報", Once, group, part("Comp CompCode")},
    {3, all, u"請負者名", Once, column("CompName"), single(21, "Comp", MixedText, 254)},
    {3, all, u"請負者コード", AtMostOnce, filled("CompCode"),
     single(22, "CompCode", DecimalDigits, 64, Notice)},
    {2, all, u"請負者備考", AnyNumber, filled("CompNote"), list(24, "", MixedText, 254)},

    {1, all, u"写真情報", AnyNumber, records("tPicInfo"), part("Contents")},
    {2, all, u"写真ファイル情報", Once, group, part(always)},
    {3, all, u"シリアル番号", Once, column("SerialNo"),
     means(ElementRule::SerialNumber, single(24, always, DecimalDigits, 7))},
    {3, all, u"写真ファイル名", Once, column("PicFileName"), single(25, always, UpperAlphanumeric, 12),
     PhotoFile},
    {3, all, u"写真ファイル日本語名", AtMostOnce, filled("PicFileNameJP"), voluntary(26, MixedText, 254),
     JapanesePhotoFile},
    {3, all, u"メディア番号", Once, special(ElementSource::MediaNumber, "MediaNo"),
     means(ElementRule::Medium, single(27, always, DecimalDigits, 8))},
    {3, all, u"写真MIME", Once, special(ElementSource::PictureType, "PicFileMIME"),
     single(28, always, HalfWidth, 127)},
    {3, all, u"写真ファイル情報予備", AtMostOnce, filled("PicFileNote"), voluntary(29, MixedText, 254)},

    {2, all, u"撮影工種区分", Once, group, part("Bunrui PicTitle")},
    {3, all, u"写真-大分類", Once, column("Folder1"),
     means(ElementRule::MajorClass, single(30, "Bunrui", MixedText, 16))},
    {3, all, u"写真区分", AtMostOnce, filled("Folder2"),
     means(ElementRule::PhotoClass, single(31, "Kubun", MixedText, 32, Notice))},
    {3, all, u"工種", AtMostOnce, filled("Folder3"),
     means(ElementRule::FirstLevel, single(32, "", MixedText, 40, Notice))},
    {3, all, u"種別", AtMostOnce, filled("Folder4"),
     means(ElementRule::SecondLevel, single(33, "", MixedText, 40, Notice))},
    {3, all, u"細別", AtMostOnce, filled("Folder5"),
     means(ElementRule::ThirdLevel, single(34, "", MixedText, 40, Notice))},
    {3, all, u"写真タイトル", Once, column("PicFileTitle"), single(35, "PicTitle", MixedText, 80)},
    {3, all, u"工種区分予備", AnyNumber, texts("tPicInfoFolderNote", "Note"), list(36, "", MixedText, 40)},

    {2, all, u"付加情報", AnyNumber, records("tPicInfoDra"), part()},
    {3, all, u"参考図ファイル名", Once, column("DraFileName"), single(37, always, UpperAlphanumeric, 12),
     DrawingFile},
    {3, all, u"参考図ファイル日本語名", AtMostOnce, filled("DraFileNameJP"), voluntary(38, MixedText, 254),
     JapaneseDrawingFile},
    {3, all, u"参考図タイトル", Once, column("DraFileTitle"), single(39, "DraTitle", MixedText, 80)},
    {3, all, u"参考図MIME", Once, special(ElementSource::PictureType, "DraFileMIME"),
     single(40, always, HalfWidth, 127)},
    {3, all, u"付加情報予備", AtMostOnce, joined("tPicInfoDraNote", "Note"), voluntary(41, MixedText, 254)},

    {2, latest, u"撮影情報", Once, group, part("Place ShootDate", Notice)},
    {2, all & ~latest, u"撮影情報", AtMostOnce, filledGroup, part("Place ShootDate", Notice)},
    {3, all, u"撮影箇所", AtMostOnce, filled("Place"), single(42, "Place", MixedText, 128, Notice)},
    {3, latest, u"撮影年月日", Once, column("ShootDate"),
     means(ElementRule::ShootDate, single(43, "ShootDate", DateCharacters, 10)), HyphenDate},
    {3, all & ~latest, u"撮影年月日", AtMostOnce, filled("ShootDate"),
     means(ElementRule::ShootDate, single(43, "ShootDate", DateCharacters, 10)), HyphenDate},
    {3, all, u"撮影情報予備", AnyNumber, texts("tPicInfoShootNote", "Note"), list(44, "", MixedText, 254)},

    {2, all, u"施工管理値情報", AtMostOnce, filledGroup, part("KanriText", Notice)},
    {3, all, u"施工管理値", AtMostOnce,
     special(ElementSource::ManagementValues, "ManagedVal", ElementSource::WhenFilled),
     single(45, "KanriText", MixedText, 254, Notice)},
    {3, all, u"施工管理値予備", AnyNumber, texts("tPicInfoManageNote", "Note"), list(46, "", MixedText, 254)},

    {2, all, u"状況説明予備", AtMostOnce, filled("StateNote"), voluntary(47, MixedText, 254)},
    {2, all, u"その他", AtMostOnce, filledGroup, part()},
    {3, all, u"請負者説明文", AtMostOnce, filled("ContractorNote"), voluntary(48, MixedText, 254)},
    {3, all, u"写真情報予備", AnyNumber, texts("tPicInfoNote", "Note"), list(49, "", MixedText, 254)},
};

// The rows for code 2 and the motorway codes. Code 1 is not among them, so a caller with that code
// needs oldestPhotoRows instead. The span points into static storage and stays valid for the whole
// run.
std::span<const DocumentRow> olderPhotoRows() {
    // The conversion to a span takes the number of rows from the array itself.
    return rows;
}

// --- 1999: every photo is one group, and what may be there three times has a number in its name ----------

static constexpr Codes first = codes(1);

// For elements whose names differ only by a number at the end. 工種区分予備1 to 工種区分予備3 are three rows
// with the same item 36 and the same label without the number, so neither the item nor the label
// tells them apart; only the row's own name does. The limit is a parameter because 写真情報予備 allows
// 255 characters and 工種区分予備 only 40.
static constexpr ElementRule note(int item, const char16_t* label, int limit) {
    return labelled(label, voluntary(item, MixedText, limit));
}
// The number is the one in the element's name and counts from 1: 参考図2 takes drawing(2). With rows
// for 1 to 3 only, a fourth drawing of a photo has no place in this file, whereas the later one
// repeats the group 付加情報 for each record of tPicInfoDra.
static constexpr ElementSource drawing(int number) {
    return nth(number, "tPicInfoDra", "DraFileName");
}
// Must get the same number as the drawing it describes: 参考図2 and 参考図2-MIME both use 2 on the table
// tPicInfoDra, and with different numbers the type would belong to another drawing. The extra
// argument PictureType replaces the kind that nth uses for a plain column.
static constexpr ElementSource drawingType(int number) {
    return nth(number, "tPicInfoDra", "DraFileMIME", ElementSource::PictureType);
}
// One rule for all three drawing names, so a changed limit applies to them alike. It is voluntary
// here, while the later table demands the name, since there the element stands in a group that
// exists only for a drawing.
static constexpr ElementRule drawingRule = labelled(u"参考図ファイル名", voluntary(37, TextNoLowerCase, 80));
// Shared by the three MIME elements. Unlike the name's rule it is a single with Notice instead of
// a voluntary one, and it is marked as DrawingType, so that a check can recognise it by its
// meaning and not by the item number. Item 51 follows the 50 of the photo's own type, as these
// elements come last in the file.
static constexpr ElementRule drawingTypeRule =
    means(ElementRule::DrawingType, labelled(u"参考図MIME", single(51, "", HalfWidth, 127, Notice)));

// No row goes deeper than 2: what the later table nests in groups such as 撮影工種区分 stands directly
// in 写真情報 here. An element with no number in its name can appear once at most, so several notes go
// through joined into one text, as in 撮影情報予備, while the numbered ones are fetched singly with nth.
// Dates differ too: DigitDate has eight digits, as in 19990831, where HyphenDate needs ten
// characters, as in 1999-08-31. The limits are often 127 or 255 instead of 128 or 254, so rows
// cannot simply be copied between the tables.
static constexpr DocumentRow firstRows[] = {
    {0, first, u"photodata", Once, group, known},

    {1, first, u"基礎情報", Once, group, part(always)},
    {2, first, u"DTDバージョン", AtMostOnce, constant(u"1.0"), voluntary(1, MixedText, 127)},
    {2, first, u"写真フォルダ名", Once, constant(u"./PIC"), folderRule(2, u"./PIC")},
    {2, first, u"参考図フォルダ名", Once, constant(u"./DRA"), folderRule(3, u"./DRA")},
    {2, first, u"媒体情報予備", AtMostOnce, special(ElementSource::MediaInfo, "", ElementSource::WhenFilled),
     voluntary(4, MixedText, 127)},
    {2, first, u"ソフトウェア名", AtMostOnce, softwareName, voluntary(5, MixedText, 127)},
    {2, first, u"バージョン情報", AtMostOnce, software("SoftwareVersion"), voluntary(6, HalfWidth, 127)},
    {2, first, u"メーカ名", AtMostOnce, software("SoftMakerName"), voluntary(7, MixedText, 127)},
    {2, first, u"メーカ連絡先", AtMostOnce, software("SoftMakerAddr"), voluntary(8, MixedText, 255)},
    {2, first, u"ソフトメーカ用TAG", AtMostOnce, software("SoftMakerTag"), voluntary(9, MixedText, 127)},

    {1, first, u"工事情報", AtMostOnce, filledGroup, ofWorks(part(always))},
    {2, first, u"発注年度", AtMostOnce, filled("KojiNendo"), single(10, "Nendo", DecimalDigits, 4), Year},
    {2, first, u"工事番号", AtMostOnce, filled("KojiNo"), single(11, "KojiNo", DecimalDigits, 127)},
    {2, first, u"河川路線名等", AtMostOnce, filled("KojiRosen"), single(12, "Kasen", MixedText, 127, Notice)},
    {2, first, u"工事名称", AtMostOnce, filled("KojiName"), single(13, "KojiName", MixedText, 255)},
    {2, first, u"工事箇所", AtMostOnce, filled("KojiPlace"), single(14, "Place", MixedText, 127)},
    {2, first, u"工期開始日", AtMostOnce, filled("KojiBegin"), single(15, always, DecimalDigits, 8),
     DigitDate},
    {2, first, u"工期終了日", AtMostOnce, filled("KojiEnd"), single(16, always, DecimalDigits, 8), DigitDate},
    {2, first, u"発注者-大分類", AtMostOnce, filled("OrderName1"), single(17, "Order1", MixedText, 32)},
    {2, first, u"発注者-中分類", AtMostOnce, filled("OrderName2"),
     single(18, "Order2", MixedText, 32, Notice)},
    {2, first, u"発注者-小分類", AtMostOnce, filled("OrderName3"),
     single(19, "Order3", MixedText, 32, Notice)},
    {2, first, u"発注者コード", AtMostOnce,
     special(ElementSource::JobOrdererCode, "OrderCode", ElementSource::WhenFilled),
     single(20, "OrderCode", DecimalDigits, 255)},
    {2, first, u"請負者名", AtMostOnce, filled("CompName"), single(21, "Comp", MixedText, 255)},
    {2, first, u"請負者コード", AtMostOnce, filled("CompCode"),
     single(22, "CompCode", DecimalDigits, 127, Notice)},
    {2, first, u"発注者備考", AtMostOnce, filled("OrderNote"), voluntary(23, MixedText, 255)},
    {2, first, u"請負者備考", AtMostOnce, filled("CompNote"), voluntary(24, MixedText, 255)},

    {1, first, u"写真情報", AnyNumber, records("tPicInfo"), part(always)},
    {2, first, u"シリアル番号", Once, column("SerialNo"),
     means(ElementRule::SerialNumber, single(25, always, DecimalDigits, 15))},
    {2, first, u"写真ファイル名", Once, column("PicFileName"), single(26, always, TextNoLowerCase, 80),
     PhotoFile},
    {2, first, u"メディア番号", Once, special(ElementSource::MediaNumber, "MediaNo"),
     means(ElementRule::Medium, single(27, always, DecimalDigits, 8))},
    {2, first, u"写真整理フラグ", AtMostOnce, filled("OldFlag"), voluntary(28, DecimalDigits, 1)},
    {2, first, u"写真ファイル情報予備", AtMostOnce, filled("PicFileNote"), voluntary(29, MixedText, 255)},
    {2, first, u"写真-大分類", Once, column("Folder1"), single(30, "Bunrui", FullWidth, 16)},
    {2, first, u"写真区分", Once, column("Folder2"), single(31, "Kubun", FullWidth, 32)},
    {2, first, u"工種", AtMostOnce, filled("Folder3"), voluntary(32, MixedText, 40)},
    {2, first, u"種別", AtMostOnce, filled("Folder4"), voluntary(33, MixedText, 40)},
    {2, first, u"細別", AtMostOnce, filled("Folder5"), voluntary(34, MixedText, 40)},
    {2, first, u"写真タイトル", Once, column("PicFileTitle"), single(35, "PicTitle", MixedText, 80)},
    {2, first, u"工種区分予備1", AtMostOnce, nth(1, "tPicInfoFolderNote", "Note"),
     note(36, u"工種区分予備", 40)},
    {2, first, u"工種区分予備2", AtMostOnce, nth(2, "tPicInfoFolderNote", "Note"),
     note(36, u"工種区分予備", 40)},
    {2, first, u"工種区分予備3", AtMostOnce, nth(3, "tPicInfoFolderNote", "Note"),
     note(36, u"工種区分予備", 40)},
    {2, first, u"参考図1", AtMostOnce, drawing(1), drawingRule, DrawingFile},
    {2, first, u"参考図2", AtMostOnce, drawing(2), drawingRule, DrawingFile},
    {2, first, u"参考図3", AtMostOnce, drawing(3), drawingRule, DrawingFile},
    {2, first, u"撮影箇所", AtMostOnce, filled("Place"), single(38, "Place", MixedText, 127, Notice)},
    {2, first, u"付加情報予備", AtMostOnce, joined("tPicInfoDraNote", "Note"), voluntary(39, MixedText, 255)},
    {2, first, u"撮影年月日", AtMostOnce, filled("ShootDate"),
     means(ElementRule::ShootDate, single(40, "ShootDate", DecimalDigits, 8)), DigitDate},
    {2, first, u"フィルム番号", AtMostOnce, filled("OldFilmNo"), voluntary(41, DecimalDigits, 8)},
    {2, first, u"コマ番号", AtMostOnce, filled("OldKomaNo"), voluntary(42, HalfWidth, 8)},
    {2, first, u"撮影情報予備", AtMostOnce, joined("tPicInfoShootNote", "Note"),
     voluntary(43, MixedText, 255)},
    {2, first, u"施工管理値", AtMostOnce,
     special(ElementSource::ManagementValues, "ManagedVal", ElementSource::WhenFilled),
     single(44, "KanriText", MixedText, 255, Notice)},
    {2, first, u"施工管理値予備", AtMostOnce, joined("tPicInfoManageNote", "Note"),
     voluntary(45, MixedText, 255)},
    {2, first, u"状況説明予備", AtMostOnce, filled("StateNote"), voluntary(46, MixedText, 255)},
    {2, first, u"請負者説明文", AtMostOnce, filled("ContractorNote"), voluntary(47, MixedText, 255)},
    {2, first, u"発注者説明文", AtMostOnce, filled("OldOrderNote"), voluntary(48, MixedText, 255)},
    {2, first, u"写真情報予備1", AtMostOnce, nth(1, "tPicInfoNote", "Note"), note(49, u"写真情報予備", 255)},
    {2, first, u"写真情報予備2", AtMostOnce, nth(2, "tPicInfoNote", "Note"), note(49, u"写真情報予備", 255)},
    {2, first, u"写真情報予備3", AtMostOnce, nth(3, "tPicInfoNote", "Note"), note(49, u"写真情報予備", 255)},
    {2, first, u"写真MIME", Once, special(ElementSource::PictureType, "PicFileMIME"),
     single(50, always, HalfWidth, 127)},
    {2, first, u"参考図1-MIME", AtMostOnce, drawingType(1), drawingTypeRule},
    {2, first, u"参考図2-MIME", AtMostOnce, drawingType(2), drawingTypeRule},
    {2, first, u"参考図3-MIME", AtMostOnce, drawingType(3), drawingTypeRule},
};

// The rows for code 1 alone. They share the DocumentRow type with the upper table, so the same
// code can work through either, but not the item numbers: 写真ファイル名 is 25 there and 26 here. An item
// number therefore means something only together with its table.
std::span<const DocumentRow> oldestPhotoRows() {
    // Static storage again, so the view outlives the call.
    return firstRows;
}
