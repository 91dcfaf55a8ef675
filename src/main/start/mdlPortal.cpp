/*
 * Reads the portal's data folder from the registry and its default job path from the database in
 * that folder, and gives both in native form without quotes around them.
 */
#include "mdlPortal.h"

#include "Database.h"
#include "Failure.h"
#include "Paths.h"
#include "basFileIO.h"
#include "basRegCtrl2.h"

static QString cleaned(const QString& stored) {
    QString path = stored.trimmed();
    // Quotes may be nested: ""D:\Jobs"" loses both pairs. A lone quote has size 1 and stays, as
    // slicing it would ask for -1 characters.
    while (path.size() > 1 && path.startsWith(u'"') && path.endsWith(u'"'))
        path = path.sliced(1, path.size() - 2).trimmed();
    return basFileIO::RemoveBackslash(Paths::toNative(path));
}

QString mdlPortal::GetPortalMdbFolder() {
    return cleaned(basRegCtrl2::ReadRegValue(basRegCtrl2::HKEY_LOCAL_MACHINE,
                                             "Software\\ＮＥＣソフト\\SweetCALS\\1.0", "MdbPath")
                       .toString());
}

QString mdlPortal::GetPortalDefaultPath() {
    return cleaned(attemptOr(QString(), [] {
        const QString file = Paths::resolve(GetPortalMdbFolder() + u'/' + transactions);
        return Database::open(file, Database::Mode::ReadOnly).text("SELECT Path FROM DefaultPath");
    }));
}
