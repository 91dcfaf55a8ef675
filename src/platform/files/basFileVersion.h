// The version of one of the system's own programs and libraries.
#pragma once

#include <QString>

#include <optional>

namespace basFileVersion {

struct FileVersion {
    int Major = 0;
    int Minor = 0;
    int Build = 0;
    int Revision = 0;
};

// What lies beside the running program was built with it and shares its version; other files have none.
std::optional<FileVersion> GetFileVersion(const QString& path);

} // namespace basFileVersion
