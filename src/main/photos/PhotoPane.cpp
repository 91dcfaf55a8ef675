/*
 * Holds one list of photos, read from the job, and shows it in a grid or a table, whichever view()
 * picks by the mode. load() replaces the list in m_files and m_photos, then hands it to that view.
 * Signals from the job mark the list stale and ask for a later reload; photos() doesn't wait for
 * that and loads a stale list at once. The views fetch pictures through work built in
 * pictureSource(), and keep them by photo number, so a photo that changes has to be forgotten
 * there. A drag spans beginDrag() to endDrag() and holds a command of the session in between.
 */
#include "PhotoPane.h"

#include "Dragging.h"
#include "ErrLogs.h"
#include "Failure.h"
#include "Images.h"
#include "Options.h"
#include "Paths.h"
#include "PhotoDrag.h"
#include "PhotoListQuery.h"
#include "PhotoMarks.h"
#include "PhotoTable.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "ThumbnailGrid.h"
#include "basErrTrap.h"
#include "mdlLXCommon.h"
#include "mdlLXConst.h"

#include <QEvent>
#include <QLabel>
#include <QMimeData>
#include <QScrollBar>
#include <QStackedLayout>
#include <QStyle>
#include <QVBoxLayout>

#include <algorithm>
#include <utility>

// Stands in m_folder both for found photos and for no folder at all. m_found tells the two apart,
// so showsFolder() is true in the second case, and code that needs a real folder has to test for
// this number as well.
static constexpr int NoFolder = -2;

// The grid and the picture loaders count photos in 64 bits, the job in int.
static QList<qint64> toKeys(const QList<int>& photos) {
    return {photos.begin(), photos.end()};
}

static QList<int> toPhotos(const QList<qint64>& keys) {
    return {keys.begin(), keys.end()};
}

PhotoPane::PhotoPane(JobSession& session, QWidget* parent)
    : QWidget(parent),
      m_session(session),
      m_reload([this] {
          // A load() in the meantime, as by photos(), has cleared the flag, and the request then
          // costs nothing.
          if (m_isStale && !m_session.isBusy()) load(); // else "idle" asks again
      }),
      m_grid(new ThumbnailGrid),
      m_table(new PhotoTable(session.database(), m_files)),
      m_views(new QStackedLayout),
      m_hint(new QLabel(this)) {
    m_grid->setObjectName("vfaThumbnail");
    m_table->setObjectName("vfaDetails");
    m_views->addWidget(m_grid);
    m_views->addWidget(m_table);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addLayout(m_views, 1);
    m_hint->setObjectName("lblHint");
    m_hint->setAlignment(Qt::AlignCenter);
    m_hint->setWordWrap(true);
    // The label lies over the views: without this, clicks on an empty list would end at it instead
    // of the view below.
    m_hint->setAttribute(Qt::WA_TransparentForMouseEvents);

    for (PictureLoader* pictures : {m_grid->pictures(), m_table->pictures()}) {
        pictures->setSource(pictureSource(mdlLXCommon::LoadPicture));
        pictures->setPreviews(pictureSource(mdlLXCommon::LoadPreview));
        pictures->setFiles([this](qint64 photo) { return pathOf(photo).value_or(QString()); });
    }
    connectGrid();
    connectTable();
    listenToJob();
    connect(&session, &JobSession::optionsChanged, this, &PhotoPane::settingsChanged);
    // Loads the first list too, so it comes after the picture sources and the connections are in
    // place.
    settingsChanged();
}

PhotoPane::~PhotoPane() {
    m_table->endEdit(false);
    // The view with the focus tells of its loss while it goes, after this pane.
    m_grid->disconnect(this);
    m_table->disconnect(this);
}

