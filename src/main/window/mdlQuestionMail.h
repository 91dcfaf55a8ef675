// The inquiry to the maker's support: a mail that already tells the program's version and the system.
#pragma once

#include <QString>

class QWidget;

namespace mdlQuestionMail {

QString GetOSName();
// The mail's text, to be filled in by the user.
QString GetBody();
void SendQuestionMail(QWidget* owner);

} // namespace mdlQuestionMail
