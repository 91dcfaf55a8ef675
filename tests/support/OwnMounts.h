// Disks of a test's own, so that one can be full, or be pulled out.
#pragma once

#include <QByteArray>
#include <QFile>

#include <sched.h>
#include <sys/mount.h>
#include <unistd.h>

// Gives this program mounts of its own. Call it first in "main"; not every system lets it.
inline bool takeOwnMounts() {
    const auto write = [](const char* file, const QByteArray& text) {
        QFile target(file);
        return target.open(QIODevice::WriteOnly | QIODevice::Unbuffered) && target.write(text) == text.size();
    };
    // Below a changed root a program with mounts of its own no longer finds itself.
    QFile mounts("/proc/self/mountinfo");
    if (!mounts.open(QIODevice::ReadOnly) || !mounts.readAll().contains(" / r")) return false; // "/ rw"

    const QByteArray user = QByteArray::number(getuid()), group = QByteArray::number(getgid());
    if (unshare(CLONE_NEWNS) != 0) {
        if (unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0) return false;
        write("/proc/self/setgroups", "deny");
        if (!write("/proc/self/uid_map", user + ' ' + user + " 1") ||
            !write("/proc/self/gid_map", group + ' ' + group + " 1"))
            return false;
    }
    return mount("none", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0;
}
