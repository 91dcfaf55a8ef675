/*
 * Mirrors a job's folder into a backup folder, either at once behind a progress window or on a
 * thread in the background. A start of either kind first ends an earlier background run. The
 * thread shares its stop flag and fault text with this object and touches no member, so it can
 * outlive the object; the finished signal brings its faults back.
 */
#include "Backup.h"

#include "JobMirror.h"
#include "Messages.h"
#include "ProgressWindow.h"
#include "basErrTrap.h"

#include <QDeadlineTimer>
#include <QPointer>

static const QString title = "バックアップ";

namespace {

class Stoppable final : public Progress {
public:
    explicit Stoppable(const std::atomic<bool>& stop) : m_stop(stop) {}
    bool step(double, const QString&, const QString&) override { return !m_stop; }

private:
    const std::atomic<bool>& m_stop;
};

} // namespace

static void runWatched(const QString& job, const QString& backup, QWidget* owner) {
    QStringList faults;
    bool isCancelled = false;
    try {
        ProgressWindow window(owner, "ファイルのバックアップ",
                              "ファイルのバックアップは完了していません。\n\nバックアップを中断しますか？",
                              "確認");
        window.step(0, "ファイルをコピーしています・・・");
        faults = JobMirror::update(job, backup, JobMirror::Leftovers::Keep, window);
        isCancelled = window.isCancelled();
    } catch (...) {
        return Messages::warn(owner, basErrTrap::CurrentFailure().description(), title);
    }
    if (isCancelled) return Messages::warn(owner, "バックアップ処理がキャンセルされました。", title);
    if (faults.isEmpty()) return Messages::inform(owner, "バックアップは正常に終了しました。", title);
    Messages::warn(owner, Messages::listOf(faults, 10), title);
}

void Backup::StartBackup(const QString& SrcPath, const QString& BackupPath, Mode mode, QWidget* owner) {
    EndBackup();
    if (mode == OnCommand) return runWatched(SrcPath, BackupPath, owner);
    // A new flag for each run: a thread that was let go keeps its own, which stays raised.
    m_stop = std::make_shared<std::atomic<bool>>(false);
    auto fault = std::make_shared<QString>();
    m_thread.reset(QThread::create([=, stop = m_stop] {
        try {
            Stoppable progress(*stop);
            constexpr int filesAtOnce = 1; // the drives are the user's
            *fault =
                JobMirror::update(SrcPath, BackupPath, JobMirror::Leftovers::Remove, progress, filesAtOnce)
                    .join(u'\n');
        } catch (...) {
            *fault = basErrTrap::CurrentFailure().description();
        }
    }));
    // A stopped thread's signal may still arrive when that thread is deleted or another stands in
    // m_thread; the two tests tell.
    connect(m_thread.get(), &QThread::finished, this, [this, fault, thread = QPointer(m_thread.get())] {
        if (!thread || thread != m_thread.get()) return; // it was stopped
        // finished comes shortly before the thread has really ended, and a QThread mustn't be
        // destroyed while it runs.
        m_thread->wait();
        m_thread.reset();
        // Emitted last, so that Busy() is false by then and a receiver may start anew.
        emit Ended(*fault);
    });
    m_thread->start();
}

void Backup::EndBackup() {
    if (!m_thread) return;
    *m_stop = true;
    // A server that went away may hold a copy for ever. When it's back, that ends by itself.
    constexpr int patience = 5000;
    if (m_thread->wait(QDeadlineTimer(patience))) return m_thread.reset();
    // Destroying a running QThread aborts the program, so it is given up here and deletes itself
    // later.
    QThread* stuck = m_thread.release();
    connect(stuck, &QThread::finished, stuck, &QObject::deleteLater);
}
