// Reads whole photo records: one query for each table, however many photos there are.
#include "Dates.h"
#include "JobFolders.h"
#include "JsonList.h"
#include "KanriTables.h"
#include "PhotoColumns.h"
#include "PhotoNotes.h"
#include "ProjectDatabase.h"
#include "mdlLXDBPicInfoData.h"

#include <QHash>

#include <algorithm>

namespace {

// Fills a list of records table by table. The constructor gives each id its place in the list and
// chooses the condition that all queries share; nextPhoto leads each row to its record. An object
// serves for one read, which moves the list out.
class PicInfoReader {
public:
    PicInfoReader(const ProjectDatabase& job, const QList<int>& ids)
        : m_job(job), m_database(job.RequireConnection()), m_photos(ids.size()) {
        // Places are counted by distinct ids. For 5, 7, 5, 9 the ids 5, 7 and 9 get places 0, 1
        // and 2, and the fourth record stays empty with picid 0.
        m_places.reserve(ids.size());
        for (const int id : ids)
            if (!m_places.contains(id)) m_places.insert(id, m_places.size());
        // The numbers of many photos mostly follow one another: a range is read faster than each by itself.
        const auto [first, last] = std::minmax_element(ids.begin(), ids.end());
        // The range is taken while it spans less than twice the number of ids: 10, 11, 14 span 4,
        // which is below 6, but 10 and 20 span 10, which isn't below 4. The difference is formed
        // in 64 bits so that it can't overflow.
        if (!ids.isEmpty() && qint64(*last) - *first < 2 * ids.size()) {
            m_condition = "BETWEEN ? AND ?";
            m_wanted = {*first, *last};
        } else {
            // All ids go in as one bound JSON text, so their number doesn't run into the limit on
            // bound parameters. An empty list comes here, too.
            m_wanted = {jsonOf(ids)};
        }
    }

    // One record for each id; that of a photo that doesn't exist has the picid 0.
    QList<PicInfo3> read() {
        // Held over all the queries, so that notes and drawings fit the photo rows even if the job
        // is written to meanwhile.
        const Snapshot state(m_database);
        // Must come before readManagementValues, which looks for tables by the KanriGridID that is
        // filled here.
        readPhotos();
        for (const PhotoColumns::Note& note : PhotoColumns::notes)
            readNotes(note);
        readDrawings();
        readManagementValues();
        return std::move(m_photos);
    }

private:
    // The rows that belong to the photos, and some between them.
    Query rows(const QString& columns, const char* table, const char* order = "") const {
        // The id is always column 0, where nextPhoto looks for it; the columns asked for begin at
        // 1.
        return Query(m_database,
                     QString("SELECT PicInfoID, %1 FROM %2 WHERE PicInfoID %3 %4")
                         .arg(columns, table, m_condition, order),
                     m_wanted);
    }

    // Goes on to the next row of a wanted photo; null at the end.
    PicInfo3* nextPhoto(Query& row) {
        // Passes over rows that a range brought in unasked, such as 12 and 13 between 11 and 14.
        // The pointer stays good because the list isn't resized while reading.
        while (row.next())
            if (const auto place = m_places.constFind(row.number(0)); place != m_places.constEnd())
                return &m_photos[*place];
        return nullptr;
    }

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
        // Starts at an empty record, so that the first row, too, has a previous value to hand to
        // row.text.
        const PicInfo3* last = &none;
        QHash<int, int> levels; // of folders
        while (PicInfo3* next = nextPhoto(row)) {
            PicInfo3& photo = *next;
            int column = 1;
            for (const auto& field : PhotoColumns::numbers) {
                // NULL keeps the member's initial value, which isn't 0 everywhere: the print flags
                // of PicInfo3 start at 1.
                if (!row.isNull(column)) photo.*field.member = row.number(column);
                ++column;
            }
            // Numbers first, then texts, counted on by one variable: the order must be that in
            // which the column list was built above.
            for (const auto& field : PhotoColumns::texts)
                photo.*field.member = row.text(column++, last->*field.member);
            photo.ShootDate = Dates::withoutHyphens(photo.ShootDate);
            photo.PicFullFileName = fullName(picFolder, photo.PicFileName);
            photo.FigFullFileName = fullName(figFolder, photo.FigFileName);
            // Looked up once for each folder, since many photos may lie in the same one.
            if (!levels.contains(photo.FolderID2))
                levels[photo.FolderID2] = JobFolders::GetFolderLevel(m_database, photo.FolderID2);
            photo.FolderLevel = levels[photo.FolderID2];
            last = &photo;
        }
    }

