/*
 * Offers a single style, KDEFAULT.ZTD in the program's Style folder; without that file the list is
 * empty.
 */
#include "mdlFileTemplate.h"

#include "Paths.h"
#include "mdlLX6App.h"

#include <QFile>

QList<mdlFileTemplate::Template> mdlFileTemplate::GetFileTemplates() {
    const QString path = Paths::resolve(mdlLX6App::GetAppPath() + "/Style/KDEFAULT.ZTD");
    if (!QFile::exists(path)) return {};
    return {{"国土交通省 デジタル写真管理情報基準(案)", path}};
}
