#include "DatabaseUser.h"

#include "Database.h"
#include "DatabaseNames.h"
#include "Drives.h"
#include "FileAccess.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QList>
#include <QScopeGuard>
#include <QSysInfo>
#include <QThread>

#include <cerrno>
#include <ctime>
#include <optional>
#include <pwd.h>
#include <sys/stat.h>

namespace {

// For so many seconds a user can rely on what he has seen of the file; whoever takes over waits longer.
constexpr int reliable = 3;

// The lines of the file.
enum Line { Name, Computer, Identity, Locks, Since, Lines };

QString fileFor(const QString& database) {
    return QFileInfo(database).canonicalFilePath() + DatabaseNames::user;
}

// Among whom locks on that drive hold; empty for a disk of this computer. On Samba's shares Linux keeps locks
// and changes on this computer while nobody else comes that way: whoever comes another way wouldn't see them.
// To a common folder colleagues may come from other computers: this is the server.
QByteArray locksOf(const QString& path) {
    const QByteArray drive = Drives::mountOf(path);
    const auto has = [&](const char* option) { return drive.contains(option); };
    if (drive.startsWith("fuse.")) return "alone";
    if (Drives::isSamba(path)) return has("nobrl") ? "alone" : "samba";
    if (drive.startsWith("nfs"))
        return has("nolock") || has("local_lock=all") || has("local_lock=posix") ? "alone" : "shared";
    return FileAccess::isShared(QFileInfo(path).canonicalPath()) ? "shared" : "";
}

QByteArray ownIdentity() {
    return QSysInfo::machineUniqueId() + ':' + QByteArray::number(getuid());
}

QByteArray ownNote(const QByteArray& locks) {
    const passwd* user = getpwuid(getuid());
    return QByteArray(user ? user->pw_name : "") + '\n' + QSysInfo::machineHostName().toUtf8() + '\n' +
           ownIdentity() + '\n' + locks + '\n' +
           QDateTime::currentDateTime().toString(Qt::ISODateWithMs).toUtf8() + '\n';
}

// Linux keeps a file on Samba open for a second more unless it was locked, and colleagues wait. The lock lies
// behind the text, which others read meanwhile.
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

// What changes when another file takes its place. It is asked of the server without opening the file.
QByteArray markOf(const QString& path) {
    struct statx info {};
    if (statx(AT_FDCWD, QFile::encodeName(path), AT_STATX_FORCE_SYNC, STATX_BASIC_STATS | STATX_BTIME, &info))
        return {};
    const statx_timestamp& time = info.stx_mask & STATX_BTIME ? info.stx_btime : info.stx_ctime;
    return QByteArray::number(info.stx_ino) + ' ' + QByteArray::number(time.tv_sec) + ' ' +
           QByteArray::number(time.tv_nsec);
}

bool canShare(const QByteArray& note, const QByteArray& locks) {
    const QList<QByteArray> lines = note.split('\n');
    return lines.size() >= Lines && lines[Locks] == locks &&
           (locks != "alone" || lines[Identity] == ownIdentity());
}

QString describe(const QByteArray& note) {
    const QList<QByteArray> lines = note.split('\n');
    const auto shown = [&](Line line) { return QString::fromUtf8(lines.value(line)).left(50); };
    if (shown(Name).isEmpty()) return "ほかの人";
    const QDateTime since = QDateTime::fromString(shown(Since), Qt::ISODateWithMs);
    return QString("%1 さん（コンピュータ %2、%3 から）")
        .arg(shown(Name), shown(Computer), since.toString("M月d日 H:mm"));
}

// Also while the computer sleeps.
qint64 seconds() {
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    return now.tv_sec;
}

} // namespace

DatabaseUser::DatabaseUser(const QString& database, const QByteArray& locks)
    : m_database(database), m_file(fileFor(database)), m_locks(locks) {}

std::unique_ptr<DatabaseUser> DatabaseUser::enter(const QString& database, bool writes) {
    const QByteArray locks = locksOf(database);
    // On a disk of this computer somebody else's file tells that colleagues come to it over the network.
    if (locks.isEmpty() && !(writes && QFileInfo::exists(fileFor(database)))) return nullptr;
    std::unique_ptr<DatabaseUser> user(new DatabaseUser(database, locks));
    user->enter(writes);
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
        if (note) continue;
        if (!writes) return;
        const FileHandle file =
            FileHandle::open(QFile::encodeName(m_file), O_WRONLY | O_CREAT | O_EXCL, 0666);
        if (!file && errno == EEXIST) continue;
        if (file) letClose(file, F_WRLCK);
        note = ownNote(m_locks);
        if (!file || ::write(file.get(), note->constData(), note->size()) != note->size())
            throw Failure::fromErrno(errno, m_file);
    }
    if (!note || !canShare(*note, m_locks))
        throw Failure(Failure::DatabaseLocked, describe(note.value_or(QByteArray())) + "が使用しています。");
    m_note = *note;
    m_confirmed = seconds();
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
    if (seconds() - m_confirmed < reliable) return;
    const bool isShared = m_locks != "alone";
    const QByteArray mark = isShared ? markOf(m_file) : QByteArray();
    const bool isSame = !mark.isEmpty() && mark == m_mark;
    const std::optional<QByteArray> note = isSame ? m_note : read(m_file);
    // Those who share it may all have left meanwhile, or others have come.
    if (note != m_note && isShared && !isReplaced(m_database, opened)) return enter(true);
    if (note != m_note)
        throw Failure(Failure::DatabaseLocked, describe(note.value_or(QByteArray())) +
                                                   "が引き継いで使用したため、変更を保存できません。\n"
                                                   "工事データを開き直してください。");
    m_mark = mark;
    m_confirmed = seconds();
}

bool DatabaseUser::isOnServer(const QString& path) {
    return !locksOf(path).isEmpty();
}

bool DatabaseUser::canChange(const QString& database) {
    return !Drives::mountOf(database).startsWith("fuse.gvfsd-fuse ");
}

Failure DatabaseUser::onlyReadable() {
    return Failure(DatabaseUser::OnlyReadable,
                   "この場所の工事データは読み取り専用です。変更は保存できません。\n"
                   "共有フォルダの場合は、システムの設定（/etc/fstab など）で\n"
                   "マウントすると、編集できるようになります。");
}

QString DatabaseUser::other(const QString& database) {
    const std::optional<QByteArray> note = read(fileFor(database));
    return note && !canShare(*note, locksOf(database)) ? describe(*note) : QString();
}

void DatabaseUser::takeOver(const QString& database) {
    const QString file = QFileInfo(database).canonicalFilePath();
    QFile::remove(fileFor(file));
    const std::unique_ptr<DatabaseUser> user = enter(file, true);
    const auto leave = qScopeGuard([&] {
        if (user) user->leave();
    });
    QThread::sleep(reliable + 1);
    // What his computer still holds back goes into the old file, which nobody reads any more.
    const QString copy = file + DatabaseNames::copy;
    Database::copyFile(file, copy);
    FileAccess::putInPlace(copy, file);
}
