/*
 * Builds the album editing window around an OpenAlbum and an AlbumCanvas, and turns tools, keys
 * and signals into calls on them. commands() and menus() describe the tools as data. A chosen tool
 * arrives in run(), which ends an open caption, checks that an album is open and the session isn't
 * busy, and then calls a handler. Changes come back as signals wired in listen(), and
 * updateTools() works out from album, canvas and clipboard what is enabled. ShowAlbum() fills the
 * window; closeEvent() hides it once the album has let itself be closed, so one window serves
 * album after album.
 */
#include "frmAlbumEdit.h"

#include "AlbumCanvas.h"
#include "AlbumLayouts.h"
#include "AlbumPageList.h"
#include "CaptionEditor.h"
#include "ChoiceDialog.h"
#include "CopiedText.h"
#include "Failure.h"
#include "FocusRing.h"
#include "FramedPane.h"
#include "Icons.h"
#include "JobSession.h"
#include "LayoutPicker.h"
#include "Messages.h"
#include "OpenAlbum.h"
#include "PointerHourglass.h"
#include "PrintJob.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "Twips.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "frmSelectImagePrint6.h"
#include "frmSelectLayout6.h"
#include "mdlAlbumMain.h"
#include "mdlStyleFileIO.h"

#include <QClipboard>
#include <QCloseEvent>
#include <QGuiApplication>
#include <QLabel>
#include <QLocale>
#include <QMenuBar>
#include <QMimeData>
#include <QScreen>
#include <QSplitter>
#include <QStatusBar>
#include <QToolBar>
#include <QToolButton>
#include <QVBoxLayout>

#include <algorithm>

using namespace basRegCtrlEx;

// The settings group under which this window reads and writes its values. With another name, what
// users have already saved would no longer be found.
static const QString section = QStringLiteral("AlbumEdit");

// How pages lie side by side: the tool, and the number that the settings keep.
static constexpr struct {
    const char* tool;
    Spread spread;
    // Doesn't follow the order of the tools: the second tool is kept as 2 and the third as 1.
    // Renumbering would make a saved setting open as another view.
    int stored;
} views[] = {
    {"IDM_VIEW_SIZE1", Spread::None, 0},
    {"IDM_VIEW_SIZE2", Spread::FirstPlace, 2},
    {"IDM_VIEW_SIZE3", Spread::SecondPlace, 1},
};

// --- commands --------------------------------------------------------------------------------------------

static QList<CommandBars::Command> commands() {
    // The list is built anew on each call. The constructor hands it to CommandBars, and
    // setShortcuts() reads the keys from it again when it gives them back, so a key needs changing
    // here alone.
    constexpr auto Toggle = CommandBars::Toggle;
    QList<CommandBars::Command> list{
        {"IDM_FILE", "ファイル(&F)"},
        {"IDM_PRINT", "印刷(&P)...", "アルバムを印刷します", "print", "Ctrl+P"},
        {"IDM_PREVIEW", "印刷プレビュー(&V)...", "印刷した状態を確認します", "search"},
        {"IDM_THUMBNAIL", "サムネイル印刷(&T)...", "アルバムの写真を一覧で印刷します", "thumbnails"},
        {"PAGESET_ALBUM", "ページ設定(&U)...", "用紙、ヘッダー、フッターなどを設定します", "page-setup"},
        {"IDM_CLOSE", "閉じる(&C)", "アルバムを保存して閉じます", "close", "Ctrl+W"},

        {"IDM_EDIT", "編集(&E)"},
        {"EDIT_CUT", "切り取り(&T)", "選択した写真を切り取ります", "cut", "Ctrl+X"},
        {"EDIT_COPY", "コピー(&C)", {}, "copy", "Ctrl+C"},
        {"EDIT_PASTE", "貼り付け(&P)...", "切り取った写真を貼り付けます", "paste", "Ctrl+V"},
        {"EDIT_DELETE", "削除(&D)...", "選択した写真をアルバムから削除します", "delete", "Del"},
        {"EDIT_SELALL", "すべて選択(&A)", {}, {}, "Ctrl+A"},
        {"EDIT_COPYCOMMENT", "コメントのコピー(&O)", "コメントの文字をコピーします", "copy"},
        {"EDIT_PASTECOMMENT", "コメントの貼り付け(&M)", "コピーした文字をコメントにします", "paste"},
        {"IDM_PICINFO", "写真情報(&J)...", "写真ファイルに関する情報を編集します", "photo-info"},
        {"PICFILE_ROTATE_L", "左に90度回転(&L)", "写真を左に90度回転させます", "rotate-left"},
        {"PICFILE_ROTATE_R", "右に90度回転(&R)", "写真を右に90度回転させます", "rotate-right"},

        {"IDM_PAGE", "ページ(&G)"},
        {"IDM_ALBUM_LAYOUT", "レイアウト(&L)...", "ページのレイアウトを選びます", "view3"},
        {"IDM_ALBUM_PAGEHEAD",
         "ページの先頭にする(&H)",
         "選択した写真から新しいページを始めます",
         "page-head",
         {},
         Toggle},
        {"IDM_ALBUM_BLANKPIC_INS", "余白の挿入(&I)", "選択した写真の前に空の写真枠を入れます", "photo-blank"},
        {"IDM_ALBUM_BLANKPIC_DEL", "余白の削除(&E)", "選択した余白を削除します"},
        {"IDM_ALBUM_BLANKPAGE_INS", "空白ページの挿入(&B)", "このページの前に空白のページを入れます",
         "page-blank"},
        {"IDM_ALBUM_BLANKPAGE_DEL", "空白ページの削除(&D)", "この空白ページを削除します"},
        {"IDM_ORDERRESET", "並べ替えと初期化(&R)...", "写真の並びやレイアウトを初期化します", "sort"},
        {"ALBUMFILE_PROPERTY", "写真の表示設定(&S)...", "写真の枠や罫線などを設定します", "properties"},
        {"PAGESET_COMMENT", "コメントの項目(&C)...", "コメントに印刷する項目を選びます", "caption"},
        {"PAGESET_FONTS", "コメントのフォント(&F)...", "コメントの文字を設定します", "text-color"},

        {"IDM_VIEW", "表示(&V)"},
        {"IDM_PAGELIST", "ページ一覧(&P)", "ページ一覧を表示します", "list", {}, Toggle},
        {"IDM_VIEW_SIZE1", "1 ページ表示 (&1)", "1 ページずつ表示します", "view1", {}, Toggle, "view"},
        {"IDM_VIEW_SIZE2",
         "見開き表示 1-2、3-4 (&2)",
         "1 ページ目と 2 ページ目を並べて表示します",
         "spread-first",
         {},
         Toggle,
         "view"},
        {"IDM_VIEW_SIZE3",
         "見開き表示 1、2-3、4-5 (&3)",
         "1 ページ目を右に置き、2 ページ目から並べて表示します",
         "spread-second",
         {},
         Toggle,
         "view"},
        {"IDM_ALBUM_ZOOM_IN", "拡大(&I)", "ページを大きく表示します", "zoom-in", "Ctrl++"},
        {"IDM_ALBUM_ZOOM_OUT", "縮小(&O)", "ページを小さく表示します", "zoom-out", "Ctrl+-"},
        {"IDM_ALBUM_MOVE_TOP", "先頭のページ(&T)", "先頭のページへ移動します", "first", "Ctrl+Home"},
        {"IDM_ALBUM_MOVE_PREVIOUS", "前のページ(&B)", "前のページへ移動します", "left"},
        {"IDM_ALBUM_MOVE_NEXT", "次のページ(&N)", "次のページへ移動します", "right"},
        {"IDM_ALBUM_MOVE_LAST", "最後のページ(&L)", "最後のページへ移動します", "last", "Ctrl+End"},

        {"IDM_POPUP_ALBUM", "写真"},
        {"IDM_POPUP_PAGE", "ページ"},
    };
    return list;
}

