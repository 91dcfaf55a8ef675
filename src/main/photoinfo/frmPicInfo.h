// The photo information window: the picture of one photo, its figure and drawings, and everything that is
// known about it, to be read and written. It follows a list of photos and saves each field by itself.
#pragma once

#include "Deferred.h"
#include "PicInfo3.h"

#include <QWidget>

class CommandBars;
class FieldTools;
class JobSession;
class PhotoFieldPane;
class PictureStatus;
class PictureTools;
class PicturePane;
class QLabel;
class QStackedWidget;

class frmPicInfo : public QWidget {
    Q_OBJECT

public:
    // Hidden at first.
    explicit frmPicInfo(JobSession& session, QWidget* owner = nullptr);
    ~frmPicInfo() override;
    using QWidget::create; // the window of the desktop, before it shows

    // The list that the window follows, and the photos that are selected in it. One selected photo is shown;
    // with none or several the fields are empty. "inFolder" offers the way to the next folder. Cheap while
    // the window is hidden, and called as often as one likes. Whether others are selected than before.
    bool follow(const QList<int>& photos, const QList<int>& selected, bool inFolder);
    // The other source: the slot that is selected in the album editor, with its photo and the drawing that it
    // shows (0: the photo itself).
    struct AlbumSlot {
        int photo = 0; // 0: no slot, several, or a blank one
        int drawing = 0;
        bool isFirst = true, isLast = true;
    };
    bool followAlbum(const AlbumSlot& slot);
    // The source in which the user has selected something last counts.
    void serveAlbum(bool on);
    bool servesAlbum() const { return m_servesAlbum; }
    enum class Move { First = 1, Previous, Next, Last };
    // Selects a photo of the list.
    void showPhoto(int photoId);
    int photo() const; // 0: none
    // Whether number and file name can be changed now, in a window of their own.
    void setCanRename(bool can);

    CommandBars* atbMain;

signals:
    void renameWanted();
    // The user went on to another photo of the list: select it there.
    void photoChosen(int photoId);
    // In an album he wants the first slot, the one before, the next or the last one.
    void slotWanted(frmPicInfo::Move move);
    void sourceChanged();
    // The user wants the folder before (-1) or after (1) the present one, and its first photo.
    void folderWanted(int step);

protected:
    bool event(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    QWidget* makeLeftSide();
    QWidget* makeRightSide();
    QWidget* makeHelp();
    void listen(const PhotoFieldPane* pane);
    void listenToJob();

    void display(); // what is selected now, unless the photo before it can't be saved
    void reload();  // the same photo, when nobody is at work in a cell
    // Of the tab that is chosen. Save first.
    void showFields();
    PhotoFieldPane* shownFields() const;
    bool hasFields() const; // not those of a drawing that the photo hasn't
    void showFile();        // what is told of the file, and can be done with it
    bool saveAll();
    void forgetPhoto();     // what the fields hold belongs to no photo any more
    void tellOfLostTexts(); // typed for a photo that others have deleted
    void tellOfChange();
    void updateTools();
    void keepIdleKeys();
    void updateCaption();
    qsizetype place() const;
    int nextPhoto() const; // to which the user will probably go on; 0: none
    void setMoveShortcuts();

    void run(const QString& command);
    void runPictureCommand(const QString& command);
    void move(const QString& command);
    void showDetails();
    void editWords();

    JobSession& m_session;
    QList<int> m_photos;
    QList<int> m_selected;
    qsizetype m_place = 0; // while none is selected: where the last one was
    bool m_inFolder = false;
    AlbumSlot m_slot;
    bool m_servesAlbum = false;
    PicInfo3 m_photo;        // picid 0: none
    int m_shownDrawing = -1; // of the album's slot; -1: none
    int m_shownTab = 0;      // whose fields are shown: those of this drawing, or of the photo
    bool m_goesBack = false; // through the list
    bool m_telling = false;
    bool m_isUnsaved = false; // when the job was last to be closed
    bool m_isWaiting = false; // until nobody is busy with the job
    bool m_isStale = false;   // until a cell of the table is no longer edited

    PicturePane* m_pictures;
    PhotoFieldPane* m_photoFields;
    PhotoFieldPane* m_drawingFields;
    QStackedWidget* m_fields;
    FieldTools* m_tools;
    PictureTools* m_pictureTools;
    QLabel* lblContextsTitle;
    QLabel* lblContexts;
    PictureStatus* m_status;

    Deferred m_display{[this] { display(); }};
    Deferred m_reload{[this] { reload(); }};
    Deferred m_updateTools{[this] { updateTools(); }};
    QAction* m_idleKeys = nullptr; // of commands that are grey now
};
