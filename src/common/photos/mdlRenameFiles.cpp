/*
 * Renumbers photos together with their rows, their files and the log of changes. For a whole job,
 * planOf() gathers the numbers in use from the rows and the picture folder, PlanNumbers() works
 * out the moves without touching anything, and Renumbering carries them out in groups, each move
 * through RenumberPhoto(). A photo whose number is wanted by another has to go aside first, so the
 * order of the moves matters. What was done so far is kept in the result, even when a run ends
 * early or fails.
 */
#include "mdlRenameFiles.h"

#include "JobFolders.h"
#include "JobSchema.h"
#include "JobSummary.h"
#include "Paths.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "mdlLXCommon.h"
#include "mdlLXConst.h"

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QtEndian>

#include <algorithm>

namespace mdlRenameFiles {

// --- one photo -------------------------------------------------------------------------------------------

bool IsNumberTaken(const ProjectDatabase& job, int number) {
    const QString name = mdlLXCommon::GetNumberedFileName(u'P', number, "JPG");
    return job.RequireConnection().value("SELECT 1 FROM tPicInfo WHERE PicInfoID = ?", {number}).isValid() ||
           mdlLXCommon::FileFamilyExists(job.GetPicFolder() + u'/' + name);
}

void RenumberPhoto(ProjectDatabase& job, const Move& move) {
    JobTransaction transaction(job);
    const Database& rows = job.RequireConnection();
    QString name = rows.text("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = ?", {move.from});
    // Without a file name, or when childFile() gives nothing for it, only the numbers change and
    // the name in the row stays as it is.
    if (const auto file = Paths::childFile(job.GetPicFolder(), name); file && !name.isEmpty()) {
        const QString extension = name.contains(u'.') ? basFileIO::GetExtension(name) : QString("JPG");
        name = mdlLXCommon::GetNumberedFileName(u'P', move.to, extension);
        if (!mdlLXCommon::RenameFileFamily(job, job.GetPicFolder() + u'/' + name, *file))
            throw Failure(Failure::FileExists, "ファイル名の変更に失敗しました。\n" + *file);
    }
    // The serial number is kept as text, hence the conversion.
    const int changed =
        rows.execute("UPDATE tPicInfo SET PicInfoID = ?, SerialNo = ?, PicFileName = ? WHERE PicInfoID = ?",
                     {move.to, QString::number(move.to), name, move.from});
    // No row matches when there is no such photo, and this leaves before the commit.
    if (changed != 1) throw Failure(Failure::InvalidCall, "写真が見つかりません。");
    // Rows that name the photo by its id follow in the same transaction. Left behind, they would
    // belong to whichever photo gets the old number next.
    for (const QString& table : QStringList{"tAlbumPics"} + JobSchema::photoTables())
        rows.execute("UPDATE " + table + " SET PicInfoID = ? WHERE PicInfoID = ?", {move.to, move.from});
    transaction.commit();
}

// --- all photos ------------------------------------------------------------------------------------------

Plan PlanNumbers(const QList<int>& photos, const QSet<int>& strayFiles, const QHash<int, int>& misnamed) {
    QSet<int> taken = strayFiles;
    taken.unite({photos.begin(), photos.end()});
    // Iterating over a QHash gives its values, so this adds the numbers in the wrong file names,
    // not the ids of the photos.
    taken.unite({misnamed.begin(), misnamed.end()});

    QHash<int, int> owners; // of the numbers that are wanted
    QList<int> targets;
    int number = 0;
    // The targets rise from 1 and skip stray files. For the photos 5, 1, 9 and a stray file 2 they
    // are 1, 3, 4.
    for (const int photo : photos) {
        do
            ++number;
        while (strayFiles.contains(number));
        targets << number;
        owners[number] = photo;
    }

    Plan plan;
    // The search for numbers to stand aside goes on above the last target, so none of them is a
    // target. In the example photo 1 is in the way of photo 5: 5 is taken, so it goes aside as 1
    // to 6 and home as 6 to 3. The photos 5 and 9 go straight to 1 and 4.
    for (qsizetype i = 0; i < photos.size(); ++i) {
        Move move{photos[i], targets[i]};
        const bool isMisnamed = misnamed.contains(move.from);
        // A photo that has its number already still makes the detour when its file is misnamed,
        // because only a move gives the file a new name.
        if (move.from == move.to && !isMisnamed) continue;
        if (isMisnamed || owners.contains(move.from)) {
            do
                ++number;
            while (taken.contains(number));
            plan.aside << Move{move.from, number};
            move.from = number;
        }
        plan.home << move;
    }
    // The number only rises, so checking the last one covers all that were given out.
    if (number > largestNumber) throw Failure(Failure::InvalidCall, "空いている写真番号が足りません。");
    return plan;
}

namespace {

QList<int> photosInOrder(const Database& job) {
    QList<int> folders = JobFolders::GetFolderTreeIDs(job, mdlLXConst::WholeJob);
    // Taking each out before appending it puts these two at the end, once each, wherever the tree
    // had them.
    for (const int last : {int(mdlLXConst::TopFolder), int(mdlLXConst::Dustbin)}) {
        folders.removeAll(last);
        folders << last;
    }
    QList<int> photos;
    for (const int folder : std::as_const(folders))
        photos << JobFolders::GetFolderPhotoIDs(job, folder);
    // Photos that no folder lists come last, by id. Without them the plan would hand out numbers
    // that they still hold.
    const QSet<int> known(photos.begin(), photos.end());
    for (Query lost(job, "SELECT PicInfoID FROM tPicInfo ORDER BY PicInfoID"); lost.next();)
        if (!known.contains(lost.number(0))) photos << lost.number(0);
    return photos;
}

// The number in the name of a photo's file; 0 for other names. Thumbnails don't count: they are made anew.
int numberIn(const QString& fileName) {
    // Seven digits are needed: P0000012.JPG gives 12, while P12.JPG and P0000012.TNS don't match,
    // and the empty capture turns into 0.
    static const QRegularExpression pattern("^P(\\d{7})(\\.(?!TN[MS]$).*)?$",
                                            QRegularExpression::CaseInsensitiveOption);
    return pattern.match(fileName).captured(1).toInt();
}

Plan planOf(const ProjectDatabase& job) {
    const Database& rows = job.RequireConnection();
    QSet<int> named, stray;
    QHash<int, int> misnamed;
    for (Query photo(rows, "SELECT PicInfoID, PicFileName FROM tPicInfo WHERE PicFileName <> ''");
         photo.next();) {
        const QString name = photo.text(1);
        const int number = numberIn(name);
        named << number;
        // A name with small letters counts as wrong too, so p0000012.jpg of photo 12 is named
        // anew.
        const bool isRight = number == photo.number(0) && name == name.toUpper();
        if (!isRight && Paths::childFile(job.GetPicFolder(), name)) misnamed[photo.number(0)] = number;
    }
    // Files whose number no row mentions are strays and keep their number. Hidden ones are
    // included, since they occupy a name as well.
    for (const QString& file : QDir(job.GetPicFolder()).entryList(QDir::Files | QDir::Hidden))
        if (const int number = numberIn(file); number != 0 && !named.contains(number)) stray << number;
    return PlanNumbers(photosInOrder(rows), stray, misnamed);
}

class Renumbering {
public:
    Renumbering(ProjectDatabase& job, Progress& progress, Renumbered& result)
        : m_job(job), m_progress(progress), m_result(result) {}

