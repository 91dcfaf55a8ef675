// The library LXXMLX8.
#include "LXXMLX8.h"

#include "ComponentRegistry.h"
#include "XMLCheck.h"
#include "frmExportXML.h"

namespace {

class XMLExport final : public LXXMLX8::XMLExport {
public:
    void StartWizard(QWidget* owner) override { frmExportXML(CurrentEditFile, owner).exec(); }
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXXMLX8.XMLExport", newComponent<XMLExport>},
                                                 {"LXXMLX8.XMLCheck", newComponent<XMLCheck>}};
    return classes;
}
