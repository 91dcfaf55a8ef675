// Which column of tPicInfo holds which member of a photo's record: for reading and writing alike.
#pragma once

#include "PhotoItems.h"
#include "PicInfo3.h"

namespace PhotoColumns {

// Whether a photo takes the value along when it is copied, or gets a new one.
enum class Copied { Yes, No };

// Ties a column to a pointer to member, so that one loop can handle all fields of a type by
// photo.*field.member.
template <typename Value>
struct Field {
    const char* column;
    Value PicInfo3::*member;
    // An entry that says nothing is taken along, so a new column that belongs to the single photo
    // has to say No.
    Copied copied = Copied::Yes;
};

// PicInfoID must stay first: PicInfoReader selects the columns in this order and finds the record
// by column 0. Values are read by position, so the order of the others is free. Those marked No
// tell which photo it is, where it lies, what its file is like and which table of values it has.
inline constexpr Field<int> numbers[] = {
    {"PicInfoID", &PicInfo3::picid, Copied::No},
    {"FolderID", &PicInfo3::FolderID, Copied::No},
    {"FolderID1", &PicInfo3::FolderID1, Copied::No},
    {"FolderID2", &PicInfo3::FolderID2, Copied::No},
    {"ViewNo", &PicInfo3::ViewNo, Copied::No},
    {"FigFileFlags", &PicInfo3::FigFileFlags, Copied::No},
    {"PicFileRotate", &PicInfo3::PicFileRotate},
    {"PicFileSize", &PicInfo3::PicFileSize, Copied::No},
    {"PicFileWidth", &PicInfo3::PicFileWidth, Copied::No},
    {"PicFileHeight", &PicInfo3::PicFileHeight, Copied::No},
    {"ManagedTableID", &PicInfo3::KanriGridID, Copied::No},
    {"FlagsInputChk", &PicInfo3::FlagsInputChk},
    {"FlagsPrint1", &PicInfo3::FlagsPrint1},
    {"FlagsPrint2", &PicInfo3::FlagsPrint2},
    {"FlagsPrint3", &PicInfo3::FlagsPrint3},
    {"FlagsXMLExport", &PicInfo3::FlagsXMLExport},
};

// PicInfoReader selects these directly after the numbers. Column and member names can differ, as
// with ManagedVal and KanriText. The names of the five class folders and their rich texts are not
// copied, because they depend on the folder that a photo lies in; PhotoFolders::ColumnsOf supplies
// them.
inline constexpr Field<QString> texts[] = {
    {"KeyFlags", &PicInfo3::KeyFlags},
    {"PresentFlags", &PicInfo3::PresentFlags, Copied::No},
    {"SerialNo", &PicInfo3::SerialNo, Copied::No},
    {"PicFileName", &PicInfo3::PicFileName, Copied::No},
    {"PicFileNameJP", &PicInfo3::PicFileNameJP},
    {"PicFileOrg", &PicInfo3::PicFileOrg},
    {"PicFileMIME", &PicInfo3::PicFileMIME, Copied::No},
    {"MediaNo", &PicInfo3::MediaNo},
    {"FigFileName", &PicInfo3::FigFileName, Copied::No},
    {"ShootDate", &PicInfo3::ShootDate},
    {"OldFlag", &PicInfo3::OldFlag},
    {"OldFilmNo", &PicInfo3::OldFilmNo},
    {"OldKomaNo", &PicInfo3::OldKomaNo},
    {"Folder1", &PicInfo3::Folder1, Copied::No},
    {"Folder2", &PicInfo3::Folder2, Copied::No},
    {"Folder3", &PicInfo3::Folder3, Copied::No},
    {"Folder4", &PicInfo3::Folder4, Copied::No},
    {"Folder5", &PicInfo3::Folder5, Copied::No},
    {"PicFileTitle", &PicInfo3::PicFileTitle},
    {"Place", &PicInfo3::Place},
    {"ManagedVal", &PicInfo3::KanriText},
    {"PicFileNote", &PicInfo3::PicFileNote},
    {"StateNote", &PicInfo3::StateNote},
    {"ContractorNote", &PicInfo3::ContractorNote},
    {"OldOrderNote", &PicInfo3::OldOrderNote},
    {"Folder1RTF", &PicInfo3::Folder1RTF, Copied::No},
    {"Folder2RTF", &PicInfo3::Folder2RTF, Copied::No},
    {"Folder3RTF", &PicInfo3::Folder3RTF, Copied::No},
    {"Folder4RTF", &PicInfo3::Folder4RTF, Copied::No},
    {"Folder5RTF", &PicInfo3::Folder5RTF, Copied::No},
    {"PicFileTitleRTF", &PicInfo3::PicFileTitleRTF},
    {"PlaceRTF", &PicInfo3::PlaceRTF},
    {"ManagedValRTF", &PicInfo3::KanriTextRTF},
};

// Notes hold one row a line.
struct Note {
    // The lines lie in a table of their own, linked by PicInfoID and put in order by ViewNo, and
    // are joined into the one member when read.
    const char* table;
    QString PicInfo3::*member;
};
// Kept out of the copied notes because its text follows from the folder:
// PhotoFolders::WriteFolderNote makes it from the folder names.
inline constexpr Note folderNote = {"tPicInfoFolderNote", &PicInfo3::FolderNote};
inline constexpr Note copiedNotes[] = {
    {"tPicInfoShootNote", &PicInfo3::ShootNote},
    {"tPicInfoManageNote", &PicInfo3::KanriNote},
    {"tPicInfoNote", &PicInfo3::PicInfoNote},
};

// What the record holds of an item, as text. Nothing for the items of drawings.
QString textOf(const PicInfo3& photo, PhotoItem item);

} // namespace PhotoColumns
