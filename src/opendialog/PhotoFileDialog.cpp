/*
 * Extends Qt's own file dialog by reaching into its views, its file model and its name field.
 * Marking everything in a folder that is still being read is remembered, and accepting then waits
 * until the model reports the folder as loaded. A timer looks for an exchanged card in the
 * background and enters the folder again when it finds one. Pictures are asked for by painting: a
 * cell without one starts a short timer, which requests those in view, and their arrival repaints
 * the list.
 */
#include "PhotoFileDialog.h"

#include "FolderNames.h"
#include "Images.h"

#include <QAbstractItemView>
#include <QCompleter>
#include <QFileSystemModel>
#include <QGridLayout>
#include <QHeaderView>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListView>
#include <QPainter>
#include <QStandardPaths>
#include <QStyledItemDelegate>
#include <QTimer>
#include <QTreeView>

#include <algorithm>

constexpr QSize PictureSize(144, 108);
// Leaves 24 pixels beside the picture and 36 in height for the name.
constexpr QSize CellSize(168, 144);

static const char* const photoSuffixes[] = {"jpg", "jpeg", "jpe", "tif", "tiff", "bmp", "png"};

static bool isPhoto(const QString& path) {
    // The part behind the last dot, in lower case: IMG.0012.JPG gives jpg.
    const QString suffix = path.section(u'.', -1).toLower();
    return std::ranges::any_of(photoSuffixes,
                               [&](const char* known) { return suffix == QLatin1String(known); });
}

namespace {

class PictureDelegate : public QStyledItemDelegate {
public:
    explicit PictureDelegate(PhotoFileDialog* dialog) : QStyledItemDelegate(dialog), m_dialog(dialog) {}

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        const QString path = index.data(QFileSystemModel::FilePathRole).toString();
        // Runs while cells are painted, so picture() must answer at once; until there is one, the
        // model's icon stays.
        const QPixmap picture = isPhoto(path) ? m_dialog->picture(path) : QPixmap();
        if (!picture.isNull()) option->icon = QIcon(picture);
        // Set for folders and other files, too, so that their names stand level with those of
        // photos.
        option->decorationSize = PictureSize;
        option->textElideMode = Qt::ElideMiddle;
    }

private:
    PhotoFileDialog* m_dialog;
};

} // namespace

// On the middle of a transparent area of the full size, so that all names stand on one line.
static QImage centered(const QImage& photo, QSize size) {
    if (photo.isNull()) return {};
    QImage area(size, QImage::Format_ARGB32_Premultiplied);
    area.fill(Qt::transparent);
    QPainter painter(&area);
    // A photo of 81 x 108 in an area of 144 x 108 starts at x = 31, y = 0.
    painter.drawImage((size.width() - photo.width()) / 2, (size.height() - photo.height()) / 2, photo);
    return area;
}

PhotoFileDialog::PhotoFileDialog(QWidget* owner, const QString& folder, bool asPictures)
    : QFileDialog(owner) {
    setWindowTitle("写真ファイルの選択");
    // The system's dialog would have none of the child widgets that are looked up below by name.
    setOption(DontUseNativeDialog);
    setIconProvider(&m_icons);
    setFileMode(ExistingFiles);
    QStringList patterns;
    for (const char* suffix : photoSuffixes)
        patterns << QStringLiteral("*.") + QLatin1String(suffix);
    // Photos of phones that can't be taken in. Hidden, they would be left on the card without a word.
    patterns += QStringList{"*.heic", "*.heif"};
    setNameFilters({QString("写真ファイル (%1)").arg(patterns.join(u' ')), "すべてのファイル (*)"});
    setOption(HideNameFilterDetails);
    FilePlace::showIn(*this);
    for (const QString& first :
         {folder, QStandardPaths::writableLocation(QStandardPaths::PicturesLocation), QDir::homePath()}) {
        // QDir takes an empty path for the current directory, which would pass as existing.
        if (first.isEmpty() || !QDir(first).exists()) continue;
        setDirectory(first);
        break;
    }
    setViewMode(asPictures ? List : Detail);
    // A folder entered by its path leaves an empty name, to which the whole folder is a completion (Qt 6.4
    // and 6.8). That list would only take the next click.
    if (auto* name = findChild<QLineEdit*>(QStringLiteral("fileNameEdit")))
        connect(name, &QLineEdit::textChanged, name, [name](const QString& text) {
            // The hiding waits for the event loop, when the work that changed the text is done.
            if (text.isEmpty() && name->completer())
                QTimer::singleShot(0, name->completer()->popup(), &QWidget::hide);
        });
    for (const char* view : {"listView", "treeView"})
        if (auto* files = findChild<QAbstractItemView*>(QLatin1String(view))) files->installEventFilter(this);
    // Must come first: it finds m_files, without which the next two do nothing.
    watchReading();
    watchCard();
    tellOfHidden();
    if (asPictures) showPictures();
}

