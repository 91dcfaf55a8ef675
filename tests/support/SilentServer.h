// A drive whose driver never answers, as that of a server that is down. Where the test may not mount one, it
// isn't there: skip the test then.
#pragma once

#include <QTemporaryDir>

#include <fcntl.h>
#include <sys/mount.h>
#include <unistd.h>

class SilentServer {
public:
    SilentServer() : m_driver(open("/dev/fuse", O_RDWR | O_CLOEXEC)) {
        const QByteArray options = "rootmode=40000,user_id=0,group_id=0,fd=" + QByteArray::number(m_driver);
        isThere = m_driver >= 0 && mount("server", QFile::encodeName(path()), "fuse", 0, options) == 0;
    }
    ~SilentServer() {
        answer();
        if (isThere) umount2(QFile::encodeName(path()), MNT_DETACH);
    }
    SilentServer(const SilentServer&) = delete;
    SilentServer& operator=(const SilentServer&) = delete;

    QString path(const QString& file = {}) const { return m_place.filePath(file); }
    // Whoever waits for it gets an error, as does whoever asks from now on.
    void answer() {
        if (m_driver >= 0) close(std::exchange(m_driver, -1));
    }

    bool isThere;

private:
    const QTemporaryDir m_place;
    int m_driver;
};
