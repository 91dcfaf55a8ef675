// Texts of paths, folders, drives and sizes. Either separator splits a path. Nothing here throws or shows a
// message.
//
// A native absolute path stands for one with a drive letter: its drive is the mount that it lies on.
#pragma once

#include "Drives.h"

#include <QStringList>

#include <optional>

namespace basFileIO {

// --- texts, without a look at the disk ------------------------------------------------------------------

QString GetParentPath(const QString& path);   // the whole text when it has no separator
QString GetFileName(const QString& path);     // the same
QString GetFileBaseName(const QString& path); // the name up to its last point
QString GetExtension(const QString& path);    // the name after its last point; without one the whole name
QString RemoveExtension(const QString& path); // the path up to the first point of its name
QString AddBackslash(const QString& path);    // with a separator at its end, unless it is empty
QString RemoveBackslash(const QString& path); // without separators at its end
QString RemoveQuotes(const QString& text);

qint64 RoundUpToUnit(qint64 size, qint64 unit);
// 0 for a character that file names can't have on the systems that the data goes to, else the character.
int FilterFileNameChar(int character, bool strict);

// --- texts for the user -----------------------------------------------------------------------------------

enum class SizeForm { Main, Viewer };
QString FormatFileSize(qint64 bytes, SizeForm form = SizeForm::Main); // 1.46 KB
QString FormatFileSizeKB(qint64 bytes);                               // 1,465 KB
QString GetFileTypeName(const QString& path);
QString GetTypeNameByExtension(const QString& extension);
QString GetDriveKindName(const QString& path);

// --- folders and drives -----------------------------------------------------------------------------------

// Makes every missing folder of an absolute path. True when they are all there in the end.
bool CreateFolderPath(const QString& path);
bool IsFolderWritable(const QString& path);
QString GetRelativePath(const QString& fromFolder, const QString& toFile);

QString GetPathRoot(const QString& path); // empty for a relative path
bool IsRootPath(const QString& path);

using DriveKind = Drives::Kind;
using enum Drives::Kind;
int GetDriveKind(const QString& path);
// Whether the drive of that path answers, whatever there is of the path: ask it before anything else about a
// path that the program remembers. A server that is down is waited for three seconds. Until it answers that
// question, no other is put to it, unless the user wants something there now.
bool AnswersInTime(const QString& path, bool isWanted = false);
bool IsDriveReady(const QString& path);
qint64 GetSectorSize(const QString& path); // the unit in which the drive gives out space
qint64 GetFreeDiskSpace(const QString& path);
std::optional<qint64> GetAvailableDiskSpace(const QString& path); // for the current user
std::optional<qint64> GetTotalDiskSpace(const QString& path);

} // namespace basFileIO