// Each of these ids stands twice elsewhere: in commands(), which gives the title, and in menus(),
// which gives what drops down.
static const QString menuBarItems = QStringLiteral("IDM_FILE IDM_EDIT IDM_PAGE IDM_VIEW");

// A menu is an id and a string of command ids parted by spaces, where a lone "-" parts groups. Ids
// are matched as text, so a mistyped one isn't noticed by the compiler.
static QList<CommandBars::Menu> menus() {
    // Shared by the page menu and the popup of the page list, so that both offer the same.
    const QString pageItems = "IDM_ALBUM_LAYOUT - IDM_ALBUM_BLANKPAGE_INS IDM_ALBUM_BLANKPAGE_DEL";
    // Shared by the page menu and the popup of the photos.
    const QString slotItems = "IDM_ALBUM_PAGEHEAD IDM_ALBUM_BLANKPIC_INS IDM_ALBUM_BLANKPIC_DEL";
    const QString styleItems = "ALBUMFILE_PROPERTY PAGESET_COMMENT PAGESET_FONTS";
    return {
        {"IDM_FILE", "IDM_PRINT IDM_PREVIEW IDM_THUMBNAIL PAGESET_ALBUM - IDM_CLOSE"},
        {"IDM_EDIT", "EDIT_CUT EDIT_PASTE EDIT_DELETE - EDIT_COPYCOMMENT EDIT_PASTECOMMENT - IDM_PICINFO "
                     "PICFILE_ROTATE_L PICFILE_ROTATE_R"},
        {"IDM_PAGE", pageItems + " - " + slotItems + " - " + styleItems + " - IDM_ORDERRESET"},
        {"IDM_VIEW", "IDM_PAGELIST - IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE3 - IDM_ALBUM_ZOOM_IN "
                     "IDM_ALBUM_ZOOM_OUT - IDM_ALBUM_MOVE_TOP IDM_ALBUM_MOVE_PREVIOUS IDM_ALBUM_MOVE_NEXT "
                     "IDM_ALBUM_MOVE_LAST"},
        {"IDM_POPUP_ALBUM", "IDM_PICINFO - EDIT_CUT EDIT_PASTE EDIT_DELETE - EDIT_COPYCOMMENT "
                            "EDIT_PASTECOMMENT - PICFILE_ROTATE_L PICFILE_ROTATE_R - " +
                                slotItems + " - IDM_ALBUM_LAYOUT ALBUMFILE_PROPERTY"},
        {"IDM_POPUP_PAGE", pageItems},
    };
}

// --- the window ------------------------------------------------------------------------------------------

frmAlbumEdit::frmAlbumEdit(JobSession& session, QWidget* mainWindow)
    : QMainWindow(mainWindow,
                  Qt::Dialog | Qt::WindowMinMaxButtonsHint | Qt::WindowCloseButtonHint), // stays above it
      album(new OpenAlbum(session, this)),
      canvas(new AlbumCanvas(*album, session)),
      m_session(session),
      m_main(mainWindow),
      atbAlbum(new CommandBars(this, commands(), menus())),
      tvwAlbum(new AlbumPageList(*album, session)),
      m_pane(new FramedPane("ページ一覧", tvwAlbum)),
      uvsSplitter(new QSplitter),
      m_caption(new CaptionEditor(*album, *canvas, session, this)),
      m_pageNumber(new QLabel),
      m_problems(new QLabel),
      m_asksBeforeHiding(GetAppSettingLong(section, "PageListMessage", -1) != 0) {
    // Members are initialised in the order of the header, which puts album and canvas first: the
    // page list and the caption editor are built from them. layOut() then comes before listen(),
    // so that building the window doesn't set off the reactions to it.
    setObjectName("frmAlbumEdit");
    setWindowTitle("アルバム編集");
    setWindowIcon(Icons::get("album"));
    layOut();
    listen();

    // Exactly one view is chosen whatever the setting holds. A number outside 0 to 2 falls to the
    // view kept as 1: a stored 7 matches no entry, but 7 > 2 holds for that one, so IDM_VIEW_SIZE3
    // is pressed, as it is when nothing is stored.
    const int stored = GetAppSettingLong(section, "AlbumViewType", 1);
    for (const auto& view : views)
        if (view.stored == stored || (view.stored == 1 && (stored < 0 || stored > 2))) {
            canvas->setSpread(view.spread);
            atbAlbum->setPressed(view.tool, true);
        }
    basMoveForm::RestoreForm(this, section, {0, 0, 15000, 10500});
    basMoveForm::RestoreMaximised(this, section);
}

