#include "Drives.h"

#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>
#include <QStorageInfo>

#include <algorithm>
#include <mntent.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>

static bool isRemovable(const QString& device) {
    // A partition has no such file of its own: its disk, the folder above, has it.
    const QString block =
        QFileInfo(QStringLiteral("/sys/class/block/") + QFileInfo(device).fileName()).canonicalFilePath();
    for (const QString& place : {QStringLiteral("/removable"), QStringLiteral("/../removable")}) {
        QFile file(block + place);
        if (!block.isEmpty() && file.open(QFile::ReadOnly)) return file.readAll().trimmed() == "1";
    }
    return false;
}

Drives::Kind Drives::kindOf(const QStorageInfo& drive) {
    static const QRegularExpression network(
        QStringLiteral("nfs|cifs|smb|sshfs|davfs|afs|ceph|gluster|9p|ncpfs|gvfs"));
    const QString system = QString::fromLatin1(drive.fileSystemType());
    if (system.contains(network)) return Network;
    const QString device = QFileInfo(QString::fromLocal8Bit(drive.device())).canonicalFilePath();
    if (system == u"iso9660" || device.startsWith(u"/dev/sr")) return CdRom;
    return isRemovable(device) ? Removable : Fixed;
}

// Of a drive that isn't a disk of this computer: its file system, server and options, as Linux lists them.
static QByteArray mountOf(const QString& path) {
    struct stat info {};
    if (::stat(QFile::encodeName(path), &info) != 0 || major(info.st_dev) != 0) return {};
    const QByteArray device = " 0:" + QByteArray::number(minor(info.st_dev)) + ' ';
    QFile mounts("/proc/self/mountinfo");
    if (!mounts.open(QIODevice::ReadOnly)) return {};
    for (const QByteArray& mount : mounts.readAll().split('\n'))
        if (mount.contains(device)) return mount.mid(mount.indexOf(" - ") + 3);
    return {};
}

bool Drives::has(const QString& path, Quirk quirk) {
    static constexpr struct {
        Quirk quirk;
        const char* system;       // how its name begins
        const char* option = "";  // only when it was mounted with this one
        const char* without = ""; // ... and not when it was mounted with this one
    } quirks[] = {
        {IsServer, "nfs"},
        {IsServer, "cifs "},
        {IsServer, "fuse."}, // sshfs and the like
        {LocksStayHome, "nfs", "nolock"},
        {LocksStayHome, "nfs", "local_lock=all"},
        {LocksStayHome, "nfs", "local_lock=posix"},
        {LocksStayHome, "cifs ", "nobrl"},
        {LocksStayHome, "fuse."},
        {LosesLocks, "cifs "},
        {KeepsOpenFiles, "cifs "},
        {HasNoFileNumbers, "cifs ", "", ",serverino"},
        {HasNoFileNumbers, "fuse."},
        {TakesNoDatabases, "fuse.gvfsd-fuse "}, // GNOME's
    };
    QByteArray mount = mountOf(path);
    if (mount.startsWith("smb3 ")) mount.replace(0, 5, "cifs "); // another name for the same
    return std::ranges::any_of(quirks, [&](const auto& row) {
        return row.quirk == quirk && mount.startsWith(row.system) && mount.contains(row.option) &&
               (!*row.without || !mount.contains(row.without));
    });
}

QStringList Drives::mountPoints() {
    QStringList places;
    FILE* mounts = setmntent("/proc/self/mounts", "r");
    mntent mount{};
    char line[8192]; // of its own: jobs are listed on several threads
    while (mounts && getmntent_r(mounts, &mount, line, sizeof line))
        places << QFile::decodeName(mount.mnt_dir);
    if (mounts) endmntent(mounts);
    return places;
}

QString Drives::mountPointOf(const QString& folder) {
    QString found;
    for (const QString& place : mountPoints())
        if (place.size() > std::max<qsizetype>(found.size(), 1) && (folder + u'/').startsWith(place + u'/'))
            found = place;
    return found.isEmpty() ? folder : found;
}
