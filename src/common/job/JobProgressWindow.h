// The progress of work that changes a job in one or many transactions. Whether the user gives up is asked
// between them: while one is open, everybody else would wait for his answer.
#pragma once

#include "ProgressWindow.h"
#include "ProjectDatabase.h"

class JobProgressWindow : public ProgressWindow {
public:
    JobProgressWindow(const ProjectDatabase& job, QWidget* owner, const QString& caption,
                      const QString& question, const QString& questionTitle = {})
        : ProgressWindow(owner, caption, question, questionTitle), m_job(job) {}

protected:
    bool canAsk() const override { return m_job.GetTransactionDepth() == 0; }

private:
    const ProjectDatabase& m_job;
};
