/*
 * Reads and changes the rows of photos and their drawings, and carries a new shooting date over to
 * the photo's file. An ItemRow says where an item is stored, and read and write build their SQL
 * from it. Changes to rows run in a JobTransaction, mostly through change, which commits when its
 * step returns true. The file's dates follow after the commit, since a rollback couldn't bring
 * them back.
 */
#include "mdlLXDBPicInfoData.h"

#include "Dates.h"
#include "Exif.h"
#include "Failure.h"
#include "KanriTables.h"
#include "Options.h"
#include "Paths.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "basFileTime.h"
#include "mdlLXCommon.h"

#include <QFile>

using Columns = QList<std::pair<QString, QVariant>>;

// The row that holds an item: that of the photo, or that of one of its drawings. They are found by their
// order, which is what windows show: older programs have left gaps in the numbers.
struct ItemRow {
    // Drawings count from 1, so the second one has OFFSET 1. With no such drawing the inner SELECT
    // gives NULL, which equals no ID, and the row counts as missing.
    ItemRow(const PhotoItemInfo& info, int id, int drawing)
        : table(info.isDrawingItem() ? "tPicInfoDra" : "tPicInfo"),
          condition(info.isDrawingItem() ? "ID = (SELECT ID FROM tPicInfoDra WHERE PicInfoID = ? "
                                           "ORDER BY ViewNo, ID LIMIT 1 OFFSET ?)"
                                         : "PicInfoID = ?"),
          values(info.isDrawingItem() ? QVariantList{id, drawing - 1} : QVariantList{id}) {}

    QString table;
    QString condition;
    // In the order of the question marks in the condition.
    QVariantList values;
};

static QVariant read(const ProjectDatabase& job, const ItemRow& row, const QString& column) {
    if (!job.IsDatabaseOpen()) return {};
    return job.GetConnection().value(
        QString("SELECT %1 FROM %2 WHERE %3").arg(Database::quoted(column), row.table, row.condition),
        row.values);
}

// False when there is no such row.
static bool write(const Database& database, const ItemRow& row, const Columns& columns) {
    QStringList assignments;
    QVariantList values;
    for (const auto& [column, value] : columns) {
        assignments << Database::quoted(column) + " = ?";
        values << value;
    }
    // The new values come before those of the condition, as SET stands before WHERE: a new date
    // for photo 7 binds the date, then 7. The columns must not be empty, or the statement has no
    // assignment.
    return database.execute(
               QString("UPDATE %1 SET %2 WHERE %3").arg(row.table, assignments.join(u','), row.condition),
               values + row.values) > 0;
}

// One change in a transaction of its own, which ends without a trace unless the step returns true.
template <typename Step>
static bool change(ProjectDatabase& job, Step&& step) {
    JobTransaction transaction(job);
    if (!step(job.RequireConnection())) return false;
    transaction.commit();
    return true;
}

