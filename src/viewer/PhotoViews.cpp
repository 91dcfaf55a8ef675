/*
 * Shows one list of photos, m_files, either in a thumbnail grid or in a table, of which the
 * stacked layout has one in front. New lists and new orders both go through load, which reads the
 * records, adds the inspector's marks and fills the view in front. Selection, focus and copying
 * are passed on to the view that m_mode names, so m_mode has to be right before they are used.
 * While a list or mode is exchanged this object's signals are blocked, and listeners hear of the
 * outcome once, by selectionChanged.
 */
#include "PhotoViews.h"

#include "Icons.h"
#include "MediumPictures.h"
#include "OpenMedium.h"
#include "PhotoListQuery.h"
#include "PhotoMarks.h"
#include "PhotoSort.h"
#include "PhotoTable.h"
#include "PointerHourglass.h"
#include "ThumbnailGrid.h"
#include "basErrTrap.h"
#include "mdlLXCommon.h"

#include <QMouseEvent>
#include <QStackedLayout>
#include <QStyle>
#include <QToolButton>

namespace {

// The grid knows its items by 64-bit keys, which here are photo ids; toPhotos may narrow them
// again because they came from an int.
QList<qint64> toKeys(const QList<int>& photos) {
    return {photos.begin(), photos.end()};
}

QList<int> toPhotos(const QList<qint64>& keys) {
    return {keys.begin(), keys.end()};
}

// A press on a heading sorts, and leaves the selection alone.
class DetailsTable : public PhotoTable {
public:
    DetailsTable(const ProjectDatabase& job, PicFiles& photos, std::function<void(PhotoItem)> sort)
        : PhotoTable(job, photos), m_sort(std::move(sort)) {}

protected:
    void mousePressEvent(QMouseEvent* event) override {
        int row, column;
        // The order of the tests matters: row and column have values only once cellAt has said
        // yes, and itemOf is asked only for a heading.
        const bool isHeading = cellAt(event->position().toPoint(), row, column) && row < fixedRows();
        const bool isEdge = viewport()->cursor().shape() == Qt::SplitHCursor; // there the width is dragged
        const PhotoItemInfo* info = isHeading && !isEdge ? itemOf(column) : nullptr;
        if (info && event->button() == Qt::LeftButton) return m_sort(info->item);
        PhotoTable::mousePressEvent(event);
    }

private:
    std::function<void(PhotoItem)> m_sort;
};

} // namespace

// m_files is declared before the views, so it exists when the table is given a reference to it.
// The grid is added first and is therefore in front at the start, as the initial m_mode,
// Thumbnails, demands.
PhotoViews::PhotoViews(OpenMedium& medium, QWidget* parent)
    : QWidget(parent),
      m_medium(medium),
      vfaThumbnail(new ThumbnailGrid),
      lvwDetails(new DetailsTable(medium.job(), m_files, [this](PhotoItem item) { sortBy(item); })),
      m_views(new QStackedLayout(this)) {
    vfaThumbnail->setObjectName("vfaThumbnail");
    lvwDetails->setObjectName("lvwDetails");
    m_views->addWidget(vfaThumbnail);
    m_views->addWidget(lvwDetails);
    vfaThumbnail->setLabelSource([this](int index) -> ThumbnailGrid::Label {
        // The grid counts from 0, the list from 1: index 0 is Item(1). Without a photo there the
        // label stays empty.
        const PicFile* file = m_files.Item(index + 1);
        return file ? ThumbnailGrid::Label{file->Caption, PhotoMarks::of(*file)} : ThumbnailGrid::Label{};
    });
    for (PictureLoader* pictures : {vfaThumbnail->pictures(), lvwDetails->pictures()}) {
        pictures->setSource(MediumPictures::source(medium));
        pictures->setPreviews(MediumPictures::previews(medium));
        pictures->setLooksAhead(false);
        // Closing is told before the work folder goes, so the pictures are dropped while their
        // files still exist. With the loader as context, the connection ends together with it.
        connect(&medium, &OpenMedium::closing, pictures, &PictureLoader::forgetAll);
        connect(&medium, &OpenMedium::discChanged, pictures, [this, pictures] {
            // A photo that had no file before may have one now; what was loaded is forgotten
            // first, so that the repaint asks for the pictures again.
            pictures->forgetAll();
            vfaThumbnail->refresh();
            lvwDetails->viewport()->update();
        });
    }
    // Slots run in the order of connecting: listeners get selectionChanged first and photoChosen
    // after it.
    connect(vfaThumbnail, &ThumbnailGrid::selectionChanged, this, &PhotoViews::selectionChanged);
    connect(vfaThumbnail, &ThumbnailGrid::selectionChanged, this, &PhotoViews::photoChosen);
    connect(vfaThumbnail, &ThumbnailGrid::activated, this, [this](int index) {
        if (const PicFile* file = m_files.Item(index + 1)) emit photoActivated(file->picid);
    });
    connect(lvwDetails, &PhotoTable::photosSelected, this, &PhotoViews::selectionChanged);
    connect(lvwDetails, &PhotoTable::photosSelected, this, &PhotoViews::photoChosen);
    connect(lvwDetails, &FlexGrid::cellDoubleClicked, this, [this](int row) {
        // A row that has no photo gives 0, and nothing is activated.
        if (const int photo = lvwDetails->photoOf(row)) emit photoActivated(photo);
    });
    for (QWidget* each : {static_cast<QWidget*>(vfaThumbnail), static_cast<QWidget*>(lvwDetails)}) {
        each->setContextMenuPolicy(Qt::CustomContextMenu);
        connect(each, &QWidget::customContextMenuRequested, this, &PhotoViews::menuWanted);
    }
    vfaThumbnail->installEventFilter(this);

    for (const int step : {-1, 1}) {
        // A step of -1 fills place 0 and a step of 1 place 1. The buttons are children of the
        // grid, so they vanish with it when the table is in front, and they take no focus from it
        // when pressed.
        QToolButton*& button = scmdSlide[step > 0];
        button = new QToolButton(vfaThumbnail);
        button->setIcon(Icons::get(step < 0 ? "up" : "down"));
        button->setToolTip(step < 0 ? "前の写真" : "次の写真");
        button->setFocusPolicy(Qt::NoFocus);
        button->hide();
        connect(button, &QToolButton::clicked, this, [this, step] { slide(step); });
    }
    columnsChanged();
}

