// How the user has laid out the views: which items the photo list, the information panes, the Exif grid, the
// findings about photos and the viewer's list show, in which order and how large; and which items printed
// captions take. In the settings they are fixed-length records.
#pragma once

#include <QList>
#include <QString>

struct PhotoItemInfo;

namespace mdlLX5RegView {

enum View { ListView, PicInfoView, DraInfoView, ExifView, CheckView, MediumView, FoundView };
enum Comment { AlbumComment, ThumbnailComment };

struct ViewColumn {
    qint32 ID = 0;        // of the item; its place in the list is its place in the view
    qint32 ResID = 0;     // of its caption
    qint32 Size = 0;      // pixels: width of a column, height of a row
    qint32 Visible = 0;   // -1 shown
    qint32 Editable = 0;  // -1 can be edited in the view
    qint32 Alignment = 0; // 0 left, 1 right, 2 centred
    qint32 Reserved = 0;
    bool operator==(const ViewColumn&) const = default;
};

struct CommentItem {
    qint32 ID = 0; // of the item (PhotoItem)
    qint32 Printed = 0;
    qint32 Reserved = 0;
    bool operator==(const CommentItem&) const = default;
};

// The columns of views stay in memory: while they show, another program may store others. What is missing or
// can't be valid becomes the default; only what has changed here is saved. The list of findings and the
// viewer load and save their own view.
void LoadViewSettings();
void SaveViewSettings();
void LoadView(View view);
void SaveView(View view);

// All columns of the view, in their order. Ones that can't be valid become the default.
QList<ViewColumn> GetColumns(View view);
void SetColumns(View view, QList<ViewColumn> columns);
// In the viewer the name of the file is always shown, and first: beside it stand the marks.
bool BeginsWithFileName(View view);

// Positions count from 0; one out of range throws.
ViewColumn GetColumn(View view, int position);
void SetColumn(View view, int position, const ViewColumn& column);
int GetColumnCount(View view);
int CountVisibleColumns(View view);

// All items of captions, in their order, as any program of the user has stored them last.
QList<CommentItem> GetComment(Comment comment);
void SaveComment(Comment comment, const QList<CommentItem>& items);

// The order and choice that hold until the user changes them.
QList<CommentItem> GetDefaultComment();
// Stored items may be older than some that there are: these come last, and aren't printed. False when they
// can't be valid.
bool CompleteComment(QList<CommentItem>& items);

// Empty for an id that the view doesn't have.
QString GetCaption(View view, int id);
// Null, too, for what isn't an item of a photo.
const PhotoItemInfo* GetPhotoItem(View view, int id);

} // namespace mdlLX5RegView
