/*
 * Holds the label designer's commands, menus and tool bars as tables of text. They refer to each
 * other by id alone: a list is one string of ids parted by blanks, with a lone hyphen between
 * groups. commands() joins its own table with a toggle for each tool bar and with the commands of
 * FontBar and DesignCommands. Ids that the menus use but the table here lacks, such as
 * IDM_MNUEDITCUT, have to come from those two, spelled alike.
 */
#include "LabelMenus.h"

#include "DesignCommands.h"
#include "FontBar.h"

// The id of a bar is also that of the command that commands() adds to show or hide it. The rows
// follow their own order, not the numbers in the ids. 位置 and ページ list no items, so whoever builds
// the bars must cope with an empty string. The 8 stands in the header too: a further bar needs
// both changed, and its id added to the menu IDM_MNUVIEWTLB.
const LabelMenus::ToolBar LabelMenus::toolBars[8] = {
    {"IDM_MNUTLB0", "標準",
     "IDM_MNUFILENEW IDM_MNUFILEOPEN IDM_MNUFILEOVWRITE - IDM_MNUFILEPREV IDM_MNUFILEPRINT -"},
    {"IDM_MNUTLB6", "編集", "IDM_MNUEDITUNDO IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL"},
    {"IDM_MNUTLB2", "デザイン",
     "IDM_MNUFILECLOSE IDM_MNUTOOLKOJI - IDM_MNUVIEWPRO IDM_MNUFMTLABEL IDM_MNUFMTVIEWPIC IDM_MNUFMTROCK"},
    {"IDM_MNUTLB3", "コントロール",
     "IDM_MNUINSCTRL0 IDM_MNUINSCTRL1 IDM_MNUINSCTRL2 IDM_MNUINSCTRL3 IDM_MNUINSCTRL4 IDM_MNUINSCTRL8 "
     "IDM_MNUINSCTRL7"},
    {"IDM_MNUTLB1", "整列",
     "IDM_MNUORDERFRONT IDM_MNUORDERBACK - IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT IDM_MNUALIGNB"},
    {"IDM_MNUTLB4", "位置", ""},
    {"IDM_MNUTLB5", "フォント",
     "FONT_BOLD FONT_ITALIC FONT_UNDERLINE FONT_COLOR IDM_MNUFONTZOOM0 IDM_MNUFONTZOOM1"},
    {"IDM_MNUTLB7", "ページ", ""},
};

// The menus 挿入 and 書式 are here by their own ids, and the tools in them once more one by one,
// because tool bars offer the same commands outside the menus.
const QString LabelMenus::ofSheet = QStringLiteral(
    "IDM_MNUFILEPREV IDM_MNUFILEPRINT IDM_MNUEDITSHEET IDM_MNUINSERT IDM_MNUINSCTRL0 IDM_MNUINSCTRL1 "
    "IDM_MNUINSCTRL2 IDM_MNUINSCTRL3 IDM_MNUINSCTRL4 IDM_MNUINSCTRL7 IDM_MNUINSCTRL8 IDM_MNUINSBACKGR "
    "IDM_MNUVIEWPRO IDM_MNUVIEWMOVETOOL IDM_MNUVIEWZOOM IDM_MNUFORMAT IDM_MNUFMTPIC IDM_MNUFMTROCK "
    "IDM_MNUFMTVIEWPIC IDM_MNUFMTLABEL IDM_MNUFONTZOOM0 IDM_MNUFONTZOOM1 IDM_MNUFILECLOSE");
// Kept apart from ofSheet, since an open layout alone isn't enough for these. Cut, copy and delete
// are in neither list.
const QString LabelMenus::ofObjects = QStringLiteral("IDM_MNUEDITPASTE IDM_MNUEDITUNDO IDM_MNUEDITALL");

