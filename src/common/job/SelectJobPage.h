// The page of a wizard on which the user picks a job: the one that he works on, or another one by its
// database.
//
//   auto* page = new SelectJobPage(file, {.hint = "…", .other = "バックアップするデータを選択する(&U)"});
//   page->look = [](const QString& file) { … throw Failure(…, "why this job won't do"); … return note; };
#pragma once

#include "JobSummary.h"
#include "JobSummaryPane.h"

#include <QWidget>

#include <functional>

class QLabel;
class QLineEdit;
class QPushButton;
class QRadioButton;

class SelectJobPage : public QWidget {
    Q_OBJECT

public:
    struct Look {
        QString hint;
        QString other = {}; // than the current job; empty: there is no current one, the user picks any
        QList<JobSummaryPane::Row> rows = {JobSummaryPane::Name, JobSummaryPane::Place, JobSummaryPane::Begin,
                                           JobSummaryPane::End};
        QString fileCaption = "%1データ :"; // "%1" stands for 工事 or 業務
    };
    SelectJobPage(const QString& currentFile, const Look& look); // no file: no job is open

    // What the wizard has to know of a job. The text is for the user, below the job; a Failure refuses it.
    std::function<QString(const QString& file)> look;

    // Reads the chosen job again, and tells what is wrong with it.
    void load();
    const QString& file() const { return m_file; } // empty while there is none that will do
    const JobSummary& summary() const { return m_summary; }

signals:
    void jobChanged();

private:
    void chooseFile();
    void read(const QString& file);
    void show();

    const QString m_currentFile;
    const QString m_fileCaption;
    QString m_otherFile;
    QString m_file;
    JobSummary m_summary;
    QString m_note;

    QRadioButton* optCurrent;
    QLabel* lblFault; // why the current job won't do
    QRadioButton* optOther;
    QLabel* lblFile;
    QLineEdit* txtFile;
    QPushButton* cmdSelect;
    JobSummaryPane* fraData;
    QLabel* lblNote;
};
