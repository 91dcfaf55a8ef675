// Typed access to the product's own settings, by section and name.
#pragma once

#include <QString>
#include <QVariant>

namespace basRegCtrlEx {

// The key of a section of this product, below the current user's root.
QString SectionKey(const QString& section);

// The stored value, or the default when nothing is stored.
QVariant GetAppSetting(const QString& section, const QString& key, const QVariant& fallback = {});
QString GetAppSettingText(const QString& section, const QString& key, const QString& fallback = {});
bool GetAppSettingBool(const QString& section, const QString& key, bool fallback);
int GetAppSettingLong(const QString& section, const QString& key, int fallback);
float GetAppSettingSingle(const QString& section, const QString& key, float fallback);
double GetAppSettingDouble(const QString& section, const QString& key, double fallback);
QByteArray GetAppSettingBytes(const QString& section, const QString& key);

bool IsBoolText(const QString& text);

// Stores the value as text (a QByteArray as bytes); nonzero on success.
int SaveAppSetting(const QString& section, const QString& key, const QVariant& value);

} // namespace basRegCtrlEx
