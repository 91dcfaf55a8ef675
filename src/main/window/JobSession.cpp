/*
 * Opens, closes and lends the one job file, and tells listeners by signals what became of it. Each
 * way out begins with "closing", during which a window may call cannotSave, and ends with
 * "returned" or "closed". HandOver does this for libraries and for open(), and its end() decides
 * which file is opened again. Changes by other programs are gathered in m_others and passed on by
 * followOthers, which holds back while counters or a transaction show that the job is in use.
 */
#include "JobSession.h"

#include "Failure.h"
#include "JobSummary.h"
#include "Messages.h"
#include "OlderJobs.h"
#include "Options.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "frmAutoCompactDB.h"
#include "mdlLXConst.h"
#include "mdlRecent.h"

#include <QFileInfo>
#include <QGuiApplication>
#include <QPointer>
#include <QScopedValueRollback>

#include <utility>

JobSession::JobSession(ProjectDatabase& job, QObject* parent)
    : QObject(parent), m_job(job), m_others([this] { followOthers(); }) {
    // The job isn't owned here and may outlive the session, so its callback checks a QPointer
    // instead of keeping a bare one.
    m_job.WhenOthersWrite([session = QPointer(this)] {
        if (session) session->m_others.request();
    });
    connect(this, &JobSession::idle, this, [this] { m_others.request(); });
    connect(qApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive) m_others.request();
    });
}

void JobSession::tellNotices() {
    for (const QString& notice : m_job.TakeNotices())
        Messages::warn(nullptr, notice);
}

void JobSession::tellOfOpenedFile() {
    tellNotices();
    // The times are part of the text. A file already told of stays silent while its time is the
    // same; saved again a minute later, it makes a new entry and a new warning.
    const QStringList told = std::exchange(m_databasesBeside, {});
    for (const QFileInfo& other : DatabasesBeside(file()))
        m_databasesBeside << other.fileName() + other.lastModified().toString("（yyyy/MM/dd hh:mm）");
    if (m_databasesBeside.isEmpty() || m_databasesBeside == told) return;
    Messages::warn(
        nullptr,
        "この工事のフォルダに、別のデータベースがあります。\n\n" + Messages::listOf(m_databasesBeside, 5) +
            "\n\nほかのパソコンでの作業など、この工事データにない写真や文字が入っていることがあります。\n"
            "取り出し方は、ヘルプの「ほかの人と使う工事」をご覧ください。");
}

void JobSession::tellOfGone(const JobChanges::Gone& gone, QHash<int, int> numbers) {
    for (const int photo : gone.photos)
        numbers[photo] = 0;
    // Gone wins over renumbered: with 5 to 8 in the numbers and 5 among the gone photos, listeners
    // get 5 to 0.
    if (!numbers.isEmpty()) emit photoNumbersChanged(numbers);
    if (!gone.folders.isEmpty()) emit foldersGone(gone.folders);
}

void JobSession::followOthers() {
    if (!isOpen() || isBusy() || isInCommand() || m_isFollowing || m_job.GetTransactionDepth() > 0)
        return; // their end asks again
    const QScopedValueRollback following(m_isFollowing, true);
    tellNotices();
    // Both are asked before ChangesOfOthers, so that what it brings in can be told from what was
    // there.
    const StandardSettings standard = m_job.GetStandardSettings();
    const bool isAnotherFile = m_job.IsReplaced();
    const auto gone =
        attemptOr(std::optional<JobChanges::Gone>(), [this] { return m_job.ChangesOfOthers(); });
    // Empty also when reading failed: nothing is announced and nothing is marked as seen.
    if (!gone) return;
    tellOfGone(*gone);
    if (m_job.GetStandardSettings() != standard) emit standardChanged();
    if (isAnotherFile) { // what wasn't stored in the old one is stored now, and pictures are read again
        emit closing();
        emit returned();
    }
    emit foldersChanged();
    emit photosChanged(mdlLXConst::WholeJob);
    emit changedByOthers();
    // Marked only after the listeners have been told.
    attempt([this] { m_job.ChangesOfOthersSeen(); });
    if (isAnotherFile) tellOfOpenedFile();
}

bool JobSession::isOpen() const {
    return m_job.IsDatabaseOpen();
}

QString JobSession::file() const {
    return m_job.GetDatabaseFile();
}

bool JobSession::open(const QString& file) {
    const PointerHourglass hourglass;
    const QString found = Paths::resolve(file);
    if (!QFileInfo(found).isFile()) {
        Messages::warn(nullptr, "ファイルが見つかりません。");
        return false;
    }
    // Its constructor emits "closing", so cannotSave has been called by the time letsGo looks. It
    // comes after the check of the file, so a wrong path leaves the open job untouched.
    HandOver change(*this);
    if (!letsGo()) return false; // the old job comes back
    change.comesBackAs(found);
    return change.end();
}

