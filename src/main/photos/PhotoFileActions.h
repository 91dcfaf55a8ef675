// What changes the files of one photo, for windows: it tells the job's other windows, and the user when it
// fails.
#pragma once

#include "PhotoFiles.h"

class JobSession;
class QWidget;

namespace PhotoFileActions {

bool store(JobSession& session, const PhotoFiles::Place& place, const PhotoFiles::Incoming& incoming,
           QWidget* owner);
bool remove(JobSession& session, const PhotoFiles::Place& place, bool toRecycleBin);

// Whether the picture editor can work on the file.
bool canEdit(const QString& file);
// Opens it there, and stores what the user has saved.
void edit(JobSession& session, const PhotoFiles::Place& place, QWidget* owner);

} // namespace PhotoFileActions