// Gives nothing for a photo outside the list, and nothing for all of them while m_picFolder is
// empty, as it is after the job began to close. This is what keeps the loaders from getting new
// files to open then.
std::optional<QString> PhotoPane::pathOf(qint64 photo) const {
    const PicFile* file = const_cast<PicFiles&>(m_files).Find(int(photo));
    return file && !m_picFolder.isEmpty() ? Paths::childFile(m_picFolder, file->FileName) : std::nullopt;
}

// Runs on the window's thread; the work that it returns doesn't.
PictureLoader::Source PhotoPane::pictureSource(QImage (*load)(const QString&, QSize, int)) const {
    // Whatever the work needs is copied into it here: m_files belongs to the window's thread and
    // may be replaced before the work runs. file() can't be null further down, because pathOf()
    // has just found the same photo.
    return [this, load](qint64 id, QSize size) -> PictureLoader::Work {
        const auto path = pathOf(id);
        if (!path) return {};
        // With this option the picture comes with 0 turns and isn't enlarged; without it the
        // photo's own turns are applied and the result is fitted to the cell.
        if (Options::isOn(Option::ThumbnailDrawType))
            return [load, path = *path, size] { return load(path, size, 0); };
        return [load, path = *path, size, turns = file(int(id))->Rotate] {
            return Images::enlarged(load(path, size, turns), size);
        };
    };
}

void PhotoPane::connectGrid() {
    m_grid->setAcceptDrops(true);
    m_grid->installEventFilter(this);
    m_grid->viewport()->installEventFilter(this);
    m_grid->setLabelSource([this](int index) -> ThumbnailGrid::Label {
        // The grid counts from 0 and PicFiles from 1: cell 0 shows Item(1).
        const PicFile* file = m_files.Item(index + 1);
        if (!file) return {};
        const bool isMarked = m_marked.contains(file->picid);
        return {file->Caption, PhotoMarks::of(*file),
                isMarked ? PhotoMarks::picture(PhotoMarks::HasFinding) : QPixmap()};
    });
    connect(m_grid, &ThumbnailGrid::selectionChanged, this, &PhotoPane::selectionChanged);
    connect(m_grid, &ThumbnailGrid::focusChanged, this, &PhotoPane::focusChanged);
    connect(m_grid, &ThumbnailGrid::activated, this,
            [this](int index) { emit photoActivated(m_photos.value(index)); });
    // The grid just asks for the data here. Found photos, and a drag that beginDrag() refuses,
    // leave the data as it came.
    connect(m_grid, &ThumbnailGrid::dragStarting, this, [this](QMimeData* data) {
        if (showsFolder()) beginDrag(*data);
    });
    connect(m_grid, &ThumbnailGrid::dragEnded, this, &PhotoPane::endDrag);
    // A drop that isn't given an action here stays as the grid offered it. Files need a real
    // folder to go to. Photos of this list need a target that isn't itself being moved, since
    // beforeDrop() works out their new place from it.
    connect(m_grid, &ThumbnailGrid::dragOver, this, [this](ThumbnailGrid::Drop& drop) {
        if (!showsFolder() || m_folder == NoFolder) return;
        if (PhotoDrag::hasFiles(*drop.data)) {
            drop.action = Qt::CopyAction;
        } else if (drop.own && drop.index >= 0 && !m_grid->isSelected(m_photos[drop.index])) {
            drop.action = Qt::MoveAction;
            drop.mark = ThumbnailGrid::DropMark::Frame;
        }
    });
    connect(m_grid, &ThumbnailGrid::dropped, this, [this](const ThumbnailGrid::Drop& drop) {
        if (drop.own) {
            emit photosMoved(PhotoDrag::photosOf(*drop.data), beforeDrop(drop.index));
        } else if (const QStringList files = PhotoDrag::filesOf(*drop.data); !files.isEmpty()) {
            emit filesDropped(files);
        }
    });
    m_grid->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(m_grid, &QWidget::customContextMenuRequested, this,
            [this](const QPoint& place) { emit contextMenuWanted(m_grid->viewport()->mapToGlobal(place)); });
}

