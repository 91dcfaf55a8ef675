/*
 * Copies a tree of folders within a job and pastes it below another folder. The copy keeps names
 * and the numbers of photos, not their data, so pasting reads each photo as it is by then. Paste
 * walks the tree from the top down, creating a folder before its photos and its children, and
 * collects what it had to leave out. The caller shows these lists after the transaction has ended
 * and the progress window is gone.
 */
#include "FolderClipboard.h"

#include "AddPhotoRecord.h"
#include "JobFolders.h"
#include "JobSession.h"
#include "Messages.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ProgressWindow.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStrConvMain.h"

#include <QFileInfo>
#include <QHash>

void FolderClipboard::copy(const JobSession& session, int folder) {
    const Database& job = session.database().RequireConnection();
    // Both tables are read once and the tree is built in memory, without a query for each folder.
    // The lists keep the order of ViewNo.
    QHash<int, QList<int>> photos, below;
    QHash<int, QString> names;
    for (Query row(job, "SELECT FolderID2, PicInfoID FROM tPicInfo ORDER BY ViewNo, PicInfoID"); row.next();)
        photos[row.number(0)] << row.number(1);
    for (Query row(job, "SELECT ParentID, FolderID, Namae FROM tPicInfoFolder ORDER BY ViewNo, FolderID");
         row.next();) {
        below[row.number(0)] << row.number(1);
        names[row.number(1)] = row.text(2);
    }

    m_photoCount = 0;
    const std::function<Folder(int, int)> take = [&](int id, int depth) {
        Folder taken{names.value(id), photos.value(id), {}};
        m_photoCount += int(taken.photos.size());
        // The limit also ends the recursion if folders should name each other as parents.
        if (depth < JobFolders::deepestLevel)
            for (const int child : below.value(id))
                taken.below << take(child, depth + 1);
        return taken;
    };
    m_copied = take(folder, 1);
}

// One run of pasting.
class FolderClipboard::Paste {
public:
    Paste(ProjectDatabase& job, ProgressWindow* progress, int photoCount)
        : m_job(job), m_progress(progress), m_photoCount(photoCount) {}

    // False when the rest shall not be pasted.
    bool folder(const Folder& copied, int parent, int level) {
        // Whatever would lie deeper than a job allows is left out; true lets the siblings go on.
        if (level > JobFolders::deepestLevel) return true;
        const QString name = freeName(copied.name, parent, level);
        // Without a free name the folder is skipped with all below it, but its siblings are still
        // pasted.
        if (name.isEmpty()) {
            m_unnamed << copied.name;
            return true;
        }
        const int id = JobFolders::Add(m_job.RequireConnection(), parent, name);
        // Parents are created before their children, so the first number is that of the top
        // folder.
        if (m_newFolder == 0) m_newFolder = id;
        if (m_progress && !photos(copied.photos, id)) return false;
        for (const Folder& child : copied.below)
            if (!folder(child, id, level + 1)) return false;
        return true;
    }

    const QStringList& unnamed() const { return m_unnamed; } // no free name was found for them
    int newFolder() const { return m_newFolder; }
    const QStringList& missingFiles() const { return m_missing; }

private:
    // The name itself, or with "コピー" before it, such that no sibling has it.
    QString freeName(const QString& name, int parent, int level) const {
        const auto isFree = [&](const QString& candidate) {
            return JobFolders::FindChild(m_job.RequireConnection(), parent, candidate) == 0;
        };
        if (isFree(name)) return name;
        // In the upper two levels the mark is repeated: the second try for A is コピーコピーA, and five
        // are made. Further down it is コピー (2) ～ A, up to 100.
        const bool isShort = level <= 2; // few characters fit
        for (int number = 1; number <= (isShort ? 5 : 100); ++number) {
            const QString mark = isShort       ? QString("コピー").repeated(number)
                                 : number == 1 ? QString("コピー ～ ")
                                               : QString("コピー (%1) ～ ").arg(number);
            QString candidate = mark + name;
            // Converted before the test, because the converted name is the one that gets stored
            // and must differ from its siblings.
            if (level <= 5) candidate = mdlStrConvMain::Convert(m_job, JobFolders::ItemOf(level), candidate);
            if (isFree(candidate)) return candidate;
        }
        return {};
    }

