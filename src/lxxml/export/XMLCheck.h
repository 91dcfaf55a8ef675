// The check of a job by the files that a medium would carry. It makes them in a folder of its own, has the
// check of LXXMLC8 read them, and passes on what the result list asks for.
#pragma once

#include "LXXMLX8.h"

#include <memory>

class XMLCheck final : public LXXMLX8::XMLCheck {
public:
    void Start(const QString& databaseFile, QWidget* owner) override;

    void ShowCheckSetting(LXXMLC8::DataCheck::EditType type, int standard, QWidget* owner) override {
        if (CreateDataCheck()) m_check->ShowCheckSetting(type, standard, owner);
    }

    bool DataChecked() const override { return m_check && m_check->DataChecked(); }
    void ResetDataCheck() override;
    std::shared_ptr<ErrLogs> ErrorLogs() const override { return m_check ? m_check->ErrorLogs() : nullptr; }
    int ErrorLogsCount() const override { return m_check ? m_check->ErrorLogsCount() : 0; }

    void ShowCheckList(QWidget* owner) override;
    void HideCheckList() override;
    bool ListVisible() const override { return m_check && m_check->ListVisible(); }

    // Checks without telling what came of it. Returns why the job wasn't checked to the end; nothing when it
    // was.
    QString run(const QString& databaseFile, QWidget* owner);

private:
    bool CreateDataCheck();

    std::unique_ptr<LXXMLC8::DataCheck> m_check; // made when it is first needed
};
