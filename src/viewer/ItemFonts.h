// In which fonts the viewer shows the items of a photo; the user sets them.
#pragma once

#include "CFont.h"
#include "PhotoItems.h"

#include <QList>
#include <QStringList>

namespace ItemFonts {

QStringList captions(); // of the items, in the order of PhotoItem
QList<CFont> load();    // in the same order
CFont of(PhotoItem item);
void save(const QList<CFont>& fonts);

} // namespace ItemFonts
