/*
 * Takes a job from the file that was picked to one that can be opened, and repairs, deletes or
 * renames a closed one. Open and BringUpToDate pass the same two gates in the same order: links
 * leading out of the folder are settled first, then use by a colleague. Open falls back on
 * OfferRepair, which ends in Repair and is followed by a second attempt. Repair, Delete and Rename
 * begin with IsFree instead, which refuses a job in use and doesn't offer to take it over.
 * Refusals come back as false or as an empty string.
 */
#include "JobFiles.h"

#include "Background.h"
#include "Database.h"
#include "DatabaseRescue.h"
#include "DatabaseUser.h"
#include "Failure.h"
#include "FileAccess.h"
#include "FileNames.h"
#include "JobCompaction.h"
#include "JobLinks.h"
#include "JobParts.h"
#include "JobSession.h"
#include "Messages.h"
#include "OlderJobs.h"
#include "PointerHourglass.h"
#include "ProgressWindow.h"
#include "basErrTrap.h"
#include "basFileExist.h"
#include "basFileIO.h"
#include "basShell.h"
#include "mdlLX6App.h"
#include "mdlLXConvKojiDB.h"

#include <QDir>
#include <QFileInfo>

#include <optional>

using namespace std::chrono_literals;

// --- a stranger's job -------------------------------------------------------------------------------------

// The user may have moved a folder with photos to a larger disk himself.
static QString movedFolders(const QStringList& links) {
    // Lists only links to folders that have something in them, each with its real place. Links to
    // files, to empty folders or to nothing are left out, and without any entry the whole
    // paragraph is dropped from the question.
    QString text;
    for (const QString& link : links)
        if (QFileInfo(link).isDir() && !QDir(link).isEmpty())
            text += QDir::toNativeSeparators(link) + "\n　→ " + QFileInfo(link).canonicalFilePath() + '\n';
    return text.isEmpty()
               ? text
               : "\n\n次のフォルダのファイルは、リンク先にあります。リンクを取り除くと、工事に表示されなくな"
                 "ります。\n"
                 "ご自分で移動した場合は [いいえ] を選び、リンクの代わりに、リンク先のフォルダを元の場所へ"
                 "戻してください。\n" +
                     text.trimmed();
}

// Before anything else is done with the job's files.
static bool isWithoutLinks(const QString& jobFile, QWidget* owner) {
    // The whole folder of the job is searched, not just the path of its file.
    const QStringList links = JobLinks::in(QFileInfo(jobFile).absolutePath());
    if (links.isEmpty()) return true;
    if (!Messages::ask(owner,
                       "工事のフォルダに、フォルダの外を指すリンクがあります。\n"
                       "このまま開くと、リンク先のファイルが変更されることがあります。\n\n" +
                           Messages::listOf(links, 5) + movedFolders(links) +
                           "\n\nリンクを取り除いて、工事を開きますか？\n（リンク先のファイルは変更しません）",
                       {}, QMessageBox::No, QMessageBox::Warning))
        return false;
    // Stops at the first link that can't be removed, and the job stays closed; links removed
    // before that one are not put back.
    for (const QString& link : links) {
        if (QFile::remove(link)) continue;
        Messages::warn(owner, "リンクを取り除けないため、工事を開けません。\n" + link);
        return false;
    }
    return true;
}

// --- a colleague's job ------------------------------------------------------------------------------------

// A server first asks the computers that have the job to let others in. It waits a minute for one that
// sleeps.
static bool isReached(const QString& jobFile, QWidget* owner) {
    // Opening runs in the background because it can block for long. Whether it succeeds isn't
    // looked at: true means only that an answer came, and a file that can't be opened shows up in
    // later steps. The task has its own copy of the path.
    const std::future<bool> answer = inBackground([jobFile] { return QFile(jobFile).open(QFile::ReadOnly); });
    // An answer within a second spares the user the progress window.
    if (answer.wait_for(1s) == std::future_status::ready) return true;
    ProgressWindow window(owner, "データを開く", "工事データを開くのを中止しますか?");
    const QString colleague = DatabaseUser::colleague(jobFile);
    const QString user =
        colleague.isEmpty() ? colleague : "この工事は、" + colleague + "が使用しています。\n";
    // Each turn waits up to 20 ms, so the window gets about 50 steps a second, and cancelling
    // takes effect at the next one.
    while (answer.wait_for(20ms) != std::future_status::ready)
        if (!window.step(0, user + "サーバーの応答を待っています...")) return false;
    return true;
}