    // A job from elsewhere may hold a name that leads out of its folder.
    static QString fullName(const QString& folder, const QString& name) {
        // Either kind of slash makes the full name empty, and the photo then looks as if it had no
        // such file. The stored name itself stays in the record.
        const bool isBare = !name.isEmpty() && !name.contains(u'/') && !name.contains(u'\\');
        return isBare ? folder + name : QString();
    }

    void readNotes(const PhotoColumns::Note& note) {
        // Lines are appended as they arrive, so this order is the order of the text; it matches
        // that of PhotoNotes::read.
        Query row = rows("Note", note.table, "ORDER BY PicInfoID, ViewNo, ID");
        QString last;
        while (PicInfo3* photo = nextPhoto(row))
            PhotoNotes::addLine(photo->*note.member, last = row.text(1, last));
    }

    void readDrawings() {
        const QString folder = m_job.GetDraFolder() + u'/';
        // The order decides the number of a drawing, as only its place in the list is kept, not
        // its ViewNo.
        Query row = rows("DraFileName, DraFileNameJP, DraFileTitle, DraFileTitleRTF, DraFileMIME, "
                         "DraFilePrint1, DraFilePrint2, DraFilePrint3",
                         "tPicInfoDra", "ORDER BY PicInfoID, ViewNo, ID");
        while (PicInfo3* photo = nextPhoto(row)) {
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
            photo->DraFiles << std::move(drawing);
        }

        // Read after the drawings, because each line is added to an entry that must be in the list
        // already.
        Query note = rows("DraViewNo, Note", "tPicInfoDraNote", "ORDER BY PicInfoID, DraViewNo, ViewNo, ID");
        while (PicInfo3* photo = nextPhoto(note)) {
            QList<PicInfo3Dra>& drawings = photo->DraFiles;
            // Drawings count from 1 and the list from 0: a note of drawing 2 goes to index 1.
            // Lines whose number fits no drawing are left out.
            const int index = note.number(1) - 1;
            if (index >= 0 && index < drawings.size())
                PhotoNotes::addLine(drawings[index].DraFileNote, note.text(2));
        }
    }

    void readManagementValues() {
        QList<int> ids;
        for (const PicInfo3& photo : m_photos)
            if (photo.KanriGridID != 0) ids << photo.KanriGridID;
        const QHash<int, KanriTable> tables = KanriTables::read(m_database, ids);
        const KanriTable none = KanriTables::empty();
        for (PicInfo3& photo : m_photos) {
            const auto table = tables.constFind(photo.KanriGridID);
            // Assigns only the base part with rows and fonts; the rest of the photo stays. Photos
            // without a table get the empty one.
            static_cast<KanriTable&>(photo) = table == tables.constEnd() ? none : *table;
        }
    }

    const ProjectDatabase& m_job;
    const Database& m_database;
    QList<PicInfo3> m_photos;
    QHash<int, int> m_places; // of the photos in the list, by id
    // This form has one placeholder, the range has two; m_wanted must hold as many values.
    QString m_condition = "IN (SELECT value FROM json_each(?))";
    QVariantList m_wanted;
};

} // namespace

QList<PicInfo3> mdlLXDBPicInfoData::GetPicInfos(const ProjectDatabase& job, const QList<int>& ids) {
    QList<PicInfo3> photos = PicInfoReader(job, ids).read();
    // The list can be shorter than the ids, so callers must go by picid, not by position.
    photos.removeIf([](const PicInfo3& photo) { return photo.picid == 0; });
    return photos;
}

PicInfo3 mdlLXDBPicInfoData::GetPicInfo(const ProjectDatabase& job, int id) {
    // The reader makes one record for the one id, so constFirst has something to return. A closed
    // database gives the same empty record as an unknown id.
    return job.IsDatabaseOpen() ? PicInfoReader(job, {id}).read().constFirst() : PicInfo3();
}