// Phones and distant drives are read slowly: whoever marks everything means the files that come later, too.
void PhotoFileDialog::watchReading() {
    m_files = findChild<QFileSystemModel*>();
    auto* list = findChild<QListView*>(QStringLiteral("listView"));
    const auto* details = findChild<QTreeView*>(QStringLiteral("treeView"));
    if (!m_files || !list || !details) return;
    // Both views share one selection, so this covers the details as well. Taking a mark away ends
    // the wish for the whole folder; adding marks doesn't.
    connect(list->selectionModel(), &QItemSelectionModel::selectionChanged, this,
            [this](const QItemSelection&, const QItemSelection& left) {
                if (left.isEmpty()) return;
                m_wholeFolder.clear();
                unsetCursor();
            });
    connect(m_files, &QFileSystemModel::directoryLoaded, this, [=, this](const QString& folder) {
        m_read << folder;
        if (folder != m_wholeFolder) return;
        // The dialog may close just below, and chosenFiles() goes by row, so the rows must already
        // stand in the order that the header shows.
        m_files->sort(details->header()->sortIndicatorSection(), details->header()->sortIndicatorOrder());
        list->selectAll();
        // Not accept(): m_wholeFolder is still set, so it would only begin to wait again.
        if (m_takesIt) done(Accepted);
        m_wholeFolder.clear();
    });
}

// Nobody tells that a card was changed: the old one's photos would stay in the list.
void PhotoFileDialog::watchCard() {
    if (!m_files) return;
    connect(&m_lookForCard, &QTimer::timeout, this, [this] {
        // The user has moved to another folder. The empty time says that it hasn't been looked at
        // yet.
        if (const QString path = m_files->rootPath(); path != m_shown.path) m_shown = {m_place = path, {}};
        // A slow drive gets no second question while the first is open.
        if (m_place.isEmpty() || m_card.isRunning()) return;
        m_card.start([place = m_place](QPromise<Folder>& found) {
            // Climbs to the nearest folder that is left: without its card, /media/card/DCIM may
            // end at /media. m_place keeps the full path, so the folder is found again when the
            // card returns.
            QFileInfo folder(place);
            while (!folder.exists())
                folder.setFile(folder.path());
            found.addResult(Folder{folder.filePath(), folder.birthTime()});
        });
    });
    m_lookForCard.start(500);
}

void PhotoFileDialog::followCard(const Folder& now) {
    if (m_files->rootPath() != m_shown.path) return; // the user has gone on
    const Folder before = std::exchange(m_shown, now);
    const bool isSame = now.path == before.path;
    // The first look at a folder only notes its time. After that the same path with another time
    // means another card. Where the file system gives no creation time, the same path counts as
    // unchanged.
    if (isSame && (before.made.isNull() || now.made == before.made)) return;
    // m_paths keeps its entries, so the new photos get new ids and can't be given the old card's
    // pictures.
    m_ids.clear(); // the next card's photos may have the same names
    // Ctrl+A must wait again for the folder to be read.
    m_read.clear();
    if (isSame) setDirectory(QFileInfo(now.path).path()); // only a folder that is entered is read
    setDirectory(now.path);
}

// Photos whose names Qt passes over would be left out without a word.
void PhotoFileDialog::tellOfHidden() {
    auto* rows = qobject_cast<QGridLayout*>(layout());
    if (!m_files || !rows) return;
    m_hint->setWordWrap(true);
    m_hint->hide();
    rows->addWidget(m_hint, rows->rowCount(), 0, 1, -1);
    const auto look = [this](const QString& folder) {
        m_hidden.start([folder](QPromise<QString>& why) { why.addResult(FolderNames::whyHidden(folder)); });
    };
    connect(m_files, &QFileSystemModel::rootPathChanged, this, look);
    // The signal tells only of later changes, not of the folder that is already open.
    look(m_files->rootPath());
}

// Whether the chosen files are taken later, when the folder has been read.
bool PhotoFileDialog::waitsForRest() {
    // A wish for a folder that the user has left doesn't hold up the choice here.
    m_takesIt = !m_wholeFolder.isEmpty() && m_wholeFolder == m_files->rootPath();
    if (m_takesIt) setCursor(Qt::BusyCursor);
    return m_takesIt;
}

