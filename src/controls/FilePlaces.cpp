#include "FilePlaces.h"

#include "basFileIO.h"

#include <QCoreApplication>
#include <QDir>
#include <QStandardPaths>
#include <QStorageInfo>

#include <algorithm>

QList<FilePlace> FilePlace::all() {
    QList<FilePlace> places;
    const auto add = [&](const FilePlace& place) {
        const auto same = [&](const FilePlace& other) { return other.path == place.path; };
        if (QDir(place.path).exists() && std::ranges::none_of(places, same)) places << place;
    };
    const auto own = [](QStandardPaths::StandardLocation location) {
        return QStandardPaths::writableLocation(location);
    };
    add({QStringLiteral("ホーム"), QStringLiteral("folder"), QDir::homePath()});
    add({QStringLiteral("デスクトップ"), QStringLiteral("desktop"), own(QStandardPaths::DesktopLocation)});
    add({QStringLiteral("ドキュメント"), QStringLiteral("documents"),
         own(QStandardPaths::DocumentsLocation)});
    add({QStringLiteral("ピクチャ"), QStringLiteral("photo"), own(QStandardPaths::PicturesLocation)});

    for (const QString& root : basFileIO::MountPoints()) {
        const QStringList folders{QStringLiteral("/media/"), QStringLiteral("/run/media/"),
                                  QStringLiteral("/mnt/")};
        if (std::ranges::any_of(folders, [&](const QString& folder) { return root.startsWith(folder); }) &&
            basFileIO::AnswersInTime(root))
            add({QStorageInfo(root).displayName(), QStringLiteral("disc"), root});
    }
    add({QStringLiteral("コンピュータ"), QStringLiteral("computer"), QDir::rootPath()});
    return places;
}
