/*
 * Gathers the files that the rows of a job name into a map from path to photo, and compares two
 * such maps to find files that went over to other photos. Both forms of of() give that map; has()
 * asks the database for a single file instead.
 */
#include "NamedFiles.h"

#include "Database.h"
#include "Failure.h"
#include "basFileIO.h"

using Names = QHash<QString, QString>;

Names NamedFiles::of(const Database& job) {
    QHash<int, QString> photos;
    for (Query photo(job, "SELECT PicInfoID, PicFileOrg FROM tPicInfo"); photo.next();)
        photos[photo.number(0)] = photo.text(1);
    Names files;
    for (const Kind& kind : kinds) {
        // With PIC and P0001.JPG the key becomes photo/pic/p0001.jpg.
        const QString folder = QString("photo/%1/").arg(kind.folder).toLower();
        for (Query row(job, QString("SELECT %1, PicInfoID FROM %2").arg(kind.column, kind.table));
             row.next();)
            if (const QString file = row.text(0); !file.isEmpty())
                files[folder + file.toLower()] = photos.value(row.number(1));
    }
    return files;
}

Names NamedFiles::of(const QString& databaseFile) {
    return of(Database::open(databaseFile, Database::Mode::ReadOnly));
}

bool NamedFiles::has(const Database& job, const QString& path) {
    // The parent folder decides which table and column are asked; a file in any other folder
    // belongs to no row.
    const QString folder = basFileIO::GetFileName(basFileIO::GetParentPath(path));
    for (const Kind& kind : kinds)
        if (folder.compare(QLatin1String(kind.folder), Qt::CaseInsensitive) == 0)
            return job
                .value(QString("SELECT 1 FROM %1 WHERE %2 = ?").arg(kind.table, kind.column),
                       {basFileIO::GetFileName(path)})
                .isValid();
    return false;
}

QStringList NamedFiles::changedHands(const QStringList& files, const QString& oldDatabase,
                                     const QString& newDatabase) {
    QStringList changed;
    if (files.isEmpty()) return changed;
    attempt([&] {
        // Both maps are complete before the first file is judged, so a failure while reading
        // leaves the list empty.
        const Names old = of(oldDatabase), present = of(newDatabase);
        for (const QString& file : files)
            if (const QString name = file.toLower();
                present.contains(name) && (!old.contains(name) || old[name] != present[name]))
                changed << file;
    });
    return changed;
}
