// Each root is one text file that every running program appends to, a line for each write. A reader takes in
// what was added since its last look; a line cut short by a killed writer is passed over, and the next
// writer removes it. When most lines are outdated, the file is replaced by a short one.
#include "SettingsStore.h"

#include "Failure.h"
#include "FileHandle.h"
#include "Paths.h"

#include <QDir>
#include <QFile>
#include <QHash>
#include <QMap>
#include <QMutex>
#include <QStandardPaths>

#include <cerrno>
#include <sys/file.h>
#include <sys/stat.h>
#include <utility>

namespace {

constexpr char header[] = "# Lumidex settings: key, name, type and value; the last line of a name counts\n";

QByteArray escaped(const QByteArray& text) {
    QByteArray line;
    line.reserve(text.size());
    for (const char c : text) {
        if (uchar(c) < 0x20 || c == '%')
            line += '%' + QByteArray(1, c).toHex();
        else
            line += c;
    }
    return line;
}

QByteArray line(const QString& key, const QString& name, const QVariant& value) {
    QByteArray type = "none", content;
    if (value.typeId() == QMetaType::QByteArray) {
        type = "bytes";
        content = value.toByteArray().toHex();
    } else if (value.typeId() == QMetaType::Int) {
        type = "number";
        content = QByteArray::number(value.toInt());
    } else if (value.isValid()) {
        type = "text";
        content = escaped(value.toString().toUtf8());
    }
    return escaped(key.toUtf8()) + '\t' + escaped(name.toUtf8()) + '\t' + type + '\t' + content + '\n';
}

QVariant valueOf(const QByteArray& type, const QByteArray& content) {
    if (type == "text") return QString::fromUtf8(QByteArray::fromPercentEncoding(content));
    if (type == "number") return content.toInt();
    if (type == "bytes") return QByteArray::fromHex(content);
    return {};
}

bool isSameFile(const struct stat& a, const struct stat& b) {
    return a.st_ino == b.st_ino && a.st_dev == b.st_dev;
}

class Store {
public:
    explicit Store(const QString& path, bool isForAll = false)
        : m_path(path), m_file(QFile::encodeName(path)), m_isForAll(isForAll) {}

    QVariant read(const QString& key, const QString& name) {
        refresh();
        const auto found = m_keys.constFind(key.toCaseFolded());
        return found == m_keys.constEnd() ? QVariant() : found->value(name.toCaseFolded()).value;
    }

    bool hasKey(const QString& key) {
        refresh();
        const QString folded = key.toCaseFolded(), parent = folded + u'\\';
        if (m_keys.contains(folded)) return true;
        return std::any_of(m_keys.keyBegin(), m_keys.keyEnd(),
                           [&](const QString& other) { return other.startsWith(parent); });
    }

    QStringList names(const QString& key) {
        refresh();
        QStringList names;
        for (const Entry& entry : m_keys.value(key.toCaseFolded()))
            names += entry.name;
        return names;
    }

    // An invalid value removes the name.
    bool write(const QString& key, const QString& name, const QVariant& value) {
        const FileHandle file = lock();
        if (!file) return false;
        if (read(key, name) == value) return true;

        if (!endLastLine(file.get())) return false;
        const QByteArray added = (m_read == 0 ? QByteArray(header) : QByteArray()) + line(key, name, value);
        if (::write(file.get(), added.constData(), size_t(added.size())) != added.size()) {
            // A full disk may have taken a part. If it can't be removed now, the next writer does it.
            [[maybe_unused]] const int removed = ftruncate(file.get(), m_read);
            return false;
        }
        const off_t end = m_read + added.size();
        refresh();
        const bool isLong = m_lines > 1000 && m_lines > 3 * m_entries;
        if (m_read == end && (isLong || m_isHandMade)) attempt([this] { compact(); });
        return true;
    }

private:
    struct Entry {
        QString key, name; // as they were spelled
        QVariant value;
    };

    // Waits for the other writers. The file may have been replaced meanwhile.
    FileHandle lock() const {
        // Whatever its first writer denies to others.
        const QString folder = QFileInfo(m_path).path();
        if (!QFileInfo::exists(folder) && QDir().mkpath(folder) && m_isForAll)
            chmod(QFile::encodeName(folder), 0755);
        for (;;) {
            FileHandle file = FileHandle::open(m_file, O_RDWR | O_APPEND | O_CREAT);
            if (!file) return {};
            if (m_isForAll) fchmod(file.get(), 0644);
            int locked = 0;
            do
                locked = flock(file.get(), LOCK_EX);
            while (locked != 0 && errno == EINTR);
            struct stat mine, current;
            if (locked != 0 || fstat(file.get(), &mine) != 0) return {};
            if (::stat(m_file.constData(), &current) == 0 && isSameFile(mine, current)) return file;
        }
    }

    // Only what a killed writer left without an end goes; a user's last line gets one. Whole lines behind the
    // known ones mean that the last look failed: then nothing may be written.
    bool endLastLine(int file) {
        struct stat status;
        if (fstat(file, &status) != 0) return false;
        if (status.st_size <= m_read) return true;
        QByteArray rest(status.st_size - m_read, Qt::Uninitialized);
        const ssize_t size = pread(file, rest.data(), size_t(rest.size()), m_read);
        if (size != rest.size() || rest.contains('\n')) return false;
        if (!m_isHandMade) return ftruncate(file, m_read) == 0;
        if (::write(file, "\n", 1) != 1) return false;
        refresh();
        return m_read == status.st_size + 1;
    }

