// Photos that were copied in the list: as files and a picture for other programs, and with all that is known
// of them for another folder or job.
#pragma once

#include "ClipboardState.h"
#include "Deferred.h"
#include "PhotoCopies.h"

#include <QObject>

class JobSession;
class PhotoCells;
class PhotoPane;
class ProjectDatabase;

class PhotoClipboard : public QObject {
    Q_OBJECT

public:
    PhotoClipboard(JobSession& session, PhotoPane& pane, PhotoCells& cells);

    void copy();
    void clear();
    int photoCount() const { return int(m_photos.size()); }
    // Copies of the photos into the folder that the list shows; they are selected then.
    void paste();

signals:
    void changed();

private:
    static QList<CopiedPhoto> read(const ProjectDatabase& job, const QList<int>& photos);
    void measure();
    void followNumbers(const QHash<int, int>& numbers);

    JobSession& m_session;
    PhotoPane& m_pane;
    PhotoCells& m_cells;
    QList<CopiedPhoto> m_photos; // until something else is copied, here or elsewhere
    Deferred m_measuring{[this] { measure(); }};
    ClipboardState m_clipboard; // as it was when they were copied
};
