/*
 * Keeps a stack of levels, one for each open transaction, with files added, files to remove and
 * actions to run. An inner commit hands its lists to the level outside, and the outermost one
 * deletes the files and runs the actions. A rollback deletes the files its level added and forgets
 * the rest. With no level open, removals and actions happen at once.
 */
#include "TransactionFiles.h"

#include <QFile>

#include <exception>
#include <iterator>

template <typename Item>
static void append(std::vector<Item>& to, std::vector<Item>& from) {
    std::move(from.begin(), from.end(), std::back_inserter(to));
}

void TransactionFiles::begin() {
    m_levels.emplace_back();
}

void TransactionFiles::commit() {
    if (m_levels.empty()) return;
    // Taken off the stack before anything runs, so an action of the outermost commit that calls
    // remove or afterCommit finds no level and takes effect at once.
    Level done = std::move(m_levels.back());
    m_levels.pop_back();
    if (!m_levels.empty()) {
        Level& outer = m_levels.back();
        append(outer.added, done.added);
        append(outer.removed, done.removed);
        append(outer.actions, done.actions);
        return;
    }
    for (const QString& path : done.removed)
        QFile::remove(path);
    // One failing action doesn't stop the others; the first failure is passed on after the last
    // action.
    std::exception_ptr failure;
    for (const auto& action : done.actions) {
        try {
            action();
        } catch (...) {
            if (!failure) failure = std::current_exception();
        }
    }
    if (failure) std::rethrow_exception(failure);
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
        std::erase(level.removed, path);
}

void TransactionFiles::remove(const QString& path) {
    if (m_levels.empty())
        QFile::remove(path);
    else
        m_levels.back().removed.push_back(path);
}

void TransactionFiles::afterCommit(std::function<void()> action) {
    if (m_levels.empty())
        action();
    else
        m_levels.back().actions.push_back(std::move(action));
}
