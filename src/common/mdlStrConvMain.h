// Makes the texts of photos, folders and jobs conform to the job's photo standard: each with its own
// character mode and byte limit.
#pragma once

#include "PhotoItems.h"

#include <QString>

class ProjectDatabase;

namespace mdlStrConvMain {

// The open job's mode and limit for an item; throws when no job is open.
TextRule GetRule(const ProjectDatabase& job, PhotoItem item);
QString Convert(const ProjectDatabase& job, PhotoItem item, const QString& text, bool keepLineBreaks = false);

inline constexpr int MaxLenDataName = 254;
QString ConvertDataName(const ProjectDatabase& job, const QString& text);
QString ConvertDataComment(const ProjectDatabase& job, const QString& text);
// Always applied: a name that the file system refuses helps nobody.
QString ConvertFileName(const ProjectDatabase& job, const QString& text);

} // namespace mdlStrConvMain
