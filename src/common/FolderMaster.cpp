/*
 * Looks up the names offered for a folder level, picking the database and query by the level and
 * by the names of the folders above. Candidates() wraps the reading so that a failure gives
 * built-in names for levels 1 and 2 and an empty list for the others.
 */
#include "FolderMaster.h"

#include "Failure.h"
#include "Masters.h"

using FolderMaster::Candidate;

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
    // A query with a single column, as for the spare levels, leaves the reading empty.
    while (row.next())
        list << Candidate{row.text(0), row.columnCount() > 1 ? row.text(1) : QString()};
    return list;
}

static QList<Candidate> readLevel(int level, const QString& workType, const QString& kind) {
    if (level > 5) return read(Masters::get(Master::PicInfo), "SELECT Name FROM tFolderNote ORDER BY viewno");

    const Database master = Masters::get(Master::Folder);
    if (level == 1) return read(master, "SELECT Folder, FolderKana FROM tFolderBunrui ORDER BY code");
    if (level == 2) return read(master, "SELECT Folder, FolderKana FROM tFolderKubun ORDER BY code");
    if (level == 4 && !workType.isEmpty())
        return read(master,
                    "SELECT Folder2, Folder2Kana FROM tFolder1 JOIN tFolder2 USING (code1) "
                    "WHERE Folder1 = ? ORDER BY code1, code2",
                    {workType});
    // Needs both names, since the same kind may stand under several work types. If either is
    // missing, the general query below answers.
    if (level == 5 && !workType.isEmpty() && !kind.isEmpty())
        return read(master,
                    "SELECT Folder3, Folder3Kana FROM tFolder1 JOIN tFolder2 USING (code1) "
                    "JOIN tFolder3 USING (code1, code2) WHERE Folder1 = ? AND Folder2 = ? "
                    "ORDER BY code1, code2, code3",
                    {workType, kind});
    // Reached by level 3, and by 4 and 5 without their parents' names. Levels are two ahead of the
    // tables: level 3 reads tFolder1, level 5 tFolder3. DISTINCT merges entries repeated under
    // different parents.
    return read(
        master,
        QString("SELECT DISTINCT Folder%1, Folder%1Kana FROM tFolder%1 ORDER BY Folder%1").arg(level - 2));
}

QList<Candidate> FolderMaster::Candidates(int level, const QString& workType, const QString& kind) {
    const QList<Candidate> usual = level == 1   ? usualCategories
                                   : level == 2 ? usualSections
                                                : QList<Candidate>();
    return attemptOr(usual, [&] { return readLevel(level, workType, kind); });
}
