#include "PhotoCopies.h"

#include "FreeFileNumbers.h"
#include "Images.h"
#include "JobChanges.h"
#include "KanriTables.h"
#include "NewPhotos.h"
#include "Paths.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"

#include <QFileInfo>

using PhotoCopies::Outcome;

static qint64 sizeOf(const QString& path) {
    const QFileInfo file(path.isEmpty() ? path : Paths::resolve(path));
    return file.isFile() ? file.size() : -1;
}

CopiedPhoto CopiedPhoto::of(const PicInfo3& photo, int folder) {
    return {photo, sizeOf(photo.PicFullFileName), folder};
}

// What the row says of the stored file, which may have become a JPEG on the way.
static void describe(PicInfo3& photo) {
    photo.PicFileSize = int(QFileInfo(photo.PicFullFileName).size());
    const QSize size = Images::info(photo.PicFullFileName).size;
    if (!size.isValid()) return;
    photo.PicFileWidth = size.width();
    photo.PicFileHeight = size.height();
}

namespace {

// Photos of one transaction: until its end nobody else takes a number or renames a folder.
class Copying {
public:
    explicit Copying(ProjectDatabase& job)
        : m_job(job),
          m_rows(job.RequireConnection()),
          m_numbers(job.GetPicFolder(), u'P'),
          m_figures(job.GetFigFolder(), u'F'),
          m_drawings(job.GetDraFolder(), u'D'),
          m_place(PhotoFolders::PlaceIn(job, 0)) {
        m_numbers.startAt(m_rows.nextId("tPicInfo", "PicInfoID"));
        m_figures.takeNamed(m_rows, "tPicInfo", "FigFileName");
        m_drawings.takeNamed(m_rows, "tPicInfoDra", "DraFileName");
    }

    // Returns how many are dealt with: fewer when the progress or a failure ends it.
    qsizetype add(const QList<CopiedPhoto>& photos, Progress& progress) {
        QList<PicInfo3> copies;
        QList<NewPhotos::Files> files;
        QList<qsizetype> places; // of those that can be copied
        for (qsizetype i = 0; i < photos.size(); ++i) {
            const CopiedPhoto& copied = photos[i];
            if (!isThere(copied)) continue;
            places << i;
            copies << copyOf(copied);
            files << filesOf(copied.photo, copies.last());
        }
        NewPhotos::copyFiles(m_job, files, progress,
                             [&](qsizetype index, const std::optional<Failure>& notCopied) {
                                 outcome.failure = notCopied ? notCopied : addRows(copies[index]);
                                 if (!outcome.failure) outcome.added << copies[index].picid;
                                 return !outcome.failure;
                             });
        const qsizetype done = places.value(outcome.added.size(), photos.size());
        for (qsizetype i = 0; i < done; ++i)
            if (!places.contains(i)) outcome.missing << photos[i].photo.PicFileName;
        return done;
    }

    Outcome outcome;

private:
    bool isThere(const CopiedPhoto& copied) const {
        const bool isOurs = copied.photo.PicFullFileName.startsWith(m_job.GetDataFolder() + u'/');
        return copied.size >= 0 && sizeOf(copied.photo.PicFullFileName) == copied.size &&
               !(isOurs && JobChanges::isPhotoGone(m_rows, copied.photo.picid));
    }

    PicInfo3 copyOf(const CopiedPhoto& copied) {
        if (m_place.FolderID != copied.folder) m_place = PhotoFolders::PlaceIn(m_job, copied.folder);
        PicInfo3 photo = copied.photo;
        PhotoFolders::PutInto(photo, m_place, copied.photo);
        photo.picid = m_numbers.next();
        photo.SerialNo.clear();
        photo.ViewNo = 0;
        photo.PicFileName = mdlLXCommon::GetNumberedFileName(u'P', photo.picid);
        photo.PicFullFileName = m_job.GetPicFolder() + u'/' + photo.PicFileName;
        photo.PicFileMIME.clear();
        photo.PresentFlags.clear();
        return photo;
    }

    // The copy gets the names of its figure and drawings.
    NewPhotos::Files filesOf(const PicInfo3& source, PicInfo3& copy) {
        NewPhotos::Files files{
            mdlLXCommon::FamilyCopies(source.PicFullFileName, copy.PicFullFileName),
            QString("'%1 (%2)' をコピーしています...").arg(source.PicFileTitle, source.PicFileName)};
        copy.FigFileName = copyBeside(source.FigFullFileName, m_figures, "JPG", files.copies);
        if (copy.FigFileName.isEmpty() && copy.FigFileFlags == 1) copy.FigFileFlags = 0;
        for (PicInfo3Dra& drawing : copy.DraFiles)
            drawing.DraFileName = copyBeside(drawing.DraFullFileName, m_drawings,
                                             basFileIO::GetExtension(drawing.DraFullFileName), files.copies);
        return files;
    }

    // Under the next free name. Nothing when the photo has no such file, or had lost it already.
    static QString copyBeside(const QString& source, FreeFileNumbers& numbers, const QString& extension,
                              QList<mdlLXCommon::FileCopy>& copies) {
        if (sizeOf(source) < 0) return {};
        const QString path = numbers.nextPath(extension);
        copies << mdlLXCommon::FamilyCopies(source, path);
        return basFileIO::GetFileName(path);
    }

    // All of them or none; or why there are none.
    std::optional<Failure> addRows(PicInfo3& photo) {
        try {
            Transaction rows(m_rows);
            describe(photo);
            photo.KanriGridID = KanriTables::add(m_rows, photo);
            NewPhotos::addRows(m_rows, photo);
            rows.commit();
            return {};
        } catch (...) {
            const Failure failure = basErrTrap::CurrentFailure();
            if (failure.number() == Failure::DiskFull) throw; // the whole batch is undone
            return failure;
        }
    }

    ProjectDatabase& m_job;
    const Database& m_rows;
    FreeFileNumbers m_numbers, m_figures, m_drawings;
    PhotoPlace m_place; // that of the last photo
};

} // namespace

Outcome PhotoCopies::add(ProjectDatabase& job, const QList<CopiedPhoto>& photos, Progress& progress) {
    Outcome outcome;
    const double all = double(photos.size());
    const auto take = [&](qsizetype done, qsizetype next) -> NewPhotos::Batch {
        Copying batch(job);
        PartProgress part(progress, double(done) / all, double(done + next) / all);
        const qsizetype taken = batch.add(photos.mid(done, next), part);
        if (batch.outcome.failure && taken == 0) throw *batch.outcome.failure;
        return {taken, [&outcome, its = batch.outcome] {
                    outcome.added += its.added;
                    outcome.missing += its.missing;
                }};
    };
    outcome.failure = NewPhotos::inBatches(job, photos.size(), progress, take).failure;
    return outcome;
}

int AddPhotoRecord(ProjectDatabase& job, const PicInfo3& photo, int folder) {
    JobTransaction transaction(job);
    NoProgress progress;
    Copying batch(job);
    batch.add({CopiedPhoto::of(photo, folder)}, progress);
    if (batch.outcome.failure) throw *batch.outcome.failure;
    if (batch.outcome.added.isEmpty())
        throw Failure(Failure::FileNotFound, "ファイルが見つかりません。\n" + photo.PicFullFileName);
    transaction.commit();
    return batch.outcome.added.first();
}
