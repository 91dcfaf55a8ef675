// What the user does with the folders of the open job.
#pragma once

#include "ClipboardState.h"
#include "FolderClipboard.h"
#include "JobFolders.h"

#include <QPoint>

class FolderPane;
class JobSession;
class QWidget;

class FolderActions {
public:
    FolderActions(JobSession& session, FolderPane& pane, QWidget* owner);

    void rename();
    std::optional<QPoint> renameAt; // where on the screen the question for a name stands
    void move(JobFolders::Direction direction);
    void expand(int depth); // 1: the job itself
    void collapse();

    void copy();
    bool canPaste() const; // into the selected folder
    // Asks where and how.
    void paste();

private:
    bool accepts(int folder, int level, int parent, QString& name) const;

    JobSession& m_session;
    FolderPane& m_pane;
    QWidget* m_owner;
    FolderClipboard m_clipboard; // until something else is copied, here or elsewhere
    ClipboardState m_system;     // as it was then
};