QList<CommandBars::Command> LabelMenus::commands() {
    using enum CommandBars::Kind;
    // A row gives id, caption, hint, icon, shortcut, kind and group; those that merely open a menu
    // stop after the caption. The digit after IDM_MNUINSCTRL is the number in LabelObject::Kind: 3
    // is Line, 7 is Picture, 8 is Arc, and 0, the pointer, is Sheet. A new tool must keep to this
    // and join the group "tools".
    QList<CommandBars::Command> commands = {
        {"IDM_MNUFILE", "ファイル(&F)"},
        {"IDM_MNUFILENEW", "新規(&N)...", "新規レイアウトを作成します", "new", "Ctrl+N"},
        {"IDM_MNUFILEOPEN", "開く(&O)...", "レイアウト選択画面を開きます", "open", "Ctrl+O"},
        {"IDM_MNUFILECLOSE", "閉じる(&C)", "レイアウトを閉じます", "close"},
        {"IDM_MNUFILEOVWRITE", "保存(&S)", "ファイルを保存します", "save", "Ctrl+S"},
        {"IDM_MNUFILEREFER", "レイアウトの読み込み(&R)...", "他のレイアウトを読み込みます。"},
        {"IDM_MNUFILEPRTPOS", "印刷位置の設定(&I)...", "印刷位置の設定を行います"},
        {"IDM_MNUFILEPREV", "印刷プレビュー(&V)", "印刷プレビューを表示します", "page"},
        {"IDM_MNUFILEPRINT", "印刷(&P)...", "印刷します", "print", "Ctrl+P"},
        {"IDM_MNUFILEEXIT", "終了(&X)", "アプリケーションを終了します", "quit"},
        {"IDM_MNUEDIT", "編集(&E)"},
        {"IDM_MNUEDITSHEET", "レイアウト名の変更(&N)"},
        {"IDM_MNUINSERT", "挿入(&I)"},
        {"IDM_MNUINSCTRL0", "選択", "選択", "pointer", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL1", "ラベル", "ラベル", "caption", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL2", "データ", "データ", "label-data", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL3", "線", "線", "shape-line", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL4", "長方形", "長方形", "shape-box", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL8", "円弧", "円弧", "shape-arc", "", Toggle, "tools"},
        {"IDM_MNUINSCTRL7", "画像", "画像", "photo", "", Toggle, "tools"},
        {"IDM_MNUINSBACKGR", "背景図(&B)...", "背景図を挿入します"},
        {"IDM_MNUFORMAT", "書式(&O)"},
        {"IDM_MNUFMTALIGN", "整列(&A)"},
        {"IDM_MNUFMTORDER", "順序(&O)"},
        {"IDM_MNUFMTLABEL", "ラベルの直接編集(&E)", "ラベルの内容を直接編集できるようにします", "edit", "",
         Toggle},
        {"IDM_MNUFMTPIC", "背景図の書式設定(&P)...", "背景図の書式設定をします"},
        {"IDM_MNUVIEW", "表示(&V)"},
        {"IDM_MNUVIEWPRO", "プロパティウィンドウ(&P)", "コントロールのプロパティウィンドウを表示します",
         "properties"},
        {"IDM_MNUFMTVIEWPIC", "図の表示切り替え(&V)", "背景図を表示したり非表示にしたりします", "view1", "",
         Toggle},
        {"IDM_MNUVIEWTLB", "ツールバー(&B)"},
        {"IDM_MNUVIEWTLBC", "ツールバーの文字(&T)", "", "", "", Toggle},
        {"IDM_MNUTOOL", "ツール(&T)"},
        {"IDM_MNUTOOLKOJI", "ラベル・ウィルス定義情報(&K)...", "ラベル・ウィルス定義情報を表示します",
         "disc"},
        {"IDM_MNUTOOLOPT", "オプション(&O)...", "オプション画面を表示します", "options"},
        {"IDM_MNUHELP", "ヘルプ(&H)"},
        {"IDM_MNUHELPTOPIC", "トピックの検索(&H)", "トピックの検索", "help", "F1"},
        {"IDM_MNUFONTZOOM0", "フォントの拡大(&P)", "フォントを大きくします", "zoom-in"},
        {"IDM_MNUFONTZOOM1", "フォントの縮小(&M)", "フォントを小さくします", "zoom-out"},
        {"IDM_MNUPOPUP1", "ポップアップ１"},
    };
    // The ids are plain ASCII, but the names are Japanese and must be read as UTF-8.
    for (const auto& bar : toolBars)
        commands.append({QLatin1String(bar.id), QString::fromUtf8(bar.name), "", "", "", Toggle});
    return commands + FontBar::commands() + DesignCommands::table();
}

// An id that has a row here and also stands among another row's items is a submenu:
// IDM_MNUFMTALIGN lies in IDM_MNUFORMAT, IDM_MNUVIEWTLB in IDM_MNUVIEW. FONT_COLOR and
// IDM_MNUPOPUP1 lie in no other menu.
QList<CommandBars::Menu> LabelMenus::menus() {
    return {
        {"IDM_MNUFILE",
         "IDM_MNUFILENEW IDM_MNUFILEOPEN IDM_MNUFILECLOSE IDM_MNUFILEOVWRITE - IDM_MNUFILEREFER - "
         "IDM_MNUFILEPRTPOS IDM_MNUFILEPREV IDM_MNUFILEPRINT - IDM_MNUFILEEXIT"},
        {"IDM_MNUEDIT", "IDM_MNUEDITUNDO - IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL - "
                        "IDM_MNUEDITFUKUSHA - IDM_MNUEDITALL - IDM_MNUEDITSHEET"},
        {"IDM_MNUINSERT", "IDM_MNUINSCTRL0 - IDM_MNUINSCTRL1 IDM_MNUINSCTRL2 IDM_MNUINSCTRL3 IDM_MNUINSCTRL4 "
                          "IDM_MNUINSCTRL8 IDM_MNUINSCTRL7 - IDM_MNUINSBACKGR"},
        {"IDM_MNUFMTALIGN", "IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT IDM_MNUALIGNB"},
        {"IDM_MNUFMTORDER", "IDM_MNUORDERFRONT IDM_MNUORDERBACK"},
        {"IDM_MNUFORMAT", "IDM_MNUFMTALIGN IDM_MNUFMTORDER - IDM_MNUFMTLABEL IDM_MNUFMTPIC IDM_MNUFMTROCK"},
        {"IDM_MNUVIEWTLB",
         "IDM_MNUTLB0 IDM_MNUTLB1 IDM_MNUTLB2 IDM_MNUTLB3 IDM_MNUTLB4 IDM_MNUTLB5 IDM_MNUTLB6 "
         "IDM_MNUTLB7 - IDM_MNUVIEWTLBC"},
        {"IDM_MNUVIEW",
         "IDM_MNUVIEWPRO IDM_MNUVIEWMOVETOOL IDM_MNUVIEWZOOM IDM_MNUFMTVIEWPIC - IDM_MNUVIEWTLB"},
        {"IDM_MNUTOOL", "IDM_MNUTOOLKOJI IDM_MNUTOOLOPT"},
        {"IDM_MNUHELP", "IDM_MNUHELPTOPIC"},
        {"FONT_COLOR", FontBar::colorCommands()},
        {"IDM_MNUPOPUP1",
         "IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITPASTE IDM_MNUEDITDEL - IDM_MNUEDITFUKUSHA - "
         "IDM_MNUORDERFRONT IDM_MNUORDERBACK - IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT "
         "IDM_MNUALIGNB - IDM_MNUVIEWPRO"},
    };
}
