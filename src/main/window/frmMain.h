// The main window: menus, tool bars and the panes of the open job. Commands and panes stand in files of
// their own; the window only brings them together.
//
// A new command: its row in MainCommands, its rule in ToolStates, its handler in a ...Commands.cpp.
#pragma once

#include "CommandContext.h"

#include <QMainWindow>

class QLabel;

class frmMain : public QMainWindow {
    Q_OBJECT

public:
    frmMain();

    CommandBars* atbMain;
    JobSession session;
    FolderPane* folders;
    PhotoPane* photos;
    MainFormView* panes; // which of them are shown
    CommandContext commands;

protected:
    void changeEvent(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;

private:
    void layOut();
    void listen();
    void jobChanged();
    void restorePlace();

    QLabel* m_status;
};
