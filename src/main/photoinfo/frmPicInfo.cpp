/*
 * Shows one photo with its pictures and fields, saves what is typed and moves on to other photos.
 * m_photo is the photo on show, while m_selected, or m_slot when the album is served, says which
 * one is wanted. follow() and followAlbum() note the wish and request m_display; display() then
 * saves the old fields, reads the photo and hands it to the panes. If saving fails, the old photo
 * stays and the wish is set back to it. Commands of the bars go through run() to the picture
 * tools, the field tools or the window itself.
 */
#include "frmPicInfo.h"

#include "CommandBars.h"
#include "Failure.h"
#include "FieldTools.h"
#include "Icons.h"
#include "JobSession.h"
#include "KanriPane.h"
#include "MasterEditing.h"
#include "Messages.h"
#include "Options.h"
#include "PhotoFieldPane.h"
#include "PicturePane.h"
#include "PictureStatus.h"
#include "PictureTools.h"
#include "PictureView.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "frmPicInfoDetails.h"
#include "frmSokutenList.h"
#include "mdlLXDBPicInfoData.h"

#include <QClipboard>
#include <QContextMenuEvent>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QLabel>
#include <QScrollArea>
#include <QSplitter>
#include <QStackedWidget>
#include <QStyle>
#include <QTabBar>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>
#include <QVBoxLayout>

static const QString section = QStringLiteral("PicInfo");
static constexpr double zoomStep = 1.2;

// The ids are plain strings that the bars, menus() and the comparisons in run() and updateTools()
// repeat, so a changed id must be changed in all of them.
static QList<CommandBars::Command> commands() {
    constexpr auto Toggle = CommandBars::Toggle;
    return FieldTools::commands() +
           QList<CommandBars::Command>{
               {"CLOSE", "閉じる(&C)", {}, "close"},
               {"ZOOM_UP", "拡大(&U)", "写真を拡大", "zoom-in"},
               {"ZOOM_DOWN", "縮小(&D)", "写真を縮小", "zoom-out"},
               {"PICVIEW", "写真全体表示(&W)", "写真を常に全体表示", "fit", {}, Toggle},
               {"MOUSESCROLL", "ドラッグ移動(&R)", "写真をドラッグで移動", "drag", {}, Toggle},
               {"DRAGZOOM", "マウスで拡大縮小(&M)", "マウスで拡大縮小", "drag-zoom", {}, Toggle},
               {"PHOTO_OPEN", "開く(&O)...", {}, "open"},
               {"PHOTO_EDIT", "編集(&E)...", {}, "edit"},
               {"EDIT_SELPASTE", "形式を選択して貼り付け(&S)...", "形式を選択して貼り付け", "paste-special"},
               {"DRAWNEW", "新規豆図", "新しく豆図を作成", "figure-new"},
               {"DRAWSEL", "豆図選択", "一覧から豆図を選択", "figure-select"},
               {"TWAIN", "スキャナ等 TWAIN 機器からの取り込み(&N)...", "スキャナ等 TWAIN 機器からの取り込み",
                "scan"},
               {"TMK", "出来形管理", "タヴレロとの連携", "as-built"},
               {"TMKKOJISEL", "出来形管理工事の選択...", "タヴレロの工事データとの連携を設定"},
               {"TMKKOJICLS", "出来形管理工事解除", "タヴレロの工事データとの連携を解除"},
               {"TMKDATASEL", "出来形データリンク...", "現在の写真とタヴレロとのデータ連携を設定"},
               {"TMKDATACLS", "出来形データリンク解除", "現在の写真とタヴレロとのデータ連携を解除"},
               {"TMKSHOWINFO", "出来形リンク情報...", "タヴレロとのデータリンク情報を表示"},
               {"DETAILS", "詳細設定", {}, "details"},
               {"CANDIDATE", "入力候補", {}, "candidates"},
               {"GRID2RTF", "施工管理値変換（表→文字）", {}, "table-to-text"},
               {"RTF2GRID", "施工管理値変換（文字→表）", {}, "text-to-table"},
               {"FMOVE_PREVIOUS", "前のフォルダ(&B)", {}, "folder-previous"},
               {"FMOVE_NEXT", "次のフォルダ(&C)", {}, "folder-next"},
               {"MOVE_FIRST", "先頭(&F)", {}, "first"},
               {"MOVE_PREVIOUS", "前へ(&P)", {}, "left"},
               {"MOVE_NEXT", "次へ(&N)", {}, "right"},
               {"MOVE_LAST", "最後(&L)", {}, "last"},
           };
}

