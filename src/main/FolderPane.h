// The folder tree of the open job with its buttons. It shows folders and says which one the user chose; what
// is done with folders stands in FolderActions.
#pragma once

#include <QWidget>

class JobSession;
class TreeView;

class FolderPane : public QWidget {
    Q_OBJECT

public:
    explicit FolderPane(JobSession& session, QWidget* parent = nullptr);

    TreeView* tvwFolder;

    // A folder's id; 0 the import folder, -1 the dustbin, -2 the job itself.
    int currentFolder() const;
    void select(int folderId);

signals:
    void folderChosen(int folderId);
    // Photos were dropped on a folder (moved, or copied with Ctrl), or files from outside.
    void photosDropped(const QList<int>& photoIds, int folderId, bool copy);
    void filesDropped(const QStringList& files, int folderId);
    void contextMenuWanted(const QPoint& globalPosition);
};
