#include "FolderClipboard.h"

#include "JobFolders.h"
#include "JobSession.h"
#include "Messages.h"
#include "PhotoPaste.h"
#include "ProjectDatabase.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlStrConvMain.h"

#include <QHash>

#include <algorithm>

void FolderClipboard::copy(const JobSession& session, int folder) {
    const Database& job = session.database().RequireConnection();
    QHash<int, QList<int>> photos, below;
    QHash<int, QString> names;
    QHash<int, int> levels;
    for (Query row(job, "SELECT FolderID2, PicInfoID FROM tPicInfo ORDER BY ViewNo, PicInfoID"); row.next();)
        photos[row.number(0)] << row.number(1);
    for (Query row(job, "SELECT ParentID, FolderID, Namae, Level FROM tPicInfoFolder "
                        "ORDER BY ViewNo, FolderID");
         row.next();) {
        below[row.number(0)] << row.number(1);
        names[row.number(1)] = row.text(2);
        levels[row.number(1)] = row.number(3);
    }

    m_photoCount = 0;
    const std::function<Folder(int, int, int)> take = [&](int id, int parentLevel, int depth) {
        const int level = levels.value(id);
        Folder taken{names.value(id), level, std::max(1, level - parentLevel), photos.value(id), {}};
        m_photoCount += int(taken.photos.size());
        if (depth < JobFolders::deepestLevel)
            for (const int child : below.value(id))
                taken.below << take(child, level, depth + 1);
        return taken;
    };
    const int parent = job.number("SELECT ParentID FROM tPicInfoFolder WHERE FolderID = ?", {folder});
    m_copied = take(folder, levels.value(parent), 1);
}

void FolderClipboard::followNumbers(const QHash<int, int>& numbers) {
    const std::function<void(Folder&)> follow = [&](Folder& folder) {
        for (int& photo : folder.photos)
            photo = numbers.value(photo, photo);
        m_photoCount -= int(folder.photos.removeAll(0));
        for (Folder& child : folder.below)
            follow(child);
    };
    if (m_copied) follow(*m_copied);
}

// One run of pasting.
class FolderClipboard::Paste {
public:
    Paste(ProjectDatabase& job, PhotoCopies* photos, int& newFolder, QStringList& unnamed)
        : m_job(job), m_photos(photos), m_newFolder(newFolder), m_unnamed(unnamed) {}

    // False when the rest shall not be pasted.
    bool folder(const Folder& copied, int parent, int parentLevel) {
        // Where it skips levels, it keeps its own if it can.
        const int level = std::clamp(copied.level, parentLevel + 1, parentLevel + copied.step);
        if (level > JobFolders::deepestLevel) return true;
        const QString name = freeName(copied.name, parent, level);
        if (name.isEmpty()) {
            m_unnamed << copied.name;
            return true;
        }
        const int id = JobFolders::Add(m_job.RequireConnection(), parent, name, level);
        if (m_newFolder == 0) m_newFolder = id;
        if (m_photos && !photos(copied.photos, id)) return false;
        for (const Folder& child : copied.below)
            if (!folder(child, id, level)) return false;
        return true;
    }

private:
    // The name itself, or with "コピー" before it, such that no sibling has it.
    QString freeName(const QString& name, int parent, int level) const {
        const auto isFree = [&](const QString& candidate) {
            return JobFolders::FindChild(m_job.RequireConnection(), parent, candidate) == 0;
        };
        if (isFree(name)) return name;
        const bool isShort = level <= 2; // few characters fit
        for (int number = 1; number <= (isShort ? 5 : 100); ++number) {
            const QString mark = isShort       ? QString("コピー").repeated(number)
                                 : number == 1 ? QString("コピー ～ ")
                                               : QString("コピー (%1) ～ ").arg(number);
            QString candidate = mark + name;
            if (level <= JobFolders::classLevels)
                candidate = mdlStrConvMain::Convert(m_job, JobFolders::ItemOf(level), candidate).text;
            if (isFree(candidate)) return candidate;
        }
        return {};
    }

    // Photos that were deleted since then are left out.
    bool photos(const QList<int>& ids, int folder) {
        const QList<PicInfo3> photos = mdlLXDBPicInfoData::GetPicInfos(m_job, ids);
        return std::ranges::all_of(photos,
                                   [&](const PicInfo3& photo) { return m_photos->add(photo, folder); });
    }

    ProjectDatabase& m_job;
    PhotoCopies* m_photos;  // nothing for folders only
    int& m_newFolder;       // the first one, with all others below it
    QStringList& m_unnamed; // no free name was found for them
};

int FolderClipboard::paste(JobSession& session, int parent, bool withPhotos, QWidget* owner) const {
    if (!m_copied) return 0;
    const Folder copied = *m_copied; // whatever is copied meanwhile, here or in another program, ends it
    const QString title = "フォルダ コピー";
    ProjectDatabase& job = session.database();
    PhotoPaste photos(session, owner, "フォルダと写真の貼り付け");
    if (withPhotos)
        photos.showProgress("フォルダと写真のコピーを作成しています...",
                            "フォルダと写真の貼り付けを中止しますか？", m_photoCount);
    int newFolder = 0;
    QStringList unnamed;
    const bool isDone = photos.run([&](PhotoCopies& copies) {
        Paste paste(job, withPhotos ? &copies : nullptr, newFolder, unnamed);
        paste.folder(copied, parent, JobFolders::GetFolderLevel(job.RequireConnection(), parent));
    });
    emit session.foldersChanged();

    if (!isDone) Messages::inform(owner, "フォルダのコピー中にエラーが発生したため中断します。", title);
    PhotoPaste::tell(owner, "コピー後のフォルダ名が重複しているか、または長すぎるためコピーできません。",
                     unnamed, title);
    photos.tellMissing();
    return newFolder;
}
