// What the user enters for an item of a photo: made to conform to the job's standard, then saved.
#pragma once

#include "PhotoItems.h"

class ProjectDatabase;

namespace PhotoInput {

// Dates in any form that Dates reads become yyyymmdd, names of files get their extension, flags "1" or
// nothing.
QString convert(const ProjectDatabase& job, PhotoItem item, const QString& text);

// The text comes back as it is stored. False when that is what was stored before, or when saving failed
// (which the user has then been told). Without rich text the stored one keeps its font.
bool save(ProjectDatabase& job, int photo, PhotoItem item, QString& text, const QString& rtf = {});

} // namespace PhotoInput