    void run() {
        const Plan plan = planOf(m_job);
        m_total = plan.aside.size() + plan.home.size();
        m_result.wanted = plan.home.size();
        followInGroups(plan);
        settleWaiting(plan.aside);
        // Photos that failed count as done, so only giving up ends here.
        if (m_result.done < m_result.wanted) return;
        // A photo that stays where it is can have another serial number, too.
        JobTransaction transaction(m_job);
        // IS NOT also finds rows whose serial number is NULL, which <> would pass over.
        m_job.RequireConnection().execute(
            "UPDATE tPicInfo SET SerialNo = PicInfoID WHERE SerialNo IS NOT CAST(PicInfoID AS TEXT)");
        transaction.commit();
    }

private:
    static constexpr qsizetype step = 100;

    // A group of photos after the other, so that few stand aside when the user gives up. A number is free
    // once the transaction that freed it is over.
    void followInGroups(const Plan& plan) {
        // Under its old number a move is found by the photo that wants that number, under its new
        // one by its own way home.
        QHash<int, Move> toGoAside; // by either number
        for (const Move& move : plan.aside)
            for (const int number : {move.from, move.to})
                toGoAside[number] = move;
        for (qsizetype at = 0; at < plan.home.size() && tell(); at += step) {
            const QList<Move> home = plan.home.mid(at, step);
            QList<Move> aside;
            for (const Move& move : home)
                for (const int number : {move.to, move.from})
                    if (toGoAside.contains(number)) {
                        // Removing both entries keeps the move from being done twice. When 5 goes
                        // to 1, the move from 1 to 6 is found under 1; the later move from 6 to 3
                        // then finds nothing.
                        aside << toGoAside[number];
                        toGoAside.remove(aside.last().from);
                        toGoAside.remove(aside.last().to);
                    }
            // Two transactions, as the way home needs the numbers that the first one frees.
            change(aside);
            change(home);
            m_result.done += home.size();
        }
    }

