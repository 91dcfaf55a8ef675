// The library LXCNVRT8.
#include "LXCNVRT8.h"

#include "ComponentRegistry.h"
#include "frmConvertKojiV3.h"
#include "frmConvertKojiV4.h"
#include "frmConvertMasterV4.h"

namespace {

// Shows a wizard modally and hands its results to the public members. It needs a constructor
// taking the file and owner, plus outputFile() and fileToOpen(), which both job wizards get from
// ConversionWizard.
template <class Public, class Wizard>
class Converter final : public Public {
public:
    void Start(QWidget* owner) override {
        Wizard wizard(this->InputFile, owner);
        wizard.exec();
        // Set even when the user doesn't want the job opened; OpenThisFile carries that choice.
        this->OutputFile = wizard.outputFile();
        this->OpenThisFile = !wizard.fileToOpen().isEmpty();
    }
};

class MasterConverter final : public LXCNVRT8::ConvertMasterV4 {
public:
    // Keeps the list for Start(), so Need() has to run first; otherwise the wizard shows no
    // masters.
    int Need() override {
        m_masters = OlderMasters::offered();
        return int(m_masters.size());
    }
    void Start(QWidget* owner) override { frmConvertMasterV4(m_masters, owner).exec(); }
    void InitData() override { OlderMasters::decline(); }

private:
    QList<OlderMaster> m_masters;
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {
        {"LXCNVRT8.ConvertKojiV3", newComponent<Converter<LXCNVRT8::ConvertKojiV3, frmConvertKojiV3>>},
        {"LXCNVRT8.ConvertKojiV4", newComponent<Converter<LXCNVRT8::ConvertKojiV4, frmConvertKojiV4>>},
        {"LXCNVRT8.ConvertMasterV4", newComponent<MasterConverter>}};
    return classes;
}
