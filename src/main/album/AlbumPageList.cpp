/*
 * Lists the pages of the open album, one row a page, with the page number, the texts of its photos
 * and an icon for its layout. When the album's pages change, readTexts() first fetches the photo
 * texts that aren't in m_texts yet, and then Pages::refresh() fits the rows to the album. Drawing
 * a row reads just the album and m_texts, without a query. Signals of the session drop texts that
 * may be out of date, and the next refresh reads them again. While the code itself moves the
 * current row or changes the rows, m_isShowing keeps that from being reported as the user's
 * choice.
 */
#include "AlbumPageList.h"

#include "AlbumCanvas.h"
#include "Failure.h"
#include "Icons.h"
#include "JobSession.h"
#include "OpenAlbum.h"
#include "Options.h"
#include "PhotoItems.h"
#include "ProjectDatabase.h"

#include <QAbstractListModel>
#include <QContextMenuEvent>

#include <algorithm>

// Keeps no copy of the pages. m_count is the number of rows the view was told of, which can differ
// from the album until refresh() runs.
class AlbumPageList::Pages : public QAbstractListModel {
public:
    explicit Pages(const AlbumPageList& list) : m_list(list) {}

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : m_count; }
    QVariant data(const QModelIndex& index, int role) const override {
        const int page = index.row() + 1;
        // Between a change of the album and refresh() there may be more rows than pages. With 5
        // rows and 3 pages left, row 3 asks for page 4 and gets nothing, instead of reading past
        // the end.
        if (page > m_list.m_album.pages().size()) return {};
        if (role == Qt::DisplayRole || role == Qt::ToolTipRole) return m_list.text(page);
        // No wider than the list: what doesn't fit ends in dots.
        if (role == Qt::SizeHintRole) return QSize(10, m_list.fontMetrics().height() + 8);
        if (role != Qt::DecorationRole) return {};
        LayoutChoice layout = m_list.m_album.pages().at(page - 1);
        // A layout for 1 to 4 photos has its own icon, view1 to view4. A capacity of 6, say, or a
        // user's layout, which counts as 0 here, gets the plain page icon.
        const int photos =
            layout.LayoutID == PageLayouts::UserLayout
                ? 0
                : m_list.m_album.layouts().GetLayoutCapacity(layout.LayoutID, layout.LayoutName);
        return Icons::get(photos >= 1 && photos <= 4 ? QString("view%1").arg(photos) : QString("page"));
    }

    // Rows are added and taken at the end, so that the list stays where it is.
    void refresh() {
        const int count = int(m_list.m_album.pages().size());
        // From 3 rows to 5, rows 3 to 4 are announced as new; from 5 to 3, the same two are
        // announced as gone. m_count has to change between the begin and end calls, as the model's
        // contract asks.
        if (count > m_count) {
            beginInsertRows({}, m_count, count - 1);
            m_count = count;
            endInsertRows();
        } else if (count < m_count) {
            beginRemoveRows({}, count, m_count - 1);
            m_count = count;
            endRemoveRows();
        }
        // What stands on the remaining pages may have changed as well, so they are all drawn anew.
        // An empty album has no index to name.
        if (count > 0) emit dataChanged(index(0), index(count - 1));
    }

private:
    const AlbumPageList& m_list;
    int m_count = 0;
};

