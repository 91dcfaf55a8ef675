// The folder that receives a delivery: it must be empty, and its name must suit every reader of the medium.
#pragma once

#include <QString>

class QWidget;

namespace SaveFolder {

// A new folder where the user exported before, or among the documents.
QString propose();

// Without blanks and separators around it.
QString cleaned(const QString& text);
// Why the folder can't be taken, for the user; empty when it can. It may not exist yet.
QString faultOf(const QString& folder);
// The same, and makes the folder when the user agrees. What is wrong has been told.
bool prepare(const QString& folder, QWidget* owner);

} // namespace SaveFolder
