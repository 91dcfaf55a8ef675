/*
 * Creates objects from ids of the form library.class and renews the records that ComponentRegistry
 * needs for it. CreateComponent() asks the registry first and turns to RepairComponent() only when
 * that gives nothing. The functions for all controls go through the names in LX_COMPONENTS instead
 * of a single id.
 */
#include "mdlCreateObject.h"

#include "Failure.h"

#include <QFileInfo>

#include <algorithm>

// The libraries that are installed with the programs.
static const QStringList libraries = QStringLiteral(LX_COMPONENTS).split(u' ', Qt::SkipEmptyParts);

static QString fileOf(const QString& library) {
    return library + QStringLiteral(".so");
}

static bool isThere(const QString& fileName) {
    return QFileInfo(ComponentRegistry::filePath(fileName)).isFile();
}

std::unique_ptr<QObject> mdlCreateObject::CreateComponent(const QString& progId) {
    if (auto object = ComponentRegistry::create(progId)) return object;
    // Created anew, because RepairComponent() drops the object it made as a trial.
    return RepairComponent(progId) ? ComponentRegistry::create(progId) : nullptr;
}

bool mdlCreateObject::IsInstalled(const QString& library) {
    return isThere(fileOf(library));
}

bool mdlCreateObject::RepairComponent(const QString& progId) {
    if (ComponentRegistry::create(progId)) return true;
    // The part before the first dot names the file: LXBAKUP8.Backup leads to LXBAKUP8.so.
    const QString file = fileOf(progId.section(u'.', 0, 0));
    if (!isThere(file)) return false;

    // Old records are dropped before new ones are made. Neither result is looked at: whether the
    // class can be created now decides.
    RegisterServer(file, true);
    RegisterServer(file, false);
    if (ComponentRegistry::create(progId)) return true;
    throw Failure(Failure::ComponentNotCreated,
                  QStringLiteral("このアプリケーションを正常に動作させるために必要なファイル '%1' "
                                 "が見つからないか登録されていません。\r\n"
                                 "アプリケーションを再インストールして下さい。")
                      .arg(file));
}

bool mdlCreateObject::RegisterServer(const QString& fileName, bool unregister) {
    return unregister ? ComponentRegistry::unregisterFile(fileName)
                      : ComponentRegistry::registerFile(fileName);
}

QStringList mdlCreateObject::RegisterControls() {
    QStringList missing;
    for (const QString& library : libraries) {
        const QString file = fileOf(library);
        RegisterServer(file, false);
        // A missing file is only noted, and the loop goes on to the other libraries.
        if (!isThere(file)) missing << file;
    }
    return missing;
}

void mdlCreateObject::LoadControls() {
    for (const QString& library : libraries)
        ComponentRegistry::load(fileOf(library));
}

bool mdlCreateObject::TestControls() {
    // Stops at the first library without a record.
    return std::ranges::all_of(
        libraries, [](const QString& library) { return ComponentRegistry::isRegistered(fileOf(library)); });
}
