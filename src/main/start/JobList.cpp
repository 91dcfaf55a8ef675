/*
 * Shows jobs as rows of a tree while their files are still being read. fill() empties the rows,
 * summaries and reasons and starts a background reading; each result goes to add(), and finish()
 * then picks the selection and shows the failure texts gathered on the way. The file path is the
 * key that ties a row, its entry in m_files and its summary together. m_files decides which
 * results still count, so removing or renaming a job has to change it as well as the row.
 */
#include "JobList.h"

#include "Failure.h"
#include "FileAccess.h"
#include "Icons.h"
#include "Messages.h"
#include "basErrTrap.h"
#include "basFileExist.h"
#include "basFileIO.h"

#include <QHeaderView>
#include <QSet>

#include <algorithm>

static const QString newKey = QStringLiteral("NEW");

static QString folderName(const QString& file) {
    return basFileIO::GetFileName(basFileIO::GetParentPath(file));
}

// A job that can't be read shows too: it can be repaired, or opened later.
static JobSummary without(JobObstacle obstacle, const QString& name) {
    JobSummary summary;
    summary.Obstacle = obstacle;
    summary.Name = name;
    return summary;
}

JobList::Job JobList::read(const QString& file) {
    using enum JobObstacle;
    const auto away = [&] { return Job{file, without(Away, "< 接続されていないデータ >"), {}}; };
    if (!basFileIO::AnswersInTime(file)) return away();
    const QString present = FileAccess::placeOf(file);
    if (!basFileExist::FileExists(present)) return away();
    try {
        // A result without a summary makes no row: add() tests for it.
        return {file, ReadJobSummary(present), {}};
    } catch (...) {
        const Failure failure = basErrTrap::CurrentFailure();
        if (failure.number() == Failure::DatabaseDamaged)
            return {file, without(Damaged, "< 読み取れないデータ >"), {}};
        if (failure.number() == Failure::DatabaseLocked)
            return {file, without(InUse, "< 使用中のデータ >"), {}};
        // The name can't be known here, so the folder's name takes its place. Only this case
        // carries a reason, which finish() shows to the user.
        return {file, without(Unreadable, folderName(file)), failure.description()};
    }
}

JobList::JobList(QWidget* parent) : ListView({"工事名", "フォルダ名"}, parent) {
    header()->setStretchLastSection(true);
    setTextElideMode(Qt::ElideMiddle); // names often differ by their ends alone: "(その2)工事"
}

void JobList::fill(const QStringList& files, const QString& preferred) {
    clear();
    m_summaries.clear();
    m_reasons.clear();
    m_files = files;
    m_preferred = preferred;
    if (m_offersNew) ListView::add(newKey, {"< 新規作成 >", {}});

    // The task works on its own copy of the paths, because removeJob() and replaceJob() may change
    // m_files while it runs. read() is static and touches no member.
    m_reading.start([files](QPromise<Job>& jobs) {
        for (const QString& file : files) {
            if (jobs.isCanceled()) break;
            jobs.addResult(read(file));
        }
    });
}

void JobList::add(const Job& job) {
    if (!m_files.contains(job.file)) return; // removed meanwhile
    if (job.summary) showJob(ListView::add(job.file, {}), job.file, *job.summary);
    if (!job.reason.isEmpty()) m_reasons << job.reason;
}

void JobList::finish() {
    QTreeWidgetItem* preferred = item(m_preferred);
    // currentFile() is also empty on the "< 新規作成 >" row, so a selection there still gives way to
    // the preferred or first job.
    const bool isChosen = !currentFile().isEmpty(); // the user was faster
    if (QTreeWidgetItem* job = preferred ? preferred : row(m_offersNew ? 1 : 0); job && !isChosen)
        setCurrentItem(job);
    static QSet<QString> told; // once for all jobs of a place
    // The reasons are moved out first, so the loop walks a list of its own even if m_reasons
    // changes while a message is open.
    for (const QString& reason : std::exchange(m_reasons, {})) {
        // The first line of a reason counts as its kind: two reasons that differ only further down
        // give one message until the program ends.
        const QString kind = reason.section(u'\n', 0, 0);
        if (told.contains(kind)) continue;
        told << kind;
        Messages::warn(window(), reason, window()->windowTitle());
    }
}

// Each older version has a colour of its own, and jobs of the delivery-data program have another picture.
static QIcon iconOf(const QString& file, const JobSummary& summary) {
    if (summary.Obstacle != JobObstacle::None) return Icons::get("warning");
    constexpr int oldest = 3;
    // Version 3 gives 1 as the second argument, version 5 gives 3.
    return Icons::get(IsHestrelJob(file) ? "documents" : "job", summary.DataVersion - oldest + 1);
}

void JobList::showJob(QTreeWidgetItem* row, const QString& file, const JobSummary& summary) {
    m_summaries.insert(file, summary);
    row->setIcon(0, iconOf(file, summary));
    row->setText(0, summary.Name);
    row->setToolTip(0, summary.Name);
    row->setText(1, folderName(file));
    row->setToolTip(1, file);
}

// Reads in the caller's thread, unlike fill(). Without a summary the row stays as it was, and a
// failure's reason isn't shown.
void JobList::refreshJob(const QString& file) {
    QTreeWidgetItem* row = item(file);
    if (!row) return;
    if (const Job job = read(file); job.summary) showJob(row, file, *job.summary);
}

bool JobList::isNewSelected() const {
    return currentItem() && key(currentItem()) == newKey;
}

QString JobList::currentFile() const {
    return currentItem() && !isNewSelected() ? key(currentItem()) : QString();
}

void JobList::removeJob(const QString& file) {
    // With the path gone from m_files, add() drops a result that is still on its way.
    m_files.removeAll(file);
    delete item(file);
}

void JobList::replaceJob(const QString& file, const QString& newFile) {
    std::ranges::replace(m_files, file, newFile);
    if (m_reading.isRunning()) return fill(m_files, newFile); // it looks for the old name
    m_summaries.insert(newFile, m_summaries.value(file));
    QTreeWidgetItem* row = item(file);
    if (!row) return;
    setKey(row, newFile);
    row->setText(1, folderName(newFile));
    row->setToolTip(1, newFile);
}

void JobList::resizeEvent(QResizeEvent* event) {
    ListView::resizeEvent(event);
    // The last section stretches, so setting the first to half the width shares the view equally.
    header()->resizeSection(0, viewport()->width() / 2);
}
