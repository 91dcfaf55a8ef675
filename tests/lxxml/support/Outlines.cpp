/*
 * Keeps the expected outlines of the delivery files as text and lists in outlines_ for which kind
 * and code each one holds. The longer texts are put together from groups that several files share,
 * while $file, $standard and $own leave open what differs between codes with the same text. A
 * line's depth is its number of leading spaces, so a shared group fits only where the depth of its
 * first line belongs. The strings are built in the order they stand here: a group has to be
 * defined above the texts that use it.
 */
#include "Outlines.h"

#include <string>

// Groups that several files have in the same words.
const std::string pairsOfWorks =
    R"(  工種-工法型式*
   工種* Kosyu#1
   工法型式* Koho#1
  工種-工法型式
   工種 Kosyu#2
   工法型式 Koho#2
)";
// The first pair stays even when it is empty, the second appears only with a second address. The
// older files have no pairs: they list both codes, then both addresses.
const std::string pairsOfAddresses =
    R"(  住所情報*
   住所コード* AddrCode#1
   住所* Addr#1
  住所情報
   住所コード AddrCode#2
   住所 Addr#2
)";
// Starts at depth three, inside 水系-路線情報, without the line of that group. The text that uses it
// writes that line and can put something first, as engagement2004 does with RosenCode#1.
const std::string restOfRoute =
    R"(   対象水系路線名 Rosen#1
   現道-旧道区分 RoadDivision#1
   対象河川コード KasenCode#1
   対象河川コード KasenCode#2
   左右岸上下線コード LRCode#1
   左右岸上下線コード LRCode#2
   測点情報
    起点側測点-n* PlacePSn#1
    起点側測点-m* PlacePSm#1
    終点側測点-n* PlacePEn#1
    終点側測点-m* PlacePEm#1
   距離標情報
    起点側距離標-n* PlaceMSn#1
    起点側距離標-m* PlaceMSm#1
    終点側距離標-n* PlaceMEn#1
    終点側距離標-m* PlaceMEm#1
)";
// Depth two, so it goes on with 場所情報. It is apart from restOfRoute, as the sewage files have the
// boundary but no route.
const std::string boundary =
    R"(  境界座標情報*
   西側境界座標経度* PlaceDW
   東側境界座標経度* PlaceDE
   北側境界座標緯度* PlaceDN
   南側境界座標緯度* PlaceDS
)";
// Only CompCode goes when it is empty. The engagements write groups of their own, where it stays.
const std::string ordererAndContractor =
    R"( 発注者情報*
  発注者-大分類* OrderName1
  発注者-中分類* OrderName2
  発注者-小分類* OrderName3
  発注者コード* OrderCode
 請負者情報*
  請負者名* CompName
  請負者コード CompCode
)";
const std::string reserve =
    R"( 予備* Reserve#1
 予備 Reserve#2
)";
// Unlike in boundary, the four coordinates stand directly in 場所情報 and go when they are empty. 施設情報
// is included, so a text with this piece must not add that group again.
const std::string olderPlace =
    R"( 場所情報*
  起点側測点-n PlacePSn
  起点側測点-m PlacePSm
  終点側測点-n PlacePEn
  終点側測点-m PlacePEm
  起点側距離標-n PlaceMSn
  起点側距離標-m PlaceMSm
  終点側距離標-n PlaceMEn
  終点側距離標-m PlaceMEm
  西側境界座標経度 PlaceDW
  東側境界座標経度 PlaceDE
  北側境界座標緯度 PlaceDN
  南側境界座標緯度 PlaceDS
 施設情報*
  施設名称 ShisetsuName
)";
// The maker's two lines stay when they are empty, while softwareOfPhoto lets them go.
const std::string olderSoftware =
    R"( ソフトウェア情報*
  ソフトウェア名* "FormalTitle"
  バージョン情報* "Version 8.0"
  メーカ名* MakerName
  メーカ連絡先* MakerContact
  ソフトメーカ用TAG* "0"
)";
// Holds all that follows the software group, so works2001, electricalWorks2003 and motorways
// differ only in their first group. The lists are flat: Kosyu#1, Kosyu#2, then Koho#1, Koho#2,
// where pairsOfWorks puts the two first ones together and then the two second ones.
const std::string olderRestOfWorks =
    R"( 工事件名等*
  発注年度* KojiNendo=2007
  工事番号* KojiNo
  路線水系名等 KojiRosen
  工事名称* KojiName
  工事分野* KojiBunya
  工事業種* KojiGyoshu
  工種* Kosyu#1
  工種 Kosyu#2
  工法型式* Koho#1
  工法型式 Koho#2
  住所コード* AddrCode#1
  住所コード AddrCode#2
  住所* Addr#1
  住所 Addr#2
  工期開始日* KojiBegin
  工期終了日* KojiEnd
  工事内容* KojiNaiyo
)" + olderPlace +
    ordererAndContractor + reserve;

