// The library LXCMLIB8.
#include "ComponentRegistry.h"
#include "LXCMLIB8.h"
#include "TextConversion.h"

namespace {

class StringCtrl final : public LXCMLIB8::StringCtrl {
public:
    QString ConvertString(const QString& source, int mode, int limit, int options) override {
        TextConversion conversion = convertText(source, mode, limit, options);
        m_changes = std::move(conversion.changes);
        return conversion.text;
    }

    int LastResult() const override { return int(m_changes.size()); }
    QString LastDescription() const override { return m_changes.join(QStringLiteral("\r\n")); }

private:
    QStringList m_changes;
};

} // namespace

std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXCMLIB8.StringCtrl", newComponent<StringCtrl>}};
    return classes;
}
