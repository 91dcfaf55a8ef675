// How much of a file can be read. Of a copy and the file that it is to replace, the better one stays.
#pragma once

#include <QString>

enum class Soundness { Unreadable, Damaged, Sound };

// Databases of jobs and masters are read through, and so are page layouts. Of other files only empty ones
// can't be read.
Soundness SoundnessOf(const QString& path);
