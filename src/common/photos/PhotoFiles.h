// The files of a photo that is in the job already: its picture, its small figure and its drawings. Whatever
// brings one in (a dialog, the clipboard, a scanner, the picture editor) ends here. Rows and files change
// together or not at all.
#pragma once

#include "mdlStringConv.h"

#include <QString>

#include <optional>

class ProjectDatabase;

namespace PhotoFiles {

enum class Part { Photo, Figure, Drawing };

struct Place {
    int photo = 0;
    Part part = Part::Photo;
    int drawing = 0; // from 1; one more than there are stands for a new one
};

// The file that is there now; empty without one.
QString pathOf(const ProjectDatabase& job, const Place& place);

// How a part keeps a file.
enum class Form {
    Unsupported, // not at all: no whole picture, or a format that isn't taken
    Jpeg,
    TiffG4,
    JpegOrTiff, // black and white: the user decides
    Unchanged,  // a document that only other programs show
};
Form formFor(const QString& file, Part part);

struct Incoming {
    QString file;
    Form form = Form::Jpeg; // one of the three that say what to do
    bool hasTitle = true;   // a new drawing is named after its file
    bool isEdited = false;  // the old picture, changed: the photo keeps what it knows of its origin
    // Of the picture that was edited: it must still be there. Its time may be another, when its date was
    // corrected.
    std::optional<qint64> editedSize = {};
};

// Puts the file in the place of the one that is there, or adds it. Returns what made the title of a new
// drawing conform. All throw.
TextChanges store(ProjectDatabase& job, const Place& place, const Incoming& incoming);
// Deletes the figure or a drawing. The other drawings keep their notes, their place in albums, and the
// choice to be printed as the figure.
void remove(ProjectDatabase& job, const Place& place, bool toRecycleBin);

} // namespace PhotoFiles
