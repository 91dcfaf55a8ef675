// The library LXIMGED8.
#include "ComponentRegistry.h"
#include "LXIMGED8.h"
#include "frmImageEdit.h"

namespace {

class Viewer final : public LXIMGED8::Viewer {
public:
    void ShowViewer(QWidget* owner) override {
        frmImageEdit window(FilePath + u'/' + FileTitle, RotateAngle, SaveAs, owner);
        window.setWindowTitle(FormCaption);
        // A picture that couldn't be loaded skips the dialog, since its constructor has already
        // warned. Accepted means that saving succeeded, and each call replaces the answer of the
        // one before.
        m_saved = window.canEdit() && window.exec() == QDialog::Accepted;
    }
    bool Registed() const override { return m_saved; }

private:
    bool m_saved = false;
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXIMGED8.Viewer", newComponent<Viewer>}};
    return classes;
}
