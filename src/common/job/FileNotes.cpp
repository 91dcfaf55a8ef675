#include "FileNotes.h"

#include "Database.h"
#include "DatabaseUser.h"
#include "Failure.h"
#include "FileAccess.h"
#include "JobChanges.h"
#include "NamedFiles.h"
#include "Paths.h"
#include "ThisComputer.h"
#include "basFileIO.h"
#include "mdlLXCommon.h"

#include <QDir>
#include <QFile>
#include <QRandomGenerator>
#include <QSet>

#include <cerrno>
#include <sys/file.h>
#include <unistd.h>

static const QStringList noteFiles{"~files*.txt"};

// Separates the parts of a line; no file name of a job has it.
static constexpr QChar separator = u'\t';

// Jobs come from strangers, too: nothing is touched through a link that leads out of them.
static bool isInJob(const QString& photoFolder, const QString& path) {
    return Paths::linkOutOf(basFileIO::GetParentPath(photoFolder), path).isEmpty();
}

// The first line tells whose notes they are.
static QByteArray ownComputer() {
    return '@' + ThisComputer::id();
}

// Samba (4.17) holds up both who deletes an open file and who is just opening it, for seconds. Whoever finds
// the notes before they are gone finds nothing in them.
static void discard(const QString& path, FileHandle& notes) {
    if (::ftruncate(notes.get(), 0) != 0) return; // the server is away: the next transaction follows them
    notes.close();
    QFile::remove(path);
}

FileNotes::~FileNotes() {
    if (m_file) discard(m_path, m_file);
}

bool FileNotes::write(const QString& line) {
    if (!m_file) {
        if (!isInJob(m_folder, m_folder)) return false;
        m_path = m_folder + QString("/~files%1.txt").arg(QRandomGenerator::global()->generate());
        m_file = FileHandle::open(QFile::encodeName(m_path), O_WRONLY | O_CREAT | O_EXCL, 0666);
        if (m_file) flock(m_file.get(), LOCK_EX | LOCK_NB);
        if (m_file) FileAccess::shareNew(m_path);
        if (m_file && !append(ownComputer())) return false;
    }
    return m_file && append(line.toUtf8());
}

bool FileNotes::append(const QByteArray& line) const {
    const QByteArray bytes = line + '\n';
    return ::write(m_file.get(), bytes.constData(), size_t(bytes.size())) == bytes.size();
}

void FileNotes::touched(const QString& path) {
    if (path.startsWith(m_folder + '/')) write(path.mid(m_folder.size() + 1));
}

void FileNotes::replaced(const QString& path, const QString& kept, int mark) {
    const auto relative = [this](const QString& file) {
        return file.isEmpty() ? file : QDir(m_folder).relativeFilePath(file);
    };
    if (!write(QStringList{relative(path), relative(kept), QString::number(mark)}.join(separator)) ||
        fsync(m_file.get()) != 0)
        throw Failure::fromErrno(errno ? errno : EIO, path);
}

void FileNotes::putBack(const QString& kept, const QString& path) {
    if (FileAccess::rename(kept, path)) QFile::remove(kept); // two names of one file both survive a renaming
}

// --- after a sudden end ----------------------------------------------------------------------------------

namespace {

QString familyOf(const QString& file) {
    return (basFileIO::GetFileName(basFileIO::GetParentPath(file)) + '/' + basFileIO::GetFileBaseName(file))
        .toLower();
}

class ClearUp {
public:
    ClearUp(const Database& job, const QString& folder) : m_job(job), m_folder(folder) {}

    // Backwards, as a rollback does: a file may have been replaced several times.
    void follow(const QList<QByteArray>& lines) {
        for (auto line = lines.crbegin(); line != lines.crend(); ++line) {
            const QStringList parts = QString::fromUtf8(*line).split(separator);
            if (const auto file = fileOf(parts[0]); file && parts.size() == 3)
                settle(*file, parts[1], JobChanges::hasMark(m_job, parts[2].toInt()));
            else if (file && !isNamed(*file))
                remove(*file);
        }
    }

private:
    // Notes may come with a job from outside: only files of its photos are touched, whatever they say.
    std::optional<QString> fileOf(const QString& relative) const {
        const QString folder = relative.section('/', 0, 0);
        const bool isPlace = QStringList{"PIC", "FIG", "DRA"}.contains(folder, Qt::CaseInsensitive);
        if (!isPlace || relative.count('/') != 1) return {};
        const auto path = Paths::below(m_folder, relative);
        return path && isInJob(m_folder, *path) ? path : std::nullopt;
    }

