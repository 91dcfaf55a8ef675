/*
 * Copies whole photos into a job in two steps that NewPhotos::takeIn drives. Copying::copy brings
 * the files in under provisional names while others work, and Copying::store gives them their
 * final names and writes the rows within a transaction. The list m_copies has one entry a photo
 * and carries the result of the first step to the second. The size measured when the photo was
 * picked tells in both steps whether it is still the same photo. The outcome grows only once a
 * batch is stored.
 */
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

#include <vector>

using PhotoCopies::Outcome;

static qint64 sizeOf(const QString& path) {
    // A missing file, a folder or an empty path gives -1, so that an empty file with its 0 bytes
    // still counts as there.
    const QFileInfo file(path.isEmpty() ? path : Paths::resolve(path));
    return file.isFile() ? file.size() : -1;
}

// With its figure and drawings: their names are used again, too.
static qint64 sizeOf(const PicInfo3& photo) {
    qint64 size = sizeOf(photo.PicFullFileName);
    if (size < 0) return size;
    // A figure or drawing that is named but missing takes 1 off the sum instead of failing. A
    // photo of 1000 bytes whose figure is lost gives 999, and stays the same photo as long as the
    // figure stays lost.
    if (!photo.FigFullFileName.isEmpty()) size += sizeOf(photo.FigFullFileName);
    for (const PicInfo3Dra& drawing : photo.DraFiles)
        size += sizeOf(drawing.DraFullFileName);
    return size;
}

CopiedPhoto CopiedPhoto::of(const PicInfo3& photo, int folder) {
    return {photo, sizeOf(photo), folder};
}

namespace {

// The files of a photo that wait for their names, each with its family.
struct Copy {
    // Set last in copy, so that a copy that threw midway leaves it false and store reports the
    // photo as missing.
    bool isWhole = false; // else the photo is gone, or another by now
    QStringList photo, figure;
    QList<QStringList> drawings;
    int size = 0;
    QSize pixels; // of what may have become a JPEG on the way
};

// Free numbers, and the folder of the last photo: until the end of a transaction nobody else changes them.
struct Places {
    explicit Places(const ProjectDatabase& job)
        : photos(job.GetPicFolder(), u'P'),
          figures(job.GetFigFolder(), u'F'),
          drawings(job.GetDraFolder(), u'D'),
          folder(PhotoFolders::PlaceIn(job, 0)) {
        // A photo's number is its id and also makes its file name, so the count starts at the next
        // free id. Figures and drawings have numbers of their own, and those that rows name count
        // as taken.
        const Database& rows = job.RequireConnection();
        photos.startAt(rows.nextId("tPicInfo", "PicInfoID"));
        figures.takeNamed(rows, "tPicInfo", "FigFileName");
        drawings.takeNamed(rows, "tPicInfoDra", "DraFileName");
    }

    FreeFileNumbers photos, figures, drawings;
    PhotoPlace folder;
};

// The interface is inherited privately: only run hands it on, to takeIn.
class Copying : private NewPhotos::Intake {
public:
    // The list of photos is kept by reference and must outlive the run. The entries for the copies
    // are all made here, as copy fills them from another thread and they mustn't move.
    Copying(ProjectDatabase& job, const QList<CopiedPhoto>& photos)
        : m_job(job), m_photos(photos), m_copies(size_t(photos.size())) {}

    Outcome run(Progress& progress) {
        m_outcome.failure = NewPhotos::takeIn(m_job, m_photos.size(), progress, *this).failure;
        return std::move(m_outcome);
    }

private:
    QString what(qsizetype index) const override {
        const PicInfo3& photo = m_photos[index].photo;
        return QString("'%1 (%2)' をコピーしています...").arg(photo.PicFileTitle, photo.PicFileName);
    }

    QStringList copy(qsizetype index, const QString& path) override {
        // Starts afresh, so that nothing of an earlier attempt remains.
        Copy& copy = m_copies[size_t(index)] = {};
        if (!isThere(index)) return {};
        const PicInfo3& photo = m_photos[index].photo;
        // The path without its dot and extension. From "7.JPG" the figure gets "7F.JPG" and the
        // drawings "7D0.", "7D1." and so on with their own extensions, so the families of one
        // photo don't mix.
        const QString base = path.chopped(basFileIO::GetExtension(path).size() + 1);
        copy.photo = copyFamily(photo.PicFullFileName, path);
        copy.figure = copyFamily(photo.FigFullFileName, base + "F.JPG");
        for (const PicInfo3Dra& drawing : photo.DraFiles)
            copy.drawings << copyFamily(drawing.DraFullFileName,
                                        base + QString("D%1.").arg(copy.drawings.size()) +
                                            basFileIO::GetExtension(drawing.DraFullFileName));
        // Measured on the copy and not taken from the record, as the copy may differ from its
        // source.
        copy.size = int(QFileInfo(path).size());
        copy.pixels = Images::info(path).size;
        copy.isWhole = isThere(index); // a colleague may have exchanged it meanwhile
        QStringList files = copy.photo + copy.figure;
        for (const QStringList& drawing : copy.drawings)
            files += drawing;
        return files;
    }

    bool isThere(qsizetype index) const {
        const auto& [photo, size, folder] = m_photos[index];
        return size >= 0 && sizeOf(photo) == size;
    }

