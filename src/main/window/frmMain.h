// The main window: menus, tool bars and the panes of the open job. Commands and panes stand in files of
// their own; the window only brings them together.
//
// A new command: its row in MainCommands, its rule in ToolStates, its handler in a ...Commands.cpp.
#pragma once

#include "CommandBars.h"
#include "Deferred.h"
#include "JobSession.h"
#include "ToolStates.h"

#include <QMainWindow>

#include <functional>

class FolderPane;
class MainFormView;
class PhotoPane;
class QLabel;

class frmMain : public QMainWindow {
    Q_OBJECT

public:
    frmMain();

    CommandBars* atbMain;
    JobSession session;
    MainFormView* panes; // which of them are shown
    FolderPane* folders;
    PhotoPane* photos;

    // Says what runs for commands (ids apart by blanks). A command without a handler stays greyed. One that
    // means something else in each pane (copy, delete) has a handler for each; the pane used last counts.
    using Handler = std::function<void()>;
    void handle(const QString& ids, const Handler& handler, const QWidget* pane = nullptr);
    void run(const QString& id);

    // What the enabling of commands depends on. Whoever knows a part of it fills that in when asked.
    MainState state;
    void fillState(const std::function<void(MainState&)>& part) { m_stateParts << part; }
    void UpdateToolStates();
    void updateSoon() { m_update.request(); } // once for all changes of this turn of the event loop

    // Captions that name the management information of the job's standard, or the classification file.
    void SetStandardCaptions(const QString& infoName);
    void SetTaikeiCaptions(const QString& title);

signals:
    void commandsUpdated();

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    Handler handlerOf(const QString& id) const;
    void layOut();
    void listen();
    void jobChanged();
    void focusChanged(const QWidget* now);
    void restorePlace();
    void savePlace();

    QLabel* m_status;
    QWidget* m_activePane;
    QHash<QString, QHash<const QWidget*, Handler>> m_handlers;
    QList<std::function<void(MainState&)>> m_stateParts;
    Deferred m_update{[this] { UpdateToolStates(); }};
};
