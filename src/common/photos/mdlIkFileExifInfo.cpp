/*
 * Turns the fields of an Exif::Data into display texts, one getter per field, and lists most of
 * these getters with their captions in the table behind Items. Numeric getters first make a bare
 * text with count, fraction or FormatRational, then pass it to withUnit, which adds the unit
 * unless the caller declines it. The getters share one signature so that the table can hold them
 * as plain function pointers; those without a unit ignore the flag. Nothing is cached or changed
 * between calls.
 */
#include "mdlIkFileExifInfo.h"

#include <QLocale>

#include <cmath>

namespace mdlIkFileExifInfo {
namespace {

const QString pixel = QStringLiteral(" pixel");
const QString apex = QStringLiteral(" (APEX)");

// An empty text stays empty, so a missing value never shows up as a lone unit.
QString withUnit(const QString& text, const QString& unit, bool noUnit) {
    return text.isEmpty() || noUnit ? text : text + unit;
}

// Replaces just the first two colons, which belong to the day: "2005:03:07 12:34:56" becomes
// "2005/03/07 12:34:56", and the time keeps its own. A text with fewer colons passes through
// without error.
QString date(QString text) {
    for (int i = 0; i < 2; ++i)
        if (const qsizetype colon = text.indexOf(u':'); colon >= 0) text[colon] = u'/';
    return text;
}

// Zero and negative values count as missing and give an empty text.
QString count(int value) {
    return value > 0 ? QString::number(value) : QString();
}

// The fraction is shown as stored, not reduced: 720/10 stays "720/10". 0/0 gives an empty text,
// while 0/1 is shown, since one positive part is enough.
QString fraction(const Exif::Rational& value) {
    return value.numerator > 0 || value.denominator > 0
               ? QStringLiteral("%1/%2").arg(value.numerator).arg(value.denominator)
               : QString();
}

QString fixed(double value, int decimals) {
    const double scale = std::pow(10, decimals);
    return QString::number(std::round(value * scale) / scale, 'f', decimals);
}

} // namespace

QString GetDateTime(const Exif::Data& data, bool) {
    return date(data.DateTime);
}
QString GetDateTimeDigitized(const Exif::Data& data, bool) {
    return date(data.DateTimeDigitized);
}
QString GetDateTimeOriginal(const Exif::Data& data, bool) {
    return date(data.DateTimeOriginal);
}
QString GetImageSize(const Exif::Data& data, bool noUnit) {
    // Both sides must be known; half a size is not shown.
    if (data.PixelXDimension <= 0 || data.PixelYDimension <= 0) return {};
    return withUnit(QStringLiteral("%1 x %2").arg(data.PixelXDimension).arg(data.PixelYDimension), pixel,
                    noUnit);
}
QString GetPixelXDimension(const Exif::Data& data, bool noUnit) {
    return withUnit(count(data.PixelXDimension), pixel, noUnit);
}
QString GetPixelYDimension(const Exif::Data& data, bool noUnit) {
    return withUnit(count(data.PixelYDimension), pixel, noUnit);
}
QString GetSoftware(const Exif::Data& data, bool) {
    return data.Software;
}
QString GetMake(const Exif::Data& data, bool) {
    return data.Make;
}
QString GetModel(const Exif::Data& data, bool) {
    return data.Model;
}
QString GetImageDescription(const Exif::Data& data, bool) {
    return data.ImageDescription;
}
QString GetExifVersion(const Exif::Data& data, bool) {
    const QString version = data.ExifVersion.trimmed();
    return version == u"1220" ? QStringLiteral("0221") : version; // as some cameras write it
}
QString GetExposureTime(const Exif::Data& data, bool noUnit) {
    return withUnit(FormatRational(data.ExposureTime, Reciprocal, 1), QStringLiteral(" (秒)"), noUnit);
}

// Codes outside the list, 0 among them, fall to 不明, so this text is never empty.
QString GetLightSource(const Exif::Data& data, bool) {
    switch (data.LightSource) {
    case 1:
        return QStringLiteral("昼光");
    case 2:
        return QStringLiteral("蛍光灯");
    case 3:
        return QStringLiteral("タングステン");
    case 4:
        return QStringLiteral("フラッシュ");
    case 9:
        return QStringLiteral("晴れ");
    case 10:
        return QStringLiteral("曇り");
    case 11:
        return QStringLiteral("日陰");
    case 12:
        return QStringLiteral("Daylight 蛍光灯");
    case 13:
        return QStringLiteral("Day white 蛍光灯");
    case 14:
        return QStringLiteral("Cool white 蛍光灯");
    case 15:
        return QStringLiteral("White 蛍光灯");
    case 17:
        return QStringLiteral("標準光A");
    case 18:
        return QStringLiteral("標準光B");
    case 19:
        return QStringLiteral("標準光C");
    case 20:
        return QStringLiteral("D55");
    case 21:
        return QStringLiteral("D65");
    case 22:
        return QStringLiteral("D75");
    case 23:
        return QStringLiteral("D50");
    case 24:
        return QStringLiteral("ISOスタジオ・タングステン");
    case 255:
        return QStringLiteral("その他");
    default:
        return QStringLiteral("不明");
    }
}

QString GetFlash(const Exif::Data& data, bool) {
    static const QString modes[] = {QStringLiteral("発光の設定不明"), QStringLiteral("強制的に発光"),
                                    QStringLiteral("発光しない設定"), QStringLiteral("自動発光")};
    // Both bits 1 and 2 must be set for a detected return. Bit 0 tells whether the flash fired,
    // and bits 3 and 4 pick the mode; the mask 3 keeps that index inside the four modes. For
    // example 25, binary 11001, gives 発光（自動発光、リターン検出なし）.
    const bool returned = (data.Flash & 6) == 6;
    return QStringLiteral("%1（%2、%3）")
        .arg(data.Flash & 1 ? QStringLiteral("発光") : QStringLiteral("オフ"), modes[data.Flash >> 3 & 3],
             returned ? QStringLiteral("リターン検出") : QStringLiteral("リターン検出なし"));
}

QString GetFocalLength(const Exif::Data& data, bool noUnit) {
    return withUnit(FormatRational(data.FocalLength, Decimal, 1), QStringLiteral(" (mm)"), noUnit);
}
QString GetShutterSpeedValue(const Exif::Data& data, bool noUnit) {
    // The APEX value is shown as it is, not converted to seconds.
    return withUnit(FormatRational(data.ShutterSpeedValue, Decimal, 2), apex, noUnit);
}
QString GetISOSpeedRatings(const Exif::Data& data, bool) {
    return count(data.ISOSpeedRatings);
}
QString GetResolutionUnit(const Exif::Data& data, bool) {
    return data.ResolutionUnit == 2   ? QStringLiteral("インチ")
           : data.ResolutionUnit == 3 ? QStringLiteral("センチメートル")
                                      : QStringLiteral("不明");
}
QString GetXResolution(const Exif::Data& data, bool) {
    return fraction(data.XResolution);
}
QString GetYResolution(const Exif::Data& data, bool) {
    return fraction(data.YResolution);
}
QString GetArtist(const Exif::Data& data, bool) {
    return data.Artist;
}
QString GetRightsHolder(const Exif::Data& data, bool) {
    return data.Copyright;
}
QString GetCompressedBitsPerPixel(const Exif::Data& data, bool noUnit) {
    return withUnit(FormatRational(data.CompressedBitsPerPixel, Automatic, 0), QStringLiteral(" (bit/pixel)"),
                    noUnit);
}
QString GetFNumber(const Exif::Data& data, bool) {
    const QString number = FormatRational(data.FNumber, Decimal, 1);
    // The F is part of the number's notation, not a unit, so noUnit doesn't remove it: 28/10 gives
    // "F2.8". An empty number gets no F.
    return number.isEmpty() ? number : u'F' + number;
}
QString GetApertureValue(const Exif::Data& data, bool noUnit) {
    return withUnit(FormatRational(data.ApertureValue, Decimal, 1), apex, noUnit);
}
QString GetMaxApertureValue(const Exif::Data& data, bool noUnit) {
    return withUnit(FormatRational(data.MaxApertureValue, Decimal, 1), apex, noUnit);
}
QString GetBrightnessValue(const Exif::Data& data, bool noUnit) {
    return withUnit(FormatRational(data.BrightnessValue, Decimal, 1), apex, noUnit);
}
QString GetExposureBiasValue(const Exif::Data& data, bool noUnit) {
    return withUnit(FormatRational(data.ExposureBiasValue, Decimal, 1), apex, noUnit);
}

std::span<const Item> Items() {
    // The static array outlives the call, which keeps the returned span valid. The second text
    // repeats the unit that the getter would append, so both have to change together when a unit
    // changes.
    static constexpr Item items[] = {
        {u"ファイル作成日時", u"", GetDateTime},
        {u"画像がデジタルデータ化された日時", u"", GetDateTimeDigitized},
        {u"原画像データの生成された日時", u"", GetDateTimeOriginal},
        {u"画像サイズ", u" (pixel)", GetImageSize},
        {u"使用ソフトウェア名", u"", GetSoftware},
        {u"機器のメーカ名", u"", GetMake},
        {u"機器のモデル名", u"", GetModel},
        {u"画像タイトル", u"", GetImageDescription},
        {u"Exifの対応バージョン", u"", GetExifVersion},
        {u"露出時間", u" (秒)", GetExposureTime},
        {u"光源の種類", u"", GetLightSource},
        {u"フラッシュ", u"", GetFlash},
        {u"レンズ焦点距離", u" (mm)", GetFocalLength},
        {u"シャッタースピード", u" (APEX)", GetShutterSpeedValue},
        {u"ISO-速度", u"", GetISOSpeedRatings},
        {u"解像度の単位", u"", GetResolutionUnit},
        {u"イメージの単位あたり画素数(横方向)", u"", GetXResolution},
        {u"イメージの単位あたり画素数(縦方向)", u"", GetYResolution},
        {u"作者名", u"", GetArtist},
        {u"撮影著作権者/編集著作権者", u"", GetRightsHolder},
        {u"画像圧縮時に設定された圧縮モード", u" (bit/pixel)", GetCompressedBitsPerPixel},
        {u"Fナンバー", u"", GetFNumber},
        {u"レンズの絞り値", u" (APEX)", GetApertureValue},
        {u"レンズの開放F値", u" (APEX)", GetMaxApertureValue},
        {u"輝度値", u" (APEX)", GetBrightnessValue},
        {u"露光補正値", u" (APEX)", GetExposureBiasValue},
    };
    return items;
}

QString FormatRational(const Exif::Rational& value, RationalForm form, int decimals) {
    // A zero denominator marks a value that can't be computed; returning here also protects the
    // divisions below.
    if (value.denominator == 0) return {};
    const double numerator = double(value.numerator), denominator = double(value.denominator);
    // Automatic is resolved before the switch, by magnitude so that signs don't matter. With no
    // decimals 4/1 becomes "4/1" and 1/2 becomes "1/2"; equal parts take the Reciprocal form.
    if (form == Automatic) form = std::abs(numerator) > std::abs(denominator) ? PerOne : Reciprocal;
    switch (form) {
    case Reciprocal:
        // The numerator becomes the divisor here, so zero must be caught: 10/1250 with one decimal
        // gives "1/125.0", 0/10 gives an empty text. The other forms show a zero as a number.
        return numerator != 0 ? QStringLiteral("1/") + fixed(denominator / numerator, decimals) : QString();
    case PerOne:
        return fixed(numerator / denominator, decimals) + QStringLiteral("/1");
    default:
        return fixed(numerator / denominator, decimals);
    }
}

QString FormatFileSizeKB(qint64 bytes, bool withUnit) {
    // Sizes from 1 to 1023 bytes count as 1 KB so that a file with content never shows 0. Above
    // that the nearest kilobyte is taken: 1536 bytes give 2.
    const qint64 kilobytes = bytes >= 1024 ? std::llround(double(bytes) / 1024) : bytes > 0 ? 1 : 0;
    // The fixed English locale groups thousands with commas whatever the system's settings:
    // 1263616 bytes give "1,234 KB".
    return QLocale(QLocale::English).toString(kilobytes) + (withUnit ? QStringLiteral(" KB") : QString());
}

} // namespace mdlIkFileExifInfo
