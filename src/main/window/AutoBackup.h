// The mirror of the open job, from time to time while the user works, or when he asks for it.
#pragma once

#include "LXBAKUP8.h"

#include <QTimer>

#include <memory>

class CommandContext;
class QLabel;

class AutoBackup : public QObject {
    Q_OBJECT

public:
    explicit AutoBackup(CommandContext& context);

    void startNow(QWidget* owner);
    // While a backup runs, the user is asked; false when it is to go on.
    bool mayInterrupt(const QString& question);

    QLabel* const status; // what the user should know about the one in the background

private:
    LXBAKUP8::Backup* backup();
    bool isWanted() const;
    void tick();
    void startWhenDue();
    void tell(const QString& text);
    void stop();
    void pause();
    void resume();
    void forget();
    void partFromOriginal();
    void tellOfParting(bool isParted);

    CommandContext& m_context;
    std::unique_ptr<LXBAKUP8::Backup> m_backup; // made on first use
    QTimer tmrBackup;                           // once a minute
    int m_minutes = 0;                          // since the last backup
    bool m_isPaused = false;                    // others have the job
};
