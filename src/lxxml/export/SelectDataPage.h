// The page of the export wizard on which the user picks the job.
#pragma once

#include "ExportJob.h"

#include <QWidget>

class QFormLayout;
class QGroupBox;
class QLabel;
class QLineEdit;
class QPushButton;
class QRadioButton;

class SelectDataPage : public QWidget {
    Q_OBJECT

public:
    explicit SelectDataPage(const QString& currentFile); // empty: no job is open

    // Reads the chosen job again, and tells what is wrong with it.
    void load();
    const std::optional<ExportJob>& job() const { return m_job; }

signals:
    void jobChanged();

private:
    void chooseFile();
    void show(const std::optional<ExportJob>& job);

    QString m_currentFile;
    QString m_otherFile;
    std::optional<ExportJob> m_job;

    QRadioButton* optCurrent;
    QLabel* lblFault; // why the open job can't be exported
    QRadioButton* optOther;
    QLineEdit* txtFile;
    QPushButton* cmdSelect;
    QGroupBox* fraInfo;
    QFormLayout* m_form;
    QLabel* lblFile;
    QLabel* lblValues[4]; // name, place, beginning and end
    QLabel* lblLeftOut;
};
