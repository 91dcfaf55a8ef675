/*
 * Narrows the typed values of basRegCtrl2 to text, with section-based calls that build a key path
 * and hand it to the plain ones.
 */
#include "basRegCtrl.h"

#include "Text.h"

namespace basRegCtrl {

QString ReadRegString(Root root, const QString& subKey, const QString& valueName) {
    const QVariant value = basRegCtrl2::ReadRegValue(root, subKey, valueName);
    // Must come before toString, which would turn the bytes into text.
    if (value.typeId() == QMetaType::QByteArray) return {};
    const QString text = value.toString();
    return Text::byteLength(text) > 1023 ? QString() : text;
}

bool WriteRegString(Root root, const QString& subKey, const QString& valueName, const QString& text) {
    // Both 1 (key made) and 2 (key existed) mean success.
    return basRegCtrl2::WriteRegValue(root, subKey, valueName, text) != 0;
}

bool RegKeyExists(Root root, const QString& subKey) {
    return SettingsStore::keyExists(root, subKey);
}

QString GetRegSetting(const QString& appName, const QString& section, const QString& key,
                      const QString& fallback, Root root, const QString& basePath) {
    // No backslash is put between basePath and appName, so basePath has to end with one.
    const QString text = ReadRegString(root, basePath + appName + u'\\' + section, key);
    return text.isEmpty() ? fallback : text;
}

void SaveRegSetting(const QString& appName, const QString& section, const QString& key, const QString& text,
                    Root root, const QString& basePath) {
    WriteRegString(root, basePath + appName + u'\\' + section, key, text);
}

} // namespace basRegCtrl
