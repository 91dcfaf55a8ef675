/*
 * Copies a folder with all below it inside a job. copy() takes a snapshot as a tree of names,
 * levels and photo numbers; the photos themselves are read only when paste() runs, so
 * followNumbers() has to keep the numbers valid in between. Pasting has two stages: the Paste
 * object creates the folders in one transaction and lists them with their photos, then PhotoPaste
 * copies the photos into them if that is wanted.
 */
#include "FolderClipboard.h"

#include "JobFolders.h"
#include "JobSession.h"
#include "Messages.h"
#include "PhotoPaste.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStrConvMain.h"

#include <QHash>

#include <algorithm>

using basErrTrap::reported;

void FolderClipboard::copy(const JobSession& session, int folder) {
    const Database& job = session.database().RequireConnection();
    QHash<int, QList<int>> photos, below;
    QHash<int, QString> names;
    QHash<int, int> levels;
    // Both tables are read once and grouped in memory, so the recursion below needs no queries.
    // The lists keep the order of ViewNo.
    for (Query row(job, "SELECT FolderID2, PicInfoID FROM tPicInfo ORDER BY ViewNo, PicInfoID"); row.next();)
        photos[row.number(0)] << row.number(1);
    for (Query row(job, "SELECT ParentID, FolderID, Namae, Level FROM tPicInfoFolder "
                        "ORDER BY ViewNo, FolderID");
         row.next();) {
        below[row.number(0)] << row.number(1);
        names[row.number(1)] = row.text(2);
        levels[row.number(1)] = row.number(3);
    }

    // A std::function, because the lambda has to call itself by name.
    const std::function<Folder(int, int, int)> take = [&](int id, int parentLevel, int depth) {
        const int level = levels.value(id);
        // The third value is the step, how many levels the folder lies below its parent: level 4
        // under level 2 gives 2. It is at least 1, which the clamp in Paste::folder needs for a
        // valid range.
        Folder taken{names.value(id), level, std::max(1, level - parentLevel), photos.value(id), {}};
        // The depth limit also ends the recursion if the parents in the table should form a
        // circle.
        if (depth < JobFolders::deepestLevel)
            for (const int child : below.value(id))
                taken.below << take(child, level, depth + 1);
        return taken;
    };
    // The parent is not part of the copy, but its level is needed for the step of the topmost
    // folder. A parent that isn't in the table counts as level 0.
    const int parent = job.number("SELECT ParentID FROM tPicInfoFolder WHERE FolderID = ?", {folder});
    m_copied = take(folder, levels.value(parent), 1);
}

void FolderClipboard::followNumbers(const QHash<int, int>& numbers) {
    const std::function<void(Folder&)> follow = [&](Folder& folder) {
        // A photo that isn't in the table keeps its number. One that is mapped to 0 no longer
        // exists for the copy and is removed below.
        for (int& photo : folder.photos)
            photo = numbers.value(photo, photo);
        folder.photos.removeAll(0);
        for (Folder& child : folder.below)
            follow(child);
    };
    if (m_copied) follow(*m_copied);
}

// One run of pasting: the folders. They come at once, their photos afterwards.
class FolderClipboard::Paste {
public:
    // One transaction for the whole tree: if an error interrupts it, none of the folders stay.
    Paste(ProjectDatabase& job, const Folder& copied, int parent) : m_job(job) {
        JobTransaction transaction(job);
        folder(copied, parent, JobFolders::GetFolderLevel(job.RequireConnection(), parent));
        transaction.commit();
    }