// The clipboard belongs to the application and outlives the window. QObject would cut the
// connection too, but only after the members are gone, and a change of the clipboard in between
// would reach a destroyed m_updateTools.
frmAlbumEdit::~frmAlbumEdit() {
    disconnect(QGuiApplication::clipboard(), nullptr, this, nullptr);
    basMoveForm::SaveMaximised(this, section);
    // isVisibleTo() tells whether the pane would show if the window did. isVisible() would be
    // false for a hidden window, and the list would be stored as hidden.
    SaveAppSetting(section, "PageListVisible", m_pane->isVisibleTo(this) ? -1 : 0);
    // Kept in twips, so that the width survives a change of screen resolution: 300 pixels at 96
    // dpi are 300 * 1440 / 96 = 4500. layOut() turns it back.
    SaveAppSetting(section, "PageListWidth", qRound(m_listWidth * Twips::PerInch / logicalDpiX()));
}

// Builds bars, splitter and status bar, and restores the page list. It fills m_listWidth, which
// showPageList() needs, so the list is shown or hidden at the very end.
void frmAlbumEdit::layOut() {
    atbAlbum->fillMenuBar(menuBar(), menuBarItems);
    atbAlbum->addToolBar("ファイル", "IDM_CLOSE - IDM_PRINT IDM_PREVIEW PAGESET_ALBUM - IDM_PICINFO")
        ->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    QToolBar* view = atbAlbum->addToolBar(
        "写真の表示設定", "IDM_PAGELIST - IDM_VIEW_SIZE1 IDM_VIEW_SIZE2 IDM_VIEW_SIZE3 - IDM_ALBUM_ZOOM_IN "
                          "IDM_ALBUM_ZOOM_OUT - IDM_ALBUM_MOVE_TOP IDM_ALBUM_MOVE_PREVIOUS "
                          "IDM_ALBUM_MOVE_NEXT IDM_ALBUM_MOVE_LAST");
    m_pageNumber->setObjectName("IDM_ALBUM_PAGE");
    m_pageNumber->setAlignment(Qt::AlignCenter);
    // Room for the longest text that showPlace() makes with three-digit numbers. Without it the
    // tools to the right would shift while the user turns pages.
    m_pageNumber->setMinimumWidth(m_pageNumber->fontMetrics().horizontalAdvance("[999,999] / 999 ページ") +
                                  12);
    // insertWidget() puts the label before the given action, so it stands between the tools for
    // the previous and the next page.
    view->insertWidget(atbAlbum->action("IDM_ALBUM_MOVE_NEXT"), m_pageNumber);

    // The editing tools get a row of their own.
    addToolBarBreak();
    QToolBar* edit =
        atbAlbum->addToolBar("編集", "EDIT_CUT EDIT_PASTE EDIT_DELETE - PICFILE_ROTATE_L PICFILE_ROTATE_R - "
                                     "IDM_ALBUM_LAYOUT IDM_ALBUM_PAGEHEAD IDM_ALBUM_BLANKPIC_INS "
                                     "IDM_ALBUM_BLANKPAGE_INS - ALBUMFILE_PROPERTY IDM_ORDERRESET");
    edit->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    // This must follow the style of the whole bar, which is passed on to its buttons and would
    // overwrite theirs. The cast gives null when an action has no tool button in the bar.
    for (const char* id : {"EDIT_CUT", "EDIT_PASTE", "EDIT_DELETE", "PICFILE_ROTATE_L", "PICFILE_ROTATE_R"})
        if (auto* button = qobject_cast<QToolButton*>(edit->widgetForAction(atbAlbum->action(id))))
            button->setToolButtonStyle(Qt::ToolButtonIconOnly); // everybody knows these

    m_pane->setClosable(true);
    uvsSplitter->setObjectName("uvsSplitter");
    auto* left = new QWidget; // stays in the splitter without the list, else its handle would go, too
    auto* list = new QVBoxLayout(left);
    list->setContentsMargins(0, 0, 0, 0);
    list->addWidget(m_pane);
    // A splitter folds a collapsible part to 0 when it is dragged well below its minimum width,
    // and listen() takes that 0 as the wish to hide the list. The minimum is set on the outer
    // widget, because a hidden pane gives its layout none.
    left->setMinimumWidth(m_pane->minimumSizeHint().width());
    uvsSplitter->addWidget(left);
    uvsSplitter->addWidget(canvas);
    // When the window grows, the canvas takes the new width and the list keeps its own.
    uvsSplitter->setStretchFactor(1, 1);
    // The list may be dragged shut, the canvas may not.
    uvsSplitter->setCollapsible(1, false);
    // Handle 1 is the one between the two parts; Qt never shows handle 0.
    uvsSplitter->handle(1)->installEventFilter(this); // a double click hides the list, or brings it back
    setCentralWidget(uvsSplitter);
    new FocusRing(canvas);
    statusBar()->setObjectName("sbrMain");
    statusBar()->addWidget(m_problems, 1);
    // With Ignored, a long text is cut off instead of widening the window. The tool tip, set along
    // with the text in listen(), holds it in full.
    m_problems->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);

    // 4500 twips are 300 pixels at 96 dpi.
    constexpr int usualWidth = 4500; // twips
    int width = GetAppSettingLong(section, "PageListWidth", usualWidth);
    // A negative width can't be used, so it counts as not stored.
    if (width < 0) width = usualWidth;
    const double pixels = width * logicalDpiX() / Twips::PerInch;
    // The list starts with a third of the screen at most. On a screen 1920 pixels wide that is
    // 640, so a stored width of 300 pixels stays and one of 900 becomes 640.
    const int most = screen()->geometry().width() / 3;
    m_listWidth = std::min(qRound(pixels), most);
    uvsSplitter->setSizes({m_listWidth, 3 * most});
    showPageList(GetAppSettingLong(section, "PageListVisible", -1) != 0);
}

