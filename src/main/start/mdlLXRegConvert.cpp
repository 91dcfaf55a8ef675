/*
 * Copies settings from the registry entries of one earlier version into this one's.
 * ConvertOldSettings walks the table from its top and stops at the first version with a stored
 * path; takeRecent then hands over the recent entries, and takeSection copies the names that the
 * table gives for options and print. Reading goes through basRegCtrl with the version's key,
 * writing through basRegCtrlEx or mdlRecent without one. A name missing from the table is not
 * carried over.
 */
#include "mdlLXRegConvert.h"

#include "Failure.h"
#include "Paths.h"
#include "basRegCtrl.h"
#include "basRegCtrlEx.h"
#include "mdlRecent.h"

#include <QFileInfo>
#include <QStringList>

namespace {

// The settings that a version shares with this one.
struct Version {
    const char* key;
    QString options;
    QString print;
};

// Blanks keep the names apart, so page and margins end with one, while headers and mail begin with
// one. Without it two names would merge, such as PrintBlankPicHeaderPrint, and neither would be
// found. A text must stand above those built from it, as they are initialised in this order.
const QString page = "OffsetVert OffsetHorz MarginLeft MarginTop MarginRight MarginBottom StylePhotoAlign "
                     "StyleCommentPos ";
const QString margins = "StyleMirror StyleMirrorAlign ";
const QString headers =
    " HeaderPrint HeaderAlign HeaderFontName HeaderFontSize HeaderFontBold HeaderFontItalic "
    "HeaderFontUnderline "
    "HeaderFontStrikethru HeaderColor HeaderPos FooterPrint FooterAlign FooterFontName FooterFontSize "
    "FooterFontBold FooterFontItalic FooterFontUnderline FooterFontStrikethru FooterColor FooterPos "
    "PageBegin "
    "PageBeginCount PageTotal PageTotalCount";
const QString print6 =
    page + margins + "DoPrt PrtTitle TitleParagraph ShootDateFormat PrintBlankPic" + headers;

const QString input5 =
    "AutoConvertNoMessage AutoTitleInput AutoDateInput AutoDateInputType CorrespondFileDate "
    "CorrespondExifDate SelectMaster PlaceInputType PicInfoMoveKeyboard SelectFileType NodeOpen "
    "NodeOpenLevel ColorCheck FolderColor ThumbnailInfo1 ThumbnailInfo2 ThumbnailInfo3 ";
const QString mail = " MailToMessage MailToAttach MailToAddress";
const QString options6 =
    input5 +
    "KanriValueStyle KanriValuePlace KanriColTitle KanriNoParentheses GridToRtf RtfToGrid KanriTableUse "
    "KanriTableUseXML DrawFolder DraFileType AlbumMode AlbumDispMode AlbumBorderStyle AlbumBorderWidth "
    "AlbumBorderColor AlbumBorderStyleCmt AlbumBorderWidthCmt AlbumBorderColorCmt AlbumBorderStyleFig "
    "AlbumBorderWidthFig AlbumBorderColorFig AlbumRowInterval AlbumRuledStyle AlbumRuledWidth "
    "AlbumRuledColor" +
    mail;

// Newest first.
const Version versions[] = {
    {"Lumidex\\7.0",
     options6 + " TooltipInfo1 TooltipInfo2 TooltipInfo3 TooltipInfo4 TooltipInfo5 TooltipInfo6 TooltipInfo7 "
                "TooltipInfo8 TooltipInfo9 TooltipInfo10 ThumbnailDrawType",
     print6},
    {"Lumidex\\6.0", options6, print6},
    {"Lumidex\\5.0",
     input5 +
         "DrawFolder KanriValueStyle GridToRtf RtfToGrid DraFileType AlbumDispMode AlbumBorderStyle "
         "AlbumBorderWidth AlbumBorderColor" +
         mail,
     page + margins + "PrtTitle TitleParagraph KanriTableUse" + headers},
    {"Lumidex\\4.0",
     "AutoTitleInput SelectMaster PlaceInputType NodeOpen NodeOpenLevel ColorCheck FolderColor DrawFolder "
     "KanriValueStyle DraFileType" +
         mail,
     page + "PrtTitle KanriTableUse"},
};

} // namespace

// The newest entry is added last.
static void takeRecent(const Version& version, const QString& list, void (*add)(const QString&)) {
    constexpr int slotCount = 9;
    // With the list "File" this reads File9 first and File1 last, so File1 ends up as the newest
    // entry here.
    for (int number = slotCount; number >= 1; --number) {
        const QString stored =
            basRegCtrl::GetRegSetting(version.key, "Recent", list + QString::number(number));
        const QString path = Paths::resolve(Paths::toNative(stored));
        // The stored text is tested too, since an empty slot could still resolve to a path that
        // exists. An entry that fails doesn't keep the others from being added.
        if (!stored.isEmpty() && QFileInfo::exists(path)) attempt([&] { add(path); });
    }
}

static void takeSection(const Version& version, const QString& section, const QString& names) {
    for (const QString& name : names.split(u' ', Qt::SkipEmptyParts)) {
        const QString value = basRegCtrl::GetRegSetting(version.key, section, name);
        // An unset name stays unset here instead of being saved as an empty text.
        if (value.isEmpty()) continue;
        // A folder of the other system leads nowhere here.
        if (name == u"DrawFolder" && !QFileInfo(Paths::toNative(value)).isDir()) continue;
        // Versions 6 and 7 kept it among the options.
        basRegCtrlEx::SaveAppSetting(name == u"KanriTableUse" ? "Print" : section, name, value);
    }
}

void mdlLXRegConvert::ConvertOldSettings() {
    // Main stores this path right after the call, so a later start ends here and settings changed
    // since are not overwritten.
    if (!basRegCtrlEx::GetAppSettingText("Common", "Path").isEmpty()) return;
    for (const Version& version : versions) {
        if (basRegCtrl::GetRegSetting(version.key, "Common", "Path").isEmpty()) continue;
        takeRecent(version, "File", mdlRecent::AddRecentFile);
        takeRecent(version, "Folder", mdlRecent::AddRecentFolder);
        takeSection(version, "Options", version.options);
        takeSection(version, "Print", version.print);
        // Older versions further down are not merged in, even for names that this one lacks.
        return;
    }
}