namespace {

// One text for codes 6, 7, 10 and 11, which differ only in what the table fills in: for 10, $file
// is INDE_C03.DTD 03 and $standard is 農村振興土木200504-01.
const std::string works2004 = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
 工事件名等*
  発注年度* KojiNendo=2007
  工事番号* KojiNo
  工事名称* KojiName
  工事実績システムバージョン番号* CorinsVersion
  工事分野* KojiBunya
  工事業種* KojiGyoshu
)" + pairsOfWorks + pairsOfAddresses +
                              R"(  工期開始日* KojiBegin
  工期終了日* KojiEnd
  工事内容* KojiNaiyo
 場所情報*
  測地系* Land
  水系-路線情報
)" + restOfRoute + boundary + R"( 施設情報*
  施設名称 ShisetsuName
)" + ordererAndContractor + reserve;

// KKMLDR is used twice with different results: K_LDR as a folder's name, which goes when the
// column is empty, and 1 in 施設情報, which stays and takes the place of 施設名称.
const std::string worksForMachines = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
  台帳フォルダ名 KKMLDR=K_LDR
 工事件名等*
  発注年度* KojiNendo=2007
  工事番号* KojiNo
  工事名称* KojiName
  施工金額* ContractPrice
  工事実績システムバージョン番号* CorinsVersion
  工事分野* KojiBunya
  工事業種* KojiGyoshu
)" + pairsOfWorks + pairsOfAddresses +
                                     R"(  工期開始日* KojiBegin
  工期終了日* KojiEnd
  工事内容* KojiNaiyo
 場所情報*
  測地系* Land
  水系-路線情報
)" + restOfRoute + boundary + R"( 施設情報*
  台帳フォルダ* KKMLDR=1
)" + ordererAndContractor + reserve;

// There is no route group, and 施設名称 stays when it is empty. The first 予備 is made of three columns,
// so the Reserve list starts one place later and none of it is starred; the shared reserve doesn't
// fit here.
const std::string sewageWorks2006 = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
 工事件名等*
  発注年度* KojiNendo=2007
  工事番号* KojiNo
  工事名称* KojiName
  工事実績システムバージョン番号* CorinsVersion
  工事分野* KojiBunya
  工事業種* KojiGyoshu
)" + pairsOfWorks + pairsOfAddresses +
                                    R"(  工期開始日* KojiBegin
  工期終了日* KojiEnd
  工事内容* KojiNaiyo
 場所情報*
  測地系* Land
)" + boundary + R"( 施設情報*
  施設名称* ShisetsuName
)" + ordererAndContractor + R"( 予備* RsvGroupJS,RsvProCodeJS,ContractPrice
 予備 Reserve#1
 予備 Reserve#2
)";

// As sewageWorks2006, but with the shared reserve: codes 19 and 21 have a worksSupplement too, and
// that one carries RsvGroupJS, RsvProCodeJS and ContractPrice.
const std::string sewageWorks2007 = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
 工事件名等*
  発注年度* KojiNendo=2007
  工事番号* KojiNo
  工事名称* KojiName
  工事実績システムバージョン番号* CorinsVersion
  工事分野* KojiBunya
  工事業種* KojiGyoshu
)" + pairsOfWorks + pairsOfAddresses +
                                    R"(  工期開始日* KojiBegin
  工期終了日* KojiEnd
  工事内容* KojiNaiyo
 場所情報*
  測地系* Land
)" + boundary + R"( 施設情報*
  施設名称* ShisetsuName
)" + ordererAndContractor + reserve;

