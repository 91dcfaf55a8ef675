// The index file of construction works, and the supplement that the sewage works agency adds.
#include "DocumentRows.h"

using namespace Cells;
using namespace WorksCodes;

// The standards whose index file these rows describe. Where an element differs between them, set
// arithmetic splits it: `all & ~machine` and `machine` give item 10 two names, 完成図フォルダ名 and
// 施工図面完成図フォルダ名, while `all & ~shorter` and `shorter` give 工事番号 the limits 127 and 10. The halves
// of such a split must not overlap, or one standard would have the element twice, and a standard
// in a gap between them wouldn't have it at all. Whoever adds a standard here has to look at the
// rows that take something away from this set.
static constexpr Codes all = codes(6, 7, 10, 11, 20) | machine | agency;

// Names of the values inside 場所情報, separated by blanks. They are the names that its inner rows
// give to their items, so a new name there has to be added here too. One name can cover two
// elements: PlacePS stands for 起点側測点-n and 起点側測点-m together. The blank at the end of the first
// literal matters, because the two literals are joined: without it PlaceMS and PlaceME would
// become a single name.
static constexpr const char* anyPlace = "Land Kasen RoadDivision KasenCode LRCode PlacePS PlacePE PlaceMS "
                                        "PlaceME PlaceDW PlaceDE PlaceDN PlaceDS";
// The names from the list above that belong to one 水系-路線情報. Land is left out because it stands
// beside the routes, and so are the four PlaceD names, which belong to 境界座標情報. The groups within a
// route narrow the choice further, as 測点情報 does with PlacePS and PlacePE. A name added to the rows
// of a route therefore belongs in both lists.
static constexpr const char* anyRoute = "Kasen RoadDivision KasenCode LRCode PlacePS PlacePE PlaceMS PlaceME";

