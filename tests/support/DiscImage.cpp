/*
 * Makes a file system inside a plain file in a temporary folder and mounts it on a folder beside
 * it, by running system programs in turn. Once there is a fault, run() skips what follows, so the
 * steps need no checks between them. An Ext disc can be pulled and then put back from the same
 * file.
 */
#include "DiscImage.h"

#include <QDir>
#include <QFile>
#include <QProcess>

#include <fcntl.h>
#include <sys/ioctl.h>
#include <unistd.h>

DiscImage::DiscImage(Format format, int megabytes) {
    const QString image = m_place.filePath("image");
    QDir(m_place.path()).mkdir("disc");
    QFile file(image);
    // Widened before the shift: 2048 megabytes are 2^31 bytes, too many for an int.
    if (!file.open(QIODevice::WriteOnly) || !file.resize(qint64(megabytes) << 20)) {
        m_fault = file.errorString();
        return;
    }
    file.close();
    if (format == Fat) {
        run("mkfs.vfat", {"-s", "16", image}); // the driver gives a folder one cluster: 256 files
        run("fusefat", {"-o", "rw+", image, folder()});
    } else if (format == ExFat) {
        run("mkfs.exfat", {"-c", "32K", image}); // as cards come
        m_device = run("losetup", {"-f", "--show", image});
        run("mount.exfat-fuse", {m_device, folder()});
    } else {
        run("mkfs.ext4", {"-q", image});
        putBack();
    }
}

void DiscImage::pull() {
    constexpr unsigned long shutDown = _IOR('X', 125, quint32);
    quint32 withoutWriting = 2;
    const int disc = open(QFile::encodeName(folder()), O_RDONLY);
    if (ioctl(disc, shutDown, &withoutWriting) != 0) m_fault = "The disc can't be pulled out";
    close(disc);
    // Lazily, so the folder is freed even while files in it are open.
    run("umount", {"-l", folder()});
    run("losetup", {"-d", m_device});
}

void DiscImage::putBack() {
    // Asked for anew each time, as the free loop device may be another one now.
    m_device = run("losetup", {"-f", "--show", m_place.filePath("image")});
    run("mount", {m_device, folder()});
}

// After a fault nothing is unmounted, but a loop device is still given back, say when losetup
// worked and mount didn't. For that the fault is cleared, or run() would do nothing.
DiscImage::~DiscImage() {
    QString fault;
    fault.swap(m_fault);
    if (fault.isEmpty()) run("umount", {folder()});
    m_fault.clear();
    if (!m_device.isEmpty()) run("losetup", {"-d", m_device});
}

// What the program wrote. After the first fault nothing more is run.
QString DiscImage::run(const QString& program, const QStringList& arguments) {
    if (!m_fault.isEmpty()) return {};
    QProcess process;
    process.start(program, arguments);
    const bool isDone = process.waitForFinished() && process.exitStatus() == QProcess::NormalExit;
    if (!isDone || process.exitCode() != 0)
        m_fault = program + ": " +
                  (isDone ? QString::fromLocal8Bit(process.readAllStandardError()) : process.errorString());
    return QString::fromLocal8Bit(process.readAllStandardOutput()).trimmed();
}
