// The record of construction works that follow a photo standard alone.
#include "RecordForm.h"

static constexpr Codes all = allCodes;
// Sets rather than plain numbers, so that rows can combine them with & and ~ and one row can serve
// several standards.
static constexpr Codes year1999 = codes(8), year2002 = codes(9);
using WorksCodes::buildings;
// Defined by what it leaves out: a further standard outside buildings would get the rows for
// ministry at once, but none of those for year1999 or year2002, such as the number, the title and
// the contractor.
static constexpr Codes ministry = all & ~buildings;

// The same field under standards that ask for another form of its text.
static constexpr Field with(Field field, Codes standards, int mode, int limit) {
    // The field came by value, so the shared definition stays as it is and can be used for the
    // next row. Everything not set here is carried over: with(number, year2002, 3, 64) and
    // with(number, buildings, 0, 127) keep the same name, caption, column and required set, and
    // differ in standards, conversion and bytes.
    field.standards = standards;
    field.mode = mode;
    field.limit = limit;
    return field;
}

// The required set is not narrowed by with. In the row for buildings it still says ministry, which
// doesn't contain buildings, so the number may stay empty there.
static constexpr Field number{.name = "txtKojiNo",
                              .caption = u"工事番号(&O):",
                              .required = ministry,
                              .column = "KojiNo",
                              .items = "11",
                              .latin = true};
// Has no column of its own, because it stands for the first of the record's routes; tRosen gives
// only the candidates.
static constexpr Field route{.kind = Field::FirstRoute,
                             .name = "cboKojiRosen",
                             .caption = u"河川-路線名等(&L):",
                             .items = "12",
                             .words = "tRosen"};
// KojiName comes first and GyomuName takes a copy, so the title is also found where an
// engagement's name is kept. The two dates below do the same with their pairs of columns.
static constexpr Field title{.name = "txtKojiName",
                             .caption = u"工事名称(&K):",
                             .required = all,
                             .column = "KojiName GyomuName",
                             .items = "13"};
static constexpr Field place{.kind = Field::Choice,
                             .name = "cboKojiPlace",
                             .caption = u"工事箇所(&P):",
                             .required = ministry,
                             .column = "KojiPlace",
                             .items = "14",
                             .words = "tKojiPlace"};
// Stays open even when the record belongs to another system, like the contractor's note and the
// name and mail address of the person in charge.
static constexpr Field ordererNote{.name = "txtOrderNote",
                                   .caption = u"発注者備考(&H):",
                                   .column = "OrderNote",
                                   .items = "23",
                                   .staysOpen = true};
static constexpr Field contractorCode{.kind = Field::Choice,
                                      .name = "cboCompCode",
                                      .caption = u"コード(&K):",
                                      .column = "CompCode",
                                      .items = "22",
                                      .latin = true,
                                      .words = "tCompCode"};
// Required by all standards, buildings too, while the contractor's code above is required by none.
static constexpr Field contractor{.kind = Field::Choice,
                                  .name = "cboCompName",
                                  .caption = u"請負者名(&G):",
                                  .required = all,
                                  .column = "CompName",
                                  .items = "21",
                                  .words = "tCompName"};
static constexpr Field contractorNote{.name = "txtCompNote",
                                      .caption = u"請負者備考(&U):",
                                      .column = "CompNote",
                                      .items = "24",
                                      .staysOpen = true};
// Both rows made from this allow 4 bytes, the length of a year such as 2002; they differ only in
// the conversion, 3 for ministry and 0 for buildings.
static constexpr Field year{.kind = Field::Year,
                            .name = "cboKojiNendo",
                            .caption = u"発注年度(&Y):",
                            .required = all,
                            .column = "KojiNendo",
                            .items = "10",
                            .keys = Field::Digits,
                            .latin = true};
// The name is that of the CORINS box in OrdererInput, not of the whole control. The TECRIS box has
// its own name and therefore its own Part row below, with the same item number 20.
static constexpr Field orderer{.kind = Field::Orderer,
                               .name = "txtOrderCodeKKC",
                               .caption = u"コード(&O):",
                               .required = ministry,
                               .column = "DataType",
                               .items = "20",
                               .buttonCaption = u"選択(&E)..."};