void PhotoFileDialog::accept() {
    // While waiting, the dialog stays open until the handler of directoryLoaded closes it.
    if (!waitsForRest()) QFileDialog::accept();
}

// Ctrl+A marks the folders, too.
QStringList PhotoFileDialog::markedFiles() const {
    const auto* list = findChild<QListView*>(QStringLiteral("listView"));
    if (!list) return {};
    QModelIndexList rows = list->selectionModel()->selectedRows();
    std::ranges::sort(rows, {}, &QModelIndex::row);
    QStringList files;
    // The file model says of a folder, even an empty one, that it has children, which tells it
    // from a file.
    for (const QModelIndex& row : std::as_const(rows))
        if (!row.model()->hasChildren(row)) files << row.data(QFileSystemModel::FilePathRole).toString();
    return files;
}

QStringList PhotoFileDialog::chosenFiles() const {
    const QStringList files = markedFiles();
    return files.isEmpty() ? selectedFiles() : files; // a typed path selects nothing in the list
}

void PhotoFileDialog::showEvent(QShowEvent* event) {
    QFileDialog::showEvent(event);
    // With the focus in the list, Ctrl+A and Enter come to eventFilter() without a click first.
    for (const char* view : {"listView", "treeView"}) // the one that is shown
        if (auto* files = findChild<QAbstractItemView*>(QLatin1String(view)); files && files->isVisible())
            files->setFocus();
}

// Enter takes what is marked, wherever the list's cursor is.
bool PhotoFileDialog::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() != QEvent::KeyPress) return QFileDialog::eventFilter(watched, event);
    const auto* press = static_cast<QKeyEvent*>(event);
    // Only notes the wish. The key goes on to the view, which marks the files that are there so
    // far.
    if (press->matches(QKeySequence::SelectAll) && m_files && !m_read.contains(m_files->rootPath())) {
        m_wholeFolder = m_files->rootPath();
        m_takesIt = false;
    }
    if (press->key() != Qt::Key_Return && press->key() != Qt::Key_Enter) return false;
    if (waitsForRest()) return true;
    // With only folders marked, or nothing, the view deals with Enter itself.
    if (markedFiles().isEmpty()) return false;
    done(Accepted);
    return true;
}

void PhotoFileDialog::showPictures() {
    m_list = findChild<QListView*>(QStringLiteral("listView"));
    if (!m_list) return;
    m_list->setViewMode(QListView::IconMode);
    // Icon mode would let the user drag the pictures about.
    m_list->setMovement(QListView::Static);
    m_list->setResizeMode(QListView::Adjust);
    // The view then measures one item for all, which matters with thousands.
    m_list->setUniformItemSizes(true);
    m_list->setIconSize(PictureSize);
    m_list->setGridSize(CellSize);
    m_list->setWordWrap(false);
    m_list->setItemDelegate(new PictureDelegate(this));

    m_pictures.setSource([this](qint64 id, QSize size) -> PictureLoader::Work {
        // The work carries its own copy of the path and touches no member of the dialog.
        return [path = m_paths.at(id), size] {
            return centered(Images::load(path, size, Images::quarterTurnsOf(path)), size);
        };
    });
    connect(&m_pictures, &PictureLoader::ready, this, [this] { m_list->viewport()->update(); });
    m_look.setSingleShot(true);
    connect(&m_look, &QTimer::timeout, this, &PhotoFileDialog::wantVisible);
}

QPixmap PhotoFileDialog::picture(const QString& path) {
    const auto known = m_ids.constFind(path);
    const QPixmap picture = known == m_ids.cend() ? QPixmap() : m_pictures.picture(*known);
    // One painting may miss many pictures. The first starts the timer and the others find it
    // running, so a single request covers them all.
    if (picture.isNull() && !m_look.isActive()) m_look.start(20);
    return picture;
}

void PhotoFileDialog::wantVisible() {
    QList<qint64> ids;
    const QModelIndex folder = m_list->rootIndex();
    const QRect view = m_list->viewport()->rect();
    for (int row = 0; row < folder.model()->rowCount(folder); ++row) {
        const QModelIndex index = folder.model()->index(row, 0, folder);
        if (!m_list->visualRect(index).intersects(view)) continue;
        const QString path = index.data(QFileSystemModel::FilePathRole).toString();
        if (!isPhoto(path)) continue;
        if (!m_ids.contains(path)) {
            // The id is the index that the path gets on the next line: with three paths known, the
            // fourth has id 3.
            m_ids.insert(path, m_paths.size());
            m_paths << path;
        }
        ids << m_ids.value(path);
    }
    m_pictures.want(ids, PictureSize, devicePixelRatioF());
}
