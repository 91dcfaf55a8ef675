/*
 * Polls every 10 ms for the lock of the next place, then for the writer to be gone; leave gives
 * the place back.
 */
#include "WriterQueue.h"

#include "DatabaseLocks.h"

#include <QThread>

#include <sqlite3.h>
#include <utility>

int WriterQueue::becomeNext() {
    const int code = m_isNext ? SQLITE_OK : m_locks.set(DatabaseLocks::all(LockRanges::next));
    m_isNext = code == SQLITE_OK;
    return code;
}

// Running out of patience isn't reported, and a place once taken stays held until leave.
void WriterQueue::wait(QDeadlineTimer patience) {
    while (m_isWaiting && !patience.hasExpired()) {
        if (becomeNext() == SQLITE_OK && !m_locks.isReserved()) return;
        QThread::msleep(10);
    }
}

void WriterQueue::leave() {
    m_isWaiting = false;
    if (std::exchange(m_isNext, false)) m_locks.free(DatabaseLocks::all(LockRanges::next));
}
