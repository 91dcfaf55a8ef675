// Writes into the fields of a window as its user does: key by key, and Tab.
#pragma once

#include <QString>

#include <functional>

class QWidget;

namespace FieldWalk {

// Opens the window, hands it to the user, and comes back when he is done with it.
using User = std::function<void(QWidget&)>;
using Visit = std::function<void(const User&)>;

// What a window still shows of it when it was closed by its OK and is opened again.
enum class Keeps { All, Some, Nothing };

// Goes through all fields of a window, cells and those on other tabs included; none is named anywhere. A line
// for each
// - that doesn't show what was typed, though it takes the same text when it is pasted,
// - that adds to the selected text what is pasted by the right mouse button,
// - that doesn't take what is typed while its calendar or list is open,
// - from which Tab leads elsewhere then,
// - whose text is gone when the window is opened again.
// Where a field refuses a text, that is typed, too, and at once something else happens: a menu, a right
// click, another tab, the end of the window. The program must go on.
//
// QT_LOGGING_RULES=fields.debug=true tells each step: the last one before a crash.
QString faults(const Visit& visit, Keeps keeps = Keeps::All);

// The same for a page of a wizard, which stays open, with the texts that were there.
QString faultsOfPage(QWidget& window);

} // namespace FieldWalk
