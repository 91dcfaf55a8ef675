// The library LXCNVRT8.
#include "LXCNVRT8.h"

#include "ComponentRegistry.h"
#include "frmConvertKojiV3.h"
#include "frmConvertKojiV4.h"

namespace {

template <class Public, class Wizard>
class Converter final : public Public {
public:
    void Start(QWidget* owner) override {
        Wizard wizard(this->InputFile, owner);
        wizard.exec();
        this->OutputFile = wizard.outputFile();
        this->OpenThisFile = !wizard.fileToOpen().isEmpty();
    }
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {
        {"LXCNVRT8.ConvertKojiV3", newComponent<Converter<LXCNVRT8::ConvertKojiV3, frmConvertKojiV3>>},
        {"LXCNVRT8.ConvertKojiV4", newComponent<Converter<LXCNVRT8::ConvertKojiV4, frmConvertKojiV4>>}};
    return classes;
}
