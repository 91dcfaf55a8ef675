/*
 * Gives each photo its number, its folder and its place in that folder, and writes its rows. add
 * writes a photo at once when its serial number is valid and free; the others wait for finish,
 * which has to follow the last add, or they get no rows. For a job the files get new names, and
 * their sources gather in m_files; for the viewer the names stay as delivered.
 */
#include "PhotoIntake.h"

#include "Database.h"
#include "Failure.h"
#include "JobFolders.h"
#include "NewPhotos.h"
#include "Text.h"
#include "mdlLXCommon.h"

#include <QRegularExpression>

#include <algorithm>

using Target = DocumentReader::Target;

constexpr int highest = 9'999'999; // the names of their files have seven digits

PhotoIntake::PhotoIntake(const Database& database, Target target)
    : m_database(database), m_target(target), m_isTaken(highest + 1) {
    // add uses 0 for a number that is absent or out of range. Counting it as taken makes such
    // photos wait just like duplicates.
    m_isTaken[0] = true;
}

void PhotoIntake::add(PicInfo3 photo, const QStringList& folders) {
    const double number = Text::leadingNumber(photo.SerialNo);
    const int id = number >= 1 && number <= highest ? int(number) : 0;
    if (m_isTaken[size_t(id)]) {
        m_waiting.append({std::move(photo), folders});
        return;
    }
    photo.SerialNo = QString::number(id);
    write(id, photo, folders);
}

void PhotoIntake::finish() {
    size_t id = 0;
    // With serial numbers 1, 3, 3 and an empty one, the second 3 becomes 2 and the empty one 4.
    // Only the former is reported, as the latter had no number to lose.
    for (auto& [photo, folders] : m_waiting) {
        while (id <= highest && m_isTaken[id])
            ++id;
        if (id > highest) throw Failure(Failure::Overflow);
        if (!photo.SerialNo.isEmpty()) m_renumbered << photo.PicFileName;
        photo.SerialNo = QString::number(id);
        write(int(id), photo, folders);
    }
    m_waiting.clear();
}

void PhotoIntake::write(int id, PicInfo3& photo, const QStringList& folders) {
    m_isTaken[size_t(id)] = true;
    ++m_count;
    const double disc = Text::leadingNumber(photo.MediaNo);
    photo.MediaNo = disc >= 1 && disc <= highest ? QString::number(int(disc)) : "1";
    photo.picid = id;
    photo.FolderID = photo.FolderID1 = photo.FolderID2 = folderOf(folders);
    photo.ViewNo = ++m_photosIn[photo.FolderID];
    if (m_target == Target::Job) {
        // The delivered name is kept here before nameFiles writes over it.
        photo.PicFileOrg = photo.PicFileName;
        nameFiles(photo, photo.MediaNo.toInt());
        NewPhotos::addRows(m_database, photo);
    } else {
        photo.PicFileOrg = photo.PicFullFileName;
        NewPhotos::addRows(m_database, photo, NewPhotos::Captions::Plain);
    }
}

void PhotoIntake::nameFiles(PicInfo3& photo, int disc) {
    if (!photo.PicFileName.isEmpty())
        photo.PicFileName =
            named(u'P', photo.picid, photo.PicFileName, photo.PicFullFileName, disc, photo.picid);
    for (PicInfo3Dra& drawing : photo.DraFiles)
        if (!drawing.DraFileName.isEmpty())
            drawing.DraFileName =
                named(u'D', ++m_drawings, drawing.DraFileName, drawing.DraFullFileName, disc, photo.picid);
}

// Only a plain extension comes along, with the three letters that names on media have.
QString PhotoIntake::named(QChar letter, int number, const QString& delivered, const QString& source,
                           int disc, int photo) {
    static const QRegularExpression plain("\\.([A-Za-z0-9]{1,10})$");
    QString extension = plain.match(delivered).captured(1).toUpper();
    if (extension.isEmpty() || extension == u"JPEG" || extension == u"HEIC") extension = "JPG";
    if (extension == u"TIFF") extension = "TIF";
    const QString name = mdlLXCommon::GetNumberedFileName(letter, number, extension);
    m_files.append({.FileName = QString(letter == u'P' ? "PIC/" : "DRA/") + name,
                    .SrcFileName = source,
                    .MediaNo = disc,
                    .PhotoID = photo});
    return name;
}

int PhotoIntake::folderOf(const QStringList& path) {
    // Found folders are remembered by path, joined with a null character so that names can't run
    // together. Each level's ID is the parent of the next. Levels below the deepest are dropped,
    // so the photo goes into the last one allowed. An empty path gives 0.
    int& folder = m_folders[path.join(QChar(0))];
    if (folder == 0)
        for (int level = 1; level <= std::min(int(path.size()), JobFolders::deepestLevel); ++level)
            folder = JobFolders::findOrAdd(m_database, folder, path[level - 1], level);
    return folder;
}