// works2004 with one line more, 工事実績システム登録番号, which takes its text from GyomuNo, the column the
// engagements use for their number.
const std::string works2008 = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
 工事件名等*
  発注年度* KojiNendo=2007
  工事番号* KojiNo
  工事名称* KojiName
  工事実績システムバージョン番号* CorinsVersion
  工事実績システム登録番号* GyomuNo
  工事分野* KojiBunya
  工事業種* KojiGyoshu
)" + pairsOfWorks + pairsOfAddresses +
                              R"(  工期開始日* KojiBegin
  工期終了日* KojiEnd
  工事内容* KojiNaiyo
 場所情報*
  測地系* Land
  水系-路線情報
)" + restOfRoute + boundary + R"( 施設情報*
  施設名称 ShisetsuName
)" + ordererAndContractor + reserve;

// sewageWorks2007 with the same additional GyomuNo line as works2008.
const std::string sewageWorks2009 = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
 工事件名等*
  発注年度* KojiNendo=2007
  工事番号* KojiNo
  工事名称* KojiName
  工事実績システムバージョン番号* CorinsVersion
  工事実績システム登録番号* GyomuNo
  工事分野* KojiBunya
  工事業種* KojiGyoshu
)" + pairsOfWorks + pairsOfAddresses +
                                    R"(  工期開始日* KojiBegin
  工期終了日* KojiEnd
  工事内容* KojiNaiyo
 場所情報*
  測地系* Land
)" + boundary + R"( 施設情報*
  施設名称* ShisetsuName
)" + ordererAndContractor + reserve;

// Names no standard, so its row in the table has none either. The folders are fixed texts,
// expected whatever the database holds.
const std::string works2001 = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  発注図面フォルダ名* "DRAWINGS"
  特記仕様書オリジナルファイルフォルダ名* "DRAWINGS/SPEC"
  打合せ簿フォルダ名* "MEET"
  打合せ簿オリジナルファイルフォルダ名* "MEET/ORG"
  施工計画書フォルダ名* "PLAN"
  施工計画書オリジナルファイルフォルダ名* "PLAN/ORG"
  完成図面フォルダ名* "DRAWINGF"
  写真フォルダ名* "PHOTO"
  その他フォルダ名* "OTHRS"
  その他オリジナルファイルフォルダ名* "OTHRS/ORG"
)" + olderSoftware + olderRestOfWorks;

// works2001 with two more folders at the end of the first group.
const std::string electricalWorks2003 = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  発注図面フォルダ名* "DRAWINGS"
  特記仕様書オリジナルファイルフォルダ名* "DRAWINGS/SPEC"
  打合せ簿フォルダ名* "MEET"
  打合せ簿オリジナルファイルフォルダ名* "MEET/ORG"
  施工計画書フォルダ名* "PLAN"
  施工計画書オリジナルファイルフォルダ名* "PLAN/ORG"
  完成図面フォルダ名* "DRAWINGF"
  写真フォルダ名* "PHOTO"
  その他フォルダ名* "OTHRS"
  その他オリジナルファイルフォルダ名* "OTHRS/ORG"
  設備図書フォルダ名* "FACILITY"
  設備図書オリジナルファイルフォルダ名* "FACILITY/ORG"
)" + olderSoftware + olderRestOfWorks;

// Names the photo folder alone; after the first group it is the same as works2001.
const std::string motorways = R"(constdata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  写真フォルダ名* "PHOTO"
)" + olderSoftware + olderRestOfWorks;

// RosenCode#1 has to stand before restOfRoute, which goes on inside the same group. Seven codes
// share this text.
const std::string engagement2004 = R"(gyomudata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
 業務件名等*
  業務実績システムバージョン番号* TecrisVersion
  業務実績システム登録番号* GyomuNo
  設計書コード* GyomuCode
  業務名称* GyomuName
)" + pairsOfAddresses + R"(  履行期間-着手* GyomuBegin
  履行期間-完了* GyomuEnd
 場所情報*
  測地系* Land
  水系-路線情報
   対象水系路線コード RosenCode#1
)" + restOfRoute + boundary + R"( 施設情報*
  施設名称 ShisetsuName
 発注者情報*
  発注者機関コード* GyomuOrderCode
  発注者機関事務所名* GyomuOrderName
 受注者情報*
  受注者名* CompName
  受注者コード* CompCode
 業務情報*
  主な業務の内容* GyomuNaiyo
  業務分野コード* BunyaCode#1
  業務分野コード BunyaCode#2
  業務キーワード* Keyword#1
  業務キーワード Keyword#2
  業務概要* GyomuGaiyo
)" + reserve;

