// Items as pictures in cells of one size, flowing in rows: a picture, up to three caption lines below it, and
// marks in the corner. Made for ten thousand photos: nothing is kept for an item but its id, the rest is
// asked for when the item comes into view.
#pragma once

#include <QAbstractScrollArea>
#include <QList>
#include <QMimeData>
#include <QPixmap>
#include <QSet>
#include <QStringList>

#include <functional>

class PictureLoader;

class ThumbnailGrid : public QAbstractScrollArea {
    Q_OBJECT

public:
    struct Label {
        QStringList caption;  // at most three lines are shown
        QList<QPixmap> marks; // in the top left corner, from left to right
    };

    explicit ThumbnailGrid(QWidget* parent = nullptr);
    ~ThumbnailGrid() override;

    // The items in their order; no id twice. Those that stay keep their pictures and their selection.
    void setItems(const QList<qint64>& ids);
    const QList<qint64>& items() const;
    int indexOf(qint64 id) const; // -1 when it isn't there

    // Caption and marks of the item with this index; called whenever its cell is painted.
    void setLabelSource(std::function<Label(int index)> source);
    void refresh(int index = -1); // paints an item again, or all in view
    // Where the pictures come from: give it a source. forget() there before a photo's file changes.
    PictureLoader* pictures() const;

    void setCellSize(const QSize& size);
    QSize cellSize() const;
    int columnCount() const; // at least 1
    int rowCount() const;

    // Selection, in the order in which items were selected
    QList<qint64> selection() const;
    void setSelection(const QList<qint64>& ids);
    void selectAll();
    bool isSelected(qint64 id) const;
    int currentIndex() const;        // the item with the keyboard's frame; -1 when there is none
    void setCurrentIndex(int index); // selects it alone and brings it into view

    QRect itemRect(int index) const;          // in the viewport's coordinates
    int itemAt(const QPoint& position) const; // -1 beside the items
    void ensureVisible(int index);
    int firstVisible() const; // -1 when there are no items
    int lastVisible() const;

    // Where dropped items would go: a frame around the item, or a bar before or after it.
    enum class DropMark { None, Frame, Before, After };
    struct Drop {
        const QMimeData* data;
        int index;                                // the item under the pointer; -1 beside the items
        bool own;                                 // dragged out of this grid
        Qt::DropAction action = Qt::IgnoreAction; // set it to accept
        DropMark mark = DropMark::None;
    };

signals:
    // A handler that accepts the event has dealt with the key; else the grid does what it does.
    void keyPressing(QKeyEvent* event);
    void selectionChanged();
    void currentChanged(int index);
    void activated(int index);                       // double click or Enter
    void hovered(int index, const QPoint& position); // the pointer moved; -1 beside the items
    void scrolled();
    void focusChanged(bool hasFocus);
    void layoutChanged(); // another number of columns

    // The user drags the selection: fill the data to let it go. "actions" is Move at first.
    void dragStarting(QMimeData* data, Qt::DropActions& actions);
    void dragEnded(Qt::DropAction action);
    void dragOver(ThumbnailGrid::Drop& drop); // setAcceptDrops(true) turns dropping on
    void dropped(const ThumbnailGrid::Drop& drop);
};
