/*
 * Collects the file names stored in a job's database, opened read-only, as lower-case paths below
 * the job's folder.
 */
#include "NamedFiles.h"

#include "Database.h"

QSet<QString> NamedFiles::of(const QString& jobFile) {
    // Entry n is read for entry n of folders, so DraFileName yields photo/dra/ plus the name.
    static constexpr const char* names[] = {"SELECT PicFileName FROM tPicInfo",
                                            "SELECT DraFileName FROM tPicInfoDra",
                                            "SELECT FigFileName FROM tPicInfo"};
    QSet<QString> files;
    const Database job = Database::open(jobFile, Database::Mode::ReadOnly);
    for (size_t part = 0; part < std::size(folders); ++part) {
        const QString folder = QString(folders[part]).toLower() + u'/';
        for (Query name(job, names[part]); name.next();)
            if (const QString file = name.text(0); !file.isEmpty()) files << folder + file.toLower();
    }
    return files;
}
