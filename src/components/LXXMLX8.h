// LXXMLX8: delivery media made from a job and read back into one, and the check of a job before one is made.
#pragma once

#include "LXXMLC8.h"

namespace LXXMLX8 {

class XMLExport : public QObject {
    Q_OBJECT

public:
    QString CurrentEditFile; // the database of the job that the wizard offers first; its owner has closed it

    virtual void StartWizard(QWidget* owner) = 0; // returns when the user has closed it
};

class XMLImport : public QObject {
    Q_OBJECT

public:
    bool DisableOpen = false; // the new job isn't offered to be opened

    virtual void StartWizard(QWidget* owner) = 0; // returns when the user has closed it
    virtual QString ThisFile() const = 0;         // the database of the new job; empty when none was made
    virtual bool OpenThisFile() const = 0;        // whether the user wants to go on with it
};

// Checks a job by the files that a medium would carry. The list of findings is that of LXXMLC8::DataCheck.
class XMLCheck : public QObject {
    Q_OBJECT

public:
    // Shows how far the check is, then what came of it: a message, or the list when there are findings.
    virtual void Start(const QString& databaseFile, QWidget* owner) = 0;
    virtual void ShowCheckSetting(LXXMLC8::DataCheck::EditType type, int standard, QWidget* owner) = 0;

    virtual bool DataChecked() const = 0;
    virtual void ResetDataCheck() = 0;
    virtual std::shared_ptr<ErrLogs> ErrorLogs() const = 0; // of the latest run; null without one
    virtual int ErrorLogsCount() const = 0;

    virtual void ShowCheckList(QWidget* owner) = 0;
    virtual void HideCheckList() = 0;
    virtual bool ListVisible() const = 0;

signals:
    void Jump(LXXMLC8::DataCheck::List list, int item);
    void StartDataCheck();
    void ListHide();
    void ListShow();
};

} // namespace LXXMLX8
