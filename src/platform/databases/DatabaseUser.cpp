#include "DatabaseUser.h"

#include "Database.h"
#include "DatabaseFile.h"
#include "DatabaseNames.h"
#include "Drives.h"
#include "FileAccess.h"
#include "ThisComputer.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QList>
#include <QSysInfo>
#include <QTemporaryFile>
#include <QThread>

#include <cerrno>
#include <ctime>
#include <optional>
#include <pwd.h>
#include <sys/stat.h>

namespace {

// The lines of the file. Earlier versions write none for the database's number and folder.
enum Line { Name, Computer, Identity, Locks, Since, Number, Folder };

QString fileFor(const QString& database) {
    return QFileInfo(database).canonicalFilePath() + DatabaseNames::user;
}

// Among whom locks on that drive hold. On Samba's shares Linux 6.1 keeps locks and changes on this computer
// while nobody else comes that way: whoever comes another way wouldn't see them. To a disk of this computer
// others may come as to a server.
QByteArray locksOf(const QString& path) {
    if (Drives::has(path, Drives::LocksStayHome)) return "alone";
    return Drives::has(path, Drives::LosesLocks) ? "samba" : "shared";
}

// The database's own, the same from wherever one looks; 0 where mounts or servers make numbers up, some of
// them out of the time.
quint64 numberOf(const QString& database) {
    if (Drives::has(database, Drives::HasNoFileNumbers)) return 0;
    const quint64 number = FileMark::of(QFile::encodeName(database)).number;
    return number < 1ull << 60 ? number : 0;
}

QByteArray ownIdentity() {
    return ThisComputer::id() + ':' + QByteArray::number(getuid());
}

QByteArray ownComputer() {
    return QSysInfo::machineHostName().toUtf8();
}

QByteArray ownNote(const QString& database, const QByteArray& locks) {
    const passwd* user = getpwuid(getuid());
    return QByteArray(user ? user->pw_name : "") + '\n' + ownComputer() + '\n' + ownIdentity() + '\n' +
           locks + '\n' + QDateTime::currentDateTime().toString(Qt::ISODateWithMs).toUtf8() + '\n' +
           QByteArray::number(numberOf(database)) + '\n' +
           QFile::encodeName(QFileInfo(database).canonicalPath()) + '\n';
}

// Linux 6.1 keeps a file on Samba open for a second more unless it was locked, and colleagues wait. The lock
// lies behind the text, which others read meanwhile.
void letClose(const FileHandle& file, short type) {
    file.lock(type, 1 << 30, 1);
}

// Past what this computer remembers of the file, which its own disks don't offer; nothing when there is none.
std::optional<QByteArray> read(const QString& path) {
    for (const int past : {O_DIRECT, 0}) {
        const FileHandle file = FileHandle::open(QFile::encodeName(path), O_RDONLY | past);
        if (!file && errno == ENOENT) return {};
        if (file) letClose(file, F_RDLCK);
        QByteArray note(1000, '\0');
        const ssize_t size = file ? ::read(file.get(), note.data(), note.size()) : -1;
        if (size >= 0) return note.left(size);
        if (errno != EINVAL) break;
    }
    throw Failure::fromErrno(errno, path);
}

bool isOwn(const QByteArray& note) {
    return note.split('\n').value(Identity) == ownIdentity();
}

bool canShare(const QByteArray& note, const QByteArray& locks) {
    return note.split('\n').value(Locks) == locks && (locks != "alone" || isOwn(note));
}

// Where drives have no numbers for their files, the user's own note tells by its folder: what is made beside
// this database doesn't show there when the note came with a copy. Else he has come to the database by two
// ways.
bool isOwnOfAnother(const QByteArray& note, const QString& database) {
    const QString folder = QFile::decodeName(note.split('\n').value(Folder));
    if (!isOwn(note) || folder.isEmpty()) return false;
    QTemporaryFile probe(fileFor(database) + "XXXXXX");
    return probe.open() && !QFileInfo::exists(folder + '/' + QFileInfo(probe).fileName());
}

// A copied job brings along who had the other one.
bool isOfAnother(const QByteArray& note, const QString& database) {
    const quint64 noted = note.split('\n').value(Number).toULongLong(), own = numberOf(database);
    return noted != 0 && own != 0 ? noted != own : isOwnOfAnother(note, database);
}

QString describe(const QByteArray& note) {
    const QList<QByteArray> lines = note.split('\n');
    const auto shown = [&](Line line) { return QString::fromUtf8(lines.value(line)).left(50); };
    if (shown(Name).isEmpty()) return "ほかの人";
    const QDateTime since = QDateTime::fromString(shown(Since), Qt::ISODateWithMs);
    return QString("%1 さん（パソコン %2、%3 から）")
        .arg(shown(Name), shown(Computer), since.toString("M月d日 H:mm"));
}

} // namespace

DatabaseUser::DatabaseUser(const QString& database, const QByteArray& locks)
    : m_database(database), m_file(fileFor(database)), m_locks(locks) {}

