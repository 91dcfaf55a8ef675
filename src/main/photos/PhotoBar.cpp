/*
 * Makes the bar of the photo list: small and large command buttons, and a panel that sets how the
 * photos are shown. Command buttons take icon and tip from their action and pass clicks on to
 * CommandBars, while update() switches them by the state of the main window. The view panel and
 * the pane follow each other: a control calls setViewMode(), and the pane's viewModeChanged leads
 * to showViewMode(), which sets the controls without starting another change.
 */
#include "PhotoBar.h"

#include "CommandBars.h"
#include "Icons.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "ToolStates.h"

#include <QGridLayout>
#include <QSlider>
#include <QToolButton>

#include <algorithm>

// Buttons leave the focus in the list: many commands ask for it.
static QToolButton* makeButton(const QString& icon, const QString& tip, const QString& caption = {}) {
    auto* button = new QToolButton;
    button->setAutoRaise(true);
    button->setFocusPolicy(Qt::NoFocus);
    button->setIcon(Icons::get(icon));
    button->setToolTip(tip);
    button->setText(caption);
    if (!caption.isEmpty()) button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    return button;
}

PhotoBar::PhotoBar(CommandBars& commands, PhotoPane& pane, QWidget* parent)
    : QWidget(parent), m_commands(commands), m_pane(pane), m_large(new QWidget) {
    setObjectName("UFrame4");
    static constexpr struct {
        const char* id;
        const char* caption;
    } large[] = {
        {"IDM_PICINFO", "写真情報"},         {"IDM_MAILTO", "メール送信"}, {"IDM_MOVE_FOLDER", "写真の移動"},
        {"ALBUMLIST_ADDTO", "アルバム追加"}, {"PICINFO_INIT", "一括変更"}, {"IDM_PANORAMA", "パノラマ"},
    };
    auto* line = new QHBoxLayout(m_large);
    line->setContentsMargins({});
    line->setSpacing(0);
    for (const auto& [id, caption] : large) {
        QToolButton* button = addCommand(id);
        button->setText(caption);
        button->setIconSize({24, 24});
        button->setToolButtonStyle(Qt::ToolButtonTextUnderIcon);
        // Measured here, with text, icon size and style already set, because resizeEvent() needs
        // this width also while the captions are hidden.
        m_captionWidth = std::max(m_captionWidth, button->sizeHint().width());
        line->addWidget(button);
        // The gap counts as an item of the layout too: the count goes from 4 to 5, and the next
        // button makes it 6, so the gap comes only once.
        if (line->count() == 4) line->addSpacing(20);
    }

    auto* close = makeButton("close", "このツールバーを非表示にします");
    close->setObjectName("rbnCloseTools");
    close->setIconSize({10, 10});
    connect(close, &QToolButton::clicked, this, &PhotoBar::closeClicked);

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins(4, 2, 2, 2);
    layout->addWidget(makeSmallButtons());
    layout->addStretch(1);
    layout->addWidget(m_large);
    layout->addStretch(1);
    layout->addWidget(makeSizePanel());
    layout->addWidget(close, 0, Qt::AlignTop);
    // The width of the contents is ignored, so the window can become narrower than the bar would
    // like; resizeEvent() then drops the captions.
    setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);

    connect(&pane, &PhotoPane::viewModeChanged, this, &PhotoBar::showViewMode);
    // Needs the slider and the two list buttons, so it can't come before makeSizePanel().
    showViewMode();
}

// The id must belong to an existing action, which is used at once. An empty tip means the action's
// own.
QToolButton* PhotoBar::addCommand(const QString& id, const QString& tip) {
    const QAction* action = m_commands.action(id);
    QToolButton* button = makeButton({}, tip.isEmpty() ? action->toolTip() : tip);
    button->setIcon(action->icon());
    connect(button, &QToolButton::clicked, this, [this, id] {
        // The button says that photos go; of single cells the command would clear the texts.
        if (id == u"EDIT_DELETE") m_pane.table()->selectWholeRows();
        m_commands.click(id);
    });
    m_buttons.insert(id, button);
    return button;
}

QWidget* PhotoBar::makeSmallButtons() {
    auto* panel = new QWidget;
    auto* grid = new QGridLayout(panel);
    grid->setContentsMargins({});
    grid->setSpacing(0);
    int column = 0;
    for (const auto& [id, tip] : std::initializer_list<std::pair<const char*, const char*>>{
             {"PICFILE_ROTATE_L", ""},
             {"PICFILE_ROTATE_R", ""},
             {"PICFILE_SEARCH", ""},
             {"EDIT_COPY", "写真をコピーします"},
             {"EDIT_PASTE", "コピーした写真を貼り付けます"}})
        grid->addWidget(addCommand(id, tip), 0, column++);
    QToolButton* remove = addCommand("EDIT_DELETE", "写真を削除します");
    remove->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    remove->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    // After the loop column is 5, so the delete button fills the second row under all five small
    // ones.
    grid->addWidget(remove, 1, 0, 1, column);
    return panel;
}

