/*
 * Connects command IDs with handlers and runs them under fixed conditions. For most commands, run
 * picks the handler for the pane used last, ends a cell edit, brings the tool states up to date
 * and passes the handler to workWith, which checks the selection against changes by others before
 * the step. UpdateToolStates gathers the state from the registered parts, derives the subjects
 * that run looks up, and enables a command only if it has a handler or is a menu. While the
 * session is busy, both run and UpdateToolStates do nothing.
 */
#include "CommandContext.h"

#include "FolderPane.h"
#include "MainCommands.h"
#include "MainFormView.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "PhotoTable.h"

#include <QApplication>
#include <QMenu>
#include <QSet>
#include <QToolBar>

#include <utility>

CommandContext::CommandContext(QWidget* window, JobSession& session, CommandBars* atbMain,
                               MainFormView* panes, FolderPane* folders, PhotoPane* photos)
    : window(window),
      session(session),
      atbMain(atbMain),
      panes(panes),
      folders(folders),
      photos(photos),
      m_activePane(folders) {
    connect(atbMain, &CommandBars::run, this, &CommandContext::run);
    connect(atbMain, &CommandBars::coming, this, [this] {
        this->folders->choose();
        m_update.finish();
    });
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget*, const QWidget* now) {
        if (now) focusChanged(now); // else the user looks at another program, or this window goes
    });
}

void CommandContext::focusChanged(const QWidget* now) {
    if (!panes->isAncestorOf(now)) return;
    const QWidget* pane = photos; // and so does the search pane
    if (folders->isAncestorOf(now)) pane = folders;
    // The exchange stores the new pane and returns the old one, so moves within one pane ask for
    // no update.
    if (std::exchange(m_activePane, pane) != pane) updateSoon();
}

void CommandContext::takeFocusBack() {
    if (panes->isAncestorOf(window->focusWidget())) return;
    (m_activePane == photos ? photos->view() : folders)->setFocus();
}

void CommandContext::handle(const QString& ids, const Handler& handler, const QWidget* pane) {
    for (const QString& id : ids.split(u' ', Qt::SkipEmptyParts))
        m_handlers[id].insert(pane, handler);
}

CommandContext::Handler CommandContext::handlerOf(const QString& id) const {
    // Lookup goes by the ID that menuTwin returns, so a handler must be registered under that one.
    // A handler for the active pane wins over the one for no pane, and without either an empty one
    // comes back.
    const auto handlers = m_handlers.value(MainCommands::menuTwin(id));
    return handlers.value(m_activePane, handlers.value(nullptr));
}

bool CommandContext::isStillChosen(Subject subject) {
    // Photos in the order of the list: what is pasted goes to one after the other.
    const auto chosen = [&] {
        // The list decides the order, not the selection: photos 5, 3, 8 with 8 and 5 selected give
        // 5, 8.
        const QList<int> selection = subject == Subject::Photos ? photos->selection() : QList<int>();
        const QSet<int> selected(selection.begin(), selection.end());
        QList<int> inOrder = photos->photos();
        inOrder.removeIf([&](int photo) { return !selected.contains(photo); });
        // A job subject gives folder 0 and no photos both times, so such a command is never
        // refused; for photos the folder counts too.
        return std::pair(subject == Subject::Job ? 0 : folders->currentFolder(), inOrder);
    };
    const auto before = chosen();
    session.followOthers();
    if (chosen() == before) return true;
    Messages::warn(window, "選択していた写真またはフォルダは、ほかのパソコンで変更されています。\n"
                           "現在の内容を表示しましたので、もう一度選択してください。");
    return false;
}

void CommandContext::run(const QString& id) {
    if (session.isBusy()) return;
    const Handler handler = handlerOf(id);
    if (!handler) return;
    // A text that can't be saved stays in its cell, and the user knows; those two ask whether to give it up.
    if (id == u"IDM_DBCLOSE" || id == u"IDM_QUIT") {
        const JobSession::Command command(session);
        return handler();
    }
    if (!photos->table()->endEdit()) return;
    // A pending update has to run first, as it renews m_subjects, which the next line reads.
    m_update.finish();
    workWith(m_subjects.value(MainCommands::menuTwin(id), Subject::Job), handler);
}

void CommandContext::workWith(Subject subject, const Handler& step) {
    if (!isStillChosen(subject)) return;
    const JobSession::Command command(session);
    if (subject == Subject::Photos) photos->ensureSelectionVisible();
    step();
    if (subject == Subject::Photos) photos->ensureSelectionVisible();
}

void CommandContext::UpdateToolStates() {
    if (session.isBusy()) return; // "idle" asks again
    state.view = panes->view();
    state.photosHaveFocus = m_activePane == photos;
    // The state outlives this call, so a field that no part sets keeps its last value.
    for (const auto& fillIn : m_stateParts)
        fillIn(state);

    const ToolStates states = ToolStates::of(state);
    m_subjects = states.subjects;
    // Repainting waits until the bars have all their changes, so the window isn't redrawn for each
    // one.
    window->setUpdatesEnabled(false);
    for (const CommandBars::Command& command : MainCommands::commands()) {
        // A menu needs no handler, so the states alone decide about it; an ID that they don't
        // mention counts as enabled.
        const bool isMenu = atbMain->action(command.id)->menu();
        atbMain->setEnabled(command.id,
                            states.enabled.value(command.id, true) && (isMenu || handlerOf(command.id)));
    }
    for (auto [id, on] : states.visible.asKeyValueRange())
        atbMain->setVisible(id, on);
    for (auto [id, on] : states.pressed.asKeyValueRange())
        atbMain->setPressed(id, on);
    for (auto [name, on] : states.toolBars.asKeyValueRange())
        atbMain->toolBar(name)->setVisible(on);
    window->setUpdatesEnabled(true);
    emit updated();
}

void CommandContext::SetStandardCaptions(const QString& infoName) {
    for (const char* id : {"IDM_KOJIINFO", "IDM_KOJIINFOB"}) {
        atbMain->setCaption(id, infoName + "(&K)...");
        atbMain->setTip(id, infoName);
    }
    atbMain->setCaption("TOOL_DATACHK_INDEX", infoName + "のデータチェック設定(&C)...");
    atbMain->setTip("TOOL_DATACHK_INDEX", infoName + "のデータチェック設定");
}

void CommandContext::SetTaikeiCaptions(const QString& title) {
    // With the title X the caption becomes Xの追加(&T)..., where & makes T the access key, and the
    // tip is the bare Xの追加.
    atbMain->setCaption("IDM_ADD_TAIKEI", title + "の追加(&T)...");
    atbMain->setTip("IDM_ADD_TAIKEI", title + "の追加");
}
