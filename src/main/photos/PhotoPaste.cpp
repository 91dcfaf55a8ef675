#include "PhotoPaste.h"

#include "JobSession.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"

using basErrTrap::reported;

PhotoPaste::PhotoPaste(JobSession& session, QWidget* owner, const QString& title)
    : m_session(session), m_owner(owner), m_title(title) {}

void PhotoPaste::showProgress(const QString& caption, const QString& question, int count) {
    m_progress.emplace(m_owner, caption, question, m_title);
    m_count = count;
}

bool PhotoPaste::run(const std::function<void(PhotoCopies&)>& steps) {
    std::exception_ptr failure;
    try {
        const JobSession::Busy busy(m_session);
        const PointerHourglass hourglass;
        NoProgress none;
        JobTransaction transaction(m_session.database());
        PhotoCopies copies(m_session.database(), m_progress ? static_cast<Progress&>(*m_progress) : none,
                           m_count);
        try {
            steps(copies);
            copies.finish();
        } catch (...) {
            failure = std::current_exception(); // what was pasted before stays
        }
        transaction.commit();
        m_added = copies.added();
        m_missing = copies.missing();
    } catch (...) {
        failure = std::current_exception();
    }
    m_progress.reset();
    return !failure || reported([&] { std::rethrow_exception(failure); });
}

void PhotoPaste::tellMissing() const {
    tell(m_owner, "写真ファイルが見つからないか、入れ替わっているため、次の写真はコピーされませんでした。",
         m_missing, m_title);
}

void PhotoPaste::tell(QWidget* owner, const QString& text, const QStringList& names, const QString& title) {
    if (!names.isEmpty()) Messages::inform(owner, text + "\n\n" + Messages::listOf(names), title);
}
