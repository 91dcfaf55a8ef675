// The files of a job's photos, figures and drawings, and small helpers for what their records hold.
//
// A file's family is all files of its base name beside it: pictures, drawings, and what drawing programs keep
// with them. It is copied, renamed and deleted as one. Changes belong to the job's transaction: new files go
// when it is rolled back, old ones only when it is committed for good. Letter case makes no difference.
#pragma once

#include "CFont.h"
#include "Images.h"
#include "PhotoItems.h"

#include <QImage>
#include <QString>

class ProjectDatabase;

namespace mdlLXCommon {

// Throws when the file lies in a job's folder PHOTO and a link leads out of the job on the way to it. All
// below ask it; so does whoever reads or writes such a file by other means.
void RequireInJob(const QString& path);
bool IsInJob(const QString& path);
// The same, and makes the file's folder where it is missing. Throws when the whole job is: its drive may be
// away, and nothing must be made in its place.
void MakeFolderOf(const QString& path);

// Where the two small pictures of a photo lie; a file that isn't in a folder PIC is its own.
QString GetMediumThumbnailPath(const QString& path);
QString GetSmallThumbnailPath(const QString& path);
// They are made anew when they are next shown.
void DeleteThumbnailFiles(const QString& path);
// The photo fitted into the box and turned clockwise; from its thumbnails when they are large enough, which
// are made on the way when they are missing. Null when it can't be read. Any thread may call it.
QImage LoadPicture(const QString& path, QSize box, int quarterTurns);
// What can stand in its place at once: a thumbnail file, or the camera's own small picture.
QImage LoadPreview(const QString& path, QSize box, int quarterTurns);

// What is shown and printed of a picture: the drawing from which it was made, where that lies beside it.
QString ShownFile(const QString& path);

// The files that there are of a family.
QStringList FileFamily(const QString& path);
// Whether the base name is taken.
bool FileFamilyExists(const QString& path);
// A letter and seven digits, in capital letters as deliveries demand; FreeFileNumbers tells which are free.
QString GetNumberedFileName(QChar letter, int number, const QString& extension = QStringLiteral("JPG"));
// The thumbnails count as members here.
bool IsSameFileFamily(const QString& path, const QString& other);

// Brings a photo's file into a job, as a JPEG file whatever it was, with its own times. Usable from any
// thread. Throws when it isn't a whole picture, and leaves nothing then.
Images::Info CopyPhotoFile(const QString& source, const QString& target);

// What is to be copied so that a file and its family stand under a new name. Replaces no file; throws when
// the first one is missing, or its new name is taken.
struct FileCopy {
    QString source;
    QString target;
};
QList<FileCopy> FamilyCopies(const QString& source, const QString& target);
// A picture that gets the name of a JPEG file becomes one. Any thread may call it; Paths::flushDrive waits
// for the disk.
void CopyMember(const FileCopy& file);
// Spares each file that a row of the job still names when the transaction ends. The user is told of files
// that can't be deleted.
void DeleteFileFamily(ProjectDatabase& job, const QString& path, bool forGood);
// Gives the family of a photo's file the base name of the new path; files that other rows name keep theirs.
// False when a file can't get its new name: roll back then.
bool RenameFileFamily(ProjectDatabase& job, const QString& newPath, const QString& oldPath);

bool IsP21File(const QString& name);
bool IsSfcFile(const QString& name);
bool IsDigFile(const QString& name);
bool IsTiffFile(const QString& name);

bool ConvertToJpegFile(const QString& source, const QString& target);
// For pictures with one bit a pixel; any other gives false.
bool ConvertToTiffG4File(const QString& source, const QString& target);
void CopyPictureToClipboard(const QString& path, int quarterTurns = 0);

// The font in which albums print the item: what is typed into an empty field begins in it.
CFont FontOf(PhotoItem item);
// The text as rich text in that font.
QString MakeRtfText(PhotoItem item, const QString& text);

// False without the flag, and for media that are read only by their kind.
bool IsWritableDrive(bool flag, const QString& path);

} // namespace mdlLXCommon
