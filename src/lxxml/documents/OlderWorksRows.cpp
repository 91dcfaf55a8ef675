// The index file of construction works until 2003, and the one that the motorway companies have beside their
// photo file.
#include "DocumentRows.h"

using namespace Cells;
using namespace WorksCodes;

// Comes from WorksCodes, as does motorways. Rows with this set apply to the motorway companies
// too, so an element that only the others have must not carry it but whole.
static constexpr Codes all = older;
// Taking motorways out makes this set and motorways separate by construction. Rows can therefore
// come in pairs, one for each, without a code meeting both: the number in 起点側距離標-n may have 3
// characters for whole and 4 for motorways. A change to one row of a pair leaves the other as it
// is, so look at both.
static constexpr Codes whole = all & ~motorways; // with documents besides photos

// Named whether or not the medium holds it.
static constexpr ElementRule folderRule(int item, const char16_t* name) {
    // Used with the same text as the constant beside it; OTHRS is spelled that way in both places,
    // and a correction in only one of them would make the written name fail its own rule. The
    // number is the item of the folder, from 3 for DRAWINGS to 14 for FACILITY/ORG.
    return only(name, single(item, always, UpperHalfWidth, 127));
}

// Rows stand in the order of the file, each below the group it belongs to, with the depth as first
// value. Among the folders only PHOTO is there for the whole set; the two for FACILITY are for
// code 2 alone. 工種 and 工法型式 read two columns of one table, tManageKosyu, and 住所コード and 住所 two of
// tManageAddr, so a record added there concerns both lists. These four are OnceOrMore and take
// textsOrEmpty, whereas a single value that may be missing is AtMostOnce with filled. The item
// numbers have gaps, such as from 40 to 44, and must not be used as positions.
static constexpr DocumentRow rows[] = {
    {0, all, u"constdata", Once, group, known},

    {1, all, u"基礎情報", Once, group, part(always)},
    {2, all, u"メディア番号", Once, special(ElementSource::MediaNumber), single(1, always, DecimalDigits, 8)},
    {2, all, u"メディア総枚数", Once, special(ElementSource::MediaCount),
     single(2, always, DecimalDigits, 8)},
    {2, whole, u"発注図面フォルダ名", Once, constant(u"DRAWINGS"), folderRule(3, u"DRAWINGS")},
    {2, whole, u"特記仕様書オリジナルファイルフォルダ名", Once, constant(u"DRAWINGS/SPEC"),
     folderRule(4, u"DRAWINGS/SPEC")},
    {2, whole, u"打合せ簿フォルダ名", Once, constant(u"MEET"), folderRule(5, u"MEET")},
    {2, whole, u"打合せ簿オリジナルファイルフォルダ名", Once, constant(u"MEET/ORG"),
     folderRule(6, u"MEET/ORG")},
    {2, whole, u"施工計画書フォルダ名", Once, constant(u"PLAN"), folderRule(7, u"PLAN")},
    {2, whole, u"施工計画書オリジナルファイルフォルダ名", Once, constant(u"PLAN/ORG"),
     folderRule(8, u"PLAN/ORG")},
    {2, whole, u"完成図面フォルダ名", Once, constant(u"DRAWINGF"), folderRule(9, u"DRAWINGF")},
    {2, all, u"写真フォルダ名", Once, constant(u"PHOTO"), folderRule(10, u"PHOTO")},
    {2, whole, u"その他フォルダ名", Once, constant(u"OTHRS"), folderRule(11, u"OTHRS")},
    {2, whole, u"その他オリジナルファイルフォルダ名", Once, constant(u"OTHRS/ORG"),
     folderRule(12, u"OTHRS/ORG")},
    {2, codes(2), u"設備図書フォルダ名", Once, constant(u"FACILITY"), folderRule(13, u"FACILITY")},
    {2, codes(2), u"設備図書オリジナルファイルフォルダ名", Once, constant(u"FACILITY/ORG"),
     folderRule(14, u"FACILITY/ORG")},

    {1, all, u"ソフトウェア情報", AtMostOnce, group, part()},
    {2, all, u"ソフトウェア名", AtMostOnce, stored(special(ElementSource::Software, "SoftwareName")),
     single(15, "", MixedText, 128)},
    {2, all, u"バージョン情報", AtMostOnce, stored(special(ElementSource::Software, "SoftwareVersion")),
     single(16, "", HalfWidth, 127)},
    {2, all, u"メーカ名", AtMostOnce, stored(special(ElementSource::Software, "SoftMakerName")),
     single(17, "", MixedText, 128)},
    {2, all, u"メーカ連絡先", AtMostOnce, stored(special(ElementSource::Software, "SoftMakerAddr")),
     single(18, "", MixedText, 254)},
    {2, all, u"ソフトメーカ用TAG", AtMostOnce, stored(special(ElementSource::Software, "SoftMakerTag")),
     single(19, "", MixedText, 254)},

    // Without the job's record the following groups are absent.
    {1, all, u"工事件名等", AtMostOnce, group,
     part("Nendo KojiNo KojiName Kasen Bunya Gyosyu Kosyu Koho AddrCode Addr Naiyou")},
    {2, all, u"発注年度", Once, column("KojiNendo"), single(20, "Nendo", DecimalDigits, 4), Year},
    // The setting KojiNoType may widen its characters.
    {2, all, u"工事番号", Once, column("KojiNo"), single(21, "KojiNo", DecimalDigits, 127)},
    {2, all, u"路線水系名等", AtMostOnce, filled("KojiRosen"), single(22, "Kasen", MixedText, 128, Notice)},
    {2, all, u"工事名称", Once, column("KojiName"), single(23, "KojiName", MixedText, 254)},
    {2, all, u"工事分野", Once, column("KojiBunya"), single(24, "Bunya", MixedText, 32)},
    {2, all, u"工事業種", Once, column("KojiGyoshu"), single(25, "Gyosyu", MixedText, 32)},
    {2, all, u"工種", OnceOrMore, textsOrEmpty("tManageKosyu", "Kosyu"), list(26, "Kosyu", MixedText, 128)},
    {2, all, u"工法型式", OnceOrMore, textsOrEmpty("tManageKosyu", "Koho"), list(27, "Koho", MixedText, 128)},
    {2, all, u"住所コード", OnceOrMore, textsOrEmpty("tManageAddr", "AddrCode"),
     list(28, "AddrCode", DecimalDigits, 5)},
    {2, all, u"住所", OnceOrMore, textsOrEmpty("tManageAddr", "Addr"), list(29, "Addr", MixedText, 128)},
    {2, all, u"工期開始日", Once, column("KojiBegin"), single(30, "Contents", DateCharacters, 10),
     HyphenDate},
    {2, all, u"工期終了日", Once, column("KojiEnd"), single(31, "Contents", DateCharacters, 10), HyphenDate},
    {2, all, u"工事内容", Once, column("KojiNaiyo"), single(32, "Naiyou", MixedText, 254)},

    {1, all, u"場所情報", AtMostOnce, group, part()},
    {2, all, u"起点側測点-n", AtMostOnce, filled("PlacePSn"), single(33, "PlacePS", HalfWidth, 4, Notice)},
    {2, all, u"起点側測点-m", AtMostOnce, filled("PlacePSm"), single(34, "PlacePS", HalfWidth, 3, Notice)},
    {2, all, u"終点側測点-n", AtMostOnce, filled("PlacePEn"), single(35, "PlacePE", HalfWidth, 4, Notice)},
    {2, all, u"終点側測点-m", AtMostOnce, filled("PlacePEm"), single(36, "PlacePE", HalfWidth, 3, Notice)},
    {2, whole, u"起点側距離標-n", AtMostOnce, filled("PlaceMSn"),
     single(37, "PlaceMS", HalfWidth, 3, Notice)},
    {2, motorways, u"起点側距離標-n", AtMostOnce, filled("PlaceMSn"),
     single(37, "PlaceMS", HalfWidth, 4, Notice)},
    {2, all, u"起点側距離標-m", AtMostOnce, filled("PlaceMSm"), single(38, "PlaceMS", HalfWidth, 3, Notice)},
    {2, whole, u"終点側距離標-n", AtMostOnce, filled("PlaceMEn"),
     single(39, "PlaceME", HalfWidth, 3, Notice)},
    {2, motorways, u"終点側距離標-n", AtMostOnce, filled("PlaceMEn"),
     single(39, "PlaceME", HalfWidth, 4, Notice)},
    {2, all, u"終点側距離標-m", AtMostOnce, filled("PlaceMEm"), single(40, "PlaceME", HalfWidth, 3, Notice)},
    {2, all, u"西側境界座標経度", AtMostOnce, filled("PlaceDW"), single(44, "PlaceDW", HalfWidth, 7, Notice),
     Longitude},
    {2, all, u"東側境界座標経度", AtMostOnce, filled("PlaceDE"), single(48, "PlaceDE", HalfWidth, 7, Notice),
     Longitude},
    {2, all, u"北側境界座標緯度", AtMostOnce, filled("PlaceDN"), single(52, "PlaceDN", HalfWidth, 7, Notice),
     Latitude},
    {2, all, u"南側境界座標緯度", AtMostOnce, filled("PlaceDS"), single(56, "PlaceDS", HalfWidth, 7, Notice),
     Latitude},

    {1, all, u"施設情報", AtMostOnce, group, part()},
    {2, all, u"施設名称", AtMostOnce, filled("ShisetsuName"), single(57, "Sisetsu", MixedText, 128, Notice)},

    {1, all, u"発注者情報", AtMostOnce, group, part("Order1 Order2 Order3 OrderCode")},
    {2, all, u"発注者-大分類", Once, column("OrderName1"), single(58, "Order1", MixedText, 32)},
    {2, all, u"発注者-中分類", Once, column("OrderName2"), single(59, "Order2", MixedText, 64)},
    {2, all, u"発注者-小分類", Once, column("OrderName3"), single(60, "Order3", MixedText, 32)},
    {2, all, u"発注者コード", Once, column("OrderCode"), single(61, "OrderCode", DecimalDigits, 8)},

    {1, all, u"請負者情報", AtMostOnce, group, part("Comp CompCode")},
    {2, all, u"請負者名", Once, column("CompName"), single(62, "Comp", MixedText, 254)},
    {2, whole, u"請負者コード", AtMostOnce, filled("CompCode"),
     single(63, "CompCode", DecimalDigits, 127, Notice)},
    {2, motorways, u"請負者コード", AtMostOnce, filled("CompCode"),
     single(63, "CompCode", DecimalDigits, 127)},

    {1, all, u"予備", AnyNumber, textsOrEmpty("tManageReserve", "Reserve"),
     missingItem(0, list(64, "Reserve", MixedText, 254, Notice))},
};

// The rows for every code in older, the motorway ones included; the caller still has to pick by
// the set in each row, since the pairs for whole and motorways are both in the list. Taken without
// that choice, 請負者コード would appear twice.
std::span<const DocumentRow> olderWorksRows() {
    // The array is constexpr and static, so it needs no set-up at run time and the span remains
    // valid after the return.
    return rows;
}
