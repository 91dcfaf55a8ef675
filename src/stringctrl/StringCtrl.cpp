// The library LXCMLIB8.
#include "ComponentRegistry.h"
#include "TextConversion.h"

namespace {

// Keeps no state of its own: each call goes straight to convertText().
class StringCtrl final : public LXCMLIB8::StringCtrl {
public:
    LXCMLIB8::ConvertedText ConvertString(const QString& source, int mode, int limit, int options) override {
        return convertText(source, mode, limit, options);
    }
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    // The array is static because the returned span only points to it.
    static constexpr ComponentClass classes[] = {{"LXCMLIB8.StringCtrl", newComponent<StringCtrl>}};
    return classes;
}
