/*
 * Both questions end in one statx call; when it fails, the mark is empty and counts as false.
 */
#include "FileMark.h"

#include "FileHandle.h"

#include <sys/stat.h>

static FileMark markOf(int folder, const char* path, int flags) {
    struct statx info {};
    if (statx(folder, path, flags, STATX_BASIC_STATS | STATX_BTIME, &info) != 0) return {};
    // Where the drive tells no birth time, the inode's last change stands in for it.
    const statx_timestamp& time = info.stx_mask & STATX_BTIME ? info.stx_btime : info.stx_ctime;
    return {info.stx_ino, time.tv_sec, time.tv_nsec};
}

FileMark FileMark::of(const QByteArray& path) {
    return markOf(AT_FDCWD, path, AT_STATX_FORCE_SYNC);
}

FileMark FileMark::of(const FileHandle& file) {
    return markOf(file.get(), "", AT_EMPTY_PATH);
}