void PhotoPane::connectTable() {
    m_table->viewport()->installEventFilter(this);
    connect(m_table, &PhotoTable::photosSelected, this, &PhotoPane::selectionChanged);
    connect(m_table, &FlexGrid::focusChanged, this, &PhotoPane::focusChanged);
    connect(m_table, &PhotoTable::photosDragged, this, [this] {
        auto data = std::make_unique<QMimeData>();
        // beginDrag() is tested last: once it returns true, the command and the remembered place
        // are held until endDrag(), so no other condition may stop the drag after it.
        if (!showsFolder() || selection().isEmpty() || !beginDrag(*data)) return;
        Dragging::start(m_table, std::move(data), Qt::MoveAction);
        endDrag();
    });
    // load() puts off its work while a cell is being edited and leaves the list stale; this makes
    // up for it.
    connect(m_table, &FlexGrid::editEnded, this, [this] { m_reload.request(); });
    m_table->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(m_table, &QWidget::customContextMenuRequested, this,
            [this](const QPoint& place) { emit contextMenuWanted(m_table->viewport()->mapToGlobal(place)); });
}

void PhotoPane::listenToJob() {
    // The order counts: the typed text is saved while the job is still there, then the rows in
    // view are read, and after that the files are let go.
    const auto leaveFiles = [this] {
        if (!m_table->endEdit()) m_session.cannotSave();
        // With the flag off, a pending reload or a call of photos() doesn't read the list again
        // from a job that is about to go.
        m_isStale = false;
        // repaint() draws at once, where update() would wait for the event loop and might come
        // after the closing.
        m_table->viewport()->repaint(); // reads the rows in view
        m_picFolder.clear();            // until the job is back; what is seen stays in view
        m_grid->pictures()->stopReading();
        m_table->pictures()->stopReading();
    };
    connect(&m_session, &JobSession::closing, this, leaveFiles);
    connect(&m_session, &JobSession::closed, this, [this] {
        m_table->endEdit(false); // what couldn't be saved: another job may be open by now
        dropPictures();
        setFindings(nullptr);
        // Comes after the edit has ended: showList() gives up when an open cell can't be saved,
        // and the old list would stay.
        showFolder(NoFolder);
    });
    // load() also fetches m_picFolder again, which was cleared at the closing; until then no
    // picture has a path.
    connect(&m_session, &JobSession::returned, this, [this] {
        dropPictures();
        load();
    });
    connect(&m_session, &JobSession::photosChanged, this, [this](int folder) {
        // Found photos may lie in any folder, so a change in whichever one reloads them.
        if (folder != m_folder && folder != mdlLXConst::WholeJob && !m_found) return;
        m_isStale = true;
        m_reload.request();
    });
    connect(&m_session, &JobSession::idle, this, [this] { m_reload.request(); });
    connect(&m_session, &JobSession::changedByOthers, this, [this] {
        m_grid->pictures()->checkFiles();
        m_table->pictures()->checkFiles();
    });
    connect(&m_session, &JobSession::photoChanged, this, [this](int photo) {
        // The mark goes first, because loadPhoto() redraws the cell, and its label looks into
        // m_marked.
        m_marked.remove(photo);
        loadPhoto(photo);
    });
    connect(&m_session, &JobSession::photosRevised, this, [this](const QList<int>& photos) {
        for (const int photo : photos)
            m_marked.remove(photo);
    });
    connect(&m_session, &JobSession::photoNumbersChanged, this, &PhotoPane::followNumbers);
    connect(&m_session, &JobSession::photoFilesChanging, this, &PhotoPane::forgetPicture);
}

