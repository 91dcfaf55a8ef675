#include "JobPapers.h"

#include "Failure.h"
#include "Paths.h"
#include "basFileIO.h"

#include <QDir>

QStringList JobPapers::of(const QString& jobFolder) {
    QStringList papers;
    for (const QString& sheet : sheets)
        if (QFileInfo(Paths::resolve(jobFolder + u'/' + sheet)).isFile()) papers << sheet;
    const QString labels = Paths::resolve(jobFolder + "/style");
    for (const QString& name : QDir(labels).entryList({"*.ztd"}, QDir::Files))
        papers << "style/" + name;
    return papers;
}

QStringList JobPapers::copy(const QString& jobFolder, const QString& otherFolder) {
    QStringList left;
    for (const QString& paper : of(jobFolder)) {
        const QString source = Paths::resolve(jobFolder + u'/' + paper);
        const QString target = Paths::resolve(otherFolder + u'/' + paper);
        const bool isCopied = attempt([&] {
            Paths::requireInside(jobFolder, source);
            basFileIO::CreateFolderPath(QFileInfo(target).path());
            Paths::copyFile(source, target);
        });
        if (!isCopied) left << paper;
    }
    return left;
}
