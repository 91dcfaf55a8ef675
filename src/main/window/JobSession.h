// The main window's side of the open job: who may touch it, and who hears of changes. Every change of folders
// and photos is announced here, whoever makes it; panes and windows only listen.
#pragma once

#include "Deferred.h"
#include "JobChanges.h"

#include <QHash>
#include <QObject>
#include <QStringList>

#include <optional>

class ProjectDatabase;

class JobSession : public QObject {
    Q_OBJECT

public:
    explicit JobSession(ProjectDatabase& job, QObject* parent = nullptr);

    ProjectDatabase& database() const { return m_job; }
    bool isOpen() const;
    QString file() const;

    // Opens a job in place of the open one. False when it can't be opened: the user has been told, and the
    // job that was open before is back.
    bool open(const QString& file);
    // The count decides whether the job is compacted from time to time. False when the user keeps the job
    // open, since a window can't save what it holds.
    bool close(bool countsForCompaction);
    // For such a window, on "closing": it has told the user why.
    void cannotSave() { m_isUnsaved = true; }

    // What others have done to the job shows here, too. Also when another file has taken its place: that one
    // is open then. While the job is busy it waits for the end of that.
    void followOthers();
    // What is told just now was done by others.
    bool isFollowing() const { return m_isFollowing; }

    // "photoChanged" for each. Whoever listens reads them again, with one lock of the job for all.
    void tellOfPhotos(const QList<int>& photoIds);

    // No timer and no second command may touch the job while it is busy: a long run, a transaction that waits
    // for the user, or another's hands.
    bool isBusy() const { return m_busy > 0; }

    class Busy {
    public:
        explicit Busy(JobSession& session);
        ~Busy();
        Busy(const Busy&) = delete;
        Busy& operator=(const Busy&) = delete;

    private:
        JobSession& m_session;
    };

    // While a command runs, its dialogs included, what others do to the job waits. So the folders and photos
    // that it began with stay in the windows, and can't be taken for new ones with their numbers. Those of
    // the main window's bars have one; whoever asks the user elsewhere makes it.
    class Command {
    public:
        explicit Command(JobSession& session);
        ~Command();
        Command(const Command&) = delete;
        Command& operator=(const Command&) = delete;

    private:
        JobSession& m_session;
    };
    bool isInCommand() const { return m_commands > 0; }

    // The job in another's hands (a library, a wizard, compaction): closed while this lives, open again
    // afterwards, from the file that came back when another one did.
    class HandOver {
    public:
        explicit HandOver(JobSession& session);
        ~HandOver();
        HandOver(const HandOver&) = delete;
        HandOver& operator=(const HandOver&) = delete;
        const QString& file() const { return m_file; } // empty when no job was open
        // Another job to go on with; the empty text leaves it at the one that was open.
        void comesBackAs(const QString& file) { m_back = file; }
        // Another job stands where the open one was: that is closed for good.
        void doesNotComeBack() { m_isGone = true; }
        // Who had the job alone has given its photos other numbers: who remembers them hears of it first.
        // Else those count as gone whose numbers changed meanwhile.
        void renumbered(const QHash<int, int>& numbers) {
            m_numbers = numbers;
            m_lastChange.reset();
        }
        // Takes the job back before the end of the block; false when what came back can't be opened.
        bool end();

    private:
        JobSession& m_session;
        std::optional<Busy> m_busy;
        QString m_file;
        QString m_back;
        bool m_isGone = false;
        JobChanges::Gone m_gone;
        std::optional<int> m_lastChange; // when the job went away
        QHash<int, int> m_numbers;
    };

signals:
    void opened();
    // The last moment to save what an open window holds. Until the next signal nothing can be read.
    void closing();
    void closed();
    // After "closing" in place of "closed": the same job is back, and anything in it may have changed.
    void returned();
    // Nobody is busy with the job any more: what had to wait may go on.
    void idle();

    // Others have removed folders, whose numbers may be those of new ones. "foldersChanged" follows.
    void foldersGone(const QList<int>& folderIds);
    void foldersChanged();            // added, removed, renamed, moved
    void photosChanged(int folderId); // which photos a folder holds, or their order (WholeJob: any folder)
    void photoChanged(int photoId);   // information, picture, turn or flags of one photo
    // Information of many photos, or their place; lists load again only by "photosChanged".
    void photosRevised(const QList<int>& photoIds);
    // Say it before a photo's files are deleted, replaced or renamed: whoever reads them lets go.
    void photoFilesChanging(int photoId);
    // Photos got other numbers (old to new), or are gone for good (0); all of one change together. Whoever
    // remembers photos by their numbers follows at once: a free number is soon another photo's.
    void photoNumbersChanged(const QHash<int, int>& numbers);
    // Others have changed the job, perhaps its files too: "photosChanged" has told of the rest.
    void changedByOthers();
    void standardChanged(); // captions and rules follow the job's standard

    void optionsChanged(); // the user's own, and what views show

private:
    // Before anything is read again: a number that is gone may be that of something new.
    void tellOfGone(const JobChanges::Gone& gone, QHash<int, int> numbers = {});
    bool letsGo();
    void tellNotices();
    void tellOfOpenedFile();

    ProjectDatabase& m_job;
    int m_busy = 0;
    int m_commands = 0;
    bool m_isUnsaved = false;
    bool m_isFollowing = false;
    QStringList m_databasesBeside; // of which the user knows
    Deferred m_others;             // other programs have written
};
