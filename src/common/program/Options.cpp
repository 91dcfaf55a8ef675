/*
 * Describes the options in one table, with key, usual value, page and control, and reads and
 * writes their values in the program's settings. The table is built once, and info() finds a row
 * by the option's number, so its order has to be that of the enum. Numbers pass through meaning()
 * on their way out, which evens out odd stored values. Texts fall back to a function that supplies
 * the usual one, where a row has it. Storing skips the write when nothing would change.
 */
#include "Options.h"

#include "PhotoItems.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <algorithm>
#include <limits>

namespace {

using enum Option;
using enum OptionPage;

OptionControl check(const char* caption, const char* note = "") {
    return {.kind = OptionControl::Switch, .caption = caption, .note = note};
}

// Texts apart by "|", numbered one by one.
QList<OptionChoice> numbered(const char* texts, int first = 0) {
    // The place of a text decides its value: "a|b|c" from 1 gives 1, 2 and 3.
    QList<OptionChoice> choices;
    for (const QString& text : QString(texts).split(u'|'))
        choices << OptionChoice{text, first++};
    return choices;
}

// What is stored is the place of the button from 0, so putting a new text between the others
// changes the meaning of settings that users already have.
OptionControl buttons(const char* texts) {
    return {.kind = OptionControl::Buttons, .choices = numbered(texts)};
}

OptionControl list(const QString& caption, const QList<OptionChoice>& choices, const char* note = "") {
    return {.kind = OptionControl::List, .caption = caption, .choices = choices, .note = note};
}

OptionControl number(const char* caption, int least, int most, int step) {
    return {.kind = OptionControl::Number, .caption = caption, .least = least, .most = most, .step = step};
}

// What can stand below a picture, in a pop-up or in the list of pages.
OptionControl photoItem(const QString& caption) {
    // The entry for nothing takes 0, so the length of the list is at once the next tag to ask for
    // and the value of the next choice. The first tag without an item ends the list, so a gap in
    // the tags would hide all that follow.
    QList<OptionChoice> choices{{"(なし)", 0}};
    while (const PhotoItemInfo* item = PhotoItems::ofCaptionTag(int(choices.size())))
        choices << OptionChoice{item->captionText(), int(choices.size())};
    return list(caption, choices);
}

QList<OptionChoice> decimals() {
    // One number holds both the kind and the places: the largest int for automatic, 0 for whole
    // numbers, 2 for exactly two places, -2 for a whole number or two places. The usual -3 of
    // KanriValuePlace thus means whole or three places.
    QList<OptionChoice> choices{{"(自動判別)", std::numeric_limits<int>::max()}, {"整数", 0}};
    for (int places = 1; places <= 6; ++places)
        choices << OptionChoice{QString("小数点 %1 桁").arg(places), places};
    for (int places = 1; places <= 6; ++places)
        choices << OptionChoice{QString("整数または小数点 %1 桁").arg(places), -places};
    return choices;
}

// Both directions of conversion share these texts, with the values 0, 1 and 2. Their usual value 2
// is the last one, which asks first.
constexpr const char* conversions = "自動変換しない|自動変換する|変換の確認をする";

// A new option needs its row at the same place as in the enum. One row too many or too few shifts
// all that follow, and they would read and write each other's settings.
QList<OptionInfo> rows() {
    // A key with a slash names its own section, as "Print/KanriTableUse" does. Rows with an empty
    // key belong to the open job instead: their function gives the field of JobOptions that holds
    // the value, while value() and store() below deal with the program's settings only. The 1 at
    // the end of SelectFileType and PicDustBin is what meaning() returns for a stored number that
    // has no button.
    QList<OptionInfo> rows{
        {AutoConvert, "AutoConvert", 1, Input,
         check("データ入力後に内容が要領・基準(案)に適合するように自動変換する(&A) (推奨)"), "自動変換"},
        {ConvertCurrentOff, "", 0, Input, check("現在開いているデータでは自動変換を行なわない(&C)"), "",
         [](JobOptions& job) -> int& { return job.flags.ConvertCurrentOff; }},
        {AutoConvertNoMessage, "AutoConvertNoMessage", 0, Input,
         check("自動変換したときのメッセージを表示しない(&V)")},
        {AutoTitleInput, "AutoTitleInput", 1, Input,
         check("写真取り込み時にファイル名を写真タイトルにする(&T)"), "写真タイトルと撮影年月日"},
        {AutoDateInput, "AutoDateInput", 1, Input, check("写真取り込み時に撮影年月日を記入する(&D)")},
        {AutoDateInputType, "AutoDateInputType", 1, Input,
         buttons("ファイル日付(&F)|&EXIF 情報|現在の日付(&N)")},
        {CorrespondFileDate, "CorrespondFileDate", 1, Input,
         check("写真ファイルの更新日を撮影年月日にあわせる(&O)")},
        {CorrespondExifDate, "CorrespondExifDate", 0, Input,
         check("EXIF 情報の日付を撮影年月日にあわせる (H18.1より前の基準(案)のみ有効) (&P)")},
        {SelectMaster, "SelectMaster", 0, Input, buttons("上書き(&U)|挿入(&I)"),
         "一覧から選んだ言葉の記入方法"},
        {PlaceInputType, "PlaceInputType", 0, Input, buttons("測点一覧(&S)|マスター(&M)"),
         "撮影箇所の入力候補"},
        {PicInfoMoveKeyboard, "PicInfoMoveKeyboard", 0, Input,
         buttons("[Ctrl]+[Fn]|[Shift]+[Fn]|[Shift]+[Ctrl]+[Fn]"),
         "写真情報の移動に使用するショートカットキーの設定(&K)"},

        {ShowFirstKoji, "ShowFirstKoji", 0, View, check("起動時に前回使用した工事データをすぐに開く(&Q)"),
         "起動時"},
        {ShowFirstOpen, "ShowFirstOpen", 1, View, check("起動時に「工事選択」ダイアログを表示する(&K)")},
        {ColorCheck, "ColorCheck", 1, View, check("起動時に画面の色数をチェックする(&G)")},
        {NodeOpen, "NodeOpen", 1, View, check("工事を開いたときに工種区分フォルダを展開する(&O)"),
         "フォルダ"},
        {NodeOpenLevel, "NodeOpenLevel", 3, View,
         list("_ まで", numbered("写真大分類|写真区分|工種|種別|細別", 1))},
        {FolderColor, "FolderColor", 1, View, check("工種区分フォルダを色分けする(&P) (再起動が必要)")},
        {ThumbnailInfo1, "ThumbnailInfo1", 10, View, photoItem("表示項目 &1: _"), "サムネイル"},
        {ThumbnailInfo2, "ThumbnailInfo2", 11, View, photoItem("表示項目 &2: _")},
        {ThumbnailInfo3, "ThumbnailInfo3", 0, View, photoItem("表示項目 &3: _")},

        {SelectFileType, "SelectFileType", 0, PicImport,
         buttons("Windows 標準のコモンダイアログ(&C)|旧スタイル(&K)"), "写真ファイルを選択するダイアログ",
         nullptr, 1},

        {KanriValueStyle, "KanriValueStyle", 2, Kanri,
         buttons("項目 = 設計 ( 実測 )|項目 = ( 設計 ) 実測|項目 = 実測 ( 設計 )|項目 = ( 実測 ) 設計"),
         "表を文字にするときの形式"},
        {KanriValuePlace, "KanriValuePlace", -3, Kanri, list("設計値と実測値の桁数(&D): _", decimals())},
        {KanriColTitle, "KanriColTitle", 0, Kanri,
         check("変換内容に列タイトル (項目名, 設計値, 実測値) を含める(&C)")},
        {KanriNoParentheses, "KanriNoParentheses", 0, Kanri, check("設計値または実測値に括弧を付けない(&B)")},
        {GridToRtf, "GridToRtf", 2, Kanri, list("表 → 文字(&G): _", numbered(conversions)),
         "写真やタブを切り替えたときの変換"},
        {RtfToGrid, "RtfToGrid", 2, Kanri,
         list("文字 → 表(&T): _", numbered(conversions),
              "※コピー元にデータがあって、コピー先にデータがない場合に自動変換が行われます。\n"
              "　変換は写真情報ダイアログのツールバーからも行えます。")},
        {KanriTableUse, "Print/KanriTableUse", 1, Kanri,
         check("施工管理値の文字が入力されていない場合は表の内容を印刷する(&P)"), "印刷と提出データ"},
        {KanriTableUseXML, "KanriTableUseXML", 1, Kanri,
         check("施工管理値の文字が入力されていない場合は表の内容を提出データに記入する(&X)")},

        {DrawFolder,
         "DrawFolder",
         0,
         Figure,
         {.kind = OptionControl::Folder, .caption = "データフォルダ(&D): _"},
         "豆図集"},
        {DraFileType, "DraFileType", 0, Figure,
         buttons("&JPEG 形式に変換|&TIFF(G4) 形式に変換|読み込む際に選択(&S)"),
         "JPEG、TIFF(G4) 以外の白黒の図面ファイル"},

        {PageListInfo1, "PageListInfo1", 10, Album, photoItem("表示項目(&D): _"), "ページ一覧"},

        {LayoutID, "LayoutID", 3, Layout},
        {LayoutName, "LayoutName", 0, Layout},

        {BackupAuto, "BackupAuto", 0, Backup, check("自動的にバックアップを作成する(&B)"),
         "バックアップの自動作成"},
        {BackupCurrentOff, "", 0, Backup, check("現在開いているデータでは自動バックアップを行なわない(&C)"),
         "", [](JobOptions& job) -> int& { return job.flags.BackupCurrentOff; }},
        {BackupInterval, "BackupInterval", 20, Backup, number("_ 分ごとに行なう(&N)", 1, 120, 5)},
        {.option = BackupFolder,
         .key = "BackupFolder",
         .usual = 0,
         .page = Backup,
         .control = {.kind = OptionControl::Folder,
                     .caption = "作成先(&F): _",
                     .note = "※開いている工事のデータベースと、写真や図のファイルの複製を作成します。"
                             "別のディスクを選んでおくと、ディスクの故障に備えられます。"},
         .heading = "バックアップの作成先",
         .usualText = mdlLX6App::GetAppPath},

        {MailToMessage, "MailToMessage", 1, Mail,
         check("添付するファイルが次のサイズ以上になる場合にはメッセージを表示する(&M)"), "写真のメール送信"},
        {MailToAttach, "MailToAttach", 500, Mail, number("_ KB 以上(&U)", 5, 9999, 50)},
        {MailToAddress, "MailToAddress", 1, Mail, check("発注者-担当者をメール送信の標準の宛先にする(&T)")},

        {AutoCompact, "", 1, Maintenance, check("閉じるときにデータの最適化/修復を行なう(&M)"),
         "データの最適化/修復", [](JobOptions& job) -> int& { return job.data.AutoCompact; }},
        {AutoCompactValue, "", 10, Maintenance, number("間隔(&S): _ 回ごとに行なう", 1, 99, 1), "",
         [](JobOptions& job) -> int& { return job.data.AutoCompactValue; }},
        {MainteAutoBackupDB, "MainteAutoBackupDB", 1, Maintenance,
         check(
             "Lumidexデータのバックアップを行なう(&B)",
             "※閉じるときの最適化/修復とあわせて、Lumidexで編集した工事情報や写真情報が保存されているデータの"
             "バックアップを行ないます。（写真や参考図の画像データは含まれません）")},
        {PicDustBin, "PicDustBin", 0, Maintenance,
         buttons("Windowsのごみ箱に移動する(&W)  ※データがローカルに無い場合は完全に削除されます|"
                 "完全に削除する(&K)"),
         "ごみ箱フォルダ内の写真を削除する時の処理", nullptr, 1},
    };
    // These ten rows stand here because their options follow at this place in the enum, with
    // consecutive numbers from TooltipInfo1.
    for (int line = 1; line <= 10; ++line) {
        static constexpr int usual[] = {10, 11, 12};
        // The tenth line has its access key on the 0, as the 1 belongs to the first.
        const QString name = line < 10 ? QString("&%1").arg(line) : QString("1&0");
        rows << OptionInfo{Option(int(TooltipInfo1) + line - 1), QString("TooltipInfo%1").arg(line),
                           line <= 3 ? usual[line - 1] : 0, Popup,
                           photoItem(QString("表示項目 %1: _").arg(name))};
    }
    // Added after the loop to keep to the order of the enum.
    rows << QList<OptionInfo>{
        {TooltipInfoMark, "TooltipInfoMark", 1, Popup, check("マークの説明を表示する(&M)")},

        {StylePhotoAlign, "Print/StylePhotoAlign", 0, PhotoPlacing,
         list("写真の位置(&P): _",
              numbered("枠内の上左揃え|枠内の上中央揃え|枠内の上右揃え|枠内の中央左揃え|"
                       "枠内の中央中揃え|枠内の中央右揃え|枠内の下左揃え|枠内の下中央揃え|"
                       "枠内の下右揃え"))},
        {StyleCommentPos, "Print/StyleCommentPos", 0, PhotoPlacing,
         list("コメントの位置(&T): _", numbered("用紙の左|用紙の右"))},
        {StyleMirror, "Print/StyleMirror", 0, PhotoPlacing,
         check("偶数ページのレイアウトを左右反転する(&M)")},
        {StyleMirrorAlign, "Print/StyleMirrorAlign", 1, PhotoPlacing,
         check("偶数ページを反転するときに写真位置も反転する(&O)")},
        {LayoutModify, "LayoutModify", 1, Elsewhere, check("後ろのページも変更する(&C)")},

        {ThumbnailDrawType, "ThumbnailDrawType", 0, Elsewhere, check("")},
        {PicToolBarShow, "PicToolBarShow", 1, Elsewhere, check("")},
    };
    return rows;
}

// "Print/StyleMirror" lies in the section Print under the name StyleMirror, "AutoConvert" in
// Options under its whole key.
QString sectionOf(const OptionInfo& info) {
    return info.key.contains(u'/') ? info.key.section(u'/', 0, 0) : QString("Options");
}

QString nameOf(const OptionInfo& info) {
    // The last part, which is the whole key when it has no slash.
    return info.key.section(u'/', -1);
}

bool write(const OptionInfo& info, const QVariant& value) {
    return basRegCtrlEx::SaveAppSetting(sectionOf(info), nameOf(info), value) != 0;
}

} // namespace

