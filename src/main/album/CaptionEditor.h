// Edits the caption of a slot in its place on the page. Lines end here where they do on paper, at any zoom;
// only measured values stay whole on paper alone. Beside it stand the tools for its letters, and the
// choice whether it follows the photo's information.
#pragma once

#include "Deferred.h"
#include "JobSession.h"

#include <QObject>

#include <optional>

class AlbumCanvas;
class CaptionItem;
class OpenAlbum;
class QKeyEvent;
class frmCommentEditTools;
struct FontTraits;

class CaptionEditor : public QObject {
    Q_OBJECT

public:
    // The tools lie over the window.
    CaptionEditor(OpenAlbum& album, AlbumCanvas& canvas, JobSession& session, QWidget* window);
    ~CaptionEditor() override;

    void begin(int slot);
    // Keeps what was written, and saves the album when that is the user's own.
    void end();
    bool isOpen() const { return m_slot != 0; }

signals:
    void opened();
    void ended();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void checkWindow();
    bool takesKey(QKeyEvent* event);
    void setOwn(bool isOwn);
    void showState();
    void changeLetters(const FontTraits& change);
    void align(Qt::Alignment alignment);
    void place();

    OpenAlbum& m_album;
    AlbumCanvas& m_canvas;
    JobSession& m_session;
    QWidget* m_window;
    frmCommentEditTools* m_tools;
    CaptionItem* m_item = nullptr;
    int m_slot = 0;                               // 0: none is edited
    std::optional<JobSession::Command> m_writing; // what others do to the job doesn't end it
    bool m_isOwn = false;
    Deferred m_showState{[this] { showState(); }};
    // Some desktops lead the user back from another program by way of the main window.
    Deferred m_checkWindow{[this] { checkWindow(); }, 500};
};
