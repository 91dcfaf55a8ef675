// A system file handle that closes itself.
#pragma once

#include <QByteArray>
#include <QByteArrayView>

#include <cerrno>
#include <fcntl.h>
#include <unistd.h>
#include <utility>

class FileHandle {
public:
    FileHandle() = default;
    explicit FileHandle(int handle) : m_handle(handle) {}
    FileHandle(FileHandle&& other) noexcept : m_handle(std::exchange(other.m_handle, -1)) {}
    FileHandle& operator=(FileHandle&& other) noexcept {
        std::swap(m_handle, other.m_handle);
        return *this;
    }
    ~FileHandle() { close(); }

    // On failure errno tells why. A pipe in a stranger's job would be waited for in vain; a file may have to
    // come back from another computer first.
    static FileHandle open(const QByteArray& path, int flags, mode_t mode = 0600) {
        const int handle = ::open(path.constData(), flags | O_CLOEXEC | O_NONBLOCK, mode);
        const bool mustWait = handle < 0 && errno == EWOULDBLOCK;
        return FileHandle(mustWait ? ::open(path.constData(), flags | O_CLOEXEC, mode) : handle);
    }

    // A lock of this open file: nothing else that closes the file ends it. On failure errno tells why.
    bool lock(short type, off_t start, off_t length) const {
        struct flock request {};
        request.l_type = type;
        request.l_whence = SEEK_SET;
        request.l_start = start;
        request.l_len = length;
        return fcntl(m_handle, F_OFD_SETLK, &request) == 0;
    }

    // The whole block, or false; errno tells why.
    bool write(QByteArrayView block, off_t start) const {
        while (!block.isEmpty()) {
            const ssize_t count = pwrite(m_handle, block.data(), size_t(block.size()), start);
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) return false;
            block = block.sliced(count);
            start += count;
        }
        return true;
    }

    explicit operator bool() const { return m_handle >= 0; }
    int get() const { return m_handle; }
    // Some drives report a full disk only here.
    bool close() { return m_handle < 0 || ::close(std::exchange(m_handle, -1)) == 0; }

private:
    int m_handle = -1;
};
