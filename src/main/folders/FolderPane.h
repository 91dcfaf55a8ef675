// The folder tree of the open job with its buttons. It shows folders and says which one the user chose; what
// is done with folders stands in FolderActions.
#pragma once

#include "Deferred.h"

#include <QWidget>

class FolderTree;
class JobSession;
class QAction;
class QMimeData;
class TreeNode;
struct MainState;

class FolderPane : public QWidget {
    Q_OBJECT

public:
    explicit FolderPane(JobSession& session, QWidget* parent = nullptr);

    FolderTree* tvwFolder;

    // Two rows of small buttons above the tree.
    void setButtons(const QList<QAction*>& upper, const QList<QAction*>& lower);

    // A folder's id; 0 the import folder, -1 the dustbin, -2 the job itself.
    int currentFolder() const { return m_current; }
    void select(int folderId);
    void choose(); // the selected folder, at once: after a click it waits until that has been painted

    // What commands depend on, and the line that the status bar shows.
    void describe(MainState& state) const;
    QString photoCounts() const;

signals:
    void folderCopied(); // takes the place of photos that were copied before
    void folderChosen(int folderId);
    void countsChanged(); // of photos in the folders
    // Photos of the list were dropped on a folder, or files from outside.
    void photosDropped(const QList<int>& photoIds, int folderId);
    void filesDropped(const QStringList& files, int folderId);
    void contextMenuWanted(const QPoint& globalPosition);

private:
    void fill();
    void refresh();
    void refreshCounts();
    Qt::DropAction dropAction(const QMimeData* data, const TreeNode* node) const;
    void drop(const QMimeData* data, const TreeNode* node);
    void openDropMark();

    JobSession& m_session;
    int m_current;
    Deferred m_choose{[this] { choose(); }};
    Deferred m_count{[this] { refreshCounts(); }, 50};
    Deferred m_hover{[this] { openDropMark(); }, 2000};
};