PhotoViews::~PhotoViews() {
    // They tell of their loss of focus while they go, after this object.
    vfaThumbnail->disconnect(this);
    lvwDetails->disconnect(this);
}

// --- which photos ----------------------------------------------------------------------------------------

void PhotoViews::load(const QList<int>& photos) {
    // The list is emptied first: when reading fails, the views show nothing rather than photos of
    // the former list. The marks must be in before the view is filled, since the labels are made
    // from them. Callers block the signals and restore a selection themselves.
    const PointerHourglass hourglass;
    m_files.Clear();
    if (!photos.isEmpty())
        basErrTrap::reported([&] { m_files = PhotoListQuery::ofPhotos(m_medium.job(), photos); });
    readChecks();
    fillView();
}

void PhotoViews::showPhotos(const QList<int>& photos) {
    {
        // Only this object's own signals are held back; the views still work as usual. The old
        // selection is cleared before its photos go, and forgetting the sorted item makes the next
        // press on a heading sort upwards.
        const QSignalBlocker once(this);
        vfaThumbnail->setSelection({});
        lvwDetails->setPhotos({});
        m_sortedBy.reset();
        load(photos);
        if (!photos.isEmpty()) select({photos.first()}, false);
    }
    emit selectionChanged();
}

void PhotoViews::readChecks() {
    if (m_files.Count() == 0) return;
    basErrTrap::reported([&] {
        // All marks go back to 0 first, because the query brings only those that are set; a null
        // isn't <> 0 and stays out too. It covers the whole medium, so Find gives null for marked
        // photos that aren't in this list.
        for (int position = 1; position <= m_files.Count(); ++position)
            m_files.Item(position)->Viewflag = 0;
        for (Query row(m_medium.database(), "SELECT PicInfoID, Viewflag FROM tPicInfo WHERE Viewflag <> 0");
             row.next();)
            if (PicFile* file = m_files.Find(row.number(0))) file->Viewflag = row.number(1);
    });
}

void PhotoViews::refreshChecks() {
    readChecks();
    vfaThumbnail->refresh();
    lvwDetails->refill(); // it tells them behind the file's name
}

QList<int> PhotoViews::photos() const {
    QList<int> photos;
    for (const PicFile& file : m_files)
        photos << file.picid;
    return photos;
}

// Only the view that is seen holds the list.
void PhotoViews::fillView() {
    vfaThumbnail->setItems(m_mode == Details ? QList<qint64>() : toKeys(photos()));
    if (m_mode == Details) lvwDetails->listChanged();
}

// --- which are selected ----------------------------------------------------------------------------------

QWidget* PhotoViews::view() const {
    return m_mode == Details ? static_cast<QWidget*>(lvwDetails) : vfaThumbnail;
}

QList<int> PhotoViews::selection() const {
    return m_mode == Details ? lvwDetails->photos() : toPhotos(vfaThumbnail->selection());
}

void PhotoViews::select(const QList<int>& photos, bool isChosen) {
    if (m_mode == Details) return lvwDetails->setPhotos(photos, isChosen);
    vfaThumbnail->setSelection(toKeys(photos), isChosen);
    // With several photos the grid stays where it is scrolled.
    if (photos.size() == 1) vfaThumbnail->ensureVisible(vfaThumbnail->indexOf(photos.first()));
}

void PhotoViews::ensureSelectionVisible() {
    m_mode == Details ? lvwDetails->ensurePhotosVisible() : vfaThumbnail->ensureSelectionVisible();
}