void frmAlbumEdit::listen() {
    // Several signals can follow one edit, so they ask m_updateTools for an update instead of
    // calling updateTools() themselves. The two popups below do call it directly, because a menu
    // must open with the present state.
    const auto update = [this] { m_updateTools.request(); };
    connect(atbAlbum, &CommandBars::run, this, &frmAlbumEdit::run);
    connect(atbAlbum, &CommandBars::coming, this, [this] { m_updateTools.finish(); });
    connect(m_pane, &FramedPane::closeClicked, this, &frmAlbumEdit::hidePageList);
    // Dragging the handle can shut or open the list. The comparison lets only a real change
    // through to showPageList(), not each pixel of the drag.
    connect(uvsSplitter, &QSplitter::splitterMoved, this, [this](int x) {
        if (m_pane->isVisibleTo(this) != (x > 0)) showPageList(x > 0);
    });
    // Text on the clipboard decides whether EDIT_PASTECOMMENT is enabled.
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this, update);

    connect(album, &OpenAlbum::pagesChanged, this, update);
    connect(album, &OpenAlbum::selectionChanged, this, update);
    connect(album, &OpenAlbum::cutChanged, this, update);
    // hide() and not close(): closeEvent() isn't run, so the album isn't closed a second time and
    // albumClosed isn't sent.
    connect(album, &OpenAlbum::gone, this, [this] {
        canvas->showPage(1);
        hide();
    });

    // Whatever turned the page, the list, the page number and the tools follow from here. Code
    // that turns pages needs to call the canvas only.
    connect(canvas, &AlbumCanvas::pageChanged, this, [this] {
        tvwAlbum->showPage(canvas->page());
        showPlace();
        m_updateTools.request();
    });
    connect(canvas, &AlbumCanvas::captionWanted, m_caption, &CaptionEditor::begin);
    // Goes through run() to get the same treatment as the tool: the caption is ended, a busy
    // session refuses, and the selected slot is brought into view.
    connect(canvas, &AlbumCanvas::photoInfoWanted, this, [this] { run("IDM_PICINFO"); });
    // This and pageActivated below reach chooseLayout() without run(), which is why it checks for
    // itself that the album can be edited and the page exists.
    connect(canvas, &AlbumCanvas::layoutWanted, this, &frmAlbumEdit::chooseLayout);
    connect(canvas, &AlbumCanvas::photosDropped, this, &frmAlbumEdit::addPhotos);
    connect(canvas, &AlbumCanvas::menuWanted, this, [this](const QPoint& place) {
        updateTools();
        atbAlbum->popup("IDM_POPUP_ALBUM", place);
    });
    // The status bar has one line, so the problems stand side by side there and one below the
    // other in the tool tip. An empty list clears both.
    connect(canvas, &AlbumCanvas::drawn, this, [this](const QStringList& problems) {
        m_problems->setText(problems.join("  "));
        m_problems->setToolTip(problems.join('\n'));
    });

    connect(tvwAlbum, &AlbumPageList::pageChosen, canvas, &AlbumCanvas::showPage);
    connect(tvwAlbum, &AlbumPageList::pageActivated, this, &frmAlbumEdit::chooseLayout);
    connect(tvwAlbum, &AlbumPageList::menuWanted, this, [this](const QPoint& place) {
        updateTools();
        atbAlbum->popup("IDM_POPUP_PAGE", place);
    });

    // The keys of the commands belong to an open caption, also to one that can't be edited: they would take
    // out its photo. So would the tools.
    connect(m_caption, &CaptionEditor::opened, this, [this] { setShortcuts(false); });
    connect(m_caption, &CaptionEditor::ended, this, [this] { setShortcuts(true); });
    // updateTools() turns off cutting, deleting and pasting of photos while a caption is open, so
    // it has to run at both ends.
    connect(m_caption, &CaptionEditor::opened, this, update);
    connect(m_caption, &CaptionEditor::ended, this, update);
}

// Takes away or gives back the keys of the EDIT_ commands that have one, such as Ctrl+X, Ctrl+V
// and Del. An empty QKeySequence removes a shortcut. Others, such as Ctrl+P, go on working while a
// caption is open.
void frmAlbumEdit::setShortcuts(bool on) {
    static const QList<CommandBars::Command> all = commands();
    for (const CommandBars::Command& command : all)
        if (command.id.startsWith("EDIT_") && !command.shortcut.isEmpty())
            atbAlbum->action(command.id)->setShortcut(on ? QKeySequence(command.shortcut) : QKeySequence());
}

// --- opening and closing ---------------------------------------------------------------------------------

bool frmAlbumEdit::ShowAlbum(int albumId) {
    // Two failures are told apart. If the former album is still open, the window stays with it; if
    // none is open any more, there is nothing to show and the window goes.
    if (!album->open(albumId)) {
        if (!album->isOpen()) hide();
        return false;
    }
    // An album without slots is closed again at once. The warning belongs to the main window,
    // since this one has just been hidden.
    if (album->pages().slotCount() == 0) {
        album->close();
        hide();
        Messages::warn(m_main, "写真が登録されていません。");
        return false;
    }
    const QString name = mdlAlbumMain::NameOf(m_session.database(), album->info());
    setWindowTitle(name.isEmpty() ? QString("アルバム編集") : "アルバム編集 - " + name);
    basMoveForm::BringForward(this);
    canvas->fit();
    canvas->showPage(1);
    canvas->setFocus();
    // Comes last, so that the first page is already set up when the message appears.
    tellOfLayouts();
    return true;
}

