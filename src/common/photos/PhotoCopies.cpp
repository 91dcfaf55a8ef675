#include "PhotoCopies.h"

#include "Images.h"
#include "KanriTables.h"
#include "Paths.h"
#include "PhotoFolders.h"
#include "ProjectDatabase.h"
#include "basFileIO.h"

#include <QFileInfo>

#include <utility>

static bool isFile(const QString& path) {
    return !path.isEmpty() && QFileInfo(Paths::resolve(path)).isFile();
}

PhotoCopies::PhotoCopies(ProjectDatabase& job, Progress& progress, qsizetype count)
    : m_job(job),
      m_progress(progress),
      m_count(count),
      m_numbers(job.GetPicFolder(), u'P'),
      m_figures(job.GetFigFolder(), u'F'),
      m_drawings(job.GetDraFolder(), u'D'),
      m_place(PhotoFolders::PlaceIn(job, 0)) {
    const Database& database = job.RequireConnection();
    m_numbers.startAt(database.nextId("tPicInfo", "PicInfoID"));
    m_figures.takeNamed(database, "tPicInfo", "FigFileName");
    m_drawings.takeNamed(database, "tPicInfoDra", "DraFileName");
}

// A figure or drawing under the next free name. Nothing when the photo has none, or had lost its file
// already.
QString PhotoCopies::copyBeside(const QString& source, FreeFileNumbers& numbers, const QString& extension,
                                QList<mdlLXCommon::FileCopy>& copies) {
    if (!isFile(source)) return {};
    const QString path = numbers.nextPath(extension);
    copies << mdlLXCommon::FamilyCopies(source, path);
    return basFileIO::GetFileName(path);
}

bool PhotoCopies::add(const PicInfo3& source, int folder) {
    if (!isFile(source.PicFullFileName)) {
        m_missing << source.PicFileName;
        return true;
    }
    if (m_place.FolderID != folder) m_place = PhotoFolders::PlaceIn(m_job, folder);

    PicInfo3 photo = source;
    PhotoFolders::PutInto(photo, m_place, source);
    photo.picid = m_numbers.next();
    photo.SerialNo.clear();
    photo.ViewNo = 0;
    photo.PicFileName = mdlLXCommon::GetNumberedFileName(u'P', photo.picid);
    photo.PicFullFileName = m_job.GetPicFolder() + u'/' + photo.PicFileName;
    photo.PicFileMIME.clear();
    photo.PresentFlags.clear();

    NewPhotos::Files files{
        mdlLXCommon::FamilyCopies(source.PicFullFileName, photo.PicFullFileName),
        QString("'%1 (%2)' をコピーしています...").arg(source.PicFileTitle, source.PicFileName)};
    photo.FigFileName = copyBeside(source.FigFullFileName, m_figures, "JPG", files.copies);
    if (photo.FigFileName.isEmpty() && photo.FigFileFlags == 1) photo.FigFileFlags = 0;
    for (PicInfo3Dra& drawing : photo.DraFiles)
        drawing.DraFileName = copyBeside(drawing.DraFullFileName, m_drawings,
                                         basFileIO::GetExtension(drawing.DraFullFileName), files.copies);
    m_photos << std::move(photo);
    m_files << std::move(files);
    return m_photos.size() < NewPhotos::batchSize || finish();
}

// What the row says of the stored file, which may have become a JPEG on the way.
static void describe(PicInfo3& photo) {
    photo.PicFileSize = int(QFileInfo(photo.PicFullFileName).size());
    const QSize size = Images::info(photo.PicFullFileName).size;
    if (!size.isValid()) return;
    photo.PicFileWidth = size.width();
    photo.PicFileHeight = size.height();
}

bool PhotoCopies::finish() {
    if (m_photos.isEmpty()) return true;
    QList<PicInfo3> photos = std::exchange(m_photos, {});
    const QList<NewPhotos::Files> files = std::exchange(m_files, {});
    const double count = double(std::max(m_count, m_done + photos.size()));
    PartProgress progress(m_progress, double(m_done) / count, double(m_done + photos.size()) / count);
    m_done += photos.size();

    std::exception_ptr failure;
    JobTransaction transaction(m_job);
    const bool isWhole = NewPhotos::copyFiles(m_job, files, progress,
                                              [&](qsizetype index, const std::optional<Failure>& notCopied) {
                                                  try {
                                                      if (notCopied) throw *notCopied;
                                                      const Database& database = m_job.RequireConnection();
                                                      Transaction rows(database);
                                                      PicInfo3& photo = photos[index];
                                                      describe(photo);
                                                      photo.KanriGridID = KanriTables::add(database, photo);
                                                      NewPhotos::addRows(database, photo);
                                                      rows.commit();
                                                      m_added << photo.picid;
                                                      return true;
                                                  } catch (...) {
                                                      failure = std::current_exception();
                                                      return false;
                                                  }
                                              });
    transaction.commit();
    if (failure) std::rethrow_exception(failure);
    return isWhole;
}

int AddPhotoRecord(ProjectDatabase& job, const PicInfo3& photo, int folder) {
    JobTransaction transaction(job);
    NoProgress progress;
    PhotoCopies copies(job, progress, 1);
    copies.add(photo, folder);
    copies.finish();
    if (copies.added().isEmpty())
        throw Failure(Failure::FileNotFound, "ファイルが見つかりません。\n" + photo.PicFullFileName);
    transaction.commit();
    return copies.added().first();
}
