#include "MasterFiles.h"

#include "Database.h"
#include "DatabaseFile.h"
#include "DatabaseRescue.h"
#include "Failure.h"
#include "FileAccess.h"
#include "InstallFolder.h"
#include "JetFile.h"
#include "Masters.h"
#include "Paths.h"
#include "QuotedRecords.h"
#include "RowCopy.h"
#include "Soundness.h"

#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>

#include <algorithm>

static bool isDatabase(const QString& path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return false;
    const QByteArray start = file.read(20);
    return start.startsWith("SQLite format 3") ||
           start.sliced(qMin<qsizetype>(4, start.size())).startsWith("Standard Jet DB");
}

static bool isWhole(const QString& path) {
    return attemptOr(false, [&] {
        const Database master = Database::open(path, Database::Mode::ReadOnly);
        return !JetFile::isOpenIn(master) && IsDatabaseWhole(master);
    });
}

// A master of ours with the tables that the new one is to have: the one whose place it takes, else as
// shipped.
static QString modelFor(const QString& target) {
    const QString data = InstallFolder::shippedFolder() + "/Data/";
    for (const QString& model : {target, data + QFileInfo(target).fileName(), data + "Folder.dat"})
        if (isWhole(model)) return model;
    throw Failure(Failure::FileNotFound, target);
}

// Tables that the master hasn't are of no use here.
static void takeRows(const Database& source, const Database& master) {
    for (const QString& table : source.tables()) {
        if (!master.hasTable(table)) continue;
        AddMissingColumns(source, master, table);
        master.execute("DELETE FROM " + Database::quoted(table));
        CopyTableRows(source, master, table);
    }
}

static void convert(const QList<Database>& sources, const QString& target) {
    const QString made = target + ".new";
    const auto remove = qScopeGuard([&] { QFile::remove(made); });
    QFile::remove(made);
    Database::copyFile(modelFor(target), made);
    Database master = Database::open(made);
    Transaction transaction(master);
    for (const Database& source : sources)
        takeRows(source, master);
    master.execute("UPDATE tSysInfo SET importable = 0");
    transaction.commit();
    master.close();
    DatabaseFile::settle(target);
    FileAccess::putInPlace(made, target);
}

// Settings of thumbnail sheets. Older versions printed fewer items: the others are off, in the usual font.
static void putPrintSet(const QString& source, const QString& target) {
    constexpr qsizetype head = 11, items = 32, fonts = 35;
    using namespace QuotedRecords;
    const Rows old = fromFile(Paths::readFile(source), Own);
    const auto isFont = [](const QStringList& row) { return row.size() == 7; };
    const auto firstFont = std::find_if(old.begin(), old.end(), isFont);
    const auto behindFonts = std::find_if_not(firstFont, old.end(), isFont);
    if (firstFont - old.begin() < head || behindFonts == old.end())
        throw Failure(Failure::BadFileMode, "サムネイル印刷レイアウトデータを読み取れません。\n" + source);

    Rows rows(old.begin(), firstFont);
    for (qsizetype item = rows.size() - head; item < items; ++item)
        rows << QStringList{QString::number(item) + ",0"};
    rows.append(Rows(firstFont, behindFonts));
    for (qsizetype font = behindFonts - firstFont; font < fonts; ++font)
        rows << QStringList{
            QString::number(font) + "FT", "ＭＳ ゴシック", "10", "False", "False", "False", "0"};
    rows.append(Rows(behindFonts, old.end()));
    Paths::writeFile(target, toFile(rows, Own));
}

// False when it is none of the editions for Windows.
static bool putJetFile(const QString& source, const QString& target) {
    const Database master = Database::open(source, Database::Mode::ReadOnly);
    if (!JetFile::isOpenIn(master)) return false;
    const QString photoWords = Paths::resolve(QFileInfo(source).path() + "/PicInfo.dat");
    const bool lacksUpperLevels = master.hasTable("tFolder1") && !master.hasTable("tFolderBunrui");
    if (lacksUpperLevels && QFileInfo::exists(photoWords))
        MasterFiles::putFolders(source, photoWords, target);
    else
        convert({master}, target);
    return true;
}

bool MasterFiles::put(const QString& source, const QString& target) {
    const Masters::Loan loan;
    if (QFileInfo(source).suffix().compare("thm", Qt::CaseInsensitive) == 0) {
        putPrintSet(source, target);
        return true;
    }
    const Failure refusal(Failure::DatabaseDamaged,
                          "ファイルが壊れているため、現在のデータを残してあります。\n" + source);
    const Soundness found = SoundnessOf(source);
    if (found == Soundness::Unreadable) throw refusal;
    const bool hasTables = isDatabase(source);
    if (hasTables && putJetFile(source, target)) return true;
    if (found == Soundness::Damaged && found < SoundnessOf(target)) throw refusal;
    if (hasTables) {
        DatabaseFile::settle(target);
        Database::copyFile(source, target);
    } else {
        Paths::copyFile(source, target);
    }
    return found == Soundness::Sound;
}

void MasterFiles::makeOurs(const QString& path) {
    const Masters::Loan loan;
    if (!putJetFile(path, path)) return;
    // From a disc it came write-protected.
    QFile::setPermissions(path, QFile::permissions(path) | QFile::WriteOwner);
}

void MasterFiles::putFolders(const QString& source, const QString& photoWords, const QString& target) {
    const Masters::Loan loan;
    convert({Database::open(photoWords, Database::Mode::ReadOnly),
             Database::open(source, Database::Mode::ReadOnly)},
            target);
}
