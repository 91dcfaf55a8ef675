// The library LXUNITE8.
#include "LXUNITE8.h"

#include "ComponentRegistry.h"
#include "frmComposite.h"

namespace {

class Composite final : public LXUNITE8::Composite {
public:
    void Start(QWidget* owner) override {
        frmComposite wizard(owner);
        wizard.exec();
        // The result of exec() isn't needed: these two values alone tell the caller whether a
        // merged job exists and whether the user wants to go on with it.
        ThisFile = wizard.mergedFile();
        OpenThisFile = wizard.isToBeOpened();
    }
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXUNITE8.Composite", newComponent<Composite>}};
    return classes;
}
