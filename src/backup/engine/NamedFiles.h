// The photos and drawings that a job names: by them it shows what its folders have lost.
#pragma once

#include <QSet>
#include <QString>

namespace NamedFiles {

inline constexpr const char* folders[] = {"PHOTO/PIC", "PHOTO/DRA", "PHOTO/FIG"};

// Below the job's folder, in small letters: one file has one name, however the data spell it.
QSet<QString> of(const QString& jobFile);

} // namespace NamedFiles
