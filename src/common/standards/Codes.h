// Sets of standards, by the codes that a job's record gives them (1 to 31).
#pragma once

using Codes = unsigned;

template <typename... Code>
constexpr Codes codes(Code... code) {
    return ((1u << code) | ...);
}

inline constexpr Codes allCodes = ~0u;

// Standards that have something in common. Works and engagements number theirs apart.
namespace WorksCodes {
inline constexpr Codes agriculture = codes(10, 11, 18); // the agriculture ministry's
inline constexpr Codes machine = codes(16, 18);         // for machines
inline constexpr Codes agency = codes(17, 19, 21, 22);  // the sewage works agency's
inline constexpr Codes shorter = codes(19, 21, 22);     // its completion documents, with shorter texts
inline constexpr Codes registered = codes(20, 22);      // with a registration number
inline constexpr Codes motorways = codes(4, 5, 15);     // photos alone
} // namespace WorksCodes
namespace EngagementCodes {
inline constexpr Codes agriculture = codes(10, 11, 13);
inline constexpr Codes machine = codes(12, 13);
inline constexpr Codes agency = codes(14, 16, 17);
} // namespace EngagementCodes

// A code out of the range is only in the set of all.
constexpr bool includes(Codes set, int code) {
    return set & (code > 0 && code < 32 ? 1u << code : 1u);
}
