// The library LXXMLX8.
#include "LXXMLX8.h"

#include "ComponentRegistry.h"
#include "XMLCheck.h"
#include "frmExportXML.h"
#include "frmImportXML.h"

namespace {

class XMLExport final : public LXXMLX8::XMLExport {
public:
    // exec() returns only when the wizard is closed, so the caller goes on after the export.
    void StartWizard(QWidget* owner) override { frmExportXML(CurrentEditFile, owner).exec(); }
};

class XMLImport final : public LXXMLX8::XMLImport {
public:
    // The answers are copied once exec() has returned, because the wizard ends with this method
    // while the caller asks for them later.
    void StartWizard(QWidget* owner) override {
        frmImportXML wizard(!DisableOpen, owner);
        wizard.exec();
        m_file = wizard.ThisFile();
        m_opens = wizard.OpenThisFile();
    }
    QString ThisFile() const override { return m_file; }
    bool OpenThisFile() const override { return m_opens; }

private:
    QString m_file;
    bool m_opens = false;
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    // Static, as the returned span refers to it. The names are how callers ask for a component.
    static constexpr ComponentClass classes[] = {{"LXXMLX8.XMLExport", newComponent<XMLExport>},
                                                 {"LXXMLX8.XMLImport", newComponent<XMLImport>},
                                                 {"LXXMLX8.XMLCheck", newComponent<XMLCheck>}};
    return classes;
}
