/*
 * Shows one photo with its drawings, its items and its mark in a window that follows the main
 * window's selection. follow stores the list and the selection; display reads the photo and fills
 * the grid, the picture and the mark, and showTab does the part that depends on the chosen tab.
 * The window changes neither selection nor marks itself: run emits photoChosen, folderWanted or
 * checkChosen, and the answer comes back through follow or checksChanged. m_photo is the photo on
 * show, and its picid is 0 while there is none.
 */
#include "frmPicInfo.h"

#include "CommandBars.h"
#include "Dates.h"
#include "FlexGrid.h"
#include "Icons.h"
#include "ItemFonts.h"
#include "OpenMedium.h"
#include "PhotoColumns.h"
#include "PhotoRows.h"
#include "PicturePane.h"
#include "PictureStatus.h"
#include "PictureView.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basRegCtrlEx.h"
#include "basScreen.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

#include <QButtonGroup>
#include <QLabel>
#include <QRadioButton>
#include <QShowEvent>
#include <QSplitter>
#include <QStackedWidget>
#include <QStyle>
#include <QToolBar>
#include <QVBoxLayout>

using namespace basRegCtrlEx;

// The ids matter beyond the table: run treats those that contain "MOVE_" differently from the
// others.
static QList<CommandBars::Command> commands() {
    constexpr auto Toggle = CommandBars::Toggle;
    return {{"IDM_CLOSE", "閉じる(&C)", {}, "close"},
            {"IDM_ZOOM_UP", "拡大", "写真を拡大します", "zoom-in"},
            {"IDM_ZOOM_DOWN", "縮小", "写真を縮小します", "zoom-out"},
            {"IDM_PICVIEW", "全体表示", "写真を常に全体表示します", "fit", {}, Toggle},
            {"IDM_MOUSESCROLL", "ドラッグ移動", "写真をドラッグで移動", "drag", {}, Toggle},
            {"IDM_PICROTATE_L", "左へ回転", "写真を左へ90度回転して表示します", "rotate-left"},
            {"IDM_PICROTATE_R", "右へ回転", "写真を右へ90度回転して表示します", "rotate-right"},
            {"IDM_COPY", "コピー", "表示している写真をコピーします", "copy"},
            {"IDM_FMOVE_PREVIOUS", "前のフォルダ", {}, "folder-previous"},
            {"IDM_FMOVE_NEXT", "次のフォルダ", {}, "folder-next"},
            {"IDM_MOVE_FIRST", "先頭の写真", {}, "first"},
            {"IDM_MOVE_PREVIOUS", "前の写真", "前の写真 (Ctrl+PageUp)", "left", "Ctrl+PgUp"},
            {"IDM_MOVE_NEXT", "次の写真", "次の写真 (Ctrl+PageDown)", "right", "Ctrl+PgDown"},
            {"IDM_MOVE_LAST", "最後の写真", {}, "last"},
            {"IDM_VIEWCHECK", "閲覧チェック", {}, {}, "F2"},
            {"EXPAND", "すべて展開", {}, "expand"},
            {"COLLAPSE", "すべて省略", {}, "collapse"}};
}

// Each standard has rows of its own, whose heights and folds are kept apart.
static QString sectionOf(const OpenMedium& medium) {
    // The number of rows becomes part of the section's name; a standard with 20 rows uses
    // PicInfoDetails20.
    return QString("PicInfoDetails%1").arg(PhotoRows::of(medium.codes().Photo).size());
}

