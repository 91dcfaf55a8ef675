/*
 * Keeps a connection from changing rows whose numbers another one has removed. Temporary triggers
 * write removals to tJobChange, which all connections share; look() copies the records of others
 * into the private table GoneElsewhere, and guard triggers refuse changes to the numbers found
 * there. begin() looks inside the new transaction, before the caller changes anything. news()
 * hands the numbers of photos and folders to the windows, and seen() empties the table once they
 * have loaded again. start() has to come first, as it makes the table and the triggers.
 */
#include "JobChanges.h"

#include "JobSchema.h"

#include <QRandomGenerator>

#include <utility>

namespace {

// "Album" tells that its pages were stored, "WholeAlbum" that it is gone. "Drawings" are those of a photo,
// whose places changed, and its figure.
enum Kind { Photo = 1, Folder = 2, Mark = 3, Album = 4, WholeAlbum = 5, Drawings = 6 };

struct Numbered {
    Kind kind;
    const char* table;
    const char* number;
    const char* place; // in the order of all
};
constexpr Numbered numbered[] = {{Photo, "tPicInfo", "PicInfoID", "ViewNo"},
                                 {Folder, "tPicInfoFolder", "FolderID", "ViewNo"},
                                 {WholeAlbum, "tAlbumInfo", "AlbumID", "vno"}};

// A number that is taken from a photo or folder is told to others.
void tellOthers(const Database& job, int writer) {
    // Each table gets two triggers, such as tPicInfoGoneD and tPicInfoGoneU. They are temporary,
    // so they fire for this connection alone and can carry its writer number as a constant. An
    // update counts only when the number itself changes, and the old number is recorded.
    for (const Numbered& n : numbered)
        for (const QString& change : {QString("DELETE"), QString("UPDATE OF %1").arg(n.number)})
            job.execute(
                QString("CREATE TEMP TRIGGER %1Gone%2 AFTER %3 ON main.%1 %4 BEGIN "
                        "INSERT INTO tJobChange (Writer, Kind, Number) VALUES (%5, %6, OLD.%7); END")
                    .arg(n.table, change.left(1), change,
                         change == u"DELETE" ? QString() : QString("WHEN OLD.%1 <> NEW.%1").arg(n.number))
                    .arg(writer)
                    .arg(n.kind)
                    .arg(n.number));
    // The number recorded for a drawing is that of its photo. IS NOT also compares NULL, so a
    // figure that is set for the first time is told, too.
    constexpr const char* changes[][2] = {
        {"DELETE ON main.tPicInfoDra", "1"},
        {"UPDATE OF ViewNo, DraFileName ON main.tPicInfoDra",
         "OLD.ViewNo IS NOT NEW.ViewNo OR OLD.DraFileName IS NOT NEW.DraFileName"},
        {"UPDATE OF FigFileName ON main.tPicInfo", "OLD.FigFileName IS NOT NEW.FigFileName"}};
    int count = 0;
    for (const auto& [change, condition] : changes)
        job.execute(
            QString("CREATE TEMP TRIGGER Drawings%1 AFTER %2 WHEN %3 BEGIN "
                    "INSERT INTO tJobChange (Writer, Kind, Number) VALUES (%4, %5, OLD.PicInfoID); END")
                .arg(++count)
                .arg(change, condition)
                .arg(writer)
                .arg(Drawings));
}

// Refuses a change of what was removed by others. Places in an order are given anew to whatever is there, and
// a number that this program gives to something new can be used again; the windows must still hear of it.
void guard(const Database& job) {
    int count = 0;
    // With "unless" left at 0 the trigger refuses every row whose number is gone. ABORT undoes the
    // failing statement only; the transaction stays open until the caller rolls it back.
    const auto refuse = [&](const QString& event, const QString& table, Kind kind, const QString& number,
                            const QString& unless = "0") {
        job.execute(
            QString(
                "CREATE TEMP TRIGGER Guard%1 BEFORE %2 ON main.%3 "
                "WHEN %4 IN (SELECT Number FROM GoneElsewhere WHERE Kind = %5 AND IsNew = 0) AND NOT (%6) "
                "BEGIN SELECT RAISE(ABORT, '対象の%7ため、変更できません。'); END")
                .arg(++count)
                .arg(event, table, number)
                .arg(kind)
                .arg(unless)
                .arg(kind == Drawings ? "参考図または豆図は、ほかのパソコンで変更された"
                     : kind == WholeAlbum ? "アルバムは、ほかのパソコンで削除された"
                                          : "写真またはフォルダは、ほかのパソコンで削除された"));
    };
    for (const Numbered& n : numbered) {
        // An update that moves the row to another place passes this guard: ViewNo from 3 to 4 goes
        // through, while a change that leaves ViewNo alone is refused.
        refuse("UPDATE", n.table, n.kind, QString("OLD.") + n.number,
               QString("NEW.%1 IS NOT OLD.%1").arg(n.place));
        refuse("DELETE", n.table, n.kind, QString("OLD.") + n.number);
        // The record is marked and not deleted: guards look only at IsNew = 0, but news() still
        // reports the number. A new photo also lifts the guard on the drawings of its number.
        job.execute(
            QString("CREATE TEMP TRIGGER %1New AFTER INSERT ON main.%1 BEGIN "
                    "UPDATE GoneElsewhere SET IsNew = 1 WHERE Kind IN (%2, %3) AND Number = NEW.%4; END")
                .arg(n.table)
                .arg(n.kind)
                .arg(n.kind == Photo ? Drawings : n.kind)
                .arg(n.number));
    }
    // Nothing may be put into a folder that is gone, neither a photo nor another folder.
    refuse("INSERT", "tPicInfo", Folder, "NEW.FolderID2");
    refuse("UPDATE OF FolderID2", "tPicInfo", Folder, "NEW.FolderID2");
    refuse("INSERT", "tPicInfoFolder", Folder, "NEW.ParentID");
    for (const char* table : {"tAlbumPage", "tAlbumPics"})
        refuse("INSERT", table, WholeAlbum, "NEW.AlbumID");
    for (const char* table : {"tPicInfoDra", "tPicInfoDraNote"})
        refuse("UPDATE", table, Drawings, "OLD.PicInfoID");
    refuse("DELETE", "tPicInfoDra", Drawings, "OLD.PicInfoID");
    refuse("INSERT", "tPicInfoDraNote", Drawings, "NEW.PicInfoID");
    refuse("UPDATE OF FigFileName, FigFileFlags", "tPicInfo", Drawings, "OLD.PicInfoID");
    for (const QString& table : JobSchema::photoTables()) {
        refuse("INSERT", table, Photo, "NEW.PicInfoID");
        refuse("UPDATE", table, Photo, "OLD.PicInfoID");
        refuse("DELETE", table, Photo, "OLD.PicInfoID");
    }
}

} // namespace

