/*
 * Describes the pages of a works record as constant tables and picks the one that fits a medium.
 * Each table is a flat list in display order, where a page or heading entry opens a group and the
 * entries behind it belong to that group. An entry carries two sets of codes, the standards that
 * show it and those that require it, so one table serves a whole family of standards.
 * RecordForms::of() goes through the families in a fixed order and returns a form together with
 * the code by which its entries are to be judged.
 */
#include "Fields.h"
#include "RecordForms.h"

using namespace Fields;
using namespace WorksCodes;

// As the required set it makes a field mandatory under each standard that shows it; 0 makes it
// optional. As the set of standards it serves for subtraction: all & ~buildings shows a field
// everywhere but for buildings.
static constexpr Codes all = allCodes;

// --- photo standards that rule the whole medium ----------------------------------------------------------

static constexpr Field photoFields[] = {
    page(u"工事件名等"),
    text(u"発注年度 :", "KojiNendo", all, all & ~buildings),
    text(u"工事番号 :", "KojiNo", all),
    text(u"河川路線名等 :", "KojiRosen", 0, all & ~buildings),
    text(u"工事名称 :", "KojiName", all),
    text(u"工事箇所 :", "KojiPlace", all, all & ~buildings),
    text(u"工期開始日 :", "KojiBegin", all),
    text(u"工期終了日 :", "KojiEnd", all),
    page(u"発注者/請負者"),
    heading(u"発注者"),
    text(u"大分類 :", "OrderName1", all, all & ~buildings),
    text(u"中分類 :", "OrderName2", 0, all & ~buildings),
    text(u"小分類 :", "OrderName3", 0, all & ~buildings),
    text(u"発注者名:", "GyomuOrderName", 0, buildings),
    text(u"コード :", "OrderCode", all),
    text(u"( 備考 ) :", "OrderNote", 0, all & ~buildings),
    heading(u"請負者"),
    text(u"請負者名 :", "CompName", all),
    text(u"コード :", "CompCode"),
    text(u"備考 :", "CompNote", 0, all & ~buildings),
};

// The form is a static object, so the pointer that of() hands out stays valid and can be compared
// with another to tell which form was chosen. The table has static storage too, as the form refers
// to it.
const RecordForm& RecordForms::photoWorks() {
    static constexpr RecordForm form{.job = RecordForm::Works, .caption = u"工事情報", .fields = photoFields};
    return form;
}

// --- before 2004 -----------------------------------------------------------------------------------------

static constexpr Field olderFields[] = {
    page(u"工事件名等1"),
    text(u"発注年度:", "KojiNendo", all),
    text(u"工事番号:", "KojiNo", all),
    text(u"路線水系名等:", "KojiRosen"),
    text(u"工事名称:", "KojiName", all),
    text(u"工事分野:", "KojiBunya", all),
    text(u"工事業種:", "KojiGyoshu", all),
    field(Field::WorkTypes, u"工種-工法型式:", "tManageKosyu", all),
    page(u"工事件名等2"),
    field(Field::Addresses, u"施工場所:\n(住所コード/住所)", "tManageAddr", all),
    text(u"工期開始日:", "KojiBegin", all),
    text(u"工期終了日:", "KojiEnd", all),
    field(Field::Lines, u"工事内容:", "KojiNaiyo", all),
    page(u"場所情報/施設情報"),
    heading(u"場所情報"),
    {.kind = Field::Stations, .caption = u"測点"},
    {.kind = Field::DistanceMarks, .caption = u"距離標", .longKilometres = motorways},
    {.kind = Field::Boundary},
    heading(u"施設情報"),
    text(u"施設名称:", "ShisetsuName"),
    page(u"発注者/請負者"),
    heading(u"発注者"),
    text(u"コード:", "OrderCode", all),
    text(u"大分類:", "OrderName1", all),
    text(u"中分類:", "OrderName2", all),
    text(u"小分類:", "OrderName3", all),
    heading(u"請負者"),
    text(u"コード:", "CompCode", motorways),
    text(u"請負者名:", "CompName", all),
    page(u"その他"),
    field(Field::Reserve, u"予備:", "tManageReserve"),
};

// This table also serves the motorways. For them alone the contractor's CompCode is required, and
// only they are named in longKilometres of the distance marks.
const RecordForm& RecordForms::olderWorks() {
    static constexpr RecordForm form{.job = RecordForm::Works, .caption = u"工事情報", .fields = olderFields};
    return form;
}

// --- since 2004 ------------------------------------------------------------------------------------------

