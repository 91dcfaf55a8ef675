/*
 * Holds the tables from which the menus, context menus and toolbars are made: what each command
 * looks like, and where it stands. They share nothing but the ids, so an id must be spelled alike
 * in commands(), in the menus and bars, and where a handler is given to it. Context menus offer
 * some commands under a second id with a B at the end; commands() adds those rows, and menuTwin
 * leads from such an id back to the one of the menu.
 */
#include "MainCommands.h"

using Command = CommandBars::Command;

// Short name for the rows below. Rows without a kind, such as IDM_MODE_ALBUM, take the default
// one.
static constexpr auto Toggle = CommandBars::Toggle;

// Menu commands that context menus offer under an id of their own.
static const QStringList twins = QStringLiteral("IDM_KOJIINFO IDM_PICINFO IDM_PICIMPORT EDIT_UNDO EDIT_REDO "
                                                "EDIT_CUT EDIT_COPY EDIT_PASTE EDIT_DELETE EDIT_SELALL")
                                     .split(u' ');

// Gives the menu's id for a context menu's, and any other id unchanged. IDM_PICINFOB loses its B,
// is found among the twins and comes back as IDM_PICINFO. IDM_PICINFO has no B to lose and comes
// back as it is.
QString MainCommands::menuTwin(const QString& id) {
    const QString menuId = id.chopped(id.endsWith(u'B') ? 1 : 0);
    // The list decides, not the letter, since some ids end in B on their own. IDM_THUMBNAILB would
    // become IDM_THUMBNAIL, which isn't a twin, so the whole id is returned; IDM_ADD_FOLDERB is
    // kept in the same way.
    return twins.contains(menuId) ? menuId : id;
}

