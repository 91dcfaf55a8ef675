// The files that belong to the rows of a transaction: new ones vanish when it is rolled back, old ones go
// only when it is committed for good. So every row has its file at any moment.
#pragma once

#include <QString>

#include <functional>
#include <vector>

class TransactionFiles {
public:
    void begin();
    void commit();   // the outermost one deletes, and runs the actions
    void rollback(); // removes what was added since begin
    void rollbackAll();

    // Without a transaction these act at once.
    void add(const QString& path);
    void remove(const QString& path, bool toRecycleBin);
    void afterCommit(std::function<void()> action);

private:
    struct Level {
        std::vector<QString> added;
        std::vector<std::pair<QString, bool>> removed;
        std::vector<std::function<void()>> actions;
    };
    std::vector<Level> m_levels;
};
