// The album editor: the pages of an album as they will print, to be put in order, described and printed. The
// window only shows and asks; what is done to the album stands in OpenAlbum.
#pragma once

#include "CommandBars.h"
#include "Deferred.h"

#include <QMainWindow>

struct AddedPhotos;
class AlbumCanvas;
class AlbumPageList;
class CaptionEditor;
class FramedPane;
class JobSession;
class OpenAlbum;
class QLabel;
class QSplitter;

class frmAlbumEdit : public QMainWindow {
    Q_OBJECT

public:
    frmAlbumEdit(JobSession& session, QWidget* mainWindow);
    ~frmAlbumEdit() override;

    OpenAlbum* const album;
    AlbumCanvas* const canvas;

    // Shows an album from its first page, in place of the one that is open. False when it has no photos or
    // can't be loaded, or the open one can't be saved; the user has been told.
    bool ShowAlbum(int albumId);
    void run(const QString& command);
    // Photos of the photo list, before a slot.
    void addPhotos(const QList<int>& photos, int beforeSlot);
    // Tells which of the photos that were to be added stay out.
    static void tellAdded(QWidget* owner, const AddedPhotos& result);

signals:
    // The user has closed the album, which is saved.
    void albumClosed(int albumId);
    // The album is saved.
    void AlbumPrint(int albumId);
    void AlbumPreview(int albumId);
    void ThumbnailPreview(int albumId);
    void ShowPageSet();
    void ShowPicInfo(); // for the selected slot

protected:
    void closeEvent(QCloseEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void layOut();
    void tellOfLayouts();
    void listen();
    void updateTools();
    void showPlace();
    void setShortcuts(bool on);
    void showPageList(bool shown);
    void hidePageList();

    void print(void (frmAlbumEdit::*wanted)(int));
    void paste();
    void remove();
    QString otherAlbums() const;
    void removeBlanks();
    void setPageHead();
    void reset();
    void chooseLayout();
    // Looks, caption items and fonts: opens their dialog on a tab. It takes the looks of the first selected
    // slot, and gives back what was changed (OpenAlbum::changeStyles) and whether captions must be read again
    // (OpenAlbum::readAgain).
    void chooseStyles(int tab);
    void copyCaption();
    void pasteCaption();

    JobSession& m_session;
    QWidget* m_main;
    CommandBars* atbAlbum;
    AlbumPageList* tvwAlbum;
    FramedPane* m_pane; // of the page list
    int m_listWidth = 0;
    QSplitter* uvsSplitter;
    CaptionEditor* m_caption;
    QLabel* m_pageNumber;
    QLabel* m_problems;
    bool m_asksBeforeHiding; // the page list
    Deferred m_updateTools{[this] { updateTools(); }};
};
