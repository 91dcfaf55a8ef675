// The mirror of the open job.
#pragma once

#include "LXBAKUP8.h"

#include <QThread>

#include <atomic>
#include <memory>

class Backup final : public LXBAKUP8::Backup {
    Q_OBJECT

public:
    ~Backup() override { EndBackup(); }

    void StartBackup(const QString& SrcPath, const QString& BackupPath, Mode mode, QWidget* owner) override;
    void EndBackup() override;
    bool Busy() const override { return m_thread != nullptr; }

private:
    std::unique_ptr<QThread> m_thread;         // there is one while it works in the background
    std::shared_ptr<std::atomic<bool>> m_stop; // the thread may outlive this
};
