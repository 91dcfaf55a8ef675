// What the user changes in the cells of the detail view: typing, ticking, pasting, clearing, and the way
// back.
#pragma once

#include "ClipboardState.h"
#include "Deferred.h"
#include "JobSession.h"
#include "PhotoItems.h"

#include <QObject>
#include <QStringList>

#include <functional>
#include <optional>

class PhotoPane;
class PhotoTable;
class QMimeData;
class frmInputCalender;

class PhotoCells : public QObject {
    Q_OBJECT

public:
    PhotoCells(JobSession& session, PhotoPane& pane);

    // The selected cells as text; their rich texts are kept for a paste into this list.
    void copy(QMimeData& data);
    // A block fills a selection that is a multiple of it; else it goes in once, from the first cell on.
    // Photos that are selected as a whole take it in the columns from which it comes. A copied photo goes to
    // photos only, and leaves them their dates.
    void paste();
    bool canPaste(); // the clipboard holds text
    void clear();

    // Takes back what was changed last. Steps hold photos, not rows, so they outlast what others do; but not
    // that a photo leaves the list: nothing is undone out of sight. Nor do they outlast any other work of the
    // user: he would mean that.
    void undo();
    int undoCount() const { return int(m_steps.size()); }
    void forgetSteps();

signals:
    void undoChanged();

private:
    struct Cell {
        int photo;
        PhotoItem item;
        QString text;
        QString rtf;
        std::optional<QString> made = {}; // what the step left there: another text since isn't undone
        std::optional<QString> seen = {}; // what the user has typed over
    };
    using Cells = QList<Cell>;
    struct Block {
        bool arePhotos = false;  // as a whole
        QList<int> viewIds = {}; // of the list's columns; none: it comes from another program
        QList<QStringList> texts = {};
        QList<QStringList> rtfs = {};
    };

    Cell stored(int photo, PhotoItem item) const;
    QString valuesShown(const Cell& cell, const QString& text) const;
    bool change(const Cells& cells, QString* result = nullptr);
    bool store(int photo, PhotoItem item, QString& text, const QString& seen);
    QList<int> columnsFor(const Block& block, int firstRow) const;
    void remember(const Cells& step);
    void followNumbers(const QHash<int, int>& numbers);
    void followList();
    void dropSteps(const std::function<bool(int photo)>& isGone);
    void changed(const Cells& cells);
    void pickDate(int row, int column);

    JobSession& m_session;
    PhotoTable& m_table;
    QList<Cells> m_steps; // what was there before each change, the oldest first
    Block m_copied;
    ClipboardState m_clipboard;     // as it was then
    std::optional<bool> m_canPaste; // known until the clipboard changes: its owner may be slow to answer
    QList<int> m_changed;           // photos of which the others haven't heard yet
    Deferred m_announce;
    std::optional<JobSession::Command> m_typing; // what others do waits until the cell is finished
    int m_storing = 0;                           // the photo whose text is stored next
    frmInputCalender* m_calendar = nullptr;      // made when it is first shown
};
