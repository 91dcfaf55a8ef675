// The tables and columns of a job database, as data.
#include "JobSchema.h"
#include "TableDefinition.h"

// One or more columns of a kind, their names separated by blanks.
template <typename Make>
static QList<Column> columns(const char* names, Make make) {
    QList<Column> list;
    // Parts of a list that goes over several lines are joined as they stand, so each part but the
    // last must end with a blank, or two names run together. A doubled blank would make a column
    // without a name, since split keeps empty parts.
    for (const QString& name : QString(names).split(' '))
        list << make(name);
    return list;
}

// One initial value holds for the whole call, so columns that start differently need calls of
// their own: numbers("ID") + numbers("DataType", 1) starts ID at 0 and DataType at 1.
static QList<Column> numbers(const char* names, int initial = 0) {
    return columns(names, [=](const QString& name) { return Column::Long(name, initial); });
}

// As with numbers, the initial value counts for the whole list. That is why Visible, which starts
// as true, stands apart from PageTop.
static QList<Column> flags(const char* names, bool initial = false) {
    return columns(names, [=](const QString& name) { return Column::YesNo(name, initial); });
}

static QList<Column> texts(const char* names) {
    return columns(names, [](const QString& name) { return Column::Text(name); });
}

// The rich texts, whose column names end in RTF, are of this kind, as are the notes.
static QList<Column> memos(const char* names) {
    return columns(names, [](const QString& name) { return Column::Memo(name); });
}

static QList<Column> reals(const char* names) {
    return columns(names, [](const QString& name) { return Column::Double(name); });
}

// For the dates of albums. Those of the works and the photos, such as KojiBegin and ShootDate, are
// kept as texts instead.
static QList<Column> dates(const char* names) {
    return columns(names, [](const QString& name) { return Column::Date(name); });
}

// Red, green and blue are equal here, so the value means the same whichever of them comes first.
static const int lightGrey = 0x999999;
// The frames in tSysLayout start with this darker one, those in tAlbumPics with the lighter.
static const int grey = 0x808080;

// The record of the works or the engagement, and the lists that belong to it.
static QList<Table> managementTables() {
    // An entry gives the name, the columns, the key and the column lists of the indexes, in this
    // order. tManageInfo has columns for works and for engagements side by side; DataType tells
    // which count, and it starts at 1, while chosenOrdererCode takes 2 for TECRIS. The four tables
    // with a RosenID are indexed by it and then by vno, so the rows of one RosenID can be read in
    // order without sorting.
    return {
        {"tManageRosen",
         numbers("ID") + texts("RosenCode Rosen RoadDivision KasenCode") + numbers("vno"),
         "ID",
         {}},
        {"tManageKasenCode",
         numbers("KasenCodeID RosenID") + texts("KasenCode") + numbers("vno"),
         "KasenCodeID",
         {"RosenID vno"}},
        {"tManageInfo",
         numbers("ID") + numbers("DataType", 1) +
             texts("KojiNendo KojiNo KojiName KojiRosen KojiPlace KojiBunya KojiGyoshu KojiBegin KojiEnd "
                   "CorinsVersion TecrisVersion GyomuNo GyomuCode GyomuName GyomuBegin GyomuEnd GyomuNaiyo "
                   "Land PlacePSn PlacePSm PlacePEn PlacePEm PlaceMSn PlaceMSm PlaceMEn PlaceMEm "
                   "PlaceDW PlaceDE PlaceDN PlaceDS ShisetsuName OrderCode OrderName1 OrderName2 OrderName3 "
                   "GyomuOrderCode GyomuOrderName OrderChargeName OrderChargeEmail CompCode CompName "
                   "NNOrderCode") +
             numbers("UseKKOrderCode") +
             texts("ContractPrice KKMLDR KojiTypeJS RsvGroupJS RsvProCodeJS DocFlagJS CountDrawingJS "
                   "CountReportJS RsvOrderNendoJS RsvKojiNameJS RsvRegNumJS RsvCompNameJS RsvShisetsuNameJS "
                   "RsvBeginDateJS RsvEndDateJS tmkkojifile") +
             memos("KojiNaiyo GyomuGaiyo OrderNote CompNote"),
         "ID",
         {}},
        {"tManageAddr", numbers("ID") + texts("AddrCode Addr") + numbers("vno"), "ID", {}},
        {"tManageKosyu", numbers("ID") + texts("Kosyu Koho") + numbers("vno"), "ID", {}},
        {"tManageReserve", numbers("ID") + memos("Reserve") + numbers("vno"), "ID", {}},
        {"tManageBunyaCode", numbers("ID") + texts("BunyaCode") + numbers("vno"), "ID", {}},
        {"tManageKeyword", numbers("ID") + texts("Keyword") + numbers("vno"), "ID", {}},
        {"tManageSoft",
         numbers("ID") + texts("SoftwareName SoftwareVersion SoftMakerName SoftMakerAddr SoftMakerTag") +
             numbers("vno"),
         "ID",
         {}},
        {"tManageLRCode",
         numbers("LRCodeID RosenID") + texts("LRCode") + numbers("vno"),
         "LRCodeID",
         {"RosenID vno"}},
        {"tManageSokuten",
         numbers("PlacePID RosenID") + texts("PlacePSn PlacePSm PlacePEn PlacePEm") + numbers("vno"),
         "PlacePID",
         {"RosenID vno"}},
        {"tManageKyorihyo",
         numbers("PlaceMID RosenID") + texts("PlaceMSn PlaceMSm PlaceMEn PlaceMEm") + numbers("vno"),
         "PlaceMID",
         {"RosenID vno"}},
    };
}