void frmAlbumEdit::tellOfLayouts() {
    QStringList problems;
    int page = 0;
    for (const QString& problem :
         AlbumLayouts::problems(m_session.database().RequireConnection(), album->pages(), album->layouts())) {
        // problems() gives one text per page, empty for a page that is in order. The empty ones
        // must be counted, too: for "", "x", "" the message has to name page 2.
        ++page;
        if (!problem.isEmpty()) problems << QString("%1 ページ目：%2").arg(page).arg(problem);
    }
    if (problems.isEmpty()) return;
    Messages::warn(this,
                   "このアルバムには、元どおりに表示できないページがあります。\n\n" +
                       problemsByKind(problems, 20) +
                       "\n\nレイアウトの指定はそのまま残ります。"
                       "元のレイアウトがあるパソコンで開くと、元の配置に戻ります。",
                   "アルバム編集");
}

// Closing can be refused twice: by a busy session, and by an album that doesn't close. The window
// is hidden, not destroyed, and is made ready for the next ShowAlbum().
void frmAlbumEdit::closeEvent(QCloseEvent* event) {
    if (m_session.isBusy()) return event->ignore(); // a layout is being edited: its dialog comes back here
    // Must come before the album is closed, as the caption editor works on that album.
    m_caption->end();
    // Read while the album is still open; the signal below has to name it afterwards.
    const int id = album->info().AlbumID;
    if (!album->close()) return event->ignore(); // its edits aren't lost: the user has been told
    QMainWindow::closeEvent(event);
    canvas->showPage(1);
    statusBar()->clearMessage(); // of the tool that closed it
    // Noted before hide() and set again at the very end, so that a maximised window comes back
    // maximised.
    const Qt::WindowStates state = windowState();
    hide(); // whoever hears of it may ask something
    // Sent after hide(), so a question asked by a receiver doesn't appear over an editor without
    // an album. With the id 0 there is no album to report.
    if (id != 0) emit albumClosed(id);
    setWindowState(state); // GNOME takes it from a window that hides, and Qt hears of it meanwhile
}

// --- tools -----------------------------------------------------------------------------------------------

void frmAlbumEdit::showPlace() {
    // A place of the pair without a page holds 0. Pages 2 and 3 of 12 give "[  2,  3] /  12 ページ";
    // with 0 and 1, the larger number is the page shown. Padding to three places keeps the text
    // from jumping.
    const SheetPlan::Pair pages = canvas->shownPages();
    const auto padded = [](int number) { return QString("%1").arg(number, 3); };
    const QString shown = pages.first && pages.second
                              ? QString("[%1,%2]").arg(padded(pages.first), padded(pages.second))
                              : padded(std::max(pages.first, pages.second));
    m_pageNumber->setText(QString("%1 / %2 ページ").arg(shown, padded(int(album->pages().size()))));
}

// Sets the state of the tools afresh from what is selected, shown and on the clipboard, and keeps
// nothing from the time before. It may therefore be called at any moment, also without an open
// album.
void frmAlbumEdit::updateTools() {
    const QList<int>& selection = album->selection();
    const bool canEdit = album->canEdit();
    // One pass counts the kinds of the selected slots; the conditions below are built from these
    // sums. A number without a slot is passed over.
    int photos = 0, blanks = 0, drawings = 0;
    for (const int number : selection)
        if (const CLayoutPic* slot = album->slot(number)) {
            photos += slot->isPhoto();
            blanks += slot->isBlank();
            drawings += slot->isDrawing();
        }
    const bool areWhole = canEdit && !selection.isEmpty() && drawings == 0; // drawings go with their photos
    const bool isOnePhoto = selection.size() == 1 && photos == 1;
    const QMimeData* clipboard = QGuiApplication::clipboard()->mimeData();

    atbAlbum->enable("EDIT_COPY EDIT_SELALL", false); // their keys serve captions
    atbAlbum->enable("IDM_ALBUM_PAGEHEAD", canEdit && isOnePhoto);
    // isOnePhoto must stand first: with an empty selection first() may not be called, and with a
    // missing slot there would be no PageTop to read.
    atbAlbum->setPressed("IDM_ALBUM_PAGEHEAD", isOnePhoto && album->slot(selection.first())->PageTop);
    // One photo among the selected slots is enough here, while cutting and deleting need areWhole,
    // which a single drawing prevents.
    atbAlbum->enable("PICFILE_ROTATE_L PICFILE_ROTATE_R", canEdit && photos > 0);
    atbAlbum->enable("IDM_ALBUM_BLANKPIC_INS", areWhole);
    atbAlbum->enable("IDM_ALBUM_BLANKPIC_DEL", canEdit && blanks > 0);
    const bool isWriting = m_caption->isOpen();
    // At least one slot has to remain. If slotCount(0, false) is 8, seven selected slots can be
    // cut and eight can't.
    atbAlbum->enable("EDIT_CUT EDIT_DELETE",
                     areWhole && !isWriting && selection.size() < album->pages().slotCount(0, false));
    // An empty album has no slot to select, yet cut photos must be able to return to it. paste()
    // knows this case as well and asks for no place.
    const bool isEmpty = album->pages().slotCount() == 0;
    atbAlbum->enable("EDIT_PASTE",
                     (areWhole || (canEdit && isEmpty)) && !isWriting && !album->cutSlots().isEmpty());
    // Copying changes nothing in the album, so canEdit isn't asked. It takes the text of a single
    // slot.
    atbAlbum->enable("EDIT_COPYCOMMENT", selection.size() == 1);
    // mimeData() may be null, hence the test before hasText().
    atbAlbum->enable("EDIT_PASTECOMMENT",
                     canEdit && !selection.isEmpty() && clipboard && clipboard->hasText());
    atbAlbum->enable("IDM_PICINFO", photos + drawings > 0);

    const int page = canvas->page();
    // Pages count from 1 and the list from 0, so page 3 of 3 is at(2). isPage guards that access
    // below: without it, a page beyond the end would be read.
    const bool isPage = album->isOpen() && page <= album->pages().size();
    atbAlbum->enable("IDM_ALBUM_BLANKPAGE_INS IDM_ALBUM_LAYOUT", canEdit && isPage);
    atbAlbum->enable("IDM_ALBUM_BLANKPAGE_DEL", canEdit && isPage && album->pages().at(page - 1).BlankPage);
    atbAlbum->enable("IDM_ORDERRESET", canEdit);
    atbAlbum->enable("ALBUMFILE_PROPERTY PAGESET_COMMENT PAGESET_FONTS", canEdit);

    const SheetPlan::Pair shown = canvas->shownPages();
    const int last = int(album->pages().size());
    // In a spread of 0 and 1 the first place is empty, and 0 > 1 is false, so there is no way back
    // from page 1. With 2 and 3 there is.
    atbAlbum->enable("IDM_ALBUM_MOVE_TOP IDM_ALBUM_MOVE_PREVIOUS", shown.first > 1);
    // The last page may lie in either place: of 5 pages, 4 and 5 end the album through the second
    // place, and a lone 5 through the first.
    atbAlbum->enable("IDM_ALBUM_MOVE_NEXT IDM_ALBUM_MOVE_LAST", shown.first != last && shown.second != last);
}

