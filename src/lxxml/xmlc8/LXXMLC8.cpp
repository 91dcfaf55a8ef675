// The library LXXMLC8.
#include "ComponentRegistry.h"
#include "DataCheck.h"

// Lists the component under its name; the static table outlives the returned span.
std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXXMLC8.DataCheck", newComponent<DataCheck>}};
    return classes;
}
