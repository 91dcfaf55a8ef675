// The door to the check: runs it over a medium or over files made from a job, and keeps the findings of the
// latest run.
#pragma once

#include "CheckUnit.h"

#include <QObject>

class QWidget;

class DataCheck : public QObject {
    Q_OBJECT

public:
    using QObject::QObject;

    // The codes of the standards, 0 for none.
    int StandardTypeIndexC = 6;
    int StandardTypeIndexD = 4;
    int StandardTypePhoto = 9;
    QString PathIndex;
    QString PathPhoto;
    CheckSettings::Rules Rules = CheckSettings::Rules::Chosen;

    // Both return when the run is over.
    void Start();
    // The medium is checked disc by disc; the owner's windows ask for them.
    void StartonChkWizard(QWidget* owner, const QString& mediaDir);

    // Stops a run, from a handler of its events.
    void Cancel();
    // Whether the latest run went to its end. One that didn't tells why by a finding, unless it was
    // cancelled.
    bool isComplete() const { return m_isComplete; }
    bool Canceled() const { return m_unit && m_unit->AbortFlag(); }

    bool DataChecked() const { return m_unit != nullptr; }
    void ResetDataCheck();

    std::shared_ptr<ErrLogs> ErrorLogs() const { return m_unit ? m_unit->ErrorLogs : nullptr; }
    std::shared_ptr<PicInfo3s> PicInfos() const { return m_unit ? m_unit->PicInfos : nullptr; }
    int ErrorLogsCount() const { return m_unit ? m_unit->ErrorLogs->Count() : 0; }
    int ErrCountKoji() const { return count(CheckList::Index); }
    int ErrCountKoji_JS() const { return count(CheckList::Supplement); }
    int ErrCountPhoto() const { return count(CheckList::Photos); }

signals:
    void UpdateProgress(double share);
    void UpdateStatus(const QString& phase, const QString& detail);

private:
    void run(bool isMedium, MediaPrompts* prompts);
    int count(CheckList list) const;

    std::shared_ptr<CheckUnit> m_unit;
    bool m_isComplete = false;
};
