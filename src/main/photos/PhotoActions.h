// What the user does with the photos of the list: moving, ordering, turning, deleting, the dustbin.
#pragma once

#include <QList>

#include <functional>

class JobSession;
class PhotoCells;
class PhotoPane;
class QWidget;

class PhotoActions {
public:
    PhotoActions(JobSession& session, PhotoPane& pane, PhotoCells& cells, QWidget* owner);

    // False when it failed, which the user has been told, or when he keeps them where they are.
    bool moveTo(const QList<int>& photos, int folder, int before = 0);
    void moveToChosenFolder();
    void turn(int quarterTurns); // the selected photos, clockwise

    // In the detail view
    void moveByOne(int step); // the selected photos, up (-1) or down (1)
    void sort();

    // Items of the photo information, of many photos at once. The dialog begins with the selected photos or
    // with all of the folder.
    void changeInformation(bool ofFolder);

    // Photos go into the dustbin, and from there for good. In the detail view cells are cleared instead,
    // unless whole rows are selected.
    void deleteSelected(bool onlyClearsCells = false);
    void deleteFolder(int folder);
    void emptyDustbin();
    void restore(bool all);

private:
    void deleteForGood(const QList<int>& chosen);
    bool mayLoseTexts(const QList<int>& photos, int folder);
    void setOrder(const QList<int>& photos);
    // With the hourglass; false after a failure, which the user is told.
    bool change(const std::function<void()>& step);
    void announce(const QList<int>& folders);
    QString binNotice() const;
    QString albumNotice(const QList<int>& photos) const;
    QString lossNotice(const QList<int>& photos) const;

    JobSession& m_session;
    PhotoPane& m_pane;
    PhotoCells& m_cells;
    QWidget* m_owner;
};
