// Reads whole photo records: one query for each table, however many photos there are.
#include "Failure.h"
#include "PhotoColumns.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "mdlFontSetting.h"
#include "mdlLXDBPicInfoData.h"

#include <QHash>

namespace {

// Good for a single read: that moves the records out and replaces the ids on the way. The
// constructor gives each id a place in the list, and all queries put their rows there.
class PicInfoReader {
public:
    PicInfoReader(const ProjectDatabase& job, const QList<int>& ids)
        : m_job(job), m_database(job.RequireConnection()), m_photos(ids.size()) {
        QStringList numbers;
        numbers.reserve(ids.size());
        m_places.reserve(ids.size());
        for (const int id : ids) {
            // A repeated id keeps its first place, and the record at the end of the list stays
            // empty: 7, 4, 7 makes three records, with 7 at place 0 and 4 at place 1.
            if (m_places.contains(id)) continue;
            m_places.insert(id, m_places.size());
            numbers << QString::number(id);
        }
        // A JSON array, so that any number of ids fits into one bound parameter.
        m_ids = u'[' + numbers.join(u',') + u']';
    }

    // One record for each id; that of a photo that doesn't exist has the picid 0.
    QList<PicInfo3> read() {
        // The photos must come first, as they bring the KanriGridID that the management values
        // need. Those come last because they replace m_ids, by which the other queries find their
        // rows.
        readPhotos();
        for (const PhotoColumns::Note& note : PhotoColumns::copiedNotes)
            readNotes(note);
        readNotes(PhotoColumns::folderNote);
        readDrawings();
        readManagementValues();
        return std::move(m_photos);
    }

private:
    // The rows that belong to the photos.
    Query rows(const QString& columns, const char* table, const char* order = "",
               const char* key = "PicInfoID") const {
        return Query(m_database,
                     QString("SELECT %1 FROM %2 WHERE %3 IN (SELECT value FROM json_each(?)) %4")
                         .arg(columns, table, key, order),
                     {m_ids});
    }

    // The query must have the photo's id in column 0. Only ids from m_places are asked for, so the
    // default of value() is not needed.
    PicInfo3& photoOf(const Query& row) { return m_photos[m_places.value(row.number(0))]; }

    void readPhotos() {
        QStringList columns;
        for (const auto& field : PhotoColumns::numbers)
            columns << field.column;
        for (const auto& field : PhotoColumns::texts)
            columns << field.column;
        const QString picFolder = m_job.GetPicFolder() + u'/';
        const QString figFolder = m_job.GetFigFolder() + u'/';

        Query row = rows(columns.join(u','), "tPicInfo");
        const PicInfo3 none;
        // The previous record is offered to Query::text for each text field, beginning with an
        // empty one. The pointer stays valid because the list isn't resized while reading.
        const PicInfo3* last = &none;
        while (row.next()) {
            PicInfo3& photo = photoOf(row);
            int column = 0;
            for (const auto& field : PhotoColumns::numbers) {
                // A NULL leaves the member at its initial value.
                if (!row.isNull(column)) photo.*field.member = row.number(column);
                ++column;
            }
            for (const auto& field : PhotoColumns::texts)
                photo.*field.member = row.text(column++, last->*field.member);
            // These derived values need the texts just read, so they come after both loops.
            photo.ShootDate = withoutHyphens(photo.ShootDate);
            photo.PicFullFileName = fullName(picFolder, photo.PicFileName);
            photo.FigFullFileName = fullName(figFolder, photo.FigFileName);
            last = &photo;
        }
    }

    // 2024-05-17 becomes 20240517. Only the length and the two hyphens are looked at; anything
    // else is returned as it is.
    static QString withoutHyphens(const QString& date) {
        if (date.size() != 10 || date[4] != u'-' || date[7] != u'-') return date;
        return date.first(4) + date.sliced(5, 2) + date.last(2);
    }

    // A job from elsewhere may hold a name that leads out of its folder.
    static QString fullName(const QString& folder, const QString& name) {
        // Both kinds of slash count on every platform. A name that is empty or has one gives an
        // empty path.
        const bool isBare = !name.isEmpty() && !name.contains(u'/') && !name.contains(u'\\');
        return isBare ? folder + name : QString();
    }

    void readNotes(const PhotoColumns::Note& note) {
        // The lines are appended as they come, so this order is the order of the lines in the
        // note.
        Query row = rows("PicInfoID, Note", note.table, "ORDER BY PicInfoID, ViewNo, ID");
        while (row.next())
            PhotoNotes::addLine(photoOf(row).*note.member, row.text(1));
    }

