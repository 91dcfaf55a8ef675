// The public classes of the libraries, created by ProgID ("LXXMLX8.XMLExport"). A record in the settings
// says which file serves a ProgID; the file lies beside the running program. What a program hasn't loaded at
// its start (mdlCreateObject::LoadControls) is loaded on first use.
//
// Programs and libraries create through mdlCreateObject (src/common), which mends a lost record.
#pragma once

#include <QObject>

#include <memory>
#include <span>

// What a library offers. It lists its classes in one function, its only entry point:
//
//     std::span<const ComponentClass> lxComponentClasses() {
//         static constexpr ComponentClass classes[] = {{"LXXMLX8.XMLExport", newComponent<XMLExport>}};
//         return classes;
//     }
//
// The class implements the abstract one that src/components declares (LXXMLX8::XMLExport in LXXMLX8.h).
struct ComponentClass {
    const char* progId;
    QObject* (*create)();
};

template <class Class>
QObject* newComponent() {
    return new Class;
}

extern "C" Q_DECL_EXPORT std::span<const ComponentClass> lxComponentClasses();

namespace ComponentRegistry {

// A new object, or nothing: no record, no such file, or a file that doesn't offer the class. Never throws.
std::unique_ptr<QObject> create(const QString& progId);

// Where the file of a record is sought. Only bare names count: anything else gives an empty path.
QString filePath(const QString& fileName);

// Makes or drops the records of all classes in a file beside the running program.
bool registerFile(const QString& fileName);
bool unregisterFile(const QString& fileName);
bool isRegistered(const QString& fileName);

// Loads a file beside the running program, which stays loaded. False when it can't be.
bool load(const QString& fileName);

} // namespace ComponentRegistry
