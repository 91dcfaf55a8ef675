// LXPRTSY8: albums, thumbnail sheets and covers of a job on paper.
#pragma once

#include <QObject>
#include <QString>

class QWidget;

namespace LXPRTSY8 {

// Each but the last has a printer and a paper of its own in every job.
enum class JobKind { Album = 1, Thumbnails, Cover, EditedAlbum }; // the last one: while its editor is open

// Whose photos a thumbnail sheet shows.
enum class Photos { OfAlbum, OfFolder, OfFolderTree };

class Print : public QObject {
    Q_OBJECT

public:
    QString DataFile; // the job's database, which the caller has closed

    // Each returns when the user is done.
    // True when he changed the page setup.
    virtual bool ShowPageSet(QWidget* owner, JobKind kind) = 0;
    // Prints an album without a preview. True when the user had it printed.
    virtual bool ShowPrintDlg(QWidget* owner, int album) = 0;
    // An album by its id; photos by the id of their album or folder; a cover needs none.
    virtual void ShowPreview(QWidget* owner, JobKind kind, int id = 0, Photos photos = Photos::OfAlbum) = 0;
};

} // namespace LXPRTSY8
