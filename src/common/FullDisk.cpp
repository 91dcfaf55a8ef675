/*
 * Applies a change to photos in batches; on a full disk it deletes the thumbnails of those still
 * to do and retries.
 */
#include "FullDisk.h"

#include "Failure.h"
#include "Paths.h"
#include "ProjectDatabase.h"
#include "mdlLXCommon.h"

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
    for (qsizetype at = 0; at < photos.size();) {
        try {
            change(photos.mid(at, size));
            at += size;
        } catch (const Failure& failure) {
            // The position moves only after success, so a failed batch is repeated whole and must
            // have left nothing behind. A size of 50 shrinks to 5, then 1, where a full disk is
            // passed on.
            if (failure.number() != Failure::DiskFull || size == 1) throw;
            makeRoom(job, photos.mid(at));
            size = std::max(size / 10, qsizetype(1));
        }
    }
}