// The hash leads from old numbers to new ones, with 0 for a photo that is gone; a photo that isn't
// in it keeps its number. List, findings, marks and selection are all carried over before the list
// is read again.
void PhotoPane::followNumbers(const QHash<int, int>& numbers) {
    // With 5 to 9 and 7 to 0, the list 5, 6, 7 becomes 9, 6: the order stays and the photo that is
    // gone drops out.
    const auto follow = [&](QList<int>& photos) {
        for (int& photo : photos)
            photo = numbers.value(photo, photo);
        photos.removeAll(0);
    };
    for (auto old = numbers.keyBegin(); old != numbers.keyEnd(); ++old)
        forgetPicture(*old);
    if (m_found) follow(*m_found);
    if (m_findings) {
        // The findings are shared and const, so whoever else holds them keeps the old numbers; a
        // renumbered copy takes their place here.
        const auto findings = std::make_shared<ErrLogs>();
        for (const auto& finding : *m_findings) {
            const int photo = numbers.value(finding->SrcID2, finding->SrcID2);
            // A finding that had 0 from the start belongs to no photo and stays. One that gets 0
            // just now has lost its photo and is left out.
            if (photo == 0 && finding->SrcID2 != 0) continue;
            const auto kept = findings->Add();
            *kept = *finding;
            kept->SrcID2 = photo;
        }
        m_findings = findings;
        QList<int> marked = m_marked.values(); // some may have lost their mark
        follow(marked);
        m_marked = {marked.begin(), marked.end()};
    }
    QList<int> selected = chosen();
    follow(selected);
    // Compared before setItems(), which can change what the grid has selected. If the numbers of
    // the selected photos are the same, select() isn't called and the view isn't moved.
    const bool isOther = selected != chosen();
    // They go before the list is read: what comes under a number that got free is another photo.
    QList<qint64> left = m_grid->items();
    left.removeIf([&](qint64 photo) { return numbers.contains(int(photo)); });
    m_grid->setItems(left);
    load();
    if (isOther) select(selected);
}

// --- which photos ----------------------------------------------------------------------------------------

void PhotoPane::showFolder(int folderId) {
    showList(folderId, {});
}

void PhotoPane::showPhotos(const QList<int>& photoIds) {
    // A search that found nothing still sets m_found, to an empty list: the pane then shows no
    // folder, and no advice on filling one.
    showList(NoFolder, photoIds);
}

// Another list begins at its top; but dragged photos lead back to where they were taken.
void PhotoPane::showList(int folder, const std::optional<QList<int>>& found) {
    const bool isOther = folder != m_folder || found != m_found;
    // While a cell is open, asking for the same list again does nothing, and another list comes
    // only if the text can be saved.
    if (m_table->isEditing() && (!isOther || !m_table->endEdit())) return;
    m_folder = folder;
    m_found = found;
    m_grid->setSelection({});
    m_table->setPhotos({});
    load();
    // The same list was read again and lost its selection, but it stays scrolled where it was.
    if (!isOther) return;
    // Scrolling has to follow load(): a scroll bar cuts values down to its range, and that depends
    // on the new list.
    m_grid->verticalScrollBar()->setValue(0);
    m_table->setTopRow(0);
    if (m_dragged && m_dragged->folder == folder) scrollBar()->setValue(m_dragged->scrolled);
}

// Lets the error of a failing query through; load() catches it and keeps its text for the hint.
PicFiles PhotoPane::storedFiles() const {
    const ProjectDatabase& job = m_session.database();
    if (!m_session.isOpen()) return {};
    return m_found ? PhotoListQuery::ofPhotos(job, *m_found) : PhotoListQuery::ofFolder(job, m_folder);
}

