// Items as pictures in cells of one size, flowing in rows: a picture, up to three caption lines below it, and
// marks in the corner. Made for ten thousand photos: nothing is kept for an item but its id, the rest is
// asked for when the item comes into view.
#pragma once

#include <QAbstractScrollArea>
#include <QHash>
#include <QList>
#include <QMimeData>
#include <QPixmap>
#include <QSet>
#include <QStringList>

#include <functional>
#include <optional>

class Dragging;
class PictureLoader;

class ThumbnailGrid : public QAbstractScrollArea {
    Q_OBJECT

public:
    struct Label {
        QStringList caption;  // at most three lines are shown
        QList<QPixmap> marks; // in the top left corner, from left to right
        QPixmap corner{};     // in the top right corner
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

    void setCaptionLines(int lines); // room for them below each picture; 2 at first
    void setCellSize(const QSize& size);
    // One item fills the view: that one alone is selected, and it is the current one. What else was selected
    // comes back when more than one is shown again.
    void setOneAtATime(bool on);
    QSize cellSize() const;
    int columnCount() const; // at least 1
    int rowCount() const;

    // Selection, in the order in which items were selected
    QList<qint64> selection() const;
    // What the user hasn't chosen is left when he selects something with Ctrl.
    void setSelection(const QList<qint64>& ids, bool isChosen = true);
    void selectAll();
    QList<qint64> wholeSelection() const; // with what comes back
    bool isChosen() const;                // not so an item that only fills the view
    bool isSelected(qint64 id) const;
    int currentIndex() const;        // the item with the keyboard's frame; -1 when there is none
    void setCurrentIndex(int index); // selects it alone and brings it into view

    QRect itemRect(int index) const;          // in the viewport's coordinates
    int itemAt(const QPoint& position) const; // -1 beside the items
    void ensureVisible(int index);
    void ensureSelectionVisible(); // when nothing of it is in view, the first selected item comes there
    int firstVisible() const;      // -1 when there are no items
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

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void scrollContentsBy(int dx, int dy) override;
    void focusInEvent(QFocusEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    enum class Pressed { Nothing, Item, Band };

    int viewHeight() const;
    void layOut();
    void followScrolling();
    void paintItem(QPainter& painter, int index, const QRect& rect);
    void paintDropMark(QPainter& painter) const;
    void wantPictures();
    QRect pictureRoom(const QRect& cell) const;

    // Every change of the selection ends in mark().
    void select(const QList<qint64>& ids, int current); // by the user
    void mark(const QList<qint64>& ids, int current);
    void selectRange(int from, int to, bool toggle);
    int nearestTo(const QPoint& position) const; // beside the items: that of the same row, or the last one
    void moveTo(int index, Qt::KeyboardModifiers modifiers);
    void stretchBand(const QPoint& position);
    void startDrag();
    void listenToDragging();

    QList<qint64> m_items;
    QHash<qint64, int> m_indexes;
    std::function<Label(int)> m_labels;
    PictureLoader* m_pictures;
    QSize m_cell{112, 120};
    int m_columns = 1;
    int m_captionLines = 2;

    QList<qint64> m_selection;
    QSet<qint64> m_selected; // the same, to look up
    QList<qint64> m_chosen;  // what Ctrl adds to; browsing one at a time leaves it
    bool m_isOneAtATime = false;
    bool m_isLayingOut = false;
    int m_current = -1;
    int m_anchor = -1; // where a range of Shift begins

    Pressed m_pressed = Pressed::Nothing;
    QPoint m_bandStart; // in the contents, which may scroll meanwhile
    bool m_releaseSelects = false;
    QList<qint64> m_beforeBand;
    QRect m_band;
    Dragging* m_dragging;
    std::optional<Drop> m_drop;
};
