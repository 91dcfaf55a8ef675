// Words for items of photos, for whoever would type the same again and again: the user picks them from the
// list of the item, or picks one of the job's survey points as the place. Where they go, he has chosen, too.
#pragma once

#include "PhotoItems.h"

#include <optional>

class ProjectDatabase;
class QWidget;
class TextBox;

namespace WordPicker {

// The window for survey points: a short list, or the one in which they are edited.
enum class Points { InShortList, InEditor };

// For an item that has a list. Nothing when the user gave up.
std::optional<QString> pick(ProjectDatabase& job, PhotoItem item, const QString& present, QWidget* owner,
                            Points points = Points::InEditor);

// In place of the text, as its next line, or at the cursor. The user can undo it.
void insert(TextBox& box, PhotoItem item, const QString& word);
// The same for a cell of a list, where nobody has set a cursor: the word goes to the end.
void append(TextBox& box, PhotoItem item, const QString& word);

} // namespace WordPicker
