// The photo list as a table: a row for each photo, with its information or its shooting data. Two fixed
// columns show the picture, by which photos are selected and dragged, and a tick for those that are selected.
#pragma once

#include "FlexGrid.h"
#include "PicFiles.h"
#include "mdlLX5RegView.h"

#include <QSet>

#include <optional>

class ProjectDatabase;
struct PhotoItemInfo;

class PhotoTable : public FlexGrid {
    Q_OBJECT

public:
    // The photos are the pane's; tell of each change by listChanged().
    PhotoTable(const ProjectDatabase& job, PicFiles& photos, QWidget* parent = nullptr);

    void setView(mdlLX5RegView::View view); // ListView, MediumView or ExifView
    void listChanged();

    // Photos by id, in the order in which they were selected: those in the rows of the selected cells, and
    // those that were ticked one by one.
    const QList<int>& photos() const { return m_selection; }
    // Selects their rows. What the user hasn't chosen is left when he ticks photos or uses Ctrl.
    void setPhotos(const QList<int>& photos, bool isChosen = true);
    bool isChosen() const { return m_isChosen; }
    void goTo(int photo);         // in the column in which the user is
    void ensurePhotosVisible();   // when none of them is in view, the first one comes there
    bool coversWholeRows() const; // the selected cells do
    void selectWholeRows();       // of the same photos

    int photoOf(int row) const; // 0: none
    int rowOf(int photo) const; // -1: none
    // Null in the view of shooting data.
    const PhotoItemInfo* itemOf(int column) const;
    int columnOf(int viewId) const; // -1 when it isn't shown
    bool isEditable(int column) const;

signals:
    void photosSelected();
    void photosDragged();
    void orderWanted(int step); // the selected photos one place up (-1) or down (1)

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;

private:
    void buildColumns();
    void fillRow(int row);
    void paintMarks(QPainter& painter, int row, int column, const QRect& rect) const;
    void cellsSelected();
    void choose(const QList<int>& photos);
    GridRange cellsOf(const QList<int>& photos, int left, int right) const;
    void selectRow(int row, bool extend = false);
    void toggle(int row, bool adds);
    bool isMenuOfSelection(const QMouseEvent& event) const;
    int headRowAt(const QPoint& position, int& column, Qt::MouseButton button = Qt::LeftButton) const;
    void handleKey(QKeyEvent* event);
    void moveOn(int way, bool downwards);

    const ProjectDatabase& m_job;
    PicFiles& m_photos;
    mdlLX5RegView::View m_view = mdlLX5RegView::ListView;
    QList<int> m_selection;
    QSet<int> m_selected; // the same, to look up
    bool m_isChosen = true;
    QList<int> m_kept;    // selected before a press with Ctrl
    bool m_quiet = false; // the selected cells change for another reason than a choice of photos
    int m_pressedRow = -1;
    QPoint m_pressedAt;
    QList<int> m_rows; // as they were shown last
    struct Gone {
        int row, column; // without the fixed ones
    };
    std::optional<Gone> m_gone; // where the user was when the photo left the list; the next one has moved up
    QList<int> m_cellPhotos; // whose cells are selected, whatever happens to the order; the current one first
};