// engagement2004 without the route group and with a 施設名称 that stays when it is empty, the same two
// differences as between works2004 and sewageWorks2007.
const std::string sewageEngagement = R"(gyomudata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  適用要領基準* "$standard"
  写真フォルダ名* "PHOTO"
 業務件名等*
  業務実績システムバージョン番号* TecrisVersion
  業務実績システム登録番号* GyomuNo
  設計書コード* GyomuCode
  業務名称* GyomuName
)" + pairsOfAddresses + R"(  履行期間-着手* GyomuBegin
  履行期間-完了* GyomuEnd
 場所情報*
  測地系* Land
)" + boundary + R"( 施設情報*
  施設名称* ShisetsuName
 発注者情報*
  発注者機関コード* GyomuOrderCode
  発注者機関事務所名* GyomuOrderName
 受注者情報*
  受注者名* CompName
  受注者コード* CompCode
 業務情報*
  主な業務の内容* GyomuNaiyo
  業務分野コード* BunyaCode#1
  業務分野コード BunyaCode#2
  業務キーワード* Keyword#1
  業務キーワード Keyword#2
  業務概要* GyomuGaiyo
)" + reserve;

// Ends without 予備, unlike the later engagement files. The route's code and name stand in 業務件名等,
// and only the list's first entry is told.
const std::string engagement2001 = R"(gyomudata* "$file"
 基礎情報*
  メディア番号* "1"
  メディア総枚数* "1"
  報告書フォルダ名* "REPORT"
  報告書オリジナルファイルフォルダ名* "REPORT/ORG"
  図面フォルダ名* "DRAWING"
  写真フォルダ名* "PHOTO"
  測量データフォルダ名* "SURVEY"
  地質データフォルダ名* "BORING"
)" + olderSoftware + R"( 業務件名等*
  TECRIS登録番号* GyomuNo
  設計書コード* GyomuCode
  業務名称* GyomuName
  住所コード* AddrCode#1
  住所コード AddrCode#2
  住所* Addr#1
  住所 Addr#2
  業務対象水系路線等コード* RosenCode#1
  業務対象水系路線名* Rosen#1
  履行期間-着手* GyomuBegin
  履行期間-完了* GyomuEnd
)" + olderPlace + R"( 発注者情報*
  発注者機関コード* GyomuOrderCode
  発注者機関事務所名* GyomuOrderName
 受注者情報*
  受注者名* CompName
  受注者コード* CompCode
 業務情報*
  主な業務の内容* GyomuNaiyo
  業務分野コード* BunyaCode#1
  業務分野コード BunyaCode#2
  業務キーワード* Keyword#1
  業務キーワード Keyword#2
  業務概要* GyomuGaiyo
)";

// Every line is starred, so an empty column still gives its element. The year is expected in the
// era's form: 平成19年度 is 1988 + 19 = 2007, which the index files of works give as a number.
const std::string worksSupplement = R"(js_kouji* "$file"
 工事種別* KojiTypeJS
 送付管理表データ*
  都市名* RsvGroupJS
  発注年度* KojiNendo=平成19年度
  工事名称* KojiName
  登録番号* KojiNo
  施工会社* CompName
  下水道根幹施設名* ShisetsuName
  契約金額* ContractPrice
  工事着手年月日* KojiBegin
  工事完了年月日* KojiEnd
  プロジェクトコード* RsvProCodeJS
  ドキュメント識別名* "工事完成図"
  提出ファイル数* CountDrawingJS
)";

