// The files of label styles (*.ztd): the texts of the labels, then every sheet with its objects.
#pragma once

#include "LabelStyle.h"

namespace basDesignFileIO {

// Whether the file may be read. False when there is none, or when its name has another ending; throws when it
// is no such file, or that of a newer version.
bool CheckStyleFile(const QString& path);

// Throws when the file is damaged anywhere: then it mustn't be written over.
LabelStyle ReadStyleFile(const QString& path);
void WriteStyleFile(const QString& path, const LabelStyle& style);

LabelStyle decode(const QByteArray& content);
// Characters that the file can't keep are left out and, when asked for, listed.
QByteArray encode(const LabelStyle& style, QStringList* lacking = nullptr);

} // namespace basDesignFileIO
