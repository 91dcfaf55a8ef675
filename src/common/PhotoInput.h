// What the user enters for an item of a photo: made to conform to the job's standard, then saved.
#pragma once

#include "PhotoItems.h"

class ProjectDatabase;

namespace PhotoInput {

// Dates in any form that Dates reads become yyyymmdd, names of files get their extension, flags "1" or
// nothing.
QString convert(const ProjectDatabase& job, PhotoItem item, const QString& text);

enum class Saved { Unchanged, Changed, Gone }; // there is no such photo any more

// The text comes back as it is stored. Without rich text the stored one keeps its font. Throws.
Saved save(ProjectDatabase& job, int photo, PhotoItem item, QString& text, const QString& rtf = {});

} // namespace PhotoInput
