/*
 * Reads the names that can be offered for a folder level from the master databases. The tables
 * tFolder1 to tFolder3 hold levels 3 to 5, and their rows are tied to their parents by code1,
 * code2 and so on. A job knows its folders only by name, so find first translates the parents'
 * names into codes, and readLevel then lists what stands below those codes. Both public functions
 * have an answer ready for when reading fails.
 */
#include "FolderMaster.h"

#include "Failure.h"
#include "Masters.h"
#include "Text.h"

#include <utility>

using FolderMaster::Candidate;
using FolderMaster::Writing;

static const QList<Candidate> usualCategories = {
    {"工事", "コウジ"},   {"測量", "ソクリョウ"}, {"調査", "チョウサ"}, {"地質", "チシツ"},
    {"広報", "コウホウ"}, {"設計", "セッケイ"},   {"その他", "ソノタ"},
};

static const QList<Candidate> usualSections = {
    {"着手前及び完成写真", "チャクシュマエオヨビカンセイシャシン"},
    {"施工状況写真", "セコウジョウキョウシャシン"},
    {"安全管理写真", "アンゼンカンリシャシン"},
    {"使用材料写真", "シヨウザイリョウシャシン"},
    {"品質管理写真", "ヒンシツカンリシャシン"},
    {"出来形管理写真", "デキガタカンリシャシン"},
    {"災害写真", "サイガイシャシン"},
    {"その他", "ソノタ"},
};

// The first column is the name, the second one the reading.
static QList<Candidate> read(const Database& master, const QString& sql, const QVariantList& values = {}) {
    QList<Candidate> list;
    Query row(master, sql, values);
    // The query for the spare levels has one column only, so the reading stays empty there.
    while (row.next())
        list << Candidate{row.text(0), row.columnCount() > 1 ? row.text(1) : QString()};
    return list;
}

namespace {

// An entry of the master, by its code and those of its parents.
struct Entry {
    // Codes and names run in parallel: index 0 belongs to tFolder1, index 1 to tFolder2.
    QVariantList codes;
    QStringList names;
};

} // namespace

// " WHERE code1 = ? AND code2 = ?"
static QString below(const QVariantList& codes) {
    // The constant 1 lets each condition be appended with AND. Without codes it selects the whole
    // table; with two it becomes " WHERE 1 AND code1 = ? AND code2 = ?", and the codes are bound
    // in the same order.
    QString condition = " WHERE 1";
    for (int i = 1; i <= codes.size(); ++i)
        condition += QString(" AND code%1 = ?").arg(i);
    return condition;
}

// Goes down one table for each name and keeps every match, since a name may occur more than once.
// It starts with a single entry without codes, which stands above all of tFolder1. Once a name has
// no match, the list is empty and stays so to the end.
static QList<Entry> find(const Database& master, const QStringList& names, const Writing& inJob) {
    QList<Entry> found{{}};
    for (int depth = 1; depth <= names.size(); ++depth) {
        const QString& wanted = names[depth - 1];
        // A name of the job matches either as the master has it or as the job would write it.
        // Depth 1 is folder level 3, hence the + 2.
        const auto isWanted = [&](const QString& name) {
            return Text::compareIgnoringCase(name, wanted) == 0 ||
                   Text::compareIgnoringCase(inJob(depth + 2, name), wanted) == 0;
        };
        // The matches of the depth above are taken out and walked while the emptied list collects
        // those of this depth.
        for (const Entry& above : std::exchange(found, {}))
            for (Query row(master,
                           QString("SELECT code%1, Folder%1 FROM tFolder%1").arg(depth) + below(above.codes) +
                               QString(" ORDER BY code%1").arg(depth),
                           above.codes);
                 row.next();)
                if (isWanted(row.text(1)))
                    found << Entry{above.codes + QVariantList{row.number(0)},
                                   above.names + QStringList{row.text(1)}};
    }
    return found;
}

static QList<Candidate> readLevel(int level, const QStringList& parents, const Writing& inJob) {
    if (level > 5) return read(Masters::get(Master::PicInfo), "SELECT Name FROM tFolderNote ORDER BY viewno");

    const Database master = Masters::get(Master::Folder);
    if (level == 1) return read(master, "SELECT Folder, FolderKana FROM tFolderBunrui ORDER BY code");
    if (level == 2) return read(master, "SELECT Folder, FolderKana FROM tFolderKubun ORDER BY code");
    const int depth = level - 2;
    // Without parents, equal names from different parents would be listed several times, so
    // DISTINCT merges them, and they are sorted by reading because codes of different parents
    // can't be compared.
    if (parents.isEmpty())
        return read(master, QString("SELECT DISTINCT Folder%1, Folder%1Kana FROM tFolder%1 "
                                    "ORDER BY Folder%1Kana, Folder%1")
                                .arg(depth));
    QList<Candidate> list;
    // When several parents match, their lists follow one another.
    for (const Entry& parent : find(master, parents, inJob))
        list += read(master,
                     QString("SELECT Folder%1, Folder%1Kana FROM tFolder%1").arg(depth) +
                         below(parent.codes) + QString(" ORDER BY code%1").arg(depth),
                     parent.codes);
    return list;
}

QList<Candidate> FolderMaster::Candidates(int level, const QStringList& parents, const Writing& inJob) {
    // The answer for a failed reading; from level 3 on it is an empty list.
    const QList<Candidate> usual = level == 1   ? usualCategories
                                   : level == 2 ? usualSections
                                                : QList<Candidate>();
    return attemptOr(usual, [&] { return readLevel(level, parents, inJob); });
}

QStringList FolderMaster::OwnNames(const QStringList& parents, const Writing& inJob) {
    return attemptOr(parents, [&] {
        const QList<Entry> found = find(Masters::get(Master::Folder), parents, inJob);
        // The first match wins. For RC橋脚工 in the job this can be ＲＣ橋脚工; names without a match come
        // back unchanged.
        return found.isEmpty() ? parents : found.first().names;
    });
}
