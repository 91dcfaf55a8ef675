/*
 * Turns tables of commands and menus into actions kept by id, and puts the same action into each
 * menu or bar that names it, so a change by id shows in all of them. Triggered commands pass
 * through click(), which emits coming and then, if the command is still enabled, run. The event
 * filter emits coming earlier for shortcut keys. Both share m_isRepeated and m_sinceCommand, by
 * which repeats of a held key are dropped.
 */
#include "CommandBars.h"

#include "Icons.h"

#include <QActionGroup>
#include <QCursor>
#include <QKeyEvent>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QRegularExpression>
#include <QToolBar>

#include <algorithm>

// A button has no accelerator and no dots: "新規作成(&N)..." becomes "新規作成".
static QString plainCaption(const QString& caption) {
    // Dots go only at the end and "&" only before a word character: "&Save as..." becomes "Save
    // as".
    static const QRegularExpression accelerator(QStringLiteral(R"(\(&?\w\)|&(?=\w)|\.{2,3}\s*$)"));
    return QString(caption).remove(accelerator).trimmed();
}

CommandBars::CommandBars(QWidget* window, const QList<Command>& commands, const QList<Menu>& menus)
    : QObject(window), m_window(window) {
    window->installEventFilter(this);
    for (const Menu& menu : menus) {
        auto* widget = new QMenu(window);
        widget->setObjectName(menu.id);
        widget->setToolTipsVisible(false);
        connect(widget, &QMenu::aboutToShow, this, &CommandBars::coming);
        m_menus.insert(menu.id, widget);
        // Stored under the menu's id, so that a command with the same id below finds this action
        // and gives it caption, tip and icon instead of making a new one.
        m_actions.insert(menu.id, widget->menuAction());
    }
    for (const Command& command : commands) {
        // A reference into the hash, null for a new id. Nothing may be inserted into m_actions
        // while it is in use.
        QAction*& action = m_actions[command.id];
        if (!action) {
            action = new QAction(this);
            connect(action, &QAction::triggered, this, [this, id = command.id] { click(id); });
        }
        action->setObjectName(command.id);
        action->setShortcut(QKeySequence(command.shortcut, QKeySequence::PortableText));
        action->setCheckable(command.kind == Toggle);
        if (!command.group.isEmpty()) {
            QActionGroup*& group = m_groups[command.group];
            if (!group) group = new QActionGroup(this);
            group->addAction(action);
        }
        // The caption comes before the tip: an empty tip falls back on the icon text that is set
        // here.
        setCaption(command.id, command.caption);
        setTip(command.id, command.tip);
        setIcon(command.id, Icons::get(command.icon));
    }
    // Filled last, when all ids are known, so menus may name commands and each other in any order.
    for (const Menu& menu : menus)
        addItems(m_menus.value(menu.id), menu.items);
}

void CommandBars::addItems(QWidget* target, const QString& items) {
    for (const QString& id : items.split(u' ', Qt::SkipEmptyParts)) {
        if (id == u"-") {
            auto* separator = new QAction(target);
            separator->setSeparator(true);
            target->addAction(separator);
        } else if (QAction* item = action(id)) {
            target->addAction(item);
        } else {
            // An unknown id is only logged; the rest of the items still get in.
            qWarning("CommandBars: no command %s", qPrintable(id));
        }
    }
}

void CommandBars::fillMenuBar(QMenuBar* bar, const QString& items) {
    addItems(bar, items);
}

QToolBar* CommandBars::addToolBar(const QString& name, const QString& items) {
    auto* bar = new QToolBar(name, m_window);
    bar->setObjectName(name);
    m_toolBars.insert(name, bar);
    addItems(bar, items);
    if (auto* window = qobject_cast<QMainWindow*>(m_window)) window->addToolBar(bar);
    return bar;
}

void CommandBars::popup(const QString& menuId) {
    popup(menuId, QCursor::pos());
}

void CommandBars::popup(const QString& menuId, const QPoint& screenPosition) {
    if (QMenu* menu = m_menus.value(menuId)) menu->exec(screenPosition);
}