// A colleague's computer may have broken down, or he forgot to close the job.
static bool takesOver(const QString& jobFile, QWidget* owner) {
    // Comes before the questions about the user, so that these don't start on a server that hasn't
    // answered yet.
    if (!isReached(jobFile, owner)) return false;
    // Stays false unless a path below proves otherwise, so a failure while asking for the user or
    // taking over also ends as "not free".
    bool isFree = false;
    basErrTrap::reported([&] {
        const QString user = DatabaseUser::other(jobFile);
        const QString question =
            "この工事は、%1が使用しています。\n\n"
            "その人がもう使用していないことを確認できたときは、引き継いで開くことができます。\n"
            "引き継ぐと、その人はまだ保存していない変更を保存できなくなります。\n\n"
            "引き継いで開きますか?";
        isFree = user.isEmpty();
        if (isFree || !Messages::ask(owner, question.arg(user), {}, QMessageBox::No, QMessageBox::Warning))
            return;
        const PointerHourglass hourglass;
        DatabaseUser::takeOver(jobFile);
        // Only after takeOver has returned; if it throws, this line is skipped.
        isFree = true;
    });
    return isFree;
}

bool JobFiles::IsFree(const QString& jobFile, QWidget* owner) {
    try {
        // Being in use is reported as a Failure, whose description becomes the warning. Other
        // kinds of exceptions pass through to the caller.
        JobParts::requireFree(jobFile);
        return true;
    } catch (const Failure& failure) {
        Messages::warn(owner, failure.description());
        return false;
    }
}

// --- older data ------------------------------------------------------------------------------------------

static bool upgrade(const QString& jobFile, QWidget* owner) {
    const PointerHourglass hourglass;
    QString problem;
    // Conversion can fail in two ways: by an exception, which reported() deals with, or by
    // returning a text, which is shown below. Only an empty text without an exception counts as
    // done.
    if (!basErrTrap::reported([&] { problem = mdlLXConvKojiDB::ConvertToVersion7(jobFile); })) return false;
    if (!problem.isEmpty()) Messages::warn(owner, problem, "データの変換");
    return problem.isEmpty();
}

// The version from which a job is opened as it is: 7 gets the question about conversion, 8 does
// not.
constexpr int current = 8;

// Nothing when the job can't be read, because a colleague has it alone: the user has been told.
static std::optional<int> versionOf(const QString& jobFile) {
    try {
        return mdlLXConvKojiDB::GetDataVersion(Database::open(jobFile, Database::Mode::ReadOnly));
    } catch (const Failure& failure) {
        // A damaged job passes as current so that no conversion is tried on it and BringUpToDate
        // returns its file.
        if (failure.number() == Failure::DatabaseDamaged) return current; // "Open" offers the repair
        basErrTrap::ShowErrorMessage();
        return {};
    }
}

QString JobFiles::BringUpToDate(const QString& jobFile, QWidget* owner) {
    if (!isWithoutLinks(jobFile, owner) || !takesOver(jobFile, owner)) return {};
    // The result may be another file than the one passed in, so all that follows works with it and
    // no longer with jobFile.
    const QString file = OlderJobs::BringUpToDate(jobFile, owner);
    if (file.isEmpty() || !Database::isWritable(file)) return file; // what can't be written is read in a copy
    const std::optional<int> version = versionOf(file);
    if (!version) return {};
    if (*version >= current) return file;
    // The second marker is %2 with ".0" as plain text after it: version 6 reads "6.0", in both
    // places.
    const QString question =
        QString("選択したデータは Lumidex %2.0 で作成されています。\n"
                "このデータを %1 でお使いいただくためにはファイルの変換処理が必要になります。　\n\n"
                "データの変換をおこないますか?\n(変換後のデータでも Lumidex %2.0 で開くことが出来ます。)")
            .arg(mdlLX6App::GetAppTitle())
            .arg(*version);
    // The file is returned only when the user agrees and the conversion succeeds; otherwise the
    // result is empty and there is no job to open.
    return Messages::ask(owner, question, "データの変換") && upgrade(file, owner) ? file : QString();
}

// --- damaged data ----------------------------------------------------------------------------------------

static bool isDamaged(const QString& jobFile) {
    // Damage shows in two ways: the database opens but isn't whole, or opening it fails with that
    // very number. Any other failure, such as a job that can't be reached, is no reason to offer a
    // repair.
    try {
        return !IsDatabaseWhole(Database::open(jobFile, Database::Mode::ReadOnly));
    } catch (const Failure& failure) {
        return failure.number() == Failure::DatabaseDamaged;
    }
}

