// The photos' files on their way into the job.
#include "Failure.h"
#include "Images.h"
#include "ImportUnit.h"
#include "MediaFinder.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QDir>

#include <map>
#include <optional>
#include <vector>

using mdlLXCommon::FileCopy;

static bool isPhoto(const CFile& file) {
    return file.FileName.startsWith(u"PIC/");
}

void ImportUnit::copyFiles(ProjectDatabase& job, MediaFinder& finder, const CFiles& files) {
    std::map<int, CFiles> discs;
    for (const CFile& file : files) {
        discs[file.MediaNo] << file;
        if (isPhoto(file)) finder.addPhoto(file.MediaNo, file.SrcFileName);
    }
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
    if (!m_medium.isBuildingWorks() && QFileInfo::exists(m_medium.PhotoFile)) nameUnlisted(finder, files);
}

// Pictures that lie on the discs, and that no photo has. They may stand behind a fault in the photo file.
void ImportUnit::nameUnlisted(const MediaFinder& finder, const CFiles& files) {
    QSet<QString> listed, places;
    for (const CFile& file : files) {
        listed << file.SrcFileName.toUpper();
        places << finder.folder(file.MediaNo);
    }
    if (places.isEmpty()) places << finder.folder(1); // no photo names a file
    QStringList unlisted;
    for (const QString& place : std::as_const(places))
        for (const QString folder : {"PIC/", "DRA/"})
            for (const QString& name :
                 QDir(Paths::resolve(place + '/' + folder))
                     .entryList({"*.JPG", "*.JPEG", "*.TIF", "*.TIFF", "*.HEIC", "*.PNG"}, QDir::Files))
                if (!listed.contains((folder + name).toUpper()) &&
                    !MediaFinder::plainFile(place, folder + name).isEmpty())
                    unlisted << folder + name;
    unlisted.sort();
    unlisted.removeDuplicates();
    if (!unlisted.isEmpty())
        log("次のファイルは、「PHOTO.XML」に写真の情報が見つからないため、読み込みませんでした。\n" +
            unlisted.join("、"));
}

// As it is, damaged or not; but a bitmap can only become a photo when it can be read, and what no program
// here shows would go onto the next medium unseen. Drawings may be of any program.
static void copy(const FileCopy& file) {
    if (const QString why = Images::whyForeign(file.source); !why.isEmpty())
        throw Failure(Failure::InvalidPicture, why);
    const auto extension = [](const QString& path) { return basFileIO::GetExtension(path).toUpper(); };
    const bool isPhoto = QFileInfo(file.target).dir().dirName() == u"PIC";
    if (isPhoto && extension(file.target) != u"JPG" && Images::kindOf(file.source) == Images::Kind::Unknown)
        throw Failure(Failure::InvalidPicture, Images::whyUnknown(file.source));
    if (extension(file.source) == extension(file.target))
        Paths::copyNew(file.source, file.target, Paths::Durability::OnItsWay);
    else
        mdlLXCommon::CopyPhotoFile(file.source, file.target);
}

// Files that go to a thread together: each alone would cost more than its copy.
constexpr qsizetype together = 8;

// What came of a copy. Each thread has its own.
struct Copied {
    std::optional<Failure> fault;
    int quarterTurns = 0; // that set the picture upright
};

static QList<NewPhotos::Files> bundled(const QList<FileCopy>& copies, std::vector<Copied>& results) {
    QList<NewPhotos::Files> bundles;
    for (qsizetype first = 0; first < copies.size(); first += together) {
        const QList<FileCopy> bundle = copies.mid(first, together);
        bundles << NewPhotos::Files{bundle, "写真ファイルをコピーしています...", [bundle, first, &results] {
                                        for (qsizetype i = 0; i < bundle.size(); ++i) {
                                            Copied& result = results[size_t(first + i)];
                                            try {
                                                copy(bundle[i]);
                                                result.quarterTurns =
                                                    Images::quarterTurnsOf(bundle[i].target);
                                            } catch (...) {
                                                result.fault = basErrTrap::CurrentFailure();
                                            }
                                        }
                                    }};
    }
    return bundles;
}

static QStringList namesOf(const CFiles& files) {
    QStringList names;
    for (const CFile& file : files)
        names << file.SrcFileName;
    return names;
}

// The files that tell a disc. Photos of several discs may share a drawing, which then lies on each.
static QStringList marksOf(CFiles files) {
    const QStringList all = namesOf(files);
    files.removeIf([](const CFile& file) { return !isPhoto(file); });
    return files.isEmpty() ? all : namesOf(files);
}