// Of the three classes only this one has a required set, so an orderer without a middle or small
// class can still be delivered.
static constexpr Field ordererL{.name = "txtOrderL",
                                .caption = u"大分類(&L):",
                                .required = ministry,
                                .column = "OrderName1",
                                .items = "17"};
static constexpr Field ordererM{
    .name = "txtOrderM", .caption = u"中分類(&M):", .column = "OrderName2", .items = "18"};
static constexpr Field ordererS{
    .name = "txtOrderS", .caption = u"小分類(&S):", .column = "OrderName3", .items = "19"};

// Rows that share a name have standards that don't overlap, so a standard finds one of them: for
// txtKojiNo, year2002 meets only the row with 64 bytes. The order counts as well. Page and Heading
// rows take in what follows them, and a Part takes its standards from the field above, which is
// why each orderer row is followed directly by its own Part; a row put between them would change
// where it holds.
static constexpr Field fields[] = {
    {.kind = Field::Page, .caption = u"工事件名等"},
    with(year, ministry, 3, 4),
    with(year, buildings, 0, 4),
    with(number, year1999, 3, 127),
    with(number, year2002, 3, 64),
    with(number, buildings, 0, 127),
    with(route, year1999, 6, 127),
    with(route, year2002, 6, 128),
    with(route, buildings, 0, 255),
    with(title, year1999, 6, 255),
    with(title, year2002, 6, 254),
    with(title, buildings, 0, 255),
    with(place, year1999, 6, 127),
    with(place, year2002, 6, 128),
    with(place, buildings, 0, 255),
    {.kind = Field::Date,
     .name = "dtpKojiBegin",
     .caption = u"工期開始日(&B):",
     .required = all,
     .column = "KojiBegin GyomuBegin",
     .items = "15"},
    {.kind = Field::Date,
     .name = "dtpKojiEnd",
     .caption = u"工期終了日(&E):",
     .required = all,
     .column = "KojiEnd GyomuEnd",
     .items = "16"},

    {.kind = Field::Page, .caption = u"発注者/請負者"},
    {.kind = Field::Heading, .caption = u"発注者"},
    with(orderer, ministry, 3, 8),
    {.kind = Field::Part, .name = "txtOrderCodeKKD", .items = "20", .mode = 3, .limit = 8},
    with(orderer, buildings, 0, 8),
    {.kind = Field::Part, .name = "txtOrderCodeKKD", .items = "20"},
    with(ordererL, ministry, 6, 32),
    with(ordererL, buildings, 0, 32),
    with(ordererM, ministry, 6, 32),
    with(ordererM, buildings, 0, 32),
    with(ordererS, ministry, 6, 32),
    with(ordererS, buildings, 0, 32),
    {.kind = Field::Hidden, .name = "txtOrderName", .column = "GyomuOrderName"},
    {.name = "txtOrderChargeName",
     .caption = u"担当者名(&P):",
     .column = "OrderChargeName",
     .limit = 255,
     .staysOpen = true},
    {.kind = Field::Mail,
     .name = "txtOrderChargeEmail",
     .caption = u"E-m&ail :",
     .column = "OrderChargeEmail",
     .latin = true,
     .limit = 255,
     .staysOpen = true},
    with(ordererNote, year1999, 6, 255),
    with(ordererNote, all & ~year1999, 0, 255),
    {.kind = Field::Heading, .caption = u"請負者"},
    with(contractorCode, year1999, 3, 127),
    with(contractorCode, year2002, 3, 64),
    with(contractorCode, buildings, 0, 127),
    with(contractor, year1999, 6, 255),
    with(contractor, year2002, 6, 254),
    with(contractor, buildings, 0, 255),
    with(contractorNote, year1999, 6, 255),
    with(contractorNote, year2002, 6, 254),
    with(contractorNote, buildings, 0, 255),
};

