/*
 * Holds three fixed tables that say which values of a Karte go into which fields of a form, one
 * table for each kind of record. A row pairs a caption with a member pointer for CORINS, one for
 * TECRIS, and the name of the target field. Registration::read walks a table in order, picks the
 * pointer for the chosen system and uses the row's index to tie the offered value to its line in
 * the dialog.
 */
#include "ImportRows.h"

// CORINS fills each row here. TECRIS has null for the field of work, the trade, the five methods,
// the end of the site, the place name, the contractor and the version, so those rows come up empty
// for its files. The five method rows share one field name, as the two address rows do, so a field
// name doesn't identify a row.
std::span<const ImportRow> worksImport() {
    static constexpr ImportRow rows[] = {
        {u"河川-路線名等(&R):", &Karte::Ji_rosen, &Karte::Ji_rosen, "cboKojiRosen"},
        {u"工事名称(&K):", &Karte::Ji_name, &Karte::Ji_name, "txtKojiName"},
        {u"工事分野(&N):", &Karte::Ji_kojibunya, nullptr, "cboKojiBunya"},
        {u"工事業種(&Y):", &Karte::Ji_kojiGyousyu, nullptr, "cboKojiGyosyu"},
        {u"工種/工法型式 &1 :", &Karte::Ji_kojino1, nullptr, "vfaKojiKosyu"},
        {u"工種/工法型式 &2 :", &Karte::Ji_kojino2, nullptr, "vfaKojiKosyu"},
        {u"工種/工法型式 &3 :", &Karte::Ji_kojino3, nullptr, "vfaKojiKosyu"},
        {u"工種/工法型式 &4 :", &Karte::Ji_kojino4, nullptr, "vfaKojiKosyu"},
        {u"工種/工法型式 &5 :", &Karte::Ji_kojino5, nullptr, "vfaKojiKosyu"},
        {u"施工場所 始点(&O):", &Karte::Ji_basho_s, &Karte::Ji_basho_s, "vfaKojiAddress"},
        {u"施工場所 終点(&T):", &Karte::Ji_basho_e, nullptr, "vfaKojiAddress"},
        {u"工事開始日(&B):", &Karte::Ji_koki_s, &Karte::Ji_koki_s, "dtpKojiBegin"},
        {u"工期終了日(&E):", &Karte::Ji_koki_e, &Karte::Ji_koki_e, "dtpKojiEnd"},
        {u"工事箇所(&P):", &Karte::Ji_basho_name, nullptr, "cboKojiPlace"},
        {u"発注者コード(&C):", &Karte::Ji_hacode, &Karte::Ji_hacode, "txtOrderCodeKKC"},
        {u"発注者-大分類(&L):", &Karte::Ji_haorder2, &Karte::Ji_haorder2, "txtOrderL"},
        {u"発注者-中分類(&M):", &Karte::Ji_haorder3, &Karte::Ji_haorder3, "txtOrderM"},
        {u"発注者-小分類(&S):", &Karte::Ji_haorder4, &Karte::Ji_haorder4, "txtOrderS"},
        {u"請負者名(&G):", &Karte::Ji_gy_name, nullptr, "cboCompName"},
        {u"工事実績システムバージョン番号(&V):", &Karte::SystemVersion, nullptr, "cboCorinsVer"},
    };
    // The span only points at the table. The table has to stay static, or the caller would be left
    // with a view of a dead local array.
    return rows;
}

