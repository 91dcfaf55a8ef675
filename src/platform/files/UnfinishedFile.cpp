#include "UnfinishedFile.h"

#include "Failure.h"
#include "FileAccess.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>

#include <cerrno>
#include <sys/stat.h>

// What new files deny to others. It can only be read by changing it: before there are other threads.
static const mode_t usualMask = [] {
    const mode_t mask = umask(0);
    umask(mask);
    return mask;
}();

// The target's own name with an ending, as far as names may be long.
static QByteArray nameBeside(const QString& target) {
    constexpr qsizetype longest = 255;
    const QByteArray ending = ".XXXXXX";
    const QFileInfo info(target);
    QString name = info.fileName();
    while (QFile::encodeName(name).size() + ending.size() > longest)
        name.chop(1);
    return QFile::encodeName(info.path() + u'/' + name) + ending;
}

UnfinishedFile::UnfinishedFile(const QString& target, Kind kind) : m_target(target), m_kind(kind) {
    const QFileInfo info(target);
    const bool isReplacement = kind == Kind::Replacement && info.exists();
    if (isReplacement && info.isDir()) throw Failure::fromErrno(EISDIR, target);
    if (isReplacement && Paths::isReadOnly(target)) throw Failure::fromErrno(EACCES, target);

    m_name = nameBeside(target);
    m_file = FileHandle(mkostemp(m_name.data(), O_CLOEXEC));
    if (!m_file) {
        m_name.clear();
        fail();
    }
    const mode_t forGroup = !isReplacement && FileAccess::isShared(info.path()) ? S_IRGRP | S_IWGRP : 0;
    if (isReplacement)
        FileAccess::copy(target, path());
    else
        fchmod(m_file.get(), (0666 & ~usualMask) | forGroup);
}

UnfinishedFile::~UnfinishedFile() {
    if (!m_name.isEmpty()) ::unlink(m_name.constData());
}

void UnfinishedFile::fail() const {
    throw Failure::fromErrno(errno, m_target);
}

QString UnfinishedFile::path() const {
    return QFile::decodeName(m_name);
}

void UnfinishedFile::write(QByteArrayView content) {
    while (!content.isEmpty()) {
        const ssize_t written = ::write(m_file.get(), content.data(), size_t(content.size()));
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) fail();
        content = content.sliced(written);
    }
}

void UnfinishedFile::copy(const QString& source) {
    const FileHandle file = FileHandle::open(QFile::encodeName(source), O_RDONLY);
    struct stat status;
    if (!file || fstat(file.get(), &status) != 0) throw Failure::fromErrno(errno, source);
    if (!S_ISREG(status.st_mode)) throw Paths::notPlain(source);
    struct statx fresh {}; // see basFileTime::LastWrite
    if (statx(file.get(), "", AT_EMPTY_PATH | AT_STATX_FORCE_SYNC, STATX_MTIME, &fresh) == 0)
        status.st_mtim = {fresh.stx_mtime.tv_sec, fresh.stx_mtime.tv_nsec};
    m_times = {status.st_atim, status.st_mtim};

    // The system copies on its own, without a way through this program, as far as it can. The loop below does
    // the rest, and tells what went wrong.
    while (copy_file_range(file.get(), nullptr, m_file.get(), nullptr, 1 << 30, 0) > 0) {
    }
    QByteArray buffer(1 << 17, Qt::Uninitialized);
    for (;;) {
        const ssize_t size = ::read(file.get(), buffer.data(), size_t(buffer.size()));
        if (size < 0 && errno == EINTR) continue;
        if (size < 0) throw Failure::fromErrno(errno, source);
        if (size == 0) break;
        write({buffer.constData(), size});
    }
}

void UnfinishedFile::setTime(const QDateTime& lastWrite) {
    const qint64 time = lastWrite.toMSecsSinceEpoch();
    m_times = {timespec{0, UTIME_OMIT}, timespec{time / 1000, time % 1000 * 1'000'000}};
}

// Some servers' drives forget times that a file gets while it's still open (Linux 6.1).
void UnfinishedFile::finish(Paths::Durability durability) {
    if (durability == Paths::Durability::OnDisk && fsync(m_file.get()) != 0) fail();
    if (durability == Paths::Durability::OnItsWay)
        sync_file_range(m_file.get(), 0, 0, SYNC_FILE_RANGE_WRITE); // only a hint
    if (!m_file.close()) fail();
    if (m_times) utimensat(AT_FDCWD, m_name.constData(), m_times->data(), 0);
    const auto rename = m_kind == Kind::New ? FileAccess::renameNew : FileAccess::rename;
    if (!rename(path(), m_target)) fail();
    m_name.clear();
}
