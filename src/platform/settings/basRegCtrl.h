// Settings as text only: an empty one counts as missing.
#pragma once

#include "basRegCtrl2.h"

namespace basRegCtrl {

using SettingsStore::Root;

// A number gives its decimal text; everything else that is no text, or longer than 1,023 bytes, is empty.
QString ReadRegString(Root root, const QString& subKey, const QString& valueName);
bool WriteRegString(Root root, const QString& subKey, const QString& valueName, const QString& text);
bool RegKeyExists(Root root, const QString& subKey);

QString GetRegSetting(const QString& appName, const QString& section, const QString& key,
                      const QString& fallback = {}, Root root = Root::CurrentUser,
                      const QString& basePath = basRegCtrl2::BasePath);
void SaveRegSetting(const QString& appName, const QString& section, const QString& key, const QString& text,
                    Root root = Root::CurrentUser, const QString& basePath = basRegCtrl2::BasePath);

} // namespace basRegCtrl