// "TMK" carries the id of a command and opens from its button; POPUP and POPUP2 are opened by
// contextMenuEvent().
static QList<CommandBars::Menu> menus() {
    return {
        {"FONT_COLOR", FontBar::colorCommands()},
        {"TMK", "TMKKOJISEL TMKKOJICLS - TMKDATASEL TMKDATACLS TMKSHOWINFO"},
        {"POPUP", "EDIT_CUT EDIT_COPY EDIT_PASTE EDIT_DELETE - EDIT_SELALL"},
        {"POPUP2", "PHOTO_OPEN PHOTO_EDIT - ZOOM_UP ZOOM_DOWN PICVIEW MOUSESCROLL DRAGZOOM - EDIT_COPY "
                   "EDIT_PASTE EDIT_SELPASTE"},
    };
}

// They need a photo that is linked with an as-built product, and none can be here.
static const QString forLinkedPhotos = QStringLiteral("TMKKOJICLS TMKDATASEL TMKDATACLS TMKSHOWINFO");

frmPicInfo::frmPicInfo(JobSession& session, QWidget* owner)
    : QWidget(owner, // a plain window would fall behind it
              Qt::Dialog | Qt::WindowMinMaxButtonsHint | Qt::WindowCloseButtonHint),
      atbMain(new CommandBars(this, commands(), menus())),
      m_session(session),
      m_status(new PictureStatus) {
    setObjectName("frmPicInfo");
    setWindowIcon(Icons::get("photo-info"));

    auto* sides = new QSplitter;
    sides->setChildrenCollapsible(false);
    sides->setHandleWidth(5);
    // Both sides must be built before the connections below, which use the picture and field panes
    // made there.
    sides->addWidget(makeLeftSide());
    sides->addWidget(makeRightSide());
    sides->setStretchFactor(0, 1);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(sides, 1);
    layout->addWidget(m_status);

    listen(m_photoFields);
    connect(m_photoFields, &PhotoFieldPane::renameWanted, this, [this] {
        if (saveAll()) emit renameWanted();
    });
    listen(m_drawingFields);
    connect(m_status, &PictureStatus::exifWanted, this, &frmPicInfo::saveAll);
    listenToJob();
    atbMain->enable(forLinkedPhotos, false);
    connect(atbMain, &CommandBars::run, this, &frmPicInfo::run);
    // Requests still pending are carried out first, so that a command meets the photo that was
    // chosen last, and the right state of the bars.
    connect(atbMain, &CommandBars::coming, this, [this] {
        m_display.finish();
        m_updateTools.finish();
    });

    double width = 0, height = 0;
    basMoveForm::GetWorkAreaSize(width, height);
    // The default size depends on the work area: one of 10000 by 8000 gives 9000 by 6000, one of
    // 12000 by 8340 or more gives 12000 by 8340.
    basMoveForm::RestoreForm(this, section,
                             {600, 0, width < 12000 ? 9000.0 : 12000.0, height < 8340 ? 6000.0 : 8340.0});
    // With large letters the window begins wider: no field is cut.
    const int fieldsWidth =
        std::max({318, m_photoFields->sizeHint().width(), m_drawingFields->sizeHint().width()}) +
        style()->pixelMetric(QStyle::PM_ScrollBarExtent);
    const int picturesWidth = sides->widget(0)->minimumSizeHint().width();
    // This only widens the window; a restored width that is large enough stays.
    resize(std::max(this->width(), picturesWidth + sides->handleWidth() + fieldsWidth), this->height());
    // The fields get just the width they need and the pictures the rest: of 1000 with a handle of
    // 5 and fields of 335, 660 are left.
    sides->setSizes({this->width() - sides->handleWidth() - fieldsWidth, fieldsWidth});
    // An action that does nothing; keepIdleKeys() gives it the keys of disabled commands. It must
    // exist before display(), which gets there through updateTools().
    m_idleKeys = new QAction(this);
    addAction(m_idleKeys);
    display();
}

// Qt deletes child widgets in the base class destructor, when m_display and m_updateTools are
// already gone. A signal sent then would run a handler that uses them.
frmPicInfo::~frmPicInfo() {
    // The fields go after the members of this class, and have a last word.
    for (QObject* sender :
         std::initializer_list<QObject*>{m_photoFields, m_photoFields->values->vfaGrid, m_drawingFields,
                                         m_pictures, m_pictures->IkDisp, qApp, QGuiApplication::clipboard()})
        sender->disconnect(this);
}

// --- parts -----------------------------------------------------------------------------------------------

static QToolBar* placed(QToolBar* bar) {
    bar->setIconSize({18, 18});
    // A bar that is too narrow shows the rest behind an arrow.
    bar->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    return bar;
}

// Works only after the bar has been added, because the button is looked up by its action there.
static void openAtOnce(const CommandBars& bars, const QString& bar, const QString& menu) {
    auto* button = qobject_cast<QToolButton*>(bars.toolBar(bar)->widgetForAction(bars.action(menu)));
    if (button) button->setPopupMode(QToolButton::InstantPopup);
}