frmPicInfo::frmPicInfo(OpenMedium& medium, QWidget* owner)
    : GroupedItems(sectionOf(medium), {u'0', u'1', "00000000"}, {600, 300, 13500, 9000}, owner),
      m_medium(medium),
      m_bars(new CommandBars(this, commands())),
      m_status(new PictureStatus) {
    setObjectName("frmPicInfo");
    setWindowTitle("写真情報");
    setWindowIcon(Icons::get("photo-info"));
    setWindowFlag(Qt::WindowMaximizeButtonHint);

    auto* sides = new QSplitter;
    sides->setChildrenCollapsible(false);
    sides->addWidget(makePictureSide());
    sides->addWidget(makeItemSide());
    sides->setStretchFactor(0, 1);
    // The signal comes from dragging the handle, not from setSizes. So m_itemWidth holds a width
    // that the user chose, or one stored earlier. The rows are fitted again because wrapped text
    // needs another height.
    connect(sides, &QSplitter::splitterMoved, this, [this, sides] {
        m_itemWidth = sides->sizes().last();
        fitRows();
        vfaPicDra->fitRows();
    });
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(sides, 1);
    layout->addWidget(m_status);
    addItems();
    // Without a stored width this is 0, and the usual width is computed for this session without
    // being kept. The picture side asks for at least 300: a window of 1000 with items of 400 gives
    // 600 and 400, one of 650 gives 300 and 400.
    m_itemWidth = basScreen::toPixels(GetAppSettingDouble(m_section, "ItemWidth", 0), 0).width();
    const int itemWidth = m_itemWidth ? m_itemWidth : usualItemWidth();
    sides->setSizes({std::max(width() - itemWidth, 300), itemWidth});
    basMoveForm::RestoreMaximised(this, m_section);
    // Works on the rows that exist, so addItems has to come before it.
    fontsChanged();
    m_pictures->IkDisp->setFocus();
    connect(m_bars, &CommandBars::run, this, &frmPicInfo::run);
    connect(&medium, &OpenMedium::discChanged, this, [this] { m_display.request(); });
    // Nothing is selected yet and the window is hidden, so this reads no photo; it puts title,
    // picture, marks and commands in their empty state.
    display();
}

frmPicInfo::~frmPicInfo() {
    basMoveForm::SaveMaximised(this, m_section);
    // Stored in twips, and turned back into pixels by the constructor. A width of 0 means that the
    // user never chose one, and nothing is written.
    if (m_itemWidth) SaveAppSetting(m_section, "ItemWidth", m_itemWidth * basScreen::GetTwipsPerPixelX());
}

// --- parts -----------------------------------------------------------------------------------------------

QWidget* frmPicInfo::makeChecks() {
    optPhotoCheck = new QButtonGroup(this);
    auto* frame = new QWidget;
    auto* layout = new QHBoxLayout(frame);
    layout->setContentsMargins(6, 4, 6, 4);
    layout->addWidget(new QLabel("閲覧チェック:"));
    for (const char* caption : {"未チェック(&N)", "チェック済(&F)", "不合格(&D)"}) {
        auto* option = new QRadioButton(caption);
        option->setObjectName(QString("optPhotoCheck%1").arg(optPhotoCheck->buttons().size()));
        option->setFocusPolicy(Qt::NoFocus); // arrow keys, meant for the next photo, would mark this one
        // The size before adding gives the ids 0, 1 and 2. They are cast to PhotoChecks::State and
        // back, so the captions above must stay in the order of the states.
        optPhotoCheck->addButton(option, int(optPhotoCheck->buttons().size()));
        layout->addWidget(option);
    }
    layout->addStretch();
    // idClicked is sent for clicks of the user and not for setChecked, so checksChanged can set a
    // button without marking the photo again.
    connect(optPhotoCheck, &QButtonGroup::idClicked, this, [this](int state) {
        m_display.finish(); // the user has gone on to the photo that he marks
        if (m_photo.picid) emit checkChosen(m_photo.picid, PhotoChecks::State(state));
    });
    return frame;
}

QWidget* frmPicInfo::makePictureSide() {
    m_pictures = new PicturePane(m_medium.job());
    m_pictures->setViewOnly();
    PictureView* view = m_pictures->IkDisp;
    view->setZoomLimits(0.1, 4);
    view->setFitEnlarges(true);
    view->setDrag(PictureView::Drag::Clicks);
    // The button takes the view's state once here and then follows fittedChanged, so it stays
    // right when something other than the button changes the fit.
    m_bars->setPressed("IDM_PICVIEW", view->isFitted());
    connect(view, &PictureView::fittedChanged, this,
            [this](bool on) { m_bars->setPressed("IDM_PICVIEW", on); });
    connect(m_pictures, &PicturePane::tabChanged, this, &frmPicInfo::showTab);

    auto* side = new QWidget;
    auto* layout = new QVBoxLayout(side);
    layout->setContentsMargins({});
    layout->setSpacing(2);
    layout->addWidget(m_bars->addToolBar(
        "画像", "IDM_CLOSE - IDM_MOVE_FIRST IDM_MOVE_PREVIOUS IDM_MOVE_NEXT IDM_MOVE_LAST - "
                "IDM_FMOVE_PREVIOUS IDM_FMOVE_NEXT - IDM_ZOOM_UP IDM_ZOOM_DOWN IDM_PICVIEW IDM_MOUSESCROLL - "
                "IDM_PICROTATE_L IDM_PICROTATE_R - IDM_COPY"));
    layout->addWidget(makeChecks());
    layout->addWidget(m_pictures, 1);
    // The command is on no toolbar of this window. Its action must belong to the window itself, or
    // F2 would not reach it.
    addAction(m_bars->action("IDM_VIEWCHECK")); // a key alone
    return side;
}