// For tables of notes that hang directly on a photo. tPicInfoDraNote is written out instead,
// because it needs DraViewNo as well. The index gives the notes of one photo in the order of
// ViewNo.
static Table noteTable(const char* name) {
    return {name, numbers("ID PicInfoID ViewNo") + memos("Note"), "ID", {"PicInfoID ViewNo"}};
}

// The photos and their folders.
static QList<Table> folderTables() {
    // FolderID2 is the number by which ProjectDatabase looks for photos whose folder the tree
    // lacks, and its index with ViewNo gives the photos of one folder in order. PicFileName and
    // FigFileName have indexes of their own because NamedFiles::has looks for single files by
    // them.
    return {
        // What lists and searches ask for stands first, the bulky rich texts last: a row is read from its
        // front.
        {"tPicInfo",
         numbers("PicInfoID FolderID FolderID1 FolderID2 ViewNo FlagsPickup FigFileFlags PicFileRotate "
                 "PicFileSize PicFileWidth PicFileHeight ManagedTableID FlagsInputChk FlagsBlank") +
             numbers("FlagsPrint1 FlagsPrint2 FlagsPrint3 FlagsXMLExport", 1) +
             texts("KeyFlags PresentFlags SerialNo PicFileName PicFileNameJP PicFileOrg PicFileMIME MediaNo "
                   "FigFileName ShootDate TmkLinkData BeforeFolderID1 BeforeFolderID2 "
                   "OldFlag OldFilmNo OldKomaNo Folder1 Folder2 Folder3 Folder4 Folder5 PicFileTitle Place") +
             memos("ManagedVal PicFileNote StateNote ContractorNote OldOrderNote "
                   "Folder1RTF Folder2RTF Folder3RTF Folder4RTF Folder5RTF PicFileTitleRTF PlaceRTF "
                   "ManagedValRTF"),
         "PicInfoID",
         // The first answers, without the bulky rows, whether folder ids differ and how many photos are
         // marked.
         {"FolderID FolderID1 FolderID2 KeyFlags", "FolderID2 ViewNo", "FlagsPickup", "PicFileName",
          "FigFileName", "ManagedTableID"}},
        {"tPicInfoFolder",
         numbers("FolderID ParentID Level") + texts("Namae") + numbers("ViewNo"),
         "FolderID",
         {"ParentID ViewNo"}},
    };
}

// What hangs on photos. Deleting, renumbering and merging go through these, by their column PicInfoID.
static QList<Table> tablesOfPhotos() {
    // photoTables hands out the names of exactly these, so a table added here is reached by
    // whatever goes through that list, and it must have a column PicInfoID. tAlbumPics and
    // tPicInfoHash have that column too but stand in other groups, so the list doesn't name them.
    return {
        {"tPicInfoDra",
         numbers("ID PicInfoID ViewNo DraFilePrint1 DraFilePrint2 DraFilePrint3") +
             texts("DraFileName DraFileNameJP DraFileTitle DraFileMIME") +
             memos("DraFileNote DraFileTitleRTF"),
         "ID",
         {"PicInfoID ViewNo", "DraFileName"}},
        {"tPicInfoDraNote",
         numbers("ID PicInfoID DraViewNo ViewNo") + memos("Note"),
         "ID",
         {"PicInfoID DraViewNo ViewNo"}},
        noteTable("tPicInfoFolderNote"),
        noteTable("tPicInfoShootNote"),
        noteTable("tPicInfoManageNote"),
        noteTable("tPicInfoNote"),
    };
}

// Software, changes, and the tables of management values, which photos may share.
static QList<Table> sharedTables() {
    // tPicInfoTable has no PicInfoID: a photo points to it by ManagedTableID, and its rows by
    // KanriID. So when one photo goes, that doesn't show that its table is free; other photos may
    // still name it, which the index on ManagedTableID can answer.
    return {
        {"tPicInfoSoft", numbers("ID") + texts("SoftMakerTag") + numbers("vno"), "ID", {}},
        {"tJobChange", numbers("ID Writer Kind Number"), "ID", {}}, // see JobChanges
        {"tPicInfoTable",
         numbers("ID") + texts("kmFontName skFontName jsFontName") +
             reals("kmFontSize skFontSize jsFontSize") +
             flags("kmBold kmItalic kmUnderline kmStrikethrough skBold skItalic skUnderline skStrikethrough "
                   "jsBold jsItalic jsUnderline jsStrikethrough") +
             numbers("kmForeColor skForeColor jsForeColor"),
         "ID",
         {}},
        {"tPicInfoTableRow", numbers("ID KanriID") + texts("Komoku Sekkei Jissoku"), "ID", {"KanriID"}},
    };
}