QWidget* frmPicInfo::makeLeftSide() {
    m_pictures = new PicturePane(m_session.database());
    auto* side = new QWidget;
    auto* layout = new QVBoxLayout(side);
    layout->setContentsMargins({});
    layout->setSpacing(3);
    layout->addWidget(placed(atbMain->addToolBar(
        "画像", "CLOSE - ZOOM_UP ZOOM_DOWN PICVIEW MOUSESCROLL DRAGZOOM - EDIT_CUT EDIT_COPY EDIT_PASTE "
                "EDIT_SELPASTE EDIT_DELETE EDIT_SELALL - DRAWNEW DRAWSEL TWAIN TMK")));
    layout->addWidget(m_pictures, 1);
    openAtOnce(*atbMain, "画像", "TMK");

    m_pictureTools = new PictureTools(m_session, atbMain, m_pictures, this);

    PictureView* view = m_pictures->IkDisp;
    atbMain->setPressed("MOUSESCROLL", true);
    atbMain->setPressed("PICVIEW", view->isFitted());
    connect(view, &PictureView::renewed, this, &frmPicInfo::showFile);
    connect(view, &PictureView::fittedChanged, this, [this](bool on) { atbMain->setPressed("PICVIEW", on); });
    connect(m_pictures, &PicturePane::tabChanged, this, [this] {
        // The tab has changed already, but the fields still hold the texts of m_shownTab. They
        // must be saved before showFields() fills them for the new tab.
        if (saveAll()) {
            showFields();
            return showFile();
        }
        // Without the blocker, going back could count as another change of tab and start the same
        // failing save again.
        const QSignalBlocker quiet(m_pictures); // what the user wrote is still in the fields of that tab
        m_pictures->chooseTab(m_shownTab);
    });
    connect(m_pictures, &PicturePane::saved, this, &frmPicInfo::tellOfChange);
    return side;
}

static QScrollArea* scrolling(PhotoFieldPane* pane) {
    auto* area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setFocusPolicy(Qt::NoFocus);
    area->setWidget(pane);
    // The pane follows the width of the area, so only a vertical bar can appear; the constructor
    // adds its width to that of the fields.
    area->setWidgetResizable(true);
    return area;
}

QWidget* frmPicInfo::makeRightSide() {
    m_photoFields = new PhotoFieldPane(m_session, mdlLX5RegView::PicInfoView);
    m_drawingFields = new PhotoFieldPane(m_session, mdlLX5RegView::DraInfoView);
    m_fields = new QStackedWidget;
    // The order counts: showFields() chooses page 0 for the photo and page 1 for a drawing.
    m_fields->addWidget(scrolling(m_photoFields));
    m_fields->addWidget(scrolling(m_drawingFields));
    m_tools = new FieldTools(atbMain, m_photoFields->values, this);

    auto* side = new QWidget;
    side->setMinimumWidth(234);
    auto* layout = new QVBoxLayout(side);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(placed(atbMain->addToolBar(
        "写真情報", "FMOVE_PREVIOUS MOVE_FIRST MOVE_PREVIOUS MOVE_NEXT MOVE_LAST FMOVE_NEXT - DETAILS "
                    "CANDIDATE - GRID2RTF RTF2GRID")));
    QToolBar* fonts =
        placed(atbMain->addToolBar("フォント", "FONT_BOLD FONT_ITALIC FONT_UNDERLINE FONT_COLOR"));
    m_tools->addFontLists(fonts);
    layout->addWidget(fonts);
    layout->addWidget(m_fields, 1);
    layout->addWidget(makeHelp());
    return side;
}

QWidget* frmPicInfo::makeHelp() {
    auto* fraInformation = new QFrame;
    fraInformation->setFrameStyle(QFrame::StyledPanel | QFrame::Sunken);
    // The height is fixed, so the fields above don't move when the help text changes.
    fraInformation->setFixedHeight(75);
    lblContextsTitle = new QLabel;
    lblContexts = new QLabel;
    QFont bold = font();
    bold.setBold(true);
    lblContextsTitle->setFont(bold);
    lblContexts->setWordWrap(true);
    lblContexts->setAlignment(Qt::AlignTop);
    auto* layout = new QVBoxLayout(fraInformation);
    layout->setContentsMargins(4, 2, 4, 2);
    layout->setSpacing(2);
    layout->addWidget(lblContextsTitle);
    layout->addWidget(lblContexts, 1);
    return fraInformation;
}

// Both panes report to the same handlers and share the two help labels, so the labels show what
// was reported last.
void frmPicInfo::listen(const PhotoFieldPane* pane) {
    connect(pane, &PhotoFieldPane::saved, this, &frmPicInfo::tellOfChange);
    connect(pane, &PhotoFieldPane::photoGone, this, &frmPicInfo::tellOfLostTexts);
    connect(pane, &PhotoFieldPane::editStateChanged, this, [this] { m_updateTools.request(); });
    connect(pane, &PhotoFieldPane::helpChanged, this, [this](const QString& title, const QString& text) {
        lblContextsTitle->setText(title);
        lblContexts->setText(text);
    });
}

