// The jobs and folders that were used last, nine of each, newest first. Those whose drive or server is away
// stay: ask basFileIO::AnswersInTime before anything else.
#pragma once

#include <QStringList>

namespace mdlRecent {

QStringList GetRecentFiles();
QStringList GetRecentFolders();
void AddRecentFile(const QString& path);
void AddRecentFolder(const QString& path);
void SaveRecentFiles(const QStringList& paths);
void ClearRecentFiles();
void ClearRecentFolders();

} // namespace mdlRecent