    // Those who still stand aside get numbers that others have left.
    void settleWaiting(const QList<Move>& aside) {
        // A first number on which no photo stands now is free. If the user gives up after 1 went
        // to 6 and 5 to 1, number 5 is left, and the photo at 6 gets it. There are enough of them,
        // as each photo that left its number for a new one leaves room for one.
        QList<int> left;
        for (const int old : std::as_const(m_first))
            if (!m_first.contains(old)) left << old;
        std::ranges::sort(left);
        QList<Move> moves;
        for (const Move& move : aside)
            if (m_first.contains(move.to)) moves << Move{move.to, left.value(moves.size())};
        if (moves.isEmpty()) return;
        m_progress.mustFinish();
        for (qsizetype at = 0; at < moves.size(); at += step)
            change(moves.mid(at, step));
    }

    bool tell() {
        const double share = m_total ? double(m_done) / double(m_total) : 1;
        return m_progress.step(
            share, "ファイル名を変更しています...",
            QString("%1 / %2 ( %3 % )").arg(m_done).arg(m_total).arg(QString::number(share * 100, 'f', 1)));
    }

    // A photo that can't be changed stays whole, and the others go on.
    void change(const QList<Move>& moves) {
        if (moves.isEmpty()) return;
        QList<Move> done;
        JobTransaction transaction(m_job);
        // The list is held by reference, so the log gets the moves that have succeeded by the time
        // it is written.
        m_job.OnCommit([&] { WriteRenameLog(m_job, done); });
        for (const Move& move : moves) {
            try {
                RenumberPhoto(m_job, move);
                done << move;
            } catch (const Failure& failure) {
                if (failure.number() == Failure::DiskFull) throw; // it has undone the whole
                if (!m_result.failure) m_result.failure = failure;
            }
        }
        transaction.commit();
        // Only after the commit, so that the result names no change that didn't last.
        for (const Move& move : std::as_const(done))
            remember(move);
        m_done += moves.size();
    }

    // Follows a photo over several moves: after 1 to 6 and 6 to 3 the result says 1 to 3. take()
    // gives 0 for a photo that hasn't moved before, which is no photo's number.
    void remember(const Move& move) {
        const int first = m_first.take(move.from);
        const int old = first ? first : move.from;
        m_first[move.to] = old;
        m_result.numbers[old] = move.to;
    }

    ProjectDatabase& m_job;
    Progress& m_progress;
    Renumbered& m_result;
    QHash<int, int> m_first; // the first number of a photo by its present one
    qsizetype m_total = 0, m_done = 0;
};

} // namespace

Renumbered RenumberAllPhotos(ProjectDatabase& job, Progress& progress) {
    Renumbered result;
    try {
        Renumbering(job, progress, result).run();
    } catch (...) {
        result.failure = basErrTrap::CurrentFailure();
    }
    // A photo that went aside and came back to its number hasn't changed for the caller.
    result.numbers.removeIf(
        [](const std::pair<const int&, int&>& number) { return number.first == number.second; });
    return result;
}

// --- the log ---------------------------------------------------------------------------------------------

bool WriteRenameLog(const ProjectDatabase& job, int newId, int oldId) {
    // The arguments are new before old, a Move is old before new.
    return WriteRenameLog(job, {{oldId, newId}});
}

bool WriteRenameLog(const ProjectDatabase& job, const QList<Move>& moves) {
    const QString folder = job.GetDataFolder();
    if (!IsHestrelJob(job.GetDatabaseFile())) return false;
    if (!QFile::exists(Paths::resolve(folder + "/Index.dt"))) return false;

    QList<qint32> records;
    // Each record is eight bytes, the new number before the old, both little-endian on every
    // machine.
    for (const Move& move : moves)
        records << qToLittleEndian(move.to) << qToLittleEndian(move.from);
    const qint64 size = records.size() * qint64(sizeof(qint32));
    const QString path = Paths::resolve(folder + "/PhotoRen.log");
    if (!Paths::linkOutOf(folder, path).isEmpty()) return false;
    QFile log(path);
    const bool written = log.open(QIODevice::Append) &&
                         log.write(reinterpret_cast<const char*>(records.constData()), size) == size &&
                         log.flush();
    // Opening for appending creates the file, so a failed first write could leave an empty log
    // behind.
    if (log.size() == 0) log.remove();
    return written;
}

} // namespace mdlRenameFiles