std::span<const ImportRow> photoWorksImport() {
    static constexpr ImportRow rows[] = {
        {u"河川-路線名等(&R):", &Karte::Ji_rosen, &Karte::Ji_rosen, "cboKojiRosen"},
        {u"工事名称(&K):", &Karte::Ji_name, &Karte::Ji_name, "txtKojiName"},
        {u"工事箇所(&P):", &Karte::Ji_basho_name, &Karte::Ji_basho_name, "cboKojiPlace"},
        {u"工期開始日(&B):", &Karte::Ji_koki_s, &Karte::Ji_koki_s, "dtpKojiBegin"},
        {u"工期終了日(&E):", &Karte::Ji_koki_e, &Karte::Ji_koki_e, "dtpKojiEnd"},
        {u"発注者コード(&C):", &Karte::Ji_hacode, &Karte::Ji_hacode, "txtOrderCodeKKC"},
        {u"発注者-大分類(&L):", &Karte::Ji_haorder2, &Karte::Ji_haorder2, "txtOrderL"},
        {u"発注者-中分類(&M):", &Karte::Ji_haorder3, &Karte::Ji_haorder3, "txtOrderM"},
        {u"発注者-小分類(&S):", &Karte::Ji_haorder4, &Karte::Ji_haorder4, "txtOrderS"},
        {u"請負者名(&G):", &Karte::Ji_gy_name, nullptr, "cboCompName"},
    };
    return rows;
}

// Here TECRIS fills each row and CORINS six of the 21. Routes differ by system: CORINS puts its
// whole route text into row 1 and leaves row 2 empty, while TECRIS fills the rows from Ji_rosen1
// and Ji_rosen2. A field may hold two names with a space between them, for forms that name it
// differently.
std::span<const ImportRow> engagementImport() {
    static constexpr ImportRow rows[] = {
        {u"業務実績システム登録番号(&T) :", nullptr, &Karte::Ji_entryno, "txtGyomuNo"},
        {u"設計書コード(&D) :", nullptr, &Karte::Ji_code, "txtGyomuCode"},
        {u"業務名称(&N) :", &Karte::Ji_name, &Karte::Ji_name, "txtGyomuName"},
        {u"履行期間-着手(&B) :", &Karte::Ji_koki_s, &Karte::Ji_koki_s, "dtpGyomuBegin"},
        {u"履行期間-完了(&E) :", &Karte::Ji_koki_e, &Karte::Ji_koki_e, "dtpGyomuEnd"},
        {u"業務対象地域名称(&E) :", &Karte::Ji_basho_s, &Karte::Ji_basho_s, "vfaGyomuAddress"},
        {u"対象水系路線名 1(&L) :", &Karte::Ji_rosen, &Karte::Ji_rosen1, "txtGyomuRosen vfaGyomuRosen"},
        {u"対象水系路線名 2(&R) :", nullptr, &Karte::Ji_rosen2, "txtGyomuRosen vfaGyomuRosen"},
        {u"発注者機関コード(&C) :", &Karte::Ji_hacode, &Karte::Ji_hacode, "txtOrderCodeKKD"},
        {u"発注者機関事務所名(&O) :", nullptr, &Karte::Ji_haname, "txtOrderName"},
        {u"主な業務内容(&M) :", nullptr, &Karte::Ji_gyomunaiyo, "cboGyomuNaiyo"},
        {u"業務分野コード 1(&X) :", nullptr, &Karte::Ji_gyomubunya1, "vfaBunyaCode"},
        {u"業務分野コード 2(&Y) :", nullptr, &Karte::Ji_gyomubunya2, "vfaBunyaCode"},
        {u"業務分野コード 3(&Z) :", nullptr, &Karte::Ji_gyomubunya3, "vfaBunyaCode"},
        {u"業務キーワード &1 :", nullptr, &Karte::Ji_gyomukeyword1, "vfaKeyword"},
        {u"業務キーワード &2 :", nullptr, &Karte::Ji_gyomukeyword2, "vfaKeyword"},
        {u"業務キーワード &3 :", nullptr, &Karte::Ji_gyomukeyword3, "vfaKeyword"},
        {u"業務キーワード &4 :", nullptr, &Karte::Ji_gyomukeyword4, "vfaKeyword"},
        {u"業務キーワード &5 :", nullptr, &Karte::Ji_gyomukeyword5, "vfaKeyword"},
        {u"業務概要(&S) :", nullptr, &Karte::Ji_gyomugaiyo, "txtGyomuGaiyo"},
        {u"業務実績システムバージョン番号(&V) :", nullptr, &Karte::SystemVersion, "cboTecrisVer"},
    };
    return rows;
}
