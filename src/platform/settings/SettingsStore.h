// The per-user and the machine-wide settings: values by root, key path and name, shared by all running
// programs. A key path may hold backslashes; letter case makes no difference in keys and names.
#pragma once

#include <QString>
#include <QStringList>
#include <QVariant>

namespace SettingsStore {

enum class Root { CurrentUser, LocalMachine };

// A text, a number (int) or a QByteArray; invalid when there is none.
QVariant read(Root root, const QString& key, const QString& name);

enum class Written { Failed = 0, KeyCreated = 1, KeyExisted = 2 };
Written write(Root root, const QString& key, const QString& name, const QVariant& value);

bool keyExists(Root root, const QString& key);
QStringList names(Root root, const QString& key);
void remove(Root root, const QString& key, const QString& name);

} // namespace SettingsStore
