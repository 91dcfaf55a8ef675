/*
 * Mirrors the open job into the backup folder, by a count of minutes or on request, and shows
 * messages about it in a status label. A timer tick raises the count, and startWhenDue starts a
 * background run once the interval is reached, the job is not busy and a backup is wanted. The
 * session's signals steer the rest: closing stops a run, returned starts it again, opened and
 * closed clear count and text. A job opened from the backup folder itself is parted from its
 * original. Timed and requested runs share m_backup, so one must end before another begins.
 */
#include "AutoBackup.h"

#include "CommandContext.h"
#include "Failure.h"
#include "JobId.h"
#include "Messages.h"
#include "Options.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"
#include "mdlCreateObject.h"

#include <QFileInfo>
#include <QLabel>

#include <cerrno>

AutoBackup::AutoBackup(CommandContext& context)
    : QObject(&context), status(new QLabel), m_context(context), tmrBackup(this) {
    status->setObjectName("lblBackup");
    status->setTextFormat(Qt::PlainText);
    status->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    status->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // long file names
    tell({});
    tmrBackup.setObjectName("tmrBackup");
    connect(&tmrBackup, &QTimer::timeout, this, &AutoBackup::tick);
    tmrBackup.start(60'000);

    const JobSession& session = context.session;
    connect(&session, &JobSession::closing, this, &AutoBackup::pause);
    connect(&session, &JobSession::returned, this, &AutoBackup::resume);
    connect(&session, &JobSession::opened, this, &AutoBackup::forget);
    connect(&session, &JobSession::opened, this, &AutoBackup::partFromOriginal);
    connect(&session, &JobSession::closed, this, &AutoBackup::forget);
    connect(&session, &JobSession::idle, this, &AutoBackup::startWhenDue);
    connect(&session, &JobSession::optionsChanged, this, [this] {
        if (!isWanted()) stop();
    });
}

// Null when the backup can't be created; the next call tries again. Ended is connected only on
// creation, so a run reports once however often this is called.
LXBAKUP8::Backup* AutoBackup::backup() {
    if (m_backup) return m_backup.get();
    m_backup = attemptOr(std::unique_ptr<LXBAKUP8::Backup>(), mdlCreateObject::CreateBackup);
    if (m_backup)
        connect(m_backup.get(), &LXBAKUP8::Backup::Ended, this, [this](const QString& fault) {
            tell(fault.isEmpty() ? fault : "自動バックアップ： " + fault);
        });
    return m_backup.get();
}

// --- from time to time -----------------------------------------------------------------------------------

bool AutoBackup::isWanted() const {
    return m_context.session.isOpen() && Options::isOn(Option::BackupAuto) &&
           m_context.session.database().GetCurrentDataFlags().BackupCurrentOff == 0;
}

void AutoBackup::tick() {
    // Minutes during a run don't count, so the interval is measured from its end.
    if (m_backup && m_backup->Busy()) return;
    ++m_minutes;
    startWhenDue();
}

// While the job is busy it waits: "idle" asks again.
void AutoBackup::startWhenDue() {
    JobSession& session = m_context.session;
    // The count is kept while the job is busy: with an interval of 10, a job that is busy at
    // minute 10 is backed up at the next "idle".
    if (m_minutes < Options::value(Option::BackupInterval) || session.isBusy()) return;
    // Reset before the checks, so a backup that is unwanted or impossible now is tried again only
    // after another full interval.
    m_minutes = 0;
    if (!isWanted() || !backup() || backup()->Busy()) return;
    tell("自動バックアップ中です - しばらくお待ちください...");
    attempt([&] { JobId::ensure(session.database().RequireConnection()); });
    backup()->StartBackup(session.database().GetDataFolder(), Options::text(Option::BackupFolder),
                          LXBAKUP8::Backup::Background);
}

// As long as there is nothing to tell, the status bar explains the commands there.
void AutoBackup::tell(const QString& text) {
    status->setText(text.section(u'\n', 0, 0));
    status->setToolTip(text);
    status->setVisible(!text.isEmpty());
}

// Whoever gets the job may want it for himself alone.
void AutoBackup::pause() {
    // Remembered so that resume restarts only a run that was cut off here.
    m_isPaused = m_backup && m_backup->Busy();
    if (m_isPaused) m_backup->EndBackup();
}

void AutoBackup::resume() {
    if (!std::exchange(m_isPaused, false)) return;
    // A full count makes the backup due at once, or at the next "idle" if the job is busy now.
    m_minutes = Options::value(Option::BackupInterval);
    startWhenDue();
}

void AutoBackup::forget() {
    m_isPaused = false;
    m_minutes = 0;
    tell({});
}

// The user works in a mirror. That of its original must not replace what he does here.
void AutoBackup::partFromOriginal() {
    const JobSession& session = m_context.session;
    // Two steps up from the file: /mirrors/JobA/job.mdb lies in JobA, whose parent /mirrors is
    // compared with the backup folder.
    const QFileInfo place(QFileInfo(QFileInfo(session.file()).path()).path());
    const QFileInfo mirrors(Options::text(Option::BackupFolder));
    if (!basFileIO::AnswersInTime(mirrors.filePath())) return; // then the job doesn't lie there
    if (session.database().IsReadOnly() || place.canonicalFilePath() != mirrors.canonicalFilePath()) return;
    // If the database can't be opened or read, this stays true and the user is warned that the job
    // wasn't parted.
    bool isMirror = true; // until it is known
    const bool isParted = attempt([&] {
        const Database& job = session.database().RequireConnection();
        isMirror = JobId::wasCopied(job);
        // Forgetting the old ID and giving a new one are committed together, so a failure between
        // them doesn't leave only the first done.
        Transaction transaction(job);
        if (isMirror) JobId::forget(job);
        JobId::ensure(job);
        transaction.commit();
    });
    if (isMirror) QTimer::singleShot(0, this, [=, this] { tellOfParting(isParted); }); // the job shows first
}

void AutoBackup::tellOfParting(bool isParted) {
    if (!isParted)
        return Messages::warn(
            m_context.window,
            "この工事は、自動バックアップで作られた複製ですが、元の工事から切り離せませんでした。\n"
            "ここでの変更は、元の工事の次のバックアップで失われることがあります。");
    Messages::inform(m_context.window,
                     "この工事は、自動バックアップで作られた複製です。\n"
                     "これからは別の工事になり、元の工事での変更はここへ反映されません。\n\n"
                     "元の工事には、次のバックアップで新しい複製が作られます。");
}

// --- on request ------------------------------------------------------------------------------------------

bool AutoBackup::mayInterrupt(const QString& question) {
    if (!m_backup || !m_backup->Busy()) return true;
    if (!Messages::ask(m_context.window, question, {}, QMessageBox::No, QMessageBox::Information))
        return false;
    stop();
    return true;
}

void AutoBackup::stop() {
    if (!m_backup || !m_backup->Busy()) return;
    m_backup->EndBackup();
    tell({});
}

void AutoBackup::startNow(QWidget* owner) {
    JobSession& session = m_context.session;
    if (!session.isOpen() || session.isBusy() || !backup()) return;
    if (!mayInterrupt("現在バックアップ中です。現在実行中のバックアップを中断して再実行しますか？")) return;
    const QString place = Options::text(Option::BackupFolder);
    if (!basFileIO::AnswersInTime(place, true))
        return Messages::warn(owner, Failure::fromErrno(EHOSTDOWN, place).description(), "バックアップ");
    attempt([&] { JobId::ensure(session.database().RequireConnection()); });
    // Held until this method returns, so a timed backup can't start meanwhile; m_minutes is back
    // at zero before it is released.
    const JobSession::Busy busy(session);
    backup()->StartBackup(session.database().GetDataFolder(), place, LXBAKUP8::Backup::OnCommand, owner);
    m_minutes = 0;
    tell({});
}