    void forget() {
        m_keys.clear();
        m_read = m_seen = 0;
        m_lines = m_entries = 0;
    }

    // Takes in what was written since the last look; costs one question to the system when nothing was.
    void refresh() {
        struct stat current;
        if (::stat(m_file.constData(), &current) != 0) {
            m_reader = {};
            forget();
            return;
        }
        if (!m_reader || !isSameFile(current, m_readerStatus)) {
            m_reader = FileHandle::open(m_file, O_RDONLY);
            forget();
            // Held open, so that no later file can get the same number.
            if (!m_reader || fstat(m_reader.get(), &m_readerStatus) != 0) return;
            current = m_readerStatus;
        }
        if (current.st_size < m_seen) forget();
        if (current.st_size == m_seen) return;

        QByteArray added(current.st_size - m_read, Qt::Uninitialized);
        const ssize_t size = pread(m_reader.get(), added.data(), size_t(added.size()), m_read);
        if (size <= 0) return;
        if (m_read == 0) m_isHandMade = !added.startsWith(QByteArrayView(header).first(9));
        const qsizetype complete = QByteArrayView(added).first(size).lastIndexOf('\n') + 1;
        for (qsizetype start = 0; start < complete;) {
            const qsizetype end = added.indexOf('\n', start);
            take(QByteArray::fromRawData(added.constData() + start, end - start));
            start = end + 1;
        }
        m_seen = m_read + size;
        m_read += complete;
        if (m_isHandMade) take(added.mid(complete, size - complete)); // not every editor ends the last line
    }

    void take(QByteArray line) {
        ++m_lines;
        if (line.endsWith('\r')) line.chop(1); // written on the other system
        const QList<QByteArray> fields = line.split('\t');
        if (fields.size() != 4 || line.startsWith('#')) return;
        const QString key = QString::fromUtf8(QByteArray::fromPercentEncoding(fields[0]));
        const QString name = QString::fromUtf8(QByteArray::fromPercentEncoding(fields[1]));
        const QVariant value = valueOf(fields[2], fields[3]);

        const QString foldedKey = key.toCaseFolded();
        auto& entries = m_keys[foldedKey];
        m_entries -= int(entries.size());
        if (value.isValid())
            entries.insert(name.toCaseFolded(), {key, name, value});
        else
            entries.remove(name.toCaseFolded());
        m_entries += int(entries.size());
        if (entries.isEmpty()) m_keys.remove(foldedKey);
    }

    void compact() {
        QByteArray content = header;
        for (const auto& entries : std::as_const(m_keys))
            for (const Entry& entry : entries)
                content += line(entry.key, entry.name, entry.value);
        Paths::writeFile(m_path, content);
    }

    QString m_path;
    QByteArray m_file;
    bool m_isForAll;
    FileHandle m_reader;
    struct stat m_readerStatus {};
    off_t m_read = 0; // up to here the file is known
    off_t m_seen = 0; // with a last line that has no end yet
    bool m_isHandMade = false;
    int m_lines = 0;
    int m_entries = 0;
    QHash<QString, QMap<QString, Entry>> m_keys; // by folded key, then folded name
};

QMutex mutex;

Store& userStore() {
    static Store store(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) +
                       QStringLiteral("/Lumidex/settings"));
    return store;
}

// What a user without rights to the machine-wide file has in its place.
Store& ownMachineStore() {
    static Store store(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) +
                       QStringLiteral("/Lumidex/machine"));
    return store;
}

Store& machineStore() {
    static Store store(QStandardPaths::standardLocations(QStandardPaths::GenericConfigLocation).last() +
                           QStringLiteral("/Lumidex/settings"),
                       true);
    return store;
}

QString normalized(const QString& key) {
    if (!key.endsWith(u'\\') && !key.startsWith(u'\\') && !key.contains(u"\\\\")) return key;
    return key.split(u'\\', Qt::SkipEmptyParts).join(u'\\');
}

} // namespace

namespace SettingsStore {

QVariant read(Root root, const QString& key, const QString& name) {
    const QMutexLocker lock(&mutex);
    const QString path = normalized(key);
    if (root == Root::CurrentUser) return userStore().read(path, name);
    const QVariant own = ownMachineStore().read(path, name);
    return own.isValid() ? own : machineStore().read(path, name);
}

Written write(Root root, const QString& key, const QString& name, const QVariant& value) {
    const bool existed = keyExists(root, key);
    const QMutexLocker lock(&mutex);
    const QString path = normalized(key);
    bool written = false;
    if (root == Root::CurrentUser) {
        written = userStore().write(path, name, value);
    } else if (machineStore().write(path, name, value)) {
        written = !ownMachineStore().read(path, name).isValid() || ownMachineStore().write(path, name, {});
    } else {
        written = ownMachineStore().write(path, name, value);
    }
    if (!written) return Written::Failed;
    return existed ? Written::KeyExisted : Written::KeyCreated;
}

bool keyExists(Root root, const QString& key) {
    const QMutexLocker lock(&mutex);
    const QString path = normalized(key);
    if (root == Root::CurrentUser) return userStore().hasKey(path);
    return ownMachineStore().hasKey(path) || machineStore().hasKey(path);
}

QStringList names(Root root, const QString& key) {
    const QMutexLocker lock(&mutex);
    const QString path = normalized(key);
    if (root == Root::CurrentUser) return userStore().names(path);
    QStringList names = ownMachineStore().names(path) + machineStore().names(path);
    names.removeDuplicates();
    return names;
}

void remove(Root root, const QString& key, const QString& name) {
    write(root, key, name, {});
}

} // namespace SettingsStore
