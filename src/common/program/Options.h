// What the user can choose, described once: where it is kept, what holds until he chooses, and how dialogs
// offer it. Whoever needs a choice asks here.
//
// A new option: its name in the enum, and its row in Options.cpp. It then stands in its dialog.
#pragma once

#include "JobSettings.h"

#include <QList>
#include <QString>

enum class Option {
    AutoConvert,
    ConvertCurrentOff,
    AutoConvertNoMessage,
    AutoTitleInput,
    AutoDateInput,
    AutoDateInputType,
    CorrespondFileDate,
    CorrespondExifDate,
    SelectMaster,
    PlaceInputType,
    PicInfoMoveKeyboard,

    ShowFirstKoji,
    ShowFirstOpen,
    ColorCheck,
    NodeOpen,
    NodeOpenLevel,
    FolderColor,
    ThumbnailInfo1,
    ThumbnailInfo2,
    ThumbnailInfo3,

    SelectFileType,

    KanriValueStyle,
    KanriValuePlace,
    KanriColTitle,
    KanriNoParentheses,
    GridToRtf,
    RtfToGrid,
    KanriTableUse,
    KanriTableUseXML,

    DrawFolder,
    DraFileType,

    PageListInfo1,

    LayoutID,
    LayoutName,

    BackupAuto,
    BackupCurrentOff,
    BackupInterval,
    BackupFolder,

    MailToMessage,
    MailToAttach,
    MailToAddress,

    AutoCompact,
    AutoCompactValue,
    MainteAutoBackupDB,
    PicDustBin,

    TooltipInfo1, // the others follow: ten in all
    TooltipInfo10 = TooltipInfo1 + 9,
    TooltipInfoMark,

    StylePhotoAlign,
    StyleCommentPos,
    StyleMirror,
    StyleMirrorAlign,
    LayoutModify,

    ThumbnailDrawType,
    PicToolBarShow,
};

// Where the user finds an option: on a page of the options dialog, or in a dialog of its own.
enum class OptionPage {
    Input,
    View,
    PicImport,
    Kanri,
    Figure,
    Album,
    Layout,
    Backup,
    Mail,
    Maintenance,
    Popup,
    PhotoPlacing,
    Elsewhere,
};

struct OptionChoice {
    QString text;
    int value;
};

struct OptionControl {
    enum Kind {
        None,    // the dialog has something of its own for it
        Switch,  // a check box; any number but 0 is on
        Buttons, // a few choices, all seen
        List,    // choices that drop down
        Number,
        Folder,
    };
    Kind kind = None;
    QString caption = {}; // the field stands in the place of "_"
    QList<OptionChoice> choices = {};
    int least = 0, most = 0, step = 1; // of a number
    QString note = {};                 // below it
};

// The settings records of the open job that hold options.
struct JobOptions {
    CurrentDataFlags flags;
    DataOptions data;
};

struct OptionInfo {
    Option option;
    QString key; // of the setting, with its section before a "/" unless that is "Options"
    int usual;   // until the user chooses, and after a reset; a text is empty then
    OptionPage page;
    OptionControl control = {};
    QString heading = {}; // starts a group
    // The option belongs to a job, which has it here.
    int& (*inJob)(JobOptions&) = nullptr;
    int unknown = 0;                  // the button that stands for all numbers without one
    QString (*usualText)() = nullptr; // in place of an empty one
};

namespace Options {

const OptionInfo& info(Option option);
const QList<OptionInfo>& all();
QList<OptionInfo> ofPage(OptionPage page);

int value(Option option);
bool isOn(Option option);
QString text(Option option);
// As a stored number is understood.
int meaning(const OptionInfo& info, int stored);

// False when it can't be kept. Nothing is written when it is stored already.
bool store(Option option, int value);
bool store(Option option, const QString& text);

} // namespace Options