void frmPicInfo::listenToJob() {
    connect(&m_session, &JobSession::closing, this, [this] {
        // A failed save is reported to the session and remembered, so that the handler of returned
        // doesn't start display(), which would try to save again.
        m_isUnsaved = !saveAll();
        if (m_isUnsaved) m_session.cannotSave();
    });
    // The explicit request is needed because follow() makes none when the selection was empty
    // before or the album is served.
    const auto empty = [this] {
        follow({}, {}, false);
        m_display.request();
    };
    connect(&m_session, &JobSession::closed, this, [this, empty] {
        forgetPhoto(); // first: a field that loses the focus is saved, and another job may be open by now
        empty();
        hide();
    });
    connect(&m_session, &JobSession::opened, this, empty);
    connect(&m_session, &JobSession::returned, this, [this] {
        if (!m_isUnsaved) m_display.request(); // else it would only fail again
    });
    connect(&m_session, &JobSession::standardChanged, this, [this] { m_display.request(); });
    connect(&m_session, &JobSession::optionsChanged, this, [this] {
        m_photoFields->arrangeRows(); // what is in them stays
        setMoveShortcuts();
    });
    // display() gives up while the session is busy and sets m_isWaiting; this makes up for it.
    connect(&m_session, &JobSession::idle, this, [this] {
        if (m_isWaiting) m_display.request();
    });
    connect(&m_session, &JobSession::photoChanged, this, [this](int id) {
        // m_telling is set while this window itself emits the signal. Without that check, each of
        // its own saves would make it read the photo again.
        if (id == m_photo.picid && !m_telling) m_display.request();
    });
    connect(&m_session, &JobSession::photoNumbersChanged, this, [this](const QHash<int, int>& numbers) {
        // The table leads from old numbers to new ones, with 0 for a photo that is gone. With {5:
        // 0, 7: 6}, photo 3 stays as it is, photo 7 is forgotten and the display requested, and
        // photo 5 also has its unsaved texts told.
        if (!numbers.contains(m_photo.picid)) return;
        const bool isGone = numbers.value(m_photo.picid) == 0; // by another program
        if (isGone) tellOfLostTexts();
        // The old number no longer stands for this photo, so the fields must not be saved under
        // it. The lost texts have to be collected before this empties the panes.
        forgetPhoto();
        m_display.request();
    });
    // Others may have described the photo, and it carries the names of its folders.
    connect(&m_session, &JobSession::photosChanged, this, [this] { m_reload.request(); });
    // Makes up for a reload that was put off because a cell was being edited.
    connect(m_photoFields->values->vfaGrid, &FlexGrid::editEnded, this, [this] {
        if (m_isStale) m_reload.request();
    });
    // Whether cutting, copying and pasting are possible depends on the focused field and on the
    // clipboard.
    connect(qApp, &QGuiApplication::focusObjectChanged, this, [this] { m_updateTools.request(); });
    connect(QGuiApplication::clipboard(), &QClipboard::dataChanged, this,
            [this] { m_updateTools.request(); });
}

// --- which photo -----------------------------------------------------------------------------------------

int frmPicInfo::photo() const {
    return m_photo.picid;
}

void frmPicInfo::setCanRename(bool can) {
    m_photoFields->setCanRename(can);
}

// Takes over the list and the selection of the caller and returns whether the selection is another
// one. While the album is served, both are only noted for later.
bool frmPicInfo::follow(const QList<int>& photos, const QList<int>& selected, bool inFolder) {
    const bool isOther = selected != m_selected;
    if (selected.isEmpty()) {
        const QSet<int> left(photos.begin(), photos.end());
        // Counts the photos before the old place that are still there. If 3 was selected in {1, 2,
        // 3, 4} and {2, 4} are left, only 2 counts, so the place is 1, where 4 is now. This needs
        // the old list and selection, so it comes before they are replaced.
        m_place = std::count_if(m_photos.cbegin(), m_photos.cbegin() + place(),
                                [&](int each) { return left.contains(each); });
    }
    m_photos = photos;
    m_selected = selected;
    m_inFolder = inFolder;
    if (isOther && !m_servesAlbum) m_display.request();
    m_updateTools.request();
    return isOther;
}

// In the list: of the photo that was selected first, or where it was before it went.
qsizetype frmPicInfo::place() const {
    if (m_selected.isEmpty()) return m_place;
    // A selected photo that isn't in the list counts as being at the start.
    return std::max<qsizetype>(m_photos.indexOf(m_selected.first()), 0);
}

bool frmPicInfo::followAlbum(const AlbumSlot& slot) {
    const bool isOther = slot.photo != m_slot.photo || slot.drawing != m_slot.drawing;
    m_slot = slot;
    // A change of isFirst or isLast alone needs no new display, only the update of the move
    // commands below.
    if (isOther && m_servesAlbum) m_display.request();
    m_updateTools.request();
    return isOther;
}

void frmPicInfo::serveAlbum(bool on) {
    if (on == m_servesAlbum) return;
    m_servesAlbum = on;
    m_display.request();
    emit sourceChanged();
}

