// The index file of design and survey engagements until 2003.
#include "DocumentRows.h"

using namespace Cells;

// Each row of the table below carries this whole set, so a difference between two of its codes
// would need a narrower set in that row, as the photo and works tables have it. Those tables
// define the same name with other codes, which works as long as each .cpp is compiled by itself.
static constexpr Codes all = EngagementCodes::older;

// Named whether or not the medium holds it.
static constexpr ElementRule folderRule(int item, const char16_t* name) {
    // A folder row spells its path twice, in the constant that is its source and in this rule, and
    // the two must agree: with REPORT/ORG in one and REPORT in the other, the program's own text
    // would break its own rule. The limit of 127 leaves ample room for the ten characters of
    // REPORT/ORG.
    return only(name, single(item, always, UpperHalfWidth, 127));
}

// The first value is the depth: 0 for the root, 1 for its groups, 2 for the elements in them. A
// row belongs to the nearest row above it with a smaller depth, so 業務名称 moved below 場所情報 would
// land in another group. The item numbers do not give the order: 受注者名 has 53 and stands before
// 受注者コード with 52. Rows that must be there Once read the job's record through column, those that
// are there AtMostOnce through filled, so a change of one calls for a change of the other.
static constexpr DocumentRow rows[] = {
    {0, all, u"gyomudata", Once, group, known},

    {1, all, u"基礎情報", Once, group, part(always)},
    {2, all, u"メディア番号", Once, special(ElementSource::MediaNumber), single(1, always, DecimalDigits, 8)},
    {2, all, u"メディア総枚数", Once, special(ElementSource::MediaCount),
     single(2, always, DecimalDigits, 8)},
    {2, all, u"報告書フォルダ名", Once, constant(u"REPORT"), folderRule(3, u"REPORT")},
    {2, all, u"報告書オリジナルファイルフォルダ名", Once, constant(u"REPORT/ORG"),
     folderRule(4, u"REPORT/ORG")},
    {2, all, u"図面フォルダ名", Once, constant(u"DRAWING"), folderRule(5, u"DRAWING")},
    {2, all, u"写真フォルダ名", Once, constant(u"PHOTO"), folderRule(6, u"PHOTO")},
    {2, all, u"測量データフォルダ名", Once, constant(u"SURVEY"), folderRule(7, u"SURVEY")},
    {2, all, u"地質データフォルダ名", Once, constant(u"BORING"), folderRule(8, u"BORING")},

    {1, all, u"ソフトウェア情報", AtMostOnce, group, part()},
    {2, all, u"ソフトウェア名", AtMostOnce, stored(special(ElementSource::Software, "SoftwareName")),
     single(9, "", MixedText, 128)},
    {2, all, u"バージョン情報", AtMostOnce, stored(special(ElementSource::Software, "SoftwareVersion")),
     single(10, "", HalfWidth, 127)},
    {2, all, u"メーカ名", AtMostOnce, stored(special(ElementSource::Software, "SoftMakerName")),
     single(11, "", MixedText, 128)},
    {2, all, u"メーカ連絡先", AtMostOnce, stored(special(ElementSource::Software, "SoftMakerAddr")),
     single(12, "", MixedText, 254)},
    {2, all, u"ソフトメーカ用TAG", AtMostOnce, stored(special(ElementSource::Software, "SoftMakerTag")),
     single(13, "", MixedText, 254)},

    // Without the job's record the following groups are absent.
    {1, all, u"業務件名等", AtMostOnce, group, part("Tecris SekkeiCode GyomuName KikanBegin KikanEnd")},
    {2, all, u"TECRIS登録番号", Once, column("GyomuNo"), single(14, "Tecris", HalfWidth, 10)},
    {2, all, u"設計書コード", Once, column("GyomuCode"), single(15, "SekkeiCode", DecimalDigits, 30)},
    {2, all, u"業務名称", Once, column("GyomuName"), single(16, "GyomuName", FullWidth, 90)},
    {2, all, u"住所コード", AnyNumber, textsOrEmpty("tManageAddr", "AddrCode"),
     list(17, "AddrCode", DecimalDigits, 5, Notice)},
    {2, all, u"住所", AnyNumber, textsOrEmpty("tManageAddr", "Addr"),
     list(18, "Addr", FullWidth, 128, Notice)},
    {2, all, u"業務対象水系路線等コード", AnyNumber, textsOrEmpty("tManageRosen", "RosenCode"),
     list(19, "RosenCode", DecimalDigits, 5, Notice)},
    {2, all, u"業務対象水系路線名", AnyNumber, textsOrEmpty("tManageRosen", "Rosen"),
     list(20, "RosenName", FullWidth, 40, Notice)},
    {2, all, u"履行期間-着手", Once, column("GyomuBegin"), single(21, "Contents", DateCharacters, 10),
     HyphenDate},
    {2, all, u"履行期間-完了", Once, column("GyomuEnd"), single(22, "Contents", DateCharacters, 10),
     HyphenDate},

    {1, all, u"場所情報", AtMostOnce, group, part()},
    {2, all, u"起点側測点-n", AtMostOnce, filled("PlacePSn"), single(23, "PlacePS", HalfWidth, 4, Notice)},
    {2, all, u"起点側測点-m", AtMostOnce, filled("PlacePSm"), single(24, "PlacePS", HalfWidth, 3, Notice)},
    {2, all, u"終点側測点-n", AtMostOnce, filled("PlacePEn"), single(25, "PlacePE", HalfWidth, 4, Notice)},
    {2, all, u"終点側測点-m", AtMostOnce, filled("PlacePEm"), single(26, "PlacePE", HalfWidth, 3, Notice)},
    {2, all, u"起点側距離標-n", AtMostOnce, filled("PlaceMSn"), single(27, "PlaceMS", HalfWidth, 3, Notice)},
    {2, all, u"起点側距離標-m", AtMostOnce, filled("PlaceMSm"), single(28, "PlaceMS", HalfWidth, 3, Notice)},
    {2, all, u"終点側距離標-n", AtMostOnce, filled("PlaceMEn"), single(29, "PlaceME", HalfWidth, 3, Notice)},
    {2, all, u"終点側距離標-m", AtMostOnce, filled("PlaceMEm"), single(30, "PlaceME", HalfWidth, 3, Notice)},
    {2, all, u"西側境界座標経度", AtMostOnce, filled("PlaceDW"), single(34, "PlaceDW", HalfWidth, 7, Notice),
     Longitude},
    {2, all, u"東側境界座標経度", AtMostOnce, filled("PlaceDE"), single(38, "PlaceDE", HalfWidth, 7, Notice),
     Longitude},
    {2, all, u"北側境界座標緯度", AtMostOnce, filled("PlaceDN"), single(42, "PlaceDN", HalfWidth, 7, Notice),
     Latitude},
    {2, all, u"南側境界座標緯度", AtMostOnce, filled("PlaceDS"), single(46, "PlaceDS", HalfWidth, 7, Notice),
     Latitude},

    {1, all, u"施設情報", AtMostOnce, group, part()},
    {2, all, u"施設名称", AtMostOnce, filled("ShisetsuName"), single(47, "Sisetsu", MixedText, 128, Notice)},

    {1, all, u"発注者情報", AtMostOnce, group, part("OrderName OrderCode")},
    {2, all, u"発注者機関コード", Once, column("GyomuOrderCode"), single(48, "OrderCode", DecimalDigits, 8)},
    {2, all, u"発注者機関事務所名", Once, column("GyomuOrderName"), single(49, "OrderName", MixedText, 60)},

    {1, all, u"受注者情報", AtMostOnce, group, part("CompName CompCode")},
    {2, all, u"受注者名", Once, column("CompName"), single(53, "CompName", MixedText, 60)},
    {2, all, u"受注者コード", Once, column("CompCode"), single(52, "CompCode", DecimalDigits, 8)},

    {1, all, u"業務情報", AtMostOnce, group, part("Naiyo BunyaCode Keyword Gaiyo")},
    {2, all, u"主な業務の内容", Once, column("GyomuNaiyo"), single(54, "Naiyo", DecimalDigits, 1)},
    {2, all, u"業務分野コード", OnceOrMore, textsOrEmpty("tManageBunyaCode", "BunyaCode"),
     list(55, "BunyaCode", DecimalDigits, 7)},
    {2, all, u"業務キーワード", OnceOrMore, textsOrEmpty("tManageKeyword", "Keyword"),
     list(56, "Keyword", FullWidth, 20)},
    {2, all, u"業務概要", Once, column("GyomuGaiyo"), single(57, "Gaiyo", MixedText, 600)},

    // Others may have it.
    {1, all, u"予備", AnyNumber, onlyRead("tManageReserve", "Reserve"),
     missingItem(0, list(58, "Reserve", MixedText, 254, Notice))},
};

// Gives a view, not a copy. The array has static storage, so the span stays valid for the whole
// run and a caller may keep it. Its rows are const: whoever needs a rule with another limit has to
// change a copy.
std::span<const DocumentRow> olderEngagementRows() {
    // The span takes its length from the type of the array, so a row added above is counted
    // without a number to keep in step.
    return rows;
}