// The first number is the depth, so the order of the rows makes the tree: a row belongs to the
// nearest row above it that has a smaller depth. 起点側測点-n at 4 lies in 測点情報 at 3, that in 水系-路線情報
// at 2, and that in 場所情報 at 1. The two rows of 水系-路線情報 have to stay together, because the deeper
// rows behind them are for `all` and hang on whichever of the two applies. After the depth come
// the standards, the element, how often it may occur, where its text comes from and how it is
// checked.
static constexpr DocumentRow rows[] = {
    {0, all, u"constdata", Once, group, known},

    {1, all, u"基礎情報", Once, group, part(always)},
    {2, all, u"メディア番号", Once, special(ElementSource::MediaNumber), single(1, always, DecimalDigits, 8)},
    {2, all, u"メディア総枚数", Once, special(ElementSource::MediaCount),
     single(2, always, DecimalDigits, 8)},
    {2, all, u"適用要領基準", Once, special(ElementSource::StandardName), single(3, always, MixedText, 60)},
    {2, all, u"発注図フォルダ名", AtMostOnce, unwritten, folder(4, u"DRAWINGS")},
    {2, all, u"特記仕様書オリジナルファイルフォルダ名", AtMostOnce, unwritten, folder(5, u"DRAWINGS/SPEC")},
    {2, all, u"打合せ簿フォルダ名", AtMostOnce, unwritten, folder(6, u"MEET")},
    {2, all, u"打合せ簿オリジナルファイルフォルダ名", AtMostOnce, unwritten, folder(7, u"MEET/ORG")},
    {2, all, u"施工計画書フォルダ名", AtMostOnce, unwritten, folder(8, u"PLAN")},
    {2, all, u"施工計画書オリジナルファイルフォルダ名", AtMostOnce, unwritten, folder(9, u"PLAN/ORG")},
    {2, all & ~machine, u"完成図フォルダ名", AtMostOnce, unwritten, folder(10, u"DRAWINGF")},
    {2, machine, u"施工図面完成図フォルダ名", AtMostOnce, unwritten, folder(10, u"DRAWINGF")},
    {2, machine, u"完成図書フォルダ名", AtMostOnce, unwritten, folder(72, u"K_BOOK")},
    {2, machine, u"B実施仕様書フォルダ名", AtMostOnce, unwritten, folder(73, u"K_BOOK/B_SPC")},
    {2, machine, u"B計算書フォルダ名", AtMostOnce, unwritten, folder(74, u"K_BOOK/B_CHECK")},
    {2, machine, u"B施工図フォルダ名", AtMostOnce, unwritten, folder(75, u"K_BOOK/B_INST")},
    {2, machine, u"B機器図フォルダ名", AtMostOnce, unwritten, folder(76, u"K_BOOK/B_DEVICE")},
    {2, machine, u"B施工管理記録書フォルダ名", AtMostOnce, unwritten, folder(77, u"K_BOOK/B_EXAM")},
    {2, machine, u"B取扱説明書フォルダ名", AtMostOnce, unwritten, folder(78, u"K_BOOK/B_MANUAL")},
    {2, all, u"写真フォルダ名", AtMostOnce, constant(u"PHOTO"), folder(11, u"PHOTO")},
    {2, codes(20, 22), u"地質データフォルダ名", AtMostOnce, unwritten, folder(0, u"BORING")},
    {2, all, u"その他フォルダ名", AtMostOnce, unwritten, folder(12, u"OTHRS")},
    {2, all, u"その他オリジナルフォルダ情報", AnyNumber, unwritten, part()},
    {3, all, u"その他オリジナルファイルフォルダ名", Once, unwritten, single(15, always, UpperHalfWidth, 127)},
    {3, all, u"その他オリジナルファイルフォルダ日本語名", Once, unwritten,
     single(16, always, MixedText, 127)},
    {2, codes(7), u"設備図書フォルダ名", AtMostOnce, unwritten, folder(13, u"FACILITY")},
    {2, codes(7), u"設備図書オリジナルファイルフォルダ名", AtMostOnce, unwritten,
     folder(14, u"FACILITY/ORG")},
    {2, all & ~machine & ~codes(7), u"設備図書フォルダ名", AtMostOnce, unwritten, known},
    {2, all & ~machine & ~codes(7), u"設備図書オリジナルファイルフォルダ名", AtMostOnce, unwritten, known},
    {2, machine, u"台帳フォルダ名", AtMostOnce,
     special(ElementSource::LedgerFolder, "KKMLDR", ElementSource::WhenFilled), folder(79, u"K_LDR")},

    // Without the job's record these groups are absent.
    {1, all, u"工事件名等", AtMostOnce, group,
     part("Nendo KojiNo KojiName CorinsVersion Bunya Gyosyu Kosyu Koho AddrCode Addr Naiyou KojiPrice")},
    {2, all, u"発注年度", Once, column("KojiNendo"), single(17, "Nendo", DecimalDigits, 4), Year},
    // The setting KojiNoType may narrow its characters.
    {2, all & ~shorter, u"工事番号", Once, column("KojiNo"), single(18, "KojiNo", HalfWidth, 127)},
    {2, shorter, u"工事番号", Once, column("KojiNo"), single(18, "KojiNo", HalfWidth, 10)},
    {2, all & ~shorter, u"工事名称", Once, column("KojiName"), single(19, "KojiName", MixedText, 254)},
    {2, shorter, u"工事名称", Once, column("KojiName"), single(19, "KojiName", MixedText, 200)},
    {2, machine, u"施工金額", Once, column("ContractPrice"),
     last(single(80, "KojiPrice", DecimalDigits, 16))},
    {2, all, u"工事実績システムバージョン番号", Once, column("CorinsVersion"),
     single(20, "CorinsVersion", DecimalDigits, 12)},
    {2, registered, u"工事実績システム登録番号", Once, column("GyomuNo"),
     last(single(87, "CorinsRegisterNo", HalfWidth, 11))},
    {2, all & ~registered, u"工事実績システム登録番号", AtMostOnce, unwritten, last(single(87, "", 0, 0))},
    {2, all, u"工事分野", Once, column("KojiBunya"), single(21, "Bunya", MixedText, 32)},
    {2, all, u"工事業種", Once, column("KojiGyoshu"), single(22, "Gyosyu", MixedText, 32)},
    {2, all, u"工種-工法型式", OnceOrMore, pairs("tManageKosyu"), part("Kosyu Koho")},
    {3, all, u"工種", OnceOrMore, stored(column("Kosyu")), lastCounts(23, "Kosyu", MixedText, 254)},
    {3, all, u"工法型式", OnceOrMore, stored(column("Koho")), lastCounts(24, "Koho", MixedText, 254)},
    {2, all, u"住所情報", OnceOrMore, pairs("tManageAddr"), part("AddrCode Addr")},
    {3, all, u"住所コード", OnceOrMore, stored(column("AddrCode")),
     lastCounts(25, "AddrCode", DecimalDigits, 5)},
    {3, all, u"住所", OnceOrMore, stored(column("Addr")), lastCounts(26, "Addr", MixedText, 254)},
    {2, all, u"工期開始日", Once, column("KojiBegin"), single(27, "Contents", DateCharacters, 10),
     HyphenDate},
    {2, all, u"工期終了日", Once, column("KojiEnd"), single(28, "Contents", DateCharacters, 10), HyphenDate},
    {2, all, u"工事内容", Once, column("KojiNaiyo"), single(29, "Naiyou", MixedText, 254)},

    {1, all, u"場所情報", AtMostOnce, group, part(anyPlace)},
    {2, all & ~agency, u"測地系", Once, column("Land"), single(30, "Land", DecimalDigits, 2)},
    {2, agency, u"測地系", Once, column("Land"), only(u"01", single(30, "Land", DecimalDigits, 2))},
    {2, agency, u"水系-路線情報", AnyNumber, unwritten, unwanted},
    {2, all & ~agency, u"水系-路線情報", AnyNumber, records("tManageRosen"), part(anyRoute, Notice)},
    {3, all, u"対象水系路線名", AtMostOnce, stored(filled("Rosen")),
     single(32, "Kasen", MixedText, 254, Notice)},
    {3, all, u"現道-旧道区分", AtMostOnce, stored(filled("RoadDivision")),
     single(33, "RoadDivision", DecimalDigits, 1, Notice)},
    {3, all, u"対象河川コード", AnyNumber, texts("tManageKasenCode", "KasenCode"),
     list(34, "KasenCode", DecimalDigits, 10, Notice)},
    {3, all, u"左右岸上下線コード", AnyNumber, texts("tManageLRCode", "LRCode"),
     list(35, "LRCode", DecimalDigits, 2, Notice)},
    {3, all, u"測点情報", AnyNumber, records("tManageSokuten"), part("PlacePS PlacePE", Notice, 36)},
    {4, all, u"起点側測点-n", AtMostOnce, stored(column("PlacePSn")),
     single(37, "PlacePS", DecimalDigits, 4, Notice)},
    {4, all, u"起点側測点-m", AtMostOnce, stored(column("PlacePSm")),
     single(38, "PlacePS", DecimalDigits, 3, Notice)},
    {4, all, u"終点側測点-n", AtMostOnce, stored(column("PlacePEn")),
     single(39, "PlacePE", DecimalDigits, 4, Notice)},
    {4, all, u"終点側測点-m", AtMostOnce, stored(column("PlacePEm")),
     single(40, "PlacePE", DecimalDigits, 3, Notice)},
    {3, all, u"距離標情報", AnyNumber, records("tManageKyorihyo"), part("PlaceMS PlaceME", Notice, 41)},
    {4, all, u"起点側距離標-n", AtMostOnce, stored(column("PlaceMSn")),
     single(42, "PlaceMS", DecimalDigits, 3, Notice)},
    {4, all, u"起点側距離標-m", AtMostOnce, stored(column("PlaceMSm")),
     single(43, "PlaceMS", DecimalDigits, 3, Notice)},
    {4, all, u"終点側距離標-n", AtMostOnce, stored(column("PlaceMEn")),
     single(44, "PlaceME", DecimalDigits, 3, Notice)},
    {4, all, u"終点側距離標-m", AtMostOnce, stored(column("PlaceMEm")),
     single(45, "PlaceME", DecimalDigits, 3, Notice)},
    {2, all, u"境界座標情報", OnceOrMore, group, part("PlaceDW PlaceDE PlaceDN PlaceDS")},
    {3, all, u"西側境界座標経度", Once, column("PlaceDW"), single(50, "PlaceDW", DateCharacters, 8),
     Longitude},
    {3, all, u"東側境界座標経度", Once, column("PlaceDE"), single(54, "PlaceDE", DateCharacters, 8),
     Longitude},
    {3, all, u"北側境界座標緯度", Once, column("PlaceDN"), single(58, "PlaceDN", DateCharacters, 8),
     Latitude},
    {3, all, u"南側境界座標緯度", Once, column("PlaceDS"), single(62, "PlaceDS", DateCharacters, 8),
     Latitude},

    {1, all, u"施設情報", AtMostOnce, group, part("Sisetsu")},
    {2, machine, u"台帳フォルダ", Once, column("KKMLDR"),
     single(81, "Sisetsu_Kldr", DecimalDigits, 1, Notice)},
    {2, all & ~machine & ~agency, u"施設名称", AtMostOnce, filled("ShisetsuName"),
     single(63, "Sisetsu", MixedText, 254, Notice)},
    {2, codes(17), u"施設名称", Once, column("ShisetsuName"), single(63, "Sisetsu", MixedText, 254, Notice)},
    {2, shorter, u"施設名称", Once, column("ShisetsuName"), single(63, "Sisetsu", MixedText, 192, Notice)},

    {1, all, u"発注者情報", AtMostOnce, group, part("Order1 Order2 Order3 OrderCode")},
    {2, all, u"発注者-大分類", Once, column("OrderName1"), single(64, "Order1", MixedText, 32)},
    {2, all, u"発注者-中分類", Once, column("OrderName2"), single(65, "Order2", MixedText, 64)},
    {2, all, u"発注者-小分類", AtMostOnce, column("OrderName3"),
     shaped(ElementRule::MayLack, single(66, "Order3", MixedText, 60))},
    {2, all & ~agriculture, u"発注者コード", Once, column("OrderCode"),
     single(67, "OrderCode", DecimalDigits, 8)},
    {2, agriculture, u"発注者コード", Once, special(ElementSource::OrdererCode, "OrderCode"),
     single(67, "OrderCode", DecimalDigits, 8)},

    {1, all, u"請負者情報", AtMostOnce, group, part("Comp CompCode")},
    {2, all & ~shorter, u"請負者名", Once, column("CompName"), single(68, "Comp", MixedText, 254)},
    {2, shorter, u"請負者名", Once, column("CompName"), single(68, "Comp", MixedText, 100)},
    {2, all, u"請負者コード", AtMostOnce, filled("CompCode"),
     single(69, "CompCode", DecimalDigits, 127, Notice)},

    {1, all & ~codes(17), u"予備", AnyNumber, textsOrEmpty("tManageReserve", "Reserve"),
     missingItem(0, list(70, "Reserve", MixedText, 254, Notice))},
    // The first one holds three texts with items of their own.
    {1, codes(17), u"予備", AnyNumber, special(ElementSource::SewageReserve),
     missingItem(0, list(70, "Reserve", MixedText, 254, Notice))},
    {1, all, u"ソフトメーカ用TAG", AnyNumber, unwritten, list(71, "", MixedText, 254)},
};