void frmPicInfo::showPhoto(int photoId) {
    // This may request a display, which the direct call below cancels and carries out at once.
    serveAlbum(false);
    m_selected = {photoId};
    display();
    // If saving failed, display() has put the old photo back into m_selected and announced that
    // one itself.
    if (m_selected == QList{photoId}) emit photoChosen(photoId);
}

// Brings the window in line with the photo that is wanted. Saving comes first, then reading, then
// the picture and the caption; each step relies on the one before.
void frmPicInfo::display() {
    // This call does the work of both pending requests, so neither must run again after it.
    m_display.cancel();
    m_reload.cancel();
    m_isWaiting = m_session.isBusy();
    if (m_isWaiting) return;
    if (m_photo.picid && !saveAll()) {
        // What the user wrote is still in its field: he gets another chance.
        if (m_servesAlbum)
            m_slot.photo = m_photo.picid;
        else
            m_selected = {m_photo.picid};
        emit photoChosen(m_photo.picid);
        return;
    }
    // Must be asked before describe() replaces m_photo.
    const bool wasEmpty = m_photo.picid == 0;
    // Several selected photos give 0, as none does, because the fields can hold only one.
    const int chosen = m_servesAlbum ? m_slot.photo : m_selected.size() == 1 ? m_selected.first() : 0;
    // A hidden window drops its photo and reads nothing; showEvent() calls display() again.
    const bool isOne = isVisible() && m_session.isOpen() && chosen != 0;
    const auto describe = [this](const PicInfo3& photo) {
        // Both comparisons need the old m_photo, so they come before it is replaced.
        const bool isOther = photo.picid != m_photo.picid || m_slot.drawing != m_shownDrawing;
        // Going from 20 to 10 in {10, 20, 30} compares 0 with 1, so the user goes back and
        // nextPhoto() looks further back. After an empty window the old index is -1, which counts
        // as going forward.
        m_goesBack = m_photos.indexOf(photo.picid) < m_photos.indexOf(m_photo.picid);
        m_photo = photo;
        m_pictures->setForAlbum(m_servesAlbum);
        m_pictures->setPhoto(m_photo);
        // Only another photo or drawing chooses the tab; a mere reload leaves the user in the one
        // he has opened.
        if (m_servesAlbum && isOther) m_pictures->chooseTab(m_slot.drawing);
        m_shownDrawing = m_servesAlbum ? m_slot.drawing : -1;
        showFields();
    };
    PicInfo3 next;
    const bool isRead = basErrTrap::reported([&] {
        if (!isOne) return describe({});
        const ProjectDatabase& job = m_session.database();
        const Snapshot state(job.RequireConnection()); // a job on a server is locked once for all
        describe(mdlLXDBPicInfoData::GetPicInfo(job, chosen));
        // nextPhoto() relies on m_photo and m_goesBack, so it comes after describe(). A failure to
        // read that photo only leaves next empty and doesn't spoil the one on show.
        if (const int photo = nextPhoto())
            next = attemptOr(PicInfo3(), [&] { return mdlLXDBPicInfoData::GetPicInfo(job, photo); });
    });
    if (!isRead) {
        // Fields that couldn't be read must not be saved.
        m_photoFields->showPhoto(0);
        m_drawingFields->showPhoto(0);
        // Without a photo, showFields() opens no snapshot, so this can run after the database has
        // failed.
        describe({});
    }
    m_pictures->showTab();
    showFile();
    updateCaption();
    m_pictures->expectPhoto(next);
    // The title gets the keyboard only when the window was empty; moving between photos leaves the
    // focus to showFields().
    if (wasEmpty && hasFields()) shownFields()->focusTitle();
}

void frmPicInfo::reload() {
    // A cell that is being edited would be lost under new contents, so the reload waits until
    // editEnded.
    m_isStale = m_photoFields->values->vfaGrid->isEditing();
    if (!m_isStale) display();
}

// Whoever writes goes on in the title when the fields are others, or come back: until then their pane keeps
// the keyboard.
void frmPicInfo::showFields() {
    // The tab whose texts are in the fields from now on, to which a failed save returns.
    const int drawing = m_shownTab = m_pictures->drawing();
    // The focus and the page must be noted before the panes are filled, which may change them.
    // wasWaiting means that the pane itself had the keyboard, and not one of its fields.
    const bool isWriting = m_fields->isAncestorOf(focusWidget());
    const bool wasWaiting = qobject_cast<const PhotoFieldPane*>(focusWidget());
    const int before = m_fields->currentIndex();
    std::optional<Snapshot> state; // of all fields
    if (m_photo.picid) state.emplace(m_session.database().RequireConnection());
    m_photoFields->showPhoto(m_photo.picid);
    // A tab without a drawing gives the pane photo 0, so it has nothing to show or save.
    m_drawingFields->showPhoto(drawing > 0 && hasFields() ? m_photo.picid : 0, drawing);
    m_fields->setCurrentIndex(drawing > 0 ? 1 : 0);
    if (isWriting && !hasFields())
        shownFields()->setFocus();
    else if (isWriting && (wasWaiting || before != m_fields->currentIndex()))
        shownFields()->focusTitle();
}