// Builds the written rows first, then adds a copy for each id in twins. A command that context
// menus should offer under its own id is therefore entered in twins, and gets no second row by
// hand.
QList<Command> MainCommands::commands() {
    // Values go by position, so an empty pair of braces holds the place of one left out:
    // IDM_MODE_LIST has neither tip nor shortcut, but a kind and the group "mode". What is missing
    // at the end of a row keeps its default. The ampersand in a caption marks the access key, as
    // the D in "(&D)". A row gives a command its looks only: IDM_EXPORT stands here even when its
    // library isn't installed and addDeliveryCommands gives it no handler.
    QList<Command> list = {
        // id, caption, tip, icon, shortcut, kind, group
        {"IDM_FILE", "ファイル(&F)"},
        {"IDM_NEWDB", "新規作成(&N)...", "新しく工事を作成します", "new", "Ctrl+N"},
        {"IDM_DBOPEN", "工事一覧(&O)...", "工事の一覧を表示します", "open", "Ctrl+O"},
        {"IDM_DBCLOSE", "閉じる(&C)", "現在開いている工事を閉じます"},
        {"DATA_STANDARD", "適用する要領・基準(案)の選択(&D).."},
        {"IDM_EXPORT", "提出データ作成ウィザード(&E)...", "提出データを作成します", "export"},
        {"IDM_IMPORT", "提出データ読み込みウィザード(&I)...", "提出データを読込みます", "import"},
        {"BACKUP_MENU", "バックアップ/復元(&B)"},
        {"BACKUP_KOJI", "データのバックアップ(&K)"},
        {"RESTORE_KOJI", "データの復元(&R)"},
        {"BACKUP_MASTER", "マスタデータのバックアップ(&M)"},
        {"RESTORE_MASTER", "マスタデータの復元(&E)"},
        {"IDM_MAILTO", "メール送信(&M)...", "選択している写真を添付してメール送信します", "mail"},
        {"PAGESET_ALBUM", "ページ設定(&U)...", "アルバム印刷の用紙、印刷項目、フォントなどを設定します",
         "page-setup"},
        {"IDM_THUMBNAILMENU", "サムネイル印刷(&T)"},
        {"IDM_THUMBNAILA", "選択したフォルダ以下すべて(&A)"},
        {"IDM_THUMBNAILB", "選択したフォルダのみ(&O)"},
        {"PAGESET_THUMBNAIL", "ページ設定(サムネイル印刷)(&H)..."},
        {"IDM_JACKET", "表紙印刷(&J)", {}, "print"},
        {"IDM_ADVSHEET_JS", "事前協議チェックシートの印刷(&A)"},
        {"IDM_CHKSHEET_JS", "電子成果品検査結果表の印刷(&S)"},
        {"IDM_REGSHEET_JS", "技術関係資料登録票(&R)"},
        {"TOOL_LABELPRINT", "CD ラベル作成(&L)...", {}, "label"},
        {"IDM_QUIT", "終了(&X)", "アプリケーションを終了します", "quit", "Ctrl+Q"},

        {"IDM_EDIT", "編集(&E)"},
        {"EDIT_UNDO", "元に戻す(&U)", {}, "undo", "Ctrl+Z"},
        {"EDIT_REDO", "やり直し(&R)", {}, "redo", "Ctrl+Y"},
        {"EDIT_CUT", "切り取り(&T)", {}, "cut", "Ctrl+X"},
        {"EDIT_COPY", "コピー(&C)", {}, "copy", "Ctrl+C"},
        {"EDIT_PASTE", "貼り付け(&P)", {}, "paste", "Ctrl+V"},
        {"EDIT_PASTEFOLDER", "フォルダを貼り付け(&Y)..."},
        {"EDIT_DELETE", "削除(&D)", {}, "delete", "Del"},
        {"EDIT_SELALL", "すべて選択(&A)", {}, {}, "Ctrl+A"},

        {"IDM_VIEW", "表示(&V)"},
        {"IDM_KOJIINFO", "工事情報(&K)...", "工事情報を表示します", "job-info"},
        {"IDM_PICINFO", "写真情報(&J)...", "写真ファイルに関する情報を編集します", "photo-info"},
        {"IDM_MODE_LIST", "写真一覧(&F)", {}, "list", {}, Toggle, "mode"},
        {"IDM_MODE_ALBUM", "アルバム編集(&A)", {}, "album"},
        {"IDM_MODE_SEARCH", "写真検索(&E)", {}, "search", {}, Toggle, "mode"},
        {"IDM_VIEW_SIZE1", "&1 枚表示", "写真ファイルを 1 枚表示します", "view1", {}, Toggle, "view"},
        {"IDM_VIEW_SIZE2", "&2 分割表示", "写真ファイルを 2 分割で表示します", "view2", {}, Toggle, "view"},
        {"IDM_VIEW_SIZE3", "&3 分割表示", "写真ファイルを 3 分割で表示します", "view3", {}, Toggle, "view"},
        {"IDM_VIEW_SIZE4", "&4 分割表示", "写真ファイルを 4 分割で表示します", "view4", {}, Toggle, "view"},
        {"IDM_VIEW_SIZE5", "&5 分割表示", "写真ファイルを 5 分割で表示します", "view5", {}, Toggle, "view"},
        {"IDM_VIEW_SIZE6", "&6 分割表示", "写真ファイルを 6 分割で表示します", "view6", {}, Toggle, "view"},
        {"IDM_VIEW_THUMBNAIL", "サムネイル表示(&T)", {}, "thumbnails", {}, Toggle, "view"},
        {"IDM_VIEW_DETAIL", "詳細表示(&D)", "写真ファイルを詳細表示します", "details", {}, Toggle, "view"},
        {"IDM_VIEW_EXIFINFO", "Exif情報表示(&X)", {}, "exif", {}, Toggle, "view"},
        {"IDM_MODE_PHOTOTOOLS", "写真一覧ツールバー(&B)", "写真一覧ツールバーを表示します", {}, {}, Toggle},

        {"IDM_LIST", "写真一覧(&P)"},
        {"IDM_EMPTY_DUSTBIN", "ごみ箱を空にする(&L)", {}, "dustbin"},
        {"IDM_RESTOREALL_DUSTBIN", "全ての写真を元に戻す(&R)"},
        {"IDM_RESTORE_DUSTBIN", "写真を元のフォルダに戻す(&R)"},
        {"IDM_PICIMPORT", "取り込み(&I)...", "撮影した写真のファイルを取り込みます", "photo-import"},
        {"IDM_PICSCANNING", "スキャナ等 TWAIN 機器からの取り込み(&T)...", {}, "scan"},
        {"IDM_BLANKPIC", "仮写真の追加(&B)...", "仮写真を追加します", "photo-blank"},
        {"PICFILE_ORDER_SORT", "並べ替え(&S)...", {}, "sort"},
        {"PICFILE_ORDER", "順序(&O)"},
        {"PICFILE_ORDER_FORWARD", "前へ移動(&F)", {}, "left"},
        {"PICFILE_ORDER_BACK", "後へ移動(&B)", {}, "right"},
        {"PICFILE_ROTATE", "回転(&R)"},
        {"PICFILE_ROTATE_L", "左に90度回転(&L)", "写真を左に90度回転させます", "rotate-left"},
        {"PICFILE_ROTATE_R", "右に90度回転(&R)", "写真を右に90度回転させます", "rotate-right"},
        {"PICFILE_EDIT", "写真の編集(&E)...", "写真の編集画面を表示します", "edit"},
        {"PICFILE_SEARCH", "クイック検索(&F)...", "写真を検索します", "photo-search", "Ctrl+F"},
        {"IDM_MOVE_FOLDER", "写真の移動(&M)...", "写真を他のフォルダに移動します", "photo-move"},
        {"IDM_RENAMEFILE", "シリアル番号/写真ファイル名の変更(&N)..."},
        {"IDM_RENAMEFILES", "シリアル番号/写真ファイル名の一括変更(&G)..."},
        {"PICINFO_INIT", "写真情報の一括変更(&H)...", "写真情報の一括変更画面を表示します", "photo-batch"},
        {"FOLDER_PICINFO_INIT", "すべての写真情報の一括変更(&H)..."},
        {"IDM_ALBUMLIST", "アルバム(&L)"},
        {"ALBUMLIST_CREATENEW", "新しいアルバムを作成(N)..."},
        {"ALBUMLIST_ADDTO", "アルバムへ追加(&L)...", "アルバムへ選択している写真を追加します", "album-add"},
        {"IDM_ADD_FOLDERSET", "フォルダの一括追加(&D)...", "一度に複数のフォルダを追加します", "folder-add"},
        {"IDM_ADD_FOLDERA", "下の階層に追加(&U)...", "下の階層に写真フォルダを追加します",
         "folder-add-below"},
        {"IDM_ADD_FOLDERB", "同じ階層に追加(&A)...", "同じ階層に写真フォルダを追加します",
         "folder-add-beside"},
        {"IDM_ADD_TAIKEI", "新土木工事積算大系の追加(&W)...", "新土木工事積算大系の追加", "classification"},
        {"FOLDER_MOVE", "フォルダの移動(&V)"},
        {"FOLDER_MOVEUP", "上へ移動(&P)", {}, "up"},
        {"FOLDER_MOVEDOWN", "下へ移動(&N)", {}, "down"},
        {"FOLDER_EXP", "フォルダの展開/省略(&X)"},
        {"FOLDER_EXPAND", "全てを展開(&E)", {}, "expand"},
        {"FOLDER_EXPANDALL", "最下層まで展開", {}, "expand"}, // a button above the tree
        {"FOLDER_COLLAPSE", "全てを省略(&C)", {}, "collapse"},
        {"FOLDER_RENAME", "フォルダ名の変更(&C)..."},
        {"FOLDER_EXPORT", "フォルダ一覧の保存(&V)..."},

        {"PICFILE_SEND", "送る(&N)"},
        {"PICFILE_SEND_PMFOLDER", "別のフォルダ へ 移動(&M)...", {}, "photo-move"},
        {"PICFILE_SEND_DESKTOP", "デスクトップ へ コピー(&T)", {}, "desktop"},
        {"PICFILE_SEND_MYDOCUMENT", "マイ ドキュメント へ コピー(&D)", {}, "documents"},
        {"PICFILE_SEND_FOLDER", "参照先のフォルダ へ コピー(&S)...", {}, "folder"},
        {"PICFILE_SEND_MAIL", "担当者へ メール送信(&M)", {}, "mail"},

        {"IDM_TOOLS", "ツール(&T)"},
        {"IDM_CANDIDATE", "マスタ編集(&C)...", {}, "candidates"},
        {"IDM_FOLDERSWITCH", "工種区分フォルダの選択(&W)..."},
        {"IDM_FOLDER", "工種区分フォルダの編集(&F)"},
        {"IDM_FOLDER1", "写真-大分類(&D)..."},
        {"IDM_FOLDER2", "写真区分(&K)..."},
        {"IDM_FOLDER3", "工種(&L)..."},
        {"IDM_FOLDER4", "種別(&M)..."},
        {"IDM_FOLDER5", "細別(&S)..."},
        {"IDM_IMPORT_SEKOU", "施工計画書のインポート(&I)...", {}, "plan-import"},
        {"IDM_SOKUTEN", "測点(&R)...", "測点リストを表示します", "survey-point"},
        {"IDM_PANORAMA", "パノラマ写真作成(&P)...", "パノラマ写真を作成します", "panorama"},
        {"IDM_TAIKEI_READ", "大系データの更新(&U)..."},
        {"TOOL_DATACHK", "提出データチェック(&D)...", "提出データ作成のためのデータチェックをおこないます",
         "check"},
        {"TOOL_DATACHKSET", "データチェック設定(&S)"},
        {"TOOL_DATACHK_INDEX", "工事情報のデータチェック設定(&C)..."},
        {"TOOL_DATACHK_PHOTO", "写真情報のデータチェック設定(&P)..."},
        {"TOOL_CHKLIST",
         "データチェック結果一覧(&L)",
         "提出データチェックにてエラーと判断された項目についての一覧を表示します",
         "check-list",
         {},
         Toggle},
        {"IDM_EXXMLCHK", "納品ディスクチェック(&E)", {}, "disc-check"},
        {"IDM_COMPACT", "データの最適化/修復(&M)..."},
        {"IDM_OPTION", "オプション(&O)...", {}, "options"},

        {"IDM_HELP", "ヘルプ(&H)"},
        {"IDM_CONTENTS", "目次(&C)", "目次を表示します", "help", "F1"},
        {"IDM_MANUAL", "操作マニュアル(&N)"},
        {"IDM_HOMEPAGE", "Velquin ホームページ(&W)", {}, "web"},
        {"IDM_DOWNLOAD", "Velquin ダウンロードページ(&D)", {}, "web"},
        {"IDM_SUPPORT", "Velquin サポートページ(&S)", {}, "web"},
        {"IDM_QUESTIONMAIL", "お問合せ(&Q)"},
        {"IDM_UPDATECHECK", "最新のアップデートファイルを確認(&U)"},
        {"IDM_VERSION", "バージョン情報(&A)..."},

        {"IDM_POPUP_LIST", "写真"},
        {"IDM_POPUP_FOLDER", "フォルダ"},
    };
    // The loop runs over a copy, because appending to the list may move its items and leave the
    // loop with dangling iterators. The copy also holds just the written rows, so no twin is
    // visited in its turn.
    for (const Command& command : QList<Command>(list)) {
        if (!twins.contains(command.id)) continue;
        // Caption, tip, icon, kind and group go over with the copy, so a change to the written row
        // reaches the context menu as well.
        Command twin = command;
        // The same letter that menuTwin cuts off; the two must change together, or the ids of
        // context menus no longer lead back.
        twin.id += u'B';
        // Ctrl+C would otherwise belong to both EDIT_COPY and EDIT_COPYB, and Qt triggers neither
        // of two active actions that share a shortcut. The rows for job, photo information and
        // import have none to begin with.
        twin.shortcut.clear();
        // Twins end up behind the written rows and in their order: EDIT_UNDOB comes first,
        // IDM_PICIMPORTB last.
        list.append(twin);
    }
    return list;
}