QWidget* frmPicInfo::makeItemSide() {
    vfaPicDra = new FlexGrid;
    vfaPicDra->setObjectName("vfaPicDra");
    vfaPicDra->setColumnCount(3);
    vfaPicDra->setFixedColumns(2);
    vfaPicDra->setColumnWidth(Group, 20);
    vfaPicDra->setLastColumnExtends(true);
    vfaPicDra->setWordWrap(true);
    vfaPicDra->setResizing(FlexGrid::ResizeColumns | FlexGrid::ResizeRows);
    // The photo's own items and those of a drawing share this place; showTab picks the grid that
    // fits the tab.
    m_items = new QStackedWidget;
    m_items->addWidget(vfaPicInfo);
    m_items->addWidget(vfaPicDra);

    auto* side = new QWidget;
    side->setMinimumWidth(200);
    auto* layout = new QVBoxLayout(side);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(m_bars->addToolBar("写真情報", "EXPAND COLLAPSE"));
    layout->addWidget(m_items, 1);
    return side;
}

static QString captionOf(const PhotoRow& row) {
    return row.mark.toString() + u' ' + PhotoItems::info(row.item).captionText();
}

// Each row carries the number of its PhotoItem as row data. fill and fontsChanged find their text
// and font by it and skip rows without one.
void frmPicInfo::addItems() {
    for (const PhotoRow& row : PhotoRows::of(m_medium.codes().Photo))
        vfaPicInfo->setRowData(addItem(row.group.toString(), captionOf(row)), int(row.item));
    itemsAdded(m_bars);

    // The heading gets no row data, so it keeps its text and font when the values change.
    vfaPicDra->setRowCount(1);
    vfaPicDra->setFixedRows(1);
    vfaPicDra->setText(0, Caption, "付　加　情　報");
    vfaPicDra->setColumnSpan(0, Caption, 2);
    vfaPicDra->setAlignment(0, Caption, Qt::AlignCenter);
    for (const PhotoRow& row : PhotoRows::ofDrawings()) {
        const int added = vfaPicDra->appendRow();
        vfaPicDra->setText(added, Caption, captionOf(row));
        vfaPicDra->setRowData(added, int(row.item));
    }
    vfaPicDra->fitColumn(Caption, 13);
}

// With room for a line of values beside the captions, whatever letters the desktop has.
int frmPicInfo::usualItemWidth() const {
    constexpr int letters = 14;
    const int captions = vfaPicInfo->columnWidth(Group) + vfaPicInfo->columnWidth(Caption);
    // Room for 14 wide letters and a scroll bar next to the captions. With captions of 150,
    // letters of 16 and a bar of 17 pixels this gives 150 + 224 + 17 = 391; smaller sums are
    // raised to 300.
    return std::max(300, captions + letters * fontMetrics().horizontalAdvance(u'あ') +
                             style()->pixelMetric(QStyle::PM_ScrollBarExtent));
}

void frmPicInfo::fontsChanged() {
    const QList<CFont> fonts = ItemFonts::load();
    for (FlexGrid* grid : {vfaPicInfo, vfaPicDra})
        for (int row = 0; row < grid->rowCount(); ++row) {
            const QVariant item = grid->rowData(row);
            if (!item.isValid()) continue;
            // The fonts are indexed by item number, so ItemFonts::load must return them in the
            // order of PhotoItem. Heights depend on the fonts, hence fitRows at the end.
            const CFont& font = fonts[item.toInt()];
            grid->setFont(row, Value, Fonts::toQFont(font));
            grid->setTextColor(row, Value, Fonts::color(font.Color));
        }
    fitRows();
}

// --- which photo -----------------------------------------------------------------------------------------

void frmPicInfo::follow(const QList<int>& photos, const QList<int>& selected, bool inFolder) {
    m_photos = photos;
    m_selected = selected;
    m_inFolder = inFolder;
    if (!isVisible()) return;
    m_display.request();
    updateTools(); // at once: the user types on
}

void frmPicInfo::showEvent(QShowEvent* event) {
    // Spontaneous events come from the window system, as when a minimised window returns; the
    // content is still there, so it isn't read again.
    if (!event->spontaneous()) m_display.request();
    GroupedItems::showEvent(event);
}