void PhotoViews::slide(int step) {
    const QList<int> selected = selection();
    // Without a selection either button goes to the first photo. At the ends nothing happens: of
    // 10 photos the last has index 9, and 9 + 1 is not below 10.
    const int index = selected.isEmpty() ? 0 : vfaThumbnail->indexOf(selected.first()) + step;
    if (index >= 0 && index < m_files.Count()) vfaThumbnail->setCurrentIndex(index);
}

void PhotoViews::copy() {
    if (m_mode == Details) return lvwDetails->copy();
    const QList<int> selected = selection();
    if (selected.isEmpty()) return;
    vfaThumbnail->ensureVisible(vfaThumbnail->indexOf(selected.first())); // of several only this one
    const PointerHourglass hourglass;
    basErrTrap::reported([&] {
        // This may ask the user for a disc, and throws when the record can't be read; the failure
        // is then shown to him.
        const PicInfo3 photo = m_medium.readPhoto(selected.first());
        mdlLXCommon::CopyPictureToClipboard(photo.PicFullFileName, photo.PicFileRotate);
    });
}

// --- how they are shown ----------------------------------------------------------------------------------

void PhotoViews::setMode(Mode mode) {
    if (mode == m_mode) return;
    // Selection and focus are read while m_mode still names the old view; after the change the
    // same calls would ask the new one.
    const QList<int> selected = m_mode == Details ? selection() : toPhotos(vfaThumbnail->wholeSelection());
    const bool isChosen = m_mode == Details ? lvwDetails->isChosen() : vfaThumbnail->isChosen();
    const bool hadFocus = view()->hasFocus();
    {
        const QSignalBlocker once(this); // the same photos are selected in the end
        m_mode = mode;
        vfaThumbnail->setOneAtATime(mode == OnePhoto);
        // The new view needs its photos before any can be selected in it, so select comes last.
        fillView();
        m_views->setCurrentWidget(view());
        layOut();
        select(selected, isChosen);
    }
    // The view that went behind can't keep the keyboard, so the one in front takes it over, but
    // only if it was here before.
    if (hadFocus) view()->setFocus();
    emit selectionChanged();
}

void PhotoViews::setColumnsOf(mdlLX5RegView::View view) {
    if (std::exchange(m_columnsOf, view) != view) columnsChanged();
}

void PhotoViews::columnsChanged() {
    lvwDetails->setView(m_columnsOf);
    lvwDetails->setEditable(false);
}

void PhotoViews::layOut() {
    const int bar = style()->pixelMetric(QStyle::PM_ScrollBarExtent, nullptr, vfaThumbnail);
    // Room for the scroll bar is set aside whether it shows or not, so that cells keep their width
    // when it comes. With a grid of 800 x 600, a frame of 1 and a bar of 16, room is 782 x 598.
    const int frame = 2 * vfaThumbnail->frameWidth();
    const QSize room = vfaThumbnail->size() - QSize(frame + bar, frame);
    // The first three modes have the number of photos in a row as their value, so the mode is the
    // divisor: 782 / 2 gives cells of 391 x 391, and 782 / 3 gives 260 x 260. In a low window the
    // height is cut to the room. The other modes must not divide.
    const int width = m_mode <= ThreePhotos ? room.width() / m_mode : 0;
    vfaThumbnail->setCellSize(m_mode == OnePhoto      ? room
                              : m_mode <= ThreePhotos ? QSize(width, std::min(width, room.height()))
                                                      : QSize(112, 120));
    int top = frame;
    for (QToolButton* button : scmdSlide) {
        button->setVisible(m_mode == OnePhoto);
        button->adjustSize();
        // At the right edge but left of the scroll bar's place, the second button below the first.
        button->move(room.width() - button->width() - 4, top + 4);
        top += button->height() + 2;
    }
}

bool PhotoViews::eventFilter(QObject* watched, QEvent* event) {
    // The cells depend on the grid's size. The event itself goes on to the grid.
    if (event->type() == QEvent::Resize) layOut();
    return QWidget::eventFilter(watched, event);
}

// The second press on a heading turns the order round.
void PhotoViews::sortBy(PhotoItem item) {
    if (m_files.Count() == 0) return;
    // Compared before m_sortedBy is overwritten. Presses on one heading give up, down, up; another
    // heading starts with up again.
    m_isDescending = m_sortedBy == item && !m_isDescending;
    m_sortedBy = item;
    const PointerHourglass hourglass;
    const QList<int> selected = selection();
    const bool isChosen = lvwDetails->isChosen();
    {
        const QSignalBlocker once(this);
        basErrTrap::reported([&] {
            // The ids are taken from the list and sorted before load empties it. Selection and its
            // origin were saved above, since the reload doesn't keep them.
            load(PhotoSort::sorted(m_medium.job(), photos(), {{item, m_isDescending}}));
        });
        select(selected, isChosen);
    }
    emit selectionChanged(); // the same photos, at other places in the list
}
