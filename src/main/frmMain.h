// The main window: menus, tool bars and the panes of the open job. Commands and panes stand in files of
// their own; the window only brings them together.
//
// A new command: its row in MainCommands, its rule in ToolStates, its handler in a ...Commands.cpp.
#pragma once

#include "CommandBars.h"
#include "JobSession.h"
#include "ToolStates.h"

#include <QMainWindow>

#include <functional>

class frmMain : public QMainWindow {
    Q_OBJECT

public:
    frmMain();

    CommandBars* atbMain;
    JobSession session;

    // Says what runs for commands (ids apart by blanks). A command without a handler stays greyed.
    using Handler = std::function<void()>;
    void handle(const QString& ids, const Handler& handler);
    void run(const QString& id);

    // What the enabling of commands depends on. Whoever changes it calls UpdateToolStates.
    MainState state;
    void UpdateToolStates();

    // Captions that name the management information of the job's standard, or the classification file.
    void SetStandardCaptions(const QString& infoName);
    void SetTaikeiCaptions(const QString& title);

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    bool canRun(const QString& id) const;
    void restorePlace();
    void savePlace();

    QHash<QString, Handler> m_handlers;
};
