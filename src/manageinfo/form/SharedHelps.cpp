// The explanations that works and engagements have in common.
#include "RecordForm.h"

// Help texts by the object name of the control, each with the standards it holds for; here every
// entry holds for allCodes. RecordPages::help() looks here after the form's own texts and takes
// the first match, so a form replaces an entry by having one of the same name, and a second entry
// for a name here would never be shown.
static constexpr Help helps[] = {
    {allCodes, "cboLand",
     u"「00」 : 日本測地系 、または 「01」 : 世界測地系(日本測地系2000) の区分コードを記入します。"
     "一般的には世界測地系(日本測地系2000)に準拠します。"},
    {allCodes, "cboShisetsuName", u"施設名称を記入します。"},
    {allCodes, "txtPlacePSn", u"起点側測点を記入します。"},
    {allCodes, "txtPlacePSm", u"起点側測点を記入します。"},
    {allCodes, "txtPlacePEn", u"終点側測点を記入します。"},
    {allCodes, "txtPlacePEm", u"終点側測点を記入します。"},
    {allCodes, "txtPlaceMSn", u"起点側距離標を記入します。"},
    {allCodes, "txtPlaceMSm", u"起点側距離標を記入します。"},
    {allCodes, "txtPlaceMEn", u"終点側距離標を記入します。"},
    {allCodes, "txtPlaceMEm", u"終点側距離標を記入します。"},
    {allCodes, "tabRosenInfo", u"水系-路線情報を切り替えます。"},
    {allCodes, "cboDivision",
     u"「現道: 1 」、「旧道: 2 」、「新道: 3 」、「未調査: 0 」、のいずれかを記入します。"},
    {allCodes, "vfaKasenCode",
     u"「河川コード仕様書(案)」に準拠した、発注者が指示する河川コードを記入します。"},
    {allCodes, "vfaLRCode", u"河川の左岸・右岸の別または道路の上下線の別を指定します。"},
    {allCodes, "vfaPlaceSokuten",
     u"工事対象となる起点側測点及び終点側測点を"
     "「(測点番号) ＋ (測点からの距離)」の組み合わせで記入します。"},
    {allCodes, "vfaPlaceKyorihyo",
     u"工事対象となる起点側距離標及び終点側距離標を"
     "「(○○○ km) ＋ (△△△ m)」の組み合わせで記入します。"},
    {allCodes, "txtRsvProCode", u"プロジェクトコードをハイフン「-」を含めて記入します。"},
    {allCodes, "txtRsvPrice",
     u"契約金額（変更があった場合は最終金額）を円単位で記入します。\n"
     "※提出データ作成時に、「¥」「,」は自動的に削除されます"},
};

// The array is static, so the span stays valid throughout the run.
std::span<const Help> sharedHelps() {
    return helps;
}