// It waits until the cell is finished in which the user types. A failing query leaves an empty list that says
// so.
void PhotoPane::load() {
    // Set even if the list has to wait, so that the photos already in view find their files again
    // after the job has returned.
    m_picFolder = m_session.database().GetPicFolder();
    // Cleared before the query and not set again when that fails: otherwise photos() would repeat
    // the failing query at each call.
    m_isStale = m_table->isEditing();
    if (m_isStale) return;
    const PointerHourglass hourglass;
    for (PictureLoader* pictures : {m_grid->pictures(), m_table->pictures()})
        pictures->stopWaiting(); // they ask here for the files
    // Leaves m_files empty in case the query throws. The old list is kept until the end to compare
    // the photos with.
    PicFiles before = std::exchange(m_files, {});
    m_fault.clear();
    try {
        m_files = storedFiles();
    } catch (...) {
        m_fault = basErrTrap::MessageFor(basErrTrap::CurrentFailure());
    }
    // Keeps m_photos in step with m_files: m_photos[n] is the number of Item(n + 1). The grid's
    // indexes rely on this.
    m_photos.clear();
    for (const PicFile& file : std::as_const(m_files)) {
        m_photos << file.picid;
        // Pictures of photos with the same file and turns stay loaded, so that a reload doesn't
        // have to fetch them again.
        if (const PicFile* old = before.Find(file.picid)) forgetOther(*old, file);
    }
    fillViews();
    emit listChanged();
}

// An empty list says how photos come into it. They lie in folders: at the top of the job it says where.
QString PhotoPane::hint() const {
    if (!m_session.isOpen() || !m_photos.isEmpty()) return {};
    // The fault goes before the advice, since an empty list means nothing when it couldn't be
    // read.
    if (!m_fault.isEmpty()) return "写真の一覧を読み取れません。\n" + m_fault;
    if (!showsFolder()) return {};
    const bool isReadOnly = m_session.database().IsReadOnly();
    if (m_folder == NoFolder)
        return isReadOnly ? QString()
                          : "写真を取り込むには、左の一覧でフォルダを選択してください。\n"
                            "分類が決まっていない写真は、[取り込み] に入れておけます。";
    const QString empty = "このフォルダには写真がありません。";
    if (isReadOnly || m_folder < mdlLXConst::TopFolder) return empty;
    // Files can be dropped on the grid but not on the table, so dropping is mentioned for the grid
    // alone.
    return empty + (view() == m_grid ? "\n写真を取り込むには、ツールバーの [取り込み] "
                                       "を押すか、ファイルをここにドロップしてください。"
                                     : "\n写真を取り込むには、ツールバーの [取り込み] を押してください。");
}

void PhotoPane::showHint() {
    m_hint->setText(hint());
    m_hint->setVisible(!m_hint->text().isEmpty());
    // The views became children of the pane after the label did and would otherwise cover it.
    m_hint->raise();
}

void PhotoPane::resizeEvent(QResizeEvent*) {
    // The label is in no layout, so its place has to be set by hand.
    m_hint->setGeometry(rect().adjusted(20, 0, -20, 0));
}

// Only the view that is seen holds the list.
void PhotoPane::fillViews() {
    const bool isTable = view() == m_table;
    m_grid->setItems(isTable ? QList<qint64>() : toKeys(m_photos));
    if (isTable) m_table->listChanged();
    showHint();
}

// Reads one photo again without touching the rest of the list. If that fails or the job no longer
// has it, the old entry stays.
void PhotoPane::loadPhoto(int photoId) {
    PicFile* file = m_files.Find(photoId);
    if (!file) return;
    PicFiles read =
        attemptOr(PicFiles(), [&] { return PhotoListQuery::ofPhotos(m_session.database(), {photoId}); });
    if (const PicFile* now = read.Item(1)) {
        forgetOther(*file, *now);
        // The query saw a list of this one photo, so its Index says nothing about the place in the
        // list here.
        const int index = file->Index;
        *file = *now;
        file->Index = index;
    }
    // Also after a failed reading, because the mark of the photo may have changed.
    m_grid->refresh(m_grid->indexOf(photoId));
    if (view() == m_table) m_table->refill(m_table->rowOf(photoId));
}

// Reading a stale list emits listChanged during this call, and the list behind the reference
// changes with the next load(): copy it to keep it. While a cell is being edited, the old list is
// returned.
const QList<int>& PhotoPane::photos() const {
    if (m_isStale) const_cast<PhotoPane*>(this)->load();
    return m_photos;
}