// ドキュメント識別名 comes from DocFlagJS here, while worksSupplement has a fixed text for it. Drawings and
// reports are counted apart.
const std::string engagementSupplement = R"(js_gyomu* "$file"
 送付管理表データ*
  都市名* RsvGroupJS
  発注年度* KojiNendo=平成19年度
  業務委託名称* GyomuName
  業務委託番号* GyomuCode
  受託業者名* CompName
  下水道根幹施設名* ShisetsuName
  契約金額* ContractPrice
  業務着手年月日* GyomuBegin
  業務完了年月日* GyomuEnd
  プロジェクトコード* RsvProCodeJS
  ドキュメント識別名* DocFlagJS
  実施設計図提出ファイル数* CountDrawingJS
  実施設計成果物提出ファイル数* CountReportJS
)";

// Ends inside 写真情報, so what follows has to go on at depth two. A star and a condition can meet:
// 参考図タイトル stays, though empty, for a drawing that has a file name and no title, but without the
// file name it is gone.
const std::string headOfPhoto =
    R"(photodata* "$file"
 基礎情報*
  写真フォルダ名* "PHOTO/PIC"
  参考図フォルダ名* "PHOTO/DRA" with PicInfoDra
  適用要領基準* "$standard"
 写真情報*
  写真ファイル情報*
   シリアル番号* SerialNo
   写真ファイル名* PicFileName
   写真ファイル日本語名 PicFileNameJP
   メディア番号* "1"
  撮影工種区分*
   写真-大分類* Folder1
   写真区分 Folder2
   工種 Folder3
   種別 Folder4
   細別 Folder5
   写真タイトル* PicFileTitle
   工種区分予備 PicInfoFolderNote#1
   工種区分予備 PicInfoFolderNote#2
  付加情報
   参考図ファイル名 DraFileName#1
   参考図ファイル日本語名 DraFileNameJP#1
   参考図タイトル* DraFileTitle#1 with DraFileName#1
   付加情報予備 PicInfoDraNote#1
   付加情報予備 PicInfoDraNote#2
)";

// Nothing after the head is starred: a photo without a date has no 撮影年月日 and, if it has no place
// either, no 撮影情報.
const std::string photo2004 = headOfPhoto + R"(  撮影情報
   撮影箇所 Place
   撮影年月日 ShootDate
  代表写真 KeyFlags
  施工管理値 ManagedVal
  請負者説明文 ContractorNote
)";

// As photo2004, but 撮影情報 and the date in it stay when they are empty.
const std::string photo2005 = headOfPhoto + R"(  撮影情報*
   撮影箇所 Place
   撮影年月日* ShootDate
  代表写真 KeyFlags
  施工管理値 ManagedVal
  請負者説明文 ContractorNote
)";

// The flags don't come out empty: one without a value is expected as 0.
const std::string photo2008 = headOfPhoto + R"(  撮影情報*
   撮影箇所 Place
   撮影年月日* ShootDate
  代表写真* KeyFlags else 0
  提出頻度写真* PresentFlags else 0
  施工管理値 ManagedVal
  請負者説明文 ContractorNote
)";

// The flags stay but have no else, so one without a value is an empty element, not the 0 of
// photo2008. 撮影情報 and its date go when empty, as in photo2004.
const std::string photo2009 = headOfPhoto + R"(  撮影情報
   撮影箇所 Place
   撮影年月日 ShootDate
  代表写真* KeyFlags
  提出頻度写真* PresentFlags
  施工管理値 ManagedVal
  請負者説明文 ContractorNote
)";

