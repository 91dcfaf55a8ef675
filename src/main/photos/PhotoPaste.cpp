/*
 * Hands copied photos to PhotoCopies::add() and passes its progress on to a window, which opens at
 * once for more than ten photos and otherwise after a second.
 */
#include "PhotoPaste.h"

#include "JobSession.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"

PhotoPaste::PhotoPaste(JobSession& session, QWidget* owner, const QString& title, const QString& caption,
                       const QString& question)
    : m_session(session), m_owner(owner), m_title(title), m_caption(caption), m_question(question) {}

void PhotoPaste::run(const QList<CopiedPhoto>& photos) {
    constexpr int few = 10;
    const JobSession::Busy busy(m_session);
    const PointerHourglass hourglass;
    if (photos.size() > few) showWindow();
    m_since.start();
    m_outcome = PhotoCopies::add(m_session.database(), photos, *this);
    // The window goes before the failure is thrown, so it doesn't stand beside a message about it.
    // m_outcome is already set, so added() tells what was pasted even then.
    m_window.reset();
    if (m_outcome.failure) throw *m_outcome.failure;
}

void PhotoPaste::showWindow() {
    m_window.emplace(m_session.database(), m_owner, m_caption, m_question, m_title);
}

bool PhotoPaste::step(double share, const QString& what, const QString& detail) {
    if (!m_window && m_since.elapsed() > 1000) showWindow();
    // Without a window there is nobody to give up, so the run goes on.
    return !m_window || m_window->step(share, what, detail);
}

void PhotoPaste::tellMissing() const {
    tell(m_owner, "写真ファイルが見つからないか、入れ替わっているため、次の写真はコピーされませんでした。",
         m_outcome.missing, m_title);
}

void PhotoPaste::tell(QWidget* owner, const QString& text, const QStringList& names, const QString& title) {
    if (!names.isEmpty()) Messages::inform(owner, text + "\n\n" + Messages::listOf(names), title);
}