// A disc that is pulled out on the way is asked for again. Of one that the user doesn't have, files that are
// there all the same are taken: a medium may have lost its photos, and still have the drawings. A file that
// can't be read is named, and the others follow. What is missing is asked about in the end: somebody may have
// parted the photos over two discs, and the user can put in the other one.
void ImportUnit::copyDisc(ProjectDatabase& job, MediaFinder& finder, int disc, CFiles files,
                          Progress& progress) {
    QStringList marks = marksOf(files);
    while (!files.isEmpty()) {
        const auto answer = finder.require(disc, marks);
        if (answer == MediaPrompts::Disc::Cancelled) throw Failure(Failure::DialogCancelled);
        if (answer == MediaPrompts::Disc::Ignored) {
            files.removeIf([&](const CFile& file) {
                if (!finder.find(disc, file.SrcFileName).isEmpty()) return false;
                log(QString("ディスク %1 のファイル '%2' は読み込みませんでした。")
                        .arg(disc)
                        .arg(file.SrcFileName));
                return true;
            });
            marks = marksOf(files);
            continue;
        }
        CFiles missing;
        const QList<FileCopy> copies =
            findFiles(finder, disc, files, missing, job.GetPhotoFolder(), progress);
        if (copies.isEmpty()) {
            files = missing;
            const QStringList lacking = namesOf(files);
            if (finder.isAtHand(disc, lacking)) { // on another one, which tells this disc from now on
                marks = lacking;
            } else {
                askAboutFirst(files, finder.folder(disc));
                marks << lacking; // which may come with another one
            }
            continue;
        }
        std::vector<Copied> results(size_t(copies.size()));
        std::optional<Failure> obstacle;
        bool isGone = false;
        qsizetype done = 0;
        const auto arrived = [&](qsizetype, const std::optional<Failure>& failure) {
            const qsizetype end = std::min(done + together, files.size());
            QStringList unreadable;
            for (qsizetype i = done; i < end; ++i) {
                const std::optional<Failure>& fault = failure ? failure : results[size_t(i)].fault;
                if (!fault) continue;
                if (fault->number() == Failure::DiskFull)
                    obstacle = fault;
                else
                    isGone = !finder.isAtHand(disc, marks);
                if (obstacle || isGone) return false;
                unreadable << QString("ファイル '%1' を読み込めませんでした。%2")
                                  .arg(files[i].SrcFileName, fault->description().section(u'\n', 0, 0));
            }
            for (const QString& message : std::as_const(unreadable))
                log(message);
            done = end;
            return true;
        };
        JobTransaction transaction(job);
        const bool isWhole = NewPhotos::copyFiles(job, bundled(copies, results), progress, arrived);
        for (qsizetype i = 0; i < done; ++i) {
            const Copied& photo = results[size_t(i)];
            if (!isPhoto(files[i]) || photo.fault) continue;
            ++m_photos;
            if (photo.quarterTurns != 0)
                job.RequireConnection().execute("UPDATE tPicInfo SET PicFileRotate = ? WHERE PicInfoID = ?",
                                                {photo.quarterTurns, files[i].PhotoID});
        }
        transaction.commit();
        if (obstacle) throw *obstacle;
        if (!isWhole && !isGone) throw Failure(Failure::DialogCancelled);
        files.remove(0, done);
        files << missing;
    }
}

// The copies to make, of files that the disc has; the others are set apart.
QList<FileCopy> ImportUnit::findFiles(const MediaFinder& finder, int disc, CFiles& files, CFiles& missing,
                                      const QString& target, Progress& progress) {
    QList<FileCopy> copies;
    CFiles found;
    for (const CFile& file : std::as_const(files)) {
        if (!progress.step(0)) throw Failure(Failure::DialogCancelled);
        const QString source = finder.find(disc, file.SrcFileName);
        (source.isEmpty() ? missing : found) << file;
        if (!source.isEmpty()) copies << FileCopy{source, target + '/' + file.FileName};
    }
    files = found;
    return copies;
}

// Those that stay are looked for again.
void ImportUnit::askAboutFirst(CFiles& missing, const QString& folder) {
    using enum MediaPrompts::Missing;
    const auto message = [&folder](const CFile& file) {
        return QString("ファイル '%1' が見つかりません。").arg(folder + '/' + file.SrcFileName);
    };
    const QString way =
        "\n\n別のディスクにある場合は、そのディスクを挿入して [再試行] をクリックしてください。";
    const auto answer = m_asksForFiles ? m_prompts->missingFile(message(missing.first()) + way) : IgnoreAll;
    if (answer == Cancelled) throw Failure(Failure::DialogCancelled);
    if (answer == Retry) return;
    m_asksForFiles = answer != IgnoreAll;
    const qsizetype ignored = m_asksForFiles ? 1 : missing.size();
    for (const CFile& file : missing.first(ignored))
        log(message(file));
    missing.remove(0, ignored);
}
