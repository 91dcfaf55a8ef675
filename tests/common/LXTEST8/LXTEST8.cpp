/*
 * Offers one plain QObject class as LXTEST8.Sample, in a static table that outlives the call.
 */
#include "ComponentRegistry.h"

class Sample : public QObject {
public:
    Sample() { setObjectName("Sample"); }
};

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXTEST8.Sample", newComponent<Sample>}};
    return classes;
}
