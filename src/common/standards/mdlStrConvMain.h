// Makes the texts of photos, folders and jobs conform to the job's photo standard: each with its own
// character mode and byte limit.
#pragma once

#include "PhotoItems.h"
#include "mdlStringConv.h"

class ProjectDatabase;

namespace mdlStrConvMain {

// The open job's mode and limit for an item; throws when no job is open.
TextRule GetRule(const ProjectDatabase& job, PhotoItem item);
ConvertedText Convert(const ProjectDatabase& job, PhotoItem item, const QString& text,
                      bool keepLineBreaks = false);

inline constexpr int MaxLenDataName = 254;
ConvertedText ConvertDataName(const ProjectDatabase& job, const QString& text);
ConvertedText ConvertDataComment(const ProjectDatabase& job, const QString& text);
// Always applied: a name that the file system refuses helps nobody.
ConvertedText ConvertFileName(const QString& text);

} // namespace mdlStrConvMain
