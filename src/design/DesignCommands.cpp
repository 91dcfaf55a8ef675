/*
 * Joins the command bars of a designer to its canvas. An id chosen in the bars arrives in run(),
 * which acts on the canvas or its scene or opens a dialog. The other way round, changes of the
 * scene, the selection or the clipboard lead to update(), which enables only what can be done now.
 * Ids are compared as text, so they must be the same in the tables, in run() and in update().
 */
#include "DesignCommands.h"

#include "DesignCanvas.h"
#include "Messages.h"
#include "frmFukusha.h"
#include "frmMoveBar.h"
#include "frmViewZoom.h"

#include <QClipboard>
#include <QGuiApplication>

using Scene = DesignScene;

namespace {

// The functions are plain pointers, so the lambdas in the list can't capture anything; all they
// need comes through the canvas.
struct Step {
    const char* id;
    void (*run)(DesignCanvas&);
};

const Step steps[] = {
    {"IDM_MNUEDITUNDO", [](DesignCanvas& canvas) { canvas.scene()->undo(); }},
    {"IDM_MNUEDITCUT", [](DesignCanvas& canvas) { canvas.scene()->cut(); }},
    {"IDM_MNUEDITCOPY", [](DesignCanvas& canvas) { canvas.scene()->copy(); }},
    {"IDM_MNUEDITPASTE", [](DesignCanvas& canvas) { canvas.paste(); }},
    {"IDM_MNUEDITDEL", [](DesignCanvas& canvas) { canvas.scene()->deleteSelection(); }},
    {"IDM_MNUEDITALL", [](DesignCanvas& canvas) { canvas.scene()->selectAll(); }},
    {"IDM_MNUORDERFRONT", [](DesignCanvas& canvas) { canvas.scene()->raise(true); }},
    {"IDM_MNUORDERBACK", [](DesignCanvas& canvas) { canvas.scene()->raise(false); }},
    {"IDM_MNUALIGNL", [](DesignCanvas& canvas) { canvas.scene()->align(Scene::Edge::Left); }},
    {"IDM_MNUALIGNR", [](DesignCanvas& canvas) { canvas.scene()->align(Scene::Edge::Right); }},
    {"IDM_MNUALIGNT", [](DesignCanvas& canvas) { canvas.scene()->align(Scene::Edge::Top); }},
    {"IDM_MNUALIGNB", [](DesignCanvas& canvas) { canvas.scene()->align(Scene::Edge::Bottom); }},
};

} // namespace

QList<CommandBars::Command> DesignCommands::table() {
    return {
        {"IDM_MNUEDITUNDO", "元に戻す(&U)", "元に戻す", "undo", "Ctrl+Z"},
        {"IDM_MNUEDITCUT", "切り取り(&T)", "切り取り", "cut", "Ctrl+X"},
        {"IDM_MNUEDITCOPY", "コピー(&C)", "コピー", "copy", "Ctrl+C"},
        {"IDM_MNUEDITPASTE", "貼り付け(&V)", "貼り付け", "paste", "Ctrl+V"},
        {"IDM_MNUEDITDEL", "削除(&D)", "削除", "delete"},
        {"IDM_MNUEDITFUKUSHA", "複写(&F)...", "間隔を指定して複写します"},
        {"IDM_MNUEDITALL", "すべて選択(&A)", "すべて選択", "select-all", "Ctrl+A"},
        {"IDM_MNUVIEWZOOM", "ズーム(&Z)...", "ズーム", "zoom-in"},
        {"IDM_MNUVIEWMOVETOOL", "移動ツールバー(&M)", "移動ツールバーを表示します", "move"},
        {"IDM_MNUORDERFRONT", "最前面に移動(&K)", "コントロールを最前面に移動します", "to-front"},
        {"IDM_MNUORDERBACK", "最背面に移動(&J)", "コントロールを最背面に移動します", "to-back"},
        {"IDM_MNUALIGNL", "左揃え(&L)", "左揃え", "align-left"},
        {"IDM_MNUALIGNR", "右揃え(&R)", "右揃え", "align-right"},
        {"IDM_MNUALIGNT", "上揃え(&T)", "上揃え", "align-top"},
        {"IDM_MNUALIGNB", "下揃え(&B)", "下揃え", "align-bottom"},
        {"IDM_MNUFMTROCK", "コントロールのロック(&O)", "コントロールの位置を固定します", "lock", "",
         CommandBars::Toggle},
    };
}

// The canvas is the parent, so this object and its connections go with it.
DesignCommands::DesignCommands(CommandBars* bars, DesignCanvas* canvas, const ZoomRange& range)
    : QObject(canvas), m_bars(bars), m_canvas(canvas), m_range(range) {
    const DesignScene* scene = canvas->scene();
    connect(bars, &CommandBars::run, this, &DesignCommands::run);
    connect(scene, &DesignScene::changed, this, &DesignCommands::update);
    connect(scene, &DesignScene::selectionChanged, this, &DesignCommands::update);
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, &DesignCommands::update);
    connect(scene, &DesignScene::refused, this, [this](const QString& message) {
        Messages::warn(m_canvas->window(), message, m_canvas->window()->windowTitle());
    });
    // No signal has come yet, so the first state of the commands is set here.
    update();
}

void DesignCommands::update() {
    const DesignScene& scene = *m_canvas->scene();
    const qsizetype selected = scene.selection().size();
    m_bars->enable("IDM_MNUEDITUNDO", scene.canUndo());
    m_bars->enable("IDM_MNUEDITALL", !scene.objects().isEmpty());
    m_bars->enable("IDM_MNUEDITPASTE", DesignScene::canPaste());
    m_bars->enable("IDM_MNUEDITCUT IDM_MNUEDITCOPY IDM_MNUEDITDEL IDM_MNUEDITFUKUSHA IDM_MNUORDERFRONT "
                   "IDM_MNUORDERBACK",
                   selected > 0);
    // Aligning needs at least two objects; for the commands above one is enough.
    m_bars->enable("IDM_MNUALIGNL IDM_MNUALIGNR IDM_MNUALIGNT IDM_MNUALIGNB", selected > 1);
}

// An id that is known nowhere here does nothing, so the bars may hold other commands as well.
void DesignCommands::run(const QString& id) {
    for (const Step& step : steps) {
        if (id == QLatin1String(step.id)) step.run(*m_canvas);
    }
    if (id == u"IDM_MNUFMTROCK") m_canvas->setLocked(m_bars->isPressed(id));
    // Both dialogs are modal: run() comes back only when they are closed.
    if (id == u"IDM_MNUEDITFUKUSHA") frmFukusha(m_canvas->scene(), m_canvas->window()).exec();
    if (id == u"IDM_MNUVIEWZOOM") frmViewZoom(m_canvas, m_range, m_canvas->window()).exec();
    if (id == u"IDM_MNUVIEWMOVETOOL") showMoveBar();
}

// The bar is made at its first use and shown again later. It belongs to the window, not to this
// object.
void DesignCommands::showMoveBar() {
    if (!m_moveBar) m_moveBar = new frmMoveBar(m_canvas->scene(), m_canvas->window());
    m_moveBar->show();
    m_moveBar->raise();
}

// Hides the bar for a time and brings it back only if it was open. Calls must alternate, beginning
// with hiding: a second hiding in a row would note the bar as closed, and it would not come back.
void DesignCommands::setMoveBarShown(bool shown) {
    if (!m_moveBar) return;
    if (!shown) m_moveBarOpen = m_moveBar->isVisible();
    m_moveBar->setVisible(shown && m_moveBarOpen);
}