// The menus from left to right, by their ids. Each has its contents in menus() and its caption in
// commands(). The two popup menus aren't named here, as they don't belong to the bar.
const QString MainCommands::menuBar =
    QStringLiteral("IDM_FILE IDM_EDIT IDM_VIEW IDM_LIST IDM_TOOLS IDM_HELP");

// Pairs the id of a menu with the ids in it, parted by spaces, where a lone hyphen stands between
// groups. An id that has an entry of its own here is a submenu: BACKUP_MENU in the file menu leads
// to its four commands. One such entry can serve several menus, and a plain command can too, as
// IDM_MOVE_FOLDER does in the photo list's menu and its popup.
QList<CommandBars::Menu> MainCommands::menus() {
    // Adjacent literals are joined as they are, so each piece that goes on in the next line needs
    // its space at the end. Without it IDM_ADVSHEET_JS and IDM_CHKSHEET_JS would become one
    // unknown id.
    return {
        {"IDM_FILE", "IDM_NEWDB IDM_DBOPEN IDM_DBCLOSE - DATA_STANDARD - IDM_EXPORT IDM_IMPORT BACKUP_MENU - "
                     "IDM_MAILTO - PAGESET_ALBUM IDM_THUMBNAILMENU IDM_JACKET IDM_ADVSHEET_JS "
                     "IDM_CHKSHEET_JS IDM_REGSHEET_JS TOOL_LABELPRINT - IDM_QUIT"},
        {"BACKUP_MENU", "BACKUP_KOJI RESTORE_KOJI - BACKUP_MASTER RESTORE_MASTER"},
        {"IDM_THUMBNAILMENU", "IDM_THUMBNAILA IDM_THUMBNAILB PAGESET_THUMBNAIL"},
        {"IDM_EDIT", "EDIT_UNDO EDIT_REDO - EDIT_CUT EDIT_COPY EDIT_PASTE EDIT_PASTEFOLDER EDIT_DELETE - "
                     "EDIT_SELALL"},
        {"IDM_VIEW", "IDM_KOJIINFO IDM_PICINFO - IDM_MODE_LIST IDM_MODE_ALBUM IDM_MODE_SEARCH - "
                     "IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE3 IDM_VIEW_SIZE4 IDM_VIEW_SIZE5 "
                     "IDM_VIEW_SIZE6 IDM_VIEW_THUMBNAIL IDM_VIEW_DETAIL IDM_VIEW_EXIFINFO - "
                     "IDM_MODE_PHOTOTOOLS"},
        {"IDM_LIST", "IDM_EMPTY_DUSTBIN - IDM_PICIMPORT IDM_PICSCANNING IDM_BLANKPIC - PICFILE_ORDER_SORT "
                     "PICFILE_ORDER PICFILE_ROTATE PICFILE_EDIT IDM_MOVE_FOLDER IDM_RENAMEFILE "
                     "IDM_RENAMEFILES PICINFO_INIT - IDM_ALBUMLIST - IDM_ADD_FOLDERSET IDM_ADD_FOLDERA "
                     "IDM_ADD_FOLDERB IDM_ADD_TAIKEI - FOLDER_MOVE FOLDER_EXP FOLDER_RENAME FOLDER_EXPORT"},
        {"PICFILE_ORDER", "PICFILE_ORDER_FORWARD PICFILE_ORDER_BACK"},
        {"PICFILE_ROTATE", "PICFILE_ROTATE_L PICFILE_ROTATE_R"},
        {"IDM_ALBUMLIST", "ALBUMLIST_CREATENEW ALBUMLIST_ADDTO"},
        {"FOLDER_MOVE", "FOLDER_MOVEUP FOLDER_MOVEDOWN"},
        {"FOLDER_EXP", "FOLDER_EXPAND FOLDER_COLLAPSE"},
        {"IDM_TOOLS", "IDM_CANDIDATE IDM_FOLDERSWITCH IDM_FOLDER - IDM_IMPORT_SEKOU IDM_SOKUTEN IDM_PANORAMA "
                      "IDM_TAIKEI_READ - TOOL_DATACHK TOOL_DATACHKSET TOOL_CHKLIST IDM_EXXMLCHK - "
                      "IDM_COMPACT - IDM_OPTION"},
        {"IDM_FOLDER", "IDM_FOLDER1 IDM_FOLDER2 IDM_FOLDER3 IDM_FOLDER4 IDM_FOLDER5"},
        {"TOOL_DATACHKSET", "TOOL_DATACHK_INDEX TOOL_DATACHK_PHOTO"},
        {"IDM_HELP", "IDM_CONTENTS IDM_MANUAL - IDM_HOMEPAGE IDM_DOWNLOAD IDM_SUPPORT - IDM_QUESTIONMAIL - "
                     "IDM_UPDATECHECK IDM_VERSION"},

        {"IDM_POPUP_LIST", "IDM_RESTORE_DUSTBIN - IDM_PICINFOB - EDIT_CUTB EDIT_COPYB EDIT_PASTEB "
                           "EDIT_DELETEB - IDM_PICIMPORTB IDM_MOVE_FOLDER IDM_RENAMEFILE PICINFO_INIT - "
                           "ALBUMLIST_CREATENEW ALBUMLIST_ADDTO - EDIT_SELALLB - PICFILE_SEND"},
        {"PICFILE_SEND", "PICFILE_SEND_PMFOLDER - PICFILE_SEND_DESKTOP PICFILE_SEND_MYDOCUMENT "
                         "PICFILE_SEND_FOLDER - PICFILE_SEND_MAIL"},
        {"IDM_POPUP_FOLDER", "IDM_KOJIINFOB IDM_EMPTY_DUSTBIN IDM_RESTOREALL_DUSTBIN - IDM_PICIMPORTB "
                             "IDM_BLANKPIC - IDM_ADD_FOLDERA IDM_ADD_FOLDERB IDM_ADD_TAIKEI FOLDER_RENAME "
                             "FOLDER_PICINFO_INIT - IDM_MODE_ALBUM - EDIT_CUTB EDIT_COPYB EDIT_PASTEB "
                             "EDIT_PASTEFOLDER EDIT_DELETEB - FOLDER_EXPAND FOLDER_COLLAPSE"},
    };
}

