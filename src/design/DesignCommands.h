// The commands that all designers share: editing, order and alignment, the lock, the zoom, the move bar. A
// designer puts them into its own menus and tool bars.
#pragma once

#include "CommandBars.h"
#include "ZoomRange.h"

#include <QPointer>

class DesignCanvas;
class frmMoveBar;

class DesignCommands : public QObject {
    Q_OBJECT

public:
    static QList<CommandBars::Command> table();

    // Runs its commands itself when the user clicks them.
    DesignCommands(CommandBars* bars, DesignCanvas* canvas, const ZoomRange& range);

    void setMoveBarShown(bool shown); // hidden for a while, when it was open

private:
    void run(const QString& id);
    void update();
    void showMoveBar();

    CommandBars* m_bars;
    DesignCanvas* m_canvas;
    ZoomRange m_range;
    QPointer<frmMoveBar> m_moveBar;
    bool m_moveBarOpen = false;
};
