// The door to the check: runs it over a medium or over files made from a job, and keeps the findings of the
// latest run, which it shows in a list.
#pragma once

#include "CheckUnit.h"
#include "LXXMLC8.h"

#include <QPointer>

class frmDataCheckReport;

class DataCheck final : public LXXMLC8::DataCheck {
    Q_OBJECT

public:
    ~DataCheck() override;

    CheckSettings::Rules Rules = CheckSettings::Rules::Chosen;

    void Start(Progress& progress) override;
    // The medium is checked disc by disc; the owner's windows ask for them.
    void StartonChkWizard(QWidget* owner, const QString& mediaDir, Progress& progress);

    void ShowCheckSetting(EditType type, int standard, QWidget* owner) override;

    bool isComplete() const override { return m_isComplete; }
    bool Canceled() const override { return m_unit && m_unit->AbortFlag(); }

    bool DataChecked() const override { return m_unit != nullptr; }
    void ResetDataCheck() override;

    void ShowCheckList(QWidget* owner, List list = FullestList) override;
    void HideCheckList() override;
    bool ListVisible() const override;

    std::shared_ptr<ErrLogs> ErrorLogs() const override { return m_unit ? m_unit->ErrorLogs : nullptr; }
    std::shared_ptr<PicInfo3s> PicInfos() const override { return m_unit ? m_unit->PicInfos : nullptr; }
    int ErrorLogsCount() const override { return m_unit ? m_unit->ErrorLogs->Count() : 0; }
    int ErrCountKoji() const override { return count(CheckList::Index); }
    int ErrCountKoji_JS() const override { return count(CheckList::Supplement); }
    int ErrCountPhoto() const override { return count(CheckList::Photos); }

private:
    void run(bool isMedium, MediaPrompts* prompts, Progress& progress);
    void tellOfOwnRules();
    int count(CheckList list) const;

    std::shared_ptr<CheckUnit> m_unit;
    bool m_isComplete = false;
    QPointer<frmDataCheckReport> m_list;
};