bool JobSession::close(bool countsForCompaction) {
    if (!isOpen()) return true;
    // Cleared first, so that only a window that answers this closing counts.
    m_isUnsaved = false;
    emit closing();
    if (!letsGo()) {
        // The job never closed, but those who heard "closing" wait for one of the two signals that
        // end it.
        emit returned();
        return false;
    }
    {
        const Busy busy(*this);
        // Kept now, since the compaction window needs the name after the job is closed.
        const QString jobFile = file();
        if (m_job.CloseProjectDatabase(countsForCompaction)) {
            frmAutoCompactDB window;
            window.FileName = jobFile;
            window.BKFileCopy = Options::isOn(Option::MainteAutoBackupDB);
            window.exec();
        }
    }
    emit closed();
    return true;
}

void JobSession::tellOfPhotos(const QList<int>& photoIds) {
    if (photoIds.isEmpty()) return;
    const Snapshot state(m_job.RequireConnection());
    for (const int photo : photoIds)
        emit photoChanged(photo);
}

bool JobSession::letsGo() {
    // Without unsaved changes nobody is asked. The flag is cleared either way, so an old answer
    // can't block the next closing.
    return !std::exchange(m_isUnsaved, false) ||
           Messages::ask(nullptr,
                         "保存できなかった変更があります。工事データを閉じると、その変更は失われます。\n"
                         "このまま閉じますか?",
                         {}, QMessageBox::No, QMessageBox::Warning);
}

JobSession::Busy::Busy(JobSession& session) : m_session(session) {
    ++m_session.m_busy;
}

JobSession::Busy::~Busy() {
    // Only the outermost one reports idle; attempt keeps a listener's exception inside the
    // destructor.
    if (--m_session.m_busy == 0) attempt([this] { emit m_session.idle(); });
}

JobSession::HandOver::HandOver(JobSession& session) : m_session(session), m_file(session.file()) {
    Q_ASSERT(session.m_job.GetTransactionDepth() == 0); // closing would commit half of it
    session.m_isUnsaved = false;
    if (session.isOpen()) {
        emit session.closing();
        attempt([&] {
            // Changes up to now are gathered here, and the last one is noted so that end() can add
            // those made while the job was away.
            m_gone = session.m_job.ChangesOfOthers().value_or(m_gone);
            m_lastChange = JobChanges::last(session.m_job.RequireConnection());
        });
    }
    m_busy.emplace(session);
    session.m_job.CloseProjectDatabase(false);
}

JobSession::HandOver::~HandOver() {
    // An engaged m_busy means that end() hasn't taken the job back yet.
    if (m_busy) attempt([this] { end(); });
}

JobSession::Command::Command(JobSession& session) : m_session(session) {
    ++m_session.m_commands;
}

JobSession::Command::~Command() {
    if (--m_session.m_commands == 0) m_session.m_others.request();
}

static void remember(const QString& file) {
    mdlRecent::AddRecentFile(file);
    // Two steps up: for /jobs/bridge/data.db the first gives /jobs/bridge, the second /jobs.
    const QString dataFolder = QFileInfo(QFileInfo(file).path()).path(); // that of all jobs
    if (QFileInfo(dataFolder).isDir()) mdlRecent::AddRecentFolder(dataFolder);
}

bool JobSession::HandOver::end() {
    ProjectDatabase& job = m_session.m_job;
    const bool isAnother = !m_back.isEmpty();
    if (isAnother) {
        // Emptied before the update, so m_back stays empty when that throws, and the old job is
        // wanted again.
        const QString another = std::exchange(m_back, {});
        basErrTrap::reported([&] { m_back = OlderJobs::BringUpToDate(another, nullptr); });
    }
    const bool isRefused = isAnother && m_back.isEmpty(); // the user has said so, or knows why
    // No other file gives the old job; no other file and m_isGone gives nothing; otherwise the new
    // file is wanted.
    const QString wanted = m_back.isEmpty() && !m_isGone ? m_file : m_back;
    const auto open = [&](const QString& file) {
        return basErrTrap::reported([&] { return job.OpenProjectFile(file); });
    };
    const bool cameBack = wanted.isEmpty() || open(wanted);
    if (!cameBack) {
        Messages::warn(nullptr, "ファイルの読み込みに失敗しました。");
        // When another file fails, the old job is tried. The result still stays false.
        if (wanted != m_file && !m_file.isEmpty()) open(m_file);
    }
    // Those who hear of it may use the job again.
    m_busy.reset();
    if (!m_file.isEmpty() && m_session.file() == m_file) {
        attempt([&] {
            if (!m_lastChange) return;
            const JobChanges::Gone since = JobChanges::since(job.RequireConnection(), *m_lastChange);
            m_gone.photos += since.photos;
            m_gone.folders += since.folders;
        });
        m_session.tellOfGone(m_gone, m_numbers);
        emit m_session.returned();
    } else {
        // Another job starts with nothing told, so its neighbours are warned of even if their
        // names and times match.
        m_session.m_databasesBeside.clear();
        if (!m_file.isEmpty()) emit m_session.closed();
        if (m_session.isOpen()) {
            remember(m_session.file());
            emit m_session.opened();
        }
    }
    m_session.tellOfOpenedFile();
    return cameBack && !isRefused;
}