    // None when the photo has no such file, or had lost it already.
    static QStringList copyFamily(const QString& source, const QString& path) {
        QStringList copied;
        if (sizeOf(source) < 0) return copied;
        const QList<mdlLXCommon::FileCopy> copies = mdlLXCommon::FamilyCopies(source, path);
        NewPhotos::requireRoom(copies);
        for (const mdlLXCommon::FileCopy& file : copies) {
            mdlLXCommon::CopyMember(file);
            copied << file.target;
        }
        return copied;
    }

    // A photo that has vanished is passed over and counted as missing later; a failure with the
    // photo still in place, such as a full disk, ends the work.
    bool goesOnWithout(qsizetype index, const Failure&) override { return !isThere(index); }

    NewPhotos::Batch store(qsizetype first, qsizetype count, const std::function<void()>& next) override {
        // Made anew for each batch: the numbers hold only within the transaction that this runs
        // in.
        Places places(m_job);
        Outcome stored;
        qsizetype done = 0;
        for (; done < count; ++done) {
            const CopiedPhoto& copied = m_photos[first + done];
            const Copy& copy = m_copies[size_t(first + done)];
            if (!copy.isWhole || isGone(copied.photo)) {
                stored.missing << copied.photo.PicFileName;
                continue;
            }
            try {
                stored.added << add(copied, copy, places);
                next();
            } catch (...) {
                // A failure behind the first photo only ends the batch. If the sixth fails, five
                // are reported as done, and the sixth is left to a later call. A full disk is
                // thrown at once.
                if (done == 0 || basErrTrap::CurrentFailure().number() == Failure::DiskFull) throw;
                break;
            }
        }
        // Captures the batch's own result by value. Had it gone into m_outcome directly, a
        // repeated store would count the photos twice.
        return {done, [this, stored] {
                    m_outcome.added += stored.added;
                    m_outcome.missing += stored.missing;
                }};
    }

    // Rows and names of the photo, all or none. Returns its id.
    int add(const CopiedPhoto& copied, const Copy& copy, Places& places) const {
        // A transaction for this photo alone, so that a failure takes back its rows and names but
        // not those of the photos before it.
        JobTransaction whole(m_job);
        const Database& rows = m_job.RequireConnection();
        PicInfo3 photo = copied.photo;
        if (places.folder.FolderID != copied.folder)
            places.folder = PhotoFolders::PlaceIn(m_job, copied.folder);
        PhotoFolders::PutInto(photo, places.folder, copied.photo);
        photo.picid = places.photos.next();
        // With an empty serial number and place 0, addRows makes both anew.
        photo.SerialNo.clear();
        photo.ViewNo = 0;
        photo.PicFileMIME.clear();
        photo.PresentFlags.clear();
        photo.PicFileSize = copy.size;
        if (copy.pixels.isValid()) {
            photo.PicFileWidth = copy.pixels.width();
            photo.PicFileHeight = copy.pixels.height();
        }
        photo.PicFileName = mdlLXCommon::GetNumberedFileName(u'P', photo.picid);
        NewPhotos::giveName(m_job, copy.photo, m_job.GetPicFolder() + u'/' + photo.PicFileName);
        photo.FigFileName = named(copy.figure, places.figures);
        // The flag 1 stands for the figure, which this copy doesn't have. Flags for drawings, from
        // 2 on, stay.
        if (photo.FigFileName.isEmpty() && photo.FigFileFlags == 1) photo.FigFileFlags = 0;
        // copy adds a list for each drawing, an empty one too where the file was missing, so both
        // lists have the same index.
        for (qsizetype i = 0; i < photo.DraFiles.size(); ++i)
            photo.DraFiles[i].DraFileName = named(copy.drawings[i], places.drawings);
        // Has to come before addRows, which writes the id of the table into the photo's row.
        photo.KanriGridID = KanriTables::add(rows, photo);
        NewPhotos::addRows(rows, photo);
        whole.commit();
        return photo.picid;
    }

    // Under the next free name, which it returns.
    QString named(const QStringList& copies, FreeFileNumbers& numbers) const {
        if (copies.isEmpty()) return {};
        const QString path = numbers.nextPath(basFileIO::GetExtension(copies.first()));
        mdlLXCommon::MakeFolderOf(path);
        NewPhotos::giveName(m_job, copies, path);
        return basFileIO::GetFileName(path);
    }

    // A colleague may have given its number to another photo.
    bool isGone(const PicInfo3& photo) const {
        // Only the number of a photo of this job can be looked up here. That of a photo from
        // another job may belong to any photo.
        return photo.PicFullFileName.startsWith(m_job.GetDataFolder() + u'/') &&
               JobChanges::isPhotoGone(m_job.RequireConnection(), photo.picid);
    }

    ProjectDatabase& m_job;
    const QList<CopiedPhoto>& m_photos;
    std::vector<Copy> m_copies;
    Outcome m_outcome;
};

} // namespace

Outcome PhotoCopies::add(ProjectDatabase& job, const QList<CopiedPhoto>& photos, Progress& progress) {
    return Copying(job, photos).run(progress);
}

int AddPhotoRecord(ProjectDatabase& job, const PicInfo3& photo, int folder) {
    NoProgress progress;
    const Outcome outcome = PhotoCopies::add(job, {CopiedPhoto::of(photo, folder)}, progress);
    if (outcome.failure) throw *outcome.failure;
    // Without a failure, nothing added is taken to mean that the file is gone.
    if (outcome.added.isEmpty())
        throw Failure(Failure::FileNotFound, "ファイルが見つかりません。\n" + photo.PicFullFileName);
    return outcome.added.first();
}
