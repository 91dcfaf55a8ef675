// The library LXDSGN8.
#include "LXDSGN8.h"

#include "ComponentRegistry.h"
#include "basErrTrap.h"
#include "frmDesign.h"

namespace {

class CLoad_DsgnFile final : public LXDSGN8::CLoad_DsgnFile {
public:
    bool OpenDsng() override {
        return basErrTrap::reported(
            [this] {
                m_editor = std::make_unique<frmDesign>(*this);
                // Later, since whoever hears it may delete the editor.
                connect(m_editor.get(), &frmDesign::closed, this, &CLoad_DsgnFile::Closed,
                        Qt::QueuedConnection);
                m_editor->showMaximized();
            },
            basErrTrap::Form::Label);
    }

private:
    std::unique_ptr<frmDesign> m_editor; // without a parent, or it would be minimised with the main window
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXDSGN8.CLoad_DsgnFile", newComponent<CLoad_DsgnFile>}};
    return classes;
}
