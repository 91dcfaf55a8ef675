#include "DatabaseWriter.h"

#include "Failure.h"

#include <QFile>

#include <cerrno>

bool DatabaseWriter::enter() {
    if (m_file) return true;
    for (int attempts = 0; attempts < 3 && !m_file; ++attempts) {
        m_file = FileHandle::open(m_path, O_RDWR | O_CREAT | O_EXCL, 0666);
        if (m_file || errno == ENOENT) continue; // a deleted one can stay for a moment, without being there
        if (errno != EEXIST) throw Failure::fromErrno(errno, QFile::decodeName(m_path));
        if (isActive()) return false;
        ::unlink(m_path);
    }
    if (m_file && m_file.lock(F_WRLCK, 0, 1)) {
        m_mark = FileMark::of(m_file);
        return true;
    }
    leave();
    return false;
}

bool DatabaseWriter::isOurs() const {
    return !m_file || FileMark::of(m_path) == m_mark;
}

void DatabaseWriter::leave(bool isOurs) {
    if (!m_file) return;
    m_file.close(); // first: the server would have to ask this computer whether it still needs the file
    if (isOurs) ::unlink(m_path);
}

bool DatabaseWriter::isActive() const {
    if (m_file) return false;
    const FileHandle file = FileHandle::open(m_path, O_RDONLY);
    return file ? !file.lock(F_RDLCK, 0, 1) : errno != ENOENT;
}
