/*
 * Shows the data of a photo in a grid of two columns, with fixed captions on the left and wrapped
 * values on the right. showPhoto() builds all rows anew. Row heights depend on how the texts wrap,
 * so they are fitted again after new texts, a dragged column and a resize.
 */
#include "ItemPane.h"

#include "Dates.h"
#include "PhotoColumns.h"

using namespace mdlLX5RegView;

enum Column { Caption, Value };

ItemPane::ItemPane(QWidget* parent) : FlexGrid(parent) {
    setObjectName("vfaPicInfo");
    setColumnCount(2);
    setFixedColumns(1);
    setColumnWidth(Caption, 150);
    setLastColumnExtends(true);
    setResizing(ResizeColumns);
    setWordWrap(true);
    connect(this, &FlexGrid::columnResized, this, [this] { fitRows(); });
}

// A scroll bar takes room, too: texts may need another line then.
void ItemPane::resizeEvent(QResizeEvent* event) {
    FlexGrid::resizeEvent(event);
    fitRows();
}

void ItemPane::showPhoto(const PicInfo3& photo, View table) {
    setRowCount(0);
    for (const ViewColumn& column : GetColumns(table)) {
        if (!column.Visible) continue;
        const PhotoItemInfo& info = *GetPhotoItem(table, column.ID);
        // A picid of 0 means no photo: the captions stay and the values are empty.
        const QString text = photo.picid ? PhotoColumns::textOf(photo, info.item) : QString();
        const int row = appendRow();
        setText(row, Caption, info.captionText());
        setText(row, Value, info.item == PhotoItem::ShootDate ? Dates::hyphenated(text) : text);
    }
    fitRows();
}
