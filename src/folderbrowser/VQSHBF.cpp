// The library VQSHBF: the folder chooser for those who ask for it by ProgID.
#include "CSHBF.h"
#include "ComponentRegistry.h"

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"VQSHBF.CSHBF", newComponent<CSHBF>}};
    return classes;
}
