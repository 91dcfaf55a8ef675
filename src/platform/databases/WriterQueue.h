// The queue of those who want to change a database, for one connection. SQLite alone would try again and
// again to read the file first, and so hold up the one who is writing.
#pragma once

#include <QDeadlineTimer>

class DatabaseLocks;

class WriterQueue {
public:
    explicit WriterQueue(const DatabaseLocks& locks) : m_locks(locks) {}

    void join() { m_isWaiting = true; }
    // Only one can be next. An outcome, as SQLite's.
    int becomeNext();
    // Until the one who is writing has finished, in the order in which people came. Nothing for who hasn't
    // joined.
    void wait(QDeadlineTimer patience);
    // His turn has come, or he goes on without his change.
    void leave();
    void forgetPlace() { m_isNext = false; } // it got lost with all other locks

private:
    const DatabaseLocks& m_locks;
    bool m_isWaiting = false;
    bool m_isNext = false;
};