const std::string softwareOfPhoto =
    R"( ソフトウェア情報*
  ソフトウェア名* "FormalTitleNoVer"
  バージョン情報* "Version 8.0"
  メーカ名 MakerName
  メーカ連絡先 MakerContact
  ソフトメーカ用TAG* "0"
)";
// Ends inside 写真情報: the text that uses it adds 撮影情報 with place and date, then restOfPhoto2002.
// image/jpeg is expected only where the MIME column is empty and the file name is filled.
const std::string photoOf2002 =
    R"( 写真情報*
  写真ファイル情報*
   シリアル番号* SerialNo
   写真ファイル名* PicFileName
   写真ファイル日本語名 PicFileNameJP
   メディア番号* "1"
   写真MIME* PicFileMIME else image/jpeg with PicFileName
   写真ファイル情報予備 PicFileNote
  撮影工種区分*
   写真-大分類* Folder1
   写真区分 Folder2
   工種 Folder3
   種別 Folder4
   細別 Folder5
   写真タイトル* PicFileTitle
   工種区分予備 PicInfoFolderNote#1
   工種区分予備 PicInfoFolderNote#2
  付加情報
   参考図ファイル名* DraFileName#1
   参考図ファイル日本語名 DraFileNameJP#1
   参考図タイトル* DraFileTitle#1
   参考図MIME* DraFileMIME#1 else image/jpeg with DraFileName#1
   付加情報予備 PicInfoDraNote#1+PicInfoDraNote#2
)";
// The first two lines still belong to 撮影情報, so place and date have to come right before them. Each
// text writes those itself, as motorwayPhoto2006 has the group and the date starred and the others
// don't.
const std::string restOfPhoto2002 =
    R"(   撮影情報予備 PicInfoShootNote#1
   撮影情報予備 PicInfoShootNote#2
  施工管理値情報
   施工管理値 ManagedVal
   施工管理値予備 PicInfoManageNote#1
   施工管理値予備 PicInfoManageNote#2
  状況説明予備 StateNote
  その他
   請負者説明文 ContractorNote
   写真情報予備 PicInfoNote#1
   写真情報予備 PicInfoNote#2
)";

// $own is the folder above PIC and DRA: PHOTO for code 2, which gives PHOTO/PIC, and a dot for
// codes 3 and 4, which gives ./PIC.
const std::string photo2002 = R"(photodata* "$file"
 基礎情報*
  写真フォルダ名* "$own/PIC"
  参考図フォルダ名* "$own/DRA"
  適用基準* "$standard"
  媒体情報予備 MediaInfo
)" + softwareOfPhoto + photoOf2002 +
                              R"(  撮影情報
   撮影箇所 Place
   撮影年月日 ShootDate
)" + restOfPhoto2002;

// No index file tells of the works, so 工事情報 does it here. Orderer and contractor are written out
// because they lie one level deeper than in ordererAndContractor, and two of the orderer's names
// go when they are empty.
const std::string photo2002Alone = R"(photodata* "$file"
 基礎情報*
  写真フォルダ名* "$own/PIC"
  参考図フォルダ名* "$own/DRA"
  適用基準* "$standard"
  媒体情報予備 MediaInfo
)" + softwareOfPhoto + R"( 工事情報*
  工事件名等*
   発注年度* KojiNendo=2007
   工事番号* KojiNo
   河川-路線名等 KojiRosen
   工事名称* KojiName
   工事箇所* KojiPlace
   工期開始日* KojiBegin
   工期終了日* KojiEnd
  発注者情報*
   発注者-大分類* OrderName1
   発注者-中分類 OrderName2
   発注者-小分類 OrderName3
   発注者コード* OrderCode
  請負者情報*
   請負者名* CompName
   請負者コード CompCode
  請負者備考 CompNote
)" + photoOf2002 + R"(  撮影情報
   撮影箇所 Place
   撮影年月日 ShootDate
)" + restOfPhoto2002;

// The folders are fixed, without $own, and that of the drawings is told only while PicInfoDra is
// filled.
const std::string motorwayPhoto2006 = R"(photodata* "$file"
 基礎情報*
  写真フォルダ名* "./PIC"
  参考図フォルダ名* "./DRA" with PicInfoDra
  適用基準* "$standard"
  媒体情報予備 MediaInfo
)" + softwareOfPhoto + photoOf2002 + R"(  撮影情報*
   撮影箇所 Place
   撮影年月日* ShootDate
)" + restOfPhoto2002;

