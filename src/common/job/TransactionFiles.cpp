/*
 * Keeps the file changes of nested transactions on a stack, m_levels: each begin() pushes a level,
 * and commit() or rollback() pops one. An inner commit only hands its lists to the level around
 * it; kept old files are deleted and actions run when the outermost one commits. Changes are
 * written to the notes before the file is touched, and the levels share these notes until the
 * outermost one ends.
 */
#include "TransactionFiles.h"

#include "Database.h"
#include "Failure.h"
#include "Paths.h"

#include <QFile>
#include <QRandomGenerator>

#include <exception>
#include <iterator>
#include <unistd.h>
#include <utility>

template <typename Item>
static void append(std::vector<Item>& to, std::vector<Item>& from) {
    std::move(from.begin(), from.end(), std::back_inserter(to));
}

void TransactionFiles::begin() {
    if (m_levels.empty()) m_isAlone = true;
    m_levels.emplace_back();
}

void TransactionFiles::commit() {
    if (m_levels.empty()) return;
    Level done = std::move(m_levels.back());
    m_levels.pop_back();
    if (!m_levels.empty()) {
        Level& outer = m_levels.back();
        append(outer.added, done.added);
        append(outer.replaced, done.replaced);
        append(outer.actions, done.actions);
        return;
    }
    m_mark = 0;
    const std::unique_ptr<FileNotes> notes = std::move(m_notes); // an action may begin a transaction
    for (const Replaced& file : done.replaced)
        if (!file.kept.isEmpty()) QFile::remove(file.kept);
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
    // Backwards: if one path was replaced twice, the first kept file has the oldest content and
    // must be put back last. An empty kept means that there was no old file, so whatever stands at
    // the path is new.
    for (auto file = undone.replaced.crbegin(); file != undone.replaced.crend(); ++file) {
        if (file->kept.isEmpty())
            removeNew(file->path);
        else if (isAlone())
            FileNotes::putBack(file->kept, file->path);
    }
    for (const QString& path : undone.added)
        removeNew(path);
    if (!m_levels.empty()) return;
    if (!m_isAlone) leaveNotes();
    m_mark = 0;
    m_notes.reset();
}

bool TransactionFiles::isAlone() {
    // Once false it stays false until the next outermost begin(), without asking again: holding
    // the job later says nothing of the time between.
    return m_isAlone = m_isAlone && attempt([this] { m_job.requireHeld(); });
}

void TransactionFiles::removeNew(const QString& path) {
    if (isAlone())
        QFile::remove(path);
    else
        m_left << path;
}

// Whoever came meanwhile may have followed the old ones already.
void TransactionFiles::leaveNotes() {
    if (m_notes) m_notes->leave();
    FileNotes notes(m_folder);
    for (const QString& path : std::exchange(m_left, {}))
        notes.touched(path);
    notes.leave();
}

void TransactionFiles::rollbackAll() {
    while (!m_levels.empty())
        rollback();
}

FileNotes& TransactionFiles::notes() {
    if (!m_notes) m_notes = std::make_unique<FileNotes>(m_folder);
    return *m_notes;
}

void TransactionFiles::add(const QString& path) {
    if (m_levels.empty()) return;
    notes().touched(path);
    m_levels.back().added.push_back(path);
}

void TransactionFiles::takeBack(const QString& path) {
    if (m_levels.empty())
        QFile::remove(path);
    else
        removeNew(path);
    forget(path);
}

void TransactionFiles::forget(const QString& path) {
    // Every level, since the file may have been added in an outer one.
    for (Level& level : m_levels)
        std::erase(level.added, path);
}

void TransactionFiles::replace(const QString& path) {
    if (m_levels.empty()) return;
    // bounded() excludes its upper end, so the mark is 1 to 0x7ffffffe and never 0, which means
    // none. All replacements within one outermost transaction share it.
    if (m_mark == 0) m_mark = QRandomGenerator::global()->bounded(1, 0x7fffffff);
    Replaced file{path, {}};
    if (QFile::exists(path))
        file.kept = path + u'~' + QString::number(QRandomGenerator::global()->generate());
    // Noted before the second name is made, so that a sudden end in between still leaves a trace
    // of it.
    notes().replaced(file.path, file.kept, m_mark);
    // A second name costs nothing; some drives know no such thing.
    if (!file.kept.isEmpty() && ::link(QFile::encodeName(file.path), QFile::encodeName(file.kept)) != 0)
        Paths::copyFile(file.path, file.kept);
    m_levels.back().replaced.push_back(file);
}

void TransactionFiles::leaves(const QString& path) {
    if (!m_levels.empty()) notes().touched(path);
}

void TransactionFiles::afterCommit(std::function<void()> action) {
    if (m_levels.empty())
        action();
    else
        m_levels.back().actions.push_back(std::move(action));
}
