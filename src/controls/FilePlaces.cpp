/*
 * Collects the folders a file window offers to start from, and puts them into the side bar of Qt's
 * own dialog. The list is built anew at each call, since drives and shares come and go: first the
 * user's folders, then mounted drives with the shares found below a gvfs mount, then the root.
 * Each candidate passes one check, which drops missing folders and repeated paths.
 */
#include "FilePlaces.h"

#include "basFileIO.h"

#include <QDir>
#include <QFileDialog>
#include <QHeaderView>
#include <QRegularExpression>
#include <QSplitter>
#include <QStandardPaths>
#include <QStorageInfo>
#include <QTreeView>
#include <QUrl>

#include <algorithm>

// The desktop mounts a share that is clicked in a folder of its own, as "smb-share:server=nas,share=jobs".
static QList<FilePlace> clickedShares(const QString& mount) {
    QList<FilePlace> places;
    // Other mounts give an empty list, so the caller can ask for every mount point. The answer in
    // time comes before the folder is listed, which could otherwise wait for a dead share.
    if (!mount.endsWith(u"/gvfs") || !basFileIO::AnswersInTime(mount)) return places;
    for (const QString& folder : QDir(mount).entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
        const auto part = [&](const char* name) {
            static const QRegularExpression parts(QStringLiteral("[:,]"));
            // The example above is split into "smb-share", "server=nas" and "share=jobs"; the
            // piece with the name is kept and what follows its first '=' is decoded.
            const QStringList found = folder.split(parts).filter(QLatin1String(name));
            return found.isEmpty() ? QString()
                                   : QUrl::fromPercentEncoding(found.first().section(u'=', 1).toUtf8());
        };
        // The server stands under either key, and the missing one adds nothing. The example
        // becomes "jobs (nas)"; with neither server nor share the folder's own name is shown.
        const QString server = part("server=") + part("host="), share = part("share=");
        const QString name = share.isEmpty() ? server : share + QStringLiteral(" (%1)").arg(server);
        places << FilePlace{name.isEmpty() ? folder : name, QStringLiteral("disc"), mount + u'/' + folder};
    }
    return places;
}

QList<FilePlace> FilePlace::all() {
    QList<FilePlace> places;
    const auto add = [&](const FilePlace& place) {
        const auto same = [&](const FilePlace& other) { return other.path == place.path; };
        // The first place with a path wins, so a desktop folder that is the home folder itself
        // isn't listed twice.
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

    for (const QString& root : Drives::mountPoints()) {
        const QStringList folders{QStringLiteral("/media/"), QStringLiteral("/run/media/"),
                                  QStringLiteral("/mnt/")};
        // The path is compared first, so that system mounts aren't asked for an answer.
        if (std::ranges::any_of(folders, [&](const QString& folder) { return root.startsWith(folder); }) &&
            basFileIO::AnswersInTime(root))
            add({QStorageInfo(root).displayName(), QStringLiteral("disc"), root});
        for (const FilePlace& share : clickedShares(root))
            add(share);
    }
    add({QStringLiteral("コンピュータ"), QStringLiteral("computer"), QDir::rootPath()});
    return places;
}

void FilePlace::showIn(QFileDialog& dialog) {
    auto* panes = dialog.findChild<QSplitter*>(QStringLiteral("splitter"));
    if (!panes) return; // the desktop's window, which knows them
    QList<QUrl> places;
    for (const FilePlace& place : all())
        places << QUrl::fromLocalFile(place.path);
    dialog.setSidebarUrls(places);
    dialog.resize(960, 640);
    // The two panes share the 960 pixels set above.
    panes->setSizes({160, 800});
    if (auto* details = dialog.findChild<QTreeView*>(QStringLiteral("treeView")))
        details->header()->setSectionResizeMode(QHeaderView::ResizeToContents); // Japanese dates were cut
}