// Settings, stations, and the albums of older jobs.
static QList<Table> systemTables() {
    // There is no helper for blobs, so the one column is put into a list by hand for + to join it.
    // The order of the calls is the order of the columns, which is why a kind can turn up several
    // times in one table.
    return {
        {"tSYSINFO", numbers("ID") + texts("Major Minor UseAppName other") + numbers("PortalFile"), "ID", {}},
        {"tSYSOPTION",
         numbers("ID DataType") + QList{Column::Blob("DataSource")} + texts("Comments"),
         "ID",
         {"DataType"}},
        {"tSysSokuten",
         numbers("ID") + texts("Namae") + reals("AddLength") + numbers("ViewNo") + flags("DeleteCheck"),
         "ID",
         {}},
        {"tSysAlbumInfo",
         numbers("AlbumID") + texts("AlbumName") + dates("CreateDate AccessDate WriteDate") + numbers("vno"),
         "AlbumID",
         {}},
        {"tSysLayout",
         numbers("SysLayoutID FolderID Mode ViewNo LayoutID") + texts("LayoutName") + flags("PageTop") +
             numbers("PicInfoID SubID") + flags("Visible", true) + numbers("DispMode BorderStyle") +
             numbers("BorderWidth", 300) + numbers("BorderColor", grey),
         "SysLayoutID",
         {"FolderID Mode ViewNo"}},
    };
}

// The pages and slots of an album carry its AlbumID and are indexed by it, with PageNo or vno for
// the order; the second index of tAlbumPics finds the slots that show a given photo. The frames of
// picture, comment and figure start alike, with width 300 and light grey, while their styles start
// at 0.
static QList<Table> albumTables() {
    return {
        {"tAlbumInfo",
         numbers("AlbumID") + texts("AlbumName") + numbers("FolderID Mode ExtractFlag") +
             dates("CreateDate AccessDate WriteDate") + numbers("Enabled vno"),
         "AlbumID",
         {}},
        {"tAlbumPage",
         numbers("AlbumPageID AlbumID PageNo LayoutID") + texts("LayoutName") + numbers("BlankPage"),
         "AlbumPageID",
         {"AlbumID PageNo"}},
        {"tAlbumPics",
         numbers("AlbumPicID AlbumID PicInfoID vno SubID") + flags("Visible", true) + flags("PageTop") +
             numbers("CommentMode") + memos("CommentRTF") + numbers("DispMode") + numbers("BorderStyle") +
             numbers("BorderWidth", 300) + numbers("BorderColor", lightGrey) + numbers("CommentBorderStyle") +
             numbers("CommentBorderWidth", 300) + numbers("CommentBorderColor", lightGrey) +
             numbers("FigureBorderStyle") + numbers("FigureBorderWidth", 300) +
             numbers("FigureBorderColor", lightGrey) + numbers("RowInterval", 9000) +
             numbers("RuledStyle", -3) + numbers("RuledWidth", 300) + numbers("RuledColor", lightGrey),
         "AlbumPicID",
         {"AlbumID vno", "PicInfoID"}},
    };
}

// Nothing fills these two; that they are there tells the format of the file. So they come last.
static QList<Table> markerTables() {
    return {
        {"tSysOpenUsers", numbers("id") + texts("usepcname useusername other"), "id", {}},
        {"tPicInfoHash", numbers("id PicInfoID") + texts("HashValue"), "id", {"PicInfoID"}},
    };
}

const QList<Table>& JobSchema::tables() {
    // Built at the first call and kept until the program ends, so the reference that callers get
    // stays valid. A new group goes in before markerTables, which must remain at the end.
    static const QList<Table> list = managementTables() + folderTables() + tablesOfPhotos() + sharedTables() +
                                     systemTables() + albumTables() + markerTables();
    return list;
}

const QStringList& JobSchema::photoTables() {
    // Taken from the definitions rather than written out a second time, so the names can't fall
    // behind when a table is added there.
    static const QStringList names = [] {
        QStringList list;
        for (const Table& table : tablesOfPhotos())
            list << table.name;
        return list;
    }();
    return names;
}

const QList<Table>& JobSchema::viewerTables() {
    static const QList<Table> list = [] {
        // A copy, because the list that tables() keeps must not gain the columns below: whoever
        // takes the schema of a job from it would then count them in. The loop by reference
        // changes this copy alone.
        QList<Table> result = tables();
        for (Table& table : result) {
            // Added at the end, so the columns that both lists share keep their positions.
            if (table.name == "tPicInfo") table.columns += numbers("Viewflag") + flags("pickout");
            if (table.name == "tPicInfoFolder")
                table.columns += numbers("picnum picnumdaihyo picnumpresent picnum1 picnum2");
        }
        return result;
    }();
    return list;
}
