// The library LXLABEL8.
#include "LXLABEL8.h"

#include "ComponentRegistry.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "frmDesign.h"

namespace {

class CDesign final : public LXLABEL8::CDesign {
public:
    void Show() override {
        const PointerHourglass hourglass;
        AppBusy = basErrTrap::reported(
            [this] {
                m_designer = std::make_unique<frmDesign>(CurrentFolder, ShowType);
                // Later, since whoever hears it may delete the designer.
                connect(m_designer.get(), &frmDesign::closed, this, &CDesign::end, Qt::QueuedConnection);
                m_designer->show();
            },
            basErrTrap::Form::Label);
        if (!AppBusy) QMetaObject::invokeMethod(this, &CDesign::end, Qt::QueuedConnection);
    }

    bool Close() override { return !m_designer || m_designer->close(); }

private:
    void end() {
        AppBusy = false;
        emit AppTerminate();
    }

    std::unique_ptr<frmDesign> m_designer; // without a parent, or it would be minimised with the main window
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXLABEL8.CDesign", newComponent<CDesign>}};
    return classes;
}
