// Asks which album the user wants to edit: that of a folder, with or without those below it, or one that is
// picked by hand. A folder's album is made when it is first wanted.
#pragma once

#include <QDialog>

class AlbumTable;
class ProjectDatabase;
class QPushButton;
class QRadioButton;

class frmSelectAlbumMode : public QDialog {
    Q_OBJECT

public:
    // "hasPhotos": there are photos that can be added to an album.
    frmSelectAlbumMode(ProjectDatabase& job, int folder, bool hasPhotos, QWidget* owner);

    int OpenAlbumID() const { return m_album; }      // 0: none
    bool AddPicture() const { return m_addsPhotos; } // to that album
    bool wantsAlbumList() const { return m_wantsList; }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    bool picksByHand() const;
    void updateCommands();
    void openChosen(bool addsPhotos);
    void openFolderAlbum();
    void finish(int album, bool addsPhotos);
    bool confirmsPhotos();

    ProjectDatabase& m_job;
    const int m_folder;
    const bool m_hasPhotos;
    int m_album = 0;
    bool m_addsPhotos = false;
    bool m_wantsList = false;

    QRadioButton* optAlbumFolder;
    QRadioButton* optAlbumAllFolder;
    QRadioButton* optAlbumOpen;
    AlbumTable* lvwList;
    QPushButton* cmdOpen;
};
