/*
 * Turns a record of a photo management file into the PicInfo3 that jobs and the viewer work with.
 * Plain texts are copied by column name, then notes and drawings are gathered from the child
 * records, and last the file names get the folder they have on the disc. The importer of building
 * works uses the same column lookup for its text files.
 */
#include "DeliveredPhoto.h"

#include "PhotoColumns.h"
#include "PhotoNotes.h"
#include "Text.h"
#include "basFileIO.h"

#include <unordered_map>

QString PicInfo3::*DeliveredPhoto::memberOf(std::string_view column) {
    // Built at the first call and kept from then on. The keys are views, so the column names in
    // PhotoColumns::texts must live as long as the map.
    static const auto members = [] {
        std::unordered_map<std::string_view, QString PicInfo3::*> map;
        for (const auto& field : PhotoColumns::texts)
            map[field.column] = field.member;
        return map;
    }();
    const auto found = members.find(column);
    return found == members.end() ? nullptr : found->second;
}

static QString notesOf(const DocumentRecord& record, const char* table) {
    QString notes;
    if (const auto rows = record.records.find(table); rows != record.records.end())
        for (const DocumentRecord& row : rows->second)
            PhotoNotes::addLine(notes, row.text("Note"));
    return notes;
}

static PicInfo3Dra drawingOf(const DocumentRecord& record) {
    PicInfo3Dra drawing;
    drawing.DraFileName = basFileIO::GetFileName(record.text("DraFileName").trimmed());
    drawing.DraFileNameJP = record.text("DraFileNameJP");
    drawing.DraFileTitle = record.text("DraFileTitle");
    drawing.DraFileMIME = record.text("DraFileMIME");
    drawing.DraFileNote = notesOf(record, "tPicInfoDraNote");
    drawing.DraFilePrint1 = drawing.DraFilePrint2 = drawing.DraFilePrint3 = 1;
    // A text of "DRA/D1.JPG" is cut to "D1.JPG" above and gets its folder back here. Without a
    // name the full name stays empty, instead of naming the bare folder.
    if (!drawing.DraFileName.isEmpty()) drawing.DraFullFileName = "DRA/" + drawing.DraFileName;
    return drawing;
}

PicInfo3 DeliveredPhoto::ofDocument(const DocumentRecord& record) {
    PicInfo3 photo;
    // Columns that have no member are passed over. This comes first, as the last steps rework
    // PicFileName and MediaNo in place.
    for (const auto& [column, text] : record.texts)
        if (const auto member = memberOf(column)) photo.*member = text;
    for (const PhotoColumns::Note& note : PhotoColumns::notes)
        photo.*note.member = notesOf(record, note.table);
    if (const auto rows = record.records.find("tPicInfoDra"); rows != record.records.end())
        for (const DocumentRecord& row : rows->second) // the oldest files may name only a type
            if (row.has("DraFileName") || row.has("DraFileTitle") || !row.records.empty())
                photo.DraFiles << drawingOf(row);
    // They had one note for all drawings.
    if (const QString note = notesOf(record, "tPicInfoDraNote"); !note.isEmpty() && !photo.DraFiles.isEmpty())
        photo.DraFiles.first().DraFileNote = note;
    photo.PicFileName = basFileIO::GetFileName(photo.PicFileName.trimmed()); // some name its folder, too
    // A number in wide digits, such as "１", becomes "1".
    photo.MediaNo = Text::toNarrow(photo.MediaNo);
    if (!photo.PicFileName.isEmpty()) photo.PicFullFileName = "PIC/" + photo.PicFileName;
    return photo;
}

QStringList DeliveredPhoto::foldersOf(const PicInfo3& photo) {
    // An empty level keeps its place, so index 0 is Folder1 even when the photo starts at a deeper
    // one.
    return {photo.Folder1, photo.Folder2, photo.Folder3, photo.Folder4, photo.Folder5,
            photo.Folder6, photo.Folder7, photo.Folder8, photo.Folder9, photo.Folder10};
}