// Built at the first call and kept until the program ends, so references to its rows stay valid.
const QList<OptionInfo>& Options::all() {
    static const QList<OptionInfo> table = rows();
    return table;
}

const OptionInfo& Options::info(Option option) {
    // The number of the option is used as the index without a check, which is why rows() must
    // follow the enum.
    return all()[int(option)];
}

QList<OptionInfo> Options::ofPage(OptionPage page) {
    QList<OptionInfo> found;
    // The rows keep the order of the table, so one without a heading still follows the row that
    // has it.
    std::ranges::copy_if(all(), std::back_inserter(found),
                         [=](const OptionInfo& info) { return info.page == page; });
    return found;
}

// Makes a stored number usable for its control. Any number but 0 turns a switch on, so -1 becomes
// 1. A number without a button becomes the row's substitute: 5 for SelectFileType gives 1. Lists
// and number fields get what is stored, even outside their choices or limits.
int Options::meaning(const OptionInfo& info, int stored) {
    const OptionControl& control = info.control;
    if (control.kind == OptionControl::Switch) return stored != 0;
    if (control.kind != OptionControl::Buttons) return stored;
    const bool isKnown =
        std::ranges::find(control.choices, stored, &OptionChoice::value) != control.choices.end();
    return isKnown ? stored : info.unknown;
}