PhotoFieldPane* frmPicInfo::shownFields() const {
    return m_pictures->drawing() > 0 ? m_drawingFields : m_photoFields;
}

bool frmPicInfo::hasFields() const {
    // Drawings count from 1 and the photo is tab 0: with two drawing files, tabs 0 to 2 have
    // fields and tab 3 has none.
    return m_photo.picid && m_pictures->drawing() <= m_photo.DraFiles.size();
}

void frmPicInfo::showFile() {
    m_status->showFile(m_pictures->file());
    updateTools();
}

// Guesses which photo the user will want next, for PicturePane to expect. 0 means none, as in the
// album or for a photo outside the list.
int frmPicInfo::nextPhoto() const {
    const qsizetype shown = m_servesAlbum ? -1 : m_photos.indexOf(m_photo.picid);
    // value() gives 0 beyond either end: in {10, 20, 30}, going forward from 30 asks for index 3,
    // going back from 10 for -1.
    return shown < 0 ? 0 : m_photos.value(shown + (m_goesBack ? -1 : 1));
}

bool frmPicInfo::saveAll() {
    // Kept in a variable so that the drawing fields are saved even when those of the photo fail.
    const bool isPhotoSaved = m_photoFields->saveAll();
    return m_drawingFields->saveAll() && isPhotoSaved;
}

void frmPicInfo::tellOfLostTexts() {
    const QStringList typed = m_photoFields->unsavedTexts() + m_drawingFields->unsavedTexts();
    if (typed.isEmpty()) return;
    forgetPhoto(); // tells once
    // The warning waits for the event loop, so it doesn't hold up the signal handler that found
    // the loss. The texts are copied into the call because the fields are empty by then.
    QTimer::singleShot(0, this, [this, text = typed.join(u'\n')] {
        Messages::warn(this,
                       "この写真はほかのパソコンで削除されたため、入力した文字を保存できませんでした。\n\n" +
                           text);
    });
}

// Sets both panes to photo 0 and clears m_photo, after which display() skips its saving step.
void frmPicInfo::forgetPhoto() {
    m_photoFields->showPhoto(0);
    m_drawingFields->showPhoto(0);
    m_photo = {};
}

void frmPicInfo::tellOfChange() {
    // The title is read again from the database because it may be what was just saved, and the
    // caption shows it.
    m_photo.PicFileTitle =
        mdlLXDBPicInfoData::GetItem(m_session.database(), m_photo.picid, PhotoItem::PicFileTitle);
    updateCaption();
    // The flag keeps this window's own photoChanged handler from requesting a display while the
    // others are told.
    m_telling = true;
    emit m_session.photoChanged(m_photo.picid);
    m_telling = false;
}

void frmPicInfo::updateCaption() {
    if (!m_photo.picid) {
        const bool hasSeveral = !m_servesAlbum && m_selected.size() > 1; // as after each import
        return setWindowTitle(hasSeveral ? "写真情報 - 写真を 1 枚だけ選ぶと記入できます" : "写真情報");
    }
    // A title may have several lines, but a caption has one: "A\nB" in a.jpg becomes "A B
    // (a.jpg)", and an empty title leaves just "(a.jpg)".
    const QString title = m_photo.PicFileTitle.simplified();
    setWindowTitle("写真情報 - " + (title.isEmpty() ? title : title + u' ') + u'(' + m_photo.PicFileName +
                   u')');
}

// --- commands --------------------------------------------------------------------------------------------

void frmPicInfo::updateTools() {
    const bool hasPhoto = m_photo.picid != 0;
    const bool canEdit = hasPhoto && !m_session.database().IsReadOnly();
    atbMain->enable("ZOOM_UP ZOOM_DOWN PICVIEW MOUSESCROLL DRAGZOOM", m_pictures->showsPicture());
    // The order counts: the picture tools come last because they adjust copying and pasting after
    // the field tools.
    m_tools->update(canEdit);
    m_pictureTools->update(canEdit);

    const bool isTable = m_photoFields->values->tabKanri->currentIndex() == KanriPane::Table;
    atbMain->setEnabled("DETAILS", hasPhoto);
    atbMain->enable("CANDIDATE", MasterEditing::AreWordsOurs());
    atbMain->enable("GRID2RTF RTF2GRID", canEdit && m_pictures->drawing() == 0);
    // Only the conversion that writes into the visible tab is shown: table to text while the text
    // is open, text to table while the table is.
    atbMain->setVisible("GRID2RTF", !isTable);
    atbMain->setVisible("RTF2GRID", isTable);

    // Without a selection this is 0, which equals no photo, so a list that isn't empty can be
    // entered from either end.
    const int current = m_selected.isEmpty() ? 0 : m_selected.first();
    const bool hasList = !m_photos.isEmpty();
    atbMain->enable("MOVE_FIRST MOVE_PREVIOUS",
                    m_servesAlbum ? !m_slot.isFirst : hasList && m_photos.first() != current);
    atbMain->enable("MOVE_NEXT MOVE_LAST",
                    m_servesAlbum ? !m_slot.isLast : hasList && m_photos.last() != current);
    atbMain->enable("FMOVE_PREVIOUS FMOVE_NEXT", m_inFolder && !m_servesAlbum);
    // Must come after the calls above, because it reads which move commands are disabled.
    keepIdleKeys();
}

