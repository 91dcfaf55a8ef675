// The shooting data of photos as texts for the user.
#pragma once

#include "Exif.h"

#include <span>

namespace mdlIkFileExifInfo {

// Empty when the photo lacks the item. Where the text has a unit, noUnit leaves it out.
QString GetDateTime(const Exif::Data& data, bool noUnit = false);
QString GetDateTimeDigitized(const Exif::Data& data, bool noUnit = false);
QString GetDateTimeOriginal(const Exif::Data& data, bool noUnit = false);
QString GetImageSize(const Exif::Data& data, bool noUnit = false);
QString GetPixelXDimension(const Exif::Data& data, bool noUnit = false);
QString GetPixelYDimension(const Exif::Data& data, bool noUnit = false);
QString GetSoftware(const Exif::Data& data, bool noUnit = false);
QString GetMake(const Exif::Data& data, bool noUnit = false);
QString GetModel(const Exif::Data& data, bool noUnit = false);
QString GetImageDescription(const Exif::Data& data, bool noUnit = false);
QString GetExifVersion(const Exif::Data& data, bool noUnit = false);
QString GetExposureTime(const Exif::Data& data, bool noUnit = false);
QString GetLightSource(const Exif::Data& data, bool noUnit = false);
QString GetFlash(const Exif::Data& data, bool noUnit = false);
QString GetFocalLength(const Exif::Data& data, bool noUnit = false);
QString GetShutterSpeedValue(const Exif::Data& data, bool noUnit = false);
QString GetISOSpeedRatings(const Exif::Data& data, bool noUnit = false);
QString GetResolutionUnit(const Exif::Data& data, bool noUnit = false);
QString GetXResolution(const Exif::Data& data, bool noUnit = false);
QString GetYResolution(const Exif::Data& data, bool noUnit = false);
QString GetArtist(const Exif::Data& data, bool noUnit = false);
QString GetRightsHolder(const Exif::Data& data, bool noUnit = false);
QString GetCompressedBitsPerPixel(const Exif::Data& data, bool noUnit = false);
QString GetFNumber(const Exif::Data& data, bool noUnit = false);
QString GetApertureValue(const Exif::Data& data, bool noUnit = false);
QString GetMaxApertureValue(const Exif::Data& data, bool noUnit = false);
QString GetBrightnessValue(const Exif::Data& data, bool noUnit = false);
QString GetExposureBiasValue(const Exif::Data& data, bool noUnit = false);

// The items 1 to 26 in the order in which they are listed; the first 9 are the main ones.
struct Item {
    const char16_t* caption;
    const char16_t* captionUnit; // for a caption above texts without unit
    QString (*text)(const Exif::Data& data, bool noUnit);
};
std::span<const Item> Items();

enum RationalForm { Reciprocal = 0, PerOne = 1, Decimal = 2, Automatic = 3 };
QString FormatRational(const Exif::Rational& value, RationalForm form, int decimals);

QString FormatFileSizeKB(qint64 bytes, bool withUnit);

} // namespace mdlIkFileExifInfo