void frmPicInfo::display() {
    // Of several photos the first one is described; none is shown.
    m_photo = {};
    PicInfo3 described;
    if (!m_selected.isEmpty() && isVisible()) {
        const PointerHourglass hourglass;
        basErrTrap::reported([&] {
            // A single photo is read through the medium and becomes m_photo. For several, only the
            // record of the first is fetched and m_photo stays empty, which also switches the
            // marks off in checksChanged.
            if (m_selected.size() == 1)
                described = m_photo = m_medium.readPhoto(m_selected.first(), this);
            else
                described = mdlLXDBPicInfoData::GetPicInfo(m_medium.job(), m_selected.first());
        });
    }
    setWindowTitle(m_photo.picid ? "写真情報 - " + m_photo.PicFileName : "写真情報");
    fill(vfaPicInfo, [&](PhotoItem item) { return PhotoColumns::textOf(described, item); });
    fitRows();
    // Must come before showTab, which asks m_pictures for the tab, the file and whether it shows
    // anything.
    m_pictures->showPhoto(m_photo);
    showTab();
    checksChanged();
    updateTools();
}

// Writes the value column for either grid; textOf supplies the raw text of an item. Dates get
// hyphens, and the two known values of OldFlag are spelled out, while other values stay as they
// are.
void frmPicInfo::fill(FlexGrid* grid, const std::function<QString(PhotoItem)>& textOf) {
    for (int row = 0; row < grid->rowCount(); ++row) {
        if (!grid->rowData(row).isValid()) continue;
        const auto item = PhotoItem(grid->rowData(row).toInt());
        QString text = textOf(item);
        if (item == PhotoItem::ShootDate) text = Dates::hyphenated(text);
        if (item == PhotoItem::OldFlag && text == u"0") text = "0 - 原本としてのみ提出";
        if (item == PhotoItem::OldFlag && text == u"1") text = "1 - 工事写真帳として提出";
        grid->setText(row, Value, text);
    }
}

static QString textOf(const PicInfo3Dra& drawing, PhotoItem item) {
    switch (item) {
    case PhotoItem::DraFileName:
        return drawing.DraFileName;
    case PhotoItem::DraFileNameJP:
        return drawing.DraFileNameJP;
    case PhotoItem::DraFileTitle:
        return drawing.DraFileTitle;
    case PhotoItem::DraFileMIME:
        return drawing.DraFileMIME;
    // Whatever isn't named above gets the note, so a new drawing item needs its own case here.
    default:
        return drawing.DraFileNote;
    }
}

void frmPicInfo::showTab() {
    // 0 stands for the photo itself, and drawings count from 1: tab 2 reads DraFiles at index 1.
    // For 0 the index is -1, and value then gives an empty drawing instead of failing.
    const int number = m_pictures->drawing();
    const PicInfo3Dra drawing = m_photo.DraFiles.value(number - 1);
    fill(vfaPicDra, [&drawing](PhotoItem item) { return textOf(drawing, item); });
    vfaPicDra->fitRows();
    m_items->setCurrentWidget(number > 0 ? vfaPicDra : vfaPicInfo);
    // m_beginsFitted keeps the user's last choice of IDM_PICVIEW, so the next picture starts
    // fitted as well. While it is false the view is left as it is.
    if (m_beginsFitted) m_pictures->IkDisp->setFitted(true);

    m_status->showFile(m_pictures->file(),
                       problemWith(number > 0 ? drawing.DraFileName : m_photo.PicFileName));
    updateTools();
}

// Why there is nothing to see.
QString frmPicInfo::problemWith(const QString& file) {
    // The order of the tests matters. An empty folder also has no m_photo, so it must be told
    // before the next line returns an empty text for that.
    if (m_photos.isEmpty() && m_inFolder) return "このフォルダには写真がありません。";
    if (m_photo.picid == 0 || m_pictures->showsFile()) return {};
    // A known file that still isn't shown can't be displayed; without a file the medium is asked
    // which disc has it.
    if (!m_pictures->file().isEmpty())
        return QString("ファイル [%1] が破損しているか、サポートしていない形式です。").arg(file);
    const int disc = m_medium.wantDiscOf(m_photo.picid);
    // Both values go into one arg call, so a file name that contains %2 is not taken for a place
    // to fill.
    return disc > 0 ? QString("ファイル [%1] はディスク %2 にあります。").arg(file, QString::number(disc))
                    : QString("ファイル [%1] が見つかりません。").arg(file);
}

