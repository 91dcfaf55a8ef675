// Which column of tPicInfo holds which member of a photo's record: for reading and writing alike.
#pragma once

#include "PhotoItems.h"
#include "PicInfo3.h"

namespace PhotoColumns {

// Whether a value is the photo's own, or tells of the folder that it lies in.
enum class Of { Photo, Folder };

// Ties a column to the member that holds its value, so that one loop over a list can read or write
// every field as photo.*field.member. The value's type decides the list: int stands in numbers,
// QString in texts.
template <typename Value>
struct Field {
    // Compared with the column of an item by textOf, with case, so both must be spelled alike.
    const char* column;
    Value PicInfo3::*member;
    Of of = Of::Photo;
};

// Column and member may have different names: ManagedTableID is held in KanriGridID. The folder's
// ids are marked as the folder's, while ViewNo counts as the photo's own.
inline constexpr Field<int> numbers[] = {
    {"PicInfoID", &PicInfo3::picid},
    {"FolderID", &PicInfo3::FolderID, Of::Folder},
    {"FolderID1", &PicInfo3::FolderID1, Of::Folder},
    {"FolderID2", &PicInfo3::FolderID2, Of::Folder},
    {"ViewNo", &PicInfo3::ViewNo},
    {"FigFileFlags", &PicInfo3::FigFileFlags},
    {"PicFileRotate", &PicInfo3::PicFileRotate},
    {"PicFileSize", &PicInfo3::PicFileSize},
    {"PicFileWidth", &PicInfo3::PicFileWidth},
    {"PicFileHeight", &PicInfo3::PicFileHeight},
    {"ManagedTableID", &PicInfo3::KanriGridID},
    {"FlagsInputChk", &PicInfo3::FlagsInputChk},
    {"FlagsPrint1", &PicInfo3::FlagsPrint1},
    {"FlagsPrint2", &PicInfo3::FlagsPrint2},
    {"FlagsPrint3", &PicInfo3::FlagsPrint3},
    {"FlagsXMLExport", &PicInfo3::FlagsXMLExport},
};

// ManagedVal and ManagedValRTF are held in KanriText and KanriTextRTF. An item without a note
// table is looked up here by its column, and a missing entry isn't caught there. Rich text twins
// of the folder's captions are marked Of::Folder like the captions themselves.
inline constexpr Field<QString> texts[] = {
    {"KeyFlags", &PicInfo3::KeyFlags},
    {"PresentFlags", &PicInfo3::PresentFlags},
    {"SerialNo", &PicInfo3::SerialNo},
    {"PicFileName", &PicInfo3::PicFileName},
    {"PicFileNameJP", &PicInfo3::PicFileNameJP},
    {"PicFileOrg", &PicInfo3::PicFileOrg},
    {"PicFileMIME", &PicInfo3::PicFileMIME},
    {"MediaNo", &PicInfo3::MediaNo},
    {"FigFileName", &PicInfo3::FigFileName},
    {"ShootDate", &PicInfo3::ShootDate},
    {"OldFlag", &PicInfo3::OldFlag},
    {"OldFilmNo", &PicInfo3::OldFilmNo},
    {"OldKomaNo", &PicInfo3::OldKomaNo},
    {"Folder1", &PicInfo3::Folder1, Of::Folder},
    {"Folder2", &PicInfo3::Folder2, Of::Folder},
    {"Folder3", &PicInfo3::Folder3, Of::Folder},
    {"Folder4", &PicInfo3::Folder4, Of::Folder},
    {"Folder5", &PicInfo3::Folder5, Of::Folder},
    {"PicFileTitle", &PicInfo3::PicFileTitle},
    {"Place", &PicInfo3::Place},
    {"ManagedVal", &PicInfo3::KanriText},
    {"PicFileNote", &PicInfo3::PicFileNote},
    {"StateNote", &PicInfo3::StateNote},
    {"ContractorNote", &PicInfo3::ContractorNote},
    {"OldOrderNote", &PicInfo3::OldOrderNote},
    {"Folder1RTF", &PicInfo3::Folder1RTF, Of::Folder},
    {"Folder2RTF", &PicInfo3::Folder2RTF, Of::Folder},
    {"Folder3RTF", &PicInfo3::Folder3RTF, Of::Folder},
    {"Folder4RTF", &PicInfo3::Folder4RTF, Of::Folder},
    {"Folder5RTF", &PicInfo3::Folder5RTF, Of::Folder},
    {"PicFileTitleRTF", &PicInfo3::PicFileTitleRTF},
    {"PlaceRTF", &PicInfo3::PlaceRTF},
    {"ManagedValRTF", &PicInfo3::KanriTextRTF},
};

// Captions, which albums print, and their twins as rich text.
struct Caption {
    // The item, its plain text and its rich text belong together.
    PhotoItem item;
    QString PicInfo3::*text;
    QString PicInfo3::*richText;
};
// Both members of each caption also stand in texts, which ties them to their columns; here they
// are only paired.
inline constexpr Caption captions[] = {
    {PhotoItem::Folder1, &PicInfo3::Folder1, &PicInfo3::Folder1RTF},
    {PhotoItem::Folder2, &PicInfo3::Folder2, &PicInfo3::Folder2RTF},
    {PhotoItem::Folder3, &PicInfo3::Folder3, &PicInfo3::Folder3RTF},
    {PhotoItem::Folder4, &PicInfo3::Folder4, &PicInfo3::Folder4RTF},
    {PhotoItem::Folder5, &PicInfo3::Folder5, &PicInfo3::Folder5RTF},
    {PhotoItem::PicFileTitle, &PicInfo3::PicFileTitle, &PicInfo3::PicFileTitleRTF},
    {PhotoItem::Place, &PicInfo3::Place, &PicInfo3::PlaceRTF},
    {PhotoItem::KanriText, &PicInfo3::KanriText, &PicInfo3::KanriTextRTF},
};

// Notes hold one row a line.
struct Note {
    // The table alone tells which note it is, as these members have no column of tPicInfo.
    const char* table;
    QString PicInfo3::*member;
};
// The folder's note has to stay first, because folderNote is taken by position.
inline constexpr Note notes[] = {
    {"tPicInfoFolderNote", &PicInfo3::FolderNote},
    {"tPicInfoShootNote", &PicInfo3::ShootNote},
    {"tPicInfoManageNote", &PicInfo3::KanriNote},
    {"tPicInfoNote", &PicInfo3::PicInfoNote},
};
// A copy of the first entry, for code that treats the folder's note apart from those of the photo.
inline constexpr Note folderNote = notes[0];

// What the record holds of an item, as text. Nothing for the items of drawings.
QString textOf(const PicInfo3& photo, PhotoItem item);

} // namespace PhotoColumns
