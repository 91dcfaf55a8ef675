#include "ComponentRegistry.h"

#include "Failure.h"
#include "SettingsStore.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QHash>
#include <QLibrary>

#include <algorithm>

using SettingsStore::Root;

static const QString fileValue = QStringLiteral("File");

static QString recordKey(const QString& progId) {
    return QStringLiteral("SOFTWARE\\Classes\\") + progId;
}

// The classes that a file offers; none when it isn't there or isn't a library of ours.
static std::span<const ComponentClass> classesOf(const QString& fileName) {
    const QString path = ComponentRegistry::filePath(fileName);
    if (!QFileInfo(path).isFile()) return {};
    QLibrary library(path); // stays loaded
    const auto list = reinterpret_cast<decltype(&lxComponentClasses)>(library.resolve("lxComponentClasses"));
    if (!list) {
        qWarning("%s", qPrintable(library.errorString()));
        return {};
    }
    return list();
}

// Where no settings can be stored (a full disk, a read-only home) records last as long as the program.
static QHash<QString, QString>& unsavedRecords() {
    static QHash<QString, QString> files;
    return files;
}

static QString registeredFile(const QString& progId) {
    const QString key = recordKey(progId);
    const QString file = SettingsStore::read(Root::CurrentUser, key, fileValue).toString();
    return file.isEmpty() ? unsavedRecords().value(key) : file;
}

std::unique_ptr<QObject> ComponentRegistry::create(const QString& progId) {
    return attemptOr(std::unique_ptr<QObject>(), [&]() -> std::unique_ptr<QObject> {
        const std::span<const ComponentClass> classes = classesOf(registeredFile(progId));
        for (const ComponentClass& offered : classes)
            if (progId.compare(QLatin1String(offered.progId), Qt::CaseInsensitive) == 0)
                return std::unique_ptr<QObject>(offered.create());
        return nullptr;
    });
}

QString ComponentRegistry::filePath(const QString& fileName) {
    if (fileName.isEmpty() || fileName.contains(u'/') || fileName.contains(u'\\')) return {};
    return QCoreApplication::applicationDirPath() + u'/' + fileName;
}

bool ComponentRegistry::registerFile(const QString& fileName) {
    const std::span<const ComponentClass> classes = classesOf(fileName);
    bool written = !classes.empty();
    for (const ComponentClass& offered : classes) {
        const QString key = recordKey(QLatin1String(offered.progId));
        if (SettingsStore::write(Root::CurrentUser, key, fileValue, fileName) !=
            SettingsStore::Written::Failed)
            continue;
        unsavedRecords().insert(key, fileName);
        written = false;
    }
    return written;
}

bool ComponentRegistry::unregisterFile(const QString& fileName) {
    const std::span<const ComponentClass> classes = classesOf(fileName);
    return attempt([&] {
               for (const ComponentClass& offered : classes)
                   SettingsStore::remove(Root::CurrentUser, recordKey(QLatin1String(offered.progId)),
                                         fileValue);
           }) &&
           !classes.empty();
}

bool ComponentRegistry::load(const QString& fileName) {
    return !classesOf(fileName).empty();
}

bool ComponentRegistry::isRegistered(const QString& fileName) {
    const std::span<const ComponentClass> classes = classesOf(fileName);
    return !classes.empty() && std::ranges::all_of(classes, [&](const ComponentClass& offered) {
        return registeredFile(QLatin1String(offered.progId)) == fileName;
    });
}
