// What the commands of the main window work with, and where they say what they do. A file of commands sees
// this, never the window itself.
#pragma once

#include "CommandBars.h"
#include "Deferred.h"
#include "JobSession.h"
#include "ToolStates.h"

#include <QObject>

#include <functional>

class FolderPane;
class MainFormView;
class PhotoPane;
class QWidget;

class CommandContext : public QObject {
    Q_OBJECT

public:
    CommandContext(QWidget* window, JobSession& session, CommandBars* atbMain, MainFormView* panes,
                   FolderPane* folders, PhotoPane* photos);

    QWidget* const window; // owns the dialogs of commands
    JobSession& session;
    CommandBars* const atbMain;
    MainFormView* const panes; // which of them are shown
    FolderPane* const folders;
    PhotoPane* const photos;

    // Says what runs for commands (ids apart by blanks). A command without a handler stays greyed. One that
    // means something else in each pane (copy, delete) has a handler for each; the pane used last counts.
    using Handler = std::function<void()>;
    void handle(const QString& ids, const Handler& handler, const QWidget* pane = nullptr);
    void run(const QString& id);
    // The same for what is no command of the bars. Selected photos are in view when the step begins, and at
    // their new place when it has ended. Nothing is done when others have changed what the user has chosen.
    void workWith(Subject subject, const Handler& step);
    // The keyboard works in the tree or among the photos again, as it does after a dialog.
    void takeFocusBack();

    // What the enabling of commands depends on. Whoever knows a part of it fills that in when asked.
    MainState state;
    QString planFile;  // a linked product's, with folders for the job
    QString linkedJob; // the one with which it started the program
    void fillState(const std::function<void(MainState&)>& part) { m_stateParts << part; }
    void UpdateToolStates();
    void updateSoon() { m_update.request(); } // once for all changes of this turn of the event loop

    // Captions that name the management information of the job's standard, or the classification file.
    void SetStandardCaptions(const QString& infoName);
    void SetTaikeiCaptions(const QString& title);

signals:
    void updated();
    void mastersChanged(); // by others than the editors of a window

private:
    Handler handlerOf(const QString& id) const;
    // Shows what other programs have done to the job. False when that was done to the subject, which the user
    // has chosen: he has been told, and chooses again.
    bool isStillChosen(Subject subject);
    void focusChanged(const QWidget* now);

    const QWidget* m_activePane;
    QHash<QString, QHash<const QWidget*, Handler>> m_handlers;
    QHash<QString, Subject> m_subjects; // of commands, as things stand
    QList<std::function<void(MainState&)>> m_stateParts;
    Deferred m_update{[this] { UpdateToolStates(); }};
};
