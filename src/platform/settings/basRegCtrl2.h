// Settings below any root, by key path and name, in every type that they may have.
#pragma once

#include "SettingsStore.h"

namespace basRegCtrl2 {

using SettingsStore::Root;
inline constexpr Root HKEY_CURRENT_USER = Root::CurrentUser;
inline constexpr Root HKEY_LOCAL_MACHINE = Root::LocalMachine;

// Below it lie the keys of all products of the house, this one's older versions included.
inline const QString BasePath = QStringLiteral("SOFTWARE\\Velquin Corporation\\");

enum ValueType { REG_SZ = 1, REG_BINARY = 3 };

// Invalid when there is none.
QVariant ReadRegValue(Root root, const QString& subKey, const QString& valueName);
// Anything but a byte array with REG_BINARY is stored as text. 1 when the key was made, 2 when it existed,
// 0 on failure.
int WriteRegValue(Root root, const QString& subKey, const QString& valueName, const QVariant& value,
                  ValueType type = REG_SZ);

QVariant GetRegSetting(const QString& appName, const QString& section, const QString& key,
                       const QVariant& fallback = {}, Root root = HKEY_CURRENT_USER,
                       const QString& basePath = BasePath);
void SaveRegSetting(const QString& appName, const QString& section, const QString& key, const QVariant& value,
                    Root root = HKEY_CURRENT_USER, const QString& basePath = BasePath);

// Bytes in CP932, up to the first NUL.
QString RegBytesToString(const QByteArray& bytes);

} // namespace basRegCtrl2
