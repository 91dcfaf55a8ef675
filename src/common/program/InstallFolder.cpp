/*
 * Brings the user's copy of the shipped files up to date, guided by a record of each file's size,
 * time and hash. A file that still matches its record is replaced by a newer one, and one that the
 * user has changed stays. Changed databases only gain the tables and columns they lack, and
 * masters that can't be read are rebuilt first. Trouble with one file doesn't stop the others, and
 * the records are saved before any repair is reported.
 */
#include "InstallFolder.h"

#include "DatabaseFile.h"
#include "DatabaseNames.h"
#include "DatabaseRescue.h"
#include "Failure.h"
#include "FileAccess.h"
#include "FileStamp.h"
#include "Paths.h"
#include "RowCopy.h"
#include "UnpackedProgram.h"
#include "mdlLX6App.h"

#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDirIterator>
#include <QFileInfo>
#include <QHash>
#include <QScopeGuard>

namespace {

// Empty when the file can't be read. An empty hash in a record never counts as a match.
QString hashOf(const QString& path) {
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    return file.open(QFile::ReadOnly) && hash.addData(&file) ? QString::fromLatin1(hash.result().toHex())
                                                             : QString();
}

// The files as they were when they were put into the install folder: so they tell whether the user has
// changed one, and whether a newer one ships. One line a file: size, time, path and hash, apart by tabs.
class Records {
public:
    struct Record {
        FileStamp stamp;
        QString hash;
    };

    explicit Records(const QString& folder) : m_path(folder + QStringLiteral("/.shipped")) {
        QFile file(m_path);
        if (!file.open(QFile::ReadOnly)) return;
        for (const QString& line : QString::fromUtf8(file.readAll()).split(u'\n')) {
            const QStringList fields = line.split(u'\t');
            // This drops the empty piece after the last line break. A line without a hash is
            // accepted, and update() adds the hash once the file equals the shipped one.
            if (fields.size() >= 3)
                m_records.insert(fields[2],
                                 {{fields[0].toLongLong(), fields[1].toLongLong()}, fields.value(3)});
        }
    }

    Record of(const QString& name) const { return m_records.value(name); }

    void set(const QString& name, const FileStamp& stamp, const QString& hash) {
        m_records.insert(name, {stamp, hash});
        m_changed = true;
    }

    // Whoever copies a home folder may lose the times of all files.
    bool isAsRecorded(const QString& name, const QString& path) const {
        const FileStamp now = FileStamp::of(path);
        const Record record = of(name);
        // The hash is worked out only when the time differs but the size doesn't, which spares
        // reading most files at each start.
        return now == record.stamp ||
               (now.size == record.stamp.size && !record.hash.isEmpty() && record.hash == hashOf(path));
    }

    void save() const {
        if (!m_changed) return;
        QString text;
        // Name and hash go in with one call, so that a file name containing something like %4
        // isn't taken for a placeholder.
        for (const auto& [name, record] : m_records.asKeyValueRange())
            text += QStringLiteral("%1\t%2\t%3\t%4\n")
                        .arg(record.stamp.size)
                        .arg(record.stamp.time)
                        .arg(name, record.hash);
        Paths::writeFile(m_path, text.toUtf8());
    }

private:
    QString m_path;
    QHash<QString, Record> m_records;
    bool m_changed = false;
};

bool isDatabase(const QString& path) {
    QFile file(path);
    return file.open(QFile::ReadOnly) && file.read(15) == "SQLite format 3";
}

// Tables (with their rows) and columns that only the shipped database has. What the user's holds stays.
void addMissing(const Database& shipped, const Database& own) {
    // One transaction, so that a failure doesn't leave a table without its rows.
    Transaction transaction(own);
    for (const QString& table : shipped.tables()) {
        if (!own.hasTable(table)) {
            // Descending order puts "table" before "index", as an index needs its table. Indexes
            // without SQL are those that SQLite makes by itself along with the table.
            for (Query part(shipped,
                            "SELECT sql FROM sqlite_master WHERE tbl_name = ? AND sql IS NOT NULL AND "
                            "type IN ('table', 'index') ORDER BY type DESC",
                            {table});
                 part.next();)
                own.execute(part.text(0));
            CopyTableRows(shipped, own, table);
            continue;
        }
        // Tables that both have get columns only. Rows that the user has deleted don't come back.
        AddMissingColumns(shipped, own, table);
    }
    transaction.commit();
}

// Jobs are repaired by their own command.
bool isDamagedMaster(const QString& path) {
    if (!path.endsWith(QStringLiteral(".dat"), Qt::CaseInsensitive)) return false;
    try {
        // SQLite reads little when it opens a file, so the tables are asked for to bring damage to
        // light. Other failures, such as a locked file, don't count as damage.
        Database::open(path, Database::Mode::ReadOnly).tables();
        return false;
    } catch (const Failure& failure) {
        return failure.number() == Failure::DatabaseDamaged;
    }
}

// What can still be read stays, the rest is as shipped. The damaged file stays beside it.
void repair(const QString& shipped, const QString& master) {
    // The new master is built beside the old one and put in place last, so a failure on the way
    // leaves the old one where it is. The guard clears the half-made file away on every exit.
    const QString made = master + QStringLiteral(".new");
    const auto remove = qScopeGuard([&] { QFile::remove(made); });
    QFile::remove(made);
    const bool isRescued = attempt([&] {
        RescueDatabase(DatabaseFile(master, false, false), made);
        // Fills in from the shipped master the tables and columns that couldn't be rescued.
        addMissing(Database::open(shipped, Database::Mode::ReadOnly), Database::open(made));
    });
    if (!isRescued) Paths::copyFile(shipped, made);
    Paths::copyFile(master, master + QStringLiteral(".damaged"));
    DatabaseFile::settle(master);
    FileAccess::putInPlace(made, master);
}

} // namespace