    // By its family: what lies beside a named drawing belongs to it.
    bool isNamed(const QString& file) {
        if (m_named.isEmpty()) {
            m_named << QString(); // read
            for (const QString& named : NamedFiles::of(m_job).keys())
                m_named << familyOf(named);
        }
        return m_named.contains(familyOf(file));
    }

    // Before these notes were found the photo can have been replaced once more, at another computer: then the
    // job knows the size of the file, and not that of the one that was kept.
    bool isOfItsRow(const QString& file, const QString& kept) const {
        const qint64 stored = m_job.number("SELECT PicFileSize FROM tPicInfo WHERE PicFileName = ?",
                                           {basFileIO::GetFileName(file)});
        const bool isPhoto = familyOf(file).startsWith(u"pic/");
        return isPhoto && stored > 0 && QFileInfo(file).size() == stored && QFileInfo(kept).size() != stored;
    }

    void settle(const QString& file, const QString& relativeKept, bool isCommitted) const {
        const QString kept = fileOf(relativeKept).value_or(QString());
        const bool hasKept = !kept.isEmpty() && QFile::exists(kept);
        removeHalves(file);
        if (hasKept && (isCommitted || isOfItsRow(file, kept)))
            QFile::remove(kept);
        else if (hasKept)
            FileNotes::putBack(kept, file);
        else if (!isCommitted && relativeKept.isEmpty()) // there was no file of that name
            QFile::remove(file);
        mdlLXCommon::DeleteThumbnailFiles(file);
    }

    void remove(const QString& file) const {
        if (QFileInfo(file).isDir()) {
            Paths::removeFolder(file);
            return;
        }
        QFile::remove(file);
        removeHalves(file);
        mdlLXCommon::DeleteThumbnailFiles(file);
    }

    // What was being written to take the file's place.
    static void removeHalves(const QString& file) {
        QDir folder = QFileInfo(file).dir();
        for (const QString& name : folder.entryList({basFileIO::GetFileName(file) + ".??????"}, QDir::Files))
            folder.remove(name);
    }

    const Database& m_job;
    const QString m_folder;
    QSet<QString> m_named;
};

QList<QByteArray> linesOf(const FileHandle& notes) {
    QFile reader; // on servers for Windows who holds a file can read it, but by no other way
    return reader.open(notes.get(), QIODevice::ReadOnly) ? reader.readAll().split('\n') : QList<QByteArray>();
}

// Notes of another computer that came with a copy, perhaps by a client for synced folders, which would delete
// the photos over there, too. To sticks and servers computers take turns.
bool cameWithCopy(const QByteArray& firstLine, const QString& photoFolder) {
    return firstLine.startsWith('@') && !ThisComputer::isIn(firstLine.mid(1)) &&
           basFileIO::GetDriveKind(photoFolder) == basFileIO::Fixed && !DatabaseUser::isOnServer(photoFolder);
}

} // namespace

bool FileNotes::anyLeft(const QString& photoFolder) {
    return !QDir(photoFolder).entryList(noteFiles, QDir::Files).isEmpty();
}

void FileNotes::clearUp(const Database& job, const QString& photoFolder) {
    if (!isInJob(photoFolder, photoFolder)) return;
    ClearUp work(job, photoFolder);
    const QDir folder(photoFolder);
    for (const QString& name : folder.entryList(noteFiles, QDir::Files)) {
        const QString path = folder.filePath(name);
        FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDWR | O_NOFOLLOW);
        // Its program lives, and is about to delete what it has committed. Drives tell that in their own
        // ways.
        const bool isHeld = file && flock(file.get(), LOCK_EX | LOCK_NB) != 0 && errno != ENOLCK &&
                            errno != EOPNOTSUPP && errno != ENOSYS;
        if (!file || isHeld) continue;
        const QList<QByteArray> lines = linesOf(file);
        if (cameWithCopy(lines.value(0), photoFolder)) continue;
        work.follow(lines);
        discard(path, file);
    }
}
