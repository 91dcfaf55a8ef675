// What the user enters for an item of a photo: made to conform to the job's standard, then saved.
#pragma once

#include "PhotoItems.h"
#include "mdlStringConv.h"

namespace PhotoInput {

// Names of files become upper case, flags "1" or nothing: none of this counts as a change.
ConvertedText convert(const ProjectDatabase& job, PhotoItem item, const QString& text);

enum Outcome {
    Unchanged,
    Changed,
    Gone,   // there is no such photo any more
    NoDate, // the text is none: the old date stays
};
struct Saved {
    Outcome outcome;
    QString text;        // as it is stored now
    TextChanges changes; // that made it conform
};

// As the cells of the photo list do: the name of a photo's file gets its extension, a date is taken in any
// form that Dates reads, day and month alone in the year of the old one. Without rich text the stored one
// keeps its font. Throws.
Saved save(ProjectDatabase& job, int photo, PhotoItem item, const QString& text, const QString& rtf = {});

} // namespace PhotoInput
