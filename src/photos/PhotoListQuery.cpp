/*
 * Reads photos from the database into PicFiles, together with the caption lines chosen in the
 * options. Both public queries differ only in their source and order and share one reader, which
 * finds the columns by their position.
 */
#include "PhotoListQuery.h"

#include "Dates.h"
#include "JsonList.h"
#include "Options.h"
#include "PhotoItems.h"
#include "ProjectDatabase.h"

#include <algorithm>

// The items that the user wants to see below a picture.
static QList<const PhotoItemInfo*> captionItems() {
    QList<const PhotoItemInfo*> items;
    for (const Option line : {Option::ThumbnailInfo1, Option::ThumbnailInfo2, Option::ThumbnailInfo3})
        if (const PhotoItemInfo* info = PhotoItems::ofCaptionTag(Options::value(line))) items << info;
    return items;
}

int PhotoListQuery::captionLines() {
    // One line is needed even without chosen items, for the file name that read puts in.
    return std::max(1, int(captionItems().size()));
}

// The text in which goes into the statement as it is, and must hold one question mark for the
// value.
static PicFiles read(const ProjectDatabase& job, const QString& which, const QVariant& value) {
    const QList<const PhotoItemInfo*> captions = captionItems();
    QStringList columns{
        "PicInfoID",
        "PicFileName",
        "PicFileRotate",
        "TmkLinkData",
        "KeyFlags",
        "PresentFlags",
        "EXISTS (SELECT 1 FROM tPicInfoDra WHERE tPicInfoDra.PicInfoID = tPicInfo.PicInfoID)"};
    // Captions start at column 7, after the fixed ones. A new fixed column moves them along, but
    // the numbers in the loop have to be kept in step by hand.
    const int firstCaption = int(columns.size());
    for (const PhotoItemInfo* info : captions)
        columns << info->column;

    PicFiles files;
    Query row(job.RequireConnection(), QString("SELECT %1 FROM %2").arg(columns.join(u','), which), {value});
    while (row.next()) {
        PicFile* file = files.Add(row.number(0));
        if (!file) continue;
        file->FileName = row.text(1);
        // Keeps the lowest two bits, thus 0 to 3: a stored 5 becomes 1.
        file->Rotate = row.number(2) & 3;
        file->TmkLinkData = !row.text(3).isEmpty();
        file->KeyFlags = row.flag(4);
        file->PresentFlags = row.flag(5);
        file->DraEnabled = row.flag(6);
        for (int i = 0; i < captions.size(); ++i) {
            const QString text = row.text(firstCaption + i);
            const bool isDate = captions[i]->item == PhotoItem::ShootDate;
            // Empty texts leave no gap; the lines after them move up.
            if (!text.isEmpty()) file->Caption << (isDate ? Dates::hyphenated(text) : text);
        }
        if (file->Caption.isEmpty()) file->Caption << u'(' + file->FileName + u')';
    }
    return files;
}

PicFiles PhotoListQuery::ofFolder(const ProjectDatabase& job, int folder) {
    return read(job, "tPicInfo WHERE FolderID2 = ? ORDER BY ViewNo, PicInfoID", folder);
}

PicFiles PhotoListQuery::ofPhotos(const ProjectDatabase& job, const QList<int>& photos) {
    // The key is the place in the array, so photos 7 and 3 come in just that order. Ids without a
    // row in the table drop out in the join.
    return read(job, "json_each(?) JOIN tPicInfo ON PicInfoID = json_each.value ORDER BY json_each.key",
                jsonOf(photos));
}
