// The library LXBAKUP8.
#include "LXBAKUP8.h"

#include "Backup.h"
#include "ComponentRegistry.h"

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXBAKUP8.Backup", newComponent<Backup>}};
    return classes;
}
