// The index file of design and survey engagements, and the supplement that the sewage works agency adds.
#include "DocumentRows.h"

using namespace Cells;
using namespace EngagementCodes;

// Codes of the standards whose folder names are checked by a folder() rule. The six folder
// elements therefore stand in the table twice, once for these codes and once for all &
// ~foldersJudged with the plain rule known. Code 5 takes 報告書フォルダ名 from the first block with
// REPORT. The two sets must stay apart and together make up all, or a code would get an element
// twice or not at all.
static constexpr Codes foldersJudged = codes(4, 5, 10, 11);
// The codes that this table covers. Exceptions are cut out of it, as in all & ~agency; the
// complement alone would also take in codes that the table isn't for.
static constexpr Codes all = since2004;

// Names of the settings that the rows under 場所情報 use one by one, gathered for the group itself. A
// row added there under a new setting needs its name here as well, or the group won't know of it.
// The names are parted by spaces, and the one at the end of the first literal matters: without it
// PlacePE and PlaceMS would run together into one name.
static constexpr const char* anyPlace =
    "Land RosenCode RosenName RoadDivision KasenCode LRCode PlacePS PlacePE "
    "PlaceMS PlaceME PlaceDW PlaceDE PlaceDN PlaceDS";
// The part of anyPlace that concerns a single route: the geodetic system and the four boundaries
// are left out, since their rows stand beside 水系-路線情報 and not below it. A setting for a row inside
// the route belongs in both lists.
static constexpr const char* anyRoute =
    "RosenCode RosenName RoadDivision KasenCode LRCode PlacePS PlacePE PlaceMS PlaceME";

// The rule that the four boundary coordinates share; they differ in the item's number and the
// setting alone. Kept in one place so that a change of the characters, the length or the shape
// reaches all four edges.
static constexpr ElementRule boundary(int item, const char* requiredBy) {
    return shaped(ElementRule::MustExist, single(item, requiredBy, DateCharacters, 8));
}