    QList<std::pair<int, QList<int>>> made; // with the photos for each; the first has all others below it
    QStringList unnamed;                    // no free name was found for them

private:
    // Example for a folder of level 3 with step 2: under a parent of level 2 the range is 3 to 4
    // and it stays 3; under the job, level 0, the range is 1 to 2 and it becomes 2; under level 3
    // it has to become 4. Folders that would end up too deep are left out with all below them.
    void folder(const Folder& copied, int parent, int parentLevel) {
        // Where it skips levels, it keeps its own if it can.
        const int level = std::clamp(copied.level, parentLevel + 1, parentLevel + copied.step);
        if (level > JobFolders::deepestLevel) return;
        const QString name = freeName(copied.name, parent, level);
        // Without a name the folder is skipped together with its subtree, and only its own name is
        // reported. Its siblings are still pasted.
        if (name.isEmpty()) {
            unnamed << copied.name;
            return;
        }
        const int id = JobFolders::Add(m_job.RequireConnection(), parent, name, level);
        // Listed before its children, so the first entry is the topmost folder; paste() returns
        // that one.
        made << std::pair(id, copied.photos);
        for (const Folder& child : copied.below)
            folder(child, id, level);
    }

    // The name itself, or with "コピー" before it, such that no sibling has it.
    QString freeName(const QString& name, int parent, int level) const {
        const auto isFree = [&](const QString& candidate) {
            return JobFolders::FindChild(m_job.RequireConnection(), parent, candidate) == 0;
        };
        if (isFree(name)) return name;
        const bool isShort = level <= 2; // few characters fit
        // For a folder "A", levels 1 and 2 try "コピーA", then "コピーコピーA", up to five times. Deeper
        // ones try "コピー ～ A", then "コピー (2) ～ A", up to 100.
        for (int number = 1; number <= (isShort ? 5 : 100); ++number) {
            const QString mark = isShort       ? QString("コピー").repeated(number)
                                 : number == 1 ? QString("コピー ～ ")
                                               : QString("コピー (%1) ～ ").arg(number);
            QString candidate = mark + name;
            // Conversion can alter the candidate, so whether it is free is tested on the converted
            // text, the one that gets stored.
            if (level <= JobFolders::classLevels)
                candidate = mdlStrConvMain::Convert(m_job, JobFolders::ItemOf(level), candidate).text;
            if (isFree(candidate)) return candidate;
        }
        return {};
    }

    const ProjectDatabase& m_job;
};

// Photos that were deleted since then are left out.
static QList<CopiedPhoto> photosFor(const QList<std::pair<int, QList<int>>>& folders,
                                    const ProjectDatabase& job) {
    QList<CopiedPhoto> photos;
    for (const auto& [folder, ids] : folders)
        for (PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(job, ids)) {
            // Cut with its folder: what was typed below the names comes along.
            if (photo.FolderID2 == mdlLXConst::Dustbin) photo.FolderID2 = mdlLXConst::TopFolder;
            photos << CopiedPhoto::of(photo, folder);
        }
    return photos;
}

int FolderClipboard::paste(JobSession& session, int parent, bool withPhotos, QWidget* owner) const {
    if (!m_copied) return 0;
    const QString title = "フォルダ コピー";
    // Outlives the block below, because the names that failed and the new folder's number are
    // needed after it, even when copying the photos fails.
    std::optional<Paste> folders;
    PhotoPaste photos(session, owner, "フォルダと写真の貼り付け", "フォルダと写真のコピーを作成しています...",
                      "フォルダと写真の貼り付けを中止しますか？");
    const bool isDone = reported([&] {
        const JobSession::Busy busy(session);
        const PointerHourglass hourglass;
        const Folder copied = *m_copied; // whatever is copied meanwhile, here or in another program, ends it
        // If this throws, `folders` stays empty and the result is 0. Once it is through, the
        // folders are committed, and a later error with the photos doesn't take them back.
        folders.emplace(session.database(), copied, parent);
        if (withPhotos) photos.run(photosFor(folders->made, session.database()));
    });
    // Sent after a failure too, since the folders may already be there, and only when the session
    // is no longer marked busy.
    emit session.foldersChanged();

    if (!isDone) Messages::inform(owner, "フォルダのコピー中にエラーが発生したため中断します。", title);
    if (!folders) return 0;
    PhotoPaste::tell(owner, "コピー後のフォルダ名が重複しているか、または長すぎるためコピーできません。",
                     folders->unnamed, title);
    photos.tellMissing();
    return folders->made.isEmpty() ? 0 : folders->made.first().first;
}
