#include "JobList.h"

#include "Failure.h"
#include "Icons.h"
#include "Messages.h"
#include "basErrTrap.h"
#include "basFileExist.h"
#include "basFileIO.h"

#include <QFileInfo>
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

// The reason is for the user, unless the name tells it.
static std::optional<JobSummary> readSummary(const QString& file, QString& reason) {
    using enum JobObstacle;
    if (!basFileIO::AnswersInTime(file) || !basFileExist::FileExists(file))
        return without(Away, "< 接続されていないデータ >");
    try {
        return ReadJobSummary(file);
    } catch (...) {
        const Failure failure = basErrTrap::CurrentFailure();
        if (failure.number() == Failure::DatabaseDamaged) return without(Damaged, "< 読み取れないデータ >");
        if (failure.number() == Failure::DatabaseLocked) return without(InUse, "< 使用中のデータ >");
        reason = failure.description();
        return without(Unreadable, folderName(file));
    }
}

JobList::JobList(QWidget* parent) : ListView({"工事名", "フォルダ名"}, parent) {
    header()->setStretchLastSection(true);
    connect(&tmrShowKojiList, &QTimer::timeout, this, &JobList::addNext);
}

void JobList::fill(const QStringList& files, const QString& preferred) {
    clear();
    m_summaries.clear();
    m_pending = files;
    m_preferred = preferred;
    if (m_offersNew) add(newKey, {"< 新規作成 >", {}});
    tmrShowKojiList.start(0);
}

void JobList::addNext() {
    if (m_pending.isEmpty()) {
        tmrShowKojiList.stop();
        QTreeWidgetItem* preferred = item(m_preferred);
        const bool isChosen = !currentFile().isEmpty(); // the user was faster
        if (QTreeWidgetItem* job = preferred ? preferred : row(m_offersNew ? 1 : 0); job && !isChosen)
            setCurrentItem(job);
        return;
    }
    const QString file = m_pending.takeFirst();
    QString reason;
    if (const auto summary = readSummary(file, reason)) showJob(add(file, {}), file, *summary);
    static QSet<QString> told; // once for all jobs of a place
    const QString kind = reason.section(u'\n', 0, 0);
    if (reason.isEmpty() || told.contains(kind)) return;
    told << kind;
    tmrShowKojiList.stop(); // while the message shows
    Messages::warn(window(), reason, window()->windowTitle());
    tmrShowKojiList.start();
}

// Each older version has a colour of its own, and jobs of the delivery-data program have another picture.
static QIcon iconOf(const QString& file, const JobSummary& summary) {
    if (summary.Obstacle != JobObstacle::None) return Icons::get("warning");
    constexpr int oldest = 3;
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

void JobList::refreshJob(const QString& file) {
    QTreeWidgetItem* row = item(file);
    if (!row) return;
    QString reason;
    if (const auto summary = readSummary(file, reason)) showJob(row, file, *summary);
}

bool JobList::isNewSelected() const {
    return currentItem() && key(currentItem()) == newKey;
}

QString JobList::currentFile() const {
    return currentItem() && !isNewSelected() ? key(currentItem()) : QString();
}

void JobList::removeJob(const QString& file) {
    m_pending.removeAll(file);
    delete item(file);
}

void JobList::replaceJob(const QString& file, const QString& newFile) {
    std::replace(m_pending.begin(), m_pending.end(), file, newFile);
    m_summaries.insert(newFile, m_summaries.value(file));
    QTreeWidgetItem* row = item(file);
    if (!row) return;
    setKey(row, newFile);
    row->setText(1, folderName(newFile));
    row->setToolTip(1, newFile);
}

void JobList::resizeEvent(QResizeEvent* event) {
    ListView::resizeEvent(event);
    header()->resizeSection(0, viewport()->width() / 2);
}
