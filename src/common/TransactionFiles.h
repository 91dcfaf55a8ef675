// The files that belong to the rows of a transaction: new ones vanish when it is rolled back, old ones go
// only when it is committed for good. So every row has its file at any moment.
#pragma once

#include <QString>

#include <functional>
#include <vector>

class TransactionFiles {
public:
    void begin();
    // The outermost one deletes, and runs the actions: all of them, then it throws the first failure.
    void commit();
    void rollback(); // removes what was added since begin
    void rollbackAll();

    // Without a transaction these act at once.
    void add(const QString& path);
    void remove(const QString& path);
    void afterCommit(std::function<void()> action);

private:
    struct Level {
        std::vector<QString> added;
        std::vector<QString> removed;
        std::vector<std::function<void()>> actions;
    };
    std::vector<Level> m_levels;
};
