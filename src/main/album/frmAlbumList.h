// The job's albums that are picked by hand, to choose and to manage them.
#pragma once

#include <QDialog>

class AlbumTable;
class ProjectDatabase;

class frmAlbumList : public QDialog {
    Q_OBJECT

public:
    frmAlbumList(ProjectDatabase& job, QWidget* owner, bool addsPhotos = false);

    int OpenAlbumID() const { return m_album; } // 0: none

private:
    void updateCommands();

    AlbumTable* lvwList;
    int m_album = 0;
};
