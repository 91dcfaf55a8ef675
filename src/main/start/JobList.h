// A list of jobs with their folders. It fills by and by, one job a turn of the event loop, and can be used
// meanwhile. What isn't a job any more is left out; one that is damaged, in use or away is shown as such.
#pragma once

#include "JobSummary.h"
#include "ListView.h"

#include <QHash>
#include <QTimer>

class JobList : public ListView {
    Q_OBJECT

public:
    explicit JobList(QWidget* parent = nullptr);

    // Lists the jobs of these files anew. The preferred one is selected at the end, else the first.
    void fill(const QStringList& files, const QString& preferred = {});
    // A first row "< 新規作成 >".
    void offerNew() { m_offersNew = true; }

    bool isNewSelected() const;
    QString currentFile() const; // the selected job's database; empty when none is selected
    JobSummary summaryOf(const QString& file) const { return m_summaries.value(file); }

    void refreshJob(const QString& file); // reads it again, after a repair
    void removeJob(const QString& file);
    void replaceJob(const QString& file, const QString& newFile); // its folder has a new name

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    void addNext();
    void showJob(QTreeWidgetItem* row, const QString& file, const JobSummary& summary);

    bool m_offersNew = false;
    QStringList m_pending;
    QString m_preferred;
    QHash<QString, JobSummary> m_summaries;
    QTimer tmrShowKojiList;
};
