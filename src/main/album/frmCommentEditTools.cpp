/*
 * A framed panel of toolbars that shows the state of a caption and turns clicks into signals; it
 * changes no caption itself. The owner passes a State to showState, which sets the buttons and has
 * the font bar refresh. Commands go the other way through run: first to the font bar, and what
 * that doesn't take becomes a signal for closing, mode or alignment.
 */
#include "frmCommentEditTools.h"

#include <QHBoxLayout>
#include <QToolBar>

// Used in both directions: showState finds the button of an alignment here, run the alignment of a
// command. The ids must match those in commands().
static constexpr struct {
    const char* id;
    Qt::Alignment alignment;
} alignments[] = {
    {"ALIGN_L", Qt::AlignLeft},
    {"ALIGN_C", Qt::AlignHCenter},
    {"ALIGN_R", Qt::AlignRight},
};

static QList<CommandBars::Command> commands() {
    constexpr auto Toggle = CommandBars::Toggle;
    return FontBar::commands() +
           QList<CommandBars::Command>{
               {"CLOSE", "閉じる", "コメントの編集を終了します (Esc)", "close"},
               {"SYNC_AUTO",
                "写真情報に合わせる",
                "コメントを写真情報から作成します",
                "photo-info",
                {},
                Toggle,
                "mode"},
               {"SYNC_MANUAL", "自由に入力", "コメントを自由に入力します", "edit", {}, Toggle, "mode"},
               {"ALIGN_L", "左揃え", {}, "text-left", {}, Toggle},
               {"ALIGN_C", "中央揃え", {}, "text-center", {}, Toggle},
               {"ALIGN_R", "右揃え", {}, "text-right", {}, Toggle},
           };
}

// atbMain is declared before m_fonts and so is built first, which matters because the font bar
// gets the pointer. The lambda reads m_state at each call, so the font bar sees the latest state.
frmCommentEditTools::frmCommentEditTools(QWidget* window)
    : QFrame(window),
      atbMain(new CommandBars(this, commands(), {{"FONT_COLOR", FontBar::colorCommands()}})),
      m_fonts(new FontBar(
          atbMain, [this] { return m_state.letters; }, this)) {
    setObjectName("frmCommentEditTools");
    setFrameStyle(QFrame::StyledPanel | QFrame::Raised);
    setAutoFillBackground(true);

    QToolBar* mode = atbMain->addToolBar("コメント書式", "SYNC_AUTO SYNC_MANUAL");
    QToolBar* close = atbMain->addToolBar("閉じる", "CLOSE");
    QToolBar* letters = atbMain->addToolBar(
        "文字", "FONT_BOLD FONT_ITALIC FONT_UNDERLINE FONT_COLOR - ALIGN_L ALIGN_C ALIGN_R");
    m_fonts->addLists(letters);
    mode->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    for (QToolBar* bar : {mode, close, letters})
        bar->setIconSize({16, 16});

    auto* top = new QHBoxLayout;
    top->addWidget(mode);
    top->addStretch();
    top->addWidget(close);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(2, 2, 2, 2);
    layout->setSpacing(0);
    layout->addLayout(top);
    layout->addWidget(letters);
    hide();

    connect(atbMain, &CommandBars::run, this, &frmCommentEditTools::run);
    connect(m_fonts, &FontBar::chosen, this, &frmCommentEditTools::lettersChosen);
    connect(m_fonts, &FontBar::listLeft, this, &frmCommentEditTools::listLeft);
}

void frmCommentEditTools::showState(const State& state) {
    // Stored before m_fonts->update(), so that the font bar's callback finds the new letters.
    m_state = state;
    atbMain->setEnabled("SYNC_AUTO", state.canFollow);
    atbMain->setPressed(state.isOwn ? "SYNC_MANUAL" : "SYNC_AUTO", true);
    // A caption that follows its photo still shows its alignment, but the buttons are disabled.
    // With an alignment of none no entry matches, and the three are all released.
    for (const auto& [id, alignment] : alignments) {
        atbMain->setEnabled(id, state.isOwn);
        atbMain->setPressed(id, state.alignment == alignment);
    }
    m_fonts->update();
}

void frmCommentEditTools::run(const QString& command) {
    if (m_fonts->run(command)) return;
    if (command == u"CLOSE") return emit closeClicked();
    // SYNC_MANUAL gives true, SYNC_AUTO false.
    if (command.startsWith(u"SYNC")) return emit ownChosen(command == u"SYNC_MANUAL");
    for (const auto& [id, alignment] : alignments)
        if (command == id) emit alignmentChosen(alignment);
}
