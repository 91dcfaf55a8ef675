// The kinds of discs over which data can be divided. Each feature that makes media has its own list of them.
#pragma once

#include <span>

struct MediaKind {
    const char16_t* name;
    int size;   // megabytes of 1,000,000 bytes
    int sector; // bytes
};

using MediaKinds = std::span<const MediaKind>;
