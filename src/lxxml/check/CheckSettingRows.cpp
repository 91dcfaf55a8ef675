/*
 * Holds the tables of settings for works, engagements and photos, and hands out the one that
 * belongs to a group. Small constexpr makers build the rows; wrappers such as below() and reset()
 * take a finished row and return a changed copy, so they nest. A row counts for a standard when
 * the bit of its code is set in the row's mask, so one name can have several rows with different
 * defaults. The reader walks a table from the top: a box must stand after the boxes it hangs on,
 * and of two rows of one name that fit the same code the later wins.
 */
#include "CheckSettings.h"
#include "Codes.h"

namespace {

// The standard's own values; a stored one holds only while the user's own settings do.
constexpr CheckSetting fixed(Codes codes, const char* name, const char16_t* caption = u"", int value = 1) {
    // Given in the order of the fields in CheckSetting, so the two must change together. The
    // fields after isFixed keep their defaults: the row is a box that hangs on nothing until a
    // wrapper says otherwise, and value 1 means on.
    return {name, caption, codes, value, true};
}
// Left to the user at all times.
constexpr CheckSetting free(Codes codes, const char* name, const char16_t* caption, int value = 0) {
    return {name, caption, codes, value, false};
}
constexpr CheckSetting page(Codes codes, const char16_t* title) {
    return {"", title, codes, 0, false, CheckSetting::Page};
}
constexpr CheckSetting heading(Codes codes, const char16_t* text) {
    return {"", text, codes, 0, false, CheckSetting::Heading};
}
// Several names are parted by blanks, and one of them on is enough. The row is a copy, so this can
// go round the result of fixed() or free() in a table.
constexpr CheckSetting below(const char* boxes, CheckSetting setting) {
    setting.below = boxes;
    return setting;
}
// Changes only what a reset gives, not the value that holds when none is stored. A row of 500 with
// a reset of 400 starts at 500 and goes to 400 on a reset; without this wrapper afterReset stays
// -1 and resetValue() falls back to 500.
constexpr CheckSetting reset(int value, CheckSetting setting) {
    setting.afterReset = value;
    return setting;
}
// Unlike a box, a number keeps its value while `box` is off, since the reader sets only boxes to
// 0. Whoever uses the number must therefore ask for the box as well.
constexpr CheckSetting number(int least, int most, int step, const char* box, CheckSetting setting) {
    setting.kind = CheckSetting::Number;
    setting.least = least;
    setting.most = most;
    setting.step = step;
    return below(box, setting);
}
// Which characters the number of the works may have.
constexpr CheckSetting numberType(Codes codes, int value) {
    // `value` is the place in the list of choices, counted from 1: by their texts 1 allows
    // half-width digits, 2 adds capital letters, 3 allows half-width letters and digits. The kind
    // becomes Choice, so it too keeps its value when KojiNo is off.
    CheckSetting setting = below("KojiNo", fixed(codes, "KojiNoType", u"工事番号のチェック方式(&T):", value));
    setting.kind = CheckSetting::Choice;
    setting.choices = u"1. 半角数字|2. 半角英数大文字|3. 半角英数字";
    return setting;
}

// Shared by the Contents rows of all tables but the two supplements, which give theirs no caption.
constexpr const char16_t* contents = u"各項目の使用文字、文字数、入力規則をチェックする(&E)";

namespace Works {

using namespace WorksCodes;
constexpr Codes all = since2004;
// Without machine and agency, so that rows for `agency | others` and for `machine` can carry the
// same name with different defaults. A mask that overlapped another row of that name would let the
// later row overwrite the earlier one.
constexpr Codes others = all & ~machine & ~agency;

// Land and the four PlaceD rows stand twice under the same captions: for agency and others they
// are fixed and on, for machine left to the user and off at first. Where a code has no row,
// number() gives 0, so for a code of agency alone Kasen, KasenCode and the PlaceP and PlaceM rows
// read as off. The last page has code 17 as its mask, whatever `all` holds.
constexpr CheckSetting settings[] = {
    page(all, u"工事件名等"),
    fixed(all, "Contents", contents),
    fixed(all, "Nendo", u"発注年度を必須記入にする(&Y)"),
    fixed(all, "KojiNo", u"工事番号を必須記入にする(&N)"),
    numberType(all, 3),
    fixed(all, "KojiName", u"工事名称を必須記入にする(&K)"),
    fixed(all, "CorinsVersion", u"工事実績システムバージョン番号を必須記入にする(&L)"),
    fixed(since2008, "CorinsRegisterNo", u"工事実績システム登録番号を必須記入にする(&I)"),
    fixed(all, "Bunya", u"工事分野を必須記入にする(&P)"),
    fixed(all, "Gyosyu", u"工事業種を必須記入にする(&G)"),
    fixed(all, "Kosyu", u"工種を必須記入にする(&V)"),
    fixed(all, "Koho", u"工法型式を必須記入にする(&W)"),
    fixed(all, "AddrCode", u"住所コードを必須記入にする(&C)"),
    fixed(all, "Addr", u"住所を必須記入にする(&A)"),
    fixed(all, "DateData", u"工期開始日と工期終了日の順番をチェックする(&B)"),
    fixed(all, "Naiyou", u"工事内容を必須記入にする(&U)"),
    fixed(machine, "KojiPrice", u"施工金額を必須記入にする(&S)"),

    page(all, u"場所/施設情報"),
    fixed(agency | others, "Land", u"測地系を必須記入にする(&O)"),
    fixed(agency | others, "PlaceDW", u"西側境界座標経度を必須記入にする(&W)"),
    fixed(agency | others, "PlaceDE", u"東側境界座標経度を必須記入にする(&E)"),
    fixed(agency | others, "PlaceDN", u"北側境界座標緯度を必須記入にする(&N)"),
    fixed(agency | others, "PlaceDS", u"南側境界座標緯度を必須記入にする(&S)"),
    free(machine, "Land", u"測地系を必須記入にする(&O)"),
    free(machine, "PlaceDW", u"西側境界座標経度を必須記入にする(&W)"),
    free(machine, "PlaceDE", u"東側境界座標経度を必須記入にする(&E)"),
    free(machine, "PlaceDN", u"北側境界座標緯度を必須記入にする(&N)"),
    free(machine, "PlaceDS", u"南側境界座標緯度を必須記入にする(&S)"),
    fixed(machine, "Sisetsu_Kldr", u"台帳フォルダを必須記入にする(&M)"),
    fixed(agency, "Sisetsu", u"施設名称が明確になっている(&M)"),
    free(others, "Sisetsu", u"施設名称が明確になっている(&M)"),
    free(machine | others, "Kasen", u"対象水系路線名が明確になっている(&L)"),
    free(machine | others, "RoadDivision", u"現道-旧道区分を必須記入にする(&I)"),
    free(machine | others, "KasenCode", u"対象河川コードを必須記入にする(&V)"),
    free(machine | others, "LRCode", u"左右岸上下線コードを必須記入にする(&U)"),
    free(machine | others, "PlacePS", u"起点側測点が明確になっている(&F)"),
    free(machine | others, "PlacePE", u"終点側測点が明確になっている(&T)"),
    free(machine | others, "PlaceMS", u"起点側距離標が明確になっている(&P)"),
    free(machine | others, "PlaceME", u"終点側距離標が明確になっている(&D)"),

    page(all, u"発注者/請負者情報 /予備"),
    fixed(all, "Order1", u"発注者-大分類を必須記入にする(&L)"),
    fixed(all, "Order2", u"発注者-中分類を必須記入にする(&M)"),
    fixed(all, "Order3", u"発注者-小分類を必須記入にする(&S)"),
    fixed(all, "OrderCode", u"発注者コードを必須記入にする(&O)"),
    fixed(all, "Comp", u"請負者名を必須記入にする(&G)"),
    free(all, "CompCode", u"発注者により請負者コードが定められている(&D)"),
    free(all, "Reserve", u"予備を記入する(&E)"),

    page(codes(17), u"JSファイル"),
    fixed(codes(17), "Reserve_JS1", u"都市名（委託団体名）を必須記入にする(&G)"),
    free(codes(17), "Reserve_JS2", u"プロジェクトコードを必須記入にする(&P)"),
    free(codes(17), "Reserve_JS3", u"契約金額を必須記入にする(&M)"),
};

// Names such as KojiNo, Nendo and Comp stand in `settings` too, but this group has its own
// section, so the stored values stay apart. Whether the standard holds is shared with the index
// file, under INDEX_C. The first row has no caption, yet it is read like the rest and is on by
// default.
constexpr CheckSetting supplement[] = {
    fixed(shorter, "Contents"),
    page(shorter, u"JSファイル"),
    fixed(shorter, "Group", u"都市名（委託団体名）を必須記入にする(&G)"),
    fixed(shorter, "ProCode", u"プロジェクトコードを必須記入にする(&P)"),
    fixed(shorter, "KojiPrice", u"契約金額を必須記入にする(&M)"),
    fixed(shorter, "KojiType", u"工事種別を必須記入にする(&T)"),
    fixed(shorter, "Nendo", u"発注年度を必須記入にする(&Y)"),
    fixed(shorter, "KojiName", u"工事名称を必須記入にする(&F)"),
    fixed(shorter, "KojiNo", u"登録番号を必須記入にする(&N)"),
    fixed(shorter, "Comp", u"施工会社を必須記入にする(&C)"),
    fixed(shorter, "Shisetsu", u"下水道根幹施設名を必須記入にする(&S)"),
    fixed(shorter, "KojiDate", u"工期着手・完成年月日を必須記入にする(&K)"),
    fixed(shorter, "DocType", u"ドキュメント識別名を必須記入にする(&D)"),
    fixed(shorter, "CntDrawing", u"提出ファイル数を必須記入にする(&F)"),
};

constexpr const char16_t* contractorCode = u"発注者により請負者コードが定められている(&D)";

// Differs from `settings` in more than its masks: the four PlaceD rows and Sisetsu are left to the
// user and start off, and the number of the works starts with choice 1 instead of 3. CompCode has
// two rows whose masks exclude each other: a code of motorways finds it fixed and on, the rest
// find it free and off.
constexpr CheckSetting olderSettings[] = {
    page(older, u"工事件名等"),
    fixed(older, "Contents", contents),
    fixed(older, "Nendo", u"発注年度を必須記入にする(&Y)"),
    fixed(older, "KojiNo", u"工事番号を必須記入にする(&N)"),
    numberType(older, 1),
    free(older, "Kasen", u"路線水系名等が明確になっている(&L)"),
    fixed(older, "KojiName", u"工事名称を必須記入にする(&K)"),
    fixed(older, "Bunya", u"工事分野を必須記入にする(&P)"),
    fixed(older, "Gyosyu", u"工事業種を必須記入にする(&G)"),
    fixed(older, "Kosyu", u"工種を必須記入にする(&V)"),
    fixed(older, "Koho", u"工法型式を必須記入にする(&W)"),
    fixed(older, "AddrCode", u"住所コードを必須記入にする(&C)"),
    fixed(older, "Addr", u"住所を必須記入にする(&A)"),
    fixed(older, "DateData", u"工期開始日と工期終了日の順番をチェックする(&B)"),
    fixed(older, "Naiyou", u"工事内容を必須記入にする(&U)"),

    page(older, u"場所/施設情報"),
    free(older, "PlacePS", u"起点側測点が明確になっている(&F)"),
    free(older, "PlacePE", u"終点側測点が明確になっている(&T)"),
    free(older, "PlaceMS", u"起点側距離標が明確になっている(&P)"),
    free(older, "PlaceME", u"終点側距離標が明確になっている(&D)"),
    free(older, "PlaceDW", u"西側境界座標経度が明確になっている(&W)"),
    free(older, "PlaceDE", u"東側境界座標経度が明確になっている(&E)"),
    free(older, "PlaceDN", u"北側境界座標緯度が明確になっている(&N)"),
    free(older, "PlaceDS", u"南側境界座標緯度が明確になっている(&S)"),
    free(older, "Sisetsu", u"施設名称が明確になっている(&M)"),

    page(older, u"発注者/請負者情報"),
    fixed(older, "Order1", u"発注者-大分類を必須記入にする(&L)"),
    fixed(older, "Order2", u"発注者-中分類を必須記入にする(&M)"),
    fixed(older, "Order3", u"発注者-小分類を必須記入にする(&S)"),
    fixed(older, "OrderCode", u"発注者コードを必須記入にする(&O)"),
    fixed(older, "Comp", u"請負者名を必須記入にする(&G)"),
    fixed(motorways, "CompCode", contractorCode),
    free(older & ~motorways, "CompCode", contractorCode),
    free(older, "Reserve", u"予備を記入する(&E)"),
};

// Only the photo files of the first two tell of the works.
constexpr CheckSetting photoSettings[] = {
    page(photosAlone, u"工事件名等"),
    fixed(photosAlone, "Contents", contents),
    fixed(photosAlone, "Nendo", u"発注年度を必須記入にする(&Y)"),
    fixed(photosAlone, "KojiNo", u"工事番号を必須記入にする(&N)"),
    numberType(codes(8), 1),
    numberType(photosAlone & ~codes(8), 3),
    free(photosAlone, "Kasen", u"河川-路線名等が明確になっている(&R)"),
    fixed(photosAlone, "KojiName", u"工事名称を必須記入にする(&K)"),
    fixed(photosAlone, "Place", u"工事箇所を必須記入にする(&P)"),
    fixed(photosAlone, "DateData", u"工期開始日と終了日の順番をチェックする(&B)"),

    page(photosAlone, u"発注者/請負者情報"),
    fixed(photosAlone, "Order1", u"発注者-大分類を必須記入にする(&L)"),
    free(photosAlone, "Order2", u"発注者-中分類が明確になっている(&M)"),
    free(photosAlone, "Order3", u"発注者-小分類が明確になっている(&S)"),
    fixed(photosAlone, "OrderCode", u"発注者コードを必須記入にする(&O)"),
    fixed(photosAlone, "Comp", u"請負者名を必須記入にする(&G)"),
    free(photosAlone, "CompCode", contractorCode),
};

} // namespace Works

namespace Engagements {

using namespace EngagementCodes;
constexpr Codes all = since2004;
constexpr Codes others = all & ~machine & ~agency;

// Fixed and free rows of one name again part the codes by mask. Sisetsu is fixed for agency alone;
// machine and others find it free and off, with the same caption. RosenCode down to PlaceME have
// no row for agency, so number() gives 0 there.
constexpr CheckSetting settings[] = {
    page(all, u"業務件名等"),
    fixed(all, "Contents", contents),
    fixed(all, "TecrisVersion", u"業務実績システムバージョン番号を必須記入にする(&Y)"),
    fixed(all, "Tecris", u"業務実績システム登録番号を必須記入にする(&T)"),
    fixed(all, "SekkeiCode", u"設計書コードを必須記入にする(&N)"),
    fixed(all, "GyomuName", u"業務名称を必須記入にする(&L)"),
    fixed(all, "AddrCode", u"住所コードを必須記入にする(&K)"),
    fixed(all, "Addr", u"住所を必須記入にする(&P)"),
    fixed(all, "KikanBegin", u"履行期間-着手を必須記入にする(&W)"),
    fixed(all, "KikanEnd", u"履行期間-完了を必須記入にする(&C)"),

    page(all, u"場所/施設情報"),
    fixed(agency | others, "Land", u"測地系を必須記入にする(&O)"),
    fixed(agency | others, "PlaceDW", u"西側境界座標経度を必須記入にする(&W)"),
    fixed(agency | others, "PlaceDE", u"東側境界座標経度を必須記入にする(&E)"),
    fixed(agency | others, "PlaceDN", u"北側境界座標緯度を必須記入にする(&N)"),
    fixed(agency | others, "PlaceDS", u"南側境界座標緯度を必須記入にする(&S)"),
    free(machine, "Land", u"測地系を必須記入にする(&O)"),
    free(machine, "PlaceDW", u"西側境界座標経度を必須記入にする(&W)"),
    free(machine, "PlaceDE", u"東側境界座標経度を必須記入にする(&E)"),
    free(machine, "PlaceDN", u"北側境界座標緯度を必須記入にする(&N)"),
    free(machine, "PlaceDS", u"南側境界座標緯度を必須記入にする(&S)"),
    fixed(agency, "Sisetsu", u"施設名称が明確になっている(&M)"),
    free(machine | others, "Sisetsu", u"施設名称が明確になっている(&M)"),
    free(machine | others, "RosenCode", u"対象水系路線コードが明確になっている(&G)"),
    free(machine | others, "RosenName", u"対象水系路線名が明確になっている(&V)"),
    free(machine | others, "RoadDivision", u"現道-旧道区分を必須記入にする(&I)"),
    free(machine | others, "KasenCode", u"対象河川コードを必須記入にする(&V)"),
    free(machine | others, "LRCode", u"左右岸上下線コードを必須記入にする(&U)"),
    free(machine | others, "PlacePS", u"起点側測点が明確になっている(&F)"),
    free(machine | others, "PlacePE", u"終点側測点が明確になっている(&T)"),
    free(machine | others, "PlaceMS", u"起点側距離標が明確になっている(&P)"),
    free(machine | others, "PlaceME", u"終点側距離標が明確になっている(&D)"),

    page(all, u"発注者/受注者情報"),
    fixed(all, "OrderCode", u"発注者機関コードを必須記入にする(&L)"),
    fixed(all, "OrderName", u"発注者機関事務所名を必須記入にする(&M)"),
    fixed(all, "CompName", u"受注者名を必須記入にする(&S)"),
    fixed(all, "CompCode", u"受注者コードを必須記入にする(&O)"),

    page(all, u"業務情報"),
    fixed(all, "Naiyo", u"主な業務の内容を必須記入にする(&L)"),
    fixed(all, "BunyaCode", u"業務分野コードを必須記入にする(&M)"),
    fixed(all, "Keyword", u"業務キーワードを必須記入にする(&S)"),
    fixed(all, "Gaiyo", u"業務概要を必須記入にする(&O)"),
    free(all, "Reserve", u"予備を記入する(&E)"),
};

constexpr CheckSetting supplement[] = {
    fixed(agency, "Contents"),
    page(agency, u"JSファイル"),
    fixed(agency, "Group", u"都市名（委託団体名）を必須記入にする(&G)"),
    fixed(agency, "ProCode", u"プロジェクトコードを必須記入にする(&P)"),
    fixed(agency, "KojiPrice", u"契約金額を必須記入にする(&M)"),
    fixed(agency, "Nendo", u"発注年度を必須記入にする(&Y)"),
    fixed(agency, "KojiName", u"業務委託名称を必須記入にする(&F)"),
    fixed(agency, "KojiNo", u"業務委託番号を必須記入にする(&N)"),
    fixed(agency, "Comp", u"受託業者名を必須記入にする(&C)"),
    fixed(agency, "Shisetsu", u"下水道根幹施設名を必須記入にする(&S)"),
    fixed(agency, "KojiDate", u"業務着手・完成年月日を必須記入にする(&K)"),
    fixed(agency, "DocType", u"ドキュメント識別名を必須記入にする(&D)"),
    fixed(agency, "CntDrawing", u"実施設計図提出ファイル数を必須記入にする(&F)"),
    fixed(agency, "CntReport", u"実施設計成果物提出ファイル数を必須記入にする(&R)"),
};

// The address rows, fixed and on in `settings`, are left to the user here and start off. There is
// no TecrisVersion row, so asking for that number gives 0 in this group.
constexpr CheckSetting olderSettings[] = {
    page(older, u"業務件名等"),
    fixed(older, "Contents", contents),
    fixed(older, "Tecris", u"TECRIS登録番号を必須記入にする(&T)"),
    fixed(older, "SekkeiCode", u"設計書コードを必須記入にする(&N)"),
    fixed(older, "GyomuName", u"業務名称を必須記入にする(&L)"),
    free(older, "AddrCode", u"住所コードが明確になっている(&K)"),
    free(older, "Addr", u"住所が明確になっている(&P)"),
    free(older, "RosenCode", u"業務対象水系路線等コードが明確になっている(&G)"),
    free(older, "RosenName", u"業務対象水系路線名が明確になっている(&V)"),
    fixed(older, "KikanBegin", u"履行期間-着手を必須記入にする(&W)"),
    fixed(older, "KikanEnd", u"履行期間-完了を必須記入にする(&C)"),

    page(older, u"場所/施設情報"),
    free(older, "PlacePS", u"起点側測点が明確になっている(&F)"),
    free(older, "PlacePE", u"終点側測点が明確になっている(&T)"),
    free(older, "PlaceMS", u"起点側距離標が明確になっている(&P)"),
    free(older, "PlaceME", u"終点側距離標が明確になっている(&D)"),
    free(older, "PlaceDW", u"西側境界座標経度が明確になっている(&W)"),
    free(older, "PlaceDE", u"東側境界座標経度が明確になっている(&E)"),
    free(older, "PlaceDN", u"北側境界座標緯度が明確になっている(&N)"),
    free(older, "PlaceDS", u"南側境界座標緯度が明確になっている(&S)"),
    free(older, "Sisetsu", u"施設名称が明確になっている(&M)"),

    page(older, u"発注者/受注者情報"),
    fixed(older, "OrderCode", u"発注者機関コードを必須記入にする(&L)"),
    fixed(older, "OrderName", u"発注者機関事務所名を必須記入にする(&M)"),
    fixed(older, "CompName", u"受注者名を必須記入にする(&S)"),
    fixed(older, "CompCode", u"受注者コードを必須記入にする(&O)"),

    page(older, u"業務情報"),
    fixed(older, "Naiyo", u"主な業務の内容を必須記入にする(&L)"),
    fixed(older, "BunyaCode", u"業務分野コードを必須記入にする(&M)"),
    fixed(older, "Keyword", u"業務キーワードを必須記入にする(&S)"),
    fixed(older, "Gaiyo", u"業務概要を必須記入にする(&O)"),
    free(older, "Reserve", u"予備を記入する(&E)"),
};

} // namespace Engagements

namespace Photos {

using namespace PhotoCodes;
constexpr Codes first = codes(1);
constexpr Codes motorway = codes(10); // the companies' own
// A list kept by hand: a new photo code must be added here, or the rows masked with `all` pass it
// by and Contents itself reads as off. Then undated and captioned need a look, since a code in
// neither gets the shooting date fixed and the titles of drawings dropped on a reset.
constexpr Codes all = agency | first | motorway | codes(2, 3, 4, 5, 6, 9, 11) | land2008;
// Unlike `others` in Works, this still holds first and motorway, which is why rows that treat the
// motorway apart mask it out once more.
constexpr Codes others = all & ~agency;
// Code 3 is among them: its date starts at 1, goes to 0 on a reset and follows the stored value
// even while the standard holds. Code 9 is not, so there the date is fixed at 1.
constexpr Codes undated = codes(1, 2, 3, 4, 5, 6);         // the date is left to the user
// For the other codes but first the DraTitle row is fixed at 1 too; they differ only in what a
// reset gives, 0 instead of 1.
constexpr Codes captioned = codes(5, 6, 9, 11) | land2008; // a reset demands the titles of drawings

constexpr const char16_t* titled = u"参考図が添付されている場合には、参考図タイトルを必須記入にする(&S)";
constexpr const char16_t* dated = u"撮影年月日を必須記入にする(&D)";
constexpr const char16_t* representative = u"代表写真を必須記入にする(&K)";
constexpr const char16_t* submitted = u"提出頻度写真を必須記入にする(&P)";
constexpr const char16_t* pixels = u"写真ファイルの画素数をチェックする(&P)";
constexpr const char16_t* pixelBound = u"万画素未満の写真をチェックする";
// By its text the limit itself counts: 600 stands for photos of 600 KB or more, as 300 under
// lowerBound stands for those of 300 KB or less.
constexpr const char16_t* upperBound = u"KB 以上 の写真をチェックする";
constexpr const char16_t* lowerBound = u"KB 以下 の写真をチェックする";
constexpr const char16_t* ofDrawings = u"参考図ファイルについてもファイルサイズをチェックする(&B)";

// Pixels by the ten thousand.
constexpr CheckSetting pixelNumber(CheckSetting setting) {
    // A step of 10 moves the limit by 100,000 pixels: 100 is a million pixels, 80 is 800,000.
    return number(10, 999, 10, "PicPixels", setting);
}
constexpr CheckSetting sizeNumber(const char* box, CheckSetting setting) {
    return number(100, 9999, 50, box, setting);
}

// Order matters most here, as rows hang on rows. With Kubun off the reader sets FolderData to 0
// although 1 is stored, and FolderData2, read next, finds FolderData at 0 and goes off too; moved
// above FolderData, it would find no value there and be off at all times. DraFileSize names two
// boxes and keeps its value while either is on. KeyFlags and PresentFlags are fixed at 0 for
// marked codes outside land2008: while the standard holds they are off, whatever is stored.
constexpr CheckSetting settings[] = {
    page(all, u"記入内容"),
    fixed(all, "Contents", contents),
    fixed(all, "Bunrui", u"写真-大分類を必須記入にする(&B)"),
    below("Bunrui", fixed(all & ~first, "BunruiData", u"名称をチェックする(&N)")),
    fixed(first, "Kubun", u"写真区分を必須記入にする(&K)"),
    fixed(all & ~first, "Kubun", u"写真-大分類が「工事」の場合には、写真区分を必須記入にする(&K)"),
    below("Kubun", fixed(all & ~first, "KubunData", u"名称をチェックする(&M)")),
    below("Kubun", free(all & ~first, "FolderData",
                        u"工種、種別、細別について、記入が目安にあっているかチェックする(&L)", 1)),
    below("FolderData", free(all & ~first, "FolderData2", u"[○] のみチェックする(&U)", 1)),

    page(all, u"必須項目"),
    fixed(first, "PicTitle", u"工事写真帳として提出する場合には、写真タイトルを必須記入にする(&T)"),
    fixed(all & ~first, "PicTitle", u"写真タイトルを必須記入にする(&T)"),
    free(first, "Place", u"工事写真帳として提出する場合には、撮影箇所を必須記入にする(&O)"),
    free(all & ~first, "Place", u"撮影箇所を必須記入にする(&O)"),
    fixed(all & ~undated, "ShootDate", dated),
    reset(0, free(undated, "ShootDate", dated, 1)),
    free(all, "DateData", u"撮影年月日が工期内に収まっているかチェックする(&E)"),
    free(first, "KanriText", u"工事写真帳として提出する場合には、施工管理値を必須記入にする(&V)"),
    free(all & ~first, "KanriText", u"施工管理値を必須記入にする(&V)"),
    fixed(captioned, "DraTitle", titled),
    reset(0, fixed(all & ~first & ~captioned, "DraTitle", titled)),
    fixed(land2008, "KeyFlags", representative),
    fixed(land2008, "PresentFlags", submitted),
    fixed(marked & ~land2008, "KeyFlags", representative, 0),
    fixed(marked & ~land2008, "PresentFlags", submitted, 0),
    free(land2008, "PresentKubunData",
         u"提出頻度写真でない場合に、写真区分・工種・種別・細別を記入不可にする(&R)"),

    page(all, u"写真ファイル"),
    fixed(agency, "PicPixels", pixels),
    free(others, "PicPixels", pixels),
    pixelNumber(fixed(agency, "PicPixelsData", pixelBound, 100)),
    pixelNumber(free(others, "PicPixelsData", pixelBound, 80)),
    below("PicPixels", free(all, "DraPixels", u"参考図ファイルについても画素数をチェックする(&A)")),
    heading(all, u"写真ファイルのファイルサイズをチェックする"),
    fixed(agency | motorway, "PicFileSize"),
    free(others & ~motorway, "PicFileSize", u""),
    sizeNumber("PicFileSize", fixed(agency, "PicFileSizeData", upperBound, 600)),
    sizeNumber("PicFileSize", fixed(motorway, "PicFileSizeData", upperBound, 500)),
    sizeNumber("PicFileSize", reset(400, free(codes(3, 4), "PicFileSizeData", upperBound, 500))),
    sizeNumber("PicFileSize", free(others & ~motorway & ~codes(3, 4), "PicFileSizeData", upperBound, 500)),
    fixed(agency, "PicFileSizeLw"),
    free(others, "PicFileSizeLw", u""),
    sizeNumber("PicFileSizeLw", fixed(agency, "PicFileSizeDataL", lowerBound, 300)),
    sizeNumber("PicFileSizeLw", free(others, "PicFileSizeDataL", lowerBound, 300)),
    below("PicFileSize PicFileSizeLw", fixed(motorway, "DraFileSize", ofDrawings)),
    below("PicFileSize PicFileSizeLw", free(all & ~motorway, "DraFileSize", ofDrawings)),
    free(all, "ExifFlags", u"写真ファイルにEXIF情報が埋め込まれているかチェックする(&E)"),
    below("ExifFlags",
          free(all, "ExifShootDate", u"撮影年月日がEXIF情報の写真の撮影日と一致しているかチェックする(&D)")),
};

} // namespace Photos

} // namespace

// Gives the whole table of the group, with the rows of every code, so the caller has to filter by
// the mask. The tables are static, and the span stays valid for the whole run.
std::span<const CheckSetting> CheckSettings::all(CheckGroup group) {
    switch (group) {
    case CheckGroup::Works:
        return Works::settings;
    case CheckGroup::OlderWorks:
        return Works::olderSettings;
    case CheckGroup::WorksSupplement:
        return Works::supplement;
    case CheckGroup::Engagement:
        return Engagements::settings;
    case CheckGroup::OlderEngagement:
        return Engagements::olderSettings;
    case CheckGroup::EngagementSupplement:
        return Engagements::supplement;
    case CheckGroup::WorksOfPhotos:
        return Works::photoSettings;
    case CheckGroup::Photo:
        break;
    }
    return Photos::settings;
}
