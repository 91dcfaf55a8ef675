// The small marks of photos: what the lists draw on their pictures, and what the pop-up explains.
#pragma once

#include <QList>
#include <QPixmap>

struct PicFile;

namespace PhotoMarks {

enum Mark { Representative, Submitted, HasDrawing, Linked, HasFinding, Checked, Failed };

QPixmap picture(Mark mark);
QString meaning(Mark mark);
QList<QPixmap> of(const PicFile& photo);
QString checkText(const PicFile& photo); // what an inspector has marked, behind the file's name

} // namespace PhotoMarks