    void readDrawings() {
        const QString folder = m_job.GetDraFolder() + u'/';
        // The order decides the position of each drawing in the list, by which the notes below
        // refer to it.
        Query row = rows("PicInfoID, DraFileName, DraFileNameJP, DraFileTitle, DraFileTitleRTF, DraFileMIME, "
                         "DraFilePrint1, DraFilePrint2, DraFilePrint3",
                         "tPicInfoDra", "ORDER BY PicInfoID, ViewNo, ID");
        while (row.next()) {
            PicInfo3Dra drawing;
            drawing.DraFileName = row.text(1);
            drawing.DraFileNameJP = row.text(2);
            drawing.DraFileTitle = row.text(3);
            drawing.DraFileTitleRTF = row.text(4);
            drawing.DraFileMIME = row.text(5);
            drawing.DraFilePrint1 = row.number(6);
            drawing.DraFilePrint2 = row.number(7);
            drawing.DraFilePrint3 = row.number(8);
            drawing.DraFullFileName = fullName(folder, drawing.DraFileName);
            photoOf(row).DraFiles << std::move(drawing);
        }

        Query note = rows("PicInfoID, DraViewNo, Note", "tPicInfoDraNote",
                          "ORDER BY PicInfoID, DraViewNo, ViewNo, ID");
        while (note.next()) {
            QList<PicInfo3Dra>& drawings = photoOf(note).DraFiles;
            // DraViewNo counts the drawings from 1, so 1 is index 0. A note whose number has no
            // drawing is skipped.
            const int index = note.number(1) - 1;
            if (index >= 0 && index < drawings.size())
                PhotoNotes::addLine(drawings[index].DraFileNote, note.text(2));
        }
    }

    void readManagementValues() {
        // Several photos may share a table, so what is read once goes to each of them. The
        // pointers hold because the list keeps its size.
        QMultiHash<int, PicInfo3*> photosOf;
        QStringList tables;
        // Every photo first gets the fonts of the album, even one without a table; stored fonts
        // replace them further down. A table id that occurs twice does no harm, since IN returns
        // its row once.
        for (PicInfo3& photo : m_photos) {
            for (const PhotoColumns::ColumnFont& font : PhotoColumns::columnFonts)
                photo.*font.member = albumFont(font);
            if (photo.KanriGridID == 0) continue;
            photosOf.insert(photo.KanriGridID, &photo);
            tables << QString::number(photo.KanriGridID);
        }
        if (tables.isEmpty()) return;
        // From here on the helper for queries looks for ids of tables instead of photos, which is
        // why the calls below name another key.
        m_ids = u'[' + tables.join(u',') + u']';

        QStringList columns{"ID"};
        for (const PhotoColumns::ColumnFont& font : PhotoColumns::columnFonts)
            for (const char* part :
                 {"FontName", "FontSize", "Bold", "Italic", "Underline", "Strikethrough", "ForeColor"})
                columns << QString(font.prefix) + part;
        Query table = rows(columns.join(u','), "tPicInfoTable", "", "ID");
        while (table.next()) {
            // Column 0 is the table's ID. Each font takes seven columns, so the second begins at
            // 8; the reading below must keep the order in which the parts were selected.
            int column = 1;
            for (const PhotoColumns::ColumnFont& font : PhotoColumns::columnFonts) {
                CFont stored;
                stored.Name = table.text(column++);
                stored.Size = table.real(column++);
                stored.Bold = table.flag(column++);
                stored.Italic = table.flag(column++);
                stored.Underline = table.flag(column++);
                stored.Strikethrough = table.flag(column++);
                stored.Color = unsigned(table.number(column++));
                for (auto [photo, end] = photosOf.equal_range(table.number(0)); photo != end; ++photo)
                    (*photo)->*font.member = stored;
            }
        }

        // Ordered by ID, like ManagementValues::read, so the rows come in the same sequence here
        // and there.
        Query row = rows("KanriID, Komoku, Sekkei, Jissoku", "tPicInfoTableRow", "ORDER BY ID", "KanriID");
        while (row.next())
            for (auto [photo, end] = photosOf.equal_range(row.number(0)); photo != end; ++photo)
                (*photo)->KanriRows << PicInfo3KanriRow{row.text(1), row.text(2), row.text(3)};
    }

    // Looks up each album item once and remembers it, with a default font when there is none. The
    // reference points into the hash, where a later insertion may move it, so the caller copies
    // the font at once.
    const CFont& albumFont(const PhotoColumns::ColumnFont& font) {
        auto found = m_albumFonts.constFind(font.albumItem);
        if (found == m_albumFonts.constEnd())
            found = m_albumFonts.insert(
                font.albumItem, mdlFontSetting::GetAlbumItemFont(font.albumItem, false).value_or(CFont()));
        return *found;
    }

    const ProjectDatabase& m_job;
    const Database& m_database;
    QList<PicInfo3> m_photos;
    QHash<int, int> m_places; // of the photos in the list, by id
    // The ids that rows() looks for, as a JSON array: those of the photos, later those of the
    // tables.
    QString m_ids;
    QHash<int, CFont> m_albumFonts;
};

} // namespace

// Keeps the order of the ids. Records with picid 0 drop out, both for photos that don't exist and
// for repeated ids, so the result can be shorter than the list asked for.
QList<PicInfo3> mdlLXDBPicInfoData::GetPicInfos(const ProjectDatabase& job, const QList<int>& ids) {
    QList<PicInfo3> photos = PicInfoReader(job, ids).read();
    photos.removeIf([](const PicInfo3& photo) { return photo.picid == 0; });
    return photos;
}

// One id always makes one record, so there is a first one to take. A failure gives an empty
// record, which looks the same as a photo that doesn't exist: picid 0.
PicInfo3 mdlLXDBPicInfoData::GetPicInfo(const ProjectDatabase& job, int id) {
    return attemptOr(PicInfo3(), [&] { return PicInfoReader(job, {id}).read().constFirst(); });
}
