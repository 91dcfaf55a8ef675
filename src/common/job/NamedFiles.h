// The files that the rows of a job name: photos, drawings and figures, each kind in a folder of its own below
// PHOTO. By them a job shows what its folders have lost, and which files belong to nothing any more.
#pragma once

#include <QHash>
#include <QString>

class Database;

namespace NamedFiles {

struct Kind {
    const char* folder;
    char letter; // with which the names begin that the programs give
    const char* table;
    const char* key;
    const char* column;
};
inline constexpr Kind kinds[] = {
    {"PIC", 'P', "tPicInfo", "PicInfoID", "PicFileName"},
    {"DRA", 'D', "tPicInfoDra", "ID", "DraFileName"},
    {"FIG", 'F', "tPicInfo", "PicInfoID", "FigFileName"},
};

// Below the job's folder, in small letters: one file has one name, however the data spell it. Each with the
// photo to which it belongs, by the name under which that was taken in: numbers are used again.
QHash<QString, QString> of(const Database& job);
QHash<QString, QString> of(const QString& databaseFile);

// Whether a row names the file at that path.
bool has(const Database& job, const QString& path);

// Which of these files of a job belong to other photos by the new database than by the old one. None when
// that can't be told.
QStringList changedHands(const QStringList& files, const QString& oldDatabase, const QString& newDatabase);

} // namespace NamedFiles
