/*
 * Turns folder trees into flat rows of the master's tFolder table or into lines of a text file,
 * and back. In the table the structure itself is the row of level 0, and all its rows share a
 * RegistID; save replaces them as a whole through Writer, and read builds the outline again from
 * levels and parents. In the file a depth before each name carries the tree, which toFile writes
 * and fromFile follows line by line. Both ways rest on parents coming before their children.
 */
#include "RegisteredFolders.h"

#include "Database.h"
#include "Failure.h"
#include "JobFolders.h"
#include "QuotedRecords.h"
#include "Text.h"

#include <QDate>
#include <QHash>

#include <algorithm>
#include <array>

using namespace QuotedRecords;

// Written into new files; fromFile accepts this one and the next, in any letter case.
static const QString heading = QStringLiteral(";Registry Folder File Ver 1.0A");
static const QString olderHeading = QStringLiteral(";Zentrova Lumidex Version 3.0");

// --- in the master --------------------------------------------------------------------------------------

QList<RegisteredFolders::Entry> RegisteredFolders::list(const Database& master) {
    QList<Entry> entries;
    for (Query row(master, "SELECT RegistID, Namae FROM tFolder WHERE Level = 0 ORDER BY FolderID");
         row.next();)
        entries << Entry{row.number(0), row.text(1)};
    return entries;
}

std::optional<FolderOutline> RegisteredFolders::read(const Database& master, int id) {
    FolderOutline structure;
    struct Place {
        QStringList path;
        int level = 0;
    };
    // Starts with 0 for the top of the structure, since its first folders have the ParentID 0 and
    // not the id of the level 0 row.
    QHash<int, Place> places{{0, {}}}; // a row stands behind the one above it
    bool isThere = false;
    for (Query row(master,
                   "SELECT Level, FolderID, ParentID, Namae FROM tFolder WHERE RegistID = ? "
                   "ORDER BY Level > 0, FolderID",
                   {id});
         row.next();) {
        // Tells a structure without folders from an id that has no rows.
        isThere = true;
        const QString name = row.text(3);
        if (row.number(0) == 0) {
            structure.name = name;
        } else if (places.contains(row.number(2))) {
            // Rows whose parent hasn't been read are passed over, and so are those below them.
            const Place above = places[row.number(2)], place{above.path + QStringList{name}, row.number(0)};
            // A folder of level 4 below one of level 2 skips 4 - 2 - 1 = 1 level. Writer adds it
            // again: 2 + 1 + 1 = 4.
            structure.at(place.path).skipped = std::max(0, place.level - above.level - 1);
            places[row.number(1)] = place;
        }
    }
    return isThere ? std::optional(structure) : std::nullopt;
}

namespace {

class Writer {
public:
    Writer(const Database& master, int id) : m_master(master), m_id(id) {}

    // Writes a folder, then all below it, so a parent has a lower id than its children; read sorts
    // by id and relies on that.
    void write(const FolderOutline& outline, int level = 0, int parent = 0) {
        // Also keeps the index into m_places within its bounds.
        if (level > JobFolders::deepestLevel)
            throw Failure(
                Failure::InvalidCall,
                QString("フォルダは %1 階層までしか登録できません。").arg(JobFolders::deepestLevel));
        const int folder = m_next++;
        m_master.insert("tFolder", {{"FolderID", folder},
                                    {"RegistID", m_id},
                                    {"Level", level},
                                    {"ParentID", parent},
                                    {"Namae", outline.name},
                                    {"ViewNo", level == 0 ? 0 : ++m_places[level]}});
        for (const FolderOutline& below : outline.folders)
            write(below, level + below.skipped + 1, level == 0 ? 0 : folder);
    }

private:
    const Database& m_master;
    const int m_id;
    // Asked for once and then counted up, so nobody else may add rows meanwhile; save holds a
    // transaction around it. Its initializer reads m_master, which has to be declared before it.
    int m_next = m_master.nextId("tFolder", "FolderID");
    // With A1 and A2 below A and B1 below B, level 2 gets the numbers 1, 2 and 3.
    std::array<int, JobFolders::deepestLevel + 1> m_places{}; // each level counts through the whole structure
};

} // namespace

