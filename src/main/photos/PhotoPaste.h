// A run that pastes photos into the open job: the window's side of PhotoCopies. One transaction holds them
// all, which is far faster than thousands. Each photo is whole, and those that are done stay when one fails
// or the user gives up.
#pragma once

#include "PhotoCopies.h"
#include "ProgressWindow.h"

#include <functional>
#include <optional>

class JobSession;

class PhotoPaste {
public:
    PhotoPaste(JobSession& session, QWidget* owner, const QString& title);

    // From now on, for so many photos. The question is asked before the rest is given up.
    void showProgress(const QString& caption, const QString& question, int count);

    // The steps add what is pasted. False after a failure, of which the user has been told.
    bool run(const std::function<void(PhotoCopies&)>& steps);

    const QList<int>& added() const { return m_added; }
    void tellMissing() const; // which photos were left out

    // A message with names, of which not too many are shown.
    static void tell(QWidget* owner, const QString& text, const QStringList& names, const QString& title);

private:
    JobSession& m_session;
    QWidget* m_owner;
    QString m_title;
    std::optional<ProgressWindow> m_progress;
    int m_count = 0;
    QList<int> m_added;
    QStringList m_missing;
};
