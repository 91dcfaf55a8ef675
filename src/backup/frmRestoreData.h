// The wizard that brings a job back from a backup set.
#pragma once

#include "BackupWizard.h"

#include <memory>

class JobRestore;
class QGroupBox;
class QLabel;
class QLineEdit;
struct BackupLog;

class frmRestoreData : public BackupWizard {
    Q_OBJECT

public:
    explicit frmRestoreData(QWidget* owner);
    ~frmRestoreData() override;
    const QString& restoredFolder() const { return m_restoredFolder; } // empty when no job came back

private:
    QWidget* selectPage();
    void addPages();
    void propose();
    void chooseLog();
    bool load(const QString& path);
    void show(const BackupLog& log);
    QString summary() const;
    bool leaveConfirm();
    Outcome run();

    std::unique_ptr<JobRestore> m_restore; // none without a log
    QString m_restoredFolder;
    QLineEdit* txtSelectData;
    QGroupBox* fraKoji;
    QLabel* m_captions[6];
    QLabel* m_texts[6];
};