QString InstallFolder::shippedFolder() {
    return QDir::cleanPath(QCoreApplication::applicationDirPath() + QStringLiteral("/../install-data"));
}

bool InstallFolder::isOwn(const QString& file) {
    const QString folder = mdlLX6App::GetAppPath();
    // An empty file holds no work, whatever the records say.
    return FileStamp::of(file).size > 0 &&
           !Records(folder).isAsRecorded(QDir(folder).relativeFilePath(file), file);
}

void InstallFolder::update() {
    if (!UnpackedProgram::folder().isEmpty()) return;
    update(shippedFolder(), mdlLX6App::GetAppPath());
}

void InstallFolder::update(const QString& shippedFolder, const QString& installFolder) {
    QDir().mkpath(installFolder);
    Records records(installFolder);
    QStringList repaired;
    QDirIterator files(shippedFolder, QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        const QString source = files.next();
        const QString name = QDir(shippedFolder).relativeFilePath(source);
        const QString target = Paths::resolve(installFolder + u'/' + name);

        const FileStamp shipped = FileStamp::of(source);
        const FileStamp installed = FileStamp::of(target);
        // The file is already the shipped one, so at most its record is brought up to date.
        if (installed == shipped) {
            const Records::Record recorded = records.of(name);
            if (!(recorded.stamp == shipped) || recorded.hash.isEmpty())
                records.set(name, shipped, hashOf(source));
            continue;
        }
        // A database whose last change was cut off gets its journal back when it is opened.
        const bool changed =
            !records.isAsRecorded(name, target) || QFileInfo::exists(target + DatabaseNames::journal);
        // A size below zero means that there is no file yet, and it is copied further down.
        // Copying over a database with a journal would leave SQLite a journal that belongs to
        // other contents.
        if (installed.size >= 0 && changed) {
            if (isDatabase(source) && isDamagedMaster(target) && attempt([&] { repair(source, target); }))
                repaired << target;
            // Once for each shipped version.
            const QString completed = name + QStringLiteral(" (tables)");
            // The extra record holds the stamp of the shipped version whose tables were added.
            // Without it, tables that the user has removed would return at every start. Changed
            // files that aren't databases are left alone here.
            if (records.of(completed).stamp == shipped || !isDatabase(source)) continue;
            attempt([&] {
                addMissing(Database::open(source, Database::Mode::ReadOnly), Database::open(target));
                // Set only after success, so that a failed attempt is repeated at the next start.
                records.set(completed, shipped, {});
            });
            continue;
        }

        attempt([&] {
            QDir().mkpath(QFileInfo(target).path());
            Paths::copyFile(source, target);
            // The stamp is taken from the copy, since that is the file later runs compare. If
            // copying throws, the old record stays.
            records.set(name, FileStamp::of(target), hashOf(source));
        });
    }
    attempt([&] { records.save(); });
    if (!repaired.isEmpty())
        throw Failure(Failure::DatabaseDamaged,
                      QStringLiteral("マスタのファイルが壊れていたため、修復しました。\n"
                                     "足りない内容は、マスタデータのバックアップから復元してください。\n\n") +
                          repaired.join(u'\n'));
}
