// Lets the user choose a folder of the open job as the place to which photos are moved.
#pragma once

#include <QDialog>

#include <optional>

class FolderTree;
class ProjectDatabase;

class frmSelFolder : public QDialog {
    Q_OBJECT

public:
    frmSelFolder(const ProjectDatabase& job, qsizetype photos, QWidget* owner = nullptr); // so many move

    bool Edit() const { return result() == Accepted; }
    QString FolderKey() const; // empty without a selection

    // The id of the chosen folder (0 the import folder, -1 the dustbin); nothing when the user cancels.
    static std::optional<int> choose(const ProjectDatabase& job, qsizetype photos, QWidget* owner);

private:
    FolderTree* tvwFolder;
};