namespace mdlLXDBPicInfoData {

bool ExistsPicInfo(const ProjectDatabase& job, int id) {
    // Asks for the column by which the row is found: it can't be NULL there, so an invalid value
    // means that there is no row.
    return GetColumn(job, id, "PicInfoID").isValid();
}

int GetDraCount(const ProjectDatabase& job, int id) {
    if (!job.IsDatabaseOpen()) return 0;
    return job.GetConnection().number("SELECT count(*) FROM tPicInfoDra WHERE PicInfoID = ?", {id});
}

QString GetItem(const ProjectDatabase& job, int id, PhotoItem item, int drawing) {
    const PhotoItemInfo& info = PhotoItems::info(item);
    if (!*info.noteTable) {
        const QString text = read(job, ItemRow(info, id, drawing), info.column).toString();
        return info.isTick() && text == u"0" ? QString() : text; // media tell by it that there is none
    }
    if (!job.IsDatabaseOpen()) return {};
    // A note of the photo itself is kept under drawing number 0.
    return PhotoNotes::read(job.GetConnection(), info.noteTable, id, info.isDrawingItem() ? drawing : 0);
}

QString GetItemRTF(const ProjectDatabase& job, int id, PhotoItem item, int drawing) {
    const PhotoItemInfo& info = PhotoItems::info(item);
    return *info.rtfColumn ? read(job, ItemRow(info, id, drawing), info.rtfColumn).toString() : QString();
}

bool SetItem(ProjectDatabase& job, int id, PhotoItem item, const QString& text, const QString& rtf,
             int drawing) {
    // Goes its own way because the file's dates must follow. The rich text isn't used there.
    if (item == PhotoItem::ShootDate) return SetShootDate(job, id, text);
    const PhotoItemInfo& info = PhotoItems::info(item);
    const ItemRow row(info, id, drawing);
    return change(job, [&](const Database& database) {
        if (*info.noteTable) {
            // The note lies in another table, so writing it wouldn't show that the photo or
            // drawing is missing. This asks first.
            if (!read(job, row, "PicInfoID").isValid()) return false;
            PhotoNotes::write(database, info.noteTable, id, text, info.isDrawingItem() ? drawing : 0);
            return true;
        }
        Columns columns{{info.column, text}};
        // Both forms go into one UPDATE, so that the rich text can't lag behind the plain one.
        // Without a given one it is made from the text.
        if (*info.rtfColumn)
            columns << std::pair(info.rtfColumn, rtf.isEmpty() ? mdlLXCommon::MakeRtfText(item, text) : rtf);
        return write(database, row, columns);
    });
}

// SerialNo stands here for the items kept in tPicInfo; the drawing number plays no part for them.
static ItemRow photoRow(int id) {
    return ItemRow(PhotoItems::info(PhotoItem::SerialNo), id, 0);
}

QVariant GetColumn(const ProjectDatabase& job, int id, const QString& column) {
    return read(job, photoRow(id), column);
}

bool SetColumns(ProjectDatabase& job, int id, const Columns& columns, int drawing) {
    const PhotoItem item = drawing ? PhotoItem::DraFileName : PhotoItem::SerialNo;
    const ItemRow row(PhotoItems::info(item), id, drawing);
    return change(job, [&](const Database& database) { return write(database, row, columns); });
}

bool SetKanriTable(ProjectDatabase& job, int id, const KanriTable& table) {
    return change(job, [&](const Database& database) {
        const int tableId = read(job, photoRow(id), "ManagedTableID").toInt();
        // A number whose table is gone is treated like none: a new table is added and the photo
        // pointed to it. If the photo doesn't exist, write gives false and the added table is
        // undone with the transaction. Otherwise the old table is filled anew under its number.
        if (tableId == 0 || !KanriTables::read(database, {tableId}).contains(tableId))
            return write(database, photoRow(id), {{"ManagedTableID", KanriTables::add(database, table)}});
        KanriTables::writeFonts(database, tableId, table);
        KanriTables::writeRows(database, tableId, table.KanriRows);
        return true;
    });
}

// --- the shooting date -----------------------------------------------------------------------------------

static QDateTime onDay(const QDateTime& time, const QDate& day) {
    // Moves the day and keeps the time: 14:20 stays 14:20. An invalid time, such as a creation
    // time that isn't known, stays invalid.
    return time.isValid() ? QDateTime(day, time.time()) : time;
}

void BringFileDateAlong(const ProjectDatabase& job, const QString& file, const QString& date) {
    const QDate day = QDate::fromString(Dates::hyphenated(date), Qt::ISODate);
    const auto path = Paths::childFile(job.GetPicFolder(), file);
    if (!day.isValid() || !path || !QFile::exists(*path)) return;
    mdlLXCommon::RequireInJob(*path);

    // Read first: changing the shooting data would count as a change of the file.
    const auto times = basFileTime::GetFileTimes(*path);
    const int standard = job.GetStandardSettings().Photo;
    if (standard >= 1 && standard <= 8 && Options::value(Option::CorrespondExifDate))
        Exif::writeDates(*path, {day.startOfDay(), day.startOfDay(), day.startOfDay()});
    // Comes after the Exif data, because writing those changes the file's times. The times read
    // before are set with the new day.
    if (times && Options::value(Option::CorrespondFileDate))
        basFileTime::SetFileTimes(*path, {onDay(times->Creation, day), onDay(times->LastAccess, day),
                                          onDay(times->LastWrite, day)});
}

bool SetShootDate(ProjectDatabase& job, int id, const QString& date) {
    return change(job, [&](const Database& database) {
        if (!write(database, photoRow(id), {{"ShootDate", date}})) return false;
        // The file name is read when the step runs, so it is the one the row holds by then. A
        // failure with the file is swallowed, as the date in the row is already committed.
        job.OnCommit([&job, id, date] {
            attempt([&] { BringFileDateAlong(job, GetColumn(job, id, "PicFileName").toString(), date); });
        });
        return true;
    });
}

void TurnPhotos(ProjectDatabase& job, const QList<int>& ids, int quarterTurns) {
    JobTransaction transaction(job);
    // Adding happens in SQL, and "& 3" keeps the result from 0 to 3: 3 + 1 gives 0, and 0 - 1
    // gives 3. NULL counts as unturned. The picture file isn't touched, and an ID without a row
    // changes nothing.
    for (const int id : ids)
        job.RequireConnection().execute(
            "UPDATE tPicInfo SET PicFileRotate = (ifnull(PicFileRotate, 0) + ?) & 3 WHERE PicInfoID = ?",
            {quarterTurns, id});
    transaction.commit();
}

} // namespace mdlLXDBPicInfoData
