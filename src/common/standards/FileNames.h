// Names of folders and files: what is wrong with one, and what a text becomes that is to be one.
#pragma once

#include <QSet>
#include <QString>
#include <QStringList>

namespace FileNames {

enum class Wording { OfFolder, OfDelivery };

// A message for each rule that the name breaks, whatever system reads it; empty for a good one.
QStringList faults(const QString& name, Wording wording);

// A good name as near to the text as possible, of characters that Shift_JIS has; empty when nothing is left.
QString made(const QString& text);
// The same beside others, which count as equal whatever their letter case and width. It is added to them.
// So many bytes stay free for an extension.
QString madeAmong(QSet<QString>& taken, const QString& text, const QString& otherwise, int reserved = 0);

// As much of a name as every file system takes, less the bytes that stay free.
QString fitting(QString name, qsizetype reserved = 0);

} // namespace FileNames
