// LXMSTED8: editors of the masters, which all jobs share: lists of words, names of folders, the
// classification file.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXMSTED8 {

// What ShowMaster edits.
enum Editor { JobWords = 1, PhotoWords = 2, ClassificationFile = 3, WorkTypes = 4, PhotoClasses = 5 };

// The lists of words: the editor that opens them, times 100, and the number that it knows them by.
enum class WordList {
    Rosen = JobWords * 100 + 1,
    KojiPlace,
    CompCode,
    CompName,
    Shisetsu,
    PicFileTitle = PhotoWords * 100 + 1,
    DraFileTitle,
    FolderNote,
    PicFileNote,
    DraFileNote,
    Place,
    ShootNote,
    ManagedNote,
    StateNote,
    ContractorNote,
    PicInfoNote,
    WordManaged = PhotoWords * 100 + 14,
    WordSokuten,
};

class CMasterEditor : public QObject {
    Q_OBJECT

public:
    bool Portal = false; // only the words of photos and the classification file may be edited
    QString TaikeiFile;  // the classification file, which an import replaces

    // The masters are opened for this library alone: everybody else closes them first. False when that fails,
    // and the user has been told.
    virtual bool OpenKojiInfo(const QString& fileName) = 0;
    virtual void CloseKojiInfo() = 0;
    virtual bool EditableKojiInfo() const = 0;
    virtual bool OpenPicInfo(const QString& fileName) = 0;
    virtual void ClosePicInfo() = 0;
    virtual bool EditablePicInfo() const = 0;
    virtual bool OpenFolder(const QString& fileName) = 0;
    virtual void CloseFolder() = 0;
    virtual bool EditableFolder() const = 0;

    // Shows an editor until the user closes it; nonzero when he kept his changes (for lists of words: when it
    // was shown). The parameter is the number of a list, the level of the work types (1 to 3) or of the photo
    // classes (1 or 2); the names lead to the entry that is selected first.
    virtual int ShowMaster(QWidget* owner, int MasterNo, int lParam = 0, const QString& sParam1 = {},
                           const QString& sParam2 = {}, const QString& sParam3 = {}) = 0;
    int ShowWords(QWidget* owner, WordList list) {
        return ShowMaster(owner, int(list) / 100, int(list) % 100);
    }
};

} // namespace LXMSTED8