// 発注者コード has $own without quotes, so it stands for a column and not for a text: OrderCode in one
// row of the table, GyomuOrderCode in the other. A photo's elements are flat and carry their
// number in the name, as 参考図2 for DraFileName#2. The MIME lines come last, far from the file names
// they depend on.
const std::string photo1999 = R"(photodata* "$file"
 基礎情報*
  DTDバージョン* "1.0"
  写真フォルダ名* "./PIC"
  参考図フォルダ名* "./DRA"
  媒体情報予備 MediaInfo
  ソフトウェア名* "FormalTitleNoVer"
  バージョン情報* "Version 8.0"
  メーカ名 MakerName
  メーカ連絡先 MakerContact
  ソフトメーカ用TAG* "0"
 工事情報
  発注年度 KojiNendo=2007
  工事番号 KojiNo
  河川路線名等 KojiRosen
  工事名称 KojiName
  工事箇所 KojiPlace
  工期開始日 KojiBegin
  工期終了日 KojiEnd
  発注者-大分類 OrderName1
  発注者-中分類 OrderName2
  発注者-小分類 OrderName3
  発注者コード $own
  請負者名 CompName
  請負者コード CompCode
  発注者備考 OrderNote
  請負者備考 CompNote
 写真情報*
  シリアル番号* SerialNo
  写真ファイル名* PicFileName
  メディア番号* "1"
  写真整理フラグ OldFlag
  写真ファイル情報予備 PicFileNote
  写真-大分類* Folder1
  写真区分* Folder2
  工種 Folder3
  種別 Folder4
  細別 Folder5
  写真タイトル* PicFileTitle
  工種区分予備1 PicInfoFolderNote#1
  工種区分予備2 PicInfoFolderNote#2
  工種区分予備3 PicInfoFolderNote#3
  参考図1 DraFileName#1
  参考図2 DraFileName#2
  参考図3 DraFileName#3
  撮影箇所 Place
  付加情報予備 PicInfoDraNote#1+PicInfoDraNote#2+PicInfoDraNote#3+PicInfoDraNote#4
  撮影年月日 ShootDate
  フィルム番号 OldFilmNo
  コマ番号 OldKomaNo
  撮影情報予備 PicInfoShootNote#1+PicInfoShootNote#2+PicInfoShootNote#3+PicInfoShootNote#4
  施工管理値 ManagedVal
  施工管理値予備 PicInfoManageNote#1+PicInfoManageNote#2+PicInfoManageNote#3+PicInfoManageNote#4
  状況説明予備 StateNote
  請負者説明文 ContractorNote
  発注者説明文 OldOrderNote
  写真情報予備1 PicInfoNote#1
  写真情報予備2 PicInfoNote#2
  写真情報予備3 PicInfoNote#3
  写真MIME* PicFileMIME else image/jpeg with PicFileName
  参考図1-MIME DraFileMIME#1 else image/jpeg with DraFileName#1
  参考図2-MIME DraFileMIME#2 else image/jpeg with DraFileName#2
  参考図3-MIME DraFileMIME#3 else image/jpeg with DraFileName#3
)";

constexpr auto Works = DocumentKind::Works;
constexpr auto Engagement = DocumentKind::Engagement;
constexpr auto Photo = DocumentKind::Photo;

