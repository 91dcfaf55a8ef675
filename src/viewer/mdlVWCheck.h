// The inspector's marks as a file: they outlive the medium's work database, and come back onto the same
// medium. One line for each marked photo, which its file name, folders and title tell.
#pragma once

#include <QStringList>

class Database;
class OpenMedium;
class QWidget;

namespace mdlVWCheck {

// Both ask for the file, and tell what went wrong. False when nothing was saved or loaded.
bool SaveViewCheckFile(const OpenMedium& medium, QWidget* owner);
bool LoadViewCheckFile(const OpenMedium& medium, QWidget* owner);

// The content of the file; empty without any marked photo. Throws.
QByteArray BuildViewCheckLines(const OpenMedium& medium);
// Whether somebody has added columns to such a file, in a spreadsheet: saving doesn't keep them.
bool HasOtherColumns(const QByteArray& content);
// How many lines fit a photo; -1 when it is no such file. Only when some fit, all earlier marks go. The file
// names of the other lines are told when asked for. Throws.
int ApplyViewCheckLines(const Database& medium, const QByteArray& content,
                        QStringList* withoutPhoto = nullptr);

} // namespace mdlVWCheck
