// Copies of photos that are pasted into the open job. One transaction holds them all, which is far faster
// than thousands. Each photo is whole, and those that are done stay when one fails or the user gives up.
#pragma once

#include "AddPhotoRecord.h"
#include "ProgressWindow.h"

#include <functional>
#include <optional>

class JobSession;

class PhotoCopies {
public:
    PhotoCopies(JobSession& session, QWidget* owner);

    // From now on, for so many photos. The question is asked before the rest is given up.
    void showProgress(const QString& caption, const QString& question, const QString& questionTitle,
                      int count);

    // The steps add what is pasted. False after a failure, of which the user has been told.
    bool run(const std::function<void()>& steps);
    // False once the user has given up. A photo whose file is missing is left out.
    bool add(const PicInfo3& photo, int folder);

    const QList<int>& added() const { return m_added; }
    void tellMissing(const QString& title) const; // which photos were left out

    // A message with names, of which not too many are shown.
    static void tell(QWidget* owner, const QString& text, const QStringList& names, const QString& title);

private:
    JobSession& m_session;
    QWidget* m_owner;
    std::optional<ProgressWindow> m_progress;
    int m_count = 0;
    int m_step = 0;
    NewPhotoFiles m_files;
    QList<int> m_added;
    QStringList m_missing;
};
