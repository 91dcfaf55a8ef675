/*
 * Finds the sheets and labels of a job and copies them to another one. Paths are relative to the
 * job's folder, such as "style/a.ztd", so the same text serves for source and target.
 */
#include "JobPapers.h"

#include "Failure.h"
#include "Paths.h"
#include "basFileIO.h"

#include <QDir>

QStringList JobPapers::of(const QString& jobFolder) {
    const QDir job(jobFolder);
    QStringList papers = job.entryList(sheets, QDir::Files);
    // Where letter case counts, several folders may match, and the labels of each are taken.
    for (const QString& folder : job.entryList({labelFolder}, QDir::Dirs))
        for (const QString& label : QDir(job.filePath(folder)).entryList({labels}, QDir::Files))
            papers << folder + u'/' + label;
    papers.removeIf(
        [&](const QString& paper) { return !Paths::linkOutOf(job.path(), job.filePath(paper)).isEmpty(); });
    return papers;
}

bool JobPapers::isPaper(const QString& file) {
    return sheets.contains(file, Qt::CaseInsensitive) || QDir::match(labelFolder + u'/' + labels, file);
}

QStringList JobPapers::copy(const QString& jobFolder, const QString& otherFolder) {
    QStringList left;
    for (const QString& paper : of(jobFolder)) {
        const QString target = Paths::resolve(otherFolder + u'/' + paper);
        // A paper that is already there is neither replaced nor reported as left; only a failed
        // copy is, and the others still follow.
        if (QFileInfo::exists(target)) continue;
        const bool isCopied = attempt([&] {
            basFileIO::CreateFolderPath(QFileInfo(target).path());
            Paths::copyFile(jobFolder + u'/' + paper, target);
        });
        if (!isCopied) left << paper;
    }
    return left;
}