void JobChanges::start(const Database& job) {
    m_job = job;
    // The range begins at 1 because marks and stored albums are recorded under writer 0.
    m_writer = QRandomGenerator::global()->bounded(1, 0x7fffffff);
    job.execute("CREATE TEMP TABLE GoneElsewhere "
                "(Kind INTEGER, Number INTEGER, IsNew INTEGER DEFAULT 0, PRIMARY KEY (Kind, Number))");
    if (!job.isReadOnly()) {
        tellOthers(job, m_writer);
        guard(job);
    }
    // Both numbers have to belong to one state of the file. A write between the two reads would
    // count as seen, and its removals would never reach GoneElsewhere.
    const Snapshot state(job);
    m_seen = {job.number("PRAGMA data_version"), job.number("SELECT max(ID) FROM tJobChange")};
    m_hasNews = false;
}

void JobChanges::look() {
    // SQLite changes data_version only when another connection has committed, so own writes cause
    // no look. It is read before the last ID: a write in between costs one more look, but no
    // record is missed.
    const int version = m_job.number("PRAGMA data_version");
    if (version == m_seen.version) return;
    const int last = m_job.number("SELECT max(ID) FROM tJobChange");
    // Replacing a row sets IsNew back to 0. A number that was used again here and then removed
    // elsewhere is therefore guarded once more.
    m_job.execute("INSERT OR REPLACE INTO GoneElsewhere (Kind, Number) SELECT Kind, Number FROM tJobChange "
                  "WHERE ID > ? AND ID <= ? AND Writer <> ? AND Kind NOT IN (?, ?)",
                  {m_seen.change, last, m_writer, Mark, Album});
    m_seen = {version, last};
    m_hasNews = true;
    if (whenFound) whenFound();
}