// Null for a photo outside the list. The pointer leads into m_files, so it is good only until the
// next load().
const PicFile* PhotoPane::file(int photoId) const {
    return const_cast<PicFiles&>(m_files).Find(photoId);
}

// --- which are selected ----------------------------------------------------------------------------------

QList<int> PhotoPane::chosen() const {
    return view() == m_table ? m_table->photos() : toPhotos(m_grid->wholeSelection());
}

QList<int> PhotoPane::selection() const {
    return view() == m_table ? m_table->photos() : toPhotos(m_grid->selection());
}

void PhotoPane::select(const QList<int>& photoIds, bool isChosen) {
    m_table->endEdit();
    photos();                                                // what was just added may not be in the list yet
    if (photoIds.isEmpty() && selection().isEmpty()) return; // the keyboard goes on where it was
    if (view() == m_table) return m_table->setPhotos(photoIds, isChosen);
    m_grid->setSelection(toKeys(photoIds), isChosen);
    // Of several photos the first one selected is brought into view.
    if (!m_grid->selection().isEmpty()) m_grid->ensureVisible(m_grid->indexOf(m_grid->selection().first()));
}

void PhotoPane::goTo(int photoId) {
    photos();
    view() == m_table ? m_table->goTo(photoId) : select({photoId});
}

void PhotoPane::ensureSelectionVisible() {
    photos(); // they may stand elsewhere by now
    view() == m_table ? m_table->ensurePhotosVisible() : m_grid->ensureSelectionVisible();
}

QRect PhotoPane::placeOf(int photoId) const {
    const bool isTable = view() == m_table;
    const QRect place =
        isTable ? m_table->cellRect(m_table->rowOf(photoId), 0) : m_grid->itemRect(m_grid->indexOf(photoId));
    const QWidget* viewport = isTable ? m_table->viewport() : m_grid->viewport();
    return {viewport->mapToGlobal(place.topLeft()), place.size()};
}

void PhotoPane::selectAll() {
    view()->setFocus();
    if (view() == m_table) {
        m_table->selectAll();
    } else {
        m_grid->selectAll();
    }
}

// --- how they are shown ----------------------------------------------------------------------------------

void PhotoPane::setFindings(std::shared_ptr<const ErrLogs> findings) {
    m_findings = std::move(findings);
    m_marked.clear();
    if (m_findings)
        for (const auto& finding : *m_findings)
            m_marked << finding->SrcID2;
    m_grid->refresh();
}

void PhotoPane::setBar(QWidget* bar) {
    // Added without a stretch factor, so the views, which have 1, take the height that is left.
    layout()->addWidget(bar);
}

QWidget* PhotoPane::view() const {
    return m_mode >= Details ? static_cast<QWidget*>(m_table) : m_grid;
}

void PhotoPane::setViewMode(int mode) {
    if (mode < OnePhoto || mode > ShootingData || mode == m_mode) return;
    // Selection and focus are asked of the old view, so this has to come before m_mode changes:
    // view() depends on it.
    const QList<int> selected = chosen();
    const bool isChosen = view() == m_table ? m_table->isChosen() : m_grid->isChosen();
    const bool hadFocus = view()->hasFocus();
    m_table->endEdit();
    m_mode = mode;
    dropPictures();
    {
        // Holds back the pane's own signals, which would otherwise tell of the emptied and
        // refilled selection in between; one selectionChanged follows at the end.
        const QSignalBlocker once(this); // the same photos are selected in the end
        if (mode >= Details)
            m_table->setView(mode == Details ? mdlLX5RegView::ListView : mdlLX5RegView::ExifView);
        m_grid->setOneAtATime(mode == OnePhoto);
        // The view that now comes may have had no list, so it is filled before its photos can be
        // selected.
        fillViews();
        layOutCells();
        m_views->setCurrentWidget(view());
        select(selected, isChosen);
    }
    if (hadFocus) view()->setFocus();
    emit viewModeChanged(mode);
    emit selectionChanged();
}