QWidget* PhotoBar::makeSizePanel() {
    auto* panel = new QWidget;
    panel->setObjectName("pnlViewSize");
    auto* larger = makeButton("zoom-in", "写真を大きく表示します");
    auto* smaller = makeButton("zoom-out", "写真を小さく表示します");
    sldViewSize = new QSlider(Qt::Horizontal);
    // The slider's values are the pane's view modes themselves. The lower end shows a single
    // photo, so a larger picture means a smaller value, and zooming in steps by -1.
    sldViewSize->setRange(PhotoPane::OnePhoto, PhotoPane::Thumbnails);
    sldViewSize->setPageStep(1);
    sldViewSize->setTickPosition(QSlider::TicksBelow);
    sldViewSize->setFixedWidth(110);
    sldViewSize->setFocusPolicy(Qt::NoFocus);
    rbnViewSizeDetail = makeButton("details", "写真ファイルを詳細表示します", "詳細");
    rbnViewShowExif = makeButton("exif", "写真ファイルのExif情報を表示します", "Exif");
    rbnViewSizeDetail->setCheckable(true);
    rbnViewShowExif->setCheckable(true);

    auto* grid = new QGridLayout(panel);
    grid->setContentsMargins({});
    grid->setSpacing(0);
    grid->addWidget(larger, 0, 0);
    grid->addWidget(sldViewSize, 0, 1);
    grid->addWidget(smaller, 0, 2);
    auto* lists = new QHBoxLayout;
    lists->addWidget(rbnViewSizeDetail);
    lists->addWidget(rbnViewShowExif);
    grid->addLayout(lists, 1, 0, 1, 3, Qt::AlignHCenter);

    // Starts from the slider and not from the pane's mode: out of the detail or Exif list, the
    // step goes from the picture size last used. The clamp lets a step at either end stay there.
    const auto step = [this](int by) {
        m_pane.setViewMode(
            std::clamp(sldViewSize->value() + by, int(PhotoPane::OnePhoto), int(PhotoPane::Thumbnails)));
    };
    connect(larger, &QToolButton::clicked, this, [=] { step(-1); });
    connect(smaller, &QToolButton::clicked, this, [=] { step(1); });
    connect(sldViewSize, &QSlider::valueChanged, this, [this](int value) { m_pane.setViewMode(value); });
    const auto showList = [this](QToolButton* button, int mode) {
        // Switching a list off goes back to the size that the slider has kept. It listens to
        // clicked and not to toggled, as setChecked() in showViewMode() would otherwise set the
        // mode again.
        connect(button, &QToolButton::clicked, this,
                [=, this](bool on) { m_pane.setViewMode(on ? mode : sldViewSize->value()); });
    };
    showList(rbnViewSizeDetail, PhotoPane::Details);
    showList(rbnViewShowExif, PhotoPane::ShootingData);
    return panel;
}

void PhotoBar::showViewMode() {
    const int mode = m_pane.viewMode();
    rbnViewSizeDetail->setChecked(mode == PhotoPane::Details);
    rbnViewShowExif->setChecked(mode == PhotoPane::ShootingData);
    // The lists have no place on the slider. It keeps its last value while they are shown, and
    // that is where the user returns.
    if (mode <= PhotoPane::Thumbnails) {
        // Without the blocker setValue() would emit valueChanged and call setViewMode() from
        // within the pane's own change of mode.
        const QSignalBlocker once(sldViewSize);
        sldViewSize->setValue(mode);
    }
    const int size = sldViewSize->value();
    sldViewSize->setToolTip(size == PhotoPane::OnePhoto ? "写真ファイルを 1 枚で表示します"
                            : size == PhotoPane::Thumbnails
                                ? "写真ファイルを サムネイルで表示します"
                                : QString("写真ファイルを %1 分割で表示します").arg(size));
}

// The general state of the commands comes first, and the rules after it only switch buttons off,
// so the order matters. The ids used here must be among those given to addCommand(), since a
// lookup of another would yield a null button.
void PhotoBar::update(const MainState& state) {
    for (auto [id, button] : m_buttons.asKeyValueRange())
        button->setEnabled(m_commands.isEnabled(id));
    if (state.selectedCount == 0) m_buttons["IDM_PICINFO"]->setEnabled(false);
    if (!state.photosHaveFocus) // they would mean the folder
        for (const char* id : {"EDIT_DELETE", "EDIT_COPY", "EDIT_PASTE"})
            m_buttons[id]->setEnabled(false);

    // One command, two meanings: in the dustbin it deletes for good, elsewhere it only moves
    // photos there, and the button has to say which.
    const bool isDustbin = state.node.kind == MainState::Node::Dustbin;
    m_buttons["EDIT_DELETE"]->setText(isDustbin ? "写真を削除する" : "ゴミ箱へ移動");
    m_buttons["EDIT_DELETE"]->setIcon(Icons::get(isDustbin ? "delete" : "dustbin"));
}

// Where there is little room the captions of the large buttons go; their tips still tell them.
void PhotoBar::resizeEvent(QResizeEvent* event) {
    QWidget::resizeEvent(event);
    const QList<QToolButton*> buttons = m_large->findChildren<QToolButton*>();
    // Taken as a difference, the room for the other parts doesn't depend on whether the captions
    // are shown at present, so the bar doesn't flip between both states at one width. With 300 for
    // the others and six buttons of 60, captions need 300 + 360 + 20 = 680; the 20 is the gap
    // after the fourth button.
    const int others = layout()->sizeHint().width() - m_large->sizeHint().width();
    const bool fits = width() >= others + int(buttons.size()) * m_captionWidth + 20;
    for (QToolButton* button : buttons) {
        button->setToolButtonStyle(fits ? Qt::ToolButtonTextUnderIcon : Qt::ToolButtonIconOnly);
        // All buttons get the width of the widest caption; 0 lifts that again so that they can
        // shrink to their icons.
        button->setMinimumWidth(fits ? m_captionWidth : 0);
    }
}