bool CommandBars::isEnabled(const QString& id) const {
    const QAction* item = action(id);
    return item && item->isEnabled();
}

bool CommandBars::isPressed(const QString& id) const {
    const QAction* item = action(id);
    return item && item->isChecked();
}

QString CommandBars::caption(const QString& id) const {
    const QAction* item = action(id);
    return item ? item->text() : QString();
}

QString CommandBars::tip(const QString& id) const {
    const QAction* item = action(id);
    return item ? item->statusTip() : QString();
}

void CommandBars::setEnabled(const QString& id, bool enabled) {
    if (QAction* item = action(id)) item->setEnabled(enabled);
}

void CommandBars::setVisible(const QString& id, bool visible) {
    if (QAction* item = action(id)) item->setVisible(visible);
}

void CommandBars::setPressed(const QString& id, bool pressed) {
    QAction* item = action(id);
    if (!item || item->isChecked() == pressed) return;
    // A group would refuse to release its pressed toggle.
    QActionGroup* group = item->actionGroup();
    if (group && !pressed) group->setExclusionPolicy(QActionGroup::ExclusionPolicy::None);
    // This emits toggled but not triggered, so click() isn't reached.
    item->setChecked(pressed);
    if (group && !pressed) group->setExclusionPolicy(QActionGroup::ExclusionPolicy::Exclusive);
}

void CommandBars::setCaption(const QString& id, const QString& caption) {
    QAction* item = action(id);
    if (!item) return;
    item->setText(caption.trimmed());
    item->setIconText(plainCaption(caption));
    // The status tip records whether a tip was given; if so, a new caption leaves the tool tip
    // alone.
    if (tip(id).isEmpty()) item->setToolTip(item->iconText());
}

void CommandBars::setTip(const QString& id, const QString& tip) {
    QAction* item = action(id);
    if (!item) return;
    item->setStatusTip(tip);
    item->setToolTip(tip.isEmpty() ? item->iconText() : tip);
}

void CommandBars::setIcon(const QString& id, const QIcon& icon) {
    if (QAction* item = action(id)) item->setIcon(icon);
}

void CommandBars::enable(const QString& ids, bool enabled) {
    for (const QString& id : ids.split(u' ', Qt::SkipEmptyParts))
        setEnabled(id, enabled);
}

void CommandBars::click(const QString& id) {
    // Menus open by themselves and are never run.
    if (m_menus.contains(id)) return;
    const bool isToggle = has(id) && action(id)->isCheckable(); // and has changed its state
    // A toggle runs even when late: its mark has already flipped, and dropping the click would
    // leave mark and program at odds.
    if (isToggle || !isLate()) {
        emit coming();
        // Asked only after coming, whose receivers may have enabled or disabled the command.
        if (isEnabled(id)) emit run(id);
    }
    // Counts from the end of the command, and anew after a dropped repeat. If a command takes 300
    // ms, repeats that waited and arrive 1 ms apart are all dropped; one that comes 30 ms later
    // runs.
    m_sinceCommand.start();
}

// What a held key has repeated while its command was at work comes at once behind it.
bool CommandBars::isLate() const {
    return m_isRepeated && m_sinceCommand.isValid() && m_sinceCommand.elapsed() < 5;
}

// Comes before Qt looks for the command of a key, and passes over those that aren't enabled.
bool CommandBars::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::ShortcutOverride) {
        const auto* key = static_cast<QKeyEvent*>(event);
        // Must be set before isLate() is asked, here and in click().
        m_isRepeated = key->isAutoRepeat();
        const QKeySequence keys(key->keyCombination());
        const auto hasKeys = [&](const QAction* action) { return action->shortcuts().contains(keys); };
        // The event is still passed on, so the shortcut works as usual and click() emits coming a
        // second time; receivers must bear that.
        if (!isLate() && std::ranges::any_of(m_actions, hasKeys)) emit coming();
    }
    return QObject::eventFilter(watched, event);
}