// The number at the start of a row is its depth, and a row belongs to the nearest one above with a
// smaller depth: 住所コード to 住所情報, and that to 業務件名等. The order of rows thus carries meaning. Where
// standards differ, a name has several rows with separate codes: 業務名称 may have 200 characters for
// codes 16 and 17, 254 for the others. Below 住所情報 the code must stay before the place, as
// DocumentWalk::pairs() takes its children by position. Item numbers aren't positions: 受注者名 has 58
// and precedes 受注者コード with 57.
static constexpr DocumentRow rows[] = {
    {0, all, u"gyomudata", Once, group, known},

    {1, all, u"基礎情報", Once, group, part(always)},
    {2, all, u"メディア番号", Once, special(ElementSource::MediaNumber), single(1, always, DecimalDigits, 8)},
    {2, all, u"メディア総枚数", Once, special(ElementSource::MediaCount),
     single(2, always, DecimalDigits, 8)},
    {2, all, u"適用要領基準", Once, special(ElementSource::StandardName), single(3, always, MixedText, 60)},
    {2, foldersJudged, u"報告書フォルダ名", AtMostOnce, unwritten, folder(4, u"REPORT")},
    {2, foldersJudged, u"報告書オリジナルファイルフォルダ名", AtMostOnce, unwritten,
     folder(5, u"REPORT/ORG")},
    {2, foldersJudged, u"図面フォルダ名", AtMostOnce, unwritten, folder(6, u"DRAWING")},
    {2, foldersJudged, u"写真フォルダ名", AtMostOnce, constant(u"PHOTO"), folder(7, u"PHOTO")},
    {2, foldersJudged, u"測量データフォルダ名", AtMostOnce, unwritten, folder(8, u"SURVEY")},
    {2, foldersJudged, u"地質データフォルダ名", AtMostOnce, unwritten, folder(9, u"BORING")},
    {2, all & ~foldersJudged, u"報告書フォルダ名", AtMostOnce, unwritten, known},
    {2, all & ~foldersJudged, u"報告書オリジナルファイルフォルダ名", AtMostOnce, unwritten, known},
    {2, all & ~foldersJudged, u"図面フォルダ名", AtMostOnce, unwritten, known},
    {2, all & ~foldersJudged, u"写真フォルダ名", AtMostOnce, constant(u"PHOTO"), known},
    {2, all & ~foldersJudged, u"測量データフォルダ名", AtMostOnce, unwritten, known},
    {2, all & ~foldersJudged, u"地質データフォルダ名", AtMostOnce, unwritten, known},

    // Without the job's record these groups are absent.
    {1, all, u"業務件名等", AtMostOnce, group,
     part("TecrisVersion Tecris SekkeiCode GyomuName AddrCode Addr KikanBegin KikanEnd")},
    {2, all, u"業務実績システムバージョン番号", Once, column("TecrisVersion"),
     single(10, "TecrisVersion", DecimalDigits, 12)},
    {2, all, u"業務実績システム登録番号", Once, column("GyomuNo"), single(11, "Tecris", HalfWidth, 11)},
    {2, all, u"設計書コード", Once, column("GyomuCode"), single(12, "SekkeiCode", HalfWidth, 30)},
    {2, all & ~codes(16, 17), u"業務名称", Once, column("GyomuName"),
     single(13, "GyomuName", MixedText, 254)},
    {2, codes(16, 17), u"業務名称", Once, column("GyomuName"), single(13, "GyomuName", MixedText, 200)},
    {2, all, u"住所情報", OnceOrMore, pairs("tManageAddr"), part("AddrCode Addr")},
    {3, all, u"住所コード", OnceOrMore, stored(column("AddrCode")),
     lastCounts(14, "AddrCode", DecimalDigits, 5)},
    {3, all, u"住所", OnceOrMore, stored(column("Addr")), lastCounts(15, "Addr", MixedText, 254)},
    {2, all, u"履行期間-着手", Once, column("GyomuBegin"), single(16, "Contents", DateCharacters, 10),
     HyphenDate},
    {2, all, u"履行期間-完了", Once, column("GyomuEnd"), single(17, "Contents", DateCharacters, 10),
     HyphenDate},

    {1, all, u"場所情報", AtMostOnce, group, part(anyPlace)},
    {2, all & ~agency, u"測地系", Once, column("Land"),
     mayLackFor(machine, single(18, "Land", DecimalDigits, 2))},
    {2, agency, u"測地系", Once, column("Land"), only(u"01", single(18, "Land", DecimalDigits, 2))},
    {2, agency, u"水系-路線情報", AnyNumber, onlyRead("tManageRosen", ""), unwanted},
    {2, all & ~agency, u"水系-路線情報", AnyNumber, records("tManageRosen"), part(anyRoute, Notice)},
    {3, all, u"対象水系路線コード", AtMostOnce, stored(filled("RosenCode")),
     single(20, "RosenCode", DecimalDigits, 5, Notice)},
    {3, all, u"対象水系路線名", AtMostOnce, stored(filled("Rosen")),
     single(21, "RosenName", MixedText, 254, Notice)},
    {3, all, u"現道-旧道区分", AtMostOnce, stored(filled("RoadDivision")),
     single(22, "RoadDivision", DecimalDigits, 1, Notice)},
    {3, all, u"対象河川コード", AnyNumber, texts("tManageKasenCode", "KasenCode"),
     list(23, "KasenCode", DecimalDigits, 10, Notice)},
    {3, all, u"左右岸上下線コード", AnyNumber, texts("tManageLRCode", "LRCode"),
     list(24, "LRCode", DecimalDigits, 2, Notice)},
    {3, all, u"測点情報", AnyNumber, records("tManageSokuten"),
     missingItem(26, part("PlacePS PlacePE", Notice, 25))},
    {4, all, u"起点側測点-n", AtMostOnce, stored(column("PlacePSn")),
     single(26, "PlacePS", DecimalDigits, 4, Notice)},
    {4, all, u"起点側測点-m", AtMostOnce, stored(column("PlacePSm")),
     single(27, "PlacePS", DecimalDigits, 3, Notice)},
    {4, all, u"終点側測点-n", AtMostOnce, stored(column("PlacePEn")),
     single(28, "PlacePE", DecimalDigits, 4, Notice)},
    {4, all, u"終点側測点-m", AtMostOnce, stored(column("PlacePEm")),
     single(29, "PlacePE", DecimalDigits, 3, Notice)},
    {3, all, u"距離標情報", AnyNumber, records("tManageKyorihyo"),
     missingItem(31, part("PlaceMS PlaceME", Notice, 30))},
    {4, all, u"起点側距離標-n", AtMostOnce, stored(column("PlaceMSn")),
     single(31, "PlaceMS", DecimalDigits, 3, Notice)},
    {4, all, u"起点側距離標-m", AtMostOnce, stored(column("PlaceMSm")),
     single(32, "PlaceMS", DecimalDigits, 3, Notice)},
    {4, all, u"終点側距離標-n", AtMostOnce, stored(column("PlaceMEn")),
     single(33, "PlaceME", DecimalDigits, 3, Notice)},
    {4, all, u"終点側距離標-m", AtMostOnce, stored(column("PlaceMEm")),
     single(34, "PlaceME", DecimalDigits, 3, Notice)},
    {2, all, u"境界座標情報", OnceOrMore, group,
     mayLackFor(machine, part("PlaceDW PlaceDE PlaceDN PlaceDS", Warning, 35))},
    {3, all, u"西側境界座標経度", Once, column("PlaceDW"), boundary(39, "PlaceDW"), Longitude},
    {3, all, u"東側境界座標経度", Once, column("PlaceDE"), boundary(43, "PlaceDE"), Longitude},
    {3, all, u"北側境界座標緯度", Once, column("PlaceDN"), boundary(47, "PlaceDN"), Latitude},
    {3, all, u"南側境界座標緯度", Once, column("PlaceDS"), boundary(51, "PlaceDS"), Latitude},

    // Never missed; a repeated one counts only while the setting Sisetsu is on.
    {1, all, u"施設情報", AtMostOnce, group, part()},
    {2, all & ~agency, u"施設名称", AtMostOnce, filled("ShisetsuName"),
     single(52, "Sisetsu", MixedText, 254, Notice)},
    {2, agency, u"施設名称", Once, column("ShisetsuName"), single(52, "Sisetsu", MixedText, 254, Notice)},

    {1, all, u"発注者情報", AtMostOnce, group, part("OrderName OrderCode")},
    {2, all & ~agriculture, u"発注者機関コード", Once, column("GyomuOrderCode"),
     single(53, "OrderCode", DecimalDigits, 8)},
    {2, agriculture, u"発注者機関コード", Once, special(ElementSource::OrdererCode, "GyomuOrderCode"),
     single(53, "OrderCode", DecimalDigits, 8)},
    {2, all, u"発注者機関事務所名", Once, column("GyomuOrderName"), single(54, "OrderName", MixedText, 254)},

    {1, all, u"受注者情報", AtMostOnce, group, part("CompName CompCode")},
    {2, all, u"受注者名", Once, column("CompName"), single(58, "CompName", MixedText, 254)},
    {2, all, u"受注者コード", Once, column("CompCode"), single(57, "CompCode", DecimalDigits, 10)},

    {1, all, u"業務情報", AtMostOnce, group, part("Naiyo BunyaCode Keyword Gaiyo")},
    {2, all, u"主な業務の内容", Once, column("GyomuNaiyo"), single(59, "Naiyo", DecimalDigits, 1)},
    {2, all, u"業務分野コード", OnceOrMore, textsOrEmpty("tManageBunyaCode", "BunyaCode"),
     list(60, "BunyaCode", DecimalDigits, 7)},
    {2, all, u"業務キーワード", OnceOrMore, textsOrEmpty("tManageKeyword", "Keyword"),
     list(61, "Keyword", MixedText, 20)},
    {2, all, u"業務概要", Once, column("GyomuGaiyo"), single(62, "Gaiyo", MixedText, 600)},

    {1, all, u"予備", AnyNumber, textsOrEmpty("tManageReserve", "Reserve"),
     missingItem(0, list(63, "Reserve", MixedText, 254, Notice))},
    {1, all, u"ソフトメーカ用TAG", AnyNumber, onlyRead("tManageSoft", "SoftMakerTag"),
     list(64, "", MixedText, 254)},
};

