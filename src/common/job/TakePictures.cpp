#include "TakePictures.h"

#include "FreeFileNumbers.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"

#include <optional>
#include <utility>

namespace {

// The rows that name a kind of file, and where these lie.
struct Pictures {
    const char* table;
    const char* key;
    const char* column;
    const char* folder;
    char letter;
};
constexpr Pictures pictures[] = {
    {"tPicInfo", "PicInfoID", "PicFileName", "PIC", 'P'},
    {"tPicInfo", "PicInfoID", "FigFileName", "FIG", 'F'},
    {"tPicInfoDra", "ID", "DraFileName", "DRA", 'D'},
};

QString missingText(const QString& name) {
    return QString("ファイル '%1' をコピーできませんでした。").arg(name);
}

} // namespace

// Gives the rows the names that files have in a job, and lists what is to be copied.
static QList<NewPhotos::Files> rename(ProjectDatabase& job, const QString& otherFolder, const Pictures& kind,
                                      int firstPhoto, QStringList& missing) {
    const Database& database = job.RequireConnection();
    const QString folder = job.GetPhotoFolder() + u'/' + kind.folder;
    FreeFileNumbers numbers(folder, QLatin1Char(kind.letter));
    numbers.takeNamed(database, kind.table, kind.column, firstPhoto);
    QList<std::pair<int, QString>> rows;
    for (Query row(database,
                   QString("SELECT %1, %2 FROM %3 WHERE %2 <> '' AND PicInfoID >= ? ORDER BY %1")
                       .arg(kind.key, kind.column, kind.table),
                   {firstPhoto});
         row.next();)
        rows << std::pair(row.number(0), row.text(1));

    QList<NewPhotos::Files> files;
    for (const auto& row : std::as_const(rows)) {
        const int id = row.first;
        const QString& name = row.second;
        const bool isPhoto = kind.letter == 'P';
        if (isPhoto) numbers.startAt(id); // photos have the number of their row
        const QString extension = kind.letter == 'D' ? basFileIO::GetExtension(name) : QString("JPG");
        const QString newPath = numbers.nextPath(extension);
        database.execute(QString("UPDATE %1 SET %2 = ? WHERE %3 = ?").arg(kind.table, kind.column, kind.key),
                         {basFileIO::GetFileName(newPath), id});
        const auto source = Paths::childFile(otherFolder + "/PHOTO/" + kind.folder, name);
        const bool isFound = source && attempt([&] {
                                 files << NewPhotos::Files{mdlLXCommon::FamilyCopies(*source, newPath), name};
                             });
        if (!isFound) missing << missingText(name);
    }
    return files;
}

QStringList TakePictures(ProjectDatabase& job, const QString& otherFolder, Progress& progress,
                         int firstPhoto) {
    QStringList missing;
    QList<NewPhotos::Files> files;
    for (const Pictures& kind : pictures)
        files << rename(job, otherFolder, kind, firstPhoto, missing);
    std::optional<Failure> full;
    const auto arrived = [&](qsizetype index, const std::optional<Failure>& failure) {
        if (failure && failure->number() == Failure::DiskFull) full = failure;
        if (failure) missing << missingText(files[index].what);
        return !full;
    };
    const bool isWhole = NewPhotos::copyFiles(job, files, progress, arrived);
    if (full) throw *full;
    if (!isWhole) throw Failure(Failure::DialogCancelled);
    return missing;
}