// Kind and code don't always single out a row: Photo 2 is there twice, told apart by isAlone, and
// Photo 1 twice, told apart by own. A code counts only within its kind, so Works 4 and Engagement
// 4 are different things. Each row copies its text when the table is built, so the table has to
// stand below all the strings.
const Outline outlines_[] = {
    {Works, 6, works2004, "INDE_C03.DTD 03", "土木200406-01"},
    {Works, 7, works2004, "IND_EC03.DTD 03", "電通200406-01"},
    {Works, 10, works2004, "INDE_C03.DTD 03", "農村振興土木200504-01"},
    {Works, 11, works2004, "IND_EC03.DTD 03", "農村振興電通200504-01"},
    {Works, 16, worksForMachines, "IND_MC02.DTD 02", "機械200603-01"},
    {Works, 18, worksForMachines, "IND_MC02.DTD 02", "農村振興機械200704-01"},
    {Works, 17, sewageWorks2006, "INDE_C03.DTD 03", "土木200406-01"},
    {Works, 19, sewageWorks2007, "INDE_C03.DTD 03", "土木200406-01"},
    {Works, 21, sewageWorks2007, "INDE_C03.DTD 03", "土木200406-01"},
    {Works, 20, works2008, "INDE_C04.DTD 04", "土木200805-01"},
    {Works, 22, sewageWorks2009, "INDE_C04.DTD 04", "土木200805-01"},
    {Works, 1, works2001, "INDE_C02.DTD 02"},
    {Works, 2, electricalWorks2003, "INDE_C01.DTD 01"},
    {Works, 4, motorways, "PHOT_JH1.DTD 01"},
    {Works, 5, motorways, "PHOT_JH1.DTD 01"},
    {Works, 15, motorways, "PHOT_JH1.DTD 01"},

    {Engagement, 4, engagement2004, "INDE_D03.DTD 03", "土木200406-01"},
    {Engagement, 5, engagement2004, "IND_ED03.DTD 03", "電通200406-01"},
    {Engagement, 10, engagement2004, "INDE_D03.DTD 03", "農村振興土木200504-01"},
    {Engagement, 11, engagement2004, "IND_ED03.DTD 03", "農村振興電通200504-01"},
    {Engagement, 12, engagement2004, "IND_MD02.DTD 02", "機械200603-01"},
    {Engagement, 13, engagement2004, "IND_MD02.DTD 02", "農村振興機械200704-01"},
    {Engagement, 15, engagement2004, "INDE_D04.DTD 04", "土木200805-01"},
    {Engagement, 14, sewageEngagement, "INDE_D03.DTD 03", "土木200406-01"},
    {Engagement, 16, sewageEngagement, "INDE_D03.DTD 03", "土木200406-01"},
    {Engagement, 17, sewageEngagement, "INDE_D04.DTD 04", "土木200805-01"},
    {Engagement, 1, engagement2001, "INDE_D02.DTD 02"},
    {Engagement, 2, engagement2001, "INDE_D02.DTD 02"},

    {DocumentKind::WorksSupplement, 19, worksSupplement, "IND_CJ01.DTD 01"},
    {DocumentKind::WorksSupplement, 21, worksSupplement, "IND_CJ01.DTD 01"},
    {DocumentKind::WorksSupplement, 22, worksSupplement, "IND_CJ01.DTD 01"},
    {DocumentKind::EngagementSupplement, 14, engagementSupplement, "IND_DJ01.DTD 01"},
    {DocumentKind::EngagementSupplement, 16, engagementSupplement, "IND_DJ01.DTD 01"},
    {DocumentKind::EngagementSupplement, 17, engagementSupplement, "IND_DJ01.DTD 01"},

    {Photo, 5, photo2004, "PHOTO03.DTD 03", "UpperStandard"},
    {Photo, 12, photo2004, "PHOTO03.DTD 03", "UpperStandard"},
    {Photo, 6, photo2005, "PHOTO03.DTD 03", "UpperStandard"},
    {Photo, 9, photo2005, "PHOTO03.DTD 03", "UpperStandard"},
    {Photo, 11, photo2005, "PHOTO03.DTD 03", "UpperStandard"},
    {Photo, 13, photo2005, "PHOTO04.DTD 04", "UpperStandard"},
    {Photo, 15, photo2005, "PHOTO04.DTD 04", "UpperStandard"},
    {Photo, 14, photo2008, "PHOTO05.DTD 05", "UpperStandard"},
    {Photo, 16, photo2009, "PHOTO05.DTD 05", "UpperStandard"},
    {Photo, 2, photo2002, "PHOTO02.DTD 02", "デジタル写真管理情報基準(案) 平成14年7月 国土交通省", "PHOTO"},
    {Photo, 2, photo2002Alone, "PHOTO02.DTD 02", "デジタル写真管理情報基準(案) 平成14年7月 国土交通省",
     "PHOTO", true},
    {Photo, 3, photo2002, "PHOTO02.DTD 02", "工事記録写真等撮影要領 平成14年12月 日本道路公団", "."},
    {Photo, 4, photo2002, "PHOTO02.DTD 02", "工事記録写真等撮影要領(施設編) 平成16年4月 日本道路公団", "."},
    {Photo, 10, motorwayPhoto2006, "PHOTO03.DTD 03", "工事記録写真等撮影要領 平成18年7月"},
    {Photo, 1, photo1999, "PHOTO.DTD", "", "OrderCode", true},
    {Photo, 1, photo1999, "PHOTO.DTD", "", "GyomuOrderCode", true}, // of an engagement
};

} // namespace

// The span refers to the static table and owns nothing. It holds as long as the program runs, but
// static initialisers of other files may run before the table is built.
std::span<const Outline> outlines() {
    return outlines_;
}
