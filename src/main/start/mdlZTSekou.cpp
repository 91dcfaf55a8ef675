/*
 * Turns the undeleted rows of a construction plan into folder paths, completes rows that leave out
 * upper levels from the row before, and adds the paths below both photo sections of the job in one
 * call.
 */
#include "mdlZTSekou.h"

#include "FolderOutline.h"
#include "ReadableCopy.h"

// Work type, kind and detail of each row. One that names only the lower ones belongs below the row before it.
static QList<QStringList> worksOf(const Database& plan) {
    QList<QStringList> works;
    QStringList last{{}, {}, {}};
    for (Query row(plan,
                   "SELECT Folder1, Folder2, Folder3 FROM tKojiContents WHERE DeleteCheck = 0 ORDER BY id");
         row.next();) {
        QStringList names{row.text(0), row.text(1), row.text(2)};
        // The middle level goes first, because the top one is filled only if the middle has a
        // name: after A, B, C a row with only D becomes A, B, D.
        for (const int level : {1, 0})
            if (!names[level + 1].isEmpty() && names[level].isEmpty()) names[level] = last[level];
        const bool hasGap =
            (names[0].isEmpty() && !names[1].isEmpty()) || (names[1].isEmpty() && !names[2].isEmpty());
        if (hasGap) continue;
        last = names;
        names.removeAll(QString());
        works << names;
    }
    return works;
}

mdlZTSekou::Result mdlZTSekou::ImportSekouFolders(ProjectDatabase& job, const QString& planFile,
                                                  TextChanges& changes) {
    // The temporary copy lives until worksOf has returned, and the result holds its own texts.
    const QList<QStringList> works = worksOf(ReadableCopy(planFile).database());
    if (works.isEmpty()) return Result::Nothing;
    FolderOutline outline;
    for (const char* section : {"施工状況写真", "出来形管理写真"})
        for (const QStringList& names : works)
            outline.at(QStringList{"工事", section} + names);
    changes = FolderOutlines::addTo(job, outline).changes;
    return Result::Added;
}
