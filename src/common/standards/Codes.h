// Sets of standards, by the codes that a job's record gives them (1 to 31).
#pragma once

using Codes = unsigned;

template <typename... Code>
constexpr Codes codes(Code... code) {
    return ((1u << code) | ...);
}

inline constexpr Codes allCodes = ~0u;

// Standards that have something in common. Works, engagements and photos number theirs apart. The last ones
// of works and engagements are the families: each has a form for the job's record, a table of elements and
// the settings of its check.
namespace WorksCodes {
inline constexpr Codes agriculture = codes(10, 11, 18); // the agriculture ministry's
inline constexpr Codes machine = codes(16, 18);         // for machines
inline constexpr Codes agency = codes(17, 19, 21, 22);  // the sewage works agency's
inline constexpr Codes shorter = codes(19, 21, 22);     // its completion documents, with shorter texts
inline constexpr Codes since2008 = codes(20, 22);       // with a registration number
inline constexpr Codes motorways = codes(4, 5, 15);     // photos, and an index file of their own
inline constexpr Codes buildings = codes(12, 13);       // folders and text files in place of XML

inline constexpr Codes older = codes(1, 2) | motorways;
inline constexpr Codes since2004 = codes(6, 7, 20) | agriculture | machine | agency;
inline constexpr Codes photosAlone = codes(8, 9) | buildings; // without an index file
} // namespace WorksCodes
namespace EngagementCodes {
inline constexpr Codes agriculture = codes(10, 11, 13);
inline constexpr Codes machine = codes(12, 13);
inline constexpr Codes agency = codes(14, 16, 17);
inline constexpr Codes since2008 = codes(15, 17);

inline constexpr Codes older = codes(1, 2);
inline constexpr Codes since2004 = codes(4, 5, 15) | agriculture | machine | agency;
} // namespace EngagementCodes
namespace PhotoCodes {
inline constexpr Codes motorways = codes(3, 4, 10);
inline constexpr Codes buildings = codes(7, 8);
inline constexpr Codes agency = codes(12, 13, 15, 16);
inline constexpr Codes land2008 = codes(14);          // the land ministry's since 2008
inline constexpr Codes marked = land2008 | codes(16); // with photos that are chosen for submission

inline constexpr Codes older = codes(1, 2) | motorways | buildings; // which mark no photos as representative
} // namespace PhotoCodes

// A code out of the range is only in the set of all.
constexpr bool includes(Codes set, int code) {
    return set & (code > 0 && code < 32 ? 1u << code : 1u);
}
