/*
 * Describes the engagement record (業務情報) as two constant tables of fields, one for media before
 * 2004 and one for those since. Each table is a flat list in which page and heading entries part
 * the fields that follow them. RecordForms hands out either table as a RecordForm; the two share
 * job and caption and differ in their fields. A field is added or moved by editing its table, with
 * no other code here to change.
 */
#include "Fields.h"
#include "RecordForms.h"

using namespace Fields;
using namespace EngagementCodes;

// Sets of codes are combined like bits: all & ~agency means every code but agency.
static constexpr Codes all = allCodes;

// --- before 2004 -----------------------------------------------------------------------------------------

static constexpr Field olderFields[] = {
    page(u"業務件名等1"),
    text(u"TECRIS登録番号:", "GyomuNo", all),
    text(u"設計書コード:", "GyomuCode", all),
    text(u"業務名称:", "GyomuName", all),
    field(Field::Addresses, u"住所コード/住所:", "tManageAddr"),
    page(u"業務件名等2"),
    {.kind = Field::RouteNames, .caption = u"業務対象水系路線等コード/水系路線名:"},
    text(u"履行期間-着手:", "GyomuBegin", all),
    text(u"履行期間-完了:", "GyomuEnd", all),
    page(u"場所情報/施設情報"),
    heading(u"場所情報"),
    {.kind = Field::Stations, .caption = u"測点"},
    {.kind = Field::DistanceMarks, .caption = u"距離標"},
    {.kind = Field::Boundary},
    heading(u"施設情報"),
    text(u"施設名称:", "ShisetsuName"),
    page(u"発注者/受注者"),
    heading(u"発注者"),
    text(u"機関コード:", "GyomuOrderCode", all),
    text(u"機関事務所名:", "GyomuOrderName", all),
    heading(u"受注者"),
    text(u"コード:", "CompCode", all),
    text(u"受注者名:", "CompName", all),
    page(u"業務情報"),
    text(u"主な業務の内容:", "GyomuNaiyo", all),
    field(Field::FieldCodes, u"業務分野コード:", "tManageBunyaCode", all),
    field(Field::Keywords, u"業務キーワード:", "tManageKeyword", all),
    field(Field::Lines, u"業務概要:", "GyomuGaiyo", all),
    page(u"その他"),
    field(Field::Reserve, u"予備:", "tManageReserve"),
};

// No entry in this table is limited to some of the standards, unlike in the later one. Routes,
// stations and distance marks have entries of their own here, where the later table has a single
// Routes entry on its own page.
const RecordForm& RecordForms::olderEngagement() {
    static constexpr RecordForm form{
        .job = RecordForm::Engagement, .caption = u"業務情報", .fields = olderFields};
    // The form is static, so the reference stays valid after the call and each call gives the same
    // object.
    return form;
}

// --- since 2004 ------------------------------------------------------------------------------------------

static constexpr Field fields[] = {
    page(u"業務件名等"),
    text(u"業務実績システムバージョン番号:", "TecrisVersion", all),
    text(u"業務実績システム登録番号:", "GyomuNo", all),
    text(u"設計書コード:", "GyomuCode", all),
    text(u"業務名称:", "GyomuName", all),
    field(Field::Addresses, u"住所コード/住所:", "tManageAddr", all),
    text(u"履行期間-着手:", "GyomuBegin", all),
    text(u"履行期間-完了:", "GyomuEnd", all),
    page(u"場所情報/施設情報"),
    heading(u"場所情報"),
    text(u"測地系:", "Land", all),
    {.kind = Field::Boundary, .required = all},
    heading(u"施設情報"),
    text(u"施設名称(&I):", "ShisetsuName", agency),
    page(u"水系-路線情報", all & ~agency),
    {.kind = Field::Routes, .standards = all & ~agency},
    page(u"発注者/受注者"),
    heading(u"発注者"),
    text(u"機関コード:", "NNOrderCode", all, agriculture),
    text(u"機関コード:", "GyomuOrderCode", all, all & ~agriculture),
    text(u"機関事務所名:", "GyomuOrderName", all),
    heading(u"受注者"),
    text(u"コード:", "CompCode", all),
    text(u"受注者名:", "CompName", all),
    page(u"業務情報"),
    text(u"主な業務の内容:", "GyomuNaiyo", all),
    field(Field::FieldCodes, u"業務分野コード:", "tManageBunyaCode", all),
    field(Field::Keywords, u"業務キーワード:", "tManageKeyword", all),
    field(Field::Lines, u"業務概要:", "GyomuGaiyo", all),
    page(u"その他"),
    field(Field::Reserve, u"予備:", "tManageReserve"),
    page(u"JS項目1", agency),
    text(u"都市名:", "RsvGroupJS", all, agency),
    text(u"発注年度:", "RsvOrderNendoJS", all, agency),
    text(u"業務委託名称:", "RsvKojiNameJS", all, agency),
    text(u"業務委託番号:", "RsvRegNumJS", all, agency),
    text(u"受託業者名:", "RsvCompNameJS", all, agency),
    text(u"下水道根幹施設名:", "RsvShisetsuNameJS", all, agency),
    price(u"契約金額:", agency),
    page(u"JS項目2", agency),
    text(u"業務着手年月日:", "RsvBeginDateJS", all, agency),
    text(u"業務完了年月日:", "RsvEndDateJS", all, agency),
    text(u"プロジェクトコード:", "RsvProCodeJS", all, agency),
    text(u"ドキュメント識別名:", "DocFlagJS", all, agency),
    text(u"実施設計図提出ファイル数:", "CountDrawingJS", all, agency),
    text(u"実施設計成果物提出ファイル数:", "CountReportJS", all, agency),
};

// Entries for some codes only must agree with their page: the page for routes and its one field
// both carry all & ~agency, and both JS pages and their fields carry agency. The caption 機関コード:
// stands twice, for NNOrderCode with agriculture and for GyomuOrderCode with all & ~agriculture.
// These two sets share no code, so a change to one needs the opposite change to the other.
const RecordForm& RecordForms::engagement() {
    static constexpr RecordForm form{.job = RecordForm::Engagement, .caption = u"業務情報", .fields = fields};
    return form;
}
