/*
 * Runs a change over photos in batches and, when the disk is full, deletes thumbnails and tries
 * the same batch again with fewer photos. Another failure, or a full disk after the whole job's
 * thumbnails went, is passed on to the caller.
 */
#include "FullDisk.h"

#include "Failure.h"
#include "JobFolders.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "mdlLXCommon.h"
#include "mdlLXConst.h"

#include <algorithm>

void FullDisk::makeRoom(const ProjectDatabase& job, const QList<int>& photos) {
    for (const int photo : photos) {
        const QString name =
            job.RequireConnection().text("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = ?", {photo});
        if (const auto path = Paths::childFile(job.GetPicFolder(), name))
            mdlLXCommon::DeleteThumbnailFiles(*path);
    }
}

void FullDisk::inSteps(ProjectDatabase& job, const QList<int>& photos, qsizetype size,
                       const std::function<void(const QList<int>&)>& change) {
    bool hasOthers = true; // with their thumbnails
    for (qsizetype at = 0; at < photos.size();) {
        try {
            change(photos.mid(at, size));
            at += size;
        } catch (const Failure& failure) {
            if (failure.number() != Failure::DiskFull || !hasOthers) throw;
            // From size 100 a full disk leads to 10, then 1, each time without the thumbnails of
            // the photos still to do. Failing at 1 clears the whole job's, and the next full disk
            // throws.
            hasOthers = size > 1;
            makeRoom(job, hasOthers ? photos.mid(at)
                                    : JobFolders::GetFolderTreePhotoIDs(job.RequireConnection(),
                                                                        mdlLXConst::WholeJob));
            size = std::max(size / 10, qsizetype(1));
        }
    }
}
