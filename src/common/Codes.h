// Sets of standards, by the codes that a job's record gives them (1 to 31).
#pragma once

using Codes = unsigned;

template <typename... Code>
constexpr Codes codes(Code... code) {
    return ((1u << code) | ...);
}

inline constexpr Codes allCodes = ~0u;

// A code out of the range is only in the set of all.
constexpr bool includes(Codes set, int code) {
    return set & (code > 0 && code < 32 ? 1u << code : 1u);
}
