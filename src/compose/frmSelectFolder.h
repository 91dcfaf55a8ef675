// Which folders of the two jobs come together: a tree for each, with a tick for every folder.
#pragma once

#include <QDialog>
#include <QSet>

class FolderTree;
class QLabel;

class frmSelectFolder : public QDialog {
    Q_OBJECT

public:
    explicit frmSelectFolder(QWidget* owner);

    // The job (0 or 1) whose folders are shown, as they are now. A job that is shown already keeps its ticks;
    // a folder that is new there has one, unless it lies below one without. A fixed job has them all, and the
    // user can't change that. Throws.
    void setJob(int number, const QString& file, bool isFixed);
    QSet<int> folders(int number) const; // those that are ticked
    // The others, without those below them.
    QStringList leftOut(int number) const;

private:
    struct Side {
        QString file;
        bool isFixed = false;
        QLabel* fixedMark = nullptr;
        FolderTree* tree = nullptr;
        QSet<int> known; // folders that were there the last time
    };
    static QSet<int> unticked(const Side& side);
    QWidget* buildSide(int number);

    Side m_sides[2];
};
