/*
 * Runs a paste of photos as one piece of work. The caller's steps, started by run, call add for
 * each photo; it moves the progress on and notes the photo as added or as missing, and tellMissing
 * can name the latter afterwards.
 */
#include "PhotoCopies.h"

#include "JobSession.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"

#include <QFileInfo>

PhotoCopies::PhotoCopies(JobSession& session, QWidget* owner)
    : m_session(session), m_owner(owner), m_files(session.database()) {}

void PhotoCopies::showProgress(const QString& caption, const QString& question, const QString& questionTitle,
                               int count) {
    m_progress.emplace(m_owner, caption, question, questionTitle);
    m_count = count;
}

bool PhotoCopies::run(const std::function<void()>& steps) {
    std::exception_ptr failure;
    try {
        const JobSession::Busy busy(m_session);
        const PointerHourglass hourglass;
        JobTransaction transaction(m_session.database()); // those of the single photos lie within it
        try {
            steps();
        } catch (...) {
            // Held back here so that the commit below still runs and keeps the photos already
            // done.
            failure = std::current_exception();
        }
        transaction.commit();
    } catch (...) {
        failure = std::current_exception();
    }
    // The progress window goes before a message appears.
    m_progress.reset();
    if (!failure) return true;
    try {
        // Thrown again so that ShowErrorMessage runs while the exception is the current one.
        std::rethrow_exception(failure);
    } catch (...) {
        basErrTrap::ShowErrorMessage();
    }
    return false;
}

bool PhotoCopies::add(const PicInfo3& photo, int folder) {
    // Missing photos count too: the third of 12 shows 0.25 either way.
    ++m_step;
    if (m_progress &&
        !m_progress->step(
            double(m_step) / m_count,
            QString("'%1 (%2)' をコピーしています...").arg(photo.PicFileTitle, photo.PicFileName)))
        return false;
    if (QFileInfo(Paths::resolve(photo.PicFullFileName)).isFile())
        m_added << AddPhoto(m_session.database(), photo, folder, m_files);
    else
        m_missing << photo.PicFileName;
    return true;
}

void PhotoCopies::tellMissing(const QString& title) const {
    tell(m_owner, "写真ファイルが見つからないため、次の写真はコピーされませんでした。", m_missing, title);
}

void PhotoCopies::tell(QWidget* owner, const QString& text, const QStringList& names, const QString& title) {
    constexpr int most = 20;
    if (names.isEmpty()) return;
    // Of 23 names 20 are shown, and the rest is told as 3.
    const QString rest = names.size() > most ? QString("\n他 %1 件").arg(names.size() - most) : QString();
    Messages::inform(owner, text + "\n\n" + names.mid(0, most).join(u'\n') + rest, title);
}
