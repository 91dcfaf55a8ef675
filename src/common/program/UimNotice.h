// With the input method uim no Japanese can be typed on Debian 12. On Debian 13 a text that isn't confirmed
// yet is lost, or comes to the field in which the user types next: uim's side of Qt can't be told to confirm
// it.
#pragma once

class QWidget;

namespace UimNotice {

// Where uim is in use: once, before the user types.
void tell(QWidget* owner);

} // namespace UimNotice