static constexpr Field fields[] = {
    page(u"工事件名等1"),
    text(u"発注年度:", "KojiNendo", all),
    text(u"工事番号:", "KojiNo", all),
    text(u"工事名称:", "KojiName", all),
    text(u"工事実績システムバージョン番号:", "CorinsVersion", all),
    price(u"施工金額:", machine),
    text(u"工事実績システム登録番号:", "GyomuNo", all, since2008),
    text(u"工事分野:", "KojiBunya", all),
    text(u"工事業種:", "KojiGyoshu", all),
    field(Field::WorkTypes, u"工種-工法型式:", "tManageKosyu", all),
    page(u"工事件名等2"),
    field(Field::Addresses, u"住所情報:\n(住所コード/住所)", "tManageAddr", all),
    text(u"工期開始日:", "KojiBegin", all),
    text(u"工期終了日:", "KojiEnd", all),
    field(Field::Lines, u"工事内容:", "KojiNaiyo", all),
    page(u"場所情報/施設情報"),
    heading(u"場所情報"),
    text(u"測地系:", "Land", all),
    {.kind = Field::Boundary, .required = all},
    heading(u"施設情報"),
    text(u"台帳フォルダ", "KKMLDR", all, machine),
    text(u"施設名称", "ShisetsuName", agency, all & ~machine),
    page(u"水系-路線情報", all & ~agency),
    {.kind = Field::Routes, .standards = all & ~agency},
    page(u"発注者/請負者"),
    heading(u"発注者"),
    text(u"コード:", "NNOrderCode", all, agriculture),
    text(u"コード:", "OrderCode", all, all & ~agriculture),
    text(u"大分類:", "OrderName1", all),
    text(u"中分類:", "OrderName2", all),
    text(u"小分類:", "OrderName3", all),
    heading(u"請負者"),
    text(u"コード:", "CompCode"),
    text(u"請負者名:", "CompName", all),
    page(u"その他"),
    field(Field::Reserve, u"予備:", "tManageReserve"),
    page(u"JS項目1", shorter),
    text(u"工事種別:", "KojiTypeJS", all, shorter),
    text(u"都市名:", "RsvGroupJS", all, shorter),
    text(u"発注年度:", "RsvOrderNendoJS", all, shorter),
    text(u"工事名称:", "RsvKojiNameJS", all, shorter),
    text(u"登録番号:", "RsvRegNumJS", all, shorter),
    text(u"施工会社:", "RsvCompNameJS", all, shorter),
    text(u"下水道根幹施設名:", "RsvShisetsuNameJS", all, shorter),
    price(u"契約金額:", shorter),
    page(u"JS項目2", shorter),
    text(u"工期着手年月日:", "RsvBeginDateJS", all, shorter),
    text(u"工期完了年月日:", "RsvEndDateJS", all, shorter),
    text(u"プロジェクトコード:", "RsvProCodeJS", all, shorter),
    text(u"ドキュメント識別名:", "DocFlagJS", all, shorter),
    text(u"提出ファイル数:", "CountDrawingJS", all, shorter),
};

// Some entries come in pairs whose standards exclude each other, so that one of the two stands in
// a place: NNOrderCode for agriculture and OrderCode for the rest, KKMLDR for machine and
// ShisetsuName for the others. A code added to one of a pair must leave the other. Pages for some
// standards only, such as the two for shorter, repeat the set on each field below them.
const RecordForm& RecordForms::works() {
    static constexpr RecordForm form{.job = RecordForm::Works, .caption = u"工事情報", .fields = fields};
    return form;
}

// --- which one -------------------------------------------------------------------------------------------

RecordForms::Choice RecordForms::of(const StandardSettings& medium) {
    // Asked first, so a photo standard of the motorways leads to the older table even where IndexC
    // belongs to since2004. The code returned is still IndexC, not the photo standard.
    if (includes(older, medium.IndexC) || includes(PhotoCodes::motorways, medium.Photo))
        return {&olderWorks(), medium.IndexC};
    if (includes(since2004, medium.IndexC)) return {&works(), medium.IndexC};
    // Works come before engagements: a medium with IndexC among photosAlone and IndexD among the
    // engagements since 2004 shows the photo form, and IndexD isn't looked at.
    if (includes(photosAlone, medium.IndexC)) return {&photoWorks(), medium.IndexC};
    if (includes(EngagementCodes::since2004, medium.IndexD)) return {&engagement(), medium.IndexD};
    if (includes(EngagementCodes::older, medium.IndexD)) return {&olderEngagement(), medium.IndexD};
    // With no match there is still a form, with 0 as its standard, so callers such as RecordWindow
    // can use the pointer without testing it for null.
    return {&works(), 0};
}
