#include "JobFiles.h"

#include "Database.h"
#include "Failure.h"
#include "FileNames.h"
#include "JetFile.h"
#include "JobCompaction.h"
#include "JobSession.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basShell.h"
#include "mdlLX6App.h"
#include "mdlLXConvKojiDB.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <filesystem>

// --- older data ------------------------------------------------------------------------------------------

// What can't be written is read in a copy, which is converted when it is opened.
static bool convert(const QString& jobFile, QWidget* owner) {
    if (!Database::isWritable(jobFile)) return true;
    const PointerHourglass hourglass;
    QString problem;
    if (!basErrTrap::reported([&] { problem = mdlLXConvKojiDB::ConvertToVersion7(jobFile); })) return false;
    if (!problem.isEmpty()) Messages::warn(owner, problem, "データの変換");
    return problem.isEmpty();
}

static bool isJet(const QString& jobFile) {
    return attemptOr(false,
                     [&] { return JetFile::isOpenIn(Database::open(jobFile, Database::Mode::ReadOnly)); });
}

bool JobFiles::BringUpToDate(const QString& jobFile, int dataVersion, QWidget* owner) {
    constexpr int current = 8, oldestConvertible = 5;
    const bool isFromWindows = isJet(jobFile);
    if (dataVersion >= current && !isFromWindows) return true;
    const QString title = "データの変換";
    const QString origin = QString("選択したデータは %1Lumidex %2.0 で作成されています。\n")
                               .arg(isFromWindows ? "Windows 版の " : "")
                               .arg(dataVersion);
    if (dataVersion < oldestConvertible || isFromWindows) {
        Messages::warn(owner, origin + "このデータの変換には、まだ対応していません。", title);
        return false;
    }
    const QString question =
        QString("このデータを %1 でお使いいただくためにはファイルの変換処理が必要になります。　\n\n"
                "データの変換をおこないますか?\n(変換後のデータでも Lumidex %2.0 で開くことが出来ます。)");
    return Messages::ask(owner, origin + question.arg(mdlLX6App::GetAppTitle()).arg(dataVersion), title) &&
           convert(jobFile, owner);
}

// --- damaged data ----------------------------------------------------------------------------------------

static bool isDamaged(const QString& jobFile) {
    try {
        return Database::open(jobFile, Database::Mode::ReadOnly).text("PRAGMA quick_check(1)") != u"ok";
    } catch (const Failure& failure) {
        return failure.number() == Failure::DatabaseDamaged;
    }
}

bool JobFiles::OfferRepair(const QString& jobFile, QWidget* owner) {
    if (!isDamaged(jobFile)) return false;
    const QString question = "データベースが壊れているため、この工事を読み取れません。修復しますか？\n"
                             "読み取ることのできるデータは、すべて残ります。\n\n";
    if (!Messages::ask(owner, question + jobFile, "データの修復")) return false;
    const PointerHourglass hourglass;
    QString kept;
    if (!basErrTrap::reported([&] { kept = RepairDatabaseFile(jobFile); })) return false;
    if (!kept.isEmpty())
        Messages::warn(owner,
                       "データベースが壊れていたため、読み取ることのできたデータだけで修復しました。\n"
                       "修復前のデータベースは次のファイルに残してあります。\n" +
                           kept,
                       "データの修復");
    return true;
}

// --- opening ---------------------------------------------------------------------------------------------

static QStringList linksOutOf(const QString& jobFolder) {
    const QString photos = Paths::resolve(jobFolder + "/PHOTO");
    if (const QString link = Paths::linkOutOf(jobFolder, photos); !link.isEmpty()) return {link};
    QStringList links;
    std::error_code error; // what can't be listed can't be used either
    std::filesystem::recursive_directory_iterator entry(QFile::encodeName(photos).toStdString(), error);
    for (; !error && entry != std::filesystem::recursive_directory_iterator(); entry.increment(error)) {
        if (!entry->is_symlink(error)) continue;
        const QString path = QFile::decodeName(entry->path().c_str());
        if (!Paths::linkOutOf(jobFolder, path).isEmpty()) links << path;
    }
    return links;
}

// Whoever made the job may have meant files of this user by them.
static void tellOfLinks(const QString& jobFile, QWidget* owner) {
    constexpr int shown = 5;
    const QStringList links = linksOutOf(QFileInfo(jobFile).absolutePath());
    if (links.isEmpty()) return;
    QString text = "工事のフォルダの外を指すリンクがあります。リンク先のファイルは使用しません。\n\n" +
                   links.mid(0, shown).join(u'\n');
    if (links.size() > shown) text += QString("\nほか %1 件").arg(links.size() - shown);
    Messages::warn(owner, text);
}

bool JobFiles::Open(JobSession& session, const QString& jobFile, QWidget* owner) {
    if (!session.open(jobFile) && !(OfferRepair(jobFile, owner) && session.open(jobFile))) return false;
    tellOfLinks(jobFile, owner);
    return true;
}

// --- names -----------------------------------------------------------------------------------------------

QString JobFiles::RefuseName(const QString& name) {
    return FileNames::faults(name, FileNames::Wording::OfFolder).value(0);
}

// --- deleting and renaming -------------------------------------------------------------------------------

// Whether another program has the job open, on this computer or on another one.
static bool isInUse(const QString& jobFile) {
    try {
        Database::open(jobFile, Database::Mode::Exclusive);
    } catch (const Failure& failure) {
        return failure.number() == Failure::DatabaseLocked;
    }
    return false;
}

static bool isFree(const QString& jobFile, QWidget* owner) {
    if (!isInUse(jobFile)) return true;
    Messages::warn(
        owner, "この工事は、ほかのプログラムで開かれています。\n閉じてから、もう一度おこなってください。");
    return false;
}

// The job's database, its photos, and the copies of the database that the program keeps.
static QStringList partsOf(const QString& jobFile) {
    const QDir folder = QFileInfo(jobFile).dir();
    QStringList parts{jobFile};
    for (const QString& name : folder.entryList({"PHOTO", "bak"}, QDir::Dirs))
        parts << folder.filePath(name);
    return parts;
}

bool JobFiles::Delete(const QString& jobFile, QWidget* owner) {
    if (!isFree(jobFile, owner)) return false;
    const QDir folder = QFileInfo(jobFile).dir();
    const QStringList parts = partsOf(jobFile);
    const auto everything = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;
    const bool isAlone = folder.entryList(everything).size() == parts.size();
    const bool whole = isAlone && !basFileIO::IsRootPath(folder.path());
    const bool forGood = basShell::LacksRecycleBin(folder.path());
    if (forGood && !Messages::ask(owner,
                                  "このドライブではデスクトップのごみ箱を使用できません。\n"
                                  "工事データを完全に削除してもよろしいですか?",
                                  "工事の削除", QMessageBox::No, QMessageBox::Warning))
        return false;
    if (basShell::ShellDeleteFiles(whole ? QStringList{folder.path()} : parts, !forGood) == 0) return true;
    Messages::warn(owner, "工事を削除できませんでした。\n" + folder.path());
    return false;
}

QString JobFiles::Rename(const QString& jobFile, const QString& name, QWidget* owner) {
    if (!isFree(jobFile, owner)) return {};
    const QFileInfo folder(QFileInfo(jobFile).path());
    const QString renamed = folder.path() + u'/' + name;
    if (QDir().rename(folder.filePath(), renamed)) return renamed + u'/' + QFileInfo(jobFile).fileName();
    Messages::warn(owner, "フォルダ名を変更できませんでした。\n" + folder.filePath());
    return {};
}
