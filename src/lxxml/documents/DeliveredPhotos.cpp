/*
 * Decides which folders and pictures of a job can be delivered. The folder table is walked as a
 * tree, and a picture is looked up inside the job's folder and judged by its content. Reasons for
 * refusal come back as message text, so an empty one means that no fault was found.
 */
#include "DeliveredPhotos.h"

#include "FileAccess.h"
#include "Paths.h"
#include "basFileIO.h"

#include <QFile>
#include <QFileInfo>
#include <QHash>

#include <algorithm>

QList<DeliveredFolder> deliveredFolders(const Database& job) {
    constexpr int deepestLevel = 10;
    QHash<int, QList<DeliveredFolder>> below{{0, {}}};
    Query folder(job,
                 "SELECT FolderID, ParentID, Namae FROM tPicInfoFolder WHERE Level BETWEEN 1 AND ? "
                 "ORDER BY ViewNo, FolderID",
                 {deepestLevel});
    while (folder.next())
        below[folder.number(1)].append({folder.number(0), folder.number(1), folder.text(2)});

    // With roots A and B, and C and D below A, the stack holds B, A; A goes out, D and C are
    // pushed, and the order becomes A, C, D, B. Since take removes each list, a folder is given
    // out once, and one whose parent isn't reached is left out.
    QList<DeliveredFolder> order;
    QList<DeliveredFolder> waiting = below.take(0); // the next one stands last
    std::ranges::reverse(waiting);
    while (!waiting.isEmpty()) {
        order << waiting.takeLast();
        QList<DeliveredFolder> children = below.take(order.last().id);
        std::ranges::reverse(children);
        waiting << children;
    }
    return order;
}

DeliveredFile DeliveredFile::find(const QString& jobFolder, const QString& kind, const QString& folder,
                                  const QString& name) {
    const auto path = Paths::childFile(jobFolder + '/' + folder, name);
    const QFileInfo info(path.value_or(QString()));
    if (!path || !info.isFile()) return {.fault = QString("%1 '%2' が見つかりません。").arg(kind, name)};
    if (const QString link = Paths::linkOutOf(jobFolder, *path); !link.isEmpty())
        return {.fault =
                    QString("%1 '%2' は、フォルダの外を指すリンクのため提出できません。").arg(kind, link)};
    return {.path = *path, .size = info.size()};
}

bool isPicture(Images::Kind kind) {
    return kind != Images::Kind::Unknown && !Images::isDrawing(kind);
}

QString pictureFault(const QString& path) {
    const QString extension = basFileIO::GetExtension(path).toUpper();
    if (extension == u"JPG" && Images::isWholeJpeg(path)) return {};
    QFile file(path);
    // If the file can't be opened, its size comes from the directory, so that it isn't called
    // empty for that alone.
    const qint64 size = FileAccess::openPlain(file) ? file.size() : QFileInfo(path).size();
    if (size == 0) return "は空です。";
    static const QMap<QString, std::pair<Images::Kind, QString>> kinds{
        {"JPG", {Images::Kind::Jpeg, "JPEG"}},
        {"TIF", {Images::Kind::Tiff, "TIFF"}},
        {"BMP", {Images::Kind::Bmp, "BMP"}},
    };
    // Other extensions are tested only for being empty: a PNG file with content passes.
    if (!kinds.contains(extension)) return {};
    const auto& [right, name] = kinds[extension];
    const Images::Kind kind = Images::kindOf(file);
    if (!isPicture(kind)) return "を画像として開くことができません。";
    if (kind != right) return QString("は%1形式の画像ではありません。").arg(name);
    return Images::isComplete(file) ? QString() : "は壊れているか、途中で切れています。";
}
