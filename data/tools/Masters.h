// What the program "masters" makes: from the readable sources, the master files of an install folder.
#pragma once

#include <QString>

// Words that the user picks and edits; they lie in the folders Data and Folder.
void makeWorkMasters(const QString& sources, const QString& folder);
// Codes of places, orderers, fields and routes; they lie in the install folder itself.
void makeCodeMasters(const QString& sources, const QString& folder);
