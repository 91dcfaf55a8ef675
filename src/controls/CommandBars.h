// The menus, tool bars and pop-up menus of a window, built from one table of commands with text ids.
// A command may stand in several menus and bars; its state is the same in all of them.
#pragma once

#include <QAction>
#include <QElapsedTimer>
#include <QHash>
#include <QList>
#include <QObject>

class QActionGroup;
class QMenu;
class QMenuBar;
class QPoint;
class QToolBar;

class CommandBars : public QObject {
    Q_OBJECT

public:
    enum Kind { Push, Toggle }; // a toggle stays pressed until the next click

    struct Command {
        QString id;
        QString caption; // with "&" before the accelerator
        QString tip = {};
        QString icon = {};     // a name of Icons
        QString shortcut = {}; // "Ctrl+C"
        Kind kind = Push;
        QString group = {}; // of the toggles of one group exactly one is pressed
    };

    // What a menu holds: ids apart by blanks, "-" for a separator. The id of a menu opens it as a submenu.
    // Its caption is that of the command with its id.
    struct Menu {
        QString id;
        QString items;
    };

    CommandBars(QWidget* window, const QList<Command>& commands, const QList<Menu>& menus = {});

    void fillMenuBar(QMenuBar* bar, const QString& items);
    // A tool bar of the window; a QMainWindow docks it, elsewhere the caller places it.
    QToolBar* addToolBar(const QString& name, const QString& items);
    QToolBar* toolBar(const QString& name) const { return m_toolBars.value(name); }
    // Shows the menu at a place on the screen (by default the mouse), and runs what is chosen.
    void popup(const QString& menuId);
    void popup(const QString& menuId, const QPoint& screenPosition);

    // An id that doesn't exist is passed over, and counts as neither enabled nor pressed.
    bool has(const QString& id) const { return m_actions.contains(id); }
    QAction* action(const QString& id) const { return m_actions.value(id); }
    bool isEnabled(const QString& id) const;
    bool isPressed(const QString& id) const;
    QString caption(const QString& id) const;
    QString tip(const QString& id) const;
    void setEnabled(const QString& id, bool enabled);
    void setVisible(const QString& id, bool visible);
    void setPressed(const QString& id, bool pressed); // runs nothing
    void setCaption(const QString& id, const QString& caption);
    void setTip(const QString& id, const QString& tip);
    void setIcon(const QString& id, const QIcon& icon);
    // Several ids at once, apart by blanks.
    void enable(const QString& ids, bool enabled = true);

    // Runs a command as a click does, when it is enabled. Repeats of a held key count as one while it is at
    // work: it would go on after the key is let go.
    void click(const QString& id);

signals:
    // One of the commands may run, by its key, a menu or a click. What was put off to the next turn of the
    // event loop and decides whether it is enabled, or what it works on, is done now: a user who types while
    // the program is busy is ahead of it.
    void coming();
    // A click was made, or a key pressed. Nothing that the user does later is heard before the command ends.
    void run(const QString& id);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void addItems(QWidget* target, const QString& items);
    bool isLate() const;

    QWidget* m_window;
    QHash<QString, QAction*> m_actions;
    QHash<QString, QMenu*> m_menus;
    QHash<QString, QToolBar*> m_toolBars;
    QHash<QString, QActionGroup*> m_groups;
    bool m_isRepeated = false; // the latest key
    QElapsedTimer m_sinceCommand;
};
