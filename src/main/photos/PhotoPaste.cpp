#include "PhotoPaste.h"

#include "JobSession.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"

PhotoPaste::PhotoPaste(JobSession& session, QWidget* owner, const QString& title)
    : m_session(session), m_owner(owner), m_title(title) {}

void PhotoPaste::showProgress(const QString& caption, const QString& question) {
    m_progress.emplace(m_session.database(), m_owner, caption, question, m_title);
}

void PhotoPaste::run(const QList<CopiedPhoto>& photos) {
    const JobSession::Busy busy(m_session);
    const PointerHourglass hourglass;
    NoProgress none;
    m_outcome = PhotoCopies::add(m_session.database(), photos,
                                 m_progress ? static_cast<Progress&>(*m_progress) : none);
    m_progress.reset();
    if (m_outcome.failure) throw *m_outcome.failure;
}

void PhotoPaste::tellMissing() const {
    tell(m_owner, "写真ファイルが見つからないか、入れ替わっているため、次の写真はコピーされませんでした。",
         m_outcome.missing, m_title);
}

void PhotoPaste::tell(QWidget* owner, const QString& text, const QStringList& names, const QString& title) {
    if (!names.isEmpty()) Messages::inform(owner, text + "\n\n" + Messages::listOf(names), title);
}
