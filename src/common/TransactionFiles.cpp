#include "TransactionFiles.h"

#include "Failure.h"

#include <QFile>

#include <iterator>

// Where there is no recycle bin the file is deleted, as the user asked.
static void removeFile(const QString& path, bool toRecycleBin) {
    if (!toRecycleBin || !QFile::moveToTrash(path)) QFile::remove(path);
}

template <typename Item>
static void append(std::vector<Item>& to, std::vector<Item>& from) {
    std::move(from.begin(), from.end(), std::back_inserter(to));
}

void TransactionFiles::begin() {
    m_levels.emplace_back();
}

void TransactionFiles::commit() {
    if (m_levels.empty()) return;
    Level done = std::move(m_levels.back());
    m_levels.pop_back();
    if (!m_levels.empty()) {
        Level& outer = m_levels.back();
        append(outer.added, done.added);
        append(outer.removed, done.removed);
        append(outer.actions, done.actions);
        return;
    }
    for (const auto& [path, toRecycleBin] : done.removed)
        removeFile(path, toRecycleBin);
    for (const auto& action : done.actions)
        attempt(action);
}

void TransactionFiles::rollback() {
    if (m_levels.empty()) return;
    const Level undone = std::move(m_levels.back());
    m_levels.pop_back();
    for (const QString& path : undone.added)
        QFile::remove(path);
}

void TransactionFiles::rollbackAll() {
    while (!m_levels.empty())
        rollback();
}

void TransactionFiles::add(const QString& path) {
    if (m_levels.empty()) return;
    m_levels.back().added.push_back(path);
    // A new file under the name of one that was to go stays.
    for (Level& level : m_levels)
        std::erase_if(level.removed, [&](const auto& removed) { return removed.first == path; });
}

void TransactionFiles::remove(const QString& path, bool toRecycleBin) {
    if (m_levels.empty())
        removeFile(path, toRecycleBin);
    else
        m_levels.back().removed.emplace_back(path, toRecycleBin);
}

void TransactionFiles::afterCommit(std::function<void()> action) {
    if (m_levels.empty())
        action();
    else
        m_levels.back().actions.push_back(std::move(action));
}
