/*
 * Holds the texts and the arrangement of the viewer's commands as plain data; what a command does
 * isn't decided here. The table in commands defines each one by its id, and menus and toolBars
 * refer to these ids in strings, with a hyphen where a separator stands. An id must therefore be
 * spelled alike in all three lists, and a renamed command has to be changed in each.
 */
#include "ViewerCommands.h"

static constexpr auto Toggle = CommandBars::Toggle;

// Fields left off at the end of a row stay empty, as in the headings of the menu bar, which have
// only id and caption. A field skipped in the middle needs {}: without it Toggle would stand in
// the shortcut's place. Toggles that exclude one another share a group, as the five of ViewSize
// do; IDM_KANRI has none and switches by itself.
QList<CommandBars::Command> ViewerCommands::commands() {
    return {
        // id, caption, tip, icon, shortcut, kind, group
        {"IDM_FILE", "ファイル(&F)"},
        {"IDM_DBOPEN", "提出データ読込み(&O)...", "提出されたメディアのXMLデータを読込みます。", "open",
         "Ctrl+O"},
        {"IDM_DBCLOSE", "閉じる(&C)", "現在開いている工事を閉じます"},
        {"IDM_CHECKOPEN", "閲覧チェックデータを開く(&L)...",
         "写真を閲覧してチェックした結果を保存したデータファイルを開きます"},
        {"IDM_CHECKSAVE", "閲覧チェックデータの保存(&S)...",
         "写真を閲覧してチェックした結果をファイルに保存します", "save", "Ctrl+S"},
        {"IDM_QUIT", "終了(&X)", "Lumidexを終了します", "quit"},

        {"IDM_EDIT", "編集(&E)"},
        {"IDM_EDIT_COPY", "コピー(&C)", "コピー", "copy", "Ctrl+C"},
        {"IDM_VIEWCHECK", "閲覧チェック(&V)", "選択写真又はフォルダの閲覧チェックを切り替えます (F2)",
         "check", "F2"},
        {"IDM_EXPAND", "全て展開(&E)", "工事フォルダを全て展開表示します", "expand"},
        {"IDM_COLLAPSE", "全て省略(&O)", "工事フォルダを全て省略表示します", "collapse"},

        {"IDM_VIEW", "表示(&V)"},
        {"IDM_KOJIINFO", "工事情報(&K)...", "工事情報を表示します", "job-info", "Ctrl+K"},
        {"IDM_PICINFO", "写真情報(&J)...", "写真ファイルの情報を表示します", "photo-info", "Ctrl+J"},
        {"IDM_STANDARDVERSION", "要領・基準(&X)...", "提出データの要領・基準（案）を表示します", "info"},
        {"IDM_MODE_LIST", "写真一覧(&F)", "写真一覧", "list", {}, Toggle, "VIEW"},
        {"IDM_MODE_SEARCH", "写真検索(&E)", "写真検索", "photo-search", {}, Toggle, "VIEW"},
        {"IDM_VIEW_SIZE1", "&1 枚表示", "写真ファイルを 1 枚表示します", "view1", {}, Toggle, "ViewSize"},
        {"IDM_VIEW_SIZE2",
         "&2 分割表示",
         "写真ファイルを 2 分割で表示します",
         "view2",
         {},
         Toggle,
         "ViewSize"},
        {"IDM_VIEW_SIZE3",
         "&3 分割表示",
         "写真ファイルを 3 分割で表示します",
         "view3",
         {},
         Toggle,
         "ViewSize"},
        {"IDM_VIEW_THUMBNAIL",
         "サムネイル表示(&T)",
         "写真ファイルをサムネイルで表示します",
         "thumbnails",
         {},
         Toggle,
         "ViewSize"},
        {"IDM_VIEW_DETAIL", "詳細(&D)", "写真ファイルを詳細表示します", "details", {}, Toggle, "ViewSize"},
        {"IDM_KANRI", "管理項目(&L)", "管理項目表示の切り替え", "properties", {}, Toggle},

        {"IDM_TOOLS", "ツール(&T)"},
        {"IDM_EDIT_LIST", "表示項目設定(&E)...", "詳細表示と管理項目に表示する項目を選びます"},
        {"IDM_OPTION", "オプション(&O)...", "オプション", "options", "Ctrl+T"},
        {"IDM_XMLCHECK", "XMLチェック(&X)...", "提出されたデータのチェックを行います", "disc-check"},

        {"IDM_HELP", "ヘルプ(&H)"},
        {"IDM_HOMEPAGE", "Velquin ホームページ(&W)", "Velquin ホームページ", "web"},
        {"IDM_SUPPORT", "Velquin サポートページ(&S)", "Velquin サポートページ"},
        {"IDM_VERSION", "バージョン情報(&A)...", "バージョン情報"},
    };
}

QList<CommandBars::Menu> ViewerCommands::menus() {
    // Shared by the view menu and the popup of the list, so that both offer the same sizes. It is
    // a QString because two literals can't be joined with +.
    static const QString sizes =
        "IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE3 IDM_VIEW_THUMBNAIL IDM_VIEW_DETAIL - IDM_KANRI";
    // A menu whose id is in commands takes its caption from there; the two popups have no entry
    // and need none, as they hang in no menu bar.
    return {
        {"IDM_FILE", "IDM_DBOPEN IDM_DBCLOSE - IDM_CHECKOPEN IDM_CHECKSAVE - IDM_QUIT"},
        {"IDM_EDIT", "IDM_EDIT_COPY - IDM_VIEWCHECK - IDM_EXPAND IDM_COLLAPSE"},
        {"IDM_VIEW",
         "IDM_KOJIINFO IDM_PICINFO IDM_STANDARDVERSION - IDM_MODE_LIST IDM_MODE_SEARCH - " + sizes},
        {"IDM_TOOLS", "IDM_XMLCHECK - IDM_EDIT_LIST IDM_OPTION"},
        {"IDM_HELP", "IDM_HOMEPAGE IDM_SUPPORT - IDM_VERSION"},
        {"IDM_POPUP_LIST", "IDM_EDIT_COPY IDM_VIEWCHECK - IDM_KOJIINFO IDM_PICINFO - " + sizes},
        {"IDM_POPUP_LIST2", "IDM_EDIT_COPY - IDM_EDIT_LIST"},
    };
}

// Tool bars are named by their caption itself, not by an id.
QList<CommandBars::Menu> ViewerCommands::toolBars() {
    return {
        {"標準", "IDM_DBOPEN IDM_CHECKSAVE - IDM_EXPAND IDM_COLLAPSE - IDM_XMLCHECK"},
        {"表示",
         "IDM_MODE_LIST IDM_MODE_SEARCH - IDM_STANDARDVERSION IDM_KOJIINFO IDM_PICINFO IDM_VIEWCHECK"},
        {"写真一覧", "IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE3 IDM_VIEW_THUMBNAIL IDM_VIEW_DETAIL - "
                     "IDM_KANRI"},
    };
}
