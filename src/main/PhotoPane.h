// The photo list of a folder: pictures, details or shooting data of its photos. It knows which photos stand
// in it, which are selected (in the order of selecting) and which is current; what is done with them stands
// in PhotoActions. The viewer program uses the same grids, not this pane.
#pragma once

#include <QList>
#include <QWidget>

class JobSession;

class PhotoPane : public QWidget {
    Q_OBJECT

public:
    // 1 one photo a screen, 2 to 6 split views, 7 thumbnails, 8 details, 9 shooting data.
    enum ViewMode { OnePhoto = 1, Thumbnails = 7, Details = 8, ShootingData = 9 };

    explicit PhotoPane(JobSession& session, QWidget* parent = nullptr);

    void showFolder(int folderId);
    void showPhotos(const QList<int>& photoIds); // what a search found
    int folder() const;

    int viewMode() const;
    void setViewMode(int mode);

    const QList<int>& photos() const;    // in their order
    const QList<int>& selection() const; // in the order of selecting
    int currentPhoto() const;            // 0: none
    void select(const QList<int>& photoIds);
    void selectAll();

signals:
    void selectionChanged();
    void viewModeChanged(int mode);
    void photoActivated(int photoId); // double click or Enter
    void filesDropped(const QStringList& files);
    // Photos of this list were dropped before one of them (0: at the end).
    void photosMoved(const QList<int>& photoIds, int beforePhotoId);
    void contextMenuWanted(const QPoint& globalPosition);
};