// The keys of a grey command would go to the field in which the user is, and change its date or choice.
void frmPicInfo::keepIdleKeys() {
    QList<QKeySequence> keys;
    for (const char* id :
         {"FMOVE_PREVIOUS", "FMOVE_NEXT", "MOVE_FIRST", "MOVE_PREVIOUS", "MOVE_NEXT", "MOVE_LAST"})
        if (const QAction* action = atbMain->action(id); !action->isEnabled()) keys << action->shortcuts();
    // The keys are replaced as a whole, so those of a command that is enabled again are given up.
    // Qt would treat a key that two active actions share as ambiguous and run neither.
    m_idleKeys->setShortcuts(keys);
}

// The main window has its own keys; the user chooses with which modifier these go. Some desktops take them
// for themselves, so the next and the previous photo have one more.
void frmPicInfo::setMoveShortcuts() {
    const int choice = Options::value(Option::PicInfoMoveKeyboard);
    const QString modifier = choice == 1 ? "Shift+F%1" : choice == 2 ? "Ctrl+Shift+F%1" : "Ctrl+F%1";
    // The keys follow the order of the table, from F7 to F12: with the default modifier, MOVE_NEXT
    // as the fifth gets Ctrl+F11 besides Ctrl+PgDown.
    int key = 7;
    for (const auto& [id, other] :
         std::initializer_list<std::pair<const char*, const char*>>{{"FMOVE_PREVIOUS", ""},
                                                                    {"FMOVE_NEXT", ""},
                                                                    {"MOVE_FIRST", ""},
                                                                    {"MOVE_PREVIOUS", "Ctrl+PgUp"},
                                                                    {"MOVE_NEXT", "Ctrl+PgDown"},
                                                                    {"MOVE_LAST", ""}}) {
        QList<QKeySequence> keys{QKeySequence(modifier.arg(key++))};
        // It goes first because Qt shows the first shortcut of an action in menus.
        if (*other) keys.prepend(QKeySequence(other));
        QAction* action = atbMain->action(id);
        action->setShortcuts(keys);
        QStringList names;
        for (const QKeySequence& each : keys)
            names << each.toString(QKeySequence::NativeText);
        action->setToolTip(QString("%1 (%2)").arg(action->iconText(), names.join("、")));
    }
}

void frmPicInfo::run(const QString& command) {
    const JobSession::Command running(m_session);
    const bool isOnFiles = command.startsWith(u"PHOTO_") || command == u"TWAIN";
    if (isOnFiles && !saveAll()) return; // the fields may belong to another drawing afterwards
    // Each group of tools returns false for a command that isn't its own, so the next one gets it.
    // After their own commands the bars are updated, since the contents may have changed.
    if (m_pictureTools->run(command)) return m_updateTools.request();
    if (m_tools->run(command)) return m_updateTools.request();
    // "MOVE_" is also part of the FMOVE_ ids, so move() gets the folders too. Whatever matches
    // nothing here ends in runPictureCommand(), which takes an unknown id for one of the drag
    // switches.
    if (command == u"CLOSE")
        close();
    else if (command.contains(u"MOVE_"))
        move(command);
    else if (command == u"GRID2RTF")
        m_photoFields->values->copyTableToText();
    else if (command == u"RTF2GRID")
        m_photoFields->values->copyTextToTable();
    else if (command == u"CANDIDATE")
        editWords();
    else if (command == u"DETAILS")
        showDetails();
    else
        runPictureCommand(command);
}

void frmPicInfo::runPictureCommand(const QString& command) {
    PictureView* view = m_pictures->IkDisp;
    // Up multiplies and down divides by the same step: from 1.0 up twice gives 1.44, and down
    // twice leads back to 1.0.
    if (command == u"ZOOM_UP") return view->setZoom(view->zoom() * zoomStep);
    if (command == u"ZOOM_DOWN") return view->setZoom(view->zoom() / zoomStep);
    if (command == u"PICVIEW") return view->setFitted(atbMain->isPressed(command));
    // Dragging does one thing at a time.
    if (atbMain->isPressed(command))
        atbMain->setPressed(command == u"DRAGZOOM" ? "MOUSESCROLL" : "DRAGZOOM", false);
    // Read from both buttons after the other one has been released; with neither pressed, dragging
    // does nothing.
    view->setDrag(atbMain->isPressed("DRAGZOOM")      ? PictureView::Drag::Zooms
                  : atbMain->isPressed("MOUSESCROLL") ? PictureView::Drag::Scrolls
                                                      : PictureView::Drag::Nothing);
}

