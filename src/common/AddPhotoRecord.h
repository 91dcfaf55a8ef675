// Puts a photo into a folder of a job: its files and all its rows, or nothing.
#pragma once

#include "FreeFileNumbers.h"
#include "PicInfo3.h"

class ProjectDatabase;

// The record's full names tell which files are copied; its folder names and ids count for nothing, those of
// the folder do. Returns the id of the new photo. Throws.
int AddPhoto(ProjectDatabase& job, const PicInfo3& photo, int folder);

// For many photos: where the files that hang on them find room is looked up once.
struct NewPhotoFiles {
    explicit NewPhotoFiles(const ProjectDatabase& job);
    FreeFileNumbers figures, drawings;
};
int AddPhoto(ProjectDatabase& job, const PicInfo3& photo, int folder, NewPhotoFiles& files);

// The same for commands: tells the user of a failure and returns 0.
int AddPhotoRecord(ProjectDatabase& job, const PicInfo3& photo, int folder);
