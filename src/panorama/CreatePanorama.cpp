// The library LXPANO8.
#include "ComponentRegistry.h"
#include "LXPANO8.h"
#include "frmPanorama.h"

#include <QPointer>

namespace {

class CreatePanorama final : public LXPANO8::CreatePanorama {
public:
    // The window refers to this object and must not outlive it. If its owner has deleted it
    // already, the QPointer is null.
    ~CreatePanorama() override { delete m_window; }

    void Start(QWidget* owner, const QList<LXPANO8::Photo>& photos) override {
        // One window at a time; deleting the old one also ends its running work.
        delete m_window;
        m_window = new frmPanorama(*this, owner);
        m_window->add(photos);
        m_window->show();
    }

private:
    QPointer<frmPanorama> m_window;
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXPANO8.CreatePanorama", newComponent<CreatePanorama>}};
    return classes;
}
