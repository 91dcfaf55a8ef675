// Whoever has touched nothing for a while still sees the texts of then. What is typed last holds; who types
// it is told here which words of a colleague it has replaced.
#pragma once

#include "PhotoItems.h"

class ProjectDatabase;

namespace ReplacedWords {

// The text that the user saw, the one that his takes the place of, and his own; told once that is committed.
// Only a line that he hasn't seen, and hasn't typed either, is a colleague's.
void tell(ProjectDatabase& job, const QString& seen, const QString& replaced, const QString& typed);

// As mdlLXDBPicInfoData::SetItem, for what he typed over the text that he saw.
bool setItem(ProjectDatabase& job, int photo, PhotoItem item, const QString& seen, const QString& typed,
             const QString& rtf = {}, int drawing = 1);

} // namespace ReplacedWords
