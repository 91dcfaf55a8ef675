// The delivered medium that the viewer shows. What is written on it stands in a work database in a folder of
// this program's own, which goes when the medium is closed. Its files stay where they are: they are found on
// the disc that is in, and nothing is ever written there.
#pragma once

#include "Deferred.h"
#include "MediaFinder.h"
#include "MediaWindows.h"
#include "PicInfo3.h"
#include "ProjectDatabase.h"
#include "StandardVersion.h"

#include <QHash>
#include <QObject>
#include <QSet>
#include <QTemporaryDir>

#include <memory>

class OpenMedium : public QObject {
    Q_OBJECT

public:
    explicit OpenMedium(QWidget* window);
    ~OpenMedium() override;

    // A wizard asks for the medium, unless the path names one, and reads it. False when none was read to its
    // end. The one that was open must be closed.
    bool open(const QString& path = {});
    void close();
    bool isOpen() const { return m_job.IsDatabaseOpen(); }

    const ProjectDatabase& job() const { return m_job; }
    ProjectDatabase& job() { return m_job; }
    const Database& database() const { return m_job.RequireConnection(); }
    StandardSettings codes() const { return m_job.GetStandardSettings(); }
    QString folder() const { return m_folder; } // as it was chosen
    const StandardVersion& version() const { return m_version; }
    // Another one is that of a corrected delivery, whose photos may have the same names and titles.
    const QString& delivery() const { return m_delivery; }

    // The file of a photo on the disc that is in; empty when it isn't there. Asks nobody.
    QString findPhoto(int photo);
    // The disc that has to be put in for a photo; 0 when it is in. The user is asked for it soon, but for
    // each disc once only: from then on when he opens such a photo.
    int wantDiscOf(int photo);
    // The record, which names the photo's files where they lie now. When they lie on another disc, the user
    // is asked for it; then the reader's window goes on. Throws.
    PicInfo3 readPhoto(int photo, QWidget* reader = nullptr);

    // A file that the viewer makes for itself.
    QString workFile(const QString& name) const { return m_work->filePath(name); }

signals:
    void closing();     // after this nothing may read its files or make others
    void discChanged(); // files may be found now that weren't before

private:
    QStringList& marksOf(int disc);
    QString find(int disc, const QString& name);
    void lookForDisc(int disc);
    void askForDisc(int disc, QWidget* reader);
    void askForDiscs();

    QWidget* m_window;
    MediaWindows m_prompts;
    ProjectDatabase m_job;
    std::unique_ptr<QTemporaryDir> m_work;
    std::unique_ptr<MediaFinder> m_files;
    QHash<int, QStringList> m_marks; // files that tell a disc
    QSet<int> m_missingDiscs;
    QSet<int> m_askedFor;
    QList<int> m_toAskFor;
    Deferred m_ask{[this] { askForDiscs(); }};
    bool m_isAsking = false;
    QString m_folder;
    QString m_delivery;
    StandardVersion m_version;
};