// The way in for tools and keys, and for other code that wants a command carried out. A command
// that is in neither table does nothing.
void frmAlbumEdit::run(const QString& command) {
    // Before the checks and the handlers, so that no handler changes slots under an open caption.
    m_caption->end();
    if (!album->isOpen() || m_session.isBusy()) return;
    // Lives until run() returns, so it spans the handler and the dialogs it opens.
    const JobSession::Command running(m_session);
    // The selected slots are in view before anything is done to them.
    enum Subject { Album, Slots };
    // An entry without a subject counts as Album, which leaves the view where it is. Give Slots to
    // a new command that works on the selection. Toggles are already switched when they arrive:
    // IDM_PAGELIST reads the new state of its button, it doesn't reverse it.
    const struct {
        const char* id;
        std::function<void()> handler;
        Subject subject = Album;
    } handlers[] = {
        {"IDM_CLOSE", [this] { close(); }},
        {"IDM_PRINT", [this] { print(&frmAlbumEdit::AlbumPrint); }},
        {"IDM_PREVIEW", [this] { print(&frmAlbumEdit::AlbumPreview); }},
        {"IDM_THUMBNAIL", [this] { print(&frmAlbumEdit::ThumbnailPreview); }},
        {"PAGESET_ALBUM", [this] { emit ShowPageSet(); }},
        {"IDM_PICINFO", [this] { emit ShowPicInfo(); }, Slots},
        {"EDIT_CUT", [this] { album->cut(); }, Slots},
        {"EDIT_PASTE", [this] { paste(); }, Slots},
        {"EDIT_DELETE", [this] { remove(); }, Slots},
        {"EDIT_COPYCOMMENT", [this] { copyCaption(); }, Slots},
        {"EDIT_PASTECOMMENT", [this] { pasteCaption(); }, Slots},
        {"PICFILE_ROTATE_L", [this] { album->turn(-1); }, Slots},
        {"PICFILE_ROTATE_R", [this] { album->turn(1); }, Slots},
        {"IDM_ALBUM_LAYOUT", [this] { chooseLayout(); }},
        {"ALBUMFILE_PROPERTY", [this] { chooseStyles(0); }, Slots},
        {"PAGESET_COMMENT", [this] { chooseStyles(3); }, Slots},
        {"PAGESET_FONTS", [this] { chooseStyles(4); }, Slots},
        {"IDM_ORDERRESET", [this] { reset(); }},
        {"IDM_ALBUM_PAGEHEAD", [this] { setPageHead(); }, Slots},
        {"IDM_ALBUM_BLANKPIC_INS", [this] { album->insertBlanks(); }, Slots},
        {"IDM_ALBUM_BLANKPIC_DEL", [this] { removeBlanks(); }, Slots},
        {"IDM_ALBUM_BLANKPAGE_INS", [this] { album->insertBlankPage(canvas->page()); }},
        {"IDM_ALBUM_BLANKPAGE_DEL", [this] { album->removeBlankPage(canvas->page()); }},
        {"IDM_PAGELIST", [this] { showPageList(atbAlbum->isPressed("IDM_PAGELIST")); }},
        {"IDM_ALBUM_ZOOM_IN", [this] { canvas->zoomBy(1); }},
        {"IDM_ALBUM_ZOOM_OUT", [this] { canvas->zoomBy(-1); }},
        {"IDM_ALBUM_MOVE_TOP", [this] { canvas->showPage(1); }},
        {"IDM_ALBUM_MOVE_PREVIOUS", [this] { canvas->turn(-1); }},
        {"IDM_ALBUM_MOVE_NEXT", [this] { canvas->turn(1); }},
        {"IDM_ALBUM_MOVE_LAST", [this] { canvas->showPage(int(album->pages().size())); }},
    };
    for (const auto& [id, handler, subject] : handlers) {
        if (command != id) continue;
        if (subject == Slots) canvas->ensureSelectionVisible();
        return handler();
    }
    // Only the three view tools get this far. The number is saved at once, so the next window
    // starts with this view.
    for (const auto& view : views) {
        if (command != view.tool) continue;
        canvas->setSpread(view.spread);
        SaveAppSetting(section, "AlbumViewType", view.stored);
    }
}

// --- the page list ---------------------------------------------------------------------------------------

void frmAlbumEdit::showPageList(bool shown) {
    // layOut() calls this while the window is still hidden, so the stored answer survives the
    // start. Once the window is visible, showing or hiding the list ends the question in
    // hidePageList().
    if (isVisible()) m_asksBeforeHiding = false; // he knows where the button is
    m_pane->setVisible(shown);
    // After a drag the splitter already agrees with the wish and is left alone, so the list stays
    // as wide as the user has drawn it. Otherwise it gets its last width, or 0.
    if ((uvsSplitter->sizes()[0] > 0) != shown)
        uvsSplitter->setSizes({shown ? m_listWidth : 0, uvsSplitter->width()});
    atbAlbum->setPressed("IDM_PAGELIST", shown);
}