bool JobFiles::OfferRepair(const QString& jobFile, QWidget* owner) {
    // Looks for damage first, read-only, so a sound job raises no questions. The links are checked
    // here too because this can be called without Open, and a repair writes.
    if (!isDamaged(jobFile) || !isWithoutLinks(jobFile, owner)) return false;
    if (!Database::isWritable(jobFile)) {
        Messages::warn(
            owner,
            "データベースが壊れているため、この工事を読み取れません。\n"
            "修復するには、書き込みのできるフォルダへ工事のフォルダをコピーしてから、開いてください。\n\n" +
                jobFile);
        return false;
    }
    const QString question = "データベースが壊れているため、この工事を読み取れません。修復しますか？\n"
                             "読み取ることのできるデータは、すべて残ります。\n\n";
    return Messages::ask(owner, question + jobFile, "データの修復") && Repair(jobFile, owner);
}

bool JobFiles::Repair(const QString& jobFile, QWidget* owner) {
    if (!IsFree(jobFile, owner)) return false;
    const PointerHourglass hourglass;
    QString kept;
    // The text is empty when nothing was lost. Otherwise it names the file with the database as it
    // was before, and the repair still counts as done.
    if (!basErrTrap::reported([&] { kept = RepairDatabaseFile(jobFile); })) return false;
    if (!kept.isEmpty())
        Messages::warn(owner,
                       "データベースが壊れていたため、読み取ることのできたデータだけで修復しました。\n"
                       "足りないデータがあるときは、以前のバックアップを復元することもできます。\n\n"
                       "修復前のデータベースは次のファイルに残してあります。\n" +
                           kept,
                       "データの修復");
    return true;
}

// --- opening ---------------------------------------------------------------------------------------------

bool JobFiles::IsHere(const QString& jobFile, QWidget* owner) {
    // The order spares a wait: the file is looked for only on a drive that answers in time, and
    // bringing it back is tried only when it isn't found.
    if (basFileIO::AnswersInTime(jobFile, true) &&
        (basFileExist::FileExists(jobFile) || FileAccess::bringBack(jobFile)))
        return true;
    Messages::warn(owner, "工事データが見つかりません。\n"
                          "保存先のドライブやサーバーが接続されているか、確認してください。\n\n" +
                              jobFile);
    return false;
}

bool JobFiles::Open(JobSession& session, const QString& jobFile, QWidget* owner) {
    if (!isWithoutLinks(jobFile, owner) || !takesOver(jobFile, owner)) return false;
    // When the first attempt succeeds, the rest is skipped. When it fails, a second one follows
    // only after a repair that was made; a job that isn't damaged ends here with false.
    return session.open(jobFile) || (OfferRepair(jobFile, owner) && session.open(jobFile));
}

// --- names -----------------------------------------------------------------------------------------------

QString JobFiles::RefuseName(const QString& name) {
    // Only the first fault is told; value(0) gives an empty string when the list has none.
    return FileNames::faults(name, FileNames::Wording::OfFolder).value(0);
}

// --- deleting and renaming -------------------------------------------------------------------------------

bool JobFiles::Delete(const QString& jobFile, QWidget* owner) {
    if (!IsFree(jobFile, owner)) return false;
    const QDir folder = QFileInfo(jobFile).dir();
    // Decides both the question and the way of deleting: the user is asked here only when the
    // files can't go to the recycle bin.
    const bool forGood = basShell::LacksRecycleBin(folder.path());
    if (forGood && !Messages::ask(owner,
                                  "このドライブではデスクトップのごみ箱を使用できません。\n"
                                  "工事データを完全に削除してもよろしいですか?",
                                  "工事の削除", QMessageBox::No, QMessageBox::Warning))
        return false;
    // Only the files that JobParts counts as the job's are passed on, not the folder as such. 0
    // means success.
    if (basShell::ShellDeleteFiles(JobParts::of(jobFile), !forGood) == 0) return true;
    Messages::warn(owner, "工事を削除できませんでした。\n" + folder.path());
    return false;
}

QString JobFiles::Rename(const QString& jobFile, const QString& name, QWidget* owner) {
    if (!IsFree(jobFile, owner)) return {};
    // For "D:/jobs/A/a.lxg" and the name "B", folder is "D:/jobs/A", its path() is "D:/jobs", and
    // the result is "D:/jobs/B/a.lxg": the job file keeps its own name. The new name isn't checked
    // here; RefuseName does that.
    const QFileInfo folder(QFileInfo(jobFile).path());
    const QString renamed = folder.path() + u'/' + name;
    if (QDir().rename(folder.filePath(), renamed)) return renamed + u'/' + QFileInfo(jobFile).fileName();
    Messages::warn(owner, "フォルダ名を変更できませんでした。\n" + folder.filePath());
    return {};
}
