// Photos as a mail, with what their records tell.
#pragma once

#include "OutgoingMail.h"

#include <QList>

class ProjectDatabase;

namespace mdlSendMail {

// To the orderer's person in charge, unless the user doesn't want that. Throws.
OutgoingMail ComposePhotoMail(const ProjectDatabase& job, const QList<int>& photos);
// Hands it to the user's mail program, after a question when the files are large. Throws.
void SendPhotoMail(const ProjectDatabase& job, const QList<int>& photos, QWidget* owner);

} // namespace mdlSendMail