// The first entry that fits is used, so the one for buildings has to stand before the one for all
// with the same name. Under buildings txtKojiNo gets the short text; under year2002 that entry
// doesn't fit and the longer one follows. In the opposite order the short text would never appear.
// Names must match those of the controls, including txtOrderCodeKKD, which has only a Part row.
static constexpr Help helps[] = {
    {all, "cboKojiNendo", u"工事の発注年度を西暦で記入します。"},
    {buildings, "txtKojiNo", u"工事番号を記入します。"},
    {all, "txtKojiNo",
     u"発注者が定める工事番号を記入します。"
     "国土交通省発注工事の場合は地方整備局単位で設定している CCMS 設計書番号(数字 8 桁～14 "
     "桁)を記入します。"},
    {buildings, "cboKojiRosen", u"工事対象の河川・路線名等を記入します。"},
    {all, "cboKojiRosen",
     u"工事対象の河川・路線名等を記入します。"
     "複数の河川-路線等にまたがる工事の場合、関連する河川-路線名等を全て記入します。"},
    {all, "txtKojiName", u"契約図書に記載されている正式の工事名称を記入します。"},
    {buildings, "cboKojiPlace", u"工事の施工場所を記入します。"},
    {all, "cboKojiPlace",
     u"工事の施工場所を記入します。原則として契約図書に記載されている工事箇所を記入します。"},
    {all, "dtpKojiBegin", u"工期の開始日を記入します。カレンダーから選択することもできます。"},
    {all, "dtpKojiEnd", u"工期の終了日を記入します。カレンダーから選択することもできます。"},

    {all, "txtOrderCodeKKC", u"CORINS の発注者コード(8 桁)を記入します。"},
    {all, "txtOrderCodeKKD", u"TECRIS の発注機関コード(8 桁)を記入します。"},
    {buildings, "txtOrderL", u"省庁名、団体名など発注者に関する大分類を記入します。"},
    {all, "txtOrderL",
     u"省庁名、団体名など発注者に関する大分類を記入します。略称を用いず、正式名称で記入します。"},
    {buildings, "txtOrderM", u"局名、支社名など発注者に関する中分類を記入します。"},
    {all, "txtOrderM",
     u"局名、支社名など発注者に関する中分類を記入します。略称を用いず、正式名称で記入します。"},
    {buildings, "txtOrderS", u"事務所など発注者に関する小分類を記入します。"},
    {all, "txtOrderS", u"事務所など発注者に関する小分類を記入します。略称を用いず、正式名称で記入します。"},
    {all, "txtOrderChargeName",
     u"発注者の担当者の名前を記入します。基準(案)で使用される項目ではないため空欄でも構いません。"},
    {all, "txtOrderChargeEmail",
     u"発注者担当者の E-mail アドレスを記入します。基準(案)で使用される項目ではないため空欄でも構いません。"},
    {buildings, "txtOrderNote", u"発注者備考欄です。"},
    {all, "txtOrderNote",
     u"発注者備考欄です。発注者側で特記すべき事項がある場合記入します。\n"
     "「デジタル写真管理情報基準(案) 平成14年7月 国土交通省」では使用されません。"},
    {buildings, "cboCompCode", u"発注者が定める請負者コードを記入します。"},
    {all, "cboCompCode",
     u"発注者が定める請負者コードを記入します。国土交通省では各地方整備局で請負者コードを整備しています。"},
    {buildings, "cboCompName", u"請負者名の正式名称を記入します。"},
    {all, "cboCompName",
     u"請負者名の正式名称を記入します。JV の場合には、JV の正式名称及び代表会社名を続けて記入します。\n"
     "(例)「○○建設・△△組共同企業体(代表：○○建設株式会社)」"},
    {buildings, "txtCompNote", u"請負者備考欄です。"},
    {all, "txtCompNote", u"請負者備考欄です。請負者側で特記すべき事項がある場合記入します。"},
};

const RecordForm& photoWorksForm() {
    // Static, as callers get a reference to it, and its spans point into the static arrays above
    // without copying them. No standard here takes the agriculture ministry's codes, and none
    // requires the boundary, for which the table has no row.
    static constexpr RecordForm form{.job = RecordForm::Works,
                                     .caption = u"工事情報",
                                     .fields = fields,
                                     .helps = helps,
                                     .words = Master::KojiInfo,
                                     .codes = Master::Corins,
                                     .agriculture = 0,
                                     .voluntaryPlace = all};
    return form;
}
