/*
 * Supplies the program's data folder and its titles, each read from the settings on first use and
 * then kept in objects shared by the getters, without a lock. The folder has three sources in
 * falling order: an unpacked program, the setting, the user's own folder. Reload empties all the
 * kept texts, so the next call works them out again.
 */
#include "mdlLX6App.h"

#include "Paths.h"
#include "Product.h"
#include "UnpackedProgram.h"
#include "basRegCtrlEx.h"

#include <QStandardPaths>

namespace {

struct Cached {
    const char* setting;
    const char* fallback;
    QString text;

    const QString& get() {
        // An empty text counts as not yet read, so a setting that is empty is asked for again at
        // the next call.
        if (text.isEmpty())
            text = basRegCtrlEx::GetAppSettingText(QStringLiteral("Common"), QLatin1String(setting),
                                                   QString::fromUtf8(fallback));
        return text;
    }
};

Cached appPath{"Path", "", {}};
Cached title{"Title", "Lumidex 8.0", {}};
Cached titleNoVer{"TitleNoVer", "Lumidex", {}};
Cached formalTitle{"FormalTitle", "Zentrova Lumidex 8.0", {}};
Cached formalTitleNoVer{"FormalTitleNoVer", "Zentrova Lumidex", {}};

} // namespace

namespace mdlLX6App {

QString GetUserPath() {
    return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + QStringLiteral("/Lumidex");
}

QString GetAppPath() {
    if (!appPath.text.isEmpty()) return appPath.text;
    if (const QString& unpacked = UnpackedProgram::folder(); !unpacked.isEmpty())
        return appPath.text = unpacked + QStringLiteral("/install-data");
    QString path = Paths::toNative(appPath.get());
    if (path.isEmpty()) path = GetUserPath();
    // One character is left standing, so "///" ends as "/" and the root stays a root.
    while (path.size() > 1 && path.endsWith(u'/'))
        path.chop(1);
    return appPath.text = path;
}

QString GetMasterFolder() {
    return GetAppPath() + QStringLiteral("/Data");
}

QString GetAppTitle() {
    return Product::title().isEmpty() ? title.get() : Product::title();
}

QString GetAppTitleNoVer() {
    return titleNoVer.get();
}

QString GetFormalTitle() {
    return formalTitle.get();
}

QString GetFormalTitleNoVer() {
    return formalTitleNoVer.get();
}

void Reload() {
    for (Cached* cached : {&appPath, &title, &titleNoVer, &formalTitle, &formalTitleNoVer})
        cached->text.clear();
}

} // namespace mdlLX6App
