// The photos of a folder or of a page of search results: one to three in a row, as thumbnails, or as a table.
// A heading of the table sorts by its item.
#pragma once

#include "PhotoItems.h"
#include "PicFiles.h"
#include "mdlLX5RegView.h"

#include <QWidget>

#include <optional>

class OpenMedium;
class PhotoTable;
class QStackedLayout;
class QToolButton;
class ThumbnailGrid;

class PhotoViews : public QWidget {
    Q_OBJECT

public:
    enum Mode { OnePhoto = 1, TwoPhotos = 2, ThreePhotos = 3, Thumbnails = 6, Details = 7 };

    explicit PhotoViews(OpenMedium& medium, QWidget* parent = nullptr);
    ~PhotoViews() override;

    void showPhotos(const QList<int>& photos); // the first one selected
    QList<int> photos() const;
    QList<int> selection() const;                                // in the order of selecting
    void select(const QList<int>& photos, bool isChosen = true); // by the user
    void ensureSelectionVisible(); // when nothing of it is in view, the first photo comes there

    void setMode(Mode mode);
    Mode mode() const { return m_mode; }
    void refreshChecks();                        // the inspector has marked photos
    void setColumnsOf(mdlLX5RegView::View view); // the list of a folder and what was found have their own
    void columnsChanged();                       // of the table, by the settings

    QWidget* view() const; // that shows the photos now
    void copy();           // the selected photo as a picture, the cells of the table as text

signals:
    void selectionChanged();
    void photoChosen();             // the same, by the user's hand: not because other photos are listed
    void photoActivated(int photo); // double click or Enter
    void menuWanted();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void load(const QList<int>& photos);
    void readChecks();
    void fillView();
    void layOut();
    void sortBy(PhotoItem item);
    void slide(int step);

    OpenMedium& m_medium;
    PicFiles m_files;
    Mode m_mode = Thumbnails;
    std::optional<PhotoItem> m_sortedBy;
    bool m_isDescending = false;

    ThumbnailGrid* vfaThumbnail;
    PhotoTable* lvwDetails;
    QStackedLayout* m_views;
    QToolButton* scmdSlide[2]; // to the photo before, and to the next one
    mdlLX5RegView::View m_columnsOf = mdlLX5RegView::MediumView;
};
