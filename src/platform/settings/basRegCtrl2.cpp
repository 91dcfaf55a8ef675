/*
 * Passes typed values to and from SettingsStore. Reading hands on the stored type, while writing
 * turns everything but declared binary data into text first. The section-based calls build the key
 * path and go through the plain ones.
 */
#include "basRegCtrl2.h"

#include "Text.h"

namespace {

// Digits are limited so that binary rounding stays out of the text: 0.1f becomes "0.1", and 0.1 +
// 0.2 as a double becomes "0.3".
QString textOf(const QVariant& value) {
    switch (value.typeId()) {
    case QMetaType::Bool:
        return value.toBool() ? QStringLiteral("True") : QStringLiteral("False");
    case QMetaType::Float:
        return QString::number(value.toFloat(), 'g', 7);
    case QMetaType::Double:
        return QString::number(value.toDouble(), 'g', 15);
    default:
        return value.toString();
    }
}

} // namespace

namespace basRegCtrl2 {

QVariant ReadRegValue(Root root, const QString& subKey, const QString& valueName) {
    return SettingsStore::read(root, subKey, valueName);
}

int WriteRegValue(Root root, const QString& subKey, const QString& valueName, const QVariant& value,
                  ValueType type) {
    // Both conditions count: a byte array under REG_SZ goes through textOf, and so does an int,
    // which is then stored as text.
    const bool isBinary = type == REG_BINARY && value.typeId() == QMetaType::QByteArray;
    return int(SettingsStore::write(root, subKey, valueName, isBinary ? value : QVariant(textOf(value))));
}

QVariant GetRegSetting(const QString& appName, const QString& section, const QString& key,
                       const QVariant& fallback, Root root, const QString& basePath) {
    const QVariant value = ReadRegValue(root, basePath + appName + u'\\' + section, key);
    // A stored empty text is valid and is returned, not the fallback.
    return value.isValid() ? value : fallback;
}

void SaveRegSetting(const QString& appName, const QString& section, const QString& key, const QVariant& value,
                    Root root, const QString& basePath) {
    WriteRegValue(root, basePath + appName + u'\\' + section, key, value);
}

QString RegBytesToString(const QByteArray& bytes) {
    const qsizetype end = bytes.indexOf('\0');
    return Text::fromCp932(end < 0 ? bytes : bytes.left(end));
}

} // namespace basRegCtrl2