    bool photos(const QList<int>& ids, int folder) {
        for (const int id : ids) {
            // Counted before the photo is looked up, so deleted ones move the bar too: the 50th of
            // 200 stands at 0.25.
            ++m_step;
            const PicInfo3 photo = mdlLXDBPicInfoData::GetPicInfo(m_job, id);
            if (photo.picid == 0) continue; // deleted since it was copied
            if (!m_progress->step(
                    QString("'%1 (%2)' をコピーしています...").arg(photo.PicFileTitle, photo.PicFileName),
                    double(m_step) / m_photoCount))
                return false;
            // A missing file doesn't stop the run; its name is kept for the message at the end.
            if (QFileInfo(Paths::resolve(photo.PicFullFileName)).isFile())
                AddPhoto(m_job, photo, folder);
            else
                m_missing << photo.PicFileName;
        }
        return true;
    }

    ProjectDatabase& m_job;
    ProgressWindow* m_progress; // nothing for folders only
    int m_photoCount;
    int m_step = 0;
    int m_newFolder = 0; // the first one, with all others below it
    QStringList m_unnamed;
    QStringList m_missing;
};

static void tell(QWidget* owner, const QString& text, const QStringList& names) {
    constexpr int most = 20;
    if (names.isEmpty()) return;
    // With 25 names, 20 are listed and the rest is told as 5 more.
    const QString rest = names.size() > most ? QString("\n他 %1 件").arg(names.size() - most) : QString();
    Messages::inform(owner, text + "\n\n" + names.mid(0, most).join(u'\n') + rest, "フォルダ コピー");
}

int FolderClipboard::paste(JobSession& session, int parent, bool withPhotos, QWidget* owner) const {
    if (!m_copied) return 0;
    ProjectDatabase& job = session.database();
    std::optional<ProgressWindow> progress;
    if (withPhotos)
        progress.emplace(owner, "フォルダと写真のコピーを作成しています...",
                         "フォルダと写真の貼り付けを中止しますか？", "フォルダと写真の貼り付け");
    Paste run(job, progress ? &*progress : nullptr, m_photoCount);
    std::exception_ptr failure;
    try {
        const JobSession::Busy busy(session);
        const PointerHourglass hourglass;
        // One transaction is far faster than thousands; those of the single photos lie within it.
        JobTransaction transaction(job);
        // Caught inside the transaction, so that commit still runs: what was pasted before an
        // error stays, as it does when the user stops.
        try {
            run.folder(*m_copied, parent, job.GetFolderLevel(parent) + 1);
        } catch (...) {
            failure = std::current_exception();
        }
        transaction.commit();
    } catch (...) {
        failure = std::current_exception();
    }
    // Closed before any message appears. run still holds its pointer, but from here on only its
    // lists and number are read.
    progress.reset();
    // Sent after a failure as well, since some folders may have been added.
    emit session.foldersChanged();

    if (failure) {
        try {
            // Thrown again because ShowErrorMessage takes no argument and has to be called while
            // the exception is being handled.
            std::rethrow_exception(failure);
        } catch (...) {
            basErrTrap::ShowErrorMessage();
        }
        Messages::inform(owner, "フォルダのコピー中にエラーが発生したため中断します。", "フォルダ コピー");
    }
    tell(owner, "コピー後のフォルダ名が重複しているか、または長すぎるためコピーできません。", run.unnamed());
    tell(owner, "写真ファイルが見つからないため、次の写真はコピーされませんでした。", run.missingFiles());
    // Is 0 when no folder was created.
    return run.newFolder();
}
