/*
 * Edits folder names inside one long transaction that is committed only by keep. Each change
 * becomes a list of SQL steps, which run executes and then appends to m_steps. If something fails,
 * attempt drops the transaction and replays m_steps into a new one, so the log must hold exactly
 * the steps that succeeded, in their order. Reads go straight to the master.
 */
#include "FolderEdits.h"

#include "Failure.h"

using Level = FolderEdits::Level;

Level FolderEdits::workTypes(int depth) {
    // Tables count from 1: depth 1 gives table tFolder2 with code1 and code2, the name in Folder2
    // and the reading in Folder2Kana.
    const QString name = QString("Folder%1").arg(depth + 1);
    return {"t" + name, QStringList{"code1", "code2", "code3"}.mid(0, depth + 1), name, name + "Kana"};
}

Level FolderEdits::photoClasses(bool major) {
    return {major ? "tFolderBunrui" : "tFolderKubun", {"code"}, "Folder", "FolderKana"};
}

// " WHERE code1 = ? AND code2 = ?"
static QString where(const Level& level, qsizetype codes) {
    // The condition that is true for every row lets the others follow with AND, and without codes
    // the whole table is meant.
    QString condition = " WHERE 1";
    for (const QString& code : level.codes.mid(0, codes))
        condition += " AND " + code + " = ?";
    return condition;
}

// The last code column is the entry's own, and the parents fill those before it. It also settles
// the order of equal readings.
QList<FolderEdits::Entry> FolderEdits::list(const Level& level, const QVariantList& parents,
                                            bool byReading) const {
    QList<Entry> entries;
    Query row(
        m_master,
        QString("SELECT %1, %2, %3 FROM %4").arg(level.codes.last(), level.name, level.reading, level.table) +
            where(level, parents.size()) + " ORDER BY " + (byReading ? level.reading + ", " : QString()) +
            level.codes.last(),
        parents);
    while (row.next())
        entries << Entry{row.number(0), row.text(1), row.text(2)};
    return entries;
}

bool FolderEdits::has(const Level& level, const QVariantList& parents, const QString& name) const {
    return m_master.number("SELECT count(*) FROM " + level.table + where(level, parents.size()) + " AND " +
                               level.name + " = ? COLLATE " + Database::collation,
                           parents + QVariantList{name}) > 0;
}

int FolderEdits::add(const Level& level, const QVariantList& parents, const QString& name,
                     const QString& reading) {
    // The new code is one above the highest below the same parents: 1, 2 and 5 give 6. Gaps aren't
    // filled, but the code of a removed last entry is used again.
    const int code = m_master.number("SELECT max(" + level.codes.last() + ") FROM " + level.table +
                                         where(level, parents.size()),
                                     parents) +
                     1;
    // One placeholder for each parent comes before the entry's own: two parents give five in all,
    // three codes, the name and the reading.
    run({{QString("INSERT INTO %1 (%2, %3, %4) VALUES (%5?, ?, ?)")
              .arg(level.table, level.codes.join(", "), level.name, level.reading,
                   QString("?, ").repeated(parents.size())),
          parents + QVariantList{code, name, reading}}});
    return code;
}

void FolderEdits::change(const Level& level, const QVariantList& codes, const QString& name,
                         const QString& reading) {
    run({{QString("UPDATE %1 SET %2 = ?, %3 = ?").arg(level.table, level.name, level.reading) +
              where(level, codes.size()),
          QVariantList{name, reading} + codes}});
}

// The same codes apply to each level. In a deeper table they are only the leading columns, so they
// match everything below the entry.
void FolderEdits::remove(const QList<Level>& levels, const QVariantList& codes) {
    QList<Step> steps;
    for (const Level& level : levels)
        steps << Step{"DELETE FROM " + level.table + where(level, codes.size()), codes};
    run(steps);
}

void FolderEdits::renumber(const Level& level, const QList<Entry>& entries) {
    // Old rows go first, so that new codes can't meet old ones. The whole table is emptied and
    // only the last code column is written, so this suits levels without parents.
    QList<Step> steps{{"DELETE FROM " + level.table, {}}};
    int code = 0;
    for (const Entry& entry : entries)
        steps << Step{QString("INSERT INTO %1 (%2, %3, %4) VALUES (?, ?, ?)")
                          .arg(level.table, level.codes.last(), level.name, level.reading),
                      {++code, entry.name, entry.reading}};
    run(steps);
}

void FolderEdits::run(const QList<Step>& steps) {
    attempt([&] {
        // This inner transaction makes the steps of one edit succeed or fail together, within the
        // long one.
        Transaction all(m_master);
        for (const Step& step : steps)
            m_master.execute(step.sql, step.values);
        all.commit();
    });
    // Reached only when attempt didn't throw, so a failed edit is never replayed.
    m_steps << steps;
}

void FolderEdits::keep() {
    if (m_steps.isEmpty()) return;
    // If the commit throws, the steps stay in the list and the next call can try again.
    attempt([this] { m_transaction->commit(); });
    m_transaction.reset();
    m_steps.clear();
}

// A full disk can end the transaction with all that was done in it. That is done again, now or at the next
// try.
void FolderEdits::attempt(const std::function<void()>& step) {
    try {
        begin();
        step();
    } catch (...) {
        m_transaction.reset();
        try {
            // A failure here is swallowed so that the caller gets the first error. The transaction
            // is then missing, and the next attempt builds it again.
            begin();
        } catch (const Failure&) {
        }
        throw;
    }
}

void FolderEdits::begin() {
    if (m_transaction) return;
    m_transaction.emplace(m_master);
    try {
        for (const Step& step : m_steps)
            m_master.execute(step.sql, step.values);
    } catch (...) {
        // A half replayed transaction must not remain, or the check at the top would take it for
        // complete.
        m_transaction.reset();
        throw;
    }
}
