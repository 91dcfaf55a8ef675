/*
 * Folder numbers become tree keys and back: three special folders have fixed words, and another
 * number gets a K before its digits, as 12 gives K12.
 */
#include "mdlLXConst.h"

namespace {

struct FixedKey {
    int id;
    QLatin1String key;
};

const FixedKey fixedKeys[] = {
    {mdlLXConst::TopFolder, QLatin1String("camera")},
    {mdlLXConst::Dustbin, QLatin1String("dustbin")},
    {mdlLXConst::WholeJob, QLatin1String("koji")},
};

} // namespace

QString mdlLXConst::GetFolderKey(int folderId) {
    for (const FixedKey& fixed : fixedKeys)
        if (fixed.id == folderId) return fixed.key;
    return QLatin1Char('K') + QString::number(folderId);
}

int mdlLXConst::GetFolderIDFromKey(const QString& key) {
    for (const FixedKey& fixed : fixedKeys)
        if (key == fixed.key) return fixed.id;
    // The first character is dropped unchecked; "K12" gives 12, and what is no number gives 0, the
    // value of TopFolder.
    return key.mid(1).toInt();
}
