// Lengths on paper: pages are measured in twips (1,440 to the inch), borders and margins in millimetres.
#pragma once

namespace Twips {

inline constexpr double PerInch = 1440;
inline constexpr double PerMm = PerInch / 25.4;
inline constexpr double PerPoint = 20;

constexpr double fromMm(double mm) {
    return mm * PerMm;
}
constexpr double toMm(double twips) {
    return twips / PerMm;
}

} // namespace Twips
