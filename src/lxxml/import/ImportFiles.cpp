// The photos' files on their way into the job.
#include "Failure.h"
#include "ImportUnit.h"
#include "MediaFinder.h"
#include "NewPhotos.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"

#include <map>

void ImportUnit::copyFiles(ProjectDatabase& job, MediaFinder& finder, const CFiles& files) {
    std::map<int, CFiles> discs;
    for (const CFile& file : files)
        discs[file.MediaNo] << file;
    constexpr double begin = 0.1; // behind the reading
    qsizetype done = 0;
    const auto shareOf = [&](qsizetype count) {
        return begin + (1 - begin) * double(count) / double(files.size());
    };
    for (const auto& [disc, list] : discs) {
        PartProgress progress(*m_progress, shareOf(done), shareOf(done + list.size()));
        copyDisc(job, finder, disc, list, progress);
        done += list.size();
    }
}

// A disc that is pulled out on the way is asked for again. A file that can't be read is named, and the others
// follow.
void ImportUnit::copyDisc(ProjectDatabase& job, MediaFinder& finder, int disc, CFiles files,
                          Progress& progress) {
    QStringList names;
    for (const CFile& file : std::as_const(files))
        names << file.SrcFileName;
    while (!files.isEmpty()) {
        const auto answer = finder.require(disc, names);
        if (answer == MediaPrompts::Disc::Cancelled) throw Failure(Failure::DialogCancelled);
        if (answer == MediaPrompts::Disc::Ignored) {
            for (const CFile& file : std::as_const(files))
                log(QString("ディスク %1 のファイル '%2' は読み込みませんでした。")
                        .arg(disc)
                        .arg(file.SrcFileName));
            return;
        }
        const QList<NewPhotos::Files> copies = findFiles(finder, disc, files, job.GetPhotoFolder());
        bool isGone = false;
        std::optional<Failure> obstacle;
        qsizetype done = 0;
        JobTransaction transaction(job);
        const bool isWhole = NewPhotos::copyFiles(
            job, copies, progress, [&](qsizetype index, const std::optional<Failure>& failure) {
                if (failure && failure->number() == Failure::DiskFull) obstacle = failure;
                isGone = failure && !obstacle && !finder.isAtHand(disc, names);
                if (obstacle || isGone) return false;
                if (failure)
                    log(QString("ファイル '%1' を読み込めませんでした。%2")
                            .arg(files[index].SrcFileName, failure->description().section(u'\n', 0, 0)));
                ++done;
                return true;
            });
        transaction.commit();
        if (obstacle) throw *obstacle;
        if (!isWhole && !isGone) throw Failure(Failure::DialogCancelled);
        files.remove(0, done);
    }
}

// The copies to make. What the disc lacks is taken out of the files, after asking.
QList<NewPhotos::Files> ImportUnit::findFiles(const MediaFinder& finder, int disc, CFiles& files,
                                              const QString& target) {
    QList<NewPhotos::Files> copies;
    CFiles found;
    for (const CFile& file : std::as_const(files)) {
        QString source = finder.find(disc, file.SrcFileName);
        for (bool isMissing = source.isEmpty(); isMissing;) {
            const QString message =
                QString("ファイル '%1' が見つかりません。").arg(finder.folder(disc) + '/' + file.SrcFileName);
            const auto answer =
                m_asksForFiles ? m_prompts->missingFile(message) : MediaPrompts::Missing::IgnoreAll;
            m_asksForFiles = answer != MediaPrompts::Missing::IgnoreAll;
            source = finder.find(disc, file.SrcFileName);
            isMissing = answer == MediaPrompts::Missing::Retry && source.isEmpty();
            if (source.isEmpty() && !isMissing) log(message);
        }
        if (source.isEmpty()) continue;
        found << file;
        copies << NewPhotos::Files{{{source, target + '/' + file.FileName}},
                                   "写真ファイルをコピーしています..."};
    }
    files = found;
    return copies;
}