void PhotoPane::settingsChanged() {
    m_grid->setCaptionLines(PhotoListQuery::captionLines());
    if (m_mode >= Details)
        m_table->setView(m_mode == Details ? mdlLX5RegView::ListView : mdlLX5RegView::ExifView);
    load();
}

void PhotoPane::forgetPicture(int photo) {
    m_grid->pictures()->forget(photo);
    m_table->pictures()->forget(photo);
}

void PhotoPane::forgetOther(const PicFile& before, const PicFile& now) {
    if (now.Rotate != before.Rotate || now.FileName != before.FileName) forgetPicture(now.picid);
}

void PhotoPane::dropPictures() {
    m_grid->pictures()->forgetAll();
    m_table->pictures()->forgetAll();
}

QSize PhotoPane::cellSize(int mode, const QSize& room) {
    if (mode >= Thumbnails) return {112, 120};
    // At least 1, because it is divided by below.
    const int longer = std::max({room.width(), room.height(), 1});
    const int shorter = std::min(room.width(), room.height());
    // The count along the shorter side is mode * shorter / longer, rounded to the nearest whole
    // number. A room of 1000 x 700 in mode 4 gives 2.8, so 3: cells of 250 x 233. The clamp keeps
    // one row in a very flat room.
    const int others = std::clamp((2 * mode * shorter + longer) / (2 * longer), 1, mode);
    return room.width() >= room.height() ? QSize(room.width() / mode, room.height() / others)
                                         : QSize(room.width() / others, room.height() / mode);
}

void PhotoPane::layOutCells() {
    const int frame = 2 * m_grid->frameWidth();
    // The width of the scroll bar is taken off whether or not it is shown. Otherwise its coming
    // would shrink the cells, which could make it go again.
    const int bar = m_grid->style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, m_grid);
    m_grid->setCellSize(cellSize(m_mode, m_grid->size() - QSize(frame + bar, frame)));
}

// Just watches: the events go on to the views.
bool PhotoPane::eventFilter(QObject* watched, QEvent* event) {
    if (watched == m_grid && event->type() == QEvent::Resize) layOutCells();
    if (event->type() == QEvent::MouseButtonPress) emit pressed();
    return QWidget::eventFilter(watched, event);
}

// --- dragging --------------------------------------------------------------------------------------------

QScrollBar* PhotoPane::scrollBar() const {
    return static_cast<QAbstractScrollArea*>(view())->verticalScrollBar();
}

// Like any command, it first shows what others have done, which then waits until the photos are dropped.
// False when that was done to what the user drags.
bool PhotoPane::beginDrag(QMimeData& data) {
    const QList<int> chosen = selection();
    m_session.followOthers();
    photos();
    // Nothing is held yet at this point, so a refused drag needs no cleaning up.
    if (selection() != chosen) return false;
    m_dragging.emplace(m_session);
    PhotoDrag::setPhotos(data, chosen);
    m_dragged = {m_folder, scrollBar()->value()};
    return true;
}

// Also harmless after a refused drag, when both members are empty. m_dragged is still set while
// dragEnded is handled, so a receiver that shows the old folder again gets back to where it was
// scrolled; the command ends last.
void PhotoPane::endDrag() {
    if (m_dragged) emit dragEnded(m_dragged->folder);
    m_dragged.reset();
    m_dragging.reset();
}

// Photos that come from before the one that they are dropped on go behind it, others before it: so every
// place can be reached.
int PhotoPane::beforeDrop(int target) const {
    const QList<int> moved = selection();
    const bool comesFromBefore = !moved.isEmpty() && m_photos.indexOf(moved.first()) < target;
    return m_photos.value(comesFromBefore ? target + 1 : target);
}
