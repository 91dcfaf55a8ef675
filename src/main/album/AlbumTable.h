// The albums of a job that are picked by hand, in a list: to choose one, and to make, rename and delete them.
// The dialog around it has a button for each command, and says which can be used now.
#pragma once

#include "CommandBars.h"
#include "ListView.h"

class ProjectDatabase;
class QPushButton;
struct AlbumInfo;

class AlbumTable : public ListView {
    Q_OBJECT

public:
    // With a first row for an album that is yet to be made, if wanted. The commands: OPEN, ADDOPEN, CREATE,
    // DELETE and RENAME; the dialog runs the first two.
    AlbumTable(ProjectDatabase& job, bool offersNew, QWidget* dialog);

    int album() const; // 0: none, or the one to be made
    bool isNew() const;
    int photoCount() const;
    // Asks for its name and makes it; 0 when the user thought better of it.
    int create();

    CommandBars* const commands;
    QPushButton* addButton(const QString& command, const QString& caption = {});

    // A name that no album has, after a text or the usual one.
    static QString freeName(const ProjectDatabase& job, const QString& base);
    // Asks for the name of a new album; empty when the user thought better of it.
    static QString askName(QWidget* owner, const QString& proposed);

signals:
    void chosen();                    // another row
    void run(const QString& command); // OPEN or ADDOPEN
    void created(int album);

protected:
    void contextMenuEvent(QContextMenuEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void show(QTreeWidgetItem* row, const AlbumInfo& album) const;
    QTreeWidgetItem* addAlbum(const AlbumInfo& album);
    void runCommand(const QString& command);
    void rename();
    void remove();

    ProjectDatabase& m_job;
    QWidget* m_dialog;
};
