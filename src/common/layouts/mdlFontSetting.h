// The fonts that the user chose for the printed items of albums and thumbnail sheets. Ordinary items have
// the numbers 1 to 30, extra items 51 to 55 and on; any other number gives nothing.
#pragma once

#include "CFont.h"

#include <optional>

namespace mdlFontSetting {

std::optional<CFont> GetAlbumItemFont(int item, bool title);
std::optional<CFont> GetAlbumExtraItemFont(int item, bool title);
std::optional<CFont> GetThumbnailItemFont(int item);
std::optional<CFont> GetThumbnailExtraItemFont(int item);

bool SaveAlbumItemFont(const std::optional<CFont>& font, int item, bool title);
bool SaveAlbumExtraItemFont(const std::optional<CFont>& font, int item, bool title);
bool SaveThumbnailItemFont(const std::optional<CFont>& font, int item);
bool SaveThumbnailExtraItemFont(const std::optional<CFont>& font, int item);

// One setting by its number: a missing or broken text gives the default font.
CFont LoadItemFont(int number, bool title, const QString& section);
bool SaveItemFont(const std::optional<CFont>& font, int number, bool title, const QString& section);

} // namespace mdlFontSetting
