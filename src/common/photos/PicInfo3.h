// A photo with everything that a job keeps of it, as plain values.
#pragma once

#include "CFont.h"
#include "KeyedList.h"

#include <memory>

// A reference drawing. Its number within the photo is its place in the list, from 1.
struct PicInfo3Dra {
    QString DraFileName; // in PHOTO/DRA
    QString DraFileNameJP;
    QString DraFileTitle;
    QString DraFileTitleRTF;
    QString DraFileMIME;
    QString DraFileNote;
    int DraFilePrint1 = 0;
    int DraFilePrint2 = 0;
    int DraFilePrint3 = 0;
    QString DraFullFileName;
};

// A row of the table of management values.
struct PicInfo3KanriRow {
    QString Komoku;  // item
    QString Sekkei;  // design value
    QString Jissoku; // measured value
    bool operator==(const PicInfo3KanriRow&) const = default;
};

// The table with the fonts of its columns.
struct KanriTable {
    QList<PicInfo3KanriRow> KanriRows;
    CFont FontKomoku;
    CFont FontSekkei;
    CFont FontJissoku;
    bool operator==(const KanriTable&) const = default;
};

// What a photo's record holds of the folder that it lies in.
struct PhotoPlace {
    int FolderID = 0;
    int FolderID1 = 0; // as stored; the folder that classifies the photo is GetClassFolderID
    int FolderID2 = 0;
    int FolderLevel = 0;                                 // what stands in the names below it was typed
    QString Folder1, Folder2, Folder3, Folder4, Folder5; // names of the folders of levels 1 to 5
    QString Folder1RTF, Folder2RTF, Folder3RTF, Folder4RTF, Folder5RTF;
    QString FolderNote; // the names of those below
};

// Notes hold lines that CR LF separates. Full names are empty where the photo has no such file; they are
// spelled as stored (Paths::resolve finds the file whatever its letter case).
struct PicInfo3 : KanriTable, PhotoPlace {
    QString Key; // in a PicInfo3s
    int picid = 0;
    QString SerialNo;
    QString PicFileName; // in PHOTO/PIC
    QString PicFileNameJP;
    QString PicFileOrg; // the name under which the file was taken in
    int PicFileSize = 0;
    int PicFileWidth = 0;
    int PicFileHeight = 0;
    int PicFileRotate = 0; // quarter turns, clockwise
    QString MediaNo;
    QString PicFileMIME;
    QString PicFileNote;
    QString Folder6, Folder7, Folder8, Folder9, Folder10; // jobs keep these as the folder note
    int ViewNo = 0;                                       // place within the folder, from 1
    QString PicFileTitle;
    QString PicFileTitleRTF;
    QString FigFileName;  // in PHOTO/FIG
    int FigFileFlags = 0; // the small figure: 1 the figure file, 2 to 4 drawings 1 to 3
    QString Place;
    QString PlaceRTF;
    QString ShootDate;    // yyyymmdd
    QString KeyFlags;     // "1" for a representative photo
    QString PresentFlags; // "1" for one that is submitted at a given frequency
    QString KanriText;
    QString KanriTextRTF;
    int KanriGridID = 0;
    QString StateNote;
    QString ContractorNote;
    QString OldFlag;
    QString OldFilmNo;
    QString OldKomaNo;
    QString OldOrderNote;
    int FlagsInputChk = 0;
    int FlagsPrint1 = 1; // in albums
    int FlagsPrint2 = 1; // on thumbnail sheets
    int FlagsPrint3 = 1;
    int FlagsXMLExport = 1; // goes into the delivery data
    QString ShootNote;
    QString KanriNote;
    QString PicInfoNote;
    QString PicFullFileName;
    QString FigFullFileName;
    QList<PicInfo3Dra> DraFiles;
};

// Photos that are looked up by a key, as the checks of delivery media do. Elsewhere a QList serves.
class PicInfo3s {
public:
    using Record = std::shared_ptr<PicInfo3>;

    // Under its own key, or its id and "K". Nothing when the key is taken.
    Record Add(PicInfo3 photo) {
        if (photo.Key.isEmpty()) photo.Key = QString::number(photo.picid) + u'K';
        const auto record = std::make_shared<PicInfo3>(std::move(photo));
        return m_photos.add(record, record->Key) ? record : nullptr;
    }
    // Nothing for an empty key and for one that is taken.
    Record AddNew(const QString& key) {
        if (key.isEmpty()) return {};
        PicInfo3 photo;
        photo.Key = key;
        return Add(std::move(photo));
    }
    Record Item(const ItemRef& item) const {
        const Record* found = m_photos.find(item);
        return found ? *found : nullptr;
    }
    int Count() const { return m_photos.count(); }
    void Remove(const ItemRef& item) { m_photos.remove(item); }
    void Clear() { m_photos.clear(); }

    auto begin() const { return m_photos.begin(); }
    auto end() const { return m_photos.end(); }

private:
    KeyedList<Record> m_photos;
};