int Options::value(Option option) {
    const OptionInfo& row = info(option);
    // The usual value goes along for a setting that isn't stored yet.
    return meaning(row, basRegCtrlEx::GetAppSettingLong(sectionOf(row), nameOf(row), row.usual));
}

bool Options::isOn(Option option) {
    return value(option) != 0;
}

QString Options::text(Option option) {
    const OptionInfo& row = info(option);
    const QString stored = basRegCtrlEx::GetAppSettingText(sectionOf(row), nameOf(row));
    // An empty text counts as not stored. For BackupFolder the program's data path takes its
    // place, so an empty folder can't be chosen there.
    return stored.isEmpty() && row.usualText ? row.usualText() : stored;
}

// True when the value is in place, whether or not it had to be written.
bool Options::store(Option option, int value) {
    const OptionInfo& row = info(option);
    // Compared as stored, not by its meaning: a switch stored as -1 is written anew as 1. A value
    // that equals the usual one isn't written while nothing is stored, so such a user follows a
    // later change of the usual value.
    const int stored = basRegCtrlEx::GetAppSettingLong(sectionOf(row), nameOf(row), row.usual);
    return stored == value || write(row, value);
}

bool Options::store(Option option, const QString& text) {
    // The comparison includes the usual text, so choosing the usual folder while none is stored
    // writes nothing. The parameter hides the function of the same name, hence the qualified call.
    return Options::text(option) == text || write(info(option), text);
}
