// A run that pastes photos into the open job: the window's side of PhotoCopies.
#pragma once

#include "JobProgressWindow.h"
#include "PhotoCopies.h"

#include <QElapsedTimer>

#include <optional>

class JobSession;

class PhotoPaste : private Progress {
public:
    // The question is asked before the rest is given up.
    PhotoPaste(JobSession& session, QWidget* owner, const QString& title, const QString& caption,
               const QString& question);

    // Throws why some couldn't be pasted; those before them are there.
    void run(const QList<CopiedPhoto>& photos);

    const QList<int>& added() const { return m_outcome.added; }
    void tellMissing() const; // which photos were left out

    // A message with names, of which not too many are shown.
    static void tell(QWidget* owner, const QString& text, const QStringList& names, const QString& title);

private:
    void showWindow();
    bool step(double share, const QString& what, const QString& detail) override;

    JobSession& m_session;
    QWidget* m_owner;
    QString m_title, m_caption, m_question;
    std::optional<JobProgressWindow> m_window; // few photos come without one, unless they take long
    QElapsedTimer m_since;
    PhotoCopies::Outcome m_outcome;
};
