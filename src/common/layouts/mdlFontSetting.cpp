#include "mdlFontSetting.h"

#include "Failure.h"
#include "PhotoItems.h"
#include "Text.h"
#include "basRegCtrlEx.h"

#include <algorithm>
#include <cmath>

namespace mdlFontSetting {
namespace {

const QString albumSection = QStringLiteral("Album");
const QString thumbnailSection = QStringLiteral("Thumbnail");

// The number under which an item is stored; 0 for a number that isn't an item of the kind.
int ordinaryNumber(int item) {
    return item >= 1 && item <= 30 ? item : 0;
}
int extraNumber(int item) {
    static const int last = std::ranges::max(PhotoItems::all(), {}, &PhotoItemInfo::fontNumber).fontNumber;
    return item >= 51 && item <= last ? item + 50 : 0;
}

std::optional<CFont> load(int number, bool title, const QString& section) {
    return number ? std::optional(LoadItemFont(number, title, section)) : std::nullopt;
}
bool save(const std::optional<CFont>& font, int number, bool title, const QString& section) {
    return number && SaveItemFont(font, number, title, section);
}

QString valueName(int number, bool title) {
    return (title ? QStringLiteral("PrtFontA") : QStringLiteral("PrtFontB")) +
           QString::number(number).rightJustified(2, u'0');
}

double fourDigits(double value) {
    return std::round(value * 10000) / 10000;
}

} // namespace

std::optional<CFont> GetAlbumItemFont(int item, bool title) {
    return load(ordinaryNumber(item), title, albumSection);
}
std::optional<CFont> GetAlbumExtraItemFont(int item, bool title) {
    return load(extraNumber(item), title, albumSection);
}
std::optional<CFont> GetThumbnailItemFont(int item) {
    return load(ordinaryNumber(item), false, thumbnailSection);
}
std::optional<CFont> GetThumbnailExtraItemFont(int item) {
    return load(extraNumber(item), false, thumbnailSection);
}

bool SaveAlbumItemFont(const std::optional<CFont>& font, int item, bool title) {
    return save(font, ordinaryNumber(item), title, albumSection);
}
bool SaveAlbumExtraItemFont(const std::optional<CFont>& font, int item, bool title) {
    return save(font, extraNumber(item), title, albumSection);
}
bool SaveThumbnailItemFont(const std::optional<CFont>& font, int item) {
    return save(font, ordinaryNumber(item), false, thumbnailSection);
}
bool SaveThumbnailExtraItemFont(const std::optional<CFont>& font, int item) {
    return save(font, extraNumber(item), false, thumbnailSection);
}

CFont LoadItemFont(int number, bool title, const QString& section) {
    return attemptOr(CFont(), [&] {
        const QStringList fields =
            basRegCtrlEx::GetAppSettingText(section, valueName(number, title)).split(u',');
        if (fields.size() < 6) return CFont();
        CFont font;
        font.Name = fields[0];
        font.Size = fourDigits(Text::leadingNumber(fields[1]));
        font.Bold = Text::leadingNumber(fields[2]) != 0;
        font.Italic = Text::leadingNumber(fields[3]) != 0;
        font.Underline = Text::leadingNumber(fields[4]) != 0;
        font.Color = unsigned(Text::roundToLong(Text::leadingNumber(fields[5])));
        return font;
    });
}

bool SaveItemFont(const std::optional<CFont>& font, int number, bool title, const QString& section) {
    if (!font || section.isEmpty()) return false;
    const auto flag = [](bool value) { return value ? QStringLiteral("-1") : QStringLiteral("0"); };
    const QStringList fields = {font->Name,
                                QString::number(fourDigits(font->Size), 'g', 15),
                                flag(font->Bold),
                                flag(font->Italic),
                                flag(font->Underline),
                                QString::number(int(font->Color))};
    attempt([&] { basRegCtrlEx::SaveAppSetting(section, valueName(number, title), fields.join(u',')); });
    return true;
}

} // namespace mdlFontSetting
