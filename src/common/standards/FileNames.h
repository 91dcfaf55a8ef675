// Names of folders and files: what is wrong with one, and what a text becomes that is to be one.
#pragma once

#include <QSet>
#include <QString>
#include <QStringList>

namespace FileNames {

constexpr qsizetype longest = 255; // bytes, on Linux; others count characters and allow more

enum class Wording { OfFolder, OfDelivery };

// A message for each rule that the name breaks, whatever system reads it; empty for a good one.
QStringList faults(const QString& name, Wording wording);

// A good name as near to the text as possible, of characters that Shift_JIS has; empty when nothing is left.
QString made(const QString& text);
// The same beside others, which count as equal whatever their letter case and width. It is added to them.
QString madeAmong(QSet<QString>& taken, const QString& text, const QString& otherwise,
                  qsizetype most = longest);

// As much of a name as so many bytes hold, without a blank or a point where it was cut.
QString fitting(QString name, qsizetype most = longest);

} // namespace FileNames