// The span refers to the table itself and copies nothing. The table is static, so the span holds
// as long as the program runs and may be kept.
std::span<const DocumentRow> engagementRows() {
    return rows;
}

// As anyPlace, for the one group of the supplement. KojiDate stands here once but serves two rows,
// the beginning and the end of the work, so both dates are governed together. Here too the space
// that ends a literal would be needed if the list were split.
static constexpr const char* anyItem =
    "Nendo KojiName KojiNo Comp Shisetsu KojiPrice KojiDate ProCode DocType CntDrawing CntReport";

// All rows are for the agency's codes. 発注年度 and 業務委託名称 belong together, since both look into
// GyomuName: from 令和7年度 管渠設計 the first takes 令和07年度 and the second 管渠設計. If the name has no year,
// KojiNendo gives it, so 2007 becomes 平成19年度, and the name stays whole. Changing one source
// without the other would lose the year or show it twice. The dates are written out, 20080401 as
// 2008年04月01日, which stays within the 14 characters allowed; the hyphen form of the index file
// isn't used here.
static constexpr DocumentRow supplementRows[] = {
    {0, agency, u"js_gyomu", Once, group, known},
    {1, agency, u"送付管理表データ", Once, group, part(anyItem)},
    {2, agency, u"都市名", Once, column("RsvGroupJS"), single(1, "Group", MixedText, 240)},
    {2, agency, u"発注年度", Once,
     shownAs("RsvOrderNendoJS", special(ElementSource::EngagementOrderYear, "KojiNendo")),
     single(2, "Nendo", MixedText, 10)},
    {2, agency, u"業務委託名称", Once,
     shownAs("RsvKojiNameJS", special(ElementSource::EngagementName, "GyomuName")),
     single(3, "KojiName", MixedText, 200)},
    {2, agency, u"業務委託番号", Once, shownAs("RsvRegNumJS", column("GyomuCode")),
     single(4, "KojiNo", UpperHalfWidth, 10)},
    {2, agency, u"受託業者名", Once, shownAs("RsvCompNameJS", column("CompName")),
     single(5, "Comp", MixedText, 100)},
    {2, agency, u"下水道根幹施設名", Once, shownAs("RsvShisetsuNameJS", column("ShisetsuName")),
     single(6, "Shisetsu", MixedText, 192)},
    {2, agency, u"契約金額", Once, column("ContractPrice"), single(7, "KojiPrice", MixedText, 15)},
    {2, agency, u"業務着手年月日", Once, shownAs("RsvBeginDateJS", column("GyomuBegin")),
     single(8, "KojiDate", MixedText, 14), KanjiDate},
    {2, agency, u"業務完了年月日", Once, shownAs("RsvEndDateJS", column("GyomuEnd")),
     single(9, "KojiDate", MixedText, 14), KanjiDate},
    {2, agency, u"プロジェクトコード", Once, column("RsvProCodeJS"), single(10, "ProCode", HalfWidth, 9)},
    {2, agency, u"ドキュメント識別名", Once, column("DocFlagJS"), single(11, "DocType", MixedText, 52)},
    {2, agency, u"実施設計図提出ファイル数", Once, column("CountDrawingJS"),
     single(12, "CntDrawing", DecimalDigits, 7)},
    {2, agency, u"実施設計成果物提出ファイル数", Once, column("CountReportJS"),
     single(13, "CntReport", DecimalDigits, 7)},
    {1, agency, u"ソフトメーカ用TAG", AnyNumber, unwritten, list(14, "", MixedText, 254)},
};

// Refers to the static table, as engagementRows() does. The two tables are separate documents with
// roots of their own, and their item numbers both start from 1.
std::span<const DocumentRow> engagementSupplementRows() {
    return supplementRows;
}
