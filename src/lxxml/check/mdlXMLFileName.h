// The names that the standards give to delivered files. Letter case and width count.
#pragma once

#include <QString>

namespace mdlXMLFileName {

bool IsPhotoFileName(const QString& name);            // P0000001.JPG
bool IsRefDrawingFileName(const QString& name);       // D0000001.JPG or .TIF
bool IsRefDrawingFileNameAnyExt(const QString& name); // D0000001 with any extension
// Of any wording, so many bytes in Shift_JIS.
bool IsPhotoFileName80(const QString& name);
bool IsPhotoFileName254(const QString& name);
bool IsRefDrawingFileName254(const QString& name);

} // namespace mdlXMLFileName