// The name is checked against the other structures, so saving under its own name works. The old
// rows go before the new ones are written, and a failure between the two comes before the commit.
int RegisteredFolders::save(const Database& master, const FolderOutline& structure, int id) {
    Transaction transaction(master);
    if (master.number("SELECT count(*) FROM tFolder WHERE Level = 0 AND Namae = ? AND RegistID <> ?",
                      {structure.name, id}) > 0)
        throw Failure(Failure::DuplicateKey,
                      "同名の登録フォルダが存在しています。\r\n名前を変更してください。");
    // Has to come before remove and Writer, which both need the final id.
    if (id == 0) id = master.nextId("tFolder", "RegistID");
    remove(master, id);
    Writer(master, id).write(structure);
    transaction.commit();
    return id;
}

void RegisteredFolders::remove(const Database& master, int id) {
    master.execute("DELETE FROM tFolder WHERE RegistID = ?", {id});
}

// --- in a file ------------------------------------------------------------------------------------------

// Each line has the depth, a full stop and the name. Other programs that read these files know quotes around
// a line, but none inside them.
static QString lineOf(const QString& text) {
    // A leading quote would be read as the start of a quoted line, so such a name is quoted, too.
    return text.contains(u',') || text.startsWith(u'"') ? line({text}, Commas) : text;
}

static void addLines(QStringList& lines, const FolderOutline& outline, int depth) {
    lines << lineOf(QString("%1.%2").arg(depth).arg(outline.name));
    for (const FolderOutline& folder : outline.folders)
        addLines(lines, folder, depth + 1);
}

// Four lines stand before the tree: heading, date, an empty one and the name. The tree repeats the
// name at depth 1, so the first folders have depth 2: "1.Works", "2.Roads", "3.Paving".
QByteArray RegisteredFolders::toFile(const FolderOutline& structure, QStringList* unencodable) {
    QStringList lines{
        heading, ";Make: " + QDate::currentDate().toString("yyyy/M/d"), {}, lineOf(structure.name)};
    addLines(lines, structure, 1);
    return Text::toCp932(lines.join("\r\n") + "\r\n", unencodable);
}

std::optional<FolderOutline> RegisteredFolders::fromFile(const QByteArray& content) {
    const QString text = decoded(content);
    const Rows rows = QuotedRecords::read(text, text.section(u'\n', 0, 0).contains(u'\t') ? Tabs : Commas);
    // Spreadsheets make all rows as long as the longest: with notes beside the names. Else commas are parts
    // of names.
    const bool hasColumns = rows.value(0).size() > 1;
    QStringList lines;
    // Empty cells at the end are padding and go first. A name such as "2.Roads, paved" was split
    // at its comma and is joined again.
    for (QStringList row : rows) {
        while (row.size() > 1 && row.last().trimmed().isEmpty())
            row.removeLast();
        lines << (hasColumns ? row.first() : row.join(u','));
    }
    const QString first = lines.value(0).trimmed();
    if (first.compare(heading, Qt::CaseInsensitive) != 0 &&
        first.compare(olderHeading, Qt::CaseInsensitive) != 0)
        return {};

    FolderOutline structure{lines.value(3).trimmed()};
    // Places are indexes, not pointers, because adding a folder may move its siblings in memory.
    // After "1.S", "2.A", "3.x", "2.B", "3.y" the path of y is 1, 0.
    QHash<int, QList<int>> latest; // of each depth: the places that lead to it
    int depth = 0;
    bool hasRoot = false;
    for (const QString& line : lines.mid(4)) {
        const qsizetype stop = line.indexOf(u'.');
        bool isNumber = false;
        const int number = line.left(std::max<qsizetype>(stop, 0)).trimmed().toInt(&isNumber);
        // A line without a number keeps the depth of the line before it.
        if (isNumber) depth = number;
        const QString name = line.mid(stop + 1).trimmed();
        if (name.isEmpty() || depth < 1) continue;
        // Its name is passed over, as the fourth line gave it already. The empty path makes lines
        // of depth 2 the first folders.
        if (depth == 1 && !hasRoot) { // the structure itself
            hasRoot = true;
            latest[1] = {};
            continue;
        }
        // A further line of depth 1 becomes a folder at the top, and lines of depth 2 behind it go
        // below that one.
        const int above = std::max(depth - 1, 1);
        // Without a line one depth higher before it, a folder has no parent and is left out.
        if (!latest.contains(above)) continue;
        QList<int> path = depth == 1 ? QList<int>() : latest[above];
        FolderOutline* parent = &structure;
        for (const int place : std::as_const(path))
            parent = &parent->folders[place];
        path << int(parent->folders.size());
        parent->folders << FolderOutline{name};
        latest[depth] = path;
    }
    return structure;
}