AlbumPageList::AlbumPageList(OpenAlbum& album, JobSession& session, QWidget* parent)
    : QListView(parent), m_album(album), m_session(session), m_pages(new Pages(*this)) {
    setObjectName("tvwAlbum");
    m_pages->setParent(this);
    setModel(m_pages);
    setUniformItemSizes(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFrameShape(QFrame::NoFrame);
    setAcceptDrops(true);
    viewport()->setAcceptDrops(true);
    connect(this, &QListView::doubleClicked, this, &AlbumPageList::pageActivated);
    const auto refresh = [this] {
        // The texts come first, since the refresh makes the view ask for them. The flag is set
        // because taking rows away can move the current row.
        readTexts();
        m_isShowing = true;
        m_pages->refresh();
        m_isShowing = false;
    };
    connect(&album, &OpenAlbum::pagesChanged, this, refresh);
    const auto forgetAll = [this] { m_texts.clear(); };
    connect(&session, &JobSession::photosChanged, this, forgetAll);
    connect(&session, &JobSession::foldersChanged, this, forgetAll);
    connect(&session, &JobSession::closed, this, forgetAll);
    connect(&session, &JobSession::returned, this, [=] { // the album may stay as it is
        forgetAll();
        refresh();
    });
    connect(&session, &JobSession::optionsChanged, this, forgetAll);
    connect(&session, &JobSession::photoNumbersChanged, this, forgetAll);
    connect(&session, &JobSession::photoChanged, this, [this](int photo) { m_texts.remove(photo); });
}

// What isn't known yet, in one query.
void AlbumPageList::readTexts() {
    QStringList missing;
    for (const CLayout2& page : m_album.pages())
        for (const CLayoutPic& slot : page.LayoutPics)
            if (slot.isPhoto() && !m_texts.contains(slot.PicInfoID))
                missing << QString::number(slot.PicInfoID);
    // Null when the option names no item of a photo; nothing is read then, and the rows show what
    // is known without it.
    const PhotoItemInfo* item = PhotoItems::ofCaptionTag(Options::value(Option::PageListInfo1));
    if (missing.isEmpty() || !item || !m_session.isOpen()) return;
    attempt([&] {
        // The numbers go in as one JSON array, such as [12,15,12], that json_each turns into rows;
        // a photo standing on two pages is merely stored twice. The column name can't be a bound
        // value, so it is put into the text and comes from the PhotoItems entry.
        Query row(
            m_session.database().RequireConnection(),
            QString("SELECT PicInfoID, %1 FROM json_each(?) JOIN tPicInfo ON PicInfoID = json_each.value")
                .arg(item->column),
            {u'[' + missing.join(u',') + u']'});
        while (row.next())
            m_texts[row.number(0)] = row.text(1).simplified();
    });
}

// Page 3 with photos told by A and B gives "3 (A, B)", the gap being an ideographic space. If no
// slot has a text, or there are no slots, the number stands alone. A blank page is named as such
// even then.
QString AlbumPageList::text(int page) const {
    const CLayout2& content = m_album.pages().at(page - 1);
    QStringList texts;
    for (const CLayoutPic& slot : content.LayoutPics)
        texts << (slot.isBlank() ? QString("(余白)") : m_texts.value(slot.PicInfoID));
    if (!content.BlankPage && std::ranges::all_of(texts, &QString::isEmpty)) return QString::number(page);
    const QString description = content.BlankPage ? QString("(空白ページ)") : texts.join(", ");
    return QString::number(page) + QChar(0x3000) + u'(' + description + u')';
}

void AlbumPageList::showPage(int page) {
    m_isShowing = true;
    setCurrentIndex(m_pages->index(page - 1));
    m_isShowing = false;
}

void AlbumPageList::currentChanged(const QModelIndex& current, const QModelIndex& previous) {
    QListView::currentChanged(current, previous);
    // An invalid index comes when no row is current any more, and names no page. Rows count from
    // 0, pages from 1.
    if (!m_isShowing && current.isValid()) emit pageChosen(current.row() + 1);
}

void AlbumPageList::contextMenuEvent(QContextMenuEvent* event) {
    if (indexAt(event->pos()).isValid()) emit menuWanted(event->globalPos());
}

void AlbumPageList::dragEnterEvent(QDragEnterEvent* event) {
    if (AlbumCanvas::isForAlbum(*event->mimeData())) event->accept();
}

// The page below the pointer is shown, to drop things there.
void AlbumPageList::dragMoveEvent(QDragMoveEvent* event) {
    const QModelIndex index = indexAt(event->position().toPoint());
    // m_isShowing is left unset here, so the move is reported by pageChosen like a click. Staying
    // over the same row reports nothing more, as the current index doesn't change.
    if (index.isValid()) setCurrentIndex(index);
    // The list takes no drop itself. The drag was accepted on entering, without which Qt would
    // send no move events here.
    event->ignore();
}