std::unique_ptr<DatabaseUser> DatabaseUser::enter(const QString& database, bool writes) {
    std::unique_ptr<DatabaseUser> user(new DatabaseUser(database, locksOf(database)));
    try {
        user->enter(writes);
    } catch (const Failure& failure) {
        // On a disk of this computer everybody may look, and whoever can't make the file, since the disk is
        // full, can still clear up.
        if (isOnServer(database) || (writes && failure.number() == Failure::DatabaseLocked)) throw;
    }
    return user->m_note.isEmpty() ? nullptr : std::move(user);
}

void DatabaseUser::enter(bool writes) {
    std::optional<QByteArray> note;
    // Whoever has just made it writes it next. And a deleted one can stay for a second, without being there.
    for (int attempts = 0; attempts < 40 && (!note || note->isEmpty()); ++attempts) {
        if (attempts > 0) QThread::msleep(50);
        // Unless it was killed before that.
        if (attempts == 30 && writes && read(m_file) == QByteArray()) QFile::remove(m_file);
        note = read(m_file);
        if (note && !canShare(*note, m_locks) && isOfAnother(*note, m_database)) {
            if (writes) QFile::remove(m_file);
            note.reset();
        }
        if (note) continue;
        if (!writes) return;
        const FileHandle file =
            FileHandle::open(QFile::encodeName(m_file), O_WRONLY | O_CREAT | O_EXCL, 0666);
        if (!file && errno == EEXIST) continue;
        if (file) letClose(file, F_WRLCK);
        note = ownNote(m_database, m_locks);
        if (file && ::write(file.get(), note->constData(), note->size()) == note->size()) continue;
        const Failure reason = Failure::fromErrno(errno, m_file);
        if (file) QFile::remove(m_file);
        throw reason;
    }
    if (!note || !canShare(*note, m_locks))
        throw Failure(Failure::DatabaseLocked, describe(note.value_or(QByteArray())) + "が使用しています。");
    m_note = *note;
    m_trust.renew();
}

void DatabaseUser::leave() const {
    attempt([this] {
        if (read(m_file) == m_note) QFile::remove(m_file);
    });
}

// Asked of the server: whoever takes a database over puts a new file in its place.
static bool isReplaced(const QString& path, const FileHandle& opened) {
    struct stat before {};
    struct stat now {};
    FileHandle present = FileHandle::open(QFile::encodeName(path), O_RDONLY | O_DIRECT);
    if (!present && errno == EINVAL) present = FileHandle::open(QFile::encodeName(path), O_RDONLY);
    return !present || fstat(present.get(), &now) != 0 || fstat(opened.get(), &before) != 0 ||
           now.st_ino != before.st_ino;
}

void DatabaseUser::confirm(const FileHandle& opened) {
    if (!m_trust.isOver()) return;
    const bool isShared = m_locks != "alone";
    const FileMark mark = isShared ? FileMark::of(QFile::encodeName(m_file)) : FileMark();
    const bool isSame = mark && mark == m_mark;
    const std::optional<QByteArray> note = isSame ? m_note : read(m_file);
    // Those who share it may all have left meanwhile, or others have come.
    if (note != m_note && isShared && !isReplaced(m_database, opened)) return enter(true);
    if (note != m_note && !QFileInfo::exists(m_database)) throw isGone(m_database);
    if (note != m_note)
        throw Failure(Failure::DatabaseLocked, describe(note.value_or(QByteArray())) +
                                                   "が引き継いで使用したため、変更を保存できません。\n"
                                                   "工事データを開き直してください。");
    m_mark = mark;
    m_trust.renew();
}

bool DatabaseUser::isOnServer(const QString& path) {
    return Drives::has(path, Drives::IsServer) || FileAccess::isShared(QFileInfo(path).canonicalPath());
}

bool DatabaseUser::canChange(const QString& database) {
    return !Drives::has(database, Drives::TakesNoDatabases);
}

Failure DatabaseUser::onlyReadable() {
    return Failure(DatabaseUser::OnlyReadable,
                   "この場所の工事は、見るだけで編集できません。\n"
                   "共有フォルダの場合は、パソコンの起動時に接続する設定（/etc/fstab）を、\n"
                   "システム管理者に相談してください。");
}

Failure DatabaseUser::isGone(const QString& database) {
    return Failure(Failure::DatabaseError,
                   "データベースが見つからないため、変更を保存できません。\n"
                   "ファイルまたはフォルダが削除、移動されたか、名前が変更されています。\n" +
                       database);
}

QString DatabaseUser::other(const QString& database) {
    const std::optional<QByteArray> note = read(fileFor(database));
    const bool isFree = !note || canShare(*note, locksOf(database)) || isOfAnother(*note, database);
    return isFree ? QString() : describe(*note);
}

QString DatabaseUser::colleague(const QString& database) {
    return attemptOr(QString(), [&] {
        const std::optional<QByteArray> note = read(fileFor(database));
        return note && !isOwn(*note) ? describe(*note) : QString();
    });
}

void DatabaseUser::takeOver(const QString& path) {
    const QString file = QFileInfo(path).canonicalFilePath();
    QFile::remove(fileFor(file));
    DatabaseFile database(file, true, false);
    QThread::sleep(reliable.count() + 1);
    // What his computer still holds back goes into the old file, which nobody reads any more.
    const QString copy = file + DatabaseNames::copy;
    Database::copyFile(file, copy);
    database.replaceBy(copy);
}
