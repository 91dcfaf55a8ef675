// The photo list of a folder: pictures, details or shooting data of its photos. It knows which photos stand
// in it, which are selected (in the order of selecting) and which is current; what is done with them stands
// in PhotoActions.
#pragma once

#include "Deferred.h"
#include "JobSession.h"
#include "PicFiles.h"
#include "PictureLoader.h"

#include <QSet>
#include <QWidget>

#include <memory>
#include <optional>

class ErrLogs;
class PhotoTable;
class QLabel;
class QMimeData;
class QScrollBar;
class QStackedLayout;
class ThumbnailGrid;

class PhotoPane : public QWidget {
    Q_OBJECT

public:
    // 1 one photo a screen, 2 to 6 split views, 7 thumbnails, 8 details, 9 shooting data.
    enum ViewMode { OnePhoto = 1, Thumbnails = 7, Details = 8, ShootingData = 9 };

    explicit PhotoPane(JobSession& session, QWidget* parent = nullptr);
    ~PhotoPane() override;

    // Not while a cell holds a text that can't be saved: the user has been told.
    void showFolder(int folderId);
    void showPhotos(const QList<int>& photoIds); // what a search found
    int folder() const { return m_folder; }      // -2 (which has no photos of its own) for found photos
    bool showsFolder() const { return !m_found; }

    int viewMode() const { return m_mode; }
    void setViewMode(int mode);
    // Captions, marks and columns by the present settings.
    void settingsChanged();

    const QList<int>& photos() const; // in their order
    const PicFile* file(int photoId) const;
    QList<int> selection() const;                                  // in the order of selecting
    void select(const QList<int>& photoIds, bool isChosen = true); // by the user
    void goTo(int photoId); // selects it where the user is at work: in the same column of a table
    void selectAll();
    // Commands for the selected photos never change or copy what nobody sees: when none of them is in view,
    // the first one comes there.
    void ensureSelectionVisible();
    QRect placeOf(int photoId) const; // on the screen

    // What the last check found; null without one. Photos with findings bear a mark.
    void setFindings(std::shared_ptr<const ErrLogs> findings);
    const ErrLogs* findings() const { return m_findings.get(); }
    // False once the photo was changed: whether its fault is mended the next check tells.
    bool hasFindings(int photoId) const { return m_marked.contains(photoId); }

    // Tools below the list; they belong to the pane then.
    void setBar(QWidget* bar);

    PhotoTable* table() const { return m_table; }
    ThumbnailGrid* thumbnails() const { return m_grid; }
    // What shows the list now: the widget that takes the focus.
    QWidget* view() const;

    // Cells of the views 1 to 6: so many photos along the longer side, and as many along the shorter one as
    // keeps them in shape.
    static QSize cellSize(int mode, const QSize& room);

signals:
    void listChanged(); // other photos, or another order
    void selectionChanged();
    void pressed(); // by the mouse, also where it selects nothing new
    void viewModeChanged(int mode);
    void focusChanged(bool hasFocus);
    void photoActivated(int photoId); // double click or Enter
    void filesDropped(const QStringList& files);
    // Photos of this list were dropped before one of them (0: at the end).
    void photosMoved(const QList<int>& photoIds, int beforePhotoId);
    void dragEnded(int folderId); // photos of this folder were dragged, wherever they went
    void contextMenuWanted(const QPoint& globalPosition);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    QList<int> chosen() const; // also those that another view will show as selected
    std::optional<QString> pathOf(qint64 photo) const;
    PictureLoader::Source pictureSource(QImage (*load)(const QString& path, QSize box, int turns)) const;
    void connectGrid();
    void connectTable();
    void listenToJob();

    void showList(int folder, const std::optional<QList<int>>& found);
    void load();
    PicFiles storedFiles() const; // as the job has them now
    void loadPhoto(int photoId);
    void followNumbers(const QHash<int, int>& numbers);
    void fillViews();
    QString hint() const;
    void showHint();
    void forgetPicture(int photo);
    void forgetOther(const PicFile& before, const PicFile& now); // it may look different
    void dropPictures();
    void layOutCells();
    QScrollBar* scrollBar() const;
    bool beginDrag(QMimeData& data);
    void endDrag();
    int beforeDrop(int target) const;

    JobSession& m_session;
    int m_folder = -2;
    std::optional<QList<int>> m_found;
    int m_mode = Thumbnails;
    struct Place {
        int folder;
        int scrolled;
    };
    std::optional<Place> m_dragged; // where the photos that are being dragged come from
    std::optional<JobSession::Command> m_dragging;

    QString m_picFolder;
    PicFiles m_files;
    QList<int> m_photos;
    Deferred m_reload;
    bool m_isStale = false; // the job has other photos by now
    QString m_fault;        // why the list couldn't be read
    std::shared_ptr<const ErrLogs> m_findings;
    QSet<int> m_marked; // photos with findings

    ThumbnailGrid* m_grid;
    PhotoTable* m_table;
    QStackedLayout* m_views;
    QLabel* m_hint; // over the views
};