// Used by the close button of the pane and by a double click on the handle. The tool and a drag
// call showPageList() directly and are never questioned. After Cancel the question comes again
// next time.
void frmAlbumEdit::hidePageList() {
    m_caption->end();
    const bool isSure =
        !m_asksBeforeHiding ||
        Messages::show(this, {.text = "ページ一覧を非表示にしますか?\n\n※ツールバーの [ページ一覧] "
                                      "ボタンで再表示させることができます。",
                              .title = "アルバム編集",
                              .icon = QMessageBox::Information,
                              .buttons = QMessageBox::Ok | QMessageBox::Cancel,
                              .preselected = QMessageBox::Cancel}) == QMessageBox::Ok;
    if (isSure) showPageList(false);
}

bool frmAlbumEdit::eventFilter(QObject* watched, QEvent* event) {
    // Returning true keeps the double click from the handle itself.
    if (event->type() == QEvent::MouseButtonDblClick) {
        m_pane->isVisibleTo(this) ? hidePageList() : showPageList(true);
        return true;
    }
    const int width = uvsSplitter->sizes()[0];
    // The width is noted when the mouse button is let go. A list dragged shut has 0, which is not
    // noted, so it later comes back with the width it had before.
    if (event->type() == QEvent::MouseButtonRelease && width > 0) m_listWidth = width;
    return QMainWindow::eventFilter(watched, event);
}

// --- what the user is asked ------------------------------------------------------------------------------

void frmAlbumEdit::print(void (frmAlbumEdit::*wanted)(int)) {
    // The signals carry no more than the id, so the album has to be saved before a receiver reads
    // it. If saving fails, nothing is sent. The parameter is a pointer to one of the three
    // printing signals.
    album->giveUpCut();
    if (album->save()) emit(this->*wanted)(album->info().AlbumID);
}

// 0 means cancelled, 1 before and 2 after the selection, in the order of the options. An empty
// album has no before or after, so it takes 2 without a question.
void frmAlbumEdit::paste() {
    const int choice =
        album->pages().slotCount() == 0
            ? 2
            : ChoiceDialog::choose(this, "貼り付け先の選択", "切り取った写真の貼り付け先を選択してください。",
                                   {"写真（空白）の前に挿入する(&P)", "写真（空白）の後ろに挿入する(&N)"});
    if (choice) album->paste(choice == 1 ? AlbumEdits::Side::Before : AlbumEdits::Side::After);
}

// Asked by remove() and removeBlanks() before they change anything; it tells the user itself when
// the answer is no.
static bool mayRemove(QWidget* owner, const OpenAlbum& album) {
    if (AlbumEdits::leavesSome(album.pages().allSlots(), album.selection())) return true;
    Messages::show(owner, {.text = "すべての写真を削除することはできません。",
                           .title = "写真の削除",
                           .icon = QMessageBox::Critical});
    return false;
}

// Photos that a folder's album gives up are printed nowhere any more.
QString frmAlbumEdit::otherAlbums() const {
    // When the lookup fails, the empty list stands in for it: the question about deleting is still
    // asked, just without this hint.
    const QStringList albums = attemptOr(QStringList(), [this] {
        return mdlAlbumMain::HandPickedAlbumsWith(m_session.database(), album->selectedPhotos());
    });
    return albums.isEmpty() ? QString() : "\n※次のアルバムでも印刷されなくなります: " + albums.join("、");
}

void frmAlbumEdit::remove() {
    // Checked here once more, although updateTools() disables the tool, since run() can also be
    // called without it.
    if (album->selection().isEmpty() || !mayRemove(this, *album)) return;
    using Removal = OpenAlbum::Removal;
    // Some of them may lie on other pages.
    const QString count = "\n\n対象の写真 : " + QLocale().toString(album->selectedPhotos().size()) + " 枚";
    // Only blanks are selected: no photo is lost, so nothing is asked.
    if (album->selectedPhotos().isEmpty()) {
        album->remove(Removal::FromAlbum);
    } else if (album->isHandPicked()) {
        const auto answer =
            Messages::show(this, {.text = "選択された写真をアルバムから削除してもよろしいですか?\n\n"
                                          "※写真はアルバムから削除しても写真一覧に残ります。" +
                                          count,
                                  .title = "写真の削除",
                                  .buttons = QMessageBox::Ok | QMessageBox::Cancel});
        if (answer == QMessageBox::Ok) album->remove(Removal::FromAlbum);
    } else {
        // In an album that isn't hand-picked, a photo can be kept from printing (1) or also be
        // moved to the dustbin (2). 0 leaves everything as it is.
        const int choice = ChoiceDialog::choose(
            this, {.caption = "写真削除の確認",
                   .prompt = "選択された写真を削除してもよろしいですか？" + count + otherAlbums() +
                             "\n※アルバムに戻すには、写真情報で [0 - 印刷する] を選びます。",
                   .options = {"アルバムから写真を削除する(&A)",
                               "アルバムから削除し、写真一覧の写真はごみ箱へ移動する(&L)"},
                   .preselected = 1,
                   .hasYesAndNo = true});
        if (choice) album->remove(choice == 1 ? Removal::FromPrinting : Removal::ToDustbin);
    }
}

void frmAlbumEdit::removeBlanks() {
    if (mayRemove(this, *album)) album->removeBlanks();
}

// The view follows the photo to its new page.
void frmAlbumEdit::setPageHead() {
    // value(0) gives 0 for an empty selection, where first() would not be allowed; the next line
    // then stops if there is no such slot.
    const int slot = album->selection().value(0);
    if (!album->slot(slot)) return;
    // Reverses what the slot itself says, not what the button shows.
    album->setPageHead(!album->slot(slot)->PageTop);
    canvas->moveTo(slot);
}