// These are the rows of all standards mixed, not a finished layout: the same element can come up
// several times, as 施設名称 does. The caller has to keep the rows whose set includes its own
// standard, in their order. The span points into a static table, so it stays valid for the whole
// run.
std::span<const DocumentRow> worksRows() {
    // How often an element occurs and its source have to fit together. 施設名称 is AtMostOnce with
    // `filled` for most standards, but Once with `column` for codes(17) and `shorter`, where the
    // element is required. Elements that are `unwritten` still need their row, for the check.
    // Among the folders, PHOTO is the one written as a constant, and 台帳フォルダ名 depends on KKMLDR.
    return rows;
}

// Names of values inside 送付管理表データ, again as its rows spell them: Shisetsu here, but Sisetsu in the
// index file, so the names can't be copied from one table to the other. KojiDate covers both the
// day the works begin and the day they end.
static constexpr const char* anyItem =
    "Nendo KojiName KojiNo Comp Shisetsu KojiPrice KojiDate ProCode DocType CntDrawing";

// The supplement is for `shorter` alone and takes many values from the same columns as the index
// file, at times in another form: KojiBegin is a HyphenDate there, as 2024-04-01 with its 10
// characters, but a KanjiDate here, with a limit of 14. Limits that both tables share have to be
// changed together: 10 for KojiNo, 200 for KojiName, 100 for CompName and 192 for ShisetsuName.
// Item numbers start again at 1, so 5 means 登録番号 here and the folder DRAWINGS/SPEC there. A number
// identifies an item only along with its table.
static constexpr DocumentRow supplementRows[] = {
    {0, shorter, u"js_kouji", Once, group, known},
    {1, shorter, u"工事種別", Once, column("KojiTypeJS"),
     shaped(ElementRule::MustExist, single(1, "KojiType", MixedText, 40))},
    {1, shorter, u"送付管理表データ", Once, group, part(anyItem)},
    {2, shorter, u"都市名", Once, column("RsvGroupJS"), single(2, "Group", MixedText, 240)},
    {2, shorter, u"発注年度", Once, special(ElementSource::OrderYear, "KojiNendo"),
     single(3, "Nendo", MixedText, 10)},
    {2, shorter, u"工事名称", Once, column("KojiName"), single(4, "KojiName", MixedText, 200)},
    {2, shorter, u"登録番号", Once, column("KojiNo"),
     labelled(u"登録番号(工事番号)", single(5, "KojiNo", UpperHalfWidth, 10))},
    {2, shorter, u"施工会社", Once, column("CompName"),
     labelled(u"施工会社(請負者名)", single(6, "Comp", MixedText, 100))},
    {2, shorter, u"下水道根幹施設名", Once, column("ShisetsuName"),
     labelled(u"下水道根幹施設名(施設名称)", single(7, "Shisetsu", MixedText, 192))},
    {2, shorter, u"契約金額", Once, column("ContractPrice"),
     labelled(u"施工金額", single(8, "KojiPrice", MixedText, 15))},
    {2, shorter, u"工事着手年月日", Once, column("KojiBegin"),
     labelled(u"工期着手年月日", single(9, "KojiDate", MixedText, 14)), KanjiDate},
    {2, shorter, u"工事完了年月日", Once, column("KojiEnd"),
     labelled(u"工期完成年月日", single(10, "KojiDate", MixedText, 14)), KanjiDate},
    {2, shorter, u"プロジェクトコード", Once, column("RsvProCodeJS"), single(11, "ProCode", HalfWidth, 9)},
    {2, shorter, u"ドキュメント識別名", Once, constant(u"工事完成図"), single(12, "DocType", MixedText, 32)},
    {2, shorter, u"提出ファイル数", Once, column("CountDrawingJS"),
     single(13, "CntDrawing", DecimalDigits, 3)},
    {1, shorter, u"ソフトメーカ用TAG", AnyNumber, unwritten, list(14, "", MixedText, 254)},
};

// A table of its own, since the supplement is a separate document with its own root, js_kouji. For
// standards outside `shorter` no row applies, so a caller that picks by standard is left with
// nothing. As with the index file, the span refers to static data and may be kept.
std::span<const DocumentRow> worksSupplementRows() {
    return supplementRows;
}
