// A list of jobs with their folders. They are read beside the window's thread, since their server may be
// slow, and the list can be used meanwhile. What isn't a job any more is left out; one that is damaged, in
// use or away is shown as such.
#pragma once

#include "Background.h"
#include "JobSummary.h"
#include "ListView.h"

#include <QHash>

#include <optional>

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
    struct Job {
        QString file;
        std::optional<JobSummary> summary;
        QString reason; // why it can't be read, unless the name tells it
    };
    static Job read(const QString& file);
    void add(const Job& job);
    void finish();
    void showJob(QTreeWidgetItem* row, const QString& file, const JobSummary& summary);

    bool m_offersNew = false;
    QStringList m_files;
    QString m_preferred;
    QHash<QString, JobSummary> m_summaries;
    QStringList m_reasons;
    BackgroundReading<Job> m_reading{[this](const Job& job) { add(job); }, [this] { finish(); }};
};