void frmPicInfo::checksChanged() {
    for (QAbstractButton* option : optPhotoCheck->buttons())
        option->setEnabled(m_photo.picid);
    // If the mark can't be read, Unchecked is shown. The same goes for no photo, but the buttons
    // are disabled then.
    const auto state = m_photo.picid
                           ? attemptOr(PhotoChecks::Unchecked,
                                       [&] { return PhotoChecks::of(m_medium.database(), m_photo.picid); })
                           : PhotoChecks::Unchecked;
    optPhotoCheck->button(state)->setChecked(true);
}

// --- commands --------------------------------------------------------------------------------------------

void frmPicInfo::updateTools() {
    const int current = m_selected.value(0);
    const bool hasList = !m_photos.isEmpty();
    // With photos 11, 12 and 13 and 11 selected, the backward commands are off and the forward
    // ones on. Without a selection current is 0, which matches no photo, so both directions are
    // on.
    m_bars->enable("IDM_MOVE_FIRST IDM_MOVE_PREVIOUS", hasList && m_photos.first() != current);
    m_bars->enable("IDM_MOVE_NEXT IDM_MOVE_LAST", hasList && m_photos.last() != current);
    m_bars->enable("IDM_FMOVE_PREVIOUS IDM_FMOVE_NEXT", m_inFolder);
    m_bars->enable("IDM_ZOOM_UP IDM_ZOOM_DOWN IDM_PICVIEW IDM_MOUSESCROLL IDM_PICROTATE_L IDM_PICROTATE_R "
                   "IDM_COPY",
                   m_pictures->showsPicture());
}

void frmPicInfo::run(const QString& command) {
    // Commands that move, those for folders included, don't wait for the display, so the user can
    // step on quickly. The others act on the shown photo and need it to be up to date.
    if (!command.contains(u"MOVE_")) m_display.finish(); // what is done is for the photo that he chose
    PictureView* view = m_pictures->IkDisp;
    const int last = int(m_photos.size()) - 1;
    // A selection that isn't in the list counts as index 0, so the next photo is then the one at
    // index 1. choose keeps the index within the list and does nothing when the list is empty.
    const int current = std::max(0, int(m_photos.indexOf(m_selected.value(0))));
    const auto choose = [&](int index) {
        if (last >= 0) emit photoChosen(m_photos[std::clamp(index, 0, last)]);
    };
    if (command == u"IDM_CLOSE") close();
    if (command == u"IDM_MOVE_FIRST") choose(0);
    if (command == u"IDM_MOVE_PREVIOUS") choose(current - 1);
    if (command == u"IDM_MOVE_NEXT") choose(current + 1);
    if (command == u"IDM_MOVE_LAST") choose(last);
    if (command == u"IDM_FMOVE_PREVIOUS") emit folderWanted(-1);
    if (command == u"IDM_FMOVE_NEXT") emit folderWanted(1);
    // The two factors cancel out, as 1.25 * 0.8 is 1: zooming in and out once returns to the same
    // size, as long as no zoom limit is met.
    if (command == u"IDM_ZOOM_UP") view->setZoom(view->zoom() * 1.25);
    if (command == u"IDM_ZOOM_DOWN") view->setZoom(view->zoom() * 0.8);
    // Both the view and the choice for later pictures take the button's new state; showTab uses
    // the latter.
    if (command == u"IDM_PICVIEW") view->setFitted(m_beginsFitted = m_bars->isPressed(command));
    if (command == u"IDM_MOUSESCROLL")
        view->setDrag(m_bars->isPressed(command) ? PictureView::Drag::Scrolls : PictureView::Drag::Clicks);
    if (command == u"IDM_PICROTATE_L") view->turn(-1);
    if (command == u"IDM_PICROTATE_R") view->turn(1);
    // Copies from the file with the turns of the view, so the present zoom has no effect on the
    // copy.
    if (command == u"IDM_COPY")
        basErrTrap::reported(
            [&] { mdlLXCommon::CopyPictureToClipboard(m_pictures->file(), view->quarterTurns()); });
    // The next mark is worked out from the checked button, which checksChanged keeps in step with
    // the database. The button itself moves when the main window has stored the mark and calls
    // checksChanged.
    if (command == u"IDM_VIEWCHECK" && m_photo.picid)
        emit checkChosen(m_photo.picid, PhotoChecks::next(PhotoChecks::State(optPhotoCheck->checkedId())));
}