// Uses the same pairs as menus(), but the first text is a title and not the id of a command, so it
// has no row in commands().
QList<CommandBars::Menu> MainCommands::toolBars() {
    // The bars name the menu's ids, without the B. They hold a choice: three and five photos at a
    // time are only in the view menu, while PICFILE_SEARCH is only here and in no menu.
    return {
        {"表示", "IDM_NEWDB IDM_DBOPEN - IDM_KOJIINFO IDM_PICINFO - IDM_MODE_LIST IDM_MODE_ALBUM "
                 "IDM_MODE_SEARCH"},
        {"拡張", "IDM_IMPORT_SEKOU"},
        {"写真一覧", "IDM_PICIMPORT IDM_BLANKPIC - EDIT_UNDO EDIT_COPY EDIT_PASTE EDIT_DELETE"},
        {"写真一覧サイズ", "IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE4 IDM_VIEW_SIZE6 IDM_VIEW_THUMBNAIL "
                           "IDM_VIEW_DETAIL IDM_VIEW_EXIFINFO"},
        {"写真一覧詳細", "IDM_MAILTO IDM_MOVE_FOLDER ALBUMLIST_ADDTO PICINFO_INIT - PICFILE_ROTATE_L "
                         "PICFILE_ROTATE_R PICFILE_SEARCH"},
        {"データ", "IDM_SOKUTEN IDM_PANORAMA - TOOL_DATACHK TOOL_CHKLIST - TOOL_LABELPRINT"},
    };
}
