// A copied folder of the open job, with all below it: pasted as often as wanted, as folders only or with
// their photos. It is forgotten when the job closes.
#pragma once

#include <QHash>
#include <QList>
#include <QString>

#include <optional>

class JobSession;
class QWidget;

class FolderClipboard {
public:
    bool isEmpty() const { return !m_copied; }
    void clear() { m_copied.reset(); }
    void copy(const JobSession& session, int folder);
    // Photos that are gone since, or have other numbers (see JobSession).
    void followNumbers(const QHash<int, int>& numbers);

    // Below the parent (0: the top). What was pasted before a failure or before the user gave up stays, each
    // folder and photo of it whole. Returns the id of the new folder; 0 without one.
    int paste(JobSession& session, int parent, bool withPhotos, QWidget* owner) const;

private:
    struct Folder {
        QString name;
        int level;
        int step; // how many levels it stands below its parent
        QList<int> photos;
        QList<Folder> below;
    };
    class Paste;
    std::optional<Folder> m_copied;
};