void frmPicInfo::move(const QString& command) {
    // Only the FMOVE_ commands begin with F. The folder changes elsewhere, so the fields are saved
    // before the signal goes out.
    if (command.startsWith(u'F')) {
        if (saveAll()) emit folderWanted(command == u"FMOVE_NEXT" ? 1 : -1);
        return;
    }
    if (m_servesAlbum) {
        // Saved before the signal, so that a failure leaves the album's slot where it is.
        if (!saveAll()) return;
        emit slotWanted(command == u"MOVE_FIRST"      ? Move::First
                        : command == u"MOVE_LAST"     ? Move::Last
                        : command == u"MOVE_PREVIOUS" ? Move::Previous
                                                      : Move::Next);
        display(); // at once: the user types on
        return;
    }
    const qsizetype last = m_photos.size() - 1;
    // In {10, 20, 30} with 20 selected, the next is index 2. If 20 has gone, the place is still 1,
    // where 30 is now, so "next" takes the place itself and "previous" takes index 0.
    const qsizetype target = command == u"MOVE_FIRST"      ? 0
                             : command == u"MOVE_LAST"     ? last
                             : command == u"MOVE_PREVIOUS" ? place() - 1
                             : m_selected.isEmpty()        ? place() // the next one has moved up
                                                           : place() + 1;
    // Clamping makes a move beyond an end stay on the last photo there. An empty list has last at
    // -1 and is left alone, because clamp() needs a range that isn't reversed.
    if (last >= 0) showPhoto(m_photos[std::clamp<qsizetype>(target, 0, last)]);
}

// The list of the field in which the user is.
void frmPicInfo::editWords() {
    saveAll();
    const auto item = shownFields()->activeItem();
    // With no active field, item is empty and never equals Place.
    if (item == PhotoItem::Place && Options::value(Option::PlaceInputType) == 0) { // as its field's own list
        frmSokutenList(m_session.database(), frmSokutenList::Edits, this).exec();
        return;
    }
    const bool hasWords = item && PhotoItems::info(*item).hasWords();
    // Without an active field, or in one that has no words, the list of titles is opened.
    MasterEditing::ShowCandidate(this, PhotoItems::info(hasWords ? *item : PhotoItem::PicFileTitle).words);
}

void frmPicInfo::showDetails() {
    // The details work on the stored photo, so what is in the fields has to be stored first.
    if (!m_photo.picid || !saveAll()) return;
    frmPicInfoDetails details(m_session, m_photo.picid, this);
    details.exec();
    if (!details.Edit()) return;
    // Requested here explicitly, because tellOfChange() keeps this window from reacting to its own
    // signal.
    m_display.request();
    tellOfChange();
}

// --- events ----------------------------------------------------------------------------------------------

bool frmPicInfo::event(QEvent* event) {
    if (event->type() == QEvent::WindowActivate) {
        m_display.finish(); // what he types is for the photo that he chose
        setMoveShortcuts(); // he may have changed the options
        m_photoFields->arrangeRows();
        m_drawingFields->arrangeRows();
    }
    // Saves the field in use when the user turns to another window, so that what he typed is
    // stored by then.
    if (event->type() == QEvent::WindowDeactivate) {
        m_photoFields->saveActive();
        m_drawingFields->saveActive();
    }
    return QWidget::event(event);
}

void frmPicInfo::showEvent(QShowEvent* event) {
    // Spontaneous events come from the window system, as after minimizing, when the photo is still
    // on show and the focus should stay.
    if (!event->spontaneous()) {
        display(); // at once: keys may come before the window has the keyboard
        if (hasFields()) shownFields()->focusTitle();
    }
    QWidget::showEvent(event);
}

void frmPicInfo::closeEvent(QCloseEvent* event) {
    // A failed save refuses the closing, so the user keeps what he typed.
    event->setAccepted(saveAll());
}

// Escape closes the window unless a field has a use for it, as in the other windows.
void frmPicInfo::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Escape && event->modifiers() == Qt::NoModifier) {
        close();
        return;
    }
    QWidget::keyPressEvent(event);
}

void frmPicInfo::contextMenuEvent(QContextMenuEvent* event) {
    const QWidget* under = childAt(event->pos());
    const bool isPicture = under && m_pictures->IkDisp->isAncestorOf(under);
    // The state must be fresh before the menu opens, and the check of EDIT_SELALL below reads it
    // too. Outside the picture, no menu opens while that command is disabled.
    updateTools();
    if (isPicture || atbMain->isEnabled("EDIT_SELALL"))
        atbMain->popup(isPicture ? "POPUP2" : "POPUP", event->globalPos());
}