// Others can't write any more when it looks: however busy they are, it takes one turn.
void JobChanges::begin() {
    m_job.begin();
    // An inner begin doesn't look: the outermost one has done so, and its transaction keeps the
    // state it saw.
    if (m_job.transactionDepth() > 1) return;
    m_seenBefore = m_seen;
    try {
        look();
    } catch (...) {
        rollback();
        throw;
    }
}

void JobChanges::rollback() {
    m_job.rollback();
    // The rollback also empties GoneElsewhere of what look() had added. If that was records 101 to
    // 120, m_seen goes back to 100 and the next look reads them again.
    if (m_job.transactionDepth() == 0) m_seen = m_seenBefore; // what was found has gone with it
}

// "records" must already hold a WHERE, since the kinds are added with AND. Albums and drawings are
// left out of the result.
static JobChanges::Gone goneIn(const Database& job, const QString& records, const QVariantList& values = {}) {
    JobChanges::Gone gone;
    for (Query row(job,
                   QString("SELECT DISTINCT Kind, Number FROM %1 AND Kind IN (%2, %3) ORDER BY Number")
                       .arg(records)
                       .arg(Photo)
                       .arg(Folder),
                   values);
         row.next();)
        (row.number(0) == Photo ? gone.photos : gone.folders) << row.number(1);
    return gone;
}

int JobChanges::last(const Database& job) {
    return job.number("SELECT max(ID) FROM tJobChange");
}

// Unlike look(), this doesn't filter by writer: removals by this connection are included.
JobChanges::Gone JobChanges::since(const Database& job, int change) {
    return goneIn(job, "tJobChange WHERE ID > ?", {change});
}

std::optional<JobChanges::Gone> JobChanges::news() {
    if (!m_job.isOpen()) return {};
    if (m_job.transactionDepth() == 0) look();
    // The flag is cleared, so the same find is reported once. The numbers stay in the table until
    // seen(), and a later call returns them again with the new ones.
    if (!std::exchange(m_hasNews, false)) return {};
    return goneIn(m_job, "GoneElsewhere WHERE true");
}

void JobChanges::seen() {
    // With news still waiting, the windows have loaded too early to know of it, so the numbers
    // must stay guarded.
    if (m_job.isOpen() && !m_hasNews) m_job.execute("DELETE FROM GoneElsewhere");
}

bool JobChanges::isPhotoGone(const Database& job, int photo) {
    return job.value("SELECT 1 FROM GoneElsewhere WHERE Kind = ? AND Number = ?", {Photo, photo}).isValid();
}

void JobChanges::leaveMark(const Database& job, int mark) {
    // It has to be written in the same transaction as the work it stands for: then both are
    // committed or neither is.
    job.insert("tJobChange", {{"Writer", 0}, {"Kind", Mark}, {"Number", mark}});
}

bool JobChanges::hasMark(const Database& job, int mark) {
    return job.value("SELECT 1 FROM tJobChange WHERE Kind = ? AND Number = ?", {Mark, mark}).isValid();
}

void JobChanges::albumStored(const Database& job, int album) {
    job.insert("tJobChange", {{"Writer", 0}, {"Kind", Album}, {"Number", album}});
}

// Each storing adds a record with a higher ID, so a window that remembers the ID can tell whether
// the album was stored again since.
int JobChanges::albumVersion(const Database& job, int album) {
    return job.number("SELECT max(ID) FROM tJobChange WHERE Kind = ? AND Number = ?", {Album, album});
}