void frmAlbumEdit::reset() {
    // The numbers of the options that put the photos in the order of the photo list. A hand-picked
    // album can't choose them, so its preselected option is 3, the only one left.
    const QList<int> folderOnly{1, 2};
    bool dropsBlanks = false;
    const int choice =
        ChoiceDialog::choose(this,
                             {.caption = "並べ替え",
                              .prompt = "アルバム上の写真の並び順やレイアウトを初期化します。\n"
                                        "アルバムの初期化方法を選び [OK] ボタンを選択して下さい。",
                              .options = {"写真の並びを写真一覧に合わせレイアウトを既定にする(&A)",
                                          "レイアウトは現在のままで写真並びを写真一覧に合わせる(&O)",
                                          "写真並びはそのままでアルバムのレイアウトのみ既定にする(&L)"},
                              .preselected = album->isHandPicked() ? 3 : 1,
                              .disabled = album->isHandPicked() ? folderOnly : QList<int>(),
                              .checkBox = "アルバム内の余白写真を削除する(&B)"},
                             &dropsBlanks);
    if (choice == 0) return;
    // The number of the option becomes the Reset value directly, so the options above must keep
    // the order of that enum.
    album->reset(OpenAlbum::Reset(choice), dropsBlanks);
    // The pages may be quite different now, so the view starts again at the first.
    canvas->showPage(1);
}

void frmAlbumEdit::chooseLayout() {
    const int page = canvas->page();
    if (!album->canEdit() || page > album->pages().size()) return;
    frmSelectLayout6 dialog(this);
    const LayoutChoice now = album->pages().at(page - 1);
    dialog.layouts->choose(now.LayoutID, now.LayoutName);
    const auto chosen = [&] {
        return LayoutChoice{dialog.layouts->LayoutID(), dialog.layouts->LayoutName()};
    };
    // Read back from the picker and not taken from now: if it can't show the layout of the page,
    // the two differ, and the comparison below would see a choice that the user never made.
    const LayoutChoice before = chosen();
    if (mdlStyleFileIO::exec(dialog, dialog.layouts, m_session, m_main) != QDialog::Accepted) return;
    album->readLayouts(); // it may be a new one, and the places of captions others
    if (chosen() == before && dialog.changesOnlyPlaces()) return; // pages behind keep their own layouts
    // Reached also with an unchanged choice, if the dialog has changed more than places: the page
    // then takes the layout anew.
    album->setLayout(page, chosen(), dialog.ChangeAfterPage());
}

void frmAlbumEdit::chooseStyles(int tab) {
    const QList<int>& selection = album->selection();
    const SheetPlan::Pair shown = canvas->shownPages();
    // In a spread the first place may be empty (0); then the page in the second one counts.
    const int page = shown.first ? shown.first : shown.second;
    // The dialog starts from the first selected slot, else from the first slot of the shown page,
    // else from slot 1. If that slot doesn't exist either, the looks come from the settings.
    const int like =
        selection.isEmpty() ? album->pages().numberOf({page - 1, 0}).value_or(1) : selection.first();
    const CLayoutPic* slot = album->slot(like);
    const SlotStyles styles = slot ? SlotStyles(*slot) : SlotStyles::ofSettings();
    frmSelectImagePrint6 dialog(m_session, styles, !selection.isEmpty(), this);
    dialog.SetSelectedTab(tab);
    // Works while the dialog is open, so these looks are spread even if it is cancelled
    // afterwards. The settings are read when the signal comes, not when the dialog opens, so that
    // values just stored there count.
    connect(&dialog, &frmSelectImagePrint6::defaultsSpread, album, [this](Looks looks) {
        const SlotStyles usual = SlotStyles::ofSettings();
        album->changeStyles([&](SlotStyles& each) { each.take(looks, usual); }, true);
    });
    if (dialog.exec() != QDialog::Accepted) return;
    // Created after the dialog has ended and held until the function returns, as changing many
    // slots and reading captions may take time.
    const PointerHourglass hourglass;
    // Two independent results: the looks may have changed, the captions may have to be read again,
    // or both.
    if (dialog.changesLooks())
        album->changeStyles([&](SlotStyles& each) { dialog.applyTo(each); }, dialog.TargetRange());
    if (dialog.CommentEdit()) album->readAgain();
}

void frmAlbumEdit::copyCaption() {
    const CLayoutPic* slot = album->slot(album->selection().value(0));
    const QString text = slot ? RichText::toPlain(slot->CommentRTF) : QString();
    // A slot without a caption leaves the clipboard as it was, so text copied earlier isn't lost.
    if (!text.isEmpty()) QGuiApplication::clipboard()->setText(text);
}

void frmAlbumEdit::pasteCaption() {
    album->setCaptions(CopiedText::letters());
}

// --- photos from outside ---------------------------------------------------------------------------------

void frmAlbumEdit::addPhotos(const QList<int>& photos, int beforeSlot) {
    // Serves photos dropped on the canvas as well as callers from outside. Some photos may stay
    // out, so the result is always passed on to tellAdded().
    const AddedPhotos result = album->addPhotos(photos, beforeSlot);
    tellAdded(this, result);
}

// Static and with its own owner, so that it can be used without an editor window. When no photo
// was refused, it says nothing.
void frmAlbumEdit::tellAdded(QWidget* owner, const AddedPhotos& result) {
    QStringList texts;
    // The first wording says that none was added, the second that some weren't. With 3 known and
    // nothing else it is the first; with 3 known and 2 not printed it is the second, and the text
    // below explains those 2.
    if (result.known > 0)
        texts << (result.added == 0 && result.notPrinted == 0
                      ? "選択された写真は既にアルバムに登録されているため追加されませんでした。"
                      : "選択された写真のいくつかは既にアルバムに登録されているため追加されませんでした。");
    if (result.notPrinted > 0)
        texts << QString("アルバムに印刷しない設定の写真 %1 枚は追加されませんでした。\n"
                         "写真一覧から開いた [写真情報] で、写真の上の欄を [印刷する] にすると追加できます。")
                     .arg(result.notPrinted);
    if (!texts.isEmpty()) Messages::warn(owner, texts.join('\n'), "アルバム編集");
}
