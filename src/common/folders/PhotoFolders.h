// Services on the folders into which a job's photos are sorted. All throw.
#pragma once

#include "PicInfo3.h"

class Database;
class Progress;
class ProjectDatabase;

namespace PhotoFolders {

// Numbers the photos of a folder 1 to n in the order that they have.
void RenumberPhotos(const Database& job, int folder);
// Brings the photos of a folder into this order; those that it doesn't name follow.
void OrderPhotos(const Database& job, int folder, const QList<int>& photos);

// Puts photos into a folder in the order given, before one of its photos or at its end (0). They may already
// be there. Those in the dustbin (-1) remember the folder that they came from. Returns the folders that
// changed. When it throws on a full disk, some photos may have moved.
QList<int> MovePhotos(ProjectDatabase& job, const QList<int>& photos, int folder, int before = 0);
// Takes photos out of the dustbin, each to the end of the folder that it remembers. Returns the folders that
// received some; a photo without such a folder stays.
QList<int> RestorePhotos(ProjectDatabase& job, const QList<int>& photos);
// Deletes a folder and those below it; their photos go into the dustbin. False when the user gave up: all of
// it is as it was.
bool DeleteFolder(ProjectDatabase& job, int folder, Progress& progress);
// The row of a folder without photos, with all that names it.
void DeleteFolderRow(const Database& job, int folder);

// What the record of a photo holds when it lies in the folder.
PhotoPlace PlaceIn(const ProjectDatabase& job, int folder);
// The record of a photo that comes from one folder into another. What its user typed below the levels of both
// stays as long as the name above it does; the dustbin keeps it for the way back. Returns how many typed
// texts are lost.
int PutInto(PicInfo3& photo, const PhotoPlace& folder, const PicInfo3& from);
// The record of a photo in the dustbin, as of where it lay before: so a copy comes from there, too.
void TakeFromDustbin(const ProjectDatabase& job, PicInfo3& photo);
// How many they would be, were these photos moved there.
int TypedTextsLost(const ProjectDatabase& job, const QList<int>& photos, int folder);
// The names of levels 6 to 10 are the photo's folder note.
void WriteFolderNote(const ProjectDatabase& job, int photo, int folder);

} // namespace PhotoFolders
